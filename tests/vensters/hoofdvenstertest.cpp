/*
 * Drives the main window as a user does, with actions, keys, clicks and dialogs, and checks the
 * open tree, the settings and what is on the screen. The fixture saves a family of three
 * generations to disk and lets the window open that file, so loading is tested too. A dialog or
 * menu holds up the command that opens it, so its answer is queued on a timer beforehand; answers
 * to messages go into a script beforehand as well. The open tree, the preferences and the
 * properties are globals, so a test that changes one and goes on has to put it back.
 */
#include "database/clsPersonenLijst.h"
#include "database/eigenMappen.h"
#include "database/nsEigenschappen.h"
#include "database/nsLijstHelper.h"
#include "hulp/persoonvenster.h"
#include "lists/sCmpPersonenlijst.h"
#include "lists/sFrmPersonenlijst.h"
#include "platform/bestandssysteem.h"
#include "platform/vensters/rooster.h"
#include "settings/nsKwistelFolder.h"
#include "settings/sDlgPrivacyFilter.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "storage/clsDatabaseHeader.h"
#include "storage/nsDeelbestanden.h"

namespace
{
// The program as it stands after start-up, with the tree of the test opened by the window itself.
struct Hoofdvenster : Persoonvenster {
    // The preferences outlive the window, and the last test changes the size of the letters.
    ~Hoofdvenster() override { PreferencesMain.FontSize = 12; }
    // Grandfather Hendrik with Geertje; their children Jan and Maria; Jan with Anna; their sons Piet and Klaas.
    void maakBoom()
    {
        // A local, so that it is gone before the window opens the file. What the tests need
        // afterwards is kept in the ids and in pad.
        Testboom boom;
        const auto hendrik = boom.persoon(u"Hendrik"_s, u"Berg"_s, 1, 1818),
                   geertje = boom.persoon(u"Geertje"_s, u"Vries"_s, 0, 1822);
        jan = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1850);
        maria = boom.persoon(u"Maria"_s, u"Berg"_s, 0, 1853);
        anna = boom.persoon(u"Anna"_s, u"Bakker"_s, 0, 1853);
        piet = boom.persoon(u"Piet"_s, u"Berg"_s, 1, 1876);
        klaas = boom.persoon(u"Klaas"_s, u"Berg"_s, 1, 1879);
        vader = hendrik;
        // Each child gets a link from both parents. Hendrik and Geertje have no link as partners;
        // only Jan and Anna have one.
        for (const auto kind : {jan, maria})
            for (const auto ouder : {hendrik, geertje})
                boom->voegKoppelingToe({ouder, kind, ktKind});
        for (const auto kind : {piet, klaas})
            for (const auto ouder : {jan, anna})
                boom->voegKoppelingToe({ouder, kind, ktKind});
        boom->voegKoppelingToe({jan, anna, ktPartner, 1});
        // The header tells who is shown when the tree is opened.
        boom->header.huidigePersoon = jan;
        EXPECT_TRUE(boom->bewaar());
        pad = boom.pad;
    }
    void open()
    {
        maakBoom();
        start(pad);
    }
    // Adds an empty person, which is enough to make the tree changed: 7 persons become 8.
    void verander() { Database->voegPersoonToe(ClsPersoon()); }
    void toets(int toets, Qt::KeyboardModifiers met = {})
    {
        // Goes straight to the window, whichever field has the focus.
        QKeyEvent druk(QEvent::KeyPress, toets, met);
        QCoreApplication::sendEvent(venster.get(), &druk);
    }

    // The ids that the tree gave, valid after maakBoom(). vader is Hendrik, the father of Jan.
    std::uint32_t jan = 0, maria = 0, anna = 0, piet = 0, klaas = 0, vader = 0;
};
} // namespace

TEST_F(Hoofdvenster, OpensATreeAtThePersonShownLast)
{
    open();
    EXPECT_EQ(wie(), jan);
    EXPECT_EQ(venster->windowTitle(), testmap() + u"Familie (7 personen) - Jan Berg"_s);
    EXPECT_EQ(QString(NsProgrammaSettings::Main.Recent), pad);
    EXPECT_EQ(QString(NsProgrammaSettings::Path.FileHistory[0]), pad);
    auto* lijst = venster->findChild<TCmpPersonenlijst*>()->findChild<Rooster*>();
    // Seven persons and the row with the headings.
    EXPECT_EQ(lijst->aantalRijen(), 8);
    // Jan has a father in the tree, but nobody was visited before him and nothing has changed yet.
    EXPECT_TRUE(venster->actie("ActGotoVader")->isEnabled());
    EXPECT_FALSE(venster->actie("ActGotoVorige")->isEnabled());
    EXPECT_FALSE(venster->actie("ActBestandSave")->isEnabled());
}

TEST_F(Hoofdvenster, ThePersonListHasSymbolSwitchesOfItsOwn)
{
    open();
    ClsPersoon uitTeZoeken = Database->geefPersoon(jan);
    uitTeZoeken.uitzoekenGeboorteSet(true);
    // Takes the old and the new state of the person, so the change is made in a copy.
    Database->schrijfPersoon(Database->geefPersoon(jan), uitTeZoeken, false);
    const auto* lijst = venster->findChild<TCmpPersonenlijst*>()->findChild<Rooster*>();
    const auto symbolenInLijst = [&] {
        int aantal = 0;
        // Starts behind the fixed rows, which hold headings and no persons.
        for (int rij = lijst->vasteRijen(); rij < lijst->aantalRijen(); ++rij)
            for (int kolom = 0; kolom < lijst->aantalKolommen(); ++kolom)
                aantal += lijst->onTekst(kolom, rij).contains(u"idx:10"_s);
        return aantal;
    };
    // The two switches are set opposite each other in both rounds. If the list or the person's own
    // symbols listened to the wrong one, a round would fail.
    for (const bool inLijst : {true, false}) {
        PreferencesScreen.ShowListTodo = inLijst;
        PreferencesScreen.ShowPersonTodo = !inLijst;
        EXPECT_EQ(symbolenInLijst(), inLijst ? 1 : 0);
        EXPECT_EQ(NsLijstHelper::symbolenHtml(uitTeZoeken, false).isEmpty(), inLijst);
    }
    // The last round left the switch for persons on and that for the list off, so only this one
    // needs to be put back.
    PreferencesScreen.ShowListTodo = true;
}

TEST_F(Hoofdvenster, StartsWithTheLastTreeAndTellsTheLogItsVersion)
{
    maakBoom();
    // Set before the window starts. No file is given to start() or opstarten(), so the tree can
    // only come from here.
    NsProgrammaSettings::Main.Recent = pad;
    start();
    venster->opstarten({});
    // Lets messages go to the script of the test again after the program's own start.
    zetMeldingen(&meldingscript());
    zetInstellingentoepasser(nullptr);
    DlgPrivacyFilter = nullptr; // goes with the window
    ASSERT_TRUE(Database);
    EXPECT_EQ(wie(), jan);
    EXPECT_TRUE(versieTekst.startsWith(u"versie 8"_s)) << versieTekst.toStdString();
}

TEST_F(Hoofdvenster, ALanguageThatCannotBeReadLeavesTheOldOne)
{
    open();
    // Each call overwrites the same file. The file object goes at the end of the call, which
    // closes it and gets the text on disk before the name is used.
    const auto taal = [](const QByteArray& inhoud) {
        QFile bestand(testmap() + u"taal.atr"_s);
        EXPECT_TRUE(bestand.open(QIODevice::WriteOnly));
        bestand.write(inhoud);
        return bestand.fileName();
    };
    // A reference, so that it shows the name as it is after each change of language. The first
    // table still gets the Dutch name as its key.
    const QString& naam = Database->bestand(kbPlaats).weergavenaam;
    FrmVensters->wisselTaal(taal("\"Vensters\" \"Windows\"\r\n\"" + naam.toUtf8() + "\" \"Places\"\r\n"), {});
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(FrmVensters->windowTitle(), u"Windows"_s);
        EXPECT_EQ(naam, u"Places"_s);
        // The length is given because the text begins with a zero byte, where a plain string would
        // end. The second round then checks that both names are still those of the good table.
        FrmVensters->wisselTaal(taal(QByteArray("\0\0\xFE\xFF", 4)), {});
    }
    // Without a table the Dutch texts come back.
    FrmVensters->wisselTaal({}, {});
    EXPECT_EQ(FrmVensters->windowTitle(), u"Vensters"_s);
}

TEST_F(Hoofdvenster, WalksThroughTheFamilyAndBack)
{
    open();
    // From Jan to Hendrik.
    venster->actie("ActGotoVader")->trigger();
    EXPECT_EQ(wie(), vader);
    toets(Qt::Key_F2, Qt::ShiftModifier); // the second child
    EXPECT_EQ(wie(), maria);
    // From Maria to the next child in the same family.
    venster->actie("ActGotoGezin")->trigger(); // after the last comes the first
    EXPECT_EQ(wie(), jan);
    toets(Qt::Key_F1, Qt::ControlModifier);
    EXPECT_EQ(wie(), anna);
    venster->findChild<QMenuBar*>()->setFocus(); // where a menu that was closed may leave it
    // The path so far is Jan, Hendrik, Maria, Jan, Anna. Two steps back from Anna pass Jan and end
    // at Maria.
    toets(Qt::Key_Escape);
    toets(Qt::Key_Escape);
    EXPECT_EQ(wie(), maria);
    venster->gaNaarPersoon(maria); // already there: the way forward stays
    venster->actie("ActGotoVolgende")->trigger();
    EXPECT_EQ(wie(), jan);
    // Jan is shown again and only Anna lay ahead of him, so without her there is nothing to go
    // forward to.
    venster->vergeetInHistorie(anna);
    EXPECT_FALSE(venster->actie("ActGotoVolgende")->isEnabled());
    venster->gaNaarPersoon(klaas);
    // Klaas has no children.
    EXPECT_FALSE(venster->actie("ActGotoKind")->isEnabled());
}

// Also when the reference person has a number from before.
TEST_F(Hoofdvenster, NumbersEverybodyFromTheReferencePerson)
{
    open();
    // The numbers in a fixed order: Hendrik, Jan, Anna, Piet.
    const auto nummers = [&] {
        std::vector<int> uit;
        for (const auto id : {vader, jan, anna, piet})
            uit.push_back(int(Database->geefPersoon(id).geefNummer()));
        return uit;
    };
    venster->maakReferentiepersoon(Database->geefPersoon(jan));
    // Jan is the reference person with -1 and his father has -2. Anna is no ancestor and gets 0,
    // and his descendant Piet gets a positive number.
    EXPECT_EQ(nummers(), (std::vector{-2, -1, 0, 1}));
    venster->maakReferentiepersoon(Database->geefPersoon(piet));
    // Ancestors are negative. The father has twice the number of the child and the mother one
    // more: Piet 1, Jan 2, Anna 3, and Hendrik as Jan's father 4.
    EXPECT_EQ(nummers(), (std::vector{-4, -2, -3, -1}));
    // Working the numbers out again must not change them.
    venster->herstelReferentiepersoon();
    EXPECT_EQ(nummers(), (std::vector{-4, -2, -3, -1}));
    // The title shows the number of an ancestor without its sign. Klaas is a brother, not an
    // ancestor, and has none.
    for (const auto& [wie, titel] : {std::pair{piet, u"Piet Berg [1]"_s}, std::pair{anna, u"Anna Bakker [3]"_s},
                                     std::pair{klaas, u"Klaas Berg"_s}}) {
        venster->gaNaarPersoon(wie);
        EXPECT_TRUE(venster->windowTitle().endsWith(titel)) << venster->windowTitle().toStdString();
    }
    venster->gaNaarPersoon(anna);
    // The number follows the sex while it changes. A parent of unknown sex is numbered as a
    // father, so Anna goes from 3 to 2, stays at 2 as a man and is 3 again as a woman.
    for (const QString& nummer : {u"[2]"_s, u"[2]"_s, u"[3]"_s}) { // unknown, man, woman
        venster->actie("ActGeslacht")->trigger();
        EXPECT_TRUE(venster->windowTitle().endsWith(nummer)) << venster->windowTitle().toStdString();
    }

    // Cleared first, so that the change seen below can only come from taking the reference away.
    Database->zetGewijzigd(false);
    venster->vensterVernieuwen();
    venster->actie("ActReferentieOpheffen")->trigger();
    EXPECT_EQ(nummers(), (std::vector{0, 0, 0, 0}));
    EXPECT_TRUE(Database->isGewijzigd());
    EXPECT_FALSE(venster->actie("ActReferentieOpheffen")->isEnabled());

    // Whoever is deleted is no longer the reference person.
    venster->gaNaarPersoon(piet);
    venster->actie("ActPersoonReferentieSet")->trigger();
    // Piet is the last in the list, so back() is his number.
    EXPECT_EQ(nummers().back(), -1);
    meldingscript().verwacht(u"uit uw bestand wilt verwijderen"_s, 6);
    venster->actie("ActPersoonVerwijder")->trigger();
    EXPECT_EQ(nummers(), (std::vector{0, 0, 0, 0}));
    // The property has to go with the person, or it would still point at an id that is no longer
    // there.
    EXPECT_EQ(NsEigenschappen::waarden.Reference, 0);
}

TEST_F(Hoofdvenster, ClosingAsksAndKeepsTheTreeUntilItIsSaved)
{
    open();
    verander();
    venster->menuStatusBijwerken();
    EXPECT_TRUE(venster->actie("ActBestandSave")->isEnabled());
    // With this answer the window stays open and the changed tree stays in memory.
    meldingscript().verwacht(u"Wijzigingen opslaan?"_s, 2);
    EXPECT_FALSE(venster->close());
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 8);

    // The disk takes nothing: yes is not enough to close.
    {
        // Lives until the end of the block, after which the disk takes data again.
        const Stroomuitval schijf(0);
        // Two messages in this order: the answer yes starts the saving, and its failure brings the
        // second. The tree has to stay open, as it is now the only place with the change.
        meldingscript().verwacht(u"Wijzigingen opslaan?"_s, 6);
        meldingscript().verwacht(u"fout opgetreden tijdens het bewaren"_s);
        EXPECT_FALSE(venster->sluitBestandMetVraag(false));
    }
    ASSERT_TRUE(Database);
    EXPECT_TRUE(Database->isGewijzigd());

    meldingscript().verwacht(u"Wijzigingen opslaan?"_s, 6);
    EXPECT_TRUE(venster->sluitBestandMetVraag(true));
    EXPECT_FALSE(Database);
    EXPECT_EQ(venster->windowTitle(), u"[Kwistel] Geen stamboom open"_s);
    EXPECT_FALSE(venster->findChild<QMenu*>(u"MenuPersoon"_s)->isEnabled());
    venster->openBestand(pad);
    // The eighth person was written this time.
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 8);

    // The tree was just opened and has no changes, so the question is now about closing the
    // program. This answer refuses it.
    meldingscript().verwacht(u"Kwistel afsluiten?"_s, 7);
    EXPECT_FALSE(venster->close());
    EXPECT_TRUE(Database);
}

TEST_F(Hoofdvenster, AVanishedDriveIsToldAndDoesNotHoldTheProgram)
{
    open();
    verander();
    // Both the working folder and the file go, so nothing is left on disk of the tree that is
    // open.
    QDir(NsBestand::werkmapVanStamboom(pad)).removeRecursively();
    QFile::remove(pad);
    {
        const Stroomuitval schijf(0);
        // The question differs from the usual one because the file itself is gone. Agreeing means
        // saving again, which fails here too.
        meldingscript().verwacht(u"opnieuw opslaan?"_s, 6);
        meldingscript().verwacht(u"fout opgetreden tijdens het bewaren"_s);
        EXPECT_FALSE(venster->close());
    }
    ASSERT_TRUE(Database);
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 8);
    // The other answer gives the tree up, so that the program can still end.
    meldingscript().verwacht(u"opnieuw opslaan?"_s, 7);
    // As the program does it: the closed window ends the loop that waits for events.
    QTimer::singleShot(0, venster.get(), [this] { EXPECT_TRUE(venster->close()); });
    EXPECT_EQ(QCoreApplication::exec(), 0);
    EXPECT_FALSE(Database);
    // Stays set after the program has ended, which is why a test that starts a second window
    // clears it.
    EXPECT_TRUE(programmaSluit);
}

TEST_F(Hoofdvenster, SaveAsTakesTheChangesAndLeavesTheOldFile)
{
    open();
    verander();
    // A property of the open tree that has to be the same after the save under another name.
    NsEigenschappen::waarden.Files = testmap() + u"fotos/"_s;
    const QString nieuw = testmap() + u"Kopie.kwsb"_s;
    // As if the disk were full. The saving has to stop before a file with the new name exists.
    testwereld().ruimte = 0;
    meldingscript().verwacht(u"onvoldoende ruimte om de stamboom te bewaren"_s);
    venster->bewaarAls(nieuw);
    EXPECT_FALSE(QFile::exists(nieuw));
    // Ends the shortage, so the saves below are judged on their names alone.
    testwereld().ruimte = -1;
    // The open tree under another name would be overwritten while it is in use.
    QFile::link(testmap(), testmap() + u"omweg"_s);
    // The link makes a second path to the same folder, so comparing the two names as text would
    // not show that this is the open file.
    meldingscript().verwacht(u"is momenteel geopend"_s);
    venster->bewaarAls(testmap() + u"omweg/Familie"_s);

    // Given without an extension; the path of the tree afterwards ends in .kwsb.
    venster->bewaarAls(testmap() + u"Kopie"_s);
    ASSERT_TRUE(Database);
    EXPECT_EQ(Database->stamboompad, nieuw);
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 8);
    EXPECT_EQ(NsEigenschappen::waarden.Files, testmap() + u"fotos/"_s);
    venster->openBestand(pad);
    // The old file still has its seven persons, as the eighth was only written to the copy.
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 7);
}

TEST_F(Hoofdvenster, RefusesWhatCannotBeOpened)
{
    open();
    meldingscript().verwacht(u"Bestand bestaat niet"_s);
    venster->openBestand(testmap() + u"weg.kwsb"_s);
    // The script gets nothing for this call: the open tree given by its path is simply left open.
    venster->openBestand(pad); // is open already
    // Through the file dialog the same tree does bring a message, so the two ways are tested
    // apart.
    QTimer::singleShot(0, [this] {
        auto* keuze = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
        ASSERT_TRUE(keuze);
        keuze->selectFile(pad);
        // accept() is protected in QFileDialog, so it is called by its name.
        QMetaObject::invokeMethod(keuze, "accept");
    });
    meldingscript().verwacht(u"Familie.kwsb is al in een andere Kwistel-sessie geopend"_s);
    venster->actie("ActBestandOpen")->trigger();
    // Another copy of the program has it.
    const QString elders = testmap() + u"Elders.kwsb"_s, werkmap = NsBestand::werkmapVanStamboom(elders);
    QFile::copy(pad, elders);
    // The lock file lies in the working folder, which has to exist before the lock can be taken.
    Bestandssysteem::maakMap(werkmap);
    // Holds the lock until the end of the test. That is how another running copy is imitated.
    Bestandssysteem::Slot slot;
    ASSERT_TRUE(slot.neem(NsBestand::slotbestandVanWerkmap(werkmap)));
    meldingscript().verwacht(u"Elders.kwsb is al in een andere Kwistel-sessie geopend"_s);
    venster->openBestand(elders);
    // An older name beside its newer one.
    QFile::copy(pad, testmap() + u"Oud.kwb"_s);
    // With the newer name taken, the old file can't be renamed, and renaming must not overwrite
    // the other one.
    QFile::copy(pad, testmap() + u"Oud.kwsb"_s);
    meldingscript().verwacht(u"niet hernoemen in Oud.kwsb"_s);
    venster->openBestand(testmap() + u"Oud.kwb"_s);
    ASSERT_TRUE(Database);
    // After all these refusals the first tree is still the open one.
    EXPECT_EQ(Database->stamboompad, pad);
    QFile::remove(testmap() + u"Oud.kwsb"_s);
    venster->openBestand(testmap() + u"Oud.kwb"_s);
    // With the name free the file is renamed and then opened, so the old name is gone.
    EXPECT_EQ(Database->stamboompad, testmap() + u"Oud.kwsb"_s);
    EXPECT_FALSE(QFile::exists(testmap() + u"Oud.kwb"_s));
}

// The user's answer to the dialog that the next command opens.
namespace
{
// Call it before the command: the timer fires in the event loop of the dialog, while the command
// itself is waiting. Without an open dialog of this kind the test fails.
void inDialoog(const std::function<void(ClsVensterbasis&)>& antwoord)
{
    // Takes a copy of the function, because the one passed in is usually a temporary that is gone
    // when the timer fires.
    QTimer::singleShot(0, [antwoord] {
        auto* dialoog = qobject_cast<ClsVensterbasis*>(QApplication::activeModalWidget());
        ASSERT_TRUE(dialoog);
        // When the variable names a folder, each dialog is also saved there as a picture, under
        // the name of its class.
        const QString beelden = qEnvironmentVariable("KWISTEL_BEELDEN");
        if (!beelden.isEmpty())
            dialoog->grab().save(beelden + u'/' + QLatin1String(dialoog->metaObject()->className()) + u".png"_s);
        antwoord(*dialoog);
    });
}
QLineEdit* invoerveld(ClsVensterbasis& dialoog, const char* naam)
{
    return dialoog.findChild<QLineEdit*>(QLatin1String(naam));
}
void klik(ClsVensterbasis& dialoog, const char* knop)
{
    dialoog.findChild<QAbstractButton*>(QLatin1String(knop))->click();
}
} // namespace

TEST_F(Hoofdvenster, ANewTreeLeavesTheOpenOneAsItWas)
{
    open();
    NsEigenschappen::waarden.Files = testmap() + u"fotos/"_s;
    Database->gewijzigd = true;
    const QString nieuw = testmap() + u"nieuw/Tak.kwsb"_s;
    inDialoog([&](ClsVensterbasis& dialoog) {
        // The open tree can't be the new one, however it is spelled.
        invoerveld(dialoog, "edtStamboom")->setText(testmap() + u"./Familie"_s);
        // Put in the script before the click, because the message appears during the click.
        meldingscript().verwacht(u"is momenteel geopend"_s);
        klik(dialoog, "Button1");
        invoerveld(dialoog, "edtStamboom")->clear();
        // Without a name there is nothing to make, so the button can't be pressed.
        EXPECT_FALSE(dialoog.findChild<QPushButton*>(u"Button1"_s)->isEnabled());
        invoerveld(dialoog, "edtStamboom")->setText(testmap() + u"nieuw/Tak"_s);
        // The question is about the old tree, which has to be dealt with before the new one takes
        // its place.
        meldingscript().verwacht(u"Wijzigingen opslaan?"_s, 6);
        klik(dialoog, "Button1");
    });
    // Repeats, because the moment at which that dialog comes isn't known. Each time it looks for a
    // cancel button by name, so other windows are left alone.
    QTimer eerstePersoon; // asked for once the new tree is open
    QObject::connect(&eerstePersoon, &QTimer::timeout, [] {
        auto* dialoog = QApplication::activeModalWidget();
        if (auto* annuleer = dialoog ? dialoog->findChild<QPushButton*>(u"ButAnnuleer"_s) : nullptr)
            annuleer->click();
    });
    eerstePersoon.start(5);
    venster->actie("ActBestandNieuw")->trigger();
    ASSERT_TRUE(Database);
    EXPECT_EQ(Database->stamboompad, nieuw);
    // The new tree doesn't inherit the folder of the old one.
    EXPECT_EQ(NsEigenschappen::waarden.Files, QString());
    EXPECT_FALSE(venster->actie("ActGotoVader")->isEnabled());
    venster->openBestand(pad);
    // The yes to the question saved the old tree with its properties, so the folder is back.
    EXPECT_EQ(NsEigenschappen::waarden.Files, testmap() + u"fotos/"_s);
}

TEST_F(Hoofdvenster, PropertiesAreStoredAndSwitchesPutBackAfterCancel)
{
    open();
    // The switch is changed before the dialog is cancelled, so the old value has to be put back
    // and the tree must not count as changed.
    inDialoog([&](ClsVensterbasis& dialoog) {
        klik(dialoog, "chkAchternaam");
        klik(dialoog, "Button2");
    });
    const bool gevoelig = Database->achternamen.isHoofdlettergevoelig();
    venster->actie("Eigenschappen1")->trigger();
    EXPECT_EQ(Database->achternamen.isHoofdlettergevoelig(), gevoelig);
    EXPECT_FALSE(Database->isGewijzigd());

    inDialoog([&](ClsVensterbasis& dialoog) {
        // Neither the folder nor its parent exists yet. Accepting makes them and stores the path
        // with a slash at the end.
        invoerveld(dialoog, "EdtMapMateriaal")->setText(testmap() + u"fotos/oud"_s);
        invoerveld(dialoog, "edtVerwantschapGeneraties")->setText(u"63"_s);
        klik(dialoog, "butOK");
    });
    venster->actie("Eigenschappen1")->trigger();
    EXPECT_EQ(NsEigenschappen::waarden.Files, testmap() + u"fotos/oud/"_s);
    EXPECT_TRUE(QFileInfo(testmap() + u"fotos/oud"_s).isDir());
    // 63 was entered and 62 is what is stored.
    EXPECT_EQ(NsEigenschappen::waarden.MaxMainScreen, 62);
    EXPECT_TRUE(venster->actie("ActBestandSave")->isEnabled());

    inDialoog([&](ClsVensterbasis& dialoog) {
        invoerveld(dialoog, "edtVerwantschapGeneraties")->setText(u"veel"_s);
        // The message names the text that is no number. The value of the previous round stays.
        meldingscript().verwacht(u"veel"_s);
        klik(dialoog, "butOK");
    });
    venster->actie("Eigenschappen1")->trigger();
    EXPECT_EQ(NsEigenschappen::waarden.MaxMainScreen, 62);
}

TEST_F(Hoofdvenster, AFolderThatWasRefusedIsApprovedOnlyByChoosingItAgain)
{
    open();
    // A folder of its own, outside the folder of the tree.
    const QTemporaryDir elders;
    NsEigenschappen::waarden.Files = elders.path() + u'/';
    meldingscript().verwacht(elders.path(), IMeldingen::knopNee);
    EigenMappen::vraagVreemde(*Database);
    // The first round accepts the dialog as it is, which must not count as approval. The second
    // enters the same path once more, and that does.
    for (const bool kiest : {false, true}) {
        inDialoog([&](ClsVensterbasis& dialoog) {
            if (kiest) // as the dialog for folders answers it
                invoerveld(dialoog, "EdtMapMateriaal")->setText(elders.path());
            klik(dialoog, "butOK");
        });
        venster->actie("Eigenschappen1")->trigger();
        EXPECT_EQ(EigenMappen::isGeweigerd(*Database, elders.path()), !kiest);
    }
}

// Whoever agrees with every proposal has his photo in the tree.
TEST_F(Hoofdvenster, TheFirstPhotoAsksForAFolderAndGoesOn)
{
    open();
    const QString foto = testmap() + u"elders/jan.png"_s;
    QDir().mkpath(testmap() + u"elders"_s);
    QImage(4, 4, QImage::Format_RGB32).save(foto);
    // Keeps answering, because several dialogs follow one another. A file dialog gets the photo;
    // others get Return, which stands for agreeing.
    QTimer gebruiker;
    QObject::connect(&gebruiker, &QTimer::timeout, [&] {
        QWidget* dialoog = QApplication::activeModalWidget();
        if (auto* bestanden = qobject_cast<QFileDialog*>(dialoog)) {
            bestanden->selectFile(foto);
            // accept() is protected in QFileDialog but public in QDialog, so the call goes through
            // the base class.
            static_cast<QDialog*>(bestanden)->accept();
        } else if (dialoog) {
            QTest::keyClick(dialoog, Qt::Key_Return);
        }
    });
    gebruiker.start(10);
    venster->actie("ActPersoonMateriaalToevoegen")->trigger();
    EXPECT_EQ(NsEigenschappen::waarden.Files, testmap() + u"Materiaal/"_s);
    // The photo came from another folder and now lies in the one that was proposed, beside the
    // tree.
    EXPECT_TRUE(QFile::exists(testmap() + u"Materiaal/jan.png"_s));
    EXPECT_EQ(huidigePersoon->materiaal.size(), 1u);
}

TEST_F(Hoofdvenster, BookmarksBelongToTheTree)
{
    open();
    auto* strook = venster->findChild<QTabBar*>(u"pagTabPersoon"_s);
    // Without bookmarks the strip takes no room.
    EXPECT_FALSE(strook->isVisible());
    // Jan's bookmark keeps the text that the dialog proposes and Piet's gets one of its own, so
    // both kinds are there.
    for (const auto& [persoon, titel] : {std::pair{jan, u""_s}, std::pair{piet, u"Zoon"_s}}) {
        venster->gaNaarPersoon(persoon);
        inDialoog([&, titel = titel](ClsVensterbasis& dialoog) {
            if (!titel.isEmpty())
                invoerveld(dialoog, "EdtBeschrijving")->setText(titel);
            klik(dialoog, "ButOK");
        });
        venster->actie("MenuPersoonMaakTab")->trigger();
    }
    ASSERT_EQ(strook->count(), 2);
    EXPECT_TRUE(strook->tabText(0).contains(u"Jan"_s)); // follows his name
    EXPECT_EQ(strook->tabText(1), u"Zoon"_s);
    // Piet is shown and has a bookmark already.
    EXPECT_FALSE(venster->actie("MenuPersoonMaakTab")->isEnabled());
    venster->actie("MenuPersoonVerwijderTabNiet")->trigger(); // locks Piet
    // Piet comes first now. The order, the title and the lock have to come back from the file.
    strook->moveTab(1, 0);
    meldingscript().verwacht(u"Wijzigingen opslaan?"_s, 6);
    venster->sluitBestandMetVraag(true);
    EXPECT_FALSE(strook->isVisible());

    venster->openBestand(pad);
    ASSERT_EQ(strook->count(), 2);
    EXPECT_EQ(strook->tabText(0), u"Zoon"_s);
    // The marked tab is always that of the person shown: the left button and the arrow keys go there, the right button
    // and the wheel change nothing.
    venster->gaNaarPersoon(piet);
    // The point lies on Jan's tab while Piet is shown, so a wrong reaction to the mouse would
    // change the person.
    const QPoint opJan = strook->tabRect(1).center();
    QTest::mouseClick(strook, Qt::RightButton, {}, opJan);
    QWheelEvent wiel(opJan, strook->mapToGlobal(opJan), {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
    QApplication::sendEvent(strook, &wiel);
    EXPECT_EQ(wie(), piet);
    EXPECT_EQ(strook->currentIndex(), 0);
    QTest::keyClick(strook, Qt::Key_Right);
    EXPECT_EQ(wie(), jan);
    // The menu key is about the marked tab, wherever the mouse is; the right button about the one under it.
    const auto menuOver = [&](QContextMenuEvent::Reason reden, const QPoint& muis) {
        // The menu doesn't tell whose it is. Only Piet's bookmark is locked, so a tick at that
        // choice means his, and no tick means Jan's.
        bool isVanPiet = false;
        // Queued first, as the menu is still open during sendEvent() below.
        QTimer::singleShot(0, strook, [&] {
            auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
            ASSERT_TRUE(menu);
            for (const QAction* keuze : menu->actions()) // his is locked
                isVanPiet |= keuze->text() == u"Bladwijzer niet verwijderen" && keuze->isChecked();
            menu->close();
        });
        QContextMenuEvent vraag(reden, muis, strook->mapToGlobal(muis));
        QApplication::sendEvent(strook, &vraag);
        return isVanPiet ? piet : jan;
    };
    // Both calls point at Piet's tab while Jan's is the marked one, so only the reason of the
    // event makes the difference.
    EXPECT_EQ(menuOver(QContextMenuEvent::Keyboard, strook->tabRect(0).center()), jan);
    EXPECT_EQ(menuOver(QContextMenuEvent::Mouse, strook->tabRect(0).center()), piet);
    EXPECT_EQ(wie(), jan);
    venster->gaNaarPersoon(anna); // she has no bookmark
    QTest::mouseClick(strook, Qt::LeftButton, {}, opJan);
    EXPECT_EQ(wie(), jan);
    venster->actie("Alletabsverwijderen1")->trigger();
    // Removing all bookmarks spares the locked one.
    ASSERT_EQ(strook->count(), 1);
    EXPECT_EQ(strook->tabText(0), u"Zoon"_s);
}

TEST_F(Hoofdvenster, SpeaksTheLanguagesThatTheUserHas)
{
    open();
    auto* menu = venster->findChild<QMenu*>(u"MenuTaal"_s);
    const QString map = NsKwistelFolder::geefBonusTaalFolder();
    ASSERT_TRUE(QDir().mkpath(map));
    QFile tabel(map + u"Engels.atr"_s);
    ASSERT_TRUE(tabel.open(QIODevice::WriteOnly));
    tabel.write("\"Kinderen\" \"Children\"\r\n\"Opslaan als...\" \"Save as...\"\r\n\"Roepnaam\" \"Nickname\"\r\n");
    // Closed before the settings are applied, so that the whole table is on disk when it is read.
    tabel.close();
    // Applying the settings makes the program look in the folder again; no restart is needed.
    venster->instellingenToepassen(PreferencesMain.FontSize, true);
    ASSERT_EQ(menu->actions().size(), 2) << "and the way back";
    const auto* roepnaam = venster->findChild<QLineEdit*>(u"_NAMENICK"_s);
    menu->actions().constFirst()->trigger();
    EXPECT_EQ(roepnaam->placeholderText(), u"Nickname"_s);
    EXPECT_EQ(venster->actie("MitOpslaanAls")->text(), u"Save as..."_s);
    // The heading is put together from a word and a number, so it has to be built again in the new
    // language. Jan has two sons.
    EXPECT_EQ(venster->findChild<QGroupBox*>(u"PnlKinderen"_s)->title(), u"Children (2)"_s);
    ASSERT_TRUE(tabel.remove());
    // The language in use has lost its file. The menu must still offer a way back to Dutch.
    venster->instellingenToepassen(PreferencesMain.FontSize, true);
    ASSERT_EQ(menu->actions().size(), 1) << "the way back stays";
    menu->actions().constLast()->trigger();
    EXPECT_EQ(roepnaam->placeholderText(), u"Roepnaam"_s);
    // The original text returns with its shortcut letter, which the table in the other language
    // didn't have.
    EXPECT_EQ(venster->actie("MitOpslaanAls")->text(), u"Opslaan &als..."_s);
    EXPECT_EQ(venster->findChild<QGroupBox*>(u"PnlKinderen"_s)->title(), u"Kinderen (2)"_s);
}

// Also one whose name was written by a system that knows no case.
TEST_F(Hoofdvenster, AProfileIsReadFromItsOwnFile)
{
    open();
    QFile profiel(testwereld().programmamap() + u"Gast.INI"_s);
    QDir().mkpath(testwereld().programmamap());
    ASSERT_TRUE(profiel.open(QIODevice::WriteOnly));
    profiel.write("[PreferencesScreenMain]\r\nShowNote=0\r\n");
    profiel.close();
    const auto kies = [&](const QString& naam) {
        auto* menu = venster->findChild<QMenu*>(u"PupIniFile"_s);
        // The menu is filled when it is about to show. It never comes on the screen here, so the
        // signal is sent by hand.
        Q_EMIT menu->aboutToShow();
        for (QAction* keuze : menu->actions())
            if (keuze->text() == naam)
                return keuze->trigger();
        ADD_FAILURE() << naam.toStdString();
    };
    kies(u"Gast"_s);
    EXPECT_FALSE(PreferencesScreenMain.ShowNote);
    // The file with capitals has to be used itself. A new one beside it would mean that the
    // profile was not found.
    EXPECT_FALSE(QFile::exists(testwereld().programmamap() + u"Gast.ini"_s));
    kies(u"Kwistel"_s);
    // The first profile has kept its own value.
    EXPECT_TRUE(PreferencesScreenMain.ShowNote);
}

TEST_F(Hoofdvenster, ThePersonListWindowComesBackWithTheTree)
{
    open();
    venster->actie("ActVensterPersonenlijst")->trigger();
    auto* lijst = venster->findChild<TFrmPersonenlijst*>();
    ASSERT_TRUE(lijst);
    auto* rooster = lijst->findChild<Rooster*>();
    venster->gaNaarPersoon(piet);
    // One more than the position in the list, because row 0 holds the headings.
    EXPECT_EQ(rooster->huidigeRij(), Database->positieInPersonenlijst(piet) + 1);
    Q_EMIT rooster->geklikt(0, 1, Qt::LeftButton);
    EXPECT_EQ(wie(), anna); // the first of the list
    // Becomes null when the window is deleted, so it can be asked about after the tree is closed.
    const QPointer oud(lijst);
    venster->sluitBestandMetVraag(true);
    // Objects that wait to be deleted go only when the event loop gets to them. No loop runs here,
    // so those events are sent by hand.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_FALSE(oud); // it would go on reading the tree that is gone
    venster->openBestand(pad);
    // A new window, found by its kind; the old pointer can't be used any more.
    auto* nieuw = vensterverwijzingen.zoek(eVenstersoort::personenlijst);
    ASSERT_TRUE(nieuw);
    EXPECT_TRUE(nieuw->isVisible());
    const QString beelden = qEnvironmentVariable("KWISTEL_BEELDEN");
    if (!beelden.isEmpty())
        nieuw->grab().save(beelden + u"/personenlijst.png"_s);
    nieuw->close();
}

namespace
{
// A small window for the tests below, of which the kind and the answer to closing can be chosen.
// Its caption is "Kalender" for every kind, so captions that differ show what the program added.
class Proefvenster : public ClsVensterbasis
{
public:
    Proefvenster(QWidget* eigenaar, eVenstersoort soort) : ClsVensterbasis(eigenaar)
    {
        // The kind is set before werkAf() finishes the window.
        zetVenstersoort(soort);
        setWindowTitle(u"Kalender"_s);
        werkAf();
    }
    void FormClose(Sluitactie& actie) override { actie = sluitactie; }
    Sluitactie sluitactie = Sluitactie::verberg;
};
} // namespace

TEST_F(Hoofdvenster, TheWindowListFollowsWhatIsOpen)
{
    open();
    auto* menu = venster->findChild<QMenu*>(u"MenuVenster"_s);
    EXPECT_EQ(menu->actions().size(), 1); // the main window
    // The second window refuses to close, so that closing them all can be tested against one that
    // stays.
    Proefvenster kalender(venster.get(), eVenstersoort::kalender), koppig(venster.get(), eVenstersoort::controle);
    koppig.sluitactie = ClsVensterbasis::Sluitactie::weiger;
    kalender.show();
    // Shown twice on purpose; it must be in the menu once.
    kalender.show();
    koppig.show();
    // The main window, the two windows of the test, the line and the command.
    ASSERT_EQ(menu->actions().size(), 5); // a line and "Sluit alle vensters" too
    FrmVensters->zetTitels(true);
    EXPECT_EQ(kalender.windowTitle(), u"Kalender - "_s + testmap() + u"Familie"_s);
    // The menu shows the caption as it is at that moment, with the tree in it.
    EXPECT_EQ(menu->actions().at(1)->text(), kalender.windowTitle());
    FrmVensters->zetTitels(false);
    EXPECT_EQ(kalender.windowTitle(), u"Kalender"_s);

    menu->actions().constLast()->trigger(); // one window refuses; the command ends all the same
    // The window that refuses must not keep the other one open, and the main window doesn't take
    // part.
    EXPECT_FALSE(kalender.isVisible());
    EXPECT_TRUE(koppig.isVisible());
    EXPECT_TRUE(venster->isVisible());
    koppig.hide();
    // Hiding a window is enough to take it from the menu, and the line and the command go with the
    // last one.
    EXPECT_EQ(menu->actions().size(), 1);
}

TEST_F(Hoofdvenster, TheWindowListComesByItselfUntilItIsClosed)
{
    auto& plaats = NsProgrammaSettings::Screens;
    // No place is stored, so the program has to choose one itself.
    plaats.Visible = true;
    plaats.ScreenTop.zetStandaard();
    plaats.ScreenLeft.zetStandaard();
    start();
    QCoreApplication::processEvents();
    ASSERT_TRUE(FrmVensters->isVisible());
    const auto* menubalk = venster->findChild<QMenuBar*>();
    // The place that was chosen has to leave the menu bar free.
    EXPECT_FALSE(FrmVensters->frameGeometry().intersects({menubalk->mapToGlobal(QPoint()), menubalk->size()}));

    // Where the user puts it, it stays.
    FrmVensters->move(35, 45);
    // Taken before closing, to compare with the place where the window comes back.
    const QRect vlak = FrmVensters->geometry();
    FrmVensters->close();
    // Closing is remembered as a wish of the user, so opening another window must not bring the
    // list back.
    EXPECT_FALSE(plaats.Visible);
    Proefvenster kalender(venster.get(), eVenstersoort::kalender);
    kalender.show();
    QCoreApplication::processEvents();
    EXPECT_FALSE(FrmVensters->isVisible());
    QKeyEvent f9(QEvent::KeyPress, Qt::Key_F9, Qt::NoModifier);
    // Sent to another window than the main one: the key has to work from there as well.
    QCoreApplication::sendEvent(&kalender, &f9);
    EXPECT_TRUE(FrmVensters->isVisible() && plaats.Visible);
    EXPECT_EQ(FrmVensters->geometry(), vlak);

    // It has the keyboard when the user wants so, not when a desktop thinks of it.
    QApplication::setActiveWindow(FrmVensters);
    EXPECT_EQ(QApplication::activeWindow(), FrmVensters);
    // The list was active after F9, when the user asked for it. This time it gets the focus
    // without such a request and has to give it back to the window that had it.
    QApplication::setActiveWindow(&kalender);
    QApplication::setActiveWindow(FrmVensters);
    QCoreApplication::processEvents();
    EXPECT_EQ(QApplication::activeWindow(), &kalender);
}

// Also when the window was hidden in between, or speaks another language by then.
TEST_F(Hoofdvenster, CaptionsLoseTheTreeWithTheSecondCopy)
{
    open();
    Proefvenster kalender(venster.get(), eVenstersoort::kalender);
    kalender.show();
    // Pretends that a second copy runs. The rollback restores the real number at the end, also
    // after a failed check.
    const QScopedValueRollback kopieen(aantalProgrammaKopieen, 2);
    FrmVensters->zetTitels(true);
    QFile taal(testmap() + u"taal.atr"_s);
    ASSERT_TRUE(taal.open(QIODevice::WriteOnly));
    taal.write("\"Kalender\" \"Calendar\"\r\n");
    taal.close();
    FrmVensters->wisselTaal(taal.fileName(), {});
    // The language and the name of the tree both change the caption. The new one has to be made
    // from the translated word and not from the caption as it stood.
    EXPECT_EQ(kalender.windowTitle(), u"Calendar - "_s + testmap() + u"Familie"_s);
    kalender.hide();
    // Both the number of copies and the language change while the window is hidden, so the caption
    // has to be worked out again when it is shown.
    aantalProgrammaKopieen = 1;
    FrmVensters->wisselTaal({}, {});
    kalender.show();
    EXPECT_EQ(kalender.windowTitle(), u"Kalender"_s);
    // QT_QPA_PLATFORM=offscreen:configfile=... can give this test a second screen.
    Proefvenster lijnen(venster.get(), eVenstersoort::verwantschap);
    lijnen.show();
    // With one screen and one copy the caption stays bare; with more screens this kind of window
    // gets the name of the tree.
    EXPECT_EQ(lijnen.windowTitle().endsWith(testmap() + u"Familie"_s), QGuiApplication::screens().size() > 1);
    lijnen.hide();
    // Hiding takes the addition away again, whether or not it was there.
    EXPECT_EQ(lijnen.windowTitle(), u"Kalender"_s);
}

// Pictures for the eye: KWISTEL_BEELDEN names the folder.
TEST_F(Hoofdvenster, FitsFromAThousandPixelsAtEveryFontSize)
{
    const QString beelden = qEnvironmentVariable("KWISTEL_BEELDEN");
    maakBoom();
    for (const int letter : {8, 12, 15}) {
        PreferencesMain.FontSize = letter;
        // Comes before the window is made, so that the window is built with these letters.
        NsStyle::pasUiterlijkToe();
        NsProgrammaSettings::MainScreen.ScreenWidth = 1001; // the standard width grows with the letters
        NsProgrammaSettings::MainScreen.ScreenHeight = 700;
        start();
        // Measured while empty and once more with a tree. If the contents needed more room than
        // this, the window would have grown.
        EXPECT_EQ(venster->size(), QSize(1001, 700)) << letter;
        if (!beelden.isEmpty())
            venster->grab().save(beelden + u"/leeg%1.png"_s.arg(letter));
        venster->openBestand(pad);
        // Brings up the strip with bookmarks, so that the window is measured with that row in it
        // too.
        ClsBladwijzer bladwijzer;
        bladwijzer.persoonId = int(jan);
        NsEigenschappen::waarden.bladwijzers = {bladwijzer};
        venster->vensterVernieuwen();
        QCoreApplication::processEvents();
        EXPECT_EQ(venster->size(), QSize(1001, 700)) << letter;
        if (!beelden.isEmpty())
            venster->grab().save(beelden + u"/boom%1.png"_s.arg(letter));
        venster->sluitBestandMetVraag(false);
        // The window has to go before the next round, which builds one with other letters.
        venster.reset();
    }
}
