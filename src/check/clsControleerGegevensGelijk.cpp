/*
 * Scores how alike two persons are, to find somebody who was entered twice. kenmerken gathers the
 * values of one person, vergelijkPersonen adds up their scores, and controleerMogelijkGelijk then
 * lets partners, parents and children take part through vergelijkKoppelingen. Each comparison
 * answers a count and a score that are simply added, so a text or year missing on both sides
 * weighs nothing. The threshold is tested early against the best outcome still possible, which
 * spares looking up relatives for hopeless pairs.
 */
#include "check/clsControleerGegevens.h"
#include "database/clsDatabase.h"
#include "dates/clsDatum.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "storage/clsBestandMetTekstrecords.h"

using namespace Qt::StringLiterals;

namespace
{
// The relatives that take part after the persons' own values, in this order.
constexpr std::array<int, 3> verwanten = {ktPartner, ktOuder, ktKind};

template <class T> T of(T waarde, T anders)
{
    return waarde ? waarde : anders;
}
} // namespace

ClsControleerGegevens::Kenmerken ClsControleerGegevens::kenmerken(const ClsPersoon& p) const
{
    // A missing first name, birth or death falls back on roepnaam, baptism or burial, so a person
    // known by baptism alone can still match one known by birth.
    return {boom.achternamen.leesTekst(p.achternaamGet()),
            boom.voornamen.leesTekst(of(p.voornaamGet(), p.roepnaamGet())),
            boom.plaatsen.leesTekst(of(p.geboorteplaatsGet(), p.doopplaatsGet())),
            boom.plaatsen.leesTekst(of(p.overlijdensplaatsGet(), p.begrafenisplaatsGet())),
            p.geslachtGet(),
            of(ClsDatum(p.geboortedatumGet()).jaartal(), ClsDatum(p.doopdatumGet()).jaartal()),
            of(ClsDatum(p.overlijdensdatumGet()).jaartal(), ClsDatum(p.begrafenisdatumGet()).jaartal())};
}

StructOvereenkomst ClsControleerGegevens::vergelijkTekst(const QString& a, const QString& b) const
{
    // One empty text counts as a value with scoreOntbrekend. Past this line both texts have a
    // first character, so a[0] and b[0] may be read.
    if (a.isEmpty() || b.isEmpty())
        return a.isEmpty() && b.isEmpty() ? StructOvereenkomst() : StructOvereenkomst{1, scoreOntbrekend};
    // Equal texts of one list share their characters, which spares millions of comparisons in a large tree.
    const bool gelijk = a.size() == b.size() && (a.constData() == b.constData() || (a[0] == b[0] && a == b));
    return {1, gelijk ? 1.0 : 0.0};
}

StructOvereenkomst ClsControleerGegevens::vergelijkWaarde(std::uint32_t a, std::uint32_t b)
{
    // Two zeros count as equal too, so the count grows by one whatever the input.
    return {1, a == b ? 1.0 : 0.0};
}

StructOvereenkomst ClsControleerGegevens::vergelijkDatum(int jaarA, int jaarB) const
{
    if (!jaarA || !jaarB)
        return jaarA == jaarB ? StructOvereenkomst() : StructOvereenkomst{1, scoreOntbrekend};
    const int verschil = std::abs(jaarA - jaarB);
    if (verschil > jaarbereik)
        return {1, 0.0};
    // With jaarbereik 10, a gap of 3 years scores 1 - 3/10 = 0.7 and a gap of 10 scores 0. With
    // jaarbereik 0 only equal years get here, and the separate case avoids 0/0.
    return {1, jaarbereik == 0 ? 1.0 : 1.0 - double(verschil) / jaarbereik};
}

StructOvereenkomst ClsControleerGegevens::vergelijkPersonen(const Kenmerken& a, const Kenmerken& b) const
{
    StructOvereenkomst som = vergelijkTekst(a.achternaam, b.achternaam);
    som += vergelijkTekst(a.voornaam, b.voornaam);
    som += vergelijkTekst(a.geboorteplaats, b.geboorteplaats);
    som += vergelijkTekst(a.overlijdensplaats, b.overlijdensplaats);
    som += vergelijkWaarde(a.geslacht, b.geslacht);
    som += vergelijkDatum(a.geboortejaar, b.geboortejaar);
    som += vergelijkDatum(a.overlijdensjaar, b.overlijdensjaar);
    return som;
}

StructOvereenkomst ClsControleerGegevens::vergelijkKoppelingen(const ClsPersoonKoppelingen& a,
                                                               const ClsPersoonKoppelingen& b) const
{
    if (a.isLeeg() || b.isLeeg())
        return a.isLeeg() && b.isLeeg() ? StructOvereenkomst() : StructOvereenkomst{1, scoreOntbrekend};
    // Only the best pair counts, as a single value: one shared partner is enough, however many
    // others differ.
    double beste = 0;
    for (const ClsPersoonKoppeling& vanA : a) {
        const Kenmerken eerste = kenmerken(vanA.persoon);
        for (const ClsPersoonKoppeling& vanB : b) {
            const StructOvereenkomst paar = vergelijkPersonen(eerste, kenmerken(vanB.persoon));
            beste = std::max(beste, paar.score / paar.aantal); // the sex always counts
        }
    }
    return {1, beste};
}

bool ClsControleerGegevens::kunnenGelijkZijn(const Kenmerken& a, const Kenmerken& b, double drempel) const
{
    // With 4 points from 7 values and a threshold of 0.8, the best outcome is (4 + 3) / (7 + 3) =
    // 0.7, so the pair drops out.
    return vergelijkPersonen(a, b).haalt(drempel, int(verwanten.size()));
}

QString ClsControleerGegevens::controleerMogelijkGelijk(std::uint32_t id1, std::uint32_t id2, double drempel) const
{
    const ClsPersoon een = boom.geefPersoon(id1), ander = boom.geefPersoon(id2);
    if (een.idGet() == 0 || ander.idGet() == 0) {
        Logboek::schrijfLogregel(
            u"Controle personen: [FOUT] persoon %1 niet gevonden\r\n"_s.arg(een.idGet() == 0 ? id1 : id2));
        return {};
    }
    if (isUitgesloten(een) || isUitgesloten(ander))
        return {};
    if (een.idGet() == ander.idGet()) {
        Logboek::schrijfLogregel(u"Controle personen: [FOUT] voer bestandscontrole en -reparatie uit!"_s);
        return {};
    }
    StructOvereenkomst som = vergelijkPersonen(kenmerken(een), kenmerken(ander));
    int nogTeGaan = int(verwanten.size());
    for (const int type : verwanten) {
        // The number handed over still includes the present kind of relative: 3, then 2, then 1. A
        // pair that fails here fails in the later rounds too, since the allowance only shrinks, so
        // no more relatives are read.
        if (!som.haalt(drempel, nogTeGaan--))
            continue;
        ClsPersoonKoppelingen vanEen, vanAnder;
        boom.zoekGekoppeldePersonen(id1, type, false, vanEen);
        boom.zoekGekoppeldePersonen(id2, type, false, vanAnder);
        som += vergelijkKoppelingen(vanEen, vanAnder);
    }
    if (!som.haalt(drempel))
        return {};
    return omschrijving(een) + regeleinde + omschrijving(ander) + regeleinde +
           ClsVertaler::vertaal(u"Personen mogelijk gelijk."_s);
}
