/*
 * Shows a table whose cells hold mini-HTML, without storing the texts: the model keeps only the
 * counts, and tekstVan asks onTekst again for each drawing, measurement or hint. Row numbers
 * towards the rest of the program include the heading row; model rows do not, so koprijen is added
 * or taken off at each crossing. The delegate draws the cells and keeps the scroll bars of texts
 * that are too high. Because rows can move between drawing and clicking, a press is compared with
 * the keys in getekend, and the entry is found back by its key. Choosing a row from code goes
 * through zetHuidigeRij, which keeps currentChanged quiet and decides itself whether to tell.
 */
#include "rooster.h"
#include "platform/diagnose.h"
#include "veilig.h"
#include <QAbstractTableModel>
#include <QAccessible>
#include <QGuiApplication>
#include <QHeaderView>
#include <QHelpEvent>
#include <QKeyEvent>
#include <QMenu>
#include <QPainter>
#include <QScopedValueRollback>
#include <QScrollBar>
#include <QSignalBlocker>
#include <QStyleHints>
#include <QStyledItemDelegate>
#include <QTimer>
#include <QToolTip>
#include <map>

namespace
{
// Left and right of a text. Drawing, measuring and finding links must all take off the same
// margin, or lines break in different places.
constexpr int marge = 6;
constexpr int rijmarge = 7; // above and below a text together
const QColor focuskleur(0x2F, 0x7D, 0x66);
constexpr char schuifttekst[] = "_tekst"; // what the scroll bar of a cell scrolls
} // namespace

// Knows only how many rows and columns there are. A changed text therefore needs a repaint and no
// change of the model.
class Rooster::Model : public QAbstractTableModel
{
public:
    explicit Model(Rooster* rooster) : QAbstractTableModel(rooster), r(rooster) {}
    int rowCount(const QModelIndex& ouder = {}) const override { return ouder.isValid() ? 0 : rijen; }
    int columnCount(const QModelIndex& ouder = {}) const override { return ouder.isValid() ? 0 : kolommen; }

    // Plain text, for screen readers and for copying; the painter asks for the mini-HTML itself.
    QVariant data(const QModelIndex& plaats, int rol) const override
    {
        // With a heading row, model row 0 is row 1 of the texts.
        if (plaats.isValid() && (rol == Qt::DisplayRole || rol == Qt::AccessibleTextRole)) // Ctrl+C asks without a cell
            return MiniHtml::kaal(r->tekstVan(plaats.column(), plaats.row() + r->koprijen));
        return {};
    }
    QVariant headerData(int sectie, Qt::Orientation richting, int rol) const override
    {
        // The heading is row 0 of the texts, in the column asked for.
        if (richting == Qt::Horizontal && rol == Qt::DisplayRole && r->koprijen > 0)
            return MiniHtml::kaal(r->tekstVan(sectie, 0));
        if (richting == Qt::Horizontal && rol == Qt::TextAlignmentRole)
            return int(r->uitlijningen.value(sectie, Qt::AlignLeft) | Qt::AlignVCenter);
        return {};
    }
    // A reset makes the view forget its current cell and its selection; zetAantalRijen therefore
    // restores the choice afterwards.
    void zet(int nieuweRijen, int nieuweKolommen)
    {
        beginResetModel();
        rijen = nieuweRijen;
        kolommen = nieuweKolommen;
        endResetModel();
    }
    // The bounds are model rows and are cut to what exists: with 5 rows, -1 to 9 becomes 0 to 4.
    // An empty table has no valid index to tell about.
    void meldGewijzigd(int van, int tot)
    {
        if (rijen > 0 && kolommen > 0)
            Q_EMIT dataChanged(index(std::max(van, 0), 0), index(std::min(tot, rijen - 1), kolommen - 1));
    }

    // The heading row is not counted here.
    int rijen = 0, kolommen = 0;

private:
    Rooster* r;
};

// Draws a whole cell: background, line, focus mark and text. It also makes and places the scroll
// bars that stand inside cells.
class Rooster::Tekenaar : public QStyledItemDelegate
{
public:
    explicit Tekenaar(Rooster* rooster) : QStyledItemDelegate(rooster), r(rooster)
    {
        // Drawing a blinking cell starts the timer, so it stands still while no such cell is in sight.
        knipperklok.setSingleShot(true);
        knipperklok.setInterval(750);
        // Each timeout turns the text on or off and repaints. If a blinking cell is still in
        // sight, that repaint starts the timer again; otherwise it ends here.
        connect(&knipperklok, &QTimer::timeout, this, [this] {
            gedoofd = !gedoofd;
            r->viewport()->update();
        });
    }

    void paint(QPainter* schilder, const QStyleOptionViewItem& optie, const QModelIndex& plaats) const override
    {
        // Unless merktAltijd is set, a selected row loses its mark when the table loses the focus.
        const bool gekozen = optie.state & QStyle::State_Selected && (r->merktAltijd || r->hasFocus());
        if (gekozen)
            schilder->fillRect(optie.rect, r->palette().color(QPalette::Active, QPalette::Highlight));
        else if (plaats.row() == r->rijOnderMuis)
            schilder->fillRect(optie.rect, r->palette().color(QPalette::AlternateBase));
        else if (optie.state & QStyle::State_Selected) // the view has marked it already
            schilder->fillRect(optie.rect, r->palette().color(QPalette::Active, QPalette::Base));
        // The line takes the lowest pixel row of the cell, which tekstvak leaves free.
        schilder->setPen(r->lijnkleur);
        schilder->drawLine(optie.rect.bottomLeft(), optie.rect.bottomRight());
        const bool isHuidige = gekozen || (r->selectionMode() != SingleSelection && // Ctrl+arrow leaves the marked rows
                                           plaats.row() == r->currentIndex().row());
        // Only a cell at the left edge of the view draws the strip, and at x 0 of the view:
        // scrolled 40 pixels to the right, the first cell begins at -40 and the strip still stands
        // at the edge.
        if (isHuidige && r->hasFocus() && optie.rect.left() <= 0) // the keys work here
            schilder->fillRect(0, optie.rect.top(), 3, optie.rect.height() - 1, focuskleur);
        const QString tekst = r->tekstVan(plaats.column(), plaats.row() + r->koprijen);
        if (tekst.isEmpty())
            return;
        const QColor kleur = r->palette().color(r->isEnabled() ? QPalette::Active : QPalette::Disabled,
                                                gekozen ? QPalette::HighlightedText : QPalette::Text);
        MiniHtml cel(tekst, r->font());
        // A cell counts as blinking in the dark phase too, so the timer also starts again while
        // its text is out.
        if (cel.knippert() && !knipperklok.isActive())
            knipperklok.start();
        if (gedoofd)
            cel.doof();
        // The clip is needed because a scrolled text begins above its cell and would run over the
        // row before it.
        schilder->save();
        schilder->setClipRect(optie.rect, Qt::IntersectClip);
        // Lines are broken only when row heights follow the text; with a fixed height a long line
        // ends in dots.
        cel.teken(*schilder, tekstvak(plaats), kleur, r->beeldbron,
                  r->uitlijningen.value(plaats.column(), Qt::AlignLeft), r->hoogstensHoog > 0);
        schilder->restore();
    }

    // Where the text of a cell stands. One that was scrolled begins above its cell.
    QRect tekstvak(const QModelIndex& plaats) const
    {
        const QRect vak = r->visualRect(plaats).adjusted(marge, 0, -marge, -1);
        const auto balk = schuifbalken.find({plaats.row(), plaats.column()});
        // With a bar 16 wide that stands at 30, the text begins 30 pixels higher and ends 16
        // pixels further left, so it does not run under the bar.
        return balk == schuifbalken.end() ? vak : vak.adjusted(0, -balk->second->value(), -balk->second->width(), 0);
    }

    // A text that is higher than its row may be gets a scroll bar of its own.
    void maakSchuifbalken()
    {
        if (maakt) // asking for the place of a cell can resize the list, which measures it again
            return;
        const QScopedValueRollback bezig(maakt, true);
        // The old bars are set aside and taken back by cell, which keeps the place to which the
        // user had scrolled. What remains in vorige at the end is deleted.
        auto vorige = std::exchange(schuifbalken, {});
        const int breedte = r->style()->pixelMetric(QStyle::PM_ScrollBarExtent);
        // sizeHintForRow cuts heights off at hoogstensHoog, so only rows that reach it can hold a
        // text that does not fit.
        for (int rij = 0; rij < r->inhoud->rijen; ++rij)
            for (int kolom = 0; kolom < r->inhoud->kolommen && r->rowHeight(rij) >= r->hoogstensHoog; ++kolom) {
                const QModelIndex plaats = r->inhoud->index(rij, kolom);
                // The room of the bar is taken off before measuring, because the text will be
                // wrapped beside it.
                const QRect vak = r->visualRect(plaats).adjusted(marge, 0, -marge - breedte, -1);
                const QString tekst = r->tekstVan(kolom, rij + r->koprijen);
                // The part that does not fit: a text of 240 in a row of 200 leaves 41, since the
                // line below takes one pixel. That is also the range of the bar.
                const int over = MiniHtml(tekst, r->font()).grootte(std::max(10, vak.width())).height() - vak.height();
                if (over <= 0 || r->isColumnHidden(kolom) || tekst.isEmpty())
                    continue;
                // Taking the bar out of vorige saves it from the deletion below. For a cell
                // without one this gives null, and a new bar is made.
                QScrollBar*& balk = schuifbalken[{rij, kolom}] = std::exchange(vorige[{rij, kolom}], nullptr);
                if (!balk) {
                    balk = new QScrollBar(Qt::Vertical, r->viewport());
                    connect(balk, &QScrollBar::valueChanged, r->viewport(), qOverload<>(&QWidget::update));
                }
                balk->setRange(0, over);
                balk->setPageStep(vak.height());
                balk->setSingleStep(QFontMetrics(r->font()).height());
                if (balk->property(schuifttekst) != tekst) // another text begins at its first line
                    balk->setValue(0);
                balk->setProperty(schuifttekst, tekst);
                balk->resize(breedte, vak.height());
                balk->show();
            }
        // Entries whose bar was taken over are null here, and deleting null does nothing.
        for (const auto& [cel, balk] : vorige)
            delete balk;
        plaatsSchuifbalken();
    }
    void plaatsSchuifbalken()
    {
        for (const auto& [cel, balk] : schuifbalken) {
            const QRect vak = r->visualRect(r->inhoud->index(cel.first, cel.second));
            // QRect::right() is the last pixel inside, hence the 1: in a cell from 0 to 99, a bar
            // 16 wide goes to 84.
            balk->move(vak.right() + 1 - balk->width(), vak.top());
        }
    }

private:
    Rooster* r;
    // The viewport is the parent of the bars; maakSchuifbalken deletes those that are no longer
    // needed.
    std::map<std::pair<int, int>, QScrollBar*> schuifbalken; // by row and column of the model
    bool maakt = false;
    // Mutable because paint, which is const, starts it.
    mutable QTimer knipperklok;
    // One phase for the whole table, so that all blinking texts go out together.
    bool gedoofd = false;
};

Rooster::Rooster(QWidget* ouder) : QTableView(ouder), inhoud(new Model(this)), lijnkleur(0xE3, 0xE6, 0xE5)
{
    setModel(inhoud);
    auto* const tekenaar = new Tekenaar(this);
    setItemDelegate(tekenaar);
    setShowGrid(false);
    setWordWrap(false);
    setSelectionBehavior(SelectRows);
    setSelectionMode(SingleSelection);
    setEditTriggers(NoEditTriggers);
    setHorizontalScrollMode(ScrollPerPixel);
    setTabKeyNavigation(false);
    // Without tracking, mouseMoveEvent would come only while a button is down, and neither links
    // nor the row under the mouse would light up.
    setMouseTracking(true);
    setFrameShape(QFrame::NoFrame);
    verticalHeader()->hide();
    verticalHeader()->setMinimumSectionSize(1);
    verticalHeader()->setSectionResizeMode(QHeaderView::Fixed);
    horizontalHeader()->setHighlightSections(false);
    horizontalHeader()->setMinimumSectionSize(8);
    horizontalHeader()->setDefaultAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    horizontalHeader()->setSectionsClickable(true);
    // The release of the mouse after dragging a column edge arrives at the viewport of the header;
    // eventFilter waits for it there.
    horizontalHeader()->viewport()->installEventFilter(this);
    zetRijhoogte(QFontMetrics(font()).height() + 10);
    // What stands still in the view, as the mark of the chosen row, may not move along with the texts.
    connect(horizontalScrollBar(), &QScrollBar::valueChanged, viewport(), qOverload<>(&QWidget::update));
    // After scrolling, the remembered picture no longer fits the places in the view, and a click
    // must not be corrected with it. While the rows are being replaced, herstelt keeps it, because
    // that is when mousePressEvent needs it.
    connect(verticalScrollBar(), &QScrollBar::valueChanged, this, [this] {
        if (!herstelt)
            getekend.clear();
    });
    // The bars inside cells are widgets of their own and have to be put back at their cells
    // whenever these move.
    for (const QScrollBar* balk : {horizontalScrollBar(), verticalScrollBar()})
        connect(balk, &QScrollBar::valueChanged, tekenaar, &Tekenaar::plaatsSchuifbalken);
    connect(horizontalHeader(), &QHeaderView::sectionResized, tekenaar, &Tekenaar::plaatsSchuifbalken);
    connect(horizontalHeader(), &QHeaderView::sectionClicked, this, &Rooster::kopGeklikt);
    // Widths set by the program come through here as well. Only a change with a mouse button down
    // is remembered, for eventFilter to tell.
    connect(horizontalHeader(), &QHeaderView::sectionResized, this, [this](int kolom, int, int) {
        if (QGuiApplication::mouseButtons() != Qt::NoButton)
            gewijzigdeKolom = kolom;
    });
    // The header also gives the logical number of the column; listeners get only the old and the
    // new visual place.
    connect(horizontalHeader(), &QHeaderView::sectionMoved, this,
            [this](int, int van, int naar) { Q_EMIT kolomVerplaatst(van, naar); });
}

Rooster::~Rooster() = default;

// Any positive `vast` gives one heading row: 3 does the same as 1.
void Rooster::zetVorm(int kolommen, int vast)
{
    koprijen = vast > 0 ? 1 : 0;
    horizontalHeader()->setVisible(koprijen > 0);
    inhoud->zet(inhoud->rijen, kolommen);
}

int Rooster::aantalKolommen() const
{
    return inhoud->kolommen;
}

// The count includes the heading row: 11 with a heading gives 10 model rows, and 0 gives none.
void Rooster::zetAantalRijen(int rijen)
{
    // Listeners hear nothing of the choice that falls away and comes back while the rows are
    // replaced.
    const QSignalBlocker dicht(this);
    const int bovenste = onSleutel ? bovensteRij() : -1;
    // Without keys a row number may mean another entry after this, so the pressed cell and the row
    // under the mouse are forgotten. With keys ingedrukteRij looks the entry up again.
    if (!onSleutel) {
        ingedrukt = {};
        rijOnderMuis = -1;
    }
    {
        const QScopedValueRollback bezig(herstelt, true);
        inhoud->zet(std::max(rijen - koprijen, 0), inhoud->kolommen);
    }
    // Heights come before the choice is restored, because where a row stands in the view depends
    // on them.
    if (hoogstensHoog > 0)
        meetRijen();
    herstelKeuze(bovenste);
}

int Rooster::aantalRijen() const
{
    return inhoud->rijen + koprijen;
}

void Rooster::vernieuw()
{
    // Rows count from 0, so a last row 12 asks for 13 rows. The table only grows here.
    if (const int laatste = laatsteRij(); laatste >= aantalRijen())
        zetAantalRijen(laatste + 1);
    // Restoring is left out when the choice still fits and the top row stays the same, so that an
    // ordinary refresh does not scroll.
    if (const int boven = bovensteNaWijziging(); !keuzeKlopt() || (boven >= 0 && boven != bovensteRij()))
        herstelKeuze(bovensteRij());
    viewport()->update();
    horizontalHeader()->viewport()->update();
    if (hoogstensHoog > 0)
        meetRijen();
    // Painting fetches the texts itself; this message is only needed when a screen reader may be
    // listening.
    if (QAccessible::isActive())
        inhoud->meldGewijzigd(0, inhoud->rijen - 1);
}

int Rooster::huidigeKolom() const
{
    return currentIndex().column();
}

// Takes a row number that includes the heading: with a heading, 1 is the first model row and 0
// chooses nothing, like any number out of range.
void Rooster::zetHuidigeRij(int rij, bool metGebeurtenis)
{
    const int r = rij - koprijen;
    // While stil is set, currentChanged does not send rijGekozen. The old value is put back
    // afterwards, so that a call within another leaves the outer silence intact.
    const bool stond = std::exchange(stil, true);
    if (r < 0 || r >= inhoud->rijen) {
        clearSelection();
        setCurrentIndex({});
    } else {
        // scrollTo may also shift the columns to bring the cell into sight; the horizontal
        // position is put back.
        const int schuif = horizontalScrollBar()->value();
        // Whatever keys are down now: they are not about choosing more rows.
        selectionModel()->setCurrentIndex(keuzecel(rij),
                                          QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
        scrollTo(keuzecel(rij));
        horizontalScrollBar()->setValue(schuif);
    }
    stil = stond;
    onthoudKeuze(); // the same row may hold another entry
    // Sent for a row out of range too, so that listeners learn that nothing is chosen any more.
    if (metGebeurtenis)
        Q_EMIT rijGekozen(rij);
}

// Gives only the two ends of the chosen rows; rows between them need not be chosen. Without a
// choice both are -1.
std::pair<int, int> Rooster::selectie() const
{
    const QList<int> rijen = gekozenRijen();
    return rijen.isEmpty() ? std::pair{-1, -1} : std::pair{rijen.first(), rijen.last()};
}

void Rooster::zetMeerkeuze(bool meer)
{
    setSelectionMode(meer ? ExtendedSelection : SingleSelection);
}

int Rooster::bovensteRij() const
{
    const int r = rowAt(0);
    return r < 0 ? -1 : r + koprijen;
}

void Rooster::zetBovensteRij(int rij)
{
    // Pending layout has to be done first, otherwise the scroll bar still has its old range and
    // cuts off the new value.
    executeDelayedItemsLayout();
    updateGeometries();
    // The unit depends on the scroll mode: for model row 10 with rows of 28 pixels the bar goes to
    // 10 when it counts rows and to 280 when it counts pixels.
    if (rij - koprijen >= 0 && rij - koprijen < inhoud->rijen)
        // Not through scrollTo, which ignores a cell in a hidden column.
        verticalScrollBar()->setValue(
            verticalScrollMode() == ScrollPerItem ? rij - koprijen : verticalHeader()->sectionPosition(rij - koprijen));
}

Rooster::Cel Rooster::celOp(QPoint punt) const
{
    // Outside the cells the result is an empty Cel, which callers recognise by a negative row.
    const QModelIndex plaats = indexAt(punt);
    return plaats.isValid() ? Cel{plaats.column(), plaats.row() + koprijen} : Cel{};
}

QRect Rooster::celRechthoek(int kolom, int rij) const
{
    return visualRect(inhoud->index(rij - koprijen, kolom));
}

int Rooster::kolombreedte(int kolom) const
{
    return isColumnHidden(kolom) ? 0 : columnWidth(kolom);
}

// A width of 0 or less hides the column, and kolombreedte gives 0 back for it.
void Rooster::zetKolombreedte(int kolom, int breedte)
{
    setColumnHidden(kolom, breedte <= 0);
    if (breedte > 0)
        setColumnWidth(kolom, breedte);
}

void Rooster::zetRekkolom(int kolom)
{
    rekkolom = kolom;
    rek();
}

// Gives the stretching column what the others leave: in a view of 400 with others of 150 and 90 it
// gets 160. It never goes below 30, even if the table then becomes wider than the view.
void Rooster::rek()
{
    if (rekkolom < 0 || rekkolom >= inhoud->kolommen || isColumnHidden(rekkolom))
        return;
    int anders = 0;
    for (int k = 0; k < inhoud->kolommen; ++k)
        if (k != rekkolom && !isColumnHidden(k))
            anders += columnWidth(k);
    setColumnWidth(rekkolom, std::max(30, viewport()->width() - anders));
}

void Rooster::zetKolommenVerplaatsbaar(bool mag)
{
    horizontalHeader()->setSectionsMovable(mag);
}

void Rooster::zetKolomuitlijning(int kolom, Qt::Alignment uitlijning)
{
    uitlijningen.insert(kolom, uitlijning);
    vernieuw();
}

// Setting hoogstensHoog to 0 also turns off wrapping and measuring, which test for it throughout.
void Rooster::zetRijhoogte(int hoogte)
{
    hoogstensHoog = 0;
    verticalHeader()->setDefaultSectionSize(hoogte);
}

void Rooster::zetRijhoogteNaarTekst(int hoogstens)
{
    hoogstensHoog = hoogstens;
    meetRijen();
}

// For long lists: only rows around the view and at the end are measured, and again after scrolling
// or a change of column width. Call it once, because each call makes its two connections again.
void Rooster::zetRijhoogteNaarZichtbareTekst()
{
    constexpr int hoogsteRij = 400; // the list scrolls by whole rows; the hint shows what is left out
    hoogstensHoog = hoogsteRij;
    alleenZichtbareMeten = true;
    setVerticalScrollMode(ScrollPerItem); // the scroll bar then counts rows, measured or not
    connect(verticalScrollBar(), &QScrollBar::valueChanged, this, [this](int bovenste) { meetRijenRond(bovenste); });
    connect(horizontalHeader(), &QHeaderView::sectionResized, this, [this] { meetRijen(); });
}

void Rooster::meetRijen()
{
    // Measures all rows through sizeHintForRow. Only this way gives cells their own scroll bars,
    // which need the final heights.
    if (!alleenZichtbareMeten) {
        resizeRowsToContents();
        return static_cast<Tekenaar*>(itemDelegate())->maakSchuifbalken();
    }
    meetRijenRond(inhoud->rijen - 1); // the last rows decide how far the list scrolls
    meetRijenRond(verticalScrollBar()->value());
}

// As many rows above and below this one as fill the view.
void Rooster::meetRijenRond(int modelrij)
{
    // Setting heights can move the scroll bar, which calls this method again; meet stops that.
    if (!alleenZichtbareMeten || meet)
        return;
    const QScopedValueRollback bezig(meet, true);
    // The starting row is not counted, as it may be partly out of sight. From row 5 in a view of
    // 300 with rows of 100, it measures 5 to 8 downwards and then 5 to 2 upwards. With no rows the
    // loop does not run.
    for (const int stap : {1, -1})
        for (int rij = modelrij, over = viewport()->height(); rij >= 0 && rij < inhoud->rijen && over > 0;
             rij += stap) {
            const int hoogte = sizeHintForRow(rij);
            setRowHeight(rij, hoogte);
            over -= rij == modelrij ? 0 : hoogte;
        }
}

int Rooster::onderkantVanTekst(int kolom, const QString& html) const
{
    // Half of rijmarge is 3 in whole numbers: a text 40 high ends at 43. A column of 200 leaves
    // 188 for the text.
    return rijmarge / 2 + MiniHtml(html, font()).grootte(std::max(10, columnWidth(kolom) - 2 * marge)).height();
}

int Rooster::sizeHintForRow(int rij) const
{
    // At least one line of the font, so that a row without texts keeps its height.
    int hoogte = QFontMetrics(font()).height();
    for (int k = 0; k < inhoud->kolommen; ++k)
        if (!isColumnHidden(k)) {
            // A merged cell gets the width of all its columns: at column 1 with a span of 3, the
            // widths of 1, 2 and 3 are added. The inner loop moves k along, so the covered cells
            // are not measured themselves.
            const int laatste = std::min(k + columnSpan(rij, k), inhoud->kolommen) - 1; // of cells that were merged
            const MiniHtml cel(tekstVan(k, rij + koprijen), font());
            int breedte = columnWidth(k);
            while (k < laatste)
                breedte += columnWidth(++k);
            hoogte = std::max(hoogte, cel.grootte(std::max(10, breedte - 2 * marge)).height());
        }
    // With a limit of 200, a text of 50 gives a row of 57, and one of 500 gives 200.
    return std::min(hoogte + rijmarge, std::max(hoogstensHoog, 10));
}

void Rooster::zetBeelden(MiniHtml::Beelden bron)
{
    beeldbron = std::move(bron);
    viewport()->update();
}

void Rooster::zetKleuren(const QColor& selectiekleur, const QColor& lijn)
{
    QPalette palet = palette();
    palet.setColor(QPalette::Highlight, selectiekleur);
    // The text on a chosen row is black whatever selectiekleur is, so that colour has to be light
    // enough for it.
    palet.setColor(QPalette::HighlightedText, Qt::black);
    setPalette(palet);
    lijnkleur = lijn;
    viewport()->update();
}

QString Rooster::tekstVan(int kolom, int rij) const
{
    // Called while painting, and an exception may not pass through Qt's event handling. The
    // message is escaped because the result is read as HTML, where a "<" could begin a tag.
    try {
        return onTekst ? onTekst(kolom, rij) : QString();
    } catch (const std::exception& fout) { // the reason stands in the cell: who draws can't bring a message
        Diagnose::uitzondering(QStringLiteral("Rooster::onTekst"), fout);
        return QString::fromUtf8(fout.what()).toHtmlEscaped();
    }
}

QString Rooster::ankerOnder(QPoint punt, Cel& cel) const
{
    // The cell is filled in for the caller even when there is no link; mouseMoveEvent uses it for
    // the row under the mouse.
    cel = celOp(punt);
    if (cel.rij < 0)
        return {};
    const QString tekst = tekstVan(cel.kolom, cel.rij);
    // Saves laying out the text at each movement of the mouse when it can't hold a link.
    if (!tekst.contains(QStringLiteral("href"), Qt::CaseInsensitive))
        return {};
    // Box, alignment and wrapping must be the same as in paint, or the link is sought beside the
    // place where it was drawn.
    return MiniHtml(tekst, font())
        .ankerOp(static_cast<Tekenaar*>(itemDelegate())->tekstvak(inhoud->index(cel.rij - koprijen, cel.kolom)), punt,
                 uitlijningen.value(cel.kolom, Qt::AlignLeft), hoogstensHoog > 0);
}

void Rooster::mousePressEvent(QMouseEvent* gebeurtenis)
{
    // The click is meant for the entry that the user saw here. It may itself have taken him out of a field, whose text
    // moved the rows before they were drawn again.
    if (laatsteRij() >= aantalRijen())
        vernieuw();
    Cel cel = celOp(gebeurtenis->position().toPoint());
    // The place counted from the top of the view: with row 5 on top, a click on row 8 looks at
    // getekend[3]. If another key was drawn there than row 8 has now, the click is meant for the
    // drawn entry.
    const qsizetype plaats = cel.rij < 0 ? -1 : cel.rij - bovensteRij();
    if (plaats >= 0 && plaats < getekend.size() && getekend[plaats] != sleutelVan(cel.rij)) {
        const int bedoeld = rijVan(getekend[plaats], cel.rij); // -1: it is gone, and nothing is chosen
        ingedrukt = {cel.kolom, bedoeld};
        ingedrukteSleutel = sleutelVan(bedoeld);
        // The place under the mouse, not the one to which the entry moved: the release is compared
        // with it.
        indrukplaats = celRechthoek(cel.kolom, cel.rij);
        // Ctrl adds or removes the intended row. The handler of the base class can't do this, as
        // it would take the row that is now under the mouse.
        if (bedoeld >= 0 && selectionMode() == ExtendedSelection && gebeurtenis->modifiers() & Qt::ControlModifier)
            return laatKiezen([&] {
                selectionModel()->setCurrentIndex(keuzecel(bedoeld),
                                                  QItemSelectionModel::Toggle | QItemSelectionModel::Rows);
            });
        return zetHuidigeRij(bedoeld, true);
    }
    const QString anker =
        gebeurtenis->button() == Qt::LeftButton ? ankerOnder(gebeurtenis->position().toPoint(), cel) : QString();
    // A click on a link follows it and leaves the choice of rows as it is.
    if (!anker.isEmpty()) {
        Q_EMIT ankerGeklikt(cel.kolom, cel.rij, anker);
        return;
    }
    // Noted before the choice is made, because a listener to rijGekozen may change the rows.
    ingedrukt = celOp(gebeurtenis->position().toPoint());
    ingedrukteSleutel = sleutelVan(ingedrukt.rij);
    indrukplaats = ingedrukt.rij < 0 ? QRect() : celRechthoek(ingedrukt.kolom, ingedrukt.rij);
    laatKiezen([&] { QTableView::mousePressEvent(gebeurtenis); });
}

// Where the entry stands now on which the button went down: the rows may have moved since.
int Rooster::ingedrukteRij(const Cel& cel) const
{
    // With keys the old row number goes along to rijVan beside the key; without keys that number
    // is all there is.
    return onSleutel ? rijVan(ingedrukteSleutel, cel.rij) : cel.rij;
}

void Rooster::mouseReleaseEvent(QMouseEvent* gebeurtenis)
{
    Cel cel = std::exchange(ingedrukt, {});
    cel.rij = ingedrukteRij(cel);
    laatKiezen([&] { QTableView::mouseReleaseEvent(gebeurtenis); });
    // It counts as a click only when the button comes up within the cell where it went down.
    if (cel.rij >= 0 && indrukplaats.contains(gebeurtenis->position().toPoint()))
        Q_EMIT geklikt(cel.kolom, cel.rij, gebeurtenis->button());
}

void Rooster::mouseMoveEvent(QMouseEvent* gebeurtenis)
{
    // Dragging chooses rows only where more than one can be chosen.
    if (gebeurtenis->buttons() == Qt::NoButton)
        QTableView::mouseMoveEvent(gebeurtenis);
    else if (selectionMode() != SingleSelection)
        laatKiezen([&] { QTableView::mouseMoveEvent(gebeurtenis); });
    Cel cel;
    wijsAnkerAan(ankerOnder(gebeurtenis->position().toPoint(), cel));
    const bool anker = !aangewezenAnker.isEmpty();
    // The cursor from beside the link is kept once, on entering, and put back and forgotten on
    // leaving.
    if (anker && !naastAnker)
        naastAnker = viewport()->cursor();
    if (naastAnker)
        viewport()->setCursor(anker ? Qt::PointingHandCursor : *std::exchange(naastAnker, {}));
    const int rij = cel.rij < 0 ? -1 : cel.rij - koprijen;
    // Repaints only when the mouse reaches another row, not at each movement.
    if (rij != rijOnderMuis) {
        rijOnderMuis = rij;
        viewport()->update();
    }
}

void Rooster::wijsAnkerAan(const QString& adres)
{
    // Tells only changes; an empty address means that the mouse has left the link.
    if (std::exchange(aangewezenAnker, adres) != adres)
        Q_EMIT ankerAangewezen(adres);
}

void Rooster::leaveEvent(QEvent* gebeurtenis)
{
    wijsAnkerAan({});
    rijOnderMuis = -1;
    viewport()->update();
    QTableView::leaveEvent(gebeurtenis);
}

void Rooster::mouseDoubleClickEvent(QMouseEvent* gebeurtenis)
{
    const Cel cel = celOp(gebeurtenis->position().toPoint());
    // The column comes from the mouse, but the row is the current one: the first press has chosen
    // it, and the rows may have moved since.
    if (cel.rij >= 0 && huidigeRij() >= 0 && gebeurtenis->button() == Qt::LeftButton)
        Q_EMIT dubbelGeklikt(cel.kolom, huidigeRij());
    else if (cel.rij < 0 && gebeurtenis->button() == Qt::LeftButton)
        Q_EMIT leegDubbelGeklikt();
}

void Rooster::paintEvent(QPaintEvent* gebeurtenis)
{
    onthoudBeeld();
    QTableView::paintEvent(gebeurtenis);
    // Made after the base class has painted, because a widget can have only one active painter at
    // a time.
    QPainter schilder(viewport());
    if (hasFocus() && !selectionModel()->hasSelection()) // no chosen row tells that the keys work here
        schilder.fillRect(0, 0, 3, verticalHeader()->defaultSectionSize() - 1, focuskleur);
    if (inhoud->rijen > 0 || !onLeeg)
        return;
    schilder.setPen(palette().color(QPalette::PlaceholderText));
    schilder.drawText(viewport()->rect().adjusted(8, 4, -8, 0), Qt::TextWordWrap, onLeeg());
}

void Rooster::keyPressEvent(QKeyEvent* gebeurtenis)
{
    const bool enter = gebeurtenis->key() == Qt::Key_Return || gebeurtenis->key() == Qt::Key_Enter;
    // Without a current row, Enter and Delete go on to the base class like other keys.
    if (enter && gebeurtenis->modifiers() == Qt::NoModifier && huidigeRij() >= 0)
        Q_EMIT dubbelGeklikt(huidigeKolom(), huidigeRij());
    else if (gebeurtenis->key() == Qt::Key_Delete && huidigeRij() >= 0)
        Q_EMIT verwijderToets();
    else
        laatKiezen([&] { QTableView::keyPressEvent(gebeurtenis); });
}

void Rooster::contextMenuEvent(QContextMenuEvent* gebeurtenis)
{
    if (!onMenu)
        return QTableView::contextMenuEvent(gebeurtenis);
    QPoint plaats = gebeurtenis->globalPos();
    if (gebeurtenis->reason() == QContextMenuEvent::Mouse) {
        Cel cel = std::exchange(ingedrukt, {});
        // If the release has already cleared ingedrukt, the cell under the mouse counts.
        cel.rij = cel.kolom < 0 ? celOp(gebeurtenis->pos()).rij : ingedrukteRij(cel);
        // A click within several chosen rows keeps them all, so that the menu works on them
        // together.
        if (cel.rij >= 0 && !gekozenRijen().contains(cel.rij))
            zetHuidigeRij(cel.rij, true);
    } else if (const int rij = huidigeRij(); rij >= 0) {
        scrollTo(keuzecel(rij));
        // Opened with the keyboard, the menu comes below the current cell, which is first scrolled
        // into sight.
        plaats = viewport()->mapToGlobal(celRechthoek(keuzecel(rij).column(), rij).bottomLeft());
    }
    toonMenu(plaats);
}

void Rooster::toonMenu(const QPoint& opScherm)
{
    QMenu menu(window());
    voerVeiligUit("Rooster::onMenu", [&] { onMenu(menu); });
    if (!menu.isEmpty())
        menu.exec(opScherm);
}

// To the first and the last row, and not along the cells of one.
QModelIndex Rooster::moveCursor(CursorAction stap, Qt::KeyboardModifiers met)
{
    // A valid current cell also guarantees that there is at least one row, so the last index below
    // exists.
    if ((stap != MoveHome && stap != MoveEnd) || !currentIndex().isValid())
        return QTableView::moveCursor(stap, met);
    return inhoud->index(stap == MoveHome ? 0 : inhoud->rijen - 1, currentIndex().column());
}

void Rooster::keyboardSearch(const QString& letter)
{
    if (!onZoek)
        return QTableView::keyboardSearch(letter);
    // Letters typed quickly form one word: "a" and then "b" searches for "ab", but after a longer
    // pause only for "b".
    if (!laatsteLetter.isValid() || laatsteLetter.elapsed() > QGuiApplication::styleHints()->keyboardInputInterval())
        gezocht.clear();
    laatsteLetter.start();
    gezocht += letter;
    // Stays -1 when the search gives no row, and then the choice does not change.
    int rij = -1;
    voerVeiligUit("Rooster::onZoek", [&] { rij = onZoek(gezocht); });
    if (rij >= 0)
        zetHuidigeRij(rij); // keyPressEvent tells it
}

void Rooster::resizeEvent(QResizeEvent* gebeurtenis)
{
    const QModelIndex nu = currentIndex();
    // Asked before the base class handles the new size, because it must be compared with the old
    // height.
    const int boven = rowViewportPosition(nu.row());
    const bool inZicht = nu.isValid() && boven >= 0 && boven < gebeurtenis->oldSize().height();
    QTableView::resizeEvent(gebeurtenis);
    // The stretching column comes before the measuring, since its width decides where lines break.
    rek();
    // When all rows are measured, only another width matters. When only visible ones are, a higher
    // view also brings unmeasured rows into sight.
    if (hoogstensHoog > 0 && (alleenZichtbareMeten || gebeurtenis->size().width() != gebeurtenis->oldSize().width()))
        meetRijen();
    if (!inZicht)
        return;
    const int schuif = horizontalScrollBar()->value();
    scrollTo(nu); // what is chosen stays in sight, as while a window takes shape
    horizontalScrollBar()->setValue(schuif);
}

bool Rooster::viewportEvent(QEvent* gebeurtenis)
{
    if (gebeurtenis->type() != QEvent::ToolTip)
        return QTableView::viewportEvent(gebeurtenis);
    const auto* hulp = static_cast<QHelpEvent*>(gebeurtenis);
    const Cel cel = celOp(hulp->pos());
    QStringList regels;
    if (cel.rij >= 0 && aangewezenAnker.toUInt() == 0) { // a link to a person has a hint of its own
        const QString html = tekstVan(cel.kolom, cel.rij);
        const QRect vak = celRechthoek(cel.kolom, cel.rij).adjusted(marge, 0, -marge, 0);
        // -1 measures the text as unbroken lines, as it stands in a row of fixed height.
        const QSize nodig = MiniHtml(html, font()).grootte(hoogstensHoog > 0 ? vak.width() : -1);
        // The full text is shown only when the cell can't hold it.
        if (nodig.width() > vak.width() || nodig.height() > vak.height())
            regels << MiniHtml::kaal(html);
        if (onHint)
            regels << onHint(cel.kolom, cel.rij);
    }
    regels.removeAll(QString());
    // On one line each, unless one is a story.
    const bool kort = std::ranges::all_of(regels, [](const QString& regel) { return regel.size() < 120; });
    // The lines are plain text, so they are escaped before they go into the HTML of the hint.
    const QString vorm = QStringLiteral("<div style=\"white-space:%1\">%2</div>")
                             .arg(QLatin1String(kort ? "pre" : "pre-wrap"), regels.join(u'\n').toHtmlEscaped());
    // An empty text makes Qt hide a hint that is still showing.
    QToolTip::showText(hulp->globalPos(), regels.isEmpty() ? QString() : vorm, this);
    return true;
}

bool Rooster::eventFilter(QObject* object, QEvent* gebeurtenis)
{
    // The width of a column is told once, when the mouse lets go of its edge.
    if (gebeurtenis->type() == QEvent::MouseButtonRelease && gewijzigdeKolom >= 0) {
        const int kolom = std::exchange(gewijzigdeKolom, -1);
        // Queued, so that the header has dealt with the release before the width is read and the
        // stretching column is adapted.
        QMetaObject::invokeMethod(
            this,
            [this, kolom] {
                Q_EMIT kolombreedteGewijzigd(kolom, kolombreedte(kolom));
                rek();
            },
            Qt::QueuedConnection);
    }
    return QTableView::eventFilter(object, gebeurtenis);
}

void Rooster::currentChanged(const QModelIndex& nu, const QModelIndex& vorige)
{
    onthoudKeuze();
    const int schuif = horizontalScrollBar()->value();
    // Uses the model row, which is -1 when no cell is current; then nothing is measured.
    meetRijenRond(nu.row()); // before the list scrolls to it
    QTableView::currentChanged(nu, vorige);
    // Within one row the sideways scrolling stays, as it brings the new cell into sight.
    if (nu.row() != vorige.row()) // another row shows the same columns
        horizontalScrollBar()->setValue(schuif);
    // Moving to another cell of the same row is not told. The signal comes last, because a
    // listener may change the rows.
    if (!stil && nu.isValid() && nu.row() != vorige.row())
        Q_EMIT rijGekozen(nu.row() + koprijen);
}
