/*
 * Orders groups by name, size and id, and the persons in a group by name, birth, death and id. A
 * separate comparison by id alone serves where only identity matters. Because the id closes each
 * order, persons or groups with the same data still have a fixed place.
 */
#include "database/groepsleden.h"
#include "database/recordbestanden.h"
#include "dates/nsDatum.h"
#include "services/nsStringtool.h"
#include "services/sorteer.h"

int ClsGroepVergelijkRecord::vergelijk(const ClsGroepRecord& a, const ClsGroepRecord& b) const
{
    const auto naam = [&](const ClsGroepRecord& groep) { return boom.groepsnamen.leesTekst(groep.naam, true); };
    if (const int uitkomst = NsStringtool::vergelijk(naam(a), naam(b), NsStringtool::zonderHoofdletters))
        return uitkomst;
    // Only reached when the names are equal, because counting means working out all members. Of
    // two such groups, one with 3 members and id 9 comes before one with 5 members and id 2.
    const auto leden = [&](const ClsGroepRecord& groep) { return geefPersonenInGroep(boom, groep.id).size(); };
    const auto sleutelA = std::pair(leden(a), a.id), sleutelB = std::pair(leden(b), b.id);
    return oplopend(sleutelA, sleutelB);
}

bool ClsPersonenInGroepVergelijk::operator()(const ClsPersoon& a, const ClsPersoon& b) const
{
    const auto voornaam = [](const ClsPersoon& p) { return p.voornaamGet() ? p.voornaamGet() : p.roepnaamGet(); };
    const struct {
        const ClsTekstlijst& lijst;
        std::uint32_t a, b;
    } teksten[] = {{boom.achternamen, a.achternaamGet(), b.achternaamGet()},
                   {boom.tussenvoegsels, a.geefTussenvoegselId(), b.geefTussenvoegselId()},
                   {boom.voornamen, voornaam(a), voornaam(b)}};
    // Equal ids need no look-up. Different ids whose texts compare as equal leave the decision to
    // the next text.
    for (const auto& tekst : teksten)
        if (tekst.a != tekst.b)
            if (const int uitkomst = NsStringtool::vergelijk(
                    tekst.lijst.leesTekst(tekst.a), tekst.lijst.leesTekst(tekst.b), NsStringtool::zonderAccenten))
                return uitkomst < 0;

    // Without a date of birth the date of baptism takes its place; for death below, the burial
    // does the same.
    const auto geboorte = [](const ClsPersoon& p) {
        return p.geboortedatumGet() ? p.geboortedatumGet() : p.doopdatumGet();
    };
    if (const int uitkomst = NsDatum::vergelijkDatums(geboorte(a), geboorte(b)))
        return uitkomst < 0;
    // Compared as signed numbers, so a time with its highest bit set comes before 0: 0xFFFFFFFF
    // counts as -1.
    if (a.geboortetijdGet() != b.geboortetijdGet())
        return static_cast<std::int32_t>(a.geboortetijdGet()) < static_cast<std::int32_t>(b.geboortetijdGet());
    const auto overlijden = [](const ClsPersoon& p) {
        return p.overlijdensdatumGet() ? p.overlijdensdatumGet() : p.begrafenisdatumGet();
    };
    if (const int uitkomst = NsDatum::vergelijkDatums(overlijden(a), overlijden(b)))
        return uitkomst < 0;
    return a.idGet() < b.idGet();
}

bool ClsPersonenInGroepVergelijkVoorJuisteVerzameling::operator()(const ClsPersoon& a, const ClsPersoon& b) const
{
    // Two copies of a person are the same here even when their data differ, so a new name doesn't
    // change his place.
    return a.idGet() < b.idGet();
}
