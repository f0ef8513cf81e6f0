#include "clsVertaler.h"
#include "meldingen.h"
#include "nsBestand.h"
#include "nsKwistel.h"
#include "nsStringtool.h"
#include "nsTekstbestand.h"
#include "platform/nsTekst.h"
#include "sorteer.h"
#include <QHash>
#include <optional>
#include <shared_mutex>

namespace
{
struct Paar {
    QString bron, vertaling;
};

struct Tabellen {
    QHash<QString, QString> heen, terug;
    std::uint32_t taalnummer = 0;
};
// Never freed: texts are asked for until the very end.
Tabellen& tabellen()
{
    static auto* enige = new Tabellen;
    return *enige;
}
std::shared_mutex slot;
std::atomic<bool> staatAan = false; // spares the lock in a Dutch program

const QString regeleinde = QStringLiteral("\r\n");

QString zoek(QHash<QString, QString> Tabellen::*tabel, const QString& text)
{
    if (!staatAan || text.isEmpty())
        return text;
    const std::shared_lock lezen(slot);
    return (tabellen().*tabel).value(text, text);
}

qsizetype naWit(const QString& text, qsizetype i)
{
    while (i < text.size() && text[i].isSpace())
        ++i;
    return i;
}

// "_LANG( 7 )" in front of the pairs. Answers where they begin.
qsizetype leesKop(const QString& text, std::uint32_t& taalnummer)
{
    const QString kop = QStringLiteral("_LANG(");
    taalnummer = 0;
    if (!NsStringtool::gelijk(text.left(kop.size()), kop, NsStringtool::zonderHoofdletters))
        return 0;
    qsizetype i = naWit(text, kop.size());
    for (; i < text.size() && NsTekst::isCijfer(text[i]); ++i)
        taalnummer = taalnummer * 10 + (text[i].unicode() - u'0');
    return naWit(text, naWit(text, i) + 1);
}

// Reads one pair a line: "Dutch" = "translation". Nothing when the quotes don't come in pairs; `paren` then holds what
// stood before the fault. A text may hold line breaks, unless detailed logging asks for a check of every line.
bool leesParen(const QString& text, qsizetype plaats, std::vector<Paar>& paren)
{
    const qsizetype hoogstens = QStringView(text).mid(plaats).count(regeleinde);
    while (qsizetype(paren.size()) < hoogstens) {
        qsizetype tekens[4];
        tekens[0] = text.indexOf(u'"', plaats);
        if (tekens[0] < 0)
            break;
        const qsizetype regel = text.indexOf(regeleinde, tekens[0]);
        if (uitgebreidLoggen && (regel < 0 || QStringView(text).mid(tekens[0], regel - tekens[0]).count(u'"') != 4))
            return false;
        for (int i = 1; i < 4; ++i)
            if ((tekens[i] = text.indexOf(u'"', tekens[i - 1] + 1)) < 0)
                return false;
        paren.push_back(
            {text.mid(tekens[0] + 1, tekens[1] - tekens[0] - 1), text.mid(tekens[2] + 1, tekens[3] - tekens[2] - 1)});
        plaats = text.indexOf(regeleinde, tekens[3]);
        if (plaats < 0)
            break;
    }
    return true;
}

// Of several pairs with the same key the first in sorted order counts.
QHash<QString, QString> maakTabel(std::vector<Paar> paren, QString Paar::*sleutel, QString Paar::*waarde)
{
    sorteer(
        0, int(paren.size()),
        [&](int i, int j) {
            return NsStringtool::vergelijk(paren[i].*sleutel, paren[j].*sleutel, NsStringtool::exact);
        },
        [&](int i, int j) { std::swap(paren[i], paren[j]); });
    QHash<QString, QString> tabel;
    for (const Paar& paar : paren)
        if (!paar.vertaling.isEmpty() && !tabel.contains(paar.*sleutel)) // an empty translation is none
            tabel.insert(paar.*sleutel, paar.*waarde);
    return tabel;
}
} // namespace

QString ClsVertaler::vertaal(const QString& text)
{
    const QString vertaald = zoek(&Tabellen::heen, text);
    if (vertaald != text || !staatAan || !text.contains(u'&'))
        return vertaald;
    // Tables that don't know the key of a caption have its text.
    const QString kaal = QString(text).remove(u'&'), zonderToets = zoek(&Tabellen::heen, kaal);
    return zonderToets == kaal ? text : zonderToets;
}

QString ClsVertaler::vertaalTerug(const QString& text)
{
    return zoek(&Tabellen::terug, text);
}

bool ClsVertaler::actief()
{
    return staatAan;
}

std::uint32_t ClsVertaler::taalnummer()
{
    const std::shared_lock lezen(slot);
    return tabellen().taalnummer;
}

void ClsVertaler::wisTabellen()
{
    const std::unique_lock schrijven(slot);
    staatAan = false;
    tabellen() = {};
}

bool ClsVertaler::laadVertaaltabel(const QString& atr, const QString& utr)
{
    eTekstcodering codering;
    const QString taal = NsBestand::LeesTekstBestandInBuffer(atr, codering);
    const QString eigen = NsBestand::LeesTekstBestandInBuffer(utr, codering);
    wisTabellen();
    if (taal.isNull() && eigen.isNull())
        return false;

    const QString text = taal + eigen;
    std::uint32_t taalnummer;
    std::vector<Paar> paren;
    const bool heel = leesParen(text, leesKop(text, taalnummer), paren);
    if (!heel && uitgebreidLoggen)
        toonFout(QStringLiteral("Fout in vertaaltabel %1 (regel %2)")
                     .arg(NsBestand::bestandsnaamUitPad(atr), QString::number(paren.size() + 2)));
    const bool bruikbaar = heel && !paren.empty();
    auto heen = bruikbaar ? maakTabel(paren, &Paar::bron, &Paar::vertaling) : QHash<QString, QString>();
    auto terug = bruikbaar ? maakTabel(std::move(paren), &Paar::vertaling, &Paar::bron) : QHash<QString, QString>();

    const std::unique_lock schrijven(slot);
    tabellen() = {std::move(heen), std::move(terug), taalnummer};
    staatAan = bruikbaar;
    return bruikbaar;
}
