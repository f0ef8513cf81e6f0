/*
 * Shows a person's summary, or a text, beside the mouse while Ctrl is held over a row of a list. A
 * list registers a callback as a child object; the idle handler finds it again through the widget
 * under the mouse and asks it about the row. An event filter on the whole application ends the
 * round when Ctrl turns out to belong to a shortcut or a click. Both work on the same two flags,
 * which are cleared once a look finds Ctrl released.
 */
#include "zweefsamenvatting.h"
#include "database/clsDatabase.h"
#include "persons/sFrmSamenvatting.h"
#include "platform/buitenwereld.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/toepassing.h"
#include "services/sFrmHint.h"
#include <QKeyEvent>
#include <QTimerEvent>
#include <QToolTip>

namespace
{
constexpr int wachttijd = 200; // milliseconds: whoever types a shortcut sees nothing
constexpr char blijftStaan[] = "_samenvattingBlijftStaan";

// What a list tells of its rows: a person's id, or a text.
template <class Waarde> struct Rijbron : QObject {
    Rijbron(Rooster* rooster, std::function<Waarde(int)> waardeOp) : QObject(rooster), waardeOp(std::move(waardeOp)) {}
    std::function<Waarde(int)> waardeOp;
};

template <class Waarde> Waarde waardeOnder(QWidget* control, QPoint muis)
{
    // The mouse is over the viewport, whose parent is the list; headers and scroll bars give an
    // empty value.
    auto* rooster = control ? qobject_cast<Rooster*>(control->parentWidget()) : nullptr;
    if (!rooster || control != rooster->viewport())
        return {};
    const int rij = rooster->celOp(control->mapFromGlobal(muis)).rij;
    // The value type tells the two kinds of source apart. Of two sources of one kind on a list,
    // the first found answers.
    for (QObject* deel : rooster->children())
        if (const auto* bron = dynamic_cast<Rijbron<Waarde>*>(deel))
            return rij < 0 ? Waarde() : bron->waardeOp(rij);
    return {};
}

void toonToelichting(const QString& tekst, QPoint plaats = {})
{
    if (!FrmHint)
        return;
    if (tekst.isEmpty())
        return FrmHint->hide();
    // Looks come again and again; the same text is left where it first appeared. The accessible
    // description remembers which text is showing.
    if (FrmHint->isVisible() && FrmHint->accessibleDescription() == tekst)
        return;
    FrmHint->setAccessibleDescription(tekst);
    FrmHint->setAttribute(Qt::WA_ShowWithoutActivating);
    FrmHint->toonHint(plaats.x(), plaats.y(), {}, tekst);
}
} // namespace

void metSamenvatting(Rooster* rooster, std::function<std::uint32_t(int rij)> persoonOp)
{
    // The list owns the source as its parent, so the callback lives as long as the list.
    new Rijbron(rooster, std::move(persoonOp));
}

void laatSamenvattingStaan(Rooster* rooster)
{
    rooster->setProperty(blijftStaan, true);
}

void metToelichting(Rooster* rooster, std::function<QString(int rij)> tekstOp)
{
    new Rijbron(rooster, std::move(tekstOp));
}

Zweefsamenvatting::Zweefsamenvatting(QObject* eigenaar) : QObject(eigenaar)
{
    qApp->installEventFilter(this);
    if (auto* toepassing = Toepassing::huidige())
        toepassing->zetIdleAltijd(this, [this] { kijk(); });
}

Zweefsamenvatting::~Zweefsamenvatting()
{
    // The handler captures this object, so an empty one takes its place.
    if (auto* toepassing = Toepassing::huidige())
        toepassing->zetIdleAltijd(this, {});
}

// Ctrl with another key or a click does something else. The hint of a row would lie over its summary.
bool Zweefsamenvatting::eventFilter(QObject* object, QEvent* gebeurtenis)
{
    if (!ctrl || !object->isWidgetType())
        return false;
    if (gebeurtenis->type() == QEvent::ToolTip)
        return true;
    bool anders = false;
    if (gebeurtenis->type() == QEvent::ShortcutOverride) {
        const int toets = static_cast<QKeyEvent*>(gebeurtenis)->key();
        anders = toets != Qt::Key_Control && toets != Qt::Key_Shift;
    } else if (gebeurtenis->type() == QEvent::MouseButtonPress) {
        anders = static_cast<QWidget*>(object)->window() != FrmSamenvatting;
    }
    if (anders) {
        stop();
        // After stop(), which clears both flags. With both set, looks do nothing until Ctrl is
        // released.
        ctrl = gedaan = true;
    }
    return false;
}

void Zweefsamenvatting::timerEvent(QTimerEvent*)
{
    wacht.stop(); // a look follows by itself
}

void Zweefsamenvatting::stop()
{
    ctrl = gedaan = false;
    wacht.stop();
    toonToelichting({});
    if (FrmSamenvatting)
        FrmSamenvatting->hide();
}

void Zweefsamenvatting::kijk()
{
    const Qt::KeyboardModifiers toetsen = buitenwereld().toetsen();
    if (!(toetsen & Qt::ControlModifier) || !Database || !FrmSamenvatting || !QApplication::activeWindow()) {
        if (ctrl)
            stop();
        return;
    }
    // Only the first look with Ctrl starts the timer. A look after 150 ms finds it active and
    // returns; one after it fired at 200 ms goes on.
    if (!std::exchange(ctrl, true))
        wacht.start(wachttijd, this);
    if (gedaan || wacht.isActive())
        return;
    const QPoint muis = QCursor::pos();
    QWidget* control = QApplication::widgetAt(muis);
    if (control && control->window() == FrmSamenvatting)
        return; // the user may be about to click in it
    const std::uint32_t persoonId = waardeOnder<std::uint32_t>(control, muis);
    const QPoint plaats = muis + QPoint(TFrmSamenvatting::naastMuis, TFrmSamenvatting::naastMuis);
    toonToelichting(waardeOnder<QString>(control, muis), plaats);
    if (persoonId == 0) {
        // A list that keeps its summary does so only while the mouse is outside it; over its own
        // empty part the summary goes.
        if (!bron || !bron->property(blijftStaan).toBool() || bron->isAncestorOf(control))
            FrmSamenvatting->hide();
        return;
    }
    // A nonzero id came from a viewport, so control is not null here.
    bron = control->parentWidget();
    if (toetsen & Qt::ShiftModifier) {
        FrmSamenvatting->hide();
        TFrmSamenvatting::toonBlijvend(control->window(), plaats, persoonId);
        // Otherwise the next look, with the keys still down, would open another window.
        gedaan = true;
    } else if (!FrmSamenvatting->isVisible() || FrmSamenvatting->persoonId() != persoonId) {
        QToolTip::hideText();
        FrmSamenvatting->vulSamenvatting(plaats.x(), plaats.y(), persoonId);
    }
}
