/*
 * Shows the bookmarks of the open tree as tabs, in the same order as the list, each tab carrying
 * the number of its person. vul copies the list to the tabs; dragging a tab changes the list.
 * Clicks and keys only report the chosen person. Which tab looks selected is decided apart from
 * the current tab of Qt, by gemarkeerd and menutab. vul doesn't work out that mark again;
 * toonPersoon does.
 */
#include "bladwijzerstrook.h"
#include "database/nsEigenschappen.h"
#include "platform/tColor.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/veilig.h"
#include "services/vensters/schermhulp.h"
#include <QMenu>
#include <QMouseEvent>
#include <QScopedValueRollback>
#include <QStyleOptionTab>

using NsEigenschappen::waarden;

// The result points into the list itself: changes through it change the bookmark of the tree, and
// it shouldn't be kept while bookmarks are added, removed or moved.
ClsBladwijzer* zoekBladwijzer(std::uint32_t persoonId)
{
    for (ClsBladwijzer& bladwijzer : waarden.bladwijzers)
        if (static_cast<std::uint32_t>(bladwijzer.persoonId) == persoonId)
            return &bladwijzer;
    return nullptr;
}

Bladwijzerstrook::Bladwijzerstrook(QWidget* ouder) : QTabBar(ouder)
{
    setShape(RoundedSouth);
    setMovable(true);
    setExpanding(false);
    setDrawBase(false);
    hide();
    connect(this, &QTabBar::tabMoved, this, [this](int van, int naar) {
        // While vul is busy the list is the source, so nothing may be written back to it.
        if (vult)
            return;
        auto& lijst = waarden.bladwijzers;
        // Copied before erase removes it. The new position counts in the shortened list, which is
        // what the tab bar means too: moving 0 to 2 in A B C D leaves B C D, and then gives B C A
        // D.
        const ClsBladwijzer verplaatste = lijst[static_cast<std::size_t>(van)];
        lijst.erase(lijst.begin() + van);
        lijst.insert(lijst.begin() + naar, verplaatste);
        Q_EMIT verplaatst();
    });
}

void Bladwijzerstrook::vul()
{
    const QScopedValueRollback bezig(vult, true);
    // Only surplus tabs go, from the end; the others are filled again in place, so the current tab
    // mostly stays.
    while (count() > static_cast<int>(waarden.bladwijzers.size()))
        removeTab(count() - 1);
    int tab = 0;
    for (const ClsBladwijzer& bladwijzer : waarden.bladwijzers) {
        if (tab == count())
            addTab({});
        setTabText(tab, alsBijschrift(bladwijzer.titel));
        setTabTextColor(tab, naarQColor(bladwijzer.kleur));
        // The empty icon is needed because a reused tab may still have the lock of another
        // bookmark.
        setTabIcon(tab, bladwijzer.vast ? pictogram("slot") : QIcon());
        setTabData(tab++, bladwijzer.persoonId);
    }
    setVisible(count() > 0);
}

void Bladwijzerstrook::toonPersoon(std::uint32_t id)
{
    gemarkeerd = false;
    for (int tab = 0; tab < count(); ++tab)
        if (tabData(tab).toUInt() == id) {
            // This reports no choice: persoonGekozen comes only from the mouse and the keys, so
            // showing a person can't start another move.
            setCurrentIndex(tab);
            gemarkeerd = true;
        }
    update();
}

// The right button only opens the menu, so that a bookmark can be changed without leaving the current person.
void Bladwijzerstrook::mousePressEvent(QMouseEvent* gebeurtenis)
{
    const int tab = tabAt(gebeurtenis->position().toPoint());
    QTabBar::mousePressEvent(gebeurtenis);
    // Sent for the current tab as well, as that one may be unmarked while somebody without a
    // bookmark is shown.
    if (tab >= 0 && gebeurtenis->button() == Qt::LeftButton)
        Q_EMIT persoonGekozen(tabData(tab).toUInt());
}

void Bladwijzerstrook::keyPressEvent(QKeyEvent* gebeurtenis)
{
    // The base class decides which keys move; only a real change of tab is reported.
    const int vorige = currentIndex();
    QTabBar::keyPressEvent(gebeurtenis);
    if (currentIndex() != vorige)
        Q_EMIT persoonGekozen(tabData(currentIndex()).toUInt());
}

void Bladwijzerstrook::contextMenuEvent(QContextMenuEvent* gebeurtenis)
{
    const bool metMuis = gebeurtenis->reason() == QContextMenuEvent::Mouse;
    const int onderMuis = metMuis ? tabAt(gebeurtenis->pos()) : -1;
    // The tab under the mouse goes first, then the marked one, otherwise none. The old value
    // returns when this method ends, so the mark lasts as long as the menu.
    const QScopedValueRollback merk(menutab, onderMuis >= 0 ? onderMuis : gemarkeerd ? currentIndex() : -1);
    update();
    QMenu menu(window());
    // Without a tab the data is empty, which gives person 0.
    voerVeiligUit("Bladwijzerstrook::onMenu", [&] { onMenu(menu, tabData(menutab).toUInt()); });
    menu.exec(metMuis ? gebeurtenis->globalPos() : mapToGlobal(tabRect(menutab).bottomLeft()));
    // Only asks for painting, which happens after menutab has its old value back.
    update();
}

// A tab bar would mark another tab, while the window stays with its person.
void Bladwijzerstrook::wheelEvent(QWheelEvent* gebeurtenis)
{
    // Ignored, so that the parent gets the event.
    gebeurtenis->ignore();
}

void Bladwijzerstrook::initStyleOption(QStyleOptionTab* optie, int tab) const
{
    QTabBar::initStyleOption(optie, tab);
    const int merk = menutab >= 0 ? menutab : gemarkeerd ? currentIndex() : -1;
    // Also clears the flag that the base class gave the current tab, if that isn't the one to
    // mark.
    optie->state.setFlag(QStyle::State_Selected, tab == merk);
}
