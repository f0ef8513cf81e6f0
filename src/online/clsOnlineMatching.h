#pragma once
#include "online/clsOnlineWachtrij.h"
#include "online/clsThreadVusko.h"
#include "services/threadOndersteuning.h"
#include <QObject>

// Sends the queued requests one at a time and takes in their answers: directly to MyHeritage with a token from the
// maker's server, or all through that server. The main window owns one and calls its step when the program is idle.
// For the main thread only. Token and rate limits outlive the open tree.
class ClsOnlineMatching : public QObject
{
    Q_OBJECT
public:
    ClsOnlineMatching();

    void onlineDienstenInstellen(); // applies the settings, to the open tree too
    void afbreken();                // the tree is about to be closed
    void pauzeer(bool aan);
    // Drops every stored result of the open tree, and switches matching with MyHeritage off.
    void verwijderOnlineResultaten();

    void verwerkOnlineVerzoek(); // starts the first request of the queue, when one may go now
    const ClsThread* lopendVerzoek() const { return thread.worker(); } // null between two requests

    ClsOnlineWachtrij wachtrij;
    ClsMyHeritageAccessToken token;
    ClsMyHeritageRateLimitingRecord limieten;
    // The owner says here that the tree may not change now. An answer is then dropped and asked for again later.
    std::function<bool()> isBezet;

Q_SIGNALS:
    // A request for this person has started or ended; 0 when the whole queue has changed.
    void bijgewerkt(std::uint32_t persoonId);

private:
    bool magSchrijven() const;
    void bepaalStatus();
    bool magGaan() const;
    ClsVuskoEntry* volgendVerzoek();
    void verstuurVolgende(bool meld);
    void onlineVerzoekDirect(ClsVuskoEntry& verzoek);
    void onlineVerzoekViaServer(ClsVuskoEntry& verzoek);
    void vraagAccessTokenAan(ClsVuskoEntry& verzoek);
    void vraagMatchesAan(ClsVuskoEntry& verzoek);
    QByteArray envelop(int berichttype, std::uint32_t persoonId, const QByteArray& json) const;
    void start(ClsVuskoEntry& verzoek, const QString& url, const QByteArray& inhoud, Verzoeksoort soort);
    void antwoordOntvangen(const ClsThreadVusko& afzender, std::uint64_t aankomst);
    void accessTokenOntvangen(const ClsThreadVusko& afzender);
    void matchesOntvangen(const ClsThreadVusko& afzender, const ClsVuskoEntry& verzoek);
    void stopVerzoek();

    ThreadOndersteuning thread;
    bool gepauzeerd = false;
};
