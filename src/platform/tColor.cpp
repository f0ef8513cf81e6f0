/*
 * Translates stored colours to QColor and back. A number with top byte 0xFF is looked up in the
 * application's palette at each call, so the answer follows a change of palette.
 */
#include "tColor.h"
#include <QGuiApplication>
#include <QPalette>

namespace
{
enum Systeemkleur {
    venster = 5,
    menutekst = 7,
    venstertekst = 8,
    titeltekst = 9,
    markering = 13,
    gemarkeerdeTekst = 14,
    knoptekst = 18,
    hinttekst = 23,
    hint = 24
};

QPalette::ColorRole rol(int nummer)
{
    switch (nummer) {
    case venster:
        return QPalette::Base;
    case menutekst:
    case venstertekst:
    case titeltekst:
        return QPalette::Text;
    case markering:
        return QPalette::Highlight;
    case gemarkeerdeTekst:
        return QPalette::HighlightedText;
    case knoptekst:
        return QPalette::ButtonText;
    case hinttekst:
        return QPalette::ToolTipText;
    case hint:
        return QPalette::ToolTipBase;
    // Also for 15, the number in clBtnFace.
    default:
        return QPalette::Window;
    }
}
} // namespace

QColor naarQColor(TColor kleur)
{
    const auto woord = std::uint32_t(kleur);
    if (woord >> 24 == 0xFF)
        return QGuiApplication::palette().color(rol(int(woord & 0xFF)));
    // 0x00FF8000 gives red 0, green 128 and blue 255.
    return QColor(int(woord & 0xFF), int(woord >> 8 & 0xFF), int(woord >> 16 & 0xFF));
}

// Transparency is dropped, and a colour that came from the palette is stored as a fixed one.
TColor vanQColor(const QColor& kleur)
{
    return kleur.red() | kleur.green() << 8 | kleur.blue() << 16;
}
