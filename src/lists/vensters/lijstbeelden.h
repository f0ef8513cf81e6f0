#pragma once
#include <QIcon>

// The pictures that the texts of NsLijstHelper name by number.
QIcon lijstbeeld(int nummer);
constexpr int hoogsteLijstbeeld = 18;
