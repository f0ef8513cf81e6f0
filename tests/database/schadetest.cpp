/*
 * Damages the stored files of a family tree in many ways and checks that opening it gives
 * everything back or tells the user. The fixture builds a full tree on disk and keeps a text
 * picture of it; a test then changes bytes in the closed tree file or in the work folder left by a
 * crash, opens the tree again and compares pictures. Messages are caught by a listener, which has
 * to exist before the tree is opened. The open tree is the global Database, so a test closes it
 * before it rewrites the tree file. Other tests check that ordinary leftovers raise no alarm, and
 * that a full disk is reported.
 */
#include "database/nsEigenschappen.h"
#include "gedcom/gedcomImport.h"
#include "hulp/echtebestanden.h"
#include "hulp/volleboom.h"
#include "hulp/volleschijf.h"
#include "platform/bestandssysteem.h"
#include "platform/zipArchief.h"
#include "services/meldingen.h"
#include "settings/nsKwistelFolder.h"
#include "storage/nsDeelbestanden.h"
#include "storage/nsInpakken.h"
#include <QDir>
#include <QFile>
#include <QtEndian>

using namespace Qt::StringLiterals;
using NsBestand::keursomnaam;

// Whatever happens to a record file outside the program: the user sees everything or is told, and no save makes it
// worse. Each of the 48 files gets one kind of damage here. KWISTEL_ALLE_SCHADE=1 gives each of them every kind.

namespace
{
// The last value is the number of kinds, not a kind itself. The order has to match the names
// below, which are looked up by the same number.
enum Schade { kapOpGrens, kapErin, leeg, nullen, bladzijde, soortenSchade };
constexpr const char* schadenaam[] = {"cut between records", "cut inside a record", "emptied", "zeroed",
                                      "a page of zeros"};

// Returns a damaged copy. The place of the damage is sought near the middle and put on a record
// boundary first, so that a cut there leaves only whole records, which is harder to notice than
// half a record.
QByteArray beschadig(QByteArray bytes, const Bestandsoort& soort, Schade schade)
{
    constexpr qsizetype kop = sizeof(ClsBestandHeader), pagina = 4096;
    qsizetype midden = bytes.size() / 2;
    // Records of fixed length: with 9 records the division gives 4, so the boundary lies behind
    // the header and four whole records. A length of 0 skips this step.
    if (soort.lengte)
        midden = kop + (bytes.size() - kop) / soort.lengte / 2 * soort.lengte;
    // Text records differ in length, so their boundaries can't be calculated. The walk reports
    // where records start, and the last start at or before the middle is kept.
    if (soort.familie == Bestandsfamilie::tekst) {
        qsizetype grens = 0;
        loopLangsTekstrecords(
            bytes,
            [&](std::uint32_t positie, const ClsTekstrecordKop&) {
                if (positie <= midden)
                    grens = positie;
            },
            [](std::uint32_t, const ClsTekstrecordKop&) {});
        midden = grens;
    }
    switch (schade) {
    case kapOpGrens:
        return bytes.left(midden);
    case kapErin:
        return bytes.left(midden + 5);
    case leeg:
        return {};
    case nullen:
        return QByteArray(bytes.size(), '\0');
    default:
        // Files above 4096 bytes lose the page that holds the middle: 10000 is rounded down to
        // 8192. Smaller files are zeroed from half way to the end, so 1000 bytes keep their first
        // 500. The length of the file stays the same.
        const qsizetype begin = bytes.size() > pagina ? midden / pagina * pagina : bytes.size() / 2;
        const qsizetype lengte = std::min(pagina, bytes.size() - begin);
        return bytes.replace(begin, lengte, QByteArray(lengte, '\0'));
    }
}

// Answers every message, and remembers them.
class Luisteraar : public IMeldingen
{
public:
    // Puts itself in place of the current receiver of messages, and the destructor puts that one
    // back. Listeners therefore have to end in the reverse order of their making, as local
    // variables do.
    Luisteraar() : vorige(zetMeldingen(this)) {}
    ~Luisteraar() override { zetMeldingen(vorige); }
    Antwoord toon(const Vraag& vraag) override
    {
        // The texts are joined without anything between them. Tests search for a part of them, and
        // an empty text means that nothing was said.
        gezien += vraag.text;
        return {};
    }
    QString gezien;

private:
    IMeldingen* const vorige;
};

QByteArray lees(const QString& pad)
{
    return Bestandssysteem::inhoudVanBestand(pad);
}

void schrijf(const QString& pad, const QByteArray& bytes)
{
    // Keeps the attributes as they were, because writing a file can itself turn on the archive
    // bit, and the crash tests use that bit to mark a file as changed. The assertion below leaves
    // only this function; the calling test goes on.
    const unsigned attributen = Bestandssysteem::attributen(pad);
    Bestandssysteem::zetAttributen(pad, Bestandssysteem::normaal);
    QFile bestand(pad);
    ASSERT_TRUE(bestand.open(QIODevice::WriteOnly | QIODevice::Truncate));
    bestand.write(bytes);
    bestand.close();
    Bestandssysteem::zetAttributen(pad, attributen);
}

// The content of one part of a tree file: its place, and its length just before it.
std::pair<qsizetype, qsizetype> deelIn(const QByteArray& stamboom, const QString& naam)
{
    const auto getal = [&](qsizetype plaats) {
        return qsizetype(qFromLittleEndian<quint32>(stamboom.data() + plaats));
    };
    for (qsizetype p = sizeof(ClsDatabaseHeader); p < stamboom.size();) {
        // A part is the length of its name in UTF-16 units, the name, the length of the content
        // and the content, both lengths in four bytes. With a name of 8 characters the content
        // starts at p + 4 + 16 + 4, so 24 bytes further.
        const qsizetype inhoud = p + 4 + getal(p) * 2 + 4, lengte = getal(inhoud - 4);
        if (QString(reinterpret_cast<const QChar*>(stamboom.data() + p + 4), getal(p)) == naam)
            return {inhoud, lengte};
        p = inhoud + lengte;
    }
    // A missing part and an empty one both have length 0; only the place tells them apart.
    return {-1, 0};
}

QByteArray metDeel(QByteArray stamboom, const QString& naam, const QByteArray& inhoud)
{
    // The part has to exist, as the place isn't checked here. The length field stands before the
    // content, so its place is still right after the content has grown or shrunk.
    const auto [plaats, lengte] = deelIn(stamboom, naam);
    const quint32 nieuw = qToLittleEndian(quint32(inhoud.size()));
    stamboom.replace(plaats, lengte, inhoud);
    return stamboom.replace(plaats - 4, 4, reinterpret_cast<const char*>(&nieuw), 4);
}

QString opgeslagenNaam(const Bestandsoort& soort)
{
    return u"file"_s + QStringView(soort.achtervoegsel).toString() + u".kwr"_s;
}

// As earlier versions wrote it.
QByteArray zonderKeursommen(QByteArray stamboom)
{
    // Steps back over the content length, the name and the name length to where the part begins,
    // and drops everything from there. Anything stored behind the checksums would go as well.
    const qsizetype plaats = deelIn(stamboom, keursomnaam).first;
    stamboom.truncate(plaats - 4 - keursomnaam.size() * 2 - 4);
    for (const Bestandsoort& soort : bestandsoorten) {
        const auto [inhoud, lengte] = deelIn(stamboom, opgeslagenNaam(soort));
        // Index and join files also lose their first eight bytes, which become zeros. The length
        // doesn't change, so the other parts keep their places. Empty parts have nothing to clear
        // and are skipped.
        if (lengte > 0 && (soort.familie == Bestandsfamilie::index || soort.familie == Bestandsfamilie::join))
            stamboom.replace(inhoud, 8, QByteArray(8, '\0'));
    }
    return stamboom;
}

QString alles()
{
    // Gives the whole tree as one text, so that two states can be compared with ==. A loss that
    // doesn't show in this text goes unnoticed by the tests that rely on it.
    QString uit = Volleboom::beeld();
    Aantekeningenboom notities;
    // Loading fills the local tree through this pointer. It is set back to null right after, as
    // the local tree ends with this function.
    Database->aantekeningNodes.boomweergave = &notities;
    Database->aantekeningNodes.Load();
    Database->aantekeningNodes.boomweergave = nullptr;
    for (const AantekeningNode& node : notities)
        uit += node.titel + Database->aantekeningen.leesTekst(node.tekstId) + u'\n';
    return uit;
}

class Schadetest : public ::testing::Test
{
protected:
    Testboom boom;
    QString heel; // what the user sees of the undamaged tree

    void SetUp() override
    {
        // KWISTEL_PERSONEN gives another number of persons; unset, zero or unreadable means 8. The
        // counts 7, 8 and 9 expected in tests below belong to that default.
        const int aantal = qEnvironmentVariableIntValue("KWISTEL_PERSONEN");
        boom.sluit();
        // The tree is filled in memory and goes to disk afterwards, in one step.
        ASSERT_TRUE(boom.open(ClsBestandbasis::inGeheugen));
        Volleboom::vul(aantal ? aantal : 8);
        Database->zetBestandsmodus(ClsBestandbasis::opSchijf, true);
        Aantekeningenboom notities;
        for (int n = 0; n < 8; ++n)
            notities.push_back({u"Notitie %1"_s.arg(n), Database->aantekeningen.voegTekstToe(u"a%1"_s.arg(n), true)});
        Database->aantekeningNodes.boomweergave = &notities;
        Database->aantekeningNodes.schrijfBoom();
        Database->aantekeningNodes.boomweergave = nullptr;
        // The picture is taken after reopening, so it holds what really came back from the files
        // and not just what was in memory.
        boom.heropen();
        heel = alles();
    }

    // `leg` puts the undamaged tree back and then the damage into it. Answers what went wrong.
    using Leg = std::function<void(const Bestandsoort& soort, Schade schade)>;
    void beproef(const Leg& leg, const QString& laatstBewaard)
    {
        // Without KWISTEL_ALLE_SCHADE the inner loop runs once per file and the kinds take turns:
        // file 0 gets kind 0, file 4 kind 4 and file 5 kind 0 again. With it, the loop runs from 0
        // to 4 for every file.
        const bool elke = qEnvironmentVariableIsSet("KWISTEL_ALLE_SCHADE");
        int beurt = 0;
        for (const Bestandsoort& soort : bestandsoorten)
            for (int schade = elke ? 0 : beurt++ % soortenSchade, eind = elke ? soortenSchade : schade + 1;
                 schade < eind; ++schade) {
                // The order matters: the damage is laid while the tree is closed, the verdict
                // opens it, and closing it makes the files free for the next round. Failures are
                // only expected, not asserted, so one bad file doesn't hide the others.
                leg(soort, Schade(schade));
                const std::string fout = oordeel(laatstBewaard).toStdString();
                EXPECT_EQ(fout, "") << QStringView(soort.achtervoegsel).toString().toStdString() << ", "
                                    << schadenaam[schade];
                boom.sluit();
            }
    }

    // Opens the tree and tells what is wrong with how that went.
    QString oordeel(const QString& laatstBewaard)
    {
        // An empty answer means that all went well. That is so when the tree is refused with a
        // message, opened as incomplete with a message and without saving, shown completely, or
        // shown as last saved with a message. The listener comes first, to catch what opening
        // says.
        Luisteraar luisteraar;
        const QByteArray bestand = lees(boom.pad);
        if (!boom.open())
            return luisteraar.gezien.isEmpty() ? u"not opened without a word"_s : QString();
        if (Database->onvolledig) {
            if (!luisteraar.gezien.contains(u"veiligheidskopie"))
                return u"read-only without a word"_s;
            // Saving an incomplete tree would replace the damaged file by one with even less in
            // it, so it has to fail and leave the bytes as they were before opening.
            return Database->bewaar() || lees(boom.pad) != bestand ? u"saved all the same"_s : QString();
        }
        const QString beeld = alles();
        if (beeld == heel)
            return {};
        if (beeld == laatstBewaard)
            return luisteraar.gezien.contains(u"niet goed afgesloten") ? QString() : u"back without a word"_s;
        return u"something is missing: "_s + luisteraar.gezien;
    }
};
} // namespace

TEST_F(Schadetest, InHetStamboombestand)
{
    boom.sluit();
    const QByteArray goed = lees(boom.pad);
    beproef(
        [&](const Bestandsoort& soort, Schade schade) {
            const auto [plaats, lengte] = deelIn(goed, opgeslagenNaam(soort));
            // Damage to an empty part would change nothing and the test would pass without
            // testing. The assertion leaves only this lambda.
            ASSERT_GT(lengte, 0) << "a file without anything in it";
            // Starts from the good bytes each time, so damage never adds up.
            schrijf(boom.pad, metDeel(goed, opgeslagenNaam(soort), beschadig(goed.mid(plaats, lengte), soort, schade)));
        },
        {});
}

TEST_F(Schadetest, NoemtWatErOntbreektEnDeLaatsteKopie)
{
    const QString map = NsKwistelFolder::geefVeiligheidskopieFolder();
    ASSERT_TRUE(QDir().mkpath(map));
    boom.sluit();
    const QByteArray goed = lees(boom.pad);
    QByteArray ander = goed;
    // One changed bit in the identity makes this another tree, while all its records stay the
    // same.
    ander[offsetof(ClsDatabaseHeader, stamboomGuid)] ^= 1;
    const auto kopieVan = [&](const QByteArray& stamboom, const QString& naam) {
        ZipSchrijver zip(map + naam);
        zip.voegToe(u"Familie.kwsb"_s, stamboom, QDateTime::currentDateTime());
        zip.sluit();
    };
    // All five hold this tree, but the message has to name Familie.kwx: the first is older, and
    // the other three carry the name of another tree, even though two of them have a later date in
    // their name.
    for (const QString& naam : {u"Familie_201501010900.kwx"_s, u"Familie.kwx"_s, u"Familie_moederskant.kwx"_s,
                                u"Familie_moederskant_201701010900.kwx"_s, u"Ander_201701010900.kwx"_s})
        kopieVan(goed, naam);
    const QString vanAnder = u"Familie_209901010900.kwx"_s; // a tree of the same name, somewhere else
    kopieVan(ander, vanAnder);
    // Makes the copy of the other tree the newest by file time as well as by name, so that only
    // its identity can rule it out.
    Bestandssysteem::zetGewijzigdOp(map + vanAnder, QDateTime::currentDateTime().addDays(1));
    // The copy was written just now, so without this its file time would contradict the 2015 in
    // its name.
    QFile oudere(map + u"Familie_201501010900.kwx"_s);
    ASSERT_TRUE(oudere.open(QIODevice::ReadWrite) &&
                oudere.setFileTime(QDateTime(QDate(2015, 1, 1), QTime(9, 0)), QFileDevice::FileModificationTime));
    const Bestandsoort& persoon = bestandsoort(kbPersoon);
    const auto [plaats, lengte] = deelIn(goed, opgeslagenNaam(persoon));
    // Keeps 20 bytes and three whole records, a clean cut. The message has to name the file, the 8
    // persons expected and the 3 read.
    schrijf(boom.pad, metDeel(goed, opgeslagenNaam(persoon), goed.mid(plaats, 20 + 3 * persoon.lengte)));
    const Luisteraar luisteraar;
    ASSERT_TRUE(boom.open());
    for (const QString& deel : {u"Persoon"_s, u": 8, gelezen: 3"_s, map + u"Familie.kwx"_s})
        EXPECT_TRUE(luisteraar.gezien.contains(deel)) << luisteraar.gezien.toStdString();
}

// After a crash: with one change since the last save, and with changes in every file.
TEST_F(Schadetest, InDeWerkmap)
{
    // After the crash two pictures are acceptable: the one of the last save, with a message, and
    // the one with the new person and birth, which becomes the new reference.
    const QString bewaard = heel, werkmap = boom.werkmap();
    const auto id = boom.persoon(u"Nieuw"_s, u"Nieuw"_s);
    Database->voegGeboorteToe(ClsGeboorteRecord(id));
    heel = alles();
    boom.valUit();
    const QByteArray stamboom = lees(boom.pad);
    // Keeps every file of the work folder with its attributes, since opening and closing the tree
    // changes the folder and each round needs the state right after the crash.
    std::map<QString, std::pair<QByteArray, unsigned>> bestanden;
    for (const auto& ingang : Bestandssysteem::inhoudVanMap(werkmap))
        bestanden[ingang.naam] = {lees(werkmap + u'/' + ingang.naam),
                                  Bestandssysteem::attributen(werkmap + u'/' + ingang.naam)};
    for (const bool allesGewijzigd : {false, true})
        beproef(
            [&](const Bestandsoort& soort, Schade schade) {
                QDir(werkmap).removeRecursively();
                QDir().mkpath(werkmap);
                schrijf(boom.pad, stamboom);
                for (const auto& [naam, inhoud] : bestanden) {
                    const QString pad = werkmap + u'/' + naam;
                    // Only the file whose turn it is gets damaged; the others are put back whole.
                    schrijf(pad, pad == NsBestand::deelbestand(werkmap + u"/Familie"_s, soort.soort)
                                     ? beschadig(inhoud.first, soort, schade)
                                     : inhoud.first);
                    // Comes after the writing, because schrijf puts back the attributes it found.
                    // In the second run the archive bit makes every record file count as changed
                    // since the last save.
                    Bestandssysteem::zetAttributen(
                        pad, inhoud.second | (allesGewijzigd && naam.endsWith(u".kwr") ? Bestandssysteem::archief : 0));
                }
            },
            bewaard);
}

// A tree of an earlier version tells less of itself. What vanished from it is still seen by what is left.
TEST_F(Schadetest, InEenStamboombestandVanEenEerdereVersie)
{
    boom.sluit();
    const QByteArray goed = zonderKeursommen(lees(boom.pad));
    // First the control: without checksums the undamaged tree has to open silently and completely.
    // Otherwise a message further on would prove nothing about the damage.
    schrijf(boom.pad, goed);
    ASSERT_TRUE(boom.open()); // without a word
    EXPECT_EQ(alles(), heel);
    boom.sluit();
    for (const Bestandsoort& soort : bestandsoorten)
        for (const Schade schade : {kapOpGrens, leeg, nullen}) {
            if (soort.soort == kbGroepKoppelingen && schade == leeg) // as in a tree without groups
                continue;
            const auto [plaats, lengte] = deelIn(goed, opgeslagenNaam(soort));
            schrijf(boom.pad, metDeel(goed, opgeslagenNaam(soort), beschadig(goed.mid(plaats, lengte), soort, schade)));
            EXPECT_EQ(oordeel({}).toStdString(), "") << opgeslagenNaam(soort).toStdString() << schadenaam[schade];
            boom.sluit();
        }
}

// Everybody is called Jansen, and that one text is gone: the next text would be everybody's name.
TEST_F(Schadetest, DeEnigeAchternaamIsWeg)
{
    boom.sluit();
    Testboom jansens(u"Jansen"_s);
    for (const QString& naam : {u"Jan"_s, u"Piet"_s, u"Klaas"_s})
        boom.persoon(naam, u"Jansen"_s);
    EXPECT_TRUE(Database->bewaar());
    jansens.sluit();
    const QByteArray goed = zonderKeursommen(lees(jansens.pad));
    const QString achternamen = opgeslagenNaam(bestandsoort(kbAchternaam));
    // The zeros keep the length of the part, so its size gives no hint that the only surname is
    // gone.
    schrijf(jansens.pad, metDeel(goed, achternamen, QByteArray(deelIn(goed, achternamen).second, '\0')));
    const Luisteraar luisteraar;
    EXPECT_TRUE(jansens.open());
    EXPECT_TRUE(luisteraar.gezien.contains(u"Achternaam")) << luisteraar.gezien.toStdString();
}

// What kills and earlier versions leave in every tree is no damage, now and after the next crash.
TEST_F(Schadetest, GewoneRestenZijnGeenSchade)
{
    const QString notities = NsBestand::deelbestand(boom.werkmap() + u"/Familie"_s, kbNotitie);
    ClsDatabase* db = Database;
    for (std::uint32_t weg = 900; weg < 905; ++weg) { // births of persons who are gone, and texts that were deleted
        // The index entry is made first and takes the current number of records, which is the
        // number the birth appended on the next line will get.
        db->geboorteIndex.voegIndexRecordToe({weg, db->geboorten.aantalRecords()});
        db->geboorten.voegNieuwRecordToeAanHetEindeVanHetDatabestand(ClsGeboorteRecord(weg), true);
    }
    for (const std::uint32_t id : {1u, 2u, 3u})
        db->plaatsen.verwijderTekst(db->geefPersoon(id).geboorteplaatsGet(), true);
    // Deleting texts that persons 1 to 3 still refer to changes what the user sees, so the
    // reference is taken again.
    heel = alles();
    boom.heropen();
    for (int keer = 0; keer < 3; ++keer) {
        Database->notities.nieuweTekst(u"Lang verhaal %1"_s.arg(keer), true);
        boom.valUit();
        // A kill in the middle of the next text.
        const QByteArray goed = lees(notities);
        // The header announces far more than the 600 bytes that follow it, as if writing stopped
        // half way.
        const ClsTekstrecordKop kop{ClsTekstrecordKop::volgende, 5000, 0, 10'000};
        schrijf(notities, goed + QByteArray(reinterpret_cast<const char*>(&kop), sizeof kop) + QByteArray(300, 'x') +
                              QByteArray(300, '\0'));
        ASSERT_TRUE(boom.open()); // an unexpected message fails the test
        // Opening has to cut off the unfinished text exactly, back to the last whole one.
        EXPECT_TRUE(lees(notities) == goed);
        EXPECT_EQ(alles(), heel);
        // The second round isn't saved, so the third starts with work that has already been
        // through a crash.
        EXPECT_TRUE(keer == 1 || Database->bewaar());
    }
}

// The facts of the person have lost their links, and are there still.
TEST_F(Schadetest, EenAfgebrokenVerwijderingIsGeenSchade)
{
    // Takes away just the person's record and the links to the facts by hand, like a deletion that
    // stopped half way.
    Database->personen.verwijderRecordUitDatabestand(Database->geefPersoon(8).geefRecordnummer(), true);
    Database->feitkoppelingen.verwijderKoppelingenVan(8, itemPersoon);
    boom.valUit();
    ASSERT_TRUE(boom.open()); // an unexpected message fails the test
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 7);
}

TEST_F(Schadetest, EenLeegRecordVanEenEerdereVersieVerdwijnt)
{
    boom.sluit();
    const QByteArray goed = zonderKeursommen(lees(boom.pad));
    const Bestandsoort& persoon = bestandsoort(kbPersoon);
    const auto [plaats, lengte] = deelIn(goed, opgeslagenNaam(persoon));
    // Puts a record of zeros behind the first three, so it becomes number 3, counted from 0. The
    // persons behind it move up one place, yet the picture has to stay the same.
    schrijf(boom.pad, metDeel(goed, opgeslagenNaam(persoon),
                              goed.mid(plaats, lengte)
                                  .insert(qsizetype(sizeof(ClsBestandHeader)) + 3 * persoon.lengte,
                                          QByteArray(persoon.lengte, '\0'))));
    ASSERT_TRUE(boom.open());
    EXPECT_FALSE(Database->onvolledig || Database->isGewijzigd());
    EXPECT_EQ(alles(), heel);
    ClsPersoonRecord leeg;
    EXPECT_EQ(Database->personen.leesRecordUitDataBestand(leeg, 3), lrVerwijderd);
}

// The checksums tell when they are damaged themselves, and of the properties.
TEST_F(Schadetest, InDeKeursommenEnDeEigenschappen)
{
    NsEigenschappen::waarden.Files = u"/foto's"_s;
    EXPECT_TRUE(Database->bewaar());
    boom.sluit();
    const QByteArray goed = lees(boom.pad);
    const auto [plaats, lengte] = deelIn(goed, keursomnaam);
    // Flips one bit at places 0, 67, 134 and so on, each time in a fresh copy. Damage to the
    // checksums alone must not make healthy records look damaged.
    for (qsizetype i = 0; i < lengte; i += 67) {
        QByteArray stuk = goed;
        stuk[plaats + i] = char(stuk[plaats + i] ^ 4);
        schrijf(boom.pad, stuk);
        ASSERT_TRUE(boom.open()) << i; // without a word
        EXPECT_FALSE(Database->onvolledig) << i;
        boom.sluit();
    }
    schrijf(boom.pad, metDeel(goed, u"file.ini"_s, {}));
    const Luisteraar luisteraar;
    ASSERT_TRUE(boom.open());
    EXPECT_TRUE(luisteraar.gezien.contains(u"Eigenschappen")) << luisteraar.gezien.toStdString();
    EXPECT_TRUE(Database->onvolledig);
}

// A damaged tree that is only looked at leaves nothing behind, however often.
TEST_F(Schadetest, KijkenLaatNietsAchter)
{
    boom.sluit();
    const QByteArray goed = lees(boom.pad);
    QByteArray stuk = goed;
    // Each step works on the result of the last, so both files end up empty.
    for (const eKwistelbestand soort : {kbPlaats, kbGeboorteIndex})
        stuk = metDeel(stuk, opgeslagenNaam(bestandsoort(soort)), {});
    schrijf(boom.pad, stuk);
    for (int keer = 0; keer < 3; ++keer) {
        const Luisteraar luisteraar;
        ASSERT_TRUE(boom.open());
        EXPECT_TRUE(Database->onvolledig);
        EXPECT_FALSE(Database->isGewijzigd());
        boom.sluit();
        // Looks after closing, and at hidden folders too. The damaged file stays in place, so
        // every round meets the same damage.
        EXPECT_TRUE(QDir(testmap()).entryList({u"*0xB7C3E350*"_s}, QDir::Dirs | QDir::Hidden).isEmpty()) << keer;
    }
}

// Work that can't be used after a crash becomes a tree of its own, and the message names it.
TEST_F(Schadetest, WatTerzijdeGaatIsTeOpenen)
{
    boom.persoon(u"Nieuw"_s);
    boom.valUit();
    const QString voornamen = NsBestand::deelbestand(boom.werkmap() + u"/Familie"_s, kbVoornaam);
    // With the first names zeroed the work since the last save can't be used. The reference
    // picture wasn't taken again, so it is still the one without the new person.
    schrijf(voornamen, QByteArray(lees(voornamen).size(), '\0'));
    QString pad;
    {
        const Luisteraar luisteraar;
        ASSERT_TRUE(boom.open());
        EXPECT_EQ(alles(), heel); // the last save
        const QStringList mappen = QDir(testmap()).entryList({u"*_herstel_*"_s}, QDir::Dirs | QDir::Hidden);
        ASSERT_EQ(mappen.size(), 1);
        pad = testmap() + mappen.constFirst() + u"/Familie.kwsb"_s;
        EXPECT_TRUE(luisteraar.gezien.contains(pad)) << luisteraar.gezien.toStdString();
        boom.sluit();
    }
    const Luisteraar luisteraar; // it is damaged
    Database = new ClsDatabase(pad);
    ASSERT_TRUE(Database->openStamboombestand());
    // The eight of the last save and the one added before the crash: the work put aside keeps its
    // new person.
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 9);
    boom.sluit();
}

// A program that synchronises folders puts an older file back in the work folder of the open tree.
TEST_F(Schadetest, EenVervangenRecordbestandTerwijlDeBoomOpenIs)
{
    // Read before the person and birth are added, so these bytes really are older than what the
    // tree holds.
    std::map<QString, QByteArray> ouder;
    for (const auto& [soort, bestand] : Database->bestanden)
        ouder[bestand->bestandspad] = lees(bestand->bestandspad);
    const auto id = boom.persoon(u"Nieuw"_s, u"Nieuw"_s);
    Database->voegGeboorteToe(ClsGeboorteRecord(id));
    heel = alles();
    for (const bool evenLang : {false, true}) {
        for (const auto& [pad, bytes] : ouder) {
            QByteArray vreemd = bytes;
            // The second time the strange content has the length of the current file, so that size
            // alone can't give it away.
            if (evenLang)
                vreemd = QByteArray(lees(pad).size(), 'x');
            Bestandssysteem::vervangBestand(pad, vreemd);
        }
        EXPECT_TRUE(Database->bewaarAls(testmap() + u"kopie.kwsb"_s));
        boom.heropen();
        EXPECT_EQ(alles(), heel);
    }
}

// The other partner may never have been known.
TEST_F(Schadetest, RelatieMetEenOnbekendePartnerBlijftNaEenCrash)
{
    ClsRelatieRecord relatie(77);
    // The other partner is left as a new record has it, which must not be taken for a lost person.
    relatie.persoon1 = 1;
    EXPECT_TRUE(Database->voegRelatieToe(relatie, false));
    boom.valUit();
    ASSERT_TRUE(boom.open());
    EXPECT_GE(Database->relatieIndex.zoekPositie(ClsRelatieIndexRecord(77)), 0);
}

TEST(Schade, EchteStambomenVanEenEerdereVersieOpenenZonderMelding)
{
    const QDir map(mapMetEchteBestanden());
    // Without royal92.ged in the folder the list is empty and the test passes without doing
    // anything.
    for (const QString& naam : map.exists(u"royal92.ged"_s) ? map.entryList({u"*.ged"_s}) : QStringList()) {
        const QString pad = testmap() + naam + u".kwsb"_s;
        GedcomImport invoer;
        ASSERT_TRUE(invoer.lees(map.filePath(naam)) && invoer.naarNieuweStamboom(pad));
        const int aantal = Database->personenlijst.aantalPersonen();
        // Removes persons 2, 5, 8, 11, 14 and 17, so the file also holds what ordinary deletions
        // leave behind.
        for (std::uint32_t id = 2; id < 20; id += 3)
            Database->verwijderPersoon(Database->geefPersoon(id));
        const int over = Database->personenlijst.aantalPersonen();
        EXPECT_LT(over, aantal);
        EXPECT_TRUE(Database->bewaar());
        // Closes the tree before its file is rewritten. The global pointer is already null while
        // the destructor runs.
        delete std::exchange(Database, nullptr);
        schrijf(pad, zonderKeursommen(lees(pad)));
        Database = new ClsDatabase(pad);
        EXPECT_TRUE(Database->openStamboombestand());
        EXPECT_FALSE(Database->onvolledig || Database->isGewijzigd());
        EXPECT_EQ(Database->personenlijst.aantalPersonen(), over);
        delete std::exchange(Database, nullptr);
    }
}

// All that an import brings is new since the last save.
TEST(Schade, EenInvoerVoorEenCrashIsGeenSchade)
{
    const QDir map(mapMetEchteBestanden());
    QStringList bestanden{bontGedcombestand()};
    for (const QString& naam : map.exists(u"royal92.ged"_s) ? map.entryList({u"*.ged"_s}) : QStringList())
        bestanden << map.filePath(naam);
    for (const QString& bestand : bestanden) {
        Testboom boom(QFileInfo(bestand).baseName());
        GedcomImport invoer;
        // The import goes into the open tree and isn't saved, so after the crash everything has to
        // come from the work folder.
        ASSERT_TRUE(invoer.lees(bestand) && invoer.naarHuidigeStamboom());
        const int aantal = boom->personenlijst.aantalPersonen();
        boom.valUit();
        ASSERT_TRUE(boom.open()) << bestand.toStdString(); // an unexpected message fails the test
        EXPECT_FALSE(boom->onvolledig);
        EXPECT_EQ(boom->personenlijst.aantalPersonen(), aantal);
    }
}

// Whatever the disk refuses of an edit, the user hears why.
TEST(Schade, EenGeweigerdeWijzigingNoemtDeReden)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s), els = boom.persoon(u"Els"_s, {}, gsVrouw);
    // Each edit answers whether it succeeded, so that one loop can try them all.
    const std::pair<const char*, std::function<bool()>> wijzigingen[] = {
        {"a text", [&] { return boom->plaatsen.voegTekstToe(u"Delft"_s, true) != 0; }},
        {"a person", [&] { return boom->voegPersoonToe(ClsPersoon()) != 0; }},
        {"a changed person",
         [&] {
             ClsPersoon nieuw = boom->geefPersoon(jan);
             nieuw.overledenSet(1);
             return boom->schrijfPersoon(boom->geefPersoon(jan), nieuw, true);
         }},
        {"a first birth", [&] { return boom->schrijfGeboorte(ClsGeboorteRecord(jan)); }},
        {"a link",
         [&] {
             return boom->voegKoppelingToe({jan, els, ktPartner, 1});
         }},
        {"a fact",
         [&] {
             ClsFeitRecord feit;
             return boom->voegFeitToe(jan, itemPersoon, feit, false) != 0;
         }},
    };
    for (const auto& [naam, wijzig] : wijzigingen) {
        bool gelukt = false;
        // Lets the disk fill up later with each try, so the refusal meets each step of the edit in
        // turn. The loop ends when the edit succeeds.
        for (int na = 0; !gelukt; ++na) {
            Luisteraar gebruiker;
            const VollopendeSchijf schijf(na);
            try {
                gelukt = wijzig();
            } catch (const Exception& fout) {
                // The reason may come as a message or as an exception; both are put into the same
                // text.
                gebruiker.gezien += fout.Message;
            }
            // Works both ways: a failed edit has to end with the reason, and a successful one must
            // not mention it.
            EXPECT_EQ(gebruiker.gezien.endsWith(u"(de schijf is vol)"), !gelukt)
                << naam << ", after " << na << ": " << gebruiker.gezien.toStdString();
        }
    }
}
