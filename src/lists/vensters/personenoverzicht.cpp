/*
 * Makes the text in an inner block and opens the preview after it, so that the filter and the
 * hourglass have ended by then, also when the making throws.
 */
#include "lists/vensters/personenoverzicht.h"
#include "lists/clsRapportIntern.h"
#include "platform/privacystatus.h"
#include "platform/vensters/toepassing.h"
#include "settings/sDlgPrivacyFilter.h"

void toonOverzichtMetPersonen(const QString& titel, const std::function<QString()>& inhoud)
{
    const auto filter = DlgPrivacyFilter->vraagPrivacyfilter(TDlgPrivacyFilter::rapportvraag, pfsGevraagdNiet);
    if (!filter)
        return;
    QString html;
    {
        const Privacystatus::Wacht hier(*filter);
        const Zandloper zandloper;
        html = inhoud();
    }
    ClsRapportIntern(titel).voegToe(html);
}
