#pragma once
#include "database/onlineWachtrij.h"
#include "online/onlineGegevens.h"
#include <deque>
#include <map>

class ClsDatabase;

// One request. Its text is written anew when it is sent, because the tree may have changed in the meantime.
struct ClsVuskoEntry {
    std::uint32_t persoonId = 0;
    bool inBehandeling = false;
    int soort = ovZelf;
    std::uint32_t volgnummer = 0; // shared by a person and the family that was queued with it
    ClsDatumEnTijd stempel;
    int reden = 0;
    QString omschrijving;
    QByteArray verzoekTekst;
    QString vingerafdruk;       // of that text; the id of the request
    std::uint64_t aankomst = 0; // tells entries apart; it rises through the queue
};

// The persons of one tree who wait for their match request, in order of arrival. ClsOnlineMatching owns it and sends
// them. For the main thread only. Finding a person is quick however long it is, because lists ask it for every row.
class ClsOnlineWachtrij : public IOnlineWachtrij
{
public:
    ~ClsOnlineWachtrij() override { koppel(nullptr); }
    void koppel(ClsDatabase* stamboom); // the open tree, or null; another tree begins with an empty queue
    ClsDatabase* stamboom() const;      // null once that tree has been closed

    bool voegToe(std::uint32_t persoonId, int reden, int soort, bool forceer) override;
    void voegToeMetFamilie(std::uint32_t persoonId, int reden, bool forceer) override;
    std::uint32_t positie(std::uint32_t persoonId) const override;
    // Writes the text of a request from the tree as it is now. False: this person may not, or not any more, be sent.
    bool schrijfTekst(ClsVuskoEntry& verzoek) const;
    bool isActueel(const ClsVuskoEntry& verzoek) const; // it would still get the same text

    std::size_t aantal() const { return rij.size(); }
    ClsVuskoEntry* eerste() { return rij.empty() ? nullptr : &rij.front(); }
    ClsVuskoEntry* zoek(std::uint64_t aankomst); // null when it has left the queue
    void verwijder(std::uint64_t aankomst);
    bool verwijderPersoon(std::uint32_t persoonId); // true when it was queued
    void leeg();

    // A person whose match page was opened is asked for again when the user comes back from the browser.
    void onthoudGeopendePagina(std::uint32_t persoonId) { geopendeResultaatpaginas.push_back(persoonId); }
    void vraagGeopendePaginasOpnieuw();

private:
    bool staatOpen() const;
    bool berekenOnlineVerzoek(ClsVuskoEntry& verzoek, int reden, bool forceer); // false: no request is needed
    std::size_t plaatsVan(std::uint64_t aankomst) const;
    bool voegToeAanVerzameling(std::uint32_t persoonId, int reden, int soort, bool forceer);

    ClsDatabase* boom = nullptr;
    std::deque<ClsVuskoEntry> rij;
    std::multimap<std::uint32_t, std::uint64_t> aankomsten; // by person, the earliest first
    std::uint64_t laatsteAankomst = 0;
    std::uint32_t onlineVerzoeknummer = 1;
    std::vector<std::uint32_t> geopendeResultaatpaginas;
};
