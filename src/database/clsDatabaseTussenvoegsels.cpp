/*
 * Separates the prefix of a Dutch or foreign surname, such as "van den", from the name itself. The
 * free function only cuts the text, by the first entry of a fixed list that fits at the front or
 * at the back. The member function stores both halves in their text lists and gives back the ids.
 * The conversion applies this to every person who has a surname but no prefix yet, and writes the
 * changed records one by one.
 */
#include "database/bulkwijziging.h"
#include "database/recordbestanden.h"
#include "database/tussenvoegsels.h"
#include "platform/nsTekst.h"
#include "services/meldingen.h"
#include "services/voortgang.h"

using namespace Qt::StringLiterals;

namespace
{
// The first that fits decides: longer ones stand before their parts.
constexpr QStringView tussenvoegsellijst[] = {
    u"de die le", u"de van der", u"uijt te de", u"uit te de",  u"uyt te de", u"aan den",    u"aan der",    u"aan de",
    u"aan het",   u"aan t",      u"aan 't",     u"auf dem",    u"auf den",   u"auf der",    u"auf ter",    u"aus 'm",
    u"aus dem",   u"aus den",    u"aus der",    u"aus m",      u"am de",     u"an de",      u"bij de",     u"bij den",
    u"bij het",   u"bij t",      u"bij 't",     u"by 't",      u"by de",     u"by den",     u"by het",     u"by t",
    u"boven d",   u"boven de",   u"boven d'",   u"de die",     u"de l'",     u"de l",       u"de las",     u"de la",
    u"de les",    u"de le",      u"de los",     u"de ls",      u"die le",    u"door t",     u"door 't",    u"door het",
    u"dr ht",     u"dr t",       u"in 't",      u"in den",     u"in der",    u"in de",      u"in dn",      u"in dr",
    u"in het",    u"in ht",      u"in t",       u"met de",     u"onder 't",  u"onder den",  u"onder de",   u"onder het",
    u"onder t",   u"op 't",      u"op den",     u"op de",      u"op dn",     u"op der",     u"op gen",     u"op het",
    u"op ht",     u"op ten",     u"op t",       u"over 't",    u"over de",   u"over den",   u"over het",   u"over t",
    u"tussen de", u"tussen t",   u"tussen 't",  u"tussen het", u"uijt 't",   u"uijt den",   u"uijt der",   u"uijt de",
    u"uijt het",  u"uijt ten",   u"uijt t",     u"uit 't",     u"uit den",   u"uit der",    u"uit de",     u"uit het",
    u"uit ten",   u"uit t",      u"ut de",      u"ut dn",      u"ut dr",     u"ut ht",      u"ut t",       u"uyt 't",
    u"uyt den",   u"uyt der",    u"uyt de",     u"uyt het",    u"uyt t",     u"uyt ten",    u"van van de", u"van den",
    u"van der",   u"van gen",    u"van het",    u"van de l'",  u"van de l",  u"van de",     u"van 't",     u"van la",
    u"van le",    u"van s",      u"van t",      u"van ter",    u"vn de",     u"vn dn",      u"vn dr",      u"vn ht",
    u"vn la",     u"vn s",       u"vn t",       u"von 't",     u"von dem",   u"von den",    u"von der",    u"von t",
    u"voor 't",   u"voor den",   u"voor der",   u"voor de",    u"voor in t", u"voor in 't", u"vor der",    u"a d",
    u"a h",       u"a t",        u"b d",        u"b h",        u"b t",       u"d l",        u"i d",        u"i h",
    u"i t",       u"o d",        u"o h",        u"o t",        u"u d",       u"u h",        u"u t",        u"v d",
    u"v h",       u"v s",        u"v t",        u"'s",         u"'t",        u"aan",        u"ad",         u"af",
    u"ah",        u"al",         u"am",         u"at",         u"auf",       u"aus",        u"au",         u"bd",
    u"bel",       u"ben",        u"be",         u"bh",         u"bij",       u"bin",        u"by",         u"bt",
    u"by",        u"d'",         u"dalla",      u"dal'",       u"dal",       u"da",         u"das",        u"ddl",
    u"dc",        u"dd",         u"dds",        u"dh",         u"deca",      u"dedie",      u"degli",      u"dei",
    u"della",     u"del",        u"den",        u"der",        u"des",       u"de",         u"di",         u"dl",
    u"dn",        u"do",         u"don",        u"dos",        u"dr",        u"ds",         u"du",         u"dvd",
    u"el",        u"het",        u"ht",         u"id",         u"ih",        u"im",         u"in",         u"it",
    u"l'",        u"las",        u"la",         u"les",        u"le",        u"los",        u"lo",         u"ls",
    u"mac",       u"mc",         u"od",         u"of",         u"og",        u"oh",         u"onder",      u"on",
    u"op",        u"ot",         u"over",       u"ov",         u"s'",        u"ten",        u"ter",        u"te",
    u"thoe",      u"tho",        u"thor",       u"to",         u"tn",        u"toe",        u"tot",        u"tr",
    u"ud",        u"uh",         u"uijt",       u"uit",        u"unter",     u"un",         u"utd",        u"ut",
    u"uyt",       u"vanden",     u"vander",     u"vande",      u"van",       u"vd",         u"vdl",        u"vdm",
    u"ver",       u"vg",         u"vh",         u"vit",        u"vl",        u"vn",         u"vom",        u"von",
    u"voor",      u"vor",        u"v",          u"vs",         u"vt",        u"vvd",        u"zum",        u"zur",
    u"zua",       u"b",          u"d",          u"i",          u"l",         u"o",          u"s",          u"t",
    u"u",         u"z"};

} // namespace

// Cuts without trimming, so a space can stay on either half; the member function takes it off.
// Without a prefix the whole name comes back as surname and the second half is empty.
Naamsplitsing splitsTussenvoegsel(const QString& naam)
{
    // The sample name "Tussenvoegsel Achternaam".
    if (const qsizetype kop = naam.indexOf(u"Tussenvoegsel"); kop >= 0) {
        // For the sample name the space is at 13, so the length is 14: "Tussenvoegsel " becomes
        // the prefix and "Achternaam" the surname.
        const qsizetype lengte = naam.indexOf(u' ') + 1;
        return {naam.mid(kop + lengte), naam.mid(kop, lengte)};
    }
    // The positions found in klein are used to cut naam, so lowering the case must not change the
    // length. The halves keep the capitals that were typed.
    const QString klein = NsTekst::kleineLetters(naam);
    // A prefix is recognised only when a space or an apostrophe sets it apart, so "Dekker" is left
    // whole.
    if (!klein.contains(u' ') && !klein.contains(u'\''))
        return {naam, {}};
    for (const QStringView tussenvoegsel : tussenvoegsellijst) {
        // Only the first occurrence is looked at. When there is none, plaats is -1 and neither
        // test below can succeed.
        const qsizetype plaats = klein.indexOf(tussenvoegsel), einde = plaats + tussenvoegsel.size();
        // At the front the prefix must be a whole word or end in an apostrophe. "Van den Berg"
        // gives "Van den" and " Berg", "d'Hondt" gives "d'" and "Hondt", but "de" does not fit
        // "Dekker Smit". The end of the name is tested first, because klein[einde] does not exist
        // there.
        if (plaats == 0 && (einde == klein.size() || klein[einde] == u' ' || tussenvoegsel.endsWith(u'\'')))
            return {naam.mid(einde), naam.left(einde)};
        // At the back it must follow a space and close the name: in "Vries de" the prefix starts
        // at 6 and ends at 8, the length of the name.
        if (plaats > 0 && klein[plaats - 1] == u' ' && einde == klein.size())
            return {naam.left(plaats), naam.mid(plaats)};
    }
    return {naam, {}};
}

// Use the ids only after true: when the surname is refused, tussenvoegselId has already been
// filled.
bool ClsDatabase::splitsTussenvoegsel(const QString& naam, std::uint32_t& achternaamId, std::uint32_t& tussenvoegselId)
{
    // The colons are needed, since the member of the same name hides the free function.
    const Naamsplitsing deel = ::splitsTussenvoegsel(naam);
    try {
        tussenvoegselId = tussenvoegsels.bewaarInvoer(NsTekst::trim(deel.tussenvoegsel));
        achternaamId = achternamen.bewaarInvoer(NsTekst::trim(deel.achternaam));
        return true;
    } catch (const TekstNietOpgeslagen&) {
        return false;
    }
}

void ClsDatabase::converteerTussenvoegsels()
{
    // The ids are gathered first, because the loop below changes the list that is walked here.
    // Whoever already has a prefix is passed over, so a second run leaves earlier results alone.
    std::vector<std::uint32_t> ids;
    for (const ClsPersoon* persoon : personenlijst.allePersonen())
        if (persoon->achternaamGet() && !persoon->geefTussenvoegselId())
            ids.push_back(persoon->idGet());
    const Voortgangstaak voortgang(u"Tussenvoegsels converteren"_s, static_cast<int>(ids.size()));
    // Lives until the function is left, so its end also comes after the early returns below.
    const Bulkwijziging bulk(*this); // sorts the person list at its end
    for (const std::uint32_t id : ids) {
        // Work is done on a copy, so the list keeps the old names until the record has been
        // written.
        ClsPersoon persoon = personenlijst.geefKopie(id);
        const QString naam = achternamen.leesTekst(persoon.achternaamGet());
        // Split once before anything is stored, so a name without a prefix adds no texts and its
        // record is not written.
        if (!::splitsTussenvoegsel(naam).tussenvoegsel.isEmpty()) {
            std::uint32_t achternaam = 0, tussenvoegsel = 0;
            if (!splitsTussenvoegsel(naam, achternaam, tussenvoegsel))
                return; // the user has been told; the others keep the names they have
            persoon.achternaamSet(achternaam);
            persoon.tussenvoegselSet(tussenvoegsel);
            // The record goes to the file first and then to the list. If writing fails the loop
            // stops: this person stays unchanged in the list, and those before him stay converted.
            if (!personen.Write(persoon, persoon.geefRecordnummer(), true))
                return toonFout(u"Kwistel kan het record niet schrijven."_s);
            personenlijst.wijzig(persoon);
        }
        // Counts names without a prefix too, because the maximum is the number of ids gathered.
        voortgang.stap();
    }
}
