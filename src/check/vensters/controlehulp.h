#pragma once
#include <QString>
#include <functional>
#include <utility>

class Rooster;

// What the windows of the data check and of text maintenance do alike. For the main thread.

// The rows that an overview covers, counted from the first data row and without the second: the selected range, or all
// `aantal` of them while at most one row is selected.
std::pair<std::size_t, std::size_t> gekozenBereik(const Rooster& rooster, std::size_t aantal);

// Asks whether the privacy filter applies and shows what `inhoud` makes under that answer; nothing after a cancel.
void toonOverzichtMetPersonen(const QString& titel, const std::function<QString()>& inhoud);

void zetRoosterkleuren(Rooster& rooster); // from the settings
