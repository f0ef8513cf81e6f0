/*
 * Turns person records into the text of list columns, and uses that same text for the report table
 * and for finding a person by typing. Both go through tekst, so a change there alters what the
 * report shows and also what zoek matches. The column number ties it together: it indexes the
 * headings and selects the case in tekst. schrijfDatum goes the other way, from typed text back to
 * the stored record.
 */
#include "personenkolommen.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/records/clsPersoonKoppeling.h"
#include "dates/clsDatum.h"
#include "dates/clsDatumEnTijd.h"
#include "dates/datuminvoer.h"
#include "services/clsVertaler.h"
#include "services/nsStringtool.h"
#include "services/zoeknaam.h"
#include "storage/clsBestandMetTekstrecords.h"
#include <QStringList>

using namespace Qt::StringLiterals;

namespace Personenkolom
{
namespace
{
// Indexed by column number, so a heading must stand at the place of its column. The assertion
// below catches a missing or extra one, but not two that are swapped.
constexpr const char16_t* koppen[] = {u"Tussenvoegsel",
                                      u"Achternaam",
                                      u"Voornaam",
                                      u"Roepnaam",
                                      u"Geboren/gedoopt",
                                      u"Plaats geboren/gedoopt",
                                      u"",
                                      u"Overleden/begraven",
                                      u"Plaats overleden/begraven",
                                      u"",
                                      u"Uitzoeken",
                                      u"M/V",
                                      u"Code",
                                      u"Symbolen",
                                      u"Gewijzigd",
                                      u"Intern#",
                                      u"Relatie",
                                      u"Generatie",
                                      u"Match"};
static_assert(std::size(koppen) == aantal);

// 0 counts as not filled in: 0 and 12 give 12, while 7 and 12 give 7.
std::uint32_t eerste(std::uint32_t een, std::uint32_t anders)
{
    return een ? een : anders;
}

// 0 means no date and gives an empty cell.
QString datum(std::uint32_t waarde)
{
    return waarde ? ClsDatum(waarde).datumNaarTekst() : QString();
}

QString uitzoekpunten(const ClsDatabase& boom, const ClsPersoon& p)
{
    QStringList punten;
    const auto merk = [&](unsigned staat, const char16_t* woord) {
        if (staat)
            punten << vertaald(woord);
    };
    merk(p.uitzoekenGeboorteGet(), u"geboorte");
    merk(p.uitzoekenRelatieGet(), u"relatie");
    merk(p.uitzoekenKinderenGet(), u"kinderen");
    merk(p.uitzoekenOverlijdenGet(), u"overlijden");
    // A point that is set but has no text must still show, hence the question mark: birth plus
    // such a point reads "geboorte, ?" before translation. A text whose point is not set is left
    // out.
    const auto eigen = [&](unsigned staat, std::uint32_t omschrijving) {
        if (staat)
            punten << (omschrijving ? boom.uitzoekteksten.leesTekst(omschrijving) : u"?"_s);
    };
    eigen(p.uitzoekenVariabele1Get(), p.geefUitzoekenId1());
    eigen(p.uitzoekenVariabele2Get(), p.geefUitzoekenId2());
    eigen(p.uitzoekenVariabele3Get(), p.geefUitzoekenId3());
    return punten.join(u", "_s);
}

QString partners(const ClsDatabase& boom, const ClsPersoon& p)
{
    ClsPersoonKoppelingen gekoppeld;
    boom.zoekGekoppeldePersonen(p.idGet(), ktPartner, p.partnersGesorteerdGet(), gekoppeld);
    QStringList namen;
    for (const ClsPersoonKoppeling& partner : gekoppeld)
        namen << boom.naamVanPersoon(partner.persoon);
    // An empty name would leave a separator with nothing beside it.
    namen.removeAll(QString());
    return namen.join(u"; "_s);
}

// Takes a word off the front of what was typed. False when the two differ as far as both go.
bool neemWoord(QStringView& getypt, const QString& woord)
{
    // The typed text is no longer than the word, so it need only be its beginning. It is emptied
    // either way, and on success that tells beginMet that nothing is left to compare: "ber"
    // against "Berg" ends the matching.
    if (getypt.size() <= woord.size())
        return woord.startsWith(std::exchange(getypt, {}), Qt::CaseInsensitive);
    // Someone without this name, a particle for instance, must not fail on it: nothing is taken
    // and the next column gets the whole text.
    if (woord.isEmpty())
        return true;
    // The word must also end in the typed text: "bergen" does not pass for "Berg", while "berg,
    // jan" does and leaves "jan". The index is in range because the typed text is longer than the
    // word here.
    if (!getypt.startsWith(woord, Qt::CaseInsensitive) ||
        (getypt[woord.size()] != u' ' && getypt[woord.size()] != u','))
        return false;
    getypt = getypt.sliced(woord.size());
    while (getypt.startsWith(u' ') || getypt.startsWith(u','))
        getypt = getypt.sliced(1);
    return true;
}

// Each column in turn takes its part off the front of the typed text. Columns beyond its end don't
// count, so "berg" alone fits Berg, Jan. Text left after the last column is a mismatch, and empty
// text fits everyone.
bool beginMet(const ClsDatabase& boom, const ClsPersoon& p, std::initializer_list<int> kolommen, QStringView getypt)
{
    for (const int kolom : kolommen)
        if (!getypt.isEmpty() && !neemWoord(getypt, Zoeknaam::zonderAccenten(tekst(boom, kolom, p))))
            return false;
    return getypt.isEmpty();
}

// Whether each of these words begins some word of the person's names.
bool heeftNamen(const ClsDatabase& boom, const ClsPersoon& p, const QStringList& woorden)
{
    QString namen[] = {tekst(boom, voornaam, p), tekst(boom, roepnaam, p), tekst(boom, tussenvoegsel, p),
                       tekst(boom, achternaam, p)};
    std::ranges::transform(namen, namen, Zoeknaam::zonderAccenten);
    return std::ranges::all_of(woorden, [&](const QString& woord) {
        return std::ranges::any_of(namen, [&](const QString& naam) {
            // A hit inside a word doesn't count, so the search goes on behind it: in "Marijan
            // Jan", "jan" is first found at 4, after a letter, and then accepted at 8.
            qsizetype plaats = naam.indexOf(woord, 0, Qt::CaseInsensitive);
            while (plaats > 0 && naam[plaats - 1].isLetterOrNumber())
                plaats = naam.indexOf(woord, plaats + 1, Qt::CaseInsensitive);
            return plaats >= 0;
        });
    });
}
} // namespace

QString kop(int kolom)
{
    return QString::fromUtf16(koppen[kolom]);
}

QString tekst(const ClsDatabase& boom, int kolom, const ClsPersoon& p, bool metTussenvoegsel)
{
    switch (kolom) {
    case tussenvoegsel:
        return boom.tussenvoegsels.leesTekst(p.geefTussenvoegselId());
    case achternaam:
        // The inner call leaves metTussenvoegsel at false, which ends the recursion.
        if (metTussenvoegsel && p.geefTussenvoegselId())
            return tekst(boom, achternaam, p) + u", "_s + tekst(boom, tussenvoegsel, p);
        return boom.achternamen.leesTekst(p.achternaamGet());
    case voornaam:
        return boom.voornamen.leesTekst(p.voornaamGet());
    case roepnaam:
        return boom.voornamen.leesTekst(p.roepnaamGet());
    case geboren:
        return datum(p.geboortedatumOfVervanger());
    case geborenTe:
        return boom.plaatsen.leesTekst(eerste(p.geboorteplaatsGet(), p.doopplaatsGet()));
    case overleden:
        return datum(p.overlijdensdatumOfVervanger());
    case overledenTe:
        return boom.plaatsen.leesTekst(eerste(p.overlijdensplaatsGet(), p.begrafenisplaatsGet()));
    case uitzoeken:
        return uitzoekpunten(boom, p);
    case geslacht:
        return ClsVertaler::vertaal(p.geslachtGet() == gsVrouw ? u"V"_s : p.geslachtGet() == gsMan ? u"M"_s : u"M/V"_s);
    case code:
        return boom.codes.leesTekst(p.geefCodeId());
    case gewijzigd: {
        const ClsDatumEnTijd stempel = p.wijzigingsstempel();
        return datum(stempel.datum.waarde()) + u' ' + stempel.tijd.tijdNaarTekst(tfSeconden);
    }
    case nummer:
        return QString::number(p.idGet());
    case relatie:
        return partners(boom, p);
    case generatie:
        return boom.generatiesTekst(p, false);
    default:
        return {};
    }
}

int zoek(const ClsDatabase& boom, const std::vector<std::uint32_t>& personen, int kolom, const QString& getypt)
{
    const QString begin = Zoeknaam::zonderAccenten(getypt);
    // Answers an index in `personen`, so a number without a record is passed over but still counts
    // as a position. The stored record and the one from geefPersoon must both fit; otherwise a hit
    // would give away a name that is withheld, or land on the text shown in its stead.
    const auto eersteDie = [&](const auto& past) {
        for (std::size_t i = 0; i < personen.size(); ++i) {
            const ClsPersoon* persoon = boom.personenlijst.zoek(personen[i]);
            if (persoon && past(*persoon) && past(boom.geefPersoon(personen[i]))) // as far as it may be seen
                return int(i);
        }
        return -1;
    };
    using Kolommen = std::initializer_list<int>;
    const auto eersteMet = [&](Kolommen kolommen) {
        return eersteDie([&](const ClsPersoon& persoon) { return beginMet(boom, persoon, kolommen, begin); });
    };
    if (kolom != achternaam)
        return eersteMet({kolom});
    // Each order is tried on the whole list before the next, so a surname further down wins from a
    // first name higher up: "jan" finds Jansen at 5 before Jan Boer at 0. Someone without a
    // surname can already be found by first name in the first round.
    for (const Kolommen kolommen :
         {Kolommen{achternaam, voornaam}, Kolommen{achternaam, tussenvoegsel, voornaam},
          Kolommen{tussenvoegsel, achternaam, voornaam}, Kolommen{voornaam, tussenvoegsel, achternaam}})
        if (const int positie = eersteMet(kolommen); positie >= 0)
            return positie;
    const QStringList woorden = Zoeknaam::woorden(begin);
    // With no words to look for, heeftNamen would hold for everyone and the first person would be
    // found.
    return woorden.isEmpty() ? -1
                             : eersteDie([&](const ClsPersoon& persoon) { return heeftNamen(boom, persoon, woorden); });
}

bool schrijfDatum(ClsDatabase& boom, std::uint32_t persoonId, int kolom, const QString& text)
{
    // Comes first, so that a text that raises leaves the record untouched.
    const std::uint32_t waarde = leesGetypteDatum(text);
    const ClsPersoon oud = boom.personenlijst.geefKopie(persoonId);
    // The person no longer exists, so there is nothing to store and no failure to report.
    if (oud.idGet() == 0)
        return true;
    ClsPersoon nieuw = oud;
    // When the shown date differs from the birth date itself, the cell held the substitute, and
    // the typed date must replace that one. When they are equal, also when both are empty, it is
    // stored as the birth date. Death and burial work alike; that branch takes any column other
    // than `geboren`, so pass only these two.
    if (kolom == geboren && oud.geboortedatumOfVervanger() != oud.geboortedatumGet())
        nieuw.doopdatumSet(waarde);
    else if (kolom == geboren)
        nieuw.geboortedatumSet(waarde);
    else if (oud.overlijdensdatumOfVervanger() != oud.overlijdensdatumGet())
        nieuw.begrafenisdatumSet(waarde);
    else
        nieuw.overlijdensdatumSet(waarde);
    // A date of death or burial also marks the person as deceased. Clearing the date leaves that
    // mark as it was.
    if (kolom == overleden && waarde)
        nieuw.overledenSet(1);
    return boom.schrijfPersoon(oud, nieuw, true);
}

QString overzichtHtml(const ClsDatabase& boom, const QString& titel, const std::vector<std::uint32_t>& personen,
                      std::vector<int> kolommen)
{
    std::erase_if(kolommen, [](int kolom) { return kolom == symbolen || kolom == match; }); // they hold no text
    // The particle goes behind the surname only when it has no column of its own, so that it isn't
    // shown twice.
    const bool metTussenvoegsel = std::count(kolommen.begin(), kolommen.end(), tussenvoegsel) == 0;
    // However many columns there are, a sheet holds them all, and so does a window: a word that is too long for its
    // column is broken. A phone would break every word, so there the table is wider than the screen.
    QString html = u"<style>@media print, (min-width: 700px) { tbody td { overflow-wrap: anywhere; } }"
                   "@media print { td { font-size: 8pt; } }</style><h2>"_s +
                   titel.toHtmlEscaped() + u"</h2><table cellspacing=0 cellpadding=3><thead><tr>"_s;
    // The break opportunity after a slash is put in after escaping, or it would be printed as
    // text. It lets a long heading such as "Overleden/begraven" wrap in a narrow column.
    for (const int kolom : kolommen)
        html +=
            u"<td><b>"_s + ClsVertaler::vertaal(kop(kolom)).toHtmlEscaped().replace(u'/', u"/<wbr>"_s) + u"</b></td>"_s;
    html += u"</tr></thead><tbody>"_s; // each printed sheet repeats the head
    for (const std::uint32_t id : personen) {
        const ClsPersoon persoon = boom.geefPersoon(id);
        if (persoon.idGet() == 0)
            continue;
        html += u"\n<tr valign=top>"_s;
        for (const int kolom : kolommen) {
            QString cel = tekst(boom, kolom, persoon, metTussenvoegsel);
            if (kolom == geborenTe || kolom == overledenTe)
                cel = NsStringtool::leesbarePlaats(cel);
            // Everything before this line works on plain text and everything after it adds markup.
            // Escaping later would spoil the tags, and leaving it out would let a name with "<" in
            // it break the table.
            cel = cel.toHtmlEscaped();
            if (kolom == geboren || kolom == overleden || kolom == gewijzigd) // a date stays whole, and so does a time
                cel = u"<nobr>"_s + cel.replace(u' ', u"</nobr> <nobr>"_s) + u"</nobr>"_s;
            // The number is filled in before the name is appended, so a "%1" within a name stays
            // as it is.
            if (kolom == achternaam || kolom == voornaam)
                cel = u"<a class=nav href=\"[JUMP]%1\">"_s.arg(id) + cel + u"</a>"_s;
            html += u"<td>"_s + cel + u"</td>"_s;
        }
        html += u"</tr>"_s;
    }
    return html + u"</tbody></table>"_s;
}
} // namespace Personenkolom
