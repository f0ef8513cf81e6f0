#include "database/clsPersoonVergelijk.h"
#include "database/recordbestanden.h"
#include "dates/clsDatumEnTijd.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "settings/nsProgrammaInstellingen.h"

std::uint32_t ClsDatabase::voegPersoonToe(const ClsPersoon& gegeven)
{
    constexpr unsigned aanmaaksoortOnbewerkt = 3; // its stamp comes with it
    auto persoon = std::make_unique<ClsPersoon>(gegeven);
    if (persoon->idGet() == 0)
        persoon->idSet(personenlijst.volgendeId());
    const std::uint32_t id = persoon->idGet();
    const auto weiger = [&](const QString& logtekst, const QString& melding) {
        Logboek::schrijfLogregel(QStringLiteral("Persoon toevoegen (%1): [FOUT] ").arg(id) + logtekst);
        toonFout(melding);
        return 0u;
    };
    if (personenlijst.zoek(id))
        return weiger(QStringLiteral("intern nummer is niet uniek."), QStringLiteral("Intern nummer is niet uniek."));
    if (persoon->aanmaakdatumGet() == 0 && persoon->aanmaaksoortGet() != aanmaaksoortOnbewerkt) {
        const ClsDatumEnTijd nu;
        persoon->aanmaakdatumSet(nu.datum.waarde());
        persoon->aanmaaktijdSet(nu.tijd.waarde());
    }
    if (persoon->aanmaaksoortGet() == 0)
        persoon->aanmaaksoortSet(1);
    persoon->recordnummerSet(personen.aantalRecords());
    // On disk first: a listed person without a record would lend its number to the next one.
    if (!personen.voegNieuwRecordToeAanHetEindeVanHetDatabestand(*persoon, true))
        return weiger(QStringLiteral("Kwistel kan record niet schrijven."),
                      QStringLiteral("Kwistel kan record niet schrijven."));
    personenlijst.plaatsInSortering(std::move(persoon));
    meldPersonenlijstGewijzigd();
    return id;
}

ClsPersoon* ClsDatabase::geefPersoonPointer(std::uint32_t id) const
{
    return personenlijst.zoek(id);
}

int ClsDatabase::positieInPersonenlijst(std::uint32_t id) const
{
    return personenlijst.positieVan(id);
}

void ClsDatabase::meldPersonenlijstGewijzigd()
{
    constexpr int generaties = 18;
    for (const int sleutel : NsProgrammaSettings::PersonsList.ColumnSort) {
        if (sleutel == 0)
            return;
        if (sleutel == generaties)
            return personenlijst.sorteer(true);
    }
}

void ClsDatabase::herlaadPersonen(const std::map<std::uint32_t, ClsPersoon>& zonder1,
                                  const std::map<std::uint32_t, ClsPersoon>& zonder2)
{
    personenlijst.kopieerLijst();
    for (const auto* zonder : {&zonder1, &zonder2})
        for (const auto& [id, persoon] : *zonder)
            personenlijst.verwijderUitSelectie(persoon);
}
