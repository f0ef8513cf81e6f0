/*
 * Fills the open tree with linked records and writes out what it holds as one text, so that a test
 * can compare the tree before and after an operation. vul() builds the records, verwijderTot()
 * removes the first ones again, and beeld() reads back along the links and indexes. The work is
 * done on the global `Database`, which must be open. The table of text fields decides which fields
 * are filled and shown, for both directions alike.
 */
#pragma once
#include "database/tekstvelden.h"
#include "hulp/testboom.h"

// A tree with every kind of record and a text in every field that can hold one, and a picture of all that a user can
// see of it. For tests of what must leave a tree as it was.
namespace Volleboom
{
using namespace Qt::StringLiterals;

inline void vulTeksten(void* record, Tekstdrager drager, int n, const QString& erachter = {})
{
    // `record` has lost its type, so it must point at the very record that `drager` stands for.
    // Whether a field applies is asked of the record itself; callers therefore set its kind or
    // service first.
    for (const Tekstveld& veld : tekstvelden())
        if (veld.plek.drager == drager && veld.geldtVoor(record))
            veld.plek.zet(record,
                          Database->tekstlijst(veld.lijst)
                              .voegTekstToe(u"t%1-%2-%3"_s.arg(int(drager)).arg(veld.code).arg(n) + erachter, true));
}

// Two trees can show the same texts with other numbers: a copy does.
enum class Blik { records, teksten };

inline QString toon(void* record, std::size_t bytes, Tekstdrager drager, Blik blik = Blik::records)
{
    QString uit;
    // The texts are looked up by number, so a number that leads to another text changes the
    // picture even if the record is intact.
    for (const Tekstveld& veld : tekstvelden())
        if (veld.plek.drager == drager && veld.geldtVoor(record))
            uit += Database->tekstlijst(veld.lijst).leesTekst(veld.plek.lees(record), true) + u' ';
    // The raw bytes contain the text numbers as well, which is why a copy is compared without
    // them. `bytes` lets a caller leave off the tail of a record.
    if (blik == Blik::records)
        uit += QString::fromLatin1(QByteArray(static_cast<const char*>(record), qsizetype(bytes)).toHex());
    return uit + u'\n';
}

inline void voegMatchToe(std::uint32_t id)
{
    ClsDatabase& boom = *Database;
    ClsMyHeritageMatchRecord match;
    match.persoonId = id;
    match.dienst = 1;
    vulTeksten(&match, Tekstdrager::match, int(id));
    // The count before the record is added is the number that it will get. The index entry must
    // therefore be made first; after the append it would point one too far.
    boom.matchIndex.voegIndexRecordToe({id, 1, boom.matches.aantalRecords()});
    boom.matches.voegNieuwRecordToeAanHetEindeVanHetDatabestand(match, true);
    for (const std::uint32_t soort : {1, 2}) { // two with one key
        boom.valueAddIndex.voegIndexRecordToe({id, 1, 0, boom.valueAdds.aantalRecords()});
        boom.valueAdds.voegNieuwRecordToeAanHetEindeVanHetDatabestand({id, 1, 0, soort}, true);
    }
}

// The persons 1 to `aantal`, married two by two; each has a group with his own number. From `eersteGeheim`
// on, their texts have a secret part too; the paths of pictures never.
inline void vul(int aantal, int eersteGeheim = std::numeric_limits<int>::max())
{
    ClsDatabase& boom = *Database;
    // The tree must be empty at the start, so that `n` and the number of the person are the same.
    // With 5 persons, 1 and 2, and 3 and 4 are couples and the fifth stays alone.
    for (int n = 1; n <= aantal; ++n) {
        const QString geheim = n >= eersteGeheim ? u" [*Geheimdeel*]"_s : QString();
        ClsPersoon persoon;
        // The cast gives the address of the stored part, as the text table knows the record and
        // not the class built on it.
        vulTeksten(static_cast<ClsPersoonRecord*>(&persoon), Tekstdrager::persoon, n, geheim);
        const std::uint32_t id = boom.voegPersoonToe(persoon);
        ClsGeboorteRecord geboorte(id);
        vulTeksten(&geboorte, Tekstdrager::geboorte, n, geheim);
        boom.voegGeboorteToe(geboorte);
        ClsOverlijdenRecord overlijden(id);
        vulTeksten(&overlijden, Tekstdrager::overlijden, n, geheim);
        boom.voegOverlijdenToe(overlijden);
        // At the second of a couple, because only then do both exist.
        if (n % 2 == 0) {
            // Persons 3 and 4 get relation 1004; the distance keeps relation and person numbers
            // apart in small trees.
            ClsRelatieRecord relatie(1000 + id);
            relatie.persoon1 = id - 1;
            relatie.persoon2 = id;
            vulTeksten(&relatie, Tekstdrager::relatie, n, geheim);
            boom.voegKoppelingToe({id - 1, id, ktPartner, relatie.relatieId});
            boom.voegRelatieToe(relatie, false);
        }
        for (int soort = fsAdres; soort <= fsVermelding; ++soort) {
            ClsFeitRecord feit;
            // Before the texts, as the fields that apply can depend on the kind of fact.
            feit.soort = soort;
            vulTeksten(&feit, Tekstdrager::feit, n, geheim);
            boom.voegFeitToe(id, itemPersoon, feit, false);
        }
        ClsMateriaalRecord item;
        vulTeksten(&item, Tekstdrager::materiaal, n);
        // The number of the path text serves as the number of the item; paths differ for each
        // person, and so do the items.
        item.id = item.pad;
        ClsMateriaalJoinRecord koppeling;
        vulTeksten(&koppeling, Tekstdrager::materiaalkoppeling, n, geheim);
        boom.voegMateriaalToe(id, itemPersoon, item, koppeling, false);
        ClsGroepRecord groep;
        groep.soort = 2;
        vulTeksten(&groep, Tekstdrager::groep, n, geheim);
        // Comes before the condition and the link, which both need groep.id.
        boom.voegGroepToe(groep);
        boom.voegPersoonConditieToe(groep.id, id, {});
        boom.groepkoppelingen.voegToe({{id, itemPersoon, groep.id, itemGroep}});
        voegMatchToe(id);
    }
}

// Leaves deleted records and unused texts in every file.
inline void verwijderTot(std::uint32_t laatste)
{
    // Counts on the numbering of vul(), where a person and his group share a number.
    for (std::uint32_t id = 1; id <= laatste; ++id) {
        Database->verwijderPersoon(Database->geefPersoon(id));
        Database->verwijderGroep(id);
    }
}

// Record numbers are left out: nobody sees them. The texts are those that a copy takes along: of persons, their
// families, facts and media.
inline QString beeld(Blik blik = Blik::records)
{
    const ClsDatabase& boom = *Database;
    QString uit;
    for (const std::uint32_t id : boom.personenlijst.alleIds()) {
        ClsPersoon persoon = boom.geefPersoon(id);
        ClsPersoonRecord opgeslagen;
        // Reads the stored record at the place that the person in memory remembers. If somebody
        // else is there, the picture gets an extra line and the comparison fails.
        if (boom.personen.leesRecordUitDataBestand(opgeslagen, persoon.geefRecordnummer()) != 1 ||
            opgeslagen.idGet() != id)
            uit += u"the next edit goes to another person\n"_s;
        // Set to zero only after the check above has used it.
        persoon.recordnummerSet(0);
        // The size is that of the stored record; the class around it can hold more.
        uit += toon(static_cast<ClsPersoonRecord*>(&persoon), sizeof opgeslagen, Tekstdrager::persoon, blik);
        ClsGeboorteRecord geboorte;
        boom.leesGeboorte(persoon, geboorte);
        uit += toon(&geboorte, sizeof geboorte, Tekstdrager::geboorte, blik);
        ClsOverlijdenRecord overlijden;
        boom.leesOverlijden(persoon, overlijden);
        uit += toon(&overlijden, sizeof overlijden, Tekstdrager::overlijden, blik);
        for (const ClsKoppelingRecord& koppeling : boom.koppelingenVan(id)) {
            // The number given here tells leesRelatieRecord() which relation to read.
            ClsRelatieRecord relatie(koppeling.relatieId);
            boom.leesRelatieRecord(relatie);
            uit += QString::number(koppeling.id2) + toon(&relatie, sizeof relatie, Tekstdrager::relatie, blik);
        }
        std::vector<ClsFeitRecord> feiten;
        boom.leesFeiten(id, itemPersoon, feiten, -1, false);
        for (ClsFeitRecord& feit : feiten) {
            // The same check as for persons: the place remembered for the fact must hold the fact
            // with that number.
            if (ClsFeitRecord daar;
                boom.feiten.leesRecordUitDataBestand(daar, feit.recordnummer) != 1 || daar.id != feit.id)
                uit += u"the next edit goes to another fact\n"_s;
            feit.recordnummer = 0;
            uit += toon(&feit, sizeof feit, Tekstdrager::feit, blik);
        }
        std::vector<ClsMateriaalJoinRecord> media;
        boom.materiaalkoppelingen.leesKoppelingen(id, itemPersoon, media);
        for (ClsMateriaalJoinRecord& koppeling : media) {
            ClsMateriaalRecord item;
            // The link gives the number of the item, and the list in memory gives its place in the
            // file.
            boom.materiaal.leesRecordUitDataBestand(item, boom.materiaallijst.geefKopie(koppeling.id2).recordnummer);
            if (blik == Blik::teksten)
                item.omschrijving = 0; // that of the link counts
            // Stops before the record number, so a moved item looks the same.
            uit += toon(&item, offsetof(ClsMateriaalRecord, recordnummer), Tekstdrager::materiaal, blik) +
                   toon(&koppeling, sizeof koppeling, Tekstdrager::materiaalkoppeling, blik);
        }
        // The rest is compared only for a tree that should have stayed the same.
        if (blik == Blik::teksten)
            continue;
        std::vector<ClsGroepRecord> groepen;
        boom.leesGroepenVanPersoon(id, groepen);
        for (ClsGroepRecord& groep : groepen) {
            // Stops before the flags, which are not part of the picture.
            uit += toon(&groep, offsetof(ClsGroepRecord, vlaggen), Tekstdrager::groep);
            std::vector<ClsConditie> condities;
            boom.leesCondities(groep.id, condities);
            for (const ClsConditie& conditie : condities) {
                ClsConditie daar;
                // Reads the condition again from its remembered place. Both numbers are shown, and
                // they agree as long as that place is right: "condition 3 3".
                boom.condities.leesRecordUitDataBestand(daar, conditie.recordnummer);
                uit += u"condition %1 %2\n"_s.arg(conditie.persoonId).arg(daar.persoonId);
            }
        }
        ClsMyHeritageMatchRecord match = boom.leesMatchRecord(id, 1);
        uit += toon(&match, sizeof match, Tekstdrager::match);
        // The search compares only the owner part of the key, so both records that voegMatchToe()
        // made under one key must come back.
        for (const auto& ingang : boom.valueAddIndex.leesGelijke({id, 1}, ClsDatabase::vergelijkValueAddEigenaar)) {
            ClsMyHeritageValueAddRecord record;
            boom.valueAdds.leesRecordUitDataBestand(record, ingang.recordnummer);
            uit += u"value %1 %2\n"_s.arg(record.persoonId).arg(record.soort);
        }
    }
    return uit;
}
} // namespace Volleboom
