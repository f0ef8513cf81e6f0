/*
 * Runs the checks over the whole tree and gathers their findings. voerUit first settles whether
 * marking is allowed and puts the ids in order in personen; the check of each person follows, then
 * duplicates, loops and the consistency of links and numbers, as far as the settings ask for them.
 * Each pass calls stap for every item, which reports progress and remembers in doorgaan that the
 * user wants to stop. Findings go through meld, which stores them in regels, logs them and passes
 * them on.
 */
#include "check/controleAllePersonen.h"
#include "check/overzichten.h"
#include "database/clsPersoonVergelijk.h"
#include "database/recordbestanden.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "settings/nsProgrammaInstellingen.h"
#include <unordered_map>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::Check;

namespace
{
const QString& regeleinde = ClsControleerGegevens::regeleinde;

void vraagOfMarkerenMag()
{
    constexpr std::uint32_t veiligeLeeftijd = 100;
    const int grens = Check.AgeLimit;
    // A negative limit becomes a huge unsigned number and needs no question, as no age reaches it.
    // Any answer but yes switches off Check.Mark itself, which markeerAlsOverleden reads, so this
    // must run before the persons are checked.
    if (!Check.Mark || std::uint32_t(grens) >= veiligeLeeftijd)
        return;
    QString vraag = ClsVertaler::vertaal(
        u"Hierdoor worden alle personen van %s jaar en ouder automatisch gemarkeerd als overleden. Wilt u dit?"_s);
    if (stelVraagOnthoudVast(Onthoudvraag::oudenAlsOverledenMerken, omNietWeerVragen,
                             vraag.replace(u"%s"_s, QString::number(grens))) != Antwoord::ja)
        Check.Mark = false;
}

bool bevatRelatie(const std::vector<ClsKoppelingRecord>& links, std::uint32_t relatieId, std::uint32_t partner = 0)
{
    // With partner 0 any partner will do; otherwise the link must lead to that person.
    return std::any_of(links.begin(), links.end(), [&](const ClsKoppelingRecord& link) {
        return link.type == ktPartner && link.relatieId == relatieId && (!partner || link.id2 == partner);
    });
}
} // namespace

ControleAllePersonen::ControleAllePersonen(ClsDatabase& stamboom) : boom(stamboom), controle(stamboom) {}

bool ControleAllePersonen::voerUit()
{
    Logboek::schrijfLogregel(u"CONTROLEER ALLE PERSONEN: START"_s);
    vraagOfMarkerenMag();
    bepaalVolgorde();
    const int n = int(personen.size());
    // Has to match the calls of stap: n for each pass over the persons, one for each link and one
    // for each record. With 1000 persons, 2500 links, 1000 records and every check on, this gives
    // 3000 + 2000 + 3500 = 8500.
    totaal = n + (Check.Double ? n : 0) + (Check.Loop ? n : 0);
    if (Check.Database)
        totaal += 2 * n + int(boom.koppelingen.aantal() + boom.personen.aantalLeesbaar());

    controleerPersonen();
    if (doorgaan && Check.Double)
        zoekDubbelePersonen();
    if (doorgaan && Check.Loop)
        zoekLussen();
    if (doorgaan && Check.Database) {
        // These four need no test in between: after an interruption stap answers false at once, so
        // each remaining one stops before its first item.
        controleerOuders();
        controleerNietBiologischeKinderen();
        controleerUniekeRelatiecodes();
        controleerUniekeNummers();
    }

    if (!doorgaan)
        Logboek::schrijfLogregel(u"Controle personen: onderbroken door gebruiker"_s);
    Logboek::schrijfLogregel(doorgaan && regels.empty() ? u"Controle personen: geen fouten of waarschuwingen"_s
                                                        : u"CONTROLEER ALLE PERSONEN: EINDE"_s);
    return doorgaan;
}

bool ControleAllePersonen::stap()
{
    // Once false it stays false, and opStap is not called again. opStap gets the number of items
    // begun before this one.
    doorgaan = doorgaan && (!opStap || opStap(gedaan++, totaal));
    return doorgaan;
}

// `logtekst` follows the numbers of the persons at once, so it brings its own separator.
void ControleAllePersonen::meld(std::uint32_t id1, std::uint32_t id2, const QString& tekst, const QString& logtekst)
{
    const QString wie =
        u"Controle persoon ["_s + QString::number(id1) + (id2 ? u"] en ["_s + QString::number(id2) : QString()) + u']';
    // Stored first, because the log line is made from regels.back(). The log gets what zonderNamen
    // makes of it, opBevinding gets logtekst.
    regels.push_back({id1, id2, 0, tekst});
    Logboek::schrijfLogregel(wie + u": "_s + Overzichten::zonderNamen(regels.back()).join(u", "_s));
    if (opBevinding)
        opBevinding(wie + logtekst);
}

// The search for duplicates needs namesakes side by side. A copy is sorted, so the user's list is never touched.
void ControleAllePersonen::bepaalVolgorde()
{
    using namespace Personenkolom;
    // zoekDubbelePersonen stops at the first row with another surname or initial, so these two
    // keys must come first.
    constexpr int opNaamEnGeboorte[] = {sorteersleutel(achternaam), sorteersleutel(voornaam), sorteersleutel(geboren),
                                        sorteersleutel(geborenTe)};
    std::vector<ClsPersoon*> lijst = boom.personenlijst.allePersonen();
    if (Check.Double)
        ClsPersoonVergelijk(boom).sorteer(lijst, opNaamEnGeboorte);
    for (const ClsPersoon* persoon : lijst)
        personen.push_back(persoon->idGet());
}

// Checked in order of id, in which the records lie in their files and which reads far quicker; reported in list order.
void ControleAllePersonen::controleerPersonen()
{
    std::vector<std::uint32_t> opId = personen;
    std::sort(opId.begin(), opId.end());
    std::unordered_map<std::uint32_t, QString> gevonden;
    for (const std::uint32_t id : opId) {
        // Leaves only this loop: what was found before the interruption is still reported below.
        if (!stap())
            break;
        if (QString tekst = controle.controleerPersoon(id); !tekst.isEmpty())
            gevonden.emplace(id, std::move(tekst));
    }
    for (const std::uint32_t id : personen)
        if (const auto regel = gevonden.find(id); regel != gevonden.end())
            meld(id, 0, regel->second, u": "_s + regel->second);
}

void ControleAllePersonen::zoekDubbelePersonen()
{
    struct Kandidaat {
        ClsControleerGegevens::Kenmerken kenmerken;
        std::size_t naamgroep; // equal for neighbours with the same surname
        QChar beginletter;     // null without first names
    };
    std::vector<Kandidaat> rij;
    rij.reserve(personen.size());
    QString vorigeNaam;
    for (const std::uint32_t id : personen) {
        const ClsPersoon persoon = boom.geefPersoon(id);
        const QString naam = boom.achternamen.leesTekst(persoon.achternaamGet(), true);
        const QString voornaam = boom.voornamen.leesTekst(persoon.voornaamGet(), true);
        // The group is the row number of the first person with this surname, while each empty
        // surname starts a group of its own. Surnames A, A, B, empty, empty give 0, 0, 2, 3, 4, so
        // persons without a surname are not compared.
        const std::size_t groep = !naam.isEmpty() && naam == vorigeNaam ? rij.back().naamgroep : rij.size();
        // Every id gets a row, in the same order: below, rij[j] and personen[j] must be the same
        // person.
        rij.push_back({controle.kenmerken(persoon), groep, voornaam.isEmpty() ? QChar() : voornaam[0]});
        vorigeNaam = naam;
    }
    const auto zijnKandidaten = [](const Kandidaat& a, const Kandidaat& b) {
        return a.naamgroep == b.naamgroep &&
               (a.beginletter.isNull() || b.beginletter.isNull() || a.beginletter == b.beginletter);
    };
    const double drempel = Check.MinimalSimilarity * 0.01;
    for (std::size_t j = 0; j < rij.size() && stap(); ++j)
        for (std::size_t k = j + 1; k < rij.size() && zijnKandidaten(rij[j], rij[k]); ++k) {
            // Uses the values already in rij; only pairs that pass have their persons and
            // relatives looked up.
            if (!controle.kunnenGelijkZijn(rij[j].kenmerken, rij[k].kenmerken, drempel))
                continue;
            const QString tekst = controle.controleerMogelijkGelijk(personen[j], personen[k], drempel);
            if (!tekst.isEmpty())
                meld(personen[j], personen[k], tekst, u": "_s + tekst);
        }
}

void ControleAllePersonen::zoekLussen()
{
    const auto verdachten = controle.zoekVerdachtenVanLus();
    for (const std::uint32_t id : personen) {
        if (!stap())
            return;
        // Somebody outside verdachten cannot lie on a loop, which spares the search through
        // ancestors and descendants. Members of a loop already reported are skipped too, else the
        // same loop would come back for each of them.
        if (!verdachten.contains(id) || controle.isGemeldInLus(id))
            continue;
        if (const QString tekst = controle.controleerKwartierlus(id); !tekst.isEmpty())
            meld(id, 0, tekst, tekst);
    }
}

// ---- the consistency of the tree

ControleAllePersonen::Relatiecodefout ControleAllePersonen::controleerRelatiecodesOuders(std::uint32_t kindId) const
{
    std::vector<ClsKoppelingRecord> ouders = boom.koppelingenVan(kindId);
    std::erase_if(ouders,
                  [](const ClsKoppelingRecord& link) { return link.type != ktOuder || link.subsoort != ksBiologisch; });
    // With one biological parent or none there is nothing to compare; three or more is a fault in
    // itself.
    if (ouders.size() != 2)
        return ouders.size() < 2 ? geenFout : teVeelOuders;
    // The child must have the same relation code to both parents, and the first parent a partner
    // link with that code to the second. Codes 7 and 8 give metOuders; 7 twice without such a
    // partner link gives tussenOuders.
    if (ouders[0].relatieId != ouders[1].relatieId)
        return metOuders;
    return bevatRelatie(boom.koppelingenVan(ouders[0].id2), ouders[0].relatieId, ouders[1].id2) ? geenFout
                                                                                                : tussenOuders;
}

QString ControleAllePersonen::relatiecodeMelding(Relatiecodefout fout)
{
    static const std::map<Relatiecodefout, QString> teksten = {
        {metOuders, u"Relatiecodes met ouders inconsistent"_s},
        {tussenOuders, u"Relatiecode tussen de ouders inconsistent"_s},
        {teVeelOuders, u"Te veel biologische ouders"_s},
        {nietBiologischKind, u"Relatiecode ouder met niet-biologisch kind onjuist"_s}};
    // geenFout has no entry and gives an empty text; a new kind of fault needs its own line above.
    return teksten.contains(fout) ? ClsVertaler::vertaal(teksten.at(fout)) : QString();
}

void ControleAllePersonen::controleerOuders()
{
    for (const std::uint32_t id : personen) {
        if (!stap())
            return;
        // Counts on geenFout being 0.
        if (const Relatiecodefout fout = controleerRelatiecodesOuders(id)) {
            const QString tekst = controle.omschrijving(boom.geefPersoon(id)) + regeleinde + relatiecodeMelding(fout);
            meld(id, 0, tekst, u' ' + tekst);
        }
    }
}

void ControleAllePersonen::controleerNietBiologischeKinderen()
{
    for (const std::uint32_t id : personen) {
        if (!stap())
            return;
        const std::vector<ClsKoppelingRecord> links = boom.koppelingenVan(id);
        // The link to a non-biological child must not carry the code of one of this parent's own
        // relations.
        const auto isFout = [&](const ClsKoppelingRecord& link) {
            return link.type == ktKind && link.subsoort != ksBiologisch && bevatRelatie(links, link.relatieId);
        };
        // The bare links settle it; the children are fetched as persons only when there is
        // something to report.
        if (std::none_of(links.begin(), links.end(), isFout))
            continue;
        ClsPersoonKoppelingen kinderen;
        boom.zoekGekoppeldePersonen(id, ktKind, false, kinderen);
        for (const ClsPersoonKoppeling& kind : kinderen) {
            if (!isFout(kind.koppeling))
                continue;
            const QString tekst = controle.omschrijving(boom.geefPersoon(id)) + regeleinde +
                                  controle.omschrijving(kind.persoon) + regeleinde +
                                  relatiecodeMelding(nietBiologischKind);
            meld(id, kind.persoon.idGet(), tekst, u": "_s + tekst);
        }
    }
}

void ControleAllePersonen::controleerUniekeRelatiecodes()
{
    std::unordered_map<std::uint32_t, ClsKoppelingRecord> eersten; // by relation code
    for (const ClsKoppelingRecord& link : boom.koppelingen.leesAlle()) {
        if (!stap())
            return;
        if (link.type != ktPartner)
            continue;
        // Keeps the first link of each code and answers that one for every later link with the
        // same code.
        const ClsKoppelingRecord& eerste = eersten.try_emplace(link.relatieId, link).first->second;
        // The order of the two ids does not matter: 12-15 and 15-12 are the same couple, but 12-20
        // under the same code is reported, together with the first link.
        if (std::minmax(eerste.id1, eerste.id2) != std::minmax(link.id1, link.id2)) {
            meldDubbeleRelatiecode(eerste);
            meldDubbeleRelatiecode(link);
        }
    }
}

void ControleAllePersonen::meldDubbeleRelatiecode(const ClsKoppelingRecord& link)
{
    QString tekst;
    for (const std::uint32_t id : {link.id1, link.id2}) {
        const ClsPersoon persoon = boom.geefPersoon(id);
        // A link may point to an id without a person; the finding then shows the bare number.
        tekst += persoon.idGet() ? controle.omschrijving(persoon)
                                 : ClsVertaler::vertaal(u"Persoon onbekend"_s) + u' ' + QString::number(id);
        tekst += regeleinde;
    }
    tekst += ClsVertaler::vertaal(u"Relatiecode niet uniek"_s);
    if (uitgebreidLoggen)
        tekst += u" (%1)"_s.arg(link.relatieId);
    meld(link.id1, link.id2, tekst, u": relatiecode niet uniek"_s);
}

// The person list takes only one person for each number, so a second one is found in the file alone.
void ControleAllePersonen::controleerUniekeNummers()
{
    const auto lees = [&](std::uint32_t recordnummer) {
        ClsPersoon persoon;
        // A record that is not lrLevend yields an empty person with id 0, which the loop below
        // leaves out.
        return boom.personen.leesRecordUitDataBestand(persoon, recordnummer) == lrLevend ? persoon : ClsPersoon();
    };
    std::vector<std::pair<std::uint32_t, std::uint32_t>> nummers; // id, record number
    for (std::uint32_t i = 0, aantal = boom.personen.aantalLeesbaar(); i < aantal && stap(); ++i)
        if (const std::uint32_t id = lees(i).idGet())
            nummers.emplace_back(id, i);
    std::sort(nummers.begin(), nummers.end());
    // Equal ids now lie side by side, ordered by record number. Three records with one id give two
    // findings: the second against the first, and the third against the second. After an
    // interruption the list is incomplete and nothing is reported.
    for (std::size_t t = 1; t < nummers.size() && doorgaan; ++t) {
        const auto [id, record] = nummers[t];
        const auto [vorigId, vorigRecord] = nummers[t - 1];
        if (id != vorigId)
            continue;
        // Read by record number, since a lookup by id could show only one of the two.
        QString tekst = controle.omschrijving(lees(record)) + regeleinde + controle.omschrijving(lees(vorigRecord)) +
                        regeleinde + ClsVertaler::vertaal(u"Intern nummer niet uniek"_s) + u": %1"_s.arg(id);
        if (uitgebreidLoggen)
            tekst += u". Records# %1 en %2"_s.arg(record).arg(vorigRecord);
        meld(id, id, tekst, u": intern nummer niet uniek"_s);
    }
}
