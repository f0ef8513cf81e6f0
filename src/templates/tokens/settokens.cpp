// The tokens that define, change, sort, question and walk named sets. Filling them stands in settokensVullen.cpp.
#include "templates/sets/doorlopen.h"

using namespace Qt::StringLiterals;

namespace
{
// A group can pass for a token as well, but here it counts as text to be worked out. In definieer
// it thus becomes an element and not an option.
bool isSleutelwoord(const ClsSjabloonParameter& parameter)
{
    return parameter.isToken() && !parameter.isGroep();
}

// Takes the name off the parameters; null, with an error, when no set has it.
std::shared_ptr<ClsSjabloonSetBasis> neemSet(Tokenaanroep& a)
{
    const QString naam = parameterTekst(a.neemParameter());
    auto set = a.data.sets->geefSet(naam);
    if (!set)
        meldNietGedefinieerd(a, naam);
    return set;
}

// The handler of a token with the forms (name), (name, text) and (name, text, date token), which describe the current
// person or an event. `werk(aanroep, set, element)` gets either kind and answers how it went.
template <class Werk> Tokenhandler metElement(Werk werk)
{
    return [werk](Tokenaanroep& a) {
        const QString naam = parameterTekst(a.neemParameter());
        // The parameters move to a local list, which leaves the call without any, so that they are
        // not taken for a word list afterwards.
        const auto parameters = std::exchange(a.parameters, {});
        if (parameters.empty()) {
            const auto set = geefSetVanSoort<ClsSjabloonSetPersonen>(a, naam);
            return set ? meldElementFout(a, werk(a, *set, a.persoon), naam) : meldNietGedefinieerd(a, naam);
        }
        const bool metDatum = parameters.size() > 1;
        // The date is evaluated only when the third parameter is a keyword; otherwise the event
        // gets date 0, which stands for no date.
        const ClsSjabloonEvent event{metDatum && isSleutelwoord(parameters[1]) ? a.evalueer(parameters[1]).datum : 0,
                                     parameterTekst(parameters[0])};
        if (const auto set = geefSetVanSoort<ClsSjabloonSetEvents>(a, naam))
            meldElementFout(a, werk(a, *set, event), naam);
        else if (a.token == tkSETSUB && metDatum)
            a.fout(u"Set "_s + naam + u" niet gedefinieerd"_s);
        else
            meldNietGedefinieerd(a, naam);
    };
}

// The same for work that can't go wrong.
template <class Werk> Tokenhandler overElement(Werk werk)
{
    // Work without a result of its own reports srToegevoegd, the value for success, so that
    // metElement finds no error to tell.
    return metElement([werk](Tokenaanroep& a, auto& set, const auto& element) {
        werk(a, set, element);
        return srToegevoegd;
    });
}

void definieer(Tokenaanroep& a)
{
    const QString naam = parameterTekst(a.neemParameter());
    // A set holds each element once, unless a keyword follows the name. That keyword is taken off,
    // so that what remains are the first elements.
    const bool uniek = !isSleutelwoord(a.parameter());
    if (!uniek)
        a.neemParameter();
    if (a.data.sets->maakSetPersonen(a.database(), naam, uniek, setpositie(a), setAlgemeen) != srToegevoegd)
        return meldSetFout(a, *a.data.sets, setAlgemeen, naam);
    // The set was just made as one of persons, and asking for it by kind must yield an event set
    // here, since the result is used without a test. Without further parameters the set stays
    // empty and its kind is not asked for.
    for (const ClsSjabloonParameter& parameter : a.parameters)
        meldElementFout(a, geefSetVanSoort<ClsSjabloonSetEvents>(a, naam)->voegToe({0, parameterTekst(parameter)}),
                        naam);
}

void verwijderSet(Tokenaanroep& a)
{
    const QString naam = parameterTekst(a.neemParameter());
    if (a.data.sets->verwijderSet(naam) != srSetVerwijderd)
        meldNietGedefinieerd(a, naam);
}

void bestaatSet(Tokenaanroep& a)
{
    const QString naam = parameterTekst(a.neemParameter());
    // Looks wider than neemSet: the sets of dialogs and tabs count too, though the other tokens
    // here find only those in data.sets.
    a.getal = a.data.sets->bestaat(naam) || a.data.dialoogsets->bestaat(naam) || a.data.tabbladDialogen->bestaat(naam);
}

void loopDoor(Tokenaanroep& a)
{
    // The name is read before neemSet takes it off, because the loop needs it as well.
    const QString naam = parameterTekst(a.parameter());
    // The shared pointer keeps the set alive during the loop, even if the block removes it from
    // the collection.
    const auto set = neemSet(a);
    if (auto* personen = dynamic_cast<ClsSjabloonSetPersonen*>(set.get()))
        return geefPersonenSetDoor(a, *personen, naam);
    QList<ClsSjabloonSetEvents::Plaats> events;
    // The list of elements is fixed before the first round, so adding or removing elements inside
    // the block does not change the number of rounds. For a missing set the list stays empty and
    // doorloop gets zero rounds.
    if (auto* eventset = dynamic_cast<ClsSjabloonSetEvents*>(set.get()))
        events = eventset->momentopname();
    // Each round puts the element in the data, where tkSETSTRI, tkSETDATE and tkAMOU read it. The
    // current person stays the same, since an event has none.
    const auto pas = [&](int i, ClsSjabloonParserData& data) {
        data.aantal = int(events.size());
        data.huidigeDatum = events.at(i).element->datum;
        data.gebeurtenistekst = events.at(i).element->tekst;
        a.interpreteerBlok(a.persoon, data);
    };
    doorloop(a, events.size(), pas, naam);
}

void sorteer(Tokenaanroep& a)
{
    const auto set = neemSet(a);
    if (!set)
        return;
    Setvolgorde volgorde;
    // One bit for each level of sorting, the lowest for the first key; a set bit reverses that
    // level.
    volgorde.omgekeerd = a.token == tkSETREVSORT ? 0b111 : 0;
    for (std::size_t niveau = 0; niveau < volgorde.sleutels.size() && a.parameter().isToken(); ++niveau) {
        volgorde.sleutels[niveau] = a.neemParameter().tokenId;
        // A number after a key overrules the direction of that level only. In tkSETREVSORT a 0
        // after the second key turns 111 into 101; in tkSETSORT a 1 there turns 000 into 010.
        if (a.parameter().isGetal())
            volgorde.omgekeerd = (volgorde.omgekeerd & ~(1u << niveau)) | unsigned(a.neemParameter().getal != 0)
                                                                              << niveau;
    }
    set->zetVolgorde(volgorde);
}

// _SETEXP: the value of a token for one element. Position 0 is the last one, -1 the one before it.
void waardeVanElement(Tokenaanroep& a)
{
    const QString naam = parameterTekst(a.neemParameter());
    int positie = 0;
    const QString fout = a.numeriekeParameter(positie);
    // Fetched before the parameters are cleared, and cleared they must be, because the word list
    // of the evaluated token takes their place at the end.
    const ClsSjabloonParameter token = a.parameter(1);
    a.parameters.clear();
    const auto set = a.data.sets->geefSet(naam);
    if (!set)
        return a.fout(u"_SETEXP "_s + naam + u" is niet gedefinieerd"_s);
    // A wrong position is reported only for a set with elements; an empty set gives no answer
    // anyway.
    if (set->aantal() > 0 && !fout.isEmpty())
        return a.fout(fout);
    // With three elements the positions -2 to 3 are valid, and 4 or -3 gives an empty answer. For
    // an empty set every position fails here, so the index below is in range.
    if (positie > set->aantal() || positie <= -set->aantal() || !isSleutelwoord(token))
        return;
    // With three elements, 1 to 3 become index 0 to 2, while 0 becomes 2, -1 becomes 1 and -2
    // becomes 0.
    const int index = positie > 0 ? positie - 1 : set->aantal() - 1 + positie;

    // Person and data are copies, so the evaluation sees the element as current while the caller's
    // own person and data stay as they are.
    ClsSjabloonPersoonData persoon = a.persoon;
    ClsSjabloonParserData data = a.data;
    if (auto* personen = dynamic_cast<ClsSjabloonSetPersonen*>(set.get())) {
        persoon = *personen->element(index);
    } else if (auto* events = dynamic_cast<ClsSjabloonSetEvents*>(set.get())) {
        data.huidigeDatum = events->element(index)->datum;
        data.gebeurtenistekst = events->element(index)->tekst;
    } else {
        return;
    }
    const Tokenaanroep waarde = Tokenaanroep{a.parser, a.sjabloon, a.uitvoer, persoon, data}.evalueer(token);
    // The outcome is copied field by field: this call stays bound to its own person and data, and
    // only the answer moves over.
    a.tekst = waarde.tekst;
    a.getal = waarde.getal;
    a.datum = waarde.datum;
    a.tijd = waarde.tijd;
    a.uitvoervorm = waarde.uitvoervorm;
    a.converteer = waarde.converteer;
    a.parameters = waarde.parameters; // its own word list, if it has one
}

void vervangElement(Tokenaanroep& a)
{
    const QString naam = parameterTekst(a.neemParameter());
    // Tested apart from the lookup by kind below, so that a missing set and a set of persons each
    // get their own message.
    if (!a.data.sets->bestaat(naam))
        return a.fout(u"Set '"_s + naam + u"' niet gedefinieerd."_s);
    const auto set = a.data.sets->geefSet<ClsSjabloonSetEvents>(naam);
    if (!set)
        return a.fout(u"_SETIN kan niet voor set '"_s + naam + u"' gebruikt worden."_s);
    // Replacing an element while a loop walks the same set is refused, also when that loop is an
    // outer one.
    if (!a.parser.setNietInLus(naam))
        return a.fout(u"_SETIN '"_s + naam + u"' kan niet binnen een loop van de eigen set gebruikt worden."_s);
    int positie = 0;
    if (const QString fout = a.numeriekeParameter(positie); !fout.isEmpty())
        return a.fout(u"_SETIN "_s + naam + u' ' + fout);
    // Counts from 1 and, unlike _SETEXP, knows no 0 or negative positions. Being out of range is a
    // warning and leaves the set as it was.
    if (positie < 1 || positie > set->aantal())
        return a.waarschuwing(u"De gevraagde positie van het element in _SETIN '"_s + naam +
                              u"' valt buiten het bereik van de set."_s);
    if (set->vervangOp(positie - 1, {0, parameterTekst(a.parameter(1))}) != srVervangen)
        a.waarschuwing(u"Element in _SETIN '"_s + naam +
                       u"' is niet gewijzigd: er bestaat al een element met dezelfde waarde."_s);
}

void maakOpMaat(Tokenaanroep& a)
{
    const QString naam = parameterTekst(a.neemParameter());
    const auto set = geefSetVanSoort<ClsSjabloonSetEvents>(a, naam);
    if (!set)
        return a.fout(u"Set '"_s + naam + u"' niet gedefinieerd."_s);
    // Only an empty set can be sized, so existing elements are not mixed with the filling.
    if (set->aantal() > 0)
        return a.fout(u"Set '"_s + naam + u"' is niet leeg."_s);
    int aantal = 0;
    if (const QString fout = a.numeriekeParameter(aantal); !fout.isEmpty())
        return a.fout(u"_SETSIZE '"_s + naam + u"' "_s + fout);
    if (aantal <= 0)
        return a.waarschuwing(u"Het aantal elementen in _SETSIZE '"_s + naam + u"' is te weinig."_s);
    const ClsSjabloonEvent event{0, parameterTekst(a.parameter(1))};
    // A set that allows duplicates is tested against its maximum beforehand, so that too large a
    // number adds nothing at all. A unique set skips this test and leaves the verdict to voegToe.
    eSetresultaat resultaat = aantal > set->maximumAantal && !set->uniek ? srGeheugen : srToegevoegd;
    // Stops at the first refusal; what was added before it stays in the set, and the last result
    // is reported.
    for (int i = 0; i < aantal && resultaat == srToegevoegd; ++i)
        resultaat = set->voegToe(event);
    meldElementFout(a, resultaat, naam);
}
} // namespace

void vulSettokens(Tokenhandlers& tabel)
{
    using A = Tokenaanroep;
    tabel.zet(tkSETDEF, definieer);
    tabel.zet(tkSETDEL, verwijderSet);
    tabel.zet(tkSETEXIS, bestaatSet);
    tabel.zet(tkSETCLR, [](A& a) {
        // For an unknown name neemSet has already given the error, so the handler has nothing left
        // to do.
        if (const auto set = neemSet(a))
            set->maakLeeg();
    });
    tabel.zet(tkSETCLRALL, [](A& a) {
        // Empties the sets but leaves them in the collection, so they can be filled again without
        // a new definition.
        for (const auto& ingang : a.data.sets->alle())
            ingang.second.set->maakLeeg();
    });
    tabel.zet(tkSETAMOU, [](A& a) {
        if (const auto set = neemSet(a))
            a.getal = set->aantal();
    });

    // The lambda is compiled for both kinds, persons and events, so a method called in it has to
    // exist in both classes of sets.
    tabel.zet(tkSETADD, metElement([](A&, auto& set, const auto& element) { return set.voegToe(element); }));
    tabel.zet(tkSETSUB, metElement([](A&, auto& set, const auto& element) { return set.verwijder(element); }));
    tabel.zet(tkSETTRUNPREV, overElement([](A&, auto& set, const auto& element) { set.knipVoor(element); }));
    tabel.zet(tkSETTRUNNEXT, overElement([](A&, auto& set, const auto& element) { set.knipNa(element); }));
    tabel.zet(tkSETORDE, overElement([](A& a, auto& set, const auto& e) { a.getal = set.volgnummerVan(e); }));
    tabel.zet(tkSETORDESORT, overElement([](A& a, auto& set, const auto& e) { a.getal = set.ordenummerVan(e); }));

    tabel.zet(tkSETBEGI, loopDoor);
    tabel.zet({tkSETSORT, tkSETREVSORT}, sorteer);
    tabel.zet(tkSETEXP, waardeVanElement);
    tabel.zet(tkSETIN, vervangElement);
    tabel.zet(tkSETSIZE, maakOpMaat);
    // Gives what loopDoor or waardeVanElement put in the data for the current element.
    tabel.zet(tkSETSTRI, [](A& a) { a.tekst = a.data.gebeurtenistekst; });
    tabel.zet(tkSETDATE, [](A& a) { a.datum = a.data.huidigeDatum; });

    tabel.zetNietZelfstandig({tkSETDUPL, tkFAMI, tkPERS, tkASCE, tkDESC, tkFAMIFILE, tkFAMITREE, tkGROUP, tkGROUPNAMES,
                              tkDESCSUBN, tkDESCORDE, tkDESCROMA});
    tabel.zetZonderWerking(
        {tkSORT, tkSORTORDE, tkSORTCASE, tkSORTNOCA, tkSORTNUM, tkSORTDATE, tkSORTTIME, tkDESCGENE, tkDESCBRAN});
}
