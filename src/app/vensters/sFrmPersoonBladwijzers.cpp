/*
 * Keeps the bookmarks of persons and shows them as a strip in the main window, with commands in
 * the menus and in a popup on the strip. The list lives in the shared properties of the tree, one
 * entry per person as far as the commands here add them. A command changes that list and then
 * calls bladwijzersVeranderd, which stores it and has volgBladwijzers refill the strip. Handlers
 * remember a person's number and look the bookmark up again, since the list can change in between.
 */
#include "bladwijzerstrook.h"
#include "database/clsDatabase.h"
#include "database/nsEigenschappen.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/vensters/veilig.h"
#include "sDlgBladwijzer.h"
#include "sFrmPersoon.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/vensters/schermhulp.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
// The shared list itself, not a copy. Adding or removing an entry can make pointers and references
// into it invalid.
std::vector<ClsBladwijzer>& lijst()
{
    return NsEigenschappen::waarden.bladwijzers;
}

QString omschrijving(int persoonId)
{
    return Database->geefPersoonOmschrijving(Database->geefPersoon(static_cast<std::uint32_t>(persoonId)), false,
                                             false);
}

// The dialog takes the focus from a field, whose text may change the list of bookmarks before the answer comes.
bool vulIn(TFrmPersoon& venster, ClsBladwijzer& bladwijzer)
{
    // Copied before the dialog opens: if the list changes meanwhile, the reference to an existing
    // bookmark may no longer be valid.
    const auto wie = std::uint32_t(bladwijzer.persoonId);
    const bool isNieuw = !zoekBladwijzer(wie);
    TDlgBladwijzer dialoog(&venster, bladwijzer);
    if (dialoog.ShowModal() != ClsVensterbasis::mrOk)
        return false;
    // A new bookmark is not in the list yet, so its reference still holds. An existing one is
    // looked up again, and if it has gone meanwhile the answer is dropped.
    ClsBladwijzer* const nu = isNieuw ? &bladwijzer : zoekBladwijzer(wie);
    if (!nu)
        return false;
    dialoog.geefBladwijzer(*nu);
    // Only a title exactly equal to the description follows later changes of the name, through
    // volgBladwijzers; a title of the user's own stays as typed.
    nu->isNaamregel = nu->titel == omschrijving(nu->persoonId);
    return true;
}

// Does nothing for a person who has a bookmark already. The new one joins the list after OK, so a
// cancel leaves no trace.
void maakBladwijzer(TFrmPersoon& venster, std::uint32_t persoonId)
{
    if (zoekBladwijzer(persoonId))
        return;
    ClsBladwijzer nieuw;
    nieuw.kleur = 0; // black
    nieuw.persoonId = static_cast<int>(persoonId);
    nieuw.titel = omschrijving(nieuw.persoonId);
    if (!vulIn(venster, nieuw))
        return;
    lijst().push_back(nieuw);
    venster.bladwijzersVeranderd();
}

void bewerkBladwijzer(TFrmPersoon& venster, std::uint32_t persoonId)
{
    // The pointer may be stale once vulIn returns, so it is not used after that.
    if (ClsBladwijzer* bladwijzer = zoekBladwijzer(persoonId); bladwijzer && vulIn(venster, *bladwijzer))
        venster.bladwijzersVeranderd();
}

void wisselVast(TFrmPersoon& venster, std::uint32_t persoonId)
{
    if (ClsBladwijzer* bladwijzer = zoekBladwijzer(persoonId)) {
        bladwijzer->vast = !bladwijzer->vast;
        venster.bladwijzersVeranderd();
    }
}

// Locked ones stay. Without a person: those of everybody.
void verwijderBladwijzers(TFrmPersoon& venster, std::optional<std::uint32_t> persoonId)
{
    // erase_if returns how many went, and with 0 nothing is stored or redrawn. Of three bookmarks
    // with one locked, removing all takes two; removing just the locked one takes none.
    if (std::erase_if(lijst(), [&](const ClsBladwijzer& bladwijzer) {
            return !bladwijzer.vast && (!persoonId || std::uint32_t(bladwijzer.persoonId) == *persoonId);
        }))
        venster.bladwijzersVeranderd();
}

// Fills the popup for the bookmark of wie, who need not be the person shown: the check mark
// follows huidigePersoon, the commands below work on wie.
void pupTabPersonPopup(TFrmPersoon& venster, QMenu& pupTabPerson, std::uint32_t wie)
{
    for (const ClsBladwijzer& bladwijzer : lijst()) {
        // The handler captures this number, not the entry, which can be gone by the time of the
        // click.
        const auto id = static_cast<std::uint32_t>(bladwijzer.persoonId);
        QAction* keuze = pupTabPerson.addAction(alsBijschrift(bladwijzer.titel));
        keuze->setCheckable(true);
        keuze->setChecked(huidigePersoon && huidigePersoon->persoonId == id);
        QObject::connect(keuze, &QAction::triggered, &venster,
                         veilig("TFrmPersoon::MitTabPersoon1Click", [&venster, id] { venster.gaNaarPersoon(id); }));
    }
    pupTabPerson.addSeparator();
    const auto opdracht = [&](const QString& text, bool kan, const std::function<void()>& uitvoeren,
                              const char* zelfdeToets = nullptr) {
        QAction* keuze = pupTabPerson.addAction(ClsVertaler::vertaal(text));
        // Read-only mode turns off the commands that change bookmarks; the choices of persons
        // above stay usable.
        keuze->setEnabled(kan && !alleenLezenModus);
        QObject::connect(keuze, &QAction::triggered, &venster, veilig("TFrmPersoon::pupTabPersonPopup", uitvoeren));
        if (zelfdeToets) {
            keuze->setShortcut(venster.actie(zelfdeToets)->shortcut());
            keuze->setShortcutVisibleInContextMenu(true);
        }
        return keuze;
    };
    // Used only while the menu is being built. The handlers capture wie and search again.
    const ClsBladwijzer* const zijne = zoekBladwijzer(wie);
    QAction* vast = opdracht(
        u"Bladwijzer niet verwijderen"_s, zijne, [&venster, wie] { wisselVast(venster, wie); },
        "MenuPersoonVerwijderTabNiet");
    vast->setCheckable(true);
    vast->setChecked(zijne && zijne->vast);
    pupTabPerson.addSeparator();
    opdracht(
        u"Bladwijzer bewerken"_s, zijne, [&venster, wie] { bewerkBladwijzer(venster, wie); }, "MenuPersoonBewerkTab");
    opdracht(
        u"Bladwijzer verwijderen"_s, zijne && !zijne->vast, [&venster, wie] { verwijderBladwijzers(venster, wie); },
        "MenuPersoonVerwijderTab");
    // One bookmark that is not locked is enough to enable this, as locked ones would stay anyway.
    opdracht(u"Alle bladwijzers verwijderen"_s,
             std::any_of(lijst().begin(), lijst().end(), [](const ClsBladwijzer& b) { return !b.vast; }),
             [&venster] { verwijderBladwijzers(venster, std::nullopt); });
}
} // namespace

void TFrmPersoon::bouwBladwijzers()
{
    using Stand = const Toestand&;
    // Of the person shown, with the name as it is typed now.
    const auto zijn = [](void (*doe)(TFrmPersoon&, std::uint32_t)) {
        return [doe](TFrmPersoon& venster) {
            venster.veldVastleggen();
            // Tested after the field is stored, so the person used is the one shown at that
            // moment.
            if (huidigePersoon)
                doe(venster, huidigePersoon->persoonId);
        };
    };
    voegMenuToe("Bladwijzer1", u"&Bladwijzer", "MenuPersoon", nullptr);
    // Adding needs a person without a bookmark, the others need one that exists. The delete
    // command reads huidigePersoon without a test and so depends on its condition.
    voegOpdrachtenToe("Bladwijzer1", nullptr,
                      {{"MenuPersoonMaakTab", u"Bladwijzer &toevoegen", "Ctrl+T", nullptr, zijn(maakBladwijzer),
                        [](Stand s) { return s.huidig && !s.alleenLezen && !s.bladwijzer; }},
                       {"MenuPersoonVerwijderTabNiet", u"Bladwijzer &niet verwijderen", "Ctrl+Alt+V", nullptr,
                        zijn(wisselVast), [](Stand s) { return s.bladwijzer && !s.alleenLezen; }},
                       {"MenuPersoonBewerkTab", u"Bladwijzer &bewerken", "Ctrl+Alt+B", nullptr, zijn(bewerkBladwijzer),
                        [](Stand s) { return s.bladwijzer && !s.alleenLezen; }},
                       {"MenuPersoonVerwijderTab", u"Bladwijzer &verwijderen", "Ctrl+Alt+T", nullptr,
                        [](TFrmPersoon& venster) { verwijderBladwijzers(venster, huidigePersoon->persoonId); },
                        [](Stand s) { return s.bladwijzer && !s.bladwijzerVast && !s.alleenLezen; }}});
    actie("MenuPersoonVerwijderTabNiet")->setCheckable(true);
    voegOpdrachtenToe("MenuStamboom", "Eigenschappen1",
                      {{"Alletabsverwijderen1", u"&Alle bladwijzers verwijderen", nullptr, nullptr,
                        [](TFrmPersoon& venster) { verwijderBladwijzers(venster, std::nullopt); },
                        [](Stand s) { return s.bladwijzers && !s.alleenLezen; }},
                       lijn});

    pagTabPersoon = new Bladwijzerstrook(this);
    pagTabPersoon->setObjectName(u"pagTabPersoon"_s);
    pagTabPersoon->setToolTip(u"Gebruik rechtermuisknop voor bladwijzermenu"_s);
    layout()->addWidget(pagTabPersoon);
    // Follows the state of the commands: in read-only mode tabs can't be dragged, and the check
    // mark is set to the lock of the bookmark, whatever the click itself did to it.
    connect(this, &TFrmPersoon::opdrachtenBijgewerkt, this, [this](Stand stand) {
        pagTabPersoon->setMovable(!stand.alleenLezen);
        actie("MenuPersoonVerwijderTabNiet")->setChecked(stand.bladwijzerVast);
    });
    connect(pagTabPersoon, &Bladwijzerstrook::persoonGekozen, this,
            veilig("TFrmPersoon::pagTabPersoonChange", [this](std::uint32_t id) { gaNaarPersoon(id); }));
    // A move within the strip is stored in the same way as other changes to the list.
    connect(pagTabPersoon, &Bladwijzerstrook::verplaatst, this,
            veilig("TFrmPersoon::pagTabPersoonDragDrop", [this] { bladwijzersVeranderd(); }));
    pagTabPersoon->onMenu = [this](QMenu& menu, std::uint32_t wie) { pupTabPersonPopup(*this, menu, wie); };
}

// Persons that are gone take their bookmark along; a caption that was the person's own description stays so.
void TFrmPersoon::volgBladwijzers()
{
    if (Database) {
        // Goes before the titles are renewed, so that omschrijving is asked only for persons who
        // still exist.
        std::erase_if(lijst(), [](const ClsBladwijzer& bladwijzer) {
            return !Database->geefPersoonPointer(static_cast<std::uint32_t>(bladwijzer.persoonId));
        });
        for (ClsBladwijzer& bladwijzer : lijst())
            if (bladwijzer.isNaamregel)
                bladwijzer.titel = omschrijving(bladwijzer.persoonId);
    }
    // Also done without a tree. The strip is filled before a person is selected, because the tab
    // must be there first; 0 stands for no person shown, and an empty strip is hidden.
    pagTabPersoon->vul();
    pagTabPersoon->toonPersoon(huidigePersoon ? huidigePersoon->persoonId : 0);
    pagTabPersoon->setVisible(Database && !lijst().empty());
}

// Call this after a change to the list, with a tree open, as Database is used without a test. The
// menu state comes last, so that it reflects the list after volgBladwijzers has cleaned it up.
void TFrmPersoon::bladwijzersVeranderd()
{
    NsEigenschappen::bladwijzersGewijzigd = true;
    Database->bewaarEigenschappen();
    volgBladwijzers();
    menuStatusBijwerken();
}
