/*
 * Translates between the path that a tree stores and the file on disk. Filling in the macros is
 * the first step of materiaalpad, which then adds the media folder and finds the letter case on
 * disk; opgeslagenPad goes the other way. bewaarMateriaalpad uses materiaalpad to see whether two
 * stored texts mean the same file.
 */
#include "database/padmacros.h"
#include "database/nsEigenschappen.h"
#include "platform/bestandssysteem.h"
#include "services/nsBestand.h"
#include "services/nsStringtool.h"
#include <QDir>

QString vervangPadMacros(const QString& text, int markeringen, bool leeg)
{
    QString uit;
    if (markeringen == markeringenWeg)
        uit = zonderFacultatief(text);
    else if (markeringen == markeringenTonen)
        uit = QString(text).remove(QStringLiteral("[*")).remove(QStringLiteral("*]"));
    else if (markeringen == markeringenLaten)
        uit = text;
    // One copy, taken under the mutex, serves all macros, so a change of folders in another thread
    // can't mix old and new in one path.
    const NsEigenschappen::Waarden w = NsEigenschappen::mappen();
    const auto vervang = [&](const QString& macro, const QString& waarde) {
        // With `leeg` the macros vanish from the text instead of becoming folders.
        uit = NsStringtool::vervangTekst(uit, macro, leeg ? QString() : waarde);
    };
    vervang(QStringLiteral("$MATERIAAL"), w.Files);
    for (int i = 0; i < NsEigenschappen::aantalEigenMappen; ++i)
        vervang(QStringLiteral("$KWISTEL%1").arg(i + 1), w.Kwistel[i]);
    return uit;
}

QString materiaalpad(const QString& opgeslagen)
{
    QString pad = vervangPadMacros(opgeslagen, markeringenLaten);
    // Both the colon and the slash after it are needed: "C:\a.jpg" has a drive, but "a:b.jpg" is
    // an ordinary file name here.
    const bool heeftSchijf = pad.indexOf(u':') == 1 && (pad.mid(2, 1) == u'\\' || pad.mid(2, 1) == u'/');
    if (pad.isEmpty() || heeftSchijf)
        return pad;
    const QString map = NsEigenschappen::mappen().Files;
    const bool isVolledig = pad.startsWith(u'/') || pad.startsWith(QStringLiteral("\\\\")); // the latter on a network
    // With media folder "/m", "foto/a.jpg" becomes "/m/foto/a.jpg". Without a media folder it
    // stays relative.
    if (!isVolledig && !map.isEmpty())
        pad.prepend(NsBestand::metScheider(map));
    return Bestandssysteem::zoekBestand(QDir::cleanPath(Bestandssysteem::metSchuineStrepen(pad)));
}

QString opgeslagenPad(const QString& pad, const QString& materiaalmap)
{
    // The separator at the end matters: without it "/m2/a.jpg" would seem to lie in "/m".
    const QString map = NsBestand::metScheider(QDir::cleanPath(Bestandssysteem::metSchuineStrepen(materiaalmap)));
    // A link inside the folder is named by its own name, wherever it leads.
    return NsBestand::naarBackslash(
        pad.startsWith(map) ? pad.mid(map.size())
                            : QDir(Bestandssysteem::canoniek(map)).relativeFilePath(Bestandssysteem::canoniek(pad)));
}

std::uint32_t bewaarMateriaalpad(ClsTekstlijst& teksten, const QString& opgeslagen)
{
    const std::uint32_t id = teksten.nieuweTekst(opgeslagen, true);
    // Read back, because the list may have answered with the id of a text in another letter case.
    // That id is good enough if both texts lead to the same file.
    const QString gevonden = teksten.leesTekst(id);
    if (id == 0 || gevonden == opgeslagen ||
        Bestandssysteem::zelfdeBestand(materiaalpad(gevonden), materiaalpad(opgeslagen)))
        return id;
    // "Foto.jpg" and "foto.jpg" turned out to be two files. From here on the list tells case
    // apart, also for later texts, and the second attempt gives this path a text of its own.
    teksten.zetHoofdlettergevoeligheid(true);
    return teksten.nieuweTekst(opgeslagen, true);
}
