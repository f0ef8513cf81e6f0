// Requests and answers over the loopback address: pacing, every outcome, and what may not leak.
#include "database/groepBezig.h"
#include "hulp/familieboom.h"
#include "hulp/matchserver.h"
#include "hulp/wachten.h"
#include "online/clsOnlineMatching.h"
#include "online/libjson.h"
#include "services/logboek.h"
#include <QCoreApplication>

using namespace Qt::StringLiterals;

namespace
{
// Runs the matching object against a local test server whose clock the tests move by hand, with a
// small tree of two persons, Jan and Els. begin() applies the settings and queues both,
// eenVerzoek() carries one request through to its end, and the tests then compare what the server
// received with what the tree, the queue and the status show. Both log sinks write into one
// string, which the destructor searches for the token and the key, so each test here is also a
// test for leaks.
struct Matchverkeer : testing::Test {
    Matchverkeer()
    {
        Privacystatus::zet(pfsNietToepassen);
        uitgebreidLoggen = myHeritageMonitor = true;
        zetMonitorvenster([this](const QString& regel) { regels += regel + u'\n'; });
        Logboek::zetVenster([this](const QString& regel) { regels += regel + u'\n'; });
    }
    ~Matchverkeer() override
    {
        // The order matters: first the request and its threads end, then events still queued are
        // delivered while the sinks work, and only then are the sinks removed. They capture this,
        // and regels is the first member to be destroyed after this body.
        matching.afbreken();
        ClsThread::stopAlle(ClsThread::Bereik::programma);
        QCoreApplication::processEvents();
        zetMonitorvenster({});
        Logboek::zetVenster({});
        EXPECT_FALSE(regels.contains(QLatin1String(Matchserver::token))) << regels.toStdString();
        EXPECT_FALSE(regels.contains(QLatin1String(Matchserver::sleutel))) << regels.toStdString();
    }
    // Both persons wait, and in the direct mode the token is there unless the test is about that.
    void begin(bool direct, bool metToken = true)
    {
        // The mode must be set before the settings are applied, and the persons are queued after
        // that. Jan goes in first, so the first match request is his.
        PreferencesOnlineServicesMyHeritage.CallMyHeritageFromKwistel = direct;
        matching.onlineDienstenInstellen();
        for (const auto id : {jan, els})
            boom->voegOnlineVerzoekToe(id, orGeforceerd, ovZelf);
        // In the other branch the request is only started. The caller's first eenVerzoek() then
        // finishes that one instead of adding another.
        if (direct && metToken)
            eenVerzoek();
        else
            matching.verwerkOnlineVerzoek();
    }
    // Compares thread ids because a following request can start by itself as soon as this one
    // ends, as it does after the token. Waiting for no request at all could then miss the end. The
    // ASSERT leaves only this helper, not the calling test.
    void wachtOpEinde()
    {
        ASSERT_TRUE(matching.lopendVerzoek());
        const auto id = matching.lopendVerzoek()->threadId();
        EXPECT_TRUE(wachtTot([&] { return !matching.lopendVerzoek() || matching.lopendVerzoek()->threadId() != id; }));
    }
    // Moves the clock by exactly the current distance between requests, so the waiting thread gets
    // its turn. Call it only when there is something to send, because wachtOpEinde() fails without
    // a running request.
    void eenVerzoek()
    {
        matching.verwerkOnlineVerzoek();
        server.verstrijk(matching.limieten.wachttijd());
        wachtOpEinde();
    }
    // Counts from the moment of the call, so a request that arrived earlier is not noticed. A
    // false answer costs the full waiting time.
    bool komtErEenVerzoek()
    {
        const std::size_t aantal = server.verzoeken.size();
        return wachtTot([&] { return server.verzoeken.size() > aantal; }, 300);
    }
    // Gives 5 after the standard answer of the server and 0 while nothing has been stored, which
    // is how the tests see whose answer was kept.
    std::uint32_t matchesVan(std::uint32_t id) const { return boom->geefPersoon(id).geefOnlineMatchstatus(); }

    // The order of the members counts: the persons are made in the tree while the fixture is being
    // built, so boom has to come before jan and els. The server comes first and therefore outlives
    // the tree and the matching object.
    Matchserver server;
    Familieboom boom;
    ClsOnlineMatching matching;
    const std::uint32_t jan = boom.persoon(u"Jan"_s, u"Bérg"_s, gsMan, 1850),
                        els = boom.persoon(u"Els"_s, u"Vos"_s, gsVrouw, 1852);
    QString regels;
};

// The parameter is the direct mode of begin(). True asks the matching service itself with a bearer
// token, false wraps the same JSON in a Message envelope and needs no token request first.
struct BeideModi : Matchverkeer, testing::WithParamInterface<bool> {
};
} // namespace

TEST_F(Matchverkeer, ATokenIsFetchedAndRequestsKeepTheirDistance)
{
    // This answer is for match requests only. The token is answered from opToken, so begin() still
    // gets one.
    server.opMatches = Matchserver::http(429, {}, "Retry-After: 120\r\n");
    begin(true);
    ASSERT_EQ(server.verzoeken.size(), 1u);
    // Only the form of the UserId is fixed, 36 hexadecimal digits and dashes. The rest must agree
    // to the character, including the line feed before the carriage return after MessageType.
    const QRegularExpression envelop(
        u"^<\\?xml version=\"1.0\" encoding=\"utf-8\"\\?><Message><MessageType>5</MessageType>\n\r<ServiceProvider>1"
        "</ServiceProvider><UserId>[0-9A-F-]{36}</UserId><Reference>1</Reference><VuskoSettings><Offline>false"
        "</Offline><Error>200</Error><MinimalMatchConfidence>10</MinimalMatchConfidence><MatchType>all</MatchType>"
        "</VuskoSettings></Message>$"_s);
    EXPECT_TRUE(QString::fromUtf8(server.verzoeken[0].inhoud).contains(envelop));
    EXPECT_EQ(server.verzoeken[0].pad(), "/Vuskoserver.ashx");

    // The distance is two seconds at first: after one nothing arrives, after the second the
    // request goes out. Nobody has to start it, because the token request was followed by Jan's.
    server.verstrijk(1);
    EXPECT_FALSE(komtErEenVerzoek());
    server.verstrijk(1);
    wachtOpEinde();
    const Matchserver::Verzoek verzoek = server.verzoeken.at(1);
    // The path carries the MD5 of the body as it was received, so the two have to be made from the
    // same bytes.
    EXPECT_EQ(QString::fromLatin1(verzoek.pad()),
              u"/matchingrequest-%1?bearer_token=GeheimToken42&match_status=pending&minimal_match_confidence=10"
              "&list_matches=1"_s.arg(md5Hex(verzoek.inhoud.constData())));
    EXPECT_TRUE(verzoek.kop.contains("Content-Type: UTF-8\r\n") && verzoek.inhoud.contains("Bérg"));

    server.opMatches =
        Matchserver::http(200, Matchserver::matches("x"), "X-Rate-Limit-Window: 90\r\nX-Rate-Limit-Remaining: 0\r\n");
    matching.verwerkOnlineVerzoek();
    // Jan's 429 ended his turn, so this is the request for Els. Retry-After was 120, and the
    // request leaves at 122 seconds, not yet at 121.
    server.verstrijk(121);
    EXPECT_FALSE(komtErEenVerzoek());
    server.verstrijk(1);
    wachtOpEinde();
    // The window of 90 in the last answer stretches the distance from 2 to 3 seconds.
    EXPECT_EQ(matching.limieten.wachttijd(), 90 / 30);
    EXPECT_EQ(matchesVan(els), 5u);
}

TEST_P(BeideModi, EveryAnswerHasItsOutcome)
{
    const bool direct = GetParam();
    const auto json = [&](const QByteArray& text) {
        return Matchserver::http(200, direct ? text : Matchserver::envelop(4, text));
    };
    // The fields fout and wacht are what Jan's record must show afterwards. Three answers arrive
    // well but cannot be read: the half one without a length, the token and the nonsense. With the
    // envelope they mark him with an error, in the direct mode they leave him as not yet searched.
    const struct {
        const char* naam;
        QByteArray antwoord;
        eOnlineServerStatus status;
        bool fout = false, wacht = false;
    } gevallen[] = {
        {"400", Matchserver::http(400), osFoutVerzoek},
        {"401", Matchserver::http(401, R"({"error": 401})"), osFoutToken},
        {"404", Matchserver::http(404), osOffline},
        {"429", Matchserver::http(429, R"({"error": 429, "retry_after": 30})"), osWachten},
        {"503", Matchserver::http(503), osOffline},
        {"redirect", Matchserver::http(307, {}, "Location: /elders\r\n"), osOnbekendeFout},
        {"half", json(Matchserver::matches("x")).chopped(200), osOffline},
        {"half without a length", "HTTP/1.0 200 X\r\n\r\n" + Matchserver::matches("x").left(250), osOnline, !direct},
        {"a token", Matchserver::tokenantwoord(1440), osOnline, !direct},
        {"no HTTP", "\x01\x02 onzin\r\n\r\n", osOffline},
        {"nonsense", Matchserver::http(200, "<html>Welkom</html>"), osOnline, !direct},
        {"error", json(R"({"error": 403, "error_description": "0123456789abcdef0123456789abcdef"})"), osOnline, true},
        {"500", Matchserver::http(500), osOnline, false, true},
    };
    begin(direct);
    for (const auto& geval : gevallen) {
        SCOPED_TRACE(geval.naam);
        // Each case starts with no running request and a fresh status, so an offline from the case
        // before does not block it.
        matching.afbreken();
        matching.onlineDienstenInstellen();
        // Takes away the marks of the previous case, which the checks below would otherwise read
        // as the result of this one.
        boom.wijzig(jan, [](ClsPersoon& p) {
            p.onlineFoutSet(0);
            p.onlineGezochtSet(0);
        });
        for (const auto id : {jan, els})
            boom->voegOnlineVerzoekToe(id, orGeforceerd, ovZelf);
        server.opMatches = geval.antwoord;
        eenVerzoek();
        EXPECT_EQ(onlineServerStatus, geval.status);
        // Jan's turn is over in each case, so Els alone remains, unless the answer means offline:
        // then the queue is emptied.
        EXPECT_EQ(matching.wachtrij.aantal(), geval.status == osOffline ? 0u : 1u);
        EXPECT_EQ(bool(boom->geefPersoon(jan).heeftOnlineFout()), geval.fout);
        EXPECT_EQ(bool(boom->geefPersoon(jan).onlineVlagGet()), geval.wacht);
        EXPECT_FALSE(matchesVan(jan) || boom->geefPersoon(els).onlineGezochtGet());
        // Only an error or a postponement counts as having searched. After a 401 or 429, for
        // example, he is still unsearched.
        EXPECT_EQ(bool(boom->geefPersoon(jan).onlineGezochtGet()), geval.fout || geval.wacht);
        // The redirect must not be followed to the address in its Location header.
        EXPECT_NE(server.verzoeken.back().pad(), "/elders");
        EXPECT_EQ(matching.limieten.retryAfter == 30, geval.status == osWachten);
        // Without this the 30 of the 429 case could still stand in the next case and lengthen its
        // waiting time.
        matching.limieten = {};
    }
    const ClsMyHeritageMatchRecord match = boom->leesMatchRecord(jan, 1);
    // The 500 was the last case. Its stamp lies about twelve hours after noon on 15-06-2026, where
    // the test clock starts.
    EXPECT_TRUE(geefStempelNieuw(match).alsTekst().startsWith(u"16-06-2026 00:00"));
    // The destructor only shows that the secrets are absent. This shows that the lines were
    // logged, with stars in their place.
    EXPECT_TRUE(regels.contains(direct ? u"bearer_token=*****&"_s : u"\"client_key\" : \"*****\""_s));
}

TEST_P(BeideModi, WithoutTheKeyOfTheProgramNothingIsSent)
{
    NsProgrammaSettings::WebAddress.MyHeritageKey = QString();
    begin(GetParam(), false);
    EXPECT_EQ(matching.wachtrij.aantal(), 2u);
    EXPECT_FALSE(matching.lopendVerzoek());
    // Putting the key back is enough: both persons kept their places, and the settings need not be
    // applied again.
    NsProgrammaSettings::WebAddress.MyHeritageKey = QString::fromLatin1(Matchserver::sleutel);
    matching.verwerkOnlineVerzoek();
    EXPECT_TRUE(matching.lopendVerzoek());
}

TEST_P(BeideModi, ASilentServerEndsInOffline)
{
    server.opMatches = QByteArray();
    begin(GetParam());
    server.verstrijk(2);
    // The clock may only jump once the match request has reached the server, so that the 61
    // seconds fall in the wait for its answer. In the direct mode the token request is already in
    // the list, hence omToken().
    ASSERT_TRUE(wachtTot([&] { return !server.verzoeken.empty() && !server.verzoeken.back().omToken(); }));
    server.verstrijk(61);
    wachtOpEinde();
    EXPECT_EQ(onlineServerStatus, osOffline);
}

TEST_P(BeideModi, AnAnswerGoesToItsOwnPersonOrToNobody)
{
    begin(GetParam());
    // His request is already under way and nothing about him has changed, so a second one is
    // refused.
    EXPECT_FALSE(boom->voegOnlineVerzoekToe(jan, orGewijzigd, ovZelf));
    eenVerzoek();
    EXPECT_EQ(std::pair(matchesVan(jan), matchesVan(els)), std::pair(5u, 0u));

    std::uint32_t opvolger = 0;
    // Runs when the server has the request for Els but has not answered, so the answer comes back
    // for somebody who is gone.
    server.voorAntwoord = [&] {
        boom->verwijderPersoon(boom->geefPersoon(els));
        opvolger = boom.persoon(u"Kees"_s, u"Dam"_s, gsMan, 1860); // may get the same id
        boom->voegOnlineVerzoekToe(opvolger, orGeforceerd, ovZelf);
    };
    eenVerzoek();
    // Having the same id is not enough to receive the answer. The new person keeps his own place
    // in the queue.
    EXPECT_EQ(matchesVan(opvolger), 0u);
    EXPECT_EQ(boom->positieInOnlineWachtrij(opvolger), 1u);
}

TEST_P(BeideModi, WhatIsCorrectedMeanwhileIsWhatTheServerHears)
{
    const auto noem = [&](std::uint32_t id, const QString& naam) {
        boom.wijzig(id, [&](ClsPersoon& p) { p.voornaamSet(boom->voornamen.voegTekstToe(naam, true)); });
    };
    begin(GetParam());
    // This is 1 in the direct mode, because of the token, and 0 with the envelope.
    const std::size_t eerder = server.verzoeken.size();
    noem(jan, u"Johannes"_s); // his request waits for its turn
    // The waiting request was made with the old name. It ends without being sent, so the server's
    // count stays the same.
    eenVerzoek();
    EXPECT_EQ(server.verzoeken.size(), eerder);
    // Does not count on Jan being next, but gives up after two more requests so that a failure
    // cannot loop on.
    while (matchesVan(jan) == 0 && server.verzoeken.size() < eerder + 2)
        eenVerzoek();
    EXPECT_TRUE(server.verzoeken.back().inhoud.contains("Johannes"));
    EXPECT_EQ(matchesVan(jan), 5u);

    server.voorAntwoord = [&] { noem(els, u"Elisabeth"_s); }; // hers has been sent
    eenVerzoek();
    EXPECT_FALSE(server.verzoeken.back().inhoud.contains("Elisabeth"));
    // The change during her request puts Els back in the queue, although an answer to the old text
    // came in.
    ASSERT_EQ(boom->positieInOnlineWachtrij(els), 1u);
    eenVerzoek();
    EXPECT_TRUE(server.verzoeken.back().inhoud.contains("Elisabeth"));
    EXPECT_EQ(matching.wachtrij.aantal(), 0u);
}

TEST_P(BeideModi, AServerThatFailsTakesNothingAway)
{
    begin(GetParam());
    eenVerzoek();
    const std::uint32_t gegevens = boom->valueAddIndex.aantal();
    // Removes Els, so the failing request is certain to be Jan's, who already has a stored result.
    matching.wachtrij.leeg();
    boom->voegOnlineVerzoekToe(jan, orGeforceerd, ovZelf);
    server.opMatches = Matchserver::http(500);
    eenVerzoek();
    EXPECT_EQ(matchesVan(jan), 5u);
    EXPECT_TRUE(boom->geefPersoon(jan).onlineVlagGet());
    EXPECT_EQ(boom->leesMatchRecord(jan, 1).aantalSmartEnRecordMatches(), 5);
    EXPECT_EQ(boom->valueAddIndex.aantal(), gegevens);
    EXPECT_TRUE(geefStempelNieuw(boom->leesMatchRecord(jan, 1)).alsTekst().startsWith(u"16-06-2026 00:00"));
}

TEST_P(BeideModi, AnAnswerThatCannotBeStoredNowIsAskedForAgain)
{
    begin(GetParam());
    for (std::atomic<bool>* bezet : {&groepBezig, &alleenLezenModus}) {
        // The switch goes on between the request and its answer, so sending succeeds and only
        // storing is impossible. The extra call below must not start anything while it is on.
        server.voorAntwoord = [bezet] { *bezet = true; };
        eenVerzoek();
        matching.verwerkOnlineVerzoek();
        *bezet = false;
        // The request has to be free again, not marked as in progress, or the next round could not
        // send it.
        EXPECT_FALSE(matching.lopendVerzoek() || matchesVan(jan) || matching.wachtrij.eerste()->inBehandeling);
    }
    // Pausing differs from the two switches above: the answer that is under way is still stored.
    server.voorAntwoord = [&] { matching.pauzeer(true); };
    eenVerzoek();
    EXPECT_EQ(matchesVan(jan), 5u);
    EXPECT_EQ(onlineServerStatus, osOffline); // still paused
}

TEST_P(BeideModi, TheTreeClosesInTheMiddleOfARequest)
{
    server.opMatches = QByteArray();
    begin(GetParam());
    server.verstrijk(2);
    ASSERT_TRUE(wachtTot([&] { return !server.verzoeken.empty() && !server.verzoeken.back().omToken(); }));
    // Breaking off must come before the tree is reopened, because the request still belongs to the
    // old one. The settings are then applied again before anything is queued.
    matching.afbreken();
    boom.heropen();
    server.opMatches.reset();
    matching.onlineDienstenInstellen();
    boom->voegOnlineVerzoekToe(els, orGeforceerd, ovZelf);
    eenVerzoek();
    EXPECT_EQ(std::pair(matchesVan(jan), matchesVan(els)), std::pair(0u, 5u));
}

// Runs each of these tests twice, first with the envelope and then in the direct mode.
INSTANTIATE_TEST_SUITE_P(Matchverkeer, BeideModi, testing::Bool());

TEST_F(Matchverkeer, UselessTokensEndTheAttemptsUntilTheSettingsAreApplied)
{
    // A token with a lifetime of only 20 is as useless as a refusal. The second round also shows
    // that applying the settings in begin() allows new attempts.
    for (const QByteArray& antwoord : {Matchserver::tokenantwoord(20), Matchserver::http(401)}) {
        server.opToken = antwoord;
        server.verzoeken.clear();
        begin(true, false);
        for (int poging = 0; poging < 6; ++poging)
            eenVerzoek();
        // A seventh attempt is not made: after six the status is offline and no request starts.
        matching.verwerkOnlineVerzoek();
        EXPECT_FALSE(matching.lopendVerzoek());
        EXPECT_EQ(onlineServerStatus, osOffline);
        EXPECT_EQ(server.verzoeken.size(), 6u);
    }
}

TEST_F(Matchverkeer, WhoIsHiddenWhileWaitingIsNotSent)
{
    PreferencesOnlineServicesMyHeritage.CallMyHeritageFromKwistel = false;
    matching.onlineDienstenInstellen();
    boom.trouw(jan, els, ClsDatum(3, 6, 1875));
    boom->voegOnlineVerzoekToeMetFamilie(jan, orGeforceerd);
    matching.verwerkOnlineVerzoek(); // the thread has the text with her in it, and waits for its turn
    boom.wijzig(els, [](ClsPersoon& p) { p.uitsluitenVanPublicatieSet(1); });
    // Hiding her makes the waiting text out of date, so this request ends unsent. The next one is
    // made without her.
    eenVerzoek();
    EXPECT_TRUE(server.verzoeken.empty());
    eenVerzoek();
    matching.verwerkOnlineVerzoek();
    EXPECT_FALSE(matching.lopendVerzoek());
    ASSERT_EQ(server.verzoeken.size(), 1u);
    EXPECT_FALSE(server.verzoeken[0].inhoud.contains("Vos"));
    EXPECT_TRUE(server.verzoeken[0].inhoud.endsWith("}</JSON></Message>"));
}

TEST_F(Matchverkeer, NothingGoesOutWhenSwitchedOffOrUnencrypted)
{
    // With either switch off nothing may even be queued or recorded, so there is nothing left to
    // send when it is turned on again.
    PreferencesOnlineServices.UseMyHeritage = false;
    begin(true, false);
    EXPECT_FALSE(matching.lopendVerzoek() || matching.wachtrij.aantal() || boom->matches.aantalRecords());

    PreferencesOnlineServices.UseMyHeritage = true;
    onlineSchakelaar = false;
    begin(true, false);
    EXPECT_FALSE(matching.lopendVerzoek() || matching.wachtrij.aantal() || boom->matches.aantalRecords());

    onlineSchakelaar = true;
    const QString adres = NsProgrammaSettings::WebAddress.MyHeritage;
    NsProgrammaSettings::WebAddress.MyHeritage = QString();
    begin(true, false);
    EXPECT_FALSE(matching.lopendVerzoek() || matching.wachtrij.aantal() || !server.verzoeken.empty());

    NsProgrammaSettings::WebAddress.MyHeritage = adres;
    NsProgrammaSettings::WebAddress.Program = u"http://elders.invalid"_s;
    // A request does start here, since begin() waits for its end. The refusal of the http address
    // is read from the log.
    begin(true);
    EXPECT_TRUE(regels.contains(u"begint niet met https"));
}
