#include "storage/keursommen.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "storage/clsBestandbasis.h"
#include "storage/clsDatabaseHeader.h"
#include "storage/nsInpakken.h"
#include <QtEndian>
#include <cstring>
#include <zlib.h>

void Keursom::voegToe(const char* bytes, qint64 aantal)
{
    som = std::uint32_t(::crc32_z(som, reinterpret_cast<const Bytef*>(bytes), std::size_t(aantal)));
    grootte += std::uint32_t(aantal);
}

void Keursom::voegToe(const Keursom& vervolg)
{
    som = std::uint32_t(::crc32_combine(som, vervolg.som, z_off_t(vervolg.grootte)));
    grootte += vervolg.grootte;
}

namespace
{
// The next `aantal` bytes of the stream; raises when there are fewer.
Keursom leesKeursom(Stroom& bron, qint64 aantal)
{
    Keursom uit;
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

QByteArray NsBestand::alsBytes(const Keursommen& sommen)
{
    QByteArray uit;
    for (const auto& [soort, keursom] : sommen)
        for (std::uint32_t getal : {std::uint32_t(soort), keursom.grootte, keursom.som}) {
            getal = qToLittleEndian(getal);
            uit.append(reinterpret_cast<const char*>(&getal), sizeof getal);
        }
    return uit;
}

Keursommen NsBestand::keursommenUit(const QByteArray& bytes)
{
    constexpr qsizetype woord = sizeof(std::uint32_t);
    const auto getal = [&](qsizetype plaats) { return qFromLittleEndian<std::uint32_t>(bytes.constData() + plaats); };
    Keursommen uit;
    for (qsizetype i = 0; i + 3 * woord <= bytes.size(); i += 3 * woord)
        uit[eKwistelbestand(getal(i))] = {getal(i + woord), getal(i + 2 * woord)};
    return uit.size() == bestandsoorten.size() ? uit : Keursommen(); // damaged itself, it says nothing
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
        Keursommen gelezen;
        while (bron.positie() < bron.grootte()) {
            const std::uint32_t naamlengte = leesGetal(bron);
            if (naamlengte > langsteNaam)
                return {};
            QString naam(naamlengte, Qt::Uninitialized);
            bron.leesPrecies(naam.data(), naam.size() * 2);
            const std::uint32_t lengte = leesGetal(bron);
            const qint64 begin = bron.positie();
            if (begin + lengte > bron.grootte())
                return {};
            if (naam == keursomnaam) {
                QByteArray bytes(lengte, Qt::Uninitialized);
                bron.leesPrecies(bytes.data(), bytes.size());
                uit.sommen = keursommenUit(bytes);
            } else if (const auto soort = soortVanOpgeslagenNaam(naam)) {
                ClsBestandHeader kop;
                if (lengte >= sizeof kop)
                    bron.leesPrecies(&kop, sizeof kop);
                bron.zoek(begin);
                uit.groottes[*soort] = lengte;
                uit.verwijderd[*soort] = kop.aantalVerwijderd;
                gelezen[*soort] = leesKeursom(bron, lengte);
            } else {
                bron.zoek(begin + lengte);
            }
        }
        if (gelezen.size() != bestandsoorten.size() || (!uit.sommen.empty() && uit.sommen != gelezen))
            return {};
        return uit;
    } catch (const Exception&) {
        return {};
    }
}
