#pragma once
#include "storage/bestandsoorten.h"
#include <QString>
#include <functional>
#include <memory>
#include <optional>
#include <set>

class IVoortgang;
struct ClsDatabaseHeader;

// A tree has two forms: one tree file, and, while it is open, a work folder with the per-tree INI file and the 48
// record files. These two operations lead from one to the other, on the main thread.
namespace NsBestand
{
// What packing takes from the open tree.
struct Inpakgegevens {
    ClsDatabaseHeader& record; // gets the program's version and the number of persons
    std::uint32_t aantalPersonen = 0;
    std::function<std::uint32_t(eKwistelbestand)> grootteVan; // what each record file says of its own size
    // It is saved under its own name: the marks of unsaved changes go. A copy elsewhere leaves them.
    bool isEigenBestand = true;
    QString eigenschappen = {}; // the INI file, when it is not the one among the record files
    // Not for files of which nobody knows that they are whole: with checksums they would pass for it.
    bool metKeursommen = true;
    // Gets the path of the new file, which is whole and about to take the place of `doel`.
    std::function<void(const QString&)> voorVervangen = {};
};

// Packs the files of the tree `naam` in the folder `bron` into the tree file `doel`, which is replaced in one step:
// there is always a complete one. Save files that are held in memory first. False: `doel` is as it was and the user has
// been told why. A tree whose INI file cannot be read raises.
bool pakStamboomIn(const Inpakgegevens& stamboom, const QString& bron, const QString& naam, const QString& doel);

// Unpacks the tree file `bron` into the existing folder `doel`, where the files get the name `naam`, and fills
// `record`. False: not complete; the log tells why, the user has not been told. A file that ends inside a length
// raises.
struct Uitpakverslag {
    bool gekeurd = false; // it says what its record files should be; those of earlier versions don't
    std::set<eKwistelbestand> beschadigd;
    QByteArray vingerafdruk; // as below
    QString fout;            // why it was not complete
};
bool pakStamboomUit(ClsDatabaseHeader& record, const QString& bron, const QString& naam, const QString& doel,
                    Uitpakverslag* verslag = nullptr);

// The names in a tree file, in which "file" stands for the tree. The checksums are the last part; who unpacks the tree
// without knowing them gets one file more, and who saves it then leaves them out.
constexpr quint32 langsteNaam = 259;
inline const QString keursomnaam = QStringLiteral("file.som");
std::optional<eKwistelbestand> soortVanOpgeslagenNaam(const QString& naam); // nothing for other files

// The small window that shows the work, made anew for each run. The program puts one here; without it nothing is shown.
using Inpakvenster = std::function<std::unique_ptr<IVoortgang>(const QString& titel)>;
void zetInpakvenster(Inpakvenster maker);

// Tells one tree file from another by all that follows the tree record, which changes at every close. Empty when the
// file can't be read or its parts don't add up.
QByteArray vingerafdruk(const QString& pad);
} // namespace NsBestand
