/*
 * Turns a stored match result into a text for the user and into a web address, and opens that
 * address. The text comes from the person's record and the facts stored with it; the address joins
 * a stored prefix, the request id and the present settings. Opening a page also notes the person
 * in the queue, which asks for that person again later.
 */
#include "online/matchteksten.h"
#include "database/recordbestanden.h"
#include "online/clsOnlineWachtrij.h"
#include "platform/buitenwereld.h"
#include "services/clsVertaler.h"
#include "settings/nsInstellingen.h"
#include "settings/nsMyHeritage.h"

using namespace Qt::StringLiterals;

QString valueAddSoortTekst(unsigned soort)
{
    // The place in this list is the code, so the order is fixed and a new name belongs at the end.
    // Code 3 gives Geboortedatum; 18, or a negative number turned unsigned, gives Onbekend.
    static const char* const namen[] = {"Onbekend",
                                        "Vader",
                                        "Moeder",
                                        "Geboortedatum",
                                        "Geboorteplaats",
                                        "Overlijdensdatum",
                                        "Overlijdensplaats",
                                        "Begraafplaats",
                                        "Verhaal",
                                        "Persoonlijke foto",
                                        "Extra foto",
                                        "Middelste naam",
                                        "Beroep",
                                        "Residentie",
                                        "Opleiding",
                                        "Broer/zus",
                                        "Echtgeno(o)t(e)",
                                        "Kind"};
    return ClsVertaler::vertaal(QLatin1String(namen[soort < std::size(namen) ? soort : 0]));
}

QString onlineZoekresultaatUrl(const ClsDatabase& boom, const ClsMyHeritageMatchRecord& match)
{
    const QString verzoek = geefVerzoekId(match);
    // Without a request id there is no page. The empty address is then refused by isWebadres().
    if (verzoek.isEmpty())
        return {};
    const QString statussen = matchStatussen().join(u',');
    // The id follows the prefix directly, so the prefix must end where the id belongs. Without a
    // chosen status, pending is filled in, so that the parameter is not left empty.
    return boom.matchUrls.leesTekst(match.geefUrlPrefixId()) + verzoek + u"&lang="_s +
           NsMyHeritage::geefMyHeritageTaalcode() + u"&match_type="_s + matchTypeTekst() + u"&match_status="_s +
           (statussen.isEmpty() ? u"pending"_s : statussen) + u"&minimal_match_confidence="_s +
           QString::number(int(PreferencesOnlineServicesMyHeritage.MinimalConfidence));
}

QString onlineZoekresultaatTekst(const ClsDatabase& boom, std::uint32_t persoonId, bool metKop)
{
    const ClsPersoon persoon = boom.geefPersoon(persoonId);
    // An error goes before all else, and its message comes without the heading, even with metKop.
    if (persoon.heeftOnlineFout())
        return ClsVertaler::vertaal(u"Door een fout kon er geen overeenkomst gevonden worden."_s);
    QString text = metKop ? ClsVertaler::vertaal(u"Online zoekresultaat"_s) + u" (Ctrl+Alt+F)\r\n\r\n"_s : QString();
    if (persoon.geefOnlineMatchstatus() == 0)
        return text;
    const ClsMyHeritageMatchRecord match = boom.leesMatchRecord(persoonId, dienstMyHeritage);
    QString nieuw, aanvulling;
    // Modifier 0 puts a fact under Nieuw, another value under Aanvulling. Within both groups the
    // record matches come first. Each fact begins with its own line break, which leaves the label
    // alone on its line.
    for (const eMatchType type : {mtRecordMatches, mtSmartMatches})
        for (const ClsMyHeritageValueAddRecord& gegeven : boom.leesValueAdds(match, type))
            (gegeven.geefModifier() == 0 ? nieuw : aanvulling) +=
                u"\r\n"_s + valueAddSoortTekst(gegeven.geefSoort()) +
                (type == mtRecordMatches ? u" (Record Match) "_s : u" (Smart Match™) "_s);
    if (!nieuw.isEmpty())
        text += ClsVertaler::vertaal(u"Nieuw"_s) + u": "_s + nieuw + u"\r\n\r\n"_s;
    if (!aanvulling.isEmpty())
        text += ClsVertaler::vertaal(u"Aanvulling"_s) + u": "_s + aanvulling;
    return text;
}

bool isWebadres(const QUrl& adres)
{
    // QUrl gives the scheme in lowercase, so an address in capitals passes too.
    return (adres.scheme() == u"https" || adres.scheme() == u"http") && !adres.host().isEmpty();
}

void openOnlineZoekresultaat(const ClsDatabase& boom, const ClsMyHeritageMatchRecord& match)
{
    // The cast gives null for a tree without a queue or with another kind of queue; the page is
    // then opened without being remembered.
    if (auto* wachtrij = dynamic_cast<ClsOnlineWachtrij*>(boom.onlineWachtrij))
        wachtrij->onthoudGeopendePagina(match.persoonId);
    // The address begins with a text from a server, or from a tree that somebody sent.
    if (const QUrl adres(onlineZoekresultaatUrl(boom, match)); isWebadres(adres))
        buitenwereld().open(adres);
}
