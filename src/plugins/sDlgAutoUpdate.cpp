/*
 * Presents the parts that can be updated, installs them on request and reports how that went. The
 * constructor copies the parts to install out of the offered list; the offered list itself stays
 * whole, because the text groups parts by their position in it. The install button hands the copy
 * to installeerEnWacht and afterwards reads the error flag and reason of each part in it. Failures
 * are told before a restart is proposed, and only a replaced program leads to that proposal.
 */
#include "sDlgAutoUpdate.h"
#include "mapmigratie.h"
#include "pakketten.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "settings/websites.h"
#include "ui_sDlgAutoUpdate.h"

using namespace Qt::StringLiterals;

namespace
{
// Positions 0 to 2 in the offered list go under the heading of the program, 3 and higher under
// that of the plug-ins. A list in another order would be shown under the wrong headings.
constexpr size_t aantalProgrammadelen = 3; // they stand in front of the plug-ins
const QString gewoon, vet = u"font-weight:bold"_s, onderstreept = u"text-decoration:underline"_s,
                      vetRood = u"font-weight:bold;color:red"_s;

// The text is translated first and escaped after that, so characters such as < in a translation
// show as text. Both values go into one arg call, which does not search the inserted text for
// further markers.
QString alinea(const QString& text, const QString& stijl = gewoon)
{
    return u"<div style=\"%1\">%2</div>"_s.arg(stijl, ClsVertaler::vertaal(text).toHtmlEscaped());
}

const QString witregel = u"<div>&nbsp;</div>"_s;
} // namespace

TDlgAutoUpdate::TDlgAutoUpdate(QWidget* eigenaar, bool bonusModus, Pakketlijst aanbod, Herstart herstart)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(new Ui::DlgAutoUpdate), bonusModus(bonusModus),
      lijst(std::move(aanbod)), herstart(std::move(herstart))
{
    // The controls exist only after this call, so hiding and connecting them must follow it.
    bouw(*ui);
    ui->PanelBottom->hide();
    // Bonus mode takes the whole offer, whether or not it counts as an update; otherwise only
    // parts that can be updated are copied.
    std::copy_if(lijst.begin(), lijst.end(), std::back_inserter(installatieLijst),
                 [bonusModus](const ClsPlugin& onderdeel) { return bonusModus || onderdeel.kanBijwerken(); });
    connect(ui->ButBijwerken, &QPushButton::clicked, this,
            veilig("TDlgAutoUpdate::ButBijwerkenClick", [this] { ButBijwerkenClick(); }));
    connect(ui->ButAnnuleer, &QPushButton::clicked, this,
            veilig("TDlgAutoUpdate::ButAnnuleerClick", [this] { ButAnnuleerClick(); }));
}

TDlgAutoUpdate::~TDlgAutoUpdate() = default;

void TDlgAutoUpdate::FormShow()
{
    ui->Memo->setHtml(bonusModus ? bonustekst() : updatetekst());
    ui->ButBijwerken->setFocus();
}

QString TDlgAutoUpdate::bonustekst() const
{
    return alinea(u"LET OP!"_s, vet) + witregel +
           alinea(u"De geïnstalleerde bonusrapporten zijn verouderd en kunnen niet meer worden gebruikt."_s) +
           witregel +
           alinea(u"De nieuwe bonusrapporten kunnen automatisch ingevoegd worden door onderaan dit venster op de knop "
                  "'Installeren' te klikken."_s) +
           alinea(u"De map met de oude bonusrapporten wordt tijdens de installatie van de nieuwe bonusrapporten "
                  "automatisch verwijderd."_s) +
           witregel +
           alinea(u"Na installatie zijn de nieuwe bonusrapporten te vinden onder de rubriek 'Overige rapporten'"_s,
                  vet);
}

QString TDlgAutoUpdate::updatetekst() const
{
    if (installatieLijst.empty())
        return {};
    const bool meer = installatieLijst.size() > 1;
    QString tekst = alinea(meer ? u"Nieuwe versies beschikbaar"_s : u"Nieuwe versie beschikbaar"_s, vet) + witregel +
                    alinea(meer ? u"Van de onderstaande onderdelen is een nieuwe versie beschikbaar. Klik op de knop "
                                  "'Installeren' om de nieuwe versies te installeren."_s
                                : u"Van het onderstaande onderdeel is een nieuwe versie beschikbaar. Klik op de knop "
                                  "'Installeren' om de nieuwe versie te installeren."_s) +
                    alinea(u"De installatie kan eventueel ook via menu Help - Versiebeheer uitgevoerd worden."_s) +
                    witregel;
    // Looks at whether the program has an update, not whether it can be installed, and therefore
    // searches the whole offer.
    if (std::any_of(lijst.begin(), lijst.end(), [](const ClsPlugin& p) { return p.isKwistel() && p.heeftUpdate(); }))
        tekst +=
            alinea(u"LET OP!"_s, vetRood) +
            alinea(u"De automatische installatie van de nieuwe versie van Kwistel is afhankelijk van de ingestelde "
                   "gebruikersrechten op uw computer. Als de automatische installatie niet lukt, kan de nieuwe "
                   "versie via %1 gedownload en geïnstalleerd worden."_s.arg(downloadadres()),
                   vetRood) +
            witregel;

    QString programmadelen, invoegtoepassingen;
    // Walks the offered list, not the filtered one, since the position decides the group. With
    // only the help (1) and the first plug-in (3) to update, they would be 0 and 1 in the filtered
    // list, and the plug-in would land among the program parts.
    for (size_t i = 0; i < lijst.size(); ++i)
        if (lijst[i].kanBijwerken())
            (i < aantalProgrammadelen ? programmadelen : invoegtoepassingen) +=
                u"<li>%1: %2</li>"_s.arg(lijst[i].naam.toHtmlEscaped(), lijst[i].nieuwsteVersie.alsVersienummer());
    // An empty group gets no heading, and the blank line appears only between two groups.
    QStringList groepen;
    for (const auto& [kop, regels] : {std::pair(u"Nieuwe versie Kwistel:"_s, programmadelen),
                                      std::pair(u"Nieuwe versie invoegtoepassing:"_s, invoegtoepassingen)})
        if (!regels.isEmpty())
            groepen << alinea(kop, onderstreept) + u"<ul style=\"margin-top:0;margin-bottom:0\">%1</ul>"_s.arg(regels);
    return tekst + groepen.join(witregel);
}

void TDlgAutoUpdate::ButBijwerkenClick()
{
    const auto isKwistel = std::mem_fn(&ClsPlugin::isKwistel);
    // When the program file can't be replaced, only the program drops out and the other parts are
    // still installed. The user is told only if it was in the list at all.
    if (!kanProgrammaVervangen() && std::erase_if(installatieLijst, isKwistel) > 0)
        meldProgrammaNietVervangen();
    ui->PanelBottom->show();
    ui->ButBijwerken->setEnabled(false);
    ui->ButAnnuleer->setEnabled(false); // an installation can't be stopped
    installeerEnWacht(installatieLijst, ui->LabelPluginNaam, ui->ProgressDownload, ui->ProgressUnzip,
                      ui->ProgressTotal);
    ui->PanelBottom->hide();
    // The old reports are moved away only after the new package is in, so a failure leaves them
    // where they were. front() needs a bonus offer with at least one package.
    if (bonusModus && !installatieLijst.front().installatieFout)
        bergSjablonenOp(oudeBonusmap());

    meldMislukte(); // before a restart, after which nobody could be told
    const auto programma = std::find_if(installatieLijst.begin(), installatieLijst.end(), isKwistel);
    if (programma == installatieLijst.end())
        return;
    // The program has its own failure message, with the reason; that is why meldMislukte passes it
    // over.
    if (programma->installatieFout)
        meldProgrammaNietVervangen(programma->foutreden);
    else if (vraagOmHerstart(
                 *programma,
                 u"N.B. Afhankelijk van de Windowsversie moet Kwistel mogelijk handmatig opnieuw opgestart worden"_s))
        herstart({});
}

// A failed part without a reason is reported as having files in use; a part with a reason is
// listed with it in a second message. Either message is left out when its list is empty.
void TDlgAutoUpdate::meldMislukte() const
{
    QString inGebruik, andere;
    for (const ClsPlugin& onderdeel : installatieLijst) {
        if (!onderdeel.installatieFout || onderdeel.isKwistel())
            continue;
        if (onderdeel.foutreden.isEmpty())
            inGebruik += onderdeel.naam + u"\r\n"_s;
        else
            andere += onderdeel.naam + u": "_s + onderdeel.foutreden + u"\r\n"_s;
    }
    if (!inGebruik.isEmpty())
        toonFout(ClsVertaler::vertaal(u"De volgende invoegtoepassingen zijn niet geïnstalleerd, omdat één of meer "
                                      "bestanden/mappen van de invoegtoepassing in gebruik zijn:"_s) +
                 u"\r\n"_s + inGebruik);
    if (!andere.isEmpty())
        toonFout(ClsVertaler::vertaal(u"De volgende invoegtoepassingen zijn niet geïnstalleerd:"_s) + u"\r\n"_s +
                 andere);
}

// Holds in bonus mode as well: both kinds of offer share the one postponement date.
void TDlgAutoUpdate::ButAnnuleerClick()
{
    stelUpdatesUit();
}
