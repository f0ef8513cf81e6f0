#pragma once
#include "database/records/clsPersoon.h"
#include "storage/clsBestandMetTekstrecords.h"
#include <functional>

class QLineEdit;

// A field completes what is typed at its end with a text from a list; typing on replaces the completion. The list is
// asked for each time, as the tree may be another one.
void vulAanUit(QLineEdit* veld, std::function<ClsTekstlijst*()> lijst);

// The same for the first names of a person. A name of the other sex only is never proposed: whoever types "Hendrik" and
// goes on would have entered "Hendrika".
void vulVoornaamAan(QLineEdit* veld, std::function<ClsPersoon()> wie);
