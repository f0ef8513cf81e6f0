#pragma once
#include <QString>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <pthread.h>
#include <thread>

// A 32-bit number, never 0, that no other living thread has; log lines print it in 8 hexadecimal digits.
std::uint32_t huidigeThreadId();
bool isHoofdthread();

// Carries a call out on the main thread while the caller waits; on the main thread it runs at once. What the call
// raises comes back to the caller.
void opHoofdthread(const std::function<void()>& aanroep);

// A worker. Its id is known from construction; it waits until start. Waiting for it on the main thread goes on serving
// calls that it sends there, and nothing else. The destructor of a derived class begins with stopEnWacht, because
// Execute uses its members.
class ClsThread
{
public:
    // How long a worker may live: as long as the open tree, which it reads, or as long as the program.
    enum class Bereik { stamboom, programma };

    // `stapel` is the size of its stack in bytes, for a worker that needs more than the system gives.
    explicit ClsThread(const QString& naam, Bereik bereik = Bereik::stamboom, std::size_t stapel = 0);
    virtual ~ClsThread();
    ClsThread(const ClsThread&) = delete;
    ClsThread& operator=(const ClsThread&) = delete;

    void start();
    void Terminate(); // asks it to end; whoever writes Execute looks at Terminated often
    bool Terminated() const { return beeindigd; }
    void wacht(); // starts it when nobody has
    void stopEnWacht();
    bool isKlaar() const { return klaar; }
    std::uint32_t threadId() const { return id; }
    QString naam() const { return threadnaam; }

    // Runs on the main thread when Execute has ended, however it ended. Set and cleared on the main thread.
    std::function<void()> OnTerminate;
    QString afgebrokenDoor; // what Execute raised, for who reads the result; empty when it came to its end

    // Deletes a worker once it has ended, without waiting. The way to let go of one inside its own OnTerminate, where
    // deleting it would wait for itself.
    static void ruimLaterOp(std::unique_ptr<ClsThread> thread);

    // Every started worker stands in one list until it ends. This asks those on the tree, or for `programma` all of
    // them, to end, and waits for them; their OnTerminate runs meanwhile. It cannot wait for the calling worker, nor
    // for one whose synchronised call leads here: that one is asked to end, and must look at Terminated when the call
    // returns.
    static void stopAlle(Bereik bereik);

protected:
    virtual void Execute() = 0; // what it raises is caught and kept in `afgebrokenDoor`
    void synchroniseer(const std::function<void()>& aanroep) { opHoofdthread(aanroep); }
    // Sleeps; false as soon as the thread is asked to end.
    bool slaap(std::chrono::milliseconds duur);

private:
    void loop();
    void wachtOpEinde();
    static void ruimAfgelopenOp();

    QString threadnaam;
    const Bereik bereik;
    std::uint32_t id = 0;
    std::atomic<bool> beeindigd = false, klaar = false;
    bool gestart = false, afgedankt = false;
    std::mutex slot;
    std::condition_variable toestand;
    pthread_t thread{};
};
