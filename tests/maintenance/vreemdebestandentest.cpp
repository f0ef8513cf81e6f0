// Trees, backups and GEDCOM files as somebody would make them who wants the user's private files, or wants to change
// them. What he names must go nowhere, and stay as it is.
#include "database/eigenMappen.h"
#include "database/nsEigenschappen.h"
#include "database/stamboomkopie.h"
#include "gedcom/gedcomExport.h"
#include "gedcom/gedcomImport.h"
#include "hulp/proefbestanden.h"
#include "hulp/sjabloonproef.h"
#include "maintenance/clsThreadVeiligheidskopie.h"
#include "maintenance/terugzetten.h"
#include "platform/vreemdbestand.h"
#include "platform/zipArchief.h"
#include "settings/nsInstellingen.h"
#include "settings/sectieOwnFolders.h"
#include <QBuffer>
#include <QDirIterator>
#include <QImage>
#include <sys/stat.h>

using namespace Qt::StringLiterals;

namespace
{
// Planted in the private files. Wherever it turns up in the folder of the test, private content
// has travelled along.
const QByteArray merk = "GEHEIM-7f3a";

// A real PNG, so that it can pass for a photo, with the text in its metadata, where a search
// through the raw bytes finds it.
QByteArray beeld(const QByteArray& tekst)
{
    QImage foto(4, 4, QImage::Format_RGB32);
    foto.fill(Qt::red);
    foto.setText(u"Titel"_s, QString::fromLatin1(tekst));
    QBuffer uit;
    EXPECT_TRUE(foto.save(&uit, "PNG"));
    return uit.data();
}

// The received tree lies in the folder of the test, with its own photo; the user's home is elsewhere.
struct Vreemd : testing::Test {
    Vreemd()
    {
        for (const QString& naam : {u".ssh/id_rsa"_s, u".bashrc"_s, u"Documenten/brief.txt"_s})
            schrijfProefbestand(thuis + naam, merk);
        schrijfProefbestand(prive, beeld(merk));
        schrijfProefbestand(eigen + u"opa.png"_s, beeld("opa"));
        Privacystatus::zet(pfsNietToepassen);
    }
    // Changes a copy of the properties, replaces them as a whole and saves them in the tree. After
    // a reopening the folders then come from the file, as they do with a tree received from
    // somebody else.
    void zetMappen(const QString& materiaal, const QString& verwijzing)
    {
        NsEigenschappen::Waarden waarden = NsEigenschappen::waarden;
        waarden.Files = materiaal;
        waarden.Kwistel[0] = verwijzing;
        NsEigenschappen::vervang(waarden);
        EXPECT_TRUE(Database->bewaarEigenschappen());
    }
    static void koppel(std::uint32_t persoon, const QString& pad)
    {
        // The text comes first, because the item refers to its path by the id of that text.
        ClsMateriaalRecord item(Database->materiaalteksten.nieuweTekst(pad, true));
        item.pad = item.id;
        item.publiceren = 1;
        item.type = mtFoto;
        ClsMateriaalJoinRecord koppeling;
        koppeling.publiceren = 1;
        Database->voegMateriaalToe(persoon, itemPersoon, item, koppeling, false);
    }
    // What anybody can read who gets all that the program wrote.
    static QStringList waarHetMerkStaat()
    {
        QStringList uit;
        for (QDirIterator alle(testmap(), QDir::Files | QDir::Hidden | QDir::System, QDirIterator::Subdirectories);
             alle.hasNext();) {
            const QString pad = alle.next();
            // Reading a pipe without a writer would block forever, and a link would show the
            // private file itself instead of a copy of it.
            if (!alle.fileInfo().isFile() || alle.fileInfo().isSymLink())
                continue;
            QByteArray inhoud = leesProefbytes(pad);
            // The entries of a backup may be compressed, which hides the mark from a search in the
            // raw bytes. So each entry is unpacked as well, with a limit of 64 MiB.
            if (pad.endsWith(u".kwx")) {
                const ZipLezer zip(pad);
                for (int i = 0; i < int(zip.ingangen().size()); ++i)
                    inhoud += zip.lees(i, 1 << 26);
            }
            // Text may have been written in one byte or in two bytes for each character, so both
            // forms are searched.
            if (inhoud.contains(merk) ||
                inhoud.contains(QByteArray(reinterpret_cast<const char*>(utf16.utf16()), utf16.size() * 2)))
                uit << pad;
        }
        return uit;
    }

    // Has to stand before thuis, which takes its path from it: members are initialised in the
    // order of their declaration.
    const QTemporaryDir elders;
    const QString thuis = elders.path() + u"/thuis/"_s, prive = thuis + u"Afbeeldingen/prive.png"_s,
                  eigen = testmap() + u"Materiaal/"_s;
    static inline const QString utf16 = QString::fromLatin1(merk);
};
} // namespace

TEST_F(Vreemd, EenOntvangenStamboomNeemtNietsVanDeGebruikerMee)
{
    Sjabloonproef proef;
    const std::uint32_t jan = proef.start = proef.boom.persoon(u"Jan"_s, u"Berg"_s);
    const QString buiten = QDir(eigen).relativeFilePath(thuis);
    ASSERT_TRUE(QFile::link(thuis + u".ssh/id_rsa"_s, eigen + u"koppeling.png"_s));
    ASSERT_TRUE(QFile::link(thuis + u".ssh"_s, eigen + u"map"_s));
    ASSERT_EQ(::mkfifo(qPrintable(eigen + u"pijp.png"_s), 0600), 0);
    // Each path is another way out of the tree's own folder: absolute, by steps upwards, through a
    // link to a file or to a folder, through the reference folder, or by a full path to a link
    // that does lie in the own folder. The pipe and the endless device would also keep a careless
    // reader busy forever.
    const QStringList vreemde = {thuis + u".ssh/id_rsa"_s,
                                 buiten + u"Documenten/brief.txt"_s,
                                 u"koppeling.png"_s,
                                 u"map\\id_rsa"_s,
                                 u"pijp.png"_s,
                                 u"/dev/zero"_s,
                                 u"$KWISTEL1\\brief.txt"_s,
                                 prive,
                                 eigen + u"koppeling.png"_s};
    // The only picture that may go along. It shows that the refusals don't stop the rest.
    for (const QString& pad : vreemde + QStringList{u"opa.png"_s})
        koppel(jan, pad);
    ClsPersoon persoon = proef.boom->geefPersoon(jan);
    const ClsPersoon oud = persoon;
    // The same targets once more, now as links in a note, since a report reads those apart from
    // the linked material.
    persoon.notitieSet(proef.boom->notities.nieuweTekst(
        uR"(<a href="$KWISTEL1\brief.txt">a</a><a href="$MATERIAAL\koppeling.png">b</a><img src="$MATERIAAL\opa.png">)"_s,
        true));
    proef.boom->schrijfPersoon(oud, persoon, false);

    // The first round is without any question to the user, the second after he has answered No.
    // Both must give the same output.
    for (const bool gevraagd : {false, true}) {
        zetMappen(eigen, thuis + u"Documenten/"_s);
        // Reopened, so that the folders count as what the file brings with it and not as a choice
        // made in this session.
        proef.boom.heropen();
        if (gevraagd) { // the hidden folder isn't even offered
            meldingscript().verwacht(thuis + u"Afbeeldingen\r\n"_s + thuis + u"Documenten\r\n"_s, IMeldingen::knopNee);
            EigenMappen::vraagVreemde(*proef.boom);
            EXPECT_EQ(NsEigenschappen::waarden.Kwistel[0], thuis + u"Documenten/"_s) << "a hasty No loses nothing";
            // No answer is scripted for this second call, so a repeated question would be noticed.
            EigenMappen::vraagVreemde(*proef.boom); // once
        }
        const QString map = testmap() + (gevraagd ? u"na/"_s : u"voor/"_s);
        QDir().mkpath(map);

        // The first of four ways out: a backup, a GEDCOM export, a branch as a new tree and a
        // report. The first three tell the user that something stayed behind, yet succeed.
        ClsThreadVeiligheidskopie kopie(*proef.boom, map + u"kopie.kwx"_s, true);
        kopie.wacht();
        meldingscript().verwacht(u"De veiligheidskopie is gemaakt, maar zonder"_s);
        kopie.rondAf();
        EXPECT_TRUE(kopie.isGelukt());
        EXPECT_GE(ZipLezer(map + u"kopie.kwx"_s).zoek(u"opa.png"_s), 0);

        PreferencesGedcom.ImageCopy = true;
        meldingscript().verwacht(u"niet al het materiaal is gekopieerd"_s);
        EXPECT_EQ(GedcomExport(*proef.boom).exporteer(map + u"uit.ged"_s), GedcomExport::geschreven);
        EXPECT_EQ(QDir(map + u"uit.ged (Materiaal)"_s).entryList(QDir::Files), QStringList{u"opa.png"_s});

        meldingscript().verwacht(u"niet al het materiaal is gekopieerd"_s);
        EXPECT_TRUE(kopieerNaarNieuweStamboom(map + u"tak.kwsb"_s, map + u"tak"_s));
        EXPECT_EQ(QDir(map + u"tak"_s).entryList(QDir::Files), QStringList{u"opa.png"_s});

        proef.draai(u"_PHOTBEGI _PHOT _PHOTEND _MATBEGI _MAT _MATEND _NOTE"_s);
        EXPECT_TRUE(proef.bestanden().contains(u"opa.png"_s));
        EXPECT_EQ(waarHetMerkStaat(), QStringList());
    }

    // What the user chose himself goes along.
    EigenMappen::kies(proef.boom.pad, thuis + u"Afbeeldingen"_s);
    // A path may contain a line break, and the answers are kept by path. Written unchanged it
    // would break the setting into two lines.
    EigenMappen::kies(testmap() + u"na/boom\n.kwsb"_s, thuis + u"Afbeeldingen"_s);
    EXPECT_FALSE(NsProgrammaSettings::OwnFolders.Answers.tekst().contains(u'\n')) << "a setting is one line";
    EXPECT_TRUE(Vreemdbestand::magMee(prive, EigenMappen::van(*proef.boom)));
    // Even with the whole home folder as a permitted one, a file in a hidden folder below it stays
    // out.
    EXPECT_FALSE(Vreemdbestand::magMee(thuis + u".ssh/id_rsa"_s, {thuis}));
}

TEST_F(Vreemd, EenGedcombestandKoppeltAlleenWatDeGebruikerWil)
{
    // The private photo is named on the sixth line of this text, which the message about it
    // repeats. The other picture lies beside the GEDCOM file and needs no permission, so the
    // question counts one file and not two.
    const QString gedcom =
        schrijfProefbestand(testmap() + u"post/oom.ged"_s,
                            "0 HEAD\n1 CHAR UTF-8\n0 @I1@ INDI\n1 NAME Jan /Berg/\n1 OBJE\n2 FILE " + prive.toUtf8() +
                                "\n1 OBJE\n2 FILE " + testmap().toUtf8() + "post/opa.png\n0 TRLR\n");
    schrijfProefbestand(testmap() + u"post/opa.png"_s, beeld("opa"));
    for (const bool ja : {false, true}) {
        GedcomImport invoer;
        QStringList fouten;
        invoer.gedcom.opLog = [&](const QString& text, bool fout) {
            fouten << (fout ? QStringList(text) : QStringList());
        };
        meldingscript().verwacht(u"Aantal: 1\r\n"_s, ja ? IMeldingen::knopJa : IMeldingen::knopNee);
        ASSERT_TRUE(invoer.lees(gedcom));
        // Each round has its own path for the new tree, so the No of the first can't answer for
        // the second.
        ASSERT_TRUE(invoer.naarNieuweStamboom(testmap() + (ja ? u"ja/boom.kwsb"_s : u"boom.kwsb"_s)));
        EXPECT_EQ(Database->materiaallijst.aantal(), ja ? 2 : 1);
        EXPECT_EQ(fouten, ja ? QStringList() : QStringList(u"Regel 6: niet gekoppeld: "_s + prive));
        EigenMappen::vraagVreemde(*Database); // all has been answered
        EXPECT_EQ(Vreemdbestand::magMee(prive, EigenMappen::van(*Database)), ja);
        EXPECT_TRUE(Vreemdbestand::magMee(testmap() + u"post/opa.png"_s, EigenMappen::van(*Database)));
        // The import leaves its tree in the global Database. The pointer is already null when the
        // destructor runs, and the next round starts without an open tree.
        delete std::exchange(Database, nullptr);
        QDir().mkpath(testmap() + u"ja"_s);
    }
}

TEST_F(Vreemd, EenVeiligheidskopieZetNietsVerborgensNeer)
{
    const QString archief = testmap() + u"oom.kwx"_s;
    {
        ZipSchrijver zip(archief);
        // Three of the four names have a part that starts with a dot, two of them behind a
        // backslash as separator. Only oma.png may be put down, and the three others are reported
        // and returned.
        for (const QString& naam :
             {u".bashrc"_s, u".config\\autostart\\x.desktop"_s, u"foto\\.profile"_s, u"oma.png"_s})
            zip.voegToe(naam, "vreemd", testwereld().tijd);
        zip.sluit();
    }
    meldingscript().verwacht(u"(3)"_s);
    Terugzetting opdracht{archief, {}, thuis, false, true};
    EXPECT_EQ(veiligheidskopieTerugzetten(opdracht).size(), 3);
    // The user's own file has kept its content and wasn't overwritten with that of the archive.
    EXPECT_EQ(leesProefbytes(thuis + u".bashrc"_s), merk);
    // Neither .config nor foto is there: for a refused entry not even the folders are made.
    EXPECT_EQ(QDir(thuis).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot),
              (QStringList{u".bashrc"_s, u".ssh"_s, u"Afbeeldingen"_s, u"Documenten"_s, u"oma.png"_s}));
}

// The work folder beside a received tree would be taken for unsaved work.
TEST_F(Vreemd, EenOntvangenWerkmapVerandertGeenAndereBestanden)
{
    Testboom boom;
    boom.persoon(u"Jan"_s, u"Berg"_s);
    ASSERT_TRUE(boom->bewaar());
    // Not saved, so Els exists only in the work folder that valUit() leaves behind.
    boom.persoon(u"Els"_s, u"Vos"_s);
    const QString werkmap = boom.werkmap(), brief = thuis + u"Documenten/brief.txt"_s;
    boom.valUit();
    // Without such a file the path is empty, and the removal below ends the test.
    const QString doel = QDir(werkmap).entryInfoList({u"*.kwr"_s}, QDir::Files).value(0).filePath();
    ASSERT_TRUE(QFile::remove(doel));
    ASSERT_TRUE(QFile::link(brief, doel));
    meldingscript().verwacht(u"verwijst naar andere bestanden"_s);
    ASSERT_TRUE(boom.open());
    // The work folder is refused as a whole, so the tree is back at its last save, without Els.
    EXPECT_EQ(boom.namen(), "Jan Berg");
    EXPECT_TRUE(boom->bewaar());
    // A save through the link would have ended up in the letter.
    EXPECT_EQ(leesProefbytes(brief), merk);
}

// Such a program gives each file a second name in its own folder. To us both names look the same.
TEST_F(Vreemd, EenMomentopnameVanDeWerkmapKostGeenWerkEnBlijftZoalsHijWas)
{
    Testboom boom;
    boom.persoon(u"Jan"_s, u"Berg"_s);
    ASSERT_TRUE(boom->bewaar());
    boom.persoon(u"Els"_s, u"Vos"_s);
    boom.valUit();
    QMap<QString, QByteArray> toen;
    for (const QFileInfo& deel : QDir(boom.werkmap()).entryInfoList(QDir::Files | QDir::Hidden)) {
        const QString pad = thuis + deel.fileName();
        // A hard link: two equal names for one content, so neither can be recognised as the extra
        // one, unlike a symbolic link. It needs both temporary folders on the same file system.
        ASSERT_EQ(::link(qPrintable(deel.filePath()), qPrintable(pad)), 0);
        toen[pad] = leesProefbytes(pad);
    }
    ASSERT_TRUE(boom.open());
    // Here the unsaved work does come back, so a second name alone is no reason to refuse the
    // folder.
    EXPECT_EQ(boom.namen(), "Jan Berg, Els Vos");
    boom.persoon(u"Piet"_s, u"Vos"_s);
    EXPECT_TRUE(boom->bewaar());
    // Writing in place would change the content under both names. The old bytes remain only if the
    // program gives its own name a new file first.
    for (auto deel = toen.cbegin(); deel != toen.cend(); ++deel)
        EXPECT_EQ(leesProefbytes(deel.key()), deel.value()) << qPrintable(deel.key());
}
