#pragma once
#include <QString>

// A value from the tree is converted to HTML, XML or RTF once: when the page that holds it is written. Until then each
// of its characters that the format writes differently is held by a stand-in, a character that occurs in no text. So
// the text of a group or function can still be compared, cut, kept in a set or used as a name, and the markup that the
// template itself put around the value stays apart from it.
namespace Waardetekens
{
// Puts the stand-ins in a value. Between "<NT>" and "</NT>" it is ready markup, which stays. Another format has none.
void zet(QString& waarde, QStringView formaat);
bool isFormaat(QStringView naam); // one that has stand-ins
bool heeft(QStringView tekst);
// For a text that was made before a format was chosen, and may still come on a page that has one.
void maakVeilig(QString& tekst);

// The text as it reads. What stood in ready markup of the template is converted after all, because nobody does it
// later.
QString alsTekst(const QString& tekst);
// The text as the page needs it. The format of the file matters only to what `maakVeilig` has seen.
QString alsUitvoer(QStringView tekst, QStringView formaat = {});

void wisOpmaakgrenzen(QString& tekst); // for a text that is going to be cut or changed
} // namespace Waardetekens
