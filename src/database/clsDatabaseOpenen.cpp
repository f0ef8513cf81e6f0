#include "database/bestandsversie.h"
#include "database/clsDatabase.h"
#include "database/clsWerkmap.h"
#include "database/conversie.h"
#include "database/schadeonderzoek.h"
#include "database/vervanging.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "services/programmahulp.h"
#include "settings/websites.h"
#include "storage/clsBestandbasis.h"
#include "storage/clsDatabaseHeader.h"
#include "storage/nsDeelbestanden.h"
#include "storage/nsInpakken.h"

std::function<bool(const QString&)> converteerOudeStamboom;

namespace
{
using namespace Qt::StringLiterals;

constexpr qint64 minimaleRuimte = 5 * 1024 * 1024;

void meldNietTeSchrijven()
{
    toonFout(metReden(ClsVertaler::vertaal(u"De stamboom kan niet worden geopend. Controleer of de schijf vol is, of "
                                           "dat er niet op de schijf geschreven mag worden."_s)));
}
} // namespace

bool ClsDatabase::openStamboombestand(bool)
{
    const bool isVerdwenen = heeftAlleenWerkmap(stamboompad);
    controleVlaggen = isVerdwenen ? 0 : controleerBestandsversie(stamboompad);
    if (!meldBestandsversie())
        return false;

    if (map->bestaat() && map->heeftKoppelingen()) {
        const QString vreemd = map->weerVreemde();
        if (vreemd.isEmpty()) {
            meldNietTeSchrijven();
            return false;
        }
        toonInformatie(vertaald(u"Naast de stamboom stond een map die Kwistel niet zo gemaakt heeft: hij verwijst naar "
                                "andere bestanden. Kwistel gebruikt hem niet en opent de laatst bewaarde stamboom. "
                                "De map heet nu:"_s) +
                       u"\r\n"_s + vreemd);
    }
    if (map->bestaat()) {
        if (!map->neem()) {
            toonInformatie(u"Het bestand kan niet exclusief geopend worden. Start daarom geen tweede Kwistel-sessie"_s);
            return false;
        }
        overgenomen = true; // from here on whatever goes wrong leaves the folder where it is
        // When a long job was cut off, what it had done so far is taken back first.
        if ((map->heeftStand() && !map->zetStandTerug()) || !map->maakLos()) {
            meldNietTeSchrijven();
            return false;
        }
        if (map->isVervangen(stamboompad, true) && bevatGewijzigdBestand(werkmap, false)) {
            if (!wijkVoorStamboombestand())
                return false;
        } else if (gebruikDeDeelbestandenInDeTijdelijkeMap(werkmap)) {
            const bool isBekend = !map->herkomst().isEmpty();
            if (const QByteArray nu = NsBestand::vingerafdruk(stamboompad); !nu.isEmpty())
                map->zetHerkomst(nu); // after a save that was cut off there are two
            if (isBekend)
                map->zetOngewijzigdeTerug(stamboompad, basispad);
            // Opening takes the marks of unsaved changes away; this one stays until the tree is saved.
            const QString ini = basispad + u".ini"_s;
            Bestandssysteem::zetAttributen(ini, Bestandssysteem::alleenLezen | Bestandssysteem::archief);
            if (isVerdwenen)
                toonInformatie(vertaald(u"Het stamboombestand is verwijderd, hernoemd, verplaatst of beschadigd:"_s) +
                               u"\r\n"_s + stamboompad + u"\r\n\r\n"_s +
                               vertaald(u"Kwistel opent de stamboom zoals u hem het laatst open had. Sla hem op als u "
                                        "hem wilt houden."_s));
            const bool gelukt = openStamboom();
            if (overgenomen) // and not the last save after all
                zetGewijzigd(!alleenLezenModus);
            return gelukt;
        }
        overgenomen = false;
    }
    return genoegRuimte() && pakUit() && openStamboom();
}

std::uint32_t ClsDatabase::controleerBestandsversie(const QString& pad)
{
    Bestandsstroom bestand(pad, Bestandsstroom::lezen);
    ClsDatabaseHeader record;
    record.magic = 0;
    const bool heel = bestand.lees(&record, sizeof record) == sizeof record;
    std::uint32_t vlaggen = 0;
    // A photo or an archive under this name begins with anything. All versions have the same five digits somewhere; a
    // later one changes the low half only.
    constexpr std::uint32_t kenmerk = ClsDatabaseHeader::magicOudste;
    const bool isVreemd = (record.magic >> 16) != (ClsDatabaseHeader::magicHuidig >> 16) &&
                          (record.magic >> 8 & 0xFFFFF) != kenmerk && (record.magic >> 4 & 0xFFFFF) != kenmerk &&
                          record.magic != kenmerk;
    if (!heel || record.magic < ClsDatabaseHeader::magicOudste || isVreemd)
        vlaggen |= vvNietHerkend;
    if (record.magic > ClsDatabaseHeader::magicHuidig && !isVreemd)
        vlaggen |= vvNieuwer;
    if (record.magic >= ClsDatabaseHeader::magicOudste && record.magic < ClsDatabaseHeader::magicUtf16Namen)
        vlaggen |= vvTeOud;
    if (record.magic < ClsDatabaseHeader::magicHuidig)
        vlaggen |= vvConverteerbaar;
    return vlaggen;
}

// False: the tree cannot be opened, and the user has been told.
bool ClsDatabase::meldBestandsversie() const
{
    if (controleVlaggen & vvNieuwer) {
        toonFout(vertaald(u"Dit bestand is gemaakt door een nieuwere versie van Kwistel. Download de nieuwste versie "
                          "van Kwistel van "_s) +
                 downloadadres());
        return false;
    }
    if (controleVlaggen & vvNietHerkend) {
        toonInformatie(
            u"Dit bestand wordt niet herkend als een Kwistel-bestand. Zet een recente veiligheidskopie terug."_s);
        return false;
    }
    if (controleVlaggen & vvTeOud || (controleVlaggen & vvConverteerbaar && !converteerOudeStamboom)) {
        toonInformatie(vertaald(u"Dit bestand is gemaakt in een eerdere versie en kan niet automatisch worden "
                                "geconverteerd. Gebruik GEDCOM-import of converteer de stamboom via versie 7.2 (te "
                                "vinden op "_s) +
                       downloadadres() + u')');
        return false;
    }
    return !(controleVlaggen & vvConverteerbaar) || converteerOudeStamboom(stamboompad);
}

void ClsDatabase::meldNietGoedAfgesloten() const
{
    toonInformatie(
        vertaald(u"Kwistel is de vorige keer niet goed afgesloten. De gegevens die u de laatste keer in stamboom "_s) +
        NsBestand::zonderScheider(stamboommap) +
        vertaald(u" hebt aangebracht zijn mogelijk niet allemaal goed opgeslagen. Kwistel gaat nu verder met de laatst "
                 "bewaarde stamboom. Het kan zijn dat u uw laatste wijzigingen opnieuw in deze stamboom moet "
                 "aanbrengen."_s) +
        (map->terzijde.isEmpty()
             ? QString()
             : u"\r\n\r\n"_s + vertaald(u"De niet bewaarde wijzigingen staan in "_s) + map->terzijde));
}

// What was not saved and can't be opened: out of the way, but not gone.
bool ClsDatabase::zetWerkmapTerzijde()
{
    if (map->zetTerzijde().isEmpty())
        return false;
    Logboek::schrijfLogregel(u"De niet bewaarde wijzigingen staan in "_s + map->terzijde);
    return true;
}

// Somebody put another tree file here after a crash, most often a backup. Saving the work folder would overwrite it.
bool ClsDatabase::wijkVoorStamboombestand()
{
    const QString terzijde = map->zetTerzijde();
    if (terzijde.isEmpty()) {
        meldNietTeSchrijven();
        return false;
    }
    toonInformatie(vertaald(u"Het stamboombestand is vervangen nadat Kwistel niet goed was afgesloten. Kwistel opent "
                            "het bestand zoals het nu is."_s) +
                   u"\r\n\r\n"_s + vertaald(u"De niet bewaarde wijzigingen staan in "_s) + terzijde);
    return true;
}

// Makes room for a new one. Unsaved work that can't be put aside stays, and nobody can make a work folder there.
void ClsDatabase::ruimWerkmapOp()
{
    if (!bevatGewijzigdBestand(werkmap, false) && !heeftAlleenWerkmap(stamboompad))
        map->verwijder();
    else if (!zetWerkmapTerzijde())
        map->laatLos();
}

bool ClsDatabase::gebruikDeDeelbestandenInDeTijdelijkeMap(const QString& pad)
{
    const bool compleet = NsBestand::alleDeelbestandenAanwezig(pad, naam);
    const bool heeftWerk = bevatGewijzigdBestand(pad, false) || heeftAlleenWerkmap(stamboompad);
    if (compleet && heeftWerk) {
        leesHeader();
        return true;
    }
    ruimWerkmapOp();
    if (!compleet)
        meldNietGoedAfgesloten();
    return false;
}

bool ClsDatabase::bevatGewijzigdBestand(const QString& pad, bool recursief)
{
    std::vector<Bestandssysteem::Ingang> inhoud;
    try {
        inhoud = Bestandssysteem::inhoudVanMap(pad);
    } catch (const EBestandsfout& fout) { // there may be work in it that was not saved
        Diagnose::uitzondering(u"ClsDatabase::bevatGewijzigdBestand"_s, fout);
        return true;
    }
    return std::any_of(inhoud.begin(), inhoud.end(), [&](const Bestandssysteem::Ingang& ingang) {
        const QString deel = NsBestand::metScheider(pad) + ingang.naam;
        if (ingang.isMap && recursief)
            return bevatGewijzigdBestand(deel, true);
        return (Bestandssysteem::attributen(deel) & Bestandssysteem::archief) != 0; // all bits when it can't be read
    });
}

// The record at the head of the tree file, for a work folder that is used again. Without it the next save would write
// a tree that no program recognises.
void ClsDatabase::leesHeader()
{
    try {
        ClsDatabaseHeader gelezen;
        Bestandsstroom(stamboompad, Bestandsstroom::lezen).leesPrecies(&gelezen, sizeof gelezen);
        if (gelezen.magic != ClsDatabaseHeader::magicHuidig)
            throw Exception(u"Het stamboomrecord is beschadigd"_s);
        header = gelezen;
    } catch (const Exception& fout) {
        Diagnose::uitzondering(u"ClsDatabase::gebruikDeDeelbestandenInDeTijdelijkeMap"_s, fout);
        if (map->leesKop(header))
            return;
        header = {};
        header.magic = ClsDatabaseHeader::magicHuidig;
    }
}

bool ClsDatabase::genoegRuimte() const
{
    const qint64 nodig = std::max<qint64>(2 * NsBestand::bestandsgrootte(stamboompad), minimaleRuimte);
    const qint64 vrij = NsBestand::vrijeSchijfruimte(stamboommap);
    if (vrij < 0 || vrij >= nodig)
        return true;
    const QString megabytes = QString::number(qRound64(double(nodig) / (1024 * 1024)));
    toonFout(vertaald(u"Er is onvoldoende ruimte om stamboom "_s) + stamboompad + vertaald(u" te openen."_s) +
             u"\r\n"_s +
             vertaald(u"Maak ruimte op de schijf of verplaats de stamboom naar een schijf met minimaal "_s) +
             megabytes + vertaald(u" Mb beschikbare ruimte."_s));
    return false;
}

bool ClsDatabase::pakUit()
{
    switch (map->maak()) {
    case ClsWerkmap::Gemaakt::ja:
        break;
    case ClsWerkmap::Gemaakt::bezet:
        toonInformatie(u"Het bestand kan niet exclusief geopend worden. Start daarom geen tweede Kwistel-sessie"_s);
        return false;
    case ClsWerkmap::Gemaakt::nee:
        meldNietTeSchrijven();
        return false;
    }
    bool gelukt = false;
    NsBestand::Uitpakverslag verslag;
    try {
        gelukt = NsBestand::pakStamboomUit(header, stamboompad, naam, werkmap + u'/', &verslag);
        map->gekeurd = verslag.gekeurd;
        map->beschadigd = verslag.beschadigd;
        gewijzigd = false;
        for (const auto& [soort, bestand] : bestanden) // a first try may have found marks
            bestand->gewijzigd = false;
    } catch (const Exception& fout) {
        Diagnose::uitzondering(u"ClsDatabase::openStamboombestand"_s, fout);
        verslag.fout = fout.Message;
    }
    // A file that was cut off between two of its parts lacks the last one; opening would make it anew, empty.
    if (gelukt && Bestandssysteem::bestaat(NsBestand::deelbestand(basispad, kbGeboorteIndex))) {
        map->zetHerkomst(verslag.vingerafdruk);
        return true;
    }
    map->verwijder();
    toonFout(vertaald(u"De stamboom kan niet worden geopend. Dit kan één van de volgende oorzaken hebben:"_s) +
             u"\r\n\r\n"_s + vertaald(u"1. Het stamboombestand is beschadigd, of"_s) + u"\r\n"_s +
             vertaald(u"2. Er is te weinig vrije ruimte op de schijf beschikbaar, of"_s) + u"\r\n"_s +
             vertaald(u"3. Er mag niet naar de schijf geschreven worden."_s) + u"\r\n"_s +
             vertaald(u"4. De padnaam van één of meer uitgepakte bestanden is te lang."_s) +
             (verslag.fout.isEmpty() ? QString() : u"\r\n\r\n"_s + verslag.fout) +
             Schadeonderzoek::laatsteKopie(*this));
    return false;
}
