/*
 * Answers template tokens about a report's surroundings by registering small handlers in the table
 * of token handlers. A handler writes its answer into a field of the call, such as tekst, getal,
 * datum or tijd, and the interpreter takes it from there. Most answers are fetched at the moment
 * the token is met; the degree of kinship is the exception, kept as state of the run. Text goes
 * through conversion afterwards, unless the handler switches converteer off.
 */
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/nsEigenschappen.h"
#include "dates/clsDatum.h"
#include "dates/clsTijd.h"
#include "platform/buitenwereld.h"
#include "platform/clsThread.h"
#include "platform/nsTekst.h"
#include "services/clsVertaler.h"
#include "services/nsBestand.h"
#include "settings/nsInstellingen.h"
#include "storage/clsKwistelVersie.h"
#include "templates/interpreter/tokenaanroep.h"
#include "templates/sets/clsSjabloonPersoonData.h"
#include "templates/sjabloonmappen.h"

using namespace Qt::StringLiterals;

// The tokens that tell of the world around a report: the clock, the program, the tree, the folders and the language.
namespace
{
// This property of the tree belongs to the main thread; a run asks for it once.
struct Verwantschapsgraad {
    // Runs when the parser first makes this state, so later uses of the token in the same run read
    // graad without going to the main thread again.
    Verwantschapsgraad()
    {
        opHoofdthread([this] { graad = NsEigenschappen::waarden.MaxMainScreen; });
    }
    int graad = 0;
};

void vulMappen(Tokenhandlers& handlers)
{
    // Turns a plain folder function into a handler whose path goes out unconverted. The folders
    // registered without it keep the conversion of the call.
    const auto ruw = [](QString (*map)()) {
        return [map](Tokenaanroep& a) {
            a.tekst = map();
            a.converteer = false;
        };
    };
    handlers.zet(tkFILEPATH, ruw(NsKwistelFolder::geefRapportuitvoerFolder));
    handlers.zet(tkGEDCEXPPATH, ruw(NsKwistelFolder::geefGedcomExportFolder));
    handlers.zet(tkGEDCIMPPATH, ruw(NsKwistelFolder::geefGedcomImportFolder));
    handlers.zet(tkPLUGPATH, [](Tokenaanroep& a) { a.tekst = NsKwistelFolder::geefInvoegtoepassingenFolder(); });
    handlers.zet(tkMATPATH, [](Tokenaanroep& a) { a.tekst = NsEigenschappen::mappen().Files; });
    // One handler serves four tokens by using the distance to the first as index, so
    // tkKWISTEL3PATH reads Kwistel[2]. The four token numbers must stay consecutive and in this
    // order.
    handlers.zet({tkKWISTEL1PATH, tkKWISTEL2PATH, tkKWISTEL3PATH, tkKWISTEL4PATH},
                 [](Tokenaanroep& a) { a.tekst = NsEigenschappen::mappen().Kwistel[a.token - tkKWISTEL1PATH]; });
    handlers.zet(tkDBASPATH, [](Tokenaanroep& a) { a.tekst = a.database().stamboommap; });
    handlers.zet(tkSJABPATH, [](Tokenaanroep& a) { a.tekst = NsBestand::mapUitPad(a.parser.hoofdsjabloon->naam()); });
}

void sjabName(Tokenaanroep& a)
{
    a.tekst = NsBestand::zonderExtensie(NsBestand::bestandsnaamUitPad(a.parser.hoofdsjabloon->naam()));
}

// The names that templates know are those of Windows versions, and this system is none of them.
QString windowsVersieNaam()
{
    return PreferencesTest.SimulateXP ? u"Windows XP"_s : u"Onbekend"_s;
}

void lang(Tokenaanroep& a)
{
    constexpr int nederlands = 3;
    // Without an active translator the answer is 3, so a template that compares language numbers
    // still finds Dutch.
    a.getal = ClsVertaler::actief() ? int(ClsVertaler::taalnummer()) : nederlands;
}

void tran(Tokenaanroep& a)
{
    a.tekst = ClsVertaler::vertaal(NsTekst::trim(a.parameter().tekst));
    // A parameter that is already a result is finished text; only literal template text may still
    // hold tokens to be interpreted.
    if (a.parameter().isUitkomst)
        return;
    // The inner run gets its own copy, so fields it sets there leave a.data as it was.
    ClsSjabloonParserData data = a.data;
    a.tekst = a.parser.interpreteerTekst(a.tekst, a.persoon, data);
    a.converteer = false; // the tokens in it have done that
}
} // namespace

void vulOmgevingstokens(Tokenhandlers& handlers)
{
    vulMappen(handlers);
    handlers.zet(tkCURRDATE, [](Tokenaanroep& a) { a.datum = ClsDatum::vandaag(); });
    handlers.zet(tkCURRTIME, [](Tokenaanroep& a) { a.tijd = ClsTijd::nu(); });
    handlers.zet(tkCURRVERS, [](Tokenaanroep& a) { a.tekst = ClsKwistelVersie::vanProgramma().alsTekst(u"- "_s); });
    handlers.zet(tkBETAVERS, [](Tokenaanroep& a) { a.getal = int(ClsKwistelVersie::vanProgramma().build); });
    handlers.zet(tkWINDVERS, [](Tokenaanroep& a) { a.tekst = windowsVersieNaam(); });
    handlers.zet(tkWWWCNCT, [](Tokenaanroep& a) { a.getal = buitenwereld().isVerbonden(); });
    handlers.zet(tkDBASNAME, [](Tokenaanroep& a) { a.tekst = a.database().naam; });
    handlers.zet(tkDBASAMOU, [](Tokenaanroep& a) { a.getal = a.database().personenlijst.aantalPersonen(); });
    handlers.zet(tkPREFKINSDEGR, [](Tokenaanroep& a) { a.getal = a.parser.toestand<Verwantschapsgraad>().graad; });
    handlers.zet(tkSJABNAME, sjabName);
    handlers.zet(tkCREADATE, [](Tokenaanroep& a) { a.datum = a.persoon.aanmaakdatumGet(); });
    handlers.zet(tkCREATIME, [](Tokenaanroep& a) { a.tijd = a.persoon.aanmaaktijdGet(); });
    handlers.zet(tkMODIDATE, [](Tokenaanroep& a) { a.datum = a.persoon.wijzigingsdatumGet(); });
    handlers.zet(tkMODITIME, [](Tokenaanroep& a) { a.tijd = a.persoon.wijzigingstijdGet(); });
    handlers.zet(tkLANG, lang);
    handlers.zet(tkTRAN, tran);
}
