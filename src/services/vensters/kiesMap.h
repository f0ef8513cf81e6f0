#pragma once
#include <QStringList>

class QFileDialog;
class QWidget;

namespace NsBestand
{
// Lets the user choose or make a folder, beginning in `map`; false when he did not. With Shift held an existing folder
// is shown in the file manager instead, which also answers false.
bool kiesMap(QWidget* eigenaar, QString& map);

// What somebody typed in a field for a folder or a file: "~" is his home folder.
QString getyptPad(const QString& text);

// Asks under which name to save something, and answers the whole path; empty when the user did not choose one. The name
// gets the ending of the chosen kind first, and only then he is asked whether to replace what has that name.
struct Bewaarkeuze {
    QString titel;
    QString voorstel;    // a folder with its closing separator, and perhaps a name
    QStringList filters; // "Kind (*.one *.other)": the first ending is the one that is added
    QString uitleg = {};
    bool vraagtZelf = true; // false: the caller asks later whether to replace a file
};
QString kiesBewaarpad(QWidget* eigenaar, const Bewaarkeuze& keuze);

// Puts a sentence above everything else in a file dialog. That of a desktop has no room for it.
void zetUitleg(QFileDialog& dialoog, const QString& uitleg);
} // namespace NsBestand
