#pragma once
#include "templates/sets/clsSjabloonSet.h"
#include <limits>

// The dialogs and tabbed forms of a template. They are named sets too, but always keep their elements as they were
// added, equal ones included. A window may change the items while the report thread waits for it.

template <class T> class ClsSjabloonDialoogset : public ClsSjabloonSetBasis
{
public:
    int aantal() const override { return int(elementen.size()); }
    void maakLeeg() override { elementen.clear(); }
    eSetresultaat voegToe(T element)
    {
        elementen.push_back(std::move(element));
        return srToegevoegd;
    }
    T* element(int index) { return index >= 0 && index < aantal() ? &elementen[std::size_t(index)] : nullptr; }

    std::vector<T> elementen;
    bool getoond = false; // in this run, whatever the user answered
    QString titel;
    int breedte = 0;

protected:
    explicit ClsSjabloonDialoogset(eSetsoort soort) : ClsSjabloonSetBasis(soort, true) {}
};

struct ClsSjabloonDialoogitem {
    static constexpr int geenWaarde = std::numeric_limits<int>::min();

    bool actief = true; // its control is enabled
    int waarde = geenWaarde;
    int positie = 0; // left offset of the control in a tabbed form
    QString label;
    QString tekst;
};

// A dialog, or one box of a tabbed form.
class ClsSjabloonSetDialoogitems : public ClsSjabloonDialoogset<ClsSjabloonDialoogitem>
{
public:
    ClsSjabloonSetDialoogitems() : ClsSjabloonDialoogset(setDialoogitems) {}

    QString tekst;        // caption of the frame around the items
    int dialoogSoort = 0; // token id: _DIALRADIO, _DIALCHECK ...
};

struct ClsSjabloonDialoogTabblad {
    QString titel;
    int rijen = 0;
    int kolommen = 0;
};

class ClsSjabloonSetDialoogTabbladen : public ClsSjabloonDialoogset<ClsSjabloonDialoogTabblad>
{
public:
    ClsSjabloonSetDialoogTabbladen() : ClsSjabloonDialoogset(setDialoogTabbladen) {}
};
