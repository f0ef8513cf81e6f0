/*
 * Tests the preferences dialog, whose work has two halves: instellingenNaarScherm fills the
 * controls from the global preferences and schermNaarInstellingen stores them again. Some tests
 * call these directly on a dialog that is never shown; others run it modally through toon(), which
 * plays a user step by step. To compare whole states, voorkeuren() writes the preferences to a
 * file and returns its bytes. Messages must be announced to meldingscript() before the step that
 * brings them up, while held keys and opened links go through testwereld().
 */
#include "hulp/proefbestanden.h"
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "platform/tColor.h"
#include "platform/uitzondering.h"
#include "services/nsKwistel.h"
#include "services/vensters/nsStyle.h"
#include "settings/instellingentoepasser.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/sDlgInstellingen.h"
#include <QTest>
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
// The preferences as the profile would hold them now.
QByteArray voorkeuren()
{
    // Going by way of a file makes the tests compare what would really be stored, including the
    // way values are turned into text.
    const QString pad = testmap() + u"nu.ini"_s;
    NsInstellingen::schrijfVoorkeuren(pad);
    return leesProefbytes(pad);
}

class DlgInstellingen : public ::testing::Test
{
protected:
    // As a member, dlg has already been built when this body runs. The body applies the look and
    // fills the controls, so each test starts with a filled dialog.
    DlgInstellingen()
    {
        NsStyle::pasUiterlijkToe();
        dlg.instellingenNaarScherm();
    }
    // Done here rather than in the test that sets it, so that it also happens when an ASSERT ends
    // that test early.
    ~DlgInstellingen() override { onlineSchakelaar = false; }

    QCheckBox* vak(const char* naam) { return zoek<QCheckBox>(naam); }
    QLineEdit* veld(const char* naam) { return zoek<QLineEdit>(naam); }
    // Looks a control up by object name and type. A name that isn't found, or belongs to another
    // type, fails the test with that name in the message.
    template <typename T = QWidget> T* zoek(const char* naam)
    {
        T* control = dlg.findChild<T*>(QLatin1String(naam));
        EXPECT_TRUE(control) << naam;
        return control;
    }
    // Shows the dialog and carries out the actions one by one, each once it waits for the user again.
    template <typename... Actie> int toon(Actie... actie)
    {
        const std::vector<std::function<void()>> acties = {actie...};
        size_t volgende = 0;
        QTimer gebruiker;
        // Every 10 ms this looks whether the dialog is on top. As long as a message or another
        // modal window is open it does nothing, so the next action waits until that has gone.
        // Making the dialog active takes a tick of its own, and the action follows on a later one.
        // The counter goes up before the action runs, so a tick that arrives during an action
        // can't start it twice.
        QObject::connect(&gebruiker, &QTimer::timeout, &dlg, [&] {
            if (QApplication::activeModalWidget() != &dlg)
                return;
            if (QApplication::activeWindow() != &dlg)
                QApplication::setActiveWindow(&dlg);
            else if (volgende < acties.size())
                acties[volgende++]();
        });
        gebruiker.start(10);
        // Returns only when one of the actions has closed the dialog, so the last one has to do
        // that. Its modal result tells how it was closed.
        return dlg.ShowModal();
    }
    // Sends only the press, straight to the control. The text is what a field sees as the typed
    // character; keys such as Escape go without.
    void toets(QWidget* control, int toets, const QString& tekst = {})
    {
        QKeyEvent druk(QEvent::KeyPress, toets, Qt::NoModifier, tekst);
        QCoreApplication::sendEvent(control, &druk);
    }

    TDlgInstellingen dlg;
};
} // namespace

TEST_F(DlgInstellingen, EveryPreferenceSurvivesShowingAndStoring)
{
    onlineSchakelaar = true; // three more keys
    // Every flag the other way round and every number one up, but for the choices of which one holds, and the folders.
    const QStringList keuzen = {u"Numbering"_s, u"PublishNothing"_s,   u"PublishName="_s, u"PublishText="_s,
                                u"Report="_s,   u"ReportAndPlugin="_s, u"BackupFolder="_s};
    // The preferences are changed as text, so a new key takes part by itself, without a list of
    // fields here.
    QStringList regels = QString::fromUtf8(voorkeuren()).split(u"\r\n"_s);
    for (QString& regel : regels) {
        // A name with "=" stands for one key, a name without it for every key that begins so.
        if (std::any_of(keuzen.begin(), keuzen.end(), [&](const QString& begin) { return regel.startsWith(begin); }))
            continue;
        // Only the last character is replaced: "=0" becomes "=1", "=7" becomes "=8" and "=10"
        // becomes "=18". Lines with another ending stay as they are.
        if (regel.endsWith(u"=0"))
            regel.back() = u'1';
        else if (regel.endsWith(u"=1"))
            regel.back() = u'0';
        else if (regel.endsWith(u'7') || regel.endsWith(u"=10"))
            regel.back() = u'8';
        else if (regel.endsWith(u'='))
            regel += u"Łódź 'x' \"y\" <z>"_s + QString(60, u'n'); // longer than the fields let a user type
    }
    QFile profiel(testmap() + u"p.ini"_s);
    ASSERT_TRUE(profiel.open(QIODevice::WriteOnly));
    profiel.write(regels.join(u"\r\n"_s).toUtf8());
    profiel.close();
    NsInstellingen::leesVoorkeuren(testmap() + u"p.ini"_s);
    // The starting point is taken after reading, so whatever reading itself does to a value is in
    // both sides of the comparison.
    const QByteArray voor = voorkeuren();
    // Guards against comparing two nearly empty files, which would be equal without proving
    // anything.
    ASSERT_GT(voor.size(), 4000);

    dlg.instellingenNaarScherm();
    toon([&] { zoek<QPushButton>("ButOK")->click(); });
    // Spoils two values on purpose. If the preferences are equal afterwards, these have come from
    // the controls and were not just left alone.
    PreferencesMain.FontSize = 0;
    PreferencesUser.Name = QString();
    dlg.schermNaarInstellingen();
    EXPECT_EQ(QString::fromUtf8(voorkeuren()), QString::fromUtf8(voor));
}

TEST_F(DlgInstellingen, WhatIsCancelledChangesNothing)
{
    const QByteArray voor = voorkeuren();
    // Every box is switched, every field overwritten and the standard values asked for, after
    // which Escape closes the dialog with result 2.
    EXPECT_EQ(toon([&] {
                  for (auto* vak : dlg.findChildren<QCheckBox*>())
                      vak->toggle();
                  for (auto* veld : dlg.findChildren<QLineEdit*>())
                      veld->setText(u"3"_s);
                  zoek<QPushButton>("ButStandaard")->click();
                  toets(veld("edtNaam"), Qt::Key_Escape);
              }),
              2);
    EXPECT_EQ(voorkeuren(), voor);
    // Filling the screen again must wipe out all that was left in the controls by the cancelled
    // round, or storing would still bring it in.
    dlg.instellingenNaarScherm();
    dlg.schermNaarInstellingen();
    EXPECT_EQ(voorkeuren(), voor);
}

TEST_F(DlgInstellingen, NothingIsClippedFromTheSmallestToTheLargestFont)
{
    for (const int grootte : {8, 10, 12, 15}) {
        PreferencesMain.FontSize = grootte;
        NsStyle::pasUiterlijkToe();
        // A dialog of its own for each size, since the one of the fixture was built before this
        // font was set.
        TDlgInstellingen groot;
        for (int pagina = 0; pagina < 16; ++pagina) {
            PreferencesMain.Tab = pagina;
            groot.instellingenNaarScherm();
            groot.show();
            // The size right after showing is compared with the one after the layout has had its
            // events. A page that needs more room than was reckoned with would make the window
            // grow in between.
            const QSize maat = groot.size();
            QCoreApplication::processEvents();
            EXPECT_EQ(groot.size(), maat) << "the window grew on page " << pagina;
            if (qEnvironmentVariableIsSet("KWISTEL_BEELDEN")) // a folder, to look at the pages
                groot.grab().save(u"%1/instellingen-%2-%3.png"_s.arg(qEnvironmentVariable("KWISTEL_BEELDEN"))
                                      .arg(grootte)
                                      .arg(pagina));
            const QWidget* blad = groot.findChild<QStackedWidget*>()->currentWidget();
            for (const auto* control : groot.findChildren<QWidget*>()) {
                // Only labels and buttons are measured, as their minimum size hint follows from
                // their text. Less than that means text is cut off.
                const bool tekst =
                    qobject_cast<const QLabel*>(control) || qobject_cast<const QAbstractButton*>(control);
                if (!tekst || !control->isVisible() || !qobject_cast<const QWidget*>(control->parent()))
                    continue;
                EXPECT_GE(control->width(), control->minimumSizeHint().width())
                    << control->objectName().toStdString() << " at " << grootte;
                EXPECT_GE(control->height(), control->minimumSizeHint().height())
                    << control->objectName().toStdString() << " at " << grootte;
                // What stands on the page must also lie wholly within it; controls outside the
                // page, such as the OK button, are only measured.
                if (blad->isAncestorOf(control)) {
                    EXPECT_TRUE(blad->rect().contains(QRect(control->mapTo(blad, QPoint()), control->size())))
                        << control->objectName().toStdString() << " at " << grootte;
                }
            }
            groot.hide();
        }
    }
}

TEST_F(DlgInstellingen, ShiftSwitchesAWholeGroup)
{
    testwereld().ingedrukt = Qt::ShiftModifier;
    // With Shift held, the other boxes of the group take over the new state of the one that is
    // switched.
    vak("ChkKAdres")->toggle();
    int aan = 0;
    // The box that was switched is itself among the 25.
    for (const auto* ander : zoek("TabOverzichtTekst")->findChildren<QCheckBox*>())
        aan += ander->isChecked();
    EXPECT_EQ(aan, 25); // the names of day and month and the pedigree stay off
    // Controls that depend on a box of the group must follow too, and not only those of the box
    // that was clicked.
    EXPECT_TRUE(vak("ChkFotoSingle")->isEnabled());
    EXPECT_TRUE(veld("edtOvlTekst")->isEnabled());

    vak("ChkGedcomMateriaal")->toggle();
    EXPECT_FALSE(vak("ChkGedcomFeitOverig")->isChecked());
    EXPECT_FALSE(vak("ChkGedcomBeveiligdeTekstZonderMarkering")->isChecked());
    EXPECT_FALSE(vak("_PREFGEDCPHOTCOPY")->isEnabled());
    EXPECT_FALSE(vak("ChkGedcom551")->isChecked());

    // The group ends at the lists: the box for the tab next to it keeps its state.
    vak("ChkAanduidingFeitenLijst")->toggle();
    EXPECT_FALSE(vak("ChkAanduidingNotitieLijst")->isChecked());
    EXPECT_TRUE(vak("ChkAanduidingNotitieTab")->isChecked());

    vak("ChkVisPersonenlijst")->toggle(); // the main window's boxes and those of the online services
    EXPECT_TRUE(vak("ChkAutoTab")->isChecked());
    EXPECT_TRUE(vak("ChkVusko")->isChecked());
    EXPECT_TRUE(vak("ChkVisBronnenlijst")->isChecked());
    // The groups are not each other's mirror image: the box before this one also switched the
    // online services, but this one leaves the main window's boxes alone.
    vak("ChkHint")->toggle();
    EXPECT_FALSE(vak("ChkVusko")->isChecked());
    EXPECT_TRUE(vak("ChkVisBronnenlijst")->isChecked());

    // Without Shift a single box changes. The controls form a chain: this box frees ChkVusko, but
    // CmbMatchtype waits until ChkVusko itself is ticked.
    testwereld().ingedrukt = {};
    vak("ChkTabOnlineInformatie")->toggle();
    EXPECT_TRUE(vak("ChkVusko")->isEnabled());
    EXPECT_FALSE(zoek("CmbMatchtype")->isEnabled());
    vak("ChkVusko")->toggle();
    EXPECT_TRUE(zoek("CmbMatchtype")->isEnabled());
}

TEST_F(DlgInstellingen, NumbersAreBroughtIntoTheirLimits)
{
    const struct {
        const char *veld, *tekst;
        // A reference, so that the check reads the preference as it is after storing and not the
        // value it had when the table was made.
        Instellingen::Getal& instelling;
        int verwacht;
    } gevallen[] = {
        {"KGeslachten", "0", PreferencesReport.GenerationAmount, 1},
        {"KGeslachten", "99", PreferencesReport.GenerationAmount, 99},
        {"EdtGrafischNageslacht", "1", PreferencesReportGraphic.DescendantGenerations, 2},
        {"EdtFotoBreedte", "0", PreferencesReportText.ImageWidth, 10},
        {"edtOvlLeeftijd", "-5", PreferencesReportText.CheckDeathAge, 0},
        {"EdtCopyMax", "0", PreferencesBackup.BackupMaximum, 1},
        {"edtPrivacyGeboorte", "0", PreferencesPrivacy.YearsAfterBirth, 0},
        {"GeboorteNa", "", PreferencesScreenCalendar.BornAfter, 0},
    };
    for (const auto& geval : gevallen) {
        dlg.instellingenNaarScherm();
        // setText goes round the check on typed keys, so even "-5" gets into the field and storing
        // has to deal with it.
        veld(geval.veld)->setText(QLatin1String(geval.tekst));
        dlg.schermNaarInstellingen();
        EXPECT_EQ(geval.instelling, geval.verwacht) << geval.veld << " " << geval.tekst;
    }

    auto* lettergrootte = zoek<QComboBox>("CmbFontSize");
    // Emptied, the font size falls back to 10 and the template path to the standard file.
    lettergrootte->setEditText({});
    veld("edtSjabloonPersoon")->clear();
    dlg.schermNaarInstellingen();
    EXPECT_EQ(PreferencesReport.FontSize, 10);
    EXPECT_TRUE(PreferencesReportPath.TextTreeRoot.tekst().endsWith(u"Kwistel-rapporten/Persoonskaart.ksj"));

    // A date whose text can't be read back stays as it is; a new text is read.
    PreferencesScreenCalendar.BornAfter = int(0x14F30ED8u);
    dlg.instellingenNaarScherm();
    dlg.schermNaarInstellingen();
    EXPECT_EQ(PreferencesScreenCalendar.BornAfter, int(0x14F30ED8u));
    veld("GeboorteNa")->selectAll();
    // Put in over the selection as typing would do. In Qt this leaves the field marked as
    // modified, whereas setText clears that mark.
    veld("GeboorteNa")->insert(u"15 maart 1900"_s);
    dlg.schermNaarInstellingen();
    // The year is shifted by 1, the month by 16 and the day by 20 bits, together 0xF30ED8. The
    // value before was this same day with 0x14000000 on top, so the two outcomes show whether the
    // text was read again.
    EXPECT_EQ(PreferencesScreenCalendar.BornAfter, 1900 << 1 | 3 << 16 | 15 << 20);

    // The page of the field has to be in front, as a field that isn't visible can't get the focus.
    PreferencesMain.Tab = TDlgInstellingen::TabSchermKalender;
    const int resultaat = toon(
        [&] {
            veld("GeboorteNa")->setFocus();
            veld("GeboorteNa")->selectAll();
            veld("GeboorteNa")->insert(u"12-5-65"_s);
            meldingscript().verwacht(u"'12-5-65' is geen geldige datum"_s);
            // A mouse click instead of click(), since only that can move the focus to the button.
            // The next step checks that it has come back to the field.
            QTest::mouseClick(zoek<QPushButton>("ButOK"), Qt::LeftButton);
        },
        [&] {
            // The dialog has stayed open with the wrong text still there to be corrected. Only the
            // result set below ends it.
            EXPECT_TRUE(dlg.isVisible() && veld("GeboorteNa")->hasFocus());
            EXPECT_EQ(veld("GeboorteNa")->text(), u"12-5-65");
            dlg.zetModaalResultaat(ClsVensterbasis::mrAnnuleer);
        });
    EXPECT_EQ(resultaat, ClsVensterbasis::mrAnnuleer);
}

TEST_F(DlgInstellingen, NumericFieldsTakeOnlyDigits)
{
    PreferencesMain.Tab = TDlgInstellingen::TabVeiligheidskopie;
    auto* aantal = veld("EdtCopyMax");
    const int resultaat = toon(
        [&] {
            aantal->setFocus();
            // The 1 is accepted, but the refused letter after it brings back the text from before
            // the typing, so the field reads 7 again.
            toets(aantal, Qt::Key_1, u"1"_s);
            meldingscript().verwacht(u"alleen cijfers"_s);
            toets(aantal, Qt::Key_A, u"a"_s);
            EXPECT_EQ(aantal->text(), u"7");

            // Leaving it empty brings the old text and the focus back, Enter in it as well.
            aantal->clear();
            meldingscript().verwacht(u"niet leeg"_s);
            zoek("EdtMapVeiligheidskopie")->setFocus();
        },
        [&] {
            // Checked in a new step, when the message has gone and the dialog is active again.
            EXPECT_EQ(aantal->text(), u"7");
            EXPECT_TRUE(aantal->hasFocus());
            aantal->clear();
            meldingscript().verwacht(u"niet leeg"_s);
            toets(aantal, Qt::Key_Return);
        },
        [&] { toets(aantal, Qt::Key_Return); });
    EXPECT_EQ(resultaat, 1);
}

TEST_F(DlgInstellingen, AnImpossibleFolderIsSaidInTimeAndStoresNothing)
{
    // A plain file with this name makes it impossible to create a folder below it.
    QFile(testmap() + u"bestand"_s).open(QIODevice::WriteOnly);
    // Something else that would be stored. If the folder were tried only halfway through storing,
    // this change would show up in the comparison below.
    vak("ChkKCode")->toggle();
    veld("EdtMapVeiligheidskopie")->setText(testmap() + u"bestand/kopie"_s);
    const QByteArray voor = voorkeuren();
    EXPECT_THROW(dlg.schermNaarInstellingen(), Exception);
    EXPECT_EQ(voorkeuren(), voor);

    const int resultaat = toon(
        [&] {
            meldingscript().verwacht(u"Kan de volgende map niet maken"_s);
            zoek<QPushButton>("ButOK")->click();
        },
        [&] {
            // After the message the dialog is still open, and a folder that can be made lets OK
            // through. The level above it doesn't exist either, so both are created.
            veld("EdtMapVeiligheidskopie")->setText(testmap() + u"nieuw/kopie"_s);
            zoek<QPushButton>("ButOK")->click();
        });
    EXPECT_EQ(resultaat, 1);
    EXPECT_TRUE(Bestandssysteem::mapBestaat(testmap() + u"nieuw/kopie"_s));
}

// Made anew on the hard disk, the folder of a stick would take backups that the stick never gets.
TEST_F(DlgInstellingen, AFolderOnADiskThatIsAwayIsNotMadeAnew)
{
    // The folder comes from the preferences and isn't typed in the dialog. That is the difference
    // from the test above, where a newly entered folder is made: one that was already set and is
    // missing now is left alone, and OK still succeeds.
    PreferencesBackup.BackupFolder = testmap() + u"stick/kopie"_s;
    dlg.instellingenNaarScherm();
    EXPECT_EQ(toon([&] { zoek<QPushButton>("ButOK")->click(); }), 1);
    EXPECT_FALSE(Bestandssysteem::mapBestaat(testmap() + u"stick"_s));
}

TEST_F(DlgInstellingen, StandardValues)
{
    zoek<QPushButton>("ButStandaard")->click();
    // A value that differs from the standard, to show that the second button resets the privacy
    // page: it ends up as 0.
    veld("edtPrivacyOverlijden")->setText(u"50"_s);
    zoek<QPushButton>("ButPFStandaard")->click();
    zoek<QSlider>("TBMinimalmatchconfidence")->setValue(55);
    EXPECT_EQ(zoek<QLabel>("LblMinimaleBetrouwbaarheid")->text(), u"55%");
    dlg.schermNaarInstellingen();
    // Colours have red in the lowest byte, so 0x77003C is red 0x3C, green 0 and blue 0x77.
    EXPECT_EQ(PreferencesScreen.ColorDescendants, 0x008000);
    EXPECT_EQ(PreferencesScreen.ColorPrimary, clWindow);
    EXPECT_EQ(PreferencesScreen.ColorAncestors, 0x77003C);
    EXPECT_EQ(PreferencesPrivacy.YearsAfterDeath, 0);
    EXPECT_EQ(PreferencesOnlineServicesMyHeritage.MinimalConfidence, 55);
}

TEST_F(DlgInstellingen, RememberedAnswersAreForgottenAtOnce)
{
    // The profile must exist before the sections are added by hand. The remembered answer in it
    // has to go; the section [Eigen], which the program doesn't know, has to stay.
    NsInstellingen::schrijfVoorkeuren(NsProgrammaSettings::profielpad());
    QFile profiel(NsProgrammaSettings::profielpad());
    ASSERT_TRUE(profiel.open(QIODevice::Append));
    profiel.write("[DefaultAnswer]\r\n12=6\r\n[Eigen]\r\nx=1\r\n");
    profiel.close();
    NsProgrammaSettings::Main.ShowAutoUpdate = 5;
    toon([&] {
        zoek<QPushButton>("butToonDialogen")->click();
        EXPECT_FALSE(zoek("butToonDialogen")->isEnabled());
        // Closed with Escape on purpose: forgetting the answers happens at the click and is not
        // undone by cancelling.
        toets(&dlg, Qt::Key_Escape);
    });
    const QByteArray nu = leesProefbytes(NsProgrammaSettings::profielpad());
    EXPECT_FALSE(nu.contains("12=6"));
    EXPECT_TRUE(nu.contains("[Eigen]\r\nx=1"));
    EXPECT_EQ(NsProgrammaSettings::Main.ShowAutoUpdate, 0);
}

TEST_F(DlgInstellingen, MenuAndPagesGoTogether)
{
    auto* menu = zoek<QTreeWidget>("TreeViewMenu");
    auto* bladen = zoek<QStackedWidget>("PageMain");
    // Set after the fixture has filled the screen, so showing the dialog must itself turn to this
    // page.
    PreferencesMain.Tab = TDlgInstellingen::TabVusko;
    programmaIniNaam = u"Familie.ini"_s;
    toon([&] {
        EXPECT_EQ(dlg.windowTitle(), u"Instellingen [Familie]");
        EXPECT_EQ(menu->currentItem()->text(0), u"MyHeritage");
        EXPECT_EQ(bladen->currentWidget()->objectName(), u"TabVusko");
        menu->setCurrentItem(menu->itemBelow(menu->currentItem()));
        EXPECT_EQ(bladen->currentWidget()->objectName(), u"TabGebruiker");
        toets(&dlg, Qt::Key_Escape);
    });
    // The last page is remembered even though the dialog was cancelled.
    EXPECT_EQ(PreferencesMain.Tab, TDlgInstellingen::TabGebruiker);
    PreferencesMain.Tab = TDlgInstellingen::TabSchermBronnen;
    toon([&] {
        EXPECT_EQ(bladen->currentWidget()->objectName(), u"TabSchermBronnen");
        // This page has no entry selected in the menu, yet it is shown, and the menu doesn't point
        // to another page instead.
        EXPECT_TRUE(menu->selectedItems().isEmpty());
        toets(&dlg, Qt::Key_Escape);
    });
}

TEST_F(DlgInstellingen, SavingAsAProfile)
{
    // Makes the profile exist, so that the name "kwistel" further on meets one that is already
    // there.
    NsInstellingen::schrijfVoorkeuren(NsProgrammaSettings::profielpad());
    const auto geef = [&](const QString& naam, const char* knop = "butOK") {
        return [this, naam, knop] {
            // Queued before the click, because the click opens a modal window and doesn't return
            // until that is closed. The timer goes off while that window is waiting, fills in the
            // name and presses the button.
            QTimer::singleShot(0, &dlg, [naam, knop] {
                QWidget* invoer = QApplication::activeModalWidget();
                invoer->findChild<QLineEdit*>()->setText(naam);
                invoer->findChild<QPushButton*>(QLatin1String(knop))->click();
            });
            zoek<QPushButton>("butBewaarProfiel")->click();
        };
    };
    // One message for each name with a backslash, slash, colon or quote. The question comes after
    // them, in the order of the steps below, and gets 7 for an answer.
    for (int i = 0; i < 4; ++i)
        meldingscript().verwacht(u"ongeldig teken"_s);
    meldingscript().verwacht(u"Profiel bestaat al. Overschrijven?"_s, 7);
    // Each step but the last leaves the dialog open: cancelling, a wrong name and the refused
    // overwriting keep Kwistel.ini as the profile. "kwistel" counts as existing in spite of its
    // small letter, and only the last name closes the dialog with 1.
    const int resultaat = toon(
        geef(u"Familie"_s, "butCancel"), geef(u"..\\x"_s), geef(u"../x"_s), geef(u"a:b"_s), geef(u"d'Artagnan"_s),
        geef(u"kwistel"_s), [] { EXPECT_EQ(programmaIniNaam, u"Kwistel.ini"); }, geef(u"Familie Łódź"_s));
    EXPECT_EQ(resultaat, 1);
    EXPECT_EQ(programmaIniNaam, u"Familie Łódź.ini");
    EXPECT_FALSE(Bestandssysteem::bestaat(NsProgrammaSettings::profielpad())); // the caller saves
}

TEST_F(DlgInstellingen, LinksOpenTheBrowser)
{
    QMouseEvent los(QEvent::MouseButtonRelease, QPointF(1, 1), QPointF(1, 1), Qt::LeftButton, {}, {});
    // The key contains characters that mean something in an address. They must arrive as %26 and
    // %3D, or "x=1" would become a parameter of its own.
    NsProgrammaSettings::WebAddress.MyHeritageKey = u"9c1b&x=1"_s;
    QCoreApplication::sendEvent(zoek("LblLearnAboutMH"), &los);
    ASSERT_EQ(testwereld().geopend.size(), 1);
    EXPECT_TRUE(testwereld().geopend[0].endsWith(
        u"/FP/Company/matches-for-partners-privacy-policy.php?partner=9c1b%26x%3D1&lang=NL"))
        << testwereld().geopend[0].toStdString();
    veld("edtPlaats")->setText(u"Ede"_s);
    // In an ordinary field a click alone opens nothing, even with a place filled in; with Alt held
    // it does.
    QCoreApplication::sendEvent(veld("edtPlaats"), &los);
    EXPECT_EQ(testwereld().geopend.size(), 1);
    testwereld().ingedrukt = Qt::AltModifier;
    QCoreApplication::sendEvent(veld("edtPlaats"), &los);
    EXPECT_EQ(testwereld().geopend.size(), 2);
}

TEST_F(DlgInstellingen, AColourIsChosenAndOnlyStoredWithTheRest)
{
    PreferencesScreen.ColorFrame = 0x112233;
    dlg.instellingenNaarScherm();
    // Has to be queued before the button is clicked, as the colour window keeps that click from
    // returning.
    QTimer::singleShot(0, &dlg, [] {
        auto* keuze = qobject_cast<QColorDialog*>(QApplication::activeModalWidget());
        ASSERT_TRUE(keuze);
        // The preference has blue in front and QColor has red, so 0x112233 must arrive as 33, 22,
        // 11.
        EXPECT_EQ(keuze->currentColor(), QColor(0x33, 0x22, 0x11));
        EXPECT_EQ(QColorDialog::customColor(0), QColor(0xFF, 0xFF, 0xCC)); // "CCFFFF": blue, green, red
        QColorDialog::setCustomColor(0, QColor(1, 2, 3));
        keuze->setCurrentColor(Qt::red);
        keuze->accept();
    });
    zoek<QPushButton>("ButSelFront")->click();
    // The chosen colour waits in the dialog until storing, but the user's own palette is kept at
    // once: QColor(1, 2, 3) is written as 030201.
    EXPECT_EQ(PreferencesScreen.ColorFrame, 0x112233);
    EXPECT_EQ(NsProgrammaSettings::CustomColors.Color[0].tekst(), u"030201");
    dlg.schermNaarInstellingen();
    EXPECT_EQ(PreferencesScreen.ColorFrame, 0x0000FF);
}
