#include "persoonvelden.h"
#include "database/clsDatabase.h"
#include "database/records/clsDataHistorie.h"
#include "database/records/itemsoorten.h"
#include "dates/datuminvoer.h"
#include "lists/materiaalbeheer.h"
#include "lists/vensters/aanvullen.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/buitenwereld.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "services/vensters/schermhulp.h"
#include "settings/websites.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
// Stored notes have the line ends that readers of older files expect. What was pasted into a field of one line is one
// line.
QString leesControl(const QWidget* veld)
{
    if (const auto* memo = qobject_cast<const QPlainTextEdit*>(veld))
        return memotekst(memo);
    return static_cast<const QLineEdit*>(veld)->text().replace(u"\r\n"_s, u" "_s).replace(u'\n', u' ');
}

// A field limits what can be typed, never what is there: a longer text would lose its end by being shown.
void zetRegel(QLineEdit* regel, const QString& text)
{
    constexpr char limiet[] = "_limiet";
    if (!regel->property(limiet).isValid())
        regel->setProperty(limiet, regel->maxLength());
    regel->setMaxLength(std::max(regel->property(limiet).toInt(), int(text.size())));
    regel->setText(text);
}

// Leaves cursor and selection alone when nothing changes. For another person there is nothing to undo yet.
void schrijfControl(QWidget* veld, const QString& text, bool vanAnder = false)
{
    if (auto* memo = qobject_cast<QPlainTextEdit*>(veld)) {
        const QString kaal = QString(text).replace(u"\r\n"_s, u"\n"_s).replace(u'\r', u'\n');
        if (memo->toPlainText() != kaal || (vanAnder && memo->document()->isUndoAvailable()))
            memo->setPlainText(kaal);
    } else if (auto* regel = static_cast<QLineEdit*>(veld);
               regel->text() != text || (vanAnder && regel->isUndoAvailable())) {
        zetRegel(regel, text);
        regel->setCursorPosition(0);
        if (regel->hasFocus())
            regel->selectAll();
    }
}

// On the page where it lies, with the cursor in it.
void toonVeld(QWidget* veld)
{
    for (QWidget* ouder = veld; ouder; ouder = ouder->parentWidget())
        if (auto* boek = qobject_cast<QTabWidget*>(ouder))
            for (int pagina = 0; pagina < boek->count(); ++pagina)
                if (boek->widget(pagina)->isAncestorOf(veld))
                    boek->setCurrentIndex(pagina);
    veld->setFocus();
}

bool isVanRelatie(const QString& code)
{
    return code.startsWith(u"_REL"_s) || code.startsWith(u"_MAR"_s) || code.startsWith(u"_DIV"_s);
}
} // namespace

Persoonvelden::Persoonvelden(QWidget* venster) : QObject(venster), venster(venster)
{
    for (QWidget* control : venster->findChildren<QWidget*>()) {
        if (!control->objectName().startsWith(u'_'))
            continue;
        if (qobject_cast<QLineEdit*>(control) || qobject_cast<QPlainTextEdit*>(control))
            bindTekst(control);
        else if (qobject_cast<QCheckBox*>(control) || qobject_cast<QRadioButton*>(control))
            bindVlag(static_cast<QAbstractButton*>(control));
        else
            labels.push_back(control);
    }
    bindTweelingen();
    connect(qApp, &QApplication::focusChanged, this,
            veilig("TFrmPersoon::VeldExit", [this](QWidget*, QWidget* nu) { focusGewijzigd(nu); }));
    if (auto* toepassing = Toepassing::huidige())
        connect(toepassing, &Toepassing::muisLosgelaten, this,
                veilig("TFrmPersoon::VeldExit", [this] { muisLosgelaten(); }));
    // A click in another window reaches it just after that window came forward: its lists stay as they are so long.
    straks.setSingleShot(true);
    straks.setInterval(300);
    connect(&straks, &QTimer::timeout, this, veilig("TFrmPersoon::vensterVernieuwen", [this] { muisLosgelaten(); }));
}

bool Persoonvelden::isTekstveld(const QWidget* veld) const
{
    return std::find(tekstvelden.begin(), tekstvelden.end(), veld) != tekstvelden.end();
}

void Persoonvelden::bindTekst(QWidget* veld)
{
    tekstvelden.push_back(veld);
    const auto getyptInVeld = [this, veld] {
        if (bezigMetBijwerken || alleenLezenModus)
            return;
        if (veld != bewerkt.veld && huidigePersoon) { // a text was dropped on it, while the user is elsewhere
            legVast();
            betreed(veld);
            bewerkt.tekst = huidigePersoon->veldTekst(veld->objectName());
        }
        Q_EMIT getypt();
    };
    if (auto* memo = qobject_cast<QPlainTextEdit*>(veld))
        connect(memo, &QPlainTextEdit::textChanged, this, getyptInVeld);
    if (auto* regel = qobject_cast<QLineEdit*>(veld)) {
        connect(regel, &QLineEdit::textEdited, this, getyptInVeld);
        vulAanUit(regel, [veld] { return ClsPersoonHoofdvenster::tekstlijstVan(veld->objectName()); });
        bindOpzoeken(regel);
    }
}

void Persoonvelden::bindVlag(QAbstractButton* vak)
{
    vlaggen.push_back(vak);
    vak->setAutoExclusive(false); // the person says which one is ticked, if any
    connect(vak, &QAbstractButton::clicked, this, veilig("TFrmPersoon::VlagClick", [this, vak](bool aan) {
                const bool wissen = qobject_cast<QRadioButton*>(vak) && (buitenwereld().toetsen() & Qt::ShiftModifier);
                zetVlag(vak->objectName(), qobject_cast<QRadioButton*>(vak) ? !wissen : aan);
            }));
}

void Persoonvelden::zetVlag(const QString& code, bool waarde)
{
    if (bezigMetBijwerken || !Database || !huidigePersoon || alleenLezenModus)
        return;
    legVast();
    ClsPersoonHoofdvenster& persoon = *huidigePersoon;
    persoon.zetVlag(code, waarde);
    if (code == u"_PHOTPRIV"_s && (buitenwereld().toetsen() & Qt::ShiftModifier))
        for (const ClsMateriaalHoofdvenster& item : persoon.materiaal)
            Materiaalbeheer::zetPubliceren(*Database, persoon.persoonId, item.id, waarde);
    // A stillborn child died where and when it was born.
    if (code == u"_STIL"_s && waarde)
        for (const auto& [geboorte, overlijden] :
             {std::pair{u"_BIRTDATE"_s, u"_DEATDATE"_s}, std::pair{u"_BIRTPLAC"_s, u"_DEATPLAC"_s}})
            if (persoon.veldTekst(overlijden).isEmpty())
                persoon.wijzigVeld(overlijden, persoon.veldTekst(geboorte));
    Q_EMIT gewijzigd();
}

// Baptism and burial stand in two places, which say the same while the user types.
void Persoonvelden::bindTweelingen()
{
    for (const QString& code : {u"_BAPTPLAC"_s, u"_BURIPLAC"_s, u"_BAPTDATE"_s, u"_BURIDATE"_s}) {
        auto* een = venster->findChild<QLineEdit*>(code);
        auto* ander = venster->findChild<QLineEdit*>(code + u'2');
        if (!een || !ander)
            continue;
        const bool isDatum = code.endsWith(u"DATE"_s);
        for (const auto& [van, naar] : {std::pair{een, ander}, std::pair{ander, een}})
            connect(van, &QLineEdit::textChanged, naar,
                    veilig("TFrmPersoon::_BAPTPLACChange", [isDatum, van = van, naar = naar](const QString& text) {
                        if (bezigMetBijwerken || !van->hasFocus())
                            return;
                        const std::uint32_t datum = isDatum ? probeerGetypteDatum(text) : 0;
                        zetRegel(naar, !isDatum ? text : datum ? ClsDatum(datum).datumNaarTekst() : QString());
                    }));
    }
}

// ---- filling

void Persoonvelden::vul()
{
    const QScopedValueRollback vullen(bezigMetBijwerken, true);
    const ClsPersoonHoofdvenster* persoon = huidigePersoon.get();
    const auto tekst = [&](const QWidget* veld) {
        return persoon ? persoon->veldTekst(veld->objectName()) : QString();
    };
    std::erase_if(mislukt, [this](const Bewerking& bewerking) { return !isVanHuidige(bewerking); });
    // Who is still typing sees what he typed, however it was stored.
    const bool typtNog = isVanHuidige(bewerkt) && venster->focusWidget() == bewerkt.veld &&
                         !bewerkt.opgeslagen.isNull() && bewerkt.opgeslagen == tekst(bewerkt.veld);
    const std::uint32_t wie = persoon ? persoon->persoonId : 0;
    const bool isAnder = std::exchange(getoond, wie) != wie;
    for (QWidget* veld : tekstvelden)
        if (!(typtNog && veld == bewerkt.veld) && !isMislukt(veld))
            schrijfControl(veld, tekst(veld), isAnder);
    for (QWidget* label : labels)
        label->setProperty("text", tekst(label));
    for (QAbstractButton* vak : vlaggen)
        vak->setChecked(persoon && persoon->veldVlag(vak->objectName()));
    teVernieuwen = false;
    if (bewerkt.veld && !typtNog)
        betreed(bewerkt.veld); // the same field, maybe of somebody else
}

// ---- entering, leaving, storing

void Persoonvelden::betreed(QWidget* veld)
{
    // What a screen reader calls it; a field with neither has a label of its own.
    const bool isNotitie = qobject_cast<QPlainTextEdit*>(veld) && veld->objectName() != u"_PHOTTITL"_s;
    veld->setAccessibleName(isNotitie ? ClsVertaler::vertaal(u"Notitie"_s) : veld->toolTip());
    bewerkt = {veld, leesControl(veld), huidigePersoon ? huidigePersoon->persoonId : 0,
               huidigePersoon ? huidigePersoon->relatieId : 0,
               huidigePersoon ? huidigePersoon->huidigMateriaalId() : 0};
}

void Persoonvelden::focusGewijzigd(QWidget* nu)
{
    if (nu && nu == bewerkt.veld && teVernieuwen)
        straks.start(); // back from another window, which the field was stored for
    // To no control at all: another program has the screen. The window stores the field, and the user comes back to it.
    // The menu bar, or the menu, has it for as long as a menu is open. A message then would cut that menu off half
    // opened. The command that is chosen stores the field.
    if (!nu || nu == bewerkt.veld || bezig || qobject_cast<QMenuBar*>(nu) || qobject_cast<QMenu*>(nu) ||
        (Toepassing::isMuisIngedrukt() && !isTekstveld(nu)))
        return;
    legVast();
    // The command that shows a dialog works with the person as it is in the window now.
    if (nu->window()->isModal())
        return;
    if (isVanHuidige(bewerkt) && !isMislukt(bewerkt.veld)) {
        const QScopedValueRollback vullen(bezigMetBijwerken, true);
        schrijfControl(bewerkt.veld, huidigePersoon->veldTekst(bewerkt.veld->objectName()));
    }
    bewerkt = {};
    if (nu->window() != venster)
        straks.start();
    else if (!Toepassing::isMuisIngedrukt())
        vernieuw();
    // Showing the person anew may have moved the focus.
    QWidget* veld = QApplication::focusWidget();
    if (isTekstveld(veld))
        betreed(veld);
    if (veld && veld->objectName().startsWith(u'_'))
        Q_EMIT betreden(veld->objectName());
}

void Persoonvelden::muisLosgelaten()
{
    if (Toepassing::isMuisIngedrukt() || QApplication::activeModalWidget() || QApplication::activePopupWidget())
        return; // who shows one of them has stored the field, or does so afterwards
    focusGewijzigd(QApplication::focusWidget());
    const bool midden = bewerkt.veld && leesControl(bewerkt.veld) != bewerkt.tekst; // in a word: leaving it will do
    if (!midden)
        vernieuw();
}

void Persoonvelden::vernieuw()
{
    if (teVernieuwen)
        Q_EMIT gewijzigd();
}

void Persoonvelden::rondAf()
{
    legVast();
    vernieuw();
}

void Persoonvelden::legVastOnderweg()
{
    const QScopedValueRollback wachten(magWachten, true);
    if (legVast())
        straks.start();
}

bool Persoonvelden::isVanHuidige(const Bewerking& bewerking) const
{
    return bewerking.veld && huidigePersoon && bewerking.persoonId == huidigePersoon->persoonId &&
           (!isVanRelatie(bewerking.veld->objectName()) || bewerking.relatieId == huidigePersoon->relatieId) &&
           (bewerking.veld->objectName() != u"_PHOTTITL"_s ||
            bewerking.materiaalId == huidigePersoon->huidigMateriaalId());
}

bool Persoonvelden::legVast()
{
    if (bezig)
        return false;
    if (!Database || !huidigePersoon)
        mislukt.clear(); // their tree is closed
    if (!Database || !huidigePersoon || alleenLezenModus)
        return false;
    const QScopedValueRollback opslaan(bezig, true);
    gemeld = false;
    const bool wasTeVernieuwen = std::exchange(teVernieuwen, false);
    std::vector<Bewerking> werk = std::exchange(mislukt, {});
    if (std::none_of(werk.begin(), werk.end(), [this](const Bewerking& b) { return b.veld == bewerkt.veld; }))
        werk.push_back(bewerkt);
    Uitkomst uitkomst = Uitkomst::opgeslagen;
    for (Bewerking& bewerking : werk) {
        if (!isVanHuidige(bewerking))
            continue;
        if (uitkomst != Uitkomst::mislukt) // after a failure of the disk the others wait too: one message is enough
            uitkomst = slaOp(bewerking);
        if (uitkomst != Uitkomst::opgeslagen)
            mislukt.push_back(bewerking);
    }
    const bool iets = teVernieuwen;
    teVernieuwen |= wasTeVernieuwen;
    return iets;
}

bool Persoonvelden::isMislukt(const QWidget* veld) const
{
    return std::any_of(mislukt.begin(), mislukt.end(), [veld](const Bewerking& b) { return b.veld == veld; });
}

bool Persoonvelden::heeftMislukteVanRelatie() const
{
    return std::any_of(mislukt.begin(), mislukt.end(),
                       [](const Bewerking& b) { return b.veld && isVanRelatie(b.veld->objectName()); });
}

bool Persoonvelden::heeftMislukteVanFoto() const
{
    return isMislukt(venster->findChild<QWidget*>(u"_PHOTTITL"_s));
}

bool Persoonvelden::isGeweigerd() const
{
    return std::any_of(mislukt.begin(), mislukt.end(), [](const Bewerking& b) { return !b.geweigerd.isNull(); });
}

Persoonvelden::Uitkomst Persoonvelden::slaOp(Bewerking& bewerking)
{
    const QString code = bewerking.veld->objectName(), inVeld = leesControl(bewerking.veld),
                  nieuw = NsTekst::trim(inVeld);
    if (inVeld == bewerking.tekst || nieuw == bewerking.tekst)
        return Uitkomst::opgeslagen;
    try {
        if (!huidigePersoon->wijzigVeld(code, nieuw)) {
            gemeld = true; // by the tree
            return Uitkomst::mislukt;
        }
    } catch (const EConvertError& fout) {
        return weiger(bewerking, nieuw, fout.Message);
    } catch (const Exception& fout) {
        meld(fout.Message);
        return Uitkomst::mislukt;
    }
    Database->historie.voegToe(bewerking.persoonId, itemPersoon, code, nieuw);
    if (bewerkt.veld == bewerking.veld) {
        bewerkt.tekst = nieuw;
        bewerkt.opgeslagen = huidigePersoon->veldTekst(code);
    }
    teVernieuwen = true;
    return Uitkomst::opgeslagen;
}

// The text stays, and the user is brought back to it once. After that he may leave it for later.
Persoonvelden::Uitkomst Persoonvelden::weiger(Bewerking& bewerking, const QString& text, const QString& reden)
{
    if (magWachten || bewerking.geweigerd == text)
        return Uitkomst::geweigerd;
    bewerking.geweigerd = text;
    meld(reden);
    toonVeld(bewerking.veld);
    return Uitkomst::geweigerd;
}

void Persoonvelden::meld(const QString& text)
{
    gemeld = true;
    toonFout(text);
}

void Persoonvelden::meldMislukte()
{
    if (gemeld)
        return;
    for (Bewerking& bewerking : mislukt)
        bewerking.geweigerd = {};
    legVast();
}

// ---- Alt with a click or with I looks a place or name up

void Persoonvelden::bindOpzoeken(QLineEdit* veld)
{
    const QString code = veld->objectName();
    if (code.contains(u"PLAC"_s) || code.startsWith(u"_NAME"_s) || code == u"_SURN"_s)
        veld->installEventFilter(this);
}

bool Persoonvelden::eventFilter(QObject* object, QEvent* gebeurtenis)
{
    const auto* veld = static_cast<const QLineEdit*>(object);
    const bool klik = gebeurtenis->type() == QEvent::MouseButtonRelease &&
                      static_cast<QMouseEvent*>(gebeurtenis)->modifiers() == Qt::AltModifier;
    const bool toets = gebeurtenis->type() == QEvent::KeyPress &&
                       static_cast<QKeyEvent*>(gebeurtenis)->modifiers() == Qt::AltModifier &&
                       static_cast<QKeyEvent*>(gebeurtenis)->key() == Qt::Key_I;
    if (klik || toets)
        voerVeiligUit("TFrmPersoon::ClickPlaceEvent", [&] { zoekOp(veld, toets); });
    return toets;
}

void Persoonvelden::zoekOp(const QLineEdit* veld, bool selectie) const
{
    const QString code = veld->objectName(),
                  gekozen = selectie && veld->hasSelectedText() ? veld->selectedText() : veld->text();
    if (code.contains(u"PLAC"_s))
        zoekPlaatsOpKaart(gekozen);
    else if (code == u"_NAMEFIRS"_s || code == u"_NAMENICK"_s)
        toonNaamVerspreiding(gekozen);
    else if (selectie && veld->hasSelectedText())
        zoekAchternaam(gekozen, {});
    else
        zoekAchternaam(venster->findChild<QLineEdit*>(u"_SURN"_s)->text(),
                       venster->findChild<QLineEdit*>(u"_NAMEPREF"_s)->text());
}
