/*
 * Leads the user through numbered steps and hands the choices to NsWizardRapport as one struct.
 * Colours, font family and size go into `keuzes` as soon as they are picked; the other answers
 * stay in the controls until the last step, where genereerRapportbeschrijving gathers them. Moving
 * between steps goes through toonStap, which keeps page, title, help text and buttons in line.
 * Steps count from 1, pages and help texts from 0.
 */
#include "reports/wizard/sDlgWizardRapport.h"
#include "platform/bestandssysteem.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsStringtool.h"
#include "services/vensters/kiesMap.h"
#include "settings/nsKwistelFolder.h"
#include "settings/vensters/kiesKleur.h"
#include "ui_sDlgWizardRapport.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using NsKwistelFolder::geefRapportuitvoerFolder;

namespace
{
// One entry for each step, in the order of the steps, because helptekst takes entry `stap - 1`. A
// new step needs an entry here, or the loop in FormShow reads past the end. The two texts are
// translated separately, with the separator left out of it.
constexpr struct {
    QStringView eerste, scheiding, tweede;
} helpteksten[] = {
    {u"Met deze wizard kunt u beschrijvingen maken voor rapporten naar eigen specificatie. De op deze manier "
     u"toegevoegde beschrijvingen kunnen later bij de 'Overige rapporten' worden geselecteerd.",
     {},
     {}},
    {u"Geef de map waar de website (lokaal) moet worden gegenereerd. U kunt de website dan ook lokaal testen en "
     u"daarna met een FTP-programma naar de website kopiëren. Het verdient aanbeveling om voor elk sjabloon een "
     u"nieuwe map te maken.",
     u"\n\n",
     u"U dient een map op te geven die binnen de map 'Rapportuitvoer' ligt zoals die is opgegeven bij "
     u"instellingen."},
    {u"Geef hier aan welk deel van uw totale bestand in het rapport moet komen. Standaard staat bij 'Deel van het"
     u" bestand' een parenteel ingesteld.",
     {},
     {}},
    {u"Om bij de goede persoon te komen wordt er een index met alle namen gegenereerd. Bij grotere stambomen "
     u"wordt die lijst erg lang. In dat geval kiest u voor een extra index op achternaam.",
     u"\n\n",
     u"Bij heel grote stambomen kan ook de lijst met achternamen te lang worden. Hiervoor is het mogelijk om nog "
     u"een extra niveau te definiëren met alleen de eerste letters van de achternaam, om zo een voorselectie te "
     u"maken. Over het algemeen is één letter voldoende, maar u kunt ook meer beginletters kiezen."},
    {u"Hier kunt u lettertype en kleuren instellen. Met 'Muis-over' regelt u de kleur die gegeven wordt op het "
     u"moment dat u de muis over een link beweegt.",
     u"\n\n",
     u"Verder geeft 'Link' de kleur van een aanklikbare link en 'Bezocht' de kleur van een link die al eens "
     u"bezocht is. Tot slot kunt u met 'Tekst' kleur en lettertype van de gebruikte letters regelen. Houdt er "
     u"rekening mee dat veel lettertypes niet in elke browser kunnen worden weergegeven."},
    {u"De rapportagebeschrijving is nu klaar om gegenereerd te worden. U hoeft nu alleen nog een naam te geven "
     u"aan dit rapport. De wizard zal deze naam toevoegen onder 'Overige rapporten'.",
     u"\n",
     u"Let op! U heeft nu nog niet de rapportage zelf gegenereerd, u heeft slechts aangegeven hoe Kwistel dit "
     u"voor u moet doen. De eigenlijke rapportage krijgt u door onder 'Overige rapporten' voor de aangegeven naam"
     u" te kiezen. Dit kunt u net zo vaak doen als u wilt. De wizard moet u alleen starten wanneer u een nieuw "
     u"type rapport wilt maken."},
};

QString helptekst(int stap)
{
    const auto& tekst = helpteksten[stap - 1];
    return ClsVertaler::vertaal(tekst.eerste.toString()) + tekst.scheiding.toString() +
           ClsVertaler::vertaal(tekst.tweede.toString());
}

QString meldingBuitenUitvoermap()
{
    return ClsVertaler::vertaal(u"De map moet in de standaarduitvoermap van de rapporten gemaakt worden."_s);
}

bool ligtInUitvoermap(const QString& map)
{
    // The separator is added before comparing, so that the name of a neighbour doesn't match. If
    // the output folder is "/uit/", then "/uit" becomes "/uit/" and passes, while "/uit2" becomes
    // "/uit2/" and doesn't.
    return NsBestand::metScheider(map).startsWith(geefRapportuitvoerFolder());
}
} // namespace

TDlgWizardRapport::TDlgWizardRapport(QWidget* eigenaar)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(std::make_unique<Ui::DlgWizardRapport>())
{
    bouw(*ui);
    zetClientmaat({474, 325});
    ui->PlaatsMapKnop->setIcon(pictogram("map"));
    ui->PlaatsMap->setText(NsBestand::zonderScheider(NsKwistelFolder::geefWizardFolder()));
    // The name becomes that of a file in the folder of own reports, and a file that begins with a dot is not listed.
    ui->NaamMenuNaam->setValidator(new QRegularExpressionValidator(QRegularExpression(uR"([^./\\][^/\\]*)"_s), this));

    const auto bijKlik = [this](QAbstractButton* knop, const char* naam, std::function<void()> handeling) {
        connect(knop, &QAbstractButton::clicked, this, veilig(naam, std::move(handeling)));
    };
    bijKlik(ui->WizzardVolgend, "TDlgWizardRapport::WizzardVolgendClick", [this] { WizzardVolgendClick(); });
    // This needs no lower bound: toonStap disables the button at the first step.
    bijKlik(ui->WizzardPrevious, "TDlgWizardRapport::WizzardPreviousClick", [this] { toonStap(stapNummer - 1); });
    bijKlik(ui->PlaatsMapKnop, "TDlgWizardRapport::PlaatsMapKnopClick", [this] { PlaatsMapKnopClick(); });
    bijKlik(ui->StijlTekst, "TDlgWizardRapport::StijlTekstClick", [this] { StijlTekstClick(); });
    connect(ui->BereikDeel, &QAbstractButton::toggled, this, &TDlgWizardRapport::zetBereikOpties);
    connect(ui->ExtraNaam, &QAbstractButton::toggled, this, &TDlgWizardRapport::zetIndexOpties);
    connect(ui->ExtraHoofd, &QAbstractButton::toggled, this, &TDlgWizardRapport::zetIndexOpties);
    connect(ui->NaamMenuNaam, &QLineEdit::textChanged, this, &TDlgWizardRapport::zetVolgendeKnop);
    bindStijlknoppen();
    // The toggled signals come only when a button changes, so the state at the start has to be set
    // once by hand.
    zetBereikOpties();
    zetIndexOpties();
}

TDlgWizardRapport::~TDlgWizardRapport() = default;

void TDlgWizardRapport::bindStijlknoppen()
{
    // The font dialog has no colour, so the text colour has a button of its own.
    const std::pair<QPushButton*, TColor*> knoppen[] = {{ui->StijlHover, &keuzes.kleurHover},
                                                        {ui->StijlLink, &keuzes.kleurLink},
                                                        {ui->StijlVisited, &keuzes.kleurBezocht},
                                                        {ui->StijlTekstkleur, &keuzes.kleurTekst},
                                                        {ui->StijlAchtergrond, &keuzes.kleurAchtergrond},
                                                        {ui->StijlAchtergrond2, &keuzes.kleurBlad}};
    // Each handler keeps a pointer to its own colour in `keuzes`, which is a member and so lives
    // as long as the window. When the user cancels, value_or writes the old colour back.
    for (const auto& knop : knoppen)
        connect(knop.first, &QPushButton::clicked, this,
                veilig("TDlgWizardRapport::StijlKleurClick", [this, kleur = knop.second] {
                    *kleur = kiesKleur(this, *kleur).value_or(*kleur);
                    toonVoorbeeld();
                }));
}

void TDlgWizardRapport::FormShow()
{
    // The window keeps its size from step to step: the help box has room for the longest text.
    constexpr int tekensPerRegel = 44;
    // The width must be fixed before the loop, since the height of a wrapped text depends on it.
    ui->Helptekst->setFixedWidth(tekensPerRegel * fontMetrics().averageCharWidth());
    int hoogte = 0;
    // Each text is measured in the label itself: heights of 120, 200 and 160 would give a box of
    // 200. The loop leaves the last text behind, which toonStap then replaces by that of the first
    // step.
    for (int stap = stapSoort; stap <= stapNaam; ++stap) {
        ui->Helptekst->setText(helptekst(stap));
        hoogte = std::max(hoogte, ui->Helptekst->heightForWidth(ui->Helptekst->width()));
    }
    ui->Helptekst->setMinimumHeight(hoogte);
    toonStap(stapSoort);
    toonVoorbeeld();
}

void TDlgWizardRapport::toonStap(int nummer)
{
    // Set first, because zetVolgendeKnop reads it below.
    stapNummer = nummer;
    ui->Bladen->setCurrentIndex(nummer - 1);
    ui->Stapkader->setTitle(ClsVertaler::vertaal(u"Stap"_s) + u' ' + QString::number(nummer));
    ui->Helptekst->setText(helptekst(nummer));
    ui->WizzardPrevious->setEnabled(nummer > stapSoort);
    ui->WizzardVolgend->setText(ClsVertaler::vertaal(nummer == stapNaam ? u"OK"_s : u"Volgende"_s));
    // This comes before the focus is set, since a disabled button can't take it. Going back from
    // the last step without a name, the button is still disabled until this call.
    zetVolgendeKnop();
    if (nummer == stapNaam)
        ui->NaamMenuNaam->setFocus();
    else
        ui->WizzardVolgend->setFocus();
}

void TDlgWizardRapport::zetVolgendeKnop()
{
    // The validator can't prevent an empty name, as an empty field counts as unfinished input.
    // That is why the button guards it: in the last step it stays off until there is a name.
    ui->WizzardVolgend->setEnabled(stapNummer != stapNaam || !ui->NaamMenuNaam->text().isEmpty());
}

void TDlgWizardRapport::zetBereikOpties()
{
    ui->Deelopties->setEnabled(ui->BereikDeel->isChecked());
}

void TDlgWizardRapport::zetIndexOpties()
{
    ui->ExtraHoofd->setEnabled(ui->ExtraNaam->isChecked());
    // ExtraHoofd keeps its check mark while it is disabled, so looking at that button alone would
    // leave the letter options on after ExtraNaam is switched off.
    ui->Letteropties->setEnabled(ui->ExtraNaam->isChecked() && ui->ExtraHoofd->isChecked());
}

void TDlgWizardRapport::toonVoorbeeld()
{
    const auto regel = [](const QString& woord, TColor kleur) {
        // One call of arg fills both places at once, so a "%1" within the translated word stays as
        // it is. Escaping makes the word show literally.
        return u"<div style='color:%1'>%2</div>"_s.arg(kleurNaarHtml(kleur),
                                                       ClsVertaler::vertaal(woord).toHtmlEscaped());
    };
    const auto vul = [this](QLabel* vak, TColor achtergrond, const QString& regels) {
        // The result reads like: background: #ffffff; padding: 6px; font: italic bold 12pt
        // "Arial". Slant and weight come from `letterstijl`, family and size from `keuzes`.
        vak->setStyleSheet(u"background: %1; padding: 6px; font: %2 %3 %4pt \"%5\""_s.arg(
            kleurNaarHtml(achtergrond), letterstijl.italic() ? u"italic"_s : u"normal"_s,
            letterstijl.bold() ? u"bold"_s : u"normal"_s, QString::number(keuzes.lettergrootte), keuzes.lettertype));
        vak->setText(regels);
    };
    vul(ui->demotekst, keuzes.kleurAchtergrond,
        regel(u"Tekst"_s, keuzes.kleurTekst) + regel(u"Link"_s, keuzes.kleurLink) +
            regel(u"Bezocht"_s, keuzes.kleurBezocht) + regel(u"Muis-over"_s, keuzes.kleurHover));
    vul(ui->Demoblad, keuzes.kleurBlad, regel(u"Demoblad"_s, keuzes.kleurTekst));
}

void TDlgWizardRapport::StijlTekstClick()
{
    bool gekozen = false;
    // The current font is put together from both places that hold a part of it, so that the dialog
    // opens on the earlier choice.
    const QFont huidig(keuzes.lettertype, keuzes.lettergrootte, letterstijl.weight(), letterstijl.italic());
    const QFont letter = QFontDialog::getFont(&gekozen, huidig, this);
    if (!gekozen)
        return;
    // A family "Naam [Maker]" becomes "Naam"; one without brackets stays whole.
    keuzes.lettertype = letter.family().section(u" ["_s, 0, 0); // without the foundry, which a browser doesn't know
    keuzes.lettergrootte = letter.pointSize();
    letterstijl = letter;
    toonVoorbeeld();
}

void TDlgWizardRapport::PlaatsMapKnopClick()
{
    // A text that doesn't start with the output folder, a relative one included, is replaced
    // before the dialog opens. The replacement stays in the field when the user cancels.
    if (!ligtInUitvoermap(ui->PlaatsMap->text()))
        ui->PlaatsMap->setText(geefRapportuitvoerFolder());
    QString map = ui->PlaatsMap->text();
    if (!NsBestand::kiesMap(this, map))
        return;
    // The dialog may lead anywhere, so its result is tested again. A folder outside is reported
    // and the field keeps what it had.
    if (ligtInUitvoermap(map))
        ui->PlaatsMap->setText(map);
    else
        toonFout(meldingBuitenUitvoermap());
}

bool TDlgWizardRapport::mapIsGoed()
{
    const QString map = ui->PlaatsMap->text();
    if (map.contains(u'"')) { // it would end the text in the template
        toonInformatie(ClsVertaler::vertaal(u"De naam van de map mag geen dubbel aanhalingsteken bevatten."_s));
        return false;
    }
    // Absolute means a leading slash or backslash, or a colon in second place as in "C:". For a
    // text shorter than two characters mid gives an empty string, which doesn't match.
    const bool absoluut = map.startsWith(u'/') || map.startsWith(u'\\') || map.mid(1, 1) == u':';
    // A relative path passes, an absolute one only within the output folder. Two dots are refused
    // in both, because "/uit/../elders" begins with "/uit/" and yet lies outside it.
    if ((!absoluut || ligtInUitvoermap(map)) && !map.contains(u".."_s))
        return true;
    toonInformatie(meldingBuitenUitvoermap());
    // Here the default folder is put back, whereas a text with a quotation mark is left for the
    // user to correct.
    ui->PlaatsMap->setText(NsKwistelFolder::geefWizardFolder());
    return false;
}

bool TDlgWizardRapport::magNaamGebruiken()
{
    const QString naam = ui->NaamMenuNaam->text();
    // The question is asked only when the file exists; a new name passes at once.
    if (!Bestandssysteem::bestaat(NsWizardRapport::sjabloonpad(naam)) ||
        vraagJaNee(ClsVertaler::vertaal(u"Sjabloon"_s) + u' ' + naam + u' ' +
                   ClsVertaler::vertaal(u"bestaat al, overschrijven?"_s)))
        return true;
    // Clearing the field emits textChanged, and zetVolgendeKnop then disables OK until another
    // name is typed.
    ui->NaamMenuNaam->clear();
    ui->NaamMenuNaam->setFocus();
    return false;
}

void TDlgWizardRapport::WizzardVolgendClick()
{
    if (stapNummer == stapNaam) {
        // When the name is refused, the wizard simply stays at the last step.
        if (magNaamGebruiken())
            genereerRapportbeschrijving();
    } else if (stapNummer != stapMap || mapIsGoed()) {
        // The folder is tested on leaving its step forwards. Going back isn't tested, but the way
        // to the last step then leads through this test again.
        toonStap(stapNummer + 1);
    }
}

void TDlgWizardRapport::genereerRapportbeschrijving()
{
    using K = Wizardkeuzes;
    K alles = keuzes; // the window is on its way out while the messages are shown
    alles.naam = ui->NaamMenuNaam->text();
    alles.map = ui->PlaatsMap->text();
    alles.maakMap = ui->PlaatsGenereer->isChecked();
    // When neither of the two buttons is checked, the range is the single person; the choice of
    // line below falls back to both in the same way.
    alles.bereik = ui->BereikVolledig->isChecked() ? K::Bereik::volledig
                   : ui->BereikDeel->isChecked()   ? K::Bereik::deel
                                                   : K::Bereik::persoon;
    alles.voorgeslacht = ui->BereikVoor->isChecked();
    alles.nageslacht = ui->BereikNa->isChecked();
    alles.lijn = ui->BereikMan->isChecked()     ? K::Lijn::mannen
                 : ui->BereikVrouw->isChecked() ? K::Lijn::vrouwen
                                                : K::Lijn::beide;
    // Disabled controls keep their state and are read all the same, so `letterindex` can be true
    // while `achternaamindex` is false.
    alles.achternaamindex = ui->ExtraNaam->isChecked();
    alles.letterindex = ui->ExtraHoofd->isChecked();
    alles.letters = ui->ExtraLetters->value();
    // This closes the dialog with OK before the description is made, so a failure in the next call
    // no longer changes that result. From here on only the local copy is used.
    done(mrOk);
    NsWizardRapport::genereerRapportbeschrijving(alles);
}
