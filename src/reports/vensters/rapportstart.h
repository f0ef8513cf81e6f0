#pragma once
#include <QString>

class ClsPersoon;
class IRapportdebugger;
class QAction;
class QWidget;

// The one way to run a report on the open tree. For the main thread.
namespace NsRapportHelper
{
// Asks the privacy question and runs the template for a person; true when it came to a run. Without a debugger this
// returns when the run window has closed; a debugger is handed the prepared run and starts it itself.
// Ctrl keeps the run window open, Shift shows the report settings first, both together open the template file instead,
// and Alt leaves the library "lib User" out.
bool startRapport(QWidget* eigenaar, ClsPersoon persoon, const QString& sjabloon, IRapportdebugger* debugger, bool ctrl,
                  bool shift, bool alt);

// With the keys that are held now.
bool startRapport(QWidget* eigenaar, const ClsPersoon& persoon, const QString& sjabloon);
void startRapportVanMenu(QWidget* eigenaar, const ClsPersoon& persoon, const QAction* ingang);
} // namespace NsRapportHelper
