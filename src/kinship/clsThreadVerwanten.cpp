#include "kinship/clsThreadVerwanten.h"
#include "database/clsDatabase.h"
#include "database/records/clsPersoonKoppeling.h"
#include "kinship/clsAfstammingsLijst.h"
#include "kinship/clsVooroudersLijst.h"
#include <algorithm>

namespace
{
bool isVrouw(const ClsPersoon& persoon)
{
    return persoon.geslachtGet() == gsVrouw;
}

// Lists an ancestor and his descendants. Ancestors are given in ascending order, so a father comes before his wife.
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
        ClsBitset pad;
        pad.voegToe(true);
        pad.voegToe(isVrouw(voorouder));
        std::uint32_t zekerheid = voorouders.zekerheid(nummer);
        if (ClsPersoon* bekend = verwanten.zoek(persoonId); !bekend)
            neemOp(voorouder, {nummer, 1, zekerheid});
        else if (!noteerMoeder(*bekend, {nummer, pad.waarde(), zekerheid}))
            zekerheid = 0;
        daal(persoonId, generaties - generatieVanNummer(nummer), nummer, pad, zekerheid);
    }

private:
    void neemOp(ClsPersoon persoon, const StructPersoonNummering& code)
    {
        persoon.zetNummering(code, {});
        verwanten.voegToe(persoon);
    }

    // Who was found through the husband of this ancestor descends from the couple and gets a second code.
    static bool noteerMoeder(ClsPersoon& persoon, const StructPersoonNummering& code)
    {
        const StructPersoonNummering eerste = persoon.referentieNummering();
        if (code.primair % 2 == 0 || code.secundair % 2 == 0 || eerste.primair != code.primair - 1 ||
            eerste.secundair != code.secundair - 1)
            return false;
        persoon.zetNummering(eerste, code);
        return true;
    }

    // `pad` is the number of the ancestor as the children of `ouderId` see it.
    void daal(std::uint32_t ouderId, unsigned rest, std::uint64_t nummer, const ClsBitset& pad, std::uint32_t zekerheid)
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
            const StructPersoonNummering code{nummer, pad.waarde(),
                                              std::max(zekerheid, kind.koppeling.betrouwbaarheid)};
            if (ClsPersoon* bekend = verwanten.zoek(kind.persoon.idGet()); !bekend) {
                neemOp(kind.persoon, code);
            } else if (!noteerMoeder(*bekend, code)) {
                if (StructPersoonNummering eerste = bekend->referentieNummering();
                    nummer == 1 && eerste.secundair > code.secundair) {
                    eerste.secundair = code.secundair;
                    bekend->zetNummering(eerste, bekend->tweedeNummering());
                }
                continue;
            }
            ClsBitset verder = pad;
            verder.voegIn(1, isVrouw(kind.persoon));
            daal(kind.persoon.idGet(), rest - 1, nummer, verder, code.zekerheid);
        }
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
        worker->OnTerminate = gereed;
        return worker;
    });
}
