/*
 * Fills the generic list with the media of the open tree, in the order that
 * `Database->materiaallijst` has. `rijen` holds ids and no texts: a cell looks up its record when
 * it is drawn, so a redraw is enough to show changed data. Sorting therefore means that the
 * database restores its order and laadLijst copies the ids again. Whether files exist is asked
 * through `bestanden`, which vergeetBestanden replaces to have them looked up anew.
 */
#include "sCmpMateriaallijst.h"
#include "database/recordbestanden.h"
#include "platform/bestandssysteem.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/toepassing.h"
#include "services/clsVertaler.h"
#include "services/nsBestand.h"
#include "services/nsStringtool.h"
#include "settings/nsProgrammaInstellingen.h"

using namespace Qt::StringLiterals;
using NsProgrammaSettings::MaterialList;

namespace
{
// The settings and the sort keys know a column by this number.
enum Kolom { nummer, soort, map, naam, omschrijving, publiek, bestaand, koppelingen };
// Indexed by the enum above, so a new column needs its caption at the same place in both, and its
// width in standaardbreedte.
constexpr const char16_t* koppen[] = {u"Materiaal#",   u"Type",    u"Pad",      u"Naam",
                                      u"Omschrijving", u"Publiek", u"Bestaand", u"Koppelingen"};

QString jaNee(bool waarde)
{
    return ClsVertaler::vertaal(waarde ? u"Ja"_s : u"Nee"_s);
}
} // namespace

TCmpMateriaallijst::TCmpMateriaallijst(QWidget* ouder)
    : TCmpGeneriekeTekstenLijst(ouder, "GrdMateriaal",
                                {MaterialList.ColumnOrder, MaterialList.ColumnWidth, MaterialList.ColumnVWidth,
                                 MaterialList.ColumnSort, MaterialList.SortLock})
{
    schaalKolommen();
}

int TCmpMateriaallijst::rijVan(std::uint32_t id) const
{
    const auto plaats = std::find(rijen.begin(), rijen.end(), id);
    return plaats == rijen.end() ? 0 : 1 + int(plaats - rijen.begin());
}

void TCmpMateriaallijst::laadLijst()
{
    // Asked before zetRijen fills the list: the first row is chosen only when there was nothing
    // before. Without a tree the list becomes empty.
    const bool isNieuw = rijen.empty();
    std::vector<std::uint32_t> ids;
    if (Database)
        for (const ClsMateriaalRecord* item : Database->materiaallijst)
            ids.push_back(item->id);
    zetRijen(std::move(ids));
    if (isNieuw)
        Grd->zetHuidigeRij(1);
}

void TCmpMateriaallijst::selecteer(std::uint32_t materiaalId)
{
    if (const int rij = rijVan(materiaalId))
        Grd->zetHuidigeRij(rij);
}

void TCmpMateriaallijst::vergeetBestanden()
{
    bestanden = {};
    Grd->vernieuw();
}

QString TCmpMateriaallijst::kop(int kolom) const
{
    return QString::fromUtf16(koppen[kolom]);
}

QString TCmpMateriaallijst::celtekst(int kolom, std::uint32_t id) const
{
    // An id can outlast its record until the next laadLijst; its cells are then empty.
    const ClsMateriaalRecord* item = Database ? Database->materiaallijst.zoek(id) : nullptr;
    if (!item)
        return {};
    const QString pad = Database->materiaalteksten.leesTekst(item->pad);
    switch (kolom) {
    case nummer:
        return QString::number(id);
    // The mid(1) takes off the dot: ".JPG" is shown as "jpg".
    case soort:
        return NsBestand::extensieUitPad(pad).mid(1).toLower();
    case map:
        return Bestandssysteem::metSchuineStrepen(NsBestand::mapUitPad(pad));
    case naam:
        return NsBestand::bestandsnaamUitPad(pad);
    // Line breaks and runs of spaces become single spaces, so that the text fits on one row.
    case omschrijving:
        return Database->materiaalteksten.leesTekst(item->omschrijving).simplified();
    case publiek:
        return jaNee(item->publiceren);
    case bestaand:
        return jaNee(bestanden.bestaat(pad));
    default:
        return QString::number(Database->materiaalkoppelingen.telKoppelingen(id, itemMateriaal));
    }
}

QString TCmpMateriaallijst::celHtml(int kolom, std::uint32_t id) const
{
    return NsStringtool::naarHtml(celtekst(kolom, id));
}

int TCmpMateriaallijst::standaardbreedte(int kolom) const
{
    // The base class takes a stored width that equals its entry here as untouched and lets it grow
    // with the heading. If these numbers and the settings drift apart, a new column would seem to
    // be sized by the user.
    constexpr int breedten[] = {85, 65, 125, 130, 115, 80, 95, 80}; // the defaults of the settings
    return breedten[kolom];
}

// People look for what the list is sorted by, when that is a text; else for the name of a file.
int TCmpMateriaallijst::zoekRij(const QString& begin) const
{
    // A sort key is the column number plus one. Key 5 searches the description, column 4; key 7 is
    // the yes or no of column 6, so the name is searched, as it is for key 0, no key at all.
    const int eerste = MaterialList.ColumnSort[0] - 1,
              kolom = eerste >= soort && eerste <= omschrijving ? eerste : naam;
    for (std::size_t i = 0; i < rijen.size(); ++i)
        if (celtekst(kolom, rijen[i]).startsWith(begin, Qt::CaseInsensitive))
            return int(i) + 1;
    return -1;
}

void TCmpMateriaallijst::sorteer()
{
    if (!Database)
        return;
    const Zandloper wacht;
    // The order has to be restored first, because laadLijst copies it as it finds it.
    Database->materiaallijst.herstelOrde();
    laadLijst();
    selecteer(huidigId());
}

void TCmpMateriaallijst::standaardKolommen()
{
    NsProgrammaSettings::standaardKolommenMateriaallijst();
}
