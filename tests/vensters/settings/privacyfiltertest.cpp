/*
 * Puts the privacy question on the screen and checks what comes back: apply, don't apply, or no
 * value when the question is broken off. The fixture owns the dialog and also registers itself as
 * the one who applies settings, so a test can read in one list of strings what was asked of the
 * rest of the program. Asking doesn't return before the question has ended, so clicks and checks
 * are queued beforehand on a zero timer and run while it is open. One test asks nothing and
 * watches the privacy status of the thread while messages are processed.
 */
#include "hulp/testomgeving.h"
#include "platform/berichten.h"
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
    // The registered pointer is this fixture itself, so it must be withdrawn before the fixture is
    // gone.
    ~DlgPrivacyFilterTest() override { zetInstellingentoepasser(nullptr); }
    void instellingenToepassen(int lettergrootte, bool herbouw) override
    {
        // Size 12 without a rebuild is noted as "12 0".
        toegepast << u"%1 %2"_s.arg(lettergrootte).arg(herbouw);
    }
    void toonProfielmenu(const QPoint&) override { toegepast << u"menu"_s; }

    void klik(const char* knop) { vraag.findChild<QAbstractButton*>(QLatin1String(knop))->click(); }
    // The action has to see to it that the question ends, otherwise this call keeps waiting.
    std::optional<int> stel(int nietToegepast, const std::function<void()>& actie)
    {
        QTimer::singleShot(0, &vraag, actie);
        return vraag.vraagPrivacyfilter(TDlgPrivacyFilter::rapportvraag, nietToegepast);
    }

    TDlgPrivacyFilter vraag;
    QStringList toegepast;
};
} // namespace

TEST_F(DlgPrivacyFilterTest, AskingAnswersAndLeavesTheThreadAsItWas)
{
    const int eerst = Privacystatus::huidige();
    PreferencesPrivacy.Active = false;
    // With the filter off the given status comes straight back. Nothing is queued here that could
    // press a button.
    EXPECT_EQ(vraag.vraagPrivacyfilter(TDlgPrivacyFilter::rapportvraag, pfsGevraagdNiet), pfsGevraagdNiet);

    PreferencesPrivacy.Active = true;
    EXPECT_EQ(stel(pfsGevraagdNiet,
                   [&] {
                       if (qEnvironmentVariableIsSet("KWISTEL_BEELDEN"))
                           vraag.grab().save(qEnvironmentVariable("KWISTEL_BEELDEN") + u"/privacyfilter.png"_s);
                       EXPECT_EQ(vraag.findChild<QLabel*>(u"LblGeboorte"_s)->text(), u"100 jaar na geboorte of");
                       EXPECT_EQ(vraag.findChild<QLabel*>(u"LblOverlijden"_s)->text(), u"0 jaar na overlijden");
                       // No profile files were made here; the last test makes two and then clicks
                       // this button.
                       EXPECT_FALSE(vraag.findChild<QWidget*>(u"imgIniFiles"_s)->isVisible());
                       klik("BtnJa");
                   }),
              pfsToepassen);
    // The same dialog object is asked again, so the earlier Yes must not linger in its answer.
    EXPECT_EQ(stel(pfsNietToepassen, [&] { klik("BtnNee"); }), pfsNietToepassen);

    // Whatever else ends the question publishes nobody.
    const std::function<void()> manieren[] = {[&] { klik("BtnAnnuleer"); }, [&] { vraag.close(); },
                                              [&] { vraag.hide(); }, [&] { vraag.reject(); }};
    // The status passed in is not a fallback: a broken-off question gives no value at all.
    for (const auto& manier : manieren)
        EXPECT_EQ(stel(pfsNietToepassen, manier), std::nullopt);
    EXPECT_EQ(Privacystatus::huidige(), eerst);
}

TEST_F(DlgPrivacyFilterTest, EnterAppliesTheFilterWhateverWasAnsweredBefore)
{
    for (const char* vorige : {"BtnNee", "BtnAnnuleer"}) {
        // The first round ends with the focus on No or Cancel. The second sends Return to whatever
        // has the focus, so it gives Yes only if opening the question puts the focus back.
        stel(pfsGevraagdNiet, [&] {
            vraag.findChild<QWidget*>(QLatin1String(vorige))->setFocus();
            klik(vorige);
        });
        EXPECT_EQ(stel(pfsGevraagdNiet, [&] { QTest::keyClick(vraag.focusWidget(), Qt::Key_Return); }), pfsToepassen);
    }
}

// A window that works while a filtered overview is made shows whole persons, and would store what it shows.
TEST_F(DlgPrivacyFilterTest, WhatHappensMeanwhileSeesWholePersons)
{
    const Privacystatus::Wacht overzicht(pfsToepassen);
    int gezien = pfsToepassen;
    QTimer::singleShot(0, &vraag, [&] { gezien = Privacystatus::huidige(); });
    // One round need not deliver the timer. The loop ends once the handler has read another status
    // than the one the guard set.
    while (gezien == pfsToepassen)
        verwerkBerichten();
    EXPECT_EQ(gezien, pfsNietToepassen);
    EXPECT_EQ(Privacystatus::huidige(), pfsToepassen);
}

TEST_F(DlgPrivacyFilterTest, SettingsCanBeChangedFromTheQuestion)
{
    const auto wijzig = [&](const std::function<void(TDlgInstellingen&)>& actie) {
        // Queued before the click, because the click returns only when the settings dialog has
        // closed.
        QTimer::singleShot(0, &vraag, [=] {
            auto* dialoog = qobject_cast<TDlgInstellingen*>(QApplication::activeModalWidget());
            ASSERT_TRUE(dialoog);
            EXPECT_EQ(dialoog->findChild<QStackedWidget*>()->currentWidget()->objectName(), u"tabPrivacy");
            actie(*dialoog);
            dialoog->findChild<QPushButton*>(u"ButOK"_s)->click();
        });
        klik("ButInstellingen");
    };
    const auto antwoord = stel(pfsGevraagdNiet, [&] {
        wijzig([](TDlgInstellingen& d) { d.findChild<QLineEdit*>(u"edtPrivacyRelatie"_s)->setText(u"60"_s); });
        EXPECT_TRUE(vraag.isVisible());
        EXPECT_EQ(vraag.findChild<QLabel*>(u"LblRelatie"_s)->text(), u"60 jaar na relatie of");
        // Switching the filter off ends the question without a button, and the answer is then the
        // status that was passed in.
        wijzig([](TDlgInstellingen& d) { d.findChild<QCheckBox*>(u"chkPrivacy"_s)->toggle(); });
    });
    EXPECT_EQ(antwoord, pfsGevraagdNiet);
    EXPECT_EQ(toegepast, QStringList({u"12 0"_s, u"12 0"_s}));
}

TEST_F(DlgPrivacyFilterTest, OpensWhereItWasAndOffersProfiles)
{
    QFile(testmap() + u"programma/Een.ini"_s).open(QIODevice::WriteOnly);
    QFile(testmap() + u"programma/Twee.ini"_s).open(QIODevice::WriteOnly);
    stel(pfsGevraagdNiet, [&] {
        // The centres of odd and even sizes differ by rounding, at most one pixel in each
        // direction.
        EXPECT_LE((vraag.geometry().center() - vraag.screen()->geometry().center()).manhattanLength(), 2);
        klik("imgIniFiles");
        vraag.move(80, 50);
        klik("BtnNee");
    });
    EXPECT_EQ(toegepast, QStringList(u"menu"_s));
    // The place is kept when the question closes, and the next one opens there.
    EXPECT_EQ(NsProgrammaSettings::PrivacyFilterDialog.ScreenTop, 50);
    stel(pfsGevraagdNiet, [&] {
        EXPECT_EQ(vraag.pos(), QPoint(80, 50));
        klik("BtnNee");
    });
}
