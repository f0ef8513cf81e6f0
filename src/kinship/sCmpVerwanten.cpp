/*
 * Shows the relatives of one person, the two lines that join him and a chosen relative to their
 * common ancestor, and his life course, in four grids. A request starts a worker thread; when that
 * is done, its result is completed, moved to the lists on display and drawn. The grids get their
 * texts by row through callbacks that read those lists, with row 0 as the heading, so a change of
 * the lists must be followed by a refresh.
 */
#include "kinship/sCmpVerwanten.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/nsEigenschappen.h"
#include "database/nsLijstHelper.h"
#include "kinship/clsKinCode.h"
#include "kinship/vensters/verwantenrooster.h"
#include "platform/tColor.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/nsStringtool.h"
#include "services/vensters/nsStyle.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sCmpVerwanten.h"
#include <QHeaderView>

using namespace Qt::StringLiterals;
using namespace Verwantenrooster;
using NsProgrammaSettings::MainScreen;

namespace
{
constexpr int voortgangNa = 150; // milliseconds; a bar that shows for every person would only flicker

QString kop(int kolom, const QString& eerste)
{
    return u"<FONT>"_s + ClsVertaler::vertaal(kolom == 0 ? eerste : u"Persoon"_s) + u"</FONT>"_s;
}

QString alsZekerheidGetoond(const QString& beeld)
{
    // The setting is read at each call, so a change of it shows at the next drawing.
    return PreferencesScreenMain.ShowReliability ? beeld : QString();
}

QString codetekst(const StructPersoonNummering& nummering)
{
    return ClsKinCode(nummering.primair, nummering.secundair).tekst();
}

// A line is shown from the common ancestor down. -1 for a row without an entry.
int ingangOpRij(const ClsAfstammingsLijst& lijn, int rij)
{
    // With 3 entries, row 1 gives entry 2, the ancestor, and row 3 gives entry 0; row 0 and row 4
    // give -1.
    return rij >= 1 && rij <= lijn.kwartierLijstAantal() ? lijn.kwartierLijstAantal() - rij : -1;
}

QString GrdVerwantenLeftGetDisplText(const ClsAfstammingsLijst& lijn, int kolom, int rij)
{
    const int i = ingangOpRij(lijn, rij);
    if (i < 0)
        return rij == 0 ? kop(kolom, u"Kwartier"_s) : QString();
    const std::uint32_t id = lijn.kwartierLijstId(i);
    const QString tekst = kolom == 0 ? alsZekerheidGetoond(lijnbeeld(lijn, i)) + u"<FONT>"_s +
                                           QString::number(lijn.kwartierLijstNummer(i))
                                     : kleurHtml(id) + persoonHtml(id);
    return rij == 1 ? u"<b>"_s + tekst + u"</b></FONT>"_s : tekst + u"</FONT>"_s;
}

// Sets a grid to its entries plus the heading row. The refresh is needed even when the number of
// rows stays the same, because the texts behind them may be new.
void vul(Rooster* rooster, int aantal)
{
    if (rooster->aantalRijen() != aantal + 1)
        rooster->zetAantalRijen(aantal + 1);
    rooster->vernieuw();
    rooster->setFocusPolicy(aantal > 0 ? Qt::StrongFocus : Qt::ClickFocus); // Tab passes an empty one over
}

// breedte refers to the setting itself, so writing to it changes what is kept.
struct EersteKolom {
    Rooster* rooster;
    Instellingen::Getal& breedte;
    QString langste; // fits, like the heading, until the user chooses another width
};

// bindRoosters() and zetKolommen() both go through this list, so a grid gets its width saved and
// restored from the same setting.
std::vector<EersteKolom> eersteKolommen(const Ui::CmpVerwanten& ui, Rooster* levensloop, const QString& leeftijd = {})
{
    return {{ui.GrdVerwanten, MainScreen.RelationshipWidth, {}},
            {ui.GrdVerwantenLeft, MainScreen.RelationshipLeftColumnWidth, {}},
            {ui.GrdVerwantenRight, MainScreen.RelationshipRightColumnWidth, {}},
            {levensloop, MainScreen.ChronologyColumnWidth, leeftijd}};
}
} // namespace

TCmpVerwanten::TCmpVerwanten(QWidget* ouder, Rooster* levensloop)
    : QWidget(ouder), ui(std::make_unique<Ui::CmpVerwanten>()), GrdLevensloop(levensloop)
{
    ui->setupUi(this);
    bindRoosters();
    ui->splVerwanten->onthoudIn(MainScreen.RelationshipPanelTop);
    ui->splVerwanten->setMinimumWidth(1); // a long kinship in the heading does not widen the page
    connect(ui->splVerwantschapslijn, &QSplitter::splitterMoved, this,
            [](int plaats) { MainScreen.RelationshipLeftWidth = plaats; });
    // Person 0 stops a running search and empties the lists, so nothing of the closed tree stays
    // on display.
    connect(&boomsignalen(), &Boomsignalen::stamboomSluit, this,
            veilig("TCmpVerwanten::stamboomSluit", [this] { toonVerwantenTab(0); }));
    toonVerwantenEnLevensloop();
}

TCmpVerwanten::~TCmpVerwanten()
{
    blockSignals(true); // the worker reports its progress once more while it is stopped
}

void TCmpVerwanten::bindRoosters()
{
    for (const EersteKolom& kolom : eersteKolommen(*ui, GrdLevensloop)) {
        richtIn(kolom.rooster, 2);
        // The captures are the grid and the address of the setting, not the list element, which is
        // gone after the loop. The width is stored without the scale factor; zetKolommen() applies
        // it again.
        connect(kolom.rooster, &Rooster::kolombreedteGewijzigd, this,
                [rooster = kolom.rooster, breedte = &kolom.breedte] {
                    *breedte = qRound(rooster->kolombreedte(0) / NsStyle::geefSchaalfactor());
                });
    }
    ui->GrdVerwanten->onTekst = [this](int kolom, int rij) { return GrdVerwantenGetDisplText(kolom, rij); };
    ui->GrdVerwanten->onSleutel = [this](int rij) { return verwanten.geefPersoon(rij - 1).idGet(); };
    metPersonen(ui->GrdVerwanten, [this](int rij) { return verwanten.geefPersoon(rij - 1).idGet(); });
    connect(ui->GrdVerwanten, &Rooster::rijGekozen, this,
            veilig("TCmpVerwanten::toonVerwantschapslijn", [this] { toonVerwantschapslijn(); }));
    // Both grids share their functions and differ in the line they point to. The callbacks hold
    // the addresses of the two members, so toonVerwantschapslijn() can simply assign new lines to
    // them.
    for (const auto& paar : {std::pair{ui->GrdVerwantenLeft, &lijnLinks}, {ui->GrdVerwantenRight, &lijnRechts}}) {
        const ClsAfstammingsLijst* lijn = paar.second;
        paar.first->onTekst = [lijn](int kolom, int rij) { return GrdVerwantenLeftGetDisplText(*lijn, kolom, rij); };
        const auto persoonOp = [lijn](int rij) {
            const int i = ingangOpRij(*lijn, rij);
            return i < 0 ? 0 : lijn->kwartierLijstId(i);
        };
        paar.first->onSleutel = persoonOp;
        metPersonen(paar.first, persoonOp);
    }
    GrdLevensloop->onTekst = [this](int kolom, int rij) { return GrdLevensloopGetDisplText(kolom, rij); };
    // One person can have several rows in the life course, so the key takes in texts of the row
    // beside his number.
    GrdLevensloop->onSleutel = [this](int rij) {
        const ClsLevensloop* regel = levensloopregel(rij);
        return regel ? Rooster::Sleutel(regel->persoonId, regel->tekst1 + regel->tekst3) : Rooster::Sleutel();
    };
    metPersonen(GrdLevensloop, [this](int rij) { return levensloopregel(rij) ? levensloopregel(rij)->persoonId : 0; });
}

void TCmpVerwanten::zetKolommen()
{
    const auto smaller = [this](const QString& een, const QString& ander) {
        return fontMetrics().horizontalAdvance(een) < fontMetrics().horizontalAdvance(ander);
    };
    // Compares widths in pixels, not numbers of characters. An empty life course gives end(),
    // which must not be read.
    const auto leeftijd = std::ranges::max_element(levensloop, smaller, &ClsLevensloop::leeftijd);
    for (const EersteKolom& kolom :
         eersteKolommen(*ui, GrdLevensloop, leeftijd == levensloop.end() ? QString() : leeftijd->leeftijd)) {
        int breedte = NsStyle::schaal(int(kolom.breedte));
        // A setting at its default means that the user chose nothing, and the column then widens
        // to its heading and its longest text. A chosen width is kept even when the text does not
        // fit.
        if (kolom.breedte == kolom.breedte.standaardwaarde())
            breedte = std::max({breedte, kolom.rooster->horizontalHeader()->sectionSizeHint(0),
                                fontMetrics().horizontalAdvance(kolom.langste + u' ') + NsStyle::schaal(12)});
        kolom.rooster->zetKolombreedte(0, std::max(breedte, 1));
        kolom.rooster->zetRekkolom(1);
        kolom.rooster->zetKleuren(naarQColor(TColor(PreferencesScreen.ColorSelection)),
                                  naarQColor(TColor(PreferencesScreen.ColorFrame)));
    }
}

void TCmpVerwanten::deelIn()
{
    zetKolommen();
    ui->splVerwanten->deelIn();
    const int totaal = ui->splVerwantschapslijn->width();
    const Instellingen::Getal& gekozen = MainScreen.RelationshipLeftWidth;
    // Without a choice the two lines share the width equally: 600 gives 300 and 300. A choice
    // wider than the whole leaves the right side its minimum of 1.
    const int links = gekozen == gekozen.standaardwaarde() ? totaal / 2 : int(gekozen);
    ui->splVerwantschapslijn->setSizes({std::max(1, links), std::max(1, totaal - links)});
}

void TCmpVerwanten::showEvent(QShowEvent* gebeurtenis)
{
    // The division depends on the actual width of the splitter, so it is made again at each
    // showing.
    QWidget::showEvent(gebeurtenis);
    deelIn();
}

// ---- the search

void TCmpVerwanten::toonVerwantenTab(std::uint32_t id)
{
    // A running search must end first, since the new one uses the same gevonden, timer and
    // progress flag.
    if (isBezig())
        stopZoeken(false);
    zetKolommen();
    // For the same person the old lists stay on display while the search runs again. For another
    // one they are emptied at once, so that his page does not show the relatives of somebody else.
    if (std::exchange(persoonId, id) != id) {
        verwanten.leegmaken();
        levensloop.clear();
        woorden.reset();
        toonVerwantenEnLevensloop();
    }
    if (id == 0 || !Database)
        return;
    // Started before the thread, because the progress callback measures against it.
    zoektijd.start();
    const auto verwantenVoortgang = [this](int maximum, int positie) {
        if (!zoektijd.hasExpired(voortgangNa))
            return;
        // Remembers that a bar was asked for, so that stopZoeken() reports the end of one just
        // when there was a beginning.
        voortgangGemeld = true;
        Q_EMIT voortgang(maximum, positie);
    };
    thread.start(*Database, id, gevonden, unsigned(NsEigenschappen::waarden.MaxMainScreen), verwantenVoortgang,
                 veilig("TCmpVerwanten::verwantenGereed", [this] { verwantenGereed(); }));
}

void TCmpVerwanten::stopZoeken(bool klaar)
{
    thread.stop(klaar);
    if (std::exchange(voortgangGemeld, false))
        Q_EMIT voortgangKlaar();
}

void TCmpVerwanten::verwantenGereed()
{
    const bool afgebroken = thread.worker()->Terminated(); // because the tree is closed or read again
    stopZoeken(true);
    if (afgebroken || !Database)
        return;
    // The order matters: the relatives by marriage must be in the set before the life course is
    // made from it, and the entries without a number may go only after that.
    voegAanverwantenToe(*Database, persoonId, unsigned(NsEigenschappen::waarden.MaxMainScreen), gevonden);
    levensloop = maakLevensloop(*Database, Database->geefPersoon(persoonId), gevonden);
    gevonden.verwijderZonderNummering(); // those served the life course only
    gevonden.sorteer();
    // Leaves gevonden empty for the next search.
    verwanten = std::exchange(gevonden, {});
    // Filled together with verwanten and emptied together with it in toonVerwantenTab(). The
    // functions that show a relative rely on this and use woorden without a test.
    woorden.emplace(*Database, persoonId);

    toonVerwantenEnLevensloop();
}

// ---- showing what was found

std::uint32_t TCmpVerwanten::gekozenVerwant() const
{
    return verwanten.geefPersoon(ui->GrdVerwanten->huidigeRij() - 1).idGet();
}

void TCmpVerwanten::toonVerwantenEnLevensloop()
{
    // The number appears once a search is complete, so a person without relatives shows (0) and
    // one still being searched shows no number.
    ui->PnlVerwantschap->setTitle(ClsVertaler::vertaal(u"Verwanten"_s) +
                                  (woorden ? u" (%1)"_s.arg(verwanten.aantal()) : QString()));
    vul(GrdLevensloop, int(levensloop.size()));
    zetKolommen();
    ui->GrdVerwanten->ververs(std::size_t(verwanten.aantal()));
    vul(ui->GrdVerwanten, verwanten.aantal());
    // The chosen row may now hold another relative or none, so the lines are made anew.
    toonVerwantschapslijn();
}

void TCmpVerwanten::toonVerwantschapslijn()
{
    QString titel = ClsVertaler::vertaal(u"Verwantschapslijn"_s);
    // Emptied first, so that without a chosen relative or an open tree both grids end up with
    // their heading alone.
    lijnLinks = lijnRechts = {};
    if (const ClsPersoon& verwant = verwanten.geefPersoonMetId(gekozenVerwant()); verwant.idGet() && Database) {
        // One object for both lines, so the parents they share are read once. It is local because
        // its cache must not outlive a change of the tree.
        const ClsOuders ouders(*Database);
        // Each line starts at its own person and goes to the same ancestor. For a father's brother
        // with the numbers 4 and 2, the left one leads to the father's father and the right one to
        // the father of that brother.
        lijnLinks = {ouders, persoonId, verwant.referentieNummering().primair};
        lijnRechts = {ouders, verwant.idGet(), verwant.referentieNummering().secundair};
        if (const QString woord = woorden->van(verwant, true).trimmed(); !woord.isEmpty())
            titel += u": "_s + woord;
    }
    ui->PnlVerwantschapslijn->setTitle(titel);
    vul(ui->GrdVerwantenLeft, lijnLinks.kwartierLijstAantal());
    vul(ui->GrdVerwantenRight, lijnRechts.kwartierLijstAantal());
    // Row 0 is the heading, so the ancestor in row 1 becomes the current one.
    ui->GrdVerwantenLeft->zetHuidigeRij(1);
    ui->GrdVerwantenRight->zetHuidigeRij(1);
}

QString TCmpVerwanten::GrdVerwantenGetDisplText(int kolom, int rij) const
{
    if (rij == 0)
        return kop(kolom, u"Primaire KinCode"_s);
    const ClsPersoon& verwant = verwanten.geefPersoon(rij - 1);
    // A row without a relative gives a person with number 0 and stays blank.
    if (verwant.idGet() == 0)
        return {};
    if (kolom == 0)
        return alsZekerheidGetoond(NsLijstHelper::beeldHtml(int(verwant.zekerheid()))) + u"<FONT>"_s +
               codetekst(verwant.referentieNummering()) + u"  "_s + codetekst(verwant.tweedeNummering()) + u"</FONT>"_s;
    const QString woord = woorden->van(verwant).trimmed();
    // The blank belongs to the word, so a relative for whom there is none starts directly with his
    // name.
    return kleurHtml(verwant.idGet()) + (woord.isEmpty() ? woord : woord + u' ') + persoonHtml(verwant.idGet()) +
           u"</FONT>"_s;
}

const ClsLevensloop* TCmpVerwanten::levensloopregel(int rij) const
{
    // Null for the heading and for rows past the end; the callers test for it.
    return rij >= 1 && rij <= int(levensloop.size()) ? &levensloop[std::size_t(rij - 1)] : nullptr;
}

QString TCmpVerwanten::GrdLevensloopGetDisplText(int kolom, int rij) const
{
    if (rij == 0)
        return kop(kolom, u"Leeftijd"_s);
    const ClsLevensloop* regel = levensloopregel(rij);
    if (!regel || !Database)
        return {};
    if (kolom == 0)
        return NsStringtool::naarHtml(regel->leeftijd) + u' ';
    // The life course keeps the number of the person, so his colour and symbols are looked up in
    // the tree at each drawing. That is why the row stays blank when no tree is open.
    const ClsPersoon persoon = Database->geefPersoon(regel->persoonId);
    QStringList woorden = {regel->tekst1, regel->tekst2, regel->tekst3};
    woorden.removeAll(QString()); // a child may have no name
    return alsZekerheidGetoond(NsLijstHelper::beeldHtml(int(regel->zekerheid))) + NsLijstHelper::kleurHtml(persoon) +
           woorden.join(u' ') + NsLijstHelper::symbolenHtml(persoon, false) + u"</FONT>"_s;
}
