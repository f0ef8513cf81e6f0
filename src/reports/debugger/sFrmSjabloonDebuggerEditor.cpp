/*
 * Keeps the editor pages of the template debugger: it opens, names, locks, reloads, saves and
 * closes them. The tab widget itself is the list of open pages, and the other functions reach them
 * through paginas, actieveMemo and zoekPagina. A page comes in through voegPaginaToe, which ties
 * its signals to the window, and leaves through sluitPagina. A page and its breakpoints are linked
 * by file path alone, so a path from a dialog or a run goes through schoonPad before it is
 * compared. The lock on the pages follows debugActief, which therefore has to be set before
 * vergrendelPaginas is called.
 */
#include "platform/bestandssysteem.h"
#include "platform/uitzondering.h"
#include "platform/vensters/veilig.h"
#include "reports/debugger/sDlgMemoZoeken.h"
#include "reports/debugger/sFrmSjabloonDebugger.h"
#include "reports/debugger/vensters/sjabloonmemo.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/vensters/kiesMap.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/sDlgVraag.h"
#include "ui_sFrmSjabloonDebugger.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using namespace NsSjabloonDebugger;

namespace
{
QStringList filters()
{
    return {ClsVertaler::vertaal(u"Kwistel sjabloon"_s) + u" (*.ksj *.ksjl)"_s, u"HTML (*.html *.htm)"_s,
            u"CSS (*.css)"_s};
}

// A new template belongs where the reports window will list it.
QString mapVan(const QString& begin)
{
    // Given a path, the dialog starts in that file's folder. Without one it starts in the own
    // folder, which is made first so that the dialog has somewhere to open.
    if (!begin.isEmpty())
        return NsBestand::mapUitPad(begin);
    const QString eigenMap = NsKwistelFolder::geefInvoegtoepassingenFolder();
    Bestandssysteem::maakMappen(eigenMap);
    return eigenMap;
}

// Both answer an empty path when the user cancels.
QString kiesBestand(QWidget* eigenaar, const QString& begin)
{
    QFileDialog dialoog(eigenaar, ClsVertaler::vertaal(u"Openen"_s), mapVan(begin));
    dialoog.setNameFilters(filters());
    dialoog.setFileMode(QFileDialog::ExistingFile);
    return dialoog.exec() == QDialog::Accepted ? schoonPad(dialoog.selectedFiles().value(0)) : QString();
}

QString kiesDoel(QWidget* eigenaar, const QString& begin)
{
    // An empty begin means a page that was never saved: the title is then "Nieuw" instead of
    // "Bewaar als".
    return schoonPad(NsBestand::kiesBewaarpad(
        eigenaar, {ClsVertaler::vertaal(begin.isEmpty() ? u"Nieuw"_s : u"Bewaar als"_s),
                   NsBestand::metScheider(mapVan(begin)) + NsBestand::bestandsnaamUitPad(begin), filters()}));
}
} // namespace

void TFrmSjabloonDebugger::bouwEditor()
{
    ui->MemoTabbladen->toon(ui->MultiFileMemo);
    // The dialog gets a function and not a page, because the active page can change or be closed
    // while the dialog lives.
    MemoFindDialog = new TDlgMemoZoeken(this, [this] { return actieveMemo(); });
    connect(MemoFindDialog, &TDlgMemoZoeken::zoektekstGewijzigd, this, &TFrmSjabloonDebugger::werkActiesBij);
    connect(ui->MultiFileMemo, &QTabWidget::currentChanged, this, &TFrmSjabloonDebugger::werkActiesBij);
    // The tab number can serve as an index because paginas lists the pages in tab order.
    connect(ui->MultiFileMemo, &QTabWidget::tabCloseRequested, this,
            veilig("MultiFileMemoClosePage", [this](int tab) { sluitPagina(paginas().at(std::size_t(tab))); }));
}

// ---- pages

Sjabloonmemo* TFrmSjabloonDebugger::actieveMemo() const
{
    // Null when no tab is open, so callers have to test for it or be reachable only with a page.
    // The cast relies on the tab widget holding nothing but Sjabloonmemo pages.
    return static_cast<Sjabloonmemo*>(ui->MultiFileMemo->currentWidget());
}

// The answer is a separate list, so a caller can close tabs while walking through it without
// skipping a page.
std::vector<Sjabloonmemo*> TFrmSjabloonDebugger::paginas() const
{
    std::vector<Sjabloonmemo*> alle;
    for (int tab = 0; tab < ui->MultiFileMemo->count(); ++tab)
        alle.push_back(static_cast<Sjabloonmemo*>(ui->MultiFileMemo->widget(tab)));
    return alle;
}

// An empty name finds nothing, so new pages that have no file yet are never taken for one another.
// The comparison is exact, upper and lower case included.
Sjabloonmemo* TFrmSjabloonDebugger::zoekPagina(const QString& bestand) const
{
    for (Sjabloonmemo* pagina : paginas())
        if (!bestand.isEmpty() && pagina->bestandsnaam() == bestand)
            return pagina;
    return nullptr;
}

// Takes over the page: addTab makes the tab widget its owner, and sluitPagina deletes it. The
// lambdas below keep the bare pointer, which works because Qt drops a connection when its sender,
// here the page, is destroyed.
Sjabloonmemo* TFrmSjabloonDebugger::voegPaginaToe(std::unique_ptr<Sjabloonmemo> nieuw)
{
    Sjabloonmemo* pagina = nieuw.release();
    QTabWidget* boek = ui->MultiFileMemo;
    const int tab = boek->addTab(pagina, {});
    benoemPagina(pagina);
    // A page can also be opened during a run, when toonLoopregel shows a file that had no tab, so
    // it has to take the current lock at once.
    pagina->vergrendel(debugActief);
    pagina->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(pagina, &QWidget::customContextMenuRequested, this, [this, pagina](const QPoint& plaats) {
        // The commands are about the word and the line that were clicked.
        if (!pagina->hasSelectedText())
            pagina->SendScintilla(pagina->SCI_GOTOPOS,
                                  pagina->SendScintilla(pagina->SCI_POSITIONFROMPOINT, plaats.x(), long(plaats.y())));
        MenuMemoLijst->popup(pagina->mapToGlobal(plaats));
    });
    connect(pagina, &Sjabloonmemo::gootGeklikt, this,
            veilig("DebugvensterGutterClick", [this, pagina](int regel) { schakelBreekpunt(pagina, regel); }));
    // Lines that come or go move the marks in the margin; the line numbers in breekpunten have to
    // follow them.
    connect(pagina, &Sjabloonmemo::linesChanged, this, [this, pagina] { volgBreekpunten(pagina); });
    for (const auto signaal : {&Sjabloonmemo::textChanged, &Sjabloonmemo::selectionChanged})
        connect(pagina, signaal, this, &TFrmSjabloonDebugger::werkActiesBij);
    boek->setCurrentIndex(tab);
    pagina->setFocus();
    werkActiesBij();
    return pagina;
}

// Needed after each change of the page's path. The page must already be in the tab widget, since
// its tab is looked up here. The tab shows the bare file name and the tooltip the full path.
void TFrmSjabloonDebugger::benoemPagina(Sjabloonmemo* pagina)
{
    const int tab = ui->MultiFileMemo->indexOf(pagina);
    const QString naam = alsBijschrift(NsBestand::bestandsnaamUitPad(pagina->bestandsnaam()));
    ui->MultiFileMemo->setTabText(tab, naam.isEmpty() ? ClsVertaler::vertaal(u"Nieuw"_s) : naam);
    ui->MultiFileMemo->setTabToolTip(tab, pagina->bestandsnaam());
    ui->MemoTabbladen->vernieuw();
}

void TFrmSjabloonDebugger::vergrendelPaginas()
{
    for (Sjabloonmemo* pagina : paginas())
        pagina->vergrendel(debugActief);
    werkActiesBij();
}

// Answers false when the page stays: a run is active outside step mode, or the user cancelled the
// question or the saving. The breakpoints of a closed page remain in the list, without a mark.
bool TFrmSjabloonDebugger::sluitPagina(Sjabloonmemo* pagina)
{
    if ((debugActief && !stapModus) || !bewaarDesgewenst(pagina))
        return false;
    vergeetMerken(pagina->bestandsnaam());
    // removeTab only takes the page out of the tab widget and does not destroy it, hence the
    // delete that follows. The path was needed before that, to let go of the marks.
    ui->MultiFileMemo->removeTab(ui->MultiFileMemo->indexOf(pagina));
    delete pagina;
    ui->MemoTabbladen->vernieuw();
    werkActiesBij();
    return true;
}

void TFrmSjabloonDebugger::ActSluitDeAndereTabbladenExecute()
{
    // The first page that refuses to close ends the round. The questions along the way bring other
    // pages to the front, so the page that stays is made current again at the end.
    Sjabloonmemo* blijver = actieveMemo();
    for (Sjabloonmemo* pagina : paginas())
        if (pagina != blijver && !sluitPagina(pagina))
            break;
    ui->MultiFileMemo->setCurrentWidget(blijver);
}

// ---- opening

void TFrmSjabloonDebugger::MitBestandNieuwClick()
{
    // The page has no path until it is saved, so zoekPagina does not find it and it takes no
    // breakpoints.
    voegPaginaToe(std::make_unique<Sjabloonmemo>(functies));
}

void TFrmSjabloonDebugger::MitBestandOpenClick()
{
    openEnOnthoud(kiesBestand(this, actieveMemo() ? actieveMemo()->bestandsnaam() : QString()));
}

// Answers the page that shows the file, with its tab in front, or null when the name is empty or
// the file does not exist. A file that is already open keeps its page and any unsaved text; it is
// not read again.
Sjabloonmemo* TFrmSjabloonDebugger::openBestand(const QString& bestand)
{
    if (bestand.isEmpty())
        return nullptr;
    const QString pad = schoonPad(Bestandssysteem::zoekBestand(bestand));
    if (Sjabloonmemo* pagina = zoekPagina(pad)) {
        ui->MultiFileMemo->setCurrentWidget(pagina);
        return pagina;
    }
    if (!Bestandssysteem::bestaat(pad))
        return nullptr;
    // The file is loaded before the page gets a tab and its connections. Loading thus sends no
    // signals to this window, and if it throws, the unique_ptr cleans up the page and no empty tab
    // is left behind.
    auto pagina = std::make_unique<Sjabloonmemo>(functies);
    pagina->laad(pad);
    return voegPaginaToe(std::move(pagina));
}

void TFrmSjabloonDebugger::openEnOnthoud(const QString& bestand)
{
    const Sjabloonmemo* pagina = openBestand(bestand);
    if (!pagina)
        return;
    voegToeAanGeschiedenis(pagina->bestandsnaam());
    // HTML and CSS files do go into the history, but only a template is remembered as the last one
    // opened.
    if (isSjabloon(pagina->bestandsnaam()))
        NsProgrammaSettings::Debugger.LastOpen = pagina->bestandsnaam();
}

// Another program may have changed a file that is open here. The run takes what is on the disk, so that is what shows.
void TFrmSjabloonDebugger::herlaadVervangen()
{
    for (Sjabloonmemo* pagina : paginas()) {
        // Unsaved text in the page wins over the file on the disk; such a page is left as it is.
        if (pagina->isGewijzigd() || !pagina->isVervangen())
            continue;
        const int regel = pagina->cursorregel();
        vergeetMerken(pagina->bestandsnaam()); // emptying the page would move them all to its first line
        pagina->laad(pagina->bestandsnaam());
        for (ClsSjabloonDebuggerBreekpunt& punt : breekpunten)
            if (punt.bestandsnaam == pagina->bestandsnaam())
                punt.merk = pagina->zetBreekpunt(punt.regel);
        pagina->gaNaarRegel(regel);
    }
}

// ---- saving

bool TFrmSjabloonDebugger::bewaarBestand(Sjabloonmemo* pagina)
{
    // True means that the text of the page is on the disk, which startOfVervolg needs before it
    // runs the file. A page without a file, or whose file has disappeared, goes by way of
    // bewaarAls.
    if (pagina->bestandsnaam().isEmpty() || !Bestandssysteem::bestaat(pagina->bestandsnaam()))
        return bewaarAls(pagina);
    if (pagina->isGewijzigd()) { // else a change made with another program would be lost for nothing
        if (pagina->isVervangen()) {
            const Antwoord elders =
                stelVraag(ClsVertaler::vertaal(u"Dit bestand is intussen met een ander programma gewijzigd:"_s) +
                              u"\r\n"_s + pagina->bestandsnaam() + u"\r\n\r\n"_s +
                              ClsVertaler::vertaal(u"Wilt u uw tekst onder een andere naam bewaren?"_s) + u"\r\n"_s +
                              ClsVertaler::vertaal(u"Als u Nee kiest, wordt het gewijzigde bestand overschreven."_s),
                          true);
            // Three answers, three ways: yes saves under another name and passes on how that went,
            // no falls through to the overwriting below, and cancelling answers false with nothing
            // written.
            if (elders != Antwoord::nee)
                return elders == Antwoord::ja && bewaarAls(pagina);
        }
        pagina->bewaar(pagina->bestandsnaam());
    }
    werkActiesBij();
    return true;
}

bool TFrmSjabloonDebugger::bewaarAls(Sjabloonmemo* pagina)
{
    ui->MultiFileMemo->setCurrentWidget(pagina);
    const QString oud = pagina->bestandsnaam(), nieuw = kiesDoel(this, oud);
    if (nieuw.isEmpty())
        return false;
    // Two pages of one file would overwrite each other's work.
    if (const Sjabloonmemo* ander = zoekPagina(nieuw); ander && ander != pagina)
        throw Exception(ClsVertaler::vertaal(u"Bestand is geopend in een ander tabblad"_s) + u": "_s + nieuw);
    // Writing comes before everything that depends on the new name. If it throws, the marks, the
    // breakpoints and the caption are still those of the old file.
    pagina->bewaar(nieuw);
    if (nieuw != oud) { // the breakpoints stay with the old file
        pagina->wisBreekpunten();
        vergeetMerken(oud);
    }
    benoemPagina(pagina);
    werkActiesBij();
    return true;
}

// Stops at the first page that is not saved. With three changed pages and a cancel at the second,
// the first is on the disk and the third has not been asked about.
bool TFrmSjabloonDebugger::bewaarAlles()
{
    const auto alle = paginas();
    return std::all_of(alle.begin(), alle.end(),
                       [this](Sjabloonmemo* pagina) { return !pagina->isGewijzigd() || bewaarBestand(pagina); });
}

bool TFrmSjabloonDebugger::isErGewijzigd() const
{
    const auto alle = paginas();
    return std::any_of(alle.begin(), alle.end(), std::mem_fn(&Sjabloonmemo::isGewijzigd));
}

// True: the page may go.
bool TFrmSjabloonDebugger::bewaarDesgewenst(Sjabloonmemo* pagina)
{
    if (!pagina->isModified())
        return true;
    ui->MultiFileMemo->setCurrentWidget(pagina);
    // The window may be hidden by now, so the question names the file.
    const QString naam = pagina->bestandsnaam().isEmpty() ? ClsVertaler::vertaal(u"Nieuw"_s) : pagina->bestandsnaam();
    const Antwoord antwoord = stelVraag(ClsVertaler::vertaal(u"Bestand opslaan?"_s) + u"\r\n\r\n"_s + naam, true);
    // No lets the page go with its changes lost; yes lets it go only if the saving succeeds;
    // cancelling keeps it.
    return antwoord == Antwoord::nee || (antwoord == Antwoord::ja && bewaarBestand(pagina));
}

bool TFrmSjabloonDebugger::vraagOmTeBewaren()
{
    // Starts as false, so if the round breaks off on an error the answer is that not everything
    // has been dealt with.
    bool klaar = false;
    voerVeiligUit("TFrmSjabloonDebugger::vraagOmTeBewaren", [&] {
        const auto alle = paginas();
        klaar =
            std::all_of(alle.begin(), alle.end(), [this](Sjabloonmemo* pagina) { return bewaarDesgewenst(pagina); });
    });
    return klaar;
}

// ---- going to a line

void TFrmSjabloonDebugger::gaNaarRegel(Sjabloonmemo* pagina, int regel)
{
    ui->MultiFileMemo->setCurrentWidget(pagina);
    pagina->gaNaarRegel(regel);
    pagina->setFocus();
}

// Goes only to a file that is already open; otherwise nothing happens. springNaar is the one that
// opens a file for it.
void TFrmSjabloonDebugger::gaNaarBestandEnRegel(const ClsSjabloonBestandEnRegelnummer& plaats)
{
    if (Sjabloonmemo* pagina = zoekPagina(plaats.bestandsnaam))
        gaNaarRegel(pagina, plaats.regel);
}

void TFrmSjabloonDebugger::MitGaNaarRegelClick()
{
    TDlgVraagInvoer vraag(this, true, ClsVertaler::vertaal(u"Regel:"_s), ClsVertaler::vertaal(u"Sjablooncode"_s));
    if (vraag.ShowModal() == mrOk)
        gaNaarRegel(actieveMemo(), vraag.antwoord().toInt());
}
