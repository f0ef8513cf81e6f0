/*
 * Keeps one media file in one of four states: no path, failed, an icon, or a picture to decode.
 * Setting a file picks the state, and painting asks the loader for the picture and draws what
 * there is, so the widget may stay blank until the loader answers and asks for a repaint. Mouse
 * clicks open the file or tell about it.
 */
#include "fotovak.h"
#include "database/nsEigenschappen.h"
#include "database/padmacros.h"
#include "lists/sFrmViewerFoto.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include <QFileInfo>
#include <QMimeDatabase>
#include <QMouseEvent>
#include <QPainter>

using namespace Qt::StringLiterals;

namespace
{
constexpr int maatstap = 64; // a small change of size needs no new picture
constexpr int icoonmaat = 48;

int naarBoven(int lengte)
{
    // Rounds up to the next step, and an exact multiple goes one step further: 63 becomes 64,
    // while 64 and 100 become 128.
    return (lengte / maatstap + 1) * maatstap;
}
} // namespace

Fotovak::Fotovak(QWidget* ouder) : QWidget(ouder)
{
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    setMinimumSize(icoonmaat, icoonmaat);
}

void Fotovak::toon(const QString& opgeslagen, bool isFoto)
{
    const QString nieuw = materiaalpad(opgeslagen);
    const QDateTime tijd = nieuw.isEmpty() ? QDateTime() : QFileInfo(nieuw).lastModified();
    inViewer = isFoto;
    // The time is compared too, so a file replaced under the same path is loaded again. How it
    // opens is set before this test, as that can change for the same file.
    if (nieuw == pad && tijd == gewijzigd)
        return;
    opgeslagenPad = opgeslagen;
    pad = nieuw;
    gewijzigd = tijd;
    mislukt = false;
    geladen = {};
    bestandsicoon = {};
    gevraagd = {};
    // Letting go of the request keeps a late picture of the previous file from being shown for
    // this one.
    verzoek.reset();
    setAccessibleName(NsBestand::bestandsnaamUitPad(pad));
    update();
    if (pad.isEmpty())
        return;
    if (!Bestandssysteem::bestaat(pad))
        meld(u"Het bestand "_s + opgeslagen + u" staat niet in de map "_s + NsEigenschappen::mappen().Files);
    else if (!NsBestand::isAfbeelding(pad))
        bestandsicoon = QIcon::fromTheme(QMimeDatabase().mimeTypeForFile(pad, QMimeDatabase::MatchExtension).iconName(),
                                         pictogram("bestand"));
}

void Fotovak::meld(const QString& logregel)
{
    Logboek::schrijfLogregel(logregel);
    mislukt = true;
}

QString Fotovak::melding() const
{
    if (!mislukt)
        return {};
    const QString melding = ClsVertaler::vertaal(u"Kan bestand niet tonen:"_s) + u'\n' + pad;
    // Without the media folder every file in it fails, so the message then adds where to choose
    // that folder.
    return Bestandssysteem::mapBestaat(NsEigenschappen::mappen().Files)
               ? melding
               : melding + u"\n\n"_s +
                     ClsVertaler::vertaal(u"De map met materiaal is er niet. Kies die bij Stamboom - Eigenschappen."_s);
}

void Fotovak::vraagBeeld()
{
    // Counted in device pixels: 300 by 200 at a ratio of 1.5 is 450 by 300, for which 512 by 320
    // is requested.
    const QSize pixels = size() * devicePixelRatioF(), maat(naarBoven(pixels.width()), naarBoven(pixels.height()));
    // The size is noted before the request, so further repaints at about this size don't ask
    // again.
    if (std::exchange(gevraagd, maat) == maat)
        return;
    // The receiver may use this widget, as the request is a member and is cancelled along with it.
    // Until the answer comes, the picture of the earlier size stays on view.
    verzoek = Beeldlader::instantie().laad(pad, maat, [this](const QImage& nieuw) {
        geladen = nieuw;
        if (nieuw.isNull())
            meld(u"De grafische module kan afbeelding "_s + opgeslagenPad + u" niet tonen."_s);
        update();
    });
}

void Fotovak::paintEvent(QPaintEvent*)
{
    // This comes before the choice below, because a picture in the cache arrives during the call
    // and is then drawn in this same paint.
    if (!pad.isEmpty() && !mislukt && bestandsicoon.isNull())
        vraagBeeld();
    QPainter schilder(this);
    const auto midden = [this](QSize maat) {
        return QRect(QPoint((width() - maat.width()) / 2, (height() - maat.height()) / 2), maat);
    };
    if (pad.isEmpty() || mislukt) {
        QTextOption opmaak(Qt::AlignCenter);
        opmaak.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
        schilder.setPen(mislukt ? Kleur::fout : palette().color(QPalette::PlaceholderText));
        schilder.drawText(rect().adjusted(4, 0, -4, 0), mislukt ? melding() : legeTekst, opmaak);
    } else if (!bestandsicoon.isNull()) {
        bestandsicoon.paint(&schilder, midden({icoonmaat, icoonmaat}));
    } else if (!geladen.isNull()) {
        schilder.setRenderHint(QPainter::SmoothPixmapTransform);
        schilder.drawImage(midden(geladen.size().scaled(size(), Qt::KeepAspectRatio)), geladen);
    }
}

void Fotovak::open()
{
    if (mislukt || !Bestandssysteem::bestaat(pad))
        return;
    if (!inViewer) {
        buitenwereld().open(QUrl::fromLocalFile(pad));
        return;
    }
    QWidget* hoofdvenster = window(); // the viewer outlives the tool window that it was opened from
    while (hoofdvenster->parentWidget())
        hoofdvenster = hoofdvenster->parentWidget();
    haalNaarVoren(new TFrmViewerFoto(hoofdvenster, pad));
}

void Fotovak::mouseReleaseEvent(QMouseEvent* gebeurtenis)
{
    if (gebeurtenis->button() != Qt::LeftButton || pad.isEmpty())
        return;
    // The path is copied into the lambda, so it stays the one that was clicked if the widget gets
    // another file in the meantime.
    voerVeiligUit("TFrmPersoon::FotoClick", [pad = pad] {
        if (buitenwereld().toetsen() & Qt::ShiftModifier)
            toonInformatie(pad);
        else if (buitenwereld().toetsen() & Qt::ControlModifier)
            buitenwereld().open(QUrl::fromLocalFile(pad));
    });
}

void Fotovak::mouseDoubleClickEvent(QMouseEvent* gebeurtenis)
{
    // With Shift or Ctrl the release of the button has already acted, so the double click does
    // nothing more.
    if (gebeurtenis->button() != Qt::LeftButton || buitenwereld().toetsen() & (Qt::ShiftModifier | Qt::ControlModifier))
        return;
    if (pad.isEmpty())
        Q_EMIT leegDubbelGeklikt();
    else
        voerVeiligUit("TFrmPersoon::FotoDblClick", [this] { open(); });
}
