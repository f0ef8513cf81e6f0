/*
 * Brings the template folder up to date with the files under the source folder, keeping their
 * relative paths. The first pass compares contents and gathers what must be written; the second
 * writes it, after the delivery list has been saved. What the list knows decides whether a file
 * that differs may be replaced.
 */
#include "reports/standaardsjablonen.h"
#include "platform/bestandssysteem.h"
#include "services/leverlijst.h"
#include "services/nsBestand.h"
#include "settings/nsKwistelFolder.h"
#include <QDirIterator>

using namespace Qt::StringLiterals;

namespace
{
std::optional<QByteArray> lees(const QString& pad)
{
    QFile bestand(pad);
    return bestand.open(QIODevice::ReadOnly) ? std::optional(bestand.readAll()) : std::nullopt;
}
} // namespace

void plaatsStandaardsjablonen(const QString& bron)
{
    const QString map = NsKwistelFolder::geefSjablonenFolder();
    Leverlijst geleverd(map);
    std::vector<std::pair<QString, QByteArray>> teSchrijven;
    for (QDirIterator i(bron, QDir::Files, QDirIterator::Subdirectories); i.hasNext();) {
        const QString naam = QDir(bron).relativeFilePath(i.next()), doel = Bestandssysteem::zoekBestand(map + naam);
        const QByteArray nieuw = lees(i.filePath()).value();
        const std::optional<QByteArray> huidig = lees(doel);
        // A file that exists but can't be read leaves `huidig` without a value and is passed over.
        // One that already equals the new content isn't written again.
        if (!Bestandssysteem::bestaat(doel) || (huidig && *huidig != nieuw && geleverd.heeft(naam, *huidig)))
            teSchrijven.emplace_back(doel, nieuw);
        geleverd.neemOp(naam, nieuw);
    }
    // The list goes first: a start that is cut short then leaves no file that looks like the user's.
    if (!teSchrijven.empty())
        Bestandssysteem::maakMappen(map);
    geleverd.bewaar();
    for (const auto& [doel, inhoud] : teSchrijven) {
        Bestandssysteem::maakMappen(NsBestand::mapUitPad(doel));
        Bestandssysteem::vervangBestand(doel, inhoud);
    }
}
