/*
 * Takes one template run from preparation to result. genereer fills loop and makes the worker;
 * start sets it going, from FormShow or at the debugger's call. When the worker ends, rapportKlaar
 * reads the outcome from loop.rapportStatus and either closes the window or turns its button into
 * OK. stand tracks the run on the window's side, while the status and rapportAfbreken in loop also
 * reach the worker. eigenMap names the run's folder until ruimOp deletes it or toonVoorbeeld hands
 * it to the preview.
 */
#include "reports/sFrmRapport.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/vensters/veilig.h"
#include "reports/clsThreadRapport.h"
#include "reports/nsRapportHelper.h"
#include "reports/sFrmPreview.h"
#include "reports/sFrmSjabDialog.h"
#include "reports/sFrmSjabTabbladDialoog.h"
#include "reports/vensters/logvak.h"
#include "services/clsVertaler.h"
#include "services/eigenmap.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include "services/vensters/vensterplaats.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/rapportmap.h"
#include "ui_sFrmRapport.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::ReportDialog;

namespace
{
constexpr int vensterbreedte = 379, hoogteMetDetails = 348; // at font size 10

bool isHtml(const QString& bestand)
{
    return bestand.endsWith(u".html", Qt::CaseInsensitive) || bestand.endsWith(u".htm", Qt::CaseInsensitive);
}

QWidget* hoofdvensterVan(QWidget* venster)
{
    QWidget* eigenaar = venster->parentWidget();
    while (eigenaar && eigenaar->parentWidget())
        eigenaar = eigenaar->parentWidget();
    return eigenaar;
}
} // namespace

TFrmRapport::TFrmRapport(QWidget* eigenaar, IRapportdebugger* debugger, int privacyModus,
                         const QString& invoegtoepassingsmap)
    : ClsVensterbasis(eigenaar), ui(new Ui::FrmRapport), debugger(debugger), privacyModus(privacyModus)
{
    setWindowFlags(Qt::Dialog);
    bouw(*ui);
    loop.rapportInvoegtoepassingsmap = invoegtoepassingsmap;
    connect(ui->Afbreken, &QPushButton::clicked, this,
            veilig("TFrmRapport::AfbrekenClick", [this] { AfbrekenClick(); }));
    connect(ui->Details, &QPushButton::clicked, this, veilig("TFrmRapport::DetailsClick", [this] { DetailsClick(); }));
    toonDetails(ReportDialog.ShowDetails);
}

TFrmRapport::~TFrmRapport()
{
    if (worker) {
        // The callback goes first, so the end of the worker cannot call rapportKlaar on an object
        // that is being destroyed; the flag is up before the worker is deleted.
        worker->OnTerminate = nullptr;
        loop.rapportAfbreken = true;
        worker.reset();
    }
    // A result that was not opened stays for the user to fetch.
    if (resultaatbestand.isEmpty() || !Bestandssysteem::ligtIn(resultaatbestand, eigenMap))
        ruimOp();
}

void TFrmRapport::pasLettertypeAan()
{
    ClsVensterbasis::pasLettertypeAan();
    ui->Log->setFont(vasteLetter());
}

void TFrmRapport::genereer(const QString& sjabloon, bool zonderLibUser, bool houdOpen, std::vector<ClsPersoon> personen)
{
    openHouden = houdOpen;
    eigenMap = maakVerseRapportmap();
    loop.rapportSjabloonnaam = sjabloon;
    loop.rapportZonderLibUser = zonderLibUser;
    loop.rapportUitvoermap = eigenMap;
    loop.rapportPersonen = std::move(personen);

    // The base is private, so make_unique could not convert TFrmRapport itself; the conversion has
    // to happen here, inside the class.
    IRapportvenster& venster = *this;
    worker = std::make_unique<ClsThreadRapport>(loop, *Database, venster);
    worker->OnTerminate = veilig("TFrmRapport::rapportKlaar", [this] { rapportKlaar(); });
    // Bound to the worker's thread id and set before start, so the run has its privacy mode from
    // its first step.
    Privacystatus::zetVan(worker->threadId(), privacyModus);

    ui->Naam->setText(ClsVertaler::vertaal(u"Gereed voor genereren van rapport"_s) + u' ' +
                      NsBestand::bestandsnaamUitPad(sjabloon));
    if (debugger)
        return;
    // FormShow starts the run from within this call, which returns once the window closes; a
    // preview asked for meanwhile opens only then.
    ShowModal();
    if (voorbeeldNaSluiten)
        toonVoorbeeld();
}

// ---- the controls of a run

void TFrmRapport::start()
{
    // Works from stand: a prepared run is launched, a running one is released from a pause, and a
    // finished one is left alone.
    if (stand == Stand::voorbereid) {
        stand = Stand::bezig;
        loop.rapportStatus = rsGestart;
        worker->start();
    } else if (stand == Stand::bezig) {
        int gepauzeerd = rsGepauzeerd; // the worker may have written its outcome in the meantime
        // Only rsGepauzeerd is replaced; if rsKlaar is already there, the exchange fails and the
        // outcome stays.
        loop.rapportStatus.compare_exchange_strong(gepauzeerd, rsGestart);
        worker->hervat();
    }
}

void TFrmRapport::startEnWacht()
{
    start();
    worker->wacht();
}

void TFrmRapport::pauzeer()
{
    if (stand != Stand::bezig)
        return;
    // Tries both running states: with rsBezig found, the first exchange fails and the second
    // succeeds, while an outcome such as rsKlaar survives both. A failed exchange writes the found
    // value into bezig, which is only this round's copy.
    for (int bezig : {rsGestart, rsBezig})
        loop.rapportStatus.compare_exchange_strong(bezig, rsGepauzeerd);
    worker->pauzeer();
}

void TFrmRapport::stop()
{
    // The flag goes up before the worker is released, so a held run wakes to the request to stop.
    // A run not yet started is launched with the flag set and waited for as well, so genereer must
    // have made the worker.
    loop.rapportAfbreken = true;
    if (stand != Stand::afgelopen)
        startEnWacht();
    if (resultaatbestand.isEmpty()) // else the run was through before it heard of this
        ruimOp();
}

void TFrmRapport::AfbrekenClick()
{
    // One button with two roles: it stops a run that is under way, and afterwards, as OK, opens
    // the result and closes.
    if (stand == Stand::bezig)
        return stop();
    toonResultaat();
    zetModaalResultaat(mrOk);
}

// ---- the end of a run

void TFrmRapport::rapportKlaar()
{
    stand = Stand::afgelopen;
    ui->Voortgang->setValue(ui->Voortgang->maximum());
    loop.rapportPersonen.clear();
    const int afloop = loop.rapportStatus;
    if (debugger) {
        // Asked before the debugger hears of the end, so nothing it does in that call changes the
        // choice made here.
        const bool alleenControle = debugger->controleertMap();
        debugger->rapportKlaar(afloop);
        if (alleenControle)
            return ruimOp();
    }
    if (afloop != rsKlaar)
        ruimOp();
    if (afloop == rsSjabloonfouten) {
        toonDetails(true);
        return wachtOpOk(u"Afgebroken wegens fouten in het sjabloon"_s);
    }
    if (afloop == rsGestoptDoorToken) {
        ::toonFout(ClsVertaler::vertaal(u"Huidige persoon mag niet gepubliceerd worden"_s) + u".\r\n\r\n"_s +
                   ClsVertaler::vertaal(u"Is het rapport voor uzelf, maak het dan opnieuw en antwoord Nee op de vraag "
                                        u"over het privacyfilter. Heeft deze persoon toestemming gegeven, vink dat dan "
                                        u"aan op het tabblad Diversen."_s));
        return zetModaalResultaat(mrAnnuleer);
    }
    if (afloop != rsKlaar)
        return wachtOpOk(u"Export afgebroken"_s);

    const QString bestand =
        Bestandssysteem::zoekBestand(NsBestand::metScheider(loop.rapportUitvoermap) + loop.rapportResultaatbestand);
    // Without a file name the path would be the folder itself, which exists; the demand for an
    // extension keeps that from passing as a result.
    if (!loop.rapportUitvoermap.isEmpty() && !NsBestand::extensieUitPad(loop.rapportResultaatbestand).isEmpty() &&
        Bestandssysteem::bestaat(bestand))
        resultaatbestand = bestand;
    if (openHouden || resultaatbestand.isEmpty())
        return wachtOpOk(u"Gereed"_s);
    // With the window still open this only notes the preview; closing at the end of this method
    // lets genereer open it.
    if (isHtml(resultaatbestand)) {
        toonResultaat();
    } else { // the user fetches it himself
        const QString bericht = ClsVertaler::vertaal(u"Het rapport staat in"_s) + u' ' + resultaatbestand;
        Logboek::schrijfLogregel(bericht);
        if (debugger)
            Q_EMIT boomsignalen().meldAfgerond(bericht);
        else // the status bar may lie behind the window that started the report
            ::toonInformatie(bericht);
    }
    zetModaalResultaat(mrAnnuleer);
}

void TFrmRapport::wachtOpOk(const QString& afloop)
{
    ui->Naam->setText(ClsVertaler::vertaal(afloop));
    ui->Afbreken->setText(ClsVertaler::vertaal(u"OK"_s));
}

void TFrmRapport::toonResultaat()
{
    // A rapport.pdf goes to the desktop's own program, a rapport.html or a name ending in a dot to
    // the preview.
    if (resultaatbestand.isEmpty())
        ruimOp();
    else if (!isHtml(resultaatbestand) && !resultaatbestand.endsWith(u'.'))
        buitenwereld().open(QUrl::fromLocalFile(resultaatbestand));
    else if (isVisible())
        voorbeeldNaSluiten = true;
    else
        toonVoorbeeld();
}

void TFrmRapport::toonVoorbeeld()
{
    const bool isTijdelijk =
        NsBestand::zonderExtensie(loop.rapportResultaatbestand).compare(u"KwistelTmp", Qt::CaseInsensitive) == 0;
    // Its parent is the topmost window and not this one, which would take the preview along when
    // it is destroyed.
    auto voorbeeld = std::make_unique<TFrmPreview>(hoofdvensterVan(this));
    voorbeeld->toon(resultaatbestand, loop.rapportUitvoersoort, false, true, !isTijdelijk);
    // The exchange empties eigenMap as it passes the folder on, so neither ruimOp nor the
    // destructor deletes files the preview still shows.
    if (Bestandssysteem::ligtIn(resultaatbestand, eigenMap))
        voorbeeld->verwijderBijSluiten(std::exchange(eigenMap, {}));
    haalNaarVoren(voorbeeld.release());
}

void TFrmRapport::ruimOp()
{
    // Emptied before the deletion, so a second call does nothing.
    if (!eigenMap.isEmpty())
        Eigenmap::verwijder(std::exchange(eigenMap, {}));
}

// ---- the window

void TFrmRapport::FormShow()
{
    zetOpPlaats(this, ReportDialog, Plaatsvolgorde::linksBoven);
    if (stand != Stand::voorbereid || !worker)
        return;
    ui->Afbreken->setText(ClsVertaler::vertaal(u"Annuleer"_s));
    ui->Naam->setText(ClsVertaler::vertaal(u"Bezig met het genereren van rapport"_s) + u' ' +
                      NsRapportHelper::geefRapportnaam(loop.rapportSjabloonnaam));
    start();
}

void TFrmRapport::FormHide()
{
    onthoudPlaats(this, ReportDialog, Plaatsvolgorde::linksBoven);
}

void TFrmRapport::FormDeactivate()
{
    FormHide();
}

void TFrmRapport::FormClose(Sluitactie&)
{
    if (stand == Stand::bezig)
        stop();
}

bool TFrmRapport::stopWerk()
{
    if (stand != Stand::bezig)
        return false;
    AfbrekenClick();
    return true;
}

void TFrmRapport::DetailsClick()
{
    ReportDialog.ShowDetails = ui->Log->isHidden();
    toonDetails(ReportDialog.ShowDetails);
}

void TFrmRapport::toonDetails(bool tonen)
{
    const QString details = ClsVertaler::vertaal(u"Details"_s);
    ui->Details->setText(tonen ? u"<< "_s + details : details + u" >>"_s);
    ui->Log->setVisible(tonen);
    ui->Naam->setMinimumHeight(2 * ui->Naam->fontMetrics().lineSpacing()); // a long name takes a second line
    layout()->activate();
    const QSize kleinste(NsStyle::schaal(vensterbreedte), layout()->totalMinimumSize().height());
    setMinimumSize(kleinste);
    // Without details the minimum and maximum are equal, which fixes the size; with the log in
    // sight the user may stretch the window.
    setMaximumSize(tonen ? QSize(QWIDGETSIZE_MAX, QWIDGETSIZE_MAX) : kleinste);
    if (tonen)
        resize(size().expandedTo({0, NsStyle::schaal(hoogteMetDetails)}));
    if (isVisible())
        corrigeerVensterpositie(this);
}

// ---- what the report thread asks

void TFrmRapport::toonUitvoer(const QString& tekst)
{
    if (!debugger) // which has an output field of its own
        schrijfInLogvak(ui->Log, tekst);
}

// A report that the user has stopped neither tells nor asks anything more: the main thread may be waiting for it.
void TFrmRapport::toonFout(const QString& tekst)
{
    if (!loop.rapportAfbreken)
        toonBericht(tekst, u"Fout"_s, IMeldingen::Soort::fout);
}

void TFrmRapport::toonInformatie(const QString& tekst)
{
    if (!loop.rapportAfbreken)
        toonBericht(tekst, u"Informatie"_s, IMeldingen::Soort::informatie);
}

// A template may tell something in a loop, and the button that stops it lies behind the message. So from the second
// message on there is one in front as well.
void TFrmRapport::toonBericht(const QString& tekst, const QString& titel, IMeldingen::Soort soort)
{
    // Reads the current handler by swapping it out and straight back in.
    IMeldingen* const deur = zetMeldingen(nullptr);
    zetMeldingen(deur);
    if (!deur || stilleModus)
        return;
    const IMeldingen::Vraag bericht{ClsVertaler::vertaal(tekst), ClsVertaler::vertaal(titel), soort, omGeen,
                                    ++berichten > 1};
    // Only the flag, as stop would wait for the worker while the worker waits for this message.
    if (deur->toon(bericht).resultaat == IMeldingen::knopAnnuleer)
        loop.rapportAfbreken = true;
}

void TFrmRapport::toonVoortgang(int positie, int maximum)
{
    // QProgressBar shows a busy bar when its range is 0 to 0, so the maximum is at least 1;
    // position 120 of 100 becomes 100.
    ui->Voortgang->setMaximum(std::max(maximum, 1));
    ui->Voortgang->setValue(std::clamp(positie, 0, ui->Voortgang->maximum()));
}

bool TFrmRapport::gebruikersDialoog(Sjabloondialoog& dialoog)
{
    // After a stop the question is not even shown. A window that is not on screen, as in a
    // debugger run, leaves the dialog to its parent.
    return !loop.rapportAfbreken && TFrmSjabDialog::vraag(isVisible() ? this : parentWidget(), dialoog);
}

bool TFrmRapport::gebruikersTabbladDialoog(Sjabloontabbladdialoog& dialoog)
{
    return !loop.rapportAfbreken && TFrmSjabTabbladDialoog::vraag(isVisible() ? this : parentWidget(), dialoog);
}
