/*
 * Answers for a Qt object which class name, caption, hint, filter and tag it has, so that callers
 * can treat widgets, actions and other objects alike. componentenVan walks the tree of children
 * and gives the objects; klasseVan, leesEigenschap and zetEigenschap then work on one of them by
 * testing its type at run time. Reading and setting a caption go through the same kinds in the
 * same order, so a kind added to one has to be added to the other. Nothing is stored here: the
 * values live in the objects.
 */
#include "componenten.h"
#include <QtWidgets>

namespace
{
struct Klassenaam {
    const char* widget;
    const char* klasse;
};
constexpr Klassenaam klassen[] = {
    {"QAction", "TMenuItem"},
    {"QCalendarWidget", "TMonthCalendar"},
    {"QCheckBox", "TCheckBox"},
    {"QComboBox", "TComboBox"},
    {"QDateEdit", "TDateTimePicker"},
    {"QDateTimeEdit", "TDateTimePicker"},
    {"QDialog", "TForm"},
    {"QDoubleSpinBox", "TAdvSpinEdit"},
    {"QFrame", "TPanel"},
    {"QGroupBox", "TGroupBox"},
    {"QLabel", "TLabel"},
    {"QLineEdit", "TEdit"},
    {"QListWidget", "TListBox"},
    {"QMainWindow", "TForm"},
    {"QMenu", "TMenuItem"},
    {"QPlainTextEdit", "TMemo"},
    {"QProgressBar", "TAdvProgressBar"},
    {"QPushButton", "TButton"},
    {"QRadioButton", "TRadioButton"},
    {"QSlider", "TTrackBar"},
    {"QSpinBox", "TAdvSpinEdit"},
    {"QSplitter", "TSplitter"},
    {"QStackedWidget", "TPageControl"},
    {"QStatusBar", "TStatusBar"},
    {"QTabWidget", "TPageControl"},
    {"QTableView", "TAdvStringGrid"},
    {"QTableWidget", "TStringGrid"},
    {"QTextEdit", "TRichEdit"},
    {"QToolBar", "TToolbar"},
    {"QToolButton", "TSpeedButton"},
    {"QTreeWidget", "TTreeView"},
    {"QWidget", "TPanel"},
};

// The book of tabs in which the widget is a page; the pages stand in a stack of their own.
QTabWidget* tabboekVan(const QWidget* pagina)
{
    // Null for a page of a stack that stands by itself.
    const QObject* stapel = pagina->parent();
    return qobject_cast<const QStackedWidget*>(stapel) ? qobject_cast<QTabWidget*>(stapel->parent()) : nullptr;
}

// These bring children of their own that no form knows of.
bool isKantEnKlaar(const QObject* component)
{
    const auto is = [&]<typename... T>() { return (qobject_cast<const T*>(component) || ...); };
    // A scroll area is a QAbstractScrollArea as well, so it has to be let through before the list
    // below: what it holds belongs to the form.
    if (qobject_cast<const QScrollArea*>(component))
        return false;
    return is.operator()<QAbstractButton, QAbstractScrollArea, QAbstractSpinBox, QCalendarWidget, QComboBox, QLineEdit,
                         QTabBar, QDialogButtonBox>();
}

void verzamel(const QObject* eigenaar, std::vector<QObject*>& uit)
{
    for (QObject* kind : eigenaar->children()) {
        const auto* widget = qobject_cast<const QWidget*>(kind);
        // A QMenu counts as a window too, but it is a component of the form.
        if (widget && widget->isWindow() && !qobject_cast<const QMenu*>(widget))
            continue; // a window of its own
        // Qt gives such names to parts it makes itself. They are left out but still searched: the
        // pages of a tab widget stand in an inner stack.
        const bool isInwendig = kind->objectName().startsWith(QLatin1String("qt_"));
        // Layouts, timers and other helpers drop out here with their children; an object that is
        // neither widget nor action stays in by its property "Filter".
        const bool telt = kind->isWidgetType() || qobject_cast<QAction*>(kind) || kind->property("Filter").isValid();
        if (telt && !isInwendig)
            uit.push_back(kind);
        if (telt && !isKantEnKlaar(kind))
            verzamel(kind, uit);
    }
}

QString zonderSneltoets(QString text)
{
    // A doubled ampersand stands for a real one, so it is set aside before the single ones go:
    // "&Save && close" becomes "Save & close".
    return text.replace(QLatin1String("&&"), QLatin1String("\x01")).remove(u'&').replace(u'\x01', u'&');
}
} // namespace

QString klasseVan(const QObject* component)
{
    // A property on the object goes before everything the class says.
    const QVariant eigen = component->property("klasse");
    if (eigen.isValid())
        return eigen.toString();
    const QMetaObject* meta = component->metaObject();
    // Starting at classInfoOffset leaves out what base classes declare, so a derived class doesn't
    // take over their name.
    for (int i = meta->classInfoOffset(); i < meta->classInfoCount(); ++i)
        if (qstrcmp(meta->classInfo(i).name(), "klasse") == 0)
            return QString::fromLatin1(meta->classInfo(i).value());

    // Only an exact QFrame drawn as a line is meant; QLabel, for one, derives from QFrame.
    const auto* frame = qobject_cast<const QFrame*>(component);
    if (frame && qstrcmp(meta->className(), "QFrame") == 0 &&
        (frame->frameShape() == QFrame::HLine || frame->frameShape() == QFrame::VLine))
        return QStringLiteral("TBevel");
    // Before the table, where a plain QWidget would come out as "TPanel".
    if (component->isWidgetType() && qobject_cast<const QStackedWidget*>(component->parent()))
        return QStringLiteral("TTabSheet");
    for (const Klassenaam& rij : klassen)
        if (qstrcmp(rij.widget, meta->className()) == 0)
            return QString::fromLatin1(rij.klasse);
    return QString::fromLatin1(meta->className());
}

bool isKlasse(const QObject* component, const char* klasse)
{
    return klasseVan(component).compare(QLatin1String(klasse), Qt::CaseInsensitive) == 0;
}

std::vector<QObject*> componentenVan(const QObject* eigenaar)
{
    std::vector<QObject*> uit;
    if (eigenaar)
        verzamel(eigenaar, uit);
    return uit;
}

namespace
{
QString bijschrift(const QObject* component)
{
    if (const auto* knop = qobject_cast<const QAbstractButton*>(component))
        return knop->text();
    if (const auto* label = qobject_cast<const QLabel*>(component))
        return label->text();
    if (const auto* groep = qobject_cast<const QGroupBox*>(component))
        return groep->title();
    if (const auto* menu = qobject_cast<const QMenu*>(component))
        return menu->title();
    if (const auto* actie = qobject_cast<const QAction*>(component))
        return actie->text();
    // Last, because groups, menus and labels are widgets too and would answer with their window
    // title.
    const auto* widget = qobject_cast<const QWidget*>(component);
    if (!widget)
        return {};
    if (const QTabWidget* boek = tabboekVan(widget))
        return boek->tabText(boek->indexOf(widget));
    return widget->windowTitle();
}

void zetBijschrift(QObject* component, const QString& text)
{
    if (auto* knop = qobject_cast<QAbstractButton*>(component))
        knop->setText(text);
    else if (auto* label = qobject_cast<QLabel*>(component))
        label->setText(text);
    else if (auto* groep = qobject_cast<QGroupBox*>(component))
        groep->setTitle(text);
    else if (auto* menu = qobject_cast<QMenu*>(component))
        menu->setTitle(text);
    else if (auto* actie = qobject_cast<QAction*>(component))
        actie->setText(text);
    else if (auto* widget = qobject_cast<QWidget*>(component)) {
        if (QTabWidget* boek = tabboekVan(widget))
            boek->setTabText(boek->indexOf(widget), text);
        else
            widget->setWindowTitle(text);
    }
}

// The two halves of a hint live where the toolkit looks for them: the tool tip and the status bar's text.
template <typename T> QString hint(const T* component)
{
    return component->statusTip().isEmpty() ? component->toolTip()
                                            : component->toolTip() + u'|' + component->statusTip();
}

template <typename T> void zetHint(T* component, const QString& waarde)
{
    // Only the first bar divides: "Save|One|two" gives the tip "Save" and the status text
    // "One|two". Without a bar an old status text is cleared.
    const qsizetype streep = waarde.indexOf(u'|');
    component->setToolTip(streep < 0 ? waarde : waarde.left(streep));
    component->setStatusTip(streep < 0 ? QString() : waarde.mid(streep + 1));
}
} // namespace

QString leesEigenschap(const QObject* component, Eigenschap eigenschap)
{
    if (eigenschap == Eigenschap::Caption)
        return bijschrift(component);
    if (eigenschap == Eigenschap::Filter)
        return component->property("Filter").toString();
    if (const auto* widget = qobject_cast<const QWidget*>(component))
        return hint(widget);
    const auto* actie = qobject_cast<const QAction*>(component);
    // An action without a tool tip answers its own text.
    const bool eigen = actie && (!actie->statusTip().isEmpty() || actie->toolTip() != zonderSneltoets(actie->text()));
    // With the text "&Save" and no tip set, the tool tip reads "Save" and equals the stripped
    // text, so there is no hint.
    return eigen ? hint(actie) : QString();
}

void zetEigenschap(QObject* component, Eigenschap eigenschap, const QString& waarde)
{
    if (eigenschap == Eigenschap::Caption)
        zetBijschrift(component, waarde);
    else if (eigenschap == Eigenschap::Filter)
        component->setProperty("Filter", waarde);
    else if (auto* widget = qobject_cast<QWidget*>(component))
        zetHint(widget, waarde);
    else if (auto* actie = qobject_cast<QAction*>(component))
        zetHint(actie, waarde);
}

int tagVan(const QObject* component)
{
    // A value that can't be read as a number gives 0 as well.
    return component->property("Tag").toInt();
}
