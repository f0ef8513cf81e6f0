/*
 * Builds the family side of a GEDCOM export in two phases. While each person is written,
 * schrijfGezinsverwijzingen puts the FAMS and FAMC pointers below that person and gathers parents
 * and children in gezinnen, keyed by relation number. Afterwards schrijfGezinnen empties that map
 * and writes one FAM record per family, with its events and children. Pointers and records agree
 * only because both sides take the number from the link or from gezinVan. Links count only if the
 * other person is in geschrevenPersonen, so that set must already hold persons whose own record
 * comes later.
 */
#include "clsGedcomSchrijver.h"
#include "database/records/clsPersoonKoppeling.h"
#include "database/records/clsRelatieRecord.h"
#include "settings/nsInstellingen.h"

// Zero marks a free place. A woman tries vrouw first and then man, anybody else the reverse, so of
// two men the first becomes man and the second vrouw. False means that both places are taken. It
// doesn't notice that the person already has a place, which is why callers ask heeftOuder first.
bool ClsGezin::plaatsOuder(const ClsPersoonRecord& persoon)
{
    const bool isVrouw = persoon.geslachtGet() == gsVrouw;
    for (std::uint32_t* plaats : {isVrouw ? &vrouw : &man, isVrouw ? &man : &vrouw}) {
        if (*plaats == 0) {
            *plaats = persoon.idGet();
            return true;
        }
    }
    return false;
}

// ---- the lines of a person, which also collect the families

// Sorting reads every relative. It makes no difference for parents who share one FAMC line, nor for children whom the
// other parent has listed already.
bool ClsGedcomSchrijver::teltVolgorde(const std::vector<ClsKoppelingRecord>& koppelingen, bool volgordeGebruiker) const
{
    if (koppelingen.size() < 2)
        return false;
    const ClsKoppelingRecord& eerste = koppelingen.front();
    const auto isAnders = [&](const ClsKoppelingRecord& k) {
        return k.relatieId != eerste.relatieId || k.subsoort != eerste.subsoort;
    };
    // Links that differ in relation or kind lead to different families or lines, so their order
    // shows in the file.
    if (volgordeGebruiker || std::any_of(koppelingen.begin(), koppelingen.end(), isAnders))
        return true;
    if (eerste.type != ktKind)
        return false;
    // If the family already lists as many children as there are links, verzamelKinderen will find
    // them there and add none, so the order read here has no effect. Three links against three
    // children need no sorting; three against two do.
    const auto gezin = gezinnen.find(eerste.relatieId);
    return gezin == gezinnen.end() || gezin->second.kinderen.size() != koppelingen.size();
}

// Of all links of a person those of one type that lead to a written person, in the order in which they are shown.
std::vector<ClsKoppelingRecord> ClsGedcomSchrijver::verwanten(std::vector<ClsKoppelingRecord> koppelingen, int type,
                                                              bool volgordeGebruiker) const
{
    // The list is a copy, so erasing leaves the caller's links whole for the next type.
    std::erase_if(koppelingen, [&](const ClsKoppelingRecord& koppeling) {
        return koppeling.type != type || !geschrevenPersonen.contains(koppeling.id2);
    });
    if (!teltVolgorde(koppelingen, volgordeGebruiker))
        return koppelingen;
    ClsPersoonKoppelingen gesorteerd;
    // front() is valid here, since teltVolgorde is false for fewer than two links. The search
    // starts again from the tree and not from the filtered list, hence the second test on
    // geschrevenPersonen below.
    boom.zoekGekoppeldePersonen(koppelingen.front().id1, type, volgordeGebruiker, gesorteerd);
    koppelingen.clear();
    for (const ClsPersoonKoppeling& verwant : gesorteerd)
        if (geschrevenPersonen.contains(verwant.koppeling.id2))
            koppelingen.push_back(verwant.koppeling);
    return koppelingen;
}

// Partners go first: they claim the person's place in the family, so that verzamelKinderen finds
// the parent present and doesn't write the same FAMS line again.
void ClsGedcomSchrijver::schrijfGezinsverwijzingen(const ClsPersoonRecord& persoon,
                                                   const std::vector<ClsKoppelingRecord>& koppelingen)
{
    for (const ClsKoppelingRecord& partner : verwanten(koppelingen, ktPartner, persoon.partnersGesorteerdGet())) {
        ClsGezin& gezin = gezinnen[partner.relatieId];
        gezin.betrouwbaarheid = partner.betrouwbaarheid;
        // The line depends on a place being won just now. A relation met twice, or a family with
        // both places taken, gives no second pointer.
        if (!gezin.heeftOuder(persoon.idGet()) && gezin.plaatsOuder(persoon))
            uit.schrijfRegel(1, u"FAMS @F", partner.relatieId, u"@");
    }
    verzamelKinderen(persoon, verwanten(koppelingen, ktKind, persoon.kinderenGesorteerdGet()));
    schrijfFamc(verwanten(koppelingen, ktOuder, false));
}

// Both parents pass through here at their own turn and fill the same family. The first adds the
// children; the second finds them by id and adds only the reliability of the own link, so a child
// gets one entry with a value for each parent.
void ClsGedcomSchrijver::verzamelKinderen(const ClsPersoonRecord& persoon,
                                          const std::vector<ClsKoppelingRecord>& kinderen)
{
    const std::uint32_t id = persoon.idGet();
    for (const ClsKoppelingRecord& koppeling : kinderen) {
        const std::uint32_t nummer = gezinVan(koppeling);
        ClsGezin& gezin = gezinnen[nummer];
        // A parent without a partner link for this number gets the place and the FAMS line only
        // here.
        if (!gezin.heeftOuder(id) && gezin.plaatsOuder(persoon))
            uit.schrijfRegel(1, u"FAMS @F", nummer, u"@");
        std::vector<ClsKind>& rij = gezin.kinderen;
        // With an order of the user each child handled moves to the end of the row. If the other
        // parent listed A, B, C and the user wants C, A, B, the row goes through A B C and B C A
        // to C A B. Children known only to the other parent end up in front.
        auto kind = std::find_if(rij.begin(), rij.end(), [&](const ClsKind& k) { return k.id == koppeling.id2; });
        if (kind == rij.end())
            kind = rij.insert(kind, {koppeling.id2});
        (gezin.vrouw == id ? kind->betrouwbaarheidVrouw : kind->betrouwbaarheidMan) = koppeling.betrouwbaarheid;
        // The order that the user gave goes before the general one in which the other parent has listed them.
        if (persoon.kinderenGesorteerdGet() && !gezin.inEigenVolgorde)
            std::rotate(kind, kind + 1, rij.end());
    }
    // This waits until all children are done: set inside the loop above, the flag would stop the
    // moving after the first child of a family. Once set, the second parent leaves the order
    // alone.
    if (persoon.kinderenGesorteerdGet())
        for (const ClsKoppelingRecord& koppeling : kinderen)
            gezinnen[gezinVan(koppeling)].inEigenVolgorde = true;
}

// The family in which a child stands with a parent. A link that isn't by birth has a number of its own for each parent;
// other programs want an adopted child in the family of the couple.
std::uint32_t ClsGedcomSchrijver::gezinVan(const ClsKoppelingRecord& koppeling) const
{
    if (koppeling.subsoort == ksBiologisch)
        return koppeling.relatieId;
    // Seen from the parent the child is id2, seen from the child it is id1. Both views must lead
    // to the same parents, or CHIL and FAMC would name different families.
    std::vector<ClsKoppelingRecord> ouders =
        boom.koppelingenVan(koppeling.type == ktKind ? koppeling.id2 : koppeling.id1);
    std::erase_if(ouders, [this](const ClsKoppelingRecord& ouder) {
        return ouder.type != ktOuder || ouder.subsoort == ksBiologisch || !geschrevenPersonen.contains(ouder.id2);
    });
    // Only two written parents of the same kind count as a couple. One adoptive and one foster
    // parent each keep the number of their own link.
    if (ouders.size() != 2 || ouders[0].subsoort != ouders[1].subsoort)
        return koppeling.relatieId;
    const std::uint32_t paar = boom.zoekKoppeling(ouders[0].id2, ouders[1].id2, ktPartner).relatieId;
    // A child that is also recorded by birth with either parent keeps the link's own number, so
    // that the two kinds of descent aren't merged in the couple's family.
    const bool isAlKind =
        boom.isBiologischKind(ouders[0].id2, ouders[0].id1) || boom.isBiologischKind(ouders[1].id2, ouders[1].id1);
    // If the adoption links have numbers 40 and 41 and the couple is relation 12, both parents and
    // the child arrive at 12. Without a relation paar is 0 and the numbers stay 40 and 41.
    return paar && !isAlKind ? paar : koppeling.relatieId;
}

void ClsGedcomSchrijver::schrijfFamc(const std::vector<ClsKoppelingRecord>& ouders)
{
    // By the kind of the link.
    static constexpr QStringView afstammingen[] = {u"PEDI birth", u"PEDI adopted", u"PEDI foster", u"PEDI step",
                                                   u"_PEDI legal"};
    // Two parents in one family give a single FAMC line. The first of them decides the PEDI line,
    // as the second is skipped.
    std::set<std::uint32_t> geschreven;
    for (const ClsKoppelingRecord& ouder : ouders) {
        const std::uint32_t gezin = gezinVan(ouder);
        if (!geschreven.insert(gezin).second)
            continue;
        uit.schrijfRegel(1, u"FAMC @F", gezin, u"@");
        // The cast turns a negative kind into a huge number, so one test covers both ends of the
        // table. A kind outside it gets no PEDI line.
        if (const auto soort = std::size_t(ouder.subsoort); soort < std::size(afstammingen))
            uit.schrijfRegel(2, afstammingen[soort]);
        if (ouder.subsoort == ksStief && eigenTags) // the word that earlier versions know
            uit.schrijfRegel(2, u"_PEDI steph");
    }
}

// ---- the family records

void ClsGedcomSchrijver::schrijfGezinnen()
{
    // The map sorts the records by number, whatever order gezinnen has. The exchange leaves
    // gezinnen empty, so this must come after the last person.
    std::map<std::uint32_t, ClsGezin> opId;
    for (auto& [relatieId, gezin] : std::exchange(gezinnen, {}))
        opId.emplace(relatieId, std::move(gezin));
    for (const auto& [relatieId, gezin] : opId) {
        stap();
        // Without a FAM head line the CHIL lines would fall under the record before it, so such a
        // family is skipped whole and not counted.
        if (!schrijfFam(relatieId, gezin))
            continue;
        ++geschrevenFamilies;
        for (const ClsKind& kind : gezin.kinderen) {
            uit.schrijfRegel(1, u"CHIL @I", kind.id, u"@");
            if (eigenTags && kind.betrouwbaarheidMan)
                uit.schrijfRegel(2, u"_QUAYHUSB ", kind.betrouwbaarheidMan);
            if (eigenTags && kind.betrouwbaarheidVrouw)
                uit.schrijfRegel(2, u"_QUAYWIFE ", kind.betrouwbaarheidVrouw);
        }
    }
}

bool ClsGedcomSchrijver::schrijfFam(std::uint32_t relatieId, const ClsGezin& gezin)
{
    if (!gezin.man && !gezin.vrouw)
        return false;
    uit.schrijfRegel(0, u"@F", relatieId, u"@ FAM");
    if (gezin.man)
        uit.schrijfRegel(1, u"HUSB @I", gezin.man, u"@");
    if (gezin.vrouw)
        uit.schrijfRegel(1, u"WIFE @I", gezin.vrouw, u"@");
    // Events belong to a couple, so a single parent gets only the head line and the own pointer. A
    // relatieId of 0 after reading means there is no relation to describe.
    if (gezin.man && gezin.vrouw) {
        ClsRelatieRecord relatie;
        boom.leesRelatie(relatieId, gezin.man, gezin.vrouw, relatie, true);
        if (relatie.relatieId)
            schrijfRelatie(relatie, gezin);
    }
    return true;
}

void ClsGedcomSchrijver::schrijfRelatie(const ClsRelatieRecord& relatie, const ClsGezin& gezin)
{
    // Chosen before anything is written, because each block compares its own event with it. That
    // puts the note in the file once, below a block that is certain to be written.
    const eFotogebeurtenis metNotitie = notitieGebeurtenis(relatie);
    // How sure it is stands below the first event, where other programs skip it.
    std::uint32_t betrouwbaarheid = eigenTags ? gezin.betrouwbaarheid : 0;
    const auto schrijfKop = [&](QStringView tag) {
        uit.schrijfRegel(1, tag);
        // The exchange clears the value at its first use: with 2 and both a licence and a divorce,
        // only MARL gets "_QUAY 2".
        if (const std::uint32_t waarde = std::exchange(betrouwbaarheid, 0))
            uit.schrijfRegel(2, u"_QUAY ", waarde);
    };
    const auto schrijfRelatieNotitie = [&](eFotogebeurtenis gebeurtenis) {
        if (gebeurtenis == metNotitie && PreferencesGedcom.ExportNoteRelation)
            schrijfNotitie(relatie.notitie);
    };
    const auto schrijfMedia = [&](eFotogebeurtenis gebeurtenis) {
        for (const std::uint32_t partner : {gezin.man, gezin.vrouw})
            schrijfGebeurtenisMedia(partner, gebeurtenis, relatie.relatieId, true);
    };
    if (heeftOndertrouw(relatie)) {
        schrijfKop(u"MARL");
        schrijfDatumPlaatsEnBron(relatie.ondertrouwDatum, relatie.ondertrouwPlaats, relatie.ondertrouwBron);
        schrijfRelatieNotitie(fgOndertrouw);
        schrijfMedia(fgOndertrouw);
    }
    // This line also tells the form: without it a couple that lived together and parted would be read as married.
    if (metNotitie == fgRelatie || relatie.typeGet() != rvHuwelijk) {
        // By eRelatievorm.
        static constexpr QStringView vormen[] = {u"civil",   u"registered", u"partners",
                                                 u"unknown", u"none",       u"not given"};
        // A church marriage alone, of type rvHuwelijk, doesn't come here, as its note belongs to
        // fgKerkelijk. A type beyond the table is written as the first form.
        schrijfKop(u"MARR");
        uit.schrijfRegel(2, u"TYPE ", vormen[relatie.typeGet() < std::size(vormen) ? relatie.typeGet() : 0]);
        schrijfDatumPlaatsEnBron(relatie.burgerlijkDatum, relatie.burgerlijkPlaats, relatie.burgerlijkBron);
        schrijfMedia(fgRelatie);
        schrijfRelatieNotitie(fgRelatie);
    }
    if (heeftKerkelijkHuwelijk(relatie)) {
        schrijfKop(u"MARR");
        uit.schrijfRegel(2, u"TYPE religious");
        schrijfDatumPlaatsEnBron(relatie.kerkelijkDatum, relatie.kerkelijkPlaats, relatie.kerkelijkBron);
        schrijfRelatieNotitie(fgKerkelijk);
        schrijfMedia(fgKerkelijk);
    }
    if (heeftScheiding(relatie)) {
        schrijfKop(u"DIV");
        schrijfScheiding(relatie);
        schrijfRelatieNotitie(fgScheiding);
        schrijfMedia(fgScheiding);
    }
}

void ClsGedcomSchrijver::schrijfScheiding(const ClsRelatieRecord& relatie)
{
    static constexpr QStringView soorten[] = {u"", u"uitgesproken", u"geregistreerd", u""};
    schrijfDatum(2, relatie.scheidingDatum);
    if (const QStringView soort = soorten[relatie.scheidingstypeGet()]; !soort.isEmpty())
        uit.schrijfRegel(2, u"TYPE ", soort);
    schrijfPlaats(relatie.scheidingPlaats);
    schrijfVeld(2, u"CAUS", u"_CAUS", boom.redenenScheiding, relatie.scheidingReden);
    schrijfBron(relatie.scheidingBron);
}

// This test and its three siblings serve both schrijfRelatie and notitieGebeurtenis, so the event
// chosen for the note is also one that gets written.
bool ClsGedcomSchrijver::heeftOndertrouw(const ClsRelatieRecord& relatie) const
{
    return isGegeven(relatie.ondertrouwDatum, relatie.ondertrouwPlaats, relatie.ondertrouwBron);
}

bool ClsGedcomSchrijver::heeftBurgerlijkHuwelijk(const ClsRelatieRecord& relatie) const
{
    return isGegeven(relatie.burgerlijkDatum, relatie.burgerlijkPlaats, relatie.burgerlijkBron);
}

bool ClsGedcomSchrijver::heeftKerkelijkHuwelijk(const ClsRelatieRecord& relatie) const
{
    return isGegeven(relatie.kerkelijkDatum, relatie.kerkelijkPlaats, relatie.kerkelijkBron);
}

bool ClsGedcomSchrijver::heeftScheiding(const ClsRelatieRecord& relatie) const
{
    // The reason is judged by its text, not its number: a reason with an empty text doesn't make a
    // divorce.
    return relatie.scheidingstypeGet() != stGeenScheiding ||
           !tekst(boom.redenenScheiding, relatie.scheidingReden).isEmpty() ||
           isGegeven(relatie.scheidingDatum, relatie.scheidingPlaats, relatie.scheidingBron);
}

// The event under which the note of the relation stands. A couple without any event gets a bare marriage line.
eFotogebeurtenis ClsGedcomSchrijver::notitieGebeurtenis(const ClsRelatieRecord& relatie) const
{
    // The order is one of preference, not of time: a couple with a licence and a divorce but no
    // marriage has its note below MARL.
    if (heeftBurgerlijkHuwelijk(relatie))
        return fgRelatie;
    if (heeftKerkelijkHuwelijk(relatie))
        return fgKerkelijk;
    if (heeftOndertrouw(relatie))
        return fgOndertrouw;
    return heeftScheiding(relatie) ? fgScheiding : fgRelatie;
}
