/*
 * Writes a complete GEDCOM file in one run of schrijf. The persons are read first, which fills
 * geschrevenPersonen and the choice of media before a line about them goes out. Whatever then
 * calls schrijfBron or schrijfNotitie adds an id to a set, and the records for those ids follow
 * near the end, so the order of the calls in schrijf matters. The helpers for places, sources and
 * notes go by the visible text: what is blank after the privacy marks are handled gets no line and
 * no pointer.
 */
#include "clsGedcomSchrijver.h"
#include "database/clsPersonenLijst.h"
#include "database/padmacros.h"
#include "database/records/itemsoorten.h"
#include "dates/clsTijd.h"
#include "gedcom/gedcomDatumtekst.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "storage/clsKwistelVersie.h"
#include <numeric>

using namespace Qt::StringLiterals;

// ExportSecretTextWithoutMarks matters only with ExportSecretText on; otherwise the marked text is
// taken out. These choices are fixed here, while a setting such as ExportSource is looked up as
// the lines are written.
ClsGedcomSchrijver::ClsGedcomSchrijver(const ClsDatabase& boom, Stroom& stroom)
    : boom(boom), uit(stroom, PreferencesGedcom.CharacterSet), eigenTags(PreferencesGedcom.ExportNonStandardTags),
      als551(PreferencesGedcom.ExportAs551),
      markeringen(!PreferencesGedcom.ExportSecretText              ? markeringenWeg
                  : PreferencesGedcom.ExportSecretTextWithoutMarks ? markeringenTonen
                                                                   : markeringenLaten)
{
}

void ClsGedcomSchrijver::schrijf(const std::vector<std::uint32_t>& persoonIds)
{
    // A first guess; how many records the persons point at is known after the last of them.
    stappen = int(3 * persoonIds.size() + boom.notities.aantal() + boom.bronnen.aantal());
    uit.schrijfBom();
    schrijfHead();
    // leesPersonen is done before the first schrijfIndi, so a person can already tell whether a
    // relative further on in the file will be written.
    for (const Gegevens& gegevens : leesPersonen(persoonIds)) {
        schrijfIndi(gegevens);
        stap();
    }
    // A count replaces the guess, so the maximum that opVoortgang gets may drop. After 100 visible
    // persons, reading and writing have taken 200 steps; 40 families, 10 sources and 5 notes then
    // make 255.
    stappen = gedaan + int(gezinnen.size() + bronnen.size() + notities.size());
    schrijfGezinnen();
    schrijfBronnen();
    schrijfNotities();
    schrijfSubm();
    schrijfTrlr();
    uit.spoel();
    if (opVoortgang)
        opVoortgang(stappen, stappen);
}

// In the given order, without the persons whom the privacy filter hides. They are read by id, as their records lie on
// disk and in the indexes: in the order of their names that takes several times as long.
std::vector<ClsGedcomSchrijver::Gegevens> ClsGedcomSchrijver::leesPersonen(const std::vector<std::uint32_t>& ids)
{
    // Places in `ids`, sorted by the id found there. For the ids 30, 10, 20 they become 1, 2, 0,
    // so person 10 is read first and still lands in personen[1].
    std::vector<std::size_t> plaatsen(ids.size());
    std::iota(plaatsen.begin(), plaatsen.end(), 0);
    std::sort(plaatsen.begin(), plaatsen.end(), [&ids](std::size_t a, std::size_t b) { return ids[a] < ids[b]; });
    std::vector<Gegevens> personen(ids.size());
    geschrevenPersonen.reserve(ids.size());
    for (const std::size_t plaats : plaatsen) {
        stap();
        const ClsPersoon persoon = boom.geefPersoon(ids[plaats]);
        // A hidden person comes back with id 0. The slot stays empty until erase_if closes the
        // gap, which leaves the order of the others alone.
        if (persoon.idGet() == 0)
            continue;
        geschrevenPersonen.insert(persoon.idGet());
        Gegevens& gegevens = personen[plaats];
        gegevens.persoon = persoon;
        boom.leesGeboorte(persoon, gegevens.geboorte);
        boom.leesOverlijden(persoon, gegevens.overlijden);
        boom.leesFeiten(persoon.idGet(), itemPersoon, gegevens.feiten, -1, true);
        gegevens.koppelingen = boom.koppelingenVan(persoon.idGet());
        kiesMateriaal(persoon.idGet());
    }
    std::erase_if(personen, [](const Gegevens& gegevens) { return gegevens.persoon.idGet() == 0; });
    return personen;
}

// Counts even when nobody listens, as schrijf builds its total on `gedaan`. Reports come at steps
// 1, 65, 129 and so on, and the position is capped because the steps can outrun the estimate.
void ClsGedcomSchrijver::stap()
{
    constexpr int stappenPerMelding = 64;
    if (gedaan++ % stappenPerMelding == 0 && opVoortgang)
        opVoortgang(stappen, std::min(gedaan, stappen));
}

// ---- the records around the persons and families

void ClsGedcomSchrijver::schrijfHead()
{
    uit.schrijfRegel(0, u"HEAD");
    uit.schrijfRegel(1, u"SOUR KWISTEL");
    uit.schrijfRegelTekst(2, u"VERS ", ClsKwistelVersie::vanProgramma().alsTekst(u"-"_s));
    uit.schrijfRegel(2, u"NAME Kwistel");
    uit.schrijfRegel(2, u"CORP Kwistel");
    if (const QString adres = NsProgrammaSettings::WebAddress.Program; !adres.isEmpty())
        uit.schrijfRegel(3, u"ADDR ", adres);
    schrijfDatum(1, ClsDatum::vandaag());
    schrijfTijd(2, u"TIME ", ClsTijd::nu(), metSeconden);
    uit.schrijfRegel(1, u"SUBM @SUBM1@");
    uit.schrijfRegel(1, u"GEDC");
    uit.schrijfRegel(2, als551 ? u"VERS 5.5.1" : u"VERS 5.5");
    uit.schrijfRegel(2, u"FORM LINEAGE-LINKED");
    if (!uit.karaktersetNaam().isEmpty())
        uit.schrijfRegel(1, u"CHAR ", uit.karaktersetNaam());
}

void ClsGedcomSchrijver::schrijfBronnen()
{
    // The exchange empties the member and walks the old set, in rising order of id.
    for (const std::uint32_t id : std::exchange(bronnen, {})) {
        const QString text = tekst(boom.bronnen, id);
        uit.schrijfRegel(0, u"@S", id, u"@ SOUR");
        if (const QString titel = text.section(QStringLiteral("\r\n"), 0, 0); !titel.isEmpty())
            uit.schrijfRegelTekst(1, u"TITL ", titel); // what other programs list sources by
        // A source of one line is complete with its title. A longer one comes whole below TEXT:
        // "Deed 12" with "folio 3" under it gives "1 TITL Deed 12", "1 TEXT", "2 CONC Deed 12" and
        // "2 CONT folio 3".
        if (text.contains(u'\n')) {
            uit.schrijfRegel(1, u"TEXT");
            uit.schrijfVervolg(1, text);
        }
        stap();
    }
}

void ClsGedcomSchrijver::schrijfNotities()
{
    for (const std::uint32_t id : std::exchange(notities, {})) {
        uit.schrijfRegel(0, u"@N", id, u"@ NOTE");
        uit.schrijfVervolg(0, tekst(boom.notities, id));
        stap();
    }
}

void ClsGedcomSchrijver::schrijfSubm()
{
    const auto& gebruiker = PreferencesUser;
    uit.schrijfRegel(0, u"@SUBM1@ SUBM");
    uit.schrijfRegelTekst(1, u"NAME ", gebruiker.Name.isEmpty() ? u"Unknown"_s : gebruiker.Name.tekst());

    // Drops the empty parts, so that no stray blank or empty line arises between the others.
    // Comparing with QString() catches null and empty strings alike.
    const auto samen = [](QStringList delen, const QString& scheiding) {
        delen.removeAll(QString());
        return delen.join(scheiding);
    };
    const QString adres =
        samen({gebruiker.Street, samen({gebruiker.Zip, gebruiker.Place}, u" "_s), gebruiker.County, gebruiker.Land},
              u"\r\n"_s);
    if (!adres.isEmpty())
        uit.schrijfRegelTekst(1, u"ADDR ", adres);
    if (!gebruiker.Telephone.isEmpty())
        uit.schrijfRegelTekst(1, u"PHON ", gebruiker.Telephone.tekst());

    // GEDCOM 5.5 lacks these tags, so there they go out under an own tag or, with eigenTags off,
    // not at all. With als551 the standard tag is used whatever eigenTags says.
    const struct {
        QString waarde;
        QStringView tag, eigenTag;
    } sinds551[] = {{gebruiker.Fax, u"FAX ", u"_FAX "},
                    {gebruiker.Email, u"EMAIL ", u"_EMAI "},
                    {gebruiker.WWW, u"WWW ", u"_WWW "}};
    for (const auto& veld : sinds551)
        if (!veld.waarde.isEmpty() && (als551 || eigenTags))
            uit.schrijfRegelTekst(1, als551 ? veld.tag : veld.eigenTag, veld.waarde);
}

void ClsGedcomSchrijver::schrijfTrlr()
{
    uit.schrijfRegel(0, u"TRLR");
}

// ---- texts

QString ClsGedcomSchrijver::tekst(const ClsTekstlijst& lijst, std::uint32_t id) const
{
    // Id 0 stands for no text. A text that is secret as a whole can come out empty too, and the
    // callers treat both alike.
    return id ? zichtbaar(lijst.leesTekst(id)) : QString();
}

QString ClsGedcomSchrijver::zichtbaar(const QString& text) const
{
    // Nearly all texts have neither a mark nor a macro.
    return text.contains(u'*') || text.contains(u'$') ? vervangPadMacros(text, markeringen) : text;
}

bool ClsGedcomSchrijver::isGegeven(std::uint32_t datum, std::uint32_t plaats, std::uint32_t bron) const
{
    return datum != 0 || !tekst(boom.plaatsen, plaats).isEmpty() || !tekst(boom.bronnen, bron).isEmpty();
}

void ClsGedcomSchrijver::schrijfAlsRegel(int niveau, QStringView tag, const ClsTekstlijst& lijst, std::uint32_t id)
{
    if (!eigenTags || id == 0)
        return;
    const QString sorteertekst = zichtbaar(lijst.leesSorteerTekst(id));
    // `tag` and AS are joined without a blank, so `_PLAC` becomes `_PLACAS`; pass the tag without
    // a closing blank. The sort text is held back when the text it belongs to is not visible.
    if (!sorteertekst.isEmpty() && !tekst(lijst, id).isEmpty())
        uit.schrijfRegelTekst(niveau, tag, u"AS ", sorteertekst);
}

void ClsGedcomSchrijver::schrijfVeld(int niveau, QStringView tag, QStringView alsTag, const ClsTekstlijst& lijst,
                                     std::uint32_t id)
{
    const QString text = tekst(lijst, id);
    if (text.isEmpty())
        return;
    uit.schrijfRegelTekst(niveau, tag, u" ", text);
    schrijfAlsRegel(niveau + 1, alsTag, lijst, id);
}

void ClsGedcomSchrijver::schrijfPlaats(std::uint32_t id)
{
    schrijfVeld(2, u"PLAC", u"_PLAC", boom.plaatsen, id);
}

void ClsGedcomSchrijver::schrijfBron(std::uint32_t id)
{
    if (!PreferencesGedcom.ExportSource || tekst(boom.bronnen, id).isEmpty())
        return;
    // Promises the record that schrijfBronnen writes later; without it the pointer below would
    // lead nowhere.
    bronnen.insert(id);
    uit.schrijfRegel(2, u"SOUR @S", id, u"@");
}

void ClsGedcomSchrijver::schrijfNotitie(std::uint32_t id, int niveau)
{
    if (tekst(boom.notities, id).isEmpty())
        return;
    notities.insert(id);
    uit.schrijfRegel(niveau, u"NOTE @N", id, u"@");
}

void ClsGedcomSchrijver::schrijfDatumPlaatsEnBron(std::uint32_t datum, std::uint32_t plaats, std::uint32_t bron)
{
    schrijfDatum(2, datum);
    schrijfPlaats(plaats);
    schrijfBron(bron);
}

// ---- dates and times

void ClsGedcomSchrijver::schrijfDatum(int niveau, std::uint32_t datum, QStringView voorzetsel)
{
    if (datum == 0)
        return;
    QString text;
    // A date that converts strictly gives DATE alone. Otherwise its cleaned form, if there is one,
    // becomes DATE, and with eigenTags the looser form follows as _DATE. So one line, both or none
    // can appear.
    const bool isExact = datumNaarGedcom(datum, true, text);
    if (isExact || opgeschoondeDatumNaarGedcom(datum, text))
        uit.schrijfRegel(niveau, u"DATE ", voorzetsel, text);
    if (!isExact && eigenTags && datumNaarGedcom(datum, false, text))
        uit.schrijfRegel(niveau, u"_DATE ", voorzetsel, text);
}

void ClsGedcomSchrijver::schrijfPeriode(int niveau, std::uint32_t begin, std::uint32_t einde)
{
    // With both dates 0 this ends in schrijfDatum, which then writes nothing.
    if (einde == 0)
        return schrijfDatum(niveau, begin, u"FROM ");
    if (begin == 0)
        return schrijfDatum(niveau, einde, u"TO ");
    QString van, tot;
    // Both ends share one line and so one tag, which means that they must succeed in the same
    // form. If the begin converts strictly and the end does not, both are converted again and
    // `van` is overwritten. Here _DATE comes instead of DATE, not beside it.
    const bool isStandaard = (datumNaarGedcom(begin, true, van) && datumNaarGedcom(einde, true, tot)) ||
                             (opgeschoondeDatumNaarGedcom(begin, van) && opgeschoondeDatumNaarGedcom(einde, tot));
    if (!isStandaard && !(eigenTags && datumNaarGedcom(begin, false, van) && datumNaarGedcom(einde, false, tot)))
        return;
    const QStringView tag = isStandaard ? u"DATE " : u"_DATE ";
    // A period that begins and ends on the same date is written as that date, without FROM and TO.
    if (begin == einde)
        uit.schrijfRegel(niveau, tag, van);
    else
        uit.schrijfRegel(niveau, tag, u"FROM ", van, u" TO ", tot);
}

void ClsGedcomSchrijver::schrijfTijd(int niveau, QStringView tag, std::uint32_t tijd, Tijdformaat formaat)
{
    if (tijd != 0)
        uit.schrijfRegel(niveau, tag, ClsTijd(tijd).tijdNaarTekst(formaat));
}
