#pragma once
#include <QString>

class QObject;

// Translates the program's Dutch texts into the chosen language. Lookups are safe from every thread.
class ClsVertaler
{
public:
    static QString vertaal(const QString& text);
    static QString vertaalTerug(const QString& text);
};
