// What the program may delete: folders that are its own, and files that it wrote and nobody changed since.
#include "hulp/proefbestanden.h"
#include "hulp/volleschijf.h"
#include "platform/bestandssysteem.h"
#include "platform/stroom.h"
#include "services/eigenmap.h"
#include "services/leverlijst.h"
#include <QDirIterator>

using namespace Qt::StringLiterals;

namespace
{
// Hidden files are listed as well, so a marker or temporary file left behind shows up in the
// comparison. Links to folders are not entered, and the sorting makes the text independent of the
// order on the disk.
QString inhoud(const QString& map)
{
    QStringList namen;
    for (QDirIterator i(map, QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot, QDirIterator::Subdirectories);
         i.hasNext();)
        namen << QDir(map).relativeFilePath(i.next());
    namen.sort();
    return namen.join(u' ');
}
} // namespace

// A folder may go as a whole when Eigenmap made it or when it holds the marker file; both ways are
// tried. The user's folder van, with one read-only letter in it, must come through untouched.
TEST(Eigendom, AlleenEenEigenMapGaatInZijnGeheel)
{
    const QString van = testmap() + u"gebruiker/"_s, brief = schrijfProefbestand(van + u"brief.txt"_s);
    Bestandssysteem::zetAttributen(brief, Bestandssysteem::alleenLezen);
    const QString gemaakt = testmap() + u"gemaakt"_s, gemerkt = testmap() + u"gemerkt"_s;
    ASSERT_TRUE(Eigenmap::maak(gemaakt));
    EXPECT_FALSE(Eigenmap::maak(van)); // is there already, and doesn't become ours
    schrijfProefbestand(gemerkt + u'/' + Eigenmap::merk);
    for (const QString& map : {gemaakt, gemerkt}) {
        // A read-only file deep inside may not stop the removal of a folder that is ours.
        Bestandssysteem::zetAttributen(schrijfProefbestand(map + u"/diep/x"_s), Bestandssysteem::alleenLezen);
        // One link leads to a folder outside and one to a file outside. Removal has to take the
        // links themselves and not follow them.
        QFile::link(van, map + u"/uitweg"_s);
        QFile::link(brief, map + u"/brief"_s);
        EXPECT_TRUE(Eigenmap::verwijder(map + u'/'));
        EXPECT_FALSE(Bestandssysteem::mapBestaat(map));
        // A folder that is already gone counts as removed, so cleaning up twice is no error.
        EXPECT_TRUE(Eigenmap::verwijder(map));
    }
    EXPECT_FALSE(Eigenmap::verwijder(van));
    EXPECT_TRUE(Eigenmap::verwijder({})); // which isn't the current folder
    // A link in the place of a folder of ours: only the link goes.
    QFile::link(van, gemerkt);
    // With a slash behind it, a path to a link normally means the folder that the link leads to.
    // That slash must not lead the removal into van.
    EXPECT_TRUE(Eigenmap::verwijder(gemerkt + u'/'));
    EXPECT_FALSE(Bestandssysteem::isKoppeling(gemerkt));
    EXPECT_EQ(inhoud(van), u"brief.txt"_s);
    // Clearing the read-only attribute through the link, before the removal, would show here.
    EXPECT_EQ(Bestandssysteem::attributen(brief), Bestandssysteem::alleenLezen);

    ASSERT_TRUE(Eigenmap::maak(gemaakt));
    // Handing one file to the user ends the right to delete the whole folder: the removal is
    // refused and the report stays.
    Eigenmap::geefAanGebruiker(schrijfProefbestand(gemaakt + u"/rapport.html"_s));
    EXPECT_FALSE(Eigenmap::verwijder(gemaakt));
    EXPECT_EQ(inhoud(gemaakt), u"rapport.html"_s);

    // Destructors clean up too: a disk that fails there may not end the program.
    schrijfProefbestand(gemerkt + u'/' + Eigenmap::merk);
    const HaperendeSchijf hapert(0);
    EXPECT_FALSE(Eigenmap::verwijder(gemerkt));
    // Proves that the failure really occurred, so the refusal above isn't due to something else.
    EXPECT_TRUE(hapert.isGehaperd());
}

TEST(Eigendom, EenTijdelijkBestandVolgtGeenKoppeling)
{
    const QString brief = schrijfProefbestand(testmap() + u"bij/brief.txt"_s, "brief"),
                  doel = testmap() + u"bij/boom"_s;
    // The name under which vervangBestand() would prepare the new content. A link to the letter is
    // waiting there, so writing through the existing name would overwrite the letter.
    const QString naast = doel + u"~nieuw"_s;
    // The symbolic link comes first, then the hard link; in the second round doel exists already.
    for (const bool isHard : {false, true}) {
        // A hard link that could not be made would let the round pass without testing anything, so
        // the test stops there.
        if (isHard)
            ASSERT_EQ(::link(brief.toUtf8().constData(), naast.toUtf8().constData()), 0);
        else
            QFile::link(brief, naast);
        Bestandssysteem::vervangBestand(doel, "boom");
        EXPECT_EQ(leesProefbestand(brief), u"brief"_s);
        EXPECT_EQ(leesProefbestand(doel), u"boom"_s);
        // The temporary name must be gone as well.
        EXPECT_EQ(inhoud(testmap() + u"bij"_s), u"boom brief.txt"_s);
    }
}

TEST(Eigendom, WatGewijzigdIsOfBuitenDeMapLigtBlijft)
{
    const QString map = testmap() + u"site/"_s;
    Leverlijst lijst(map);
    // The last name climbs out of the folder: it can be recorded, but may not be deleted.
    for (const QString& naam : {u"a/1"_s, u"a/2"_s, u"b/3"_s, u"4"_s, u"../buiten"_s}) {
        schrijfProefbestand(map + naam);
        lijst.neemOp(naam);
    }
    lijst.bewaar();
    schrijfProefbestand(map + u"a/2"_s, "van de gebruiker");
    schrijfProefbestand(map + u"eigen"_s);
    // The recorded file makes way for a link to a file that holds the same "x". Comparing the
    // content through the link would call it unchanged.
    QFile::remove(map + u"4"_s);
    QFile::link(testmap() + u"buiten"_s, map + u"4"_s);
    // A second list on the same folder has to know the names from what bewaar() stored.
    Leverlijst later(map);
    EXPECT_EQ(later.namen().size(), 5);
    // For a/2, heeft() still answers for the recorded content "x", while isOngewijzigd() looks at
    // what the user has put there since.
    EXPECT_TRUE(later.isOngewijzigd(u"a/1"_s) && later.heeft(u"a/2"_s, "x") && !later.isOngewijzigd(u"a/2"_s));
    for (const QString& naam : later.namen())
        later.verwijder(naam);
    later.bewaar();
    // a/1 and b/3 are gone, and so is folder b, which became empty; a stays because a/2 is still
    // in it.
    EXPECT_EQ(inhoud(map), u"4 a a/2 eigen"_s);
    EXPECT_EQ(leesProefbestand(testmap() + u"buiten"_s), u"x"_s);
}
