#pragma once
#include "maintenance/clsThreadOnderhoud.h"
#include <vector>

template <class T> class ClsBestandMetDatarecords;
template <class T> class ClsBestandMetIndexrecords;

// "Bestandscontrole en -reparatie": eleven checks that mend what a crash or a faulty program did to the open tree. They
// delete and rewrite records in their places; packing is left to the clean-up.
class ClsThreadBestandreparatie : public ClsThreadOnderhoud
{
public:
    ClsThreadBestandreparatie(ClsDatabase& boom, IHerstelvenster* venster);
    ~ClsThreadBestandreparatie() override { stopEnWacht(); }

protected:
    void Execute() override;

private:
    // ---- clsThreadBestandreparatie.cpp

    void controleerPersonen();
    void controleerGeboorte();
    void controleerRelaties();
    void controleerOverlijden();
    void controleerKoppelingen();
    void herenigGezinnen();
    void controleerMatches();
    void controleerMatchValues();
    void controleerGroepkoppelingen();
    void controleerHoofdlettergevoeligheid();
    void verwijderDubbeleRelaties();
    template <class T, class Ingang>
    void vulIndexAan(ClsBestandMetDatarecords<T>& bestand, ClsBestandMetIndexrecords<Ingang>& index);
    // Deletes the records that miss a person, with their index entries, and answers how many.
    template <class T, class Ingang>
    std::size_t verwijderVerweesde(ClsBestandMetDatarecords<T>& bestand, ClsBestandMetIndexrecords<Ingang>& index);

    // ---- clsThreadBestandreparatieMateriaal.cpp

    void controleerMateriaal();
    void controleerMateriaalkoppelingen();

    const QString materiaalmap; // the properties belong to the main thread
};
