#pragma once
#include <QFont>

class QPlainTextEdit;

// Read-only fields into which a running template pours text. For the main thread.

QFont vasteLetter(); // fixed-width, in the size of the body text
// Adds text at the end and scrolls there. The field stays quick whatever comes: it forgets its oldest lines and breaks
// very long ones.
void schrijfInLogvak(QPlainTextEdit* vak, QStringView tekst);
