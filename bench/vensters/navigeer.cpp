// How quick the main window is: `navigeer TREE`. From a click on a person, or from leaving a field, until the window is
// drawn, in milliseconds, and the work of the processor in it. One person gets a family of thirty children, another
// twenty photos of 24 megapixels, and the tree 20,000 media items. The last round has every tool window open. Nothing
// is saved. With the switch for online matching behind TREE, everybody waits in its queue; nothing is sent.
#include "app/vensters/sFrmPersoon.h"
#include "check/sFrmControle.h"
#include "database/bulkwijziging.h"
#include "database/groepsleden.h"
#include "database/nsEigenschappen.h"
#include "database/recordbestanden.h"
#include "kinship/sCmpVerwanten.h"
#include "lists/sFrmKalender.h"
#include "online/onlineGegevens.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "persons/fotogebeurtenissen.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/toepassing.h"
#include "selection/nsGroepen.h"
#include "selection/rubrieken.h"
#include "selection/sFrmZoekresultaat.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/sDlgVraag.h"
#include <QAction>
#include <QDir>
#include <QElapsedTimer>
#include <QEventLoop>
#include <QImage>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QTabWidget>
#include <QTemporaryDir>
#include <QTimer>
#include <algorithm>
#include <cstdio>
#include <ctime>
#include <random>

namespace
{
using namespace Qt::StringLiterals;

// Counts what is drawn, so that no time is told of a window that nobody could have seen.
struct Schilderteller : QObject {
    Schilderteller() { qApp->installEventFilter(this); }
    bool eventFilter(QObject*, QEvent* gebeurtenis) override
    {
        aantal += gebeurtenis->type() == QEvent::Paint;
        return false;
    }
    int aantal = 0;
};

template <class F> void meet(const char* naam, int keer, F doe)
{
    std::vector<double> tijden;
    std::clock_t werk = 0;
    int getekend = 0;
    for (int i = 0; i < keer; ++i) {
        const auto stap = doe(i); // what comes before the click
        QCoreApplication::processEvents();
        const Schilderteller teller;
        const std::clock_t begin = std::clock();
        QElapsedTimer klok;
        klok.start();
        stap();
        QCoreApplication::processEvents(); // layouts and painting
        tijden.push_back(double(klok.nsecsElapsed()) / 1e6);
        werk += std::clock() - begin;
        getekend += teller.aantal;
    }
    std::sort(tijden.begin(), tijden.end());
    std::printf("%s: %.1f, slowest %.1f, processor %.1f, parts drawn %d\n", naam, tijden[tijden.size() / 2],
                tijden.back(), double(werk) * 1e3 / CLOCKS_PER_SEC / keer, getekend / keer);
    std::fflush(stdout);
}

std::vector<std::uint32_t> wieErZijn()
{
    std::vector<std::uint32_t> ids;
    for (const ClsPersoon* persoon : Database->personenlijst.allePersonen())
        ids.push_back(persoon->idGet());
    std::shuffle(ids.begin(), ids.end(), std::mt19937(1));
    return ids;
}

// Three partners, thirty children and ten witnesses.
void maakGrootGezin(const std::vector<std::uint32_t>& ids)
{
    ClsDatabase& boom = *Database;
    const std::uint32_t ouder = ids[0];
    for (std::uint32_t i = 1; i <= 3; ++i)
        boom.voegKoppelingToe({ouder, ids[i], ktPartner, 900'000'000 + i});
    for (std::uint32_t i = 0; i < 30; ++i)
        for (const std::uint32_t van : {ouder, ids[1 + i % 3]})
            boom.voegKoppelingToe({van, ids[10 + i], ktKind, 900'000'001 + i % 3});
    for (std::uint32_t i = 0; i < 10; ++i)
        boom.voegKoppelingToe({ouder, ids[50 + i], ktGetuigeGeboorte});
}

// The first twenty items are the photos of the first person; of the others every second file is missing.
void maakMateriaal(const std::vector<std::uint32_t>& ids)
{
    const QString map = qEnvironmentVariable("KWISTEL_MAP") + u"/materiaal/"_s;
    QDir().mkpath(map);
    NsEigenschappen::Waarden eigenschappen = NsEigenschappen::waarden;
    eigenschappen.Files = map;
    NsEigenschappen::vervang(eigenschappen);
    QImage foto(6000, 4000, QImage::Format_RGB32);
    std::generate_n(reinterpret_cast<std::uint32_t*>(foto.bits()), foto.width() * foto.height(),
                    [ruis = std::minstd_rand()]() mutable { return 0xFF806040 | (std::uint32_t(ruis()) & 0x1F1F1F); });
    foto.save(map + u"groot.jpg"_s, nullptr, 90);
    foto.scaled(60, 40).save(map + u"klein.jpg"_s);

    const Bulkwijziging bulk(*Database);
    Database->zetBestandsmodus(ClsBestandbasis::inGeheugen, false);
    for (std::size_t i = 0; i < 20'000; ++i) {
        const QString naam = u"foto %1.jpg"_s.arg(i);
        if (i < 20 || i % 2)
            QFile::link(map + (i < 20 ? u"groot.jpg"_s : u"klein.jpg"_s), map + naam);
        ClsMateriaalRecord item(Database->materiaalteksten.bewaarInvoer(naam));
        item.pad = item.id;
        item.type = mtFoto;
        ClsMateriaalJoinRecord koppeling;
        koppeling.MateriaalGebeurtenis = fgGeboorte;
        koppeling.GebeurtenisId = i < 20 ? ids[0] : ids[1 + i % (ids.size() - 1)];
        Database->voegMateriaalToe(koppeling.GebeurtenisId, itemPersoon, item, koppeling, false);
    }
    Database->zetBestandsmodus(ClsBestandbasis::opSchijf, true);
}

void meetMateriaal(TFrmPersoon& venster, const std::vector<std::uint32_t>& ids)
{
    maakMateriaal(ids);
    const auto naarFotos = [&](int i) {
        venster.gaNaarPersoon(ids[std::size_t(100 + i)]);
        return [&] { venster.gaNaarPersoon(ids[0]); };
    };
    meet("naar twintig grote foto's", 20, naarFotos);
    meet("naar de volgende foto", 19,
         [&](int) { return [&] { venster.actie("ToonVolgendGekoppeldBestand")->trigger(); }; });
    venster.findChild<QTabWidget*>(u"PageMain"_s)->setCurrentWidget(venster.findChild<QWidget*>(u"TabGeboorte"_s));
    meet("naar twintig miniaturen", 20, naarFotos);
    venster.actie("ActVensterMateriaal")->trigger();
    auto* lijst = venster.findChild<Rooster*>(u"GrdMateriaal"_s);
    lijst->window()->resize(1300, 700);
    lijst->setMinimumWidth(900); // all its columns are drawn
    meet("materiaallijst rollen", 100, [&](int i) { return [=] { lijst->zetBovensteRij(1 + i * 197); }; });
    meet("naar iemand, met de materiaallijst open", 50,
         [&](int i) { return [&, i] { venster.gaNaarPersoon(ids[std::size_t(200 + i)]); }; });
}

void meetVelden(TFrmPersoon& venster, const std::vector<std::uint32_t>& ids, int eerste)
{
    QApplication::setActiveWindow(&venster);
    for (const char* code : {"_SURN", "_BIRTDATE", "_BIRTPLAC", "_CODE"})
        meet(code, 20, [&](int i) {
            auto* veld = venster.findChild<QLineEdit*>(QLatin1String(code));
            venster.gaNaarPersoon(ids[i % 2 ? 0 : std::size_t(eerste + i)]);
            veld->setFocus();
            veld->selectAll(); // inserted over it, as typing does: a text that is only set isn't stored
            veld->insert(QLatin1String(code) == "_BIRTDATE"_L1 ? QString::number(1300 + eerste + i)
                                                               : u"Nieuw %1"_s.arg(eerste + i));
            return [veld] { veld->window()->setFocus(); };
        });
}

// The groups window and the search result list everybody.
void meetMetAlleVensters(TFrmPersoon& venster, const std::vector<std::uint32_t>& ids)
{
    ClsConditieData iedereen = standaardZoekregel();
    const std::uint32_t groep =
        NsGroepen::maakGroep(*Database, u"Iedereen"_s, grRegels, {NsGroepen::alsConditie(iedereen)});
    Mystery.ShowDebugger = true;
    myHeritageMonitor = true;
    venster.findChild<QTabWidget*>(u"PageMain"_s)->setCurrentIndex(0);
    venster.menuStatusBijwerken();
    for (const char* opdracht :
         {"ActVensterPersonenlijst", "ActVensterSamenvatting", "ActVensterKalender", "ActVensterVerwantschap",
          "ActVensterGroep", "ActVensterMateriaal", "ActVensterRapporten", "MenuExtraNotities", "Achternaam1",
          "MitDebugvenster", "MitMyHeritageMonitor", "ActVensterVenster", "ActBestandZoekStambomen"})
        venster.actie(opdracht)->trigger();
    auto* resultaat = new TFrmZoekresultaat(&venster);
    resultaat->vulLijst(ids);
    resultaat->show();
    (new TFrmControle(&venster, std::vector<ClsControleRegel>(1000, {ids[0], 0, 0, u"Naam\r\nBevinding"_s})))->show();
    const QWidgetList vensters = QApplication::topLevelWidgets();
    std::printf("met %d vensters open, en een groep van %zu:\n",
                int(std::count_if(vensters.begin(), vensters.end(), std::mem_fn(&QWidget::isVisible))),
                geefPersonenInGroep(*Database, groep).size());
    QApplication::setActiveWindow(&venster);
    // The windows get a second to appear; otherwise their first drawing would be counted as part of the first step.
    QEventLoop verschijnen;
    QTimer::singleShot(1000, &verschijnen, &QEventLoop::quit);
    verschijnen.exec();
    meet("naar iemand", 100, [&](int i) { return [&, i] { venster.gaNaarPersoon(ids[std::size_t(100 + i)]); }; });
    meetVelden(venster, ids, 450);
}

// Those whom the first clicks go to are left out, so that these clicks store somebody who was never asked for.
void vulOnlineWachtrij(TFrmPersoon& venster, const std::vector<std::uint32_t>& ids)
{
    Database->personenlijstvensterActief = true; // holds the requests back
    PreferencesOnlineServices.UseOnlineServices = true;
    PreferencesOnlineServices.UseMyHeritage = true;
    PreferencesOnlineServices.PrivacyFilter = false;
    venster.instellingenToepassen(PreferencesMain.FontSize, true);
    Database->zetBestandsmodus(ClsBestandbasis::inGeheugen, false);
    std::size_t aantal = 0;
    for (std::size_t i = 300; i < ids.size(); ++i)
        aantal += Database->voegOnlineVerzoekToe(ids[i], orGewijzigd, ovZelf);
    Database->zetBestandsmodus(ClsBestandbasis::opSchijf, true);
    std::printf("in de online wachtrij: %zu\n", aantal);
}

// Ends at once: what a session that crashed left beside the tree stays there, for the program to find.
[[noreturn]] void stop(const QString& reden)
{
    std::fprintf(stderr, "navigeer: %s\n", qPrintable(reden));
    QDir(qEnvironmentVariable("KWISTEL_MAP")).removeRecursively();
    std::_Exit(1);
}

void meetVenster()
{
    if (programmaStart) { // opening the tree lets events through
        if (const auto* melding = qobject_cast<TDlgVraag*>(QApplication::activeModalWidget())) // for nobody to answer
            stop(melding->findChild<QPlainTextEdit*>()->toPlainText());
        QTimer::singleShot(100, meetVenster);
        return;
    }
    if (!Database)
        stop(u"geen stamboom"_s);
    if (Database->isGewijzigd())
        stop(u"er staan nog wijzigingen van een vorige keer"_s);
    TFrmPersoon& venster = *FrmPersoon;
    QApplication::setActiveWindow(&venster);
    PreferencesScreenMain.ShowPersons = true;
    venster.vensterVernieuwen();
    const std::vector<std::uint32_t> ids = wieErZijn();
    std::printf("personen: %zu\n", ids.size());
    maakGrootGezin(ids);
    if (onlineSchakelaar)
        vulOnlineWachtrij(venster, ids);

    const auto ga = [&](std::uint32_t id) { return [&venster, id] { venster.gaNaarPersoon(id); }; };
    meet("naar iemand", 200, [&](int i) { return ga(ids[std::size_t(100 + i)]); });
    meet("naar een groot gezin", 50, [&](int i) {
        venster.gaNaarPersoon(ids[std::size_t(100 + i)]);
        return ga(ids[0]);
    });
    meet("naar een kind daarvan", 30, [&](int i) {
        venster.gaNaarPersoon(ids[0]);
        return ga(ids[std::size_t(10 + i)]);
    });
    auto* verwanten = venster.findChild<TCmpVerwanten*>();
    auto* paginas = venster.findChild<QTabWidget*>(u"PageMain"_s);
    paginas->setCurrentWidget(verwanten->parentWidget());
    meet("naar iemand, tot zijn verwanten er staan", 200, [&](int i) {
        return [&, i] {
            venster.gaNaarPersoon(ids[std::size_t(100 + i)]);
            while (verwanten->isBezig())
                QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        };
    });
    paginas->setCurrentIndex(0);
    meet("kalender openen", 5, [&](int) {
        delete venster.findChild<TFrmKalender*>();
        return [&] { venster.actie("ActVensterKalender")->trigger(); };
    });
    delete venster.findChild<TFrmKalender*>();
    meetVelden(venster, ids, 400);
    meetMateriaal(venster, ids);
    meetMetAlleVensters(venster, ids);
    Database->zetGewijzigd(false);
    venster.sluitBestandMetVraag(false);
    QCoreApplication::exit(); // quit() would ask whether the program may end
}
} // namespace

int main(int argc, char** argv)
{
    const QTemporaryDir map;
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("KWISTEL_MAP", map.path().toLocal8Bit());
    qputenv("HOME", map.path().toLocal8Bit());
    Toepassing toepassing(argc, argv);
    if (argc < 2) {
        std::puts("navigeer TREE");
        return 1;
    }
    programmaStart = true;
    QTimer::singleShot(0, meetVenster);
    return startKwistel(toepassing.arguments().mid(1));
}
