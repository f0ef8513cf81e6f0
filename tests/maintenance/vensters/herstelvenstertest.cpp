/*
 * Runs the clean-up of a tree through the real window and checks what stays on disk when it
 * finishes, is stopped, fails or is closed halfway. The fixture opens a small tree with deleted
 * records. A menu action starts the run, its dialog exists as long as the run lasts, and
 * wachtOpEinde() waits for that dialog to go and for the window to be editable again.
 */
#include "hulp/persoonvenster.h"
#include "hulp/volleboom.h"
#include "maintenance/sDlgBestandherstel.h"
#include "platform/bestandssysteem.h"

namespace
{
struct Herstelvenster : Persoonvenster {
    Herstelvenster()
    {
        NsProgrammaSettings::Main.PackMinimum = 0;
        start(maakBoom([](Testboom&) {
            Volleboom::vul(4);
            Volleboom::verwijderTot(2);
        }));
    }
    TDlgBestandherstel* dialoog() const { return venster->findChild<TDlgBestandherstel*>(); }
    void wachtOpEinde()
    {
        EXPECT_TRUE(QTest::qWaitFor([&] { return !dialoog(); }, 20000));
        EXPECT_FALSE(alleenLezenModus);
        EXPECT_FALSE(veld(u"_SURN")->property("readOnly").toBool());
    }
};
} // namespace

TEST_F(Herstelvenster, AdviesOpschonenEnBewaren)
{
    meldingscript().verwacht(u"U wordt geadviseerd Stamboom -> Bestand opschonen"_s);
    EXPECT_TRUE(QTest::qWaitFor([] { return meldingscript().isLeeg(); }, 20000));
    const qint64 grootte = Bestandssysteem::grootte(pad);

    typ(u"_SURN"_s, u"Weg"_s, false);
    // Answer 2 leaves the run unstarted. Answer 7 starts it without the typed name, so at the end
    // the field holds t0-3-3 and not Weg.
    meldingscript().verwacht(u"dient u eerst de wijzigingen op te slaan"_s, 2);
    venster->actie("MenuStamboomIntegriteit")->trigger();
    EXPECT_FALSE(dialoog());
    meldingscript().verwacht(u"dient u eerst de wijzigingen op te slaan"_s, 7);
    venster->actie("MenuStamboomIntegriteit")->trigger();
    ASSERT_TRUE(dialoog());
    EXPECT_TRUE(veld(u"_SURN")->property("readOnly").toBool());
    // Triggered during the run, this may not give the window back for editing: alleenLezenModus
    // stays true.
    venster->actie("mitReadOnly")->trigger();
    EXPECT_TRUE(alleenLezenModus);
    wachtOpEinde();
    EXPECT_FALSE(venster->isGewijzigd());
    EXPECT_LT(Bestandssysteem::grootte(pad), grootte);
    EXPECT_EQ(tekst(u"_SURN"), u"t0-3-3"_s);
}

TEST_F(Herstelvenster, StoppenSluitenEnMislukkenBewarenNiet)
{
    const qint64 grootte = Bestandssysteem::grootte(pad);
    venster->actie("MenuStamboomIntegriteit")->trigger();
    dialoog()->findChild<QPushButton*>(u"butStop"_s)->click();
    wachtOpEinde();
    EXPECT_FALSE(Database->bewaard);

    // A file that the run finds damaged after it has packed another.
    const QString notities = Database->aantekeningNodes.bestandspad;
    Bestandssysteem::vervangBestand(notities, QByteArray("\5\0\0\0x", 5));
    // Set up again, because the file was replaced underneath the store.
    Database->aantekeningNodes.initialiseer(notities);
    Database->aantekeningen.voegTekstToe(u"Notitie"_s, false);
    meldingscript().verwacht(u"Tijdens het bestand opschonen is de volgende fout"_s);
    venster->actie("MenuStamboomIntegriteit")->trigger();
    wachtOpEinde();
    EXPECT_FALSE(Database->bewaard);
    EXPECT_EQ(Database->personen.aantalRecords(), 4u);

    // No answer is scripted for a question about unsaved changes, so the flag goes down before the
    // close.
    Database->zetGewijzigd(false);
    venster->actie("MenuStamboomReparatie")->trigger();
    EXPECT_TRUE(venster->sluitBestandMetVraag(true));
    EXPECT_TRUE(QTest::qWaitFor([&] { return !dialoog(); }));
    EXPECT_FALSE(alleenLezenModus);
    EXPECT_EQ(Bestandssysteem::grootte(pad), grootte);
}
