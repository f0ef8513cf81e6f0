#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/clsWerkmap.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/buitenwereld.h"
#include "platform/clsThread.h"
#include "platform/diagnose.h"
#include "platform/uitzondering.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "services/vensters/clsKwistelHelp.h"
#include "storage/nsInpakken.h"
#include "ui_sFrmPersoon.h"
#include <QSessionManager>
#include <QtWidgets>

using namespace Qt::StringLiterals;

// The person that is shown now is shown again at the next opening. Nobody loses anything when that can't be written.
void TFrmPersoon::schrijfHeader()
{
    try {
        if (Database && Database->geopend)
            Database->schrijfHeader();
    } catch (const Exception& fout) {
        Diagnose::uitzondering(u"TFrmPersoon::schrijfHeader"_s, fout);
        Logboek::schrijfLogregel(u"[FOUT] "_s + fout.Message);
    }
}

namespace
{
// Somebody deleted the tree file or cut it short while it was open here. Closing takes the work folder away, and with
// it all there is.
bool isStamboombestandStuk()
{
    return Database && Database->geopend && !Database->onvolledig &&
           NsBestand::vingerafdruk(Database->stamboompad).isEmpty();
}

QString vraagOpslaan(bool isStuk)
{
    const auto v = [](const char16_t* text) { return ClsVertaler::vertaal(QString::fromUtf16(text)); };
    const QString alinea = u"\r\n\r\n"_s;
    if (isStuk) // who changed nothing would say no to the other question
        return v(u"Het stamboombestand is verwijderd, hernoemd, verplaatst of beschadigd, of de schijf is weg:") +
               u"\r\n"_s + Database->stamboompad + alinea + v(u"De stamboom daar opnieuw opslaan?") + alinea +
               v(u"Met Nee bent u alles kwijt wat niet ook ergens anders staat.");
    return v(u"Bestand") + u' ' + Database->stamboompad + u' ' + v(u"is aangepast") + u'.' + alinea +
           v(u"Wijzigingen opslaan?") + alinea +
           v(u"Met Nee vervalt alles wat u sinds de vorige keer opslaan hebt gewijzigd.");
}
} // namespace

bool TFrmPersoon::sluitBestandMetVraag(bool metAnnuleer)
{
    Q_EMIT boomsignalen().sluitenGevraagd();
    if (!bewaarSjablonenMetVraag())
        return false;
    veldVastleggen();
    if (const bool isStuk = !staatElders && isStamboombestandStuk(); isStuk || isGewijzigd()) {
        const Antwoord antwoord = stelVraag(vraagOpslaan(isStuk), metAnnuleer);
        if (antwoord == Antwoord::annuleer)
            return false;
        if (antwoord == Antwoord::ja) {
            if (!bewaarBestand())
                return false; // the user has been told why; the tree is still open with everything in it
        } else {
            Logboek::schrijfLogregel(u"***** Wijzigingen zijn NIET bewaard *****"_s);
            Database->zetGewijzigd(false);
            ClsWerkmap::vergeetWijzigingen(Database->werkmap); // the question about a backup may stand for hours
        }
    }
    if (!Database)
        return true;
    schrijfHeader();
    const QScopedValueRollback vullen(bezigMetBijwerken, true);
    openVenstersOnthouden();
    Q_EMIT boomsignalen().stamboomSluit();
    ClsThread::stopAlle(ClsThread::Bereik::stamboom); // before the windows that they report to are closed
    if (FrmVensters)
        FrmVensters->CloseAll();
    if (uitgebreidLoggen)
        Logboek::schrijfLogregel(u"Files dirty: "_s + Database->geefGewijzigdeOnderdelen());
    voerVeiligUit("TFrmPersoon::veiligheidskopieBijSluiten", [this] { veiligheidskopieBijSluiten(); });
    stamboomSluiten();
    return true;
}

void TFrmPersoon::stamboomSluiten()
{
    vorigePersonen.clear();
    volgendePersonen.clear();
    huidigePersoon.reset();
    {
        const bool bruikbaar = isEnabled();
        const auto herstel = qScopeGuard([&] { setEnabled(bruikbaar); });
        setEnabled(false);
        sluitOpenStamboom();
    }
    vensterverwijzingen.leegmaken();
    volgBladwijzers();
    zetVenstertitel();
    menuStatusBijwerken();
}

void TFrmPersoon::FormClose(Sluitactie& actie)
{
    if (programmaStart) {
        QCoreApplication::exit();
        return;
    }
    actie = Sluitactie::weiger; // also when something goes wrong
    veldVastleggen();
    if (!sessieEinde && !isGewijzigd() &&
        stelVraagOnthoudVast(Onthoudvraag::afsluiten, omAltijdJa, ClsVertaler::vertaal(u"Kwistel afsluiten?"_s)) !=
            Antwoord::ja)
        return;
    if (!sluitBestandMetVraag(true))
        return;
    try {
        vensterInstellingenBewaren();
    } catch (const Exception& fout) { // a full disk must not keep the program open
        Diagnose::uitzondering(u"TFrmPersoon::vensterInstellingenBewaren"_s, fout);
        toonFout(fout.Message);
    }
    programmaSluit = true;
    ClsKwistelHelp::sluit();
    actie = Sluitactie::verberg;
    QCoreApplication::exit();
}

bool TFrmPersoon::herstart(bool metAnnuleer, const QStringList& argumenten)
{
    if (!sluitBestandMetVraag(metAnnuleer))
        return false;
    vensterInstellingenBewaren();
    programmaSluit = true;
    buitenwereld().startProgramma(buitenwereld().programmabestand(), argumenten);
    QCoreApplication::exit();
    return true;
}

// Nobody can be asked any more. The work folder keeps the changes, with what was just typed: the next start finds them.
void TFrmPersoon::legAllesVast()
{
    const QScopedValueRollback stil(stilleModus, true);
    if (Database)
        Database->herstelWerkmap();
    veldVastleggenOnderweg();
    Q_EMIT boomsignalen().invoerVastleggen();
    schrijfHeader();
}

// As at the end of a session without a session manager.
void TFrmPersoon::breekAf()
{
    voerVeiligUit("TFrmPersoon::breekAf", [this] { legAllesVast(); });
    std::_Exit(0); // closing would take the work folder away
}

// The user logs off, or the computer is shut down.
void TFrmPersoon::sessieEindigt(QSessionManager& sessie)
{
    if (!sessie.allowsInteraction()) {
        legAllesVast();
        return;
    }
    // A dialog that is being filled in works on the open tree, and holds what the user typed.
    if (QApplication::activeModalWidget()) {
        sessie.cancel();
        return;
    }
    const QScopedValueRollback zonderVraag(sessieEinde, true);
    if (!close())
        sessie.cancel();
    sessie.release();
}
