#include "database/recordbestanden.h"

// The lists whose texts the windows complete while the user types. Notes and the names of groups are not among them.
void ClsDatabase::zetAutoAanvullen(bool aan)
{
    for (ClsTekstlijst* lijst : {&codes,
                                 &achternamen,
                                 &voornamen,
                                 &tussenvoegsels,
                                 &straten,
                                 &plaatsen,
                                 &landen,
                                 &beroepen,
                                 &religies,
                                 &bronnen,
                                 &redenenScheiding,
                                 &oorzakenOverlijden,
                                 &materiaalteksten,
                                 &uitzoekteksten,
                                 &functies,
                                 &heerlijkheden,
                                 &onderscheidingen,
                                 &opleidingen,
                                 &predikaten,
                                 &titels,
                                 &vermeldingen})
        lijst->zetAutoAanvullen(aan);
}
