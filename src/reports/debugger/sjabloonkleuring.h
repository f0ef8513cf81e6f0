#pragma once
#include <QSet>
#include <QStringList>
#include <optional>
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

// What to write between the brackets of a token that gives a text.
struct Parameterhint {
    QString tekst;
    qsizetype van = 0, tot = 0; // the part of it that is about the parameter being written
};
// `regel` is the line up to the cursor. Nothing when the cursor is not in the list of such a token.
std::optional<Parameterhint> parameterhint(QStringView regel);
} // namespace Sjabloonkleuring
