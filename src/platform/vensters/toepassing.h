#pragma once
#include "platform/berichten.h"
#include <QApplication>
#include <QBasicTimer>
#include <functional>
#include <map>

// The application object: last net for exceptions, and the one idle dispatcher. The idle handler of the active window
// runs once each time the event queue has become empty; nothing polls.
class Toepassing : public QApplication
{
    Q_OBJECT
public:
    Toepassing(int& argc, char** argv);
    bool notify(QObject* ontvanger, QEvent* gebeurtenis) override;
    bool eventFilter(QObject* ontvanger, QEvent* gebeurtenis) override;

    // The window that becomes active sets its handler, under its own address; it can only take away its own.
    void zetIdle(const void* eigenaar, std::function<void()> handler);
    void wisIdle(const void* eigenaar);
    // Runs at every idle pass, before the window's handler, whichever window is active; an empty one takes it away.
    void zetIdleAltijd(const void* eigenaar, std::function<void()> handler);

    // Runs when the system asks the program to end (SIGTERM, SIGHUP, SIGINT), between two events.
    void zetAfbreken(std::function<void()> handler);

    // Sees each key, each click and each turn of the wheel before the widget that it is for, and before the focus
    // moves; true keeps it from that widget.
    static void zetInvoerVooraf(bool (*vooraf)(QWidget*, QEvent*));

    static Toepassing* huidige();

    // For what comes late: a click in a page that was still loading, a timer, a worker's answer. It waits while a
    // dialog or a menu is open, because that is about what the user saw when he opened it. It never comes when `bij` is
    // gone, or another tree is open by then.
    static void zodraVrij(QObject* bij, const char* naam, std::function<void()> werk);
    static void vergeetWachtend(); // the tree closes

    // A mouse button is down. True from before a press moves the focus until the release is handled.
    static bool isMuisIngedrukt();

Q_SIGNALS:
    void muisLosgelaten(); // what the click was for has been done

protected:
    void timerEvent(QTimerEvent* gebeurtenis) override;

private:
    void volgMuis(const QEvent* gebeurtenis);

    const void* idleEigenaar = nullptr;
    std::function<void()> idleHandler;
    std::map<const void*, std::function<void()>> idleAltijd;
    QBasicTimer idletimer;
    bool idleGepland = false, naIdle = false, inIdle = false;
};

// The hourglass, for as long as it lives.
class Zandloper
{
public:
    Zandloper();
    ~Zandloper();
};
