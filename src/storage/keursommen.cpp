/*
 * Computes the length and CRC-32 of record files and of the parts of a tree file, writes and reads
 * the list of these sums, and holds a tree file against the list inside it. keurStamboom walks
 * through the parts once, sums those that gekeurdDeel knows, and compares after the last part,
 * because the list stands behind the others. A stream that ends too early raises in the reading
 * helpers, and keurStamboom turns that into an empty result.
 */
#include "storage/keursommen.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "storage/clsDatabaseHeader.h"
#include "storage/nsInpakken.h"
#include <QtEndian>
#include <algorithm>
#include <zlib.h>

void Keursom::voegToe(const char* bytes, qint64 aantal)
{
    som = std::uint32_t(::crc32_z(som, reinterpret_cast<const Bytef*>(bytes), std::size_t(aantal)));
    grootte += std::uint32_t(aantal);
}

void Keursom::voegToe(const Keursom& vervolg)
{
    // Needs the length of the second piece but not its bytes. The order counts: vervolg is the
    // piece that stands behind this one.
    som = std::uint32_t(::crc32_combine(som, vervolg.som, z_off_t(vervolg.grootte)));
    grootte += vervolg.grootte;
}

namespace
{
// The next `aantal` bytes of the stream; raises when there are fewer.
Keursom leesKeursom(Stroom& bron, qint64 aantal)
{
    Keursom uit;
    // Holds at most 1 MiB at a time: 2.5 MiB goes in blocks of 1, 1 and 0.5 MiB. For 0 bytes
    // nothing is read, and length and sum stay 0.
    QByteArray blok(std::min<qint64>(aantal, 1 << 20), Qt::Uninitialized);
    for (qint64 n; aantal > 0; aantal -= n) {
        n = std::min<qint64>(aantal, blok.size());
        bron.leesPrecies(blok.data(), n);
        uit.voegToe(blok.constData(), n);
    }
    return uit;
}

std::uint32_t leesGetal(Stroom& bron)
{
    std::uint32_t getal = 0;
    bron.leesPrecies(&getal, sizeof getal);
    return qFromLittleEndian(getal);
}
} // namespace

Keursom Keursom::van(const QString& pad)
{
    Bestandsstroom bron(pad, Bestandsstroom::lezen);
    return leesKeursom(bron, bron.grootte());
}

std::optional<eKwistelbestand> NsBestand::gekeurdDeel(const QString& naam)
{
    return naam == QStringLiteral("file.ini") ? kbEigenschappen : soortVanOpgeslagenNaam(naam);
}

QByteArray NsBestand::alsBytes(const Keursommen& sommen)
{
    QByteArray uit;
    const auto voegToe = [&uit](std::uint32_t getal) {
        getal = qToLittleEndian(getal);
        uit.append(reinterpret_cast<const char*>(&getal), sizeof getal);
    };
    for (const auto& [soort, keursom] : sommen)
        for (const std::uint32_t getal : {std::uint32_t(soort), keursom.grootte, keursom.som})
            voegToe(getal);
    // Covers the lines before it, not itself. With 48 record files and the properties the list
    // takes 49 times 12 bytes and 4 more, 592 together.
    Keursom eigen;
    eigen.voegToe(uit.constData(), uit.size());
    voegToe(eigen.som);
    return uit;
}

Keursommen NsBestand::keursommenUit(const QByteArray& bytes)
{
    constexpr qsizetype woord = sizeof(std::uint32_t), regel = 3 * woord;
    const auto getal = [&](qsizetype plaats) { return qFromLittleEndian<std::uint32_t>(bytes.constData() + plaats); };
    // For 592 bytes einde is 588 and rest is 4, the list's own checksum. A rest other than 0 or 4
    // means that the list is damaged.
    const qsizetype einde = bytes.size() / regel * regel, rest = bytes.size() - einde;
    Keursom eigen;
    eigen.voegToe(bytes.constData(), einde);
    Keursommen uit;
    for (qsizetype i = 0; i < einde; i += regel)
        uit[eKwistelbestand(getal(i))] = {getal(i + woord), getal(i + 2 * woord)};
    // The first version that wrote them left out their own checksum, and the properties.
    const bool isHeel = rest == 0 || (rest == woord && getal(einde) == eigen.som);
    // Exact both ways: an unknown kind makes the count too high, and a missing kind fails the
    // second test.
    const bool isCompleet = uit.size() == bestandsoorten.size() + uit.contains(kbEigenschappen) &&
                            std::all_of(bestandsoorten.begin(), bestandsoorten.end(),
                                        [&](const Bestandsoort& soort) { return uit.contains(soort.soort); });
    return isHeel && isCompleet ? uit : Keursommen();
}

std::optional<NsBestand::Stamboomkeuring> NsBestand::keurStamboom(const QString& pad)
{
    try {
        Bestandsstroom bron(pad, Bestandsstroom::lezen);
        ClsDatabaseHeader record;
        bron.leesPrecies(&record, sizeof record);
        if (record.magic != ClsDatabaseHeader::magicHuidig)
            return {};
        Stamboomkeuring uit;
        uit.personen = record.persoonsaantal;
        Keursommen sommen;
        while (bron.positie() < bron.grootte()) {
            const std::uint32_t naamlengte = leesGetal(bron);
            // Tested before the name gets its memory, because a damaged length could ask for
            // gigabytes.
            if (naamlengte > langsteNaam)
                return {};
            QString naam(naamlengte, Qt::Uninitialized);
            bron.leesPrecies(naam.data(), naam.size() * 2);
            const std::uint32_t lengte = leesGetal(bron);
            const qint64 begin = bron.positie();
            // The content must fit in the file before lengte decides how much memory to take or
            // how far to skip.
            if (begin + lengte > bron.grootte())
                return {};
            if (naam == keursomnaam) {
                QByteArray bytes(lengte, Qt::Uninitialized);
                bron.leesPrecies(bytes.data(), bytes.size());
                sommen = keursommenUit(bytes);
            } else if (const auto soort = gekeurdDeel(naam)) {
                uit.delen[*soort] = {begin, leesKeursom(bron, lengte)};
            } else {
                bron.zoek(begin + lengte);
            }
        }
        const bool isHeel = std::all_of(sommen.begin(), sommen.end(), [&](const auto& verwacht) {
            return uit.delen[verwacht.first].keursom == verwacht.second;
        });
        // Counts the record files and the properties. A file cut off exactly between two parts
        // reads without an exception, and the count shows the loss.
        return isHeel && uit.delen.size() == bestandsoorten.size() + 1 ? std::optional(uit) : std::nullopt;
    } catch (const Exception&) {
        return {};
    }
}
