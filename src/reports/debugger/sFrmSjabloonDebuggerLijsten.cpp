/*
 * Fills the debugger's grids (breakpoints, messages, watched names and the contents of a set) and
 * handles jumping through the code and back. The grids ask for their cells through onTekst, which
 * reads straight from the window's lists, so after a change in the number of entries the grid has
 * to be told the new count. Row 0 is the heading and row 1 the first entry. The breakpoints stay
 * sorted, because adding and removing them searches by halving. Watched names, set contents and
 * definitions come from vastgehouden and are there only while a run is held.
 */
#include "lists/vensters/lijstbeelden.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/veilig.h"
#include "reports/debugger/sFrmSjabloonDebugger.h"
#include "reports/debugger/vensters/sjabloonmemo.h"
#include "services/clsVertaler.h"
#include "services/nsBestand.h"
#include "services/nsStringtool.h"
#include "ui_sFrmSjabloonDebugger.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using NsStringtool::naarHtml;

namespace
{
// Links a kind of message to the number in the cell's IMG tag and to the icon behind that number.
// An msFout message puts idx:25 in its cell, and the grid's image function turns 25 into the icon
// "fout".
constexpr struct {
    int soort, beeld;
    const char* pictogram;
} meldingbeelden[] = {
    {msFout, 25, "fout"}, {msWaarschuwing, 26, "debugwaarschuwing"}, {msInformatie, 27, "informatie"}};

QString kop(int kolom, const QStringList& koppen)
{
    return ClsVertaler::vertaal(koppen.value(kolom));
}

// The entry of a grid's row; null for the heading and outside the list.
template <class T> const T* opRij(const std::vector<T>& lijst, int rij)
{
    // With three entries, row 1 gives the first, row 3 the last, and rows 0 and 4 give null. The
    // test for 1 comes first, because a negative row would become a huge number in the conversion.
    // The pointer is good only until the list changes.
    return rij >= 1 && std::size_t(rij) <= lijst.size() ? &lijst[std::size_t(rij) - 1] : nullptr;
}

void vulRooster(Rooster* rooster, std::size_t aantal)
{
    rooster->ververs(aantal);
}
} // namespace

// ---- breakpoints

void TFrmSjabloonDebugger::bouwBreekpunten()
{
    Rooster* rooster = ui->gridBreekpunten;
    rooster->onTekst = [this](int kolom, int rij) {
        const auto* punt = opRij(breekpunten, rij);
        if (!punt)
            return kop(kolom, {u"Bestand"_s, u"Regel"_s});
        return kolom == 0 ? naarHtml(NsBestand::bestandsnaamUitPad(punt->bestandsnaam)) : QString::number(punt->regel);
    };
    rooster->onSleutel = [this](int rij) { // a line number changes while the user types above it
        const auto* punt = opRij(breekpunten, rij);
        return !punt                          ? Rooster::Sleutel()
               : punt->merk == punt->geenMerk ? Rooster::Sleutel(-punt->regel, punt->bestandsnaam)
                                              : Rooster::Sleutel(punt->merk, punt->bestandsnaam);
    };
    rooster->zetVorm(2, 1);
    connect(rooster, &Rooster::dubbelGeklikt, this, veilig("gridBreekpuntenDblClickCell", [this](int, int rij) {
                // The crumb has to come first, as it records where the cursor is now.
                if (const auto* punt = opRij(breekpunten, rij)) {
                    voegKruimelToe();
                    gaNaarBestandEnRegel({punt->bestandsnaam, punt->regel});
                }
            }));
    connect(rooster, &Rooster::verwijderToets, this,
            veilig("gridBreekpuntenKeyDown", [this] { ActVerwijderBreekpuntExecute(); }));
    // The box applies to the whole list: switching it converts the existing breakpoints too, and
    // voegBreekpuntToe reads it for new ones.
    connect(ui->chkBreekpuntBijMelding, &QCheckBox::toggled, this, [this](bool aan) {
        for (ClsSjabloonDebuggerBreekpunt& punt : breekpunten)
            punt.soort = aan ? bpMelding : bpRegel;
    });
}

void TFrmSjabloonDebugger::schakelBreekpunt(Sjabloonmemo* pagina, int regel)
{
    if (pagina->heeftBreekpunt(regel)) // also when an edit has left no token on its line
        verwijderBreekpunt(pagina->bestandsnaam(), regel);
    else if (!pagina->bestandsnaam().isEmpty() && NsSjabloonDebugger::isSjabloonregel(pagina->text(regel - 1)))
        voegBreekpuntToe(pagina, regel);
}

void TFrmSjabloonDebugger::voegBreekpuntToe(Sjabloonmemo* pagina, int regel)
{
    // Building the entry also sets the mark in the margin: zetBreekpunt gives back the mark by
    // which volgBreekpunten later finds the line again.
    const ClsSjabloonDebuggerBreekpunt punt{pagina->bestandsnaam(),
                                            ui->chkBreekpuntBijMelding->isChecked() ? bpMelding : bpRegel, regel,
                                            pagina->zetBreekpunt(regel)};
    // Inserting at the lower bound keeps the list sorted, which verwijderBreekpunt counts on.
    breekpunten.insert(std::lower_bound(breekpunten.begin(), breekpunten.end(), punt), punt);
    toonBreekpunten();
    ui->PageControl->setCurrentWidget(ui->TabBreekpunten);
    // The first breakpoint can turn stopping on, also for a run that is already under way, so the
    // modes are worked out again.
    zetDebugModus();
}

void TFrmSjabloonDebugger::verwijderBreekpunt(const QString& bestand, int regel)
{
    const ClsSjabloonDebuggerBreekpunt gezocht{bestand, bpRegel, regel}; // a copy: `bestand` may be the entry's own
    const auto punt = std::lower_bound(breekpunten.begin(), breekpunten.end(), gezocht);
    // lower_bound gives the first entry that is not smaller than the one sought. If the one sought
    // is smaller than that entry, they differ and there is no such breakpoint.
    if (punt == breekpunten.end() || gezocht < *punt)
        return;
    breekpunten.erase(punt);
    if (Sjabloonmemo* pagina = zoekPagina(gezocht.bestandsnaam))
        pagina->wisBreekpunt(regel);
    toonBreekpunten();
    zetDebugModus();
}

void TFrmSjabloonDebugger::ActVerwijderBreekpuntExecute()
{
    if (const auto* punt = opRij(breekpunten, ui->gridBreekpunten->huidigeRij()))
        verwijderBreekpunt(punt->bestandsnaam, punt->regel);
}

void TFrmSjabloonDebugger::ActVerwijderAlleBreekpuntenExecute()
{
    breekpunten.clear();
    for (Sjabloonmemo* pagina : paginas())
        pagina->wisBreekpunten();
    toonBreekpunten();
}

bool TFrmSjabloonDebugger::isBreekpunt(const QString& bestand, int regel, eBreekpuntsoort soort) const
{
    // Goes through the whole list instead of halving it, because the path from the run may differ
    // in case from the stored one. Line and kind are compared first, so the path is cleaned only
    // for entries that can still match.
    return std::any_of(breekpunten.begin(), breekpunten.end(), [&](const ClsSjabloonDebuggerBreekpunt& punt) {
        return punt.regel == regel && punt.soort == soort &&
               punt.bestandsnaam.compare(NsSjabloonDebugger::schoonPad(bestand), Qt::CaseInsensitive) == 0;
    });
}

// The run must stop where the gutter says it will, also after lines came or went above the mark.
void TFrmSjabloonDebugger::volgBreekpunten(const Sjabloonmemo* pagina)
{
    for (ClsSjabloonDebuggerBreekpunt& punt : breekpunten)
        if (punt.bestandsnaam == pagina->bestandsnaam() && punt.merk != punt.geenMerk)
            if (const int regel = pagina->regelVanMerk(punt.merk); regel > 0)
                punt.regel = regel;
    // Lines may have changed places, and the search in verwijderBreekpunt needs the order
    // restored. The number of entries is the same, so redrawing the grid is enough.
    std::stable_sort(breekpunten.begin(), breekpunten.end());
    ui->gridBreekpunten->vernieuw();
}

// Cuts the breakpoints of a file loose from its page. From then on volgBreekpunten passes them
// over and they keep their last line number. It is called when the marks are about to lose their
// meaning: on closing, on reloading and on saving under another name.
void TFrmSjabloonDebugger::vergeetMerken(const QString& bestand)
{
    for (ClsSjabloonDebuggerBreekpunt& punt : breekpunten)
        if (punt.bestandsnaam == bestand)
            punt.merk = punt.geenMerk;
}

void TFrmSjabloonDebugger::toonBreekpunten()
{
    vulRooster(ui->gridBreekpunten, breekpunten.size());
    pasOpmaakAan();
    werkActiesBij();
}

// ---- messages

void TFrmSjabloonDebugger::bouwMeldingen()
{
    Rooster* rooster = ui->gridMeldingen;
    rooster->onTekst = [this](int kolom, int rij) { return gridMeldingenGetDisplText(kolom, rij); };
    // Line, path and text together identify a message, so two messages on the same line of a file
    // remain apart if their texts differ.
    rooster->onSleutel = [this](int rij) {
        const auto* melding = opRij(meldingen, rij);
        return melding ? Rooster::Sleutel(melding->regel, melding->bestandsnaam + melding->tekst) : Rooster::Sleutel();
    };
    rooster->zetVorm(4, 1);
    rooster->zetBeelden([](int nummer) {
        for (const auto& beeld : meldingbeelden)
            if (beeld.beeld == nummer)
                return pictogram(beeld.pictogram);
        return QIcon();
    });
    connect(rooster, &Rooster::dubbelGeklikt, this, veilig("gridMeldingenDblClickCell", [this](int, int rij) {
                if (const auto* melding = opRij(meldingen, rij))
                    springNaar({melding->bestandsnaam, melding->regel});
            }));
}

QString TFrmSjabloonDebugger::gridMeldingenGetDisplText(int kolom, int rij) const
{
    const auto* melding = opRij(meldingen, rij);
    if (!melding)
        return kop(kolom, {{}, u"Bestand"_s, u"Regel"_s, u"Melding"_s});
    // File name and text go through naarHtml because the cells are read as markup, as the IMG tag
    // shows; a < in a message would otherwise start a tag. For a kind that is not in the table the
    // first cell stays empty.
    QStringList cellen = {{},
                          naarHtml(NsBestand::bestandsnaamUitPad(melding->bestandsnaam)),
                          QString::number(melding->regel),
                          naarHtml(melding->tekst)};
    for (const auto& beeld : meldingbeelden)
        if (beeld.soort == melding->soort)
            cellen[0] = u"<IMG src=\"idx:%1\">"_s.arg(beeld.beeld);
    return cellen.value(kolom);
}

// With false the grid is emptied but the messages stay in the list, so a later call with true
// brings them back.
void TFrmSjabloonDebugger::toonMeldingen(bool zichtbaar)
{
    vulRooster(ui->gridMeldingen, zichtbaar ? meldingen.size() : 0);
    pasOpmaakAan();
}

// ---- watched names

void TFrmSjabloonDebugger::bouwIdentifiers()
{
    Rooster* rooster = ui->gridIdentifiers;
    rooster->onTekst = [this](int kolom, int rij) {
        const auto* naam = opRij(identifierrijen, rij);
        if (!naam)
            return kop(kolom, {u"Type"_s, u"Naam"_s, u"Inhoud"_s});
        return naarHtml(kolom == 0 ? naam->type() : kolom == 1 ? naam->naam : naam->inhoud());
    };
    // The value is left out of the key, so a name remains the same row when its contents change
    // between two stops. The type is included because one name can have several rows.
    rooster->onSleutel = [this](int rij) {
        const auto* naam = opRij(identifierrijen, rij);
        return naam ? Rooster::Sleutel(0, naam->type() + u' ' + naam->naam) : Rooster::Sleutel();
    };
    rooster->zetVorm(3, 1);
    connect(rooster, &Rooster::rijGekozen, this,
            veilig("gridIdentifiersRowChanging", [this](int rij) { toonInhoud(rij); }));
    connect(rooster, &Rooster::verwijderToets, actie("ActVerwijderIdentifier"), &QAction::trigger);

    // Both functions read inhoud and inhoudkop when a cell is drawn, so toonInhoud sets those two
    // before it passes on the number of rows. Row 1 is element 0 of the set.
    ui->gridInhoud->onTekst = [this](int kolom, int rij) {
        if (rij < 1 || rij > inhoud.aantal)
            return kolom == 0 ? QString() : naarHtml(inhoudkop);
        return kolom == 0 ? QString::number(rij) : inhoud.html(rij - 1);
    };
    ui->gridInhoud->zetVorm(2, 1);
    ui->gridInhoud->zetBeelden(lijstbeeld);
}

// While the run moves the name is only noted; it shows at the next stop.
void TFrmSjabloonDebugger::inspecteer()
{
    const QString woord = actieveMemo() ? actieveMemo()->woordBijCursor() : QString();
    if (woord.isEmpty())
        return;
    identifiers.insert(woord);
    toonIdentifiers();
    // Searches from the back, so of several rows with this name the last one is selected.
    const auto rij = std::find_if(identifierrijen.rbegin(), identifierrijen.rend(),
                                  [&](const ClsSjabloonDebuggerIdentifier& naam) { return naam.naam == woord; });
    // The distance to rend is already the row number counted from 1. With five rows and a match at
    // index 3 it is 4, which is the row of index 3.
    if (rij != identifierrijen.rend())
        ui->gridIdentifiers->zetHuidigeRij(int(identifierrijen.rend() - rij), true);
}

// Builds the rows anew from the watched names and the held run. A name may give several rows or
// none, and without a held run the grid is empty while the names themselves are kept for the next
// stop.
void TFrmSjabloonDebugger::toonIdentifiers()
{
    identifierrijen.clear();
    if (vastgehouden)
        for (const QString& naam : identifiers)
            for (const ClsSjabloonDebuggerIdentifier& treffer : vastgehouden->zoekIdentifier(naam))
                identifierrijen.push_back(treffer);
    vulRooster(ui->gridIdentifiers, identifierrijen.size());
    // The refreshed grid may have another current row, or none, so the contents shown beside it
    // are fetched again.
    toonInhoud(ui->gridIdentifiers->huidigeRij());
}

void TFrmSjabloonDebugger::toonInhoud(int rij)
{
    const auto* naam = opRij(identifierrijen, rij);
    // The rows can outlast the hold, since laatLos does not clear them. The set of a row is
    // therefore followed only while vastgehouden is filled.
    const bool isSet = vastgehouden && naam && naam->set;
    inhoud = isSet ? vastgehouden->inhoudVan(*naam->set) : Setinhoud();
    inhoudkop = isSet ? QString(naam->type() + u": "_s + naam->naam) : QString();
    vulRooster(ui->gridInhoud, std::size_t(inhoud.aantal));
}

void TFrmSjabloonDebugger::verwijderIdentifier()
{
    if (const auto* naam = opRij(identifierrijen, ui->gridIdentifiers->huidigeRij())) {
        // All rows with this name disappear with it. The row that naam points to is destroyed in
        // toonIdentifiers, so naam can't be used after that call.
        identifiers.erase(naam->naam);
        toonIdentifiers();
    }
}

void TFrmSjabloonDebugger::verwijderAlleIdentifiers()
{
    identifiers.clear();
    toonIdentifiers();
}

// ---- jumping and coming back

void TFrmSjabloonDebugger::voegKruimelToe()
{
    if (const Sjabloonmemo* pagina = actieveMemo())
        kruimelpad.push_back({pagina->bestandsnaam(), pagina->cursorregel()});
    werkActiesBij();
}

void TFrmSjabloonDebugger::springNaar(const ClsSjabloonBestandEnRegelnummer& plaats)
{
    const Sjabloonmemo* vorige = actieveMemo();
    Sjabloonmemo* pagina = openBestand(plaats.bestandsnaam);
    if (!pagina)
        return;
    // The crumb is added only once the file is open, so a jump that fails leaves none. It must
    // also come before going to the line, because the target may be on the same page and its
    // cursor would already have moved.
    if (vorige)
        kruimelpad.push_back({vorige->bestandsnaam(), vorige->cursorregel()});
    gaNaarRegel(pagina, plaats.regel);
    werkActiesBij();
}

void TFrmSjabloonDebugger::MitGaNaarDefinitie2Click()
{
    // Definitions are looked up in the held run, so this does nothing while the run moves or after
    // it has ended.
    if (vastgehouden && actieveMemo())
        if (const auto plaats = vastgehouden->zoekDefinitie(actieveMemo()->woordBijCursor()))
            springNaar(*plaats);
}

void TFrmSjabloonDebugger::ActKruimelpadTerugExecute()
{
    // There has to be a crumb, as back() on an empty list is undefined. It is removed only after
    // the jump because the jump still reads it.
    gaNaarBestandEnRegel(kruimelpad.back());
    kruimelpad.pop_back();
}
