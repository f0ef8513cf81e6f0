#pragma once
#include "storage/bestandsoorten.h"
#include <QByteArray>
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

namespace NsBestand
{
// As they stand in a tree file, behind the record files: kind, length and checksum of each in 32 bits.
QByteArray alsBytes(const Keursommen& sommen);
Keursommen keursommenUit(const QByteArray& bytes);

// A tree file without unpacking it. Earlier versions wrote no checksums: of their files only the lengths are known.
struct Stamboomkeuring {
    std::map<eKwistelbestand, std::uint32_t> groottes, verwijderd; // as the head of a data file counts them
    Keursommen sommen;                                             // empty when there are none
    std::uint32_t personen = 0;
};
std::optional<Stamboomkeuring> keurStamboom(const QString& pad); // nothing when it is damaged in any way
} // namespace NsBestand
