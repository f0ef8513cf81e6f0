#!/usr/bin/env bash
# Fails when a source file includes a header of a higher floor, or when logic includes a window.
# docs/architecture.md draws the floors. Fails too when a file deletes files that isn't known to do so.
cd "$(dirname "${BASH_SOURCE[0]}")/../src" || exit 1

# Each deletes files that the program made under a name of its own, or one that the user chose to delete. Who needs more
# uses services/eigenmap.h or services/leverlijst.h.
wissers="app/vensters/sFrmPersoonInstellingen database/clsDatabaseBewaren database/clsDatabaseMatches database/clsWerkmap
         database/nsEigenschappen database/vervanging gedcom/gedcomImport lists/materiaalbeheer
         maintenance/clsConversieNaar8 maintenance/clsThreadVeiligheidskopie maintenance/gevondenBestand
         platform/bestandssysteem platform/buitenwereld platform/programmakopieen plugins/bestandswissel
         plugins/clsThreadPluginInstallatie plugins/mapmigratie plugins/pakketten services/eigenmap services/leverlijst
         services/logboek services/nsBestand settings/nsProgrammaInstellingen storage/clsBestandMetIndexrecords
         storage/clsBestandbasis storage/nsInpakken"
vreemd=$(grep -rlE 'Bestandssysteem::verwijder\(|verwijderBestand\(|::unlink\(|removeRecursively|QFile::remove' \
              --include='*.cpp' . | sed 's#^\./##; s#\.cpp$##' | grep -vxF "$(tr -s ' \n' '\n' <<<"$wissers")")
[ -z "$vreemd" ] || { echo "deletes files, see docs/architecture.md: $vreemd"; exit 1; }

grep -rHoE '^#include "[^"]+"' . | awk -F'"' '
BEGIN {
    aantal = split("platform|services|dates storage settings|database|lists|persons|" \
                   "selection check kinship templates gedcom online plugins|reports maintenance|app", rij, "|")
    for (hoogte = 1; hoogte <= aantal; hoogte++)
        for (i = split(rij[hoogte], kamers, " "); i > 0; i--)
            verdieping[kamers[i]] = hoogte

    # The only exceptions, each with its reason.
    mag["database kinship/clsVerwantschapsBeschrijvingsLijst.h"]  # descriptions of persons use the kinship words
    mag["database selection/clsSelectie.h"]                       # rule groups follow every change of a person
    mag["persons templates/sjabloontokens.h"]                     # the code of a field is the number of its token
}
function isVenster(pad) { return pad ~ /(^|\/)(vensters\/[^\/]*|s(Frm|Dlg|Cmp)[^\/]*|main\.cpp)$/ }
function meld(tekst) { print "src/" bestand ": " tekst " (" $2 ")"; fout = 1 }
{
    bestand = substr($1, 3, index($1, ":") - 3)
    van = bestand; sub(/\/.*/, "", van)
    naar = $2; sub(/\/.*/, "", naar)
    if (!(van in verdieping))
        meld("this folder has no floor")
    if (!isVenster(bestand) && isVenster($2))
        meld("logic includes a window")
    if (!(naar in verdieping) || naar == van || (van " " $2) in mag)
        next
    if (verdieping[naar] > verdieping[van])
        meld("includes a higher floor")
    else if (verdieping[naar] == verdieping[van])
        opzij[van, naar] = bestand
}
END {
    # Rooms of one floor may use each other, but not in a circle.
    for (via in verdieping) for (a in verdieping) for (b in verdieping)
        if ((a, via) in opzij && (via, b) in opzij && !((a, b) in opzij))
            opzij[a, b] = opzij[a, via]
    for (a in verdieping)
        if ((a, a) in opzij) { print "src/" opzij[a, a] ": " a " is part of a circle of includes"; fout = 1 }
    exit fout
}'
