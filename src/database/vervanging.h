#pragma once
#include "database/clsWerkmap.h"

// For all that puts another tree file in the place of one that is not open: a restore, a conversion, a tree that is
// split off, an import. Main thread.

// What the trees are called that they prepare.
inline const QString kladTerugzetten = QStringLiteral(" - terugzetten"),
                     kladConversie = QStringLiteral(" - conversie vs8"), kladKopie = QStringLiteral(" - nieuw");

// An empty folder beside a tree to prepare its replacement in, locked against other sessions and gone afterwards. It is
// the work folder of the tree file that is named, which need not exist. Raises when it can't be made.
class Kladmap
{
public:
    explicit Kladmap(const QString& stamboompad);
    ~Kladmap() { map.verwijder(); }
    Kladmap(const Kladmap&) = delete;
    Kladmap& operator=(const Kladmap&) = delete;

    const QString pad; // with its closing separator

private:
    ClsWerkmap map;
};

// Opens a tree file that is to take the place of another, as the user will do. It must lie in a `Kladmap`: the trial
// writes beside it. An older version is only unpacked; it is converted when it is opened. Raises with the reason when
// that fails: the tree is damaged, or the disk has no room to find out.
void eisHeleStamboom(const QString& stamboompad);

// In one step; `nieuw` gets the rights of the file that goes. Raises when the disk refuses.
void zetOpZijnPlaats(const QString& doel, const QString& nieuw);

// Deletes what a backup, a restore, a conversion or the closing of a tree left behind in this folder when the program
// was killed: copies of whole trees that nobody would find. What somebody is working on stays.
void ruimRestenOp(const QString& map);

// Somebody deleted or damaged the tree file while it was open, and the work folder that a crash left has all there is.
bool heeftAlleenWerkmap(const QString& stamboompad);

// The work folder that a crash has left beside a tree, if there is one. It would hide the new tree file and be saved
// over it. Raises when a session is working in it.
class AchtergeblevenWerkmap
{
public:
    explicit AchtergeblevenWerkmap(const QString& stamboompad);

    // One with unsaved changes gets another name, which is the answer. Raises when it stays in the way.
    QString ruimOp();
    static void meld(const QString& terzijde); // tells the user that name, unless it is empty

private:
    const QString pad;
    ClsWerkmap map;
};
