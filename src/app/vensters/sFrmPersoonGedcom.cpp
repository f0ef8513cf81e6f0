#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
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

void TFrmPersoon::bouwGedcom()
{
    voegOpdrachtenToe(
        "MenuBestand", "ActBestandAfsluiten",
        {{"ActBestandGedcomImport", u"&Importeer GEDCOM...", "Ctrl+Shift+I", nullptr, &TFrmPersoon::Import1Click,
          [](const Toestand& s) { return !s.alleenLezen; }, u"Importeer GEDCOM-bestand"},
         {"ActBestandGedcomExport", u"&Exporteer GEDCOM...", "Ctrl+Shift+E", nullptr,
          &TFrmPersoon::MitExportGedcomClick, [](const Toestand& s) { return s.personen; },
          u"Exporteer GEDCOM-bestand"},
         lijn});
}

// The path of the open tree after an import; empty when there was none.
QString TFrmPersoon::importeerGedcom()
{
    veldVastleggen();
    stopBestandherstelThread();
    auto* dialoog = new TDlgGedcomImport(this, {[this] { return sluitBestandMetVraag(true); },
                                                [this](const QString& pad) {
                                                    voegToeAanBestandsgeschiedenis(pad);
                                                    NsProgrammaSettings::Main.Recent = pad;
                                                }}); // frees itself
    {
        const QScopedValueRollback vullen(bezigMetBijwerken, true);
        if (dialoog->ShowModal() != mrOk)
            return {};
    }
    raise();
    zetVenstertitel();
    personenlijst->vernieuwLijst();
    menuStatusBijwerken();
    if (!Database)
        return {};
    if (const ClsPersonenLijst& personen = Database->personenlijst; personen.aantal() > 0) {
        herstelReferentiepersoon();
        gaNaarPersoon(personen[0]->idGet());
    }
    Q_EMIT boomsignalen().stamboomGeopend();
    return Database->stamboompad;
}

void TFrmPersoon::MitExportGedcomClick()
{
    veldVastleggen();
    // Shift asks for the settings first, but not as a part of the shortcut Ctrl+Shift+E.
    const Qt::KeyboardModifiers toetsen = buitenwereld().toetsen();
    if (toetsen.testFlag(Qt::ShiftModifier) && !toetsen.testFlag(Qt::ControlModifier)) {
        if (!TDlgInstellingen::laatWijzigen(this, TDlgInstellingen::TabUitvoer, TDlgInstellingen::Daarna::niets))
            return;
        hintsInstellen();
        if (huidigePersoon)
            gaNaarPersoon(huidigePersoon->persoonId);
    }
    TDlgGedcomExport::vraagEnToon(this);
}
