#include "privacystatus.h"
#include "clsThread.h"
#include <atomic>
#include <map>
#include <mutex>

// One status for each thread that ever had one. They stay where they are, so that a thread finds its own without a
// lock: every read of a person asks for it.
namespace
{
std::atomic<int>& statusVan(std::uint32_t threadId)
{
    static std::mutex slot;
    static auto& perThread = *new std::map<std::uint32_t, std::atomic<int>>;
    const std::scoped_lock vast(slot);
    return perThread[threadId];
}

// The system gives the ids of threads out again: the next one begins with the filter applied.
struct Eigenstatus {
    std::atomic<int>& status = statusVan(huidigeThreadId());
    ~Eigenstatus() { status = pfsToepassen; }
};
thread_local Eigenstatus eigen;
} // namespace

int Privacystatus::huidige()
{
    return eigen.status.load(std::memory_order_relaxed);
}

int Privacystatus::van(std::uint32_t threadId)
{
    return statusVan(threadId);
}

void Privacystatus::zet(int status)
{
    eigen.status = status;
}

void Privacystatus::zetVan(std::uint32_t threadId, int status)
{
    statusVan(threadId) = status;
}
