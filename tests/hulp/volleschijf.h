/*
 * Test disks that replace the outside world and make file calls fail at a chosen moment. On
 * construction they copy the state of the current test world and put themselves in its place. Both
 * count down from `na`: one counts writes alone and stays full, the other uses one counter for
 * many different calls and fails once.
 */
#pragma once
#include "hulp/testomgeving.h"

// For as long as it lives the disk takes a number of writes, and is full after them.
class VollopendeSchijf : public Testwereld
{
public:
    explicit VollopendeSchijf(int na) : over(na)
    {
        // Copied first, so that the disk already has the state of the test world when it comes
        // into use.
        static_cast<Testwereld&>(*this) = testwereld();
        wissel = std::make_unique<Buitenwereldwissel>(*this);
    }
    qint64 schrijf(int fd, const void* bytes, qint64 aantal) override
    {
        // With `na` 2 the counter reads 2, 1, 0: two writes pass, the third fails, and so do later
        // ones, which find it below zero.
        if (over-- > 0)
            return Testwereld::schrijf(fd, bytes, aantal);
        errno = ENOSPC;
        return -1;
    }
    std::atomic<int> over;

private:
    // Declared last and so destroyed first, while the counter and the base still exist.
    std::unique_ptr<Buitenwereldwissel> wissel;
};

// A disk of which one call fails, the one after `na` others, and all others succeed.
class HaperendeSchijf : public Testwereld
{
public:
    explicit HaperendeSchijf(int na) : over(na)
    {
        static_cast<Testwereld&>(*this) = testwereld();
        wissel = std::make_unique<Buitenwereldwissel>(*this);
    }
    // True once the failing call has come; false means that at most `na` calls were made.
    bool isGehaperd() const { return over < 0; }

    int openBestand(const QByteArray& pad, int vlaggen, int rechten) override
    {
        return hapert() ? -1 : Testwereld::openBestand(pad, vlaggen, rechten);
    }
    DIR* openMap(const QByteArray& pad) override { return hapert() ? nullptr : Testwereld::openMap(pad); }
    qint64 lees(int fd, void* bytes, qint64 aantal) override
    {
        return hapert() ? -1 : Testwereld::lees(fd, bytes, aantal);
    }
    qint64 schrijf(int fd, const void* bytes, qint64 aantal) override
    {
        return hapert() ? -1 : Testwereld::schrijf(fd, bytes, aantal);
    }
    int kapAf(int fd, qint64 grootte) override { return hapert() ? -1 : Testwereld::kapAf(fd, grootte); }
    int naarSchijf(int fd) override { return hapert() ? -1 : Testwereld::naarSchijf(fd); }
    int sluit(int fd) override
    {
        const int uit = Testwereld::sluit(fd); // the handle is gone whatever the disk says
        return hapert() ? -1 : uit;
    }
    int hernoem(const QByteArray& oud, const QByteArray& nieuw, bool vervang) override
    {
        return hapert() ? -1 : Testwereld::hernoem(oud, nieuw, vervang);
    }
    int verwijder(const QByteArray& pad) override { return hapert() ? -1 : Testwereld::verwijder(pad); }
    int maakMap(const QByteArray& pad) override { return hapert() ? -1 : Testwereld::maakMap(pad); }
    int verwijderMap(const QByteArray& pad) override { return hapert() ? -1 : Testwereld::verwijderMap(pad); }
    int zetRechten(const QByteArray& pad, unsigned rechten) override
    {
        return hapert() ? -1 : Testwereld::zetRechten(pad, rechten);
    }

private:
    bool hapert()
    {
        // With `na` 2 the third call reads 0 and fails; later ones read a negative number and
        // pass.
        if (over-- != 0)
            return false;
        errno = EIO;
        return true;
    }
    std::atomic<int> over;
    std::unique_ptr<Buitenwereldwissel> wissel;
};
