/*
 * Searches a family tree for blood relatives by going up and then down. The searcher numbers the
 * ancestors, 1 for the person and then 2n for a father and 2n + 1 for a mother, and descends from
 * them along biological children. A relative's code joins two numbers of the common ancestor: the
 * one he has for the person and the one he has for the relative. The plain function and the worker
 * drive it alike: begin once, then behandel in ascending order, on which neemOp relies.
 */
#include "kinship/clsThreadVerwanten.h"
#include "database/clsDatabase.h"
#include "database/records/clsPersoonKoppeling.h"
#include "kinship/clsVooroudersLijst.h"
#include <algorithm>

namespace
{
// Lists an ancestor and his descendants. Ancestors are given in ascending order, so a father comes before his wife. Who
// is related in several ways is listed with the shortest.
class Verwantenzoeker
{
public:
    Verwantenzoeker(const ClsDatabase& stamboom, unsigned generaties, ClsVerwantenLijst& verwanten,
                    const ClsThread* thread = nullptr)
        : stamboom(stamboom), generaties(std::min(generaties, diepsteGeneratie)), verwanten(verwanten), thread(thread)
    {
    }

    void begin(std::uint32_t persoonId)
    {
        voorouders = ClsVooroudersLijst(ClsOuders(stamboom), persoonId, generaties + 1, false);
        verwanten.leegmaken();
    }
    const std::map<std::uint64_t, std::uint32_t>& werklijst() const { return voorouders.personen(); }

    void behandel(std::uint64_t nummer, std::uint32_t persoonId)
    {
        const ClsPersoon voorouder = stamboom.geefPersoon(persoonId);
        if (voorouder.idGet() == 0)
            return;
        const StructPersoonNummering code{nummer, 1, voorouders.zekerheid(nummer)};
        neemOp(voorouder, code);
        // The steps down are what the way up has left over: with 4 generations a grandfather,
        // number 4, gets 2. An ancestor beyond the limit would make this unsigned difference wrap
        // round.
        daal(ClsOuders(stamboom), persoonId, generaties - generatieVanNummer(nummer), code);
    }

private:
    static unsigned afstand(const StructPersoonNummering& code)
    {
        return generatieVanNummer(code.primair) + generatieVanNummer(code.secundair);
    }

    // Whether his descendants may be related through him in a way that is not listed yet.
    bool neemOp(ClsPersoon persoon, const StructPersoonNummering& code)
    {
        ClsPersoon* const bekend = verwanten.zoek(persoon.idGet());
        if (!bekend) {
            persoon.zetNummering(code, {});
            verwanten.voegToe(persoon);
            return true;
        }
        StructPersoonNummering eerste = bekend->referentieNummering();
        // A shorter way replaces both codes. Seen from grandfather 4 the father would be 4 and 2,
        // distance 3, but he is known as 2 and 1, distance 1, so he stays as he is.
        if (afstand(code) < afstand(eerste)) {
            bekend->zetNummering(code, {});
            return true;
        }
        // Who was found through the husband of this ancestor descends from the couple and gets a second code.
        if (code.primair % 2 && code.secundair % 2 && eerste.primair == code.primair - 1 &&
            eerste.secundair == code.secundair - 1) {
            // A brother found as 2 and 2 now also gets 3 and 3. Returning true lets his children
            // follow, who have 2 and 4 and get 3 and 5 as their second code.
            bekend->zetNummering(eerste, code);
            return true;
        }
        // Among the person's own descendants the lowest number wins, whatever the order of the
        // children: a man's grandchild reached through a son as 4 and through a daughter as 6
        // keeps 4.
        if (code.primair == 1 && eerste.secundair > code.secundair) {
            eerste.secundair = code.secundair;
            bekend->zetNummering(eerste, bekend->tweedeNummering());
        }
        return false;
    }

    // `code` is that of the parent.
    void daal(const ClsOuders& ouders, std::uint32_t ouderId, unsigned rest, const StructPersoonNummering& code)
    {
        if (rest == 0)
            return;
        ClsPersoonKoppelingen kinderen;
        stamboom.zoekGekoppeldePersonen(ouderId, ktKind, false, kinderen);
        for (const ClsPersoonKoppeling& kind : kinderen) {
            if (thread && thread->Terminated())
                return;
            if (kind.koppeling.subsoort != ksBiologisch)
                continue;
            const std::uint32_t kindId = kind.persoon.idGet();
            // The ancestor's number for the person stays the same on the way down; only the
            // relative's side grows. The certainty is the highest value met along the line.
            const StructPersoonNummering vanKind{code.primair,
                                                 gezienVanKind(code.secundair, isMoeder(ouders, kindId, ouderId)),
                                                 std::max(code.zekerheid, kind.koppeling.betrouwbaarheid)};
            if (neemOp(kind.persoon, vanKind))
                daal(ouders, kindId, rest - 1, vanKind);
        }
    }

    static bool isMoeder(const ClsOuders& ouders, std::uint32_t kindId, std::uint32_t ouderId)
    {
        const auto& alle = ouders.van(kindId);
        return std::any_of(alle.begin(), alle.end(),
                           [&](const ClsOuders::Ouder& ouder) { return ouder.id == ouderId && ouder.moeder; });
    }

    // The number that an ancestor of the parent has for the child: one more digit behind the leading 1.
    static std::uint64_t gezienVanKind(std::uint64_t nummer, bool viaMoeder)
    {
        // The value of the leading 1. Number 2, binary 10, becomes 4 (100) through a father and 6
        // (110) through a mother, so the digits already there keep their place at the end.
        const std::uint64_t hoogste = std::uint64_t(1) << generatieVanNummer(nummer);
        return nummer + hoogste + (viaMoeder ? hoogste : 0);
    }

    const ClsDatabase& stamboom;
    const unsigned generaties;
    ClsVerwantenLijst& verwanten;
    const ClsThread* thread;
    ClsVooroudersLijst voorouders;
};
} // namespace

void zoekVerwanten(const ClsDatabase& stamboom, std::uint32_t persoonId, unsigned generaties, ClsVerwantenLijst& uit)
{
    Verwantenzoeker zoeker(stamboom, generaties, uit);
    zoeker.begin(persoonId);
    for (const auto& [nummer, voorouder] : zoeker.werklijst())
        zoeker.behandel(nummer, voorouder);
}

ClsThreadVerwanten::ClsThreadVerwanten(const ClsDatabase& stamboom, std::uint32_t persoonId, Voortgang voortgang,
                                       unsigned generaties, ClsVerwantenLijst& verwanten)
    : ClsThread(QStringLiteral("Verwantschap")), stamboom(stamboom), persoonId(persoonId),
      voortgang(std::move(voortgang)), generaties(generaties), verwanten(verwanten)
{
}

void ClsThreadVerwanten::Execute()
{
    // The steps below use this searcher and the counter by reference, so each one must be finished
    // before synchroniseer returns.
    Verwantenzoeker zoeker(stamboom, generaties, verwanten, this);
    const auto meld = [&](int gedaan) {
        if (voortgang)
            voortgang(int(zoeker.werklijst().size()), gedaan);
    };
    synchroniseer([&] {
        if (Terminated())
            return;
        zoeker.begin(persoonId);
        meld(0);
    });
    int gedaan = 0;
    for (auto plaats = zoeker.werklijst().begin(); plaats != zoeker.werklijst().end() && !Terminated(); ++plaats)
        synchroniseer([&] {
            zoeker.behandel(plaats->first, plaats->second);
            if (!Terminated())
                meld(++gedaan);
        });
    synchroniseer([&] { meld(int(zoeker.werklijst().size())); });
}

bool ClsThreadOndersteuningVerwanten::start(const ClsDatabase& stamboom, std::uint32_t persoonId,
                                            ClsVerwantenLijst& verwanten, unsigned generaties,
                                            const ClsThreadVerwanten::Voortgang& voortgang,
                                            const std::function<void()>& gereed)
{
    return ThreadOndersteuning::start([&] {
        auto worker = std::make_unique<ClsThreadVerwanten>(stamboom, persoonId, voortgang, generaties, verwanten);
        // Set before the worker is handed over, so that it is there however soon the thread ends.
        // The worker keeps references to the tree and the list, which must both outlive it.
        worker->OnTerminate = gereed;
        return worker;
    });
}
