#include "sCmpPersonenlijst.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/nsLijstHelper.h"
#include "dates/clsDatum.h"
#include "dates/clsDatumEnTijd.h"
#include "lists/vensters/aanvullen.h"
#include "platform/buitenwereld.h"
#include "platform/tColor.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/nsStringtool.h"
#include "services/vensters/nsStyle.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/clsBestandMetTekstrecords.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::PersonsList;

namespace
{
std::vector<TCmpPersonenlijst*> ClsPersonenlijsten; // those that exist

// The number of a column is its place here; the settings and the sort keys know it by that number.
enum Kolom {
    tussenvoegsel,
    achternaam,
    voornaam,
    roepnaam,
    geboren,
    geborenTe,
    overleden = 7,
    overledenTe,
    uitzoeken = 10,
    geslacht,
    code,
    symbolen,
    gewijzigd,
    nummer,
    relatie,
    generatie,
    match,
    aantalKolommen
};
// A column without a heading keeps its place in the settings, out of sight: nobody fills it.
constexpr const char16_t* koppen[aantalKolommen] = {u"Tussenvoegsel",
                                                    u"Achternaam",
                                                    u"Voornaam",
                                                    u"Roepnaam",
                                                    u"Geboren/gedoopt",
                                                    u"Plaats geboren/gedoopt",
                                                    u"",
                                                    u"Overleden/begraven",
                                                    u"Plaats overleden/begraven",
                                                    u"",
                                                    u"Uitzoeken",
                                                    u"M/V",
                                                    u"Code",
                                                    u"Symbolen",
                                                    u"Gewijzigd",
                                                    u"Intern#",
                                                    u"",
                                                    u"Generatie",
                                                    u""};

std::uint32_t eerste(std::uint32_t een, std::uint32_t anders)
{
    return een ? een : anders;
}

QString datum(std::uint32_t waarde)
{
    return waarde ? ClsDatum(waarde).datumNaarTekst() : QString();
}

QString uitzoekpunten(const ClsPersoon& p)
{
    QStringList punten;
    const auto merk = [&](unsigned staat, const char16_t* woord) {
        if (staat)
            punten << ClsVertaler::vertaal(QString::fromUtf16(woord));
    };
    merk(p.uitzoekenGeboorteGet(), u"geboorte");
    merk(p.uitzoekenRelatieGet(), u"relatie");
    merk(p.uitzoekenKinderenGet(), u"kinderen");
    merk(p.uitzoekenOverlijdenGet(), u"overlijden");
    const auto eigen = [&](unsigned staat, std::uint32_t omschrijving) {
        if (staat)
            punten << (omschrijving ? Database->uitzoekteksten.leesTekst(omschrijving) : u"?"_s);
    };
    eigen(p.uitzoekenVariabele1Get(), p.geefUitzoekenId1());
    eigen(p.uitzoekenVariabele2Get(), p.geefUitzoekenId2());
    eigen(p.uitzoekenVariabele3Get(), p.geefUitzoekenId3());
    return punten.join(u", "_s);
}

QString celtekst(int kolom, const ClsPersoon& p)
{
    const ClsDatabase& boom = *Database;
    switch (kolom) {
    case tussenvoegsel:
        return boom.tussenvoegsels.leesTekst(p.geefTussenvoegselId());
    case achternaam:
        return boom.achternamen.leesTekst(p.achternaamGet());
    case voornaam:
        return boom.voornamen.leesTekst(p.voornaamGet());
    case roepnaam:
        return boom.voornamen.leesTekst(p.roepnaamGet());
    case geboren:
        return datum(p.geboortedatumOfVervanger());
    case geborenTe:
        return boom.plaatsen.leesTekst(eerste(p.geboorteplaatsGet(), p.doopplaatsGet()));
    case overleden:
        return datum(p.overlijdensdatumOfVervanger());
    case overledenTe:
        return boom.plaatsen.leesTekst(eerste(p.overlijdensplaatsGet(), p.begrafenisplaatsGet()));
    case uitzoeken:
        return uitzoekpunten(p);
    case geslacht:
        return ClsVertaler::vertaal(p.geslachtGet() == gsVrouw ? u"V"_s : p.geslachtGet() == gsMan ? u"M"_s : u"M/V"_s);
    case code:
        return boom.codes.leesTekst(p.geefCodeId());
    case gewijzigd: {
        const ClsDatumEnTijd stempel = p.wijzigingsstempel();
        return datum(stempel.datum.waarde()) + u' ' + stempel.tijd.tijdNaarTekst(1);
    }
    case nummer:
        return QString::number(p.idGet());
    case generatie:
        return boom.generatiesTekst(p, false);
    default:
        return {};
    }
}

int breedteOpScherm(int kolom, const QFontMetrics& maat)
{
    if (!*koppen[kolom])
        return 0;
    const int breedte = PersonsList.ColumnVWidth[static_cast<std::size_t>(kolom)];
    const int opScherm = NsStyle::schaal(breedte);
    // Until the user chooses another width, a date fits.
    if ((kolom == geboren || kolom == overleden) && breedte == NsProgrammaSettings::breedtePersonenkolom(kolom))
        return std::max(opScherm, maat.horizontalAdvance(u"±31-12-2000 "_s) + 12);
    return opScherm;
}

// The texts that a column takes its own from; null for a column of another kind.
ClsTekstlijst* tekstlijstVan(int kolom)
{
    switch (kolom) {
    case tussenvoegsel:
        return &Database->tussenvoegsels;
    case achternaam:
        return &Database->achternamen;
    case voornaam:
    case roepnaam:
        return &Database->voornamen;
    case geborenTe:
    case overledenTe:
        return &Database->plaatsen;
    case code:
        return &Database->codes;
    default:
        return nullptr;
    }
}

// People look for what the list is sorted by, when that is a text; else for a name.
int zoekkolom()
{
    const int kolom = PersonsList.ColumnSort[0] - 1;
    return kolom >= 0 && kolom < aantalKolommen && tekstlijstVan(kolom) ? kolom : achternaam;
}

bool isSorteerbaar(int kolom)
{
    return kolom != symbolen && *koppen[kolom];
}

QString koptekst(int kolom)
{
    QString text = ClsVertaler::vertaal(QString::fromUtf16(koppen[kolom]));
    for (int rang = 0; rang < aantalKolommen && PersonsList.ColumnSort[static_cast<std::size_t>(rang)]; ++rang)
        if (PersonsList.ColumnSort[static_cast<std::size_t>(rang)] == kolom + 1)
            text += u" (%1)"_s.arg(rang + 1);
    return NsStringtool::naarHtml(text);
}
} // namespace

TCmpPersonenlijst::TCmpPersonenlijst(QWidget* ouder)
    : QWidget(ouder), GrdPersonen(new Rooster(this)), EdtZoek(new QLineEdit(this)),
      ButSorteerslot(new QToolButton(this))
{
    auto* indeling = new QVBoxLayout(this);
    indeling->setContentsMargins({});
    indeling->setSpacing(0);
    auto* balk = new QHBoxLayout;
    balk->addWidget(EdtZoek);
    balk->addWidget(ButSorteerslot);
    indeling->addLayout(balk);
    indeling->addWidget(GrdPersonen);
    bouwBalk();
    GrdPersonen->setObjectName(u"GrdPersonen"_s);
    GrdPersonen->zetVorm(aantalKolommen, 1);
    GrdPersonen->zetAantalRijen(1);
    GrdPersonen->zetRijhoogte(NsStyle::rijhoogte());
    GrdPersonen->zetKolommenVerplaatsbaar(true);
    GrdPersonen->zetMeerkeuze(true);
    GrdPersonen->onZoek = [this](const QString& begin) { return zoekRij(begin); };
    GrdPersonen->onTekst = [this](int kolom, int rij) -> QString {
        if (rij == 0)
            return koptekst(kolom);
        const ClsPersoon persoon = Database ? Database->geefPersoon(persoonOpRij(rij)) : ClsPersoon();
        if (persoon.idGet() == 0)
            return {};
        return kolom == symbolen ? NsLijstHelper::symbolenHtml(persoon, false)
                                 : NsLijstHelper::kleurHtml(persoon) +
                                       NsStringtool::naarHtml(celtekst(kolom, persoon)) + u"</FONT>"_s;
    };
    const auto ga = [this](int, int rij) {
        if (const std::uint32_t id = persoonOpRij(rij))
            Q_EMIT persoonGekozen(id);
    };
    connect(GrdPersonen, &Rooster::geklikt, this,
            veilig("TCmpPersonenlijst::geklikt", [ga](int kolom, int rij, Qt::MouseButton knop) {
                // With one of these keys the user chooses several persons.
                if (knop == Qt::LeftButton && !(buitenwereld().toetsen() & (Qt::ShiftModifier | Qt::ControlModifier)))
                    ga(kolom, rij);
            }));
    connect(GrdPersonen, &Rooster::verwijderToets, this, veilig("TCmpPersonenlijst::verwijderen", [this] {
                if (!alleenLezenModus)
                    Q_EMIT verwijderenGevraagd(gekozenPersonen());
            }));
    GrdPersonen->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(GrdPersonen, &QWidget::customContextMenuRequested, this,
            veilig("TCmpPersonenlijst::lijstmenu", [this](const QPoint& plaats) { lijstmenu(plaats); }));
    connect(GrdPersonen, &Rooster::dubbelGeklikt, this, veilig("TCmpPersonenlijst::dubbelGeklikt", ga));
    connect(GrdPersonen, &Rooster::kopGeklikt, this,
            veilig("TCmpPersonenlijst::kopGeklikt", [this](int kolom) { sorteerOp(kolom); }));
    connect(GrdPersonen, &Rooster::kolombreedteGewijzigd, this,
            veilig("TCmpPersonenlijst::kolombreedteGewijzigd", [this](int kolom, int breedte) {
                PersonsList.ColumnVWidth[static_cast<std::size_t>(kolom)] =
                    qRound(breedte / NsStyle::geefSchaalfactor());
                for (TCmpPersonenlijst* lijst : ClsPersonenlijsten)
                    if (lijst != this)
                        lijst->pasKolommenToe();
            }));
    connect(GrdPersonen, &Rooster::kolomVerplaatst, this,
            veilig("TCmpPersonenlijst::kolomVerplaatst", [this] { onthoudKolomvolgorde(); }));
    QHeaderView* kop = GrdPersonen->horizontalHeader();
    kop->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(kop, &QWidget::customContextMenuRequested, this,
            veilig("TCmpPersonenlijst::kolommenmenu", [this](const QPoint& plaats) { kolommenmenu(plaats); }));
    pasKolommenToe();
    ClsPersonenlijsten.push_back(this);
}

TCmpPersonenlijst::~TCmpPersonenlijst()
{
    std::erase(ClsPersonenlijsten, this);
}

std::uint32_t TCmpPersonenlijst::persoonOpRij(int rij) const
{
    return Database && rij >= 1 && rij <= int(rijen.size()) ? rijen[std::size_t(rij - 1)] : 0;
}

void TCmpPersonenlijst::laadLijst(std::uint32_t persoonId)
{
    const std::uint32_t gekozen = persoonId ? persoonId : persoonOpRij(GrdPersonen->huidigeRij());
    rijen.clear();
    if (Database)
        Database->personenlijst.leesVolgorde(rijen);
    const int aantal = 1 + int(rijen.size());
    if (aantal != GrdPersonen->aantalRijen()) {
        const bool isNieuw = GrdPersonen->aantalRijen() == 1;
        GrdPersonen->zetAantalRijen(aantal);
        if (isNieuw)
            QTimer::singleShot(0, this, [this] { toonNamen(); }); // when the frame has its width
    }
    GrdPersonen->vernieuw();
    if (!gekozen || !Database)
        return;
    const int rij = Database->positieInPersonenlijst(gekozen) + 1;
    if (persoonId || rij != GrdPersonen->huidigeRij())
        GrdPersonen->zetHuidigeRij(rij);
}

// A narrow list begins with the names, whatever stands before them.
void TCmpPersonenlijst::toonNamen()
{
    const QHeaderView* kop = GrdPersonen->horizontalHeader();
    const int links = kop->sectionPosition(achternaam);
    if (links + kop->sectionSize(achternaam) > GrdPersonen->viewport()->width())
        GrdPersonen->horizontalScrollBar()->setValue(links);
}

// ---- finding a person

void TCmpPersonenlijst::bouwBalk()
{
    EdtZoek->setObjectName(u"EdtZoek"_s);
    EdtZoek->setPlaceholderText(u"Zoeken"_s);
    EdtZoek->setAccessibleName(EdtZoek->placeholderText());
    EdtZoek->setClearButtonEnabled(true);
    vulAanUit(EdtZoek, [] { return Database ? tekstlijstVan(zoekkolom()) : nullptr; });
    connect(EdtZoek, &QLineEdit::textChanged, this,
            veilig("TCmpPersonenlijst::EdtZoekChange", [this](const QString& text) {
                if (const int rij = zoekRij(text); rij > 0)
                    GrdPersonen->zetHuidigeRij(rij);
            }));
    connect(EdtZoek, &QLineEdit::returnPressed, this, veilig("TCmpPersonenlijst::EdtZoekEnter", [this] {
                if (const std::uint32_t id = persoonOpRij(GrdPersonen->huidigeRij()))
                    Q_EMIT persoonGekozen(id);
            }));
    ButSorteerslot->setObjectName(u"ButSorteerslot"_s);
    ButSorteerslot->setIcon(pictogram("slot"));
    ButSorteerslot->setAutoRaise(true);
    ButSorteerslot->setCheckable(true);
    connect(ButSorteerslot, &QToolButton::clicked, this,
            veilig("TCmpPersonenlijst::ButSorteerslotClick", [](bool vast) {
                PersonsList.LockSort = vast;
                for (TCmpPersonenlijst* lijst : ClsPersonenlijsten)
                    lijst->zetSlot();
            }));
    zetSlot();
}

void TCmpPersonenlijst::verbergBalk()
{
    EdtZoek->hide();
    ButSorteerslot->hide();
}

void TCmpPersonenlijst::zetSlot()
{
    ButSorteerslot->setChecked(PersonsList.LockSort);
    ButSorteerslot->setToolTip(
        ClsVertaler::vertaal(PersonsList.LockSort ? u"Sortering vrijgeven"_s : u"Sortering vastzetten"_s));
    ButSorteerslot->setAccessibleName(ButSorteerslot->toolTip());
}

// The row of the first person whose text begins so; -1 when there is none. Behind a surname may follow the first name.
int TCmpPersonenlijst::zoekRij(const QString& begin) const
{
    if (!Database || begin.isEmpty())
        return -1;
    const int kolom = zoekkolom();
    const bool metVoornaam = kolom == achternaam && begin.contains(u' ');
    const auto past = [&](const ClsPersoon& persoon) {
        QString text = celtekst(kolom, persoon);
        if (metVoornaam)
            text += u' ' + celtekst(voornaam, persoon);
        return text.startsWith(begin, Qt::CaseInsensitive);
    };
    for (std::size_t i = 0; i < rijen.size(); ++i) {
        const ClsPersoon* persoon = Database->personenlijst.zoek(rijen[i]);
        if (persoon && past(*persoon) && past(Database->geefPersoon(rijen[i]))) // as far as it may be seen
            return int(i) + 1;
    }
    return -1;
}

std::vector<std::uint32_t> TCmpPersonenlijst::gekozenPersonen() const
{
    std::vector<std::uint32_t> personen;
    for (const int rij : GrdPersonen->gekozenRijen())
        if (const std::uint32_t id = persoonOpRij(rij))
            personen.push_back(id);
    return personen;
}

void TCmpPersonenlijst::lijstmenu(const QPoint& plaats)
{
    const std::vector<std::uint32_t> personen = gekozenPersonen();
    if (personen.empty())
        return;
    QMenu menu(this);
    QAction* verwijder = menu.addAction(ClsVertaler::vertaal(u"Verwijder..."_s));
    verwijder->setEnabled(!alleenLezenModus);
    if (menu.exec(GrdPersonen->mapToGlobal(plaats)) == verwijder)
        Q_EMIT verwijderenGevraagd(personen);
}

// ---- columns

void TCmpPersonenlijst::pasKolommenToe()
{
    const QSignalBlocker stil(GrdPersonen);
    QHeaderView* kop = GrdPersonen->horizontalHeader();
    for (int plaats = 0; plaats < aantalKolommen; ++plaats)
        kop->moveSection(kop->visualIndex(PersonsList.ColumnOrder[static_cast<std::size_t>(plaats)]), plaats);
    for (int kolom = 0; kolom < aantalKolommen; ++kolom)
        GrdPersonen->zetKolombreedte(kolom, breedteOpScherm(kolom, GrdPersonen->fontMetrics()));
    GrdPersonen->zetKleuren(naarQColor(TColor(PreferencesScreen.ColorSelection)),
                            naarQColor(TColor(PreferencesScreen.ColorFrame)));
    GrdPersonen->vernieuw();
}

void TCmpPersonenlijst::onthoudKolomvolgorde()
{
    const QHeaderView* kop = GrdPersonen->horizontalHeader();
    for (int plaats = 0; plaats < aantalKolommen; ++plaats)
        PersonsList.ColumnOrder[static_cast<std::size_t>(plaats)] = kop->logicalIndex(plaats);
    for (TCmpPersonenlijst* lijst : ClsPersonenlijsten)
        if (lijst != this)
            lijst->pasKolommenToe();
}

// The column leads; the former ones decide between equals.
void TCmpPersonenlijst::sorteerOp(int kolom)
{
    if (!isSorteerbaar(kolom) || PersonsList.LockSort || !Database)
        return;
    std::vector<int> sleutels = {kolom + 1};
    for (const int sleutel : PersonsList.ColumnSort)
        if (sleutel != 0 && sleutel != kolom + 1)
            sleutels.push_back(sleutel);
    sleutels.resize(aantalKolommen, 0);
    for (std::size_t i = 0; i < sleutels.size(); ++i)
        PersonsList.ColumnSort[i] = sleutels[i];
    sorteer();
}

void TCmpPersonenlijst::sorteer()
{
    if (!Database)
        return;
    const Zandloper wacht;
    const std::uint32_t id = persoonOpRij(GrdPersonen->huidigeRij());
    Database->personenlijst.sorteer(true);
    for (TCmpPersonenlijst* lijst : ClsPersonenlijsten)
        lijst->laadLijst(id);
}

void TCmpPersonenlijst::kolommenmenu(const QPoint& plaats)
{
    QMenu menu(this);
    for (int kolom = 0; kolom < aantalKolommen; ++kolom) {
        if (!*koppen[kolom])
            continue;
        auto& breedte = PersonsList.ColumnVWidth[static_cast<std::size_t>(kolom)];
        auto& vorige = PersonsList.ColumnWidth[static_cast<std::size_t>(kolom)];
        QAction* keuze = menu.addAction(ClsVertaler::vertaal(QString::fromUtf16(koppen[kolom])));
        keuze->setCheckable(true);
        keuze->setChecked(breedte != 0);
        connect(keuze, &QAction::triggered, this, veilig("TCmpPersonenlijst::kolommenmenu", [&](bool tonen) {
                    if (!tonen)
                        vorige = int(breedte);
                    breedte = tonen ? int(vorige) : 0;
                }));
    }
    menu.addSeparator();
    connect(menu.addAction(ClsVertaler::vertaal(u"Standaardinstelling"_s)), &QAction::triggered, this,
            veilig("TCmpPersonenlijst::standaard", [this] {
                NsProgrammaSettings::standaardKolommenPersonenlijst();
                sorteer();
            }));
    if (menu.exec(GrdPersonen->horizontalHeader()->mapToGlobal(plaats)))
        for (TCmpPersonenlijst* lijst : ClsPersonenlijsten)
            lijst->pasKolommenToe();
}
