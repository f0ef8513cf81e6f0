#include "database/schadeonderzoek.h"
#include "database/clsPersonenLijst.h"
#include "database/clsWerkmap.h"
#include "database/indexingangen.h"
#include "database/tekstvelden.h"
#include "platform/bestandssysteem.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "settings/nsKwistelFolder.h"
#include <QtEndian>
#include <cstring>

namespace
{
using namespace Qt::StringLiterals;

struct Telling {
    std::uint32_t aantal = 0, levend = 0;
    std::uint32_t hoogsteId = 0; // deleted records count too
    bool nullen = false;         // a live record without anything in it, and others behind it
    bool laatsteIsNul = false;   // that is what an interrupted write may leave
};

template <class T> std::uint32_t idVan(const T& record)
{
    if constexpr (std::is_same_v<T, ClsPersoonRecord>)
        return record.idGet();
    else if constexpr (std::is_same_v<T, ClsFeitRecord> || std::is_same_v<T, ClsMateriaalRecord>)
        return record.id;
    else
        return 0;
}

template <class T> Telling tel(ClsBestandMetDatarecords<T>& bestand)
{
    static constexpr char nullen[sizeof(T)] = {};
    Telling uit;
    uit.aantal = bestand.aantalLeesbaar();
    T record;
    for (std::uint32_t nummer = 0; nummer < uit.aantal; ++nummer) {
        uit.nullen = uit.nullen || uit.laatsteIsNul;
        const bool levend = bestand.leesRecordUitDataBestand(record, nummer) == lrLevend;
        uit.laatsteIsNul = levend && std::memcmp(static_cast<const void*>(&record), nullen, sizeof record) == 0;
        uit.levend += levend && !uit.laatsteIsNul;
        uit.hoogsteId = std::max(uit.hoogsteId, idVan(record));
    }
    return uit;
}

// The number of records that the entries speak of.
template <class Ingang> std::uint32_t genoemd(const ClsBestandMetIndexrecords<Ingang>& index)
{
    std::uint32_t uit = 0;
    for (const Ingang& ingang : index.leesAlle())
        uit = std::max(uit, ingang.recordnummer + 1);
    return uit;
}

template <class Ingang> bool heeftLegeIngang(const ClsBestandMetIndexrecords<Ingang>& index)
{
    static constexpr char nullen[sizeof(Ingang)] = {};
    const std::vector<Ingang> alle = index.leesAlle();
    return std::any_of(alle.begin(), alle.end(), [](const Ingang& ingang) {
        return std::memcmp(static_cast<const void*>(&ingang), nullen, sizeof ingang) == 0;
    });
}

template <class Ingang> Ingang laatste(const ClsBestandMetIndexrecords<Ingang>& index)
{
    return index.aantal() ? index[index.aantal() - 1] : Ingang();
}

template <class T> std::uint32_t hoogsteGekoppeld(const ClsBestandMetJoinrecords<T>& koppelingen, std::int32_t soort)
{
    std::uint32_t uit = 0;
    for (const T& koppeling : koppelingen.leesAlle())
        if (koppeling.soort1 == soort)
            uit = std::max(uit, koppeling.id1);
    return uit;
}

bool isLeeg(const ClsBestandbasis& bestand)
{
    return Bestandssysteem::grootte(bestand.bestandspad) == 0;
}

std::uint32_t aantalVerwijderd(ClsBestandbasis& bestand)
{
    auto* const data = dynamic_cast<ClsDatabestand*>(&bestand);
    return data && data->bestandsgrootte() >= sizeof(ClsBestandHeader) ? data->leesAantalVerwijderd() : 0;
}

// Bytes between two texts that belong to neither, and zeros inside a text. At the end they are what an interrupted
// write leaves.
bool heeftGaten(const QByteArray& bytes)
{
    bool gat = false, stuk = false;
    loopLangsTekstrecords(
        bytes,
        [&](std::uint32_t positie, const ClsTekstrecordKop& kop) {
            const QByteArrayView tekst = QByteArrayView(bytes).sliced(positie + sizeof kop, kop.lengte);
            constexpr qsizetype eindnul = sizeof(char16_t);
            bool heeftNul = false;
            for (qsizetype i = 0; i + 2 * eindnul <= tekst.size(); i += eindnul)
                heeftNul = heeftNul || (tekst[i] == 0 && tekst[i + 1] == 0);
            stuk = stuk || gat || (kop.id != 0 && heeftNul);
        },
        [&](std::uint32_t, const ClsTekstrecordKop&) { gat = true; });
    return stuk;
}

// The texts that were written last are gone, while records still name them.
bool mistTeksten(const ClsDatabase& boom, const ClsTekstlijst& lijst, eKwistelbestand soort)
{
    std::uint32_t hoogste = 0;
    loopLangsTekstvelden(boom, soort, [&](std::span<const Tekstveld* const> velden, void* record, std::uint32_t) {
        for (const Tekstveld* veld : velden)
            if (veld->geldtVoor(record))
                hoogste = std::max(hoogste, veld->plek.lees(record));
    });
    return hoogste != 0 && hoogste != ClsPersoonRecord::privacylabel && lijst.leesTekst(hoogste).isNull();
}

// Of the files that the program makes for this tree: see automatischeKopienaam.
QString laatsteVeiligheidskopie(const QString& stamboomnaam)
{
    const QString map = NsKwistelFolder::geefVeiligheidskopieFolder();
    std::optional<Bestandssysteem::Ingang> nieuwste;
    for (const Bestandssysteem::Ingang& ingang : Bestandssysteem::inhoudVanMap(map))
        if (!ingang.isMap && ingang.naam.startsWith(stamboomnaam + u'_', Qt::CaseInsensitive) &&
            ingang.naam.endsWith(u".kwx", Qt::CaseInsensitive) && (!nieuwste || ingang.gewijzigd > nieuwste->gewijzigd))
            nieuwste = ingang;
    return nieuwste ? map + nieuwste->naam : QString();
}
} // namespace

Schadeonderzoek::Schadeonderzoek(ClsDatabase& stamboom, ClsWerkmap& map, bool afgebroken)
    : boom(stamboom), isAfgebroken(afgebroken),
      keuring(afgebroken ? NsBestand::keurStamboom(boom.stamboompad) : std::nullopt), isGekeurd(map.gekeurd),
      beschadigd(map.beschadigd)
{
}

// ---- finding it

void Schadeonderzoek::zoek()
{
    if (isGekeurd)
        return;
    const std::set<eKwistelbestand> zoalsBewaard = vergelijkMetStamboombestand();
    zoekInRecords();
    zoekInKoppelingen();
    if (isAfgebroken) {
        zoekInTeksten(zoalsBewaard);
        zoekInAantekeningen();
    }
    for (const eKwistelbestand soort : zoalsBewaard)
        beschadigd.erase(soort);
}

// Answers the files that are as they were at the last save. An index or a link file with another number of entries
// bears the mark of changes; a data file may have grown, and has lost no record that lived then.
std::set<eKwistelbestand> Schadeonderzoek::vergelijkMetStamboombestand() const
{
    std::set<eKwistelbestand> gelijk;
    if (!keuring)
        return gelijk;
    for (const auto& [soort, bestand] : boom.bestanden) {
        const Keursom nu = Keursom::van(bestand->bestandspad);
        if (!keuring->sommen.empty() && keuring->sommen.at(soort) == nu) {
            gelijk.insert(soort);
            continue;
        }
        const std::uint32_t toen = keuring->groottes.at(soort);
        const Bestandsoort& dit = bestandsoort(soort);
        const auto records = [&](std::uint32_t grootte) {
            constexpr std::uint32_t kop = sizeof(ClsBestandHeader);
            return (std::max(grootte, kop) - kop) / std::uint32_t(dit.lengte);
        };
        bool goed = nu.grootte > 0 || toen == 0;
        if (dit.familie == Bestandsfamilie::data) {
            const std::uint32_t weg = keuring->verwijderd.at(soort);
            const bool isGepakt = nu.grootte > 0 && aantalVerwijderd(*bestand) < weg;
            goed = goed && (isGepakt || records(nu.grootte) + weg >= records(toen));
        } else if (dit.lengte)
            goed = goed && (bestand->gewijzigd || records(nu.grootte) == records(toen));
        else if (dit.familie == Bestandsfamilie::aantekeningen)
            goed = goed && (bestand->gewijzigd || nu.grootte == toen);
        if (!goed)
            beschadigd.insert(soort);
    }
    return gelijk;
}

void Schadeonderzoek::zoekInRecords()
{
    voorElkeIndex(boom, [this](auto& bestand, const auto& index) {
        const Telling telling = tel(bestand);
        const std::uint32_t onderweg = isAfgebroken; // what was being written then
        if (telling.nullen || genoemd(index) > telling.aantal - telling.laatsteIsNul + onderweg)
            beschadigd.insert(bestand.bestandsoort);
        if (heeftLegeIngang(index))
            beschadigd.insert(index.bestandsoort);
    });
    const Telling personen = tel(boom.personen), feiten = tel(boom.feiten), media = tel(boom.materiaal);
    const std::uint32_t hoogste = std::max({laatste(boom.koppelingen).id1, laatste(boom.geboorteIndex).persoonId,
                                            laatste(boom.overlijdenIndex).persoonId});
    // What earlier versions left of a deleted person doesn't count: the tree record knows how many there were.
    if (personen.nullen ||
        (hoogste > personen.hoogsteId && (isAfgebroken || boom.header.persoonsaantal > personen.levend)))
        beschadigd.insert(kbPersoon);
    if (feiten.nullen || (isAfgebroken && hoogsteGekoppeld(boom.feitkoppelingen, itemFeit) > feiten.hoogsteId))
        beschadigd.insert(kbFeit);
    if (media.nullen || (isAfgebroken && hoogsteGekoppeld(boom.materiaalkoppelingen, itemMateriaal) > media.hoogsteId))
        beschadigd.insert(kbMateriaal);
}

// A file that was never written, while there is something to link. One record may have been on its way.
void Schadeonderzoek::zoekInKoppelingen()
{
    if (heeftLegeIngang(boom.koppelingen) || (isLeeg(boom.koppelingen) && tel(boom.relaties).levend > 1))
        beschadigd.insert(kbKoppelingenIndex);
    if (heeftLegeIngang(boom.feitkoppelingen) || (isLeeg(boom.feitkoppelingen) && boom.feitenlijst.aantal() > 1))
        beschadigd.insert(kbFeitKoppelingen);
    if (heeftLegeIngang(boom.materiaalkoppelingen) ||
        (isLeeg(boom.materiaalkoppelingen) && boom.materiaallijst.aantal() > 1))
        beschadigd.insert(kbMateriaalKoppelingen);
    if (heeftLegeIngang(boom.groepkoppelingen))
        beschadigd.insert(kbGroepKoppelingen);
}

void Schadeonderzoek::zoekInTeksten(const std::set<eKwistelbestand>& zoalsBewaard)
{
    for (const auto& [soort, bestand] : boom.bestanden) {
        if (bestandsoort(soort).familie != Bestandsfamilie::tekst || zoalsBewaard.contains(soort))
            continue;
        ClsTekstlijst& lijst = boom.tekstlijst(soort);
        if (heeftGaten(lijst.inhoud()) || mistTeksten(boom, lijst, soort))
            beschadigd.insert(soort);
    }
}

void Schadeonderzoek::zoekInAantekeningen()
{
    const QString pad = boom.aantekeningNodes.bestandspad;
    Aantekeningenboom notities;
    ClsBestandMetAantekeningNoderecords lezer(&notities);
    lezer.bestandspad = pad;
    try {
        lezer.Load();
        const QByteArray bytes = Bestandssysteem::inhoudVanBestand(pad);
        const std::size_t aantal = bytes.isEmpty() ? 0 : qFromLittleEndian<quint32>(bytes.constData());
        std::uint32_t hoogste = 0;
        for (const AantekeningNode& notitie : notities)
            hoogste = std::max(hoogste, notitie.tekstId);
        if (hoogste != 0 && boom.aantekeningen.leesTekst(hoogste).isNull())
            beschadigd.insert(kbAantekening);
        if (aantal <= notities.size() && (!bytes.isEmpty() || boom.aantekeningen.aantal() <= 1))
            return;
    } catch (const Exception&) { // it ends inside a note
    }
    beschadigd.insert(kbAantekeningNodes);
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
    return keuring && keuring->personen > 0;
}

// ---- telling it

QString Schadeonderzoek::melding() const
{
    if (beschadigd.empty())
        return {};
    QStringList namen;
    for (const eKwistelbestand soort : beschadigd)
        namen << boom.bestanden.at(soort)->weergavenaam;
    namen.removeDuplicates();
    QString uit = vertaald(u"Een deel van de gegevens is beschadigd of ontbreekt: "_s) + namen.join(u", ") + u'.';
    const std::uint32_t toen = boom.header.persoonsaantal, nu = std::uint32_t(boom.personenlijst.aantalPersonen());
    if (beschadigd.contains(kbPersoon) && nu < toen)
        uit += u' ' + vertaald(u"Personen in de stamboom: "_s) + QString::number(toen) + vertaald(u", gelezen: "_s) +
               QString::number(nu) + u'.';
    return uit;
}

QString Schadeonderzoek::laatsteKopie(const QString& stamboomnaam)
{
    const QString pad = laatsteVeiligheidskopie(stamboomnaam);
    return pad.isEmpty() ? QString() : u"\r\n\r\n"_s + vertaald(u"De laatste veiligheidskopie: "_s) + pad;
}
