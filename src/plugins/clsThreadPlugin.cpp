/*
 * Runs the worker that either installs the packages of a given list or builds that list afresh and
 * looks up the newest versions. To build it, the descriptions on disk are read first; then the
 * version file of each part is laid over its record, as long as nobody has asked the worker to
 * stop. The list is the starter's own object, changed in place through a reference, so nothing
 * else may touch it meanwhile.
 */
#include "clsThreadPlugin.h"
#include "pakketten.h"
#include "platform/bestandssysteem.h"
#include "platform/uitzondering.h"
#include "services/logboek.h"
#include "services/nsKwistel.h"
#include "settings/bureauset.h"
#include "settings/nsKwistelFolder.h"
#include <QElapsedTimer>
#include <QTime>

using namespace Qt::StringLiterals;

ClsThreadPlugin::ClsThreadPlugin(Pakketlijst& lijst, Modus modus, Installatievenster venster)
    : ClsThread(u"Invoegtoepassing"_s, Bereik::programma), lijst(lijst), modus(modus), venster(std::move(venster))
{
}

void ClsThreadPlugin::Execute()
{
    if (modus == installeren)
        return installeer();
    stelLijstSamen();
    for (ClsPlugin& onderdeel : lijst)
        if (!Terminated())
            controleerVersie(onderdeel);
}

void ClsThreadPlugin::stelLijstSamen()
{
    // `alles` takes both sources, `programmadelen` only the first, and `invoegtoepassingen` starts
    // from an empty list. What the list held before is dropped in all three.
    lijst = modus == invoegtoepassingen ? Pakketlijst() : leesProgrammadelen();
    if (modus != programmadelen)
        zoekInvoegtoepassingen(NsKwistelFolder::geefInvoegtoepassingenFolder());
}

// A folder with a description is one plug-in, with all that lies below it.
void ClsThreadPlugin::zoekInvoegtoepassingen(const QString& map)
{
    static const QStringList geenInvoegtoepassing = {u"kwistel-rapporten"_s, bureauset, u"grafische rapporten"_s,
                                                     u"lib kwistel"_s, u"lib user"_s};
    auto inhoud = Bestandssysteem::leesbareInhoud(map);
    std::erase_if(inhoud, [](const Bestandssysteem::Ingang& ingang) { return ingang.isVerborgen; });
    // The files come before the folders: a description ends the search here, so one in a subfolder
    // doesn't count as a second plug-in.
    for (const auto& ingang : inhoud)
        if (!ingang.isMap && isBeschrijvingsnaam(ingang.naam) && !isNaamVanProgrammadeel(ingang.naam))
            return lijst.push_back(leesPakketbeschrijving(map + ingang.naam));
    for (const auto& ingang : inhoud)
        if (ingang.isMap && !geenInvoegtoepassing.contains(ingang.naam, Qt::CaseInsensitive))
            zoekInvoegtoepassingen(map + ingang.naam + u'/');
}

void ClsThreadPlugin::controleerVersie(ClsPlugin& onderdeel)
{
    // A part that is skipped here keeps `nieuwsteOnbekend` true, so its `nieuwsteVersie` says
    // nothing yet.
    if (!onderdeel.automatischBijwerken || onderdeel.versiebestand.isEmpty() || !ClsWwwWrapper::isVerbonden())
        return;
    QElapsedTimer klok;
    klok.start();
    try {
        ClsPlugin gelezen = onderdeel; // a version file counts whole or not at all
        const ClsWwwWrapper web([this] { return Terminated(); });
        if (gelezen.leesBeschrijving(web.leesRegels(onderdeel.versiebestand))) {
            onderdeel = gelezen;
            onderdeel.nieuwsteOnbekend = false;
        }
    } catch (const EConvertError& fout) {
        Logboek::schrijfLogregel(u"[FOUT] Versiebestand van %1: %2"_s.arg(onderdeel.naam, fout.Message));
    }
    if (uitgebreidLoggen) {
        // The last digit of the milliseconds is cut off: 1234 ms is logged as 00:00:01:23.
        const QTime duur = QTime::fromMSecsSinceStartOfDay(int(klok.elapsed()));
        Logboek::schrijfLogregel(onderdeel.naam + u" gelezen in "_s + duur.toString(u"hh:mm:ss:zzz").chopped(1));
    }
}

bool ClsThreadOndersteuningPlugin::start(Pakketlijst& lijst, ClsThreadPlugin::Modus modus,
                                         const std::function<void()>& klaar, const Installatievenster& venster)
{
    return ThreadOndersteuning::start([&] {
        auto nieuw = std::make_unique<ClsThreadPlugin>(lijst, modus, venster);
        nieuw->OnTerminate = klaar;
        return nieuw;
    });
}
