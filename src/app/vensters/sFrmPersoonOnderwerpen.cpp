#include "sFrmPersoon.h"

// Each subject adds its own menu rows, buttons and pages to the main window, in its own source file. A subject that
// puts a row in front of another subject's row comes after it in this list.
void TFrmPersoon::bouwOnderwerpen()
{
    bouwInstellingen();
    bouwOndersteuning();
    bouwVersiebeheer();
    bouwDiagnose();
    bouwPersoonvensters();
    bouwControle();
    bouwVerwanten();
    bouwMateriaal();
    bouwFeiten();
    bouwAantekeningen();
    bouwGedcom();
    bouwGroepen();
    bouwOnline();
    bouwOpschonen();
    bouwVeiligheidskopie();
    bouwRapporten();
    bouwDebugger();
}
