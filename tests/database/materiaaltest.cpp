/*
 * Checks how media files hang on persons in a tree: linking, counting, finding, changing and
 * cleaning up. A test links files with koppel, which works on the global Database that the
 * Testboom fixture uses too, and reads them back as one line of paths with paden. Reopening the
 * tree between the two shows that the result reached the file and not just memory.
 */
#include "database/boomsignalen.h"
#include "hulp/testboom.h"

using namespace Qt::StringLiterals;

namespace
{
// Links a file to a person the way the person pages do; answers its id.
std::uint32_t koppel(std::uint32_t persoon, const QString& pad, std::uint32_t volgorde, bool publiceren = true,
                     std::uint32_t type = mtFoto, std::uint32_t gebeurtenis = 81)
{
    // The number of the path text serves as the item's id and as its pad, so linking the same path
    // twice gives the same item.
    ClsMateriaalRecord item(Database->materiaalteksten.voegTekstToe(pad, true));
    item.pad = item.id;
    item.type = type;
    item.publiceren = publiceren;
    ClsMateriaalJoinRecord koppeling;
    koppeling.Volgorde = volgorde;
    koppeling.publiceren = publiceren;
    koppeling.MateriaalGebeurtenis = gebeurtenis;
    koppeling.GebeurtenisId = persoon;
    EXPECT_TRUE(Database->voegMateriaalToe(persoon, itemPersoon, item, koppeling, true));
    return item.id;
}

// The paths stand in the order that leesMateriaal gives, separated by a space, so a path in these
// tests can't hold a space itself.
QString paden(std::uint32_t persoon)
{
    std::vector<ClsMateriaalHoofdvenster> lijst;
    Database->leesMateriaal(persoon, itemPersoon, lijst);
    QStringList uit;
    for (const ClsMateriaalHoofdvenster& item : lijst)
        uit << Database->materiaalteksten.leesTekst(item.pad);
    return uit.join(u' ');
}

struct Venster : QObject {
    Venster()
    {
        // With this object as receiver, Qt breaks the connection when the window goes.
        connect(&boomsignalen(), &Boomsignalen::materiaalGewijzigd, this, [this] { ++vernieuwd; });
    }
    int vernieuwd = 0;
};
} // namespace

TEST(Materiaal, EenBestandVanTweePersonen)
{
    Testboom boom;
    Venster venster;
    const auto jan = boom.persoon(u"Jan"_s), els = boom.persoon(u"Els"_s, {}, 0);
    const auto foto = koppel(jan, u"trouwfoto.jpg"_s, 1, false);
    koppel(jan, u"akte.pdf"_s, 0, true, mtOverig);
    EXPECT_EQ(koppel(els, u"trouwfoto.jpg"_s, 0, true), foto);
    EXPECT_EQ(boom->materiaal.aantalRecords(), 2u);
    EXPECT_EQ(boom->materiaallijst.geefKopie(foto).publiceren, 0) << "the second link leaves the item alone";
    boom.heropen();
    // The akte was linked later but has Volgorde 0 against 1 for the photo, so it comes first.
    EXPECT_EQ(paden(jan), u"akte.pdf trouwfoto.jpg");
    EXPECT_EQ(paden(els), u"trouwfoto.jpg");

    // What is left may all be published: then the item may be.
    boom->ontkoppelMateriaal(jan, itemPersoon, foto);
    boom->ruimMateriaalOp(foto);
    EXPECT_EQ(boom->materiaallijst.geefKopie(foto).publiceren, 1);
    // Els still has the photo, so no item went away and no window has to refresh. That comes when
    // the last link is gone.
    EXPECT_EQ(venster.vernieuwd, 0);
    boom->ontkoppelMateriaal(els, itemPersoon, foto);
    boom->ruimMateriaalOp(foto);
    EXPECT_EQ(venster.vernieuwd, 1);
    boom.heropen();
    EXPECT_EQ(boom->materiaallijst.aantal(), 1u);
    EXPECT_EQ(paden(jan), u"akte.pdf");
    EXPECT_FALSE(boom->heeftMateriaal(boom->geefPersoon(els)));
}

// A clean-up deletes every item that nobody has, but only the one asked for leaves the list. Linked again, the others
// are back in the file too.
TEST(Materiaal, OpgeruimdEnWeerGekoppeld)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s);
    const auto een = koppel(jan, u"een.jpg"_s, 0), twee = koppel(jan, u"twee.jpg"_s, 1);
    boom->ontkoppelMateriaal(jan, itemPersoon, een);
    boom->ontkoppelMateriaal(jan, itemPersoon, twee);
    boom->ruimMateriaalOp(een);
    EXPECT_FALSE(boom->materiaallijst.bevat(een));
    EXPECT_TRUE(boom->materiaallijst.bevat(twee));
    EXPECT_EQ(boom->materiaal.leesAantalVerwijderd(), 2u);
    koppel(jan, u"twee.jpg"_s, 0);
    boom.heropen();
    EXPECT_EQ(paden(jan), u"twee.jpg");
}

TEST(Materiaal, TellenEnZoeken)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s);
    koppel(jan, u"geheim.jpg"_s, 0, false);
    koppel(jan, u"wapen.png"_s, 1);
    const auto portret = koppel(jan, u"map\\portret.jpeg"_s, 2, true, mtFoto, 590);
    koppel(jan, u"later.JPG"_s, 3);
    koppel(jan, u"akte.pdf"_s, 4, true, mtOverig, 590);
    EXPECT_EQ(boom->telMateriaal(jan, itemPersoon), 3);
    // Photos count whether they may be published or not, so geheim.jpg does; akte.pdf is mtOverig
    // and does not.
    EXPECT_EQ(boom->telFotos(jan), 4);
    ClsMateriaalHoofdvenster gevonden;
    EXPECT_TRUE(boom->geefJpegFoto(jan, gevonden));
    // geheim.jpg is not to be published, wapen.png is no JPEG and later.JPG has a higher Volgorde,
    // which leaves the .jpeg with 2.
    EXPECT_EQ(gevonden.id, portret);
    EXPECT_EQ(boom->aantalMateriaal(jan, itemPersoon, 590, jan), 2);
    // koppel puts the person's own number in GebeurtenisId, so with another number neither of the
    // two links with 590 matches.
    EXPECT_EQ(boom->aantalMateriaal(jan, itemPersoon, 590, jan + 1), 0);
    boom->materiaalkoppelingen.voegToe({{jan, itemPersoon, 99, itemMateriaal}}); // of an item that isn't there
    EXPECT_EQ(boom->telFotos(jan), 4);
}

TEST(Materiaal, Wijzigen)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s);
    koppel(jan, u"een.jpg"_s, 0);
    ClsMateriaalRecord twee(koppel(jan, u"twee.jpg"_s, 1));
    twee.pad = twee.id;
    twee.publiceren = 1;
    twee.type = mtFoto;
    // The answer is 1 when nothing differs, 2 when a change was written and 0 when the item
    // doesn't exist.
    EXPECT_EQ(boom->schrijfMateriaal(twee), 1) << "as it was; its place in the file is not the caller's business";
    twee.type = mtGeluid;
    EXPECT_EQ(boom->schrijfMateriaal(twee), 2);
    EXPECT_EQ(boom->schrijfMateriaal(ClsMateriaalRecord(99)), 0);
    boom.heropen();
    EXPECT_EQ(paden(jan), u"een.jpg twee.jpg");
    EXPECT_EQ(boom->materiaallijst.geefKopie(twee.id).type, mtGeluid);

    ClsMateriaalJoinRecord koppeling;
    meldingscript().verwacht(u"Materiaalbestand heeft geen ID"_s);
    EXPECT_FALSE(boom->voegMateriaalToe(jan, itemPersoon, ClsMateriaalRecord(), koppeling, true));
}
