/*
 * Turns the lines of a GEDCOM file that state a fact about a person, such as an occupation, a
 * possession, a move or an address, into fact records of the family tree. A handler takes what it
 * needs from the current line and lets leesFeit walk the lines below it, with a callback for tags
 * of its own; leesFeitregel takes the rest. Addresses have a reader of their own, leesAdres. The
 * reading position is shared, so the head line must be used or copied before the walk begins.
 * voegFeitToe comes last and writes the result. What fits no field ends up as text in the note.
 */
#include "clsGedcom.h"
#include "database/recordbestanden.h"
#include "database/records/clsMateriaalRecord.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"

using namespace Qt::StringLiterals;

// The order matters: the record needs what bewaar returns for the note and the source, and media
// can only be linked once the fact has its id.
void ClsGedcom::voegFeitToe(std::uint32_t persoonId, Feit& feit)
{
    feit.record.notitie = bewaar(stamboom->notities, feit.notitie);
    feit.record.bron = bewaar(stamboom->bronnen, feit.bron);
    const std::uint32_t id = stamboom->voegFeitToe(persoonId, itemPersoon, feit.record, false);
    // An id of 0 means that nothing was written. Throwing here keeps the media from being linked
    // to a fact that does not exist.
    if (id == 0)
        throw Exception(u"Kwistel kan record niet schrijven"_s);
    for (const Materiaal& materiaal : feit.materiaal)
        koppelMateriaal(persoonId, materiaal, fgFeit, id);
}

// The callback returns true when it has dealt with the line. It is asked first, so a handler can
// give PLAC or CAUS a meaning of its own before leesFeitregel sees it.
void ClsGedcom::leesFeit(Feit& feit, eGedcomTag context, std::uint32_t niveau, const std::function<bool()>& eigenRegel)
{
    while (volgendeOnder(niveau))
        if (!eigenRegel())
            leesFeitregel(feit, context);
}

// What every fact can have. Only an address has a place of its own.
void ClsGedcom::leesFeitregel(Feit& feit, eGedcomTag context)
{
    ClsFeitRecord& record = feit.record;
    const ClsGedcomLine& deze = regel();
    switch (deze.tag) {
    case gtDATE:
        // The first date wins, as only a field that is still 0 is filled. With begin date A
        // stored, a second DATE line with B leaves A in place; A differs from B, so the text of
        // that line goes to the note. The same happens to a line without a readable date, or one
        // that says more than two dates can hold.
        if (record.begindatum == 0)
            record.begindatum = deze.datum1;
        if (record.einddatum == 0)
            record.einddatum = deze.datum2;
        if (record.begindatum != deze.datum1 || record.einddatum != deze.datum2 || !(deze.datum1 || deze.datum2) ||
            deze.datumZegtMeer)
            voegRegelToe(feit.notitie, deze.waarde, label(u"Datum"_s));
        break;
    case gt_DATE:
        // Unlike DATE this overwrites both dates, also with 0. A DATE line that comes later is
        // then compared with these values.
        record.begindatum = deze.datum1;
        record.einddatum = deze.datum2;
        break;
    case gtSOUR:
        voegRegelToe(feit.bron, leesBron());
        break;
    case gtNOTE:
        voegRegelToe(feit.notitie, leesNotitie());
        break;
    case gtPLAC:
        voegRegelToe(feit.notitie, deze.waarde, label(u"Plaats"_s));
        break;
    case gtCAUS:
        voegRegelToe(feit.notitie, deze.waarde, label(u"Aanleiding"_s));
        break;
    case gtOBJE:
    case gt_OBJE:
        for (const Materiaal& materiaal : leesObje())
            feit.materiaal.push_back(materiaal);
        break;
    default:
        verwerkOnbekend(feit.notitie, context);
    }
}

// Occupation, religion, education and title: one text and what is known of it.
void ClsGedcom::verwerkFeit(Persoon& persoon, eFeitsoort soort, ClsTekstlijst& lijst,
                            std::uint32_t ClsFeitRecord::*veld, eGedcomTag sorteertag)
{
    const eGedcomTag context = regel().tag;
    Feit feit(soort);
    // The text is stored before the lines below are read, because the sort tag among them applies
    // to the entry that this field refers to.
    feit.record.*veld = bewaar(lijst, regel().waarde);
    leesFeit(feit, context, regel().niveau, [&] {
        if (regel().tag == sorteertag)
            zetSorteertekst(lijst, feit.record.*veld);
        // For a title a TYPE line is taken here without further use; for the other kinds it goes
        // on to leesFeitregel and is treated as unknown there.
        return regel().tag == sorteertag || (regel().tag == gtTYPE && soort == fsTitel);
    });
    voegFeitToe(persoon.id(), feit);
}

void ClsGedcom::verwerkFact(Persoon& persoon)
{
    if (waardeVan(regelIndex(), gtTYPE) == u"RIN") // what some programs make of such a line, which says nothing
        return slaRegelOver();
    Feit feit(fsOverig);
    // A copy of the line is passed, since regel() gives another line as soon as the reading moves
    // on, while the head is needed until the end.
    leesGebeurtenisfeit(feit, ClsGedcomLine(regel()));
    voegFeitToe(persoon.id(), feit);
}

void ClsGedcom::verwerkProp(Persoon& persoon)
{
    ClsDatabase& boom = *stamboom;
    Feit feit(fsHeerlijkheid);
    const QString bezit = regel().waarde;
    bool isHeerlijkheid = false;
    leesFeit(feit, gtPROP, regel().niveau, [&] {
        if (regel().tag == gtTYPE && regel().waarde.compare(u"heerlijkheid"_s, Qt::CaseInsensitive) == 0) {
            isHeerlijkheid = true;
            feit.record.waarde = bewaar(boom.heerlijkheden, bezit);
            return true;
        }
        if (regel().tag == gt_PROPAS)
            zetSorteertekst(boom.heerlijkheden, feit.record.waarde);
        return regel().tag == gt_PROPAS;
    });
    // Without a TYPE that says heerlijkheid the fact becomes one of category Bezit, and the
    // possession itself is put in front of the note. This has to wait until all lines are read, as
    // the TYPE may be the last of them.
    if (!isHeerlijkheid) {
        feit.record.soort = fsOverig;
        feit.record.waarde = bewaar(boom.categorieen, u"Bezit"_s);
        feit.notitie = NsTekst::trim(bezit + u"\r\n"_s + feit.notitie);
    }
    voegFeitToe(persoon.id(), feit);
}

void ClsGedcom::verwerkMent(Persoon& persoon)
{
    ClsDatabase& boom = *stamboom;
    Feit feit(fsVermelding);
    // The value of the line itself goes to the occupation field; the main value of the fact comes
    // from the TYPE line below.
    feit.record.beroep = bewaar(boom.beroepen, regel().waarde);
    leesFeit(feit, gt_MENT, regel().niveau, [&] {
        if (regel().tag == gtTYPE)
            vervangTekst(boom.vermeldingen, feit.record.waarde, regel().waarde, feit.notitie, u"Soort"_s);
        else if (regel().tag == gt_EVENAS)
            zetSorteertekst(boom.vermeldingen, feit.record.waarde);
        else
            return false;
        return true;
    });
    voegFeitToe(persoon.id(), feit);
}

// Immigration, emigration and naturalisation.
void ClsGedcom::verwerkVerhuizing(Persoon& persoon, const QString& categorie, const QString& plaatslabel)
{
    Feit feit(fsOverig);
    const eGedcomTag context = regel().tag;
    feit.record.waarde = bewaar(stamboom->categorieen, categorie);
    if (zegtIets(regel().waarde))
        feit.notitie = regel().waarde;
    leesFeit(feit, context, regel().niveau, [&] {
        // Handled here to get the label of the caller instead of the general one. CAUS likewise
        // goes to the unknown lines instead of being noted as Aanleiding.
        if (regel().tag == gtPLAC)
            voegRegelToe(feit.notitie, regel().waarde, label(plaatslabel));
        else if (regel().tag == gtCAUS)
            verwerkOnbekend(feit.notitie, context);
        else
            return false;
        return true;
    });
    voegFeitToe(persoon.id(), feit);
}

// A TYPE is one of the program's kinds, or else a category of the user. The line's own value is then its description.
void ClsGedcom::leesGebeurtenisfeit(Feit& feit, const ClsGedcomLine& kop)
{
    ClsDatabase& boom = *stamboom;
    const struct {
        QStringView woord;
        eFeitsoort soort;
        ClsTekstlijst& lijst;
    } soorten[] = {{u"functie", fsFunctie, boom.functies},
                   {u"onderscheiding", fsOnderscheiding, boom.onderscheidingen},
                   {u"titel", fsTitel, boom.titels},
                   {u"predikaat", fsPredikaat, boom.predikaten},
                   {u"vermelding", fsVermelding, boom.vermeldingen}};
    const bool isFact = kop.tag == gtFACT;
    const auto beschrijf = [&] {
        if (zegtIets(kop.waarde))
            feit.notitie = NsTekst::trim(kop.waarde + u"\r\n"_s + feit.notitie);
    };
    ClsTekstlijst* lijst = &boom.categorieen;
    bool heeftSoort = false;
    QString soortwoord; // of the last TYPE line
    const auto neemWaardeAlsCategorie = [&] {
        // A FACT without a TYPE is its own category: "FACT Schaken" gives category Schaken. This
        // runs before a sort tag, which needs a stored entry to work on, and once more after the
        // loop for a fact without such a tag. A TYPE that follows later still replaces it.
        if (isFact && !heeftSoort)
            feit.record.waarde = bewaar(boom.categorieen, kop.waarde);
    };
    leesFeit(feit, kop.tag, kop.niveau, [&] {
        if (regel().tag == gtTYPE) {
            // The last TYPE decides. An earlier one with another word is kept in the note; a
            // repetition that differs only in case is not.
            if (soortwoord.compare(regel().waarde, Qt::CaseInsensitive) != 0)
                voegRegelToe(feit.notitie, soortwoord, label(u"Soort"_s));
            soortwoord = regel().waarde;
            heeftSoort = true;
            const auto* gevonden = std::find_if(std::begin(soorten), std::end(soorten), [this](const auto& soort) {
                return regel().waarde.compare(soort.woord, Qt::CaseInsensitive) == 0;
            });
            const bool bekend = gevonden != std::end(soorten);
            feit.record.soort = bekend ? gevonden->soort : fsOverig;
            lijst = bekend ? &gevonden->lijst : &boom.categorieen;
            // "FACT Ridder" with TYPE onderscheiding stores Ridder among the decorations. With
            // TYPE Hobby, which is not in the table, Hobby becomes the category and Ridder is left
            // for the description.
            feit.record.waarde = bewaar(*lijst, bekend ? kop.waarde : regel().waarde);
            return true;
        }
        if (regel().tag != gt_EVENAS && regel().tag != gt_TITLAS)
            return false;
        neemWaardeAlsCategorie();
        // _TITLAS counts only for a title and _EVENAS only for the other kinds. A tag that does
        // not match the kind read so far is consumed without effect.
        if ((regel().tag == gt_TITLAS) == (feit.record.soort == fsTitel))
            zetSorteertekst(*lijst, feit.record.waarde);
        return true;
    });
    neemWaardeAlsCategorie();
    // A known kind already holds the head's value as its main value, and a FACT without TYPE holds
    // it as category. Describing those too would repeat the text in the note.
    if (feit.record.soort == fsOverig && (heeftSoort || !isFact))
        beschrijf();
}

// ---- addresses

void ClsGedcom::verwerkResi(Persoon& persoon)
{
    ClsDatabase& boom = *stamboom;
    Feit feit(fsAdres);
    ClsFeitRecord& record = feit.record;
    record.waarde = bewaar(boom.straten, regel().waarde);
    leesFeit(feit, gtRESI, regel().niveau, [&] {
        const QString waarde = regel().waarde;
        switch (regel().tag) {
        case gtADDR:
            // leesAdres finds the street of the RESI line in the record and weighs it against its
            // own.
            leesAdres(feit);
            return true;
        case gtCITY:
            zetWoonplaats(feit);
            return true;
        case gtPLAC:
            zetPlaats(record.plaats, feit.notitie);
            return true;
        case gtCTRY:
            vervangTekst(boom.landen, record.land, waarde, feit.notitie, u"Land"_s);
            return true;
        case gtPOST:
            zetPostcode(feit);
            return true;
        case gtPHON:
            voegRegelToe(feit.notitie, waarde, label(u"telefoon"_s));
            return true;
        case gtCAUS:
            verwerkOnbekend(feit.notitie, gtRESI);
            return true;
        default:
            return false;
        }
    });
    voegFeitToe(persoon.id(), feit);
}

void ClsGedcom::verwerkAddr(Persoon& persoon)
{
    Feit feit(fsAdres);
    leesAdres(feit);
    voegFeitToe(persoon.id(), feit);
}

// The town of an address goes before a place that was read earlier, which stays in the note.
void ClsGedcom::zetWoonplaats(Feit& feit)
{
    vervangTekst(stamboom->plaatsen, feit.record.plaats, NsTekst::trim(regel().waarde), feit.notitie, u"Plaats"_s);
}

void ClsGedcom::zetPostcode(Feit& feit)
{
    const QString eerder = feit.record.postcodeGet(), nieuw = NsTekst::trim(regel().waarde);
    if (nieuw.isEmpty() || nieuw == eerder)
        return;
    feit.record.postcodeSet(nieuw);
    // Whether the code fits is found by storing it and reading it back. If it comes back changed,
    // the earlier code is restored and the new one goes to the note; otherwise the earlier one
    // does.
    const bool past = feit.record.postcodeGet() == nieuw; // it is short, and knows no letters such as those of Sofia
    if (!past)
        feit.record.postcodeSet(eerder);
    voegRegelToe(feit.notitie, past ? eerder : nieuw, label(u"Postcode"_s));
}

void ClsGedcom::leesAdres(Feit& feit)
{
    ClsDatabase& boom = *stamboom;
    ClsFeitRecord& record = feit.record;
    const std::uint32_t niveau = regel().niveau;
    const QString adres = regel().waarde;
    const qsizetype regeleinde = adres.indexOf(u"\r\n"_s);
    // Without a line break the index is -1, and left(-1) gives the whole text. An empty street
    // leaves the one already in the record; a different one moves that to the note.
    QString straat = NsTekst::trim(adres.left(regeleinde));
    if (const QString eerder = record.waarde ? boom.straten.leesTekst(record.waarde) : QString(); straat.isEmpty())
        straat = eerder;
    else if (eerder != straat)
        voegRegelToe(feit.notitie, eerder);
    const QStringList straatregels = straat.split(u"\r\n"_s);
    QSet<QString> straatdelen(straatregels.begin(), straatregels.end());
    QStringList delen; // the lines below often repeat what follows the first line
    QString sorteerStraat;
    while (volgendeOnder(niveau)) {
        const QString waarde = NsTekst::trim(regel().waarde);
        switch (regel().tag) {
        case gtADR1:
        case gtADR2:
        case gtADR3:
            if (!straatdelen.contains(waarde))
                voegRegelToe(straat, waarde);
            straatdelen.insert(waarde);
            delen << waarde;
            break;
        case gtCITY:
            zetWoonplaats(feit);
            delen << waarde;
            break;
        case gtCTRY:
            vervangTekst(boom.landen, record.land, waarde, feit.notitie, u"Land"_s);
            delen << waarde;
            break;
        case gtPOST:
            zetPostcode(feit);
            delen << waarde;
            break;
        case gtSOUR:
            voegRegelToe(feit.bron, leesBron());
            break;
        case gtNOTE:
            voegRegelToe(feit.notitie, leesNotitie());
            break;
        case gt_PLACAS:
            zetSorteertekst(boom.plaatsen, record.plaats);
            break;
        case gt_CTRYAS:
            zetSorteertekst(boom.landen, record.land);
            break;
        case gt_ADDRAS:
            sorteerStraat = waarde;
            break;
        default:
            verwerkOnbekend(feit.notitie, gtADDR);
        }
    }
    // This replaces the street built up above, and must follow the loop because the postal code is
    // read there.
    if (isEigenBestand) // all lines are the street, but for a last one with the postal code
        straat = record.postcodeGet().isEmpty() ? adres : adres.left(adres.lastIndexOf(u"\r\n"_s));
    record.waarde = bewaar(boom.straten, straat);
    sorteerAls(boom.straten, record.waarde, sorteerStraat);
    // Every text contains the empty one, so an empty part would make each remaining line count as
    // known and drop it from the note.
    delen.removeAll(QString());
    constexpr qsizetype meesteDelen = 50; // each is looked for in every line
    delen = delen.first(std::min(delen.size(), meesteDelen));
    if (regeleinde < 0 || isEigenBestand)
        return;
    // With "Dorpsstraat 1", "Achterhuis" and "1234 AB Dorp" as lines and CITY Dorp, the last
    // contains a known part and is left out, while Achterhuis goes to the note.
    for (const QString& rest : adres.mid(regeleinde).split(u"\r\n"_s))
        if (std::none_of(delen.begin(), delen.end(), [&](const QString& deel) { return rest.contains(deel); }))
            voegRegelToe(feit.notitie, rest);
}
