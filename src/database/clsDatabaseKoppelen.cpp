/*
 * Links parents, children and partners, corrects such links and undoes them, while keeping to the
 * rules of a family. Linking a parent and a child goes through Ouderkoppeling, which first refuses
 * or asks and then writes. A relation id, here often called `gezin`, ties the links of a child to
 * those of its parents; it has an entry in relatieIndex when it belongs to a couple, and none when
 * it merely holds together the children of one parent. Most steps hand the persons concerned to
 * voegOnlineVerzoekToeMetFamilie after the links are written.
 */
#include "database/boomvensters.h"
#include "database/gezinnen.h"
#include "database/koppelen.h"
#include "database/onlineWachtrij.h"
#include "database/recordbestanden.h"
#include "database/records/clsPersoonNieuw.h"
#include "database/stappen.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include <optional>

using namespace Qt::StringLiterals;

// The rules of a family: a child has one biological father, one biological mother and no more than two biological
// parents; it belongs to the relation of those two, who are partners.

namespace
{
// Any answer other than yes counts as no.
bool vraag(const QString& text)
{
    return stelVraag(text) == Antwoord::ja;
}

// Seen from the parent, who is id1. The last field is the place in the order, for which the id of
// the child serves.
ClsKoppelingRecord kindkoppeling(std::uint32_t ouderId, std::uint32_t kindId, std::uint32_t relatieId, int soort)
{
    return {ouderId, kindId, ktKind, relatieId, soort, 0, kindId};
}

ClsPersoonKoppelingen kinderenVan(const ClsDatabase& boom, const ClsPersoon& ouder)
{
    ClsPersoonKoppelingen kinderen;
    boom.zoekGekoppeldePersonen(ouder.idGet(), ktKind, ouder.kinderenGesorteerdGet(), kinderen);
    return kinderen;
}

// The order follows the person's own setting. The partner row that koppelOuderEnKind receives
// counts in this list.
ClsPersoonKoppelingen partnersVan(const ClsDatabase& boom, const ClsPersoon& persoon)
{
    ClsPersoonKoppelingen partners;
    boom.zoekGekoppeldePersonen(persoon.idGet(), ktPartner, persoon.partnersGesorteerdGet(), partners);
    return partners;
}

// As stored, with its reliability and place.
std::optional<ClsKoppelingRecord> biologischeKoppeling(const ClsDatabase& boom, std::uint32_t ouderId,
                                                       std::uint32_t kindId)
{
    const ClsKoppelingRecord eerste = boom.zoekKoppeling(ouderId, kindId, ktKind); // the smallest kind comes first
    // Two persons can have links of several kinds. As the first has the smallest kind, another
    // kind here means that there is no biological link; id1 is 0 when there is no link at all.
    if (eerste.id1 == 0 || eerste.subsoort != ksBiologisch)
        return std::nullopt;
    return eerste;
}

// The biological parent beside this one: the mother, else the father, else one of unknown sex.
std::uint32_t andereOuder(const ClsDatabase& boom, std::uint32_t kindId, std::uint32_t ouderId)
{
    ClsPersoonKoppelingen ouders;
    boom.zoekOudersVanSoort(kindId, ouders, ksBiologisch);
    // The sex is the outer loop, so that a mother goes before a father however the parents are
    // ordered. 0 when there is no other parent.
    for (const unsigned geslacht : {gsVrouw, gsMan, gsOnbekend})
        for (const ClsPersoonKoppeling& ouder : ouders)
            if (ouder.persoon.idGet() && ouder.persoon.idGet() != ouderId && ouder.persoon.geslachtGet() == geslacht)
                return ouder.persoon.idGet();
    return 0;
}

bool heeftTweeOuders(const ClsDatabase& boom, std::uint32_t kindId)
{
    return boom.telOudersVanSoort(kindId, ksBiologisch) >= 2;
}

bool isOuder(const ClsDatabase& boom, std::uint32_t ouderId, std::uint32_t kindId, int soort)
{
    // Looks from the child's side, where the parent is id2 and the type is ktOuder.
    const auto links = boom.koppelingenVan(kindId);
    return std::any_of(links.begin(), links.end(), [&](const ClsKoppelingRecord& link) {
        return link.id2 == ouderId && link.type == ktOuder && link.subsoort == soort;
    });
}

// Nobody becomes his own ancestor. Somebody who isn't stored yet has no family.
bool stamtAfVan(const ClsDatabase& boom, std::uint32_t persoonId, std::uint32_t voorouderId)
{
    return persoonId && voorouderId && bloedlijn(boom, persoonId, ktOuder).contains(voorouderId);
}

bool weigerKringloop(const ClsDatabase& boom, const ClsPersoon& ouder, const ClsPersoon& kind)
{
    // With A as a parent of B, B can't become a parent of A: B descends from A.
    if (!stamtAfVan(boom, ouder.idGet(), kind.idGet()))
        return false;
    toonInformatie(u"De ouder stamt af van het kind."_s);
    return true;
}

bool isRelatie(const ClsDatabase& boom, std::uint32_t gezin)
{
    // Tells the relation of a couple from a number that only children share.
    return boom.relatieIndex.zoekPositie(ClsRelatieIndexRecord(gezin)) >= 0;
}

// The first relation of a tree is number 1, unless children or pictures of one that was removed still have that number.
std::uint32_t idVoorPaar(ClsDatabase& boom)
{
    return boom.relatieIndex.aantal() || relatienummersInGebruik(boom, 1).contains(1) ? boom.nieuwRelatieId() : 1;
}

// `was`: the link that is corrected. Without it one as step or foster parent is: nobody is both.
void maakBiologischeOuder(ClsDatabase& boom, std::uint32_t ouderId, std::uint32_t kindId, std::uint32_t gezin,
                          std::optional<ClsKoppelingRecord> was = {})
{
    // Takes the first such link and leaves a link that the caller named alone.
    for (const ClsKoppelingRecord& link : boom.koppelingenVan(ouderId))
        if (!was && link.id2 == kindId && link.type == ktKind && (link.subsoort == ksPleeg || link.subsoort == ksStief))
            was = link;
    if (!was) {
        boom.voegKoppelingToe(kindkoppeling(ouderId, kindId, gezin, ksBiologisch));
        return;
    }
    // Starts from a copy of the old link, so that its reliability and place survive; only the kind
    // and the family change.
    ClsKoppelingRecord nieuw = *was;
    nieuw.subsoort = ksBiologisch;
    nieuw.relatieId = gezin;
    boom.vervangKoppeling(*was, nieuw);
}

constexpr int viaKind = 5; // the kind of a partner link that came about through a child

// Nobody may see such a couple any more when that child turns out to have other parents. It stays when anything else is
// known of the two.
void vergeetPaarViaKind(ClsDatabase& boom, std::uint32_t a, std::uint32_t b)
{
    const auto vanA = boom.koppelingenVan(a), vanB = boom.koppelingenVan(b);
    for (const ClsKoppelingRecord& paar : vanA) {
        // voegBijOuder writes these links with reliability 0. Another value was filled in later,
        // so something is known of the couple.
        if (paar.type != ktPartner || paar.id2 != b || paar.subsoort != viaKind || paar.betrouwbaarheid != 0)
            continue;
        ClsRelatieRecord relatie(paar.relatieId);
        boom.leesRelatie(paar.relatieId, a, b, relatie, false);
        // `persoon1` shows that the record was really read: one that couldn't be read must not
        // pass for an empty one.
        const bool isLeeg = relatie.persoon1 && relatie.typeGet() == rvOnbekend && relatie.aantalIngevuldeVelden() == 0;
        // What still holds the two together: a link of `a`, other than to a partner, that bears
        // the number of this relation, or a child that `b` has too. Such a child counts even when
        // its link has another number, so a shared foster child is enough.
        const auto verbindt = [&](const ClsKoppelingRecord& link) {
            return link.type != ktPartner &&
                   (link.relatieId == paar.relatieId ||
                    (link.type == ktKind && std::any_of(vanB.begin(), vanB.end(), [&](const auto& ander) {
                         return ander.type == ktKind && ander.id2 == link.id2;
                     })));
        };
        // Pictures of a relation refer to it by number, and would be left with one that no longer
        // exists.
        const auto fotos = boom.materiaalkoppelingen.leesAlle();
        const auto hoortErbij = [&](const ClsMateriaalJoinRecord& foto) {
            return isRelatiegebeurtenis(foto.MateriaalGebeurtenis) && foto.GebeurtenisId == paar.relatieId;
        };
        if (isLeeg && std::none_of(vanA.begin(), vanA.end(), verbindt) &&
            std::none_of(fotos.begin(), fotos.end(), hoortErbij))
            boom.ontkoppelPartner(paar);
    }
}

// The man first, also in the record of the relation.
void bewaarNieuweRelatie(ClsDatabase& boom, const ClsPersoon& persoon, std::uint32_t partnerId, std::uint32_t relatieId,
                         unsigned vorm)
{
    // Somebody of unknown sex who is `persoon` takes the first place, as a man does.
    ClsRelatieRecord relatie(relatieId);
    relatie.persoon1 = persoon.geslachtGet() != gsVrouw ? persoon.idGet() : partnerId;
    relatie.persoon2 = persoon.geslachtGet() != gsVrouw ? partnerId : persoon.idGet();
    relatie.typeSet(vorm);
    boom.voegRelatieToe(relatie, true);
}

// One biological parent and one child that become each other's. First what forbids it and the questions, then the
// writes.
class Ouderkoppeling
{
public:
    // Both may still be without an id.
    Ouderkoppeling(ClsDatabase& boom, const ClsPersoon& ouder, const ClsPersoon& kind)
        : boom(boom), ouder(ouder), kind(kind), partners(partnersVan(boom, ouder))
    {
    }

    // A parent of unknown sex counts as a father, but not when the child corrects who his parents are.
    bool isToegestaan(bool vanuitKind = false) const
    {
        const auto weiger = [](const QString& text) {
            toonInformatie(text);
            return false;
        };
        const std::uint32_t kindId = kind.idGet();
        const bool isAlOuder = isOuder(boom, ouder.idGet(), kindId, ksBiologisch); // of unknown sex
        // A parent of unknown sex is tested against the father when he is added from the parent's
        // side. From the child's side he passes that test, unless he is a biological parent of
        // this child already.
        const bool alsVader = ouder.geslachtGet() == gsMan || (ouder.geslachtGet() == gsOnbekend && !vanuitKind);
        if (ouder.geslachtGet() != gsVrouw && (isAlOuder || (alsVader && boom.geefBiologischeVader(kindId))))
            return weiger(u"Er is al een biologische vader aanwezig."_s);
        if (ouder.geslachtGet() == gsVrouw && boom.geefBiologischeMoeder(kindId))
            return weiger(u"Er is al een biologische moeder aanwezig."_s);
        // The tests above look at the father or the mother separately; this one keeps the total at
        // two, whatever the sexes are.
        if (heeftTweeOuders(boom, kindId))
            return weiger(u"Er zijn al twee biologische ouders aanwezig."_s);
        return true;
    }

    // Offers a partner of the new parent as the other parent.
    void vraagPartner(const ClsPersoonKoppeling& partner)
    {
        QString text = vertaald(u"Ook koppelen aan "_s) + boom.naamVanPersoon(partner.persoon);
        if (partner.koppeling.subsoort == rvGeenRelatie)
            text += vertaald(u" (de partner van "_s) + boom.naamVanPersoon(ouder) + u')';
        // The address is kept, so `partner` has to be an element of `partners` and not a copy.
        if (vraag(text + u'?'))
            tweedeOuder = &partner;
    }

    void vraagEenVanDePartners()
    {
        // One candidate is offered at once by name. With more of them the user first says whether
        // he wants a second parent at all and then picks from a list. Without candidates nothing
        // is asked.
        std::vector<const ClsPersoonKoppeling*> kandidaten;
        QStringList namen;
        for (const ClsPersoonKoppeling& partner : partners)
            if (kanOuderZijn(partner)) {
                kandidaten.push_back(&partner);
                namen << boom.naamVanPersoon(partner.persoon);
            }
        if (kandidaten.size() == 1)
            return vraagPartner(*kandidaten.front());
        if (kandidaten.empty() ||
            !vraag(vertaald(u"Ook koppelen aan een van de partners van "_s) + boom.naamVanPersoon(ouder) + u'?'))
            return;
        // `kandidaten` and `namen` are filled side by side, so a row in the window is an index in
        // both. When several rows are chosen the last one counts; none leaves the child with one
        // parent.
        const std::vector<int> gekozen = boomvensters().kiesPersonen(vertaald(u"Tweede ouder selecteren"_s), namen);
        if (!gekozen.empty())
            tweedeOuder = kandidaten.at(std::size_t(gekozen.back()));
    }

    // The child has its other parent already: the new one joins them.
    void voegBijOuder(std::uint32_t anderId, const ClsPersoonKoppeling* gekozenPartner)
    {
        const std::uint32_t kindId = kind.idGet();
        // Here the ids are needed, so both persons have to be stored by now.
        const ClsPersoonKoppeling* partner = zoekPartner(anderId);
        ClsKoppelingRecord vanAnder = biologischeKoppeling(boom, anderId, kindId).value_or(ClsKoppelingRecord());
        if (partner) {
            // Who married the same partner twice has two relations, say 4 and 9. The row that the
            // user came from decides which one gets the child; without it zoekPartner does.
            gezin = (gekozenPartner ? gekozenPartner : partner)->koppeling.relatieId;
        } else {
            // The family that the child already has becomes the relation, unless other partners have that one, or other
            // children, who would become those of the new parent.
            const auto links = boom.koppelingenVan(anderId);
            // A mother has a child under number 12, and no relation has that number: then 12
            // becomes the relation of the new couple. When a brother is under 12 as well, the
            // couple gets a new number and he stays with his mother alone.
            const bool vrij = vanAnder.relatieId && !isRelatie(boom, vanAnder.relatieId) &&
                              std::none_of(links.begin(), links.end(), [&](const ClsKoppelingRecord& link) {
                                  return link.relatieId == vanAnder.relatieId && link.id2 != kindId;
                              });
            gezin = vrij ? vanAnder.relatieId : boom.nieuwRelatieId();
            // The record of the relation is written only after the link has succeeded, so that a
            // refused link leaves no relation behind. `viaKind` lets vergeetPaarViaKind recognise
            // the couple later on.
            if (boom.voegKoppelingToe({ouder.idGet(), anderId, ktPartner, gezin, viaKind, 0, kindId}))
                bewaarNieuweRelatie(boom, ouder, anderId, gezin, rvOnbekend);
            gewijzigd.insert(anderId);
        }
        // Moves the link with the other parent to the couple's family, so that both links of the
        // child bear the same number. An id1 of 0 means that there was no such link.
        if (vanAnder.id1 && vanAnder.relatieId != gezin)
            boom.wijzigGezinVanKind(vanAnder, gezin);
        if (!partner) // they may have been a couple before
            voegGezamenlijkeKinderenBijRelatie(boom, ouder.idGet(), anderId);
    }

    // The last step, for which both persons need their id. The family is that of the second parent
    // the user agreed to, else the one that voegBijOuder found, else one for this parent alone.
    // `gecorrigeerd` is the link that has to become biological, when there is one.
    void voltooi(std::optional<ClsKoppelingRecord> gecorrigeerd = {})
    {
        if (tweedeOuder) {
            gezin = tweedeOuder->koppeling.relatieId;
            maakBiologischeOuder(boom, tweedeOuder->persoon.idGet(), kind.idGet(), gezin);
            gewijzigd.insert(tweedeOuder->persoon.idGet());
        }
        if (gezin == 0)
            gezin = gezinZonderTweedeOuder();
        maakBiologischeOuder(boom, ouder.idGet(), kind.idGet(), gezin, gecorrigeerd);
        // Collected first and reported after the links have been written, each person once.
        gewijzigd.insert({ouder.idGet(), kind.idGet()});
        for (const std::uint32_t id : gewijzigd)
            boom.voegOnlineVerzoekToeMetFamilie(id, orGewijzigd);
    }

    const ClsPersoonKoppeling* partnerOpRij(int rij) const
    {
        // A row outside the list, such as -1, means that no partner was chosen.
        return rij >= 0 && rij < partners.size() ? &partners[rij] : nullptr;
    }
    bool kanOuderZijn(const ClsPersoonKoppeling& partner) const
    {
        // Equal sexes are refused, so of two persons of unknown sex the one isn't offered beside
        // the other. A partner who descends from the child would close a circle.
        return !partner.persoon.kinderloosGet() && partner.persoon.geslachtGet() != ouder.geslachtGet() &&
               !stamtAfVan(boom, partner.persoon.idGet(), kind.idGet());
    }

private:
    // An ordinary partner link before one that came about through a child.
    const ClsPersoonKoppeling* zoekPartner(std::uint32_t id) const
    {
        // The first link found stays, unless it is no ordinary one and a later one is. Of two
        // ordinary links the first wins.
        const ClsPersoonKoppeling* gevonden = nullptr;
        for (const ClsPersoonKoppeling& partner : partners)
            if (partner.persoon.idGet() == id && (!gevonden || (gevonden->koppeling.subsoort != ksBiologisch &&
                                                                partner.koppeling.subsoort == ksBiologisch)))
                gevonden = &partner;
        return gevonden;
    }

    // The children whom somebody has alone are one family.
    std::uint32_t gezinZonderTweedeOuder() const
    {
        // Looks for a biological child whose number belongs to no couple and that has no second
        // biological parent. When such a child is under 15 the new one gets 15 too; without one a
        // new number starts the family.
        for (const ClsPersoonKoppeling& ander : kinderenVan(boom, ouder))
            if (ander.koppeling.subsoort == ksBiologisch && !isRelatie(boom, ander.koppeling.relatieId) &&
                boom.telOudersVanSoort(ander.persoon.idGet(), ksBiologisch) == 1)
                return ander.koppeling.relatieId;
        return boom.nieuwRelatieId();
    }

    ClsDatabase& boom;
    // References, not copies: koppelOuderEnKind gives new persons their id after this object has
    // been made, and the writing steps have to see it.
    const ClsPersoon &ouder, &kind;
    // Read once, when the object is made; a partner link added later isn't in it.
    const ClsPersoonKoppelingen partners;
    const ClsPersoonKoppeling* tweedeOuder = nullptr; // of `partners`, as the user answered
    std::uint32_t gezin = 0;                          // relation id
    std::set<std::uint32_t> gewijzigd;
};

// No longer the couple's, nor one family with brothers and sisters who still have both.
void zetApart(ClsDatabase& boom, const ClsKoppelingRecord& kindkoppeling)
{
    boom.wijzigGezinVanKind(kindkoppeling, boom.nieuwRelatieId());
}

bool leesOuderEnKind(const ClsDatabase& boom, const TeKoppelen& wieOuder, const TeKoppelen& wieKind, ClsPersoon& ouder,
                     ClsPersoon& kind)
{
    // A new person is taken as given and passes without an id. A stored one has to be found by
    // his, else the user is told and the linking stops.
    const auto lees = [&](const TeKoppelen& wie, ClsPersoon& persoon, const QString& geen) {
        persoon = wie.nieuw ? *wie.nieuw : boom.geefPersoon(wie.id);
        if (!wie.nieuw && persoon.idGet() == 0)
            toonInformatie(geen);
        return wie.nieuw || persoon.idGet() != 0;
    };
    // When the parent is missing the child isn't looked up, so one message appears and not two.
    return lees(wieOuder, ouder, u"Ouder niet gevonden"_s) && lees(wieKind, kind, u"Kind niet gevonden"_s);
}
} // namespace

// `voegOuderToe` tells from which side the user came: true adds a parent to the child and offers
// the partners of that parent, false adds a child to the parent and uses `partnerrij`. False is
// returned when a person is missing, something forbids the link or a person can't be stored.
bool koppelOuderEnKind(ClsDatabase& boom, const TeKoppelen& wieOuder, std::uint32_t andereOuderId, int partnerrij,
                       const TeKoppelen& wieKind, int soort, bool voegOuderToe)
{
    ClsPersoon ouder, kind;
    if (!leesOuderEnKind(boom, wieOuder, wieKind, ouder, kind))
        return false;
    if (ouder.idGet() == kind.idGet()) {
        toonInformatie(u"Ouder en kind zijn gelijk"_s);
        return false;
    }
    if (weigerKringloop(boom, ouder, kind))
        return false;
    // Called only after the refusals and questions, so that a link that is turned down leaves no
    // new person in the tree.
    const auto bewaar = [&] {
        for (const auto& [wie, persoon] : {std::pair{&wieOuder, &ouder}, {&wieKind, &kind}})
            if (wie->nieuw) {
                // The id goes to the local person, to whom Ouderkoppeling refers, and to the one
                // of the caller. An id of 0 means that storing failed, and then nothing is linked.
                persoon->idSet(boom.voegPersoonToe(*persoon));
                wie->nieuw->idSet(persoon->idGet());
            }
        return ouder.idGet() && kind.idGet();
    };
    // For other kinds the limit of two parents doesn't hold. They get a family number of their
    // own, and a link that exists already is left as it is and counts as success.
    if (soort != ksBiologisch) {
        if (!bewaar())
            return false;
        if (!isOuder(boom, ouder.idGet(), kind.idGet(), soort))
            boom.voegKoppelingToe(kindkoppeling(ouder.idGet(), kind.idGet(), boom.nieuwRelatieId(), soort));
        return true;
    }
    Ouderkoppeling koppeling(boom, ouder, kind);
    if (!koppeling.isToegestaan())
        return false;
    const ClsPersoonKoppeling* const gekozen = voegOuderToe ? nullptr : koppeling.partnerOpRij(partnerrij);
    // When the child has another biological parent already there is nothing to ask: the new one
    // joins that parent. Only without one is a partner offered.
    const std::uint32_t ander = andereOuder(boom, kind.idGet(), ouder.idGet());
    if (!ander && voegOuderToe)
        koppeling.vraagEenVanDePartners();
    else if (!ander && gekozen && koppeling.kanOuderZijn(*gekozen))
        koppeling.vraagPartner(*gekozen);
    if (!bewaar())
        return false;
    // The chosen row counts only when it is about this other parent; otherwise voegBijOuder finds
    // the relation by itself.
    if (ander)
        koppeling.voegBijOuder(ander, ander == andereOuderId ? gekozen : nullptr);
    koppeling.voltooi();
    return true;
}

void ClsDatabase::koppelOuder(std::uint32_t ouderId, std::uint32_t andereOuderId, std::uint32_t kindId, int soort)
{
    // The row 0 has no meaning here: with `voegOuderToe` true it isn't looked at.
    koppelOuderEnKind(ouderId, andereOuderId, 0, kindId, soort, true);
}

void ClsDatabase::koppelKind(std::uint32_t ouderId, std::uint32_t andereOuderId, int partnerrij, std::uint32_t kindId,
                             int soort)
{
    koppelOuderEnKind(ouderId, andereOuderId, partnerrij, kindId, soort, false);
}

void ClsDatabase::koppelOuderEnKind(std::uint32_t ouderId, std::uint32_t andereOuderId, int partnerrij,
                                    std::uint32_t kindId, int soort, bool voegOuderToe)
{
    ::koppelOuderEnKind(*this, ouderId, andereOuderId, partnerrij, kindId, soort, voegOuderToe);
}

// The partner has to be stored already. An unknown person, or somebody linked to himself, ends it
// without a message.
void ClsDatabase::koppelPartner(std::uint32_t huidigePersoonId, const ClsPersoonNieuw& nieuw)
{
    const ClsPersoon huidige = geefPersoon(huidigePersoonId);
    const std::uint32_t partnerId = nieuw.persoon.idGet();
    if (huidige.idGet() == 0 || partnerId == 0 || partnerId == huidigePersoonId)
        return;
    const std::uint32_t relatieId = idVoorPaar(*this);
    // The new partner comes last: after two others he gets place 3.
    const auto volgorde = static_cast<std::uint32_t>(partnersVan(*this, huidige).size() + 1);
    const ClsKoppelingRecord koppeling(huidigePersoonId, partnerId, ktPartner, relatieId, 0, 0, volgorde);
    // No record of a relation without the link that belongs to it.
    if (voegKoppelingToe(koppeling))
        bewaarNieuweRelatie(*this, huidige, partnerId, relatieId, nieuw.soort);
    voegGezamenlijkeKinderenBijRelatie(*this, huidigePersoonId, partnerId); // of an earlier relation that was removed
    // Asked in both directions, since either of the two may bring children who lack the other as a
    // parent.
    vraagBiologischeOuderVanKinderen(huidigePersoonId, partnerId, koppeling);
    vraagBiologischeOuderVanKinderen(partnerId, huidigePersoonId, koppeling);
}

void ClsDatabase::vraagBiologischeOuderVanKinderen(std::uint32_t a, std::uint32_t b,
                                                   const ClsKoppelingRecord& partnerkoppeling)
{
    const ClsPersoon ouder = geefPersoon(a), partner = geefPersoon(b);
    // A partner of unknown sex is treated as a father.
    const bool isMoeder = partner.geslachtGet() == gsVrouw;
    // Who holds the place that `b` would take; 0 when it is free. If `b` descends from the child,
    // any id other than 0 will do to keep him out, and that of the parent serves.
    const auto ouderAlsPartner = [&](std::uint32_t kindId) {
        if (stamtAfVan(*this, b, kindId)) // or is that child, chosen by mistake
            return ouder.idGet();
        return isMoeder ? geefBiologischeMoeder(kindId) : geefBiologischeVader(kindId);
    };
    const ClsPersoonKoppelingen kinderen = kinderenVan(*this, ouder);
    // With no child that has a free place there is no question. That includes a person without
    // children, for whom all_of gives true.
    if (std::all_of(kinderen.begin(), kinderen.end(),
                    [&](const auto& kind) { return ouderAlsPartner(kind.persoon.idGet()) != 0; }))
        return;
    const QString na = isMoeder ? u" aan wie nog geen biologische moeder is gekoppeld?"_s
                                : u" aan wie nog geen biologische vader is gekoppeld?"_s;
    const QString midden =
        isMoeder ? u" de biologische moeder van die kinderen van "_s : u" de biologische vader van die kinderen van "_s;
    if (!vraag(vertaald(u"Is "_s) + naamVanPersoon(partner) + vertaald(midden) + naamVanPersoon(ouder) + vertaald(na)))
        return;
    for (const ClsPersoonKoppeling& kind : kinderen) {
        const std::uint32_t kindId = kind.persoon.idGet();
        const int soort = kind.koppeling.subsoort;
        // It may have somebody else for a mother or father, or have been adopted by both.
        if (heeftTweeOuders(*this, kindId) || ouderAlsPartner(kindId) || isBiologischKind(b, kindId) ||
            isOuder(*this, b, kindId, soort))
            continue;
        // The partner becomes the same kind of parent as the first one is: a foster child of `a`
        // becomes one of `b`, under a number of its own.
        if (soort != ksBiologisch) {
            voegKoppelingToe(kindkoppeling(b, kindId, nieuwRelatieId(), soort));
            continue;
        }
        // First the new link of `b`, then the existing one of `a`, so that the child is under the
        // relation of the couple with both.
        maakBiologischeOuder(*this, b, kindId, partnerkoppeling.relatieId);
        wijzigGezinVanKind(kind.koppeling, partnerkoppeling.relatieId);
    }
}

// `rij`: of the child in the list of the current person; -1 when the current person is the child.
void ClsDatabase::ontkoppelOuderEnKind(std::uint32_t ouderId, int rij, std::uint32_t kindId,
                                       const ClsPersoonKoppeling& ingang)
{
    ClsPersoon ouder, kind;
    if (!leesOuderEnKind(*this, ouderId, kindId, ouder, kind))
        return;
    const auto woord = [](const QString& tekst) { return vertaald(tekst) + u' '; };
    const QString alsOuder = woord(u"ouder"_s) + naamVanPersoon(ouder),
                  alsKind = woord(u"kind"_s) + naamVanPersoon(kind);
    const bool vanuitOuder = rij >= 0;
    if (!vraagJaNee(woord(u"Koppeling opheffen tussen"_s) + (vanuitOuder ? alsOuder : alsKind) + u' ' + woord(u"en"_s) +
                    (vanuitOuder ? alsKind : alsOuder) + u'?'))
        return;

    // Nothing is written before both questions are answered: the program may end while one of them is open.
    const ClsPersoonKoppelingen partners = partnersVan(*this, ouder);
    const ClsKoppelingRecord opgeheven = ingang.koppeling;
    // For a link that isn't biological this stays 0, and what follows about the other parent falls
    // away.
    const std::uint32_t anderId = opgeheven.subsoort == ksBiologisch ? andereOuder(*this, kindId, ouderId) : 0;
    const auto vanAnder = biologischeKoppeling(*this, anderId, kindId);
    // The second question makes sense only when the two parents are partners; the conditions
    // before it keep it from being asked otherwise.
    const bool isPaar = std::any_of(partners.begin(), partners.end(),
                                    [&](const auto& partner) { return partner.persoon.idGet() == anderId; });
    const QString ander = naamVanPersoon(geefPersoon(anderId)), begin = woord(u"Ook de koppeling opheffen tussen"_s);
    const bool ookAnder =
        vanAnder && isPaar &&
        vraagJaNee(vanuitOuder
                       ? begin + woord(u"de andere ouder"_s) + u'(' + ander + u") "_s + woord(u"en"_s) + alsKind + u'?'
                       : begin + alsKind + u' ' + woord(u"en"_s) + woord(u"de andere ouder"_s) + ander + u'?');
    verwijderKoppeling(opgeheven);
    for (const std::uint32_t id : {ouderId, kindId})
        voegOnlineVerzoekToeMetFamilie(id, orGewijzigd);
    // When the other parent keeps the child, its link leaves the couple's relation: with both
    // parents under 8, the remaining one gets a new number.
    if (ookAnder) {
        verwijderKoppeling(*vanAnder);
        voegOnlineVerzoekToeMetFamilie(anderId, orGewijzigd);
    } else if (vanAnder) {
        zetApart(*this, *vanAnder);
    }
    // Comes after the links are gone. While this parent still had the child, that child would
    // itself hold the couple together.
    vergeetPaarViaKind(*this, ouderId, anderId);
}

// Ends as linking or unlinking does.
bool ClsDatabase::wijzigOuderschap(const ClsKoppelingRecord& koppeling, int soort)
{
    // The link may come from either side; its type tells which of the two ids is the parent.
    const bool vanuitKind = koppeling.type == ktOuder;
    const std::uint32_t ouderId = vanuitKind ? koppeling.id2 : koppeling.id1,
                        kindId = vanuitKind ? koppeling.id1 : koppeling.id2;
    ClsPersoon ouder, kind;
    if (!leesOuderEnKind(*this, ouderId, kindId, ouder, kind))
        return false;
    if (soort == ksBiologisch && weigerKringloop(*this, ouder, kind))
        return false;
    const std::uint32_t ander = andereOuder(*this, kindId, ouderId);
    if (soort == ksBiologisch) {
        Ouderkoppeling nieuw(*this, ouder, kind);
        if (!nieuw.isToegestaan(vanuitKind))
            return false;
        // No row was chosen here, so the relation follows from the partners of the parent. Without
        // another parent voltooi looks for a family by itself, and no partner is offered.
        if (ander)
            nieuw.voegBijOuder(ander, nullptr);
        nieuw.voltooi(koppeling);
        return true;
    }
    // The link keeps its reliability and place but leaves the family, since a number is shared by
    // biological children.
    ClsKoppelingRecord nieuw = koppeling;
    nieuw.subsoort = soort;
    nieuw.relatieId = nieuwRelatieId();
    if (isOuder(*this, ouderId, kindId, soort))
        verwijderKoppeling(koppeling);
    else
        vervangKoppeling(koppeling, nieuw);
    // Only the end of a biological link changes something for the other parent, whose child is
    // then no longer the couple's.
    if (const auto vanAnder = biologischeKoppeling(*this, ander, kindId);
        vanAnder && koppeling.subsoort == ksBiologisch)
        zetApart(*this, *vanAnder);
    for (const std::uint32_t id : {ouderId, kindId})
        voegOnlineVerzoekToeMetFamilie(id, orGewijzigd);
    return true;
}

void ClsDatabase::ontkoppelPartner(const ClsKoppelingRecord& koppeling)
{
    const ClsKoppelingRecord opgeheven = koppeling; // the caller's may be an entry of the index
    const std::uint32_t a = opgeheven.id1, b = opgeheven.id2;
    Stappen stappen;
    stappen.doe([&] { verwijderRelatie(a, b, opgeheven.relatieId); });
    // The relation goes first. If it is still there after a failure we stop, for otherwise the
    // couple would lose its link and keep its record.
    if (!stappen.reden().isEmpty() &&
        isRelatie(*this, opgeheven.relatieId)) // the disk refused the first step: nothing has changed
        return stappen.rondAf();
    // The witnesses of this relation go with it, from the links of both partners. Those of another
    // marriage of the same two have another number and stay.
    for (const std::uint32_t partner : {a, b})
        for (const ClsKoppelingRecord& link : koppelingenVan(partner))
            if ((link.type == ktGetuigeHuwelijk || link.type == ktGetuigePartnerschap) &&
                link.relatieId == opgeheven.relatieId)
                stappen.doe([&] { verwijderKoppeling(link); });
    stappen.doe([&] { verwijderKoppeling(opgeheven); });
    // Has to follow the removal of the link, so that the children are placed by what is left
    // between the two.
    stappen.doe([&] { voegGezamenlijkeKinderenBijRelatie(*this, a, b); }); // who married twice are still a couple
    stappen.rondAf();
}
