// What becomes of an answer: the program's token, or a person's stored result.
#include "database/recordbestanden.h"
#include "online/clsMyHeritageMatchApi.h"
#include "services/logboek.h"

using namespace Qt::StringLiterals;

namespace
{
using ValueAdds = std::vector<ClsMyHeritageValueAddRecord>;

void meldFout(const Antwoordlezer::Resultaat& antwoord)
{
    // A missing answer is logged too, with a fixed text instead of the code and description.
    Logboek::schrijfLogregel(
        u"Vusko [FOUT]: "_s +
        (antwoord ? QString::number(antwoord->foutcode) + u" - "_s + antwoord->foutomschrijving : u"geen resultaat"_s));
}

// The list "all" repeats the other two, and somebody who has a picture is not offered another.
ValueAdds dieTellen(ValueAdds lijst, bool heeftFoto)
{
    constexpr std::uint32_t persoonlijkeFoto = 9, extraFoto = 10;
    // Fresh and stored lists both go through this filter with the same heeftFoto before they are
    // compared. A picture added since the last answer therefore does not count as a new result by
    // itself.
    std::erase_if(lijst, [&](const ClsMyHeritageValueAddRecord& gegeven) {
        return gegeven.matchType == mtAlleMatches ||
               (heeftFoto && (gegeven.soort == persoonlijkeFoto || gegeven.soort == extraFoto));
    });
    return lijst;
}

bool valueAddOntbreekt(const ValueAdds& gezocht, const ValueAdds& in)
{
    // This looks in one direction only, so a caller who wants to know whether two lists are equal
    // must ask twice with the lists exchanged. An empty gezocht misses nothing, and neither order
    // nor duplicates matter.
    return std::any_of(gezocht.begin(), gezocht.end(), [&](const ClsMyHeritageValueAddRecord& gegeven) {
        return std::find(in.begin(), in.end(), gegeven) == in.end();
    });
}

// Apart from the two stamps.
bool matchRecordOngewijzigd(const ClsMyHeritageMatchRecord& opgeslagen, ClsMyHeritageMatchRecord nieuw)
{
    // The new record is a copy, so it can take over the stored stamps and then be compared as a
    // whole. Its other fields, such as the settings and the prefix number, must be filled in
    // beforehand.
    nieuw.wijzigingsdatum = opgeslagen.wijzigingsdatum;
    nieuw.wijzigingstijd = opgeslagen.wijzigingstijd;
    nieuw.vernieuwdatum = opgeslagen.vernieuwdatum;
    nieuw.vernieuwtijd = opgeslagen.vernieuwtijd;
    return opgeslagen == nieuw;
}
} // namespace

void ClsMyHeritageMatchApi::meldVerwijderd()
{
    Logboek::schrijfLogregel(u"Vusko: persoon is inmiddels verwijderd"_s);
}

// The count of attempts stays: a server that hands out expired tokens would otherwise be asked for ever.
void ClsMyHeritageMatchApi::verwerkToken(const Antwoordlezer::Resultaat& antwoord, ClsMyHeritageAccessToken& token)
{
    // After an error the token keeps its old text and stamp, so the caller has to ask isGeldig
    // afterwards.
    if (!antwoord || antwoord->foutcode != 0)
        return meldFout(antwoord);
    token.zetTekst(antwoord->token.geefToken());
    token.zetToken(antwoord->token.vervalstempel());
}

void ClsMyHeritageMatchApi::zetOnlineGegevens(std::uint32_t persoonId, const ClsMyHeritageMatchRecord& match, bool fout,
                                              bool wacht)
{
    const ClsPersoon oud = boom.personenlijst.geefKopie(persoonId);
    ClsPersoon nieuw = oud;
    nieuw.onlineGezochtSet(1);
    nieuw.onlineMatchstatusSet(std::uint32_t(match.aantalMatches));
    nieuw.aantalOnlineAanvullingenSet(unsigned(match.alleScore));
    nieuw.onlineFoutSet(fout);
    nieuw.onlineVlagSet(wacht);
    // The person is written only if one of these fields really changed, and the tree is marked as
    // changed only if that writing succeeded.
    if (!(oud == nieuw) && boom.schrijfPersoon(oud, nieuw, false)) // the user changed nothing, so no stamp
        boom.gewijzigd = true;
}

// The server could not answer. What it said before stays, until the time at which it is asked again.
void ClsMyHeritageMatchApi::stelUit(ClsMyHeritageMatchRecord match, const ClsMyHeritageMatchRecord& uitstel)
{
    // The record that comes in is a copy of the stored one. Only the stamps and the settings are
    // replaced, so the earlier counts and the stored value adds survive.
    match.wijzigingsdatum = uitstel.wijzigingsdatum;
    match.wijzigingstijd = uitstel.wijzigingstijd;
    match.vernieuwdatum = uitstel.vernieuwdatum;
    match.vernieuwtijd = uitstel.vernieuwtijd;
    match.instellingen = uitstel.instellingen;
    boom.schrijfMatchRecord(match);
    zetOnlineGegevens(match.persoonId, match, false, true);
}

void ClsMyHeritageMatchApi::verwerkResultaat(Antwoordlezer::Resultaat antwoord, std::uint32_t persoonId, int reden)
{
    // The person may have been deleted while the request was on its way, and nothing may be stored
    // under that number then.
    if (!boom.personenlijst.bevat(persoonId))
        return meldVerwijderd();
    // A server error goes on, because its stamps say when to ask again. Any other error only marks
    // the person and leaves an earlier match record as it was.
    if (!antwoord || (antwoord->foutcode != 0 && antwoord->foutcode != serverfout)) {
        zetOnlineGegevens(persoonId, {}, true, false);
        return meldFout(antwoord);
    }
    // The answer was passed by value, so filling in this record does not touch the one the caller
    // holds.
    ClsMyHeritageMatchRecord& match = antwoord->match;
    match.persoonId = persoonId;
    match.dienst = dienstMyHeritage;
    // What stands before the request id is stored as a shared prefix: "abc/ID7?x" with id "ID7"
    // gives "abc/". An id that is not found gives -1, which is raised to 0 because left(-1) would
    // return the whole link.
    const qsizetype voorId = std::max<qsizetype>(antwoord->link.indexOf(geefVerzoekId(match)), 0);
    match.urlPrefixId = boom.matchUrls.voegTekstToe(antwoord->link.left(voorId), true);
    match.instellingen = matchInstellingen();
    const bool heeftFoto = boom.telMateriaal(persoonId, itemPersoon) > 0;
    ValueAdds gegevens = dieTellen(antwoord->valueAdds, heeftFoto);
    for (ClsMyHeritageValueAddRecord& gegeven : gegevens) {
        gegeven.persoonId = persoonId;
        gegeven.dienst = dienstMyHeritage;
    }

    // A person number of 0 in the result means that nothing was stored yet.
    const ClsMyHeritageMatchRecord opgeslagen = boom.zoekMatchRecord(match);
    if (antwoord->foutcode == serverfout && opgeslagen.persoonId)
        return stelUit(opgeslagen, match);
    // An expired result is stored again even if it is the same, since the comparison ignores the
    // stamps and the new ones would otherwise be lost.
    if (antwoord->foutcode == 0 && reden != orVerlopen && matchRecordOngewijzigd(opgeslagen, match)) {
        const ValueAdds eerder = dieTellen(boom.leesValueAdds(opgeslagen, mtAlleMatches), heeftFoto);
        if (!valueAddOntbreekt(eerder, gegevens) && !valueAddOntbreekt(gegevens, eerder)) {
            zetOnlineGegevens(persoonId, match, false, false); // writes only when an earlier request failed
            return voegMonitorregelToe(u"No new matches found"_s);
        }
    }
    // The old value adds go first, so those of the new answer do not end up beside them.
    boom.verwijderValueAdds(match);
    const ClsIndexbestand::Uitstel eenKeerSchrijven(boom.valueAddIndex);
    if (opgeslagen.persoonId == 0)
        boom.voegMatchRecordToe(match);
    else
        boom.schrijfMatchRecord(match);
    for (const ClsMyHeritageValueAddRecord& gegeven : gegevens)
        boom.voegValueAddToe(gegeven);
    // A server error gets this far only when there was no earlier record; the person is then
    // marked as waiting.
    zetOnlineGegevens(persoonId, match, false, antwoord->foutcode == serverfout);
    voegMonitorregelToe(u"Matches found: %1"_s.arg(match.aantalMatches));
    voegMonitorregelToe(u"    Value add: %1"_s.arg(match.alleScore));
}
