/*
 * Shows the media of the open tree and lets the user change an item's description and whether it
 * is published. Selections, reloads and requests from outside come together in toonItem, which
 * first saves a changed description and then fills the right side for the item in getoond. A
 * getoond of 0 means that no item is shown, and it blocks editing and saving. The signals of
 * boomsignalen trigger the reloads, and changes made here go out through the same object. The
 * owner rows start with little more than an id and get their texts when the grid asks for them.
 */
#include "sFrmMateriaal.h"
#include "database/boomsignalen.h"
#include "database/itemfamilie.h"
#include "database/recordbestanden.h"
#include "lists/materiaalbeheer.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "persons/fotogebeurtenissen.h"
#include "platform/nsTekst.h"
#include "platform/tColor.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/nsStringtool.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include "services/vensters/vensterplaats.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sFrmMateriaal.h"
#include <QScopedValueRollback>
#include <QTimer>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::Material;

namespace
{
// The order must match koppen and the cells in persooncel, which are both indexed with it.
enum Kolom { kolomPubliceren, kolomPersoon, kolomOmschrijving, kolomGebeurtenis, aantalKolommen };
constexpr const char16_t* koppen[] = {u"Publiek", u"Persoon", u"Omschrijving", u"Hoort bij"};

// Returns the setting itself, so an assignment to the result is remembered. Any column other than
// kolomPersoon gets the second width, so callers pass only the two columns that have one.
Instellingen::Getal& breedteVan(int kolom)
{
    return kolom == kolomPersoon ? Material.GrdPersonenColumnWidth1 : Material.GrdPersonenColumnWidth2;
}
} // namespace

TFrmMateriaal::TFrmMateriaal(QWidget* eigenaar) : ClsVensterbasis(eigenaar), ui(std::make_unique<Ui::FrmMateriaal>())
{
    zetVenstersoort(eVenstersoort::materiaal);
    bouw(*ui);
    bindPersonen();
    volgStamboom();
    ui->SplitLinks->setStretchFactor(1, 1);
    ui->PnlRechts->setStretchFactor(0, 2);
    ui->PnlRechts->setStretchFactor(1, 1);
    ui->PnlRightTop->setStretchFactor(0, 1);
    ui->MemOmschrijving->installEventFilter(this);
    // Fires when the state changes, not at each keystroke. The focus test leaves out changes that
    // do not come from typing.
    connect(ui->MemOmschrijving, &QPlainTextEdit::modificationChanged, this, [this](bool gewijzigd) {
        if (gewijzigd && ui->MemOmschrijving->hasFocus())
            Q_EMIT getypt();
    });
    connect(ui->PnlLeft->rooster(), &Rooster::rijGekozen, this,
            veilig("TFrmMateriaal::rijGekozen", [this] { toonItem(); }));
    connect(ui->PnlLeft->rooster(), &Rooster::dubbelGeklikt, this,
            veilig("TFrmMateriaal::FotoDblClick", [this] { ui->Foto->open(); }));
    // clicked does not react to the setChecked in toonItem, so showing an item never stores its
    // flag again.
    connect(ui->ChkPubliceren, &QCheckBox::clicked, this, veilig("TFrmMateriaal::ChkPublicerenClick", [this](bool aan) {
                Materiaalbeheer::zetItemPubliceren(*Database, getoond, aan);
                meldWijziging();
            }));
}

TFrmMateriaal::~TFrmMateriaal()
{
    // The ui pointers disappear before the base class deletes the child widgets; a focus change in
    // between must not start a save.
    ui->MemOmschrijving->removeEventFilter(this);
}

void TFrmMateriaal::volgStamboom()
{
    const Boomsignalen* boom = &boomsignalen();
    // Wraps a method so that it runs only while the window is visible and its exceptions are dealt
    // with.
    const auto alsGetoond = [this](void (TFrmMateriaal::*vernieuw)()) {
        return veilig("TFrmMateriaal::vernieuwVenster", [this, vernieuw] {
            if (isVisible())
                (this->*vernieuw)();
        });
    };
    connect(boom, &Boomsignalen::persoonGetoond, this, alsGetoond(&TFrmMateriaal::vernieuwVenster));
    connect(boom, &Boomsignalen::bestandenHersteld, this, alsGetoond(&TFrmMateriaal::vernieuwLijst));
    connect(boom, &Boomsignalen::tekstenGewijzigd, this, alsGetoond(&TFrmMateriaal::vernieuwVenster));
    // Once, when a command that links or deletes many has ended.
    auto* straks = new QTimer(this);
    straks->setSingleShot(true);
    // Each signal starts the timer anew. With an interval of 0 it fires when the event loop gets
    // its turn, so fifty links made in one command lead to one reload.
    connect(boom, &Boomsignalen::materiaalGewijzigd, straks, qOverload<>(&QTimer::start));
    connect(straks, &QTimer::timeout, this, alsGetoond(&TFrmMateriaal::vernieuwLijst));

    // This and the next connection skip the visibility test, because a text can also wait unsaved
    // in a hidden window.
    connect(boom, &Boomsignalen::invoerVastleggen, this,
            veilig("TFrmMateriaal::bewaarOmschrijving", [this] { bewaarOmschrijving(); }));
    // Uses |= so that a true from another receiver survives.
    connect(boom, &Boomsignalen::zoekOnbewaardeInvoer, this,
            [this](bool& gevonden) { gevonden |= getoond && ui->MemOmschrijving->document()->isModified(); });
    // Stops a text that is still in the field from being saved under the same number in the next
    // tree.
    connect(boom, &Boomsignalen::stamboomSluit, this, [this] { getoond = 0; });
}

// toonItem calls this after changing getoond, because without an item both fields are locked too.
void TFrmMateriaal::pasAlleenLezenAan(QObject*)
{
    ui->MemOmschrijving->setReadOnly(alleenLezenModus || !getoond);
    ui->ChkPubliceren->setEnabled(!alleenLezenModus && getoond);
}

// ---- showing

void TFrmMateriaal::vernieuwVenster()
{
    // The result can be ignored: toonItem tries again and holds on to the item if the text still
    // cannot be saved.
    bewaarOmschrijving();
    ui->PnlLeft->laadLijst();
    toonItem();
}

void TFrmMateriaal::vernieuwLijst()
{
    ui->PnlLeft->vergeetBestanden();
    vernieuwVenster();
}

void TFrmMateriaal::selecteerMateriaal(std::uint32_t materiaalId)
{
    if (materiaalId == getoond)
        return;
    ui->PnlLeft->laadLijst(); // it may be new
    ui->PnlLeft->selecteer(materiaalId);
    toonItem();
}

void TFrmMateriaal::toonItem()
{
    if (!Database)
        return;
    // The text in the field belongs to the old item, so the list goes back to it and nothing typed
    // is lost.
    if (!bewaarOmschrijving())
        return ui->PnlLeft->selecteer(getoond);
    const ClsMateriaalRecord item = Database->materiaallijst.geefKopie(ui->PnlLeft->huidigId());
    // Puts the new id in getoond and compares the old one with it in a single step.
    const bool isAnder = std::exchange(getoond, item.id) != item.id;
    ui->Foto->toon(Database->materiaalteksten.leesTekst(item.pad), item.type == mtFoto);
    // The database keeps line ends as \r\n and the field uses \n. bewaarOmschrijving converts the
    // other way.
    const QString omschrijving = Database->materiaalteksten.leesTekst(item.omschrijving).replace(u"\r\n"_s, u"\n"_s);
    // Saving trims the text, so the comparison does too: "Bruiloft" with an empty line after it in
    // the field counts as equal to the stored "Bruiloft".
    if (isAnder || NsTekst::trim(ui->MemOmschrijving->toPlainText()) != omschrijving) // else the cursor stays
        ui->MemOmschrijving->setPlainText(omschrijving);
    ui->ChkPubliceren->setChecked(item.publiceren);
    pasAlleenLezenAan(this);

    eigenaars.clear();
    // An item can also be linked to things other than persons; those get no row.
    for (const auto& koppeling : eigenaarsVan(Database->materiaalkoppelingen, item.id, itemMateriaal))
        if (koppeling.soort2 == itemPersoon)
            eigenaars.push_back({koppeling.id2, {}, {}, {}, koppeling.publiceren != 0});
    // The extra row is the header. Two items can have equally many owners, so the redraw below
    // happens in any case.
    if (const int rijen = 1 + int(eigenaars.size()); rijen != ui->GrdPersonen->aantalRijen())
        ui->GrdPersonen->zetAantalRijen(rijen);
    ui->GrdPersonen->vernieuw();
}

// ---- the persons who have the item

void TFrmMateriaal::bindPersonen()
{
    Rooster* rooster = ui->GrdPersonen;
    rooster->zetVorm(aantalKolommen, 1);
    rooster->zetRijhoogte(NsStyle::rijhoogte());
    rooster->zetKleuren(naarQColor(TColor(PreferencesScreen.ColorSelection)),
                        naarQColor(TColor(PreferencesScreen.ColorFrame)));
    rooster->zetKolomuitlijning(kolomPubliceren, Qt::AlignHCenter);
    rooster->onTekst = [this](int kolom, int rij) { return NsStringtool::naarHtml(persooncel(kolom, rij)); };
    rooster->onSleutel = [this](int rij) {
        return rij <= std::ssize(eigenaars) ? eigenaars[std::size_t(rij - 1)].persoonId : 0;
    };
    rooster->installEventFilter(this);
    connect(rooster, &Rooster::geklikt, this,
            veilig("TFrmMateriaal::GrdPersonenClick", [this](int kolom, int rij, Qt::MouseButton knop) {
                if (kolom == kolomPubliceren && knop == Qt::LeftButton)
                    wisselPubliceren(rij);
            }));
    connect(rooster, &Rooster::dubbelGeklikt, this, veilig("TFrmMateriaal::GrdPersonenDblClick", [this](int, int rij) {
                Q_EMIT persoonGekozen(eigenaarOpRij(rij).persoonId, getoond);
            }));
    // Only the two columns with a setting are remembered. Scaling afterwards fits the grid again.
    connect(rooster, &Rooster::kolombreedteGewijzigd, this, [this](int kolom, int breedte) {
        if (kolom == kolomPersoon || kolom == kolomOmschrijving)
            breedteVan(kolom) = breedte;
        schaalPersonen();
    });
}

// Row 1 is index 0, below the header; at() throws for a row without an owner. The first request
// reads the whole person and keeps the texts, and a filled name marks the row as done. toonItem
// rebuilds the vector, so the texts are read again after a reload.
const TFrmMateriaal::Eigenaar& TFrmMateriaal::eigenaarOpRij(int rij)
{
    Eigenaar& wie = eigenaars.at(std::size_t(rij - 1));
    if (!wie.naam.isEmpty())
        return wie;
    const ClsPersoonHoofdvenster persoon(wie.persoonId);
    wie.naam = Database->geefPersoonOmschrijving(persoon.persoon, false, false);
    const std::vector<Fotogebeurtenis> gebeurtenissen = fotoGebeurtenissen(persoon);
    for (const ClsMateriaalHoofdvenster& item : persoon.materiaal) {
        if (item.id != getoond)
            continue;
        wie.omschrijving = Database->materiaalteksten.leesTekst(item.omschrijving).simplified();
        // A negative index means that no event belongs to the item, and the cell stays empty.
        if (const int i = zoekFotoGebeurtenis(gebeurtenissen, item); i >= 0)
            wie.gebeurtenis = gebeurtenissen[std::size_t(i)].omschrijving;
    }
    return wie;
}

QString TFrmMateriaal::persooncel(int kolom, int rij)
{
    if (rij == 0)
        return vertaald(koppen[kolom]);
    // After the tree has closed the rows are still in the grid, so a redraw must not look up
    // persons.
    if (!Database || !getoond)
        return {};
    const Eigenaar& wie = eigenaarOpRij(rij);
    const QString cellen[] = {wie.publiceren ? u"☑"_s : u"☐"_s, wie.naam, wie.omschrijving, wie.gebeurtenis};
    return cellen[kolom];
}

// Until the user chooses other widths, all columns are in sight.
void TFrmMateriaal::schaalPersonen()
{
    Rooster* rooster = ui->GrdPersonen;
    const int vak = NsStyle::schaal(58), ruimte = rooster->width() - vak;
    rooster->zetKolombreedte(kolomPubliceren, vak);
    for (const int kolom : {kolomPersoon, kolomOmschrijving}) {
        const Instellingen::Getal& breedte = breedteVan(kolom);
        // A width that the user never changed is limited to a third of what is left: a grid of 658
        // with a first column of 58 leaves 600, so at most 200 each. A chosen width is used as it
        // is, and the last column takes the rest.
        rooster->zetKolombreedte(kolom, breedte == breedte.standaardwaarde() ? std::min(int(breedte), ruimte / 3)
                                                                             : int(breedte));
    }
    rooster->zetRekkolom(kolomGebeurtenis);
}

// ---- changing

void TFrmMateriaal::wisselPubliceren(int rij)
{
    if (alleenLezenModus || rij <= 0)
        return;
    // A copy, because a reload empties eigenaars and a reference into it would then be invalid.
    const Eigenaar wie = eigenaarOpRij(rij);
    Materiaalbeheer::zetPubliceren(*Database, wie.persoonId, getoond, !wie.publiceren);
    meldWijziging();
}

// Also returns true when there is nothing to save, so callers can read it as leave to move on.
bool TFrmMateriaal::bewaarOmschrijving()
{
    QTextDocument* document = ui->MemOmschrijving->document();
    if (!Database || !getoond || !document->isModified())
        return true;
    // A message during the save takes the focus, and FocusOut leads back here. Answering false
    // keeps toonItem from changing the item while the outer call is still busy.
    if (bezig)
        return false;
    // Resets bezig at every way out, including an exception.
    const QScopedValueRollback opslaan(bezig, true);
    try {
        const QString text = NsTekst::trim(document->toPlainText()).replace(u'\n', u"\r\n"_s);
        if (!Materiaalbeheer::zetItemomschrijving(*Database, getoond, text))
            return false;
    } catch (const TekstNietOpgeslagen&) {
        return false;
    }
    // Only after success: while the mark remains, a next call tries again.
    document->setModified(false);
    // Later, because the main window may be the one that asked for this.
    Toepassing::zodraVrij(this, "TFrmMateriaal::meldWijziging", [this] { meldWijziging(); });
    return true;
}

void TFrmMateriaal::meldWijziging()
{
    // This signal comes back through volgStamboom and reloads the window. That does not go round
    // in circles, since an unmodified description is not saved or reported again.
    Q_EMIT boomsignalen().tekstenGewijzigd();
    Q_EMIT boomsignalen().vernieuwenGevraagd(); // this window follows the main window
}

// Only watches: each event still goes on to the base class. Space toggles the current row, and
// wisselPubliceren ignores it when there is none or when it is the header.
bool TFrmMateriaal::eventFilter(QObject* object, QEvent* gebeurtenis)
{
    if (object == ui->MemOmschrijving && gebeurtenis->type() == QEvent::FocusOut)
        voerVeiligUit("TFrmMateriaal::bewaarOmschrijving", [this] { bewaarOmschrijving(); });
    else if (object == ui->GrdPersonen && gebeurtenis->type() == QEvent::Resize)
        schaalPersonen();
    else if (object == ui->GrdPersonen && gebeurtenis->type() == QEvent::KeyPress &&
             static_cast<QKeyEvent*>(gebeurtenis)->key() == Qt::Key_Space)
        voerVeiligUit("TFrmMateriaal::wisselPubliceren", [this] { wisselPubliceren(ui->GrdPersonen->huidigeRij()); });
    return ClsVensterbasis::eventFilter(object, gebeurtenis);
}

// ---- its place

void TFrmMateriaal::FormShow()
{
    if (Material.ScreenWidth == Material.ScreenWidth.standaardwaarde()) // too narrow for the persons beside the list
        Material.ScreenWidth = NsStyle::schaal(780);
    zetOpPlaats(this, Material);
    // Comes after placing, because it needs the final width.
    verdeelSplitter(ui->SplitLinks, Material.PanelLeftWidth, width());
    // Until the user chooses otherwise, the picture gets most of the room.
    const bool gekozen = Material.PanelRT != Material.PanelRT.standaardwaarde();
    // With a height of 1000 and no choice yet, the upper part gets 800 and the picture 640 of
    // that. PanelRT decides for both.
    const int boven = gekozen ? int(Material.PanelRT) : height() * 4 / 5;
    verdeelSplitter(ui->PnlRechts, boven, height());
    verdeelSplitter(ui->PnlRightTop, gekozen ? int(Material.PanelRTT) : boven * 4 / 5, boven);
    ui->PnlLeft->schaalKolommen();
    ui->PnlLeft->rooster()->setFocus();
}

void TFrmMateriaal::FormHide()
{
    // A hidden window gets no more chance to show a refused text, so saving comes first; after
    // that the sizes are stored.
    bewaarOmschrijving();
    FormDeactivate();
}

void TFrmMateriaal::FormActivate()
{
    ui->PnlLeft->vergeetBestanden(); // the user may have put one back meanwhile
}

void TFrmMateriaal::FormDeactivate()
{
    onthoudPlaats(this, Material);
    Material.PanelLeftWidth = ui->PnlLeft->width();
    // Both heights are written together, which is why FormShow can test PanelRT alone.
    Material.PanelRT = ui->PnlRightTop->height();
    Material.PanelRTT = ui->PnlRightTopTop->height();
}
