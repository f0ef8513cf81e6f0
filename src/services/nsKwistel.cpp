#include "nsKwistel.h"
#include "platform/clsThread.h"
#include <mutex>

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
    return isHoofdthread() || huidigeThreadId() == eigenaarThreadId;
}

// One status for each thread that ever had one. They stay where they are, so that a thread finds its own without a
// lock: every read of a person asks for it.
namespace
{
std::atomic<int>& statusVan(std::uint32_t threadId)
{
    static std::mutex slot;
    static auto& perThread = *new std::map<std::uint32_t, std::atomic<int>>;
    const std::scoped_lock vast(slot);
    return perThread[threadId];
}

// The system gives the ids of threads out again: the next one begins with the filter applied.
struct Eigenstatus {
    std::atomic<int>& status = statusVan(huidigeThreadId());
    ~Eigenstatus() { status = pfsToepassen; }
};
thread_local Eigenstatus eigen;
} // namespace

int Privacystatus::huidige()
{
    return eigen.status.load(std::memory_order_relaxed);
}

int Privacystatus::van(std::uint32_t threadId)
{
    return statusVan(threadId);
}

void Privacystatus::zet(int status)
{
    eigen.status = status;
}

void Privacystatus::zetVan(std::uint32_t threadId, int status)
{
    statusVan(threadId) = status;
}
