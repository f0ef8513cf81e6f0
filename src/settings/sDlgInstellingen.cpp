/*
 * Builds the settings dialog and takes it through its life. The constructor gives each menu node
 * its page number, fills the fixed parts and binds the controls; laatWijzigen then sets the wanted
 * page, fills the controls, shows the dialog and, after OK, stores, saves and applies as its
 * caller asks. Page changes run through the menu: selecting a node triggers menuknoopGekozen,
 * which switches the page stack and records the page in PreferencesMain.Tab. On OK, FormClose lets
 * magOpslaan check the input and refuses to close while something is wrong.
 */
#include "sDlgInstellingen.h"
#include "dates/datuminvoer.h"
#include "dates/vensters/datumveld.h"
#include "instellingentoepasser.h"
#include "nsInstellingen.h"
#include "nsProgrammaInstellingen.h"
#include "platform/uitzondering.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/veldwacht.h"
#include "ui_sDlgInstellingen.h"
#include <QFontDatabase>
#include <QScreen>

using namespace Qt::StringLiterals;

namespace
{
// The page of each place in the menu, from top to bottom.
constexpr TDlgInstellingen::Pagina menuvolgorde[] = {
    TDlgInstellingen::TabKwistelAlgemeen,
    TDlgInstellingen::TabOverzichtAlgemeen,
    TDlgInstellingen::TabOverzichtBestanden,
    TDlgInstellingen::TabOverzichtGrafisch,
    TDlgInstellingen::TabOverzichtTekst,
    TDlgInstellingen::TabSchermAlgemeen,
    TDlgInstellingen::TabSchermHoofdscherm,
    TDlgInstellingen::TabSchermKalender,
    TDlgInstellingen::tabPrivacy,
    TDlgInstellingen::TabUitvoer,
    TDlgInstellingen::TabVeiligheidskopie,
    TDlgInstellingen::TabOnline,
    TDlgInstellingen::TabVusko,
    TDlgInstellingen::TabGebruiker,
    TDlgInstellingen::TabTest,
};

int paginaVan(const QTreeWidgetItem* knoop)
{
    return knoop->data(0, Qt::UserRole).toInt();
}
} // namespace

TDlgInstellingen::TDlgInstellingen(QWidget* eigenaar)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(new Ui::DlgInstellingen)
{
    bouw(*ui);
    // The iterator visits the nodes from top to bottom, so the array needs a page for every node.
    // Menu and page order differ: the 12th node gets page 12 (TabOnline), the 14th page 11
    // (TabGebruiker).
    const auto* pagina = std::begin(menuvolgorde);
    for (QTreeWidgetItemIterator knoop(ui->TreeViewMenu); *knoop; ++knoop)
        (*knoop)->setData(0, Qt::UserRole, *pagina++);
    // Only after the numbering, as menuvolgorde counts the test node too.
    if (!isTestversie)
        delete ui->TreeViewMenu->topLevelItem(ui->TreeViewMenu->topLevelItemCount() - 1);
    ui->TreeViewMenu->expandAll();
    ui->PageMain->setCurrentIndex(TabKwistelAlgemeen);
    vulLettertypen();

    // Options that no version has shown yet.
    ui->ChkStamboomNederland->hide();
    for (QWidget* proef : std::initializer_list<QWidget*>{ui->BvlMatchNotVisibleFinal, ui->LblMatchNietZichtbaar})
        proef->hide();

    const std::pair<QLabel*, const char*> symbolen[] = {{ui->ImgNotitie, "notitie"},
                                                        {ui->ImgBestand, "bestand"},
                                                        {ui->ImgFeiten, "feiten"},
                                                        {ui->ImgPrivacy, "privacy"},
                                                        {ui->ImgUitzoeken, "uitzoeken"}};
    for (const auto& [label, naam] : symbolen)
        label->setPixmap(pictogram(naam, NsStyle::schaal(13)));
    QPalette koppeling = palette();
    koppeling.setColor(QPalette::WindowText, Kleur::accent);
    ui->LblLearnAboutMH->setPalette(koppeling);
    ui->PageMain->installEventFilter(this);
    pasPaneelAan();

    bindGroepen();
    bindKnoppen();
    bindGetalvelden();
    for (const Datumveld& paar : datumvelden())
        maakDatumveld(paar.veld);
    ui->TreeViewMenu->setProperty("magLeeg", true); // some pages have no row
    connect(ui->TreeViewMenu, &QTreeWidget::itemSelectionChanged, this,
            veilig("TreeViewMenuChange", [this] { menuknoopGekozen(); }));
}

// bindGetalvelden ties focusVerplaatst to the application object. Qt would drop that tie only in
// the QObject destructor, when the ui member is already gone.
TDlgInstellingen::~TDlgInstellingen()
{
    disconnect(qApp, nullptr, this, nullptr); // the focus moves while the controls go
}

// The panel shows its largest page whole, and only scrolls on a screen that is too small for it.
void TDlgInstellingen::pasPaneelAan()
{
    const QSize rand = NsStyle::schaal(8) * QSize(2, 13); // the buttons, the margins and the frame of the window
    // If schaal(8) gives 8, the reserve is 16 by 104 pixels: with 1366 by 728 free and a menu 200
    // wide, the panel asks for at most 1150 by 624.
    ui->AdvPanel1->setMinimumSize(
        (ui->PageMain->minimumSizeHint() + QSize(2, 2))
            .boundedTo(screen()->availableSize() - rand - QSize(ui->TreeViewMenu->width(), 0)));
}

void TDlgInstellingen::vulLettertypen()
{
    ui->CmbFont->addItems(QFontDatabase::families());
    // Without Times New Roman the second family is taken, or the first if there is just one.
    int keuze = ui->CmbFont->count() > 1 ? 1 : 0;
    for (int i = 0; i < ui->CmbFont->count(); ++i)
        if (ui->CmbFont->itemText(i).compare(u"Times New Roman", Qt::CaseInsensitive) == 0)
            keuze = i;
    ui->CmbFont->setCurrentIndex(keuze);
}

bool TDlgInstellingen::laatWijzigen(QWidget* eigenaar, Pagina pagina, Daarna daarna, bool herbouw)
{
    TDlgInstellingen dialoog(eigenaar);
    // Kept from before the storing, because schermNaarInstellingen may change it and
    // instellingenToepassen is handed the old size.
    const int lettergrootte = PreferencesMain.FontSize;
    PreferencesMain.Tab = pagina;
    dialoog.instellingenNaarScherm();
    if (dialoog.ShowModal() != mrOk)
        return false;
    dialoog.schermNaarInstellingen();
    if (daarna == Daarna::bewarenEnToepassen)
        NsProgrammaSettings::bewaarSettings();
    if (daarna != Daarna::niets && instellingentoepasser())
        instellingentoepasser()->instellingenToepassen(lettergrootte, herbouw);
    return true;
}

void TDlgInstellingen::FormShow()
{
    setWindowTitle(ClsVertaler::vertaal(u"Instellingen"_s) + u" ["_s + NsProgrammaSettings::geefProfielnaam() + u"]"_s);
    ui->CmbMatchtype->clear();
    ui->CmbMatchtype->addItems({
        ClsVertaler::vertaal(u"Alle Matches"_s),
        u"Record Matches "_s + ClsVertaler::vertaal(u"(historische gegevens)"_s),
        u"Smart Matches "_s + ClsVertaler::vertaal(u"(stamboomgegevens)"_s),
    });
    ui->CmbMatchtype->setCurrentIndex(PreferencesOnlineServicesMyHeritage.Type);

    const int pagina = PreferencesMain.Tab;
    // An impossible page number hides the stack until menuknoopGekozen shows it again. In a normal
    // build 15 (TabTest) is hidden too, while 14 is allowed though no node leads to it.
    ui->PageMain->setVisible(pagina >= 0 && pagina < (isTestversie ? ui->PageMain->count() : int(TabTest)));
    ui->PageMain->setCurrentIndex(pagina);
    ui->TreeViewMenu->clearSelection();
    selecteerMenuknoop(pagina);
    ui->TreeViewMenu->setFocus();
    ui->butToonDialogen->setEnabled(true);
}

void TDlgInstellingen::FormClose(Sluitactie& actie)
{
    // Cancel is never held up by wrong input.
    if (modaalResultaat() == mrOk && !magOpslaan())
        actie = Sluitactie::weiger;
}

// What can't be stored is said while it can still be mended.
bool TDlgInstellingen::magOpslaan()
{
    for (const Getalveld& paar : getalvelden()) {
        if (!paar.veld->text().isEmpty())
            continue;
        // First the page, so that the field is in view when the message about it comes.
        toonPaginaVan(paar.veld);
        magNietLeeg(paar.veld);
        return false;
    }
    try {
        // The input goes first, so that a refusal there stops before maakMappen starts on the
        // folders.
        controleerInvoer();
        maakMappen();
    } catch (const Exception& fout) {
        toonFout(fout.Message);
        return false;
    }
    return true;
}

void TDlgInstellingen::toonPaginaVan(const QWidget* veld)
{
    for (int pagina = 0; pagina < ui->PageMain->count(); ++pagina)
        if (ui->PageMain->widget(pagina)->isAncestorOf(veld))
            selecteerMenuknoop(pagina);
}

void TDlgInstellingen::selecteerMenuknoop(int pagina)
{
    // setCurrentItem fires itemSelectionChanged, so the page turns by itself; a page without a
    // node leaves everything as it is.
    for (QTreeWidgetItemIterator knoop(ui->TreeViewMenu); *knoop; ++knoop)
        if (paginaVan(*knoop) == pagina) {
            ui->TreeViewMenu->setCurrentItem(*knoop);
            return;
        }
}

void TDlgInstellingen::menuknoopGekozen()
{
    // clearSelection in FormShow can lead here too, with nothing selected.
    const QList<QTreeWidgetItem*> gekozen = ui->TreeViewMenu->selectedItems();
    if (gekozen.isEmpty())
        return;
    const int pagina = paginaVan(gekozen.first());
    PreferencesMain.Tab = pagina;
    ui->PageMain->setCurrentIndex(pagina);
    ui->PageMain->show();
    // F1 in the menu explains the page.
    ui->TreeViewMenu->setProperty("HelpContext", ui->PageMain->currentWidget()->property("HelpContext"));
}
