#pragma once
#include "dates/clsDatum.h"

// ClsDatum::tekstNaarDatum makes a date of nearly every text. This says whether it is the one that was meant.

enum class Datumbegrip {
    niets, // any number may have been taken for the year: "1890/1891", "5 mei '65", "voorjaar 1490"
    deels, // the year is sure, but not all beside it: "12 mai 1900", "31-2-1853", "12 MAY 50"
    alles
};
Datumbegrip datumbegrip(QStringView text, ClsDatum gelezen);

// The date that a user typed. Raises EConvertError, with a few forms that are allowed, for a text of which a part would
// be dropped or guessed. All that the program itself shows for a date is read back. An empty text is the empty date.
std::uint32_t leesGetypteDatum(const QString& text);

QString geenDatum(const QString& text); // what it says then

// The same for a text that is still being typed: the empty date while it is none.
std::uint32_t probeerGetypteDatum(const QString& text);
