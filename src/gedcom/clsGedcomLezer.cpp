/*
 * Splits the text of a GEDCOM file into small records of offsets, then walks those records and
 * hands out each line with its continuations joined. The text has to be set, its encoding checked
 * and its lines read in that order, because line offsets and cross-reference keys refer to the
 * final text buffer. Reading moves one shared cursor through level, tag and value, and gives
 * persons, families and other records their cross-reference on the way. The walk has its own
 * index, so a caller can jump to a record and come back without disturbing what was read.
 */
#include "clsGedcomLezer.h"
#include "gedcom/ansel.h"
#include "gedcom/gedcomDatum.h"
#include "platform/diagnose.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/nsTekstbestand.h"
#include <algorithm>

namespace
{
bool isBlanco(char16_t c)
{
    return c == u' ' || c == u'\t';
}

bool isRegeleinde(char16_t c)
{
    return c == u'\r' || c == u'\n';
}

bool isVervolg(eGedcomTag tag)
{
    return tag == gtCONC || tag == gtCONT;
}

// What HEAD.CHAR may say, and the encodings that the file may then have.
const struct Karakterset {
    // Compared without regard to case, after everything but letters and digits has been dropped
    // from the file's value. The ANSEL row must stay first: both the ASCII exception and the
    // conversion refer to it by position.
    QLatin1String naam;
    std::vector<int> gevonden;
} karaktersets[] = {
    {QLatin1String("ANSEL"), {tcAnsi}},
    {QLatin1String("UTF8"), {tcAnsi, tcUtf8MetMerk, tcUtf8}},
    {QLatin1String("UNICODE"), {tcUtf16be, tcUtf16le}},
    {QLatin1String("UTF16"), {tcUtf16be, tcUtf16le}},
    {QLatin1String("UTF16LE"), {tcUtf16le}},
    {QLatin1String("UTF16BE"), {tcUtf16be}},
    {QLatin1String("ANSI"), {tcAnsi, tcUtf8MetMerk, tcUtf8}},
    {QLatin1String("ASCII"), {tcAscii, tcAnsi, tcUtf8MetMerk, tcUtf8}},
};

// What helps when a file names none of these, or another than it has. GEDCOM 7 files name none at all.
const QLatin1String opnieuwMaken("Maak het bestand in het andere programma opnieuw, als GEDCOM 5.5.1 met de tekenset "
                                 "UTF-8.");

bool isZuiverAscii(QStringView text)
{
    return std::all_of(text.utf16(), text.utf16() + text.size(), [](char16_t c) { return c < 0x80; });
}
} // namespace

// The encoding is used directly as an index, so the names must stand in the order of the enum. A
// value outside the range, such as -1 for not known, gives UNKNOWN.
QString ClsGedcomLezer::karaktersetNaam(int codering)
{
    static const QString namen[] = {
        QStringLiteral("ASCII"),
        QStringLiteral("ANSEL"),
        QStringLiteral("ANSI"),
        QStringLiteral("UTF-8"),
        QStringLiteral("UTF-8 (geen BOM)"),
        QStringLiteral("UTF-16 (Big Endian)"),
        QStringLiteral("UTF-16 (Little Endian)"),
    };
    return codering >= tcAscii && codering <= tcUtf16le ? namen[codering] : QStringLiteral("UNKNOWN");
}

// Clears what belongs to one file. The callbacks, the status and volgendePersoonId stay as they
// are, so person ids count on unless the caller sets them back.
void ClsGedcomLezer::leeg()
{
    xreferenties.clear(); // their keys lie in the text
    // The current line also holds views into the text, so it is emptied before the text goes.
    huidig = {};
    regels = {};
    indilijst = {};
    famlijst = {};
    gemeld.clear();
    onbekendeRecords.clear();
    for (auto& gelezen : gelezenDatums)
        gelezen = {};
    tekst.clear();
    begin = nullptr;
    lengte = cursor = volgende = huidigeIndex = 0;
    regelnummer = 1;
    gevondenCodering = -1;
    bestandsslot = false;
    head = -1;
    teller = {};
}

void ClsGedcomLezer::zetTekst(QString nieuw, int codering)
{
    // Comes first, since it also puts gevondenCodering back to -1. The line reader still has no
    // buffer after this; controleerBestand sets that up.
    leeg();
    tekst = std::move(nieuw);
    gevondenCodering = codering;
}

// The encoding that the file names, in letters and digits only. Raises when the file has another one.
QString ClsGedcomLezer::leesHeadChar() const
{
    // No lines have been read yet at this point, so the raw text is searched.
    const QLatin1String sleutel("1 CHAR ");
    const qsizetype plaats = tekst.indexOf(sleutel);
    if (plaats < 0)
        throw Exception(QStringLiteral("Tag HEAD.CHAR ontbreekt. ") + opnieuwMaken);
    const auto* waarde = tekst.constBegin() + plaats + sleutel.size();
    // The value ends at the first blank or control character, so a line ending never becomes part
    // of it.
    const auto* einde = std::find_if(waarde, tekst.constEnd(), [](QChar c) { return c.unicode() <= 0x20; });
    const QString gelezen(waarde, einde - waarde);
    QString naam;
    // Makes the spelling uniform: "UTF-8" becomes "UTF8" and "utf-16" becomes "utf16", which then
    // match their rows.
    std::copy_if(waarde, einde, std::back_inserter(naam),
                 [](QChar c) { return c.unicode() < 0x80 && c.isLetterOrNumber(); });

    const auto* set = std::find_if(std::begin(karaktersets), std::end(karaktersets), [&](const Karakterset& k) {
        return naam.compare(k.naam, Qt::CaseInsensitive) == 0;
    });
    if (set == std::end(karaktersets))
        throw Exception(
            QStringLiteral("Kwistel ondersteunt encoding %1 niet. De GEDCOM kan niet geïmporteerd worden. ").arg(naam) +
            opnieuwMaken);
    // Plain ASCII is ANSEL as much as it is UTF-8.
    const bool past = std::ranges::find(set->gevonden, gevondenCodering) != set->gevonden.end() ||
                      (set == karaktersets && (gevondenCodering == tcUtf8 || gevondenCodering == tcUtf8MetMerk) &&
                       isZuiverAscii(tekst));
    if (!past)
        throw Exception(QStringLiteral("Encoding van het bestand (%1) komt niet overeen met de encoding in tag "
                                       "HEAD.CHAR (%2). ")
                            .arg(karaktersetNaam(gevondenCodering), naam) +
                        opnieuwMaken);
    return gelezen;
}

// Must run before controleerBestand, because the changes made to the text here could shift the
// offsets that are stored there.
void ClsGedcomLezer::controleerKarakterset()
{
    if (gevondenCodering == -1)
        throw Exception(QStringLiteral("Karakterset ontbreekt."));
    if (tekst.isEmpty())
        throw Exception(QStringLiteral("Bestand is leeg."));
    tekst.replace(QChar(0), QChar(u' ')); // a zero would end the stored text

    const QString headChar = leesHeadChar();
    log(QStringLiteral("Karakterset volgens GEDCOM: ") + headChar);
    log(QStringLiteral("Karakterset volgens Kwistel: ") + karaktersetNaam(gevondenCodering));
    // An ANSEL file gets this far only when it was found as tcAnsi, or as UTF-8 with nothing but
    // ASCII in it.
    if (headChar.compare(karaktersets[0].naam, Qt::CaseInsensitive) == 0) {
        log(QStringLiteral("ANSEL karakterset omzetten naar ANSI"));
        NsAnsel::naarTekst(tekst);
        log(QStringLiteral("ANSEL karakterset omzetten naar ANSI gereed"));
    }
}

bool ClsGedcomLezer::opRegeleinde() const
{
    // The end of the text counts as a line end. Callers rely on this: once it returns false,
    // begin[cursor] can be read without another bounds check.
    return cursor >= lengte || isRegeleinde(begin[cursor]);
}

void ClsGedcomLezer::slaBlancosOver()
{
    while (cursor < lengte && isBlanco(begin[cursor]))
        ++cursor;
}

void ClsGedcomLezer::naarRegeleinde()
{
    cursor = std::uint32_t(std::find_if(begin + cursor, begin + lengte, isRegeleinde) - begin);
}

void ClsGedcomLezer::naarVolgendeRegel()
{
    naarRegeleinde();
    if (cursor >= lengte)
        return;
    // A CR LF pair is one line end, a lone CR or LF is one too. In "a\r\nb" the cursor goes from 1
    // to 3 and the line number rises by one.
    cursor += begin[cursor] == u'\r' && cursor + 1 < lengte && begin[cursor + 1] == u'\n' ? 2 : 1;
    ++regelnummer;
}

QStringView ClsGedcomLezer::leesWoord()
{
    // Keeps the length within the eight bits of Regel::taglengte.
    constexpr std::uint32_t maximum = 254;
    const std::uint32_t eerste = cursor;
    // Capitals are written into the text itself, so every later view of this word has them too.
    // That is how a pointer "@i1@" finds the record "@I1@".
    for (; !opRegeleinde() && !isBlanco(begin[cursor]) && cursor - eerste < maximum; ++cursor)
        begin[cursor] = NsTekst::hoofdletter(begin[cursor]);
    return deel(eerste, cursor - eerste);
}

void ClsGedcomLezer::controleerBestand()
{
    log(QStringLiteral("GEDCOM-bestand controleren"));
    if (opStatus)
        opStatus(ClsVertaler::vertaal(QStringLiteral("GEDCOM-bestand controleren")));
    begin = reinterpret_cast<char16_t*>(tekst.data()); // lines point into this text, which doesn't change any more
    lengte = std::uint32_t(tekst.size());

    try {
        // With CR LF both counts equal the number of line ends, so the larger is taken and not the
        // sum. The extra one is for a last line without an end: "0 HEAD\r\n0 TRLR" reserves 2.
        regels.reserve(1 + std::size_t(std::max(std::count(begin, begin + lengte, u'\n'),
                                                std::count(begin, begin + lengte, u'\r'))));
        std::uint32_t volgendeMelding = 0;
        // Reading stops after the TRLR line, so text behind it is not looked at.
        while (cursor < lengte && !bestandsslot && status != stoppen) {
            // Reports at the first line and then after at least 65536 more characters, so that the
            // callback doesn't run for every line.
            if (cursor >= volgendeMelding) {
                if (opVoortgang)
                    opVoortgang(int(lengte + 1), int(cursor));
                volgendeMelding = cursor + 65536;
            }
            slaBlancosOver();
            if (opRegeleinde()) {
                naarVolgendeRegel();
                continue;
            }
            const std::uint32_t regelbegin = cursor;
            Regel regel;
            regel.nummer = regelnummer;
            const bool gelukt = leesRegel(regel);
            // A line that failed may have left the cursor anywhere, so it is brought to the line
            // end before the text is cut out for the check below.
            naarRegeleinde();
            if (gelukt) {
                // Added only after leesRegel is done. While a line is being read, aantalRegels()
                // is therefore the index it will get, and voegRecordToe and telRegel store it as
                // such.
                regels.push_back(regel);
            } else if (!NsTekst::trim(deel(regelbegin, cursor - regelbegin)).isEmpty()) {
                const QString melding = QStringLiteral("GEDCOM-structuur onjuist op regel %1").arg(regelnummer);
                Diagnose::fout(melding);
                log(melding, true);
                // The level is 0 as well when it couldn't be read; a tag length shows that
                // leesNiveau succeeded and leesTag came to a word.
                if (regel.taglengte && regel.niveau == 0) { // what stands below it isn't the record before it
                    regel.tag = gtOnbekend;
                    regels.push_back(regel);
                }
            }
            naarVolgendeRegel();
        }
    } catch (const std::bad_alloc&) {
        throw Exception(QStringLiteral("Onvoldoende geheugen"));
    }
    // After a stop the last family stays uncounted and no totals are logged.
    if (status == stoppen)
        return;

    // A family is closed by the next FAM record, so the last one has to be closed here.
    telKoppelingen();
    log(QStringLiteral("GEDCOM-bestand controleren gereed"));
    log(QStringLiteral("Personen: %1").arg(indilijst.size()));
    log(QStringLiteral("Families: %1").arg(famlijst.size()));
    log(QStringLiteral("Notities: %1").arg(teller.notities));
    log(QStringLiteral("Bronnen: %1").arg(teller.bronnen));
    log(QStringLiteral("Materiaal: %1").arg(teller.materiaal));
    // The counter holds each link in both directions.
    log(QStringLiteral("Koppelingen: %1").arg(teller.koppelingen / 2));
    for (const auto& [soort, aantal] : onbekendeRecords)
        log(QStringLiteral("Niet overgenomen: records van de soort %1, die Kwistel niet kent (%2)")
                .arg(soort)
                .arg(aantal),
            true);
}

bool ClsGedcomLezer::leesRegel(Regel& regel)
{
    if (!leesNiveau(regel) || !leesTag(regel))
        return false;
    leesWaarde(regel);
    return true;
}

bool ClsGedcomLezer::leesNiveau(Regel& regel)
{
    int niveau = 0;
    for (; !opRegeleinde() && !isBlanco(begin[cursor]); ++cursor) {
        if (begin[cursor] < u'0' || begin[cursor] > u'9')
            return false;
        niveau = niveau * 10 + (begin[cursor] - u'0');
        // Tested after each digit, so the number can't overflow however long the row of digits is:
        // at most 255 * 10 + 9 is reached. What passes fits in the eight bits of the level.
        if (niveau > 255) // the standard ends at 99
            return false;
    }
    regel.niveau = std::uint8_t(niveau);
    return true;
}

bool ClsGedcomLezer::leesTag(Regel& regel)
{
    slaBlancosOver();
    // The place of the first word is kept, even when that is a cross-reference. For "0 @I1@ INDI"
    // the tag text is "@I1@", while the tag itself comes from the second word.
    regel.tagbegin = cursor;
    const QStringView woord = leesWoord();
    regel.taglengte = std::uint8_t(woord.size());
    const eGedcomTag tag = ClsGedcomTagList::zoek(woord);
    regel.tag = std::int16_t(tag);
    // For "0 INDI" the key in the cross-references is the tag word itself.
    if (regel.niveau == 0 && (tag == gtINDI || tag == gtFAM))
        return voegRecordToe(regel, tag); // nothing can point at it, but it is there
    if (tag != gtOnbekend) {
        telRegel(tag);
        return true;
    }
    QStringView soortwoord = woord;
    if (woord.startsWith(u'@')) {
        slaBlancosOver();
        soortwoord = leesWoord();
        const eGedcomTag soort = ClsGedcomTagList::zoek(soortwoord);
        // A known tag that heads no record, as in "0 @X1@ HUSB", makes the whole line incorrect.
        if (soort != gtOnbekend)
            return voegRecordToe(regel, soort);
    }
    if (woord.isEmpty())
        log(QStringLiteral("Regel %1 is leeg").arg(regelnummer), true);
    else if (regel.niveau == 0)
        ++onbekendeRecords[soortwoord.toString()];
    // Lines with an unknown tag are kept as gtOnbekend, so the walk still hands them out.
    return true;
}

// The head line of a record with a cross-reference; false for a tag that heads no record.
bool ClsGedcomLezer::voegRecordToe(Regel& regel, eGedcomTag soort)
{
    // A record gets a tag of its own, which lets the walk tell a NOTE record from a NOTE line
    // below a person.
    static const std::pair<eGedcomTag, eGedcomTag> koppen[] = {
        {gtINDI, gtIndirecord}, {gtFAM, gtFamrecord},   {gtNOTE, gtNoterecord}, {gtSOUR, gtSourrecord},
        {gtOBJE, gtObjerecord}, {gtSUBM, gtSubmrecord}, {gtSUBN, gtSubnrecord}, {gtREPO, gtReporecord}};
    const auto* kop = std::ranges::find(koppen, soort, &std::pair<eGedcomTag, eGedcomTag>::first);
    if (kop == std::end(koppen))
        return false;

    regel.tag = std::int16_t(kop->second);
    ClsGedcomXreference verwijzing;
    verwijzing.regel = aantalRegels();
    verwijzing.soort = kop->second;
    // Only persons and families get an id; for the other records it stays 0.
    if (soort == gtINDI) {
        verwijzing.id = volgendePersoonId++;
        indilijst.push_back({verwijzing.regel, verwijzing.id});
    } else if (soort == gtFAM) {
        // Must come before the HUSB, WIFE and CHIL lines of this new family are counted, or they
        // would mix with those of the family before it.
        telKoppelingen();
        verwijzing.id = nieuwRelatieId ? nieuwRelatieId() : 0;
        famlijst.push_back({verwijzing.regel, verwijzing.id});
    }
    const QStringView naam = deel(regel.tagbegin, regel.taglengte);
    const qsizetype aantal = xreferenties.size();
    // Inserting an existing key replaces its value and leaves the size the same, which is how a
    // duplicate is noticed. Both persons or families do stay in their lists.
    xreferenties.insert(naam, verwijzing);
    // Records without a cross-reference share their tag as key, so the at sign keeps them from
    // being reported as duplicates.
    if (naam.startsWith(u'@') && xreferenties.size() == aantal)
        log(QStringLiteral("Regel %1: %2 staat twee keer in het bestand; verwijzingen gaan naar het laatste record")
                .arg(regelnummer)
                .arg(naam),
            true);
    return true;
}

// Record heads go to voegRecordToe instead, so the notes, sources and media counted here are the
// lines that mention them, not the records.
void ClsGedcomLezer::telRegel(eGedcomTag tag)
{
    switch (tag) {
    case gtHUSB:
        ++teller.man;
        break;
    case gtWIFE:
        ++teller.vrouw;
        break;
    case gtCHIL:
        ++teller.kind;
        break;
    case gtNOTE:
        ++teller.notities;
        break;
    case gtSOUR:
        ++teller.bronnen;
        break;
    case gtOBJE:
        ++teller.materiaal;
        break;
    case gtHEAD:
        head = aantalRegels();
        break;
    case gtTRLR:
        bestandsslot = true;
        break;
    default:
        break;
    }
}

// The links of the family that ends here, each in both directions.
void ClsGedcomLezer::telKoppelingen()
{
    // Several HUSB lines count as one parent here, and so do several WIFE lines.
    const std::uint32_t ouders = (teller.man > 0) + (teller.vrouw > 0);
    // Each child is linked to each parent, and two parents to each other. With two parents and
    // three children this adds 2 * 3 * 2 + 2 = 14, which the log shows as 7.
    teller.koppelingen += 2 * teller.kind * ouders + (ouders == 2 ? 2 : 0);
    // Back to zero, so that a second call without new lines adds nothing.
    teller.man = teller.vrouw = teller.kind = 0;
}

void ClsGedcomLezer::leesWaarde(Regel& regel)
{
    // Leaves waardebegin at 0, which means that there is no value. A real value never starts at 0,
    // because its level stands before it.
    if (opRegeleinde())
        return;
    if (isVervolg(eGedcomTag(regel.tag))) {
        // Further blanks belong to the text: they may separate the last word of the line before
        // from the first word of this one.
        ++cursor; // one blank; all that follows is text
    } else {
        slaBlancosOver();
        if (opRegeleinde())
            return;
        if (leesWijzer(regel))
            return;
    }
    regel.waardebegin = cursor;
    naarRegeleinde();
    regel.waardelengte = (cursor - regel.waardebegin) & 0x7FFFFFFF;
}

// "@I1@" points at a record. "@@" is a written at sign, "@#" begins the name of a calendar, and a lone at sign is text.
bool ClsGedcomLezer::leesWijzer(Regel& regel)
{
    if (begin[cursor] != u'@' || cursor + 2 >= lengte || begin[cursor + 1] == u'@' || begin[cursor + 1] == u'#')
        return false;
    // Looks ahead without moving the cursor, so that leesWaarde can still take the whole value as
    // text when this is no pointer.
    std::uint32_t einde = cursor;
    while (einde < lengte && begin[einde] > 0x20)
        ++einde;
    // The word has to end in an at sign and have something between the two. "@home" fails on the
    // first, a lone "@" before a blank on the length.
    if (begin[einde - 1] != u'@' || einde - cursor < 3)
        return false;
    regel.waardebegin = cursor;
    // Reading the pointer as a word puts it in capitals, like the keys it is looked up among. Text
    // behind it on the same line is not kept.
    regel.waardelengte = std::uint32_t(leesWoord().size()) & 0x7FFFFFFF;
    regel.isWijzer = 1;
    return true;
}

ClsGedcomXreference* ClsGedcomLezer::zoekXreference(QStringView wijzer)
{
    // The pointer is looked up with its at signs. The result points into the hash, so it must not
    // be kept while the hash changes.
    const auto gevonden = xreferenties.find(wijzer);
    return gevonden == xreferenties.end() ? nullptr : &*gevonden;
}

QStringView ClsGedcomLezer::waardeVan(std::uint32_t kop, eGedcomTag tag) const
{
    // Looks at all depths below the head and stops at the first line that is not deeper. The value
    // comes as it stands in the file: continuation lines are not joined and "@@" is still double.
    for (std::size_t i = kop + std::size_t(1); i < regels.size() && regels[i].niveau > regels[kop].niveau; ++i)
        if (regels[i].tag == tag)
            return deel(regels[i].waardebegin, regels[i].waardelengte);
    return {};
}

bool ClsGedcomLezer::volgendeRegel()
{
    if (volgende >= regels.size())
        return false;
    huidigeIndex = volgende;
    const Regel& regel = regels[volgende++];
    const QStringView inhoud = deel(regel.waardebegin, regel.waardelengte);
    huidig.niveau = regel.niveau;
    huidig.tag = eGedcomTag(regel.tag);
    huidig.tagtekst = deel(regel.tagbegin, regel.taglengte);
    huidig.wijzer = regel.isWijzer ? inhoud : QStringView();
    // A pointer gives an empty value and a line without a value a null one, so callers can tell
    // these apart.
    huidig.waarde = regel.isWijzer ? QStringLiteral("") : regel.waardebegin ? inhoud.toString() : QString();
    huidig.regelnummer = regel.nummer;

    QString& waarde = huidig.waarde;
    // Joins only the continuation lines that follow directly. After "1 NOTE ab", the lines "2 CONC
    // cd" and "2 CONT ef" give "abcd", a line break and "ef". A CONC or CONT behind another lower
    // line is handed out as a line of its own.
    for (; volgende < regels.size() && regels[volgende].niveau > regel.niveau &&
           isVervolg(eGedcomTag(regels[volgende].tag));
         ++volgende) {
        if (regels[volgende].tag == gtCONT)
            waarde += QLatin1String("\r\n");
        waarde += deel(regels[volgende].waardebegin, regels[volgende].waardelengte);
    }
    // Done after joining, since a blank at the end of one piece may separate two words. A value of
    // nothing but blanks keeps one.
    while (waarde.size() > 1 && isBlanco(waarde.back().unicode()))
        waarde.chop(1);
    if (waarde.contains(QLatin1Char('@')))
        waarde.replace(QLatin1String("@@"), QLatin1String("@")); // joined first: a cut may fall between the two
    verwijderOpmaakmerken(waarde);
    leesDatum();
    return true;
}

void ClsGedcomLezer::verwijderOpmaakmerken(QString& text)
{
    if (!text.contains(u'<') || !text.contains(u'>'))
        return;
    QString uit;
    uit.reserve(text.size());
    for (const QChar teken : std::as_const(text)) {
        uit += teken;
        // With "<N<NT>T>" the inner mark goes first and leaves "<N"; the rest then completes
        // "<NT>", which is removed as well.
        if (teken == u'>') // looked for in the result: taking one out may join the halves of another
            for (const QLatin1String merk : {QLatin1String("<NT>"), QLatin1String("</NT>")})
                if (uit.endsWith(merk, Qt::CaseInsensitive))
                    uit.chop(merk.size());
    }
    if (uit.size() == text.size())
        return;
    text = uit;
    // The key stays in gemeld until the file is forgotten, so this is reported once per file.
    if (const QString sleutel = QStringLiteral("<NT>"); !gemeld.contains(sleutel)) {
        gemeld.insert(sleutel);
        log(QStringLiteral("Regel %1: de opmaakcode <NT> is uit de tekst gehaald, ook waar hij verder in het bestand "
                           "staat")
                .arg(huidig.regelnummer),
            true);
    }
}

void ClsGedcomLezer::leesDatum()
{
    // The current line is reused, so the dates of an earlier line have to go, also when this one
    // has none.
    huidig.datum1 = huidig.datum2 = 0;
    huidig.datumZegtMeer = false;
    if (huidig.tag != gtDATE && huidig.tag != gt_DATE)
        return;
    // Each of the two tags has its own cache, because the same text is read differently for DATE
    // and for _DATE.
    auto& gelezen = gelezenDatums[huidig.tag == gt_DATE];
    auto eerder = gelezen.constFind(huidig.waarde);
    if (eerder == gelezen.constEnd())
        eerder = gelezen.insert(huidig.waarde, leesGedcomDatum(huidig.waarde, huidig.tag == gt_DATE));
    const GedcomDatum& datum = *eerder;
    huidig.datum1 = datum.begin;
    huidig.datum2 = datum.einde;
    huidig.datumZegtMeer = datum.zegtMeer;
    // The program's own form also says that there is no date. A line may be read twice.
    if (((datum.begin || datum.einde) && !datum.nietBegrepen) || huidig.waarde.isEmpty() || huidig.tag == gt_DATE)
        return;
    const QString melding = QStringLiteral("Datum niet begrepen op regel %1%2: %3")
                                .arg(huidig.regelnummer)
                                .arg(overWie ? QStringLiteral(", bij ") + overWie() : QString(), huidig.waarde);
    // The message contains the line number, so this holds back only a repeat for the same line, as
    // when the walk comes back to a record.
    if (!gemeld.contains(melding)) {
        gemeld.insert(melding);
        log(melding, true);
    }
}

bool ClsGedcomLezer::volgendeOnder(std::uint32_t niveau)
{
    // Lets loops be nested, each with the level of its own line. When the next line is at level 1,
    // a loop for level 1 ends without taking it and the loop for level 0 around it gets it.
    return volgende < regels.size() && regels[volgende].niveau > niveau && volgendeRegel();
}

void ClsGedcomLezer::slaRegelOver()
{
    // Only the index moves. The current line stays available, and its level decides where the
    // skipping ends.
    while (volgende < regels.size() && regels[volgende].niveau > huidig.niveau)
        ++volgende;
}
