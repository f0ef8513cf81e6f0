#include "clsThread.h"
#include "diagnose.h"
#include "uitzondering.h"
#include <QCoreApplication>
#include <QMetaObject>
#include <deque>
#include <pthread.h>
#include <unistd.h>

namespace
{
struct Oproep {
    const std::function<void()>* aanroep;
    std::exception_ptr fout;
    bool klaar = false;
};

// Calls that wait for the main thread, and the bell for everything that a waiting thread waits for.
std::mutex& wachtrijslot()
{
    static std::mutex slot;
    return slot;
}
std::condition_variable& bel()
{
    static std::condition_variable b;
    return b;
}
std::deque<Oproep*>& wachtrij()
{
    static std::deque<Oproep*> rij;
    return rij;
}

// On the main thread, with the lock held.
void bedienWachtrij(std::unique_lock<std::mutex>& vast)
{
    while (!wachtrij().empty()) {
        Oproep* oproep = wachtrij().front();
        wachtrij().pop_front();
        vast.unlock();
        std::exception_ptr fout;
        try {
            (*oproep->aanroep)();
        } catch (...) {
            fout = std::current_exception();
        }
        vast.lock();
        oproep->fout = fout;
        oproep->klaar = true;
        bel().notify_all();
    }
}
} // namespace

std::uint32_t huidigeThreadId()
{
    thread_local const auto id = std::uint32_t(::gettid());
    return id;
}

bool isHoofdthread() { return huidigeThreadId() == std::uint32_t(::getpid()); }

void opHoofdthread(const std::function<void()>& aanroep)
{
    if (isHoofdthread()) {
        aanroep();
        return;
    }
    Oproep oproep{&aanroep, nullptr, false};
    std::unique_lock vast(wachtrijslot());
    wachtrij().push_back(&oproep);
    bel().notify_all();
    if (QCoreApplication* toepassing = QCoreApplication::instance())
        QMetaObject::invokeMethod(
            toepassing,
            [] {
                std::unique_lock binnen(wachtrijslot());
                bedienWachtrij(binnen);
            },
            Qt::QueuedConnection);
    bel().wait(vast, [&] { return oproep.klaar; });
    vast.unlock();
    if (oproep.fout)
        std::rethrow_exception(oproep.fout);
}

ClsThread::ClsThread(const QString& naam) : threadnaam(naam)
{
    thread = std::thread([this] { loop(); });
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
    thread.join();
}

void ClsThread::start()
{
    const std::scoped_lock vast(slot);
    gestart = true;
    toestand.notify_all();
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
    std::unique_lock vast(wachtrijslot());
    while (!klaar) {
        if (isHoofdthread())
            bedienWachtrij(vast);
        if (!klaar)
            bel().wait(vast);
    }
}

void ClsThread::loop()
{
    ::pthread_setname_np(::pthread_self(), threadnaam.left(15).toUtf8().left(15).constData());
    {
        std::unique_lock vast(slot);
        id = huidigeThreadId();
        toestand.notify_all();
        toestand.wait(vast, [this] { return gestart || afgedankt; });
    }
    if (gestart) {
        try {
            Execute();
        } catch (const std::exception& e) {
            Diagnose::uitzondering(threadnaam, e);
        }
        if (OnTerminate) {
            try {
                opHoofdthread(OnTerminate);
            } catch (const std::exception& e) {
                Diagnose::uitzondering(threadnaam, e);
            }
        }
    }
    const std::scoped_lock vast(wachtrijslot());
    klaar = true;
    bel().notify_all();
}
