#pragma once
#include <cstdint>

// Where the open tree reports persons whose data changed, so that they can be matched online.
class IOnlineWachtrij
{
public:
    virtual ~IOnlineWachtrij() = default;
    // `reden`: 1 check, 2 new, 3 changed, 6 forced; `soort`: what the person is to the one who changed (0 itself,
    // 1 partner, 2 parent, 3 child, 6 brother or sister). True when the request was queued.
    virtual bool voegToe(std::uint32_t persoonId, int reden, int soort, bool forceer) = 0;
    // The person and after it the parents, partners, children, brothers and sisters.
    virtual void voegToeMetFamilie(std::uint32_t persoonId, int reden, bool forceer) = 0;
    virtual std::uint32_t positie(std::uint32_t persoonId) const = 0; // from 1; 0 when absent
};
