#pragma once
#include "templates/sets/clsSjabloonSetDialogen.h"
#include <map>

// The sets of one run by name, with the place where each was defined. The run owns the container. Whoever runs template
// code while he works on a set holds a shared pointer to it, because that code may remove the name.

struct Setpositie {
    QString bestand;
    int regel = 0;
};

struct ClsSjabloonSetIdentifier {
    std::shared_ptr<ClsSjabloonSetBasis> set; // never null
    eSetsoort soort = setAlgemeen;            // as it was defined
    Setpositie positie;
};

class ClsSjabloonSetContainer
{
public:
    bool bestaat(const QString& naam) const { return sets.contains(naam); }
    const ClsSjabloonSetIdentifier* zoek(const QString& naam) const; // null for an unknown name
    // Null for an unknown name and for a set of another class.
    template <class Set = ClsSjabloonSetBasis> std::shared_ptr<Set> geefSet(const QString& naam) const
    {
        const ClsSjabloonSetIdentifier* ingang = zoek(naam);
        return ingang ? std::dynamic_pointer_cast<Set>(ingang->set) : nullptr;
    }
    const std::map<QString, ClsSjabloonSetIdentifier>& alle() const { return sets; }

    // These answer srToegevoegd, or srNaamBestaatAl and leave the existing set alone.
    eSetresultaat voegIdentifierToe(const QString& naam, ClsSjabloonSetIdentifier identifier);
    eSetresultaat maakSetPersonen(const ClsDatabase& boom, const QString& naam, bool uniek, const Setpositie& positie,
                                  eSetsoort soort = setPersonen);
    eSetresultaat maakSetEvents(const QString& naam, bool uniek, const Setpositie& positie);
    eSetresultaat maakSetDialoogitems(const QString& naam, const QString& titel, int breedte, const QString& tekst,
                                      int dialoogSoort, const Setpositie& positie);
    eSetresultaat maakSetDialoogTabbladen(const QString& naam, const QString& titel, int breedte,
                                          const Setpositie& positie);

    eSetresultaat verwijderSet(const QString& naam); // srSetVerwijderd or srOnbekendeNaam
    void wisAlles();

    // The numbering set: the one that was last filled with persons. Removing it makes this null.
    std::shared_ptr<ClsSjabloonSetPersonen> koppelset;

private:
    std::map<QString, ClsSjabloonSetIdentifier> sets;
};
