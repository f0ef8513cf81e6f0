#pragma once
#include "dates/clsDatumEnTijd.h"
#include <QString>
#include <vector>

// One change of a field: whose, when and with which texts.
struct ClsDataHistorie {
    QString tijdstipTekst() const { return tijdstip.alsTekst(); }

    std::uint32_t id = 0;
    std::int32_t soort = 0; // 1: a person
    ClsDatumEnTijd tijdstip;
    QString eersteTekst;
    std::uint32_t getal = 0;
    QString tweedeTekst;
};

// The change history of the open tree. This program keeps none: what is added is dropped, and a look-up finds nothing.
class ClsDataHistorieLijst
{
public:
    void voegToe(std::uint32_t, std::int32_t, const QString&, const QString&) {}
    void voegToe(std::uint32_t, std::int32_t, const QString&, std::uint32_t) {}
    void zoekHistorie(std::uint32_t, std::int32_t, std::vector<ClsDataHistorie>&) const {} // appends what it finds
};
