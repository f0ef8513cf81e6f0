/*
 * Lets the user change the program's settings while the window is open: preferences, profiles,
 * privacy filters, completion, read-only mode and language. bouwInstellingen adds the commands and
 * connects menus that are filled anew as they open. A change of profile runs through
 * wisselProfiel, which reads the file into the global preferences and then calls
 * instellingenToepassen to carry them to the window. Because that state is global, handlers change
 * it first and refresh what is on screen afterwards.
 */
#include "bladwijzerstrook.h"
#include "database/boomvensters.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "lists/sCmpPersonenlijst.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/tColor.h"
#include "platform/vensters/cursors.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "services/programmahulp.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsInstellingen.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/sDlgInstellingen.h"
#include "settings/sDlgPrivacyFilter.h"
#include "ui_sFrmPersoon.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
// The profile to fall back on: it can't be deleted, and deleting another one switches to it.
const QString hoofdprofiel = u"Kwistel.ini"_s;

// Text still being typed is stored first, since applying the preferences afterwards can build the
// window anew. The dialog opens on the page whose number is kept in PreferencesMain.Tab.
void MitVoorkeurenClick(TFrmPersoon& venster)
{
    venster.veldVastleggen();
    TDlgInstellingen::laatWijzigen(&venster, TDlgInstellingen::Pagina(int(PreferencesMain.Tab)),
                                   TDlgInstellingen::Daarna::bewarenEnToepassen, true);
}

// ---- profiles: the settings files beside the program

void zetProfielknop(TFrmPersoon& venster)
{
    QToolButton* knop = venster.findChild<QToolButton*>(u"ButInstellingen"_s);
    // With one settings file there is nothing to choose, so the button is a plain one without an
    // arrow. From two files on it gets the menu, which is looked up by its object name and so must
    // exist before this runs.
    const bool meer = telIniBestanden() > 1;
    knop->setPopupMode(meer ? QToolButton::MenuButtonPopup : QToolButton::DelayedPopup);
    knop->setMenu(meer ? venster.findChild<QMenu*>(u"PupIniFile"_s) : nullptr);
}

// Switches to another settings file in the program folder. The order matters: the old profile is
// written while programmaIniNaam still names it, then the new one is read over the global
// preferences, and only then does the name change.
void wisselProfiel(TFrmPersoon& venster, const QString& naam, bool bewaarHuidig)
{
    // Reading the new profile overwrites the font size, so the old one is kept here for
    // instellingenToepassen to compare with.
    const int lettergrootte = PreferencesMain.FontSize;
    // False after a deletion: writing the current settings would bring the deleted file back.
    if (bewaarHuidig)
        NsInstellingen::schrijfVoorkeuren(NsProgrammaSettings::profielpad());
    NsInstellingen::leesVoorkeuren(buitenwereld().programmamap() + naam);
    programmaIniNaam = naam;
    NsProgrammaSettings::bewaarSettings();
    if (DlgPrivacyFilter && DlgPrivacyFilter->isVisible())
        DlgPrivacyFilter->toonGrenzen();
    venster.instellingenToepassen(lettergrootte, true);
    venster.zetVenstertitel();
}

// Deletes the current profile after a question and goes on with the main one. The main profile, a
// file that is no longer there and a "no" from the user all end it without any change.
void pupIniFileVerwijderenClick(TFrmPersoon& venster)
{
    const QString pad = NsProgrammaSettings::profielpad();
    if (programmaIniNaam == hoofdprofiel || !Bestandssysteem::bestaat(pad) ||
        !vraagJaNee(ClsVertaler::vertaal(u"Profiel"_s) + u' ' + NsProgrammaSettings::geefProfielnaam() + u' ' +
                    ClsVertaler::vertaal(u"verwijderen?"_s)))
        return;
    NsBestand::verwijderBestand(pad);
    wisselProfiel(venster, hoofdprofiel, false);
}

// Fills the menu from the files that are in the program folder at this moment, so a profile added
// or removed meanwhile is seen at the next opening. It serves both the button's menu and the one
// of toonProfielmenu.
void PupIniFilePopup(TFrmPersoon& venster, QMenu* menu)
{
    menu->clear();
    for (const auto& bestand : Bestandssysteem::leesbareInhoud(buitenwereld().programmamap())) {
        // A folder is skipped even when its name ends in .ini; the extension of a file may be in
        // capitals.
        if (bestand.isMap || NsBestand::extensieUitPad(bestand.naam).compare(u".ini"_s, Qt::CaseInsensitive) != 0)
            continue;
        const QString naam = NsBestand::zonderExtensie(bestand.naam);
        QAction* keuze = menu->addAction(alsBijschrift(naam));
        keuze->setCheckable(true);
        keuze->setChecked(naam + u".ini"_s == programmaIniNaam);
        // The file name is copied into the handler, because the loop's entry is gone by the time
        // the user clicks.
        QObject::connect(keuze, &QAction::triggered, &venster,
                         veilig("TFrmPersoon::pupIniFileClick", [&venster, bestand = bestand.naam] {
                             // Choosing the profile in use would write and reread the same file,
                             // so it does nothing.
                             if (bestand != programmaIniNaam)
                                 wisselProfiel(venster, bestand, true);
                         }));
    }
    // The main profile gets no item for deleting; pupIniFileVerwijderenClick refuses it as well.
    if (programmaIniNaam == hoofdprofiel)
        return;
    menu->addSeparator();
    QObject::connect(
        menu->addAction(ClsVertaler::vertaal(u"Profiel verwijderen"_s)), &QAction::triggered, &venster,
        veilig("TFrmPersoon::pupIniFileVerwijderenClick", [&venster] { pupIniFileVerwijderenClick(venster); }));
}

// ---- switches

void MenuExtraClick(TFrmPersoon& venster)
{
    // The caption says what a click does, the icon how it is now.
    const auto schakelaar = [&venster](const char* naam, const QString& wat, bool aan, const char* beeldAan,
                                       const char* beeldUit) {
        // The whole sentence is looked up, not its parts: with the filter on, "Algemeen
        // &privacyfilter uitzetten" is the text to translate, with it off the one ending in
        // "aanzetten".
        venster.actie(naam)->setText(ClsVertaler::vertaal(wat + (aan ? u" uitzetten"_s : u" aanzetten"_s)));
        venster.actie(naam)->setIcon(pictogram(aan ? beeldAan : beeldUit));
    };
    schakelaar("MitPrivacyFilter", u"Algemeen &privacyfilter"_s, PreferencesPrivacy.Active, "privacyfilter",
               "privacyfilteruit");
    schakelaar("MitPrivacyFilterMH", u"&Online privacyfilter"_s, PreferencesOnlineServices.PrivacyFilter,
               "privacyfilter", "privacyfilteruit");
    // This setting is stored the other way round, hence the negation: NotAutoComplete false means
    // that completion is on.
    schakelaar("mitAutoComplete", u"&Automatisch aanvullen"_s, !NsProgrammaSettings::Main.NotAutoComplete, "aanvullen",
               "aanvullenuit");
    // A key switches it on; once on, it can be seen and switched off here too.
    auto* menu = venster.findChild<QMenu*>(u"MenuExtra"_s);
    // Removed first on each opening, so that the item disappears when the mode is off and
    // otherwise stands at the end.
    menu->removeAction(venster.actie("mitReadOnly"));
    if (alleenLezenModus)
        menu->addAction(venster.actie("mitReadOnly"));
}

// Flips the filter and writes it to the profile at once, then renews the group window and this
// one, because both can show other data now.
void MitPrivacyFilterClick(TFrmPersoon& venster)
{
    PreferencesPrivacy.Active = !PreferencesPrivacy.Active;
    NsInstellingen::schrijfVoorkeuren(NsProgrammaSettings::profielpad());
    vernieuwGroepsvenster(); // a group can follow the privacy filter
    venster.vensterVernieuwen();
}

void mitAutoCompleteClick(TFrmPersoon&)
{
    // A reference, so flipping it changes the setting itself. The tree gets the opposite: when
    // NotAutoComplete goes from false to true, the tree is told false.
    auto& uit = NsProgrammaSettings::Main.NotAutoComplete;
    uit = !uit;
    if (Database)
        Database->zetAutoAanvullen(!uit);
}
} // namespace

// Adds the commands, the button and the profile menu. The captions given here are the ones without
// a state; MenuExtraClick replaces those of the switches each time the menu opens.
void TFrmPersoon::bouwInstellingen()
{
    constexpr auto personen = [](const Toestand& s) { return s.personen; };
    voegOpdrachtenToe(
        "MenuExtra", nullptr,
        {{"ActBestandInstellingen", u"&Instellingen...", "Ctrl+I", "instellingen", MitVoorkeurenClick, nullptr},
         lijn,
         {"MitPrivacyFilter", u"Algemeen privacyfilter", "Alt+Shift+P", nullptr, MitPrivacyFilterClick, personen},
         {"mitAutoComplete", u"Automatisch aanvullen", "Alt+Shift+A", nullptr, mitAutoCompleteClick, personen}});
    // On a key only, until it is on.
    voegOpdrachtenToe(
        nullptr, nullptr,
        {{"mitReadOnly", u"A&lleen-lezen-modus", "Alt+Shift+R", nullptr, &TFrmPersoon::mitReadOnlyClick,
          [](const Toestand& s) { return s.personen || s.alleenLezen; }}}); // what is on can be switched off
    actie("mitReadOnly")->setCheckable(true);
    connect(menuVan("MenuExtra"), &QMenu::aboutToShow, this,
            veilig("TFrmPersoon::MenuExtraClick", [this] { MenuExtraClick(*this); }));

    voegKnoppenToe("TBExtra", {{"ButInstellingen", "ActBestandInstellingen"}});
    auto* profielen = new QMenu(this);
    // zetProfielknop finds the menu by this name, so the menu is made and named before the call at
    // the end.
    profielen->setObjectName(u"PupIniFile"_s);
    connect(profielen, &QMenu::aboutToShow, this,
            veilig("TFrmPersoon::PupIniFilePopup", [this, profielen] { PupIniFilePopup(*this, profielen); }));
    zetProfielknop(*this);
}

// Carries changed preferences to the open window. vorigeLettergrootte is the size before the
// change; when it differs and herstart succeeds, the rest is skipped. herbouw tells whether the
// window's contents must be shown anew too.
void TFrmPersoon::instellingenToepassen(int vorigeLettergrootte, bool herbouw)
{
    // Another font size needs new windows. When the tree stays open it takes effect at the next start.
    if (PreferencesMain.FontSize != vorigeLettergrootte && herstart(true))
        return;
    NsInstellingen::leidDiagnoseAf(false);
    onlineDienstenInstellen();
    zetVeldkleuren();
    hintsInstellen();
    vernieuwGroepsvenster(); // a group can follow the privacy filter
    zetProfielknop(*this);
    MenuTaalClick();
    if (herbouw)
        vensterVernieuwen();
}

// The lists and fields of the window in the colours that the user chose.
void TFrmPersoon::zetVeldkleuren()
{
    for (Rooster* rooster : findChildren<Rooster*>())
        rooster->zetKleuren(naarQColor(PreferencesScreen.ColorSelection), naarQColor(PreferencesScreen.ColorFrame));
    // Only the lists in these two parts follow the option. With it off they get the background of
    // the part they stand in, so that an earlier colour is undone.
    for (QWidget* deel : {static_cast<QWidget*>(ui->mdPersonen), static_cast<QWidget*>(ui->PageMain)})
        for (Rooster* rooster : deel->findChildren<Rooster*>()) {
            QPalette palet = rooster->palette();
            palet.setColor(QPalette::Base, PreferencesScreen.ColorIncludeLists
                                               ? naarQColor(PreferencesScreen.ColorSecondary)
                                               : deel->palette().color(QPalette::Base));
            rooster->setPalette(palet);
        }
    static const QSet<QString> tweede = {u"_CODE"_s,     u"_NOTE"_s,     u"_BIRTNOTE"_s, u"_RELANOTE"_s,
                                         u"_DEATNOTE"_s, u"_PERMNOTE"_s, u"_PHOTTITL"_s};
    for (QWidget* veld : findChildren<QWidget*>()) {
        // The fields that count are text fields whose object name starts with an underscore; other
        // widgets keep their palette.
        if (!veld->objectName().startsWith(u'_') ||
            !(qobject_cast<QLineEdit*>(veld) || qobject_cast<QPlainTextEdit*>(veld)))
            continue;
        QPalette palet = veld->palette();
        palet.setColor(QPalette::Base,
                       naarQColor(tweede.contains(veld->objectName()) ? PreferencesScreen.ColorSecondary
                                                                      : PreferencesScreen.ColorPrimary));
        // Must come after the general colour, because setting a role without a group sets it for
        // the disabled state too.
        if (veld->objectName() == u"_PHOTTITL"_s) // without a picture
            palet.setColor(QPalette::Disabled, QPalette::Base, Kleur::venster);
        veld->setPalette(palet);
    }
    kleurVoortgangspaneel();
}

// Where the right mouse button has a menu, the mouse says so.
void TFrmPersoon::hintsInstellen()
{
    for (QWidget* control : findChildren<QWidget*>()) {
        const auto* rooster = qobject_cast<Rooster*>(control);
        // A grid has a menu when its onMenu handler is set; other widgets tell it by their context
        // menu policy.
        const bool heeftMenu = rooster ? bool(rooster->onMenu) : control->contextMenuPolicy() == Qt::CustomContextMenu;
        if ((!heeftMenu && control != pagTabPersoon) || control == StatusBar)
            continue;
        control->setStatusTip(u"3"_s); // the status bar then shows the right mouse button
        auto* gebied = qobject_cast<QAbstractScrollArea*>(control);
        // In a scroll area the mouse is over the viewport, so the cursor has to be set there.
        QWidget* vlak = gebied ? gebied->viewport() : control;
        if (PreferencesScreenMain.ShowHint)
            vlak->setCursor(cursorRechterknop());
        else
            vlak->unsetCursor();
    }
}

// Shows the profile menu at a given place. The menu lives only during this call, so it is filled
// directly instead of through aboutToShow.
void TFrmPersoon::toonProfielmenu(const QPoint& plaats)
{
    QMenu menu(this);
    PupIniFilePopup(*this, &menu);
    menu.exec(plaats);
}

// ---- switches

void TFrmPersoon::mitReadOnlyClick()
{
    if (Database && Database->onvolledig)
        return; // stays so until the tree is closed
    if (DlgBestandherstel)
        return;      // the switch is its own
    if (houdtVast()) // a text that could never be stored then
        return;
    alleenLezenModus = !alleenLezenModus;
    if (FrmVensters)
        FrmVensters->pasAlleenLezenToe();
    vensterVernieuwen(); // empty panels tell how to add something only when that can be done
}

// ---- the language: Dutch, and one item for each translation file that the user has

void TFrmPersoon::MenuTaalClick()
{
    // Builds the language menu from the .atr files in the language folder and ticks the language
    // in use. It runs again after a change of language or settings.
    auto* menu = findChild<QMenu*>(u"MenuTaal"_s);
    menu->clear();
    QStringList talen;
    for (const auto& bestand : Bestandssysteem::leesbareInhoud(NsKwistelFolder::geefBonusTaalFolder()))
        if (!bestand.isMap && NsBestand::extensieUitPad(bestand.naam).compare(u".atr"_s, Qt::CaseInsensitive) == 0)
            talen << NsBestand::zonderExtensie(bestand.naam);
    const QString zonderVertaling = NsProgrammaSettings::Main.Language.standaardwaarde();
    // The way back, also from a language whose file is gone: the user's own words for it may still be there.
    if ((!talen.isEmpty() || QString(NsProgrammaSettings::Main.Language) != zonderVertaling) &&
        !talen.contains(zonderVertaling, Qt::CaseInsensitive))
        talen << zonderVertaling;
    std::stable_sort(talen.begin(), talen.end(),
                     [](const QString& a, const QString& b) { return a.toLower() < b.toLower(); });
    for (const QString& taal : talen) {
        QAction* keuze = menu->addAction(taal);
        keuze->setCheckable(true);
        keuze->setChecked(taal == QString(NsProgrammaSettings::Main.Language));
        connect(keuze, &QAction::triggered, this,
                veilig("TFrmPersoon::MenuTaalNederlandsClick", [this, taal] { kiesTaal(taal); }));
    }
    // Without translation files and with the default language the list is empty, and the menu is
    // hidden.
    menu->menuAction()->setVisible(!talen.isEmpty());
}

// Changes the language at once. The field is stored before the texts change, and the setting is
// set before the menu is rebuilt, since the tick follows it. For a language X, X.atr comes from
// the language folder and X.utr from "lib User".
void TFrmPersoon::kiesTaal(const QString& taal)
{
    veldVastleggen();
    FrmVensters->wisselTaal(NsKwistelFolder::geefBonusTaalFolder() + taal + u".atr"_s,
                            NsKwistelFolder::geefInvoegtoepassingenFolder() + u"lib User/"_s + taal + u".utr"_s);
    NsProgrammaSettings::Main.Language = taal;
    zetVenstertitel();
    vensterVernieuwen(); // dates and relations are put into words anew
    MenuTaalClick();
}
