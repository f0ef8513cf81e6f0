#pragma once
#include <QString>

// In which folder a kind of file lives. Each call reads the settings and the user's Documents folder anew; the result
// ends in a separator. No folder is made here, and none needs to exist.
namespace NsKwistelFolder
{
// Under the user's Documents folder; most can be moved by a setting.
QString geefGebruikersFolder();
QString geefGedcomFolder();
QString geefGedcomImportFolder();
QString geefGedcomExportFolder();
QString geefInvoegtoepassingenFolder();
QString geefBonusRapportenFolder();
QString geefBonusTaalFolder();
QString geefRapportuitvoerFolder();
QString geefWizardFolder();
QString geefStambomenFolder();
QString geefVeiligheidskopieFolder();

// Beside the program file.
QString geefProgrammaFolder();
QString geefSjablonenFolder();
QString geefRapportenFolder();
QString geefGrafischeRapportenFolder();
QString geefSjablonenWizardFolder();
} // namespace NsKwistelFolder
