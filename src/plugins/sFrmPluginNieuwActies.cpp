/*
 * Handles adding, removing and updating packages in the version window. Each handler takes its
 * package from the location shown last or from the selected node, and blocks the window while the
 * work is done. After that the wait box goes through the shared list and only then the tree is
 * filled again, so this order has to stay. Adding and updating both go through installeer, which
 * reports failure in the package itself.
 */
#include "pakketten.h"
#include "platform/bestandssysteem.h"
#include "platform/metreden.h"
#include "sDlgWachtOpPlugin.h"
#include "sFrmPluginNieuw.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "ui_sFrmPluginNieuw.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
const QString logargument = u"TEST"_s; // marks a restart from a run with detailed logging

// A failure without a reason is taken to mean that files are in use; a known reason becomes a
// separate last paragraph.
void meldMislukt(const ClsPlugin& pakket)
{
    if (pakket.foutreden.isEmpty())
        toonFout(ClsVertaler::vertaal(u"De invoegtoepassing is niet geïnstalleerd, omdat één of meer bestanden/mappen "
                                      "van de invoegtoepassing in gebruik zijn."_s));
    else
        toonFout(ClsVertaler::vertaal(u"De invoegtoepassing is niet geïnstalleerd."_s) + u"\r\n\r\n"_s +
                 pakket.foutreden);
}
} // namespace

void TFrmPluginNieuw::installeer(ClsPlugin& pakket)
{
    // The flag gets its former value back on every way out, also when an exception passes.
    const QScopedValueRollback bezig(installatieBezig, true);
    Pakketlijst enige = {pakket};
    ui->ProgressDownload->show();
    ui->ProgressUnzip->show();
    // With a single package there is no total to show, hence no last bar.
    installeerEnWacht(enige, ui->LabelPluginNaam, ui->ProgressDownload, ui->ProgressUnzip, nullptr);
    ui->ProgressDownload->hide();
    ui->ProgressUnzip->hide();
    // The work was done on the copy in the list. Without copying it back the caller would not see
    // installatieFout and foutreden.
    pakket = enige.front();
}

void TFrmPluginNieuw::controleerVersies()
{
    ClsThreadOndersteuningPlugin ondersteuning;
    TDlgWachtOpPlugin(this, lijst, modus, ondersteuning).ShowModal();
}

void TFrmPluginNieuw::ButToevoegenClick()
{
    // An address that was typed but not yet shown is loaded first. If the button is disabled after
    // that, there is nothing to install.
    if (ui->URL->isModified()) {
        ui->ButInformatie->click();
        if (!ui->ButToevoegen->isEnabled())
            return;
    }
    ui->ButToevoegen->setEnabled(false);
    // What is at the location may have changed since it was shown.
    std::optional<ClsPlugin> pakket = leesBeschrijvingVan(locatie);
    if (!pakket)
        return toonFout(ClsVertaler::vertaal(u"De invoegtoepassing is niet geïnstalleerd."_s));
    if (!magInstalleren(*pakket, lijst))
        return;
    // The name is the last part of the installation folder. The closing separator goes first, so
    // that "plugins/abc/" gives "abc".
    pakket->naam = NsBestand::bestandsnaamUitPad(NsBestand::zonderScheider(pakket->installatiemap));
    installeer(*pakket);
    if (pakket->installatieFout)
        return meldMislukt(*pakket);
    ::toonInformatie(pakket->naam + u' ' + ClsVertaler::vertaal(u"is geïnstalleerd."_s));
    if (pakket->naam == bonusrapporten)
        Q_EMIT talenVeranderd(false);

    controleerVersies();
    vulBoom();
    // The installed package is found by where its description lies, not by its name. If several
    // nodes match, the last one stays selected.
    for (QTreeWidgetItemIterator knoop(ui->Tree); *knoop; ++knoop)
        if (Bestandssysteem::ligtIn(pluginVanKnoop(*knoop).beschrijvingspad, pakket->installatiemap))
            ui->Tree->setCurrentItem(*knoop);
}

void TFrmPluginNieuw::ButVerwijderen1Click()
{
    const ClsPlugin onderdeel = pluginVanKnoop(ui->Tree->currentItem());
    if (onderdeel.beschrijvingspad.isEmpty() || !vraagJaNee(ui->MitVerwijderen->text() + u'?'))
        return;
    if (!verwijderInvoegtoepassing(onderdeel))
        toonFout(metReden(ClsVertaler::vertaal(u"De invoegtoepassing kan niet worden verwijderd."_s)));
    else if (onderdeel.naam == bonusrapporten)
        Q_EMIT talenVeranderd(true);
    // This also follows a failed removal, so that list and tree are brought up to date either way.
    controleerVersies();
    vulBoom();
}

void TFrmPluginNieuw::ButBijwerkenClick()
{
    ClsPlugin onderdeel = pluginVanKnoop(ui->Tree->currentItem());
    if (onderdeel.isKwistel() && !kanProgrammaVervangen())
        return meldProgrammaNietVervangen();
    installeer(onderdeel);
    if (onderdeel.isKwistel()) {
        if (onderdeel.installatieFout)
            return meldProgrammaNietVervangen(onderdeel.foutreden);
        // The restart is tried only after a yes. When it succeeds this run is ending and nothing
        // needs refreshing; when the tree stays open, the code goes on to the refresh below.
        if (vraagOmHerstart(
                onderdeel,
                u"N.B. Als dit niet automatisch gebeurt, moet Kwistel handmatig opnieuw opgestart worden"_s) &&
            herstart(uitgebreidLoggen ? QStringList{logargument} : QStringList()))
            return;
    } else if (onderdeel.installatieFout) {
        meldMislukt(onderdeel);
    }
    controleerVersies();
    vulBoom();
}
