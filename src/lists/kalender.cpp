/*
 * Makes two kinds of overview: the births and deaths of a tree in the order of the year, and a
 * table of feast days by year. `verzamel` filters and sorts the events, and `eersteVanafVandaag`
 * searches in that order, so it needs the records as sorted there. `overzichtHtml` takes persons
 * and dates from the tree again instead of trusting the records. The feast days are computed cell
 * by cell from column and row, and `toonOverzicht` puts a range of rows in an internal report.
 */
#include "lists/kalender.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "dates/nsDatum.h"
#include "lists/clsRapportIntern.h"
#include "platform/parallel.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/nsStringtool.h"
#include "services/voortgang.h"
#include "settings/nsInstellingen.h"
#include <QDate>
#include <algorithm>

using namespace Qt::StringLiterals;

namespace
{
// A number that follows month and day.
constexpr int dagInJaar(ClsDatum datum)
{
    // The day takes the lowest six bits, enough for 31. So 14 March is 3 * 64 + 14 = 206, and 31
    // March (223) comes before 1 April (257).
    return datum.maandveld() << 6 | datum.dagveld();
}

struct ClsKalenderVergelijk {
    // Packs the whole order in one number: month and day first, then year, reason and person. The
    // reason has bit 0 of the upper half and the year the 15 bits above it. Because person and
    // reason are part of it, two different events never compare equal, and the sorted order is
    // fixed.
    static std::uint64_t sleutel(const StructKalenderRecord& record)
    {
        const ClsDatum datum(record.datum);
        return std::uint64_t(dagInJaar(datum) << 16 | datum.jaarveld() << 1 | record.reden) << 32 | record.persoonId;
    }
    bool operator()(const StructKalenderRecord& a, const StructKalenderRecord& b) const
    {
        return sleutel(a) < sleutel(b);
    }
};

struct ClsKalenderDatumVergelijk {
    // Compares only month and day, the highest part of `sleutel`, so the sorted list is in order
    // for this comparison too. The year of the given date plays no part.
    bool operator()(const StructKalenderRecord& record, ClsDatum datum) const
    {
        return dagInJaar(record.datum) < dagInJaar(datum);
    }
};

// A part that was written as "?" counts; one that was left out does not.
bool heeftAlleDelen(ClsDatum datum)
{
    // A part fails both on 0 and on its own `onbekend` value, and one failing part is enough to
    // leave the event out.
    const auto gegeven = [](int veld, int onbekend) { return veld != 0 && veld != onbekend; };
    return gegeven(datum.jaarveld(), ClsDatum::jaarOnbekend) && gegeven(datum.maandveld(), ClsDatum::maandOnbekend) &&
           gegeven(datum.dagveld(), ClsDatum::dagOnbekend);
}

std::uint32_t datumVan(const ClsPersoon& persoon, eKalenderReden reden)
{
    return reden == krGeboorte ? persoon.geboortedatumGet() : persoon.overlijdensdatumGet();
}

QString tabelkop(const QString& titel, const QStringList& koppen)
{
    return u"<p><b>"_s + titel + u"</b></p><table><thead><tr><td><i>"_s + koppen.join(u"</i></td><td><i>"_s) +
           u"</i></td></tr></thead>"_s;
}

// A fixed feast has a day and a month and shows its weekday; a movable one lies some days from Easter.
struct Feest {
    QStringView naam;
    int dag = 0, maand = 0;
    int dagenNaPasen = 0, spaties = 0;
};
// The index is the column number, and column 0 is that of the years. A month of 0 marks a movable
// feast, for which `dagenNaPasen` counts; a negative number lies before Easter.
constexpr Feest feesten[Feestdagen::aantalKolommen] = {{u"Jaar"},
                                                       {u"Nieuwjaar", 1, 1},
                                                       {u"Goede vrijdag", 0, 0, -2, 4},
                                                       {u"Pasen", 0, 0, 0, 3},
                                                       {u"Hemelvaart", 0, 0, 39, 2},
                                                       {u"Pinksteren", 0, 0, 49, 1},
                                                       {u"Kerst", 25, 12},
                                                       {u"Oudjaar", 31, 12}};

QStringList feestrij(int rij)
{
    QStringList cellen;
    for (int kolom = 0; kolom < Feestdagen::aantalKolommen; ++kolom)
        cellen << Feestdagen::celtekst(kolom, rij, false);
    return cellen;
}
} // namespace

std::vector<StructKalenderRecord> Kalender::verzamel(const ClsDatabase& stamboom)
{
    const auto geborenNa = std::uint32_t(int(PreferencesScreenCalendar.BornAfter));
    const auto overledenNa = std::uint32_t(int(PreferencesScreenCalendar.DiedAfter));
    // Taken once, so that all records are judged by the same day.
    const int vandaag = dagInJaar(ClsDatum::vandaag());
    std::vector<StructKalenderRecord> records;
    // The pointers first: a mutex taken between two persons keeps the processor from reading ahead.
    std::vector<const ClsPersoon*> personen(std::size_t(stamboom.personenlijst.aantal()));
    for (std::uint32_t i = 0; i < personen.size(); ++i)
        personen[i] = stamboom.personenlijst[i];
    for (std::size_t i = 0; i < personen.size(); ++i) {
        constexpr std::size_t vooruit = 16;
        // Fetches the person 16 places ahead, or the last one near the end: with 100 persons, step
        // 90 fetches number 99. An empty list never gets here, so `size() - 1` cannot wrap around.
        __builtin_prefetch(personen[std::min(i + vooruit, personen.size() - 1)]);
        const ClsPersoon& persoon = *personen[i];
        // Either date can drop the person, and then both events go, not only the one that was too
        // early.
        if (NsDatum::vergelijkDatums(persoon.geboortedatumGet(), geborenNa) < 0 ||
            NsDatum::vergelijkDatums(persoon.overlijdensdatumGet(), overledenNa) < 0)
            continue;
        for (const eKalenderReden reden : {krGeboorte, krOverlijden})
            if (const ClsDatum datum(datumVan(persoon, reden)); heeftAlleDelen(datum))
                records.push_back({datum.waarde(), persoon.idGet(), reden, dagInJaar(datum) == vandaag});
    }
    Parallel::sorteer(records.begin(), records.end(), ClsKalenderVergelijk());
    return records;
}

int Kalender::eersteVanafVandaag(std::span<const StructKalenderRecord> records)
{
    // With events on 1 January (65), 14 March (206) and 25 December (793), today being 14 March
    // gives position 1. After 25 December it gives 3, which is no record, so the caller must check
    // before using it.
    const ClsDatum peildatum(ClsDatum::vandaag());
    return int(std::lower_bound(records.begin(), records.end(), peildatum, ClsKalenderDatumVergelijk()) -
               records.begin());
}

QString Kalender::redenTekst(eKalenderReden reden)
{
    return ClsVertaler::vertaal(reden == krGeboorte ? u"Geboorte"_s : u"Overlijden"_s);
}

std::uint32_t Kalender::huidigeDatum(const ClsDatabase& stamboom, const StructKalenderRecord& record)
{
    return datumVan(stamboom.geefPersoon(record.persoonId), record.reden);
}

QString Kalender::overzichtHtml(const ClsDatabase& stamboom, std::span<const StructKalenderRecord> records)
{
    const QString titel = ClsVertaler::vertaal(u"Kalender"_s);
    QString html = tabelkop(titel, {ClsVertaler::vertaal(u"Datum"_s), ClsVertaler::vertaal(u"Soort"_s),
                                    ClsVertaler::vertaal(u"Persoon"_s)});
    const Voortgangstaak taak(titel + u' ' + stamboom.naam, int(records.size()));
    for (const StructKalenderRecord& record : records) {
        // Also counts the records that are skipped below, because the task was given their full
        // number.
        taak.stap();
        const ClsPersoon persoon = stamboom.geefPersoon(record.persoonId);
        const ClsDatum datum(datumVan(persoon, record.reden)); // not that of the record: the filter may hide it
        // The person may have gone, lost the date or be hidden from this thread since the records
        // were gathered.
        if (persoon.idGet() && !datum.isLeeg())
            html += u"<tr><td><nobr>"_s + datum.datumNaarHtml() + u"</nobr></td><td>"_s + redenTekst(record.reden) +
                    u"</td><td>"_s + NsStringtool::naarHtml(stamboom.geefPersoonOmschrijving(persoon, false, false)) +
                    u"</td></tr>"_s;
    }
    return html + u"</table>"_s;
}

QString Feestdagen::celtekst(int kolom, int rij, bool opScherm)
{
    const Feest& feest = feesten[kolom];
    if (rij == 0)
        return ClsVertaler::vertaal(feest.naam.toString());
    // Row 1 is the year 4098 and row 3773 the year 326. Rows beyond that are not checked here.
    const int jaar = hoogsteJaar + 1 - rij;
    if (kolom == 0)
        return QString::number(jaar);
    // A fixed feast has the same date every year, so its weekday is what there is to tell.
    if (feest.maand)
        return NsDatum::weekdagNaam(ClsDatum(feest.dag, feest.maand, jaar).weekdag());
    int maand = 0, dag = 0;
    NsDatum::berekenPaasdatum(jaar, maand, dag);
    // These feasts never cross the end of February, so Gregorian arithmetic serves Julian years too.
    const QDate datum = QDate(jaar, maand, dag).addDays(feest.dagenNaPasen);
    // With Easter on 31 March, 39 days later gives 9 May, 49 days later 19 May, and 2 days earlier
    // 29 March.
    return QString::number(datum.day()) + QString(opScherm ? feest.spaties : 1, u' ') +
           NsDatum::maandNaam(datum.month());
}

void Feestdagen::toonOverzicht(int eersteRij, int laatsteRij)
{
    const QString titel = ClsVertaler::vertaal(u"Feestdagen"_s);
    ClsRapportIntern rapport(titel);
    rapport.voegToe(tabelkop(titel, feestrij(0)));
    // Made after the report and so destroyed before it: the progress has ended by the time the
    // report opens its preview. Both rows are included, hence the 1.
    const Voortgangstaak taak(titel, laatsteRij - eersteRij + 1);
    for (int rij = eersteRij; rij <= laatsteRij; ++rij) {
        rapport.voegToe(u"<tr><td>"_s + feestrij(rij).join(u"</td><td>"_s) + u"</td></tr>"_s);
        taak.stap();
    }
    // Must come before the scope ends, since the report closes the page there.
    rapport.voegToe(u"</table>"_s);
}
