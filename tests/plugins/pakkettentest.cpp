/*
 * Runs the search for and installation of packages against a local server and temporary folders,
 * and then the functions around them: reading descriptions, permission to install, removal,
 * postponing and the move of old folders. A Pakketlijst is both input and output: ClsThreadPlugin
 * fills it when searching, and when installing takes target, source and checksum from it and
 * leaves the outcome in the same entry. The list may therefore be read only after wacht(). Many
 * tests compare a whole folder tree through beeldVan, so that stray leftovers count as failures
 * too. Clock, connection, free space and disk errors are steered through testwereld().
 */
#include "plugins/pakketten.h"
#include "hulp/pakketserver.h"
#include "platform/bestandssysteem.h"
#include "platform/stroom.h"
#include "plugins/clsThreadPlugin.h"
#include "plugins/mapmigratie.h"
#include "settings/nsInstellingen.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"
#include <cerrno>

using namespace Qt::StringLiterals;

namespace
{
struct Pakketten : testing::Test {
    // The worker writes into the local list, so wacht() has to return before the list is handed
    // back.
    Pakketlijst zoek(ClsThreadPlugin::Modus modus)
    {
        Pakketlijst lijst;
        ClsThreadPlugin(lijst, modus, {}).wacht();
        return lijst;
    }
    // Installs one package and returns its entry with installatieFout and foutreden filled in. The
    // source may be a local path or a server address; without a checksum the field stays empty.
    ClsPlugin installeer(const QString& doel, const QString& bron, int soort = ClsPlugin::invoegtoepassing,
                         const QByteArray& som = {})
    {
        Pakketlijst lijst = {{u"Proef"_s, doel}};
        lijst[0].download = bron;
        lijst[0].soort = soort;
        lijst[0].sha256 = QString::fromLatin1(som);
        ClsThreadPlugin(lijst, ClsThreadPlugin::installeren, {}).wacht();
        return lijst[0];
    }
    Pakketserver server;
    const QString map = NsKwistelFolder::geefInvoegtoepassingenFolder();
    const QString programmamap = NsKwistelFolder::geefProgrammaFolder();
};

// Refuses one change on disk, and none before or after it.
struct HaperendeSchijf : Testwereld {
    // Starts as a copy of the current test world, so that folders and clock stay the same; na is
    // the number of changes let through before the refusal.
    explicit HaperendeSchijf(int na) : Testwereld(testwereld()), resterend(na) {}
    // True for exactly one call. With na = 2 the calls see 2, 1 and 0, so the third is refused and
    // the counter stands at -1; later calls only take it further down.
    bool weigert()
    {
        // Callers that look at errno after the -1 find a full disk.
        errno = ENOSPC;
        return resterend-- == 0;
    }
    qint64 schrijf(int fd, const void* bytes, qint64 n) override
    {
        return weigert() ? -1 : Testwereld::schrijf(fd, bytes, n);
    }
    int hernoem(const QByteArray& oud, const QByteArray& nieuw, bool vervang) override
    {
        return weigert() ? -1 : Testwereld::hernoem(oud, nieuw, vervang);
    }
    int maakMap(const QByteArray& pad) override { return weigert() ? -1 : Testwereld::maakMap(pad); }
    // Below zero once the refusal has been given; the test reads this to know whether the disk was
    // ever reached often enough.
    int resterend;
};
} // namespace

TEST_F(Pakketten, OnlyThisComputerIsAskedWithoutHttps)
{
    const std::pair<QString, QString> gevallen[] = {
        {u"site.invalid/a"_s, u"https://site.invalid/a"_s},
        {u"HTTP://site.invalid:80/a?b=c"_s, u"https://site.invalid/a?b=c"_s},
        {u"https://site.invalid/a"_s, u"https://site.invalid/a"_s},
        {u"127.0.0.1.site.invalid"_s, u"https://127.0.0.1.site.invalid"_s},
        {u"127.0.0.1:81/a"_s, u"http://127.0.0.1:81/a"_s}};
    for (const auto& [gegeven, gevraagd] : gevallen)
        EXPECT_EQ(ClsWwwWrapper::veiligAdres(gegeven).toString(), gevraagd);
}

TEST_F(Pakketten, APageIsReadAsEightBitTextWhateverItsStatus)
{
    const ClsWwwWrapper web;
    EXPECT_EQ(web.leesUrl(server.adres(u"/niets"_s)), u"weg"_s);
    // Two bytes and 1021 times x make 1023. The expected "ërest" is what remains if the reply is
    // taken in blocks of 1023 bytes and each is cut at its first zero byte: ë from the first
    // block, "rest" from the second.
    server.zet(u"/a"_s, QByteArray("\xEB\0", 2) + QByteArray(1021, 'x') + "rest");
    EXPECT_EQ(web.leesUrl(server.zetAntwoord(u"/b"_s, "HTTP/1.1 302 Elders\r\nLocation: /a\r\n\r\n")), u"ërest"_s);
    // This address redirects to itself; the reader has to give up with an empty text instead of
    // going round.
    EXPECT_EQ(web.leesUrl(server.zetAntwoord(u"/c"_s, "HTTP/1.1 302 Rond\r\nLocation: /c\r\n\r\n")), QString());
}

TEST_F(Pakketten, TheCheckFindsWhatIsInstalledAndOutlivesBadVersionFiles)
{
    // Puts the version file on the server and returns a description that points to it. The space
    // and capitals in "= TRUE" are deliberate: the setting must still count as on.
    const auto met = [&](const QString& pad, const QByteArray& versiebestand) {
        return "version=1\ncheckautoupdate= TRUE\nversionfile=" + server.zet(pad, versiebestand).toLatin1();
    };
    // help.kplg, "LIB user" and ".verborgen" must not show up, nor the description below a, which
    // already has one. b is found one folder deeper and with its extension in capitals. The
    // version files of a and b are malformed, that of e asks for a newer program, and f has an
    // address but no automatic check.
    schrijfBestanden(map, {{u"help.kplg"_s, "version=9"},
                           {u"a/a.kplg"_s, met(u"/a"_s, "currentversion=5\nkwistelversion=8 beta")},
                           {u"a/dieper/x.kplg"_s, "version=1"},
                           {u"b/c/b.KPLG"_s, met(u"/b"_s, "<html>\ncurrentversion=5")},
                           {u"c/c.kplg"_s, met(u"/c"_s, "currentversion=1.0.0.1\r\npluginname=Cees")},
                           {u"d/d.kplg"_s, "version=twee"},
                           {u"e/e.kplg"_s, met(u"/e"_s, "currentversion=2\nkwistelversion=99")},
                           {u"f/f.kplg"_s, "versionfile=" + server.adres(u"/c"_s).toLatin1()},
                           {u"LIB user/x.kplg"_s, "version=1"},
                           {u".verborgen/x.kplg"_s, "version=1"}});
    // The program's own parts appear only after their descriptions have been put in place.
    EXPECT_TRUE(zoek(ClsThreadPlugin::programmadelen).empty());
    plaatsProgrammabeschrijvingen();
    // Sums up the list in one line: "?" means the newest version is unknown, "+" that an update
    // can be installed, and a bare name neither of these.
    const auto overzicht = [&] {
        QStringList delen;
        for (const ClsPlugin& p : zoek(ClsThreadPlugin::alles))
            delen << p.naam + (p.nieuwsteOnbekend ? u"?"_s : p.kanBijwerken() ? u"+"_s : QString());
        return delen.join(u' ');
    };
    // e stays bare: version 2 is newer, but it needs program version 99. c takes the name Cees
    // from its version file.
    EXPECT_EQ(overzicht(), u"Kwistel? Help? Rapporten? a? b? Cees+ d? e f?"_s);
    // The requests are those for a, b, c and e; d has no address and f has no automatic check.
    EXPECT_EQ(server.verzoeken, 4);

    NsProgrammaSettings::WebAddress.Program = server.adres();
    server.zet(u"/site/files/downloads/kwistel.html"_s, "currentversion=99");
    EXPECT_TRUE(overzicht().startsWith(u"Kwistel+ Help? "_s));
    // Offline, no request may go out at all. Cees falls back to c because that name came from the
    // server.
    testwereld().verbonden = false;
    server.verzoeken = 0;
    EXPECT_EQ(overzicht(), u"Kwistel? Help? Rapporten? a? b? c? d? e? f?"_s);
    EXPECT_EQ(server.verzoeken, 0);
}

TEST_F(Pakketten, AnUpdateReplacesWhatThePackageBrought)
{
    const auto doel = map + u"P/"_s;
    EXPECT_FALSE(
        installeer(doel,
                   maakPakket(u"p1.zip"_s,
                              {{u"p.kplg"_s, "1"}, {u"sub/oud"_s, "o"}, {u"sub/r.ksj"_s, "r1"}, {u"was/map"_s, "m"}}))
            .installatieFout);
    // One file of the package is changed and two are added, to tell apart what the user made from
    // what the first package brought.
    schrijfBestanden(doel, {{u"sub/eigen.CFG"_s, "c"}, {u"sub/eigen.ksj"_s, "e"}, {u"sub/r.ksj"_s, "verbeterd"}});
    // The second package tests three collisions: SUB\n must land in the existing sub, "was" turns
    // from a folder into a file, and r.ksj meets a copy changed by the user, which is kept as
    // r_2.ksj. sub/oud is no longer included and has to go.
    const QByteArray pakket = bytesVan(
        maakPakket(u"p.zip"_s, {{u"p.kplg"_s, "2"}, {u"SUB\\n"_s, "n"}, {u"sub/r.ksj"_s, "r2"}, {u"was"_s, "w"}}));
    // The query ends in "/..", which must not influence where the download is stored, and the
    // checksum is given in capitals.
    EXPECT_FALSE(
        installeer(doel, server.zet(u"/p?x=/.."_s, pakket), ClsPlugin::invoegtoepassing, sha256Van(pakket).toUpper())
            .installatieFout);
    // What the user made stays; what he changed makes room for the new one.
    EXPECT_EQ(beeldVan(map), u"P/p.kplg=2 P/sub/eigen.CFG=c P/sub/eigen.ksj=e P/sub/n=n P/sub/r.ksj=r2 "
                             "P/sub/r_2.ksj=verbeterd P/was=w"_s);
}

TEST_F(Pakketten, AHostileOrBrokenPackageHarmsNothing)
{
    // The file in Stambomen lies outside the plug-in folder, so the comparison of the whole
    // documents folder would show damage next door as well.
    schrijfBestanden(map, {{u"P/p.kplg"_s, "1"}, {u"P/r.ksj"_s, "oud"}, {u"../Stambomen/boom"_s, "boom"}});
    const QString goed = maakPakket(u"goed.kplg"_s, {{u"p.kplg"_s, "2"}, {u"r.ksj"_s, "nieuw"}}), doel = map + u"P/"_s;
    const QString voor = beeldVan(testwereld().documentenmap());
    // The first package starts with a good entry before the bad one, so a refusal must also undo
    // or prevent the good part. The four "geen eigen map" targets are the parent, a path that
    // climbs out, the plug-in folder itself and an empty path: replacing any of them would hit
    // more than one plug-in.
    const struct {
        QString doel, bron;
        QByteArray som;
        QString reden;
    } gevallen[] = {{doel,
                     maakPakket(u"uit.kplg"_s, {{u"a"_s, "a"}, {u"x\\..\\..\\..\\x"_s, "x"}}),
                     {},
                     u"ongeldige bestandsnaam"_s},
                    {map + u"../"_s, goed, {}, u"geen eigen map"_s},
                    {map + u"a\\..\\..\\"_s, goed, {}, u"geen eigen map"_s},
                    {map, goed, {}, u"geen eigen map"_s},
                    {{}, goed, {}, u"geen eigen map"_s},
                    {doel, server.zet(u"/som"_s, bytesVan(goed)), sha256Van("iets anders"), u"klopt niet"_s},
                    {doel, server.zet(u"/half"_s, bytesVan(goed), 100), {}, u"Downloaden is niet gelukt"_s},
                    {doel, server.adres(u"/weg"_s), {}, u"Downloaden is niet gelukt"_s},
                    {doel, server.zet(u"/tekst"_s, "geen archief"), {}, u"archief niet openen"_s}};
    for (const auto& geval : gevallen) {
        const ClsPlugin uitkomst = installeer(geval.doel, geval.bron, ClsPlugin::invoegtoepassing, geval.som);
        EXPECT_TRUE(uitkomst.installatieFout && uitkomst.foutreden.contains(geval.reden))
            << qPrintable(geval.reden) << ": " << qPrintable(uitkomst.foutreden);
        EXPECT_EQ(beeldVan(testwereld().documentenmap()), voor) << qPrintable(geval.reden);
    }
    {
        // The block keeps r.ksj open during the installation. This failure is expected to carry no
        // reason, unlike those above.
        const Bestandsstroom inGebruik(doel + u"r.ksj"_s, Bestandsstroom::lezen);
        const ClsPlugin uitkomst = installeer(doel, goed);
        EXPECT_TRUE(uitkomst.installatieFout && uitkomst.foutreden.isEmpty());
    }
    testwereld().ruimte = 3;
    EXPECT_TRUE(installeer(doel, goed).foutreden.contains(u"ruimte"_s));
    EXPECT_EQ(beeldVan(testwereld().documentenmap()), voor);
}

TEST_F(Pakketten, WhereverTheDiskRefusesTheOldOrTheNewIsWhole)
{
    // The two kinds end differently. A plug-in update removes b/o, which the previous package
    // brought; a program update leaves b/o alone and sets the old program aside as Kwistel.exeold.
    const struct {
        int soort;
        QString doel, nieuw;
    } gevallen[] = {{ClsPlugin::invoegtoepassing, map + u"P/"_s, u"Kwistel=2 a/n=n x.kplg=2"_s},
                    {ClsPlugin::programma, programmamap, u"Kwistel.exeold=1 Kwistel=2 a/n=n b/o=o x.kplg=2"_s}};
    const QString pakket = maakPakket(u"p.kplg"_s, {{u"Kwistel"_s, "2"}, {u"a/n"_s, "n"}, {u"x.kplg"_s, "2"}});
    const QString vorige = maakPakket(u"v.kplg"_s, {{u"Kwistel"_s, "1"}, {u"b/o"_s, "o"}, {u"x.kplg"_s, "1"}});
    for (const auto& geval : gevallen) {
        int mislukt = 0;
        bool geweigerd = true;
        // Lets the disk refuse change 0, then 1, and so on. The loop ends with the first round in
        // which the installation finishes before the refusal is reached.
        for (int na = 0; geweigerd; ++na) {
            // Each round needs the same starting point, because the previous one may have ended in
            // either state.
            QDir(geval.doel).removeRecursively();
            schrijfBestanden(geval.doel, {{u"Kwistel"_s, "1"}, {u"b/o"_s, "o"}, {u"x.kplg"_s, "1"}});
            if (geval.soort == ClsPlugin::invoegtoepassing)
                installeer(geval.doel, vorige); // so that it knows what it brought
            // Taken after the earlier package is installed and before the faulty disk is in place,
            // so that neither preparation nor reference can be refused.
            const QString oud = beeldVan(geval.doel);
            HaperendeSchijf schijf(na);
            // Puts the faulty disk in place until the end of this round.
            const Buitenwereldwissel wissel(schijf);
            const bool fout = installeer(geval.doel, pakket, geval.soort).installatieFout;
            // A refusal may also be overcome; what counts is that a reported failure goes with the
            // complete old tree and a success with the complete new one.
            EXPECT_EQ(beeldVan(geval.doel), fout ? oud : geval.nieuw) << na;
            mislukt += fout;
            geweigerd = schijf.resterend < 0;
        }
        // Guards the test itself: with few failures the loop would hardly have touched the steps
        // that write, rename and make folders.
        EXPECT_GT(mislukt, 10);
    }
}

TEST_F(Pakketten, AFailedPackageDoesNotStopTheNext)
{
    Pakketlijst lijst = {{u"A"_s, map + u"A/"_s}, {u"B"_s, map + u"B/"_s}};
    // An ordinary test file instead of a package, so the first installation fails.
    lijst[0].download = schrijfProefbestand(testmap() + u"stuk.kplg"_s);
    lijst[1].download = maakPakket(u"b.kplg"_s, {{u"b"_s, "b"}});
    QString balk;
    Installatievenster venster;
    // The callback receives the maximum first, while the text shows the position first.
    venster.pakketVoortgang =
        ClsPluginCallback([&](int maximum, int positie) { balk = u"%1/%2"_s.arg(positie).arg(maximum); });
    ClsThreadPlugin(lijst, ClsThreadPlugin::installeren, venster).wacht();
    EXPECT_TRUE(lijst[0].installatieFout && !lijst[1].installatieFout);
    // Hidden folders are listed too, so that a leftover working folder of the failed package would
    // be noticed.
    EXPECT_EQ(QDir(map).entryList(QDir::Dirs | QDir::Hidden | QDir::NoDotAndDotDot), QStringList{u"B"_s});
    // The bar ends full although the first package failed.
    EXPECT_EQ(balk, u"4/4"_s);
    // A package taken from a local path belongs to the user and must survive its installation.
    EXPECT_TRUE(QFile::exists(lijst[1].download));
}

TEST_F(Pakketten, DownloadedProgramCodeNeedsItsChecksum)
{
    const QString programma = schrijfProefbestand(testwereld().programmabestand(), "oud");
    // Sets the execute bit on the old program, so that the check below can show that the new one
    // has it as well.
    QFile::setPermissions(programma, QFile::permissions(programma) | QFile::ExeOwner);
    const QByteArray pakket = bytesVan(maakPakket(u"k.kplg"_s, {{u"kwistel"_s, "nieuw"}}));
    const QString adres = server.zet(u"/k.kplg"_s, pakket);
    EXPECT_TRUE(installeer(programmamap, adres, ClsPlugin::programma).installatieFout);
    EXPECT_TRUE(installeer(programmamap, adres, ClsPlugin::help).installatieFout);
    // The disk test above installs a local program package without a checksum, so here it is the
    // contents that are refused: there is no program among them.
    EXPECT_TRUE(
        installeer(programmamap, maakPakket(u"z.kplg"_s, {{u"a"_s, "a"}}), ClsPlugin::programma).installatieFout);
    EXPECT_EQ(beeldVan(programmamap), u"Kwistel=oud"_s);

    EXPECT_FALSE(installeer(programmamap, adres, ClsPlugin::programma, sha256Van(pakket)).installatieFout);
    // The entry is called "kwistel" in the package, yet it arrives under the name of the existing
    // program file.
    EXPECT_EQ(beeldVan(programmamap), u"Kwistel.exeold=oud Kwistel=nieuw"_s);
    EXPECT_TRUE(QFile::permissions(programma) & QFile::ExeOwner);
    // As long as the former program is set aside, no second replacement is possible;
    // migreerMappen, which also runs at a start, clears the way.
    EXPECT_FALSE(kanProgrammaVervangen());
    migreerMappen();
    EXPECT_TRUE(kanProgrammaVervangen());
}

TEST_F(Pakketten, HelpMayNotBringCodeThatTheProgramWouldLoad)
{
    // Each package is refused for something else: contents that begin like an ELF binary under the
    // name of a picture, a Qt configuration file, and the program's own description in different
    // case.
    for (const Bestanden& inhoud : {Bestanden{{u"imageformats/plaatje.png"_s, "\177ELF..."}},
                                    Bestanden{{u"qt.conf"_s, "[Paths]"}}, Bestanden{{u"KWISTEL.kplg"_s, "version=1"}}})
        EXPECT_TRUE(installeer(programmamap, maakPakket(u"h.kplg"_s, inhoud), ClsPlugin::help).installatieFout);
    // A name that only begins like the program's, or an empty file of that name in a subfolder, is
    // no reason to refuse.
    const QString goed = maakPakket(u"h.kplg"_s, {{u"Kwistel.html"_s, "h"}, {u"beeld/kwistel"_s, ""}});
    EXPECT_FALSE(installeer(programmamap, goed, ClsPlugin::help).installatieFout);
    EXPECT_EQ(beeldVan(programmamap), u"Kwistel.html=h beeld/kwistel="_s);
}

TEST_F(Pakketten, AProgramReplacedByHandKeepsWhereItsUpdatesComeFrom)
{
    // The old description has a version that no longer fits and no line for automatic checking.
    // Placing the descriptions again must correct the version but keep the address and leave
    // checking off.
    schrijfProefbestand(programmamap + u"kwistel.kplg"_s, "version=1\npluginname=Kwistel\nversionfile=elders");
    plaatsProgrammabeschrijvingen();
    const ClsPlugin programma = leesProgrammadelen().at(0);
    EXPECT_TRUE(programma.versie == ClsKwistelVersie::vanProgramma() && !programma.automatischBijwerken);
    EXPECT_EQ(programma.versiebestand, u"elders"_s);
}

TEST_F(Pakketten, TheStandardReportsCanBeReplacedAgainAndAgain)
{
    const QString sjablonen = NsKwistelFolder::geefSjablonenFolder();
    // Files that no package brought; they have to outlast both rounds.
    schrijfBestanden(sjablonen, {{u"Lib Kwistel/eigen"_s, "e"}, {u"Wizard/w.cfg"_s, "c"}, {u"Eigen/e"_s, "e"}});
    for (const QByteArray versie : {"1", "2"}) {
        // The Wizard file has the version in its name: w1 in the first round, w2 in the second. So
        // w1 must be gone afterwards, while the other two are overwritten in place.
        const QString pakket = maakPakket(u"r.kplg"_s, {{u"Kwistel-sjablonen/Kwistel-rapporten.html"_s, versie},
                                                        {u"Kwistel-sjablonen/Wizard/w"_s + versie[0], versie},
                                                        {u"Kwistel-sjablonen/Lib Kwistel/l"_s, versie}});
        EXPECT_FALSE(installeer(programmamap, pakket, ClsPlugin::rapporten).installatieFout);
    }
    EXPECT_EQ(beeldVan(sjablonen), u"Eigen/e=e Kwistel-rapporten.html=2 Lib Kwistel/eigen=e Lib Kwistel/l=2 "
                                   "Wizard/w.cfg=c Wizard/w2=2"_s);
    // The installed report ends up read-only, and a later package must be able to replace it all
    // the same.
    EXPECT_EQ(Bestandssysteem::attributen(sjablonen + u"Lib Kwistel/l"_s), Bestandssysteem::alleenLezen);
}

TEST_F(Pakketten, PostponingLastsUntilTomorrowAlsoAtTheEndOfAYear)
{
    EXPECT_FALSE(zijnUpdatesUitgesteld());
    // From 31 December, one day later is 1 January 2027, where comparing only the day within the
    // year would go wrong.
    for (const QDate dag : {QDate(2026, 12, 30), QDate(2026, 12, 31)}) {
        testwereld().tijd.setDate(dag);
        stelUpdatesUit();
        for (int later = 0; later < 4; ++later) {
            testwereld().tijd.setDate(dag.addDays(later));
            EXPECT_EQ(zijnUpdatesUitgesteld(), later == 0) << dag.day() << " + " << later;
        }
    }
}

TEST_F(Pakketten, ANameMustBeOnePlainFolder)
{
    // The name becomes a folder, so climbing, separators, absolute paths, a drive, an empty name
    // and a hidden folder are refused. The descriptions are offered as plain text here, without a
    // package around them.
    for (const QByteArray naam : {"..", ".", "", "a\\..\\..", "a/b", "/tmp", "C:\\x", ".verborgen"})
        EXPECT_FALSE(leesBeschrijvingVan(server.zet(u"/p"_s, "download=x\npluginname=" + naam))) << naam.constData();
    // Without its extension this file is called "..", so the package's file name is held to the
    // same rule as pluginname.
    EXPECT_FALSE(leesBeschrijvingVan(maakPakket(u"...kplg"_s, {{u"p.kplg"_s, "pluginname=P"}})));
    // The folder follows the package's file name and not pluginname; only the last extension is
    // cut off, so "Q 1.2" keeps its dot.
    EXPECT_EQ(leesBeschrijvingVan(maakPakket(u"Q 1.2.kplg"_s, {{u"p.kplg"_s, "pluginname=P"}})).value().installatiemap,
              map + u"Q 1.2/"_s);
    EXPECT_EQ(leesBeschrijvingVan(schrijfProefbestand(testmap() + u"t.kplg"_s, "download=x")).value().download, u"x"_s);
}

TEST_F(Pakketten, WhatWouldOverwriteSomethingElseIsRefused)
{
    schrijfBestanden(map, {{u"P/P.kplg"_s, "version=2\nauthor=Els"},
                           {u"Auto/Auto.kplg"_s, "checkautoupdate=true"},
                           {u"Eigen/r.ksj"_s, "x"}});
    const Pakketlijst aanwezig = zoek(ClsThreadPlugin::invoegtoepassingen);
    // An empty melding means that the installation is allowed without a message. The author is
    // compared without regard to case, 2.0 equals 2, and "p" counts as the same folder as P. The
    // last case has a folder of its own but claims the name P for another author.
    const struct {
        QString bestand;
        QByteArray beschrijving;
        QString melding;
    } gevallen[] = {{u"P"_s, "version=3\nauthor=ELS", {}},
                    {u"P"_s, "version=3\nkwistelversion=99.1", u"vanaf Kwistelversie 99.1"_s},
                    {u"Auto"_s, "version=3", u"Auto is reeds geïnstalleerd"_s},
                    {u"P"_s, "version=3\nversionfile=elders", u"andere locatie"_s},
                    {u"P"_s, "version=2.0", u"P 2 is al geïnstalleerd."_s},
                    {u"P"_s, "version=1.9", u"P 1.9 is ouder"_s},
                    {u"p"_s, "version=3\nauthor=Jan", u"door iemand anders"_s},
                    {u"Eigen"_s, "pluginname=Onschuldig", u"bevat geen invoegtoepassing"_s},
                    {u"P"_s, "pluginname=Ander\nauthor=Els", u"is in gebruik"_s},
                    {u"P 3"_s, "pluginname=P\nversion=3\nauthor=Jan", u"door iemand anders"_s}};
    for (const auto& geval : gevallen) {
        // The expected message must be announced before magInstalleren shows it.
        if (!geval.melding.isEmpty())
            meldingscript().verwacht(geval.melding);
        const auto pakket = leesBeschrijvingVan(
            maakPakket(geval.bestand + u".kplg"_s, {{geval.bestand + u".kplg"_s, geval.beschrijving}}));
        EXPECT_EQ(magInstalleren(pakket.value(), aanwezig), geval.melding.isEmpty());
    }
}

TEST_F(Pakketten, RemovalTakesOnlyWhatBelongsToThePlugIn)
{
    const QString pakket = maakPakket(u"p.zip"_s, {{u"p.kplg"_s, "version=1"}, {u"sub/r.ksj"_s, "r"}});
    for (const QString& naam : {u"P/"_s, u"Q/"_s})
        ASSERT_FALSE(installeer(map + naam, pakket).installatieFout);
    // r.cfg goes with r.ksj, which the package brought to P, so it disappears too. Q holds files
    // of the user's own, and Eigen has no description and is therefore no plug-in.
    schrijfBestanden(map, {{u"los.kplg"_s, "version=1"},
                           {u"P/sub/r.cfg"_s, "c"},
                           {u"Q/sub/eigen.ksj"_s, "e"},
                           {u"Q/sub/eigen.cfg"_s, "c"},
                           {u"Eigen/r"_s, "r"}});
    // An entry without name and folder must not remove anything; the three removals below still
    // find all they need.
    verwijderInvoegtoepassing({{}, {}});
    // Q's folder stays behind because of the user's files, and the message names it.
    meldingscript().verwacht(map + u"Q/"_s);
    // The list shrinks with each removal, so it is searched anew and its first entry taken.
    for (int i = 0; i < 3; ++i)
        EXPECT_TRUE(verwijderInvoegtoepassing(zoek(ClsThreadPlugin::invoegtoepassingen).at(0)));
    EXPECT_EQ(beeldVan(map), u"Eigen/r=r Q/sub/eigen.cfg=c Q/sub/eigen.ksj=e"_s);
    EXPECT_FALSE(Bestandssysteem::mapBestaat(map + u"P"_s));
}

TEST_F(Pakketten, OldFoldersAreMovedAndThePresentOnesLeftAlone)
{
    // Eigen/f exists in both the old and the present folder. The present one has to stay as it is,
    // and the old one moves to "-Oude sjablonen" under its former path.
    schrijfBestanden(programmamap, {{u"Kwistel bestanden/rubriek.dat"_s, "r"},
                                    {u"Kwistel bestanden/19.bmp"_s, "b"},
                                    {u"Kwistel bestanden/Language Kwistel/frysk.atr"_s, "f"},
                                    {u"Kwistel Sjablonen/Lib Kwistel/oud"_s, "o"},
                                    {u"Kwistel Sjablonen/Standaard Kwistel rapporten/Nageslacht.ksj"_s, "n"},
                                    {u"Kwistel Sjablonen/Eigen/e"_s, "e"},
                                    {u"Kwistel Sjablonen/Eigen/f"_s, "oud"},
                                    {u"Kwistel-sjablonen/Eigen/f"_s, "nieuw"},
                                    {u"Kwistel-sjablonen/Lib Kwistel/l"_s, "l"},
                                    {u"Kwistel-sjablonen/Bonus rapporten/Lib Bonus/b"_s, "b"}});
    PreferencesReportPath.TextAncestor = u"C:\\Kwistel sjablonen\\Kwistel rapporten\\K.ksj"_s;
    // The second start finds everything moved already and must arrive at the same result.
    for (int start = 0; start < 2; ++start) {
        migreerMappen();
        EXPECT_EQ(beeldVan(NsKwistelFolder::geefSjablonenFolder()),
                  u"-Oude bonus rapporten/Lib Bonus/b=b -Oude sjablonen/Kwistel Sjablonen/Eigen/f=oud "
                  "-Oude sjablonen/Lib Kwistel/oud=o "
                  "-Oude sjablonen/Standaard Kwistel rapporten/Nageslacht.ksj=n Eigen/e=e Eigen/f=nieuw "
                  "Lib Kwistel/l=l"_s);
    }
    EXPECT_EQ(QDir(programmamap).entryList(QDir::Dirs | QDir::NoDotAndDotDot), QStringList{u"Kwistel-sjablonen"_s});
    EXPECT_EQ(leesProefbestand(programmamap + u"rubriek.dat"_s), u"r"_s);
    EXPECT_EQ(beeldVan(map), u"Bonus rapporten/Language Kwistel/frysk.atr=f"_s);
    // The stored report path follows the renamed folders, even though nothing exists at that path
    // here.
    EXPECT_EQ(QString(PreferencesReportPath.TextAncestor), u"C:\\Kwistel-sjablonen\\Kwistel-rapporten\\K.ksj"_s);
}

TEST_F(Pakketten, AnOldFileThatCannotBeCopiedStays)
{
    const QString oud = schrijfProefbestand(programmamap + u"Kwistel bestanden/rubriek.dat"_s);
    // A folder with the target's name blocks the copy.
    QDir().mkpath(programmamap + u"rubriek.dat"_s);
    migreerMappen();
    EXPECT_TRUE(QFile::exists(oud));
}
