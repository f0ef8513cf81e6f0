/*
 * Picks from a person's media the pictures of one event and compares them with the row on view.
 * Only another set of paths or descriptions leads to new widgets, but each thumbnail is handed its
 * path again every time, which lets it notice a changed file. The list of thumbnails and the
 * widgets in the row must therefore keep the same order and number.
 */
#include "miniaturenstrook.h"
#include "database/clsDatabase.h"
#include "database/padmacros.h"
#include "database/records/clsMateriaalRecord.h"
#include "fotovak.h"
#include "platform/bestandssysteem.h"
#include "settings/nsInstellingen.h"
#include "storage/clsBestandMetTekstrecords.h"
#include <QGridLayout>
#include <QLabel>

namespace
{
constexpr int strookhoogte = 120, miniatuurbreedte = strookhoogte - 10;
}

Miniaturenstrook::Miniaturenstrook(QWidget* ouder) : QScrollArea(ouder)
{
    setFrameShape(QFrame::NoFrame);
    setFixedHeight(strookhoogte);
    setWidgetResizable(true);
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setFocusPolicy(Qt::NoFocus);
    viewport()->setAutoFillBackground(false);
    hide();
}

void Miniaturenstrook::toon(const std::vector<ClsMateriaalHoofdvenster>& materiaal,
                            std::initializer_list<std::uint32_t> soorten, std::uint32_t gebeurtenisId)
{
    std::vector<Miniatuur> nieuwe;
    for (const ClsMateriaalHoofdvenster& item : materiaal) {
        // With thumbnails switched off each item is skipped, so the list ends empty and the row
        // hides.
        if (!PreferencesScreenMain.ShowThumbnail || item.type != mtFoto || item.GebeurtenisId != gebeurtenisId ||
            std::find(soorten.begin(), soorten.end(), item.MateriaalGebeurtenis) == soorten.end())
            continue;
        const QString pad = Database->materiaalteksten.leesTekst(item.pad);
        if (Bestandssysteem::bestaat(materiaalpad(pad)))
            nieuwe.emplace_back(pad, Database->materiaalteksten.leesTekst(item.omschrijving).simplified());
    }
    if (nieuwe != miniaturen) {
        miniaturen = std::move(nieuwe);
        bouwOp();
    }
    // The children come in the order in which bouwOp made them, so index i fits both lists. Before
    // the first build there is no widget, but then the list is empty too.
    const QList<Fotovak*> vakken = widget() ? widget()->findChildren<Fotovak*>() : QList<Fotovak*>();
    for (std::size_t i = 0; i < miniaturen.size(); ++i)
        vakken[qsizetype(i)]->toon(miniaturen[i].first, true); // the file may have been replaced
    setVisible(!miniaturen.empty());
}

void Miniaturenstrook::bouwOp()
{
    if (QWidget* oud = takeWidget())
        oud->deleteLater(); // one of its thumbnails may be showing a message
    auto* inhoud = new QWidget;
    auto* raster = new QGridLayout(inhoud);
    raster->setContentsMargins({});
    raster->setVerticalSpacing(0);
    int kolom = 0;
    for (const Miniatuur& miniatuur : miniaturen) {
        auto* foto = new Fotovak(inhoud);
        foto->setFixedWidth(miniatuurbreedte);
        // As rich text a long description wraps in the tooltip; escaping keeps its own < and & as
        // plain characters.
        foto->setToolTip(QStringLiteral("<p>%1</p>").arg(miniatuur.second.toHtmlEscaped()));
        auto* bijschrift = new QLabel(fontMetrics().elidedText(miniatuur.second, Qt::ElideRight, miniatuurbreedte));
        bijschrift->setTextFormat(Qt::PlainText);
        raster->addWidget(foto, 0, kolom);
        raster->addWidget(bijschrift, 1, kolom++, Qt::AlignHCenter);
    }
    // The empty last column takes the spare width, which keeps the thumbnails together at the
    // left.
    raster->setColumnStretch(kolom, 1);
    setWidget(inhoud);
    // This must follow setWidget, which switches the filling of the background on.
    inhoud->setAutoFillBackground(false);
}
