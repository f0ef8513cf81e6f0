/*
 * Opens a family tree, a backup copy or an HTML overview, whether the path comes from the file
 * dialog, the menu of recent files or the start of the program. These routes meet in openBestand,
 * which turns a wrong path away before the present tree is closed and then hands over to
 * OpenStamboom or OpenVeiligheidskopie. Once the new tree is in the global Database, naOpenen
 * shows its last person, after which questions, the background check and the other windows follow.
 * Several of these steps can end without a tree, so Database is tested again after them.
 */
#include "database/bestandsversie.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/eigenMappen.h"
#include "database/nsEigenschappen.h"
#include "database/vervanging.h"
#include "lists/materiaalbeheer.h"
#include "lists/sCmpPersonenlijst.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
#include "platform/uitzondering.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "sFrmPersoon.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "services/vensters/kiesMap.h"
#include "services/vensters/schermhulp.h"
#include "services/voortgang.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/clsDatabaseHeader.h"
#include "storage/clsKwistelVersie.h"
#include "storage/nsDeelbestanden.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
void meldOpenfout(const QString& melding, const QString& logtekst)
{
    toonFout(melding);
    Logboek::schrijfLogregel(u"Bestand openen: [FOUT] "_s + logtekst);
}

// The test looks at the name alone and ignores case, so "Smit.KWX" counts as a backup copy just as
// "Smit.kwx" does.
bool isVeiligheidskopie(const QString& pad)
{
    return pad.endsWith(u".kwx", Qt::CaseInsensitive);
}

void meldInGebruik(const QString& pad)
{
    toonInformatie(vertaald(u"Het bestand"_s) + u' ' + pad + u' ' +
                   vertaald(u"is al in een andere Kwistel-sessie geopend"_s));
}
} // namespace

void TFrmPersoon::MenuBestandOpenClick()
{
    QFileDialog DlgOpen(this, vertaald(u"Open Kwistel-bestand"_s));
    DlgOpen.setObjectName(u"DlgOpen"_s);
    DlgOpen.setFileMode(QFileDialog::ExistingFile);
    // Qt separates the patterns of one filter by spaces. The translated texts use semicolons, so
    // "(*.kwsb; *.kwb)" becomes "(*.kwsb *.kwb)" here; with the semicolon left in, the first
    // pattern would be "*.kwsb;" and match no tree.
    DlgOpen.setNameFilters({vertaald(u"Kwistel-bestanden (*.kwsb; *.kwb)"_s).replace(u"; "_s, u" "_s),
                            vertaald(u"Veiligheidskopie (*.kwx)"_s),
                            vertaald(u"Overzicht (*.htm;*.html;*.shtm;*.shtml)"_s).replace(u';', u' ')});
    NsBestand::zetUitleg(DlgOpen, vertaald(u"Een veiligheidskopie terugzetten? Kies die soort bij Bestanden van type. "
                                           "De kopieën staan in:"_s) +
                                      u' ' + NsKwistelFolder::geefVeiligheidskopieFolder());
    const QString& vorige = NsProgrammaSettings::Path.FileOpen;
    DlgOpen.setDirectory(vorige.isEmpty() ? NsKwistelFolder::geefStambomenFolder() : vorige);
    // Backup copies lie in a folder of their own, so the dialog jumps there when that kind is
    // chosen. Choosing another kind afterwards leaves the folder where it is.
    connect(&DlgOpen, &QFileDialog::filterSelected, &DlgOpen, [&DlgOpen](const QString& soort) {
        if (soort.contains(u"*.kwx"_s))
            DlgOpen.setDirectory(NsKwistelFolder::geefVeiligheidskopieFolder());
    });
    if (DlgOpen.exec() != QDialog::Accepted || DlgOpen.selectedFiles().isEmpty())
        return;
    const QString pad = DlgOpen.selectedFiles().constFirst();
    // Here or elsewhere: the user chose it, and wonders why nothing happens.
    if (!isVeiligheidskopie(pad) && NsBestand::stamboomInGebruik(pad))
        return meldInGebruik(pad);
    // What is still being typed must reach the tree before openBestand closes it, or the question
    // about saving would not count it as a change.
    veldVastleggen();
    NsProgrammaSettings::Path.FileOpen = NsBestand::mapUitPad(pad);
    openBestand(pad);
}

void TFrmPersoon::PupBestandenlijstPopup(QMenu* menu)
{
    menu->clear();
    const auto log = [](const QString& regel) {
        if (Database)
            Logboek::schrijfLogregel(regel);
    };
    log({});
    // The history is filled from the front by voegToeAanBestandsgeschiedenis, so the first empty
    // place marks its end. A file that is not found is skipped and does not end the loop.
    for (const QString pad : NsProgrammaSettings::Path.FileHistory) {
        if (pad.isEmpty())
            break;
        log(u"Menu bestandenlijst: voeg toe "_s + pad);
        if (!Bestandssysteem::bestaat(pad)) { // it stays in the list: its disk may come back
            log(u"Menu bestandenlijst: [FOUT] "_s + pad + u" bestaat niet."_s);
            continue;
        }
        QString bijschrift = alsBijschrift(pad);
        // Only a tree that is open in another session gets the prefix. The tree that is open here
        // is greyed out as well, but without words.
        if (NsBestand::stamboomInAndereSessieGeopend(Database ? Database->stamboompad : QString(), pad))
            bijschrift.prepend(vertaald(u"[Geopend in andere Kwistel-sessie]"_s) + u' ');
        QAction* keuze = menu->addAction(bijschrift);
        keuze->setEnabled(!NsBestand::stamboomInGebruik(pad));
        // The path is captured by value, because the loop variable is gone by the time the user
        // clicks.
        connect(keuze, &QAction::triggered, this,
                veilig("TFrmPersoon::openRecentBestand", [this, pad] { openBestand(pad); }));
    }
    log({});
}

// Moves the path to the front of a list of fixed length. The search stops at the path itself or
// else at the last place, and what stands before that place shifts down by one. From A, B, C,
// opening C gives C, A, B; opening D gives D, A, B, and C drops out. The path therefore never
// stands in the list twice through this method.
void TFrmPersoon::voegToeAanBestandsgeschiedenis(const QString& pad)
{
    auto& lijst = NsProgrammaSettings::Path.FileHistory;
    std::size_t plaats = 0;
    while (plaats + 1 < lijst.size() && QString(lijst[plaats]) != pad)
        ++plaats;
    for (; plaats > 0; --plaats)
        lijst[plaats] = QString(lijst[plaats - 1]);
    lijst[0] = pad;
}

void TFrmPersoon::openBestand(const QString& pad, bool interactief)
{
    // A tree may exist as a working folder without its file, and that is enough to go on. The
    // tests that follow run from cheap to drastic: up to the call of OpenStamboom or
    // OpenVeiligheidskopie the present tree is untouched, so each early return leaves the user
    // where he was.
    if (!Bestandssysteem::bestaat(pad) && !heeftAlleenWerkmap(pad)) {
        meldOpenfout(u"Bestand bestaat niet"_s, u"Bestand "_s + pad + u" bestaat niet."_s);
        return;
    }
    if (!NsBestand::padLengteGeldig(pad)) {
        meldOpenfout(vertaald(u"Padnaam is te lang"_s) + u": "_s + pad, u"Padnaam is te lang: "_s + pad);
        return;
    }
    const QString extensie = NsBestand::extensieUitPad(pad).toLower();
    if (QStringList{u".htm"_s, u".html"_s, u".shtm"_s, u".shtml"_s}.contains(extensie))
        return openOverzicht(pad);
    const bool isKopie = isVeiligheidskopie(pad);
    // Any other kind of file is passed over without a message, unlike a path that does not exist
    // or is too long.
    if (!isKopie && extensie != u".kwb"_s && extensie != u".kwsb"_s)
        return;
    if (!isKopie && NsBestand::stamboomInGebruik(pad)) {
        // The tree that is open here needs no words.
        if (NsBestand::stamboomInAndereSessieGeopend(Database ? Database->stamboompad : QString(), pad))
            meldInGebruik(pad);
        return;
    }

    QString geopend;
    {
        // OpenStamboom disables the main window while it reads. The state from before is put back
        // when this block ends, also after a refusal or an exception, and so before the questions
        // below, which need a window that responds. A window that was already disabled stays so.
        const bool bruikbaar = isEnabled();
        const auto herstel = qScopeGuard([&] {
            setEnabled(bruikbaar);
            menuStatusBijwerken();
        });
        geopend = isKopie ? OpenVeiligheidskopie(pad) : OpenStamboom(pad, interactief);
        // A path alone does not prove that a tree is open: OpenStamboom also returns it when
        // reading failed and its guard has closed the tree. Hence the second test.
        if (geopend.isEmpty() || !Database)
            return;
        Materiaalbeheer::volgVerhuisdeMap(*Database);
        naOpenen(geopend);
    }
    EigenMappen::vraagVreemde(*Database);
    if (!Database) // the program ended meanwhile
        return;
    if (Materiaalbeheer::volgVerhuisdeMap(*Database)) // the user refused the folder that is there
        vensterVernieuwen();                          // with the picture from the other one
    if (!Database->onvolledig && !Database->controleerBestandsgroottes())
        toonInformatie(vertaald(u"Dit bestand is de vorige keer niet goed opgeslagen"_s) + u". "_s +
                       vertaald(u"U wordt dringend geadviseerd een recente veiligheidskopie terug te zetten"_s) + u'.');
    // This starts a thread on the open tree, so it comes after the steps above that may still
    // replace its folder or end the program.
    startControleNaOpenen();
    if (isVisible())
        openVenstersHerstellen();
    else // at start-up: around the main window, which comes first
        Toepassing::zodraVrij(this, "TFrmPersoon::openVenstersHerstellen", [this] { openVenstersHerstellen(); });
    Q_EMIT boomsignalen().stamboomGeopend();
}

// The path that was opened; empty when nothing was, because the user or a file was against it.
QString TFrmPersoon::OpenStamboom(const QString& opgegeven, bool interactief)
{
    // Handles both extensions. For "Smit.kwb" the path becomes "Smit.kwsb" and the file is
    // renamed, but only after the present tree has been closed. A "Smit.kwsb" that is already
    // there is reported first, so this conflict costs the user nothing that he had open.
    QString pad = opgegeven;
    const bool isOud = NsBestand::extensieUitPad(pad).toLower() == u".kwb"_s;
    if (isOud) {
        pad = NsBestand::zonderExtensie(pad) + u".kwsb"_s;
        if (Bestandssysteem::bestaat(pad)) {
            toonFout(u"Kwistel kan het bestand "_s + NsBestand::bestandsnaamUitPad(opgegeven) +
                     u" niet hernoemen in "_s + NsBestand::bestandsnaamUitPad(pad) +
                     u", omdat het laatstgenoemde bestand al aanwezig is.\r\n\r\n"
                     "Hernoem één van de beide bestanden en probeer het dan opnieuw."_s);
            return {};
        }
    }
    if (!sluitBestandMetVraag(true))
        return {};
    if (isOud) {
        // The attribute is set to normal before the rename. From here on the earlier tree is
        // closed, so a rename that fails leaves the program without one.
        NsBestand::zetBestandsattribuut(opgegeven, Bestandssysteem::normaal);
        if (!NsBestand::hernoemBestand(opgegeven, pad)) {
            toonFout(metReden(u"Kwistel kan het bestand "_s + NsBestand::bestandsnaamUitPad(opgegeven) +
                              u" niet hernoemen in "_s + NsBestand::bestandsnaamUitPad(pad)));
            return {};
        }
    }

    // The progress window is optional: startKwistel clears the pointer while the program ends.
    if (voortgangsvenster) {
        voortgangsvenster->zetTekst(vertaald(u"Bestand"_s));
        voortgangsvenster->zetPositie(0);
    }
    try {
        Database = new ClsDatabase(pad, voortgangsvenster);
    } catch (const std::exception& fout) {
        Diagnose::uitzondering(u"TFrmPersoon::OpenStamboom"_s, fout);
        toonFout(u"Te weinig geheugen om stamboom te openen."_s);
        QCoreApplication::exit();
        return {};
    }
    setEnabled(false);
    bool gelukt = false;
    // Declared right after Database is filled, so that each way out of the rest passes through it.
    // gelukt stays false until openStamboombestand has returned true, which makes an exception
    // count as a failure.
    const auto opruimen = qScopeGuard([&] { // also when an exception passes: half a tree is no tree
        if (!gelukt)
            sluitOpenStamboom();
        NsEigenschappen::bladwijzersGewijzigd = false;
    });
    gelukt = Database->openStamboombestand(interactief);
    voerVeiligUit("ruimRestenOp", [&] {
        for (const QString& map : {NsBestand::mapUitPad(pad), NsKwistelFolder::geefVeiligheidskopieFolder()})
            ruimRestenOp(map);
    });
    // Database still exists here even if reading failed, because the guard runs only on return. A
    // file that was not recognised stays out of the history, so the menu does not offer it.
    if (!(Database->controleVlaggen & vvNietHerkend)) // a damaged tree is one too
        voegToeAanBestandsgeschiedenis(pad);
    return pad;
}

void TFrmPersoon::naOpenen(const QString& pad)
{
    // Brings the header, the settings and the main window in line with the tree just opened.
    // Recent is what opstarten opens at the next start.
    Database->header.programmaversie = ClsKwistelVersie::vanProgramma().alsGetal();
    NsProgrammaSettings::Main.Recent = pad;
    try {
        NsProgrammaSettings::schrijfIni();
    } catch (const Exception& fout) { // the tree is what matters
        Diagnose::uitzondering(u"TFrmPersoon::naOpenen"_s, fout);
    }
    zetVenstertitel();
    personenlijst->vernieuwLijst();
    const ClsPersonenLijst& personen = Database->personenlijst;
    if (personen.aantal() == 0)
        return;
    // The number is copied before the calls below can touch the header. If that person is no
    // longer in the list, the first one is shown; an empty tree has already returned above, so
    // index 0 exists.
    const std::uint32_t laatste = Database->header.huidigePersoon;
    herstelReferentiepersoon();
    gaNaarPersoon(personen.zoek(laatste) ? laatste : personen[0]->idGet());
}
