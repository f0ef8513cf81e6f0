#pragma once
#include <QString>
#include <QStringList>
#include <cstdint>

// Files and folders as the program's logic sees them: deleting and attributes with their log lines, paths taken apart,
// walks over folders. Deleting a folder: eigenmap.h. Reading text files: nsTekstbestand.h; shortcuts: nsLink.h; the
// files of a tree and their in-use tests: storage/nsDeelbestanden.h; the folder dialog: vensters/kiesMap.h. Whole-file
// work without a log line, such as replacing a file in one step, is in platform/bestandssysteem.h.
//
// Paths in memory have "/"; texts that come from trees, settings and templates may have "\". Everything here takes both
// and adds the one that the path uses already.
namespace NsBestand
{
// Attributes: 0x80 normal, 0x01 read-only, 0x20 archive, 0x02 hidden. Setting replaces all of them; a path that does
// not exist counts as done. Both write a line to the log while detailed logging is on.
bool verwijderBestand(const QString& pad);
bool zetBestandsattribuut(const QString& pad, unsigned attributen);

bool kopieerBestand(const QString& bron, const QString& doel, bool nietOverschrijven);
bool hernoemBestand(const QString& oud, const QString& nieuw); // refuses an existing target
std::int64_t bestandsgrootte(const QString& pad);              // 0 when missing; raises when it cannot be opened
std::int64_t vrijeSchijfruimte(const QString& pad);            // -1 when it cannot be told
bool bestandInGebruik(const QString& pad);

// Paths taken apart.
QString naarBackslash(const QString& pad); // for texts that are stored
QString bestandsnaamUitPad(const QString& pad);
QString mapUitPad(const QString& pad);        // with its closing separator
QString extensieUitPad(const QString& pad);   // with its dot
QString zonderExtensie(const QString& text);  // cut at the last dot of the whole text
QString bovenliggendeMap(const QString& pad); // with its closing separator; empty when there is none
QString volledigPad(const QString& pad);      // a path without a root is put behind the current folder
QString metScheider(const QString& map);      // closing separator added when missing
QString zonderScheider(const QString& map);   // closing separator dropped, except that of a root
QString vrijeNaam(const QString& pad);        // the path itself, or "a_2.jpg" when "a.jpg" is taken

// Walks over a folder and everything below it. Those that answer a bool stop at the first failure.
bool zetAttribuutRecursief(const QString& map, unsigned attributen); // a file's path: that file only
bool kopieerMap(const QString& bron, const QString& doel);
bool bestandInGebruikInMap(const QString& map);

// Tests of names and contents.
bool padLengteGeldig(const QString& stamboompad);
bool isGeldigeBestandsnaam(const QString& pad);
bool isAfbeelding(const QString& pad);
bool isGeanimeerdeGif(const QString& pad);
bool isZipBestand(const QString& pad); // raises when it cannot be opened

// Why a file could not be opened, translated. `omschrijving` is its display name; `map` the folder that backup and
// synchronisation tools should leave alone. Both may be empty. `fout`: the error number of the system, when it is
// known.
QString foutmeldingBestandOpenen(const QString& pad, const QString& omschrijving, const QString& map, int fout = 0);
} // namespace NsBestand
