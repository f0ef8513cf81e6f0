/*
 * Holds the requests in a deque sorted by arrival number, with a multimap beside it from each
 * person to those numbers. Adding first decides whether the person must be asked for at all,
 * writes the text with its fingerprint, and then puts the entry at the back. Looking up goes from
 * person to number through the multimap, and from number to place by binary search. The two
 * containers must change together, so entries leave only through verwijder() and leeg().
 */
#include "online/clsOnlineWachtrij.h"
#include "database/recordbestanden.h"
#include "online/clsMyHeritageMatchApi.h"
#include "online/libjson.h"
#include "services/nsKwistel.h"

namespace
{
constexpr std::int16_t minutenVoorEersteAntwoord = 10;

// Why a person with a stored result must be asked for again; 0 when there is no reason.
int redenVoorVernieuwing(const ClsPersoon& persoon, const ClsMyHeritageMatchRecord& match, const QString& vingerafdruk)
{
    if (ClsDatum() > geefStempelNieuw(match).datum)
        return orVerlopen;
    if (match.instellingen != matchInstellingen())
        return orInstellingen;
    // Another fingerprint is not enough: the person must also have been changed since the result
    // was stamped. Equal stamps count as changed.
    if (geefVerzoekId(match) != vingerafdruk && geefStempelGewijzigd(match).vergelijk(persoon.wijzigingsstempel()) <= 0)
        return orGewijzigd;
    return 0;
}
} // namespace

void ClsOnlineWachtrij::koppel(ClsDatabase* nieuw)
{
    if (nieuw && nieuw == stamboom())
        return;
    // The old tree may be gone by now, so it is only written to when stamboom() still vouches for
    // it.
    if (stamboom())
        boom->onlineWachtrij = nullptr;
    leeg();
    geopendeResultaatpaginas.clear();
    onlineVerzoeknummer = 1;
    boom = nieuw;
    if (boom)
        boom->onlineWachtrij = this;
}

ClsDatabase* ClsOnlineWachtrij::stamboom() const
{
    // The order matters: boom is followed only after it has proved to be the open tree.
    return boom && boom == Database && boom->onlineWachtrij == this ? boom : nullptr;
}

bool ClsOnlineWachtrij::staatOpen() const
{
    return stamboom() && boom->onlineActief && !onlineLigtStil() && onlineVerzoekenToegestaan();
}

bool ClsOnlineWachtrij::schrijfTekst(ClsVuskoEntry& verzoek) const
{
    // The privacy filter is off in this scope, so magVersturen() has to decide who may be sent.
    // The caller must have checked that a tree is linked. On false the entry keeps its old text.
    const Privacystatus::Wacht heleRecords(pfsNietToepassen);
    ClsMyHeritageMatchApi api(*boom);
    const ClsPersoon persoon = boom->geefPersoon(verzoek.persoonId);
    if (!api.magVersturen(verzoek.persoonId) || !api.vulNamen(persoon).heeftAchternaam())
        return false;
    verzoek.verzoekTekst = api.verzoekJson(verzoek.persoonId).toUtf8();
    verzoek.vingerafdruk = md5Hex(verzoek.verzoekTekst.constData());
    verzoek.omschrijving = boom->geefPersoonOmschrijving(persoon, false, false);
    return true;
}

bool ClsOnlineWachtrij::isActueel(const ClsVuskoEntry& verzoek) const
{
    // Works on a copy, so that the queued entry keeps the text and fingerprint it was sent with.
    ClsVuskoEntry nu = verzoek;
    return schrijfTekst(nu) && nu.vingerafdruk == verzoek.vingerafdruk;
}

bool ClsOnlineWachtrij::berekenOnlineVerzoek(ClsVuskoEntry& verzoek, int reden, bool forceer)
{
    const Privacystatus::Wacht heleRecords(pfsNietToepassen);
    const ClsPersoon persoon = boom->geefPersoon(verzoek.persoonId);
    if (reden == 0 || (!forceer && persoon.heeftOnlineFout()) || !schrijfTekst(verzoek))
        return false;
    ClsMyHeritageMatchRecord match = boom->leesMatchRecord(verzoek.persoonId, dienstMyHeritage);
    // A person without a record gets one at once, before anything is sent, and the reason becomes
    // orNieuw whatever the caller gave.
    if (match.persoonId == 0) {
        match.persoonId = verzoek.persoonId;
        match.dienst = dienstMyHeritage;
        stempelMatch(match, 0, 0, minutenVoorEersteAntwoord);
        boom->voegMatchRecordToe(match);
        verzoek.reden = orNieuw;
        return true;
    }
    verzoek.stempel = geefStempelNieuw(match);
    // These three reasons stand as given. Another one is only a suggestion: orVerlopen for a
    // result that is still in date but has other settings becomes orInstellingen, and without any
    // reason no request follows.
    const bool staatVast = reden == orGeforceerd || reden == orGewijzigd || reden == orNieuw;
    verzoek.reden = staatVast ? reden : redenVoorVernieuwing(persoon, match, verzoek.vingerafdruk);
    return verzoek.reden != 0;
}

bool ClsOnlineWachtrij::voegToeAanVerzameling(std::uint32_t persoonId, int reden, int soort, bool forceer)
{
    const std::uint32_t plaats = positie(persoonId);
    // A queued person is refused, unless the person was changed and the earliest entry is not
    // being handled yet.
    if (plaats && (reden != orGewijzigd || rij[plaats - 1].inBehandeling))
        return false;
    ClsVuskoEntry verzoek;
    verzoek.persoonId = persoonId;
    verzoek.soort = soort;
    if (!berekenOnlineVerzoek(verzoek, reden, forceer))
        return false;
    // Done after the new entry was approved, so a refusal leaves the old one in place. An entry of
    // another soort stays, which is why a person can be queued more than once.
    if (const std::uint32_t eerder = positie(persoonId); eerder && rij[eerder - 1].soort == soort)
        verwijder(rij[eerder - 1].aankomst);
    verzoek.volgnummer = onlineVerzoeknummer;
    // Numbers only rise and entries join at the back; the binary search in plaatsVan() relies on
    // that.
    verzoek.aankomst = ++laatsteAankomst;
    aankomsten.emplace(persoonId, verzoek.aankomst);
    rij.push_back(std::move(verzoek));
    return true;
}

bool ClsOnlineWachtrij::voegToe(std::uint32_t persoonId, int reden, int soort, bool forceer)
{
    if (!staatOpen() || !voegToeAanVerzameling(persoonId, reden, soort, forceer))
        return false;
    ++onlineVerzoeknummer;
    return true;
}

void ClsOnlineWachtrij::voegToeMetFamilie(std::uint32_t persoonId, int reden, bool forceer)
{
    if (!staatOpen())
        return;
    ClsPersoonKoppelingen ouders, partners, kinderen, gezin;
    boom->zoekGekoppeldePersonen(persoonId, ktOuder, false, ouders);
    boom->zoekGekoppeldePersonen(persoonId, ktPartner, false, partners);
    boom->zoekGekoppeldePersonen(persoonId, ktKind, false, kinderen);
    boom->zoekBroersEnZusters(ouders, gezin, false);
    const ClsIndexbestand::Uitstel eenKeerSchrijven(boom->matchIndex);
    bool toegevoegd = voegToeAanVerzameling(persoonId, reden, ovZelf, forceer);
    // With |= each relative is still tried after the first success; || would stop there.
    for (const auto& [verwanten, soort] : {std::pair(&ouders, ovOuder), std::pair(&partners, ovPartner),
                                           std::pair(&kinderen, ovKind), std::pair(&gezin, ovBroerOfZus)})
        for (const ClsPersoonKoppeling& verwant : *verwanten)
            if (verwant.persoon.idGet() != persoonId)
                toegevoegd |= voegToeAanVerzameling(verwant.persoon.idGet(), reden, soort, forceer);
    if (toegevoegd)
        ++onlineVerzoeknummer;
}

void ClsOnlineWachtrij::vraagGeopendePaginasOpnieuw()
{
    // The list is emptied first and then walked backwards, the page opened last going first.
    const auto personen = std::exchange(geopendeResultaatpaginas, {});
    for (auto id = personen.rbegin(); id != personen.rend(); ++id)
        voegToe(*id, orGewijzigd, ovGevraagd, false);
}

std::size_t ClsOnlineWachtrij::plaatsVan(std::uint64_t aankomst) const
{
    // Gives the first place whose number is not lower. With 3, 5 and 9 in the queue, 5 gives 1, 6
    // gives 2 and 10 gives 3, the size.
    const auto isEerder = [&](const ClsVuskoEntry& verzoek) { return verzoek.aankomst < aankomst; };
    return std::size_t(std::partition_point(rij.begin(), rij.end(), isEerder) - rij.begin());
}

std::uint32_t ClsOnlineWachtrij::positie(std::uint32_t persoonId) const
{
    const auto [begin, einde] = aankomsten.equal_range(persoonId);
    // Places count from 1, because 0 means not queued.
    return begin == einde ? 0 : std::uint32_t(plaatsVan(begin->second) + 1);
}

ClsVuskoEntry* ClsOnlineWachtrij::zoek(std::uint64_t aankomst)
{
    const std::size_t plaats = plaatsVan(aankomst);
    // The number is compared again, since plaatsVan() gives a neighbour when the entry has left.
    return plaats < rij.size() && rij[plaats].aankomst == aankomst ? &rij[plaats] : nullptr;
}

void ClsOnlineWachtrij::verwijder(std::uint64_t aankomst)
{
    const ClsVuskoEntry* verzoek = zoek(aankomst);
    if (!verzoek)
        return;
    // The multimap goes first: verzoek points into rij and is no longer valid after the erase
    // there.
    const auto [begin, einde] = aankomsten.equal_range(verzoek->persoonId);
    aankomsten.erase(std::find_if(begin, einde, [&](const auto& paar) { return paar.second == aankomst; }));
    rij.erase(rij.begin() + std::ptrdiff_t(plaatsVan(aankomst)));
}

bool ClsOnlineWachtrij::verwijderPersoon(std::uint32_t persoonId)
{
    const bool wachtte = positie(persoonId) != 0;
    while (const std::uint32_t plaats = positie(persoonId))
        verwijder(rij[plaats - 1].aankomst);
    return wachtte;
}

void ClsOnlineWachtrij::leeg()
{
    // laatsteAankomst runs on, so a number from before can't match a later entry.
    rij.clear();
    aankomsten.clear();
}
