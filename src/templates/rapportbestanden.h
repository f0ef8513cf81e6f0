#pragma once
#include <QString>

// What templates write in folders where a user has files too. Each run notes its files there, and only those are ever
// deleted by a later one. Report thread only; the state is that of the run on this thread.
namespace Rapportbestanden
{
void begin();

// A template may be somebody else's. It makes no hidden files, and replaces only pages in the report output folder and
// what a template wrote before.
bool magSchrijven(const QString& pad);
// The run has written this file. `stondEr`: it was there already with the same content, and may be the user's own.
void onthoud(const QString& pad, bool stondEr = false);

// Deletes what templates wrote in a folder, and the folder when nothing else is in it.
void wis(const QString& map);

// Ends the run. A whole new site takes the place of the former one: what that had in the folder of its start page, and
// this one no longer has, is deleted. It may be about somebody who wants to stay out of it.
void rondAf(bool gelukt);
} // namespace Rapportbestanden
