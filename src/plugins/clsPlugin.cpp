/*
 * Copies the key and value pairs of a parsed description into the fields of a record, by way of
 * two tables that tie a key to the field it fills.
 */
#include "clsPlugin.h"
#include "services/beschrijvingsregels.h"

bool ClsPlugin::leesBeschrijving(const QStringList& regels)
{
    const std::pair<QStringView, QString*> teksten[] = {{u"author", &auteur},   {u"versionfile", &versiebestand},
                                                        {u"pluginname", &naam}, {u"download", &download},
                                                        {u"info", &info},       {u"sha256", &sha256}};
    const std::pair<QStringView, ClsKwistelVersie*> versies[] = {
        {u"version", &versie}, {u"currentversion", &nieuwsteVersie}, {u"kwistelversion", &vanafKwistelversie}};

    const std::vector<Beschrijvingsregel> gelezen = leesBeschrijvingsregels(regels);
    // Of a repeated key the last value stays, and a key in neither table is skipped. `uitTekst`
    // may raise when earlier fields are already filled, so a caller that needs all or nothing
    // passes a copy.
    for (const auto& [sleutel, waarde] : gelezen) {
        if (sleutel == u"checkautoupdate")
            automatischBijwerken = waarde.compare(u"true", Qt::CaseInsensitive) == 0;
        for (const auto& [naamVanVeld, veld] : teksten)
            if (sleutel == naamVanVeld)
                *veld = waarde;
        for (const auto& [naamVanVeld, veld] : versies)
            if (sleutel == naamVanVeld)
                *veld = ClsKwistelVersie::uitTekst(waarde);
    }
    return !gelezen.empty();
}
