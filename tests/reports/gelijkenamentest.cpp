/*
 * Runs seven jobs that each bring a picture named foto.png into a shared folder, and checks after
 * each job that the files noted so far still hold their own bytes. A job has the signature of
 * Werk: it builds a tree of its own, points the picture folder at the shared folder or at a
 * private one, does its work and returns the path under which the picture is known from then on.
 * The test at the end calls the jobs in turn and keeps pairs of path and content. The jobs share
 * the global Database and the global settings, so they must run one after another, and Database is
 * emptied in between.
 */
#include "database/nsEigenschappen.h"
#include "database/padmacros.h"
#include "database/stamboomkopie.h"
#include "gedcom/gedcomExport.h"
#include "gedcom/gedcomImport.h"
#include "hulp/proefbestanden.h"
#include "hulp/sjabloonproef.h"
#include "lists/materiaalbeheer.h"
#include "maintenance/clsThreadBestandreparatie.h"
#include "maintenance/clsThreadVeiligheidskopie.h"
#include "maintenance/terugzetten.h"
#include "platform/bestandssysteem.h"
#include "settings/nsInstellingen.h"
#include <QBuffer>
#include <QImage>

using namespace Qt::StringLiterals;

// Everybody has a "foto.png". Whatever the program does with two of them in one folder, each person keeps his own.
namespace
{
// The colour decides the content: two calls with different colours give different PNG bytes, so a
// mix-up of files with one name shows in a plain comparison of bytes.
QByteArray foto(QRgb kleur)
{
    QImage beeld(2, 2, QImage::Format_RGB32);
    beeld.fill(kleur);
    // The buffer needs no open() here, as QImage::save opens a closed device for writing itself.
    QBuffer uit;
    EXPECT_TRUE(beeld.save(&uit, "PNG"));
    return uit.data();
}

void zetMateriaalmap(const QString& map)
{
    // Works on a copy of the current properties and puts the whole set back, so that everything
    // except the folder keeps its value. Database must point at a tree, because the change is
    // marked on it below.
    NsEigenschappen::Waarden waarden = NsEigenschappen::waarden;
    waarden.Files = map;
    NsEigenschappen::vervang(waarden);
    Database->zetGewijzigd(true);
}

// `opgeslagen` is the path text as the tree stores it, and no file needs to be there: repareer
// passes a path that leads nowhere. The tree does change in spite of the const parameter, hence
// the cast.
std::uint32_t persoonMet(const Testboom& boom, const QString& opgeslagen)
{
    const std::uint32_t jan = const_cast<Testboom&>(boom).persoon(u"Jan"_s, u"Berg"_s);
    ClsMateriaalRecord item(boom->materiaalteksten.nieuweTekst(opgeslagen, true));
    // The record takes the number of the path text as its id, and `pad` must refer to that same
    // text, since padVanFoto looks the path up through `pad`.
    item.pad = item.id;
    item.publiceren = 1;
    item.type = mtFoto;
    ClsMateriaalJoinRecord koppeling;
    koppeling.publiceren = 1;
    boom->voegMateriaalToe(jan, itemPersoon, item, koppeling, false);
    return jan;
}

// Of the only person with a picture.
QString padVanFoto()
{
    // Stops at the first person with a picture and takes his first one. Without any picture the
    // answer is an empty string, which the caller then can't read as a file.
    for (const std::uint32_t id : Database->personenlijst.alleIds()) {
        std::vector<ClsMateriaalHoofdvenster> materiaal;
        Database->leesMateriaal(id, itemPersoon, materiaal);
        if (!materiaal.empty())
            return materiaalpad(Database->materiaalteksten.leesTekst(materiaal[0].pad));
    }
    return {};
}

// A job puts a picture "foto.png" with this content in the folder, and answers which file its tree, page or GEDCOM line
// names from then on. `nummer` is its own.
using Werk = std::function<QString(const QByteArray& inhoud, const QString& map, const QString& nummer)>;

QString koppel(const QByteArray& inhoud, const QString& map, const QString& nummer, Materiaalbeheer::Kopieermodus modus)
{
    Testboom boom(nummer);
    zetMateriaalmap(map);
    // The source lies in a folder named after the job, so only the target folder is shared with
    // the other jobs.
    const QString bron = schrijfProefbestand(testmap() + nummer + u"/foto.png"_s, inhoud);
    EXPECT_TRUE(Materiaalbeheer::koppelBestand(*boom, boom.persoon(u"Jan"_s), 0, bron, modus));
    // A copy must leave the source where it is and a move must take it away, so one comparison
    // covers both modes.
    EXPECT_EQ(Bestandssysteem::bestaat(bron), modus == Materiaalbeheer::maakKopie);
    boom.heropen();
    return padVanFoto();
}

QString splitsAf(const QByteArray& inhoud, const QString& map, const QString& nummer)
{
    // The original tree has a picture folder of its own; only the branch that is split off uses
    // the shared one.
    Testboom boom(nummer);
    zetMateriaalmap(testmap() + nummer + u'/');
    schrijfProefbestand(testmap() + nummer + u"/foto.png"_s, inhoud);
    persoonMet(boom, u"foto.png"_s);
    const QString tak = testmap() + nummer + u"tak.kwsb"_s;
    EXPECT_TRUE(kopieerNaarNieuweStamboom(tak, map));
    boom.sluit();
    // The old tree is closed before the global is pointed at the branch. This object outlives the
    // function, and the test deletes it after the job.
    Database = new ClsDatabase(tak);
    EXPECT_TRUE(Database->openStamboombestand());
    return padVanFoto();
}

QString zetTerug(const QByteArray& inhoud, const QString& map, const QString& nummer)
{
    Testboom boom(nummer);
    zetMateriaalmap(testmap() + nummer + u'/');
    schrijfProefbestand(testmap() + nummer + u"/foto.png"_s, inhoud);
    persoonMet(boom, u"foto.png"_s);
    boom.heropen();
    Terugzetting opdracht{testmap() + nummer + u".kwx"_s, testmap() + nummer + u"terug.kwsb"_s, map, true, true};
    {
        // The block ends the backup job before the tree it was given is closed. The thread is
        // waited for first, and only then is the job finished off.
        ClsThreadVeiligheidskopie kopie(*boom, opdracht.archief, true);
        kopie.wacht();
        kopie.rondAf();
    }
    boom.sluit();
    EXPECT_TRUE(kanTerugzetten(opdracht) && ruimteVoorTerugzetten(opdracht));
    EXPECT_EQ(veiligheidskopieTerugzetten(opdracht), QStringList());
    Database = new ClsDatabase(opdracht.stamboompad);
    // The order matters: the restored tree is kept only once it has been opened, as && skips the
    // second call when the first fails.
    EXPECT_TRUE(Database->openStamboombestand() && bewaarTeruggezet(*Database, opdracht));
    return padVanFoto();
}

// His picture has moved to another folder.
QString repareer(const QByteArray& inhoud, const QString& map, const QString& nummer)
{
    Testboom boom(nummer);
    zetMateriaalmap(map);
    // The file lies in a subfolder of the shared folder, while the tree names a folder "weg"
    // without it. The earlier jobs have left files with the same name there too.
    schrijfProefbestand(map + nummer + u"/foto.png"_s, inhoud);
    persoonMet(boom, u"weg\\foto.png"_s);
    boom.heropen();
    alleenLezenModus = true;
    ClsThreadBestandreparatie reparatie(*boom, nullptr);
    reparatie.wacht();
    // The mode is a global, so it is put back once the thread has ended; otherwise the jobs that
    // follow would run with it.
    alleenLezenModus = false;
    EXPECT_FALSE(reparatie.isMislukt());
    return padVanFoto();
}

QString maakPagina(const QByteArray& inhoud, const QString& map, const QString& nummer)
{
    Sjabloonproef proef;
    zetMateriaalmap(testmap() + nummer + u'/');
    schrijfProefbestand(testmap() + nummer + u"/foto.png"_s, inhoud);
    proef.start = persoonMet(proef.boom, u"foto.png"_s);
    proef.vooraf = [&](RapportLoop& loop) { loop.rapportUitvoermap = map; };
    // The template yields just the name of the picture in the output folder, so the folder goes
    // before it to make a path the test can read.
    return map + proef.draai(u"_PHOT"_s).trimmed();
}

QString exporteer(const QByteArray& inhoud, const QString& map, const QString& nummer)
{
    Testboom boom(nummer);
    zetMateriaalmap(testmap() + nummer + u'/');
    schrijfProefbestand(testmap() + nummer + u"/foto.png"_s, inhoud);
    persoonMet(boom, u"foto.png"_s);
    PreferencesGedcom.ExportImage = PreferencesGedcom.ImageCopy = true;
    // std::size counts the closing zero of the literal: 12 characters plus 1 is 13, which also
    // takes off the slash at the end of the folder. "alles (Materiaal)/" becomes "alles", and the
    // export writes alles.ged.
    const QString gedcom = map.chopped(int(std::size(" (Materiaal)")));
    meldingscript().verwacht(u"bestanden die er nu niet bij horen"_s);
    EXPECT_EQ(GedcomExport(*boom).exporteer(gedcom, Antwoord::ja), GedcomExport::geschreven);
    GedcomImport import;
    EXPECT_TRUE(import.lees(gedcom + u".ged"_s));
    boom.sluit();
    EXPECT_TRUE(import.naarNieuweStamboom(testmap() + nummer + u"import.kwsb"_s, false));
    return padVanFoto();
}
} // namespace

TEST(GelijkeNamen, IederHoudtZijnEigenFoto)
{
    // Holds for as long as the object lives, so it needs a name; a temporary would end at once,
    // before the first job.
    const Privacystatus::Wacht alles{pfsNietToepassen};
    using namespace Materiaalbeheer;
    const std::pair<const char*, Werk> werken[] = {
        {"link", [](auto&&... w) { return koppel(w..., maakKopie); }},
        {"move", [](auto&&... w) { return koppel(w..., verplaats); }},
        {"split", splitsAf},
        {"restore", zetTerug},
        {"repair", repareer},
        {"site", maakPagina},
        {"gedcom", exporteer},
    };
    const QString map = testmap() + u"alles (Materiaal)/"_s;
    QDir().mkpath(map);
    // Twice all of them, so that each job meets the picture of each other one.
    std::vector<std::pair<QString, QByteArray>> eerder;
    // Seven jobs give 14 rounds. Round 9, for instance, is 9 % 7 = 2, the second turn of "split".
    for (int nummer = 0; nummer < 2 * int(std::size(werken)); ++nummer) {
        const auto& [naam, werk] = werken[std::size_t(nummer) % std::size(werken)];
        // The number of the round is the red value, so no two of the pictures are equal.
        const QByteArray eigen = foto(qRgb(nummer, 100, 200));
        const QString pad = werk(eigen, map, u"b%1"_s.arg(nummer));
        // The pointer is emptied before the object goes, so the next job doesn't start with a
        // pointer to a deleted tree. Deleting null is harmless when a job leaves none.
        delete std::exchange(Database, nullptr);
        // A repair can't know which of them all it is looking for, and takes none.
        if (naam != std::string("repair"))
            eerder.emplace_back(pad, eigen);
        else
            EXPECT_EQ(leesProefbytes(pad), QByteArray());
        // All noted files are read again after each round, so that a failure names the job that
        // did the damage.
        for (const auto& [vanAnder, zijnFoto] : eerder)
            EXPECT_EQ(leesProefbytes(vanAnder), zijnFoto) << vanAnder.toStdString() << " after " << naam;
    }
}
