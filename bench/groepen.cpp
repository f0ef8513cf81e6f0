// Measures searching and groups: groepen TREE. The tree file is not changed.
#include "database/groepsleden.h"
#include "database/recordbestanden.h"
#include "dates/nsDatum.h"
#include "meting.h"
#include "selection/nsGroepen.h"
#include "selection/rubrieken.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "templates/eSjabloon.h"
#include <QDir>
#include <QElapsedTimer>
#include <QGuiApplication>
#include <cstdio>
#include <ctime>

using namespace Qt::StringLiterals;
using namespace NsGroepen;

namespace
{
// `werk` answers the number of persons that it was about.
void meet(const char* wat, const std::function<std::size_t()>& werk)
{
    // Wall time and processor time are taken side by side: a processor time far below the wall
    // time points to waiting, and one above it to several threads. Both are cut down to whole
    // milliseconds.
    QElapsedTimer klok;
    klok.start();
    const std::clock_t begin = std::clock();
    const std::size_t aantal = werk();
    std::printf("%s: %lld ms (processor %ld ms, %zu personen)\n", wat, klok.elapsed(),
                (std::clock() - begin) * 1000 / CLOCKS_PER_SEC, aantal);
}

// Starts from the standard search rule and replaces only the field and the text. The comparison
// stays that of the standard rule, unless the caller changes it as oudsteHelft does.
ClsConditieData tekstregel(int rubriek, const QString& begin)
{
    ClsConditieData regel = standaardZoekregel();
    regel.rubriek = std::uint32_t(rubriek);
    regel.waardeTekstSet(begin);
    return regel;
}

// Takes in about half of the tree.
ClsConditieData oudsteHelft(const ClsDatabase& boom)
{
    std::vector<std::uint32_t> datums;
    for (const ClsPersoon* persoon : boom.personenlijst.allePersonen())
        if (persoon->geboortedatumGet())
            datums.push_back(persoon->geboortedatumGet());
    // The order is that of the date comparison, not of the bare numbers in which the dates are
    // kept.
    std::sort(datums.begin(), datums.end(), [](auto a, auto b) { return NsDatum::vergelijkDatums(a, b) < 0; });
    ClsConditieData regel = tekstregel(tkBIRTDATE, {});
    regel.vergelijking = ClsSelectie::voor;
    // The place is half the number of persons, not half the number of dates, since persons without
    // a birth date are not in the list. With 1000 persons and 800 dates it is place 500; with only
    // 300 dates it is the last one, 299. Without any date the rule keeps its empty text.
    if (!datums.empty())
        regel.waarde = datums[std::min(datums.size() - 1, boom.personenlijst.allePersonen().size() / 2)];
    return regel;
}

void meetAlles(ClsDatabase& boom)
{
    meet("zoeken", [&] { return zoekPersonen(boom, tekstregel(ClsSelectie::naam, u"j"_s)).size(); });

    const std::uint32_t helft = maakGroep(boom, u"Helft"_s, grRegels, {alsConditie(oudsteHelft(boom))});
    boom.verwijderGroepsleden(helft); // so that every member is written again
    meet("groep herberekenen", [&] {
        herberekenGroep(boom, helft);
        return geefPersonenInGroep(boom, helft).size();
    });

    // These 19 letters and the group of half the tree make the 20 rule groups of the last
    // measurement.
    for (const QChar letter : u"abcdefghjklmnoprstv"_s)
        maakGroep(boom, letter, grRegels, {alsConditie(tekstregel(tkSURN, letter))});
    // Gives person 1 another surname. schrijfPersoon gets the old and the new state, so the copy
    // is changed and oud stays as it was read.
    const auto hernoem = [&](const QString& achternaam) {
        const ClsPersoon oud = boom.geefPersoon(1);
        ClsPersoon nieuw = oud;
        nieuw.achternaamSet(boom.achternamen.nieuweTekst(achternaam, true));
        return std::size_t(boom.schrijfPersoon(oud, nieuw, true));
    };
    // This rename is not timed. It gives person 1 a known surname with an A, whatever the tree
    // held, so that the timed rename to Bakker is one from the group of a to that of b.
    hernoem(u"Aalders"_s);
    meet("veld bewaren bij 20 regelgroepen, met wissel van groep", [&] { return hernoem(u"Bakker"_s); });
}
} // namespace

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication toepassing(argc, argv);
    if (argc != 2) {
        std::fputs("gebruik: groepen STAMBOOM\n", stderr);
        return 1;
    }
    zetStandaardinstellingen();
    ClsDatabase boom(QDir().absoluteFilePath(QString::fromLocal8Bit(argv[1])));
    Database = &boom;
    if (!boom.openStamboombestand(false)) {
        std::fputs("de stamboom kan niet geopend worden\n", stderr);
        return 1;
    }
    meetAlles(boom);
    // Clears the mark of unsaved changes that the groups and renames leave behind, before the tree
    // goes out of scope.
    boom.zetGewijzigd(false);
}
