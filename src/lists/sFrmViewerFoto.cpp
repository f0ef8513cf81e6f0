/*
 * Builds a window around one picture and takes the path as its title, from which the first size is
 * worked out later. Showing puts the window at the place kept in the settings, hiding stores that
 * place again, and Escape closes it.
 */
#include "sFrmViewerFoto.h"
#include "lists/vensters/beeldlader.h"
#include "lists/vensters/fotovak.h"
#include "services/vensters/vensterplaats.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QKeyEvent>
#include <QVBoxLayout>

TFrmViewerFoto::TFrmViewerFoto(QWidget* eigenaar, const QString& pad) : ClsVensterbasis(eigenaar)
{
    setObjectName(QStringLiteral("FrmViewerFoto"));
    setProperty("HelpContext", 11440000);
    setWindowTitle(pad);
    zetVenstersoort(eVenstersoort::fotoviewer);
    auto* foto = new Fotovak(this);
    foto->setAttribute(Qt::WA_TransparentForMouseEvents); // it is open already
    foto->toon(pad, true);
    auto* indeling = new QVBoxLayout(this);
    indeling->setContentsMargins({});
    indeling->addWidget(foto);
    werkAf();
}

void TFrmViewerFoto::FormShow()
{
    Instellingen::Vensterplaats& plaats = NsProgrammaSettings::ImageViewer;
    if (plaats.ScreenHeight == plaats.ScreenHeight.standaardwaarde() &&
        plaats.ScreenWidth == plaats.ScreenWidth.standaardwaarde()) { // the first time, as the picture is
        // The picture is fitted into three quarters of the free screen. On 1600 by 1200 a picture
        // of 4000 by 3000 gets a window of 1200 by 900; a smaller picture is scaled up to that
        // limit too.
        const QSize maat = beeldmaat(windowTitle()).scaled(screen()->availableSize() * 3 / 4, Qt::KeepAspectRatio);
        if (!maat.isEmpty()) {
            plaats.ScreenWidth = maat.width();
            plaats.ScreenHeight = maat.height();
        }
    }
    zetOpPlaats(this, plaats);
}

void TFrmViewerFoto::FormHide()
{
    onthoudPlaats(this, NsProgrammaSettings::ImageViewer);
}

void TFrmViewerFoto::FormKeyDown(QKeyEvent* gebeurtenis)
{
    if (gebeurtenis->key() != Qt::Key_Escape)
        return;
    gebeurtenis->accept();
    close();
}
