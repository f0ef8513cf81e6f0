#pragma once
#include <QTimer>
#include <QToolButton>
#include <memory>

class ClsDatabase;
class Rooster;
namespace Ui
{
class CmpOnline;
}

// What the main window shows of a person's online matches. It owns these controls and fills them.

// The page "Online informatie": the stored result as fields and as a tree.
class TCmpOnline : public QWidget
{
    Q_OBJECT
public:
    explicit TCmpOnline(QWidget* ouder = nullptr);
    ~TCmpOnline() override;
    void toon(const ClsDatabase& boom, std::uint32_t persoonId);
    QToolButton* matchknop() const;

private:
    std::unique_ptr<Ui::CmpOnline> ui;
};

// The number of matches beside the name; a blinking question mark while the person waits in the queue.
class Resultaatknop : public QToolButton
{
    Q_OBJECT
public:
    explicit Resultaatknop(QWidget* ouder = nullptr);
    void toon(const ClsDatabase* boom, std::uint32_t persoonId); // hides itself when there is nothing to show

protected:
    void paintEvent(QPaintEvent* gebeurtenis) override;
    void enterEvent(QEnterEvent* gebeurtenis) override;
    void leaveEvent(QEvent* gebeurtenis) override;

private:
    QTimer TimerVusko;
    std::uint32_t persoon = 0;
    int aantal = 0;
};

// Makes the links in a grid's cells work. One that is a person's id shows that person's result under the mouse and
// opens the match page; any other is a file or a web address.
void metMatchlinks(Rooster* rooster);
