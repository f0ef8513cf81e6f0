#pragma once
#include <QString>
#include <functional>

// The program's log: a file beside the open tree, and the window that follows it. Safe from every thread; it never
// raises and never shows a message.
namespace Logboek
{
void schrijfLogregel(const QString& text);
void schrijfUitgebreid(const QString& text); // only while detailed logging is on
// What lies there and isn't a log of ours stays as it is; the tree has no log then.
void openLogbestand(const QString& pad);
bool isLogbestand(const QString& pad); // one that this program writes; no link to one
// A new tree brings its log along. It takes the place of the former one, unless what lies there is no log of ours.
void verplaatsLogbestand(const QString& van, const QString& naar);
void sluitLogbestand();
void heropenLogbestanden(); // flush
void leegLogbestand();      // begin the file anew
bool isOpen();
QString logbestandPad();

// The log window: called on the main thread with the bare text.
void zetVenster(std::function<void(const QString&)> venster);
} // namespace Logboek
