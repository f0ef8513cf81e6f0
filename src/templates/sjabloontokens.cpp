/*
 * Holds the fixed words of the template language and finds a word's number by its name. The words
 * are written down in groups that share their properties; bouwTokentabel turns these into one flat
 * list with an identifier for each word, and sorts it. tabel keeps that list for the whole
 * program, and every ClsSjabloonTokens starts from it. zoekToken searches a list of its own, made
 * from the same table. Both are built at first use and only read afterwards, so threads can share
 * them without a lock.
 */
#include "sjabloontokens.h"
#include <algorithm>
#include <array>

namespace
{
// A word before it gets the properties of its group. The name points to a string literal, so
// nobody has to free it, and it is read as Latin-1 when the table is built.
struct Woord {
    const char* naam;
    eSjabloontoken id;
};
// What a number of words have in common. A word that differs in just one of the three properties
// needs another group, which is why some groups hold a single word: _HIDENOTE has the type and
// flags of _SEX, but uvTekst instead of uvGetal as its output form.
struct Groep {
    eSjabloontokentype type;
    // Bits that are joined with "|"; 0 when none applies. _SETEXP, for instance, has both tvWaarde
    // and tvParametersNodig.
    std::uint32_t vlaggen;
    // Stands apart from the type, because words of one type can be written differently: among
    // those of ttTijd, _BIRTTIME has uvTijd, _CURRTIME uvTijdSeconden and _MHCALLTIME
    // uvTijdHonderdsten. _LINK is even a ttString with the form of a number.
    eSjabloonuitvoervorm uitvoervorm;
    // Their order means nothing, since the whole table is sorted later.
    std::vector<Woord> woorden;
};

// To add a word, give it a constant in eSjabloontoken and put it in the group whose type, flags
// and output form all fit. A name belongs in one group only, because a lookup answers a single
// position for it. A new bracket pair also needs its first character in begintHaakje of the lexer,
// or it will not be recognized there.
std::vector<ClsSjabloonIdentifier> bouwTokentabel()
{
    // clang-format off
#define W(naam) {"_" #naam, tk##naam}
    // W makes the name and the constant from the same letters: W(SURN) becomes {"_SURN", tkSURN},
    // so the two can't drift apart. The bracket pairs and the empty name are written out, as they
    // have no underscore and their constants are named differently. The empty name must stay: it
    // carries tkGeen, and its position is what the lexer answers when it finds no token.
    const std::vector<Groep> groepen = {
        {ttOngedefinieerd, 0, uvTekst, {{"", tkGeen}, W(METAINFO), W(METAEND), W(METAPATH), W(METAWINDOW),
         W(METAHOST), W(METAHOSTID), W(METAHOSTPW), W(METALINK), W(SJABINC), W(METAPRIVATE), W(ON), W(OFF)}},
        {ttOngedefinieerd, tvGeenTest, uvTekst, {W(RETU)}},
        {ttString, tvWaarde, uvTekst, {W(AGE), W(ASCENUM), W(DESCNUM), W(FILEMODE), W(FILENAME), W(FILEPATH),
         W(GEDCEXPPATH), W(GEDCIMPPATH), W(MHVLADTEXT), W(MHRSLT)}},
        {ttString, tvWaarde | tvGeenParameters, uvGetal, {W(LINK), W(RELAINTE)}},
        {ttString, tvWaarde | tvGeenParameters, uvTekst, {W(CODEINTE), W(CODE), W(SURN), W(NAMEPREF), W(NAMEFIRS),
         W(NAMENICK), W(NAMESORT), W(NAME), W(NOTE), W(NOTESECRET), W(BIRTPLAC), W(BIRTNOTE), W(BIRTNOTESECRET),
         W(BIRTLENG), W(BIRTWEIG), W(BIRTSOUR), W(BIRRSOUR), W(BAPTPLAC), W(BAPTSOUR), W(DEATPLAC), W(DEATNOTE),
         W(DEATNOTESECRET), W(DEATCAUS), W(DEATSOUR), W(DEARSOUR), W(CREMPLAC), W(BURIPLAC), W(CREMSOUR), W(BURISOUR),
         W(RELAPLAC), W(RELASOUR), W(RELANOTE), W(RELANOTESECRET), W(REREPLAC), W(MARLPLAC), W(RERESOUR), W(MARLSOUR),
         W(CONTPLAC), W(MARCPLAC), W(CONTSOUR), W(MARCSOUR), W(CODIPLAC), W(OTDIPLAC), W(REDIPLAC), W(DIVPLAC),
         W(CODISOUR), W(OTDISOUR), W(REDISOUR), W(DIVSOUR), W(CODIREAS), W(OTDIREAS), W(REDIREAS), W(DIVREAS),
         W(FACTSOUR), W(FACTDES1), W(FACTREMA), W(FACTNOTE), W(FACTNOTESECRET), W(FACTSTRE), W(FACTSTRESORT),
         W(FACTZIP), W(FACTCITY), W(FACTCITYSORT), W(FACTCOUN), W(FACTOCCU), W(FACTRELI), W(FACTTITL), W(FACTPROM),
         W(FACTPRED), W(FACTMENT), W(FACTEDUC), W(FACTSOCF), W(FACTESTA), W(FACTCAT), W(PHOT), W(PHOTNOCY),
         W(PHOTASISNOCY), W(PHOTTITL), W(PHOTFOLDER), W(MAT), W(MATNOCY), W(MATASISNOCY), W(MATTITL), W(MATFOLDER),
         W(SETSTRI), W(ANNONAME), W(ANNONOTE), W(INQUVAR1CAT), W(INQUVAR2CAT), W(INQUVAR3CAT), W(PERMNOTE),
         W(PERMNOTESECRET), W(PREFPRIVINDITEXT), W(PREFFONT), W(PREFCERTAIN), W(PREFPROBABLY), W(PREFDOUBTFULL),
         W(PREFUNRELIABLE), W(PREFDEATTEXT), W(PREFCOLOMALE), W(PREFCOLOFEMA), W(PREFCOLOUNKN), W(CURRVERS),
         W(WINDVERS), W(USERNAME), W(USERSTRE), W(USERZIP), W(USERCITY), W(USERAREA), W(USERCOUN), W(USERTEL),
         W(USERFAX), W(USERMAIL), W(USERURL), W(DBASNAME), W(DBASPATH), W(SJABNAME), W(SJABPATH), W(MATPATH),
         W(KWISTEL1PATH), W(KWISTEL2PATH), W(KWISTEL3PATH), W(KWISTEL4PATH), W(PLUGPATH)}},
        {ttString, tvParametersNodig, uvTekst, {W(TRAN)}},
        {ttString, tvGeenTest | tvParametersNodig, uvTekst, {W(KINCODE)}},
        {ttString, tvWaarde | tvParametersNodig, uvTekst, {W(SETEXP)}},
        {ttNummer, tvWaarde, uvGetal, {W(SEX), W(GENENUM), W(PRIV), W(PREFPROT), W(WITN), W(WITNAMOU), W(WITNTYPE),
         W(CHILLESS), W(RELALESS), W(STIL), W(BIRW), W(BIRWAMOU), W(BAPT), W(BAPW), W(BAPWAMOU), W(DEAT), W(DERW),
         W(DERWAMOU), W(BURITYPE), W(CREM), W(BURI), W(BURW), W(BURWAMOU), W(SCIE), W(LOST), W(UNBU), W(RELATYPE),
         W(RELA), W(RELAAMOU), W(INRELA), W(RERE), W(MARL), W(RERW), W(RERWAMOU), W(MARW), W(MARWAMOU), W(MARC),
         W(RELACONT), W(DIV), W(DIVSPOK), W(DIVREG), W(CHIL), W(CHILAMOU), W(FATH), W(FATHAMOU), W(MOTH), W(MOTHAMOU),
         W(CHILTYPE), W(PARETYPE), W(FACT), W(FACTAMOU), W(FACTDES2), W(FACTDES3), W(FACTDES4), W(PHOTAMOU),
         W(PHOTHEIG), W(PHOTWIDT), W(PHOTEVNT), W(MATAMOU), W(ANNO), W(ANNOAMOU), W(LEVL), W(LANG), W(WWWCNCT),
         W(INQU), W(INQUBIRT), W(INQURELA), W(INQUCHIL), W(INQUDEAT), W(INQUVAR1), W(INQUVAR2), W(INQUVAR3),
         W(EXCLPUBL), W(PERMCHCK), W(EXCLVERI), W(MHVLAD), W(MHSRCH), W(MHSRCHERR), W(MHALL), W(MHALLP), W(MHALLC),
         W(MHALLR), W(MHSMRT), W(MHSMRTP), W(MHSMRTC), W(MHSMRTR), W(MHRCRD), W(MHRCRDP), W(MHRCRDC), W(MHRCRDR),
         W(MHMINC), W(NUMB), W(QUAY), W(LAST), W(FIRS), W(AMOU), W(PRIVFILT), W(PREFPRIVFILT), W(PREFPRIVBIRT),
         W(PREFPRIVRELA), W(PREFPRIVDEAT), W(PREFPRIVEXCL), W(PREFPRIVINDI), W(PREFPRIVNAME), W(PREFMALE),
         W(PREFFEMA), W(PREFDESCROMA), W(PREFDESCORDE), W(PREFDESCSUBN), W(PREFDESCGENE), W(PREFASCEASCE),
         W(PREFASCEDESC), W(PREFDESCBRAN), W(PREFLISTAGE), W(PREFNOTEPERS), W(PREFNOTEBIRT), W(PREFNOTERELA),
         W(PREFNOTEDEAT), W(PREFNOTEPERM), W(PREFFACTADDR), W(PREFFACTRELI), W(PREFFACTOCCU), W(PREFFACTMISC),
         W(PREFFACTSOCF), W(PREFFACTTITL), W(PREFFACTPROM), W(PREFFACTPRED), W(PREFFACTEDUC), W(PREFFACTESTA),
         W(PREFFACTMENT), W(PREFWITN), W(PREFSOUR), W(PREFCHIL), W(PREFCODE), W(PREFPHOT), W(PREFPHOTPART),
         W(PREFINDX), W(PREFNUMBGENA), W(PREFDAYNAME), W(PREFMONTNAME), W(PREFFONTSIZE), W(PREFPHOTHEIG),
         W(PREFPHOTWIDT), W(PREFQUAY), W(PREFDEAT), W(PREFDEATAGE), W(PREFKINSDEGR), W(PREFASCEREGI), W(PREFREPE),
         W(PREFNUMB), W(PREFSEX), W(PREFGNDX), W(PREFDATA), W(PREFTEXTREPE), W(PREFNGRDESCGENA), W(PREFNGRASCEGENA),
         W(PREFGRAPWIDT), W(PREFGEDCFACTADDR), W(PREFGEDCFACTOCCU), W(PREFGEDCFACTSOCF), W(PREFGEDCFACTESTA),
         W(PREFGEDCFACTPROM), W(PREFGEDCFACTEDUC), W(PREFGEDCFACTPRED), W(PREFGEDCFACTRELI), W(PREFGEDCFACTTITL),
         W(PREFGEDCFACTMENT), W(PREFGEDCFACTMISC), W(PREFGEDCPROT), W(PREFGEDCSOUR), W(PREFGEDCCODE), W(PREFGEDCWITN),
         W(PREFGEDCCHIL), W(PREFGEDCPHOT), W(PREFGEDCNOTEPERM), W(PREFGEDCNOTEBIRT), W(PREFGEDCNOTEDEAT),
         W(PREFGEDCNOTEPERS), W(PREFGEDCNOTERELA), W(PREFGEDCEXT), W(PREFGEDCCHAR), W(E), W(S), W(D), W(WD), W(W),
         W(M), W(Y), W(BETAVERS), W(DBASAMOU), W(CALLTYPE)}},
        {ttNummer, tvWaarde, uvTekst, {W(HIDENOTE)}},
        {ttNummer, tvGeenTest | tvGeenParameters, uvGetal, {W(BIRR), W(BIRT), W(DEAR)}},
        {ttNummer, tvParametersNodig, uvGetal, {W(DIALEXP), W(FORMEXP), W(UNICODE)}},
        {ttNummer, tvWaarde | tvParametersNodig, uvGetal, {W(KINSDEGRCIVI), W(KINSDEGRCANO), W(VAREXIS), W(VAROUT),
         W(SETAMOU), W(SETEXIS), W(SETORDE), W(SETORDESORT), W(USES)}},
        {ttNummer, tvWaarde | tvInParameterlijst, uvGetal, {W(FEMA), W(MALE), W(SEXUN), W(MARR), W(REGI), W(TOGE),
         W(OTHE), W(UNRE), W(NORE), W(CIVI), W(ADOP), W(FOST), W(BIOL), W(STEP), W(LEGA), W(OCCU), W(RELI), W(ADDR),
         W(TITL), W(PROM), W(PRED), W(EDUC), W(SOCF), W(ESTA), W(MENT), W(MISC)}},
        {ttDatum, tvWaarde, uvDatum, {W(BIRTDATE), W(BIRRDATE), W(BAPTDATE), W(DEATDATE), W(DEARDATE), W(CREMDATE),
         W(BURIDATE), W(RELASTAR), W(REREDATE), W(MARLDATE), W(MARCDATE), W(RELACDAT), W(CONTDATE), W(CODIDATE),
         W(OTDIDATE), W(REDIDATE), W(DIVDATE), W(RELADIV), W(FACTSTAR), W(FACTSTOP), W(SETDATE), W(MHCALLDATE),
         W(MHNEXTDATE), W(CURRDATE), W(MODIDATE), W(CREADATE)}},
        {ttTijd, tvWaarde, uvTijd, {W(BIRTTIME)}},
        {ttTijd, tvWaarde, uvTijdHonderdsten, {W(MHCALLTIME), W(MHNEXTTIME)}},
        {ttTijd, tvWaarde | tvGeenParameters, uvTijd, {W(DEATTIME), W(MODITIME), W(CREATIME)}},
        {ttTijd, tvWaarde | tvGeenParameters, uvTijdSeconden, {W(CURRTIME)}},
        {ttParameter, tvGeenTest | tvGeenParameters, uvGetal, {W(DISP)}},
        {ttParameter, tvGeenTest | tvInParameterlijst, uvGetal, {W(WITNBIRT), W(WITNBAPT), W(WITNCIVI), W(WITNRELI),
         W(WITNREGI), W(WITNDEAT), W(WITNBURI), W(WITNMARL)}},
        {ttParameter, tvGeenTest | tvInParameterlijst, uvTekst, {W(DESCSUBN), W(DESCORDE), W(DESCROMA), W(PHOTNOPUB),
         W(MATNOPUB), W(DESCGENE), W(DESCBRAN), W(SORTORDE), W(SORTCASE), W(SORTNOCA), W(SORTNUM), W(SORTDATE),
         W(SORTTIME), W(SETDUPL), W(DIALRADIO), W(DIALCHECK), W(DIALEDIT), W(DIALNEDI), W(DIALMEMO), W(DIALIMG),
         W(DIALCOLOR), W(DIALMULTEDIT), W(ASCE), W(DESC), W(PERS), W(FAMIFILE), W(FAMITREE), W(FAMI), W(GROUP),
         W(GROUPNAMES)}},
        {ttFilter, tvGeenTest | tvInParameterlijst, uvTekst, {W(QUOT), W(UPPE), W(LOWE), W(SPAC), W(FILL), W(PATH),
         W(ABBR), W(SUBS), W(ROMA), W(ASCECHIL), W(ASCEMOTH), W(ASCEFATH)}},
        {ttBlokZonderSelectie, tvGeenTest, uvTekst, {W(WITNBEGI), W(MARWBEGI), W(FACTBEGI)}},
        {ttBlokZonderSelectie, tvGeenTest | tvGeenParameters, uvGetal, {W(BIRWBEGI), W(BAPWBEGI), W(DERWBEGI),
         W(BURWBEGI), W(ANNOBEGI)}},
        {ttBlokZonderSelectie, tvGeenTest | tvGeenParameters, uvTekst, {W(RERWBEGI), W(PERSBEGI), W(SWAPBEGI),
         {"[&", tkGroepBegin}, {"[:", tkWaardeBegin}, {"[?", tkStilBegin}, W(WRITBEGI), W(LOOPBEGI), W(BEGI)}},
        {ttBlokMetSelectie, tvGeenTest, uvTekst, {W(RELABEGI), W(CHILBEGI), W(FATHBEGI), W(MOTHBEGI), W(PHOTBEGI),
         W(MATBEGI)}},
        {ttBlokMetSelectie, tvGeenTest | tvParametersNodig, uvTekst, {W(SETBEGI), W(FUNCBEGI)}},
        {ttEindeBlok, tvGeenTest | tvGeenParameters, uvTekst, {W(BRK)}},
        {ttEindeBlok, tvGeenParameters | tvEindeBlok, uvTekst, {{"&]", tkGroepEinde}, {":]", tkWaardeEinde},
         {"?]", tkStilEinde}}},
        {ttEindeBlok, tvGeenTest | tvGeenParameters | tvEindeBlok, uvTekst, {W(WITNEND), W(BIRWEND), W(BAPWEND),
         W(DERWEND), W(BURWEND), W(RELAEND), W(RERWEND), W(MARWEND), W(CHILEND), W(FATHEND), W(MOTHEND), W(FACTEND),
         W(PHOTEND), W(MATEND), W(SETEND), W(PERSEND), W(ANNOEND), W(LISTEND), W(RECOEND), W(SJABEFOR), W(FUNCEND),
         W(SWAPEND), W(WRITEND), W(LOOPEND), W(ELSE), W(END)}},
        {ttGeenWaarde, tvGeenTest, uvTekst, {W(CLEAPATH), W(DELEPATH), W(PROGRESS)}},
        {ttGeenWaarde, tvGeenTest | tvGeenParameters, uvTekst, {W(VARCLRALL), W(SETCLRALL), W(INFOOFF), W(INFOON),
         W(WARNOFF), W(WARNON)}},
        {ttGeenWaarde, tvParametersNodig, uvTekst, {W(DIFFDATE)}},
        {ttGeenWaarde, tvGeenTest | tvParametersNodig, uvTekst, {W(VARDEF), W(VARDEL), W(VARADD), W(VARSUB),
         W(VARMUL), W(VARDIV), W(VARMOD), W(VARMAX), W(VARMIN), W(VARABS), W(VARIN), W(SETDEF), W(SETADD), W(SETSUB),
         W(SETDEL), W(SETCLR), W(SETTRUNNEXT), W(SETTRUNPREV), W(SETFILL), W(SETSPLICE), W(SETSORT), W(SETREVSORT),
         W(SETIN), W(SETSIZE), W(DIALDEF), W(DIALERR), W(DIALINFO), W(DIALADD), W(DIALDEL), W(DIALCLR), W(FORMDEF),
         W(FORMTAB), W(FORMBOX), W(FORMITEM), W(FORMCLR), W(FORMDEL), W(FILECOPY), W(FILECOPYBACK)}},
        {ttOudBlok, 0, uvTekst, {W(SJABBEGI), W(SJABEND)}},
        {ttOudBlok, tvGeenTest | tvParametersNodig, uvTekst, {W(LIST), W(RECO), W(SORT)}},
        {ttOudeLus, 0, uvTekst, {W(SJABFOR)}},
        {ttOudWoord, 0, uvTekst, {W(PERSBOLD), W(PERSITAL), W(PERSUNDE), W(PERSCOLO), W(PERSUSECOLO), W(PRIVREAS),
         W(CHILSORT), W(RELASORT), W(GROU), W(PHOTPRIV), W(ALLWAMOU)}},
    };
#undef W
    // clang-format on
    std::vector<ClsSjabloonIdentifier> tokens;
    // Every word gets its own copy of the group's properties. The origin uitTabel tells it from a
    // function that a template defines, which voegFunctieToe marks as uitSjabloon. The last two
    // values are the place of definition and the formal parameters; they stay empty, because only
    // such functions have them.
    for (const Groep& groep : groepen)
        for (const Woord& woord : groep.woorden)
            tokens.push_back({QString::fromLatin1(woord.naam),
                              woord.id,
                              groep.type,
                              groep.vlaggen,
                              groep.uitvoervorm,
                              ClsSjabloonIdentifier::uitTabel,
                              {},
                              {}});
    // The empty name has to end up at position 0. leesToken answers that position at the end of
    // the text, and laatsteIndex starts there, so huidigToken gives tkGeen before anything is
    // read. Positions follow from this order and shift when a word is added; code that has to
    // recognize a word should therefore compare ids.
    std::sort(tokens.begin(), tokens.end(), ClsSjabloonIdentifierVergelijk());
    return tokens;
}
} // namespace

const std::vector<ClsSjabloonIdentifier>& ClsSjabloonTokens::tabel()
{
    // C++ builds a static local once, at the first call, and lets other threads wait until it is
    // ready. That also makes the table usable during the start of the program, whatever the order
    // in which globals are made. The reference stays valid until the statics are destroyed at
    // exit.
    static const std::vector<ClsSjabloonIdentifier> tokens = bouwTokentabel();
    return tokens;
}

// The full name goes first, so a word that ends in a digit keeps it: "_FACTDES1" gives tkFACTDES1.
// "_SURN2" is no word, loses its last character and gives tkSURN. Just one character is dropped:
// "_SURN12" becomes "_SURN1", which is not found either, and the answer is tkGeen.
int ClsSjabloonTokens::zoekToken(QStringView naam)
{
    // Separate from the lists of the parsers, so functions that a template adds are not found
    // here. Being const, it can be searched by several threads at once.
    static const ClsSjabloonIdentifierLijst lijst(tabel());
    // An empty name is found as it stands, with tkGeen as its id. The test below also keeps
    // chopped(1) from an empty view, which it doesn't allow. A name of one character is shortened
    // to the empty name, so it gives tkGeen as well, unless it is a word itself.
    int index = lijst.zoek(naam);
    if (index < 0 && !naam.isEmpty())
        index = lijst.zoek(naam.chopped(1));
    // "Not found" and the empty name give the same answer, so a caller can't tell them apart.
    return index < 0 ? tkGeen : lijst.element(index).id;
}
