/*
 * Works out the members of a group on a worker thread and hands them over when it ends. The worker
 * writes only to its own lists; the closing handler passes the ids on to be remembered, moves the
 * members to the caller's list and reports whether they are complete. An optional that is still
 * empty marks a run that broke off.
 */
#include "selection/clsThreadPersonenInGroep.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/groepsleden.h"

namespace
{
class ClsThreadPersonenInGroep : public ClsThread
{
public:
    ClsThreadPersonenInGroep(const ClsDatabase& boom, std::uint32_t groepId, bool opNaam)
        : ClsThread(QStringLiteral("PersonenInGroep")), onthoud(onthouderVanLeden(boom, groepId)), boom(boom),
          groepId(groepId), opNaam(opNaam)
    {
    }
    // Must wait here and not in the base class: by then the lists that Execute fills would be
    // gone.
    ~ClsThreadPersonenInGroep() override { stopEnWacht(); }

    const std::function<void(const std::vector<std::uint32_t>&)> onthoud;
    std::vector<std::uint32_t> ids;
    std::optional<std::vector<std::uint32_t>> leden; // once it is complete

private:
    void Execute() override
    {
        ids = geefPersonenInGroep(boom, groepId);
        if (!opNaam) {
            leden = ids;
            return;
        }
        std::vector<ClsPersoon> kopieen;
        kopieen.reserve(ids.size()); // `rij` points into it
        std::vector<const ClsPersoon*> rij;
        for (const std::uint32_t persoonId : ids) {
            // Leaving here keeps `leden` without a value, so the caller's list is not touched and
            // `gereed` gets false.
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
    const bool opNaam;
};
} // namespace

bool ClsThreadOndersteuningPersonenInGroep::start(const ClsDatabase& boom, std::uint32_t groepId,
                                                  std::vector<std::uint32_t>& leden,
                                                  const std::function<void(bool)>& gereed, bool opNaam)
{
    return ThreadOndersteuning::start([&] {
        auto worker = std::make_unique<ClsThreadPersonenInGroep>(boom, groepId, opNaam);
        // `leden` is held by reference, so the caller's list must outlive the worker; `gereed` is
        // copied.
        worker->OnTerminate = [&leden, gereed, &worker = *worker] {
            const bool volledig = worker.leden.has_value();
            if (volledig) {
                worker.onthoud(worker.ids);
                leden = std::move(*worker.leden);
            }
            gereed(volledig);
        };
        return worker;
    });
}
