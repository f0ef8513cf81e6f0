#pragma once
#include <QString>
#include <cstdint>
#include <functional>

class ClsAfstammingsLijst;
class Rooster;

// What the grids of the kinship window and of the relatives page have in common.
namespace Verwantenrooster
{
// Gives the grid a heading and the look of the program's lists; its last column takes the width that is left.
void richtIn(Rooster* rooster, int kolommen);
// A double click on a row goes to its person, Ctrl over it shows the summary. `persoonOp` answers 0 for nobody.
void metPersonen(Rooster* rooster, const std::function<std::uint32_t(int rij)>& persoonOp);

// The picture in front of an entry of a line of descent: how certain it is, or a mark on the person it starts from.
QString lijnbeeld(const ClsAfstammingsLijst& lijn, int i);
QString omschrijving(std::uint32_t persoonId); // plain text; empty for somebody who isn't in the tree
QString persoonHtml(std::uint32_t persoonId);  // the same escaped, followed by the person's symbols
QString kleurHtml(std::uint32_t persoonId);    // the opening font tag
} // namespace Verwantenrooster
