/*
 * Tests a list that numbers its texts and stores them as records in a file. The fixture makes
 * lists on one path, and making another one there stands for a restart: what it knows comes from
 * disk. Many tests therefore change a list, make a second one and compare. Others put damaged
 * bytes in the file, cut the power or read from a second thread. The modes and the owner's thread
 * id are global, so they have to be put back afterwards.
 */
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "platform/clsThread.h"
#include "platform/stroom.h"
#include "platform/tekstvolgorde.h"
#include "platform/uitzondering.h"
#include "services/nsKwistel.h"
#include "storage/clsBestandMetTekstrecords.h"
#include <QRandomGenerator>
#include <thread>

namespace
{
class Tekstlijst : public ::testing::Test
{
protected:
    Tekstlijst() : pad(testmap() + QStringLiteral("Familie_pl.kwr")) {}
    // Both are global and would otherwise carry over to the next test, also when an ASSERT stops
    // this one.
    ~Tekstlijst() override
    {
        alleenLezenModus = false;
        eigenaarThreadId = 0;
    }

    // Reads what is already at `pad`. In lijst = maak() the new list is made before the old one is
    // destroyed, so it sees nothing that a destructor might still write.
    std::unique_ptr<ClsTekstlijst> maak(eKwistelbestand soort = kbPlaats, int modus = ClsBestandbasis::opSchijf) const
    {
        auto lijst = std::make_unique<ClsTekstlijst>(QStringLiteral("Plaats"), soort, false, modus);
        lijst->initialiseer(pad);
        return lijst;
    }
    QByteArray opSchijf() const
    {
        Geheugenstroom bestand;
        bestand.laadUitBestand(pad);
        return bestand.bytes();
    }
    void zetOpSchijf(const QByteArray& bytes) const
    {
        // The list leaves its file read-only, which would stand in the way of replacing it.
        Bestandssysteem::zetAttributen(pad, Bestandssysteem::normaal);
        Bestandssysteem::vervangBestand(pad, bytes);
    }
    // Builds a head of 16 bytes and the text with its closing zero. The length counts bytes
    // including that zero, so Ede gives 3 * 2 + 2 = 8. `extraLengte` changes the length in the
    // head but not the bytes behind it; quint32(-2) with an empty text wraps to a length of 0.
    static QByteArray record(quint32 tag, quint32 id, const QString& tekst, quint32 extraLengte = 0)
    {
        const ClsTekstrecordKop kop{tag, id, 0, quint32(tekst.size()) * 2 + 2 + extraLengte};
        return QByteArray(reinterpret_cast<const char*>(&kop), sizeof kop) +
               QByteArray(reinterpret_cast<const char*>(tekst.utf16()), tekst.size() * 2 + 2);
    }
    static QStringList inVolgorde(const ClsTekstlijst& lijst)
    {
        QStringList uit;
        for (quint32 i = 0; i < lijst.aantal(); ++i)
            uit << lijst.geefTekstOpPositie(i);
        return uit;
    }

    // A damaged record may leave a position with an empty text, and the tests accept that.
    // Comparing with QString() removes null and empty texts alike.
    static QStringList zonderLege(QStringList teksten)
    {
        teksten.removeAll(QString());
        return teksten;
    }

    QString pad;
};

// Texts that a careless order gets wrong: digits, signs without weight, accents, capitals, prefixes of each other.
QString vreemdeTekst(QRandomGenerator& toeval)
{
    static const QString tekens = QStringLiteral("aAbBéëEijIJzZß0123 -.'\u00AD\u0001\u0130ÿ\U0001F46A");
    QString uit;
    // One to seven code units. The last sign of `tekens` takes two of them and they are drawn one
    // by one, so half a surrogate pair can occur too.
    for (int n = 1 + toeval.bounded(7); n > 0; --n)
        uit += tekens[toeval.bounded(int(tekens.size()))];
    return uit;
}
} // namespace

TEST_F(Tekstlijst, BewaartElkeTekstEenKeer)
{
    auto lijst = maak();
    EXPECT_EQ(lijst->voegTekstToe(QStringLiteral("Utrecht"), true), 1u);
    EXPECT_EQ(lijst->voegTekstToe(QStringLiteral("Ede"), true), 2u);
    // Found without regard to capitals; the first spelling stays.
    EXPECT_EQ(lijst->voegTekstToe(QStringLiteral("UTRECHT"), true), 1u);
    EXPECT_EQ(lijst->leesTekst(1), u"Utrecht");
    EXPECT_EQ(lijst->bewaarTekst(0, QStringLiteral(""), true), 0u);
    EXPECT_EQ(lijst->bewaarTekst(0, {}, true), 0u);
    EXPECT_EQ(lijst->bewaarTekst(0, QStringLiteral("\0Ede"), true), 0u); // ends where it begins
    EXPECT_EQ(lijst->bewaarTekst(2, QStringLiteral(""), true), 0u);      // neither stores nor deletes
    EXPECT_EQ(lijst->aantal(), 2u);
    EXPECT_TRUE(lijst->gewijzigd);
    // In order of adding, not of the alphabet. 16 + 16 bytes for Utrecht and 16 + 8 for Ede make
    // 56.
    EXPECT_EQ(opSchijf(),
              record(0x0B7C3E10, 1, QStringLiteral("Utrecht")) + record(0x0B7C3E12, 2, QStringLiteral("Ede")));
    EXPECT_EQ(lijst->bestandsgrootte(), quint32(opSchijf().size()));
    EXPECT_EQ(Bestandssysteem::attributen(pad), Bestandssysteem::alleenLezen | Bestandssysteem::archief);

    EXPECT_EQ(lijst->bewaarTekst(2, {}, true), 0u); // deletes
    EXPECT_TRUE(lijst->leesTekst(2).isNull());
    EXPECT_EQ(lijst->voegTekstToe(QStringLiteral("Breda"), true), 2u); // the highest id is free again
    lijst->verwijderTekst(1, true);
    // Number 1 is now a gap below Breda's 2 and is not filled: the next number is the highest plus
    // one.
    EXPECT_EQ(lijst->voegTekstToe(QStringLiteral("Utrecht"), true), 3u);
    // Utrecht, Ede, a deletion, Breda, a deletion and Utrecht again; UTRECHT and the empty texts
    // wrote nothing.
    EXPECT_EQ(lijst->schrijfteller(), 6u);

    lijst = maak();
    EXPECT_EQ(inVolgorde(*lijst), (QStringList{QStringLiteral("Breda"), QStringLiteral("Utrecht")}));
    EXPECT_EQ(lijst->zoekTekst(QStringLiteral("breda")), 2u);
    EXPECT_EQ(lijst->zoekTekst(QStringLiteral("Ede")), 0u);
}

TEST_F(Tekstlijst, LadenEnToevoegenGevenDezelfdeVolgorde)
{
    // A fixed seed, so that a failure can be repeated.
    QRandomGenerator toeval(1);
    for (const eKwistelbestand soort : {kbAchternaam, kbTussenvoegsel}) {
        Bestandssysteem::zetAttributen(pad, Bestandssysteem::normaal);
        // Otherwise the second kind would begin with the texts of the first.
        Bestandssysteem::verwijder(pad);
        auto lijst = maak(soort, ClsBestandbasis::inGeheugen);
        ASSERT_EQ(lijst->isHoofdlettergevoelig(), soort == kbTussenvoegsel);
        std::map<QString, quint32> ids;
        for (int i = 0; i < 12000; ++i) {
            const QString tekst = vreemdeTekst(toeval);
            // In the list that ignores capitals several texts can share a number, so the map may
            // have more entries than the list.
            ids[tekst] = lijst->voegTekstToe(tekst, true);
        }
        const unsigned vlaggen = lijst->isHoofdlettergevoelig() ? 0u : 1u;
        const QStringList teksten = inVolgorde(*lijst);
        // Strictly smaller, because two neighbours that compare equal would be one text stored
        // twice.
        for (qsizetype i = 1; i < teksten.size(); ++i)
            ASSERT_LT(Tekstvolgorde::vergelijk(teksten[i - 1], teksten[i], vlaggen), 0);

        // This switch writes what was kept in memory. The next list gets its order from loading
        // instead of from adding one by one, and must arrive at the same one.
        lijst->zetModus(ClsBestandbasis::opSchijf);
        lijst = maak(soort);
        EXPECT_EQ(inVolgorde(*lijst), teksten);
        for (const auto& [tekst, id] : ids)
            ASSERT_EQ(lijst->zoekTekst(tekst), id) << tekst.toStdString();
    }
}

TEST_F(Tekstlijst, BeschadigdeBytesKostenGeenAndereTekst)
{
    const QByteArray a = record(0x0B7C3E10, 1, QStringLiteral("Aalst")),
                     b = record(0x0B7C3E12, 2, QStringLiteral("Beek"));
    // The head claims 12 + 100 = 112 bytes, while only its own 12 and the 26 of `b` follow in the
    // test file.
    const QByteArray teLang = record(0x0B7C3E12, 3, QStringLiteral("Cuijk"), 100);
    const struct {
        const char* wat;
        QByteArray inhoud;
        // What must remain readable, in sorted order.
        QStringList teksten;
    } gevallen[] = {
        {"stray zeros", a + QByteArray(3, '\0') + b, {QStringLiteral("Aalst"), QStringLiteral("Beek")}},
        {"cut inside a text", b + a.first(a.size() - 4), {QStringLiteral("Beek")}},
        {"cut inside a head", b + a.first(9), {QStringLiteral("Beek")}},
        {"a length past the end", a + teLang + b, {QStringLiteral("Aalst"), QStringLiteral("Beek")}},
        {"a length near 4 GiB",
         a + record(0x0B7C3E12, 3, QStringLiteral("x"), 0xFFFFFFF0) + b,
         {QStringLiteral("Aalst"), QStringLiteral("Beek")}},
        {"two texts with one id", a + record(0x0B7C3E12, 1, QStringLiteral("Beek")), {QStringLiteral("Beek")}},
        {"two texts whose id looks like a record",
         QByteArray::fromBase64("AQAAAAAAAAAIABI+fAsAAFYAYQBuAAAACgYAAABkAGUAAAARPnwLEj58CwIAAAAAAAAABgAAAGQAZQAAABE+"
                                "fAsSPnwLAwAAAAEAAAAIAAAARQA+"),
         {}},
        {"no text at all", record(0x0B7C3E10, 1, {}, quint32(-2)).first(16) + b, {QStringLiteral("Beek")}},
    };
    for (const auto& geval : gevallen) {
        SCOPED_TRACE(geval.wat);
        zetOpSchijf(geval.inhoud);
        auto lijst = maak();
        QStringList verwacht = geval.teksten;
        EXPECT_EQ(zonderLege(inVolgorde(*lijst)), verwacht);
        // What comes behind the damage is there at the next start.
        const quint32 id = lijst->voegTekstToe(QString(60, u'z'), true);
        // The added record is 138 bytes long, so the 112 bytes that Cuijk claims would now fit in
        // the file (12 + 26 + 138 = 176). Even then the new text may not be swallowed.
        lijst = maak();
        EXPECT_EQ(lijst->leesTekst(id), QString(60, u'z'));
        // The z text sorts behind the others, so it can be appended to the expected list.
        EXPECT_EQ(zonderLege(inVolgorde(*lijst)), verwacht << QString(60, u'z'));
        // And what is deleted stays away.
        quint32 eerste = 0;
        lijst->geefTekstOpPositie(0, &eerste);
        lijst->verwijderTekst(eerste, true);
        lijst = maak();
        EXPECT_TRUE(lijst->leesTekst(eerste).isNull());
    }
}

TEST_F(Tekstlijst, HoofdlettersGaanAlleenUitZonderDubbele)
{
    auto lijst = maak(kbTussenvoegsel);
    QString dubbele;
    lijst->zetHoofdlettergevoeligheid(false); // nothing to store it in
    EXPECT_TRUE(maak(kbTussenvoegsel)->isHoofdlettergevoelig());
    lijst->voegTekstToe(QStringLiteral("de"), true);
    const quint32 klein = lijst->voegTekstToe(QStringLiteral("van"), true);
    const quint32 groot = lijst->voegTekstToe(QStringLiteral("Van"), true);
    // Two numbers, so the call on the empty list did not make this list ignore capitals either.
    EXPECT_NE(klein, groot);

    // True means that it did not work: `dubbele` names a pair that would coincide, and the list
    // goes on telling capitals apart.
    EXPECT_TRUE(lijst->schakelHoofdlettergevoeligheidUit(dubbele));
    EXPECT_TRUE(dubbele == u"van en Van" || dubbele == u"Van en van") << dubbele.toStdString();
    EXPECT_TRUE(lijst->isHoofdlettergevoelig());
    EXPECT_EQ(lijst->zoekTekst(QStringLiteral("Van")), groot);
    EXPECT_EQ(lijst->zoekTekst(QStringLiteral("van")), klein);

    lijst->verwijderTekst(groot, true);
    // With one of the pair gone the result is false and the switch is made, in the file too, as
    // the new lists below show.
    EXPECT_FALSE(lijst->schakelHoofdlettergevoeligheidUit(dubbele));
    EXPECT_EQ(lijst->voegTekstToe(QStringLiteral("VAN"), true), klein);
    EXPECT_EQ(lijst->wijzigTekstrecord(QStringLiteral("VAN"), true), klein); // the spelling alone
    // Respelling needs a text that is already there apart from its capitals; 0 says there is none.
    EXPECT_EQ(lijst->wijzigTekstrecord(QStringLiteral("vander"), true), 0u);
    EXPECT_FALSE(maak(kbTussenvoegsel)->isHoofdlettergevoelig());
    EXPECT_EQ(maak(kbTussenvoegsel)->leesTekst(klein), u"VAN");
}

TEST_F(Tekstlijst, SorterenAlsEnAanvullen)
{
    auto lijst = maak();
    const quint32 haag = lijst->voegTekstToe(QStringLiteral("'s-Gravenhage"), true);
    const quint32 den = lijst->voegTekstToe(QStringLiteral("Den Haag"), true);
    const quint32 ede = lijst->voegTekstToe(QStringLiteral("Ede"), true);
    EXPECT_TRUE(lijst->zetSorteerId(haag, den, true));
    // A link to itself is accepted but counts as no link: leesSorteerTekst gives null for it
    // below.
    EXPECT_TRUE(lijst->zetSorteerId(ede, ede, true));
    EXPECT_FALSE(lijst->zetSorteerId(99, den, true));
    lijst = maak();
    EXPECT_EQ(lijst->leesTekst(haag, true), u"Den Haag");
    EXPECT_EQ(lijst->leesTekst(haag), u"'s-Gravenhage");
    EXPECT_EQ(lijst->leesSorteerTekst(haag), u"Den Haag");
    EXPECT_TRUE(lijst->leesSorteerTekst(ede).isNull());
    // Asks whether one of the used texts sorts as `den`. `haag` does; `den` and `ede` do not,
    // although `den` is in use itself.
    EXPECT_TRUE(lijst->isGekoppeldAanGebruikteTekst(den, {haag}));
    EXPECT_FALSE(lijst->isGekoppeldAanGebruikteTekst(den, {den, ede}));
    // Not a number from this list, so that it shows when the call fills in the one of the linked
    // text.
    quint32 id = 7;
    for (quint32 i = 0; i < 3; ++i)
        if (lijst->geefTekstOpPositie(i) == u"'s-Gravenhage") {
            EXPECT_EQ(lijst->geefTekstOpPositie(i, &id, true), u"Den Haag");
        }
    EXPECT_EQ(id, den);
    // Past the end the number is left as it was, so a caller has to look at the text.
    EXPECT_TRUE(lijst->geefTekstOpPositie(3, &id).isNull());
    EXPECT_EQ(id, den);

    EXPECT_TRUE(lijst->zoekVanaf(QStringLiteral("e")).isNull()); // off
    lijst->zetAutoAanvullen(true);
    EXPECT_EQ(lijst->zoekVanaf(QStringLiteral("den")), u"Den Haag");
    EXPECT_EQ(lijst->zoekVanaf(QStringLiteral("E")), u"Ede");
    // Nothing begins with zz, yet a text comes back: the answer need not begin with what was
    // sought.
    EXPECT_EQ(lijst->zoekVanaf(QStringLiteral("zz")), u"Ede");
    lijst->verwijderTekst(den, true); // a link to nothing
    // Without its target the text falls back on its own spelling.
    EXPECT_EQ(lijst->leesTekst(haag, true), u"'s-Gravenhage");
    // A text has one link, so this one replaces the link to `den`.
    EXPECT_TRUE(lijst->zetSorteerId(haag, ede, true));
    EXPECT_TRUE(lijst->isGekoppeldAanGebruikteTekst(ede, {haag}));
    EXPECT_FALSE(lijst->isGekoppeldAanGebruikteTekst(den, {haag}));
    // A number among the used ones no longer counts once its text is deleted.
    lijst->verwijderTekst(haag, true);
    EXPECT_FALSE(lijst->isGekoppeldAanGebruikteTekst(ede, {haag}));
}

TEST_F(Tekstlijst, AlleenDeEigenaarWijzigtEnHetBeeldBlijft)
{
    auto lijst = maak(kbPlaats, ClsBestandbasis::inGeheugen);
    lijst->voegTekstToe(QStringLiteral("Ede"), true);
    EXPECT_TRUE(opSchijf().isEmpty()); // until it is saved
    // With no owner set, changes are refused from here on. Even a text that is already there gives
    // 0 instead of its number.
    alleenLezenModus = true;
    EXPECT_EQ(lijst->voegTekstToe(QStringLiteral("Beek"), true), 0u);
    EXPECT_EQ(lijst->voegTekstToe(QStringLiteral("Ede"), true), 0u);
    lijst->verwijderTekst(1, true);
    EXPECT_FALSE(lijst->zetSorteerId(1, 2, true));
    EXPECT_EQ(lijst->wijzigTekstrecord(QStringLiteral("EDE"), true), 0u);
    lijst->zetHoofdlettergevoeligheid(true);
    EXPECT_FALSE(lijst->isHoofdlettergevoelig());
    lijst->bewaar();
    // This switch would write the list in normal mode; now the file stays empty.
    lijst->zetModus(ClsBestandbasis::opSchijf);
    EXPECT_TRUE(opSchijf().isEmpty());
    EXPECT_EQ(inVolgorde(*lijst), QStringList(QStringLiteral("Ede")));

    eigenaarThreadId = huidigeThreadId();
    // The same call again, now by the owner, does write, although alleenLezenModus is still on.
    // Ede has kept number 1, so the refused deletion changed nothing.
    lijst->zetModus(ClsBestandbasis::opSchijf);
    EXPECT_EQ(opSchijf(), record(0x0B7C3E10, 1, QStringLiteral("Ede")));
    EXPECT_EQ(lijst->voegTekstToe(QStringLiteral("Beek"), true), 2u);
}

TEST_F(Tekstlijst, BezetBestandKanDaarnaWeerBewaardWorden)
{
    auto lijst = maak();
    lijst->voegTekstToe(QStringLiteral("Ede"), true);
    {
        // An open reader makes the write fail; the end of the block closes it before the next
        // attempt.
        const Bestandsstroom lezer(pad, Bestandsstroom::lezen);
        EXPECT_THROW(lijst->voegTekstToe(QStringLiteral("Beek"), true), EBestandsfout);
    }
    EXPECT_EQ(lijst->bestandsgrootte(), quint32(opSchijf().size()));
    // The failed attempt used up no number: Beek gets 2 now.
    EXPECT_EQ(lijst->voegTekstToe(QStringLiteral("Beek"), true), 2u);
}

TEST_F(Tekstlijst, StroomuitvalVerliestGeenTekstMetEenNummer)
{
    maak()->voegTekstToe(QStringLiteral("Aalst"), true);
    const QByteArray begin = opSchijf();
    bool uitgevallen = true;
    // The inner loop goes on until the three additions get through without a cut. It then leaves
    // `uitgevallen` false, so the test on na == 0 is needed to start the second way of counting.
    for (const auto telling : {Stroomuitval::aanroepen, Stroomuitval::bytes})
        for (qint64 na = 0; uitgevallen || na == 0; ++na) {
            zetOpSchijf(begin);
            std::map<quint32, QString> gegeven{{1, QStringLiteral("Aalst")}};
            {
                // Loaded before the cut is set up, so that reading the file does not count towards
                // it.
                auto lijst = maak();
                Stroomuitval uitval(na, telling);
                uitval.verliesWatNietVastligt();
                stilleModus = true;
                try {
                    for (const char16_t* naam : {u"Beek", u"Cuijk", u"Dongen"}) {
                        const QString tekst = QString::fromUtf16(naam);
                        // A number that was returned is a promise: that text must be there after
                        // the restart. The one under way when the power went may be missing.
                        if (const quint32 id = lijst->voegTekstToe(tekst, true))
                            gegeven[id] = tekst;
                    }
                } catch (const Exception&) {
                }
                uitgevallen = uitval.isUitgevallen();
                stilleModus = false;
            }
            auto lijst = maak();
            for (const auto& [id, tekst] : gegeven)
                ASSERT_EQ(lijst->leesTekst(id), tekst) << na;
            // The half-written one takes in nothing that follows.
            const quint32 id = lijst->voegTekstToe(QStringLiteral("Zwolle"), true);
            ASSERT_NE(id, 0u) << na;
            ASSERT_EQ(maak()->leesTekst(id), u"Zwolle") << na;
        }
}

TEST_F(Tekstlijst, LezersHebbenGeenLastVanToevoegen)
{
    auto lijst = maak(kbPlaats, ClsBestandbasis::inGeheugen);
    // Added before the reader starts, so n is at least 1 and n - 1 does not wrap.
    lijst->voegTekstToe(QStringLiteral("Aalst"), true);
    std::atomic<bool> klaar = false;
    std::thread lezer([&] {
        while (!klaar) {
            // Nothing is deleted, so with n texts the numbers 1 to n exist and 1 + n / 2 is one of
            // them. Position n - 1 stays valid too, as the list can only grow.
            const quint32 n = lijst->aantal();
            EXPECT_FALSE(lijst->leesTekst(1 + n / 2).isNull());
            EXPECT_FALSE(lijst->geefTekstOpPositie(n - 1).isNull());
        }
    });
    // 7919 and 3000 have no common factor, so this gives 3000 different names in scattered order
    // (0, 1919, 838 and so on), and many have to go in between others while the reader is busy.
    for (int i = 0; i < 3000; ++i)
        lijst->voegTekstToe(QStringLiteral("Plaats %1").arg(i * 7919 % 3000), true);
    // Must come before join, or the reader would go on forever.
    klaar = true;
    lezer.join();
    EXPECT_EQ(lijst->aantal(), 3001u);
}
