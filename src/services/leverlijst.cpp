/*
 * Keeps SHA-256 checksums by file name for one folder, and deletes a file there only while its
 * content still matches the list. The constructor reads the list into `regels` and `opgeslagen`;
 * later changes go into `regels` alone, so the list on disk stays as it was until bewaar is
 * called. isOngewijzigd lets isBinnen check a name before it opens the file, and verwijder rests
 * on that answer.
 */
#include "leverlijst.h"
#include "nsBestand.h"
#include "platform/bestandssysteem.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include <QCryptographicHash>

using namespace Qt::StringLiterals;

namespace
{
// Each line of the file is a checksum, a blank and a name.
QByteArray somVan(const QByteArray& inhoud)
{
    return QCryptographicHash::hash(inhoud, QCryptographicHash::Sha256).toHex();
}

QByteArray somVanBestand(const QString& pad)
{
    Bestandsstroom bron(pad, Bestandsstroom::lezen);
    QCryptographicHash som(QCryptographicHash::Sha256);
    // One byte more than the file, so that an empty file still gets a buffer, and at most 1 MiB: a
    // large file is summed in pieces.
    QByteArray blok(std::min<qint64>(bron.grootte() + 1, 1 << 20), Qt::Uninitialized);
    for (qint64 n; (n = bron.lees(blok.data(), blok.size())) > 0;)
        som.addData({blok.constData(), n});
    return som.result().toHex();
}

// The list may have come with a folder of somebody else.
bool isBinnen(const QString& map, const QString& naam)
{
    return !naam.isEmpty() && !naam.startsWith(u'/') && !naam.split(u'/').contains(u".."_s) &&
           !Bestandssysteem::isKoppeling(map + naam) && Bestandssysteem::ligtIn(map + naam, map);
}
} // namespace

Leverlijst::Leverlijst(const QString& gegeven, const QString& naam)
    : map(NsBestand::metScheider(Bestandssysteem::metSchuineStrepen(gegeven))),
      pad(map + u".geleverd"_s + (naam.isEmpty() ? QString() : u'-' + naam))
{
    if (!Bestandssysteem::bestaat(pad) || Bestandssysteem::isKoppeling(pad))
        return;
    // Only the first blank divides, so "ab12 mijn foto.jpg" gives the name "mijn foto.jpg". The
    // empty piece behind the last line end has no blank and is skipped.
    for (const QByteArray& regel : Bestandssysteem::inhoudVanBestand(pad).split('\n'))
        if (const qsizetype blank = regel.indexOf(' '); blank > 0)
            regels[QString::fromUtf8(regel.mid(blank + 1))].insert(regel.left(blank));
    opgeslagen = regels;
}

void Leverlijst::neemOp(const QString& naam, const QByteArray& inhoud)
{
    regels[naam].insert(somVan(inhoud));
}

void Leverlijst::neemOp(const QString& naam)
{
    regels[naam].insert(somVanBestand(map + naam));
}

bool Leverlijst::heeft(const QString& naam, const QByteArray& inhoud) const
{
    const auto regel = regels.find(naam);
    return regel != regels.end() && regel->second.contains(somVan(inhoud));
}

bool Leverlijst::isOngewijzigd(const QString& naam) const
{
    const auto regel = regels.find(naam);
    if (regel == regels.end() || !isBinnen(map, naam))
        return false;
    try {
        return regel->second.contains(somVanBestand(map + naam));
    } catch (const Exception&) { // it is gone, or somebody has it
        return false;
    }
}

QStringList Leverlijst::namen() const
{
    QStringList uit;
    for (const auto& [naam, sommen] : regels)
        uit << naam;
    return uit;
}

void Leverlijst::verwijder(const QString& naam)
{
    if (isOngewijzigd(naam)) {
        Bestandssysteem::zetAttributen(map + naam, Bestandssysteem::normaal);
        NsBestand::verwijderBestand(map + naam);
        // For "a/b/c.txt" this tries "a/b" and then "a", and stops at the first folder that won't
        // go. The listed folder itself is never tried.
        for (QString boven = naam; boven.contains(u'/');) {
            boven.truncate(boven.lastIndexOf(u'/'));
            if (!Bestandssysteem::verwijderMap(map + boven))
                break;
        }
    }
    vergeet(naam);
}

void Leverlijst::bewaar()
{
    if (regels == opgeslagen)
        return;
    QByteArray inhoud;
    for (const auto& [naam, sommen] : regels)
        for (const QByteArray& som : sommen)
            inhoud += som + ' ' + naam.toUtf8() + '\n';
    if (inhoud.isEmpty())
        NsBestand::verwijderBestand(pad);
    else
        Bestandssysteem::vervangBestand(pad, inhoud);
    // Reached only when nothing was raised, so after a failed write the next call tries again.
    opgeslagen = regels;
}
