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

// The numbers of the lines in which these places are.
std::vector<std::uint32_t> regelsVan(const std::vector<qsizetype>& plaatsen, QByteArrayView bytes)
{
    std::vector<std::uint32_t> regels;
    std::uint32_t regel = 1;
    qsizetype i = 0;
    for (const qsizetype plaats : plaatsen) {
        for (; i < plaats; ++i)
            regel += bytes[i] == '\n' || (bytes[i] == '\r' && bytes[i + 1] != '\n');
        regels.push_back(regel);
    }
    return regels;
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
    std::vector<qsizetype> beschadigd;
    // In an ANSI file hardly any letter with an accent is UTF-8 by chance. What the file says of itself counts for one.
    std::size_t goed = bytes.contains("1 CHAR UTF");
    for (QByteArrayView rest = bytes; !rest.isEmpty();) {
        const auto ascii = std::find_if(rest.begin(), rest.end(), [](char byte) { return byte & 0x80; }) - rest.begin();
        uit += rest.first(ascii);
        rest = rest.sliced(ascii);
        if (rest.isEmpty())
            break;
        bool isHeel = false;
        const qsizetype lengte = leesLetter(rest, isHeel);
        const qsizetype knip = isHeel || lengte == 0 ? 0 : leesKnip(rest.sliced(lengte));
        if (knip) { // the other half may stand behind it
            const QByteArrayView na = rest.sliced(lengte + knip);
            const auto meer =
                std::find_if_not(na.begin(), na.begin() + std::min<qsizetype>(na.size(), 3), isVervolgbyte);
            const QByteArray letter = rest.first(lengte).toByteArray().append(na.first(meer - na.begin()));
            if (const qsizetype samen = leesLetter(letter, isHeel); isHeel) {
                uit.append(letter.first(samen)).append(rest.sliced(lengte, knip));
                rest = na.sliced(samen - lengte);
                ++goed;
                continue;
            }
        }
        if (isHeel) {
            uit += rest.first(lengte);
            ++goed;
        } else {
            uit += "\xEF\xBF\xBD";
            beschadigd.push_back(rest.begin() - QByteArrayView(bytes).begin());
        }
        rest = rest.sliced(std::max<qsizetype>(lengte, 1));
    }
    if (!heeftMerk && beschadigd.size() > goed)
        return {};
    const std::vector<std::uint32_t> regels = regelsVan(beschadigd, bytes);
    bytes = uit;
    return regels;
}
