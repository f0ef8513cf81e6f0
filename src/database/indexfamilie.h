#pragma once
#include "platform/metreden.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "storage/clsBestandMetDatarecords.h"
#include "storage/clsBestandMetIndexrecords.h"

// Records of a data file that are found through an index file by their owner: births, deaths, relations, groups and
// conditions. The record is written first, so that no entry ever names a record that isn't there: the next record that
// is added would get its number. Raises when the disk refuses either of them; then neither is there.
template <class Record, class Ingang>
bool voegToeMetIngang(ClsBestandMetDatarecords<Record>& bestand, const Record& record,
                      ClsBestandMetIndexrecords<Ingang>& index, Ingang ingang,
                      typename ClsBestandMetIndexrecords<Ingang>::Vergelijker volgorde)
{
    const clsLock vast(bestand.bestandsmutex);
    ingang.recordnummer = bestand.aantalRecords();
    if (!bestand.voegNieuwRecordToeAanHetEindeVanHetDatabestand(record, true))
        return false;
    if (index.voegIndexRecordToe(ingang, volgorde) >= 0) {
        if (index.isBewaard())
            return true;
        index.verwijderRecordUitIndexbestand(index.bepaalPositieInIndexbestand(ingang, volgorde), true);
        bestand.verwijderRecordUitDatabestand(ingang.recordnummer, true);
        throw Exception(metReden(vertaald(u"Kwistel kan record niet schrijven"), index.schrijffout()));
    }
    bestand.verwijderRecordUitDatabestand(ingang.recordnummer, true);
    return false;
}

// The live record of the first entry with this key. False, with `uit` as it was, when there is none; raises when it
// can't be read.
template <class Record, class Ingang>
bool leesViaIndex(ClsBestandMetDatarecords<Record>& bestand, const ClsBestandMetIndexrecords<Ingang>& index,
                  const Ingang& sleutel, Record& uit)
{
    const clsLock vast(bestand.bestandsmutex); // packing gives file and index other numbers under it
    const auto ingang = index.zoekIngang(sleutel);
    Record record;
    if (!ingang || bestand.leesRecordUitDataBestand(record, ingang->recordnummer) != lrLevend)
        return false;
    uit = record;
    return true;
}

enum class Schrijfresultaat { mislukt, onveranderd, geschreven, afwezig };

// Puts the record in place of that one, unless they are equal. An entry whose record is gone would keep the next one
// out: it goes too.
template <class Record, class Ingang>
Schrijfresultaat schrijfViaIndex(ClsBestandMetDatarecords<Record>& bestand, ClsBestandMetIndexrecords<Ingang>& index,
                                 const Ingang& sleutel, const Record& record)
{
    const auto ingang = index.zoekIngang(sleutel);
    if (!ingang)
        return Schrijfresultaat::afwezig;
    Record opgeslagen;
    if (bestand.leesRecordUitDataBestand(opgeslagen, ingang->recordnummer) != lrLevend)
        return index.verwijderRecord(sleutel, true) ? Schrijfresultaat::afwezig : Schrijfresultaat::mislukt;
    if (opgeslagen == record)
        return Schrijfresultaat::onveranderd;
    return bestand.Write(record, ingang->recordnummer, true) ? Schrijfresultaat::geschreven : Schrijfresultaat::mislukt;
}

// Deletes that record. The entry goes first, for the same reason as above, and comes back when the disk refuses the
// rest.
template <class Record, class Ingang>
bool verwijderViaIndex(ClsBestandMetDatarecords<Record>& bestand, ClsBestandMetIndexrecords<Ingang>& index,
                       const Ingang& sleutel)
{
    const auto ingang = index.zoekIngang(sleutel);
    if (!ingang || !index.verwijderRecord(sleutel, true))
        return false;
    try {
        return bestand.verwijderRecordUitDatabestand(ingang->recordnummer, true);
    } catch (const Exception&) {
        index.voegIndexRecordToe(*ingang);
        throw;
    }
}
