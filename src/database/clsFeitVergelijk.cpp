/*
 * Puts facts in order, either by dates alone or by kind, period and texts. Each criterion is used
 * only when those before it found no difference. Facts hold ids of texts, which are looked up in
 * the lists of the tree when they have to be compared.
 */
#include "database/recordbestanden.h"
#include "dates/nsDatum.h"
#include "services/nsStringtool.h"
#include "services/sorteer.h"

namespace
{
int vergelijkTekst(const ClsTekstlijst& lijst, std::uint32_t a, std::uint32_t b)
{
    // The same id is the same text and saves two look-ups. Different ids can still come out equal,
    // as with texts that differ only in capitals.
    return a == b ? 0
                  : NsStringtool::vergelijk(lijst.leesTekst(a, true), lijst.leesTekst(b, true),
                                            NsStringtool::zonderHoofdletters);
}

int vergelijkPeriode(const ClsFeitRecord& a, const ClsFeitRecord& b, std::uint32_t& vandaag)
{
    // What began at an unknown date is judged by its end; what has no end lasts until today.
    const auto begin = [](const ClsFeitRecord& feit) { return feit.begindatum ? feit.begindatum : feit.einddatum; };
    const auto einde = [&](const ClsFeitRecord& feit) {
        // Looked up once and then kept, so that facts without an end are measured by the same day
        // throughout.
        if (feit.einddatum == 0 && vandaag == 0)
            vandaag = ClsDatum::vandaag();
        return feit.einddatum ? feit.einddatum : vandaag;
    };
    if (const int uitkomst = NsDatum::vergelijkDatums(begin(a), begin(b)))
        return uitkomst;
    // Two facts without an end are equal here without asking for today; the date matters only when
    // just one of them has an end.
    return a.einddatum == b.einddatum ? 0 : NsDatum::vergelijkDatums(einde(a), einde(b));
}

int vergelijkTeksten(const ClsDatabase& boom, const ClsFeitRecord& a, const ClsFeitRecord& b)
{
    // Ties each field to the list that its ids belong to. The order of the rows is the order of
    // weight: source first, note last.
    const struct {
        const ClsTekstlijst& lijst;
        std::uint32_t ClsFeitRecord::*veld;
    } velden[] = {{boom.bronnen, &ClsFeitRecord::bron},    {boom.straten, &ClsFeitRecord::waarde},
                  {boom.plaatsen, &ClsFeitRecord::plaats}, {boom.landen, &ClsFeitRecord::land},
                  {boom.beroepen, &ClsFeitRecord::beroep}, {boom.religies, &ClsFeitRecord::religie},
                  {boom.notities, &ClsFeitRecord::notitie}};
    for (const auto& veld : velden)
        if (const int uitkomst = vergelijkTekst(veld.lijst, a.*veld.veld, b.*veld.veld))
            return uitkomst;
    return 0;
}
} // namespace

bool ClsFeitVergelijkDatum::operator()(const ClsFeitRecord& a, const ClsFeitRecord& b) const
{
    if (const int uitkomst = NsDatum::vergelijkDatums(a.begindatum, b.begindatum))
        return uitkomst < 0;
    if (const int uitkomst = NsDatum::vergelijkDatums(a.einddatum, b.einddatum))
        return uitkomst < 0;
    // The record number keeps different facts with the same dates from counting as equal.
    return a.recordnummer < b.recordnummer;
}

bool ClsFeitVergelijkRecord::operator()(const ClsFeitRecord& a, const ClsFeitRecord& b) const
{
    int uitkomst = oplopend(a.soort, b.soort);
    // For this kind `waarde` is an id in categorieen.
    if (!uitkomst && a.soort == fsOverig)
        uitkomst = vergelijkTekst(boom.categorieen, a.waarde, b.waarde);
    if (!uitkomst)
        uitkomst = vergelijkPeriode(a, b, vandaag);
    if (!uitkomst)
        uitkomst = vergelijkTeksten(boom, a, b);
    // Without opRecordnummer, facts that agree in all of the above are equal: neither comes before
    // the other.
    if (!uitkomst && opRecordnummer)
        uitkomst = oplopend(a.recordnummer, b.recordnummer);
    return uitkomst < 0;
}
