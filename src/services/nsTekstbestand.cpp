/*
 * Reads a text file whole and turns its bytes into a QString. The encoding is found in two steps:
 * a byte-order mark in the first four bytes decides, and without one the whole content goes
 * through a UTF-8 automaton, with ANSI as the answer when it faults. LeesTekstBestandInBuffer
 * passes the bytes through the caller's mending step before it looks for the encoding, so mending
 * can change the outcome. Failures leave as an Exception.
 */
#include "nsTekstbestand.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/groteBladen.h"
#include "platform/nsTekst.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include <QStringDecoder>
#include <QtEndian>
#include <array>
#include <cstring>
#include <limits>
#include <optional>

namespace
{
// The two states that the code tests by name; the others exist only as row numbers of
// `overgangen`.
constexpr int begin = 0, fout = 1;

// Bytes that play the same part in every character belong to one class.
constexpr std::array<std::uint8_t, 256> byteklassen = [] {
    constexpr struct {
        int eerste, laatste, klasse;
    } reeksen[] = {{0x80, 0x8F, 1},  {0x90, 0x9F, 2},  {0xA0, 0xBF, 3}, {0xC0, 0xC1, 4}, {0xC2, 0xDF, 5},
                   {0xE0, 0xE0, 6},  {0xE1, 0xEC, 7},  {0xED, 0xED, 8}, {0xEE, 0xEF, 7}, {0xF0, 0xF0, 9},
                   {0xF1, 0xF3, 10}, {0xF4, 0xF4, 11}, {0xF5, 0xFF, 4}};
    // Starts as all zeros, so bytes below 0x80, which no range names, keep class 0.
    std::array<std::uint8_t, 256> uit{};
    for (const auto& reeks : reeksen)
        for (int b = reeks.eerste; b <= reeks.laatste; ++b)
            uit[b] = reeks.klasse;
    return uit;
}();

// The next state, by state and class. 2 and 3 wait for one and two more bytes; 4 to 8 follow E0, ED, F0, F1-F3 and F4,
// whose second byte decides about overlong forms, surrogates and the end of Unicode.
constexpr std::uint8_t overgangen[9][12] = {
    {0, 1, 1, 1, 1, 2, 4, 3, 5, 6, 7, 8}, {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}, {1, 0, 0, 0, 1, 1, 1, 1, 1, 1, 1, 1},
    {1, 2, 2, 2, 1, 1, 1, 1, 1, 1, 1, 1}, {1, 1, 1, 2, 1, 1, 1, 1, 1, 1, 1, 1}, {1, 2, 2, 1, 1, 1, 1, 1, 1, 1, 1, 1},
    {1, 1, 3, 3, 1, 1, 1, 1, 1, 1, 1, 1}, {1, 3, 3, 3, 1, 1, 1, 1, 1, 1, 1, 1}, {1, 3, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}};

// Logs the message before throwing it.
[[noreturn]] void meld(const QString& text)
{
    Diagnose::fout(text);
    throw Exception(text);
}

[[noreturn]] void meldInlezen(const QString& pad)
{
    meld(QStringLiteral("Fout tijdens inlezen bestand ") + pad);
}

// Not shared: half of a file that is being written says nothing about its encoding.
Bestandsstroom openAlleen(const QString& pad)
{
    return Bestandsstroom(pad, Bestandsstroom::alleen);
}

QByteArray leesAlles(const QString& pad, Bestandsstroom& bestand)
{
    // bepaalTekstcodering has already read the first four bytes from this stream.
    bestand.zoek(0);
    QByteArray bytes(bestand.grootte(), Qt::Uninitialized);
    maakGroteBladen(bytes.constData(), std::size_t(bytes.size()));
    if (bestand.lees(bytes.data(), bytes.size()) != bytes.size())
        meldInlezen(pad);
    return bytes;
}

// By the first four bytes alone, when they can tell.
std::optional<eTekstcodering> coderingVanMerk(QByteArrayView bytes)
{
    // Shorter files count as ANSI without a further look, also when they hold just the three bytes
    // of a UTF-8 mark. An empty file ends up here too.
    if (bytes.size() < 4)
        return tcAnsi;
    if (bytes.startsWith("\xEF\xBB\xBF"))
        return tcUtf8MetMerk;
    // Must come before the test for UTF-16: FF FE 00 00 also begins with FF FE. The length is
    // given because a view made from a plain literal ends at its first zero byte.
    if (bytes.startsWith(QByteArrayView("\xFF\xFE\0\0", 4)))
        return tcUtf32le;
    if (bytes.startsWith(QByteArrayView("\0\0\xFE\xFF", 4)))
        return tcUtf32be;
    if (bytes.startsWith("\xFF\xFE"))
        return tcUtf16le;
    if (bytes.startsWith("\xFE\xFF"))
        return tcUtf16be;
    return {};
}

// Only a fault makes it ANSI. Plain ASCII gives UTF-8, and so does a file that breaks off within
// its last character; vanUtf8 refuses that one later.
eTekstcodering coderingVanInhoud(QByteArrayView bytes)
{
    int toestand = begin;
    return NsBestand::controleerUtf8(toestand, bytes.data(), bytes.size()) == fout ? tcAnsi : tcUtf8;
}

QString vanUtf8(const QString& pad, const QByteArray& bytes)
{
    // Checked beforehand because the decoder would put replacement characters in place of bad
    // bytes and go on. Any state but `begin` is refused, so a character cut off at the end counts
    // as damage.
    int toestand = begin;
    if (NsBestand::controleerUtf8(toestand, bytes.constData(), bytes.size()) != begin)
        meld(QStringLiteral("Fout 1113 tijdens inlezen bestand ") + pad);
    QStringDecoder omzetter(QStringDecoder::Utf8); // drops the mark at the start
    // Room for the worst case; the end pointer that the decoder returns tells how much of it was
    // used.
    QString uit(omzetter.requiredSpace(bytes.size()), Qt::Uninitialized);
    maakGroteBladen(uit.constData(), std::size_t(uit.size()) * sizeof(QChar));
    uit.truncate(omzetter.appendToBuffer(uit.data(), bytes) - uit.constData());
    return uit;
}

// Needs at least the two bytes of the mark, which coderingVanMerk guarantees by asking for four.
// Ten bytes give 10 / 2 - 1 = 4 units; an odd eleventh byte is left out.
QString vanUtf16(const QByteArray& bytes, bool omgekeerd)
{
    QString uit(bytes.size() / 2 - 1, Qt::Uninitialized); // behind the mark
    if (omgekeerd)
        qFromBigEndian<quint16>(bytes.constData() + 2, uit.size(), uit.data());
    else
        std::memcpy(uit.data(), bytes.constData() + 2, std::size_t(uit.size()) * 2);
    return uit;
}

QString naarTekst(const QString& pad, const QByteArray& bytes, eTekstcodering codering)
{
    switch (codering) {
    case tcUtf8MetMerk:
    case tcUtf8:
        return vanUtf8(pad, bytes);
    case tcUtf16be:
        return vanUtf16(bytes, true);
    case tcUtf16le:
        return vanUtf16(bytes, false);
    default:
        return bytes.isEmpty() ? QString() : NsTekst::vanAnsi(bytes);
    }
}
} // namespace

int NsBestand::controleerUtf8(int& toestand, const void* bytes, std::int64_t aantal)
{
    const auto* p = static_cast<const std::uint8_t*>(bytes);
    for (const auto* einde = p + aantal; p < einde && toestand != fout; ++p) {
        for (std::uint64_t acht; toestand == begin && einde - p > 8; p += 8) { // most text is plain ASCII
            std::memcpy(&acht, p, 8);
            if (acht & 0x8080808080808080u)
                break;
        }
        // The bytes E2 82 AC have classes 7, 1 and 3 and lead from 0 through 3 and 2 back to 0. E0
        // 80 goes to 4 and then to 1, being an overlong form.
        toestand = overgangen[toestand][byteklassen[*p]];
    }
    return toestand;
}

// A file with a mark is judged by these four bytes; the rest is read only when they tell nothing.
eTekstcodering NsBestand::bepaalTekstcodering(const QString& pad)
{
    Bestandsstroom bestand = openAlleen(pad);
    char eerste[4];
    const auto codering = coderingVanMerk({eerste, bestand.lees(eerste, 4)});
    return codering ? *codering : coderingVanInhoud(leesAlles(pad, bestand));
}

QString NsBestand::LeesTekstBestandInBuffer(const QString& pad, eTekstcodering& codering,
                                            const std::function<void(QByteArray& bytes)>& herstel)
{
    if (!Bestandssysteem::bestaat(pad))
        return {};
    try {
        // The stream lives only within this lambda, so it is gone before the mending and decoding
        // begin.
        QByteArray bytes = [&] {
            Bestandsstroom bestand = openAlleen(pad);
            return leesAlles(pad, bestand);
        }();
        if (herstel)
            herstel(bytes);
        const auto merk = coderingVanMerk(bytes);
        // Set before UTF-32 is refused, so the caller learns the encoding in that case too.
        codering = merk ? *merk : coderingVanInhoud(bytes);
        if (codering == tcUtf32be || codering == tcUtf32le)
            meld(QStringLiteral("Kwistel kan geen UTF32-bestanden lezen"));
        QString text = naarTekst(pad, bytes, codering);
        // Joins the path of a real shortage of memory, so both give the same message about the
        // size.
        if (text.size() >= std::numeric_limits<std::int32_t>::max())
            throw std::bad_alloc(); // positions in texts are 32-bit
        return text.replace(QChar(0xFEFF), QChar(0x2060));
    } catch (const std::bad_alloc&) {
        meld(QStringLiteral("Bestand %1 is te groot om in te kunnen lezen.").arg(pad));
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("LeesTekstBestandInBuffer"), e);
        throw;
    }
}
