#include "gedcomDatum.h"
#include "dates/datuminvoer.h"
#include "platform/nsTekst.h"
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace
{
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

// Where the new year once began in March, 11 February 1731/32 is written with both years. By our calendar it was 1732.
void kiesJaarVanTwee(QString& text)
{
    static const QRegularExpression dubbelJaar(uR"((\d{3,4})/(\d{1,4})(?= |$))"_s);
    for (qsizetype vanaf = 0; text.indexOf(u'/', vanaf) >= 0;) {
        const QRegularExpressionMatch treffer = dubbelJaar.match(text, vanaf);
        if (!treffer.hasMatch())
            return;
        const QString tweede = treffer.captured(2), volgendJaar = QString::number(treffer.captured(1).toInt() + 1);
        vanaf = treffer.capturedEnd(1);
        if (volgendJaar.endsWith(tweede))
            text.replace(treffer.capturedStart(), treffer.capturedLength(), volgendJaar);
        else if (tweede.size() == 2)
            text.remove(vanaf, 1 + tweede.size());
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

constexpr int eersteEeuw = 100;

std::uint32_t leesDeel(QStringView text, bool eigenVorm, bool& nietBegrepen)
{
    // Only a date that is written as 1900-03-15 begins with its year.
    const QStringView deel = text.trimmed();
    const bool jaarVoorop = deel.size() >= 7 && std::all_of(deel.begin(), deel.begin() + 4, NsTekst::isCijfer) &&
                            (deel[4] == u'-' || deel[4] == u'/');
    const ClsDatum datum = ClsDatum(0u).tekstNaarDatum(deel.toString(), jaarVoorop);
    const Datumbegrip begrip = eigenVorm ? Datumbegrip::alles : datumbegrip(deel, datum);
    // "5 VEND 0010" counts the years of the French Republic.
    const bool isAndereKalender = datum.dagOfNul() && !datum.maandOfNul() && datum.jaartal() < eersteEeuw;
    if (begrip == Datumbegrip::alles || (begrip == Datumbegrip::deels && !isAndereKalender))
        return datum.waarde();
    nietBegrepen = true;
    return 0;
}

// In "BET 5 AND 10 MAY 1900" the first number is a day and no year.
bool isDagVanEinde(ClsDatum begin, ClsDatum einde)
{
    constexpr int laatsteDag = 31;
    return begin.jaartal() > 0 && begin.jaartal() <= laatsteDag && !begin.isVoorChristus() && einde.dagOfNul() != 0 &&
           einde.jaartal() > eersteEeuw;
}

GedcomDatum leesDatums(QStringView text, bool eigenVorm)
{
    GedcomDatum uit;
    const auto periode = [&](qsizetype begin, qsizetype scheiding, qsizetype lengteScheiding) {
        uit.begin = leesDeel(text.sliced(begin, scheiding - begin), eigenVorm, uit.nietBegrepen);
        uit.einde = leesDeel(text.sliced(scheiding + lengteScheiding), eigenVorm, uit.nietBegrepen);
        if (!eigenVorm && isDagVanEinde(uit.begin, uit.einde)) {
            uit.begin = 0;
            uit.nietBegrepen = true;
        }
        if (ClsDatum begin = uit.begin; !eigenVorm && begin.jaartal() && ClsDatum(uit.einde).isVoorChristus()) {
            begin.zetVoorChristus(true); // "18 TO 26 BC"
            uit.begin = begin.waarde();
        }
        return uit;
    };
    const qsizetype van = zoekWoord(text, u"FROM");
    const qsizetype tot = zoekWoord(text, u"TO", van + 1);
    if (van >= 0 && tot >= 0)
        return periode(van + 4, tot, 2);
    for (const QStringView tussen : {QStringView(u"BETWEEN"), QStringView(u"BET")}) {
        const qsizetype begin = zoekWoord(text, tussen);
        const qsizetype en = begin < 0 ? -1 : zoekWoord(text, u"AND", begin);
        if (en >= 0)
            return periode(begin + tussen.size(), en, 3);
    }
    if (van >= 0)
        return periode(van + 4, text.size(), 0);
    if (tot >= 0)
        return periode(0, tot, 2);
    uit.begin = uit.einde = leesDeel(text, eigenVorm, uit.nietBegrepen);
    return uit;
}
} // namespace

GedcomDatum leesGedcomDatum(QStringView waarde, bool eigenVorm)
{
    // What stands between brackets explains the date.
    const qsizetype haakje = waarde.indexOf(u'(');
    QString text = NsTekst::hoofdletters(haakje < 0 ? waarde : waarde.first(haakje));
    const bool isJuliaans = text.contains(QLatin1String("@#DJULIAN@"));
    if (text.contains(QLatin1Char('@')) && !haalKalenderWeg(text))
        return {};
    const qsizetype lengte = text.size();
    kiesJaarVanTwee(text);
    const bool uitleg = haakje >= 0 || isJuliaans || text.size() != lengte;
    if (text.startsWith(QLatin1String("INT "))) // interpreted from the words between the brackets
        text.remove(0, 4);
    text.replace(QLatin1String("B.C."), QLatin1String("BC"));
    if (eigenVorm)
        text.replace(u"UNKNOWN"_s, u"?"_s).replace(QString::number(ClsDatum::jaarVraagteken), u"?"_s);
    GedcomDatum datum = leesDatums(text, eigenVorm);
    // "12 mai 1900" gives 12-?-1900
    const int delen = telDelen(datum.begin) + (datum.einde == datum.begin ? 0 : telDelen(datum.einde));
    datum.zegtMeer = uitleg || telWoorden(text) > delen;
    return datum;
}
