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
    {u"þ", u"p"},      {u"Øø", u"0"},     {u"£", u"L"},  {u"©", u"c"},  {u"®", u"r"},     {u"±¿", u" "}};

QByteArray naarZevenBits(QStringView text)
{
    QString uit;
    uit.reserve(text.size());
    for (const QChar teken : text) {
        const auto* rij = teken.unicode() < 0x80
                              ? std::end(zevenBits)
                              : std::find_if(std::begin(zevenBits), std::end(zevenBits),
                                             [teken](const auto& r) { return r.first.contains(teken); });
        if (rij == std::end(zevenBits))
            uit += teken;
        else
            uit += rij->second;
    }
    return NsTekst::naarAnsi(uit);
}

QByteArray naarUtf16(QStringView text, bool hoogEerst)
{
    QByteArray uit(text.size() * 2, Qt::Uninitialized);
    char* doel = uit.data();
    for (const QChar teken : text) {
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
    static constexpr QStringView namen[] = {u"ASCII", u"ANSEL", u"ANSI", u"UTF-8", u"UTF-8", u"UNICODE", u"UNICODE"};
    return karakterset >= tcAscii && karakterset <= tcUtf16le ? namen[karakterset] : QStringView();
}

void ClsGedcomRegelschrijver::voegGetalToe(qint64 getal)
{
    char cijfers[20];
    regel += QLatin1String(cijfers, std::to_chars(std::begin(cijfers), std::end(cijfers), getal).ptr);
}

void ClsGedcomRegelschrijver::schrijfVervolg(int niveau, const QString& text)
{
    stelSamen(niveau + 1, u"CONC ", text);
    regel.replace(u'@', u"@@"_s);
    schrijfWaarde(niveau);
}

// A character that takes two code units stays whole. In ANSEL an accent stands before its letter, so that it cannot
// follow on the next line.
qsizetype ClsGedcomRegelschrijver::zoekSplitspositie(QStringView rest) const
{
    constexpr qsizetype meesteAccenten = 8;
    qsizetype plaats = stuklengte;
    while (karakterset == tcAnsel && rest[plaats].isMark() && plaats > stuklengte - meesteAccenten)
        --plaats;
    return rest[plaats].isLowSurrogate() ? plaats - 1 : plaats;
}

void ClsGedcomRegelschrijver::schrijfWaarde(int niveau)
{
    // A lone CR or LF ends a line for every reader too: what follows would be lost, or be read as a record.
    static const QRegularExpression regeleinde(u"\r\n?|\n"_s);
    if (regel.contains(u'\n') || regel.contains(u'\r'))
        regel.replace(regeleinde, u"\r\n"_s);

    QStringView rest = regel;
    while (!rest.isEmpty()) {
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
