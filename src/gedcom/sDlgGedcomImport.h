#pragma once
#include "gedcom/gedcomImport.h"
#include "services/vensters/clsVensterbasis.h"
#include "services/vensters/lopendWerk.h"
#include <memory>

namespace Ui
{
class DlgGedcomImport;
}

// Lets the user bring a GEDCOM file into a new tree or into the open one, and shows how it goes. GedcomImport does the
// work. Made for one use: it frees itself when it has been closed.
class TDlgGedcomImport : public ClsVensterbasis, public ILopendWerk
{
    Q_OBJECT
public:
    // What the dialog asks of the main window.
    struct Hoofdvenster {
        std::function<bool()>
            sluitStamboom; // with the question whether to save; false: the user wants to go on with it
        std::function<void(const QString& pad)> onthoudStamboom; // as the last opened one
    };
    TDlgGedcomImport(QWidget* eigenaar, Hoofdvenster hoofdvenster);
    ~TDlgGedcomImport() override;

protected:
    void FormShow() override;
    void FormHide() override;
    void FormClose(Sluitactie& actie) override;
    bool stopWerk() override; // asks whether to

private:
    bool stamboomToegestaan() const;
    bool invoerGeldig() const;
    void bepaalInvoer(); // whether the import can begin
    void ImportChange();
    void ImportClick();
    void OutputClick();
    void ChkHuidigClick();
    void ButImportClick();
    void butOKClick();

    bool controleerStamboom(QString& pad);
    bool voerUit(const QString& stamboompad, bool inGeheugen);
    void toonPanelen(bool dialoog, bool log);
    void schrijfLog(const QString& text, bool fout);

    std::unique_ptr<Ui::DlgGedcomImport> ui;
    const Hoofdvenster hoofdvenster;
    GedcomImport invoer;
    bool bezig = false;          // from the first change of a tree until the last
    bool gereed = false;         // an import has ended; the button is "OK" now
    bool andereStamboom = false; // the main window must show anew what is open
};
