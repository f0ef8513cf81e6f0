#include "database/recordbestanden.h"
#include "maintenance/clsThreadBestandherstel.h"
#include "platform/diagnose.h"
#include "services/nsKwistel.h"

using namespace Qt::StringLiterals;

namespace
{
using Kop = ClsTekstrecordKop;

// In the order of the run, with the word for the log.
constexpr std::pair<eKwistelbestand, const char16_t*> tekstlijsten[] = {
    {kbCode, u"Code"},
    {kbAchternaam, u"Achternaam"},
    {kbTussenvoegsel, u"tussenvoegsel"},
    {kbVoornaam, u"Voornaam"},
    {kbStraat, u"Straat"},
    {kbPlaats, u"Plaats"},
    {kbLand, u"Land"},
    {kbBeroep, u"Beroep"},
    {kbReligie, u"Religie"},
    {kbBron, u"Bron"},
    {kbRedenScheiding, u"Reden"},
    {kbOorzaakOverlijden, u"Oorzaak"},
    {kbMateriaalTekst, u"Opmerking"},
    {kbUitzoeken, u"Uitzoeken"},
    {kbNotitie, u"Notitie"},
    {kbHeerlijkheid, u"Heerlijkheid"},
    {kbOnderscheiding, u"Onderscheiding"},
    {kbPredikaat, u"Predikaat"},
    {kbTitel, u"Titel"},
    {kbOpleiding, u"Opleiding"},
    {kbFunctie, u"Functie"},
    {kbVermeld, u"Vermeld"},
    {kbCategorie, u"Categorie"},
    {kbGroepTekst, u"Groepsnaam"},
    {kbMyHeritageMatchUrlPrefix, u"MyHeritage URL prefix"},
    {kbAantekening, u"Aantekeningen"}};

// Calls `schade` once for each damaged stretch.
void loopLangs(const QByteArray& bytes, const Tekstrecordbezoek& record, const std::function<void()>& schade)
{
    std::optional<std::uint32_t> vorige;
    loopLangsTekstrecords(bytes, record, [&](std::uint32_t positie, const Kop&) {
        if (std::exchange(vorige, positie) != positie - 1)
            schade();
    });
}
} // namespace

void ClsThreadBestandherstel::herstelTeksten()
{
    for (const auto& [soort, woord] : tekstlijsten) {
        log(u"Bestandsherstel teksten: bestand "_s + QString::fromUtf16(woord) + u'.');
        herstelTekstbestand(boom.tekstlijst(soort));
        syncVoortgangTotaal();
        if (moetStoppen())
            return;
    }
}

std::set<std::uint32_t> ClsThreadBestandherstel::leesGebruikteTekstIds(const ClsTekstlijst& lijst) const
{
    std::set<std::uint32_t> gebruikt = boom.verzamelGebruikteTekstIds(lijst.bestandsoort);
    if (lijst.bestandsoort == kbMateriaalTekst) {
        // A media item keeps the id of its first path when its file moves. Only ids at the end of a list are given out
        // again: while the highest of them stays, no new file can be taken for an item that is there already.
        std::uint32_t hoogste = 0;
        ClsMateriaalRecord item;
        for (std::uint32_t nummer = 0, aantal = boom.materiaal.aantalLeesbaar(); nummer < aantal; ++nummer)
            if (boom.materiaal.leesRecordUitDataBestand(item, nummer) == 1)
                hoogste = std::max(hoogste, item.id);
        if (gebruikt.upper_bound(hoogste) == gebruikt.end())
            gebruikt.insert(hoogste);
    }
    return gebruikt;
}

void ClsThreadBestandherstel::meldCorrupt(const ClsTekstlijst& lijst) const
{
    if (diagnosemodus)
        log(lijst.weergavenaam + u": bestand corrupt (herstellen)"_s);
}

void ClsThreadBestandherstel::herstelTekstbestand(ClsTekstlijst& lijst)
{
    const std::uint32_t aantal = lijst.aantal();
    const QByteArray bytes = lijst.inhoud();
    beginStap(lijst.weergavenaam, std::size_t(bytes.size()));
    const std::set<std::uint32_t> gebruikt = aantal ? leesGebruikteTekstIds(lijst) : std::set<std::uint32_t>();
    std::set<std::uint32_t> ongebruikt;
    std::uint32_t verwijderd = 0;
    const auto bekijk = [&](std::uint32_t positie, const Kop& kop) {
        syncVoortgangBestand(positie + sizeof kop + kop.lengte);
        if (kop.id != 0 && (gebruikt.contains(kop.id) || lijst.isGekoppeldAanGebruikteTekst(kop.id, gebruikt)))
            return;
        ++verwijderd;
        if (kop.id != 0)
            ongebruikt.insert(kop.id);
    };
    loopLangs(bytes, bekijk, [&] {
        meldCorrupt(lijst);
        verwijderd = aantal; // all waste, so that a pack drops the stretch
    });

    if (!moetStoppen() && moetPacken(lijst.weergavenaam, verwijderd, aantal) && !moetStoppen())
        PackTxtFile(lijst, bytes, ongebruikt);
}

// The unused texts go with the pack itself: deleting them one by one first would write to the file for each.
void ClsThreadBestandherstel::PackTxtFile(ClsTekstlijst& lijst, const QByteArray& bytes,
                                          const std::set<std::uint32_t>& ongebruikt)
{
    QByteArray gepakt;
    gepakt.reserve(bytes.size());
    const auto neem = [&](std::uint32_t positie, Kop kop) {
        if (diagnosemodus)
            log(lijst.weergavenaam +
                QString::asprintf(": pack [magickey %08X] [positie %u] [lengte %zu (tekst %u)] [id %u]", kop.magickey,
                                  positie, sizeof kop + kop.lengte, kop.lengte, kop.id));
        if (kop.id == 0 || ongebruikt.contains(kop.id))
            return;
        const auto eerste = lijst.isHoofdlettergevoelig() ? Kop::eersteMetHoofdletters : Kop::eersteZonderHoofdletters;
        kop.magickey = gepakt.isEmpty() ? eerste : Kop::volgende;
        if (ongebruikt.contains(kop.sorteerId))
            kop.sorteerId = 0; // that id may be given out again
        gepakt.append(reinterpret_cast<const char*>(&kop), sizeof kop);
        gepakt.append(bytes.constData() + positie + sizeof kop, kop.lengte);
    };
    loopLangs(bytes, neem, [&] { meldCorrupt(lijst); });
    if (stopGevraagd())
        return;
    try {
        lijst.vervangInhoud(gepakt);
    } catch (const std::exception& fout) {
        Diagnose::uitzondering(u"ClsThreadBestandherstel::PackTxtFile"_s, fout);
        throw;
    }
    for (const std::uint32_t id : ongebruikt) // not the text: the log goes along with every backup
        logHersteld(u"Tekst (%1) verwijderd (wordt niet meer gebruikt)."_s.arg(id));
    if (uitgebreidLoggen)
        log(lijst.weergavenaam + (lijst.gewijzigd ? u": dirty true"_s : u": dirty false"_s));
}
