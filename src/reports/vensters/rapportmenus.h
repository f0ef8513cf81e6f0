#pragma once
#include "reports/nsRapportHelper.h"
#include <functional>

class QAction;
class QMenu;

// Menus of reports, for the main window and the template debugger. Each call throws away what the menu held. An entry
// has its kind in the property "Tag", and a recent one its place in the list in "HelpContext".
namespace NsRapportHelper
{
using Rapportklik = std::function<void(QAction*)>;

void zoekRapporten(QMenu* menu, const Rapportklik& klik, const QString& map, int modus);
void maakRapportMenu(QMenu* menu, const Rapportklik& klik); // the recent reports

// Appends the four roots to a menu: text, graphic, other and recent reports. They are filled whenever it opens.
void voegRapportmenusToe(QMenu* menu, const Rapportklik& klik);

QString geefMenupad(const QAction* ingang);
QString geefRapportbestand(const QAction* ingang);
} // namespace NsRapportHelper
