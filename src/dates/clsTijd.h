#pragma once
#include <QString>
#include <cstdint>

class QTime;

// How much of a time a text shows. The parts are joined by ":", except in the last form, which is for file names.
enum eTijdformaat : int { tfUren = 0, tfMinuten = 1, tfSeconden = 2, tfHonderdsten = 3, tfMinutenAaneen = 4 };

// A time of day in one 32-bit word, as records store it: hundredths in bits 0-9, seconds 10-15, minutes 16-21, hours
// 22-26. The word 0 means no time; midnight is stored as 1.
class ClsTijd
{
public:
    ClsTijd() : woord(nu()) {} // now! No time is ClsTijd(0u)
    constexpr ClsTijd(std::uint32_t waarde) noexcept : woord(waarde) {}
    static std::uint32_t nu();
    static std::uint32_t vanKlok(const QTime& tijd);
    void zetNu() { woord = nu(); }

    constexpr std::uint32_t waarde() const { return woord; }
    constexpr bool isLeeg() const { return woord == 0; }
    constexpr int uur() const { return int(woord >> 22 & 0x1F); }
    constexpr int minuut() const { return int(woord >> 16 & 0x3F); }
    constexpr int seconde() const { return int(woord >> 10 & 0x3F); }
    constexpr int honderdsten() const { return int(woord & 0x3FF); }

    constexpr std::int16_t vergelijk(ClsTijd ander) const
    {
        // From high bits to low the word runs from hours to hundredths.
        constexpr std::uint32_t tijdbits = 0x7FFFFFF;
        const std::uint32_t a = woord & tijdbits, b = ander.woord & tijdbits;
        return std::int16_t((a > b) - (a < b));
    }
    friend constexpr bool operator==(ClsTijd a, ClsTijd b) { return a.woord == b.woord; }

    // The time from this moment until now, at most a day.
    ClsTijd verstreken() const;

    // In an eTijdformaat, with two digits for each part. Empty when there is no time.
    QString tijdNaarTekst(int formaat) const;

    // Reads "12:30", "12.30" or "12"; no time when the text is none.
    ClsTijd& tekstNaarTijd(const QString& text);

private:
    std::uint32_t woord;
};
static_assert(sizeof(ClsTijd) == 4);
