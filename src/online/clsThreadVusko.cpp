/*
 * Carries out one request on its own thread and leaves the outcome in fields for the owner:
 * status, resultaat, limieten and tokenGeweigerd. Execute() sits out the rate limit, asks the main
 * thread whether the request may still go, and calls Run(), which posts it. A good answer passes
 * through the rate limit headers to the reader, an HTTP error through verwerkHttpFout(), and an
 * exception ends as osOffline. Requests, answers and error messages lose their secrets before they
 * are logged.
 */
#include "online/clsThreadVusko.h"
#include "platform/buitenwereld.h"
#include "platform/diagnose.h"
#include "platform/uitzondering.h"
#include "services/logboek.h"
#include "services/nsKwistel.h"
#include "services/nsStringtool.h"
#include "settings/nsMyHeritage.h"
#include <QHostAddress>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace
{
enum Httpstatus {
    omleiding = 300, // from here on a request has not succeeded
    foutVerzoek = 400,
    nietGemachtigd = 401,
    nietGevonden = 404,
    teVeelVerzoeken = 429,
    nietBeschikbaar = 503
};
constexpr int secondenVoorAntwoord = 60;
constexpr std::int16_t urenNaServerfout = 12;

// A header counts when it holds digits only and is not a single zero.
void neemGetal(const Webclient::Antwoord& antwoord, const char* naam, int& veld)
{
    const QString waarde = QString::fromLatin1(antwoord.kop(naam));
    bool past = false;
    const int getal = waarde.toInt(&past);
    // Both tests are needed: toInt() alone would take -5, and digits alone would let a number
    // through that doesn't fit an int. In other cases the field keeps its value.
    if (past && NsStringtool::alleenCijfers(waarde) && waarde != u"0")
        veld = getal;
}

// Family data and the token cross a network only encrypted.
bool isVeiligAdres(const QUrl& adres)
{
    // Plain http is for this computer only. An empty address has no scheme and fails too.
    const bool lokaal = adres.host() == u"localhost" || QHostAddress(adres.host()).isLoopback();
    return adres.scheme() == u"https" || (adres.scheme() == u"http" && lokaal);
}
} // namespace

ClsThreadVusko::ClsThreadVusko(const QString& url, const QByteArray& inhoud, Verzoeksoort soort,
                               const ClsMyHeritageRateLimitingRecord& limieten, const ClsMyHeritageAccessToken& token)
    : ClsThread(u"Vusko"_s, Bereik::programma), soort(soort), limieten(limieten), url(url), inhoud(inhoud),
      token(token), geheimen{token.geefToken(), NsMyHeritage::partnerSleutel()}, gemaakt(buitenwereld().nu())
{
}

void ClsThreadVusko::meldMaximumPogingen()
{
    Logboek::schrijfLogregel(u"[FOUT] Maximum aantal pogingen voor het verkrijgen van een access token bereikt"_s);
}

void ClsThreadVusko::Execute()
{
    try {
        if (!wachtOpRateLimit())
            return;
        // The owner must have filled magNogGaan, as calling an empty std::function throws. It
        // isn't asked when the thread has to end.
        synchroniseer([this] { ingetrokken = Terminated() || !magNogGaan(); });
        if (!ingetrokken)
            Run();
    } catch (const std::exception& fout) {
        const auto* eigen = dynamic_cast<const Exception*>(&fout);
        const QString melding = zonderGeheimen(eigen ? eigen->Message : QString::fromUtf8(fout.what()));
        status = osOffline;
        // A failure after a request to end is not reported, but the status has been set by then.
        if (Terminated())
            return;
        Diagnose::uitzondering(u"ClsThreadVusko::Run"_s, Exception(melding));
        meldFout(melding);
    }
}

// Only steps forward are counted, so that a clock that is set back doesn't make the wait longer.
bool ClsThreadVusko::wachtOpRateLimit()
{
    QDateTime vorige = gemaakt;
    for (qint64 rest = limieten.wachttijd() * 1000;;) {
        const QDateTime nu = buitenwereld().nu();
        // vorige moves along with a clock that is set back too, so counting goes on from the new
        // time. With 2000 ms to go, a step of 100 ms leaves 1900, a jump back of an hour leaves
        // 1900, and the next 100 ms leaves 1800.
        rest -= std::max<qint64>(std::exchange(vorige, nu).msecsTo(nu), 0);
        if (rest <= 0)
            return !Terminated();
        if (!slaap(100ms))
            return false;
    }
}

void ClsThreadVusko::Run()
{
    const bool omToken = soort == Verzoeksoort::token;
    const QString dienst = omToken ? u"Vusko"_s : u"MyHeritage"_s;
    // Tested before anything is logged or sent; Execute() reports the exception.
    if (!isVeiligAdres(QUrl(url)))
        throw Exception(u"Het adres van de dienst ontbreekt of begint niet met https"_s);
    voegMonitorregelToe(omToken ? u"Kwistel to Vusko: request access token"_s
                                : u"Kwistel to MyHeritage: request for matches"_s);
    schrijfLog(u"Server request: "_s, inhoud);

    Webclient client(secondenVoorAntwoord);
    // The deadline is fixed before sending, so an answer that trickles in can't push it back.
    const QDateTime uiterlijk = buitenwereld().nu().addSecs(secondenVoorAntwoord);
    client.moetStoppen = [&] { return Terminated() || buitenwereld().nu() > uiterlijk; };
    const Webclient::Antwoord antwoord = client.stuur(QUrl(url), inhoud, "UTF-8");
    // The status goes before antwoord.fout, so an error status decides even when its body did not
    // arrive whole.
    if (antwoord.status >= omleiding)
        return verwerkHttpFout(antwoord);
    if (!antwoord.fout.isEmpty()) // no answer, or a part of one
        throw Exception(antwoord.status ? u"lengte response niet correct"_s : antwoord.fout);

    const QString statusregel = u"HTTP %1"_s.arg(antwoord.status);
    voegMonitorregelToe(dienst + u" response: "_s + statusregel);
    schrijfLog(u"Server response: "_s + statusregel);
    // Must come before verwerkAntwoord(): it clears retryAfter, and the reader is handed limieten
    // after that.
    leesRateLimits(antwoord);
    voegMonitorregelToe(dienst + u" sent %1 bytes"_s.arg(antwoord.inhoud.size()));
    schrijfLog(u"Server result: "_s, antwoord.inhoud);
    verwerkAntwoord(antwoord.inhoud);
}

void ClsThreadVusko::verwerkAntwoord(const QByteArray& antwoord)
{
    // Only a direct request for matches is read as bare JSON. The other two kinds are unpacked
    // from an envelope first.
    resultaat = soort == Verzoeksoort::matches ? Antwoordlezer::JsonParseResponse(antwoord, limieten)
                                               : Antwoordlezer::pakEnvelopUit(antwoord, limieten);
    // A token in answer to a request for matches has no stamp. Storing it would wipe out the person's result.
    if (resultaat && soort != Verzoeksoort::token && resultaat->foutcode == 0 && resultaat->match.wijzigingsdatum == 0)
        resultaat.reset();
    if (resultaat) // it goes to the log, and a server may quote the request in it
        resultaat->foutomschrijving = zonderGeheimen(resultaat->foutomschrijving);
}

void ClsThreadVusko::leesRateLimits(const Webclient::Antwoord& antwoord)
{
    // An answer that succeeded ends an earlier waiting time. The other limits keep their value
    // when their header is missing.
    limieten.retryAfter = 0;
    neemGetal(antwoord, "X-Rate-Limit-Window", limieten.window);
    neemGetal(antwoord, "X-Rate-Limit-Limit", limieten.limit);
    neemGetal(antwoord, "X-Rate-Limit-Remaining", limieten.remaining);
}

void ClsThreadVusko::leesRetryAfterMetJson(const Webclient::Antwoord& antwoord)
{
    // The header wins over the body, even when its value can't be used. Without it, a body with
    // error 429 and retry_after 30 gives 30.
    if (!antwoord.kop("Retry-After").isEmpty())
        neemGetal(antwoord, "Retry-After", limieten.retryAfter);
    else if (Antwoordlezer::JsonElementInt(antwoord.inhoud, "error") == int(teVeelVerzoeken))
        limieten.retryAfter =
            Antwoordlezer::JsonElementInt(antwoord.inhoud, "retry_after").value_or(limieten.retryAfter);
}

// It stands in for the result that the server could not give, so that the person is asked for again later.
void ClsThreadVusko::maakFoutResultaat()
{
    resultaat = ClsMyHeritageMatchCompleteRecord();
    resultaat->foutcode = serverfout;
    resultaat->match.dienst = dienstMyHeritage;
    // The thread doesn't know the person, so the receiver has to tie this record to the right one.
    stempelMatch(resultaat->match, 0, urenNaServerfout, 0);
}

void ClsThreadVusko::verwerkHttpFout(const Webclient::Antwoord& antwoord)
{
    switch (antwoord.status) {
    case nietGemachtigd:
        tokenGeweigerd = true;
        verwerkAntwoord(antwoord.inhoud);
        status = osFoutToken;
        // Counts the attempt that would come next. If the maximum were 3, pogingen() at 2 would
        // still give osFoutToken, and at 3 osOffline.
        if (token.pogingen() + 1 > ClsMyHeritageAccessToken::maximumPogingen) {
            meldMaximumPogingen();
            voegMonitorregelToe(u"[ERROR] Maximum number of attempts to obtain access token is reached"_s);
            status = osOffline;
        }
        break;
    case nietGevonden:
        status = osOffline;
        break;
    case teVeelVerzoeken:
        leesRetryAfterMetJson(antwoord);
        status = osWachten;
        break;
    case serverfout:
        // The status stays osOnline, as it began: the failure is kept in the result of this one
        // request.
        maakFoutResultaat();
        break;
    case nietBeschikbaar:
        neemGetal(antwoord, "Retry-After", limieten.retryAfter);
        status = osOffline;
        break;
    case foutVerzoek:
        status = osFoutVerzoek;
        break;
    default:
        // A redirect that reaches this point, such as 302, ends here as well.
        status = osOnbekendeFout;
    }
    meldFout(u"HTTP %1"_s.arg(antwoord.status));
}

void ClsThreadVusko::meldFout(const QString& melding) const
{
    const QString regel = u"[FOUT] "_s + melding + u" - URL "_s + url;
    // The address can hold a token, so this line is stripped here; schrijfLog() does that itself,
    // and writes only with extended logging on.
    voegMonitorregelToe(zonderGeheimen(regel));
    schrijfLog(regel);
}

void ClsThreadVusko::schrijfLog(const QString& text, const QByteArray& inhoudErvan) const
{
    if (uitgebreidLoggen)
        Logboek::schrijfLogregel(zonderGeheimen(text + QString::fromUtf8(inhoudErvan)));
}

// Secrets are recognised by their value, and by their name for those that this request doesn't know yet.
QString ClsThreadVusko::zonderGeheimen(QString text) const
{
    // Up to nine characters may stand between name and colon, which leaves room for an escaped
    // quote and spaces. So bearer_token" : "abc" becomes bearer_token" : "*****".
    static const QRegularExpression inJson(uR"(((?:bearer_token|client_key)[^:=]{0,9}:[^"]*")[^"]*)"_s);
    static const QRegularExpression inAdres(uR"((bearer_token=)[^&\s]*)"_s);
    for (const QString& geheim : geheimen)
        if (!geheim.isEmpty())
            text.replace(geheim, u"*****"_s);
    return text.replace(inJson, u"\\1*****"_s).replace(inAdres, u"\\1*****"_s);
}
