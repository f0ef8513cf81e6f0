#pragma once
#include "database/onlineWachtrij.h"
#include "database/records/clsMatchRecord.h"
#include "dates/clsDatumEnTijd.h"
#include "services/nsKwistel.h"
#include <QStringList>
#include <functional>
#include <vector>

// The values that the parts of online matching hand to each other. They are copied, never shared between threads.

bool onlineLigtStil(); // offline or switched off: nothing is queued or sent
// Requests need the command-line switch as well as both settings, and servers that the user named: no family data goes
// to an address that he didn't give. Stored results are shown without all that.
bool onlineVerzoekenToegestaan();

enum eMatchType : int { mtAlleMatches = 0, mtRecordMatches = 1, mtSmartMatches = 2 };

constexpr int serverfout = 500; // the error code of a result that stands in for one the server could not give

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
