#include "clsVensterbasis.h"
#include "platform/vensters/componenten.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/vensters/clsKwistelHelp.h"
#include "services/vensters/lopendWerk.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include "services/vensters/veldwacht.h"
#include <QtWidgets>

namespace
{
IVensterlijst* vensterlijst = nullptr;
// The listed window in which the user worked last, or that was brought to him since. The desktop takes its time to make
// a window active, and just after a dialog has closed, Qt knows of none.
QPointer<QWidget> laatstActief;
constexpr char modalResult[] = "modalResult";
constexpr char doorAlleenLezen[] = "_doorAlleenLezen"; // this control lost its use to the read-only look

// What the read-only look does to a control.
constexpr struct {
    const char* klasse;
    const char* eigenschap;
    bool bijAlleenLezen;
} alleenLezenUiterlijk[] = {
    {"TEdit", "readOnly", true},     {"TMemo", "readOnly", true},        {"TLabel", "enabled", false},
    {"TCheckBox", "enabled", false}, {"TRadioButton", "enabled", false}, {"TAdvOfficeCheckBox", "enabled", false},
};

// The window manager tells how thick a frame is only when the window is on the screen. Until then the frame of another
// window stands in for it, or one that is thick enough for the usual desktops.
QMargins vensterrand(const QWidget* venster)
{
    if (venster->windowFlags() & Qt::FramelessWindowHint || venster->windowType() == Qt::ToolTip)
        return {};
    if (venster->windowHandle() && venster->windowHandle()->isExposed())
        return venster->windowHandle()->frameMargins();
    for (const QWindow* ander : QGuiApplication::topLevelWindows())
        if (ander->isExposed() && ander->windowState() == Qt::WindowNoState && !ander->frameMargins().isNull())
            return ander->frameMargins();
    return {4, 32, 4, 8};
}

// The user wants to leave the window, whatever he used for it.
bool werkHoudtOpen(ClsVensterbasis* venster)
{
    auto* werk = dynamic_cast<ILopendWerk*>(venster);
    bool blijft = werk; // also when something goes wrong
    if (werk)
        voerVeiligUit("stopWerk", [&] { blijft = werk->stopWerk(); });
    return blijft;
}

// An answer that was given stays, until the window has acted on it.
void annuleer(ClsVensterbasis* venster)
{
    const bool beantwoord = venster->isModal() && venster->modaalResultaat() != ClsVensterbasis::mrGeen;
    if (!beantwoord && !werkHoudtOpen(venster))
        venster->zetModaalResultaat(ClsVensterbasis::mrAnnuleer);
}
} // namespace

void zetVensterlijst(IVensterlijst* lijst)
{
    vensterlijst = lijst;
}

// Hands a key to the form before the control that has the focus gets it.
bool vensterInvoerVooraf(QWidget* ontvanger, QEvent* gebeurtenis)
{
    if (Veldwacht::vooraf(ontvanger, gebeurtenis))
        return true;
    auto* venster = qobject_cast<ClsVensterbasis*>(ontvanger->window());
    if (!venster || gebeurtenis->type() != QEvent::KeyPress)
        return false;
    gebeurtenis->ignore();
    venster->verwerkToetsVooraf(static_cast<QKeyEvent*>(gebeurtenis));
    // Controls expect an accepted event: an ignored Tab would go on to the parents, and each would move the focus.
    const bool gedaan = gebeurtenis->isAccepted();
    gebeurtenis->accept();
    return gedaan;
}

ClsVensterbasis::ClsVensterbasis(QWidget* eigenaar, Rand rand) : QDialog(eigenaar), randsoort(rand)
{
    Toepassing::zetInvoerVooraf(vensterInvoerVooraf);
    if (rand == Rand::sizeable)
        setWindowFlags(Qt::Window);
    else if (rand == Rand::geen)
        setWindowFlags(Qt::Dialog | Qt::FramelessWindowHint);
    else
        setWindowFlags(Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowCloseButtonHint);
}

ClsVensterbasis::~ClsVensterbasis()
{
    if (modaleLus)
        modaleLus->exit();
    if (auto* toepassing = Toepassing::huidige())
        toepassing->wisIdle(this);
    if (vensterlijst && soort != eVenstersoort::geen)
        vensterlijst->verwijderVenster(this);
}

// Commands are about the current row of a list. It stays marked, also after a click beside the rows or one with Ctrl. A
// list that may show nothing as marked says so with the property "magLeeg".
static void houdGemarkeerd(QAbstractItemView* lijst)
{
    QObject::connect(
        lijst->selectionModel(), &QItemSelectionModel::selectionChanged, lijst,
        [lijst] {
            if (!lijst->selectionModel()->hasSelection() && lijst->currentIndex().isValid() &&
                !lijst->property("magLeeg").toBool())
                lijst->selectionModel()->select(lijst->currentIndex(),
                                                QItemSelectionModel::SelectCurrent | QItemSelectionModel::Rows);
        },
        Qt::QueuedConnection);
}

// Tab goes to the fields of a scroll area, which come into view with it, and not to the area, which doesn't show it.
static void slaSchuifvakkenOver(const QWidget* venster)
{
    const auto bereiktTab = [](const QWidget* control) { return control->focusPolicy() & Qt::TabFocus; };
    for (auto* vak : venster->findChildren<QScrollArea*>())
        if (bereiktTab(vak) && std::ranges::any_of(vak->findChildren<QWidget*>(), bereiktTab))
            vak->setFocusPolicy(Qt::ClickFocus);
}

void ClsVensterbasis::werkAf()
{
    slaSchuifvakkenOver(this);
    for (auto* boom : findChildren<QTreeWidget*>())
        houdGemarkeerd(boom);
    for (auto* lijst : findChildren<QListWidget*>())
        houdGemarkeerd(lijst);
    clientmaat = size();
    NsStyle::pasStijlToe(this);
    pasLettertypeAan();
    pasAfmetingAan();
    if (parent())
        pasAlleenLezenAan(this);
    ontwerpgrootte = NsStyle::geefLettergrootte();
    bindKnoppen();
    afgewerkt = true;
}

void ClsVensterbasis::bindKnoppen()
{
    for (auto* knop : findChildren<QAbstractButton*>())
        if (knop->property(modalResult).isValid())
            connect(knop, &QAbstractButton::clicked, this, [this, knop] {
                const int nieuw = knop->property(modalResult).toInt();
                nieuw == mrAnnuleer ? annuleer(this) : zetModaalResultaat(nieuw);
            });
}

void ClsVensterbasis::pasLettertypeAan()
{
    NsStyle::schaalComponenten(this, ontwerpgrootte);
}

void ClsVensterbasis::pasAfmetingAan()
{
    if (randsoort != Rand::sizeable)
        zetClientmaat(clientmaat * NsStyle::geefLettergrootte() / (ontwerpgrootte ? ontwerpgrootte : 10));
}

void ClsVensterbasis::zetClientmaat(QSize maat)
{
    clientmaat = maat;
    if (randsoort == Rand::sizeable)
        resize(maat);
    else
        pasOmInhoud();
}

void ClsVensterbasis::pasOmInhoud()
{
    // Before a window is shown, panels don't tell it that their content has grown, and the controls of pages that were
    // never shown don't know the program's look yet.
    for (QWidget* control : findChildren<QWidget*>()) {
        control->ensurePolished();
        control->updateGeometry();
    }
    for (QLayout* binnen : findChildren<QLayout*>())
        binnen->invalidate();
    volgInhoud();
}

void ClsVensterbasis::volgInhoud()
{
    if (randsoort == Rand::sizeable || clientmaat.isEmpty())
        return;
    QSize maat = clientmaat.boundedTo(screen()->availableSize().shrunkBy(vensterrand(this)));
    if (QLayout* indeling = layout()) {
        maat = maat.expandedTo(indeling->totalMinimumSize());
        if (indeling->hasHeightForWidth())
            maat.setHeight(std::max(maat.height(), indeling->totalMinimumHeightForWidth(maat.width())));
    }
    if (maat == size() && maat == minimumSize())
        return;
    setFixedSize(maat);
    if (isVisible() && windowType() != Qt::ToolTip) // it may have grown over the edge
        corrigeerVensterpositie(this);
}

void ClsVensterbasis::pasAlleenLezenAan(QObject* component)
{
    for (QObject* deel : componentenVan(component)) {
        const QString soortDeel = klasseVan(deel);
        for (const auto& [klasse, eigenschap, waarde] : alleenLezenUiterlijk) {
            if (soortDeel != QLatin1String(klasse))
                continue;
            // Gives back only what it took away itself.
            const bool had = deel->property(doorAlleenLezen).toBool();
            const bool neem = alleenLezenModus && !had && deel->property(eigenschap).toBool() != waarde;
            if (neem || (!alleenLezenModus && had)) {
                deel->setProperty(doorAlleenLezen, neem);
                deel->setProperty(eigenschap, neem == waarde);
            }
        }
    }
}

int ClsVensterbasis::ShowModal()
{
    resultaat = mrGeen;
    modaal = true;
    besloten = vrijNaModaal = false;
    // It stays above the dialog or tool window that opened it, which would otherwise sink behind the main window.
    const QWidget* onder = QApplication::activeModalWidget();
    if (!onder && laatstActief && laatstActief->isVisible() && !laatstActief->isMinimized())
        onder = laatstActief;
    if (!onder && parentWidget()) // a box that is used again must not stay with the window of the last time
        onder = parentWidget()->window();
    if (onder && onder != this) {
        winId();
        windowHandle()->setTransientParent(onder->windowHandle());
    }
    // The result counts when the handler that gave it is through, also when that handler shows a message first: then
    // this window's own loop is about to wait again.
    const int lus = thread()->loopLevel() + 1;
    const QMetaObject::Connection rust =
        connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::aboutToBlock, this, [this, lus] {
            if (resultaat != mrGeen && thread()->loopLevel() == lus)
                QMetaObject::invokeMethod(
                    this,
                    [this, lus] {
                        // A question may have opened since. What it is about must not end below it.
                        if (thread()->loopLevel() == lus)
                            besluitModaal();
                    },
                    Qt::QueuedConnection);
        });
    // Not exec: that hides the window first, and what the user did to the other windows just then would still be
    // handled before the caller goes on. He could find another tree, or none.
    const QPointer<ClsVensterbasis> zelf(this);
    QEventLoop wachten;
    modaleLus = &wachten;
    setAttribute(Qt::WA_ShowModal);
    show();
    const int antwoord = wachten.exec(QEventLoop::DialogExec);
    if (!zelf)
        return mrAnnuleer;
    modaleLus = nullptr;
    disconnect(rust);
    hide(); // FormHide may have a worker to stop
    setAttribute(Qt::WA_ShowModal, false);
    modaal = false;
    // The answer is that of the decision, whatever key came after it. Without one the window was hidden by somebody
    // else, or the program is ending.
    resultaat = besloten && antwoord != mrGeen ? antwoord : mrAnnuleer;
    if (vrijNaModaal) // not before: the caller still reads the answers
        deleteLater();
    return resultaat;
}

void ClsVensterbasis::besluitModaal()
{
    if (!modaal || besloten || resultaat == mrGeen || !isVisible())
        return;
    const Sluitactie actie = vraagSluitactie();
    if (actie == Sluitactie::weiger) {
        resultaat = mrGeen;
        return;
    }
    vrijNaModaal = actie == Sluitactie::geefVrij;
    besloten = true;
    modaleLus->exit(resultaat);
}

ClsVensterbasis::Sluitactie ClsVensterbasis::vraagSluitactie()
{
    Sluitactie actie = Sluitactie::verberg;
    voerVeiligUit("FormClose", [&] { FormClose(actie); });
    return actie;
}

void ClsVensterbasis::done(int r)
{
    if (!modaal)
        close();
    else if (r != QDialog::Rejected)
        zetModaalResultaat(r);
    else
        annuleer(this);
}

void ClsVensterbasis::closeEvent(QCloseEvent* gebeurtenis)
{
    // An open menu closes first, as with Escape. Who waits for its choice would find the window, or the tree, gone.
    if (QWidget* menu = QApplication::activePopupWidget(); menu && gebeurtenis->spontaneous()) {
        menu->close();
        return gebeurtenis->ignore();
    }
    if (modaal) {
        gebeurtenis->ignore(); // the modal loop closes it
        if (resultaat == mrGeen)
            annuleer(this);
        return;
    }
    bool blijft = true; // also when the user has to go back to his field
    voerVeiligUit("Veldwacht", [&] {
        Veldwacht::verlaat(this);
        blijft = werkHoudtOpen(this);
    });
    if (blijft)
        return gebeurtenis->ignore();
    const Sluitactie actie = vraagSluitactie();
    gebeurtenis->setAccepted(actie != Sluitactie::weiger);
    setAttribute(Qt::WA_DeleteOnClose, actie == Sluitactie::geefVrij);
}

bool ClsVensterbasis::event(QEvent* gebeurtenis)
{
    const bool uit = QDialog::event(gebeurtenis);
    switch (gebeurtenis->type()) {
    case QEvent::LayoutRequest:
        if (afgewerkt)
            volgInhoud();
        break;
    case QEvent::WindowActivate:
        if (soort != eVenstersoort::geen)
            laatstActief = this;
        if (vensterlijst && soort != eVenstersoort::geen)
            vensterlijst->selecteerVenster(this);
        voerVeiligUit("FormActivate", [this] { FormActivate(); });
        break;
    case QEvent::WindowDeactivate:
        voerVeiligUit("FormDeactivate", [this] { FormDeactivate(); });
        break;
    default:
        break;
    }
    return uit;
}

void ClsVensterbasis::showEvent(QShowEvent* gebeurtenis)
{
    if (!gebeurtenis->spontaneous()) {
        Q_ASSERT_X(afgewerkt, metaObject()->className(), "the constructor did not call bouw");
        // Only the default button and the one with the focus answer Enter.
        for (auto* knop : findChildren<QPushButton*>())
            knop->setAutoDefault(false);
        // The main window rests while it opens or closes a tree, and takes its windows along. One that appears just
        // then has something to tell or to ask.
        setEnabled(true);
        getoond = true;
        voerVeiligUit("FormShow", [this] { FormShow(); });
        ClsVertaler::vertaalComponent(this);
        if (vensterlijst && soort != eVenstersoort::geen)
            vensterlijst->voegVensterToe(this, soort);
        pasOmInhoud();
    }
    QDialog::showEvent(gebeurtenis); // centres a window that was given no place
    if (gebeurtenis->spontaneous() || windowType() == Qt::ToolTip)
        return;
    corrigeerVensterpositie(this);
    // Once more when the window manager has put its frame around it: not all of them leave the content where it was.
    QTimer::singleShot(std::chrono::milliseconds(150), this, [this] {
        if (isVisible())
            corrigeerVensterpositie(this);
    });
}

void ClsVensterbasis::hideEvent(QHideEvent* gebeurtenis)
{
    QDialog::hideEvent(gebeurtenis);
    if (gebeurtenis->spontaneous() || !getoond)
        return;
    getoond = false;
    if (modaleLus)
        modaleLus->exit();
    voerVeiligUit("FormHide", [this] { FormHide(); });
    if (vensterlijst && soort != eVenstersoort::geen)
        vensterlijst->verwijderVenster(this); // takes back what it did to the caption
    ClsVertaler::herstelComponent(this);
}

void ClsVensterbasis::resizeEvent(QResizeEvent* gebeurtenis)
{
    QDialog::resizeEvent(gebeurtenis);
    voerVeiligUit("FormResize", [this] { FormResize(); });
}

void ClsVensterbasis::verwerkToetsVooraf(QKeyEvent* gebeurtenis)
{
    voerVeiligUit("FormKeyDown", [&] { FormKeyDown(gebeurtenis); });
    if (!gebeurtenis->isAccepted() && gebeurtenis->key() == Qt::Key_F1) {
        gebeurtenis->accept();
        voerVeiligUit(
            "help", [this] { ClsKwistelHelp::instantie().toonHelpVoorControl(focusWidget() ? focusWidget() : this); });
    } else if (!gebeurtenis->isAccepted() && gebeurtenis->key() == Qt::Key_F9 && !gebeurtenis->modifiers() &&
               vensterlijst && soort != eVenstersoort::geen) {
        gebeurtenis->accept();
        voerVeiligUit("vensterlijst", [] { vensterlijst->brengVensterNaarVoren(); });
    }
}

QPushButton* ClsVensterbasis::knop(const std::function<bool(QPushButton*)>& past) const
{
    for (auto* knop : findChildren<QPushButton*>())
        if (knop->isVisible() && knop->isEnabled() && past(knop))
            return knop;
    return nullptr;
}

void ClsVensterbasis::keyPressEvent(QKeyEvent* gebeurtenis)
{
    gebeurtenis->ignore();
    QPushButton* gekozen = nullptr;
    if (gebeurtenis->matches(QKeySequence::Cancel)) {
        gekozen = knop([](QPushButton* k) { return k->property(modalResult).toInt() == mrAnnuleer; });
        if (!gekozen && modaal)
            annuleer(this);
        gebeurtenis->setAccepted(!gekozen && (modaal || werkHoudtOpen(this)));
    } else if ((gebeurtenis->key() == Qt::Key_Return || gebeurtenis->key() == Qt::Key_Enter) &&
               !(gebeurtenis->modifiers() & ~Qt::KeypadModifier)) {
        gekozen = knop([this](QPushButton* k) { return k == focusWidget(); });
        if (!gekozen)
            gekozen = knop([](QPushButton* k) { return k->isDefault(); });
    }
    if (gekozen) {
        gebeurtenis->accept();
        if (!Veldwacht::houdtTegen(gekozen))
            gekozen->click();
    }
}

void haalNaarVoren(QWidget* venster)
{
    // Behind a dialog that still has to close it would end up below the window that the dialog came from.
    if (QApplication::activeModalWidget())
        return Toepassing::zodraVrij(venster, "haalNaarVoren", [venster] { haalNaarVoren(venster); });
    venster->setWindowState(venster->windowState() & ~Qt::WindowMinimized); // a large one stays large
    venster->show();
    venster->raise();
    venster->activateWindow();
    laatstActief = venster;
}

void corrigeerVensterpositie(QWidget* venster)
{
    if (venster->windowState() & (Qt::WindowMaximized | Qt::WindowMinimized | Qt::WindowFullScreen))
        return;
    const QScreen* scherm = QGuiApplication::screenAt(venster->geometry().center());
    if (!scherm)
        scherm = QGuiApplication::screenAt(venster->pos());
    if (!scherm)
        scherm = QGuiApplication::primaryScreen();
    const QRect ruimte = scherm->availableGeometry().marginsRemoved(vensterrand(venster));
    const QSize maat = venster->size().boundedTo(ruimte.size()).expandedTo(venster->minimumSize());
    // Of a window that is too large all the same, the title bar and the left side stay in sight.
    const QPoint hoek = venster->geometry().topLeft();
    const QRect plaats(std::max(ruimte.left(), std::min(hoek.x(), ruimte.right() + 1 - maat.width())),
                       std::max(ruimte.top(), std::min(hoek.y(), ruimte.bottom() + 1 - maat.height())), maat.width(),
                       maat.height());
    if (plaats == venster->geometry())
        return;
    const bool geplaatst = venster->testAttribute(Qt::WA_Moved);
    venster->setGeometry(plaats);
    venster->setAttribute(Qt::WA_Moved, geplaatst); // a dialog without a place of its own is centred again next time
}
