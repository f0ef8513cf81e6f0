/*
 * Fills menus with reports and finds the file that an entry stands for. An entry carries what is
 * needed for that: its kind, and either the template path as its data or its index in the recent
 * list. The submenus are refilled each time their parent opens, so a pointer to an entry must not
 * be kept beyond that.
 */
#include "reports/vensters/rapportmenus.h"
#include "platform/vensters/componenten.h"
#include "platform/vensters/veilig.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsKwistelFolder.h"
#include <QMenu>

using namespace Qt::StringLiterals;

namespace NsRapportHelper
{
namespace
{
constexpr char eigenschapIndex[] = "HelpContext";
const QString linkermuisknop = u"2"_s; // the hint that makes the status bar show that picture

void maakLeeg(QMenu* menu)
{
    // clear() deletes the actions that the menu owns, but not the submenus that addMenu made.
    // Those remain children of the menu and would pile up with each refill. Deleting the direct
    // children is enough, as they take their own submenus along.
    qDeleteAll(menu->findChildren<QMenu*>(Qt::FindDirectChildrenOnly));
    menu->clear();
}

QAction* voegIngangToe(QMenu* menu, const QString& tekst, int soort, const Rapportklik& klik)
{
    QAction* ingang = menu->addAction(tekst);
    ingang->setProperty("Tag", soort);
    QObject::connect(ingang, &QAction::triggered, menu, veilig("MenuRapportClick", [klik, ingang] { klik(ingang); }));
    return ingang;
}

void vulMenu(QMenu* menu, const std::vector<Rapportingang>& ingangen, const Rapportklik& klik)
{
    for (const Rapportingang& rapport : ingangen) {
        // An entry with content becomes a submenu, filled by the same function to whatever depth;
        // one without content is taken for a report.
        if (!rapport.inhoud.empty()) {
            vulMenu(menu->addMenu(alsBijschrift(rapport.bijschrift)), rapport.inhoud, klik);
            continue;
        }
        QAction* ingang = voegIngangToe(menu, alsBijschrift(rapport.bijschrift), rapport.soort, klik);
        ingang->setData(rapport.pad);
        ingang->setStatusTip(linkermuisknop);
    }
}
} // namespace

void zoekRapporten(QMenu* menu, const Rapportklik& klik, const QString& map, int modus)
{
    maakLeeg(menu);
    vulMenu(menu, leesRapporten(map, modus, tagVan(menu)), klik);
}

void maakRapportMenu(QMenu* menu, const Rapportklik& klik)
{
    maakLeeg(menu);
    int index = 0;
    for (const RecentRapport& rapport : geefRecenteRapporten()) {
        // A tab puts the place in the menu's second column.
        QAction* ingang = voegIngangToe(menu, alsBijschrift(rapport.naam + u'\t' + rapport.plaats), rpRecent, klik);
        // A recent entry gets no path as its data, so geefMenupad gives an empty string for it and
        // this index has to identify it.
        ingang->setProperty(eigenschapIndex, index++);
        ingang->setToolTip(rapport.bestand);
    }
}

void voegRapportmenusToe(QMenu* menu, const Rapportklik& klik)
{
    static constexpr struct {
        const char* naam;
        const char16_t* bijschrift;
        int soort;
        QString (*map)();
    } wortels[] = {
        {"MenuOverzichtenTekst", u"Standaard tekstrapporten", rpTekst, NsKwistelFolder::geefSjablonenFolder},
        {"MenuOverzichtenGrafisch", u"Standaard grafische rapporten", rpGrafisch, NsKwistelFolder::geefSjablonenFolder},
        {"MenuGebruiker", u"Overige rapporten", rpOverig, NsKwistelFolder::geefInvoegtoepassingenFolder},
        {"MenuRecenteRapporten", u"Recente rapporten", rpRecent, nullptr},
    };
    for (const auto& wortel : wortels) {
        QMenu* submenu = menu->addMenu(QString::fromUtf16(wortel.bijschrift));
        submenu->setObjectName(QLatin1String(wortel.naam));
        submenu->setProperty("Tag", wortel.soort);
        // Filling happens when the parent opens, not the submenu itself: an empty submenu is
        // disabled, and a disabled one can't be opened to be filled again. With the submenu as
        // context, the connection ends when it is deleted.
        QObject::connect(menu, &QMenu::aboutToShow, submenu, veilig("PupRapportPopup", [submenu, wortel, klik] {
                             // The folder is asked for at each opening, not once at the start. A
                             // root without a folder function is the recent list.
                             if (wortel.map)
                                 zoekRapporten(submenu, klik, wortel.map(), wortel.soort);
                             else
                                 maakRapportMenu(submenu, klik);
                             submenu->setEnabled(!submenu->isEmpty());
                         }));
    }
}

QString geefMenupad(const QAction* ingang)
{
    return ingang->data().toString();
}

QString geefRapportbestand(const QAction* ingang)
{
    return geefRapportbestand(geefMenupad(ingang), tagVan(ingang), ingang->property(eigenschapIndex).toInt());
}
} // namespace NsRapportHelper
