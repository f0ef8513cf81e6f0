#pragma once
#include <QStringList>
#include <QUrl>
#include <functional>

// A progress bar of a window as a worker sees it: the values reach the window on the main thread. Without a bar they
// go nowhere.
class ClsPluginCallback
{
public:
    using Balk = std::function<void(int maximum, int positie)>;
    ClsPluginCallback() = default;
    explicit ClsPluginCallback(Balk balk) : balk(std::move(balk)) {}
    void OnProgress(qint64 positie, qint64 maximum) const; // a maximum of 0: the size isn't known

private:
    Balk balk;
};

// The web as plug-ins and updates use it. What is read here ends up as code on the user's computer, so everything
// outside this computer goes over https with a checked certificate. The calls block: make one on the worker that uses
// it.
class ClsWwwWrapper
{
public:
    // `moetStoppen` is asked now and then during a request; true ends it.
    explicit ClsWwwWrapper(std::function<bool()> moetStoppen = {}) : moetStoppen(std::move(moetStoppen)) {}

    static bool isVerbonden();
    // The address that is really asked: with a scheme, and https unless the host is this computer.
    static QUrl veiligAdres(const QString& adres);

    // Whatever the server answers, an error page too, as 8-bit text; empty when it cannot be reached.
    QString leesUrl(const QString& adres) const;
    QStringList leesRegels(const QString& adres) const;
    // Raises when the whole file did not arrive, and leaves none then.
    void downloadBestand(const QString& adres, const QString& pad, const ClsPluginCallback& voortgang) const;

private:
    std::function<bool()> moetStoppen;
};
