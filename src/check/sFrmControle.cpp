#include "check/sFrmControle.h"
#include "check/overzichten.h"
#include "check/vensters/controlehulp.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "persons/sFrmSamenvatting.h"
#include "persons/vensters/zweefsamenvatting.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/nsStringtool.h"
#include "services/vensters/schermhulp.h"
#include "services/vensters/vensterplaats.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sFrmControle.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

TFrmControle::TFrmControle(QWidget* eigenaar, std::vector<ClsControleRegel> gevonden)
    : ClsVensterbasis(eigenaar), ui(new Ui::FrmControle), regels(std::move(gevonden))
{
    zetVenstersoort(eVenstersoort::controle);
    bouw(*ui);
    ui->ButInstelling->setIcon(pictogram("overzicht"));
    ui->LblAantal->setText(QString::number(regels.size()) + u' ' +
                           ClsVertaler::vertaal(regels.size() == 1 ? u"melding"_s : u"meldingen"_s));
    Rooster* const lijst = ui->List;
    lijst->onTekst = [this](int, int rij) { return celregels(rij).join(u"<br />"_s); };
    lijst->onZoek = [](const QString&) { return -1; };
    lijst->zetVorm(1, 0);
    lijst->zetRekkolom(0);
    lijst->setSelectionMode(Rooster::ContiguousSelection); // the overview is about a range
    lijst->zetRijhoogteNaarZichtbareTekst();
    lijst->zetAantalRijen(int(regels.size()));
    lijst->zetHuidigeRij(0);
    lijst->onMenu = [this](QMenu& menu) { popActiePopup(menu); };
    lijst->installEventFilter(this);
    metSamenvatting(lijst, [this](int rij) {
        const ClsControleRegel& regel = regels[std::size_t(rij)];
        return std::array{regel.persoon1, regel.persoon2, 0u}[std::size_t(tekstregelOp(rij, muis()))];
    });
    connect(lijst, &Rooster::dubbelGeklikt, this,
            veilig("TFrmControle::ListClickCell", [this](int, int rij) { ListClickCell(rij); }));
    connect(ui->ButInstelling, &QToolButton::clicked, this,
            veilig("TFrmControle::ButInstellingClick", [this] { ButInstellingClick(); }));
    connect(&boomsignalen(), &Boomsignalen::persoonGetoond, lijst, &Rooster::vernieuw);
    // The next new person may get the id, and these findings are not about him.
    connect(&boomsignalen(), &Boomsignalen::persoonVerwijderd, this, [this](std::uint32_t id) {
        constexpr std::uint32_t niemand = std::numeric_limits<std::int32_t>::max();
        for (ClsControleRegel& regel : regels)
            for (std::uint32_t* persoon : {&regel.persoon1, &regel.persoon2})
                if (*persoon == id)
                    *persoon = niemand;
    });
}

TFrmControle::~TFrmControle() = default;

// From here to the right a window leaves the name, the dates and the family of the person in view.
static int naastPersoonvelden(const QWidget* hoofdvenster)
{
    const QWidget* const rechts = hoofdvenster->findChild<QWidget*>(u"PnlRechts"_s);
    return (rechts ? rechts : hoofdvenster)->mapToGlobal(QPoint()).x();
}

void TFrmControle::FormShow()
{
    const auto& plaats = NsProgrammaSettings::Check;
    zetOpPlaats(this, plaats);
    if (plaats.ScreenLeft == plaats.ScreenLeft.standaardwaarde() &&
        plaats.ScreenTop == plaats.ScreenTop.standaardwaarde()) // nobody has moved it yet
        setGeometry(QRect(QPoint(naastPersoonvelden(parentWidget()), y()), size()));
    zetRoosterkleuren(*ui->List);
    ui->List->setFocus();
}

void TFrmControle::FormHide()
{
    onthoudPlaats(this, NsProgrammaSettings::Check);
}

void TFrmControle::FormClose(Sluitactie& actie)
{
    actie = Sluitactie::geefVrij; // nothing could show it again
}

QStringList TFrmControle::celregels(int rij) const
{
    const ClsControleRegel& regel = regels.at(std::size_t(rij));
    const int personen = (regel.persoon1 != 0) + (regel.persoon2 != 0);
    QStringList uit = Overzichten::tekstregels(regel);
    int naamregel = 0;
    for (const std::uint32_t id : {regel.persoon1, regel.persoon2}) // by the names that they have now
        if (const ClsPersoon persoon = Database && id ? Database->geefPersoon(id) : ClsPersoon(); id) {
            if (persoon.idGet() && naamregel < uit.size())
                uit[naamregel] = Database->geefPersoonOmschrijving(persoon, false, false);
            ++naamregel;
        }
    for (int i = 0; i < uit.size(); ++i) {
        uit[i] = NsStringtool::naarHtml(uit[i]);
        if (i < personen)
            uit[i] = u"<b>"_s + uit[i] + u"</b>"_s;
    }
    return uit;
}

QPoint TFrmControle::muis() const
{
    return ui->List->viewport()->mapFromGlobal(QCursor::pos());
}

int TFrmControle::tekstregelOp(int rij, QPoint punt) const
{
    constexpr int elders = 2;
    const QRect cel = ui->List->celRechthoek(0, rij);
    const QStringList tekst = celregels(rij);
    for (int i = 0; i < elders && cel.contains(punt); ++i)
        if (punt.y() < cel.top() + ui->List->onderkantVanTekst(0, tekst.mid(0, i + 1).join(u"<br />"_s)))
            return i;
    return elders;
}

// The second person on its own line, else the first.
std::uint32_t TFrmControle::kiesPersoon(int rij, int tekstregel)
{
    ClsControleRegel& regel = regels.at(std::size_t(rij));
    regel.gekozen = regel.persoon2 != 0 && tekstregel == 1;
    return regel.gekozen ? regel.persoon2 : regel.persoon1;
}

bool TFrmControle::eventFilter(QObject* object, QEvent* gebeurtenis)
{
    if (gebeurtenis->type() == QEvent::KeyRelease && ui->List->huidigeRij() >= 0) {
        const int toets = static_cast<QKeyEvent*>(gebeurtenis)->key();
        if (toets == Qt::Key_Up || toets == Qt::Key_Down || toets == Qt::Key_Home || toets == Qt::Key_End)
            Q_EMIT boomsignalen().toonPersoonGevraagd(kiesPersoon(ui->List->huidigeRij(), 0));
    }
    return ClsVensterbasis::eventFilter(object, gebeurtenis);
}

// Of a possible duplicate the main window shows the one person, and a summary beside it the other. Enter, which comes
// here too, is about the first, wherever the mouse rests.
void TFrmControle::ListClickCell(int rij)
{
    const int tekstregel = Toepassing::isMuisIngedrukt() ? tekstregelOp(rij, muis()) : 0;
    Q_EMIT boomsignalen().toonPersoonGevraagd(kiesPersoon(rij, tekstregel));
    QWidget* const hoofdvenster = parentWidget();
    hoofdvenster->raise();
    raise(); // the next finding is here
    const ClsControleRegel& regel = regels[std::size_t(rij)];
    if (!regel.persoon2 || !regel.text.endsWith(ClsVertaler::vertaal(u"Personen mogelijk gelijk."_s)))
        return;
    const std::uint32_t ander = regel.gekozen ? regel.persoon1 : regel.persoon2;
    if (!Database->personenlijst.bevat(ander))
        return;
    auto* samenvatting = new TFrmSamenvatting(this);
    samenvatting->titelbegin = ClsVertaler::vertaal(u"Andere persoon: "_s);
    samenvatting->setAttribute(Qt::WA_ShowWithoutActivating);
    samenvatting->vulSamenvatting(naastPersoonvelden(hoofdvenster), hoofdvenster->y() + hoofdvenster->height() / 2,
                                  ander);
}

// A finding about two persons has a command for each, by name.
void TFrmControle::popActiePopup(QMenu& popActie)
{
    const int rij = ui->List->huidigeRij();
    if (rij < 0 || !Database)
        return;
    const ClsControleRegel& regel = regels.at(std::size_t(rij));
    for (const std::uint32_t id : {regel.persoon1, regel.persoon2}) {
        const ClsPersoon persoon = Database->geefPersoon(id);
        if (id == 0 || (persoon.idGet() == 0 && !popActie.isEmpty()))
            continue;
        QString text = ClsVertaler::vertaal(u"Persoon uitsluiten van controle"_s);
        if (regel.persoon1 && regel.persoon2 && persoon.idGet())
            text += u": "_s + alsBijschrift(Database->geefPersoonOmschrijving(persoon, false, false));
        QAction* const mitUitsluiten = popActie.addAction(text);
        mitUitsluiten->setEnabled(persoon.idGet() != 0 && !persoon.nietControlerenGet() && !alleenLezenModus);
        connect(mitUitsluiten, &QAction::triggered, this,
                veilig("TFrmControle::mitUitsluitenClick", [this, id] { mitUitsluitenClick(id); }));
    }
}

void TFrmControle::mitUitsluitenClick(std::uint32_t id)
{
    const ClsPersoon oud = Database->geefPersoon(id);
    ClsPersoon nieuw = oud;
    nieuw.nietControlerenSet(1);
    if (Database->schrijfPersoon(oud, nieuw, true))
        Q_EMIT boomsignalen().vernieuwenGevraagd();
}

void TFrmControle::ButInstellingClick()
{
    const auto bereik = gekozenBereik(*ui->List, regels.size());
    toonOverzichtMetPersonen(ClsVertaler::vertaal(u"Controlelijst"_s), [&] {
        return Overzichten::controlelijst(*Database,
                                          std::span(regels).subspan(bereik.first, bereik.second - bereik.first));
    });
}
