// What the controls of the settings dialog do when the user works with them.
#include "nsInstellingen.h"
#include "nsKwistelFolder.h"
#include "nsProgrammaInstellingen.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/nsTekst.h"
#include "platform/tIniFile.h"
#include "platform/vensters/cursors.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/veilig.h"
#include "sDlgInstellingen.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "services/vensters/kiesMap.h"
#include "services/vensters/nsStyle.h"
#include "settings/nsMyHeritage.h"
#include "settings/sDlgVraag.h"
#include "settings/vensters/kiesKleur.h"
#include "settings/websites.h"
#include "storage/nsDeelbestanden.h"
#include "ui_sDlgInstellingen.h"
#include <QFileDialog>
#include <QPainter>
#include <QScopedValueRollback>
#include <QUrlQuery>

using namespace Qt::StringLiterals;

namespace
{
// Asks for the keys at the moment of the call, because the toggled signal that leads here carries
// no key state.
bool shift()
{
    return buitenwereld().toetsen() & Qt::ShiftModifier;
}
} // namespace

// Builds the table that bindGroepen walks through. In a group, `klik` holds the boxes that react
// and `mee` the boxes that take over the new state under Shift; mostly they are the same list.
// `afhankelijk` runs after a click with or without Shift, and is null where no control has to be
// greyed.
std::vector<TDlgInstellingen::Groep> TDlgInstellingen::groepen() const
{
    // The same four marks come back in three groups, so that a Shift-click stays within the tabs,
    // the lists or the persons.
    const std::vector<QCheckBox*> tabs = {ui->ChkAanduidingNotitieTab, ui->ChkAanduidingBestandTab,
                                          ui->ChkAanduidingFeitenTab, ui->ChkAanduidingTodoTab};
    const std::vector<QCheckBox*> lijsten = {ui->ChkAanduidingNotitieLijst, ui->ChkAanduidingBestandLijst,
                                             ui->ChkAanduidingFeitenLijst, ui->ChkAanduidingTodoLijst};
    const std::vector<QCheckBox*> personen = {ui->ChkAanduidingNotitiePersoon, ui->ChkAanduidingBestandPersoon,
                                              ui->ChkAanduidingFeitenPersoon, ui->ChkAanduidingTodoPersoon};

    const std::vector<QCheckBox*> hoofdvenster = {ui->ChkHint,         ui->ChkDtbVast,      ui->ChkVisPersonenlijst,
                                                  ui->ChkZekerheid,    ui->ChkGeslacht,     ui->ChkVisLeeftijd,
                                                  ui->ChkVisMateriaal, ui->ChkVisThumbnail, ui->ChkVisNotitie,
                                                  ui->ChkAutoTab,      ui->ChkVerwantGraad};
    const std::vector<QCheckBox*> online = {ui->ChkTabOnlineInformatie, ui->ChkStamboomNederland, ui->ChkVusko};
    // Here the two lists differ. ChkVisBronnenlijst leads but never follows: clicked with Shift it
    // sets the others, yet no other box sets it. The three online boxes follow but don't lead, as
    // a click on them belongs to their own group below. So 12 boxes react and 14 follow.
    std::vector<QCheckBox*> hoofdvensterKlik = hoofdvenster, hoofdvensterMee = hoofdvenster;
    hoofdvensterKlik.push_back(ui->ChkVisBronnenlijst);
    hoofdvensterMee.insert(hoofdvensterMee.end(), online.begin(), online.end());

    // ChkFotoSingle and ChkPREFPHOTPART belong to the list although zetAfhankelijkTekst can grey
    // them: a Shift-click that ticks everything ticks ChkKFoto as well, and that enables them
    // afterwards.
    const std::vector<QCheckBox*> rapporttekst = {ui->chkSecret,
                                                  ui->ChkKNotPersoon,
                                                  ui->ChkKNotGeboorte,
                                                  ui->ChkKNotHuwelijk,
                                                  ui->ChkKNotOverlijden,
                                                  ui->ChkNotDiversen,
                                                  ui->ChkKBron,
                                                  ui->ChkKFoto,
                                                  ui->ChkReligie,
                                                  ui->ChkFunctie,
                                                  ui->ChkKAdres,
                                                  ui->ChkKBeroep,
                                                  ui->ChkKOverig,
                                                  ui->ChkKGetuigen,
                                                  ui->ChkKKinderen,
                                                  ui->ChkLeeftijdsoverzicht,
                                                  ui->ChkOpleiding,
                                                  ui->ChkOnderscheiding,
                                                  ui->ChkHeerlijkheid,
                                                  ui->ChkPredikaat,
                                                  ui->ChkTitel,
                                                  ui->ChkVermelding,
                                                  ui->ChkFotoSingle,
                                                  ui->ChkPREFPHOTPART,
                                                  ui->chkOvl};

    const std::vector<QCheckBox*> gedcomKlik = {ui->ChkGedcomFeitAdres,
                                                ui->ChkGedcomFeitBeroep,
                                                ui->ChkGedcomFeitFunctie,
                                                ui->ChkGedcomFeitHeerlijkheid,
                                                ui->ChkGedcomFeitOnderscheiding,
                                                ui->ChkGedcomFeitOpleiding,
                                                ui->ChkGedcomFeitPredikaat,
                                                ui->ChkGedcomFeitReligie,
                                                ui->ChkGedcomFeitTitel,
                                                ui->ChkGedcomFeitVermelding,
                                                ui->ChkGedcomFeitOverig,
                                                ui->ChkGedcomBeveiligdeTekst,
                                                ui->ChkGedcomBron,
                                                ui->ChkGedcomCode,
                                                ui->ChkGedcomGetuigen,
                                                ui->ChkGedcomMateriaal,
                                                ui->ChkGedcomNotitieDiversen,
                                                ui->ChkGedcomNotitieGeboorte,
                                                ui->ChkGedcomNotitieOverlijden,
                                                ui->ChkGedcomNotitiePersoon,
                                                ui->ChkGedcomNotitieRelatie,
                                                ui->ChkGedcomUitbreidingen,
                                                ui->ChkGedcomVoorvoegselApart,
                                                ui->_PREFGEDCONEPHOT,
                                                ui->_PREFGEDCPHOTPRIV,
                                                ui->_PREFGEDCPHOTCOPY};
    // ChkGedcomBeveiligdeTekstZonderMarkering only follows: a click on it, even with Shift, leaves
    // the other boxes of the group alone.
    std::vector<QCheckBox*> gedcomMee = gedcomKlik;
    gedcomMee.push_back(ui->ChkGedcomBeveiligdeTekstZonderMarkering);

    return {
        {tabs, tabs, nullptr},
        {lijsten, lijsten, nullptr},
        {personen, personen, nullptr},
        {hoofdvensterKlik, hoofdvensterMee, nullptr},
        {rapporttekst, rapporttekst, &TDlgInstellingen::zetAfhankelijkTekst},
        {gedcomKlik, gedcomMee, &TDlgInstellingen::zetAfhankelijkGedcom},
        {online, online, &TDlgInstellingen::zetAfhankelijkOnline},
    };
}

// Called once, from the constructor; a second call would connect each box twice.
void TDlgInstellingen::bindGroepen()
{
    for (const Groep& groep : groepen())
        for (QCheckBox* vak : groep.klik) {
            vak->setCursor(cursorRechterknop());
            // The lambda takes a copy of the group, since the list from groepen() is gone after
            // the loop. toggled also comes when code sets a box, and klikInGroep has to reckon
            // with that.
            connect(vak, &QCheckBox::toggled, this, veilig("group", [this, groep, vak] { klikInGroep(groep, vak); }));
        }
}

// Handles one changed box: under Shift it passes the state on to the followers, and then it brings
// the enabled controls up to date once, on the final state.
void TDlgInstellingen::klikInGroep(const Groep& groep, const QCheckBox* vak)
{
    // Each setChecked below sends toggled and so comes back here. Without this test every follower
    // would, with Shift still down, start a round of its own.
    if (bezigMetBijwerken)
        return;
    // Puts the flag back on leaving, also when an exception passes; a flag left standing would
    // make all groups deaf to clicks.
    const QScopedValueRollback bezig(bezigMetBijwerken, true);
    // Example: ChkAanduidingNotitieTab is switched on with Shift, and the other three boxes of
    // `tabs` go on too. The clicked box is usually in the list itself, but already has the state
    // and so sends nothing.
    if (shift())
        for (QCheckBox* ander : groep.mee)
            ander->setChecked(vak->isChecked());
    if (groep.afhankelijk)
        (this->*groep.afhankelijk)();
}

// Greys what has no meaning without its main box. Only the enabled state changes: a greyed box
// keeps its tick and a greyed field its text, so they are there again when the main box goes back
// on.
void TDlgInstellingen::zetAfhankelijkTekst()
{
    for (QWidget* control : std::initializer_list<QWidget*>{ui->ChkFotoSingle, ui->ChkPREFPHOTPART})
        control->setEnabled(ui->ChkKFoto->isChecked());
    for (QWidget* control :
         std::initializer_list<QWidget*>{ui->edtOvlLeeftijd, ui->edtOvlTekst, ui->lblOvl1, ui->lblOvl2, ui->lblOvl3})
        control->setEnabled(ui->chkOvl->isChecked());
}

// Two separate dependencies: the box without marking hangs on ChkGedcomBeveiligdeTekst, the three
// photo boxes on ChkGedcomMateriaal. Greying doesn't stop setChecked, so a Shift-click changes
// greyed followers as well.
void TDlgInstellingen::zetAfhankelijkGedcom()
{
    ui->ChkGedcomBeveiligdeTekstZonderMarkering->setEnabled(ui->ChkGedcomBeveiligdeTekst->isChecked());
    for (QWidget* control : {ui->_PREFGEDCONEPHOT, ui->_PREFGEDCPHOTPRIV, ui->_PREFGEDCPHOTCOPY})
        control->setEnabled(ui->ChkGedcomMateriaal->isChecked());
}

// Works in two steps: ChkTabOnlineInformatie opens ChkStamboomNederland and ChkVusko, and the rest
// needs ChkVusko as well. If ChkVusko is still ticked while ChkTabOnlineInformatie is off, the
// rest stays grey, which is why both are tested.
void TDlgInstellingen::zetAfhankelijkOnline()
{
    const bool online = ui->ChkTabOnlineInformatie->isChecked();
    ui->ChkStamboomNederland->setEnabled(online);
    ui->ChkVusko->setEnabled(online);
    for (QWidget* control :
         std::initializer_list<QWidget*>{ui->ChkMatchPending, ui->ChkMatchConfirmed, ui->ChkMatchRejected,
                                         ui->CmbMatchtype, ui->TBMinimalmatchconfidence, ui->ChkOffline,
                                         ui->MHErrorcode, ui->ButVuskoDefault, ui->ChkCallMMAPIFromKwistel})
        control->setEnabled(online && ui->ChkVusko->isChecked());
}

// The other way round from the methods above: a tick in ChkSimuleerProductieversie greys the four
// test options.
void TDlgInstellingen::zetAfhankelijkTest()
{
    for (QWidget* control : {ui->ChkSimuleerXP, ui->ChkCodeSite, ui->ChkMyHeritageMonitor, ui->ChkBestandOCR})
        control->setEnabled(!ui->ChkSimuleerProductieversie->isChecked());
}

// Three independent pairs of a box and its field. They are in no group, so bindKnoppen connects
// their boxes here directly; one method sets all three, whichever box changed.
void TDlgInstellingen::zetAfhankelijkOverig()
{
    ui->KGeslachten->setEnabled(ui->ChkKAantal->isChecked());
    ui->EdtCopyMax->setEnabled(ui->ChkCopyAfsluiten->isChecked());
    ui->edtAanduiding->setEnabled(ui->chkPrivacyAanduiding->isChecked());
}

// Shows the special cursor on these boxes only while PreferencesScreenMain.ShowHint is on. It
// reads the preference and not the ChkHint box, so a tick that is not stored yet has no effect
// here. bindGroepen gives the cursor to its boxes without asking, so this must run after it to
// have the last word.
void TDlgInstellingen::zetCursors()
{
    for (QCheckBox* vak : {ui->ChkHint,
                           ui->ChkDtbVast,
                           ui->ChkZekerheid,
                           ui->ChkGeslacht,
                           ui->ChkAanduidingNotitieTab,
                           ui->ChkAanduidingBestandTab,
                           ui->ChkAanduidingFeitenTab,
                           ui->ChkAanduidingTodoTab,
                           ui->ChkAanduidingNotitieLijst,
                           ui->ChkAanduidingBestandLijst,
                           ui->ChkAanduidingFeitenLijst,
                           ui->ChkAanduidingTodoLijst,
                           ui->ChkAanduidingNotitiePersoon,
                           ui->ChkAanduidingBestandPersoon,
                           ui->ChkAanduidingFeitenPersoon,
                           ui->ChkAanduidingTodoPersoon,
                           ui->ChkKNotPersoon,
                           ui->ChkKNotGeboorte,
                           ui->ChkKNotHuwelijk,
                           ui->ChkKNotOverlijden,
                           ui->ChkKBron,
                           ui->ChkKFoto,
                           ui->ChkReligie,
                           ui->ChkKAdres,
                           ui->ChkKBeroep,
                           ui->ChkKOverig,
                           ui->ChkKGetuigen,
                           ui->ChkKCode,
                           ui->ChkKKinderen,
                           ui->ChkKIndex})
        if (PreferencesScreenMain.ShowHint)
            vak->setCursor(cursorRechterknop());
        else
            vak->unsetCursor();
}

// Connects everything outside the groups, from the tables of controls where there is one. Labels
// and address fields have no clicked signal; they get a handler in opKlik, which eventFilter looks
// up.
void TDlgInstellingen::bindKnoppen()
{
    const auto klik = [this](QAbstractButton* knop, const char* naam, auto functie) {
        connect(knop, &QAbstractButton::clicked, this, veilig(naam, functie));
    };
    // Unlike clicked in the helper above, toggled also comes when code changes the box, so the
    // greying follows a setChecked just as well as a click.
    const auto wissel = [this](QAbstractButton* vak, const char* naam, void (TDlgInstellingen::*functie)()) {
        connect(vak, &QAbstractButton::toggled, this, veilig(naam, [this, functie] { (this->*functie)(); }));
    };
    // The button pointer is copied into the lambda: `paar` refers to a list that is gone after the
    // loop, while the button stays as long as the dialog.
    for (const Kleurknop& paar : kleurknoppen())
        klik(paar.knop, "color", [this, knop = paar.knop] { kiesKleur(knop); });
    for (const Map& paar : mappen()) {
        paar.knop->setIcon(pictogram("map"));
        // The text of the field goes in as `map`, and the field takes over the result only if
        // kiesMap answers true; otherwise it keeps what it had.
        klik(paar.knop, "folder", [this, veld = paar.veld] {
            QString map = veld->text();
            if (NsBestand::kiesMap(this, map))
                veld->setText(map);
        });
    }
    for (const Sjabloon& paar : sjablonen()) {
        paar.knop->setIcon(pictogram("map"));
        klik(paar.knop, "template", [this, veld = paar.veld] { kiesSjabloon(veld); });
    }
    klik(ui->ButStandaard, "ButStandaardClick", [this] { standaardkleuren(); });
    klik(ui->ButPFStandaard, "ButPFStandaardClick", [this] { standaardPrivacy(); });
    klik(ui->ButVuskoDefault, "ButVuskoDefaultClick", [this] { standaardMyHeritage(); });
    klik(ui->butToonDialogen, "butToonDialogenClick", [this] { toonAlleDialogen(); });
    klik(ui->butBewaarProfiel, "butBewaarProfielClick", [this] { bewaarProfiel(); });

    wissel(ui->ChkSimuleerProductieversie, "ChkSimuleerProductieversieClick", &TDlgInstellingen::zetAfhankelijkTest);
    for (QAbstractButton* vak :
         std::initializer_list<QAbstractButton*>{ui->ChkKAantal, ui->ChkCopyAfsluiten, ui->chkPrivacyAanduiding})
        wissel(vak, "enable", &TDlgInstellingen::zetAfhankelijkOverig);
    // valueChanged comes for setValue too, so the label also follows standaardMyHeritage: from 40
    // to the standard 10 it reads \"10%\".
    connect(ui->TBMinimalmatchconfidence, &QSlider::valueChanged, this,
            [this](int waarde) { ui->LblMinimaleBetrouwbaarheid->setText(QString::number(waarde) + u'%'); });

    // A colour can also be chosen by the name beside its button.
    const std::pair<QLabel*, QPushButton*> namen[] = {
        {ui->LblColActief, ui->ButActief},         {ui->LblColVoorouders, ui->ButVoorouders},
        {ui->LblColReferentie, ui->ButReferentie}, {ui->LblColNageslacht, ui->ButNageslacht},
        {ui->LblSelBack, ui->ButSelBack},          {ui->LblSelFront, ui->ButSelFront},
        {ui->LblColInput, ui->ButColInput},        {ui->LblColEdit, ui->ButColEdit}};
    // `knop` is named anew in the capture, because a structured binding can't be captured as such
    // before C++20.
    for (const auto& [naam, knop] : namen)
        opKlik[naam] = [this, knop = knop] { kiesKleur(knop); };
    opKlik[ui->LblLearnAboutMH] = [this] { toonPrivacypagina(); };
    // A plain click in these fields must go on placing the text cursor, so zoekAdresOpKaart does
    // nothing unless Alt is held.
    for (QLineEdit* veld : {ui->edtStraat, ui->edtPostcode, ui->edtPlaats, ui->edtProvincie, ui->edtLand})
        opKlik[veld] = [this] { zoekAdresOpKaart(); };
    // Has to stay last: only objects already in opKlik get the filter, and a handler added after
    // this loop would not be called.
    for (auto it = opKlik.cbegin(); it != opKlik.cend(); ++it)
        it.key()->installEventFilter(this);
}

// Sees the events of PageMain and of the objects in opKlik before they do. It acts on them but
// doesn't swallow them itself: each event goes on to the base class, whose answer decides whether
// the control still gets it.
bool TDlgInstellingen::eventFilter(QObject* object, QEvent* gebeurtenis)
{
    // Waits for the release of the button, as a normal click does. opKlik.value gives a copy of
    // the handler, which stays whole while it runs.
    if (gebeurtenis->type() == QEvent::MouseButtonRelease && opKlik.contains(object))
        voerVeiligUit("click", opKlik.value(object));
    if (gebeurtenis->type() == QEvent::LayoutRequest && object == ui->PageMain)
        pasPaneelAan(); // another language has other widths
    return ClsVensterbasis::eventFilter(object, gebeurtenis);
}

// Guards the numeric fields in two ways: alleenCijfers looks at every edit, focusVerplaatst at
// leaving a field empty.
void TDlgInstellingen::bindGetalvelden()
{
    // textEdited comes for typing and pasting but not for setText, so putting back the old text in
    // alleenCijfers doesn't call it again. MHErrorcode is left out of the digit check, though it
    // still may not be left empty.
    for (const Getalveld& paar : getalvelden())
        if (paar.veld != ui->MHErrorcode)
            connect(paar.veld, &QLineEdit::textEdited, this,
                    veilig("edtAlleenNumeriekeWaardeChange", [this, veld = paar.veld] { alleenCijfers(veld); }));
    // One connection to the application serves all the fields. Because that object outlives the
    // dialog, the destructor has to undo it.
    connect(qApp, &QApplication::focusChanged, this,
            veilig("edtAlleenNumeriekeWaarde", [this](QWidget* oud, QWidget* nieuw) { focusVerplaatst(oud, nieuw); }));
}

// Only from one control of this window to another: a message box or another program takes the focus for a while.
void TDlgInstellingen::focusVerplaatst(const QWidget* oud, QWidget* nieuw)
{
    // Qt passes a null pointer when the focus leaves the program or comes back to it, so both
    // pointers are tested before their window is asked for.
    if (!oud || !nieuw || oud->window() != this || nieuw->window() != this)
        return;
    for (const Getalveld& paar : getalvelden()) {
        // Cancel is let through, since the input is dropped then anyway. The message is queued
        // until Qt has finished this change of focus; shown at once, it would move the focus again
        // in the middle of it.
        if (paar.veld == oud && paar.veld->text().isEmpty() && nieuw != ui->ButCancel)
            QMetaObject::invokeMethod(this,
                                      veilig("edtAlleenNumeriekeWaardeExit",
                                             [this, veld = paar.veld, tekst = vorigeTekst] {
                                                 // By now vorigeTekst belongs to the field just
                                                 // entered. Example: a field with 75 is emptied and
                                                 // the user goes to one with 100; vorigeTekst becomes
                                                 // \"100\", but the copy taken on leaving still says
                                                 // \"75\", and that is what magNietLeeg must put
                                                 // back.
                                                 vorigeTekst = tekst;
                                                 magNietLeeg(veld);
                                             }),
                                      Qt::QueuedConnection);
    }
    // Stands after the loop, which still needs the text of the field that was left. When the focus
    // goes to something other than a line edit, such as a button, the old text stays.
    if (auto* veld = qobject_cast<QLineEdit*>(nieuw))
        vorigeTekst = veld->text();
}

// Refuses an edit that brings in anything but digits, whether typed or pasted.
void TDlgInstellingen::alleenCijfers(QLineEdit* veld)
{
    const QString tekst = veld->text();
    // An empty text passes here, as all_of is true for nothing; otherwise a number couldn't be
    // wiped before typing another. Emptiness is judged on leaving the field and on OK.
    if (std::all_of(tekst.begin(), tekst.end(), NsTekst::isCijfer))
        return;
    // Goes back to the text the field had on entering, not to that before the last key: 75 made
    // into 758 and then 758x becomes 75 again.
    veld->setText(vorigeTekst);
    toonFout(u"Dit veld mag alleen cijfers bevatten."_s);
}

// Puts the remembered text back before the message, so the field is already filled while the
// message stands there. The focus comes last, because the message box takes it away.
void TDlgInstellingen::magNietLeeg(QLineEdit* veld)
{
    veld->setText(vorigeTekst);
    toonFout(u"Dit veld mag niet leeg zijn."_s);
    veld->setFocus();
}

// Lets the user pick an existing template and writes its full path in the field; after Cancel the
// field keeps its text.
void TDlgInstellingen::kiesSjabloon(QLineEdit* veld)
{
    QFileDialog dialoog(this);
    dialoog.setFileMode(QFileDialog::ExistingFile);
    dialoog.setDirectory(NsKwistelFolder::geefSjablonenFolder());
    dialoog.setNameFilters({ClsVertaler::vertaal(u"Kwistel sjabloon"_s) + u" (*.ksj)"_s,
                            ClsVertaler::vertaal(u"Alle bestanden"_s) + u" (*)"_s});
    dialoog.setDefaultSuffix(u"ksj"_s);
    // Comes after setDirectory, so that a full path already in the field wins over the template
    // folder as starting point.
    dialoog.selectFile(veld->text());
    if (dialoog.exec() == QDialog::Accepted)
        veld->setText(dialoog.selectedFiles().value(0));
}

// Starts from the colour in werkkleuren, so a second choice goes on from the first, even though
// that is not stored yet. Nothing changes when no colour comes back.
void TDlgInstellingen::kiesKleur(QPushButton* knop)
{
    // The leading :: is needed to reach the free function; without it the name would find this
    // method itself.
    if (const std::optional<TColor> kleur = ::kiesKleur(this, werkkleuren.value(knop)))
        toonKleur(knop, *kleur);
}

// Records the colour and draws it on the button in one go. kiesKleur and standaardkleuren both use
// it, so that button and werkkleuren keep showing the same colour.
void TDlgInstellingen::toonKleur(QPushButton* knop, TColor kleur)
{
    werkkleuren[knop] = kleur;
    // A patch beside the word: a word in a light colour can't be read.
    const int hoogte = NsStyle::schaal(12);
    // With a height of 12 the picture is 30 by 12: a patch of 24 by 12 and 6 transparent pixels.
    QPixmap vlak(2 * hoogte + hoogte / 2, hoogte); // with some air before the word
    vlak.fill(Qt::transparent);
    QPainter schilder(&vlak);
    schilder.setPen(Kleur::veldlijn);
    schilder.setBrush(naarQColor(kleur));
    // The pen draws its line one pixel beyond the given width and height, hence the -1 on both;
    // without it the right and bottom edge would fall outside the patch.
    schilder.drawRect(0, 0, 2 * hoogte - 1, vlak.height() - 1);
    // The painter must let go of the pixmap before the icon takes it over.
    schilder.end();
    // Without this the button would shrink the picture to its standard icon size.
    knop->setIconSize(vlak.size());
    knop->setIcon(vlak);
}

// Sets the eight colours on the buttons and in werkkleuren only, not in the preferences, so Cancel
// still drops them.
void TDlgInstellingen::standaardkleuren()
{
    const std::pair<QPushButton*, TColor> kleuren[] = {{ui->ButActief, 0x000000},     {ui->ButVoorouders, 0x77003C},
                                                       {ui->ButReferentie, 0x0000FF}, {ui->ButNageslacht, 0x008000},
                                                       {ui->ButSelBack, 0xE8E8E8},    {ui->ButSelFront, 0xD3D9DC},
                                                       {ui->ButColInput, 0xF0FBFF},   {ui->ButColEdit, clWindow}};
    for (const auto& [knop, kleur] : kleuren)
        toonKleur(knop, kleur);
    ui->chkLijst->setChecked(false);
}

// Fills in the fields on screen; nothing is stored yet. The text of edtAanduiding is translated
// now, so it comes in the language in use at this moment.
void TDlgInstellingen::standaardPrivacy()
{
    ui->edtPrivacyOverlijden->setText(u"0"_s);
    ui->edtPrivacyRelatie->setText(u"75"_s);
    ui->edtPrivacyGeboorte->setText(u"100"_s);
    ui->chkPrivacy->setChecked(true);
    ui->chkPrivacyAll->setChecked(false);
    ui->chkPrivacyNiets->setChecked(true);
    ui->edtAanduiding->setText(ClsVertaler::vertaal(u"Niet publiceren"_s));
}

void TDlgInstellingen::standaardMyHeritage()
{
    // Makes both boxes available but leaves their ticks alone: the button resets the choice of
    // matches, not whether the service is in use.
    ui->ChkTabOnlineInformatie->setEnabled(true);
    ui->ChkVusko->setEnabled(true);
    // Index 0 is the line for all matches, which FormShow puts first in the list; another order
    // there would change this standard.
    ui->CmbMatchtype->setCurrentIndex(0);
    ui->ChkMatchConfirmed->setChecked(false);
    ui->ChkMatchPending->setChecked(true);
    ui->ChkMatchRejected->setChecked(false);
    ui->TBMinimalmatchconfidence->setValue(10);
}

// Doesn't wait for OK, unlike the fields around it: the section with the remembered answers leaves
// the profile file at once, and Cancel doesn't bring it back.
void TDlgInstellingen::toonAlleDialogen()
{
    TIniFile profiel(NsProgrammaSettings::profielpad());
    profiel.EraseSection(u"DefaultAnswer"_s);
    profiel.UpdateFile();
    NsProgrammaSettings::Main.ShowAutoUpdate = 0;
    // Shows that it is done; FormShow enables the button again the next time.
    ui->butToonDialogen->setEnabled(false);
}
// Writes no profile itself. It settles the file name in programmaIniNaam and closes the dialog as
// if OK was pressed, so that the caller goes on with storing under that name.
void TDlgInstellingen::bewaarProfiel()
{
    // Checked before the name is asked, so the user doesn't choose a name for settings that can't
    // be stored. FormClose checks once more when the dialog closes with mrOk.
    if (!magOpslaan())
        return;
    TDlgVraagInvoer invoer(this, false, u"Profielnaam"_s, u"Als profiel opslaan"_s);
    if (invoer.ShowModal() != mrOk || invoer.antwoord().isEmpty())
        return;
    const QString naam = invoer.antwoord();
    // Under the name that the file has: "kwistel" is the standard profile as well.
    const QString bestand = Bestandssysteem::zoekBestand(NsKwistelFolder::geefProgrammaFolder() + naam + u".ini"_s);
    // The question about overwriting comes only for a file that exists, and not at all when
    // weigerOpenStamboom has refused already.
    if (NsBestand::weigerOpenStamboom(bestand) ||
        (Bestandssysteem::bestaat(bestand) && !vraagJaNee(u"Profiel bestaat al. Overschrijven?"_s)))
        return;
    // A profile lies in the program folder itself, whatever the system takes for a separator.
    if (std::any_of(naam.begin(), naam.end(), [](QChar c) { return u"/\\:*?'<>|\""_s.contains(c); })) {
        // A name such as \"oud:nieuw\" ends here; programmaIniNaam is still untouched and the
        // dialog stays open.
        toonFout(u"De opgegeven tekst bevat een ongeldig teken"_s);
        return;
    }
    // Must be set before the closing, because the caller continues as soon as the dialog is gone.
    programmaIniNaam = NsBestand::bestandsnaamUitPad(bestand);
    zetModaalResultaat(mrOk);
}

void TDlgInstellingen::toonPrivacypagina() const
{
    QUrlQuery vraag;
    vraag.addQueryItem(u"partner"_s, NsMyHeritage::partnerSleutel());
    vraag.addQueryItem(u"lang"_s, NsMyHeritage::geefMyHeritageTaalcode());
    // An address in the settings goes before the built-in one. It must end without a slash, as the
    // path added below brings its own.
    const QString ingesteld = NsProgrammaSettings::WebAddress.MyHeritage;
    QUrl adres((ingesteld.isEmpty() ? u"https://www.myheritage.com"_s : ingesteld) +
               u"/FP/Company/matches-for-partners-privacy-policy.php"_s);
    adres.setQuery(vraag);
    buitenwereld().open(adres);
}

// Looks up the address on the map as it stands in the fields now, stored or not.
void TDlgInstellingen::zoekAdresOpKaart() const
{
    if (!(buitenwereld().toetsen() & Qt::AltModifier))
        return;
    QStringList delen;
    for (const QLineEdit* veld : {ui->edtStraat, ui->edtPostcode, ui->edtPlaats, ui->edtProvincie, ui->edtLand})
        delen << veld->text();
    // Joined without a separator for this test: five empty fields joined with spaces would give
    // four spaces, which is not empty, and the map would be asked for nothing.
    if (!delen.join(QString()).isEmpty())
        zoekPlaatsOpKaart(delen.join(u' '));
}
