#pragma once
#include <QEvent>
#include <QObject>
#include <functional>

// Calls a function before a control handles an event of one type for which it has no signal. The control owns it.
class Gebeurtenishaak : public QObject
{
public:
    Gebeurtenishaak(QObject* control, QEvent::Type soort, std::function<void()> handeling)
        : QObject(control), soort(soort), handeling(std::move(handeling))
    {
        control->installEventFilter(this);
    }

private:
    bool eventFilter(QObject*, QEvent* gebeurtenis) override
    {
        if (gebeurtenis->type() == soort)
            handeling();
        return false;
    }
    QEvent::Type soort;
    std::function<void()> handeling;
};
