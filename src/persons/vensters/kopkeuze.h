#pragma once
#include <QPushButton>

class QGroupBox;

// The heading of a panel from which the user chooses what the panel is about: "Begrafenis v" opens a menu with
// "Crematie" and the others. It lies where the panel has its title.
class Kopkeuze : public QPushButton
{
public:
    Kopkeuze(QGroupBox* paneel, const char* naam, QMenu* menu);

    void zet(const QString& text);
    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent* gebeurtenis) override;
    bool eventFilter(QObject* object, QEvent* gebeurtenis) override;

private:
    void zetOpPlaats();
    QFont letter() const;
    QGroupBox* paneel;
};
