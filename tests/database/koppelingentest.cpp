/*
 * Tests the stored links themselves, the relation records they point to and the words shown for
 * them. A link is kept as two halves, one from each person's side, and adding, changing or
 * removing it has to treat both alike. Several tests put single halves or records straight into
 * the index, to create states that the ordinary calls don't make. Others reopen the tree to see
 * that the file holds what the memory did.
 */
#include "database/records/clsPersoonKoppelingVergelijk.h"
#include "dates/clsDatum.h"
#include "hulp/testboom.h"
#include "services/nsKwistel.h"
#include <QFile>

using namespace Qt::StringLiterals;

namespace
{
// Jan and Els with two children, and Jan's son of before.
struct Gezin : Testboom {
    std::uint32_t jan = persoon(u"Jan"_s, u"Berg"_s, 1, 1900), els = persoon(u"Els"_s, u"Vos"_s, 0, 1902);
    std::uint32_t kees = persoon(u"Kees"_s, u"Berg"_s, 1, 1930), an = persoon(u"An"_s, u"Berg"_s, 0, 1928);
    std::uint32_t piet = persoon(u"Piet"_s, u"Berg"_s, 1, 1920);
    // Two numbers are drawn before anything is stored under either, and they must still differ.
    std::uint32_t relatie = (*this)->nieuwRelatieId(), eerder = (*this)->nieuwRelatieId();

    Gezin()
    {
        ClsRelatieRecord record(relatie);
        record.persoon1 = jan;
        record.persoon2 = els;
        record.burgerlijkPlaats = 1;
        record.kerkelijkDatum = ClsDatum(1, 5, 1925).waarde();
        EXPECT_TRUE((*this)->voegRelatieToe(record, true));
        EXPECT_TRUE((*this)->voegKoppelingToe({jan, els, ktPartner, relatie}));
        // The last value is the place in the user's own order. Here it is the child's number, so
        // that order is the one in which the children were made and differs from that by birth.
        for (const auto ouder : {jan, els})
            for (const auto kind : {kees, an})
                EXPECT_TRUE((*this)->voegKoppelingToe({ouder, kind, ktKind, relatie, 0, 0, kind}));
        EXPECT_TRUE((*this)->voegKoppelingToe({jan, piet, ktKind, eerder, 0, 0, piet}));
    }
    std::vector<std::uint32_t> bij(std::uint32_t id, int type, bool volgordeGebruiker = false)
    {
        ClsPersoonKoppelingen lijst;
        (*this)->zoekGekoppeldePersonen(id, type, volgordeGebruiker, lijst);
        return ids(lijst);
    }
    static std::vector<std::uint32_t> ids(const ClsPersoonKoppelingen& lijst)
    {
        std::vector<std::uint32_t> uit;
        for (const ClsPersoonKoppeling& ingang : lijst)
            uit.push_back(ingang.persoon.idGet());
        return uit;
    }
};
using Ids = std::vector<std::uint32_t>;
} // namespace

TEST(Koppelingen, EenGezin)
{
    Gezin g;
    g.heropen();
    // Born in 1920, 1928 and 1930.
    EXPECT_EQ(g.bij(g.jan, ktKind), (Ids{g.piet, g.an, g.kees})); // by birth
    EXPECT_EQ(g.bij(g.jan, ktKind, true), (Ids{g.kees, g.an, g.piet}));
    EXPECT_EQ(g.bij(g.an, ktOuder), (Ids{g.jan, g.els}));
    ClsPersoonKoppelingen ouders, lijst;
    EXPECT_TRUE(g->zoekGekoppeldePersonen(g.an, ktOuder, false, ouders));
    g->zoekBroersEnZusters(ouders, lijst, false);
    // The brothers and sisters come from the children of both parents: An herself is among them,
    // and so is her half-brother Piet, each once.
    EXPECT_EQ(g.ids(lijst), (Ids{g.piet, g.an, g.kees}));
    ClsPersoonKoppelingen samen;
    g->zoekGemeenschappelijkeKinderen(g.els, g.jan, samen, false);
    EXPECT_EQ(g.ids(samen), (Ids{g.an, g.kees}));
    EXPECT_EQ(g->geefBiologischeVader(g.an), g.jan);
    EXPECT_EQ(g->geefBiologischeMoeder(g.an), g.els);
    EXPECT_EQ(g->geefBiologischeMoeder(g.piet), 0u);
    EXPECT_EQ(g->telOudersVanSoort(g.an, 0), 2);
    EXPECT_TRUE(g->isBiologischKind(g.els, g.an));
    EXPECT_FALSE(g->isBiologischKind(g.els, g.piet));

    // The civil place counts as the event, though only the church's date is known.
    EXPECT_TRUE(g->zoekGekoppeldePersonen(g.jan, ktPartner, false, lijst));
    ASSERT_EQ(lijst.size(), 1);
    EXPECT_EQ(lijst[0].relatieGebeurtenis, 0u);
    EXPECT_EQ(lijst[0].relatieDatum, 0u);
    EXPECT_EQ(lijst[0].relatiePlaats, 1u);
    // A search without a result also empties the list, which still held Els from the search
    // before.
    EXPECT_FALSE(g->zoekGekoppeldePersonen(99, ktPartner, false, lijst));
    EXPECT_TRUE(lijst.isLeeg());
}

// The events at which somebody was a witness, in order of their dates.
TEST(Koppelingen, GetuigdeGebeurtenissen)
{
    Gezin g;
    const auto ger = g.persoon(u"Ger"_s);
    const ClsPersoon an = g->geefPersoon(g.an);
    ClsPersoon gedoopt = an;
    gedoopt.doopdatumSet(ClsDatum(3, 3, 1928).waarde());
    // The person is written as a pair of old and new, so the change is made in a copy.
    g->schrijfPersoon(an, gedoopt, true);
    ClsOverlijdenRecord overlijden(g.els);
    overlijden.aangiftedatum = ClsDatum(4, 4, 1980).waarde();
    g->voegOverlijdenToe(overlijden);
    g->voegKoppelingToe({g.els, ger, ktGetuigeOverlijden});
    // The 1 selects the baptism, so An counts with 3 March 1928. In the next link it selects the
    // church wedding, 1 May 1925.
    g->voegKoppelingToe({g.an, ger, ktGetuigeGeboorte, 0, 1});
    g->voegKoppelingToe({g.jan, ger, ktGetuigeHuwelijk, g.relatie, 1});
    // No relation has this number.
    g->voegKoppelingToe({g.piet, ger, ktGetuigeHuwelijk, 12345});

    ClsPersoonKoppelingen getuigd;
    EXPECT_TRUE(g->zoekAlleGekoppeldePersonen(ger, getuigd));
    getuigd.sorteer(ClsPersoonKoppelingVergelijkGebeurtenisdatum(*Database));
    // Piet without a date comes first, then 1925 for Jan, 1928 for An and the report of the death
    // of Els in 1980.
    EXPECT_EQ(g.ids(getuigd), (Ids{g.piet, g.jan, g.an, g.els})); // an unknown relation has no date
    EXPECT_EQ(getuigd[1].gebeurtenisdatum(*Database), ClsDatum(1, 5, 1925).waarde());
    ClsPersoonKoppelingen lijst;
    g->zoekKoppelingenVanSoort(g.jan, ktGetuigeHuwelijk, g.relatie, lijst);
    EXPECT_EQ(g.ids(lijst), (Ids{ger}));
}

TEST(Koppelingen, TweeHelftenVanEenKoppeling)
{
    Testboom boom;
    const auto a = boom.persoon(u"A"_s), b = boom.persoon(u"B"_s);
    ClsDatabase& db = *boom;
    ClsKoppelingRecord ouder(a, b, ktOuder, 5, 0, 1, 7);
    EXPECT_TRUE(db.voegKoppelingToe(ouder));
    ClsKoppelingRecord gelijk(a, b, ktOuder, 5, 0, 3, 9); // certainty and place don't make another link
    // Persons, type, relation and kind of parenthood decide whether a link is the same. This one
    // differs only in certainty, 3 instead of 1, and order, 9 instead of 7.
    EXPECT_FALSE(db.voegKoppelingToe(gelijk));
    EXPECT_TRUE(db.voegKoppelingToe({a, b, ktOuder, 5, 1})); // adopted as well
    // Two links were accepted, each with two halves.
    EXPECT_EQ(db.koppelingen.aantal(), 4u);

    // Of a link that stands there half, the other half is added; the answer is no.
    db.koppelingen.voegIndexRecordToe({b, a, ktPartner, 9}, ClsDatabase::vergelijkKoppelingrecords);
    EXPECT_FALSE(db.voegKoppelingToe({a, b, ktPartner, 9}));
    EXPECT_EQ(db.koppelingen.aantal(), 6u);

    EXPECT_TRUE(db.wijzigBetrouwbaarheid(gelijk));
    EXPECT_EQ(db.zoekKoppeling(a, b, ktOuder).betrouwbaarheid, 3u);
    EXPECT_EQ(db.zoekKoppeling(b, a, ktKind).betrouwbaarheid, 3u);
    // Only the certainty was taken over: the order is still 7, not the 9 of the record that was
    // passed.
    EXPECT_EQ(db.zoekKoppeling(a, b, ktOuder).volgorde, 7u);
    // For a link that isn't there an empty record comes back, to be recognised by id1 being 0.
    EXPECT_EQ(db.zoekKoppeling(a, b, ktGetuigeGeboorte).id1, 0u);

    // A change from one side leaves the other's order alone.
    db.koppelingen[std::uint32_t(db.koppelingen.bepaalPositieInIndexbestand({b, a, ktKind, 5},
                                                                            ClsDatabase::vergelijkKoppelingrecords))]
        .volgorde = 4;
    EXPECT_TRUE(db.wijzigKoppeling(ouder, 2));
    EXPECT_EQ(db.koppelingenVan(b).back().volgorde, 4u);
    // The record passed in is brought up to date as well, which the next change relies on to find
    // the link.
    EXPECT_EQ(ouder.subsoort, 2);
    EXPECT_FALSE(db.isBiologischKind(b, a));
    EXPECT_TRUE(db.wijzigKoppelingType(ouder, ktGetuigeGeboorte));
    // The other half gets the opposite type and keeps its subsoort of 2.
    EXPECT_EQ(db.zoekKoppeling(b, a, ktGeboorteGetuigd).subsoort, 2);

    // Two families of one child become one.
    for (const std::uint32_t gezin : {20u, 21u})
        EXPECT_TRUE(db.voegKoppelingToe({a, b, ktKind, gezin}));
    // Only family 20 is named, but the link under 21 is taken along: one link under 30 is left.
    EXPECT_TRUE(db.wijzigGezinVanKind({a, b, ktKind, 20}, 30));
    const auto alle = db.koppelingenVan(a);
    EXPECT_EQ(std::count_if(alle.begin(), alle.end(), [](const auto& k) { return k.type == ktKind; }), 1);
    EXPECT_EQ(db.zoekKoppeling(a, b, ktKind).relatieId, 30u);

    // While another thread owns the tree nothing changes, and nobody waits for it.
    const std::uint32_t aantal = db.koppelingen.aantal();
    alleenLezenModus = true;
    EXPECT_FALSE(db.voegKoppelingToe({a, b, ktPartner, 77}));
    // In this mode removing and changing answer with true although nothing is done, while adding
    // answers with false. The count and the family number below show that nothing changed.
    EXPECT_TRUE(db.verwijderKoppeling({a, b, ktPartner, 9}));
    EXPECT_TRUE(db.wijzigGezinVanKind({a, b, ktKind, 30}, 31));
    alleenLezenModus = false;
    EXPECT_EQ(db.koppelingen.aantal(), aantal);
    EXPECT_EQ(db.zoekKoppeling(a, b, ktKind).relatieId, 30u);

    // These are only the links of a. The halves of b must go along, or the count after reopening
    // isn't 0.
    for (const ClsKoppelingRecord& koppeling : alle)
        EXPECT_TRUE(db.verwijderKoppeling(koppeling));
    boom.heropen();
    EXPECT_EQ(boom->koppelingen.aantal(), 0u);
}

TEST(Koppelingen, Relaties)
{
    Testboom boom;
    const auto a = boom.persoon(u"A"_s), b = boom.persoon(u"B"_s);
    ClsDatabase& db = *boom;
    const std::uint32_t id = db.nieuwRelatieId();
    // A number found in a link is in use, even without a relation record. The next number is still
    // id + 1, since that one is free.
    db.koppelingen.voegIndexRecordToe({a, b, ktKind, id + 2}, ClsDatabase::vergelijkKoppelingrecords);
    EXPECT_EQ(db.nieuwRelatieId(), id + 1);

    ClsRelatieRecord relatie(id);
    relatie.persoon1 = a;
    relatie.persoon2 = b;
    relatie.typeSet(rvSamenleven);
    EXPECT_TRUE(db.schrijfRelatie(relatie, true));
    EXPECT_EQ(db.geefPersoon(a).wijzigingsdatumGet(), ClsDatum(15, 6, 2026).waarde());
    relatie.typeSet(rvHuwelijk);
    relatie.burgerlijkDatum = ClsDatum(1, 2, 1950).waarde();
    // The answer is true for a record that is there already, but its contents are not replaced.
    // That takes schrijfRelatie, as the lines below show.
    EXPECT_TRUE(db.voegRelatieToe(relatie, true)); // stands there already, and stays as it is
    ClsRelatieRecord gelezen;
    db.leesRelatie(id, a, b, gelezen, false);
    EXPECT_EQ(gelezen.typeGet(), rvSamenleven);
    EXPECT_TRUE(db.schrijfRelatie(relatie, true));
    boom.heropen();
    gelezen = ClsRelatieRecord(id);
    boom->leesRelatieRecord(gelezen);
    EXPECT_EQ(gelezen, relatie);
    // The assignment inside the call empties the record first, so the unknown form can't be a
    // leftover of the read before.
    boom->leesRelatie(999, a, b, gelezen = ClsRelatieRecord(), true);
    EXPECT_EQ(gelezen.typeGet(), rvOnbekend);

    // One id in the index twice: the record with less in it goes.
    ClsRelatieRecord leeg(id);
    leeg.typeSet(rvHuwelijk);
    // Appended without an entry in the index, which is then made by hand to point to record 1. The
    // index now has this id twice, with the poorer record in front.
    boom->relaties.voegNieuwRecordToeAanHetEindeVanHetDatabestand(leeg, true);
    ClsRelatieIndexRecord ingang(id);
    ingang.recordnummer = 1;
    boom->relatieIndex.voegIndexRecordToe(ingang);
    EXPECT_EQ(boom->relatieIndex[0].recordnummer, 1u);
    EXPECT_TRUE(boom->herstelDubbeleRelatie(0, 1));
    QFile log(testmap() + u"Familie.log"_s);
    ASSERT_TRUE(log.open(QIODevice::ReadOnly));
    const QByteArray bytes = log.readAll();
    // The log is read as UTF-16, two bytes to a character. Carriage returns are dropped so that
    // the lines can be compared with a plain line feed.
    const QString regels =
        QString::fromUtf16(reinterpret_cast<const char16_t*>(bytes.data()), bytes.size() / 2).remove(u'\r');
    // The record that is dropped is written to the log with its empty fields, so that what it held
    // can be looked up.
    EXPECT_TRUE(regels.contains(u"\ntype: huwelijk\nkinderloos: nee\ndatum: \nplaats: \nbron: \n"_s));
    EXPECT_TRUE(regels.contains(u"\nscheiding type: \nnotitie: \n"_s));
    EXPECT_EQ(boom->relatieIndex.aantal(), 1u);
    // The fuller record, number 0, is the one that remains, although it stood second in the index.
    EXPECT_EQ(boom->relatieIndex[0].recordnummer, 0u);
    boom->verwijderRelatie(a, b, id);
    EXPECT_EQ(boom->relatieIndex.aantal(), 0u);
}

TEST(Koppelingen, Woorden)
{
    ClsPersoonKoppeling k;
    // All calls share `k`. What is set on it further down, such as a divorce date or a form of
    // relation, holds for every later call too.
    const auto woord = [&](int type, unsigned geslacht, unsigned diepte, int soort = 0) {
        k.koppeling.typeSet(type);
        k.koppeling.subsoort = soort;
        k.persoon.geslachtSet(geslacht);
        return k.verwantschapswoord(diepte, true).toStdString();
    };
    EXPECT_EQ(woord(ktOuder, 0, 1), "moeder");
    EXPECT_EQ(woord(ktOuder, 0, 1, 1), "[adoptie] moeder");
    EXPECT_EQ(woord(ktOuder, 1, 4), "betovergrootvader");
    // Depth 64 is the last that has a word of its own for parents, and 65 falls back to the plain
    // one. For children the words run to depth 4, and depth 5 gives dots without the prefix for
    // adoption.
    EXPECT_EQ(woord(ktOuder, 2, 64), "vooredelstamoudbetovergrootouder");
    EXPECT_EQ(woord(ktOuder, 2, 65), "ouder");
    EXPECT_EQ(woord(ktKind, 1, 0), "zoon");
    EXPECT_EQ(woord(ktKind, 2, 4, 2), "[pleeg] achterachterkleinkind");
    EXPECT_EQ(woord(ktKind, 1, 5, 1), "...");
    EXPECT_EQ(woord(ktGetuigeGeboorte, 1, 1), "");
    EXPECT_EQ(woord(ktPartner, 0, 1), "echtgenote");
    EXPECT_EQ(woord(ktPartner, 2, 1), "partner");
    // A date other than 0 is enough to make it a former partner.
    k.scheidingsDatum = 1;
    EXPECT_EQ(woord(ktPartner, 1, 1), "ex-echtgenoot");
    k.relatievorm = rvSamenleven;
    EXPECT_EQ(woord(ktPartner, 1, 1), "ex-partner");
    // The first argument chooses between a phrase with a verb and a noun, the second asks for a
    // capital.
    EXPECT_EQ(k.relatievormTekst(true, true), u"Samen gaan leven"_s);
    k.relatievorm = rvHuwelijk;
    k.relatieGebeurtenis = 2;
    EXPECT_EQ(k.relatievormTekst(true, false), u"in ondertrouw gegaan"_s);
    EXPECT_EQ(k.relatievormTekst(false, true), u"Ondertrouw"_s);
    // A form without a text gives an empty string.
    k.relatievorm = 6;
    EXPECT_EQ(k.relatievormTekst(false, true), QString());
}

// What a full disk refuses is not reported as done, and isn't there.
TEST(Koppelingen, VolleSchijf)
{
    Testboom boom;
    const auto a = boom.persoon(u"A"_s), b = boom.persoon(u"B"_s);
    {
        // Nothing can be written within this block. The link must be refused as a whole, with
        // neither half left in memory.
        const Stroomuitval vol(0);
        meldingscript().verwacht(u"Kwistel kan het record niet schrijven."_s);
        EXPECT_FALSE(boom->voegKoppelingToe({a, b, ktPartner, 1}));
        EXPECT_EQ(boom->koppelingen.aantal(), 0u);
    }
    EXPECT_TRUE(boom->voegKoppelingToe({a, b, ktPartner, 1}));
    ClsGeboorteRecord geboorte(a);
    // Each round lets the writing go on a little longer, until the birth can be stored. Up to then
    // the index must stay empty, whether the call returns false or throws, as `gelukt` keeps 0 in
    // both cases.
    for (int na = 0, gelukt = 0; !gelukt; ++na) {
        const Stroomuitval vol(na);
        stilleModus = true;
        try {
            gelukt = boom->voegGeboorteToe(geboorte);
        } catch (const std::exception&) {
        }
        // Placed after the catch, so that the flag is also cleared when the call has thrown.
        stilleModus = false;
        EXPECT_EQ(boom->geboorteIndex.aantal(), unsigned(gelukt)) << na;
    }
    boom.heropen();
    // The two halves of the one link that was accepted. The failed attempts have left nothing in
    // the file either.
    EXPECT_EQ(boom->koppelingen.aantal(), 2u);
    EXPECT_EQ(boom->geboorteIndex.aantal(), 1u);
}
