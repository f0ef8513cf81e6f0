/*
 * Shows a page in a browser pane and lets the user walk through it, save it, print it or open it
 * elsewhere. toon records the folder, the name and the origin of the page, and these decide later
 * whether saving takes one file or the whole report. Links pass through BrowserBeforeNavigate2,
 * which sends jumps to persons and some web addresses elsewhere. Temporary folders are gathered
 * while the window is used and deleted together when it closes.
 */
#include "reports/sFrmPreview.h"
#include "database/boomsignalen.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/uitzondering.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "reports/rapportkopie.h"
#include "services/clsVertaler.h"
#include "services/eigenmap.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/vensters/kiesMap.h"
#include "services/vensters/vensterplaats.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/rapportmap.h"
#include "storage/nsDeelbestanden.h"
#include "ui_sFrmPreview.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::TextViewer;

namespace
{
constexpr QStringView sprongmerk = Rapportkopie::sprongmerk;
constexpr int ontwerpbreedte = 862;
constexpr QSize nooitGekozenMaat(300, 800); // what the settings hold until a preview has been closed

QStringList bewaarfilters(const QString& soort)
{
    const QString alle = ClsVertaler::vertaal(u"Alle bestanden"_s) + u" (*)"_s;
    // An unknown kind counts as HTML. For "rtf" the filters are "RTF (*.rtf)" and the one for all
    // files.
    if (soort.isEmpty() || QStringList{u"html"_s, u"htm"_s, u"shtml"_s, u"shtm"_s}.contains(soort, Qt::CaseInsensitive))
        return {u"HTML (*.html *.htm *.shtml *.shtm)"_s, alle};
    return {soort.toUpper() + u" (*."_s + soort.toLower() + u')', alle};
}
} // namespace

TFrmPreview::TFrmPreview(QWidget* eigenaar) : ClsVensterbasis(eigenaar), ui(new Ui::FrmPreview)
{
    zetVenstersoort(eVenstersoort::preview);
    bouw(*ui);
    bouwKnoppen();
    ui->Browser->voorPdf = Rapportkopie::zonderBuren;
    ui->Browser->weigerPdf = [](const QString& pad) {
        Eigenmap::geefAanGebruiker(pad);
        return NsBestand::weigerOpenStamboom(pad);
    };
    ui->Browser->voorNavigatie = std::bind_front(&TFrmPreview::BrowserBeforeNavigate2, this);
    connect(ui->Browser, &Webweergave::historieVeranderd, this, &TFrmPreview::BrowserCommandStateChange);
    connect(ui->Browser, &Webweergave::linkAangewezen, this, [this](const QString& adres) {
        // An empty message clears the status bar, so the address of a jump to a person is not
        // shown.
        ui->StatusBar->showMessage(adres.contains(sprongmerk) ? QString() : adres);
    });
    // The next new person may get the id, and the page is not about him.
    connect(&boomsignalen(), &Boomsignalen::persoonVerwijderd, this, [this](std::uint32_t id) { verwijderd << id; });
    // Must follow bouwKnoppen, since it looks up the two actions by name. Both start disabled, as
    // there is no history yet.
    BrowserCommandStateChange(false, false);
}

TFrmPreview::~TFrmPreview()
{
    ruimOp(); // the program ends with this window open
}

void TFrmPreview::bouwKnoppen()
{
    // The name becomes the object name of the action and the label given to veilig.
    // BrowserCommandStateChange finds "ButBack" and "ButForward" by it and uses the result without
    // a check, so a change of name must be made in both places.
    static constexpr struct {
        const char* naam;
        const char16_t* hint;
        const char* pictogram;
        void (TFrmPreview::*klik)();
        bool nieuweGroep;
        const char* toets = ""; // the page keeps Tab for itself; printing has its key there
    } knoppen[] = {
        {"ButBack", u"Vorige", "vorige", &TFrmPreview::ButBackClick, false, "Alt+Left"},
        {"ButForward", u"Volgende", "volgende", &TFrmPreview::ButForwardClick, false, "Alt+Right"},
        {"ButSave", u"Opslaan...", "opslaan", &TFrmPreview::ButSaveClick, true, "Ctrl+S"},
        {"tbOpen", u"Openen...", "openen", &TFrmPreview::tbOpenClick, false, "Ctrl+O"},
        {"ButBrowser", u"Openen in browser...", "browser", &TFrmPreview::ButBrowserClick, false, "Ctrl+B"},
        {"ButPrint", u"Afdrukken...", "afdrukken", &TFrmPreview::ButPrintClick, true},
        {"ButPrintSetup", u"Printer-instellingen...", "paginainstelling", &TFrmPreview::ButPrintSetupClick, false},
    };
    for (const auto& knop : knoppen) {
        if (knop.nieuweGroep)
            ui->Knoppenbalk->addSeparator();
        QAction* actie = ui->Knoppenbalk->addAction(pictogram(knop.pictogram), QString::fromUtf16(knop.hint));
        actie->setObjectName(QLatin1String(knop.naam));
        // Without a tooltip of its own Qt would derive one from the text and leave out the dots.
        actie->setToolTip(actie->text());
        // An empty text gives an empty key sequence, so the action has no shortcut.
        actie->setShortcut(QKeySequence(QLatin1String(knop.toets)));
        connect(actie, &QAction::triggered, this, veilig(knop.naam, [this, klik = knop.klik] { (this->*klik)(); }));
    }
}

void TFrmPreview::toon(const QString& bestand, const QString& soort, bool tijdelijkeMap, bool vanRapport, bool benoemd)
{
    const QString pad = QDir::cleanPath(
        Bestandssysteem::metSchuineStrepen(Bestandssysteem::zoekBestand(NsBestand::volledigPad(bestand))));
    // These fields describe the page that was opened here, not one reached later by a link.
    // bewaarPagina therefore asks the browser which page is in view and compares its folder with
    // this one.
    map = NsBestand::mapUitPad(pad);
    bestandsnaam = NsBestand::bestandsnaamUitPad(pad);
    uitvoersoort = soort;
    uitRapport = vanRapport;
    benoemdBestand = benoemd;
    // Added to the earlier folders, not put in their place, for a window can show several pages
    // one after another.
    if (tijdelijkeMap)
        tijdelijkeMappen << map;
    setWindowTitle(pad);
    ui->Browser->Navigate(QUrl::fromLocalFile(pad));
}

void TFrmPreview::toonIntern(const QString& bestand)
{
    toon(bestand, u"html"_s, true, false, false);
}

void TFrmPreview::FormShow()
{
    // Both measures must be the initial ones; a size left by the user is respected. Only the width
    // is replaced, the height stays 800.
    if (QSize(TextViewer.ScreenWidth, TextViewer.ScreenHeight) == nooitGekozenMaat)
        TextViewer.ScreenWidth = ontwerpbreedte; // room for a line of a report
    zetOpPlaats(this, TextViewer);
    ui->Browser->setFocus();
}

void TFrmPreview::FormClose(Sluitactie& actie)
{
    onthoudPlaats(this, TextViewer);
    // Has to be tested before ruimOp, which empties the list. A window whose files are about to go
    // is freed, for its pages could not be shown again.
    if (!tijdelijkeMappen.isEmpty())
        actie = Sluitactie::geefVrij;
    // The page is closed before the folder it was loaded from is deleted.
    ui->Browser->sluitPagina();
    ruimOp();
}

void TFrmPreview::ruimOp()
{
    // The list is emptied before the deleting starts, so the second call, from the destructor
    // after a normal close, finds nothing to do.
    for (const QString& tijdelijk : std::exchange(tijdelijkeMappen, {}))
        Eigenmap::verwijder(tijdelijk);
}

// True lets the browser load the address itself; false means that it was dealt with here and the
// page stays.
bool TFrmPreview::BrowserBeforeNavigate2(const QUrl& url, const QString& adres)
{
    if (const qsizetype merk = adres.indexOf(sprongmerk); merk >= 0) {
        // All that follows the mark must be a number: "[JUMP]123" gives 123. Anything else gives
        // 0, and then nobody is shown, but the browser may not follow the link either.
        if (const std::uint32_t id = adres.mid(merk + sprongmerk.size()).toUInt())
            Toepassing::zodraVrij(this, "TFrmPreview::gaNaarPersoon", [this, id] {
                // Tested when the postponed call runs and not when the link is clicked, because
                // the person may be removed in between.
                if (!verwijderd.contains(id))
                    Q_EMIT boomsignalen().toonPersoonGevraagd(id);
            });
        return false;
    }
    if (adres.contains(u"MYHERITAGE", Qt::CaseInsensitive))
        return true;
    const bool www = adres.startsWith(u"www.", Qt::CaseInsensitive);
    if (!www && !adres.startsWith(u"http://", Qt::CaseInsensitive))
        return true;
    buitenwereld().open(www ? QUrl(u"http://"_s + adres) : url);
    return false;
}

void TFrmPreview::BrowserCommandStateChange(bool terug, bool vooruit)
{
    findChild<QAction*>(u"ButBack"_s)->setEnabled(terug);
    findChild<QAction*>(u"ButForward"_s)->setEnabled(vooruit);
}

void TFrmPreview::ButBackClick()
{
    ui->Browser->GoBack();
}

void TFrmPreview::ButForwardClick()
{
    ui->Browser->GoForward();
}

void TFrmPreview::ButSaveClick()
{
    // Without a name worth keeping the user chooses a file name, and the source arrives later
    // through the callback. A named file keeps its name, so only a folder is asked for.
    if (!benoemdBestand)
        return ui->Browser->geefBroncode([this](const QByteArray& broncode) { bewaarPagina(broncode); });
    if (QString doelmap = NsKwistelFolder::geefRapportuitvoerFolder(); NsBestand::kiesMap(this, doelmap))
        bewaarRapport(NsBestand::metScheider(doelmap), bestandsnaam, bestandsnaam);
}

void TFrmPreview::bewaarPagina(const QByteArray& broncode)
{
    const QString doel =
        NsBestand::kiesBewaarpad(this, {ClsVertaler::vertaal(u"Bewaren"_s), NsKwistelFolder::geefRapportuitvoerFolder(),
                                        bewaarfilters(uitvoersoort)});
    if (doel.isEmpty())
        return;
    // The refusals come before the first write, so that a target that is a family tree or is in
    // use stays untouched.
    if (NsBestand::weigerOpenStamboom(doel))
        return;
    if (NsBestand::bestandInGebruik(doel))
        throw EInGebruik(NsBestand::foutmeldingBestandOpenen(doel, {}, {}));
    // The user may have followed a link since toon, so the page in view need not be the one that
    // was opened.
    const QString doelmap = NsBestand::mapUitPad(doel), getoond = ui->Browser->url().toLocalFile();
    // Only the page itself is saved when it is no report, when the page in view lies in another
    // folder, or when the target is the folder of the report, where its other files already are.
    // Canonical paths make two spellings of one folder equal.
    if (!uitRapport || NsBestand::mapUitPad(getoond) != map ||
        Bestandssysteem::canoniek(doelmap) == Bestandssysteem::canoniek(map))
        return Bestandssysteem::vervangBestand(doel, Rapportkopie::zonderSprongen(broncode));
    bewaarRapport(doelmap, NsBestand::bestandsnaamUitPad(getoond), NsBestand::bestandsnaamUitPad(doel));
}

// The pictures, style sheets and further pages of a report go where its page goes.
void TFrmPreview::bewaarRapport(const QString& doelmap, const QString& pagina, const QString& nieuweNaam)
{
    // Copying a report onto its own folder would replace the pages with versions that have lost
    // their links to persons.
    if (!uitRapport || Bestandssysteem::canoniek(doelmap) == Bestandssysteem::canoniek(map))
        return;
    // One object serves both the question and the writing, so the names the user agrees to are the
    // names that are written.
    const Rapportkopie kopie(map, doelmap, pagina, nieuweNaam);
    QStringList andere = kopie.zouVervangen();
    // One refused file stops the whole copy, before a question is asked or a file is written.
    if (std::any_of(andere.begin(), andere.end(),
                    [&](const QString& naam) { return NsBestand::weigerOpenStamboom(doelmap + naam); }))
        return;
    if (!benoemdBestand)
        andere.removeOne(nieuweNaam); // the dialog has asked
    // Limits only the names in the question. With twelve such files ten are named, but a yes
    // replaces all twelve.
    constexpr int genoemd = 10;
    if (andere.isEmpty() || vraagJaNee(ClsVertaler::vertaal(u"In deze map staan andere bestanden met dezelfde naam. "
                                                            "Overschrijven?"_s) +
                                       u"\n\n"_s + andere.mid(0, genoemd).join(u'\n')))
        kopie.schrijf();
}

void TFrmPreview::tbOpenClick()
{
    QFileDialog dlgOpen(this, {}, NsKwistelFolder::geefRapportuitvoerFolder(), u"HTML (*.htm *.html *.shtm *.shtml)"_s);
    dlgOpen.setFileMode(QFileDialog::ExistingFile);
    if (dlgOpen.exec() != QDialog::Accepted || dlgOpen.selectedFiles().isEmpty())
        return;
    const QString pad = dlgOpen.selectedFiles().constFirst();
    // The extension loses its dot: ".html" becomes "html". With the three flags off, the folder of
    // the user is not deleted on closing and its other files are not copied along.
    toon(pad, NsBestand::extensieUitPad(pad).mid(1), false, false, false);
}

void TFrmPreview::ButBrowserClick()
{
    QString pad = map + bestandsnaam;
    const QByteArray pagina = Bestandssysteem::inhoudVanBestand(pad);
    // Only pages from a report or from a temporary folder of this window are searched for jumps; a
    // file that the user opened goes to the browser unchanged.
    const bool isVanRapport = uitRapport || tijdelijkeMappen.contains(map);
    // If removing the jumps changes nothing there are none, and the file can be opened where it
    // lies, without a copy.
    if (isVanRapport && Rapportkopie::zonderSprongen(pagina) != pagina) {
        const QString voorBrowser = maakVerseRapportmap();
        // Registered before the writing, so that the folder is also deleted on closing when
        // schrijf raises halfway. The copy in the browser thus lasts no longer than this window,
        // while the preview keeps its own page with working links.
        verwijderBijSluiten(voorBrowser);
        Rapportkopie(map, voorBrowser, bestandsnaam, bestandsnaam).schrijf();
        pad = voorBrowser + bestandsnaam;
    }
    buitenwereld().open(QUrl::fromLocalFile(pad));
}

void TFrmPreview::ButPrintClick()
{
    ui->Browser->afdrukken();
}

void TFrmPreview::ButPrintSetupClick()
{
    ui->Browser->printerInstellen();
}
