#include "maintenance/clsThreadStamboomzoeker.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/eigenmap.h"
#include "services/logboek.h"
#include "services/nsBestand.h"
#include "storage/archiefindeling.h"
#include "storage/clsBestandbasis.h"
#include "storage/clsDatabaseHeader.h"
#include "storage/clsKwistelVersie.h"
#include <QFileInfo>
#include <QScopeGuard>
#include <optional>

using namespace Qt::StringLiterals;

namespace
{
using Rij = std::optional<GevondenBestand>;

const QString programmanaam = u"kwistel"_s;

GevondenBestand kaleRij(const QString& pad, GevondenBestand::Soort soort)
{
    return {pad,
            soort,
            NsBestand::bestandsnaamUitPad(pad),
            u"-"_s,
            u"-"_s,
            Bestandssysteem::gewijzigdOp(pad).toString(u"yyyy-MM-dd hh:mm"_s),
            NsBestand::zonderScheider(NsBestand::mapUitPad(pad))};
}

// 0 when the file ends before it.
std::uint32_t woordOp(const QString& pad, qint64 plaats)
{
    Bestandsstroom bestand(pad, Bestandsstroom::lezen);
    std::uint32_t woord = 0;
    return bestand.zoek(plaats) == plaats && bestand.lees(&woord, sizeof woord) == sizeof woord ? woord : 0;
}

// Up to version 3.4 the persons lay in a file of their own. Nothing when that is missing or empty.
std::optional<qint64> aantalPersonen(const QString& pad, const ClsKwistelVersie& versie)
{
    const std::pair<std::uint32_t, std::uint32_t> nummer(versie.major, versie.minor), laatsteLosse(3, 4);
    if (nummer > laatsteLosse)
        return woordOp(pad, offsetof(ClsDatabaseHeader, persoonsaantal));
    const QString personen = Bestandssysteem::zoekBestand(
        NsBestand::mapUitPad(pad) + u"Genealogie/"_s + NsBestand::zonderExtensie(NsBestand::bestandsnaamUitPad(pad)) +
        (nummer == laatsteLosse ? u"_sp.kwr"_s : u".sp"_s));
    const qint64 grootte = Bestandssysteem::grootte(personen);
    if (grootte <= 0)
        return {};
    constexpr qint64 plaatsRecordlengte = 8;
    const std::uint32_t lengte = woordOp(personen, plaatsRecordlengte);
    return lengte == 0 ? 0 : std::max<qint64>(grootte - qint64(sizeof(ClsBestandHeader)), 0) / lengte;
}

Rij beschrijfStamboom(const QString& pad, bool inVeiligheidskopie)
{
    constexpr std::uint32_t oudsteMagic = 999, hoogsteMagic = 0xB7C3E999;
    const std::uint32_t magic = woordOp(pad, 0);
    if (magic != oudsteMagic && (magic < ClsDatabaseHeader::magicRecord1964 || magic > hoogsteMagic))
        return {};
    const ClsKwistelVersie versie(pad);
    GevondenBestand rij = kaleRij(pad, GevondenBestand::fout);
    rij.versie = versie.alsTekst(u"-"_s);
    if (const auto aantal = aantalPersonen(pad, versie)) {
        rij.personen = QString::number(*aantal);
        if (versie.isVanafVersie301())
            rij.soort = inVeiligheidskopie ? GevondenBestand::testKopie : GevondenBestand::testStamboom;
        else
            rij.soort = inVeiligheidskopie ? GevondenBestand::kopie : GevondenBestand::stamboom;
    }
    return rij;
}

// "3006" in the name of an installer is version 3.0.0.6.
QString metPunten(const QString& cijfers)
{
    if (cijfers.contains(u'.'))
        return cijfers;
    QString uit;
    for (qsizetype i = 0; i < cijfers.size(); ++i) {
        uit += cijfers[i];
        if (cijfers[i].isDigit() && i + 1 < cijfers.size())
            uit += u'.';
    }
    return uit;
}

Rij beschrijfProgrammabestand(const QString& pad)
{
    static const QStringList extensies = {u".exe"_s, u".chm"_s, u".cfg"_s, u".ini"_s, u".iniprogram"_s};
    GevondenBestand rij = kaleRij(pad, GevondenBestand::programma);
    const QString extensie = NsBestand::extensieUitPad(pad);
    const QString achter = rij.naam.chopped(extensie.size()).mid(programmanaam.size()).toLower();
    const bool isProgramma =
        achter.isEmpty() && (extensie == u".exe" || (extensie.isEmpty() && QFileInfo(pad).isExecutable()));
    if (isProgramma) {
        if (Bestandssysteem::zelfdeBestand(pad, buitenwereld().programmabestand())) { // others don't tell theirs
            rij.versie = ClsKwistelVersie::vanProgramma().alsTekst(u"-"_s);
            if (ClsKwistelVersie::vanProgramma().isVanafVersie301())
                rij.soort = GevondenBestand::testProgramma;
        }
    } else if (!extensies.contains(extensie)) {
        return {};
    } else if (achter.isEmpty()) {
        rij.soort = extensie == u".chm" ? GevondenBestand::helpbestand : GevondenBestand::configuratie;
        rij.versie.clear();
    } else if (achter.size() <= 4 && achter[0] >= u'0' && achter[0] <= u'5' && extensie.size() == 4) {
        rij.soort = GevondenBestand::installatie;
        rij.versie = metPunten(achter);
    } else {
        return {};
    }
    return rij;
}

// Raises when it can't look inside.
Rij beschrijfInhoud(const QString& archief, const QString& tijdelijkeMap)
{
    const ZipLezer zip(archief);
    const int nummer = Archiefindeling(zip).stamboom;
    if (nummer < 0)
        return {};
    const ZipLezer::Ingang& ingang = zip.ingangen()[std::size_t(nummer)];
    if (const qint64 vrij = NsBestand::vrijeSchijfruimte(tijdelijkeMap); vrij >= 0 && ingang.grootte > vrij / 2)
        throw EBestandsfout(u"Bestand in archief is te groot: "_s + ingang.naam);
    const QString klad = tijdelijkeMap + u"/archief"_s;
    if (!Eigenmap::maak(klad))
        throw EBestandsfout(metReden(klad));
    const auto opruimen = qScopeGuard([&] { Eigenmap::verwijder(klad); });
    zip.pakUit(nummer, klad, true);
    Rij rij = beschrijfStamboom(klad + u'/' + ingang.naam, true);
    if (rij)
        rij->pad = rij->map = archief;
    return rij;
}
} // namespace

ClsThreadStamboomzoeker::ClsThreadStamboomzoeker(Opdracht gevraagd)
    : ClsThread(u"Stamboomzoeker"_s, Bereik::programma), opdracht(std::move(gevraagd))
{
}

ClsThreadStamboomzoeker::~ClsThreadStamboomzoeker()
{
    stopEnWacht();
}

void ClsThreadStamboomzoeker::Execute()
{
    for (const QString& map : opdracht.mappen)
        doorzoek(map);
}

void ClsThreadStamboomzoeker::doorzoek(const QString& map)
{
    if (const auto nu = std::chrono::steady_clock::now(); opMap && nu - getoond >= std::chrono::milliseconds(50)) {
        getoond = nu;
        synchroniseer([&] { opMap(map); });
    }
    for (const Bestandssysteem::Ingang& ingang : Bestandssysteem::leesbareInhoud(map)) {
        if (Terminated())
            return;
        const QString pad = NsBestand::metScheider(map) + ingang.naam;
        if (ingang.naam.contains(u'\\')) // would be taken for a path, which may lead back up
            continue;
        if (ingang.isMap) {
            if (!ingang.isVerborgen && !opdracht.grenzen.contains(pad) && pad != opdracht.tijdelijkeMap)
                doorzoek(pad);
            continue;
        }
        try {
            analyseer(pad);
        } catch (const Exception& fout) {
            Diagnose::uitzondering(u"ClsThreadStamboomzoeker::Execute"_s, fout);
            Logboek::schrijfLogregel(u"Stamboomzoeker: [FOUT] "_s + fout.Message);
        }
    }
}

void ClsThreadStamboomzoeker::analyseer(const QString& pad)
{
    const bool isStamboom = opdracht.stambomen && Archiefindeling::isStamboom(pad);
    const bool isKopie = opdracht.kopieen && pad.endsWith(u".kwx", Qt::CaseInsensitive);
    const bool isVanProgramma =
        opdracht.programmas && NsBestand::bestandsnaamUitPad(pad).startsWith(programmanaam, Qt::CaseInsensitive);
    if (!(isStamboom || isKopie || isVanProgramma) || !QFileInfo(pad).isFile()) // reading a pipe never ends
        return;
    const Rij rij = isStamboom ? beschrijfStamboom(pad, false)
                    : isKopie  ? analyseerVeiligheidskopie(pad)
                               : beschrijfProgrammabestand(pad);
    if (rij)
        synchroniseer([&] { opGevonden(*rij); });
}

Rij ClsThreadStamboomzoeker::analyseerVeiligheidskopie(const QString& pad) const
{
    try {
        if (!opdracht.tijdelijkeMap.isEmpty())
            return beschrijfInhoud(pad, opdracht.tijdelijkeMap);
    } catch (const Exception& fout) {
        Diagnose::uitzondering(u"ClsThreadStamboomzoeker::analyseerVeiligheidskopie"_s, fout);
    }
    GevondenBestand rij = kaleRij(pad, GevondenBestand::kopie);
    rij.naam = NsBestand::zonderExtensie(rij.naam);
    return rij;
}
