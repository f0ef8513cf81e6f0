/*
 * Makes, saves and closes tree files, and edits the properties stored with a tree. A normal save
 * first secures the field being edited, then asks what to do if the file on disk was replaced, and
 * only then writes. Saving under another name writes the new file and opens it, so Database can
 * stand for another tree afterwards. The properties are shared global values; code that makes a
 * second tree or shows their dialog therefore keeps a copy to put back or compare with.
 */
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/clsWerkmap.h"
#include "database/eigenMappen.h"
#include "database/nsEigenschappen.h"
#include "database/sDlgEigenschappen.h"
#include "database/sDlgNieuwBestand.h"
#include "database/stamboomkopie.h"
#include "database/vervanging.h"
#include "lists/materiaalbeheer.h"
#include "platform/bestandssysteem.h"
#include "platform/metreden.h"
#include "platform/uitzondering.h"
#include "platform/vensters/toepassing.h"
#include "sFrmPersoon.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "services/vensters/kiesMap.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "storage/nsDeelbestanden.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
// 5 * 1048576 = 5242880 bytes, the least free space asked for however small the tree is.
constexpr qint64 megabyte = 1048576, kleinsteRuimte = 5 * megabyte;

// Making another tree sets the properties of the open one to their defaults; they are its own again afterwards.
class Eigenschappenwacht
{
public:
    ~Eigenschappenwacht()
    {
        // The flag goes back last, so it ends at its saved value whatever vervang does to it.
        NsEigenschappen::vervang(waarden);
        NsEigenschappen::bladwijzersGewijzigd = bladwijzersGewijzigd;
    }

private:
    // Both copies are taken at construction, so the guard must exist before the other tree is
    // made.
    const NsEigenschappen::Waarden waarden = NsEigenschappen::waarden;
    const bool bladwijzersGewijzigd = NsEigenschappen::bladwijzersGewijzigd;
};

// Also false when no tree is open, so callers need no test of their own.
bool isOpen(const QString& pad)
{
    return Database && Bestandssysteem::zelfdeBestand(Database->stamboompad, pad);
}

// True: the tree is saved, and open under its new name.
bool bewaarOnderAndereNaam(TFrmPersoon& venster)
{
    // A copy, because bewaarAls can put another tree in Database while the old path is still
    // needed for the comparison at the end.
    const QString oud = Database->stamboompad;
    TDlgNieuwBestand dialoog(&venster);
    dialoog.stamboomBestand = Database->stamboommap + Database->naam;
    dialoog.materiaalMap = NsEigenschappen::waarden.Files;
    dialoog.zetAlleenStamboom(true);
    dialoog.setWindowTitle(ClsVertaler::vertaal(u"Opslaan als"_s));
    if (dialoog.ShowModal() != ClsVensterbasis::mrOk)
        return false;
    venster.bewaarAls(dialoog.stamboomBestand);
    // bewaarAls returns nothing, so the result is read from the state it leaves: a tree is open,
    // it is not the old file, and nothing waits to be saved. After a refused path the old file is
    // still open, which gives false.
    return Database && !isOpen(oud) && !venster.isGewijzigd();
}

// Somebody put another tree file there, or changed it, since we read or wrote it. Nothing: save as usual.
std::optional<bool> bewaarNaastVervangenBestand(TFrmPersoon& venster)
{
    const ClsWerkmap werkmap(Database->werkmap);
    if (Database->onvolledig || !werkmap.isVervangen(Database->stamboompad))
        return {};
    const Antwoord elders =
        stelVraag(ClsVertaler::vertaal(u"Het stamboombestand is intussen gewijzigd of vervangen, bijvoorbeeld vanaf "
                                       "een andere computer:"_s) +
                      u"\r\n"_s + Database->stamboompad + u"\r\n\r\n"_s +
                      ClsVertaler::vertaal(u"Wilt u uw stamboom onder een andere naam bewaren?"_s) + u"\r\n"_s +
                      ClsVertaler::vertaal(u"Als u Nee kiest, wordt het gewijzigde bestand overschreven."_s),
                  true);
    // Ja gives the result of saving elsewhere, an answer other than Ja or Nee gives false. Both
    // are a value, so the caller stops. Nee goes on to the empty result, after which the file on
    // disk is overwritten.
    if (elders != Antwoord::nee)
        return elders == Antwoord::ja && bewaarOnderAndereNaam(venster);
    werkmap.laatVervangen();
    return {};
}
} // namespace

bool TFrmPersoon::bewaarBestand()
{
    Database->herstelWerkmap(); // before the field that is being edited goes there
    houdtVast();                // what can't be stored keeps nothing else from it
    // Tests whether there is an answer, not whether it is true: a false from a cancelled question
    // must end the save here too, or the replaced file would be overwritten after all.
    if (const std::optional<bool> bewaard = bewaarNaastVervangenBestand(*this))
        return *bewaard;
    if (!Database->bewaar())
        return false;
    Logboek::schrijfLogregel(u"***** Wijzigingen zijn bewaard *****"_s);
    // A written file is not enough: if something is still marked as changed, the caller gets
    // false.
    return !isGewijzigd();
}

// Writes the open tree to doel and goes on in that file. With opslaanAls false the work goes to
// kopieerNaarNieuweStamboom instead, the one case in which materiaalmap counts. A refusal is an
// early return without a result, so a caller that must know the outcome looks at the open tree
// afterwards, as bewaarOnderAndereNaam does.
void TFrmPersoon::bewaarAls(QString doel, const QString& materiaalmap, bool opslaanAls)
{
    const QString extensie = NsBestand::extensieUitPad(doel);
    if (extensie == u".sqlite3"_s)
        return;
    // Added, not exchanged: familie.txt becomes familie.txt.kwsb.
    if (extensie != u".kwsb"_s)
        doel += u".kwsb"_s;
    // Measured with the extension included: a length of 260 passes, 261 is refused.
    if (doel.size() > 260) {
        toonFout(ClsVertaler::vertaal(u"Padnaam is te lang"_s) + u": "_s + doel);
        return;
    }
    if (NsBestand::weigerOpenStamboom(doel))
        return;

    // Two limits: the file must fit once to be saved, and twice, with a minimum of 5 Mb, to be
    // opened there. A tree of 20 Mb gives nodig 40 Mb: with 15 free it is refused, with 30 the
    // user decides, with 40 nothing is asked. A tree of 1 Mb needs 5. A negative vrij skips both
    // tests.
    const qint64 grootte = Bestandssysteem::grootte(Database->stamboompad);
    const qint64 vrij = NsBestand::vrijeSchijfruimte(doel);
    const qint64 nodig = std::max(2 * grootte, kleinsteRuimte);
    const QString nodigMb = QString::number(qRound(double(nodig) / megabyte));
    if (vrij >= 0 && grootte > vrij) {
        toonFout(
            u"Er is onvoldoende ruimte om de stamboom te bewaren. Maak ruimte op de schijf of bewaar de stamboom op "
            "een schijf met minimaal "_s +
            nodigMb + u" Mb beschikbare ruimte."_s);
        return;
    }
    if (vrij >= 0 && vrij < nodig &&
        !vraagJaNee(u"Er is voldoende ruimte om de stamboom te bewaren, maar er is onvoldoende ruimte om de stamboom "
                    "vanaf deze schijf te openen.\r\nOm het bestand te kunnen openen moet er namelijk minimaal "_s +
                    nodigMb + u" Mb beschikbare ruimte zijn.\r\nHet bestand toch bewaren?"_s))
        return;

    if (!opslaanAls) {
        kopieerNaarNieuweStamboom(doel, materiaalmap);
        return;
    }
    bool gelukt = false;
    {
        // The inner block ends the Zandloper before an error message can appear.
        const Zandloper wacht;
        gelukt = Database->bewaarAls(doel);
    }
    if (!gelukt) {
        toonFout(u"Bestand is niet onder een andere naam bewaard. Controleer of de schijf vol is, of dat er niet op de "
                 "schijf geschreven mag worden."_s);
        return;
    }
    // What a crash left behind under the new name is no longer what belongs to it.
    AchtergeblevenWerkmap::meld(AchtergeblevenWerkmap(doel).ruimOp());
    Database->zetGewijzigd(false); // the changes are in the new file
    {
        // True only while the new file is being opened; the rollback restores the old value even
        // when openBestand throws.
        const QScopedValueRollback elders(staatElders, true);
        openBestand(doel);
    }
    if (Database && !isOpen(doel)) // it could not be opened; the old file still lacks them
        Database->zetGewijzigd(true);
}

// ---- properties of the tree

namespace
{
// Made when it is missing.
QString mapMetScheider(const QString& map)
{
    // Having no folder is a valid choice: it stays empty and nothing is made on disk.
    if (map.isEmpty())
        return {};
    if (!map.startsWith(u'/')) // it would lie wherever the program was started
        throw Exception(ClsVertaler::vertaal(u"Dit is geen volledige map op deze computer: "_s) + map);
    if (!Bestandssysteem::mapBestaat(map) && !Bestandssysteem::maakMappen(map))
        throw Exception(metReden(ClsVertaler::vertaal(u"Kan de volgende map niet maken: "_s) + map));
    return map;
}

// Values up to the first that is wrong are kept, as the user sees in the next dialog. True: the circle of relatives
// changed.
void neemEigenschappenOver(const TDlgEigenschappen& dialoog)
{
    // Works on a copy that the scope guard installs on every way out, exceptions included. If the
    // material folder is good but the first of the Kwistel folders can't be made, the material
    // folder is kept, the failing one has its old value because the exception comes before the
    // assignment, and what follows is left as it was.
    NsEigenschappen::Waarden waarden = NsEigenschappen::waarden;
    const auto overnemen = qScopeGuard([&] { NsEigenschappen::vervang(waarden); });
    const TDlgEigenschappen::Mappen mappen = dialoog.mappen();
    const auto neem = [](QString& waarde, const QString& text) {
        // Returns before kies, so a field with unaltered text does not count as a choice.
        if (text == waarde)
            return;
        // Compared once more after the path is put in its standard form, so another spelling of
        // the stored folder does not mark the tree as changed.
        if (const QString map = NsBestand::metScheider(NsBestand::getyptPad(text)); map != waarde) {
            waarde = mapMetScheider(map);
            Database->gewijzigd = true;
        }
        EigenMappen::kies(Database->stamboompad, waarde); // the same one again: he had refused it
    };
    neem(waarden.Files, mappen.materiaal);
    for (int i = 0; i < NsEigenschappen::aantalEigenMappen; ++i)
        neem(waarden.Kwistel[i], mappen.kwistel[i]);
    const int graad = dialoog.verwantschapsgraad();
    if (graad != waarden.MaxMainScreen) {
        // Kept between 1 and meesteGeneraties: 0 becomes 1.
        waarden.MaxMainScreen = std::clamp(graad, 1, NsEigenschappen::meesteGeneraties);
        Database->gewijzigd = true;
    }
}

// The lists can get another case sensitivity while the dialog is still open. Their old state is
// noted first, to undo that on cancel and to see after OK whether the persons must be sorted
// again.
void Eigenschappen1Click(TFrmPersoon& venster)
{
    // Comes first, so that a change from the field counts in wasGewijzigd and is not wiped with
    // the flag further down.
    venster.veldVastleggen();
    const bool wasGewijzigd = Database->isGewijzigd();
    const NsEigenschappen::Waarden vorige = NsEigenschappen::waarden;
    ClsTekstlijst* const lijsten[] = {&Database->tussenvoegsels, &Database->achternamen, &Database->codes};
    bool gevoelig[3];
    for (int i = 0; i < 3; ++i)
        gevoelig[i] = lijsten[i]->isHoofdlettergevoelig();

    TDlgEigenschappen dialoog(&venster);
    // In read-only mode OK counts as cancel, so the switches are put back then too.
    const bool akkoord = dialoog.ShowModal() == ClsVensterbasis::mrOk && !alleenLezenModus;
    if (!akkoord)
        for (int i = 0; i < 3; ++i)
            if (lijsten[i]->isHoofdlettergevoelig() != gevoelig[i])
                lijsten[i]->zetHoofdlettergevoeligheid(gevoelig[i]);
    if (!wasGewijzigd)
        Database->zetGewijzigd(false); // a switch that is back where it was is no change
    if (akkoord) {
        // Caught here and not further out, because the values accepted before the error must still
        // reach the material and be stored below.
        try {
            neemEigenschappenOver(dialoog);
        } catch (const Exception& fout) {
            toonFout(fout.Message);
        }
        // Needs the values from before the dialog; the shared ones have been replaced by now.
        Materiaalbeheer::neemMeeUit(*Database, vorige);
        bool anders = false;
        for (int i = 0; i < 3; ++i)
            anders |= lijsten[i]->isHoofdlettergevoelig() != gevoelig[i];
        if (anders) {
            const Zandloper wacht;
            Database->personenlijst.sorteer(true);
            Database->gewijzigd = true;
        }
        if (Database->gewijzigd)
            Database->bewaarEigenschappen();
    }
    venster.vensterVernieuwen();
}

// ---- the commands

void menuBestandSluitenClick(TFrmPersoon& venster)
{
    // If the tree stays open, Recent keeps its value.
    if (venster.sluitBestandMetVraag(true))
        NsProgrammaSettings::Main.Recent = QString();
}

void MenuBestandNieuwClick(TFrmPersoon& venster)
{
    venster.veldVastleggen();
    // Declared outside the block, which must end before openBestand: the guard inside then puts
    // back the properties of the tree that was open. Done later, that would overwrite those of the
    // new tree.
    QString pad;
    {
        TDlgNieuwBestand dialoog(&venster);
        dialoog.stamboomBestand = NsKwistelFolder::geefStambomenFolder() + u"familie.kwsb"_s;
        dialoog.materiaalMap = Database ? NsEigenschappen::waarden.Files : QString();
        if (dialoog.ShowModal() != ClsVensterbasis::mrOk)
            return;
        pad = dialoog.stamboomBestand;
        NsProgrammaSettings::Path.FileNew = NsBestand::mapUitPad(pad);
        const qint64 vrij = NsBestand::vrijeSchijfruimte(pad);
        if (vrij >= 0 && vrij < kleinsteRuimte) {
            toonFout(u"Er is onvoldoende ruimte om een nieuwe stamboom te maken. Maak ruimte op de schijf of maak de "
                     "nieuwe stamboom op een schijf met minimaal 5 Mb beschikbare ruimte."_s);
            return;
        }
        const Eigenschappenwacht wacht;
        // This ClsDatabase lives no longer than the condition, so it is gone before openBestand
        // opens the same file.
        if (!ClsDatabase(pad).nieuweStamboom(dialoog.materiaalGekozen ? dialoog.materiaalMap : QString()))
            return;
    }
    venster.openBestand(pad, false);
    // If opening fails, another tree may still be open, and the first person would land in that
    // one.
    if (isOpen(pad))
        venster.nieuwePersoon();
}

void MitOpslaanAlsClick(TFrmPersoon& venster)
{
    Database->herstelWerkmap();
    // Unlike in bewaarBestand the result counts here: the user goes on in another file, where a
    // refused text would be missing.
    bool geweigerd = venster.houdtVast();
    Q_EMIT boomsignalen().zoekOnbewaardeInvoer(geweigerd);
    if (geweigerd &&
        !vraagJaNee(ClsVertaler::vertaal(u"Een tekst kon niet op de schijf worden opgeslagen. Hij staat nog "
                                         "in zijn veld, maar gaat niet mee naar het andere bestand. Toch "
                                         "verdergaan?"_s)))
        return;
    bewaarOnderAndereNaam(venster);
}

void bewaar(TFrmPersoon& venster)
{
    // Asked beforehand, because a successful save makes the file again.
    const bool wasWeg = !Database->heeftStamboombestand();
    if (venster.bewaarBestand() && wasWeg) // under its new name it would lack this work the next time
        toonInformatie(ClsVertaler::vertaal(u"Het stamboombestand was verwijderd, hernoemd of verplaatst. Uw stamboom "
                                            "is opnieuw opgeslagen in:"_s) +
                       u"\r\n"_s + Database->stamboompad + u"\r\n\r\n"_s +
                       ClsVertaler::vertaal(u"Een bestand met een andere naam of op een andere plaats heeft uw laatste "
                                            "wijzigingen niet."_s));
    venster.menuStatusBijwerken();
}
} // namespace

void TFrmPersoon::bouwBestand()
{
    using Stand = const Toestand&;
    constexpr auto boom = [](Stand s) { return s.boom; };
    // The handlers for saving use Database without testing it, so their conditions must keep them
    // off while no tree is open.
    voegOpdrachtenToe("MenuBestand", nullptr,
                      {{"ActBestandNieuw", u"&Nieuw...", nullptr, "nieuw", MenuBestandNieuwClick,
                        [](Stand s) { return !s.alleenLezen; }, u"Nieuwe stamboom..."},
                       {"ActBestandOpen", u"&Open...", "Ctrl+O", "openen", &TFrmPersoon::MenuBestandOpenClick, nullptr,
                        u"Open stamboom..."},
                       {"menuBestandSluiten", u"&Sluiten", nullptr, nullptr, menuBestandSluitenClick, boom},
                       lijn,
                       {"ActBestandSave", u"O&pslaan", "Ctrl+S", "opslaan", bewaar,
                        [](Stand s) { return s.personen && s.gewijzigd && !s.alleenLezen; }},
                       {"MitOpslaanAls", u"Opslaan &als...", nullptr, nullptr, MitOpslaanAlsClick, boom},
                       lijn,
                       {"ActBestandAfsluiten", u"A&fsluiten", "Ctrl+Q", nullptr,
                        [](TFrmPersoon& venster) { venster.close(); }, nullptr, u"Programma afsluiten"}});
    // Can be opened in read-only mode too; Eigenschappen1Click then takes nothing over.
    voegOpdrachtenToe(
        "MenuStamboom", nullptr,
        {lijn, {"Eigenschappen1", u"&Eigenschappen...", "Ctrl+E", "eigenschappen", Eigenschappen1Click, boom}});
}
