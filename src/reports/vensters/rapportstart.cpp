/*
 * Takes a requested template through a row of checks to a run window. The file must exist, the
 * keys may divert to the file itself or to the settings, and the privacy question must be
 * answered; each of these can end the start with false. The shorter forms add the held keys or the
 * file of a menu entry and end in the first one.
 */
#include "reports/vensters/rapportstart.h"
#include "database/clsDatabase.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "reports/sFrmRapport.h"
#include "reports/vensters/rapportmenus.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "settings/sDlgInstellingen.h"
#include "settings/sDlgPrivacyFilter.h"

using namespace Qt::StringLiterals;

bool NsRapportHelper::startRapport(QWidget* eigenaar, ClsPersoon persoon, const QString& gevraagd,
                                   IRapportdebugger* debugger, bool ctrl, bool shift, bool alt)
{
    const QString sjabloon = Bestandssysteem::metSchuineStrepen(Bestandssysteem::zoekBestand(gevraagd));
    if (!Bestandssysteem::bestaat(sjabloon)) {
        toonFout(ClsVertaler::vertaal(u"Rapport niet gevonden"_s) + u": "_s + gevraagd);
        return false;
    }
    if (shift && ctrl) {
        buitenwereld().open(QUrl::fromLocalFile(sjabloon));
        return false;
    }
    // The whole path counts, not just the file name: a template in a folder "Grafisch" opens the
    // graphic page too.
    const auto pagina = sjabloon.contains(u"grafisch", Qt::CaseInsensitive) ? TDlgInstellingen::TabOverzichtGrafisch
                                                                            : TDlgInstellingen::TabOverzichtTekst;
    if (shift && !TDlgInstellingen::laatWijzigen(eigenaar, pagina, TDlgInstellingen::Daarna::bewarenEnToepassen, true))
        return false;
    if (!Database) // another font size starts the program anew
        return false;

    const auto filter = DlgPrivacyFilter->vraagPrivacyfilter(TDlgPrivacyFilter::rapportvraag, pfsGevraagdNiet);
    if (!filter)
        return false;
    {
        // The guard lives for this block only and is gone before the window is made. The window
        // gets the filter as an argument of its own.
        const Privacystatus::Wacht gekozen(*filter);
        Database->magPubliceren(persoon, false); // notes the reason in the person; the template decides what follows
    }

    auto venster = std::make_unique<TFrmRapport>(eigenaar, debugger, *filter, geefInvoegtoepassingsmap(sjabloon));
    venster->genereer(sjabloon, alt, ctrl, {persoon});
    // release() hands the window over to the debugger. Without one, `venster` still owns it and
    // destroys it when this function returns.
    if (debugger)
        debugger->neemRapportvenster(venster.release());
    voegToeAanRecent(sjabloon);
    return true;
}

bool NsRapportHelper::startRapport(QWidget* eigenaar, const ClsPersoon& persoon, const QString& sjabloon)
{
    const Qt::KeyboardModifiers toetsen = buitenwereld().toetsen();
    return startRapport(eigenaar, persoon, sjabloon, nullptr, toetsen.testFlag(Qt::ControlModifier),
                        toetsen.testFlag(Qt::ShiftModifier), toetsen.testFlag(Qt::AltModifier));
}

void NsRapportHelper::startRapportVanMenu(QWidget* eigenaar, const ClsPersoon& persoon, const QAction* ingang)
{
    startRapport(eigenaar, persoon, geefRapportbestand(ingang));
}
