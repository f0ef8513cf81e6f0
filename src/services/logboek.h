#pragma once
#include <QString>
#include <functional>

// The program's log: a file beside the open tree, and the window that follows it. Safe from every thread; it never
// raises and never shows a message.
namespace Logboek
{
void schrijfLogregel(const QString& text);
void schrijfUitgebreid(const QString& text); // only while detailed logging is on
void openLogbestand(const QString& pad);
void sluitLogbestand();
void heropenLogbestanden(); // flush
void leegLogbestand();      // begin the file anew
bool isOpen();
QString logbestandPad();

// The log window: called on the main thread with the bare text.
void zetVenster(std::function<void(const QString&)> venster);
} // namespace Logboek
