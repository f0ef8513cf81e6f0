/*
 * Shows the media of the current person one at a time, and links, unlinks, moves and assigns them
 * to events. The place in the list is huidigePersoon->fotoIndex, not a field of the panel:
 * buttons, slider and commands read it with fotoIndex() and change it through toonFoto. Adding,
 * unlinking and moving go to the Database through Materiaalbeheer, after which laadMateriaal reads
 * the person's list again and vensterVernieuwen renews the window. vulMateriaalLijst fills the
 * panel; zetMateriaalMenu switches its buttons on and off. bouwMateriaalpaneel has to come before
 * bouwMateriaal and vulMateriaalLijst, which both use the object that it makes.
 */
#include "database/eigenMappen.h"
#include "database/itemfamilie.h"
#include "database/nsEigenschappen.h"
#include "database/recordbestanden.h"
#include "database/sDlgNieuwBestand.h"
#include "lists/materiaalbeheer.h"
#include "lists/sDlgMateriaalNietInVoorkeurLokatie.h"
#include "lists/vensters/miniaturenstrook.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "persons/fotogebeurtenissen.h"
#include "persons/sFrmMateriaal.h"
#include "platform/vensters/gebeurtenishaak.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "services/clsVertaler.h"
#include "services/nsBestand.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sCmpMateriaalpaneel.h"
#include "ui_sFrmPersoon.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::MainScreen;

// The media panel of the page "Persoon", and the thumbnails of the other pages.
class TFrmPersoon::Materiaalpaneel : Ui::CmpMateriaalpaneel
{
public:
    Materiaalpaneel(TFrmPersoon& venster, QSplitter* rij);
    void bouwOpdrachten();
    void vulMateriaalLijst();

private:
    void bind();
    void vulFotoGebeurtenissen();
    void zetMateriaalMenu();
    void toonFoto(int index);
    void toonPersoonMetMateriaal(std::uint32_t persoonId, std::uint32_t materiaalId);
    void imgKoppelingenMouseDown();
    void MitMateriaalClick();
    void MitMatToevoegenClick();
    void MitMatVerwijderenClick();
    void verplaatsFoto(int naar);
    void _PHOTEVNTChange(int keuze);

    // Also the context of the connections made here, so Qt ends them when the window is destroyed.
    TFrmPersoon& hoofdvenster;
    QGroupBox* pnlMateriaal = nullptr;
    // Opened in two ways: with the button ButMatDown and with a right click on the panel.
    QMenu* PupFoto = nullptr;
    // Each strip is a child of a widget on another page, which owns it.
    Miniaturenstrook *ThumbnailListGeboorte = nullptr, *ThumbnailListRelatie = nullptr,
                     *ThumbnailListOverlijden = nullptr;
    // Entry i here is entry i of _PHOTEVNT. _PHOTEVNTChange relies on that, so the two are filled
    // together and in the same order.
    std::vector<Fotogebeurtenis> gebeurtenissen; // the entries of _PHOTEVNT
    // Belongs to the item shown now: vulMateriaalLijst fills it again each time, and
    // imgKoppelingenMouseDown makes its menu from it.
    std::vector<std::uint32_t> anderePersonen;   // who have the item shown too
};

namespace
{
const QString toevoeghint = u"Gebruik rechter muisknop voor toevoegen en verwijderen van materiaal"_s;

// Without a person the answer is -1, and a negative index is read everywhere here as "no item
// shown".
int fotoIndex()
{
    return huidigePersoon ? huidigePersoon->fotoIndex : -1;
}

// The size becomes an int before 1 is taken off, so an empty list gives -1 and not a huge unsigned
// number. Three items give 2. With no items no index from 0 up passes a test such as fotoIndex() <
// laatsteFoto().
int laatsteFoto()
{
    return huidigePersoon ? int(huidigePersoon->materiaal.size()) - 1 : -1;
}

// A window that exists but is hidden counts as not open. The cast is right because
// MitMateriaalClick registers a TFrmMateriaal under this same kind.
TFrmMateriaal* openMateriaalvenster()
{
    auto* venster = static_cast<TFrmMateriaal*>(vensterverwijzingen.zoek(eVenstersoort::materiaal));
    return venster && venster->isVisible() ? venster : nullptr;
}

// A tree that was made without a folder for media gets one with its first photo.
bool kiesMateriaalmap(QWidget* eigenaar)
{
    TDlgNieuwBestand dialoog(eigenaar);
    dialoog.stamboomBestand = Database->stamboompad;
    dialoog.zetAlleenMateriaal();
    // Database is tested after the dialog as well: it ran an event loop of its own, and without a
    // tree there is nothing to keep the folder in.
    if (dialoog.ShowModal() != ClsVensterbasis::mrOk || !dialoog.materiaalGekozen || !Database)
        return false;
    // Works on a copy of all properties and puts it back as a whole, so those other than Files
    // keep their values.
    NsEigenschappen::Waarden waarden = NsEigenschappen::waarden;
    waarden.Files = dialoog.materiaalMap;
    NsEigenschappen::vervang(waarden);
    EigenMappen::kies(Database->stamboompad, waarden.Files);
    Database->gewijzigd = true;
    Database->bewaarEigenschappen();
    return true;
}

// An empty list means that the user chose nothing. Only after a real choice is the folder of the
// first file remembered for next time.
QStringList kiesBestanden(QWidget* eigenaar)
{
    QFileDialog DlgOpenFoto(eigenaar, ClsVertaler::vertaal(u"Bestand koppelen"_s));
    DlgOpenFoto.setObjectName(u"DlgOpenFoto"_s);
    DlgOpenFoto.setFileMode(QFileDialog::ExistingFiles);
    QStringList filters = {u"Afbeelding (*.bmp; *.jpg; *.jpeg; *.png)"_s, u"Film (*.avi; *.mpe)"_s, u"Geluid (*.wav)"_s,
                           u"Alle bestanden (*.*)"_s};
    // The text is translated first, because the changed text would no longer be the one to look
    // up. Then "Film (*.avi; *.mpe)" becomes "Film (*.avi *.mpe)", as Qt separates patterns with
    // spaces, and "*.*" becomes "*", which also matches names without a dot.
    for (QString& filter : filters)
        filter = ClsVertaler::vertaal(filter).remove(u';').replace(u"*.*"_s, u"*"_s);
    DlgOpenFoto.setNameFilters(filters);
    // The folder used last goes first; the media folder of the tree serves until there is one.
    const QString& vorige = NsProgrammaSettings::Path.Files;
    DlgOpenFoto.setDirectory(vorige.isEmpty() ? NsEigenschappen::waarden.Files : vorige);
    if (DlgOpenFoto.exec() != QDialog::Accepted || DlgOpenFoto.selectedFiles().isEmpty())
        return {};
    NsProgrammaSettings::Path.Files = NsBestand::mapUitPad(DlgOpenFoto.selectedFiles().constFirst());
    return DlgOpenFoto.selectedFiles();
}

// Only turns the setting round. vulMateriaalLijst shows or hides the panel by it and
// zetMateriaalMenu sets the tick.
void MitToonMateriaalClick(TFrmPersoon& hoofdvenster)
{
    PreferencesScreenMain.ShowImages = !PreferencesScreenMain.ShowImages;
    hoofdvenster.vensterVernieuwen();
}
} // namespace

// ---- building

// Before the fields of the window are bound: the panel has three of them.
void TFrmPersoon::bouwMateriaalpaneel(QSplitter* rij)
{
    // make_shared stores how to delete the panel here, where the class is complete.
    materiaalpaneel = std::make_shared<Materiaalpaneel>(*this, rij);
}

void TFrmPersoon::bouwMateriaal()
{
    materiaalpaneel->bouwOpdrachten();
}

void TFrmPersoon::vulMateriaalLijst()
{
    materiaalpaneel->vulMateriaalLijst();
}

// The group box becomes a part of the splitter rij. GrdLevensloop and the three parents of the
// strips are looked up by name, so these must be in the window before the panel is made.
TFrmPersoon::Materiaalpaneel::Materiaalpaneel(TFrmPersoon& venster, QSplitter* rij)
    : hoofdvenster(venster), pnlMateriaal(new QGroupBox(u"Materiaal"_s, rij))
{
    pnlMateriaal->setObjectName(u"pnlMateriaal"_s);
    setupUi(pnlMateriaal);
    QWidget* vorige = hoofdvenster.findChild<QWidget*>(u"GrdLevensloop"_s);
    // std::exchange passes on the previous widget and makes this one the previous for the next
    // round. The pairs are GrdLevensloop and _PHOTEVNT, then _PHOTEVNT and _PHOTTITL, and so on
    // down the list.
    for (QWidget* volgende :
         std::initializer_list<QWidget*>{_PHOTEVNT, _PHOTTITL, ButFotoStart, ButFotoPrev, ButMediaPlay, ButFotoNext,
                                         ButFotoEnd, _PHOTPRIV, TrackBarFoto, imgKoppelingen, ButMatDown})
        QWidget::setTabOrder(std::exchange(vorige, volgende), volgende);
    // When the panel grows, the photo takes the extra height.
    Splitter1->setStretchFactor(0, 1);
    Foto->setCursor(Qt::PointingHandCursor);
    // The splitter emits this when its handle is moved and not on setSizes, so the heights set by
    // vulMateriaalLijst don't replace the one that the user chose.
    QObject::connect(Splitter1, &QSplitter::splitterMoved, &hoofdvenster,
                     [this] { MainScreen.PanelFotoTitleHeight = _PHOTTITL->height(); });

    const auto strook = [this](const char* naam, const QString& boven) {
        auto* nieuw = new Miniaturenstrook(hoofdvenster.findChild<QWidget*>(boven));
        nieuw->setObjectName(QLatin1String(naam));
        // Needs a parent with a box layout, as the cast does not check it. Place 0 puts the strip
        // before what is already there.
        static_cast<QBoxLayout*>(nieuw->parentWidget()->layout())->insertWidget(0, nieuw);
        return nieuw;
    };
    ThumbnailListGeboorte = strook("ThumbnailListGeboorte", u"pnlGeboorteTop"_s);
    ThumbnailListRelatie = strook("ThumbnailListRelatie", u"PnlTabHuwelijk"_s);
    ThumbnailListOverlijden = strook("ThumbnailListOverlijden", u"pnlOverlijdenTop"_s);
}

// Adds to menus and to a tool bar that it finds by name, so those have to exist already. bind
// comes last, because it looks up the action MitMatToevoegen that is made here.
void TFrmPersoon::Materiaalpaneel::bouwOpdrachten()
{
    using Stand = const Toestand&;
    // These rules run again at each menuStatusBijwerken. The person and read-only mode come from
    // the Toestand, but the place in the list is read at that moment from huidigePersoon.
    constexpr auto wijzigbaar = [](Stand s) { return s.huidig && !s.alleenLezen; };
    constexpr auto gekoppeld = [](Stand s) { return s.huidig && !s.alleenLezen && fotoIndex() >= 0; };
    // With three items and the last one shown, the index is 2: naarVoren holds as 2 > 0, and
    // naarAchteren does not as 2 < 2 is false.
    constexpr auto naarVoren = [](Stand s) { return s.huidig && !s.alleenLezen && fotoIndex() > 0; };
    constexpr auto naarAchteren = [](Stand s) { return s.huidig && !s.alleenLezen && fotoIndex() < laatsteFoto(); };
    const auto voegToe = [this](TFrmPersoon&) { MitMatToevoegenClick(); };
    const auto verwijder = [this](TFrmPersoon&) { MitMatVerwijderenClick(); };

    // Lands before Referentiepersoon2, or at the end of MenuPersoon when that name is not found.
    hoofdvenster.voegMenuToe("Bestand1", u"Be&stand", "MenuPersoon", "Referentiepersoon2");
    hoofdvenster.voegOpdrachtenToe(
        "Bestand1", nullptr,
        {{"ActPersoonMateriaalToevoegen", u"&Toevoegen afbeelding, video of geluid...", nullptr, "materiaal", voegToe,
          wijzigbaar},
         {"ActPersoonMateriaalVerwijderen", u"&Verwijderen afbeelding, video of geluid", nullptr, nullptr, verwijder,
          gekoppeld},
         lijn,
         {"ToonVorigGekoppeldBestand", u"V&orig gekoppeld bestand", "Left", nullptr,
          [this](TFrmPersoon&) { toonFoto(fotoIndex() - 1); }, [](Stand s) { return s.huidig && fotoIndex() > 0; }},
         {"ToonVolgendGekoppeldBestand", u"Vo&lgend gekoppeld bestand", "Right", nullptr,
          [this](TFrmPersoon&) { toonFoto(fotoIndex() + 1); },
          [](Stand s) { return s.huidig && fotoIndex() < laatsteFoto(); }}});
    // voegOpdrachtenToe adds these actions to the window, where the arrows would otherwise fire as
    // shortcuts for the whole window. The menu still shows the keys.
    for (const char* naam : {"ToonVorigGekoppeldBestand", "ToonVolgendGekoppeldBestand"})
        // FormKeyDown does it, where the arrow has no other work.
        hoofdvenster.actie(naam)->setShortcutContext(Qt::WidgetShortcut);

    // Has to be a named child of the window before the next call, which finds it by that name. The
    // rows share their handlers with the menu Bestand1 but have names of their own, because a name
    // leads to one action.
    PupFoto = new QMenu(&hoofdvenster);
    PupFoto->setObjectName(u"PupFoto"_s);
    hoofdvenster.voegOpdrachtenToe(
        "PupFoto", nullptr,
        {{"MitMatToevoegen", u"Bestand koppelen...", nullptr, nullptr, voegToe, wijzigbaar},
         {"MitMatVerwijderen", u"Bestand ontkoppelen...", nullptr, nullptr, verwijder, gekoppeld},
         lijn,
         {"MitMatVooraan", u"Vooraan", nullptr, nullptr, [this](TFrmPersoon&) { verplaatsFoto(0); }, naarVoren},
         {"MitMatNaarvoren", u"Naar voren", nullptr, nullptr, [this](TFrmPersoon&) { verplaatsFoto(fotoIndex() - 1); },
          naarVoren},
         {"MitMatNaarachteren", u"Naar achteren", nullptr, nullptr,
          [this](TFrmPersoon&) { verplaatsFoto(fotoIndex() + 1); }, naarAchteren},
         {"MitMatAchteraan", u"Achteraan", nullptr, nullptr, [this](TFrmPersoon&) { verplaatsFoto(laatsteFoto()); },
          naarAchteren}});

    hoofdvenster.voegOpdrachtenToe("MenuHoofdvenster", "MitToonNotitie",
                                   {{"MitToonMateriaal", u"&Materiaal", "Alt+Shift+M", nullptr, MitToonMateriaalClick,
                                     [](Stand s) { return s.personen; }}});
    hoofdvenster.actie("MitToonMateriaal")->setCheckable(true);
    // Depends on the media list of the whole tree and not on the person, so it also works while
    // nobody is chosen. Database is read only after s.boom has shown that there is one.
    hoofdvenster.voegOpdrachtenToe("MenuBeeld", "ActVensterVenster",
                                   {{"ActVensterMateriaal", u"&Materiaal...", "Ctrl+Shift+M", "materiaal",
                                     [this](TFrmPersoon&) { MitMateriaalClick(); },
                                     [](Stand s) { return s.boom && Database->materiaallijst.aantal() > 0; }}});
    hoofdvenster.voegKnoppenToe("TBVenster", {{"ButMateriaal", "ActVensterMateriaal"}});
    hoofdvenster.heropenMetStamboom(eVenstersoort::materiaal, NsProgrammaSettings::MaterialList.Visible,
                                    "ActVensterMateriaal");
    // menuStatusBijwerken sends this signal after it has applied the rules of all commands. So
    // zetMateriaalMenu has the last word and can switch off a command that its own rule allowed.
    QObject::connect(&hoofdvenster, &TFrmPersoon::opdrachtenBijgewerkt, &hoofdvenster, [this] { zetMateriaalMenu(); });
    bind();
}

void TFrmPersoon::Materiaalpaneel::bind()
{
    const auto knop = [this](QToolButton* welke, const char* beeld, std::function<void()> klik) {
        welke->setIcon(pictogram(beeld));
        QObject::connect(welke, &QToolButton::clicked, &hoofdvenster,
                         veilig("TFrmPersoon::ButFotoClick", std::move(klik)));
    };
    knop(ButFotoStart, "eerste", [this] { toonFoto(0); });
    // The step itself has no check on the ends of the list: zetMateriaalMenu switches this button
    // off at index 0 and the next one at the last item.
    knop(ButFotoPrev, "vorige", [this] { toonFoto(fotoIndex() - 1); });
    knop(ButMediaPlay, "afspelen", [this] { Foto->open(); });
    knop(ButFotoNext, "volgende", [this] { toonFoto(fotoIndex() + 1); });
    knop(ButFotoEnd, "laatste", [this] { toonFoto(laatsteFoto()); });
    knop(imgKoppelingen, "gezin", [this] { imgKoppelingenMouseDown(); });
    knop(ButMatDown, "keuzemenu", [this] { PupFoto->popup(ButMatDown->mapToGlobal(ButMatDown->rect().bottomLeft())); });
    QObject::connect(TrackBarFoto, &QSlider::valueChanged, &hoofdvenster,
                     veilig("TFrmPersoon::TrackBarFotoChange", [this](int index) {
                         // vulMateriaalLijst sets the range and value of the slider, and that
                         // emits valueChanged too. The flag keeps such a change from starting
                         // another renewal.
                         if (!bezigMetBijwerken)
                             toonFoto(index);
                     }));
    // What was just typed may add a choice, such as the baptism.
    new Gebeurtenishaak(_PHOTEVNT, QEvent::MouseButtonPress,
                        veilig("TFrmPersoon::VeldExit", [this] { hoofdvenster.veldAfronden(); }));
    // activated comes only from a choice by the user. With currentIndexChanged, clearing and
    // filling the list would write events to the tree.
    QObject::connect(_PHOTEVNT, &QComboBox::activated, &hoofdvenster,
                     veilig("TFrmPersoon::_PHOTEVNTChange", [this](int keuze) { _PHOTEVNTChange(keuze); }));
    // Goes through the action and not straight to the handler: Qt ignores trigger on an action
    // that is switched off, so the rule wijzigbaar also holds for the double click.
    QObject::connect(Foto, &Fotovak::leegDubbelGeklikt, hoofdvenster.actie("MitMatToevoegen"), &QAction::trigger);
    // Runs for both ways of opening the menu, before it appears.
    QObject::connect(PupFoto, &QMenu::aboutToShow, &hoofdvenster,
                     veilig("TFrmPersoon::PupFotoPopup", [this] { hoofdvenster.veldAfronden(); }));
    pnlMateriaal->setContextMenuPolicy(Qt::CustomContextMenu);
    QObject::connect(pnlMateriaal, &QWidget::customContextMenuRequested, &hoofdvenster,
                     [this](const QPoint& plaats) { PupFoto->popup(pnlMateriaal->mapToGlobal(plaats)); });
}

// ---- showing

void TFrmPersoon::Materiaalpaneel::vulMateriaalLijst()
{
    // There must be a current person here; nothing in this method tests for it.
    ClsPersoonHoofdvenster& persoon = *huidigePersoon;
    // Comes before the item is read, so that what it changes in the person is shown at once.
    herstelFotoGebeurtenissen(persoon);
    const ClsMateriaalHoofdvenster item = persoon.huidigMateriaal();
    const bool gevuld = !persoon.materiaal.empty();
    pnlMateriaal->setVisible(PreferencesScreenMain.ShowImages);
    Foto->zetLegeTekst(alleenLezenModus ? QString() : ClsVertaler::vertaal(toevoeghint));
    Foto->toon(Database->materiaalteksten.leesTekst(item.pad), item.type == mtFoto);
    _PHOTTITL->setToolTip(ClsVertaler::vertaal(gevuld ? u"Omschrijving van materiaal"_s : toevoeghint));
    _PHOTTITL->setEnabled(gevuld);
    _PHOTTITL->setMinimumHeight(_PHOTTITL->fontMetrics().height() + 16); // one line, and no scroll bar
    // The remembered height counts unless it is too small for one line. With a font 16 high the
    // minimum is 32: a remembered 20 becomes 32 and a remembered 90 stays 90.
    const int hoogte = std::max(int(MainScreen.PanelFotoTitleHeight), _PHOTTITL->minimumHeight());
    // The photo gets what the title leaves. A splitter still only 30 high, with a title of 32 and
    // a handle of 5, would give -7; it becomes 1.
    Splitter1->setSizes({std::max(1, Splitter1->height() - hoogte - Splitter1->handleWidth()), hoogte});
    // The range goes before the value, because a slider cuts its value off at the range it has:
    // going from three items to ten, index 7 would end as 2. For an empty list -1 becomes 0, so
    // the range stays valid.
    TrackBarFoto->setRange(0, std::max(0, laatsteFoto()));
    // About a tenth of the list: with 45 items 44 / 10 gives 4. Up to ten items the division gives
    // 0, so it is raised to 1.
    TrackBarFoto->setPageStep(std::max(1, laatsteFoto() / 10));
    TrackBarFoto->setValue(fotoIndex());
    // The user counts from 1: the first of three items reads "1:3".
    LblMateriaal->setText(gevuld ? u"%1:%2"_s.arg(fotoIndex() + 1).arg(laatsteFoto() + 1) : QString());
    vulFotoGebeurtenissen();

    // Keeps the persons linked to this item, without the one on the screen. If it is linked to
    // persons 4 and 7 and 4 is shown, only 7 remains.
    anderePersonen.clear();
    for (const auto& koppeling : eigenaarsVan(Database->materiaalkoppelingen, item.id, itemMateriaal))
        if (koppeling.soort2 == itemPersoon && koppeling.id2 != persoon.persoonId)
            anderePersonen.push_back(koppeling.id2);
    const bool gedeeld = !anderePersonen.empty();
    imgKoppelingen->setEnabled(gedeeld);
    imgKoppelingen->setToolTip(ClsVertaler::vertaal(gedeeld
                                                        ? u"Toon de andere personen waaraan dit bestand gekoppeld is."_s
                                                        : u"Het bestand is niet aan andere personen gekoppeld."_s));
    LblAantalKoppelingen->setNum(int(anderePersonen.size()));
    LblAantalKoppelingen->setVisible(gedeeld);

    // The id has to fit the kinds beside it: birth and death are looked up under the person, the
    // events of a relation under relatieId.
    ThumbnailListGeboorte->toon(persoon.materiaal, {fgGeboorte, fgGeboorteaangifte, fgDoop}, persoon.persoonId);
    ThumbnailListRelatie->toon(persoon.materiaal, {fgOndertrouw, fgRelatie, fgKerkelijk, fgScheiding},
                               persoon.relatieId);
    ThumbnailListOverlijden->toon(persoon.materiaal, {fgOverlijden, fgOverlijdensaangifte, fgLijkbezorging},
                                  persoon.persoonId);
    // Whoever works in the media window keeps the item that he chose there.
    if (TFrmMateriaal* venster = openMateriaalvenster(); venster && gevuld && !venster->isActiveWindow())
        venster->selecteerMateriaal(item.id);
}

void TFrmPersoon::Materiaalpaneel::vulFotoGebeurtenissen()
{
    // An index of 0 or more also proves that there is a person, so the next line may use him.
    const bool gevuld = fotoIndex() >= 0;
    auto nieuwe = gevuld ? fotoGebeurtenissen(*huidigePersoon) : std::vector<Fotogebeurtenis>();
    if (nieuwe != gebeurtenissen) { // emptying the list loses a choice that the user is making in it
        gebeurtenissen = std::move(nieuwe);
        _PHOTEVNT->clear();
        for (const Fotogebeurtenis& gebeurtenis : gebeurtenissen)
            _PHOTEVNT->addItem(gebeurtenis.omschrijving);
    }
    // Needed even when the list stayed the same, since the next photo may belong to another event.
    _PHOTEVNT->setCurrentIndex(zoekFotoGebeurtenis(gebeurtenissen, huidigePersoon->huidigMateriaal()));
    QAbstractItemView* keuzen = _PHOTEVNT->view(); // wider than the panel when a text needs it
    // A text 200 pixels wide gives 220, the rest being room at the side. Very long texts stop at
    // the scaled 450.
    keuzen->setMinimumWidth(std::clamp(keuzen->sizeHintForColumn(0) + 20, 0, NsStyle::schaal(450)));
    _PHOTEVNT->setVisible(gevuld);
    LabelMateriaalGebeurtenis->setVisible(gevuld);
}

void TFrmPersoon::Materiaalpaneel::zetMateriaalMenu()
{
    for (QWidget* knop : {ButFotoStart, ButFotoPrev})
        knop->setEnabled(fotoIndex() > 0);
    for (QWidget* knop : {ButFotoNext, ButFotoEnd})
        knop->setEnabled(fotoIndex() < laatsteFoto());
    ButMediaPlay->setEnabled(fotoIndex() >= 0);
    // There is something to slide only from two items up, when the last index is at least 1.
    TrackBarFoto->setEnabled(laatsteFoto() > 0);
    _PHOTPRIV->setEnabled(fotoIndex() >= 0 && !alleenLezenModus);
    // No test on the index here: without an item vulFotoGebeurtenissen hides the box.
    _PHOTEVNT->setEnabled(!alleenLezenModus);
    hoofdvenster.actie("MitToonMateriaal")->setChecked(PreferencesScreenMain.ShowImages);
    if (hoofdvenster.ui->PageMain->currentWidget() != hoofdvenster.ui->TabPersoon) // the user must see what he unlinks
        hoofdvenster.actie("ActPersoonMateriaalVerwijderen")->setEnabled(false);
}

// The index goes to zetFotoIndex as it is, and may be negative when nothing could be added to an
// empty list. The window is renewed even if houdtVast kept the index from changing.
void TFrmPersoon::Materiaalpaneel::toonFoto(int index)
{
    if (!hoofdvenster.houdtVast() && huidigePersoon)
        huidigePersoon->zetFotoIndex(index);
    hoofdvenster.vensterVernieuwen();
}

void TFrmPersoon::Materiaalpaneel::toonPersoonMetMateriaal(std::uint32_t persoonId, std::uint32_t materiaalId)
{
    // The person has to change first: laatsteFoto and materiaal below then read his list. If he
    // doesn't have the item, his page is shown with the photo it already had. Without a person
    // laatsteFoto() is -1 and the loop doesn't start.
    hoofdvenster.gaNaarPersoon(persoonId);
    hoofdvenster.ui->PageMain->setCurrentWidget(hoofdvenster.ui->TabPersoon);
    for (int i = 0; i <= laatsteFoto(); ++i)
        if (huidigePersoon->materiaal[std::size_t(i)].id == materiaalId)
            return toonFoto(i);
}

void TFrmPersoon::Materiaalpaneel::imgKoppelingenMouseDown()
{
    // Lives on the stack, so the menu is gone after the choice and is built again from
    // anderePersonen at the next click.
    QMenu pupKoppelingen(&hoofdvenster);
    for (const std::uint32_t id : anderePersonen)
        hoofdvenster.voegPersoonToe(&pupKoppelingen, Database->geefPersoon(id));
    pupKoppelingen.exec(imgKoppelingen->mapToGlobal(QPoint(0, imgKoppelingen->height())));
}

void TFrmPersoon::Materiaalpaneel::MitMateriaalClick()
{
    hoofdvenster.veldVastleggen();
    // Asked before zoekOfMaak, after which there is always a window. The connections below may be
    // made only once per window, or one choice would be handled twice.
    const bool isNieuw = !vensterverwijzingen.zoek(eVenstersoort::materiaal);
    auto* venster = vensterverwijzingen.zoekOfMaak<TFrmMateriaal>(eVenstersoort::materiaal, &hoofdvenster);
    if (isNieuw) {
        QObject::connect(venster, &TFrmMateriaal::getypt, &hoofdvenster, &TFrmPersoon::menuStatusBijwerken);
        venster->addAction(hoofdvenster.actie("ActBestandSave")); // its key works while the user writes
        QObject::connect(
            venster, &TFrmMateriaal::persoonGekozen, &hoofdvenster,
            veilig("TFrmPersoon::toonPersoonMetMateriaal",
                   [this](std::uint32_t persoonId, std::uint32_t id) { toonPersoonMetMateriaal(persoonId, id); }));
    }
    venster->show();
    // The list is renewed before the selection, so that an item linked a moment ago can be found
    // in it.
    venster->vernieuwLijst();
    if (fotoIndex() >= 0)
        venster->selecteerMateriaal(huidigePersoon->huidigMateriaalId());
    haalNaarVoren(venster);
}

// ---- changing

void TFrmPersoon::Materiaalpaneel::MitMatToevoegenClick()
{
    using namespace Materiaalbeheer;
    if (hoofdvenster.houdtVast())
        return;
    // The folder is asked for only when the tree has none, and cancelling that dialog ends the
    // command. Whether the folder can be used is tested after that, on the one just chosen.
    if ((NsEigenschappen::waarden.Files.isEmpty() && !kiesMateriaalmap(&hoofdvenster)) ||
        !isMateriaalmapBruikbaar(*Database))
        return;
    const QStringList bestanden = kiesBestanden(&hoofdvenster);
    if (bestanden.isEmpty() || !huidigePersoon)
        return;
    // Asked once for the whole choice, judged by its first file. A file that already lies in the
    // media folder gets maakKopie without a question.
    const int modus = ligtInMateriaalmap(bestanden.constFirst())
                          ? maakKopie
                          : TDlgMateriaalNietInVoorkeurLokatie(&hoofdvenster).ShowModal();
    if (modus != maakKopie && modus != verplaats)
        return;
    const std::uint32_t persoonId = huidigePersoon->persoonId;
    // New items come right behind the one shown: with index 1 shown the first gets 2, and in an
    // empty list it gets 0. koppelBestand returns how far to move on, so a file for which that is
    // 0 leaves no gap before the next.
    const int eerste = fotoIndex() + 1;
    int positie = eerste;
    for (const QString& bestand : bestanden)
        positie += koppelBestand(*Database, persoonId, positie, bestand, Kopieermodus(modus));
    // The new indexes exist only after the list has been read again, so this goes before toonFoto.
    huidigePersoon->laadMateriaal();
    // Shows the first new item. If positie has not moved nothing was added, and the index goes
    // back to the one from before.
    toonFoto(positie > eerste ? eerste : eerste - 1);
}

void TFrmPersoon::Materiaalpaneel::MitMatVerwijderenClick()
{
    hoofdvenster.veldVastleggen();
    if (fotoIndex() < 0)
        return;
    // Both ids are read before the question, so the answer applies to the item that was shown when
    // it was put.
    const std::uint32_t persoonId = huidigePersoon->persoonId, materiaalId = huidigePersoon->huidigMateriaalId();
    if (stelVraagOnthoudVast(Onthoudvraag::bestandOntkoppelen, omAltijdJa, u"Bestand ontkoppelen?"_s) != Antwoord::ja)
        return;
    Materiaalbeheer::ontkoppelBestand(*Database, persoonId, materiaalId);
    huidigePersoon->laadMateriaal();
    hoofdvenster.vensterVernieuwen();
}

void TFrmPersoon::Materiaalpaneel::verplaatsFoto(int naar)
{
    if (hoofdvenster.houdtVast())
        return;
    // naar is the index that the item is to have: "Naar voren" at index 2 gives 1. The same index
    // goes to toonFoto after reloading, which keeps the moved item in view.
    Materiaalbeheer::verplaatsNaar(*Database, huidigePersoon->persoonId, fotoIndex(), naar);
    huidigePersoon->laadMateriaal();
    toonFoto(naar);
}

void TFrmPersoon::Materiaalpaneel::_PHOTEVNTChange(int keuze)
{
    if (keuze < 0 || fotoIndex() < 0 || alleenLezenModus)
        return;
    // keuze is a row of _PHOTEVNT and so an index in gebeurtenissen. at() throws if the two should
    // ever differ, instead of reading past the end.
    const Fotogebeurtenis gebeurtenis = gebeurtenissen.at(std::size_t(keuze));
    Materiaalbeheer::zetGebeurtenis(*Database, huidigePersoon->persoonId, huidigePersoon->huidigMateriaalId(),
                                    gebeurtenis.soort, gebeurtenis.id);
    hoofdvenster.vensterVernieuwen();
}
