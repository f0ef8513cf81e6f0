#pragma once
#include "reports/debugger/debuggergegevens.h"
#include "reports/sFrmRapport.h"
#include <QSet>
#include <atomic>
#include <set>

class QLabel;
class QMenu;
class Sjabloonmemo;
class TDlgMemoZoeken;
namespace Ui
{
class FrmSjabloonDebugger;
}

// The workbench for report templates: an editor with a page for each file, which runs a template for one person, holds
// the run at a line and looks into it. The main window owns the only one. Main thread only, except `debugstand`.
//
// Each group of operations names the source file that holds it.
class TFrmSjabloonDebugger : public ClsVensterbasis, private IRapportdebugger
{
    Q_OBJECT
public:
    TFrmSjabloonDebugger(QWidget* eigenaar, const ClsPersoon& persoon = {});
    ~TFrmSjabloonDebugger() override;

    void wisDebugInformatie(const ClsPersoon& nieuw); // ends a run; the next ones are for this person
    void openEnOnthoud(const QString& bestand);
    void controleerMap(const QString& map); // returns at once; the templates run one after the other
    // Before the window is deleted: asks about every changed page. False when one should be saved and is not.
    bool vraagOmTeBewaren();

    void pasAlleenLezenAan(QObject*) override {} // templates are no part of the tree

protected:
    void FormShow() override;
    void FormHide() override;
    void FormClose(Sluitactie& actie) override;
    void FormKeyDown(QKeyEvent* toets) override;

private:
    // ---- sFrmSjabloonDebugger.cpp: commands, layout and settings

    struct Toestand;
    struct Opdracht;
    static const std::vector<Opdracht>& opdrachtentabel();
    QAction* actie(const char* naam) const;
    QMenu* maakMenu(const char* naam, const char16_t* bijschrift, std::initializer_list<const char*> opdrachten);
    void bouwMenus();
    void bouwKnoppenbalken();
    void bouwKeuzes();
    void herstelIndeling();
    void bewaarDeScherminstellingen();
    void MenuBestandenlijstPopup(QMenu* menu);
    void werkActiesBij();
    void pasOpmaakAan();

    // ---- sFrmSjabloonDebuggerEditor.cpp: pages and their files

    void bouwEditor();
    Sjabloonmemo* actieveMemo() const; // null without a page
    std::vector<Sjabloonmemo*> paginas() const;
    Sjabloonmemo* zoekPagina(const QString& bestand) const;
    void herlaadVervangen();
    Sjabloonmemo* openBestand(const QString& bestand); // makes its page the active one; null for a missing file
    Sjabloonmemo* voegPaginaToe(std::unique_ptr<Sjabloonmemo> nieuw);
    void benoemPagina(Sjabloonmemo* pagina);
    void gaNaarRegel(Sjabloonmemo* pagina, int regel);
    void gaNaarBestandEnRegel(const ClsSjabloonBestandEnRegelnummer& plaats); // only in a file that is open
    void vergrendelPaginas();
    // These answer false when the user cancels, and raise when the disk refuses.
    bool bewaarBestand(Sjabloonmemo* pagina);
    bool bewaarAls(Sjabloonmemo* pagina);
    bool bewaarAlles();
    bool bewaarDesgewenst(Sjabloonmemo* pagina);
    bool sluitPagina(Sjabloonmemo* pagina);
    bool isErGewijzigd() const;
    void MitBestandNieuwClick();
    void MitBestandOpenClick();
    void MitGaNaarRegelClick();
    void ActSluitDeAndereTabbladenExecute();

    // ---- sFrmSjabloonDebuggerLoop.cpp: runs

    void MitUitvoerenClick();
    void MitStapClick();
    void StopClick();
    void ActDebugUitvoerenZonderDebuggerExecute();
    void ActControleerMapExecute();
    void startOfVervolg(bool stap);
    bool startLoop(const QString& sjabloon);
    void controleerVolgende();
    void wisLijsten();
    void zetDebugModus();
    void houdVast(const ClsSjabloonDebuggerInformatie& plaats);
    void toonLoopregel(const ClsSjabloonDebuggerInformatie& plaats);
    void laatLos();
    void toonBezig(bool beweegt);
    void debugrunBeeindigd();

    void toonPositie(const ClsSjabloonDebuggerInformatie& positie);
    void voegMeldingToe(const ClsSjabloonDebuggerInformatie& melding);
    void voegStapToe(const QString& tekst);
    void voegFlowregelToe(const QString& tekst);
    void zetUitvoer(const QString& tekst);
    void voegFunctieToe(const QString& naam);
    void toonNieuwsStraks();
    void toonNieuws();

    void neemRapportvenster(TFrmRapport* venster) override { rapportVenster.reset(venster); }
    void rapportKlaar(int status) override;
    bool controleertMap() const override { return mapcontroleBezig; }
    Debugstand debugstand() const override { return {true, stoppenUit, traceActief, wilMeldingen, wilUitvoer}; }
    void debuggerPositie(const ClsSjabloonDebuggerInformatie& positie) override { toonPositie(positie); }
    void debuggerMelding(const ClsSjabloonDebuggerInformatie& melding) override { voegMeldingToe(melding); }
    void debuggerStapregel(const QString& tekst) override { voegStapToe(tekst); }
    void debuggerFlowregel(const QString& tekst) override { voegFlowregelToe(tekst); }
    void debuggerTekst(const QString& tekst) override { zetUitvoer(tekst); }
    void debuggerFunctieregel(const QString& naam) override { voegFunctieToe(naam); }

    // ---- sFrmSjabloonDebuggerLijsten.cpp: breakpoints, messages, watched names and breadcrumbs

    void bouwBreekpunten();
    void schakelBreekpunt(Sjabloonmemo* pagina, int regel);
    void voegBreekpuntToe(Sjabloonmemo* pagina, int regel);
    void verwijderBreekpunt(const QString& bestand, int regel);
    bool isBreekpunt(const QString& bestand, int regel, eBreekpuntsoort soort) const;
    void volgBreekpunten(const Sjabloonmemo* pagina);
    void vergeetMerken(const QString& bestand);
    void toonBreekpunten();
    void ActVerwijderBreekpuntExecute();
    void ActVerwijderAlleBreekpuntenExecute();

    void bouwMeldingen();
    QString gridMeldingenGetDisplText(int kolom, int rij) const;
    void toonMeldingen(bool zichtbaar = true);

    void bouwIdentifiers();
    void inspecteer();
    void toonIdentifiers();
    void toonInhoud(int rij);
    void verwijderIdentifier();
    void verwijderAlleIdentifiers();

    void voegKruimelToe();
    void springNaar(const ClsSjabloonBestandEnRegelnummer& plaats); // opens the file, and leaves a breadcrumb
    void MitGaNaarDefinitie2Click();
    void ActKruimelpadTerugExecute();

    std::unique_ptr<Ui::FrmSjabloonDebugger> ui;
    std::vector<std::pair<QAction*, const Opdracht*>> acties;
    QMenu* MenuMemoLijst = nullptr;
    QLabel* statuspaneel = nullptr;
    TDlgMemoZoeken* MemoFindDialog = nullptr;

    ClsPersoon persoon;
    bool debugActief = false, mapcontroleBezig = false, stapModus = false;
    // The report thread reads these four.
    std::atomic<bool> traceActief = false, stoppenUit = false, wilMeldingen = true, wilUitvoer = true;
    std::unique_ptr<TFrmRapport> rapportVenster;
    std::optional<VastgehoudenLoop> vastgehouden; // a run that moves must not be looked into
    QStringList nogTeControleren;
    QString wachtendeUitvoer;
    bool nieuwsWacht = false;
    QSet<QString> functies; // of the template that ran last

    std::vector<ClsSjabloonDebuggerBreekpunt> breekpunten; // sorted
    std::vector<ClsSjabloonDebuggerMelding> meldingen;
    std::set<QString> identifiers;                              // the watched names
    std::vector<ClsSjabloonDebuggerIdentifier> identifierrijen; // what they meant at the last stop
    Setinhoud inhoud;
    QString inhoudkop;
    std::vector<ClsSjabloonBestandEnRegelnummer> kruimelpad;
};
