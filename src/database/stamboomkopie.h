#pragma once
#include <QString>

// Copies what may be published of the persons that the open tree's person list shows, with their families, facts and
// media, into a new tree file. The open tree stays as it is. The privacy status of the calling thread decides what may
// be published. Media go along when a folder for them is given; the user is told of files that could not.
//
// False when the new tree could not be made or saved; the user has been told why.
bool kopieerNaarNieuweStamboom(const QString& pad, const QString& materiaalmap);
