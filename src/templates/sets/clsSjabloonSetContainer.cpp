/*
 * Keeps the sets of a run in a map by name, where the first definition of a name wins. The make
 * functions build and fill a set, then pass it with its kind and position to voegIdentifierToe,
 * the one place that inserts. Removal drops the map's share of a set, so a caller that still holds
 * a shared pointer can go on working with it. The numbering set is a second share of a set, which
 * has to be released along with the name.
 */
#include "templates/sets/clsSjabloonSetContainer.h"

const ClsSjabloonSetIdentifier* ClsSjabloonSetContainer::zoek(const QString& naam) const
{
    const auto plaats = sets.find(naam);
    // Points into the map itself, so it is valid until this name is removed.
    return plaats == sets.end() ? nullptr : &plaats->second;
}

eSetresultaat ClsSjabloonSetContainer::voegIdentifierToe(const QString& naam, ClsSjabloonSetIdentifier identifier)
{
    return sets.try_emplace(naam, std::move(identifier)).second ? srToegevoegd : srNaamBestaatAl;
}

eSetresultaat ClsSjabloonSetContainer::maakSetPersonen(const ClsDatabase& boom, const QString& naam, bool uniek,
                                                       const Setpositie& positie, eSetsoort soort)
{
    return voegIdentifierToe(naam, {std::make_shared<ClsSjabloonSetPersonen>(boom, uniek), soort, positie});
}

eSetresultaat ClsSjabloonSetContainer::maakSetEvents(const QString& naam, bool uniek, const Setpositie& positie)
{
    return voegIdentifierToe(naam, {std::make_shared<ClsSjabloonSetEvents>(uniek), setEvents, positie});
}

eSetresultaat ClsSjabloonSetContainer::maakSetDialoogitems(const QString& naam, const QString& titel, int breedte,
                                                           const QString& tekst, int dialoogSoort,
                                                           const Setpositie& positie)
{
    const auto dialoog = std::make_shared<ClsSjabloonSetDialoogitems>();
    dialoog->titel = titel;
    dialoog->breedte = breedte;
    dialoog->tekst = tekst;
    dialoog->dialoogSoort = dialoogSoort;
    return voegIdentifierToe(naam, {dialoog, setDialoogitems, positie});
}

eSetresultaat ClsSjabloonSetContainer::maakSetDialoogTabbladen(const QString& naam, const QString& titel, int breedte,
                                                               const Setpositie& positie)
{
    const auto formulier = std::make_shared<ClsSjabloonSetDialoogTabbladen>();
    formulier->titel = titel;
    formulier->breedte = breedte;
    return voegIdentifierToe(naam, {formulier, setDialoogTabbladen, positie});
}

eSetresultaat ClsSjabloonSetContainer::verwijderSet(const QString& naam)
{
    const auto plaats = sets.find(naam);
    if (plaats == sets.end())
        return srOnbekendeNaam;
    // Compared before the erase, which invalidates `plaats`. Otherwise koppelset would keep the
    // removed set alive and go on numbering persons.
    if (plaats->second.set == koppelset)
        koppelset.reset();
    sets.erase(plaats);
    return srSetVerwijderd;
}

void ClsSjabloonSetContainer::wisAlles()
{
    koppelset.reset();
    sets.clear();
}
