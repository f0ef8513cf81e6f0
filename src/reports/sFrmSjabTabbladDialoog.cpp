/*
 * Shows a template's questions on tabs, each a scrolling page with frames in columns. The
 * constructor builds the pages from dialoog and then sizes the window over all of them together.
 * The fields of all tabs gather in vakken, which vraag reads back after OK. The window's centre is
 * kept in ComposedDialog for the next showing.
 */
#include "reports/sFrmSjabTabbladDialoog.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sFrmSjabTabbladDialoog.h"
#include <QtWidgets>

using NsProgrammaSettings::ComposedDialog;

namespace
{
constexpr QSize schermrand(0, 80); // for the window's title and the desktop's panel
// Limits the layouts made for a tab: a template that asks for 5000 columns gets 100.
constexpr int meesteKolommen = 100;
} // namespace

TFrmSjabTabbladDialoog::TFrmSjabTabbladDialoog(QWidget* eigenaar, Sjabloontabbladdialoog& dialoog)
    : ClsVensterbasis(eigenaar), ui(new Ui::FrmSjabTabbladDialoog)
{
    setWindowFlags(Qt::Dialog);
    bouw(*ui);
    setWindowTitle(dialoog.titel);
    std::vector<QWidget*> bladen;
    for (auto& tabblad : dialoog.tabbladen) {
        auto* schuifvak = new QScrollArea;
        schuifvak->setFrameShape(QFrame::NoFrame);
        schuifvak->setFocusPolicy(Qt::NoFocus);
        schuifvak->setWidgetResizable(true);
        schuifvak->setWidget(bladen.emplace_back(bouwTabblad(tabblad, dialoog.sjabloonmap)));
        ui->Tabbladen->addTab(schuifvak, alsBijschrift(tabblad.titel));
    }
    kiesMaatEnPlaats(dialoog.breedte, bladen);
}

TFrmSjabTabbladDialoog::~TFrmSjabTabbladDialoog() = default;

QWidget* TFrmSjabTabbladDialoog::bouwTabblad(Sjabloontabbladdialoog::Tabblad& tabblad, const QString& sjabloonmap)
{
    auto* blad = new QWidget;
    auto* kolommen = new QHBoxLayout(blad);
    for (int kolom = 1; kolom <= std::min(tabblad.kolommen, meesteKolommen); ++kolom) {
        auto* rijen = new QVBoxLayout;
        kolommen->addLayout(rijen, 1);
        for (auto& [cel, vak] : tabblad.vakken) {
            // cel.first is the column and cel.second the row, both counted from 1. With 2 columns
            // and 3 rows, cell (2, 4) gets no frame.
            if (cel.first != kolom || cel.second < 1 || cel.second > tabblad.rijen)
                continue;
            auto* kader = new QGroupBox(alsBijschrift(vak.tekst));
            rijen->addWidget(kader);
            vakken.emplace_back(vak, new QVBoxLayout(kader), Dialoogvelden::Vorm::inTabblad, sjabloonmap);
        }
        // Takes up the spare height, so a short column keeps its frames at the top.
        rijen->addStretch();
    }
    return blad;
}

// As wide as the template asks or its texts need, and as high as the highest tab; beyond the screen it scrolls.
void TFrmSjabTabbladDialoog::kiesMaatEnPlaats(int breedte, const std::vector<QWidget*>& bladen)
{
    pasOmInhoud();
    const QSize ruimte = schermgrootte() - schermrand;
    const QMargins marges = layout()->contentsMargins();
    const int lijnen = style()->pixelMetric(QStyle::PM_ScrollBarExtent); // room for the frame of the tabs, and more
    const QSize eromheen(marges.left() + marges.right() + lijnen,
                         marges.top() + marges.bottom() + lijnen + layout()->spacing() +
                             ui->Tabbladen->tabBar()->sizeHint().height() + ui->OkKnop->sizeHint().height());
    // May start below zero: a requested width of 0 with 40 around it gives -40, which the minimum
    // widths of the pages then raise.
    QSize inhoud(std::clamp(breedte, 0, ruimte.width()) - eromheen.width(), 0);
    for (const QWidget* blad : bladen)
        inhoud = inhoud.expandedTo(blad->minimumSizeHint());
    // A second pass, because the height of wrapped text depends on the width, which is final only
    // after all pages have been seen.
    for (const QWidget* blad : bladen)
        inhoud = inhoud.expandedTo({0, blad->heightForWidth(inhoud.width())});
    const QSize maat = (inhoud + eromheen).boundedTo(ruimte);
    // Placed by its centre, as the size differs per template: centre 800 and width 600 put the
    // left edge at 500.
    setGeometry({{ComposedDialog.ScreenHorizontalCentre - maat.width() / 2,
                  ComposedDialog.ScreenVerticalCentre - maat.height() / 2},
                 maat});
    corrigeerVensterpositie(this);
}

bool TFrmSjabTabbladDialoog::vraag(QWidget* eigenaar, Sjabloontabbladdialoog& dialoog)
{
    TFrmSjabTabbladDialoog venster(eigenaar, dialoog);
    if (venster.ShowModal() != mrOk)
        return false;
    for (const Dialoogvelden& vak : venster.vakken)
        vak.leesTerug();
    // Reached only after OK, so a cancelled dialog changes neither the answers nor the remembered
    // place.
    ComposedDialog.ScreenHorizontalCentre = venster.geometry().x() + venster.width() / 2;
    ComposedDialog.ScreenVerticalCentre = venster.geometry().y() + venster.height() / 2;
    return true;
}
