/*
 * Works on its own copy of the conditions, which the grid shows row by row, so row n is
 * condities[n]. Adding and changing go through TDlgSelectie and are allowed for a group with rules
 * only; removing is possible for the other kinds too. After each change toonCondities brings the
 * grid and the buttons in line with the vector. The caller reads naam() and condities after OK.
 */
#include "selection/sDlgWijzigGroepEigenschappen.h"
#include "platform/vensters/veilig.h"
#include "selection/nsGroepen.h"
#include "selection/rubrieken.h"
#include "selection/sDlgSelectie.h"
#include "selection/vensters/ledenlijst.h"
#include "services/nsStringtool.h"
#include "ui_sDlgWijzigGroepEigenschappen.h"

using namespace Qt::StringLiterals;

TDlgWijzigGroepEigenschappen::TDlgWijzigGroepEigenschappen(QWidget* eigenaar, int groepsoort, const QString& naam,
                                                           std::vector<ClsConditie> gegeven)
    : ClsVensterbasis(eigenaar), condities(std::move(gegeven)), ui(std::make_unique<Ui::DlgWijzigGroepEigenschappen>()),
      metRegels(groepsoort == grRegels)
{
    bouw(*ui);
    ui->EdtNaam->setText(naam);
    ui->LblUitleg->setText(metRegels ? u"In de groep zit iedereen die aan al deze regels voldoet."_s
                           : groepsoort == grSamengesteld
                               ? u"Voeg personen toe met Persoon, Groep in het hoofdvenster."_s
                               : u"De leden van deze groep liggen vast."_s);
    ui->ButToevoegen->setVisible(metRegels);
    ui->ButWijzigen->setVisible(metRegels);
    Rooster* const lijst = ui->GrdCondities;
    richtLijstIn(lijst);
    // The grid gets its new row count only in toonCondities, after the vector has changed, so a
    // row past the end must give an empty text.
    lijst->onTekst = [this](int, int rij) {
        return rij < std::ssize(condities)
                   ? NsStringtool::naarHtml(NsGroepen::conditieTekst(*Database, condities[std::size_t(rij)]))
                   : QString();
    };
    lijst->onSleutel = [lijst](int rij) { return Rooster::Sleutel(0, lijst->tekstVan(0, rij)); }; // no two are equal
    const auto wijzig = veilig("TDlgWijzigGroepEigenschappen::ButWijzigenClick", [this] {
        // A double click arrives here even when ButWijzigen is hidden, so the kind of group has to
        // be tested again.
        if (const int rij = ui->GrdCondities->huidigeRij(); metRegels && rij >= 0)
            bewerkRegel(rij);
    });
    connect(lijst, &Rooster::dubbelGeklikt, this, wijzig);
    connect(ui->ButWijzigen, &QPushButton::clicked, this, wijzig);
    connect(ui->ButToevoegen, &QPushButton::clicked, this,
            veilig("TDlgWijzigGroepEigenschappen::ButToevoegenClick", [this] { bewerkRegel(-1); }));
    connect(ui->ButVerwijderen, &QPushButton::clicked, this,
            veilig("TDlgWijzigGroepEigenschappen::ButVerwijderenClick", [this] { ButVerwijderenClick(); }));
    // Goes through the button, because click() does nothing while the button is disabled.
    connect(lijst, &Rooster::verwijderToets, ui->ButVerwijderen, &QPushButton::click);
    connect(lijst, &Rooster::rijGekozen, this, [this] { zetStatus(); });
    connect(ui->EdtNaam, &QLineEdit::textChanged, this, [this] { zetStatus(); });
    toonCondities(0);
}

TDlgWijzigGroepEigenschappen::~TDlgWijzigGroepEigenschappen() = default;

QString TDlgWijzigGroepEigenschappen::naam() const
{
    return ui->EdtNaam->text().trimmed();
}

void TDlgWijzigGroepEigenschappen::toonCondities(int rij)
{
    // The count comes first, so that a row just added exists before it becomes the current one.
    ui->GrdCondities->zetAantalRijen(int(condities.size()));
    ui->GrdCondities->zetHuidigeRij(rij);
    ui->GrdCondities->vernieuw();
    zetStatus();
}

void TDlgWijzigGroepEigenschappen::zetStatus()
{
    const bool gekozen = ui->GrdCondities->huidigeRij() >= 0;
    ui->ButWijzigen->setEnabled(gekozen);
    ui->ButVerwijderen->setEnabled(gekozen);
    // A group with rules needs at least one of them, while the other kinds may end up with none. A
    // name of blanks counts as empty, because naam() trims it.
    ui->ButOK->setEnabled(!naam().isEmpty() && !(metRegels && condities.empty()));
}

void TDlgWijzigGroepEigenschappen::bewerkRegel(int rij)
{
    // A new rule starts from the standard search rule, an existing one from its own data.
    TDlgSelectie dialoog(this, rij < 0 ? standaardZoekregel() : condities.at(std::size_t(rij)).data());
    dialoog.setWindowTitle(u"Regel"_s);
    if (dialoog.ShowModal() != mrOk)
        return;
    // The vector grows only after OK, so cancelling a new rule leaves no empty condition behind.
    // With 2 conditions the new one gets row 2.
    if (rij < 0) {
        rij = int(condities.size());
        condities.emplace_back();
    }
    condities[std::size_t(rij)] = NsGroepen::alsConditie(dialoog.conditie);
    toonCondities(rij);
}

void TDlgWijzigGroepEigenschappen::ButVerwijderenClick()
{
    const int rij = ui->GrdCondities->huidigeRij();
    if (rij < 0)
        return;
    // Removes all conditions equal to the chosen one. The lambda holds a copy, since erase_if
    // moves elements while it runs and a reference could then point at another condition.
    std::erase_if(condities, [weg = condities.at(std::size_t(rij))](const ClsConditie& conditie) {
        return NsGroepen::zijnGelijk(conditie, weg);
    });
    // No row is chosen afterwards, so zetStatus turns off changing and removing until the user
    // picks one.
    toonCondities(-1);
}
