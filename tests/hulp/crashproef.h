/*
 * Compares a tree on disk, after the process that edited it was killed, with a model of it in
 * memory. The session sends each change through a pipe twice, before and after doing it, and the
 * parent replays these records on a Stand. A second process then opens the tree and sends back
 * what it holds as text, which has to equal the text of the model with or without the one
 * unfinished change. The Stand goes on from round to round, so the rounds of one Crashproef belong
 * to one tree, which starts out empty.
 */
#pragma once
#include "database/recordbestanden.h"
#include "services/nsKwistel.h"
#include <QStringList>
#include <csignal>
#include <random>
#include <sys/wait.h>
#include <unistd.h>

// A process that works in a tree until it has done or is killed, and tells through a pipe how far it is.
class Werkproces
{
public:
    // The work runs in a forked copy, so whatever it does to globals such as Database stays out of
    // the parent. The parent has to close its own write end: as long as that is open, reading
    // never meets the end of the stream, even after the child is gone.
    explicit Werkproces(const std::function<void(int pijp)>& werk)
    {
        int pijp[2];
        if (::pipe(pijp) != 0)
            std::abort();
        kind = ::fork();
        if (kind == 0) {
            ::close(pijp[0]);
            werk(pijp[1]);
            ::_exit(0); // nothing is closed: the work folder stays
        }
        ::close(pijp[1]);
        uitvoer = pijp[0];
    }
    // Nothing outlives the object: a child that is still busy is killed and waited for before the
    // pipe is closed.
    ~Werkproces()
    {
        dood();
        ::close(uitvoer);
    }
    // A copy would kill the same process and close the same descriptor a second time.
    Werkproces(const Werkproces&) = delete;
    Werkproces& operator=(const Werkproces&) = delete;
    // Returns only when the process is really gone, so that nobody writes to the tree any more
    // when the next one opens it. May be called twice: the second time kind is 0.
    void dood()
    {
        // The test matters: kill with 0 would hit the whole process group, this program included,
        // and with -1, what a failed fork gives, every process it may signal.
        if (kind > 0) {
            ::kill(kind, SIGKILL);
            ::waitpid(kind, nullptr, 0);
        }
        kind = 0;
    }
    // Reads one T as raw bytes, so T must be trivially copyable. False at the end of the stream,
    // on an error and when fewer bytes came. A pipe takes a small record whole or not at all, so a
    // kill leaves no half Wijziging behind.
    template <class T> bool lees(T& uit) { return ::read(uitvoer, &uit, sizeof uit) == ssize_t(sizeof uit); }

private:
    pid_t kind = 0;
    int uitvoer = -1;
};

// Edits a tree in a process of its own, kills that at a random moment, and looks whether the next start finds every
// change that had been reported as stored, and the one that was under way whole or not at all. The tests do it a few
// times, the program in bench/ as often as you like.
class Crashproef
{
public:
    // The same seed gives the same series of draws, but not the same rounds: how far a session
    // gets before the kill also depends on the speed of the machine.
    Crashproef(QString pad, unsigned zaad) : pad(std::move(pad)), toeval(zaad) {}

    // Empty when all was well, otherwise what was not.
    QString ronde(unsigned maximumWachttijd) // microseconds after the first change
    {
        // The lambda runs in the child, on a copy of toeval. The parent's generator does not move,
        // and its next draw, for the delay below, is the same number.
        Werkproces sessie([&](int pijp) { bewerk(pijp, toeval()); });
        Wijziging wijziging;
        std::optional<Wijziging> onderweg;
        // An announcement is kept in onderweg; the report that it is done moves it to stand. As
        // the session does one change at a time, onderweg is at most one change, and empty between
        // two.
        const auto verwerk = [&] {
            if (wijziging.klaar)
                pasToe(std::exchange(onderweg, std::nullopt).value(), stand);
            else
                onderweg = wijziging;
        };
        // Waits for the first finished change, so that the kill does not fall while the tree is
        // still being opened.
        bool begonnen = false;
        while (!begonnen && sessie.lees(wijziging)) {
            verwerk();
            begonnen = wijziging.klaar;
        }
        if (!begonnen)
            return QStringLiteral("the session did nothing");
        ::usleep(toeval() % std::max(maximumWachttijd, 1u));
        sessie.dood();
        // What the session wrote before its death is still in the pipe. This has to come after the
        // kill, or the stream would not end.
        while (sessie.lees(wijziging))
            verwerk();

        Werkproces lezer([&](int pijp) { schrijfStand(pijp); });
        QByteArray gevonden;
        for (char teken; lezer.lees(teken);)
            gevonden.append(teken);
        // The tree as it should be if the unfinished change did reach the disk.
        Stand anders = stand;
        if (onderweg)
            pasToe(*onderweg, anders);
        if (gevonden == alsTekst(stand))
            return {};
        // The change was stored but the kill came before its report. It is part of the tree from
        // now on, so the next round must count with it.
        if (gevonden == alsTekst(anders)) {
            stand = anders;
            return {};
        }
        return verschil(alsTekst(stand), gevonden) +
               (onderweg
                    ? QStringLiteral(" while doing %1 (%2, %3)").arg(onderweg->soort).arg(onderweg->a).arg(onderweg->b)
                    : QString());
    }
    std::size_t aantalPersonen() const { return stand.personen.size(); }
    std::uint64_t aantalWijzigingen = 0;

private:
    // bewerk draws from these by number, so aantalSoorten must stay last. A new kind needs a case
    // in both pasToe and voerUit; without one it counts as bewaren, which changes nothing in the
    // Stand.
    enum Soort {
        nieuwePersoon,
        andereNaam,
        geboorte,
        koppeling,
        ontkoppeling,
        relatie,
        verwijdering,
        feit,
        bewaren,
        aantalSoorten
    };
    // Goes through the pipe as raw bytes, so it can hold plain values only. For a parent link a is
    // the child and b the parent; for a relation they are the partners.
    struct Wijziging {
        std::uint32_t soort = 0, a = 0, b = 0, waarde = 0;
        bool klaar = false;
    };
    // The sorted containers give equal trees equal text. The facts are a multiset because one
    // person may get the same occupation twice.
    struct Stand {                                                                 // what the tree should hold
        std::map<std::uint32_t, std::pair<std::uint32_t, std::uint32_t>> personen; // name and weight at birth
        std::set<std::pair<std::uint32_t, std::uint32_t>> ouders;
        std::map<std::uint32_t, std::array<std::uint32_t, 3>> relaties; // partners and form
        std::multiset<std::pair<std::uint32_t, std::uint32_t>> feiten;  // whose, and the occupation
    };

    // Must do to the model exactly what voerUit does to the tree; any difference shows up as a
    // lost or found line.
    static void pasToe(const Wijziging& w, Stand& stand)
    {
        switch (w.soort) {
        case nieuwePersoon:
            stand.personen[w.a] = {w.waarde, 0};
            break;
        case andereNaam:
            stand.personen[w.a].first = w.waarde;
            break;
        case geboorte:
            stand.personen[w.a].second = w.waarde;
            break;
        case koppeling:
            stand.ouders.insert({w.a, w.b});
            break;
        case ontkoppeling:
            stand.ouders.erase({w.a, w.b});
            break;
        case relatie:
            stand.relaties[relatieId(w)] = {w.a, w.b, w.waarde % 6};
            break;
        case feit:
            stand.feiten.insert({w.a, w.waarde});
            break;
        // With a person go the links on either side, the facts and the relations with either
        // partner.
        case verwijdering:
            stand.personen.erase(w.a);
            std::erase_if(stand.ouders, [&](const auto& paar) { return paar.first == w.a || paar.second == w.a; });
            std::erase_if(stand.feiten, [&](const auto& paar) { return paar.first == w.a; });
            std::erase_if(stand.relaties, [&](const auto& r) { return r.second[0] == w.a || r.second[1] == w.a; });
            break;
        default:
            break;
        }
    }

    // Persons 12 and 7 give 120007, 7 and 12 give 70012. A repeated pair thus writes the same
    // relation again. Unique as long as b stays below 10000 and the product fits in 32 bits.
    static std::uint32_t relatieId(const Wijziging& w) { return w.a * 10000 + w.b; }

    // Used only in the child processes, which end without cleaning up; that is why nothing deletes
    // the database.
    bool open()
    {
        Database = new ClsDatabase(pad);
        return Database->openStamboombestand();
    }

    // The N makes a name of the number; schrijfStand takes it off again with mid(1), so "N417"
    // reads as 417.
    static std::uint32_t naam(std::uint32_t waarde)
    {
        return Database->voornamen.voegTekstToe(QStringLiteral("N%1").arg(waarde), true);
    }

    // Carries out one announced change. False ends the session, and the change then remains
    // without a report.
    static bool voerUit(const Wijziging& w)
    {
        ClsDatabase& boom = *Database;
        const ClsPersoon oud = boom.geefPersoon(w.a);
        ClsPersoon persoon = oud;
        switch (w.soort) {
        case nieuwePersoon:
            persoon.voornaamSet(naam(w.waarde));
            // The number was announced before the person existed, so the tree must hand out that
            // very one.
            return boom.voegPersoonToe(persoon) == w.a;
        case andereNaam:
            persoon.voornaamSet(naam(w.waarde));
            return boom.schrijfPersoon(oud, persoon, true);
        case geboorte: {
            ClsGeboorteRecord record(w.a);
            record.gewicht = w.waarde;
            return boom.schrijfGeboorte(record);
        }
        case koppeling:
            return boom.voegKoppelingToe({w.a, w.b, ktOuder, 1});
        case ontkoppeling:
            return boom.verwijderKoppeling({w.a, w.b, ktOuder, 1});
        case relatie: {
            ClsRelatieRecord record(relatieId(w));
            record.persoon1 = w.a;
            record.persoon2 = w.b;
            record.typeSet(w.waarde % 6);
            // One change in two writes, the link and then the record, so the kill can fall between
            // them.
            boom.voegKoppelingToe({w.a, w.b, ktPartner, record.relatieId});
            return boom.schrijfRelatie(record, true);
        }
        case feit: {
            ClsFeitRecord record;
            record.soort = fsBeroep;
            record.beroep = boom.beroepen.voegTekstToe(QString::number(w.waarde), true);
            return boom.voegFeitToe(w.a, itemPersoon, record, true) != 0;
        }
        case verwijdering:
            return boom.verwijderPersoon(oud);
        default:
            return boom.bewaar();
        }
    }

    // In the process that will be killed: tells each change before and after it.
    void bewerk(int pijp, unsigned zaad)
    {
        std::mt19937 keus(zaad);
        Privacystatus::zet(pfsNietToepassen);
        if (!open())
            return;
        const auto persoon = [&] {
            const auto& alle = Database->personenlijst.allePersonen();
            return alle.empty() ? 0 : alle[keus() % alle.size()]->idGet();
        };
        for (;;) {
            // A braced list is evaluated from left to right, which fixes the order of the draws.
            // The value runs from 1 to 1000.
            Wijziging w{std::uint32_t(keus() % aantalSoorten), persoon(), persoon(), std::uint32_t(keus() % 1000 + 1)};
            // Below twenty persons every change becomes a new person, so the other kinds have
            // somebody to work on.
            if (Database->personenlijst.aantalPersonen() < 20 || w.soort == nieuwePersoon) {
                w.soort = nieuwePersoon;
                w.a = Database->personenlijst.volgendeId();
            }
            const bool ouder = w.soort == koppeling || w.soort == ontkoppeling;
            if ((ouder || w.soort == relatie) && w.a == w.b)
                continue;
            // Linking is for pairs without a link, unlinking for pairs with one. If the link
            // exists, koppeling gives true != false and is skipped, ontkoppeling true != true and
            // goes ahead.
            if (ouder && (Database->zoekKoppeling(w.a, w.b, ktOuder).id1 != 0) != (w.soort == ontkoppeling))
                continue;
            // The announcement has to go first: otherwise a change could be on disk that the
            // parent knows nothing of.
            if (::write(pijp, &w, sizeof w) != ssize_t(sizeof w) || !voerUit(w))
                return;
            w.klaar = true;
            if (::write(pijp, &w, sizeof w) != ssize_t(sizeof w))
                return;
        }
    }

    // In another process, which opens the tree as the next start does.
    void schrijfStand(int pijp)
    {
        Privacystatus::zet(pfsNietToepassen);
        Stand gevonden;
        QByteArray text;
        if (!open() || Database->onvolledig) {
            // Equals no text that alsTekst makes, so the round fails.
            text = "not opened";
        } else {
            const ClsDatabase& boom = *Database;
            for (const ClsPersoon* persoon : boom.personenlijst.allePersonen()) {
                ClsGeboorteRecord record;
                boom.leesGeboorte(*persoon, record);
                gevonden.personen[persoon->idGet()] = {boom.voornamen.leesTekst(persoon->voornaamGet()).mid(1).toUInt(),
                                                       record.gewicht};
                std::vector<ClsFeitRecord> feiten;
                boom.leesFeiten(persoon->idGet(), itemPersoon, feiten, -1, false);
                for (const ClsFeitRecord& een : feiten)
                    gevonden.feiten.insert({persoon->idGet(), boom.beroepen.leesTekst(een.beroep).toUInt()});
            }
            for (std::uint32_t i = 0; i < boom.koppelingen.aantal(); ++i) {
                ClsKoppelingRecord k = boom.koppelingen[i];
                if (k.type == ktOuder)
                    gevonden.ouders.insert({k.id1, k.id2});
                // Parent links are noted above while id1 is still the child. The turned link has
                // to be in the index too, and its id1 must be an existing person. Each complaint
                // adds a line that no Stand gives, which fails the round.
                draaiKoppelingOm(k);
                if (boom.koppelingen.bepaalPositieInIndexbestand(k, ClsDatabase::vergelijkKoppelingrecords) < 0)
                    text += "half a link\n";
                if (!boom.geefPersoonPointer(k.id1))
                    text += "a link to nobody\n";
            }
            for (std::uint32_t i = 0; i < boom.relatieIndex.aantal(); ++i) {
                ClsRelatieRecord record;
                boom.leesRelatie(boom.relatieIndex[i].relatieId, 0, 0, record, false);
                gevonden.relaties[boom.relatieIndex[i].relatieId] = {record.persoon1, record.persoon2,
                                                                     record.typeGet()};
            }
            text += alsTekst(gevonden);
        }
        for (qsizetype i = 0; i < text.size(); i += 4096) // pieces that a pipe takes whole
            if (::write(pijp, text.constData() + i, std::size_t(std::min<qsizetype>(4096, text.size() - i))) < 0)
                return;
    }

    static QByteArray alsTekst(const Stand& stand)
    {
        QByteArray uit;
        const auto regel = [&](const char* soort, std::initializer_list<std::uint32_t> getallen) {
            uit += soort;
            for (const std::uint32_t getal : getallen)
                uit += ' ' + QByteArray::number(getal);
            uit += '\n';
        };
        for (const auto& [id, persoon] : stand.personen)
            regel("person", {id, persoon.first, persoon.second});
        for (const auto& [kind, ouder] : stand.ouders)
            regel("parent", {kind, ouder});
        for (const auto& [id, beroep] : stand.feiten)
            regel("occupation", {id, beroep});
        for (const auto& [id, r] : stand.relaties)
            regel("relation", {id, r[0], r[1], r[2]});
        return uit;
    }

    // Only for the report. A name that stayed 5 instead of becoming 7 gives "lost: person 3 7 0;
    // found: person 3 5 0".
    static QString verschil(const QByteArray& verwacht, const QByteArray& gevonden)
    {
        const QList<QByteArray> a = verwacht.split('\n'), b = gevonden.split('\n');
        QStringList uit;
        for (const QByteArray& regel : a)
            if (!b.contains(regel))
                uit << QStringLiteral("lost: ") + QString::fromUtf8(regel);
        for (const QByteArray& regel : b)
            if (!a.contains(regel))
                uit << QStringLiteral("found: ") + QString::fromUtf8(regel);
        return uit.join(QStringLiteral("; "));
    }

    const QString pad;
    std::mt19937 toeval;
    Stand stand;
};
