#pragma once
#include "platform/privacystatus.h"
#include "services/vensters/clsVensterbasis.h"
#include "services/vensters/lopendWerk.h"
#include <memory>

class GedcomExport;
namespace Ui
{
class DlgGedcomExport;
}

// Lets the user write the persons in the view of the open tree's person list to a GEDCOM file, and shows how it goes.
// GedcomExport does the work. Made for one export: it frees itself when it has been closed.
class TDlgGedcomExport : public ClsVensterbasis, public ILopendWerk
{
    Q_OBJECT
public:
    explicit TDlgGedcomExport(QWidget* eigenaar = nullptr, int privacyfilter = pfsToepassen);
    ~TDlgGedcomExport() override;

    // Asks whether the privacy filter applies, and shows the dialog. The answer holds while the file is written.
    static void vraagEnToon(QWidget* eigenaar);

protected:
    void FormShow() override;
    void FormClose(Sluitactie& actie) override { actie = Sluitactie::geefVrij; }
    bool stopWerk() override;

private:
    enum Toestand { invoer, bezig, gereed };
    void zetToestand(Toestand nieuw);
    void EditChange();
    void ButPathClick();
    void ButInstellingenClick();
    void ButExportClick();
    void imgIniFilesClick();
    void volgPrivacyfilter(bool wasActief);

    std::unique_ptr<Ui::DlgGedcomExport> ui;
    Toestand toestand = invoer;
    int privacy;                     // an ePrivacyfilterStatus
    GedcomExport* uitvoer = nullptr; // while it runs
};
