#pragma once
#include "platform/bestandssysteem.h"
#include <cerrno>

// A message about the system call that has just failed, with what the system said: "Kan map x niet maken (de schijf is
// vol)". Ask for it before anything else touches the disk.
inline QString metReden(const QString& melding)
{
    return errno == 0 ? melding : melding + QStringLiteral(" (%1)").arg(Bestandssysteem::reden(errno));
}
