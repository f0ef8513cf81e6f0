#pragma once
#include <cstdint>

// Whether the privacy filter applies in a thread. A thread that never said so has it applied.
enum ePrivacyfilterStatus : int { pfsToepassen = 0, pfsGevraagdNiet = 1, pfsNietToepassen = 2 };
namespace Privacystatus
{
int huidige();
int van(std::uint32_t threadId);
void zet(int status); // of the calling thread
void zetVan(std::uint32_t threadId, int status);

// The calling thread's status for as long as it lives; puts the old one back, also after an exception.
class Wacht
{
public:
    explicit Wacht(int status) : vorige(huidige()) { zet(status); }
    ~Wacht() { zet(vorige); }
    Wacht(const Wacht&) = delete;
    Wacht& operator=(const Wacht&) = delete;

private:
    int vorige;
};
} // namespace Privacystatus
