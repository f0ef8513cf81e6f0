#include "selection/clsThreadPersonenInGroep.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/groepsleden.h"

namespace
{
class ClsThreadPersonenInGroep : public ClsThread
{
public:
    ClsThreadPersonenInGroep(const ClsDatabase& boom, std::uint32_t groepId)
        : ClsThread(QStringLiteral("PersonenInGroep")), boom(boom), groepId(groepId)
    {
    }
    ~ClsThreadPersonenInGroep() override { stopEnWacht(); }

    std::optional<std::vector<std::uint32_t>> leden; // once it is complete

private:
    void Execute() override
    {
        const std::vector<std::uint32_t> ids = geefPersonenInGroep(boom, groepId);
        std::vector<ClsPersoon> kopieen;
        kopieen.reserve(ids.size()); // `rij` points into it
        std::vector<const ClsPersoon*> rij;
        for (const std::uint32_t persoonId : ids) {
            if (Terminated())
                return;
            if (kopieen.emplace_back(boom.personenlijst.geefKopie(persoonId)).idGet() != 0)
                rij.push_back(&kopieen.back());
        }
        sorteerGroepsleden(boom, rij);
        leden.emplace();
        for (const ClsPersoon* persoon : rij)
            leden->push_back(persoon->idGet());
    }

    const ClsDatabase& boom;
    const std::uint32_t groepId;
};
} // namespace

bool ClsThreadOndersteuningPersonenInGroep::start(const ClsDatabase& boom, std::uint32_t groepId,
                                                  std::vector<std::uint32_t>& leden,
                                                  const std::function<void(bool)>& gereed)
{
    return ThreadOndersteuning::start([&] {
        auto worker = std::make_unique<ClsThreadPersonenInGroep>(boom, groepId);
        worker->OnTerminate = [&leden, gereed, &gevonden = worker->leden] {
            if (gevonden)
                leden = std::move(*gevonden);
            gereed(gevonden.has_value());
        };
        return worker;
    });
}
