#include "gedcomDatum.h"
#include "dates/clsDatum.h"
#include "platform/nsTekst.h"

namespace
{
bool isCijfer(QChar c)
{
    return c >= u'0' && c <= u'9';
}

// The place of a word that stands by itself: "TO" is not in "OCTOBER". -1 when there is none.
qsizetype zoekWoord(QStringView text, QStringView woord, qsizetype vanaf = 0)
{
    const auto isLetter = [text](qsizetype i) { return i >= 0 && i < text.size() && text[i].isLetter(); };
    for (qsizetype i = text.indexOf(woord, vanaf); i >= 0; i = text.indexOf(woord, i + 1))
        if (!isLetter(i - 1) && !isLetter(i + woord.size()))
            return i;
    return -1;
}

// "@#DJULIAN@ 5 MAR 1600" names its calendar. Dates of the French and Hebrew calendars are not converted, and their
// numbers would make a wrong date.
bool haalKalenderWeg(QString& text)
{
    for (qsizetype begin = text.indexOf(QLatin1String("@#")); begin >= 0; begin = text.indexOf(QLatin1String("@#"))) {
        const qsizetype einde = text.indexOf(QLatin1Char('@'), begin + 2);
        const QString kalender = text.mid(begin + 2, einde - begin - 2);
        if (einde < 0 || (kalender != QLatin1String("DGREGORIAN") && kalender != QLatin1String("DJULIAN")))
            return false;
        text.remove(begin, einde + 1 - begin);
    }
    return true;
}

// Where the new year once began in March, 11 February 1731/32 is written with both years; the first one counts.
void haalTweedeJaarWeg(QString& text)
{
    for (qsizetype i = text.indexOf(QLatin1Char('/')); i >= 0; i = text.indexOf(QLatin1Char('/'), i + 1)) {
        const auto cijferOp = [&](qsizetype plaats) {
            return plaats >= 0 && plaats < text.size() && isCijfer(text[plaats]);
        };
        const bool tweeCijfers = cijferOp(i + 1) && cijferOp(i + 2) && (i + 3 == text.size() || text[i + 3] == u' ');
        if (tweeCijfers && cijferOp(i - 1) && cijferOp(i - 2) && cijferOp(i - 3))
            text.remove(i, 3);
    }
}

// How many words and numbers a date text has, without those that only hold a period together.
int telWoorden(QStringView text)
{
    int aantal = 0;
    for (qsizetype begin = 0; begin < text.size();) {
        qsizetype einde = begin;
        while (einde < text.size() && text[einde].isLetterOrNumber())
            ++einde;
        const QStringView woord = text.sliced(begin, einde - begin);
        aantal += !woord.isEmpty() && woord != u"FROM" && woord != u"TO" && woord != u"BETWEEN" && woord != u"BET" &&
                  woord != u"AND";
        begin = einde + 1;
    }
    return aantal;
}

int telDelen(ClsDatum datum)
{
    return (datum.jaartal() != 0) + (datum.maandOfNul() != 0) + (datum.dagOfNul() != 0) +
           (datum.nauwkeurigheid() != dnExact) + datum.isVoorChristus();
}

std::uint32_t leesDeel(QStringView text)
{
    // Only a date that is written as 1900-03-15 begins with its year.
    const QStringView deel = text.trimmed();
    const bool jaarVoorop = deel.size() >= 7 && std::all_of(deel.begin(), deel.begin() + 4, isCijfer) &&
                            (deel[4] == u'-' || deel[4] == u'/');
    return ClsDatum(0u).tekstNaarDatum(deel.toString(), jaarVoorop).waarde();
}

GedcomDatum leesDatums(const QString& text)
{
    const QStringView t = text;
    const auto periode = [t](qsizetype begin, qsizetype scheiding, qsizetype lengteScheiding) {
        return GedcomDatum{leesDeel(t.sliced(begin, scheiding - begin)),
                           leesDeel(t.sliced(scheiding + lengteScheiding))};
    };
    const qsizetype van = zoekWoord(t, u"FROM");
    const qsizetype tot = zoekWoord(t, u"TO", van + 1);
    if (van >= 0 && tot >= 0)
        return periode(van + 4, tot, 2);
    for (const QStringView tussen : {QStringView(u"BETWEEN"), QStringView(u"BET")}) {
        const qsizetype begin = zoekWoord(t, tussen);
        const qsizetype en = begin < 0 ? -1 : zoekWoord(t, u"AND", begin);
        if (en >= 0)
            return periode(begin + tussen.size(), en, 3);
    }
    const std::uint32_t datum = leesDeel(t);
    return {tot >= 0 ? 0 : datum, van >= 0 ? 0 : datum};
}
} // namespace

GedcomDatum leesGedcomDatum(QStringView waarde)
{
    // What stands between brackets explains the date.
    const qsizetype haakje = waarde.indexOf(u'(');
    QString text = NsTekst::hoofdletters(haakje < 0 ? waarde : waarde.first(haakje));
    const bool isJuliaans = text.contains(QLatin1String("@#DJULIAN@"));
    if (text.contains(QLatin1Char('@')) && !haalKalenderWeg(text))
        return {};
    const qsizetype lengte = text.size();
    haalTweedeJaarWeg(text);
    const bool uitleg = haakje >= 0 || isJuliaans || text.size() != lengte;
    if (text.startsWith(QLatin1String("INT "))) // interpreted from the words between the brackets
        text.remove(0, 4);
    text.replace(QLatin1String("B.C."), QLatin1String("BC"));
    GedcomDatum datum = leesDatums(text);
    // "12 mai 1900" gives 12-?-1900, "1900 or 1901" one of the two
    const int delen = telDelen(datum.begin) + (datum.einde == datum.begin ? 0 : telDelen(datum.einde));
    datum.zegtMeer = uitleg || telWoorden(text) > delen;
    return datum;
}
