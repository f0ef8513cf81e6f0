/*
 * Fills the generic list with the persons of the open tree and lets the user choose, delete and
 * report them, or type a date of birth or death in its cell. What concerns the rest of the program
 * leaves as a signal, such as persoonGekozen and verwijderenGevraagd. One line edit, EdtDatum,
 * serves as the editor for both date columns; `bewerktePersoon` is nonzero as long as it is open.
 * bewerkDatum opens it, plaatsDatumveld keeps it over its cell when rows or scroll bars move, and
 * sluitDatum closes it, opening it again if the date could not be stored.
 */
#include "sCmpPersonenlijst.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/nsLijstHelper.h"
#include "dates/datuminvoer.h"
#include "dates/vensters/datumveld.h"
#include "lists/personenkolommen.h"
#include "lists/vensters/aanvullen.h"
#include "lists/vensters/personenoverzicht.h"
#include "platform/buitenwereld.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "services/nsStringtool.h"
#include "services/vensters/veldwacht.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using namespace Personenkolom;
using NsProgrammaSettings::PersonsList;

namespace
{
// The texts that a column takes its own from; null for a column of another kind.
ClsTekstlijst* tekstlijstVan(int kolom)
{
    // Needs an open tree. The callers of zoekkolom test for one first.
    switch (kolom) {
    case tussenvoegsel:
        return &Database->tussenvoegsels;
    case achternaam:
        return &Database->achternamen;
    case voornaam:
    case roepnaam:
        return &Database->voornamen;
    case geborenTe:
    case overledenTe:
        return &Database->plaatsen;
    case code:
        return &Database->codes;
    default:
        return nullptr;
    }
}

// People look for what the list is sorted by, when that is a text; else for a name.
int zoekkolom()
{
    // A sort key is the column number plus one, and 0 means none. Key 0 gives -1, which the range
    // test turns into the surname before the column is used.
    const int kolom = PersonsList.ColumnSort[0] - 1;
    return kolom >= 0 && kolom < aantal && tekstlijstVan(kolom) ? kolom : achternaam;
}

bool isDatumkolom(int kolom)
{
    return kolom == geboren || kolom == overleden;
}
} // namespace

TCmpPersonenlijst::TCmpPersonenlijst(QWidget* ouder)
    : TCmpGeneriekeTekstenLijst(ouder, "GrdPersonen",
                                {PersonsList.ColumnOrder, PersonsList.ColumnWidth, PersonsList.ColumnVWidth,
                                 PersonsList.ColumnSort, PersonsList.LockSort}),
      EdtDatum(new QLineEdit(Grd->viewport()))
{
    Grd->zetMeerkeuze(true);
    // The grid receives the keys and its viewport the changes of size, so both are watched;
    // eventFilter tells them apart by the object.
    Grd->installEventFilter(this);
    Grd->viewport()->installEventFilter(this);
    bindRijen();
    bindDatumveld();
    // Passed as a function, because the list of texts depends on the open tree and on the column
    // that is sorted by at the time.
    vulAanUit(EdtZoek, [] { return Database ? tekstlijstVan(zoekkolom()) : nullptr; });
    connect(EdtZoek, &QLineEdit::returnPressed, this, veilig("TCmpPersonenlijst::EdtZoekEnter", [this] {
                // The list may stand on somebody else since.
                kies(EdtZoek->text().isEmpty() ? Grd->huidigeRij() : zoekRij(EdtZoek->text()));
            }));
    connect(voegKnopToe("ButLijst", "bestand", u"Lijst als rapport..."_s), &QToolButton::clicked, this,
            veilig("TCmpPersonenlijst::ButLijstClick", [this] { ButLijstClick(); }));
    schaalKolommen();
}

void TCmpPersonenlijst::bindRijen()
{
    connect(Grd, &Rooster::geklikt, this,
            veilig("TCmpPersonenlijst::geklikt", [this](int, int rij, Qt::MouseButton knop) {
                // With one of these keys the user chooses several persons.
                if (knop == Qt::LeftButton && !(buitenwereld().toetsen() & (Qt::ShiftModifier | Qt::ControlModifier)))
                    kies(rij);
            }));
    connect(Grd, &Rooster::dubbelGeklikt, this, veilig("TCmpPersonenlijst::dubbelGeklikt", [this](int kolom, int rij) {
                if (isDatumkolom(kolom) && !alleenLezenModus)
                    bewerkDatum(kolom, rij);
                else
                    kies(rij);
            }));
    connect(Grd, &Rooster::verwijderToets, this, veilig("TCmpPersonenlijst::verwijderen", [this] {
                if (!alleenLezenModus)
                    Q_EMIT verwijderenGevraagd(gekozenIds());
            }));
    Grd->onMenu = [this](QMenu& menu) { lijstmenu(menu); };
}

std::uint32_t TCmpPersonenlijst::persoonOpRij(int rij) const
{
    // Closing the tree does not empty `rijen`: until the next laadLijst the rows can still carry
    // ids of the former tree, and these must not be given out.
    return Database ? idOpRij(rij) : 0;
}

void TCmpPersonenlijst::kies(int rij)
{
    if (const std::uint32_t id = persoonOpRij(rij))
        Q_EMIT persoonGekozen(id);
}

void TCmpPersonenlijst::laadLijst(std::uint32_t persoonId)
{
    std::vector<std::uint32_t> personen;
    if (Database)
        Database->personenlijst.leesVolgorde(personen);
    zetRijen(std::move(personen));
    // The rows may have moved under an open date field, or its person may be gone, in which case
    // this closes it.
    plaatsDatumveld();
    // Whoever is chosen already need not come into sight: the user may be about to click on somebody else.
    if (persoonId && Database && persoonId != huidigId())
        Grd->zetHuidigeRij(Database->positieInPersonenlijst(persoonId) + 1);
}

void TCmpPersonenlijst::volgPersoon(std::uint32_t persoonId)
{
    // Moves the list only for another person than the last time. If 7 is followed, the user
    // selects 9 and 7 is followed again, 9 stays selected; following 8 selects 8. When nothing is
    // selected, the person is selected in any case.
    const bool isAnder = std::exchange(gevolgd, persoonId) != persoonId;
    laadLijst(isAnder || huidigId() == 0 ? persoonId : 0);
}

void TCmpPersonenlijst::lijstmenu(QMenu& menu)
{
    const std::vector<std::uint32_t> personen = gekozenIds();
    if (personen.empty() || !Database)
        return;
    // Receivers can add their own items during this call; they end up above the separator.
    Q_EMIT lijstmenuOpent(&menu, personen);
    menu.addSeparator();
    QAction* verwijder = menu.addAction(ClsVertaler::vertaal(u"Verwijder..."_s));
    verwijder->setEnabled(!alleenLezenModus);
    // Takes a copy of the ids, because this function has returned by the time the user picks the
    // item.
    connect(verwijder, &QAction::triggered, this,
            veilig("TCmpPersonenlijst::verwijderen", [this, personen] { Q_EMIT verwijderenGevraagd(personen); }));
}

void TCmpPersonenlijst::ButLijstClick()
{
    const QString titel = ClsVertaler::vertaal(u"Personenlijst"_s);
    // Uses the rows in their present order and the columns that the settings show. Columns that
    // breedteOpScherm has reduced to 0 for lack of room are therefore still in the report.
    if (Database)
        toonOverzichtMetPersonen(titel, [&] { return overzichtHtml(*Database, titel, rijen, getoondeKolommen()); });
}

// ---- columns

QString TCmpPersonenlijst::kop(int kolom) const
{
    // An empty heading takes the column out of the grid and out of the column menu, whatever width
    // the settings hold for it.
    const bool zonderOnline = kolom == match && standaardbreedte(match) == 0;
    return zonderOnline ? QString() : Personenkolom::kop(kolom);
}

QString TCmpPersonenlijst::celHtml(int kolom, std::uint32_t id) const
{
    const ClsPersoon persoon = Database ? Database->geefPersoon(id) : ClsPersoon();
    if (persoon.idGet() == 0)
        return {};
    if (kolom == symbolen)
        return NsLijstHelper::lijstsymbolenHtml(persoon);
    if (kolom == match)
        return NsLijstHelper::onlineHtml(persoon);
    // The text also depends on whether the column `tussenvoegsel` is hidden on the screen, so a
    // change of widths calls for the redraw at the end of schaalKolommen.
    return NsLijstHelper::kleurHtml(persoon) +
           NsStringtool::naarHtml(tekst(*Database, kolom, persoon, Grd->isColumnHidden(tussenvoegsel))) + u"</FONT>"_s;
}

bool TCmpPersonenlijst::isSorteerbaar(int kolom) const
{
    return Database && kolom != symbolen && kolom != relatie;
}

int TCmpPersonenlijst::standaardbreedte(int kolom) const
{
    return NsProgrammaSettings::breedtePersonenkolom(kolom);
}

int TCmpPersonenlijst::inhoudsbreedte(int kolom) const
{
    // Counts only while the column has its default width. The sample includes a sign before the
    // date, so that such dates fit as well.
    return isDatumkolom(kolom) ? Grd->fontMetrics().horizontalAdvance(u"±31-12-2000 "_s) + 12 : 0;
}

// A list that is too narrow to reach the names and the birth gives these all its room, and leaves out what stands
// before.
int TCmpPersonenlijst::breedteOpScherm(int kolom) const
{
    const auto gewoon = [this](int welke) { return TCmpGeneriekeTekstenLijst::breedteOpScherm(welke); };
    const auto isNaam = [](int welke) { return welke == achternaam || welke == voornaam; };
    const int ruimte = Grd->viewport()->width();
    // `links` is the right edge of the columns so far, `einde` that of the last name or birth
    // column, and `namen` the names together. A column comes before these when `einde` is still 0
    // at its turn.
    int links = 0, namen = 0, einde = 0;
    bool staatErvoor = false;
    for (const int ander : getoondeKolommen()) {
        links += gewoon(ander);
        if (isNaam(ander))
            namen += gewoon(ander);
        if (isNaam(ander) || ander == geboren)
            einde = links;
        else if (ander == kolom)
            staatErvoor = einde == 0;
    }
    // If names and birth fit, nothing is squeezed. Before the list is visible, its viewport has no
    // meaningful width to go by; eventFilter scales again on Show.
    if (einde <= ruimte || !isVisible())
        return gewoon(kolom);
    const int datum = std::min(gewoon(geboren), Grd->fontMetrics().horizontalAdvance(u"31-12-2000"_s) + 12);
    // The names share what the birth leaves, in proportion to their normal widths and together no
    // less than about a third of the room. With 300 pixels, a date of 90 and two names of 200,
    // each gets 200 * 210 / 400 = 105, and 105 + 105 + 90 fills the 300.
    if (isNaam(kolom))
        return std::min(gewoon(kolom), gewoon(kolom) * std::max(ruimte - datum, ruimte / 3) / namen);
    if (kolom == geboren)
        return datum;
    // Columns before the names vanish; those behind keep their width and can be reached by
    // scrolling.
    return staatErvoor ? 0 : gewoon(kolom);
}

int TCmpPersonenlijst::zoekRij(const QString& begin) const
{
    const int positie = Database ? zoek(*Database, rijen, zoekkolom(), begin) : -1;
    return positie < 0 ? -1 : positie + 1;
}

void TCmpPersonenlijst::sorteer()
{
    if (!Database)
        return;
    const Zandloper wacht;
    // The order belongs to the database, so the other lists with these settings have to read it
    // again too.
    Database->personenlijst.sorteer(true);
    for (TCmpGeneriekeTekstenLijst* lijst : gelijkeLijsten()) {
        // The cast relies on a rule: only a TCmpPersonenlijst may be built on the settings of
        // PersonsList.
        static_cast<TCmpPersonenlijst*>(lijst)->vernieuwLijst();
        lijst->rooster()->zetHuidigeRij(lijst->rooster()->huidigeRij()); // into sight, wherever he is now
    }
}

void TCmpPersonenlijst::standaardKolommen()
{
    NsProgrammaSettings::standaardKolommenPersonenlijst();
}

// ---- a date typed in its cell

void TCmpPersonenlijst::bindDatumveld()
{
    EdtDatum->setObjectName(u"EdtDatum"_s);
    EdtDatum->hide();
    EdtDatum->installEventFilter(this);
    connect(maakDatumveld(EdtDatum), &Veldwacht::verlaten, this,
            veilig("TCmpPersonenlijst::EdtDatumExit", [this] { sluitDatum(true); }));
    Grd->onHint = [](int kolom, int) {
        return isDatumkolom(kolom) && !alleenLezenModus ? ClsVertaler::vertaal(u"Dubbelklik om de datum te wijzigen"_s)
                                                        : QString();
    };
    // A field in which nothing was typed stays open, as there is nothing to store.
    connect(&boomsignalen(), &Boomsignalen::invoerVastleggen, this, veilig("TCmpPersonenlijst::EdtDatumExit", [this] {
        if (EdtDatum->isModified())
            sluitDatum(true);
    }));
    // The answer comes back through the reference. The |= keeps a true that another receiver has
    // already put there.
    connect(&boomsignalen(), &Boomsignalen::zoekOnbewaardeInvoer, this,
            [this](bool& gevonden) { gevonden |= bewerktePersoon && EdtDatum->isModified(); });
    connect(&boomsignalen(), &Boomsignalen::stamboomSluit, this, [this] { sluitDatum(false); });
    // The field is no part of the cells and would stay behind when they scroll.
    for (const QScrollBar* balk : {Grd->verticalScrollBar(), Grd->horizontalScrollBar()})
        connect(balk, &QScrollBar::valueChanged, this, &TCmpPersonenlijst::plaatsDatumveld);
}

void TCmpPersonenlijst::bewerkDatum(int kolom, int rij)
{
    // Has to come before `bewerkteKolom` changes, because it stores the open date in the column
    // that this still names.
    sluitDatum(true);
    if (bewerktePersoon) // the disk refuses the date before this one
        return;
    bewerktePersoon = persoonOpRij(rij);
    if (!bewerktePersoon)
        return;
    bewerkteKolom = kolom;
    // setText also marks the field as unmodified, so leaving it without typing writes nothing.
    EdtDatum->setText(tekst(*Database, kolom, Database->geefPersoon(bewerktePersoon)));
    EdtDatum->selectAll();
    plaatsDatumveld();
    EdtDatum->show();
    EdtDatum->setFocus();
}

void TCmpPersonenlijst::plaatsDatumveld()
{
    if (!bewerktePersoon)
        return;
    // Looks for the id and not for a remembered row, since sorting or loading can have moved the
    // person. The heading accounts for the one added.
    const auto rij = std::find(rijen.begin(), rijen.end(), bewerktePersoon);
    if (rij == rijen.end())
        return sluitDatum(false); // who has left the tree needs no date
    EdtDatum->setGeometry(Grd->celRechthoek(bewerkteKolom, int(rij - rijen.begin()) + 1));
}

void TCmpPersonenlijst::sluitDatum(bool bewaren)
{
    if (!bewerktePersoon)
        return;
    // Read before the field is cleared, because clear resets the modified flag.
    const bool schrijven = bewaren && EdtDatum->isModified() && Database && !alleenLezenModus;
    // Set to 0 first, because moving the focus and hiding the field can report it as left and call
    // this function again; that call then stops at the test above.
    const std::uint32_t id = std::exchange(bewerktePersoon, 0);
    const QString text = EdtDatum->text();
    EdtDatum->clear(); // nobody asks about it any more
    if (EdtDatum->hasFocus())
        Grd->setFocus();
    EdtDatum->hide();
    if (!schrijven)
        return;
    bool gelukt = false;
    // Runs when the function ends, also by an exception from schrijfDatum. It leaves the field
    // alone if another edit has begun meanwhile. The modified flag is set after setText, which
    // resets it; without it the next attempt would take the text for untouched and drop it.
    const auto houVast = qScopeGuard([&] { // what the disk refuses stays in its cell, until a command can store it
        if (gelukt || bewerktePersoon)
            return;
        bewerktePersoon = id;
        EdtDatum->setText(text);
        EdtDatum->setModified(true);
        EdtDatum->show();
        plaatsDatumveld();
    });
    gelukt = schrijfDatum(*Database, id, bewerkteKolom, text);
    if (gelukt) {
        Grd->vernieuw();
        // Later, because the main window may be the one that asked for this.
        Toepassing::zodraVrij(this, "TCmpPersonenlijst::sluitDatum",
                              [] { Q_EMIT boomsignalen().vernieuwenGevraagd(); });
    }
}

bool TCmpPersonenlijst::eventFilter(QObject* object, QEvent* gebeurtenis)
{
    const QEvent::Type soort = gebeurtenis->type();
    const int toets = soort == QEvent::KeyPress ? static_cast<QKeyEvent*>(gebeurtenis)->key() : 0;
    const bool enter = toets == Qt::Key_Return || toets == Qt::Key_Enter;
    if (object == Grd) { // Enter is about the person, whatever column was clicked last
        if (enter)
            voerVeiligUit("TCmpPersonenlijst::kies", [this] { kies(Grd->huidigeRij()); });
        // Enter stops here; other keys go on to the grid.
        return enter;
    }
    if (object != EdtDatum) {
        // The widths depend on the room in the viewport. They are set once the event loop runs
        // again, not in the middle of the event, where a changed width could resize the viewport
        // anew. With `this` as context the call lapses if the list is destroyed first.
        if (soort == QEvent::Resize || soort == QEvent::Show)
            QTimer::singleShot(0, this, [this, soort] {
                schaalKolommen();
                if (soort == QEvent::Show) // the grid has scrolled to a cell by its former widths
                    Grd->horizontalScrollBar()->setValue(0);
            });
        return false;
    }
    // Enter stores and Escape discards. Both are kept from the field and its parents, so that
    // these do not act on them as well.
    const bool klaar = enter || toets == Qt::Key_Escape;
    if (klaar)
        voerVeiligUit("TCmpPersonenlijst::EdtDatumExit", [&] {
            Veldwacht::verlaat();
            sluitDatum(toets != Qt::Key_Escape);
        });
    return klaar;
}
