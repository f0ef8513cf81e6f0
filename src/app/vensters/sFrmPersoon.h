#pragma once
#include "services/instelling.h"
#include "services/vensters/clsVensterbasis.h"
#include "settings/instellingentoepasser.h"
#include <QPointer>
#include <functional>
#include <memory>
#include <vector>

class Bladwijzerstrook;
class ClsPersoon;
class ClsPersoonKoppelingen;
class ClsThreadBestandherstel;
class Programmakopieen;
class QAction;
class QLabel;
class QMainWindow;
class QMenu;
class QProgressBar;
class QSessionManager;
class QSplitter;
class QStatusBar;
class QToolBar;
class QToolButton;
class Rooster;
class TCmpPersonenlijst;
class TDlgBestandherstel;
class TDlgVeiligheidskopie;
class TCmpVerwanten;
enum class Familielijst : int;

namespace Ui
{
class FrmPersoon;
}

// The main window, and with it the program: menus and tool bars, the person list at the left, the current person with
// its family in the middle, and its pages at the right. Everything else is opened from here.
//
// Each group of operations names the source file that holds it. All commands that show another person end in
// `gaNaarPersoon`, all that change one in `vensterVernieuwen`, all that change what can be done in
// `menuStatusBijwerken`.
class TFrmPersoon : public ClsVensterbasis, public IInstellingentoepasser
{
    Q_OBJECT
public:
    // ---- sFrmPersoon.cpp: the window itself

    explicit TFrmPersoon(QWidget* eigenaar = nullptr);
    ~TFrmPersoon() override;

    void vensterVernieuwen(); // reads the current person again and shows it
    void vensterOpbouwen();   // shows it as it was read
    void zetVenstertitel();
    TCmpPersonenlijst* personenlijst; // at the left

    void pasLettertypeAan() override;
    void pasAfmetingAan() override {} // the main window keeps the size that the user gave it
    void pasAlleenLezenAan(QObject* component) override;

    // ---- sFrmPersoonOpstarten.cpp: what happens between the first window and the first key

    // `argumenten` without the program's own name.
    void opstarten(const QStringList& argumenten);

    // ---- sFrmPersoonOpenen.cpp: a tree file becomes the open tree

    void openBestand(const QString& pad, bool interactief = true);
    void voegToeAanBestandsgeschiedenis(const QString& pad);

    // ---- sFrmPersoonVoorbeeld.cpp: pages in a preview

    void rapportenOpstarten(); // puts the standard templates in place, and shows internal overviews from now on
    void openOverzicht(const QString& pad);

    // ---- sFrmPersoonBestand.cpp: new, save, save as, properties

    bool bewaarBestand();
    // Packs the open tree into another file and goes on with that one. Without `opslaanAls` it copies the persons that
    // the person list shows into a new tree, with their media when a folder is given, and the open tree stays open.
    void bewaarAls(QString doel, const QString& materiaalmap = {}, bool opslaanAls = true);

    // ---- sFrmPersoonSluiten.cpp

    // False: the tree is still open with all its work, because the user wants so or because it could not be saved.
    bool sluitBestandMetVraag(bool metAnnuleer);
    [[noreturn]] void breekAf(); // the system ends the program; nothing that was typed is lost

    // ---- sFrmPersoonNavigatie.cpp: from person to person

    void gaNaarPersoon(std::uint32_t id, bool vastleggen = true);
    void vergeetInHistorie(std::uint32_t id); // a deleted person
    void gaNaarBuurman(int stap);             // in the person list, -1 or 1

    // ---- sFrmPersoonMenu.cpp: commands and when they can be used

    void menuStatusBijwerken();
    QAction* actie(const char* naam) const; // by its object name; null when there is none

    // ---- sFrmPersoonInstellingen.cpp: preferences, profiles, and the switches of the menu "Extra"

    void instellingenToepassen(int vorigeLettergrootte, bool herbouw) override;
    void toonProfielmenu(const QPoint& plaats) override;
    void hintsInstellen(); // where the right mouse button has a menu

    // ---- sFrmPersoonStatusbalk.cpp

    void startVoortgang(int maximum);
    void zetVoortgang(int positie);
    void stopVoortgang();

    // ---- sFrmPersoonPanelen.cpp: the current person in panels and pages

    void toonPersoon();
    // Stores the field that is being edited. Whoever leaves the person, or reads the tree as a whole, calls it first.
    // Raises when the user is to stay in his field, with a text that it refuses.
    void veldVastleggen();
    void veldVastleggenOnderweg(); // nobody leaves: a date that is half there may wait
    void veldAfronden();           // and shows what that changed, before the user chooses among it
    // The tree, or a text that could not be stored in it yet; or there is no tree file any more.
    bool isGewijzigd() const;
    // The same before the window shows another person, partner or photo. True: it can't, because the disk refuses a
    // text that is still in its field. The user has been told.
    bool houdtVast();

    // ---- sFrmPersoonBladwijzers.cpp: persons that the user keeps at hand

    void bladwijzersVeranderd(); // stores them and shows them

    // ---- sFrmPersoonKoppelen.cpp: persons that are added, linked, unlinked and deleted

    void nieuwePersoon();
    void verwijderPersoonUitVenster(const ClsPersoon& persoon);         // who leaves the tree
    void verwijderPersonen(const std::vector<std::uint32_t>& personen); // chosen in a person list; asks first

    // ---- sFrmPersoonGroepen.cpp: searching and groups

    void voegGroepopdrachtenToe(QMenu* menu, const std::vector<std::uint32_t>& personen, const QString& bestaand);

    // ---- sFrmPersoonOpschonen.cpp: clean-up, repair, and the check after opening

    void stopBestandherstelThread();

    // ---- sFrmPersoonReferentie.cpp: the person from whom ancestors and descendants are counted

    void maakReferentiepersoon(const ClsPersoon& persoon);
    void herstelReferentiepersoon(); // numbers everybody again after the tree was opened or changed

    // What decides whether a command can be used.
    struct Toestand {
        bool alleenLezen = false;
        bool boom = false;     // there is a tree
        bool personen = false; // with somebody in it
        bool huidig = false;   // and somebody is shown
        bool gewijzigd = false, referentie = false;
        bool vorige = false, volgende = false;                                // in the history
        bool vorigeInLijst = false, volgendeInLijst = false;                  // in the person list
        bool bladwijzers = false, bladwijzer = false, bladwijzerVast = false; // of anybody; of the person shown
        bool vader = false, moeder = false, partner = false, kind = false, gezin = false;
        bool gekozenOuder = false, gekozenKind = false; // marked in their lists
        bool huwelijk = false;                          // or a registered partnership: they have witnesses
        bool ongehuwd = false, kinderloos = false;      // so the user says: nobody can be added
    };

Q_SIGNALS:
    // The commands were enabled for this state; a subject now shows, hides or ticks its own.
    void opdrachtenBijgewerkt(const TFrmPersoon::Toestand& stand);

protected:
    void FormShow() override;
    void FormResize() override;
    void FormClose(Sluitactie& actie) override;
    void FormActivate() override;
    void FormDeactivate() override;
    void FormKeyDown(QKeyEvent* gebeurtenis) override;
    bool event(QEvent* gebeurtenis) override;
    bool eventFilter(QObject* object, QEvent* gebeurtenis) override;

private:
    struct Opdracht {
        const char* naam; // of the action; null: a line between two groups
        const char16_t* bijschrift;
        const char* sneltoets;
        const char* pictogram;
        std::function<void(TFrmPersoon&)> uitvoeren; // usually a function in the source file of the subject
        bool (*kan)(const Toestand&);                // null: always
        const char16_t* hint = nullptr;
    };
    static inline const Opdracht lijn = {nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr};
    std::vector<std::pair<QAction*, bool (*)(const Toestand&)>> opdrachten; // each with when it can be used
    std::vector<QMenu*> menus;                                              // what is part of another comes after it

    struct Knoppenbalk {
        const char* naam;
        const char16_t* bijschrift;
        Instellingen::Vlag* zichtbaar;
        Instellingen::Getal* links = nullptr; // without a place of its own it follows the bar before it
        Instellingen::Getal* boven = nullptr;
    };
    struct Knop {
        const char* naam;
        const char* opdracht;
    };
    std::vector<Knoppenbalk> balken; // in their standard order
    struct Hulpvenster {
        eVenstersoort soort;
        Instellingen::Vlag* wasOpen;
        const char* opdracht;
    };
    std::vector<Hulpvenster> hulpvensters;

    // What a subject builds its part of the window with. `voor` names the command, submenu or bar that the new one is
    // put in front of; null, or a name that isn't there, means at the end.
    void bouwOnderwerpen(); // sFrmPersoonOnderwerpen.cpp: one line for each subject
    QMenu* voegMenuToe(const char* naam, const char16_t* bijschrift, const char* in,
                       const char* voor); // `in` null: the bar
    void voegOpdrachtenToe(const char* menu, const char* voor,
                           const std::vector<Opdracht>& rijen); // `menu` null: in none
    QToolBar* voegKnoppenbalkToe(const Knoppenbalk& balk, const char* voor = nullptr);
    void voegKnoppenToe(const char* balk, const std::vector<Knop>& knoppen, const char* voor = nullptr);
    // The window of this kind in `vensterverwijzingen` comes back, through its command, when a tree is opened.
    void heropenMetStamboom(eVenstersoort soort, Instellingen::Vlag& wasOpen, const char* opdracht);

    // sFrmPersoon.cpp
    void bouwVenster();
    void AppOnIdle();
    void indelingToepassen(); // from [MainScreen], and back into it
    void indelingOnthouden();
    void verdeelBreedte(); // between the family and the pages
    void knoppenbalkenToepassen();
    void StandaardformaatHoofdschermClick();
    void vensterInstellingenBewaren();
    void volgPersonenlijst(TCmpPersonenlijst* lijst); // does what the user asks of it

    // sFrmPersoonHulpvensters.cpp
    void openVenstersOnthouden();
    void openVenstersHerstellen();
    void bouwPersoonvensters();
    void MenuVensterPersonenlijstClick();

    // sFrmPersoonMenu.cpp
    QMenu* menuVan(const char* naam) const;
    QAction* menurij(const char* naam) const;
    void bouwMenus();
    void bouwKnoppenbalken();
    void bouwKnoppenbalkmenu(QMenu* menu);
    QToolButton* knopVan(const char* opdracht) const;
    Toestand toestand() const;
    void toonPanelen(const Toestand& stand);

    // sFrmPersoonOpenen.cpp
    void MenuBestandOpenClick();
    void PupBestandenlijstPopup(QMenu* menu);
    QString OpenStamboom(const QString& pad, bool interactief);
    void naOpenen(const QString& pad);

    // Subjects that are all functions of their own source file.
    void bouwBestand();
    void bouwGedcom();
    void bouwGroepen();
    void bouwControle();
    void bouwRapporten();
    void bouwAantekeningen();

    // sFrmPersoonOpschonen.cpp: clean-up, repair, and the check after opening
    void bouwOpschonen();
    // `daarna` runs when the run has succeeded and the tree is saved, as the backup does that follows a repair.
    void startBestandsherstel(bool opschonen, std::function<void()> daarna = {});
    void startControleNaOpenen();
    std::shared_ptr<ClsThreadBestandherstel> controleNaOpenen; // nobody else has it
    TDlgBestandherstel* DlgBestandherstel = nullptr;           // while a run lasts

    // sFrmPersoonVeiligheidskopie.cpp: making and restoring backups, and the tree finder
    void bouwVeiligheidskopie();
    void Veiligheidskopiemaken1Click();
    void maakVeiligheidskopie(const QString& pad, bool bijSluiten = false);
    void veiligheidskopieGereed(const QString& archief, bool bijSluiten);
    void veiligheidskopieBijSluiten();
    QString OpenVeiligheidskopie(const QString& archief);
    TDlgVeiligheidskopie* DlgVeiligheidskopie = nullptr; // while a backup is written
    QString archiefInGebruik;                            // while it is restored

    // sFrmPersoonDebugger.cpp
    void bouwDebugger();
    bool bewaarSjablonenMetVraag(); // false: there is work in the template editor that must not be lost

    // sFrmPersoonMateriaal.cpp: the pictures and other media of the current person
    class Materiaalpaneel;
    void bouwMateriaalpaneel(QSplitter* rij);
    void bouwMateriaal();
    void vulMateriaalLijst();
    std::shared_ptr<Materiaalpaneel> materiaalpaneel; // nobody else has it

    // sFrmPersoonVersiebeheer.cpp: plug-ins and updates
    class Versiebeheer;
    void bouwVersiebeheer();
    void biedBonusrapportenAan();
    void startUpdateControle();
    void biedUpdatesAan();
    std::shared_ptr<Versiebeheer> versiebeheer; // nobody else has it

    // sFrmPersoonDiagnose.cpp: support, donations, the mark of a test version, and what testers look at
    void bouwOndersteuning();
    void herinnerAanDonatie();
    void bouwDiagnose();

    // sFrmPersoonOnline.cpp: online matching
    class Online;
    void bouwOnline();
    void onlineDienstenInstellen();
    void vraagGeopendePaginasOpnieuw();
    std::shared_ptr<Online> online; // nobody else has it

    // sFrmPersoonSluiten.cpp
    // Closes the tree, starts the program file anew and ends this run. False: the tree stays open, and the run goes on.
    bool herstart(bool metAnnuleer, const QStringList& argumenten = {});
    void schrijfHeader();
    void stamboomSluiten();
    void sessieEindigt(QSessionManager& sessie);
    void legAllesVast();
    bool sessieEinde = false;

    // sFrmPersoonNavigatie.cpp
    void bouwNavigatie();
    void ButPrevClick();
    void ButNextClick();
    void vulPersonenmenu(QMenu* menu, const ClsPersoonKoppelingen& personen, int geslacht = -1) const;
    QAction* voegPersoonToe(QMenu* menu, const ClsPersoon& persoon) const;
    void pupReferentiePopup(const QPoint& plaats);
    void volgendePagina(int stap);
    void PageMainChange(int pagina);
    void betreedPagina(); // to its first field

    // sFrmPersoonInstellingen.cpp
    void bouwInstellingen();
    void zetVeldkleuren();
    void mitReadOnlyClick();
    void MenuTaalClick();
    void kiesTaal(const QString& taal);

    // sFrmPersoonBladwijzers.cpp
    void bouwBladwijzers();
    void volgBladwijzers();

    // sFrmPersoonStatusbalk.cpp
    void bouwStatusbalk();
    void toonStatusbalk();
    void kleurVoortgangspaneel();
    void DoHint(const QString& hint);

    // sFrmPersoonPanelen.cpp
    struct Persoonpanelen;
    void bouwPersoonpanelen();
    void paginasIndelen();
    void paginabreedte(); // room for the widest page, so that none scrolls sideways
    void bindGeslacht();
    void bindRelatie();
    void MitToonNotitieClick();
    void wisselGeslacht();
    void zetGeslacht(const QString& code);
    void OngehuwdClick();
    void KinderloosClick();
    void kiesPaginaVan(const QString& code);
    void toonPersoonPaneel();
    void toonFamilie();
    void toonTabPersoon();
    void toonRelatiepagina();
    void toonTabDiversen();
    Rooster* familierooster(Familielijst soort) const;

    // sFrmPersoonKoppelen.cpp
    void bouwKoppelen();
    void bouwFamilieopdrachten();
    void bouwGetuigeopdrachten();
    void koppel(int rol, bool nieuw, unsigned geslacht); // the role is a link type
    void RelatieNieuw();
    void GetuigeNieuw(Familielijst lijst, bool nieuw);
    void ontkoppel(Familielijst lijst); // the person in its current row

    // sFrmPersoonVerwanten.cpp
    void bouwVerwanten();
    void MitVerwantschapClick();
    TCmpVerwanten* verwanten = nullptr; // its page

    // sFrmPersoonFeiten.cpp
    class Feitenpagina;
    void bouwFeiten();
    std::shared_ptr<Feitenpagina> feitenpagina; // nobody else has it

    // sFrmPersoonReferentie.cpp
    void bouwReferentie();
    void wisReferentiepersoon();

    // sFrmPersoonFamilie.cpp
    void bindLijst(Rooster* rooster, Familielijst lijst);
    void voegEersteToe(Familielijst lijst);
    void vulLijstmenu(QMenu* menu, Familielijst lijst);
    void vulRelatievormen(QMenu* menu);
    void vulVolgorde(QMenu* menu, Familielijst lijst, int rij);
    void vulKwalificaties(QMenu* menu, Familielijst lijst, int rij);

    std::shared_ptr<Persoonpanelen> panelen; // nobody else has it; only its own source file knows what it is
    bool terugNaarRelatie = false;           // its page went away while the user looked at it
    std::unique_ptr<Ui::FrmPersoon> ui;      // what lies between tool bars and status bar
    QMainWindow* kader;                      // carries menus and tool bars
    Bladwijzerstrook* pagTabPersoon = nullptr;
    QStatusBar* StatusBar = nullptr;
    std::vector<QLabel*> statuspanelen;
    QProgressBar* Progress = nullptr;
    std::unique_ptr<Programmakopieen> kopieen;
    qint64 kopieenGeteld = 0; // when; the disk is asked once a second
    bool staatElders = false; // saved under another name, which opens now: it doesn't matter that the old file is gone

    // The top is the person left last, or left last by going back. Emptied with the tree.
    std::vector<std::uint32_t> vorigePersonen, volgendePersonen;
};

inline QPointer<TFrmPersoon> FrmPersoon; // made at start-up, before every other window

// Everything that the program does, from reading the settings to the last window. Returns the exit code.
int startKwistel(const QStringList& argumenten);
