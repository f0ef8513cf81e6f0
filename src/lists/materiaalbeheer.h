#pragma once
#include "database/nsEigenschappen.h"
#include <QString>
#include <cstdint>
#include <functional>

class ClsDatabase;

// What the user does to media: linking files to a person, ordering, describing and publishing them. Positions are those
// in the person's list of media, whose order values are always left numbered from 0. For the main thread; a function
// that answers false has told the user why, unless he declined himself.
namespace Materiaalbeheer
{
enum Kopieermodus { maakKopie = 1, verplaats = 4 }; // for a file outside the media folder

// A tree that came from another computer names a media folder that isn't there. When one of that name lies beside the
// tree and holds its pictures, the tree gets that one and the user is told. So does a copy of a tree, whose folder is
// still there, when the user refused that one and all its pictures lie beside the tree too.
// True when the tree has another folder now.
bool volgVerhuisdeMap(ClsDatabase& boom);
// The tree has got another media folder. Files that are stored with their whole path, as an import does, go along when
// they are no longer in the old one and stand in the same place in the new one.
void neemMeeUit(ClsDatabase& boom, const NsEigenschappen::Waarden& vorige);
// Gives each file the stored path that `nieuw` answers for its present one; empty leaves it. False: not all are
// written.
bool wijzigPaden(ClsDatabase& boom, const std::function<QString(const QString&)>& nieuw);

// False: the tree has pictures in its media folder, which is gone. The disk that holds it may be away: made anew, it
// would hide new files or put them in the wrong place.
bool isMateriaalmapBruikbaar(const ClsDatabase& boom);
bool ligtInMateriaalmap(const QString& pad);
bool koppelBestand(ClsDatabase& boom, std::uint32_t persoonId, int positie, const QString& pad, Kopieermodus modus);
void ontkoppelBestand(ClsDatabase& boom, std::uint32_t persoonId, std::uint32_t materiaalId);
void verplaatsNaar(ClsDatabase& boom, std::uint32_t persoonId, int van, int naar);

// The values of one link. An item is public when all its links are, and shares the description of its only link. The
// descriptions raise TekstNietOpgeslagen.
bool zetOmschrijving(ClsDatabase& boom, std::uint32_t persoonId, std::uint32_t materiaalId, const QString& text);
bool zetPubliceren(ClsDatabase& boom, std::uint32_t persoonId, std::uint32_t materiaalId, bool waarde);
bool zetGebeurtenis(ClsDatabase& boom, std::uint32_t persoonId, std::uint32_t materiaalId, std::uint32_t soort,
                    std::uint32_t gebeurtenisId);

// The values of the item itself.
bool zetItemomschrijving(ClsDatabase& boom, std::uint32_t materiaalId, const QString& text);
void zetItemPubliceren(ClsDatabase& boom, std::uint32_t materiaalId, bool waarde); // with all its links
} // namespace Materiaalbeheer
