#include "check/sDlgWizardControle.h"
#include "check/sFrmControle.h"
#include "check/sFrmOnderhoud.h"
#include "check/sFrmTekstEdit.h"
#include "hulp/overzichtvanger.h"
#include "hulp/persoonvenster.h"
#include "platform/vensters/rooster.h"
#include "settings/sDlgPrivacyFilter.h"

using NsProgrammaSettings::Check;

namespace
{
template <class T = QAbstractButton> T* deel(const QWidget* venster, const char* naam)
{
    return venster->findChild<T*>(QLatin1String(naam));
}

// Does `werk` in the modal window that `open` shows.
void inDialoog(const std::function<void()>& open, const std::function<void(QWidget*)>& werk)
{
    QTimer::singleShot(0, [&] { werk(QApplication::activeModalWidget()); });
    open();
}

struct Controlevensters : Persoonvenster {
    void SetUp() override
    {
        start(maakBoom([](Testboom& boom) {
            boom.persoon(u"Jan"_s, u"Berg"_s, gsMan, 1850);
            boom.persoon(u"Jan"_s, u"Berg"_s, gsMan, 1850);
            boom.persoon(u"Kim"_s, u"A & B"_s, gsOnbekend);
        }));
        DlgPrivacyFilter = new TDlgPrivacyFilter(venster.get());
        venster->gaNaarPersoon(1);
    }
    void TearDown() override { delete std::exchange(DlgPrivacyFilter, nullptr); }
};
} // namespace

TEST_F(Controlevensters, HetVeldWaarinGetyptWordtVolgtEenSamenvoeging)
{
    Database->plaatsen.nieuweTekst(u"Leiden"_s, true);
    typ(u"_BIRTPLAC"_s, u"Leyden"_s, false);
    venster->actie("Huidigeveld1")->trigger();
    auto* onderhoud = venster->findChild<TFrmOnderhoud*>();
    ASSERT_TRUE(onderhoud);
    auto* lijst = deel<Rooster>(onderhoud, "GrdLijst");
    EXPECT_EQ(lijst->tekstVan(0, lijst->huidigeRij()), u"<b>Leyden</b>"_s);
    inDialoog([&] { deel(onderhoud, "ButModify")->click(); },
              [](QWidget* dialoog) {
                  deel<QPlainTextEdit>(dialoog, "edtTekst")->setPlainText(u" Leiden\n"_s);
                  deel(dialoog, "Button1")->click();
              });
    EXPECT_EQ(lijst->aantalRijen(), 2);
    EXPECT_EQ(tekst(u"_BIRTPLAC"), u"Leiden"_s);
    typ(u"_DEATPLAC"_s, u"Ede"_s); // writes the whole person again
    EXPECT_EQ(Database->plaatsen.leesTekst(Database->geefPersoon(1).geboorteplaatsGet()), u"Leiden"_s);
    EXPECT_EQ(lijst->aantalRijen(), 3);

    // Going to a use shows its page and keeps the result.
    venster->gaNaarPersoon(2);
    lijst->zetHuidigeRij(1);
    deel(onderhoud, "butZoek")->click();
    auto* gebruik = deel<Rooster>(onderhoud, "grdResultaat");
    gebruik->zetHuidigeRij(1);
    QTest::keyClick(gebruik, Qt::Key_Return);
    EXPECT_EQ(wie(), 1u);
    EXPECT_TRUE(veld(u"TabOverlijden")->isVisible());
    EXPECT_EQ(gebruik->tekstVan(1, 1), u"Plaats overlijden"_s);
    meldingscript().verwacht(u"De tekst is in gebruik"_s);
    QTest::keyClick(lijst, Qt::Key_Delete, Qt::ShiftModifier);
}

TEST_F(Controlevensters, ZoektekstEnOngewijzigdeTekstBlijvenHeel)
{
    venster->actie("Achternaam1")->trigger();
    auto* onderhoud = venster->findChild<TFrmOnderhoud*>();
    QTest::keyClicks(deel<QLineEdit>(onderhoud, "EdtZoek"), u"a"_s);
    EXPECT_EQ(deel<Rooster>(onderhoud, "GrdLijst")->tekstVan(0, 1), u"<b>a</b> &amp; B"_s);
    const QString vreemd = u"een\ntwee\r\ndrie\u00A0vier"_s;
    EXPECT_EQ(TFrmTekstEdit(onderhoud, {}, vreemd).tekst(), vreemd);
}

TEST_F(Controlevensters, VanWizardNaarResultaatEnOverzicht)
{
    inDialoog([&] { venster->actie("MenuStamboomControleer")->trigger(); },
              [](QWidget* wizard) {
                  QAbstractButton* volgende = deel(wizard, "ButVolgende");
                  deel(wizard, "ChkData")->click();
                  EXPECT_FALSE(volgende->isEnabled());
                  for (const char* keuze : {"ChkDubbel", "ChkGeslacht", "ChkLeeftijd"})
                      deel(wizard, keuze)->click();
                  volgende->click();
                  deel<QLineEdit>(wizard, "EdtLeeftijd")->setText(u"-1"_s);
                  meldingscript().verwacht(u"geheel getal"_s);
                  volgende->click();
                  EXPECT_FALSE(Check.Double);
                  deel(wizard, "ButVorige")->click();
                  deel(wizard, "ChkLeeftijd")->click();
                  volgende->click();
              });
    EXPECT_EQ(int(Check.AgeLimit), 100);
    auto* resultaat = venster->findChild<TFrmControle*>();
    ASSERT_TRUE(resultaat && resultaat->isVisible());
    auto* lijst = deel<Rooster>(resultaat, "List");
    ASSERT_EQ(lijst->aantalRijen(), 2);
    EXPECT_EQ(lijst->tekstVan(0, 1).count(u"<b>"_s), 2);
    QTest::keyClick(lijst, Qt::Key_End);
    QTest::keyClick(lijst, Qt::Key_Up);
    EXPECT_EQ(wie(), 3u);

    const Overzichtvanger vanger;
    PreferencesPrivacy.Active = true;
    inDialoog([&] { deel(resultaat, "ButInstelling")->click(); },
              [](QWidget* vraag) { static_cast<QDialog*>(vraag)->done(ClsVensterbasis::mrNee); });
    ASSERT_EQ(vanger.paginas.size(), 1);
    EXPECT_EQ(vanger.paginas[0].count(u"[JUMP]"_s), 3);
    EXPECT_EQ(Privacystatus::huidige(), pfsNietToepassen);
}

TEST_F(Controlevensters, DeHuidigePersoon)
{
    meldingscript().verwacht(u"Er zijn geen fouten gevonden."_s);
    venster->actie("MenuPersoonControleer")->trigger();
    EXPECT_FALSE(venster->findChild<TFrmControle*>());
    Check.Age = true;
    Check.Mark = true;
    venster->actie("MenuPersoonControleer")->trigger();
    EXPECT_TRUE(venster->findChild<TFrmControle*>());
    EXPECT_TRUE(huidigePersoon->persoon.overledenGet()); // a later edit must not write the old copy back
}
