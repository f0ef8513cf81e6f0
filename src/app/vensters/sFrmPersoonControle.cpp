/*
 * Builds the menu commands for checking data and for maintaining texts, and holds the handlers
 * behind them. bouwControle registers the commands, each with a condition on Toestand that decides
 * when it can be used. The handlers begin by storing the field that is being edited, so that the
 * check or the maintenance window works on what the user last typed. Maintenance windows report
 * back by signals: they ask the main window to store a field, or to go to the person and the tab
 * page that belong to a result.
 */
#include "check/clsControleerGegevens.h"
#include "check/overzichten.h"
#include "check/sDlgWizardControle.h"
#include "check/sFrmControle.h"
#include "check/sFrmOnderhoud.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/vensters/veilig.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sFrmPersoon.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
// In the order of onderhoudssoorten().
constexpr const char* menukeuzen[] = {
    "Code1",      "Voorenroepnaam1", "Tussenvoegsel1", "Achternaam1",     "Vermeld1",           "Straat1",
    "Plaats1",    "Land1",           "Heerlijkheid1",  "Onderscheiding1", "Predikaat1",         "Title1",
    "Opleiding1", "Beroep1",         "mitFunctie",     "Religie1",        "Oorzaakoverlijden1", "Redenscheiding1",
    "Uitzoeken4", "Bronnen1",        "Notities1",      "Categorie1",      "Diversen1",          "Groepen1"};

// The position in onderhoudssoorten() of the list that a field of the main window takes its text from.
std::optional<int> soortVanVeld(const QString& code)
{
    // The keys are the object names of the widgets, several in one string with a space between
    // them. The string is split and whole names are compared, so _BURIPLAC does not also match a
    // longer name such as _BURIPLAC2.
    static const std::map<eKwistelbestand, QString> velden = {
        {kbCode, u"_CODE"_s},
        {kbVoornaam, u"_NAMEFIRS _NAMENICK"_s},
        {kbTussenvoegsel, u"_NAMEPREF"_s},
        {kbAchternaam, u"_SURN"_s},
        {kbPlaats,
         u"_BIRTPLAC _BAPTPLAC _DEATPLAC _BURIPLAC _RELAPLAC _MARLPLAC _MARCPLAC _DIVPLAC _BURIPLAC2 _BAPTPLAC2"_s},
        {kbOorzaakOverlijden, u"_DEATCAUS"_s},
        {kbRedenScheiding, u"_DIVREAS"_s},
        {kbUitzoeken, u"_INQUVAR1CAT _INQUVAR2CAT _INQUVAR3CAT"_s},
        {kbBron, u"_BIRTSOUR _BIRRSOUR _BAPTSOUR _RELASOUR _MARLSOUR _MARCSOUR _DIVSOUR _DEATSOUR _BURISOUR"_s},
        {kbNotitie, u"_NOTE _BIRTNOTE _RELANOTE _DEATNOTE _PERMNOTE"_s},
        {kbMateriaalTekst, u"_PHOTTITL"_s}};
    // The answer is a position and not the list itself, because kiesSoort and the menu both count
    // in onderhoudssoorten(). For _NAMENICK the loop stops at the first kind whose lijst is
    // kbVoornaam. Kinds without a row in the map are passed over.
    const auto soorten = onderhoudssoorten();
    for (std::size_t i = 0; i < soorten.size(); ++i)
        if (const auto rij = velden.find(soorten[i].lijst);
            rij != velden.end() && rij->second.split(u' ').contains(code))
            return int(i);
    // Also for a field that takes its text from no list; the caller then starts with the first
    // kind.
    return std::nullopt;
}

// The pages on which the fields stand, the outer one first, by the codes of tekstvelden.h.
const std::pair<QList<std::uint32_t>, QList<const char*>> veldpaginas[] = {
    {{3, 25, 26, 69, 96, 104, 105, 106}, {"TabPersoon"}},
    {{1, 16, 18, 34, 38, 70}, {"TabGeboorte"}},
    {{8, 10, 72, 74, 76, 77, 115}, {"TabOverlijden"}},
    {{71, 93, 132, 133, 273}, {"TabPersHuwelijk", "TabTHHKHuwelijk"}},
    {{275, 276}, {"TabPersHuwelijk", "TabTHHOndertrouw"}},
    {{279, 280, 284}, {"TabPersHuwelijk", "TabTHHOntbintenis"}},
    {{143, 144, 145, 147, 148, 150, 151, 152, 153, 154, 156, 157, 158, 159}, {"TabFeit"}},
    {{259, 260, 261}, {"TabDiversen"}}};

// Looks up each page by name and asks every tab widget whether it holds that page; indexOf gives
// -1 in those that do not. Code 275 thus first opens TabPersHuwelijk and then TabTHHOndertrouw
// within it. A hidden or disabled tab is left alone, and a code that is in no row changes nothing.
void toonPaginaVanVeld(const QWidget& venster, std::uint32_t veldcode)
{
    for (const auto& [codes, paginas] : veldpaginas) {
        if (!codes.contains(veldcode))
            continue;
        for (const char* naam : paginas)
            for (auto* boek : venster.findChildren<QTabWidget*>())
                if (const int i = boek->indexOf(venster.findChild<QWidget*>(QLatin1String(naam)));
                    i >= 0 && boek->isTabVisible(i) && boek->isTabEnabled(i))
                    boek->setCurrentIndex(i);
    }
}

// ---- the data check

void MenuStamboomControleerClick(TFrmPersoon& hoofdvenster)
{
    hoofdvenster.veldVastleggen();
    {
        // The inner block ends the life of the wizard before the main window is refreshed.
        TDlgWizardControle wizard(&hoofdvenster);
        wizard.instellingenNaarScherm();
        wizard.ShowModal();
    }
    hoofdvenster.vensterVernieuwen();
}

void MenuPersoonControleerClick(TFrmPersoon& hoofdvenster)
{
    hoofdvenster.veldVastleggen();
    // No test for null is needed here: the command is enabled only when s.huidig holds.
    const std::uint32_t id = huidigePersoon->persoonId;
    const QString tekst = ClsControleerGegevens(*Database).controleerPersoon(id);
    hoofdvenster.vensterVernieuwen(); // he may have been marked as deceased
    // An empty text has two causes, no faults or no checks chosen, and the user must be able to
    // tell them apart.
    if (tekst.isEmpty())
        return toonInformatie(ClsControleerGegevens::isIetsGekozen()
                                  ? u"Er zijn geen fouten gevonden."_s
                                  : u"Er is nog niet gekozen wat Kwistel moet controleren. Doe dat eerst bij Stamboom "
                                    "- Controleer gegevens."_s);
    const ClsControleRegel regel{id, 0, 0, tekst};
    // The log gets the line as zonderNamen returns it, with the parts joined by commas; the window
    // below shows the full text.
    Logboek::schrijfLogregel(u"Controle persoon [%1]: "_s.arg(id) + Overzichten::zonderNamen(regel).join(u", "_s));
    haalNaarVoren(new TFrmControle(&hoofdvenster, {regel}));
}

// ---- text maintenance

void volgOnderhoud(TFrmPersoon& hoofdvenster, TFrmOnderhoud* venster)
{
    // Must run once for each window. A second round of connections would make every request arrive
    // twice, so toonOnderhoud calls it only for a window it has just made.
    QObject::connect(venster, &TFrmOnderhoud::vastleggenGevraagd, &hoofdvenster, &TFrmPersoon::veldVastleggen);
    QObject::connect(
        venster, &TFrmOnderhoud::veldGevraagd, &hoofdvenster,
        veilig("TFrmOnderhoud::gaNaarResultaat", [&hoofdvenster](std::uint32_t id, std::uint32_t veldcode) {
            // The person comes first, since the tabs that can be shown may depend on who is on the
            // screen.
            hoofdvenster.gaNaarPersoon(id);
            toonPaginaVanVeld(hoofdvenster, veldcode);
        }));
    QObject::connect(venster, &TFrmOnderhoud::titelGewijzigd, &hoofdvenster, [] {
        if (FrmVensters)
            FrmVensters->zetTitels(aantalProgrammaKopieen > 1);
    });
}

// Reuses the one window that vensterverwijzingen knows, whichever kind is asked for, and switches
// it to that kind.
void toonOnderhoud(TFrmPersoon& hoofdvenster, int soort)
{
    hoofdvenster.veldVastleggen();
    // Has to be asked before zoekOfMaak, because after that call the window exists in either case.
    const bool isNieuw = !vensterverwijzingen.zoek(eVenstersoort::onderhoud);
    auto* venster = vensterverwijzingen.zoekOfMaak<TFrmOnderhoud>(eVenstersoort::onderhoud, &hoofdvenster);
    if (isNieuw)
        volgOnderhoud(hoofdvenster, venster);
    venster->kiesSoort(soort);
    haalNaarVoren(venster);
}

// Opens a separate window at each call, outside vensterverwijzingen, for the field that has the
// focus. Several can therefore be open beside the shared one of toonOnderhoud.
void Onderhoud1Click(TFrmPersoon& hoofdvenster)
{
    // The focus is read before veldVastleggen and before a new window exists, as either may move
    // it.
    const QWidget* const veld = hoofdvenster.focusWidget();
    const std::optional<int> soort = veld ? soortVanVeld(veld->objectName()) : std::nullopt;
    hoofdvenster.veldVastleggen();
    auto* venster = new TFrmOnderhoud(&hoofdvenster);
    // Nobody else keeps this window for later use, so closing it must also free it.
    venster->naSluiten = ClsVensterbasis::Sluitactie::geefVrij;
    QObject::connect(&boomsignalen(), &Boomsignalen::stamboomSluit, venster,
                     &QObject::deleteLater); // also when it is only hidden
    volgOnderhoud(hoofdvenster, venster);
    venster->kiesSoort(soort.value_or(0));
    // The condition is soort, not memo: a field without a list gives no search text. A memo gives
    // only its first line, another widget its "text" property.
    if (const auto* memo = qobject_cast<const QPlainTextEdit*>(veld); soort)
        venster->zetZoektekst(memo ? memo->toPlainText().section(u'\n', 0, 0) : veld->property("text").toString());
    haalNaarVoren(venster);
}
} // namespace

void TFrmPersoon::bouwControle()
{
    constexpr auto schrijfbaar = [](const Toestand& s) { return s.personen && !s.alleenLezen; };
    voegOpdrachtenToe("MenuStamboom", "Alletabsverwijderen1",
                      {{"MenuStamboomControleer", u"&Controleer gegevens... ", "Ctrl+Shift+C", "controle",
                        MenuStamboomControleerClick, schrijfbaar},
                       lijn});
    voegOpdrachtenToe("MenuPersoon", nullptr,
                      {lijn,
                       {"MenuPersoonControleer", u"&Controleer gegevens", "Ctrl+Alt+C", "controle",
                        MenuPersoonControleerClick, [](const Toestand& s) {
                            // The order of the tests matters: s.huidig guards the use of
                            // huidigePersoon after it.
                            return s.huidig && !s.alleenLezen && !huidigePersoon->persoon.nietControlerenGet();
                        }}});

    // Placed by the name of MenuStamboomControleer, which is why that command is added earlier.
    voegMenuToe("Onderhoud1", u"&Onderhoud", "MenuStamboom", "MenuStamboomControleer");
    voegOpdrachtenToe(
        "Onderhoud1", nullptr,
        {{"Huidigeveld1", u"Huidige veld...", "Ctrl+Shift+O", nullptr, Onderhoud1Click, schrijfbaar}, lijn});
    // Counts along with onderhoudssoorten() to find the name in menukeuzen, and goes into the
    // handler by value. A new kind therefore needs a name at the same position in menukeuzen, or
    // the later commands get the wrong names.
    int index = 0;
    for (const Onderhoudssoort& soort : onderhoudssoorten()) {
        const std::u16string bijschrift = soort.naam + std::u16string(u"...");
        voegOpdrachtenToe("Onderhoud1", nullptr,
                          {{menukeuzen[index], bijschrift.c_str(), nullptr, nullptr,
                            [index](TFrmPersoon& venster) { toonOnderhoud(venster, index); }, schrijfbaar}});
        ++index;
    }
    // Stands in no menu; it gives heropenMetStamboom a command to name. Maintenance.Last is read
    // when the command runs, so it opens the kind that was last recorded by then.
    voegOpdrachtenToe(
        nullptr, nullptr,
        {{"ActOnderhoudLaatste", u"Onderhoud", nullptr, nullptr,
          [](TFrmPersoon& venster) { toonOnderhoud(venster, NsProgrammaSettings::Maintenance.Last); }, schrijfbaar}});
    heropenMetStamboom(eVenstersoort::onderhoud, NsProgrammaSettings::Maintenance.Visible, "ActOnderhoudLaatste");
}
