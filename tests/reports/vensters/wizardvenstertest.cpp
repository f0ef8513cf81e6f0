// The steps of the report wizard.
#include "hulp/testomgeving.h"
#include "reports/standaardsjablonen.h"
#include "reports/wizard/sDlgWizardRapport.h"
#include "settings/nsKwistelFolder.h"
#include <QTest>
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
struct Wizardvenster : testing::Test {
    Wizardvenster()
    {
        // The dialog already exists here, because its member initializer runs before this body; it
        // is shown once the templates are in place.
        plaatsStandaardsjablonen();
        wizard->show();
    }
    ~Wizardvenster() override
    {
        // The pointer is null if the dialog has destroyed itself, and then there is nothing to
        // hide; delete accepts null.
        if (wizard)
            wizard->hide();
        delete wizard;
    }
    QAbstractButton* knop(const char* naam) const { return wizard->findChild<QAbstractButton*>(naam); }
    QLineEdit* veld(const char* naam) const { return wizard->findChild<QLineEdit*>(naam); }
    QString stap() const { return wizard->findChild<QGroupBox*>("Stapkader")->title(); }
    void klik(std::initializer_list<const char*> namen) const
    {
        // click() does nothing on a greyed button, so the order of the names counts: a choice that
        // enables another has to come first.
        for (const char* naam : namen)
            knop(naam)->click();
    }

    const char* const verder = "WizzardVolgend";
    QPointer<TDlgWizardRapport> wizard = new TDlgWizardRapport(nullptr);
};

TEST_F(Wizardvenster, DeMapMoetInDeUitvoermapLiggen)
{
    EXPECT_FALSE(knop("WizzardPrevious")->isEnabled());
    klik({verder});
    // The second path starts with the output folder and climbs out of it with "..", so comparing
    // the beginning of the text would not be enough.
    for (const QString& map : {u"/elders"_s, NsKwistelFolder::geefRapportuitvoerFolder() + u"../elders"_s}) {
        veld("PlaatsMap")->setText(map);
        meldingscript().verwacht(u"De map moet in de standaarduitvoermap"_s);
        klik({verder});
        EXPECT_EQ(veld("PlaatsMap")->text(), NsKwistelFolder::geefWizardFolder());
    }
    // The folder ends up between double quotes in _METAPATH. A quote in it is refused and the
    // wizard stays at step 2.
    veld("PlaatsMap")->setText(u"mijn \"site\""_s);
    meldingscript().verwacht(u"aanhalingsteken"_s);
    klik({verder});
    EXPECT_EQ(stap(), u"Stap 2"_s);
    veld("PlaatsMap")->setText(u"site"_s);
    klik({verder});
    EXPECT_EQ(stap(), u"Stap 3"_s);
    klik({"WizzardPrevious", "WizzardPrevious"});
    EXPECT_EQ(stap(), u"Stap 1"_s);
}

TEST_F(Wizardvenster, DeKeuzesKomenInHetSjabloonEnOverschrijvenWordtGevraagd)
{
    QFile sjabloon(NsWizardRapport::sjabloonpad(u"Site"_s));
    QDir().mkpath(QFileInfo(sjabloon).path());
    ASSERT_TRUE(sjabloon.open(QIODevice::WriteOnly));
    sjabloon.close();

    // Goes from step 1 to step 3, where BereikVoor stays grey until BereikDeel is chosen.
    klik({verder, "PlaatsGenereer", verder});
    EXPECT_FALSE(knop("BereikVoor")->isEnabled());
    klik({"BereikDeel", "BereikVoor", "BereikNa", "BereikMan", verder});
    EXPECT_FALSE(knop("ExtraHoofd")->isEnabled());
    klik({"ExtraNaam", "ExtraHoofd"});
    wizard->findChild<QSpinBox*>("ExtraLetters")->setValue(2);
    klik({verder, verder});
    EXPECT_EQ(knop(verder)->text(), u"OK"_s);

    constexpr int ja = 6, nee = 7;
    // After the no the name field is empty and the button grey again, so the same name can be
    // typed once more for the yes.
    for (const int antwoord : {nee, ja}) {
        EXPECT_FALSE(knop(verder)->isEnabled());
        // Typed as keys, "../Site" comes out as Site in the question.
        QTest::keyClicks(veld("NaamMenuNaam"), u"../Site"_s);
        meldingscript().verwacht(u"Sjabloon Site bestaat al, overschrijven?"_s, antwoord);
        if (antwoord == ja)
            meldingscript().verwacht(u"Rapportbeschrijving is klaar"_s);
        klik({verder});
    }
    ASSERT_TRUE(sjabloon.open(QIODevice::ReadOnly));
    const QByteArray tekst = sjabloon.readAll();
    for (const char* deel : {"_METAPATH( \"Wizard/\" )", "_SETFILL(MOEDERSET, _ASCE,_MALE)", "_SUBS(1, 2)"})
        EXPECT_TRUE(tekst.contains(deel)) << deel;
}
} // namespace
