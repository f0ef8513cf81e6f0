// What a request says, who is queued, and how an answer is read and stored.
#include "hulp/familieboom.h"
#include "hulp/matchserver.h"
#include "hulp/volleschijf.h"
#include "online/clsMyHeritageMatchApi.h"
#include "online/clsOnlineMatching.h"
#include "online/libjson.h"
#include "online/matchteksten.h"
#include "selection/clsSelectie.h"
#include "storage/clsDatabaseHeader.h"
#include "templates/eSjabloon.h"
#include <QFileInfo>
#include <QJsonDocument>
#include <QScopedValueRollback>

using namespace Qt::StringLiterals;

namespace
{
// Tests the parts of matching without network traffic: json() builds the body for a person,
// antwoord() has an answer text read and stored for Jan, and the queue is looked at through the
// matching object. The server supplies the standard answers and the clock, which tests move to let
// results expire. Tests that need a family build it with queueing switched off, because changes to
// the tree can otherwise queue persons by themselves.
struct Matchverzoek : testing::Test {
    Matchverzoek()
    {
        Privacystatus::zet(pfsNietToepassen);
        matching.onlineDienstenInstellen();
        // Fills the identifier with the bytes A0 to AF. In the expected body it begins with
        // A3A2A1A0-A5A4-A7A6, because the first three groups are written with their bytes reversed
        // and the rest in order.
        std::iota(boom->header.stamboomGuid, boom->header.stamboomGuid + 16, 0xA0);
    }
    // Switches queueing off only while werk runs. The old value returns even when werk throws.
    template <class Werk> void zonderWachtrij(Werk werk)
    {
        const QScopedValueRollback uit(boom->onlineActief, false);
        werk();
    }
    // Checks each body for valid JSON as well, so tests that search for a fragment also notice
    // faulty escaping.
    QString json(std::uint32_t id)
    {
        const QString text = ClsMyHeritageMatchApi(*boom).verzoekJson(id);
        EXPECT_TRUE(QJsonDocument::fromJson(text.toUtf8()).isObject()) << text.toStdString();
        return text;
    }
    // Skips the queue and the thread, and stores for Jan whatever the reader made of the text.
    // Reading also changes matching.limieten, for example the waiting time after a 429.
    void antwoord(const QByteArray& text, int reden = orGeforceerd)
    {
        ClsMyHeritageMatchApi(*boom).verwerkResultaat(Antwoordlezer::JsonParseResponse(text, matching.limieten), jan,
                                                      reden);
    }
    // Tells why a routine check would queue Jan, with 0 for not at all. The queue is emptied
    // first, because an earlier request would decide the outcome.
    int redenVanControle()
    {
        matching.wachtrij.leeg();
        return boom->voegOnlineVerzoekToe(jan, orControle, ovZelf) ? matching.wachtrij.eerste()->reden : 0;
    }

    Matchserver server;
    Familieboom boom;
    ClsOnlineMatching matching;
    const std::uint32_t jan = boom.persoon(u"Jan"_s, u"Berg"_s, gsMan, 1850);
};
} // namespace

TEST_F(Matchverzoek, TheBodyIsExactlyWhatTheServiceReads)
{
    // The quotes must be escaped and the tab becomes a space. The capitalised "Van Der" at the end
    // of the first names moves to the last name, which gives "Van Der Vos".
    const auto els = boom.persoon(u"Els \"E\"\tM\r\n Van Der"_s, u"Vos"_s, gsVrouw, 1852);
    const auto ivan = boom.persoon(u"Ivan"_s, u"Dam"_s, gsOnbekend, 1880);
    zonderWachtrij([&] {
        boom.trouw(jan, els, ClsDatum(3, 6, 1875));
        boom.ouder(ivan, jan);
        // She must not appear in close_family, as the expected text below shows.
        boom.ouder(jan, boom.persoon({}, {}, gsVrouw, 1820), ksAdoptief); // without any name
    });
    // Without a date of birth they get no BIRT event and count as alive. The permission lets them
    // be named all the same.
    for (const auto id : {els, ivan})
        boom.wijzig(id, [](ClsPersoon& p) { p.geboortedatumSet(0), p.toestemmingTotPublicatieSet(1); });
    boom.wijzig(jan, [](ClsPersoon& p) { p.geboortedatumSet(ClsDatum(12, 3, 1850).waarde()), p.overledenSet(1); });
    ClsFeitRecord adres;
    adres.soort = fsAdres;
    // The part between [* and *] is secret, so only "Dorpsstraat, Ede" may be sent.
    adres.waarde = boom->straten.voegTekstToe(u"Dorpsstraat[* 13*]"_s, true);
    adres.plaats = boom->plaatsen.voegTekstToe(u"Ede"_s, true);
    boom->voegFeitToe(jan, itemPersoon, adres, false);

    EXPECT_EQ(
        json(jan),
        uR"({"client_key" : "0123456789abcdef0123456789abcdef","match_type" : "all","individual_id" : "%1-1",)"
        R"("first_name" : "Jan","last_name" : "Berg","is_alive" : "false","gender" : "M",)"
        R"("photos_count" : "0",)"
        R"("events" : [{"event_type" : "BIRT","date" : "12 MAR 1850"},)"
        R"({"event_type" : "RESI","header" : "Dorpsstraat, Ede"}],)"
        R"("close_family" : [{"relationship_type" : "spouse","individual_id" : "%1-2",)"
        R"("first_name" : "Els \"E\" M","last_name" : "Van Der Vos","husband_last_name" : "Berg",)"
        R"("is_alive" : "true","gender" : "F","family_events" : [{"event_type" : "MARR","date" : "3 JUN 1875"}]},)"
        R"({"relationship_type" : "child","individual_id" : "%1-3","first_name" : "Ivan","last_name" : "Dam",)"
        R"("father_last_name" : "Berg","is_alive" : "true","gender" : "U","parent_ids" : ["%1-1"]}]})"_s.arg(
            u"A3A2A1A0-A5A4-A7A6-A8A9-AAABACADAEAF"_s));
    // A published test value of MD5. The path of a direct request contains this hash of the body.
    EXPECT_EQ(md5Hex("abc"), u"900150983cd24fb0d6963f7d28e17f72"_s);
}

TEST_F(Matchverzoek, NoSecretPartOfAnyTextIsSent)
{
    const QString geheim = u" [*geheim*]"_s;
    const auto els = boom.persoon(u"Els"_s + geheim, u"Vos"_s + geheim, gsVrouw, 1852);
    const auto kind = boom.persoon(u"Anna"_s + geheim, u"Berg"_s + geheim, gsVrouw, 1880);
    // Through these ties each name turns up in several places: as the person's own, as that of a
    // partner or child, and as the last name of a parent.
    zonderWachtrij([&] { boom.trouw(jan, els, 0u), boom.ouder(kind, jan), boom.ouder(kind, els); });
    boom.wijzig(kind, [&](ClsPersoon& p) {
        p.roepnaamSet(boom->voornamen.voegTekstToe(u"An"_s + geheim, true));
        p.tussenvoegselSet(boom->tussenvoegsels.voegTekstToe(u"van den"_s + geheim, true));
        p.geboorteplaatsSet(boom->plaatsen.voegTekstToe(u"Ede"_s + geheim, true));
    });
    for (const auto id : {jan, els, kind})
        EXPECT_FALSE(json(id).contains(u"geheim"_s)) << json(id).toStdString();
    // The first name is sent and not the call name "An". The prefix is put before the last name,
    // without its secret part.
    EXPECT_TRUE(json(kind).contains(u"\"first_name\" : \"Anna\",\"last_name\" : \"van den Berg\""_s));
}

TEST_F(Matchverzoek, Dates)
{
    const auto met = [](ClsDatum datum, int nauwkeurigheid, bool voorChristus = false) {
        datum.zetNauwkeurigheid(nauwkeurigheid);
        datum.zetVoorChristus(voorChristus);
        return datum;
    };
    // An impossible day such as 30 February is dropped, but month and year stay. Without a month
    // the day has no use either, and without a year nothing is left.
    const std::pair<ClsDatum, const char*> gevallen[] = {{{30, 2, 1850}, "FEB 1850"},
                                                         {{5, ClsDatum::maandVraagteken, 1850}, "1850"},
                                                         {{5, 3, ClsDatum::jaarOnbekend}, ""},
                                                         {met({0, 3, 1850}, dnVoor), "BEF MAR 1850"},
                                                         {met({0, 0, 1850}, dnOmstreeks), "ABT 1850"},
                                                         {met({0, 0, 300}, dnNa, true), "AFT 300 BC"}};
    for (const auto& [datum, text] : gevallen)
        EXPECT_EQ(ClsMyHeritageMatchApi::datumTekst(datum.waarde()).toStdString(), text);
}

TEST_F(Matchverzoek, AHiddenPersonIsNotNamedInAnyWayAlsoWithTheGeneralFilterOff)
{
    // Only the general filter goes off here. The filter of the online services is still on and has
    // to do the work alone.
    PreferencesPrivacy.Active = false;
    const auto els = boom.persoon(u"Els"_s, u"Vos"_s, gsVrouw, 1852);
    const auto vader = boom.persoon(u"Geheim"_s, u"Geheim"_s, gsMan, 1820);
    const auto levend = boom.persoon(u"Geheim"_s, u"Geheim"_s, gsMan, 2001);
    boom.wijzig(vader, [](ClsPersoon& p) { p.uitsluitenVanPublicatieSet(1); });
    boom.ouder(els, vader);
    boom.trouw(els, levend, 0u);
    // Even the relation must be missing: no parent_ids for the hidden father and no close_family
    // for the living partner.
    EXPECT_FALSE(json(els).contains(QRegularExpression(u"Geheim|parent_ids|close_family"_s)));
    // Forcing the request does not help either: a hidden person is refused and gets no place.
    for (const auto id : {vader, levend})
        EXPECT_FALSE(boom->voegOnlineVerzoekToe(id, orGeforceerd, ovZelf, true) || boom->positieInOnlineWachtrij(id));

    PreferencesOnlineServices.PrivacyFilter = false;
    // With this filter off too, the father and the partner are both named, which proves that the
    // filter kept them out above.
    EXPECT_EQ(json(els).count(u"\"first_name\" : \"Geheim\""_s), 2);
}

TEST_F(Matchverzoek, AFamilyIsQueuedAsOneCollectionAndOnlyAChangeMovesAPerson)
{
    const auto kind = boom.persoon(u"Piet"_s, u"Berg"_s, gsMan, 1880), naamloos = boom.vrouw("Zus", 0, 0, 1820);
    zonderWachtrij([&] { boom.ouder(kind, jan), boom.ouder(jan, naamloos); });
    // Jan and his child are queued, his mother is not. The check becomes orNieuw because nothing
    // has been stored for them yet.
    boom->voegOnlineVerzoekToeMetFamilie(jan, orControle);
    ASSERT_EQ(matching.wachtrij.aantal(), 2u);
    EXPECT_EQ(matching.wachtrij.eerste()->reden, orNieuw);
    // Queueing already writes a record, with a stamp ten minutes after the start of the clock.
    EXPECT_EQ(geefStempelNieuw(boom->leesMatchRecord(jan, 1)).alsTekst(), u"15-06-2026 12:10:00:00"_s);

    EXPECT_FALSE(boom->voegOnlineVerzoekToe(jan, orGeforceerd, ovZelf));
    // A forced request for somebody who is waiting changes nothing, but a changed person moves to
    // the back. Piet, with volgnummer 1, is then in front.
    EXPECT_TRUE(boom->voegOnlineVerzoekToe(jan, orGewijzigd, ovZelf));
    EXPECT_EQ(boom->positieInOnlineWachtrij(jan), 2u);
    EXPECT_EQ(matching.wachtrij.eerste()->volgnummer, 1u);
    EXPECT_TRUE(boom->voegOnlineVerzoekToe(kind, orGewijzigd, ovBroerOfZus)); // in another role: twice
    // The position is that of his first entry, although he now stands in the queue twice.
    EXPECT_EQ(boom->positieInOnlineWachtrij(kind), 1u);
    EXPECT_EQ(matching.wachtrij.aantal(), 3u);
}

TEST_F(Matchverzoek, TheIndexOfAQueuedFamilyIsWrittenAtOnceOrAfterAFullDisk)
{
    const auto kind = boom.persoon(u"Piet"_s, u"Berg"_s, gsMan, 1880),
               ander = boom.persoon(u"Kees"_s, u"Dam"_s, gsMan, 1860);
    zonderWachtrij([&] { boom.ouder(kind, jan); });
    // Derives the number of entries from the size of the file, so it sees only what has really
    // been written and not what is still in memory.
    const auto ingangenOpSchijf = [&] {
        return (std::size_t(QFileInfo(boom->matchIndex.bestandspad).size()) - sizeof(ClsBestandHeader)) /
               sizeof(ClsMyHeritageMatchIndexRecord);
    };
    boom->voegOnlineVerzoekToeMetFamilie(jan, orControle);
    EXPECT_EQ(ingangenOpSchijf(), 2u);
    // Lets the disk fill up after 0, 1, 2 and more writes, until the record fits but its index
    // entry does not. Then the person is queued while the file still has two entries. The limit of
    // ten stops the loop if that never happens.
    for (int schrijfacties = 0; !boom->positieInOnlineWachtrij(ander); ++schrijfacties) {
        ASSERT_LT(schrijfacties, 10);
        const VollopendeSchijf schijf(schrijfacties);
        try {
            boom->voegOnlineVerzoekToeMetFamilie(ander, orControle);
        } catch (const Exception&) { // the record itself found no room
        }
    }
    EXPECT_EQ(ingangenOpSchijf(), 2u);
    // Reopening has to bring back the entry that did not fit, or the record could not be found.
    boom.heropen();
    EXPECT_EQ(boom->leesMatchRecord(ander, 1).persoonId, ander);
}

TEST_F(Matchverzoek, ACheckQueuesOnlyWhatIsDue)
{
    ASSERT_EQ(redenVanControle(), orNieuw);
    // The answer carries the fingerprint of the request as its id. The next check finds the same
    // fingerprint and has nothing to ask.
    antwoord(Matchserver::matches(matching.wachtrij.eerste()->vingerafdruk.toLatin1()));
    EXPECT_EQ(redenVanControle(), 0);
    server.verstrijk(60);
    ClsPersoon nieuw = boom->geefPersoon(jan);
    // A death changes the text of the request, and so its fingerprint.
    nieuw.overledenSet(1);
    boom->schrijfPersoon(boom->geefPersoon(jan), nieuw, true);
    EXPECT_EQ(redenVanControle(), orGewijzigd);
    PreferencesOnlineServicesMyHeritage.MinimalConfidence = 20;
    // The change of the person has not been answered yet, but the changed setting takes
    // precedence. Below, an expired result goes before both.
    EXPECT_EQ(redenVanControle(), orInstellingen);
    server.verstrijk(31 * 24 * 3600);
    EXPECT_EQ(redenVanControle(), orVerlopen);
    antwoord(R"({"error": 403})");
    // A failure also counts as an answer for now, so a routine check does not repeat it at once.
    // Only a forced request does.
    EXPECT_EQ(redenVanControle(), 0);
    EXPECT_TRUE(boom->voegOnlineVerzoekToe(jan, orGeforceerd, ovZelf, true));
}

TEST_F(Matchverzoek, AResultIsStoredOnceAndSurvivesAFailedRequest)
{
    const QString samenvatting = u"Nieuw: \r\nGeboortedatum (Record Match) \r\n\r\n"
                                 "Aanvulling: \r\nExtra foto (Smart Match™) \r\nEchtgeno(o)t(e) (Smart Match™) "_s;
    antwoord(Matchserver::matches("abc"));
    // Reopening makes sure that the result is read from the files and not from memory.
    boom.heropen();
    EXPECT_EQ(onlineZoekresultaatTekst(*boom, jan, false), samenvatting);
    EXPECT_EQ(boom->geefPersoon(jan).aantalOnlineAanvullingenGet(), 70u);
    server.verstrijk(60);
    antwoord(Matchserver::matches("abc"));
    // The same answer a minute later must not make the tree count as changed.
    EXPECT_FALSE(boom->isGewijzigd());

    antwoord(R"({"error": 429, "retry_after": 30})");
    EXPECT_EQ(matching.limieten.retryAfter, 30);
    // The error is shown in place of the result, but the five matches stay stored and come back
    // with the next good answer.
    EXPECT_TRUE(onlineZoekresultaatTekst(*boom, jan, true).startsWith(u"Door een fout"));
    EXPECT_EQ(boom->leesMatchRecord(jan, 1).aantalSmartEnRecordMatches(), 5);
    antwoord(Matchserver::matches("abc"));
    EXPECT_EQ(onlineZoekresultaatTekst(*boom, jan, false), samenvatting);

    antwoord(Matchserver::matches("abc"), orVerlopen);
    // After an expired result the same answer does renew the stamp: thirty days from 12:01,
    // because the clock has moved 60 seconds.
    EXPECT_EQ(geefStempelNieuw(boom->leesMatchRecord(jan, 1)).alsTekst(), u"15-07-2026 12:01:00:00"_s);
    // Four times the same answer still gives three additions, none of them doubled.
    EXPECT_EQ(boom->valueAddIndex.aantal(), 3u);
}

TEST_F(Matchverzoek, OnlyAWebAddressIsOpened)
{
    // Valid JSON with a link to a local file. The list of opened addresses below must contain the
    // second link only.
    antwoord(R"({"request_id": "x", "link": "file:\/\/\/bin\/x"})");
    openOnlineZoekresultaat(*boom, boom->leesMatchRecord(jan, 1));
    antwoord(Matchserver::matches("abc"));
    openOnlineZoekresultaat(*boom, boom->leesMatchRecord(jan, 1));
    EXPECT_EQ(testwereld().geopend, QStringList{u"https://matches.example/m?id=abc&lang=NL&match_type=all"
                                                "&match_status=pending&minimal_match_confidence=10"_s});
}

TEST_F(Matchverzoek, DroppedResultsAreGoneAndNewOnesCanBeStored)
{
    antwoord(Matchserver::matches("abc"));
    matching.verwijderOnlineResultaten();
    EXPECT_FALSE(PreferencesOnlineServices.UseMyHeritage);
    EXPECT_EQ(boom->geefPersoon(jan).geefOnlineMatchstatus(), 0u);
    // Results, additions and addresses have to go together, since the result of a person refers to
    // the other two.
    EXPECT_EQ(boom->matches.aantalRecords() + boom->valueAddIndex.aantal() + boom->matchUrls.aantal(), 0u);
    antwoord(Matchserver::matches("def"));
    boom.heropen();
    // The address must be the new one. After a reopening, nothing of "abc" may be found in its
    // place.
    EXPECT_TRUE(onlineZoekresultaatUrl(*boom, boom->leesMatchRecord(jan, 1)).contains(u"example/m?id=def&"));
}

TEST_F(Matchverzoek, TheReaderTakesBareNumbersAndRefusesEveryCutOffAnswer)
{
    // Refused are a quoted number, a line break before it, a minus sign, a value too large for 32
    // bits and a name without a number.
    for (const char* geenGetal : {R"("count": "7")", "\"count\":\n7", R"("count": -7)", "count: 99999999999", "count"})
        EXPECT_FALSE(Antwoordlezer::JsonElementInt(geenGetal, "count")) << geenGetal;
    EXPECT_EQ(Antwoordlezer::JsonElementInt(R"("discount": 3, "count": 7)", "count"), 3);
    const QByteArray heel = Matchserver::matches(QByteArray(40, 'a'));
    // Cuts the answer at each possible length, including nothing at all. Each of these must be
    // refused, because half an answer would otherwise be stored as a smaller result.
    for (qsizetype lengte = 0; lengte < heel.size(); ++lengte)
        ASSERT_FALSE(Antwoordlezer::JsonParseResponse(heel.left(lengte), matching.limieten)) << lengte;
    // The escaped quote and the brace stand inside a string, so they must not count as the end of
    // it or as an open object.
    EXPECT_TRUE(Antwoordlezer::JsonParseResponse(R"({"name": "a \" {", "count": 1})", matching.limieten));
    // Of the 40 characters of the id, 32 are kept.
    EXPECT_EQ(geefVerzoekId(Antwoordlezer::JsonParseResponse(heel, matching.limieten).value().match).size(), 32);
    EXPECT_FALSE(Antwoordlezer::pakEnvelopUit(Matchserver::envelop(3, heel), matching.limieten));
}

TEST_F(Matchverzoek, AGroupWithARuleOnMatchesFollowsTheResult)
{
    ClsGroepRecord groep;
    groep.naam = boom->groepsnamen.voegTekstToe(u"Drie matches"_s, true);
    groep.soort = grRegels;
    ASSERT_TRUE(boom->voegGroepToe(groep));
    ClsConditieData regel;
    regel.rubriek = tkMHSMRT;
    regel.vergelijking = ClsSelectie::isGelijkAan;
    // The standard answer has five matches, of which three are Smart Matches. The rule is about
    // those three.
    regel.waarde = 3;
    regel.waardeTekstSet(u"3"_s);
    // The condition is made after the group has been added, because it needs the id of the stored
    // group.
    ClsConditie conditie(groep.id);
    conditie.maakRegel(regel);
    ASSERT_TRUE(boom->voegConditieToe(conditie));

    antwoord(Matchserver::matches("abc"));
    // Storing the result is enough: nobody recalculates the group here, and the answer without
    // matches takes Jan out again.
    EXPECT_TRUE(boom->isGroepslid(jan, groep.id));
    antwoord(R"({"request_id": "abc", "count": 0})");
    EXPECT_FALSE(boom->isGroepslid(jan, groep.id));
}
