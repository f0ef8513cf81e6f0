#pragma once
#include "storage/clsBestandMetTekstrecords.h"
#include <functional>

class QLineEdit;

// A field completes what is typed at its end with a text from a list; typing on replaces the completion. The list is
// asked for each time, as the tree may be another one.
void vulAanUit(QLineEdit* veld, std::function<ClsTekstlijst*()> lijst);
