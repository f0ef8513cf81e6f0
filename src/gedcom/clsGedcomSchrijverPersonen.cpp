/*
 * Writes the INDI record of one person, from the name through the events of life to witnesses,
 * family pointers and the time of the last change. In GEDCOM a line belongs to the nearest line
 * above it with a lower level, so the order of the calls is part of the meaning. The methods first
 * work out what is known and then write an event, so that a note appears once and empty events are
 * mostly left out. Along the way schrijfIndi also feeds the families that are written after the
 * persons.
 */
#include "clsGedcomSchrijver.h"
#include "database/nsEigenschappen.h"
#include "database/records/clsMateriaalRecord.h"
#include "database/records/clsPersoonKoppeling.h"
#include "database/records/clsRelatieRecord.h"
#include "gedcom/clsGedcomTagList.h"
#include "settings/nsInstellingen.h"

using namespace Qt::StringLiterals;

void ClsGedcomSchrijver::schrijfIndi(const Gegevens& gegevens)
{
    const ClsPersoonRecord& persoon = gegevens.persoon;
    const std::uint32_t id = persoon.idGet();
    uit.schrijfRegel(0, u"@I", id, u"@ INDI");
    uit.schrijfRegel(1, u"RIN ", id);
    if (PreferencesGedcom.ExportCode)
        schrijfVeld(1, u"REFN", u"_REFN", boom.codes, persoon.geefCodeId());
    schrijfNamen(persoon);
    // These three write at level 2 and so need the NAME line as the last level 1 line before them.
    // A level 1 line in between, such as SEX, would take them over.
    if (eigenTags) {
        schrijfMarkeringen(persoon);
        schrijfPrivacy(persoon);
        schrijfAanmaak(persoon);
    }
    // An unknown sex gives no line at all; whatever else isn't gsVrouw is written as M.
    if (persoon.geslachtGet() != gsOnbekend)
        uit.schrijfRegel(1, persoon.geslachtGet() == gsVrouw ? u"SEX F" : u"SEX M");
    schrijfGeboorte(persoon, gegevens.geboorte);
    schrijfOverlijden(persoon, gegevens.overlijden);
    schrijfFeiten(id, gegevens.feiten);
    for (const ClsMateriaalHoofdvenster& materiaal : gekozenMateriaal(id))
        schrijfObje(materiaal);
    if (PreferencesGedcom.ExportNotePerson)
        schrijfNotitie(persoon.geefNotitieId1(), 1);
    const std::vector<ClsKoppelingRecord>& koppelingen = gegevens.koppelingen;
    // Relies on the witness types being numbered from ktHuwelijkGetuigd upwards, after partner,
    // child and parent. The links are at hand already, so this spares a search for persons who
    // witnessed nothing.
    const auto isGetuigenis = [](const ClsKoppelingRecord& koppeling) { return koppeling.type >= ktHuwelijkGetuigd; };
    if (PreferencesGedcom.ExportWitness && std::any_of(koppelingen.begin(), koppelingen.end(), isGetuigenis))
        schrijfGetuigenissen(id);
    // Besides writing pointers this records the person as parent in gezinnen. Skipping it for a
    // person would also remove that person from the FAM records.
    schrijfGezinsverwijzingen(persoon, koppelingen);
    if (persoon.wijzigingsdatumGet()) {
        uit.schrijfRegel(1, u"CHAN");
        schrijfDatum(2, persoon.wijzigingsdatumGet());
        schrijfTijd(3, u"TIME ", persoon.wijzigingstijdGet(), metSeconden);
    }
}

void ClsGedcomSchrijver::schrijfNamen(const ClsPersoonRecord& persoon)
{
    const std::uint32_t tussenvoegselId = persoon.geefTussenvoegselId();
    const QString tussenvoegsel = tekst(boom.tussenvoegsels, tussenvoegselId);
    const QString achternaam = tekst(boom.achternamen, persoon.achternaamGet());
    // Taken from surname and particle together, since both stand between the slashes. The first
    // name is tested apart, because it has a GIVN line of its own.
    const bool heeftStreep = achternaam.contains(u'/') || tussenvoegsel.contains(u'/');
    // A hidden surname is replaced by the text from the settings, and the branch leaves out the
    // first name and the lines with the parts of the name.
    if (persoon.achternaamGet() == ClsPersoonRecord::privacylabel) {
        uit.schrijfRegelTekst(1, u"NAME /", PreferencesPrivacy.TextToPublish.tekst(), u"/");
    } else {
        const QString voornaam = tekst(boom.voornamen, persoon.voornaamGet());
        // Slashes mark the surname in this line, so a name like "Jansen/Janssen" can only stand on a line of its own.
        const auto zonderStreep = [](QString naam) { return naam.replace(u'/', u' '); };
        // The particle is followed by a space unless it is empty or ends in an apostrophe: "van"
        // and "Dam" give /van Dam/, "d'" and "Arc" give /d'Arc/. A slash in a name becomes a space
        // here, so "Jansen/Janssen" reads as "Jansen Janssen" and keeps its slash only in the SURN
        // line.
        uit.schrijfRegelTekst(1, u"NAME ", zonderStreep(voornaam), u"/", zonderStreep(tussenvoegsel),
                              tussenvoegsel.isEmpty() || tussenvoegsel.endsWith(u'\'') ? u"" : u" ",
                              zonderStreep(achternaam), u"/");
        if (voornaam.contains(u'/'))
            uit.schrijfRegelTekst(2, u"GIVN ", voornaam);
        if (heeftStreep)
            uit.schrijfRegelTekst(2, u"SURN ", achternaam);
        schrijfAlsRegel(2, u"_SURN", boom.achternamen, persoon.achternaamGet());
        schrijfAlsRegel(2, u"_NAMEFIRS", boom.voornamen, persoon.voornaamGet());
        if (!PreferencesGedcom.UseSpfx)
            schrijfAlsRegel(2, u"_NAMEPREF", boom.tussenvoegsels, tussenvoegselId);
    }
    // With UseSpfx the particle goes into the standard tag, otherwise into _NAMEPREF above. The
    // test on heeftStreep prevents a second SURN line, as a name with a slash already has one.
    if (PreferencesGedcom.UseSpfx && !tussenvoegsel.isEmpty()) {
        schrijfVeld(2, u"SPFX", u"_SPFX", boom.tussenvoegsels, tussenvoegselId);
        // Without it other programs take the surname from the NAME line, where the particle stands too.
        if (!achternaam.isEmpty() && !heeftStreep)
            uit.schrijfRegelTekst(2, u"SURN ", achternaam);
    }
    schrijfVeld(2, u"NICK", u"_NICK", boom.voornamen, persoon.roepnaamGet());
}

// ---- the events of a life

// The note stands under the birth, unless only the baptism is known.
void ClsGedcomSchrijver::schrijfGeboorte(const ClsPersoonRecord& persoon, const ClsGeboorteRecord& geboorte)
{
    const std::uint32_t id = persoon.idGet();
    // With the option off the number becomes 0, so the choices below treat the note as absent.
    const std::uint32_t notitie = PreferencesGedcom.ExportNoteBirth ? persoon.geefNotitieId2() : 0;
    const bool heeftGeboorte =
        geboorte.tijd || geboorte.gewicht || geboorte.lengte || persoon.levenloosGeborenGet() ||
        isGegeven(persoon.geboortedatumGet(), persoon.geboorteplaatsGet(), geboorte.bronGeboorte);
    const bool heeftDoop = isGegeven(persoon.doopdatumGet(), persoon.doopplaatsGet(), geboorte.bronDoop);

    // A note alone is enough for a BIRT line, provided it has text and there is no baptism to
    // carry it. With only a baptism the note goes below CHR; with both it stays here.
    if (heeftGeboorte || (!heeftDoop && !tekst(boom.notities, notitie).isEmpty())) {
        uit.schrijfRegel(1, u"BIRT ");
        if (persoon.levenloosGeborenGet())
            uit.schrijfRegel(2, u"TYPE stillborn");
        schrijfDatum(2, persoon.geboortedatumGet());
        schrijfPlaats(persoon.geboorteplaatsGet());
        if (eigenTags && geboorte.gewicht)
            uit.schrijfRegel(2, u"_WEIGHT ", geboorte.gewicht);
        if (eigenTags && geboorte.lengte)
            uit.schrijfRegel(2, u"_LENGTH ", geboorte.lengte);
        if (eigenTags)
            schrijfTijd(2, u"_KWISTEL_TIME ", geboorte.tijd, metMinuten);
        schrijfBron(geboorte.bronGeboorte);
        schrijfNotitie(notitie);
        schrijfGebeurtenisMedia(id, fgGeboorte, id);
    }
    // The registration is an event of its own and doesn't count as a known birth, so alone it
    // brings no BIRT line.
    schrijfAangifte(u"birth", geboorte.aangiftedatum, geboorte.bronAangifte, id, fgGeboorteaangifte);
    if (heeftDoop) {
        uit.schrijfRegel(1, u"CHR ");
        schrijfDatumPlaatsEnBron(persoon.doopdatumGet(), persoon.doopplaatsGet(), geboorte.bronDoop);
        if (!heeftGeboorte)
            schrijfNotitie(notitie);
        schrijfGebeurtenisMedia(id, fgDoop, id);
    }
}

// The note stands under the death, unless only the burial is known.
void ClsGedcomSchrijver::schrijfOverlijden(const ClsPersoonRecord& persoon, const ClsOverlijdenRecord& overlijden)
{
    const std::uint32_t id = persoon.idGet(), soort = persoon.begrafenistypeGet();
    const std::uint32_t notitie = PreferencesGedcom.ExportNoteDeath ? persoon.geefNotitieId3() : 0;
    // Unlike at birth, the registration counts here, and so does the cause: either of them keeps
    // the note with the death even if the burial is known too.
    const bool heeftOverlijden =
        isGegeven(persoon.overlijdensdatumGet(), persoon.overlijdensplaatsGet(), overlijden.bronOverlijden) ||
        isGegeven(overlijden.aangiftedatum, 0, overlijden.bronAangifte) ||
        !tekst(boom.oorzakenOverlijden, overlijden.oorzaak).isEmpty();
    const bool heeftBegrafenis =
        isGegeven(persoon.begrafenisdatumGet(), persoon.begrafenisplaatsGet(), overlijden.bronBegrafenis);
    const bool notitieBijBegrafenis = heeftBegrafenis && !heeftOverlijden;

    // The mark on the person decides whether there is a DEAT line, not the data. When the note
    // belongs to the burial, 0 is passed here so that it isn't written twice.
    if (persoon.overledenGet()) {
        schrijfDeat(persoon, overlijden, notitieBijBegrafenis ? 0 : notitie);
        schrijfAangifte(u"death", overlijden.aangiftedatum, overlijden.bronAangifte, id, fgOverlijdensaangifte);
    }
    // Every dead person was buried until the user says otherwise.
    if (soort < std::size(lijkbezorgingen) && (heeftBegrafenis || (persoon.overledenGet() && soort != btBegraven))) {
        // The first two texts of the table are tags, the others types of a general event: kind 2
        // becomes EVEN with "TYPE donated to science". For a dead person such a kind is written
        // even without date, place or source, whereas a plain burial needs one of them.
        uit.schrijfRegel(1, soort <= btBegraven ? lijkbezorgingen[soort] : u"EVEN");
        if (soort > btBegraven)
            uit.schrijfRegel(2, u"TYPE ", lijkbezorgingen[soort]);
        schrijfDatumPlaatsEnBron(persoon.begrafenisdatumGet(), persoon.begrafenisplaatsGet(),
                                 overlijden.bronBegrafenis);
        if (notitieBijBegrafenis)
            schrijfNotitie(notitie);
        schrijfGebeurtenisMedia(id, fgLijkbezorging, id);
    }
}

void ClsGedcomSchrijver::schrijfDeat(const ClsPersoonRecord& persoon, const ClsOverlijdenRecord& overlijden,
                                     std::uint32_t notitie)
{
    // Time and source become 0 when the settings keep them out of the file. heeftRegels then
    // counts only what will really stand below the line.
    const std::uint32_t tijd = eigenTags ? overlijden.tijd : 0;
    const std::uint32_t bron = PreferencesGedcom.ExportSource ? overlijden.bronOverlijden : 0;
    const bool heeftRegels = tijd || isGegeven(persoon.overlijdensdatumGet(), persoon.overlijdensplaatsGet(), bron) ||
                             !tekst(boom.notities, notitie).isEmpty() ||
                             !tekst(boom.oorzakenOverlijden, overlijden.oorzaak).isEmpty();
    // In GEDCOM the Y states that the event took place although nothing more is known. With a
    // date, place, cause, note, source or time below it the line does without.
    uit.schrijfRegel(1, als551 && !heeftRegels ? u"DEAT Y" : u"DEAT ");
    schrijfDatum(2, persoon.overlijdensdatumGet());
    schrijfPlaats(persoon.overlijdensplaatsGet());
    schrijfNotitie(notitie);
    schrijfVeld(2, u"CAUS", u"_CAUS", boom.oorzakenOverlijden, overlijden.oorzaak);
    schrijfTijd(2, u"_KWISTEL_TIME ", tijd, metMinuten);
    schrijfBron(bron);
    schrijfGebeurtenisMedia(persoon.idGet(), fgOverlijden, persoon.idGet());
}

void ClsGedcomSchrijver::schrijfAangifte(QStringView soort, std::uint32_t datum, std::uint32_t bron,
                                         std::uint32_t persoonId, eFotogebeurtenis gebeurtenis)
{
    // A registration has no place of its own, hence the fixed 0; without date and source there is
    // nothing to write.
    if (!isGegeven(datum, 0, bron))
        return;
    uit.schrijfRegel(1, u"EVEN");
    uit.schrijfRegel(2, u"TYPE ", soort, u" registration");
    schrijfDatumPlaatsEnBron(datum, 0, bron);
    schrijfGebeurtenisMedia(persoonId, gebeurtenis, persoonId);
}

// ---- the program's own marks. They stand below the name, where other programs skip them: of an unknown line of the
// person they make an event.

void ClsGedcomSchrijver::schrijfMarkeringen(const ClsPersoonRecord& persoon)
{
    const auto vlag = [this](bool gezet, QStringView tag) {
        if (gezet)
            uit.schrijfRegel(2, tag);
    };
    // The mark and its category are independent, so a text can stand without the mark. The pieces
    // join into one tag: _INQUVAR1 with CAT gives _INQUVAR1CAT, which the tag list knows under its
    // own number.
    const auto uitzoeken = [&](bool gezet, QStringView tag, std::uint32_t categorie) {
        vlag(gezet, tag);
        if (const QString text = tekst(boom.uitzoekteksten, categorie); !text.isEmpty())
            uit.schrijfRegelTekst(2, tag, u"CAT ", text);
    };
    vlag(persoon.kinderloosGet(), u"_NOCHILD");
    vlag(persoon.geenPartnerGet(), u"_NOPARTNER");
    vlag(persoon.kinderenGesorteerdGet(), u"_SORTCHILD");
    vlag(persoon.partnersGesorteerdGet(), u"_SORTPARTNER");
    // The reference person is a property of the database, so it is found by comparing numbers and
    // not from the record.
    vlag(persoon.idGet() == std::uint32_t(NsEigenschappen::waarden.Reference), u"_REFERENCE");
    uitzoeken(persoon.uitzoekenVariabele1Get(), u"_INQUVAR1", persoon.geefUitzoekenId1());
    uitzoeken(persoon.uitzoekenVariabele2Get(), u"_INQUVAR2", persoon.geefUitzoekenId2());
    uitzoeken(persoon.uitzoekenVariabele3Get(), u"_INQUVAR3", persoon.geefUitzoekenId3());
    vlag(persoon.vetGet(), u"_BOLD");
    vlag(persoon.cursiefGet(), u"_ITALIC");
    vlag(persoon.onderstreeptGet(), u"_UNDERLINE");
    if (persoon.gebruikKleurGet())
        uit.schrijfRegel(2, u"_COLOR ", std::int32_t(persoon.kleurGet())); // system colours are negative
    vlag(persoon.uitzoekenGeboorteGet(), u"_INQUBIRT");
    vlag(persoon.uitzoekenRelatieGet(), u"_INQURELA");
    vlag(persoon.uitzoekenKinderenGet(), u"_INQUCHIL");
    vlag(persoon.uitzoekenOverlijdenGet(), u"_INQUDEAT");
    vlag(persoon.nietControlerenGet(), u"_NOCHECK");
}

void ClsGedcomSchrijver::schrijfPrivacy(const ClsPersoonRecord& persoon)
{
    const std::uint32_t notitie = PreferencesGedcom.ExportNotePublish ? persoon.geefNotitieId4() : 0;
    const bool toestemming = persoon.toestemmingTotPublicatieGet(), bezwaar = persoon.uitsluitenVanPublicatieGet();
    // Keeps _PRIVACY from standing without any line below it. The note is judged by its text, so a
    // number that leads to an empty text doesn't count.
    if (!toestemming && !bezwaar && tekst(boom.notities, notitie).isEmpty())
        return;
    uit.schrijfRegel(2, u"_PRIVACY");
    if (toestemming)
        uit.schrijfRegel(3, u"_PUBLISH");
    if (bezwaar)
        uit.schrijfRegel(3, u"_OBJECTION");
    schrijfNotitie(notitie, 3);
}

void ClsGedcomSchrijver::schrijfAanmaak(const ClsPersoonRecord& persoon)
{
    const std::uint32_t aangemaakt = persoon.aanmaakdatumGet();
    // Three cases follow from this: with a creation date the stamp is written in full; with only a
    // change date there is no line; with neither, _NEW gets the type amZonderStempel and no date
    // of creation.
    if (!aangemaakt && persoon.wijzigingsdatumGet())
        return;
    uit.schrijfRegel(2, u"_NEW");
    uit.schrijfRegel(3, u"TYPE ", aangemaakt ? persoon.aanmaaksoortGet() : amZonderStempel);
    schrijfDatum(3, aangemaakt);
    schrijfTijd(4, u"TIME ", aangemaakt ? persoon.aanmaaktijdGet() : 0, metSeconden);
}

// ---- witnesses. The line stands with the witness and points at the person of the event, or at one of the couple.

namespace
{
// Each text starts with a space because the caller puts it straight after RELA. An unknown kind of
// marriage thus gives a bare "RELA" without a trailing space, while kind 1 gives "RELA religious".
// The default case stands for witnesses of a death; schrijfGetuigenissen has already dropped the
// types beyond that.
QStringView rolVan(const ClsKoppelingRecord& getuigenis)
{
    static constexpr QStringView huwelijk[] = {u" civil", u" religious", u" licence"};
    const auto soort = std::size_t(getuigenis.subsoort);
    switch (getuigenis.type) {
    case ktHuwelijkGetuigd:
        return soort < std::size(huwelijk) ? huwelijk[soort] : QStringView();
    case ktPartnerschapGetuigd:
        return u" registered";
    case ktGeboorteGetuigd:
        return soort ? u" baptize" : u" birth registration";
    default:
        return soort ? u" burial" : u" death registration";
    }
}
} // namespace

// Of the couple the one who tells by himself which relation it was, if there is one.
std::uint32_t ClsGedcomSchrijver::partnerMetEenRelatie(const ClsKoppelingRecord& getuigenis) const
{
    ClsRelatieRecord relatie;
    // The two zeros leave the partners open: the relation is read by its number alone, and the
    // couple is taken from the result.
    boom.leesRelatie(getuigenis.relatieId, 0, 0, relatie, false);
    for (const std::uint32_t partner : {relatie.persoon1, relatie.persoon2}) {
        const std::vector<ClsKoppelingRecord> koppelingen = boom.koppelingenVan(partner);
        // Exactly one partner link means that pointing at this person also settles the relation.
        // If persoon1 had two partners and persoon2 one, persoon2 is returned. When both had more,
        // the person named in the link itself remains.
        if (std::ranges::count(koppelingen, ktPartner, &ClsKoppelingRecord::type) == 1)
            return partner;
    }
    return getuigenis.id2;
}

void ClsGedcomSchrijver::schrijfGetuigenissen(std::uint32_t persoonId)
{
    ClsPersoonKoppelingen getuigenissen;
    boom.zoekGetuigenissen(persoonId, getuigenissen);
    for (const ClsPersoonKoppeling& getuigenis : getuigenissen) {
        const ClsKoppelingRecord& koppeling = getuigenis.koppeling;
        // schrijfIndi tests only the lower end of the witness types, so higher ones are dropped
        // here, together with what may not be published.
        if (koppeling.type > ktOverlijdenGetuigd || !boom.magGetuigenisPubliceren(getuigenis))
            continue;
        // Relies on the numbering too: witnesses of marriages and partnerships come before those
        // of births and deaths. For the first group relatieId names a family, for the others id2
        // is the person of the event.
        const bool vanRelatie = koppeling.type <= ktPartnerschapGetuigd;
        uit.schrijfRegel(1, u"ASSO @I", vanRelatie ? partnerMetEenRelatie(koppeling) : koppeling.id2, u"@");
        // GEDCOM 5.5 wants the kind of record that ASSO points at; 5.5.1 has dropped this line.
        if (!als551)
            uit.schrijfRegel(2, u"TYPE INDI");
        uit.schrijfRegel(2, u"RELA", rolVan(koppeling));
        if (eigenTags && koppeling.betrouwbaarheid)
            uit.schrijfRegel(2, u"_QUAY ", koppeling.betrouwbaarheid);
        if (eigenTags && vanRelatie) // other programs know witnesses of persons only
            uit.schrijfRegel(2, u"_ASSO @F", koppeling.relatieId, u"@");
    }
}
