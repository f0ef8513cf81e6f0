#pragma once
#include "maintenance/gevondenBestand.h"
#include "platform/clsThread.h"
#include <optional>

// Walks folders for trees, backups and files of the program, and describes each. One thread for each search, owned by
// the finder's window; it touches neither that window nor the open tree.
class ClsThreadStamboomzoeker : public ClsThread
{
public:
    struct Opdracht {
        bool stambomen = true, kopieen = true, programmas = true;
        QStringList mappen;    // each with all below it
        QStringList grenzen;   // folders that the walk does not enter from above: the other drives
        QString tijdelijkeMap; // for looking into archives; empty when there is none
    };
    explicit ClsThreadStamboomzoeker(Opdracht opdracht);
    ~ClsThreadStamboomzoeker() override;

    // Both are called on the main thread; set them before the start.
    std::function<void(const GevondenBestand&)> opGevonden;
    std::function<void(const QString&)> opMap; // where the search is, now and then

private:
    void Execute() override;
    void doorzoek(const QString& map);
    void analyseer(const QString& pad);
    std::optional<GevondenBestand> analyseerVeiligheidskopie(const QString& pad) const;

    const Opdracht opdracht;
    std::chrono::steady_clock::time_point getoond;
};
