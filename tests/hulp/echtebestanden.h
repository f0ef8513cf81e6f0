#pragma once
#include "hulp/testomgeving.h"
#include <QDir>
#include <QFile>

// A made-up family with something of everything that GEDCOM files bring.
inline QString bontGedcombestand()
{
    return testgegevens() + QStringLiteral("bont.ged");
}

// The GEDCOM files of others lie beside the project, in ../shared/gedcom; from a worktree that is a folder further up.
// Empty when they are not there; the tests then make do with files of our own.
inline QString mapMetEchteBestanden()
{
    const QString project = QDir::cleanPath(testgegevens() + QStringLiteral("../.."));
    for (const char* omhoog : {"/..", "/../.."})
        if (const QString map = project + QLatin1String(omhoog) + QStringLiteral("/shared/gedcom/");
            QFile::exists(map + QStringLiteral("royal92.ged")))
            return map;
    return {};
}
