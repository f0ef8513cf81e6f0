#pragma once
#include <QString>

namespace NsBestand
{
// The file that a shortcut stands for: the program's own ".klnk", a line of text with a path relative to its folder, or
// a ".lnk" made by Windows. Any other file stands for itself. Empty when it can't be told; never raises. The answer may
// name a file that does not exist.
QString ResolveShortCut(const QString& pad);
} // namespace NsBestand
