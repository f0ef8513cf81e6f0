#pragma once
#include "database/records/clsMatchRecord.h"
#include "dates/clsDatumEnTijd.h"
#include <QStringList>
#include <functional>
#include <vector>

// The values that the parts of online matching hand to each other. They are copied, never shared between threads.

// The outcome of one request, and the state of the program's online matching (`onlineServerStatus`).
enum eOnlineServerStatus : int {
    osOnline = 0,
    osWachten = 1,
    osOffline = 2, // also while the user has paused the matching
    osUitgeschakeld = 3,
    osFoutToken = 4,
    osFoutVerzoek = 5,
    osOnbekendeFout = 6
};
bool onlineLigtStil(); // offline or switched off: nothing is queued or sent
// Requests need the command-line switch as well as both settings. Stored results are shown without the switch too.
bool onlineVerzoekenToegestaan();

enum eOnlineReden : int {
    orControle = 1, // queue only when something makes a request due
    orNieuw = 2,
    orGewijzigd = 3,
    orVerlopen = 4,
    orInstellingen = 5,
    orGeforceerd = 6
};

// What a queued person is to the person whose change caused the request.
enum eOnlineSoort : int { ovZelf = 0, ovPartner = 1, ovOuder = 2, ovKind = 3, ovGevraagd = 4, ovBroerOfZus = 6 };

enum eMatchType : int { mtAlleMatches = 0, mtRecordMatches = 1, mtSmartMatches = 2 };

constexpr int dienstMyHeritage = 1; // the second key word of every stored result
constexpr int serverfout = 500;     // the error code of a result that stands in for one the server could not give

// The match settings of this moment.
QString matchTypeTekst();          // empty for a type that the service does not know
QStringList matchStatussen();      // "pending", "confirmed", "rejected"
std::uint32_t matchInstellingen(); // as a match record stores them

struct ClsMyHeritageRateLimitingRecord {
    int window = 60; // seconds
    int limit = 30;
    int remaining = 30;
    int retryAfter = 0; // seconds

    qint64 wachttijd() const; // before the next request, in seconds
};

// Kept in memory only.
class ClsMyHeritageAccessToken
{
public:
    static constexpr int maximumPogingen = 5;

    bool isGeldig() const; // for at least another half hour
    bool zetToken(ClsDatumEnTijd verloopt);
    void zetTekst(const QString& nieuw) { text = nieuw; }
    QString geefToken() const { return isGeldig() ? text : QString(); }
    ClsDatumEnTijd vervalstempel() const { return verloop; }
    int pogingen() const { return aantalPogingen; }
    void verhoogPogingen() { ++aantalPogingen; }
    void wisPogingen() { aantalPogingen = 0; }

private:
    QString text;
    ClsDatumEnTijd verloop{0u, 0u};
    int aantalPogingen = 0;
};

// All that one answer said.
struct ClsMyHeritageMatchCompleteRecord {
    ClsMyHeritageAccessToken token;
    ClsMyHeritageMatchRecord match;
    std::vector<ClsMyHeritageValueAddRecord> valueAdds;
    QString link;
    int foutcode = 0;
    QString foutomschrijving;
    int retryAfter = 0;
};

QString geefVerzoekId(const ClsMyHeritageMatchRecord& match);
ClsDatumEnTijd geefStempelGewijzigd(const ClsMyHeritageMatchRecord& match);
ClsDatumEnTijd geefStempelNieuw(const ClsMyHeritageMatchRecord& match);
// Marks a result as set now, and as due for renewal after this time.
void stempelMatch(ClsMyHeritageMatchRecord& match, int dagen, std::int16_t uren, std::int16_t minuten);

// A line for the monitor window, from any thread. It is dropped while the monitor is off.
void voegMonitorregelToe(const QString& text, bool metTijd = true);
void zetMonitorvenster(std::function<void(const QString&)> venster); // called on the main thread
