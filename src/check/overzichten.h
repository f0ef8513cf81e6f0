#pragma once
#include "check/clsControleRegel.h"
#include "check/tekstonderhoud.h"

// The contents of the overviews of the data check and of text maintenance, as HTML for an internal report page.
// Persons are read as the calling thread may see them. Plain functions, for the main thread.
namespace Overzichten
{
QString controlelijst(const ClsDatabase& boom, std::span<const ClsControleRegel> regels);

// `titel` is the caption of the window; the texts are those from position `begin` up to, but without, `einde`.
QString personenPerTekst(const Tekstonderhoud& teksten, const QString& titel, std::uint32_t begin, std::uint32_t einde);
QString tekstenlijst(const Tekstonderhoud& teksten, const QString& titel, std::uint32_t begin, std::uint32_t einde,
                     bool metSorteertekst);
QString gevondenTeksten(const Tekstonderhoud& teksten, const QString& titel, std::uint32_t tekstId,
                        std::span<const ClsPersoonRegel> regels);

QString veldnaam(std::uint32_t code); // translated
QStringList tekstregels(const ClsControleRegel& regel);
// What was found, without the names of persons: for a filtered overview, and for the log, which goes along with
// backups.
QStringList zonderNamen(const ClsControleRegel& regel);
} // namespace Overzichten
