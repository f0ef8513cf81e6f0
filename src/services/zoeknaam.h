#pragma once
#include <QStringList>

// Names and places as people type them when they look for somebody.
namespace Zoeknaam
{
QString zonderAccenten(const QString& text);

// The words of a name, in whatever order and way the program shows it: "Hondt, Jan d'" has those of "Jan d'Hondt".
QStringList woorden(const QString& text);
} // namespace Zoeknaam
