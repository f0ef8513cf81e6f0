/*
 * Puts a search field and a sort lock above a grid, and keeps the layout of its columns in
 * settings that several lists can share. The grid asks for what it shows through callbacks: row 0
 * is the heading, and a later row leads through `rijen` to an id that the derived class turns into
 * text. What the user does to the columns is first written to `indeling`, which refers to the
 * settings themselves, and then schaalAlleLijsten makes the living lists with those settings read
 * them again. A click on a heading moves its column to the front of the sort keys before the
 * derived class sorts.
 */
#include "sCmpGeneriekeTekstenLijst.h"
#include "lists/vensters/lijstbeelden.h"
#include "platform/tColor.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/nsStringtool.h"
#include "services/vensters/nsStyle.h"
#include "settings/nsInstellingen.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
std::vector<TCmpGeneriekeTekstenLijst*> lijsten; // those that exist
constexpr int kopmarge = 18;                     // in pixels, left and right together
} // namespace

// The layout is not applied here: schaalKolommen calls kop and standaardbreedte, which are pure
// virtual and cannot be reached while this base part is under construction. That is why it is left
// to the derived constructor.
TCmpGeneriekeTekstenLijst::TCmpGeneriekeTekstenLijst(QWidget* ouder, const char* roosternaam, const Indeling& indeling)
    : QWidget(ouder), Grd(new Rooster(this)), EdtZoek(new QLineEdit(this)), indeling(indeling),
      PnlBalk(new QWidget(this))
{
    auto* kolom = new QVBoxLayout(this);
    kolom->setContentsMargins({});
    kolom->setSpacing(0);
    kolom->addWidget(PnlBalk);
    kolom->addWidget(Grd);
    bouwBalk();
    Grd->setObjectName(QLatin1String(roosternaam));
    Grd->zetVorm(aantalKolommen(), 1);
    // The heading counts as a row, so an empty list has one.
    Grd->zetAantalRijen(1);
    Grd->zetRijhoogte(NsStyle::rijhoogte());
    Grd->zetBeelden(lijstbeeld);
    Grd->onSleutel = [this](int rij) { return idOpRij(rij); };
    Grd->onZoek = [this](const QString& begin) { return zoekEnToon(begin); };
    // The heading is escaped here, but celHtml goes to the grid as it is: a derived class has to
    // escape plain text itself.
    Grd->onTekst = [this](int nummer, int rij) {
        return rij == 0 ? NsStringtool::naarHtml(koptekst(nummer, Grd->kolombreedte(nummer)))
                        : celHtml(nummer, idOpRij(rij));
    };
    bindKolommen();
    lijsten.push_back(this);
}

// The registry holds bare pointers. Without this erase, a change in another list would call
// schaalKolommen on a destroyed one.
TCmpGeneriekeTekstenLijst::~TCmpGeneriekeTekstenLijst()
{
    std::erase(lijsten, this);
}

std::vector<TCmpGeneriekeTekstenLijst*> TCmpGeneriekeTekstenLijst::gelijkeLijsten() const
{
    std::vector<TCmpGeneriekeTekstenLijst*> gelijke = lijsten;
    // Compares the addresses of the locks, not their values: two sections that both happen to be
    // locked are still different settings.
    std::erase_if(gelijke, [this](const auto* lijst) { return &lijst->indeling.slot != &indeling.slot; });
    return gelijke;
}

// ---- rows

std::uint32_t TCmpGeneriekeTekstenLijst::idOpRij(int rij) const
{
    // With three records, rows 1 to 3 give `rijen[0]` to `rijen[2]`; the heading, row 4 and -1
    // give 0.
    return rij >= 1 && rij <= int(rijen.size()) ? rijen[std::size_t(rij - 1)] : 0;
}

std::uint32_t TCmpGeneriekeTekstenLijst::huidigId() const
{
    return idOpRij(Grd->huidigeRij());
}

std::vector<std::uint32_t> TCmpGeneriekeTekstenLijst::gekozenIds() const
{
    std::vector<std::uint32_t> ids;
    for (const int rij : Grd->gekozenRijen())
        if (const std::uint32_t id = idOpRij(rij))
            ids.push_back(id);
    return ids;
}

void TCmpGeneriekeTekstenLijst::zetRijen(std::vector<std::uint32_t> ids)
{
    // The count is set when it differs, but the redraw is needed in either case: after sorting
    // there are as many rows as before, with other records in them.
    rijen = std::move(ids);
    if (const int aantal = 1 + int(rijen.size()); aantal != Grd->aantalRijen())
        Grd->zetAantalRijen(aantal);
    Grd->vernieuw();
}

// ---- the bar above the grid

void TCmpGeneriekeTekstenLijst::bouwBalk()
{
    auto* balk = new QHBoxLayout(PnlBalk);
    balk->setContentsMargins(4, 4, 4, 4);
    balk->setSpacing(2);
    balk->addWidget(EdtZoek);
    setTabOrder(EdtZoek, Grd);
    EdtZoek->setObjectName(u"EdtZoek"_s);
    EdtZoek->setPlaceholderText(u"Zoeken"_s);
    EdtZoek->setAccessibleName(EdtZoek->placeholderText());
    EdtZoek->setClearButtonEnabled(true);
    connect(EdtZoek, &QLineEdit::textChanged, this,
            veilig("TCmpGeneriekeTekstenLijst::EdtZoekChange", [this](const QString& text) {
                // Without a hit there is nothing left to do: zoekEnToon has cleared the choice
                // already, or has left it alone because the field is empty.
                if (const int rij = zoekEnToon(text); rij > 0)
                    Grd->zetHuidigeRij(rij, true);
            }));
    ButSorteerslot = voegKnopToe("ButSorteerslot", "slot", {});
    ButSorteerslot->setCheckable(true);
    // Listens to `clicked` and not to `toggled`, because the setChecked in zetSlot emits the
    // latter and would lead back here.
    connect(ButSorteerslot, &QToolButton::clicked, this,
            veilig("TCmpGeneriekeTekstenLijst::ButSorteerslotClick", [this](bool vast) {
                // `indeling` is const, but its slot is a reference, so this writes the setting
                // itself. The other lists then only have to show it.
                indeling.slot = vast;
                for (TCmpGeneriekeTekstenLijst* lijst : gelijkeLijsten())
                    lijst->zetSlot();
            }));
    // Called directly, because the constructor enters this list in `lijsten` after the bar is
    // built, and gelijkeLijsten would miss it.
    zetSlot();
}

// Buttons stand in the order of the calls, so those of a derived class come after the sort lock.
// The hint doubles as accessible name, since the button has an icon and no text.
QToolButton* TCmpGeneriekeTekstenLijst::voegKnopToe(const char* naam, const char* beeld, const QString& hint)
{
    auto* knop = new QToolButton(PnlBalk);
    knop->setObjectName(QLatin1String(naam));
    knop->setIcon(pictogram(beeld));
    knop->setAutoRaise(true);
    knop->setToolTip(hint);
    knop->setAccessibleName(hint);
    PnlBalk->layout()->addWidget(knop);
    return knop;
}

void TCmpGeneriekeTekstenLijst::verbergBalk()
{
    PnlBalk->hide();
}

void TCmpGeneriekeTekstenLijst::zetSlot()
{
    ButSorteerslot->setChecked(indeling.slot);
    // The hint tells what a click will do, not how things are: a locked list offers to release the
    // sorting.
    ButSorteerslot->setToolTip(
        ClsVertaler::vertaal(indeling.slot ? u"Sortering vrijgeven"_s : u"Sortering vastzetten"_s));
    ButSorteerslot->setAccessibleName(ButSorteerslot->toolTip());
}

// A hit comes to the top, so that the further hits are in sight below it. Without one nothing is chosen: the hit of
// fewer letters is not what the user means.
int TCmpGeneriekeTekstenLijst::zoekEnToon(const QString& begin)
{
    // An emptied field counts as no search: it returns -1, but unlike a text without a hit it
    // leaves the current row chosen.
    const int rij = begin.isEmpty() ? -1 : zoekRij(begin);
    if (rij > 0)
        Grd->zetBovensteRij(rij);
    else if (!begin.isEmpty())
        Grd->zetHuidigeRij(-1, true);
    return rij;
}

// ---- columns

void TCmpGeneriekeTekstenLijst::bindKolommen()
{
    Grd->zetKolommenVerplaatsbaar(true);
    QHeaderView* koprij = Grd->horizontalHeader();
    koprij->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(koprij, &QWidget::customContextMenuRequested, this,
            veilig("TCmpGeneriekeTekstenLijst::kolommenmenu", [this](const QPoint& plaats) { kolommenmenu(plaats); }));
    connect(Grd, &Rooster::kopGeklikt, this,
            veilig("TCmpGeneriekeTekstenLijst::kopGeklikt", [this](int kolom) { sorteerOp(kolom); }));
    connect(Grd, &Rooster::kolombreedteGewijzigd, this,
            veilig("TCmpGeneriekeTekstenLijst::kolombreedteGewijzigd", [this](int kolom, int breedte) {
                // The grid reports pixels on the screen and the setting is kept free of the scale:
                // at a factor of 1.5, 150 pixels are stored as 100.
                indeling.zichtbareBreedte[std::size_t(kolom)] = qRound(breedte / NsStyle::geefSchaalfactor());
                schaalAlleLijsten();
            }));
    connect(Grd, &Rooster::kolomVerplaatst, this, veilig("TCmpGeneriekeTekstenLijst::kolomVerplaatst", [this, koprij] {
                // The whole order is written again, as one move shifts the columns in between as
                // well. Dragging the first of three columns to the end stores 1, 2, 0.
                for (int plaats = 0; plaats < aantalKolommen(); ++plaats)
                    indeling.volgorde[std::size_t(plaats)] = koprij->logicalIndex(plaats);
                schaalAlleLijsten();
            }));
}

// In a narrow column the caption gives way, not the sort rank. Width 0: nothing does.
QString TCmpGeneriekeTekstenLijst::koptekst(int kolom, int breedte) const
{
    const QString text = ClsVertaler::vertaal(kop(kolom));
    QString merk;
    // A sort key is the column number plus one, and the first 0 ends the keys. With 3, 1, 0 column
    // 2 gets " (1)", column 0 gets " (2)" and the others get no mark.
    for (std::size_t rang = 0; rang < indeling.sortering.size() && indeling.sortering[rang]; ++rang)
        if (indeling.sortering[rang] == kolom + 1)
            merk = u" (%1)"_s.arg(rang + 1);
    const QFontMetrics maat(NsStyle::kopLettertype());
    if (breedte == 0 || maat.horizontalAdvance(text + merk) + kopmarge <= breedte)
        return text + merk;
    // In a column of 80 pixels with a mark of 20, the caption keeps 80 - 20 - 9 = 51 pixels.
    return maat.elidedText(text, Qt::ElideRight, breedte - maat.horizontalAdvance(merk) - kopmarge / 2) + merk;
}

bool TCmpGeneriekeTekstenLijst::isKolomGetoond(int kolom) const
{
    // The range is tested first, since the number may come straight from the order in the settings
    // and is used as an index after that.
    return kolom >= 0 && kolom < aantalKolommen() && indeling.zichtbareBreedte[std::size_t(kolom)] > 0 &&
           !kop(kolom).isEmpty();
}

std::vector<int> TCmpGeneriekeTekstenLijst::getoondeKolommen() const
{
    std::vector<int> kolommen;
    for (const int kolom : indeling.volgorde)
        if (isKolomGetoond(kolom))
            kolommen.push_back(kolom);
    return kolommen;
}

int TCmpGeneriekeTekstenLijst::breedteOpScherm(int kolom) const
{
    if (!isKolomGetoond(kolom))
        return 0;
    // A stored width other than the default is the user's choice and is scaled, even if the
    // heading no longer fits. One that equals the default counts as untouched and may grow: a
    // scaled width of 80, a heading of 96 and contents of 0 give 96. The sort mark is part of that
    // heading, so a sort can widen a column.
    const int breedte = indeling.zichtbareBreedte[std::size_t(kolom)];
    if (breedte != standaardbreedte(kolom))
        return NsStyle::schaal(breedte);
    // Until the user chooses another width, the heading fits.
    const int kopbreedte = QFontMetrics(NsStyle::kopLettertype()).horizontalAdvance(koptekst(kolom, 0)) + kopmarge;
    return std::max({NsStyle::schaal(breedte), kopbreedte, inhoudsbreedte(kolom)});
}

void TCmpGeneriekeTekstenLijst::schaalKolommen()
{
    // Without this the grid would report the moves and widths below as the user's, and the
    // handlers in bindKolommen would write them to the settings and start the scaling again.
    const QSignalBlocker stil(Grd);
    QHeaderView* koprij = Grd->horizontalHeader();
    // Works from left to right, so that a place once filled is not disturbed: later moves fetch
    // their column from further right. From 0, 1, 2 to 2, 0, 1 takes one move, of column 2 to the
    // front.
    for (int plaats = 0; plaats < aantalKolommen(); ++plaats)
        if (const int van = koprij->visualIndex(indeling.volgorde[std::size_t(plaats)]); van >= 0)
            koprij->moveSection(van, plaats);
    for (int kolom = 0; kolom < aantalKolommen(); ++kolom)
        Grd->zetKolombreedte(kolom, breedteOpScherm(kolom));
    Grd->zetKleuren(naarQColor(TColor(PreferencesScreen.ColorSelection)),
                    naarQColor(TColor(PreferencesScreen.ColorFrame)));
    Grd->vernieuw();
}

void TCmpGeneriekeTekstenLijst::schaalAlleLijsten()
{
    for (TCmpGeneriekeTekstenLijst* lijst : gelijkeLijsten())
        lijst->schaalKolommen();
}

// The column leads; the former ones decide between equals.
void TCmpGeneriekeTekstenLijst::sorteerOp(int kolom)
{
    if (!isSorteerbaar(kolom) || indeling.slot)
        return;
    // With keys 3, 1, 0 a click on column 4 gives 5, 3, 1, and a click on column 0 gives 1, 3, 0.
    // The number of keys is fixed, so when they are full the one that weighs least drops out.
    std::vector<int> sleutels = {kolom + 1};
    for (const int sleutel : indeling.sortering)
        if (sleutel != 0 && sleutel != kolom + 1)
            sleutels.push_back(sleutel);
    sleutels.resize(indeling.sortering.size(), 0);
    std::copy(sleutels.begin(), sleutels.end(), indeling.sortering.begin());
    sorteer();
    // The ranks in the headings have changed, and with them the widths of columns that still have
    // their default.
    schaalAlleLijsten();
}

void TCmpGeneriekeTekstenLijst::kolommenmenu(const QPoint& plaats)
{
    QMenu menu(this);
    for (int kolom = 0; kolom < aantalKolommen(); ++kolom) {
        if (kop(kolom).isEmpty())
            continue;
        // Both are references to entries of the settings, so the handler below can capture them by
        // reference: what they refer to outlives this turn of the loop.
        auto& breedte = indeling.zichtbareBreedte[std::size_t(kolom)];
        auto& vorige = indeling.breedte[std::size_t(kolom)];
        QAction* keuze = menu.addAction(ClsVertaler::vertaal(kop(kolom)));
        keuze->setCheckable(true);
        keuze->setChecked(breedte != 0);
        keuze->setEnabled(breedte == 0 || getoondeKolommen().size() > 1); // this menu hangs from a heading
        connect(keuze, &QAction::triggered, this, veilig("TCmpGeneriekeTekstenLijst::kolommenmenu", [&](bool tonen) {
                    // Hiding keeps the width in the second array and showing takes it back: 120
                    // becomes 0 with 120 remembered, and then 120 again.
                    if (!tonen)
                        vorige = int(breedte);
                    breedte = tonen ? int(vorige) : 0;
                }));
    }
    menu.addSeparator();
    connect(menu.addAction(ClsVertaler::vertaal(u"Standaardinstelling"_s)), &QAction::triggered, this,
            veilig("TCmpGeneriekeTekstenLijst::standaardKolommen", [this] {
                standaardKolommen();
                sorteer();
            }));
    // The handler of the chosen item has run by the time exec returns, so the lists read settings
    // that are up to date. A menu closed without a choice returns null and changes nothing.
    if (menu.exec(Grd->horizontalHeader()->mapToGlobal(plaats)))
        schaalAlleLijsten();
}
