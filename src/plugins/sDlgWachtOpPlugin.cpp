/*
 * Starts the plug-in worker as soon as the box is shown, and stops it when it reports its end or
 * when the box is hidden before that. Only the first way sets mrOk.
 */
#include "sDlgWachtOpPlugin.h"
#include "services/clsVertaler.h"
#include "ui_sDlgWachtOpPlugin.h"

using namespace Qt::StringLiterals;

TDlgWachtOpPlugin::TDlgWachtOpPlugin(QWidget* eigenaar, Pakketlijst& lijst, ClsThreadPlugin::Modus modus,
                                     ClsThreadOndersteuningPlugin& ondersteuning)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(new Ui::DlgWachtOpPlugin), lijst(lijst), modus(modus),
      ondersteuning(ondersteuning)
{
    // Without a close button the title bar offers no way out while the worker runs.
    setWindowFlags((windowFlags() | Qt::CustomizeWindowHint | Qt::WindowTitleHint) & ~Qt::WindowCloseButtonHint);
    bouw(*ui);
}

TDlgWachtOpPlugin::~TDlgWachtOpPlugin() = default;

void TDlgWachtOpPlugin::FormShow()
{
    ui->ButAnnuleer->setFocus();
    ui->Memo1->setText(ClsVertaler::vertaal(u"Het venster voor versiebeheer"_s) + u'\n' +
                       ClsVertaler::vertaal(u"samenstellen."_s) + u"\n\n"_s +
                       ClsVertaler::vertaal(u"Een ogenblik geduld"_s));
    ondersteuning.start(lijst, modus, [this] { klaar(); });
}

void TDlgWachtOpPlugin::klaar()
{
    ondersteuning.stop(true);
    zetModaalResultaat(mrOk);
}

// However the box goes away, the worker does not outlive it.
void TDlgWachtOpPlugin::FormHide()
{
    // After klaar the worker has already been stopped, so hiding the box must not stop it a second
    // time.
    if (!ondersteuning.isGestopt())
        ondersteuning.stop(false);
}
