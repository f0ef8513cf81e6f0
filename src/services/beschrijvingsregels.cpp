/*
 * Turns the bytes of a description into lines and picks the known "key=value" pairs out of them.
 */
#include "beschrijvingsregels.h"
#include "platform/bestandssysteem.h"
#include "platform/nsTekst.h"
#include "platform/stroom.h"
#include <QRegularExpression>
#include <QStringConverter>

QStringList regelsUitBestand(const QString& pad)
{
    return regelsUitBytes(Bestandssysteem::inhoudVanBestand(pad));
}

QStringList regelsUitBytes(const QByteArray& bytes)
{
    // Without a mark the bytes count as ANSI, so UTF-8 needs its mark to be recognised.
    const auto codering = QStringConverter::encodingForData(bytes); // by its byte-order mark
    const QString tekst = codering ? QStringDecoder(*codering).decode(bytes) : NsTekst::vanAnsi(bytes);
    // The pair comes first in the pattern, or each "\r\n" would give an extra empty line.
    static const QRegularExpression regeleinde(QStringLiteral("\r\n|\r|\n"));
    QStringList regels = tekst.split(regeleinde);
    // "a\r\n" splits into "a" and an empty text, which goes. Empty input ends as no lines at all.
    if (regels.constLast().isEmpty())
        regels.removeLast(); // what follows the last line end
    return regels;
}

std::vector<Beschrijvingsregel> leesBeschrijvingsregels(const QStringList& regels)
{
    static const QStringList bekend =
        QStringLiteral(
            "author checkautoupdate currentversion download info kwistelversion pluginname sha256 version versionfile")
            .split(u' ');
    std::vector<Beschrijvingsregel> gelezen;
    for (const QString& regel : regels) {
        // The first equals sign divides, so a value may hold more of them: "Info = a=b" gives
        // "info" and "a=b".
        const qsizetype isteken = regel.indexOf(u'=');
        const QString sleutel = isteken < 0 ? QString() : NsTekst::trim(QStringView(regel).left(isteken)).toLower();
        if (bekend.contains(sleutel))
            gelezen.push_back({sleutel, NsTekst::trim(QStringView(regel).mid(isteken + 1))});
        else if (gelezen.empty())
            break; // headings and remarks may stand anywhere but on the first line
    }
    return gelezen;
}
