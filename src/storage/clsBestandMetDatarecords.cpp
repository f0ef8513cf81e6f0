#include "clsBestandMetDatarecords.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/logboek.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "storage/boomstand.h"
#include <QVarLengthArray>
#include <cstring>

namespace
{
constexpr qint64 kopbytes = sizeof(ClsBestandHeader);
constexpr std::size_t informatiebytes = sizeof(std::uint32_t); // before each record: 0 live, anything else deleted

template <class F> void noteer(F regel)
{
    if (uitgebreidLoggen)
        Logboek::schrijfLogregel(regel());
}
} // namespace

ClsDatabestand::ClsDatabestand(const QString& naam, eKwistelbestand soort, int toegangsmodus, int recordbytes)
    : ClsBestandbasis(naam, soort, toegangsmodus), lengte(recordbytes + int(informatiebytes))
{
}

ClsDatabestand::~ClsDatabestand()
{
    ClsDatabestand::sluit();
}

void ClsDatabestand::laatStroomLos()
{
    bestandsstroom.reset();
    gelezen.clear();
}

void ClsDatabestand::open(int toegang)
{
    if (toegang == schrijven)
        gelezen.clear();
    if (modus == inGeheugen) {
        if (!bestandsstroom) {
            auto beeld = std::make_unique<Geheugenstroom>();
            beeld->laadUitBestand(bestandspad); // kept only when complete: `bewaar` would write half a file back
            bestandsstroom = std::move(beeld);
            beeldGewijzigd = false;
        }
        return;
    }
    if (bestandsstroom && stroomtoegang == toegang)
        return;
    try {
        if (bestandsstroom && !Bestandssysteem::bestaat(bestandspad)) { // deleted: this is all that is left of it
            if (toegang == lezen)
                return;
            eisAanwezig();
        }
        if (bestandsstroom) // another file that took its place isn't ours to go on in
            zetTerugUit(bestandsstroom.get());
        laatStroomLos();
        toegang == schrijven ? zetSchrijfbaar() : zetAlleenLezen();
        bestandsstroom = std::make_unique<Bestandsstroom>(bestandspad, toegang == schrijven ? Bestandsstroom::schrijven
                                                                                            : Bestandsstroom::lezen);
        stroomtoegang = std::uint16_t(toegang);
    } catch (const Exception& e) {
        meldNietGeopend(QStringLiteral("objDataFile::open"), e);
    }
}

// After a change, whatever became of it. When this fails, the next one who reads tries again, and hears why not.
void ClsDatabestand::heropen()
{
    try {
        open(lezen);
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("objDataFile::open"), e);
    }
}

std::uint32_t ClsDatabestand::aantalInStroom()
{
    const auto aantal = std::uint32_t(std::max<qint64>(bestandsstroom->grootte() - kopbytes, 0) / lengte);
    if (aantal < gezien)
        throw EBestandsfout(QStringLiteral("Het einde ontbreekt van bestand ") + weergavenaam);
    gezien = aantal;
    return std::min(aantal, geldig.value_or(aantal));
}

std::uint32_t ClsDatabestand::aantalRecords()
{
    return magWijzigen() ? aantalLeesbaar() : 0;
}

std::uint32_t ClsDatabestand::aantalLeesbaar()
{
    const clsLock vast(bestandsmutex);
    open(lezen);
    return aantalInStroom();
}

std::uint32_t ClsDatabestand::bestandsgrootte()
{
    const clsLock vast(bestandsmutex);
    if (!magWijzigen())
        return 0;
    open(lezen);
    aantalInStroom(); // a file that was cut off may not be saved
    return std::uint32_t(bestandsstroom->grootte());
}

bool ClsDatabestand::nummerTeHoog(std::uint32_t nummer, const char16_t* waar)
{
    const std::uint32_t aantal = aantalInStroom();
    if (nummer < aantal)
        return false;
    noteer([&] {
        return QStringLiteral("Recordnummer te hoog bij %1 %2 (schrijf record %3, aantal %4)")
            .arg(QString::fromUtf16(waar), weergavenaam, QString::number(nummer), QString::number(aantal));
    });
    return true;
}

bool ClsDatabestand::isGelezen(std::uint32_t nummer) const
{
    return nummer >= gelezenVan && nummer - gelezenVan < gelezen.size() / std::size_t(lengte);
}

// The stored bytes of an existing record.
const char* ClsDatabestand::haalRecord(std::uint32_t nummer)
{
    constexpr std::uint32_t veel = 64 * 1024;
    if (!isGelezen(nummer)) {
        const bool opRij = nummer == vorigNummer + 1;
        const std::uint32_t aantal = opRij ? std::min(aantalInStroom() - nummer, veel / std::uint32_t(lengte)) : 1;
        gelezen.resize(std::size_t(aantal) * std::size_t(lengte));
        gelezenVan = nummer;
        try {
            bestandsstroom->zoek(kopbytes + qint64(nummer) * lengte);
            bestandsstroom->leesPrecies(gelezen.data(), qint64(gelezen.size()));
        } catch (const Exception& e) {
            gelezen.clear();
            Diagnose::uitzondering(QStringLiteral("objDataFile::leesRecordUitDataBestand"), e);
            throw EBestandsfout(QStringLiteral("Kan record niet lezen uit ") + weergavenaam + QStringLiteral(": ") +
                                e.Message);
        }
    }
    vorigNummer = nummer;
    return gelezen.data() + std::size_t(nummer - gelezenVan) * std::size_t(lengte);
}

eLeesresultaat ClsDatabestand::leesRecord(void* record, std::uint32_t nummer)
{
    const clsLock vast(bestandsmutex);
    open(lezen);
    if (!isGelezen(nummer) && nummerTeHoog(nummer, u"lezen uit"))
        return lrAfwezig;
    const char* const bytes = haalRecord(nummer);
    std::uint32_t informatie;
    std::memcpy(&informatie, bytes, informatiebytes);
    std::memcpy(record, bytes + informatiebytes, std::size_t(lengte) - informatiebytes);
    return informatie == 0 ? lrLevend : lrVerwijderd;
}

// The frame of every change, with the file open for writing: write, mark, and leave it open for reading whatever
// happened.
void ClsDatabestand::wijzig(const char16_t* handeling, bool markeerGewijzigd, const std::function<void()>& schrijf)
{
    const auto rondAf = [&] {
        Boomstand::telWijziging(bestandsoort);
        if (markeerGewijzigd)
            gewijzigd = true;
        noteer([&] {
            return weergavenaam + (gewijzigd ? QStringLiteral(": dirty true") : QStringLiteral(": dirty false"));
        });
        heropen();
    };
    beeldGewijzigd = true;
    try {
        schrijf();
    } catch (const std::exception& e) {
        Diagnose::uitzondering(QStringLiteral("objDataFile::") + QString::fromUtf16(handeling), e);
        Logboek::schrijfLogregel(QString::fromUtf8(e.what()));
        rondAf();
        throw;
    }
    rondAf();
}

void ClsDatabestand::schrijfPlaats(const void* record, std::uint32_t nummer, const QString& geenInformatie,
                                   const QString& geenRecord)
{
    QVarLengthArray<char, 256> bytes(lengte);
    std::memset(bytes.data(), 0, informatiebytes);
    std::memcpy(bytes.data() + informatiebytes, record, std::size_t(lengte - informatiebytes));
    bestandsstroom->zoek(kopbytes + qint64(nummer) * lengte);
    const qint64 geschreven = bestandsstroom->schrijf(bytes.constData(), lengte);
    if (geschreven != lengte)
        throw Exception(metReden((geschreven < qint64(informatiebytes) ? geenInformatie : geenRecord) + weergavenaam));
    bestandsstroom->rondAf();
}

bool ClsDatabestand::schrijfRecord(const void* record, std::uint32_t nummer, bool markeerGewijzigd)
{
    const clsLock vast(bestandsmutex);
    if (!magWijzigen())
        return false;
    open(lezen);
    if (nummerTeHoog(nummer, u"schrijven naar"))
        return false;
    open(schrijven);
    wijzig(u"Write", markeerGewijzigd, [&] {
        noteer([&] { return weergavenaam + QStringLiteral(": write #%1").arg(nummer); });
        schrijfPlaats(record, nummer, QStringLiteral("Kan recordinformatie niet schrijven naar "),
                      QStringLiteral("Kan record niet schrijven naar  "));
    });
    return true;
}

bool ClsDatabestand::voegRecordToe(const void* record, bool markeerGewijzigd)
{
    const clsLock vast(bestandsmutex);
    if (!magWijzigen())
        return false;
    open(schrijven);
    wijzig(u"voegNieuwRecordToeAanHetEindeVanHetDatabestand", markeerGewijzigd, [&] {
        noteer([&] { return weergavenaam + QStringLiteral(": voegNieuwRecordToeAanHetEindeVanHetDatabestand"); });
        // Behind the last whole record: half of one, left by a full disk, would shift all that follow.
        const std::uint32_t nummer = aantalInStroom();
        if (bestandsstroom->grootte() < kopbytes)
            schrijfKop({});
        try {
            schrijfPlaats(record, nummer, QStringLiteral("Kan recordinformatie niet toevoegen aan "),
                          QStringLiteral("Kan record niet toevoegen aan "));
            if (auto* bestand = dynamic_cast<Bestandsstroom*>(bestandsstroom.get()))
                bestand->naarSchijf(); // an index entry with its number follows
            geldig.reset();
        } catch (const std::exception&) {
            kapAfNa(nummer); // the caller takes it for not stored
            throw;
        }
    });
    return true;
}

void ClsDatabestand::kapAfNa(std::uint32_t aantal)
{
    gezien = std::min(gezien, aantal);
    try {
        bestandsstroom->zetGrootte(kopbytes + qint64(aantal) * lengte);
        geldig.reset();
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("objDataFile::kapAfNa"), e);
        geldig = aantal;
        const std::uint32_t verwijderd = 1; // for who reads the file before the next record comes
        bestandsstroom->zoek(kopbytes + qint64(aantal) * lengte);
        bestandsstroom->schrijf(&verwijderd, informatiebytes);
    }
}

bool ClsDatabestand::verwijderRecordUitDatabestand(std::uint32_t nummer, bool markeerGewijzigd)
{
    const clsLock vast(bestandsmutex);
    const auto merk = [&](std::uint32_t informatie) {
        bestandsstroom->zoek(kopbytes + qint64(nummer) * lengte);
        if (bestandsstroom->schrijf(&informatie, informatiebytes) != informatiebytes)
            throw Exception(metReden(QStringLiteral("Kan record niet verwijderen in ") + weergavenaam));
        bestandsstroom->rondAf();
    };
    const auto verwijder = [&] {
        open(lezen);
        if (nummerTeHoog(nummer, u"verwijderen uit"))
            return false;
        open(schrijven);
        wijzig(u"verwijderRecordUitDatabestand", markeerGewijzigd, [&] {
            noteer([&] { return weergavenaam + QStringLiteral(": delete #%1").arg(nummer); });
            ClsBestandHeader kop = leesKop();
            ++kop.aantalVerwijderd;
            schrijfKop(kop);
            try {
                merk(1);
            } catch (const Exception&) { // the caller takes it for still there
                merk(0);
                throw;
            }
        });
        noteer([&] { return weergavenaam + QStringLiteral(": realdirty true"); });
        return true;
    };
    if (!magWijzigen())
        return false;
    try {
        return verwijder();
    } catch (const Exception&) { // most often one of many that go together: half of them would be worse
        return verwijder();
    }
}

ClsBestandHeader ClsDatabestand::leesKop()
{
    ClsBestandHeader kop;
    bestandsstroom->zoek(0);
    if (bestandsstroom->lees(&kop, kopbytes) != kopbytes)
        throw Exception(QStringLiteral("Kan fileheader niet lezen in ") + weergavenaam);
    return kop;
}

void ClsDatabestand::schrijfKop(const ClsBestandHeader& kop)
{
    bestandsstroom->zoek(0);
    if (bestandsstroom->schrijf(&kop, kopbytes) != kopbytes)
        throw Exception(metReden(QStringLiteral("Kan fileheader niet schrijven in ") + weergavenaam));
    bestandsstroom->rondAf();
}

std::uint32_t ClsDatabestand::leesAantalVerwijderd()
{
    const clsLock vast(bestandsmutex);
    open(lezen);
    return leesKop().aantalVerwijderd;
}

void ClsDatabestand::zetAantalVerwijderd(std::uint32_t aantal)
{
    const clsLock vast(bestandsmutex);
    open(schrijven);
    beeldGewijzigd = true;
    ClsBestandHeader kop = leesKop();
    kop.aantalVerwijderd = aantal;
    schrijfKop(kop);
    heropen();
}

bool ClsDatabestand::controleerBestandsgrootte()
{
    const std::uint32_t grootte = bestandsgrootte(), aantal = aantalRecords();
    const std::int64_t verwacht = kopbytes + std::int64_t(aantal) * lengte;
    if (grootte == verwacht)
        return true;
    Logboek::schrijfLogregel(weergavenaam +
                             QStringLiteral(": bestandsgrootte niet correct: %1 ipv %2. Records: %3. Recordlengte: %4")
                                 .arg(grootte)
                                 .arg(verwacht)
                                 .arg(aantal)
                                 .arg(lengte));
    return false;
}

QByteArray ClsDatabestand::inhoud()
{
    const clsLock vast(bestandsmutex);
    open(lezen);
    QByteArray bytes(bestandsstroom->grootte(), Qt::Uninitialized);
    bestandsstroom->zoek(0);
    if (bytes.size() < kopbytes || bestandsstroom->lees(bytes.data(), bytes.size()) != bytes.size())
        throw Exception(QStringLiteral("Onverwachte eof tijdens herstel van ") + weergavenaam);
    return bytes;
}

void ClsDatabestand::vervangInhoud(const QByteArray& bytes)
{
    const clsLock vast(bestandsmutex);
    vervangDoorGepakt(bytes);
    laatStroomLos();
    geldig.reset();
    gezien = 0;
    beeldGewijzigd = false;
    if (modus == opSchijf)
        heropen();
}

bool ClsDatabestand::maakAan()
{
    if (Bestandssysteem::bestaat(bestandspad))
        return false;
    const clsLock vast(bestandsmutex);
    bool gemaakt = false;
    try {
        const auto schrijf = [&](Bestandsstroom& stroom) {
            gemaakt = true;
            const ClsBestandHeader kop;
            stroom.schrijfPrecies(&kop, kopbytes);
        };
        Bestandssysteem::vervangBestand(bestandspad, schrijf, false);
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("objDataFile::maakAan"), e);
        if (!gemaakt)
            return false;
        throw Exception(QStringLiteral("Kan geen header maken voor ") + bestandspad + u'\n' + e.Message);
    }
    laatStroomLos();
    zetAlleenLezen();
    return true;
}

void ClsDatabestand::sluit()
{
    const clsLock vast(bestandsmutex);
    if (!bestandsstroom)
        return;
    laatStroomLos();
    gezien = 0; // the image in memory may have been longer
    beeldGewijzigd = false;
    zetAlleenLezen();
}

// True when nothing is left to save.
bool ClsDatabestand::bewaarBeeld()
{
    auto* const beeld = dynamic_cast<Geheugenstroom*>(bestandsstroom.get());
    if (!beeld || !beeldGewijzigd)
        return true;
    if (!magWijzigen())
        return false;
    NsBestand::zetBestandsattribuut(bestandspad, Bestandssysteem::alleenLezen | Bestandssysteem::archief);
    beeld->bewaarNaarBestand(bestandspad); // which keeps the attributes
    beeldGewijzigd = false;
    return true;
}

void ClsDatabestand::bewaar()
{
    const clsLock vast(bestandsmutex);
    bewaarBeeld();
}

void ClsDatabestand::zetTerug()
{
    const clsLock vast(bestandsmutex);
    zetTerugUit(bestandsstroom.get());
    if (modus == opSchijf) {
        laatStroomLos();
        heropen();
    }
}

void ClsDatabestand::zetModus(int nieuweModus)
{
    const clsLock vast(bestandsmutex);
    if (!bewaarBeeld())
        return;
    modus = nieuweModus;
    laatStroomLos();
}

void ClsDatabestand::initialiseer(const QString& pad)
{
    const clsLock vast(bestandsmutex);
    laatStroomLos();
    geldig.reset();
    gezien = 0;
    bestandspad = pad;
    herstelOnderbrokenPak();
    ClsBestandbasis::initialiseer(pad);
    maakAan();
    eisAanwezig();
    zetAlleenLezen();
    meldGeinitialiseerd();
}
