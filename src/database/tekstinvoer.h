#pragma once
#include "storage/clsBestandMetTekstrecords.h"

// Stores what the user typed over the text `vorige` and answers its id; raises as `bewaarInvoer` does. For most lists
// "jansen" and "Jansen" are one text: whoever types the other one over it corrects its capitals.
inline std::uint32_t bewaarGetypteTekst(ClsTekstlijst& lijst, const QString& text, std::uint32_t vorige)
{
    const std::uint32_t id = lijst.bewaarInvoer(text);
    if (id && id == vorige && lijst.leesTekst(id) != text)
        lijst.wijzigTekstrecord(text, true);
    return id;
}
