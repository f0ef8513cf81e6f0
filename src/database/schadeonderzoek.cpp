#include "database/schadeonderzoek.h"
#include "database/clsPersonenLijst.h"
#include "database/clsWerkmap.h"
#include "database/indexingangen.h"
#include "database/tekstvelden.h"
#include "platform/diagnose.h"
#include "platform/latervast.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/eigenmap.h"
#include "services/logboek.h"
#include "services/nsBestand.h"
#include "settings/nsKwistelFolder.h"
#include "storage/archiefindeling.h"
#include "storage/nsInpakken.h"
#include <QRegularExpression>
#include <QScopeGuard>

namespace
{
using namespace Qt::StringLiterals;

// How many entries of a record file other files name, and how many of those it can't give.
struct Telling {
    std::size_t genoemd = 0, ontbreekt = 0;
};
using Tellingen = std::map<eKwistelbestand, Telling>;
using Ids = std::vector<std::uint32_t>;

constexpr std::size_t onderweg = 1; // what one interrupted change may leave missing
constexpr std::size_t deel = 4;     // trees of before the checksums have some dirt, but never one in so many

template <class T> std::uint32_t idVan(const T& record)
{
    if constexpr (requires { record.idGet(); })
        return record.idGet();
    else if constexpr (requires { record.relatieId; })
        return record.relatieId;
    else if constexpr (requires { record.groepId; })
        return record.groepId;
    else
        return record.persoonId;
}

// The id of each record, by its number. A deleted record keeps its own: it was not lost.
template <class T> Ids idsIn(ClsBestandMetDatarecords<T>& bestand, bool ookVerwijderde)
{
    Ids uit(bestand.aantalLeesbaar());
    T record;
    for (std::uint32_t nummer = 0; nummer < uit.size(); ++nummer)
        if (const auto gelezen = bestand.leesRecordUitDataBestand(record, nummer);
            gelezen == lrLevend || (gelezen == lrVerwijderd && ookVerwijderde))
            uit[nummer] = idVan(record);
    return uit;
}

template <class Lijst> Ids idsVan(const Lijst& lijst)
{
    Ids uit;
    for (const auto* record : lijst)
        uit.push_back(record->idGet());
    return uit;
}

Telling vergelijk(Ids genoemd, Ids gegeven)
{
    std::sort(genoemd.begin(), genoemd.end());
    genoemd.erase(std::unique(genoemd.begin(), genoemd.end()), genoemd.end());
    std::erase(genoemd, 0u); // nobody
    std::sort(gegeven.begin(), gegeven.end());
    Ids ontbreekt;
    std::set_difference(genoemd.begin(), genoemd.end(), gegeven.begin(), gegeven.end(), std::back_inserter(ontbreekt));
    return {genoemd.size(), ontbreekt.size()};
}

Telling telTeksten(ClsTekstlijst& lijst, const Ids& genoemd)
{
    Ids aanwezig, heel;
    loopLangsTekstrecords(
        lijst.inhoud(),
        [&](std::uint32_t, const ClsTekstrecordKop& kop) {
            if (kop.id == 0)
                return;
            aanwezig.push_back(kop.id);
            constexpr qsizetype speling = 8; // behind the text; zeros that came in its place are more
            if (lijst.leesTekst(kop.id).size() * 2 + speling >= qsizetype(kop.lengte))
                heel.push_back(kop.id);
        },
        [](std::uint32_t, const ClsTekstrecordKop&) {});
    if (aanwezig.empty()) // the next text would be that of everybody who names one
        return {genoemd.size(), genoemd.size()};
    Telling uit = vergelijk(genoemd, heel);
    if (heel.size() < aanwezig.size() && uit.ontbreekt > vergelijk(genoemd, std::move(aanwezig)).ontbreekt)
        uit.ontbreekt += onderweg; // a text is whole on disk before a record names it
    return uit;
}

using Item = std::pair<std::int32_t, std::uint32_t>; // kind and id

// `isLaatste`: of the last save. Its deleted records may have been cleaned up since, while something still names them.
Tellingen tel(const ClsDatabase& boom, bool isLaatste)
{
    Tellingen uit;
    std::map<std::int32_t, Ids> items; // by kind, as other files name them
    Ids partners;
    voorElkeIndex(boom, [&](auto& bestand, const auto& index) {
        const Ids ids = idsIn(bestand, !isLaatste);
        const auto ingangen = index.leesAlle();
        Telling &records = uit[bestand.bestandsoort], &zelf = uit[index.bestandsoort];
        for (const auto& ingang : ingangen) {
            const std::uint32_t id = idVan(ingang);
            Telling& telling = id == 0 ? zelf : records;
            ++telling.genoemd;
            telling.ontbreekt += id == 0 || ingang.recordnummer >= ids.size() || ids[ingang.recordnummer] != id;
            if constexpr (requires { ingang.persoon1; })
                partners.insert(partners.end(), {ingang.persoon1, ingang.persoon2});
            else if constexpr (requires { ingang.persoonId; })
                items[itemPersoon].push_back(id);
        }
        zelf.genoemd += ids.size();
        if (ids.size() > ingangen.size())
            zelf.ontbreekt += ontbrekendeIngangen(boom, bestand, ingangen).size();
    });

    // Each link stands in its file twice, once from each end; and `namen` are the items that must have one. After a
    // deletion that was cut off, all that one person had may be without.
    const auto telKoppelingen = [&](const auto& bestand, std::int32_t soort, Ids namen) {
        std::size_t heen = 0, terug = 0, leeg = 0, vanDeze = 0, vanEenPersoon = 0;
        Item vorige;
        Ids gekoppeld;
        for (const auto& koppeling : bestand.leesAlle()) {
            Item een(itemPersoon, koppeling.id1), ander(itemPersoon, koppeling.id2);
            if constexpr (requires { koppeling.soort1; })
                een.first = koppeling.soort1, ander.first = koppeling.soort2;
            ++(een.second == 0 ? leeg : een < ander ? heen : terug);
            vanDeze = een == vorige ? vanDeze + 1 : 1; // the file is sorted by them
            vorige = een;
            if (isLaatste && een.first == itemPersoon)
                vanEenPersoon = std::max(vanEenPersoon, vanDeze);
            items[een.first].push_back(een.second);
            if (een.first == soort)
                gekoppeld.push_back(een.second);
        }
        const Telling zonder = vergelijk(std::move(namen), std::move(gekoppeld));
        const std::size_t half = std::max(heen, terug) - std::min(heen, terug) + leeg + vanEenPersoon;
        uit[bestand.bestandsoort] = {std::max(heen, terug) + leeg + zonder.genoemd, half + zonder.ontbreekt};
    };
    std::erase_if(partners, [&](std::uint32_t id) { return !boom.personenlijst.bevat(id); });
    telKoppelingen(boom.koppelingen, itemPersoon, partners);
    telKoppelingen(boom.feitkoppelingen, itemFeit, idsVan(boom.feitenlijst));
    telKoppelingen(boom.materiaalkoppelingen, itemMateriaal, idsVan(boom.materiaallijst));
    std::vector<ClsConditie> condities;
    boom.leesCondities(0, condities);
    Ids groepen; // that were composed of persons
    for (const ClsConditie& conditie : condities)
        if (conditie.soortGet() == csPersoon)
            groepen.push_back(conditie.groepIdGet());
    telKoppelingen(boom.groepkoppelingen, itemGroep, std::move(groepen));
    uit[kbPersoon] = vergelijk(items[itemPersoon], idsIn(boom.personen, !isLaatste));
    uit[kbFeit] = vergelijk(items[itemFeit], idsIn(boom.feiten, !isLaatste));
    uit[kbMateriaal] = vergelijk(items[itemMateriaal], idsIn(boom.materiaal, !isLaatste));

    std::map<eKwistelbestand, Ids> teksten;
    loopLangsTekstvelden(boom, {}, [&](std::span<const Tekstveld* const> velden, void* record, std::uint32_t) {
        for (const Tekstveld* veld : velden)
            if (const std::uint32_t id = veld->geldtVoor(record) ? veld->plek.lees(record) : 0;
                id != 0 && id != ClsPersoonRecord::privacylabel)
                teksten[veld->lijst].push_back(id);
    });
    bool isLeesbaar =
        Bestandssysteem::grootte(boom.aantekeningNodes.bestandspad) > 0 || boom.aantekeningen.aantal() <= onderweg;
    try {
        std::set<std::uint32_t> ids;
        boom.aantekeningNodes.tekstSet(ids);
        teksten[kbAantekening].assign(ids.begin(), ids.end());
    } catch (const Exception&) {
        isLeesbaar = false;
    }
    for (const auto& [soort, ids] : teksten)
        uit[soort] = telTeksten(boom.tekstlijst(soort), ids);
    const std::size_t notities = isLeesbaar ? 0 : onderweg + 1; // this file is always replaced as a whole
    uit[kbAantekeningNodes] = {notities, notities};
    return uit;
}

// The same of the tree as it was last saved. Nothing when that can't be read.
std::optional<Tellingen> telLaatstBewaarde(const ClsDatabase& boom)
{
    const QString klad = boom.werkmap + u"/bewaard"_s;
    Eigenmap::verwijder(klad); // of a start that was cut off
    const auto opruimen = qScopeGuard([&] { Eigenmap::verwijder(klad); });
    const LaterVast nooit({klad}); // nothing of it is kept
    try {
        ClsDatabase laatste(klad + u'/' + boom.naam + u".kwsb"_s);
        laatste.basispad = klad + u'/' + boom.naam;
        if (!Eigenmap::maak(klad) || !NsBestand::pakStamboomUit(laatste.header, boom.stamboompad, boom.naam, klad))
            return {};
        laatste.zetBestandsnamen();
        for (const auto& [soort, bestand] : laatste.bestanden)
            if (auto* const index = dynamic_cast<ClsIndexbestand*>(bestand); index && !index->leesIndexbestand())
                return {};
        laatste.vulMateriaallijst();
        laatste.vulFeitenlijst();
        laatste.vulPersonenlijst(nullptr);
        return tel(laatste, true);
    } catch (const std::exception& fout) {
        Diagnose::uitzondering(u"telLaatstBewaarde"_s, fout);
        return {};
    }
}
} // namespace

Schadeonderzoek::Schadeonderzoek(ClsDatabase& stamboom, ClsWerkmap& map, bool afgebroken)
    : boom(stamboom), isAfgebroken(afgebroken), isGekeurd(map.gekeurd), beschadigd(map.beschadigd)
{
}

// ---- finding it

void Schadeonderzoek::zoek()
{
    if (isGekeurd)
        return;
    herbouwIndexen(); // what is known to be damaged names nothing
    const Tellingen nu = tel(boom, false);
    if (std::none_of(nu.begin(), nu.end(), [](const auto& t) { return t.second.ontbreekt > onderweg; }))
        return;
    const std::optional<Tellingen> laatste = isAfgebroken ? telLaatstBewaarde(boom) : std::nullopt;
    Tellingen toen = laatste.value_or(Tellingen());
    const std::size_t gelezen = std::size_t(boom.personenlijst.aantalPersonen());
    for (auto [soort, telling] : nu) {
        // Earlier versions left much of a deleted person. The tree record knows how many persons there were.
        if (soort == kbPersoon && !laatste)
            telling.ontbreekt =
                std::min(telling.ontbreekt, std::max<std::size_t>(boom.header.persoonsaantal, gelezen) - gelezen);
        if (telling.ontbreekt > toen[soort].ontbreekt + onderweg &&
            (laatste || telling.ontbreekt * deel > telling.genoemd))
            beschadigd.insert(soort);
    }
}

// ---- mending it

bool Schadeonderzoek::volgtUitRecords(eKwistelbestand index)
{
    return bestandsoort(index).familie == Bestandsfamilie::index && index != kbKoppelingenIndex;
}

void Schadeonderzoek::herbouwIndexen()
{
    voorElkeIndex(boom, [this]<class Ingang>(auto& bestand, ClsBestandMetIndexrecords<Ingang>& index) {
        const bool isStuk = beschadigd.contains(index.bestandsoort);
        if (!isStuk && (index.aantal() > 0 || bestand.aantalLeesbaar() == 0))
            return;
        const auto ingangen = ontbrekendeIngangen(boom, bestand, std::vector<Ingang>());
        if ((!isStuk && ingangen.empty()) || !index.vervangAlle(ingangen))
            return;
        beschadigd.erase(index.bestandsoort);
        Logboek::schrijfLogregel(index.weergavenaam + u": opnieuw gemaakt uit %1 records"_s.arg(ingangen.size()));
    });
}

bool Schadeonderzoek::kanTerugNaarStamboombestand() const
{
    const auto keuring = isAfgebroken ? NsBestand::keurStamboom(boom.stamboompad) : std::nullopt;
    return keuring && keuring->personen > 0;
}

// ---- telling it

QString Schadeonderzoek::melding() const
{
    if (beschadigd.empty())
        return {};
    QStringList namen;
    for (const eKwistelbestand soort : beschadigd)
        namen << (soort == kbEigenschappen ? vertaald(u"Eigenschappen"_s) : boom.bestanden.at(soort)->weergavenaam);
    namen.removeDuplicates();
    QString uit = vertaald(u"Een deel van de gegevens is beschadigd of ontbreekt: "_s) + namen.join(u", ") + u'.';
    const std::uint32_t toen = boom.header.persoonsaantal, nu = std::uint32_t(boom.personenlijst.aantalPersonen());
    if (beschadigd.contains(kbPersoon) && nu < toen)
        uit += u' ' + vertaald(u"Personen in de stamboom: "_s) + QString::number(toen) + vertaald(u", gelezen: "_s) +
               QString::number(nu) + u'.';
    return uit;
}

// Of the backups that the program makes for this tree (see automatischeKopienaam), and the user under its name.
QString Schadeonderzoek::laatsteKopie(const ClsDatabase& boom)
{
    const QString map = NsKwistelFolder::geefVeiligheidskopieFolder();
    const QRegularExpression vanDeze(u'^' + QRegularExpression::escape(boom.naam) + u"(_\\d+[b-z]?)?\\.kwx$"_s,
                                     QRegularExpression::CaseInsensitiveOption);
    Bestandssysteem::Ingang nieuwste;
    for (const Bestandssysteem::Ingang& ingang : Bestandssysteem::leesbareInhoud(map))
        if (!ingang.isMap && vanDeze.match(ingang.naam).hasMatch() &&
            (nieuwste.naam.isEmpty() || ingang.gewijzigd > nieuwste.gewijzigd) &&
            Archiefindeling::stamboomIn(map + ingang.naam) == Archiefindeling::stamboomVan(boom.header))
            nieuwste = ingang;
    return nieuwste.naam.isEmpty() ? QString()
                                   : u"\r\n\r\n"_s + vertaald(u"De laatste veiligheidskopie: "_s) + map + nieuwste.naam;
}
