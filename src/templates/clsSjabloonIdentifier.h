#pragma once
#include "clsSjabloonBestand.h"
#include "eSjabloon.h"
#include <span>

// The words that a template can use (tokens and its own functions), their parameters, and the sorted list in which the
// lexer looks them up. All are plain values; a list that nobody changes may be read by any thread.

struct ClsSjabloonParameter {
    enum Soort : std::int32_t { token = 0, string = 1, nummer = 2, niets = 7 };
    static constexpr int groepIndex = 1; // the tokenIndex of an evaluated [: :] group

    QString naam;       // of the formal parameter, once it is bound to a function
    int tokenIndex = 0; // position in the token list
    int getal = 0;
    QString tekst; // the text, the name of a token, or what a group gave
    Soort soort = niets;
    int tokenId = tkGeen;
    bool isUitkomst = false; // a group gave the text: it may hold texts of the tree, and never runs as a template

    void zetTekst(QString waarde)
    {
        tekst = std::move(waarde);
        tokenIndex = 0;
        soort = string;
    }
    void zetGetal(int waarde)
    {
        getal = waarde;
        soort = nummer;
    }
    void zetToken(int id, int index)
    {
        tokenId = id;
        tokenIndex = index;
        soort = token;
    }
    bool isTekst() const { return soort == string; }
    bool isGetal() const { return soort == nummer; }
    bool isToken() const { return soort == token; }
    bool isToken(int id) const { return soort == token && tokenId == id; }
    bool isGroep() const { return soort == token && tokenIndex == groepIndex; }
    // What it stands for in the body of a function.
    QString waarde() const { return isTekst() || isGroep() ? tekst : isGetal() ? QString::number(getal) : QString(); }
};
using Sjabloonparameters = std::vector<ClsSjabloonParameter>;

struct ClsSjabloonIdentifier {
    enum Herkomst : std::int32_t { nergens = 0, uitTabel = 1, uitSjabloon = 7 };

    QString naam;
    int id = tkGeen;
    eSjabloontokentype type = ttOngedefinieerd;
    std::uint32_t vlaggen = 0;
    eSjabloonuitvoervorm uitvoervorm = uvGetal;
    Herkomst herkomst = nergens;
    ClsSjabloonbestandMarkeerpunt definitiepunt; // where the body of a function begins
    Sjabloonparameters parameters;               // the formal ones of a function; each holds its name in `tekst`

    bool heeft(eSjabloontokenvlag vlag) const { return vlaggen & vlag; }
    bool neemtParameters() const { return !heeft(tvGeenParameters) || !parameters.empty() || id == tkRERWBEGI; }
    bool opentBlok() const { return type == ttBlokZonderSelectie || type == ttBlokMetSelectie; }
};

struct ClsSjabloonIdentifierVergelijk {
    bool operator()(const ClsSjabloonIdentifier& a, const ClsSjabloonIdentifier& b) const { return a.naam < b.naam; }
};

class ClsSjabloonIdentifierLijst
{
public:
    explicit ClsSjabloonIdentifierLijst(std::vector<ClsSjabloonIdentifier> gesorteerd = {});

    int aantal() const { return int(elementen.size()); }
    // Moves the positions of all later names. Of two equal names the newer one is found.
    bool voegToe(const ClsSjabloonIdentifier& identifier);
    int zoek(QStringView naam) const; // the position, or -1; capitals count
    // An entry named "error" with id -1 for a position outside the list.
    const ClsSjabloonIdentifier& element(int positie) const
    {
        return std::size_t(positie) < elementen.size() ? elementen[std::size_t(positie)] : foutelement();
    }

private:
    static const ClsSjabloonIdentifier& foutelement();
    std::size_t vakVan(QStringView naam) const;
    void bouwIndex();

    std::vector<ClsSjabloonIdentifier> elementen;
    std::vector<int> vakken; // a hash table of positions, -1 where empty; its size is a power of two
};
