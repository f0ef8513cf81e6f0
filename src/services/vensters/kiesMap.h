#pragma once
#include <QString>

class QFileDialog;
class QWidget;

namespace NsBestand
{
// Lets the user choose or make a folder, beginning in `map`; false when he did not. With Shift held an existing folder
// is shown in the file manager instead, which also answers false.
bool kiesMap(QWidget* eigenaar, QString& map);

// What somebody typed in a field for a folder or a file: "~" is his home folder.
QString getyptPad(const QString& text);

// Puts a sentence above everything else in a file dialog. That of a desktop has no room for it.
void zetUitleg(QFileDialog& dialoog, const QString& uitleg);
} // namespace NsBestand
