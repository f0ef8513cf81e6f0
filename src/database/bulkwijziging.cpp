#include "database/bulkwijziging.h"
#include "database/boomvensters.h"
#include "database/recordbestanden.h"
#include "platform/diagnose.h"
#include <future>

Bulkwijziging::Bulkwijziging(ClsDatabase& boom) : stamboom(boom), aantalPersonen(boom.personenlijst.aantalPersonen())
{
    if (stamboom.bulkdiepte++ > 0)
        return;
    stamboom.feitenlijst.stelOrdeUit();
    stamboom.materiaallijst.stelOrdeUit();
}

Bulkwijziging::~Bulkwijziging()
{
    if (--stamboom.bulkdiepte > 0)
        return;
    try {
        // The facts are sorted beside the persons: both take long in a large tree.
        std::future<void> feiten = std::async([this] { stamboom.feitenlijst.herstelOrde(); });
        stamboom.materiaallijst.herstelOrde();
        if (stamboom.personenlijst.aantalPersonen() > aantalPersonen)
            stamboom.personenlijst.kopieerLijst(); // they are to be seen
        stamboom.personenlijst.sorteer(true);
        feiten.get();
        vernieuwGroepsvenster();
    } catch (const std::exception& fout) { // a disk that fails; the next change of a person will tell
        Diagnose::uitzondering(QStringLiteral("Bulkwijziging"), fout);
    }
}
