/*
 * Fills a tree with the report templates found in the templates and add-in folders, shows a page
 * about the selected one, and starts it. FormShow rebuilds the tree on each showing from Knoop
 * nodes, which carry the path, the kind and whether they are a folder. A change of selection sets
 * the button and sends the browser to the node's page. The button, a double-click and a marked
 * link in a page all end in startRapport, which does nothing without a current person.
 */
#include "reports/sFrmRapporten.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "reports/vensters/rapportstart.h"
#include "services/clsVertaler.h"
#include "services/nsBestand.h"
#include "services/nsLink.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include "services/vensters/vensterplaats.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/nsDeelbestanden.h"
#include "ui_sFrmRapporten.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using namespace NsRapportHelper;
using NsKwistelFolder::geefSjablonenFolder;
using NsProgrammaSettings::ReportScreen;

namespace
{
const QString mapAchtervoegsel = u"..."_s, rapportmerk = u"[REPORT]"_s, informatie = u"Informatie"_s;
constexpr int smalsteBoom = 100;
constexpr int helpTekst = 30011000, helpGrafisch = 30012000, helpOverig = 30013000;

struct Knoop : QTreeWidgetItem {
    Knoop(QTreeWidgetItem* ouder, const QString& bijschrift, const QString& pad, int soort, bool isMap)
        : QTreeWidgetItem(ouder, {isMap ? bijschrift + mapAchtervoegsel : bijschrift}), pad(pad), soort(soort),
          isMap(isMap)
    {
        setToolTip(0, bijschrift);
        // The key by which bouwBoom finds the selected node again after a rebuild; the kind in
        // front keeps equal paths of different kinds apart.
        setData(0, Qt::UserRole, QString::number(soort) + u' ' + pad);
    }
    // Empty for a folder, and for a file without content.
    QString sjabloon() const
    {
        const QString bestand = isMap ? QString() : geefRapportbestand(pad, soort);
        return Bestandssysteem::grootte(bestand) > 0 ? bestand : QString();
    }
    QUrl pagina() const
    {
        // Tries three pages in turn: the node's own one, the general noreportinfo.html, and a
        // blank page.
        const QString eigen = vastePagina.isEmpty() ? geefInformatiepagina(pad, soort, isMap)
                                                    : inEigenTaal(geefSjablonenFolder() + vastePagina);
        if (Bestandssysteem::bestaat(eigen))
            return QUrl::fromLocalFile(Bestandssysteem::metSchuineStrepen(eigen));
        QUrl algemeen = QUrl::fromLocalFile(geefSjablonenFolder() + u"noreportinfo.html"_s);
        algemeen.setQuery(soort <= rpGrafisch ? u"info=kwistel"_s : u"info=eigen"_s);
        // toLocalFile leaves out the query, so the test sees the bare file name.
        return Bestandssysteem::bestaat(algemeen.toLocalFile()) ? algemeen : QUrl(u"about:blank"_s);
    }

    QString pad;
    int soort;
    bool isMap;
    QString vastePagina; // of a root, in the templates folder
};
} // namespace

TFrmRapporten::TFrmRapporten(QWidget* eigenaar) : ClsVensterbasis(eigenaar), ui(new Ui::FrmRapporten)
{
    zetVenstersoort(eVenstersoort::rapporten);
    bouw(*ui);
    ui->PnlLinks->setMinimumWidth(smalsteBoom);
    ui->Splitter->setStretchFactor(1, 1);
    ui->Browser->ookUit = {NsKwistelFolder::geefSjablonenFolder() + u"lib Kwistel"_s};
    ui->Browser->weigerPdf = NsBestand::weigerOpenStamboom;
    ui->Browser->voorNavigatie = std::bind_front(&TFrmRapporten::BrowserBeforeNavigate2, this);
    connect(ui->TreeViewRapporten, &QTreeWidget::currentItemChanged, this,
            veilig("TFrmRapporten::TreeViewRapportenChange", [this] { TreeViewRapportenChange(); }));
    connect(ui->TreeViewRapporten, &QTreeWidget::itemDoubleClicked, this,
            veilig("TFrmRapporten::TreeViewRapportenDblClick", [this] { ButRapportClick(); }));
    connect(ui->ButRapport, &QPushButton::clicked, this,
            veilig("TFrmRapporten::ButRapportClick", [this] { ButRapportClick(); }));
}

TFrmRapporten::~TFrmRapporten() = default;

void TFrmRapporten::FormShow()
{
    // Until the user chooses otherwise, the names of the reports are in sight, and a page beside them.
    auto& links = ReportScreen.SplitHorizontal;
    if (links <= 0 || links == links.standaardwaarde())
        links = NsStyle::schaal(230);
    if (ReportScreen.ScreenWidth == ReportScreen.ScreenWidth.standaardwaarde())
        ReportScreen.ScreenWidth = NsStyle::schaal(780);
    // The defaults above are filled in first, because the window and the splitter take their sizes
    // from these settings.
    zetOpPlaats(this, ReportScreen, Plaatsvolgorde::linksBoven);
    verdeelSplitter(ui->Splitter, links, width());
    bouwBoom();
}

void TFrmRapporten::FormHide()
{
    onthoudPlaats(this, ReportScreen, Plaatsvolgorde::linksBoven);
    ReportScreen.SplitHorizontal = ui->Splitter->sizes().constFirst();
}

void TFrmRapporten::FormDeactivate()
{
    FormHide();
}

void TFrmRapporten::bouwBoom()
{
    const struct {
        QString bijschrift, map, pagina;
        int soort;
    } wortels[] = {
        {u"Standaard tekstrapporten"_s, geefSjablonenFolder(), u"Standaard rapporten"_s, rpTekst},
        {u"Standaard grafische rapporten"_s, geefSjablonenFolder(), u"Grafische rapporten"_s, rpGrafisch},
        {u"Overige rapporten"_s, NsKwistelFolder::geefInvoegtoepassingenFolder(), {}, rpOverig},
    };
    // Taken before clear, which deletes the nodes and with them the key.
    const QTreeWidgetItem* vorige = ui->TreeViewRapporten->currentItem();
    const QVariant gekozen = vorige ? vorige->data(0, Qt::UserRole) : QVariant();
    ui->TreeViewRapporten->clear();
    QTreeWidgetItem* top = ui->TreeViewRapporten->invisibleRootItem();
    for (const auto& wortel : wortels) {
        auto ingangen = leesRapporten(wortel.map, wortel.soort, wortel.soort);
        // The general information shortcut is left out here, since it gets a node of its own after
        // the roots.
        std::erase_if(ingangen, [](const Rapportingang& ingang) {
            return ingang.soort == rpKoppeling && ingang.pad.compare(informatie, Qt::CaseInsensitive) == 0;
        });
        if (ingangen.empty())
            continue;
        // The untranslated caption serves as path, so the root's key does not depend on the
        // language.
        auto* knoop = new Knoop(top, ClsVertaler::vertaal(wortel.bijschrift), wortel.bijschrift, wortel.soort, true);
        knoop->vastePagina = wortel.pagina;
        vulBoom(knoop, ingangen);
    }
    const QString algemeen = geefSjablonenFolder() + informatie;
    if (Bestandssysteem::bestaat(algemeen + u".html"_s) && Bestandssysteem::bestaat(algemeen + u".klnk"_s))
        new Knoop(top, ClsVertaler::vertaal(informatie), informatie, rpTekst, false);
    // Opens levels 0 and 1, so the roots, their entries and what lies directly in those are in
    // sight.
    ui->TreeViewRapporten->expandToDepth(1);
    // On the first showing nothing was selected, so the first root is taken; in an empty tree
    // child(0) is null.
    ui->TreeViewRapporten->setCurrentItem(gekozen.isValid() ? zoekItem(ui->TreeViewRapporten, gekozen) : top->child(0));
}

void TFrmRapporten::vulBoom(QTreeWidgetItem* ouder, const std::vector<Rapportingang>& ingangen)
{
    // An entry with contents becomes a folder and is filled by the same method; one without
    // contents is a report and ends the recursion.
    for (const Rapportingang& ingang : ingangen)
        vulBoom(new Knoop(ouder, ingang.bijschrift, ingang.pad, ingang.soort, !ingang.inhoud.empty()), ingang.inhoud);
}

void TFrmRapporten::TreeViewRapportenChange()
{
    // The nodes of this tree are all made as Knoop, which is what makes the cast valid.
    auto* knoop = static_cast<Knoop*>(ui->TreeViewRapporten->currentItem());
    ui->ButRapport->setEnabled(knoop && !knoop->sjabloon().isEmpty());
    if (!knoop)
        return;
    knoop->setExpanded(true);
    ui->TreeViewRapporten->setProperty("HelpContext", knoop->soort == rpTekst      ? helpTekst
                                                      : knoop->soort == rpGrafisch ? helpGrafisch
                                                                                   : helpOverig);
    ui->Browser->Navigate(knoop->pagina());
}

void TFrmRapporten::ButRapportClick()
{
    // Double-clicks arrive here too and do not depend on the button being enabled, so the template
    // is looked up again: a folder or an empty file starts nothing.
    if (const auto* knoop = static_cast<Knoop*>(ui->TreeViewRapporten->currentItem()))
        if (const QString sjabloon = knoop->sjabloon(); !sjabloon.isEmpty())
            startRapport(sjabloon);
}

bool TFrmRapporten::BrowserBeforeNavigate2(const QUrl& url, const QString& adres)
{
    // Answers the browser: true lets it go to the page, false keeps it where it is because the
    // link stands for a report.
    if (!adres.contains(rapportmerk, Qt::CaseInsensitive))
        return true;
    // For example /map/[REPORT]Lijst.klnk becomes /map/Lijst.klnk, and then the target of that
    // shortcut.
    QString sjabloon = url.isLocalFile() ? url.toLocalFile() : adres;
    sjabloon.remove(rapportmerk, Qt::CaseInsensitive);
    if (sjabloon.endsWith(u".klnk", Qt::CaseInsensitive))
        sjabloon = NsBestand::ResolveShortCut(sjabloon);
    // The start is handed to zodraVrij instead of running inside the browser's callback; sjabloon
    // is captured by value, as the local ends with this call.
    Toepassing::zodraVrij(this, "TFrmRapporten::startRapport", [this, sjabloon] { startRapport(sjabloon); });
    return false;
}

void TFrmRapporten::startRapport(const QString& sjabloon)
{
    if (!huidigePersoon)
        return;
    const Qt::KeyboardModifiers toetsen = buitenwereld().toetsen();
    // The qualification is needed, as the member of the same name hides the helper. Ctrl and
    // Shift, as held at this moment, become two of its arguments.
    NsRapportHelper::startRapport(this, Database->personenlijst.geefKopie(huidigePersoon->persoonId), sjabloon, nullptr,
                                  toetsen.testFlag(Qt::ControlModifier), toetsen.testFlag(Qt::ShiftModifier), false);
}
