/*
 * Lets the user put together one selection rule and reads it back as ClsConditieData. The lists
 * form a chain: the section determines the rubrics, and the rubric determines the comparisons or
 * choices. Each step refills the next list in silence and then calls the following step itself,
 * ending in toonRegel. List items carry the codes of the rule tables as their data, so reading a
 * rule doesn't depend on the translation.
 */
#include "selection/sCmpSelectie.h"
#include "dates/clsDatum.h"
#include "dates/clsTijd.h"
#include "dates/datuminvoer.h"
#include "platform/uitzondering.h"
#include "platform/vensters/veilig.h"
#include "selection/clsSelectie.h"
#include "selection/rubrieken.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/vensters/veldwacht.h"
#include "ui_sCmpSelectie.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using Soort = Regelrubriek::Soort;

namespace
{
// Takes the first item when the code is absent. Signals are blocked, so the caller has to refill
// the lists that depend on this one.
void kies(QComboBox* lijst, int code)
{
    const QSignalBlocker stil(lijst);
    lijst->setCurrentIndex(std::max(0, lijst->findData(code)));
}

// What was chosen stays chosen when the new words have it too.
void vul(QComboBox* lijst, std::span<const Regelwoord> woorden)
{
    // Must be read before clear(), which drops the current item. The blocker then holds back the
    // index changes that emptying and filling would report.
    const QVariant gekozen = lijst->currentData();
    const QSignalBlocker stil(lijst);
    lijst->clear();
    for (const Regelwoord& woord : woorden)
        lijst->addItem(vertaald(woord.naam), woord.code);
    lijst->setCurrentIndex(std::max(0, lijst->findData(gekozen)));
}
} // namespace

TCmpSelectie::TCmpSelectie(QWidget* ouder) : QWidget(ouder), ui(std::make_unique<Ui::CmpSelectie>())
{
    ui->setupUi(this);
    // The sections come first because vulRubrieken reads the chosen one. The signals are connected
    // after this first filling.
    vul(ui->CmbSectie, regelsecties());
    vulRubrieken();
    const auto toon = veilig("TCmpSelectie::toonRegel", [this] { toonRegel(); });
    connect(ui->CmbSectie, &QComboBox::currentIndexChanged, this,
            veilig("TCmpSelectie::vulRubrieken", [this] { vulRubrieken(); }));
    connect(ui->CmbRubriek, &QComboBox::currentIndexChanged, this,
            veilig("TCmpSelectie::vulVergelijkingen", [this] { vulVergelijkingen(); }));
    connect(ui->CmbVergelijking, &QComboBox::currentIndexChanged, this, toon);
    connect(ui->CmbKeuze, &QComboBox::currentIndexChanged, this, toon);
    connect(ui->EdtWaarde, &QLineEdit::textChanged, this, toon);
    // An empty field passes here, so somebody who hasn't typed anything yet isn't stopped; regel()
    // still answers nothing for it.
    new Veldwacht(ui->EdtWaarde, [this](const QString& text) {
        if (!text.trimmed().isEmpty() && !regel())
            throw EConvertError(bezwaar());
    });
    connect(ui->ChkHoofdletters, &QCheckBox::toggled, this, toon);
    connect(ui->ChkHeleWoorden, &QCheckBox::toggled, this, toon);
}

TCmpSelectie::~TCmpSelectie() = default;

// The search always succeeds as long as CmbRubriek has a current item, since its codes come from
// this same table. So call it only after vulRubrieken has run.
const Regelrubriek& TCmpSelectie::rubriek() const
{
    const auto alle = regelrubrieken();
    return *std::find_if(alle.begin(), alle.end(), [code = ui->CmbRubriek->currentData().toInt()](const auto& rubriek) {
        return rubriek.code == code;
    });
}

void TCmpSelectie::vulRubrieken()
{
    // Keeps the order of the table. The vector may be temporary, as vul copies code and translated
    // name into the list.
    std::vector<Regelwoord> woorden;
    for (const Regelrubriek& rubriek : regelrubrieken())
        if (rubriek.sectie == ui->CmbSectie->currentData().toInt())
            woorden.push_back({rubriek.code, rubriek.naam});
    vul(ui->CmbRubriek, woorden);
    vulVergelijkingen();
}

void TCmpSelectie::vulVergelijkingen()
{
    // One of these two lists ends up empty, depending on the kind of rubric, and toonRegel reads
    // from that which controls to show.
    vul(ui->CmbVergelijking, rubriek().vergelijkingen());
    vul(ui->CmbKeuze, rubriek().keuzes());
    toonRegel();
}

void TCmpSelectie::toonRegel()
{
    // A choice hides the value field but leaves the comparison list in sight, disabled. The two
    // check boxes are available just for texts that are compared with a value.
    const bool isKeuze = ui->CmbKeuze->count() > 0;
    const bool metWaarde = !isKeuze && heeftWaarde(ui->CmbVergelijking->currentData().toInt());
    ui->CmbVergelijking->setEnabled(!isKeuze);
    ui->CmbKeuze->setVisible(isKeuze);
    ui->EdtWaarde->setVisible(!isKeuze);
    ui->EdtWaarde->setEnabled(metWaarde);
    ui->ChkHoofdletters->setEnabled(metWaarde && rubriek().soort == Soort::tekst);
    ui->ChkHeleWoorden->setEnabled(ui->ChkHoofdletters->isEnabled());
    const auto gelezen = regel();
    ui->LblRegel->setText(gelezen ? regelTekst(*gelezen) : u" "_s);
}

void TCmpSelectie::zetRegel(const ClsConditieData& gegeven)
{
    // A rule that the tables don't know is replaced as a whole, so rubriekVan can't answer null on
    // the next line.
    const ClsConditieData regel = rubriekVan(gegeven) ? gegeven : standaardZoekregel();
    kies(ui->CmbSectie, rubriekVan(regel)->sectie);
    // The order counts: a list has to be refilled for its new parent before kies can find the code
    // in it. Choosing the comparison before vulVergelijkingen would search the words of the
    // previous rubric.
    vulRubrieken();
    kies(ui->CmbRubriek, regel.rubriekGet());
    vulVergelijkingen();
    kies(ui->CmbVergelijking, regel.vergelijkingGet());
    kies(ui->CmbKeuze, int(regel.waarde));
    const Soort soort = rubriek().soort;
    // Writes the value in a form that regel() can read back. For a choice the text goes into a
    // hidden field and plays no part.
    ui->EdtWaarde->setText(soort == Soort::datum   ? ClsDatum(regel.waarde).datumNaarTekst()
                           : soort == Soort::tijd  ? ClsTijd(regel.waarde).tijdNaarTekst(tfMinuten)
                           : soort == Soort::getal ? QString::number(regel.waarde)
                                                   : regel.waardeTekst());
    ui->EdtWaarde->selectAll();
    ui->ChkHoofdletters->setChecked(regel.vlag1Get());
    ui->ChkHeleWoorden->setChecked(regel.vlag2Get());
    // Needed at the end, because kies sends no signals and the field and boxes report nothing when
    // they already had these values.
    toonRegel();
    // For a choice, "is leeg" or "is niet leeg" the value field is disabled and couldn't take the
    // focus, so it goes to the rubric.
    setFocusProxy(ui->EdtWaarde->isEnabled() ? static_cast<QWidget*>(ui->EdtWaarde) : ui->CmbRubriek);
}

// Answers nothing when a value is needed but missing or unreadable. Choices and the two
// comparisons without a value always give a rule, whatever is still in the text field.
std::optional<ClsConditieData> TCmpSelectie::regel() const
{
    ClsConditieData regel;
    regel.sectie = std::uint32_t(rubriek().sectie);
    regel.rubriek = std::uint32_t(rubriek().code);
    // The code of the choice becomes the value, and the comparison is left as a new rule has it.
    if (ui->CmbKeuze->count() > 0) {
        regel.waarde = ui->CmbKeuze->currentData().toUInt();
        return regel;
    }
    regel.vergelijking = std::int16_t(ui->CmbVergelijking->currentData().toInt());
    if (!heeftWaarde(regel.vergelijking))
        return regel;
    const QString text = ui->EdtWaarde->text().trimmed();
    // Decides for texts; the other kinds overwrite it with the result of their own conversion.
    bool gelezen = !text.isEmpty();
    if (rubriek().soort == Soort::tekst) {
        regel.waardeTekstSet(text);
        regel.vlaggenSet(ui->ChkHoofdletters->isChecked(), ui->ChkHeleWoorden->isChecked());
    } else if (rubriek().soort == Soort::getal) {
        // Refuses signs, letters and numbers too large for an unsigned int: "12" is read, "-1" and
        // "12a" are not. "0" is a valid number here.
        regel.waarde = text.toUInt(&gelezen);
    } else {
        regel.waarde =
            rubriek().soort == Soort::datum ? probeerGetypteDatum(text) : ClsTijd(0u).tekstNaarTijd(text).waarde();
        // For dates and times a zero counts as not read.
        gelezen = regel.waarde != 0;
    }
    return gelezen ? std::optional(regel) : std::nullopt;
}

// Meant for when regel() has answered nothing. A text can fail only by being empty, which is
// tested first, so the last message is left for numbers.
QString TCmpSelectie::bezwaar() const
{
    const QString text = ui->EdtWaarde->text().trimmed();
    return text.isEmpty()                    ? u"Vul een waarde in."_s
           : rubriek().soort == Soort::datum ? geenDatum(text)
           : rubriek().soort == Soort::tijd  ? u"Dit is geen tijdstip."_s
                                             : u"Dit is geen getal."_s;
}

void TCmpSelectie::meldOnjuisteWaarde()
{
    // The message comes before the focus, so that the user ends up in the field to be corrected.
    toonFout(bezwaar());
    ui->EdtWaarde->setFocus();
}
