/*
 * Drives the dialog for the GEDCOM import, mostly on its own and at the end from the main window.
 * The fixture writes a small file and passes the dialog a set of callbacks, with which a test can
 * see or refuse what it asks of the main window. toon() queues the actions of the test and then
 * blocks in the modal loop, so these run while the dialog is open and the checks on Database
 * follow after it. Whether the dialog closes by itself hangs on the Shift key of the test world,
 * which the fixture holds down.
 */
#include "app/vensters/sFrmPersoon.h"
#include "gedcom/sDlgGedcomImport.h"
#include "hulp/testboom.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "services/nsKwistel.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QtTest>
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
class Gedcomvenster : public ::testing::Test
{
protected:
    Gedcomvenster() : gedcom(testmap() + u"familie.ged"_s)
    {
        // One person, with the name in capitals and a tag that is not in the standard.
        schrijf("0 HEAD\n1 SOUR TEST\n1 CHAR UTF-8\n0 @I1@ INDI\n1 NAME JAN /JANSEN/\n1 VREEMD x\n0 TRLR\n");
        testwereld().ingedrukt = Qt::ShiftModifier; // the dialog closes when the import is done
    }
    // Database is already null while the tree is being destroyed, and a test that left none open
    // is fine too.
    ~Gedcomvenster() override { delete std::exchange(Database, nullptr); }
    void schrijf(const QByteArray& inhoud)
    {
        QFile bestand(gedcom);
        EXPECT_TRUE(bestand.open(QIODevice::WriteOnly | QIODevice::Truncate));
        bestand.write(inhoud);
    }
    // Shows the dialog, fills in the names and does something; answers the modal result.
    int toon(const QString& stamboom, const std::function<void(TDlgGedcomImport&)>& doe)
    {
        QPointer<TDlgGedcomImport> venster = new TDlgGedcomImport(nullptr, deuren);
        // The references in the capture stay good, because the action runs within ShowModal,
        // before this function returns. The window itself is captured by value.
        QTimer::singleShot(0, venster, [&, venster] {
            control<QLineEdit>(*venster, "Import")->setText(gedcom);
            control<QLineEdit>(*venster, "Output")->setText(stamboom);
            doe(*venster);
        });
        return venster->ShowModal();
    }
    template <class T> static T* control(const QWidget& venster, const char* naam)
    {
        T* gevonden = venster.findChild<T*>(QLatin1String(naam));
        // EXPECT, since ASSERT can't be used in a function that returns a value.
        EXPECT_TRUE(gevonden) << naam;
        return gevonden;
    }
    static void klik(const QWidget& venster, const char* naam) { control<QAbstractButton>(venster, naam)->click(); }
    static void bewaarBeeld(QWidget& venster, const char* naam)
    {
        // Pictures are made only when the variable names a folder, so a normal run writes none.
        if (const QString map = qEnvironmentVariable("KWISTEL_BEELDEN"); !map.isEmpty())
            venster.grab().save(map + u'/' + QLatin1String(naam));
    }

    const QString gedcom;
    TDlgGedcomImport::Hoofdvenster deuren;
};
} // namespace

TEST_F(Gedcomvenster, MaaktEenNieuweStamboom)
{
    QStringList onthouden;
    deuren.onthoudStamboom = [&](const QString& pad) { onthouden << pad; };
    // Without Shift the dialog stays open after the import, so that its log and buttons can be
    // read.
    testwereld().ingedrukt = {};
    const int resultaat = toon(u"Nieuw"_s, [](TDlgGedcomImport& venster) {
        // No tree is open yet, so there is no current one to import into.
        EXPECT_FALSE(control<QCheckBox>(venster, "ChkHuidig")->isEnabled());
        bewaarBeeld(venster, "gedcom1.png");
        klik(venster, "ButImport");
        bewaarBeeld(venster, "gedcom2.png");
        const QString log = control<QPlainTextEdit>(venster, "MemoLog")->toPlainText();
        // The time is expected literally, so the test counts on a clock that stands still.
        EXPECT_TRUE(log.contains(u"12:00:00 -> Personen: 1"_s)) << log.toStdString();
        EXPECT_EQ(control<QLabel>(venster, "LblBar")->text(), "GEDCOM-import gereed");
        EXPECT_EQ(control<QPushButton>(venster, "butOK")->text(), "OK");
        klik(venster, "butOK");
    });
    EXPECT_EQ(resultaat, ClsVensterbasis::mrOk);
    ASSERT_TRUE(Database);
    EXPECT_EQ(Database->stamboompad, testmap() + u"Nieuw.kwsb"_s);
    // Told once, with the full path and not the name that was typed.
    EXPECT_EQ(onthouden, QStringList(Database->stamboompad));
    // JANSEN in the file becomes Jansen in the tree.
    EXPECT_EQ(Database->achternamen.leesTekst(Database->geefPersoon(1).achternaamGet()), "Jansen");
}

// A tree that can't be made leaves the dialog ready for another name.
TEST_F(Gedcomvenster, NaEenFoutKanEenAndereNaam)
{
    testwereld().ingedrukt = {};
    testwereld().ruimte = 0; // a full disk
    meldingscript().verwacht(u"ruimte"_s);
    toon(u"Vol"_s, [](TDlgGedcomImport& venster) {
        klik(venster, "ButImport");
        EXPECT_FALSE(Database);
        EXPECT_TRUE(control<QPlainTextEdit>(venster, "MemoLog")->toPlainText().contains(u"Fout bij maken stamboom"_s));
        // Takes the limit away, after which the same dialog has to succeed without being opened
        // again.
        testwereld().ruimte = -1;
        control<QLineEdit>(venster, "Output")->setText(u"Vrij"_s);
        klik(venster, "ButImport");
        klik(venster, "butOK");
    });
    ASSERT_TRUE(Database);
    EXPECT_EQ(Database->naam, "Vrij");
}

TEST_F(Gedcomvenster, WeigertNamenDieNietKunnen)
{
    const Testboom boom;
    const QString gedcommap = NsKwistelFolder::geefGedcomFolder();
    // Three refusals for three attempts below: a tree in the folder for GEDCOM files, a tree that
    // is open now, and a source that does not exist.
    meldingscript().verwacht(u"Stamboombestand mag niet opgeslagen worden in de map"_s);
    meldingscript().verwacht(u"is momenteel geopend en kan niet overschreven worden"_s);
    meldingscript().verwacht(u"bestaat niet"_s);
    toon({}, [&](TDlgGedcomImport& venster) {
        auto* uit = control<QLineEdit>(venster, "Output");
        const auto* knop = control<QPushButton>(venster, "ButImport");
        EXPECT_FALSE(knop->isEnabled());
        klik(venster, "ChkHuidig");
        EXPECT_EQ(knop->text(), "Import in huidige stamboom"); // a choice of long ago still holds
        klik(venster, "ChkHuidig");
        EXPECT_EQ(knop->text(), "Import");
        // This one is refused while the name is filled in, before any click; the other two come
        // from the import button.
        uit->setText(gedcommap + u"x.kwsb"_s);
        EXPECT_FALSE(knop->isEnabled());
        uit->setText(boom.pad);
        klik(venster, "ButImport");
        // The target is still the open tree, yet the message is about the source, so the source is
        // looked at first.
        control<QLineEdit>(venster, "Import")->setText(u"/weg.ged"_s);
        klik(venster, "ButImport");
        klik(venster, "butOK");
    });
    EXPECT_TRUE(Database);
}

// Also for a file in a folder above that of the trees, such as the home folder. Beside the file itself is no place.
TEST_F(Gedcomvenster, SteltEenStamboomVoor)
{
    const QString stambomen = NsKwistelFolder::geefStambomenFolder(), documenten = testwereld().documentenmap();
    ASSERT_TRUE(QDir().mkpath(stambomen));
    // From the documents folder the proposal is a tree of the same name in the folder for trees. A
    // file already in that folder gets none, and the proposal of the round before has to
    // disappear, which also disables the button.
    const std::pair<QString, QString> gevallen[] = {{documenten, stambomen + u"familie.kwsb"_s},
                                                    {stambomen, QString()}};
    toon({}, [&](TDlgGedcomImport& venster) {
        for (const auto& [map, voorstel] : gevallen) {
            const QString bestand = map + u"/familie.ged"_s;
            EXPECT_TRUE(QFile::copy(gedcom, bestand));
            // Queued before the click, which stays in the file dialog until that is closed.
            QTimer::singleShot(0, &venster, [&] {
                auto* kiezer = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
                ASSERT_TRUE(kiezer);
                kiezer->selectFile(bestand);
                // done() is protected in QFileDialog but public in QDialog, hence the cast.
                static_cast<QDialog*>(kiezer)->done(QDialog::Accepted);
            });
            klik(venster, "SpeedButton1");
            EXPECT_EQ(control<QLineEdit>(venster, "Output")->text(), voorstel);
            EXPECT_EQ(control<QPushButton>(venster, "ButImport")->isEnabled(), !voorstel.isEmpty());
        }
        klik(venster, "butOK");
    });
}

// What can't be read, and a tree that the user wants to go on with, change nothing.
TEST_F(Gedcomvenster, SluitEnVerwijdertNietsTeVroeg)
{
    const Testboom boom;
    const QString bestaand = testmap() + u"Bestaand.kwsb"_s;
    // The temporary is gone at the end of the statement, so the file exists but is not open.
    ASSERT_TRUE(ClsDatabase(bestaand).nieuweStamboom());
    const qint64 grootte = QFileInfo(bestaand).size();
    int gevraagd = 0;
    // Counts the request to close the open tree and refuses it, as if the user wants to go on with
    // it.
    deuren.sluitStamboom = [&] { return ++gevraagd, false; };
    meldingscript().verwacht(u"bestaat al. Overschrijven?"_s, 6);
    meldingscript().verwacht(u"bestaat al. Overschrijven?"_s, 6);
    toon(bestaand, [&](TDlgGedcomImport& venster) {
        klik(venster, "ButImport");
        EXPECT_EQ(gevraagd, 1);
        // Begins with the byte order mark FF FE 00 00, followed by the digit 0 in four bytes. The
        // literal is in two parts because \0 followed by a 0 would be read as one octal escape,
        // and the length is given because the text contains zeros.
        schrijf(QByteArray("\xFF\xFE\0\0"
                           "0\0\0\0",
                           8)); // UTF-32
        klik(venster, "ButImport");
        EXPECT_TRUE(control<QPlainTextEdit>(venster, "MemoLog")->toPlainText().contains(u"UTF32"_s));
        EXPECT_TRUE(control<QPushButton>(venster, "ButImport")->isEnabled());
        klik(venster, "butOK");
    });
    // Still 1: the unreadable file was turned down before anyone was asked to close the tree.
    EXPECT_EQ(gevraagd, 1);
    EXPECT_EQ(QFileInfo(bestaand).size(), grootte);
    EXPECT_TRUE(Database);
}

TEST_F(Gedcomvenster, ElkeUitwegStoptDeImport)
{
    Testboom boom;
    boom.persoon(u"Els"_s, u"Vos"_s);
    // The same three ways out are used twice: during the import they break it off, and after it
    // they close the dialog.
    const std::function<void(QDialog&)> uitwegen[] = {[](QDialog& v) { klik(v, "butOK"); },
                                                      [](QDialog& v) { QTest::keyClick(&v, Qt::Key_Escape); },
                                                      [](QDialog& v) { v.close(); }};
    QByteArray veel = "0 HEAD\n1 SOUR TEST\n1 CHAR UTF-8\n";
    // Enough people for the import to let events through before it is finished.
    for (int i = 0; i < 3000; ++i)
        veel += "0 @I" + QByteArray::number(i) + "@ INDI\n1 NAME Jan /Jansen/\n";
    schrijf(veel + "0 TRLR\n");
    testwereld().ingedrukt = {};
    for (const auto& uitweg : uitwegen) {
        meldingscript().verwacht(u"GEDCOM-import afbreken?"_s, 6);
        const int resultaat = toon({}, [&](TDlgGedcomImport& venster) {
            control<QCheckBox>(venster, "ChkHuidig")->setChecked(true);
            // Queued before the click, so it runs at the first moment that the import handles
            // events.
            QTimer::singleShot(0, &venster, [&] { // as soon as the import lets the window work
                EXPECT_EQ(control<QPushButton>(venster, "butOK")->text(), "Annuleer");
                uitweg(venster);
            });
            klik(venster, "ButImport");
            EXPECT_EQ(control<QPushButton>(venster, "butOK")->text(), "OK");
            uitweg(venster);
        });
        EXPECT_EQ(resultaat, ClsVensterbasis::mrOk) << "the main window must show what is open now";
        // Breaking off undoes everything read so far: only Els is left, also at the start of the
        // next round.
        EXPECT_EQ(boom.namen(), "Els Vos");
    }
    // The tick of the box is remembered for the next import.
    EXPECT_TRUE(NsProgrammaSettings::GEDCOMimport.InCurrenTree);
}

// Once everything is in the tree there is no way back, and nobody is asked.
TEST_F(Gedcomvenster, NaHetInlezenKomtErGeenVraagMeer)
{
    Testboom boom;
    int gezien = 0;
    toon({}, [&](TDlgGedcomImport& venster) {
        control<QCheckBox>(venster, "ChkHuidig")->setChecked(true);
        const auto* log = control<QPlainTextEdit>(venster, "MemoLog");
        QObject::connect(control<QProgressBar>(venster, "Bar"), &QProgressBar::valueChanged, &venster, [&](int stand) {
            // Waits for the moment when the log reports the end of the processing and the bar is
            // back at its start.
            if (stand > 0 || !log->toPlainText().contains(u"verwerken gereed"_s))
                return;
            ++gezien;
            venster.close(); // an unexpected question fails the test
        });
        klik(venster, "ButImport");
    });
    // The moment has to occur, otherwise the test would pass without having closed anything.
    EXPECT_EQ(gezien, 1);
    EXPECT_EQ(boom.namen(), "Jan Jansen");
}

TEST_F(Gedcomvenster, HoofdvensterToontDeNieuweStamboom)
{
    programmaSluit = programmaStart = false;
    auto hoofdvenster = std::make_unique<TFrmPersoon>();
    // The program reaches its main window through this global, so it is set before the window is
    // shown.
    FrmPersoon = hoofdvenster.get();
    hoofdvenster->show();
    // The dialog is found as a child of the main window. Nothing closes it here: Shift does that
    // after the import, and only then does trigger() return.
    QTimer::singleShot(0, hoofdvenster.get(), [&] {
        auto* venster = hoofdvenster->findChild<TDlgGedcomImport*>();
        ASSERT_TRUE(venster);
        control<QLineEdit>(*venster, "Import")->setText(gedcom);
        control<QLineEdit>(*venster, "Output")->setText(u"Nieuw"_s);
        klik(*venster, "ButImport");
    });
    hoofdvenster->actie("ActBestandGedcomImport")->trigger();
    ASSERT_TRUE(Database);
    EXPECT_TRUE(hoofdvenster->windowTitle().endsWith(u"Jan Jansen"_s));
    EXPECT_EQ(QString(NsProgrammaSettings::Main.Recent), Database->stamboompad);
    ASSERT_TRUE(huidigePersoon);
    EXPECT_EQ(huidigePersoon->persoonId, 1u);
    // Marked as unchanged, so that closing has nothing to ask. The tree is closed while the window
    // that shows it still exists.
    Database->zetGewijzigd(false);
    hoofdvenster->sluitBestandMetVraag(false);
}
