#pragma once
#include "database/records/clsPersoon.h"
#include <QString>
#include <atomic>
#include <vector>

enum eRapportstatus : int {
    rsKlaar = 0,
    rsAfgebroken = 1, // by the user
    rsBezig = 2,
    rsSjabloonfouten = 3,
    rsGestart = 4,
    rsGestoptDoorToken = 5, // the start person may not be published
    rsVoorbereid = 6,
    rsGepauzeerd = 7
};

// Who decides where the files of a run go.
enum eRapportmap : int {
    rmNogNietOvergenomen = -1, // the run's own folder; the interpreter has not begun yet
    rmVanSjabloon = 0,         // the template names a folder, which must never be deleted
    rmVanLoop = 1
};

// What one run of a report is given and what it leaves. Whoever starts the run owns it, fills it before the start and
// reads it after the end. In between it belongs to the report thread, except for the two atomic fields.
struct RapportLoop {
    std::atomic<int> rapportStatus = rsVoorbereid; // eRapportstatus
    std::atomic<bool> rapportAfbreken = false;

    QString rapportSjabloonnaam;             // the full path of the template
    std::vector<ClsPersoon> rapportPersonen; // the first is the start person
    QString rapportInvoegtoepassingsmap;     // of the plug-in that holds the template, or empty
    bool rapportZonderLibUser = false;

    QString rapportUitvoermap; // ends in "/"
    int rapportMapNieuw = rmNogNietOvergenomen;
    QString rapportResultaatbestand = QStringLiteral("KwistelTmp"); // in that folder; no result without an extension
    QString rapportUitvoersoort;                                    // an extension without its dot
};
