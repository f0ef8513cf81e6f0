/*
 * Lets the user enter or change one fact, and turns the fields into a record once they are
 * accepted. `toonFeit` fills the fields and remembers what each one then says; `accepteer` has
 * `bewaarVelden` check them and store the texts, and closes the window only when that worked. The
 * caller then fetches the result with `leesFeit`. The selected row of the list is the kind of the
 * fact, and it decides which fields are visible and which one holds the content.
 */
#include "persons/sDlgFeit.h"
#include "database/clsDatabase.h"
#include "database/records/feitveld.h"
#include "database/tekstinvoer.h"
#include "dates/clsDatum.h"
#include "dates/datuminvoer.h"
#include "dates/nsDatum.h"
#include "dates/vensters/datumveld.h"
#include "lists/vensters/aanvullen.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/vensters/schermhulp.h"
#include "services/vensters/veldwacht.h"
#include "ui_sDlgFeit.h"

using namespace Qt::StringLiterals;

namespace
{
// The name of fsOverig would depend on a category, which this empty record does not have, so it
// gets a general word.
QString naamVanSoort(int soort)
{
    ClsFeitRecord feit;
    feit.soort = soort;
    return soort == fsOverig ? ClsVertaler::vertaal(u"Overig"_s) : feit.soortTekst();
}

// Any widget that is not a QPlainTextEdit is taken for a QLineEdit without a check, so pass no
// other type.
QString tekstIn(const QWidget* veld)
{
    if (const auto* memo = qobject_cast<const QPlainTextEdit*>(veld))
        return memotekst(memo);
    return NsTekst::trim(static_cast<const QLineEdit*>(veld)->text());
}

// Where the content of a fact of this kind stands.
QLineEdit* hoofdveld(const Ui::DlgFeit& ui, int soort)
{
    return soort == fsAdres ? ui.EdtStraat : soort == fsOverig ? ui.CmbCategorie->lineEdit() : ui.EdtWaarde;
}

// Of two dates in one year, a part that is not known may be anything.
bool isZekerEerder(ClsDatum een, ClsDatum ander)
{
    // An end of 1900 is not surely earlier than a begin of 12 May 1900, as its day is unknown; an
    // end of 1899 is. Within one year both dates must be complete to be compared.
    return NsDatum::vergelijkDatums(een.waarde(), ander.waarde()) < 0 &&
           (een.jaartal() != ander.jaartal() || (een.isVolledig() && ander.isVolledig()));
}

// The message is translated while it still contains %1, and the text of the field is filled in
// afterwards.
[[noreturn]] void weiger(QLineEdit* veld, const QString& melding)
{
    veld->setFocus();
    veld->selectAll();
    throw EConvertError(ClsVertaler::vertaal(melding).arg(veld->text()));
}
} // namespace

TDlgFeit::TDlgFeit(QWidget* eigenaar) : ClsVensterbasis(eigenaar), ui(std::make_unique<Ui::DlgFeit>())
{
    bouw(*ui);
    CmbCategorie = ui->CmbCategorie;
    CmbCategorie->setCompleter(nullptr);
    vulCategorieen();
    ui->EdtPostcode->setMaxLength(int(sizeof ClsFeitRecord::postcode) - 1);
    for (int i = 0; i < aantalFeitsoorten; ++i) // the row is the kind
        ui->LstSoort->addItem(naamVanSoort(i));

    for (const auto& veld :
         {std::pair{ui->EdtStraat, kbStraat}, std::pair{ui->EdtPlaats, kbPlaats}, std::pair{ui->EdtLand, kbLand},
          std::pair{ui->EdtBron, kbBron}, std::pair{CmbCategorie->lineEdit(), kbCategorie}})
        vulAanUit(veld.first, [lijst = veld.second] { return &Database->tekstlijst(lijst); });
    // The list is looked up when the function is called, because it depends on the kind selected
    // at that moment.
    vulAanUit(ui->EdtWaarde, [this] { return &Database->tekstlijst(hoofdveldVanFeit(soort()).lijst); });

    for (QLineEdit* datum : {ui->EdtBegindatum, ui->EdtEinddatum})
        maakDatumveld(datum);

    // A fact of another kind keeps its content.
    connect(ui->LstSoort, &QListWidget::currentRowChanged, this, [this, vorige = int(fsAdres)](int nieuw) mutable {
        // `vorige` starts as fsAdres, which is also what `soort` answers without a selected row.
        // Kinds that share EdtWaarde have the same field here, so nothing moves between them.
        QLineEdit *van = hoofdveld(*ui, std::exchange(vorige, nieuw)), *naar = hoofdveld(*ui, nieuw);
        if (!invoer.toevoegen && van != naar && naar->text().isEmpty()) {
            naar->setText(van->text());
            van->clear();
        }
        toonSoort();
    });
    connect(ui->ButOk, &QPushButton::clicked, this, veilig("TDlgFeit::ButOkClick", [this] { accepteer(mrOk); }));
    connect(ui->ButVolgende, &QPushButton::clicked, this,
            veilig("TDlgFeit::ButVolgendeClick", [this] { accepteer(mrVolgende); }));
}

TDlgFeit::~TDlgFeit() = default;

int TDlgFeit::soort() const
{
    // Without a selected row `currentRow` is -1.
    return std::max(ui->LstSoort->currentRow(), int(fsAdres));
}

void TDlgFeit::toonSoort()
{
    // Hiding a row does not clear its field. `bewaarVelden` therefore has to go by the kind, not
    // by which fields have text.
    for (QWidget* veld : {ui->EdtStraat, ui->EdtPostcode, ui->EdtPlaats, ui->EdtLand})
        ui->indelingVelden->setRowVisible(veld, soort() == fsAdres);
    ui->indelingVelden->setRowVisible(CmbCategorie, soort() == fsOverig);
    ui->indelingVelden->setRowVisible(ui->EdtWaarde, soort() != fsAdres && soort() != fsOverig);
    ui->LblWaarde->setText(naamVanSoort(soort()));
}

void TDlgFeit::vulCategorieen()
{
    // `clear` also removes what was typed, so it is put back. `setEditText` comes last, since
    // `setCurrentIndex` changes the text, and -1 for a category that is not in the list empties
    // it.
    const QString getypt = CmbCategorie->currentText();
    CmbCategorie->clear();
    for (std::uint32_t i = 0; i < Database->categorieen.aantal(); ++i)
        CmbCategorie->addItem(Database->categorieen.geefTekstOpPositie(i));
    CmbCategorie->setCurrentIndex(CmbCategorie->findText(getypt));
    CmbCategorie->setEditText(getypt);
}

void TDlgFeit::toonTekst(QWidget* veld, const QString& text)
{
    if (auto* memo = qobject_cast<QPlainTextEdit*>(veld))
        memo->setPlainText(text);
    else if (auto* regel = static_cast<QLineEdit*>(veld)) {
        regel->setMaxLength(std::max(regel->maxLength(), int(text.size()))); // what is there is never cut off
        regel->setText(text);
    }
    // Read back from the field rather than taken from `text`: the field may trim or change it, and
    // an untouched field would then look edited.
    getoond[veld] = tekstIn(veld);
}

void TDlgFeit::toonFeit(const ClsFeitInvoer& gegeven)
{
    // Must come before the row is set: the handler of the list reads `invoer.toevoegen`. The
    // fields are filled after that, so that content it moves is overwritten.
    invoer = gegeven;
    const ClsFeitRecord& feit = invoer.feit;
    const bool adres = feit.soort == fsAdres;
    const auto datumtekst = [](std::uint32_t datum) { return datum ? ClsDatum(datum).datumNaarTekst() : QString(); };
    ui->LstSoort->setCurrentRow(feit.soort >= 0 && feit.soort < aantalFeitsoorten ? feit.soort : int(fsAdres));
    // `waarde` is an id in the list of its own kind; for another kind it would give an unrelated
    // street.
    toonTekst(ui->EdtStraat, Database->straten.leesTekst(adres ? feit.waarde : 0));
    toonTekst(ui->EdtPostcode, feit.postcodeGet());
    toonTekst(ui->EdtPlaats, Database->plaatsen.leesTekst(feit.plaats));
    toonTekst(ui->EdtLand, Database->landen.leesTekst(feit.land));
    toonTekst(ui->EdtWaarde, adres ? QString() : feit.inhoudTekst());
    toonTekst(ui->EdtBegindatum, datumtekst(feit.begindatum));
    toonTekst(ui->EdtEinddatum, datumtekst(feit.einddatum));
    toonTekst(ui->EdtBron, feit.bronTekst());
    toonTekst(ui->MemNotitie, feit.notitieTekst());

    vulCategorieen();
    if (!invoer.toevoegen)
        toonTekst(CmbCategorie->lineEdit(), feit.soort == fsOverig ? feit.soortTekst() : QString());
    else if (invoer.categorie != ClsFeitInvoer::eigenCategorie)
        CmbCategorie->setCurrentIndex(invoer.categorie);

    ui->ChkOuders->setChecked(invoer.ouders);
    ui->ChkBroersZusters->setChecked(invoer.broersEnZusters);
    ui->ChkPartner->setChecked(invoer.partner);
    ui->ChkKinderen->setChecked(invoer.kinderen);
    ui->PnlOokToevoegen->setVisible(invoer.toevoegen);
    ui->ButVolgende->setVisible(invoer.toevoegen);
    for (QWidget* deel : std::initializer_list<QWidget*>{ui->LstSoort, CmbCategorie, ui->ButOk, ui->ButVolgende})
        deel->setEnabled(!alleenLezenModus);
}

void TDlgFeit::FormShow()
{
    if (vorigePlaats.isValid())
        setGeometry(vorigePlaats);
    // No label makes the fields jump when the kind changes.
    int breedte = ui->LblBegindatum->sizeHint().width();
    // The label gets room for the longest name of a kind, whichever is selected.
    for (int i = 0; i < aantalFeitsoorten; ++i)
        breedte = std::max(breedte, ui->LblWaarde->fontMetrics().horizontalAdvance(naamVanSoort(i)) + 2);
    ui->LblBegindatum->setMinimumWidth(breedte);
    ui->LstSoort->setFixedWidth(ui->LstSoort->sizeHintForColumn(0) + 2 * fontMetrics().height());
    if (invoer.toevoegen)
        ui->LstSoort->setFocus();
    else if (soort() == fsOverig)
        ui->MemNotitie->setFocus();
    else
        (soort() == fsAdres ? ui->EdtStraat : ui->EdtWaarde)->setFocus();
}

void TDlgFeit::FormHide()
{
    vorigePlaats = geometry();
}

void TDlgFeit::leesFeit(ClsFeitInvoer& uit) const
{
    // `invoer` changes only in `toonFeit` and at the end of an accepted entry, so after a cancel
    // this gives back what was last shown or accepted.
    uit = invoer;
}

std::uint32_t TDlgFeit::leesDatum(QLineEdit* veld, std::uint32_t vorige) const
{
    return tekstIn(veld) == getoond.value(veld) ? vorige : leesGetypteDatum(veld->text());
}

std::uint32_t TDlgFeit::bewaarTekst(QWidget* veld, eKwistelbestand lijst, std::uint32_t vorige) const
{
    const QString text = tekstIn(veld);
    // An unchanged text keeps its id only if it had one. When the kind changes, `vorige` is 0 for
    // the content, and the same words still have to be stored in the list of the new kind.
    return vorige && text == getoond.value(veld) ? vorige : bewaarGetypteTekst(*Database, lijst, text, vorige);
}

// All that can be refused comes before the first text is stored.
ClsFeitRecord TDlgFeit::bewaarVelden() const
{
    const ClsFeitRecord& oud = invoer.feit;
    ClsFeitRecord feit(oud.id);
    feit.recordnummer = oud.recordnummer;
    feit.soort = soort();
    feit.begindatum = leesDatum(ui->EdtBegindatum, oud.begindatum);
    feit.einddatum = leesDatum(ui->EdtEinddatum, oud.einddatum);
    // The order is checked only when a date was changed, so that a fact stored with its dates
    // reversed can still get another note or source.
    const bool getypt = feit.begindatum != oud.begindatum || feit.einddatum != oud.einddatum;
    if (getypt && feit.begindatum && feit.einddatum && isZekerEerder(feit.einddatum, feit.begindatum))
        weiger(ui->EdtEinddatum, u"De einddatum '%1' ligt voor de begindatum"_s);
    if (feit.soort == fsOverig && NsTekst::trim(CmbCategorie->currentText()).isEmpty()) {
        CmbCategorie->setFocus();
        throw Exception(u"Kies of typ eerst een categorie."_s);
    }
    if (feit.soort == fsAdres) {
        feit.postcodeSet(tekstIn(ui->EdtPostcode));
        // The postcode is read back from the record: if it differs from what was typed, the record
        // cannot hold it.
        if (feit.postcodeGet() != tekstIn(ui->EdtPostcode))
            weiger(ui->EdtPostcode, u"'%1' bevat tekens die niet in een postcode kunnen worden bewaard"_s);
        feit.plaats = bewaarTekst(ui->EdtPlaats, kbPlaats, oud.plaats);
        feit.land = bewaarTekst(ui->EdtLand, kbLand, oud.land);
    } else if (oud.soort == fsAdres && !invoer.toevoegen) { // the rest of the address goes to the note
        // With "6711 AA" and "Ede" the note gets the line "6711 AA, Ede". This must precede the
        // storing of the note below.
        QStringList rest;
        for (QLineEdit* deel : {ui->EdtPostcode, ui->EdtPlaats, ui->EdtLand})
            if (!tekstIn(deel).isEmpty())
                rest << tekstIn(deel);
        if (!rest.isEmpty())
            ui->MemNotitie->appendPlainText(rest.join(u", "_s));
        // Storing a text can still fail, after which the user may accept again. Empty fields keep
        // the address from being added to the note twice.
        for (QLineEdit* deel : {ui->EdtPostcode, ui->EdtPlaats, ui->EdtLand})
            deel->clear();
    } else {
        feit.plaats = oud.plaats;
        feit.land = oud.land;
    }
    // The kind decides both the text list and the member of the record that receives the id.
    const auto [lijst, veld] = hoofdveldVanFeit(feit.soort);
    feit.*veld = bewaarTekst(hoofdveld(*ui, feit.soort), lijst,
                             feit.soort == oud.soort ? oud.*veld : 0); // each kind has its own ids
    feit.bron = bewaarTekst(ui->EdtBron, kbBron, oud.bron);
    feit.notitie = bewaarTekst(ui->MemNotitie, kbNotitie, oud.notitie);
    return feit;
}

void TDlgFeit::accepteer(int modaalResultaat)
{
    try {
        // An exception leaves `bewaarVelden` before the assignment, so `invoer` keeps its old fact
        // and the window stays open.
        invoer.feit = bewaarVelden();
    } catch (const TekstNietOpgeslagen&) {
        return; // the user has been told, and can try again
    }
    invoer.categorie = CmbCategorie->findText(CmbCategorie->currentText());
    // The box has the categories of its last filling. With 12 in the box and 13 in the tree,
    // position 5 may be another category by now.
    if (invoer.categorie >= 0 && CmbCategorie->count() != int(Database->categorieen.aantal()))
        invoer.categorie = ClsFeitInvoer::eigenCategorie; // the positions have moved
    invoer.ouders = ui->ChkOuders->isChecked();
    invoer.broersEnZusters = ui->ChkBroersZusters->isChecked();
    invoer.partner = ui->ChkPartner->isChecked();
    invoer.kinderen = ui->ChkKinderen->isChecked();
    // Comes last, so that `invoer` is complete when the caller sees the result.
    zetModaalResultaat(modaalResultaat);
}
