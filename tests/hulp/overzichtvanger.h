#pragma once
#include "services/voorbeeld.h"
#include <QFile>
#include <QStringList>

// Stands in for the preview while it lives, and keeps the internal overviews that would have been shown.
class Overzichtvanger
{
public:
    Overzichtvanger()
    {
        vorige = zetOverzichtstoner([this](const QString& pad) {
            QFile bestand(pad);
            bestanden << pad;
            paginas << (bestand.open(QIODevice::ReadOnly) ? QString::fromUtf8(bestand.readAll()) : QString());
        });
    }
    ~Overzichtvanger() { zetOverzichtstoner(vorige); }

    QStringList bestanden, paginas;

private:
    Overzichtstoner vorige;
};
