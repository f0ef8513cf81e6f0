/*
 * Tests the tokens that report on the surroundings of a template: clock, tree, settings,
 * translations, privacy, progress and dates. The fixture is a Sjabloonproef itself, so a test sets
 * global preferences or the hook vooraf and then calls draai. The hook receives the RapportLoop
 * before the template runs and stays in place for later runs until it is replaced.
 */
#include "database/nsEigenschappen.h"
#include "dates/clsDatum.h"
#include "dates/clsTijd.h"
#include "hulp/sjabloonproef.h"
#include "services/clsVertaler.h"
#include "settings/nsInstellingen.h"
#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace
{
class Omgevingstokens : public testing::Test, public Sjabloonproef
{
protected:
    Omgevingstokens() { start = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 2000); }
    // Must come before draai, and takes the place of an earlier hook. The date is captured by
    // value because the hook runs after this call has returned.
    void geborenOp(ClsDatum datum)
    {
        vooraf = [datum](RapportLoop& loop) { loop.rapportPersonen[0].geboortedatumSet(datum.waarde()); };
    }
    // Keeps the last position that a run reported, for the progress test to read afterwards.
    void toonVoortgang(int positie, int) override { voortgang = positie; }
    int voortgang = 0;
};

TEST_F(Omgevingstokens, VertellenOverKlokBoomEnSjabloon)
{
    // The expected text relies on a test clock that stands at 15-06-2026 12:00. The number 65601
    // is 65536 + 65 and gives A, so the low sixteen bits decide.
    EXPECT_EQ(draai(u"_CURRDATE _CURRTIME _DBASNAME _DBASAMOU _LANG _WWWCNCT _WINDVERS _UNICODE(65601)"_s),
              u"15-06-2026 12:00:00 Familie 1 3 1 Onbekend A"_s);
    // _TRAN runs the tokens in a text for which it has no translation.
    EXPECT_EQ(draai(uR"(_TRAN("_SJABPATH[&&]_SJABNAME") _DBASPATH)"_s), sjabloonmap + u"proef "_s + boom->stamboommap);
    vooraf = [](RapportLoop& loop) {
        loop.rapportPersonen[0].aanmaakdatumSet(ClsDatum(1, 2, 2003).waarde());
        loop.rapportPersonen[0].wijzigingsdatumSet(ClsDatum(4, 5, 2006).waarde());
        loop.rapportPersonen[0].aanmaaktijdSet(ClsTijd::nu());
    };
    EXPECT_EQ(draai(u"_CREADATE _CREATIME _MODIDATE"_s), u"01-02-2003 12:00 04-05-2006"_s);

    NsEigenschappen::Waarden eigenschappen;
    // Index 2 is what _KWISTEL3PATH reads. In html mode its & is written as &amp;, while _FILEPATH
    // gives the path unchanged.
    eigenschappen.Kwistel[2] = u"/a&b"_s;
    eigenschappen.MaxMainScreen = 5;
    NsEigenschappen::vervang(eigenschappen);
    PreferencesReportPath.Report = testmap() + u"c&d/"_s;
    EXPECT_EQ(draai(u"_FILEMODE(html,append)_KWISTEL3PATH _PREFKINSDEGR _FILEPATH"_s),
              u"/a&amp;b 5 "_s + testmap() + u"c&d/"_s);
}

TEST_F(Omgevingstokens, TranVoertDeVertalingUit)
{
    // The tables outlive this test, so they are wiped on leaving it, also when the ASSERT below
    // ends it early.
    const auto herstel = qScopeGuard(ClsVertaler::wisTabellen);
    ASSERT_TRUE(
        ClsVertaler::laadVertaaltabel(schrijf(u"en.atr"_s, u"_LANG(2)\r\n\"Dag\"=\"<b>Hi _NAME</b>\"\r\n"_s), {}));
    // Spaces around "Dag" do not hinder the lookup, the _NAME in the translation is run, and its
    // markup stays unescaped. A text without a translation comes back as it is.
    EXPECT_EQ(draai(uR"(_FILEMODE(html,append)_LANG _TRAN("  Dag ") _TRAN("Nacht"))"_s), u"2 <b>Hi Jan</b> Nacht"_s);
}

TEST_F(Omgevingstokens, VoorkeurenVolgenDeInstellingen)
{
    const QString sjabloon = u"_PREFPHOT;_PREFDEATAGE;_PREFDEATTEXT;_PREFNUMBGENA;_PREFSOUR(\"nee;ja\");_USERCITY"_s;
    // With the settings off, most of these tokens are empty, and _PREFSOUR takes the first of its
    // two choices.
    EXPECT_EQ(draai(sjabloon), u";;;;nee;"_s);
    PreferencesReportText.PublishImage = PreferencesReportText.CheckDeath = PreferencesReportText.PublishSource = true;
    PreferencesReport.GenerationLimit = true;
    PreferencesUser.Place = u"Ede"_s;
    EXPECT_EQ(draai(sjabloon), u"2;100;is overleden;3;ja;Ede"_s);
    PreferencesReportText.ImageHeight = 70;
    EXPECT_EQ(draai(u"_PREFCOLOMALE _PREFFONT _PREFPHOTHEIG _PREFPHOTWIDT"_s), u"#FFFFCC Verdana 70 10"_s);

    // The stand pfsGevraagdNiet counts as filtering; of these three, pfsNietToepassen alone gives
    // an empty value.
    for (const auto& [stand, verwacht] :
         {std::pair(pfsToepassen, u"1"_s), {pfsGevraagdNiet, u"1"_s}, {pfsNietToepassen, u""_s}}) {
        privacy = stand;
        EXPECT_EQ(draai(u"_PREFPRIVFILT"_s), verwacht);
    }
}

TEST_F(Omgevingstokens, MetaprivateStoptVoorEenVerborgenPersoon)
{
    const QString sjabloon = uR"(_METAPRIVATE("filter","")_SURN)"_s;
    EXPECT_EQ(draai(sjabloon), u"Berg"_s);
    // The same template now stops at its first token, so the surname is missing from the output,
    // and the status tells this apart from a template error.
    privacy = pfsToepassen;
    EXPECT_EQ(draai(sjabloon).trimmed(), u"Fout - proef.ksj [1]: Huidige persoon niet geldig ivm privacy"_s);
    EXPECT_EQ(status(), rsGestoptDoorToken);
    // The capital letter makes "Priv" differ from the accepted 'priv'.
    EXPECT_TRUE(draai(uR"(_METAPRIVATE("Priv","1"))"_s).contains(u"Geldige parameters: 'priv', 'levend' of 'filter'"));
}

TEST_F(Omgevingstokens, EenSjabloonKanDeVoortgangsbalkOvernemen)
{
    const QString stappen = u" _PROGRESS"_s.repeated(7);
    // Seven steps follow each maximum. The row for 10 must come first, because it expects the 0
    // that voortgang starts with.
    for (const auto& [maximum, stand] : {std::pair(10, 0), {11, 630}, {200, 30}}) {
        draai(u"_PROGRESS(%1)"_s.arg(maximum) + stappen);
        EXPECT_EQ(voortgang, stand) << maximum;
    }
    EXPECT_TRUE(draai(u"_PROGRESS(weg)"_s).contains(u"Variabele 'weg' onbekend."));
}

TEST_F(Omgevingstokens, Datumdelen)
{
    // Works on its own copy of the date, so jaar can serve several rows.
    const auto met = [](ClsDatum datum, int nauwkeurigheid, bool voorChristus = false) {
        datum.zetNauwkeurigheid(nauwkeurigheid);
        datum.zetVoorChristus(voorChristus);
        return datum;
    };
    const ClsDatum jaar(ClsDatum::dagOnbekend, ClsDatum::maandOnbekend, 1900);
    // The columns are day, month, year, weekday, precision and era. 15 October 1582 was a Friday
    // and gives 6, so the week counts from Sunday as 1. Parts that are unknown stay empty.
    const std::pair<ClsDatum, QString> gevallen[] = {
        {ClsDatum(15, 10, 1582), u"15;10;1582;6;;"_s},
        {jaar, u";;1900;;;"_s},
        {met(jaar, dnNa), u";;1900;;1;"_s},
        {met(jaar, dnVoor), u";;1900;;2;"_s},
        {met(jaar, dnOmstreeks, true), u";;1900;;3;1"_s},
    };
    for (const auto& [datum, verwacht] : gevallen) {
        geborenOp(datum);
        EXPECT_EQ(draai(u"_BIRTDATE([:_D;_M;_Y;_WD;_E;_S:])"_s), verwacht);
    }
    // From 10 March 2000 to 15 June 2026 is 26 years, 3 months and 5 days, and the order of the
    // two dates makes no difference.
    geborenOp(ClsDatum(10, 3, 2000));
    EXPECT_EQ(draai(u"_BIRTDATE([:_W _DIFFDATE(_CURRDATE)_Y-_M-_D:]) _CURRDATE([:_DIFFDATE(_BIRTDATE)_Y-_M-_D:])"_s),
              u"10 26-3-5 26-3-5"_s);
}
} // namespace
