#pragma once
#include <QSet>
#include <QStringList>
#include <vector>

// Cuts the lines of a template into the pieces that the editor colours, and finds the blocks that it can fold. Plain
// functions, for any thread.
namespace Sjabloonkleuring
{
enum Stijl {
    tekst,
    // The tokens, in groups.
    meta,
    tekstwaarde,
    waarde,
    datum,
    keuze,
    filter,
    blok,
    opdracht,
    verouderd,

    functie, // of the template itself
    aangehaald,
    symbool,
    getal,
    commentaar,
    aantalStijlen
};

struct Stuk {
    QStringView tekst;
    Stijl stijl;
};

// What one line hands on to the next.
struct Stand {
    int commentaardiepte = 0;
    int blokdiepte = 0;
};

// The pieces are the whole line, in order.
std::vector<Stuk> deelRegelIn(QStringView regel, Stand& stand, const QSet<QString>& functies);
QStringList trefwoorden(Stijl groep);
} // namespace Sjabloonkleuring
