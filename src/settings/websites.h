#pragma once
#include <QString>

// Looks a place or a name up in the user's browser. The secret part of a text stays here. The hosts are settings
// ([WebAddress]); an empty name or host opens nothing.
void zoekPlaatsOpKaart(const QString& plaats);
void zoekInGenealogiesite(const QString& achternaam, const QString& tussenvoegsel);
void zoekAchternaam(const QString& achternaam, const QString& tussenvoegsel);
void toonNaamVerspreiding(const QString& voornaam);

// Where new versions of the program are: the page, empty without a web site, and as a message names it.
QString downloadpagina(const QString& bestand = QStringLiteral("kwistel.html"));
QString downloadadres();

// Opens a page of the program's forum, or tells the user that no address is set for it.
void toonForumpagina(const QString& pad, bool testforum = false);
QString geenAdresTekst(); // translated
