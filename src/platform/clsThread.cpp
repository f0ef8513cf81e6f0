#include "clsThread.h"
#include "diagnose.h"
#include "privacystatus.h"
#include "uitzondering.h"
#include <QCoreApplication>
#include <QMetaObject>
#include <deque>
#include <pthread.h>
#include <system_error>
#include <unistd.h>
#include <vector>

namespace
{
struct Oproep {
    const std::function<void()>* aanroep;
    std::exception_ptr fout;
    bool klaar = false;
    std::uint32_t afzender = huidigeThreadId();
};

// What all threads share. Never freed: a worker may end after the program's static objects have gone.
struct Gedeeld {
    std::mutex slot;
    std::condition_variable bel;            // rings for everything that a waiting thread waits for
    std::deque<Oproep*> wachtrij;           // calls that wait for the main thread
    std::vector<std::uint32_t> inBediening; // the threads whose calls the main thread is carrying out, innermost last
    std::vector<ClsThread*> lopend;         // started and not ended
    std::vector<std::unique_ptr<ClsThread>> losgelaten; // to be deleted when they have ended
};
Gedeeld& gedeeld()
{
    static auto* g = new Gedeeld;
    return *g;
}

// On the main thread, with the lock held.
void bedienEerste(std::unique_lock<std::mutex>& vast)
{
    Oproep* oproep = gedeeld().wachtrij.front();
    gedeeld().wachtrij.pop_front();
    gedeeld().inBediening.push_back(oproep->afzender);
    vast.unlock();
    std::exception_ptr fout;
    try {
        const Privacystatus::Wacht zonderFilter(pfsNietToepassen); // the work that waits may have it on
        (*oproep->aanroep)();
    } catch (...) {
        fout = std::current_exception();
    }
    vast.lock();
    gedeeld().inBediening.pop_back();
    oproep->fout = fout;
    oproep->klaar = true;
    gedeeld().bel.notify_all();
}

void opGebeurtenislus(const std::function<void()>& werk)
{
    if (QCoreApplication* toepassing = QCoreApplication::instance())
        QMetaObject::invokeMethod(toepassing, werk, Qt::QueuedConnection);
}

// Runs a part of a worker; nothing that it raises may end the program. Answers what it raised.
QString opgevangen(const QString& naam, const std::function<void()>& werk)
{
    try {
        werk();
        return {};
    } catch (const std::exception& e) {
        Diagnose::uitzondering(naam, e);
        return QString::fromUtf8(e.what());
    } catch (...) {
        Diagnose::fout(naam);
        return naam;
    }
}
} // namespace

std::uint32_t huidigeThreadId()
{
    thread_local const auto id = std::uint32_t(::gettid());
    return id;
}

// Taken while the program is loaded, which the main thread does.
static const std::uint32_t hoofd = huidigeThreadId();

bool isHoofdthread()
{
    return huidigeThreadId() == hoofd;
}

void opHoofdthread(const std::function<void()>& aanroep)
{
    if (isHoofdthread()) {
        aanroep();
        return;
    }
    Oproep oproep{&aanroep, nullptr, false};
    std::unique_lock vast(gedeeld().slot);
    gedeeld().wachtrij.push_back(&oproep);
    gedeeld().bel.notify_all();
    // One call for each event: a worker that sends call after call leaves room for the user between them.
    opGebeurtenislus([] {
        std::unique_lock binnen(gedeeld().slot);
        if (!gedeeld().wachtrij.empty())
            bedienEerste(binnen);
    });
    gedeeld().bel.wait(vast, [&] { return oproep.klaar; });
    vast.unlock();
    if (oproep.fout)
        std::rethrow_exception(oproep.fout);
}

ClsThread::ClsThread(const QString& naam, Bereik bereik, std::size_t stapel) : threadnaam(naam), bereik(bereik)
{
    pthread_attr_t kenmerken;
    ::pthread_attr_init(&kenmerken);
    if (stapel != 0)
        ::pthread_attr_setstacksize(&kenmerken, stapel);
    const auto begin = [](void* zelf) -> void* {
        static_cast<ClsThread*>(zelf)->loop();
        return nullptr;
    };
    const int fout = ::pthread_create(&thread, &kenmerken, begin, this);
    ::pthread_attr_destroy(&kenmerken);
    if (fout != 0)
        throw std::system_error(fout, std::generic_category());
    std::unique_lock vast(slot);
    toestand.wait(vast, [this] { return id != 0; });
}

ClsThread::~ClsThread()
{
    {
        const std::scoped_lock vast(slot);
        afgedankt = true; // a thread that was never started ends without Execute
        toestand.notify_all();
    }
    wachtOpEinde();
    ::pthread_join(thread, nullptr);
}

void ClsThread::start()
{
    const std::scoped_lock lijst(gedeeld().slot);
    const std::scoped_lock vast(slot);
    if (!std::exchange(gestart, true))
        gedeeld().lopend.push_back(this);
    toestand.notify_all();
}

void ClsThread::Terminate()
{
    const std::scoped_lock vast(slot);
    beeindigd = true;
    toestand.notify_all();
}

bool ClsThread::slaap(std::chrono::milliseconds duur)
{
    std::unique_lock vast(slot);
    return !toestand.wait_for(vast, duur, [this] { return beeindigd.load(); });
}

void ClsThread::wacht()
{
    start();
    wachtOpEinde();
}

void ClsThread::stopEnWacht()
{
    Terminate();
    const bool liep = [this] {
        const std::scoped_lock vast(slot);
        return gestart;
    }();
    if (liep)
        wachtOpEinde();
}

void ClsThread::wachtOpEinde()
{
    std::unique_lock vast(gedeeld().slot);
    // It would wait for the call that led here, and that call for this.
    Q_ASSERT(klaar || !isHoofdthread() ||
             std::count(gedeeld().inBediening.begin(), gedeeld().inBediening.end(), id) == 0);
    while (!klaar) {
        if (isHoofdthread() && !gedeeld().wachtrij.empty())
            bedienEerste(vast);
        else
            gedeeld().bel.wait(vast);
    }
}

void ClsThread::stopAlle(Bereik bereik)
{
    Gedeeld& g = gedeeld();
    std::unique_lock vast(g.slot);
    for (;;) { // the list is read anew each round, because an OnTerminate may start another worker
        bool wachten = false;
        for (ClsThread* worker : g.lopend) {
            if (worker->id == huidigeThreadId() || (bereik == Bereik::stamboom && worker->bereik != bereik))
                continue;
            worker->Terminate();
            wachten |= !isHoofdthread() || std::count(g.inBediening.begin(), g.inBediening.end(), worker->id) == 0;
        }
        if (!wachten)
            break;
        if (isHoofdthread() && !g.wachtrij.empty())
            bedienEerste(vast);
        else
            g.bel.wait(vast);
    }
    vast.unlock();
    if (isHoofdthread())
        ruimAfgelopenOp(); // joins those that their owners let go of
}

void ClsThread::loop()
{
    ::pthread_setname_np(::pthread_self(), threadnaam.toUtf8().left(15).constData()); // the system takes no more
    bool uitvoeren = false;
    {
        std::unique_lock vast(slot);
        id = huidigeThreadId();
        toestand.notify_all();
        toestand.wait(vast, [this] { return gestart || afgedankt; });
        uitvoeren = gestart;
    }
    if (uitvoeren) {
        afgebrokenDoor = opgevangen(threadnaam, [this] { Execute(); });
        // Whether anybody wants to know is looked at over there, because it may be taken back until the last moment.
        opgevangen(threadnaam, [this] {
            opHoofdthread([this] {
                if (const auto gebeurtenis = OnTerminate)
                    gebeurtenis();
            });
        });
    }
    const std::scoped_lock vast(gedeeld().slot);
    std::erase(gedeeld().lopend, this);
    klaar = true;
    gedeeld().bel.notify_all();
    if (!gedeeld().losgelaten.empty())
        opGebeurtenislus(&ClsThread::ruimAfgelopenOp);
}

void ClsThread::ruimLaterOp(std::unique_ptr<ClsThread> thread)
{
    if (!thread)
        return;
    thread->start(); // one that was asked to end before it began
    {
        const std::scoped_lock vast(gedeeld().slot);
        gedeeld().losgelaten.push_back(std::move(thread));
    }
    opGebeurtenislus(&ClsThread::ruimAfgelopenOp);
}

void ClsThread::ruimAfgelopenOp()
{
    std::vector<std::unique_ptr<ClsThread>> weg; // deleted outside the lock
    const std::scoped_lock vast(gedeeld().slot);
    auto& alle = gedeeld().losgelaten;
    const auto eerste = std::partition(alle.begin(), alle.end(), [](const auto& t) { return !t->klaar; });
    std::move(eerste, alle.end(), std::back_inserter(weg));
    alle.erase(eerste, alle.end());
}
