#include "persoonvelden.h"
#include "database/clsDatabase.h"
#include "database/records/clsDataHistorie.h"
#include "database/records/itemsoorten.h"
#include "dates/datuminvoer.h"
#include "dates/vensters/datumveld.h"
#include "lists/materiaalbeheer.h"
#include "lists/vensters/aanvullen.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/buitenwereld.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/geheimeTekst.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "services/vensters/schermhulp.h"
#include "services/vensters/veldwacht.h"
#include "settings/websites.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
// Stored notes have the line ends that readers of older files expect. What was pasted into a field of one line is one
// line, unless the stored text has several.
QString leesControl(const QWidget* veld, const QString& opgeslagen)
{
    if (const auto* memo = qobject_cast<const QPlainTextEdit*>(veld))
        return memotekst(memo);
    QString text = static_cast<const QLineEdit*>(veld)->text();
    return opgeslagen.contains(u'\n') ? text : text.replace(u"\r\n"_s, u" "_s).replace(u'\n', u' ');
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

// Leaves cursor and selection alone when nothing changes. What was typed for another can't be undone here.
void schrijfControl(QWidget* veld, const QString& text, bool vanAnder = false)
{
    if (auto* memo = qobject_cast<QPlainTextEdit*>(veld)) {
        const QString kaal = QString(text).replace(u"\r\n"_s, u"\n"_s).replace(u'\r', u'\n');
        if (memotekst(memo).remove(u'\r') != kaal || (vanAnder && memo->document()->isUndoAvailable()))
            memo->setPlainText(kaal);
    } else if (auto* regel = static_cast<QLineEdit*>(veld);
               regel->text() != text || (vanAnder && regel->isUndoAvailable())) {
        zetRegel(regel, text);
        regel->setCursorPosition(0);
        if (regel->hasFocus())
            regel->selectAll();
    }
    zetGetypt(veld, false);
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
    const QString code = veld->objectName();
    if (code.contains(u"DATE"_s))
        zetDatumhulp(veld);
    new Veldwacht(
        veld, [code](const QString& text) { ClsPersoonHoofdvenster::keurVeld(code, text); },
        [code] { return huidigePersoon ? huidigePersoon->veldTekst(code) : QString(); });
    const auto getyptInVeld = [this] {
        if (!bezigMetBijwerken && !alleenLezenModus)
            Q_EMIT getypt();
    };
    if (auto* memo = qobject_cast<QPlainTextEdit*>(veld))
        connect(memo, &QPlainTextEdit::textChanged, this, getyptInVeld);
    if (auto* regel = qobject_cast<QLineEdit*>(veld)) {
        connect(regel, &QLineEdit::textEdited, this, getyptInVeld);
        if (code == u"_NAMEFIRS"_s || code == u"_NAMENICK"_s)
            vulVoornaamAan(regel, [] { return huidigePersoon ? huidigePersoon->persoon : ClsPersoon(); });
        else
            vulAanUit(regel, [code] { return ClsPersoonHoofdvenster::tekstlijstVan(code); });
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
            connect(van, &QLineEdit::textEdited, naar,
                    veilig("TFrmPersoon::_BAPTPLACChange", [isDatum, naar = naar](const QString& text) {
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
    const bool typtNog =
        isVanHuidige(bewerkt) && venster->focusWidget() == bewerkt.veld &&
        (isGetypt(bewerkt.veld) || (!bewerkt.opgeslagen.isNull() && bewerkt.opgeslagen == tekst(bewerkt.veld)));
    for (QWidget* veld : tekstvelden) {
        getoond.veld = veld;
        if (!(typtNog && veld == bewerkt.veld) && !isMislukt(veld))
            schrijfControl(veld, tekst(veld), !isVanHuidige(getoond));
    }
    getoond = vanHuidige(nullptr);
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
    bewerkt = vanHuidige(veld);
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
    // The command that shows a dialog works with the person as it is in the window now. And a text that its field
    // refuses has called the user back.
    if (nu->window()->isModal() || (bewerkt.veld && isGetypt(bewerkt.veld)))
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
    if (!bewerkt.veld || !isGetypt(bewerkt.veld)) // in the middle of a word, leaving it will do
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
    legVast();
    if (teVernieuwen)
        straks.start();
}

Persoonvelden::Bewerking Persoonvelden::vanHuidige(QWidget* veld)
{
    if (!huidigePersoon)
        return {veld};
    return {veld, huidigePersoon->persoonId, huidigePersoon->relatieId, huidigePersoon->huidigMateriaalId()};
}

bool Persoonvelden::isVanHuidige(const Bewerking& bewerking) const
{
    return bewerking.veld && huidigePersoon && bewerking.persoonId == huidigePersoon->persoonId &&
           (!isVanRelatie(bewerking.veld->objectName()) || bewerking.relatieId == huidigePersoon->relatieId) &&
           (bewerking.veld->objectName() != u"_PHOTTITL"_s ||
            bewerking.materiaalId == huidigePersoon->huidigMateriaalId());
}

void Persoonvelden::legVast()
{
    if (bezig || !isVanHuidige(bewerkt) || !isGetypt(bewerkt.veld))
        return;
    std::erase_if(mislukt, [this](const Bewerking& b) { return b.veld == bewerkt.veld; });
    mislukt.push_back(bewerkt); // until it is stored: the window may be filled anew below a message
    if (slaOp(bewerkt))
        mislukt.pop_back();
}

bool Persoonvelden::isMislukt(const QWidget* veld) const
{
    return std::any_of(mislukt.begin(), mislukt.end(), [veld](const Bewerking& b) { return b.veld == veld; });
}

// After one refusal the others wait too: one message is enough.
void Persoonvelden::probeerOpnieuw()
{
    while (!bezig && !mislukt.empty() && (!isVanHuidige(mislukt.back()) || slaOp(mislukt.back())))
        mislukt.pop_back();
}

bool Persoonvelden::slaOp(Bewerking& bewerking)
{
    if (!Database || alleenLezenModus) {
        zetGetypt(bewerking.veld, false);
        return true;
    }
    const QScopedValueRollback opslaan(bezig, true);
    const QString code = bewerking.veld->objectName(), oud = huidigePersoon->veldTekst(code),
                  text = NsTekst::trim(leesControl(bewerking.veld, oud));
    try {
        if (text != oud) {
            ClsPersoonHoofdvenster::keurVeld(code, text);
            zetGetypt(bewerking.veld, false); // the disk may refuse, but not at every step of the user
            if (!huidigePersoon->wijzigVeld(code, text))
                return false;
            Database->historie.voegToe(bewerking.persoonId, itemPersoon, code, text);
            teVernieuwen = true;
        }
        bewerking.opgeslagen = huidigePersoon->veldTekst(code);
        zetGetypt(bewerking.veld, false);
    } catch (const EConvertError&) { // the user is still in it
    } catch (const Exception& fout) {
        toonFout(fout.Message);
        return false;
    }
    return true;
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
    // A selection may lie inside a secret part, or begin in one: then the public part of the field is meant.
    const bool deel =
        selectie && veld->hasSelectedText() && zonderFacultatief(veld->text()).contains(veld->selectedText());
    const QString code = veld->objectName(), gekozen = deel ? veld->selectedText() : veld->text();
    if (code.contains(u"PLAC"_s))
        zoekPlaatsOpKaart(gekozen);
    else if (code == u"_NAMEFIRS"_s || code == u"_NAMENICK"_s)
        toonNaamVerspreiding(gekozen);
    else if (deel)
        zoekAchternaam(gekozen, {});
    else
        zoekAchternaam(venster->findChild<QLineEdit*>(u"_SURN"_s)->text(),
                       venster->findChild<QLineEdit*>(u"_NAMEPREF"_s)->text());
}
