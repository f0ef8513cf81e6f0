#include "lists/materiaalbeheer.h"
#include "database/materiaalbestanden.h"
#include "database/nsEigenschappen.h"
#include "database/padmacros.h"
#include "hulp/testboom.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "persons/fotogebeurtenissen.h"
#include <QDir>

using namespace Qt::StringLiterals;
using namespace Materiaalbeheer;

namespace
{
struct Materiaalkoppelen : testing::Test {
    Materiaalkoppelen() { NsEigenschappen::waarden.Files = map; }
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
        QStringList delen;
        for (const ClsMateriaalHoofdvenster& item : ClsPersoonHoofdvenster(wie).materiaal)
            delen << u"%1 %2"_s.arg(item.Volgorde).arg(boom->materiaalteksten.leesTekst(item.pad));
        return delen.join(u", "_s).toStdString();
    }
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
    EXPECT_TRUE(koppelBestand(*boom, jan, 1, bestand(u"materiaal/oud/c.wav"_s), verplaats));
    EXPECT_TRUE(QFile::exists(a) && !QFile::exists(b) && QFile::exists(map + u"b.jpg"_s));
    EXPECT_EQ(lijst(jan), "0 a.jpg, 1 oud\\c.wav, 2 b.jpg");
    EXPECT_EQ(materiaalpad(u"\\oud\\c.wav"_s), map + u"oud/c.wav"_s);
    EXPECT_TRUE(Materiaalbestanden().bestaat(u"OUD\\C.wav"_s));
    EXPECT_FALSE(Materiaalbestanden().bestaat(u"c.wav"_s));

    verplaatsNaar(*boom, jan, 2, 0);
    EXPECT_EQ(lijst(jan), "0 b.jpg, 1 a.jpg, 2 oud\\c.wav");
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
    meldingscript().verwacht(u"overschrijven?"_s, 7);
    EXPECT_FALSE(koppelBestand(*boom, els, 0, a, verplaats));
    meldingscript().verwacht(u"overschrijven?"_s, 6);
    EXPECT_FALSE(koppelBestand(*boom, jan, 1, bestand(u"elders/A.JPG"_s, "nieuwer"), maakKopie));
    EXPECT_EQ(QFileInfo(map + u"a.jpg"_s).size(), 7);
    meldingscript().verwacht(u"animatie"_s);
    EXPECT_FALSE(koppelBestand(*boom, jan, 1,
                               bestand(u"elders/x.gif"_s, "GIF89a......."
                                                          "\x21\xFF\x0BNETSCAPE2.0\x03\x01...."),
                               maakKopie));

    const QString b = bestand(u"elders/b.jpg"_s);
    {
        const Stroomuitval volleSchijf(2, Stroomuitval::bytes);
        meldingscript().verwacht(u"b.jpg"_s);
        EXPECT_FALSE(koppelBestand(*boom, jan, 1, b, verplaats));
    }
    EXPECT_TRUE(QFile::exists(a) && QFile::exists(b) && !QFile::exists(map + u"b.jpg"_s));
    EXPECT_EQ(lijst(jan) + lijst(els), "0 a.jpg");
}

TEST_F(Materiaalkoppelen, AnItemWhoseIdIsTheTextIdOfAnotherPathIsNotTakenForIt)
{
    ClsMateriaalRecord ander(boom->materiaalteksten.bewaarInvoer(u"nieuw.jpg"_s));
    ander.pad = boom->materiaalteksten.bewaarInvoer(u"oud.jpg"_s);
    ClsMateriaalJoinRecord koppeling;
    boom->voegMateriaalToe(els, itemPersoon, ander, koppeling, false);
    koppelBestand(*boom, jan, 0, bestand(u"materiaal/nieuw.jpg"_s), maakKopie);
    koppelBestand(*boom, jan, 1, bestand(u"materiaal/oud.jpg"_s), maakKopie);
    EXPECT_EQ(lijst(jan), "0 nieuw.jpg, 1 oud.jpg");
    EXPECT_EQ(boom->materiaallijst.aantal(), 2u);
}

TEST_F(Materiaalkoppelen, TheItemFollowsItsLinks)
{
    koppelBestand(*boom, jan, 0, bestand(u"materiaal/a.jpg"_s), maakKopie);
    const std::uint32_t id = eersteVan(jan);
    const auto item = [&] { return boom->materiaallijst.geefKopie(id); };
    zetOmschrijving(*boom, jan, id, u"Trouwdag"_s);
    koppelBestand(*boom, els, 0, map + u"a.jpg"_s, maakKopie);
    zetOmschrijving(*boom, jan, id, u"Links"_s);
    EXPECT_EQ(boom->materiaalteksten.leesTekst(item().omschrijving), u"Trouwdag"_s);
    EXPECT_EQ(ClsPersoonHoofdvenster(els).veldTekst(u"_PHOTTITL"), u"Trouwdag"_s);

    zetItemPubliceren(*boom, id, false);
    zetPubliceren(*boom, jan, id, true);
    EXPECT_FALSE(item().publiceren);
    zetPubliceren(*boom, els, id, true);
    EXPECT_TRUE(item().publiceren);
}

TEST_F(Materiaalkoppelen, APictureMovesToTheEventThatContainsTheOneThatIsGone)
{
    boom->voegKoppelingToe({jan, els, ktPartner, 7});
    koppelBestand(*boom, jan, 0, bestand(u"materiaal/a.jpg"_s), maakKopie);
    ClsPersoonHoofdvenster model(jan);
    model.zetVlag(u"_MARR", true);
    for (const char16_t* code : {u"_BAPTDATE", u"_MARCDATE", u"_DIVDATE", u"_BURIDATE"})
        model.wijzigVeld(code, u"1900"_s);
    model.zetVlag(u"_CREM", true);
    model.laadPersoon();
    QStringList namen;
    for (const Fotogebeurtenis& gebeurtenis : fotoGebeurtenissen(model))
        namen << gebeurtenis.omschrijving;
    EXPECT_EQ(namen.join(u'|').toStdString(), "Persoon|Geboorte|Doop|Overlijden|Crematie|Huwelijk met Els Vos|"
                                              "Kerkelijk huwelijk met Els Vos|Scheiding van Els Vos");

    model.zetVlag(u"_REGI", true);
    const std::uint32_t gevallen[][3] = {{fgDoop, jan, fgDoop},         {fgGeboorteaangifte, jan, fgGeboorte},
                                         {fgKerkelijk, 7, fgRelatie},   {fgOverlijdensaangifte, jan, fgOverlijden},
                                         {fgScheiding, 7, fgScheiding}, {fgOndertrouw, 8, fgOndertrouw}};
    for (const auto& [soort, id, wordt] : gevallen) {
        zetGebeurtenis(*boom, jan, eersteVan(jan), soort, id);
        model.laadPersoon();
        herstelFotoGebeurtenissen(model);
        EXPECT_EQ(ClsPersoonHoofdvenster(jan).huidigMateriaal().MateriaalGebeurtenis, wordt) << soort;
    }
}
