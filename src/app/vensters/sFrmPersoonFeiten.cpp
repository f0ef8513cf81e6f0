/*
 * Shows the facts of the current person in a grid on one tab of the person window, and runs the
 * commands that add, change and delete them. The constructor registers the commands and wires the
 * grid to them; from then on the signal persoonGetoond leads to toonFeiten, which fills tab title,
 * grid and thumbnails. The grid is given no copy of the facts: its callbacks read
 * huidigePersoon->feiten whenever they are called. A finished edit writes to Database and ends in
 * feitenGewijzigd, which refreshes the window and selects a row.
 */
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/onlineWachtrij.h"
#include "lists/vensters/miniaturenstrook.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "persons/fotogebeurtenissen.h"
#include "persons/sDlgFeit.h"
#include "platform/buitenwereld.h"
#include "platform/vensters/gebeurtenishaak.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "services/vensters/nsStyle.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/websites.h"
#include "ui_sFrmPersoon.h"
#include <QApplication>
#include <QComboBox>
#include <QMenu>
#include <QShortcut>
#include <QTimer>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::MainScreen;

// The page with the facts of the current person, and the commands that add, change and delete them.

class TFrmPersoon::Feitenpagina
{
public:
    explicit Feitenpagina(TFrmPersoon& venster);

private:
    void bindFeitenrooster();
    void toonFeiten();
    void FeitClick();
    void PupFeitPopup(QMenu& PupFeit);
    void Feittoevoegen1Click();
    void FeitWijzigenClick();
    void FeitVerwijderenClick();
    void feitenGewijzigd(std::uint32_t teKiezen); // shows them anew, with this fact selected

    // Points into huidigePersoon->feiten, so it holds only as long as that vector stays as it is.
    // Code that opens a dialog or writes to the database first copies what it needs.
    const ClsFeitRecord* gekozen() const { return opRij(GrdFeit->huidigeRij()); }
    // Rows count from 1 here: row 1 is feiten[0], and with three facts the rows 0 and 4 both give
    // null, as does the lack of a current person.
    static const ClsFeitRecord* opRij(int rij)
    {
        return huidigePersoon && rij >= 1 && rij <= std::ssize(huidigePersoon->feiten)
                   ? &huidigePersoon->feiten[std::size_t(rij - 1)]
                   : nullptr;
    }
    // Empty without a chosen fact too, so FeitClick and the popup menu need to test only the text.
    QString adres() const { return gekozen() ? adresVoorKaart(*Database, *gekozen()) : QString(); }
    // isVisibleTo tells whether the grid would show if its window did. So the strip is also filled
    // while the window itself is still hidden, but emptied when the grid is hidden within it.
    void toonMiniaturen() const
    {
        if (const ClsFeitRecord* feit = gekozen(); feit && GrdFeit->isVisibleTo(GrdFeit->window()))
            ThumbnailListFeit->toon(huidigePersoon->materiaal, {fgFeit}, feit->id);
        else
            ThumbnailListFeit->toon({}, {}, 0);
    }

    TFrmPersoon& hoofdvenster;
    Rooster* GrdFeit = nullptr;
    Miniaturenstrook* ThumbnailListFeit = nullptr;
    // Lets toonFeiten tell a refresh of the same person from a move to another one.
    std::uint32_t persoonId = 0; // whose facts the grid shows
    // Of the fact itself only the kind is kept; Feittoevoegen1Click empties the rest after each
    // round.
    ClsFeitInvoer laatste;       // kind, category and relatives of the fact that was added last
};

namespace
{
constexpr int hoogsteFeitrij = 100;

// In the order of the columns, so that the column number is the index. The note column has no
// setting, because it is the one that stretches. These are pointers because a width that the user
// drags is written back through them.
std::array<Instellingen::Getal*, fkNotitie> kolombreedten()
{
    return {&MainScreen.FactColumn0Width, &MainScreen.FactColumn1Width, &MainScreen.FactColumn2Width,
            &MainScreen.FactColumn3Width};
}

// Until the user chooses a width, kind and period follow the size of the letters. The content gets half of what is
// left; source and note share the other half.
void zetFeitkolommen(Rooster* rooster)
{
    const int soort = NsStyle::schaal(MainScreen.FactColumn0Width.standaardwaarde());
    const int periode = NsStyle::schaal(MainScreen.FactColumn1Width.standaardwaarde());
    // With a grid of 800, a kind of 100 and a period of 150, 550 is left: 137 for the source, 275
    // for the content, and the stretching note column keeps 138.
    const int rest = rooster->width() - soort - periode;
    const int vanzelf[fkNotitie] = {soort, periode, rest / 4, rest / 2};
    for (int kolom = 0; kolom < fkNotitie; ++kolom) {
        const Instellingen::Getal& breedte = *kolombreedten()[std::size_t(kolom)];
        // A setting that equals its default counts as not chosen and gets the calculated width;
        // another value is used as it was stored, without scaling.
        rooster->zetKolombreedte(kolom, breedte == breedte.standaardwaarde() ? vanzelf[kolom] : int(breedte));
    }
}
} // namespace

void TFrmPersoon::bouwFeiten()
{
    // Feitenpagina is defined only in this source file. A shared_ptr takes its deleter along from
    // here, where the class is complete; a unique_ptr would need the full class wherever the
    // window is destroyed.
    feitenpagina = std::make_shared<Feitenpagina>(*this);
}

TFrmPersoon::Feitenpagina::Feitenpagina(TFrmPersoon& venster) : hoofdvenster(venster)
{
    // Adding and deleting need a tree that may be changed. Changing asks only for a current
    // person, since in read-only mode the same command serves to view a fact.
    constexpr auto wijzigbaar = [](const Toestand& s) { return s.huidig && !s.alleenLezen; };
    hoofdvenster.voegMenuToe("Feit1", u"&Feit", "MenuPersoon", "Bestand1");
    hoofdvenster.voegOpdrachtenToe(
        "Feit1", nullptr,
        {{"ActPersoonFeitNieuw", u"Feit &toevoegen", nullptr, "feiten", [this](TFrmPersoon&) { Feittoevoegen1Click(); },
          wijzigbaar},
         {"ActPersoonFeitWijzig", u"Feit &wijzigen", nullptr, nullptr, [this](TFrmPersoon&) { FeitWijzigenClick(); },
          [](const Toestand& s) { return s.huidig; }},
         {"ActPersoonFeitVerwijder", u"Feit &verwijderen", nullptr, nullptr,
          [this](TFrmPersoon&) { FeitVerwijderenClick(); }, wijzigbaar}});
    // The rules of the commands know nothing of the chosen row or the tab in front, so that is
    // tested here. This handler only switches off; switching on is left to those rules.
    QObject::connect(&hoofdvenster, &TFrmPersoon::opdrachtenBijgewerkt, &hoofdvenster, [this] {
        if (!gekozen() || hoofdvenster.ui->PageMain->currentWidget() != hoofdvenster.ui->TabFeit)
            for (const char* opdracht : {"ActPersoonFeitWijzig", "ActPersoonFeitVerwijder"})
                hoofdvenster.actie(opdracht)->setEnabled(false);
    });
    QObject::connect(&boomsignalen(), &Boomsignalen::persoonGetoond, &hoofdvenster,
                     veilig("TFrmPersoon::toonFeiten", [this] { toonFeiten(); }));
    // Comes after the commands, because the grid is connected to their actions.
    bindFeitenrooster();
}

void TFrmPersoon::Feitenpagina::bindFeitenrooster()
{
    Rooster* rooster = GrdFeit = hoofdvenster.ui->TabFeit->findChild<Rooster*>(u"GrdFeit"_s);
    rooster->zetVorm(aantalFeitkolommen, 1);
    rooster->zetAantalRijen(1);
    rooster->zetRekkolom(fkNotitie);
    rooster->onTekst = [](int kolom, int rij) {
        return huidigePersoon ? feitcel(huidigePersoon->feiten, kolom, rij) : QString();
    };
    // The fact's id identifies its row, and 0 means no fact; feitenGewijzigd passes such an id to
    // select a row.
    rooster->onSleutel = [](int rij) {
        const ClsFeitRecord* feit = Feitenpagina::opRij(rij);
        return feit ? feit->id : 0;
    };
    rooster->onLeeg = [] {
        return alleenLezenModus ? QString() : ClsVertaler::vertaal(u"Dubbelklik om een feit toe te voegen"_s);
    };
    // Mouse and keys go through the actions and not straight to the methods. A disabled action
    // ignores trigger, so the rules for read-only mode and for a missing choice hold here as well.
    QObject::connect(rooster, &Rooster::leegDubbelGeklikt, hoofdvenster.actie("ActPersoonFeitNieuw"),
                     &QAction::trigger);
    QObject::connect(rooster, &Rooster::dubbelGeklikt, hoofdvenster.actie("ActPersoonFeitWijzig"), &QAction::trigger);
    QObject::connect(rooster, &Rooster::verwijderToets, hoofdvenster.actie("ActPersoonFeitVerwijder"),
                     &QAction::trigger);
    QObject::connect(rooster, &Rooster::geklikt, &hoofdvenster, veilig("TFrmPersoon::FeitClick", [this] {
                         if (buitenwereld().toetsen() & Qt::AltModifier)
                             FeitClick();
                     }));
    auto* const opzoeken = new QShortcut(Qt::ALT | Qt::Key_I, rooster);
    opzoeken->setContext(Qt::WidgetShortcut);
    QObject::connect(opzoeken, &QShortcut::activated, &hoofdvenster,
                     veilig("TFrmPersoon::FeitClick", [this] { FeitClick(); }));
    // The test keeps the note column out, whose number would lie past the end of the array.
    QObject::connect(rooster, &Rooster::kolombreedteGewijzigd, &hoofdvenster, [rooster](int kolom, int breedte) {
        if (kolom < fkNotitie)
            *kolombreedten()[std::size_t(kolom)] = breedte;
        rooster->vernieuw();
    });
    QWidget* paneel = hoofdvenster.ui->TabFeit->findChild<QWidget*>(u"pnlFeitFeit"_s);
    auto* strook = ThumbnailListFeit = new Miniaturenstrook(paneel);
    strook->setObjectName(u"ThumbnailListFeit"_s);
    // Counts on pnlFeitFeit having a box layout in the form; with another kind of layout this cast
    // would be invalid.
    static_cast<QBoxLayout*>(paneel->layout())->insertWidget(0, strook);
    // The rows move when the strip comes or goes, which must not happen between the two clicks of a double click.
    auto* straks = new QTimer(&hoofdvenster);
    straks->setSingleShot(true);
    QObject::connect(straks, &QTimer::timeout, &hoofdvenster,
                     veilig("TFrmPersoon::FeitClick", [this] { toonMiniaturen(); }));
    // Starting a timer that still runs begins its time anew, so of several quick choices only the
    // last one fills the strip. Without a pressed mouse button the wait is 0 ms, which means as
    // soon as the waiting events are handled.
    QObject::connect(rooster, &Rooster::rijGekozen, straks, [this, straks] {
        hoofdvenster.menuStatusBijwerken();
        straks->start(Toepassing::isMuisIngedrukt() ? QApplication::doubleClickInterval() : 0);
    });
    // The automatic widths are shares of the grid's width, so they are calculated again when its
    // size changes.
    new Gebeurtenishaak(rooster, QEvent::Resize, [rooster] { zetFeitkolommen(rooster); });
    paneel->setContextMenuPolicy(Qt::CustomContextMenu);
    // A right click beside the grid opens the grid's own menu. The position comes in coordinates
    // of the panel and has to be converted to the screen.
    QObject::connect(paneel, &QWidget::customContextMenuRequested, rooster,
                     [rooster, paneel](const QPoint& plaats) { rooster->toonMenu(paneel->mapToGlobal(plaats)); });
    rooster->onMenu = [this](QMenu& menu) { PupFeitPopup(menu); };
}

void TFrmPersoon::Feitenpagina::toonFeiten()
{
    const std::vector<ClsFeitRecord>& feiten = huidigePersoon->feiten;
    const int aantal = int(feiten.size()), getuigd = huidigePersoon->getuigenissen.aantal();
    const int pagina = hoofdvenster.ui->PageMain->indexOf(hoofdvenster.ui->TabFeit);
    // Three facts and two testimonies give "3:2" after the word, three facts alone "3", and
    // testimonies alone "0:2". Without either no number follows.
    hoofdvenster.ui->PageMain->setTabText(pagina, ClsVertaler::vertaal(u"Feiten"_s) + u' ' +
                                                      (aantal || getuigd ? QString::number(aantal) : QString()) +
                                                      (getuigd ? u":%1"_s.arg(getuigd) : QString()));
    hoofdvenster.ui->PageMain->setTabIcon(pagina,
                                          aantal && PreferencesScreen.ShowTabFact ? pictogram("feiten") : QIcon());

    Rooster* rooster = GrdFeit;
    // exchange stores the new id and returns the old one, so this compares the person shown before
    // with the one shown now.
    const bool zelfde = std::exchange(persoonId, huidigePersoon->persoonId) == huidigePersoon->persoonId;
    // Spans belong to row numbers, so old ones would otherwise stay on rows that now hold other
    // facts.
    rooster->clearSpans();
    rooster->ververs(feiten.size(), !zelfde);
    // The content of an fsOverig fact runs on over the next column. Spans count rows from 0,
    // unlike opRij.
    for (int i = 0; i < aantal; ++i)
        if (feiten[std::size_t(i)].soort == fsOverig)
            rooster->setSpan(i, fkInhoud, 1, 2);
    // Widths and spans come before the heights, because the height that a text needs depends on
    // the width it gets.
    zetFeitkolommen(rooster);
    rooster->zetRijhoogteNaarTekst(hoogsteFeitrij);
    rooster->vernieuw();
    toonMiniaturen();
    hoofdvenster.menuStatusBijwerken(); // only now a fact is chosen
}

void TFrmPersoon::Feitenpagina::FeitClick()
{
    if (const QString waar = adres(); !waar.isEmpty())
        zoekPlaatsOpKaart(waar);
}

void TFrmPersoon::Feitenpagina::PupFeitPopup(QMenu& PupFeit)
{
    // Each entry triggers the real action and copies its state, so this menu has no rules of its
    // own to keep up to date.
    for (const auto& [naam, bijschrift] :
         {std::pair{"ActPersoonFeitNieuw", u"Feit toevoegen"_s},
          std::pair{"ActPersoonFeitWijzig", alleenLezenModus ? u"Bekijken"_s : u"Wijzigen"_s},
          std::pair{"ActPersoonFeitVerwijder", u"Feit verwijderen"_s}})
        PupFeit.addAction(ClsVertaler::vertaal(bijschrift), hoofdvenster.actie(naam), &QAction::trigger)
            ->setEnabled(hoofdvenster.actie(naam)->isEnabled());
    // The text after the tab only shows the key; the shortcut itself is made in bindFeitenrooster.
    PupFeit
        .addAction(ClsVertaler::vertaal(u"Opzoeken op internet"_s) + u"\tAlt+I"_s, &hoofdvenster,
                   veilig("TFrmPersoon::FeitClick", [this] { FeitClick(); }))
        ->setEnabled(!adres().isEmpty());
}

// Shows one dialog again and again. OK stores the fact and stops, mrVolgende stores it and goes on
// with an emptied dialog, and any other answer ends the series.
void TFrmPersoon::Feitenpagina::Feittoevoegen1Click()
{
    hoofdvenster.veldAfronden();
    if (!huidigePersoon)
        return;
    TDlgFeit dialoog(&hoofdvenster);
    // The first fact is selected by itself; another one was chosen by the user.
    if (const ClsFeitRecord* feit = gekozen(); feit && feit != huidigePersoon->feiten.data()) {
        laatste.feit.soort = feit->soort;
        if (feit->soort == fsOverig) {
            // laatste gets only the marker eigenCategorie, so the text of the category goes
            // straight into the combo box.
            dialoog.CmbCategorie->setEditText(feit->soortTekst());
            laatste.categorie = ClsFeitInvoer::eigenCategorie;
        }
    }
    bool online = false;
    dialoog.toonFeit(laatste);
    for (int keuze = dialoog.ShowModal(); keuze == ClsVensterbasis::mrOk || keuze == TDlgFeit::mrVolgende;
         keuze = dialoog.ShowModal()) {
        ClsFeitInvoer invoer;
        dialoog.leesFeit(invoer);
        laatste = invoer;
        // Category and relatives stay for the next round, but the fact keeps just its kind. That
        // also makes it the blank to compare with: choosing a kind alone does not count as input.
        laatste.feit = ClsFeitRecord();
        laatste.feit.soort = invoer.feit.soort;
        if (invoer.feit == laatste.feit) { // nothing was entered: OK ends a series of facts
            if (keuze == ClsVensterbasis::mrOk)
                break;
            continue;
        }
        std::uint32_t id = 0;
        // id stays 0 unless the fact was added, and that 0 decides below whether the dialog keeps
        // its contents.
        voerVeiligUit("TFrmPersoon::Feittoevoegen1Click",
                      [&] { id = voegFeitToeMetFamilie(*Database, *huidigePersoon, invoer); });
        feitenGewijzigd(id);
        if (!id)
            continue; // the dialog comes back with what was typed
        online |= invoer.feit.isAdresBeroepReligieHeerlijkheidOfOpleiding();
        if (keuze == ClsVensterbasis::mrOk)
            break;
        dialoog.toonFeit(laatste);
    }
    // One request after the whole series instead of one for each fact.
    if (online)
        Database->voegOnlineVerzoekToeMetFamilie(huidigePersoon->persoonId, orNieuw);
}

void TFrmPersoon::Feitenpagina::FeitWijzigenClick()
{
    hoofdvenster.veldAfronden();
    if (!gekozen())
        return;
    ClsFeitInvoer invoer;
    // A copy, because the person's facts may be loaded anew while the dialog is open.
    invoer.feit = *gekozen();
    invoer.toevoegen = false;
    TDlgFeit dialoog(&hoofdvenster);
    dialoog.toonFeit(invoer);
    // Goes on until the fact is written or the user cancels. After a failed write the dialog
    // returns with its input.
    for (bool geschreven = false; !geschreven && dialoog.ShowModal() == ClsVensterbasis::mrOk;) {
        dialoog.leesFeit(invoer);
        voerVeiligUit("TFrmPersoon::FeitWijzigenClick", [&] { geschreven = Database->schrijfFeit(invoer.feit); });
    }
    feitenGewijzigd(invoer.feit.id);
}

void TFrmPersoon::Feitenpagina::FeitVerwijderenClick()
{
    hoofdvenster.veldAfronden();
    if (!gekozen())
        return;
    // Fact and owner are copied before the question, since its event loop can change the chosen
    // row or the current person.
    const ClsFeitRecord feit = *gekozen();
    const std::uint32_t eigenaar = huidigePersoon->persoonId;
    if (stelVraagOnthoudVast(Onthoudvraag::feitVerwijderen, omAltijdJa, ClsVertaler::vertaal(u"Feit verwijderen?"_s)) !=
        Antwoord::ja)
        return;
    verwijderFeit(*Database, eigenaar, feit);
    feitenGewijzigd(0);
}

void TFrmPersoon::Feitenpagina::feitenGewijzigd(std::uint32_t teKiezen)
{
    // The refresh comes first, because a fact that was just added has no row to select before it.
    hoofdvenster.vensterVernieuwen();
    GrdFeit->kies(teKiezen, true);
    toonMiniaturen();
    TFrmVensters::vernieuwVensters(eVenstersoort::onderhoud);
}
