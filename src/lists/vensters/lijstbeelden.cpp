/*
 * Turns an image number into an icon by way of a table of pictogram names, and keeps each icon
 * made for the next request.
 */
#include "lijstbeelden.h"
#include "database/records/clsKoppelingRecord.h"
#include "database/records/clsPersoonRecord.h"
#include "platform/vensters/pictogram.h"
#include <QHash>

QIcon lijstbeeld(int nummer)
{
    // A group of values has a base number to which the value itself is added: the number for a man
    // is lbGeslacht plus gsMan. The other entries are single numbers.
    static const QHash<int, const char*> namen = {{lbBetrouwbaarheid + int(bhZeker), "zeker"},
                                                  {lbBetrouwbaarheid + int(bhWaarschijnlijk), "waarschijnlijk"},
                                                  {lbBetrouwbaarheid + int(bhTwijfelachtig), "twijfelachtig"},
                                                  {lbBetrouwbaarheid + int(bhOnbetrouwbaar), "onbetrouwbaar"},
                                                  {lbGeslacht + int(gsVrouw), "vrouw"},
                                                  {lbGeslacht + int(gsMan), "man"},
                                                  {lbGeslacht + int(gsOnbekend), "onbekend"},
                                                  {lbNotitie, "notitie"},
                                                  {lbMateriaal, "materiaal"},
                                                  {lbFeiten, "feiten"},
                                                  {lbUitzoeken, "uitzoeken"},
                                                  {lbReferentie, "referentie"},
                                                  {lbPrivacy, "privacy"},
                                                  {lbToestemming, "toestemming"}};
    // Shared by all callers without a lock, so they must be on one thread.
    static QHash<int, QIcon> gemaakt;
    const auto naam = namen.constFind(nummer);
    // An unknown number leaves here, before the index operator below would add an empty entry for
    // it.
    if (naam == namen.constEnd())
        return {};
    QIcon& beeld = gemaakt[nummer];
    if (beeld.isNull())
        beeld = pictogram(*naam);
    return beeld;
}
