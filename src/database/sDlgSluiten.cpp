/*
 * Gives the database a maker for its closing window, which handles pending messages before closing
 * goes on.
 */
#include "sDlgSluiten.h"
#include "clsDatabase.h"
#include "platform/berichten.h"

void TDlgSluiten::registreer()
{
    ClsDatabase::zetSluitvenster([](const QString& titel) {
        auto venster = std::make_unique<TDlgSluiten>(titel);
        venster->show();
        verwerkBerichten();
        return venster;
    });
}
