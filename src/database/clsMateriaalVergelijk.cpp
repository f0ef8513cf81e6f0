/*
 * Sorts media by the columns that the settings name, in that order, until one of them tells two
 * records apart; the id decides what is left. Texts and link counts are fetched during each
 * comparison, but whether a file exists is remembered.
 */
#include "database/materiaalbestanden.h"
#include "database/recordbestanden.h"
#include "platform/nsTekst.h"
#include "services/nsBestand.h"
#include "services/nsStringtool.h"
#include "services/sorteer.h"
#include "settings/nsProgrammaInstellingen.h"
#include <unordered_map>

// Sorting functions may copy their comparer. The copies share this one memory through the pointer,
// so that each of them doesn't have to look for the files again. A file that appears or vanishes
// later isn't noticed by comparers that already have its answer.
struct ClsMateriaalVergelijkRecords::Bekend {
    std::unordered_map<std::uint32_t, bool> bestaat;
    Materiaalbestanden bestanden;
};

ClsMateriaalVergelijkRecords::ClsMateriaalVergelijkRecords(const ClsDatabase& stamboom)
    : boom(stamboom), bekend(std::make_shared<Bekend>())
{
}

namespace
{
// The settings name a column of the media list by its number plus one.
enum Sorteersleutel {
    opNummer = 1,
    opExtensie = 2,
    opMap = 3,
    opBestandsnaam = 4,
    opOmschrijving = 5,
    opPubliceren = 6,
    opAanwezig = 7,
    opKoppelingen = 8
};

int vergelijkTekst(const QString& a, const QString& b)
{
    return NsStringtool::vergelijk(a, b, NsStringtool::zonderHoofdletters);
}
} // namespace

QString ClsMateriaalVergelijkRecords::tekst(std::uint32_t id) const
{
    return boom.materiaalteksten.leesTekst(id);
}

bool ClsMateriaalVergelijkRecords::bestaat(const ClsMateriaalRecord& materiaal) const
{
    // A new id gets false for the moment, and isNieuw tells that the real answer must still be
    // asked. The answer is kept by id, not by path.
    const auto [plaats, isNieuw] = bekend->bestaat.try_emplace(materiaal.id);
    if (isNieuw)
        plaats->second = bekend->bestanden.bestaat(tekst(materiaal.pad));
    return plaats->second;
}

int ClsMateriaalVergelijkRecords::vergelijkKolom(int sleutel, const ClsMateriaalRecord& a,
                                                 const ClsMateriaalRecord& b) const
{
    const auto koppelingen = [this](const ClsMateriaalRecord& materiaal) {
        return boom.materiaalkoppelingen.telKoppelingen(materiaal.id, itemMateriaal);
    };
    switch (sleutel) {
    case opExtensie:
        return vergelijkTekst(NsTekst::kleineLetters(NsBestand::extensieUitPad(tekst(a.pad))),
                              NsTekst::kleineLetters(NsBestand::extensieUitPad(tekst(b.pad))));
    case opMap:
        return vergelijkTekst(NsBestand::mapUitPad(tekst(a.pad)), NsBestand::mapUitPad(tekst(b.pad)));
    case opBestandsnaam:
        return vergelijkTekst(NsBestand::bestandsnaamUitPad(tekst(a.pad)), NsBestand::bestandsnaamUitPad(tekst(b.pad)));
    case opOmschrijving:
        return vergelijkTekst(tekst(a.omschrijving), tekst(b.omschrijving));
    case opPubliceren:
        return oplopend(a.publiceren, b.publiceren);
    case opAanwezig:
        // false comes before true, so missing files stand first.
        return oplopend(bestaat(a), bestaat(b));
    case opKoppelingen:
        return oplopend(koppelingen(a), koppelingen(b));
    default:
        // An unknown column finds no difference, which leaves the decision to the next one.
        return 0;
    }
}

bool ClsMateriaalVergelijkRecords::operator()(const ClsMateriaalRecord& a, const ClsMateriaalRecord& b) const
{
    // The first 0 or opNummer ends the keys: with 3, 5, 0, 7 only folder and description count.
    // opNummer needs no comparison of its own, because the id below gives that order.
    for (const int sleutel : NsProgrammaSettings::MaterialList.ColumnSort) {
        if (sleutel == 0 || sleutel == opNummer)
            break;
        if (const int uitkomst = vergelijkKolom(sleutel, a, b))
            return uitkomst < 0;
    }
    return a.id < b.id;
}
