/*
 * Compares, copies, searches and escapes texts, both as QString and as raw UTF-16 ending in a
 * null. The comparisons with flags come together in vergelijk, where a program-wide switch chooses
 * between ordering the UTF-16 text directly and going through ANSI. Raw texts that grow live in
 * NsGeheugen blocks, so their pointer may change with each addition. The escaping functions share
 * one lookup and differ in their table.
 */
#include "nsStringtool.h"
#include "nsGeheugen.h"
#include "nsKwistel.h"
#include "platform/nsTekst.h"
#include "platform/tekstvolgorde.h"
#include <algorithm>
#include <cstring>
#include <span>
#include <string>

namespace
{
// What becomes of a character; one that is not in the table stays itself.
struct Vervanging {
    char16_t teken;
    const char* door;
};
constexpr Vervanging htmlTekens[] = {{u'<', "&lt;"},        {u'>', "&gt;"},    {u'&', "&amp;"}, {u'"', "&quot;"},
                                     {u'\u00A9', "&copy;"}, {u'\n', "<br />"}, {u'\r', ""}};
// A line break becomes an escaped tag, so it travels through the XML as text. Because "\r"
// disappears, "\r\n" gives one break.
constexpr Vervanging xmlTekens[] = {{u'"', "&#34;"},          {u'&', "&#38;"},
                                    {u'<', "&#60;"},          {u'>', "&#62;"},
                                    {u'\u00A9', "&#169;"},    {u'\u00B1', "&#177;"},
                                    {u'\u20AC', "&#8364;"},   {u'\u2020', "&#8224;"},
                                    {u'\n', "&#60;br/&#62;"}, {u'\r', ""}};
// The report output escapes "&" itself.
constexpr Vervanging rapportTekens[] = {{u'\n', "<br />"},  {u'\r', ""},           {u'"', "&quot;"},
                                        {u'\'', "&rsquo;"}, {u'<', "&lt;"},        {u'>', "&gt;"},
                                        {u'~', "&#126;"},   {u'\u00A9', "&copy;"}, {u'\u00B1', "&plusmn;"}};

// The replacement goes straight to the output and isn't looked at again, so the "&" of an entity
// is not escaped a second time.
void voegToe(QString& uit, QChar teken, std::span<const Vervanging> tabel)
{
    const auto rij = std::find_if(tabel.begin(), tabel.end(), [&](const Vervanging& v) { return v.teken == teken; });
    if (rij == tabel.end())
        uit += teken;
    else
        uit += QLatin1String(rij->door);
}

QStringView bekijk(const char16_t* text)
{
    return text ? QStringView(text) : QStringView();
}
} // namespace

int NsStringtool::vergelijkTekst(const char16_t* a, const char16_t* b, unsigned vlaggen)
{
    // A null pointer comes before every text, the empty one included; two null pointers are equal.
    if (!a || !b)
        return a ? 1 : b ? -1 : 0;
    return vergelijk(QStringView(a), QStringView(b), vlaggen);
}

int NsStringtool::vergelijkW(const QString& a, const char16_t* b, unsigned vlaggen)
{
    return b ? vergelijk(a, QStringView(b), vlaggen) : 1;
}

int NsStringtool::vergelijk(QStringView a, QStringView b, unsigned vlaggen)
{
    if (gebruikCompareStringW)
        return Tekstvolgorde::vergelijk(a, b, vlaggen);
    // On this route only bit 1 of the flags counts, and a text ends at its first null character,
    // since it is passed on as a plain pointer.
    const QByteArray links = NsTekst::naarAnsi(a), rechts = NsTekst::naarAnsi(b);
    return vlaggen & 1 ? vergelijkAnsiI(links.constData(), rechts.constData())
                       : vergelijkAnsi(links.constData(), rechts.constData());
}

bool NsStringtool::gelijkW(const QString& a, const char16_t* b, unsigned vlaggen)
{
    return vergelijkW(a, b, vlaggen) == 0;
}

bool NsStringtool::gelijk(QStringView a, QStringView b, unsigned vlaggen)
{
    return vergelijk(a, b, vlaggen) == 0;
}

bool NsStringtool::gelijkBegin(QStringView a, QStringView b, int aantal, unsigned vlaggen)
{
    // A negative count becomes 0. A text shorter than the count takes part as a whole: with 5,
    // "Jan" is compared with "Janse" from "Jansen".
    const qsizetype n = std::max(aantal, 0);
    return gelijk(a.left(n), b.left(n), vlaggen);
}

int NsStringtool::vergelijkAnsi(const char* a, const char* b)
{
    return Tekstvolgorde::vergelijk(NsTekst::vanAnsi(a), NsTekst::vanAnsi(b), Tekstvolgorde::cijfersLos);
}

int NsStringtool::vergelijkAnsiI(const char* a, const char* b)
{
    return Tekstvolgorde::vergelijk(NsTekst::vanAnsi(a), NsTekst::vanAnsi(b),
                                    Tekstvolgorde::cijfersLos | Tekstvolgorde::negeerHoofdletters);
}

int NsStringtool::tekstlengte(const char16_t* text)
{
    // Counts UTF-16 units without the closing null; a null pointer has length 0.
    return int(bekijk(text).size());
}
int NsStringtool::tekstgrootte(const char16_t* text)
{
    return 2 * tekstlengte(text);
}

char16_t* NsStringtool::kopieerNieuw(const char16_t* text)
{
    // The copy is a block from NsGeheugen and must be released there. An empty text gets a block
    // too, for its closing null.
    return text ? voegSamen(nullptr, text) : nullptr;
}

// The first text must be null or the start of an NsGeheugen block, because growing reads the
// header in front of it. The caller goes on with the answer, as the old block may have been
// released. Without memory the first text comes back unchanged.
char16_t* NsStringtool::voegSamen(char16_t* eerste, const char16_t* tweede)
{
    if (!tweede)
        return eerste;
    const std::u16string erbij(tweede); // may lie in the block that moves
    const int begin = tekstlengte(eerste);
    // "Jan" and " II" need (3 + 3 + 1) * 2 = 14 bytes, the closing null included.
    if (NsGeheugen::WijzigGrootte(eerste, (begin + int(erbij.size()) + 1) * 2))
        std::memcpy(eerste + begin, erbij.c_str(), (erbij.size() + 1) * 2);
    return eerste;
}

char16_t* NsStringtool::kopieerTekst(char16_t* doel, const char16_t* bron, int aantal)
{
    if (!doel || !bron)
        return doel;
    // Without a positive count the whole text is copied with its null, and the target must have
    // room for that.
    if (aantal <= 0) {
        std::memmove(doel, bron, size_t(tekstlengte(bron) + 1) * 2);
        return doel;
    }
    const qsizetype n = std::find(bron, bron + aantal, u'\0') - bron; // the source may lack its end
    std::memmove(doel, bron, size_t(n) * 2);
    // Exactly the asked number of units is written: "Jan" with 5 gets two nulls, but with 2 it
    // becomes "Ja" without a closing null.
    std::fill(doel + n, doel + aantal, u'\0');
    return doel;
}

char16_t* NsStringtool::kopieerTekst(char16_t* doel, const QString& bron, int aantal)
{
    return kopieerTekst(doel, reinterpret_cast<const char16_t*>(bron.utf16()), aantal);
}

const char16_t* NsStringtool::zoekTekst(const char16_t* text, const char16_t* deel)
{
    if (!text || !deel)
        return nullptr;
    // The answer points into the caller's text and lives no longer than that. An empty part is
    // found at the start.
    const size_t plaats = std::u16string_view(text).find(deel);
    return plaats == std::u16string_view::npos ? nullptr : text + plaats;
}

QString NsStringtool::links(const QString& text, int aantal)
{
    // A count of 0 means the whole text here, not an empty one; the same holds for rechts.
    return aantal <= 0 ? text : text.left(aantal);
}
QString NsStringtool::rechts(const QString& text, int aantal)
{
    return aantal <= 0 ? text : text.right(aantal);
}

QString NsStringtool::vervangTekst(const QString& text, const QString& zoek, const QString& vervanging)
{
    if (zoek.isEmpty() || zoek == vervanging || !text.contains(zoek))
        return text;
    // Searching a longer replacement again might never end.
    if (zoek.size() == 1 || vervanging.size() > zoek.size() || vervanging.contains(zoek))
        return QString(text).replace(zoek, vervanging);

    // The result grows character by character; a replacement goes back in front of what is still to be read. So the
    // first occurrence is always replaced first, as if the search began again from the start each time.
    QString uit, terug; // `terug` is read from its end
    uit.reserve(text.size());
    // Replacing two spaces by one in "a", four spaces, "b" ends as "a b": each new space goes back
    // into `terug` and can form a pair with the next one.
    for (qsizetype i = 0; i < text.size() || !terug.isEmpty();) {
        if (terug.isEmpty()) {
            uit += text[i++];
        } else {
            uit += terug.back();
            terug.chop(1);
        }
        // An occurrence can only appear at the end of `uit`, since earlier ones were taken out at
        // once. Comparing the last character first avoids most full comparisons.
        if (uit.back() == zoek.back() && uit.endsWith(zoek)) {
            uit.chop(zoek.size());
            // Put in back to front, because `terug` is read from its end.
            for (qsizetype k = vervanging.size(); k > 0; --k)
                terug += vervanging[k - 1];
        }
    }
    return uit;
}

bool NsStringtool::alleenCijfers(QStringView text)
{
    // An empty text passes as well, so a caller that needs a number must test for that itself.
    return std::all_of(text.begin(), text.end(), NsTekst::isCijfer);
}

QString NsStringtool::leesbarePlaats(const QString& plaats)
{
    if (!plaats.contains(u','))
        return plaats;
    QStringList delen = plaats.split(u',');
    for (QString& deel : delen)
        deel = NsTekst::trim(deel);
    // Dropped after trimming, so that parts of only spaces go too: "Goes, ,Zeeland" becomes "Goes,
    // Zeeland".
    delen.removeAll(QString());
    return delen.join(QStringLiteral(", "));
}

QString NsStringtool::voegBackslashesToe(const QString& text)
{
    QString uit;
    for (const QChar c : text) {
        if (c == u'"' || c == u'\\')
            uit += u'\\';
        uit += c;
    }
    return uit;
}

QString NsStringtool::naarHtml(QStringView text, int spatiemodus)
{
    QString uit;
    uit.reserve(text.size());
    for (const QChar c : text) {
        // The mode touches spaces only; with any other value they stay. The rest is still escaped:
        // "Jan & Piet" with spatiePlus gives "Jan+&amp;+Piet".
        if (c == u' ' && spatiemodus >= spatieProcent20 && spatiemodus <= spatieStreepje)
            uit += QLatin1String(spatiemodus == spatieProcent20 ? "%20" : spatiemodus == spatiePlus ? "+" : "-");
        else
            voegToe(uit, c, htmlTekens);
    }
    return uit;
}

QString alleenLettersEnCijfers(QStringView text)
{
    QString uit;
    for (const QChar c : text)
        if (NsTekst::isLetterOfCijfer(c))
            uit += c;
    return uit;
}

QString vulLinksAan(int getal, QChar vulteken, int breedte)
{
    // 7 with "0" and width 3 gives "007"; a number that is already wider is not cut. A minus sign
    // ends up behind the filling: -5 gives "0-5".
    return QString::number(getal).rightJustified(breedte, vulteken);
}

QString kleurNaarHtml(std::int32_t kleur)
{
    // Red is in the lowest byte, so 0x112233 becomes "#332211"; bits above the lowest 24 are
    // ignored.
    return QString::asprintf("#%02X%02X%02X", kleur & 0xFF, kleur >> 8 & 0xFF, kleur >> 16 & 0xFF);
}

QString naarXmlEntiteiten(QStringView text)
{
    QString uit;
    uit.reserve(text.size());
    for (const QChar c : text)
        voegToe(uit, c, xmlTekens);
    return uit;
}

QString htmlEntiteit(char16_t teken)
{
    QString uit;
    // A character outside the table comes back as itself, and "\r" gives an empty text.
    voegToe(uit, teken, rapportTekens);
    return uit;
}
