#pragma once
#include "settings/bureauset.h"
#include <QString>
#include <vector>

// Which reports there are, where their files lie, and which were used last. For the main thread. The menus made of this
// and the start of a report are in vensters/rapportmenus.h and vensters/rapportstart.h.
namespace NsRapportHelper
{
// The folder name of the report set of an outside bureau. It is listed with the standard reports when it is installed.
using ::bureauset;

// Tells from which folder the path of a report counts.
enum eRapportsoort : int {
    rpTekst = 0,
    rpGrafisch = 1,
    rpOverig = 2,
    rpSnelkoppeling = 3,
    rpKoppeling = 4,
    rpRecent = 6
};

// Which names of a folder are taken. The first three are also the kinds of the reports found.
enum eZoekmodus : int { zmTekst = 0, zmGrafisch = 1, zmOverig = 2, zmAlles = 5 };

// A report, or a folder with at least one.
struct Rapportingang {
    QString bijschrift; // translated
    QString pad;        // below its root, without extension
    int soort = rpTekst;
    std::vector<Rapportingang> inhoud; // empty for a report
};

// Folders first, then reports, each in alphabetical order.
std::vector<Rapportingang> leesRapporten(const QString& map, int modus, int soort);

// `index` is the place in the recent list, for that kind only.
QString geefRapportbestand(const QString& menupad, int soort, int index = 0);

// The page that tells about a report or a folder, in the language of the interface if there is one; it need not exist.
QString geefInformatiepagina(const QString& menupad, int soort, bool isMap);
QString inEigenTaal(const QString& zonderExtensie);

// The library folder of the plug-in package that holds a template; empty when it is in none.
QString geefInvoegtoepassingsmap(const QString& sjabloon);

// The translated file name without folder and extension.
QString geefRapportnaam(const QString& sjabloon);

struct RecentRapport {
    QString bestand;
    QString naam, plaats; // "Parenteel", "Kwistel-rapporten > Parenteel"
};
// Strikes from the list what is double, gone, or outside the folders of templates and plug-ins.
std::vector<RecentRapport> geefRecenteRapporten();
void voegToeAanRecent(const QString& sjabloon);
void verwijderUitRecent(const QString& sjabloon);
bool isDubbelInRecent(const QString& sjabloon, int index); // stands before that place already
} // namespace NsRapportHelper
