#pragma once
#include <QString>
#include <cstdint>
#include <functional>

// Text files in whatever encoding their author's editor chose, read whole. These numbers name an encoding everywhere,
// also in settings.
enum eTekstcodering : std::int32_t {
    tcAscii = 0, // GEDCOM only
    tcAnsel = 1, // GEDCOM only
    tcAnsi = 2,
    tcUtf8MetMerk = 3, // begins with a byte-order mark
    tcUtf8 = 4,
    tcUtf16be = 5,
    tcUtf16le = 6,
    tcUtf32be = 7,
    tcUtf32le = 8
};

namespace NsBestand
{
// By the byte-order mark, or else by whether the whole file is UTF-8. Raises when anybody else has the file open.
eTekstcodering bepaalTekstcodering(const QString& pad);

// The text without its byte-order mark; marks further on become U+2060. A null text for a missing file, which leaves
// `codering` as it was, and for an empty one. Raises when the file is held, damaged or in UTF-32. `herstel` gets the
// bytes first: who knows the form of the file may be able to mend them.
QString LeesTekstBestandInBuffer(const QString& pad, eTekstcodering& codering,
                                 const std::function<void(QByteArray& bytes)>& herstel = {});

// Runs bytes through an automaton that accepts well-formed UTF-8 only. The state is 0 between characters, 1 after a
// fault, and something else within a character.
int controleerUtf8(int& toestand, const void* bytes, std::int64_t aantal);
} // namespace NsBestand
