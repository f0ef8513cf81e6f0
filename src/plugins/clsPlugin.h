#pragma once
#include "storage/clsKwistelVersie.h"
#include <QStringList>
#include <vector>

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

    bool heeftUpdate() const { return nieuwsteVersie > versie; }
    bool pastBijProgramma() const { return vanafKwistelversie <= ClsKwistelVersie::vanProgramma(); }
    bool kanBijwerken() const { return heeftUpdate() && pastBijProgramma(); }
    bool isKwistel() const { return soort == programma && naam == u"Kwistel"; }

    QString naam;
    ClsKwistelVersie versie = ClsKwistelVersie::uitTekst({}); // installed
    ClsKwistelVersie nieuwsteVersie = ClsKwistelVersie::uitTekst({});
    ClsKwistelVersie vanafKwistelversie = ClsKwistelVersie::vanProgramma(); // the lowest program version it needs
    QString installatiemap;
    QString download, info, versiebestand, auteur;
    QString sha256;           // of the package, in hexadecimal digits; a downloaded program must have one
    QString beschrijvingspad; // the file that an installed part was read from
    int soort = invoegtoepassing;
    bool installatieFout = false;
    QString foutreden;            // why the installation failed, translated; empty when files were in use
    bool nieuwsteOnbekend = true; // until the version file has been read
    bool automatischBijwerken = false;
};

using Pakketlijst = std::vector<ClsPlugin>;

inline const QString bonusrapporten = QStringLiteral("Bonus rapporten"); // the plug-in that also brings the languages
