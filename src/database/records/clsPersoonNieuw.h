#pragma once
#include "database/records/clsPersoon.h"

// What travels into and out of the link dialog when a person is added or linked.
struct ClsPersoonNieuw {
    std::int32_t rol = 0;    // link type to the current person; -1: a person on its own
    std::uint32_t soort = 0; // relation form of a partner, else the parent kind
    bool overleden = false;
    bool levenloos = false;
    bool nieuw = false; // a person is to be made, not chosen
    ClsPersoon persoon;
};
