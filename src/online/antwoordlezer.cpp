/*
 * Takes the answers of the online matching service apart by searching the text for keys and
 * brackets, without building a document tree. The XML envelope is opened first; its message type
 * decides whether the JSON inside is read as matches or as a token. Small search functions cut out
 * a block and read numbers and texts from it, and the larger ones fill one record with them. An
 * empty result means that the answer was unusable, which differs from a record with an error code.
 */
#include "online/antwoordlezer.h"
#include "platform/diagnose.h"
#include "platform/nsTekst.h"

using namespace Qt::StringLiterals;

namespace Antwoordlezer
{
namespace
{
using Match = ClsMyHeritageMatchRecord;

constexpr int berichtMatches = 4, berichtToken = 5;
constexpr int dagenGeldig = 30;

// The three lists of an answer, in the order in which they are read, and where their numbers go.
struct Matchlijst {
    const char* naam;
    eMatchType type;
    std::int32_t Match::*onbevestigd, Match::*bevestigd, Match::*afgewezen, Match::*score;
};
// One set of code reads all three lists: the member pointers tell which fields of the record each
// list fills.
constexpr Matchlijst matchlijsten[] = {
    {"record_matches", mtRecordMatches, &Match::recordOnbevestigd, &Match::recordBevestigd, &Match::recordAfgewezen,
     &Match::recordScore},
    {"smart_matches", mtSmartMatches, &Match::smartOnbevestigd, &Match::smartBevestigd, &Match::smartAfgewezen,
     &Match::smartScore},
    {"all", mtAlleMatches, &Match::alleOnbevestigd, &Match::alleBevestigd, &Match::alleAfgewezen, &Match::alleScore},
};

std::uint32_t JsonValueAddKind(const QString& naam)
{
    static const QStringList namen =
        u"father mother birthdate birthplace deathdate deathplace burialplace story personalphoto additionalphoto "
        "middlename occupation residence education sibling spouse child"_s.split(u' ');
    // Not found gives -1, so an unknown name becomes 0, "father" 1 and "child" 17. The number
    // follows from the position, so a name put in between shifts those behind it.
    return std::uint32_t(namen.indexOf(naam.toLower()) + 1);
}

// The position behind the first colon that follows the key; -1 when there is none.
qsizetype naDubbelePunt(const QByteArray& text, const char* sleutel)
{
    // The key is found as plain text at its first occurrence. Names such as "pending" return in
    // each list, so callers cut out the block of one list first.
    const qsizetype naam = text.indexOf(sleutel);
    const qsizetype punt = naam < 0 ? -1 : text.indexOf(':', naam);
    return punt < 0 ? -1 : punt + 1;
}

struct Blok {
    QByteArray text; // with its brackets; empty when there is none
    qsizetype begin = 0;
};

// The bracketed block that follows the key. One that is never closed runs to the end of the text.
Blok JsonElementBlock(const QByteArray& text, const char* sleutel, char open = '{', char sluit = '}',
                      qsizetype vanaf = 0)
{
    const qsizetype naam = text.indexOf(sleutel, vanaf);
    const qsizetype begin = naam < 0 ? -1 : text.indexOf(open, naam);
    if (begin < 0)
        return {};
    // The second half of the condition lets the loop start while the depth is still 0. It stops
    // just behind the matching bracket: in "{a{b}c}" the depth rises to 2, is back at 0 after the
    // seventh character, and the block is the whole text.
    qsizetype einde = begin;
    for (int diepte = 0; einde < text.size() && (diepte > 0 || einde == begin); ++einde)
        diepte += (text[einde] == open) - (text[einde] == sluit);
    return {text.mid(begin, einde - begin), begin};
}

std::optional<QByteArray> XmlElementText(const QByteArray& text, QByteArrayView open, QByteArrayView sluit)
{
    // When the opening tag is missing `begin` has no meaning, but then it isn't used. An element
    // without content gives an empty text, a missing one gives no value.
    const qsizetype tag = text.indexOf(open), begin = tag + open.size();
    const qsizetype einde = tag < 0 ? -1 : text.indexOf(sluit, begin);
    if (einde < 0)
        return std::nullopt;
    return text.mid(begin, einde - begin);
}

void JsonAggregateValueAdd(const QByteArray& totaal, const Matchlijst& lijst, ClsMyHeritageMatchCompleteRecord& uit)
{
    const QByteArray blok = JsonElementBlock(totaal, lijst.naam).text;
    uit.match.*lijst.score = JsonElementInt(blok, "score").value_or(0);
    const Blok factoren = JsonElementBlock(blok, "factors", '[', ']');
    if (factoren.text.isEmpty())
        return;
    // The positions count from the start of `blok`. Each search begins right behind the previous
    // object, so braces nested in a factor aren't taken for a new one, and an empty block ends the
    // loop.
    for (Blok factor = JsonElementBlock(blok, "{", '{', '}', factoren.begin); !factor.text.isEmpty();
         factor = JsonElementBlock(blok, "{", '{', '}', factor.begin + factor.text.size())) {
        ClsMyHeritageValueAddRecord& gegeven = uit.valueAdds.emplace_back();
        gegeven.matchType = lijst.type;
        if (const auto naam = JsonElementString(factor.text, "name"))
            gegeven.soort = JsonValueAddKind(*naam);
        // Only "adds" gives 0; another word gives 1, and without the key the field keeps its
        // initial value.
        if (const auto modifier = JsonElementString(factor.text, "modifier"))
            gegeven.modifier = *modifier == u"adds" ? 0 : 1;
    }
}

void JsonParseResponseMatch(const QByteArray& json, const Matchlijst& lijst, ClsMyHeritageMatchCompleteRecord& uit)
{
    const QByteArray blok = JsonElementBlock(json, lijst.naam).text;
    uit.match.*lijst.onbevestigd = JsonElementInt(blok, "pending").value_or(0);
    uit.match.*lijst.bevestigd = JsonElementInt(blok, "confirmed").value_or(0);
    uit.match.*lijst.afgewezen = JsonElementInt(blok, "rejected").value_or(0);
    // The scores and factors are in a separate object, where the same list names return.
    JsonAggregateValueAdd(JsonElementBlock(json, "aggregate_value_add").text, lijst, uit);
}

void JsonExternalMatches(const QByteArray& json, Match& match)
{
    // Only the part behind the last dash counts: "individual-12-345" gives 345. Text that isn't a
    // number gives 0.
    if (const auto id = JsonElementString(JsonElementBlock(json, "external_matches").text, "individual_id"))
        match.persoonId = id->section(u'-', -1).toUInt();
}

// Whether an object that was opened is never closed. Without a length in the headers nothing else shows that the line
// broke halfway.
bool isAfgebroken(const QByteArray& json)
{
    int diepte = 0;
    bool inTekst = false;
    for (qsizetype i = 0; i < json.size(); ++i) {
        // Skips the character behind a backslash, so that an escaped quote doesn't end the text.
        // Braces inside a text don't count, otherwise a brace in a name could hide a broken answer
        // or suggest one.
        if (inTekst && json[i] == '\\')
            ++i;
        else if (json[i] == '"')
            inTekst = !inTekst;
        else if (!inTekst)
            diepte += (json[i] == '{') - (json[i] == '}');
    }
    return diepte > 0;
}

bool leesFout(const QByteArray& json, ClsMyHeritageMatchCompleteRecord& uit)
{
    // Only a numeric code makes it an error answer; the record stays untouched otherwise.
    const auto code = JsonElementInt(json, "error");
    if (code) {
        uit.foutcode = *code;
        uit.foutomschrijving = JsonElementString(json, "error_description").value_or(QString());
    }
    return code.has_value();
}
} // namespace

std::optional<int> JsonElementInt(const QByteArray& text, const char* sleutel)
{
    qsizetype begin = naDubbelePunt(text, sleutel);
    if (begin < 0)
        return std::nullopt;
    while (begin < text.size() && text[begin] == ' ')
        ++begin;
    qsizetype einde = begin;
    // Only digits are taken, so a negative number, a value in quotes or one too large for an int
    // gives no value and is reported. A missing key gives no value either, but silently, since
    // many keys are optional.
    while (einde < text.size() && text[einde] >= '0' && text[einde] <= '9')
        ++einde;
    bool isGetal = false;
    const int getal = text.mid(begin, einde - begin).toInt(&isGetal);
    if (isGetal)
        return getal;
    Diagnose::fout(u"ClsThreadVusko::JsonElementInt: "_s + QLatin1String(sleutel));
    return std::nullopt;
}

std::optional<QString> JsonElementString(const QByteArray& text, const char* sleutel)
{
    const qsizetype waarde = naDubbelePunt(text, sleutel);
    if (waarde < 0)
        return std::nullopt;
    // A key without a quoted text behind it gives an empty text, to be told apart from a missing
    // key. A text that is never closed runs to the end.
    const qsizetype open = text.indexOf('"', waarde);
    if (open < 0)
        return QString();
    const qsizetype sluit = text.indexOf('"', open + 1);
    return QString::fromUtf8(text.mid(open + 1, sluit < 0 ? -1 : sluit - open - 1));
}

Resultaat JsonParseResponse(const QByteArray& json, ClsMyHeritageRateLimitingRecord& limieten)
{
    constexpr int teVeelVerzoeken = 429, nietBeschikbaar = 503;
    ClsMyHeritageMatchCompleteRecord uit;
    // Stamped before the error check, so that an error record carries its date and service as
    // well.
    stempelMatch(uit.match, dagenGeldig, 0, 0);
    uit.match.dienst = dienstMyHeritage;
    if (leesFout(json, uit)) {
        uit.retryAfter = JsonElementInt(json, "retry_after").value_or(0);
        // Only these two codes pass the waiting time on to the shared limits; with other errors it
        // stays in the record.
        if (uit.foutcode == teVeelVerzoeken || uit.foutcode == nietBeschikbaar)
            limieten.retryAfter = uit.retryAfter;
        return uit;
    }
    const auto verzoekId = JsonElementString(json, "request_id");
    const auto aantal = JsonElementInt(json, "count");
    // One of the two keys is enough to recognise an answer with matches.
    if ((!verzoekId && !aantal) || isAfgebroken(json))
        return std::nullopt; // taking it for "no matches" would wipe out the stored result
    // JSON may write a slash as "\/", which has to be undone before the link can be used.
    uit.link = JsonElementString(json, "link").value_or(QString()).replace(u"\\/"_s, u"/"_s);
    // Cuts off an id that is too long and closes it with a zero.
    qstrncpy(uit.match.verzoekId, verzoekId.value_or(QString()).toLatin1().constData(), sizeof uit.match.verzoekId);
    uit.match.matchConfidence = JsonElementInt(json, "match_confidence").value_or(0);
    uit.match.aantalMatches = aantal.value_or(0);
    for (const Matchlijst& lijst : matchlijsten)
        JsonParseResponseMatch(json, lijst, uit);
    JsonExternalMatches(json, uit.match);
    return uit;
}

ClsMyHeritageMatchCompleteRecord JsonParseToken(const QByteArray& json)
{
    ClsMyHeritageMatchCompleteRecord uit;
    // An error leaves the token empty.
    if (leesFout(json, uit))
        return uit;
    ClsDatumEnTijd verloopt;
    verloopt.telTijdOp(0, std::int16_t(JsonElementInt(json, "life_time").value_or(0)), 0, 0);
    uit.token.zetTekst(JsonElementString(json, "bearer_token").value_or(QString()));
    uit.token.zetToken(verloopt);
    uit.match.dienst = dienstMyHeritage;
    return uit;
}

Resultaat pakEnvelopUit(const QByteArray& antwoord, ClsMyHeritageRateLimitingRecord& limieten)
{
    // The opening tag is searched without its closing bracket, so that it is also found when it
    // has attributes.
    const auto bericht = XmlElementText(antwoord, "<Message", "</Message>");
    if (!bericht)
        return std::nullopt;
    // A missing type counts as 0, which matches neither kind and gives no result.
    const int type = NsTekst::strToInt(
        QString::fromUtf8(XmlElementText(*bericht, "<MessageType>", "</MessageType>").value_or(QByteArray("0"))));
    const auto json = XmlElementText(antwoord, "<JSON>", "</JSON>");
    if (json && type == berichtMatches)
        return JsonParseResponse(*json, limieten);
    if (json && type == berichtToken)
        return JsonParseToken(*json);
    return std::nullopt;
}
} // namespace Antwoordlezer
