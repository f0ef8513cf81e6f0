#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/recordbestanden.h"
#include "database/sDlgNieuwBestand.h"
#include "maintenance/clsThreadVeiligheidskopie.h"
#include "maintenance/sDlgVeiligheidskopie.h"
#include "maintenance/sFrmStamboomZoeker.h"
#include "maintenance/terugzetten.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/uitzondering.h"
#include "platform/vensters/veilig.h"
#include "sFrmPersoon.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "services/vensters/kiesMap.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsInstellingen.h"
#include "settings/nsKwistelFolder.h"
#include "settings/sDlgInstellingen.h"
#include "storage/archiefindeling.h"
#include "storage/nsDeelbestanden.h"
#include <QAction>
#include <QScopedValueRollback>

using namespace Qt::StringLiterals;

namespace
{
// In the user's own folder it is made when it is missing. Elsewhere it may lie on a disk that is away.
void maakKopiemap()
{
    const QString map = NsKwistelFolder::geefVeiligheidskopieFolder();
    if (Bestandssysteem::ligtIn(map, NsKwistelFolder::geefGebruikersFolder()))
        Bestandssysteem::maakMappen(map);
}

// The tree's name, and a number behind it when that archive is of another tree with the same name, or has the pictures
// that the new one will lack.
QString voorgesteldArchief()
{
    const QString begin = NsKwistelFolder::geefVeiligheidskopieFolder() + Database->naam;
    const auto moetBlijven = [](const QString& pad) {
        const QByteArray vorige = Archiefindeling::stamboomIn(pad);
        return !vorige.isEmpty() && (vorige != Archiefindeling::stamboomVan(Database->header) ||
                                     (!PreferencesBackup.Files && bevatMateriaal(pad)));
    };
    QString pad = begin + u".kwx"_s;
    for (int nummer = 2; moetBlijven(pad); ++nummer)
        pad = begin + u'_' + QString::number(nummer) + u".kwx"_s;
    return pad;
}

// Empty after Cancel.
QString kiesArchief(QWidget* eigenaar)
{
    maakKopiemap();
    const QString uitleg = Database->materiaallijst.aantal() == 0 ? QString()
                           : PreferencesBackup.Files              ? vertaald(u"Foto's en ander materiaal gaan mee."_s)
                                                     : vertaald(u"Foto's en ander materiaal gaan niet mee. Wilt u dat "
                                                                "wel, kies dat dan bij Extra - Instellingen - "
                                                                "Veiligheidskopie."_s);
    const QString pad = NsBestand::kiesBewaarpad(eigenaar, {vertaald(u"Veiligheidskopie maken"_s),
                                                            voorgesteldArchief(),
                                                            {vertaald(u"Veiligheidskopie stamboom (*.kwx)"_s)},
                                                            uitleg});
    return NsBestand::weigerOpenStamboom(pad) ? QString() : pad;
}

// Nothing after Cancel, and when the user wants neither the tree nor its media.
std::optional<Terugzetting> kiesBestemming(QWidget* eigenaar, const QString& archief)
{
    TDlgNieuwBestand dialoog(eigenaar);
    dialoog.stamboomBestand = voorgesteldeStamboom(archief);
    dialoog.zetMetStamboomKeuze(true); // with the folder for media beside the tree, and never that of the open one
    if (dialoog.ShowModal() != ClsVensterbasis::mrOk || !(dialoog.stamboomGekozen || dialoog.materiaalGekozen))
        return {};
    return Terugzetting{archief, dialoog.stamboomBestand, dialoog.materiaalMap, dialoog.stamboomGekozen,
                        dialoog.materiaalGekozen};
}

void ActBestandZoekStambomenExecute(TFrmPersoon& venster)
{
    auto* zoeker = new TFrmStamboomZoeker(&venster);
    QObject::connect(zoeker, &TFrmStamboomZoeker::openGevraagd, &venster,
                     veilig("TFrmPersoon::openBestand", [&venster](const QString& pad) { venster.openBestand(pad); }));
    haalNaarVoren(zoeker);
}
} // namespace

void TFrmPersoon::bouwVeiligheidskopie()
{
    voegOpdrachtenToe("MenuBestand", "ActBestandGedcomImport",
                      {{"ActBestandVeiligheidskopie", u"&Veiligheidskopie maken...", nullptr, "veiligheidskopie",
                        &TFrmPersoon::Veiligheidskopiemaken1Click, [](const Toestand& s) { return s.boom; }},
                       lijn});
    voegOpdrachtenToe("MenuBestand", "ActBestandAfsluiten",
                      {{"ActBestandZoekStambomen", u"&Zoek Kwistel bestanden...", nullptr, nullptr,
                        ActBestandZoekStambomenExecute, nullptr},
                       lijn});
    voegKnoppenToe("TBBestand", {{"ButVeiligheidskopie", "ActBestandVeiligheidskopie"}});
    connect(this, &TFrmPersoon::opdrachtenBijgewerkt, this, [this] {
        if (DlgVeiligheidskopie || DlgBestandherstel)
            actie("ActBestandVeiligheidskopie")->setEnabled(false);
    });
    // Who asked for a backup and then closes the tree counts on having it.
    connect(&boomsignalen(), &Boomsignalen::sluitenGevraagd, this, veilig("TDlgVeiligheidskopie::wacht", [this] {
        if (DlgVeiligheidskopie)
            DlgVeiligheidskopie->wacht();
    }));
}

void TFrmPersoon::Veiligheidskopiemaken1Click()
{
    veldVastleggen();
    if (buitenwereld().toetsen() & Qt::ShiftModifier &&
        !TDlgInstellingen::laatWijzigen(this, TDlgInstellingen::TabVeiligheidskopie,
                                        TDlgInstellingen::Daarna::bewarenEnToepassen, true))
        return;
    if (!Database) // another font size starts the program anew
        return;
    if (isGewijzigd() && stelVraag(u"Wijzigingen eerst opslaan?"_s) == Antwoord::ja && !bewaarBestand())
        return;
    menuStatusBijwerken();
    const QString pad = kiesArchief(this);
    if (pad.isEmpty() || !Database)
        return;
    if (!PreferencesBackup.Reindex)
        return maakVeiligheidskopie(pad);
    Logboek::schrijfLogregel(u"Bestandscontrole en -reparatie uitvoeren"_s);
    startBestandsherstel(false, [this, pad] { maakVeiligheidskopie(pad); });
    Logboek::schrijfLogregel(u"Bestandscontrole en -reparatie uitvoeren gereed"_s);
}

// When the tree is being closed it leaves the media out, and returns only when the archive is there.
void TFrmPersoon::maakVeiligheidskopie(const QString& pad, bool bijSluiten)
{
    DlgVeiligheidskopie =
        new TDlgVeiligheidskopie(this, *Database, pad, PreferencesBackup.Files && !bijSluiten,
                                 [=, this](const QString& archief) { veiligheidskopieGereed(archief, bijSluiten); });
    DlgVeiligheidskopie->show();
    // On a full disk the oldest go first, as they otherwise do afterwards.
    DlgVeiligheidskopie->start(bijSluiten && archiefInGebruik.isEmpty() && PreferencesBackup.BackupMaximum > 0);
    if (bijSluiten)
        DlgVeiligheidskopie->wacht();
    else
        menuStatusBijwerken();
}

void TFrmPersoon::veiligheidskopieGereed(const QString& archief, bool bijSluiten)
{
    DlgVeiligheidskopie = nullptr;
    if (!archief.isEmpty())
        Q_EMIT boomsignalen().meldAfgerond(vertaald(u"Veiligheidskopie gemaakt"_s) + u": "_s + archief);
    if (!bijSluiten)
        menuStatusBijwerken();
    else if (!archief.isEmpty() && archiefInGebruik.isEmpty()) // the one that is being restored may be the oldest
        ruimAutomatischeKopieenOp(archief, Database->naam);
}

void TFrmPersoon::veiligheidskopieBijSluiten()
{
    if (!Database->bewaard || !PreferencesBackup.BackupOnExit || !Database->heeftStamboombestand() ||
        stelVraagOnthoud(Onthoudvraag::veiligheidskopie, vertaald(u"Veiligheidskopie maken?"_s)) != Antwoord::ja)
        return;
    maakKopiemap();
    const QString pad = automatischeKopienaam(Database->naam);
    if (NsBestand::padLengteGeldig(pad))
        return maakVeiligheidskopie(pad, true);
    const QString melding = u"Kan geen veiligheidskopie maken. De padnaam is te lang: "_s;
    toonFout(vertaald(melding) + pad);
    Logboek::schrijfLogregel(u"Bestand openen: [FOUT] "_s + melding + pad);
}

// The path of the restored tree, which is open then; empty when no tree was opened.
QString TFrmPersoon::OpenVeiligheidskopie(const QString& archief)
{
    auto opdracht = kiesBestemming(this, archief);
    if (!opdracht)
        return {};
    if (DlgVeiligheidskopie) // it may be reading the media that are about to be replaced
        DlgVeiligheidskopie->wacht();
    try {
        const QScopedValueRollback inGebruik(archiefInGebruik, archief);
        if (!kanTerugzetten(*opdracht) || !ruimteVoorTerugzetten(*opdracht) ||
            (opdracht->stamboom && !sluitBestandMetVraag(false)))
            return {};
        setEnabled(false);
        veiligheidskopieTerugzetten(*opdracht);
    } catch (const Exception& fout) {
        meldTerugzettenMislukt(fout.Message);
        return {};
    }
    if (!opdracht->stamboom) {
        if (Database)
            geefTerugWatOntbrak(*Database, *opdracht);
        Q_EMIT boomsignalen().materiaalGewijzigd();
        return {};
    }
    const QString pad = OpenStamboom(opdracht->stamboompad, true);
    if (Database)
        bewaarTeruggezet(*Database, *opdracht);
    else // only the open tree can be told where its pictures went
        meldTerugzettenMislukt(opdracht->materiaal ? vertaald(u"Zet de veiligheidskopie later opnieuw terug. Pas dan "
                                                              "horen de foto's weer bij de stamboom."_s)
                                                   : QString());
    return pad;
}
