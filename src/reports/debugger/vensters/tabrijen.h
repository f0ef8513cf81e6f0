#pragma once
#include <QWidget>
#include <vector>

class QStyleOptionTab;
class QTabWidget;

// Stands in for the tab bar of a book of pages. Qt's own bar scrolls when it is full; this one begins a new row, so
// that every open file stays in sight. A tab can be chosen, closed with its cross, and dragged to the place of another.
class Tabrijen : public QWidget
{
public:
    explicit Tabrijen(QWidget* eigenaar = nullptr);

    void toon(QTabWidget* boek); // once; the book must live as long as this
    void vernieuw();             // after a page came, went or got another caption

    QRect tabvak(int tab) const { return vakken.at(std::size_t(tab)); }
    QRect sluitvak(int tab) const;

protected:
    bool event(QEvent* gebeurtenis) override;
    void resizeEvent(QResizeEvent*) override { vernieuw(); }
    void paintEvent(QPaintEvent*) override;
    void mousePressEvent(QMouseEvent* muis) override;
    void mouseMoveEvent(QMouseEvent* muis) override;
    void mouseReleaseEvent(QMouseEvent* muis) override;

private:
    int tabOp(QPoint plaats) const; // -1 beside the tabs
    QStyleOptionTab uiterlijk(int tab) const;

    QTabWidget* boek = nullptr;
    std::vector<QRect> vakken;
    int ingedrukt = -1;   // the tab on which the left button went down
    bool opKruis = false; // and whether that was on its cross
};
