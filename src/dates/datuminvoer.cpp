#include "dates/datuminvoer.h"
#include "dates/nsDatum.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include <QRegularExpression>
#include <QVarLengthArray>

using namespace Qt::StringLiterals;

namespace
{
using Delen = QVarLengthArray<QStringView, 8>;

bool isEen(QStringView woord, std::initializer_list<QStringView> woorden)
{
    return std::any_of(woorden.begin(), woorden.end(),
                       [woord](QStringView ander) { return woord.compare(ander, Qt::CaseInsensitive) == 0; });
}

// The numbers, words and question marks of a text. In "17__" the rest of the year is not known, so that is no number.
Delen splits(QStringView text)
{
    Delen delen;
    for (qsizetype begin = 0, einde; begin < text.size(); begin = einde) {
        einde = begin + 1;
        if (text[begin].isLetter()) {
            while (einde < text.size() && text[einde].isLetter())
                ++einde;
        } else if (text[begin].isDigit()) {
            while (einde < text.size() && text[einde].isDigit())
                ++einde;
            qsizetype streep = einde;
            while (streep < text.size() && text[streep] == u'_')
                ++streep;
            if (streep == text.size() || !text[streep].isDigit())
                einde = streep;
        } else if (text[begin] != u'?') {
            continue;
        }
        delen.append(text.sliced(begin, einde - begin));
    }
    return delen;
}

bool isGetal(QStringView deel)
{
    return std::all_of(deel.begin(), deel.end(), NsTekst::isCijfer);
}

// Whether the field holds this number or question mark. There is no month or day 0: it isn't known.
bool isInVeld(QStringView deel, int veld, int vraagteken)
{
    if (deel == u"?" || (vraagteken != ClsDatum::jaarVraagteken && isGetal(deel) && deel.toInt() == 0))
        return veld == vraagteken;
    return isGetal(deel) && veld < vraagteken && deel.toInt() == veld;
}

// As the records of our archives and the programs of our neighbours write them. The reader only looks at the beginning
// of a word, so that it takes "jansdag" for January.
constexpr QStringView maandnamen[] = {u" januari januarij january januar janvier januarii januarius",
                                      u" februari februarij february februar fevrier februarii februarius",
                                      u" maart march mars marz martii martius marts marzo mrt",
                                      u" april aprilis",
                                      u" mei meij may",
                                      u" juni junij june junii junius junio",
                                      u" juli julij july julii julius julio",
                                      u" augustus august augusti augustii",
                                      u" september septembre septembris septiembre",
                                      u" oktober october octobre octobris octubre",
                                      u" november novembre novembris noviembre",
                                      u" december decembre decembris"};

// An abbreviation of one or two letters is a guess: "ju" may be June or July.
bool isInMaandveld(QStringView deel, ClsDatum datum)
{
    if (!deel.front().isLetter())
        return isInVeld(deel, datum.maandveld(), ClsDatum::maandVraagteken);
    constexpr int kortsteMaand = 3;
    const int maand = datum.maandOfNul();
    return maand && deel.size() >= kortsteMaand &&
           maandnamen[maand - 1].contains(QString(u' ' + deel.toString()), Qt::CaseInsensitive);
}

// "1711/12" is no December, but a year that began in March.
bool isDubbelJaar(const Delen& delen)
{
    return delen.size() == 2 && delen[0].size() > 2 && isGetal(delen[0]) && isGetal(delen[1]) &&
           *delen[0].end() == u'/';
}

// The reader knows these by their first letters.
bool isNauwkeurigheidswoord(QStringView woord, ClsDatum datum)
{
    return std::any_of(NsDatum::nauwkeurigheidswoorden.begin(), NsDatum::nauwkeurigheidswoorden.end(),
                       [woord](const auto& bekend) { return isEen(woord, {bekend.woord}); }) ||
           (datum.nauwkeurigheid() != dnExact && isEen(woord, {u"before", u"after", u"calculated", u"estimated"}));
}

// 15031900, but not 19000315: a row that can be read both ways says nothing.
Datumbegrip begripVanCijferrij(QStringView rij, ClsDatum datum)
{
    const int einde = rij.last(4).toInt();
    const int maand = einde / 100, dag = einde % 100;
    const bool isMaandEnDag = maand >= 1 && maand <= 12 && dag >= 1 && dag <= 31;
    return !isMaandEnDag && datum.dagOfNul() && datum.maandOfNul() ? Datumbegrip::alles : Datumbegrip::niets;
}

// "18.." and "186-" leave the end of the year open. In "-3-1900" the stroke stands for the day, not for "before
// Christ".
bool isHalfIngevuld(QStringView text, const Delen& delen)
{
    const bool isJaarOpen =
        (text.endsWith(u'.') || text.endsWith(u'-')) && isGetal(delen.last()) && delen.last().size() < 4;
    const bool isDagOpen =
        text.startsWith(u'-') && delen.size() == 2 && isGetal(delen.first()) && isGetal(delen.last());
    return isJaarOpen || isDagOpen || text.startsWith(u"--");
}
} // namespace

Datumbegrip datumbegrip(QStringView text, ClsDatum gelezen)
{
    Delen delen = splits(text);
    if (!delen.isEmpty() && isHalfIngevuld(text, delen))
        return Datumbegrip::niets;
    if (!delen.isEmpty() && isNauwkeurigheidswoord(delen.first(), gelezen))
        delen.remove(0);
    if (!delen.isEmpty() && gelezen.isVoorChristus() && isEen(delen.last(), {u"bc", u"bce", u"vc"}))
        delen.removeLast();
    if (std::all_of(delen.begin(), delen.end(), [](QStringView deel) { return deel == u"?"; }))
        return Datumbegrip::alles; // it says nothing
    if (delen.size() == 1 && delen[0].size() == 8 && isGetal(delen[0]))
        return begripVanCijferrij(delen[0], gelezen);
    if (delen.size() > 3 || (delen.size() == 1 && delen[0].size() > 4) || isDubbelJaar(delen))
        return Datumbegrip::niets;

    if (delen.size() > 1 && delen.first().size() > 2 && isGetal(delen.first())) // 1900-03-15
        std::reverse(delen.begin(), delen.end());
    const QStringView jaar = delen.last();
    if (!isInVeld(jaar, gelezen.jaarveld(), ClsDatum::jaarVraagteken))
        return Datumbegrip::niets;
    if (delen.size() == 1)
        return Datumbegrip::alles;

    const QStringView maand = delen[delen.size() - 2];
    const bool maandGoed = isInMaandveld(maand, gelezen);
    const bool dagGoed = delen.size() == 2 || isInVeld(delen.first(), gelezen.dagveld(), ClsDatum::dagVraagteken);
    // Who writes 12-5-65 seldom means the first century.
    const bool kortJaar = jaar.size() < 3 && jaar != u"?" && !gelezen.isVoorChristus();
    if (maandGoed && dagGoed && !kortJaar)
        return Datumbegrip::alles;
    const bool opZijnPlaats = delen.size() == 3 ? delen.first().size() <= 2 && isGetal(delen.first()) : maandGoed;
    const bool jaarZeker = kortJaar ? maand.front().isLetter() && maandGoed : !isEen(maand, {u"or", u"of"});
    return opZijnPlaats && jaarZeker ? Datumbegrip::deels : Datumbegrip::niets;
}

namespace
{
// "vóór" is "voor", "??" is "?", and capitals say nothing.
QString kaleTekst(const QString& text)
{
    QString kaal;
    for (const QChar teken : NsTekst::trim(text).normalized(QString::NormalizationForm_D))
        if (teken.category() != QChar::Mark_NonSpacing)
            kaal += teken;
    static const QRegularExpression vraagtekens(uR"((?<![\d?])\?+)"_s);
    kaal = NsTekst::kleineLetters(kaal).replace("b.c."_L1, "bc"_L1).replace(vraagtekens, u"?"_s);
    return kaal.startsWith("in "_L1) || kaal.startsWith("op "_L1) ? kaal.mid(3) : kaal;
}

// The reports write "op woensdag 18 december 1991" and "paaszondag 31 maart 1991", the fields "? 15-03-1900" for a
// doubtful date, and all of it may be translated.
ClsDatum leesEigenTekst(const QString& text)
{
    for (qsizetype i = text.indexOf(u' '); i >= 0; i = text.indexOf(u' ', i + 1)) {
        const QString rest = text.mid(i + 1);
        ClsDatum datum = ClsDatum(0u).tekstNaarDatum(rest, true);
        if (datum.isLeeg() || datumbegrip(rest, datum) != Datumbegrip::alles)
            continue;
        if (const ClsDatum twijfel(datum.waarde() | 1u << 28); twijfel.datumNaarTekst() == text)
            return twijfel;
        for (const int nauwkeurigheid : {dnExact, dnVoor, dnOmstreeks, dnNa}) {
            datum.zetNauwkeurigheid(nauwkeurigheid);
            for (const bool metWeekdag : {false, true})
                if (datum.datumNaarTekst(dtmWoorden, metWeekdag).compare(text, Qt::CaseInsensitive) == 0)
                    return datum;
        }
    }
    return ClsDatum(0u);
}
} // namespace

std::uint32_t probeerGetypteDatum(const QString& text)
{
    const QString kaal = kaleTekst(text);
    const ClsDatum datum = ClsDatum(0u).tekstNaarDatum(kaal, true);
    const bool isTeTonen = !datum.datumNaarTekst().isEmpty(); // "?-?-?" would vanish
    // "+/- 1900", "1900-", "1900 ±", and "? -500", which is the mark of a doubtful date before Christ.
    static const QRegularExpression meer(uR"(\+|-$|.[<>~±]|^\? -)"_s);
    const bool zegtMeer = kaal.contains(meer);
    if (isTeTonen && !zegtMeer && datumbegrip(kaal, datum) == Datumbegrip::alles)
        return datum.waarde();
    return leesEigenTekst(NsTekst::trim(text)).waarde();
}

QString geenDatum(const QString& text)
{
    return ClsVertaler::vertaal(u"'%1' is geen geldige datum"_s).arg(NsTekst::trim(text)) + u". "_s +
           ClsVertaler::vertaal(u"Typ bijvoorbeeld 12-5-1965, mei 1965 of voor 1965."_s);
}

std::uint32_t leesGetypteDatum(const QString& text)
{
    const std::uint32_t datum = probeerGetypteDatum(text);
    if (datum == 0 && !NsTekst::trim(text).isEmpty())
        throw EConvertError(geenDatum(text));
    return datum;
}
