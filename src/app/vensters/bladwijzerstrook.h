#pragma once
#include <QTabBar>
#include <functional>

class QMenu;
struct ClsBladwijzer;

// The one that this person has in the open tree; null: none.
ClsBladwijzer* zoekBladwijzer(std::uint32_t persoonId);

// The bookmarked persons as tabs along the bottom of the main window. None is marked while the person shown has no
// bookmark.
class Bladwijzerstrook : public QTabBar
{
    Q_OBJECT
public:
    explicit Bladwijzerstrook(QWidget* ouder = nullptr);
    void vul();                         // from the properties of the open tree
    void toonPersoon(std::uint32_t id); // marks the tab of this person

    // Fills the menu about the bookmark of this person: the marked one, or with the right mouse button the one under
    // it, which is marked as long as the menu is open. 0: none.
    std::function<void(QMenu& menu, std::uint32_t persoonId)> onMenu;

Q_SIGNALS:
    void persoonGekozen(std::uint32_t id);
    void verplaatst(); // the user dragged a tab; the list has followed

protected:
    void mousePressEvent(QMouseEvent* gebeurtenis) override;
    void keyPressEvent(QKeyEvent* gebeurtenis) override;
    void contextMenuEvent(QContextMenuEvent* gebeurtenis) override;
    void wheelEvent(QWheelEvent* gebeurtenis) override;
    void initStyleOption(QStyleOptionTab* optie, int tab) const override;

private:
    bool gemarkeerd = false;
    int menutab = -1; // the menu is about this one
    bool vult = false;
};
