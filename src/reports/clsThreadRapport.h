#pragma once
#include "platform/clsThread.h"
#include "templates/clsRapportbrug.h"
#include "templates/rapportLoop.h"

class ClsDatabase;
class ClsSjabloonParser;

// The worker that checks and runs one template and leaves the outcome in `rapportStatus`. Whoever starts the run owns
// it; the run's record, the tree and the window must outlive it. Give it a privacy state (Privacystatus::zetVan with
// its `threadId`) and `start` it. To stop it set `rapportAfbreken`, or call `Terminate`.
class ClsThreadRapport : public ClsThread, public ClsRapportbrug
{
public:
    ClsThreadRapport(RapportLoop& loop, ClsDatabase& database, IRapportvenster& venster);
    ~ClsThreadRapport() override;

protected:
    void Execute() override;
    bool moetEindigen() const override { return Terminated(); }

private:
    void draai(ClsSjabloonParser& parser, ClsSjabloonBestand& sjabloon, ClsSjabloonBestand& console);
    eRapportstatus besluit(int aantalFouten, ClsSjabloonBestand& console) const;

    ClsDatabase& database;
};
