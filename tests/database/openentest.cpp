/*
 * Checks how a tree is opened, saved and closed, and what is left of it after crashes, damage and
 * interference from outside. Opening gives the tree a work folder beside its file, changes go to
 * that folder at once, saving brings them into the tree file and an orderly close removes the
 * folder. The Testboom fixture works through the global Database, and its valUit leaves the folder
 * behind as a crash does. Messages to the user are announced to meldingscript before the call that
 * brings them. Faulty disks are Testwereld classes that a Buitenwereldwissel puts in place.
 */
#include "database/clsWerkmap.h"
#include "database/nsEigenschappen.h"
#include "hulp/proefbestanden.h"
#include "hulp/testboom.h"
#include "platform/bestandssysteem.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/nsKwistel.h"
#include "services/voortgang.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/archiefindeling.h"
#include "storage/nsDeelbestanden.h"
#include <QDir>
#include <QFile>

using namespace Qt::StringLiterals;
using Bestandssysteem::bestaat, Bestandssysteem::mapBestaat, Bestandssysteem::zetAttributen;

namespace
{
const QString nietExclusief = u"kan niet exclusief geopend worden"_s;
const QString nietGoedAfgesloten = u"vorige keer niet goed afgesloten"_s;

// Takes files only, no subfolders. QDir leaves hidden files out unless asked, and QFile::copy
// doesn't overwrite, so the target must not hold the same names yet.
void kopieer(const QString& map, const QString& naar)
{
    EXPECT_TRUE(QDir().mkpath(naar));
    for (const QString& naam : QDir(map).entryList(QDir::Files | QDir::Hidden))
        EXPECT_TRUE(QFile::copy(map + u'/' + naam, naar + u'/' + naam));
}

// Writes the four bytes in the machine's own order. On a little-endian one 0xE0FFD8FF lands in the
// file as FF D8 FF E0.
void zetMagic(const QString& pad, std::uint32_t magic)
{
    Bestandsstroom bestand(pad, Bestandsstroom::schrijven);
    bestand.schrijfPrecies(&magic, 4);
}
} // namespace

TEST(Boom, PadenEnBestanden)
{
    const QString map = testmap();
    const ClsDatabase boom(map + u"Familie.oud.kwsb"_s);
    EXPECT_EQ(boom.stamboommap, map);
    // Only the last dot splits off the extension. The earlier one stays in the name, and so in the
    // work folder and the base path.
    EXPECT_EQ(boom.naam, u"Familie.oud"_s);
    EXPECT_EQ(boom.extensie, u".kwsb"_s);
    EXPECT_EQ(boom.werkmap, map + u"_0xB7C3E350_Familie.oud"_s);
    EXPECT_EQ(boom.basispad, boom.werkmap + u"/Familie.oud"_s);
    // Constructing the object just works out the paths; the work folder isn't made until the tree
    // is opened.
    EXPECT_FALSE(mapBestaat(boom.werkmap));

    EXPECT_EQ(boom.bestanden.size(), bestandsoorten.size());
    // The numbers 5 and 6 have no entry, so code that counts through the kinds must allow for the
    // gap.
    EXPECT_FALSE(boom.bestanden.contains(eKwistelbestand(5)) || boom.bestanden.contains(eKwistelbestand(6)));
    // Group texts have an entry of their own but report kbGroep as their kind. The other entries
    // report the key they are stored under.
    for (const auto& [soort, bestand] : boom.bestanden)
        EXPECT_EQ(bestand->bestandsoort, soort == kbGroepTekst ? kbGroep : soort);
    EXPECT_EQ(boom.koppelingen.weergavenaam, u"Koppelingen index"_s);
    EXPECT_EQ(&boom.tekstlijst(kbPlaats), &boom.plaatsen);
    EXPECT_THROW(boom.tekstlijst(kbPersoon), Exception);
}

// As it comes with a folder of somebody else: under each name that the program uses beside a tree.
TEST(Boom, EenKoppelingNaastDeStamboomKostNietsVanDeGebruiker)
{
    Testboom boom;
    boom.persoon(u"Kees"_s, u"Vos"_s);
    boom.heropen();
    boom.sluit();
    const QString documenten = testmap() + u"Documenten"_s, brief = documenten + u"/brief.txt"_s;
    schrijfProefbestand(brief, "brief");
    const QString werkmap = boom.werkmap(), naam = QFileInfo(werkmap).fileName();
    // Both the work folder's own name and the name with _weg before it now lead to the documents
    // folder.
    for (const QString& map : {testmap() + u"_weg"_s + naam, werkmap})
        ASSERT_TRUE(QFile::link(documenten, map));
    const QString kopie = testmap() + u"Kopie.kwsb"_s;
    for (const QString& pad : {boom.pad + u"_tmp"_s, boom.pad + u"~nieuw"_s, testmap() + u"Familie.log"_s,
                               kopie + u"_ini"_s, kopie + u"_map"_s, kopie + u"_tmp"_s}) {
        // QFile::link fails when the name is taken, so whatever an earlier step left there has to
        // go first.
        QFile::remove(pad);
        ASSERT_TRUE(QFile::link(brief, pad));
    }
    // Opening and saving must deal with the links themselves. Following one would write over the
    // letter or clear out the documents folder.
    ASSERT_TRUE(boom.open());
    boom.persoon(u"Anna"_s, u"Berg"_s);
    EXPECT_TRUE(boom->bewaar());
    EXPECT_TRUE(boom->bewaarAls(kopie));
    boom.heropen();
    EXPECT_EQ(boom.namen(), "Anna Berg, Kees Vos");
    boom.sluit();
    EXPECT_EQ(QDir(documenten).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot),
              QStringList{u"brief.txt"_s});
    EXPECT_EQ(leesProefbestand(brief), u"brief"_s);
}

TEST(Boom, MakenVullenBewarenHeropenen)
{
    Testboom boom;
    EXPECT_FALSE(boom->isGewijzigd());
    EXPECT_EQ(boom.persoon(u"Kees"_s, u"Vos"_s), 1u);
    EXPECT_EQ(boom.persoon(u"Anna"_s, u"Berg"_s), 2u);
    // This surname differs from Berg only in its capital and shares the text that is already
    // there, so the list shows Els with Berg as well.
    EXPECT_EQ(boom.persoon(u"Els"_s, u"berg"_s), 3u);
    EXPECT_EQ(boom.namen(), "Anna Berg, Els Berg, Kees Vos"); // by surname, then first names
    // Three part files are touched by adding a person. Their names come in alphabetical order,
    // each with a space behind it.
    EXPECT_EQ(boom->geefGewijzigdeOnderdelen(), u"Achternaam Persoon Voornaam "_s);
    EXPECT_TRUE(mapBestaat(boom.werkmap()));

    boom.heropen();
    EXPECT_FALSE(boom->isGewijzigd());
    EXPECT_EQ(boom.namen(), "Anna Berg, Els Berg, Kees Vos");
    EXPECT_EQ(boom->personenlijst.aantal(), 3);
    EXPECT_EQ(boom->header.persoonsaantal, 3u);

    // Not saved: gone, and the work folder with it.
    boom.persoon(u"Piet"_s);
    boom.sluit();
    EXPECT_FALSE(mapBestaat(boom.werkmap()));
    EXPECT_TRUE(boom.open());
    EXPECT_EQ(boom->personenlijst.aantalPersonen(), 3);
}

TEST(Boom, VoortgangVanOpenenEnSluiten)
{
    struct Balk : IVoortgang {
        explicit Balk(int& stand) : stand(stand) {}
        void zetMaximum(int) override {}
        void zetPositie(int nieuw) override { stand = nieuw; }
        int positie() const override { return stand; }
        // A reference, because the closing bar is handed over as a unique_ptr and the test looks
        // at its last position after the database is gone.
        int& stand;
    };
    Testboom boom;
    boom.sluit();
    int openen = 0, sluiten = 0;
    QString titel;
    ClsDatabase::zetSluitvenster([&](const QString& text) {
        titel = text;
        return std::make_unique<Balk>(sluiten);
    });
    Balk balk(openen);
    {
        // The end of this block runs the destructor, which closes the tree and asks for the
        // closing bar. That must happen while the callback is still set.
        ClsDatabase stamboom(boom.pad, &balk);
        EXPECT_TRUE(stamboom.openStamboombestand());
    }
    // The callback is static and holds references to locals of this test, so it must not outlive
    // them.
    ClsDatabase::zetSluitvenster({});
    EXPECT_EQ(openen, 41); // the range that callers give the bar
    EXPECT_EQ(sluiten, 5);
    EXPECT_EQ(titel, u"Sluit Familie"_s);
}

TEST(Boom, EigenschappenEnVolgordeReizenMee)
{
    Testboom boom;
    NsEigenschappen::waarden.MaxMainScreen = 100;
    NsEigenschappen::waarden.MaxRelationScreen = 0;
    NsEigenschappen::waarden.bladwijzers = {{1, u"Ik"_s}};
    boom->header.persoonslijstSortering = 5;
    std::fill_n(boom->header.stamboomGuid, 8, std::uint8_t(0));
    boom.heropen();
    // Values out of range are corrected on the way: 100 comes down to 62, and 0 goes up to 3.
    EXPECT_EQ(NsEigenschappen::waarden.MaxMainScreen, 62);
    EXPECT_EQ(NsEigenschappen::waarden.MaxRelationScreen, 3);
    EXPECT_EQ(NsEigenschappen::waarden.bladwijzers.size(), 1u);
    EXPECT_EQ(NsProgrammaSettings::PersonsList.Sort, 4);
    // A tree whose guid is all zeros has another one after reopening. One bit set in the first
    // three bytes is enough for this check.
    EXPECT_NE(boom->header.stamboomGuid[0] | boom->header.stamboomGuid[1] | boom->header.stamboomGuid[2], 0);
}

TEST(Boom, WatGeenStamboomVanDezeVersieIs)
{
    Testboom boom;
    boom.sluit();
    // The first two numbers lie one above and one below 0xB7C3E800, so they test the border
    // between newer and older. 0x000B7C3E still counts as an older tree, while one less is no tree
    // at all.
    const struct {
        std::uint32_t magic;
        QString melding;
    } gevallen[] = {{0xB7C3E801, u"nieuwere versie"_s}, {0xB7C3E7FF, u"eerdere versie"_s},
                    {0xB7C3E6FF, u"eerdere versie"_s},  {0x000B7C3E, u"eerdere versie"_s},
                    {0x000B7C3D, u"niet herkend"_s},    {0xE0FFD8FF, u"niet herkend"_s}, // a photo
                    {0x474E5089, u"niet herkend"_s},    {0x04034B50, u"niet herkend"_s}, // a drawing, an archive
                    {0x46445025, u"niet herkend"_s}};                                    // a document
    for (const auto& geval : gevallen) {
        zetMagic(boom.pad, geval.magic);
        meldingscript().verwacht(geval.melding);
        EXPECT_FALSE(boom.open()) << geval.magic;
        // A refused file must not leave a work folder, or the next opening would take it for the
        // remains of a session.
        EXPECT_FALSE(mapBestaat(boom.werkmap()));
    }
    Bestandssysteem::vervangBestand(boom.pad, QByteArray());
    meldingscript().verwacht(u"niet herkend"_s);
    EXPECT_FALSE(boom.open());
    // Short, and newer: that is what counts.
    Bestandssysteem::vervangBestand(boom.pad, QByteArray::fromHex("00e9c3b7") + QByteArray(996, '\0'));
    // Read as a little-endian number the four bytes are 0xB7C3E900, so a later version. With the
    // 996 zeros the file is 1000 bytes long, and the version must be judged before the length.
    meldingscript().verwacht(u"nieuwere versie"_s);
    EXPECT_FALSE(boom.open());
}

TEST(Boom, AfgekaptStamboombestand)
{
    Testboom boom;
    boom.persoon(u"Jan"_s);
    EXPECT_TRUE(boom->bewaar());
    boom.sluit();
    QFile bestand(boom.pad);
    ASSERT_TRUE(bestand.open(QIODevice::ReadOnly));
    const QByteArray heel = bestand.readAll();
    // In the middle of a file, and exactly behind a whole one.
    for (const qsizetype einde : {heel.size() - 3, heel.indexOf(QByteArray("_\0x\0p\0i\0", 8)) - 12}) {
        // The second cut falls at the start of an entry. An entry begins with 4 bytes for the
        // length of its name, then the name in UTF-16; "file" takes 8 bytes, so the underscore
        // stands 12 bytes in. What is left holds only whole entries, and the loss must be noticed
        // from what is absent.
        Bestandssysteem::vervangBestand(boom.pad, heel.left(einde));
        meldingscript().verwacht(u"Het stamboombestand is beschadigd"_s);
        EXPECT_FALSE(boom.open());
        EXPECT_FALSE(mapBestaat(boom.werkmap()));
    }
}

TEST(Boom, SchijfruimteVooraf)
{
    Testboom boom;
    boom.sluit();
    // One byte short of 5242880, which is 5 Mb. Exactly that amount is enough, as the second
    // attempt shows.
    testwereld().ruimte = 5 * 1024 * 1024 - 1;
    meldingscript().verwacht(u"minimaal 5 Mb"_s);
    EXPECT_FALSE(boom.open());
    testwereld().ruimte = 5 * 1024 * 1024;
    EXPECT_TRUE(boom.open());
}

// What a crash leaves behind, and what the next start makes of it.
TEST(Boom, WerkmapVanEenAfgebrokenSessie)
{
    Testboom boom;
    boom.persoon(u"Jan"_s);
    EXPECT_TRUE(boom->bewaar());
    boom.valUit(); // nothing changed since the save
    ASSERT_TRUE(mapBestaat(boom.werkmap()));
    EXPECT_TRUE(boom.open()); // without a message
    EXPECT_FALSE(boom->isGewijzigd());

    boom.persoon(u"Els"_s);
    // Els is in the work folder but not in the tree file. The next opening must take her from the
    // folder and report the tree as changed, because a close without saving would lose her.
    boom.valUit();
    for (int keer = 0; keer < 2; ++keer) { // a second crash, before anything else was changed
        EXPECT_TRUE(boom.open());
        EXPECT_TRUE(boom->isGewijzigd());
        EXPECT_EQ(boom.namen(), "Els, Jan");
        boom.valUit();
    }

    // The attributes are reset first, so that none of them can stop the deletion. With one part
    // file gone the folder is no longer whole, and opening falls back on the tree file, in which
    // Els was never saved.
    Bestandssysteem::zetAttributen(boom.werkmap() + u"/Familie.ini"_s, Bestandssysteem::normaal);
    EXPECT_TRUE(Bestandssysteem::verwijder(boom.werkmap() + u"/Familie.ini"_s));
    meldingscript().verwacht(nietGoedAfgesloten);
    EXPECT_TRUE(boom.open());
    EXPECT_EQ(boom.namen(), "Jan"); // the last save
}

// The tree file is damaged: what an interrupted session left is the last good copy and stays.
TEST(Boom, LaatsteGoedeKopieBlijft)
{
    Testboom boom;
    boom.persoon(u"Jan"_s);
    boom.valUit();
    zetMagic(boom.pad, 1);
    meldingscript().verwacht(u"niet herkend"_s);
    EXPECT_FALSE(boom.open());
    // Jan was never saved, so these part files are the one place where he exists. A failed opening
    // may not clean them up.
    EXPECT_TRUE(NsBestand::alleDeelbestandenAanwezig(boom.werkmap(), u"Familie"_s));

    // With the read-only switch on nothing can be saved; the changes wait.
    zetMagic(boom.pad, ClsDatabaseHeader::magicHuidig);
    alleenLezenModus = true;
    EXPECT_TRUE(boom.open());
    EXPECT_FALSE(boom->isGewijzigd());
    EXPECT_EQ(boom.namen(), "Jan"); // reading is not affected
    // An ordinary close throws unsaved work away. With the switch on it must leave the folder
    // alone, since the user had no chance to save.
    boom.sluit();
    // The switch is a global that outlives the test, so it has to go back in any case.
    alleenLezenModus = false;
    EXPECT_TRUE(boom.open());
    EXPECT_EQ(boom.namen(), "Jan");
}

// A copy under another name saves nothing in the tree's own file.
TEST(Boom, KopieLaatWijzigingenOnbewaard)
{
    Testboom boom;
    boom.persoon(u"Jan"_s);
    EXPECT_TRUE(boom->bewaarAls(testmap() + u"Kopie.kwsb"_s));
    // If the copy cleared the mark, the user could close the tree without knowing that its own
    // file lacks the changes.
    EXPECT_TRUE(boom->isGewijzigd());
    boom.valUit();
    EXPECT_TRUE(boom.open());
    EXPECT_EQ(boom.namen(), "Jan");
}

namespace
{
// A disk that refuses to delete what an interrupted clean-up left, so that a record file cannot be made ready.
class Weigeraar : public Testwereld
{
public:
    explicit Weigeraar(int keer) : keer(keer)
    {
        // Takes over the state of the present test world, such as its clock and free space, before
        // this object takes its place.
        static_cast<Testwereld&>(*this) = testwereld();
        wissel = std::make_unique<Buitenwereldwissel>(*this);
    }
    int verwijder(const QByteArray& pad) override
    {
        // The count goes down only for names that end in kwrbak, because the first condition cuts
        // the second off. With 1 the first such deletion is refused and the next one goes through.
        if (!pad.endsWith("kwrbak") || keer-- <= 0)
            return Testwereld::verwijder(pad);
        // The same answer as the system call gives: -1, with the reason in errno.
        errno = EACCES;
        return -1;
    }

private:
    int keer;
    // Members are destroyed before the base class, so the swap ends while the Testwereld part of
    // this object still exists.
    std::unique_ptr<Buitenwereldwissel> wissel;
};
} // namespace

TEST(Boom, MislukteOpeningWordtEenKeerHersteld)
{
    Testboom boom;
    boom.persoon(u"Jan"_s);
    EXPECT_TRUE(boom->bewaar());
    boom.persoon(u"Els"_s);
    boom.valUit();
    // The leftover of a clean-up that was cut short. Opening has to delete it before it can use
    // the record file beside it, and there the disk refuses.
    Bestandssysteem::vervangBestand(boom.werkmap() + u"/Familie_sp.kwrbak"_s, QByteArray("x"));
    {
        const Weigeraar schijf(1);
        // The first attempt fails and announces a repair. The second finds the work folder put
        // aside, reports the bad ending of the last session and opens the tree file.
        meldingscript().verwacht(u"probeert deze fout te herstellen"_s);
        meldingscript().verwacht(nietGoedAfgesloten);
        EXPECT_TRUE(boom.open());
        EXPECT_EQ(boom.namen(), "Jan"); // the last save
        EXPECT_FALSE(boom->isGewijzigd());
        boom.sluit();
    }
    // What was not saved is out of the way, not gone.
    int terzijde = 0;
    // Counts the folders that were put aside and hold a tree file, so the unsaved work can be
    // opened again from there.
    for (const auto& ingang : Bestandssysteem::inhoudVanMap(testmap()))
        terzijde += ingang.naam.startsWith(u"_herstel_") &&
                    Bestandssysteem::bestaat(testmap() + ingang.naam + u"/Familie.kwsb"_s);
    EXPECT_EQ(terzijde, 1);

    // A tree file that brings the trouble with it: the second time is the last.
    QFile bestand(boom.pad);
    ASSERT_TRUE(bestand.open(QIODevice::ReadOnly));
    // Builds an entry in the format of the tree file: 14 as the length of the name, the 14
    // characters in UTF-16, then 1 as the size and a single byte of content.
    QByteArray extra("\x0e\0\0\0", 4);
    for (const char teken : QByteArray("file_sp.kwrbak"))
        extra.append(teken).append('\0');
    Bestandssysteem::vervangBestand(boom.pad, bestand.readAll() + extra + QByteArray("\1\0\0\0x", 5));
    // The entry comes back with each unpacking, and 1000 refusals outlast both attempts. After the
    // second failure the program must give up instead of repairing forever.
    const Weigeraar schijf(1000);
    meldingscript().verwacht(u"probeert deze fout te herstellen"_s);
    meldingscript().verwacht(u"helaas niet kunnen herstellen"_s);
    EXPECT_FALSE(boom.open());
}

// A work folder without its tree file's record must not become a tree that nobody recognises.
TEST(Boom, HerstelZonderStamboomrecord)
{
    Testboom boom;
    boom.persoon(u"Jan"_s);
    boom.valUit();
    Database = new ClsDatabase(boom.pad);
    // With the tree file gone there is no record to read, so the header has to be completed from
    // what the program knows itself.
    Bestandssysteem::verwijder(boom.pad);
    EXPECT_TRUE(Database->gebruikDeDeelbestandenInDeTijdelijkeMap(boom.werkmap()));
    // The magic is what a tree is recognised by. Left empty, it would go into the next save and
    // make that file unreadable.
    EXPECT_EQ(Database->header.magic, ClsDatabaseHeader::magicHuidig);
    boom.sluit();
}

// Clean-up programs and hasty users delete folders with strange names.
TEST(Boom, VerdwenenWerkmapKomtTerug)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s, u"Berg"_s);
    ClsGeboorteRecord geboorte(jan);
    geboorte.gewicht = 3500;
    EXPECT_TRUE(boom->schrijfGeboorte(geboorte));
    // A birth and a partner link give more kinds of part files something to lose than the persons
    // alone.
    boom->koppelingen.voegIndexRecordToe({jan, boom.persoon(u"Els"_s), ktPartner, 1},
                                         ClsDatabase::vergelijkKoppelingrecords);
    EXPECT_TRUE(QDir(boom.werkmap()).removeRecursively());
    EXPECT_THROW(boom->plaatsen.voegTekstToe(u"Gouda"_s, true), Exception); // what is left of it stays in reach
    // Everything is written again from memory. Nothing was saved yet, so the tree file could not
    // have supplied these people.
    EXPECT_TRUE(boom->herstelWerkmap());
    // The number is 1 because the attempt that threw did not use one up.
    EXPECT_EQ(boom->plaatsen.voegTekstToe(u"Gouda"_s, true), 1u);
    boom.valUit();
    EXPECT_TRUE(boom.open());
    EXPECT_EQ(boom.namen(), "Els, Jan Berg");

    // The whole folder of the tree, and single files; saving sees to it.
    const QString naast = testmap() + u"naast/Tak.kwsb"_s;
    boom.sluit();
    EXPECT_TRUE(QDir().mkpath(testmap() + u"naast"_s));
    EXPECT_TRUE(QFile::copy(boom.pad, naast));
    Database = new ClsDatabase(naast);
    EXPECT_TRUE(Database->openStamboombestand());
    boom.persoon(u"Piet"_s);
    // This takes the tree file along with the work folder, so saving has to make both again, and
    // the folder around them.
    EXPECT_TRUE(QDir(testmap() + u"naast"_s).removeRecursively());
    EXPECT_TRUE(Database->bewaar());
    // Now the folder itself is there and just one part file is missing, which a check for the
    // folder alone would not notice.
    EXPECT_TRUE(QFile::remove(Database->werkmap + u"/Tak_sp.kwr"_s));
    EXPECT_TRUE(Database->bewaar());
    boom.sluit();
    Database = new ClsDatabase(naast);
    EXPECT_TRUE(Database->openStamboombestand());
    // The copied file was still an empty tree, since the first one was never saved, so Piet is
    // alone in it.
    EXPECT_EQ(boom.namen(), "Piet");
}

// The name of a deleted work folder belongs to who takes it first.
TEST(Boom, WerkmapVanEenAndereSessieBlijftVanHaar)
{
    Testboom boom;
    EXPECT_TRUE(boom->bewaar());
    boom.persoon(u"Jan"_s);
    EXPECT_TRUE(QDir(boom.werkmap()).removeRecursively());
    // Takes the first session out of Database without closing it, so that the fixture can open a
    // second one beside it.
    ClsDatabase* const eerste = std::exchange(Database, nullptr);
    EXPECT_TRUE(boom.open());
    boom.persoon(u"Els"_s);
    // Whatever the first one still does reaches neither her files nor, under another name, the user as his own work.
    meldingscript().verwacht(u"andere Kwistel-sessie"_s);
    EXPECT_FALSE(eerste->herstelWerkmap());
    // A refused change answers -1 and leaves the index as it was.
    EXPECT_EQ(eerste->koppelingen.voegIndexRecordToe({1, 2, ktPartner, 1}, ClsDatabase::vergelijkKoppelingrecords), -1);
    meldingscript().verwacht(u"kan daarom niet bewaard worden"_s);
    EXPECT_FALSE(eerste->bewaarAls(testmap() + u"Kopie.kwsb"_s));
    // Closing the first session must not delete the work folder, although the path it knows is the
    // same.
    delete eerste;
    EXPECT_TRUE(mapBestaat(boom.werkmap()));
    boom.heropen();
    EXPECT_EQ(boom.namen(), "Els");
}

// A stick that was pulled out comes back under another number.
TEST(Boom, SchijfDieEvenWegWas)
{
    Testboom boom;
    const QTemporaryDir elders(u"/dev/shm/kwistel"_s);
    // Without a temporary folder on another device the disk number stays the same, and there is
    // nothing to test.
    if (!elders.isValid() || Bestandssysteem::schijf(elders.path()) == Bestandssysteem::schijf(testmap()))
        GTEST_SKIP() << "no second disk";
    boom.persoon(u"Jan"_s);
    kopieer(boom.werkmap(), elders.path());
    EXPECT_TRUE(QDir(boom.werkmap()).removeRecursively());
    meldingscript().verwacht(u"schijf waarop de stamboom staat is weg"_s);
    // Nothing called leeg was made there, so the link leads nowhere: the name is taken, but the
    // work folder can't be reached through it.
    EXPECT_TRUE(QFile::link(elders.path() + u"/leeg"_s, boom.werkmap())); // another one is in its place
    EXPECT_FALSE(boom->bewaar());
    // Now the link leads to the copied files. They are the session's own but stand on another
    // device, and saving must accept them.
    EXPECT_TRUE(QFile::remove(boom.werkmap()) && QFile::link(elders.path(), boom.werkmap()));
    EXPECT_TRUE(boom->bewaar());
    boom.persoon(u"Els"_s);
    boom.heropen();
    EXPECT_EQ(boom.namen(), "Els, Jan");
}

// By a backup, or a program that synchronises folders. What is open is newer.
TEST(Boom, TeruggezetteWerkmapVervangtNiets)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s), piet = boom.persoon(u"Piet"_s);
    const QString kopie = testmap() + u"kopie"_s;
    // Made before the change, so this copy still has Jan under his own name.
    kopieer(boom.werkmap(), kopie);
    ClsPersoon persoon = boom->geefPersoon(jan);
    persoon.voornaamSet(boom->geefPersoon(piet).voornaamGet()); // every file keeps its size
    EXPECT_TRUE(boom->schrijfPersoon(boom->geefPersoon(jan), persoon, true));
    EXPECT_TRUE(QDir(boom.werkmap()).removeRecursively());
    EXPECT_TRUE(Bestandssysteem::hernoem(kopie, boom.werkmap()));
    // Saving must go by what is in memory. Had it used the folder that was put back, the names
    // would be Jan and Piet.
    boom.heropen();
    EXPECT_EQ(boom.namen(), "Piet, Piet");

    // The tree file itself, in an older version: closing must not put the present record at its head.
    zetMagic(boom.pad, 0xB7C3E7FF);
    EXPECT_FALSE(boom->schrijfHeader());
    // Zero would mean a file of the present version. The older number is still there, so the
    // refused header was not written over it.
    EXPECT_NE(ClsDatabase::controleerBestandsversie(boom.pad), 0u);
}

TEST(Boom, TweeWegenNaarEenBestand)
{
    Testboom boom;
    const QString link = testmap() + u"Koppeling.kwsb"_s;
    ASSERT_TRUE(QFile::link(boom.pad, link));
    // The same file by its own path, through a link and by a roundabout path. All three must lead
    // to one work folder, because the lock on the tree is found there.
    for (const QString& weg : {boom.pad, link, testmap() + u"./documenten/..//Familie.kwsb"_s}) {
        ClsDatabase tweede(weg);
        EXPECT_EQ(tweede.werkmap, boom.werkmap()) << weg.toStdString();
        meldingscript().verwacht(nietExclusief);
        EXPECT_FALSE(tweede.openStamboombestand());
    }
    // The second objects are destroyed by now, and none of them took the folder of the session
    // that was open first.
    EXPECT_TRUE(mapBestaat(boom.werkmap()));
    EXPECT_EQ(boom.persoon(u"Jan"_s), 1u);
    EXPECT_TRUE(boom->bewaar());

    // Nor can it be replaced by a new tree or by another one.
    meldingscript().verwacht(u"momenteel geopend"_s);
    EXPECT_FALSE(ClsDatabase(link).nieuweStamboom());
    // The fixture for the other tree uses Database too, so the open one is set aside until that
    // fixture has gone out of scope.
    ClsDatabase* const eerste = std::exchange(Database, nullptr);
    {
        const Testboom ander(u"Ander"_s);
        meldingscript().verwacht(u"momenteel geopend"_s);
        EXPECT_FALSE(ander->bewaarAls(boom.pad));
    }
    // Put back so that the first fixture closes its own tree at the end.
    Database = eerste;
}

TEST(Boom, WerkmapGaatWegVanEenSchijfDieVerwijderdeBestandenNogEvenHoudt)
{
    struct Schijf : Testwereld { // what somebody still has open only gets another name
        int verwijder(const QByteArray& pad) override
        {
            // A file that is still open gets _verborgen behind its name and stays in the folder,
            // which is then not empty and can't be removed.
            const bool open = Bestandssysteem::inGebruik(QString::fromUtf8(pad));
            return open ? ::rename(pad.constData(), (pad + "_verborgen").constData()) : Buitenwereld::verwijder(pad);
        }
        int verwijderMap(const QByteArray& map) override
        {
            // The hidden HK disappears once nobody holds it open any more. The folder can
            // therefore go only if the program closes HK before it removes the folder.
            const QString verborgen = QString::fromUtf8(map) + u"/HK_verborgen"_s;
            if (bestaat(verborgen) && !Bestandssysteem::inGebruik(verborgen))
                QFile::remove(verborgen);
            return Buitenwereld::verwijderMap(map);
        }
    } schijf;
    const Buitenwereldwissel wissel(schijf);
    Testboom boom;
    boom.persoon(u"Kees"_s, u"Vos"_s);
    boom.heropen();
    boom.sluit();
    EXPECT_EQ(QDir(testmap()).entryList({u"_*"_s}, QDir::Dirs), QStringList());
}

TEST(Boom, WieNietBewaartKanWegOokAlsDeSchijfWegIs)
{
    struct Schijf : Testwereld {
        DIR* openMap(const QByteArray&) override
        {
            // Stands for a disk that lost its connection. Forgetting changes has to look into the
            // folder, and the failure may not keep the user from leaving.
            errno = ENOTCONN;
            return nullptr;
        }
    } schijf;
    const Buitenwereldwissel wissel(schijf);
    EXPECT_NO_THROW(ClsWerkmap::vergeetWijzigingen(testmap()));
}

TEST(Boom, SluitenMetBestandInGebruik)
{
    Testboom boom;
    {
        // Somebody else reads a part file while the tree closes, so the work folder can't be
        // cleared.
        const Bestandsstroom lezer(boom.werkmap() + u"/Familie_sp.kwr"_s, Bestandsstroom::lezen);
        boom.sluit();
    }
    EXPECT_TRUE(mapBestaat(boom.werkmap()));
    // The folder that stayed behind holds no unsaved work, so opening brings no message, and the
    // next close removes it after all.
    EXPECT_TRUE(boom.open());
    boom.sluit();
    EXPECT_FALSE(mapBestaat(boom.werkmap()));
}

TEST(Boom, OnleesbareIndexWordtNietOverschreven)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s), els = boom.persoon(u"Els"_s);
    boom->koppelingen.voegIndexRecordToe({jan, els, ktPartner, 1}, ClsDatabase::vergelijkKoppelingrecords);
    boom.valUit();
    const QString index = boom.werkmap() + u"/Familie_kp.kwr"_s;
    // Five bytes that are no index. The other part files are intact, so the tree still opens, but
    // marked as onvolledig.
    Bestandssysteem::vervangBestand(index, QByteArray("kapot"));
    meldingscript().verwacht(u"Leesfout in bestand Koppelingen index"_s);
    EXPECT_TRUE(boom.open());
    EXPECT_TRUE(boom->onvolledig);
    // Nothing can be made worse, not even when somebody turns the read-only switch.
    alleenLezenModus = false;
    meldingscript().verwacht(u"niet volledig gelezen"_s);
    meldingscript().verwacht(u"fout opgetreden tijdens het bewaren"_s);
    EXPECT_FALSE(boom->bewaar());
    alleenLezenModus = true;
    meldingscript().verwacht(u"niet volledig gelezen"_s);
    meldingscript().verwacht(u"fout opgetreden tijdens het bewaren"_s);
    EXPECT_FALSE(boom->bewaar());
    EXPECT_EQ(boom->koppelingen.voegIndexRecordToe({jan, els, ktPartner, 1}, ClsDatabase::vergelijkKoppelingrecords),
              -1);
    boom.sluit();
    // Closing puts the switch off, although it was on just before. Otherwise the next tree would
    // be read-only because of this one.
    EXPECT_FALSE(alleenLezenModus);
    EXPECT_EQ(Bestandssysteem::grootte(index), 5); // and the rest is still there for a repair
}

TEST(Boom, NieuweStamboomOverDeRestenVanEenAndere)
{
    Testboom boom;
    boom.persoon(u"Jan"_s);
    boom.valUit();
    // The temporary object creates the tree and is gone at the end of the line, so the file is
    // free for the fixture to open.
    EXPECT_TRUE(ClsDatabase(boom.pad).nieuweStamboom(u"/foto's"_s));
    // Had the folder with Jan stayed in place, the opening below would have brought him back into
    // the new tree.
    EXPECT_FALSE(mapBestaat(boom.werkmap()));
    EXPECT_TRUE(boom.open());
    EXPECT_EQ(boom->personenlijst.aantalPersonen(), 0);
    EXPECT_EQ(NsEigenschappen::waarden.Files, u"/foto's"_s);

    meldingscript().verwacht(u"Padnaam is te lang"_s);
    // With its extension the name is 255 characters, which Linux still takes. The work folder puts
    // 12 before the 250 and comes to 262, which it doesn't.
    EXPECT_FALSE(ClsDatabase(testmap() + QString(250, u'x') + u".kwsb"_s).nieuweStamboom());
}

// What a crash left is never deleted, also when it can't be put aside.
TEST(Boom, NietBewaardWerkBlijftOokZonderPlaats)
{
    Testboom boom;
    boom.persoon(u"Jan"_s);
    boom.valUit();
    // The name under which the folder would be put aside: the time of the test clock, then the
    // folder's own name without the path.
    const QString werkmap = boom.werkmap(),
                  terzijde = testmap() + u"_herstel_20260615_120000"_s + werkmap.mid(testmap().size());
    ASSERT_TRUE(Bestandssysteem::maakMappen(terzijde)); // another one of the same second
    meldingscript().verwacht(u"kan niet overschreven worden"_s);
    // Making a new tree must clear the old work folder away. With the name for that taken it has
    // to refuse rather than delete.
    EXPECT_FALSE(ClsDatabase(boom.pad).nieuweStamboom());

    const QString ini = werkmap + u"/Familie.ini"_s;
    Bestandssysteem::zetAttributen(ini, Bestandssysteem::normaal);
    EXPECT_TRUE(Bestandssysteem::verwijder(ini)); // no longer whole: the last save would open
    meldingscript().verwacht(nietGoedAfgesloten);
    meldingscript().verwacht(u"niet exclusief geopend"_s);
    // Opening the last save would need the place of the damaged folder, so here too the answer is
    // to stop and leave it.
    EXPECT_FALSE(boom.open());
    EXPECT_TRUE(Bestandssysteem::bestaat(NsBestand::deelbestand(werkmap + u"/Familie"_s, kbPersoon)));
}

TEST(Boom, BewarenOnderZijnNaam)
{
    Testboom boom;
    boom.sluit();
    const QString groot = testmap() + u"Familie.KWSB"_s;
    // The extension in capitals has to survive saving. Linux keeps both spellings apart, so a save
    // under the usual one would leave two files.
    ASSERT_TRUE(Bestandssysteem::hernoem(boom.pad, groot));
    Database = new ClsDatabase(groot);
    ASSERT_TRUE(Database->openStamboombestand());
    boom.persoon(u"Jan"_s);
    isTestversie = true;
    Bestandssysteem::zetAttributen(groot, Bestandssysteem::alleenLezen);
    EXPECT_FALSE(Database->schrijfHeader()); // its owner wants it as it is
    Bestandssysteem::zetAttributen(groot, Bestandssysteem::normaal);
    EXPECT_TRUE(Database->schrijfHeader());
    isTestversie = false;
    EXPECT_TRUE(Database->bewaar());
    EXPECT_FALSE(bestaat(boom.pad)); // one file, not two that differ in capitals
    // The flag is still in the header, although isTestversie was off again when the tree was
    // saved.
    EXPECT_EQ(Database->header.vlaggen, 1u);

    // The work folder is taken away from outside, and can't be made again.
    boom.persoon(u"Els"_s);
    const QString weg = testmap() + u"weg"_s;
    ASSERT_TRUE(Bestandssysteem::hernoem(Database->werkmap, weg));
    {
        // At 0 the power fails before anything is written, so the missing work folder can't be
        // made again.
        const Stroomuitval schijf(0);
        meldingscript().verwacht(u"fout opgetreden tijdens het bewaren"_s);
        EXPECT_FALSE(Database->bewaar());
    }
    // A failed save changes neither mark: the tree still has unsaved work, and the earlier save
    // still counts.
    EXPECT_TRUE(Database->isGewijzigd() && Database->bewaard);
    ASSERT_TRUE(Bestandssysteem::hernoem(weg, Database->werkmap));
    EXPECT_TRUE(Database->bewaar());
}

TEST(Boom, GeweigerdBewarenLaatGeenWerkmapAchter)
{
    Testboom boom;
    boom.persoon(u"Jan"_s);
    EXPECT_TRUE(boom->bewaar());
    boom.sluit();
    const QByteArray goed = Bestandssysteem::inhoudVanBestand(boom.pad);
    // The name Jan in UTF-16 gives way to as many other bytes, so sizes and places in the file
    // stay right and only the first names are damaged.
    Bestandssysteem::vervangBestand(boom.pad, QByteArray(goed).replace(QByteArray("J\0a\0n\0", 6), QByteArray(6, 'x')));

    meldingscript().verwacht(u"beschadigd of ontbreekt: Voornaam"_s);
    EXPECT_TRUE(boom.open());
    meldingscript().verwacht(u"niet volledig gelezen"_s);
    meldingscript().verwacht(u"fout opgetreden tijdens het bewaren"_s);
    EXPECT_FALSE(boom->bewaar());
    boom.sluit();
    // The refused save may have made a work folder on the way. If it stayed, the next opening
    // would find it and could prefer it to the good file put back below.
    EXPECT_FALSE(mapBestaat(boom.werkmap()));
    Bestandssysteem::vervangBestand(boom.pad, goed);
    EXPECT_TRUE(boom.open());
    EXPECT_EQ(boom.namen(), "Jan");
}

TEST(Boom, VervangenStamboombestandGaatVoorEenOudeWerkmap)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s), piet = boom.persoon(u"Piet"_s);
    EXPECT_TRUE(boom->bewaar());
    // The older save, with Jan and Piet, that comes back later as if from a backup.
    const QByteArray kopie = Bestandssysteem::inhoudVanBestand(boom.pad);
    ClsPersoon persoon = boom->geefPersoon(jan);
    persoon.voornaamSet(boom->geefPersoon(piet).voornaamGet()); // the file keeps its size
    EXPECT_TRUE(boom->schrijfPersoon(boom->geefPersoon(jan), persoon, true));
    EXPECT_TRUE(boom->bewaar());
    boom.persoon(u"Els"_s);
    boom->header.huidigePersoon = piet;
    // Writing the header changes the tree file too. That may not look like a replacement, or the
    // unsaved Els would be put aside at the next opening.
    EXPECT_TRUE(boom->schrijfHeader()); // the same tree file still
    boom.valUit();
    EXPECT_TRUE(boom.open());
    EXPECT_EQ(boom.namen(), "Els, Piet, Piet");
    boom.valUit();

    // Cut short by five bytes the file is no longer a whole tree, so it can't win from the work
    // folder, even though it was replaced.
    Bestandssysteem::vervangBestand(boom.pad, kopie.chopped(5)); // the work folder is all there is
    meldingscript().verwacht(u"verplaatst of beschadigd"_s);
    EXPECT_TRUE(boom.open());
    EXPECT_EQ(boom.namen(), "Els, Piet, Piet");
    boom.valUit();

    // This time the replacement is whole. It is opened, and the work folder, which belonged to
    // another save, is put aside with a message that names the place.
    Bestandssysteem::vervangBestand(boom.pad, kopie);
    meldingscript().verwacht(u"_herstel_"_s);
    EXPECT_TRUE(boom.open());
    EXPECT_EQ(boom.namen(), "Jan, Piet");
    EXPECT_FALSE(boom->isGewijzigd());
    const QStringList terzijde = QDir(testmap()).entryList({u"_herstel_*"_s}, QDir::Dirs);
    ASSERT_EQ(terzijde.size(), 1);
    // The part files are packed into a tree file there, so the user can open what was put aside
    // like any other tree.
    EXPECT_EQ(QDir(testmap() + terzijde[0]).entryList(QDir::Files | QDir::Hidden), QStringList{u"Familie.kwsb"_s});
}

// A program that synchronises folders, another computer, a backup that was copied back.
TEST(Boom, BewarenOverschrijftNietWatEenAnderSchreef)
{
    Testboom boom;
    boom.persoon(u"Jan"_s);
    EXPECT_TRUE(boom->bewaar());
    // An earlier save of the same tree, used below as the work of somebody else.
    const QByteArray vanAnder = Bestandssysteem::inhoudVanBestand(boom.pad);
    boom.persoon(u"Els"_s);
    EXPECT_TRUE(boom->bewaar());

    // None of this is a change by another.
    boom->header.huidigePersoon = 1;
    EXPECT_TRUE(boom->schrijfHeader());
    EXPECT_TRUE(boom->bewaarAls(testmap() + u"kopie.kwsb"_s));
    Bestandssysteem::zetGewijzigdOp(boom.pad, testwereld().tijd.addYears(-1));
    zetAttributen(boom.pad, Bestandssysteem::archief);
    // Neither an older date nor another attribute makes it a different file; what is in it must
    // decide.
    EXPECT_FALSE(ClsWerkmap(boom.werkmap()).isVervangen(boom.pad));
    boom.persoon(u"Piet"_s);
    boom.valUit();
    // Without this note the folder can't tell which tree file it came from. Opening must accept
    // that and make up for it.
    EXPECT_TRUE(QFile::remove(boom.werkmap() + u"/herkomst"_s)); // an earlier version left none
    ASSERT_TRUE(boom.open());
    EXPECT_FALSE(ClsWerkmap(boom.werkmap()).isVervangen(boom.pad));

    Bestandssysteem::vervangBestand(boom.pad, vanAnder);
    // The second round removes the work folder as well, so the session must know by itself that
    // the tree file is no longer the one it wrote.
    for (const bool zonderWerkmap : {false, true}) {
        EXPECT_TRUE(!zonderWerkmap || QDir(boom.werkmap()).removeRecursively());
        EXPECT_FALSE(boom->schrijfHeader());
        meldingscript().verwacht(u"intussen gewijzigd of vervangen"_s);
        EXPECT_FALSE(boom->bewaar());
        EXPECT_TRUE(boom->isGewijzigd());
        EXPECT_TRUE(Bestandssysteem::inhoudVanBestand(boom.pad) == vanAnder);
    }
    // Half a file can't be read as a tree, but it is not what this session saved either, so it
    // counts as replaced.
    Bestandssysteem::vervangBestand(boom.pad, vanAnder.first(vanAnder.size() / 2)); // one that is still arriving
    EXPECT_TRUE(ClsWerkmap(boom.werkmap()).isVervangen(boom.pad));
    // Permission to write over the other file. The first save uses it; the second needs none,
    // because the file is the session's own again.
    ClsWerkmap(boom.werkmap()).laatVervangen();
    EXPECT_TRUE(boom->bewaar());
    EXPECT_TRUE(boom->bewaar());
    boom.heropen();
    EXPECT_EQ(boom.namen(), "Els, Jan, Piet");
}

// The computer is switched off while the tree is being saved, and then the work of another computer arrives.
TEST(Boom, AlsoAfterASaveThatWasCutOffAnotherFileIsNotOverwritten)
{
    Testboom ander(u"Ander"_s);
    ander.persoon(u"Piet"_s);
    EXPECT_TRUE(ander->bewaar());
    ander.sluit();
    // Kept as bytes, to be put in the place of a tree whose save was cut off.
    const QByteArray vanAnder = Bestandssysteem::inhoudVanBestand(ander.pad);

    int uitgevallen = 0;
    // Each round lets the power fail a little later, in a tree with a name of its own, until a
    // save gets through completely.
    for (int na = 0, isKlaar = false; !isKlaar; na += 19) {
        Testboom boom(u"Boom%1"_s.arg(na));
        boom.persoon(u"Jan"_s);
        EXPECT_TRUE(boom->bewaar());
        boom.persoon(u"Els"_s);
        const Meldingvanger stil;
        {
            const Stroomuitval stroom(na);
            isKlaar = boom->bewaar();
            uitgevallen += !isKlaar;
            // Closing happens while the power is still off, so it can't tidy up what the broken
            // save left behind.
            boom.sluit();
        }
        Bestandssysteem::vervangBestand(boom.pad, vanAnder);
        ASSERT_TRUE(boom.open());
        // The remains hold Jan and perhaps Els, but the file that arrived is whole and belongs to
        // another tree, so it must be the one that opens.
        EXPECT_EQ(boom.namen(), "Piet") << na;
    }
    // Makes sure that the failures really struck during saving. If the first round had succeeded,
    // the test would prove nothing.
    EXPECT_GT(uitgevallen, 5);
}

// Somebody deleted or renamed it while it was open, and then the program was killed.
TEST(Boom, WithoutItsFileATreeIsOpenedFromTheWorkFolder)
{
    Testboom boom;
    boom.persoon(u"Jan"_s);
    const QByteArray eigen = Archiefindeling::stamboomVan(boom->header); // its backups are found by this
    // With -1 the file is deleted; the other numbers set its length, which leaves it empty, cut
    // off or of another size than was saved.
    for (const int over : {-1, 0, 100, 5000}) {                          // bytes of the file
        for (const bool isBewaard : {true, false}) {
            // The round before damaged the tree file. The mark and the permission together make
            // reopening write a good one again, so each round starts from a saved tree.
            boom->zetGewijzigd(true);
            ClsWerkmap(boom.werkmap()).laatVervangen();
            boom.heropen();
            const std::string namen = boom.namen();
            if (!isBewaard)
                boom.persoon(u"Piet"_s);
            EXPECT_TRUE(over < 0 ? QFile::remove(boom.pad) : QFile::resize(boom.pad, over));
            boom.valUit();
            meldingscript().verwacht(u"verplaatst of beschadigd"_s);
            ASSERT_TRUE(boom.open());
            // Even when everything had been saved the tree counts as changed, because its file is
            // no longer good and has to be written again.
            EXPECT_TRUE(boom->isGewijzigd());
            // The Piet that was not saved in one round is written by the next, so the list grows
            // and can't be compared with a fixed one.
            EXPECT_EQ(boom.namen(), isBewaard ? namen : namen + ", Piet");
            EXPECT_EQ(Archiefindeling::stamboomVan(boom->header), eigen);
        }
    }
}

TEST(Boom, OnmogelijkeGetallenGevenEenMelding)
{
    Testboom boom;
    // The highest number that fits in 32 bits. One more would wrap round to 0, and that stands for
    // no person.
    ClsPersoon laatste;
    laatste.idSet(0xFFFFFFFF);
    boom->voegPersoonToe(laatste);
    // A text with a number near the top of the range, followed by its 4 bytes of content. It is
    // put in directly, since adding texts one by one would not get there.
    const ClsTekstrecordKop kop{ClsTekstrecordKop::eersteZonderHoofdletters, 0xFFFFFFFE, 0, 4};
    boom->plaatsen.vervangInhoud(QByteArray(reinterpret_cast<const char*>(&kop), sizeof kop) +
                                 QByteArray("A\0\0\0", 4));
    boom->header.persoonslijstSortering = 0x80000000;
    meldingscript().verwacht(u"volgorde van de personenlijst"_s);
    boom.heropen();
    // The impossible order from the header is reported and replaced by 1, and the tree opens all
    // the same.
    EXPECT_EQ(NsProgrammaSettings::PersonsList.Sort, 1);

    meldingscript().verwacht(u"hoogst mogelijke interne nummer"_s);
    EXPECT_EQ(boom.persoon(u"Jan"_s), 0u);
    // The refused person was not added halfway: the one with the highest number is still alone.
    EXPECT_EQ(boom->personenlijst.aantalPersonen(), 1);
    // EXPECT_THROW would check only the type. Catching it here allows a look at the message, and
    // ADD_FAILURE is reached if nothing was thrown.
    try {
        boom->plaatsen.voegTekstToe(u"Gouda"_s, true);
        ADD_FAILURE();
    } catch (const Exception& fout) {
        EXPECT_TRUE(fout.Message.contains(u"hoogst mogelijke nummer"));
    }
}
