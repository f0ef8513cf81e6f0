/*
 * Checks that replacing, merging, sorting, clearing and removing texts reaches the stored fields
 * that refer to them and leaves the others alone. A table of byte offsets fills raw records with
 * text ids, so the expected bytes do not depend on the code under test. Several tests start from
 * vulBoom, which stores one person with text 1 everywhere and one with text 3, change a text
 * through Tekstonderhoud and compare the records or the ids in use. Reopening the tree, or
 * comparing memory with the files, shows whether both copies have followed.
 */
#include "check/overzichten.h"
#include "database/tekstvelden.h"
#include "hulp/testboom.h"
#include "hulp/volleschijf.h"
#include "services/nsKwistel.h"
#include <cstring>

using namespace Qt::StringLiterals;

namespace
{
// Where the stored records keep their text ids, by byte offset: written out apart from the program's own table.
struct Plek {
    eKwistelbestand lijst, bestand;
    std::vector<int> offsets;
    // Only compared for kbFeit, where offset 40 holds a different kind of text for each kind of
    // fact. The rows of kbBron and kbNotitie keep this default, so they are filled in the title
    // fact alone and each offset counts as exactly one use.
    int feitsoort = fsTitel;
};
const std::vector<Plek> plekken = {{kbCode, kbPersoon, {76}},
                                   {kbVoornaam, kbPersoon, {88, 92}},
                                   {kbTussenvoegsel, kbPersoon, {84}},
                                   {kbAchternaam, kbPersoon, {80}},
                                   {kbPlaats, kbPersoon, {100, 104, 108, 112}},
                                   {kbPlaats, kbRelatie, {20, 32, 44, 56}},
                                   {kbPlaats, kbFeit, {44}, fsAdres},
                                   {kbStraat, kbFeit, {40}, fsAdres},
                                   {kbLand, kbFeit, {48}, fsAdres},
                                   {kbBeroep, kbFeit, {52}, fsBeroep},
                                   {kbReligie, kbFeit, {56}, fsReligie},
                                   {kbCategorie, kbFeit, {40}, fsOverig},
                                   {kbFunctie, kbFeit, {40}, fsFunctie},
                                   {kbHeerlijkheid, kbFeit, {40}, fsHeerlijkheid},
                                   {kbOnderscheiding, kbFeit, {40}, fsOnderscheiding},
                                   {kbOpleiding, kbFeit, {40}, fsOpleiding},
                                   {kbPredikaat, kbFeit, {40}, fsPredikaat},
                                   {kbTitel, kbFeit, {40}},
                                   {kbVermeld, kbFeit, {40}, fsVermelding},
                                   {kbOorzaakOverlijden, kbOverlijden, {20}},
                                   {kbRedenScheiding, kbRelatie, {60}},
                                   {kbUitzoeken, kbPersoon, {116, 120, 124}},
                                   {kbBron, kbGeboorte, {28, 32, 36}},
                                   {kbBron, kbRelatie, {24, 36, 48, 64}},
                                   {kbBron, kbOverlijden, {24, 32, 36}},
                                   {kbBron, kbFeit, {36}},
                                   {kbNotitie, kbPersoon, {128, 132, 136, 140}},
                                   {kbNotitie, kbRelatie, {68}},
                                   {kbNotitie, kbFeit, {60}},
                                   {kbGroepTekst, kbGroep, {4}}};

// The same ids in every list, so that a replacement in a field of another list shows.
constexpr std::uint32_t oud = 1, nieuw = 2, anders = 3;

// The offsets count from the first byte of Record, which must therefore be the stored record type
// itself. A caller with a ClsPersoon names ClsPersoonRecord as the template argument, so that the
// reference binds to that part of the person.
template <class Record>
void vul(Record& record, eKwistelbestand bestand, const std::function<std::uint32_t(eKwistelbestand)>& idVan,
         int feitsoort = -1)
{
    for (const Plek& plek : plekken)
        if (plek.bestand == bestand && (bestand != kbFeit || plek.feitsoort == feitsoort))
            for (const int offset : plek.offsets) {
                const std::uint32_t id = idVan(plek.lijst);
                std::memcpy(reinterpret_cast<char*>(&record) + offset, &id, sizeof id);
            }
}

// A person who has the text `id` in every field there is.
void voegVolPersoonToe(Testboom& boom, std::uint32_t id)
{
    const auto tekst = [id](eKwistelbestand) { return id; };
    ClsPersoon persoon;
    vul<ClsPersoonRecord>(persoon, kbPersoon, tekst);
    const std::uint32_t wie = boom->voegPersoonToe(persoon);
    ClsGeboorteRecord geboorte(wie);
    vul(geboorte, kbGeboorte, tekst);
    boom->voegGeboorteToe(geboorte);
    ClsOverlijdenRecord overlijden(wie);
    vul(overlijden, kbOverlijden, tekst);
    boom->voegOverlijdenToe(overlijden);
    ClsRelatieRecord relatie(wie);
    relatie.persoon1 = wie;
    vul(relatie, kbRelatie, tekst);
    boom->voegRelatieToe(relatie, false);
    // records() takes the index of a fact in the file for its kind, which holds only while this
    // loop goes up one at a time from a first kind with the value 0.
    for (int soort = fsAdres; soort <= fsVermelding; ++soort) {
        ClsFeitRecord feit;
        feit.soort = soort;
        vul(feit, kbFeit, tekst, soort);
        boom->voegFeitToe(wie, itemPersoon, feit, false);
    }
    ClsGroepRecord groep;
    vul(groep, kbGroep, tekst);
    boom->voegGroepToe(groep);
    boom->voegGroepkoppelingenToe({{{wie, itemPersoon, groep.id, itemGroep}}});
}

// Each list gets the three texts in the same order, which gives them the ids 1, 2 and 3. Nobody
// uses Leiden, so it can be the target of a merge, and the person with Ede shows whether a change
// goes too far. The person with `oud` must be stored first, because records() puts its expected
// ids in the first half of each file.
void vulBoom(Testboom& boom)
{
    for (const Onderhoudssoort& soort : onderhoudssoorten())
        for (const QString& tekst : {u"Leyden"_s, u"Leiden"_s, u"Ede"_s})
            boom->tekstlijst(soort.lijst).nieuweTekst(tekst, true);
    voegVolPersoonToe(boom, oud);
    voegVolPersoonToe(boom, anders);
}

// All records, byte for byte. `idVan` gives what to put in the fields of the first person's records.
QByteArray records(Testboom& boom, const std::function<std::uint32_t(eKwistelbestand)>& idVan = {})
{
    QByteArray uit;
    // Both people have equally many records in each file, so with 2 people index 0 is filled with
    // the expected ids and index 1 is taken as it is. Only the copy in memory changes, never the
    // file.
    const auto lees = [&]<class Record>(ClsBestandMetDatarecords<Record>& bestand, eKwistelbestand soort) {
        for (std::uint32_t i = 0, aantal = bestand.aantalRecords(); i < aantal; ++i) {
            Record record;
            EXPECT_EQ(bestand.leesRecordUitDataBestand(record, i), 1);
            if (idVan && i < aantal / 2)
                vul(record, soort, idVan, int(i)); // the facts were made in order of kind
            uit.append(reinterpret_cast<const char*>(&record), sizeof record);
        }
    };
    lees(boom->personen, kbPersoon);
    lees(boom->geboorten, kbGeboorte);
    lees(boom->overlijdens, kbOverlijden);
    lees(boom->relaties, kbRelatie);
    lees(boom->feiten, kbFeit);
    lees(boom->groepen, kbGroep);
    return uit;
}

void verwachtGeheugenAlsSchijf(Testboom& boom)
{
    for (const ClsPersoon* persoon : boom->personenlijst.allePersonen()) {
        ClsPersoonRecord record;
        boom->personen.leesRecordUitDataBestand(record, persoon->geefRecordnummer());
        EXPECT_TRUE(record == *persoon);
    }
    for (const ClsFeitRecord* feit : boom->feitenlijst) {
        ClsFeitRecord record;
        boom->feiten.leesRecordUitDataBestand(record, feit->recordnummer);
        EXPECT_TRUE(record == *feit);
    }
}
} // namespace

// Merges text 1 into text 2 in one list after another of the same tree. `gedaan` grows along, so
// the expected bytes hold 2 for the lists that have had their turn and still 1 for the rest.
TEST(Tekstonderhoud, SamenvoegenRaaktAlleVeldenVanDeSoortEnGeenAndere)
{
    Testboom boom;
    vulBoom(boom);
    std::set<eKwistelbestand> gedaan;
    for (const Onderhoudssoort& soort : onderhoudssoorten()) {
        if (!soort.wijzigbaar())
            continue;
        SCOPED_TRACE(soort.lijst);
        boom->personenlijst.leegSelectie();
        // Only person 2 is selected, while the uses belong to person 1: searching and replacing
        // must look beyond the selection and leave it at one person.
        boom->personenlijst.zorgInSelectie(boom->geefPersoon(2));
        Tekstonderhoud teksten(*boom, soort.lijst);
        int velden = 0;
        for (const Plek& plek : plekken)
            velden += plek.lijst == soort.lijst ? int(plek.offsets.size()) : 0;
        const ClsPersoonRegels gebruik = teksten.vulResultaat(oud);
        EXPECT_EQ(gebruik.aantal(), velden);
        EXPECT_TRUE(std::all_of(gebruik.begin(), gebruik.end(), [](const auto& regel) { return regel.recordId == 1; }));

        gedaan.insert(soort.lijst);
        const QByteArray verwacht =
            records(boom, [&](eKwistelbestand lijst) { return gedaan.contains(lijst) ? nieuw : oud; });
        // Leiden already exists as text 2, so this is a merge and two of the three texts remain.
        teksten.wijzigTekst(oud, u"Leiden"_s);
        verwachtGeheugenAlsSchijf(boom);
        EXPECT_EQ(boom->personenlijst.aantal(), 1);
        boom.heropen();
        EXPECT_EQ(records(boom), verwacht);
        EXPECT_EQ(boom->tekstlijst(soort.lijst).aantal(), 2u);
    }
}

// `na` goes up each round, so the failure comes later each time, until the change gets through
// without an exception and sets `klaar`. Each round needs a fresh tree under its own name, since
// the previous one may have stopped halfway.
TEST(Tekstonderhoud, NaEenStoringWijstGeenRecordNaarEenVerwijderdeTekst)
{
    for (const eKwistelbestand soort : {kbPlaats, kbBron})
        for (const bool stroom : {true, false})
            for (int na = 0, klaar = false; !klaar; ++na) {
                SCOPED_TRACE(u"%1 %2 %3"_s.arg(soort).arg(stroom).arg(na).toStdString());
                Testboom boom(u"Boom%1_%2_%3"_s.arg(soort).arg(stroom).arg(na));
                vulBoom(boom);
                boom.heropen();
                const auto wijzig = [&] {
                    stilleModus = true;
                    try {
                        Tekstonderhoud(*boom, soort).wijzigTekst(oud, u"Lugdunum"_s);
                        klaar = true;
                    } catch (const std::exception&) {
                    }
                };
                // After a power failure the tree is opened again from what is on disk. After a
                // full disk the same open tree goes on, so there memory and files must agree
                // without a reopen.
                if (stroom) {
                    Stroomuitval uitval(na);
                    uitval.verliesWatNietVastligt();
                    wijzig();
                    boom.valUit();
                } else {
                    const VollopendeSchijf vol(na);
                    wijzig();
                }
                if (stroom) {
                    ASSERT_TRUE(boom.open());
                }
                stilleModus = false;
                verwachtGeheugenAlsSchijf(boom);
                EXPECT_EQ(boom->personen.modus, ClsBestandbasis::opSchijf);
                // A change that was broken off may leave the old or the new id in use, as long as
                // that id has a text; 0 stands for an empty field. After a completed change the
                // old id must be gone, because Lugdunum gets an id of its own.
                const std::set<std::uint32_t> gebruikt = boom->verzamelGebruikteTekstIds(soort);
                for (const std::uint32_t id : gebruikt)
                    EXPECT_TRUE(id == 0 || !boom->tekstlijst(soort).leesTekst(id).isNull()) << id;
                EXPECT_TRUE(!klaar || !gebruikt.contains(oud));
            }
}

TEST(Tekstonderhoud, EenGeweigerdeTekstVerandertNiets)
{
    Testboom boom;
    vulBoom(boom);
    const QByteArray voor = records(boom);
    alleenLezenModus = true;
    EXPECT_ANY_THROW(Tekstonderhoud(*boom, kbPlaats).wijzigTekst(oud, u"Lugdunum"_s));
    EXPECT_ANY_THROW(Tekstonderhoud(*boom, kbGroepTekst).vervangTekstId(oud, nieuw));
    alleenLezenModus = false;
    EXPECT_EQ(records(boom), voor);
    EXPECT_EQ(boom->plaatsen.leesTekst(oud), u"Leyden"_s);

    Tekstonderhoud(*boom, kbPlaats).wijzigTekst(oud, u"LEYDEN"_s); // only the capitals: the id stays
    EXPECT_EQ(records(boom), voor);
    EXPECT_EQ(boom->plaatsen.leesTekst(oud), u"LEYDEN"_s);
}

TEST(Tekstonderhoud, SorteertekstenVolgenEnDeLijstOok)
{
    Testboom boom;
    for (const QString& naam : {u"Berg"_s, u"Smit"_s, u"Vos"_s})
        boom.persoon(u"A"_s, naam);
    Tekstonderhoud namen(*boom, kbAchternaam);
    // Smit (2) and Vos (3) both sort as Berg (1). When Berg merges into Vos, Smit must sort as Vos
    // instead, while Vos would sort as itself and has to lose its sort text.
    namen.sorteerAls(2, u"Berg"_s);
    namen.sorteerAls(3, u"Berg"_s);
    namen.wijzigTekst(1, u"Vos"_s);
    EXPECT_EQ(namen.lijst.leesSorteerTekst(2), u"Vos"_s);
    namen.sorteerAls(2, u"Zwart"_s);
    EXPECT_EQ(boom.namen(), "A Vos, A Vos, A Smit");
    boom.heropen();
    std::uint32_t link = 99;
    boom->achternamen.geefTekstOpPositie(1, &link, true);
    EXPECT_EQ(link, 0u); // "Vos" sorted as the text that it replaced
}

TEST(Tekstonderhoud, AlleenWatNiemandGebruiktWordtVerwijderd)
{
    Testboom boom;
    boom.persoon(u"Jan"_s, u"T"_s);
    boom->personenlijst.leegSelectie();
    {
        Tekstonderhoud namen(*boom, kbAchternaam);
        // T (1) sorts as S (2), and S sorts as U (3). Jan uses T although he is not selected, and
        // T needs S, but U only serves S, which nobody has as a name. Just U is superfluous.
        namen.sorteerAls(1, u"S"_s);
        namen.sorteerAls(2, u"U"_s);
        EXPECT_FALSE(namen.verwijderOngebruikt(1));
        EXPECT_FALSE(namen.verwijderOngebruikt(2));
        EXPECT_EQ(namen.verwijderOverbodige(), 1);
        EXPECT_EQ(namen.lijst.nieuweTekst(u"Vreemd"_s, true), 3u); // the id of "U" again
    }
    ClsGroepRecord zonderLeden;
    zonderLeden.naam = boom->groepsnamen.nieuweTekst(u"Leeg"_s, true);
    boom->voegGroepToe(zonderLeden);
    boom.heropen();
    // Text 3 is Vreemd by now, so a link to 3 left behind in S would lead to the wrong name.
    EXPECT_EQ(boom->achternamen.leesTekst(2, true), u"S"_s);
    EXPECT_TRUE(Tekstonderhoud(*boom, kbAchternaam).verwijderOngebruikt(3));
    EXPECT_FALSE(Tekstonderhoud(*boom, kbGroepTekst).verwijderOngebruikt(zonderLeden.naam));
}

TEST(Tekstonderhoud, VeldenWissenZoekenEnOverzichten)
{
    Testboom boom;
    vulBoom(boom);
    Tekstonderhoud plaatsen(*boom, kbPlaats); // Ede, Leiden, Leyden
    EXPECT_EQ(plaatsen.positieVanaf(u"lei"_s), 1u);
    EXPECT_EQ(plaatsen.positieVanaf(u"z"_s), 0u);
    // The search begins at Leyden, position 2, finds no match there and goes round to Leiden at 1,
    // whatever the capitals.
    EXPECT_EQ(plaatsen.zoekTekst(u"IDE"_s, 2), 1u);
    EXPECT_FALSE(plaatsen.zoekTekst(u"q"_s, 1));

    // The range takes in Leiden, which nobody uses, and Leyden, with the 4 places of person 1, the
    // 4 of the relation and the 1 of the address: 9 jumps. Ede at position 0 falls outside it, so
    // person 2 does not appear.
    const QString html = Overzichten::personenPerTekst(plaatsen, u"Onderhoud"_s, 1, 3);
    EXPECT_EQ(html.count(u"[JUMP]1\""_s), 9);
    EXPECT_EQ(html.count(u"[Geen personen]"_s), 1);
    EXPECT_FALSE(html.contains(u"[JUMP]2"_s));

    plaatsen.wisVelden(plaatsen.vulResultaat(oud));
    EXPECT_EQ(boom->geefPersoon(1).doopplaatsGet(), 0u);
    EXPECT_EQ(plaatsen.vulResultaat(oud).aantal(), 5); // the relation and the address keep theirs
}
