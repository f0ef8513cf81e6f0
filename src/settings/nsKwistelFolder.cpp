/*
 * Builds each path from a base folder and fixed names, without touching the disk. One base is the
 * user's Documents folder, where gekozenOf puts a folder from the settings first; the other is the
 * program folder. Folders within folders call the getter of their parent, so when the user moves
 * the plug-in folder, the bonus reports and their language folder move along.
 */
#include "nsKwistelFolder.h"
#include "nsInstellingen.h"
#include "nsProgrammaInstellingen.h"
#include "platform/buitenwereld.h"
#include "services/nsKwistel.h"

using namespace Qt::StringLiterals;

namespace
{
// "D:/Uit" becomes "D:/Uit/", while "D:\Uit\" stays as it is. An empty text would become the root
// "/", but gekozenOf never passes one.
QString metScheider(const QString& map)
{
    return map.endsWith(u'/') || map.endsWith(u'\\') ? map : map + u'/';
}

// The folder that the user chose, as it stands, else the usual one.
QString gekozenOf(const QString& gekozen, const QString& naam)
{
    return metScheider(gekozen.isEmpty() ? NsKwistelFolder::geefGebruikersFolder() + naam : gekozen);
}
} // namespace

QString NsKwistelFolder::geefGebruikersFolder()
{
    // Test and release candidate builds get a folder of their own, which keeps their data apart
    // from the ordinary program. The names begin with a slash because they go straight behind
    // documentenmap.
    const QString naam = isTestversie ? u"/Kwistel beta/"_s : isRcVersie ? u"/Kwistel RC/"_s : u"/Kwistel/"_s;
    return buitenwereld().documentenmap() + naam;
}

QString NsKwistelFolder::geefGedcomFolder()
{
    return geefGebruikersFolder() + u"Gedcom/"_s;
}

QString NsKwistelFolder::geefGedcomImportFolder()
{
    // Import and export have the same usual folder, but each can be moved without the other.
    return gekozenOf(NsProgrammaSettings::Path.GedcomImport, u"Gedcom"_s);
}

QString NsKwistelFolder::geefGedcomExportFolder()
{
    return gekozenOf(NsProgrammaSettings::Path.GedcomExport, u"Gedcom"_s);
}

QString NsKwistelFolder::geefInvoegtoepassingenFolder()
{
    return gekozenOf(PreferencesReportPath.ReportAndPlugin, u"Invoegtoepassingen"_s);
}

QString NsKwistelFolder::geefBonusRapportenFolder()
{
    return geefInvoegtoepassingenFolder() + u"Bonus rapporten/"_s;
}
QString NsKwistelFolder::geefBonusTaalFolder()
{
    return geefBonusRapportenFolder() + u"Language Kwistel/"_s;
}

QString NsKwistelFolder::geefRapportuitvoerFolder()
{
    return gekozenOf(PreferencesReportPath.Report, u"Rapportuitvoer"_s);
}

QString NsKwistelFolder::geefWizardFolder()
{
    return geefRapportuitvoerFolder() + u"Wizard/"_s;
}

QString NsKwistelFolder::geefStambomenFolder()
{
    return gekozenOf(NsProgrammaSettings::Path.FileNew, u"Stambomen"_s);
}

QString NsKwistelFolder::geefVeiligheidskopieFolder()
{
    return gekozenOf(PreferencesBackup.BackupFolder, u"Veiligheidskopieën"_s);
}

QString NsKwistelFolder::geefProgrammaFolder()
{
    // Returned unchanged, so programmamap has to end in a separator: the template folders are
    // joined straight to it.
    return buitenwereld().programmamap();
}
QString NsKwistelFolder::geefSjablonenFolder()
{
    return geefProgrammaFolder() + u"Kwistel-sjablonen/"_s;
}
QString NsKwistelFolder::geefRapportenFolder()
{
    return geefSjablonenFolder() + u"Kwistel-rapporten/"_s;
}
QString NsKwistelFolder::geefGrafischeRapportenFolder()
{
    return geefSjablonenFolder() + u"Grafische rapporten/"_s;
}
QString NsKwistelFolder::geefSjablonenWizardFolder()
{
    return geefSjablonenFolder() + u"Wizard/"_s;
}
