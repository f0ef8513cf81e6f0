#pragma once
#include <QDeadlineTimer>
#include <QEventLoop>
#include <QTimer>
#include <functional>

// Runs the event loop until something has happened; false when it takes too long. Unlike QTest::qWaitFor it does not
// sleep between events, which would slow the web engine and a worker's calls down a hundredfold.
inline bool wachtTot(const std::function<bool()>& gebeurd, int milliseconden = 60'000)
{
    const QDeadlineTimer grens(milliseconden);
    QEventLoop lus;
    QTimer kijk;
    QObject::connect(&kijk, &QTimer::timeout, [&] {
        if (gebeurd() || grens.hasExpired())
            lus.quit();
    });
    kijk.start(5);
    lus.exec();
    return gebeurd();
}
