#include "clsBestandMetIndexrecords.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/logboek.h"
#include "services/nsKwistel.h"
#include "storage/boomstand.h"
#include <algorithm>
#include <cstring>

namespace
{
// The first reserved words of the head: the number of entries and the sum of all their words. Earlier versions wrote
// zeros there, and skip what they find.
enum Kopwoord { aantalIngangen, woordsom };

std::uint32_t telWoordenOp(const std::byte* bytes, std::size_t aantal)
{
    std::uint32_t som = 0, woord;
    for (std::size_t i = 0; i + sizeof woord <= aantal; i += sizeof woord) {
        std::memcpy(&woord, bytes + i, sizeof woord);
        som += woord;
    }
    return som;
}

std::uint32_t telOp(const Recordrij& records)
{
    std::uint32_t som = 0;
    records.voorElkDeel([&](const std::byte* bytes, std::size_t aantal) { som += telWoordenOp(bytes, aantal); });
    return som;
}
} // namespace

ClsIndexbestand::ClsIndexbestand(const QString& naam, eKwistelbestand soort, int toegangsmodus, int recordbytes,
                                 Vergelijking orde)
    : ClsBestandbasis(naam, soort, toegangsmodus), volgorde(std::move(orde)), records(recordbytes)
{
}

std::uint32_t ClsIndexbestand::aantal() const
{
    const clsLock vast(bestandsmutex);
    return records.aantal();
}

bool ClsIndexbestand::maakAan()
{
    return maakLeegBestand(QStringLiteral("objIndexFile::maakAan"));
}

std::uint32_t ClsIndexbestand::bestandsgrootte()
{
    const clsLock vast(bestandsmutex);
    // Whoever asks is about to copy the file; it must not lack what is still in memory only.
    if (achterstallig && magWijzigen() && !bewaarIndexbestand(true))
        throw Exception(metReden(QStringLiteral("Schrijven van record niet gelukt voor ") + weergavenaam, foutnummer));
    if (!Bestandssysteem::bestaat(bestandspad))
        return 0;
    try {
        return std::uint32_t(Bestandsstroom(bestandspad, Bestandsstroom::lezen).grootte());
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("objIndexFile::bestandsgrootte"), e);
        throw;
    }
}

void ClsIndexbestand::sluit()
{
    const clsLock vast(bestandsmutex);
    if (!bestandspad.isEmpty())
        zetAlleenLezen();
}

// The file isn't held open, but its head tells whose it is.
void ClsIndexbestand::zetTerug()
{
    const clsLock vast(bestandsmutex);
    ClsBestandHeader kop;
    const qint64 grootte = Bestandssysteem::grootte(bestandspad);
    if (grootte >= qint64(sizeof kop))
        Bestandsstroom(bestandspad, Bestandsstroom::lezen).leesPrecies(&kop, sizeof kop);
    const bool isEigen = kop.gereserveerd[aantalIngangen] == records.aantal() &&
                         kop.gereserveerd[woordsom] == telOp(records) && grootte >= 0;
    const bool isVanVroeger = grootte > 0 && kop.gereserveerd[aantalIngangen] == 0 &&
                              grootte == qint64(sizeof kop + records.aantal() * records.lengte);
    if (!isEigen && !isVanVroeger && !achterstallig)
        schrijfBestand();
}

void ClsIndexbestand::zetModus(int nieuweModus)
{
    const clsLock vast(bestandsmutex);
    modus = nieuweModus;
    if (modus == opSchijf && achterstallig)
        bewaarIndexbestand(true);
}

void ClsIndexbestand::initialiseer(const QString& pad)
{
    const clsLock vast(bestandsmutex);
    records.leeg();
    achterstallig = false;

    // Earlier versions moved the file aside while they wrote the new one. When that was cut short, this is all there
    // is.
    const QString oud = pad + QStringLiteral("old");
    if (Bestandssysteem::bestaat(oud)) {
        Bestandssysteem::zetAttributen(oud, Bestandssysteem::archief); // it may never have been saved
        if (Bestandssysteem::grootte(pad) >= qint64(sizeof(ClsBestandHeader)))
            Bestandssysteem::verwijder(oud);
        else if (!Bestandssysteem::vervangDoor(pad, oud)) // going on would save the tree without its links
            throw Exception(metReden(
                QStringLiteral("Bestand %1 niet geïnitialiseerd (old bestand niet hernoemd).").arg(weergavenaam)));
    }
    ClsBestandbasis::initialiseer(pad);
    maakAan();
    eisAanwezig();
    zetAlleenLezen();
    meldGeinitialiseerd();
}

bool ClsIndexbestand::leesIndexbestand()
{
    const clsLock vast(bestandsmutex);
    records.leeg();
    achterstallig = false;
    try {
        Bestandsstroom stroom(bestandspad, Bestandsstroom::lezen);
        if (stroom.grootte() == 0)
            return true; // never saved
        const qint64 inhoud = stroom.grootte() - qint64(sizeof(ClsBestandHeader));
        if (inhoud < 0)
            return false;
        ClsBestandHeader kop;
        if (stroom.lees(&kop, sizeof kop) != sizeof kop)
            throw Exception(QStringLiteral("Kan informatie van bestand ") + weergavenaam +
                            QStringLiteral(" niet lezen"));
        const auto n = std::uint32_t(std::size_t(inhoud) / records.lengte);
        std::uint32_t som = 0;
        records.vul(n, [&](std::byte* bytes, std::size_t aantal) {
            if (stroom.lees(bytes, qint64(aantal)) != qint64(aantal))
                throw Exception(QStringLiteral("Kan bestand  ") + weergavenaam + QStringLiteral(" niet lezen"));
            som += telWoordenOp(bytes, aantal);
        });
        const auto& woorden = kop.gereserveerd;
        const bool isGekeurd = woorden[aantalIngangen] != 0 || woorden[woordsom] != 0;
        return !isGekeurd || (woorden[aantalIngangen] == n && woorden[woordsom] == som);
    } catch (const std::bad_alloc&) {
        return false;
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("objIndexFile::leesIndexbestand"), e);
        throw;
    }
}

bool ClsIndexbestand::bewaarIndexbestand(bool gedwongen)
{
    const clsLock vast(bestandsmutex);
    if (!magWijzigen())
        return false;
    achterstallig = true;
    Boomstand::telWijziging(bestandsoort);
    if (!gedwongen && modus == inGeheugen)
        return true;
    if (!gedwongen && bundels > 0) {
        wachtOpBundel = true;
        return true;
    }
    wachtOpBundel = false;
    gewijzigd = true;
    try {
        schrijfBestand();
        achterstallig = false;
    } catch (const std::exception& e) {
        foutnummer = errno;
        Diagnose::uitzondering(QStringLiteral("objIndexFile::bewaarIndexbestand"), e);
        Logboek::schrijfLogregel(QStringLiteral("[FOUT] ") + QString::fromUtf8(e.what()));
    }
    if (uitgebreidLoggen)
        Logboek::schrijfLogregel(weergavenaam + QStringLiteral(": dirty true"));
    return !achterstallig;
}

bool ClsIndexbestand::isBewaard() const
{
    const clsLock vast(bestandsmutex);
    return modus == inGeheugen || !achterstallig;
}

void ClsIndexbestand::schrijfBestand()
{
    if (uitgebreidLoggen)
        Logboek::schrijfLogregel(weergavenaam + QStringLiteral(": write"));
    zetAlleenLezen(); // with the mark of changes, which the new file takes over
    Bestandssysteem::vervangBestand(bestandspad, [&](Bestandsstroom& stroom) {
        ClsBestandHeader kop;
        kop.gereserveerd[aantalIngangen] = records.aantal();
        kop.gereserveerd[woordsom] = telOp(records);
        if (stroom.schrijf(&kop, sizeof kop) != sizeof kop)
            throw Exception(
                metReden(QStringLiteral("Schrijven van recordinformatie niet gelukt voor ") + weergavenaam));
        records.voorElkDeel([&](const std::byte* bytes, std::size_t aantal) {
            if (stroom.schrijf(bytes, qint64(aantal)) != qint64(aantal))
                throw Exception(metReden(QStringLiteral("Schrijven van record niet gelukt voor ") + weergavenaam));
        });
    });
    zetAlleenLezen(); // when there was no file yet
}

ClsIndexbestand::Bundel::Bundel(ClsIndexbestand& index) : bestand(index), vast(index.bestandsmutex)
{
    ++bestand.bundels;
}

ClsIndexbestand::Bundel::~Bundel()
{
    if (--bestand.bundels == 0 && bestand.wachtOpBundel)
        bestand.bewaarIndexbestand(false);
}

ClsIndexbestand::Uitstel::Uitstel(ClsIndexbestand& index)
    : bestand(index), actief(magWijzigen() && index.modus == opSchijf)
{
    if (actief)
        bestand.zetModus(inGeheugen);
}

ClsIndexbestand::Uitstel::~Uitstel()
{
    if (actief)
        bestand.zetModus(opSchijf);
}

void* ClsIndexbestand::ingang(std::uint32_t positie) const
{
    const clsLock vast(bestandsmutex);
    if (positie >= records.aantal()) {
        const QString fout = QStringLiteral("Onjuiste indexpositie in []:") + weergavenaam;
        Diagnose::fout(fout);
        throw Exception(fout);
    }
    return records[positie];
}

std::uint32_t ClsIndexbestand::zoekPlaats(const void* sleutel, const Vergelijking& vergelijk) const
{
    const clsLock vast(bestandsmutex);
    return records.zoek([&](const void* record) { return vergelijk(sleutel, record) <= 0; });
}

std::int32_t ClsIndexbestand::zoekEerste(const void* sleutel, const Vergelijking& vergelijk) const
{
    const clsLock vast(bestandsmutex);
    const std::uint32_t plaats = zoekPlaats(sleutel, vergelijk);
    return plaats < records.aantal() && vergelijk(sleutel, records[plaats]) == 0 ? std::int32_t(plaats) : -1;
}

std::int32_t ClsIndexbestand::voegIn(const void* record, const Vergelijking& vergelijk)
{
    const clsLock vast(bestandsmutex);
    if (!magWijzigen())
        return -1;
    try {
        const std::uint32_t plaats = zoekPlaats(record, vergelijk);
        records.voegIn(plaats, record);
        bewaarIndexbestand(false);
        return std::int32_t(plaats);
    } catch (const std::exception& e) {
        Diagnose::uitzondering(QStringLiteral("objIndexFile::voegIndexRecordToe"), e);
        return -1;
    }
}

void ClsIndexbestand::zetOpPlaats(const void* record, std::uint32_t positie)
{
    const clsLock vast(bestandsmutex);
    if (!magWijzigen())
        return;
    if (positie >= records.aantal()) {
        const QString fout = QStringLiteral("Onjuiste indexpositie in voegIndexRecordToe: ") + weergavenaam;
        Diagnose::fout(fout);
        throw Exception(fout);
    }
    std::memcpy(records[positie], record, records.lengte);
}

bool ClsIndexbestand::verwijderRecordUitIndexbestand(std::int32_t positie, bool opslaan)
{
    return positie >= 0 && verwijderRecordUitIndexbestand(std::uint32_t(positie), std::uint32_t(positie) + 1, opslaan);
}

bool ClsIndexbestand::verwijderRecordUitIndexbestand(std::uint32_t eerste, std::uint32_t einde, bool opslaan)
{
    const clsLock vast(bestandsmutex);
    if (!magWijzigen() || eerste >= records.aantal() || einde > records.aantal() || einde < eerste)
        return false;
    records.verwijder(eerste, einde);
    if (opslaan)
        bewaarIndexbestand(false);
    return true;
}

bool ClsIndexbestand::verwijderAls(const std::function<bool(const void*)>& weg)
{
    const clsLock vast(bestandsmutex);
    if (!magWijzigen())
        return false;
    records.verwijderAls(weg);
    return bewaarIndexbestand(false);
}

bool ClsIndexbestand::zetAantal(std::uint32_t aantal)
{
    const clsLock vast(bestandsmutex);
    if (aantal == records.aantal())
        return true;
    if (aantal == 0 || !magWijzigen())
        return false;
    try {
        std::vector<std::byte> bytes = records.bytes();
        bytes.resize(aantal * records.lengte);
        records.zet(bytes.data(), aantal);
        return true;
    } catch (const std::bad_alloc&) {
        return false;
    }
}

bool ClsIndexbestand::voegVeelToe(const void* nieuwe, std::size_t aantal)
{
    const clsLock vast(bestandsmutex);
    if (!magWijzigen())
        return false;
    try {
        std::vector<std::byte> bytes = records.bytes();
        const auto* bron = static_cast<const std::byte*>(nieuwe);
        bytes.insert(bytes.end(), bron, bron + aantal * records.lengte);
        records.zet(bytes.data(), std::uint32_t(bytes.size() / records.lengte));
    } catch (const std::bad_alloc&) {
        return false;
    }
    sorteer(volgorde);
    return bewaarIndexbestand(false);
}

bool ClsIndexbestand::vervangDoor(const void* nieuwe, std::size_t aantal)
{
    const clsLock vast(bestandsmutex);
    if (!magWijzigen())
        return false;
    records.zet(static_cast<const std::byte*>(nieuwe), std::uint32_t(aantal));
    sorteer(volgorde);
    return bewaarIndexbestand(false);
}

void ClsIndexbestand::sorteer(const Vergelijking& vergelijk)
{
    const clsLock vast(bestandsmutex);
    const std::size_t lengte = records.lengte;
    std::vector<const std::byte*> rij;
    rij.reserve(records.aantal());
    records.voorElkDeel([&](const std::byte* deel, std::size_t bytes) {
        for (std::size_t i = 0; i < bytes; i += lengte)
            rij.push_back(deel + i);
    });

    // Most often a sorted row with new entries behind it: only those are sorted, and merged in.
    const auto eerder = [&](const void* a, const void* b) { return vergelijk(a, b) < 0; };
    const auto gesorteerd = std::is_sorted_until(rij.begin(), rij.end(), eerder);
    if (gesorteerd == rij.end())
        return;
    std::stable_sort(gesorteerd, rij.end(), eerder);
    std::inplace_merge(rij.begin(), gesorteerd, rij.end(), eerder);

    std::vector<std::byte> nieuw(rij.size() * lengte);
    for (std::size_t i = 0; i < rij.size(); ++i)
        std::memcpy(nieuw.data() + i * lengte, rij[i], lengte);
    records.zet(nieuw.data(), std::uint32_t(rij.size()));
}
