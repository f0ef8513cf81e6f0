/*
 * Makes backups of an open tree through the window, by the menu and at closing, restores them, and
 * searches a folder for trees and backups. A typical test changes the surname of one person,
 * scripts the answers to the questions to come, starts a backup and compares the files in the
 * backup folder. The test clock decides the names of the dated backups, so it has to move between
 * two of them.
 */
#include "database/sDlgNieuwBestand.h"
#include "hulp/persoonvenster.h"
#include "hulp/volleschijf.h"
#include "maintenance/sDlgVeiligheidskopie.h"
#include "maintenance/sFrmStamboomZoeker.h"
#include "platform/bestandssysteem.h"
#include "platform/vensters/rooster.h"
#include "settings/nsKwistelFolder.h"

namespace
{
struct Kopievenster : Persoonvenster {
    Kopievenster()
    {
        start(maakBoom([](Testboom& boom) { boom.persoon(u"Jan"_s, u"Berg"_s); }));
        // Whoever is asked for a file agrees with the proposal.
        QObject::connect(&akkoord, &QTimer::timeout, [] {
            QWidget* dialoog = QApplication::activeModalWidget();
            if (qobject_cast<TDlgNieuwBestand*>(dialoog))
                dialoog->findChild<QPushButton*>(u"Button1"_s)->click();
            else if (qobject_cast<QFileDialog*>(dialoog))
                static_cast<QDialog*>(dialoog)->accept();
        });
        // A modal dialog runs its own event loop, in which this timer still fires. So it can press
        // the button while the call that opened the dialog hasn't returned.
        akkoord.start(10);
    }
    // Files only: a folder with the name of a backup doesn't count, and a missing backup folder
    // gives an empty list.
    QStringList kopieen() const { return QDir(map).entryList(QDir::Files); }
    // Prepares the next close, which is to ask both questions in this order. The minute ahead
    // gives each backup its own name: the first call leads to ..1201, the second to ..1202.
    void wijzig(const QString& achternaam)
    {
        typ(u"_SURN"_s, achternaam);
        meldingscript().verwacht(u"Wijzigingen opslaan?"_s, 6);
        meldingscript().verwacht(u"Veiligheidskopie maken?"_s, 6);
        testwereld().tijd = testwereld().tijd.addSecs(60);
    }

    const QString map = NsKwistelFolder::geefVeiligheidskopieFolder();
    QTimer akkoord;
};
} // namespace

TEST_F(Kopievenster, SluitenWachtOpDeKopieEnDieKomtTerug)
{
    typ(u"_SURN"_s, u"Vos"_s, false);
    meldingscript().verwacht(u"Wijzigingen eerst opslaan?"_s, 6);
    venster->actie("ActBestandVeiligheidskopie")->trigger();
    EXPECT_FALSE(venster->actie("ActBestandVeiligheidskopie")->isEnabled());
    // The copy may still be running here. The close has to wait for it, as the file is expected
    // directly after.
    EXPECT_TRUE(venster->sluitBestandMetVraag(true));
    ASSERT_EQ(kopieen(), QStringList{u"Familie.kwx"_s});
    venster->openBestand(map + u"Familie.kwx"_s);
    ASSERT_TRUE(Database);
    EXPECT_EQ(Database->stamboompad, NsKwistelFolder::geefStambomenFolder() + u"Familie.kwsb"_s);
    EXPECT_EQ(naam(), u"Jan Vos"_s);
    EXPECT_TRUE(venster->actie("ActBestandVeiligheidskopie")->isEnabled());
}

TEST_F(Kopievenster, EerstReparerenEnNietsNaEenMisluktBewaren)
{
    PreferencesBackup.Reindex = true;
    typ(u"_SURN"_s, u"Vos"_s);
    {
        // The save before the backup fails on the full disk, and then not even the backup folder
        // may appear. Both settings end with the block, so that the second attempt can save.
        const VollopendeSchijf vol(0);
        const QScopedValueRollback stil(stilleModus, true);
        meldingscript().verwacht(u"Wijzigingen eerst opslaan?"_s, 6);
        venster->actie("ActBestandVeiligheidskopie")->trigger();
    }
    EXPECT_FALSE(QDir(map).exists());
    meldingscript().verwacht(u"Wijzigingen eerst opslaan?"_s, 6);
    venster->actie("ActBestandVeiligheidskopie")->trigger();
    // With Reindex the repair goes first: the window is read-only and there is no copy yet.
    EXPECT_TRUE(alleenLezenModus && kopieen().isEmpty());
    EXPECT_TRUE(QTest::qWaitFor([&] { return venster->actie("ActBestandVeiligheidskopie")->isEnabled(); }, 20000));
    EXPECT_EQ(kopieen(), QStringList{u"Familie.kwx"_s});
}

TEST_F(Kopievenster, BijSluitenWijktDeOudsteAlleenVoorEenHeleKopie)
{
    PreferencesBackup.BackupMaximum = 1;
    for (const QString& achternaam : {u"Een"_s, u"Twee"_s}) {
        wijzig(achternaam);
        EXPECT_TRUE(venster->sluitBestandMetVraag(true));
        venster->openBestand(pad);
    }
    const QString laatste = u"Familie_202606151202.kwx"_s;
    EXPECT_EQ(kopieen(), QStringList{laatste});

    wijzig(u"Drie"_s);
    // A folder that isn't empty holds the name of the next backup, so that one can't be written.
    // Although the maximum is one, ..1202 must survive the failure.
    QDir().mkpath(map + u"Familie_202606151203.kwx/in de weg"_s);
    meldingscript().verwacht(u"Het maken van de veiligheidskopie is niet gelukt"_s);
    EXPECT_TRUE(venster->sluitBestandMetVraag(true));
    EXPECT_EQ(kopieen(), QStringList{laatste});

    // Restoring closes the open tree, whose backup may not push out the one that is being restored.
    venster->openBestand(pad);
    // The close adds ..1204 while ..1202 is being restored, so two remain in spite of the maximum
    // of one.
    wijzig(u"Vier"_s);
    venster->openBestand(map + laatste);
    EXPECT_EQ(naam(), u"Jan Twee"_s);
    EXPECT_EQ(kopieen().size(), 2);
}

TEST_F(Kopievenster, EenAndereStamboomVanDieNaamVervangtGeenKopie)
{
    wijzig(u"Een"_s);
    EXPECT_TRUE(venster->sluitBestandMetVraag(true));
    const QString eerste = u"Familie_202606151201.kwx"_s;
    const QByteArray vorige = Bestandssysteem::inhoudVanBestand(map + eerste);

    venster->openBestand(maakBoom([](Testboom& boom) { boom.persoon(u"Els"_s, u"Vos"_s); }));
    wijzig(u"Twee"_s);
    // wijzig() has moved the clock to 1202. Back at 1201 the second tree wants the name that the
    // first one took, and gets a b behind it.
    testwereld().tijd = testwereld().tijd.addSecs(-60); // in the same minute
    EXPECT_TRUE(venster->sluitBestandMetVraag(true));
    EXPECT_EQ(kopieen(), (QStringList{eerste, u"Familie_202606151201b.kwx"_s}));
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(map + eerste), vorige);

    // Now the first tree's backup has the undated name that the menu would use. The other tree has
    // to move on to Familie_2.kwx, and the second time it replaces that one after a question.
    ASSERT_TRUE(QFile::rename(map + eerste, map + u"Familie.kwx"_s));
    venster->openBestand(pad);
    for (int keer = 0; keer < 2; ++keer) {
        if (keer > 0)
            meldingscript().verwacht(u"Familie_2.kwx bestaat al"_s, 6); // its own
        venster->actie("ActBestandVeiligheidskopie")->trigger();
        EXPECT_TRUE(QTest::qWaitFor([&] { return venster->actie("ActBestandVeiligheidskopie")->isEnabled(); }, 20000));
        EXPECT_EQ(kopieen(), (QStringList{u"Familie.kwx"_s, u"Familie_2.kwx"_s, u"Familie_202606151201b.kwx"_s}));
    }
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(map + u"Familie.kwx"_s), vorige);
}

TEST_F(Kopievenster, ZoekenSorterenBewarenEnVerwijderen)
{
    const QString schijf = testmap() + u"schijf"_s;
    QDir().mkpath(schijf);
    QDir().mkpath(NsKwistelFolder::geefRapportuitvoerFolder());
    QFile::copy(pad, schijf + u"/a.kwsb"_s);
    Bestandssysteem::vervangBestand(schijf + u"/b.kwx"_s, "stuk");
    auto* zoeker = new TFrmStamboomZoeker(venster.get(), {{schijf, Schijf::vast}});
    zoeker->show();
    const auto knop = [&](const QString& naam) { return zoeker->findChild<QAbstractButton*>(naam); };
    auto* lijst = zoeker->findChild<Rooster*>();
    EXPECT_FALSE(knop(u"RemoteCheck"_s)->isEnabled());
    knop(u"FixedCheck"_s)->click();
    knop(u"Button1"_s)->click();
    EXPECT_FALSE(knop(u"FixedCheck"_s)->isEnabled());
    ASSERT_TRUE(QTest::qWaitFor([&] { return knop(u"Button1"_s)->isEnabled(); }, 20000));
    ASSERT_EQ(lijst->aantalRijen(), 3);
    lijst->zetHuidigeRij(2, true);
    // The sort puts b on row 1. The deletion below has to hit b, not the file that is on row 2 by
    // now.
    Q_EMIT lijst->kopGeklikt(GevondenBestand::kolomPersonen);
    EXPECT_EQ(lijst->tekstVan(0, 1), u"b"_s);

    lijst->setFocus();
    meldingscript().verwacht(u"Veiligheidskopie verwijderen?"_s, 6);
    meldingscript().verwacht(u"Alle gegevens in deze kopie"_s, 6);
    QTest::keyClick(lijst, Qt::Key_Delete, Qt::ShiftModifier);
    EXPECT_EQ(QDir(schijf).entryList(QDir::Files), QStringList{u"a.kwsb"_s});

    knop(u"Button3"_s)->click();
    QFile bewaard(NsKwistelFolder::geefRapportuitvoerFolder() + u"Kwistel-bestandenlijst.txt"_s);
    ASSERT_TRUE(bewaard.open(QIODevice::ReadOnly));
    const QByteArray bytes = bewaard.readAll();
    // The list is UTF-16 without a byte order mark, two bytes for each QChar. Five tabs make one
    // line of six columns, so the deleted b is no longer in it.
    const QString text(reinterpret_cast<const QChar*>(bytes.constData()), bytes.size() / 2);
    EXPECT_TRUE(text.startsWith(u"a.kwsb\t") && text.count(u'\t') == 5 && text.endsWith(schijf + u"\r\n"_s));
}

// The computer may be switched off at the question about the backup.
TEST_F(Kopievenster, NaNeeVindtEenVolgendeStartNietsMeer)
{
    struct Kijker : IMeldingen {
        Antwoord toon(const Vraag& vraag) override
        {
            // Notes at the moment of each question whether the work folder still holds changes.
            // After the first No they must be gone before the backup question comes, or a start
            // after a power cut would find them as unsaved work.
            vragen << vraag.text.section(u'\n', -1) + (ClsDatabase::bevatGewijzigdBestand(Database->werkmap, false)
                                                           ? u" changed"_s
                                                           : u" unchanged"_s);
            return {knopNee, false};
        }
        QStringList vragen;
    } kijker;
    PreferencesBackup.BackupOnExit = true;
    EXPECT_TRUE(venster->bewaarBestand()); // there is something to back up
    typ(u"_SURN"_s, u"Dijk"_s);
    IMeldingen* const vorige = zetMeldingen(&kijker);
    EXPECT_TRUE(venster->sluitBestandMetVraag(true));
    // Put back before the first ASSERT, which leaves the test at once, while the pointer leads to
    // a local object.
    zetMeldingen(vorige);
    ASSERT_EQ(kijker.vragen.size(), 2);
    EXPECT_TRUE(kijker.vragen[0].endsWith(u" changed"));
    EXPECT_EQ(kijker.vragen[1], u"Veiligheidskopie maken? unchanged"_s);
    venster->openBestand(pad);
    EXPECT_EQ(naam(), u"Jan Berg"_s);
}
