#include "clsPlugin.h"
#include "platform/nsTekst.h"
#include "platform/stroom.h"
#include <QRegularExpression>
#include <QStringConverter>

bool ClsPlugin::leesBeschrijving(const QStringList& regels)
{
    const std::pair<QStringView, QString*> teksten[] = {{u"author", &auteur},
                                                        {u"versionfile", &versiebestand},
                                                        {u"pluginname", &naam},
                                                        {u"download", &download},
                                                        {u"info", &info}};
    const std::pair<QStringView, ClsKwistelVersie*> versies[] = {
        {u"version", &versie}, {u"currentversion", &nieuwsteVersie}, {u"kwistelversion", &vanafKwistelversie}};

    for (qsizetype i = 0; i < regels.size(); ++i) {
        const qsizetype isteken = regels[i].indexOf(u'=');
        const QString sleutel = isteken < 0 ? QString() : NsTekst::trim(QStringView(regels[i]).left(isteken)).toLower();
        const QString waarde = NsTekst::trim(QStringView(regels[i]).mid(isteken + 1));
        bool herkend = sleutel == u"checkautoupdate";
        if (herkend)
            automatischBijwerken = waarde.compare(u"true", Qt::CaseInsensitive) == 0;
        for (const auto& [naamVanVeld, veld] : teksten)
            if (sleutel == naamVanVeld) {
                *veld = waarde;
                herkend = true;
            }
        for (const auto& [naamVanVeld, veld] : versies)
            if (sleutel == naamVanVeld) {
                *veld = ClsKwistelVersie::uitTekst(waarde);
                herkend = true;
            }
        if (!herkend && i == 0)
            return false; // headings and remarks may stand anywhere but on the first line
    }
    return !regels.isEmpty();
}

QStringList ClsPlugin::regelsUitBestand(const QString& pad)
{
    Geheugenstroom bestand;
    bestand.laadUitBestand(pad);
    return regelsUitBytes(bestand.bytes());
}

QStringList ClsPlugin::regelsUitBytes(const QByteArray& bytes)
{
    const auto codering = QStringConverter::encodingForData(bytes); // by its byte-order mark
    const QString tekst = codering ? QStringDecoder(*codering).decode(bytes) : NsTekst::vanAnsi(bytes);
    static const QRegularExpression regeleinde(QStringLiteral("\r\n|\r|\n"));
    QStringList regels = tekst.split(regeleinde);
    if (regels.constLast().isEmpty())
        regels.removeLast(); // what follows the last line end
    return regels;
}
