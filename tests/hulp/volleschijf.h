#pragma once
#include "hulp/testomgeving.h"

// For as long as it lives the disk takes a number of writes, and is full after them.
class VollopendeSchijf : public Testwereld
{
public:
    explicit VollopendeSchijf(int na) : over(na)
    {
        static_cast<Testwereld&>(*this) = testwereld();
        wissel = std::make_unique<Buitenwereldwissel>(*this);
    }
    qint64 schrijf(int fd, const void* bytes, qint64 aantal) override
    {
        if (over-- > 0)
            return Testwereld::schrijf(fd, bytes, aantal);
        errno = ENOSPC;
        return -1;
    }
    std::atomic<int> over;

private:
    std::unique_ptr<Buitenwereldwissel> wissel;
};
