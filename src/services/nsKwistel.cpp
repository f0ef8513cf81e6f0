/*
 * Holds the start values of the program-wide switches and answers which thread may change or hold
 * tree data.
 */
#include "nsKwistel.h"
#include "platform/clsThread.h"

std::atomic<bool> uitgebreidLoggen = false;
std::atomic<bool> gebruikCompareStringW = true;
std::atomic<bool> myHeritageMonitor = false;
std::atomic<bool> alleenLezenModus = false;
std::atomic<std::uint32_t> eigenaarThreadId = 0;

QString versieTekst;
bool isTestversie = false, isRcVersie = false;
bool onlineSchakelaar = false;
QString programmaIniNaam = QStringLiteral("Kwistel.ini");
QString veiligheidskopiePad;
QString vuskoServerUrl;
int onlineServerStatus = 0;
bool programmaStart = false, programmaSluit = false;
int aantalProgrammaKopieen = 1;
bool bezigMetBijwerken = false, bestandOCR = false;

bool magWijzigen()
{
    return !alleenLezenModus || huidigeThreadId() == eigenaarThreadId;
}

bool isEigenaarthread()
{
    // The main thread counts here even while a worker is the owner; magWijzigen refuses it then if
    // the switch is on.
    return isHoofdthread() || huidigeThreadId() == eigenaarThreadId;
}
