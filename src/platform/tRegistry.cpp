/*
 * Reads and writes single texts in one ini file of the user's settings folder, by section and key.
 * A file object lives for one call only, and an Exception ends in Diagnose instead of at the
 * caller.
 */
#include "tRegistry.h"
#include "bestandssysteem.h"
#include "buitenwereld.h"
#include "diagnose.h"
#include "tIniFile.h"
#include "uitzondering.h"

namespace
{
QString bestand()
{
    return buitenwereld().gebruikersinstellingenmap() + QStringLiteral("kwistel-gebruiker.ini");
}
} // namespace

QString TRegistry::leesTekst(const QString& sleutel, const QString& naam, const QString& standaard)
{
    try {
        return TIniFile(bestand()).ReadString(sleutel, naam, standaard);
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("TRegistry::leesTekst"), e);
        return standaard;
    }
}

void TRegistry::schrijfTekst(const QString& sleutel, const QString& naam, const QString& waarde)
{
    try {
        Bestandssysteem::maakMappen(buitenwereld().gebruikersinstellingenmap());
        TIniFile ini(bestand());
        ini.WriteString(sleutel, naam, waarde);
        // Called here because the destructor would not raise a failure to the catch below.
        ini.UpdateFile();
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("TRegistry::schrijfTekst"), e);
    }
}
