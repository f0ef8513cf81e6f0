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

struct TFrmPersoon::Feitenpagina {
    Rooster* GrdFeit = nullptr;
    Miniaturenstrook* ThumbnailListFeit = nullptr;
    std::uint32_t persoonId = 0; // whose facts the grid shows
    ClsFeitInvoer laatste;       // kind, category and relatives of the fact that was added last

    const ClsFeitRecord* gekozen() const { return opRij(GrdFeit->huidigeRij()); }
    static const ClsFeitRecord* opRij(int rij)
    {
        return huidigePersoon && rij >= 1 && rij <= std::ssize(huidigePersoon->feiten)
                   ? &huidigePersoon->feiten[std::size_t(rij - 1)]
                   : nullptr;
    }
    QString adres() const { return gekozen() ? adresVoorKaart(*Database, *gekozen()) : QString(); }
    void toonMiniaturen() const
    {
        if (const ClsFeitRecord* feit = gekozen(); feit && GrdFeit->isVisibleTo(GrdFeit->window()))
            ThumbnailListFeit->toon(huidigePersoon->materiaal, {fgFeit}, feit->id);
        else
            ThumbnailListFeit->toon({}, {}, 0);
    }
};

namespace
{
constexpr int hoogsteFeitrij = 100;

std::array<Instellingen::Getal*, fkNotitie> kolombreedten()
{
    return {&MainScreen.FactColumn0Width, &MainScreen.FactColumn1Width, &MainScreen.FactColumn2Width,
            &MainScreen.FactColumn3Width};
}

// Until the user chooses a width, kind and period follow the size of the letters, and source and content take their
// share of a wide window. The note has the rest.
void zetFeitkolommen(Rooster* rooster)
{
    const int aandelen[fkNotitie] = {0, 0, rooster->width() / 6, rooster->width() / 4};
    for (int kolom = 0; kolom < fkNotitie; ++kolom) {
        const Instellingen::Getal& breedte = *kolombreedten()[std::size_t(kolom)];
        const int vanzelf = kolom <= fkPeriode ? NsStyle::schaal(breedte) : std::max(int(breedte), aandelen[kolom]);
        rooster->zetKolombreedte(kolom, breedte == breedte.standaardwaarde() ? vanzelf : int(breedte));
    }
}
} // namespace

void TFrmPersoon::bouwFeiten()
{
    feitenpagina = std::make_shared<Feitenpagina>();
    constexpr auto wijzigbaar = [](const Toestand& s) { return s.huidig && !s.alleenLezen; };
    voegMenuToe("Feit1", u"&Feit", "MenuPersoon", "Bestand1");
    voegOpdrachtenToe(
        "Feit1", nullptr,
        {{"ActPersoonFeitNieuw", u"Feit &toevoegen", nullptr, "feiten", &TFrmPersoon::Feittoevoegen1Click, wijzigbaar},
         {"ActPersoonFeitWijzig", u"Feit &wijzigen", nullptr, nullptr, &TFrmPersoon::FeitWijzigenClick,
          [](const Toestand& s) { return s.huidig; }},
         {"ActPersoonFeitVerwijder", u"Feit &verwijderen", nullptr, nullptr, &TFrmPersoon::FeitVerwijderenClick,
          wijzigbaar}});
    connect(this, &TFrmPersoon::opdrachtenBijgewerkt, this, [this] {
        if (!huidigePersoon || huidigePersoon->feiten.empty() || ui->PageMain->currentWidget() != ui->TabFeit)
            for (const char* opdracht : {"ActPersoonFeitWijzig", "ActPersoonFeitVerwijder"})
                actie(opdracht)->setEnabled(false);
    });
    connect(&boomsignalen(), &Boomsignalen::persoonGetoond, this,
            veilig("TFrmPersoon::toonFeiten", [this] { toonFeiten(); }));
    bindFeitenrooster();
}

void TFrmPersoon::bindFeitenrooster()
{
    Rooster* rooster = feitenpagina->GrdFeit = ui->TabFeit->findChild<Rooster*>(u"GrdFeit"_s);
    rooster->zetVorm(aantalFeitkolommen, 1);
    rooster->zetAantalRijen(1);
    rooster->zetRekkolom(fkNotitie);
    rooster->onTekst = [](int kolom, int rij) {
        return huidigePersoon ? feitcel(huidigePersoon->feiten, kolom, rij) : QString();
    };
    rooster->onSleutel = [](int rij) {
        const ClsFeitRecord* feit = Feitenpagina::opRij(rij);
        return feit ? feit->id : 0;
    };
    rooster->onLeeg = [] {
        return alleenLezenModus ? QString() : ClsVertaler::vertaal(u"Dubbelklik om een feit toe te voegen"_s);
    };
    connect(rooster, &Rooster::leegDubbelGeklikt, actie("ActPersoonFeitNieuw"), &QAction::trigger);
    connect(rooster, &Rooster::dubbelGeklikt, actie("ActPersoonFeitWijzig"), &QAction::trigger);
    connect(rooster, &Rooster::verwijderToets, actie("ActPersoonFeitVerwijder"), &QAction::trigger);
    connect(rooster, &Rooster::geklikt, this, veilig("TFrmPersoon::FeitClick", [this] {
                if (buitenwereld().toetsen() & Qt::AltModifier)
                    FeitClick();
            }));
    auto* const opzoeken = new QShortcut(Qt::ALT | Qt::Key_I, rooster);
    opzoeken->setContext(Qt::WidgetShortcut);
    connect(opzoeken, &QShortcut::activated, this, veilig("TFrmPersoon::FeitClick", [this] { FeitClick(); }));
    connect(rooster, &Rooster::kolombreedteGewijzigd, this, [rooster](int kolom, int breedte) {
        if (kolom < fkNotitie)
            *kolombreedten()[std::size_t(kolom)] = breedte;
        rooster->vernieuw();
    });
    QWidget* paneel = ui->TabFeit->findChild<QWidget*>(u"pnlFeitFeit"_s);
    auto* strook = feitenpagina->ThumbnailListFeit = new Miniaturenstrook(paneel);
    strook->setObjectName(u"ThumbnailListFeit"_s);
    static_cast<QBoxLayout*>(paneel->layout())->insertWidget(0, strook);
    // The rows move when the strip comes or goes, which must not happen between the two clicks of a double click.
    auto* straks = new QTimer(this);
    straks->setSingleShot(true);
    connect(straks, &QTimer::timeout, this,
            veilig("TFrmPersoon::FeitClick", [this] { feitenpagina->toonMiniaturen(); }));
    connect(rooster, &Rooster::rijGekozen, straks,
            [straks] { straks->start(Toepassing::isMuisIngedrukt() ? QApplication::doubleClickInterval() : 0); });
    new Gebeurtenishaak(rooster, QEvent::Resize, [rooster] { zetFeitkolommen(rooster); });
    paneel->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(paneel, &QWidget::customContextMenuRequested, this,
            veilig("TFrmPersoon::PupFeitPopup",
                   [this, paneel](const QPoint& plaats) { PupFeitPopup(paneel->mapToGlobal(plaats)); }));
}

void TFrmPersoon::toonFeiten()
{
    const std::vector<ClsFeitRecord>& feiten = huidigePersoon->feiten;
    const int aantal = int(feiten.size()), getuigd = huidigePersoon->getuigenissen.aantal();
    const int pagina = ui->PageMain->indexOf(ui->TabFeit);
    ui->PageMain->setTabText(pagina, ClsVertaler::vertaal(u"Feiten"_s) + u' ' +
                                         (aantal || getuigd ? QString::number(aantal) : QString()) +
                                         (getuigd ? u":%1"_s.arg(getuigd) : QString()));
    ui->PageMain->setTabIcon(pagina, aantal && PreferencesScreen.ShowTabFact ? pictogram("feiten") : QIcon());

    Rooster* rooster = feitenpagina->GrdFeit;
    const bool zelfde = std::exchange(feitenpagina->persoonId, huidigePersoon->persoonId) == huidigePersoon->persoonId;
    rooster->clearSpans();
    rooster->ververs(feiten.size(), !zelfde);
    for (int i = 0; i < aantal; ++i)
        if (feiten[std::size_t(i)].soort == fsOverig)
            rooster->setSpan(i, fkInhoud, 1, 2);
    zetFeitkolommen(rooster);
    rooster->zetRijhoogteNaarTekst(hoogsteFeitrij);
    rooster->vernieuw();
    feitenpagina->toonMiniaturen();
}

void TFrmPersoon::FeitClick()
{
    if (const QString adres = feitenpagina->adres(); !adres.isEmpty())
        zoekPlaatsOpKaart(adres);
}

void TFrmPersoon::PupFeitPopup(const QPoint& plaats)
{
    QMenu PupFeit(this);
    for (const auto& [naam, bijschrift] :
         {std::pair{"ActPersoonFeitNieuw", u"Feit toevoegen"_s},
          std::pair{"ActPersoonFeitWijzig", alleenLezenModus ? u"Bekijken"_s : u"Wijzigen"_s},
          std::pair{"ActPersoonFeitVerwijder", u"Feit verwijderen"_s}})
        PupFeit.addAction(ClsVertaler::vertaal(bijschrift), actie(naam), &QAction::trigger)
            ->setEnabled(actie(naam)->isEnabled());
    PupFeit
        .addAction(ClsVertaler::vertaal(u"Opzoeken op internet"_s) + u"\tAlt+I"_s, this,
                   veilig("TFrmPersoon::FeitClick", [this] { FeitClick(); }))
        ->setEnabled(!feitenpagina->adres().isEmpty());
    PupFeit.exec(plaats);
}

void TFrmPersoon::Feittoevoegen1Click()
{
    veldAfronden();
    if (!huidigePersoon)
        return;
    TDlgFeit dialoog(this);
    ClsFeitInvoer& laatste = feitenpagina->laatste;
    // The first fact is selected by itself; another one was chosen by the user.
    if (const ClsFeitRecord* gekozen = feitenpagina->gekozen(); gekozen && gekozen != huidigePersoon->feiten.data()) {
        laatste.feit.soort = gekozen->soort;
        if (gekozen->soort == fsOverig) {
            dialoog.CmbCategorie->setEditText(gekozen->soortTekst());
            laatste.categorie = ClsFeitInvoer::eigenCategorie;
        }
    }
    bool online = false;
    dialoog.toonFeit(laatste);
    for (int keuze = dialoog.ShowModal(); keuze == mrOk || keuze == TDlgFeit::mrVolgende; keuze = dialoog.ShowModal()) {
        ClsFeitInvoer invoer;
        dialoog.leesFeit(invoer);
        laatste = invoer;
        laatste.feit = ClsFeitRecord();
        laatste.feit.soort = invoer.feit.soort;
        std::uint32_t id = 0;
        voerVeiligUit("TFrmPersoon::Feittoevoegen1Click",
                      [&] { id = voegFeitToeMetFamilie(*Database, *huidigePersoon, invoer); });
        feitenGewijzigd(id);
        if (!id)
            continue; // the dialog comes back with what was typed
        online |= invoer.feit.isAdresBeroepReligieHeerlijkheidOfOpleiding();
        if (keuze == mrOk)
            break;
        dialoog.toonFeit(laatste);
    }
    if (online)
        Database->voegOnlineVerzoekToeMetFamilie(huidigePersoon->persoonId, orNieuw);
}

void TFrmPersoon::FeitWijzigenClick()
{
    veldAfronden();
    if (!feitenpagina->gekozen())
        return;
    ClsFeitInvoer invoer;
    invoer.feit = *feitenpagina->gekozen();
    invoer.toevoegen = false;
    TDlgFeit dialoog(this);
    dialoog.toonFeit(invoer);
    for (bool geschreven = false; !geschreven && dialoog.ShowModal() == mrOk;) {
        dialoog.leesFeit(invoer);
        voerVeiligUit("TFrmPersoon::FeitWijzigenClick", [&] { geschreven = Database->schrijfFeit(invoer.feit); });
    }
    feitenGewijzigd(invoer.feit.id);
}

void TFrmPersoon::FeitVerwijderenClick()
{
    veldAfronden();
    if (!feitenpagina->gekozen())
        return;
    const ClsFeitRecord feit = *feitenpagina->gekozen();
    if (stelVraagOnthoudVast(Onthoudvraag::feitVerwijderen, omAltijdJa, ClsVertaler::vertaal(u"Feit verwijderen?"_s)) !=
        Antwoord::ja)
        return;
    verwijderFeit(*Database, huidigePersoon->persoonId, feit);
    feitenGewijzigd(0);
}

void TFrmPersoon::feitenGewijzigd(std::uint32_t teKiezen)
{
    vensterVernieuwen();
    feitenpagina->GrdFeit->kies(teKiezen, true);
    feitenpagina->toonMiniaturen();
    TFrmVensters::vernieuwVensters(eVenstersoort::onderhoud);
}
