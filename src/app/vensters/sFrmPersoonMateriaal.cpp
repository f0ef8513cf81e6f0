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
struct TFrmPersoon::Materiaalpaneel : Ui::CmpMateriaalpaneel {
    QGroupBox* pnlMateriaal = nullptr;
    QMenu* PupFoto = nullptr;
    Miniaturenstrook *ThumbnailListGeboorte = nullptr, *ThumbnailListRelatie = nullptr,
                     *ThumbnailListOverlijden = nullptr;
    std::vector<Fotogebeurtenis> gebeurtenissen; // the entries of _PHOTEVNT
    std::vector<std::uint32_t> anderePersonen;   // who have the item shown too
};

namespace
{
const QString toevoeghint = u"Gebruik rechter muisknop voor toevoegen en verwijderen van materiaal"_s;

int fotoIndex()
{
    return huidigePersoon ? huidigePersoon->fotoIndex : -1;
}

int laatsteFoto()
{
    return huidigePersoon ? int(huidigePersoon->materiaal.size()) - 1 : -1;
}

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
    if (dialoog.ShowModal() != ClsVensterbasis::mrOk || !dialoog.materiaalGekozen || !Database)
        return false;
    NsEigenschappen::Waarden waarden = NsEigenschappen::waarden;
    waarden.Files = dialoog.materiaalMap;
    NsEigenschappen::vervang(waarden);
    Database->gewijzigd = true;
    Database->bewaarEigenschappen();
    return true;
}

QStringList kiesBestanden(QWidget* eigenaar)
{
    QFileDialog DlgOpenFoto(eigenaar, ClsVertaler::vertaal(u"Bestand koppelen"_s));
    DlgOpenFoto.setObjectName(u"DlgOpenFoto"_s);
    DlgOpenFoto.setFileMode(QFileDialog::ExistingFiles);
    QStringList filters = {u"Afbeelding (*.bmp; *.jpg; *.jpeg; *.png)"_s, u"Film (*.avi; *.mpe)"_s, u"Geluid (*.wav)"_s,
                           u"Alle bestanden (*.*)"_s};
    for (QString& filter : filters)
        filter = ClsVertaler::vertaal(filter).remove(u';').replace(u"*.*"_s, u"*"_s);
    DlgOpenFoto.setNameFilters(filters);
    const QString& vorige = NsProgrammaSettings::Path.Files;
    DlgOpenFoto.setDirectory(vorige.isEmpty() ? NsEigenschappen::waarden.Files : vorige);
    if (DlgOpenFoto.exec() != QDialog::Accepted || DlgOpenFoto.selectedFiles().isEmpty())
        return {};
    NsProgrammaSettings::Path.Files = NsBestand::mapUitPad(DlgOpenFoto.selectedFiles().constFirst());
    return DlgOpenFoto.selectedFiles();
}
} // namespace

// ---- building

// Before the fields of the window are bound: the panel has three of them.
void TFrmPersoon::bouwMateriaalpaneel(QSplitter* rij)
{
    materiaalpaneel = std::make_shared<Materiaalpaneel>();
    Materiaalpaneel& p = *materiaalpaneel;
    p.pnlMateriaal = new QGroupBox(u"Materiaal"_s, rij);
    p.pnlMateriaal->setObjectName(u"pnlMateriaal"_s);
    p.setupUi(p.pnlMateriaal);
    QWidget* vorige = findChild<QWidget*>(u"GrdLevensloop"_s);
    for (QWidget* volgende : std::initializer_list<QWidget*>{p._PHOTEVNT, p._PHOTTITL, p.ButFotoStart, p.ButFotoPrev,
                                                             p.ButMediaPlay, p.ButFotoNext, p.ButFotoEnd, p._PHOTPRIV,
                                                             p.TrackBarFoto, p.imgKoppelingen, p.ButMatDown})
        setTabOrder(std::exchange(vorige, volgende), volgende);
    p.Splitter1->setStretchFactor(0, 1);
    p.Foto->setCursor(Qt::PointingHandCursor);
    connect(p.Splitter1, &QSplitter::splitterMoved, this,
            [&p] { MainScreen.PanelFotoTitleHeight = p._PHOTTITL->height(); });

    const auto strook = [this](const char* naam, const QString& boven) {
        auto* nieuw = new Miniaturenstrook(findChild<QWidget*>(boven));
        nieuw->setObjectName(QLatin1String(naam));
        static_cast<QBoxLayout*>(nieuw->parentWidget()->layout())->insertWidget(0, nieuw);
        return nieuw;
    };
    p.ThumbnailListGeboorte = strook("ThumbnailListGeboorte", u"pnlGeboorteTop"_s);
    p.ThumbnailListRelatie = strook("ThumbnailListRelatie", u"PnlTabHuwelijk"_s);
    p.ThumbnailListOverlijden = strook("ThumbnailListOverlijden", u"pnlOverlijdenTop"_s);
}

void TFrmPersoon::bouwMateriaal()
{
    using T = TFrmPersoon;
    using Stand = const Toestand&;
    constexpr auto wijzigbaar = [](Stand s) { return s.huidig && !s.alleenLezen; };
    constexpr auto gekoppeld = [](Stand s) { return s.huidig && !s.alleenLezen && fotoIndex() >= 0; };
    constexpr auto naarVoren = [](Stand s) { return s.huidig && !s.alleenLezen && fotoIndex() > 0; };
    constexpr auto naarAchteren = [](Stand s) { return s.huidig && !s.alleenLezen && fotoIndex() < laatsteFoto(); };

    voegMenuToe("Bestand1", u"Be&stand", "MenuPersoon", "Referentiepersoon2");
    voegOpdrachtenToe(
        "Bestand1", nullptr,
        {{"ActPersoonMateriaalToevoegen", u"&Toevoegen afbeelding, video of geluid...", nullptr, "materiaal",
          &T::MitMatToevoegenClick, wijzigbaar},
         {"ActPersoonMateriaalVerwijderen", u"&Verwijderen afbeelding, video of geluid", nullptr, nullptr,
          &T::MitMatVerwijderenClick, gekoppeld},
         lijn,
         {"ToonVorigGekoppeldBestand", u"V&orig gekoppeld bestand", "Left", nullptr,
          [](T& v) { v.toonFoto(fotoIndex() - 1); }, [](Stand s) { return s.huidig && fotoIndex() > 0; }},
         {"ToonVolgendGekoppeldBestand", u"Vo&lgend gekoppeld bestand", "Right", nullptr,
          [](T& v) { v.toonFoto(fotoIndex() + 1); }, [](Stand s) { return s.huidig && fotoIndex() < laatsteFoto(); }}});
    for (const char* naam : {"ToonVorigGekoppeldBestand", "ToonVolgendGekoppeldBestand"})
        actie(naam)->setShortcutContext(Qt::WidgetShortcut); // FormKeyDown does it, where the arrow has no other work

    materiaalpaneel->PupFoto = new QMenu(this);
    materiaalpaneel->PupFoto->setObjectName(u"PupFoto"_s);
    voegOpdrachtenToe(
        "PupFoto", nullptr,
        {{"MitMatToevoegen", u"Bestand koppelen...", nullptr, nullptr, &T::MitMatToevoegenClick, wijzigbaar},
         {"MitMatVerwijderen", u"Bestand ontkoppelen...", nullptr, nullptr, &T::MitMatVerwijderenClick, gekoppeld},
         lijn,
         {"MitMatVooraan", u"Vooraan", nullptr, nullptr, [](T& v) { v.verplaatsFoto(0); }, naarVoren},
         {"MitMatNaarvoren", u"Naar voren", nullptr, nullptr, [](T& v) { v.verplaatsFoto(fotoIndex() - 1); },
          naarVoren},
         {"MitMatNaarachteren", u"Naar achteren", nullptr, nullptr, [](T& v) { v.verplaatsFoto(fotoIndex() + 1); },
          naarAchteren},
         {"MitMatAchteraan", u"Achteraan", nullptr, nullptr, [](T& v) { v.verplaatsFoto(laatsteFoto()); },
          naarAchteren}});

    voegOpdrachtenToe("MenuHoofdvenster", "MitToonNotitie",
                      {{"MitToonMateriaal", u"&Materiaal", "Alt+Shift+M", nullptr, &T::MitToonMateriaalClick,
                        [](Stand s) { return s.personen; }}});
    actie("MitToonMateriaal")->setCheckable(true);
    voegOpdrachtenToe("MenuBeeld", "ActVensterVenster",
                      {{"ActVensterMateriaal", u"&Materiaal...", "Ctrl+Shift+M", "materiaal", &T::MitMateriaalClick,
                        [](Stand s) { return s.boom && Database->materiaallijst.aantal() > 0; }}});
    voegKnoppenToe("TBVenster", {{"ButMateriaal", "ActVensterMateriaal"}});
    heropenMetStamboom(eVenstersoort::materiaal, NsProgrammaSettings::MaterialList.Visible, "ActVensterMateriaal");
    connect(this, &T::opdrachtenBijgewerkt, this, [this] { zetMateriaalMenu(); });
    bindMateriaalpaneel();
}

void TFrmPersoon::bindMateriaalpaneel()
{
    Materiaalpaneel& p = *materiaalpaneel;
    const auto knop = [this](QToolButton* welke, const char* beeld, std::function<void()> klik) {
        welke->setIcon(pictogram(beeld));
        connect(welke, &QToolButton::clicked, this, veilig("TFrmPersoon::ButFotoClick", std::move(klik)));
    };
    knop(p.ButFotoStart, "eerste", [this] { toonFoto(0); });
    knop(p.ButFotoPrev, "vorige", [this] { toonFoto(fotoIndex() - 1); });
    knop(p.ButMediaPlay, "afspelen", [&p] { p.Foto->open(); });
    knop(p.ButFotoNext, "volgende", [this] { toonFoto(fotoIndex() + 1); });
    knop(p.ButFotoEnd, "laatste", [this] { toonFoto(laatsteFoto()); });
    knop(p.imgKoppelingen, "gezin", [this] { imgKoppelingenMouseDown(); });
    knop(p.ButMatDown, "keuzemenu",
         [&p] { p.PupFoto->popup(p.ButMatDown->mapToGlobal(p.ButMatDown->rect().bottomLeft())); });
    connect(p.TrackBarFoto, &QSlider::valueChanged, this, veilig("TFrmPersoon::TrackBarFotoChange", [this](int index) {
                if (!bezigMetBijwerken)
                    toonFoto(index);
            }));
    // What was just typed may add a choice, such as the baptism.
    new Gebeurtenishaak(p._PHOTEVNT, QEvent::MouseButtonPress,
                        veilig("TFrmPersoon::VeldExit", [this] { veldAfronden(); }));
    connect(p._PHOTEVNT, &QComboBox::activated, this,
            veilig("TFrmPersoon::_PHOTEVNTChange", [this](int keuze) { _PHOTEVNTChange(keuze); }));
    connect(p.Foto, &Fotovak::leegDubbelGeklikt, actie("MitMatToevoegen"), &QAction::trigger);
    connect(p.PupFoto, &QMenu::aboutToShow, this, veilig("TFrmPersoon::PupFotoPopup", [this] { veldAfronden(); }));
    p.pnlMateriaal->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(p.pnlMateriaal, &QWidget::customContextMenuRequested, this,
            [&p](const QPoint& plaats) { p.PupFoto->popup(p.pnlMateriaal->mapToGlobal(plaats)); });
}

// ---- showing

void TFrmPersoon::vulMateriaalLijst()
{
    Materiaalpaneel& p = *materiaalpaneel;
    ClsPersoonHoofdvenster& persoon = *huidigePersoon;
    herstelFotoGebeurtenissen(persoon);
    const ClsMateriaalHoofdvenster item = persoon.huidigMateriaal();
    const bool gevuld = !persoon.materiaal.empty();
    p.pnlMateriaal->setVisible(PreferencesScreenMain.ShowImages);
    p.Foto->zetLegeTekst(alleenLezenModus ? QString() : ClsVertaler::vertaal(toevoeghint));
    p.Foto->toon(Database->materiaalteksten.leesTekst(item.pad), item.type == mtFoto);
    p._PHOTTITL->setToolTip(ClsVertaler::vertaal(gevuld ? u"Omschrijving van materiaal"_s : toevoeghint));
    p._PHOTTITL->setEnabled(gevuld);
    const int hoogte = std::max(int(MainScreen.PanelFotoTitleHeight), p._PHOTTITL->fontMetrics().height() + 12);
    p.Splitter1->setSizes({std::max(1, p.Splitter1->height() - hoogte - p.Splitter1->handleWidth()), hoogte});
    p.TrackBarFoto->setRange(0, std::max(0, laatsteFoto()));
    p.TrackBarFoto->setPageStep(std::max(1, laatsteFoto() / 10));
    p.TrackBarFoto->setValue(fotoIndex());
    p.LblMateriaal->setText(gevuld ? u"%1:%2"_s.arg(fotoIndex() + 1).arg(laatsteFoto() + 1) : QString());
    vulFotoGebeurtenissen();

    p.anderePersonen.clear();
    for (const auto& koppeling : eigenaarsVan(Database->materiaalkoppelingen, item.id, itemMateriaal))
        if (koppeling.soort2 == itemPersoon && koppeling.id2 != persoon.persoonId)
            p.anderePersonen.push_back(koppeling.id2);
    const bool gedeeld = !p.anderePersonen.empty();
    p.imgKoppelingen->setEnabled(gedeeld);
    p.imgKoppelingen->setToolTip(
        ClsVertaler::vertaal(gedeeld ? u"Toon de andere personen waaraan dit bestand gekoppeld is."_s
                                     : u"Het bestand is niet aan andere personen gekoppeld."_s));
    p.LblAantalKoppelingen->setNum(int(p.anderePersonen.size()));
    p.LblAantalKoppelingen->setVisible(gedeeld);

    p.ThumbnailListGeboorte->toon(persoon.materiaal, {fgGeboorte, fgGeboorteaangifte, fgDoop}, persoon.persoonId);
    p.ThumbnailListRelatie->toon(persoon.materiaal, {fgOndertrouw, fgRelatie, fgKerkelijk, fgScheiding},
                                 persoon.relatieId);
    p.ThumbnailListOverlijden->toon(persoon.materiaal, {fgOverlijden, fgOverlijdensaangifte, fgLijkbezorging},
                                    persoon.persoonId);
    // Whoever works in the media window keeps the item that he chose there.
    if (TFrmMateriaal* venster = openMateriaalvenster(); venster && gevuld && !venster->isActiveWindow())
        venster->selecteerMateriaal(item.id);
}

void TFrmPersoon::vulFotoGebeurtenissen()
{
    Materiaalpaneel& p = *materiaalpaneel;
    const bool gevuld = fotoIndex() >= 0;
    auto nieuwe = gevuld ? fotoGebeurtenissen(*huidigePersoon) : std::vector<Fotogebeurtenis>();
    if (nieuwe != p.gebeurtenissen) { // emptying the list loses a choice that the user is making in it
        p.gebeurtenissen = std::move(nieuwe);
        p._PHOTEVNT->clear();
        for (const Fotogebeurtenis& gebeurtenis : p.gebeurtenissen)
            p._PHOTEVNT->addItem(gebeurtenis.omschrijving);
    }
    p._PHOTEVNT->setCurrentIndex(zoekFotoGebeurtenis(p.gebeurtenissen, huidigePersoon->huidigMateriaal()));
    QAbstractItemView* keuzen = p._PHOTEVNT->view(); // wider than the panel when a text needs it
    keuzen->setMinimumWidth(std::clamp(keuzen->sizeHintForColumn(0) + 20, 0, NsStyle::schaal(450)));
    p._PHOTEVNT->setVisible(gevuld);
    p.LabelMateriaalGebeurtenis->setVisible(gevuld);
}

void TFrmPersoon::zetMateriaalMenu()
{
    Materiaalpaneel& p = *materiaalpaneel;
    for (QWidget* knop : {p.ButFotoStart, p.ButFotoPrev})
        knop->setEnabled(fotoIndex() > 0);
    for (QWidget* knop : {p.ButFotoNext, p.ButFotoEnd})
        knop->setEnabled(fotoIndex() < laatsteFoto());
    p.ButMediaPlay->setEnabled(fotoIndex() >= 0);
    p.TrackBarFoto->setEnabled(laatsteFoto() > 0);
    p._PHOTPRIV->setEnabled(fotoIndex() >= 0 && !alleenLezenModus);
    p._PHOTEVNT->setEnabled(!alleenLezenModus);
    actie("MitToonMateriaal")->setChecked(PreferencesScreenMain.ShowImages);
    if (ui->PageMain->currentWidget() != ui->TabPersoon) // the user must see what he unlinks
        actie("ActPersoonMateriaalVerwijderen")->setEnabled(false);
}

void TFrmPersoon::toonFoto(int index)
{
    veldVastleggen();
    if (huidigePersoon && !houdtFotoVast())
        huidigePersoon->zetFotoIndex(index);
    vensterVernieuwen();
}

void TFrmPersoon::toonPersoonMetMateriaal(std::uint32_t persoonId, std::uint32_t materiaalId)
{
    gaNaarPersoon(persoonId);
    ui->PageMain->setCurrentWidget(ui->TabPersoon);
    for (int i = 0; i <= laatsteFoto(); ++i)
        if (huidigePersoon->materiaal[std::size_t(i)].id == materiaalId)
            return toonFoto(i);
}

void TFrmPersoon::imgKoppelingenMouseDown()
{
    QMenu pupKoppelingen(this);
    for (const std::uint32_t id : materiaalpaneel->anderePersonen)
        voegPersoonToe(&pupKoppelingen, Database->geefPersoon(id));
    pupKoppelingen.exec(
        materiaalpaneel->imgKoppelingen->mapToGlobal(QPoint(0, materiaalpaneel->imgKoppelingen->height())));
}

void TFrmPersoon::MitToonMateriaalClick()
{
    PreferencesScreenMain.ShowImages = !PreferencesScreenMain.ShowImages;
    vensterVernieuwen();
}

void TFrmPersoon::MitMateriaalClick()
{
    veldVastleggen();
    const bool isNieuw = !vensterverwijzingen.zoek(eVenstersoort::materiaal);
    auto* venster = vensterverwijzingen.zoekOfMaak<TFrmMateriaal>(eVenstersoort::materiaal, this);
    if (isNieuw) {
        connect(venster, &TFrmMateriaal::getypt, this, &TFrmPersoon::menuStatusBijwerken);
        venster->addAction(actie("ActBestandSave")); // its key works while the user writes
        connect(venster, &TFrmMateriaal::persoonGekozen, this,
                veilig("TFrmPersoon::toonPersoonMetMateriaal",
                       [this](std::uint32_t persoonId, std::uint32_t id) { toonPersoonMetMateriaal(persoonId, id); }));
    }
    venster->show();
    venster->vernieuwLijst();
    if (fotoIndex() >= 0)
        venster->selecteerMateriaal(huidigePersoon->huidigMateriaalId());
    haalNaarVoren(venster);
}

// ---- changing

void TFrmPersoon::MitMatToevoegenClick()
{
    using namespace Materiaalbeheer;
    veldVastleggen();
    if (houdtFotoVast())
        return;
    if (NsEigenschappen::waarden.Files.isEmpty() && !kiesMateriaalmap(this))
        return;
    const QStringList bestanden = kiesBestanden(this);
    if (bestanden.isEmpty() || !huidigePersoon)
        return;
    const int modus =
        ligtInMateriaalmap(bestanden.constFirst()) ? maakKopie : TDlgMateriaalNietInVoorkeurLokatie(this).ShowModal();
    if (modus != maakKopie && modus != verplaats)
        return;
    const std::uint32_t persoonId = huidigePersoon->persoonId;
    const int eerste = fotoIndex() + 1;
    int positie = eerste;
    for (const QString& bestand : bestanden)
        positie += koppelBestand(*Database, persoonId, positie, bestand, Kopieermodus(modus));
    huidigePersoon->laadMateriaal();
    toonFoto(positie > eerste ? eerste : eerste - 1);
}

void TFrmPersoon::MitMatVerwijderenClick()
{
    veldVastleggen();
    if (fotoIndex() < 0 ||
        stelVraagOnthoudVast(Onthoudvraag::bestandOntkoppelen, omAltijdJa, u"Bestand ontkoppelen?"_s) != Antwoord::ja)
        return;
    Materiaalbeheer::ontkoppelBestand(*Database, huidigePersoon->persoonId, huidigePersoon->huidigMateriaalId());
    huidigePersoon->laadMateriaal();
    vensterVernieuwen();
}

void TFrmPersoon::verplaatsFoto(int naar)
{
    veldVastleggen();
    if (houdtFotoVast())
        return;
    Materiaalbeheer::verplaatsNaar(*Database, huidigePersoon->persoonId, fotoIndex(), naar);
    huidigePersoon->laadMateriaal();
    toonFoto(naar);
}

void TFrmPersoon::_PHOTEVNTChange(int keuze)
{
    if (keuze < 0 || fotoIndex() < 0 || alleenLezenModus)
        return;
    const Fotogebeurtenis gebeurtenis = materiaalpaneel->gebeurtenissen.at(std::size_t(keuze));
    Materiaalbeheer::zetGebeurtenis(*Database, huidigePersoon->persoonId, huidigePersoon->huidigMateriaalId(),
                                    gebeurtenis.soort, gebeurtenis.id);
    vensterVernieuwen();
}
