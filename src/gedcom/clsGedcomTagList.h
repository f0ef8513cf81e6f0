#pragma once
#include <QStringView>
#include <cstdint>

// The vocabulary of GEDCOM files: the standard's tags and, with an underscore, those of programs such as this one. A
// line is handled by its number; the text serves in messages only.
// clang-format off
#define KWISTEL_GEDCOMTAGS(X) \
    X(ABBR, 1) X(ADDR, 2) X(ADR1, 3) X(ADR2, 4) X(ADR3, 5) X(ADOP, 6) X(AFN, 7) X(AGE, 8) X(AGNC, 9) X(ALIA, 10) \
    X(ANCE, 11) X(ANCI, 12) X(ANUL, 13) X(ASSO, 14) X(AUTH, 15) X(BAPL, 16) X(BAPM, 17) X(BARM, 18) X(BASM, 19) \
    X(BIRT, 20) X(BLES, 21) X(BLOB, 22) X(BURI, 23) X(CALN, 24) X(CAST, 25) X(CAUS, 26) X(CENS, 27) X(CHAN, 28) \
    X(CHAR, 29) X(CHIL, 30) X(CHR, 31) X(CHRA, 32) X(CITY, 33) X(COMM, 34) X(CONC, 35) X(CONF, 36) X(CONL, 37) \
    X(CONT, 38) X(COPR, 39) X(CORP, 40) X(CREM, 41) X(CTRY, 42) X(DATA, 43) X(DATE, 44) X(_DATE, 45) X(DEST, 46) \
    X(DEAT, 47) X(DESC, 48) X(DESI, 49) X(DIV, 50) X(DIVF, 51) X(DSCR, 52) X(EDUC, 53) X(EMAI, 54) X(EMIG, 55) \
    X(ENDL, 56) X(ENGA, 57) X(EVEN, 58) X(FACT, 59) X(FAM, 60) X(FAMC, 61) X(FAMF, 62) X(FAMS, 63) X(FAX, 64) \
    X(FCOM, 65) X(FILE, 66) X(FORE, 67) X(FORM, 68) X(GEDC, 69) X(GIVN, 70) X(GRAD, 71) X(HEAD, 72) X(HIST, 73) \
    X(HUSB, 74) X(IDNO, 75) X(IMMI, 76) X(INDI, 77) X(LANG, 78) X(LEGA, 79) X(MARB, 80) X(MARC, 81) X(MARL, 82) \
    X(MARR, 83) X(MARS, 84) X(MEDI, 85) X(NAME, 86) X(NATI, 87) X(NATU, 88) X(NCHI, 89) X(NICK, 90) X(NMR, 91) \
    X(NOTE, 92) X(NPFX, 93) X(NSFX, 94) X(OBJE, 95) X(OCCU, 96) X(ORDI, 97) X(ORDN, 98) X(PAGE, 99) X(_PATR, 100) \
    X(PEDI, 101) X(_PEDI, 102) X(PHON, 103) X(PLAC, 104) X(POST, 105) X(PROB, 106) X(PROP, 107) X(PUBL, 108) \
    X(QUAY, 109) X(REFN, 110) X(RELA, 111) X(RELI, 112) X(REPO, 113) X(RESI, 114) X(RESN, 115) X(RETI, 116) \
    X(RFN, 117) X(RIN, 118) X(ROLE, 119) X(SEX, 120) X(SLGC, 121) X(SLGS, 122) X(SOUR, 123) X(SPFX, 124) X(SSN, 125) \
    X(STAE, 126) X(STAT, 127) X(SUBM, 128) X(SUBN, 129) X(SURN, 130) X(TEMP, 132) X(TEXT, 133) X(TIME, 134) \
    X(TITL, 135) X(TRLR, 136) X(TYPE, 137) X(VERS, 138) X(WIFE, 139) X(WILL, 140) X(WITN, 141) X(WWW, 142) \
    X(_KWISTEL_TIME, 143) X(_KWISTEL_TBS, 144) X(_KWISTEL_VRM, 145) X(_KWISTEL_ONB, 146) X(_KWISTEL_NOREL, 147) \
    X(_KWISTEL_ID, 148) X(_CHUR, 149) X(_INQUBIRT, 150) X(_INQURELA, 151) X(_INQUCHIL, 152) X(_INQUDEAT, 153) \
    X(_INQUVAR1, 154) X(_INQUVAR2, 155) X(_INQUVAR3, 156) X(_INQUVAR1CAT, 157) X(_INQUVAR2CAT, 158) \
    X(_INQUVAR3CAT, 159) X(_HIDENOTE, 160) X(_PRIVACY, 161) X(_PUBLISH, 162) X(_PRIVATE, 163) X(_OBJECTION, 164) \
    X(_NOCHECK, 165) X(_BOLD, 166) X(_ITALIC, 167) X(_UNDERLINE, 168) X(_COLOR, 169) X(_REFERENCE, 170) \
    X(_WEIGHT, 171) X(_LENGTH, 172) X(_NOCHILD, 173) X(_NOPARTNER, 174) X(_SORTCHILD, 175) X(_SORTPARTNER, 176) \
    X(_QUAY, 177) X(_QUAYHUSB, 178) X(_QUAYWIFE, 179) X(_EMAI, 180) X(_FAX, 181) X(_WWW, 182) X(_NEW, 183) \
    X(_MENT, 184) X(_LIV, 185) X(_SORTAS, 186) X(_REFNAS, 187) X(_SURNAS, 188) X(_NAMEFIRSAS, 189) \
    X(_NAMEPREFAS, 190) X(_NICKAS, 191) X(_PLACAS, 192) X(_CAUSAS, 193) X(_ADDRAS, 194) X(_CTRYAS, 195) \
    X(_OCCUAS, 196) X(_RELIAS, 197) X(_EVENAS, 198) X(_TITLAS, 199) X(_PROPAS, 200) X(_EDUCAS, 201) X(_SPFXAS, 202) \
    X(_ORDER, 203) X(_OBJE, 204) X(_PARTNER, 205) X(_ASSO, 206) X(_FREL, 207) X(_MREL, 208)
// clang-format on

enum eGedcomTag : std::int32_t {
    gtOnbekend = 0,
#define KWISTEL_TAG(naam, nummer) gt##naam = nummer,
    KWISTEL_GEDCOMTAGS(KWISTEL_TAG)
#undef KWISTEL_TAG
    // The head lines of records with a cross-reference.
    gtIndirecord = -1,
    gtFamrecord = -2,
    gtNoterecord = -3,
    gtSourrecord = -4,
    gtObjerecord = -5,
    gtSubmrecord = -6,
    gtSubnrecord = -7,
    gtReporecord = -8
};

// By eBegrafenistype: what the first two have a tag for, and the types of the events that stand for the others.
constexpr QStringView lijkbezorgingen[] = {u"CREM ", u"BURI ", u"donated to science", u"missing person",
                                           u"burial unknown"};

namespace ClsGedcomTagList
{
// gtOnbekend when it is not in the list; the tag is in capitals.
eGedcomTag zoek(QStringView tag);
} // namespace ClsGedcomTagList
