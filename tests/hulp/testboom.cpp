/*
 * Makes a tree file in the test's folder and works on it through the global `Database`, which
 * open() fills and sluit() deletes. Names go into the text lists of the tree, and the person
 * record holds only their numbers.
 */
#include "testboom.h"
#include "dates/clsDatum.h"
#include "storage/nsDeelbestanden.h"

Testboom::Testboom(const QString& naam) : pad(testmap() + naam + QStringLiteral(".kwsb"))
{
    // The temporary object that makes the file is gone before open() builds its own.
    EXPECT_TRUE(ClsDatabase(pad).nieuweStamboom());
    EXPECT_TRUE(open());
}

bool Testboom::open(int modus)
{
    // Overwrites the pointer, so a tree that is still open must go through sluit() first.
    Database = new ClsDatabase(pad, nullptr, modus);
    if (Database->openStamboombestand())
        return true;
    sluit();
    return false;
}

void Testboom::sluit()
{
    // Works after a refused open() too, since deleting null does nothing.
    delete Database;
    Database = nullptr;
}

void Testboom::heropen()
{
    EXPECT_TRUE(Database->bewaar());
    sluit();
    EXPECT_TRUE(open());
}

void Testboom::valUit()
{
    // A limit of 0 refuses the first change already, so closing cannot tidy up the work folder.
    const Stroomuitval nu(0);
    sluit();
}

std::uint32_t Testboom::persoon(const QString& voornaam, const QString& achternaam, unsigned geslacht, int geboortejaar)
{
    ClsPersoon persoon;
    persoon.voornaamSet(Database->voornamen.voegTekstToe(voornaam, true));
    persoon.achternaamSet(Database->achternamen.voegTekstToe(achternaam, true));
    persoon.geslachtSet(geslacht);
    if (geboortejaar)
        persoon.geboortedatumSet(ClsDatum(1, 1, geboortejaar).waarde());
    return Database->voegPersoonToe(persoon);
}

std::string Testboom::namen() const
{
    QStringList uit;
    // Somebody with only a first name gives "Jan", as trimmed() takes the loose space away.
    for (const ClsPersoon* persoon : Database->personenlijst.allePersonen())
        uit << (Database->voornamen.leesTekst(persoon->voornaamGet()) + u' ' +
                Database->achternamen.leesTekst(persoon->achternaamGet()))
                   .trimmed();
    return uit.join(QStringLiteral(", ")).toStdString();
}

QString Testboom::werkmap() const
{
    return NsBestand::werkmapVanStamboom(pad);
}
