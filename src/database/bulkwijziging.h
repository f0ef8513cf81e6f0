#pragma once

class ClsDatabase;

// A long job that adds or changes much at once, such as an import. While it lives nothing is kept in order: the lists
// of persons, facts and media are sorted once, at its end. Put the record files in mode 0 for the same time.
//
//     const Bulkwijziging bulk(*Database);
class Bulkwijziging
{
public:
    explicit Bulkwijziging(ClsDatabase& stamboom);
    ~Bulkwijziging();
    Bulkwijziging(const Bulkwijziging&) = delete;
    Bulkwijziging& operator=(const Bulkwijziging&) = delete;

private:
    ClsDatabase& stamboom;
    const int aantalPersonen; // at the beginning
};
