#pragma once
#include "database/records/clsFeitRecord.h"
#include <vector>

// What the facts page of the main window does, without its windows. For the main thread.

class ClsDatabase;
class ClsPersoonHoofdvenster;

// What goes into the fact dialog and comes out of it.
struct ClsFeitInvoer {
    static constexpr int eigenCategorie = -1;

    ClsFeitRecord feit;
    int categorie = 0; // position in the list of categories, or `eigenCategorie` for one that was typed
    bool toevoegen = true;
    bool ouders = false, broersEnZusters = false, partner = false, kinderen = false; // they get a new fact too
};

// Gives the fact to the person, and a copy of their own to each of the chosen relatives. Answers the id of the person's
// fact; 0: nobody got it, as the user has been told.
std::uint32_t voegFeitToeMetFamilie(ClsDatabase& stamboom, const ClsPersoonHoofdvenster& persoon,
                                    const ClsFeitInvoer& invoer);
// The pictures of the fact stay with the person.
void verwijderFeit(ClsDatabase& stamboom, std::uint32_t persoonId, const ClsFeitRecord& feit);

enum eFeitkolom : int { fkSoort, fkPeriode, fkBron, fkInhoud, fkNotitie, aantalFeitkolommen };
// A cell of the facts grid as mini-HTML; row 0 is the heading. A fact of the user's own category has its note in the
// content column.
QString feitcel(const std::vector<ClsFeitRecord>& feiten, int kolom, int rij);
// "Dorpsstraat 1,6711 AA,Ede,Nederland"
QString adresVoorKaart(const ClsDatabase& stamboom, const ClsFeitRecord& feit);
