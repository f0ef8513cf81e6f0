#pragma once
#include <QTabWidget>

// The pages of a person, whose tabs can all be read at once. Where they are short of room the icon of a tab moves above
// its text, the tabs come closer together, and at last their letters get smaller. On the main thread.
class Paginaboek : public QTabWidget
{
public:
    explicit Paginaboek(QWidget* ouder = nullptr);

protected:
    void resizeEvent(QResizeEvent* gebeurtenis) override;

private:
    class Tabs;
    Tabs* tabs;
};
