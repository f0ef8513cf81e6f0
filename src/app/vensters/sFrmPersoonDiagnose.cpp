/*
 * Builds the support items of the menu bar, the donation reminder and the diagnostic menu with its
 * DEBUG page. bouwOndersteuning must have run before herinnerAanDonatie, which looks up the
 * MenuDoneer action made there, and bouwDiagnose places its menu by the same name. The diagnostic
 * parts are always built, but their visibility follows uitgebreidLoggen at each update of the
 * commands. The page is filled again whenever boomsignalen() reports that a person is shown.
 */
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "dates/clsDatum.h"
#include "dates/nsDatum.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "persons/vensterdump.h"
#include "platform/buitenwereld.h"
#include "platform/vensters/veilig.h"
#include "sFrmPersoon.h"
#include "services/nsKwistel.h"
#include "services/sFrmLog.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/websites.h"
#include "ui_sFrmPersoon.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
constexpr int dagenTussenHerinneringen = 7;
constexpr std::chrono::minutes duurVanHerinnering(1);
const QColor herinneringskleur(0xC0DCC0);

// The style draws an item of the menu bar in these colours; empty ones make it plain again.
void laatOpvallen(QAction* menukop, const QVariant& achtergrond, const QVariant& tekstkleur)
{
    menukop->setProperty("achtergrond", achtergrond);
    menukop->setProperty("tekstkleur", tekstkleur);
}

QPlainTextEdit* maakDebugMemo(QWidget* pagina)
{
    auto* memo = new QPlainTextEdit(pagina);
    memo->setObjectName(u"DebugMemo"_s);
    memo->setProperty("Tag", 1); // not to be translated
    memo->setReadOnly(true);
    memo->setLineWrapMode(QPlainTextEdit::NoWrap);
    memo->setStyleSheet(u"QPlainTextEdit { background: black; color: lime; font-family: 'Courier New', monospace }"_s);
    auto* indeling = new QVBoxLayout(pagina);
    indeling->setContentsMargins({});
    indeling->addWidget(memo);
    return memo;
}

void mitLogClick(TFrmPersoon&)
{
    if (FrmLog)
        FrmLog->toon();
}
} // namespace

void TFrmPersoon::bouwOndersteuning()
{
    voegOpdrachtenToe("MenuHelp", "ActInformatie",
                      {{"MenuHelpOnlineSupport", u"&Online Support...", nullptr, nullptr,
                        [](TFrmPersoon&) { toonForumpagina(u"/forum"_s); }, nullptr},
                       lijn});
    // The Shift key is read at the moment of the click and passed on to toonForumpagina.
    const auto doneer = [](TFrmPersoon&) {
        toonForumpagina(u"/doneer.html"_s, buitenwereld().toetsen().testFlag(Qt::ShiftModifier));
    };
    voegOpdrachtenToe(nullptr, nullptr, {{"MenuDoneer", u"€ Doneer!", nullptr, nullptr, doneer, nullptr}});
    kader->menuBar()->addAction(actie("MenuDoneer"));

    if (isTestversie || isRcVersie) {
        QAction* merk = kader->menuBar()->addAction(isRcVersie ? u"RC-versie"_s : u"Testversie"_s);
        merk->setObjectName(u"MenuVersieaanduiding"_s);
        // Only a label: disabled, so it cannot be chosen.
        merk->setEnabled(false);
        laatOpvallen(merk, QColor(Qt::white), QColor(Qt::red));
    }
}

// At most once a week, and not in the first week, the item stands out for a minute.
void TFrmPersoon::herinnerAanDonatie()
{
    // A reference, so the assignment at the end changes the setting itself. Zero means that no
    // date has been recorded yet: the first run then only notes today and shows nothing.
    auto& laatste = NsProgrammaSettings::System.Dk;
    if (laatste != 0) {
        ClsDatum grens(std::uint32_t(int{laatste}));
        grens.telDagenOp(dagenTussenHerinneringen);
        // The day of the limit itself still counts as too early. With 1 March recorded the limit
        // is 8 March, and the item first stands out on 9 March. Returning here also leaves the
        // recorded date as it is; otherwise a daily start would put off the reminder for ever.
        if (NsDatum::vergelijkDatums(ClsDatum::vandaag(), grens.waarde()) <= 0)
            return;
        laatOpvallen(actie("MenuDoneer"), herinneringskleur, QColor(Qt::black));
        auto* wekker = new QTimer(this);
        wekker->setObjectName(u"TimerDoneerknop"_s);
        wekker->setSingleShot(true);
        connect(wekker, &QTimer::timeout, this, [this] {
            laatOpvallen(actie("MenuDoneer"), {}, {});
            // A changed property does not repaint the menu bar by itself, so the old colours would
            // stay until something else redraws it.
            kader->menuBar()->update();
        });
        wekker->start(duurVanHerinnering);
    }
    laatste = int(ClsDatum::vandaag());
}

// The menu and the page are there only while detailed logging is on.
void TFrmPersoon::bouwDiagnose()
{
    constexpr auto loggen = [](const Toestand& s) { return s.personen && uitgebreidLoggen; };
    QMenu* menu = voegMenuToe("menuKwistel", u"[KWISTEL]", nullptr, "MenuDoneer");
    voegOpdrachtenToe("menuKwistel", nullptr,
                      {{"mitLog", u"Log stamboom", nullptr, nullptr, mitLogClick, loggen},
                       {"DumpnaarCodeSite1", u"Dump naar CodeSite", "Ctrl+D", nullptr,
                        [](TFrmPersoon&) { Database->dumpAantallen(); }, loggen},
                       {"DumpkoppelingbestandnaarCodeSite1", u"Dump koppelingbestand naar CodeSite", nullptr, nullptr,
                        [](TFrmPersoon&) { Database->dumpKoppelingBestand(); }, loggen}});

    auto* pagina = new QWidget;
    pagina->setObjectName(u"TabDebug"_s);
    QPlainTextEdit* memo = maakDebugMemo(pagina);
    ui->PageMain->addTab(pagina, u"DEBUG"_s);
    // Copies the pointers to the menu and the page, since the local variables are gone when the
    // signal arrives.
    connect(this, &TFrmPersoon::opdrachtenBijgewerkt, this, [=, this](const Toestand& stand) {
        menu->menuAction()->setVisible(loggen(stand));
        // The number is looked up each time because tabs may have moved. The tab is touched only
        // when its visibility really has to change.
        if (const int nummer = ui->PageMain->indexOf(pagina); ui->PageMain->isTabVisible(nummer) != loggen(stand))
            ui->PageMain->setTabVisible(nummer, loggen(stand));
    });
    connect(&boomsignalen(), &Boomsignalen::persoonGetoond, this, veilig("TFrmPersoon::dumpVenster", [memo] {
        // The dump replaces the previous one and is made only while logging is on, so ordinary
        // browsing does not pay for it.
        if (uitgebreidLoggen && Database && huidigePersoon)
            memo->setPlainText(dumpVenster(*Database, *huidigePersoon).join(u'\n'));
    }));
}
