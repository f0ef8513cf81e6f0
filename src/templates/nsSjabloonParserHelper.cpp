/*
 * Shapes texts and numbers for templates: filters that rewrite a value in place, arithmetic on
 * ancestor numbers, dates by a picture, splitting, and the comparison of operands. Most functions
 * work on their arguments alone; the date text without a picture and the copying of files also
 * read the settings. Stored kinds become tokens or words through small tables, where a number
 * outside the table gives 0 or an empty text instead of an error. Copying files is the one task
 * here that reaches the disk, and it hands its errors back to the caller as a list.
 */
#include "templates/nsSjabloonParserHelper.h"
#include "database/nsEigenschappen.h"
#include "dates/nsDatum.h"
#include "platform/bestandssysteem.h"
#include "platform/nsTekst.h"
#include "platform/vreemdbestand.h"
#include "services/clsVertaler.h"
#include "services/nsBestand.h"
#include "services/nsStringtool.h"
#include "settings/nsInstellingen.h"
#include "templates/clsSjabloonBestand.h"
#include "templates/eSjabloon.h"
#include "templates/sets/clsSjabloonSet.h"
#include "templates/sjabloonmappen.h"

using namespace Qt::StringLiterals;

namespace NsSjabloonParserHelper
{
namespace
{
bool isWit(QChar teken)
{
    return ClsSjabloonBestand::isWitruimte(teken.unicode());
}

bool isLeesteken(QChar teken)
{
    return QStringView(u".,!?;:").contains(teken);
}

// Entry `nummer` of a table that begins at `eerste`; 0 or null outside it.
template <class T> T uitTabel(std::initializer_list<T> tabel, int nummer, int eerste = 0)
{
    return nummer >= eerste && nummer - eerste < int(tabel.size()) ? tabel.begin()[nummer - eerste] : T();
}

QString woord(std::initializer_list<const char16_t*> woorden, int nummer, int eerste = 0)
{
    // Outside the table uitTabel gives a null pointer, which QStringView takes as an empty text.
    return QStringView(uitTabel(woorden, nummer, eerste)).toString();
}

QString metNullen(int getal, qsizetype breedte)
{
    // Pads but doesn't cut: 5 in width 2 becomes "05", while 12 in width 1 stays "12".
    return QString::number(getal).rightJustified(breedte, u'0');
}
} // namespace

// ---- filters

void filterSpatie(QString& waarde)
{
    QString uit;
    uit.reserve(waarde.size());
    // White space yields a space only when a character follows that is neither white nor
    // punctuation. A run therefore shrinks to its last position, and space before a comma or at
    // the end disappears: "a  , b " becomes "a, b".
    for (qsizetype i = 0; i < waarde.size(); ++i) {
        if (!isWit(waarde.at(i)))
            uit += waarde.at(i);
        else if (i + 1 < waarde.size() && !isWit(waarde.at(i + 1)) && !isLeesteken(waarde.at(i + 1)))
            uit += u' ';
    }
    waarde = NsTekst::trim(uit);
}

void filterAfkorting(QString& waarde)
{
    // Punctuation anywhere but at the very end means that the text may be abbreviated already, so
    // "J.P." stays as it is while "Jan Piet" becomes "J.P.". The size is tested first, because
    // cend() - 1 needs at least one character.
    if (waarde.size() < 2 || std::any_of(waarde.cbegin(), waarde.cend() - 1, isLeesteken))
        return;
    const QString woorden = NsTekst::trim(waarde);
    waarde.clear();
    // A word starts at a character that is not white and has nothing or white space before it. A
    // character outside the basic plane takes two code units, which must stay together.
    for (qsizetype i = 0; i < woorden.size(); ++i)
        if (!isWit(woorden[i]) && (i == 0 || isWit(woorden[i - 1])))
            waarde += woorden.mid(i, woorden[i].isHighSurrogate() ? 2 : 1) + u'.';
}

void filterDeeltekst(int eerste, int laatste, QString& waarde)
{
    waarde = NsTekst::trim(waarde);
    // Both ends become positions from 1, and the last one is included. In "Janssen", 2 and -1 give
    // 2 and 6, which is "ansse"; 0 stands for the last character itself.
    const qsizetype van = eerste > 0 ? eerste : eerste + waarde.size();
    const qsizetype tot = laatste > 0 ? laatste : laatste + waarde.size();
    waarde = tot < van ? QString() : waarde.mid(std::max<qsizetype>(van, 1) - 1, tot - van + 1);
}

void filterVulLinks(QChar vulteken, int lengte, QString& waarde)
{
    // The last argument also cuts a text that is too long, and it keeps the beginning: "123"
    // filled with zeros gives "00123" for length 5 and "12" for length 2. A negative length counts
    // as 0 and empties the value.
    waarde = waarde.rightJustified(std::max(lengte, 0), vulteken, true);
}

void filterVulRechts(QChar vulteken, int lengte, QString& waarde)
{
    waarde = waarde.leftJustified(std::max(lengte, 0), vulteken, true);
}

void filterPad(QString& waarde)
{
    // Path separators become underscores as well, so the result is a single file name and can't
    // point into another folder.
    for (QChar& teken : waarde)
        teken =
            teken.isLetterOrNumber() || teken == u'.' || teken == u'-' ? NsTekst::kleineLetter(teken.unicode()) : u'_';
    if (waarde.startsWith(u'.')) // an unknown name is often written as "...", and the file would be a hidden one
        waarde[0] = u'_';
}

// ---- ancestor numbers

QString halveerGetaltekst(const QString& getal)
{
    QString cijfers = NsTekst::trim(getal);
    if (!NsStringtool::alleenCijfers(cijfers))
        return getal;
    // Long division from the left, in place. The remainder is at most 1, so a partial dividend is
    // at most 19 and its quotient fits in one digit. For "13" the steps are 1 (0, remainder 1) and
    // 13 (6, remainder 1), which gives "06".
    int rest = 0;
    for (QChar& cijfer : cijfers) {
        const int deeltal = rest * 10 + cijfer.digitValue();
        cijfer = QChar(u'0' + deeltal / 2);
        rest = deeltal % 2;
    }
    // Drops the zeros that the division leaves in front but keeps the last digit, so half of "1"
    // is "0".
    while (cijfers.size() > 1 && cijfers.startsWith(u'0'))
        cijfers.remove(0, 1);
    return cijfers;
}

QString verdubbelGetaltekst(const QString& getal, int erbij)
{
    QString cijfers = NsTekst::trim(getal);
    if (!NsStringtool::alleenCijfers(cijfers))
        return getal;
    // From the last digit to the first, with `erbij` as the carry; it starts as the unit to add.
    // "57" plus 1 gives 15, then 11, then a carry in front: "115".
    for (auto cijfer = cijfers.rbegin(); cijfer != cijfers.rend(); ++cijfer) {
        const int som = 2 * cijfer->digitValue() + erbij;
        *cijfer = QChar(u'0' + som % 10);
        erbij = som / 10;
    }
    return erbij ? u'1' + cijfers : cijfers;
}

int vergelijkGetalteksten(const QString& a, const QString& b)
{
    const QString links = NsTekst::trim(a), rechts = NsTekst::trim(b);
    // Without leading zeros a longer numeral is the larger number, and at equal length the order
    // of the texts is that of the numbers. So "9" comes before "10". Numerals with zeros in front
    // must not be compared this way.
    const qsizetype verschil = links.size() != rechts.size() ? links.size() - rechts.size() : links.compare(rechts);
    return int(verschil > 0) - int(verschil < 0);
}

QString filterKwartierKind(const QString& waarde)
{
    return halveerGetaltekst(waarde);
}

QString filterKwartierVader(const QString& waarde)
{
    return verdubbelGetaltekst(waarde, 0);
}

QString filterKwartierMoeder(const QString& waarde)
{
    // In this numbering the father of n is 2n and the mother 2n + 1, so halving either leads back
    // to the child: 12 and 13 both give 6.
    return verdubbelGetaltekst(waarde, 1);
}

// ---- dates

namespace
{
QString dagTekst(ClsDatum datum, qsizetype letters)
{
    if (datum.dagveld() > 31 || datum.maandveld() > 12)
        return {};
    if (letters < 3)
        return metNullen(datum.dagveld(), letters);
    // A date without a known weekday leaves the name out instead of showing a wrong one.
    return datum.weekdag() > 0 ? NsDatum::weekdagNaam(datum.weekdag()) : QString();
}

QString maandTekst(int maand, qsizetype letters)
{
    if (maand > 12)
        return {};
    if (letters < 3)
        return metNullen(maand, letters);
    // The lists of words start at month 0, so an unknown month shows as "?", whereas the numeric
    // forms above show it as 0 or 00.
    if (letters == 3)
        return ClsVertaler::vertaal(woord({u"?", u"jan.", u"febr.", u"maart", u"april", u"mei", u"juni", u"juli",
                                           u"aug.", u"sept.", u"okt.", u"nov.", u"dec."},
                                          maand));
    return woord({u"?", u"januari", u"februari", u"maart", u"april", u"mei", u"juni", u"juli", u"augustus",
                  u"september", u"oktober", u"november", u"december"},
                 maand);
}
} // namespace

QString datumTijdTekst(std::uint32_t waarde, const QString& patroon)
{
    const ClsDatum datum(waarde);
    if (patroon.isEmpty())
        return datum.datumNaarTekst(PreferencesReportText.NameOfMonth ? dtmWoorden : dtmCijfers,
                                    PreferencesReportText.NameOfDay);
    QString uit;
    // Each round takes one run of the same character. With a picture, a packed date of 0 gives an
    // empty text. 5 March 1901 by "DD-MM-YY" becomes "05-03-01". Every D and M is read as a field,
    // so a picture can't hold words with those capitals.
    for (qsizetype i = 0, lengte = 0; waarde && i < patroon.size(); i += lengte) {
        const QChar teken = patroon[i];
        const qsizetype langste = teken == u'D' ? 3 : 4;
        for (lengte = 1; lengte < langste && i + lengte < patroon.size() && patroon[i + lengte] == teken;)
            ++lengte;
        if (teken == u'D') {
            uit += dagTekst(datum, lengte);
        } else if (teken == u'M') {
            uit += maandTekst(datum.maandveld(), lengte);
        } else if (teken == u'Y' && lengte > 1) {
            // Three times Y counts as two; the third is taken up again in the next round.
            lengte = lengte == 4 ? 4 : 2;
            uit += metNullen(lengte == 4 ? datum.jaartal() : datum.jaartal() % 100, lengte);
        } else {
            while (teken == u'Y' && i + lengte < patroon.size() && patroon[i + lengte].isLetter())
                ++lengte; // a word such as "Year"
            uit += QStringView(patroon).mid(i, lengte);
        }
    }
    return uit;
}

// ---- files that a text names

namespace
{
void kopieerBestandenVan(const QString& macro, const QString& map, QString& tekst, const QString& doelmap,
                         const QStringList& eigenMappen, Exportbestanden& bestanden, QStringList& fouten)
{
    // Without a folder the macro would resolve to a bare path, so its names are left alone.
    if (map.isEmpty())
        return;
    for (qsizetype begin = tekst.indexOf(macro); begin >= 0; begin = tekst.indexOf(macro, begin)) {
        begin += macro.size();
        const qsizetype einde = tekst.indexOf(u'"', begin);
        // No quote after this macro means none after any later one either, so the search can stop.
        if (einde < 0)
            return;
        const QString genoemd = NsBestand::metScheider(map) + tekst.mid(begin, einde - begin),
                      bron = Bestandssysteem::zoekBestand(genoemd), naam = NsBestand::bestandsnaamUitPad(genoemd);
        // An existing file must be allowed by the tree's folders; a path that leads to nothing
        // must at least lie inside the macro's own folder. A name that fails is skipped and its
        // text stays unchanged.
        if (Bestandssysteem::bestaat(bron) ? !Vreemdbestand::magMee(bron, eigenMappen)
                                           : !Bestandssysteem::ligtIn(bron, Bestandssysteem::zoekBestand(map)))
            continue;
        // The copy is spelled as the text spells it, whatever the letter case of the source.
        QString fout;
        // Only the file name at the end of the path is replaced; the macro and any subfolder
        // remain. The next search starts behind this macro, so it isn't found again.
        tekst.replace(einde - naam.size(), naam.size(),
                      bestanden.legNeer(bron, NsBestand::metScheider(doelmap) + naam, fout));
        if (!fout.isEmpty())
            fouten << fout;
    }
}
} // namespace

QStringList kopieerPadMacroBestanden(QString& tekst, const QString& doelmap, const QStringList& eigenMappen,
                                     Exportbestanden& bestanden)
{
    if (!tekst.contains(u'$') || doelmap.isEmpty())
        return {};
    const NsEigenschappen::Waarden mappen = NsEigenschappen::mappen();
    QStringList fouten;
    kopieerBestandenVan(u"$MATERIAAL"_s, mappen.Files, tekst, doelmap, eigenMappen, bestanden, fouten);
    // The macros count from 1 and the array from 0.
    for (std::size_t i = 0; i < std::size(mappen.Kwistel); ++i)
        kopieerBestandenVan(u"$KWISTEL%1"_s.arg(i + 1), mappen.Kwistel[i], tekst, doelmap, eigenMappen, bestanden,
                            fouten);
    return fouten;
}

// ---- splitting

bool isScheidingsteken(QStringView tekst, const QString& scheidingstekens, qsizetype positie)
{
    // The position equals the length of a piece, so this asks whether a piece of that length ends
    // in a delimiter.
    return positie >= 1 && positie <= tekst.size() && scheidingstekens.contains(tekst[positie - 1]);
}

void splitsTekstInEvents(ClsSjabloonSetEvents& set, const QString& tekst, int kleinste, int grootste,
                         const QString& scheidingstekens, bool behoud)
{
    const qsizetype maximum = grootste == -1 ? tekst.size() : std::max(grootste, 1);
    // Without delimiters a positive minimum is the exact width: "abcdefg" by 3 gives "abc", "def"
    // and "g".
    const bool vasteBreedte = scheidingstekens.isEmpty() && kleinste > 0;
    for (QStringView rest = tekst; !rest.isEmpty();) {
        // The piece starts at its minimum and grows until it ends in a delimiter, reaches the
        // maximum or uses up the text. It has at least one character, so the loop always moves on.
        // "a,bc" with a comma and minimum 1 gives "a" and "bc", or "a," and "bc" when delimiters
        // are kept.
        qsizetype lengte = std::clamp<qsizetype>(kleinste, 1, rest.size());
        while (!vasteBreedte && lengte < std::min(rest.size(), maximum) &&
               !isScheidingsteken(rest, scheidingstekens, lengte))
            ++lengte;
        const bool zonderLaatste = !behoud && isScheidingsteken(rest, scheidingstekens, lengte);
        // Two delimiters in a row leave an empty piece, which adds no event.
        if (const QStringView stuk = rest.first(lengte - zonderLaatste); !stuk.isEmpty())
            set.voegToe({0, stuk.toString()});
        rest = rest.sliced(lengte);
    }
}

// ---- operands

int tekstNaarGetal(int& getal, const QString& tekst)
{
    // The largest int marks a failed conversion, so that value itself is treated as text too.
    constexpr int geenGetal = std::numeric_limits<int>::max();
    const int waarde = NsTekst::strToIntDef(tekst, geenGetal);
    getal = waarde == geenGetal ? 0 : waarde;
    return waarde == geenGetal ? osTekst : osGetal;
}

void maakOperandenGelijk(int& getal1, const QString& tekst1, int& soort1, int& getal2, const QString& tekst2,
                         int& soort2)
{
    if (soort1 == soort2)
        return;
    // An empty operand takes the kind of the other, so an unset variable can be compared with a
    // number. A number against a filled text makes both of them text, and their numbers are
    // cleared.
    if (tekst1.isEmpty())
        soort1 = soort2;
    else if (tekst2.isEmpty())
        soort2 = soort1;
    if (soort1 == osTekst || soort2 == osTekst) {
        soort1 = soort2 = osTekst;
        getal1 = getal2 = 0;
    }
}

// ---- tokens and words

int relatievormToken(int vorm)
{
    return uitTabel<int>({tkMARR, tkREGI, tkTOGE, tkOTHE, tkNORE, tkUNRE}, vorm);
}

int kindsoortToken(int soort)
{
    return uitTabel<int>({tkBIOL, tkADOP, tkFOST, tkSTEP, tkLEGA}, soort);
}

int feitsoortToken(int soort)
{
    return uitTabel<int>({tkCIVI, tkRELI, tkMARL}, soort);
}

int getuigeToken(int koppelingtype, int soort)
{
    constexpr int oudeDoopGetuigd = 17, oudeBegrafenisGetuigd = 18; // older files have these types as well
    // For a marriage 0 is civil, 1 is church and the rest banns; a birth or death needs only 0 or
    // not 0. A partnership ignores the kind.
    switch (koppelingtype) {
    case ktHuwelijkGetuigd:
        return soort == 0 ? tkWITNCIVI : soort == 1 ? tkWITNRELI : tkWITNMARL;
    case ktPartnerschapGetuigd:
        return tkWITNREGI;
    case ktGeboorteGetuigd:
    case oudeDoopGetuigd:
        return soort == 0 ? tkWITNBIRT : tkWITNBAPT;
    case ktOverlijdenGetuigd:
    case oudeBegrafenisGetuigd:
        return soort == 0 ? tkWITNDEAT : tkWITNBURI;
    default:
        return 0;
    }
}

QString hoofdtelwoord(int getal)
{
    // The parameter check words its limits with this list, so a rule that allows more than eight
    // parameters needs a longer one.
    return woord({u"één", u"twee", u"drie", u"vier", u"vijf", u"zes", u"zeven", u"acht"}, getal, 1);
}

QString rangtelwoord(int getal)
{
    return woord({u"eerste", u"tweede", u"derde", u"vierde", u"vijfde", u"zesde"}, getal, 1);
}

QString parametertypeTekst(int parametertype)
{
    const QString tekst = woord(
        {u"token", u"string", u"nummer", u"string of nummer", u"string of token", u"nummer of token"}, parametertype);
    return tekst.isEmpty() ? u"onbekend"_s : tekst;
}

QString tokentypeTekst(int tokentype)
{
    // Too far from the other types for a place in the table, so it is handled apart.
    constexpr int zonderWerking = 99;
    if (tokentype == zonderWerking)
        return u"onbekend 99"_s;
    return woord({u"ongedefinieerd", u"string", u"nummer", u"datum", u"tijd", u"parameter", u"filter",
                  u"start blok zonder selectie", u"start blok met selectie", u"einde blok", u"geen returnwaarde",
                  u"onbekend 11", u"onbekend 12"},
                 tokentype);
}
} // namespace NsSjabloonParserHelper
