/*
 * One table, built by vakken(), ties each button to the choice it stands for, the setting that
 * remembers it and, for some, a box it depends on. The constructor sets the buttons from the
 * settings through that table, FormHide writes them back the same way, and geefKeuzes turns them
 * into a ClsConditiePersoon. A new choice therefore needs one row there, not code in three places.
 */
#include "selection/sDlgGroepSelectie.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sDlgGroepSelectie.h"

using NsProgrammaSettings::GroupSelection;

// Holds plain pointers to widgets of ui and to the global settings, and owns none of them.
struct TDlgGroepSelectie::Vak {
    QAbstractButton* knop;
    ClsConditiePersoon::Keuze keuze;
    Instellingen::Vlag* instelling;
    QAbstractButton* hoortBij = nullptr; // it counts only while this box is ticked
};

// Built anew on each call. A box named as hoortBij has its own row above the rows that depend on
// it, and the constructor relies on that order.
std::vector<TDlgGroepSelectie::Vak> TDlgGroepSelectie::vakken() const
{
    using enum ClsConditiePersoon::Keuze;
    auto& g = GroupSelection;
    return {{ui->RadPersoon, persoon, &g.Person},
            {ui->RadKwartierstaat, voorgeslacht, &g.Ancestor},
            {ui->RadStamreeks, stamreeks, &g.Lineage},
            {ui->RadMatrilineair, matrilineaireReeks, &g.Matrilineal},
            {ui->RadBeide, voorEnNageslacht, &g.AncestorAndDescendant},
            {ui->RadParenteel, nageslacht, &g.Descendant},
            {ui->RadGenealogie, genealogie, &g.Genealogy},
            {ui->RadVrouwelijkeLijn, nageslachtVrouwelijkeLijn, &g.DescendantFemale},
            {ui->RadVerwanten, verwanten, &g.Relationship},
            {ui->ChkOuders, ouders, &g.Parent},
            {ui->ChkBroers, broersEnZusters, &g.Sibling},
            {ui->ChkBroersPartners, broersPlusPartners, &g.SiblingPartner, ui->ChkBroers},
            {ui->ChkBroersOuders, broersOudersVanPartners, &g.SiblingParentPartner, ui->ChkBroers},
            {ui->ChkPartners, partners, &g.Partner},
            {ui->ChkPartnersOuders, partnersPlusOuders, &g.PartnerParent, ui->ChkPartners},
            {ui->ChkKinderen, kinderen, &g.Child},
            {ui->ChkKinderenPartners, kinderenPlusPartners, &g.ChildPartner, ui->ChkKinderen},
            {ui->ChkKinderenOuders, kinderenOudersVanPartners, &g.ChildPartnerParent, ui->ChkKinderen},
            {ui->ChkGetuigen, getuigen, &g.Witness},
            {ui->ChkKoppelingen, koppelingenVanGekoppelden, &g.Connections}};
}

TDlgGroepSelectie::TDlgGroepSelectie(QWidget* eigenaar, const QString& persoon, bool nieuweGroep)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(std::make_unique<Ui::DlgGroepSelectie>())
{
    bouw(*ui);
    ui->LblPersoon->setText(persoon);
    ui->LblNaam->setVisible(nieuweGroep);
    ui->EdtNaam->setVisible(nieuweGroep);
    ui->ButOK->setEnabled(!nieuweGroep);
    // The name field is hidden for an existing group, so there OK stays enabled.
    connect(ui->EdtNaam, &QLineEdit::textChanged, this, [this] { ui->ButOK->setEnabled(!groepsnaam().isEmpty()); });

    // The state is set once by hand, because toggled reports changes only.
    const auto volg = [](QWidget* control, QAbstractButton* knop) {
        control->setEnabled(knop->isChecked());
        connect(knop, &QAbstractButton::toggled, control, &QWidget::setEnabled);
    };
    ui->RadPersoon->setChecked(true); // also when the settings name none
    // Connected before the loop, so that a stored RadVerwanten enables the degree when the loop
    // ticks it.
    volg(ui->EdtGraad, ui->RadVerwanten);
    ui->EdtGraad->setValue(GroupSelection.RelationshipGenerations);
    for (const Vak& vak : vakken()) {
        // Clearing the checked button of an exclusive set has no effect in Qt, so RadPersoon stays
        // on until another radio button is ticked.
        vak.knop->setChecked(*vak.instelling);
        if (vak.hoortBij)
            volg(vak.knop, vak.hoortBij);
    }
}

TDlgGroepSelectie::~TDlgGroepSelectie() = default;

void TDlgGroepSelectie::FormHide()
{
    // Stores the ticks as they stand, even of a box that is disabled because its hoortBij is off.
    // Such a tick comes back with the next dialog.
    for (const Vak& vak : vakken())
        *vak.instelling = vak.knop->isChecked();
    GroupSelection.RelationshipGenerations = ui->EdtGraad->value();
}

ClsConditiePersoon TDlgGroepSelectie::geefKeuzes() const
{
    ClsConditiePersoon keuzes;
    // A dependent box counts only together with its parent: with ChkBroers off and
    // ChkBroersPartners still ticked, broersPlusPartners is passed as false.
    for (const Vak& vak : vakken())
        keuzes.zet(vak.keuze, vak.knop->isChecked() && (!vak.hoortBij || vak.hoortBij->isChecked()));
    // The degree is filled in for verwanten alone; otherwise graad keeps its default.
    if (keuzes.heeft(ClsConditiePersoon::verwanten))
        keuzes.graad = std::uint32_t(ui->EdtGraad->value());
    return keuzes;
}

QString TDlgGroepSelectie::groepsnaam() const
{
    return ui->EdtNaam->text().trimmed();
}
