#pragma once
#include "platform/bestandssysteem.h"
#include <cerrno>

// A message about the system call that has just failed, with what the system said: "Kan map x niet maken (de schijf is
// vol)". Ask for it before anything else touches the disk, or keep its number.
inline QString metReden(const QString& melding, int fout = errno)
{
    return fout == 0 ? melding : melding + QStringLiteral(" (%1)").arg(Bestandssysteem::reden(fout));
}
