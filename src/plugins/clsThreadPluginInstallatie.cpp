#include "bestandswissel.h"
#include "clsThreadPlugin.h"
#include "pakketten.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/metreden.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "platform/webclient.h"
#include "platform/zipArchief.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/nsBestand.h"
#include "settings/bureauset.h"
#include <QCryptographicHash>
#include <QFile>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using namespace NsBestand;
using Logboek::schrijfLogregel;

namespace
{
constexpr int stappenPerPakket = 2; // of the bar that counts packages: fetched, and installed
const QStringList behoudExtensies = {u".cfg"_s, u".kplg"_s};

[[noreturn]] void weiger(const char16_t* reden)
{
    throw Exception(vertaald(reden));
}

// What belongs to an installed part, as whole paths.
struct Eigendom {
    QStringList vast;      // files that stay until the package replaces them
    QStringList bestanden; // files that go
    QStringList mappen;    // folders that are emptied
    QStringList alles() const { return vast + bestanden + mappen; }
};

Eigendom eigendomVan(const ClsPlugin& onderdeel)
{
    const QString map = metScheider(onderdeel.installatiemap), sjablonen = map + u"Kwistel-sjablonen/"_s;
    const auto in = [](const QString& waar, QStringList namen) {
        for (QString& naam : namen)
            naam = Bestandssysteem::zoekBestand(waar + naam);
        return namen;
    };
    switch (onderdeel.soort) {
    case ClsPlugin::programma:
        return {in(map, {u"kwistel.kplg"_s}), {}, {}};
    case ClsPlugin::help:
        return {in(map, {u"Kwistel.chm"_s, u"help.kplg"_s}), {}, {}};
    case ClsPlugin::rapporten:
        return {in(map, {u"rapporten.kplg"_s}) + in(sjablonen, {bureauset + u".html"_s, u"Kwistel-rapporten.html"_s}),
                in(sjablonen, {u"kwistel.css"_s, u"Standaard rapporten.html"_s, u"Grafische rapporten.html"_s,
                               u"Hooks.html"_s, u"Grafischerapporten.png"_s, u"Tekstrapporten.png"_s}),
                in(sjablonen,
                   {u"Kwistel-rapporten"_s, bureauset, u"Grafische rapporten"_s, u"Lib Kwistel"_s, u"Wizard"_s})};
    case ClsPlugin::invoegtoepassing:
        return {{}, {}, {map}};
    default:
        return {};
    }
}

void controleerDoel(const ClsPlugin& onderdeel)
{
    if (onderdeel.installatiemap.isEmpty() ||
        (onderdeel.soort == ClsPlugin::invoegtoepassing && !isMapVanInvoegtoepassing(onderdeel.installatiemap)))
        weiger(u"De invoegtoepassing heeft geen eigen map in de map met invoegtoepassingen.");
    // What lies there is kept by the system's own package manager.
    if (onderdeel.soort == ClsPlugin::programma && Bestandssysteem::ligtIn(onderdeel.installatiemap, u"/usr"_s))
        throw Exception(u"Invoegtoepassing %1 kan niet in de map %2 worden geïnstalleerd"_s.arg(
            onderdeel.naam, bovenliggendeMap(onderdeel.installatiemap)));
}

void controleerSom(const ClsPlugin& onderdeel, const QString& pakket)
{
    if (onderdeel.sha256.isEmpty()) {
        if (onderdeel.soort == ClsPlugin::programma && pakket != onderdeel.download)
            weiger(u"Het controlegetal van het pakket ontbreekt.");
        return;
    }
    QFile bestand(QString::fromUtf8(Bestandssysteem::systeempad(pakket)));
    QCryptographicHash som(QCryptographicHash::Sha256);
    if (!bestand.open(QIODevice::ReadOnly) || !som.addData(&bestand) ||
        som.result().toHex() != onderdeel.sha256.toLower().toLatin1())
        weiger(u"Het controlegetal van het pakket klopt niet.");
}

void maakSchrijfbaar(const Eigendom& eigendom)
{
    for (const QString& pad : eigendom.alles())
        if (!zetAttribuutRecursief(pad, Bestandssysteem::normaal) ||
            (Bestandssysteem::mapBestaat(pad) ? bestandInGebruikInMap(pad) : bestandInGebruik(pad)))
            throw EInGebruik(pad);
}

// A running program file cannot be overwritten, but it can be renamed. That happens only now that the new one is whole.
void wisselProgramma(Bestandswissel& wissel)
{
    const QString programma = buitenwereld().programmabestand();
    const QString nieuw = Bestandssysteem::zoekBestand(wissel.nieuweMap() + bestandsnaamUitPad(programma));
    if (Bestandssysteem::grootte(nieuw) <= 0 || !Bestandssysteem::bestaat(nieuw))
        weiger(u"Het pakket bevat geen programma.");
    if (!Bestandssysteem::kopieerRechten(programma, nieuw)) // the right to run it
        throw Exception(metReden(vertaald(u"Het nieuwe programma kan niet uitvoerbaar worden gemaakt.")));
    wissel.verplaats(programma, opzijgezetProgrammapad());
    wissel.verplaats(nieuw, programma);
}

bool isMachinecode(const QString& pad)
{
    const QByteArray merk = "\177ELF";
    QByteArray begin(merk.size(), '\0');
    Bestandsstroom(pad, Bestandsstroom::lezen).lees(begin.data(), begin.size());
    return begin == merk;
}

// Help and reports are unpacked beside the program and need no checksum, so they may not bring program code. Qt loads
// libraries of any name from subfolders there, and from the folder that "qt.conf" names. The program's description
// says where its next version comes from.
void weigerProgrammacode(const QString& map, bool bovenaan = true)
{
    const QStringList vanProgramma = {bestandsnaamUitPad(buitenwereld().programmabestand()), u"kwistel.kplg"_s,
                                      u"qt.conf"_s};
    for (const auto& ingang : Bestandssysteem::inhoudVanMap(map)) {
        if ((bovenaan && vanProgramma.contains(ingang.naam, Qt::CaseInsensitive)) ||
            ingang.naam.endsWith(u".so", Qt::CaseInsensitive) || (!ingang.isMap && isMachinecode(map + ingang.naam)))
            weiger(u"Het pakket bevat programmabestanden die er niet in horen.");
        if (ingang.isMap)
            weigerProgrammacode(map + ingang.naam + u'/', false);
    }
}

// The old files are deleted soon afterwards: a power cut must not leave empty ones in their place.
void schrijfNaarSchijf(const QString& map)
{
    for (const auto& ingang : Bestandssysteem::inhoudVanMap(map)) {
        if (ingang.isMap)
            schrijfNaarSchijf(map + ingang.naam + u'/');
        else
            Bestandsstroom(map + ingang.naam, Bestandsstroom::lezen).naarSchijf();
    }
}
} // namespace

void ClsThreadPlugin::installeer()
{
    const qint64 maximum = stappenPerPakket * qint64(lijst.size());
    qint64 positie = 0;
    venster.pakketVoortgang.OnProgress(positie, maximum);
    for (ClsPlugin& onderdeel : lijst) {
        onderdeel.installatieFout = true; // until it has succeeded
        if (Terminated())
            continue;
        const QString kop = u"Invoegtoepassing "_s + onderdeel.naam;
        try {
            installeerPakket(onderdeel, positie);
            onderdeel.installatieFout = false;
            schrijfLogregel(kop + u" geïnstalleerd"_s);
        } catch (const EInGebruik&) {
            schrijfLogregel(u"[FOUT] "_s + kop +
                            u" kan niet worden geïnstalleerd (er zijn nog één of meer bestanden in gebruik)"_s);
        } catch (const Exception& fout) {
            onderdeel.foutreden = fout.Message;
            schrijfLogregel(u"[FOUT] "_s + kop + u" kan niet worden geïnstalleerd: "_s + fout.Message);
        }
        venster.pakketVoortgang.OnProgress(positie += stappenPerPakket, maximum);
    }
}

// Nothing that is installed is touched before the whole package has been unpacked beside it.
void ClsThreadPlugin::installeerPakket(const ClsPlugin& onderdeel, qint64 pakketPositie)
{
    if (venster.statusTekst)
        synchroniseer([&] { venster.statusTekst(onderdeel.naam); });
    venster.downloadVoortgang.OnProgress(0, 1);
    venster.bestandVoortgang.OnProgress(0, 1);
    const QString doel = onderdeel.installatiemap;
    for (const QString& regel : {u"*** invoegtoepassing installeren ***"_s, u"Invoegtoepassing "_s + onderdeel.naam,
                                 u"Type %1"_s.arg(onderdeel.soort),
                                 u"Bron "_s + Webclient::zonderGeheimen(QUrl(onderdeel.download)), u"Doel "_s + doel})
        schrijfLogregel(regel);
    controleerDoel(onderdeel);

    const QTemporaryDir downloads;
    const QString pakket = haalPakket(onderdeel, downloads.isValid() ? downloads.path() : QString());
    controleerSom(onderdeel, pakket);
    venster.downloadVoortgang.OnProgress(1, 1);
    venster.pakketVoortgang.OnProgress(pakketPositie + 1, stappenPerPakket * qint64(lijst.size()));

    const bool isInvoegtoepassing = onderdeel.soort == ClsPlugin::invoegtoepassing;
    const QString kop = u"Invoegtoepassing "_s + bestandsnaamUitPad(pakket);
    schrijfLogregel(kop + u" uitpakken in "_s + doel);
    Bestandswissel wissel(isInvoegtoepassing ? mapUitPad(zonderScheider(doel)) : doel);
    pakUit(pakket, wissel.nieuweMap());
    if (!isInvoegtoepassing && onderdeel.soort != ClsPlugin::programma)
        weigerProgrammacode(wissel.nieuweMap());
    schrijfNaarSchijf(wissel.nieuweMap());

    schrijfLogregel(u"Status Alleen-lezen opheffen"_s);
    if (onderdeel.soort == ClsPlugin::help && venster.sluitHelp)
        synchroniseer(venster.sluitHelp);
    const Eigendom oud = eigendomVan(onderdeel);
    maakSchrijfbaar(oud);
    if (onderdeel.soort == ClsPlugin::rapporten)
        schrijfLogregel(u"Doelmappen en -bestanden verwijderen."_s);
    for (const QString& bestand : oud.bestanden)
        wissel.verwijder(bestand);
    for (const QString& map : oud.mappen)
        wissel.leegMap(map, behoudExtensies);
    if (onderdeel.soort == ClsPlugin::programma)
        wisselProgramma(wissel);
    wissel.plaatsIn(doel);
    wissel.bevestig();
    schrijfLogregel(kop + u" uitgepakt"_s);
    if (pakket != onderdeel.download && verwijderBestand(pakket))
        schrijfLogregel(pakket + u" verwijderd"_s);

    schrijfLogregel(u"Status Alleen-lezen zetten"_s);
    if (!isInvoegtoepassing)
        for (const QString& pad : eigendomVan(onderdeel).alles())
            zetAttribuutRecursief(pad, Bestandssysteem::alleenLezen);
}

// The package file: the one that the record names, or a download into `map`.
QString ClsThreadPlugin::haalPakket(const ClsPlugin& onderdeel, const QString& map)
{
    if (Bestandssysteem::bestaat(onderdeel.download))
        return onderdeel.download;
    schrijfLogregel(u"Invoegtoepassing "_s + onderdeel.naam + u" downloaden"_s);
    static const QRegularExpression vreemd(u"^[.]|^$|[^\\w .-]"_s);
    constexpr int langsteNaam = 100;
    const QString pad = map + u'/' + QUrl(onderdeel.download).fileName().right(langsteNaam).replace(vreemd, u"_"_s);
    QString reden;
    try {
        if (!map.isEmpty() && !onderdeel.download.isEmpty() && ClsWwwWrapper::isVerbonden()) {
            ClsWwwWrapper().downloadBestand(onderdeel.download, pad, venster.downloadVoortgang);
            return pad;
        }
    } catch (const Exception& fout) {
        schrijfLogregel(fout.Message);
        reden = u": "_s + fout.Message; // the disk may be full
    }
    schrijfLogregel(u"FOUT: Downloaden is niet gelukt"_s);
    throw Exception(vertaald(u"Downloaden is niet gelukt") + reden);
}

void ClsThreadPlugin::pakUit(const QString& pakket, const QString& map)
{
    const ZipLezer zip(pakket);
    const int aantal = int(zip.ingangen().size());
    if (aantal == 0)
        weiger(u"Het pakket is leeg.");
    // A small package may hold enough to fill the disk on which the open tree has to be saved.
    double nodig = 0;
    for (const ZipLezer::Ingang& ingang : zip.ingangen())
        nodig += double(quint64(ingang.grootte));
    if (const qint64 vrij = vrijeSchijfruimte(map); vrij >= 0 && nodig > double(vrij))
        weiger(u"Er is niet genoeg ruimte op de schijf.");
    for (int i = 0; i < aantal; ++i) {
        zip.pakUit(i, map, true);
        venster.bestandVoortgang.OnProgress(i + 1, aantal);
    }
}
