/*
 * Shows and edits the pictures linked to one person, in the main window and in the separate media
 * window. The fixture links three paths to Jan, and the tests change them through keys, clicks and
 * menu actions. A picture or its error message may arrive later than the action that asks for it,
 * so those are waited for, while descriptions, flags and links are read back from the database.
 */
#include "database/nsEigenschappen.h"
#include "hulp/persoonvenster.h"
#include "lists/materiaalbeheer.h"
#include "lists/vensters/fotovak.h"
#include "persons/fotogebeurtenissen.h"
#include "persons/sFrmMateriaal.h"
#include "platform/vensters/rooster.h"

namespace
{
// Jan has a photo that the camera took upright, a damaged one, and one that is gone.
struct Materiaalvenster : Persoonvenster {
    Materiaalvenster()
    {
        start(maakBoom([](Testboom& boom) { boom.persoon(u"Jan"_s, u"Berg"_s); }));
        NsEigenschappen::waarden.Files = testmap();
        QImage foto(1200, 600, QImage::Format_RGB32);
        foto.fill(Qt::darkGreen);
        QFile kapot(testmap() + u"b.jpg"_s);
        // The file object stays open until the constructor ends, so flush() has to bring the bytes
        // to the disk before the file is linked and looked at.
        EXPECT_TRUE(kapot.open(QIODevice::WriteOnly) && kapot.write("geen foto") > 0 && kapot.flush());
        // An Exif block with one entry: orientation 6, a quarter turn.
        QBuffer jpeg;
        foto.save(&jpeg, "jpg");
        QFile staand(testmap() + u"a.jpg"_s);
        EXPECT_TRUE(staand.open(QIODevice::WriteOnly));
        // A JPEG opens with a marker of two bytes and the block has to follow it directly, hence
        // position 2. The blanks in the text are skipped by fromHex().
        staand.write(
            QByteArray(jpeg.data())
                .insert(2, QByteArray::fromHex(
                               "ffe10022 457869660000 4d4d002a00000008 0001 011200030000000100060000 00000000")));
        staand.close();
        // Linked in reverse, because a new link ends up in front: the order becomes a, b, c.
        for (const QString& naam : {u"c.jpg"_s, u"b.jpg"_s, u"a.jpg"_s})
            Materiaalbeheer::koppelBestand(*Database, wie(), 0, testmap() + naam, Materiaalbeheer::maakKopie);
        // The links were made behind the back of the window, which has to read them now.
        venster->vensterVernieuwen();
    }
    // Gives the pictures in the order of the person, each as its description with + if it may be
    // published and - if not. Without typing that is "a+ b+ c+".
    std::string omschrijvingen() const
    {
        QStringList teksten;
        for (const ClsMateriaalHoofdvenster& item : ClsPersoonHoofdvenster(wie()).materiaal)
            teksten << Database->materiaalteksten.leesTekst(item.omschrijving) + (item.publiceren ? u'+' : u'-');
        return teksten.join(u' ').toStdString();
    }
};
} // namespace

TEST_F(Materiaalvenster, APictureIsSmallAndUprightOrSaysWhyItIsNotThere)
{
    const auto* foto = static_cast<Fotovak*>(veld(u"Foto"));
    ASSERT_TRUE(QTest::qWaitFor([&] { return !foto->beeld().isNull(); }, 30000));
    // The file is 1200 wide and 600 high. Turned upright it would be 600 by 1200, so a height
    // above the width proves the turn and a height below 1200 proves that it was made smaller.
    EXPECT_GT(foto->beeld().height(), foto->beeld().width());
    EXPECT_LT(foto->beeld().height(), 1200);
    // The old picture must be gone at once; the message that names the file may take a while.
    for (const QString& naam : {u"b.jpg"_s, u"c.jpg"_s}) {
        venster->actie("ToonVolgendGekoppeldBestand")->trigger();
        EXPECT_TRUE(foto->beeld().isNull());
        EXPECT_TRUE(QTest::qWaitFor([&] { return foto->melding().endsWith(naam); }, 30000));
    }
    EXPECT_EQ(tekst(u"LblMateriaal"), u"3:3"_s);
    EXPECT_FALSE(veld(u"ButFotoNext")->isEnabled());
}

TEST_F(Materiaalvenster, AHalfTypedDescriptionStaysWithItsPicture)
{
    typ(u"_PHOTTITL"_s, u"Opa"_s, false);
    QTest::keyClick(veld(u"_PHOTTITL"), Qt::Key_Right); // only the cursor moves
    // The slider counts from 0, so 2 is the third picture, c. It becomes Oma and then moves to the
    // front, before Opa (who was a) and b.
    static_cast<QSlider*>(veld(u"TrackBarFoto"))->setValue(2);
    typ(u"_PHOTTITL"_s, u"Oma"_s, false);
    venster->actie("MitMatVooraan")->trigger();
    EXPECT_EQ(omschrijvingen(), "Oma+ Opa+ b+");

    auto* vak = static_cast<QCheckBox*>(veld(u"_PHOTPRIV"));
    vak->setFocus();
    // On the check box this key goes to the next picture, from Oma to Opa, so the click takes the
    // + from Opa alone.
    QTest::keyClick(vak, Qt::Key_Right);
    vak->click();
    testwereld().ingedrukt = Qt::ShiftModifier;
    // Leaving the box with Shift down may not spread its value to the other pictures.
    QTest::keyClick(vak, Qt::Key_Backtab, Qt::ShiftModifier);
    EXPECT_EQ(omschrijvingen(), "Oma+ Opa- b+");
    // With Shift down a click does count for the three pictures together. Opa stands at -, so the
    // first click turns the flag on and the second turns it off everywhere.
    vak->click();
    vak->click();
    EXPECT_EQ(omschrijvingen(), "Oma- Opa- b-");
}

TEST_F(Materiaalvenster, AnEventIsChosenStraightAfterTyping)
{
    typ(u"_BAPTDATE"_s, u"1900"_s, false);
    auto* keuze = static_cast<QComboBox*>(veld(u"_PHOTEVNT"));
    QTest::mousePress(keuze, Qt::LeftButton);
    // The baptism was typed a moment ago and its field was not left in the usual way. It must be
    // stored before the list is filled, or Doop would be missing from it.
    ASSERT_EQ(keuze->itemText(2), u"Doop"_s);
    keuze->view()->setCurrentIndex(keuze->model()->index(2, 0));
    // The row is marked but not confirmed yet, so a refresh may not disturb the open list.
    venster->vensterVernieuwen(); // a worker may ask for this at any time
    QTest::keyClick(keuze->view(), Qt::Key_Return);
    QTest::mouseRelease(keuze, Qt::LeftButton);
    EXPECT_EQ(keuze->currentText(), u"Doop"_s);
    EXPECT_EQ(ClsPersoonHoofdvenster(wie()).materiaal.at(0).MateriaalGebeurtenis, fgDoop);
}

TEST_F(Materiaalvenster, WhatIsTypedInTheMediaWindowIsStoredOnAChangeOfRowAndOnSaving)
{
    venster->actie("ActVensterMateriaal")->trigger();
    auto* los = venster->findChild<TFrmMateriaal*>();
    QApplication::setActiveWindow(los);
    auto* memo = los->findChild<QPlainTextEdit*>();
    memo->setFocus();
    QTest::keyClicks(memo, u"Een "_s);
    // Picture rows count from 1, so this is c. The typing lands before the old text: "Een " and a
    // give "Een a", "Dri" and c give "Dric".
    los->findChild<Rooster*>(u"GrdMateriaal"_s)->zetHuidigeRij(3, true);
    QCoreApplication::processEvents();
    QTest::keyClicks(memo, u"Dri"_s);
    EXPECT_TRUE(venster->bewaarBestand());
    EXPECT_EQ(omschrijvingen(), "Een a+ b+ Dric+");
    EXPECT_FALSE(venster->isGewijzigd());

    auto* personen = los->findChild<Rooster*>(u"GrdPersonen"_s);
    personen->setFocus();
    QTest::keyClick(personen, Qt::Key_Down);
    QTest::keyClick(personen, Qt::Key_Space);
    EXPECT_EQ(omschrijvingen(), "Een a+ b+ Dric-");
    Q_EMIT personen->dubbelGeklikt(1, 1);
    EXPECT_EQ(tekst(u"LblMateriaal"), u"3:3"_s);
}

TEST_F(Materiaalvenster, ThePicturesOfADeletedPersonLeaveTheWindowAndTheirFilesStay)
{
    venster->actie("ActVensterMateriaal")->trigger();
    meldingscript().verwacht(u"verwijderen?"_s, 6);
    venster->actie("ActPersoonVerwijder")->trigger();
    const auto* lijst = venster->findChild<Rooster*>(u"GrdMateriaal"_s);
    // One row is left when there are no pictures, since theirs start at row 1.
    EXPECT_TRUE(QTest::qWaitFor([&] { return lijst->aantalRijen() == 1; }));
    EXPECT_EQ(Database->materiaalkoppelingen.aantal(), 0u);
    EXPECT_TRUE(QFile::exists(testmap() + u"a.jpg"_s));
}

TEST_F(Materiaalvenster, AMediaFolderThatIsGoneIsOnlyMadeForTheFirstPicture)
{
    const QString map = testmap() + u"schijf/fotos/"_s;
    NsEigenschappen::waarden.Files = map;
    int gekozen = 0;
    const auto koppel = [&] {
        // The timer fires inside the event loop of the file dialog, which would otherwise block
        // the test. If no dialog comes, processEvents() below lets it run off, so it can't reach
        // into the next call.
        QTimer::singleShot(0, venster.get(), [&] {
            if (auto* keuze = qobject_cast<QFileDialog*>(QApplication::activeModalWidget())) {
                ++gekozen;
                keuze->reject();
            }
        });
        venster->actie("MitMatToevoegen")->trigger();
        QCoreApplication::processEvents();
    };
    // As long as pictures are linked, a missing folder is taken for a disk that isn't connected: a
    // message comes instead of the dialog, and no folder is made.
    meldingscript().verwacht(u"Sluit de schijf met die map aan"_s);
    koppel();
    EXPECT_EQ(gekozen, 0);
    EXPECT_FALSE(QFile::exists(map));
    // Id 0 means that the person has no picture left.
    while (ClsPersoonHoofdvenster(wie()).huidigMateriaalId() != 0)
        Materiaalbeheer::ontkoppelBestand(*Database, wie(), ClsPersoonHoofdvenster(wie()).huidigMateriaalId());
    koppel();
    EXPECT_EQ(gekozen, 1);
}
