/*
 * Runs a dialog that enters a new person or picks one from the tree, and passes the result to a
 * callback that links him. toonKoppeling has to come before showing, because it fills begin and
 * nooit, which the title, the search, the placing and accepteer read afterwards. For an existing
 * person zoekPersonen fills gevonden, and a row number in the grid is an index in that vector. For
 * a new one ingevoerd builds the record from the fields and stores the typed texts. Both ways end
 * in accepteer, which closes the dialog when the callback agrees and otherwise leaves it open for
 * another try.
 */
#include "sFrmKoppelen.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/nsLijstHelper.h"
#include "database/records/clsRelatieRecord.h"
#include "database/tekstinvoer.h"
#include "dates/datuminvoer.h"
#include "dates/vensters/datumveld.h"
#include "lists/vensters/aanvullen.h"
#include "lists/vensters/lijstbeelden.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsStringtool.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/veldwacht.h"
#include "services/vensters/vensterplaats.h"
#include "services/zoeknaam.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sFrmKoppelen.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::Connect;

namespace
{
// The position in a list is the value that is kept: vulSoorten selects begin.soort as an index and
// accepteer writes the index back. With ktOuder, 1 is Adoptie. Inserting or moving an entry would
// therefore change the meaning of existing values. The texts are keys that vulSoorten translates.
const QStringList& soortenVan(int rol)
{
    static const QStringList relatie = {u"Huwelijk"_s,     u"Geregistreerd partnerschap"_s,
                                        u"Samenleven"_s,   u"Relatie"_s,
                                        u"Geen relatie"_s, u"Onbekende relatievorm"_s},
                             ouder = {u"Biologisch"_s, u"Adoptie"_s, u"Pleeg"_s, u"Stief"_s, u"Wettig"_s},
                             huwelijk = {u"Burgerlijk"_s, u"Kerkelijk"_s, u"Ondertrouw"_s},
                             geboorte = {u"Aangifte"_s, u"Doop"_s}, overlijden = {u"Aangifte"_s, u"Begrafenis"_s}, geen;
    switch (rol) {
    case ktPartner:
        return relatie;
    case ktOuder:
    case ktKind:
        return ouder;
    case ktGetuigeHuwelijk:
    case ktGetuigePartnerschap:
        return huwelijk;
    case ktGetuigeGeboorte:
        return geboorte;
    case ktGetuigeOverlijden:
        return overlijden;
    // An empty list makes vulSoorten hide the box. Its index is then -1, which accepteer turns
    // into 0.
    default:
        return geen;
    }
}
} // namespace

TFrmKoppelen::TFrmKoppelen(QWidget* eigenaar, Verbind verbind)
    : ClsVensterbasis(eigenaar), ui(std::make_unique<Ui::FrmKoppelen>()), verbind(std::move(verbind))
{
    setObjectName(u"FrmKoppelen"_s);
    ui->setupUi(this);
    ui->ButAnnuleer->setProperty("modalResult", int(mrAnnuleer));
    ui->GrdPersonen->zetVorm(1, 0);
    ui->GrdPersonen->zetRekkolom(0);
    ui->GrdPersonen->zetBeelden(lijstbeeld);
    werkAf();
    ui->GrdPersonen->zetRijhoogte(NsStyle::rijhoogte());
    ui->GrdPersonen->onTekst = [this](int, int rij) {
        // A negative row becomes a huge number in this cast, so the single comparison below
        // rejects it as well as a row past the end.
        const auto positie = static_cast<std::size_t>(rij);
        if (positie >= gevonden.size())
            return QString();
        const ClsPersoon persoon = Database->geefPersoon(gevonden[positie]);
        return NsLijstHelper::kleurHtml(persoon) +
               NsStringtool::naarHtml(Database->geefPersoonOmschrijving(persoon, true, false)) + u"</FONT>"_s;
    };

    // These lambdas read Database when the completion calls them, not while the dialog is being
    // built.
    const auto plaatsen = [] { return &Database->plaatsen; };
    vulAanUit(ui->EdtAchternaam, [] { return &Database->achternamen; });
    vulAanUit(ui->EdtTussenvoegsel, [] { return &Database->tussenvoegsels; });
    // The completion gets a blank person with just the sex that is chosen at the moment of the
    // call.
    for (QLineEdit* veld : {ui->EdtVoornaam, ui->EdtRoepnaam})
        vulVoornaamAan(veld, [this] {
            ClsPersoon nieuw;
            nieuw.geslachtSet(gekozenGeslacht());
            return nieuw;
        });
    for (QLineEdit* veld :
         {ui->EdtGeboorteplaats, ui->EdtDoopplaats, ui->EdtOverlijdensplaats, ui->EdtBegrafenisplaats})
        vulAanUit(veld, plaatsen);
    for (QLineEdit* datum : {ui->EdtGeboortedatum, ui->EdtDoopdatum, ui->EdtOverlijdensdatum, ui->EdtBegrafenisdatum})
        maakDatumveld(datum);
    // textEdited reacts to the user and not to setText, so filling a field from code ticks
    // nothing. Emptying a field again leaves the tick where it is.
    for (QLineEdit* veld :
         {ui->EdtOverlijdensdatum, ui->EdtOverlijdensplaats, ui->EdtBegrafenisdatum, ui->EdtBegrafenisplaats})
        connect(veld, &QLineEdit::textEdited, this, [this](const QString& text) {
            if (!text.isEmpty())
                ui->ChkOvl->setChecked(true);
        });
    // clicked, unlike toggled, stays silent when toonKoppeling sets the box. Unticking it does not
    // undo the tick for deceased.
    connect(ui->ChkLevenloos, &QCheckBox::clicked, this, [this](bool aan) {
        if (aan)
            ui->ChkOvl->setChecked(true);
    });
    // A click or its letter leaves the cursor where the text goes on.
    for (const QRadioButton* keuze : {ui->RadMan, ui->RadVrouw, ui->RadOnbekend})
        connect(keuze, &QRadioButton::clicked, this, [this] {
            // Arrow keys and Space set opDeRij, and then the focus stays in the row so that the
            // user can walk on. The exchange stands first in the condition so that the flag is
            // used up by this click, even if the focus turns out to be elsewhere.
            if (!std::exchange(opDeRij, false) && qobject_cast<QRadioButton*>(focusWidget()))
                eersteLegeNaam()->setFocus();
        });
    connect(ui->EdtZoek, &QLineEdit::textChanged, this,
            veilig("TFrmKoppelen::EdtZoekChange", [this] { zoekPersonen(); }));
    connect(ui->ButOk, &QPushButton::clicked, this, veilig("TFrmKoppelen::ButOkClick", [this] { accepteer(mrOk); }));
    connect(ui->ButVolgende, &QPushButton::clicked, this,
            veilig("TFrmKoppelen::ButVolgendeClick", [this] { accepteer(mrVolgende); }));
    // gekozen gives 0 when no row is current, so OK is grey until there is somebody to link.
    connect(ui->GrdPersonen, &Rooster::rijGekozen, ui->ButOk, [this] { ui->ButOk->setEnabled(gekozen() != 0); });
    // Going through the button means that a double click does nothing while OK is disabled.
    connect(ui->GrdPersonen, &Rooster::dubbelGeklikt, ui->ButOk, [this] { ui->ButOk->click(); });
}

// Defined here because unique_ptr needs the complete Ui::FrmKoppelen to delete it, and the header
// only declares that class.
TFrmKoppelen::~TFrmKoppelen() = default;

void TFrmKoppelen::toonKoppeling(const ClsPersoonNieuw& nieuw, const std::vector<std::uint32_t>& zonder)
{
    begin = nieuw;
    nooit = zonder;
    // zoekPersonen looks ids up with a binary search, which misses entries in an unsorted vector.
    std::ranges::sort(nooit);
    // Lets the same dialog serve for a next person: accepteer returns at once while this is still
    // true.
    klaar = false;
    const ClsPersoon& persoon = nieuw.persoon;
    setProperty("HelpContext", nieuw.nieuw ? 11411000 : 11412000);
    // titel reads begin, so begin must have its new value by now.
    setWindowTitle(ClsVertaler::vertaal(titel()));
    ui->PageKoppelen->setCurrentWidget(nieuw.nieuw ? ui->TabNieuw : ui->TabBestaand);
    ui->ButVolgende->setVisible(nieuw.nieuw);
    vulSoorten();
    // A sex that equals none of the three, such as geslachtNietGekozen, ticks no button, and
    // controleerInvoer then insists on a choice.
    ui->RadVrouw->setChecked(persoon.geslachtGet() == gsVrouw);
    ui->RadMan->setChecked(persoon.geslachtGet() == gsMan);
    ui->RadOnbekend->setChecked(persoon.geslachtGet() == gsOnbekend);
    ui->EdtAchternaam->setText(Database->achternamen.leesTekst(persoon.achternaamGet()));
    ui->EdtTussenvoegsel->setText(Database->tussenvoegsels.leesTekst(persoon.geefTussenvoegselId()));
    ui->EdtVoornaam->setText(Database->voornamen.leesTekst(persoon.voornaamGet()));
    ui->ChkOvl->setChecked(nieuw.overleden);
    ui->ChkLevenloos->setChecked(nieuw.levenloos);
    // The search text has not changed here, so textChanged does not fill the list by itself.
    if (!nieuw.nieuw)
        zoekPersonen();

    // The first thing that is not known yet.
    QWidget* eerste = persoon.geslachtGet() > gsOnbekend ? static_cast<QWidget*>(ui->RadMan) : eersteLegeNaam();
    (nieuw.nieuw ? eerste : ui->EdtZoek)->setFocus();
}

// Only the surname is tested. With "Jansen" filled in beforehand the cursor goes to the first
// name, whether that is empty or not.
QLineEdit* TFrmKoppelen::eersteLegeNaam() const
{
    return ui->EdtAchternaam->text().isEmpty() ? ui->EdtAchternaam : ui->EdtVoornaam;
}

// Gives the whole Dutch title, which the caller translates as one text. Partner, parent and child
// are tested before the general rol > 0, which stands for a witness. A new ktOuder with gsVrouw
// becomes "Moeder toevoegen"; an unknown sex gives "Ouder".
QString TFrmKoppelen::titel() const
{
    const QString wat = begin.rol == ktPartner ? u"Partner"_s
                        : begin.rol == ktOuder ? (begin.persoon.geslachtGet() == gsVrouw ? u"Moeder"_s
                                                  : begin.persoon.geslachtGet() == gsMan ? u"Vader"_s
                                                                                         : u"Ouder"_s)
                        : begin.rol == ktKind  ? u"Kind"_s
                        : begin.rol > 0        ? u"Getuige"_s
                                               : u"Persoon"_s;
    return wat + (begin.nieuw ? u" toevoegen"_s : u" koppelen"_s);
}

void TFrmKoppelen::vulSoorten()
{
    const QStringList& soorten = soortenVan(begin.rol);
    ui->CmbSoort->clear();
    for (const QString& soort : soorten)
        ui->CmbSoort->addItem(ClsVertaler::vertaal(soort));
    // An index outside the list leaves the box without a choice.
    ui->CmbSoort->setCurrentIndex(int(begin.soort));
    ui->CmbSoort->setVisible(!soorten.isEmpty());
    ui->LblSoort->setVisible(!soorten.isEmpty());
}

// ---- a person that is in the tree already

void TFrmKoppelen::zoekPersonen()
{
    const QStringList woorden = Zoeknaam::woorden(Zoeknaam::zonderAccenten(ui->EdtZoek->text()));
    const unsigned geslacht = begin.persoon.geslachtGet();
    const ClsDatabase& boom = *Database;
    const QString getypt = woorden.join(u' ');
    int beste = -1; // who types "Jan Hendrik" and presses Enter doesn't mean Hendrik Jan
    gevonden.clear();
    for (const ClsPersoon* persoon : boom.personenlijst.allePersonen()) {
        // Values above gsMan mean that the sex is not settled, and these match on either side.
        // When a man is wanted, men and persons of unknown sex remain and women drop out.
        const bool past = geslacht > gsMan || persoon->geslachtGet() == geslacht || persoon->geslachtGet() > gsMan;
        if (!past || std::ranges::binary_search(nooit, persoon->idGet()))
            continue;
        QString namen[] = {boom.voornamen.leesTekst(persoon->voornaamGet()),
                           boom.tussenvoegsels.leesTekst(persoon->geefTussenvoegselId()),
                           boom.achternamen.leesTekst(persoon->achternaamGet()),
                           boom.voornamen.leesTekst(persoon->roepnaamGet())};
        std::ranges::transform(namen, namen, Zoeknaam::zonderAccenten);
        if (std::all_of(woorden.begin(), woorden.end(), [&](const QString& woord) {
                return std::any_of(std::begin(namen), std::end(namen),
                                   [&](const QString& naam) { return naam.contains(woord, Qt::CaseInsensitive); });
            })) {
            // The names are joined in several orders, so that a typed run can match more than one
            // way of writing. Jan, van, Dijk gives "Jan van Dijk Jan Dijk Jan", which contains
            // "van dijk", "jan dijk" and "dijk jan". simplified removes the double space that an
            // empty middle part leaves. The size is taken before push_back, so it is the index
            // that this person is about to get.
            if (beste < 0 && QStringList{namen[0], namen[1], namen[2], namen[0], namen[2], namen[0]}
                                 .join(u' ')
                                 .simplified()
                                 .contains(getypt, Qt::CaseInsensitive))
                beste = int(gevonden.size());
            gevonden.push_back(persoon->idGet());
        }
    }
    // The grid fetches its texts from gevonden, so the vector has to be complete here. The redraw
    // is asked for separately, as the number of rows can stay equal while the persons differ.
    ui->GrdPersonen->zetAantalRijen(int(gevonden.size()));
    ui->GrdPersonen->vernieuw();
    // Without a name the user has chosen nobody yet.
    ui->GrdPersonen->zetHuidigeRij(woorden.isEmpty() || gevonden.empty() ? -1 : std::max(beste, 0), true);
}

// Returns 0 for no choice, which is also what a row of -1 gives.
std::uint32_t TFrmKoppelen::gekozen() const
{
    const int rij = ui->GrdPersonen->huidigeRij();
    return rij >= 0 && rij < int(gevonden.size()) ? gevonden[std::size_t(rij)] : 0;
}

void TFrmKoppelen::FormKeyDown(QKeyEvent* gebeurtenis)
{
    // Cleared at every key, so that an arrow key that caused no click does not affect a later one.
    opDeRij = false;
    if (qobject_cast<QRadioButton*>(focusWidget()))
        return kiesGeslacht(gebeurtenis);
    // While the user types a name, the arrow keys choose in the list.
    const int stap = gebeurtenis->key() == Qt::Key_Down ? 1 : gebeurtenis->key() == Qt::Key_Up ? -1 : 0;
    if (stap == 0 || !ui->EdtZoek->hasFocus() || gevonden.empty())
        return;
    gebeurtenis->accept();
    // From no row (-1) Down gives 0, and Up at row 0 stays there. The test for an empty list above
    // is needed, because clamp requires an upper limit that is not below the lower one.
    ui->GrdPersonen->zetHuidigeRij(std::clamp(ui->GrdPersonen->huidigeRij() + stap, 0, int(gevonden.size()) - 1), true);
}

// ---- a new one

// Where there is nothing to type, the letter of a choice does without Alt.
void TFrmKoppelen::kiesGeslacht(QKeyEvent* gebeurtenis)
{
    const int toets = gebeurtenis->key();
    // Qt numbers Left, Up, Right and Down consecutively, so the range covers exactly the four
    // arrows. The event is not accepted for them: the radio button itself still has to act on it.
    opDeRij = toets == Qt::Key_Space || (toets >= Qt::Key_Left && toets <= Qt::Key_Down);
    // Shift may be down, so a capital works too; with Ctrl or Alt the key is left to the normal
    // shortcuts.
    if (gebeurtenis->modifiers() & ~Qt::ShiftModifier)
        return;
    for (QRadioButton* keuze : {ui->RadMan, ui->RadVrouw, ui->RadOnbekend}) {
        // mnemonic gives the letter together with Alt: "&Man" becomes Alt+M. key() leaves the Alt
        // out, so it can be compared with the bare key, and a translated label brings its own
        // letter.
        const QKeySequence letter = QKeySequence::mnemonic(keuze->text());
        if (letter.isEmpty() || letter[0].key() != toets)
            continue;
        gebeurtenis->accept();
        return keuze->click();
    }
}

// What the disk refuses stays in the dialog.
void TFrmKoppelen::accepteer(int antwoord)
{
    if (klaar) // a second click, while the dialog closes
        return;
    // Works on a copy, so that a refused attempt leaves begin as it was for the next one.
    ClsPersoonNieuw wie = begin;
    wie.soort = static_cast<std::uint32_t>(std::max(0, ui->CmbSoort->currentIndex()));
    if (begin.nieuw) {
        // Comes before ingevoerd, which already stores texts; a missing choice thus leaves nothing
        // behind.
        controleerInvoer();
        Database->herstelWerkmap();
        try {
            wie.persoon = ingevoerd();
        } catch (const TekstNietOpgeslagen&) {
            return;
        }
    } else {
        wie.persoon = Database->geefPersoon(gekozen());
        if (!wie.persoon.idGet())
            throw Exception(u"Kies eerst een persoon."_s);
    }
    // Set before the callback runs, because that may ask questions, and a second click meanwhile
    // would link the person twice.
    klaar = true;
    try {
        klaar = verbind(wie);
    } catch (...) {
        meldGevangen("TFrmKoppelen::verbind");
        // An existing person has an id in any case, so it proves nothing about him and he may be
        // tried again. For a new one the id shows that the callback got as far as storing him.
        klaar = begin.nieuw && wie.persoon.idGet(); // he is in the tree, and a second OK would add him again
    }
    if (klaar)
        zetModaalResultaat(antwoord);
}

// Only the sex is compulsory; names, dates and places may stay empty.
void TFrmKoppelen::controleerInvoer()
{
    if (!ui->RadMan->isChecked() && !ui->RadVrouw->isChecked() && !ui->RadOnbekend->isChecked()) {
        ui->RadMan->setFocus();
        throw Exception(u"Kies eerst het geslacht van de persoon."_s);
    }
}

// No choice at all also gives gsOnbekend, so this cannot replace the test in controleerInvoer.
unsigned TFrmKoppelen::gekozenGeslacht() const
{
    return ui->RadVrouw->isChecked() ? gsVrouw : ui->RadMan->isChecked() ? gsMan : gsOnbekend;
}

// Although const for the dialog, this writes to the database: each text that is not empty gets its
// id by being stored. The person himself is not stored here.
ClsPersoon TFrmKoppelen::ingevoerd() const
{
    // What a field above has stored is in use, though no record has it yet: it keeps its capitals.
    std::set<std::pair<eKwistelbestand, std::uint32_t>> bewaard;
    // Returns the id of the text in the given list. If the first name was just stored and the
    // called name leads to the same id, that id is returned without storing again, so the first
    // field settles the spelling. The list is part of the key, since equal numbers in two lists
    // are different texts.
    const auto tekstUit = [&](const QLineEdit* veld, eKwistelbestand lijst) {
        const QString text = NsTekst::trim(veld->text());
        if (const std::uint32_t bekend = Database->tekstlijst(lijst).zoekTekst(text); bewaard.contains({lijst, bekend}))
            return bekend;
        const std::uint32_t id = bewaarGetypteTekst(*Database, lijst, text, 0);
        if (id) // of an empty field: a text that the tree doesn't have yet would pass for it
            bewaard.insert({lijst, id});
        return id;
    };
    ClsPersoon persoon;
    persoon.geslachtSet(gekozenGeslacht());
    persoon.achternaamSet(tekstUit(ui->EdtAchternaam, kbAchternaam));
    persoon.tussenvoegselSet(tekstUit(ui->EdtTussenvoegsel, kbTussenvoegsel));
    persoon.voornaamSet(tekstUit(ui->EdtVoornaam, kbVoornaam));
    persoon.roepnaamSet(tekstUit(ui->EdtRoepnaam, kbVoornaam));
    persoon.geboortedatumSet(leesGetypteDatum(ui->EdtGeboortedatum->text()));
    persoon.geboorteplaatsSet(tekstUit(ui->EdtGeboorteplaats, kbPlaats));
    persoon.doopdatumSet(leesGetypteDatum(ui->EdtDoopdatum->text()));
    persoon.doopplaatsSet(tekstUit(ui->EdtDoopplaats, kbPlaats));
    persoon.overlijdensdatumSet(leesGetypteDatum(ui->EdtOverlijdensdatum->text()));
    persoon.overlijdensplaatsSet(tekstUit(ui->EdtOverlijdensplaats, kbPlaats));
    persoon.begrafenisdatumSet(leesGetypteDatum(ui->EdtBegrafenisdatum->text()));
    persoon.begrafenisplaatsSet(tekstUit(ui->EdtBegrafenisplaats, kbPlaats));
    persoon.levenloosGeborenSet(ui->ChkLevenloos->isChecked());
    // Reads the values set above, so it must come after them. A burial place alone is enough to
    // record the person as deceased, even when the box is not ticked.
    persoon.overledenSet(ui->ChkOvl->isChecked() || ui->ChkLevenloos->isChecked() || persoon.overlijdensdatumGet() ||
                         persoon.overlijdensplaatsGet() || persoon.begrafenisdatumGet() ||
                         persoon.begrafenisplaatsGet());
    return persoon;
}

// ---- its place

void TFrmKoppelen::FormShow()
{
    // Until the user moves it, beside the names and places that he may want to copy.
    if (Connect.ScreenLeft == Connect.ScreenLeft.standaardwaarde() && parentWidget()) {
        const QRect hoofdvenster = parentWidget()->window()->geometry();
        // A main window that starts at 0 and is 1600 wide gives 799, so the dialog opens over its
        // right half.
        Connect.ScreenLeft = hoofdvenster.center().x();
        Connect.ScreenTop = hoofdvenster.top() + NsStyle::schaal(80);
    }
    zetOpPlaats(this, Connect);
    if (begin.nieuw) { // only a list wants the room
        resize(width(), layout()->totalMinimumSize().height());
        // Brings the cells up to date with the new size before their width is read.
        layout()->activate();
        ui->LblSoort->setMinimumWidth(ui->indelingNieuwVelden->cellRect(0, 0).width()); // in line with the fields above
    }
}

void TFrmKoppelen::FormHide()
{
    // The dialog was shrunk for a new person. Restoring the height first keeps that small size
    // from being remembered for the list.
    if (begin.nieuw)
        resize(width(), Connect.ScreenHeight);
    onthoudPlaats(this, Connect);
}
