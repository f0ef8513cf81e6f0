#pragma once
#include "storage/clsBestandMetAantekeningNoderecords.h"

class ClsDatabase;

// The free notes of a tree while the notes window works on them; for the main thread. A note is known by its position
// in `boom()`. Every change is on disk when it returns; one that fails raises and leaves the notes as they were.
class ClsAantekeningen
{
public:
    enum class Richting { omhoog, omlaag, naarBinnen, naarBuiten };
    static constexpr int geen = -1;

    explicit ClsAantekeningen(ClsDatabase& stamboom); // reads them; raises when the file is damaged

    const Aantekeningenboom& boom() const { return nodes; }
    QString tekst(int positie) const;
    int aantalOnder(int positie) const { return einde(positie) - positie - 1; } // at any depth

    // These answer the position that the note has afterwards.
    int voegToe(int na, const QString& titel); // on the level of that note; `geen`: last, at the top level
    int voegToeOnder(int ouder, const QString& titel);
    bool kanVerplaatsen(int positie, Richting richting) const;
    int verplaats(int positie, Richting richting); // with all that stands under it
    // Appends the notes of another tree file under one new note with its name. `geen`: that tree has none.
    int importeer(const QString& stamboompad);

    void wijzig(int positie, const QString& titel, const QString& text); // raises TekstNietOpgeslagen too
    void zetUitgeklapt(int positie, bool uitgeklapt);
    void verwijder(int positie); // with all that stands under it

private:
    const AantekeningNode& node(int positie) const { return nodes.at(std::size_t(positie)); }
    int einde(int positie) const; // behind the last note under it
    int vorigeOpNiveau(int positie, std::uint32_t niveau) const;
    void schrijf(Aantekeningenboom nieuw);

    ClsDatabase& stamboom;
    Aantekeningenboom nodes;
};
