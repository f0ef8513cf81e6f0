/*
 * Builds the main window, divides its room and shows the current person in it. The constructor
 * makes the parts, after which `FormShow` puts window, panels and splitters in the places that
 * `MainScreen` holds. Dragging a divider writes the new sizes into `MainScreen`, and as long as a
 * width there is still a standard one, `FormResize` lets that part grow with the window.
 * `vensterVernieuwen` stores the field being edited, reads the person again and leaves the showing
 * to `vensterOpbouwen`. While the window is being built `StatusBar` is null, which the handlers
 * that may run too early test for.
 */
#include "sFrmPersoon.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/nsEigenschappen.h"
#include "database/records/clsPersoon.h"
#include "lists/sCmpPersonenlijst.h"
#include "online/sCmpOnline.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "persons/vensters/zweefsamenvatting.h"
#include "platform/buitenwereld.h"
#include "platform/programmakopieen.h"
#include "platform/tIniFile.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "sFrmVensters.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "services/programmahulp.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include "services/vensters/vensterplaats.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "storage/clsDatabaseHeader.h"
#include "ui_sFrmPersoon.h"
#include <QtWidgets>
#include <numeric>

using namespace Qt::StringLiterals;
using namespace NsProgrammaSettings;

namespace
{
// The splitter may not have its place yet, and would share out what it has now.
void zetEersteDeel(QSplitter* splitter, int eerste, int totaal)
{
    splitter->resize(totaal, splitter->height());
    verdeelSplitter(splitter, eerste, totaal);
    // When the window grows, Qt gives the extra width to the second part; the first changes only
    // when it is set again.
    splitter->setStretchFactor(0, 0);
    splitter->setStretchFactor(1, 1);
}

// The column of the family grows with the window until the user has dragged its divider.
constexpr int middenNaastLijst = 250; // its standard width beside the person list
bool middenGroeitMee()
{
    // `StandaardformaatHoofdschermClick` can set the 250 itself, so that value has to count as not
    // chosen too, or the column would stop growing after a reset.
    return MainScreen.PanelCenterWidth == MainScreen.PanelCenterWidth.standaardwaarde() ||
           MainScreen.PanelCenterWidth == middenNaastLijst;
}

// So does the person list beside it.
bool lijstGroeitMee()
{
    return MainScreen.PanelLeftWidth == MainScreen.PanelLeftWidth.standaardwaarde();
}

int lijstbreedte(int vensterbreedte)
{
    // A width the user dragged is in real pixels and is used as it is; only the standard one is
    // scaled. In a window of 1600 the list then gets at least 400.
    const int gekozen = MainScreen.PanelLeftWidth;
    return lijstGroeitMee() ? std::max(NsStyle::schaal(gekozen), vensterbreedte / 4) : gekozen;
}

// Of a panel with relatives: its heading and so many of them, whatever the font size.
int paneelhoogte(int rijen)
{
    // With rows of 20 and a scale of 1, three relatives need 4 * 21 + 5 = 89.
    return (1 + rijen) * (NsStyle::rijhoogte() + 1) + NsStyle::schaal(5); // with the lines between them
}

// Until the user chooses another width, all tool bars are in sight, whatever the font size.
void zetHoofdvensterOpPlaats(QWidget* venster, const QMainWindow* kader)
{
    int balkbreedte = 0;
    // `isHidden` and not `isVisible`: before the window is on the screen no bar is visible, but
    // only those switched off are hidden.
    for (const QToolBar* balk : kader->findChildren<QToolBar*>())
        balkbreedte += balk->isHidden() ? 0 : balk->sizeHint().width();
    // Once raised, the width differs from its default and counts as chosen from then on.
    if (MainScreen.ScreenWidth == MainScreen.ScreenWidth.standaardwaarde())
        MainScreen.ScreenWidth = std::max(int(MainScreen.ScreenWidth), balkbreedte);
    zetOpPlaats(venster, MainScreen, Plaatsvolgorde::linksBoven);
}

} // namespace

TFrmPersoon::TFrmPersoon(QWidget* eigenaar)
    : ClsVensterbasis(eigenaar), ui(std::make_unique<Ui::FrmPersoon>()), kader(new QMainWindow(this)),
      kopieen(std::make_unique<Programmakopieen>())
{
    setObjectName(u"FrmPersoon"_s);
    zetVenstersoort(eVenstersoort::hoofdvenster);
    resize(MainScreen.ScreenWidth, MainScreen.ScreenHeight);
    bouwVenster();
    bouwMenus();
    bouwKnoppenbalken();
    bouwBladwijzers();
    bouwStatusbalk();
    bouwOnderwerpen();
    // Comes after `bouwOnderwerpen`, because a subject can add a bar of its own to `balken`.
    knoppenbalkenToepassen();
    werkAf();
    zetVenstertitel();
    menuStatusBijwerken();
}

TFrmPersoon::~TFrmPersoon() = default;

void TFrmPersoon::bouwVenster()
{
    auto* indeling = new QVBoxLayout(this);
    indeling->setContentsMargins({});
    indeling->setSpacing(0);
    indeling->addWidget(kader);
    // A `QMainWindow` makes itself a separate window even when it has a parent; this flag puts it
    // inside the layout.
    kader->setWindowFlags(Qt::Widget);
    // Otherwise Qt offers its own menu for hiding tool bars on a right click.
    kader->setContextMenuPolicy(Qt::NoContextMenu);
    auto* midden = new QWidget;
    ui->setupUi(midden);
    setProperty("HelpContext", 10000000); // the contents page
    midden->setWindowTitle({});
    kader->setCentralWidget(midden);
    bouwPersoonpanelen();
    ui->imgLeeg->setPixmap(pictogram("kwistel", NsStyle::schaal(60)));

    personenlijst = new TCmpPersonenlijst(ui->PnlLinks);
    personenlijst->setProperty("HelpContext", 10020000);
    ui->indelingLinks->addWidget(personenlijst);
    personenlijst->verbergBalk();
    volgPersonenlijst(personenlijst);
    connect(ui->PageMain, &QTabWidget::currentChanged, this,
            veilig("TFrmPersoon::PageMainChange", [this](int pagina) { PageMainChange(pagina); }));
    // `currentChanged` is silent when the user clicks the tab that is already open, so the click
    // has its own signal. Qt sends it before the page changes; queued, it enters the page that was
    // clicked and not the one before it.
    connect(ui->PageMain, &QTabWidget::tabBarClicked, this,
            veilig("TFrmPersoon::PageMainChange", [this] { betreedPagina(); }), Qt::QueuedConnection);

    // For the only divider of two parts, its position is the width of the first. Qt sends this
    // signal for a drag and not for `setSizes`, so laying out the window doesn't make a standard
    // width look like a chosen one.
    connect(ui->Splitter2, &QSplitter::splitterMoved, this, [](int plaats) { MainScreen.PanelLeftWidth = plaats; });
    connect(ui->mdPersonen, &QSplitter::splitterMoved, this, &TFrmPersoon::indelingOnthouden);
    connect(ui->PnlAlignRechts, &QSplitter::splitterMoved, this,
            [](int plaats) { MainScreen.PanelCenterWidth = plaats; });

    const Boomsignalen* boom = &boomsignalen();
    connect(boom, &Boomsignalen::persoonWordtVerwijderd, this, &TFrmPersoon::verwijderPersoonUitVenster);
    connect(boom, &Boomsignalen::toonPersoonGevraagd, this,
            veilig("TFrmPersoon::gaNaarPersoon", [this](std::uint32_t id) {
                // The request may name somebody who is not in the tree, or come when no tree is
                // open.
                if (Database && Database->personenlijst.bevat(id))
                    gaNaarPersoon(id);
            }));
    connect(boom, &Boomsignalen::stamboomSluit, this, [] { Toepassing::vergeetWachtend(); });
    connect(boom, &Boomsignalen::vernieuwenGevraagd, this,
            veilig("TFrmPersoon::vensterVernieuwen", [this] { vensterVernieuwen(); }));
}

// Connects a person list to the commands of this window. The list is a parameter, so nothing in
// here may lean on `personenlijst`.
void TFrmPersoon::volgPersonenlijst(TCmpPersonenlijst* lijst)
{
    metSamenvatting(lijst->rooster(), [lijst](int rij) { return lijst->persoonOpRij(rij); });
    metMatchlinks(lijst->rooster());
    connect(lijst, &TCmpPersonenlijst::persoonGekozen, this,
            veilig("TFrmPersoon::persoonlijstCelKlik", [this](std::uint32_t id) { gaNaarPersoon(id); }));
    connect(
        lijst, &TCmpPersonenlijst::lijstmenuOpent, this,
        veilig("TFrmPersoon::voegGroepopdrachtenToe", [this](QMenu* menu, const std::vector<std::uint32_t>& personen) {
            voegGroepopdrachtenToe(menu, personen, u"Toevoegen aan bestaande groep"_s);
        }));
    connect(lijst, &TCmpPersonenlijst::verwijderenGevraagd, this,
            veilig("TFrmPersoon::verwijderPersonen",
                   [this](const std::vector<std::uint32_t>& personen) { verwijderPersonen(personen); }));
}

void TFrmPersoon::pasLettertypeAan()
{
    ClsVensterbasis::pasLettertypeAan();
    QFont groot = NsStyle::lettertype(NsStyle::geefSchaalfactor() * NsStyle::geefKopLettergrootte());
    ui->lblLeeg->setFont(groot);
}

void TFrmPersoon::pasAlleenLezenAan(QObject* component)
{
    ClsVensterbasis::pasAlleenLezenAan(component);
    if (StatusBar)
        menuStatusBijwerken();
}

// ---- its place and layout

void TFrmPersoon::FormShow()
{
    herinnerAanDonatie();
    // The window gets its size first, because `indelingToepassen` divides `width()`.
    zetHoofdvensterOpPlaats(this, kader);
    indelingToepassen();
    if (MainScreen.Maximized) // when it is on the screen, so that its normal place is known as well
        QMetaObject::invokeMethod(this, &QWidget::showMaximized, Qt::QueuedConnection);
}

void TFrmPersoon::FormResize()
{
    if (!StatusBar)
        return;
    // The list goes before the middle column: `verdeelBreedte` subtracts the width that the list
    // has at that moment.
    if (lijstGroeitMee())
        zetEersteDeel(ui->Splitter2, lijstbreedte(width()), width());
    if (middenGroeitMee())
        verdeelBreedte();
}

void TFrmPersoon::verdeelBreedte()
{
    // A window of 1600 with a list of 400 leaves 1200, of which a growing middle column gets 504.
    // A hidden list takes nothing.
    const int breedte = width() - (ui->PnlLinks->isHidden() ? 0 : ui->Splitter2->sizes().constFirst());
    const int midden = MainScreen.PanelCenterWidth;
    zetEersteDeel(ui->PnlAlignRechts, middenGroeitMee() ? std::max(midden, breedte * 42 / 100) : midden, breedte);
}

void TFrmPersoon::indelingToepassen()
{
    paginabreedte();
    zetEersteDeel(ui->Splitter2, lijstbreedte(width()), width());
    verdeelBreedte();

    struct Plaats {
        QWidget* paneel;
        int positie, hoogte;
        int rijen, groei; // until the user chooses other heights: most of the room is for the children
    };
    std::vector<Plaats> plaatsen = {{ui->PnlPartner, MainScreen.MdPartnerPos, MainScreen.MdPartnerHeight, 1, 0},
                                    {ui->PnlKinderen, MainScreen.MdChildPos, MainScreen.MdChildHeight, 3, 3},
                                    {ui->PnlOuder, MainScreen.MdParentPos, MainScreen.MdParentHeight, 2, 0},
                                    {ui->PnlGezin, MainScreen.MdSiblingPos, MainScreen.MdSiblingHeight, 0, 1}};
    // The positions are the `y` values that `indelingOnthouden` stored. Where they are equal the
    // panels keep the order of the table above.
    std::stable_sort(plaatsen.begin(), plaatsen.end(),
                     [](const Plaats& a, const Plaats& b) { return a.positie < b.positie; });
    QList<int> hoogten;
    for (const Plaats& plaats : plaatsen) {
        // Adding the panels in sorted order leaves the whole splitter sorted, and the panel just
        // added is the last one, to which the stretch factor on the next line belongs.
        ui->mdPersonen->addWidget(plaats.paneel); // moves it to the end
        ui->mdPersonen->setStretchFactor(ui->mdPersonen->count() - 1, plaats.groei);
        // The default of the partner panel stands for all four: a panel whose setting had another
        // default would count as set by the user. A chosen height is never taken below 32.
        hoogten << (plaats.hoogte == MainScreen.MdPartnerHeight.standaardwaarde() ? paneelhoogte(plaats.rijen)
                                                                                  : std::max(plaats.hoogte, 32));
    }
    ui->PnlOuder->setMinimumHeight(paneelhoogte(2)); // both parents are always in sight
    ui->PnlGezin->setMinimumHeight(paneelhoogte(0)); // on a small screen it gives way to the children
    // Four panels have three handles between them. The splitter is made exactly as high as the
    // sum, because `setSizes` would otherwise stretch or shrink the heights to fit. With rows of
    // 20, a scale of 1 and handles of 5, the standard heights 47, 89, 68 and 26 give 245.
    ui->mdPersonen->resize(ui->mdPersonen->width(),
                           std::accumulate(hoogten.begin(), hoogten.end(), 3 * ui->mdPersonen->handleWidth()));
    ui->mdPersonen->setSizes(hoogten);
    ui->mdPersonen->updateGeometry();
    paginasIndelen();
}

// Stores all four panels after a drag, also those that didn't move, so from then on none of them
// follows the standard height unless it happens to equal the default.
void TFrmPersoon::indelingOnthouden()
{
    MainScreen.MdPartnerPos = ui->PnlPartner->y();
    MainScreen.MdPartnerHeight = ui->PnlPartner->height();
    MainScreen.MdChildPos = ui->PnlKinderen->y();
    MainScreen.MdChildHeight = ui->PnlKinderen->height();
    MainScreen.MdParentPos = ui->PnlOuder->y();
    MainScreen.MdParentHeight = ui->PnlOuder->height();
    MainScreen.MdSiblingPos = ui->PnlGezin->y();
    MainScreen.MdSiblingHeight = ui->PnlGezin->height();
}

// Tool bars stand in rows; their order and rows follow from the places at which they were.
void TFrmPersoon::knoppenbalkenToepassen()
{
    struct Plaats {
        QToolBar* balk;
        int boven, links;
        bool zichtbaar;
    };
    std::vector<Plaats> plaatsen;
    for (const Knoppenbalk& instelling : balken) {
        auto* balk = kader->findChild<QToolBar*>(QLatin1String(instelling.naam));
        // A bar without a place of its own takes over that of the bar before it, and the stable
        // sort keeps it behind that one. The first in `balken` must therefore have its own place.
        plaatsen.push_back({balk, instelling.boven ? int(*instelling.boven) : plaatsen.back().boven,
                            instelling.links ? int(*instelling.links) : plaatsen.back().links, *instelling.zichtbaar});
        // Breaks from an earlier layout would otherwise stay and split the new rows.
        kader->removeToolBarBreak(balk);
    }
    std::stable_sort(plaatsen.begin(), plaatsen.end(), [](const Plaats& a, const Plaats& b) {
        return std::pair(a.boven, a.links) < std::pair(b.boven, b.links);
    });
    int boven = plaatsen.front().boven;
    for (const Plaats& plaats : plaatsen) {
        // Tops at most 10 below the start of the row belong to it: 0 and 4 share a row, 30 starts
        // the next.
        if (plaats.boven > boven + 10) {
            kader->addToolBarBreak();
            boven = plaats.boven;
        }
        // For a bar that is already in the window this moves it to the end, so the sorted order
        // becomes the order on the screen.
        kader->addToolBar(plaats.balk);
        plaats.balk->setVisible(plaats.zichtbaar);
    }
}

// Everything as at a first start, and everything in sight.
void TFrmPersoon::StandaardformaatHoofdschermClick()
{
    // The page is part of `MainScreen` and would be reset with it; the user stays where he was.
    const int pagina = MainScreen.TabCurrent;
    MainScreen.lees(TIniFile(QString())); // nothing in it: every default
    MainScreen.TabCurrent = pagina;
    if (PreferencesScreenMain.ShowPersons)
        MainScreen.PanelCenterWidth = middenNaastLijst;
    PreferencesScreenMain.ChronologyVisible = PreferencesScreenMain.ShowImages = PreferencesScreenMain.ShowNote = true;
    // A maximised window has to become normal before it can be given its standard place.
    showNormal();
    knoppenbalkenToepassen();
    zetHoofdvensterOpPlaats(this, kader);
    indelingToepassen();
    vensterVernieuwen();
}

void TFrmPersoon::vensterInstellingenBewaren()
{
    onthoudPlaats(this, MainScreen, Plaatsvolgorde::linksBoven);
    MainScreen.Maximized = isMaximized();
    if (ui->PnlLinks->isVisible())
        MainScreen.PanelLeftHeight = ui->PnlLinks->height();
    for (const Knoppenbalk& balk : balken) {
        const auto* knoppen = kader->findChild<QToolBar*>(QLatin1String(balk.naam));
        *balk.zichtbaar = !knoppen->isHidden();
        // A hidden bar keeps its last known place, and one that follows another has none to store.
        if (knoppen->isHidden() || !balk.links)
            continue;
        *balk.links = knoppen->x();
        *balk.boven = knoppen->y() - kader->menuBar()->height();
    }
    Screens.Visible = FrmVensters && FrmVensters->isVisible();
    if (Screens.Visible)
        FrmVensters->FormHide();
    // Comes last, so that everything gathered above is written with it.
    NsProgrammaSettings::bewaarSettings();
}

// ---- what the program tells its main window

void TFrmPersoon::FormActivate()
{
    if (stilleModus)
        return;
    // The idle work runs only while this window is active; `FormDeactivate` takes it away again.
    Toepassing::huidige()->zetIdle(this, veilig("TFrmPersoon::AppOnIdle", [this] { AppOnIdle(); }));
    vraagGeopendePaginasOpnieuw();
    menuStatusBijwerken();
}

void TFrmPersoon::FormDeactivate()
{
    veldVastleggenOnderweg();
    if (auto* toepassing = Toepassing::huidige())
        toepassing->wisIdle(this);
}

void TFrmPersoon::AppOnIdle()
{
    biedUpdatesAan();
    // Two copies of the program show in every caption which tree they have.
    const qint64 nu = QDateTime::currentMSecsSinceEpoch();
    // Idle moments come in quick succession, and counting the copies asks the disk, so everything
    // below runs at most once a second.
    if (nu - kopieenGeteld < 1000)
        return;
    kopieenGeteld = nu;
    const int vorige = std::exchange(aantalProgrammaKopieen, kopieen->aantal());
    // Going from one copy to two changes the captions, and so does going back to one; from two to
    // three nothing needs to be done.
    if (FrmVensters && (vorige > 1) != (aantalProgrammaKopieen > 1))
        FrmVensters->zetTitels(aantalProgrammaKopieen > 1);
    if (Database && Database->isWerkmapVerwijderd()) // clean-up programs like to
        Database->herstelWerkmap();
}

// ---- the current person in the window

void TFrmPersoon::vensterVernieuwen()
{
    // Before the person is read again, or that would overwrite what was just typed.
    veldVastleggenOnderweg();
    if (Database && huidigePersoon) {
        huidigePersoon->laadPersoon();
        vensterOpbouwen();
    } else {
        menuStatusBijwerken();
    }
}

void TFrmPersoon::vensterOpbouwen()
{
    if (programmaSluit || !Database || !huidigePersoon)
        return;
    const std::uint32_t id = huidigePersoon->persoon.idGet();
    if (uitgebreidLoggen)
        Logboek::schrijfLogregel(u"Venster opbouwen: start (persoon %1)"_s.arg(id));
    {
        // True for the whole block, and back to its earlier value at the closing brace, also when
        // something in between throws.
        const QScopedValueRollback vullen(bezigMetBijwerken, true);
        zetVenstertitel();
        toonPersoon();
        volgBladwijzers();
        toonStatusbalk();
        menuStatusBijwerken();
        if (PreferencesScreenMain.ShowPersons)
            personenlijst->volgPersoon(id);
        Q_EMIT boomsignalen().persoonGetoond(id);
        Database->header.huidigePersoon = id;
        // In read-only mode the count in the header is left alone.
        if (!alleenLezenModus)
            Database->header.persoonsaantal = static_cast<std::uint32_t>(Database->personenlijst.aantalPersonen());
    }
    if (uitgebreidLoggen) {
        Logboek::schrijfLogregel(u"Venster opbouwen: gereed"_s);
        Logboek::schrijfLogregel(QString(30, u'-'));
    }
    // Tested again, because receivers of the signals above may have changed the current person.
    // The exchange empties the error, so it is reported once, and only after `bezigMetBijwerken`
    // has its old value back.
    if (const QString fout = huidigePersoon ? std::exchange(huidigePersoon->leesfout, {}) : QString(); !fout.isEmpty())
        toonFout(vertaald(u"Niet alle gegevens van deze persoon kunnen worden gelezen."_s) + u"\r\n\r\n"_s + fout);
}

void TFrmPersoon::zetVenstertitel()
{
    if (!Database || !Database->geopend) {
        setWindowTitle(u'[' + geefProfielnaam() + u"] "_s + ClsVertaler::vertaal(u"Geen stamboom open"_s));
        return;
    }
    QString titel;
    // The profile is named only when there are several and this isn't the one called "kwistel".
    if (telIniBestanden() > 1 && geefProfielnaam().compare(u"kwistel"_s, Qt::CaseInsensitive) != 0)
        titel = u'[' + geefProfielnaam() + u"] "_s;
    titel += Database->stamboommap + Database->naam + u" ("_s +
             buitenwereld().locale().toString(Database->personenlijst.aantalPersonen()) + u' ' +
             ClsVertaler::vertaal(u"personen"_s) + u')';
    if (!huidigePersoon || huidigePersoon->persoon.idGet() == 0) {
        setWindowTitle(titel);
        return;
    }
    const ClsPersoon& persoon = huidigePersoon->persoon;
    QStringList naam = {Database->voornamen.leesTekst(persoon.voornaamGet()),
                        Database->tussenvoegsels.leesTekst(persoon.geefTussenvoegselId()),
                        Database->achternamen.leesTekst(persoon.achternaamGet())};
    // Without this a person with no prefix to the surname would get two spaces in the middle of
    // the name.
    naam.removeAll(QString());
    titel += u" - "_s + naam.join(u' ');
    // The place among the ancestors of the reference person, who is number 1.
    constexpr qint64 langste = -1073741822;
    // Ancestors have negative numbers: -12 is shown as [12], and anything below the limit as
    // [...]. The reference person is recognised by id and not by number; anybody else gets nothing
    // behind the name.
    const qint64 nummer = persoon.geefNummer();
    if (nummer < langste)
        titel += u" [...]"_s;
    else if (nummer < 0)
        titel += u" [%1]"_s.arg(-nummer);
    else if (std::uint32_t(NsEigenschappen::waarden.Reference) == persoon.idGet())
        titel += u" [1]"_s;
    setWindowTitle(titel);
}
