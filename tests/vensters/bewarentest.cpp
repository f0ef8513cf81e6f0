/*
 * Puts an open tree in trouble on purpose: files and folders vanish or are swapped, the disk
 * refuses, the process stops. The fixture makes two trees on disk, and a test opens one of them in
 * the real window, spoils something, and then saves, closes or reopens to count what is left. The
 * two disk classes take the place of the outside world for as long as they live, so their scope
 * decides when the trouble ends. Questions are scripted before the command that raises them, and
 * modal dialogs are worked by a timer queued beforehand.
 */
#include "database/clsPersonenLijst.h"
#include "database/nsEigenschappen.h"
#include "hulp/persoonvenster.h"
#include "platform/bestandssysteem.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "platform/vensters/veilig.h"
#include "services/meldingen.h"
#include "storage/nsDeelbestanden.h"
#include "toetsenbord.h"
#include <cerrno>
#include <fcntl.h>

// Ways to lose an evening's work. Each has to end with the tree saved, or still open with everything in it.

namespace
{
// Holds the window under test and the path of its tree. Nothing is open until start(), so a test
// can first prepare files, or leave the opening to a child process.
struct Werk : Persoonvenster {
    Werk()
    {
        // The order counts: `pad` keeps the last value, so start() opens Familie, while Ander
        // stays on disk as a second tree. Both hold one person, from which the counts in the tests
        // start.
        for (const QString& naam : {u"Ander"_s, u"Familie"_s}) {
            Testboom boom(naam);
            boom.persoon(u"Jan"_s, u"Berg"_s);
            EXPECT_TRUE(boom->bewaar());
            pad = boom.pad;
        }
    }
    void start() { Persoonvenster::start(pad); }
    // Types and stays in the field.
    void typ(const QString& veld, const QString& text)
    {
        Toetsenbord toetsen(venster.get());
        toetsen.naar(veld);
        // Ctrl+A selects what is there, so the text replaces the old value instead of being added
        // to it.
        toetsen(u"<Ctrl+A>"_s + text);
    }
    void doe(const char* opdracht) { venster->actie(opdracht)->trigger(); }
    void heropen()
    {
        // ASSERT leaves this helper, not the test that called it.
        ASSERT_TRUE(venster->sluitBestandMetVraag(true)); // an unexpected question fails the test
        venster->openBestand(pad);
        ASSERT_TRUE(Database);
    }
};

// The disk of the tree takes nothing any more; what lies in `elders` is on another.
class Alleenlezenschijf : public Testwereld
{
public:
    // Takes over the state of the current test world before it is put in its place, so that
    // settings made earlier still hold.
    explicit Alleenlezenschijf(const QString& elders) : elders(elders.toUtf8())
    {
        static_cast<Testwereld&>(*this) = testwereld();
        wissel = std::make_unique<Buitenwereldwissel>(*this);
    }
    int openBestand(const QByteArray& pad, int vlaggen, int rechten) override
    {
        // O_RDONLY is zero on the usual platforms and can't be tested as a bit, hence the mask.
        // O_WRONLY | O_CREAT gives O_WRONLY and is refused outside `elders`; reading is let
        // through everywhere.
        return (vlaggen & O_ACCMODE) == O_RDONLY || mag(pad) ? Buitenwereld::openBestand(pad, vlaggen, rechten) : -1;
    }
    int hernoem(const QByteArray& oud, const QByteArray& nieuw, bool vervang) override
    {
        // Only the target is checked: a file may be renamed into `elders`, but nothing can be
        // renamed to a place outside it.
        return mag(nieuw) ? Buitenwereld::hernoem(oud, nieuw, vervang) : -1;
    }
    int verwijder(const QByteArray& pad) override { return mag(pad) ? Buitenwereld::verwijder(pad) : -1; }
    int maakMap(const QByteArray& pad) override { return mag(pad) ? Buitenwereld::maakMap(pad) : -1; }
    int zetRechten(const QByteArray& pad, unsigned rechten) override
    {
        return mag(pad) ? Buitenwereld::zetRechten(pad, rechten) : -1;
    }

private:
    // Sets the error for the caller even when the answer is yes; errno has no meaning after a call
    // that succeeds. The test is on the prefix: with `.../elders/`, the path
    // `.../elders/Familie.kwsb` passes and `.../Familie.kwsb` does not.
    bool mag(const QByteArray& pad) const
    {
        errno = EROFS;
        return pad.startsWith(elders);
    }
    const QByteArray elders;
    // Declared last, so destroyed first: the switch ends while `elders` still exists.
    std::unique_ptr<Buitenwereldwissel> wissel;
};

// One file has a bad spot.
class Onleesbaar : public Testwereld
{
public:
    // The path is compared as a whole, so it has to be spelled just as the program passes it on.
    // Opening fails for reading as well as for writing.
    explicit Onleesbaar(const QString& pad) : slecht(pad.toUtf8())
    {
        static_cast<Testwereld&>(*this) = testwereld();
        wissel = std::make_unique<Buitenwereldwissel>(*this);
    }
    int openBestand(const QByteArray& pad, int vlaggen, int rechten) override
    {
        // Set before the real open, so that a failure there can still leave its own code.
        errno = EIO;
        return pad == slecht ? -1 : Buitenwereld::openBestand(pad, vlaggen, rechten);
    }

private:
    const QByteArray slecht;
    std::unique_ptr<Buitenwereldwissel> wissel;
};
} // namespace

TEST_F(Werk, ADeletedWorkFolderCostsNothing)
{
    start();
    Database->voegPersoonToe(ClsPersoon());
    // The field is not left, so saving has to pick up this text as well as the added person.
    typ(u"_BIRTPLAC"_s, u"Gouda"_s);
    EXPECT_TRUE(QDir(Database->werkmap).removeRecursively());
    doe("ActBestandSave");
    heropen();
    // Jan from the fixture and the one added here.
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 2);
    EXPECT_EQ(tekst("_BIRTPLAC"), u"Gouda"_s);
}

// Closing takes the work folder away: without a question that would be the end of the tree.
TEST_F(Werk, ADeletedTreeFileIsSavedAgain)
{
    start();
    QFile::remove(pad);
    meldingscript().verwacht(u"De stamboom daar opnieuw opslaan?"_s, 6);
    heropen();
    EXPECT_EQ(tekst("_SURN"), u"Berg"_s);

    // Now there is a file in the place of the tree, but not the one that was opened. That brings a
    // second question.
    QFile::resize(pad, 5000);
    meldingscript().verwacht(u"De stamboom daar opnieuw opslaan?"_s, 6);
    meldingscript().verwacht(u"intussen gewijzigd of vervangen"_s, 7); // it may be one that is still arriving
    heropen();
    EXPECT_EQ(tekst("_SURN"), u"Berg"_s);

    // Renamed: the user has to know that his work is not in that file.
    QFile::rename(pad, testmap() + u"Hernoemd.kwsb"_s);
    Database->voegPersoonToe(ClsPersoon());
    // voegPersoonToe goes past the window, so the window is brought up to date before the command:
    // trigger() does nothing on a disabled action.
    venster->menuStatusBijwerken();
    meldingscript().verwacht(u"opnieuw opgeslagen in:\r\n"_s + pad);
    doe("ActBestandSave");
    heropen();
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 2);
}

// Another computer's version came into the synchronised folder.
TEST_F(Werk, AChangedTreeFileIsReplacedOnlyWhenTheUserSaysSo)
{
    // Read before anything is saved, so this is the version with one person. The save further on
    // makes the file differ from it, and putting it back then counts as a change from outside.
    const QByteArray vanAnder = Bestandssysteem::inhoudVanBestand(pad);
    start();
    // Adds a person at every call, so that there is something to save and the count tells
    // afterwards whose version is open.
    const auto bewaar = [&](int antwoord) {
        Database->voegPersoonToe(ClsPersoon());
        venster->menuStatusBijwerken();
        meldingscript().verwacht(u"intussen gewijzigd of vervangen"_s, antwoord);
        doe("ActBestandSave");
    };
    Database->voegPersoonToe(ClsPersoon());
    venster->menuStatusBijwerken();
    doe("ActBestandSave"); // nobody was here
    Bestandssysteem::vervangBestand(pad, vanAnder);
    // Cancel must spare both sides: the open tree stays unsaved and the other version keeps its
    // bytes.
    bewaar(IMeldingen::knopAnnuleer);
    EXPECT_TRUE(Database->isGewijzigd());
    EXPECT_TRUE(Bestandssysteem::inhoudVanBestand(pad) == vanAnder);

    // Queued before the command, because the dialog holds up the test in its own event loop. The
    // timer goes off inside that loop and presses the button.
    QTimer::singleShot(0, [] {
        auto* dialoog = QApplication::activeModalWidget();
        dialoog->findChild<QLineEdit*>(u"edtStamboom"_s)->setText(testmap() + u"Mijn versie.kwsb"_s);
        dialoog->findChild<QPushButton*>(u"Button1"_s)->click();
    });
    bewaar(IMeldingen::knopJa);
    ASSERT_TRUE(Database);
    EXPECT_EQ(Database->stamboompad, testmap() + u"Mijn versie.kwsb"_s);
    // One from the fixture, one saved before the change, and one for each of the two calls of
    // `bewaar`: 1 + 1 + 2 = 4.
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 4);
    EXPECT_FALSE(Database->isGewijzigd());
    EXPECT_TRUE(Bestandssysteem::inhoudVanBestand(pad) == vanAnder);

    // The open tree is Mijn versie by now, so that is the file to be replaced this time.
    Bestandssysteem::vervangBestand(Database->stamboompad, vanAnder);
    bewaar(IMeldingen::knopNee);
    EXPECT_FALSE(Database->isGewijzigd());
    heropen();
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 1); // of `pad`
}

TEST_F(Werk, ADiskThatTakesNothingLeavesSaveAs)
{
    start();
    Database->voegPersoonToe(ClsPersoon());
    // The slash at the end serves twice: names are pasted straight behind it, and as a prefix it
    // leaves out a folder whose name merely starts with `elders`.
    const QString elders = testmap() + u"elders/"_s;
    QDir().mkpath(elders);
    const Alleenlezenschijf schijf(elders);
    meldingscript().verwacht(u"de schijf is alleen-lezen"_s);
    venster->menuStatusBijwerken();
    doe("ActBestandSave");
    EXPECT_TRUE(Database->isGewijzigd());
    // Given without an extension; the path that comes out has .kwsb added.
    venster->bewaarAls(elders + u"Familie"_s);
    ASSERT_TRUE(Database);
    EXPECT_EQ(Database->stamboompad, elders + u"Familie.kwsb"_s);
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 2);
    // Hidden files are counted too, so a temporary file left behind by the failed save or by the
    // good one shows up here.
    EXPECT_EQ(QDir(elders).entryList({u"*_ini*"_s, u"*_tmp"_s}, QDir::Files | QDir::Hidden), QStringList());
}

// What is open can still be read, and goes to another disk.
TEST_F(Werk, ADiskThatIsGoneLeavesSaveAs)
{
    start();
    Database->voegPersoonToe(ClsPersoon());
    const QString elders = testmap() + u"elders/"_s;
    QDir().mkpath(elders);
    EXPECT_TRUE(QDir(Database->werkmap).removeRecursively());
    QFile::remove(pad);
    const Alleenlezenschijf schijf(elders);
    // The second time the copy already exists and has to be replaced. Database->bewaarAls writes a
    // copy; the later call on the window also moves the open tree to the new path.
    for (int keer = 0; keer < 2; ++keer) // the open tree stays whole
        EXPECT_TRUE(Database->bewaarAls(elders + u"Kopie.kwsb"_s));
    QDir().mkpath(elders + u"Kopie.kwsb_map"_s);
    EXPECT_TRUE(Database->bewaarAls(elders + u"Kopie.kwsb"_s));
    // rmdir succeeds only on an empty folder that exists, so this proves both that the folder was
    // kept and that nothing was left in it.
    EXPECT_TRUE(QDir().rmdir(elders + u"Kopie.kwsb_map"_s)); // somebody's own folder is still there
    venster->bewaarAls(elders + u"Familie"_s);
    ASSERT_TRUE(Database);
    EXPECT_EQ(Database->stamboompad, elders + u"Familie.kwsb"_s);
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 2);
    EXPECT_EQ(tekst("_SURN"), u"Berg"_s);
    EXPECT_EQ(QDir(elders).entryList({u"*_*"_s}, QDir::Files).size(), 0);
    EXPECT_EQ(QDir(elders).entryList(QDir::Dirs | QDir::NoDotAndDotDot).size(), 1); // its work folder
}

TEST_F(Werk, ATextThatCannotBeStoredStaysInItsField)
{
    start();
    typ(u"_BIRTPLAC"_s, u"Gouda"_s);
    // Stores Gouda first, so that falling back to the stored value would show as Gouda in place of
    // Delft.
    venster->veldVastleggen();
    typ(u"_BIRTPLAC"_s, u"Delft"_s);
    {
        // The test counts on no path of its own starting with /elders, so each write is refused
        // until the end of the block.
        const Alleenlezenschijf schijf(u"/elders"_s);
        meldingscript().verwacht(u"Plaats"_s);
        venster->veldVastleggen();
        EXPECT_EQ(tekst("_BIRTPLAC"), u"Delft"_s);
        EXPECT_TRUE(venster->isGewijzigd());
    }
    // The disk works again here, and the text still in the field has to go along with the save.
    doe("ActBestandSave");
    heropen();
    EXPECT_EQ(tekst("_BIRTPLAC"), u"Delft"_s);
}

TEST_F(Werk, ANewPersonWhoCannotBeStoredStaysInTheDialog)
{
    start();
    zetFoutmelder(toonFout);
    // Takes the reporter away again on every way out, so that the next test does not inherit it.
    const auto terug = qScopeGuard([] { zetFoutmelder({}); });
    QTimer::singleShot(0, [&] {
        auto* dialoog = QApplication::activeModalWidget();
        auto* ok = dialoog->findChild<QPushButton*>(u"ButOk"_s);
        dialoog->findChild<QRadioButton*>(u"RadVrouw"_s)->setChecked(true);
        dialoog->findChild<QLineEdit*>(u"EdtAchternaam"_s)->setText(u"Vos"_s);
        {
            // An open stream on the file with surnames makes the first click fail. It closes with
            // the block, after which the same button in the same dialog succeeds: one person
            // before, two after.
            const Bestandsstroom anderProgramma(Database->achternamen.bestandspad, Bestandsstroom::lezen);
            meldingscript().verwacht(u"Achternaam"_s);
            ok->click();
        }
        EXPECT_EQ(Database->personenlijst.aantalPersonen(), 1);
        ok->click();
    });
    doe("ActPersoonNieuw");
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 2);
    EXPECT_EQ(tekst("_SURN"), u"Vos"_s);
}

// The tree before it is closed by then. Half a tree is no tree, and the window goes on.
TEST_F(Werk, WhatCannotBeOpenedLeavesNoTree)
{
    // A copy with the extension .kwb, which opening wants to rename to .kwsb.
    const QString oud = testmap() + u"Oud.kwb"_s, ander = testmap() + u"Ander.kwsb"_s;
    QFile::copy(pad, oud);
    start();
    {
        // Reading still works on this disk, so it is the renaming that fails. The old file has to
        // survive that.
        const Alleenlezenschijf schijf(u"/elders"_s);
        meldingscript().verwacht(u"Oud.kwb niet hernoemen in Oud.kwsb"_s);
        venster->openBestand(oud);
        EXPECT_FALSE(Database);
    }
    EXPECT_TRUE(QFile::exists(oud));
    {
        const Onleesbaar schijf(ander);
        EXPECT_THROW(venster->openBestand(ander), Exception);
        EXPECT_FALSE(Database);
    }
    // After both failures the window must be in the state of no open tree, not locked halfway, and
    // the same file must open once it can be read.
    EXPECT_EQ(venster->windowTitle(), u"[Kwistel] Geen stamboom open"_s);
    EXPECT_TRUE(venster->isEnabled());
    venster->openBestand(ander);
    EXPECT_TRUE(Database);
}

TEST_F(Werk, CancelAtEveryQuestionLeavesEverything)
{
    start();
    Database->voegPersoonToe(ClsPersoon());
    // After a cancelled command the same tree is open, still changed, and the program is not on
    // its way out. The empty script proves that the question was really asked.
    const auto annuleer = [&](const char* vraag, int antwoord, const std::function<void()>& opdracht) {
        meldingscript().verwacht(QString::fromUtf8(vraag), antwoord);
        opdracht();
        ASSERT_TRUE(Database) << vraag;
        EXPECT_EQ(Database->stamboompad, pad);
        EXPECT_TRUE(meldingscript().isLeeg());
        EXPECT_TRUE(Database->isGewijzigd());
        EXPECT_FALSE(programmaSluit);
    };
    const char* const opslaan = "Wijzigingen opslaan?";
    annuleer(opslaan, 2, [&] { venster->openBestand(testmap() + u"Ander.kwsb"_s); });
    annuleer(opslaan, 2, [&] { doe("menuBestandSluiten"); });
    annuleer(opslaan, 2, [&] { doe("ActBestandAfsluiten"); });
    annuleer(opslaan, 2, [&] { // the new tree is made, but nobody is asked for its first person
        QTimer::singleShot(0, [&] {
            auto* dialoog = QApplication::activeModalWidget();
            dialoog->findChild<QLineEdit*>(u"edtStamboom"_s)->setText(testmap() + u"Nieuw"_s);
            dialoog->findChild<QPushButton*>(u"Button1"_s)->click();
        });
        doe("ActBestandNieuw");
    });
    // Room for 1048576 is little enough to make bewaarAls ask first.
    testwereld().ruimte = 1024 * 1024;
    annuleer("Het bestand toch bewaren?", 7, [&] { venster->bewaarAls(testmap() + u"Kopie"_s); });
    EXPECT_FALSE(QFile::exists(testmap() + u"Kopie.kwsb"_s));
}

// The first person belongs in the new tree, however its folder is spelled.
TEST_F(Werk, ANewTreeBehindALinkAsksForItsFirstPerson)
{
    start();
    QFile::link(testmap(), testmap() + u"omweg"_s);
    // Two dialogs follow each other, so a repeating timer looks at which one is in front. The
    // first is known by its path field, the second by its cancel button; a tick without a dialog
    // does nothing.
    QTimer beurt;
    bool gevraagd = false;
    QObject::connect(&beurt, &QTimer::timeout, [&] {
        auto* dialoog = QApplication::activeModalWidget();
        if (!dialoog)
            return;
        if (auto* veld = dialoog->findChild<QLineEdit*>(u"edtStamboom"_s)) {
            veld->setText(testmap() + u"omweg/Nieuw 1.2"_s);
            dialoog->findChild<QPushButton*>(u"Button1"_s)->click();
        } else if (auto* knop = dialoog->findChild<QPushButton*>(u"ButAnnuleer"_s)) {
            gevraagd = true;
            knop->click();
        }
    });
    beurt.start(5);
    doe("ActBestandNieuw");
    EXPECT_TRUE(gevraagd);
    EXPECT_TRUE(QFile::exists(testmap() + u"Nieuw 1.2.kwsb"_s)); // what follows the dot is no extension
}

TEST_F(Werk, ATreeOfAnotherSessionIsLeftAloneBehindALink)
{
    start();
    // A second database object in the same process plays the other session. The link has another
    // folder and another name, so only the file it leads to can give it away.
    ClsDatabase ander(testmap() + u"Ander.kwsb"_s);
    EXPECT_TRUE(ander.openStamboombestand());
    QDir().mkpath(testmap() + u"links"_s);
    QFile::link(ander.stamboompad, testmap() + u"links/Link.kwsb"_s);
    // The same pointer afterwards means that the own tree was not closed and opened again.
    ClsDatabase* const eigen = Database;
    meldingscript().verwacht(u"is al in een andere Kwistel-sessie geopend"_s);
    venster->openBestand(testmap() + u"links/Link.kwsb"_s);
    EXPECT_EQ(Database, eigen);
}

// No window, no question, no time: the system stops the program while somebody is typing.
TEST_F(Werk, TheEndOfTheSessionKeepsWhatWasJustTyped)
{
    // The block runs in a child process, which breekAf ends with code 0. Its memory is lost, so
    // what start() finds afterwards in this process can only have come from disk.
    EXPECT_EXIT(
        {
            start();
            doe("ActPersoonReferentieSet");
            typ(u"_BIRTPLAC"_s, u"Gouda"_s);
            venster->breekAf();
        },
        testing::ExitedWithCode(0), "");
    start();
    EXPECT_EQ(tekst("_BIRTPLAC"), u"Gouda"_s);
    EXPECT_EQ(NsEigenschappen::waarden.Reference, 1);
    // What was typed was kept, but as unsaved work: the user still decides whether it goes into
    // the tree.
    EXPECT_TRUE(Database->isGewijzigd());
}

// The number of the last person is given out again: a newcomer is not who was counted from.
TEST_F(Werk, ADeletedReferencePersonStaysGoneAfterACrash)
{
    EXPECT_EXIT(
        {
            start();
            doe("ActPersoonReferentieSet");
            meldingscript().verwacht(u"uit uw bestand wilt verwijderen"_s, 6);
            doe("ActPersoonVerwijder");
            Database->voegPersoonToe(ClsPersoon());
            venster->breekAf();
        },
        testing::ExitedWithCode(0), "");
    start();
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 1);
    // Had the reference stayed at 1, it would now point to the newcomer, who got the number of the
    // deleted Jan.
    EXPECT_EQ(NsEigenschappen::waarden.Reference, 0);
}
