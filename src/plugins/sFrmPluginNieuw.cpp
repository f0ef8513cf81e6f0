/*
 * Lists the installed parts in a tree, shows versions and information page of the chosen one, and
 * looks up what a typed, picked or linked location offers. Tree nodes hold the path of the
 * description file, not a position, so the tree can be sorted apart from the opener's list. A
 * choice runs through TreeChange to toonPagina; a location runs through toonInformatie, which
 * decides whether it may be added. Both share the browser and the add button, so the last one
 * called determines what is seen. While installatieBezig is set, the window refuses to close and
 * package links are ignored.
 */
#include "sFrmPluginNieuw.h"
#include "pakketten.h"
#include "platform/bestandssysteem.h"
#include "platform/nsTekst.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include "services/vensters/vensterplaats.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/nsDeelbestanden.h"
#include "ui_sFrmPluginNieuw.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::Plugin;

namespace
{
constexpr int helpProgramma = 11810000, helpInvoegtoepassingen = 11820000;
constexpr QSize standaardmaat(700, 550);
// Matches the marker in any case and with plain or percent-encoded brackets, so both [plugin] and
// %5BPLUGIN%5D are found.
const QRegularExpression linkmerk(u"(\\[|%5B)PLUGIN(\\]|%5D)"_s, QRegularExpression::CaseInsensitiveOption);

// In the order of the code units, not of the user's language.
struct Knoop : QTreeWidgetItem {
    using QTreeWidgetItem::QTreeWidgetItem;
    bool operator<(const QTreeWidgetItem& ander) const override { return text(0) < ander.text(0); }
};

void zetRood(QLabel* label, bool rood)
{
    // A fresh palette sets no colours of its own, so a label that was red before falls back to the
    // normal text colour.
    QPalette palet;
    if (rood)
        palet.setColor(QPalette::WindowText, Qt::red);
    label->setPalette(palet);
}
} // namespace

TFrmPluginNieuw::TFrmPluginNieuw(QWidget* eigenaar, Pakketlijst& lijst, ClsThreadPlugin::Modus modus, Herstart herstart)
    : ClsVensterbasis(eigenaar), modus(modus), ui(new Ui::FrmPluginNieuw), lijst(lijst), herstart(std::move(herstart))
{
    zetVenstersoort(eVenstersoort::plugin);
    bouw(*ui);
    const bool invoegtoepassingen = modus == ClsThreadPlugin::invoegtoepassingen;
    setProperty("HelpContext", invoegtoepassingen ? helpInvoegtoepassingen : helpProgramma);
    setWindowTitle(invoegtoepassingen ? u"Versiebeheer invoegtoepassingen"_s : u"Versiebeheer Kwistel"_s);
    ui->LblLocatie->setText(invoegtoepassingen ? u"Invoegtoepassingen"_s : u"Onderdelen"_s);
    ui->MitBijwerken->setText(invoegtoepassingen ? u"Invoegtoepassing bijwerken"_s : u"Onderdeel bijwerken"_s);
    ui->ButBijwerken->setToolTip(ui->MitBijwerken->text());
    ui->PnlRightClientBottom->setVisible(invoegtoepassingen);
    ui->MitVerwijderen->setVisible(invoegtoepassingen);
    ui->ProgressDownload->hide();
    ui->ProgressUnzip->hide();
    // Extra width goes to the right-hand pane; the tree keeps its size when the window grows.
    ui->Splitter->setStretchFactor(1, 1);
    ui->Splitter->setSizes({NsStyle::schaal(160), NsStyle::schaal(340)});
    ui->Browser->weigerPdf = NsBestand::weigerOpenStamboom;

    ui->MitBijwerken->setIcon(pictogram("nieuweversie"));
    ui->MitVerwijderen->setIcon(pictogram("wissen"));
    ui->ButPluginDelete->setIcon(pictogram("wissen"));
    ui->ButInformatie->setIcon(pictogram("informatie"));
    ui->ButOpenDialoog->setIcon(pictogram("openen"));
    ui->Tree->addActions({ui->MitBijwerken, ui->MitVerwijderen});
    bindControls();
}

TFrmPluginNieuw::~TFrmPluginNieuw()
{
    // The controls are destroyed after this body has run. A tree that then reports a changed
    // selection, or a browser that asks about a page, would otherwise call into a window that is
    // already half gone.
    ui->Tree->disconnect(this);
    ui->Browser->voorNavigatie = nullptr;
}

void TFrmPluginNieuw::bindControls()
{
    // The handlers take no arguments, so whatever the signal carries is dropped; each one reads
    // the state of the controls itself.
    const auto bind = [this](auto* control, auto signaal, const char* naam, void (TFrmPluginNieuw::*handler)()) {
        connect(control, signaal, this, veilig(naam, [this, handler] { (this->*handler)(); }));
    };
    using T = TFrmPluginNieuw;
    bind(ui->Tree, &QTreeWidget::currentItemChanged, "TFrmPluginNieuw::TreeChange", &T::TreeChange);
    bind(ui->URL, &QLineEdit::textChanged, "TFrmPluginNieuw::URLChange", &T::URLChange);
    bind(ui->ButOpenDialoog, &QToolButton::clicked, "TFrmPluginNieuw::ButOpenDialoogClick", &T::ButOpenDialoogClick);
    bind(ui->ButToevoegen, &QPushButton::clicked, "TFrmPluginNieuw::ButToevoegenClick", &T::ButToevoegenClick);
    bind(ui->MitBijwerken, &QAction::triggered, "TFrmPluginNieuw::ButBijwerkenClick", &T::ButBijwerkenClick);
    bind(ui->MitVerwijderen, &QAction::triggered, "TFrmPluginNieuw::ButVerwijderen1Click", &T::ButVerwijderen1Click);
    // The buttons trigger the menu actions, so that button and menu item share one handler.
    connect(ui->ButBijwerken, &QPushButton::clicked, ui->MitBijwerken, &QAction::trigger);
    connect(ui->ButPluginDelete, &QToolButton::clicked, ui->MitVerwijderen, &QAction::trigger);
    connect(ui->ButInformatie, &QToolButton::clicked, this,
            veilig("TFrmPluginNieuw::ButInformatieClick", [this] { toonInformatie(NsTekst::trim(ui->URL->text())); }));
    // A click on a disabled button does nothing, so Enter in an empty field has no effect.
    connect(ui->URL, &QLineEdit::returnPressed, ui->ButInformatie, &QToolButton::click);
    ui->Browser->voorNavigatie = [this](const QUrl& url, const QString&) { return BrowserBeforeNavigate2(url); };
}

void TFrmPluginNieuw::FormShow()
{
    // Zero means that no size was stored yet; the window then opens at 700 by 550.
    if (Plugin.ScreenWidth == 0)
        Plugin.ScreenWidth = standaardmaat.width();
    if (Plugin.ScreenHeight == 0)
        Plugin.ScreenHeight = standaardmaat.height();
    zetOpPlaats(this, Plugin);
    ui->URL->clear();
    // Called by hand, because clearing a field that is already empty sends no signal. It also
    // blanks the page, so it must come before vulBoom, which ends by showing the page of the
    // chosen part.
    URLChange();
    vulBoom();
}

void TFrmPluginNieuw::FormHide()
{
    onthoudPlaats(this, Plugin);
}

void TFrmPluginNieuw::FormClose(Sluitactie& actie)
{
    actie = installatieBezig ? Sluitactie::weiger : Sluitactie::verberg;
}

// The field pastes by itself; the information follows when it has.
void TFrmPluginNieuw::FormKeyDown(QKeyEvent* gebeurtenis)
{
    if (focusWidget() == ui->URL && gebeurtenis->matches(QKeySequence::Paste))
        QTimer::singleShot(0, ui->ButInformatie, &QToolButton::click);
}

// ---- the installed parts

void TFrmPluginNieuw::vulBoom()
{
    {
        // Clearing and refilling would otherwise call TreeChange on a half-filled tree; it is
        // called once when all is in place.
        const QSignalBlocker stil(ui->Tree);
        const bool isNieuw = ui->Tree->topLevelItemCount() == 0;
        const QTreeWidgetItem* vorige = ui->Tree->currentItem();
        // Copied before the tree is cleared, which deletes the node that `vorige` points to.
        const QVariant gekozen = vorige ? vorige->data(0, Qt::UserRole) : QVariant(0);
        ui->Tree->clear();
        for (int i = 0; i < int(lijst.size()); ++i)
            voegKnoopToe(lijst[size_t(i)], i);
        // Must precede the sorting: at first filling, node 0 is still the first part of the list.
        // With Kwistel, Help and Rapporten that selects Kwistel, although Help ends up on top.
        QTreeWidgetItem* teKiezen = isNieuw ? ui->Tree->topLevelItem(0) : zoekItem(ui->Tree, gekozen);
        ui->Tree->sortItems(0, Qt::AscendingOrder);
        ui->Tree->setCurrentItem(teKiezen);
    }
    TreeChange();
}

QTreeWidgetItem* TFrmPluginNieuw::voegKnoopToe(const ClsPlugin& onderdeel, int positie)
{
    static constexpr const char* programmadelen[] = {"kwistel", "help", "rapport"};
    const char* beeld = onderdeel.automatischBijwerken ? "invoegtoepassingauto" : "invoegtoepassing";
    // Positions follow the table of program parts in the list; in the plug-in mode a position says
    // nothing about the picture. A newer version overrides either choice below.
    if (modus == ClsThreadPlugin::programmadelen && positie < int(std::size(programmadelen)))
        beeld = programmadelen[positie];
    auto* knoop = new Knoop(ui->Tree, {onderdeel.naam});
    knoop->setIcon(0, pictogram(onderdeel.heeftUpdate() ? "nieuweversie" : beeld));
    knoop->setData(0, Qt::UserRole, onderdeel.beschrijvingspad);
    if (onderdeel.heeftUpdate())
        knoop->setFont(0, NsStyle::kopLettertype());
    return knoop;
}

// By its description file: two folders may hold plug-ins of one name, and a removal must take the chosen one.
ClsPlugin TFrmPluginNieuw::pluginVanKnoop(const QTreeWidgetItem* knoop) const
{
    for (const ClsPlugin& onderdeel : lijst)
        if (knoop && onderdeel.beschrijvingspad == knoop->data(0, Qt::UserRole).toString())
            return onderdeel;
    // With no node chosen, or none that matches, an empty part comes back, so TreeChange can clear
    // its labels without a separate case.
    return {{}, {}};
}

void TFrmPluginNieuw::TreeChange()
{
    const QTreeWidgetItem* knoop = ui->Tree->currentItem();
    const ClsPlugin onderdeel = pluginVanKnoop(knoop);
    ui->ButPluginDelete->setVisible(knoop && modus == ClsThreadPlugin::invoegtoepassingen);
    ui->MitVerwijderen->setEnabled(knoop);
    ui->MitBijwerken->setEnabled(onderdeel.kanBijwerken());
    ui->ButBijwerken->setEnabled(onderdeel.kanBijwerken());
    // The field counts as modified only while typed text has not been looked up. Choosing a node
    // after a lookup therefore withdraws the add button, as the page then belongs to the node.
    ui->ButToevoegen->setEnabled(ui->URL->isModified());
    ui->PnlDetails->setVisible(knoop);
    ui->LblNaam->setText(onderdeel.naam);
    ui->LblGeinstalleerd->setText(onderdeel.versie.alsVersienummer());
    toonNieuwsteVersie(onderdeel);
    toonPagina(onderdeel.info);
}

void TFrmPluginNieuw::toonNieuwsteVersie(const ClsPlugin& onderdeel)
{
    // Four outcomes: a self-updating part whose newest version is unknown reads "Onbekend" in red;
    // a newer version is red with the required program version behind it, such as "3.1 (vanaf
    // 5.0)"; a self-updating part that is current shows its version plainly; any other stays
    // blank.
    const bool onbekend = onderdeel.automatischBijwerken && onderdeel.nieuwsteOnbekend;
    const bool nieuwer = !onbekend && onderdeel.heeftUpdate();
    QString tekst;
    if (onbekend)
        tekst = ClsVertaler::vertaal(u"Onbekend"_s);
    else if (nieuwer || onderdeel.automatischBijwerken)
        tekst = onderdeel.nieuwsteVersie.alsVersienummer();
    if (nieuwer)
        tekst += u" (%1 %2)"_s.arg(ClsVertaler::vertaal(u"vanaf"_s), onderdeel.vanafKwistelversie.alsVersienummer());
    ui->LblNieuwsteVersie->setText(tekst);
    zetRood(ui->LblNieuwsteVersie, onbekend || nieuwer);
    zetRood(ui->LblLblNieuwsteVersie, nieuwer);
}

// ---- information pages, and what they offer

// An address that is itself a link to a package is not followed: a description could name itself that way.
void TFrmPluginNieuw::toonPagina(const QString& adres)
{
    if (adres.isEmpty() || adres.contains(linkmerk))
        ui->Browser->Navigate(QUrl(u"about:blank"_s));
    else
        ui->Browser->Navigate(QUrl::fromUserInput(adres));
}

void TFrmPluginNieuw::URLChange()
{
    const bool getypt = !NsTekst::trim(ui->URL->text()).isEmpty();
    ui->ButInformatie->setEnabled(getypt);
    ui->ButToevoegen->setEnabled(getypt); // which looks there first
    // The page shown so far belonged to an earlier location or part, not to the text now in the
    // field.
    toonPagina({});
}

void TFrmPluginNieuw::ButOpenDialoogClick()
{
    const QString pad = QFileDialog::getOpenFileName(this);
    if (pad.isEmpty())
        return;
    // Setting the text runs URLChange, which blanks the page and enables the add button, so the
    // lookup has to come after it.
    ui->URL->setText(pad);
    toonInformatie(pad);
}

bool TFrmPluginNieuw::BrowserBeforeNavigate2(const QUrl& url)
{
    const QString adres = url.toString(QUrl::FullyEncoded);
    const QRegularExpressionMatch merk = linkmerk.match(adres);
    // True lets the browser follow an ordinary link; a link with the marker is never opened as a
    // page.
    if (!merk.hasMatch())
        return true;
    QString doel = adres.mid(merk.capturedEnd());
    // Fully decoded only if that names an existing file. Behind the marker, a%20b.zip becomes "a
    // b.zip" either way, but in a web address other codes such as %2F stay encoded.
    const QString alsPad = QUrl::fromPercentEncoding(doel.toUtf8());
    doel = Bestandssysteem::bestaat(alsPad) ? alsPad : doel.replace(u"%20"_s, u" "_s);
    // Not called directly, because toonInformatie navigates the same browser that is still waiting
    // for this answer. `doel` is captured by value, as it must outlive this method.
    Toepassing::zodraVrij(this, "TFrmPluginNieuw::BrowserBeforeNavigate2", [this, doel] {
        if (!installatieBezig) // the list may be changing
            toonInformatie(doel);
    });
    return false;
}

void TFrmPluginNieuw::toonInformatie(const QString& nieuweLocatie)
{
    locatie = nieuweLocatie;
    ui->URL->setModified(false);
    // Disabled before the lookup, which may raise; the button then stays off for a location that
    // was never approved.
    ui->ButToevoegen->setEnabled(false);
    // The inner function ends the wait cursor before magInstalleren or the lines below can show a
    // message.
    const std::optional<ClsPlugin> pakket = [this] {
        const Zandloper zandloper;
        return leesBeschrijvingVan(locatie);
    }();
    if (pakket) {
        toonPagina(pakket->info);
        ui->ButToevoegen->setEnabled(magInstalleren(*pakket, lijst));
    } else if (Bestandssysteem::bestaat(locatie)) {
        ::toonInformatie(ClsVertaler::vertaal(u"Het gekozen bestand bevat geen invoegtoepassing."_s));
    } else {
        // Without a connection the page is blanked instead.
        toonPagina(ClsWwwWrapper::isVerbonden() ? locatie : QString()); // the user sees what is there
    }
}
