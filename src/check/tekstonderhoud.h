#pragma once
#include "database/records/clsPersoonRegel.h"
#include "storage/bestandsoorten.h"
#include <optional>
#include <span>
#include <unordered_map>

class ClsDatabase;
class IVoortgang;
template <class Teken> class ClsBestandMetTekstrecords;

// The text lists that the user can maintain, in the order of the menu; a setting stores the position.
struct Onderhoudssoort {
    const char16_t* naam;
    eKwistelbestand lijst;
    bool metSorteertekst;
    bool metHoofdletterkeuze = false;
    bool wijzigbaar() const { return lijst != kbMateriaalTekst; } // those texts are the names of files
};
std::span<const Onderhoudssoort> onderhoudssoorten();

// What text maintenance does with one text list of a tree: finding the uses of a text, changing it everywhere,
// deleting it. It covers all records, whatever the person list shows. Made on the spot by who needs it, on the main
// thread; it must not outlive the tree.
class Tekstonderhoud
{
public:
    Tekstonderhoud(ClsDatabase& boom, eKwistelbestand soort, IVoortgang* balk = nullptr);

    // A line for each use that the calling thread may see, in order of the persons' descriptions.
    ClsPersoonRegels vulResultaat(std::uint32_t tekstId) const;
    // The same for many texts in one walk, by text id. Texts without a line are left out.
    std::unordered_map<std::uint32_t, ClsPersoonRegels> zoekGebruik(const std::vector<std::uint32_t>& tekstIds) const;

    // Gives a text a new spelling; when another text has it already the two become one. Raises when that fails: some
    // records may then hold the old text and others the new one, but both texts are still there.
    void wijzigTekst(std::uint32_t id, const QString& nieuw);
    void vervangTekstId(std::uint32_t oud, std::uint32_t nieuw);
    void sorteerAls(std::uint32_t id, const QString& sorteertekst); // an empty text ends it; raises when refused

    bool verwijderOngebruikt(std::uint32_t id);     // false: it is in use
    int verwijderOverbodige();                      // how many went
    void wisVelden(const ClsPersoonRegels& regels); // those of the lines that can be emptied; the texts stay

    // ---- looking for a text; positions in the sorted list

    std::uint32_t positieVanaf(const QString& getypt) const; // of the first text that doesn't come before it, else 0
    std::optional<std::uint32_t> zoekTekst(const QString& deel, std::uint32_t vanaf) const; // goes round

    // ---- how far a search, a removal or an overview has come; nothing happens without a bar

    void beginVoortgang(std::size_t stappen) const;
    void stap() const;

    ClsDatabase& boom;
    const eKwistelbestand soort;
    ClsBestandMetTekstrecords<char16_t>& lijst;

private:
    void verwijder(std::uint32_t id);
    void herstelVolgorde(bool personen, bool feiten);

    IVoortgang* const balk; // must not let other work run: the caller is in the middle of the tree
};
