/*
 * Sorts the entries of a backup archive into tree, log, other main files and media, and makes the
 * entry names that keep this sorting true. The constructor first picks the tree, then finds the
 * log by the tree's name, and only then divides the rest. `materiaalnaam` is its counterpart for
 * writing: it gives media files names that the constructor will not take for a main file at the
 * top.
 */
#include "storage/archiefindeling.h"
#include "platform/uitzondering.h"
#include "services/nsBestand.h"
#include <QRegularExpression>
#include <QStringList>

using namespace Qt::StringLiterals;

namespace
{
bool isHoofdbestand(const QString& naam)
{
    return Archiefindeling::isStamboom(naam) || naam.endsWith(u".log", Qt::CaseInsensitive);
}

bool ligtBovenaan(const QString& naam)
{
    return !NsBestand::naarBackslash(naam).contains(u'\\');
}

bool isOudeMap(const QString& naam)
{
    return NsBestand::naarBackslash(naam).startsWith(u"genealogie\\", Qt::CaseInsensitive);
}
} // namespace

Archiefindeling::Archiefindeling(const ZipLezer& archief)
{
    const int aantal = int(archief.ingangen().size());
    const auto naam = [&](int i) { return archief.ingangen()[std::size_t(i)].naam; };
    // A tree in a subfolder may be somebody's media file, and counts only when there is no other.
    for (int i = 0; i < aantal; ++i)
        if (isStamboom(naam(i)) && (stamboom < 0 || (ligtBovenaan(naam(i)) && !ligtBovenaan(naam(stamboom)))))
            stamboom = i;
    if (stamboom >= 0)
        log = archief.zoek(NsBestand::zonderExtensie(naam(stamboom)) + u".log"_s);
    // Given "fotos\a.kwb", "x.kwsb" and "y.kwb", the first loop takes entry 0 and then prefers 1,
    // which lies at the top. Here 2 goes to `overige` and 0 to `materiaal`.
    for (int i = 0; i < aantal; ++i) {
        if (i == stamboom || i == log)
            continue;
        (isHoofdbestand(naam(i)) && ligtBovenaan(naam(i)) ? overige : materiaal).push_back(i);
        isOudeIndeling |= !isHoofdbestand(naam(i)) && isOudeMap(naam(i));
    }
}

bool Archiefindeling::isStamboom(const QString& naam)
{
    return naam.endsWith(u".kwsb", Qt::CaseInsensitive) || naam.endsWith(u".kwb", Qt::CaseInsensitive);
}

QByteArray Archiefindeling::stamboomVan(const ClsDatabaseHeader& kop)
{
    return {reinterpret_cast<const char*>(kop.stamboomGuid), sizeof kop.stamboomGuid};
}

QByteArray Archiefindeling::stamboomIn(const QString& archief)
{
    try {
        const ZipLezer zip(archief);
        const int nummer = Archiefindeling(zip).stamboom;
        ClsDatabaseHeader kop;
        const QByteArray begin = nummer < 0 ? QByteArray() : zip.leesBegin(nummer, sizeof kop);
        // One test for two cases: an archive without a tree, and a tree file too short to hold a
        // header.
        if (begin.size() != sizeof kop)
            return {};
        std::memcpy(static_cast<void*>(&kop), begin.constData(), sizeof kop);
        return kop.magic < ClsDatabaseHeader::magicRecord1956 ? QByteArray() : stamboomVan(kop);
    } catch (const Exception&) { // damaged, or no archive at all
        return {};
    }
}

QString Archiefindeling::zonderMacro(const QString& pad)
{
    // "$MATERIAAL\foto.jpg" becomes "foto.jpg", but the bare folder name stays as it is, because
    // something must follow it. "$KWISTEL\a.jpg" becomes "Elders\KWISTEL\a.jpg".
    static const QRegularExpression materiaalmap(u"^[$]MATERIAAL[\\\\/]*(?=[^\\\\/])"_s),
        eigenMap(u"^[$](?=KWISTEL)"_s);
    return QString(pad).remove(materiaalmap).replace(eigenMap, u"Elders\\"_s);
}

QString Archiefindeling::materiaalnaam(const QString& pad)
{
    const QString opgeslagen = zonderMacro(pad);
    QStringList delen = NsBestand::naarBackslash(opgeslagen).split(u'\\');
    const bool metSchijf = delen.size() > 1 && delen.first().size() == 2 && delen.first().endsWith(u':');
    // An empty first part means a path from the root or the network, or no path at all; the last
    // gives an empty name. "C:\Fotos\..\a.jpg" becomes "Elders\C\Fotos\_\a.jpg".
    if (delen.first().isEmpty() || metSchijf || delen.contains(u".."_s)) {
        static const QRegularExpression punten(u"^[.]+"_s); // they would lead up, or hide the file
        delen.removeAll(QString());
        delen.replaceInStrings(punten, u"_"_s).replaceInStrings(u":"_s, QString());
        return delen.isEmpty() ? QString() : u"Elders\\"_s + delen.join(u'\\');
    }
    // Under its own name such a file would pass for the tree, or make the archive pass for one that can't be restored.
    const bool misleidt = isOudeMap(opgeslagen) || (isHoofdbestand(opgeslagen) && ligtBovenaan(opgeslagen));
    // The prefix adds a backslash, so "stam.kwb" no longer lies at the top, and "genealogie\a.jpg"
    // no longer begins with the old folder.
    return misleidt ? u".\\"_s + opgeslagen : opgeslagen;
}
