#pragma once
#include "dates/clsDatum.h"
#include <QString>

// Dates as the values of GEDCOM lines; gedcomDatum.h reads them. No state, for every thread.

QStringView maandNaarGedcom(bool heeftDag, int maand);
// The standard form is refused (false) when GEDCOM cannot hold the date exactly. The other one is the program's own,
// with the words UNKNOWN and EMPTY, and can always be made.
bool datumNaarGedcom(ClsDatum datum, bool standaard, QString& uit);
// Without the parts that GEDCOM cannot hold. False for a date without a year.
bool opgeschoondeDatumNaarGedcom(ClsDatum datum, QString& uit);
