/*
 * Exercises the linking of media files to persons: copying or moving into the media folder,
 * choosing a stored name, sharing one item between persons, following a folder that has moved, and
 * tying pictures to events. The tests write real files below the test folder, call the
 * Materiaalbeheer functions, and read the result back through a fresh ClsPersoonHoofdvenster.
 * NsEigenschappen::waarden.Files is the shared setting that says where the media folder is. A
 * message that a call will raise is announced with meldingscript().verwacht before that call.
 */
#include "lists/materiaalbeheer.h"
#include "database/eigenMappen.h"
#include "database/materiaalbestanden.h"
#include "database/nsEigenschappen.h"
#include "database/padmacros.h"
#include "hulp/proefbestanden.h"
#include "hulp/testboom.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "persons/fotogebeurtenissen.h"
#include <QDir>

using namespace Qt::StringLiterals;
using namespace Materiaalbeheer;

namespace
{
// Gives each test a tree with Jan and Els and a media folder of its own. Members are built in the
// order in which they are declared and the constructor body runs after them, so map already has
// its value there.
struct Materiaalkoppelen : testing::Test {
    Materiaalkoppelen() { NsEigenschappen::waarden.Files = map; }
    // Makes the folders on the way, writes the file and returns its full path. Without a content
    // of their own, files hold the same four bytes "foto" and thus count as equal pictures; give
    // different bytes where a test needs two pictures.
    static QString bestand(const QString& naam, const QByteArray& inhoud = "foto")
    {
        const QString pad = testmap() + naam;
        QDir().mkpath(QFileInfo(pad).path());
        QFile uit(pad);
        EXPECT_TRUE(uit.open(QIODevice::WriteOnly));
        uit.write(inhoud);
        return pad;
    }
    // "0 a.jpg, 1 b.jpg": the order values with the stored paths.
    std::string lijst(std::uint32_t wie) const
    {
        // The number is the stored order value and not the index in the loop, so gaps or doubles
        // in the order become visible.
        QStringList delen;
        for (const ClsMateriaalHoofdvenster& item : ClsPersoonHoofdvenster(wie).materiaal)
            delen << u"%1 %2"_s.arg(item.Volgorde).arg(boom->materiaalteksten.leesTekst(item.pad));
        return delen.join(u", "_s).toStdString();
    }
    // A new window starts at the first item, so this is the picture with the lowest order and it
    // changes after a move.
    std::uint32_t eersteVan(std::uint32_t wie) const { return ClsPersoonHoofdvenster(wie).huidigMateriaalId(); }

    const Privacystatus::Wacht alles{pfsNietToepassen};
    Testboom boom;
    const QString map = testmap() + u"materiaal/"_s;
    const std::uint32_t jan = boom.persoon(u"Jan"_s, u"Berg"_s), els = boom.persoon(u"Els"_s, u"Vos"_s, gsVrouw);
};
} // namespace

TEST_F(Materiaalkoppelen, FilesAreCopiedOrMovedAndKeepAConsecutiveOrder)
{
    const QString a = bestand(u"elders/a.jpg"_s), b = bestand(u"elders/b.jpg"_s);
    EXPECT_TRUE(koppelBestand(*boom, jan, 0, a, maakKopie));
    EXPECT_TRUE(koppelBestand(*boom, jan, 1, b, verplaats));
    // Inserted at 1, it pushes b.jpg to 2. The file is already inside the media folder and
    // therefore keeps its subfolder in the stored path.
    EXPECT_TRUE(koppelBestand(*boom, jan, 1, bestand(u"materiaal/oud/c.wav"_s), verplaats));
    EXPECT_TRUE(QFile::exists(a) && !QFile::exists(b) && QFile::exists(map + u"b.jpg"_s));
    EXPECT_EQ(lijst(jan), "0 a.jpg, 1 oud\\c.wav, 2 b.jpg");
    // A stored path may have backslashes, even a leading one; it is still resolved below the media
    // folder.
    EXPECT_EQ(materiaalpad(u"\\oud\\c.wav"_s), map + u"oud/c.wav"_s);
    // Capitals do not matter for the lookup, but the subfolder does: the bare name is not found.
    EXPECT_TRUE(Materiaalbestanden().bestaat(u"OUD\\C.wav"_s));
    EXPECT_FALSE(Materiaalbestanden().bestaat(u"c.wav"_s));

    verplaatsNaar(*boom, jan, 2, 0);
    EXPECT_EQ(lijst(jan), "0 b.jpg, 1 a.jpg, 2 oud\\c.wav");
    // The first is b.jpg by now. The others close up to 0 and 1, and the item of b.jpg disappears
    // with its last link, which leaves two items.
    ontkoppelBestand(*boom, jan, eersteVan(jan));
    boom.heropen();
    EXPECT_EQ(lijst(jan), "0 a.jpg, 1 oud\\c.wav");
    EXPECT_EQ(boom->materiaallijst.aantal(), 2u);
}

TEST_F(Materiaalkoppelen, NothingIsLinkedTwiceOrWithoutItsFile)
{
    const QString a = bestand(u"elders/a.jpg"_s);
    koppelBestand(*boom, jan, 0, a, maakKopie);
    meldingscript().verwacht(u"al aan de persoon gekoppeld"_s);
    EXPECT_FALSE(koppelBestand(*boom, jan, 1, map + u"a.jpg"_s, maakKopie));
    meldingscript().verwacht(u"al aan de persoon gekoppeld"_s); // the same picture, whatever its capitals
    EXPECT_FALSE(koppelBestand(*boom, jan, 1, bestand(u"anders/A.JPG"_s), maakKopie));
    meldingscript().verwacht(u"animatie"_s);
    // The NETSCAPE2.0 block, which holds the loop count of a GIF, is enough to have the file
    // refused as an animation.
    EXPECT_FALSE(koppelBestand(*boom, jan, 1,
                               bestand(u"elders/x.gif"_s, "GIF89a......."
                                                          "\x21\xFF\x0BNETSCAPE2.0\x03\x01...."),
                               maakKopie));

    const QString b = bestand(u"elders/b.jpg"_s);
    {
        // The block ends the simulated write failure after this one call. Although b.jpg was to be
        // moved, the source must survive and no partial copy may stay in the media folder.
        const Stroomuitval volleSchijf(2, Stroomuitval::bytes);
        meldingscript().verwacht(u"b.jpg"_s);
        EXPECT_FALSE(koppelBestand(*boom, jan, 1, b, verplaats));
    }
    EXPECT_TRUE(QFile::exists(a) && QFile::exists(b) && !QFile::exists(map + u"b.jpg"_s));
    EXPECT_EQ(lijst(jan) + lijst(els), "0 a.jpg");
}

TEST_F(Materiaalkoppelen, TwoPicturesOfOneNameStayTwo)
{
    // Shows the contents instead of the names, which proves that each link leads to its own
    // picture.
    const auto toont = [&](std::uint32_t wie) {
        QByteArrayList uit;
        for (const ClsMateriaalHoofdvenster& item : ClsPersoonHoofdvenster(wie).materiaal)
            uit << leesProefbytes(materiaalpad(boom->materiaalteksten.leesTekst(item.pad)));
        return uit.join(' ').toStdString();
    };
    EXPECT_TRUE(koppelBestand(*boom, jan, 0, bestand(u"opa/DSC1.JPG"_s, "opa"), maakKopie));
    // The name is taken by other contents, capitals aside, so this one is stored as DSC1_2.jpg.
    EXPECT_TRUE(koppelBestand(*boom, els, 0, bestand(u"oma/DSC1.jpg"_s, "oma"), verplaats));
    // Same bytes as the DSC1.JPG that Jan has, so Els gets a link to that file and no third one is
    // made.
    EXPECT_TRUE(koppelBestand(*boom, els, 1, bestand(u"kopie/dsc1.jpg"_s, "opa"), verplaats)); // hers as well
    EXPECT_EQ(lijst(jan) + " / " + lijst(els), "0 DSC1.JPG / 0 DSC1_2.jpg, 1 DSC1.JPG");
    // Chosen in the media folder itself they differ in their capitals only.
    EXPECT_TRUE(koppelBestand(*boom, jan, 1, bestand(u"materiaal/x/Foto.png"_s, "oom"), maakKopie));
    // Where the file system tells capitals apart, Foto.png and foto.png are two files, and the
    // links must not be merged.
    EXPECT_TRUE(koppelBestand(*boom, els, 2, bestand(u"materiaal/x/foto.png"_s, "tante"), maakKopie));
    EXPECT_TRUE(koppelBestand(*boom, jan, 2, bestand(u"elders/B: neef.jpg"_s, "neef"), maakKopie)); // no drive "B:"
    boom.heropen();
    EXPECT_EQ(toont(jan) + " / " + toont(els), "opa oom neef / oma opa tante");
    EXPECT_TRUE(Materiaalbestanden().bestaat(u"B: neef.jpg"_s));
}

TEST_F(Materiaalkoppelen, APictureWhoseFileIsGoneIsNotReplacedByTheNextOfThatName)
{
    ASSERT_TRUE(koppelBestand(*boom, els, 0, bestand(u"tante/IMG_1.jpg"_s, "tante"), maakKopie));
    // Takes the whole media folder away while the link of Els to IMG_1.jpg stays.
    ASSERT_TRUE(QFile::rename(map, testmap() + u"andere schijf"_s));
    // The missing file still holds its name, so the picture of Jan becomes img_1_2.JPG; otherwise
    // Els would suddenly see his picture.
    EXPECT_TRUE(koppelBestand(*boom, jan, 0, bestand(u"opa/img_1.JPG"_s, "opa"), maakKopie));
    // With this answer the new file is a different picture. It takes the next free number,
    // IMG_1_3.jpg, and the missing one remains missing.
    meldingscript().verwacht(u"Is dit die foto?"_s, 7);
    EXPECT_TRUE(koppelBestand(*boom, els, 1, bestand(u"oom/IMG_1.jpg"_s, "oom"), verplaats));
    EXPECT_EQ(lijst(jan) + " / " + lijst(els), "0 img_1_2.JPG / 0 IMG_1.jpg, 1 IMG_1_3.jpg");
    EXPECT_FALSE(QFile::exists(materiaalpad(u"IMG_1.jpg"_s)));
    // With this answer the file is put back under the missing name. The result is still false,
    // because Els already had the link and no new one is added.
    meldingscript().verwacht(u"Is dit die foto?"_s, 6);
    EXPECT_FALSE(koppelBestand(*boom, els, 2, bestand(u"tante/img_1.jpg"_s, "tante"), maakKopie));
    EXPECT_EQ(lijst(els), "0 IMG_1.jpg, 1 IMG_1_3.jpg");
    EXPECT_EQ(leesProefbytes(materiaalpad(u"IMG_1.jpg"_s)), "tante");
}

TEST_F(Materiaalkoppelen, WhoeverHadAFileThatMovesKeepsIt)
{
    const QString a = bestand(u"elders/a.jpg"_s, "opa");
    // The text id of the full path serves both as the id of the item and as its path, and the file
    // itself stays where it is.
    ClsMateriaalRecord item(boom->materiaalteksten.bewaarInvoer(a)); // as an import stores it
    item.pad = item.id;
    ClsMateriaalJoinRecord koppeling;
    boom->voegMateriaalToe(els, itemPersoon, item, koppeling, false);
    // Moving the file for Jan would break the link of Els. Both therefore end up on one item,
    // whose path now points into the media folder.
    EXPECT_TRUE(koppelBestand(*boom, jan, 0, a, verplaats));
    EXPECT_FALSE(QFile::exists(a));
    EXPECT_EQ(lijst(jan) + lijst(els), "0 a.jpg0 a.jpg");
    EXPECT_EQ(boom->materiaallijst.aantal(), 1u);
}

TEST_F(Materiaalkoppelen, ATreeFromAnotherComputerFindsItsPicturesBesideIt)
{
    koppelBestand(*boom, jan, 0, bestand(u"materiaal/a.jpg"_s), maakKopie);
    // Plays a start with the given folder in the settings and returns the folder in use
    // afterwards. Inside, map is the parameter and hides the member of the fixture.
    const auto na = [&](const QString& map) {
        NsEigenschappen::Waarden waarden;
        waarden.Files = map;
        NsEigenschappen::vervang(waarden);
        boom.heropen();
        volgVerhuisdeMap(*boom);
        return NsEigenschappen::waarden.Files;
    };
    // Neither folder exists here, but both have the same last name as the one beside the tree,
    // whichever way the slashes go.
    for (const QString& elders : {u"C:\\Users\\Jan\\Materiaal\\"_s, u"/home/jan/materiaal/"_s}) {
        meldingscript().verwacht(u"naast de stamboom"_s);
        EXPECT_EQ(na(elders), map);
    }
    EXPECT_EQ(na(map), map);
    // A copy of a tree whose own folder is still there: once the user refused that one, and when it has no more.
    const QTemporaryDir elders;
    // This folder does exist and has b.jpg, which has been taken away from beside the tree.
    const QString origineel = elders.path() + u"/materiaal/"_s;
    QDir().mkpath(origineel);
    ASSERT_TRUE(QFile::copy(map + u"a.jpg"_s, origineel + u"a.jpg"_s));
    koppelBestand(*boom, jan, 1, bestand(u"materiaal/b.jpg"_s), maakKopie);
    ASSERT_TRUE(QFile::rename(map + u"b.jpg"_s, origineel + u"b.jpg"_s));
    EXPECT_EQ(na(origineel), origineel);
    meldingscript().verwacht(u"Bestanden uit deze mappen laten meegaan?"_s, IMeldingen::knopNee);
    EigenMappen::vraagVreemde(*boom);
    // A refusal alone is not enough: switching now would lose b.jpg.
    EXPECT_EQ(na(origineel), origineel);
    // With b.jpg on both sides the old folder has nothing extra, so the one beside the tree takes
    // over.
    ASSERT_TRUE(QFile::copy(origineel + u"b.jpg"_s, map + u"b.jpg"_s));
    meldingscript().verwacht(u"wordt niet gebruikt"_s);
    EXPECT_EQ(na(origineel), map);
    QDir().mkpath(testmap() + u"leeg"_s);
    // An empty folder of the right name and no folder at all both leave the setting alone.
    for (const QString& blijft : {u"/home/jan/leeg/"_s, u"/home/jan/weg/"_s})
        EXPECT_EQ(na(blijft), blijft);
    EXPECT_EQ(na(u"C:\\Foto's"_s), QString()) << "it is asked for with the next picture";
    EXPECT_EQ(na(u"."_s), QString()) << "everything beside the tree would be a picture of it";
    // The rejected value is kept here, while Files itself is left empty.
    EXPECT_EQ(NsEigenschappen::waarden.FilesElders, u"."_s);
}

TEST_F(Materiaalkoppelen, PicturesGoAlongWithTheirFolderAndThoseOfAnotherTreeStayAway)
{
    // Nothing is copied and no order is given, which is why the expected lists show 0 for each
    // picture.
    const auto koppel = [&](const QString& pad) { // as an import stores it
        ClsMateriaalRecord item(boom->materiaalteksten.bewaarInvoer(pad));
        item.pad = item.id;
        ClsMateriaalJoinRecord koppeling;
        boom->voegMateriaalToe(jan, itemPersoon, item, koppeling, false);
    };
    for (const QString& pad : {u"a.jpg"_s, u"b.jpg"_s, u"/home/jan/materiaal/opa/c.jpg"_s, u"/home/jan/d.jpg"_s})
        koppel(pad);
    const auto volg = [&] {
        NsEigenschappen::waarden.Files = u"/home/jan/materiaal/"_s;
        volgVerhuisdeMap(*boom);
        return NsEigenschappen::waarden.Files;
    };
    // A bare name such as a.jpg can just as well belong to another tree, so finding it beside this
    // one does not move the folder.
    bestand(u"materiaal/a.jpg"_s, "of another tree");
    EXPECT_EQ(volg(), u"/home/jan/materiaal/"_s);
    // The path opa/c.jpg below the old folder is found again with its subfolder, and that does
    // settle it. The file d.jpg lay outside the old folder, so its namesake proves nothing and its
    // full path stays.
    bestand(u"materiaal/opa/c.jpg"_s);
    bestand(u"materiaal/d.jpg"_s, "of another tree");
    meldingscript().verwacht(u"naast de stamboom"_s);
    EXPECT_EQ(volg(), map);
    EXPECT_EQ(lijst(jan), "0 a.jpg, 0 b.jpg, 0 opa/c.jpg, 0 /home/jan/d.jpg");

    koppel(u"C:\\Foto\\Oma\\e.jpg"_s);
    bestand(u"materiaal/Oma/e.jpg"_s);
    NsEigenschappen::Waarden vorige;
    // The earlier folder is the prefix to take off: C:\Foto\Oma\e.jpg becomes Oma\e.jpg, which
    // exists in the new folder.
    vorige.FilesElders = u"C:\\Foto\\"_s;
    neemMeeUit(*boom, vorige); // the user has just chosen the folder
    EXPECT_EQ(lijst(jan), "0 a.jpg, 0 b.jpg, 0 opa/c.jpg, 0 /home/jan/d.jpg, 0 Oma\\e.jpg");
}

TEST_F(Materiaalkoppelen, AnItemWhoseIdIsTheTextIdOfAnotherPathIsNotTakenForIt)
{
    // The id of this item is the text id of nieuw.jpg while its path is oud.jpg. Looking up an
    // item by id alone would give Jan the wrong picture.
    ClsMateriaalRecord ander(boom->materiaalteksten.bewaarInvoer(u"nieuw.jpg"_s));
    ander.pad = boom->materiaalteksten.bewaarInvoer(u"oud.jpg"_s);
    ClsMateriaalJoinRecord koppeling;
    boom->voegMateriaalToe(els, itemPersoon, ander, koppeling, false);
    koppelBestand(*boom, jan, 0, bestand(u"materiaal/nieuw.jpg"_s), maakKopie);
    koppelBestand(*boom, jan, 1, bestand(u"materiaal/oud.jpg"_s), maakKopie);
    EXPECT_EQ(lijst(jan), "0 nieuw.jpg, 1 oud.jpg");
    // Linking nieuw.jpg made a new item and linking oud.jpg found the one of Els, so there are two
    // and not three.
    EXPECT_EQ(boom->materiaallijst.aantal(), 2u);
}

TEST_F(Materiaalkoppelen, TheItemFollowsItsLinks)
{
    koppelBestand(*boom, jan, 0, bestand(u"materiaal/a.jpg"_s), maakKopie);
    const std::uint32_t id = eersteVan(jan);
    const auto item = [&] { return boom->materiaallijst.geefKopie(id); };
    // As long as Jan has the sole link, his description is also that of the item, and Els receives
    // it when she links the picture.
    zetOmschrijving(*boom, jan, id, u"Trouwdag"_s);
    koppelBestand(*boom, els, 0, map + u"a.jpg"_s, maakKopie);
    // Now that two persons share the item, a change by one stays with that link.
    zetOmschrijving(*boom, jan, id, u"Links"_s);
    EXPECT_EQ(boom->materiaalteksten.leesTekst(item().omschrijving), u"Trouwdag"_s);
    EXPECT_EQ(ClsPersoonHoofdvenster(els).veldTekst(u"_PHOTTITL"), u"Trouwdag"_s);

    zetItemPubliceren(*boom, id, false);
    // The item is published again only after both links allow it: Jan alone is not enough, Els
    // completes it.
    zetPubliceren(*boom, jan, id, true);
    EXPECT_FALSE(item().publiceren);
    zetPubliceren(*boom, els, id, true);
    EXPECT_TRUE(item().publiceren);
}

TEST_F(Materiaalkoppelen, APictureMovesToTheEventThatContainsTheOneThatIsGone)
{
    // The 7 is the id of the relation; events of a couple refer to it, events of one person to the
    // person.
    boom->voegKoppelingToe({jan, els, ktPartner, 7});
    koppelBestand(*boom, jan, 0, bestand(u"materiaal/a.jpg"_s), maakKopie);
    ClsPersoonHoofdvenster model(jan);
    model.zetVlag(u"_MARR", true);
    for (const char16_t* code : {u"_BAPTDATE", u"_MARCDATE", u"_DIVDATE", u"_BURIDATE"})
        model.wijzigVeld(code, u"1900"_s);
    // Turns the burial into a cremation, so the list has "Crematie" in that place.
    model.zetVlag(u"_CREM", true);
    model.laadPersoon();
    QStringList namen;
    for (const Fotogebeurtenis& gebeurtenis : fotoGebeurtenissen(model))
        namen << gebeurtenis.omschrijving;
    EXPECT_EQ(namen.join(u'|').toStdString(), "Persoon|Geboorte|Doop|Overlijden|Crematie|Huwelijk met Els Vos|"
                                              "Kerkelijk huwelijk met Els Vos|Scheiding van Els Vos");

    for (const char16_t* vorm : {u"_REGI", u"_TOGE", u"_OTHE"}) { // the window has its fields for every form
        model.zetVlag(vorm, true);
        EXPECT_EQ(std::ranges::count(fotoGebeurtenissen(model), fgKerkelijk, &Fotogebeurtenis::soort), 1);
    }
    // Each row has the stored kind, its person or relation, and the kind expected after the
    // repair. An event that is not in the list of the person falls back to the wider one: a birth
    // registration to the birth, a notice of marriage to the relation. With relation 8, which Jan
    // does not have, the value stays untouched.
    const std::uint32_t gevallen[][3] = {{fgDoop, jan, fgDoop},          {fgGeboorteaangifte, jan, fgGeboorte},
                                         {fgKerkelijk, 7, fgKerkelijk},  {fgOverlijdensaangifte, jan, fgOverlijden},
                                         {fgOndertrouw, 7, fgRelatie},   {fgScheiding, 7, fgScheiding},
                                         {fgOndertrouw, 8, fgOndertrouw}};
    for (const auto& [soort, id, wordt] : gevallen) {
        zetGebeurtenis(*boom, jan, eersteVan(jan), soort, id);
        // The window must load the new event before the repair can look at it.
        model.laadPersoon();
        herstelFotoGebeurtenissen(model);
        EXPECT_EQ(ClsPersoonHoofdvenster(jan).huidigMateriaal().MateriaalGebeurtenis, wordt) << soort;
    }
}
