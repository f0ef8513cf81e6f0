#include "reports/standaardsjablonen.h"
#include "platform/bestandssysteem.h"
#include "services/nsBestand.h"
#include "settings/nsKwistelFolder.h"
#include <QCryptographicHash>
#include <QDirIterator>

using namespace Qt::StringLiterals;

namespace
{
// A line for each version of each file that the program has written: its checksum, a blank and its name.
const QString registernaam = u".geleverd"_s;

std::optional<QByteArray> lees(const QString& pad)
{
    QFile bestand(pad);
    return bestand.open(QIODevice::ReadOnly) ? std::optional(bestand.readAll()) : std::nullopt;
}

QByteArray registerregel(const QString& naam, const QByteArray& inhoud)
{
    return QCryptographicHash::hash(inhoud, QCryptographicHash::Sha256).toHex() + ' ' + naam.toUtf8() + '\n';
}
} // namespace

void plaatsStandaardsjablonen(const QString& bron)
{
    const QString map = NsKwistelFolder::geefSjablonenFolder();
    const QByteArray eerder = lees(map + registernaam).value_or(QByteArray());
    QByteArray geleverd = eerder;
    std::vector<std::pair<QString, QByteArray>> teSchrijven;
    for (QDirIterator i(bron, QDir::Files, QDirIterator::Subdirectories); i.hasNext();) {
        const QString naam = QDir(bron).relativeFilePath(i.next()), doel = Bestandssysteem::zoekBestand(map + naam);
        const QByteArray nieuw = lees(i.filePath()).value();
        const std::optional<QByteArray> huidig = lees(doel);
        if (!Bestandssysteem::bestaat(doel) ||
            (huidig && *huidig != nieuw && eerder.contains(registerregel(naam, *huidig))))
            teSchrijven.emplace_back(doel, nieuw);
        if (const QByteArray regel = registerregel(naam, nieuw); !geleverd.contains(regel))
            geleverd += regel;
    }
    // The register goes first: a start that is cut short then leaves no file that looks like the user's.
    if (geleverd != eerder)
        teSchrijven.emplace(teSchrijven.begin(), map + registernaam, geleverd);
    for (const auto& [doel, inhoud] : teSchrijven) {
        Bestandssysteem::maakMappen(NsBestand::mapUitPad(doel));
        Bestandssysteem::vervangBestand(doel, inhoud);
    }
}
