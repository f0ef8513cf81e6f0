/*
 * Translates the texts of a component and of what componentenVan gives for it, and turns them back
 * into Dutch. Both directions take the same path: zetAllesOver visits the components, and zetOver
 * hands the texts of each to one Omzetter, which decides what the text becomes. What a translation
 * was made of is kept in a property on the component itself, so it outlives the call. To go from
 * one language to another, herstelComponent has to come first, as a text that is known to be
 * translated is left alone.
 */
#include "platform/vensters/componenten.h"
#include "services/clsVertaler.h"
#include "services/vensters/schermhulp.h"
#include <QtWidgets>

// The part of the translator that walks over windows.
namespace
{
constexpr char herkomst[] = "_herkomst";

// Turns the texts of one component over, into the language or back into Dutch, and remembers on the component what each
// translation was made of.
class Omzetter
{
public:
    // Starts from what an earlier pass left on the component; the second copy shows at the end
    // whether anything changed.
    Omzetter(QObject* component, bool terug)
        : component(component), terug(terug), bronnen(component->property(herkomst).toHash()), eerst(bronnen)
    {
    }
    ~Omzetter()
    {
        // Stores the texts once, after the last of them has been turned over. An invalid QVariant
        // takes the property away when nothing is left to remember.
        if (bronnen != eerst)
            component->setProperty(herkomst, bronnen.isEmpty() ? QVariant() : bronnen);
    }
    Omzetter(const Omzetter&) = delete;

    // `plaats` tells the texts of a component apart.
    QString operator()(const QString& plaats, const QString& text)
    {
        const QStringList vorige = bronnen.value(plaats).toStringList(); // Dutch, translated
        // The memory counts only while the component still shows that translation. If "Sluiten"
        // became "Close" and the program has since put another text there, the new text is treated
        // as one not seen before.
        const bool isVertaald = vorige.size() == 2 && vorige[1] == text;
        if (terug) {
            bronnen.remove(plaats);
            // The remembered Dutch is exact; without it the translator has to look the text up in
            // reverse.
            return isVertaald ? vorige[0] : ClsVertaler::vertaalTerug(text);
        }
        // Keeps a second pass from translating a translation.
        if (isVertaald)
            return text;
        const QString vertaald = ClsVertaler::vertaal(text);
        // A text that stays the same needs no memory.
        if (vertaald != text)
            bronnen[plaats] = QStringList{text, vertaald};
        return vertaald;
    }
    // Items and columns go by their number, which can't clash with names such as "Caption" in the
    // same store.
    QString operator()(int plaats, const QString& text) { return (*this)(QString::number(plaats), text); }

private:
    QObject* component;
    bool terug;
    QVariantHash bronnen, eerst;
};

void zetKeuzelijst(QComboBox* lijst, Omzetter& zetOm)
{
    // Whoever listens to the list must not take new texts for a choice by the user.
    const QSignalBlocker stil(lijst);
    const int keuze = lijst->currentIndex();
    for (int i = 0; i < lijst->count(); ++i)
        if (const QString text = lijst->itemText(i), nieuw = zetOm(i, text); nieuw != text)
            lijst->setItemText(i, nieuw);
    if (lijst->currentIndex() != keuze)
        lijst->setCurrentIndex(keuze);
}

void zetBoom(QTreeWidget* boom, Omzetter& zetOm)
{
    const QSignalBlocker stil(boom);
    const bool gesorteerd = boom->isSortingEnabled();
    // With sorting on, a new text could move its item during the walk, so that items are skipped
    // or met twice and the numbers no longer fit.
    boom->setSortingEnabled(false);
    int plaats = 0;
    for (QTreeWidgetItemIterator i(boom); *i; ++i, ++plaats)
        if (const QString text = (*i)->text(0), nieuw = zetOm(plaats, text); nieuw != text)
            (*i)->setText(0, nieuw);
    boom->setSortingEnabled(gesorteerd);
}

void zetKolomkoppen(QTreeWidget* lijst, Omzetter& zetOm)
{
    // Only the headings; the rows keep their texts.
    for (int i = 0; i < lijst->columnCount(); ++i)
        lijst->headerItem()->setText(i, zetOm(i, lijst->headerItem()->text(i)));
}

// What is more than a caption, by the exact class.
void zetInhoud(QObject* component, Omzetter& zetOm)
{
    // The grey text in an empty field is often its only caption.
    constexpr char greep[] = "placeholderText";
    if (const QString text = component->property(greep).toString(), nieuw = zetOm(QLatin1String(greep), text);
        nieuw != text)
        component->setProperty(greep, nieuw);
    // The casts below also accept derived classes, so the name has to match as well.
    const QString klasse = klasseVan(component);
    // What the user can type in is his own.
    if (auto* lijst = qobject_cast<QComboBox*>(component); lijst && klasse == QLatin1String("TComboBox")) {
        if (!lijst->isEditable())
            zetKeuzelijst(lijst, zetOm);
    } else if (auto* memo = qobject_cast<QPlainTextEdit*>(component); memo && klasse == QLatin1String("TMemo")) {
        // A memo is translated only when it is read-only, has tag 0 and doesn't carry this
        // property.
        if (tagVan(memo) != 0 || !memo->isReadOnly() || memo->property("_doorAlleenLezen").toBool())
            return;
        // Translation files keep the line ends of their own lines.
        const QString text = memotekst(memo);
        if (const QString nieuw = zetOm(QStringLiteral("Lines"), text); nieuw != text) {
            const QSignalBlocker stil(memo);
            memo->setPlainText(nieuw);
        }
    } else if (auto* boom = qobject_cast<QTreeWidget*>(component)) {
        if (klasse == QLatin1String("TTreeView") && tagVan(boom) == 0)
            zetBoom(boom, zetOm);
        else if (klasse == QLatin1String("TListView"))
            zetKolomkoppen(boom, zetOm);
    }
}

void zetOver(QObject* component, bool terug)
{
    const auto* actie = qobject_cast<const QAction*>(component);
    const auto* menu = actie ? qobject_cast<const QMenu*>(actie->parent()) : nullptr;
    // Holds only for the action that stands for a whole menu; the actions inside the menu go on.
    if (menu && menu->menuAction() == actie)
        return; // the menu's own title
    // One for all texts of the component: each writes the whole store when it ends, so two side by
    // side would overwrite each other's.
    Omzetter zetOm(component, terug);
    zetInhoud(component, zetOm);
    constexpr std::pair<Eigenschap, const char*> eigenschappen[] = {
        {Eigenschap::Hint, "Hint"}, {Eigenschap::Caption, "Caption"}, {Eigenschap::Filter, "Filter"}};
    for (const auto& [eigenschap, naam] : eigenschappen) {
        const QString text = leesEigenschap(component, eigenschap);
        // Written only when the text differs, so that an untranslated property isn't set again.
        if (const QString nieuw = zetOm(QString::fromLatin1(naam), text); nieuw != text)
            zetEigenschap(component, eigenschap, nieuw);
    }
}

void zetAllesOver(QObject* component, bool terug)
{
    // This holds for turning back too: once the translator is no longer active, herstelComponent
    // changes nothing.
    if (!component || !ClsVertaler::actief())
        return;
    zetOver(component, terug);
    for (QObject* deel : componentenVan(component))
        zetOver(deel, terug);
}
} // namespace

void ClsVertaler::vertaalComponent(QObject* component)
{
    zetAllesOver(component, false);
}

void ClsVertaler::herstelComponent(QObject* component)
{
    zetAllesOver(component, true);
}
