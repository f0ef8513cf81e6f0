#pragma once
#include "platform/diagnose.h"
#include "platform/uitzondering.h"

// The steps of a deletion. Each is taken whatever became of the others, because half a deletion leaves links that name
// nobody. `rondAf` raises the first reason, so that the user hears of it when all has been done.
//
//     Stappen stappen;
//     stappen.doe([&] { verwijderRelatie(a, b, id); });
//     stappen.doe([&] { verwijderKoppeling(koppeling); });
//     stappen.rondAf();
class Stappen
{
public:
    template <class Stap> void doe(Stap&& stap)
    {
        try {
            stap();
        } catch (const std::exception& e) {
            Diagnose::uitzondering(QStringLiteral("Stappen::doe"), e);
            if (fout.isEmpty())
                fout = QString::fromUtf8(e.what());
        }
    }
    const QString& reden() const { return fout; }
    void rondAf() const
    {
        if (!fout.isEmpty())
            throw Exception(fout);
    }

private:
    QString fout;
};
