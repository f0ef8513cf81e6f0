/*
 * Reads the events of a life from a GEDCOM file into the person: birth, baptism, death, burial,
 * the registrations of birth and death, and the role of witness. The first four share
 * leesGebeurtenis, which walks the lines below the event and offers each to a callback before
 * treating it as general. verwerkEven looks at the TYPE of an event to choose between a burial, a
 * registration and an ordinary fact, and rewinds if it had to read ahead. Birth and baptism write
 * to one note, death and burial to another. verwerkAsso links a witness to the event of someone
 * else, or else keeps the name as text.
 */
#include "clsGedcom.h"
#include "database/recordbestanden.h"
#include "services/clsVertaler.h"

using namespace Qt::StringLiterals;

namespace
{
// Compares whole values without regard to case; a value that merely contains one of the words does
// not match.
bool isEenVan(const QString& waarde, std::initializer_list<QStringView> woorden)
{
    return std::any_of(woorden.begin(), woorden.end(),
                       [&](QStringView woord) { return waarde.compare(woord, Qt::CaseInsensitive) == 0; });
}
} // namespace

// The lines below an event of a life: those of that event alone, and those that each of them has.
template <class F>
std::pair<std::uint32_t, std::uint32_t> ClsGedcom::leesGebeurtenis(Persoon& persoon, Gebeurtenis gebeurtenis,
                                                                   F&& eigenRegel)
{
    // Level and tag are taken now, because regel() gives a line below the event once the loop
    // runs.
    const std::uint32_t niveau = regel().niveau;
    const eGedcomTag context = regel().tag;
    // A baptism shares the note of the birth, and a burial that of the death: its dates and places say whose they are.
    const QString kop = gebeurtenis.itemcode == fgDoop            ? label(u"Doop"_s)
                        : gebeurtenis.itemcode == fgLijkbezorging ? label(u"Lijkbezorging"_s)
                                                                  : QString();
    QString rest;
    neemEigenTekst(gebeurtenis.notitie);
    while (volgendeOnder(niveau)) {
        if (eigenRegel())
            continue;
        switch (regel().tag) {
        case gtDATE:
        case gt_DATE:
            // What the date field cannot take lands in rest and is then added to the note under
            // the heading. The exchange empties rest, so that a later line does not add the same
            // text again.
            zetDatum(gebeurtenis.datum, rest);
            voegRegelToe(gebeurtenis.notitie, std::exchange(rest, {}), kop);
            break;
        case gtPLAC:
            zetPlaats(gebeurtenis.plaats, rest);
            voegRegelToe(gebeurtenis.notitie, std::exchange(rest, {}), kop);
            break;
        case gt_PLACAS:
            zetSorteertekst(stamboom->plaatsen, gebeurtenis.plaats);
            break;
        case gtSOUR:
            voegRegelToe(gebeurtenis.bron, leesBron());
            break;
        case gtNOTE:
            voegRegelToe(gebeurtenis.notitie, leesNotitie());
            break;
        case gtWITN:
            // A witness without a pointer is plain text and is read like a note; with a pointer it
            // is the value that counts.
            voegRegelToe(gebeurtenis.notitie, regel().wijzer.isEmpty() ? leesNotitie() : leesWaarde(), u"Getuige: "_s);
            break;
        case gtOBJE:
        case gt_OBJE:
            verwerkGebeurtenisObje(persoon, gebeurtenis.itemcode);
            break;
        default:
            // A line may belong to the person although it stands below the event, so that is tried
            // before it counts as unknown.
            if (!verwerkPersoonstag(persoon))
                verwerkOnbekend(gebeurtenis.notitie, context);
        }
    }
    // Only date and place go back, for the caller to store with its setters. They started as the
    // values already in the record, so an event without a DATE or PLAC line returns them as they
    // were.
    return {gebeurtenis.datum, gebeurtenis.plaats};
}

void ClsGedcom::verwerkBirt(Persoon& persoon)
{
    ClsPersoonRecord& record = persoon.record;
    // A second BIRT line goes on with the existing data instead of clearing it. The callback below
    // holds this reference, so the optional must not be filled anew while the lines are read.
    ClsGeboorteRecord& geboorte = persoon.geboorte ? *persoon.geboorte : persoon.geboorte.emplace();
    const auto [datum, plaats] =
        leesGebeurtenis(persoon,
                        {record.geboortedatumGet(), record.geboorteplaatsGet(), persoon.bronGeboorte,
                         persoon.geboortenotitie, fgGeboorte},
                        [&] {
                            switch (regel().tag) {
                            case gtTYPE:
                                if (!isEenVan(regel().waarde, {u"stillborn", u"stillbirth", u"inanimate",
                                                               u"doodgeboren", u"levenloos"}))
                                    return false;
                                record.levenloosGeborenSet(1);
                                return true;
                            case gt_KWISTEL_TIME:
                                vervangTijd(geboorte.tijd, persoon.geboortenotitie);
                                // The time is held in two places, the birth data and the person's
                                // record, which have to stay equal.
                                record.geboortetijdSet(geboorte.tijd);
                                return true;
                            case gt_WEIGHT:
                                vervangGetal(geboorte.gewicht, persoon.geboortenotitie, u"Gewicht"_s);
                                return true;
                            case gt_LENGTH:
                                vervangGetal(geboorte.lengte, persoon.geboortenotitie, u"Lengte"_s);
                                return true;
                            default:
                                return false;
                            }
                        });
    // Stored only after the walk: a date or place that the callback put into the record itself
    // would be overwritten here.
    record.geboortedatumSet(datum);
    record.geboorteplaatsSet(plaats);
}

void ClsGedcom::verwerkDoop(Persoon& persoon)
{
    ClsPersoonRecord& record = persoon.record;
    // A baptism may come without a birth or before it. The birth data made here are then reused by
    // verwerkBirt.
    if (!persoon.geboorte)
        persoon.geboorte.emplace();
    const auto [datum, plaats] = leesGebeurtenis(
        persoon, {record.doopdatumGet(), record.doopplaatsGet(), persoon.bronDoop, persoon.geboortenotitie, fgDoop},
        [] { return false; });
    record.doopdatumSet(datum);
    record.doopplaatsSet(plaats);
}

void ClsGedcom::verwerkDeat(Persoon& persoon)
{
    // This comes before anything is changed, since the code below marks the person as deceased
    // even if no line follows.
    if (regel().waarde.compare(u"N"_s, Qt::CaseInsensitive) == 0) // alive
        return slaRegelOver();
    ClsPersoonRecord& record = persoon.record;
    ClsOverlijdenRecord& overlijden = persoon.overlijden ? *persoon.overlijden : persoon.overlijden.emplace();
    record.overledenSet(1);
    const auto [datum, plaats] = leesGebeurtenis(persoon,
                                                 {record.overlijdensdatumGet(), record.overlijdensplaatsGet(),
                                                  persoon.bronOverlijden, persoon.overlijdensnotitie, fgOverlijden},
                                                 [&] {
                                                     ClsTekstlijst& oorzaken = stamboom->oorzakenOverlijden;
                                                     switch (regel().tag) {
                                                     case gtCAUS:
                                                         vervangTekst(oorzaken, overlijden.oorzaak, regel().waarde,
                                                                      persoon.overlijdensnotitie, u"Oorzaak"_s);
                                                         return true;
                                                     case gt_CAUSAS:
                                                         zetSorteertekst(oorzaken, overlijden.oorzaak);
                                                         return true;
                                                     case gt_KWISTEL_TIME:
                                                         vervangTijd(overlijden.tijd, persoon.overlijdensnotitie);
                                                         return true;
                                                     default:
                                                         return false;
                                                     }
                                                 });
    record.overlijdensdatumSet(datum);
    record.overlijdensplaatsSet(plaats);
}

void ClsGedcom::verwerkBuri(Persoon& persoon, unsigned soort)
{
    ClsPersoonRecord& record = persoon.record;
    // Read before the walk moves on. An EVEN has its TYPE line still below it, which the callback
    // then consumes, as it would otherwise be noted as unknown.
    const bool isEven = regel().tag == gtEVEN; // its type has told the kind
    if (!persoon.overlijden)
        persoon.overlijden.emplace();
    // Ashes that were buried, for instance.
    static constexpr QStringView soorten[] = {u"Gecremeerd", u"Begraven", u"Ter beschikking van de wetenschap",
                                              u"Vermist", u"Onbekend"};
    // The exchange stands first so that it always sets the flag, also for a first burial. Without
    // the flag, the type in an untouched record would pass for an earlier one. After a cremation
    // (0) a burial (1) puts the translated "Gecremeerd" in the note and leaves type 1. The words
    // are indexed by the type, so their order must follow its values.
    if (std::exchange(persoon.heeftLijkbezorging, true) && record.begrafenistypeGet() != soort)
        voegRegelToe(persoon.overlijdensnotitie, ClsVertaler::vertaal(soorten[record.begrafenistypeGet()].toString()),
                     label(u"Lijkbezorging"_s));
    record.begrafenistypeSet(soort);
    record.overledenSet(1);
    const auto [datum, plaats] = leesGebeurtenis(persoon,
                                                 {record.begrafenisdatumGet(), record.begrafenisplaatsGet(),
                                                  persoon.bronBegrafenis, persoon.overlijdensnotitie, fgLijkbezorging},
                                                 [&] { return isEven && regel().tag == gtTYPE; });
    record.begrafenisdatumSet(datum);
    record.begrafenisplaatsSet(plaats);
}

// ---- registrations, and what other programs don't know as a burial, stand as events with a type of their own

void ClsGedcom::verwerkEven(Persoon& persoon)
{
    // waardeVan looks below the line without moving the reading position, which verwerkBuri relies
    // on: it still expects the EVEN line as the current one.
    for (const unsigned soort : {btWetenschap, btVermist, btOnbekend})
        if (waardeVan(regelIndex(), gtTYPE) == lijkbezorgingen[soort])
            return verwerkBuri(persoon, soort);
    // Level, next index and the line itself are kept because the search below reads ahead. A
    // registration may have its TYPE after the date or the source, so all lines are searched until
    // one matches.
    const std::uint32_t niveau = regel().niveau, begin = volgendeIndex();
    const ClsGedcomLine even = regel();
    bool geboorte = false, overlijden = false;
    while (!geboorte && !overlijden && volgendeOnder(niveau)) {
        if (regel().tag != gtTYPE)
            continue;
        geboorte = isEenVan(regel().waarde, {u"birth registration"});
        overlijden = isEenVan(regel().waarde, {u"death registration"});
    }
    // Back to the first line below the event, so that the lines passed in the search are now read
    // in earnest. The current line is no longer the EVEN, which is why the level and the copy are
    // handed on.
    gaNaar(begin);
    if (geboorte || overlijden) {
        if (zegtIets(even.waarde))
            voegRegelToe(geboorte ? persoon.geboortenotitie : persoon.overlijdensnotitie, even.waarde);
        return verwerkAangifte(persoon, niveau, geboorte);
    }
    Feit feit(fsOverig);
    leesGebeurtenisfeit(feit, even);
    voegFeitToe(persoon.id(), feit);
}

void ClsGedcom::verwerkAangifte(Persoon& persoon, std::uint32_t niveau, bool isGeboorte)
{
    // The references below point into these optionals, so the one in use must be filled first.
    if (isGeboorte && !persoon.geboorte)
        persoon.geboorte.emplace();
    if (!isGeboorte && !persoon.overlijden)
        persoon.overlijden.emplace();
    std::uint32_t& datum = isGeboorte ? persoon.geboorte->aangiftedatum : persoon.overlijden->aangiftedatum;
    QString& bron = isGeboorte ? persoon.bronGeboorteaangifte : persoon.bronOverlijdensaangifte;
    QString& notitie = isGeboorte ? persoon.geboortenotitie : persoon.overlijdensnotitie;
    while (volgendeOnder(niveau)) {
        switch (regel().tag) {
        case gtTYPE:
            // The TYPE has already told the kind of registration and needs no note.
            break;
        case gtDATE:
        case gt_DATE:
            zetDatum(datum, notitie);
            break;
        case gtSOUR:
            voegRegelToe(bron, leesBron());
            break;
        case gtOBJE:
        case gt_OBJE:
            verwerkGebeurtenisObje(persoon, isGeboorte ? fgGeboorteaangifte : fgOverlijdensaangifte);
            break;
        default:
            verwerkOnbekend(notitie, gtEVEN);
        }
    }
}

// ---- witnesses. The line stands with the witness and points at the person or family of the event.

void ClsGedcom::verwerkAsso(Persoon& persoon)
{
    struct Rol {
        QStringView naam;
        eKoppelingtype type;
        int subsoort;
    };
    // Each word gives the kind of link and, within it, which event is meant: "birth registration"
    // and "baptize" are both witnesses of a birth, with 0 and 1 to tell them apart.
    static constexpr Rol rollen[] = {{u"civil", ktGetuigeHuwelijk, 0},
                                     {u"religious", ktGetuigeHuwelijk, 1},
                                     {u"licence", ktGetuigeHuwelijk, 2},
                                     {u"registered", ktGetuigePartnerschap, 0},
                                     {u"birth registration", ktGetuigeGeboorte, 0},
                                     {u"baptize", ktGetuigeGeboorte, 1},
                                     {u"death registration", ktGetuigeOverlijden, 0},
                                     {u"burial", ktGetuigeOverlijden, 1}};
    const std::uint32_t niveau = regel().niveau, eigenIndex = regelIndex();
    // The target can be a person or a family; without a pointer it is null. It also serves as the
    // family until a _ASSO line names one.
    const auto* doel = regel().wijzer.isEmpty() ? nullptr : zoekRecord({gtIndirecord, gtFamrecord});
    const auto* gezin = doel;
    const QString naam = leesWaarde();
    const Rol* rol = nullptr;
    std::uint32_t betrouwbaarheid = 0;
    QString rolwoord = u"Bekende"_s, notitie;
    while (volgendeOnder(niveau)) {
        if (regel().tag == gtRELA && !regel().waarde.isEmpty()) {
            rolwoord = regel().waarde;
            const auto* gevonden = std::find_if(std::begin(rollen), std::end(rollen), [&](const Rol& r) {
                return rolwoord.compare(r.naam, Qt::CaseInsensitive) == 0;
            });
            // The last RELA that is not empty decides. A word outside the table clears a role
            // found earlier, and the person is then noted as an acquaintance under that word.
            rol = gevonden == std::end(rollen) ? nullptr : gevonden;
        } else if (regel().tag == gt_QUAY) {
            betrouwbaarheid = leesGetal().value_or(0);
        } else if (regel().tag == gt_ASSO) {
            gezin = zoekRecord({gtFamrecord});
        } else if (regel().tag == gtNOTE) {
            voegRegelToe(notitie, leesNotitie());
        } else if (regel().tag == gtSOUR) {
            voegRegelToe(notitie, leesBron());
        }
    }
    std::uint32_t hoofdpersoon = 0, relatieId = 0;
    // This depends on the order of eKoppelingtype: the kinds that belong to a couple must not come
    // after ktGetuigePartnerschap, and those of birth and death must.
    const bool vanRelatie = rol && rol->type <= ktGetuigePartnerschap;
    if (vanRelatie && gezin && gezin->soort == gtFamrecord) {
        const auto paar = partners.find(gezin->id);
        relatieId = gezin->id;
        // The link hangs on the first partner, and only if the family has a second one. Otherwise
        // it stays 0 and the witness goes to the note.
        hoofdpersoon = paar != partners.end() && paar->second[1] ? paar->second[0] : 0;
    } else if (rol && doel && doel->soort == gtIndirecord) {
        std::vector<ClsKoppelingRecord> relaties = stamboom->koppelingenVan(doel->id);
        std::erase_if(relaties, [](const ClsKoppelingRecord& koppeling) { return koppeling.type != ktPartner; });
        // Only a single partner link leaves no doubt about the couple. With two of them relatieId
        // stays 0, the main person too, and the name is noted instead. The partner links must
        // therefore be in the tree before witnesses are read.
        if (vanRelatie && relaties.size() == 1) // another program has dropped the line that names the couple
            relatieId = relaties.front().relatieId;
        hoofdpersoon = vanRelatie && !relatieId ? 0 : doel->id;
    }
    // Nobody becomes a witness of their own event; such a line is kept as text as well.
    if (hoofdpersoon && hoofdpersoon != persoon.id()) {
        stamboom->voegKoppelingToe({hoofdpersoon, persoon.id(), rol->type, relatieId, rol->subsoort, betrouwbaarheid});
    } else { // another kind of acquaintance, of which the tree keeps only the name
        voegRegelToe(persoon.notitie, naam, rolwoord + u": "_s);
        const std::uint32_t terug = volgendeIndex();
        // The report is about the ASSO line, so the reading goes back to it: gaNaar sets which
        // line comes next and volgendeRegel makes it current. The text that meldOnbekend delivers
        // is dropped, as the name has just been noted. Afterwards the position must return to
        // terug, or the lines below would be read again.
        gaNaar(eigenIndex);
        volgendeRegel();
        QString alGenoteerd;
        meldOnbekend(alGenoteerd, gtINDI);
        gaNaar(terug);
    }
    // Notes and sources go to the witness in both cases, since the link has no field for text.
    voegRegelToe(persoon.notitie, notitie);
}
