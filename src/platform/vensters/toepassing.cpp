#include "toepassing.h"
#include "platform/clsThread.h"
#include "platform/privacystatus.h"
#include "veilig.h"
#include <QAbstractSpinBox>
#include <QComboBox>
#include <QKeyEvent>
#include <QLibraryInfo>
#include <QLineEdit>
#include <QMenuBar>
#include <QPointer>
#include <QSlider>
#include <QSocketNotifier>
#include <QTimer>
#include <QTimerEvent>
#include <QTranslator>
#include <csignal>
#include <fcntl.h>
#include <unistd.h>

namespace
{
bool (*invoerVooraf)(QWidget*, QEvent*) = nullptr;
bool muisIngedrukt = false;
int boomnummer = 0; // of the tree that is open

int afbreekpijp[2] = {-1, -1};
void bijSignaal(int) // a signal may interrupt anything, so that it can do no more than this
{
    const char teken = 0;
    [[maybe_unused]] const ssize_t n = ::write(afbreekpijp[1], &teken, 1);
}

bool isInvoer(QEvent::Type soort)
{
    return soort == QEvent::KeyPress || soort == QEvent::MouseButtonPress || soort == QEvent::MouseButtonRelease ||
           soort == QEvent::MouseButtonDblClick || soort == QEvent::ContextMenu || soort == QEvent::Wheel ||
           soort == QEvent::Shortcut || soort == QEvent::DragEnter || soort == QEvent::DragMove ||
           soort == QEvent::Drop;
}

// AltGr, which some systems tell as Ctrl+Alt, does type.
bool isLetterMetAlt(const QKeyEvent& toets)
{
    return toets.modifiers() & Qt::AltModifier && !(toets.modifiers() & Qt::ControlModifier) && !toets.text().isEmpty();
}

// The choice or number that this control is, or is the text of.
QWidget* keuzeVan(QWidget* control)
{
    for (QWidget* deel : {control, control->parentWidget()})
        if (qobject_cast<QComboBox*>(deel) || qobject_cast<QAbstractSpinBox*>(deel) || qobject_cast<QSlider*>(deel))
            return deel;
    return nullptr;
}

// A text that is longer than its field is read from its beginning: when the user comes with Tab, which chooses the
// whole text, and when he has gone on.
void toonBegin(QLineEdit& veld, const QFocusEvent& focus)
{
    const int lengte = int(veld.text().size());
    if (focus.gotFocus() && veld.hasSelectedText() && veld.selectionLength() == lengte) {
        veld.deselect(); // else the cursor stays where it is, at the end
        veld.setSelection(lengte, -lengte);
    } else if (!veld.hasFocus() && veld.window()->focusWidget() != &veld && // a message may have sent him back
               (focus.reason() == Qt::TabFocusReason || focus.reason() == Qt::BacktabFocusReason ||
                focus.reason() == Qt::MouseFocusReason)) {
        veld.home(false);
    }
}
} // namespace

Toepassing::Toepassing(int& argc, char** argv) : QApplication(argc, argv)
{
    // The toolkit's own texts: buttons, menus of text fields, the file dialogs.
    auto* vertaling = new QTranslator(this);
    if (vertaling->load(QStringLiteral("qtbase_nl"), QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        installTranslator(vertaling);
    installEventFilter(this);
}

Toepassing* Toepassing::huidige()
{
    return qobject_cast<Toepassing*>(QCoreApplication::instance());
}

bool Toepassing::notify(QObject* ontvanger, QEvent* gebeurtenis)
{
    // A text field drops its selection when the focus leaves it, but not for a menu that pops up. The menu bar takes
    // the focus for a moment when a command is chosen with the keyboard, and that command is about the selection.
    if (gebeurtenis->type() == QEvent::FocusOut &&
        static_cast<QFocusEvent*>(gebeurtenis)->reason() == Qt::MenuBarFocusReason) {
        QFocusEvent naarMenu(QEvent::FocusOut, Qt::PopupFocusReason);
        return notify(ontvanger, &naarMenu);
    }
    // A letter with Alt is a command. When there is no such command, text fields would take it for typing. A menu needs
    // the letter: Alt may still be down from opening it.
    if (gebeurtenis->type() == QEvent::KeyPress && !qobject_cast<QMenu*>(ontvanger) &&
        !qobject_cast<QMenuBar*>(ontvanger))
        if (const auto* toets = static_cast<QKeyEvent*>(gebeurtenis); isLetterMetAlt(*toets)) {
            QKeyEvent zonderTekst(QEvent::KeyPress, toets->key(), toets->modifiers(), toets->nativeScanCode(),
                                  toets->nativeVirtualKey(), toets->nativeModifiers());
            const bool uit = notify(ontvanger, &zonderTekst);
            gebeurtenis->setAccepted(zonderTekst.isAccepted());
            return uit;
        }
    // The wheel turns only the choice in which the user is. Over another one it goes to what lies behind it.
    if (gebeurtenis->type() == QEvent::Wheel && ontvanger->isWidgetType())
        while (const QWidget* keuze = keuzeVan(static_cast<QWidget*>(ontvanger))) {
            if (keuze->hasFocus() || !keuze->parentWidget())
                break;
            ontvanger = keuze->parentWidget();
        }
    const bool isLosgelaten = gebeurtenis->type() == QEvent::MouseButtonRelease && muisIngedrukt;
    if (gebeurtenis->spontaneous() && ontvanger->isWidgetType())
        volgMuis(gebeurtenis);
    // What an event does has nothing to do with the work that lets it in: windows show, and store, whole persons.
    std::optional<Privacystatus::Wacht> zonderFilter;
    if (isHoofdthread())
        zonderFilter.emplace(pfsNietToepassen);
    const bool isFocus = gebeurtenis->type() == QEvent::FocusIn || gebeurtenis->type() == QEvent::FocusOut;
    const QPointer<QLineEdit> veld = isFocus ? qobject_cast<QLineEdit*>(ontvanger) : nullptr;
    std::optional<Stilte> bijTekenen;
    if (gebeurtenis->type() == QEvent::Paint)
        bijTekenen.emplace();
    bool uit = false;
    try {
        uit = (invoerVooraf && isInvoer(gebeurtenis->type()) && ontvanger->isWidgetType() &&
               invoerVooraf(static_cast<QWidget*>(ontvanger), gebeurtenis)) ||
              QApplication::notify(ontvanger, gebeurtenis);
    } catch (...) {
        meldGevangen("Toepassing::notify");
    }
    if (veld)
        toonBegin(*veld, *static_cast<QFocusEvent*>(gebeurtenis));
    if (isLosgelaten && !muisIngedrukt)
        Q_EMIT muisLosgelaten();
    // Arms one pass for when the queue is empty. What the pass itself causes waits a little, so that a handler that
    // always changes something can't keep the processor busy.
    if (isHoofdthread() && !idleGepland && (idleHandler || !idleAltijd.empty()) && ontvanger != this) {
        idleGepland = true;
        idletimer.start(naIdle ? 50 : 0, this);
        naIdle = false;
    }
    return uit;
}

// Enter is for the window, which has a default button. On GNOME and its relatives Enter also presses what Space
// presses: a check box, and even the group box around the field in which the user types.
bool Toepassing::eventFilter(QObject* ontvanger, QEvent* gebeurtenis)
{
    if (gebeurtenis->type() == QEvent::KeyPress &&
        (qobject_cast<QGroupBox*>(ontvanger) || qobject_cast<QCheckBox*>(ontvanger) ||
         qobject_cast<QRadioButton*>(ontvanger)))
        if (const int toets = static_cast<QKeyEvent*>(gebeurtenis)->key();
            toets == Qt::Key_Return || toets == Qt::Key_Enter) {
            gebeurtenis->ignore(); // its parent gets it next
            return true;
        }
    return QApplication::eventFilter(ontvanger, gebeurtenis);
}

// A release can get lost, to something that was dragged to another program: the next key or movement makes up for it.
void Toepassing::volgMuis(const QEvent* gebeurtenis)
{
    switch (gebeurtenis->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
        muisIngedrukt = true;
        break;
    case QEvent::MouseButtonRelease:
        muisIngedrukt = muisIngedrukt && static_cast<const QMouseEvent*>(gebeurtenis)->buttons() != Qt::NoButton;
        break;
    case QEvent::MouseMove:
        if (static_cast<const QMouseEvent*>(gebeurtenis)->buttons() != Qt::NoButton)
            break;
        [[fallthrough]];
    case QEvent::KeyPress:
        if (std::exchange(muisIngedrukt, false))
            Q_EMIT muisLosgelaten();
        break;
    default:
        break;
    }
}

bool Toepassing::isMuisIngedrukt()
{
    return muisIngedrukt;
}

void Toepassing::zodraVrij(QObject* bij, const char* naam, std::function<void()> werk)
{
    static constexpr std::chrono::milliseconds wachttijd(50);
    auto* klok = new QTimer(bij);
    connect(klok, &QTimer::timeout, klok, [klok, naam, werk = std::move(werk), nummer = boomnummer] {
        const bool vervallen = nummer != boomnummer;
        if (!vervallen && (activeModalWidget() || activePopupWidget()))
            return klok->start(wachttijd);
        klok->stop();
        klok->deleteLater();
        if (!vervallen)
            voerVeiligUit(naam, werk);
    });
    klok->start(0);
}

void Toepassing::vergeetWachtend()
{
    ++boomnummer;
}

void Toepassing::timerEvent(QTimerEvent* gebeurtenis)
{
    if (gebeurtenis->timerId() != idletimer.timerId()) {
        QApplication::timerEvent(gebeurtenis);
        return;
    }
    idletimer.stop();
    idleGepland = false;
    naIdle = true;
    // Not inside a modal dialog, nor inside itself.
    if (inIdle || activeModalWidget() || activePopupWidget())
        return;
    inIdle = true;
    for (const auto& [eigenaar, handler] : std::map(idleAltijd))
        voerVeiligUit("idle", handler);
    if (const auto handler = idleHandler)
        voerVeiligUit("idle", handler);
    inIdle = false;
}

void Toepassing::zetAfbreken(std::function<void()> handler)
{
    if (::pipe2(afbreekpijp, O_CLOEXEC | O_NONBLOCK) != 0)
        return;
    auto* melder = new QSocketNotifier(afbreekpijp[0], QSocketNotifier::Read, this);
    connect(melder, &QSocketNotifier::activated, this, [melder, handler = std::move(handler)] {
        melder->setEnabled(false);
        handler();
    });
    for (const int signaal : {SIGTERM, SIGHUP, SIGINT})
        std::signal(signaal, bijSignaal);
}

void Toepassing::zetInvoerVooraf(bool (*vooraf)(QWidget*, QEvent*))
{
    invoerVooraf = vooraf;
}

void Toepassing::zetIdle(const void* eigenaar, std::function<void()> handler)
{
    idleEigenaar = eigenaar;
    idleHandler = std::move(handler);
}

void Toepassing::wisIdle(const void* eigenaar)
{
    if (idleEigenaar == eigenaar)
        zetIdle(nullptr, {});
}

void Toepassing::zetIdleAltijd(const void* eigenaar, std::function<void()> handler)
{
    if (handler)
        idleAltijd[eigenaar] = std::move(handler);
    else
        idleAltijd.erase(eigenaar);
}

Zandloper::Zandloper()
{
    QApplication::setOverrideCursor(Qt::WaitCursor);
}
Zandloper::~Zandloper()
{
    QApplication::restoreOverrideCursor();
}
