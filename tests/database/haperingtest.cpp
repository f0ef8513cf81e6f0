/*
 * Checks that removing a person, unlinking a couple and exporting a tree either succeed wholly or
 * leave everything as it was and tell the user. The fixture builds a small tree and keeps the
 * bytes of its file. Its helper runs the work once undisturbed, then repeats it from those bytes
 * with the disk failing one call later each round. The tests compare a text of the whole tree,
 * made before the work, after it and after each failure.
 */
#include "dates/clsDatum.h"
#include "gedcom/gedcomExport.h"
#include "hulp/testboom.h"
#include "hulp/volleschijf.h"
#include "platform/bestandssysteem.h"
#include "platform/uitzondering.h"
#include <functional>

using namespace Qt::StringLiterals;

namespace
{
// What the tree tells of everybody in it, and of what is left of others.
std::string afdruk(const ClsDatabase& boom)
{
    QStringList uit;
    std::vector<std::uint32_t> ids = boom.personenlijst.alleIds();
    // Sorted, so that two texts differ only when the trees do, not because the ids came in another
    // order.
    std::sort(ids.begin(), ids.end());
    for (const std::uint32_t id : ids) {
        const ClsPersoon persoon = boom.geefPersoon(id);
        // Made anew for each person, so that no weight of the one before can show up here.
        ClsGeboorteRecord geboorte;
        boom.leesGeboorte(persoon, geboorte);
        uit << u"%1 %2, %3 g."_s.arg(id).arg(boom.voornamen.leesTekst(persoon.voornaamGet())).arg(geboorte.gewicht);
        for (const ClsKoppelingRecord& link : boom.koppelingenVan(id)) {
            ClsRelatieRecord relatie;
            boom.leesRelatie(link.relatieId, 0, 0, relatie, false);
            uit << u"  link %1 with %2, married %3"_s.arg(link.type).arg(link.id2).arg(relatie.burgerlijkDatum);
        }
        std::vector<ClsFeitRecord> feiten;
        boom.leesFeiten(id, itemPersoon, feiten, -1, true);
        for (const ClsFeitRecord& feit : feiten)
            uit << u"  fact %1"_s.arg(feit.beroep);
        std::vector<ClsGroepRecord> groepen;
        boom.leesGroepenVanPersoon(id, groepen);
        uit << u"  in %1 groups, %2 pictures"_s.arg(groepen.size()).arg(boom.telFotos(id));
    }
    // The loop above reaches only what hangs on a listed person. These totals also give away
    // records that a half-done removal leaves behind for nobody.
    uit << u"%1 relations, %2 links, %3 births"_s.arg(boom.relatieIndex.aantal())
               .arg(boom.koppelingen.aantal())
               .arg(boom.geboorteIndex.aantal());
    return uit.join(u'\n').toStdString();
}

void geefFeit(ClsDatabase& boom, std::uint32_t persoonId, std::uint32_t beroep)
{
    ClsFeitRecord feit;
    feit.soort = fsBeroep;
    feit.beroep = beroep;
    boom.voegFeitToe(persoonId, itemPersoon, feit, false);
}

struct Hapering : testing::Test {
    Hapering()
    {
        kind = boom.persoon(u"Kind"_s);
        vrouw = boom.persoon(u"Els"_s, {}, 0);
        man = boom.persoon(u"Jan"_s); // the newest: his number is the next to be given out
        ClsDatabase& db = *boom;
        ClsRelatieRecord relatie(db.nieuwRelatieId());
        relatie.persoon1 = man;
        relatie.persoon2 = vrouw;
        relatie.burgerlijkDatum = ClsDatum(1, 5, 1900).waarde();
        db.voegKoppelingToe({man, vrouw, ktPartner, relatie.relatieId});
        db.voegRelatieToe(relatie, false);
        for (const std::uint32_t ouder : {man, vrouw})
            db.voegKoppelingToe({kind, ouder, ktOuder, relatie.relatieId});
        db.voegKoppelingToe({man, kind, ktGetuigeHuwelijk, relatie.relatieId});
        for (const std::uint32_t id : {man, vrouw}) {
            ClsGeboorteRecord geboorte(id);
            // The weight carries the person's own number: id 2 gives 3002. A record that ends up
            // with somebody else therefore changes the text.
            geboorte.gewicht = 3000 + id;
            db.schrijfGeboorte(geboorte);
            geefFeit(db, id, id);
        }
        ClsMateriaalRecord foto(1);
        ClsMateriaalJoinRecord join;
        db.voegMateriaalToe(man, itemPersoon, foto, join, false);
        ClsGroepRecord groep;
        db.voegGroepToe(groep);
        db.voegGroepkoppelingenToe({{{man, itemPersoon, groep.id, itemGroep}}});
        db.voegPersoonConditieToe(groep.id, man, {});
        // The tree is reopened before its bytes are taken, and every round starts from this copy.
        boom.heropen();
        bewaard = Bestandssysteem::inhoudVanBestand(boom.pad);
    }

    // Does the work on the same tree with each of its calls to the disk failing in turn. `beoordeel` gets the tree as
    // it was before and is after work that didn't fail, and whether the user was told of the failure.
    void
    metElkeHapering(const std::function<void(ClsDatabase&)>& werk,
                    const std::function<void(const std::string& was, const std::string& wordt, bool gemeld)>& beoordeel)
    {
        const std::string was = afdruk(*boom);
        // This undisturbed run gives the text that later rounds must reach if the work succeeds.
        werk(*boom);
        const std::string wordt = afdruk(*boom);
        bool gehaperd = true;
        // With work of three disk calls, rounds 0, 1 and 2 fail and round 3 does not, which ends
        // the loop after that round too has been judged. A failed expectation ends it earlier.
        for (int na = 0; gehaperd && !HasFailure(); ++na) {
            SCOPED_TRACE(na);
            boom.sluit();
            Bestandssysteem::vervangBestand(boom.pad, bewaard);
            ASSERT_TRUE(boom.open());
            bool gemeld = false;
            {
                // The block ends before the judge is called, so that the judge has a working disk.
                // For the same reason isGehaperd() is asked inside it.
                Meldingvanger meldingen;
                const HaperendeSchijf schijf(na);
                try {
                    werk(*boom);
                } catch (const Exception& fout) {
                    gemeld = !fout.Message.isEmpty();
                }
                // An exception with a text and a message shown both count as telling the user.
                gemeld = gemeld || !meldingen.gezien.isEmpty();
                gehaperd = schijf.isGehaperd();
            }
            beoordeel(was, wordt, gemeld);
        }
    }

    Testboom boom;
    std::uint32_t man = 0, vrouw = 0, kind = 0;
    QByteArray bewaard;
};
} // namespace

TEST_F(Hapering, EenPersoonGaatHelemaalOfNiet)
{
    const auto verwijder = [&](ClsDatabase& db) { db.verwijderPersoon(db.geefPersoon(man)); };
    metElkeHapering(verwijder, [&](const std::string& was, const std::string& wordt, bool gemeld) {
        const std::string nu = afdruk(*boom);
        EXPECT_TRUE(nu == wordt || (nu == was && gemeld)) << nu;
        // Once the man is gone his number goes to this new person, who would inherit any link or
        // fact that was left under it.
        const std::uint32_t nieuw = boom.persoon(u"Nieuw"_s);
        boom.heropen();
        EXPECT_TRUE(boom->koppelingenVan(nieuw).empty());
        EXPECT_FALSE(boom->heeftFeiten(boom->geefPersoon(nieuw)));
        EXPECT_TRUE(boom->verwijderPersoon(boom->geefPersoon(nieuw)));
        EXPECT_EQ(afdruk(*boom), nu);
    });
}

TEST_F(Hapering, EenPaarGaatHelemaalOfNietUitElkaar)
{
    const auto ontkoppel = [&](ClsDatabase& db) { db.ontkoppelPartner(db.zoekKoppeling(man, vrouw, ktPartner)); };
    metElkeHapering(ontkoppel, [&](const std::string& was, const std::string& wordt, bool gemeld) {
        const std::string nu = afdruk(*boom);
        EXPECT_TRUE(nu == wordt || (nu == was && gemeld)) << nu;
        // Reopening shows whether the file holds the same as the memory did.
        boom.heropen();
        EXPECT_EQ(afdruk(*boom), nu);
    });
}

TEST_F(Hapering, EenExportIsHeelOfMislukt)
{
    const QString pad = testmap() + u"uit.ged"_s;
    QByteArray heel; // as the first run writes it, in which nothing fails
    const auto exporteer = [&](ClsDatabase& db) {
        // The file of the round before is cleared first, or it could pass for the result of this
        // one.
        if (Bestandssysteem::bestaat(pad))
            Bestandssysteem::verwijder(pad);
        GedcomExport(db).exporteer(pad, Antwoord::ja);
        if (heel.isEmpty())
            heel = Bestandssysteem::inhoudVanBestand(pad);
    };
    metElkeHapering(exporteer, [&](const std::string& was, const std::string&, bool gemeld) {
        // A file that exists must equal the whole export byte for byte. Without a file the user
        // must have been told.
        EXPECT_TRUE(Bestandssysteem::bestaat(pad) ? Bestandssysteem::inhoudVanBestand(pad) == heel : gemeld);
        EXPECT_EQ(afdruk(*boom), was);
    });
}
