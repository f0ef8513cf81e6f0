#pragma once
#include "clsPlugin.h"
#include <optional>

// Installed parts on disk, and packages that are offered for installation. No windows, any thread.

// ---- what is installed

bool isBeschrijvingsnaam(const QString& bestandsnaam);
bool isNaamVanProgrammadeel(const QString& bestandsnaam);
// A description that cannot be read is logged, and still gives the name and the folder.
ClsPlugin leesPakketbeschrijving(const QString& pad);
// The program, its help and its reports, as far as they have a description. One that names no version file has it on
// the program's web site, when that is set.
Pakketlijst leesProgrammadelen();
// Writes those three descriptions where they are missing, so that a program file alone is a whole installation.
void plaatsProgrammabeschrijvingen();

// The list of what a package brought: see Leverlijst.
inline const QString pakketlijst = QStringLiteral("pakket");
// Descriptions, and the settings that templates keep beside them: they are written anew all the time.
bool isInstelling(const QString& bestandsnaam);

// Below the plug-ins folder, and not that folder itself: only there a package is ever installed or removed.
bool isMapVanInvoegtoepassing(const QString& map);
// What its package brought. What the user made or changed there stays, and he is told. False: it is still there.
bool verwijderInvoegtoepassing(const ClsPlugin& onderdeel);

// Where the running program file goes when a newer one takes its place; the next start deletes it.
QString opzijgezetProgrammapad();
bool kanProgrammaVervangen();

// ---- what is offered

// After "Annuleer" nothing is offered at start-up until tomorrow. For the main thread.
void stelUpdatesUit();
bool zijnUpdatesUitgesteld();

// What a package file, a description file or a web address offers, ready to be installed; nothing when it is no
// plug-in, or has a name that is not one plain folder name. Blocks on the web, and raises for a version that is none.
std::optional<ClsPlugin> leesBeschrijvingVan(const QString& locatie);
// Whether it may be installed beside these; tells the user why not.
bool magInstalleren(const ClsPlugin& pakket, const Pakketlijst& geinstalleerd);
