/*
 * Fills a new tree file from the open tree in a scratch folder and puts it under its final name
 * only after it was saved. The global properties and the log belong to whichever tree was opened
 * last, so they are swapped during the work and put back on every way out. One `Kopie` does the
 * filling in phases, and each phase leaves ids that the later ones look up. Person and relation
 * ids stay the same, while texts, facts and media get new ids, because the new tree numbers its
 * own lists. Messages to the user come after the new tree is closed.
 */
#include "database/stamboomkopie.h"
#include "database/bulkwijziging.h"
#include "database/eigenMappen.h"
#include "database/materiaalbestanden.h"
#include "database/nsEigenschappen.h"
#include "database/padmacros.h"
#include "database/recordbestanden.h"
#include "database/tekstvelden.h"
#include "database/vervanging.h"
#include "platform/bestandssysteem.h"
#include "platform/clsThread.h"
#include "platform/metreden.h"
#include "platform/neerleggen.h"
#include "platform/stroom.h"
#include "platform/vreemdbestand.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "services/voortgang.h"
#include "settings/nsInstellingen.h"
#include <QDir>
#include <QScopeGuard>
#include <optional>
#include <unordered_set>

namespace
{
using namespace Qt::StringLiterals;

class Kopie
{
public:
    Kopie(ClsDatabase& bron, ClsDatabase& doel, const QString& materiaalVan, const QString& materiaalNaar)
        : bron(bron), doel(doel), materiaalVan(materiaalVan), materiaalNaar(materiaalNaar),
          eigenMappen(EigenMappen::van(bron))
    {
    }
    void maak()
    {
        // The order is fixed: persons fill `gekopieerd` and `volledig`, facts read `volledig` and
        // fill `feitIds`, and media need all three to decide what a link may point to.
        kopieerPersonen();
        kopieerFeiten();
        if (!materiaalNaar.isEmpty())
            kopieerMateriaal();
        kopieerKoppelingen();
    }
    // Meaningful only after `maak`: the set holds persons that passed the privacy check and were
    // accepted by the new tree.
    bool heeft(int id) const { return gekopieerd.contains(static_cast<std::uint32_t>(id)); }
    void meld(const QString& stamboom)
    {
        // Counts distinct stored paths, because they are kept in a set: a missing picture linked
        // to five persons counts once.
        if (!nietGekopieerd.empty())
            toonFout(ClsVertaler::vertaal(u"De stamboom is gemaakt, maar niet al het materiaal is gekopieerd. Het log "
                                          "noemt de bestanden. Aantal: "_s) +
                     QString::number(nietGekopieerd.size()));
        if (!voorAnderen || materiaalNaar.isEmpty())
            return;
        opSchijf.insert({stamboom, NsBestand::zonderExtensie(stamboom) + u".log"_s}); // they may lie there too
        meldOverigMateriaal(materiaalNaar, opSchijf);
    }

private:
    // With the privacy filter the tree is meant for others, and so without secret parts.
    QString teGeven(const QString& tekst) const
    {
        // A text from which nothing was removed keeps its own spaces; only one that lost a part is
        // trimmed, as the cut may leave spaces at its ends.
        const QString open = voorAnderen ? zonderFacultatief(tekst) : tekst;
        return open == tekst ? tekst : open.trimmed();
    }
    std::uint32_t kopieerTekstNaarStamboom(std::uint32_t id, eKwistelbestand lijst)
    {
        // An id of 0 means no text and stays 0, so empty fields stay empty in the new tree.
        if (id == 0)
            return 0;
        const ClsTekstlijst& van = bron.tekstlijst(lijst);
        ClsTekstlijst& naar = doel.tekstlijst(lijst);
        const std::uint32_t nieuw = naar.nieuweTekst(teGeven(van.leesTekst(id)), true);
        if (naar.isHoofdlettergevoelig() != van.isHoofdlettergevoelig()) // kept with the first text
            naar.zetHoofdlettergevoeligheid(van.isHoofdlettergevoelig());
        // The sort text passes the same filter as the text itself, otherwise a secret part could
        // still leave through it. It needs a text to belong to, so it is skipped when `nieuw` is
        // 0.
        if (const QString sorteerAls = teGeven(van.leesSorteerTekst(id)); nieuw && !sorteerAls.isEmpty())
            naar.zetSorteerId(nieuw, naar.nieuweTekst(sorteerAls, true), true);
        return nieuw;
    }
    // Replaces each old text id in `record` by the new tree's id, in the same field. Run it once
    // per record: a second run would take the new ids for old ones. `record` must point to exactly
    // the kind that `drager` names, since the table casts it without a check. The value of a fact
    // whose kind has no text list for it is left as it is.
    void vertaalTeksten(Tekstdrager drager, void* record)
    {
        for (const Tekstveld& veld : tekstvelden())
            if (veld.plek.drager == drager && veld.wijstNaarLijst(record))
                veld.plek.zet(record, kopieerTekstNaarStamboom(veld.plek.lees(record), veld.lijst));
    }

    void stap()
    {
        if (voortgangsvenster)
            voortgangsvenster->stap();
    }

    void kopieerPersonen();
    void kopieerFeiten();
    void kopieerMateriaal();
    void kopieerKoppelingen();
    QString kopieerBestand(const QString& opgeslagen);
    bool isRelatieMee(std::uint32_t persoonId, std::uint32_t relatieId) const;

    ClsDatabase &bron, &doel;
    // An empty `materiaalNaar` means that media stay behind.
    const QString materiaalVan, materiaalNaar;
    const QStringList eigenMappen;
    // Fixed when the copying starts, so that one copy can't mix filtered and unfiltered texts.
    const bool voorAnderen = PreferencesPrivacy.Active && Privacystatus::huidige() == pfsToepassen;
    std::unordered_set<std::uint32_t> gekopieerd;
    std::vector<std::uint32_t> volledig; // of whom facts and media may be published too
    std::map<std::pair<std::uint32_t, std::uint32_t>, std::uint32_t> feitIds; // owner and old id to the new id
    std::map<QString, QString> kopieen; // of each stored media path that of its copy
    std::set<QString> opSchijf;         // those copies
    std::set<QString> nietGekopieerd;   // media files
};

void Kopie::kopieerPersonen()
{
    std::vector<std::uint32_t> ids;
    for (int i = 0; i < bron.personenlijst.aantal(); ++i)
        ids.push_back(bron.personenlijst[static_cast<std::uint32_t>(i)]->idGet());
    // The order of the list would tell something about hidden names.
    if (Privacystatus::huidige() != pfsNietToepassen)
        std::sort(ids.begin(), ids.end());
    for (const std::uint32_t id : ids) {
        stap();
        // Everything below changes this copy, so the open tree keeps its own record.
        ClsPersoon persoon = bron.personenlijst.geefKopie(id);
        if (!bron.magPubliceren(persoon, true) || persoon.idGet() == 0)
            continue;
        // The label stands in the surname field but is no id of the surname list. It is set to 0
        // before the texts are translated, so that it isn't looked up there. The replacement text
        // is stored afterwards, because its id already belongs to the new tree and must not be
        // translated again.
        const bool zonderNaam = persoon.achternaamGet() == ClsPersoonRecord::privacylabel;
        if (zonderNaam)
            persoon.achternaamSet(0);
        // The cast comes before the conversion to `void*`, because the table casts back to
        // ClsPersoonRecord and not to ClsPersoon.
        vertaalTeksten(Tekstdrager::persoon, static_cast<ClsPersoonRecord*>(&persoon));
        if (zonderNaam)
            persoon.achternaamSet(doel.achternamen.nieuweTekst(PreferencesPrivacy.TextToPublish, true));
        ClsGeboorteRecord geboorte;
        ClsOverlijdenRecord overlijden;
        bron.leesGeboorte(persoon, geboorte);
        bron.leesOverlijden(persoon, overlijden);
        vertaalTeksten(Tekstdrager::geboorte, &geboorte);
        vertaalTeksten(Tekstdrager::overlijden, &overlijden);
        // A person whom the new tree refuses stays out of `gekopieerd` and `volledig`, so that no
        // facts, media or links follow for somebody who isn't there.
        if (!doel.voegPersoonToe(persoon))
            continue;
        gekopieerd.insert(id);
        if (geboorte.persoonId)
            doel.voegGeboorteToe(geboorte);
        if (overlijden.persoonId)
            doel.voegOverlijdenToe(overlijden);
        // The second check is a separate one: a person may be in the tree, with birth and death,
        // while facts and media stay behind.
        if (bron.magPersoonPubliceren(id))
            volledig.push_back(id);
    }
}

void Kopie::kopieerFeiten()
{
    for (const std::uint32_t id : volledig) {
        std::vector<ClsFeitRecord> feiten;
        bron.leesFeiten(id, itemPersoon, feiten, -1, false);
        for (ClsFeitRecord& feit : feiten) {
            vertaalTeksten(Tekstdrager::feit, &feit);
            // The postcode stands in the record itself and not in a text list, so the table
            // doesn't reach it and it is filtered here.
            feit.postcodeSet(teGeven(feit.postcodeGet()));
            // Adding the fact puts its new id in `feit.id`, so the old one is kept first. If fact
            // 12 of person 5 becomes 3, the map gets {5, 12} -> 3, which the media links look up.
            const std::uint32_t oudId = feit.id;
            if (doel.voegFeitToe(id, itemPersoon, feit, false))
                feitIds[{id, oudId}] = feit.id;
            stap();
        }
    }
}

// Answers the name under which the new tree finds the file, or nothing when it was not copied. A path that leads out of
// the media folder is not followed.
QString Kopie::kopieerBestand(const QString& opgeslagen)
{
    // Logs a path at its first failure only and answers the empty name that tells the caller to
    // skip the link.
    const auto nietMee = [&](QStringView reden) {
        if (nietGekopieerd.insert(opgeslagen).second)
            Logboek::schrijfLogregel(u"Materiaal niet gekopieerd, %1: %2"_s.arg(reden, opgeslagen));
        return QString();
    };
    // A picture linked to several persons is copied once, and later links get the same name.
    // Failures are not kept here, so those are tried again for each link.
    const auto eerder = kopieen.find(opgeslagen);
    if (eerder != kopieen.end())
        return eerder->second;
    const QString van = materiaalpad(opgeslagen);
    if (materiaalVan.isEmpty() || !van.startsWith(u'/') || !Bestandssysteem::ligtIn(van, materiaalVan))
        return nietMee(u"het pad ligt buiten de materiaalmap");
    if (!Bestandssysteem::bestaat(van))
        return nietMee(u"het bestand ontbreekt");
    if (!Vreemdbestand::magMee(van, eigenMappen))
        return nietMee(u"het bestand hoort niet bij de stamboom");
    // An import stores full paths, also of files in the media folder. Those would keep pointing at the old folder.
    const QString naam = opgeslagenPad(van, materiaalVan);
    // The name is pasted behind the new folder as plain text, so the result is tested again before
    // anything is written.
    if (!Bestandssysteem::ligtIn(materiaalNaar + naam, materiaalNaar))
        return nietMee(u"het pad ligt buiten de materiaalmap");
    // The folder may hold another picture of that name.
    const QString naar = legNeer(van, materiaalNaar + naam);
    if (naar.isEmpty())
        return nietMee(metReden(u"het kopiëren is mislukt"_s));
    opSchijf.insert(naar);
    // The name comes from `naar` and not from `naam`, since the file may have been put down under
    // another name.
    return kopieen[opgeslagen] = opgeslagenPad(naar, materiaalNaar);
}

// A relation goes along when the partner on the other side was copied. An id that no partner link
// of this person carries gives false.
bool Kopie::isRelatieMee(std::uint32_t persoonId, std::uint32_t relatieId) const
{
    for (const ClsKoppelingRecord& koppeling : bron.koppelingenVan(persoonId))
        if (koppeling.typeGet() == ktPartner && koppeling.relatieId == relatieId)
            return gekopieerd.contains(koppeling.id2);
    return false;
}

void Kopie::kopieerMateriaal()
{
    for (const std::uint32_t id : volledig) {
        std::vector<ClsMateriaalHoofdvenster> toonbaar;
        bron.leesMateriaal(id, itemPersoon, toonbaar);
        std::vector<ClsMateriaalJoinRecord> koppelingen;
        bron.materiaalkoppelingen.leesKoppelingen(id, itemPersoon, koppelingen);
        // A link stays only when its item is among those that may be shown. In a tree for others
        // the link itself must be marked for publication too, so one item can go along with one
        // person and not with another.
        std::erase_if(koppelingen, [&](const ClsMateriaalJoinRecord& koppeling) {
            return (voorAnderen && !koppeling.publiceren) ||
                   std::none_of(toonbaar.begin(), toonbaar.end(),
                                [&](const ClsMateriaalRecord& item) { return item.id == koppeling.id2; });
        });
        for (ClsMateriaalJoinRecord& koppeling : koppelingen) {
            ClsMateriaalRecord item = bron.materiaallijst.geefKopie(koppeling.id2);
            if (koppeling.soort2 != itemMateriaal || item.id == 0)
                continue;
            const QString naam = kopieerBestand(bron.materiaalteksten.leesTekst(item.pad));
            if (naam.isEmpty())
                continue;
            // The path must be 0 here as well: the table has a row for it, and translating would
            // store the old path in the new tree.
            item.pad = item.omschrijving = 0; // the link has the description
            vertaalTeksten(Tekstdrager::materiaal, &item);
            item.id = item.pad = bewaarMateriaalpad(doel.materiaalteksten, naam);
            vertaalTeksten(Tekstdrager::materiaalkoppeling, &koppeling);
            const bool isVanRelatie = isRelatiegebeurtenis(koppeling.MateriaalGebeurtenis);
            const bool isVanFeit = koppeling.MateriaalGebeurtenis == fgFeit;
            // Facts have new ids, so the link follows them: with {5, 12} -> 3, a link of person 5
            // to fact 12 gets 3. When the fact or the partner of the relation stayed behind, the
            // link is hung on the person instead, so that it names nothing absent. Relation ids
            // are unchanged and need no lookup.
            if (const auto feit = feitIds.find({id, koppeling.GebeurtenisId}); isVanFeit && feit != feitIds.end()) {
                koppeling.GebeurtenisId = feit->second;
            } else if (isVanFeit || (isVanRelatie && !isRelatieMee(id, koppeling.GebeurtenisId))) {
                koppeling.MateriaalGebeurtenis = fgPersoon;
                koppeling.GebeurtenisId = id;
            }
            doel.voegMateriaalToe(id, itemPersoon, item, koppeling, false);
            stap();
        }
    }
}

// Every link stands in the index twice, each half with the order of its own person.
void Kopie::kopieerKoppelingen()
{
    // Both partners lead to the same relation; this set lets it be stored once.
    std::unordered_set<std::uint32_t> relaties;
    for (const std::uint32_t id : gekopieerd) {
        for (const ClsKoppelingRecord& koppeling : bron.koppelingenVan(id)) {
            // The other person's half passes the same test, so either both halves go along or
            // neither does.
            if (!gekopieerd.contains(koppeling.id2))
                continue;
            doel.koppelingen.voegIndexRecordToe(koppeling, ClsDatabase::vergelijkKoppelingrecords);
            stap();
            // The insertion stands last, so that an id is marked only when the link can lead to a
            // relation record.
            if (koppeling.typeGet() > ktPartner || koppeling.relatieId == 0 ||
                !relaties.insert(koppeling.relatieId).second)
                continue;
            ClsRelatieRecord relatie;
            bron.leesRelatie(koppeling.relatieId, koppeling.id1, koppeling.id2, relatie, true);
            if (relatie.relatieId == 0)
                continue;
            vertaalTeksten(Tekstdrager::relatie, &relatie);
            doel.voegRelatieToe(relatie, false);
        }
    }
}
} // namespace

bool kopieerNaarNieuweStamboom(const QString& pad, const QString& materiaalmap)
{
    ClsThread::stopAlle(ClsThread::Bereik::stamboom); // the properties are going to be those of both trees in turn
    ClsDatabase& bron = *Database;
    const NsEigenschappen::Waarden eigen = NsEigenschappen::waarden;
    const bool eigenBladwijzers = NsEigenschappen::bladwijzersGewijzigd;
    const QString eigenLog = Logboek::isOpen() ? Logboek::logbestandPad() : QString();
    // Making and opening the new tree puts its properties in place of these, and closing it closes the log.
    const auto terug = qScopeGuard([&] {
        // Locals are destroyed in reverse order, so this runs after `boom` and `klad` are gone.
        // The log can therefore be reopened here without the closing tree shutting it again.
        NsEigenschappen::vervang(eigen);
        NsEigenschappen::bladwijzersGewijzigd = eigenBladwijzers;
        if (!eigenLog.isEmpty())
            Logboek::openLogbestand(eigenLog);
        if (voortgangsvenster)
            voortgangsvenster->verberg();
    });
    const QString naar = materiaalmap.isEmpty() ? QString() : NsBestand::metScheider(materiaalmap);
    // It is made elsewhere: whatever ends this halfway leaves the tree that has this name, and no empty one.
    std::optional<Kladmap> klad(NsBestand::mapUitPad(pad) + kladKopie + u".kwsb"_s);
    const QString nieuw = klad->pad + NsBestand::bestandsnaamUitPad(pad);
    // This object only makes the file and is gone at the end of the condition, before the file is
    // opened below.
    if (!ClsDatabase(nieuw).nieuweStamboom({}))
        return false;
    auto boom = std::make_unique<ClsDatabase>(nieuw);
    ClsDatabase& doel = *boom;
    if (!doel.openStamboombestand(false))
        return false;
    // The records are collected in memory while they are added; the files go back to disk mode
    // just before saving.
    doel.zetBestandsmodus(ClsBestandbasis::inGeheugen, false);
    NsEigenschappen::vervang(eigen); // the paths of its media are read with its own folders

    if (voortgangsvenster) {
        const QString titel = ClsVertaler::vertaal(u"Bestand opslaan"_s);
        voortgangsvenster->zetTekst(titel);
        // An estimate: records that stay behind take no step, while a media item with three links
        // takes three.
        voortgangsvenster->zetMaximum(static_cast<int>(bron.personenlijst.aantal() + bron.feitenlijst.aantal() +
                                                       bron.materiaallijst.aantal() + bron.koppelingen.aantal()));
        voortgangsvenster->zetPositie(0);
        voortgangsvenster->toon(titel);
    }
    if (!naar.isEmpty())
        Bestandssysteem::maakMappen(naar); // where this fails, every file is reported
    Kopie kopie(bron, doel, eigen.Files, naar);
    {
        // The braces end the bulk change before the properties are replaced and the tree is saved.
        const Bulkwijziging bulk(doel);
        kopie.maak();
    }
    // Starts from fresh properties, so that the new tree takes over nothing of the open one but
    // the reference person, and that only if he was copied.
    NsEigenschappen::Waarden nieuwe;
    nieuwe.Files = naar;
    NsEigenschappen::vervang(nieuwe);
    if (kopie.heeft(eigen.Reference))
        NsEigenschappen::waarden.Reference = eigen.Reference;
    doel.zetBestandsmodus(ClsBestandbasis::opSchijf, true);
    // Counted now, because `doel` can't be used once `boom` is reset.
    const bool isLeeg = doel.personenlijst.aantal() == 0 && bron.personenlijst.aantal() > 0;
    if (!doel.bewaar())
        return false;
    // Closes the new tree before its file is moved. From here `doel` refers to nothing.
    boom.reset();
    AchtergeblevenWerkmap werkmap(pad);
    zetOpZijnPlaats(pad, nieuw);
    EigenMappen::kies(pad, naar);
    AchtergeblevenWerkmap::meld(werkmap.ruimOp());
    // The log was written beside the file in the scratch folder, so it is moved before `klad` is
    // given up.
    Logboek::verplaatsLogbestand(NsBestand::zonderExtensie(nieuw) + u".log"_s,
                                 NsBestand::zonderExtensie(pad) + u".log"_s);
    // The guard hides it too, but only after the messages below.
    if (voortgangsvenster)
        voortgangsvenster->verberg();
    if (isLeeg)
        toonInformatie(
            u"Er staat niemand in de nieuwe stamboom: het privacyfilter liet niemand door. Antwoord Nee op de "
            "vraag over dat filter om iedereen op te nemen."_s);
    klad.reset(); // before anybody looks what lies among the pictures
    // Uses only the sets that were collected; the reference to the new tree inside `kopie` is no
    // longer valid.
    kopie.meld(pad);
    return true;
}
