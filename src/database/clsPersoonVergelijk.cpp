/*
 * Orders two persons by the columns chosen for the person list and sorts whole lists the same way.
 * Both paths run through vergelijkMet, which walks the sort keys, asks vergelijkKolom about each
 * column and stops at the first difference; the id settles what is left. Texts and generation
 * counts come from a Bron. A single comparison uses the plain one, while a sort uses Sorteerbron,
 * which remembers them until that sort is done. The two must agree on the order, or a sorted list
 * can't be searched with vergelijk.
 */
#include "database/clsPersoonVergelijk.h"
#include "database/recordbestanden.h"
#include "dates/clsDatumEnTijd.h"
#include "dates/nsDatum.h"
#include "platform/tekstvolgorde.h"
#include "services/nsStringtool.h"
#include "services/sorteer.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/boomstand.h"
#include <unordered_map>

namespace
{
// What the columns compare by that is slow to find. Comparing two persons asks the tree each time; sorting many keeps
// the answers.
class Bron
{
public:
    explicit Bron(const ClsDatabase& stamboom) : boom(stamboom) {}
    virtual ~Bron() = default;
    virtual int vergelijkTekst(const ClsTekstlijst& lijst, std::uint32_t a, std::uint32_t b)
    {
        // One id in one list is one text, so nothing is read for it. Different ids can still give
        // 0, and then the next column decides.
        return a == b ? 0 : NsStringtool::vergelijk(tekst(lijst, a), tekst(lijst, b), NsStringtool::zonderAccenten);
    }
    // Putting one person in his place asks for the same others again and again.
    virtual int generaties(const ClsPersoon& persoon)
    {
        // vergelijk makes a new Bron for each call, so a member would forget everything in
        // between. Being per thread, it needs no lock.
        thread_local struct {
            const ClsDatabase* boom;
            std::uint64_t stand;
            std::unordered_map<std::uint32_t, int> perPersoon;
        } bekend;
        // Another tree or another state of the links empties the cache. The pointer starts as
        // null, so the first call comes through here too.
        if (const std::uint64_t stand = Boomstand::van(kbKoppelingenIndex);
            bekend.boom != &boom || bekend.stand != stand)
            bekend = {&boom, stand, {}};
        const auto [plaats, isNieuw] = bekend.perPersoon.try_emplace(persoon.idGet());
        if (isNieuw)
            plaats->second = telGeneraties(persoon.idGet());
        return plaats->second;
    }

    const ClsDatabase& boom;

protected:
    static QString tekst(const ClsTekstlijst& lijst, std::uint32_t id) { return lijst.leesTekst(id, true); }
    // 0 without any link, else 1 + 10 x the generations of ancestors + those of descendants, four at most.
    int telGeneraties(std::uint32_t id) const
    {
        // Keeps somebody without a link record (0) apart from somebody who has one but no counted
        // relatives (1).
        if (boom.koppelingen.zoekPositie(ClsKoppelingRecord(id)) < 0)
            return 0;
        std::uint32_t boven = 0, onder = 0;
        boom.telGeneratiesVoorouders(id, 4, boven);
        boom.telGeneratiesNakomelingen(id, 4, onder);
        // Two generations up and three down give 1 + 20 + 3 = 24. Descendants stay below ten, so
        // ancestors weigh first.
        return static_cast<int>(1 + 10 * boven + onder);
    }
};

// Lives for one sort and never checks whether its answers are still valid, so the tree must not
// change meanwhile.
class Sorteerbron : public Bron
{
public:
    using Bron::Bron;
    int vergelijkTekst(const ClsTekstlijst& lijst, std::uint32_t a, std::uint32_t b) override
    {
        if (a == b)
            return 0;
        // Ids count per list: the same number in surnames and in places stands for two texts, so
        // each list has its own keys.
        auto& sleutels = perLijst[&lijst];
        // The second call may add an entry and rehash the map; references to elements of an
        // unordered_map survive that.
        const QByteArray &eerste = sleutel(sleutels, lijst, a), &tweede = sleutel(sleutels, lijst, b);
        const int uitkomst = eerste.compare(tweede);
        return oplopend(uitkomst, 0);
    }
    int generaties(const ClsPersoon& persoon) override
    {
        const auto [plaats, isNieuw] = perPersoon.try_emplace(persoon.idGet());
        if (isNieuw)
            plaats->second = telGeneraties(persoon.idGet());
        return plaats->second;
    }

private:
    using Sleutels = std::unordered_map<std::uint32_t, QByteArray>;
    // Makes the key at the first request for an id and returns a reference into the map, so the
    // many comparisons of a sort don't read and convert a text again.
    static const QByteArray& sleutel(Sleutels& sleutels, const ClsTekstlijst& lijst, std::uint32_t id)
    {
        const auto [plaats, isNieuw] = sleutels.try_emplace(id);
        if (isNieuw)
            plaats->second = Tekstvolgorde::sorteersleutel(tekst(lijst, id), NsStringtool::zonderAccenten);
        return plaats->second;
    }
    std::unordered_map<const ClsTekstlijst*, Sleutels> perLijst;
    std::unordered_map<std::uint32_t, int> perPersoon;
};

// The first outcome that isn't 0 wins: {0, -1, 1} gives -1. All outcomes are worked out before the
// call, also those that turn out not to be needed.
int eerste(std::initializer_list<int> uitkomsten)
{
    for (const int uitkomst : uitkomsten)
        if (uitkomst)
            return uitkomst;
    return 0;
}

// 0 means not filled in: of(0, 12) gives 12, of(7, 12) gives 7.
std::uint32_t of(std::uint32_t waarde, std::uint32_t anders)
{
    return waarde ? waarde : anders;
}

unsigned uitzoekmerken(const ClsPersoon& p) // the first of them weighs most
{
    unsigned merken = 0;
    // Each mark becomes a binary digit. The first alone gives 64, the other six together 63, so
    // the first still wins.
    for (const unsigned merk :
         {p.uitzoekenVariabele1Get(), p.uitzoekenVariabele2Get(), p.uitzoekenVariabele3Get(), p.uitzoekenGeboorteGet(),
          p.uitzoekenRelatieGet(), p.uitzoekenKinderenGet(), p.uitzoekenOverlijdenGet()})
        merken = merken * 2 + merk;
    return merken;
}

int vergelijkCode(const ClsPersoon& a, const ClsPersoon& b, bool alsEerste, Bron& bron)
{
    const bool heeftA = a.geefCodeId() != 0, heeftB = b.geefCodeId() != 0;
    // With a code only for a: -1 when this column leads, otherwise 1, which puts a behind b. Two
    // persons without a code both have id 0 and tie below.
    if (heeftA != heeftB)
        return heeftA == alsEerste ? -1 : 1; // who has one comes first only when this column leads
    return bron.vergelijkTekst(bron.boom.codes, a.geefCodeId(), b.geefCodeId());
}

int vergelijkWijziging(const ClsPersoon& a, const ClsPersoon& b)
{
    const ClsDatumEnTijd stempelA = a.wijzigingsstempel(), stempelB = b.wijzigingsstempel();
    return eerste({NsDatum::vergelijkDatums(stempelA.datum.waarde(), stempelB.datum.waarde()),
                   oplopend(stempelA.tijd.waarde(), stempelB.tijd.waarde())});
}

int vergelijkKolom(Personenkolom::Nummer kolom, bool alsEerste, const ClsPersoon& a, const ClsPersoon& b, Bron& bron)
{
    const ClsDatabase& boom = bron.boom;
    // Breaks ties in both columns about death, so that without a difference in date or place the
    // living come before the dead.
    const int overleden = oplopend(a.overledenGet(), b.overledenGet());
    switch (kolom) {
    case Personenkolom::tussenvoegsel:
        return bron.vergelijkTekst(boom.tussenvoegsels, a.geefTussenvoegselId(), b.geefTussenvoegselId());
    case Personenkolom::achternaam:
        return bron.vergelijkTekst(boom.achternamen, a.achternaamGet(), b.achternaamGet());
    case Personenkolom::voornaam:
        return bron.vergelijkTekst(boom.voornamen, a.voornaamGet(), b.voornaamGet());
    case Personenkolom::roepnaam:
        return bron.vergelijkTekst(boom.voornamen, a.roepnaamGet(), b.roepnaamGet());
    case Personenkolom::geboren:
        return eerste({NsDatum::vergelijkDatums(a.geboortevolgorde(), b.geboortevolgorde()),
                       oplopend(a.geboortetijdGet(), b.geboortetijdGet())});
    case Personenkolom::geborenTe:
        return bron.vergelijkTekst(boom.plaatsen, of(a.geboorteplaatsGet(), a.doopplaatsGet()),
                                   of(b.geboorteplaatsGet(), b.doopplaatsGet()));
    case Personenkolom::overleden:
        return eerste({NsDatum::vergelijkDatums(a.overlijdensvolgorde(), b.overlijdensvolgorde()), overleden});
    case Personenkolom::overledenTe:
        return eerste({bron.vergelijkTekst(boom.plaatsen, of(a.overlijdensplaatsGet(), a.begrafenisplaatsGet()),
                                           of(b.overlijdensplaatsGet(), b.begrafenisplaatsGet())),
                       overleden});
    case Personenkolom::uitzoeken:
        // Swapped arguments turn the order round: with 64 for a and 0 for b, a comes first.
        return oplopend(uitzoekmerken(b), uitzoekmerken(a)); // marked before unmarked
    case Personenkolom::geslacht:
        return oplopend(a.geslachtGet(), b.geslachtGet());
    case Personenkolom::code:
        return vergelijkCode(a, b, alsEerste, bron);
    case Personenkolom::gewijzigd:
        return vergelijkWijziging(a, b);
    case Personenkolom::generatie:
        return oplopend(bron.generaties(a), bron.generaties(b));
    case Personenkolom::match:
        return oplopend(b.geefOnlineMatchstatus(), a.geefOnlineMatchstatus()); // most matches first
    // These have no order of their own and count as a tie. There is no default, so a compiler can
    // warn about a new column that is missing here.
    case Personenkolom::nummer:                                                // decides at the end anyway
    case Personenkolom::symbolen:
    case Personenkolom::relatie:
    case Personenkolom::vervallen6:
    case Personenkolom::vervallen9:
    case Personenkolom::aantal:
        break;
    }
    return 0;
}

template <class Sleutels>
std::int16_t vergelijkMet(const Sleutels& sleutels, const ClsPersoon& a, const ClsPersoon& b, Bron& bron)
{
    bool alsEerste = true;
    for (const int sleutel : sleutels) {
        const Personenkolom::Nummer kolom = Personenkolom::gesorteerdeKolom(sleutel);
        // A 0 ends the keys. The number column does too, since ids differ between persons and
        // nothing after it could matter.
        if (sleutel == 0 || kolom == Personenkolom::nummer)
            break;
        if (const int uitkomst = vergelijkKolom(kolom, alsEerste, a, b, bron))
            return static_cast<std::int16_t>(uitkomst);
        // Also after a column that can't tell persons apart: only the very first key counts as
        // leading.
        alsEerste = false;
    }
    // Makes the order total, so std::sort, which isn't stable, still gives one fixed result.
    return static_cast<std::int16_t>(oplopend(a.idGet(), b.idGet()));
}
} // namespace

std::int16_t ClsPersoonVergelijk::vergelijk(const ClsPersoon& a, const ClsPersoon& b) const
{
    Bron bron(boom);
    return vergelijkMet(NsProgrammaSettings::PersonsList.ColumnSort, a, b, bron);
}

bool ClsPersoonVergelijk::rustOpGeneraties()
{
    const auto& sleutels = NsProgrammaSettings::PersonsList.ColumnSort;
    // Keys behind the first 0 play no part in vergelijkMet, so they are not searched here either.
    const auto einde = std::find(std::begin(sleutels), std::end(sleutels), 0);
    return std::find(std::begin(sleutels), einde, Personenkolom::sorteersleutel(Personenkolom::generatie)) != einde;
}

void ClsPersoonVergelijk::sorteer(std::vector<ClsPersoon*>& personen) const
{
    const auto& ingesteld = NsProgrammaSettings::PersonsList.ColumnSort;
    // The vector converts to a span and so picks the other overload; it lives until that call
    // returns.
    sorteer(personen, std::vector<int>(std::begin(ingesteld), std::end(ingesteld)));
}

void ClsPersoonVergelijk::sorteer(std::vector<ClsPersoon*>& personen, std::span<const int> sleutels) const
{
    Sorteerbron bron(boom);
    // std::sort copies its comparer. Capturing bron by reference lets all copies share one set of
    // answers.
    std::sort(personen.begin(), personen.end(),
              [&](const ClsPersoon* a, const ClsPersoon* b) { return vergelijkMet(sleutels, *a, *b, bron) < 0; });
}
