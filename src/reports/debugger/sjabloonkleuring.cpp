/*
 * Cuts a template line into coloured pieces and works out which parameter is being typed. Both
 * tasks read the line from left to right through `eersteStuk`, which takes one piece off the
 * front, updates the depths in `Stand` and leaves the style of a word to `stijlVanWoord`.
 * `deelRegelIn` works on the caller's `Stand`, so comments and blocks run on over lines as long as
 * these are given in order. `parameterhint` starts with a fresh one and judges its line alone.
 */
#include "reports/debugger/sjabloonkleuring.h"
#include "templates/sjabloontokens.h"
#include <QHash>

namespace Sjabloonkleuring
{
namespace
{
// A word that stands in two groups belongs to the first.
constexpr struct {
    Stijl groep;
    // Exactly one space between words, also where one literal runs on into the next: `trefwoorden`
    // splits at each space, so a double one would give an empty word and a missing one would join
    // two.
    const char* woorden;
} groepen[] = {
    {meta, "_METAEND _METAINFO _METALINK _METAPATH _METAPRIVATE"},
    {tekstwaarde,
     "_AGE _KWISTEL1PATH _KWISTEL2PATH _KWISTEL3PATH _KWISTEL4PATH _ANNONAME _ANNONOTE _ASCENUM _BAPTPLAC "
     "_BAPTSOUR _BIRRSOUR _BIRTLENG _BIRTNOTE _BIRTNOTESECRET _BIRTPLAC _BIRTSOUR _BIRTWEIG _BURIPLAC _BURISOUR "
     "_CODE _CODEINTE _CONTPLAC _CONTSOUR _CREMPLAC _CREMSOUR _CURRVERS _DBASNAME _DBASPATH _DEARSOUR _DEATCAUS "
     "_DEATNOTE _DEATNOTESECRET _DEATPLAC _DEATSOUR _DESCNUM _DIVPLAC _DIVREAS _DIVSOUR _FACTCAT _FACTCITY "
     "_FACTCOUN _FACTEDUC _FACTESTA _FACTMENT _FACTNOTE _FACTNOTESECRET _FACTOCCU _FACTPRED _FACTPROM _FACTRELI "
     "_FACTSOCF _FACTSOUR _FACTSTRE _FACTTITL _FACTZIP _FILEMODE _FILENAME _FILEPATH _GEDCEXPPATH _GEDCIMPPATH "
     "_INQUVAR1CAT _INQUVAR2CAT _INQUVAR3CAT _KINCODE _LINK _MARCPLAC _MARCSOUR _MARLPLAC _MARLSOUR _MAT "
     "_MATASISNOCY _MATFOLDER _MATNOCY _MATPATH _MATTITL _MHRSLT _MHVLADTEXT _NAME _NAMEFIRS _NAMENICK _NAMEPREF "
     "_NAMESORT _NOTE _NOTESECRET _PERMNOTE _PERMNOTESECRET _PHOT _PHOTASISNOCY _PHOTFOLDER _PHOTNOCY _PHOTTITL "
     "_PLUGPATH _PREFCERTAIN _PREFCOLOFEMA _PREFCOLOMALE _PREFCOLOUNKN _PREFDEATTEXT _PREFDOUBTFULL _PREFFONT "
     "_PREFPRIVINDITEXT _PREFPROBABLY _PREFUNRELIABLE _RELAINTE _RELANOTE _RELANOTESECRET _RELAPLAC _RELASOUR "
     "_REREPLAC _RERESOUR _SETEXP _SETSTRI _SJABNAME _SJABPATH _SURN _TRAN _USERAREA _USERCITY _USERCOUN _USERFAX "
     "_USERMAIL _USERNAME _USERSTRE _USERTEL _USERURL _USERZIP _WINDVERS"},
    {waarde,
     "_ADDR _ADOP _AMOU _ANNO _ANNOAMOU _BAPT _BAPW _BAPWAMOU _BETAVERS _BIOL _BIRW _BIRWAMOU _BURI _BURITYPE "
     "_BURW _BURWAMOU _CALLTYPE _CHIL _CHILAMOU _CHILLESS _CHILTYPE _CIVI _CREM _D _DBASAMOU _DEAT _DERW _DERWAMOU "
     "_DIALEXP _DIV _DIVREG _DIVSPOK _E _EDUC _ESTA _EXCLPUBL _EXCLVERI _FACT _FACTAMOU _FATH _FATHAMOU _FEMA "
     "_FIRS _FOST _GENENUM _INFOON _INFOOFF _INQU _INQUBIRT _INQUCHIL _INQUDEAT _INQURELA _INQUVAR1 _INQUVAR2 "
     "_INQUVAR3 _INRELA _KINSDEGRCANO _KINSDEGRCIVI _LANG _LAST _LEGA _LEVL _LOST _M _MALE _MARC _MARL _MARR _MARW "
     "_MARWAMOU _MATAMOU _MENT _MHALL _MHALLC _MHALLP _MHALLR _MHMINC _MHRCRD _MHRCRDC _MHRCRDP _MHRCRDR _MHSMRT "
     "_MHSMRTC _MHSMRTP _MHSMRTR _MHSRCH _MHSRCHERR _MHVLAD _MISC _MOTH _MOTHAMOU _NORE _NUMB _OCCU _OTHE "
     "_PARETYPE _PERMCHCK _PHOTAMOU _PHOTHEIG _PHOTWIDT _PRED _PREFASCEASCE _PREFASCEDESC _PREFASCEREGI _PREFCHIL "
     "_PREFCODE _PREFDATA _PREFDAYNAME _PREFDEAT _PREFDEATAGE _PREFDESCBRAN _PREFDESCGENE _PREFDESCORDE "
     "_PREFDESCROMA _PREFDESCSUBN _PREFFACTADDR _PREFFACTEDUC _PREFFACTESTA _PREFFACTMENT _PREFFACTMISC "
     "_PREFFACTOCCU _PREFFACTPRED _PREFFACTPROM _PREFFACTRELI _PREFFACTSOCF _PREFFACTTITL _PREFFEMA _PREFFONTSIZE "
     "_PREFGEDCCHAR _PREFGEDCCHIL _PREFGEDCCODE _PREFGEDCEXT _PREFGEDCFACTADDR _PREFGEDCFACTEDUC _PREFGEDCFACTESTA "
     "_PREFGEDCFACTMENT _PREFGEDCFACTMISC _PREFGEDCFACTOCCU _PREFGEDCFACTPRED _PREFGEDCFACTPROM _PREFGEDCFACTRELI "
     "_PREFGEDCFACTSOCF _PREFGEDCFACTTITL _PREFGEDCNOTEBIRT _PREFGEDCNOTEDEAT _PREFGEDCNOTEPERM _PREFGEDCNOTEPERS "
     "_PREFGEDCNOTERELA _PREFGEDCPHOT _PREFGEDCPROT _PREFGEDCSOUR _PREFGEDCWITN _PREFGNDX _PREFGRAPWIDT _PREFINDX "
     "_PREFKINSDEGR _PREFMALE _PREFMONTNAME _PREFNGRASCEGENA _PREFNGRDESCGENA _PREFNOTEBIRT _PREFNOTEDEAT "
     "_PREFNOTEPERM _PREFNOTEPERS _PREFNOTERELA _PREFNUMB _PREFNUMBGENA _PREFPHOT _PREFPHOTHEIG _PREFPHOTPART "
     "_PREFPHOTWIDT _PREFPRIVBIRT _PREFPRIVDEAT _PREFPRIVEXCL _PREFPRIVFILT _PREFPRIVINDI _PREFPRIVNAME "
     "_PREFPRIVRELA _PREFPROT _PREFQUAY _PREFREPE _PREFSEX _PREFSOUR _PREFTEXTREPE _PREFWITN _PRIV _PROM _QUAY "
     "_REGI _RELA _RELAAMOU _RELACONT _RELALESS _RELATYPE _RELI _RERE _RERW _RERWAMOU _S _SCIE _SETAMOU _SETORDE "
     "_SETORDESORT _SEX _SEXUN _SOCF _STEP _STIL _TITL _TOGE _UNBU _UNRE _USAGON _USAGOFF _USES _VAROUT _W _WARNON "
     "_WARNOFF _WD _WITN _WITNAMOU _WITNTYPE _Y"},
    {datum,
     "_BAPTDATE _BIRRDATE _BIRTDATE _BURIDATE _CONTDATE _CREADATE _CREMDATE _CURRDATE _DEARDATE _DEATDATE _DIVDATE "
     "_FACTSTAR _FACTSTOP _MARCDATE _MARLDATE _MHCALLDATE _MHNEXTDATE _MODIDATE _RELASTAR _REREDATE _SETDATE "
     "_BIRTTIME _CREATIME _CURRTIME _DEATTIME _MHCALLTIME _MHNEXTTIME _MODITIME"},
    {keuze,
     "_ASCE _DESC _DESCBRAN _DESCGENE _DESCORDE _DESCROMA _DESCSUBN _DIALCHECK _DIALEDIT _DIALNEDI _DIALRADIO "
     "_FAMI _FAMIFILE _FAMITREE _GROUP _GROUPNAMES _MATNOPUB _PERS _PHOTNOPUB _SETDUPL _SORTCASE _SORTDATE "
     "_SORTNOCA _SORTNUM _SORTORDE _WITNBAPT _WITNBIRT _WITNBURI _WITNCIVI _WITNDEAT _WITNMARL _WITNREGI _WITNRELI"},
    {filter, "_ABBR _ASCECHIL _ASCEFATH _ASCEMOTH _FILL _LOWE _PATH _QUOT _ROMA _SPAC _SUBS _UPPE"},
    {blok, "_ANNOBEGI _BAPWBEGI _BEGI _BIRWBEGI _BURWBEGI _DERWBEGI _FACTBEGI _LOOPBEGI _MARWBEGI _RERWBEGI _SWAPBEGI "
           "_VARBEGI _WITNBEGI _WRITBEGI _CHILBEGI _FATHBEGI _FUNCBEGI _MATBEGI _MOTHBEGI _PHOTBEGI _RELABEGI _SETBEGI "
           "_ANNOEND _BAPWEND _BIRWEND _BRK _BURWEND _CHILEND _DERWEND _ELSE _END _FACTEND _FATHEND _FUNCEND _LOOPEND "
           "_MARWEND _MATEND _MOTHEND _PHOTEND _RELAEND _RERWEND _RETU _SETEND _SWAPEND _VAREND _WITNEND _WRITEND"},
    {opdracht,
     "_CLEAPATH _DIALADD _DIALCLR _DIALDEF _DIALDEL _DIALERR _DIALINFO _DIFFDATE _FILECOPY _FILECOPYBACK _PROGRESS "
     "_SETADD _SETCLR _SETDEF _SETDEL _SETFILL _SETIN _SETREVSORT _SETSORT _SETSPLICE _SETSUB _SETTRUNNEXT "
     "_SETTRUNPREV _VARABS _VARADD _VARAMOU _VARDEF _VARDEL _VARDIV _VAREXP _VARIN _VARINSE _VARMAX _VARMIN "
     "_VARMOD _VARMUL _VARSTRI _VARSUB"},
    {verouderd, "_ALLWAMOU _CHILSORT _FACTDES2 _FACTDES3 _FACTDES4 _GROU _HIDENOTE _LIST _LISTEND _METAEND _METAHOST "
                "_METAHOSTID _METAHOSTPW _METAINFO _OFF _ON _PERSBEGI _PERSBOLD _PERSCOLO _PERSEND _PERSITAL _PERSUNDE "
                "_PERSUSECOLO _PHOTPRIV _PRIVREAS _RECO _RELASORT _SJABBEGI _SJABEFOR _SJABFOR _SJABINC"},
};

// The tokens of the group `tekstwaarde` that take parameters.
constexpr QStringView parameterlijsten[] = {
    u"_AGE(datumtoken)", u"_ASCENUM(_MALE of _FEMA)", u"_DESCNUM(stijl, scheidingsteken)", u"_FILEMODE(soort, wijze)",
    u"_FILENAME(naam)",  u"_KINCODE(nummer, nummer)", u"_SETEXP(set, plaats, token)",      u"_TRAN(tekst)"};

// The double quote is not among them: one without a partner comes out as `tekst`, and
// `parameterhint` recognises an open text by that.
constexpr QStringView symbolen = u",;:.{}[]*/^%<>#?&()+-=|\\'";

// The word lists win, then comes a number, then a function of the template; what is left is
// `tekst`. Upper and lower case count as different.
Stijl stijlVanWoord(const QString& woord, const QSet<QString>& functies)
{
    // Filled at the first call and only read afterwards; a second thread that arrives meanwhile
    // waits for it.
    static const QHash<QString, Stijl> stijlen = [] {
        QHash<QString, Stijl> alle;
        // The check before the insert keeps the first group: `_METAEND` stands under `meta` and
        // `verouderd` and becomes `meta`.
        for (const auto& rij : groepen)
            for (const QString& trefwoord : trefwoorden(rij.groep))
                if (!alle.contains(trefwoord))
                    alle.insert(trefwoord, rij.groep);
        return alle;
    }();
    // Also serves as the number of characters to skip: `$1F` is read as 1F in base 16, `12` from
    // its start in base 10. A lone `$` or a value beyond 64 bits fails and is no number.
    const bool hexadecimaal = woord.startsWith(u'$');
    bool isGetal = false;
    std::ignore = QStringView(woord).mid(hexadecimaal).toULongLong(&isGetal, hexadecimaal ? 16 : 10);
    return stijlen.value(woord, isGetal ? getal : functies.contains(woord) ? functie : tekst);
}

// The piece with which `rest` begins.
Stuk eersteStuk(QStringView rest, Stand& stand, const QSet<QString>& functies)
{
    // Comments nest: `[# a [# b #] c #]` takes the depth through 1, 2, 1 and 0. A closing mark
    // counts only inside a comment, so the depth stays at zero or above.
    if (rest.startsWith(u"[#") || (stand.commentaardiepte > 0 && rest.startsWith(u"#]"))) {
        stand.commentaardiepte += rest.front() == u'[' ? 1 : -1;
        return {rest.first(2), commentaar};
    }
    // `rest` may not be empty here. A surrogate pair stays together, because the styler counts
    // UTF-8 bytes per piece and half a pair has no valid form.
    const QStringView teken = rest.first(rest.front().isHighSurrogate() && rest.size() > 1 ? 2 : 1);
    if (stand.commentaardiepte > 0)
        return {teken, commentaar};
    // Takes the remainder of the line without touching the depth, so a `[#` behind it opens
    // nothing.
    if (rest.startsWith(u":."))
        return {rest, commentaar};
    // In `"ab" c` the closing quote is found at 3, and the piece is the first 4 characters.
    // Without a closing quote on this line the words after the opening one are cut as usual.
    if (const qsizetype einde = teken == u"\"" ? rest.indexOf(u'"', 1) : -1; einde > 0)
        return {rest.first(einde + 1), aangehaald};

    const auto inWoord = [](QChar c) { return !c.isSurrogate() && ClsSjabloonTokens::isIdentifierteken(c.unicode()); };
    // A dollar may open a word, as in `$1F`. With an underscore behind it there is no such
    // exception, and `inWoord` judges the dollar like any other character.
    const bool metDollar = teken == u"$" && rest.size() > 1 && rest[1] != u'_';
    const QStringView woord(rest.begin(), std::find_if_not(rest.begin() + metDollar, rest.end(), inWoord));
    // One character still goes out as a piece, so the loops of the callers always move on.
    if (woord.isEmpty())
        return {teken, symbolen.contains(teken) ? symbool : tekst};
    // Just these three pairs count for folding. Words in comments and quoted texts have been
    // returned above, and an end without a beginning leaves the depth at 0.
    if (woord == u"_BEGI" || woord == u"_FUNCBEGI" || woord == u"_LOOPBEGI")
        ++stand.blokdiepte;
    else if (woord == u"_END" || woord == u"_FUNCEND" || woord == u"_LOOPEND")
        stand.blokdiepte = std::max(stand.blokdiepte - 1, 0);
    return {woord, stijlVanWoord(woord.toString(), functies)};
}
} // namespace

// The pieces are views into `regel`, so its text must outlive them.
std::vector<Stuk> deelRegelIn(QStringView regel, Stand& stand, const QSet<QString>& functies)
{
    std::vector<Stuk> stukken;
    while (!regel.isEmpty()) {
        const Stuk stuk = eersteStuk(regel, stand, functies);
        // Neighbours of one style become one piece. Stretching the view is enough, as both lie
        // side by side in the same line.
        if (!stukken.empty() && stukken.back().stijl == stuk.stijl)
            stukken.back().tekst = QStringView(stukken.back().tekst.begin(), stuk.tekst.end());
        else
            stukken.push_back(stuk);
        regel = regel.sliced(stuk.tekst.size());
    }
    return stukken;
}

// Includes a word that is coloured as an earlier group. A style without a row, such as `getal`,
// gives an empty list.
QStringList trefwoorden(Stijl groep)
{
    for (const auto& rij : groepen)
        if (rij.groep == groep)
            return QString::fromLatin1(rij.woorden).split(u' ');
    return {};
}

// Keeps a stack of the brackets still open at the cursor, each with the piece before it and the
// commas directly inside it. After `_SETEXP(a, _TRAN(b), ` the inner list is gone again and
// `_SETEXP` has two commas, so its third parameter is the current one.
std::optional<Parameterhint> parameterhint(QStringView regel)
{
    struct Lijst {
        QStringView token;
        int kommas = 0;
    };
    std::vector<Lijst> open;
    Stand stand;
    QStringView vorige;
    while (!regel.isEmpty()) {
        const Stuk stuk = eersteStuk(regel, stand, {});
        // The stack stays as it was at the quote: in `_TRAN("a, b` the comma belongs to the text
        // and does not count.
        if (stuk.stijl == tekst && stuk.tekst == u"\"") // the cursor stands in a text that is not closed yet
            break;
        // A bracket that follows no token goes on the stack as well; otherwise its commas would
        // count for the list around it and its `)` would close that list.
        if (stuk.stijl == symbool && stuk.tekst == u"(")
            open.push_back({vorige});
        else if (stuk.stijl == symbool && stuk.tekst == u")" && !open.empty())
            open.pop_back();
        else if (stuk.stijl == symbool && stuk.tekst == u"," && !open.empty())
            ++open.back().kommas;
        vorige = stuk.tekst;
        regel = regel.sliced(stuk.tekst.size());
    }
    if (open.empty())
        return {};
    // Only the innermost bracket decides, and the token must stand directly before it.
    for (const QStringView lijst : parameterlijsten) {
        const qsizetype haakje = lijst.indexOf(u'(');
        if (lijst.first(haakje) != open.back().token)
            continue;
        // Past the last parameter `value` gives an empty view, and the hint then comes without a
        // marked part.
        const QStringView parameter = lijst.sliced(haakje + 1).chopped(1).split(u", ").value(open.back().kommas);
        // The split gives views into `lijst`, so the pointers can be subtracted: `token` in the
        // list of `_SETEXP` runs from 21 up to 26.
        const qsizetype van = parameter.isEmpty() ? 0 : parameter.begin() - lijst.begin();
        return {{lijst.toString(), van, van + parameter.size()}};
    }
    return {};
}
} // namespace Sjabloonkleuring
