/*
 * Gives the key and the language code that go with requests to MyHeritage.
 */
#include "nsMyHeritage.h"
#include "services/clsVertaler.h"
#include "settings/nsProgrammaInstellingen.h"

QString NsMyHeritage::partnerSleutel()
{
    return NsProgrammaSettings::WebAddress.MyHeritageKey;
}

QString NsMyHeritage::geefMyHeritageTaalcode()
{
    static const char* const codes[] = {"EN", "NL", "FR", "DE", "DA", "NO", "ES", "PT", "IT"};
    // Language 2 is "EN", 3 "NL" and 10 "IT"; numbers outside 2 to 10 give "NL".
    const int taal = int(ClsVertaler::taalnummer()) - 2;
    return QLatin1String(taal >= 0 && taal < int(std::size(codes)) ? codes[taal] : "NL");
}
