/*
 * Turns one logical line at a time into physical lines, and those into bytes. A write method
 * builds the line in `regel`; schrijfWaarde notes whether the character set can hold it, cuts it
 * up and appends the pieces to `buffer`. Once that holds 64 * 1024 characters, spoel encodes it in
 * one go and hands the bytes to the stream. schrijfBom passes the buffer by, so it has to come
 * before the first spoel.
 */
#include "clsGedcomRegelschrijver.h"
#include "gedcom/ansel.h"
#include "platform/nsTekst.h"
#include "platform/stroom.h"
#include "services/nsTekstbestand.h"
#include <QRegularExpression>
#include <QtEndian>
#include <charconv>

using namespace Qt::StringLiterals;

namespace
{
constexpr qsizetype langsteRest = 249; // what is longer is cut
constexpr qsizetype stuklengte = 248;
constexpr qsizetype buffergrootte = 64 * 1024;
constexpr char16_t bytevolgordemerk = 0xFEFF, woordverbinder = 0x2060;

constexpr std::pair<QStringView, QStringView> zevenBits[] = {
    {u"ÀÁÂÃÄÅ", u"A"}, {u"àáâãäå", u"a"}, {u"Ç", u"C"},  {u"ç", u"c"},  {u"ÈÉÊË", u"E"},  {u"èéêë€", u"e"},
    {u"ÌÍÎÏ", u"I"},   {u"ìíîï¡", u"i"},  {u"Ñ", u"N"},  {u"ñ", u"n"},  {u"ÒÓÔÕÖ", u"O"}, {u"òóôõö°", u"o"},
    {u"ÙÚÛÜ", u"U"},   {u"ùúûü", u"u"},   {u"ÝŸ", u"Y"}, {u"ýÿ", u"y"}, {u"Æ", u"AE"},    {u"æ", u"ae"},
    {u"Œ", u"OE"},     {u"œ", u"oe"},     {u"ß", u"sz"}, {u"Ð", u"D"},  {u"ð", u"d"},     {u"Þ", u"P"},
    {u"þ", u"p"},      {u"Ø", u"O"},      {u"ø", u"o"},  {u"£", u"L"},  {u"©", u"c"},     {u"®", u"r"},
    {u"±¿", u" "}};

// A character below 0x80 stays as it is, one in the table gets its replacement, and the rest
// become a question mark. The result can be longer than the text: "Æß" gives "AEsz".
QByteArray naarZevenBits(QStringView text)
{
    QString uit;
    uit.reserve(text.size());
    for (const QChar teken : text) {
        const auto* rij = teken.unicode() < 0x80
                              ? std::end(zevenBits)
                              : std::find_if(std::begin(zevenBits), std::end(zevenBits),
                                             [teken](const auto& r) { return r.first.contains(teken); });
        if (rij != std::end(zevenBits))
            uit += rij->second;
        else if (teken.unicode() < 0x80)
            uit += teken;
        else if (!teken.isLowSurrogate()) // its first half has become a question mark
            uit += u'?';
    }
    return uit.toLatin1();
}

QByteArray naarUtf16(QStringView text, bool hoogEerst)
{
    QByteArray uit(text.size() * 2, Qt::Uninitialized);
    char* doel = uit.data();
    for (const QChar teken : text) {
        // U+FEFF within a text could be taken for another byte order mark. The word joiner is just
        // as invisible and also forbids a line break.
        const quint16 eenheid = teken == bytevolgordemerk ? woordverbinder : teken.unicode();
        hoogEerst ? qToBigEndian(eenheid, doel) : qToLittleEndian(eenheid, doel);
        doel += 2;
    }
    return uit;
}
} // namespace

void ClsGedcomRegelschrijver::schrijfBom()
{
    const QByteArrayView merk = karakterset == tcUtf8MetMerk ? "\xEF\xBB\xBF"
                                : karakterset == tcUtf16be   ? "\xFE\xFF"
                                : karakterset == tcUtf16le   ? "\xFF\xFE"
                                                             : "";
    if (!merk.isEmpty())
        stroom.schrijfPrecies(merk.data(), merk.size());
}

QStringView ClsGedcomRegelschrijver::karaktersetNaam() const
{
    // Indexed by the number of the set, so the names must keep the order of eTekstcodering.
    static constexpr QStringView namen[] = {u"ASCII", u"ANSEL", u"ANSI", u"UTF-8", u"UTF-8", u"UNICODE", u"UNICODE"};
    return karakterset >= tcAscii && karakterset <= tcUtf16le ? namen[karakterset] : QStringView();
}

void ClsGedcomRegelschrijver::voegGetalToe(qint64 getal)
{
    // Room for the longest qint64, -9223372036854775808, which has 20 characters; to_chars adds no
    // closing zero.
    char cijfers[20];
    regel += QLatin1String(cijfers, std::to_chars(std::begin(cijfers), std::end(cijfers), getal).ptr);
}

void ClsGedcomRegelschrijver::schrijfVervolg(int niveau, const QString& text)
{
    // The text starts one level down, but schrijfWaarde gets the level itself, as it adds the one
    // for CONT and CONC. So level 0 gives "1 CONC" here and "1 CONT" for what follows, side by
    // side.
    stelSamen(niveau + 1, u"CONC ", text);
    regel.replace(u'@', u"@@"_s);
    schrijfWaarde(niveau);
}

// Other programs read each line by itself, and many drop the blanks at its ends. So the cut lies within a word, and not
// within a character or a doubled at sign. In ANSEL an accent stands before its letter, so that it cannot follow on the
// next line.
qsizetype ClsGedcomRegelschrijver::zoekSplitspositie(QStringView rest) const
{
    // Places 248 down to 209 are tried, first for one without a blank on either side, then for one
    // that is merely whole. The caller passes more than 249 characters, so rest[248] exists.
    constexpr qsizetype eerste = stuklengte - 40;
    const auto isHeel = [&](qsizetype plaats) {
        // At signs pair up from the start of their run. In "a@@b" place 2 has one sign before it
        // and one after, so a cut there would split the pair; place 3 will do.
        qsizetype apenstaarten = 0;
        while (apenstaarten < plaats && rest[plaats - 1 - apenstaarten] == u'@')
            ++apenstaarten;
        return !rest[plaats].isLowSurrogate() && !(karakterset == tcAnsel && rest[plaats].isMark()) &&
               !(rest[plaats] == u'@' && apenstaarten % 2);
    };
    for (const bool inWoord : {true, false})
        for (qsizetype plaats = stuklengte; plaats > eerste; --plaats)
            if (isHeel(plaats) && !(inWoord && (rest[plaats] == u' ' || rest[plaats - 1] == u' ')))
                return plaats;
    return stuklengte;
}

// Whether a reader finds the line as it was.
bool ClsGedcomRegelschrijver::komtHeelTerug() const
{
    const bool isUnicode = karakterset >= tcUtf8MetMerk && karakterset <= tcUtf16le;
    if (isUnicode || std::all_of(regel.begin(), regel.end(), [](QChar teken) { return teken.unicode() < 0x80; }))
        return true;
    if (karakterset != tcAnsel)
        return karakterset == tcAnsi && NsTekst::pastInAnsi(regel);
    // Both sides are composed before comparing, since a letter with a loose accent and the single
    // character for it count as the same text.
    QString terug = NsTekst::vanAnsi(NsAnsel::vanTekst(regel));
    NsAnsel::naarTekst(terug);
    return terug.normalized(QString::NormalizationForm_C) == regel.normalized(QString::NormalizationForm_C);
}

void ClsGedcomRegelschrijver::schrijfWaarde(int niveau)
{
    aantalVerminkt += !komtHeelTerug();
    // A lone CR or LF ends a line for every reader too: what follows would be lost, or be read as a record.
    static const QRegularExpression regeleinde(u"\r\n?|\n"_s);
    if (regel.contains(u'\n') || regel.contains(u'\r'))
        regel.replace(regeleinde, u"\r\n"_s);

    QStringView rest = regel;
    while (!rest.isEmpty()) {
        // A break within the first 248 characters ends the piece. One at place 248 waits for the
        // next round: with its LF the rest is at least 250 long, so zoekSplitspositie cuts no
        // later than the CR, and CR and LF stay together.
        const qsizetype einde = rest.left(stuklengte).indexOf(u'\r');
        const qsizetype lengte = einde >= 0 ? einde : rest.size() > langsteRest ? zoekSplitspositie(rest) : rest.size();
        buffer.append(rest.first(lengte)).append(QStringView(u"\r\n"));
        rest = rest.sliced(einde >= 0 ? lengte + 2 : lengte);
        if (!rest.isEmpty())
            buffer += QString::number(niveau + 1) + (einde >= 0 ? u" CONT "_s : u" CONC "_s);
    }
    if (buffer.size() >= buffergrootte)
        spoel();
}

void ClsGedcomRegelschrijver::spoel()
{
    // The buffer holds whole lines, so no surrogate pair, and no accent with its letter, is spread
    // over two calls of the encoder.
    schrijfTekst(buffer);
    buffer.resize(0);
}

void ClsGedcomRegelschrijver::schrijfTekst(QStringView text)
{
    QByteArray bytes;
    switch (karakterset) {
    case tcAnsel:
        bytes = NsAnsel::vanTekst(text);
        break;
    case tcAnsi:
        bytes = NsTekst::naarAnsi(text);
        break;
    case tcUtf8MetMerk:
    case tcUtf8:
        bytes = text.toUtf8();
        break;
    case tcUtf16be:
    case tcUtf16le:
        bytes = naarUtf16(text, karakterset == tcUtf16be);
        break;
    default:
        bytes = naarZevenBits(text);
    }
    stroom.schrijfPrecies(bytes.constData(), bytes.size());
}
