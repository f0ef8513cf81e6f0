#pragma once
#include "storage/bestandsoorten.h"
#include <QString>
#include <atomic>
#include <exception>
#include <mutex>

class Stroom;

// Holds a record file's mutex for as long as it lives. The thread that has it may take it again.
class clsLock
{
public:
    explicit clsLock(std::recursive_mutex& mutex) : vast(mutex) {}

private:
    std::scoped_lock<std::recursive_mutex> vast;
};

// The first 20 bytes of a data file and of a saved index file.
struct ClsBestandHeader {
    std::uint32_t gereserveerd[4] = {};
    std::uint32_t aantalVerwijderd = 0; // in a data file only
};
static_assert(sizeof(ClsBestandHeader) == 20);

// What all 48 record files of an open tree share. The open tree owns them, gives them their path, switches their
// access mode together, and saves and closes them. Destroying one saves nothing.
//
// What must survive a crash of the program is on disk when an operation returns. What must survive a power cut besides
// is flushed: new records and texts before anything can refer to them by number, and every file that is replaced as a
// whole. A record that is rewritten in its place is left to the system, which takes some seconds.
class ClsBestandbasis
{
public:
    // Access modes: the whole file in memory until `bewaar`, or every change on disk at once.
    static constexpr int inGeheugen = 0, opSchijf = 1;

    ClsBestandbasis(const QString& naam, eKwistelbestand soort, int toegangsmodus)
        : bestandsoort(soort), modus(toegangsmodus), weergavenaam(naam)
    {
    }
    virtual ~ClsBestandbasis() = default;
    ClsBestandbasis(const ClsBestandbasis&) = delete;
    ClsBestandbasis& operator=(const ClsBestandbasis&) = delete;

    virtual bool maakAan() = 0; // true only when it made the file
    virtual std::uint32_t bestandsgrootte() = 0;
    virtual void sluit() = 0; // drops what is in memory
    virtual void bewaar() = 0;
    virtual void zetModus(int nieuweModus) = 0;
    // Writes the file again, whole, after somebody deleted it: what is open can still be read without a name.
    virtual void zetTerug() = 0;
    // Every family calls this first. A file that carries the mark of unsaved changes, left by a crash, counts as
    // changed from here on, so that opening the tree again doesn't wipe the mark.
    virtual void initialiseer(const QString& pad);

    const eKwistelbestand bestandsoort;
    int modus;
    std::atomic<bool> gewijzigd = false; // since the tree was last saved
    QString weergavenaam;                // translated
    QString bestandspad;                 // empty until `initialiseer`

protected:
    // Puts a packed file in the place of this one, marked as changed. When it raises, the old file still stands.
    void vervangDoorGepakt(const QByteArray& bytes);
    bool maakLeegBestand(const QString& plaats) const; // true only when it made the file; `plaats` is for the trace
    void herstelOnderbrokenPak();                      // finishes or undoes it; before anything else looks at the file
    // Between writes a file is read-only on disk, and marked when it holds changes since the tree was last saved. While
    // it is written it carries the mark already: a crash in the middle must not make the change look saved.
    void zetAlleenLezen() const;
    void zetSchrijfbaar() const;
    void eisAanwezig() const; // raises when there is no file
    void meldGeinitialiseerd() const;
    void zetTerugUit(Stroom* bron) const; // raises when there is none
    // Raises with what the user can do about it.
    [[noreturn]] void meldNietGeopend(const QString& plaats, const std::exception& fout) const;
};
