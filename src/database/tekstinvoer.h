#pragma once
#include "database/clsDatabase.h"
#include "storage/clsBestandMetTekstrecords.h"

// Stores what the user typed over the text `vorige` and answers its id; raises as `bewaarInvoer` does. For most lists
// "jansen" and "Jansen" are one text: whoever types the other one over it corrects its capitals, and a slip that nobody
// uses any more gives way.
inline std::uint32_t bewaarGetypteTekst(ClsDatabase& boom, eKwistelbestand soort, const QString& text,
                                        std::uint32_t vorige)
{
    ClsTekstlijst& lijst = boom.tekstlijst(soort);
    const std::uint32_t id = lijst.bewaarInvoer(text);
    if (id && lijst.leesTekst(id) != text && (id == vorige || !boom.verzamelGebruikteTekstIds(soort).contains(id)))
        lijst.wijzigTekstrecord(text, true);
    return id;
}
