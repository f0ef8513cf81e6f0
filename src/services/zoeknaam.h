#pragma once
#include <QStringList>

// The name of a person as people type it when they look for him.
namespace Zoeknaam
{
QString zonderAccenten(const QString& text);

// Its words, in whatever order and way the program shows names: "Hondt, Jan d'" has those of "Jan d'Hondt".
QStringList woorden(const QString& text);
} // namespace Zoeknaam
