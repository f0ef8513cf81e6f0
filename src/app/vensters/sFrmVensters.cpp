/*
 * Keeps one vector of open windows and shows it twice, as rows in a small tool window and as
 * entries in the menu of the main window. Windows enter through voegVensterToe and leave through
 * verwijderVenster, and vernieuw then brings grid and menu in line with the vector. A choice in
 * either place ends in activeer, which first looks whether the window is still listed. Closing,
 * captions, language and read-only mode walk through the same vector. The place and visibility of
 * the list itself live in Screens.
 */
#include "sFrmVensters.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/nsStringtool.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include "services/vensters/vensterplaats.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/clsBestandbasis.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::Screens;

namespace
{
// Name of a dynamic property that zetTitel puts on a window while its caption carries the tree.
// Without the property the caption counts as bare.
constexpr char kaleTitel[] = "_kaleTitel"; // the caption without the tree

const char* icoon(eVenstersoort soort)
{
    switch (soort) {
    case eVenstersoort::hoofdvenster:
        return "kwistel";
    case eVenstersoort::personenlijst:
        return "personenlijst";
    case eVenstersoort::materiaal:
    case eVenstersoort::fotoviewer:
        return "materiaal";
    case eVenstersoort::kalender:
        return "kalender";
    case eVenstersoort::verwantschap:
        return "verwantschap";
    case eVenstersoort::log:
    case eVenstersoort::aantekeningen:
        return "notitie";
    case eVenstersoort::rapporten:
    case eVenstersoort::preview:
        return "rapport";
    case eVenstersoort::samenvatting:
        return "persoonskaart";
    case eVenstersoort::onderhoud:
        return "sorterenals";
    case eVenstersoort::controle:
    case eVenstersoort::wizardControle:
        return "controle";
    case eVenstersoort::stamboomzoeker:
        return "map";
    case eVenstersoort::groepen:
        return "groepen";
    case eVenstersoort::zoekresultaat:
        return "uitzoeken";
    case eVenstersoort::plugin:
        return "invoegtoepassing";
    case eVenstersoort::onlineMonitor:
        return "browser";
    case eVenstersoort::sjabloondebugger:
        return "debuginspecteer";
    default:
        return "vensters";
    }
}

// Decides in sluit between hide() and close(). These windows can therefore come back later with
// settings that have changed in the meantime.
bool blijftBestaan(eVenstersoort soort)
{
    using enum eVenstersoort;
    for (const eVenstersoort blijver :
         {personenlijst, kalender, onderhoud, aantekeningen, verwantschap, groepen, rapporten, materiaal})
        if (soort == blijver)
            return true;
    return false;
}

// The captions of these tell something of their own.
bool houdtTitel(eVenstersoort soort)
{
    using enum eVenstersoort;
    for (const eVenstersoort eigen :
         {hoofdvenster, fotoviewer, log, wizardControle, plugin, onlineMonitor, preview, sjabloondebugger})
        if (soort == eigen)
            return true;
    return false;
}

// The lines between two persons often lie on the second screen, away from their tree.
bool staatElders(eVenstersoort soort)
{
    return soort == eVenstersoort::verwantschap && QGuiApplication::screens().size() > 1;
}

// One coordinate that differs from its default is enough. Both at their default means that there
// is no stored place to respect.
bool isGeplaatst()
{
    return Screens.ScreenTop != Screens.ScreenTop.standaardwaarde() ||
           Screens.ScreenLeft != Screens.ScreenLeft.standaardwaarde();
}

int marge()
{
    return NsStyle::schaal(12);
}

QSize standaardmaat() // its title has room beside the buttons of the frame
{
    return {NsStyle::schaal(185), NsStyle::schaal(125)};
}

// Room is needed for the list and a margin on both sides. If schaal leaves the numbers as they
// are, that is 2 * 12 + 185 = 209 pixels: with a screen that ends at 1919, a main window ending at
// 1700 fits (1909 < 1919) and one ending at 1710 does not.
bool pastErnaast(const QWidget* hoofdvenster)
{
    return hoofdvenster->frameGeometry().right() + 2 * marge() + standaardmaat().width() <
           hoofdvenster->screen()->availableGeometry().right();
}
} // namespace

// The owner may not be null: it gets the event filter, and later code uses parentWidget() without
// a test.
TFrmVensters::TFrmVensters(QWidget* eigenaar)
    : ClsVensterbasis(eigenaar), GrdVenster(new Rooster(this)), ButPuspin(new QToolButton(this))
{
    setObjectName(u"FrmVensters"_s);
    setProperty("HelpContext", 10040000);
    setWindowFlags(Qt::Tool | Qt::WindowStaysOnTopHint);
    setWindowTitle(u"Vensters"_s);
    resize(200, 200);
    auto* indeling = new QVBoxLayout(this);
    indeling->setContentsMargins({});
    indeling->setSpacing(0);
    ButPuspin->setObjectName(u"ButPuspin"_s);
    ButPuspin->setIcon(pictogram("punaise"));
    ButPuspin->setToolTip(u"Altijd op voorgrond"_s);
    ButPuspin->setAutoRaise(true);
    ButPuspin->setCheckable(true);
    // Set before toggled is connected, so volgPunaise doesn't run for it.
    ButPuspin->setChecked(true);
    indeling->addWidget(ButPuspin, 0, Qt::AlignRight);
    indeling->addWidget(GrdVenster);
    GrdVenster->setObjectName(u"GrdVenster"_s);
    GrdVenster->zetVorm(1, 0);
    GrdVenster->zetRekkolom(0);
    GrdVenster->zetBeelden([](int soort) { return pictogram(icoon(eVenstersoort(soort))); });
    // The number of the kind travels in the image tag, and the function given to zetBeelden turns
    // such a number into a picture. The title goes through naarHtml because it stands in the same
    // text as the tag.
    GrdVenster->onTekst = [this](int, int rij) {
        const StructVenster& ingang = vensters.at(static_cast<std::size_t>(rij));
        return u"<IMG src=\"idx:%1\"> "_s.arg(int(ingang.soort)) + NsStringtool::naarHtml(titel(ingang));
    };
    // The address of the window is the key of its row, so a window can be found again when rows
    // shift. A row past the end gets 0.
    GrdVenster->onSleutel = [this](int rij) {
        return rij < int(vensters.size()) ? qint64(vensters[std::size_t(rij)].venster) : 0;
    };
    GrdVenster->onMenu = [this](QMenu& menu) { GrdVensterMenu(menu); };
    // One left click is enough to bring a window forward; the other buttons leave it where it is.
    connect(GrdVenster, &Rooster::geklikt, this,
            veilig("TFrmVensters::GrdVensterDblClick", [this](int, int rij, Qt::MouseButton knop) {
                if (knop == Qt::LeftButton)
                    activeerRij(rij);
            }));
    connect(GrdVenster, &Rooster::dubbelGeklikt, this,
            veilig("TFrmVensters::GrdVensterDblClick", [this](int, int rij) { activeerRij(rij); }));
    connect(ButPuspin, &QToolButton::toggled, this, veilig("TFrmVensters::ButPuspinClick", [this] { volgPunaise(); }));
    // When another program becomes active the list has to give up its place on top, and it takes
    // it back when this program returns.
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this,
            veilig("TFrmVensters::volgPunaise", [this] { volgPunaise(); }));
    werkAf();
    zetVensterlijst(this);
    // eventFilter waits for the main window being maximised or restored.
    eigenaar->installEventFilter(this);
}

TFrmVensters::~TFrmVensters()
{
    // Windows that close after this must not report to a list that is gone.
    zetVensterlijst(nullptr);
}

// ---- who is open

bool TFrmVensters::bevat(const ClsVensterbasis* venster) const
{
    return std::any_of(vensters.begin(), vensters.end(), [&](const auto& ingang) { return ingang.venster == venster; });
}

// A window that is listed already is left alone, so a repeated call does no harm. The caption is
// set before windowTitleChanged is connected; the other way round zetTitel would set off a refresh
// of its own.
void TFrmVensters::voegVensterToe(ClsVensterbasis* venster, eVenstersoort soort)
{
    if (bevat(venster))
        return;
    if (blijftBestaan(soort)) // read-only mode may have been switched while it was hidden
        venster->pasAlleenLezenAan(venster);
    const StructVenster ingang{venster, soort};
    // The main window is shown last at start-up; tool windows may be there already.
    vensters.insert(soort == eVenstersoort::hoofdvenster ? vensters.begin() : vensters.end(), ingang);
    zetTitel(ingang, aantalProgrammaKopieen > 1 || staatElders(soort));
    venster->pasAlleenLezenAan(venster);      // the switch may have been turned while it was hidden
    if (soort != eVenstersoort::hoofdvenster) // that caption changes with every person, its name here never
        connect(venster, &QWidget::windowTitleChanged, this, &TFrmVensters::vernieuw);
    vernieuw();
    // Once that window stands where it belongs.
    QMetaObject::invokeMethod(
        this,
        [this, venster] {
            // This runs later, from the event loop, so everything is asked again: the window may
            // have left the list, the program may be closing or the list may be visible by now.
            // bevat just compares the pointer, which is allowed even if the window is gone.
            if (!Screens.Visible || isVisible() || programmaSluit || !bevat(venster) || zouIetsBedekken())
                return;
            // The keyboard stays with the window that was just opened.
            setAttribute(Qt::WA_ShowWithoutActivating);
            show();
        },
        Qt::QueuedConnection);
}

void TFrmVensters::selecteerVenster(ClsVensterbasis* venster)
{
    GrdVenster->kies(qint64(venster));
}

// A window that isn't in the list is ignored.
void TFrmVensters::verwijderVenster(ClsVensterbasis* venster)
{
    const auto plaats = std::find_if(vensters.begin(), vensters.end(),
                                     [&](const StructVenster& ingang) { return ingang.venster == venster; });
    if (plaats == vensters.end())
        return;
    // A copy, because erase makes the iterator invalid and the caption still has to be restored.
    const StructVenster ingang = *plaats;
    vensters.erase(plaats);
    disconnect(venster, &QWidget::windowTitleChanged, this, nullptr);
    // Gives the window its bare caption back and removes the property, so that it starts afresh if
    // it is shown again. The signal is disconnected first, or this change would cause an extra
    // refresh.
    zetTitel(ingang, false);
    if (!programmaSluit)
        vernieuw();
}

void TFrmVensters::vernieuw()
{
    // The number of rows comes first: onTekst looks up the window with at(), which throws for a
    // row that no longer exists.
    GrdVenster->zetAantalRijen(int(vensters.size()));
    GrdVenster->vernieuw();
    bouwVenstermenu();
}

QString TFrmVensters::titel(const StructVenster& ingang) const
{
    return ingang.soort == eVenstersoort::hoofdvenster ? ClsVertaler::vertaal(u"Hoofdvenster"_s)
                                                       : ingang.venster->windowTitle();
}

// Built anew at each change. clear() deletes the actions that belong to the menu, and their
// connections go with them. Without a menu of this name the grid is the one place that shows the
// list.
void TFrmVensters::bouwVenstermenu()
{
    auto* menu = parentWidget()->findChild<QMenu*>(u"MenuVenster"_s);
    if (!menu)
        return;
    menu->clear();
    for (const StructVenster& ingang : vensters)
        connect(menu->addAction(pictogram(icoon(ingang.soort)), alsBijschrift(titel(ingang))), &QAction::triggered,
                this,
                veilig("TFrmVensters::activeerMenuvenster", [this, venster = ingang.venster] { activeer(venster); }));
    // With fewer than two windows there is nothing to close together. The shortcut hangs on the
    // action below, so it doesn't work then either.
    if (vensters.size() < 2)
        return;
    menu->addSeparator();
    QAction* alles = menu->addAction(ClsVertaler::vertaal(u"Sluit alle vensters"_s));
    alles->setShortcut(QKeySequence(u"Alt+Q"_s));
    connect(alles, &QAction::triggered, this,
            veilig("TFrmVensters::sluitAlleVensters", [this] { sluitAlleVensters(); }));
}

// ---- one window

void TFrmVensters::activeer(ClsVensterbasis* venster)
{
    if (!bevat(venster))
        return;
    haalNaarVoren(venster);
}

void TFrmVensters::activeerRij(int rij)
{
    if (rij >= 0 && rij < int(vensters.size()))
        activeer(vensters[static_cast<std::size_t>(rij)].venster);
}

void TFrmVensters::sluit(const StructVenster& ingang)
{
    // The main window can't be closed by way of the list; both the popup menu and
    // sluitAlleVensters rely on this or test it themselves.
    if (ingang.soort == eVenstersoort::hoofdvenster)
        return;
    if (blijftBestaan(ingang.soort))
        ingang.venster->hide();
    else
        ingang.venster->close();
}

void TFrmVensters::GrdVensterMenu(QMenu& menu)
{
    const int rij = GrdVenster->huidigeRij();
    if (rij < 0 || rij >= int(vensters.size()))
        return;
    // A copy, since the list may change while the menu is open. For the same reason each choice
    // asks bevat again before it touches the window.
    const StructVenster ingang = vensters[static_cast<std::size_t>(rij)];
    const auto keuze = [&](const QString& text, auto handeling) {
        connect(menu.addAction(ClsVertaler::vertaal(text)), &QAction::triggered, this,
                veilig("TFrmVensters::PopupMenu1", [this, ingang, handeling] {
                    if (bevat(ingang.venster))
                        handeling();
                }));
    };
    keuze(u"Venster maximaliseren"_s, [ingang] { ingang.venster->showMaximized(); });
    keuze(u"Venster minimaliseren"_s, [ingang] { ingang.venster->showMinimized(); });
    if (ingang.soort != eVenstersoort::hoofdvenster)
        keuze(u"Venster sluiten"_s, [this, ingang] { sluit(ingang); });
}

// ---- all windows; closing one changes the list

void TFrmVensters::CloseAll()
{
    // Walks through a copy, because a window that closes takes itself out of `vensters`. bevat
    // skips windows that went along with an earlier one. Unlike sluit this also closes the kinds
    // that are normally hidden.
    for (const StructVenster& ingang : std::vector(vensters))
        if (ingang.soort != eVenstersoort::hoofdvenster && ingang.soort != eVenstersoort::stamboomzoeker &&
            bevat(ingang.venster))
            ingang.venster->close();
}

void TFrmVensters::sluitAlleVensters()
{
    // Works on a copy from back to front: with main window, A and B in the list, B goes first,
    // then A, and sluit leaves the main window.
    const std::vector alle(vensters);
    for (auto ingang = alle.rbegin(); ingang != alle.rend(); ++ingang)
        if (bevat(ingang->venster))
            sluit(*ingang);
}

// The order matters. First the captions lose their tree and the components are restored, then the
// table is replaced, and after that the components are translated with the new table. Translating
// before the restore would start from texts in the previous language.
void TFrmVensters::wisselTaal(const QString& vertaling, const QString& eigenVertaling)
{
    for (const StructVenster& ingang : std::vector(vensters))
        zetTitel(ingang, false);
    // The main window is put in by hand, because at start-up it may not be listed yet; the test
    // below keeps it from being handled twice.
    std::vector<QWidget*> open = {parentWidget(), this};
    for (const StructVenster& ingang : vensters)
        if (ingang.venster != parentWidget())
            open.push_back(ingang.venster);
    for (QWidget* venster : open)
        ClsVertaler::herstelComponent(venster);
    // A file that can't be read leaves the language as it was; it must not keep the program from starting.
    voerVeiligUit("TFrmVensters::wisselTaal", [&] { ClsVertaler::laadVertaaltabel(vertaling, eigenVertaling); });
    // These names are stored as text, so they have to be fetched again after the change of
    // language. Without an open tree there are none.
    if (Database)
        for (const auto& [soort, bestand] : Database->bestanden)
            bestand->weergavenaam = ClsDatabase::weergavenaam(soort);
    for (QWidget* venster : open)
        ClsVertaler::vertaalComponent(venster);
    zetTitels(aantalProgrammaKopieen > 1);
    vernieuw();
}

void TFrmVensters::pasAlleenLezenToe()
{
    // Reaches just the listed windows; the others catch up in voegVensterToe.
    for (const StructVenster& ingang : vensters)
        ingang.venster->pasAlleenLezenAan(ingang.venster);
}

void TFrmVensters::vernieuwVensters(eVenstersoort soort)
{
    if (soort == eVenstersoort::onderhoud)
        Q_EMIT boomsignalen().tekstenGewijzigd();
}

void TFrmVensters::verversLijstvensters()
{
    using enum eVenstersoort;
    for (const StructVenster& ingang : vensters)
        if (ingang.soort == personenlijst || ingang.soort == verwantschap || ingang.soort == zoekresultaat ||
            ingang.soort == groepen)
            for (Rooster* rooster : ingang.venster->findChildren<Rooster*>())
                rooster->vernieuw();
}

void TFrmVensters::zetTitels(bool metStamboom)
{
    for (const StructVenster& ingang : std::vector(vensters))
        zetTitel(ingang, metStamboom || staatElders(ingang.soort));
}

// With folder "/bomen/" and tree "test" the caption "Kalender" becomes "Kalender - /bomen/test",
// and the property keeps "Kalender". A second call recognises that beginning and starts from the
// bare caption again, so the tree isn't added twice. With metStamboom false the caption returns to
// "Kalender" and the property goes.
void TFrmVensters::zetTitel(const StructVenster& ingang, bool metStamboom)
{
    if (houdtTitel(ingang.soort))
        return;
    ClsVensterbasis* venster = ingang.venster;
    const QVariant kaal = venster->property(kaleTitel);
    // The window may have given itself another caption since.
    const QString titel =
        kaal.isValid() && venster->windowTitle().startsWith(kaal.toString()) ? kaal.toString() : venster->windowTitle();
    // Without an open tree there is nothing to add, whatever the caller asks.
    const bool toon = metStamboom && Database;
    venster->setProperty(kaleTitel, toon ? QVariant(titel) : QVariant());
    const QString stamboom = toon ? Database->stamboommap + Database->naam : QString();
    // An empty caption becomes the tree alone, without the dash.
    venster->setWindowTitle(toon && !titel.isEmpty() ? titel + u" - "_s + stamboom : titel + stamboom);
}

// ---- the list's own window

void TFrmVensters::brengVensterNaarVoren()
{
    Screens.Visible = true;
    setAttribute(Qt::WA_ShowWithoutActivating, false);
    // Has to be set before show(), or FormActivate would hand the keyboard straight on to another
    // window.
    gevraagd = true;
    show();
    haalNaarVoren(this);
}

// Some desktops give the keyboard to this window when it appears, or when a dialog closes. The user goes on where he
// was.
void TFrmVensters::FormActivate()
{
    // Without a current row this takes row 0. The list may be empty too, hence the test against
    // its size.
    const auto rij = static_cast<std::size_t>(std::max(GrdVenster->huidigeRij(), 0));
    if (!gevraagd && rij < vensters.size() && !QApplication::activeModalWidget())
        vensters[rij].venster->activateWindow();
}

void TFrmVensters::FormDeactivate()
{
    // One request lasts until the list loses the keyboard; after that FormActivate sends the user
    // back again.
    gevraagd = false;
    FormHide();
}

// Above the other windows of this program, not above its questions nor above the windows of others.
void TFrmVensters::volgPunaise()
{
    // As long as the native window hasn't been made, windowHandle() is null and just the setting
    // is kept.
    Screens.Pin = ButPuspin->isChecked();
    if (QWindow* venster = windowHandle()) // changing the flag of the widget would hide it
        venster->setFlag(Qt::WindowStaysOnTopHint, ButPuspin->isChecked() && !QApplication::activeModalWidget() &&
                                                       QGuiApplication::applicationState() == Qt::ApplicationActive);
}

// These events come when a dialog blocks this window or lets it go, the moments at which the flag
// must be worked out again.
bool TFrmVensters::event(QEvent* gebeurtenis)
{
    if (gebeurtenis->type() == QEvent::WindowBlocked || gebeurtenis->type() == QEvent::WindowUnblocked)
        volgPunaise();
    return ClsVensterbasis::event(gebeurtenis);
}

void TFrmVensters::FormShow()
{
    Screens.Pin = ButPuspin->isChecked();
    zetOpPlaats(this, Screens);
    // Empty means that the present place counts as the user's choice; zetUitDeWeg fills it when
    // the program chooses.
    vanzelf.reset();
    if (!isGeplaatst())
        zetUitDeWeg();
}

// It comes by itself only where it has room: beside the main window, or at the place that the user gave it.
bool TFrmVensters::zouIetsBedekken() const
{
    return parentWidget()->isMaximized() || (!isGeplaatst() && !pastErnaast(parentWidget()));
}

// A main window that is maximised needs the whole screen; the menu "Venster" and F9 remain.
bool TFrmVensters::eventFilter(QObject* object, QEvent* gebeurtenis)
{
    if (object == parentWidget() && gebeurtenis->type() == QEvent::WindowStateChange && Screens.Visible &&
        !parentWidget()->isMinimized()) {
        // Hiding here leaves Screens.Visible true, so the list returns, without taking the
        // keyboard, once the main window is no longer maximised. Minimising is passed over.
        setAttribute(Qt::WA_ShowWithoutActivating);
        setVisible(!zouIetsBedekken());
    }
    return ClsVensterbasis::eventFilter(object, gebeurtenis);
}

// Nobody has placed it yet, and where it would stand are the menus of the main window.
void TFrmVensters::zetUitDeWeg()
{
    const QRect hoofd = parentWidget()->frameGeometry();
    // The size comes first, because width() and height() are used below. With a margin of 12 and a
    // size of 185 by 125, a main window whose corner is at (1000, 700) and that has no room beside
    // it puts the list at (803, 527).
    resize(standaardmaat());
    move(pastErnaast(parentWidget()) ? hoofd.topRight() + QPoint(marge(), 4 * marge())
                                     : hoofd.bottomRight() - QPoint(width() + marge(), height() + 4 * marge()));
    corrigeerVensterpositie(this);
    // Read after the correction, so that FormHide compares with the place where the window really
    // came to stand.
    vanzelf = geometry().topLeft();
}

void TFrmVensters::FormHide()
{
    constexpr int speling = 40; // some window managers shift a new window by its title bar
    // A place that the program chose is stored only after a real move: a shift of 25 and 10 makes
    // 35 and is ignored, 30 and 15 makes 45 and is kept. Storing it sooner would make isGeplaatst
    // take it for the user's choice.
    if (!vanzelf || (geometry().topLeft() - *vanzelf).manhattanLength() > speling)
        onthoudPlaats(this, Screens);
}

void TFrmVensters::FormClose(Sluitactie&)
{
    // Closing the list means that it shouldn't come by itself any more, until
    // brengVensterNaarVoren. The end of the program is no such wish.
    if (!programmaSluit)
        Screens.Visible = false;
}

void ClsVensterverwijzingen::leegmaken()
{
    // The map is emptied before the first window is touched, so zoek can't hand out an old window
    // meanwhile. A window that was already destroyed has left a null pointer and is skipped.
    for (const auto& [soort, venster] : std::exchange(vensters, {}))
        if (venster) {
            // Out of sight at once, but deleted later, from the event loop, because code of the
            // window may still be running.
            venster->hide();
            venster->deleteLater();
        }
}
