#pragma once
#include <QString>
#include <functional>

// Converts the tree file of an older version at this path and puts the converted tree in its place; false when it was
// cancelled or failed, after telling the user. Empty while there is no conversion: such a tree is then refused.
extern std::function<bool(const QString& stamboompad)> converteerOudeStamboom;
