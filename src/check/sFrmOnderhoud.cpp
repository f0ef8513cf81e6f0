/*
 * Joins two grids to the open tree: a callback turns a row number into a position or a result
 * line, and the text for it is fetched when the grid asks. Choosing a kind runs through vulLijst()
 * to toonAantalTeksten() and zetTekstknoppen(), which set the row count and the buttons. A search
 * for uses ends in toonResultaat(), which empties the right side when called without arguments.
 * resultaat and resultaatTekstId belong together and are dropped when another text is chosen.
 * Signals of the tree lead into the same methods, so the window follows changes made elsewhere.
 */
#include "check/sFrmOnderhoud.h"
#include "check/overzichten.h"
#include "check/vensters/controlehulp.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/nsLijstHelper.h"
#include "database/tekstvelden.h"
#include "lists/vensters/lijstbeelden.h"
#include "persons/vensters/zweefsamenvatting.h"
#include "platform/buitenwereld.h"
#include "platform/tekstvolgorde.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "services/nsStringtool.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/vensterplaats.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/websites.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "ui_sFrmOnderhoud.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::Maintenance;
using NsStringtool::naarHtml;

namespace
{
QString titelVan(const ClsTekstlijst& lijst)
{
    return vertaald(u"Onderhoud") + u' ' + lijst.weergavenaam;
}

// The search text stands in bold wherever it occurs, with the capitals that the text has: they may be what is to be
// corrected.
QString metZoektekst(const QString& tekst, const QString& gezocht)
{
    // Each piece is escaped on its own, so that the bold tags stay markup and signs in the text do
    // not become it. With "Jan Jansen" and "jan" the hits are at 0 and 4, gedaan goes to 3 and
    // then 7, and "sen" is added after the loop. An empty search text must skip the loop: it would
    // be found at the same place without end.
    QString uit;
    qsizetype gedaan = 0;
    for (qsizetype plaats = 0; !gezocht.isEmpty(); gedaan = plaats + gezocht.size()) {
        plaats = tekst.indexOf(gezocht, gedaan, Qt::CaseInsensitive);
        // Leaving here skips the step of the loop, so gedaan still marks the end of the last hit.
        if (plaats < 0)
            break;
        uit += naarHtml(tekst.sliced(gedaan, plaats - gedaan)) + u"<b>"_s +
               naarHtml(tekst.sliced(plaats, gezocht.size())) + u"</b>"_s;
    }
    return uit + naarHtml(tekst.sliced(gedaan));
}

// Where a text of this list is looked up on the web; empty when nowhere.
std::function<void(const QString&)> opzoekwijze(eKwistelbestand lijst)
{
    if (lijst == kbStraat || lijst == kbPlaats || lijst == kbLand)
        return zoekPlaatsOpKaart;
    if (lijst == kbAchternaam)
        return [](const QString& naam) { zoekAchternaam(naam, {}); };
    if (lijst == kbVoornaam)
        return toonNaamVerspreiding;
    // An empty function tests as false; the menu and zoekOpWeb() use that to see whether a lookup
    // exists.
    return {};
}
} // namespace

TFrmOnderhoud::TFrmOnderhoud(QWidget* eigenaar) : ClsVensterbasis(eigenaar), ui(new Ui::FrmOnderhoud)
{
    zetVenstersoort(eVenstersoort::onderhoud);
    bouw(*ui);
    // The order of this table must be kept: soort() uses the index in the box as the index in the
    // table.
    for (const Onderhoudssoort& keuze : onderhoudssoorten())
        ui->cmbBestand->addItem(QString::fromUtf16(keuze.naam));
    bouwRoosters();
    bindKnoppen();
    // A hidden window does nothing here, because FormShow() fills the list anyway.
    for (const auto signaal : {&Boomsignalen::tekstenGewijzigd, &Boomsignalen::bestandenHersteld})
        connect(&boomsignalen(), signaal, this, veilig("TFrmOnderhoud::vulLijst", [this] {
            if (isVisible())
                vulLijst();
        }));
    connect(&boomsignalen(), &Boomsignalen::persoonGetoond, this,
            veilig("TFrmOnderhoud::volgLijst", [this] { volgLijst(); }));
    // The lines found hold record ids of persons, so they are emptied rather than left pointing at
    // a person who is gone.
    connect(&boomsignalen(), &Boomsignalen::persoonVerwijderd, this,
            veilig("TFrmOnderhoud::toonResultaat", [this] { toonResultaat(); }));
    connect(&boomsignalen(), &Boomsignalen::stamboomSluit, this, [this] { // the next tree has other texts
        // Without rows the grid has no more positions to ask of a tree that is closing.
        ui->GrdLijst->zetAantalRijen(0);
        toonResultaat();
    });
}

// Defined here because the header only declares Ui::FrmOnderhoud, and the unique_ptr needs the
// full type to delete it.
TFrmOnderhoud::~TFrmOnderhoud() = default;

void TFrmOnderhoud::bouwRoosters()
{
    Rooster *const lijst = ui->GrdLijst, *const gebruik = ui->grdResultaat;
    lijst->onTekst = [this](int kolom, int rij) { return GrdLijstGetDisplText(kolom, rij); };
    // The key is the id of the text and not its row, since a row gets another text when the list
    // grows or shrinks.
    lijst->onSleutel = [this](int rij) { return tekstIdOpRij(rij); };
    lijst->onZoek = [this](const QString& begin) { return kiesVanaf(begin); };
    lijst->onHint = [this](int, int) { return uitgebreidLoggen ? QString::number(gekozenTekstId()) : QString(); };
    lijst->zetRijhoogteNaarZichtbareTekst();
    lijst->onMenu = [this](QMenu& menu) { vulLijstmenu(menu); };
    gebruik->onTekst = [this](int kolom, int rij) { return grdResultaatGetDisplText(kolom, rij); };
    gebruik->onSleutel = [this](int rij) {
        // A person can use the text in several fields, so the key needs both: the record id in the
        // low 32 bits and the field code above them. Record 5 with field 3 gives 3 * 4294967296 +
        // 5 = 12884901893. Row 1 is resultaat[0], as row 0 is the header.
        return rij > resultaat.aantal() ? 0 : resultaat[rij - 1].recordId | qint64(resultaat[rij - 1].veld) << 32;
    };
    gebruik->onZoek = [](const QString&) { return -1; };
    gebruik->zetVorm(2, 1);
    gebruik->zetRekkolom(1);
    gebruik->zetBeelden(lijstbeeld);
    metSamenvatting(gebruik, [this](int rij) { return resultaat[rij - 1].recordId; });
    for (const auto& [rooster, breedte] :
         {std::pair{lijst, &Maintenance.ColumnWidthList}, std::pair{gebruik, &Maintenance.ColumnWidthResult}}) {
        rooster->setSelectionMode(Rooster::ContiguousSelection); // the overviews are about a range
        // Both are watched: the keys arrive at the grid itself, while the width that is divided is
        // that of the viewport, which also changes when a scroll bar appears.
        rooster->installEventFilter(this);
        rooster->viewport()->installEventFilter(this);
        // The pointer to the setting is copied into the handler, because the pairs of this loop no
        // longer exist when the signal comes. Only the first width is kept; the last column takes
        // what is left.
        connect(rooster, &Rooster::kolombreedteGewijzigd, this, [this, instelling = breedte](int kolom, int nieuw) {
            if (kolom == 0)
                *instelling = nieuw;
            PnlClientResize();
        });
    }
    // When the window grows, the extra width goes to the list of texts and the result keeps its
    // own.
    ui->PnlClient->setStretchFactor(0, 1);

    connect(lijst, &Rooster::rijGekozen, this, veilig("TFrmOnderhoud::zetTekstknoppen", [this] { zetTekstknoppen(); }));
    connect(lijst, &Rooster::dubbelGeklikt, this, veilig("TFrmOnderhoud::GrdLijstDblClickCell", [this](int kolom, int) {
                kolom == 0 ? wijzigTekst() : sorteerAls();
            }));
    connect(lijst, &Rooster::geklikt, this,
            veilig("TFrmOnderhoud::GrdLijstClickCell", [this](int kolom, int rij, Qt::MouseButton knop) {
                if (knop == Qt::LeftButton && buitenwereld().toetsen() & Qt::AltModifier)
                    zoekOpWeb(kolom, rij);
            }));
    auto* const opzoeken = new QShortcut(Qt::ALT | Qt::Key_I, lijst);
    // The key works only while the list itself has the focus, so it does not interfere with typing
    // in the search field.
    opzoeken->setContext(Qt::WidgetShortcut);
    connect(opzoeken, &QShortcut::activated, this,
            veilig("TFrmOnderhoud::zoekOpWeb", [this] { zoekOpWeb(0, ui->GrdLijst->huidigeRij()); }));
    connect(gebruik, &Rooster::dubbelGeklikt, this,
            veilig("TFrmOnderhoud::grdResultaatDblClick", [this] { gaNaarResultaat(true); }));
}

void TFrmOnderhoud::bindKnoppen()
{
    // One row ties a button to its picture and its method. A null picture leaves the button as the
    // form made it.
    const struct {
        QAbstractButton* knop;
        const char* pictogram;
        void (TFrmOnderhoud::*handler)();
    } knoppen[] = {{ui->ToolButton1, "personenlijst", &TFrmOnderhoud::rapportPersonen},
                   {ui->ToolButton2, "overzicht", &TFrmOnderhoud::rapportTeksten},
                   {ui->ButModify, "notitie", &TFrmOnderhoud::wijzigTekst},
                   {ui->butSort, "sorterenals", &TFrmOnderhoud::sorteerAls},
                   {ui->ButOnderhoud, "bezem", &TFrmOnderhoud::ButOnderhoudClick},
                   {ui->butZoeken, "uitzoeken", &TFrmOnderhoud::zoekTekst},
                   {ui->butRapport, "overzicht", &TFrmOnderhoud::butRapportClick},
                   {ui->butZoek, nullptr, &TFrmOnderhoud::butZoekClick},
                   {ui->butDel, nullptr, &TFrmOnderhoud::ButDelClick},
                   {ui->chkCase, nullptr, &TFrmOnderhoud::chkCaseClick}};
    for (const auto& rij : knoppen) {
        if (rij.pictogram)
            rij.knop->setIcon(pictogram(rij.pictogram));
        connect(rij.knop, &QAbstractButton::clicked, this,
                veilig("TFrmOnderhoud::knopClick", [this, handler = rij.handler] { (this->*handler)(); }));
    }
    // click() does nothing on a disabled button, so the shortcut obeys zetTekstknoppen() without a
    // test of its own.
    connect(new QShortcut(QKeySequence(u"Ctrl+F"_s), this), &QShortcut::activated, ui->butZoek, &QPushButton::click);
    // activated comes only from the user and not from setCurrentIndex(); that is why kiesSoort()
    // calls vulLijst() itself.
    connect(ui->cmbBestand, &QComboBox::activated, this,
            veilig("TFrmOnderhoud::cmbBestandChange", [this] { vulLijst(); }));
    connect(ui->EdtZoek, &QLineEdit::textEdited, this,
            veilig("TFrmOnderhoud::EdtZoekChange", [this] { EdtZoekChange(); }));
    connect(ui->EdtZoek, &QLineEdit::returnPressed, ui->butZoek, &QPushButton::click);
    ui->EdtZoek->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(ui->EdtZoek, &QWidget::customContextMenuRequested, this,
            veilig("TFrmOnderhoud::toonZoekmenu", [this](QPoint plaats) { toonZoekmenu(plaats); }));
}

void TFrmOnderhoud::toonZoekmenu(QPoint plaats)
{
    QLineEdit* const veld = ui->EdtZoek;
    // Cutting and deleting need both a selection and a field that can be changed; copying needs
    // only the selection.
    const bool wijzigbaar = !veld->isReadOnly(), gekozen = veld->hasSelectedText();
    const struct {
        QStringView bijschrift, toets;
        std::function<void(QLineEdit*)> werk;
        bool kan;
    } keuzen[] = {{u"Knippen", u"Ctrl+X", &QLineEdit::cut, wijzigbaar && gekozen},
                  {u"Kopiëren", u"Ctrl+C", &QLineEdit::copy, gekozen},
                  {u"Plakken", u"Ctrl+V", &QLineEdit::paste, wijzigbaar},
                  {u"Verwijderen", u"", &QLineEdit::del, wijzigbaar && gekozen},
                  {u"Alles selecteren", u"Ctrl+A", &QLineEdit::selectAll, true}};
    QMenu menu(this);
    // What follows the tab is only shown as the key of the item; the line edit handles these keys
    // itself.
    for (const auto& keuze : keuzen)
        menu.addAction(vertaald(keuze.bijschrift) + u'\t' + keuze.toets.toString(), veld,
                       [veld, werk = keuze.werk] { werk(veld); })
            ->setEnabled(keuze.kan);
    menu.exec(veld->mapToGlobal(plaats));
}

void TFrmOnderhoud::vulLijstmenu(QMenu& menu)
{
    // Each item borrows picture, caption and state from its button and clicks it, so the
    // conditions for a command stay in one place. The state is read when the menu is filled.
    for (QAbstractButton* knop :
         std::initializer_list<QAbstractButton*>{ui->ButModify, ui->butSort, ui->ButOnderhoud, ui->butZoek}) {
        QAction* const keuze =
            menu.addAction(knop->icon(), knop->toolTip() + (knop == ui->butZoek ? u"\tCtrl+F"_s : QString()));
        keuze->setEnabled(knop->isEnabled());
        connect(keuze, &QAction::triggered, knop, &QAbstractButton::click);
    }
    menu.addAction(vertaald(u"Opzoeken op internet") + u"\tAlt+I"_s, this,
                   veilig("TFrmOnderhoud::zoekOpWeb", [this] { zoekOpWeb(0, ui->GrdLijst->huidigeRij()); }))
        ->setEnabled(ui->GrdLijst->huidigeRij() >= 0 && opzoekwijze(soort().lijst));
}

// ---- the window

void TFrmOnderhoud::kiesSoort(int index)
{
    // An index outside the table goes to the nearest end: -1 becomes 0 and a number too high
    // becomes the last kind. The box must have at least one entry, or the bounds would be
    // reversed.
    ui->cmbBestand->setCurrentIndex(std::clamp(index, 0, ui->cmbBestand->count() - 1));
    if (isVisible())
        vulLijst();
}

// setText() does not emit textEdited, so the list stays where it is; FormShow() looks the text up
// when the window opens.
void TFrmOnderhoud::zetZoektekst(const QString& tekst)
{
    ui->EdtZoek->setText(tekst);
}

void TFrmOnderhoud::pasAlleenLezenAan(QObject* component)
{
    // The base class goes first, so that the rules of this window have the last word about its own
    // buttons.
    ClsVensterbasis::pasAlleenLezenAan(component);
    zetWisknoppen();
    if (Database && isVisible())
        toonHoofdletterkeuze();
}

void TFrmOnderhoud::FormShow()
{
    // The standard width leaves the texts too little room beside the result.
    const int eersteBreedte = std::max(800, NsStyle::schaal(667));
    // Only when neither width was ever changed. If the scaled width is 667, the window becomes 800
    // and the result 400; if it is 1000, they become 1000 and 500.
    if (Maintenance.ScreenWidth == Maintenance.ScreenWidth.standaardwaarde() &&
        Maintenance.ListWidth == Maintenance.ListWidth.standaardwaarde()) {
        Maintenance.ScreenWidth = eersteBreedte;
        Maintenance.ListWidth = eersteBreedte / 2;
    }
    zetOpPlaats(this, Maintenance);
    // The layout is worked out now, so that the sizes below are divided over the width that the
    // window has just been given.
    layout()->activate();
    // The second size is the result. A stored width larger than the window would make the first
    // size negative, hence the minimum of 1.
    ui->PnlClient->setSizes({std::max(width() - Maintenance.ListWidth, 1), Maintenance.ListWidth});
    zetRoosterkleuren(*ui->GrdLijst);
    zetRoosterkleuren(*ui->grdResultaat);
    ui->butDel->setVisible(uitgebreidLoggen);
    vulLijst();
    // After vulLijst(), because the typed text is looked up in the rows of the kind that is now
    // shown.
    if (!ui->EdtZoek->text().isEmpty())
        EdtZoekChange();
    ui->EdtZoek->setFocus();
}

void TFrmOnderhoud::FormHide()
{
    onthoudPlaats(this, Maintenance);
    Maintenance.ListWidth = ui->grdResultaat->width();
}

void TFrmOnderhoud::FormActivate()
{
    volgLijst();
}

bool TFrmOnderhoud::eventFilter(QObject* object, QEvent* gebeurtenis)
{
    if (gebeurtenis->type() == QEvent::Resize)
        PnlClientResize();
    // Null for an event that is not a key; the conditions below test the type first and only then
    // use the pointer.
    const auto* toets = dynamic_cast<QKeyEvent*>(gebeurtenis);
    if (object == ui->GrdLijst && gebeurtenis->type() == QEvent::KeyPress && toets->key() == Qt::Key_Delete &&
        toets->modifiers() & Qt::ShiftModifier) {
        voerVeiligUit("TFrmOnderhoud::GrdLijstKeyDown", [this] { verwijderTekst(); });
        // The key stops here, so the grid does not act on it as well.
        return true;
    }
    static const QList<int> bladertoetsen = {Qt::Key_Up,       Qt::Key_Down, Qt::Key_PageUp,
                                             Qt::Key_PageDown, Qt::Key_Home, Qt::Key_End};
    // On release and not on press: by then the grid has moved to the new row, which
    // gaNaarResultaat() reads. The person is shown while this window stays in front.
    if (object == ui->grdResultaat && gebeurtenis->type() == QEvent::KeyRelease && bladertoetsen.contains(toets->key()))
        voerVeiligUit("TFrmOnderhoud::grdResultaatKeyUp", [this] { gaNaarResultaat(false); });
    return ClsVensterbasis::eventFilter(object, gebeurtenis);
}

// The first column is as wide as the user made it, as long as that leaves room for the second.
void TFrmOnderhoud::PnlClientResize()
{
    constexpr int minsteBreedte = 75;
    const auto verdeel = [](Rooster* rooster, int gewenst) {
        const int ruimte = rooster->viewport()->width(), laatste = rooster->aantalKolommen() - 1;
        // With room for 400 and 380 wanted, the first column gets 325 and leaves 75. With room for
        // 100 and 60 wanted, only 25 would remain, so the lower limit of 37 applies. A single
        // column gets no width here and simply stretches.
        if (laatste > 0)
            rooster->zetKolombreedte(0, std::max(std::min(gewenst, ruimte - minsteBreedte), minsteBreedte / 2));
        rooster->zetRekkolom(laatste);
    };
    // Until the user chooses a width the texts and the persons get all the room that the other column can do without.
    const auto breedte = [](const Instellingen::Getal& gekozen, const Rooster* rooster, const QString& anders) {
        const int nodig = rooster->horizontalHeader()->fontMetrics().horizontalAdvance(anders) + 20;
        // A setting that still has its standard value counts as not chosen. With room for 400 and
        // a caption of 90, nodig is 110 and the first column asks for 290.
        return gekozen != gekozen.standaardwaarde() ? int(gekozen) : rooster->viewport()->width() - nodig;
    };
    verdeel(ui->GrdLijst, breedte(Maintenance.ColumnWidthList, ui->GrdLijst, u"Sorteren als"_s));
    verdeel(ui->grdResultaat, breedte(Maintenance.ColumnWidthResult, ui->grdResultaat, u"Plaats overlijden"_s));
    ui->EdtZoek->setMaximumWidth(ui->GrdLijst->width());
    ui->LblTeksten->setMinimumWidth(std::min(ui->GrdLijst->width(), width() / 2));
}

// ---- the list of texts

const Onderhoudssoort& TFrmOnderhoud::soort() const
{
    return onderhoudssoorten()[std::size_t(ui->cmbBestand->currentIndex())];
}

Tekstonderhoud TFrmOnderhoud::teksten(IVoortgang* balk) const
{
    // Made anew for each call, so no object here holds on to a tree that was closed. Database must
    // not be null.
    return Tekstonderhoud(*Database, soort().lijst, balk);
}

std::uint32_t TFrmOnderhoud::tekstIdOpRij(int rij) const
{
    std::uint32_t id = 0;
    // The fixed rows come off to get a position: with one header row, row 3 is position 2. Without
    // a tree the answer stays 0, which means no text.
    if (Database)
        teksten().lijst.geefTekstOpPositie(std::uint32_t(rij - ui->GrdLijst->vasteRijen()), &id);
    return id;
}

std::uint32_t TFrmOnderhoud::gekozenTekstId() const
{
    return std::uint32_t(ui->GrdLijst->gekozen().id);
}

void TFrmOnderhoud::kiesPositie(std::uint32_t positie)
{
    // The reverse of tekstIdOpRij(): position 2 becomes row 3 when there is a header row.
    const int rij = int(positie) + ui->GrdLijst->vasteRijen();
    ui->GrdLijst->zetHuidigeRij(rij, true);
    ui->GrdLijst->zetBovensteRij(rij);
    ui->GrdLijst->vernieuw();
}

// The list stands where the typed text belongs, and one that begins so is chosen. Without one nothing is: the text that
// stands there is not what the user means. Answers the chosen row, or -1.
int TFrmOnderhoud::kiesVanaf(const QString& getypt)
{
    constexpr unsigned vlaggen = Tekstvolgorde::negeerHoofdletters | Tekstvolgorde::negeerAccenten;
    const std::uint32_t positie = teksten().positieVanaf(getypt);
    const QString gevonden = teksten().lijst.geefTekstOpPositie(positie);
    kiesPositie(positie);
    // Only as many characters as were typed are compared. "jans" keeps "Jansen", but "Jaspers"
    // gives "Jasp" and is dropped. After an empty text the row stays chosen, as two empty texts
    // are equal. The position is set first, so that the list stands there even when the choice is
    // withdrawn.
    if (Tekstvolgorde::vergelijk(gevonden.left(getypt.size()), getypt, vlaggen) != 0)
        ui->GrdLijst->zetHuidigeRij(-1, true);
    return ui->GrdLijst->huidigeRij();
}

void TFrmOnderhoud::vulLijst()
{
    if (!Database)
        return;
    const Onderhoudssoort& keuze = soort();
    const ClsTekstlijst& lijst = teksten().lijst;
    Maintenance.Last = ui->cmbBestand->currentIndex();
    // getoondeSoort starts at -1, so the first call always shapes the grid. Later calls for the
    // same kind leave the columns and rows alone. A header row exists only when there is a second
    // column with the sorting text.
    if (std::exchange(getoondeSoort, Maintenance.Last) != Maintenance.Last) {
        ui->GrdLijst->zetAantalRijen(0);
        ui->GrdLijst->zetVorm(keuze.metSorteertekst ? 2 : 1, keuze.metSorteertekst ? 1 : 0);
        PnlClientResize();
    }
    toonHoofdletterkeuze();
    // The title is also kept in a member, so the signal goes out only when it really changed.
    if (const QString nieuw = titelVan(lijst); nieuw != titel) {
        setWindowTitle(titel = nieuw);
        Q_EMIT titelGewijzigd();
    }
    toonAantalTeksten();
    toonResultaat();
}

void TFrmOnderhoud::toonHoofdletterkeuze()
{
    const ClsTekstlijst& lijst = teksten().lijst;
    ui->chkCase->setEnabled(soort().metHoofdletterkeuze && lijst.aantal() > 0 && !alleenLezenModus);
    // setChecked() does not emit clicked, so showing the state does not set off chkCaseClick().
    ui->chkCase->setChecked(soort().metHoofdletterkeuze && lijst.isHoofdlettergevoelig());
}

// Another window may have added texts without telling, or the user has chosen another language.
void TFrmOnderhoud::volgLijst()
{
    if (!isVisible() || !Database)
        return;
    // The title is translated anew and compared, which reveals another language. Otherwise the
    // write counter tells whether the rows must be counted again.
    if (titelVan(teksten().lijst) != titel)
        vulLijst();
    else if (teksten().lijst.schrijfteller() != getoondeStand)
        toonAantalTeksten();
}

void TFrmOnderhoud::toonAantalTeksten()
{
    Rooster* const rooster = ui->GrdLijst;
    const ClsTekstlijst& lijst = teksten().lijst;
    const std::uint32_t aantal = lijst.aantal();
    // Stored together with the count, so volgLijst() later compares with the state that these rows
    // show.
    getoondeStand = lijst.schrijfteller();
    rooster->ververs(aantal);

    for (QWidget* knop : std::initializer_list<QWidget*>{ui->ToolButton1, ui->ToolButton2})
        knop->setEnabled(aantal > 0);
    ui->butZoeken->setEnabled(aantal > 0 && !ui->EdtZoek->text().isEmpty());
    zetTekstknoppen();
    ui->LblTeksten->setText(vertaald(u"Teksten") + u": %1"_s.arg(aantal) +
                            (uitgebreidLoggen ? u" (%1)"_s.arg(getoondeStand) : QString()));
}

// What is about the chosen text, the uses beside it too.
void TFrmOnderhoud::zetTekstknoppen()
{
    const bool gekozen = gekozenTekstId() != 0;
    // Uses of another text must not stay beside the chosen one. The test for 0 avoids emptying a
    // result that is already empty.
    if (resultaatTekstId != 0 && resultaatTekstId != gekozenTekstId())
        toonResultaat();
    ui->butZoek->setEnabled(gekozen);
    ui->ButModify->setEnabled(gekozen && soort().wijzigbaar());
    ui->butSort->setEnabled(gekozen && soort().metSorteertekst);
}

QString TFrmOnderhoud::GrdLijstGetDisplText(int kolom, int rij) const
{
    const int positie = rij - ui->GrdLijst->vasteRijen();
    // Only a kind with a header row can get here; without one, row 0 is already position 0.
    if (positie < 0)
        return vertaald(kolom == 0 ? u"Tekst" : u"Sorteren als");
    if (!Database)
        return {};
    const QString tekst = teksten().lijst.geefTekstOpPositie(std::uint32_t(positie), nullptr, kolom == 1);
    // Asked last: the current row may have to be looked for in the whole list.
    const QString gezocht = ui->EdtZoek->text();
    const bool isGevonden = kolom == 0 && !gezocht.isEmpty() && tekst.contains(gezocht, Qt::CaseInsensitive) &&
                            rij == ui->GrdLijst->huidigeRij();
    return metZoektekst(tekst, isGevonden ? gezocht : QString());
}

void TFrmOnderhoud::EdtZoekChange()
{
    kiesVanaf(ui->EdtZoek->text());
    ui->butZoeken->setEnabled(!ui->EdtZoek->text().isEmpty());
}

void TFrmOnderhoud::zoekTekst()
{
    // The search starts one past the current text: with a header row, row 3 is position 2 and the
    // search starts at 3. Without a current row the sum is at most 0, so it starts at the top.
    const auto vanaf = std::uint32_t(std::max(ui->GrdLijst->huidigeRij() - ui->GrdLijst->vasteRijen() + 1, 0));
    const std::optional<std::uint32_t> gevonden = teksten().zoekTekst(ui->EdtZoek->text(), vanaf);
    // It also beeps when the current text was the last one, though a hit is then still shown.
    if (!gevonden || vanaf >= teksten().lijst.aantal())
        QApplication::beep();
    if (gevonden)
        kiesPositie(*gevonden);
}

void TFrmOnderhoud::zoekOpWeb(int kolom, int rij) const
{
    if (const auto zoek = opzoekwijze(soort().lijst); zoek && rij >= 0)
        zoek(teksten().lijst.geefTekstOpPositie(std::uint32_t(rij - ui->GrdLijst->vasteRijen()), nullptr, kolom != 0));
}

// ---- who uses a text

void TFrmOnderhoud::butZoekClick()
{
    const std::uint32_t id = gekozenTekstId();
    ClsPersoonRegels regels;
    {
        // The block ends the progress display before toonResultaat() writes the number found in
        // the same label.
        Statusvoortgang balk(ui->pbStatus, ui->LblGevonden);
        regels = teksten(&balk).vulResultaat(id);
    }
    toonResultaat(id, std::move(regels));
}

void TFrmOnderhoud::toonResultaat(std::uint32_t tekstId, ClsPersoonRegels regels)
{
    resultaatTekstId = tekstId;
    resultaat = std::move(regels);
    // One row more than there are lines, for the header.
    ui->grdResultaat->zetAantalRijen(resultaat.aantal() + 1);
    ui->LblGevonden->setText(tekstId ? vertaald(u"Gevonden") + u": %1"_s.arg(resultaat.aantal()) : QString());
    ui->butRapport->setEnabled(resultaat.aantal() > 0);
    zetWisknoppen();
}

// "Wijzigen" and "Sorteren als" stay in read-only mode: their window then only shows the text.
void TFrmOnderhoud::zetWisknoppen()
{
    // The field code must be in the table of text fields, because the pointer found is used
    // without a test. An empty result has no erasable line, so the button is then off.
    const auto wisbaar = [](const ClsPersoonRegel& regel) { return zoekTekstveld(regel.veld)->wisbaar; };
    ui->butDel->setEnabled(!alleenLezenModus && std::any_of(resultaat.begin(), resultaat.end(), wisbaar));
    ui->ButOnderhoud->setEnabled(!alleenLezenModus);
}

QString TFrmOnderhoud::grdResultaatGetDisplText(int kolom, int rij) const
{
    if (rij == 0)
        return vertaald(kolom == 0 ? u"Persoon" : u"Veld");
    if (!Database || rij > resultaat.aantal())
        return {};
    const ClsPersoonRegel& regel = resultaat[rij - 1];
    if (kolom == 1)
        return naarHtml(Overzichten::veldnaam(regel.veld));
    if (regel.recordId == 0)
        return vertaald(u"[onbekend]");
    const ClsPersoon persoon = Database->geefPersoon(regel.recordId);
    // Name and markup are mixed, so only the description is escaped. The closing tag ends the
    // colour that kleurHtml() begins.
    return NsLijstHelper::kleurHtml(persoon) + naarHtml(Database->geefPersoonOmschrijving(persoon, true, false)) +
           NsLijstHelper::symbolenHtml(persoon, false) + u"</FONT>"_s;
}

void TFrmOnderhoud::gaNaarResultaat(bool naarVoren)
{
    const int rij = ui->grdResultaat->huidigeRij();
    if (rij < 1)
        return;
    // A copy, because the signal below can lead to toonResultaat(), which replaces the list while
    // this line is still in use.
    const ClsPersoonRegel regel = resultaat[rij - 1];
    // The record may have gone since the search, or the line may have no person; both stop here
    // with a message.
    if (Database->geefPersoon(regel.recordId).idGet() == 0)
        return toonFout(u"Onbekend persoon"_s);
    Q_EMIT veldGevraagd(regel.recordId, regel.veld);
    if (naarVoren) {
        parentWidget()->raise();
        parentWidget()->activateWindow();
    }
}
