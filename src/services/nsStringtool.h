#pragma once
#include <QString>
#include <cstdint>

// Text tools for the whole program: the comparison behind every sorted list, parts and replacement, and the escapes for
// HTML and XML. Nothing here keeps a state.

namespace NsStringtool
{
// What callers pass to the comparisons: 0 exact, 1 ignore case, 0x21 ignore case and accents. The answers are -1, 0, 1.
// Digits compare as numbers, unless a test version plays an old system (gebruikCompareStringW).
constexpr unsigned exact = 0, zonderHoofdletters = 0x01, zonderAccenten = 0x21;

int vergelijkTekst(const char16_t* a, const char16_t* b, unsigned vlaggen); // null comes first
int vergelijkW(const QString& a, const char16_t* b, unsigned vlaggen);
int vergelijk(QStringView a, QStringView b, unsigned vlaggen);
bool gelijkW(const QString& a, const char16_t* b, unsigned vlaggen);
bool gelijk(QStringView a, QStringView b, unsigned vlaggen);
bool gelijkBegin(QStringView a, QStringView b, int aantal, unsigned vlaggen); // of the first characters
int vergelijkAnsi(const char* a, const char* b);                              // digits one by one
int vergelijkAnsiI(const char* a, const char* b);                             // without case

// Texts that end in a zero unit. The new ones lie in blocks of NsGeheugen and belong to the caller; in new code a
// QString or std::u16string does the same with less care.
int tekstlengte(const char16_t* text);
int tekstgrootte(const char16_t* text); // bytes
char16_t* kopieerNieuw(const char16_t* text);
char16_t* voegSamen(char16_t* eerste, const char16_t* tweede);                // extends the first, which may move
char16_t* kopieerTekst(char16_t* doel, const char16_t* bron, int aantal = 0); // 0: all, with its end
char16_t* kopieerTekst(char16_t* doel, const QString& bron, int aantal = 0);
const char16_t* zoekTekst(const char16_t* text, const char16_t* deel);

QString links(const QString& text, int aantal); // 0 or less: the whole text
QString rechts(const QString& text, int aantal);
// Replaces until the text holds no more of `zoek`: two blanks by one reduces every run of blanks. A replacement that is
// longer, or holds the searched text itself, is not searched again.
QString vervangTekst(const QString& text, const QString& zoek, const QString& vervanging);
bool alleenCijfers(QStringView text); // true when empty
// An imported place often reads "Frogmore,,,England". A reader has no use for the commas of empty parts, and a line can
// only end after a space.
QString leesbarePlaats(const QString& plaats);
QString voegBackslashesToe(const QString& text); // before double quotes and backslashes

enum Spatiemodus { spatieBlijft = 0, spatieProcent20 = 1, spatiePlus = 2, spatieStreepje = 3 };
QString naarHtml(QStringView text, int spatiemodus = spatieBlijft);
} // namespace NsStringtool

QString alleenLettersEnCijfers(QStringView text); // 0-9, a-z, A-Z
QString vulLinksAan(int getal, QChar vulteken, int breedte);
QString kleurNaarHtml(std::int32_t kleur); // a stored colour, red in the low byte, as "#RRGGBB"
QString naarXmlEntiteiten(QStringView text);
QString htmlEntiteit(char16_t teken); // "&" stays: the report output escapes it itself
