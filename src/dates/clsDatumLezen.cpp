// How a date is read from what people type.
#include "dates/clsDatum.h"
#include "dates/nsDatum.h"
#include "platform/nsTekst.h"
#include <QVarLengthArray>

namespace
{
using Woorden = QVarLengthArray<QStringView, 8>;

// Strips control characters as well as spaces. The answer is a view into the same text.
QStringView zonderRand(QStringView text)
{
    while (!text.isEmpty() && text.front().unicode() <= 0x20)
        text = text.sliced(1);
    while (!text.isEmpty() && text.back().unicode() <= 0x20)
        text.chop(1);
    return text;
}

bool isScheider(QChar teken)
{
    // With the hyphen here "15-03-1900" falls into three words. "?" is left out because it stands
    // for an unknown part.
    static constexpr QStringView scheiders = u" !#$%*+-./:;=@^_|~\\\u00A0";
    return scheiders.contains(teken);
}

// Whether the first n characters agree; `woord` may have capitals.
bool beginGelijk(QStringView woord, QStringView sleutel, qsizetype n)
{
    // The caller sees to it that n fits both. `sleutel` must be in small letters, for only `woord`
    // is converted.
    for (qsizetype i = 0; i < n; ++i)
        if (NsTekst::kleineLetter(woord[i].unicode()) != sleutel[i].unicode())
            return false;
    return true;
}

bool isGelijk(QStringView woord, QStringView sleutel)
{
    return woord.size() == sleutel.size() && beginGelijk(woord, sleutel, woord.size());
}

// -1 for what is no plain decimal number.
int getalVan(QStringView woord)
{
    // Nine digits fit an int, so the sum below can't overflow.
    if (woord.isEmpty() || woord.size() > 9)
        return -1;
    int getal = 0;
    for (const QChar teken : woord) {
        if (teken < u'0' || teken > u'9')
            return -1;
        getal = getal * 10 + (teken.unicode() - u'0');
    }
    return getal;
}

void splitsDatumtekst(QStringView text, Woorden& woorden)
{
    text = zonderRand(text);
    // Cut off by its own length, so that an accuracy word counts even without a separator behind
    // it. The first key that fits wins; capitals are left to `tekstNaarDatum`, which compares
    // again after the split.
    for (const auto& [sleutel, waarde] : NsDatum::nauwkeurigheidswoorden) {
        if (text.startsWith(sleutel)) {
            woorden.append(text.first(sleutel.size()));
            text = zonderRand(text.sliced(sleutel.size()));
            break;
        }
    }
    // Kept as a word of its own: it means before Christ, while the loop below would drop it as a
    // separator.
    if (text.startsWith(u'-')) {
        woorden.append(text.first(1));
        text = zonderRand(text.sliced(1));
    }
    qsizetype begin = 0;
    // Runs one past the last character to close the last word. Separators in a row give no empty
    // words.
    for (qsizetype i = 0; i <= text.size(); ++i) {
        if (i == text.size() || isScheider(text[i])) {
            if (i > begin)
                woorden.append(text.sliced(begin, i - begin));
            begin = i + 1;
        }
    }
}

int leesJaar(QStringView woord)
{
    if (woord == u"?")
        return ClsDatum::jaarVraagteken;
    const int getal = getalVan(woord);
    return getal >= 0 && getal <= ClsDatum::jaarVraagteken ? getal : ClsDatum::jaarOnbekend;
}

// A word may be shorter or longer than the month's own: "mrt", "ma", "septembre".
int maandUitWoord(QStringView woord)
{
    // With nothing to compare, the first month of the list would fit.
    if (woord.isEmpty())
        return -1;
    // Compared over the shorter length, so the order of the list decides between months that begin
    // alike.
    for (const auto& [sleutel, maand] : NsDatum::maandwoorden)
        if (beginGelijk(woord, sleutel, std::min(woord.size(), sleutel.size())))
            return maand;
    return -1;
}

int leesMaand(QStringView woord)
{
    if (woord == u"?")
        return ClsDatum::maandVraagteken;
    if (const int maand = maandUitWoord(woord); maand > 0)
        return maand;
    const int getal = getalVan(woord);
    if (getal == 0) // "00-00-1900"
        return ClsDatum::maandVraagteken;
    return getal > 0 && getal <= ClsDatum::maandVraagteken ? getal : ClsDatum::maandOnbekend;
}

int leesDag(QStringView woord)
{
    if (woord == u"?")
        return ClsDatum::dagVraagteken;
    const int getal = getalVan(woord);
    if (getal == 0)
        return ClsDatum::dagVraagteken;
    return getal > 0 && getal <= ClsDatum::dagVraagteken ? getal : ClsDatum::dagOnbekend;
}

// A year with the day or month beside it, as read in one of the two directions.
struct Lezing {
    // `deel` is the day or the month. A "?" counts as well read; only the "Onbekend" markers do
    // not.
    int deel, jaar;
    bool deelGoed, jaarGoed;
};

// Called when the usual direction failed in some part. "1900-03-15" reads as year 15 without a day
// one way and as 15 March 1900 the other; the second is complete and wins. If the reversed one is
// not complete, a year decides, and the usual direction goes first.
Lezing kies(const Lezing& gewoon, const Lezing& omgekeerd)
{
    if (omgekeerd.deelGoed && omgekeerd.jaarGoed)
        return omgekeerd;
    if (gewoon.jaarGoed)
        return gewoon;
    if (omgekeerd.jaarGoed || (!gewoon.deelGoed && omgekeerd.deelGoed))
        return omgekeerd;
    return gewoon;
}

void leesMaandJaar(ClsDatum& datum, const Woorden& woorden, bool omgekeerd)
{
    const auto lees = [](QStringView maandwoord, QStringView jaarwoord) {
        const int maand = leesMaand(maandwoord), jaar = leesJaar(jaarwoord);
        return Lezing{maand, jaar, maand != ClsDatum::maandOnbekend, jaar != ClsDatum::jaarOnbekend};
    };
    Lezing lezing = lees(woorden[0], woorden[1]);
    if (omgekeerd && !(lezing.deelGoed && lezing.jaarGoed))
        lezing = kies(lezing, lees(woorden[1], woorden[0]));
    datum.zetMaandveld(lezing.deel);
    datum.zetJaarveld(lezing.jaar);
}

void leesDagMaandJaar(ClsDatum& datum, const Woorden& woorden, bool omgekeerd)
{
    // The month is in the middle in both directions, so only the outer words change places.
    const int maand = leesMaand(woorden[1]);
    datum.zetMaandveld(maand);
    const auto lees = [maand](QStringView dagwoord, QStringView jaarwoord) {
        int dag = leesDag(dagwoord);
        const int jaar = leesJaar(jaarwoord);
        // A day that its month never had is dropped. A year that is not known may have been a leap year.
        const int toetsjaar = jaar < ClsDatum::jaarVraagteken ? jaar : 4;
        // 30 February 1900 keeps its month and year and loses the day.
        if (maand >= 1 && maand <= 12 && dag < 32 && dag > NsDatum::laatsteDag(maand, toetsjaar, false))
            dag = ClsDatum::dagOnbekend;
        return Lezing{dag, jaar, dag != ClsDatum::dagOnbekend, jaar != ClsDatum::jaarOnbekend};
    };
    Lezing lezing = lees(woorden[0], woorden[2]);
    if (omgekeerd && !(lezing.deelGoed && lezing.jaarGoed))
        lezing = kies(lezing, lees(woorden[2], woorden[0]));
    datum.zetDagveld(lezing.deel);
    datum.zetJaarveld(lezing.jaar);
}

void leesEnkelWoord(ClsDatum& datum, QStringView woord, bool omgekeerd)
{
    const int getal = getalVan(woord);
    // The year stays unknown, so `tekstNaarDatum` gives the empty date.
    if (getal < 0)
        return;
    // Five digits or more leave something for each of the three slices below.
    if (woord.size() <= 4)
        datum.zetJaarveld(getal);
    else // 15031900
        leesDagMaandJaar(datum, {woord.first(2), woord.sliced(2, 2), woord.sliced(4)}, omgekeerd);
}
} // namespace

ClsDatum& ClsDatum::tekstNaarDatum(const QString& invoer, bool omgekeerd)
{
    woord = 0;
    QString text = invoer;
    // The dots would split it into "B" and "C".
    if (text.contains(QLatin1String("B.C.")))
        text.replace(QLatin1String("B.C."), QLatin1String("BC"));
    // The words are views into `text`, which must not change from here on.
    Woorden woorden;
    splitsDatumtekst(text, woorden);

    ClsDatum datum(dagOnbekend, maandOnbekend, jaarOnbekend);
    // Accuracy, sign and the mark for before Christ are taken off first, so that the number of
    // words left tells the form of the date.
    if (!woorden.isEmpty()) {
        for (const auto& [sleutel, nauwkeurigheid] : NsDatum::nauwkeurigheidswoorden) {
            if (isGelijk(woorden.first(), sleutel)) {
                datum.zetNauwkeurigheid(nauwkeurigheid);
                woorden.remove(0);
                break;
            }
        }
    }
    if (!woorden.isEmpty() && woorden.first() == u"-") {
        datum.zetVoorChristus(true);
        woorden.remove(0);
    }
    if (!woorden.isEmpty()) {
        for (const QStringView merk : NsDatum::voorChristusWoorden) {
            if (isGelijk(woorden.last(), merk)) {
                datum.zetVoorChristus(true);
                woorden.removeLast();
                break;
            }
        }
    }

    // From the fourth word on nothing is read.
    if (woorden.size() == 1)
        leesEnkelWoord(datum, woorden.first(), omgekeerd);
    else if (woorden.size() == 2)
        leesMaandJaar(datum, woorden, omgekeerd);
    else if (woorden.size() >= 3)
        leesDagMaandJaar(datum, woorden, omgekeerd);
    // A "?" counts as a year that was found. Without a year the date stays at the 0 set above.
    if (datum.jaarveld() != jaarOnbekend)
        *this = datum;
    return *this;
}
