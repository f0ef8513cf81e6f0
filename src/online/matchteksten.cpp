#include "online/matchteksten.h"
#include "database/recordbestanden.h"
#include "services/clsVertaler.h"
#include "settings/nsInstellingen.h"
#include "settings/nsMyHeritage.h"

using namespace Qt::StringLiterals;

QString valueAddSoortTekst(unsigned soort)
{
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
    const QString verzoek =
        QString::fromLatin1(match.verzoekId, qsizetype(qstrnlen(match.verzoekId, sizeof match.verzoekId)));
    if (verzoek.isEmpty())
        return {};
    const auto& keuze = PreferencesOnlineServicesMyHeritage;
    QStringList statussen;
    if (keuze.MatchesPending || !(keuze.MatchesConfirmed || keuze.MatchesRejected))
        statussen += u"pending"_s;
    if (keuze.MatchesConfirmed)
        statussen += u"confirmed"_s;
    if (keuze.MatchesRejected)
        statussen += u"rejected"_s;
    const QStringList types = {u"all"_s, u"record_matches"_s, u"smart_matches"_s};
    return boom.matchUrls.leesTekst(match.geefUrlPrefixId()) + verzoek + u"&lang="_s + NsMyHeritage::taalcode() +
           u"&match_type="_s + types.value(int(keuze.Type)) + u"&match_status="_s + statussen.join(u',') +
           u"&minimal_match_confidence="_s + QString::number(int(keuze.MinimalConfidence));
}
