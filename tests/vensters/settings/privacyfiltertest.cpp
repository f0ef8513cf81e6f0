#include "hulp/testomgeving.h"
#include "services/nsKwistel.h"
#include "services/vensters/nsStyle.h"
#include "settings/instellingentoepasser.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/sDlgInstellingen.h"
#include "settings/sDlgPrivacyFilter.h"
#include <QTest>
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
class DlgPrivacyFilterTest : public ::testing::Test, public IInstellingentoepasser
{
protected:
    DlgPrivacyFilterTest()
    {
        NsStyle::pasUiterlijkToe();
        zetInstellingentoepasser(this);
    }
    ~DlgPrivacyFilterTest() override { zetInstellingentoepasser(nullptr); }
    void instellingenToepassen(int lettergrootte, bool herbouw) override
    {
        toegepast << u"%1 %2"_s.arg(lettergrootte).arg(herbouw);
    }
    void toonProfielmenu(const QPoint&) override { toegepast << u"menu"_s; }

    void klik(const char* knop) { vraag.findChild<QAbstractButton*>(QLatin1String(knop))->click(); }
    bool stel(int nietToegepast, const std::function<void()>& actie)
    {
        QTimer::singleShot(0, &vraag, actie);
        return vraag.vraagPrivacyfilter(TDlgPrivacyFilter::rapportvraag, nietToegepast);
    }

    TDlgPrivacyFilter vraag;
    QStringList toegepast;
};
} // namespace

TEST_F(DlgPrivacyFilterTest, AnswersBecomeTheStatusOfTheThread)
{
    PreferencesPrivacy.Active = false;
    EXPECT_FALSE(vraag.vraagPrivacyfilter(TDlgPrivacyFilter::rapportvraag, pfsGevraagdNiet));
    EXPECT_EQ(Privacystatus::huidige(), pfsGevraagdNiet);

    PreferencesPrivacy.Active = true;
    EXPECT_FALSE(stel(pfsGevraagdNiet, [&] {
        if (qEnvironmentVariableIsSet("KWISTEL_BEELDEN"))
            vraag.grab().save(qEnvironmentVariable("KWISTEL_BEELDEN") + u"/privacyfilter.png"_s);
        EXPECT_EQ(vraag.findChild<QLabel*>(u"LblGeboorte"_s)->text(), u"100 jaar na geboorte of");
        EXPECT_EQ(vraag.findChild<QLabel*>(u"LblOverlijden"_s)->text(), u"0 jaar na overlijden");
        EXPECT_FALSE(vraag.findChild<QWidget*>(u"imgIniFiles"_s)->isVisible());
        klik("BtnJa");
    }));
    EXPECT_EQ(Privacystatus::huidige(), pfsToepassen);
    EXPECT_FALSE(stel(pfsNietToepassen, [&] { klik("BtnNee"); }));
    EXPECT_EQ(Privacystatus::huidige(), pfsNietToepassen);

    // Whatever else ends the question publishes nobody.
    Privacystatus::zet(pfsGevraagdNiet);
    const std::function<void()> manieren[] = {[&] { klik("BtnAnnuleer"); }, [&] { vraag.close(); },
                                              [&] { vraag.hide(); }, [&] { vraag.reject(); }};
    for (const auto& manier : manieren) {
        EXPECT_TRUE(stel(pfsNietToepassen, manier));
        EXPECT_EQ(Privacystatus::huidige(), pfsGevraagdNiet);
    }
}

TEST_F(DlgPrivacyFilterTest, EnterAppliesTheFilterWhateverWasAnsweredBefore)
{
    for (const char* vorige : {"BtnNee", "BtnAnnuleer"}) {
        stel(pfsGevraagdNiet, [&] {
            vraag.findChild<QWidget*>(QLatin1String(vorige))->setFocus();
            klik(vorige);
        });
        Privacystatus::zet(pfsGevraagdNiet);
        EXPECT_FALSE(stel(pfsGevraagdNiet, [&] { QTest::keyClick(vraag.focusWidget(), Qt::Key_Return); }));
        EXPECT_EQ(Privacystatus::huidige(), pfsToepassen);
    }
}

TEST_F(DlgPrivacyFilterTest, SettingsCanBeChangedFromTheQuestion)
{
    const auto wijzig = [&](const std::function<void(TDlgInstellingen&)>& actie) {
        QTimer::singleShot(0, &vraag, [=] {
            auto* dialoog = qobject_cast<TDlgInstellingen*>(QApplication::activeModalWidget());
            ASSERT_TRUE(dialoog);
            EXPECT_EQ(dialoog->findChild<QStackedWidget*>()->currentWidget()->objectName(), u"tabPrivacy");
            actie(*dialoog);
            dialoog->findChild<QPushButton*>(u"ButOK"_s)->click();
        });
        klik("ButInstellingen");
    };
    EXPECT_FALSE(stel(pfsGevraagdNiet, [&] {
        wijzig([](TDlgInstellingen& d) { d.findChild<QLineEdit*>(u"edtPrivacyRelatie"_s)->setText(u"60"_s); });
        EXPECT_TRUE(vraag.isVisible());
        EXPECT_EQ(vraag.findChild<QLabel*>(u"LblRelatie"_s)->text(), u"60 jaar na relatie of");
        wijzig([](TDlgInstellingen& d) { d.findChild<QCheckBox*>(u"chkPrivacy"_s)->toggle(); });
    }));
    EXPECT_EQ(Privacystatus::huidige(), pfsGevraagdNiet);
    EXPECT_EQ(toegepast, QStringList({u"12 0"_s, u"12 0"_s}));
}

TEST_F(DlgPrivacyFilterTest, OpensWhereItWasAndOffersProfiles)
{
    QFile(testmap() + u"programma/Een.ini"_s).open(QIODevice::WriteOnly);
    QFile(testmap() + u"programma/Twee.ini"_s).open(QIODevice::WriteOnly);
    stel(pfsGevraagdNiet, [&] {
        EXPECT_LE((vraag.geometry().center() - vraag.screen()->geometry().center()).manhattanLength(), 2);
        klik("imgIniFiles");
        vraag.move(80, 50);
        klik("BtnNee");
    });
    EXPECT_EQ(toegepast, QStringList(u"menu"_s));
    EXPECT_EQ(NsProgrammaSettings::PrivacyFilterDialog.ScreenTop, 50);
    stel(pfsGevraagdNiet, [&] {
        EXPECT_EQ(vraag.pos(), QPoint(80, 50));
        klik("BtnNee");
    });
}
