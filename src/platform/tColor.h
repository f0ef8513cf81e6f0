#pragma once
#include <QColor>
#include <cstdint>

// A colour as settings and trees store it: red in the low byte, then green, then blue. With the top byte set it is the
// number of a colour of the interface, and follows that.
using TColor = std::int32_t;

constexpr TColor clWindow = TColor(0xFF000005); // behind texts that can be edited
constexpr TColor clWindowText = TColor(0xFF000008);
constexpr TColor clBtnFace = TColor(0xFF00000F);

QColor naarQColor(TColor kleur);
TColor vanQColor(const QColor& kleur);
