#pragma once
#include "platform/privacystatus.h"
#include <QString>
#include <atomic>
#include <cstdint>
#include <map>

// Program-wide state and constants, usable before and after every window. Windows and threads change these on the main
// thread only, unless a line says otherwise.

// Detailed logging: trace lines are written only while it is on.
extern std::atomic<bool> uitgebreidLoggen;

// Test options: the order of texts of the newer systems, and the window that follows the online matching.
extern std::atomic<bool> gebruikCompareStringW;
extern std::atomic<bool> myHeritageMonitor;

// The owner-thread guard of the record files: while the switch is on, only the owner's changes get through.
extern std::atomic<bool> alleenLezenModus;
extern std::atomic<std::uint32_t> eigenaarThreadId;
bool magWijzigen(); // for the calling thread
// The main thread, or the worker that was made the owner: only these may hold pointers into the lists of the tree.
bool isEigenaarthread();

// The program's version text and kind.
extern QString versieTekst;
extern bool isTestversie, isRcVersie;
extern bool onlineSchakelaar; // started with the option that makes online matching available

// The settings file in use, a bare name in the program folder.
extern QString programmaIniNaam;

extern QString veiligheidskopiePad;
extern QString vuskoServerUrl;
extern int onlineServerStatus;
extern bool programmaStart, programmaSluit; // while the program starts; from the moment it ends
extern int aantalProgrammaKopieen;
extern bool bezigMetBijwerken; // a window is being filled: handlers of its controls leave it alone
extern bool bestandOCR;        // clean-up and repair also run on a tree that was not saved properly

// The outcome of one request, and the state of the program's online matching (`onlineServerStatus`).
enum eOnlineServerStatus : int {
    osOnline = 0,
    osWachten = 1,
    osOffline = 2, // also while the user has paused the matching
    osUitgeschakeld = 3,
    osFoutToken = 4,
    osFoutVerzoek = 5,
    osOnbekendeFout = 6
};

namespace NsKwistel
{
inline const QString programmatitel = QStringLiteral("Kwistel - Gratis stamboomprogramma");
} // namespace NsKwistel
