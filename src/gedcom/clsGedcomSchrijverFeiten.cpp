/*
 * Writes a person's facts and media. For a fact, schrijfFeitkop puts down a head at level 1, and
 * schrijfFeiten hangs note, period, source and media below it at level 2. Media take two steps:
 * kiesMateriaal stores by person what the settings allow, and gekozenMateriaal hands out that
 * choice when lines are written, so the choosing has to come first.
 */
#include "clsGedcomSchrijver.h"
#include "database/records/clsFeitRecord.h"
#include "database/records/clsMateriaalRecord.h"
#include "database/records/itemsoorten.h"
#include "services/nsBestand.h"
#include "settings/nsInstellingen.h"
#include "storage/clsBestandMetTekstrecords.h"

void ClsGedcomSchrijver::schrijfFeiten(std::uint32_t persoonId, const std::vector<ClsFeitRecord>& feiten)
{
    for (const ClsFeitRecord& feit : feiten) {
        // Without a head of its own, the lines below would fall under the previous fact.
        if (!schrijfFeitkop(feit))
            continue;
        schrijfNotitie(feit.notitie);
        schrijfPeriode(2, feit.begindatum, feit.einddatum);
        schrijfBron(feit.bron);
        schrijfGebeurtenisMedia(persoonId, fgFeit, feit.id);
    }
}

bool ClsGedcomSchrijver::schrijfFeitkop(const ClsFeitRecord& feit)
{
    const auto& keuze = PreferencesGedcom;
    // With addresses switched off, the fact goes on to the table, which has no row for fsAdres,
    // and is refused there.
    if (feit.soort == fsAdres && keuze.ExportFactAddress) {
        schrijfAdres(feit);
        return true;
    }
    // GEDCOM 5.5 has no FACT tag, so there a general fact becomes an event.
    const QStringView algemeen = als551 ? u"FACT " : u"EVEN ";
    // `tag` carries its closing blank and `alsTag` does not, as schrijfAlsRegel glues AS to it. A
    // filled `type` adds a TYPE line with that fixed word.
    const struct {
        eFeitsoort soort;
        bool gekozen;
        const ClsTekstlijst& lijst;
        std::uint32_t id;
        QStringView tag, alsTag, type;
    } soorten[] = {
        {fsBeroep, keuze.ExportFactOccupation, boom.beroepen, feit.beroep, u"OCCU ", u"_OCCU", {}},
        {fsReligie, keuze.ExportFactReligion, boom.religies, feit.religie, u"RELI ", u"_RELI", {}},
        {fsOverig, keuze.ExportFactAdditional, boom.categorieen, feit.waarde, u"EVEN ", u"_EVEN", {}},
        {fsFunctie, keuze.ExportFactFunction, boom.functies, feit.waarde, algemeen, u"_EVEN", u"functie"},
        {fsHeerlijkheid, keuze.ExportFactLordship, boom.heerlijkheden, feit.waarde, u"PROP ", u"_PROP",
         u"heerlijkheid"},
        {fsOnderscheiding, keuze.ExportFactDecoration, boom.onderscheidingen, feit.waarde, algemeen, u"_EVEN",
         u"onderscheiding"},
        {fsOpleiding, keuze.ExportFactEducation, boom.opleidingen, feit.waarde, u"EDUC ", u"_EDUC", {}},
        {fsPredikaat, keuze.ExportFactPredicate, boom.predikaten, feit.waarde, algemeen, u"_EVEN", u"predikaat"},
        {fsTitel, keuze.ExportFactTitle, boom.titels, feit.waarde, u"TITL ", u"_TITL", {}},
        {fsVermelding, keuze.ExportFactMention, boom.vermeldingen, feit.waarde, algemeen, u"_EVEN", u"vermelding"}};
    const auto* rij = std::find_if(std::begin(soorten), std::end(soorten),
                                   [&feit](const auto& soort) { return soort.soort == feit.soort; });
    if (rij == std::end(soorten) || !rij->gekozen)
        return false;

    const bool tekstIsType = feit.soort == fsOverig;
    if (tekstIsType) {
        uit.schrijfRegel(1, u"EVEN");
        uit.schrijfRegelTekst(2, u"TYPE ", tekst(rij->lijst, rij->id));
    } else {
        // An empty text still gives a line, unlike in schrijfVeld, since the date and source of
        // the fact need a head to hang from.
        uit.schrijfRegelTekst(1, rij->tag, tekst(rij->lijst, rij->id));
    }
    if (!rij->type.isEmpty())
        uit.schrijfRegel(2, u"TYPE ", rij->type);
    // The sort text hangs from the line just written: at level 3 below a TYPE, as in "1 FACT", "2
    // TYPE functie", "3 _EVENAS", and at level 2 directly below "1 OCCU".
    schrijfAlsRegel(tekstIsType || !rij->type.isEmpty() ? 3 : 2, rij->alsTag, rij->lijst, rij->id);
    return true;
}

void ClsGedcomSchrijver::schrijfAdres(const ClsFeitRecord& feit)
{
    const QString postcode = zichtbaar(feit.postcodeGet()), plaats = tekst(boom.plaatsen, feit.plaats);
    uit.schrijfRegel(1, u"RESI ");
    uit.schrijfRegelTekst(2, u"ADDR ", tekst(boom.straten, feit.waarde));
    if (postcode.isEmpty()) {
        schrijfAlsRegel(3, u"_ADDR", boom.straten, feit.waarde);
    } else {
        // Continues the text of ADDR, so it must come before the other lines of level 3. "1234 AB"
        // and "Utrecht" give "3 CONT 1234 AB Utrecht"; without a place the blank is left out too.
        uit.schrijfRegelTekst(3, u"CONT ", postcode, plaats.isEmpty() ? u"" : u" ", plaats);
        schrijfAlsRegel(4, u"_ADDR", boom.straten, feit.waarde);
        uit.schrijfRegelTekst(3, u"POST ", postcode);
    }
    // Many programs take the street from these lines alone.
    static constexpr QStringView straattags[] = {u"ADR1 ", u"ADR2 ", u"ADR3 "};
    // Empty lines take no number, and what comes after the third line stands in ADDR alone.
    const QStringList straat = tekst(boom.straten, feit.waarde).split(QStringLiteral("\r\n"), Qt::SkipEmptyParts);
    for (qsizetype i = 0; i < std::min<qsizetype>(straat.size(), std::size(straattags)); ++i)
        uit.schrijfRegelTekst(3, straattags[i], straat[i]);
    schrijfVeld(3, u"CITY", u"_PLAC", boom.plaatsen, feit.plaats);
    schrijfVeld(3, u"CTRY", u"_CTRY", boom.landen, feit.land);
}

// ---- media

// The media of a person that the settings let through.
void ClsGedcomSchrijver::kiesMateriaal(std::uint32_t persoonId)
{
    const auto& keuze = PreferencesGedcom;
    std::vector<ClsMateriaalHoofdvenster> lijst;
    if (keuze.ExportImage)
        boom.leesMateriaal(persoonId, itemPersoon, lijst);
    // The filter runs before the list is cut to one, so that ImageOne keeps the first photo that
    // qualifies and not merely the first item.
    std::erase_if(lijst, [&](const ClsMateriaalHoofdvenster& materiaal) {
        return (keuze.ImagePublic && !materiaal.publiceren) || (keuze.ImageOne && materiaal.type != mtFoto) ||
               boom.materiaalteksten.leesTekst(materiaal.pad).isEmpty();
    });
    // Leaving here also keeps resize(1) from making up a blank item.
    if (lijst.empty())
        return;
    if (keuze.ImageOne)
        lijst.resize(1);
    materiaalVanPersoon[persoonId] = std::move(lijst);
}

std::span<const ClsMateriaalHoofdvenster> ClsGedcomSchrijver::gekozenMateriaal(std::uint32_t persoonId) const
{
    const auto gevonden = materiaalVanPersoon.find(persoonId);
    if (gevonden == materiaalVanPersoon.end())
        return {};
    // The span looks into the list in the map and holds until kiesMateriaal replaces it for this
    // person.
    return gevonden->second;
}

void ClsGedcomSchrijver::schrijfObje(const ClsMateriaalHoofdvenster& materiaal)
{
    // Read directly and not through `tekst`, which would handle a * or $ in the path as a mark or
    // macro.
    const QString pad = boom.materiaalteksten.leesTekst(materiaal.pad);
    uit.schrijfRegel(1, u"OBJE");
    schrijfPad(2, pad);
    // In 5.5.1 FORM is a property of the file and goes below FILE, which must stand just before
    // it; in 5.5 it belongs to OBJE. mid(1) drops the dot of the extension.
    if (const QString formaat = NsBestand::extensieUitPad(pad).mid(1); !formaat.isEmpty())
        uit.schrijfRegel(als551 ? 3 : 2, u"FORM ", formaat);
    schrijfVeld(2, u"TITL", u"_TITL", boom.materiaalteksten, materiaal.omschrijving);
    if (eigenTags)
        uit.schrijfRegel(2, u"_ORDER ", materiaal.Volgorde);
    if (eigenTags && !materiaal.publiceren)
        uit.schrijfRegel(2, u"_PRIVATE ");
}

// A path is written as it is stored, unless a reader would take its at signs for a pointer or for one at sign.
void ClsGedcomSchrijver::schrijfPad(int niveau, const QString& opgeslagen)
{
    const QString pad = opMateriaal ? opMateriaal(opgeslagen) : opgeslagen;
    if (pad.startsWith(u'@') || pad.contains(QStringView(u"@@")))
        uit.schrijfRegelTekst(niveau, u"FILE ", pad);
    else
        uit.schrijfRegel(niveau, u"FILE ", pad);
}

void ClsGedcomSchrijver::schrijfGebeurtenisMedia(std::uint32_t persoonId, eFotogebeurtenis gebeurtenis,
                                                 std::uint32_t itemId, bool metPartner)
{
    if (!eigenTags)
        return;
    for (const ClsMateriaalHoofdvenster& materiaal : gekozenMateriaal(persoonId)) {
        // Both must match: facts share fgFeit, and the id picks out the one whose lines are being
        // written.
        if (materiaal.MateriaalGebeurtenis != gebeurtenis || materiaal.GebeurtenisId != itemId)
            continue;
        uit.schrijfRegel(2, u"_OBJE");
        schrijfPad(3, boom.materiaalteksten.leesTekst(materiaal.pad));
        // Tells from whose media list the item comes, for an event that two persons share.
        if (metPartner)
            uit.schrijfRegel(3, u"_PARTNER @I", persoonId, u"@");
    }
}
