// Every window of the program on a screen of 1366 x 768, with the smallest and the largest letters: it must fit with
// its frame, clip none of its texts and show what has the keyboard. With KWISTEL_BEELDEN set, a picture of each is
// saved in that folder.
#include "check/sFrmControle.h"
#include "check/sFrmTekstEdit.h"
#include "dates/sDlgDatumKiezer.h"
#include "gedcom/sDlgGedcomExport.h"
#include "hulp/persoonvenster.h"
#include "lists/sDlgMateriaalNietInVoorkeurLokatie.h"
#include "lists/sFrmViewerFoto.h"
#include "maintenance/sDlgBestandherstel.h"
#include "maintenance/sDlgConversieNaar8.h"
#include "maintenance/sDlgVeiligheidskopie.h"
#include "online/sFrmMyHeritageMonitor.h"
#include "persons/sFrmMateriaal.h"
#include "persons/sFrmPersoonSelecteren.h"
#include "plugins/sDlgAutoUpdate.h"
#include "plugins/sDlgWachtOpPlugin.h"
#include "plugins/sFrmPluginNieuw.h"
#include "reports/debugger/sDlgMemoZoeken.h"
#include "reports/debugger/sFrmSjabloonDebugger.h"
#include "reports/sFrmPreview.h"
#include "reports/sFrmRapport.h"
#include "reports/sFrmSjabDialog.h"
#include "reports/sFrmSjabTabbladDialoog.h"
#include "selection/sDlgGroepenCombineren.h"
#include "selection/sDlgWijzigGroepEigenschappen.h"
#include "selection/sFrmZoekresultaat.h"
#include "services/sFrmLog.h"
#include "services/sFrmVoortgangsbalk.h"
#include "settings/sDlgPrivacyFilter.h"
#include "settings/sDlgVraag.h"
#include "storage/sDlgOpslaan.h"

namespace
{
// Windows that a command of the main window opens.
const char* const opdrachten[] = {
    "ActBestandNieuw",
    "MitOpslaanAls",
    "ActBestandGedcomImport",
    "Eigenschappen1",
    "ActPersoonNieuw",
    "RelatieNieuw",
    "ActStamboomZoeken",
    "ActVensterGroep",
    "MitSelectieAanNieuweGroep",
    "KindKoppelen",
    "GetuigeGKoppelen",
    "MenuPersoonMaakTab",
    "ActVensterPersonenlijst",
    "ActVensterSamenvatting",
    "ActVensterVenster",
    "ActBestandInstellingen",
    "ActInformatie",
    "MenuStamboomControleer",
    "Plaats1",
    "ActVensterVerwantschap",
    "ActVensterKalender",
    "ActPersoonFeitNieuw",
    "MenuExtraNotities",
    "ActVensterRapporten",
    "ActVenserWizard",
    "ActBestandZoekStambomen",
};

// The other windows, made with the main window as their owner.
QDate gekozenDatum(2026, 1, 1);
// Sixty equal check boxes, together too tall for a screen of 768 pixels: at 13 pixels each they
// would take 780. The window can fit only if it does not grow along with them.
Sjabloondialoog langeDialoog{
    u"Keuze"_s, 170, u"Wat moet erin?"_s, dsVinkje, {60, {true, 1, 0, u"Bronnen en getuigen"_s, {}}}};
// The same long dialog twice on one tab, so that this window is put to the same test.
Sjabloontabbladdialoog formulier{
    u"Keuze"_s, 300, {}, {{u"Blad"_s, 1, 2, {{{1, 1}, langeDialoog}, {{2, 1}, langeDialoog}}}}};
// The makers below capture nothing and use these by name, so they stand at this level and outlive
// the windows that refer to them.
Pakketlijst onderdelen = {{u"Bonus rapporten"_s, {}}}, gevonden;
ClsThreadOndersteuningPlugin pluginwerk;
// Each call makes a new window that the caller must delete. Two of them ignore the owner they are
// given. Database is dereferenced within the call and not when this list is built, so a tree must
// have been opened before a maker runs.
const std::function<QWidget*(QWidget*)> andere[] = {
    [](QWidget* e) { return new TDlgAutoUpdate(e, true, onderdelen, {}); },
    [](QWidget* e) { return new TDlgWachtOpPlugin(e, gevonden, ClsThreadPlugin::programmadelen, pluginwerk); },
    [](QWidget* e) { return new TFrmPluginNieuw(e, onderdelen, ClsThreadPlugin::invoegtoepassingen, {}); },
    [](QWidget* e) { return new TDlgBestandherstel(e, *Database, false, [](bool) {}); },
    [](QWidget*) { return new TDlgConversieNaar8; },
    [](QWidget* e) { return new TDlgVeiligheidskopie(e, *Database, {}, false, [](const QString&) {}); },
    [](QWidget* e) { return new TDlgDatumKiezer(e, &gekozenDatum); },
    [](QWidget* e) { return new TDlgGedcomExport(e); },
    [](QWidget* e) { return new TDlgGroepenCombineren(e, {}, 0); },
    [](QWidget* e) { return new TDlgWijzigGroepEigenschappen(e, 1, u"Leiden"_s, {}); },
    [](QWidget* e) { return new TFrmZoekresultaat(e); },
    [](QWidget* e) { return new TDlgPrivacyFilter(e); },
    [](QWidget* e) { return new TDlgVraag(e); },
    [](QWidget* e) { return new TDlgVraagInvoer(e, false, u"Naam van het profiel"_s, u"Profiel"_s); },
    [](QWidget* e) {
        return new TFrmControle(e, {{1, 0, 0, u"Jan Berg\r\nGeslacht niet bekend"_s}});
    },
    [](QWidget* e) { return new TFrmTekstEdit(e, u"Tekst wijzigen"_s, u"Leiden"_s); },
    [](QWidget* e) { return new TFrmLog(e); },
    [](QWidget* e) { return new TFrmMyHeritageMonitor(e); },
    [](QWidget* e) { return new TDlgMateriaalNietInVoorkeurLokatie(e); },
    [](QWidget* e) { return new TFrmMateriaal(e); },
    [](QWidget* e) { return new TFrmViewerFoto(e, u"/fotos/opa.jpg"_s); },
    [](QWidget* e) { return new TFrmPersoonSelecteren(e, u"Tweede ouder selecteren"_s, {u"Els Vos"_s}); },
    [](QWidget* e) { return new TFrmPreview(e); },
    [](QWidget* e) { return new TFrmRapport(e, nullptr, pfsToepassen, {}); },
    [](QWidget* e) { return new TFrmSjabDialog(e, langeDialoog); },
    [](QWidget* e) { return new TFrmSjabloonDebugger(e); },
    [](QWidget* e) { return new TDlgMemoZoeken(e, {}); },
    [](QWidget* e) { return new TFrmSjabTabbladDialoog(e, formulier); },
    [](QWidget* e) { return new TFrmVoortgangsbalk(e); },
    [](QWidget*) { return new TDlgOpslaan(u"Familie.kwsb inpakken"_s); },
};

// Judges labels and buttons by comparing the room that their text needs with the room they have;
// other controls count as good.
bool kaptTekstAf(const QWidget* control)
{
    if (const auto* label = qobject_cast<const QLabel*>(control)) {
        if (label->text().isEmpty() || label->sizePolicy().horizontalPolicy() == QSizePolicy::Ignored)
            return false; // such a label shortens its text on purpose
        // A label that wraps has no fixed width to compare, so the height at its present width
        // decides. Text that needs 48 pixels passes in 47 and fails in 46.
        if (label->wordWrap())
            return label->heightForWidth(label->width()) > label->height() + 1;
    } else if (const auto* knop = qobject_cast<const QAbstractButton*>(control)) {
        // A tool button with an icon shows just that icon unless told otherwise, so the width of
        // its text says nothing.
        const auto* hulpknop = qobject_cast<const QToolButton*>(knop);
        if (knop->text().isEmpty() || (hulpknop && !hulpknop->icon().isNull()))
            return false;
        // TextShowMnemonic leaves the & of the shortcut out of the measure. A text of 60 pixels
        // passes in a button of 66 and fails in one of 65.
        if (qobject_cast<const QPushButton*>(knop)) // its size hint is wider than its text needs
            return knop->fontMetrics().size(Qt::TextShowMnemonic, knop->text()).width() + 6 > knop->width();
    } else {
        return false;
    }
    // For the remaining labels and buttons the size hint is the need, with one pixel to spare in
    // width and three in height.
    return control->sizeHint().width() > control->width() + 1 || control->sizeHint().height() > control->height() + 3;
}

// What a list shows in its cells, and what can be scrolled, may go beyond its parent.
bool steektUit(const QWidget* control)
{
    // Looks at all ancestors and not just the parent, because a control can lie several levels
    // deep within a scroll area.
    for (const QWidget* ouder = control->parentWidget(); ouder; ouder = ouder->parentWidget())
        if (qobject_cast<const QAbstractScrollArea*>(ouder) || qobject_cast<const QTabBar*>(ouder))
            return false;
    // Both rectangles are in the coordinates of the parent, with one pixel of play on each side.
    // There must be a parent, which holds for what findChildren returns.
    return !control->parentWidget()->rect().adjusted(-1, -1, 1, 1).contains(control->geometry());
}

// Who uses the keyboard sees where he is.
bool toontFocus(QWidget* control)
{
    // The reason matters: a style may draw the focus differently after a click than after the Tab
    // key.
    control->setFocus(Qt::TabFocusReason);
    const auto* boom = qobject_cast<const QTreeWidget*>(control);
    if (!control->hasFocus() || (boom && !boom->topLevelItemCount())) // handed on to a part of it; nothing to choose
        return true;
    // Two pictures of the control, with and without the focus. If they are equal, a user cannot
    // see where the keyboard is. The first must be taken before clearFocus.
    const QImage met = control->grab().toImage();
    control->clearFocus();
    return control->grab().toImage() != met;
}

struct AlleVensters : Persoonvenster, testing::WithParamInterface<int> {
    void keurControls(const QWidget* getoond)
    {
        // Lets pending layouts finish; before that the sizes may still be those of a window that
        // was never laid out.
        QCoreApplication::processEvents();
        // findChildren also enters windows that are children of this one, hence the test on
        // window(). Hidden controls are skipped, among them those on tab pages that are not in
        // front.
        for (const QWidget* control : getoond->findChildren<QWidget*>())
            if (control->window() == getoond && control->isVisible() && (kaptTekstAf(control) || steektUit(control)))
                ADD_FAILURE() << getoond->metaObject()->className() << " clips " << qPrintable(control->objectName())
                              << " \"" << qPrintable(control->property("text").toString()) << '"';
    }
    void keurFocus(QWidget* getoond)
    {
        getoond->activateWindow();
        QCoreApplication::processEvents();
        // A control has the focus only within the active window. Without this, toontFocus would
        // find hasFocus false and approve everything.
        EXPECT_TRUE(getoond->isActiveWindow());
        getoond->setAttribute(Qt::WA_KeyboardFocusChange); // as the key Tab does
        for (QWidget* control : getoond->findChildren<QWidget*>())
            if (control->window() == getoond && control->isVisible() && control->isEnabled() &&
                control->focusPolicy() & Qt::TabFocus && !toontFocus(control))
                ADD_FAILURE() << getoond->metaObject()->className() << " hides the focus of "
                              << control->metaObject()->className() << ' ' << qPrintable(control->objectName());
    }
    // The picture is taken before the focus moves and pages are turned, so it shows the window as
    // it opened. The order of these steps therefore matters.
    void keur(QWidget* getoond)
    {
        const char* naam = getoond->metaObject()->className();
        keurControls(getoond);
        // A question and a progress bar take the topic of the window that they serve.
        if (!getoond->inherits("TDlgVraag") && !getoond->inherits("TDlgVraagInvoer") &&
            !getoond->inherits("TFrmVoortgangsbalk")) {
            EXPECT_NE(getoond->property("HelpContext").toInt(), 0) << naam << " has no help topic";
        }
        // Gives names such as TFrmLog-8.png. The folder must exist already, since saving a picture
        // does not create it.
        if (const QString map = qEnvironmentVariable("KWISTEL_BEELDEN"); !map.isEmpty())
            getoond->grab().save(u"%1/%2-%3.png"_s.arg(map, QLatin1String(naam)).arg(GetParam()));
        if (GetParam() == 8)
            keurFocus(getoond);
        // Brings the pages to the front in turn, because keurControls passes over what is not
        // visible. Afterwards the last visible page stays in front.
        for (QTabWidget* boek : getoond->findChildren<QTabWidget*>())
            for (int pagina = 0; pagina < boek->count() && boek->window() == getoond; ++pagina)
                if (boek->isTabVisible(pagina)) {
                    boek->setCurrentIndex(pagina);
                    keurControls(getoond);
                }
        // Adds 4 to the width and 28 to the height. With the full 1366 x 768 available, a window
        // may need at most 1362 x 740 for itself.
        constexpr QMargins rand(2, 24, 2, 4); // of a usual window manager; the screen of the tests draws none
        const QRect scherm = getoond->screen()->availableGeometry();
        EXPECT_TRUE(scherm.contains(getoond->geometry())) << naam << " leaves the screen";
        const QSize minstens = getoond->minimumSize().grownBy(rand);
        EXPECT_TRUE(minstens.width() <= scherm.width() && minstens.height() <= scherm.height())
            << naam << " needs " << minstens.width() << " x " << minstens.height();
    }
    // Looks at what the command has opened and closes it. Answers the number of windows.
    int keurNieuweVensters()
    {
        QList<QPointer<QWidget>> nieuwe; // closing one may delete another
        // The list is complete before anything closes. Windows left open by an earlier command
        // would be counted again, which is why each one is closed after the check.
        for (QWidget* getoond : QApplication::topLevelWidgets())
            if (getoond != venster.get() && getoond->isVisible())
                nieuwe << getoond;
        for (const QPointer<QWidget>& nieuw : nieuwe)
            if (nieuw) {
                keur(nieuw);
                nieuw->close();
            }
        // Also counts a window that disappeared together with another before it was looked at,
        // since the command did open it.
        return int(nieuwe.size());
    }
};
} // namespace

TEST_P(AlleVensters, FitASmallScreenAndClipNoText)
{
    // The letter size must be set before pasUiterlijkToe, and both before start, so that the
    // windows are built with it.
    PreferencesMain.FontSize = GetParam();
    PreferencesScreenMain.ShowPersons = false;
    NsStyle::pasUiterlijkToe();
    // Two linked persons, so that commands about a person or a child have somebody to work on.
    start(maakBoom([](Testboom& boom) {
        const auto jan = boom.persoon(u"Jan"_s, u"Berg"_s, gsMan, 1850);
        boom->voegKoppelingToe({jan, boom.persoon(u"Piet"_s, u"Berg"_s, gsMan, 1880), ktKind, 1});
    }));
    keur(venster.get());

    for (const char* opdracht : opdrachten) {
        SCOPED_TRACE(opdracht);
        int gezien = 0;
        QTimer modaal;
        modaal.setSingleShot(true);
        // A modal dialog keeps trigger() from returning, so the look has to come from within its
        // own event loop. The timer tries again after 10 ms until such a window is active, then
        // checks and closes it, which lets trigger() go on.
        QObject::connect(&modaal, &QTimer::timeout, [&] {
            if (QApplication::activeModalWidget())
                gezien += keurNieuweVensters();
            else
                modaal.start(10);
        });
        modaal.start(10);
        // An unknown name gives no action, and the next line would use a null pointer.
        ASSERT_TRUE(venster->actie(opdracht));
        venster->actie(opdracht)->trigger();
        // keurControls handles events, so a timer still running could fire in the middle of the
        // check below.
        modaal.stop();
        // Windows that are not modal are still open here and are checked now; gezien holds those
        // that the timer dealt with.
        EXPECT_GT(gezien + keurNieuweVensters(), 0) << "opened no window";
    }
    for (const auto& maak : andere) {
        // Deletes the window at the end of the round. That is before the main window goes, which
        // then no longer owns it.
        const std::unique_ptr<QWidget> ander(maak(venster.get()));
        // show() returns at once for dialogs too, so no timer is needed here.
        ander->show();
        keur(ander.get());
        ander->hide();
    }
}

// Runs the whole round twice; keur checks the focus at size 8 only.
INSTANTIATE_TEST_SUITE_P(Lettergrootte, AlleVensters, testing::Values(8, 15));
