/*
 * Sends the queued match requests one at a time on a worker thread and hands each answer to
 * ClsMyHeritageMatchApi. A request either goes straight to the matching service, for which a valid
 * token must be fetched first, or travels in an XML envelope through the maker's server. The
 * queue, the token, the rate limits and the server status are shared by these steps. An entry can
 * vanish or change while its request is on its way, so an answer finds it again by its arrival
 * number and not by a pointer.
 */
#include "online/clsOnlineMatching.h"
#include "database/boomsignalen.h"
#include "database/groepBezig.h"
#include "database/recordbestanden.h"
#include "online/clsMyHeritageMatchApi.h"
#include "services/logboek.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsMyHeritage.h"
#include "settings/nsProgrammaInstellingen.h"

using namespace Qt::StringLiterals;
using NsProgrammaSettings::WebAddress;

namespace
{
constexpr int berichtMatches = 3, berichtToken = 5;

bool isDirect()
{
    // This setting decides both the route and the server address. The address is worked out in
    // onlineDienstenInstellen, which therefore has to run again after a change.
    return PreferencesOnlineServicesMyHeritage.CallMyHeritageFromKwistel;
}

bool isIngeschakeld()
{
    return PreferencesOnlineServices.UseOnlineServices && PreferencesOnlineServices.UseMyHeritage;
}

void meldStart(const ClsVuskoEntry& verzoek)
{
    static const QMap<int, QString> soorten = {{ovZelf, u"individual"_s},
                                               {ovPartner, u"spouse"_s},
                                               {ovOuder, u"parent"_s},
                                               {ovKind, u"child"_s},
                                               {ovBroerOfZus, u"sibling"_s}};
    static const QMap<int, QString> redenen = {{orNieuw, u"new data"_s},
                                               {orGewijzigd, u"changed data"_s},
                                               {orVerlopen, u"expired data"_s},
                                               {orInstellingen, u"changed settings"_s},
                                               {orGeforceerd, u"forced"_s}};
    voegMonitorregelToe(u"Request collection: %1"_s.arg(verzoek.volgnummer));
    voegMonitorregelToe(u"Start request matches for %1: %2 %3"_s.arg(
        soorten.value(verzoek.soort, u"unknown"_s), QString::number(verzoek.persoonId), verzoek.omschrijving));
    voegMonitorregelToe(u"Expected next request: "_s + verzoek.stempel.alsTekst());
    voegMonitorregelToe(u"Reason for requiring match: "_s + redenen.value(verzoek.reden, u"unknown"_s));
}

void meldStatus(const ClsThreadVusko& afzender)
{
    static const QStringList woorden = {QString(),      u"wait"_s,        u"offline"_s,      u"not used"_s,
                                        u"bad token"_s, u"bad request"_s, u"unknown error"_s};
    // The status is the index in the list of words, so both must keep the same order. Statuses
    // beyond osFoutToken are logged only for a direct match request.
    if (uitgebreidLoggen && afzender.status != osOnline &&
        (afzender.status <= osFoutToken || afzender.soort == Verzoeksoort::matches))
        Logboek::schrijfLogregel(u"Server: "_s + woorden[afzender.status]);
}
} // namespace

ClsOnlineMatching::ClsOnlineMatching() : thread(u"vusko"_s)
{
    // At once, because the next new person may get the same id.
    connect(&boomsignalen(), &Boomsignalen::persoonVerwijderd, this, [this](std::uint32_t id) {
        // Once the entry is gone, an answer still under way finds nothing in the queue and is not
        // stored under the reused number.
        if (wachtrij.verwijderPersoon(id))
            ClsMyHeritageMatchApi::meldVerwijderd();
    });
}

// ---- the state

void ClsOnlineMatching::bepaalStatus()
{
    // Switched off goes before paused. In the remaining case the status becomes online again,
    // whatever an earlier failure had made of it.
    onlineServerStatus = !isIngeschakeld() ? osUitgeschakeld : gepauzeerd ? osOffline : osOnline;
}

void ClsOnlineMatching::onlineDienstenInstellen()
{
    bepaalStatus();
    // The attempts start again from zero, which also lifts the stop that vraagAccessTokenAan makes
    // after too many of them.
    token.wisPogingen();
    vuskoServerUrl = QString(isDirect() ? WebAddress.Program : WebAddress.LocalService) + u"/Vuskoserver.ashx"_s;
    wachtrij.koppel(Database);
    if (Database)
        Database->onlineActief = onlineVerzoekenToegestaan();
    // When requests are no longer allowed, the running one is let go before the queue is emptied.
    if (!onlineVerzoekenToegestaan()) {
        stopVerzoek();
        wachtrij.leeg();
    }
}

void ClsOnlineMatching::pauzeer(bool aan)
{
    // A request on its way is not stopped here. While online work lies still, its answer does not
    // overwrite the paused status.
    gepauzeerd = aan;
    bepaalStatus();
}

// Nobody waits for the thread: it may hang on the network, and it uses nothing of this object or of the tree.
void ClsOnlineMatching::stopVerzoek()
{
    if (!thread.isGestopt())
        thread.laatLos();
    // The entry stays in the queue and is only marked as not being sent, so it can go again later.
    if (ClsVuskoEntry* verzoek = wachtrij.eerste())
        verzoek->inBehandeling = false;
}

void ClsOnlineMatching::afbreken()
{
    // Stopping comes first, because it still has to reach the first entry of the queue.
    stopVerzoek();
    wachtrij.koppel(nullptr);
}

void ClsOnlineMatching::verwijderOnlineResultaten()
{
    if (!wachtrij.stamboom() || alleenLezenModus)
        return;
    // The running request is let go before the results are removed, so its answer cannot put one
    // back. The service is then switched off in the saved preferences, or new requests would fill
    // the tree again.
    stopVerzoek();
    onlineServerStatus = osOffline;
    PreferencesOnlineServices.UseMyHeritage = false;
    NsInstellingen::schrijfVoorkeuren(NsProgrammaSettings::profielpad());
    wachtrij.stamboom()->verwijderOnlineResultaten();
}

bool ClsOnlineMatching::magSchrijven() const
{
    const ClsDatabase* boom = wachtrij.stamboom();
    // This is asked before sending and again when an answer arrives, since the tree can become
    // busy or read-only in between. isBezet need not be set and is tested before it is called.
    return boom && boom->onlineActief && !programmaSluit && !groepBezig && !alleenLezenModus && !(isBezet && isBezet());
}

// ---- sending

bool ClsOnlineMatching::magGaan() const
{
    // Without the program's key the service answers nobody: then the family's data stay here too.
    return onlineVerzoekenToegestaan() && !onlineLigtStil() && magSchrijven() &&
           !NsMyHeritage::partnerSleutel().isEmpty();
}

void ClsOnlineMatching::verwerkOnlineVerzoek()
{
    // One request runs at a time, hence the check on the thread. magGaan must stand before the use
    // of stamboom(), because it is what guarantees that there is a tree.
    if (thread.isGestopt() && wachtrij.eerste() && magGaan() && !wachtrij.stamboom()->personenlijstvensterActief)
        verstuurVolgende(true);
}

// The first entry that may still go, with what the tree says now: somebody may have been corrected, hidden or deleted.
ClsVuskoEntry* ClsOnlineMatching::volgendVerzoek()
{
    // Each round either returns an entry or removes one, so the loop ends at the latest when the
    // queue is empty.
    while (ClsVuskoEntry* verzoek = wachtrij.eerste()) {
        // The number is copied because the entry no longer exists when the signal below needs it.
        const std::uint32_t persoonId = verzoek->persoonId;
        if (!wachtrij.stamboom()->personenlijst.bevat(persoonId))
            ClsMyHeritageMatchApi::meldVerwijderd();
        else if (wachtrij.schrijfTekst(*verzoek))
            return verzoek;
        wachtrij.verwijder(verzoek->aankomst);
        Q_EMIT bijgewerkt(persoonId);
    }
    return nullptr;
}

void ClsOnlineMatching::verstuurVolgende(bool meld)
{
    ClsVuskoEntry* verzoek = magGaan() ? volgendVerzoek() : nullptr;
    if (!verzoek)
        return;
    // After a token has arrived, the same entry comes by a second time with meld false, so its
    // start is reported once.
    if (meld && isDirect())
        meldStart(*verzoek);
    if (isDirect())
        onlineVerzoekDirect(*verzoek);
    else
        onlineVerzoekViaServer(*verzoek);
    Q_EMIT bijgewerkt(verzoek->persoonId);
}

void ClsOnlineMatching::onlineVerzoekDirect(ClsVuskoEntry& verzoek)
{
    if (token.isGeldig())
        vraagMatchesAan(verzoek);
    else
        vraagAccessTokenAan(verzoek);
}

void ClsOnlineMatching::onlineVerzoekViaServer(ClsVuskoEntry& verzoek)
{
    start(verzoek, vuskoServerUrl, envelop(berichtMatches, verzoek.persoonId, verzoek.verzoekTekst),
          Verzoeksoort::viaServer);
}

void ClsOnlineMatching::vraagAccessTokenAan(ClsVuskoEntry& verzoek)
{
    // The count is of failed attempts and the limit itself still passes: with a maximum of 3,
    // counts 0 to 3 ask for a token and 4 puts the service offline.
    if (token.pogingen() > ClsMyHeritageAccessToken::maximumPogingen) {
        ClsThreadVusko::meldMaximumPogingen();
        onlineServerStatus = osOffline;
        return;
    }
    // The empty JSON makes envelop leave out the JSON element.
    start(verzoek, vuskoServerUrl, envelop(berichtToken, verzoek.persoonId, {}), Verzoeksoort::token);
}

void ClsOnlineMatching::vraagMatchesAan(ClsVuskoEntry& verzoek)
{
    // The address is filled in one pass, so percent signs in the token or in another value stay as
    // they are.
    const QString url =
        u"%1/matchingrequest-%2?bearer_token=%3&match_status=%4&minimal_match_confidence=%5"
        "&list_matches=1"_s.arg(QString(WebAddress.MyHeritage), verzoek.vingerafdruk, token.geefToken(),
                                matchStatussen().join(u','),
                                QString::number(int(PreferencesOnlineServicesMyHeritage.MinimalConfidence)));
    start(verzoek, url, verzoek.verzoekTekst, Verzoeksoort::matches);
}

// The server expects exactly this, with the line feed before the carriage return and the JSON unescaped.
QByteArray ClsOnlineMatching::envelop(int berichttype, std::uint32_t persoonId, const QByteArray& json) const
{
    const QString kop = u"<?xml version=\"1.0\" encoding=\"utf-8\"?><Message><MessageType>%1</MessageType>\n\r"
                        "<ServiceProvider>1</ServiceProvider><UserId>%2</UserId><Reference>%3</Reference>%4"_s.arg(
                            QString::number(berichttype), ClsMyHeritageMatchApi(*wachtrij.stamboom()).stamboomGuid(),
                            QString::number(persoonId), ClsMyHeritageMatchApi::instellingenXml());
    // The JSON is added as bytes behind the finished heading, so a "%1" in somebody's name is not
    // replaced.
    return kop.toUtf8() + (json.isEmpty() ? json : QByteArray("<JSON>" + json + "</JSON>")) + "</Message>";
}

void ClsOnlineMatching::start(ClsVuskoEntry& verzoek, const QString& url, const QByteArray& inhoud, Verzoeksoort soort)
{
    // The function given to thread.start makes the request object, and the result of the start
    // tells whether the entry is now being sent.
    verzoek.inBehandeling = thread.start([&] {
        auto nieuw = std::make_unique<ClsThreadVusko>(url, inhoud, soort, limieten, token);
        // The arrival number is captured and not the entry, which may have left the queue by the
        // time this is called. The request may go on only while its entry is still waiting,
        // sending is allowed and its text still agrees with the tree.
        nieuw->magNogGaan = [this, aankomst = verzoek.aankomst] {
            const ClsVuskoEntry* wachtend = wachtrij.zoek(aankomst);
            return wachtend && magGaan() && wachtrij.isActueel(*wachtend);
        };
        nieuw->OnTerminate = [this, afzender = nieuw.get(), aankomst = verzoek.aankomst] {
            antwoordOntvangen(*afzender, aankomst);
        };
        return nieuw;
    });
}

// ---- answers

// An answer belongs to the entry that was sent, wherever that stands now; one that has left the queue gets none.
void ClsOnlineMatching::antwoordOntvangen(const ClsThreadVusko& afzender, std::uint64_t aankomst)
{
    // The thread is stopped first, because accessTokenOntvangen may start the next request before
    // this method ends.
    thread.stop(true);
    // The limits are taken over before any early return, so they are kept even when the answer
    // itself is dropped.
    limieten = afzender.limieten;
    if (afzender.tokenGeweigerd)
        token.verhoogPogingen();
    ClsVuskoEntry* verzoek = wachtrij.zoek(aankomst);
    std::uint32_t persoonId = verzoek ? verzoek->persoonId : 0;
    // The guard refers to the variable, so the signal carries the value that persoonId has at the
    // end, which is 0 after the queue has been emptied below.
    const auto meld = qScopeGuard([&] { Q_EMIT bijgewerkt(persoonId); }); // also when the disk fails
    // This happens before the return below, so an entry whose request was withdrawn stays in the
    // queue and can be sent again.
    if (verzoek)
        verzoek->inBehandeling = false;
    if (afzender.Terminated() || afzender.ingetrokken || !magSchrijven())
        return;

    if (!onlineLigtStil()) // the user may have paused in the meantime
        onlineServerStatus = afzender.status;
    meldStatus(afzender);
    if (afzender.status == osOffline) {
        wachtrij.leeg();
        persoonId = 0;
    } else if (afzender.soort == Verzoeksoort::token) {
        accessTokenOntvangen(afzender);
    } else if (verzoek) {
        // The copy is needed because removing the entry ends the life of the original, while its
        // person, reason and text are still used below.
        const ClsVuskoEntry beantwoord = *verzoek;
        wachtrij.verwijder(aankomst);
        matchesOntvangen(afzender, beantwoord);
        // The answer to the old data is stored all the same, and the person joins the queue again
        // as changed.
        if (!wachtrij.isActueel(beantwoord)) // edited while the request was on its way
            wachtrij.voegToe(persoonId, orGewijzigd, beantwoord.soort, false);
    }
}

// The entry stays first in the queue; without a valid token the next step asks for one again.
void ClsOnlineMatching::accessTokenOntvangen(const ClsThreadVusko& afzender)
{
    if (afzender.status != osOnline)
        return;
    // An error leaves the old token in place, so the check on validity catches both a failed
    // answer and a token that has already expired.
    ClsMyHeritageMatchApi::verwerkToken(afzender.resultaat, token);
    if (!token.isGeldig())
        return token.verhoogPogingen();
    token.wisPogingen();
    // The waiting entry goes at once, without another call of verwerkOnlineVerzoek.
    verstuurVolgende(false);
}

void ClsOnlineMatching::matchesOntvangen(const ClsThreadVusko& afzender, const ClsVuskoEntry& verzoek)
{
    const bool direct = afzender.soort == Verzoeksoort::matches;
    // A direct answer that could not be read stores nothing. Through the server a missing result
    // does go on, and verwerkResultaat then marks the person with an error.
    if (afzender.status != osOnline || (direct && !afzender.resultaat))
        return;
    ClsMyHeritageMatchApi(*wachtrij.stamboom()).verwerkResultaat(afzender.resultaat, verzoek.persoonId, verzoek.reden);
    if (!direct)
        return;
    // Only the direct route gets here, for which the check above has made sure that there is a
    // result.
    voegMonitorregelToe(u"Planned next request: "_s + geefStempelNieuw(afzender.resultaat->match).alsTekst());
    voegMonitorregelToe(u"Finished request for matches"_s);
    voegMonitorregelToe(u" "_s, false);
}
