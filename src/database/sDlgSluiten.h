#pragma once
#include "storage/sDlgOpslaan.h"

// The small window that names the tree while it is being closed; otherwise like the one that shows packing.
class TDlgSluiten : public TDlgOpslaan
{
    Q_OBJECT
public:
    using TDlgOpslaan::TDlgOpslaan;
    static void registreer(); // from then on closing shows it
};
