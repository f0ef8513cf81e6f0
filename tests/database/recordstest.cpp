#include "database/records/clsConditieRecord.h"
#include "database/records/clsFeitRecord.h"
#include "database/records/clsKoppelingRecord.h"
#include "database/records/clsPersoon.h"
#include "database/records/clsRelatieRecord.h"
#include <gtest/gtest.h>

namespace
{
// Copies the whole object, padding included, so every byte compared has to have a fixed value.
template <class T> QByteArray bytesVan(const T& record)
{
    return QByteArray(reinterpret_cast<const char*>(&record), sizeof record);
}

QByteArray nullen(int aantal, std::initializer_list<std::pair<int, int>> behalve)
{
    QByteArray bytes(aantal, '\0');
    for (const auto& [plaats, waarde] : behalve)
        bytes[plaats] = char(waarde);
    return bytes;
}
} // namespace

// What a new record puts into the file.
TEST(Records, NieuweRecords)
{
    // Arrays of unequal length differ, so this tests the sizes too. A new person has 144 bytes,
    // all zero but a 1 at place 21 and a 2 at place 32.
    EXPECT_EQ(bytesVan(ClsPersoonRecord()), nullen(144, {{21, 1}, {32, 2}}));
    EXPECT_EQ(bytesVan(ClsGeboorteRecord(7)), nullen(40, {{0, 7}}));
    EXPECT_EQ(bytesVan(ClsOverlijdenRecord(7)), nullen(40, {{0, 7}, {16, 1}}));
    EXPECT_EQ(bytesVan(ClsConditiePersoon()), QByteArray::fromHex("0100000003000000"));
    EXPECT_EQ(bytesVan(ClsConditieData()).mid(8, 2), QByteArray::fromHex("30f8"));
}

// Every field of a person stands where other programs and older trees expect it.
TEST(Records, PersoonsveldenOpHunPlaats)
{
    using Zet = void (ClsPersoonRecord::*)(std::uint32_t);
    using Geef = std::uint32_t (ClsPersoonRecord::*)() const;
    using P = ClsPersoonRecord;
    // A setter and getter that both used a wrong place would still agree with each other, so each
    // pair is also tied to its byte offset.
    const struct {
        int plaats;
        Zet zet;
        Geef geef;
    } velden[] = {{0, &P::idSet, &P::idGet},
                  {4, &P::aanmaakdatumSet, &P::aanmaakdatumGet},
                  {8, &P::aanmaaktijdSet, &P::aanmaaktijdGet},
                  {12, &P::wijzigingsdatumSet, &P::wijzigingsdatumGet},
                  {16, &P::wijzigingstijdSet, &P::wijzigingstijdGet},
                  {24, &P::geboortedatumSet, &P::geboortedatumGet},
                  {28, &P::overlijdensdatumSet, &P::overlijdensdatumGet},
                  {40, &P::recordnummerSet, &P::geefRecordnummer},
                  {44, &P::onlineMatchstatusSet, &P::geefOnlineMatchstatus},
                  {48, &P::kleurSet, &P::kleurGet},
                  {52, &P::doopdatumSet, &P::doopdatumGet},
                  {56, &P::begrafenisdatumSet, &P::begrafenisdatumGet},
                  {72, &P::geboortetijdSet, &P::geboortetijdGet},
                  {76, &P::codeSet, &P::geefCodeId},
                  {80, &P::achternaamSet, &P::achternaamGet},
                  {84, &P::tussenvoegselSet, &P::geefTussenvoegselId},
                  {88, &P::voornaamSet, &P::voornaamGet},
                  {92, &P::roepnaamSet, &P::roepnaamGet},
                  {100, &P::geboorteplaatsSet, &P::geboorteplaatsGet},
                  {104, &P::doopplaatsSet, &P::doopplaatsGet},
                  {108, &P::overlijdensplaatsSet, &P::overlijdensplaatsGet},
                  {112, &P::begrafenisplaatsSet, &P::begrafenisplaatsGet},
                  {116, &P::uitzoekenVariabele1CategorieSet, &P::geefUitzoekenId1},
                  {120, &P::uitzoekenVariabele2CategorieSet, &P::geefUitzoekenId2},
                  {124, &P::uitzoekenVariabele3CategorieSet, &P::geefUitzoekenId3},
                  {128, &P::notitieSet, &P::geefNotitieId1},
                  {132, &P::geboortenotitieSet, &P::geefNotitieId2},
                  {136, &P::overlijdensnotitieSet, &P::geefNotitieId3},
                  {140, &P::toestemmingsnotitieSet, &P::geefNotitieId4}};
    for (const auto& veld : velden) {
        ClsPersoonRecord persoon;
        (persoon.*veld.zet)(0x01020304);
        // Four different byte values show a wrong order or a shift: 0x01020304 has to be stored
        // lowest byte first, as 04 03 02 01.
        EXPECT_EQ((persoon.*veld.geef)(), 0x01020304u) << veld.plaats;
        EXPECT_EQ(bytesVan(persoon).mid(veld.plaats, 4), QByteArray::fromHex("04030201")) << veld.plaats;
        // A field left out of the comparison would make the changed record equal to a new one.
        EXPECT_FALSE(persoon == ClsPersoonRecord()) << veld.plaats;
    }
}

TEST(Records, VlaggenRakenElkaarNiet)
{
    QByteArray bytes = bytesVan(ClsPersoonRecord());
    // All eight bits of the byte are on. Setting the flag to 2 stores its lowest bit, 0, so just
    // bit 3 goes off and 0xFF becomes 0xF7.
    bytes[34] = char(0xFF);
    ClsPersoonRecord persoon;
    std::memcpy(static_cast<void*>(&persoon), bytes.data(), sizeof persoon);
    persoon.overledenSet(2); // only the lowest bit counts
    EXPECT_EQ(persoon.overledenGet(), 0u);
    EXPECT_EQ(bytesVan(persoon)[34], char(0xF7));

    // Reserved bits survive and count in equality, but for one.
    for (const auto& [plaats, bit, telt] : {std::tuple{34, 5, true}, {35, 3, true}, {36, 7, true}, {33, 3, false}}) {
        bytes = bytesVan(ClsPersoonRecord());
        bytes[plaats] = char(1 << bit);
        std::memcpy(static_cast<void*>(&persoon), bytes.data(), sizeof persoon);
        EXPECT_EQ(persoon == ClsPersoonRecord(), !telt) << plaats << "." << bit;
    }
}

TEST(Records, KoppelingOmgedraaid)
{
    // Some kinds are their own reverse, the others have a counterpart: 2 and 3 change places, and
    // 7, 9 and 12 go to 13, 15 and 18, six higher.
    for (const auto& [type, omgekeerd] : {std::pair{1, 1},
                                          {2, 3},
                                          {3, 2},
                                          {0, 0},
                                          {4, 4},
                                          {6, 6},
                                          {7, 13},
                                          {9, 15},
                                          {12, 18},
                                          {13, 7},
                                          {18, 12},
                                          {19, 19}}) {
        ClsKoppelingRecord koppeling(5, 9, type, 77, 2);
        draaiKoppelingOm(koppeling);
        EXPECT_EQ(koppeling, ClsKoppelingRecord(9, 5, omgekeerd, 77, 2)) << type;
    }
    // Reliability and place don't make another link, the kind does.
    EXPECT_EQ(ClsKoppelingRecord(1, 2, ktKind, 3, 0, 2, 8), ClsKoppelingRecord(1, 2, ktKind, 3));
    EXPECT_FALSE(ClsKoppelingRecord(1, 2, ktKind, 3, 1) == ClsKoppelingRecord(1, 2, ktKind, 3));
}

TEST(Records, PlaatsTenOpzichteVanDeReferentiepersoon)
{
    // While the first two numbers are 0, the single number decides: -1 is the reference person,
    // lower an ancestor, above 0 a descendant. Once they are filled in it no longer counts: 1, 1
    // and 5 give the reference person, though 5 alone means a descendant.
    const struct {
        std::uint64_t primair, secundair;
        std::int64_t nummer;
        eNummersoort soort;
    } gevallen[] = {{0, 0, 0, nsGeen},
                    {0, 0, -1, nsReferentiepersoon},
                    {0, 0, -3, nsVoorouder},
                    {0, 0, 5, nsNakomeling},
                    {1, 1, 5, nsReferentiepersoon},
                    {4, 1, 0, nsVoorouder},
                    {1, 2, 0, nsNakomeling},
                    {2, 3, 0, nsGeen}};
    for (const auto& geval : gevallen) {
        ClsPersoon persoon;
        persoon.zetNummering({geval.primair, geval.secundair, 0, 0, 0}, {});
        persoon.zetNummer(geval.nummer);
        EXPECT_EQ(persoon.nummersoort(), geval.soort) << geval.primair << " " << geval.secundair << " " << geval.nummer;
        // Clearing has to take away the single number too, or the row with 0, 0 and 5 would still
        // give a descendant.
        persoon.wisNummering();
        EXPECT_EQ(persoon.nummersoort(), nsGeen);
    }
}

TEST(Records, DatumsEnWoordenVanEenPersoon)
{
    ClsPersoon persoon;
    persoon.begrafenisdatumSet(30);
    EXPECT_EQ(persoon.geboortedatumOfVervanger(), 0u);
    EXPECT_EQ(persoon.overlijdensdatumOfVervanger(), 30u);
    persoon.begrafenistypeSet(3);
    EXPECT_EQ(persoon.overlijdensWoord(), QStringLiteral("vermist"));
    persoon.levenloosGeborenSet(1);
    EXPECT_EQ(persoon.geboortedatumOfVervanger(), 30u); // born and buried at once
    EXPECT_EQ(persoon.overlijdensWoord(), QStringLiteral("levenloos geboren"));
    persoon.geboortedatumSet(10);
    persoon.doopdatumSet(20);
    EXPECT_EQ(persoon.geboortedatumOfVervanger(), 10u);
    EXPECT_EQ(persoon.doopvolgorde(), 20u);
}

TEST(Records, Relatie)
{
    ClsRelatieRecord relatie(9);
    // The 9 given to the constructor doesn't count as a filled-in field.
    EXPECT_EQ(relatie.aantalIngevuldeVelden(), 0);
    relatie.kinderloosSet(1);
    relatie.scheidingstypeSet(2);
    relatie.ondertrouwDatum = relatie.notitie = 1;
    EXPECT_EQ(relatie.aantalIngevuldeVelden(), 4);
    EXPECT_EQ(relatie.kinderloosGet(), 1u);
    ClsRelatieRecord ander = relatie;
    ander.vlaggen |= 0x8000;
    EXPECT_EQ(relatie, ander); // reserved
    ander.notitie = 2;
    EXPECT_FALSE(relatie == ander);
}

// Texts of fixed length are cut, and read safely when a damaged file lacks their end.
TEST(Records, TekstenMetVasteLengte)
{
    ClsConditieData regel;
    regel.waardeTekstSet(QString(70, QLatin1Char('a')));
    EXPECT_EQ(regel.waardeTekst(), QString(64, QLatin1Char('a')));
    // Fills the array to its last element, so no terminator is left and reading has to stop at the
    // bound.
    std::fill(std::begin(regel.tekst), std::end(regel.tekst), u'b');
    EXPECT_EQ(regel.waardeTekst(), QString(64, QLatin1Char('b')));

    ClsFeitRecord feit(1);
    // Seventeen characters are cut to fifteen, which leaves room for the end; the array filled
    // completely below reads as sixteen.
    feit.postcodeSet(QStringLiteral("1234567890ABCDEFG"));
    EXPECT_EQ(feit.postcodeGet(), QStringLiteral("1234567890ABCDE"));
    std::fill(std::begin(feit.postcode), std::end(feit.postcode), 'x');
    EXPECT_EQ(feit.postcodeGet().size(), 16);
    ClsFeitRecord ander(1);
    feit.postcodeSet(QStringLiteral("AB"));
    ander.postcodeSet(QStringLiteral("AB"));
    ander.postcode[9] = 'z'; // behind the end
    EXPECT_EQ(feit, ander);
}
