#pragma once
#include <cstdint>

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

// Where the open tree reports persons whose data changed, so that they can be matched online.
class IOnlineWachtrij
{
public:
    virtual ~IOnlineWachtrij() = default;
    // `reden` is an eOnlineReden, `soort` an eOnlineSoort. True when the request was queued.
    virtual bool voegToe(std::uint32_t persoonId, int reden, int soort, bool forceer) = 0;
    // The person and after it the parents, partners, children, brothers and sisters.
    virtual void voegToeMetFamilie(std::uint32_t persoonId, int reden, bool forceer) = 0;
    virtual std::uint32_t positie(std::uint32_t persoonId) const = 0; // from 1; 0 when absent
};
