/*
 * Runs a template block for the persons of a set and gives the token handlers their common
 * look-ups and messages. A walk takes a snapshot of the set, and doorloop calls back for each
 * pass, where a copy of the person and the block data are prepared before the block runs. The
 * numbering comes from the run's koppelset, which is renumbered first when it is itself the set
 * being walked.
 */
#include "templates/sets/doorlopen.h"
#include "services/nsBestand.h"

using namespace Qt::StringLiterals;

namespace
{
void neemNummeringOver(ClsSjabloonPersoonData& persoon, ClsSjabloonSetPersonen* koppelset)
{
    const Sjabloonnummering* genummerd = koppelset ? koppelset->zoek(persoon) : nullptr;
    // Assigns only the numbering part of the person and leaves the rest alone. Somebody whom the
    // numbering set does not have gets an empty numbering, not the one stored with the element.
    static_cast<Sjabloonnummering&>(persoon) = genummerd ? *genummerd : Sjabloonnummering();
}
} // namespace

void geefPersonenSetDoor(Tokenaanroep& a, ClsSjabloonSetPersonen& set, const QString& setnaam)
{
    const bool isKoppelset = &set == a.data.sets->koppelset.get();
    // Has to come before the snapshot: renumbering replaces shared persons by copies, so an
    // earlier snapshot would still show the old numbers.
    if (isKoppelset)
        set.nummerOpVolgorde();
    // The block may add or remove elements, or even remove the set's name; the walk keeps to the
    // elements of this moment.
    const auto elementen = set.momentopname();
    const std::uint32_t eigenRelatieDatum = a.persoon.relatieDatum;
    const auto pas = [&](int i, ClsSjabloonParserData& data) {
        ClsSjabloonPersoonData persoon = *elementen[i].element; // the block may change its current person
        // The numbering set is fetched anew in each pass, since the block can replace or remove
        // it.
        if (!isKoppelset)
            neemNummeringOver(persoon, data.sets->koppelset.get());
        data.aantal = int(elementen.size());
        data.anderePersoon = &a.persoon;
        // For other links the block keeps the `koppeling` that it inherited from the surrounding
        // data.
        if (persoon.koppeling.id1 != 0 && persoon.koppeling.type == ktPartner)
            data.koppeling = persoon.koppeling;
        data.betrouwbaarheid = int(persoon.koppeling.betrouwbaarheid);
        data.relatieSoort = persoon.relatieSoort;
        data.ouderSoort = persoon.ouderSoort;
        data.getuigeSoort = persoon.getuigeSoort;
        a.persoon.relatieDatum = persoon.relatieDatum; // for when the block swaps the two
        a.interpreteerBlok(persoon, data);
    };
    doorloop(a, elementen.size(), pas, setnaam);
    // Also reached when the block breaks off the loop, as doorloop then returns normally.
    a.persoon.relatieDatum = eigenRelatieDatum;
}

bool inSetLus(const Tokenaanroep& a)
{
    for (const int token :
         {tkSETBEGI, tkRELABEGI, tkCHILBEGI, tkFATHBEGI, tkMOTHBEGI, tkPHOTBEGI, tkLOOPBEGI, tkMATBEGI, tkANNOBEGI,
          tkBIRWBEGI, tkBAPWBEGI, tkMARWBEGI, tkRERWBEGI, tkDERWBEGI, tkBURWBEGI, tkFACTBEGI, tkWITNBEGI})
        if (a.parser.bevatLus(token))
            return true;
    a.fout(a.naam() + u" kan alleen bij het doorlopen van een set gebruikt worden."_s);
    return false;
}

template <class Set> std::shared_ptr<Set> geefSetVanSoort(const Tokenaanroep& a, const QString& naam)
{
    ClsSjabloonSetContainer& sets = *a.data.sets;
    // Fetched as the base class, so that an unknown name (null) can be told from a set of another
    // kind.
    const auto set = sets.geefSet(naam);
    // Returns the set if the kind fits, and null for an unknown name or a filled set of another
    // kind. Only an empty set of another kind goes on to be replaced.
    if (auto gezocht = std::dynamic_pointer_cast<Set>(set); gezocht || !set || set->aantal() > 0)
        return gezocht;
    // The name must go first, because the make functions leave an existing set alone. `set` still
    // holds the old one, so its `uniek` can be passed on below.
    sets.verwijderSet(naam);
    if constexpr (std::is_same_v<Set, ClsSjabloonSetEvents>)
        sets.maakSetEvents(naam, set->uniek, setpositie(a));
    else
        sets.maakSetPersonen(a.database(), naam, set->uniek, setpositie(a));
    return sets.geefSet<Set>(naam);
}
// The template's body is in this source file, so other files can link only to the kinds
// instantiated here.
template std::shared_ptr<ClsSjabloonSetPersonen> geefSetVanSoort(const Tokenaanroep&, const QString&);
template std::shared_ptr<ClsSjabloonSetEvents> geefSetVanSoort(const Tokenaanroep&, const QString&);

void meldNietGedefinieerd(const Tokenaanroep& a, const QString& setnaam)
{
    a.fout(a.naam() + u' ' + setnaam + u" niet gedefinieerd"_s);
}

void meldSetFout(const Tokenaanroep& a, const ClsSjabloonSetContainer& sets, eSetsoort soort, const QString& naam)
{
    static const std::map<eSetsoort, QString> woorden = {{setAlgemeen, u"Set"_s},
                                                         {setDialoogitems, u"Dialoogset"_s},
                                                         {setDialoogTabbladen, u"Tabbladdialoogset"_s},
                                                         {setEvents, u"Eventset"_s},
                                                         {setPersonen, u"Personenset"_s}};
    const Setpositie& positie = sets.zoek(naam)->positie;
    // at() throws for a kind without a word, so a new kind needs an entry in the table.
    a.waarschuwing(woorden.at(soort) + u' ' + naam + u" is al gedefinieerd in bestand "_s +
                   NsBestand::bestandsnaamUitPad(positie.bestand) + u" op regel "_s + QString::number(positie.regel));
}

// Stays silent for other results, so a handler can pass on whatever result it got.
void meldElementFout(const Tokenaanroep& a, eSetresultaat resultaat, const QString& setnaam)
{
    if (resultaat == srNietAanwezig)
        a.waarschuwing(u"Het element bestaat niet in set "_s + setnaam);
    else if (resultaat == srOnbekendeNaam)
        a.waarschuwing(u"Het element niet toegevoegd aan set "_s + setnaam);
    else if (resultaat == srGeheugen)
        a.waarschuwing(u"Operatie geeft probleem met geheugen in set "_s + setnaam);
}

Setpositie setpositie(const Tokenaanroep& a)
{
    const Sjabloonpositie positie = a.parser.positie(a.sjabloon);
    return {positie.bestandsnaam, positie.regel};
}

QString parameterTekst(const ClsSjabloonParameter& parameter)
{
    return parameter.isGetal() ? QString::number(parameter.getal) : parameter.tekst;
}
