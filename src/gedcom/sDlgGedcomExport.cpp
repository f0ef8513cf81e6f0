/*
 * Runs one GEDCOM export from a window: the question about the privacy filter comes first, then
 * the user picks a path, and ButExportClick lets a GedcomExport on its stack write the file. The
 * state goes from invoer to bezig and on to gereed, or back to invoer after a failure, and
 * zetToestand derives from it which controls work. While the export runs, uitvoer points to it, so
 * that stopWerk can ask it to stop. A change of the privacy setting made through this window
 * replaces the answer given at the start.
 */
#include "sDlgGedcomExport.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "gedcom/gedcomExport.h"
#include "platform/berichten.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "services/programmahulp.h"
#include "services/vensters/kiesMap.h"
#include "settings/instellingentoepasser.h"
#include "settings/nsInstellingen.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/sDlgInstellingen.h"
#include "settings/sDlgPrivacyFilter.h"
#include "ui_sDlgGedcomExport.h"
#include <QScopeGuard>
#include <QScopedValueRollback>

using namespace Qt::StringLiterals;

TDlgGedcomExport::TDlgGedcomExport(QWidget* eigenaar, int privacyfilter)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(new Ui::DlgGedcomExport), privacy(privacyfilter)
{
    bouw(*ui);
    ui->imgIniFiles->setIcon(pictogram("profielen"));
    // The handlers take no arguments, so one helper can connect them all; they read the widgets
    // themselves.
    const auto bij = [this](auto* zender, auto signaal, const char* naam, void (TDlgGedcomExport::*handeling)()) {
        connect(zender, signaal, this, veilig(naam, [this, handeling] { (this->*handeling)(); }));
    };
    bij(ui->Edit, &QLineEdit::textChanged, "EditChange", &TDlgGedcomExport::EditChange);
    bij(ui->ButPath, &QToolButton::clicked, "ButPathClick", &TDlgGedcomExport::ButPathClick);
    bij(ui->ButInstellingen, &QPushButton::clicked, "ButInstellingenClick", &TDlgGedcomExport::ButInstellingenClick);
    bij(ui->ButExport, &QPushButton::clicked, "ButExportClick", &TDlgGedcomExport::ButExportClick);
    bij(ui->imgIniFiles, &QToolButton::clicked, "imgIniFilesClick", &TDlgGedcomExport::imgIniFilesClick);
}

// Defined here because the header only declares Ui::DlgGedcomExport, and the unique_ptr needs the
// whole type to delete it.
TDlgGedcomExport::~TDlgGedcomExport() = default;

void TDlgGedcomExport::vraagEnToon(QWidget* eigenaar)
{
    // Without an answer no dialog is made. Otherwise nobody here keeps the pointer: FormClose
    // answers geefVrij.
    if (const auto filter =
            TDlgPrivacyFilter(eigenaar).vraagPrivacyfilter(TDlgPrivacyFilter::gedcomvraag, pfsNietToepassen))
        (new TDlgGedcomExport(eigenaar, *filter))->ShowModal();
}

void TDlgGedcomExport::FormShow()
{
    ui->Edit->setText(NsBestand::metScheider(NsKwistelFolder::geefGedcomExportFolder()) +
                      NsBestand::zonderExtensie(Database ? Database->naam : QString()) + u".ged"_s);
    // An empty view, or one that holds everybody, needs no remark. With 40 of 200 persons in view,
    // the label says that only those 40 go along.
    const int mee = Database ? Database->personenlijst.aantal() : 0;
    if (mee && mee != Database->personenlijst.aantalPersonen())
        ui->LblSchrijf->setText(ClsVertaler::vertaal(u"%1 van de %2 personen gaan mee: alleen wie nu gekozen is."_s)
                                    .arg(mee)
                                    .arg(Database->personenlijst.aantalPersonen()));
    ui->imgIniFiles->setVisible(telIniBestanden() > 1);
    zetToestand(invoer);
}

bool TDlgGedcomExport::stopWerk()
{
    // This is only a request: exporteer is still at work further down the stack and has to return
    // by itself.
    if (uitvoer)
        uitvoer->stoppen = true;
    return uitvoer;
}

void TDlgGedcomExport::zetToestand(Toestand nieuw)
{
    toestand = nieuw;
    for (QWidget* control :
         std::initializer_list<QWidget*>{ui->Edit, ui->ButPath, ui->ButInstellingen, ui->imgIniFiles})
        control->setEnabled(toestand == invoer);
    ui->Bar->setVisible(toestand == bezig);
    ui->Bar->setValue(0);
    // The export button depends on both the state and the path, so EditChange decides on it.
    EditChange();
}

void TDlgGedcomExport::EditChange()
{
    ui->ButExport->setEnabled(toestand == invoer && !ui->Edit->text().isEmpty());
}

void TDlgGedcomExport::ButPathClick()
{
    // The export asks whether to replace a file.
    const QString pad = NsBestand::kiesBewaarpad(
        this, {windowTitle(),
               NsKwistelFolder::geefGedcomExportFolder() + NsBestand::bestandsnaamUitPad(ui->Edit->text()),
               {u"GEDCOM 5.5 (*.ged)"_s},
               {},
               false});
    if (pad.isEmpty())
        return;
    // Remembered at once, even if no export follows.
    NsProgrammaSettings::Path.GedcomExport = NsBestand::mapUitPad(pad);
    ui->Edit->setText(pad);
}

void TDlgGedcomExport::ButInstellingenClick()
{
    // Taken beforehand, since only the difference tells volgPrivacyfilter that the user changed
    // the filter.
    const bool wasActief = PreferencesPrivacy.Active;
    TDlgInstellingen::laatWijzigen(this, TDlgInstellingen::TabUitvoer, TDlgInstellingen::Daarna::bewarenEnToepassen);
    volgPrivacyfilter(wasActief);
}

void TDlgGedcomExport::imgIniFilesClick()
{
    const bool wasActief = PreferencesPrivacy.Active;
    if (instellingentoepasser())
        instellingentoepasser()->toonProfielmenu(QCursor::pos() - QPoint(20, 0));
    volgPrivacyfilter(wasActief);
}

// Who switches the filter on while this dialog is open means it for this export.
void TDlgGedcomExport::volgPrivacyfilter(bool wasActief)
{
    // Switching off counts too and gives pfsNietToepassen. Without a change the earlier answer
    // stands, even where it differs from the setting.
    if (PreferencesPrivacy.Active != wasActief)
        privacy = wasActief ? pfsNietToepassen : pfsToepassen;
}

void TDlgGedcomExport::ButExportClick()
{
    if (!Database) // a new font size has closed the tree
        return;
    GedcomExport werk(*Database);
    werk.opVoortgang = [this](int maximum, int positie) {
        ui->Bar->setRange(0, std::max(maximum, 1)); // 0 would make it a bar that runs without end
        ui->Bar->setValue(positie);
        verwerkBerichtenSoms(true);
    };
    Logboek::schrijfLogregel({});
    Logboek::schrijfLogregel(u"START GEDCOM-EXPORT"_s);
    ui->LblSchrijf->setText(ClsVertaler::vertaal(u"GEDCOM-export"_s));
    zetToestand(bezig);
    // Counts as failed until exporteer has answered, so that an exception also brings the dialog
    // back to invoer.
    GedcomExport::Uitkomst uitkomst = GedcomExport::mislukt;
    {
        // The block ends in reverse order: the privacy guard goes first, then uitvoer becomes null
        // again, and last this guard sets the state. So the controls come back when stopWerk can
        // no longer reach werk, and the lines below the block can go by toestand.
        const auto daarna = qScopeGuard([&] { zetToestand(uitkomst == GedcomExport::geschreven ? gereed : invoer); });
        const QScopedValueRollback loopt(uitvoer, &werk);
        const Privacystatus::Wacht alleenVoorDitBestand(privacy);
        uitkomst = werk.exporteer(NsBestand::getyptPad(ui->Edit->text()));
    }
    Logboek::schrijfLogregel(toestand == gereed ? u"EINDE GEDCOM-EXPORT"_s : u"GEDCOM-EXPORT AFGEBROKEN"_s);
    Logboek::schrijfLogregel({});
    if (toestand != gereed) { // another name or folder may do
        ui->LblSchrijf->setText(ClsVertaler::vertaal(u"GEDCOM-export afgebroken"_s));
        ui->Edit->setFocus();
        return;
    }
    ui->LblSchrijf->setText(ClsVertaler::vertaal(u"GEDCOM-export gereed"_s));
    ui->butAnnuleer->setText(ClsVertaler::vertaal(u"OK"_s));
    ui->butAnnuleer->setDefault(true);
    ui->butAnnuleer->setFocus();
    if (werk.aantalPersonen == 0 && Database && Database->personenlijst.aantal() > 0)
        toonInformatie(
            u"Er staat niemand in het bestand: het privacyfilter liet niemand door. Antwoord Nee op de vraag "
            "over dat filter om iedereen op te nemen."_s);
}
