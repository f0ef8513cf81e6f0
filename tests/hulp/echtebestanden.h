#pragma once
#include "hulp/testomgeving.h"
#include <QDir>

// The GEDCOM files of others lie beside the project, in ../shared/gedcom; from a worktree that is a folder further up.
// Empty when they are not there.
inline QString mapMetEchteBestanden()
{
    const QString project = QDir::cleanPath(testgegevens() + QStringLiteral("../.."));
    for (const char* omhoog : {"/..", "/../.."})
        if (const QString map = project + QLatin1String(omhoog) + QStringLiteral("/shared/gedcom/");
            QFile::exists(map + QStringLiteral("royal92.ged")))
            return map;
    return {};
}
