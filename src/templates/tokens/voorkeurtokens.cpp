/*
 * Connects tokens to settings, mostly through tables that pair a token with a reference to one
 * setting. The three table functions register a small handler per row, which reads the setting
 * when the token is interpreted and puts it in the number or the text of the call. Settings that
 * depend on another setting, on the current picture or on the privacy status get a handler of
 * their own at the end. Nothing is written back to the settings.
 */
#include "services/nsKwistel.h"
#include "services/nsStringtool.h"
#include "services/programmahulp.h"
#include "settings/nsInstellingen.h"
#include "templates/interpreter/tokenaanroep.h"
#include "templates/tokens/clsSjabloonMemo.h"

// The tokens by which a template asks what the user has chosen in the settings. Each reads the value of that moment.
namespace
{
// Short names for the settings objects. They are references, not copies, so a change in the
// settings is visible through them at once.
const auto& rapport = PreferencesReport;
const auto& tekst = PreferencesReportText;
const auto& grafisch = PreferencesReportGraphic;
const auto& gedcom = PreferencesGedcom;
const auto& privacy = PreferencesPrivacy;
const auto& gebruiker = PreferencesUser;

// Holds a reference to the setting and not its value. Copying a row copies the reference, so the
// copy still follows the same setting, which has to outlive the handlers.
template <class T> struct Voorkeur {
    int token;
    const Instellingen::Waarde<T>& waarde;
};

void vulVlaggen(Tokenhandlers& handlers)
{
    // A new yes-or-no setting needs only a row here. The template sees 1 or 0.
    const Voorkeur<bool> vlaggen[] = {
        {tkPREFMALE, rapport.LineMale},
        {tkPREFFEMA, rapport.LineFemale},
        {tkPREFDESCSUBN, rapport.NumberingSub},
        {tkPREFDESCORDE, rapport.NumberingConsecutive},
        {tkPREFDESCROMA, rapport.NumberingRomain},
        {tkPREFASCEASCE, rapport.PresentToPast},
        {tkPREFASCEDESC, rapport.PastToPresent},
        {tkPREFCODE, rapport.PublishCode},
        {tkPREFGNDX, rapport.Gendex},
        {tkPREFINDX, rapport.PublishIndex},
        {tkPREFQUAY, rapport.PublishReliability},
        {tkPREFDESCGENE, tekst.DescendentsGeneration},
        {tkPREFDESCBRAN, tekst.DescendentsBranch},
        {tkPREFLISTAGE, tekst.PublishAgeSummary},
        {tkPREFNOTEPERS, tekst.PublishNotePerson},
        {tkPREFNOTEBIRT, tekst.PublishNoteBirth},
        {tkPREFNOTERELA, tekst.PublishNoteMarriage},
        {tkPREFNOTEDEAT, tekst.PublishNoteDeath},
        {tkPREFNOTEPERM, tekst.PublishNotePublish},
        {tkPREFPROT, tekst.PublishSecretText},
        {tkPREFFACTADDR, tekst.PublishAddress},
        {tkPREFFACTRELI, tekst.PublishReligion},
        {tkPREFFACTOCCU, tekst.PublishOccupation},
        {tkPREFFACTMISC, tekst.PublishAdditional},
        {tkPREFFACTSOCF, tekst.PublishFunction},
        {tkPREFFACTTITL, tekst.PublishTitle},
        {tkPREFFACTPROM, tekst.PublishDecoration},
        {tkPREFFACTPRED, tekst.PublishPredicate},
        {tkPREFFACTEDUC, tekst.PublishEducation},
        {tkPREFFACTESTA, tekst.PublishLordship},
        {tkPREFFACTMENT, tekst.PublishMention},
        {tkPREFWITN, tekst.PublishWitness},
        {tkPREFSOUR, tekst.PublishSource},
        {tkPREFCHIL, tekst.PublishChildren},
        {tkPREFPHOTPART, tekst.PublishImagePartner},
        {tkPREFDAYNAME, tekst.NameOfDay},
        {tkPREFMONTNAME, tekst.NameOfMonth},
        {tkPREFTEXTREPE, tekst.PedigreeRepeat},
        {tkPREFDEAT, tekst.CheckDeath},
        {tkPREFDATA, grafisch.PublishDescendantDateAndPlace},
        {tkPREFASCEREGI, grafisch.PublishRegisteredAncestors},
        {tkPREFREPE, grafisch.PublishPedigreeRepeat},
        {tkPREFNUMB, grafisch.PublishPedigreeNumber},
        {tkPREFSEX, grafisch.PublishGender},
        {tkPREFGEDCFACTADDR, gedcom.ExportFactAddress},
        {tkPREFGEDCFACTOCCU, gedcom.ExportFactOccupation},
        {tkPREFGEDCFACTSOCF, gedcom.ExportFactFunction},
        {tkPREFGEDCFACTESTA, gedcom.ExportFactLordship},
        {tkPREFGEDCFACTPROM, gedcom.ExportFactDecoration},
        {tkPREFGEDCFACTEDUC, gedcom.ExportFactEducation},
        {tkPREFGEDCFACTPRED, gedcom.ExportFactPredicate},
        {tkPREFGEDCFACTRELI, gedcom.ExportFactReligion},
        {tkPREFGEDCFACTTITL, gedcom.ExportFactTitle},
        {tkPREFGEDCFACTMENT, gedcom.ExportFactMention},
        {tkPREFGEDCFACTMISC, gedcom.ExportFactAdditional},
        {tkPREFGEDCPROT, gedcom.ExportSecretText},
        {tkPREFGEDCSOUR, gedcom.ExportSource},
        {tkPREFGEDCCODE, gedcom.ExportCode},
        {tkPREFGEDCWITN, gedcom.ExportWitness},
        {tkPREFGEDCCHIL, gedcom.ExportChild},
        {tkPREFGEDCPHOT, gedcom.ExportImage},
        {tkPREFGEDCNOTEPERM, gedcom.ExportNotePublish},
        {tkPREFGEDCNOTEBIRT, gedcom.ExportNoteBirth},
        {tkPREFGEDCNOTEDEAT, gedcom.ExportNoteDeath},
        {tkPREFGEDCNOTEPERS, gedcom.ExportNotePerson},
        {tkPREFGEDCNOTERELA, gedcom.ExportNoteRelation},
        {tkPREFGEDCEXT, gedcom.ExportNonStandardTags},
        {tkPREFPRIVEXCL, privacy.PublishNothing},
        {tkPREFPRIVNAME, privacy.PublishName},
        {tkPREFPRIVINDI, privacy.PublishText},
    };
    // The row is captured by value because the table disappears when this function returns; a
    // captured reference to the row would then dangle. The conversion to bool stands inside the
    // handler, so it happens at each use and not at registration.
    for (const auto& vlag : vlaggen)
        handlers.zet(vlag.token, [vlag](Tokenaanroep& a) { a.getal = bool(vlag.waarde); });
}

void vulGetallen(Tokenhandlers& handlers)
{
    // These go to the template as they are stored, as numbers.
    const Voorkeur<int> getallen[] = {
        {tkPREFFONTSIZE, rapport.FontSize},
        {tkPREFNGRDESCGENA, grafisch.DescendantGenerations},
        {tkPREFNGRASCEGENA, grafisch.AncestorsGenerations},
        {tkPREFGRAPWIDT, grafisch.ImageWidth},
        {tkPREFGEDCCHAR, gedcom.CharacterSet},
        {tkPREFPRIVBIRT, privacy.YearsAfterBirth},
        {tkPREFPRIVRELA, privacy.YearsAfterRelation},
        {tkPREFPRIVDEAT, privacy.YearsAfterDeath},
    };
    for (const auto& getal : getallen)
        handlers.zet(getal.token, [getal](Tokenaanroep& a) { a.getal = getal.waarde; });

    // Colours are stored as numbers too, but a template needs them as text for HTML. That is why
    // they have their own table and fill a.tekst instead of a.getal.
    const Voorkeur<int> kleuren[] = {
        {tkPREFCOLOMALE, grafisch.ColorMale},
        {tkPREFCOLOFEMA, grafisch.ColorFemale},
        {tkPREFCOLOUNKN, grafisch.ColorUnknown},
    };
    for (const auto& kleur : kleuren)
        handlers.zet(kleur.token, [kleur](Tokenaanroep& a) { a.tekst = kleurNaarHtml(kleur.waarde); });
}

void vulTeksten(Tokenhandlers& handlers)
{
    // The four reliability texts are tied to their tokens by index, from certain at 0 to
    // unreliable at 3, so the order in the settings must stay the same.
    const Voorkeur<QString> teksten[] = {
        {tkPREFFONT, rapport.Font},
        {tkPREFCERTAIN, rapport.ReliabilityText[0]},
        {tkPREFPROBABLY, rapport.ReliabilityText[1]},
        {tkPREFDOUBTFULL, rapport.ReliabilityText[2]},
        {tkPREFUNRELIABLE, rapport.ReliabilityText[3]},
        {tkPREFPRIVINDITEXT, privacy.TextToPublish},
        {tkUSERNAME, gebruiker.Name},
        {tkUSERSTRE, gebruiker.Street},
        {tkUSERZIP, gebruiker.Zip},
        {tkUSERCITY, gebruiker.Place},
        {tkUSERAREA, gebruiker.County},
        {tkUSERCOUN, gebruiker.Land},
        {tkUSERTEL, gebruiker.Telephone},
        {tkUSERFAX, gebruiker.Fax},
        {tkUSERMAIL, gebruiker.Email},
        {tkUSERURL, gebruiker.WWW},
    };
    for (const auto& regel : teksten)
        handlers.zet(regel.token, [regel](Tokenaanroep& a) { a.tekst = regel.waarde; });
}

// The current picture as it fits in the box of the settings; without a picture the box itself.
QSize fotomaat(const Tokenaanroep& a)
{
    // Both measures come from the same calculation, so the tokens for height and width agree as
    // long as the current picture is the same. The box is read anew for each call.
    const QSize kader(tekst.ImageWidth, tekst.ImageHeight);
    const ClsSjabloonMemo* foto = a.data.media;
    return foto ? pasInKader({foto->geefBreedte(), foto->geefHoogte()}, kader) : kader;
}

int fotokeuze()
{
    // Templates compare with these numbers, so the order is fixed: 0 for no pictures, 1 for one
    // and 2 for all. The choice for a single picture counts only when pictures are published at
    // all.
    enum { geen, een, alle };
    return !tekst.PublishImage ? geen : tekst.PublishSingleImage ? een : alle;
}
} // namespace

void vulVoorkeurtokens(Tokenhandlers& handlers)
{
    // The plain settings come from the tables; the handlers below combine more than one value or
    // need the call.
    vulVlaggen(handlers);
    vulGetallen(handlers);
    vulTeksten(handlers);
    // The age is given only while the check on death is on. With an age of 80 and the check off
    // the template gets 0, though the setting itself keeps 80. The cast gives both outcomes the
    // type int.
    handlers.zet(tkPREFDEATAGE, [](Tokenaanroep& a) { a.getal = tekst.CheckDeath ? int(tekst.CheckDeathAge) : 0; });
    // Follows the same switch as the age: with the check off the text is empty.
    handlers.zet(tkPREFDEATTEXT,
                 [](Tokenaanroep& a) { a.tekst = tekst.CheckDeath ? tekst.CheckDeathText.tekst() : QString(); });
    // Here 0 means that there is no limit, whatever amount is still stored in the settings.
    handlers.zet(tkPREFNUMBGENA,
                 [](Tokenaanroep& a) { a.getal = rapport.GenerationLimit ? int(rapport.GenerationAmount) : 0; });
    handlers.zet(tkPREFPHOT, [](Tokenaanroep& a) { a.getal = fotokeuze(); });
    handlers.zet(tkPREFPHOTHEIG, [](Tokenaanroep& a) { a.getal = fotomaat(a).height(); });
    handlers.zet(tkPREFPHOTWIDT, [](Tokenaanroep& a) { a.getal = fotomaat(a).width(); });
    // The filter counts as on only if it is active in the settings and the present privacy status
    // does not switch it off. Both are asked at each use, so a change of status during the session
    // is noticed.
    handlers.zet(tkPREFPRIVFILT,
                 [](Tokenaanroep& a) { a.getal = privacy.Active && Privacystatus::huidige() != pfsNietToepassen; });
}
