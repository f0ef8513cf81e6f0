#pragma once
#include "check/clsControleRegel.h"
#include "check/clsControleerGegevens.h"
#include <functional>

// One data check of the whole tree, as the settings of the section "Check" ask it: every person, then possible
// duplicates, loops and the consistency of the links. It takes all persons, also those that the person list hides.
// The wizard makes one for each run, on the main thread.
class ControleAllePersonen
{
public:
    explicit ControleAllePersonen(ClsDatabase& boom);

    // Called before every step; false stops the run for good.
    std::function<bool(int gedaan, int totaal)> opStap;
    // Gets every finding as the log has it, and the names too.
    std::function<void(const QString&)> opBevinding;

    // False when it was stopped. Asks first whether persons may be marked as deceased when the age limit is low.
    bool voerUit();
    std::vector<ClsControleRegel> regels;

    enum Relatiecodefout { geenFout = 0, metOuders = 1, tussenOuders = 2, teVeelOuders = 3, nietBiologischKind = 5 };
    Relatiecodefout controleerRelatiecodesOuders(std::uint32_t kindId) const;
    static QString relatiecodeMelding(Relatiecodefout fout);

private:
    bool stap();
    void meld(std::uint32_t id1, std::uint32_t id2, const QString& tekst, const QString& logtekst);
    void bepaalVolgorde();
    void controleerPersonen();
    void zoekDubbelePersonen();
    void zoekLussen();
    void controleerOuders();
    void controleerNietBiologischeKinderen();
    void controleerUniekeRelatiecodes();
    void meldDubbeleRelatiecode(const ClsKoppelingRecord& link);
    void controleerUniekeNummers();

    ClsDatabase& boom;
    ClsControleerGegevens controle;
    std::vector<std::uint32_t> personen; // ids: marking somebody as deceased may move him in the person list
    int gedaan = 0, totaal = 0;
    bool doorgaan = true;
};
