#pragma once
#include <QByteArray>
#include <QString>
#include <optional>

// The program's text is QString; texts in stored records and text lists are char16_t. Positions that come from stored
// data or from the older rules of the program count from 1.
using UnicodeString = QString;

namespace NsTekst
{
// Removes every character up to and including U+0020 at both ends and no other (a no-break space stays).
QString trim(QStringView text);

// Of ASCII only.
constexpr bool isCijfer(QChar teken)
{
    return teken >= u'0' && teken <= u'9';
}
constexpr bool isLetterOfCijfer(QChar teken)
{
    return isCijfer(teken) || (teken >= u'a' && teken <= u'z') || (teken >= u'A' && teken <= u'Z');
}

// Decimal with leading blanks and a sign, or hexadecimal after "$", "0x" or "0X".
std::optional<int> probeerGetal(QStringView text);
int strToInt(QStringView text); // raises EConvertError
int strToIntDef(QStringView text, int standaard);

// One character becomes one character, so that positions keep their meaning.
QString hoofdletters(QStringView text);
QString kleineLetters(QStringView text);
char16_t hoofdletter(char16_t teken);
char16_t kleineLetter(char16_t teken);

// Positions from 1; 0 when not found. Copying clips instead of failing.
int positie(QStringView deel, QStringView text);
QString kopieer(QStringView text, qsizetype positie, qsizetype aantal);

// Windows-1252, the code page of older files; the five undefined bytes are the control characters of the same number,
// characters that the page lacks become "?".
QString vanAnsi(QByteArrayView bytes);
QByteArray naarAnsi(QStringView text);
bool pastInAnsi(QStringView text);

// Strict: nothing for invalid or cut-off bytes.
std::optional<QString> vanUtf8(QByteArrayView bytes);

// A stored text that may lack its terminator: at most `maximum` characters are looked at.
QString vanTekens(const char16_t* tekens, qsizetype maximum);
} // namespace NsTekst
