/*
 * Answers from the present settings and the server state whether online matching may run and what
 * it asks for, and does the arithmetic for waiting times, expiry and record stamps. The settings
 * are read anew at each call, so a change counts at once. The one piece of state kept here is the
 * function that receives monitor lines, which is called through opHoofdthread whichever thread a
 * line comes from.
 */
#include "online/onlineGegevens.h"
#include "platform/clsThread.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"

using namespace Qt::StringLiterals;

namespace
{
std::function<void(const QString&)> monitorvenster;
}

bool onlineLigtStil()
{
    return onlineServerStatus == osOffline || onlineServerStatus == osUitgeschakeld;
}

bool onlineVerzoekenToegestaan()
{
    const auto& adressen = NsProgrammaSettings::WebAddress;
    // Direct calls need two addresses, the other route only that of the local service.
    const bool heeftAdres = PreferencesOnlineServicesMyHeritage.CallMyHeritageFromKwistel
                                ? !adressen.Program.isEmpty() && !adressen.MyHeritage.isEmpty()
                                : !adressen.LocalService.isEmpty();
    return onlineSchakelaar && PreferencesOnlineServices.UseOnlineServices && PreferencesOnlineServices.UseMyHeritage &&
           heeftAdres;
}

QString matchTypeTekst()
{
    return QStringList{u"all"_s, u"record_matches"_s, u"smart_matches"_s}.value(
        int(PreferencesOnlineServicesMyHeritage.Type));
}

QStringList matchStatussen()
{
    const auto& keuze = PreferencesOnlineServicesMyHeritage;
    QStringList statussen;
    if (keuze.MatchesPending)
        statussen += u"pending"_s;
    if (keuze.MatchesConfirmed)
        statussen += u"confirmed"_s;
    if (keuze.MatchesRejected)
        statussen += u"rejected"_s;
    return statussen;
}

std::uint32_t matchInstellingen()
{
    const auto& keuze = PreferencesOnlineServicesMyHeritage;
    const int statussen =
        (keuze.MatchesPending ? 4 : 0) | (keuze.MatchesConfirmed ? 2 : 0) | (keuze.MatchesRejected ? 1 : 0);
    // Bits 0-1 hold the type, 2-4 the statuses and 5-11 the confidence. Type 2, pending and
    // confirmed, confidence 80: 2 | 6 << 2 | 80 << 5 = 2586.
    return std::uint32_t((int(keuze.Type) & 0x3) | statussen << 2 | (int(keuze.MinimalConfidence) & 0x7F) << 5);
}

qint64 ClsMyHeritageRateLimitingRecord::wachttijd() const
{
    // Spreads the remaining requests over the window: 60 seconds with 30 left gives 2. With 0 left
    // the divisor is 1, so the wait is the whole window.
    return qint64(retryAfter) + window / std::max(remaining, 1);
}

bool ClsMyHeritageAccessToken::isGeldig() const
{
    constexpr std::int16_t margeInMinuten = 30;
    ClsDatumEnTijd grens = verloop;
    grens.telTijdOp(0, -margeInMinuten, 0, 0);
    // A token that expires at 12:00 counts as valid until 11:30; one without a date does not count
    // at all.
    return !verloop.datum.isLeeg() && ClsDatumEnTijd().vergelijk(grens) < 0;
}

bool ClsMyHeritageAccessToken::zetToken(ClsDatumEnTijd verloopt)
{
    verloop = verloopt;
    return isGeldig();
}

QString geefVerzoekId(const ClsMyHeritageMatchRecord& match)
{
    // An id that fills the whole field has no closing zero, so the field size bounds the length.
    return QString::fromLatin1(match.verzoekId, qsizetype(qstrnlen(match.verzoekId, sizeof match.verzoekId)));
}

ClsDatumEnTijd geefStempelGewijzigd(const ClsMyHeritageMatchRecord& match)
{
    return {match.wijzigingsdatum, match.wijzigingstijd};
}

ClsDatumEnTijd geefStempelNieuw(const ClsMyHeritageMatchRecord& match)
{
    return {match.vernieuwdatum, match.vernieuwtijd};
}

void stempelMatch(ClsMyHeritageMatchRecord& match, int dagen, std::int16_t uren, std::int16_t minuten)
{
    ClsDatumEnTijd stempel;
    match.wijzigingsdatum = stempel.datum.waarde();
    match.wijzigingstijd = stempel.tijd.waarde();
    // The same clock reading moves on, so the two stamps differ by exactly the given time.
    stempel.telDagenOp(dagen);
    stempel.telTijdOp(uren, minuten, 0, 0);
    match.vernieuwdatum = stempel.datum.waarde();
    match.vernieuwtijd = stempel.tijd.waarde();
}

void voegMonitorregelToe(const QString& text, bool metTijd)
{
    if (!myHeritageMonitor || text.isEmpty())
        return;
    opHoofdthread([&] {
        if (monitorvenster)
            monitorvenster(metTijd ? ClsTijd().tijdNaarTekst(tfHonderdsten) + u" -> "_s + text : text);
    });
}

void zetMonitorvenster(std::function<void(const QString&)> venster)
{
    monitorvenster = std::move(venster);
}
