/*
 * Describes the kinds of record file in one constant table, which `bestandsoort` searches by
 * number. The enum gives each kind its number, the family tells how its contents are organised,
 * and a table row ties these to the file name ending, the display name and the record length.
 * Everything is fixed at compile time, so it can be read from any thread without a lock. A new
 * kind needs both an enumerator and a row.
 */
#pragma once
#include <array>
#include <cstdint>

// The 48 record files of a tree: number, file name ending, Dutch name, family, and the bytes of one stored record or
// entry (in a data file with the four bytes that tell whether it is deleted).
enum eKwistelbestand : std::int32_t {
    kbAantekening = 0,
    kbAantekeningNodes = 1,
    kbAchternaam = 2,
    kbBeroep = 3,
    kbBron = 4,
    // The numbers 5 and 6 have no kind, so a number is not a place in `bestandsoorten`:
    // kbCategorie is 7 but stands at place 5.
    kbCategorie = 7,
    kbCode = 8,
    kbConditie = 9,
    kbConditieIndex = 10,
    kbFeit = 11,
    kbFeitKoppelingen = 12,
    kbFunctie = 13,
    kbGeboorte = 14,
    kbGeboorteIndex = 15,
    kbGroep = 16,
    kbGroepTekst = 17,
    kbGroepIndex = 18,
    kbGroepKoppelingen = 19,
    kbHeerlijkheid = 20,
    kbKoppelingenIndex = 21,
    kbLand = 22,
    kbMyHeritageMatch = 23,
    kbMyHeritageMatchIndex = 24,
    kbMyHeritageMatchUrlPrefix = 25,
    kbMyHeritageValueAdd = 26,
    kbMyHeritageValueAddIndex = 27,
    kbMateriaal = 28,
    kbMateriaalKoppelingen = 29,
    kbNotitie = 30,
    kbOnderscheiding = 31,
    kbOpleiding = 32,
    // Shares the display name "Materiaal" with kbMateriaal, 28, though its number lies apart:
    // related kinds need not be neighbours.
    kbMateriaalTekst = 33,
    kbOorzaakOverlijden = 34,
    kbOverlijden = 35,
    kbOverlijdenIndex = 36,
    kbPersoon = 37,
    kbPlaats = 38,
    kbPredikaat = 39,
    kbRedenScheiding = 40,
    kbRelatie = 41,
    kbRelatieIndex = 42,
    kbReligie = 43,
    kbStraat = 44,
    kbTitel = 45,
    kbUitzoeken = 46,
    kbVermeld = 47,
    kbVoornaam = 48,
    // The highest number, not the count of kinds. The counters in boomstand.cpp take their array
    // size from it, so a kind with a higher number needs that size changed too.
    kbTussenvoegsel = 49,
};

// The family also decides whether `lengte` means anything: rows of data, index and join have a
// fixed length, those of tekst and aantekeningen have 0.
enum class Bestandsfamilie {
    data,         // records of one length, found by their number
    index,        // sorted entries, shown with " index" behind the name
    join,         // sorted links, each stored from both ends
    tekst,        // a list of texts
    aantekeningen // the tree of notes, the only one whose name is not translated
};

struct Bestandsoort {
    eKwistelbestand soort;
    // Unique in the table, but one may begin like another: "_ci" and "_cii". Compare it together
    // with ".kwr", or as a whole.
    const char16_t* achtervoegsel; // followed by ".kwr"
    // Not unique: "Groep" names a data file, a text file and an index. Use `soort` to tell them
    // apart.
    const char16_t* weergavenaam;
    Bestandsfamilie familie;
    // For the data family the four bytes of the deletion mark are included: a kbPersoon record of
    // 148 bytes has 144 left for the rest. Rule out 0 before dividing a file size by this.
    int lengte; // 0 where records differ in length
};

// The rows follow the order of the enum. The size is written out: a row too many does not compile,
// but one too few leaves an empty last row with null pointers and number 0.
inline constexpr std::array<Bestandsoort, 48> bestandsoorten{{
    {kbAantekening, u"_aa", u"Aantekening", Bestandsfamilie::tekst, 0},
    {kbAantekeningNodes, u"_at", u"AantekeningNodes", Bestandsfamilie::aantekeningen, 0},
    {kbAchternaam, u"_an", u"Achternaam", Bestandsfamilie::tekst, 0},
    {kbBeroep, u"_bp", u"Beroep", Bestandsfamilie::tekst, 0},
    {kbBron, u"_br", u"Bron", Bestandsfamilie::tekst, 0},
    {kbCategorie, u"_ct", u"Categorie", Bestandsfamilie::tekst, 0},
    {kbCode, u"_cd", u"Code", Bestandsfamilie::tekst, 0},
    {kbConditie, u"_ci", u"Conditie", Bestandsfamilie::data, 176},
    {kbConditieIndex, u"_cii", u"Conditie", Bestandsfamilie::index, 8},
    {kbFeit, u"_sf", u"Feit", Bestandsfamilie::data, 68},
    {kbFeitKoppelingen, u"_sfkp", u"Feitenkoppelingen", Bestandsfamilie::join, 16},
    {kbFunctie, u"_fu", u"Functie", Bestandsfamilie::tekst, 0},
    {kbGeboorte, u"_sr", u"Geboorte", Bestandsfamilie::data, 44},
    {kbGeboorteIndex, u"_xpi", u"Geboorte", Bestandsfamilie::index, 8},
    {kbGroep, u"_gr", u"Groep", Bestandsfamilie::data, 24},
    {kbGroepTekst, u"_gt", u"Groep", Bestandsfamilie::tekst, 0},
    {kbGroepIndex, u"_gri", u"Groep", Bestandsfamilie::index, 8},
    {kbGroepKoppelingen, u"_grkp", u"Groepkoppelingen", Bestandsfamilie::join, 16},
    {kbHeerlijkheid, u"_hh", u"Heerlijkheid", Bestandsfamilie::tekst, 0},
    {kbKoppelingenIndex, u"_kp", u"Koppelingen", Bestandsfamilie::index, 32},
    {kbLand, u"_ld", u"Land", Bestandsfamilie::tekst, 0},
    {kbMyHeritageMatch, u"_mm", u"MyHeritage Match", Bestandsfamilie::data, 128},
    {kbMyHeritageMatchIndex, u"_mmi", u"MyHeritage Match", Bestandsfamilie::index, 12},
    {kbMyHeritageMatchUrlPrefix, u"_mu", u"MyHeritage Match Url Prefix", Bestandsfamilie::tekst, 0},
    {kbMyHeritageValueAdd, u"_mv", u"MyHeritage Value Add", Bestandsfamilie::data, 32},
    {kbMyHeritageValueAddIndex, u"_mvi", u"MyHeritage Value Add", Bestandsfamilie::index, 16},
    {kbMateriaal, u"_ma", u"Materiaal", Bestandsfamilie::data, 28},
    {kbMateriaalKoppelingen, u"_makp", u"Materiaalkoppelingen", Bestandsfamilie::join, 36},
    {kbNotitie, u"_nt", u"Notitie", Bestandsfamilie::tekst, 0},
    {kbOnderscheiding, u"_os", u"Onderscheiding", Bestandsfamilie::tekst, 0},
    {kbOpleiding, u"_ol", u"Opleiding", Bestandsfamilie::tekst, 0},
    {kbMateriaalTekst, u"_op", u"Materiaal", Bestandsfamilie::tekst, 0},
    {kbOorzaakOverlijden, u"_oz", u"Oorzaak overlijden", Bestandsfamilie::tekst, 0},
    {kbOverlijden, u"_so", u"Overlijden", Bestandsfamilie::data, 44},
    {kbOverlijdenIndex, u"_xoi", u"Overlijden", Bestandsfamilie::index, 8},
    {kbPersoon, u"_sp", u"Persoon", Bestandsfamilie::data, 148},
    {kbPlaats, u"_pl", u"Plaats", Bestandsfamilie::tekst, 0},
    {kbPredikaat, u"_pk", u"Predikaat", Bestandsfamilie::tekst, 0},
    {kbRedenScheiding, u"_rd", u"Reden scheiding", Bestandsfamilie::tekst, 0},
    {kbRelatie, u"_sh", u"Relatie", Bestandsfamilie::data, 76},
    {kbRelatieIndex, u"_xhi", u"Relatie", Bestandsfamilie::index, 20},
    {kbReligie, u"_rl", u"Religie", Bestandsfamilie::tekst, 0},
    {kbStraat, u"_st", u"Straat", Bestandsfamilie::tekst, 0},
    {kbTitel, u"_ti", u"Titel", Bestandsfamilie::tekst, 0},
    {kbUitzoeken, u"_uz", u"Uitzoeken", Bestandsfamilie::tekst, 0},
    {kbVermeld, u"_mt", u"Vermeld", Bestandsfamilie::tekst, 0},
    {kbVoornaam, u"_vn", u"Voornaam", Bestandsfamilie::tekst, 0},
    {kbTussenvoegsel, u"_vv", u"Tussenvoegsel", Bestandsfamilie::tekst, 0},
}};

// Walks through the table because the numbers have gaps. A number without a row, such as 5, gives
// the row of kbAantekening; a caller who must notice this can compare `soort` with what he asked.
// The reference stays valid as long as the program runs.
constexpr const Bestandsoort& bestandsoort(eKwistelbestand soort)
{
    for (const Bestandsoort& b : bestandsoorten)
        if (b.soort == soort)
            return b;
    return bestandsoorten[0];
}
