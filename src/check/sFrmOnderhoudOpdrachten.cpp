/*
 * Carries out the commands on the chosen text, on the whole list and on the uses found. The
 * commands that rename, remove, erase or switch capitals first emit vastleggenGevraagd(), so that
 * open edits are stored before ids change, and only then work through teksten(). Afterwards they
 * refresh this window directly or through the signals of the tree, and messages about the outcome
 * come last. The overviews change nothing: they take the selected range and hand a function that
 * builds the report to toonOverzichtMetPersonen().
 */
#include "check/overzichten.h"
#include "check/sFrmOnderhoud.h"
#include "check/sFrmTekstEdit.h"
#include "check/vensters/controlehulp.h"
#include "database/boomsignalen.h"
#include "database/boomvensters.h"
#include "lists/clsRapportIntern.h"
#include "platform/diagnose.h"
#include "platform/nsTekst.h"
#include "platform/vensters/toepassing.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "ui_sFrmOnderhoud.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

std::optional<QString> TFrmOnderhoud::vraagTekst(const QString& opschrift, std::uint32_t id, const QString& tekst)
{
    TFrmTekstEdit venster(this, opschrift, tekst, teksten().lijst.leesTekst(id));
    // No value means cancelled, which differs from an accepted empty text: wijzigTekst() refuses
    // an empty one, sorteerAls() passes it on.
    if (venster.ShowModal() != mrOk)
        return std::nullopt;
    return NsTekst::trim(venster.tekst());
}

void TFrmOnderhoud::wijzigTekst()
{
    const std::uint32_t id = gekozenTekstId();
    // Tested here too, because a double click in the list comes straight here without passing the
    // button.
    if (id == 0 || !soort().wijzigbaar())
        return;
    const QString oud = teksten().lijst.leesTekst(id);
    const std::optional<QString> nieuw = vraagTekst(u"Tekst wijzigen"_s, id, oud);
    // Read-only mode is tested after the dialog, since the text may still be viewed in it.
    if (!nieuw || nieuw->isEmpty() || alleenLezenModus)
        return;
    Q_EMIT vastleggenGevraagd();
    QString reden;
    try {
        const Zandloper zandloper;
        teksten().wijzigTekst(id, *nieuw);
    } catch (const std::exception& fout) {
        Diagnose::uitzondering(u"TFrmString::EditTekst"_s, fout);
        // Kept and not shown yet, so that the windows are refreshed before the message holds
        // everything up.
        reden = QString::fromUtf8(fout.what());
        Logboek::schrijfLogregel(u"Fout bij onderhouden teksten "_s + reden);
    }
    // After a failure too: part of the records may have changed.
    Q_EMIT boomsignalen().vernieuwenGevraagd();
    Q_EMIT boomsignalen().tekstenGewijzigd();
    // Looked up by its new content, because the text may stand elsewhere in the list now. It comes
    // after tekstenGewijzigd(), which refills the list.
    if (reden.isEmpty())
        ui->GrdLijst->kies(teksten().lijst.zoekTekst(*nieuw), true); // with its buttons
    vernieuwGroepsvenster();
    if (!reden.isEmpty())
        toonFout(vertaald(u"De tekst kan niet worden aangepast."_s) + u"\r\n"_s + reden);
}

void TFrmOnderhoud::sorteerAls()
{
    const std::uint32_t id = gekozenTekstId();
    if (id == 0 || !soort().metSorteertekst)
        return;
    const std::optional<QString> nieuw = vraagTekst(u"Sorteren als"_s, id, teksten().lijst.leesSorteerTekst(id));
    if (!nieuw || alleenLezenModus)
        return;
    teksten().sorteerAls(id, *nieuw);
    // Recounting is enough here: the uses at the right stay, unless another text has become the
    // chosen one.
    toonAantalTeksten();
    Q_EMIT boomsignalen().vernieuwenGevraagd();
}

void TFrmOnderhoud::verwijderTekst()
{
    const std::uint32_t id = gekozenTekstId();
    if (id == 0 || alleenLezenModus)
        return;
    // Before the test for use: an edit not yet stored may be using this very text.
    Q_EMIT vastleggenGevraagd();
    if (!teksten().verwijderOngebruikt(id))
        return toonFout(u"De tekst is in gebruik en kan daarom niet verwijderd worden."_s);
    toonAantalTeksten();
}

void TFrmOnderhoud::ButOnderhoudClick()
{
    Q_EMIT vastleggenGevraagd();
    int aantal = 0;
    {
        Statusvoortgang balk(ui->pbStatus, ui->LblGevonden);
        // Runs at the end of the block, also when the work throws halfway, so the list shows what
        // was removed up to then. Declared after the progress display, it runs before that one
        // ends.
        const auto toon = qScopeGuard([this] { toonAantalTeksten(); });
        aantal = teksten(&balk).verwijderOverbodige();
    }
    if (aantal == 0)
        return toonInformatie(u"Er zijn geen overbodige teksten gevonden."_s);
    const QString melding =
        aantal == 1 ? vertaald(u"Er is 1 overbodige tekst verwijderd.")
                    : vertaald(u"Er zijn ") + QString::number(aantal) + vertaald(u" overbodige teksten verwijderd.");
    toonInformatie(melding + u' ' + vertaald(u"Zie het log-bestand voor meer informatie."));
}

void TFrmOnderhoud::ButDelClick()
{
    // The text whose uses are listed. It is copied because storing the open edits can lead to a
    // refresh that empties the result and sets the member to 0.
    const std::uint32_t id = resultaatTekstId;
    if (!vraagJaNee(vertaald(u"WAARSCHUWING!") + u"\r\n"_s +
                    vertaald(u"De inhoud van het veld wordt bij onderstaande personen gewist.") + u"\r\n"_s +
                    vertaald(u"Doorgaan?")))
        return;
    Q_EMIT vastleggenGevraagd();
    const Zandloper zandloper;
    // Other windows are refreshed on leaving, also when erasing stops halfway and part of the
    // fields has changed.
    const auto toon = qScopeGuard([] { Q_EMIT boomsignalen().vernieuwenGevraagd(); });
    // Searched anew: a field that got another text since the list was made must keep it.
    teksten().wisVelden(teksten().vulResultaat(id));
    // A new search shows which uses are left.
    toonResultaat(id, teksten().vulResultaat(id));
}

void TFrmOnderhoud::chkCaseClick()
{
    Q_EMIT vastleggenGevraagd();
    ClsTekstlijst& lijst = teksten().lijst;
    QString dubbele;
    bool geweigerd = false;
    const auto toon = qScopeGuard([this] { toonHoofdletterkeuze(); }); // also when the disk refuses
    // The list decides and not the box, which the click has already turned over. Switching off can
    // be refused: the answer is then true and dubbele holds the names for the message.
    if (lijst.isHoofdlettergevoelig())
        geweigerd = lijst.schakelHoofdlettergevoeligheidUit(dubbele);
    else
        lijst.zetHoofdlettergevoeligheid(true);
    Q_EMIT boomsignalen().tekstenGewijzigd();
    Q_EMIT boomsignalen().vernieuwenGevraagd();
    if (geweigerd)
        toonInformatie(vertaald(u"Er zijn dubbele namen gevonden") + u" ("_s + dubbele + u"). "_s +
                       vertaald(u"Het uitschakelen van de hoofdlettergevoeligheid is nog niet mogelijk"));
}

// ---- overviews

void TFrmOnderhoud::rapportPersonen()
{
    toonOverzichtMetPersonen(vertaald(u"Teksten"), [this] {
        // The range is read inside the function, when the report is made, and the number of texts
        // is its limit.
        const auto [begin, einde] = gekozenBereik(*ui->GrdLijst, teksten().lijst.aantal());
        Statusvoortgang balk(ui->pbStatus, ui->LblGevonden);
        return Overzichten::personenPerTekst(teksten(&balk), titel, std::uint32_t(begin), std::uint32_t(einde));
    });
}

void TFrmOnderhoud::rapportTeksten()
{
    toonOverzichtMetPersonen(vertaald(u"Teksten"), [this] {
        const auto [begin, einde] = gekozenBereik(*ui->GrdLijst, teksten().lijst.aantal());
        Statusvoortgang balk(ui->pbStatus, ui->LblGevonden);
        return Overzichten::tekstenlijst(teksten(&balk), titel, std::uint32_t(begin), std::uint32_t(einde),
                                         soort().metSorteertekst);
    });
}

void TFrmOnderhoud::butRapportClick()
{
    const auto [begin, einde] = gekozenBereik(*ui->grdResultaat, std::size_t(resultaat.aantal()));
    const std::vector<ClsPersoonRegel> regels(resultaat.begin() + std::ptrdiff_t(begin),
                                              resultaat.begin() + std::ptrdiff_t(einde));
    // The function refers to local variables, so it must be run before this method returns.
    toonOverzichtMetPersonen(vertaald(u"Teksten"),
                             [&] { return Overzichten::gevondenTeksten(teksten(), titel, resultaatTekstId, regels); });
}
