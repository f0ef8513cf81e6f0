// The tokens that print what online matching has stored for the current person. They never go online.
#include "online/matchteksten.h"
#include "services/clsVertaler.h"
#include "templates/tokens/gegevens.h"

using namespace Qt::StringLiterals;

namespace
{
using A = Tokenaanroep;
using Match = ClsMyHeritageMatchRecord;

// No value without a stored result, and none for a person whom the privacy filter hides.
Tokenhandler metMatch(const std::function<void(A&, const Match&)>& werk)
{
    // When either test fails the work isn't called and the token keeps its empty value. The
    // handler holds its own copy of the work, because it is called long after the registration.
    return [werk](A& a) {
        const Match match = a.database().leesMatchRecord(a.persoon.idGet(), dienstMyHeritage);
        if (match.persoonId != 0 && a.database().magPersoonPubliceren(match.persoonId))
            werk(a, match);
    };
}

void aanvullingen(A& a, const Match& match)
{
    // An error goes before any stored matches. As metMatch stands in front, the sentence appears
    // only for a person with a stored result.
    if (a.persoon.heeftOnlineFout()) {
        a.tekst = ClsVertaler::vertaal(u"Door een fout kon er geen overeenkomst gevonden worden."_s);
        return;
    }
    if (match.aantal() == 0)
        return;
    // The order of the loop is the order in the text: within each list the record matches come
    // before the smart matches.
    constexpr int recordMatches = 1, smartMatches = 2;
    QStringList nieuw, aanvulling;
    for (const int type : {recordMatches, smartMatches})
        for (const ClsMyHeritageValueAddRecord& gegeven : a.database().leesValueAdds(match, type))
            (gegeven.geefModifier() == 0 ? nieuw : aanvulling) += valueAddSoortTekst(gegeven.geefSoort());
    // An empty list gives no sentence, not even its heading. With two names the first sentence
    // reads "Nieuw: a, b. " in the language of the translation; the space at its end keeps it
    // apart from the second.
    const auto zin = [](const QString& kop, const QStringList& namen) {
        return namen.isEmpty() ? QString() : ClsVertaler::vertaal(kop) + u": "_s + namen.join(u", "_s) + u". "_s;
    };
    a.tekst = zin(u"Nieuw"_s, nieuw) + zin(u"Aanvulling"_s, aanvulling);
}
} // namespace

void vulMatchtokens(Tokenhandlers& tabel)
{
    // Each of these numbers is the sum of some fields.
    const std::pair<int, std::vector<std::int32_t Match::*>> sommen[] = {
        {tkMHVLAD, {&Match::alleScore}},
        {tkMHALL, {&Match::aantalMatches}},
        {tkMHALLP, {&Match::smartOnbevestigd, &Match::recordOnbevestigd}},
        {tkMHALLC, {&Match::smartBevestigd, &Match::recordBevestigd}},
        {tkMHALLR, {&Match::smartAfgewezen, &Match::recordAfgewezen}},
        {tkMHSMRT, {&Match::smartOnbevestigd, &Match::smartBevestigd, &Match::smartAfgewezen}},
        {tkMHSMRTP, {&Match::smartOnbevestigd}},
        {tkMHSMRTC, {&Match::smartBevestigd}},
        {tkMHSMRTR, {&Match::smartAfgewezen}},
        {tkMHRCRD, {&Match::recordOnbevestigd, &Match::recordBevestigd, &Match::recordAfgewezen}},
        {tkMHRCRDP, {&Match::recordOnbevestigd}},
        {tkMHRCRDC, {&Match::recordBevestigd}},
        {tkMHRCRDR, {&Match::recordAfgewezen}}};
    // The table is gone when this function returns, so each handler takes a copy of its list of
    // fields.
    for (const auto& som : sommen)
        tabel.zet(som.first, metMatch([velden = som.second](A& a, const Match& match) {
                      // Adds to the number that the call starts with. With 3 smart and 2 record
                      // matches unconfirmed, tkMHALLP gives 5. The sum is made unsigned, so that
                      // extreme stored values wrap round instead of overflowing a signed int,
                      // which C++ leaves undefined.
                      for (const auto veld : velden)
                          a.getal = int(unsigned(a.getal) + unsigned(match.*veld));
                  }));

    // This value and the error flag below come from the person and not from the match, yet
    // metMatch still withholds them when there is no stored result or the person is hidden.
    tabel.zet(tkMHSRCH, metMatch([](A& a, const Match&) { a.getal = int(a.persoon.onlineGezochtGet()); }));
    tabel.zet(tkMHSRCHERR, metMatch([](A& a, const Match&) { a.getal = int(a.persoon.heeftOnlineFout()); }));
    // Takes seven bits from the packed settings, from bit 5 up, which gives 0 to 127. A value of
    // 1600 gives 50, and the bits below and above don't count. The shift goes before the mask,
    // also without brackets.
    tabel.zet(tkMHMINC, metMatch([](A& a, const Match& m) { a.getal = int(m.instellingen >> 5 & 0x7F); }));
    // The date and time of the last change and those of the renewal are separate fields, so a
    // template that wants a full moment needs both tokens of a pair.
    tabel.zet(tkMHCALLDATE, metMatch([](A& a, const Match& m) { a.datum = m.wijzigingsdatum; }));
    tabel.zet(tkMHCALLTIME, metMatch([](A& a, const Match& m) { a.tijd = m.wijzigingstijd; }));
    tabel.zet(tkMHNEXTDATE, metMatch([](A& a, const Match& m) { a.datum = m.vernieuwdatum; }));
    tabel.zet(tkMHNEXTTIME, metMatch([](A& a, const Match& m) { a.tijd = m.vernieuwtijd; }));
    tabel.zet(tkMHRSLT, metMatch([](A& a, const Match& m) { a.tekst = onlineZoekresultaatUrl(a.database(), m); }));
    // Needs no lambda, since aanvullingen already takes the call and the match.
    tabel.zet(tkMHVLADTEXT, metMatch(aanvullingen));
}
