#include "lijstbeelden.h"
#include "platform/vensters/pictogram.h"
#include <QHash>

QIcon lijstbeeld(int nummer)
{
    static const QHash<int, const char*> namen = {
        {0, "zeker"},      {1, "waarschijnlijk"}, {2, "twijfelachtig"}, {3, "onbetrouwbaar"}, {4, "vrouw"},
        {5, "man"},        {6, "onbekend"},       {7, "notitie"},       {8, "materiaal"},     {9, "feiten"},
        {10, "uitzoeken"}, {13, "referentie"},    {15, "privacy"},      {17, "toestemming"},  {18, "herberekenen"}};
    static QHash<int, QIcon> gemaakt;
    const auto naam = namen.constFind(nummer);
    if (naam == namen.constEnd())
        return {};
    QIcon& beeld = gemaakt[nummer];
    if (beeld.isNull())
        beeld = pictogram(*naam);
    return beeld;
}
