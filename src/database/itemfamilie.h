#pragma once
#include "database/clsRecordlijst.h"
#include "database/indexfamilie.h"
#include "platform/metreden.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "storage/clsBestandMetJoinrecords.h"

// Items that persons and others own: facts and media. Each stands in a data file and in a list in memory, and links
// tell whose it is.

// Puts the record in place of the one with its id, unless they are equal. On disk first: what could not be written must
// not look changed.
template <class Record, class Vergelijk>
Schrijfresultaat schrijfItem(ClsBestandMetDatarecords<Record>& bestand, ClsRecordlijst<Record, Vergelijk>& lijst,
                             const Record& gegeven)
{
    if (!lijst.bevat(gegeven.id))
        return Schrijfresultaat::mislukt;
    const Record oud = lijst.geefKopie(gegeven.id);
    Record record = gegeven;
    record.recordnummer = oud.recordnummer;
    if (oud == record)
        return Schrijfresultaat::onveranderd;
    if (!bestand.Write(record, record.recordnummer, true)) {
        toonFout(QStringLiteral("Kwistel kan het record niet schrijven."));
        return Schrijfresultaat::mislukt;
    }
    lijst.plaats(record);
    return Schrijfresultaat::geschreven;
}

// False: the link is not there, because the disk is full or it is no link at all.
template <class Koppeling> bool koppelItem(ClsBestandMetJoinrecords<Koppeling>& koppelingen, const Koppeling& koppeling)
{
    if (!koppelingen.voegToe(koppeling))
        return false;
    if (koppelingen.isBewaard())
        return true;
    koppelingen.Del(koppeling);
    toonFout(metReden(vertaald(u"Kwistel kan record niet schrijven"), koppelingen.schrijffout()));
    return false;
}

// The links that lead from the item to its owners.
template <class Koppeling>
std::vector<Koppeling> eigenaarsVan(const ClsBestandMetJoinrecords<Koppeling>& koppelingen, std::uint32_t id, int soort)
{
    std::vector<Koppeling> eigenaars;
    koppelingen.leesKoppelingen(id, soort, eigenaars);
    return eigenaars;
}
