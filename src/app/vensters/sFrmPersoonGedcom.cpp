#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "gedcom/sDlgGedcomImport.h"
#include "lists/sCmpPersonenlijst.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "sFrmPersoon.h"
#include "services/nsKwistel.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QScopedValueRollback>

void TFrmPersoon::bouwGedcom()
{
    voegOpdrachtenToe(
        "MenuBestand", "ActBestandAfsluiten",
        {{"ActBestandGedcomImport", u"&Importeer GEDCOM...", "Ctrl+Shift+I", nullptr, &TFrmPersoon::Import1Click,
          [](const Toestand& s) { return !s.alleenLezen; }, u"Importeer GEDCOM-bestand"},
         lijn});
}

// The path of the open tree after an import; empty when there was none.
QString TFrmPersoon::importeerGedcom()
{
    veldVastleggen();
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
