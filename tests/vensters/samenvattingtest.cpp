#include "app/vensters/sFrmPersoon.h"
#include "app/vensters/sFrmVensters.h"
#include "hulp/testboom.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "persons/sFrmSamenvatting.h"
#include "platform/vensters/rooster.h"
#include "services/nsKwistel.h"
#include "services/vensters/nsStyle.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QTest>
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
// The main window with a family, and a mouse over it.
struct Samenvatting : testing::Test {
    Samenvatting()
    {
        Privacystatus::zet(pfsNietToepassen);
        NsStyle::pasUiterlijkToe();
        NsProgrammaSettings::Screens.Visible = false;
        PreferencesScreenMain.ShowPersons = true;
        programmaSluit = programmaStart = false;
        {
            Testboom boom;
            jan = boom.persoon(u"Jan Willem"_s, u"Berg"_s, 1, 1850);
            anna = boom.persoon(u"Anna"_s, u"Bakker"_s, 0, 1853);
            hendrik = boom.persoon(u"Hendrik"_s, u"Berg"_s, 1, 1818);
            pieter = boom.persoon(u"Pieter"_s, u"Berg"_s, 1, 1876);
            const ClsPersoon oud = boom->geefPersoon(jan);
            ClsPersoon nieuw = oud;
            nieuw.roepnaamSet(boom->voornamen.voegTekstToe(u"Jan"_s, true));
            nieuw.geboorteplaatsSet(boom->plaatsen.voegTekstToe(u"Ede"_s, true));
            nieuw.overledenSet(1);
            nieuw.overlijdensdatumSet(ClsDatum(3, 11, 1922).waarde());
            nieuw.overlijdensplaatsSet(boom->plaatsen.voegTekstToe(u"Utrecht"_s, true));
            nieuw.notitieSet(boom->notities.voegTekstToe(u"Landbouwer op de hoeve <Nieuw Erf>. "_s.repeated(20), true));
            boom->schrijfPersoon(oud, nieuw, true);
            boom->voegKoppelingToe({jan, anna, ktPartner, 1});
            ClsRelatieRecord relatie(1);
            relatie.persoon1 = jan;
            relatie.persoon2 = anna;
            relatie.typeSet(rvHuwelijk);
            relatie.burgerlijkDatum = ClsDatum(3, 6, 1875).waarde();
            boom->schrijfRelatie(relatie, true);
            boom->voegKoppelingToe({hendrik, jan, ktKind, 0});
            boom->voegKoppelingToe({jan, pieter, ktKind, 1});
            boom->voegKoppelingToe({anna, pieter, ktKind, 1});
            boom->bewaar();
            pad = boom.pad;
        }
        venster = std::make_unique<TFrmPersoon>();
        FrmPersoon = venster.get();
        FrmVensters = new TFrmVensters(venster.get());
        FrmSamenvatting = new TFrmSamenvatting(venster.get(), false);
        venster->show();
        QApplication::setActiveWindow(venster.get());
        venster->openBestand(pad);
        venster->gaNaarPersoon(jan);
    }
    ~Samenvatting() override
    {
        if (Database)
            Database->zetGewijzigd(false);
        venster->sluitBestandMetVraag(false);
        venster.reset();
        PreferencesScreenMain.ShowPersons = false;
    }
    void beeld(QWidget* wat, const QString& naam)
    {
        const QString map = qEnvironmentVariable("KWISTEL_BEELDEN");
        if (!map.isEmpty())
            wat->grab().save(map + u'/' + naam + u".png"_s);
    }
    QList<TFrmSamenvatting*> apart() const // the windows that stay
    {
        QList<TFrmSamenvatting*> uit = venster->findChildren<TFrmSamenvatting*>();
        uit.removeOne(FrmSamenvatting.data());
        return uit;
    }
    static QString tekst(const QWidget* samenvatting)
    {
        return samenvatting->findChild<QTextBrowser*>()->toPlainText();
    }
    std::uint32_t jan, anna, hendrik, pieter;
    QString pad;
    std::unique_ptr<TFrmPersoon> venster;
};

TEST_F(Samenvatting, TellsWhoSomebodyIs)
{
    venster->actie("ActVensterSamenvatting")->trigger();
    TFrmSamenvatting* samenvatting = apart().at(0);
    std::puts(qPrintable(tekst(samenvatting)));
    beeld(samenvatting, u"samenvatting"_s);
    FrmSamenvatting->vulSamenvatting(100, 100, jan);
    beeld(FrmSamenvatting, u"zweef"_s);
}
} // namespace
