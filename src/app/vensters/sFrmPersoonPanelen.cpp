/*
 * Builds the part of the main window that shows one person: the panel at the top left, the pages
 * beside it and the grids with relatives and witnesses. bouwPersoonpanelen creates and connects it
 * once; toonPersoon then fills it from the global huidigePersoon each time. Edits go the other way
 * through Persoonvelden, whose signal gewijzigd refreshes the window again. Handlers that react to
 * a change of page consult bezigMetBijwerken, to tell a choice of the user from a change made
 * while refreshing.
 */
#include "database/boomsignalen.h"
#include "database/boomvensters.h"
#include "database/clsDatabase.h"
#include "database/records/clsRelatieRecord.h"
#include "kinship/sCmpVerwanten.h"
#include "lists/vensters/lijstbeelden.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "persons/sFrmPersoonSelecteren.h"
#include "persons/vensters/kopkeuze.h"
#include "persons/vensters/persoonvelden.h"
#include "platform/buitenwereld.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include "services/vensters/veldwacht.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/vensters/kiesKleur.h"
#include "ui_sCmpPaginaDiversen.h"
#include "ui_sCmpPaginaFeiten.h"
#include "ui_sCmpPaginaGeboorte.h"
#include "ui_sCmpPaginaOverlijden.h"
#include "ui_sCmpPaginaPersoon.h"
#include "ui_sCmpPaginaRelatie.h"
#include "ui_sCmpPersoonpaneel.h"
#include "ui_sFrmPersoon.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::MainScreen;

// The forms that lie in the main window, and its lists of relatives and witnesses.
// It also stands for the windows that the open tree asks something of.
struct TFrmPersoon::Persoonpanelen : IBoomvensters {
    // Registers itself as the window service of the tree and remembers the one before it, which
    // the destructor puts back. Such objects must therefore disappear in the reverse order of
    // their creation.
    explicit Persoonpanelen(TFrmPersoon* venster) : venster(venster), vorige(zetBoomvensters(this)) {}
    ~Persoonpanelen() override { zetBoomvensters(vorige); }
    std::vector<int> kiesPersonen(const QString& titel, const QStringList& namen) override
    {
        TFrmPersoonSelecteren dialoog(venster, titel, namen);
        // A cancelled dialog gives an empty list, the same answer as a dialog in which nobody was
        // chosen.
        return dialoog.ShowModal() == mrOk ? dialoog.gekozen() : std::vector<int>();
    }

    TFrmPersoon* venster;
    IBoomvensters* vorige;
    Ui::CmpPersoonpaneel persoon;
    Ui::CmpPaginaPersoon notities;
    Ui::CmpPaginaGeboorte geboorte;
    Ui::CmpPaginaRelatie relatie;
    Ui::CmpPaginaOverlijden overlijden;
    Ui::CmpPaginaFeiten feiten;
    Ui::CmpPaginaDiversen diversen;
    Kopkeuze* lblHuwelijk = nullptr;
    Kopkeuze* lblBegrafenis = nullptr;
    // Reads and writes the fields of the forms above. It is still null while bouwPersoonpanelen is
    // busy, which is why veldVastleggenOnderweg tests it.
    std::unique_ptr<Persoonvelden> velden;
    struct Lijst {
        Familielijst soort;
        Rooster* rooster;
    };
    std::vector<Lijst> lijsten;
    // Zero until the first person is shown. toonFamilie compares it with the current person to
    // decide whether the grids keep their place or start afresh.
    std::uint32_t familieVan = 0; // whose relatives and witnesses they show
};

namespace
{
// A count of 3 gives "Kinderen (3)"; with zero the text stands alone.
QString metAantal(const char16_t* text, int aantal)
{
    return vertaald(text) + (aantal > 0 ? u" (%1)"_s.arg(aantal) : QString());
}

// A double click on the heading of a row opens the page that tells more.
class Dubbelklik : public QObject
{
public:
    // The label becomes the parent and deletes this object with itself, so the caller need not
    // keep the pointer.
    Dubbelklik(QLabel* label, QTabWidget* boek, QWidget* pagina) : QObject(label), boek(boek), pagina(pagina)
    {
        label->installEventFilter(this);
    }

private:
    bool eventFilter(QObject*, QEvent* gebeurtenis) override
    {
        if (gebeurtenis->type() == QEvent::MouseButtonDblClick)
            boek->setCurrentWidget(pagina);
        // The double click is only observed: the label still receives it.
        return false;
    }
    QTabWidget* boek;
    QWidget* pagina;
};

// What happened to the body, and what the burial fields are called then.
struct Lijkbezorging {
    const char16_t *woord, *label, *datum, *plaats, *groep;
};
// The burial type of a person is used directly as index, so the order of these rows must follow
// the numbers of those types. Types above btOnbekend fall back on its row.
constexpr Lijkbezorging lijkbezorgingen[] = {
    {u"Gecremeerd", u"Crm", u"Datum crematie", u"Plaats crematie", u"Crematie"},
    {u"Begraven", u"Bgr", u"Datum begrafenis", u"Plaats begrafenis", u"Begrafenis"},
    {u"Ter beschikking gesteld aan de medische wetenschap", u"Wtn",
     u"Datum ter beschikking stelling aan de medische wetenschap", u"Plaats ter beschikking stelling", u"Wetenschap"},
    {u"Vermist", u"Vrm", u"Datum vermist", u"Plaats vermist", u"Vermist"},
    {u"Onbekend", u"Onb", u"Datum", u"Plaats", u"Onbekend"},
};

// A menu of flags of which one is ticked. Without a code: a line between two groups.
struct Vlagkeuze {
    const char16_t *code, *text;
};
// These arrays must stay alive as long as the program: vulKeuzemenu keeps a reference to them and
// reads them whenever a menu opens.
constexpr Vlagkeuze geslachten[] = {{u"_MALE", u"Man"}, {u"_FEMA", u"Vrouw"}, {u"_SEXUN", u"M/V"}};
constexpr Vlagkeuze bezorgkeuzen[] = {{u"_BURI", u"Begrafenis"}, {u"_CREM", u"Crematie"}, {u"_SCIE", u"Wetenschap"},
                                      {u"_LOST", u"Vermist"},    {nullptr, nullptr},      {u"_UNBU", u"Onbekend"}};

// On a small screen with large letters a page is larger than its place.
QWidget* rolbaar(QWidget* pagina)
{
    auto* rol = new QScrollArea(pagina);
    auto* inhoud = new QWidget;
    rol->setFrameShape(QFrame::NoFrame);
    rol->setWidgetResizable(true);
    rol->setWidget(inhoud);
    auto* indeling = new QVBoxLayout(pagina);
    indeling->setContentsMargins({});
    indeling->addWidget(rol);
    return inhoud;
}

// The groups of a page each have a grid of their own. Their first fields come under each other when the first column
// of every grid is as wide as the longest label in any of them.
void lijnVeldenUit(const QWidget* pagina)
{
    // Only labels in column 0 count, measured by the size they ask for and not by their present
    // width, so this also works before the page has been shown. With longest labels of 60, 85 and
    // 70 in three grids, each first column becomes at least 85 wide.
    const QList<QGridLayout*> rasters = pagina->findChildren<QGridLayout*>();
    int breedte = 0;
    for (const QGridLayout* raster : rasters)
        for (int rij = 0; rij < raster->rowCount(); ++rij)
            if (const QLayoutItem* eerste = raster->itemAtPosition(rij, 0);
                eerste && qobject_cast<QLabel*>(eerste->widget()))
                breedte = std::max(breedte, eerste->widget()->sizeHint().width());
    for (QGridLayout* raster : rasters)
        raster->setColumnMinimumWidth(0, breedte);
}

// No person, or no partner chosen, counts as no relation. partnerIndex is negative in that case
// and may not be used as an index.
unsigned huidigeRelatievorm()
{
    return !huidigePersoon || huidigePersoon->partnerIndex < 0
               ? unsigned(rvGeenRelatie)
               : huidigePersoon->relaties[std::size_t(huidigePersoon->partnerIndex)].record.typeGet();
}

// Which page with more about the relation was shown last, for each form that has its own. Null: whichever is open.
Instellingen::Getal* onthoudenRelatietab()
{
    switch (huidigeRelatievorm()) {
    case rvHuwelijk:
        return &MainScreen.TabMarriage;
    case rvGeregistreerdPartnerschap:
        return &MainScreen.TabRegistration;
    case rvSamenleven:
        return &MainScreen.TabLivingTogether;
    default:
        return nullptr;
    }
}

template <std::size_t N, class Kies> void vulKeuzemenu(QMenu* menu, const Vlagkeuze (&keuzen)[N], Kies kies)
{
    // The entries are made anew each time the menu opens, because tick and availability depend on
    // the person and the read-only mode of that moment. The array is captured by reference, the
    // rest by value, since this function has long returned by then.
    QObject::connect(menu, &QMenu::aboutToShow, menu, veilig("TFrmPersoon::keuzemenu", [=, &keuzen] {
                         menu->clear();
                         for (const Vlagkeuze& keuze : keuzen) {
                             if (!keuze.code) {
                                 menu->addSeparator();
                                 continue;
                             }
                             const QString code = QString::fromUtf16(keuze.code);
                             // The ampersand makes the first letter the access key of the entry.
                             QAction* actie = menu->addAction(u'&' + vertaald(keuze.text));
                             actie->setCheckable(true);
                             actie->setChecked(huidigePersoon && huidigePersoon->veldVlag(code));
                             actie->setEnabled(huidigePersoon && !alleenLezenModus);
                             QObject::connect(actie, &QAction::triggered, actie,
                                              veilig("TFrmPersoon::keuze", [=] { kies(code); }));
                         }
                     }));
}
} // namespace

void TFrmPersoon::bouwPersoonpanelen()
{
    panelen = std::make_shared<Persoonpanelen>(this);
    Persoonpanelen& p = *panelen;
    p.persoon.setupUi(ui->PnlLeftTop);
    // The pages for the person and for the remaining data are the two that go through rolbaar; the
    // other forms are set up directly on their tab.
    p.notities.setupUi(rolbaar(ui->TabPersoon));
    p.geboorte.setupUi(ui->TabGeboorte);
    p.relatie.setupUi(ui->TabPersHuwelijk);
    p.overlijden.setupUi(ui->TabOverlijden);
    p.feiten.setupUi(ui->TabFeit);
    p.diversen.setupUi(rolbaar(ui->TabDiversen));
    for (auto* rol : ui->PageMain->findChildren<QScrollArea*>())
        for (QWidget* vlak : {rol->viewport(), rol->widget()})
            vlak->setAutoFillBackground(false); // the page behind it is seen

    const auto inPaneel = [](QWidget* paneel, const char* naam) {
        // The panel owns the grid through its parent and the layout fills it completely. A minimum
        // height of 1 lets the user drag the panel almost shut.
        auto* rooster = new Rooster(paneel);
        rooster->setMinimumHeight(1); // the splitter decides
        rooster->setObjectName(QLatin1String(naam));
        auto* indeling = new QVBoxLayout(paneel);
        indeling->setContentsMargins({});
        indeling->addWidget(rooster);
        return rooster;
    };
    // Four grids are made here and four come from the forms. familierooster and toonFamilie find
    // them only through this table, so a new kind of list must get a row here.
    p.lijsten = {{Familielijst::partners, inPaneel(ui->PnlPartner, "GrdPartner")},
                 {Familielijst::kinderen, inPaneel(ui->PnlKinderen, "GrdKind")},
                 {Familielijst::ouders, inPaneel(ui->PnlOuder, "GrdOuder")},
                 {Familielijst::gezin, inPaneel(ui->PnlGezin, "GrdGezin")},
                 {Familielijst::geboortegetuigen, p.geboorte.GrdGetuigen},
                 {Familielijst::relatiegetuigen, p.relatie.GrdHuwGetuigen},
                 {Familielijst::overlijdensgetuigen, p.overlijden.GrdOvlGetuigen},
                 {Familielijst::getuigenissen, p.feiten.GrdWasGetuige}};
    for (const auto& lijst : p.lijsten)
        bindLijst(lijst.rooster, lijst.soort);
    // Tab goes from the person to the family, and then to the pages.
    QWidget* vorige = p.persoon._BURIPLAC;
    // Links the grids into one chain: from the burial place to partners, children, parents and
    // family. exchange hands over the last link and remembers the next one, and the line after the
    // loop ties the end to the pages.
    for (QWidget* volgende : {ui->PnlPartner, ui->PnlKinderen, ui->PnlOuder, ui->PnlGezin})
        setTabOrder(std::exchange(vorige, volgende->findChild<Rooster*>()), volgende->findChild<Rooster*>());
    setTabOrder(vorige, ui->PageMain);

    QSplitter* rij = p.notities.pnlChronologieEnMateriaal;
    bouwMateriaalpaneel(rij);
    connect(rij, &QSplitter::splitterMoved, this, [](int plaats) { MainScreen.MaterialWidth = plaats; });

    p.velden = std::make_unique<Persoonvelden>(this);
    // An edit can change more than its own field, such as a title, an icon or a count, so the
    // whole person is shown again, and the maintenance windows too.
    connect(p.velden.get(), &Persoonvelden::gewijzigd, this, [this] {
        vensterVernieuwen();
        TFrmVensters::vernieuwVensters(eVenstersoort::onderhoud);
    });
    connect(p.velden.get(), &Persoonvelden::betreden, this, [this](const QString& code) { kiesPaginaVan(code); });
    // Save becomes available at the first keystroke, before the text has been stored in the tree.
    connect(p.velden.get(), &Persoonvelden::getypt, this, [this] { actie("ActBestandSave")->setEnabled(true); });
    // If the user opens another page himself, the wish to return to the relation page is dropped.
    // While the window is being refreshed the flag keeps its value, because then the page was
    // changed by the program.
    connect(ui->PageMain, &QTabWidget::currentChanged, this, [this] { terugNaarRelatie &= bezigMetBijwerken; });
    for (const auto& [label, pagina] :
         {std::pair{p.persoon.LblCode, ui->TabPersoon}, std::pair{p.persoon.LblNaam, ui->TabPersoon},
          std::pair{p.persoon.LblGeboorte, ui->TabGeboorte}, std::pair{p.persoon.LblGedoopt, ui->TabGeboorte},
          std::pair{p.persoon.LblOverlijden, ui->TabOverlijden}, std::pair{p.persoon.LblBegraven, ui->TabOverlijden}})
        new Dubbelklik(label, ui->PageMain, pagina);
    p.notities.spliPersoonBottom->onthoudIn(MainScreen.PersonPanelTop);
    p.geboorte.splitGeboorteBottom->onthoudIn(MainScreen.BirthPanelTop);
    p.relatie.splitHuwelijkBottom->onthoudIn(MainScreen.MarriagePanelTop);
    p.overlijden.splitterOverlijdenBottom->onthoudIn(MainScreen.DeathPanelTop);
    p.feiten.splitTabFeiten->onthoudIn(MainScreen.FactPanelTop);
    bindGeslacht();
    bindRelatie();
    connect(p.diversen.ButKleur, &QToolButton::clicked, this, veilig("TFrmPersoon::ButKleurClick", [this] {
                if (!huidigePersoon || alleenLezenModus)
                    return;
                // Shift and a click take the colour away: only the flag is cleared, and the
                // chooser stays closed.
                if (buitenwereld().toetsen() & Qt::ShiftModifier)
                    return panelen->velden->zetVlag(u"_PERSCOLO"_s, false);
                const auto kleur = kiesKleur(this, TColor(huidigePersoon->persoon.kleurGet()));
                if (!kleur)
                    return;
                // The colour is stored before the flag that puts it to use, so the refresh after
                // the flag already finds the new one. Cancelling the chooser changes neither.
                huidigePersoon->zetKleur(static_cast<std::uint32_t>(*kleur));
                panelen->velden->zetVlag(u"_PERSCOLO"_s, true);
            }));
}

void TFrmPersoon::paginasIndelen()
{
    for (Paginadeling* deling : {panelen->notities.spliPersoonBottom, panelen->geboorte.splitGeboorteBottom,
                                 panelen->relatie.splitHuwelijkBottom, panelen->overlijden.splitterOverlijdenBottom,
                                 panelen->feiten.splitTabFeiten})
        deling->deelIn();
    // This splitter belongs to a form that is set up elsewhere, so it is looked up by its object
    // name. Renaming it in that form breaks this line, and it must remain a Paginadeling for the
    // cast.
    static_cast<Paginadeling*>(ui->TabGroep->findChild<QSplitter*>(u"splitGroep"_s))->deelIn();
    verwanten->deelIn();
}

void TFrmPersoon::paginabreedte()
{
    // Comes before the measuring, because a wider first column also makes these pages wider.
    for (QWidget* pagina : {ui->TabGeboorte, ui->TabOverlijden})
        lijnVeldenUit(pagina);
    int breedte = 0;
    std::vector<QWidget*> paginas;
    for (int i = 0; i < ui->PageMain->count(); ++i) {
        QWidget* pagina = ui->PageMain->widget(i);
        const auto* rol = pagina->findChild<QScrollArea*>();
        if (!rol || pagina == ui->TabFeit) // there it is the strip of thumbnails
            continue;
        const QMargins rand = pagina->layout()->contentsMargins();
        // Room is reserved for the vertical scroll bar even when it is not in sight, so its
        // appearance does not cover any fields. A content of 400, a bar of 16 and no margins make
        // 416. The largest result applies to each page measured: with 416 and 380, both get 416.
        breedte = std::max(breedte, rol->widget()->minimumSizeHint().width() +
                                        rol->verticalScrollBar()->sizeHint().width() + rand.left() + rand.right());
        paginas.push_back(pagina);
    }
    for (QWidget* pagina : paginas) // all of them: the panes stay where they are when another page opens
        pagina->setMinimumWidth(breedte);
}

// The result of the search is used at once, so the precondition is that the kind asked for has a
// row in lijsten.
Rooster* TFrmPersoon::familierooster(Familielijst soort) const
{
    const auto& lijsten = panelen->lijsten;
    return std::find_if(lijsten.begin(), lijsten.end(), [&](const auto& lijst) { return lijst.soort == soort; })
        ->rooster;
}

// A click on the sex takes the next one, its arrow or the right button offers all three.
void TFrmPersoon::bindGeslacht()
{
    QToolButton* geslacht = panelen->persoon._SEX;
    Persoonvelden* velden = panelen->velden.get();
    geslacht->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    connect(geslacht, &QToolButton::clicked, this, veilig("TFrmPersoon::_SEXClick", [this] { wisselGeslacht(); }));
    auto* pupGeslacht = new QMenu(this);
    vulKeuzemenu(pupGeslacht, geslachten, [this](const QString& code) { zetGeslacht(code); });
    geslacht->setAutoRaise(true);
    geslacht->setMenu(pupGeslacht);
    // With this mode the button has two parts: a click on the button itself goes to wisselGeslacht
    // and only the arrow opens the menu.
    geslacht->setPopupMode(QToolButton::MenuButtonPopup);
    // The read-only mode can change while the program runs, so the button follows the signal that
    // the commands have been updated.
    connect(this, &TFrmPersoon::opdrachtenBijgewerkt, geslacht,
            [geslacht] { geslacht->setEnabled(!alleenLezenModus); });
    geslacht->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(geslacht, &QWidget::customContextMenuRequested, pupGeslacht,
            [=](const QPoint& plaats) { pupGeslacht->popup(geslacht->mapToGlobal(plaats)); });

    auto* pupBegrafenis = new QMenu(this);
    // One menu serves two places, the heading on the page about the death and the right button on
    // the burial label in the panel, so both offer the same choices.
    vulKeuzemenu(pupBegrafenis, bezorgkeuzen, [velden](const QString& code) { velden->zetVlag(code, true); });
    panelen->lblBegrafenis = new Kopkeuze(panelen->overlijden.PnlLijkbezorging, "lblBegrafenis", pupBegrafenis);
    panelen->lblBegrafenis->setToolTip(u"Klik op muisknop om te wijzigen"_s);
    setTabOrder(panelen->overlijden._DEARSOUR, panelen->lblBegrafenis);
    QLabel* begraven = panelen->persoon.LblBegraven;
    begraven->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(begraven, &QWidget::customContextMenuRequested, pupBegrafenis,
            [=](const QPoint& plaats) { pupBegrafenis->popup(begraven->mapToGlobal(plaats)); });
}

// The form of the relation, and which of its events the user looked at last.
void TFrmPersoon::bindRelatie()
{
    auto* pupHuwelijk = new QMenu(this);
    panelen->lblHuwelijk = new Kopkeuze(panelen->relatie.PnlRelatieGegevens, "lblHuwelijk", pupHuwelijk);
    panelen->lblHuwelijk->setToolTip(u"Klik op muisknop voor wijzigen van relatievorm"_s);
    setTabOrder(panelen->relatie._RELASOUR, panelen->lblHuwelijk);
    // toonRelatiepagina switches the text of this tab between "Huwelijk" and "Relatie". The
    // longest of them is kept with the tab as data.
    ui->PageMain->tabBar()->setTabData(ui->PageMain->indexOf(ui->TabPersHuwelijk),
                                       vertaald(u"Huwelijk")); // the longest
    // The entries depend on the person and the chosen partner, so the menu is filled just before
    // it opens.
    connect(pupHuwelijk, &QMenu::aboutToShow, this,
            veilig("TFrmPersoon::imgHuwelijkMouseDown", [this, pupHuwelijk] { vulRelatievormen(pupHuwelijk); }));
    // Only a choice of the user is remembered. toonRelatiepagina also changes this page, and
    // without the test on bezigMetBijwerken that would be written back as if he had chosen it.
    connect(panelen->relatie.PageHuwelijk, &QTabWidget::currentChanged, this, [](int pagina) {
        if (auto* onthouden = bezigMetBijwerken ? nullptr : onthoudenRelatietab())
            *onthouden = pagina;
    });
}

void TFrmPersoon::wisselGeslacht()
{
    if (!huidigePersoon)
        return;
    // The index is the present sex: 0 gives unknown, 1 gives woman and 2 or higher gives man.
    // Repeated clicks thus go from man to woman to unknown and back to man.
    static const QString volgende[] = {u"_SEXUN"_s, u"_FEMA"_s, u"_MALE"_s}; // after woman, man and unknown
    zetGeslacht(volgende[std::min(huidigePersoon->persoon.geslachtGet(), 2u)]);
}

void TFrmPersoon::zetGeslacht(const QString& code)
{
    panelen->velden->zetVlag(code, true);
    // Only a person with a negative number needs the extra work; for the others setting the flag
    // is enough.
    if (!huidigePersoon || huidigePersoon->persoon.geefNummer() >= 0)
        return;
    herstelReferentiepersoon(); // a mother has another number among the ancestors than a father
    vensterVernieuwen();
}

void TFrmPersoon::OngehuwdClick()
{
    panelen->velden->zetVlag(u"_RELALESS"_s, true); // the other way
}

void TFrmPersoon::KinderloosClick()
{
    panelen->velden->zetVlag(u"_CHILLESS"_s, true);
}

// Call this before anything that reads, saves or closes the tree. The field that has the focus is
// left first, then the fields of this window are stored, and finally the other windows are asked
// to do the same, for which there must be a tree.
void TFrmPersoon::veldVastleggen()
{
    Veldwacht::verlaat();
    veldVastleggenOnderweg();
    if (Database)
        Q_EMIT boomsignalen().invoerVastleggen();
}

void TFrmPersoon::veldVastleggenOnderweg()
{
    // May be called before the panels have been built, and then does nothing.
    if (panelen && panelen->velden)
        panelen->velden->legVastOnderweg();
}

void TFrmPersoon::veldAfronden()
{
    panelen->velden->rondAf();
}

// Counts more than the mark in Database: text still being typed in another window, fields whose
// input failed, and an open tree that has no file yet, unless staatElders is set. Without a tree
// the answer is always false.
bool TFrmPersoon::isGewijzigd() const
{
    bool onbewaard = false;
    // The listeners write their answer into onbewaard by reference, so they must be connected
    // directly: a queued answer would come after the variable is gone.
    Q_EMIT boomsignalen().zoekOnbewaardeInvoer(onbewaard);
    return Database && (onbewaard || Database->isGewijzigd() || panelen->velden->heeftMislukte() ||
                        (Database->geopend && !staatElders && !Database->heeftStamboombestand()));
}

bool TFrmPersoon::houdtVast()
{
    // Read before veldVastleggen, which may itself add a failure. Only fields that had failed
    // earlier are tried again, so the user does not get two messages for one mistake.
    const bool opnieuw = panelen->velden->heeftMislukte(); // one that fails just now has had its message
    veldVastleggen();
    // Storing a field can have consequences for the person himself. If he is no longer in the
    // tree, there is nothing left to hold on to.
    if (!Database || !huidigePersoon || !Database->geefPersoonPointer(huidigePersoon->persoonId))
        return false;
    if (opnieuw)
        panelen->velden->probeerOpnieuw();
    return panelen->velden->heeftMislukte();
}

// The page that tells more about the field that the user is in.
void TFrmPersoon::kiesPaginaVan(const QString& code)
{
    // Works only for fields in the panel at the top left. A field on one of the pages must not
    // make the page jump away under the user.
    if (!PreferencesScreenMain.AutomaticTab || !ui->PnlLeftTop->isAncestorOf(focusWidget()))
        return;
    terugNaarRelatie = false;
    if (code == u"_CODE"_s || code == u"_SEX"_s || code == u"_SURN"_s || code.startsWith(u"_NAME"_s))
        ui->PageMain->setCurrentWidget(ui->TabPersoon);
    else if (code.startsWith(u"_BIRT"_s) || code.startsWith(u"_BAPT"_s))
        ui->PageMain->setCurrentWidget(ui->TabGeboorte);
    else if (code != u"_DEAT"_s)
        ui->PageMain->setCurrentWidget(ui->TabOverlijden);
}

// ---- showing the current person

void TFrmPersoon::toonPersoon()
{
    actie("MitToonNotitie")->setChecked(PreferencesScreenMain.ShowNote);
    panelen->velden->vul();
    toonPersoonPaneel();
    toonFamilie();
    toonTabPersoon();
    toonRelatiepagina();
    toonTabDiversen();

    const auto notitie = [this](QWidget* pagina, QPlainTextEdit* memo) {
        const bool teken = PreferencesScreen.ShowTabNote && !memo->document()->isEmpty();
        ui->PageMain->setTabIcon(ui->PageMain->indexOf(pagina), teken ? lijstbeeld(lbNotitie) : QIcon());
        // The two are equal exactly when the panel is in the wrong state: hidden while notes are
        // wanted, or shown while they are not. Only then are the pages divided again, so the
        // dividers stay put when just another person is shown.
        if (memo->parentWidget()->isHidden() == PreferencesScreenMain.ShowNote) {
            memo->parentWidget()->setVisible(PreferencesScreenMain.ShowNote);
            paginasIndelen();
        }
    };
    notitie(ui->TabPersoon, panelen->notities._NOTE);
    notitie(ui->TabGeboorte, panelen->geboorte._BIRTNOTE);
    notitie(ui->TabPersHuwelijk, panelen->relatie._RELANOTE);
    notitie(ui->TabOverlijden, panelen->overlijden._DEATNOTE);
}

// The row of panels above the note is there as long as one of them is.
void TFrmPersoon::toonTabPersoon()
{
    Ui::CmpPaginaPersoon& pagina = panelen->notities;
    actie("MitToonLeeftijdoverzicht")->setChecked(PreferencesScreenMain.ChronologyVisible);
    QSplitter* boven = pagina.pnlChronologieEnMateriaal;
    // isHidden is used and not isVisible, because a panel on a page that is not in front is
    // invisible without having been hidden.
    const auto beide = [boven] { return !boven->widget(0)->isHidden() && !boven->widget(1)->isHidden(); };
    // Remembered before the panels are shown or hidden, so that the test further down can see that
    // the second one has just come back.
    const bool warenBeide = beide();
    pagina.pnlChronologie->setVisible(PreferencesScreenMain.ChronologyVisible);
    vulMateriaalLijst();
    // The two share the width until the user drags their divider, and again when one of them comes back.
    if (beide() && !warenBeide)
        MainScreen.MaterialWidth = MainScreen.MaterialWidth.standaardwaarde();
    // The default value means that the user has not dragged the divider. A width he chose himself
    // goes to verdeelSplitter instead.
    if (const int breedte = MainScreen.MaterialWidth; breedte == MainScreen.MaterialWidth.standaardwaarde())
        // A line of the life course grows with the letters. A picture does not, and can shrink beside the person list,
        // where the page is narrow.
        boven->setSizes({boven->fontMetrics().horizontalAdvance(u"grootmoeder Wilhelmina overleden"_s),
                         PreferencesScreenMain.ShowPersons ? 120 : 160});
    else
        verdeelSplitter(boven, breedte, boven->width());
    bool gevuld = false;
    for (int i = 0; i < boven->count(); ++i)
        gevuld |= !boven->widget(i)->isHidden();
    // Equal means that the row is hidden with something in it, or shown while empty. The page is
    // divided again only when that changes.
    if (boven->isHidden() == gevuld) {
        boven->setVisible(gevuld);
        pagina.spliPersoonBottom->deelIn();
    }
}

void TFrmPersoon::MitToonNotitieClick()
{
    PreferencesScreenMain.ShowNote = !PreferencesScreenMain.ShowNote;
    vensterVernieuwen();
}

void TFrmPersoon::toonPersoonPaneel()
{
    const ClsPersoon& persoon = huidigePersoon->persoon;
    Ui::CmpPersoonpaneel& p = panelen->persoon;
    // The three pictures must follow each other from lbGeslacht in the order of the values 0, 1
    // and 2. Higher values get the third.
    p._SEX->setIcon(lijstbeeld(lbGeslacht + int(std::min(persoon.geslachtGet(), 2u))));
    // As wide as for anybody else: nothing beside them moves when another person comes.
    const auto breedte = [](const QWidget* deel, const QString& tekst) {
        return deel->fontMetrics().size(Qt::TextShowMnemonic, tekst).width();
    };
    int langste = 0;
    for (const Vlagkeuze& keuze : geslachten)
        langste = std::max(langste, breedte(p._SEX, vertaald(keuze.text)));
    // The size hint belongs to the text of this moment, so its width is exchanged for that of the
    // longest text. With a hint of 60, a present text of 25 and a longest one of 32, the button
    // becomes 67 wide for everybody.
    p._SEX->setFixedWidth(p._SEX->sizeHint().width() + langste - breedte(p._SEX, p._SEX->text()));
    // Room for three digits, or more if the text itself is longer.
    p._AGE->setMinimumWidth(std::max(breedte(p._AGE, u"100"_s), breedte(p._AGE, p._AGE->text())));
    for (QLineEdit* veld : {p._NAMEPREF, p._NAMENICK}) // room for the longest hint
        veld->setMinimumWidth(breedte(veld, p._NAMEPREF->placeholderText()) + NsStyle::schaal(16));

    // Baptism and burial stand in for a birth or death that is not known.
    const bool altijd = PreferencesScreenMain.ShowBaptismAndBurialDate;
    // Without the setting, baptism appears only when the date of birth is missing and a date or
    // place of baptism is known. Burial follows the same rule with the date of death. A known
    // place of birth alone does not prevent it.
    const bool doop = altijd || (!persoon.geboortedatumGet() && (persoon.doopdatumGet() || persoon.doopplaatsGet()));
    const bool begrafenis =
        altijd || (!persoon.overlijdensdatumGet() && (persoon.begrafenisdatumGet() || persoon.begrafenisplaatsGet()));
    for (QWidget* deel : std::initializer_list<QWidget*>{p.LblGedoopt, p._BAPTDATE, p.LblGedooptTe, p._BAPTPLAC})
        deel->setVisible(doop);
    for (QWidget* deel : std::initializer_list<QWidget*>{p.LblBegraven, p._BURIDATE, p.LblBegravenTe, p._BURIPLAC})
        deel->setVisible(begrafenis);

    // The limit keeps an unexpected type from reading past the table.
    const Lijkbezorging& soort = lijkbezorgingen[std::min<unsigned>(persoon.begrafenistypeGet(), btOnbekend)];
    p.LblBegraven->setText(vertaald(soort.label));
    p.LblBegraven->setToolTip(vertaald(soort.woord) + u' ' + vertaald(u"(Dubbelklik om tabblad Overlijden te openen)"));
    panelen->lblBegrafenis->zet(vertaald(soort.groep));
    for (QWidget* datum : {p._BURIDATE, panelen->overlijden._BURIDATE2})
        datum->setToolTip(vertaald(soort.datum));
    for (QWidget* plaats : {p._BURIPLAC, panelen->overlijden._BURIPLAC2})
        plaats->setToolTip(vertaald(soort.plaats));
}

void TFrmPersoon::toonFamilie()
{
    const ClsPersoonHoofdvenster& persoon = *huidigePersoon;
    ui->PnlPartner->setTitle(alsBijschrift(persoon.partnerTekst()));
    // A place can be longer than the panel. Without a tag, the escapes would show.
    ui->PnlPartner->setToolTip(u"<p>"_s + persoon.partnerTekst().toHtmlEscaped() + u"</p>"_s);
    ui->PnlKinderen->setTitle(
        metAantal(persoon.persoon.kinderloosGet() ? u"Kinderloos" : u"Kinderen", persoon.kinderen.aantal()));
    ui->PnlGezin->setTitle(metAantal(u"Gezin", persoon.gezin.aantal()));
    // exchange stores the new person and returns the previous one in a single step, so this is
    // true only when the same person is being refreshed.
    const bool zelfde = std::exchange(panelen->familieVan, persoon.persoonId) == persoon.persoonId;
    for (const auto& [soort, rooster] : panelen->lijsten) {
        const ClsPersoonKoppelingen& koppelingen = persoon.koppelingen(soort);
        const int aantal = koppelingen.aantal();
        rooster->ververs(std::size_t(aantal), !zelfde);
        // Asked after ververs, which has set the number of rows. For partners the row comes from
        // the person instead, and for children it is adjusted to the chosen partner if there is a
        // row at all.
        int rij = rooster->huidigeRij();
        if (soort == Familielijst::partners)
            rij = persoon.partnerIndex;
        else if (soort == Familielijst::kinderen && rij >= 0)
            rij = persoon.kindVanPartner(rij);
        for (int i = 0; i < aantal && soort == Familielijst::gezin; ++i)
            if (koppelingen[i].persoon.idGet() == persoon.persoonId)
                rij = i;                                                        // which also scrolls it into sight
        rooster->setFocusPolicy(aantal > 0 ? Qt::StrongFocus : Qt::ClickFocus); // Tab passes an empty one over
        rooster->zetHuidigeRij(rij);
    }
    // The panel has to be hidden exactly when there are no testimonies, so a difference between
    // the two means it must change and the page be divided anew.
    if (QWidget* getuigd = panelen->feiten.pnlFeitGetuige; getuigd->isHidden() != persoon.getuigenissen.isLeeg()) {
        getuigd->setHidden(persoon.getuigenissen.isLeeg());
        panelen->feiten.splitTabFeiten->deelIn();
    }
}

// The page can be opened only for partners who have or had a relation; whoever was looking at it comes back to it.
void TFrmPersoon::toonRelatiepagina()
{
    const unsigned vorm = huidigeRelatievorm();
    const int pagina = ui->PageMain->indexOf(ui->TabPersHuwelijk);
    const bool zichtbaar = vorm != rvGeenRelatie;
    if (!zichtbaar && ui->PageMain->currentIndex() == pagina) {
        ui->PageMain->setCurrentIndex(0);
        // Set after the page has been changed, because that change runs the handler in
        // bouwPersoonpanelen, which may clear the flag.
        terugNaarRelatie = true;
    }
    ui->PageMain->setTabEnabled(pagina, zichtbaar);
    // exchange clears the wish while using it, so the user is brought back once and not at every
    // later refresh.
    if (zichtbaar && std::exchange(terugNaarRelatie, false))
        ui->PageMain->setCurrentIndex(pagina);
    ui->PageMain->setTabText(pagina, vertaald(vorm == rvHuwelijk ? u"Huwelijk" : u"Relatie"));
    static constexpr const char16_t* vormen[] = {u"Huwelijk",     u"Geregistreerd partnerschap",
                                                 u"Samenleven",   u"Relatie",
                                                 u"Geen relatie", u"Onbekende relatievorm"};
    // The form of the relation is the index, so the texts must keep the order of those values.
    // There are six, so a value of 9 is limited to 5 and gives the last text.
    panelen->lblHuwelijk->zet(vertaald(vormen[std::min<std::size_t>(vorm, std::size(vormen) - 1)]));
    // The stored number is kept within 0 to 2, so a wrong value in the settings still opens an
    // existing page. For forms without a memory of their own the open page stays.
    if (const auto* onthouden = onthoudenRelatietab())
        panelen->relatie.PageHuwelijk->setCurrentIndex(std::clamp(int(*onthouden), 0, 2));
    panelen->relatie.pnlHuwelijkGetuigen->setVisible(vorm == rvHuwelijk || vorm == rvGeregistreerdPartnerschap);
}

void TFrmPersoon::toonTabDiversen()
{
    const ClsPersoon& p = huidigePersoon->persoon;
    Ui::CmpPaginaDiversen& pagina = panelen->diversen;
    const bool uitzoeken = p.heeftUitzoekmerk();
    // There is room for one icon, so the first condition that holds wins: exclusion from
    // publication goes before permission, and permission before the mark for further research.
    // With the setting off there is none.
    const int beeld = !PreferencesScreen.ShowTabTodo    ? lbGeen
                      : p.uitsluitenVanPublicatieGet()  ? lbPrivacy
                      : p.toestemmingTotPublicatieGet() ? lbToestemming
                      : uitzoeken                       ? lbUitzoeken
                                                        : lbGeen;
    ui->PageMain->setTabIcon(ui->PageMain->indexOf(ui->TabDiversen), lijstbeeld(beeld));
    // An invalid colour stands for the ordinary heading. Setting a property does not repaint the
    // panel, hence the update that follows.
    pagina.PnlUitzoeken->setProperty("kopkleur", uitzoeken ? Kleur::fout : QColor());
    pagina.PnlUitzoeken->update();
    for (QWidget* deel : std::initializer_list<QWidget*>{pagina.LblMemoToestemming, pagina._PERMNOTE})
        deel->setVisible(PreferencesScreenMain.ShowNote);

    // The tick boxes have been filled by velden->vul in toonPersoon, so they tell the state of
    // this person and not of the previous one.
    pagina.ButKleur->setEnabled(pagina._PERSCOLO->isChecked() && !alleenLezenModus);
    pagina._INQUVAR1CAT->setEnabled(pagina._INQUVAR1->isChecked());
    pagina._INQUVAR2CAT->setEnabled(pagina._INQUVAR2->isChecked());
    pagina._INQUVAR3CAT->setEnabled(pagina._INQUVAR3->isChecked());

    // The label is a sample of how the person is presented. Its own font and palette are copied
    // and changed, so that the size and the other colours remain. Without a colour of his own the
    // person gets the standard one from the settings.
    QFont letter = pagina.LblPresentatie->font();
    letter.setBold(p.vetGet());
    letter.setItalic(p.cursiefGet());
    letter.setUnderline(p.onderstreeptGet());
    pagina.LblPresentatie->setFont(letter);
    QPalette palet = pagina.LblPresentatie->palette();
    palet.setColor(QPalette::WindowText,
                   naarQColor(p.gebruikKleurGet() ? TColor(p.kleurGet()) : TColor(PreferencesScreen.ColorStandard)));
    pagina.LblPresentatie->setPalette(palet);
    QPixmap staal(NsStyle::schaal(14), NsStyle::schaal(14));
    // The button shows the stored colour even while it is not in use, so the user can see what
    // ticking the box would bring back.
    staal.fill(naarQColor(TColor(p.kleurGet())));
    pagina.ButKleur->setIcon(staal);
}
