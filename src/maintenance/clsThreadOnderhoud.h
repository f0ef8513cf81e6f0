#pragma once
#include "platform/clsThread.h"

class ClsDatabase;
class ClsDatabestand;
class ClsIndexbestand;

// What shows a clean-up or a repair. It is called on the main thread only.
class IHerstelvenster
{
public:
    virtual ~IHerstelvenster() = default;
    virtual void toonBestandsnaam(const QString& naam) = 0;
    virtual void toonVoortgangBestand(int positie, int maximum) = 0;
    virtual void toonVoortgangTotaal(int positie, int maximum) = 0;
    virtual void zetStopAan(bool aan) = 0;
    virtual void toonGereed() = 0; // not after a stop; the thread ends right after it
};

// What the clean-up and the repair share: a worker that owns the record files while the read-only switch is on. Whoever
// makes one, on the main thread, turns that switch on before and off after; the tree must outlive it.
//
// A run is all or nothing. It begins by keeping the state of the work folder, which comes back after an exception and
// at the next start after a crash. A run that is stopped keeps the steps that it has done.
class ClsThreadOnderhoud : public ClsThread
{
public:
    ~ClsThreadOnderhoud() override;

    void stop() { Terminate(); }
    // Once it has ended. A run that failed has told the user so, and must not be followed by a save.
    bool isMislukt() const { return mislukt; }
    std::size_t aantalHersteld() const { return hersteld; } // what was mended or cleared away

    std::function<void(const QString&)> opLog; // gets each log line too, on the worker; set before the start

protected:
    ClsThreadOnderhoud(const QString& naam, ClsDatabase& boom, IHerstelvenster* venster, int aantalStappen);

    // The frame of `Execute`. `plaats` is for the developers, `foutkop` the first line of the error message.
    void voerUit(const std::function<void()>& stappen, bool metTerugweg, const QString& plaats, const QString& foutkop);
    virtual bool moetStoppen() const { return stopGevraagd(); }
    bool stopGevraagd() const { return Terminated(); }
    // For a failure that left the tree whole: the run goes on, and tells of the first one at its end.
    void onthoudFout(const std::exception& fout);

    void log(const QString& regel) const;
    void logHersteld(const QString& regel, std::size_t aantal = 1); // counts, and logs
    // None of the following may be called while a record file's mutex is held: the main thread may be waiting for it.
    void beginStap(const QString& label, std::size_t maximum); // not translated yet
    void syncVoortgangBestand(std::size_t positie);            // cheap; the window gets some twenty a second
    void syncVoortgangTotaal(int stappen = 1);
    void syncStopUit();
    void syncStopAan();
    // The lists in memory belong to the main thread. It does this work, and owns the record files meanwhile.
    void wijzigOpHoofdthread(const std::function<void()>& werk);

    // The record files answer false, or keep a change in memory, where maintenance must not go on. These raise.
    static void eisGeschreven(bool gelukt, const QString& weergavenaam, int reden = 0);
    static void eisGeschreven(bool gelukt, const ClsIndexbestand& index);
    static void verwijderRecord(ClsDatabestand& bestand, std::uint32_t nummer, bool markeerGewijzigd = true);
    bool bestaatPersoon(std::uint32_t id) const;

    ClsDatabase& boom;

private:
    void geefEigendomOp();
    void syncBestandsnaam(const QString& label);
    void syncGereed();

    IHerstelvenster* const venster; // may be null
    std::size_t bestandMaximum = 0;
    int totaalPositie = 0;
    const int totaalMaximum;
    std::chrono::steady_clock::time_point laatstGetoond;
    QString eersteFout;
    std::atomic<bool> mislukt = false;
    std::atomic<std::size_t> hersteld = 0;
};
