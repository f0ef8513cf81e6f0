#include "sCmpPersonenlijst.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "dates/clsDatum.h"
#include "dates/clsDatumEnTijd.h"
#include "nsLijstHelper.h"
#include "persons/vensters/zweefsamenvatting.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/nsStringtool.h"
#include "services/vensters/nsStyle.h"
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
                                                    u"Relatie",
                                                    u"Generatie",
                                                    u"Match"};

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
        return ClsVertaler::vertaal(p.geslachtGet() == 0 ? u"V"_s : p.geslachtGet() == 1 ? u"M"_s : u"M/V"_s);
    case code:
        return boom.codes.leesTekst(p.geefCodeId());
    case gewijzigd: {
        const ClsDatumEnTijd stempel = p.wijzigingsstempel();
        return datum(stempel.datum.waarde()) + u' ' + stempel.tijd.tijdNaarTekst(1);
    }
    case nummer:
        return QString::number(p.idGet());
    case relatie:
        return p.verwantschap();
    case generatie:
        return boom.generatiesTekst(p, false);
    case match:
        return p.geefOnlineMatchstatus() ? QString::number(p.geefOnlineMatchstatus()) : QString();
    default:
        return {};
    }
}

int breedteOpScherm(int kolom, const QFontMetrics& maat)
{
    const int breedte = PersonsList.ColumnVWidth[static_cast<std::size_t>(kolom)];
    const int opScherm = NsStyle::schaal(breedte);
    // Until the user chooses another width, a date fits.
    if ((kolom == geboren || kolom == overleden) && breedte == NsProgrammaSettings::breedtePersonenkolom(kolom))
        return std::max(opScherm, maat.horizontalAdvance(u"±31-12-2000 "_s) + 12);
    return opScherm;
}

bool isSorteerbaar(int kolom)
{
    return kolom != symbolen && kolom != relatie && *koppen[kolom];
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

TCmpPersonenlijst::TCmpPersonenlijst(QWidget* ouder) : QWidget(ouder), GrdPersonen(new Rooster(this))
{
    auto* indeling = new QVBoxLayout(this);
    indeling->setContentsMargins({});
    indeling->addWidget(GrdPersonen);
    GrdPersonen->setObjectName(u"GrdPersonen"_s);
    GrdPersonen->zetVorm(aantalKolommen, 1);
    GrdPersonen->zetAantalRijen(1);
    GrdPersonen->zetRijhoogte(NsStyle::rijhoogte());
    GrdPersonen->zetKolommenVerplaatsbaar(true);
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
    metSamenvatting(GrdPersonen, [this](int rij) { return persoonOpRij(rij); });
    const auto ga = [this](int, int rij) {
        if (const std::uint32_t id = persoonOpRij(rij))
            Q_EMIT persoonGekozen(id);
    };
    connect(GrdPersonen, &Rooster::geklikt, this,
            veilig("TCmpPersonenlijst::geklikt", [ga](int kolom, int rij, Qt::MouseButton knop) {
                if (knop == Qt::LeftButton)
                    ga(kolom, rij);
            }));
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
    return Database && rij >= 1 && rij <= Database->personenlijst.aantal()
               ? Database->personenlijst[static_cast<std::uint32_t>(rij - 1)]->idGet()
               : 0;
}

void TCmpPersonenlijst::laadLijst(std::uint32_t persoonId)
{
    const int rijen = 1 + (Database ? Database->personenlijst.aantal() : 0);
    if (rijen != GrdPersonen->aantalRijen()) {
        const bool isNieuw = GrdPersonen->aantalRijen() == 1;
        GrdPersonen->zetAantalRijen(rijen);
        if (isNieuw)
            QTimer::singleShot(0, this, [this] { toonNamen(); }); // when the frame has its width
    }
    GrdPersonen->vernieuw();
    if (persoonId && Database)
        GrdPersonen->zetHuidigeRij(Database->positieInPersonenlijst(persoonId) + 1);
}

// A narrow list begins with the names, whatever stands before them.
void TCmpPersonenlijst::toonNamen()
{
    const QHeaderView* kop = GrdPersonen->horizontalHeader();
    const int links = kop->sectionPosition(achternaam);
    if (links + kop->sectionSize(achternaam) > GrdPersonen->viewport()->width())
        GrdPersonen->horizontalScrollBar()->setValue(links);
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
    const Zandloper wacht;
    std::vector<int> sleutels = {kolom + 1};
    for (const int sleutel : PersonsList.ColumnSort)
        if (sleutel != 0 && sleutel != kolom + 1)
            sleutels.push_back(sleutel);
    sleutels.resize(aantalKolommen, 0);
    for (std::size_t i = 0; i < sleutels.size(); ++i)
        PersonsList.ColumnSort[i] = sleutels[i];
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
            veilig("TCmpPersonenlijst::standaard", [] { NsProgrammaSettings::standaardKolommenPersonenlijst(); }));
    if (menu.exec(GrdPersonen->horizontalHeader()->mapToGlobal(plaats)))
        for (TCmpPersonenlijst* lijst : ClsPersonenlijsten)
            lijst->pasKolommenToe();
}
