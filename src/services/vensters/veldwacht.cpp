#include "services/vensters/veldwacht.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/vensters/clsVensterbasis.h"
#include "services/vensters/schermhulp.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
QPointer<Veldwacht> huidige; // of the field that the user is in
QString melding;             // of a click that is held back; it is told when the button is up

// The user comes back to his field by himself: from a menu, from a dialog that waits for him, from another program.
bool isEvenWeg(const QWidget* van, Qt::FocusReason reden)
{
    const QWidget* naar = QApplication::activeWindow();
    return reden == Qt::PopupFocusReason || reden == Qt::MenuBarFocusReason || !naar ||
           (naar != van->window() && (naar->isModal() || naar->windowType() == Qt::Popup));
}

// Scrolling and opening a menu leave no field; "Annuleer" gives up all that was typed.
bool magErbijGeklikt(const QWidget* knop)
{
    return qobject_cast<const QScrollBar*>(knop) || qobject_cast<const QSplitterHandle*>(knop) ||
           qobject_cast<const QMenuBar*>(knop) || qobject_cast<const QSizeGrip*>(knop) ||
           knop->property("modalResult").toInt() == ClsVensterbasis::mrAnnuleer;
}
} // namespace

bool isGetypt(const QWidget* veld)
{
    const auto* memo = qobject_cast<const QPlainTextEdit*>(veld);
    return memo ? memo->document()->isModified() : static_cast<const QLineEdit*>(veld)->isModified();
}

void zetGetypt(QWidget* veld, bool getypt)
{
    if (auto* memo = qobject_cast<QPlainTextEdit*>(veld))
        memo->document()->setModified(getypt);
    else
        static_cast<QLineEdit*>(veld)->setModified(getypt);
}

Veldwacht::Veldwacht(QWidget* veld, Keuring keuring, std::function<QString()> erStond)
    : QObject(veld), veld(veld), keuring(std::move(keuring)), erStond(std::move(erStond))
{
    veld->installEventFilter(this);
}

// ---- what is in the field, and what was

QString Veldwacht::inhoud() const
{
    const auto* memo = qobject_cast<const QPlainTextEdit*>(veld);
    return memo ? memotekst(memo) : static_cast<const QLineEdit*>(veld)->text();
}

bool Veldwacht::isGewijzigd() const
{
    return isGetypt(veld) && inhoud() != (erStond ? erStond() : gevonden);
}

// As one change, which the user can undo.
void Veldwacht::zetTerug()
{
    const QString oud = erStond ? erStond() : gevonden;
    geweigerd.clear();
    if (auto* memo = qobject_cast<QPlainTextEdit*>(veld)) {
        QTextCursor alles(memo->document());
        alles.select(QTextCursor::Document);
        alles.insertText(QString(oud).remove(u'\r'));
    } else {
        auto* regel = static_cast<QLineEdit*>(veld);
        regel->selectAll();
        regel->insert(oud);
        regel->selectAll();
    }
    zetGetypt(veld, false);
}

// ---- leaving it

// Why the user can't leave the field; empty when he can.
QString Veldwacht::bezwaar()
{
    const QString text = inhoud();
    try {
        if (keuring)
            keuring(text);
        geweigerd.clear();
        return {};
    } catch (const EConvertError& fout) {
        if (std::exchange(geweigerd, text) != text)
            return fout.Message + u' ' +
                   ClsVertaler::vertaal(u"Met Escape, of als u het veld zo weer verlaat, komt terug wat er stond."_s);
    }
    zetTerug();
    return {};
}

void Veldwacht::haalTerug()
{
    if (!veld->isActiveWindow())
        haalNaarVoren(veld->window());
    veld->setFocus();
    if (auto* regel = qobject_cast<QLineEdit*>(veld))
        regel->selectAll();
}

void Veldwacht::verlaat(const QWidget* venster)
{
    const QWidget* dialoog = QApplication::activeModalWidget();
    if (!huidige || huidige->veld->window() != (venster ? venster : dialoog ? dialoog : huidige->veld->window()))
        return;
    const QPointer<Veldwacht> wacht = huidige;
    if (const QString reden = wacht->bezwaar(); !reden.isEmpty()) {
        wacht->haalTerug();
        throw EConvertError(reden);
    }
}

// True: he has left the field.
bool Veldwacht::raakFocusKwijt()
{
    if (veld->isVisible()) {
        if (const QString reden = bezwaar(); !reden.isEmpty()) {
            haalTerug();
            toonFout(reden);
            return false; // the focus came back before the message, and comes back from that by itself
        }
    } else if (!bezwaar().isEmpty()) { // its window has gone
        bezwaar();
    }
    if (huidige == this)
        huidige.clear();
    Q_EMIT verlaten();
    return true;
}

bool Veldwacht::eventFilter(QObject*, QEvent* gebeurtenis)
{
    if (gebeurtenis->type() == QEvent::FocusIn) {
        const bool isTerug = std::exchange(huidige, this) == this;
        if (!isTerug)
            gevonden = inhoud();
    } else if (gebeurtenis->type() == QEvent::FocusOut) {
        return !isEvenWeg(veld, static_cast<QFocusEvent*>(gebeurtenis)->reason()) && !raakFocusKwijt();
    } else if (gebeurtenis->type() == QEvent::Hide && !gebeurtenis->spontaneous() && huidige == this) {
        raakFocusKwijt();
    }
    return false;
}

// ---- what comes before everything else

bool Veldwacht::vooraf(QWidget* ontvanger, QEvent* gebeurtenis)
{
    switch (gebeurtenis->type()) {
    case QEvent::KeyPress:
        return huidige && ontvanger == huidige->veld && huidige->isEscape(static_cast<QKeyEvent*>(gebeurtenis));
    case QEvent::Shortcut: // Alt with the letter of a button, a page or a field
        return houdtTegen(ontvanger);
    case QEvent::Wheel:
        return qobject_cast<QTabBar*>(ontvanger) && houdtTegen(ontvanger);
    case QEvent::MouseButtonPress:
        melding = huidige ? huidige->bezwaarTegenKlik(ontvanger) : QString();
        return !melding.isEmpty();
    case QEvent::MouseButtonRelease:
        if (melding.isEmpty())
            return false;
        toonFout(std::exchange(melding, {}));
        return true;
    case QEvent::DragEnter:
    case QEvent::DragMove:
    case QEvent::Drop:
        return isTegengehoudenSleep(ontvanger, static_cast<QDropEvent*>(gebeurtenis));
    default: // the rest of a click
        return !melding.isEmpty();
    }
}

// The address of a file is no name or place. A text that is dropped on a field brings the user there.
bool Veldwacht::isTegengehoudenSleep(QWidget* ontvanger, QDropEvent* sleep)
{
    const bool isRegel = qobject_cast<QLineEdit*>(ontvanger),
               isMemo = qobject_cast<QPlainTextEdit*>(ontvanger->parentWidget());
    const bool isTegengehouden = (isRegel && sleep->mimeData()->hasUrls()) ||
                                 (sleep->type() == QEvent::Drop && (isRegel || isMemo) && houdtTegen(ontvanger));
    if (isTegengehouden)
        sleep->ignore();
    else if (sleep->type() == QEvent::Drop && (isRegel || isMemo))
        (isRegel ? ontvanger : ontvanger->parentWidget())->setFocus();
    return isTegengehouden;
}

bool Veldwacht::houdtTegen(const QWidget* knop)
{
    const QString reden = huidige ? huidige->bezwaarTegenKlik(knop) : QString();
    if (!reden.isEmpty())
        toonFout(reden);
    return !reden.isEmpty();
}

bool Veldwacht::isEscape(const QKeyEvent* toets)
{
    if (!isGetypt(veld))
        gevonden = inhoud(); // the program may have filled it since
    if (!toets->matches(QKeySequence::Cancel) || !isGewijzigd())
        return false;
    zetTerug();
    return true;
}

// A click elsewhere leaves the field, also where it doesn't move the focus.
QString Veldwacht::bezwaarTegenKlik(const QWidget* elders)
{
    if (elders->window() != veld->window() || elders == veld || veld->isAncestorOf(elders) || magErbijGeklikt(elders))
        return {};
    const QString reden = bezwaar();
    if (!reden.isEmpty())
        haalTerug();
    return reden;
}
