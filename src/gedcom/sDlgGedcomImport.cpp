/*
 * Leads the user through one GEDCOM import: two paths or the open tree are chosen, ButImportClick
 * checks them, has the file read, lets the main window close the open tree if a new one is to
 * come, and then voerUit makes the change. The callbacks set in the constructor bring log, status
 * and progress back to the window and handle its events meanwhile. The flag bezig covers the
 * change itself, and gereed ends the use of the dialog. After a failed import into a new tree the
 * user can try again; after any other end only closing is left.
 */
#include "sDlgGedcomImport.h"
#include "database/clsDatabase.h"
#include "platform/berichten.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/vensters/kiesMap.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/nsDeelbestanden.h"
#include "ui_sDlgGedcomImport.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
// The windows behind the dialog show persons that the import moves and frees: they rest until it is done.
class AndereVenstersRusten
{
public:
    // Must be made before the import touches a person, because grab paints each window once more
    // from the live data.
    explicit AndereVenstersRusten(const QWidget* dialoog)
    {
        for (QWidget* venster : QApplication::topLevelWidgets())
            if (venster != dialoog && venster->isVisible()) {
                const QPixmap beeld = venster->grab();
                auto* scherm = new QLabel(venster);
                scherm->setPixmap(beeld);
                scherm->setAttribute(Qt::WA_OpaquePaintEvent); // so that nothing behind it is painted
                scherm->setGeometry(venster->rect());
                scherm->show();
                schermen << scherm;
            }
    }
    ~AndereVenstersRusten()
    {
        // A window may have been destroyed in the meantime, and its label with it. The QPointer is
        // null then, and deleting null does nothing.
        for (const QPointer<QWidget>& scherm : schermen)
            delete scherm.data();
    }

private:
    QList<QPointer<QWidget>> schermen; // a picture of each window, laid over it
};
} // namespace

// The callbacks capture this and are stored in the member invoer, so they don't outlive the
// dialog.
TDlgGedcomImport::TDlgGedcomImport(QWidget* eigenaar, Hoofdvenster deuren)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(new Ui::DlgGedcomImport), hoofdvenster(std::move(deuren))
{
    bouw(*ui);
    invoer.gedcom.status = ClsGedcom::rust;
    invoer.gedcom.opLog = [this](const QString& text, bool fout) { schrijfLog(text, fout); };
    invoer.gedcom.opStatus = [this](const QString& text) {
        ui->LblBar->setText(text);
        verwerkBerichten();
    };
    invoer.gedcom.opVoortgang = [this](int maximum, int positie) {
        ui->Bar->setRange(0, std::max(maximum, 1)); // 0 would make it a bar that runs without end
        ui->Bar->setValue(positie);
        ui->butOK->setEnabled(invoer.gedcom.status != ClsGedcom::rust); // the last steps can't be stopped
        verwerkBerichtenSoms(true);
    };
    const auto bij = [this](auto* zender, auto signaal, const char* naam, void (TDlgGedcomImport::*handeling)()) {
        connect(zender, signaal, this, veilig(naam, [this, handeling] { (this->*handeling)(); }));
    };
    bij(ui->Import, &QLineEdit::textChanged, "ImportChange", &TDlgGedcomImport::ImportChange);
    bij(ui->Output, &QLineEdit::textChanged, "ImportChange", &TDlgGedcomImport::ImportChange);
    bij(ui->SpeedButton1, &QToolButton::clicked, "ImportClick", &TDlgGedcomImport::ImportClick);
    bij(ui->SpeedButton2, &QToolButton::clicked, "OutputClick", &TDlgGedcomImport::OutputClick);
    bij(ui->ChkHuidig, &QCheckBox::toggled, "ChkHuidigClick", &TDlgGedcomImport::ChkHuidigClick);
    bij(ui->ButImport, &QPushButton::clicked, "ButImportClick", &TDlgGedcomImport::ButImportClick);
    bij(ui->butOK, &QPushButton::clicked, "butOKClick", &TDlgGedcomImport::butOKClick);
}

TDlgGedcomImport::~TDlgGedcomImport() = default;

void TDlgGedcomImport::FormShow()
{
    const auto& instellingen = NsProgrammaSettings::GEDCOMimport;
    ui->ChkHuidig->setEnabled(Database != nullptr);
    // The remembered choice counts only while a tree is open.
    ui->ChkHuidig->setChecked(Database && instellingen.InCurrenTree);
    ui->ChkNotitie->setChecked(instellingen.UnknownToNote);
    ui->ChkTussenvoegsel->setChecked(instellingen.ConvertPrefix);
    ui->ChkNaamconversie->setChecked(instellingen.NameUpperAndLowercase);
    toonPanelen(true, false);
    // Called directly as well, because toggled is not sent when setChecked changes nothing, and
    // the path controls and button text must fit the box in that case too.
    ChkHuidigClick();
}

void TDlgGedcomImport::FormHide()
{
    ui->MemoLog->clear();
}

void TDlgGedcomImport::FormClose(Sluitactie& actie)
{
    auto& instellingen = NsProgrammaSettings::GEDCOMimport;
    // A disabled box is off because there is no open tree, not because the user chose so. Saving
    // it would wipe the remembered choice.
    if (ui->ChkHuidig->isEnabled())
        instellingen.InCurrenTree = ui->ChkHuidig->isChecked();
    instellingen.UnknownToNote = ui->ChkNotitie->isChecked();
    instellingen.ConvertPrefix = ui->ChkTussenvoegsel->isChecked();
    instellingen.NameUpperAndLowercase = ui->ChkNaamconversie->isChecked();
    actie = Sluitactie::geefVrij;
    if (andereStamboom) // however the user left
        zetModaalResultaat(mrOk);
}

void TDlgGedcomImport::toonPanelen(bool dialoog, bool log)
{
    ui->PnlDialog->setVisible(dialoog);
    ui->PnlLog->setVisible(log);
    ui->Bar->setVisible(log);
}

// ---- the names of the two files

// The folder for GEDCOM files is no place for trees.
bool TDlgGedcomImport::stamboomToegestaan() const
{
    // Looks for the folder name anywhere in the path, so its subfolders are refused too. Whether
    // there is a path at all is up to invoerGeldig.
    return !ui->Output->text().contains(NsKwistelFolder::geefGedcomFolder());
}

bool TDlgGedcomImport::invoerGeldig() const
{
    // For an import into the open tree the second path doesn't matter, so it may be empty or
    // refused.
    const bool stamboom = ui->ChkHuidig->isChecked() || (!ui->Output->text().isEmpty() && stamboomToegestaan());
    return !ui->Import->text().isEmpty() && stamboom;
}

void TDlgGedcomImport::bepaalInvoer()
{
    // While an import runs, or after one has ended for good, a change of the paths must not bring
    // the button back.
    ui->ButImport->setEnabled(!bezig && !gereed && invoerGeldig());
}

void TDlgGedcomImport::ImportChange()
{
    if (!stamboomToegestaan())
        toonFout(vertaald(u"Stamboombestand mag niet opgeslagen worden in de map "_s) +
                 NsKwistelFolder::geefGedcomFolder());
    bepaalInvoer();
}

void TDlgGedcomImport::ChkHuidigClick()
{
    for (QWidget* control : std::initializer_list<QWidget*>{ui->LblStamboom, ui->Output, ui->SpeedButton2})
        control->setEnabled(!ui->ChkHuidig->isChecked());
    // The choice is remembered: a stranger's file must not end up among the user's own persons unseen.
    ui->ButImport->setText(vertaald(ui->ChkHuidig->isChecked() ? u"Import in huidige stamboom" : u"Import"));
    bepaalInvoer();
}

void TDlgGedcomImport::ImportClick()
{
    QFileDialog DlgOpen(this, windowTitle(), NsKwistelFolder::geefGedcomImportFolder(), u"GEDCOM (*.ged *.GED)"_s);
    DlgOpen.setFileMode(QFileDialog::ExistingFile);
    DlgOpen.setDefaultSuffix(u"ged"_s);
    if (DlgOpen.exec() != QDialog::Accepted)
        return;
    const QString gedcom = DlgOpen.selectedFiles().value(0);
    NsProgrammaSettings::Path.GedcomImport = NsBestand::mapUitPad(gedcom);
    ui->Import->setText(gedcom);
    const QString map = NsKwistelFolder::geefStambomenFolder();
    // For jansen.ged this proposes jansen.kwsb in the folder for trees.
    const QString voorstel = map + NsBestand::zonderExtensie(NsBestand::bestandsnaamUitPad(gedcom)) + u".kwsb"_s;
    const bool isOpen = Database && Bestandssysteem::zelfdeBestand(voorstel, Database->stamboompad);
    const bool naastGedcom = Bestandssysteem::zelfdeBestand(map, NsKwistelFolder::geefGedcomImportFolder());
    // No proposal when it would be the open tree itself, or when trees and GEDCOM files share a
    // folder. The empty path keeps the import button off until the user names a tree or chooses
    // the open one.
    ui->Output->setText(isOpen || naastGedcom ? QString() : voorstel);
}

void TDlgGedcomImport::OutputClick()
{
    static int keer = 0; // within one run of the program
    const QString huidig = NsBestand::zonderExtensie(NsBestand::bestandsnaamUitPad(ui->Output->text()));
    // A name already filled in goes first. Otherwise the proposals are Familie, then Familie2 and
    // Familie3; the number rises only after a path has been accepted.
    const QString naam = !huidig.isEmpty() ? huidig : keer ? u"Familie%1"_s.arg(keer + 1) : u"Familie"_s;
    // The import asks whether to replace a file.
    const QString pad = NsBestand::kiesBewaarpad(
        this, {windowTitle(), NsKwistelFolder::geefStambomenFolder() + naam, {u"Kwistel (*.kwsb)"_s}, {}, false});
    if (pad.isEmpty())
        return;
    NsProgrammaSettings::Path.FileNew = NsBestand::mapUitPad(pad);
    ++keer;
    ui->Output->setText(pad);
}

// ---- the import

// Completes the name of the new tree and answers whether it can be made.
bool TDlgGedcomImport::controleerStamboom(QString& pad)
{
    // Appends and doesn't replace: jansen becomes jansen.kwsb, and jansen.ged becomes
    // jansen.ged.kwsb. The caller goes on with the completed path, since pad is a reference.
    if (NsBestand::extensieUitPad(pad) != u".kwsb")
        pad += u".kwsb"_s;
    // A bare name puts the tree beside the GEDCOM file, not in whatever the working directory is.
    if (NsBestand::mapUitPad(pad).isEmpty())
        pad = NsBestand::mapUitPad(ui->Import->text()) + pad;
    ui->Output->setText(pad);
    const QString map = NsBestand::mapUitPad(pad);
    if (!Bestandssysteem::mapBestaat(map) && !Bestandssysteem::maakMappen(map)) {
        toonFout(metReden(vertaald(u"Map"_s) + u' ' + map + vertaald(u" kan niet gemaakt worden."_s)));
        return false;
    }
    // Comes before the question about overwriting, which would make no sense for the tree that is
    // open.
    if (NsBestand::weigerOpenStamboom(pad))
        return false;
    return !Bestandssysteem::bestaat(pad) || vraagJaNee(pad + vertaald(u" bestaat al. Overschrijven?"_s));
}

void TDlgGedcomImport::ButImportClick()
{
    // Read first, because the questions that follow take time and the keys may be released by
    // then. Control keeps the record files on disk during the import, Shift closes the dialog when
    // it has ended.
    const Qt::KeyboardModifiers toetsen = buitenwereld().toetsen();
    const QString gedcompad = NsBestand::getyptPad(ui->Import->text());
    if (!Bestandssysteem::bestaat(gedcompad)) {
        toonFout(vertaald(u"GEDCOM-bestand "_s) + gedcompad + vertaald(u" bestaat niet."_s));
        ui->Import->setFocus();
        ui->Import->selectAll();
        return;
    }
    const bool inHuidige = ui->ChkHuidig->isChecked();
    QString stamboompad = NsBestand::getyptPad(ui->Output->text());
    if (!inHuidige && !controleerStamboom(stamboompad))
        return;
    // Nothing is closed or replaced before the file has been read and the user has decided about the open tree.
    ui->MemoLog->clear();
    if (!invoer.lees(gedcompad))
        return toonPanelen(true, true);
    // A new tree can only be made while none is open. A missing callback, a user who wants to go
    // on with the tree, or a tree that is still there afterwards all end the attempt; what was
    // read is dropped and the dialog stays usable.
    if (!inHuidige && Database && (!hoofdvenster.sluitStamboom || !hoofdvenster.sluitStamboom() || Database))
        return invoer.gedcom.leeg();
    // From here on the old tree may be closed or changed, so FormClose must answer mrOk even if
    // the import fails.
    andereStamboom = true;

    // Given by position, so the order must match the fields of opties. They last for one import
    // and are set anew each time.
    invoer.gedcom.opties = {ui->ChkTussenvoegsel->isChecked(), ui->ChkNaamconversie->isChecked(),
                            ui->ChkNotitie->isChecked()};
    ui->butOK->setText(vertaald(u"Annuleer"_s));
    ui->ButImport->setEnabled(false);
    toonPanelen(false, true);
    const bool inGeheugen = !(toetsen & Qt::ControlModifier);
    // The empty path is free to mean the open tree, because controleerStamboom leaves at least the
    // extension in a path for a new one.
    const bool gelukt = voerUit(inHuidige ? QString() : stamboompad, inGeheugen);
    // The progress callback turns this button off during the last steps, and nothing else turns it
    // on again.
    ui->butOK->setEnabled(true);
    ui->LblBar->setText(vertaald(gelukt ? u"GEDCOM-import gereed"_s : u"GEDCOM-import afgebroken"_s));
    // Only a new tree that failed by itself gets another try. A stopped import, or a failed one
    // into the open tree, goes on to gereed.
    if (!gelukt && !invoer.gestopt && !inHuidige) {
        // The log tells why; another name or folder may do. The tree that was open is closed.
        ui->ChkHuidig->setChecked(false);
        // This also keeps FormClose from saving the box that was just cleared by the program.
        ui->ChkHuidig->setEnabled(false);
        ui->butOK->setText(vertaald(u"OK"_s));
        toonPanelen(true, true);
        ui->Bar->hide();
        // Gives the log its new height first; otherwise the scrolling below would go by the old
        // one.
        layout()->activate();
        ui->MemoLog->moveCursor(QTextCursor::End); // only a few lines are in sight now, and the last ones tell why
        bepaalInvoer();
        return;
    }
    gereed = true;
    ui->Bar->hide();
    ui->butOK->setText(vertaald(u"OK"_s));
    ui->butOK->setDefault(true);
    ui->butOK->setFocus();
    if (toetsen & Qt::ShiftModifier)
        zetModaalResultaat(mrOk);
}

// An empty path: into the open tree.
bool TDlgGedcomImport::voerUit(const QString& stamboompad, bool inGeheugen)
{
    // Declared before werk and so destroyed after it: the pictures go last, when bezig is false
    // again.
    const AndereVenstersRusten rust(this);
    const QScopedValueRollback werk(bezig, true);
    bool gelukt = false;
    try {
        gelukt = stamboompad.isEmpty() ? invoer.naarHuidigeStamboom(inGeheugen)
                                       : invoer.naarNieuweStamboom(stamboompad, inGeheugen);
    } catch (const std::bad_alloc& fout) {
        if (Database) // the program stays, so that the tree can be saved
            throw;
        Diagnose::uitzondering(u"TDlgGedcom::ButImportClick"_s, fout);
        toonFout(u"Te weinig geheugen om stamboom te openen."_s);
        // Only asks the event loop to end. The code runs on with gelukt still false, so the caller
        // treats it as a failed import.
        QCoreApplication::exit();
    }
    if (!gelukt)
        return false;
    if (!stamboompad.isEmpty() && hoofdvenster.onthoudStamboom)
        hoofdvenster.onthoudStamboom(stamboompad);
    NsProgrammaSettings::bewaarSettings();
    return true;
}

void TDlgGedcomImport::schrijfLog(const QString& text, bool fout)
{
    Logboek::schrijfLogregel((fout ? u"GEDCOM-import: [FOUT] "_s : u"GEDCOM-import: "_s) + text);
    QTextCharFormat opmaak;
    if (fout)
        opmaak.setForeground(Qt::red);
    const QString regel = buitenwereld().nu().toString(u"HH:mm:ss"_s) + u" -> "_s + text;
    QTextCursor einde(ui->MemoLog->document());
    einde.movePosition(QTextCursor::End);
    // A new block in an empty document would leave a blank first line.
    if (!ui->MemoLog->document()->isEmpty())
        einde.insertBlock();
    einde.insertText(regel, opmaak);
    ui->MemoLog->verticalScrollBar()->setValue(ui->MemoLog->verticalScrollBar()->maximum());
    verwerkBerichtenSoms(bezig);
}

// ---- stopping and closing

void TDlgGedcomImport::butOKClick()
{
    // The same way out under both captions, "Annuleer" and "OK"; FormClose corrects the result
    // when a tree was touched.
    reject();
}

// The import waits below the question, so the answer is always in time.
bool TDlgGedcomImport::stopWerk()
{
    // Asked only in status bezig: not again once stoppen has been set, nor in the last steps, when
    // the status is rust. After a yes the answer is still true, since the import has yet to notice
    // the status and return.
    if (bezig && invoer.gedcom.status == ClsGedcom::bezig && vraagJaNee(vertaald(u"GEDCOM-import afbreken?"_s)))
        invoer.gedcom.status = ClsGedcom::stoppen;
    return bezig;
}
