#include "nsKwistel.h"
#include "platform/clsThread.h"
#include "versie.h"
#include <mutex>

std::atomic<bool> uitgebreidLoggen = false;
std::atomic<bool> gebruikCompareStringW = true;
std::atomic<bool> myHeritageMonitor = false;
std::atomic<bool> alleenLezenModus = false;
std::atomic<std::uint32_t> eigenaarThreadId = 0;

QString versieTekst;
bool isTestversie = KWISTEL_TESTVERSIE, isRcVersie = KWISTEL_RCVERSIE;
bool onlineSchakelaar = false;
QString programmaIniNaam = QStringLiteral("Kwistel.ini");
QString veiligheidskopiePad;
QString vuskoServerUrl;
int onlineServerStatus = 0;
std::uint32_t referentiepersoonId = 0;
bool programmaStart = false, programmaSluit = false;
int aantalProgrammaKopieen = 1;
bool bezigMetBijwerken = false, bestandOCR = false;

bool magWijzigen() { return !alleenLezenModus || huidigeThreadId() == eigenaarThreadId; }

namespace
{
std::mutex privacyslot;
std::map<std::uint32_t, int> privacyfilterPerThread;
} // namespace

int Privacystatus::huidige() { return van(huidigeThreadId()); }

int Privacystatus::van(std::uint32_t threadId)
{
    const std::scoped_lock vast(privacyslot);
    return privacyfilterPerThread[threadId];
}

void Privacystatus::zet(int status) { zetVan(huidigeThreadId(), status); }

void Privacystatus::zetVan(std::uint32_t threadId, int status)
{
    const std::scoped_lock vast(privacyslot);
    privacyfilterPerThread[threadId] = status;
}
