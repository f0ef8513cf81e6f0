#pragma once
#include "online/antwoordlezer.h"
#include "platform/clsThread.h"
#include "platform/webclient.h"
#include <QDateTime>

enum class Verzoeksoort { viaServer = -1, matches = 4, token = 5 };

// One request to a matching service: it waits as long as the rate limits ask, posts, and reads the answer.
// ClsOnlineMatching owns it. It works on copies and never reads the tree, so it may outlive both.
class ClsThreadVusko : public ClsThread
{
public:
    ClsThreadVusko(const QString& url, const QByteArray& inhoud, Verzoeksoort soort,
                   const ClsMyHeritageRateLimitingRecord& limieten, const ClsMyHeritageAccessToken& token);
    ~ClsThreadVusko() override { stopEnWacht(); }

    static void meldMaximumPogingen();

    // Asked on the main thread when the wait is over. That may have taken minutes, in which the user hid somebody.
    std::function<bool()> magNogGaan;

    // For OnTerminate.
    bool ingetrokken = false; // nothing was sent
    const Verzoeksoort soort;
    eOnlineServerStatus status = osOnline;
    Antwoordlezer::Resultaat resultaat;
    ClsMyHeritageRateLimitingRecord limieten; // as the server has announced them
    bool tokenGeweigerd = false;

private:
    void Execute() override;
    bool wachtOpRateLimit(); // false: asked to end
    void Run();
    void verwerkAntwoord(const QByteArray& antwoord);
    void leesRateLimits(const Webclient::Antwoord& antwoord);
    void leesRetryAfterMetJson(const Webclient::Antwoord& antwoord);
    void maakFoutResultaat();
    void verwerkHttpFout(const Webclient::Antwoord& antwoord);
    void meldFout(const QString& melding) const;
    void schrijfLog(const QString& text, const QByteArray& inhoudErvan = {}) const;
    QString zonderGeheimen(QString text) const;

    const QString url;
    const QByteArray inhoud;
    const ClsMyHeritageAccessToken token;
    const QStringList geheimen;
    const QDateTime gemaakt;
};
