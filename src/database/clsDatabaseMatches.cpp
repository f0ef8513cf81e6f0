#include "database/indexfamilie.h"
#include "database/recordbestanden.h"
#include "platform/bestandssysteem.h"
#include "services/nsBestand.h"

namespace
{
// The rules of a group can count matches.
void werkGroepenBij(ClsDatabase& boom, std::uint32_t persoonId)
{
    if (const ClsPersoon persoon = boom.personenlijst.geefKopie(persoonId); persoon.idGet())
        boom.werkAutomatischeGroepenBijVoorPersoon(persoon);
}
} // namespace

ClsMyHeritageMatchRecord ClsDatabase::leesMatchRecord(std::uint32_t persoonId, int dienst) const
{
    ClsMyHeritageMatchRecord match;
    leesViaIndex(matches, matchIndex, {persoonId, dienst, 0}, match);
    return match;
}

std::vector<ClsMyHeritageValueAddRecord> ClsDatabase::leesValueAdds(const ClsMyHeritageMatchRecord& sleutel,
                                                                    int matchType) const
{
    std::vector<ClsMyHeritageValueAddRecord> uit;
    for (const ClsMyHeritageValueAddIndexRecord& ingang :
         valueAddIndex.leesGelijke({sleutel.persoonId, sleutel.dienst, -1, 0}, vergelijkValueAddEigenaar)) {
        ClsMyHeritageValueAddRecord record;
        if (valueAdds.leesRecordUitDataBestand(record, ingang.recordnummer) == 1 &&
            (matchType == 0 || record.matchType == matchType))
            uit.push_back(record);
    }
    return uit;
}

ClsMyHeritageMatchRecord ClsDatabase::zoekMatchRecord(const ClsMyHeritageMatchRecord& sleutel) const
{
    return leesMatchRecord(sleutel.persoonId, sleutel.dienst);
}

bool ClsDatabase::voegMatchRecordToe(const ClsMyHeritageMatchRecord& record)
{
    const ClsMyHeritageMatchIndexRecord ingang{record.persoonId, record.dienst, 0};
    if (!matchIndex.zoekIngang(ingang) && voegToeMetIngang(matches, record, matchIndex, ingang, vergelijkMatchSleutel))
        werkGroepenBij(*this, record.persoonId);
    return true;
}

bool ClsDatabase::schrijfMatchRecord(const ClsMyHeritageMatchRecord& record)
{
    const auto resultaat = schrijfViaIndex(matches, matchIndex, {record.persoonId, record.dienst, 0}, record);
    if (resultaat == Schrijfresultaat::geschreven)
        werkGroepenBij(*this, record.persoonId);
    return resultaat == Schrijfresultaat::geschreven || resultaat == Schrijfresultaat::onveranderd;
}

bool ClsDatabase::voegValueAddToe(const ClsMyHeritageValueAddRecord& record)
{
    if (voegToeMetIngang(valueAdds, record, valueAddIndex, {record.persoonId, record.dienst, record.matchType, 0},
                         vergelijkValueAddSleutel))
        werkGroepenBij(*this, record.persoonId);
    return true;
}

bool ClsDatabase::verwijderValueAdds(const ClsMyHeritageMatchRecord& sleutel)
{
    const auto ingangen =
        valueAddIndex.leesGelijke({sleutel.persoonId, sleutel.dienst, -1, 0}, vergelijkValueAddEigenaar);
    {
        const ClsIndexbestand::Bundel samen(valueAddIndex);
        for (const ClsMyHeritageValueAddIndexRecord& ingang : ingangen)
            valueAddIndex.verwijderRecord(ingang, true);
    }
    for (const ClsMyHeritageValueAddIndexRecord& ingang : ingangen)
        valueAdds.verwijderRecordUitDatabestand(ingang.recordnummer, true);
    if (!ingangen.empty())
        werkGroepenBij(*this, sleutel.persoonId);
    return !ingangen.empty();
}

bool ClsDatabase::verwijderMatchRecord(const ClsMyHeritageMatchRecord& sleutel)
{
    if (!verwijderViaIndex(matches, matchIndex, {sleutel.persoonId, sleutel.dienst, 0}))
        return false;
    verwijderValueAdds(sleutel);
    werkGroepenBij(*this, sleutel.persoonId);
    return true;
}

void ClsDatabase::verwijderOnlineResultaten()
{
    for (const std::uint32_t id : personenlijst.alleIds()) {
        const ClsPersoon oud = personenlijst.geefKopie(id);
        ClsPersoon nieuw = oud;
        nieuw.onlineGezochtSet(0);
        nieuw.onlineFoutSet(0);
        nieuw.onlineVlagSet(0);
        nieuw.onlineMatchstatusSet(0);
        nieuw.aantalOnlineAanvullingenSet(0);
        schrijfPersoon(oud, nieuw, false);
    }
    // The indexes go first, so that no entry ever names a record that isn't there.
    for (const eKwistelbestand soort : {kbMyHeritageMatchIndex, kbMyHeritageValueAddIndex, kbMyHeritageMatch,
                                        kbMyHeritageValueAdd, kbMyHeritageMatchUrlPrefix}) {
        const QString pad = bestand(soort).bestandspad;
        bestand(soort).sluit();
        NsBestand::zetBestandsattribuut(pad, Bestandssysteem::normaal);
        NsBestand::verwijderBestand(pad);
        bestand(soort).initialiseer(pad);
    }
    gewijzigd = true;
    markeerGroepenVoorHerberekening();
}
