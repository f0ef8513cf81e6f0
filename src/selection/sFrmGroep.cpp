/*
 * Shows the groups of the open tree on the left and the members of the chosen one on the right.
 * The vector groepen follows the rows of the grid, so the current row is an index into it. A
 * change to a group ends in vulGroepen, which reads the groups again, selects one and shows its
 * members; zetStatus then decides which buttons can be used. Export and splitting run inside
 * metGroepAlsSelectie, which narrows the person list for the time of the work.
 */
#include "selection/sFrmGroep.h"
#include "check/vensters/controlehulp.h"
#include "database/boomsignalen.h"
#include "database/boomvensters.h"
#include "database/clsPersonenLijst.h"
#include "database/groepBezig.h"
#include "database/groepsleden.h"
#include "database/sDlgNieuwBestand.h"
#include "gedcom/sDlgGedcomExport.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "selection/nsGroepen.h"
#include "selection/sDlgGroepenCombineren.h"
#include "selection/sDlgWijzigGroepEigenschappen.h"
#include "selection/vensters/ledenlijst.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "services/vensters/vensterplaats.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/sDlgPrivacyFilter.h"
#include "ui_sFrmGroep.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::Group;

TFrmGroep::TFrmGroep(QWidget* eigenaar) : ClsVensterbasis(eigenaar), ui(std::make_unique<Ui::FrmGroep>())
{
    zetVenstersoort(eVenstersoort::groepen);
    bouw(*ui);
    ui->Splitter->setStretchFactor(1, 1);
    leden = new Ledenlijst(ui->GrdPersonen);
    // The heading and the buttons depend on the members shown, so both follow when that list
    // changes.
    connect(leden, &Ledenlijst::gewijzigd, this, [this] {
        ui->PnlPersonen->setTitle(leden->kop());
        zetStatus();
    });
    Rooster* const lijst = ui->GrdGroepen;
    richtGroepenlijstIn(lijst, groepen);
    lijst->onLeeg = [] { return ClsVertaler::vertaal(u"Nog geen groepen"_s); };
    connect(lijst, &Rooster::rijGekozen, this,
            veilig("TFrmGroep::toonPersonenVanGeselecteerdeGroep", [this] { toonPersonenVanGeselecteerdeGroep(); }));
    // Double click and the delete key go through the buttons, so they do nothing where zetStatus
    // has disabled the button, such as in read-only mode.
    connect(lijst, &Rooster::dubbelGeklikt, ui->ButEigenschappen, &QPushButton::click);
    connect(lijst, &Rooster::verwijderToets, ui->ButVerwijderen, &QPushButton::click);

    // A new button needs a row here and a line in zetStatus, or it stays enabled in every state.
    const std::pair<QPushButton*, void (TFrmGroep::*)()> knoppen[] = {
        {ui->ButNieuw, &TFrmGroep::ButNieuwClick},
        {ui->ButEigenschappen, &TFrmGroep::ButEigenschappenClick},
        {ui->ButCombineren, &TFrmGroep::ButCombinerenClick},
        {ui->ButHerberekenen, &TFrmGroep::ButHerberekenenClick},
        {ui->ButVerwijderen, &TFrmGroep::ButVerwijderenClick},
        {ui->ButLijstPersonen, &TFrmGroep::ButLijstPersonenClick},
        {ui->ButGedcom, &TFrmGroep::ButGedcomClick},
        {ui->ButSplitst, &TFrmGroep::ButSplitstClick},
        {ui->ButSelecteren, &TFrmGroep::ButSelecterenClick},
        {ui->ButAllePersonen, &TFrmGroep::ButAllePersonenClick}};
    for (const auto& knop : knoppen)
        connect(knop.first, &QPushButton::clicked, this,
                veilig("TFrmGroep::knop", [this, klik = knop.second] { (this->*klik)(); }));

    // A hidden window is skipped because FormShow reads everything again. While groepBezig is set,
    // a refresh could interfere with work on a group that is still running.
    const auto volg = [this] {
        if (isVisible() && !groepBezig)
            vernieuw();
    };
    volgGroepen(this, volg);
    connect(&boomsignalen(), &Boomsignalen::persoonGetoond, this, veilig("TFrmGroep::vernieuw", volg));
    // The records belong to the tree that is closing, so they go together with their rows.
    connect(&boomsignalen(), &Boomsignalen::stamboomSluit, this, [this] {
        groepen.clear();
        ui->GrdGroepen->zetAantalRijen(0);
    });
}

TFrmGroep::~TFrmGroep() = default;

void TFrmGroep::FormShow()
{
    zetOpPlaats(this, Group);
    // Comes after zetOpPlaats, as it needs the restored width. A width of 900 with 300 for the
    // left gives 300 and 600. The minimum of 1 matters when the left part is as wide as the
    // window: a size of 0 would collapse the right part.
    ui->Splitter->setSizes({Group.PanleLeftWidth, std::max(1, contentsRect().width() - Group.PanleLeftWidth)});
    vernieuw();
    ui->GrdGroepen->setFocus();
}

void TFrmGroep::FormHide()
{
    onthoudPlaats(this, Group);
    Group.PanleLeftWidth = ui->PnlLeft->width();
}

void TFrmGroep::pasAlleenLezenAan(QObject* component)
{
    ClsVensterbasis::pasAlleenLezenAan(component);
    // The call may come before the constructor has made leden, and zetStatus reads it.
    if (leden)
        zetStatus();
}

// ---- what it shows

ClsGroepRecord TFrmGroep::gekozenGroep() const
{
    // Answers a copy, so a caller can keep using it after vulGroepen has replaced the vector.
    // Without a valid row it is a default record.
    const int rij = ui->GrdGroepen->huidigeRij();
    return rij >= 0 && rij < std::ssize(groepen) ? groepen[std::size_t(rij)] : ClsGroepRecord();
}

void TFrmGroep::vulGroepen(std::uint32_t groepId)
{
    if (!Database)
        return;
    // Sorting comes before the grid is refreshed, because a row number is used as an index into
    // this vector.
    groepen = leesGroepen(*Database);
    std::sort(groepen.begin(), groepen.end(), ClsGroepVergelijkRecord(*Database));
    ui->GrdGroepen->ververs(groepen.size());
    ui->GrdGroepen->kies(groepId);
    ui->PnlGroepen->setTitle(metAantal(u"Groepen"_s, groepen.size()));
    // Called directly, so the members are also read again when the selected row stays the same.
    toonPersonenVanGeselecteerdeGroep();
}

void TFrmGroep::toonPersonenVanGeselecteerdeGroep()
{
    constexpr int hoogstensRegels = 3;
    const std::uint32_t groepId = gekozenGroep().id;
    ui->LblDefinitie->setText(NsGroepen::definitie(*Database, groepId, hoogstensRegels).join(u'\n'));
    ui->LblDefinitie->setVisible(!ui->LblDefinitie->text().isEmpty());
    // The members are not loaded for a hidden window; the refresh in FormShow does that later.
    if (isVisible())
        leden->toonGroep(groepId);
    zetStatus();
}

void TFrmGroep::zetStatus()
{
    const ClsGroepRecord groep = gekozenGroep();
    const bool schrijfbaar = Database && !alleenLezenModus;
    ui->ButNieuw->setEnabled(schrijfbaar);
    ui->ButEigenschappen->setEnabled(schrijfbaar && groep.id);
    ui->ButVerwijderen->setEnabled(schrijfbaar && groep.id);
    ui->ButHerberekenen->setEnabled(schrijfbaar && (groep.groepsoort() != grVast));
    // Combining takes two groups.
    ui->ButCombineren->setEnabled(schrijfbaar && groepen.size() > 1);
    for (QPushButton* knop : {ui->ButLijstPersonen, ui->ButGedcom, ui->ButSelecteren})
        knop->setEnabled(!leden->personen().empty());
    ui->ButSplitst->setEnabled(schrijfbaar && !leden->personen().empty()); // the switch stops writes to every tree
    // Compares the size of the current view with that of the whole tree: with 40 of 900 persons in
    // view the button is on, with 900 of 900 it is off.
    ui->ButAllePersonen->setEnabled(Database &&
                                    Database->personenlijst.aantal() != Database->personenlijst.aantalPersonen());
}

// ---- changing groups

void TFrmGroep::herberekenGroep(std::uint32_t groepId)
{
    // Lives until the end of the method, so it covers the refill as well as the calculation.
    const Zandloper wacht;
    NsGroepen::herberekenGroep(*Database, groepId);
    vulGroepen(groepId);
}

void TFrmGroep::ButNieuwClick()
{
    // A group made here is always one with rules. The id that maakGroep answers makes the new
    // group the selected one.
    TDlgWijzigGroepEigenschappen dialoog(this, grRegels, {}, {});
    dialoog.setWindowTitle(u"Nieuwe groep"_s);
    if (dialoog.ShowModal() == mrOk)
        vulGroepen(NsGroepen::maakGroep(*Database, dialoog.naam(), grRegels, dialoog.condities));
}

void TFrmGroep::ButEigenschappenClick()
{
    const ClsGroepRecord groep = gekozenGroep();
    std::vector<ClsConditie> condities;
    Database->leesCondities(groep.id, condities);
    TDlgWijzigGroepEigenschappen dialoog(this, groep.groepsoort(), groepsnaam(*Database, groep), condities);
    if (dialoog.ShowModal() != mrOk)
        return;
    // Made after the dialog has closed, so that it covers the storing and not the time the user
    // spends editing.
    const Zandloper wacht;
    NsGroepen::wijzigGroep(*Database, groep.id, dialoog.naam(), dialoog.condities);
    vulGroepen(groep.id);
}

void TFrmGroep::ButCombinerenClick()
{
    // Without a current row, which is -1, the dialog starts with the first group.
    TDlgGroepenCombineren dialoog(this, groepen, std::max(ui->GrdGroepen->huidigeRij(), 0));
    if (dialoog.ShowModal() == mrOk)
        vulGroepen(dialoog.maakGroep());
}

void TFrmGroep::ButVerwijderenClick()
{
    const ClsGroepRecord groep = gekozenGroep();
    if (!vraagJaNee(ClsVertaler::vertaal(u"Groep \"%1\" verwijderen? De personen blijven in de stamboom."_s)
                        .arg(groepsnaam(*Database, groep))))
        return;
    // After a failure the list is read again too, so it shows what the database really holds.
    if (!Database->verwijderGroep(groep.id))
        toonFout(u"De groep kon niet worden verwijderd."_s);
    vernieuwGroepsvenster();
    vulGroepen(0);
}

// ---- the members as a whole

void TFrmGroep::ButLijstPersonenClick()
{
    const ClsGroepRecord groep = gekozenGroep();
    const QString titel = groepsnaam(*Database, groep);
    toonOverzichtMetPersonen(
        titel, [&] { return NsGroepen::overzichtHtml(*Database, titel, geefPersonenInGroep(*Database, groep.id)); });
}

// An empty view would stand for the whole tree, so an empty group is refused.
void TFrmGroep::metGroepAlsSelectie(const std::function<void()>& werk)
{
    // Asks for pending input first, before the person list is narrowed.
    Q_EMIT boomsignalen().invoerVastleggen();
    // Declared before the other two guards, so it runs last: the listeners hear of the change when
    // the temporary selection has already ended. It also runs when the group is empty or werk
    // throws.
    const auto daarna = qScopeGuard([this] {
        if (!Database) // closed by a change of the settings
            return;
        Q_EMIT selectieGewijzigd();
        vernieuwGroepsvenster();
    });
    const Groepswerk bezig;
    // Narrows the person list to the members until this method returns, so werk has to finish its
    // job before it returns.
    const NsGroepen::TijdelijkeSelectie selectie(Database->personenlijst,
                                                 geefPersonenInGroep(*Database, gekozenGroep().id));
    if (Database->personenlijst.aantal() == 0)
        return toonInformatie(u"Geen personen gevonden"_s);
    werk();
}

void TFrmGroep::ButGedcomClick()
{
    metGroepAlsSelectie([this] { TDlgGedcomExport::vraagEnToon(this); });
}

void TFrmGroep::ButSplitstClick()
{
    // Both questions are asked before the person list is touched, so cancelling either of them
    // changes nothing.
    const auto filter = TDlgPrivacyFilter(this).vraagPrivacyfilter(TDlgPrivacyFilter::splitsvraag, pfsNietToepassen);
    if (!filter)
        return;
    TDlgNieuwBestand dialoog(this);
    dialoog.setWindowTitle(ClsVertaler::vertaal(u"Afsplitsen"_s));
    // Characters that a file name cannot hold, and dots, become underscores: "Tak A/B nr. 2" gives
    // "Tak A_B nr_ 2.kwsb".
    QString naam = groepsnaam(*Database, gekozenGroep());
    dialoog.stamboomBestand =
        Database->stamboommap + naam.replace(QRegularExpression(uR"([\\/:*?"<>|.])"_s), u"_"_s) + u".kwsb"_s;
    // A folder of its own: the tree may go to somebody else, with that folder.
    dialoog.materiaalMap =
        NsBestand::zonderExtensie(dialoog.stamboomBestand) + u" ("_s + ClsVertaler::vertaal(u"Materiaal"_s) + u')';
    if (dialoog.ShowModal() != mrOk)
        return;
    metGroepAlsSelectie([&] {
        // The chosen filter holds while the signal is being handled. The receiver must therefore
        // do the split within the call; a queued connection would run after the filter and the
        // selection have ended. An empty second path means that no folder for material was chosen.
        const Privacystatus::Wacht gekozen(*filter);
        Q_EMIT splitsenGevraagd(dialoog.stamboomBestand, dialoog.materiaalGekozen ? dialoog.materiaalMap : QString());
    });
}

void TFrmGroep::ButSelecterenClick()
{
    // Unlike metGroepAlsSelectie this narrows the view to stay, until the user chooses otherwise.
    // zetStatus follows because ButAllePersonen depends on the size of the view.
    Database->personenlijst.selecteer(geefPersonenInGroep(*Database, gekozenGroep().id));
    Q_EMIT selectieGewijzigd();
    zetStatus();
}

void TFrmGroep::ButAllePersonenClick()
{
    // Replaces the narrowed view; zetStatus then compares the counts again for this button.
    Database->personenlijst.kopieerLijst();
    Q_EMIT selectieGewijzigd();
    zetStatus();
}
