/*
 * Lets the user choose two persons, has a worker thread compute how they are related, and shows
 * the result in two grids and a drop-down list. A change of input ends in invoerGewijzigd(), which
 * calls bereken() at once or enables the button for it. bereken() clears the old answer, stores
 * the question in `gevraagd` and starts the worker; berekend() takes the result over. The shared
 * `lijn` is replaced only through Codelijst::vervang(), so the drop-down list stays in step.
 * kiesCode() derives lijnLinks and lijnRechts from it, which the grids read back row by row
 * through lijnrij().
 */
#include "kinship/sFrmVerwantschap.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/nsEigenschappen.h"
#include "database/nsLijstHelper.h"
#include "kinship/vensters/verwantenrooster.h"
#include "kinship/verwantschapsoverzicht.h"
#include "lists/clsRapportIntern.h"
#include "lists/vensters/personenoverzicht.h"
#include "persons/vensters/zweefsamenvatting.h"
#include "platform/buitenwereld.h"
#include "platform/tColor.h"
#include "platform/uitzondering.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include "services/vensters/vensterplaats.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sFrmVerwantschap.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using namespace Verwantenrooster;
using NsProgrammaSettings::Relationship;

namespace
{
// Upper limit of the generations field; at this value the advice to search further back is left
// out.
constexpr unsigned meesteGeneraties = 63;
constexpr int ontwerpbreedte = 809;
// Within this time deelIn() keeps the stop button hidden, so a short computation ends without the
// buttons changing.
constexpr int stopknopNa = 200; // milliseconds

std::uint32_t gekozenPersoon(const TCmpPersonenlijst* lijst)
{
    return lijst->persoonOpRij(lijst->rooster()->huidigeRij());
}

} // namespace

// Read `lijn` and `fout` when it has ended.
class TFrmVerwantschap::Lijnberekening : public ClsThread
{
public:
    explicit Lijnberekening(const Vraag& vraag) : ClsThread(u"Verwantschapslijn"_s), vraag(vraag) {}
    // The wait has to be in this class: Execute() uses the members below, and they are gone before
    // the base destructor runs.
    ~Lijnberekening() override { stopEnWacht(); }

    ClsVerwantschapsLijn lijn;
    QString fout;

private:
    void Execute() override
    {
        // The error travels as text to berekend(), which shows it in the window.
        try {
            // The callback lets the computation notice a request to stop while it runs.
            lijn = ClsVerwantschapsLijn(vraag.ouders, vraag.proband, vraag.verwant, vraag.generaties, false,
                                        [this] { return Terminated(); });
        } catch (const Exception& reden) {
            fout = reden.Message;
        }
    }

    // A copy of its own, because the window can reset or replace `gevraagd` while the thread runs.
    const Vraag vraag;
};

// The items of the drop-down list, made when they are shown: there can be a great many.
class TFrmVerwantschap::Codelijst : public QAbstractListModel
{
public:
    // Only binds the reference: `lijn` is declared after `codelijst` in the window, so it isn't
    // constructed yet at this point.
    explicit Codelijst(TFrmVerwantschap* venster) : QAbstractListModel(venster), lijn(venster->lijn) {}
    int rowCount(const QModelIndex& ouder) const override { return ouder.isValid() ? 0 : lijn.aantalKinCodes(); }
    QVariant data(const QModelIndex& plaats, int rol) const override
    {
        if (rol != Qt::DisplayRole || !plaats.isValid() || plaats.row() >= lijn.aantalKinCodes())
            return {};
        // The person is looked up each time the text is asked for, so a changed name appears with
        // the next repaint.
        return QString(lijn.kinCodeTekst(plaats.row()) + u' ' + omschrijving(lijn.kinCodePersoon(plaats.row())));
    }
    // The swap lies between the two reset calls, so that views drop their old rows and never
    // combine them with the new count.
    void vervang(ClsVerwantschapsLijn nieuwe)
    {
        beginResetModel();
        lijn = std::move(nieuwe);
        endResetModel();
    }

private:
    ClsVerwantschapsLijn& lijn;
};

TFrmVerwantschap::TFrmVerwantschap(QWidget* eigenaar)
    : ClsVensterbasis(eigenaar), ui(std::make_unique<Ui::FrmVerwantschap>()), codelijst(new Codelijst(this)),
      thread(u"verwantschap"_s)
{
    zetVenstersoort(eVenstersoort::verwantschap);
    bouw(*ui);
    bindPersonenlijsten();
    bindRoosters();
    bindKnoppen();
    // The upper and lower splitter follow each other. setSizes() doesn't emit splitterMoved, so
    // the two connections can't keep calling each other.
    for (const auto& paar : {std::pair{ui->splTopLeft, ui->splBottomLeft}, {ui->splBottomLeft, ui->splTopLeft}})
        connect(paar.first, &QSplitter::splitterMoved, this, [paar] { paar.second->setSizes(paar.first->sizes()); });
    // Comes last, as it fills grids that must already have their callbacks.
    zetWeergave();
}

TFrmVerwantschap::~TFrmVerwantschap()
{
    ui->cmbVerwantschap->setModel(new QStringListModel(this)); // the list looks at `lijn`, which goes first
    // The window is also its parent, but would delete it only after its own members, and so after
    // `lijn`, are gone.
    delete codelijst;
}

void TFrmVerwantschap::bindPersonenlijsten()
{
    for (TCmpPersonenlijst* lijst : {ui->lstLeft, ui->lstRight}) {
        lijst->verbergBalk();
        lijst->rooster()->zetMeerkeuze(false);
        lijst->rooster()->onMenu = {}; // nobody is deleted from here
        metSamenvatting(lijst->rooster(), [lijst](int rij) { return lijst->persoonOpRij(rij); });
        connect(lijst->rooster(), &Rooster::rijGekozen, this,
                veilig("TFrmVerwantschap::persoonGewijzigd", [this] { persoonGewijzigd(); }));
        connect(&boomsignalen(), &Boomsignalen::persoonGetoond, this,
                veilig("TFrmVerwantschap::vernieuwLijst", [this, lijst] {
                    if (isVisible())
                        lijst->vernieuwLijst();
                }));
    }
    // An edit sends several of these, and a change of a link only that the main window was filled again.
    auto* straks = new QTimer(this);
    // Without an interval it fires as soon as the event loop is reached again; signals sent before
    // that merely restart it, so together they cause one call of volgStamboom().
    straks->setSingleShot(true);
    connect(straks, &QTimer::timeout, this, veilig("TFrmVerwantschap::volgStamboom", [this] { volgStamboom(); }));
    const Boomsignalen* const boom = &boomsignalen();
    // The overload without arguments is chosen so that a value carried by a signal can't be taken
    // for an interval.
    for (const auto signaal :
         {&Boomsignalen::persoonGetoond, &Boomsignalen::persoonGewijzigd, &Boomsignalen::persoonVerwijderd})
        connect(boom, signaal, straks, qOverload<>(&QTimer::start));
    for (const auto signaal : {&Boomsignalen::bestandenHersteld, &Boomsignalen::tekstenGewijzigd})
        connect(boom, signaal, straks, qOverload<>(&QTimer::start));
}

void TFrmVerwantschap::bindRoosters()
{
    for (Rooster* rooster : {ui->GrdLinks, ui->GrdRechts}) {
        const bool links = rooster == ui->GrdLinks;
        // Gives 0 for the heading, for rows past the end and, in the total view, for every row of
        // the left grid, since those are codes and not entries of a line.
        const auto persoonOp = [this, links](int rij) {
            const Lijnrij plaats = lijnrij(links, rij);
            return plaats.lijn ? plaats.lijn->kwartierLijstId(plaats.ingang) : 0;
        };
        // Two columns suit the detail view; zetWeergave() gives the left grid its third one for
        // the total view.
        richtIn(rooster, 2);
        rooster->zetKolombreedte(0, NsStyle::schaal(74));
        rooster->onTekst = [this, links](int kolom, int rij) {
            return links && !isDetail() ? codeTekst(kolom, rij) : lijnTekst(links, kolom, rij);
        };
        // In the total view a row of the left grid stands for a code, row 1 being code 0, so the
        // summary takes the person of that code.
        metSamenvatting(rooster, [this, links, persoonOp](int rij) {
            const bool isCode = links && !isDetail() && rij >= 1 && rij <= lijn.aantalKinCodes();
            return isCode ? lijn.kinCodePersoon(rij - 1) : persoonOp(rij);
        });
        // Uses persoonOp alone, so a double click on a code in the total view goes nowhere.
        connect(rooster, &Rooster::dubbelGeklikt, this,
                veilig("TFrmVerwantschap::dubbelGeklikt", [this, persoonOp](int, int rij) {
                    if (const std::uint32_t id = persoonOp(rij)) {
                        Q_EMIT boomsignalen().toonPersoonGevraagd(id);
                        parentWidget()->raise();
                        parentWidget()->activateWindow();
                    }
                }));
    }
    // Only in the total view does a row choose a code; in the detail view the rows are the persons
    // of the line already chosen.
    connect(ui->GrdLinks, &Rooster::rijGekozen, this, veilig("TFrmVerwantschap::GrdLinksSelectCell", [this](int rij) {
                if (!isDetail())
                    kiesCode(rij - 1);
            }));
}

void TFrmVerwantschap::bindKnoppen()
{
    ui->butUitvoer->setIcon(pictogram("overzicht"));
    ui->butTotaal->setIcon(pictogram("personenlijst"));
    ui->butDetail->setIcon(pictogram("verwantschap"));
    ui->cmbVerwantschap->setModel(codelijst);
    // With equal sizes the view measures one item instead of asking the model for the text of
    // each.
    if (auto* lijst = qobject_cast<QListView*>(ui->cmbVerwantschap->view()))
        lijst->setUniformItemSizes(true);
    // deelIn() hides the list while there is no kinship to show; its room stays reserved so that
    // the other controls don't shift.
    QSizePolicy beleid = ui->cmbVerwantschap->sizePolicy();
    beleid.setRetainSizeWhenHidden(true);
    ui->cmbVerwantschap->setSizePolicy(beleid);
    for (QWidget* rij : {ui->pnlCodes, ui->pnlGeneraties}) // both grids begin at the same height
        rij->setFixedHeight(std::max(ui->pnlCodes->sizeHint().height(), ui->pnlGeneraties->sizeHint().height()));
    // When it runs out, deelIn() looks again and shows the stop button if the worker is still
    // busy.
    duurtLang.setSingleShot(true);
    connect(&duurtLang, &QTimer::timeout, this, [this] { deelIn(); });

    const auto bind = [this](QAbstractButton* knop, const char* naam, void (TFrmVerwantschap::*handler)()) {
        connect(knop, &QAbstractButton::clicked, this, veilig(naam, [this, handler] { (this->*handler)(); }));
    };
    bind(ui->butBereken, "TFrmVerwantschap::butBerekenClick", &TFrmVerwantschap::bereken);
    bind(ui->butStop, "TFrmVerwantschap::butStopClick", &TFrmVerwantschap::wisUitkomst);
    bind(ui->chkAutomatisch, "TFrmVerwantschap::chkAutomatischClick", &TFrmVerwantschap::invoerGewijzigd);
    bind(ui->butTotaal, "TFrmVerwantschap::butTotaalClick", &TFrmVerwantschap::zetWeergave);
    bind(ui->butDetail, "TFrmVerwantschap::butDetailClick", &TFrmVerwantschap::zetWeergave);
    bind(ui->butUitvoer, "TFrmVerwantschap::butUitvoerClick", &TFrmVerwantschap::butUitvoerClick);
    // activated() comes only from the user, so the setCurrentIndex() in kiesCode() doesn't lead
    // back here.
    connect(ui->cmbVerwantschap, &QComboBox::activated, this,
            veilig("TFrmVerwantschap::cmbVerwantschapChange", [this](int code) { kiesCode(code); }));
    const auto generaties = veilig("TFrmVerwantschap::edtGeneratiesChange", [this] { edtGeneratiesChange(); });
    connect(ui->edtGeneraties, &QSpinBox::valueChanged, this, generaties);
    // An emptied field has no valid number and so no valueChanged(); this connection catches that
    // case.
    connect(ui->edtGeneraties->findChild<QLineEdit*>(), &QLineEdit::textEdited, this,
            [generaties](const QString& tekst) {
                if (tekst.isEmpty())
                    generaties();
            });
}

// ---- the life of the window

void TFrmVerwantschap::FormShow()
{
    // Until the user chooses other sizes, there is room for two lists side by side.
    if (Relationship.ScreenWidth == Relationship.ScreenWidth.standaardwaarde()) {
        Relationship.ScreenWidth = NsStyle::schaal(ontwerpbreedte);
        Relationship.SplitHorizontal = NsStyle::schaal(ontwerpbreedte) / 2;
    }
    zetOpPlaats(this, Relationship);
    // The layout must be worked out first, because the splitters below are divided by the actual
    // height and width of splTop.
    layout()->activate();
    verdeelSplitter(ui->splTop, Relationship.SplitVertical, ui->splTop->height());
    for (QSplitter* splitter : {ui->splTopLeft, ui->splBottomLeft})
        verdeelSplitter(splitter, Relationship.SplitHorizontal, ui->splTop->width());
    for (Rooster* rooster : {ui->GrdLinks, ui->GrdRechts})
        rooster->zetKleuren(naarQColor(TColor(PreferencesScreen.ColorSelection)),
                            naarQColor(TColor(PreferencesScreen.ColorFrame)));
    // setChecked() doesn't emit clicked(), so the handler of the box stays out of it; the call at
    // the end of this method does the work once.
    ui->chkAutomatisch->setChecked(Relationship.AutomaticCalculation);
    // Without the blocker, filling in the stored number would start a computation of its own.
    const QSignalBlocker stil(ui->edtGeneraties);
    ui->edtGeneraties->setValue(NsEigenschappen::waarden.MaxRelationScreen);
    ui->GrdLinks->setFocus();
    invoerGewijzigd();
}

bool TFrmVerwantschap::stopWerk()
{
    // Read before the click, because that leads through wisUitkomst() to deelIn(), which decides
    // the visibility anew. During the first moments of a computation the button is still hidden
    // and the answer is false.
    const bool loopt = ui->butStop->isVisible();
    if (loopt)
        ui->butStop->click();
    return loopt;
}

void TFrmVerwantschap::FormHide()
{
    wisUitkomst(); // the tree may be another by the time the window comes back
    // Makes volgStamboom() ignore changes until a new question has been asked.
    gevraagd.reset();
    onthoudPlaats(this, Relationship);
    Relationship.SplitHorizontal = ui->pnlLeftTop->width();
    Relationship.SplitVertical = ui->pnlTop->height();
    Relationship.AutomaticCalculation = ui->chkAutomatisch->isChecked();
    // The number of generations is stored only with a tree open that may be written to; the sizes
    // and the check box are kept regardless.
    if (Database && !alleenLezenModus)
        NsEigenschappen::waarden.MaxRelationScreen = ui->edtGeneraties->value();
    NsProgrammaSettings::bewaarSettings();
}

void TFrmVerwantschap::FormActivate()
{
    ui->butBereken->setEnabled(true); // the tree may have changed meanwhile
}

// ---- what the user asks

void TFrmVerwantschap::kiesPersonen(std::uint32_t proband, std::uint32_t verwant)
{
    // With the window hidden only the lists are filled; FormShow() asks for the answer later.
    ui->lstLeft->laadLijst(proband);
    ui->lstRight->laadLijst(verwant);
    if (isVisible())
        persoonGewijzigd();
}

void TFrmVerwantschap::persoonGewijzigd()
{
    // In manual mode another person brings back the stored number of generations. The
    // valueChanged() this may cause only enables the button, as nothing is computed automatically
    // then.
    if (!ui->chkAutomatisch->isChecked())
        ui->edtGeneraties->setValue(NsEigenschappen::waarden.MaxRelationScreen);
    invoerGewijzigd();
}

void TFrmVerwantschap::edtGeneratiesChange()
{
    QSpinBox* veld = ui->edtGeneraties;
    // A text of 80 becomes 63; 0 or an empty field, which reads as 0, becomes 1.
    const int getypt = veld->text().toInt(), aantal = std::clamp(getypt, 1, int(meesteGeneraties));
    if (aantal != getypt) {
        // The correction must not call this handler again; the one call below covers it.
        const QSignalBlocker stil(veld);
        veld->setValue(aantal);
        veld->selectAll(); // the next digit takes its place
    }
    invoerGewijzigd();
}

void TFrmVerwantschap::invoerGewijzigd()
{
    if (ui->chkAutomatisch->isChecked())
        bereken();
    else
        ui->butBereken->setEnabled(true);
    // Needed in both cases, since the check box also decides whether the compute button is
    // visible.
    deelIn();
}

TFrmVerwantschap::Vraag TFrmVerwantschap::vraagNu() const
{
    const std::uint32_t proband = gekozenPersoon(ui->lstLeft), verwant = gekozenPersoon(ui->lstRight);
    const auto generaties = unsigned(ui->edtGeneraties->value());
    // The ancestry is part of the question, so comparing two questions also shows whether a
    // relevant link between parents and children has changed.
    return {proband, verwant, generaties, ClsOuders(*Database, {proband, verwant}, generaties)};
}

// Most changes of the tree leave the answer as it was; names may be others.
void TFrmVerwantschap::volgStamboom()
{
    if (!isVisible() || !Database || !gevraagd)
        return;
    // Another person, number of generations or ancestry makes the answer stale: it is computed
    // again in automatic mode and otherwise cleared.
    if (vraagNu() != *gevraagd)
        return ui->chkAutomatisch->isChecked() ? bereken() : wisUitkomst();
    // Empty labels mean that the answer was cleared, for instance by the stop button; the names
    // must not return without it.
    if (!ui->lblNaamLinks->text().isEmpty())
        toonNamen();
    for (Rooster* rooster : {ui->GrdLinks, ui->GrdRechts})
        rooster->vernieuw();
    ui->cmbVerwantschap->update();
}

void TFrmVerwantschap::butUitvoerClick()
{
    const QString titel = vertaald(u"Verwantschap"_s);
    // With Shift held the descriptions are added to a report instead, for which no kinship needs
    // to have been found.
    if (buitenwereld().toetsen() & Qt::ShiftModifier)
        return ClsRapportIntern(titel).voegToe(Verwantschapsoverzicht::beschrijvingen());
    if (!lijn.heeftVerwantschap() || !Database)
        return;
    toonOverzichtMetPersonen(titel, [this] {
        return isDetail() ? Verwantschapsoverzicht::detail(*Database, lijn, gekozenCode)
                          : Verwantschapsoverzicht::totaal(*Database, lijn);
    });
}

// ---- computing

void TFrmVerwantschap::wisUitkomst()
{
    // Comes first, because a worker left running would end in berekend() and fill the emptied
    // window again.
    if (isBezig())
        thread.stop(false);
    codelijst->vervang({});
    for (QLabel* label : {ui->lblVerwantschap, ui->lblOmschrijving, ui->lblNaamLinks, ui->lblNaamRechts})
        label->clear();
    ui->butBereken->setEnabled(true);
    // Must precede zetWeergave(), which hands it to kiesCode(); an index from the old answer need
    // not exist in the next one.
    gekozenCode = 0;
    zetWeergave();
}

void TFrmVerwantschap::bereken()
{
    // Also stops a computation still under way, so the new question starts from an empty window.
    wisUitkomst();
    gevraagd = vraagNu();
    // An id of 0 means that a list has no person chosen; the message then takes the place of an
    // answer and no worker starts.
    if (!gevraagd->proband || !gevraagd->verwant)
        return ui->lblVerwantschap->setText(vertaald(u"Kies in elke lijst een persoon."_s));
    ui->butBereken->setEnabled(false);
    toonNamen();
    // Started before the thread, so that deelIn() finds the timer active whenever it sees a
    // computation that has just begun.
    duurtLang.start(stopknopNa);
    thread.start([&] {
        auto worker = std::make_unique<Lijnberekening>(*gevraagd);
        worker->OnTerminate = veilig("TFrmVerwantschap::berekend", [this] { berekend(); });
        return worker;
    });
}

void TFrmVerwantschap::toonNamen()
{
    ui->lblNaamLinks->setText(omschrijving(gevraagd->proband));
    ui->lblNaamRechts->setText(omschrijving(gevraagd->verwant));
}

void TFrmVerwantschap::berekend()
{
    // The cast holds because bereken() is the only one to start this thread, and it makes a
    // Lijnberekening.
    auto& berekening = static_cast<Lijnberekening&>(*thread.worker());
    if (berekening.Terminated()) { // with all workers of the tree; its empty line does not mean "not related"
        thread.stop(true);
        return wisUitkomst();
    }
    // The error and the line are taken out before thread.stop(true), so that nothing below depends
    // on the worker.
    const QString fout = berekening.fout;
    codelijst->vervang(std::move(berekening.lijn));
    thread.stop(true);
    // Follows the stop, because deelIn() asks isBezig() when it decides on the stop button and the
    // cursor.
    zetWeergave();
    if (lijn.heeftVerwantschap())
        toonUitkomst();
    else if (fout.isEmpty())
        meldNietVerwant();
    else
        ui->lblVerwantschap->setText(fout);
}

// ---- showing the lines

void TFrmVerwantschap::toonUitkomst()
{
    QString tekst = vertaald(u"Verwantschap"_s);
    // The count appears only from two lines on: three give "(3 lijnen)", in the user's language.
    if (lijn.aantalKinCodes() > 1)
        tekst += u" (%1 %2)"_s.arg(lijn.aantalKinCodes()).arg(vertaald(u"lijnen"_s));
    ui->lblVerwantschap->setText(tekst + u' ' + vertaald(u"consanguïniteit"_s) + u": "_s +
                                 percentageTekst(lijn.coefficient()) + u'%');
    ui->lblOmschrijving->setText(lijn.omschrijvingKortEnLang(0));
}

void TFrmVerwantschap::meldNietVerwant()
{
    ui->lblVerwantschap->setText(vertaald(u"Geen verwantschap gevonden binnen het gekozen aantal generaties."_s));
    // At the maximum there is nothing left to raise, so the advice is dropped.
    if (gevraagd->generaties < meesteGeneraties)
        ui->lblOmschrijving->setText(vertaald(u"Verhoog het aantal generaties om verder terug te zoeken."_s));
}

bool TFrmVerwantschap::isDetail() const
{
    return ui->butDetail->isChecked();
}

void TFrmVerwantschap::zetWeergave()
{
    // Detail shows number and person, total shows code, percentage and person.
    const int kolommen = isDetail() ? 2 : 3;
    // Columns are set up only when their number changes; otherwise each new answer would undo
    // widths the user has dragged.
    if (ui->GrdLinks->aantalKolommen() != kolommen) {
        richtIn(ui->GrdLinks, kolommen);
        ui->GrdLinks->zetKolombreedte(0, NsStyle::schaal(isDetail() ? 74 : 84));
        ui->GrdLinks->zetKolombreedte(1, ui->GrdLinks->horizontalHeader()->sectionSizeHint(1));
        ui->GrdLinks->zetRekkolom(kolommen - 1);
    }
    // One row more than there are codes, for the heading. In the detail view the count depends on
    // the chosen line, so kiesCode() sets it.
    if (!isDetail())
        ui->GrdLinks->zetAantalRijen(1 + lijn.aantalKinCodes());
    kiesCode(gekozenCode);
    deelIn();
}

void TFrmVerwantschap::kiesCode(int code)
{
    gekozenCode = code;
    // Emptied first, so that without kinship or without a tree the grids keep just their headings.
    lijnLinks = lijnRechts = {};
    if (lijn.heeftVerwantschap() && Database) {
        const ClsOuders ouders(*Database);
        // One line starts from the proband and follows the primary part of the code, the other
        // from the relative along the secondary part.
        lijnLinks = {ouders, lijn.proband(), lijn.kinCodePrimair(code)};
        lijnRechts = {ouders, lijn.verwant(), lijn.kinCodeSecundair(code)};
        ui->cmbVerwantschap->setCurrentIndex(code);
    }
    const int links = lijnLinks.kwartierLijstAantal(), rechts = lijnRechts.kwartierLijstAantal();
    if (isDetail())
        ui->GrdLinks->zetAantalRijen(1 + links);
    // Row 1 is the top of the line in the detail view; in the total view code 0 is on row 1, code
    // 1 on row 2.
    ui->GrdLinks->zetHuidigeRij(isDetail() ? 1 : 1 + code);
    // In the total view this grid holds both lines: with 3 entries left and 4 right it gets 8
    // rows, heading included. In the detail view it would get 5.
    ui->GrdRechts->zetAantalRijen(1 + rechts + (isDetail() ? 0 : links));
}

// Shows the controls that have a use now.
void TFrmVerwantschap::deelIn()
{
    // True once a computation has outlasted the timer; the stop button then takes the place of the
    // compute button.
    const bool teStoppen = isBezig() && !duurtLang.isActive();
    ui->butBereken->setVisible(!ui->chkAutomatisch->isChecked() && !teStoppen);
    ui->butStop->setVisible(teStoppen);
    if (teStoppen)
        setCursor(Qt::BusyCursor);
    else
        unsetCursor();
    for (QWidget* deel : std::initializer_list<QWidget*>{ui->cmbVerwantschap, ui->butTotaal, ui->butDetail})
        deel->setVisible(lijn.heeftVerwantschap());
}

// A line runs from the common ancestor down. In total mode the right grid first climbs from the proband up to him.
TFrmVerwantschap::Lijnrij TFrmVerwantschap::lijnrij(bool links, int rij) const
{
    if (rij < 1 || (links && !isDetail()))
        return {};
    if (!isDetail()) {
        // Entry 0 is the person the line starts from, so counting upwards climbs towards the
        // ancestor.
        if (rij <= lijnLinks.kwartierLijstAantal())
            return {&lijnLinks, rij - 1};
        rij -= lijnLinks.kwartierLijstAantal();
    }
    const ClsAfstammingsLijst& getoond = links ? lijnLinks : lijnRechts;
    // Counts backwards to descend. With 3 entries left and 4 right, rows 1 to 3 of the total view
    // are left entries 0 to 2, row 4 becomes 1 and gives right entry 3, row 7 gives entry 0, and
    // row 8 gives nothing.
    return rij <= getoond.kwartierLijstAantal() ? Lijnrij{&getoond, getoond.kwartierLijstAantal() - rij} : Lijnrij();
}

QString TFrmVerwantschap::lijnTekst(bool links, int kolom, int rij) const
{
    if (rij == 0)
        return vertaald(kolom == 0 ? u"Kwartier"_s : u"Persoon"_s);
    const auto [getoond, i] = lijnrij(links, rij);
    if (!getoond)
        return {};
    QString tekst = u"<FONT>"_s +
                    (kolom == 0 ? lijnbeeld(*getoond, i) + QString::number(getoond->kwartierLijstNummer(i))
                                : persoonHtml(getoond->kwartierLijstId(i))) +
                    u"</FONT>"_s;
    // The person the line starts from is in italics and the last entry, the common ancestor, in
    // bold; a line of a single entry gets both.
    if (i == 0)
        tekst = u"<i>"_s + tekst + u"</i>"_s;
    return i == getoond->kwartierLijstAantal() - 1 ? u"<b>"_s + tekst + u"</b>"_s : tekst;
}

QString TFrmVerwantschap::codeTekst(int kolom, int rij) const
{
    static const QString koppen[] = {u"KinCode"_s, u"Consanguïniteit %"_s, u"Persoon"_s};
    if (rij == 0)
        return vertaald(koppen[kolom]);
    if (rij > lijn.aantalKinCodes())
        return {};
    const ClsKinCode& code = lijn.kinCode(rij - 1);
    // The text of the code is preceded by five spaces unless mateGet() is 0.
    const QString tekst = kolom == 0 ? NsLijstHelper::beeldHtml(int(code.zekerheidGet())) +
                                           QString(code.mateGet() ? 5 : 0, u' ') + code.tekst()
                          : kolom == 1 ? percentageTekst(code.coefficient())
                                       : persoonHtml(code.persoonGet());
    return u"<FONT>"_s + tekst + u"</FONT>"_s;
}
