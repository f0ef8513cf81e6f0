#pragma once
#include "database/nsLijstHelper.h"
#include <QIcon>

// The picture of an eLijstbeeld; none for another number.
QIcon lijstbeeld(int nummer);
constexpr int hoogsteLijstbeeld = lbToestemming;
