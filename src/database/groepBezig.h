#pragma once
#include <atomic>

// True while a long operation on a group runs: a recomputation, an export or a split. Online requests wait for its end.
// Set on the main thread; every thread may read it.
inline std::atomic<bool> groepBezig = false;

// Sets that flag for as long as it lives.
class Groepswerk
{
public:
    Groepswerk() : vorige(groepBezig.exchange(true)) {}
    ~Groepswerk() { groepBezig = vorige; }
    Groepswerk(const Groepswerk&) = delete;
    Groepswerk& operator=(const Groepswerk&) = delete;

private:
    const bool vorige;
};
