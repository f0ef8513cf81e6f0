#pragma once
#include <QString>

struct Naamsplitsing {
    QString achternaam, tussenvoegsel;
};

// "van der Berg", "d'Artagnan", "Berg van den". Only the first place where a known particle occurs counts.
Naamsplitsing splitsTussenvoegsel(const QString& naam);
