#pragma once
#include <QString>
#include <map>

// The named variables of one run of a template. The parser owns them; only the report thread changes them. Capitals
// count in a name.

struct ClsSjabloonVariabele {
    QString tekst; // its own name
    int getal = 0;
};

class ClsSjabloonVariabelen
{
public:
    enum Resultaat { bestaatAl = -1, gedefinieerd = 1, onbekend = 3, verwijderd = 4, gelezen = 5, gezet = 6 };

    bool bestaat(const QString& naam) const { return variabelen.contains(naam); }
    Resultaat definieer(const QString& naam);
    Resultaat verwijder(const QString& naam);
    Resultaat geef(const QString& naam, ClsSjabloonVariabele& variabele) const;
    Resultaat zetGetal(const QString& naam, int getal);
    void wisAlles(); // every number becomes 0; the variables stay

private:
    std::map<QString, ClsSjabloonVariabele> variabelen;
};
