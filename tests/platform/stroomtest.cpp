/*
 * Checks streams on files and in memory, and the sharing, locking and replacing of files around
 * them. Sharing is tried first inside one process and then against a second one that is killed
 * while it holds the file. Later tests put a failing outside world under the same calls, to see
 * that a refused write, read or close reaches the caller and leaves the old content in place.
 */
#include "platform/stroom.h"
#include "hulp/anderproces.h"
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "platform/uitzondering.h"

TEST(Stroom, SharingHoldsInsideOneProcess)
{
    using B = Bestandsstroom;
    const QString pad = testmap() + QStringLiteral("gedeeld");
    Bestandssysteem::vervangBestand(pad, "inhoud");
    // In these rows only two readers go together. A writer is refused beside a reader whichever of
    // them came first.
    struct {
        B::Wijze eerste, tweede;
        bool mag;
    } rijen[] = {{B::lezen, B::lezen, true},      {B::lezen, B::schrijven, false},     {B::schrijven, B::lezen, false},
                 {B::lezen, B::alleen, false},    {B::schrijven, B::schrijven, false}, {B::alleen, B::lezen, false},
                 {B::schrijven, B::maken, false}, {B::lezen, B::maken, false}};
    for (const auto& rij : rijen) {
        // Lives until the end of the round, so that the second open meets it and the next row
        // starts with a free file.
        const B eerste(pad, rij.eerste);
        EXPECT_TRUE(Bestandssysteem::inGebruik(pad));
        if (rij.mag)
            EXPECT_NO_THROW(B(pad, rij.tweede));
        else
            EXPECT_THROW(B(pad, rij.tweede), EInGebruik) << rij.eerste << " then " << rij.tweede;
    }
    EXPECT_FALSE(Bestandssysteem::inGebruik(pad));
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(pad), "inhoud"); // who was refused has not emptied it
    EXPECT_FALSE(Bestandssysteem::inGebruik(pad + QStringLiteral("-bestaat-niet")));
}

TEST(Stroom, TwoProcessesContendUntilTheWinnerIsKilled)
{
    const QString pad = testmap() + QStringLiteral("stamboom");
    const QString slotpad = testmap() + QStringLiteral("HK");
    Bestandssysteem::vervangBestand(pad, "inhoud");
    std::unique_ptr<Bestandsstroom> vast;
    Bestandssysteem::Slot slot;
    // The stream and the lock are filled in the other process; the slot on this side stays empty
    // and can be tried later. Killing runs no destructors, so the file and the lock must come free
    // through the end of the process alone.
    AnderProces ander([&] {
        vast = std::make_unique<Bestandsstroom>(pad, Bestandsstroom::schrijven);
        slot.neem(slotpad);
    });
    EXPECT_THROW(Bestandsstroom(pad, Bestandsstroom::lezen), EInGebruik);
    EXPECT_TRUE(Bestandssysteem::inGebruik(pad));
    EXPECT_TRUE(Bestandssysteem::inGebruik(slotpad));
    EXPECT_FALSE(slot.neem(slotpad));
    ander.vermoord();
    EXPECT_NO_THROW(Bestandsstroom(pad, Bestandsstroom::schrijven));
    EXPECT_FALSE(Bestandssysteem::inGebruik(slotpad));
    EXPECT_TRUE(slot.neem(slotpad));
    EXPECT_TRUE(Bestandssysteem::inGebruik(slotpad)); // the own lock counts as well
}

TEST(Stroom, ChangedMarkSurvivesKill)
{
    const QString pad = testmap() + QStringLiteral("personen.kwr");
    Bestandssysteem::vervangBestand(pad, "a");
    EXPECT_EQ(Bestandssysteem::attributen(pad), Bestandssysteem::normaal);
    AnderProces ander([&] {
        // The mark is set before the bytes are written, so a kill in between could leave a marked
        // file without a change, but never a changed file without its mark.
        Bestandssysteem::zetAttributen(pad, Bestandssysteem::archief);
        Bestandsstroom(pad, Bestandsstroom::schrijven).schrijfPrecies("b", 1);
    });
    ander.vermoord();
    EXPECT_EQ(Bestandssysteem::attributen(pad), Bestandssysteem::archief);
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(pad), "b");
}

TEST(Stroom, ReadOnlyIsRefusedToRootToo)
{
    const QString pad = testmap() + QStringLiteral("vast");
    Bestandssysteem::vervangBestand(pad, "inhoud");
    Bestandssysteem::zetAttributen(pad, Bestandssysteem::alleenLezen);
    // The system lets root write to a file without write permission, so the refusal cannot be left
    // to the open call. Making the file anew is refused as well.
    EXPECT_THROW(Bestandsstroom(pad, Bestandsstroom::schrijven), EBestandsfout);
    EXPECT_THROW(Bestandsstroom(pad, Bestandsstroom::maken), EBestandsfout);
    EXPECT_NO_THROW(Bestandsstroom(pad, Bestandsstroom::lezen));
    EXPECT_THROW(Bestandsstroom(testmap(), Bestandsstroom::lezen), EBestandsfout); // a folder
    try {
        Bestandsstroom(testmap() + QStringLiteral("weg/x"), Bestandsstroom::lezen);
        ADD_FAILURE();
    } catch (const EBestandsfout& e) {
        // The message ends with the path and the reason, here a folder that is not there.
        EXPECT_TRUE(e.Message.endsWith(QStringLiteral("weg/x (bestaat niet)"))) << e.what();
    }
}

TEST(Stroom, FileAndMemoryBehaveAlike)
{
    const QString pad = testmap() + QStringLiteral("bytes");
    Bestandsstroom bestand(pad, Bestandsstroom::maken);
    Geheugenstroom geheugen;
    for (Stroom* stroom : {static_cast<Stroom*>(&bestand), static_cast<Stroom*>(&geheugen)}) {
        // Six bytes, a jump to 8 and one more byte make a size of 9, with zeros at 6 and 7.
        // Reading from 4 then gives e, f, two zeros and i: five bytes, though sixteen were asked.
        stroom->schrijfPrecies("abcdef", 6);
        stroom->zoek(8); // a gap reads as zeros
        stroom->schrijfPrecies("i", 1);
        EXPECT_EQ(stroom->grootte(), 9);
        char blok[16] = {};
        stroom->zoek(4);
        EXPECT_EQ(stroom->lees(blok, 16), 5); // short, and it says so
        EXPECT_EQ(QByteArray(blok, 5), QByteArray("ef\0\0i", 5));
        stroom->zoek(8);
        // Only one byte is left at 8. Where lees() returns a short count, leesPrecies() throws.
        EXPECT_THROW(stroom->leesPrecies(blok, 2), EBestandsfout);
        stroom->zetGrootte(3);
        EXPECT_EQ(stroom->naarEinde(), 3);
    }
    // The position of the source does not count, that of the target does: all of "abc" lands
    // behind the "x" already written.
    geheugen.zoek(2);
    Geheugenstroom kopie;
    kopie.schrijfPrecies("x", 1);
    kopie.kopieerVan(geheugen); // from its first byte
    EXPECT_EQ(kopie.bytes(), "xabc");
}

TEST(Stroom, FullDiskIsAnError)
{
    Bestandsstroom bestand(testmap() + QStringLiteral("vol"), Bestandsstroom::maken);
    // Counts bytes here instead of changes: five fit and the sixth fails. From then on the sync
    // fails too, and the size stays at what was really written.
    const Stroomuitval uitval(5, Stroomuitval::bytes);
    EXPECT_NO_THROW(bestand.schrijfPrecies("12345", 5));
    EXPECT_THROW(bestand.schrijfPrecies("6", 1), EBestandsfout);
    EXPECT_THROW(bestand.naarSchijf(), EBestandsfout);
    EXPECT_EQ(bestand.grootte(), 5);
}

// Some network disks tell only at the end that they had no room, and some disks fail when they are read.
TEST(Stroom, WhatTheDiskSaysAtTheEndCounts)
{
    // Reading fails at once. Closing does close the descriptor, so that none leaks, and only then
    // reports a full disk.
    struct Netwerkschijf : Testwereld {
        qint64 lees(int, void*, qint64) override
        {
            errno = EIO;
            return -1;
        }
        int sluit(int fd) override
        {
            Testwereld::sluit(fd);
            errno = ENOSPC;
            return -1;
        }
    } schijf;
    const QString pad = testmap() + QStringLiteral("foto.jpg"), bron = testmap() + QStringLiteral("bron.jpg");
    Bestandssysteem::vervangBestand(pad, "oud");
    Bestandssysteem::vervangBestand(bron, "nieuw");
    {
        // The failing disk is in place only within this block; the checks after it have to read
        // through the normal one.
        const Buitenwereldwissel wissel(schijf);
        // The new content goes to a name ending in "~nieuw" first. The close fails, so it may not
        // take the place of the old file, and the half-finished one is cleared away.
        EXPECT_THROW(Bestandssysteem::vervangBestand(pad, "nieuw", false), EBestandsfout);
        char teken;
        EXPECT_THROW(Bestandsstroom(bron, Bestandsstroom::lezen).lees(&teken, 1), EBestandsfout);
        // Copying tells its failure by its result, where the calls above throw.
        EXPECT_FALSE(Bestandssysteem::kopieer(bron, pad, false));
    }
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(pad), "oud");
    EXPECT_FALSE(Bestandssysteem::bestaat(pad + QStringLiteral("~nieuw")));
}
