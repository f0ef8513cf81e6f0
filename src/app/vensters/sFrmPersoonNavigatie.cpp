/*
 * Moves the main window from one person to another and keeps the back and forward stacks that go
 * with it. Buttons, menu commands, keys and menu items reach their person through gaNaarPersoon,
 * which may refuse; otherwise it puts a new model in the shared huidigePersoon and rebuilds the
 * window from it. vorigePersonen and volgendePersonen have their newest entry at the back: an
 * ordinary move pushes on the first and clears the second, while back and forward shift persons
 * between them. Since a move replaces the model, a reference into its family lists must not be
 * used afterwards.
 */
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/nsEigenschappen.h"
#include "database/nsLijstHelper.h"
#include "database/records/clsDataHistorie.h"
#include "database/records/itemsoorten.h"
#include "lists/sCmpPersonenlijst.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/buitenwereld.h"
#include "platform/uitzondering.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "services/nsKwistel.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/websites.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "storage/nsDeelbestanden.h"
#include "ui_sFrmPersoon.h"
#include <QPrintDialog>
#include <QPrinter>
#include <QtWidgets>

using namespace Qt::StringLiterals;

void TFrmPersoon::gaNaarPersoon(std::uint32_t id, bool vastleggen)
{
    // While houdtVast() says so, the user stays at the present person: another id is dropped, and
    // the window and the list are put back. A call with the same id still goes on, which makes it
    // usable as a reload.
    if (houdtVast() && huidigePersoon->persoonId != id) {
        vensterOpbouwen(); // the lists point at the present person again
        personenlijst->laadLijst(huidigePersoon->persoonId);
        return;
    }
    if (!Database)
        return;
    // Only a real move away from a person is recorded; id 0 and a reload of the same person leave
    // both stacks alone. A new move empties the forward stack, since that led on from a place the
    // user has now left.
    if (vastleggen && huidigePersoon && huidigePersoon->persoonId != 0 && huidigePersoon->persoonId != id) {
        volgendePersonen.clear();
        vorigePersonen.push_back(huidigePersoon->persoonId);
    }
    // This destroys the old model with its lists of parents, partners and children. The id came in
    // by value, so it stays valid even when the caller read it from one of those lists.
    huidigePersoon = std::make_unique<ClsPersoonHoofdvenster>(id);
    vensterOpbouwen();
}

void TFrmPersoon::vergeetInHistorie(std::uint32_t id)
{
    // std::erase removes every occurrence, as a person who was visited twice can be in a stack
    // twice. The menu status follows because a stack may have become empty.
    std::erase(vorigePersonen, id);
    std::erase(volgendePersonen, id);
    menuStatusBijwerken();
}

// ---- back and forward

namespace
{
// Takes the top of one stack and leaves the present person on the other; 0 when there is nobody to go to.
std::uint32_t wissel(std::vector<std::uint32_t>& van, std::vector<std::uint32_t>& naar)
{
    // With 1 and 2 behind, 3 on screen and nobody ahead, going back returns 2 and leaves 1 behind
    // and 3 ahead. Both stacks have changed by then, so the caller has to go to the returned
    // person.
    if (van.empty() || !huidigePersoon)
        return 0;
    const std::uint32_t id = van.back();
    van.pop_back();
    naar.push_back(huidigePersoon->persoonId);
    return id;
}

// Adds the moments at which the change history saw the person change to the note.
void toonWijzigingen(std::uint32_t persoonId, QPlainTextEdit* notitie)
{
    std::vector<ClsDataHistorie> wijzigingen;
    Database->historie.zoekHistorie(persoonId, itemPersoon, wijzigingen);
    notitie->setFocus(); // where the user goes on, and from where it is stored
    for (const ClsDataHistorie& wijziging : wijzigingen)
        notitie->appendPlainText(wijziging.tijdstipTekst());
}

void drukVensterAf(TFrmPersoon& venster)
{
    QPrinter printer;
    QPrintDialog PrintDialog(&printer, &venster);
    // Besides a cancelled dialog, a true answer about the chosen output file ends the job here,
    // before begin() could open that file for writing.
    if (PrintDialog.exec() != QDialog::Accepted || NsBestand::weigerOpenStamboom(printer.outputFileName()))
        return;
    const QPixmap beeld = venster.grab();
    QPainter schilder;
    if (!schilder.begin(&printer))
        throw Exception(u"Het venster kan niet worden afgedrukt."_s);
    const QRect blad = schilder.viewport();
    // The picture fills the page as far as its proportions allow: 1000 by 800 on a page of 2000 by
    // 3000 becomes 2000 by 1600, starting at the top left. A small window is thus enlarged.
    const QSize maat = beeld.size().scaled(blad.size(), Qt::KeepAspectRatio);
    schilder.drawPixmap(QRect(blad.topLeft(), maat), beeld);
}
} // namespace

void TFrmPersoon::ButPrevClick()
{
    // Asked before wissel, although gaNaarPersoon asks again: a refusal after the swap would leave
    // stacks that no longer fit the person on screen.
    if (houdtVast())
        return;
    // The swap has already done the bookkeeping. With true, gaNaarPersoon would clear the forward
    // stack that was just filled and push the present person on the back stack again.
    if (const std::uint32_t id = wissel(vorigePersonen, volgendePersonen))
        gaNaarPersoon(id, false);
}

void TFrmPersoon::ButNextClick()
{
    if (houdtVast())
        return;
    if (const std::uint32_t id = wissel(volgendePersonen, vorigePersonen))
        gaNaarPersoon(id, false);
}

void TFrmPersoon::gaNaarBuurman(int stap)
{
    if (!Database || !huidigePersoon)
        return;
    const int positie = Database->positieInPersonenlijst(huidigePersoon->persoonId);
    // The first test is needed apart from the second: a position of -1 plus step 1 gives 0 and
    // would jump to the first person. At either end of the list nothing happens; in a list of 10,
    // position 9 plus 1 is 10 and falls outside.
    if (positie >= 0 && positie + stap >= 0 && positie + stap < Database->personenlijst.aantal())
        gaNaarPersoon(Database->personenlijst[static_cast<std::uint32_t>(positie + stap)]->idGet());
}

// ---- persons in a menu

// One item for each person: "zoon Pieter Berg, 1876". Choosing it goes there. Sex -1: everybody.
void TFrmPersoon::vulPersonenmenu(QMenu* menu, const ClsPersoonKoppelingen& personen, int geslacht) const
{
    // The menu is filled anew each time, so the items of an earlier person have to go first. The
    // caller makes sure that there is a current person.
    menu->clear();
    for (const ClsPersoonKoppeling& ingang : personen) {
        if (geslacht >= 0 && int(ingang.persoon.geslachtGet()) != geslacht)
            continue;
        // The family list is recognised by its address, not by its contents. Pass the model's own
        // gezin by reference; a copy would get the words of the other branch.
        const QString woord = &personen == &huidigePersoon->gezin
                                  ? Database->geefVerwantschapswoord(huidigePersoon->persoon, ingang.persoon,
                                                                     NsLijstHelper::gezin, {}, false, true)
                                  : ingang.verwantschapswoord(1, true);
        QAction* keuze = voegPersoonToe(menu, ingang.persoon);
        if (!woord.isEmpty())
            keuze->setText(woord + u' ' + keuze->text());
    }
}

QAction* TFrmPersoon::voegPersoonToe(QMenu* menu, const ClsPersoon& persoon) const
{
    // The item keeps the number and not the person, because the reference may point into the model
    // that the move replaces, or to a local copy that is gone before the choice is handled.
    const std::uint32_t id = persoon.idGet();
    QAction* keuze = menu->addAction(alsBijschrift(Database->geefPersoonOmschrijving(persoon, false, false)));
    connect(keuze, &QAction::triggered, this,
            veilig("TFrmPersoon::MitTabPersoon1Click", [id] { FrmPersoon->gaNaarPersoon(id); }));
    return keuze;
}

// ---- the history as a menu, on the status bar

void TFrmPersoon::pupReferentiePopup(const QPoint& plaats)
{
    if (!Database || !huidigePersoon)
        return;
    QMenu pupReferentie(this);
    // A person can be in both stacks, more than once, and be the reference person as well; only
    // the first occurrence gets an item. Numbers for which the database gives a person with id 0
    // are left out.
    QSet<std::uint32_t> gehad;
    const auto voegToe = [&](std::uint32_t id) {
        const ClsPersoon persoon = Database->geefPersoon(id);
        if (persoon.idGet() == 0 || gehad.contains(id))
            return false;
        gehad.insert(id);
        QAction* keuze = voegPersoonToe(&pupReferentie, persoon);
        // Only the present person gets a check mark; the other items are not checkable, so
        // choosing one does not tick it.
        keuze->setCheckable(id == huidigePersoon->persoonId);
        keuze->setChecked(id == huidigePersoon->persoonId);
        return true;
    };
    if (voegToe(static_cast<std::uint32_t>(NsEigenschappen::waarden.Reference)))
        pupReferentie.addSeparator();
    // Who comes next when going forward, then who was left last.
    std::vector<std::uint32_t> historie(volgendePersonen.rbegin(), volgendePersonen.rend());
    // Both stacks are read from the back, where the nearest person is. With 8, 7 ahead and 1, 2
    // behind the order becomes 7, 8, 2, 1.
    historie.insert(historie.end(), vorigePersonen.rbegin(), vorigePersonen.rend());
    constexpr std::size_t langsteMenu = 25;
    // The limit counts the steps in the history and not the items made, so with duplicates the
    // menu is shorter than 25 persons. The reference person comes on top of it.
    for (std::size_t i = 0; i < std::min(langsteMenu, historie.size()); ++i)
        voegToe(historie[i]);
    if (!pupReferentie.isEmpty())
        pupReferentie.exec(plaats);
}

// ---- keys

void TFrmPersoon::volgendePagina(int stap)
{
    // Store the field being edited while its page is still the current one.
    veldVastleggen();
    QTabWidget* boek = ui->PageMain;
    int pagina = boek->currentIndex();
    // Adding count() keeps the remainder from going negative: of 5 pages, page 0 with step -1
    // gives 4. Hidden and disabled pages are passed over, and coming back at the current page ends
    // the loop when there is no other to go to.
    do
        pagina = (pagina + stap + boek->count()) % boek->count();
    while (!(boek->isTabVisible(pagina) && boek->isTabEnabled(pagina)) && pagina != boek->currentIndex());
    boek->setCurrentIndex(pagina);
    betreedPagina();
}

void TFrmPersoon::PageMainChange(int pagina)
{
    ui->PageMain->setProperty("HelpContext", ui->PageMain->currentWidget()->property("HelpContext"));
    // A page change during an update is not a choice of the user: it must not overwrite the
    // remembered page or start another refresh from within the one that is running.
    if (bezigMetBijwerken)
        return menuStatusBijwerken();
    NsProgrammaSettings::MainScreen.TabCurrent = pagina;
    vensterVernieuwen();
}

// Only when the user chose the page: one that follows the field being edited leaves the cursor in that field.
void TFrmPersoon::betreedPagina()
{
    const QWidget* pagina = ui->PageMain->currentWidget();
    QWidget* veld = ui->PageMain;
    // The focus chain is a ring, so the walk ends at PageMain at the latest. The first visible,
    // enabled control on the page that accepts Tab gets the focus; without one the focus stays
    // where it is.
    do
        veld = veld->nextInFocusChain();
    while (veld != ui->PageMain && !(pagina->isAncestorOf(veld) && veld->isVisible() && veld->isEnabled() &&
                                     veld->focusPolicy() & Qt::TabFocus));
    if (veld != ui->PageMain)
        veld->setFocus(Qt::TabFocusReason);
}

void TFrmPersoon::FormKeyDown(QKeyEvent* gebeurtenis)
{
    const int toets = gebeurtenis->key();
    // Qt marks keys of the numeric keypad with a modifier of their own. Without removing it, the
    // tests on no modifiers at all would fail for the arrows there.
    const Qt::KeyboardModifiers met = gebeurtenis->modifiers() & ~Qt::KeypadModifier;
    const bool shift = met & Qt::ShiftModifier, ctrl = met & Qt::ControlModifier;
    const QWidget* veld = focusWidget();
    if (met & (Qt::AltModifier | Qt::MetaModifier)) // Alt+F4 is no F4
        return;
    if (veld && personenlijst->rooster()->viewport()->isAncestorOf(veld)) // a cell being edited has Enter and Escape
        return;
    // The menu bar keeps the focus after its menus have closed, when nothing had it before.
    if (const auto* balk = qobject_cast<const QMenuBar*>(veld); balk && balk->activeAction())
        return;
    // A number past the end of the list does nothing, though the key has been accepted by then.
    const auto gaNaar = [&](const ClsPersoonKoppelingen& personen, int nummer) {
        if (nummer < personen.aantal())
            gaNaarPersoon(personen[nummer].persoon.idGet());
    };
    const auto klik = [&](const char* naam) {
        gebeurtenis->accept();
        actie(naam)->trigger(); // nothing when it is disabled
    };

    if (ctrl && (toets == Qt::Key_Tab || toets == Qt::Key_Backtab)) {
        gebeurtenis->accept();
        // Qt reports Shift+Tab as Key_Backtab, but a plain Tab with Shift held is taken as
        // backwards too.
        volgendePagina(toets == Qt::Key_Backtab || shift ? -1 : 1);
    } else if (toets == Qt::Key_Return || toets == Qt::Key_Enter) {
        // To the next control, where Enter has no work of its own: in notes, in lists and on buttons with a text.
        if (veld && !qobject_cast<const QPlainTextEdit*>(veld) && !qobject_cast<const Rooster*>(veld) &&
            !qobject_cast<const QPushButton*>(veld)) {
            gebeurtenis->accept();
            focusNextChild();
        }
    } else if ((toets == Qt::Key_Left || toets == Qt::Key_Right) && !met) {
        // The control gets the key too.
        if (!qobject_cast<const QLineEdit*>(veld) && !qobject_cast<const QPlainTextEdit*>(veld) &&
            !qobject_cast<const QSlider*>(veld))
            actie(toets == Qt::Key_Left ? "ToonVorigGekoppeldBestand" : "ToonVolgendGekoppeldBestand")->trigger();
    } else if (toets == Qt::Key_Escape) {
        // Escape shares the command of the menu, and so its enabled state. The name must match the
        // one that bouwNavigatie registers.
        klik("ActGotoVorige");
    } else if (toets == Qt::Key_L && ctrl && onlineSchakelaar && huidigePersoon) {
        gebeurtenis->accept();
        toonWijzigingen(huidigePersoon->persoonId, findChild<QPlainTextEdit*>(u"_NOTE"_s));
    } else if (toets == Qt::Key_F12 && !met) {
        gebeurtenis->accept();
        drukVensterAf(*this);
    } else if (toets == Qt::Key_F4 && !met && huidigePersoon) {
        gebeurtenis->accept();
        zoekInGenealogiesite(findChild<QLineEdit*>(u"_SURN"_s)->text(), findChild<QLineEdit*>(u"_NAMEPREF"_s)->text());
    } else if (toets >= Qt::Key_F1 && toets <= Qt::Key_F9 && (shift || ctrl) && huidigePersoon) {
        gebeurtenis->accept();
        // F1 stands for index 0: Shift+F3 goes to the third child and Ctrl+F1 to the first
        // partner. With both modifiers down, Shift wins. F4 alone was handled above and does not
        // get here.
        gaNaar(shift ? huidigePersoon->kinderen : huidigePersoon->partners, toets - Qt::Key_F1);
    }
}

// ---- the commands

namespace
{
void ButHomeClick(TFrmPersoon& venster)
{
    // 0 means that no reference person has been chosen.
    if (const int id = NsEigenschappen::waarden.Reference)
        venster.gaNaarPersoon(static_cast<std::uint32_t>(id));
}

void ButGotoVaderClick(TFrmPersoon& venster)
{
    // Everyone who is not gsVrouw counts here, so a parent of unknown sex is found as the father.
    // Returning at once is required: the move destroys the list that this loop runs over.
    for (const ClsPersoonKoppeling& ouder : huidigePersoon->ouders)
        if (ouder.persoon.geslachtGet() != gsVrouw)
            return venster.gaNaarPersoon(ouder.persoon.idGet());
}

void ButGotoMoederClick(TFrmPersoon& venster)
{
    for (const ClsPersoonKoppeling& ouder : huidigePersoon->ouders)
        if (ouder.persoon.geslachtGet() == gsVrouw)
            return venster.gaNaarPersoon(ouder.persoon.idGet());
}

void ButGotoGezinClick(TFrmPersoon& venster) // from one to the next, round and round
{
    const ClsPersoonKoppelingen& gezin = huidigePersoon->gezin;
    // In a family of 4, 7 and 9, person 9 at index 2 leads to (2 + 1) % 3 = 0, so to 4. If the
    // present person is not in the list, nothing happens. The return matters, since gezin refers
    // to the model being replaced.
    for (int i = 0; i < gezin.aantal(); ++i)
        if (gezin[i].persoon.idGet() == huidigePersoon->persoonId)
            return venster.gaNaarPersoon(gezin[(i + 1) % gezin.aantal()].persoon.idGet());
}

void ButGotoPartnerClick(TFrmPersoon& venster)
{
    if (!huidigePersoon->partners.isLeeg())
        venster.gaNaarPersoon(huidigePersoon->partners[0].persoon.idGet());
}

void ButGotoKindClick(TFrmPersoon& venster)
{
    if (!huidigePersoon->kinderen.isLeeg())
        venster.gaNaarPersoon(huidigePersoon->kinderen[0].persoon.idGet());
}
} // namespace

// Registers each command with its action and a test on Toestand. FormKeyDown looks up
// ActGotoVorige by name, and its Shift and Ctrl function keys come on top of the shortcuts given
// here.
void TFrmPersoon::bouwNavigatie()
{
    using Stand = const Toestand&;
    voegMenuToe("MenuVensterGanaar", u"&Ga naar", "MenuStamboom", nullptr);
    voegOpdrachtenToe("MenuVensterGanaar", nullptr,
                      {{"ActGotoVorige", u"V&orige persoon in venster", "Ctrl+Left", "vorige",
                        &TFrmPersoon::ButPrevClick, [](Stand s) { return s.vorige; }, u"Vorige persoon"},
                       {"ActGotoVolgende", u"Vo&lgende persoon in venster", "Ctrl+Right", "volgende",
                        &TFrmPersoon::ButNextClick, [](Stand s) { return s.volgende; }, u"Volgende persoon"},
                       {"ActGotoReferentie", u"&Referentiepersoon", "Ctrl+Home", "referentie", ButHomeClick,
                        [](Stand s) { return s.huidig && s.referentie; }, u"Ga naar referentiepersoon"},
                       lijn,
                       {"ActGotoVader", u"&Vader", "F2", "vader", ButGotoVaderClick, [](Stand s) { return s.vader; },
                        u"Ga naar vader (F2)"},
                       {"ActGotoMoeder", u"&Moeder", "F3", "moeder", ButGotoMoederClick,
                        [](Stand s) { return s.moeder; }, u"Ga naar moeder (F3)"}});
    // Takes a pointer to a member instead of a list, because each move makes a new model. The list
    // is looked up in the model of that moment, when the menu is about to open.
    const auto personen = [this](const char* naam, const char16_t* bijschrift, const char* beeld,
                                 ClsPersoonKoppelingen ClsPersoonHoofdvenster::*lijst) {
        QMenu* menu = voegMenuToe(naam, bijschrift, "MenuVensterGanaar", nullptr);
        menu->setIcon(pictogram(beeld));
        connect(menu, &QMenu::aboutToShow, this, veilig(naam, [this, menu, lijst] {
                    if (huidigePersoon)
                        vulPersonenmenu(menu, (*huidigePersoon).*lijst);
                }));
    };
    personen("PupGotoGezin2", u"&Gezin", "gezin", &ClsPersoonHoofdvenster::gezin);
    personen("PupGotoPartner2", u"&Partner", "partner", &ClsPersoonHoofdvenster::partners);
    personen("PupGotoKind2", u"&Kind", "kind", &ClsPersoonHoofdvenster::kinderen);
    voegOpdrachtenToe(
        "MenuVensterGanaar", nullptr,
        {lijn,
         {"ActGotoVorigePersoon", u"Vor&ige persoon in personenlijst", "Ctrl+Up", nullptr,
          [](TFrmPersoon& venster) { venster.gaNaarBuurman(-1); }, [](Stand s) { return s.vorigeInLijst; }},
         {"ActGotoVolgendePersoon", u"Volg&ende persoon in personenlijst", "Ctrl+Down", nullptr,
          [](TFrmPersoon& venster) { venster.gaNaarBuurman(1); }, [](Stand s) { return s.volgendeInLijst; }}});
    // On the tool bar only.
    voegOpdrachtenToe(
        nullptr, nullptr,
        {{"ActGotoGezin", u"Ga naar broer/zuster", nullptr, "gezin", ButGotoGezinClick,
          [](Stand s) { return s.gezin; }},
         {"ActGotoPartner", u"Ga naar partner", nullptr, "partner", ButGotoPartnerClick,
          [](Stand s) { return s.partner; }},
         {"ActGotoKind", u"Ga naar kind", nullptr, "kind", ButGotoKindClick, [](Stand s) { return s.kind; }}});
}
