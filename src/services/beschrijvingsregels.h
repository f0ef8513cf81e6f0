#pragma once
#include <QStringList>
#include <vector>

// The "key=value" lines that describe an installable part: the program, its help, its reports or a plug-in.

// The lines of a description, from a file or as bytes from a package or the web.
QStringList regelsUitBestand(const QString& pad); // raises when it cannot be read
QStringList regelsUitBytes(const QByteArray& bytes);

struct Beschrijvingsregel {
    QString sleutel; // in lower case
    QString waarde;
};
// The lines with a known key, in their order. None when the first line has no known key: then this is no description.
std::vector<Beschrijvingsregel> leesBeschrijvingsregels(const QStringList& regels);
