#pragma once
#include "database/records/clsPersoon.h"
#include <QList>

// The place of a person among the ancestors or descendants that a set was filled with. A walk over any other set takes
// it over from that set.
struct Sjabloonnummering {
    static constexpr int niveaus = 100; // the most places that a descendant number has

    std::uint32_t volgnummer = 0; // position in the numbering set when that was last walked
    std::uint32_t generatie = 0;
    std::uint32_t volgnummerInGeneratie = 0;
    QList<std::uint16_t> nummering; // 1, 3 is the third child of the first person
    QString nummerTekst;            // the ancestor number, of any length
};

// A person while a template runs: the current person of a block, or an element of a set. A copy that belongs to the
// report thread.
class ClsSjabloonPersoonData : public ClsPersoon, public Sjabloonnummering
{
public:
    ClsSjabloonPersoonData() = default;
    explicit ClsSjabloonPersoonData(const ClsPersoon& persoon) : ClsPersoon(persoon) {}
    using Sjabloonnummering::nummering;

    // Ancestor numbers of the parents, only when they are not twice the own number and twice plus one.
    QString nummerVader;
    QString nummerMoeder;

    // How the person was found as somebody's relative or witness. The kinds are token ids, 0 when they don't apply.
    ClsKoppelingRecord koppeling;
    std::uint32_t relatieDatum = 0;
    int relatieSoort = 0;    // _MARR, _REGI ...
    int ouderSoort = 0;      // _BIOL, _ADOP ...
    int getuigeSoort = 0;    // _CIVI, _RELI or _MARL for the witness of a relation
    int getuigenisSoort = 0; // _WITNBIRT, _WITNBAPT ... for the person whose event was witnessed
};
