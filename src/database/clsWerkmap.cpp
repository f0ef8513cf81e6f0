#include "database/clsWerkmap.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/diagnose.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/eigenmap.h"
#include "services/logboek.h"
#include "services/nsBestand.h"
#include "storage/clsBestandbasis.h"
#include "storage/clsDatabaseHeader.h"
#include "storage/keursommen.h"
#include "storage/nsDeelbestanden.h"
#include "storage/nsInpakken.h"
#include <QtEndian>
#include <algorithm>
#include <cerrno>
#include <cstring>
#include <sys/stat.h>

namespace
{
using namespace Qt::StringLiterals;

const QString herkomstnaam = u"herkomst"_s, kopnaam = u"kop"_s;
const QString wegVoorvoegsel = u"_weg"_s; // of a folder that is being deleted

// The lock stays where it is, and marks come along with the files that bear them.
bool reistMee(const Bestandssysteem::Ingang& ingang)
{
    return !ingang.isMap && ingang.naam != Eigenmap::merk && ingang.naam != herkomstnaam && ingang.naam != kopnaam &&
           !ingang.naam.endsWith(u".gewijzigd");
}

QString metVoorvoegsel(const QString& map, const QString& voorvoegsel)
{
    return NsBestand::mapUitPad(map) + voorvoegsel + NsBestand::bestandsnaamUitPad(map);
}

// False, with an error number, when the folder can't be read.
bool lees(const QString& map, std::vector<Bestandssysteem::Ingang>& inhoud)
{
    try {
        inhoud = Bestandssysteem::inhoudVanMap(map);
        return true;
    } catch (const EBestandsfout&) {
        return false;
    }
}

// What a power cut may still empty must not take the place of files that are whole.
bool legVast(const QString& map)
{
    try {
        for (const Bestandssysteem::Ingang& ingang : Bestandssysteem::inhoudVanMap(map))
            if (reistMee(ingang))
                Bestandsstroom(map + u'/' + ingang.naam, Bestandsstroom::lezen).naarSchijf();
        return true;
    } catch (const Exception& fout) {
        Diagnose::uitzondering(u"ClsWerkmap::legVast"_s, fout);
        return false;
    }
}

// Packs the record files in a folder, in their place. Empty, with everything as it was, when that fails.
QString maakStamboom(const QString& map)
{
    try {
        QString naam;
        for (const Bestandssysteem::Ingang& ingang : Bestandssysteem::inhoudVanMap(map))
            if (ingang.naam.endsWith(u".kwr"))
                naam = ingang.naam.left(ingang.naam.lastIndexOf(u'_'));
        const QString basis = map + u'/' + naam, doel = basis + u".kwsb"_s;
        const auto pad = [&](eKwistelbestand soort) { return NsBestand::deelbestand(basis, soort); };
        QStringList delen{basis + u".ini"_s};
        for (const Bestandsoort& soort : bestandsoorten)
            delen << pad(soort.soort);
        for (const QString& deel : delen)
            if (!Bestandssysteem::bestaat(deel))
                Bestandssysteem::vervangBestand(deel, QByteArray());
        std::uint32_t personen = 0;
        const QByteArray records = Bestandssysteem::inhoudVanBestand(pad(kbPersoon));
        const int lengte = bestandsoort(kbPersoon).lengte;
        for (qsizetype i = sizeof(ClsBestandHeader); i + lengte <= records.size(); i += lengte)
            personen += qFromLittleEndian<quint32>(records.constData() + i) == 0; // not deleted
        ClsDatabaseHeader record;
        const auto grootte = [&](eKwistelbestand soort) { return std::uint32_t(Bestandssysteem::grootte(pad(soort))); };
        if (naam.isEmpty() || !NsBestand::pakStamboomIn({.record = record,
                                                         .aantalPersonen = personen,
                                                         .grootteVan = grootte,
                                                         .isEigenBestand = false,
                                                         .metKeursommen = false},
                                                        map, naam, doel))
            return {};
        for (const QString& naast : {QString(Eigenmap::merk), herkomstnaam, kopnaam})
            delen << map + u'/' + naast;
        for (const QString& rest : delen) {
            Bestandssysteem::zetAttributen(rest, Bestandssysteem::normaal);
            NsBestand::verwijderBestand(rest);
        }
        return doel;
    } catch (const Exception& fout) {
        Diagnose::uitzondering(u"ClsWerkmap::zetTerzijde"_s, fout);
        return {};
    }
}

bool isGewoon(const QString& pad, bool isMap)
{
    struct stat info {
    };
    if (::lstat(Bestandssysteem::systeempad(pad).constData(), &info) != 0)
        return false;
    return isMap ? S_ISDIR(info.st_mode) : S_ISREG(info.st_mode);
}

bool heeftAlleenGewone(const QString& map)
{
    const auto inhoud = Bestandssysteem::inhoudVanMap(map);
    return isGewoon(map, true) && std::all_of(inhoud.begin(), inhoud.end(), [&](const Bestandssysteem::Ingang& ingang) {
               const QString pad = map + u'/' + ingang.naam;
               return ingang.isMap ? heeftAlleenGewone(pad) : isGewoon(pad, false);
           });
}
} // namespace

bool ClsWerkmap::heeftKoppelingen() const
{
    return !heeftAlleenGewone(map);
}

bool ClsWerkmap::maakLos() const
{
    try {
        for (const Bestandssysteem::Ingang& ingang : Bestandssysteem::inhoudVanMap(map)) {
            const QString pad = map + u'/' + ingang.naam;
            struct stat info {
            };
            if (ingang.isMap || ingang.naam == Eigenmap::merk ||
                ::lstat(Bestandssysteem::systeempad(pad).constData(), &info) != 0 || info.st_nlink == 1)
                continue;
            Bestandsstroom in(pad, Bestandsstroom::lezen);
            Bestandssysteem::vervangBestand(pad, [&](Bestandsstroom& uit) { uit.kopieerVan(in); });
        }
        return true;
    } catch (const Exception& fout) {
        const int reden = errno; // for the caller
        Diagnose::uitzondering(u"ClsWerkmap::maakLos"_s, fout);
        errno = reden;
        return false;
    }
}

QString ClsWerkmap::weerVreemde() const
{
    const QString nieuw = metVoorvoegsel(map, u"_vreemd_"_s + buitenwereld().nu().toString(u"yyyyMMdd_hhmmss"_s));
    // Somebody may have put a link in our own folder while we work.
    const bool bezet = Bestandssysteem::inGebruik(NsBestand::slotbestandVanWerkmap(map));
    return !bezet && Bestandssysteem::hernoem(map, nieuw) ? nieuw : QString();
}

bool ClsWerkmap::neem()
{
    return isEigen() || slot.neem(NsBestand::slotbestandVanWerkmap(map));
}

ClsWerkmap::Gemaakt ClsWerkmap::maak()
{
    Eigenmap::verwijder(metVoorvoegsel(map, wegVoorvoegsel));
    if (Bestandssysteem::isKoppeling(map)) // it came with somebody else's files
        Eigenmap::verwijder(map);
    // Locked before anything is in it: another session that finds it a moment later keeps its hands off.
    const bool gemaakt = Bestandssysteem::maakMap(map);
    if (!gemaakt && errno != EEXIST)
        return Gemaakt::nee;
    if (gemaakt && neem())
        return Gemaakt::ja;
    return Gemaakt::bezet;
}

bool ClsWerkmap::isWeg() const
{
    return isEigen() && !slot.isOp(NsBestand::slotbestandVanWerkmap(map));
}

// Ours was deleted, and another has come in its place.
bool ClsWerkmap::isVanAnder() const
{
    return isWeg() && Bestandssysteem::bestaat(NsBestand::slotbestandVanWerkmap(map));
}

bool ClsWerkmap::maakOpnieuw()
{
    if (!isWeg())
        return isEigen();
    // What a backup or a program that synchronises folders put there is older than what we have open.
    if (ClsWerkmap vreemd(map); isVanAnder() && (!vreemd.neem() || vreemd.zetTerzijde().isEmpty()))
        return false;
    if (!Bestandssysteem::maakMappen(map))
        return false;
    laatLos(); // of a file that has no name any more
    if (!neem())
        return false;
    if (herkomst().isEmpty())
        zetHerkomst(laatsteHerkomst);
    return true;
}

bool ClsWerkmap::anderenLezen() const
{
    const auto inhoud = Bestandssysteem::leesbareInhoud(map);
    return std::any_of(inhoud.begin(), inhoud.end(), [&](const Bestandssysteem::Ingang& ingang) {
        return !ingang.isMap && ingang.naam != Eigenmap::merk && NsBestand::bestandInGebruik(map + u'/' + ingang.naam);
    });
}

void ClsWerkmap::verwijder()
{
    if (!isEigen())
        return;
    if (isVanAnder())
        return laatLos();
    if (anderenLezen()) {
        Logboek::schrijfLogregel(u"Kan tijdelijke map niet verwijderen: er zijn nog bestanden in gebruik"_s);
        laatLos();
        return;
    }
    Logboek::schrijfLogregel(u"Verwijder tijdelijke datamap"_s);
    // Under another name first: in one step there is no folder any more, and what ends this halfway leaves rubbish but
    // no half tree.
    const QString weg = metVoorvoegsel(map, wegVoorvoegsel);
    Eigenmap::verwijder(weg);
    const QString plaats = Bestandssysteem::hernoem(map, weg) ? weg : map;
    Eigenmap::verwijder(plaats);
    laatLos();
    Bestandssysteem::verwijderMap(plaats); // some disks keep a deleted file, such as our lock, until it is closed
}

void ClsWerkmap::vergeetWijzigingen(const QString& map)
{
    for (const Bestandssysteem::Ingang& ingang : Bestandssysteem::leesbareInhoud(map))
        if (!ingang.isMap)
            Bestandssysteem::zetAttributen(NsBestand::metScheider(map) + ingang.naam, Bestandssysteem::normaal);
}

QString ClsWerkmap::zetTerzijde()
{
    const bool isVanOns = !heeftKoppelingen();        // a received one is only put out of the way
    if (isVanOns && heeftStand() && !zetStandTerug()) // of before a job that was cut off
        return {};
    const QString nu = buitenwereld().nu().toString(u"yyyyMMdd_hhmmss"_s);
    const QString nieuw = metVoorvoegsel(map, u"_herstel_"_s + nu);
    if (!isEigen() || isVanAnder() || !Bestandssysteem::hernoem(map, nieuw))
        return {};
    laatLos();
    terzijde = isVanOns ? maakStamboom(nieuw) : QString();
    return terzijde.isEmpty() ? terzijde = nieuw : terzijde;
}

QByteArray ClsWerkmap::herkomst() const
{
    try {
        return Bestandssysteem::inhoudVanBestand(map + u'/' + herkomstnaam);
    } catch (const Exception&) { // left by an earlier version, or deleted while we work in it
        return isWeg() ? laatsteHerkomst : QByteArray();
    }
}

bool ClsWerkmap::isVervangen(const QString& stamboompad, bool alleenHele) const
{
    const QByteArray toen = herkomst();
    if (toen.isEmpty() || !Bestandssysteem::bestaat(stamboompad))
        return false;
    const QByteArray nu = NsBestand::vingerafdruk(stamboompad);
    return !toen.split('\n').contains(nu) && !(alleenHele && nu.isEmpty());
}

void ClsWerkmap::laatVervangen() const
{
    Bestandssysteem::verwijder(map + u'/' + herkomstnaam);
}

void ClsWerkmap::zetHerkomst(const QByteArray& vingerafdruk)
{
    const QString pad = map + u'/' + herkomstnaam;
    if (!isEigen() || isVanAnder())
        return;
    laatsteHerkomst = vingerafdruk;
    Bestandssysteem::zetAttributen(pad, Bestandssysteem::normaal);
    try {
        if (!vingerafdruk.isEmpty())
            return Bestandssysteem::vervangBestand(pad, vingerafdruk);
    } catch (const Exception& fout) { // without it the folder is trusted
        Diagnose::uitzondering(u"ClsWerkmap::zetHerkomst"_s, fout);
    }
    Bestandssysteem::verwijder(pad);
}

void ClsWerkmap::onthoudKop(const ClsDatabaseHeader& kop) const
{
    const QString pad = map + u'/' + kopnaam;
    if (!isEigen() || isVanAnder())
        return;
    try {
        Bestandssysteem::zetAttributen(pad, Bestandssysteem::normaal);
        Bestandssysteem::vervangBestand(pad, QByteArray(reinterpret_cast<const char*>(&kop), sizeof kop), false);
    } catch (const Exception& fout) { // only a crash together with a lost tree file will miss it
        Diagnose::uitzondering(u"ClsWerkmap::onthoudKop"_s, fout);
    }
}

bool ClsWerkmap::leesKop(ClsDatabaseHeader& kop) const
try {
    const QByteArray bytes = Bestandssysteem::inhoudVanBestand(map + u'/' + kopnaam);
    if (bytes.size() != sizeof kop)
        return false;
    std::memcpy(static_cast<void*>(&kop), bytes.constData(), sizeof kop);
    return kop.magic == ClsDatabaseHeader::magicHuidig;
} catch (const Exception&) { // left by an earlier version
    return false;
}

void ClsWerkmap::zetOngewijzigdeTerug(const QString& stamboompad, const QString& basispad)
{
    // Once such a folder was opened again the other marks say nothing: see ClsDatabase::openStamboombestand.
    const auto isGemerkt = [](const QString& pad) {
        return (Bestandssysteem::attributen(pad) & Bestandssysteem::archief) != 0;
    };
    const bool isHeropend = isGemerkt(basispad + u".ini"_s);
    const auto keuring = NsBestand::keurStamboom(stamboompad);
    if (!keuring)
        return;
    Bestandsstroom stamboom(stamboompad, Bestandsstroom::lezen);
    for (const Bestandsoort& soort : bestandsoorten) {
        const QString pad = NsBestand::deelbestand(basispad, soort.soort);
        const auto& [plaats, keursom] = keuring->delen.at(soort.soort);
        if (isHeropend || isGemerkt(pad)) {
            if (soort.familie != Bestandsfamilie::tekst && keursom.grootte > 0 && Bestandssysteem::grootte(pad) == 0)
                beschadigd.insert(soort.soort); // once written they always have a head
        } else if (Keursom::van(pad) != keursom) {
            QByteArray inhoud(keursom.grootte, Qt::Uninitialized);
            stamboom.zoek(plaats);
            stamboom.leesPrecies(inhoud.data(), inhoud.size());
            Bestandssysteem::vervangBestand(pad, inhoud);
            Logboek::schrijfLogregel(pad + u": teruggezet zoals laatst bewaard"_s);
        }
    }
}

bool ClsWerkmap::onthoudStand()
{
    if (!isEigen())
        return false;
    vergeetStand();
    const QString inWording = stand() + u'_';
    const auto kopieer = [&](const Bestandssysteem::Ingang& ingang) {
        return !reistMee(ingang) ||
               Bestandssysteem::kopieer(map + u'/' + ingang.naam, inWording + u'/' + ingang.naam, false);
    };
    if (std::vector<Bestandssysteem::Ingang> inhoud; lees(map, inhoud) && Bestandssysteem::maakMap(inWording) &&
                                                     std::ranges::all_of(inhoud, kopieer) && legVast(inWording) &&
                                                     Bestandssysteem::hernoem(inWording, stand()))
        return true;
    const int fout = errno; // for the caller
    Eigenmap::verwijder(inWording);
    errno = fout;
    return false;
}

void ClsWerkmap::vergeetStand()
{
    const QString inWording = stand() + u'_';
    if (!isEigen())
        return;
    Eigenmap::verwijder(inWording);
    if (heeftStand())
        legVast(map); // what the job wrote, before the way back goes
    if (heeftStand() && Bestandssysteem::hernoem(stand(), inWording))
        Eigenmap::verwijder(inWording);
}

bool ClsWerkmap::zetStandTerug()
{
    std::vector<Bestandssysteem::Ingang> nu, vooraf;
    if (!isEigen() || !heeftStand() || !lees(map, nu) || !lees(stand(), vooraf))
        return false;
    // What the job was still writing bears the mark of changes, and would pass for unsaved work.
    for (const Bestandssysteem::Ingang& ingang : nu)
        if (ingang.naam.endsWith(u"~nieuw") || ingang.naam.endsWith(u"$$$")) {
            Bestandssysteem::zetAttributen(map + u'/' + ingang.naam, Bestandssysteem::normaal);
            Bestandssysteem::verwijder(map + u'/' + ingang.naam);
        }
    // File by file, each in one step. When this is cut off, the rest is still there and comes back the next time.
    for (const Bestandssysteem::Ingang& ingang : vooraf) {
        if (!reistMee(ingang))
            continue;
        const QString bewaard = stand() + u'/' + ingang.naam, doel = map + u'/' + ingang.naam;
        const unsigned attributen = Bestandssysteem::attributen(bewaard);
        if (!Bestandssysteem::vervangDoor(doel, bewaard))
            return false;
        Bestandssysteem::zetAttributen(doel, attributen);
    }
    vergeetStand();
    return true;
}
