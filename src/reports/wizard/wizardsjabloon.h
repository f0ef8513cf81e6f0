#pragma once
#include "platform/tColor.h"
#include <QString>

// The work of the report wizard without its window: the user's choices, and the template of a web site that is put
// together from them and from the piece files in the folder "Wizard" of the templates. For the main thread.

struct Wizardkeuzes {
    enum class Bereik { volledig, deel, persoon };
    enum class Lijn { beide, mannen, vrouwen };

    QString naam; // under "Overige rapporten"
    QString map;  // of the site: inside the report output folder, or relative to it
    bool maakMap = true;

    Bereik bereik = Bereik::volledig;
    bool voorgeslacht = false, nageslacht = true; // these three count for Bereik::deel only
    Lijn lijn = Lijn::beide;

    bool achternaamindex = false, letterindex = false;
    int letters = 1;

    QString lettertype = QStringLiteral("Tahoma");
    int lettergrootte = 10;
    TColor kleurTekst = 0x000000, kleurLink = 0xFF0000, kleurBezocht = 0x990000, kleurHover = 0x0000FF,
           kleurAchtergrond = 0xCCFFFF, kleurBlad = 0x99FFFF;
};

namespace NsWizardRapport
{
// Where the template of that name comes, among the user's own reports.
QString sjabloonpad(const QString& naam);

// Writes the template and tells the user how that went. An earlier template of the name stays unless the new one is
// whole. Raises when the disk refuses the file.
void genereerRapportbeschrijving(const Wizardkeuzes& keuzes);
} // namespace NsWizardRapport
