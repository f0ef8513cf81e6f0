/*
 * Converts values in two steps that meet in one table. zet swaps a special character for the
 * placeholder with the same number as the character's row, and alsUitvoer or alsTekst uses that
 * number to find the row again, for its output or its plain text. The number of a placeholder is
 * therefore all the state there is: nothing else records for which format a value was prepared.
 * maakVeilig uses rows without a format, which alsUitvoer settles later through a second call of
 * zet.
 */
#include "waardetekens.h"
#include "platform/nsTekst.h"
#include "services/nsStringtool.h"
#include <algorithm>
#include <vector>

using namespace Qt::StringLiterals;

namespace
{
constexpr QStringView beginOpmaak = u"<NT>", eindeOpmaak = u"</NT>";

// Unicode keeps these for the use of programs.
constexpr char16_t eersteTeken = 0xFDD0, laatsteTeken = 0xFDEF;
// Tied to the first two rows of tabel: the marks are the placeholders of those rows, so no row may
// come before them.
constexpr char16_t beginteken = eersteTeken, eindeteken = eersteTeken + 1;

// formaatVan never gives onbekend; that one marks the rows that maakVeilig uses.
enum Formaat { geen, html, xml, rtf, onbekend };

struct Vervanging {
    Formaat formaat;
    QString tekst, uitvoer;
};

// By stand-in.
const std::vector<Vervanging>& tabel()
{
    // The index of a row is its placeholder: with the two marks in front, & for HTML is row 2 and
    // gets U+FDD2. Both directions read this one list, so the order has to stay the same once a
    // placeholder has been given out.
    static const std::vector<Vervanging> rijen = [] {
        std::vector<Vervanging> uit = {{geen, beginOpmaak.toString(), {}}, {geen, eindeOpmaak.toString(), {}}};
        for (const QChar teken : u"&\n\"'<>~\u00A9\u00B1"_s)
            uit.push_back({html, teken, teken == u'&' ? u"&amp;"_s : htmlEntiteit(teken.unicode())});
        for (const QChar teken : u"&\n\"<>\u00A9\u00B1\u20AC\u2020"_s)
            uit.push_back({xml, teken, naarXmlEntiteiten(QStringView(&teken, 1))});
        for (const QChar teken : u"\\{}"_s)
            uit.push_back({rtf, teken, u'\\' + QString(teken)});
        uit.push_back({rtf, u"\n"_s, u"\\par\n"_s});
        for (const QChar teken : u"&<>\"'"_s)
            uit.push_back({onbekend, teken, teken});
        // The 2 marks, 9 rows for HTML, 9 for XML, 4 for RTF and 5 without a format take 29 of the
        // 32 places. A row beyond the last place would get a number that isPlaatshouder doesn't
        // know.
        Q_ASSERT(uit.size() <= laatsteTeken - eersteTeken + 1);
        return uit;
    }();
    return rijen;
}

bool isPlaatshouder(QChar teken)
{
    return teken.unicode() >= eersteTeken && teken.unicode() <= laatsteTeken;
}

const Vervanging& vervangingVan(QChar plaatshouder)
{
    static const Vervanging leeg{};
    // A character below the range wraps round to a huge index and gives the empty row, just like a
    // place behind the last row.
    const std::size_t index = plaatshouder.unicode() - eersteTeken;
    return index < tabel().size() ? tabel()[index] : leeg;
}

// Gives the character itself when the format has no row for it, so a caller need not ask first.
QChar plaatshouderVoor(QChar teken, Formaat formaat)
{
    const auto& rijen = tabel();
    const auto rij = std::find_if(rijen.begin(), rijen.end(), [&](const Vervanging& v) {
        return v.formaat == formaat && v.tekst.front() == teken;
    });
    return rij == rijen.end() ? teken : QChar(char16_t(eersteTeken + (rij - rijen.begin())));
}

Formaat formaatVan(QStringView naam)
{
    const auto is = [&](QStringView ander) { return naam.compare(ander, Qt::CaseInsensitive) == 0; };
    return is(u"HTML") || is(u"HTM") ? html : is(u"XML") ? xml : is(u"RTF") ? rtf : geen;
}

// RTF is written in plain ASCII, the template's own text too: any other letter is a number there, with what an old
// program shows instead.
QString inAscii(const QString& tekst)
{
    constexpr char16_t laatsteAscii = 0x7F;
    QString uit;
    uit.reserve(tekst.size());
    for (const QChar teken : tekst)
        if (teken.unicode() <= laatsteAscii)
            uit += teken;
        else
            uit += u"\\u%1?"_s.arg(std::int16_t(teken.unicode()));
    return uit;
}

bool begintMet(QStringView tekst, QStringView grens)
{
    return tekst.startsWith(grens, Qt::CaseInsensitive);
}

// What no format changes; most values hold nothing else.
bool isGewoon(QChar teken)
{
    return NsTekst::isLetterOfCijfer(teken) || teken == u' ';
}
} // namespace

void Waardetekens::zet(QString& waarde, QStringView formaatnaam)
{
    if (std::all_of(waarde.cbegin(), waarde.cend(), isGewoon))
        return;
    const Formaat formaat = formaatVan(formaatnaam);
    if (formaat == geen)
        return;
    QString uit;
    uit.reserve(waarde.size());
    bool inOpmaak = false;
    for (qsizetype i = 0; i < waarde.size(); ++i) {
        const QChar teken = waarde[i];
        if (isPlaatshouder(teken))
            continue; // no text has a use for it
        const QStringView rest = teken == u'<' ? QStringView(waarde).sliced(i) : QStringView();
        // XML never gets inOpmaak, so its end mark has to be recognised without it. In HTML and
        // RTF an end mark without a begin is ordinary text.
        if ((!inOpmaak && begintMet(rest, beginOpmaak)) ||
            ((inOpmaak || formaat == xml) && begintMet(rest, eindeOpmaak))) {
            const bool begint = rest[1] != u'/';
            uit += QChar(begint ? beginteken : eindeteken);
            // One less than the length of the mark, because the loop itself adds the last step.
            i += (begint ? beginOpmaak : eindeOpmaak).size() - 1;
            inOpmaak = begint && formaat != xml; // XML exempts nothing
        } else if (inOpmaak || isGewoon(teken)) {
            uit += teken;
        } else if (teken != u'\r') {
            uit += plaatshouderVoor(teken, formaat);
        }
    }
    if (inOpmaak)
        uit += QChar(eindeteken); // what follows is not the value's
    waarde = uit;
}

bool Waardetekens::isFormaat(QStringView naam)
{
    return formaatVan(naam) != geen;
}

void Waardetekens::maakVeilig(QString& tekst)
{
    // Covers only the five characters with an onbekend row; a line end or a backslash stays as it
    // is.
    for (QChar& teken : tekst)
        teken = plaatshouderVoor(teken, onbekend);
}

bool Waardetekens::heeft(QStringView tekst)
{
    return std::any_of(tekst.begin(), tekst.end(), isPlaatshouder);
}

QString Waardetekens::alsTekst(const QString& tekst)
{
    if (!heeft(tekst))
        return tekst;
    QString uit;
    bool inOpmaak = false;
    for (qsizetype i = 0; i < tekst.size(); ++i) {
        const QChar teken = tekst[i];
        if (isPlaatshouder(teken)) {
            const Vervanging& vervanging = vervangingVan(teken);
            // Here inOpmaak follows the marks written out in the template, not the placeholders.
            // Outside them U+FDD0 reads as the begin mark again; inside them it gives nothing,
            // because its output is empty.
            uit += inOpmaak ? vervanging.uitvoer : vervanging.tekst;
            continue;
        }
        if (teken == u'<' && begintMet(QStringView(tekst).sliced(i), inOpmaak ? eindeOpmaak : beginOpmaak))
            inOpmaak = !inOpmaak;
        uit += teken;
    }
    return uit;
}

QString Waardetekens::alsUitvoer(QStringView tekst, QStringView formaat)
{
    const auto uitvoerVan = [&](QChar plaatshouder) {
        const Vervanging& gevonden = vervangingVan(plaatshouder);
        if (gevonden.formaat != onbekend)
            return gevonden.uitvoer;
        QString teken = gevonden.tekst;
        // For HTML the one character becomes its HTML placeholder, and from there the output.
        // Without a row, as for the single quote in XML, it stays itself. None of the five can be
        // dropped by zet, so front has a character to give.
        zet(teken, formaat);
        return isPlaatshouder(teken.front()) ? vervangingVan(teken.front()).uitvoer : teken;
    };
    QString uit;
    uit.reserve(tekst.size() + tekst.size() / 8);
    for (qsizetype i = 0; i < tekst.size();) {
        const auto einde = std::find_if(tekst.begin() + i, tekst.end(), isPlaatshouder);
        uit += tekst.sliced(i, einde - tekst.begin() - i);
        if (einde != tekst.end())
            uit += uitvoerVan(*einde);
        // Goes past the placeholder. If none was found this is the size plus one, which ends the
        // loop.
        i = einde - tekst.begin() + 1;
    }
    // Comes last, so that the replacements and the text around them both end up in ASCII.
    return formaatVan(formaat) == rtf ? inAscii(uit) : uit;
}

void Waardetekens::wisOpmaakgrenzen(QString& tekst)
{
    // Takes away both marks, so that a cut can't leave one without the other. The other
    // placeholders stay and can still be converted.
    tekst.removeIf([](QChar teken) { return teken == beginteken || teken == eindeteken; });
}
