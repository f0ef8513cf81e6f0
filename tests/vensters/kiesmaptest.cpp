/*
 * Runs the folder and save-path choosers of NsBestand against real modal dialogs. The chooser does
 * not return until its dialog closes, so a timer callback is set up beforehand; it finds the
 * dialog as the active modal widget and answers it. kiesMap() takes the starting folder and gives
 * back the choice through the same string.
 */
#include "services/vensters/kiesMap.h"
#include "hulp/proefbestanden.h"
#include "hulp/testomgeving.h"
#include <QApplication>
#include <QDir>
#include <QFileDialog>
#include <QLineEdit>
#include <QTimer>

using namespace Qt::StringLiterals;

TEST(KiesMap, ShiftToontAlleenEenBestaandeMap)
{
    QString map = testmap();
    testwereld().ingedrukt = Qt::ShiftModifier;
    EXPECT_FALSE(NsBestand::kiesMap(nullptr, map));
    EXPECT_EQ(testwereld().geopend, QStringList(QUrl::fromLocalFile(map).toString()));

    // A program, or nothing, is never opened: the dialog comes instead.
    for (const QString& text : {QCoreApplication::applicationFilePath(), QString()}) {
        map = text;
        bool getoond = false;
        // Fires inside the dialog's own event loop. After the reject the path must still hold what
        // was passed in.
        QTimer::singleShot(0, [&] {
            getoond = true;
            qobject_cast<QDialog*>(QApplication::activeModalWidget())->reject();
        });
        EXPECT_FALSE(NsBestand::kiesMap(nullptr, map));
        EXPECT_TRUE(getoond);
        EXPECT_EQ(map, text);
    }
    EXPECT_EQ(testwereld().geopend.size(), 1);
}

TEST(KiesMap, GeeftDeGekozenMapTerug)
{
    QDir(testmap()).mkpath(QStringLiteral("fotos"));
    QString map = testmap();
    QTimer::singleShot(0, [] {
        auto* dialoog = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
        EXPECT_EQ(dialoog->windowTitle(), u"Selecteer map");
        if (qEnvironmentVariableIsSet("KWISTEL_PLAATJES"))
            dialoog->grab().save(qEnvironmentVariable("KWISTEL_PLAATJES") + "/kiesmap.png");
        dialoog->selectFile(testmap() + "fotos");
        // QFileDialog hides accept() as protected, while QDialog has it public. The call is
        // virtual, so the file dialog's own version still runs.
        static_cast<QDialog*>(dialoog)->accept();
    });
    EXPECT_TRUE(NsBestand::kiesMap(nullptr, map));
    EXPECT_EQ(map, testmap() + "fotos");
}

// Whatever dialog the desktop shows: the question is about the file that will be written.
TEST(KiesMap, DeVraagOverVervangenGaatOverDeNaamMetZijnExtensie)
{
    schrijfProefbestand(testmap() + u"opa.kwx"_s);
    // "opa" becomes opa.kwx, which exists, so the question comes and gets No. The dialog then
    // returns for "Jansen 1.2", where ".2" does not count as an extension: the result is Jansen
    // 1.2.kwx.
    QStringList getypt = {u"opa"_s, u"Jansen 1.2"_s};
    QTimer akkoord;
    QObject::connect(&akkoord, &QTimer::timeout, [&] {
        auto* dialoog = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
        // The timer keeps repeating, so it also ticks when another window is in front or both
        // names are used up.
        if (!dialoog || getypt.isEmpty())
            return;
        dialoog->findChild<QLineEdit*>()->setText(getypt.takeFirst());
        static_cast<QDialog*>(dialoog)->accept();
    });
    akkoord.start(0);
    meldingscript().verwacht(testmap() + u"opa.kwx bestaat al."_s, IMeldingen::knopNee);
    EXPECT_EQ(NsBestand::kiesBewaarpad(nullptr, {u"Kopie"_s, testmap(), {u"Veiligheidskopie (*.kwx)"_s}}),
              testmap() + u"Jansen 1.2.kwx"_s);
}
