#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/clsWerkmap.h"
#include "database/eigenMappen.h"
#include "database/nsEigenschappen.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/eigenmap.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/clsBestandbasis.h"
#include "storage/clsDatabaseHeader.h"
#include "storage/clsKwistelVersie.h"
#include "storage/nsDeelbestanden.h"
#include "storage/nsInpakken.h"
#include <QScopeGuard>

namespace
{
using namespace Qt::StringLiterals;

QString bewaarfout; // why the save failed that is under way, for the user

void meldBewaarfout(const QString& plaats, const std::exception& fout)
{
    Diagnose::uitzondering(plaats, fout);
    bewaarfout = QString::fromUtf8(fout.what());
    Logboek::schrijfLogregel(u"[FOUT] "_s + bewaarfout);
}

// The disk of the work folder is gone, or has no room to make it again. For as long as this lives the record files lie
// in another folder, written from what is still open; after that they can be read as before.
class Noodmap
{
public:
    explicit Noodmap(const QString& map) : map(map) {}
    ~Noodmap()
    {
        for (const auto& [bestand, pad] : paden)
            bestand->bestandspad = pad;
        if (!paden.empty())
            Eigenmap::verwijder(map);
    }
    Noodmap(const Noodmap&) = delete;
    Noodmap& operator=(const Noodmap&) = delete;

    void vul(const std::map<eKwistelbestand, ClsBestandbasis*>& bestanden)
    {
        if (!Eigenmap::maak(map))
            throw Exception(metReden(u"Kan de volgende map niet maken: "_s + map));
        for (const auto& [soort, bestand] : bestanden) {
            paden.emplace_back(bestand, bestand->bestandspad);
            bestand->bestandspad = map + u'/' + NsBestand::bestandsnaamUitPad(bestand->bestandspad);
            bestand->zetTerug();
        }
    }

private:
    const QString map;
    std::vector<std::pair<ClsBestandbasis*, QString>> paden;
};
} // namespace

// Always a ".kwsb", also when the tree was opened under its older extension.
QString ClsDatabase::doelpad() const
{
    return extensie.compare(u".kwsb"_s, Qt::CaseInsensitive) == 0 ? stamboompad : stamboommap + naam + u".kwsb"_s;
}

bool ClsDatabase::heeftStamboombestand() const
{
    return Bestandssysteem::bestaat(doelpad());
}

bool ClsDatabase::magBewaren() const
{
    if (!onvolledig && magWijzigen())
        return true;
    // The record files keep their contents to themselves now; what was packed would be empty.
    toonFout(onvolledig ? u"De stamboom is niet volledig gelezen en kan daarom niet bewaard worden."_s
                        : u"Kwistel staat in de alleen-lezen-modus. De stamboom kan nu niet bewaard worden."_s);
    return false;
}

bool ClsDatabase::pakIn(const QString& doel, bool isEigenBestand, const QString& eigenschappen)
{
    if (!magBewaren())
        return false;
    const bool eigen = geopend && (isEigenBestand || Bestandssysteem::zelfdeBestand(doel, stamboompad));
    QByteArray herkomst = eigen ? map->herkomst() : QByteArray(), nieuw;
    // While the tree file is replaced the work folder belongs to the old one and to the new one. Cut off here, it still
    // gives way to a file that somebody else put there afterwards.
    const auto wordtVervangen = [&](const QString& tijdelijk) {
        if (!eigen)
            return;
        if (herkomst.isEmpty()) // the user lets this save replace what another wrote
            herkomst = NsBestand::vingerafdruk(doel);
        nieuw = NsBestand::vingerafdruk(tijdelijk);
        map->zetHerkomst(herkomst + '\n' + nieuw);
    };
    const auto onthoud = qScopeGuard([&] {
        if (eigen)
            map->zetHerkomst(herkomst);
    });
    try {
        if (modus == ClsBestandbasis::inGeheugen)
            bewaarAlleBestanden();
        const bool gelukt =
            NsBestand::pakStamboomIn({header, static_cast<std::uint32_t>(personenlijst.aantalPersonen()),
                                      [this](eKwistelbestand soort) { return bestand(soort).bestandsgrootte(); },
                                      isEigenBestand, eigenschappen, true, wordtVervangen},
                                     NsBestand::mapUitPad(bestanden.begin()->second->bestandspad), naam, doel);
        if (gelukt && eigen)
            herkomst = nieuw;
        return gelukt;
    } catch (const Exception& fout) {
        meldBewaarfout(u"ClsDatabase::bewaar"_s, fout);
        return false;
    }
}

bool ClsDatabase::isWerkmapVerwijderd() const
{
    return geopend && map->isWeg() && heeftStamboombestand();
}

bool ClsDatabase::herstelWerkmap()
{
    const bool compleet = NsBestand::alleDeelbestandenAanwezig(werkmap, naam), isHeel = compleet && !map->isWeg();
    if (!geopend || onvolledig || !magWijzigen())
        return isHeel;
    if (map->isWeg() && NsBestand::stamboomInGebruik(stamboompad)) {
        zetOnvolledig(true); // the files under these names are those of the other session now
        toonInformatie(vertaald(u"Het bestand"_s) + u' ' + stamboompad + u' ' +
                       vertaald(u"is al in een andere Kwistel-sessie geopend"_s));
        return false;
    }
    try {
        if (const quint64 nu = Bestandssysteem::schijf(werkmap); !isHeel && nu != schijf) {
            // Another disk has come in the place of ours, where nobody would find the tree again; or ours was away.
            if (!compleet || !std::all_of(bestanden.begin(), bestanden.end(), [](const auto& ingang) {
                    return ingang.second->bestandsgrootte() == Bestandssysteem::grootte(ingang.second->bestandspad);
                })) {
                bewaarfout = vertaald(u"De schijf waarop de stamboom staat is weg. Sluit hem weer aan, of kies "
                                      "Bestand › Opslaan als en een andere plaats."_s);
                return false;
            }
            schijf = nu;
            map->laatLos();
            for (const auto& [soort, bestand] : bestanden)
                bestand->zetModus(bestand->modus); // lets go of the file, so that it is opened anew
            return map->neem();
        }
        if (!map->maakOpnieuw()) {
            bewaarfout = metReden(vertaald(u"Kan de volgende map niet maken: "_s) + werkmap);
            return false;
        }
        for (const auto& [soort, bestand] : bestanden)
            bestand->zetTerug();
        if (isHeel)
            return true;
    } catch (const Exception& fout) {
        meldBewaarfout(u"ClsDatabase::herstelWerkmap"_s, fout);
        return false;
    }
    Logboek::schrijfLogregel(u"De tijdelijke map was verdwenen en is opnieuw gemaakt"_s);
    return bewaarEigenschappen();
}

bool ClsDatabase::bewaar()
{
    bewaarfout.clear();
    bool gelukt = herstelWerkmap() && magBewaren();
    if (gelukt && map->isVervangen(doelpad())) { // the main window has asked; see ClsWerkmap::laatVervangen
        bewaarfout = vertaald(u"Het stamboombestand is intussen gewijzigd of vervangen."_s);
        gelukt = false;
    }
    gelukt = gelukt && bewaarEigenschappen() && pakIn(doelpad(), true);
    if (gelukt) {
        zetGewijzigd(false);
        overgenomen = false;
    } else {
        const QString melding = vertaald(u"Er is een fout opgetreden tijdens het bewaren."_s);
        toonFout(bewaarfout.isEmpty() ? melding : melding + u"\r\n\r\n"_s + bewaarfout);
    }
    bewaard = true;
    return gelukt;
}

bool ClsDatabase::bewaarEigenschappen()
{
    // They would count as unsaved work, and keep a folder that can never be saved in front of the tree file.
    return !onvolledig && bewaarEigenschappen(basispad + u".ini"_s);
}

bool ClsDatabase::bewaarEigenschappen(const QString& pad)
{
    try {
        NsEigenschappen::bewaar(pad);
        return true;
    } catch (const Exception& fout) {
        meldBewaarfout(u"ClsDatabase::bewaarEigenschappen"_s, fout);
        return false;
    }
}

bool ClsDatabase::bewaarAls(const QString& doel)
{
    if (!Bestandssysteem::zelfdeBestand(doel, stamboompad) && NsBestand::weigerOpenStamboom(doel))
        return false;
    // The properties as they are now, written beside the new file: the disk of the open tree may be full.
    const QString eigenschappen = NsBestand::vrijeNaam(doel + u"_ini"_s);
    const auto opruimen = qScopeGuard([&] {
        Bestandssysteem::zetAttributen(eigenschappen, Bestandssysteem::normaal);
        Bestandssysteem::verwijder(eigenschappen);
    });
    Noodmap noodmap(NsBestand::vrijeNaam(doel + u"_map"_s));
    if (!herstelWerkmap() && !onvolledig && magWijzigen() && !NsBestand::alleDeelbestandenAanwezig(werkmap, naam)) {
        try {
            noodmap.vul(bestanden);
        } catch (const Exception& fout) {
            meldBewaarfout(u"ClsDatabase::bewaarAls"_s, fout);
            toonFout(bewaarfout);
            return false;
        }
    }
    bewaarfout.clear();
    const bool gelukt = bewaarEigenschappen(eigenschappen) && pakIn(doel, false, eigenschappen);
    if (!bewaarfout.isEmpty())
        toonFout(bewaarfout);
    if (gelukt)
        for (const QString& eigenMap : EigenMappen::van(*this))
            EigenMappen::kies(doel, eigenMap);
    return gelukt;
}

bool ClsDatabase::nieuweStamboom(const QString& materiaalmap)
{
    if (!NsBestand::padLengteGeldig(stamboompad)) {
        toonFout(vertaald(u"Padnaam is te lang"_s) + u": "_s + stamboompad);
        return false;
    }
    if (!materiaalmap.isEmpty() && !NsBestand::padLengteGeldig(materiaalmap)) {
        toonFout(vertaald(u"Padnaam voor materiaal is te lang"_s) + u": "_s + materiaalmap);
        return false;
    }
    std::memset(static_cast<void*>(&header), 0, sizeof header);
    header.magic = ClsDatabaseHeader::magicHuidig;
    maakGuid();
    header.programmaversie = ClsKwistelVersie::vanProgramma().alsGetal();
    header.persoonslijstSortering = static_cast<std::uint32_t>(NsProgrammaSettings::PersonsList.Sort + 1);

    // What a crash left behind under this name belongs to another tree, and would come back as the new one.
    if (map->bestaat() && map->neem())
        ruimWerkmapOp();
    if (const ClsWerkmap::Gemaakt gemaakt = map->maak(); gemaakt != ClsWerkmap::Gemaakt::ja) {
        toonFout(gemaakt == ClsWerkmap::Gemaakt::bezet
                     ? stamboompad + vertaald(u" is momenteel geopend en kan niet overschreven worden."_s)
                     : metReden(vertaald(u"Kan geen stamboom maken in de map "_s) + stamboommap));
        return false;
    }
    bool gelukt = false;
    try {
        NsEigenschappen::standaardwaarden();
        NsEigenschappen::Waarden eigenschappen = NsEigenschappen::waarden;
        eigenschappen.Files = materiaalmap;
        NsEigenschappen::vervang(eigenschappen);
        NsEigenschappen::bewaar(basispad + u".ini"_s);
        zetBestandsnamen();
        bewaarfout.clear();
        gelukt = pakIn(doelpad(), true);
        if (!bewaarfout.isEmpty())
            toonFout(bewaarfout);
        EigenMappen::kies(stamboompad, materiaalmap);
    } catch (const Exception& fout) {
        Diagnose::uitzondering(u"ClsDatabase::nieuweStamboom"_s, fout);
        toonFout(fout.Message);
    }
    for (const auto& [soort, bestand] : bestanden)
        bestand->sluit();
    map->verwijder();
    return gelukt;
}

bool ClsDatabase::schrijfHeader()
{
    const QString pad = doelpad();
    const bool isBeschermd = (Bestandssysteem::attributen(pad) & Bestandssysteem::alleenLezen) != 0; // by its owner
    if (isBeschermd || controleerBestandsversie(pad) != 0 || map->isVervangen(pad)) // it is not ours to change
        return false;
    Bestandsstroom bestand(Bestandssysteem::canoniek(pad), Bestandsstroom::schrijven);
    if (isTestversie)
        header.vlaggen |= 1;
    else if (isRcVersie)
        header.vlaggen |= 2;
    // It tells how many persons the file holds, not how many there are in a tree that was closed without saving.
    ClsDatabaseHeader nu = header, opgeslagen;
    bestand.leesPrecies(&opgeslagen, sizeof opgeslagen);
    nu.persoonsaantal = opgeslagen.persoonsaantal;
    bestand.zoek(0);
    bestand.schrijfPrecies(&nu, sizeof nu);
    bestand.rondAf();
    return true;
}
