/*
 * Turns a packed date into the text of a GEDCOM value, in the order accuracy word, day, month,
 * year, BC. The standard form first passes an exactness test; the cleaned form drops weak parts
 * and then uses the program's own form.
 */
#include "gedcomDatumtekst.h"

namespace
{
constexpr int laatsteStandaardjaar = 16379;

bool isExactTeSchrijven(ClsDatum datum)
{
    // A question-mark month passes only together with a question-mark day, and a known day needs a
    // known month: 15-?-1900 is refused.
    const int maand = datum.maandveld();
    return maand != 0 && (maand != ClsDatum::maandVraagteken || datum.dagveld() == ClsDatum::dagVraagteken) &&
           (datum.maandOfNul() != 0 || datum.dagOfNul() == 0) && datum.jaarveld() <= laatsteStandaardjaar;
}
} // namespace

QStringView maandNaarGedcom(bool heeftDag, int maand)
{
    static constexpr QStringView maanden[] = {u"JAN", u"FEB", u"MAR", u"APR", u"MAY", u"JUN",
                                              u"JUL", u"AUG", u"SEP", u"OCT", u"NOV", u"DEC"};
    if (maand >= 1 && maand <= 12)
        return maanden[maand - 1];
    // EMPTY holds the month's place after a day; without a day nothing is needed there.
    if (maand == ClsDatum::maandOnbekend)
        return heeftDag ? u"EMPTY" : u"";
    return u"UNKNOWN";
}

bool datumNaarGedcom(ClsDatum datum, bool standaard, QString& uit)
{
    static constexpr QStringView nauwkeurigheden[] = {u"", u"BEF", u"ABT", u"AFT"};
    // Emptied before the test, so a refused date leaves no old text behind.
    uit.resize(0);
    if (standaard && !isExactTeSchrijven(datum))
        return false;
    const auto voegToe = [&uit](QStringView woord) {
        if (!woord.isEmpty())
            uit.append(woord).append(u' ');
    };
    voegToe(nauwkeurigheden[datum.nauwkeurigheid()]);
    if (datum.dagOfNul() != 0 || (!standaard && datum.dagveld() == 0))
        voegToe(QString::number(datum.dagveld()));
    if (!standaard || datum.maandOfNul() != 0)
        voegToe(maandNaarGedcom(datum.dagOfNul() != 0, datum.maandveld()));
    uit += QString::number(datum.jaarveld());
    if (datum.isVoorChristus())
        uit += u" BC";
    return true;
}

bool opgeschoondeDatumNaarGedcom(ClsDatum datum, QString& uit)
{
    // This refusal comes before uit is touched, so its old content stays.
    if (datum.jaarveld() == ClsDatum::jaarVraagteken || datum.jaarveld() == ClsDatum::jaarOnbekend)
        return false;
    if (datum.maandOfNul() == 0)
        datum.zetMaandveld(ClsDatum::maandOnbekend);
    // A day can't stand without its month: 15-?-1900 loses both.
    if (datum.maandOfNul() == 0 || datum.dagOfNul() == 0)
        datum.zetDagveld(ClsDatum::dagOnbekend);
    return datumNaarGedcom(datum, false, uit);
}
