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

// The live record of the first entry with this key. False, with `uit` as it was, when there is none.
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

enum class Schrijfresultaat { mislukt, onveranderd, geschreven };

// Puts the record in place of that one, unless they are equal.
template <class Record, class Ingang>
Schrijfresultaat schrijfViaIndex(ClsBestandMetDatarecords<Record>& bestand,
                                 const ClsBestandMetIndexrecords<Ingang>& index, const Ingang& sleutel,
                                 const Record& record)
{
    const auto ingang = index.zoekIngang(sleutel);
    Record opgeslagen;
    if (!ingang || bestand.leesRecordUitDataBestand(opgeslagen, ingang->recordnummer) != lrLevend)
        return Schrijfresultaat::mislukt;
    if (opgeslagen == record)
        return Schrijfresultaat::onveranderd;
    return bestand.Write(record, ingang->recordnummer, true) ? Schrijfresultaat::geschreven : Schrijfresultaat::mislukt;
}

// Deletes that record. The entry goes first, for the same reason as above.
template <class Record, class Ingang>
bool verwijderViaIndex(ClsBestandMetDatarecords<Record>& bestand, ClsBestandMetIndexrecords<Ingang>& index,
                       const Ingang& sleutel)
{
    const auto ingang = index.zoekIngang(sleutel);
    return ingang && index.verwijderRecord(sleutel, true) &&
           bestand.verwijderRecordUitDatabestand(ingang->recordnummer, true);
}
