// Backups, restoring them, and the conversion of older trees.
#include "database/conversie.h"
#include "database/nsEigenschappen.h"
#include "database/padmacros.h"
#include "database/vervanging.h"
#include "hulp/proefbestanden.h"
#include "hulp/volleboom.h"
#include "hulp/volleschijf.h"
#include "maintenance/clsConversieNaar8.h"
#include "maintenance/clsThreadVeiligheidskopie.h"
#include "maintenance/terugzetten.h"
#include "platform/bestandssysteem.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "platform/zipArchief.h"
#include "services/logboek.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsKwistelFolder.h"
#include "storage/clsDatabaseHeader.h"
#include "storage/nsDeelbestanden.h"
#include "storage/nsInpakken.h"
#include <QDirIterator>
#include <QScopedValueRollback>
#include <QtEndian>

using namespace Qt::StringLiterals;

namespace
{
using Bestanden = std::vector<std::pair<QString, QByteArray>>;

// Takes the bytes as UTF-16 in the machine's own byte order, two per character, so an odd last
// byte is dropped by the division. The QString copies them, and the array may go afterwards.
QString alsTekst(const QByteArray& utf16)
{
    return QString(reinterpret_cast<const QChar*>(utf16.constData()), utf16.size() / 2);
}

void schrijf(const QString& pad, const QByteArray& inhoud)
{
    // The folder has to be there before the file is put in it, so tests can name a path in a
    // folder that does not exist yet.
    Bestandssysteem::maakMappen(NsBestand::mapUitPad(pad));
    Bestandssysteem::vervangBestand(pad, inhoud);
}

// Maps each file below the folder to its content, under its path relative to it. The folder must
// end in a slash, or the keys would begin with one. Hidden files count, so forgotten leftovers
// show up in a comparison; empty folders don't. The map is sorted, which is why tests sort their
// expected names before comparing them with the keys.
QMap<QString, QByteArray> allesIn(const QString& map)
{
    QMap<QString, QByteArray> uit;
    for (QDirIterator loop(map, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); loop.hasNext();) {
        const QString pad = loop.next();
        uit[pad.mid(map.size())] = leesProefbytes(pad);
    }
    return uit;
}

// Gives the names in the order in which they stand in the archive. Tests compare that order too,
// so nothing is sorted here.
QStringList namenIn(const QString& archief)
{
    const ZipLezer zip(archief);
    QStringList namen;
    for (const ZipLezer::Ingang& ingang : zip.ingangen())
        namen << ingang.naam;
    return namen;
}

// Copies the object as it lies in memory, in the byte order of this machine. Meant for plain
// numbers and for arrays or records of them; a type holding pointers would give addresses instead
// of content.
template <class T> QByteArray bytes(const T& waarde)
{
    return {reinterpret_cast<const char*>(&waarde), sizeof waarde};
}

// The work under a disk that fails after so many changes. False: it had ended before that.
bool metStoring(bool stroomuitval, int na, const std::function<void()>& werk)
{
    // Messages are silenced while the disturbed work runs, as it depends on `na` which of them
    // would come. The old value returns on leaving, also when the work throws.
    const QScopedValueRollback stil(stilleModus, true);
    if (!stroomuitval) {
        const VollopendeSchijf schijf(na);
        werk();
        // Below zero means that the work wanted more changes than it was granted. Work that used
        // up exactly `na` of them was not disturbed, and ends the loop of the caller.
        return schijf.over < 0;
    }
    Stroomuitval stroom(na);
    // Set before the work starts, so that the cut also takes what was written but not yet flushed
    // to the disk. This is what makes the order of flushing and renaming matter.
    stroom.verliesWatNietVastligt();
    werk();
    return stroom.isUitgevallen();
}

// Gives each test a filled tree, a media folder and a path for the archive. The parameter chooses
// the disturbance: false for a disk that fills up, true for a power cut. GetParam may be called in
// the TEST_P tests alone; those with TEST_F share the fixture but have no parameter.
struct Kopie : testing::TestWithParam<bool> {
    Kopie()
    {
        Privacystatus::zet(pfsNietToepassen);
        Volleboom::vul(4);
        // Starts from a copy of the current values, so that replacing the whole set changes
        // nothing but the media folder.
        NsEigenschappen::Waarden waarden = NsEigenschappen::waarden;
        waarden.Files = media;
        NsEigenschappen::vervang(waarden);
        boom.heropen();
        Bestandssysteem::maakMappen(NsBestand::mapUitPad(archief));
    }
    // The converter is a global hook that maakVersie72 fills. Emptying it keeps a later test from
    // converting a tree without having asked for it.
    ~Kopie() override { converteerOudeStamboom = {}; }

    // Adds a picture to the tree under the path as it is stored, with backslashes. No file is made
    // or looked for, so a test can refer to one that doesn't exist. The number of the text serves
    // as the record's id as well, which saves the tests a numbering of their own.
    void voegMateriaalToe(const QString& opgeslagen)
    {
        ClsMateriaalRecord item;
        item.pad = item.id = boom->materiaalteksten.voegTekstToe(opgeslagen, true);
        boom->materiaal.voegNieuwRecordToeAanHetEindeVanHetDatabestand(item, true);
    }
    bool maak(bool metMateriaal = false, bool stop = false)
    {
        // Runs a backup to its end in three steps: wait for the thread, round off, and ask for the
        // outcome last. With `stop` the first report of progress already asks the thread to stop,
        // so the backup is broken off halfway.
        ClsThreadVeiligheidskopie thread(*boom, archief, metMateriaal);
        if (stop)
            thread.opVoortgang = [&](int, int) { thread.stop(); };
        thread.wacht();
        thread.rondAf();
        return thread.isGelukt();
    }
    // Builds an archive by hand, with the entries in the given order and under exactly the given
    // names. That allows archives that a backup wouldn't make: without a tree, with a damaged one,
    // or with names that point outside the folder.
    void maakVan(const Bestanden& inhoud) const
    {
        Bestandssysteem::maakMappen(NsBestand::mapUitPad(archief));
        ZipSchrijver zip(archief);
        for (const auto& [naam, gegevens] : inhoud)
            zip.voegToe(naam, gegevens, testwereld().tijd);
        zip.sluit();
    }
    // As the program does it. True when all is back.
    bool zetTerug(const QString& doel, const QString& materiaalmap = {}) const
    {
        // The last two values say what has to come back: the tree, and the pictures. Here the tree
        // always does, and the pictures when a folder for them is given.
        Terugzetting opdracht{archief, doel, materiaalmap, true, !materiaalmap.isEmpty()};
        try {
            // The order counts: whether it can be done at all, then the room, and only then the
            // work. A check that says no keeps the following steps from running. An empty result
            // means that nothing was left behind.
            return kanTerugzetten(opdracht) && ruimteVoorTerugzetten(opdracht) &&
                   veiligheidskopieTerugzetten(opdracht).isEmpty();
        } catch (const Exception& fout) {
            meldTerugzettenMislukt(fout.Message);
            return false;
        }
    }
    // Closes the tree and rewrites its file as version 7.2 had it; the parts named in `anders` get that content.
    void maakVersie72(const QMap<QString, QByteArray>& anders = {})
    {
        // Both parts begin with 20 zero bytes as their header, and the records follow directly
        // after it. The records are gathered while the tree is still open, as they can't be read
        // from it once it is closed.
        QMap<QString, QByteArray> delen = {{u"file_ma.kwr"_s, QByteArray(20, 0)},
                                           {u"file_makp.kwr"_s, QByteArray(20, 0)}};
        for (std::uint32_t i = 0; i < boom->materiaal.aantalRecords(); ++i) {
            ClsMateriaalRecord r;
            boom->materiaal.leesRecordUitDataBestand(r, i);
            // A record is eight numbers of 32 bits, 32 bytes in all. Of the fifth only the lowest
            // bit carries `publiceren`: 1 becomes 0xFF and 0 becomes 0xFE. The other bits are set
            // on purpose, so a converter that takes the number as a whole gets it wrong.
            delen[u"file_ma.kwr"_s] += bytes(
                std::array<std::uint32_t, 8>{0, r.id, r.pad, r.omschrijving, 0xFEu | r.publiceren, r.type, 99, i});
        }
        for (const ClsMateriaalJoinRecord& k : boom->materiaalkoppelingen.leesAlle())
            delen[u"file_makp.kwr"_s] += bytes(k).left(24) + bytes(0xFEu | k.publiceren);
        // Comes after the parts built above, so that content given by the test replaces them under
        // the same name.
        delen.insert(anders);
        boom.sluit();
        const QByteArray nu = leesProefbytes(boom.pad);
        // The header stays as it is, apart from the first four bytes, which tell the layouts
        // apart.
        QByteArray oud = bytes(ClsDatabaseHeader::magicUtf16Namen) + nu.mid(4, sizeof(ClsDatabaseHeader) - 4);
        // Walks along the parts behind the header. Each has the number of characters of its name,
        // the name in UTF-16, the length of its content and the content. For file_sp.kwr, 11
        // characters, the content starts 4 + 22 + 4 = 30 bytes after the start of the part.
        for (qsizetype plaats = oud.size(); plaats < nu.size();) {
            // Includes the four bytes of the count, so that the name can be copied to the new file
            // in one go; the lookup below skips them.
            const QByteArray naam = nu.mid(plaats, 4 + 2 * qFromLittleEndian<quint32>(nu.data() + plaats));
            const auto lengte = qFromLittleEndian<quint32>(nu.data() + plaats + naam.size());
            // A part that has no replacement keeps its present content.
            const QByteArray inhoud = delen.value(alsTekst(naam.mid(4)), nu.mid(plaats + naam.size() + 4, lengte));
            oud += naam + bytes(quint32(inhoud.size())) + inhoud;
            // Steps on by the length in the present file, not by that of the replacement, as the
            // walk goes through `nu`.
            plaats += naam.size() + 4 + lengte;
        }
        schrijf(boom.pad, oud);
        // Set last, so that the next time the tree is opened it meets the old layout with a
        // converter at hand.
        converteerOudeStamboom = [](const QString& pad) { return ClsConversieNaar8(pad, nullptr).Execute(); };
    }

    // Must stay above the paths, since members are initialised in the order of their declaration
    // and `basis` is made from boom.pad.
    Testboom boom;
    const QString basis = NsBestand::zonderExtensie(boom.pad), media = testmap() + u"media/"_s,
                  archief = testmap() + u"kopie/Familie.kwx"_s;
};
INSTANTIATE_TEST_SUITE_P(StroomOfRuimte, Kopie, testing::Bool());
} // namespace

TEST_F(Kopie, DezelfdeBoomKomtTerugMetZijnMateriaal)
{
    const QString beeld = Volleboom::beeld();
    // Names as the tree stores them. Some are awkward on purpose: an apostrophe and accents, a
    // folder Genealogie, and a .kwsb and a .log that could be taken for the tree and the log of
    // the archive itself.
    const QStringList binnen = {u"foto's\\één.jpg"_s, u"Genealogie\\akte.jpg"_s, u"ander.kwsb"_s, u"Familie.log"_s};
    // Each file holds its own stored name, so a mix-up of two files shows in the content. The last
    // one lands beside the media folder, not in it.
    for (const QString& naam : binnen + QStringList{u"..\\buiten.jpg"_s})
        schrijf(QDir::cleanPath(media + QString(naam).replace(u'\\', u'/')), naam.toUtf8());
    schrijf(media + u"macro.jpg"_s, "macro");
    // The first name is added twice and may appear in the archive once. For weg.jpg there is no
    // file, which gives the message expected below, and the backup still succeeds.
    for (const QString& naam :
         binnen + QStringList{binnen[0], u"..\\buiten.jpg"_s, u"weg.jpg"_s, u"$MATERIAAL\\macro.jpg"_s})
        voegMateriaalToe(naam);
    Logboek::schrijfLogregel(u"van voor de kopie"_s);
    meldingscript().verwacht(u"weg.jpg is niet gevonden"_s);
    ASSERT_TRUE(maak(true));
    // The pictures come first, sorted by name, then the tree and its log. Names that could pass
    // for a tree, a log or the folder Genealogie get ".\" in front. The picture from outside the
    // media folder moves to Elders, with "_" in place of "..".
    EXPECT_EQ(namenIn(archief), (QStringList{u".\\Familie.log"_s, u".\\Genealogie\\akte.jpg"_s, u".\\ander.kwsb"_s,
                                             u"Elders\\_\\buiten.jpg"_s, binnen[0], u"macro.jpg"_s, u"Familie.kwsb"_s,
                                             u"Familie.log"_s}));
    boom.sluit();
    // After the backup the log opens with the line about that backup and a new start line. The
    // line written before the backup has to come back out of the archive, as is checked in
    // stam.log further on.
    const QStringList log = alsTekst(leesProefbytes(basis + u".log"_s)).split(u"\r\n"_s);
    EXPECT_TRUE(log[0].endsWith(u"Handmatige veiligheidskopie maken gereed") && log[1].contains(u"START LOG STAMBOOM"));

    const QString map = testmap() + u"elders/"_s;
    // Files of someone else, with the names that the tree and log have inside the archive. The
    // restored ones go by the name stam, so these two must keep their content.
    schrijf(map + u"Familie.kwsb"_s, "van een ander");
    schrijf(map + u"Familie.log"_s, "ook");
    const Terugzetting opdracht{archief, map + u"stam.kwsb"_s, map + u"M/"_s, true, true};
    ASSERT_TRUE(zetTerug(opdracht.stamboompad, opdracht.materiaalmap));
    // Expected are the files of the media folder under their own names, without the ".\" of the
    // archive, plus the picture from outside in its new place.
    auto terug = allesIn(media);
    terug[u"Elders/_/buiten.jpg"_s] = "..\\buiten.jpg";
    EXPECT_EQ(allesIn(opdracht.materiaalmap), terug);
    EXPECT_EQ(leesProefbytes(map + u"Familie.kwsb"_s) + leesProefbytes(map + u"Familie.log"_s), "van een anderook");
    EXPECT_TRUE(alsTekst(leesProefbytes(map + u"stam.log"_s)).contains(u"van voor de kopie"));
    // Two files of the other, stam.kwsb, stam.log and the folder M: five, so no work folder or
    // half-written file was left.
    EXPECT_EQ(Bestandssysteem::inhoudVanMap(map).size(), 5u);
    Database = new ClsDatabase(opdracht.stamboompad);
    ASSERT_TRUE(Database->openStamboombestand());
    EXPECT_EQ(Volleboom::beeld(), beeld);
    // With the two choices left out the folder in the request is not taken over as the media
    // folder. With both set, as in the second call, it is.
    EXPECT_TRUE(bewaarTeruggezet(*Database, {archief, opdracht.stamboompad, u"/niet/gekozen/"_s}));
    EXPECT_EQ(NsEigenschappen::waarden.Files, media);
    EXPECT_TRUE(bewaarTeruggezet(*Database, opdracht));
    EXPECT_EQ(NsEigenschappen::waarden.Files, opdracht.materiaalmap);
}

TEST_F(Kopie, AlleenHetMateriaalTerugLaatDeOpenBoomStaan)
{
    schrijf(media + u"map/foto.jpg"_s, "uit de kopie");
    schrijf(media + u"foto.png"_s, "nog een");
    voegMateriaalToe(u"map\\foto.jpg"_s);
    voegMateriaalToe(u"foto.png"_s);
    // The four come with the tree that the fixture fills; the two pictures added here do exist.
    meldingscript().verwacht(u"zonder de volgende bestanden: (4)"_s);
    ASSERT_TRUE(maak(true));
    // Makes the tree newer than the archive. If bringing back the pictures touched the tree, this
    // person would be lost and the comparison with `bewaard` would fail.
    boom.persoon(u"Later"_s);
    ASSERT_TRUE(boom->bewaar());
    const QByteArray bewaard = leesProefbytes(boom.pad);
    schrijf(media + u"map/foto.jpg"_s, "verknoeid");
    // Not the tree, only the pictures. That is why this may run while the tree is open.
    Terugzetting opdracht{archief, boom.pad, media, false, true};
    ASSERT_TRUE(kanTerugzetten(opdracht) && ruimteVoorTerugzetten(opdracht));
    // The picture on disk differs from the one in the archive, so it is kept and the other comes
    // beside it as foto_2.jpg. foto.png is the same in both and gets no second copy.
    meldingscript().verwacht(u"foto_2.jpg"_s);
    EXPECT_TRUE(veiligheidskopieTerugzetten(opdracht).isEmpty());
    EXPECT_EQ(allesIn(media), (QMap<QString, QByteArray>{{u"foto.png"_s, "nog een"},
                                                         {u"map/foto.jpg"_s, "verknoeid"},
                                                         {u"map/foto_2.jpg"_s, "uit de kopie"}}));
    EXPECT_TRUE(leesProefbytes(boom.pad) == bewaard && Logboek::isOpen());
    // The stored paths of this test's own pictures, in the order of the list. Those the fixture
    // put in the tree are filtered out by their names.
    const auto paden = [&] {
        QStringList uit;
        for (const ClsMateriaalRecord* item : boom->materiaallijst)
            if (const QString pad = boom->materiaalteksten.leesTekst(item->pad); pad.contains(u"foto"))
                uit << pad;
        return uit.join(u' ');
    };
    boom.heropen();
    // Follows the restoring, and changes stored paths only where a picture was missing. Here both
    // files still exist at their paths, so foto_2.jpg is not linked, even though foto.jpg has
    // other content now.
    geefTerugWatOntbrak(*boom, opdracht);
    EXPECT_EQ(paden(), u"map\\foto.jpg foto.png"_s) << "its own picture is there";

    // On a new computer the latest backup had no pictures. They come from an older one, beside those of another tree.
    ASSERT_TRUE(QDir(media).removeRecursively());
    opdracht.materiaalmap = testmap() + u"nieuw/"_s;
    // The new folder already has a foto.jpg, of another tree. The restored one becomes foto_2.jpg,
    // and now the stored path must follow it, or the tree would show the stranger's picture.
    schrijf(opdracht.materiaalmap + u"map/foto.jpg"_s, "van een ander");
    meldingscript().verwacht(u"foto_2.jpg"_s);
    EXPECT_TRUE(veiligheidskopieTerugzetten(opdracht).isEmpty());
    geefTerugWatOntbrak(*boom, opdracht);
    EXPECT_EQ(NsEigenschappen::waarden.Files, opdracht.materiaalmap);
    EXPECT_EQ(paden(), u"map\\foto_2.jpg foto.png"_s);
    // Later one is deleted by mistake, and comes back in another folder.
    Bestandssysteem::verwijder(opdracht.materiaalmap + u"foto.png"_s);
    opdracht.materiaalmap = testmap() + u"elders/"_s;
    EXPECT_TRUE(ruimteVoorTerugzetten(opdracht));
    EXPECT_TRUE(veiligheidskopieTerugzetten(opdracht).isEmpty());
    geefTerugWatOntbrak(*boom, opdracht);
    // The media folder is still `nieuw`, where foto_2.jpg was not lost, so that path stays. Only
    // foto.png was missing, and it now points to the new place, relative to the media folder.
    EXPECT_EQ(paden(), u"map\\foto_2.jpg ..\\elders\\foto.png"_s);
}

TEST_F(Kopie, RuimteStopEnEenOntbrekendLog)
{
    // Three sizes against 1100 bytes of room: the 1000 bytes of `a` go along, and after that
    // neither the single byte of `b` nor the empty `c` does.
    for (const auto& [naam, grootte] : {std::pair{u"a"_s, 1000}, {u"b"_s, 1}, {u"c"_s, 0}}) {
        schrijf(media + naam, QByteArray(grootte, 'x'));
        voegMateriaalToe(naam);
    }
    testwereld().ruimte = 1100;
    meldingscript().verwacht(u"te weinig ruimte om al het materiaal"_s);
    // A missing log must not stop the backup. The archive then simply has none.
    Bestandssysteem::verwijder(basis + u".log"_s);
    EXPECT_TRUE(maak(true));
    EXPECT_EQ(namenIn(archief), (QStringList{u"a"_s, u"Familie.kwsb"_s}));

    // A backup that is stopped and one of a damaged tree must both leave the folder as it was,
    // without a half-made archive in it.
    const auto voor = allesIn(testmap() + u"kopie/"_s);
    EXPECT_FALSE(maak(false, true));
    // The file loses its last 30 bytes while the tree is open, so the backup has to find the
    // damage in the file itself.
    schrijf(boom.pad, leesProefbytes(boom.pad).chopped(30));
    meldingscript().verwacht(u"ontbreekt of is beschadigd"_s);
    EXPECT_FALSE(maak());
    EXPECT_EQ(allesIn(testmap() + u"kopie/"_s), voor);
    EXPECT_TRUE(Logboek::isOpen());
    Bestandssysteem::verwijder(archief); // as on closing, when a new archive makes the oldest go
    meldingscript().verwacht(u"ontbreekt of is beschadigd"_s);
    EXPECT_FALSE(maak());

    // Four megabytes are wanted on top of the size itself: 1 gives 5 in the message and 4 gives 8.
    // With 3 free, the first would just fit and may go on after the question; the second wouldn't
    // fit and is refused.
    constexpr qint64 mb = 1 << 20;
    testwereld().ruimte = 3 * mb;
    meldingscript().verwacht(u"namelijk minimaal 5 Mb"_s, 6);
    EXPECT_TRUE(schijfruimteVoorTerugzetten(media, mb));
    meldingscript().verwacht(u"een schijf met minimaal 8 Mb"_s);
    EXPECT_FALSE(schijfruimteVoorTerugzetten(media, 4 * mb));
}

// A picture with a whole path goes along and comes back, and an archive that has it never gives way to one without.
TEST_F(Kopie, EenVollereKopieBlijftStaan)
{
    // The picture lies outside the media folder and is stored with its whole path.
    const QString foto = testmap() + u"album/oma.jpg"_s, map = NsBestand::mapUitPad(archief);
    schrijf(foto, "oma");
    voegMateriaalToe(foto);
    ASSERT_TRUE(boom->bewaar());
    meldingscript().verwacht(u"zonder de volgende bestanden: (4)"_s);
    ASSERT_TRUE(maak(true));
    const QByteArray vol = leesProefbytes(archief);

    // Without the file the next backup is poorer than the one that is there, so it must get a name
    // of its own. A second poorer one may not replace the first either, hence the "_2".
    Bestandssysteem::verwijder(foto);
    meldingscript().verwacht(u"Familie onvolledig.kwx"_s);
    EXPECT_TRUE(maak(true));
    meldingscript().verwacht(u"Familie onvolledig_2.kwx"_s);
    EXPECT_TRUE(maak()); // a new computer leaves the media out, until the user wants them
    // A tree marked as incomplete gets yet another name, so that it can't be confused with a
    // backup that merely lacks pictures.
    boom->onvolledig = true;
    meldingscript().verwacht(u"Familie beschadigd.kwx"_s);
    EXPECT_TRUE(maak());
    boom->onvolledig = false;
    EXPECT_TRUE(leesProefbytes(archief) == vol);
    EXPECT_EQ(allesIn(map).keys(), (QStringList{u"Familie beschadigd.kwx"_s, u"Familie onvolledig.kwx"_s,
                                                u"Familie onvolledig_2.kwx"_s, u"Familie.kwx"_s}));

    boom.sluit();
    Terugzetting opdracht{archief, testmap() + u"stam.kwsb"_s, testmap() + u"M/"_s, true, true};
    ASSERT_TRUE(ruimteVoorTerugzetten(opdracht) && veiligheidskopieTerugzetten(opdracht).isEmpty());
    Database = new ClsDatabase(opdracht.stamboompad);
    ASSERT_TRUE(Database->openStamboombestand() && bewaarTeruggezet(*Database, opdracht));
    // Collects the pictures whose stored path leads to a file. The original was deleted above, so
    // "oma" can only come from the restored folder, which proves that the whole path was adapted.
    // The four without a file are skipped.
    QByteArrayList gevonden;
    for (const ClsMateriaalRecord* item : Database->materiaallijst)
        if (const QString pad = materiaalpad(Database->materiaalteksten.leesTekst(item->pad)); QFile::exists(pad))
            gevonden << leesProefbytes(pad);
    EXPECT_EQ(gevonden, QByteArrayList{"oma"});
}

TEST_F(Kopie, DeKopieVanEenAndereStamboomBlijftStaan)
{
    QByteArray ander = leesProefbytes(boom.pad);
    // Changing one bit of the identification makes this another tree, while the name and all the
    // rest stay the same.
    ander[offsetof(ClsDatabaseHeader, stamboomGuid)] ^= 1;
    maakVan({{u"Familie.kwsb"_s, ander}, {u"foto.jpg"_s, "foto"}});
    const QByteArray vorige = leesProefbytes(archief);
    const QString map = NsKwistelFolder::geefStambomenFolder();
    // The proposal depends on what is already there. Without a file the name is free; with the
    // same tree it may be used again; with another tree under that name a number is added.
    EXPECT_EQ(voorgesteldeStamboom(archief), map + u"Familie.kwsb"_s);
    schrijf(map + u"Familie.kwsb"_s, ander);
    EXPECT_EQ(voorgesteldeStamboom(archief), map + u"Familie.kwsb"_s) << "an older backup of that very tree";
    schrijf(map + u"Familie.kwsb"_s, leesProefbytes(boom.pad));
    EXPECT_EQ(voorgesteldeStamboom(archief), map + u"Familie_2.kwsb"_s);
    // The archive belongs to another tree of the same name, so the new one goes beside it as
    // Familie_2.kwx and the old one stays byte for byte.
    meldingscript().verwacht(u"van een andere stamboom"_s);
    EXPECT_TRUE(maak());
    EXPECT_TRUE(leesProefbytes(archief) == vorige);
    EXPECT_EQ(allesIn(NsBestand::mapUitPad(archief)).keys(), (QStringList{u"Familie.kwx"_s, u"Familie_2.kwx"_s}));
}

TEST_F(Kopie, EenOudArchiefNoemtDeMateriaalmap)
{
    voegMateriaalToe(u"$MATERIAAL\\oma.jpg"_s);
    ASSERT_TRUE(boom->bewaar());
    // In this older form the entry itself carries $MATERIAAL; a backup made now leaves it out, as
    // with macro.jpg in the first test. The stored path has to lead to the restored file all the
    // same.
    maakVan({{u"Familie.kwsb"_s, leesProefbytes(boom.pad)}, {u"$MATERIAAL\\oma.jpg"_s, "oma"}});
    boom.sluit();
    Terugzetting opdracht{archief, testmap() + u"stam.kwsb"_s, testmap() + u"M/"_s, true, true};
    ASSERT_TRUE(ruimteVoorTerugzetten(opdracht) && veiligheidskopieTerugzetten(opdracht).isEmpty());
    Database = new ClsDatabase(opdracht.stamboompad);
    ASSERT_TRUE(Database->openStamboombestand() && bewaarTeruggezet(*Database, opdracht));
    EXPECT_EQ(leesProefbytes(materiaalpad(u"$MATERIAAL\\oma.jpg"_s)), "oma");
}

// It is left out and named, and the rest goes along.
TEST_F(Kopie, EenFotoZonderRechtenKostDeKopieNiet)
{
    struct ZonderRechten : Testwereld {
        int openBestand(const QByteArray& pad, int vlaggen, int rechten) override
        {
            // Set in advance for the refused file, as callers read the reason from errno. For
            // other files it does no harm: errno has a meaning only after a failure, and a failing
            // call sets it itself.
            errno = EACCES;
            return pad.endsWith("dicht.jpg") ? -1 : Testwereld::openBestand(pad, vlaggen, rechten);
        }
    } wereld;
    for (const QString& naam : {u"dicht.jpg"_s, u"open.jpg"_s}) {
        schrijf(media + naam, "x");
        voegMateriaalToe(naam);
    }
    // Takes over the state of the present test world, such as its clock and free room, so that the
    // refusal is the only difference. The exchange is declared after `wereld` and so ends before
    // it.
    static_cast<Testwereld&>(wereld) = testwereld();
    const Buitenwereldwissel wissel(wereld);
    meldingscript().verwacht(u"dicht.jpg (geen toegang)"_s);
    EXPECT_TRUE(maak(true));
    EXPECT_EQ(namenIn(archief), (QStringList{u"open.jpg"_s, u"Familie.kwsb"_s, u"Familie.log"_s}));
}

// Who reads that his backup is damaged may throw it away.
TEST_F(Kopie, EenVolleSchijfIsGeenBeschadigdeKopie)
{
    ASSERT_TRUE(maak());
    boom.sluit();
    const auto voor = allesIn(testmap());
    // Room for 3 MB. The user is asked first and goes on, and then the room does run out. The
    // message must speak of room, not of damage, and the whole test folder must be as it was
    // before.
    testwereld().ruimte = 3 << 20;
    meldingscript().verwacht(u"De veiligheidskopie toch op"_s, 6);
    meldingscript().verwacht(u"onvoldoende ruimte om stamboom"_s);
    EXPECT_FALSE(zetTerug(boom.pad));
    EXPECT_TRUE(allesIn(testmap()) == voor);
}

TEST_F(Kopie, EenSlechtArchiefRaaktNietsAan)
{
    boom.sluit();
    const QByteArray heel = leesProefbytes(boom.pad);
    // One failed attempt: the message must come, and afterwards the test folder, archive and
    // pictures included, must equal what it was. That also shows up any work folder left behind.
    const auto faalt = [&](const QString& melding = u"is niet gelukt"_s) {
        const auto voor = allesIn(testmap());
        meldingscript().verwacht(melding);
        EXPECT_FALSE(zetTerug(boom.pad, media));
        EXPECT_TRUE(allesIn(testmap()) == voor);
    };
    // Something that is no tree, a tree without its last 30 bytes, and one of the right length
    // with other first bytes. A picture stands before the tree each time, and must not be put back
    // when the tree is no good.
    for (const QByteArray& inhoud : {QByteArray("geen stamboom"), heel.chopped(30), "\xFF\xFF\xFF\xFF" + heel.mid(4)}) {
        maakVan({{u"foto.jpg"_s, "x"}, {u"Familie.kwsb"_s, inhoud}, {u"Familie.log"_s, "x"}});
        faalt();
    }
    maakVan({{u"foto.jpg"_s, "x"}});
    faalt(u"bevat geen stamboom"_s);
    maakVan({{u"Familie.kwsb"_s, heel}, {u"Genealogie/diep/x.sp"_s, "x"}});
    faalt(u"Kwistel 6"_s);

    maakVan({{u"Familie.kwsb"_s, heel}});
    const QByteArray goed = leesProefbytes(archief);
    // Places of the unpacked size in the zip format: byte 22 of the header before an entry and
    // byte 24 of its line in the list at the end.
    constexpr qsizetype grootteInKop = 22, grootteInLijst = 24;
    // Writes the same false size in both places, so that they agree with each other and only the
    // content contradicts them. The first header is at the start of the file, and with a single
    // entry the last line of the list is its own.
    const auto metGrootte = [&](quint32 grootte) {
        return QByteArray(goed)
            .replace(grootteInKop, 4, bytes(grootte))
            .replace(goed.lastIndexOf("PK\1\2") + grootteInLijst, 4, bytes(grootte));
    };
    // In turn: the end of the list is gone, bytes within the packed tree are altered, the stated
    // size is too small, it is one too large, and the archive is empty.
    for (const QByteArray& stuk : {goed.chopped(30), QByteArray(goed).replace(200, 4, "stuk"), metGrootte(10),
                                   metGrootte(quint32(heel.size() + 1)), QByteArray()}) {
        schrijf(archief, stuk);
        faalt();
    }
    // Almost 4 GB by its own account, with 1 GB free. This has to be refused for lack of room,
    // before anything is unpacked.
    schrijf(archief, metGrootte(0xFFFFFFF0));
    testwereld().ruimte = 1 << 30;
    faalt(u"onvoldoende ruimte"_s);
    schrijf(archief, goed);
    // The archive is whole again here; what stands in the way now is that the tree to be replaced
    // is open.
    ASSERT_TRUE(boom.open());
    faalt(u"is momenteel geopend"_s);
}

// Each of these trees has the right lengths everywhere, and can't be opened.
TEST_F(Kopie, EenBoomDieNietOpentVervangtGeenAndere)
{
    boom.sluit();
    const QByteArray heel = leesProefbytes(boom.pad);
    const auto utf16 = [](const QString& text) {
        return QByteArray(reinterpret_cast<const char*>(text.utf16()), text.size() * 2);
    };
    // The search finds the first character of the name, past its count. The 11 characters take 22
    // bytes and the length of the content 4, and there the content begins.
    const qsizetype naam = heel.indexOf(utf16(u"file_sp.kwr"_s)), inhoud = naam + 11 * 2 + 4;
    // First "file_" becomes "../..": five characters for five, so the lengths still fit, but the
    // name leads out of the folder. Then 100 bytes of records behind the 20 of the part's header
    // become zero.
    for (const QByteArray& slecht : {QByteArray(heel).replace(naam, 10, utf16(u"../.."_s)),
                                     QByteArray(heel).replace(inhoud + 20, 100, QByteArray(100, 0))}) {
        maakVan({{u"Familie.kwsb"_s, slecht}});
        const auto voor = allesIn(testmap());
        meldingscript().verwacht(u"beschadigd"_s);
        EXPECT_FALSE(zetTerug(boom.pad));
        EXPECT_TRUE(allesIn(testmap()) == voor);
    }
}

// A stick that was pulled out.
TEST_F(Kopie, EenMapDieWegIsKomtNietTerug)
{
    const QString map = NsBestand::mapUitPad(archief);
    // The folder must not be made anew: on a stick that is gone that would put the backup
    // somewhere on the computer's own disk.
    ASSERT_TRUE(Bestandssysteem::verwijderMap(map));
    meldingscript().verwacht(u"De map bestaat niet"_s);
    EXPECT_FALSE(maak());
    EXPECT_FALSE(Bestandssysteem::mapBestaat(map));
}

TEST_F(Kopie, RestenVanEenGedoodProgrammaGaanWeg)
{
    const QString begin = testmap() + u"_0xB7C3E350_"_s;
    // Two kinds of remains that may go: a work folder of a restoring, and one of a conversion that
    // was already renamed for removal.
    const QStringList weg = {begin + u"Oom - terugzetten"_s, testmap() + u"_weg_0xB7C3E350_Oom - conversie vs8"_s},
                      blijft = {begin + u"Tante - terugzetten"_s, begin + u"Bezig - terugzetten"_s, begin + u"Oom"_s};
    for (const QString& map : weg + blijft)
        schrijf(map + u"/Oom_sp.kwr"_s, "x");
    schrijf(testmap() + u"Tante - terugzetten.kwsb"_s, "somebody's tree");
    schrijf(archief + u"~nieuw"_s, "x");
    // Holds the folder for the rest of the test, as a running program would. Letting it go before
    // the cleaning would make that folder count as left over.
    ClsWerkmap bezig(blijft[1]);
    ASSERT_TRUE(bezig.neem());
    {
        // While something has the half-made archive open for writing it must stay. After this
        // block closes it, the same cleaning has to remove it.
        const Bestandsstroom wordtGeschreven(archief + u"~nieuw"_s, Bestandsstroom::schrijven);
        ruimRestenOp(NsBestand::mapUitPad(archief));
        EXPECT_TRUE(Bestandssysteem::bestaat(archief + u"~nieuw"_s));
    }
    ruimRestenOp(testmap());
    ruimRestenOp(NsBestand::mapUitPad(archief));
    EXPECT_FALSE(Bestandssysteem::bestaat(archief + u"~nieuw"_s));
    for (const QString& map : weg)
        EXPECT_FALSE(Bestandssysteem::mapBestaat(map)) << map.toStdString();
    for (const QString& map : blijft)
        EXPECT_TRUE(Bestandssysteem::mapBestaat(map)) << map.toStdString();
}

TEST_F(Kopie, VijandigeNamenBlijvenBinnen)
{
    boom.sluit();
    const QString map = testmap() + u"doel/"_s;
    schrijf(map + u"Ander.kwsb"_s, "blijft");
    schrijf(map + u"Ander.log"_s, "blijft");
    // A link within the target folder that leads back out of it. An entry below `uitweg` looks
    // harmless by its name, but would be written in the test folder itself.
    QFile::link(testmap(), map + u"uitweg"_s);
    // Names that go up, start at the root, pass through the link, hit existing files by a detour
    // or use the program's own work folder, with a good picture and a good tree among them. The
    // last entry is turned into a link below.
    maakVan({{u"..\\x.jpg"_s, "x"},
             {testmap() + u"y.jpg"_s, "x"},
             {u"uitweg/z.jpg"_s, "x"},
             {u"./Ander.kwsb"_s, "x"},
             {u"Ander.kwsb/."_s, "x"},
             {u"./Ander.log"_s, "x"},
             {u"_0xB7C3E350_Ander/Ander.ini"_s, "x"},
             {u"goed.jpg"_s, "x"},
             {u"Familie.kwsb"_s, leesProefbytes(boom.pad)},
             {u"Ander.kwsb"_s, "x"},
             {u"koppeling"_s, "/etc/passwd"}});
    QByteArray zip = leesProefbytes(archief);
    constexpr qsizetype attributenInLijst = 38;
    // The upper 16 bits of the attributes hold the Unix mode, and 0120777 is a symbolic link. The
    // search from the end finds the last entry, `koppeling`, whose content thus becomes the target
    // of the link.
    schrijf(archief, zip.replace(zip.lastIndexOf("PK\1\2") + attributenInLijst, 4, bytes(quint32(0120777u << 16))));
    const auto voor = allesIn(testmap());
    meldingscript().verwacht(u"Niet alle bestanden uit de veiligheidskopie zijn teruggezet. (6)"_s);
    EXPECT_FALSE(zetTerug(map + u"stam.kwsb"_s, map));
    auto na = allesIn(testmap());
    // The three that may arrive, the two named Ander beside the existing files. Each is taken out
    // of `na` as it is checked, just as the tree and its log are, so that what remains must equal
    // the situation before.
    for (const QString& naam : {u"goed.jpg"_s, u"Ander_2.kwsb"_s, u"Ander_2.log"_s})
        EXPECT_EQ(na.take(u"doel/"_s + naam), "x");
    EXPECT_TRUE(na.take(u"doel/stam.kwsb"_s) == leesProefbytes(boom.pad));
    // Each of the six in the message must also be in the log, so that the user can look up which
    // ones they were.
    EXPECT_EQ(alsTekst(na.take(u"doel/stam.log"_s)).count(u"[FOUT]"), 6);
    EXPECT_TRUE(na == voor);
}

TEST_F(Kopie, WatEenCrashAchterlietVerbergtDeKopieNiet)
{
    const QString beeld = Volleboom::beeld();
    ASSERT_TRUE(maak());
    boom.persoon(u"Niet bewaard"_s);
    // Leaves unsaved work behind, as a crash does. It must be put aside before the tree is
    // restored; otherwise opening would bring back the unsaved person instead of the tree from the
    // backup.
    boom.valUit();
    meldingscript().verwacht(u"De niet bewaarde wijzigingen staan in"_s);
    ASSERT_TRUE(zetTerug(boom.pad));
    ASSERT_TRUE(boom.open());
    EXPECT_EQ(Volleboom::beeld(), beeld);
}

TEST_F(Kopie, AlleenOudeAutomatischeKopieenVanDezeBoomVerdwijnen)
{
    PreferencesBackup.BackupMaximum = 2;
    const QString nieuwste = automatischeKopienaam(u"Familie"_s), map = NsBestand::mapUitPad(nieuwste);
    ASSERT_TRUE(maak());
    const QByteArray eigen = leesProefbytes(archief);
    QByteArray boombytes = leesProefbytes(boom.pad);
    // One was restored under its own name. This is what the user made of that tree, under the name that he was offered.
    maakVan({{u"Familie_202601040000.kwsb"_s, boombytes}, {u"foto.jpg"_s, "foto"}});
    const QByteArray vanTeruggezette = leesProefbytes(archief);
    boombytes[offsetof(ClsDatabaseHeader, stamboomGuid)] ^= 1;
    maakVan({{u"Familie.kwsb"_s, boombytes}}); // another tree of the same name
    const QByteArray ander = leesProefbytes(archief);
    // With a maximum of two, the new one and the latest of its own dated copies stay. The first
    // two go. The rest stay for various reasons: another tree, an unreadable file, a name without
    // just a date, or a tree that goes by another name inside the archive.
    const std::pair<QString, QByteArray> kopieen[] = {
        {u"Familie_202601010000.kwx"_s, eigen},          {u"Familie_202602010000c.kwx"_s, eigen},
        {u"Familie_202603010000.kwx"_s, eigen},          {u"Familie_202601020000.kwx"_s, ander},
        {u"Familie_202601030000.kwx"_s, "stuk"},         {u"Familie_voor verhuizing.kwx"_s, eigen},
        {u"Familie_moeder_202601010000.kwx"_s, eigen},   {u"Familie.kwx"_s, eigen},
        {u"Familie_202601040000.kwx"_s, vanTeruggezette}};
    QStringList blijft = {NsBestand::bestandsnaamUitPad(nieuwste)};
    int dagen = 0;
    for (const auto& [naam, inhoud] : kopieen) {
        schrijf(map + naam, inhoud);
        // The clock was put back since: they all look younger than the new one.
        Bestandssysteem::zetGewijzigdOp(map + naam, QDateTime::currentDateTime().addDays(++dagen));
        // From the third on they stay, so two are expected to go.
        if (dagen > 2)
            blijft << naam;
    }
    schrijf(nieuwste, eigen);
    ruimAutomatischeKopieenOp(nieuwste, u"Familie"_s);
    blijft.sort();
    EXPECT_EQ(allesIn(map).keys(), blijft);
    // The new archive was written with today's date, below that of the others. The cleaning has to
    // move it past the one that stays, or the next time the newest would count as the oldest.
    EXPECT_GT(Bestandssysteem::gewijzigdOp(nieuwste), Bestandssysteem::gewijzigdOp(map + kopieen[2].first));
}

TEST_F(Kopie, OpEenVolleSchijfWijkenDeOudsteAutomatischeKopieenVanDezeBoom)
{
    // Full for as long as a file is there.
    struct VolDoor : Testwereld {
        explicit VolDoor(const QString& pad) : Testwereld(testwereld()), pad(pad) {}
        qint64 schrijf(int fd, const void* van, qint64 aantal) override
        {
            // Looked up at each write, so room appears at the very moment the file is removed,
            // also halfway through a backup.
            if (!QFile::exists(pad))
                return Testwereld::schrijf(fd, van, aantal);
            errno = ENOSPC;
            return -1;
        }
        const QString pad;
    };
    const QString nieuwste = automatischeKopienaam(u"Familie"_s), map = NsBestand::mapUitPad(nieuwste);
    ASSERT_TRUE(maak());
    const QByteArray eigen = leesProefbytes(archief);
    QByteArray stuk = eigen, boombytes = leesProefbytes(boom.pad);
    // The search starts at 4 to skip the first header and finds that of the second entry. 30 bytes
    // before it lies the packed tree, so the archive still looks whole from outside and shows the
    // damage only when the tree is read.
    stuk[stuk.indexOf("PK\3\4", 4) - 30] ^= 0x55; // near the end of the tree
    boombytes[offsetof(ClsDatabaseHeader, stamboomGuid)] ^= 1;
    maakVan({{u"Familie.kwsb"_s, boombytes}});                                   // another tree of the same name
    const std::pair<QString, QByteArray> kopieen[] = {{u"Familie.kwx"_s, eigen}, // from old to new
                                                      {u"Familie_202601010000.kwx"_s, leesProefbytes(archief)},
                                                      {u"Familie_202601020000.kwx"_s, eigen},
                                                      {u"Familie_202601030000.kwx"_s, eigen},
                                                      {u"Familie_202601040000.kwx"_s, eigen},
                                                      {u"Familie_202601050000.kwx"_s, stuk}};
    const struct {
        bool mag;
        // For {true, 3, 2}: copies 2 and 3 go, and with 3 the disk gets room. For {true, 4, 2} the
        // same two go and it stays full: 5 is damaged, which makes 4 the last good dated one, and
        // that is kept. Number 0 has no date in its name and is not given up either.
        int volDoor, weg; // numbers of copies; how many of the tree's own go
    } gevallen[] = {{false, 2, 0}, {true, 2, 1}, {true, 3, 2}, {true, 4, 2}, {true, 0, 2}};
    for (const auto& [mag, volDoor, weg] : gevallen) {
        QStringList blijft;
        for (int i = 0; i < 6; ++i) {
            schrijf(map + kopieen[i].first, kopieen[i].second);
            // From nine to four days ago, so the order of the list is also their order in time.
            Bestandssysteem::zetGewijzigdOp(map + kopieen[i].first, QDateTime::currentDateTime().addDays(i - 9));
            if (i < 2 || i >= 2 + weg)
                blijft << kopieen[i].first;
        }
        // If the file that keeps the disk full is among those that go, the backup must succeed; if
        // it stays, it must fail.
        const bool past = !blijft.contains(kopieen[volDoor].first);
        ClsThreadVeiligheidskopie thread(*boom, nieuwste, false);
        thread.magOudeOpruimen = mag;
        {
            // The full disk lasts as long as the thread works. Rounding off happens after this
            // block, on a normal disk, and there the message appears.
            VolDoor schijf(map + kopieen[volDoor].first);
            const Buitenwereldwissel wissel(schijf);
            thread.wacht();
        }
        if (!past)
            meldingscript().verwacht(u"de schijf is vol"_s);
        thread.rondAf();
        EXPECT_EQ(thread.isGelukt(), past);
        if (past)
            blijft << NsBestand::bestandsnaamUitPad(nieuwste);
        blijft.sort();
        EXPECT_EQ(allesIn(map).keys(), blijft) << mag << volDoor;
        // The next case has to start without it; the six copies are written anew at the start of
        // each round.
        Bestandssysteem::verwijder(nieuwste);
    }
}

TEST_P(Kopie, EenStoringLaatHetOudeOfHetNieuweArchief)
{
    ASSERT_TRUE(maak());
    const QByteArray oud = leesProefbytes(archief);
    boom.persoon(u"Nieuw"_s);
    ASSERT_TRUE(boom->bewaar());
    // Lets the disturbance come one change later each round, until a round ends without one. So
    // each moment in the work gets its turn.
    for (int na = 0, gestoord = true; gestoord; ++na) {
        schrijf(archief, oud);
        Logboek::schrijfLogregel(u"niet kwijt"_s);
        bool gelukt = false;
        gestoord = metStoring(GetParam(), na, [&] { gelukt = maak(); });
        // A failure without a disturbance would be a real one. Both may be true: the disturbance
        // can hit after the archive was already in place.
        ASSERT_TRUE(gelukt || gestoord);
        ASSERT_TRUE(gelukt ? ZipLezer(archief).lees(0, 1 << 20) == leesProefbytes(boom.pad)
                           : leesProefbytes(archief) == oud)
            << na;
        // A finished backup begins a new log, so the line needs to be there only after a failure.
        ASSERT_TRUE(gelukt || alsTekst(leesProefbytes(basis + u".log"_s)).contains(u"niet kwijt")) << na;
        // The disturbed round may have left the log closed, and the next one starts by writing to
        // it.
        Logboek::openLogbestand(basis + u".log"_s);
    }
}

TEST_P(Kopie, EenStoringBijTerugzettenLaatDeOudeOfDeNieuweBoom)
{
    schrijf(media + u"foto.jpg"_s, "uit de kopie");
    voegMateriaalToe(u"foto.jpg"_s);
    meldingscript().verwacht(u"zonder de volgende bestanden: (4)"_s);
    ASSERT_TRUE(maak(true));
    const QByteArray nieuw = leesProefbytes(boom.pad);
    boom.persoon(u"Later"_s);
    ASSERT_TRUE(boom->bewaar());
    boom.sluit();
    const QByteArray oud = leesProefbytes(boom.pad), kopie = leesProefbytes(archief);
    // The variable makes the test go through each change; without it the steps are of five, to
    // save time.
    const int stap = qEnvironmentVariableIsSet("KWISTEL_RONDEN") ? 1 : 5; // most of them only disturb the trial
    for (int na = 0, gestoord = true; gestoord; na += stap) {
        schrijf(boom.pad, oud);
        schrijf(media + u"foto.jpg"_s, "van nu");
        // Removes what an earlier round restored. Otherwise the check on foto_2.jpg could pass on
        // an old file.
        Bestandssysteem::verwijder(media + u"foto_2.jpg"_s);
        bool gelukt = false;
        gestoord = metStoring(GetParam(), na, [&] { gelukt = zetTerug(boom.pad, media); });
        ASSERT_TRUE(gelukt || gestoord);
        // Success must mean the tree from the archive. After a failure either of the two is good,
        // as the disturbance may come after the exchange, but a mixture or a missing file is not.
        ASSERT_TRUE(leesProefbytes(boom.pad) == nieuw || (!gelukt && leesProefbytes(boom.pad) == oud)) << na;
        ASSERT_EQ(leesProefbytes(media + u"foto.jpg"_s), "van nu") << na;
        ASSERT_TRUE(!gelukt || leesProefbytes(media + u"foto_2.jpg"_s) == "uit de kopie") << na;
        ASSERT_TRUE(leesProefbytes(archief) == kopie && boom.open()) << na;
        // Closed again for the next round, since a tree that is open can't be replaced.
        boom.sluit();
    }
}

// ---- conversion

TEST_F(Kopie, EenBoomVanVersie72WordtGeconverteerd)
{
    // Gives the links of each person values that depend on the person, so that fields which are
    // lost or exchanged in the conversion make a difference in what is compared.
    for (ClsMateriaalJoinRecord koppeling : boom->materiaalkoppelingen.leesAlle())
        if (koppeling.soort1 == itemPersoon) {
            koppeling.publiceren = koppeling.id1 % 2;
            koppeling.Volgorde = koppeling.id1;
            koppeling.MateriaalGebeurtenis = 81;
            koppeling.GebeurtenisId = koppeling.id1;
            boom->materiaalkoppelingen.wijzigJoinrecord(koppeling);
        }
    boom->header.huidigePersoon = 3;
    boom.heropen();
    const QString beeld = Volleboom::beeld();
    maakVersie72();
    const QByteArray oud = leesProefbytes(boom.pad);
    // Opening does the conversion. What follows compares the tree as a whole, and then the media
    // folder and header values by themselves.
    ASSERT_TRUE(boom.open());
    EXPECT_EQ(Volleboom::beeld(), beeld);
    EXPECT_EQ(NsEigenschappen::waarden.Files, media);
    EXPECT_EQ(boom->header.huidigePersoon, 3u);
    EXPECT_EQ(boom->header.persoonsaantal, 4u);
    boom.sluit();

    const QString kopie = u"Familie - voor conversie vs 8"_s, map = NsBestand::mapUitPad(boom.pad);
    // The list is complete: besides the tree and its log there is an archive of the old tree and a
    // log of the conversion, and no work folder remains.
    EXPECT_EQ(QDir(map).entryList({u"*Familie*"_s}),
              (QStringList{kopie + u".kwx"_s, u"Familie conversie.log"_s, u"Familie.kwsb"_s, u"Familie.log"_s}));
    EXPECT_EQ(namenIn(map + kopie + u".kwx"_s), (QStringList{kopie + u".kwsb"_s, kopie + u".log"_s}));
    // The first entry must be the old file byte for byte, as it is the way back to the old
    // version.
    EXPECT_TRUE(ZipLezer(map + kopie + u".kwx"_s).lees(0, 1 << 20) == oud);
    const QString log = alsTekst(leesProefbytes(basis + u" conversie.log"_s));
    EXPECT_TRUE(log.startsWith(u"15-06-2026 12:00:00:00\r\nStart conversie "_s + boom.pad) &&
                log.contains(u" Gereed "));
}

TEST_F(Kopie, WatDeConversieLaatVallen)
{
    // Gives a text that exists, for the records below to point to. The reopening puts it in the
    // file before that is rewritten.
    const std::uint32_t pad = boom->materiaalteksten.voegTekstToe(u"a.jpg"_s, true);
    boom.heropen();
    using Item = std::array<std::uint32_t, 8>;
    using Link = std::array<std::uint32_t, 7>;
    // Of the three items only 9 may remain: 7 has a first number other than 0, and 8 points to a
    // text that isn't there. The loose "rest" is shorter than a record and is ignored. The 3 for
    // `publiceren` of item 9 becomes 1, as just its lowest bit counts.
    maakVersie72(
        {{u"file_ma.kwr"_s, QByteArray(20, 0) + bytes(Item{2, 7, pad}) + bytes(Item{0, 8, 9999}) +
                                bytes(Item{0, 9, pad, 0, 3, 4}) + "rest"},
         {u"file_makp.kwr"_s, QByteArray(20, 0) + bytes(Link{0, 1, 9, 5}) + bytes(Link{1, 1, 8, 5}) +
                                  bytes(Link{3, 5, 4, 5}) + bytes(Link{9, 5, 2, 1}) + bytes(Link{9, 5, 2, 6})}});
    ASSERT_TRUE(boom.open());
    EXPECT_EQ(boom->materiaal.aantalRecords(), 1u);
    EXPECT_EQ(boom->materiaallijst.geefKopie(9).publiceren, 1);
    QStringList links;
    for (const ClsMateriaalJoinRecord& k : boom->materiaalkoppelingen.leesAlle())
        links << u"%1-%2:%3"_s.arg(k.id1).arg(k.id2).arg(k.GebeurtenisId);
    // Five links go in and two pairs come out, each recorded in both directions: 1 with 8, and 9
    // with 2. The link with number 0 and the one between 3 and 4 are gone, and 9 with 2 appears
    // once although it was given twice.
    EXPECT_EQ(links.join(u' '), u"1-8:1 2-9:0 8-1:1 9-2:0"_s);
}

TEST_F(Kopie, EenConversieDieNietKanLaatDeBoomStaan)
{
    // Six bytes, less than the header of 20 that the part should begin with.
    maakVersie72({{u"file_makp.kwr"_s, "te kort"}});
    const QByteArray oud = leesProefbytes(boom.pad);
    // The first is refused for that short part, the second because nine bytes are missing at the
    // end of the file. In both cases the file on disk must stay as it was.
    for (const auto& [inhoud, reden] :
         {std::pair{oud, u"Kan informatie van bestand"_s}, {oud.chopped(9), u"versie 8"_s}}) {
        schrijf(boom.pad, inhoud);
        meldingscript().verwacht(reden);
        EXPECT_FALSE(boom.open());
        EXPECT_TRUE(leesProefbytes(boom.pad) == inhoud);
    }
    {
        // Not a single change is allowed, so the conversion fails at its first write.
        const VollopendeSchijf schijf(0);
        meldingscript().verwacht(u"(de schijf is vol)"_s);
        EXPECT_FALSE(boom.open());
    }
    alleenLezenModus = true;
    meldingscript().verwacht(u"alleen-lezen-modus"_s);
    EXPECT_FALSE(boom.open());
    // A global setting, put back by hand so that it doesn't reach later tests.
    alleenLezenModus = false;
}

// Converted it would pass for a whole tree without anybody in it.
TEST_F(Kopie, EenBeschadigdeStamboomWordtNietGeconverteerd)
{
    // The length of the part is in order, but its content is all zeros, without any valid person.
    maakVersie72({{u"file_sp.kwr"_s, QByteArray(2000, 0)}});
    const QByteArray oud = leesProefbytes(boom.pad);
    meldingscript().verwacht(u"beschadigd of ontbreekt: Persoon"_s);
    EXPECT_FALSE(boom.open());
    EXPECT_TRUE(leesProefbytes(boom.pad) == oud);
}

// What a crash of the old version left is put aside in the old layout, and is converted when it is opened.
TEST_F(Kopie, OokHetWerkVanVoorDeConversieIsTeOpenen)
{
    maakVersie72();
    const QString werkmap = boom.werkmap();
    ASSERT_TRUE(QDir().mkpath(werkmap));
    ClsDatabaseHeader record;
    // Unpacks the tree into its work folder, as the old program had it there while it ran. Opening
    // now finds both the tree and remains of work on it.
    ASSERT_TRUE(NsBestand::pakStamboomUit(record, boom.pad, u"Familie"_s, werkmap));
    // The part is read-only here, which must not hinder putting the folder aside.
    Bestandssysteem::zetAttributen(NsBestand::deelbestand(werkmap + u"/Familie"_s, kbPersoon),
                                   Bestandssysteem::alleenLezen | Bestandssysteem::archief);
    meldingscript().verwacht(u"_herstel_"_s);
    ASSERT_TRUE(boom.open());
    const QString beeld = Volleboom::beeld();
    boom.sluit();
    // The folder that was put aside may be hidden, so those are listed too. Just one is expected.
    const QStringList mappen = QDir(testmap()).entryList({u"_herstel_*"_s}, QDir::Dirs | QDir::Hidden);
    ASSERT_EQ(mappen.size(), 1);
    // Opened from there, the old layout is converted in turn. It came from the same file as the
    // tree, so both must show the same.
    Database = new ClsDatabase(testmap() + mappen[0] + u"/Familie.kwsb"_s);
    ASSERT_TRUE(Database->openStamboombestand());
    EXPECT_EQ(Volleboom::beeld(), beeld);
}

TEST_P(Kopie, EenStoringBijConversieLaatDeOudeOfDeNieuweBoom)
{
    maakVersie72();
    const QByteArray oud = leesProefbytes(boom.pad);
    // One undisturbed conversion first, to learn what the converted tree must look like.
    ASSERT_TRUE(boom.open());
    const QString beeld = Volleboom::beeld();
    boom.sluit();
    const int stap = qEnvironmentVariableIsSet("KWISTEL_RONDEN") ? 1 : 13;
    for (int na = 0, gestoord = true; gestoord; na += stap) {
        schrijf(boom.pad, oud);
        bool gelukt = false;
        gestoord = metStoring(GetParam(), na, [&] { gelukt = converteerOudeStamboom(boom.pad); });
        ASSERT_TRUE(gelukt || gestoord);
        // Old bytes exactly when it failed. That rules out a failure that altered the file as well
        // as a success that left it unconverted.
        ASSERT_EQ(leesProefbytes(boom.pad) == oud, !gelukt) << na;
        // The archive of the old tree has been there since the first conversion, and no disturbed
        // round may damage it.
        ASSERT_TRUE(ZipLezer(basis + u" - voor conversie vs 8.kwx"_s).lees(0, 1 << 20) == oud) << na;
        // After a failed round the file is still in the old layout, so this converts it as yet,
        // over whatever the disturbance left behind.
        ASSERT_TRUE(boom.open()) << na;
        ASSERT_TRUE(Volleboom::beeld() == beeld) << na;
        boom.sluit();
    }
}
