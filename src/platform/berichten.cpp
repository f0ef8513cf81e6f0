/*
 * Processes pending events in the middle of long work, on the main thread only.
 */
#include "berichten.h"
#include "clsThread.h"
#include <QCoreApplication>
#include <QElapsedTimer>

void verwerkBerichten()
{
    if (isHoofdthread())
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

void verwerkBerichtenSoms(bool metInvoer)
{
    static QElapsedTimer klok;
    if (!isHoofdthread() || (klok.isValid() && !klok.hasExpired(20)))
        return;
    QCoreApplication::processEvents(metInvoer ? QEventLoop::AllEvents : QEventLoop::ExcludeUserInputEvents);
    // Restarted after the events, so the time they take does not count.
    klok.start();
}
