/*
 * Drives the notes tree through moves, edits, growth and import, and compares the stored shape and
 * texts with literal expectations. Notes are addressed by their position in the flattened tree, so
 * adding or moving one shifts the numbers behind it. The shape is read back through a second
 * ClsAantekeningen on the global Database, which shows what the tree holds and not what the object
 * under test remembers.
 */
#include "hulp/testboom.h"
#include "lists/clsAantekeningen.h"
#include "platform/uitzondering.h"
#include <QFile>

using namespace Qt::StringLiterals;
using Richting = ClsAantekeningen::Richting;

namespace
{
// "a -b --c": the stored titles, with a dash for each level.
QString vorm()
{
    QStringList titels;
    const ClsAantekeningen opSchijf(*Database);
    for (const AantekeningNode& node : opSchijf.boom())
        titels << QString(node.niveau, u'-') + node.titel;
    return titels.join(u' ');
}
} // namespace

TEST(Aantekeningenboom, ANoteMovesWithAllThatStandsUnderIt)
{
    // Every case starts from "a -b --c -d e", so a=0, b=1, c=2, d=3, e=4. The third field is the
    // position that verplaats must return. Moving b outwards, for instance, puts it behind what is
    // left under a: "a -d b -c e", so b lands on 2 and c rises a level with it. A move that has
    // nowhere to go returns the old position and leaves the shape as it was.
    const struct {
        int positie;
        Richting richting;
        int daarna;
        QString vorm;
    } gevallen[] = {
        {0, Richting::omhoog, 0, u"a -b --c -d e"_s},     {0, Richting::omlaag, 1, u"e a -b --c -d"_s},
        {3, Richting::omhoog, 1, u"a -d -b --c e"_s},     {3, Richting::omlaag, 3, u"a -b --c -d e"_s},
        {1, Richting::naarBinnen, 1, u"a -b --c -d e"_s}, {4, Richting::naarBinnen, 4, u"a -b --c -d -e"_s},
        {1, Richting::naarBuiten, 2, u"a -d b -c e"_s},   {4, Richting::naarBuiten, 4, u"a -b --c -d e"_s},
    };
    Testboom boom;
    for (const auto& geval : gevallen) {
        ClsAantekeningen notities(*boom);
        // The cases share one tree, so the notes of the previous case must go first, or the
        // positions in the table would point at other notes.
        while (!notities.boom().empty())
            notities.verwijder(0);
        const int a = notities.voegToe(ClsAantekeningen::geen, u"a"_s);
        // voegToe puts a note on the level of the given one and voegToeOnder a level deeper. That
        // is why e, though added before b, ends up behind the whole branch of a.
        notities.voegToe(a, u"e"_s);
        const int b = notities.voegToeOnder(a, u"b"_s);
        notities.voegToeOnder(b, u"c"_s);
        notities.voegToe(b, u"d"_s);
        EXPECT_EQ(notities.verplaats(geval.positie, geval.richting), geval.daarna);
        EXPECT_EQ(vorm(), geval.vorm);
    }
}

TEST(Aantekeningenboom, EqualTextsDoNotTouchEachOtherAndCapitalsCount)
{
    Testboom boom;
    ClsAantekeningen notities(*boom);
    // Two notes get the same text, so that emptying the first would show up in the second if they
    // shared one stored copy.
    for (const QString& titel : {u"a"_s, u"b"_s})
        notities.wijzig(notities.voegToe(ClsAantekeningen::geen, titel), titel, u"nakijken"_s);
    notities.wijzig(0, u"a"_s, {});
    EXPECT_EQ(notities.tekst(1), u"nakijken"_s);
    // These differ in capitals or begin alike; each must come back exactly as typed, not as an
    // earlier spelling.
    for (const QString& text : {u"ede"_s, u"Ede"_s, u"Ede, 1850"_s, u"EDE"_s}) {
        notities.wijzig(0, u"a"_s, text);
        EXPECT_EQ(notities.tekst(0), text);
    }
}

TEST(Aantekeningenboom, ANoteThatGrowsLeavesNoOldTextsInTheTree)
{
    Testboom boom;
    ClsAantekeningen notities(*boom);
    for (const QString& titel : {u"a"_s, u"b"_s, u"c"_s})
        notities.wijzig(notities.voegToe(ClsAantekeningen::geen, titel), titel, u"tekst van "_s + titel);
    // Five versions of 100,001 characters come to more than 500,000, twice the limit on the file
    // size below, so replaced texts cannot all have stayed behind.
    const QString lang(100'000, u'x');
    for (int i = 1; i <= 5; ++i)
        notities.wijzig(1, u"b"_s, lang + QString::number(i));
    EXPECT_LT(boom->aantekeningen.bestandsgrootte(), 250'000u);
    // Reopening makes the check read from storage: the neighbours of the note that grew must still
    // have their own texts.
    boom.heropen();
    const ClsAantekeningen opSchijf(*boom);
    EXPECT_EQ(opSchijf.tekst(0) + opSchijf.tekst(2), u"tekst van atekst van c"_s);
    EXPECT_EQ(opSchijf.tekst(1), lang + u'5');
}

TEST(Aantekeningenboom, ImportEntersTheTextsAnewAndRefusesWhatIsNoTree)
{
    QString pad;
    {
        // The block closes the other tree before the receiving one is made; only its path is
        // carried out.
        Testboom ander(u"Ander"_s);
        ClsAantekeningen notities(*ander);
        notities.wijzig(notities.voegToeOnder(notities.voegToe(-1, u"x"_s), u"y"_s), u"y"_s, u"van elders"_s);
        ASSERT_TRUE(ander->bewaar());
        pad = ander.pad;
    }
    Testboom boom;
    ClsAantekeningen notities(*boom);
    notities.wijzig(notities.voegToe(-1, u"a"_s), u"a"_s, u"van hier"_s);
    // The import hangs under a new note with the name of the tree: a=0, Ander=1, x=2, y=3. Hence
    // the text of y is asked for at 3.
    EXPECT_EQ(notities.importeer(pad), 1);
    EXPECT_EQ(notities.tekst(0), u"van hier"_s);
    EXPECT_EQ(notities.tekst(3), u"van elders"_s);
    // The list is filled before the loop starts, so the half is taken from the whole file; the
    // second round cuts it down to three bytes. Both must throw, and the shape at the end shows
    // that neither left a note behind.
    for (const qint64 grootte : {QFile(pad).size() / 2, qint64(3)}) {
        ASSERT_TRUE(QFile::resize(pad, grootte));
        EXPECT_THROW(notities.importeer(pad), Exception);
    }
    EXPECT_EQ(vorm(), u"a Ander -x --y"_s);
}
