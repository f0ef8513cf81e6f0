/*
 * Saves a tree of notes, reads it back, and checks what is left after a power cut or in a damaged
 * file. The tree passes through the pointer boomweergave: schrijfBoom saves the tree it points at
 * and Load fills it, so it is set before either call. zet goes round that and puts raw bytes on
 * disk, built with node, for the damage cases.
 */
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "storage/clsBestandMetAantekeningNoderecords.h"

namespace
{
class Aantekeningen : public ::testing::Test
{
protected:
    Aantekeningen() : pad(testmap() + QStringLiteral("Familie_at.kwr")) { bestand.initialiseer(pad); }
    Aantekeningenboom lees()
    {
        Aantekeningenboom uit;
        bestand.boomweergave = &uit;
        bestand.Load();
        return uit;
    }
    void zet(const QByteArray& bytes) const
    {
        Bestandssysteem::zetAttributen(pad, Bestandssysteem::normaal);
        Bestandssysteem::vervangBestand(pad, bytes, false);
    }
    QString pad;
    ClsBestandMetAantekeningNoderecords bestand;
};

// A note without a title, with a text id, open.
QByteArray node(quint32 id, quint32 kinderen)
{
    // On disk a note is three 32-bit words (length of the title, text id, number of children) and
    // a byte for open: 13 bytes plus the title.
    const quint32 woorden[] = {0, id, kinderen};
    return QByteArray(reinterpret_cast<const char*>(woorden), sizeof woorden) + '\1';
}
const QByteArray aantal(4, '\7'); // wrong, and of no use
} // namespace

TEST_F(Aantekeningen, BoomLeestHetzelfdeTerug)
{
    EXPECT_THROW(bestand.Load(), Exception); // no window yet
    EXPECT_TRUE(lees().empty());
    // The third value is the level, where the file has a number of children: A has two (B and the
    // untitled note), B has one (D).
    Aantekeningenboom boom{{QStringLiteral("A"), 3, 0, true},
                           {QStringLiteral("B"), 4, 1, false},
                           {QStringLiteral("D"), 3, 2, true},
                           {QString(), 0, 1, false},
                           {QStringLiteral("Ë"), 5, 0, false}};
    bestand.boomweergave = &boom;
    bestand.schrijfBoom();
    EXPECT_EQ(lees(), boom);
    EXPECT_EQ(Bestandssysteem::attributen(pad), Bestandssysteem::alleenLezen | Bestandssysteem::archief);
    // The count, five notes of 13 bytes and four titles of one character at 2 bytes: 77.
    EXPECT_EQ(bestand.bestandsgrootte(), 4u + 5 * 13 + 4 * 2);
    std::set<quint32> ids{9};
    // Adds to the set it is given: 9 stays, 3 occurs twice in the tree, and the 0 of the untitled
    // note is left out.
    bestand.tekstSet(ids);
    EXPECT_EQ(ids, (std::set<quint32>{3, 4, 5, 9}));
}

TEST_F(Aantekeningen, StroomuitvalLaatDeOudeOfDeNieuweBoom)
{
    Aantekeningenboom oud{{QStringLiteral("A"), 3, 0, true}}, nieuw{{QStringLiteral("Andere"), 4, 0, true}};
    // Each round puts the old tree back with the power on, then lets the cut come one step later;
    // the first write that gets through uncut ends the loop.
    for (int na = 0, uitgevallen = true; uitgevallen; ++na) {
        bestand.boomweergave = &oud;
        bestand.schrijfBoom();
        {
            Stroomuitval stroom(na);
            stroom.verliesWatNietVastligt();
            bestand.boomweergave = &nieuw;
            try {
                bestand.schrijfBoom();
            } catch (const Exception&) {
            }
            Bestandssysteem::verwijder(pad + QStringLiteral("later"));
            uitgevallen = stroom.isUitgevallen();
        }
        const Aantekeningenboom nu = lees();
        ASSERT_TRUE(nu == oud || nu == nieuw) << na;
    }
}

TEST_F(Aantekeningen, BeschadigingWordtGemeld)
{
    QByteArray diep = aantal;
    // Each note promises one child, so each lies a level deeper than the one before; Load has to
    // give up at maximumNiveau.
    for (int i = 0; i < 200000; ++i)
        diep += node(1, 1);
    const struct {
        const char* wat;
        QByteArray bytes;
        size_t gelezen; // before the damage
    } gevallen[] = {
        {"cut in the count", aantal.first(2), 0},
        {"cut in a note", aantal + node(1, 0) + node(2, 0).chopped(1), 1},
        {"a child is missing", aantal + node(1, 2) + node(2, 0), 2},
        {"a title of 4 GiB", aantal + QByteArray(4, '\xFF') + node(1, 0), 0},
        {"two hundred thousand deep", diep, ClsBestandMetAantekeningNoderecords::maximumNiveau},
    };
    for (const auto& geval : gevallen) {
        SCOPED_TRACE(geval.wat);
        zet(geval.bytes);
        Aantekeningenboom boom;
        bestand.boomweergave = &boom;
        std::set<quint32> ids;
        EXPECT_THROW(bestand.tekstSet(ids), Exception);
        try {
            bestand.Load();
            ADD_FAILURE();
        } catch (const Exception& e) {
            EXPECT_EQ(e.Message, u"Fout in aantekeningenbestand");
        }
        EXPECT_EQ(boom.size(), geval.gelezen);
    }
    zet(aantal + node(1, 0x80000001)); // a count below zero gives no children
    EXPECT_EQ(lees().size(), 1u);
}
