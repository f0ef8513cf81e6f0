#pragma once
#include "database/records/clsKoppelingRecord.h"
#include "database/records/clsPersoonRecord.h"
#include <QString>

class ClsDatumEnTijd;

// Where a person stands in relation to the reference person: the numbers of their closest common ancestor, as an
// ancestor table counts, seen from either side (1: the person itself). All zero: not known.
struct StructPersoonNummering {
    std::uint64_t primair = 0;   // from the reference person
    std::uint64_t secundair = 0; // from this person
    std::uint32_t zekerheid = 0; // the least certain link on the line
    std::uint8_t kenmerk = 0;
    std::uint32_t getal = 0;
    bool operator==(const StructPersoonNummering&) const = default;
};

enum eNummersoort : std::uint32_t { nsGeen = 0, nsReferentiepersoon = 1, nsVoorouder = 2, nsNakomeling = 3 };

// A person in memory: the stored record and what exists only while the tree is open. The open tree keeps one for each
// person; everybody else works on copies.
class ClsPersoon : public ClsPersoonRecord
{
public:
    // -1 the reference person, below -1 an ancestor (father 2n, mother 2n - 1), above 0 a descendant's generation.
    std::int64_t geefNummer() const { return nummer; }
    void zetNummer(std::int64_t nieuw);
    eNummersoort nummersoort() const { return soort; }
    const StructPersoonNummering& referentieNummering() const { return nummering[0]; }
    const StructPersoonNummering& tweedeNummering() const { return nummering[1]; }
    void zetNummering(const StructPersoonNummering& eerste, const StructPersoonNummering& tweede);
    void wisNummering();

    // The link over which the person was reached, when it is listed as somebody's relative.
    const ClsKoppelingRecord& koppeling() const { return link; }
    void koppelingSet(const ClsKoppelingRecord& nieuw) { link = nieuw; }
    int koppelingSoort() const;      // its type; 0 when the person has a numbering
    std::uint32_t zekerheid() const; // of the relationship: 0 certain to 3 unreliable

    void verwantschapSet(const QString& woord) { verwantschapswoord = woord; }
    // The kinship to the reference person in words.
    QString verwantschapTekst(bool vlag, bool lang, int extra) const;

    const QString& privacyReden() const { return reden; }
    void privacyRedenSet(const QString& text) { reden = text; }

    // Not translated.
    QString geboorteWoord() const;
    QString overlijdensWoord() const;
    QString begrafenisWoord() const;

    // The first of several dates that is given, as packed values. These may be shown.
    std::uint32_t geboortedatumOfVervanger() const;
    std::uint32_t overlijdensdatumOfVervanger() const;
    // The same for putting persons in order only: somebody of whom the privacy filter leaves just a name keeps his
    // place by dates that nobody may see. They exist in memory alone.
    std::uint32_t geboortevolgorde() const;
    std::uint32_t doopvolgorde() const;
    std::uint32_t overlijdensvolgorde() const;
    void afgeschermdeDatumsSet(std::uint32_t geboorte, std::uint32_t overlijden);

    ClsDatumEnTijd wijzigingsstempel() const; // of the last change, else of the creation

private:
    void bepaalNummerSoort();

    StructPersoonNummering nummering[2];
    std::int64_t nummer = 0;
    eNummersoort soort = nsGeen;
    ClsKoppelingRecord link;
    QString verwantschapswoord;
    QString reden;
    std::uint32_t afgeschermdeGeboorte = 0, afgeschermdOverlijden = 0;
};
