#pragma once
#include "services/instelling.h"

namespace NsProgrammaSettings
{
// What the user said about the folders from which a tree takes files; see database/eigenMappen.h.
struct SectieOwnFolders : Instellingen::Sectie {
    Instellingen::Tekst Answers{this, "Answers"};
};
extern SectieOwnFolders OwnFolders;
} // namespace NsProgrammaSettings
