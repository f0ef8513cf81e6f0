#pragma once
#include "database/clsDatabase.h"
#include "database/nsEigenschappen.h"
#include "storage/bestandsoorten.h"
#include "storage/clsDatabaseHeader.h"
#include <set>

// What a long job may change and no record file holds.
struct ClsDatabase::Stand {
    int modus;
    ClsDatabaseHeader header;
    NsEigenschappen::Waarden eigenschappen;
    bool gewijzigd, bladwijzersGewijzigd;
    std::set<eKwistelbestand> gewijzigdeBestanden;
};
