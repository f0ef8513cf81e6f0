#include "rooster.h"
#include "veilig.h"
#include <QHeaderView>
#include <QScopedValueRollback>
#include <QScrollBar>
#include <QSet>

// What is chosen in a list, through every change of its rows.

Rooster::Sleutel Rooster::sleutelVan(int rij) const
{
    try {
        return onSleutel && rij >= koprijen ? onSleutel(rij) : Sleutel();
    } catch (...) {
        meldGevangen("Rooster::onSleutel");
        return {};
    }
}

QList<Rooster::Sleutel> Rooster::sleutelsVan(const QList<int>& rijen) const
{
    QList<Sleutel> sleutels;
    sleutels.reserve(rijen.size());
    for (const int rij : rijen)
        sleutels << sleutelVan(rij);
    return sleutels;
}

// The last row that there should be: entries may have come without a word to this list.
int Rooster::laatsteRij() const
{
    int laatste = aantalRijen() - 1;
    while (!herstelt && laatste >= koprijen && !sleutelVan(laatste + 1).isLeeg())
        ++laatste;
    return laatste;
}

// Most changes move an entry by a row or not at all, so the search goes outward from where it stood.
int Rooster::rijVan(const Sleutel& sleutel, int bij) const
{
    if (sleutel.isLeeg())
        return -1;
    const int laatste = laatsteRij(), begin = std::clamp(bij, koprijen, std::max(laatste, koprijen));
    for (int stap = 0; begin - stap >= koprijen || begin + stap <= laatste; ++stap)
        for (const int rij : {begin - stap, begin + stap})
            if (sleutelVan(rij) == sleutel)
                return rij;
    return -1;
}

QList<int> Rooster::rijenVan(const QList<Sleutel>& sleutels) const
{
    QList<int> rijen;
    if (sleutels.size() < 2) {
        if (const int rij = rijVan(sleutels.value(0)); rij >= 0)
            rijen << rij;
        return rijen;
    }
    const QSet<Sleutel> gezocht(sleutels.begin(), sleutels.end());
    for (int rij = koprijen, laatste = laatsteRij(); rij <= laatste; ++rij)
        if (gezocht.contains(sleutelVan(rij)))
            rijen << rij;
    return rijen;
}

// The current row, unless it is not marked itself: Ctrl takes marks away, and walks past the marked rows.
int Rooster::gemarkeerdeRij() const
{
    const QModelIndex huidige = currentIndex();
    if (huidige.isValid() && selectionModel()->isSelected(huidige))
        return huidige.row() + koprijen;
    return gemarkeerdeRijen().value(0, -1);
}

QList<int> Rooster::gemarkeerdeRijen() const
{
    QList<int> uit;
    for (const QItemSelectionRange& bereik : selectionModel()->selection())
        for (int r = bereik.top(); r <= bereik.bottom(); ++r)
            uit << r + koprijen;
    std::sort(uit.begin(), uit.end());
    uit.erase(std::unique(uit.begin(), uit.end()), uit.end());
    return uit;
}

// The first column may be hidden, and a hidden cell can't be current.
QModelIndex Rooster::keuzecel(int rij) const
{
    int kolom = 0;
    while (kolom < aantalKolommen() - 1 && isColumnHidden(kolom))
        ++kolom;
    return model()->index(rij - koprijen, kolom);
}

// Whether the marked rows still hold what the user chose: the entries may have moved without a word to this list.
bool Rooster::keuzeKlopt() const
{
    return !onSleutel ||
           (sleutelVan(gemarkeerdeRij()) == gekozenSleutel && sleutelsVan(gemarkeerdeRijen()) == gekozenSleutels);
}

int Rooster::huidigeRij() const
{
    return onSleutel ? rijVan(gekozenSleutel) : gemarkeerdeRij();
}

QList<int> Rooster::gekozenRijen() const
{
    return keuzeKlopt() ? gemarkeerdeRijen() : rijenVan(gekozenSleutels);
}

// Where one row can be chosen it stays marked, whatever keys are down, and after a click beside the rows.
QItemSelectionModel::SelectionFlags Rooster::selectionCommand(const QModelIndex& cel, const QEvent* gebeurtenis) const
{
    const auto wat = QTableView::selectionCommand(cel, gebeurtenis);
    if (selectionMode() != SingleSelection)
        return wat;
    if (!cel.isValid())
        return QItemSelectionModel::NoUpdate;
    return wat & QItemSelectionModel::Deselect ? QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows : wat;
}

// What is chosen is told when the view is through with the user's click or key: who hears it may move the rows, and the
// view would go on to mark another.
void Rooster::laatKiezen(const std::function<void()>& gebeurtenis)
{
    const int vorige = gemarkeerdeRij();
    {
        const QScopedValueRollback zwijg(stil, true);
        gebeurtenis();
    }
    onthoudKeuze(); // also when that row was chosen already
    if (const int rij = gemarkeerdeRij(); !stil && rij != vorige)
        Q_EMIT rijGekozen(rij);
}

bool Rooster::kies(const Sleutel& sleutel, bool metGebeurtenis)
{
    const int rij = rijVan(sleutel);
    if (rij >= 0)
        zetHuidigeRij(rij, metGebeurtenis);
    return rij >= 0;
}

void Rooster::ververs(std::size_t ingangen, bool anders)
{
    const bool isNieuw = anders || aantalRijen() <= koprijen;
    if (const int rijen = int(ingangen) + koprijen; rijen != aantalRijen())
        zetAantalRijen(rijen);
    vernieuw();
    if (isNieuw && huidigeRij() < 0)
        zetHuidigeRij(koprijen);
}

void Rooster::onthoudKeuze()
{
    if (herstelt || !onSleutel)
        return;
    gekozenStond = gemarkeerdeRij();
    gekozenSleutel = sleutelVan(gekozenStond);
    gekozenSleutels = sleutelsVan(gemarkeerdeRijen());
}

// Marks the rows where the chosen entries stand now, and forgets what is gone. `bovenste` stood at the top before.
void Rooster::herstelKeuze(int bovenste)
{
    if (!onSleutel)
        return;
    {
        const QScopedValueRollback bezig(herstelt, true), zwijg(stil, true);
        const int rij = rijVan(gekozenSleutel), anker = bovensteNaWijziging(), schuif = horizontalScrollBar()->value();
        const QList<int> rijen = rijenVan(gekozenSleutels);
        QItemSelection keuze;
        for (qsizetype van = 0, tot = 0; van < rijen.size(); van = tot) { // rows that follow each other as one range
            tot = van + 1;
            while (tot < rijen.size() && rijen[tot] == rijen[tot - 1] + 1)
                ++tot;
            keuze.select(model()->index(rijen[van] - koprijen, 0),
                         model()->index(rijen[tot - 1] - koprijen, aantalKolommen() - 1));
        }
        if (rij < 0)
            setCurrentIndex({}); // said like this, the view chooses no first row when it gets the focus
        else
            selectionModel()->setCurrentIndex(keuzecel(rij), QItemSelectionModel::NoUpdate);
        selectionModel()->select(keuze, QItemSelectionModel::ClearAndSelect);
        zetBovensteRij(anker < 0 ? std::min(bovenste, aantalRijen() - 1) : anker);
        horizontalScrollBar()->setValue(schuif);
    }
    onthoudKeuze();
}

void Rooster::onthoudBeeld()
{
    if (!onSleutel)
        return;
    if (sleutelVan(gemarkeerdeRij()) != gekozenSleutel) // nobody told that the entries moved
        QMetaObject::invokeMethod(this, &Rooster::vernieuw, Qt::QueuedConnection);
    const int bovenste = bovensteRij();
    if (rijOnderMuis >= 0 && !getekend.isEmpty()) // another entry stands under it now
        rijOnderMuis += bovenste - getekendVanaf;
    getekend.clear();
    getekendVanaf = bovenste;
    for (int rij = getekendVanaf; rij >= 0 && rij < aantalRijen(); ++rij) {
        if (rowViewportPosition(rij - koprijen) > viewport()->height())
            break;
        getekend << sleutelVan(rij);
    }
}

// The row that belongs at the top now. What is under the mouse stays there, because the user may be about to click on
// it; else the chosen row stays in its place, else the top one. -1: nobody has seen it.
int Rooster::bovensteNaWijziging() const
{
    const qsizetype onderMuis = rijOnderMuis < 0 ? -1 : rijOnderMuis + koprijen - getekendVanaf;
    for (const qsizetype plaats : {onderMuis, getekend.indexOf(gekozenSleutel), qsizetype(0)})
        if (plaats >= 0 && plaats < getekend.size())
            if (const int rij = rijVan(getekend[plaats], getekendVanaf + int(plaats)); rij >= 0)
                return std::max(rij - int(plaats), koprijen);
    return -1;
}

void Rooster::selectionChanged(const QItemSelection& erbij, const QItemSelection& eraf)
{
    QTableView::selectionChanged(erbij, eraf);
    onthoudKeuze();
}
