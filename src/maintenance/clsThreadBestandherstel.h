#pragma once
#include "maintenance/clsThreadOnderhoud.h"
#include "storage/clsBestandMetJoinrecords.h"
#include "storage/clsBestandMetTekstrecords.h"

template <class T> class ClsBestandMetDatarecords;

// "Bestand opschonen": takes deleted records, dead links and unused texts out of the record files of the open tree.
// With `alleenControle` it runs beside the user, with the read-only switch off, after a tree was opened: it then only
// finds out whether a file is due for a pack, and deletes the facts and media that nobody has.
class ClsThreadBestandherstel : public ClsThreadOnderhoud
{
public:
    ClsThreadBestandherstel(ClsDatabase& boom, IHerstelvenster* venster, bool alleenControle);
    ~ClsThreadBestandherstel() override { stopEnWacht(); }

    const bool alleenControle;
    std::atomic<bool> packNodig = false;

protected:
    void Execute() override;
    bool moetStoppen() const override { return stopGevraagd() || (alleenControle && packNodig); }

private:
    // ---- clsThreadBestandherstel.cpp: the run, the pack rule and the join files

    bool isTeVeelAfval(std::uint32_t verwijderd, std::uint32_t totaal) const;
    bool moetPacken(const QString& weergavenaam, std::uint32_t verwijderd, std::uint32_t totaal);
    void herstelKoppelingen();
    template <class T> void herstelKoppelbestand(const QString& label, ClsBestandMetJoinrecords<T>& bestand);
    template <class T> bool isGeldigeKoppeling(const ClsBestandMetJoinrecords<T>& bestand, const T& koppeling);
    bool bestaatEigenaar(std::int32_t soort, std::uint32_t id);

    // ---- clsThreadBestandherstelData.cpp: the ten data files

    template <class T> struct ClsPackedFile;
    void herstelPersonen();
    void herstelGeboorte();
    void herstelOverlijden();
    void herstelRelaties();
    void herstelGroepen();
    void herstelCondities();
    void herstelFeiten();
    void herstelMateriaal();
    void herstelMatches();
    void herstelMatchValues();
    bool moetPacken(ClsDatabestand& bestand);
    template <class T>
    std::optional<ClsPackedFile<T>> packDataFile(ClsBestandMetDatarecords<T>& bestand, const QString& logregel);
    template <class T> bool vervang(ClsBestandMetDatarecords<T>& bestand, const ClsPackedFile<T>& gepakt);
    template <class T, class Ingang>
    void herstelMetIndex(const QString& label, const QString& logwoord, ClsBestandMetDatarecords<T>& bestand,
                         ClsBestandMetIndexrecords<Ingang>& index);
    template <class T, class Lijst, class Koppeling>
    void verwijderWezen(ClsBestandMetDatarecords<T>& bestand, std::uint32_t aantal, Lijst& lijst,
                        const ClsBestandMetJoinrecords<Koppeling>& koppelingen, std::int32_t soort);
    template <class T, class Lijst>
    void herstelMetLijst(const QString& logwoord, ClsBestandMetDatarecords<T>& bestand, Lijst& lijst);

    // ---- clsThreadBestandherstelTeksten.cpp: the 26 text lists

    void herstelTeksten();
    void herstelTekstbestand(ClsTekstlijst& lijst);
    std::set<std::uint32_t> leesGebruikteTekstIds(const ClsTekstlijst& lijst) const;
    void PackTxtFile(ClsTekstlijst& lijst, const QByteArray& bytes, const std::set<std::uint32_t>& ongebruikt);
    void meldCorrupt(const ClsTekstlijst& lijst) const;

    const std::uint32_t packFactor, packMinimum; // the settings belong to the main thread
    const bool diagnosemodus;
    // What the user adds while the check runs has no link for a moment, and is none of its business.
    const std::uint32_t aantalFeiten, aantalMateriaal;
};
