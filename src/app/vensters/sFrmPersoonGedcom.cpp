/*
 * Adds GEDCOM import and export to the file menu and does the work around their dialogs. After an
 * import the title, list and menus are renewed first, then a person is chosen, and only at the end
 * does stamboomGeopend tell the rest of the program about the tree. Export may pass through the
 * settings before its own dialog opens.
 */
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/eigenMappen.h"
#include "gedcom/sDlgGedcomExport.h"
#include "gedcom/sDlgGedcomImport.h"
#include "lists/sCmpPersonenlijst.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/buitenwereld.h"
#include "sFrmPersoon.h"
#include "services/nsKwistel.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/sDlgInstellingen.h"
#include <QScopedValueRollback>

namespace
{
void importeerGedcom(TFrmPersoon& venster)
{
    venster.veldVastleggen();
    venster.stopBestandherstelThread();
    // The dialog closes the open tree through the first callback and gets its result back; the
    // second records a path in the history and as the recent file.
    auto* dialoog = new TDlgGedcomImport(&venster, {[&venster] { return venster.sluitBestandMetVraag(true); },
                                                    [&venster](const QString& pad) {
                                                        venster.voegToeAanBestandsgeschiedenis(pad);
                                                        NsProgrammaSettings::Main.Recent = pad;
                                                    }}); // frees itself
    {
        // Holds only while the dialog runs. The old value returns on a cancel too, and before the
        // refresh below.
        const QScopedValueRollback vullen(bezigMetBijwerken, true);
        if (dialoog->ShowModal() != ClsVensterbasis::mrOk)
            return;
    }
    venster.raise();
    venster.zetVenstertitel();
    venster.personenlijst->vernieuwLijst();
    venster.menuStatusBijwerken();
    if (!Database)
        return;
    // An import without persons leaves an empty list, which has no first element to go to.
    if (const ClsPersonenLijst& personen = Database->personenlijst; personen.aantal() > 0) {
        venster.herstelReferentiepersoon();
        venster.gaNaarPersoon(personen[0]->idGet());
    }
    EigenMappen::vraagVreemde(*Database);
    Q_EMIT boomsignalen().stamboomGeopend();
}

void MitExportGedcomClick(TFrmPersoon& venster)
{
    venster.veldVastleggen();
    // Shift asks for the settings first, but not as a part of the shortcut Ctrl+Shift+E.
    const Qt::KeyboardModifiers toetsen = buitenwereld().toetsen();
    if (toetsen.testFlag(Qt::ShiftModifier) && !toetsen.testFlag(Qt::ControlModifier)) {
        // Cancelling the settings cancels the export as well.
        if (!TDlgInstellingen::laatWijzigen(&venster, TDlgInstellingen::TabUitvoer, TDlgInstellingen::Daarna::niets))
            return;
        venster.hintsInstellen();
        if (huidigePersoon)
            venster.gaNaarPersoon(huidigePersoon->persoonId);
    }
    TDlgGedcomExport::vraagEnToon(&venster);
}
} // namespace

void TFrmPersoon::bouwGedcom()
{
    // The rule for importing does not ask for an open tree, while exporting needs persons.
    voegOpdrachtenToe(
        "MenuBestand", "ActBestandAfsluiten",
        {{"ActBestandGedcomImport", u"&Importeer GEDCOM...", "Ctrl+Shift+I", nullptr, importeerGedcom,
          [](const Toestand& s) { return !s.alleenLezen; }, u"Importeer GEDCOM-bestand"},
         {"ActBestandGedcomExport", u"&Exporteer GEDCOM...", "Ctrl+Shift+E", nullptr, MitExportGedcomClick,
          [](const Toestand& s) { return s.personen; }, u"Exporteer GEDCOM-bestand"},
         lijn});
}
