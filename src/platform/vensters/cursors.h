#pragma once
#include <QCursor>

// An arrow beside a mouse whose right button is lit: here that button, or a click with a key held, does something more.
QCursor cursorRechterknop();
