/*
 * Turns one INDI record of a GEDCOM file into a person in the family tree database. The reading
 * methods share a cursor: regel() is the current line, and volgendeOnder(niveau) moves on for as
 * long as lines belong below the level that was noted first. Lines fill a Persoon in memory, where
 * names, codes and categories are held as ids of texts put in the database's tables by bewaar.
 * Names get the most work, because a NAME line and the GIVN, SPFX and SURN lines below it may
 * divide the same words differently. The person record is written last, after its notes, sources,
 * birth and death, since it refers to the notes by id.
 */
#include "clsGedcom.h"
#include "database/nsEigenschappen.h"
#include "database/recordbestanden.h"
#include "database/records/clsMateriaalRecord.h"
#include "database/tussenvoegsels.h"
#include "dates/clsDatum.h"
#include "dates/clsTijd.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"
#include <QRegularExpression>

using namespace Qt::StringLiterals;

// A line is offered to three handlers in turn, and the first that returns true has dealt with it.
// What all three refuse goes to the person's note through verwerkOnbekend, so a handler must
// return false for a line it leaves unread.
void ClsGedcom::verwerkIndi(std::uint32_t id)
{
    // Noted before the loop, because regel() is another line after the first volgendeOnder.
    const std::uint32_t niveau = regel().niveau;
    Persoon persoon;
    // The id has to be there before the loop: facts and aliases are added while lines are still
    // being read, and they are tied to the person by this id alone.
    persoon.record.idSet(id);
    // A default that a TYPE line below _NEW can replace.
    persoon.record.aanmaaksoortSet(amImport);
    // 2 is neither man (1) nor woman (0), and it stays so for a person without a SEX line.
    persoon.record.geslachtSet(2);
    // Text kept under this id beforehand starts the note, so it must be in place before lines of
    // the record itself are noted.
    if (const auto notitie = gezinsnotities.find(id); notitie != gezinsnotities.end())
        persoon.notitie = notitie->second;
    while (volgendeOnder(niveau))
        if (!verwerkPersoonsregel(persoon) && !verwerkPersoonstag(persoon) && !verwerkVlag(persoon.record))
            verwerkOnbekend(persoon.notitie, gtINDI);
    nummerOverigMateriaal(id);
    bewaarPersoon(persoon);
    // The order of the families matters later only for a person marked with _SORTPARTNER or
    // _SORTCHILD. The list is moved out, so this has to remain its last use.
    if (persoon.record.partnersGesorteerdGet() || persoon.record.kinderenGesorteerdGet())
        eigenVolgordes.emplace_back(id, std::move(persoon.gezinnen));
}

// Stores the loose texts first and the person last. Birth and death are optional and get the
// person's id here, just before they are written.
void ClsGedcom::bewaarPersoon(Persoon& persoon)
{
    ClsDatabase& boom = *stamboom;
    ClsPersoon& record = persoon.record;
    record.notitieSet(bewaar(boom.notities, persoon.notitie));
    record.geboortenotitieSet(bewaar(boom.notities, persoon.geboortenotitie));
    record.overlijdensnotitieSet(bewaar(boom.notities, persoon.overlijdensnotitie));
    record.toestemmingsnotitieSet(bewaar(boom.notities, persoon.toestemmingsnotitie));
    // Remembers a failure of either write, so that one check at the end covers both.
    bool gelukt = true;
    if (persoon.geboorte) {
        persoon.geboorte->persoonId = record.idGet();
        persoon.geboorte->bronGeboorte = bewaar(boom.bronnen, persoon.bronGeboorte);
        persoon.geboorte->bronDoop = bewaar(boom.bronnen, persoon.bronDoop);
        persoon.geboorte->bronAangifte = bewaar(boom.bronnen, persoon.bronGeboorteaangifte);
        gelukt = boom.schrijfGeboorte(*persoon.geboorte);
    }
    if (persoon.overlijden) {
        persoon.overlijden->persoonId = record.idGet();
        persoon.overlijden->bronOverlijden = bewaar(boom.bronnen, persoon.bronOverlijden);
        persoon.overlijden->bronBegrafenis = bewaar(boom.bronnen, persoon.bronBegrafenis);
        persoon.overlijden->bronAangifte = bewaar(boom.bronnen, persoon.bronOverlijdensaangifte);
        // The call stands before "&& gelukt" on purpose: the other way round a failed birth would
        // skip the writing of the death, and without "&& gelukt" a good death would hide a failed
        // birth.
        gelukt = boom.schrijfOverlijden(*persoon.overlijden) && gelukt;
    }
    // Without a creation date from the file the person gets the moment the import began, the same
    // for the whole run. The kind amZonderStempel, which a TYPE line can bring in, leaves the date
    // empty.
    if (record.aanmaakdatumGet() == 0 && record.aanmaaksoortGet() != amZonderStempel) {
        record.aanmaakdatumSet(begonnen.datum.waarde());
        record.aanmaaktijdSet(begonnen.tijd.waarde());
    }
    // voegPersoonToe reports failure with 0. After a failed birth or death it is not called at
    // all, because || stops at the first true.
    if (!gelukt || boom.voegPersoonToe(record) == 0)
        throw Exception(u"Kwistel kan record niet schrijven."_s);
}

// What belongs to a person only when it stands directly below the head of the record.
bool ClsGedcom::verwerkPersoonsregel(Persoon& persoon)
{
    ClsDatabase& boom = *stamboom;
    ClsPersoonRecord& record = persoon.record;
    // These tags are kept apart from verwerkPersoonstag because verwerkNaamdeel calls that one
    // too, for lines below a NAME. A case moved there would also be accepted below a name.
    switch (regel().tag) {
    case gtSEX:
        // Only the first letter counts, and it must be a capital: "Male" gives 1, "F" gives 0, "U"
        // or an empty value gives 2.
        record.geslachtSet(regel().waarde.startsWith(u'M') ? 1 : regel().waarde.startsWith(u'F') ? 0 : 2);
        break;
    case gtREFN:
        // Refusing a second REFN sends it past the other handlers to the note, so the first code
        // stays and the second is not lost.
        if (record.geefCodeId()) // it has one
            return false;
        record.codeSet(bewaar(boom.codes, regel().waarde));
        break;
    case gt_REFNAS:
        // Sorts the code that was read before, so it counts on REFN standing above this line.
        zetSorteertekst(boom.codes, record.geefCodeId());
        break;
    case gt_PATR: {
        // The patronymic is put behind the given name: "Jan" and "Pietersz" become "Jan Pietersz".
        // Without a given name the trim takes away the blank in front.
        const QString voornaam = record.voornaamGet() ? boom.voornamen.leesTekst(record.voornaamGet()) : QString();
        record.voornaamSet(bewaar(boom.voornamen, NsTekst::trim(voornaam + u' ' + naamConversie(regel().waarde))));
        break;
    }
    case gtOBJE:
        verwerkObje(persoon);
        break;
    case gtCHAN:
        leesChan(record);
        break;
    case gtFAMS:
        verwerkFams(persoon);
        break;
    case gtPEDI:
    case gt_PEDI:
    case gtRFN:
    case gtRIN:
        slaRegelOver();
        break;
    case gtADDR:
        verwerkAddr(persoon);
        break;
    default:
        return false;
    }
    return true;
}

bool ClsGedcom::verwerkPersoonstag(Persoon& persoon)
{
    ClsDatabase& boom = *stamboom;
    ClsPersoonRecord& record = persoon.record;
    // Reached from the head of the record and, through verwerkNaamdeel, from below a NAME line.
    // Returning false passes the line on to verwerkVlag in both cases.
    switch (regel().tag) {
    case gtNAME:
        verwerkName(persoon);
        break;
    case gt_NEW:
        verwerkNew(record);
        break;
    case gt_PRIVACY:
        verwerkPrivacy(persoon);
        break;
    case gtFAMC:
        verwerkFamc(persoon);
        break;
    case gtADOP:
        // An adoption without a family is refused here and so ends up in the note.
        if (waardeVan(regelIndex(), gtFAMC).isEmpty()) // nothing tells by whom
            return false;
        verwerkAdop(persoon);
        break;
    case gtBIRT:
        verwerkBirt(persoon);
        break;
    case gtBAPM:
    case gtCHR:
    case gtCHRA:
        verwerkDoop(persoon);
        break;
    case gtDEAT:
        verwerkDeat(persoon);
        break;
    // Cremation, burial and the three marks of our own share one method; only the kind of burial
    // passed along differs.
    case gtCREM:
        verwerkBuri(persoon, btGecremeerd);
        break;
    case gtBURI:
        verwerkBuri(persoon, btBegraven);
        break;
    case gt_KWISTEL_TBS:
        verwerkBuri(persoon, btWetenschap);
        break;
    case gt_KWISTEL_VRM:
        verwerkBuri(persoon, btVermist);
        break;
    case gt_KWISTEL_ONB:
        verwerkBuri(persoon, btOnbekend);
        break;
    case gtEVEN:
        verwerkEven(persoon);
        break;
    case gtASSO:
    case gt_ASSO:
        verwerkAsso(persoon);
        break;
    case gtFACT:
        verwerkFact(persoon);
        break;
    case gtOCCU:
        // The table stores the text, the member pointer tells which field of the fact gets its id,
        // and the last tag is the one that brings the sort text. Occupation and religion have
        // fields of their own, education and title use the general one.
        verwerkFeit(persoon, fsBeroep, boom.beroepen, &ClsFeitRecord::beroep, gt_OCCUAS);
        break;
    case gtRELI:
        verwerkFeit(persoon, fsReligie, boom.religies, &ClsFeitRecord::religie, gt_RELIAS);
        break;
    case gtEDUC:
        verwerkFeit(persoon, fsOpleiding, boom.opleidingen, &ClsFeitRecord::waarde, gt_EDUCAS);
        break;
    case gtTITL:
        verwerkFeit(persoon, fsTitel, boom.titels, &ClsFeitRecord::waarde, gt_TITLAS);
        break;
    case gtPROP:
        verwerkProp(persoon);
        break;
    case gt_MENT:
        verwerkMent(persoon);
        break;
    case gtIMMI:
        verwerkVerhuizing(persoon, u"Immigratie"_s, u"Aankomstplaats"_s);
        break;
    case gtEMIG:
        verwerkVerhuizing(persoon, u"Emigratie"_s, u"Vertrekplaats"_s);
        break;
    case gtNATU:
        verwerkVerhuizing(persoon, u"Naturalisatie"_s, u"Plaats"_s);
        break;
    case gtRESI:
        verwerkResi(persoon);
        break;
    default:
        return false;
    }
    return true;
}

// The program's own marks.
bool ClsGedcom::verwerkVlag(ClsPersoonRecord& persoon)
{
    // Each tag is paired with the setter it calls, so a new mark that is simply on or off needs
    // one line here. _PRIVATE and _OBJECTION set the same field.
    static const std::pair<eGedcomTag, void (ClsPersoonRecord::*)(unsigned)> vlaggen[] = {
        {gt_INQUBIRT, &ClsPersoonRecord::uitzoekenGeboorteSet},
        {gt_INQURELA, &ClsPersoonRecord::uitzoekenRelatieSet},
        {gt_INQUCHIL, &ClsPersoonRecord::uitzoekenKinderenSet},
        {gt_INQUDEAT, &ClsPersoonRecord::uitzoekenOverlijdenSet},
        {gt_INQUVAR1, &ClsPersoonRecord::uitzoekenVariabele1Set},
        {gt_INQUVAR2, &ClsPersoonRecord::uitzoekenVariabele2Set},
        {gt_INQUVAR3, &ClsPersoonRecord::uitzoekenVariabele3Set},
        {gt_PUBLISH, &ClsPersoonRecord::toestemmingTotPublicatieSet},
        {gt_PRIVATE, &ClsPersoonRecord::uitsluitenVanPublicatieSet},
        {gt_OBJECTION, &ClsPersoonRecord::uitsluitenVanPublicatieSet},
        {gt_NOCHECK, &ClsPersoonRecord::nietControlerenSet},
        {gt_BOLD, &ClsPersoonRecord::vetSet},
        {gt_ITALIC, &ClsPersoonRecord::cursiefSet},
        {gt_UNDERLINE, &ClsPersoonRecord::onderstreeptSet},
        {gt_NOCHILD, &ClsPersoonRecord::kinderloosSet},
        {gt_NOPARTNER, &ClsPersoonRecord::geenPartnerSet},
        {gt_SORTCHILD, &ClsPersoonRecord::kinderenGesorteerdSet},
        {gt_SORTPARTNER, &ClsPersoonRecord::partnersGesorteerdSet}};
    // The presence of the line sets the mark; its value is not looked at. verwerkPrivacy also
    // relies on this for the marks below _PRIVACY.
    for (const auto& [tag, zet] : vlaggen) {
        if (tag != regel().tag)
            continue;
        (persoon.*zet)(1);
        return true;
    }
    // A lambda, so that the text is stored only when one of the three category tags is really
    // there.
    const auto categorie = [this] { return bewaar(stamboom->uitzoekteksten, regel().waarde); };
    switch (regel().tag) {
    case gt_INQUVAR1CAT:
        persoon.uitzoekenVariabele1CategorieSet(categorie());
        return true;
    case gt_INQUVAR2CAT:
        persoon.uitzoekenVariabele2CategorieSet(categorie());
        return true;
    case gt_INQUVAR3CAT:
        persoon.uitzoekenVariabele3CategorieSet(categorie());
        return true;
    case gt_COLOR:
        // A value that is no number changes neither the colour nor its use, yet the line counts as
        // handled and stays out of the note.
        if (const auto kleur = leesGetal()) {
            persoon.kleurSet(*kleur);
            persoon.gebruikKleurSet(1);
        }
        return true;
    case gt_REFERENCE:
        // The first person with this mark wins, and only while no reference person is set: 0 means
        // none. An import into a tree that has one leaves it alone.
        if (NsEigenschappen::waarden.Reference == 0) {
            NsEigenschappen::waarden.Reference = int(persoon.idGet());
            stamboom->gewijzigd = true;
        }
        return true;
    default:
        return false;
    }
}

// ---- names

namespace
{
bool heeftHoofdEnKleineLetters(QStringView text)
{
    // A character is a capital if making it small changes it, and the reverse. Digits, blanks and
    // points are neither, so "J. 2" counts as capitals alone and an empty text gives false.
    bool hoofd = false, klein = false;
    for (const QChar teken : text) {
        hoofd = hoofd || NsTekst::kleineLetter(teken.unicode()) != teken;
        klein = klein || NsTekst::hoofdletter(teken.unicode()) != teken;
    }
    return hoofd && klein;
}

bool isApostrof(QChar teken)
{
    return teken == u'\'' || teken == u'’';
}

// "WILLIAM III". Higher numbers are no use for persons, and their letters make words such as "DI".
void herstelRomeinseGetallen(QString& naam, const QString& inHoofdletters)
{
    // The number must follow a word and a blank, and end at a blank, comma, point, closing bracket
    // or the end of the text. The look ahead for one of IVXL is needed because every part behind
    // it may be empty. Without C, D and M the highest number is 89, LXXXIX.
    static const QRegularExpression getal(uR"((?<=\S )(?=[IVXL])(?:XL|L?X{0,3})(?:I[XV]|V?I{0,3})(?![^ ,.)]))"_s);
    // The pattern asks for a blank in front, so a single word can be left at once.
    if (!inHoofdletters.contains(u' '))
        return;
    // Matches are found in the original text and put back at the same positions, which works
    // because the conversion replaces letter by letter and keeps the length. "William Iii" gets
    // its "III" back at position 8.
    for (const QRegularExpressionMatch& treffer : getal.globalMatch(inHoofdletters))
        naam.replace(treffer.capturedStart(), treffer.capturedLength(), treffer.captured());
}
} // namespace

// "JAN DE VRIES-BAKKER" to "Jan De Vries-Bakker", "D'ANCONA" to "d'Ancona" but "O'BRIEN" to "O'Brien", "IJSSELSTEIN" to
// "IJsselstein". Who wrote both kinds of letters meant them: "McCorquodale". "NN" stands for a name that nobody knows.
QString ClsGedcom::naamConversie(const QString& text) const
{
    // Names in a file of our own are taken as they stand, and so are names in mixed letters. What
    // goes on from here is wholly in capitals or wholly in small letters.
    if (!opties.naamconversie || isEigenBestand || heeftHoofdEnKleineLetters(text))
        return text;
    // Must come before the loop, which would make "Nn" of it.
    if (NsTekst::trim(text).compare(u"NN"_s, Qt::CaseInsensitive) == 0)
        return NsTekst::hoofdletters(text);
    QString uit = text;
    // False means that the next letter begins a word and becomes a capital.
    bool inWoord = false;
    for (qsizetype i = 0; i < uit.size(); ++i) {
        const char16_t teken = uit[i].unicode();
        // Treats the J as a beginning too, so that both letters of a leading "IJ" stay capitals.
        if (i == 1 && NsTekst::kleineLetters(QStringView(uit).first(2)) == u"ij")
            inWoord = false;
        else if (i + 2 < uit.size() && isApostrof(uit[i + 1]) && NsTekst::hoofdletter(teken) != u'O')
            inWoord = true;
        uit[i] = inWoord ? NsTekst::kleineLetter(teken) : NsTekst::hoofdletter(teken);
        // Looks at the character as it was before the conversion and decides for the next one. A
        // blank, opening bracket, apostrophe, hyphen or point lets a new word begin.
        inWoord = teken != u' ' && teken != u'(' && !isApostrof(teken) && teken != u'-' && teken != u'.'; // "J.P."
    }
    herstelRomeinseGetallen(uit, text);
    return uit;
}

// "VAN DER" to "van der".
QString ClsGedcom::tussenvoegselConversie(const QString& text) const
{
    const bool omzetten = opties.naamconversie && !isEigenBestand && !heeftHoofdEnKleineLetters(text);
    return omzetten ? NsTekst::kleineLetters(text) : text;
}

// A file of our own has the particles on lines of their own. "De Smet" without one is a surname as a whole.
void ClsGedcom::zetAchternaam(ClsPersoonRecord& persoon, const QString& naam)
{
    ClsDatabase& boom = *stamboom;
    // Without dividing, the particle field is left untouched, so one that came from an SPFX line
    // survives.
    if (!opties.tussenvoegselsApart || isEigenBestand) {
        persoon.achternaamSet(bewaar(boom.achternamen, NsTekst::trim(naamConversie(naam))));
        return;
    }
    // Surnames repeat a lot within a file. The ids of both parts are kept under the name as
    // written, so that dividing, converting and storing happen once for each spelling.
    auto delen = gesplitsteNamen.find(naam);
    if (delen == gesplitsteNamen.end()) {
        // Divided before the letters are converted, because the two parts follow different rules:
        // "VAN DER BERG" should give "van der" and "Berg".
        const Naamsplitsing deel = splitsTussenvoegsel(NsTekst::trim(naam));
        delen = gesplitsteNamen.insert(
            naam, {bewaar(boom.achternamen, NsTekst::trim(naamConversie(deel.achternaam))),
                   bewaar(boom.tussenvoegsels, NsTekst::trim(tussenvoegselConversie(deel.tussenvoegsel)))});
    }
    persoon.achternaamSet(delen->achternaam);
    if (delen->tussenvoegsel) // it may have come from a line of its own
        persoon.tussenvoegselSet(delen->tussenvoegsel);
}

void ClsGedcom::verwerkName(Persoon& persoon)
{
    // A surname already set means that an earlier NAME line has been dealt with. A first name
    // without a surname does not count as such, and the next NAME line may still replace it.
    if (persoon.record.achternaamGet())
        return verwerkAndereNaam(persoon);
    ClsDatabase& boom = *stamboom;
    ClsPersoonRecord& record = persoon.record;
    const std::uint32_t niveau = regel().niveau, eerdereVoornaam = record.voornaamGet();
    QString regeltekst = regel().waarde;
    if (!isEigenBestand) // other programs write these for a blank inside a name
        regeltekst.replace(u'~', u' ').replace(u'_', u' ');
    // The surname stands between the first and the last slash, so slashes inside it are kept. In
    // "Jan /v/d Berg/" these are positions 4 and 13, which leaves the eight characters "v/d Berg".
    const qsizetype eerste = regeltekst.indexOf(u'/'), laatste = regeltekst.lastIndexOf(u'/');
    Naam naam;
    if (eerste > 0)
        record.voornaamSet(bewaar(boom.voornamen, NsTekst::trim(naamConversie(regeltekst.left(eerste)))));
    // Without slashes it is not clear yet where the surname begins. The whole text is kept, and
    // the choice waits until the lines below have been read.
    if (eerste < 0) {
        naam.achternaam = regeltekst;
    } else { // "Jan /v/d Berg/"; some programs leave the last slash out
        // With the last slash missing the surname runs to the end of the text, and nothing is left
        // for a suffix.
        const qsizetype einde = laatste > eerste ? laatste : regeltekst.size();
        zetAchternaam(record, naam.achternaam = regeltekst.sliced(eerste + 1, einde - eerste - 1));
        naam.achtervoegsel = NsTekst::trim(regeltekst.mid(einde + 1));
        // With no name in front, what stands behind the surname is the given name. The exchange
        // empties the suffix, or "Jan" would also become a title below.
        if (eerste == 0 && !naam.achtervoegsel.isEmpty()) // "/Jansen/ Jan"
            record.voornaamSet(bewaar(boom.voornamen, naamConversie(std::exchange(naam.achtervoegsel, QString()))));
    }

    while (volgendeOnder(niveau))
        if (!verwerkNaamdeel(persoon, naam))
            verwerkOnbekend(persoon.notitie, gtINDI);
    if (eerste < 0 && !record.achternaamGet()) { // what the lines below leave of "Henri Smit"
        // For "Henri Smit" with a GIVN line "Henri" the rest, "Smit", becomes the surname. The
        // blank added to both sides makes whole words match, so "Jan" is not cut from "Janssen". A
        // given name that was there before this line does not count.
        const QString voornaam = boom.voornamen.leesTekst(record.voornaamGet());
        const bool heeftVoornaam = record.voornaamGet() != eerdereVoornaam &&
                                   (regeltekst + u' ').startsWith(voornaam + u' ', Qt::CaseInsensitive);
        zetAchternaam(record, heeftVoornaam ? regeltekst.mid(voornaam.size()) : regeltekst);
        // The SPFX line came when there was no surname to take the particle from, so that is made
        // up for here.
        verwijderTussenvoegselUitAchternaam(record);
    }
    // Has to wait for the final names, because it compares the replaced texts with what the person
    // has in the end.
    noteerVervangenNamen(persoon, naam);
    sorteerAls(boom.achternamen, record.achternaamGet(), naam.sorteerAchternaam); // now it is known where that begins
    if (eerdereVoornaam && eerdereVoornaam != record.voornaamGet())               // of a name without a surname
        voegAliasToe(persoon, boom.voornamen.leesTekst(eerdereVoornaam));
    if (!naam.achtervoegsel.isEmpty()) { // "Jr." behind the name
        Feit titel(fsTitel);
        titel.record.waarde = bewaar(boom.titels, naam.achtervoegsel);
        voegFeitToe(persoon.id(), titel);
    }
}

// Mostly the lines below a name only repeat its words in another division. What has a word that is gone is noted.
void ClsGedcom::noteerVervangenNamen(Persoon& persoon, const Naam& naam)
{
    // Texts get in here when a line below the name puts another value in the place of an earlier
    // one.
    if (naam.vervangen.isEmpty())
        return;
    static const QRegularExpression scheiding(uR"([\s,.'"()/]+)"_s);
    const ClsDatabase& boom = *stamboom;
    const ClsPersoonRecord& record = persoon.record;
    // The words of all fields are thrown together, since it does not matter in which field a word
    // landed. naam.elders adds what was stored as a separate fact, such as a predicate.
    const QStringList delen =
        naam.elders + QStringList{boom.voornamen.leesTekst(record.voornaamGet()),
                                  boom.voornamen.leesTekst(record.roepnaamGet()),
                                  boom.tussenvoegsels.leesTekst(record.geefTussenvoegselId()),
                                  boom.achternamen.leesTekst(record.achternaamGet()), naam.achtervoegsel};
    const QStringList aanwezig = delen.join(u' ').split(scheiding, Qt::SkipEmptyParts);
    const auto isAanwezig = [&](const QString& woord) { return aanwezig.contains(woord, Qt::CaseInsensitive); };
    for (const QString& text : naam.vervangen) {
        const QStringList woorden = text.split(scheiding, Qt::SkipEmptyParts);
        // "Jan Peter" replaced by "Jan" is noted in full, because "Peter" is found nowhere else.
        // Had "Peter" become the nickname, nothing would be noted. An empty text has no words and
        // so is not noted either.
        if (!std::all_of(woorden.begin(), woorden.end(), isAanwezig))
            voegRegelToe(persoon.notitie, text, label(u"Naam"_s));
    }
}

namespace
{
// As it stands before a surname: "van " and "d'".
QString metScheiding(const QString& tussenvoegsel)
{
    return tussenvoegsel.isEmpty() || tussenvoegsel.endsWith(u'\'') ? tussenvoegsel : tussenvoegsel + u' ';
}
} // namespace

// A surname that begins with the particle is divided there, wherever the list of known particles would divide it.
void ClsGedcom::zetTussenvoegsel(ClsPersoonRecord& persoon, const QString& tussenvoegsel, Naam& naam)
{
    ClsDatabase& boom = *stamboom;
    const std::uint32_t eerder = persoon.geefTussenvoegselId();
    naam.tussenvoegsel = tussenvoegsel;
    persoon.tussenvoegselSet(bewaar(boom.tussenvoegsels, tussenvoegselConversie(tussenvoegsel)));
    // The particle was already the same, so the surname has been divided at this point before.
    if (eerder == persoon.geefTussenvoegselId())
        return;
    if (eerder)
        naam.vervangen << boom.tussenvoegsels.leesTekst(eerder);
    // Works from the undivided surname of the NAME line, not from the stored one. If the list had
    // made "van" and "der Berg" of "van der Berg", an SPFX line "van der" still gives "Berg".
    const QString begin = metScheiding(tussenvoegsel);
    if (naam.achternaam.startsWith(begin, Qt::CaseInsensitive))
        persoon.achternaamSet(
            bewaar(boom.achternamen, naamConversie(NsTekst::trim(naam.achternaam.mid(begin.size())))));
    else
        verwijderTussenvoegselUitAchternaam(persoon);
}

// Behind a SPFX line a surname is not divided by the list of known particles: that line has told where. Some programs
// repeat the particle here.
void ClsGedcom::zetSurn(ClsPersoonRecord& persoon, const QString& achternaam, Naam& naam)
{
    const QString begin = metScheiding(naam.tussenvoegsel);
    // For "van der Berg", SPFX "van der" and SURN "Berg" the surname has been divided already, so
    // there is nothing to store or to note.
    if (!begin.isEmpty() && naam.achternaam == begin + achternaam) // the NAME line says the same
        return;
    // The exchange moves the old surname to the replaced texts and keeps the new one for the lines
    // that follow, so that a later SPFX line divides the right text.
    if (achternaam != naam.achternaam)
        naam.vervangen << std::exchange(naam.achternaam, achternaam);
    // No SPFX line so far: the surname is divided like that of a NAME line, and a particle known
    // already is taken off its front.
    if (begin.isEmpty()) {
        zetAchternaam(persoon, achternaam);
        verwijderTussenvoegselUitAchternaam(persoon);
        return;
    }
    // SPFX "van der" with SURN "van der Berg" is stored as "Berg". In a file of our own the
    // surname is taken literally.
    const bool herhaalt = !isEigenBestand && achternaam.startsWith(begin, Qt::CaseInsensitive);
    const QString zonder = herhaalt ? NsTekst::trim(achternaam.sliced(begin.size())) : achternaam;
    persoon.achternaamSet(bewaar(stamboom->achternamen, naamConversie(zonder)));
}

bool ClsGedcom::verwerkNaamdeel(Persoon& persoon, Naam& naam)
{
    ClsDatabase& boom = *stamboom;
    ClsPersoonRecord& record = persoon.record;
    const QString waarde = NsTekst::trim(regel().waarde);
    // Gives the id to store. An id of 0 keeps the earlier name, so an empty line wipes nothing,
    // and a name that differs from the earlier one sends that to the replaced texts.
    const auto nieuweVoornaam = [&](std::uint32_t eerder) {
        const std::uint32_t id = bewaar(boom.voornamen, NsTekst::trim(naamConversie(waarde)));
        if (id && eerder && id != eerder)
            naam.vervangen << boom.voornamen.leesTekst(eerder);
        return id ? id : eerder;
    };
    switch (regel().tag) {
    case gtGIVN:
        record.voornaamSet(nieuweVoornaam(record.voornaamGet()));
        return true;
    case gtNICK:
    case gtFORE:
        record.roepnaamSet(nieuweVoornaam(record.roepnaamGet()));
        return true;
    case gtSURN:
        if (!waarde.isEmpty())
            zetSurn(record, waarde, naam);
        return true;
    case gtSPFX:
        if (!waarde.isEmpty())
            zetTussenvoegsel(record, waarde, naam);
        return true;
    case gtNSFX:
        // The first suffix pushes an empty text to the replaced ones, which does no harm because
        // noteerVervangenNamen finds no words in it.
        if (!waarde.isEmpty())
            naam.vervangen << std::exchange(naam.achtervoegsel, waarde);
        return true;
    case gtNPFX: {
        Feit predikaat(fsPredikaat);
        predikaat.record.waarde = bewaar(boom.predikaten, waarde);
        voegFeitToe(persoon.id(), predikaat);
        // Lets the words of the prefix count as present, although they are in none of the name
        // fields.
        naam.elders << waarde;
        return true;
    }
    case gtALIA:
        voegAliasToe(persoon, waarde);
        return true;
    case gt_SURNAS:
        // Only remembered here, because SURN and SPFX lines further down can still change the
        // surname it belongs to. verwerkName uses it after the loop.
        naam.sorteerAchternaam = NsTekst::trim(naamConversie(waarde));
        return true;
    case gt_NAMEFIRSAS:
        // Unlike the surname's, this sort text is tied at once to the given name as it is now, so
        // a GIVN line has to come before it.
        sorteerAls(boom.voornamen, record.voornaamGet(), NsTekst::trim(naamConversie(waarde)));
        return true;
    case gt_NICKAS:
        sorteerAls(boom.voornamen, record.roepnaamGet(), NsTekst::trim(naamConversie(waarde)));
        return true;
    case gt_NAMEPREFAS:
    case gt_SPFXAS:
        sorteerAls(boom.tussenvoegsels, record.geefTussenvoegselId(), NsTekst::trim(naamConversie(waarde)));
        return true;
    default: // our own marks stand here, because other programs make an event of each unknown line of a person
        return verwerkPersoonstag(persoon) || verwerkVlag(record);
    }
}

void ClsGedcom::voegAliasToe(const Persoon& persoon, const QString& naam)
{
    // An alias has no field of its own: it is a fact of the general kind in the category "Alias",
    // with the name as its note.
    Feit alias(fsOverig);
    alias.record.waarde = bewaar(stamboom->categorieen, u"Alias"_s);
    alias.notitie = naam;
    voegFeitToe(persoon.id(), alias);
}

// From the surname, when the particle stands in its own field: "van der Berg" to "Berg".
void ClsGedcom::verwijderTussenvoegselUitAchternaam(ClsPersoonRecord& persoon)
{
    if (!persoon.geefTussenvoegselId() || !persoon.achternaamGet())
        return;
    // The blank behind the particle keeps a surname such as "Vandaag" whole when the particle is
    // "van".
    const QString tussenvoegsel = stamboom->tussenvoegsels.leesTekst(persoon.geefTussenvoegselId()) + u' ';
    const QString naam = stamboom->achternamen.leesTekst(persoon.achternaamGet());
    if (naam.startsWith(tussenvoegsel, Qt::CaseInsensitive)) // not the second one of "Dijk van Dam"
        persoon.achternaamSet(bewaar(stamboom->achternamen, NsTekst::trim(naam.sliced(tussenvoegsel.size()))));
}

// A person has one name; a second one, after a marriage for instance, is kept as an alias.
void ClsGedcom::verwerkAndereNaam(Persoon& persoon)
{
    Feit alias(fsOverig);
    alias.record.waarde = bewaar(stamboom->categorieen, u"Alias"_s);
    // "Maria /Smit/" becomes "Maria Smit": the slashes turn into blanks and simplified() removes
    // the surplus ones.
    alias.notitie = QString(regel().waarde).replace(u'/', u' ').simplified();
    leesFeit(alias, gtNAME, regel().niveau, [this] { // what the name is made of
        return regel().tag == gtGIVN || regel().tag == gtSURN || regel().tag == gtSPFX;
    });
    if (!alias.notitie.isEmpty())
        voegFeitToe(persoon.id(), alias);
}

// ---- stamps and privacy

void ClsGedcom::verwerkNew(ClsPersoonRecord& persoon)
{
    const std::uint32_t niveau = regel().niveau;
    while (volgendeOnder(niveau)) {
        const QString& waarde = regel().waarde;
        // _DATE goes before DATE whatever their order: it overwrites a date that is there, while
        // DATE fills in only an empty one.
        if (regel().tag == gt_DATE || (regel().tag == gtDATE && persoon.aanmaakdatumGet() == 0))
            persoon.aanmaakdatumSet(ClsDatum(0u).tekstNaarDatum(waarde, true).waarde());
        else if (regel().tag == gtTIME)
            persoon.aanmaaktijdSet(ClsTijd(0u).tekstNaarTijd(waarde).waarde());
        else if (regel().tag == gtTYPE)
            persoon.aanmaaksoortSet(leesGetal().value_or(persoon.aanmaaksoortGet()));
    }
}

void ClsGedcom::leesChan(ClsPersoonRecord& persoon)
{
    const std::uint32_t niveau = regel().niveau;
    while (volgendeOnder(niveau)) {
        // Both tags weigh the same here, so with two dates the last one stays.
        if (regel().tag == gtDATE || regel().tag == gt_DATE)
            persoon.wijzigingsdatumSet(ClsDatum(0u).tekstNaarDatum(regel().waarde, true).waarde());
        else if (regel().tag == gtTIME)
            persoon.wijzigingstijdSet(ClsTijd(0u).tekstNaarTijd(regel().waarde).waarde());
    }
}

void ClsGedcom::verwerkPrivacy(Persoon& persoon)
{
    const std::uint32_t niveau = regel().niveau;
    while (volgendeOnder(niveau)) {
        // A note here goes to the note about consent and not to the general one. The three marks
        // work as they do directly below the person, and other lines are passed over.
        if (regel().tag == gtNOTE)
            voegRegelToe(persoon.toestemmingsnotitie, leesNotitie());
        else if (regel().tag == gt_PUBLISH || regel().tag == gt_PRIVATE || regel().tag == gt_OBJECTION)
            verwerkVlag(persoon.record);
    }
}
