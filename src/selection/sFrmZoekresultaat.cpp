/*
 * Shows a list of persons found with one rule and can turn that rule into a group. The caller
 * hands over the rule with zetConditie and the persons with vulLijst; no search is done here. Both
 * buttons use the stored rule, so it has to be set before the user can click them. The id of a new
 * group leaves through groepGemaakt.
 */
#include "selection/sFrmZoekresultaat.h"
#include "check/vensters/controlehulp.h"
#include "platform/vensters/veilig.h"
#include "selection/nsGroepen.h"
#include "selection/rubrieken.h"
#include "selection/vensters/ledenlijst.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "settings/sDlgVraag.h"
#include "ui_sFrmZoekresultaat.h"

using namespace Qt::StringLiterals;

TFrmZoekresultaat::TFrmZoekresultaat(QWidget* eigenaar)
    : ClsVensterbasis(eigenaar), ui(std::make_unique<Ui::FrmZoekresultaat>())
{
    zetVenstersoort(eVenstersoort::zoekresultaat);
    bouw(*ui);
    lijst = new Ledenlijst(ui->GrdPersonen);
    connect(lijst, &Ledenlijst::gewijzigd, this, [this] { ui->LblAantal->setText(lijst->kop()); });
    connect(ui->ButLijst, &QPushButton::clicked, this, veilig("TFrmZoekresultaat::ButLijstClick", [this] {
                // The rule is read at the click, so the title matches the last zetConditie.
                const QString titel = regelTekst(conditie);
                toonOverzichtMetPersonen(titel,
                                         [&] { return NsGroepen::overzichtHtml(*Database, titel, lijst->personen()); });
            }));
    connect(ui->ButGroep, &QPushButton::clicked, this,
            veilig("TFrmZoekresultaat::ButGroepClick", [this] { ButGroepClick(); }));
    ui->ButGroep->setEnabled(!alleenLezenModus);
}

TFrmZoekresultaat::~TFrmZoekresultaat() = default;

void TFrmZoekresultaat::zetConditie(const ClsConditieData& regel)
{
    // Kept for the overview title and for making a group; the window title comes from the same
    // rule.
    conditie = regel;
    setWindowTitle(regelTekst(regel));
}

void TFrmZoekresultaat::vulLijst(std::vector<std::uint32_t> personen)
{
    lijst->toon(std::move(personen));
}

void TFrmZoekresultaat::pasAlleenLezenAan(QObject* component)
{
    ClsVensterbasis::pasAlleenLezenAan(component);
    // Set after the base class has done its part, so this decides the final state of the button.
    ui->ButGroep->setEnabled(!alleenLezenModus);
}

void TFrmZoekresultaat::ButGroepClick()
{
    TDlgVraagInvoer vraag(this, false, ClsVertaler::vertaal(u"Naam van de groep"_s), ClsVertaler::vertaal(u"Groep"_s));
    if (vraag.ShowModal() != mrOk)
        return;
    const QString naam = vraag.antwoord().trimmed();
    if (naam.isEmpty()) // the question lets blanks through
        return toonFout(u"Geen antwoord ingevoerd"_s);
    // The group gets the rule, not the persons listed here, so its members follow from that one
    // condition.
    Q_EMIT groepGemaakt(NsGroepen::maakGroep(*Database, naam, grRegels, {NsGroepen::alsConditie(conditie)}));
}
