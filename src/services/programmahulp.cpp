/*
 * Loose helpers for unique numbers, for fitting a size into a box and for counting the .ini files
 * of the program folder.
 */
#include "programmahulp.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include <atomic>
#include <cmath>

std::uint32_t volgendUniekNummer()
{
    // Starting at the clock keeps clear of earlier runs as long as those used fewer numbers than
    // seconds passed since they began. Being atomic, it serves several threads.
    static std::atomic<std::uint32_t> teller = std::uint32_t(QDateTime::currentSecsSinceEpoch());
    return ++teller;
}

QSize pasInKader(QSize maat, QSize kader)
{
    if (maat.width() == -1 || maat.height() == -1)
        return kader;
    if (maat.width() <= kader.width() && maat.height() <= kader.height())
        return maat;
    // The larger ratio decides: 800x600 in 400x400 gives 2 and 1.5, so 400x300. Zero divided by
    // zero gives NaN, which returns the box.
    const float breed = float(maat.width()) / float(kader.width()), hoog = float(maat.height()) / float(kader.height());
    if (std::isnan(breed) || std::isnan(hoog))
        return kader;
    if (breed > hoog)
        return {kader.width(), int(float(maat.height()) / breed)};
    return {int(float(maat.width()) / hoog), kader.height()};
}

int telIniBestanden()
{
    int aantal = 0;
    for (const auto& ingang : Bestandssysteem::leesbareInhoud(buitenwereld().programmamap()))
        aantal += !ingang.isMap && ingang.naam.endsWith(QStringLiteral(".ini"), Qt::CaseInsensitive);
    return aantal;
}
