/*
 * Ties each text field of a record to the list its ids belong to, and walks the record files by
 * that table. Templates turn a member, or a getter with its setter, into two plain function
 * pointers on an untyped record, so that fields of different record types fit in one constant
 * table. A walk picks for each file the rows of its record kind and of the list asked for, and
 * hands these to the visitor with each live record. Counting uses the same choice of files as
 * walking, so the two agree on what is read.
 */
#include "database/tekstvelden.h"
#include "database/recordbestanden.h"
#include "platform/uitzondering.h"

namespace
{
using P = ClsPersoonRecord;
using Geboorte = ClsGeboorteRecord;
using Overlijden = ClsOverlijdenRecord;
using Relatie = ClsRelatieRecord;
using Feit = ClsFeitRecord;

// Only declared, so that a member of a record kind without a specialisation doesn't compile.
// Persons have none, because their fields are reached through getters and setters.
template <class Record> struct Drager;
template <> struct Drager<Geboorte> : std::integral_constant<Tekstdrager, Tekstdrager::geboorte> {
};
template <> struct Drager<Relatie> : std::integral_constant<Tekstdrager, Tekstdrager::relatie> {
};
template <> struct Drager<Overlijden> : std::integral_constant<Tekstdrager, Tekstdrager::overlijden> {
};
template <> struct Drager<Feit> : std::integral_constant<Tekstdrager, Tekstdrager::feit> {
};
template <> struct Drager<ClsMateriaalRecord> : std::integral_constant<Tekstdrager, Tekstdrager::materiaal> {
};
template <>
struct Drager<ClsMateriaalJoinRecord> : std::integral_constant<Tekstdrager, Tekstdrager::materiaalkoppeling> {
};
template <> struct Drager<ClsGroepRecord> : std::integral_constant<Tekstdrager, Tekstdrager::groep> {
};
template <> struct Drager<ClsMyHeritageMatchRecord> : std::integral_constant<Tekstdrager, Tekstdrager::match> {
};

// A public member of a record. The kind of record follows from the member, so a row can't name the wrong one.
template <auto Lid, class Record> constexpr Tekstveld::Plek plekVan(std::uint32_t Record::*)
{
    // The unnamed parameter serves only to deduce `Record` and to demand a 32-bit field. `Lid` is
    // a template argument, so the lambdas capture nothing and can become plain function pointers.
    return {Drager<Record>::value, [](const void* record) { return static_cast<const Record*>(record)->*Lid; },
            [](void* record, std::uint32_t id) { static_cast<Record*>(record)->*Lid = id; }};
}
// Rows that name the same member share one `lees` pointer, and wijstNaarLijst depends on that to
// recognise the value of a fact.
template <auto Lid> constexpr Tekstveld::Plek lid = plekVan<Lid>(Lid);

// The untyped pointer must have been made from a ClsPersoonRecord pointer; one made from a derived
// class without a cast need not have the same address.
template <auto Lees, auto Zet>
constexpr Tekstveld::Plek persoon{Tekstdrager::persoon,
                                  [](const void* record) { return (static_cast<const P*>(record)->*Lees)(); },
                                  [](void* record, std::uint32_t id) { (static_cast<P*>(record)->*Zet)(id); }};

// Rows of persons name it only to reach the last column behind it.
constexpr int elk = Tekstveld::elkFeit;

// One member may stand in several rows: the value of a fact is a street for fsAdres and a title
// for fsTitel, so the kind of fact chooses the list. Apart from `zonderCode` the codes are unique,
// which zoekTekstveld relies on. A row with a kind of fact must be about a fact record, because
// geldtVoor casts to it.
constexpr Tekstveld tabel[] = {
    {106, kbCode, persoon<&P::geefCodeId, &P::codeSet>, u"Code", elk, true},
    {105, kbVoornaam, persoon<&P::voornaamGet, &P::voornaamSet>, u"Voornaam", elk, true},
    {96, kbVoornaam, persoon<&P::roepnaamGet, &P::roepnaamSet>, u"Roepnaam", elk, true},
    {104, kbTussenvoegsel, persoon<&P::geefTussenvoegselId, &P::tussenvoegselSet>, u"Tussenvoegsel", elk, true},
    {3, kbAchternaam, persoon<&P::achternaamGet, &P::achternaamSet>, u"Achternaam", elk, true},
    {38, kbPlaats, persoon<&P::geboorteplaatsGet, &P::geboorteplaatsSet>, u"Plaats geboorte", elk, true},
    {18, kbPlaats, persoon<&P::doopplaatsGet, &P::doopplaatsSet>, u"Plaats doop", elk, true},
    {77, kbPlaats, persoon<&P::overlijdensplaatsGet, &P::overlijdensplaatsSet>, u"Plaats overlijden", elk, true},
    {10, kbPlaats, persoon<&P::begrafenisplaatsGet, &P::begrafenisplaatsSet>, u"Plaats begraven", elk, true},
    {275, kbPlaats, lid<&Relatie::ondertrouwPlaats>, u"Plaats ondertrouw"},
    {93, kbPlaats, lid<&Relatie::burgerlijkPlaats>, u"Plaats burgerlijk huwelijk"},
    {132, kbPlaats, lid<&Relatie::kerkelijkPlaats>, u"Plaats kerkelijk huwelijk"},
    {284, kbPlaats, lid<&Relatie::scheidingPlaats>, u"Plaats ontbintenis huwelijk"},
    {147, kbPlaats, lid<&Feit::plaats>, u"Plaats feit adres", fsAdres},
    {145, kbStraat, lid<&Feit::waarde>, u"Feit straat", fsAdres},
    {148, kbLand, lid<&Feit::land>, u"Feit land", fsAdres},
    {150, kbBeroep, lid<&Feit::beroep>, u"Feit beroep", fsBeroep},
    {151, kbReligie, lid<&Feit::religie>, u"Feit gezindte", fsReligie},
    {159, kbCategorie, lid<&Feit::waarde>, u"Categorie feit", fsOverig},
    {157, kbFunctie, lid<&Feit::waarde>, u"Feit functie", fsFunctie},
    {158, kbHeerlijkheid, lid<&Feit::waarde>, u"Feit heerlijkheid", fsHeerlijkheid},
    {153, kbOnderscheiding, lid<&Feit::waarde>, u"Feit onderscheiding", fsOnderscheiding},
    {156, kbOpleiding, lid<&Feit::waarde>, u"Feit opleiding", fsOpleiding},
    {154, kbPredikaat, lid<&Feit::waarde>, u"Feit predikaat", fsPredikaat},
    {152, kbTitel, lid<&Feit::waarde>, u"Feit titel", fsTitel},
    {175, kbVermeld, lid<&Feit::waarde>, u"Feit vermelding", fsVermelding},
    {76, kbOorzaakOverlijden, lid<&Overlijden::oorzaak>, u"Oorzaak overlijden"},
    {279, kbRedenScheiding, lid<&Relatie::scheidingReden>, u"Reden scheiding"},
    {259, kbUitzoeken, persoon<&P::geefUitzoekenId1, &P::uitzoekenVariabele1CategorieSet>, u"Uitzoeken (veld 1)", elk,
     true},
    {260, kbUitzoeken, persoon<&P::geefUitzoekenId2, &P::uitzoekenVariabele2CategorieSet>, u"Uitzoeken (veld 2)", elk,
     true},
    {261, kbUitzoeken, persoon<&P::geefUitzoekenId3, &P::uitzoekenVariabele3CategorieSet>, u"Uitzoeken (veld 3)", elk,
     true},
    {1, kbBron, lid<&Geboorte::bronAangifte>, u"Bron geboorte aangifte"},
    {34, kbBron, lid<&Geboorte::bronGeboorte>, u"Bron geboorte"},
    {16, kbBron, lid<&Geboorte::bronDoop>, u"Bron doop"},
    {276, kbBron, lid<&Relatie::ondertrouwBron>, u"Bron huwelijk ondertrouw"},
    {273, kbBron, lid<&Relatie::burgerlijkBron>, u"Bron burgerlijk huwelijk"},
    {133, kbBron, lid<&Relatie::kerkelijkBron>, u"Bron kerkelijk huwelijk"},
    {280, kbBron, lid<&Relatie::scheidingBron>, u"Bron ontbintenis huwelijk"},
    {74, kbBron, lid<&Overlijden::bronOverlijden>, u"Bron overlijden"},
    {8, kbBron, lid<&Overlijden::bronBegrafenis>, u"Bron begrafenis"},
    {115, kbBron, lid<&Overlijden::bronAangifte>, u"Bron overlijden aangifte"},
    {143, kbBron, lid<&Feit::bron>, u"Bron feit"},
    {69, kbNotitie, persoon<&P::geefNotitieId1, &P::notitieSet>, u"Notitie persoon", elk, true},
    {70, kbNotitie, persoon<&P::geefNotitieId2, &P::geboortenotitieSet>, u"Notitie geboorte"},
    {72, kbNotitie, persoon<&P::geefNotitieId3, &P::overlijdensnotitieSet>, u"Notitie overlijden"},
    {263, kbNotitie, persoon<&P::geefNotitieId4, &P::toestemmingsnotitieSet>, u"Notitie privacy"},
    {71, kbNotitie, lid<&Relatie::notitie>, u"Notitie huwelijk"},
    {144, kbNotitie, lid<&Feit::notitie>, u"Notitie feit"},
    {26, kbMateriaalTekst, lid<&ClsMateriaalRecord::pad>, u"Gekoppeld bestand padnaam"},
    {Tekstveld::zonderCode, kbMateriaalTekst, lid<&ClsMateriaalRecord::omschrijving>, u""},
    {25, kbMateriaalTekst, lid<&ClsMateriaalJoinRecord::omschrijving>, u"Gekoppeld bestand bijschrift"},
    {0, kbGroepTekst, lid<&ClsGroepRecord::naam>, u""},
    {Tekstveld::zonderCode, kbMyHeritageMatchUrlPrefix, lid<&ClsMyHeritageMatchRecord::urlPrefixId>, u""},
};

template <class Record>
void loopLangs(ClsBestandMetDatarecords<Record>& bestand, std::span<const Tekstveld* const> velden,
               const Tekstbezoek& bezoek)
{
    Record record;
    // The count is taken once, so records that the visitor adds at the end are not visited. The
    // same `record` is filled again each time: a visitor that wants to keep it must copy it.
    for (std::uint32_t nummer = 0, aantal = bestand.aantalLeesbaar(); nummer < aantal; ++nummer) {
        const auto uitkomst = bestand.leesRecordUitDataBestand(record, nummer);
        if (uitkomst == lrLevend)
            bezoek(velden, &record, nummer);
        else if (uitkomst != lrVerwijderd) // going on would make its texts look unused
            throw Exception(QStringLiteral("Kan record niet lezen uit ") + bestand.weergavenaam);
    }
}

void loopLangs(const ClsBestandMetJoinrecords<ClsMateriaalJoinRecord>& bestand,
               std::span<const Tekstveld* const> velden, const Tekstbezoek& bezoek)
{
    // Links have no record number, so they are counted from 0 in the order in which they are read.
    // Such a number holds only until links are added or removed.
    std::uint32_t positie = 0;
    for (ClsMateriaalJoinRecord& koppeling : bestand.leesAlle())
        bezoek(velden, &koppeling, positie++);
}

// Calls `werk` with each file whose records can hold a text of this list, and with the fields that may do so.
template <class Werk> void voorElkBestand(const ClsDatabase& boom, std::optional<eKwistelbestand> lijst, Werk werk)
{
    if (lijst == kbGroep) // the list of their names carries the number of the groups themselves
        lijst = kbGroepTekst;
    // The parameter is `auto&` because each file has its own type. The collected pointers lead
    // into the constant table and stay valid. A file without a matching row is not read: for
    // kbBeroep only the facts remain, with one row, while kbNotitie gives persons with four rows
    // and relations and facts with one each.
    const auto loop = [&](Tekstdrager drager, auto& bestand) {
        std::vector<const Tekstveld*> velden;
        for (const Tekstveld& veld : tabel)
            if ((!lijst || veld.lijst == *lijst) && veld.plek.drager == drager)
                velden.push_back(&veld);
        if (!velden.empty())
            werk(bestand, velden);
    };
    // The order is that of Tekstdrager. A new kind of record needs a line here, otherwise its rows
    // are in the table but its records are never walked.
    loop(Tekstdrager::persoon, boom.personen);
    loop(Tekstdrager::geboorte, boom.geboorten);
    loop(Tekstdrager::relatie, boom.relaties);
    loop(Tekstdrager::overlijden, boom.overlijdens);
    loop(Tekstdrager::feit, boom.feiten);
    loop(Tekstdrager::materiaal, boom.materiaal);
    loop(Tekstdrager::materiaalkoppeling, boom.materiaalkoppelingen);
    loop(Tekstdrager::groep, boom.groepen);
    loop(Tekstdrager::match, boom.matches);
}
} // namespace

bool Tekstveld::geldtVoor(const void* record) const
{
    // The first test must come first: only rows about facts have another value than elkFeit, so
    // the cast is reached only for a fact record.
    return feitsoort == elkFeit || static_cast<const Feit*>(record)->soort == feitsoort;
}

bool Tekstveld::wijstNaarLijst(const void* record) const
{
    // Comparing `lees` tells whether the row is about the value of a fact. For a fact of the kind
    // fsTitel the street row gives false, since its value is an id in the list of titles. The row
    // for the place gives true, although geldtVoor is false there.
    return geldtVoor(record) || plek.lees != lid<&Feit::waarde>.lees;
}

std::span<const Tekstveld> tekstvelden()
{
    return tabel;
}

const Tekstveld* zoekTekstveld(std::uint32_t code)
{
    // Rows with `zonderCode` share that number, so it can't be used to find a particular one of
    // them.
    const auto* veld =
        std::find_if(std::begin(tabel), std::end(tabel), [&](const Tekstveld& v) { return v.code == code; });
    return veld == std::end(tabel) ? nullptr : veld;
}

void loopLangsTekstvelden(const ClsDatabase& boom, std::optional<eKwistelbestand> lijst, const Tekstbezoek& bezoek)
{
    // The type of the file chooses between the two overloads of loopLangs: by record number, or by
    // position for media links.
    voorElkBestand(boom, lijst, [&](auto& bestand, const auto& velden) { loopLangs(bestand, velden, bezoek); });
}

std::uint32_t aantalTekstdragers(const ClsDatabase& boom, eKwistelbestand lijst)
{
    // Each record counts once, however many of its fields belong to the list: 100 person records
    // with four note fields add 100 and not 400.
    std::uint32_t som = 0;
    voorElkBestand(boom, lijst, [&](auto& bestand, const auto&) {
        // Only the file of links has `leesAlle`, and it is counted by its links. The others are
        // counted by the same number that bounds their walk.
        if constexpr (requires { bestand.leesAlle(); })
            som += bestand.aantal();
        else
            som += bestand.aantalLeesbaar();
    });
    return som;
}
