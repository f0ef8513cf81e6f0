/*
 * Serves the upkeep and the inspection of the text lists and link files. It gathers the text ids
 * still in use by going through the fields that refer to a list, switches completion on or off for
 * a fixed group of lists, and writes counts and raw links to the diagnostics. Apart from that
 * switch nothing in the tree is changed here.
 */
#include "database/recordbestanden.h"
#include "database/tekstvelden.h"
#include "platform/diagnose.h"

using namespace Qt::StringLiterals;

// ---- which texts of a list are in use

// Maintenance deletes every text that is not in the set.
std::set<std::uint32_t> ClsDatabase::verzamelGebruikteTekstIds(int soort) const
{
    std::set<std::uint32_t> ids;
    // Notes are also used by aantekeningNodes, outside the record fields. Left out here, their
    // texts would count as unused and be deleted.
    if (soort == kbAantekening)
        aantekeningNodes.tekstSet(ids);
    loopLangsTekstvelden(*this, eKwistelbestand(soort), [&](auto velden, const void* record, std::uint32_t) {
        // A field is read only if it applies to this record; otherwise its content need not be an
        // id of this list.
        for (const Tekstveld* veld : velden)
            if (veld->geldtVoor(record))
                ids.insert(veld->plek.lees(record));
    });
    return ids;
}

// ---- switches

// The lists whose texts the windows complete while the user types. Notes and the names of groups are not among them.
void ClsDatabase::zetAutoAanvullen(bool aan)
{
    // Pointers, because an initializer list holds copies and the switch has to reach the lists
    // themselves. A new list takes part only when it is added here.
    for (ClsTekstlijst* lijst : {&codes,
                                 &achternamen,
                                 &voornamen,
                                 &tussenvoegsels,
                                 &straten,
                                 &plaatsen,
                                 &landen,
                                 &beroepen,
                                 &religies,
                                 &bronnen,
                                 &redenenScheiding,
                                 &oorzakenOverlijden,
                                 &materiaalteksten,
                                 &uitzoekteksten,
                                 &functies,
                                 &heerlijkheden,
                                 &onderscheidingen,
                                 &opleidingen,
                                 &predikaten,
                                 &titels,
                                 &vermeldingen})
        lijst->zetAutoAanvullen(aan);
}

// ---- for the developers

void ClsDatabase::dumpAantallen() const
{
    Diagnose::regel(u"> Aantallen"_s);
    const std::pair<QString, std::uint32_t> aantallen[] = {
        {u"Personen"_s, static_cast<std::uint32_t>(personenlijst.aantalPersonen())},
        {u"Persoonkoppelingen"_s, koppelingen.aantal()},
        {u"Feiten"_s, feiten.aantalRecords()},
        {u"Feitkoppelingen"_s, feitkoppelingen.aantal()},
        {u"Groepen"_s, groepen.aantalRecords()},
        {u"Groepkoppelingen"_s, groepkoppelingen.aantal()},
        {u"Materiaal"_s, materiaal.aantalRecords()},
        {u"Materiaalkoppelingen"_s, materiaalkoppelingen.aantal()}};
    for (const auto& [wat, aantal] : aantallen)
        Diagnose::regel(wat + u": "_s + QString::number(aantal));
    Diagnose::regel(u"< Aantallen"_s);
}

void ClsDatabase::dumpKoppelingBestand() const
{
    Diagnose::regel(u"> KoppelingBestand"_s);
    for (std::uint32_t i = 0, aantal = koppelingen.aantal(); i < aantal; ++i) {
        const ClsKoppelingRecord& link = koppelingen[i];
        QString regel = QString::number(i);
        // Behind the index come the two ids, the relation, type, reliability, subsoort and order.
        // Values are printed as signed, so 4294967295 shows as -1.
        for (const std::uint32_t waarde : {link.id1, link.id2, link.relatieId, std::uint32_t(link.typeGet()),
                                           link.betrouwbaarheid, std::uint32_t(link.subsoort), link.volgorde})
            regel += u' ' + QString::number(std::int32_t(waarde));
        Diagnose::regel(regel);
    }
    Diagnose::regel(u"< KoppelingBestand"_s);
}
