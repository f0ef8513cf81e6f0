/*
 * Shows the anniversaries of the open tree in one grid and the feast days of a range of years in
 * another. vulKalender collects the anniversaries into `kalenderRecords`, and the grid's callbacks
 * read them by row, with row 0 as the heading. Selecting an anniversary moves the feast days to
 * its year; a double click or a released arrow key asks through boomsignalen for the person to be
 * shown. While `vastgezet` is set, a request to refresh is dropped, so the rows stay put under
 * whoever is using them.
 */
#include "lists/sCmpKalender.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/nsLijstHelper.h"
#include "dates/clsDatum.h"
#include "lists/vensters/lijstbeelden.h"
#include "lists/vensters/personenoverzicht.h"
#include "platform/tColor.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/nsStringtool.h"
#include "services/vensters/nsStyle.h"
#include "settings/nsInstellingen.h"
#include "ui_sCmpKalender.h"
#include <QHeaderView>
#include <QKeyEvent>
#include <QScopedValueRollback>

using namespace Qt::StringLiterals;

namespace
{
// The captions in GrdKalenderGetDisplText follow this order.
enum Kolom { kolomDatum, kolomReden, kolomNaam, aantalKolommen };

// The first and last selected row; all rows when at most one is selected.
std::pair<int, int> rijenVoorOverzicht(const Rooster* rooster)
{
    const auto selectie = rooster->selectie();
    // Row 0 is the heading: a grid of 61 rows gives 1 to 60. A single selected row counts as no
    // selection, so it gives the whole list too.
    return selectie.first == selectie.second ? std::pair{1, rooster->aantalRijen() - 1} : selectie;
}
} // namespace

TCmpKalender::TCmpKalender(QWidget* ouder) : QWidget(ouder), ui(std::make_unique<Ui::CmpKalender>())
{
    ui->setupUi(this);
    for (Rooster* rooster : {ui->GrdKalender, ui->GrdFeestdagen}) {
        rooster->zetRijhoogte(NsStyle::rijhoogte());
        // rijenVoorOverzicht works with a first and a last row, which describes a selection only
        // if it has no gaps.
        rooster->setSelectionMode(QAbstractItemView::ContiguousSelection);
    }
    bindKalender();
    // The records belong to the tree that closes. Emptying them also makes the next vulKalender
    // count as a first one, which goes to today's date again.
    connect(&boomsignalen(), &Boomsignalen::stamboomSluit, this, [this] {
        kalenderRecords.clear();
        ui->GrdKalender->zetAantalRijen(1);
    });
    pauze.setSingleShot(true);
    connect(&pauze, &QTimer::timeout, this, veilig("TCmpKalender::ververs", [this] { ververs(); }));
    ui->GrdFeestdagen->zetVorm(Feestdagen::aantalKolommen, 1);
    ui->GrdFeestdagen->zetAantalRijen(1 + Feestdagen::aantalJaren);
    ui->GrdFeestdagen->onTekst = [](int kolom, int rij) { return Feestdagen::celtekst(kolom, rij, true); };
    // A column is as wide as its scaled minimum, 42 for the first and 75 for the others, or wider
    // if its heading needs more.
    for (int kolom = 0; kolom < Feestdagen::aantalKolommen; ++kolom)
        ui->GrdFeestdagen->zetKolombreedte(kolom,
                                           std::max(NsStyle::schaal(kolom == 0 ? 42 : 75),
                                                    ui->GrdFeestdagen->horizontalHeader()->sectionSizeHint(kolom)));
    ui->butUitvoer->setIcon(pictogram("overzicht"));
    connect(ui->butUitvoer, &QToolButton::clicked, this,
            veilig("TCmpKalender::butUitvoerClick", [this] { butUitvoerClick(); }));
}

// Defined here because the unique_ptr needs the complete Ui::CmpKalender to delete it, and the
// header only declares that class.
TCmpKalender::~TCmpKalender() = default;

void TCmpKalender::bindKalender()
{
    Rooster* kalender = ui->GrdKalender;
    kalender->zetVorm(aantalKolommen, 1);
    kalender->zetKolombreedte(kolomDatum, NsStyle::schaal(84));
    kalender->zetKolombreedte(
        kolomReden, // today's rows are bold
        QFontMetrics(NsStyle::kopLettertype()).horizontalAdvance(Kalender::redenTekst(krOverlijden)) +
            NsStyle::schaal(12));
    kalender->zetRekkolom(kolomNaam);
    kalender->zetBeelden(lijstbeeld);
    kalender->onTekst = [this](int kolom, int rij) { return GrdKalenderGetDisplText(kolom, rij); };
    // One person can have several anniversaries, so the id alone does not tell rows apart. The
    // reason goes into the upper 32 bits: person 5 with reason 2 gives 2 * 4294967296 + 5 =
    // 8589934597.
    kalender->onSleutel = [this](int rij) {
        const StructKalenderRecord* record = recordOpRij(rij);
        return record ? record->persoonId | qint64(record->reden) << 32 : 0;
    };
    kalender->onZoek = [](const QString&) { return -1; }; // the default would build the text of every row
    kalender->installEventFilter(this);
    const auto klik = veilig("TCmpKalender::GrdKalenderClick", [this] { GrdKalenderClick(); });
    connect(kalender, &Rooster::rijGekozen, this, klik);
    connect(kalender, &Rooster::geklikt, this, klik); // on the row that is selected already
    connect(kalender, &Rooster::dubbelGeklikt, this, veilig("TCmpKalender::GrdKalenderDblClick", [this](int, int rij) {
                const std::uint32_t id = persoonOpRij(rij);
                if (id == 0)
                    return;
                Q_EMIT boomsignalen().toonPersoonGevraagd(id);
                // A window without a parent has no main window to bring forward.
                if (QWidget* hoofdvenster = window()->parentWidget()) {
                    hoofdvenster->raise();
                    hoofdvenster->activateWindow();
                }
            }));
}

Rooster* TCmpKalender::rooster() const
{
    return ui->GrdKalender;
}

// The pointer leads into `kalenderRecords` and holds until these are filled again or emptied, so
// it should not be kept. The heading, a row past the end and a closed tree give null.
const StructKalenderRecord* TCmpKalender::recordOpRij(int rij) const
{
    return Database && rij >= 1 && rij <= int(kalenderRecords.size()) ? &kalenderRecords[std::size_t(rij - 1)]
                                                                      : nullptr;
}

std::uint32_t TCmpKalender::persoonOpRij(int rij) const
{
    const StructKalenderRecord* record = recordOpRij(rij);
    return record ? record->persoonId : 0;
}

void TCmpKalender::ververs()
{
    // The call is dropped and not put off: when the hold ends, nothing refreshes by itself.
    if (vastgezet || !Database)
        return;
    vulKalender();
}

void TCmpKalender::volgHoofdvenster()
{
    constexpr int groteBoom = 20'000; // persons
    if (vastgezet || !Database)
        return;
    // From 20,000 persons on, each call starts the 300 milliseconds again, so a run of quick steps
    // costs one reading, after the last of them. The tests above are repeated in `ververs` when
    // the timer fires, as the tree may be closed by then.
    if (Database->personenlijst.aantal() < groteBoom)
        ververs();
    else
        pauze.start(std::chrono::milliseconds(300));
}

void TCmpKalender::vulKalender()
{
    // Has to be known before the records are replaced.
    const bool isNieuw = kalenderRecords.empty();
    kalenderRecords = Kalender::verzamel(*Database);
    ui->GrdKalender->ververs(kalenderRecords.size());
    if (isNieuw) {
        // The position counts from 0 and the row from 1, hence the one added. The upper limit
        // keeps the row inside the list: with 60 records, position 60 would ask for row 61 and
        // gets 60.
        const int rij = std::min(Kalender::eersteVanafVandaag(kalenderRecords) + 1, int(kalenderRecords.size()));
        ui->GrdKalender->zetHuidigeRij(rij);
        ui->GrdKalender->zetBovensteRij(rij);
    }
    ui->PageControl1->setCurrentWidget(ui->TabPersonen);
    for (Rooster* rooster : {ui->GrdKalender, ui->GrdFeestdagen})
        rooster->zetKleuren(naarQColor(TColor(PreferencesScreen.ColorSelection)),
                            naarQColor(TColor(PreferencesScreen.ColorFrame)));
    // The selected row can now hold an anniversary of another year without any click, so the feast
    // days are moved along here.
    GrdKalenderClick();
}

QString TCmpKalender::GrdKalenderGetDisplText(int kolom, int rij) const
{
    // The captions are stored untranslated and translated at each call, so the static array does
    // not tie them to one language.
    static const QString koppen[aantalKolommen] = {u"Datum"_s, u"Reden"_s, u"Naam"_s};
    const StructKalenderRecord* record = recordOpRij(rij);
    // Without a record this is the heading, or a row that has nothing to show.
    if (!record)
        return rij == 0 ? ClsVertaler::vertaal(koppen[kolom]) : QString();
    // Stays empty for a name whose person is no longer in the tree, which can happen because the
    // rows are not read again until the next refresh.
    QString tekst;
    if (kolom == kolomDatum)
        tekst = ClsDatum(record->datum).datumNaarHtml();
    else if (kolom == kolomReden)
        tekst = Kalender::redenTekst(record->reden);
    else if (const ClsPersoon persoon = Database->geefPersoon(record->persoonId); persoon.idGet())
        tekst = NsLijstHelper::kleurHtml(persoon) +
                NsStringtool::naarHtml(Database->geefPersoonOmschrijving(persoon, false, false)) +
                NsLijstHelper::symbolenHtml(persoon, false) + u"</FONT>"_s;
    return record->isVandaag ? u"<b>"_s + tekst + u"</b>"_s : tekst;
}

void TCmpKalender::GrdKalenderClick()
{
    const StructKalenderRecord* record = recordOpRij(ui->GrdKalender->huidigeRij());
    const int jaar = record ? ClsDatum(Kalender::huidigeDatum(*Database, *record)).jaarveld() : 0;
    // The lowest year itself is excluded and the highest included. For a year outside the range
    // the feast days stay where they are.
    if (jaar <= Feestdagen::laagsteJaar || jaar > Feestdagen::hoogsteJaar)
        return;
    ui->GrdFeestdagen->zetHuidigeRij(Feestdagen::rijVanJaar(jaar));
    ui->GrdFeestdagen->zetBovensteRij(Feestdagen::rijVanJaar(jaar));
}

// The main window follows when the user lets go of a key that moves through the list.
bool TCmpKalender::eventFilter(QObject* object, QEvent* gebeurtenis)
{
    if (gebeurtenis->type() == QEvent::KeyRelease) {
        static const QList<int> looptoetsen = {Qt::Key_Up,       Qt::Key_Down, Qt::Key_PageUp,
                                               Qt::Key_PageDown, Qt::Key_Home, Qt::Key_End};
        const auto* toets = static_cast<QKeyEvent*>(gebeurtenis);
        const std::uint32_t id = persoonOpRij(ui->GrdKalender->huidigeRij());
        // A key held down can send releases while it repeats; these are skipped, so the main
        // window follows once, at the real release. The event itself goes on to the grid.
        if (id && !toets->isAutoRepeat() && looptoetsen.contains(toets->key()))
            voerVeiligUit("TCmpKalender::GrdKalenderKeyUp", [&] { gaNaarPersoonZonderVerversen(id); });
    }
    return QWidget::eventFilter(object, gebeurtenis);
}

void TCmpKalender::gaNaarPersoonZonderVerversen(std::uint32_t persoonId)
{
    // Receivers of the signal may call `ververs` or `volgHoofdvenster` in return, and this makes
    // both return at once. The former value comes back afterwards, even after an exception, so a
    // hold that butUitvoerClick has set is not lifted early.
    const QScopedValueRollback vast(vastgezet, true);
    Q_EMIT boomsignalen().toonPersoonGevraagd(persoonId);
}

void TCmpKalender::butUitvoerClick()
{
    // The feast days come first because their overview needs no open tree.
    if (ui->PageControl1->currentWidget() == ui->TabFeestdagen) {
        const auto [eerste, laatste] = rijenVoorOverzicht(ui->GrdFeestdagen);
        return Feestdagen::toonOverzicht(eerste, laatste);
    }
    if (kalenderRecords.empty() || !Database)
        return;
    const QScopedValueRollback vast(vastgezet, true); // the question and the progress window let events through
    const auto [eerste, laatste] = rijenVoorOverzicht(ui->GrdKalender);
    // Rows 3 to 7 become offset 2 and length 5. The span is a view of `kalenderRecords` and not a
    // copy, so the records must not be refilled before the overview is made.
    const auto gekozen = std::span(kalenderRecords).subspan(std::size_t(eerste - 1), std::size_t(laatste - eerste + 1));
    toonOverzichtMetPersonen(ClsVertaler::vertaal(u"Kalender"_s),
                             [&] { return Kalender::overzichtHtml(*Database, gekozen); });
}
