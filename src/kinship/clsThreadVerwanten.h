#pragma once
#include "kinship/clsVerwantenLijst.h"
#include "services/threadOndersteuning.h"

class ClsDatabase;

// Fills the list with the blood relatives of a person, the person included, in the order in which they are found. A
// relative is found when the generations up to the common ancestor and down again add up to at most `generaties`.
// Works at once, on the calling thread.
void zoekVerwanten(const ClsDatabase& stamboom, std::uint32_t persoonId, unsigned generaties, ClsVerwantenLijst& uit);

// Does the same in the background. The worker only sets the pace: it reads the tree and changes the list on the main
// thread, one ancestor at a time. The owner leaves the list alone until the worker has ended.
class ClsThreadVerwanten : public ClsThread
{
public:
    using Voortgang = std::function<void(int totaal, int gedaan)>; // called on the main thread

    ClsThreadVerwanten(const ClsDatabase& stamboom, std::uint32_t persoonId, Voortgang voortgang, unsigned generaties,
                       ClsVerwantenLijst& verwanten);
    ~ClsThreadVerwanten() override { stopEnWacht(); }

protected:
    void Execute() override;

private:
    const ClsDatabase& stamboom;
    const std::uint32_t persoonId;
    const Voortgang voortgang;
    const unsigned generaties;
    ClsVerwantenLijst& verwanten;
};

// Owns at most one such worker for a window. For the main thread only.
class ClsThreadOndersteuningVerwanten : public ThreadOndersteuning
{
public:
    ClsThreadOndersteuningVerwanten() : ThreadOndersteuning(QStringLiteral("verwanten")) {}
    // `gereed` runs on the main thread at the end and calls stop(true).
    bool start(const ClsDatabase& stamboom, std::uint32_t persoonId, ClsVerwantenLijst& verwanten, unsigned generaties,
               const ClsThreadVerwanten::Voortgang& voortgang, const std::function<void()>& gereed);
};
