#include "utf8herstel.h"
#include "services/nsTekstbestand.h"

namespace
{
constexpr int heel = 0, fout = 1; // states of controleerUtf8

bool isVervolgbyte(char byte)
{
    return (byte & 0xC0) == 0x80;
}

// How many of the first bytes can begin one letter; `isHeel` tells whether they are all of it.
qsizetype leesLetter(QByteArrayView bytes, bool& isHeel)
{
    int toestand = heel;
    qsizetype lengte = 0;
    do {
        if (lengte == bytes.size() || NsBestand::controleerUtf8(toestand, bytes.data() + lengte, 1) == fout) {
            isHeel = false;
            return lengte;
        }
        ++lengte;
    } while (toestand != heel);
    isHeel = true;
    return lengte;
}

// The line end, level and tag between the two halves of a text that a program cut by bytes; 0 when that isn't what
// follows.
qsizetype leesKnip(QByteArrayView bytes)
{
    qsizetype plaats = bytes.startsWith("\r\n") ? 2 : bytes.startsWith('\n') || bytes.startsWith('\r') ? 1 : 0;
    if (plaats == 0)
        return 0;
    const auto slaOver = [&](QByteArrayView tekens) {
        const qsizetype begin = plaats;
        while (plaats < bytes.size() && tekens.contains(bytes[plaats]))
            ++plaats;
        return plaats > begin;
    };
    slaOver(" \t");
    return slaOver("0123456789") && slaOver(" \t") && bytes.sliced(plaats).startsWith("CONC ") ? plaats + 5 : 0;
}
} // namespace

std::vector<std::uint32_t> herstelUtf8(QByteArray& bytes)
{
    int toestand = heel;
    const bool heeftMerk = bytes.startsWith("\xEF\xBB\xBF");
    if (bytes.startsWith("\xFF\xFE") || bytes.startsWith("\xFE\xFF") || // UTF-16
        NsBestand::controleerUtf8(toestand, bytes.constData(), bytes.size()) == heel)
        return {};

    QByteArray uit;
    uit.reserve(bytes.size() + bytes.size() / 8);
    std::vector<std::uint32_t> beschadigd;
    std::uint32_t regel = 1;
    // In an ANSI file hardly any letter with an accent is UTF-8 by chance. What the file says of itself counts for one.
    std::size_t goed = bytes.contains("1 CHAR UTF");
    for (QByteArrayView rest = bytes; !rest.isEmpty();) {
        if (rest.front() == '\n' || (rest.front() == '\r' && !rest.startsWith("\r\n")))
            ++regel;
        bool isHeel = false;
        const qsizetype lengte = leesLetter(rest, isHeel);
        if (isHeel) {
            uit += rest.first(lengte);
            rest = rest.sliced(lengte);
            goed += lengte > 1;
            continue;
        }
        if (const qsizetype knip = lengte ? leesKnip(rest.sliced(lengte)) : 0) {
            const QByteArrayView tussen = rest.sliced(lengte, knip), na = rest.sliced(lengte + knip);
            const qsizetype meer = std::find_if_not(na.begin(), na.end(), isVervolgbyte) - na.begin();
            const QByteArray letter = rest.first(lengte).toByteArray().append(na.first(std::min<qsizetype>(meer, 3)));
            if (const qsizetype samen = leesLetter(letter, isHeel); isHeel) {
                uit += letter.first(samen);
                uit += tussen;
                rest = na.sliced(samen - lengte);
                ++regel;
                ++goed;
                continue;
            }
        }
        uit += "\xEF\xBF\xBD";
        rest = rest.sliced(std::max<qsizetype>(lengte, 1));
        beschadigd.push_back(regel);
    }
    if (!heeftMerk && beschadigd.size() > goed)
        return {};
    bytes = uit;
    return beschadigd;
}
