/*
 * Reads the families, and the lines by which persons refer to them, and turns them into relations
 * and links in the tree. verwerkFam walks a family twice: leesPartners finds the couple, then the
 * events fill a Relatie and verwerkChil links the children. koppel only gathers links;
 * bewaarKoppelingen has to store them before verwerkFamc and verwerkAdop run, because
 * zetKindsoorten looks for them in the tree itself. `partners`, filled by verwerkFam, is what the
 * lines of the persons are held against. bewaarEigenVolgordes comes last and sets the places of
 * partners and children.
 */
#include "clsGedcom.h"
#include "database/recordbestanden.h"
#include "database/records/clsMateriaalRecord.h"
#include "dates/clsDatum.h"
#include "platform/metreden.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include <set>

using namespace Qt::StringLiterals;

namespace
{
// The civil events and the church's have fields of their own.
enum Vormklasse { burgerlijk = 0, kerkelijk = 1 };

// `klasse` decides which fields of the relation get the date, the place and the source. A row that
// leaves it out is civil.
struct Relatievormwoord {
    QStringView woord;
    eRelatievorm vorm;
    Vormklasse klasse = burgerlijk;
};
// zoekWoord compares the whole word without regard to case, so the order of the rows does not
// matter.
constexpr Relatievormwoord relatievormen[] = {{u"religious", rvHuwelijk, kerkelijk},
                                              {u"licence", rvHuwelijk, kerkelijk},
                                              {u"church marriage", rvHuwelijk, kerkelijk},
                                              {u"registered", rvGeregistreerdPartnerschap},
                                              {u"partnership", rvGeregistreerdPartnerschap},
                                              {u"partners", rvSamenleven},
                                              {u"non-marrial", rvSamenleven},
                                              {u"non-marital", rvOverig},
                                              {u"unknown", rvOverig},
                                              {u"not given", rvOnbekend},
                                              {u"none", rvGeenRelatie}};

// By how the word begins: "stepchild" and "Adopted child" say the same as "step" and "adopted".
constexpr std::pair<QStringView, eKindsoort> afstammingen[] = {
    {u"birth", ksBiologisch}, {u"natural", ksBiologisch}, {u"biolog", ksBiologisch}, {u"adopt", ksAdoptief},
    {u"foster", ksPleeg},     {u"pleeg", ksPleeg},        {u"step", ksStief},        {u"stief", ksStief},
    {u"seal", ksGewettigd},   {u"legal", ksGewettigd},    {u"wettig", ksGewettigd}};

// The first row that fits counts. An empty or unknown word gives no result, which is kept apart
// from birth: leesOuderbanden and verwerkFamc then treat the line as unknown.
std::optional<int> leesKindsoort(const QString& waarde)
{
    for (const auto& [woord, soort] : afstammingen)
        if (waarde.startsWith(woord, Qt::CaseInsensitive))
            return soort;
    return {};
}

// The pointer leads into the table itself. It is null when no row fits, so callers have to test
// it.
template <class T, std::size_t n> const T* zoekWoord(const T (&woorden)[n], const QString& waarde)
{
    const auto* gevonden = std::find_if(std::begin(woorden), std::end(woorden), [&](const T& woord) {
        return waarde.compare(woord.woord, Qt::CaseInsensitive) == 0;
    });
    return gevonden == std::end(woorden) ? nullptr : gevonden;
}
} // namespace

void ClsGedcom::verwerkFam(std::uint32_t id)
{
    // Taken before leesPartners moves on: `begin` is where the second pass starts, and `nummer` is
    // the line that the message below names.
    const std::uint32_t niveau = regel().niveau, begin = volgendeIndex(), nummer = regel().regelnummer;
    std::uint32_t betrouwbaarheid = 0;
    // The couple has to be known first, since a CHIL or EVEN line may stand above the HUSB or WIFE
    // line.
    const std::array<std::uint32_t, 2> ouders = leesPartners(betrouwbaarheid);
    // nummerVanBand reads this entry for the children, so it must be filled before the second
    // pass.
    partners[id] = ouders;
    std::set<std::uint32_t> kinderen;
    Relatie relatie;
    relatie.record.relatieId = id;
    if (ouders[0] && ouders[1]) {
        // Stored and waiting links together give a number that grows from couple to couple. With
        // 10 stored and 4 waiting this one gets 14; koppel then adds two, so the next gets 16 or
        // more.
        const std::uint32_t volgorde = stamboom->koppelingen.aantal() + std::uint32_t(koppelingen.size());
        koppel({ouders[1], ouders[0], ktPartner, id, 0, betrouwbaarheid, volgorde});
        relatie.record.persoon1 = ouders[0];
        relatie.record.persoon2 = ouders[1];
    }
    gaNaar(begin);
    while (volgendeOnder(niveau)) {
        // Events are tried first; the switch sees only what verwerkRelatietag declined.
        if (verwerkRelatietag(relatie))
            continue;
        switch (regel().tag) {
        case gtEVEN:
            verwerkGezinsEven(ouders);
            break;
        case gtCHIL:
            // A child without a pointer is no more than text. When the pointer leads to no person,
            // verwerkChil returns 0 and the child is not counted.
            if (regel().wijzer.isEmpty())
                verwerkOnbekend(relatie.notitie, gtFAM);
            else if (const std::uint32_t kind = verwerkChil(relatie, ouders))
                kinderen.insert(kind);
            break;
        case gtWITN:
            voegRegelToe(relatie.notitie, leesWaarde(), u"Getuige: "_s);
            break;
        case gtTYPE:
            leesRelatievorm(relatie);
            break;
        case gtOBJE: // a picture of both
            for (const Materiaal& materiaal : leesObje())
                for (const std::uint32_t partner : ouders)
                    if (partner)
                        koppelMateriaal(partner, materiaal, fgPersoon, partner);
            break;
        case gtCHAN:
        case gtREFN:
        case gtRFN:
        case gtRIN:
            slaRegelOver();
            break;
        // Partners with a pointer have been read by leesPartners. The lines below them pass
        // through this loop as well, which is why _QUAY has a case that does nothing.
        case gtHUSB:
        case gtWIFE:
            if (!regel().waarde.isEmpty()) // a name and no person
                verwerkOnbekend(relatie.notitie, gtFAM);
            break;
        case gt_KWISTEL_NOREL:
        case gt_QUAY:
            break;
        default:
            verwerkOnbekend(relatie.notitie, gtFAM);
        }
    }
    // The set holds a child once, however often it is named. A single child loses no brother or
    // sister, so the message is for two or more.
    if (!ouders[0] && !ouders[1] && kinderen.size() > 1) // brothers and sisters are joined by a parent
        log(u"Regel %1: een gezin zonder ouders is niet overgenomen; de %2 kinderen zijn niet aan elkaar gekoppeld"_s
                .arg(nummer)
                .arg(kinderen.size()),
            true);
    // Has to wait until the loop has filled the note and the events. A 0 says that there is no
    // parent who could take them.
    bewaarRelatie(relatie, ouders[0] ? ouders[0] : ouders[1]);
    ++aantalGezinnen;
}

// Each partner gets a fact of his or her own.
void ClsGedcom::verwerkGezinsEven(const std::array<std::uint32_t, 2>& ouders)
{
    Feit feit(fsOverig);
    // The event is read one time, before the loop, and each partner then gets a copy of the
    // result.
    leesGebeurtenisfeit(feit, ClsGedcomLine(regel()));
    for (const std::uint32_t partner : ouders) {
        Feit eigen = feit;
        if (partner)
            voegFeitToe(partner, eigen);
    }
}

// A second husband takes the place of the wife and the other way round.
std::array<std::uint32_t, 2> ClsGedcom::leesPartners(std::uint32_t& betrouwbaarheid)
{
    const std::uint32_t niveau = regel().niveau;
    // A 0 marks a free place. The husband's is 0 and the wife's is 1, an order that the rest of
    // the code keeps for father and mother.
    std::array<std::uint32_t, 2> paar{};
    bool naPartner = false; // the line before this one named a partner, or began an event of the two
    while (volgendeOnder(niveau)) {
        // The value counts only right below the line it belongs to: in the order MARR, DATE, _QUAY
        // it is passed over. A later one replaces an earlier one, and one without a number changes
        // nothing.
        if (regel().tag == gt_QUAY && naPartner)
            betrouwbaarheid = leesGetal().value_or(betrouwbaarheid);
        const bool isPartner = (regel().tag == gtHUSB || regel().tag == gtWIFE) && !regel().wijzer.isEmpty();
        naPartner = isPartner || regel().tag == gtMARL || regel().tag == gtMARR || regel().tag == gtDIV;
        const auto* persoon = isPartner ? zoekRecord({gtIndirecord}) : nullptr;
        // A pointer to no person, or a partner who is named twice, changes nothing and gives no
        // message here.
        if (!persoon || persoon->id == paar[0] || persoon->id == paar[1])
            continue;
        // Persons 5 and 8, both named as HUSB, give {5, 8}. After HUSB 5 and WIFE 7 both places
        // are taken, and a third person is only reported.
        const std::size_t eerst = regel().tag == gtHUSB ? 0 : 1;
        if (!paar[eerst])
            paar[eerst] = persoon->id;
        else if (!paar[1 - eerst])
            paar[1 - eerst] = persoon->id;
        else
            log(u"Regel %1: een gezin heeft niet meer dan twee partners"_s.arg(regel().regelnummer), true);
    }
    return paar;
}

std::array<ClsGedcom::Ouderband, 2> ClsGedcom::leesOuderbanden(QString& notitie)
{
    const std::uint32_t niveau = regel().niveau;
    std::array<Ouderband, 2> banden;
    while (volgendeOnder(niveau)) {
        if (regel().tag == gt_QUAY) { // one bit for each answer: the mother's from bit 0, the father's from bit 4
            const std::uint32_t bits = leesGetal().value_or(0);
            for (std::uint32_t ouder = 0; ouder < 2; ++ouder)
                for (std::uint32_t waarde = 4; waarde-- > 0;)
                    if (bits >> (ouder == 0 ? 4 : 0) >> waarde & 1)
                        banden[ouder].betrouwbaarheid = waarde;
        } else if (regel().tag == gt_QUAYHUSB) {
            banden[0].betrouwbaarheid = leesGetal().value_or(0);
        } else if (regel().tag == gt_QUAYWIFE) {
            banden[1].betrouwbaarheid = leesGetal().value_or(0);
        } else if (const auto soort = leesKindsoort(regel().waarde);
                   soort && (regel().tag == gt_FREL || regel().tag == gt_MREL)) {
            // The comparison gives 0 for _FREL and 1 for _MREL. A word that leesKindsoort does not
            // know fails the test above and is treated as unknown below.
            banden[regel().tag == gt_MREL].soort = *soort;
        } else {
            verwerkOnbekend(notitie, gtCHIL);
        }
    }
    return banden;
}

namespace
{
// A parent who is not there has no say: with parents {5, 0} the second kind makes no difference. A
// kind of zero counts as birth.
bool isDoorGeboorte(const std::array<std::uint32_t, 2>& ouders, const std::array<int, 2>& soorten)
{
    return !(ouders[0] && soorten[0]) && !(ouders[1] && soorten[1]);
}
} // namespace

// Who is a child of both by birth has the number of their relation. Otherwise an adopted child has one of its own with
// each parent, and the children of one of them by birth share one.
std::uint32_t ClsGedcom::nummerVanBand(std::uint32_t gezin, std::size_t ouder, const std::array<int, 2>& soorten)
{
    // One kind other than birth keeps the number of the family from both links. When the father
    // adopted a child that the mother bore, his link gets a fresh number and hers gets the shared
    // one.
    if (isDoorGeboorte(partners[gezin], soorten))
        return gezin;
    if (soorten[ouder] != ksBiologisch)
        return stamboom->nieuwRelatieId();
    // A new entry starts at 0, which means that no number was given yet. The first child sets it,
    // and the next ones of the same family and parent find it here.
    std::uint32_t& nummer = nummersVanEenOuder[{gezin, ouder}];
    return nummer = nummer ? nummer : stamboom->nieuwRelatieId();
}

std::uint32_t ClsGedcom::verwerkChil(const Relatie& relatie, const std::array<std::uint32_t, 2>& ouders)
{
    const std::uint32_t nummer = regel().regelnummer;
    // The pointer and the line number are read first, because leesOuderbanden moves the current
    // line.
    const auto* kind = zoekRecord({gtIndirecord});
    QString notitie;
    // Done for an unknown child too, so that the lines below it are not left to the loop of
    // verwerkFam, which would take them for lines of the family.
    const std::array<Ouderband, 2> banden = leesOuderbanden(notitie);
    if (!kind)
        return 0;
    if (!notitie.isEmpty())
        voegRegelToe(gezinsnotities[kind->id], notitie);
    // The last field of the link, its order, is the id of the child. zetEigenVolgorde builds on
    // that when it deals the same ids out anew.
    for (std::size_t i = 0; i < 2; ++i) {
        const auto [betrouwbaarheid, soort] = banden[i];
        // Only this link is refused; the one to the other parent is still made.
        if (ouders[i] == kind->id)
            log(u"Regel %1: een kind kan niet zijn eigen ouder zijn"_s.arg(nummer), true);
        else if (ouders[i])
            koppel({ouders[i], kind->id, ktKind,
                    nummerVanBand(relatie.record.relatieId, i, {banden[0].soort, banden[1].soort}), soort,
                    betrouwbaarheid, kind->id});
    }
    return kind->id;
}

void ClsGedcom::koppel(const ClsKoppelingRecord& koppeling)
{
    // A link is kept from both sides, once as given and once turned round, so that it can be found
    // from either person. zetKindsoorten counts on the side of the child.
    koppelingen.push_back(koppeling);
    koppelingen.push_back(koppeling);
    draaiKoppelingOm(koppelingen.back());
}

// All at once: the index is sorted and written one time. It holds no two equal links.
void ClsGedcom::bewaarKoppelingen()
{
    const auto eerder = [](const ClsKoppelingRecord& a, const ClsKoppelingRecord& b) {
        return ClsDatabase::vergelijkKoppelingrecords(a, b) < 0;
    };
    // std::unique removes only neighbours, so the sorting has to come first. A child whom a family
    // names twice can give equal links, of which one is left.
    std::stable_sort(koppelingen.begin(), koppelingen.end(), eerder);
    koppelingen.erase(std::unique(koppelingen.begin(), koppelingen.end()), koppelingen.end());
    // With no links at all there is nothing to write, and that is no failure.
    if (!koppelingen.empty() && !stamboom->koppelingen.voegIndexrecordsToe(koppelingen))
        throw Exception(u"Kwistel kan record niet schrijven."_s);
    koppelingen = {};
}

// A relation takes two: a family with one parent is only the number that the links of its children share. What the file
// tells of such a family is kept in the note of that parent.
void ClsGedcom::bewaarRelatie(Relatie& relatie, std::uint32_t ouder)
{
    ClsDatabase& boom = *stamboom;
    ClsRelatieRecord& record = relatie.record;
    // No relation is stored on this path. The four events become lines of text, each with date,
    // place and source under its own label, and the note of the family follows them.
    if (!relatie.isCompleet()) {
        const struct {
            QString woord;
            std::uint32_t datum, plaats;
            const QString& bron;
        } gebeurtenissen[] = {
            {u"Ondertrouw"_s, record.ondertrouwDatum, record.ondertrouwPlaats, relatie.bronOndertrouw},
            {u"Huwelijk"_s, record.burgerlijkDatum, record.burgerlijkPlaats, relatie.bronBurgerlijk},
            {u"Kerkelijk huwelijk"_s, record.kerkelijkDatum, record.kerkelijkPlaats, relatie.bronKerkelijk},
            {u"Scheiding"_s, record.scheidingDatum, record.scheidingPlaats, relatie.bronScheiding}};
        QString notitie;
        for (const auto& [woord, datum, plaats, bron] : gebeurtenissen) {
            // A 0 means that no place is known, so nothing is looked up.
            const QString waar = plaats ? boom.plaatsen.leesTekst(plaats) : QString();
            voegRegelToe(notitie, ClsDatum(datum).datumNaarTekst() + u' ' + waar + u' ' + bron, label(woord));
        }
        voegRegelToe(notitie, relatie.notitie);
        // Without a parent there is no note to put it in. The loss is reported only when there was
        // something to lose.
        if (ouder)
            voegRegelToe(gezinsnotities[ouder], notitie);
        else if (!notitie.isEmpty())
            log(u"Regel %1: gegevens van een gezin zonder ouders zijn niet overgenomen"_s.arg(regel().regelnummer),
                true);
        return;
    }
    // The texts go first, because the record holds only what bewaar returns for them.
    record.notitie = bewaar(boom.notities, relatie.notitie);
    record.ondertrouwBron = bewaar(boom.bronnen, relatie.bronOndertrouw);
    record.burgerlijkBron = bewaar(boom.bronnen, relatie.bronBurgerlijk);
    record.kerkelijkBron = bewaar(boom.bronnen, relatie.bronKerkelijk);
    record.scheidingBron = bewaar(boom.bronnen, relatie.bronScheiding);
    if (!boom.voegRelatieToe(record, false))
        throw Exception(u"Kwistel kan record niet schrijven."_s);
}

// ---- the events of a relation

bool ClsGedcom::verwerkRelatietag(Relatie& relatie)
{
    // The result tells whether the tag was taken. Lines below an event come here too, through
    // verwerkRelatieregel, so an event that stands inside another is read as one of its own. ORDI
    // and _LIV are taken only from PRO-GEN; otherwise the caller has to deal with them.
    switch (regel().tag) {
    case gtMARR:
        verwerkMarr(relatie);
        return true;
    case gtMARB:
    case gtMARL:
        verwerkMarb(relatie);
        return true;
    case gtDIV:
        verwerkDiv(relatie);
        return true;
    case gtORDI:
        if (isProGen)
            verwerkOrdiProGen(relatie);
        return isProGen;
    case gt_LIV:
        if (isProGen)
            verwerkLivProGen(relatie);
        return isProGen;
    default:
        return false;
    }
}

int ClsGedcom::leesRelatievorm(Relatie& relatie)
{
    // "partners" stores rvSamenleven. "religious" leaves the type alone and returns kerkelijk, by
    // which verwerkMarr picks its fields. "civil", an empty value and an unknown word all store
    // rvHuwelijk.
    const Relatievormwoord* vorm = zoekWoord(relatievormen, regel().waarde);
    if (!vorm || vorm->klasse == burgerlijk) // who had a church wedding may have another form, or none that is known
        relatie.record.typeSet(vorm ? vorm->vorm : rvHuwelijk);
    // Only a word that is not known is reported. meldOnbekend takes just this line, where
    // verwerkOnbekend would also use up the lines below it.
    if (!vorm && !regel().waarde.isEmpty() && regel().waarde.compare(u"civil"_s, Qt::CaseInsensitive) != 0)
        meldOnbekend(relatie.notitie, gtFAM);
    return vorm ? vorm->klasse : burgerlijk;
}

void ClsGedcom::verwerkRelatieregel(Relatie& relatie, eFotogebeurtenis itemcode)
{
    // What the events have in common, after their own tags have been tried. `itemcode` says with
    // which event a picture goes. A line that is left over may still be an event itself, and only
    // then counts as unknown.
    switch (regel().tag) {
    case gtNOTE:
        voegRegelToe(relatie.notitie, leesNotitie());
        break;
    case gtOBJE:
    case gt_OBJE:
        verwerkRelatieObje(relatie, itemcode);
        break;
    default:
        if (!verwerkRelatietag(relatie))
            verwerkOnbekend(relatie.notitie, gtFAM);
    }
}

// All events share the note of the relation: `kop` says there whose date or place it is.
bool ClsGedcom::leesRelatiegebeurtenis(Relatie& relatie, std::uint32_t& datum, std::uint32_t& plaats, QString& bron,
                                       const QString& kop)
{
    QString rest;
    // False means that nothing has been done with the line and that the caller still has to deal
    // with it.
    switch (regel().tag) {
    case gtDATE:
    case gt_DATE:
        // What zetDatum leaves in `rest` goes to the note under `kop`; for a place it works the
        // same way.
        zetDatum(datum, rest);
        voegRegelToe(relatie.notitie, rest, kop);
        return true;
    case gtPLAC:
        zetPlaats(plaats, rest);
        voegRegelToe(relatie.notitie, rest, kop);
        return true;
    // Works on the place as it stands at this moment, so the line has to come after its PLAC.
    case gt_PLACAS:
        zetSorteertekst(stamboom->plaatsen, plaats);
        return true;
    case gtSOUR:
        voegRegelToe(bron, leesBron());
        return true;
    case gt_QUAY: // has been read with the partners
        return true;
    default:
        return false;
    }
}

void ClsGedcom::verwerkMarr(Relatie& relatie)
{
    ClsRelatieRecord& record = relatie.record;
    ClsTekstlijst& plaatsen = stamboom->plaatsen;
    const std::uint32_t niveau = regel().niveau;
    // Date, place and source wait here, because a TYPE line further down may still make this a
    // church marriage, which has fields of its own.
    std::uint32_t datum = 0, plaats = 0;
    int klasse = burgerlijk;
    QString bron;
    // Looked up ahead of the loop, since the label is already needed for a DATE that stands above
    // the TYPE line.
    const Relatievormwoord* vorm = zoekWoord(relatievormen, waardeVan(regelIndex(), gtTYPE).toString());
    const QString kop = vorm && vorm->klasse == kerkelijk ? label(u"Kerkelijk huwelijk"_s)
                        : relatie.isCompleet()            ? QString()
                                                          : label(u"Huwelijk"_s); // in the note of the one parent
    neemEigenTekst(relatie.notitie);
    while (volgendeOnder(niveau)) {
        if (leesRelatiegebeurtenis(relatie, datum, plaats, bron, kop))
            continue;
        switch (regel().tag) {
        case gtTYPE:
            klasse = leesRelatievorm(relatie);
            break;
        case gtWITN:
            voegRegelToe(relatie.notitie, leesWaarde(), u"Getuige: "_s);
            break;
        default:
            verwerkRelatieregel(relatie, klasse == kerkelijk ? fgKerkelijk : fgRelatie);
        }
    }
    // A second marriage line replaces only what it gives, and what it replaces stays in the note.
    std::uint32_t& datumveld = klasse == kerkelijk ? record.kerkelijkDatum : record.burgerlijkDatum;
    std::uint32_t& plaatsveld = klasse == kerkelijk ? record.kerkelijkPlaats : record.burgerlijkPlaats;
    // Say an earlier line gave date A and this one gives B: A goes to the note and B into the
    // field. A line with just a place leaves A where it is, and an equal date adds no text.
    if (datum && datumveld && datum != datumveld)
        voegRegelToe(relatie.notitie, ClsDatum(datumveld).datumNaarTekst(), kop + label(u"Datum"_s));
    if (plaats && plaatsveld && plaats != plaatsveld)
        voegRegelToe(relatie.notitie, plaatsen.leesTekst(plaatsveld), kop + label(u"Plaats"_s));
    // Must come after the two tests above, which need the old values.
    datumveld = datum ? datum : datumveld;
    plaatsveld = plaats ? plaats : plaatsveld;
    // Sources add up: those of an earlier marriage line stay.
    voegRegelToe(klasse == kerkelijk ? relatie.bronKerkelijk : relatie.bronBurgerlijk, bron);
}

// Serves MARL as well as MARB. The fields are known from the start, so date and place go straight
// into the record and need not wait as they do in verwerkMarr.
void ClsGedcom::verwerkMarb(Relatie& relatie)
{
    ClsRelatieRecord& record = relatie.record;
    const std::uint32_t niveau = regel().niveau;
    neemEigenTekst(relatie.notitie);
    while (volgendeOnder(niveau))
        if (!leesRelatiegebeurtenis(relatie, record.ondertrouwDatum, record.ondertrouwPlaats, relatie.bronOndertrouw,
                                    label(u"Ondertrouw"_s)))
            verwerkRelatieregel(relatie, fgOndertrouw);
}

void ClsGedcom::verwerkDiv(Relatie& relatie)
{
    ClsRelatieRecord& record = relatie.record;
    const std::uint32_t niveau = regel().niveau;
    // Has to stand before the next test: "N" is a value too, and would otherwise be stored as a
    // divorce.
    if (regel().waarde.compare(u"N"_s, Qt::CaseInsensitive) == 0) // they did not
        return slaRegelOver();
    if (!regel().waarde.isEmpty()) // it may be all that is known
        record.scheidingstypeSet(stUitgesproken);
    neemEigenTekst(relatie.notitie);
    while (volgendeOnder(niveau)) {
        const QString& waarde = regel().waarde;
        // Only these two words are taken from a TYPE line. With another word it falls through to
        // verwerkRelatieregel and is treated as unknown.
        const bool uitgesproken = waarde.compare(u"uitgesproken"_s, Qt::CaseInsensitive) == 0;
        const bool geregistreerd = waarde.compare(u"geregistreerd"_s, Qt::CaseInsensitive) == 0;
        if (leesRelatiegebeurtenis(relatie, record.scheidingDatum, record.scheidingPlaats, relatie.bronScheiding,
                                   label(u"Scheiding"_s)))
            continue;
        // _CAUSAS works on the reason that is set at that moment, so it has to follow the CAUS
        // line.
        if (regel().tag == gtCAUS)
            vervangTekst(stamboom->redenenScheiding, record.scheidingReden, waarde, relatie.notitie, u"Reden"_s);
        else if (regel().tag == gt_CAUSAS)
            zetSorteertekst(stamboom->redenenScheiding, record.scheidingReden);
        else if (regel().tag == gtTYPE && (uitgesproken || geregistreerd))
            record.scheidingstypeSet(uitgesproken ? stUitgesproken : stIngeschreven);
        else
            verwerkRelatieregel(relatie, fgScheiding);
    }
}

// ---- PRO-GEN has two events of its own

void ClsGedcom::verwerkOrdiProGen(Relatie& relatie) // the church marriage
{
    ClsRelatieRecord& record = relatie.record;
    const std::uint32_t niveau = regel().niveau;
    neemEigenTekst(relatie.notitie);
    // Date, place and source go to the same fields that a MARR line with a church TYPE fills.
    while (volgendeOnder(niveau)) {
        if (leesRelatiegebeurtenis(relatie, record.kerkelijkDatum, record.kerkelijkPlaats, relatie.bronKerkelijk,
                                   label(u"Kerkelijk huwelijk"_s)))
            continue;
        if (regel().tag == gtWITN)
            voegRegelToe(relatie.notitie, regel().waarde, u"Kerkelijk objRelatie (getuige): "_s);
        else if (regel().tag == gt_CHUR)
            voegRegelToe(relatie.notitie, regel().waarde, u"Kerkelijk objRelatie (kerk): "_s);
        else
            verwerkRelatieregel(relatie, fgKerkelijk);
    }
}

void ClsGedcom::verwerkLivProGen(Relatie& relatie) // living together
{
    // std::exchange sets the flag and gives its old value in one step, so the message comes only
    // with the first of these events.
    if (!std::exchange(samenlevenGemeld, true))
        log(ClsVertaler::vertaal(u"Er zijn gegevens over samenleven in de notities van het huwelijk opgenomen."_s));
    const std::uint32_t niveau = regel().niveau;
    while (volgendeOnder(niveau)) {
        // When datum1 is 0 there is no date to write out, and the words of the file are used.
        // Date, place, note and source all become lines of the note, none a field.
        if (regel().tag == gtDATE || regel().tag == gt_DATE)
            voegRegelToe(relatie.notitie, regel().datum1 ? ClsDatum(regel().datum1).datumNaarTekst() : regel().waarde,
                         u"Samenleven (datum): "_s);
        else if (regel().tag == gtPLAC)
            voegRegelToe(relatie.notitie, regel().waarde, u"Samenleven (plaats): "_s);
        else if (regel().tag == gtNOTE)
            voegRegelToe(relatie.notitie, leesNotitie(), u"Samenleven (notitie): "_s);
        else if (regel().tag == gtSOUR)
            voegRegelToe(relatie.notitie, leesBron(), u"Samenleven (bron): "_s);
        else
            verwerkRelatieregel(relatie, fgRelatie);
    }
}

// ---- the family in which a person is a child

void ClsGedcom::verwerkFamc(Persoon& persoon)
{
    if (regel().wijzer.isEmpty())
        return verwerkOnbekend(persoon.notitie, gtINDI);
    const std::uint32_t niveau = regel().niveau;
    // Looked up before the loop, which moves the current line away from this pointer.
    const auto* gezin = zoekRecord({gtFamrecord});
    std::optional<int> vanBeiden;
    std::array<std::optional<int>, 2> soorten;
    while (volgendeOnder(niveau)) {
        const bool isPedi = regel().tag == gtPEDI || regel().tag == gt_PEDI;
        const bool isVanEen = regel().tag == gt_FREL || regel().tag == gt_MREL;
        // Another tag and an unknown word both give no kind, and both end in verwerkOnbekend. A
        // general kind gives way only while it is absent or birth: "birth" and then "foster" gives
        // foster, but "adopted" and then "birth" stays adopted.
        const std::optional<int> soort = isPedi || isVanEen ? leesKindsoort(regel().waarde) : std::nullopt;
        if (!soort)
            verwerkOnbekend(persoon.notitie, gtFAMC);
        else if (isVanEen)
            soorten[regel().tag == gt_MREL] = soort;
        else if (!vanBeiden.value_or(0)) // our own word may follow a general one
            vanBeiden = soort;
    }
    // Also done when no line told a kind. The link then counts as one by birth, and a parent whom
    // the child is not yet linked to is added.
    if (gezin)
        zetKindsoorten(persoon.id(), gezin->id, vanBeiden, soorten);
}

// An adoption names the family and, below that, who of the two adopted the child: "HUSB", "WIFE" or "BOTH".
void ClsGedcom::verwerkAdop(Persoon& persoon)
{
    const std::uint32_t niveau = regel().niveau;
    const QStringView wie = waardeVan(regelIndex(), gtADOP);
    // The question is turned round: the father adopts unless the value is "WIFE". So "HUSB" makes
    // the father adoptive and lets the mother count as one by birth, while "BOTH", an empty value
    // or another word makes both adoptive.
    const auto doet = [&](QStringView ander) {
        return wie.compare(ander, Qt::CaseInsensitive) == 0 ? std::nullopt : std::optional<int>(ksAdoptief);
    };
    while (volgendeOnder(niveau)) {
        if (regel().tag != gtFAMC) {
            verwerkOnbekend(persoon.notitie, gtADOP);
            continue;
        }
        if (const auto* gezin = zoekRecord({gtFamrecord}))
            zetKindsoorten(persoon.id(), gezin->id, {}, {doet(u"WIFE"), doet(u"HUSB")});
        // What stands below has been used already. Left to the loop, the ADOP line there would be
        // treated as unknown.
        slaRegelOver();
    }
}

// What the lines still to come for this person say of the link to each family.
std::unordered_map<std::uint32_t, int> ClsGedcom::latereKindsoorten()
{
    std::unordered_map<std::uint32_t, int> uit;
    const std::uint32_t hier = regelIndex(), terug = volgendeIndex();
    // Level 0 takes the walk to the end of this person's record.
    while (volgendeOnder(0)) {
        const auto* gezin = regel().tag == gtFAMC ? zoekXreference(regel().wijzer) : nullptr;
        const auto soort = leesKindsoort(waardeVan(regelIndex(), gtPEDI).toString());
        // emplace keeps the first kind that is found for a family.
        if (gezin && soort)
            uit.emplace(gezin->id, *soort);
    }
    // Going back takes both steps: volgendeRegel makes the old line current again, and the second
    // gaNaar sets which line comes next. Without them the caller would pass over the rest of the
    // person.
    gaNaar(hier);
    volgendeRegel();
    gaNaar(terug);
    return uit;
}

// `soorten`: the link to the father, and that to the mother, where they are told apart.
void ClsGedcom::zetKindsoorten(std::uint32_t kind, std::uint32_t gezin, std::optional<int> vanBeiden,
                               const std::array<std::optional<int>, 2>& soorten)
{
    ClsDatabase& boom = *stamboom;
    const std::array<std::uint32_t, 2> ouders = partners[gezin];
    // The state before this call changes anything. The tests below go by it while links are
    // removed and added in the tree.
    const std::vector<ClsKoppelingRecord> eigen = boom.koppelingenVan(kind);
    const auto zoekOuder = [&](std::uint32_t ouder, auto&& past) {
        return std::any_of(eigen.begin(), eigen.end(), [&](const ClsKoppelingRecord& koppeling) {
            return koppeling.type == ktOuder && koppeling.id2 == ouder && past(koppeling);
        });
    };
    // What is said of one parent goes before what is said of both, and birth is what remains. With
    // {none, ksStief} and ksAdoptief for both, the result is {ksAdoptief, ksStief}.
    const std::array<int, 2> soort = {soorten[0].value_or(vanBeiden.value_or(ksBiologisch)),
                                      soorten[1].value_or(vanBeiden.value_or(ksBiologisch))};
    const bool isVanPaar = isDoorGeboorte(ouders, soort);
    // Needed only where links have to be weighed against each other. It walks the rest of the
    // record, so a child of the couple by birth does without.
    const auto latere = isVanPaar ? std::unordered_map<std::uint32_t, int>() : latereKindsoorten();
    // The kinds stand from strong to weak, but who was legitimated is a child by birth.
    const auto rang = [](int kindsoort) { return kindsoort == ksGewettigd ? int(ksBiologisch) : kindsoort; };
    for (std::size_t i = 0; i < 2; ++i) {
        const std::uint32_t ouder = ouders[i];
        const auto voegToe = [&](std::uint32_t betrouwbaarheid, std::uint32_t volgorde) {
            boom.voegKoppelingToe(
                {kind, ouder, ktOuder, nummerVanBand(gezin, i, soort), soort[i], betrouwbaarheid, volgorde});
        };
        // Holds for a child by birth as well. The loop below does not meet the new link, since
        // `eigen` is older.
        if (ouder && ouder != kind && !zoekOuder(ouder, [](const auto&) { return true; }))
            voegToe(0, kind); // some files name the child's family only here
        for (const ClsKoppelingRecord& koppeling : eigen) {
            // Only a link that still has the number of the family is made anew. One that got
            // another number in verwerkChil was told apart there, and stays as it is.
            if (isVanPaar || koppeling.type != ktOuder || koppeling.id2 != ouder || koppeling.relatieId != gezin)
                continue;
            // A mother by birth in family 1 who is called a stepmother in family 2 loses the link
            // of family 2, as that of family 1 is stronger. When the family has only one parent
            // the link is always put back, with its new number and kind.
            boom.verwijderKoppeling(koppeling);
            // Of two links to one parent the strongest stays: a mother who married again is no stepmother of her child.
            if (!ouders[1 - i] || !zoekOuder(ouder, [&](const ClsKoppelingRecord& ander) {
                    // For a family whose line is still to come, the kind it will give counts and
                    // not the stored one. When that is equally strong the present link goes; once
                    // the other is handled it no longer finds a rival, and stays.
                    const auto later = latere.find(ander.relatieId);
                    return ander.relatieId != gezin &&
                           rang(later == latere.end() ? ander.subsoort : later->second) <= rang(soort[i]);
                }))
                voegToe(koppeling.betrouwbaarheid, koppeling.volgorde);
        }
    }
}

// The families have been read from their own records, which alone make a couple.
void ClsGedcom::verwerkFams(Persoon& persoon)
{
    const std::uint32_t niveau = regel().niveau;
    if (const auto* gezin = zoekRecord({gtFamrecord})) {
        // The record of the family decides: a person whom it does not name gets a message and no
        // relation. The others are gathered in the order of their FAMS lines.
        const std::array<std::uint32_t, 2>& paar = partners[gezin->id];
        if (paar[0] == persoon.id() || paar[1] == persoon.id())
            persoon.gezinnen.push_back(*gezin);
        else
            log(u"Regel %1: gezin %2 noemt deze persoon niet als partner; de relatie is niet overgenomen"_s
                    .arg(regel().regelnummer)
                    .arg(regel().wijzer),
                true);
    }
    while (volgendeOnder(niveau))
        if (regel().tag == gtNOTE)
            voegRegelToe(persoon.notitie, leesNotitie());
        else if (regel().tag == gtSOUR)
            voegRegelToe(persoon.notitie, leesBron());
}

// ---- partners and children in the user's order: that of the FAMS lines, and within a family that of its CHIL lines

// After the last person, because the link of an adopted child is made anew when the child is read.
void ClsGedcom::bewaarEigenVolgordes()
{
    // Nobody with an order of his own means that the index is not written again.
    if (eigenVolgordes.empty())
        return;
    auto& index = stamboom->koppelingen;
    {
        const ClsIndexbestand::Bundel samen(index);
        for (const auto& [id, gezinnen] : eigenVolgordes)
            zetEigenVolgorde(stamboom->personenlijst.geefKopie(id), gezinnen);
        index.bewaarIndexbestand(false);
    }
    // Tested outside the block, when `samen` has gone out of scope, and one time for all persons
    // together.
    if (!index.isBewaard())
        throw Exception(metReden(u"Kwistel kan record niet schrijven."_s, index.schrijffout()));
}

void ClsGedcom::zetEigenVolgorde(const ClsPersoonRecord& persoon, const std::vector<ClsGedcomXreference>& gezinnen)
{
    // The place of each relation and each child. A line that is repeated changes nothing.
    std::unordered_map<std::uint32_t, std::uint32_t> relaties, kinderen;
    for (const ClsGedcomXreference& gezin : gezinnen) {
        // Relations count from 1, but children from 0, because theirs is an index in `plaatsen`. A
        // child who stands in two families keeps the place of the first.
        if (!relaties.emplace(gezin.id, relaties.size() + 1).second)
            continue;
        // Makes the head of the family the current line, so that `niveau` is its level and the
        // loop stays within this family.
        gaNaar(gezin.regel);
        volgendeRegel();
        for (const std::uint32_t niveau = regel().niveau; volgendeOnder(niveau);)
            if (const auto* kind = regel().tag == gtCHIL ? zoekXreference(regel().wijzer) : nullptr)
                kinderen.emplace(kind->id, kinderen.size());
    }
    // The places of children are their own ids in another order, so that a child who is added later comes last.
    std::vector<std::uint32_t> plaatsen;
    for (const auto& [id, rang] : kinderen)
        plaatsen.push_back(id);
    // CHIL lines for 12, 5 and 9 give the sorted places 5, 9 and 12: child 12 gets 5, child 5 gets
    // 9 and child 9 gets 12. A later child 20, ordered by its own id, comes behind them.
    std::sort(plaatsen.begin(), plaatsen.end());
    auto& index = stamboom->koppelingen;
    for (const ClsKoppelingRecord& koppeling : stamboom->koppelingenVan(persoon.idGet())) {
        // The order is changed in the index itself, so the position of the link has to be looked
        // up first.
        const auto plaats =
            std::uint32_t(index.bepaalPositieInIndexbestand(koppeling, ClsDatabase::vergelijkKoppelingrecords));
        if (koppeling.type == ktPartner && persoon.partnersGesorteerdGet()) {
            // A relation that is not among `gezinnen` comes behind the others: with two known ones
            // it gets 3.
            const auto relatie = relaties.find(koppeling.relatieId);
            index[plaats].volgorde = relatie == relaties.end() ? std::uint32_t(relaties.size()) + 1 : relatie->second;
        } else if (koppeling.type == ktKind && persoon.kinderenGesorteerdGet()) {
            // A child whom no CHIL line of these families names keeps the order it has.
            if (const auto kind = kinderen.find(koppeling.id2); kind != kinderen.end())
                index[plaats].volgorde = plaatsen[kind->second];
        }
    }
}
