#pragma once
#include <QString>

// What stands between "[*" and "*]" in a text is secret. Wherever a text leaves the program it goes through here, or
// through `vervangPadMacros`, which uses this.

QString zonderFacultatief(const QString& text); // without the marked parts, nested ones too
// The same for a piece of a page. A mark that was never closed hides the rest of its own text, and no other.
QString zonderFacultatiefHtml(const QString& html);
