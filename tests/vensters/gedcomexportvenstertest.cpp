/*
 * Runs the dialog for the GEDCOM export the way a user does, inside its modal loop, and reads the
 * file that comes out. The first test takes one dialog through a refusal, three broken-off exports
 * and a good one. The second follows the question about privacy that comes before the dialog, and
 * checks that its answer reaches the file but not the general setting. Timers set beforehand do
 * the clicking, as ShowModal returns only when the dialog is done.
 */
#include "gedcom/sDlgGedcomExport.h"
#include "hulp/proefbestanden.h"
#include "hulp/testboom.h"
#include "services/nsKwistel.h"
#include "settings/nsKwistelFolder.h"
#include "settings/sDlgPrivacyFilter.h"
#include <QtTest>
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
// Looks a control up by name; without a type it is taken for a button. An unknown name gives null.
template <class T = QAbstractButton> T* control(const QWidget* venster, const char* naam)
{
    return venster->findChild<T*>(QLatin1String(naam));
}
} // namespace

TEST(Gedcomexportvenster, BlijftBruikbaarNaEenWeigeringEnNaEenAfgebrokenExport)
{
    const Privacystatus::Wacht zonderFilter(pfsNietToepassen);
    Testboom boom;
    boom.persoon(u"Els"_s, u"Vos"_s);
    auto* venster = new TDlgGedcomExport(nullptr, pfsNietToepassen);
    QTimer::singleShot(0, venster, [&] {
        auto* veld = control<QLineEdit>(venster, "Edit");
        auto* knop = control(venster, "ButExport");
        const QString voorstel = veld->text();
        EXPECT_EQ(voorstel, NsKwistelFolder::geefGedcomExportFolder() + u"Familie.ged"_s);
        veld->clear();
        EXPECT_FALSE(knop->isEnabled());

        // boom.pad is a file, so there can be no folder beneath it.
        veld->setText(boom.pad + u"/geen map/a.ged"_s);
        meldingscript().verwacht(u"padnaam is niet correct"_s);
        knop->click();
        EXPECT_EQ(control<QLabel>(venster, "LblSchrijf")->text(), "GEDCOM-export afgebroken");

        veld->setText(voorstel);
        // An earlier export with known bytes: breaking off must leave it as it was.
        schrijfProefbestand(voorstel, "eerder");
        const std::function<void()> uitwegen[] = {[&] { control(venster, "butAnnuleer")->click(); },
                                                  [&] { QTest::keyClick(venster, Qt::Key_Escape); },
                                                  [&] { venster->close(); }};
        for (const auto& uitweg : uitwegen) {
            int geprobeerd = 0;
            const auto tijdens =
                QObject::connect(control<QProgressBar>(venster, "Bar"), &QProgressBar::valueChanged, [&](int stand) {
                    // Acts once, at the first step above zero. The test on zero comes first, so a
                    // reset of the bar does not use up that one attempt.
                    if (stand == 0 || geprobeerd++)
                        return;
                    EXPECT_FALSE(knop->isEnabled() || control(venster, "ButInstellingen")->isEnabled());
                    uitweg();
                });
            meldingscript().verwacht(u"bestaat al"_s, 6);
            knop->click();
            // The handler refers to `geprobeerd`, which ends with this round.
            QObject::disconnect(tijdens);
            EXPECT_GT(geprobeerd, 0);
            EXPECT_EQ(control<QLabel>(venster, "LblSchrijf")->text(), "GEDCOM-export afgebroken");
            EXPECT_EQ(leesProefbytes(voorstel), "eerder");
            // Gives a postponed close the chance to happen before the window is looked at.
            QCoreApplication::processEvents();
            EXPECT_TRUE(venster->isVisible());
        }
        meldingscript().verwacht(u"bestaat al"_s, 6);
        knop->click();
        EXPECT_TRUE(leesProefbytes(voorstel).contains("1 NAME Els/Vos/"));
        EXPECT_EQ(control<QLabel>(venster, "LblSchrijf")->text(), "GEDCOM-export gereed");
        EXPECT_FALSE(knop->isEnabled());
        EXPECT_EQ(control(venster, "butAnnuleer")->text(), "OK");
        control(venster, "butAnnuleer")->click();
    });
    venster->ShowModal();
}

TEST(Gedcomexportvenster, HetAntwoordOverPrivacyGeldtVoorEenExport)
{
    const Privacystatus::Wacht zonderFilter(pfsNietToepassen);
    Testboom boom;
    const std::uint32_t jong = boom.persoon(u"Jong"_s, u"Vos"_s, gsMan, 2020);
    boom.persoon(u"Els"_s, u"Vos"_s);
    boom->personenlijst.selecteer({jong});
    QWidget eigenaar;
    for (const int antwoord : {ClsVensterbasis::mrJa, ClsVensterbasis::mrNee, ClsVensterbasis::mrAnnuleer}) {
        const QString pad = testmap() + u"uit%1.ged"_s.arg(antwoord);
        // Ticks on through both dialogs: first it answers the question, then it works the export
        // window.
        QTimer gebruiker;
        gebruiker.callOnTimeout([&] {
            auto* venster = qobject_cast<TDlgGedcomExport*>(QApplication::activeModalWidget());
            if (auto* vraag = qobject_cast<TDlgPrivacyFilter*>(QApplication::activeModalWidget())) {
                vraag->done(antwoord);
            } else if (venster) {
                // Stopped before the export, which may let events through and would start this
                // again.
                gebruiker.stop();
                // Only Jong is selected, out of two.
                EXPECT_TRUE(control<QLabel>(venster, "LblSchrijf")->text().startsWith(u"1 van de 2 personen"_s));
                // With the filter on, somebody born in 2020 is left out, and nobody remains. The
                // file is made all the same.
                if (antwoord == ClsVensterbasis::mrJa)
                    meldingscript().verwacht(u"Er staat niemand in het bestand"_s);
                control<QLineEdit>(venster, "Edit")->setText(pad);
                control(venster, "ButExport")->click();
                control(venster, "butAnnuleer")->click();
            }
        });
        gebruiker.start(0);
        TDlgGedcomExport::vraagEnToon(&eigenaar);
        EXPECT_EQ(QFile::exists(pad), antwoord != ClsVensterbasis::mrAnnuleer);
        // After cancel there is no file, so no name either; only the answer no lets Jong through.
        EXPECT_EQ(leesProefbytes(pad).contains("Jong"), antwoord == ClsVensterbasis::mrNee);
        EXPECT_EQ(Privacystatus::huidige(), pfsNietToepassen);
    }
}
