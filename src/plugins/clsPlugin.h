#pragma once
#include "storage/clsKwistelVersie.h"
#include <QStringList>

// What a description says of one installable part: the program itself, its help, its reports, or a plug-in. The same
// record takes the lines of a description and afterwards those of a version file.
class ClsPlugin
{
public:
    enum Soort { programma = 0, help = 1, rapporten = 2, invoegtoepassing = 3 };

    ClsPlugin(const QString& naam, const QString& installatiemap) : naam(naam), installatiemap(installatiemap) {}

    // Takes over what the lines name and leaves the rest. False: no description, nothing changed. Raises EConvertError
    // for a version that is none.
    bool leesBeschrijving(const QStringList& regels);

    QString naam;
    ClsKwistelVersie versie{0, 0, 0, 0}; // installed
    ClsKwistelVersie nieuwsteVersie{0, 0, 0, 0};
    ClsKwistelVersie vanafKwistelversie = ClsKwistelVersie::vanProgramma(); // the lowest program version it needs
    QString installatiemap;
    QString download, info, versiebestand, auteur;
    int soort = invoegtoepassing;
    bool installatieFout = false;
    bool nieuwsteOnbekend = true; // until the version file has been read
    bool automatischBijwerken = false;
};
