/*
 * Carries out an installation while the calling window waits, and words the messages about a new
 * version of the program itself. installeerEnWacht gives the installing thread callbacks that
 * write directly to a label and progress bars, and returns when the thread is done.
 */
#include "installatie.h"
#include "platform/vensters/toepassing.h"
#include "plugins/clsThreadPlugin.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/vensters/clsKwistelHelp.h"
#include "settings/websites.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
// No events are handled during the wait, so the bar is painted at once.
ClsPluginCallback voortgangIn(QProgressBar* balk)
{
    // An absent bar gives an empty callback.
    if (!balk)
        return {};
    return ClsPluginCallback([balk](int maximum, int positie) {
        // Qt shows a busy indicator when minimum and maximum are both 0, so an unknown or empty
        // total counts as 1.
        balk->setMaximum(std::max(maximum, 1));
        balk->setValue(positie);
        balk->repaint();
    });
}
} // namespace

void installeerEnWacht(Pakketlijst& lijst, QLabel* naam, QProgressBar* download, QProgressBar* uitpakken,
                       QProgressBar* totaal)
{
    const Zandloper zandloper;
    // Clicks and keys are held back here, so that none can start another action just before the
    // work begins.
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents); // the bars have just been shown
    const auto toonNaam = [naam](const QString& text) {
        naam->setText(text);
        naam->repaint();
    };
    ClsThreadOndersteuningPlugin ondersteuning;
    ondersteuning.start(
        lijst, ClsThreadPlugin::installeren, {},
        {voortgangIn(download), voortgangIn(uitpakken), voortgangIn(totaal), toonNaam, ClsKwistelHelp::sluit});
    // The callbacks hold bare pointers to the controls, so the wait must end before the caller may
    // remove them.
    ondersteuning.wacht();
    naam->clear();
}

void meldProgrammaNietVervangen(const QString& reden)
{
    toonFout(ClsVertaler::vertaal(u"De nieuwe versie van Kwistel kan niet automatisch geïnstalleerd worden."_s) + u' ' +
             ClsVertaler::vertaal(u"Download Kwistel van"_s) + u' ' + downloadadres() + u' ' +
             ClsVertaler::vertaal(u"om het handmatig te kunnen installeren."_s) +
             (reden.isEmpty() ? QString() : u"\r\n\r\n"_s + reden));
}

bool vraagOmHerstart(const ClsPlugin& programma, const QString& opmerking)
{
    return stelVraag(ClsVertaler::vertaal(u"De nieuwe versie van Kwistel"_s) + u" ("_s +
                     programma.nieuwsteVersie.alsVersienummer() + u") "_s +
                     ClsVertaler::vertaal(u"is geïnstalleerd."_s) + u' ' +
                     ClsVertaler::vertaal(u"Kwistel opnieuw opstarten?"_s) + u"\r\n\r\n"_s +
                     ClsVertaler::vertaal(opmerking)) == Antwoord::ja;
}
