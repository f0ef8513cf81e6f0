/*
 * Packs a clock time into one word, measures how long ago it was, and turns it into text and back.
 * The clock, the elapsed time and the reader build their words through pak, with the hours in the
 * highest bits. The reader clears the word first and fills it only when the whole text holds up.
 */
#include "dates/clsTijd.h"
#include "platform/buitenwereld.h"
#include "platform/nsTekst.h"
#include <QTime>
#include <QVarLengthArray>

namespace
{
// Nothing is masked, so a part beyond its range would spill into the next one. 12:30 gives 12 <<
// 22 | 30 << 16, which is 52297728.
std::uint32_t pak(int uur, int minuut, int seconde, int honderdsten)
{
    return std::uint32_t(uur) << 22 | std::uint32_t(minuut) << 16 | std::uint32_t(seconde) << 10 |
           std::uint32_t(honderdsten);
}

constexpr std::uint32_t middernacht = 1; // 0 means no time
} // namespace

std::uint32_t ClsTijd::vanKlok(const QTime& tijd)
{
    return pak(tijd.hour(), tijd.minute(), tijd.second(), tijd.msec() / 10);
}

std::uint32_t ClsTijd::nu()
{
    return vanKlok(buitenwereld().nu().time());
}

ClsTijd ClsTijd::verstreken() const
{
    const auto honderdstenVan = [](ClsTijd t) {
        return ((t.uur() * 60 + t.minuut()) * 60 + t.seconde()) * 100 + t.honderdsten();
    };
    constexpr int dag = 24 * 60 * 60 * 100;
    // The remainder of a negative number is negative, hence the second round: 23:00 to 01:00 gives
    // -7920000, which becomes 720000, or 2 hours.
    const int n = ((honderdstenVan(nu()) - honderdstenVan(*this)) % dag + dag) % dag;
    return pak(n / 360000, n / 6000 % 60, n / 100 % 60, n % 100);
}

QString ClsTijd::tijdNaarTekst(int formaat) const
{
    if (isLeeg() || formaat < tfUren || formaat > tfMinutenAaneen)
        return {};
    const int delen[] = {uur(), minuut(), seconde(), honderdsten()};
    const int aantal = formaat == tfMinutenAaneen ? 2 : formaat + 1;
    QString text;
    text.reserve(16);
    for (int i = 0; i < aantal; ++i) {
        if (i && formaat != tfMinutenAaneen)
            text += QLatin1Char(':');
        if (delen[i] < 10)
            text += QLatin1Char('0');
        text += QString::number(delen[i]);
    }
    return text;
}

ClsTijd& ClsTijd::tekstNaarTijd(const QString& text)
{
    woord = 0;
    const auto scheider = std::find_if_not(text.begin(), text.end(), NsTekst::isCijfer);
    const QList<QStringView> delen = QStringView(text).split(scheider == text.end() ? QChar(u':') : *scheider);
    if (text.isEmpty() || delen.size() > 4)
        return *this;

    int getallen[4] = {};
    bool ietsGegeven = false;
    for (qsizetype i = 0; i < delen.size(); ++i) {
        // An empty part counts as 0, so ":30" is half past midnight, but separators alone are no
        // time.
        if (delen[i].isEmpty())
            continue;
        ietsGegeven = true;
        const auto getal = NsTekst::probeerGetal(delen[i]);
        if (!getal || *getal < 0)
            return *this;
        getallen[i] = *getal;
    }
    if (!ietsGegeven)
        return *this;

    const auto [uur, minuut, seconde, honderdsten] = getallen;
    // Packing 0:00 would give the word for no time. 24:00 is midnight too, but 24:01 is refused.
    if ((uur == 0 || uur == 24) && !minuut && !seconde && !honderdsten)
        woord = middernacht;
    else if (uur <= 23 && minuut <= 59 && seconde <= 59 && honderdsten <= 99)
        woord = pak(uur, minuut, seconde, honderdsten);
    return *this;
}
