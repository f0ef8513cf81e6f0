#pragma once
#include "storage/bestandsoorten.h"
#include <QByteArray>
#include <QString>
#include <map>
#include <optional>

// What a tree file says of each record file in it. A file that lost its end, or that an older one took the place of,
// would otherwise pass for a smaller tree.
struct Keursom {
    std::uint32_t grootte = 0, som = 0; // in bytes; CRC-32

    void voegToe(const char* bytes, qint64 aantal);
    void voegToe(const Keursom& vervolg);   // the sum of both, one behind the other
    static Keursom van(const QString& pad); // raises when it can't be read
    bool operator==(const Keursom&) const = default;
};

using Keursommen = std::map<eKwistelbestand, Keursom>;
// The properties of the tree are no record file, but have a checksum among them.
inline constexpr eKwistelbestand kbEigenschappen{-1};

namespace NsBestand
{
// Which of these a part of a tree file is, by its stored name; nothing for others.
std::optional<eKwistelbestand> gekeurdDeel(const QString& opgeslagenNaam);

// As they stand in a tree file, behind the other parts: kind, length and checksum of each in 32 bits, and a checksum
// of all this. Reading gives nothing when they are damaged themselves.
QByteArray alsBytes(const Keursommen& sommen);
Keursommen keursommenUit(const QByteArray& bytes);

// A tree file without unpacking it.
struct Stamboomkeuring {
    struct Deel {
        qint64 plaats = 0; // where its content begins
        Keursom keursom;
    };
    std::map<eKwistelbestand, Deel> delen;
    std::uint32_t personen = 0;
};
std::optional<Stamboomkeuring> keurStamboom(const QString& pad); // nothing when it is damaged in any way
} // namespace NsBestand
