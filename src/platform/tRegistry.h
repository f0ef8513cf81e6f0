#pragma once
#include <QString>

// Values that belong to the user and not to one program folder, kept in one file of the user's settings folder.
class TRegistry
{
public:
    static QString leesTekst(const QString& sleutel, const QString& naam, const QString& standaard);
    static void schrijfTekst(const QString& sleutel, const QString& naam, const QString& waarde); // failures ignored
};
