#include "tColor.h"
#include <QGuiApplication>
#include <QPalette>

namespace
{
QPalette::ColorRole rol(int nummer)
{
    switch (nummer) {
    case 5:
        return QPalette::Base;
    case 7: // menus
    case 8:
    case 9: // captions
        return QPalette::Text;
    case 13:
        return QPalette::Highlight;
    case 14:
        return QPalette::HighlightedText;
    case 18:
        return QPalette::ButtonText;
    case 23:
        return QPalette::ToolTipText;
    case 24:
        return QPalette::ToolTipBase;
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
    return QColor(int(woord & 0xFF), int(woord >> 8 & 0xFF), int(woord >> 16 & 0xFF));
}

TColor vanQColor(const QColor& kleur)
{
    return kleur.red() | kleur.green() << 8 | kleur.blue() << 16;
}
