#pragma once
#include <QString>

// ANSEL, the character set of older GEDCOM files: a diacritic stands before its letter.
namespace NsAnsel
{
// The text holds the file's bytes as Windows-1252 reads them. Every letter keeps its diacritic; one without a letter
// behind it is dropped.
void naarTekst(QString& text);
// The bytes of a text. A character that ANSEL lacks becomes "?".
QByteArray vanTekst(QStringView text);
} // namespace NsAnsel
