/*
 * Runs whole templates against a family tree with a circle in it and checks what must hold for the
 * language at large: words have handlers, circular ancestry comes to an end, and damaged templates
 * leave other files alone. The examples in voorbeelden first run unchanged; muteer then breaks
 * them with a seeded generator and draaiEven runs each result under a time limit. bestandenBuiten
 * lists the test folder before the runs and after each damaged one, and the two lists must be
 * equal.
 */
#include "hulp/sjabloonproef.h"
#include "settings/nsInstellingen.h"
#include "settings/nsKwistelFolder.h"
#include "templates/interpreter/tokenaanroep.h"
#include <QDirIterator>
#include <QRegularExpression>
#include <future>
#include <random>
#include <set>

using namespace Qt::StringLiterals;

namespace
{
// A family in which Jan is his own grandfather.
struct Familie : Sjabloonproef {
    // The links start to piet and piet to start, both ktKind, close the circle, so a walk along
    // the children or the parents comes back to where it began. The "../" in Piet's surname brings
    // path steps into text that a template can use as a file name, as the first example does with
    // _FILENAME("_SURN").
    Familie()
    {
        start = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1900);
        const auto els = boom.persoon(u"Els"_s, u"Vos"_s, 0, 1902),
                   piet = boom.persoon(u"Piet"_s, u"../Berg"_s, 1, 2010);
        // The first record is written out in full because the braced ones after it give the loop
        // no type to deduce.
        for (ClsKoppelingRecord koppeling : {ClsKoppelingRecord(start, els, ktPartner, 1),
                                             {start, piet, ktKind, 1},
                                             {els, piet, ktKind, 1},
                                             {piet, start, ktKind},
                                             {start, els, ktGetuigeGeboorte}})
            boom->voegKoppelingToe(koppeling);
    }

    // Stops a run that goes on for long, as a user would.
    void draaiEven(const QString& sjabloon)
    {
        // Fulfilled when the run is over, so that the waiting thread need not sit out its full
        // time.
        std::promise<void> klaar;
        // Declared after klaar, so it is destroyed and joined first, while the promise still
        // exists.
        std::jthread knop;
        // Draai calls this hook with the new RapportLoop before the template starts. A promise
        // gives out its future once, so the hook may run once per call of draaiEven.
        vooraf = [&](RapportLoop& nieuw) {
            knop = std::jthread([&nieuw, einde = klaar.get_future()] {
                // A timeout means the template is still running after 100 ms; the flag then asks
                // the loop to stop. If klaar was fulfilled earlier, the thread ends without
                // touching nieuw.
                if (einde.wait_for(std::chrono::milliseconds(100)) == std::future_status::timeout)
                    nieuw.rapportAfbreken = true;
            });
        };
        draai(sjabloon);
        klaar.set_value();
        // The hook refers to local variables of this function, so it must be gone before they are;
        // a later plain draai would otherwise call it.
        vooraf = {};
    }
};

// The callers replace UITVOER/ by the real output folder before a run. The names S, K, D, E, Op
// and Kies come back in the list lastig, so that a mutation often hits a set, dialog or function
// that exists.
const QStringList voorbeelden = {
    uR"([?_FILEMODE("html","overwrite")_FILENAME(_METALINK)_SETDEF("S")_SETFILL("S",_FAMIFILE)?]
_SETSORT("S",_BIRTDATE,1,_SURN)_SETBEGI("S")_FILENAME("_SURN")_WRITBEGI<a href="_LINK">_NAMENICK|_NAME _SURN._UPPE</a>
_BIRTDATE("D MMMM YYYY")[& te _BIRTPLAC&] _SEX("v;m;?") _RELABEGI _SURN _CHILBEGI _NAME._SUBS(1,2) _SWAPBEGI _AGE _SWAPEND
_CHILEND _RELAEND _WRITEND _SETEND _SETEXP("S",0,_SURN))"_s,
    uR"(_FUNCBEGI(Op,k)_VARADD(n,k,1)[?k<3?]?_BEGI _FATHBEGI _NUMB Op(9) _FATHEND _ELSE _RETU("x") _END _FUNCEND
_FUNCBEGI(Kies)_MALE _FUNCEND _VARDEF(n,2) Op(1) _SETDEF("K")_SETFILL("K",_ASCE,Kies)_SETBEGI("K")_ASCENUM._ASCEFATH _SETEND
_SETFILL("K",_DESC)_SETBEGI("K")_DESCNUM(_DESCROMA,"-")_GENENUM._ROMA._FILL("0",4) _SETSUB("K") _SETEND _SETTRUNPREV("K")
_LOOPBEGI _VARSUB(n,1)[?_VAROUT(n)<0?]?_BEGI _BRK _END _LOOPEND _KINCODE("1","3") _FACTBEGI _FACTOCCU _FACTEND)"_s,
    uR"(_USES("hulp")_METAPATH("Site","g")_FILECOPY("stijl.css","css/stijl.css")_FILEMODE("txt","append")_FILENAME("a")
_WRITBEGI _TRAN("_SURN") _PHOTBEGI _PHOT _PHOTEND _WITNBEGI _WITNTYPE _WITNEND _WRITEND
_CLEAPATH("UITVOER/Site/css")_DELEPATH("UITVOER/Site")_METAPRIVATE("levend","2")_PROGRESS(20)_PROGRESS _UNICODE(65))"_s,
    uR"(_DIALDEF("D",_DIALEDIT,"t")_DIALADD("D","a","b")_DIALEXP("D",1)_FORMDEF("F")_FORMTAB("F","a",1,1)
_FORMBOX("F",1,1,1,_DIALNEDI)_FORMITEM("F",1,1,1,"a",3)_FORMEXP("F",1,1,1,1)_SETCLR("D")_FORMDEL("F")_DIALDEL("D")
_SETDEF("E",_SETDUPL,"a",2)_SETADD("E","b",_BIRTDATE)_SETIN("E",1,"z")_SETBEGI("E")_SETSTRI _SETDATE _SETEND
_SETFILL("E","aa;bb",0,3,";")_SETORDE("E","aa")_SETCLR("E")_SETSIZE("E",3,"x")_BIRTDATE([:_DIFFDATE(_CURRDATE)_Y:]))"_s};

// Replaces, drops, doubles and inserts a few pieces of an example.
QString muteer(std::mt19937& toeval)
{
    // Cuts text into quoted strings, words, bracket pairs such as [& and ?], and single
    // characters. The quoted string comes first in the pattern, so _FILENAME("a") gives four
    // pieces with "a" whole. The dot also matches line ends, so the pieces joined unchanged give
    // back the exact example.
    static const QRegularExpression stuk(uR"("[^"]*"|\w+|\[[&:?]|[&:?]\]|.)"_s,
                                         QRegularExpression::DotMatchesEverythingOption);
    // Values at the edge of what a parameter takes: extreme numbers, empty text, paths that climb
    // out of a folder, names used in the examples, loose punctuation and a null character.
    static const QStringList lastig = {u"0"_s,
                                       u"-1"_s,
                                       u"-2147483648"_s,
                                       u"99999"_s,
                                       u"\"\""_s,
                                       u"\"..\""_s,
                                       u"\"../../buiten\""_s,
                                       u"\"..\\..\\buiten\""_s,
                                       u"\"BUITEN\""_s,
                                       u"\"BUITEN/kostbaar.css\""_s,
                                       u"\"UITVOER/../../buiten\""_s,
                                       u"\"_SJABPATH\""_s,
                                       u"\"S\""_s,
                                       u"\"K\""_s,
                                       u"\"D\""_s,
                                       u"\"E\""_s,
                                       u"Op"_s,
                                       u"Kies"_s,
                                       u"|"_s,
                                       u"?"_s,
                                       u"."_s,
                                       u","_s,
                                       u"("_s,
                                       u")"_s,
                                       u"\""_s,
                                       u"[#"_s,
                                       QString(QChar(0))};
    // Returns a copy, so a piece can be inserted into the list it was picked from. The list may
    // not be empty, because its size is the divisor.
    const auto kies = [&](const auto& lijst) { return lijst[toeval() % std::size_t(lijst.size())]; };
    QStringList stukken;
    for (const auto& treffer : stuk.globalMatch(kies(voorbeelden)))
        stukken << treffer.captured();
    // One to five changes. Each removes at most one piece and the examples have far more than
    // five, so stukken keeps a size that can be divided by.
    for (auto keer = 1 + toeval() % 5; keer > 0; --keer) {
        const qsizetype plaats = qsizetype(toeval() % std::size_t(stukken.size()));
        // The space in front keeps the word from growing onto the piece before it.
        const QString woord = u' ' + kies(ClsSjabloonTokens::tabel()).naam;
        switch (toeval() % 6) {
        case 0:
            stukken.removeAt(plaats);
            break;
        case 1:
            stukken.insert(plaats, kies(stukken));
            break;
        case 2:
            stukken[plaats] = woord;
            break;
        case 3:
            stukken.insert(plaats, woord + u'(' + kies(lastig) + u',' + kies(stukken) + u')');
            break;
        // Takes the draws 4 and 5, so a third of the changes on average put in an awkward value.
        default:
            stukken[plaats] = kies(lastig);
        }
    }
    return stukken.join(QString());
}

// Every file outside the folders that a template may write in, with its size.
QStringList bestandenBuiten(const QStringList& vrij)
{
    // A file that appears, disappears or changes size alters the list.
    QStringList lijst;
    for (QDirIterator i(testmap(), QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); i.hasNext();) {
        const QString pad = i.next();
        // This compares the beginning of the path as text, so a folder given without a closing
        // slash also leaves out neighbours whose names begin the same.
        if (std::none_of(vrij.begin(), vrij.end(), [&](const QString& map) { return pad.startsWith(map); }))
            lijst << pad + u' ' + QString::number(i.fileInfo().size());
    }
    // QDirIterator promises no order, and the lists are compared as a whole.
    lijst.sort();
    return lijst;
}
} // namespace

TEST(HeleTaal, ElkWoordHeeftEenHandlerOfGeenEigenBetekenis)
{
    // These only mean something as the parameter of another token; the last two mean nothing at all.
    const std::set<int> zonderBetekenis = {tkDIALEDIT, tkDIALMEMO, tkDIALIMG, tkDIALCOLOR, tkDIALMULTEDIT,
                                           tkBIRR,     tkBIRT,     tkDEAR,    tkPHOTEVNT,  tkSJABEND};
    // Gathers the names, so that one failure shows all words without a handler.
    QStringList zonder;
    for (const ClsSjabloonIdentifier& woord : ClsSjabloonTokens::tabel())
        if (woord.id != tkGeen && !woord.heeft(tvEindeBlok) && !zonderBetekenis.contains(woord.id) &&
            !Tokenhandlers::alle().zoek(woord.id))
            zonder << woord.naam;
    EXPECT_EQ(zonder.join(u' '), QString());
}

TEST(HeleTaal, WieZijnEigenVoorouderIsHoudtGeenRapportVast)
{
    Familie proef;
    // The tree holds three persons. The template prints "!" if the filled set has fewer than four
    // elements, so a walk that kept adding the same people would fail here.
    for (const QString& bereik : {u"_ASCE"_s, u"_DESC"_s, u"_FAMITREE"_s}) {
        EXPECT_EQ(proef.draai(uR"(_SETDEF("K")_SETFILL("K",%1)[?_SETAMOU("K")<4?]?_BEGI!_END)"_s.arg(bereik)), u"!"_s);
        proef.draai(uR"(_METAPRIVATE("levend","2")_SETDEF("K")_SETFILL("K",%1))"_s.arg(bereik));
        EXPECT_EQ(proef.status(), rsKlaar);
    }
    // Jan's father is Piet and Piet's father is Jan, so Op keeps calling itself and must run into
    // the depth limit.
    EXPECT_TRUE(proef.draai(u"Op _FUNCBEGI(Op)_FATHBEGI Op _FATHEND _FUNCEND"_s).contains(u"te diep genest"_s));
}

// KWISTEL_MUTATIES asks for more than the usual few, for a long run under the sanitizers.
TEST(HeleTaal, VerminkteSjablonenDoenGeenKwaad)
{
    Familie proef;
    // The examples name hulp and stijl.css, so both must exist for them to run to the end. The
    // file kostbaar.css stands outside the writable folders, as something to lose.
    proef.schrijf(u"hulp.ksjl"_s, u"_FUNCBEGI(Hulp)_SURN _FUNCEND"_s);
    proef.schrijf(u"stijl.css"_s, u"p {}"_s);
    proef.schrijf(u"../buiten/kostbaar.css"_s, u"blijft"_s);
    const QString uitvoer = NsKwistelFolder::geefRapportuitvoerFolder();
    // _FILECOPYBACK writes beside the template, and _METAPATH may name the folder for GEDCOM files.
    const QStringList vrij = {uitvoer, proef.sjabloonmap, NsKwistelFolder::geefGedcomExportFolder()};
    const QStringList vooraf = bestandenBuiten(vrij);

    // Each example must be sound by itself, or its mutations would mostly test templates that are
    // refused anyway. The loop takes a copy, since replace changes the text in place.
    for (QString sjabloon : voorbeelden) {
        proef.draai(sjabloon.replace(u"UITVOER/"_s, uitvoer));
        ASSERT_EQ(proef.status(), rsKlaar) << proef.log.toStdString();
    }
    // An unset or unreadable variable counts as 0, which leaves 300 runs.
    const int aantal = std::max(300, qEnvironmentVariableIntValue("KWISTEL_MUTATIES"));
    // The seed is the number of runs, so repeating a failure takes the same number.
    std::mt19937 toeval{unsigned(aantal)};
    for (int i = 0; i < aantal; ++i) {
        // Without the check's veto the interpreter itself meets the damage.
        Mystery.TreatParserErrorAsWarning = i % 4 != 0;
        // Cycles of three and four together give all four combinations of privacy and veto within
        // twelve runs.
        proef.privacy = i % 3 == 0 ? pfsToepassen : pfsNietToepassen;
        QString sjabloon = muteer(toeval);
        proef.draaiEven(sjabloon.replace(u"UITVOER/"_s, uitvoer).replace(u"BUITEN"_s, testmap() + u"buiten"_s));
        // Refused, stopped and finished are all good outcomes; a run that still counts as busy is
        // not.
        ASSERT_NE(proef.status(), rsBezig) << sjabloon.toStdString();
        ASSERT_EQ(bestandenBuiten(vrij), vooraf) << sjabloon.toStdString();
        // The next template starts without output of this one. The folder is in vrij, so removing
        // it does not disturb the comparison.
        QDir(uitvoer).removeRecursively();
    }
}
