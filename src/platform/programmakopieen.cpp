/*
 * Counts the running copies of the program by their locked files, each named after a process id.
 */
#include "programmakopieen.h"
#include "buitenwereld.h"
#include <unistd.h>

Programmakopieen::Programmakopieen()
    : map(buitenwereld().looptijdmap() + QStringLiteral("/kwistel/")), pad(map + QString::number(::getpid()))
{
    Bestandssysteem::maakMappen(map);
    slot.neem(pad);
}

Programmakopieen::~Programmakopieen()
{
    // Without the lock the file is not this copy's to remove.
    if (slot.vast())
        Bestandssysteem::verwijder(pad);
}

int Programmakopieen::aantal() const
{
    int n = 0;
    for (const auto& ingang : Bestandssysteem::leesbareInhoud(map)) {
        if (Bestandssysteem::inGebruik(map + ingang.naam))
            ++n;
        else
            Bestandssysteem::verwijder(map + ingang.naam); // left by a copy that was killed
    }
    // This copy runs, even when its own file could not be made or locked.
    return std::max(n, 1);
}
