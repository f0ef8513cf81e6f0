#pragma once
#include "database/records/clsMateriaalRecord.h"
#include <QString>
#include <cstdint>
#include <vector>

class ClsPersoonHoofdvenster;
struct ClsMateriaalHoofdvenster;

// The events of a person that one of his media items can belong to. For the main thread.

struct Fotogebeurtenis {
    QString omschrijving; // translated
    std::uint32_t soort;
    std::uint32_t id; // of the person, the relation or the fact
    bool operator==(const Fotogebeurtenis&) const = default;
};

std::vector<Fotogebeurtenis> fotoGebeurtenissen(const ClsPersoonHoofdvenster& persoon);
// The position of the item's event among them; -1 when it is not there.
int zoekFotoGebeurtenis(const std::vector<Fotogebeurtenis>& gebeurtenissen, const ClsMateriaalHoofdvenster& item);
// Moves items whose event no longer exists to the event that contains it, in the tree and in the model.
void herstelFotoGebeurtenissen(ClsPersoonHoofdvenster& persoon);
