#pragma once
#include "services/threadOndersteuning.h"
#include <vector>

class ClsDatabase;

// Owns at most one worker that works out who is in a group. For the main thread, which knows it too from then on: see
// bekendePersonenInGroep.
class ClsThreadOndersteuningPersonenInGroep : public ThreadOndersteuning
{
public:
    ClsThreadOndersteuningPersonenInGroep() : ThreadOndersteuning(QStringLiteral("groep")) {}
    // The worker fills a list of its own, in the order in which members are shown, or by ascending id. At its end that
    // becomes `leden`, unless the worker was stopped with the tree, and `gereed` runs on the main thread and calls
    // stop(true).
    bool start(const ClsDatabase& boom, std::uint32_t groepId, std::vector<std::uint32_t>& leden,
               const std::function<void(bool volledig)>& gereed, bool opNaam = true);
};
