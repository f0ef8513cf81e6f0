#pragma once
#include "database/recordbestanden.h"
#include "hulp/testomgeving.h"

// A small tree in the folder of the running test: made, opened and put into `Database`, as the program does it.
//
//     Testboom boom;
//     const auto jan = boom.persoon(u"Jan"_s, u"Berg"_s);
//     boom->voegKoppelingToe({jan, boom.persoon(u"Els"_s, u"Vos"_s, 0), ktPartner, 1});
//     boom.heropen(); // saved, closed and opened: what is still there was really stored
class Testboom
{
public:
    explicit Testboom(const QString& naam = QStringLiteral("Familie"));
    ~Testboom() { sluit(); }
    Testboom(const Testboom&) = delete;
    Testboom& operator=(const Testboom&) = delete;

    ClsDatabase* operator->() const { return Database; }
    ClsDatabase& operator*() const { return *Database; }

    bool open(int modus = 1); // false: refused; `Database` is null then
    void sluit();             // without saving
    void heropen();
    // As if the process had been killed: the work folder stays as it is and nobody holds it.
    void valUit();

    // Sex as in the record: 0 woman, 1 man, 2 unknown. Year 0: no birth date.
    std::uint32_t persoon(const QString& voornaam, const QString& achternaam = {}, unsigned geslacht = 1,
                          int geboortejaar = 0);
    // "Jan Berg, Els Vos": everybody in the order of the person list.
    std::string namen() const;

    const QString pad; // of the tree file
    QString werkmap() const;
};
