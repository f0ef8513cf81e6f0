#pragma once
#include "database/records/clsPersoon.h"

class ClsDatabase;

// Somebody who is to be linked: in the tree already, or new. Whoever is new is stored, and gets his id, when every
// question about the link has been answered: nobody is left in the tree without his family.
struct TeKoppelen {
    TeKoppelen(std::uint32_t id) : id(id) {}
    TeKoppelen(ClsPersoon& persoon) : id(persoon.idGet()), nieuw(id ? nullptr : &persoon) {}
    std::uint32_t id;
    ClsPersoon* nieuw = nullptr;
};

// A parent for a child (`voegOuderToe`), or a child for a parent. `partnerrij`: of the parent's partners, the one whose
// child it may be too. False: refused. The user has been told, and nothing has changed.
bool koppelOuderEnKind(ClsDatabase& boom, const TeKoppelen& wieOuder, std::uint32_t andereOuderId, int partnerrij,
                       const TeKoppelen& wieKind, int soort, bool voegOuderToe);
