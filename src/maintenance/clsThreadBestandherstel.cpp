#include "maintenance/clsThreadBestandherstel.h"
#include "database/recordbestanden.h"
#include "services/nsKwistel.h"
#include "settings/nsProgrammaInstellingen.h"

using namespace Qt::StringLiterals;

namespace
{
constexpr int koppelbestanden = 3;
constexpr int totaalbalk = 42; // a run counts 39 files; the bar is full only when it has ended
} // namespace

ClsThreadBestandherstel::ClsThreadBestandherstel(ClsDatabase& stamboom, IHerstelvenster* toon, bool controle)
    : ClsThreadOnderhoud(u"Bestandherstel"_s, stamboom, toon, totaalbalk), alleenControle(controle),
      packFactor(std::uint32_t(int(NsProgrammaSettings::Main.PackFactor))),
      packMinimum(std::uint32_t(int(NsProgrammaSettings::Main.PackMinimum))), diagnosemodus(onlineSchakelaar),
      aantalFeiten(stamboom.feiten.aantalLeesbaar()), aantalMateriaal(stamboom.materiaal.aantalLeesbaar())
{
}

void ClsThreadBestandherstel::Execute()
{
    using Zelf = ClsThreadBestandherstel;
    // The links go before the facts and media that they leave without an owner, and all records before their texts.
    static constexpr std::pair<void (Zelf::*)(), int> stappen[] = {
        {&Zelf::herstelPersonen, 1},
        {&Zelf::herstelGeboorte, 1},
        {&Zelf::herstelOverlijden, 1},
        {&Zelf::herstelRelaties, 1},
        {&Zelf::herstelGroepen, 1},
        {&Zelf::herstelCondities, 1},
        {&Zelf::herstelKoppelingen, koppelbestanden},
        {&Zelf::herstelFeiten, 1},
        {&Zelf::herstelMateriaal, 1},
        {&Zelf::herstelMatches, 1},
        {&Zelf::herstelMatchValues, 1},
        {&Zelf::herstelTeksten, 0}}; // it moves the bar itself
    const auto alles = [this] {
        for (const auto& [stap, telt] : stappen) {
            if (moetStoppen())
                return;
            if (alleenControle && stap == &Zelf::herstelKoppelingen)
                continue;
            (this->*stap)();
            syncVoortgangTotaal(telt);
        }
    };
    voerUit(alles, !alleenControle, u"ClsThreadBestandherstel::Execute("_s,
            u"Tijdens het bestand opschonen is de volgende fout opgetreden:"_s);
}

bool ClsThreadBestandherstel::isTeVeelAfval(std::uint32_t verwijderd, std::uint32_t totaal) const
{
    return totaal != 0 && verwijderd > packMinimum && verwijderd * 100ull >= std::uint64_t(packFactor) * totaal;
}

bool ClsThreadBestandherstel::moetPacken(const QString& weergavenaam, std::uint32_t verwijderd, std::uint32_t totaal)
{
    // Who asks for a clean-up wants everything gone that he deleted, however little it is.
    if (!alleenControle || isTeVeelAfval(verwijderd, totaal)) {
        packNodig = true;
        return true;
    }
    log(u"Bestandsherstel "_s + weergavenaam +
        u": geen pack, want %1 verwijderde records van de %2"_s.arg(verwijderd).arg(totaal));
    return false;
}

// ---- the join files

void ClsThreadBestandherstel::herstelKoppelingen()
{
    herstelKoppelbestand(u"Materialenkoppeling"_s, boom.materiaalkoppelingen);
    herstelKoppelbestand(u"Feitenkoppeling"_s, boom.feitkoppelingen);
    herstelKoppelbestand(u"Groepenkoppeling"_s, boom.groepkoppelingen);
    eisGeschreven(boom.groepkoppelingen.isBewaard(), boom.groepkoppelingen);
}

template <class T>
void ClsThreadBestandherstel::herstelKoppelbestand(const QString& label, ClsBestandMetJoinrecords<T>& bestand)
{
    bestand.sorteerIndex(); // in a file that is out of order, good links would seem to lack their reverse
    const std::vector<T> alle = bestand.leesAlle();
    beginStap(label, alle.size());
    bool gewijzigd = false;
    for (std::size_t i = 0; i < alle.size(); ++i) {
        if (!isGeldigeKoppeling(bestand, alle[i]) && bestand.zoek(alle[i]) >= 0) { // or it went with its reverse
            logHersteld(u"Bestandsherstel "_s + bestand.weergavenaam + u": record verwijderd"_s);
            bestand.Del(alle[i], false);
            gewijzigd = true;
        }
        syncVoortgangBestand(i + 1);
    }
    if (gewijzigd)
        eisGeschreven(bestand.bewaarIndexbestand(false), bestand);
}

template <class T>
bool ClsThreadBestandherstel::isGeldigeKoppeling(const ClsBestandMetJoinrecords<T>& bestand, const T& koppeling)
{
    return bestand.bevatOmgekeerde(koppeling) && bestaatEigenaar(koppeling.soort1, koppeling.id1) &&
           bestaatEigenaar(koppeling.soort2, koppeling.id2);
}

bool ClsThreadBestandherstel::bestaatEigenaar(std::int32_t soort, std::uint32_t id)
{
    switch (soort) {
    case itemPersoon:
        return bestaatPersoon(id);
    case itemFeit:
        return boom.feitenlijst.bevat(id);
    case itemMateriaal:
        return boom.materiaallijst.bevat(id);
    case itemGroep: // a group that is gone loses all its members at once
        if (!boom.bestaatGroep(id) && boom.groepkoppelingen.telKoppelingen(id, itemGroep) > 0)
            boom.groepkoppelingen.verwijderKoppelingenVan(id, itemGroep);
        return true;
    default: // of another program: not ours to judge
        return true;
    }
}
