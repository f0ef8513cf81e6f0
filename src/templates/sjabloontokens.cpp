#include "sjabloontokens.h"
#include <algorithm>
#include <string_view>

namespace
{
struct Woord {
    const char* naam;
    int id;
};
struct Groep {
    int type;
    std::uint32_t vlaggen;
    int uitvoervorm;
    std::vector<Woord> woorden;
};

std::vector<Sjabloontoken> maakTabel()
{
    // clang-format off
    const std::vector<Groep> groepen = {
        {0, 0, 3, {{"", 0}, {"_METAINFO", 372}, {"_METAEND", 373}, {"_METAPATH", 374}, {"_METAWINDOW", 375},
         {"_METAHOST", 376}, {"_METAHOSTID", 377}, {"_METAHOSTPW", 378}, {"_METALINK", 379}, {"_SJABINC", 386},
         {"_METAPRIVATE", 389}, {"_ON", 402}, {"_OFF", 403}}},
        {0, 1, 3, {{"_RETU", 578}}},
        {1, 2, 3, {{"_AGE", 57}, {"_ASCENUM", 234}, {"_DESCNUM", 235}, {"_FILEMODE", 382}, {"_FILENAME", 383},
         {"_FILEPATH", 469}, {"_GEDCEXPPATH", 562}, {"_GEDCIMPPATH", 563}, {"_MHVLADTEXT", 523}, {"_MHRSLT",
         518}}},
        {1, 6, 0, {{"_LINK", 60}, {"_RELAINTE", 87}}},
        {1, 6, 3, {{"_CODEINTE", 179}, {"_CODE", 106}, {"_SURN", 3}, {"_NAMEPREF", 104}, {"_NAMEFIRS", 105},
         {"_NAMENICK", 96}, {"_NAMESORT", 471}, {"_NAME", 68}, {"_NOTE", 69}, {"_NOTESECRET", 546},
         {"_BIRTPLAC", 38}, {"_BIRTNOTE", 70}, {"_BIRTNOTESECRET", 547}, {"_BIRTLENG", 37}, {"_BIRTWEIG", 36},
         {"_BIRTSOUR", 34}, {"_BIRRSOUR", 1}, {"_BAPTPLAC", 18}, {"_BAPTSOUR", 16}, {"_DEATPLAC", 77},
         {"_DEATNOTE", 72}, {"_DEATNOTESECRET", 549}, {"_DEATCAUS", 76}, {"_DEATSOUR", 74}, {"_DEARSOUR", 115},
         {"_CREMPLAC", 13}, {"_BURIPLAC", 10}, {"_CREMSOUR", 11}, {"_BURISOUR", 8}, {"_RELAPLAC", 93},
         {"_RELASOUR", 273}, {"_RELANOTE", 71}, {"_RELANOTESECRET", 548}, {"_REREPLAC", 290}, {"_MARLPLAC",
         275}, {"_RERESOUR", 292}, {"_MARLSOUR", 276}, {"_CONTPLAC", 297}, {"_MARCPLAC", 132}, {"_CONTSOUR",
         298}, {"_MARCSOUR", 133}, {"_CODIPLAC", 303}, {"_OTDIPLAC", 307}, {"_REDIPLAC", 296}, {"_DIVPLAC",
         284}, {"_CODISOUR", 302}, {"_OTDISOUR", 306}, {"_REDISOUR", 294}, {"_DIVSOUR", 280}, {"_CODIREAS",
         301}, {"_OTDIREAS", 305}, {"_REDIREAS", 295}, {"_DIVREAS", 279}, {"_FACTSOUR", 143}, {"_FACTDES1",
         160}, {"_FACTREMA", 144}, {"_FACTNOTE", 144}, {"_FACTNOTESECRET", 550}, {"_FACTSTRE", 145},
         {"_FACTSTRESORT", 598}, {"_FACTZIP", 146}, {"_FACTCITY", 147}, {"_FACTCITYSORT", 597}, {"_FACTCOUN",
         148}, {"_FACTOCCU", 150}, {"_FACTRELI", 151}, {"_FACTTITL", 152}, {"_FACTPROM", 153}, {"_FACTPRED",
         154}, {"_FACTMENT", 155}, {"_FACTEDUC", 156}, {"_FACTSOCF", 157}, {"_FACTESTA", 158}, {"_FACTCAT",
         159}, {"_PHOT", 20}, {"_PHOTNOCY", 525}, {"_PHOTASISNOCY", 536}, {"_PHOTTITL", 21}, {"_PHOTFOLDER",
         535}, {"_MAT", 537}, {"_MATNOCY", 538}, {"_MATASISNOCY", 539}, {"_MATTITL", 540}, {"_MATFOLDER", 543},
         {"_SETSTRI", 207}, {"_ANNONAME", 313}, {"_ANNONOTE", 314}, {"_INQUVAR1CAT", 259}, {"_INQUVAR2CAT",
         260}, {"_INQUVAR3CAT", 261}, {"_PERMNOTE", 263}, {"_PERMNOTESECRET", 551}, {"_PREFPRIVINDITEXT", 497},
         {"_PREFFONT", 339}, {"_PREFCERTAIN", 530}, {"_PREFPROBABLY", 531}, {"_PREFDOUBTFULL", 532},
         {"_PREFUNRELIABLE", 533}, {"_PREFDEATTEXT", 344}, {"_PREFCOLOMALE", 476}, {"_PREFCOLOFEMA", 477},
         {"_PREFCOLOUNKN", 478}, {"_CURRVERS", 349}, {"_WINDVERS", 560}, {"_USERNAME", 358}, {"_USERSTRE", 359},
         {"_USERZIP", 360}, {"_USERCITY", 361}, {"_USERAREA", 362}, {"_USERCOUN", 363}, {"_USERTEL", 364},
         {"_USERFAX", 365}, {"_USERMAIL", 366}, {"_USERURL", 367}, {"_DBASNAME", 350}, {"_DBASPATH", 351},
         {"_SJABNAME", 352}, {"_SJABPATH", 353}, {"_MATPATH", 553}, {"_KWISTEL1PATH", 554}, {"_KWISTEL2PATH",
         555}, {"_KWISTEL3PATH", 556}, {"_KWISTEL4PATH", 557}, {"_PLUGPATH", 524}}},
        {1, 8, 3, {{"_TRAN", 368}}},
        {1, 9, 3, {{"_KINCODE", 444}}},
        {1, 10, 3, {{"_SETEXP", 203}}},
        {2, 2, 0, {{"_SEX", 46}, {"_GENENUM", 236}, {"_PRIV", 84}, {"_PREFPROT", 85}, {"_WITN", 40},
         {"_WITNAMOU", 41}, {"_WITNTYPE", 43}, {"_CHILLESS", 61}, {"_RELALESS", 62}, {"_STIL", 107}, {"_BIRW",
         265}, {"_BIRWAMOU", 266}, {"_BAPT", 15}, {"_BAPW", 267}, {"_BAPWAMOU", 268}, {"_DEAT", 73}, {"_DERW",
         269}, {"_DERWAMOU", 270}, {"_BURITYPE", 6}, {"_CREM", 14}, {"_BURI", 7}, {"_BURW", 271}, {"_BURWAMOU",
         272}, {"_SCIE", 112}, {"_LOST", 113}, {"_UNBU", 468}, {"_RELATYPE", 95}, {"_RELA", 86}, {"_RELAAMOU",
         88}, {"_INRELA", 483}, {"_RERE", 289}, {"_MARL", 130}, {"_RERW", 285}, {"_RERWAMOU", 286}, {"_MARW",
         287}, {"_MARWAMOU", 288}, {"_MARC", 277}, {"_RELACONT", 134}, {"_DIV", 278}, {"_DIVSPOK", 281},
         {"_DIVREG", 282}, {"_CHIL", 49}, {"_CHILAMOU", 50}, {"_FATH", 100}, {"_FATHAMOU", 101}, {"_MOTH", 64},
         {"_MOTHAMOU", 65}, {"_CHILTYPE", 53}, {"_PARETYPE", 54}, {"_FACT", 164}, {"_FACTAMOU", 149},
         {"_FACTDES2", 161}, {"_FACTDES3", 162}, {"_FACTDES4", 163}, {"_PHOTAMOU", 22}, {"_PHOTHEIG", 23},
         {"_PHOTWIDT", 24}, {"_PHOTEVNT", 593}, {"_MATAMOU", 541}, {"_ANNO", 309}, {"_ANNOAMOU", 310}, {"_LEVL",
         233}, {"_LANG", 369}, {"_WWWCNCT", 594}, {"_INQU", 251}, {"_INQUBIRT", 252}, {"_INQURELA", 253},
         {"_INQUCHIL", 254}, {"_INQUDEAT", 255}, {"_INQUVAR1", 256}, {"_INQUVAR2", 257}, {"_INQUVAR3", 258},
         {"_EXCLPUBL", 491}, {"_PERMCHCK", 262}, {"_EXCLVERI", 458}, {"_MHVLAD", 503}, {"_MHSRCH", 499},
         {"_MHSRCHERR", 500}, {"_MHALL", 504}, {"_MHALLP", 505}, {"_MHALLC", 506}, {"_MHALLR", 507}, {"_MHSMRT",
         508}, {"_MHSMRTP", 509}, {"_MHSMRTC", 510}, {"_MHSMRTR", 511}, {"_MHRCRD", 512}, {"_MHRCRDP", 513},
         {"_MHRCRDC", 514}, {"_MHRCRDR", 515}, {"_MHMINC", 516}, {"_NUMB", 182}, {"_QUAY", 129}, {"_LAST", 55},
         {"_FIRS", 92}, {"_AMOU", 308}, {"_PRIVFILT", 370}, {"_PREFPRIVFILT", 370}, {"_PREFPRIVBIRT", 492},
         {"_PREFPRIVRELA", 493}, {"_PREFPRIVDEAT", 494}, {"_PREFPRIVEXCL", 495}, {"_PREFPRIVINDI", 496},
         {"_PREFPRIVNAME", 498}, {"_PREFMALE", 315}, {"_PREFFEMA", 316}, {"_PREFDESCROMA", 319},
         {"_PREFDESCORDE", 318}, {"_PREFDESCSUBN", 317}, {"_PREFDESCGENE", 320}, {"_PREFASCEASCE", 414},
         {"_PREFASCEDESC", 415}, {"_PREFDESCBRAN", 321}, {"_PREFLISTAGE", 595}, {"_PREFNOTEPERS", 322},
         {"_PREFNOTEBIRT", 323}, {"_PREFNOTERELA", 324}, {"_PREFNOTEDEAT", 325}, {"_PREFNOTEPERM", 406},
         {"_PREFFACTADDR", 326}, {"_PREFFACTRELI", 327}, {"_PREFFACTOCCU", 328}, {"_PREFFACTMISC", 329},
         {"_PREFFACTSOCF", 407}, {"_PREFFACTTITL", 408}, {"_PREFFACTPROM", 409}, {"_PREFFACTPRED", 410},
         {"_PREFFACTEDUC", 411}, {"_PREFFACTESTA", 412}, {"_PREFFACTMENT", 413}, {"_PREFWITN", 330},
         {"_PREFSOUR", 331}, {"_PREFCHIL", 332}, {"_PREFCODE", 333}, {"_PREFPHOT", 334}, {"_PREFPHOTPART", 416},
         {"_PREFINDX", 335}, {"_PREFNUMBGENA", 336}, {"_PREFDAYNAME", 337}, {"_PREFMONTNAME", 338},
         {"_PREFFONTSIZE", 340}, {"_PREFPHOTHEIG", 341}, {"_PREFPHOTWIDT", 345}, {"_PREFQUAY", 346},
         {"_PREFDEAT", 342}, {"_PREFDEATAGE", 343}, {"_PREFKINSDEGR", 419}, {"_PREFASCEREGI", 479},
         {"_PREFREPE", 480}, {"_PREFNUMB", 481}, {"_PREFSEX", 482}, {"_PREFGNDX", 484}, {"_PREFDATA", 486},
         {"_PREFTEXTREPE", 489}, {"_PREFNGRDESCGENA", 473}, {"_PREFNGRASCEGENA", 474}, {"_PREFGRAPWIDT", 475},
         {"_PREFGEDCFACTADDR", 420}, {"_PREFGEDCFACTOCCU", 421}, {"_PREFGEDCFACTSOCF", 422},
         {"_PREFGEDCFACTESTA", 423}, {"_PREFGEDCFACTPROM", 424}, {"_PREFGEDCFACTEDUC", 425},
         {"_PREFGEDCFACTPRED", 426}, {"_PREFGEDCFACTRELI", 427}, {"_PREFGEDCFACTTITL", 428},
         {"_PREFGEDCFACTMENT", 429}, {"_PREFGEDCFACTMISC", 430}, {"_PREFGEDCPROT", 431}, {"_PREFGEDCSOUR", 432},
         {"_PREFGEDCCODE", 433}, {"_PREFGEDCWITN", 434}, {"_PREFGEDCCHIL", 435}, {"_PREFGEDCPHOT", 436},
         {"_PREFGEDCNOTEPERM", 437}, {"_PREFGEDCNOTEBIRT", 438}, {"_PREFGEDCNOTEDEAT", 439},
         {"_PREFGEDCNOTEPERS", 440}, {"_PREFGEDCNOTERELA", 441}, {"_PREFGEDCEXT", 442}, {"_PREFGEDCCHAR", 443},
         {"_E", 399}, {"_S", 400}, {"_D", 394}, {"_WD", 395}, {"_W", 396}, {"_M", 397}, {"_Y", 398},
         {"_BETAVERS", 485}, {"_DBASAMOU", 526}, {"_CALLTYPE", 393}}},
        {2, 2, 3, {{"_HIDENOTE", 264}}},
        {2, 5, 0, {{"_BIRR", 589}, {"_BIRT", 590}, {"_DEAR", 591}}},
        {2, 8, 0, {{"_DIALEXP", 218}, {"_FORMEXP", 568}, {"_UNICODE", 577}}},
        {2, 10, 0, {{"_KINSDEGRCIVI", 445}, {"_KINSDEGRCANO", 446}, {"_VAREXIS", 572}, {"_VAROUT", 453},
         {"_SETAMOU", 204}, {"_SETEXIS", 571}, {"_SETORDE", 213}, {"_SETORDESORT", 552}, {"_USES", 371}}},
        {2, 34, 0, {{"_FEMA", 63}, {"_MALE", 79}, {"_SEXUN", 490}, {"_MARR", 123}, {"_REGI", 124}, {"_TOGE",
         125}, {"_OTHE", 126}, {"_UNRE", 127}, {"_NORE", 128}, {"_CIVI", 167}, {"_ADOP", 120}, {"_FOST", 121},
         {"_BIOL", 122}, {"_STEP", 417}, {"_LEGA", 418}, {"_OCCU", 165}, {"_RELI", 166}, {"_ADDR", 168},
         {"_TITL", 169}, {"_PROM", 170}, {"_PRED", 171}, {"_EDUC", 172}, {"_SOCF", 173}, {"_ESTA", 174},
         {"_MENT", 175}, {"_MISC", 176}}},
        {3, 2, 1, {{"_BIRTDATE", 35}, {"_BIRRDATE", 2}, {"_BAPTDATE", 17}, {"_DEATDATE", 75}, {"_DEARDATE",
         114}, {"_CREMDATE", 12}, {"_BURIDATE", 9}, {"_RELASTAR", 89}, {"_REREDATE", 291}, {"_MARLDATE", 274},
         {"_MARCDATE", 131}, {"_RELACDAT", 299}, {"_CONTDATE", 299}, {"_CODIDATE", 300}, {"_OTDIDATE", 304},
         {"_REDIDATE", 293}, {"_DIVDATE", 283}, {"_RELADIV", 283}, {"_FACTSTAR", 141}, {"_FACTSTOP", 142},
         {"_SETDATE", 208}, {"_MHCALLDATE", 519}, {"_MHNEXTDATE", 521}, {"_CURRDATE", 347}, {"_MODIDATE", 356},
         {"_CREADATE", 354}}},
        {4, 2, 2, {{"_BIRTTIME", 39}}},
        {4, 2, 5, {{"_MHCALLTIME", 520}, {"_MHNEXTTIME", 522}}},
        {4, 6, 2, {{"_DEATTIME", 78}, {"_MODITIME", 357}, {"_CREATIME", 355}}},
        {4, 6, 4, {{"_CURRTIME", 348}}},
        {5, 5, 0, {{"_DISP", 592}}},
        {5, 33, 0, {{"_WITNBIRT", 27}, {"_WITNBAPT", 28}, {"_WITNCIVI", 29}, {"_WITNRELI", 30}, {"_WITNREGI",
         31}, {"_WITNDEAT", 32}, {"_WITNBURI", 33}, {"_WITNMARL", 487}}},
        {5, 33, 3, {{"_DESCSUBN", 240}, {"_DESCORDE", 241}, {"_DESCROMA", 242}, {"_PHOTNOPUB", 534},
         {"_MATNOPUB", 542}, {"_DESCGENE", 243}, {"_DESCBRAN", 244}, {"_SORTORDE", 245}, {"_SORTCASE", 246},
         {"_SORTNOCA", 247}, {"_SORTNUM", 248}, {"_SORTDATE", 249}, {"_SORTTIME", 250}, {"_SETDUPL", 200},
         {"_DIALRADIO", 221}, {"_DIALCHECK", 222}, {"_DIALEDIT", 223}, {"_DIALNEDI", 224}, {"_DIALMEMO", 573},
         {"_DIALIMG", 574}, {"_DIALCOLOR", 575}, {"_DIALMULTEDIT", 576}, {"_ASCE", 56}, {"_DESC", 45}, {"_PERS",
         81}, {"_FAMIFILE", 98}, {"_FAMITREE", 99}, {"_FAMI", 80}, {"_GROUP", 528}, {"_GROUPNAMES", 529}}},
        {6, 33, 3, {{"_QUOT", 186}, {"_UPPE", 187}, {"_LOWE", 191}, {"_SPAC", 192}, {"_FILL", 193}, {"_PATH",
         194}, {"_ABBR", 188}, {"_SUBS", 189}, {"_ROMA", 190}, {"_ASCECHIL", 237}, {"_ASCEMOTH", 239},
         {"_ASCEFATH", 238}}},
        {7, 1, 3, {{"_WITNBEGI", 42}, {"_MARWBEGI", 137}, {"_FACTBEGI", 139}}},
        {7, 5, 0, {{"_BIRWBEGI", 108}, {"_BAPWBEGI", 110}, {"_DERWBEGI", 116}, {"_BURWBEGI", 118}, {"_ANNOBEGI",
         311}}},
        {7, 5, 3, {{"_RERWBEGI", 135}, {"_PERSBEGI", 82}, {"_SWAPBEGI", 225}, {"[&", 227}, {"[:", 229}, {"[?",
         231}, {"_WRITBEGI", 391}, {"_LOOPBEGI", 183}, {"_BEGI", 5}}},
        {8, 1, 3, {{"_RELABEGI", 90}, {"_CHILBEGI", 51}, {"_FATHBEGI", 102}, {"_MOTHBEGI", 66}, {"_PHOTBEGI",
         177}, {"_MATBEGI", 544}}},
        {8, 9, 3, {{"_SETBEGI", 201}, {"_FUNCBEGI", 180}}},
        {9, 5, 3, {{"_BRK", 185}}},
        {9, 20, 3, {{"&]", 228}, {":]", 230}, {"?]", 232}}},
        {9, 21, 3, {{"_WITNEND", 44}, {"_BIRWEND", 109}, {"_BAPWEND", 111}, {"_DERWEND", 117}, {"_BURWEND",
         119}, {"_RELAEND", 91}, {"_RERWEND", 136}, {"_MARWEND", 138}, {"_CHILEND", 52}, {"_FATHEND", 103},
         {"_MOTHEND", 67}, {"_FACTEND", 140}, {"_PHOTEND", 178}, {"_MATEND", 545}, {"_SETEND", 202},
         {"_PERSEND", 83}, {"_ANNOEND", 312}, {"_LISTEND", 59}, {"_RECOEND", 48}, {"_SJABEFOR", 388},
         {"_FUNCEND", 181}, {"_SWAPEND", 226}, {"_WRITEND", 392}, {"_LOOPEND", 184}, {"_ELSE", 4}, {"_END",
         19}}},
        {10, 1, 3, {{"_CLEAPATH", 583}, {"_DELEPATH", 586}, {"_PROGRESS", 390}}},
        {10, 5, 3, {{"_VARCLRALL", 585}, {"_SETCLRALL", 584}, {"_INFOOFF", 579}, {"_INFOON", 580}, {"_WARNOFF",
         581}, {"_WARNON", 582}}},
        {10, 8, 3, {{"_DIFFDATE", 401}}},
        {10, 9, 3, {{"_VARDEF", 447}, {"_VARDEL", 455}, {"_VARADD", 448}, {"_VARSUB", 449}, {"_VARMUL", 450},
         {"_VARDIV", 451}, {"_VARMOD", 452}, {"_VARMAX", 457}, {"_VARMIN", 456}, {"_VARABS", 472}, {"_VARIN",
         454}, {"_SETDEF", 195}, {"_SETADD", 197}, {"_SETSUB", 198}, {"_SETDEL", 196}, {"_SETCLR", 199},
         {"_SETTRUNNEXT", 210}, {"_SETTRUNPREV", 209}, {"_SETFILL", 211}, {"_SETSPLICE", 212}, {"_SETSORT",
         205}, {"_SETREVSORT", 206}, {"_SETIN", 587}, {"_SETSIZE", 588}, {"_DIALDEF", 215}, {"_DIALERR", 216},
         {"_DIALINFO", 488}, {"_DIALADD", 217}, {"_DIALDEL", 220}, {"_DIALCLR", 219}, {"_FORMDEF", 564},
         {"_FORMTAB", 565}, {"_FORMBOX", 566}, {"_FORMITEM", 567}, {"_FORMCLR", 569}, {"_FORMDEL", 570},
         {"_FILECOPY", 384}, {"_FILECOPYBACK", 385}}},
        {11, 0, 3, {{"_SJABBEGI", 380}, {"_SJABEND", 381}}},
        {11, 9, 3, {{"_LIST", 58}, {"_RECO", 47}, {"_SORT", 97}}},
        {12, 0, 3, {{"_SJABFOR", 387}}},
        {99, 0, 3, {{"_PERSBOLD", 459}, {"_PERSITAL", 460}, {"_PERSUNDE", 461}, {"_PERSCOLO", 462},
         {"_PERSUSECOLO", 558}, {"_PRIVREAS", 463}, {"_CHILSORT", 464}, {"_RELASORT", 465}, {"_GROU", 466},
         {"_PHOTPRIV", 467}, {"_ALLWAMOU", 470}}},
    };
    // clang-format on
    std::vector<Sjabloontoken> tokens;
    for (const Groep& groep : groepen)
        for (const Woord& woord : groep.woorden)
            tokens.push_back({woord.naam, woord.id, groep.type, groep.vlaggen, groep.uitvoervorm});
    std::sort(tokens.begin(), tokens.end(), [](const Sjabloontoken& a, const Sjabloontoken& b) {
        return std::string_view(a.naam) < std::string_view(b.naam);
    });
    return tokens;
}

const Sjabloontoken* zoek(QStringView naam)
{
    const auto& tokens = ClsSjabloonTokens::tabel();
    const auto plaats =
        std::lower_bound(tokens.begin(), tokens.end(), naam, [](const Sjabloontoken& token, QStringView gezocht) {
            return QLatin1String(token.naam) < gezocht;
        });
    return plaats != tokens.end() && QLatin1String(plaats->naam) == naam ? &*plaats : nullptr;
}
} // namespace

const std::vector<Sjabloontoken>& ClsSjabloonTokens::tabel()
{
    static const std::vector<Sjabloontoken> tokens = maakTabel();
    return tokens;
}

int ClsSjabloonTokens::zoekToken(QStringView naam)
{
    const Sjabloontoken* token = zoek(naam);
    if (!token && !naam.isEmpty())
        token = zoek(naam.chopped(1));
    return token ? token->id : 0;
}
