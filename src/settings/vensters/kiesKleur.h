#pragma once
#include "platform/tColor.h"
#include <optional>

class QWidget;

// Lets the user choose a colour, beginning with the present one; nothing after Cancel. The dialog shows the program's
// sixteen custom colours and keeps those that the user makes ([CustomColors] of the settings).
std::optional<TColor> kiesKleur(QWidget* eigenaar, TColor huidig);
