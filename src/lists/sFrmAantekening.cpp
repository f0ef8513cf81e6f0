/*
 * Edits the notes of the open tree in a title field and a text field beside a tree of titles. A
 * position in the flat list of notes links them: it indexes items, sits in each tree item as its
 * data, and huidige holds the chosen one. Typing only marks the fields as unsaved and starts a
 * timer; legVast writes them to aantekeningen. Adding, moving, deleting and importing go through
 * wijzigBoom, which stores first and then rebuilds the whole tree widget.
 */
#include "lists/sFrmAantekening.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "dates/nsDatum.h"
#include "dates/sDlgDatumKiezer.h"
#include "lists/sDlgAantekeningImport.h"
#include "platform/buitenwereld.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "services/vensters/schermhulp.h"
#include "services/vensters/vensterplaats.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "ui_sFrmAantekening.h"
#include <QKeyEvent>
#include <QScopedValueRollback>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::Note;
using Richting = ClsAantekeningen::Richting;

namespace
{
constexpr int geen = ClsAantekeningen::geen;
constexpr int typepauze = 2000; // milliseconds

// The tree has no current item when it is empty; a null gives geen, so that callers need no check
// of their own.
int positieVan(const QTreeWidgetItem* item)
{
    return item ? item->data(0, Qt::UserRole).toInt() : geen;
}

std::array<std::pair<QToolButton*, Richting>, 4> pijlen(const Ui::FrmAantekening& ui)
{
    return {{{ui.butOmhoog, Richting::omhoog},
             {ui.butOmlaag, Richting::omlaag},
             {ui.butNaarBinnen, Richting::naarBinnen},
             {ui.butNaarBuiten, Richting::naarBuiten}}};
}
} // namespace

TFrmAantekening::TFrmAantekening(QWidget* eigenaar)
    : ClsVensterbasis(eigenaar), ui(std::make_unique<Ui::FrmAantekening>())
{
    zetVenstersoort(eVenstersoort::aantekeningen);
    bouw(*ui);
    ui->splitAantekening->setStretchFactor(1, 1);
    ui->splitAantekening->setSizes({240, 560});
    pauze.setSingleShot(true);
    connect(&pauze, &QTimer::timeout, this, &TFrmAantekening::legVastOnderweg);
    // textEdited comes only from the user, but textChanged of the memo also comes from
    // setPlainText; getypt needs bezig to tell the two apart.
    connect(ui->EdtTitel, &QLineEdit::textEdited, this, &TFrmAantekening::getypt);
    connect(ui->EdtTitel, &QLineEdit::returnPressed, ui->MemAantekening, qOverload<>(&QWidget::setFocus));
    connect(ui->MemAantekening, &QPlainTextEdit::textChanged, this, &TFrmAantekening::getypt);
    connect(ui->TreeAantekening, &QTreeWidget::currentItemChanged, this,
            veilig("TFrmAantekening::kies", [this] { kies(ui->TreeAantekening->currentItem()); }));
    for (const auto signaal : {&QTreeWidget::itemExpanded, &QTreeWidget::itemCollapsed})
        connect(ui->TreeAantekening, signaal, this,
                veilig("TFrmAantekening::klap", [this](QTreeWidgetItem* item) { klap(item); }));
    bindKnoppen();
    volgStamboom();
}

// The controls send signals while they are destroyed, when the members of this class are gone already.
TFrmAantekening::~TFrmAantekening()
{
    ui->TreeAantekening->disconnect(this);
    ui->MemAantekening->disconnect(this);
}

void TFrmAantekening::bindKnoppen()
{
    const auto bind = [this](QToolButton* knop, const char* naam, auto handeling) {
        connect(knop, &QToolButton::clicked, this, veilig(naam, handeling));
    };
    bind(ui->butNieuw, "TFrmAantekening::butNieuwClick", [this] { nieuweAantekening(false); });
    bind(ui->butNieuwEronder, "TFrmAantekening::butNieuwEronderClick", [this] { nieuweAantekening(true); });
    bind(ui->butVerwijder, "TFrmAantekening::butVerwijderClick", [this] { butVerwijderClick(); });
    bind(ui->butDatum, "TFrmAantekening::butDatumClick", [this] { butDatumClick(); });
    bind(ui->butImport, "TFrmAantekening::butImportClick", [this] { butImportClick(); });
    for (const auto& pijl : pijlen(*ui))
        bind(pijl.first, "TFrmAantekening::verplaats", [this, richting = pijl.second] {
            wijzigBoom([&] { return aantekeningen->verplaats(huidige, richting); });
        });
}

void TFrmAantekening::volgStamboom()
{
    const Boomsignalen* boom = &boomsignalen();
    connect(boom, &Boomsignalen::invoerVastleggen, this, &TFrmAantekening::legVastOnderweg);
    // An or instead of an assignment: a true that another listener left here has to survive.
    connect(boom, &Boomsignalen::zoekOnbewaardeInvoer, this, [this](bool& gevonden) { gevonden |= onbewaard; });
    connect(boom, &Boomsignalen::sluitenGevraagd, this, [this] { legVast(); }); // says again why it fails
    // The window is deleted later, when another tree may be open.
    connect(boom, &Boomsignalen::stamboomSluit, this, [this] {
        // With onbewaard false, legVast returns at once, so a pause that still runs out after this
        // can't reach the notes that are gone.
        onbewaard = false;
        aantekeningen.reset();
        vulBoom(geen);
    });
    connect(boom, &Boomsignalen::bestandenHersteld, this, veilig("TFrmAantekening::laad", [this] {
                // laad fills the fields again and would wipe what is typed but not stored yet.
                if (aantekeningen && !onbewaard)
                    laad();
            }));
}

// ---- the window

void TFrmAantekening::toon()
{
    if (!aantekeningen)
        laad();
    haalNaarVoren(this);
}

void TFrmAantekening::laad()
{
    // Let go first, so that a failing constructor leaves null and the next toon tries to read
    // again.
    aantekeningen.reset();
    try {
        aantekeningen = std::make_unique<ClsAantekeningen>(*Database);
    } catch (...) {
        vulBoom(geen);
        close();
        throw;
    }
    // A repair may have taken notes away.
    const QString titel = ui->EdtTitel->text();
    const Aantekeningenboom& boom = aantekeningen->boom();
    const auto isGekozen = [&](const AantekeningNode& node) { return node.titel == titel; };
    // The old position may now belong to another note, so the title decides. If huidige is 5 and
    // its title now stands at 3, note 3 is chosen; a title that is gone gives no choice.
    if (huidige != geen && (huidige >= std::ssize(boom) || !isGekozen(boom[std::size_t(huidige)]))) {
        const auto elders = std::ranges::find_if(boom, isGekozen);
        return vulBoom(elders == boom.end() ? geen : int(elders - boom.begin()));
    }
    vulBoom(std::max(huidige, 0));
}

void TFrmAantekening::FormShow()
{
    constexpr int standaardrand = 100, standaardmaat = 400;
    // A 0 counts as not set. The default goes into Note itself, because zetOpPlaats takes the
    // place from there.
    for (const auto& [getal, waarde] :
         {std::pair{&Note.ScreenTop, standaardrand}, std::pair{&Note.ScreenLeft, standaardrand},
          std::pair{&Note.ScreenHeight, standaardmaat}, std::pair{&Note.ScreenWidth, standaardmaat}})
        if (*getal == 0)
            *getal = waarde;
    zetOpPlaats(this, Note);
    ui->TreeAantekening->setFocus();
}

void TFrmAantekening::FormHide()
{
    FormDeactivate();
}

void TFrmAantekening::FormDeactivate()
{
    legVastOnderweg();
    onthoudPlaats(this, Note);
}

void TFrmAantekening::FormKeyDown(QKeyEvent* gebeurtenis)
{
    // In the fields Delete must go on removing text, so it counts only in the tree. A click() on a
    // disabled button does nothing, which keeps the key within the rules of zetKnoppen.
    if (gebeurtenis->key() == Qt::Key_F2)
        hernoem();
    else if (gebeurtenis->key() == Qt::Key_Delete && focusWidget() == ui->TreeAantekening)
        ui->butVerwijder->click();
    else
        return;
    gebeurtenis->accept();
}

void TFrmAantekening::pasLettertypeAan()
{
    ClsVensterbasis::pasLettertypeAan();
    QFont letter = font();
    letter.setFamilies({QString(PreferencesReport.Font), letter.family()});
    ui->MemAantekening->setFont(letter);
}

void TFrmAantekening::pasAlleenLezenAan(QObject* component)
{
    ClsVensterbasis::pasAlleenLezenAan(component);
    zetKnoppen();
}

// ---- showing the notes

void TFrmAantekening::vulBoom(int teKiezen)
{
    // Turns the flat list into a tree in one pass: ouders[n] is the parent for a note of niveau n,
    // with the invisible root at 0. After a note of niveau 2 there are four entries; a next one of
    // niveau 1 cuts them to two, the root and its parent, and is pushed itself. A note may
    // therefore lie at most one level deeper than the one before it.
    const QScopedValueRollback vullen(bezig, true);
    QTreeWidget* boom = ui->TreeAantekening;
    boom->clear();
    items.clear();
    std::vector<QTreeWidgetItem*> ouders = {boom->invisibleRootItem()};
    for (const AantekeningNode& node : aantekeningen ? aantekeningen->boom() : Aantekeningenboom()) {
        ouders.resize(node.niveau + 1);
        auto* item = new QTreeWidgetItem(ouders.back(), {node.titel});
        item->setData(0, Qt::UserRole, int(items.size()));
        item->setExpanded(node.uitgeklapt);
        ouders.push_back(item);
        items.push_back(item);
    }
    // An empty list gives 0 - 1 here, which counts on geen being -1; a position past the end
    // becomes the last note.
    const int positie = std::min(teKiezen, int(items.size()) - 1);
    if (positie != geen)
        boom->setCurrentItem(items[std::size_t(positie)]);
    // Called directly, since kies ignores the signal of setCurrentItem while bezig is set.
    toonAantekening(positie);
}

void TFrmAantekening::toonAantekening(int positie)
{
    // vulBoom calls this with bezig already true; the rollback puts back the value that it found,
    // so the outer guard holds.
    const QScopedValueRollback vullen(bezig, true);
    huidige = positie;
    ui->EdtTitel->setText(positie == geen ? QString() : aantekeningen->boom()[std::size_t(positie)].titel);
    ui->MemAantekening->setPlainText(positie == geen ? QString() : aantekeningen->tekst(positie));
    ui->MemAantekening->document()->setModified(false);
    ui->MemAantekening->setPlaceholderText(
        positie == geen ? ClsVertaler::vertaal(u"Klik op Nieuw om een aantekening te maken"_s) : QString());
    zetKnoppen();
}

void TFrmAantekening::zetKnoppen()
{
    const bool schrijfbaar = aantekeningen && !alleenLezenModus, gekozen = huidige != geen;
    ui->EdtTitel->setEnabled(gekozen);
    ui->MemAantekening->setEnabled(gekozen);
    for (QToolButton* knop : {ui->butNieuw, ui->butImport})
        knop->setEnabled(schrijfbaar);
    for (QToolButton* knop : {ui->butNieuwEronder, ui->butVerwijder, ui->butDatum})
        knop->setEnabled(schrijfbaar && gekozen);
    // The order matters: kanVerplaatsen is reached only when the notes are loaded and one is
    // chosen.
    for (const auto& [knop, richting] : pijlen(*ui))
        knop->setEnabled(schrijfbaar && gekozen && aantekeningen->kanVerplaatsen(huidige, richting));
}

void TFrmAantekening::kies(QTreeWidgetItem* item)
{
    // The second test also ends the round that starts when the timer below puts the selection back
    // on huidige.
    if (bezig || positieVan(item) == huidige)
        return;
    // legVast writes to huidige, so it has to run before toonAantekening changes that.
    if (legVast())
        return toonAantekening(positieVan(item));
    // The window stays with a text that could not be stored; the tree is still busy with the click.
    QTimer::singleShot(0, this, [this] {
        // The tree may have been closed in the meantime, and then there is no item to go back to.
        if (huidige != geen)
            ui->TreeAantekening->setCurrentItem(items[std::size_t(huidige)]);
    });
}

void TFrmAantekening::klap(QTreeWidgetItem* item)
{
    // Folding by vulBoom only repeats the stored state; in read-only mode the user may fold, but
    // it isn't kept.
    if (bezig || alleenLezenModus)
        return;
    aantekeningen->zetUitgeklapt(positieVan(item), item->isExpanded());
    Q_EMIT gewijzigd();
}

// ---- what is typed

void TFrmAantekening::getypt()
{
    if (bezig || huidige == geen)
        return;
    items[std::size_t(huidige)]->setText(0, ui->EdtTitel->text());
    // Each change starts the wait anew: keys at 0, 500 and 1500 ms lead to storing at 3500 ms.
    pauze.start(typepauze);
    // Only the step from stored to unsaved is announced, not every key.
    if (!std::exchange(onbewaard, true))
        Q_EMIT gewijzigd();
}

bool TFrmAantekening::legVast()
{
    // A message box about a failure can take the focus from this window, and FormDeactivate then
    // comes back here while bezig is set. That nested call only reports the state.
    if (!onbewaard || bezig)
        return !onbewaard;
    const QScopedValueRollback bewaren(bezig, true);
    pauze.stop();
    QTextDocument* document = ui->MemAantekening->document();
    // When only the title was typed, the stored text is handed back as it is, without a detour
    // through the control.
    const QString text = document->isModified() ? memotekst(ui->MemAantekening) : aantekeningen->tekst(huidige);
    try {
        aantekeningen->wijzig(huidige, ui->EdtTitel->text(), text);
        // Reached only when wijzig did not throw; after a failure both flags stay set, and the
        // next call tries again.
        document->setModified(false);
        onbewaard = false;
    } catch (const TekstNietOpgeslagen&) { // the user has been told
    } catch (const std::exception& fout) {
        toonFout(QString::fromUtf8(fout.what()));
    }
    mislukt = onbewaard;
    return !onbewaard;
}

void TFrmAantekening::legVastOnderweg()
{
    // After a failure the later attempts on the way are silent. A successful one clears mislukt,
    // so that a new failure is told again.
    const QScopedValueRollback stil(stilleModus, stilleModus || mislukt);
    legVast();
}

// ---- the buttons

bool TFrmAantekening::wijzigBoom(const std::function<int()>& wijziging)
{
    // The change shifts positions and vulBoom overwrites the fields, so the typing must be stored
    // under its old position first.
    if (!legVast())
        return false;
    try {
        vulBoom(wijziging());
    } catch (const TekstNietOpgeslagen&) {
        return false;
    }
    Q_EMIT gewijzigd();
    return true;
}

void TFrmAantekening::nieuweAantekening(bool eronder)
{
    const QString titel = ClsVertaler::vertaal(u"Nieuwe aantekening"_s);
    if (wijzigBoom([&] {
            return eronder ? aantekeningen->voegToeOnder(huidige, titel) : aantekeningen->voegToe(huidige, titel);
        }))
        hernoem();
}

void TFrmAantekening::hernoem()
{
    ui->EdtTitel->setFocus();
    ui->EdtTitel->selectAll();
}

void TFrmAantekening::butVerwijderClick()
{
    const QString vraag = aantekeningen->aantalOnder(huidige) > 0
                              ? u"Aantekening \"%1\" met alle onderliggende aantekeningen verwijderen?"_s
                              : u"Aantekening \"%1\" verwijderen?"_s;
    if (!vraagJaNee(ClsVertaler::vertaal(vraag).arg(ui->EdtTitel->text())))
        return;
    // No note is chosen after a deletion, which leaves the delete button disabled until the user
    // picks another.
    wijzigBoom([&] {
        aantekeningen->verwijder(huidige);
        return geen;
    });
}

void TFrmAantekening::butDatumClick()
{
    QDate datum = buitenwereld().vandaag();
    // With Shift held down today's date goes in at once; else the dialog starts from it and leaves
    // the choice in datum.
    if (!(buitenwereld().toetsen() & Qt::ShiftModifier) && (new TDlgDatumKiezer(this, &datum))->ShowModal() != mrOk)
        return;
    // Qt counts from Monday as 1: Sunday gives 7 % 7 + 1 = 1, and Saturday 6 % 7 + 1 = 7.
    const int weekdag = datum.dayOfWeek() % 7 + 1; // from Sunday
    QPlainTextEdit* memo = ui->MemAantekening;
    // The date goes to the end, wherever the cursor was, and gets a line of its own: a line break
    // comes first only when the last line holds text.
    memo->moveCursor(QTextCursor::End);
    memo->insertPlainText((memo->textCursor().atBlockStart() ? u"["_s : u"\n["_s) + NsDatum::weekdagNaam(weekdag) +
                          u' ' + buitenwereld().locale().toString(datum, QLocale::ShortFormat) + u"]\n"_s);
    memo->setFocus();
}

void TFrmAantekening::butImportClick()
{
    const QString pad = TDlgAantekeningImport(this).kiesStamboom();
    if (pad.isEmpty())
        return;
    wijzigBoom([&] {
        const int nieuw = aantekeningen->importeer(pad);
        if (nieuw == geen)
            toonInformatie(ClsVertaler::vertaal(u"Deze stamboom heeft geen aantekeningen."_s));
        return nieuw == geen ? huidige : nieuw;
    });
}
