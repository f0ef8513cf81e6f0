#pragma once
#include "storage/clsBestandbasis.h"
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <vector>

class Stroom;

// What reading a record gave. A disk that can't be read is no answer: it raises.
enum eLeesresultaat : int {
    lrVerwijderd = 0, // the record is filled all the same
    lrLevend = 1,
    lrAfwezig = 2 // the file has no such number
};

// A file of records of one length, found by their number from 0. It grows by appending; a deleted record keeps its
// place and number until the file is packed. This base does the work for every record type.
class ClsDatabestand : public ClsBestandbasis
{
public:
    ~ClsDatabestand() override;

    enum Toegang : std::uint16_t { lezen = 0, schrijven = 1 };
    void open(int toegang); // raises when it can't. The caller holds `bestandsmutex`.

    int recordlengte() const { return lengte; } // with the four bytes that tell whether a record is deleted
    // Deleted ones too; the number that the next new record gets. Raises when the file can't be read or has become
    // shorter: nobody may take it for empty then. 0 for whom the read-only switch keeps from changing it; who only
    // reads asks the second.
    std::uint32_t aantalRecords();
    std::uint32_t aantalLeesbaar();
    bool verwijderRecordUitDatabestand(std::uint32_t nummer, bool markeerGewijzigd);
    std::uint32_t leesAantalVerwijderd();
    void zetAantalVerwijderd(std::uint32_t aantal);
    bool controleerBestandsgrootte();
    // For packing: the file as it is now, and another in its place. When the second raises, nothing has changed.
    QByteArray inhoud();
    void vervangInhoud(const QByteArray& bytes);

    bool maakAan() override;
    std::uint32_t bestandsgrootte() override;
    void sluit() override;
    void bewaar() override;
    void zetTerug() override;
    void zetModus(int nieuweModus) override; // refused, with the image kept, while changes can't be saved
    void initialiseer(const QString& pad) override;

    std::recursive_mutex bestandsmutex;

protected:
    ClsDatabestand(const QString& naam, eKwistelbestand soort, int modus, int recordbytes);
    eLeesresultaat leesRecord(void* record, std::uint32_t nummer);
    bool schrijfRecord(const void* record, std::uint32_t nummer, bool markeerGewijzigd);
    bool voegRecordToe(const void* record, bool markeerGewijzigd);

private:
    void heropen();
    std::uint32_t aantalInStroom();
    bool nummerTeHoog(std::uint32_t nummer, const char16_t* waar);
    ClsBestandHeader leesKop();
    void schrijfKop(const ClsBestandHeader& kop);
    void schrijfPlaats(const void* record, std::uint32_t nummer, const QString& geenInformatie,
                       const QString& geenRecord);
    void wijzig(const char16_t* handeling, bool markeerGewijzigd, const std::function<void()>& schrijf);
    bool isGelezen(std::uint32_t nummer) const;
    const char* haalRecord(std::uint32_t nummer);
    void laatStroomLos();
    void kapAfNa(std::uint32_t aantal);
    bool bewaarBeeld();

    const int lengte;
    std::unique_ptr<Stroom> bestandsstroom; // null while the file is closed
    std::uint16_t stroomtoegang = lezen;    // of a file stream
    bool beeldGewijzigd = false;            // the image in memory holds what the disk has not
    // The disk refused a record, and then refused to take it away again. It doesn't count, and the next one comes in
    // its place.
    std::optional<std::uint32_t> geldig; // the number of records before it
    // The number of records that the file had. It only grows: one with fewer was cut off by somebody else.
    std::uint32_t gezien = 0;

    // What was read last, from record `gelezenVan` on. Reading record after record, as opening a tree does, fetches
    // many at once; every change empties it.
    std::vector<char> gelezen;
    std::uint32_t gelezenVan = 0, vorigNummer = 0;
};

template <class T> class ClsBestandMetDatarecords : public ClsDatabestand
{
    static_assert(std::is_trivially_copyable_v<T>, "records are stored as they lie in memory");

public:
    ClsBestandMetDatarecords(const QString& naam, eKwistelbestand soort, int modus)
        : ClsDatabestand(naam, soort, modus, sizeof(T))
    {
    }

    eLeesresultaat leesRecordUitDataBestand(T& record, std::uint32_t nummer)
    {
        const eLeesresultaat uitkomst = leesRecord(&record, nummer);
        if constexpr (requires { record.wisVerouderd(); })
            record.wisVerouderd();
        return uitkomst;
    }

    // False when refused (read-only switch, no such number). A failing disk raises.
    bool Write(const T& record, std::uint32_t nummer, bool markeerGewijzigd)
    {
        return schrijfRecord(&record, nummer, markeerGewijzigd);
    }
    bool voegNieuwRecordToeAanHetEindeVanHetDatabestand(const T& record, bool markeerGewijzigd)
    {
        return voegRecordToe(&record, markeerGewijzigd);
    }
};
