#include "check/sDlgWizardControle.h"
#include "check/controleAllePersonen.h"
#include "check/sFrmControle.h"
#include "database/clsDatabase.h"
#include "platform/berichten.h"
#include "platform/buitenwereld.h"
#include "platform/vensters/veilig.h"
#include "services/meldingen.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sDlgWizardControle.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::Check;

TDlgWizardControle::TDlgWizardControle(QWidget* eigenaar)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(new Ui::DlgWizardControle)
{
    zetVenstersoort(eVenstersoort::wizardControle);
    bouw(*ui);
    for (QCheckBox* vak : ui->TabStap1->findChildren<QCheckBox*>()) {
        connect(vak, &QCheckBox::toggled, this, veilig("TDlgWizardControle::ChkFeitClick", [this] { volgKeuzen(); }));
        if (vak != ui->ChkKwartierlus)
            connect(vak, &QCheckBox::clicked, this,
                    veilig("TDlgWizardControle::ChkGRMouseUp", [this](bool aan) { kiesAllesMetShift(aan); }));
    }
    connect(ui->ChkData, &QCheckBox::clicked, this,
            veilig("TDlgWizardControle::ChkDataClick", [this] { kiesDatums(); }));
    connect(ui->TBMinimaleOvereenkomst, &QSlider::valueChanged, this,
            veilig("TDlgWizardControle::TBMinimaleOvereenkomstChange",
                   [this](int stand) { ui->LblOvereenkomstPercentage->setText(QString::number(stand) + u'%'); }));
    connect(ui->ButVolgende, &QPushButton::clicked, this,
            veilig("TDlgWizardControle::ButVolgendeClick", [this] { ButVolgendeClick(); }));
    connect(ui->ButVorige, &QPushButton::clicked, this, veilig("TDlgWizardControle::ButVorigeClick", [this] {
                toonPagina(ui->TabStap1);
                ui->ButVolgende->setDefault(true);
            }));
    toonPagina(ui->TabStap1);
}

TDlgWizardControle::~TDlgWizardControle() = default;

std::vector<std::pair<QCheckBox*, Instellingen::Vlag*>> TDlgWizardControle::keuzen() const
{
    return {{ui->ChkUitgesloten, &Check.Excluded},
            {ui->ChkDubbel, &Check.Double},
            {ui->ChkKwartierlus, &Check.Loop},
            {ui->ChkInconsistentie, &Check.Database},
            {ui->ChkGR, &Check.NoRelation},
            {ui->ChkLeeftijd, &Check.Age},
            {ui->ChkGeslacht, &Check.Gender},
            {ui->ChkData, &Check.DateOrder},
            {ui->ChkPersoon, &Check.Person},
            {ui->ChkPartner, &Check.Partner},
            {ui->ChkKinderen, &Check.Child},
            {ui->ChkOuders, &Check.Parent},
            {ui->ChkFeit, &Check.Fact},
            {ui->ChkLevenloos, &Check.Stillborn},
            {ui->ChkActieOverleden, &Check.Mark},
            {ui->ChkDubbelMateriaal, &Check.DoubleMaterial}};
}

QList<QCheckBox*> TDlgWizardControle::datumkeuzen() const
{
    return {ui->ChkPersoon, ui->ChkPartner, ui->ChkKinderen, ui->ChkOuders, ui->ChkFeit};
}

void TDlgWizardControle::instellingenNaarScherm()
{
    for (const auto& [vak, instelling] : keuzen())
        vak->setChecked(*instelling);
    ui->TBMinimaleOvereenkomst->setValue(Check.MinimalSimilarity);
    ui->EdtLeeftijd->setText(QString::number(int(Check.AgeLimit)));
    kiesDatums();
    volgKeuzen();
}

// On its own "Logische volgorde data" checks nothing, and the user would take silence for a tree without errors.
void TDlgWizardControle::kiesDatums()
{
    const QList<QCheckBox*> keuzen = datumkeuzen();
    if (ui->ChkData->isChecked() && std::ranges::none_of(keuzen, &QCheckBox::isChecked))
        for (QCheckBox* vak : keuzen)
            vak->setChecked(true);
}

void TDlgWizardControle::bewaarInstellingen()
{
    for (const auto& [vak, instelling] : keuzen())
        *instelling = vak->isChecked() && (ui->ChkData->isChecked() || !datumkeuzen().contains(vak));
    Check.MinimalSimilarity = ui->TBMinimaleOvereenkomst->value();
    if (const std::optional<int> jaren = leeftijd())
        Check.AgeLimit = *jaren;
}

void TDlgWizardControle::volgKeuzen()
{
    bool gekozen = false;
    for (QCheckBox* vak : datumkeuzen()) {
        vak->setEnabled(ui->ChkData->isChecked());
        gekozen |= ui->ChkData->isChecked() && vak->isChecked();
    }
    for (const QCheckBox* vak : {ui->ChkGR, ui->ChkDubbel, ui->ChkKwartierlus, ui->ChkInconsistentie, ui->ChkLeeftijd,
                                 ui->ChkGeslacht, ui->ChkLevenloos, ui->ChkDubbelMateriaal})
        gekozen |= vak->isChecked();
    ui->ChkUitgesloten->setEnabled(gekozen);
    ui->ButVolgende->setEnabled(gekozen);
    ui->ButVolgende->setDefault(gekozen);
}

void TDlgWizardControle::kiesAllesMetShift(bool aan)
{
    if (buitenwereld().toetsen() & Qt::ShiftModifier)
        for (QCheckBox* vak : ui->TabStap1->findChildren<QCheckBox*>())
            vak->setChecked(aan);
}

std::optional<int> TDlgWizardControle::leeftijd() const
{
    bool isGetal = false;
    const int jaren = ui->EdtLeeftijd->text().toInt(&isGetal);
    return isGetal && jaren >= 0 ? std::optional(jaren) : std::nullopt;
}

void TDlgWizardControle::toonPagina(QWidget* pagina)
{
    ui->PageControl->setCurrentWidget(pagina);
    ui->ButVorige->setEnabled(pagina == ui->TabStap2);
    setProperty("HelpContext", pagina->property("HelpContext"));
}

void TDlgWizardControle::ButVolgendeClick()
{
    const bool opActie = ui->PageControl->currentWidget() == ui->TabStap2;
    if (!opActie && ui->ChkLeeftijd->isChecked())
        return toonPagina(ui->TabStap2);
    if (opActie && !leeftijd()) {
        toonFout(u"De leeftijd moet een geheel getal van 0 of meer zijn."_s);
        ui->EdtLeeftijd->setFocus();
        return ui->EdtLeeftijd->selectAll();
    }
    ui->ButVolgende->setEnabled(false);
    toonPagina(ui->TabStap4);
    const auto sluit = qScopeGuard([this] { zetModaalResultaat(mrOk); }); // also after a failure
    TabStap4Show();
}

void TDlgWizardControle::TabStap4Show()
{
    repaint();
    bewaarInstellingen();
    ControleAllePersonen controle(*Database);
    controle.opStap = [this](int gedaan, int totaal) {
        constexpr int stappenPerTeken = 256;
        if (gedaan % stappenPerTeken == 0) {
            ui->PB->setMaximum(totaal);
            ui->PB->setValue(gedaan);
        }
        verwerkBerichtenSoms(true);
        return modaalResultaat() == mrGeen; // "Annuleer", Escape and the close box all give a result
    };
    if (!controle.voerUit())
        return;
    ui->PB->setValue(ui->PB->maximum());
    if (controle.regels.empty())
        toonInformatie(u"Er is geen resultaat gevonden."_s);
    else
        haalNaarVoren(new TFrmControle(parentWidget(), std::move(controle.regels)));
}
