#include "maintenance/gevondenBestand.h"
#include "database/clsDatabase.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
#include "platform/tIniFile.h"
#include "platform/tekstvolgorde.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/sorteer.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/archiefindeling.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "storage/clsDatabaseHeader.h"
#include "storage/clsKwistelVersie.h"
#include "storage/nsDeelbestanden.h"
#include "storage/nsInpakken.h"
#include <QTemporaryDir>
#include <cstring>

using namespace Qt::StringLiterals;
using Bestandssysteem::Ingang;

namespace
{
const QString materiaalmap = u"Materiaal"_s; // beside a tree

QString tweeRegels(const QString& uitleg, const QString& vraag)
{
    return vertaald(uitleg) + u"\r\n"_s + vertaald(vraag);
}

bool wis(const QString& pad)
{
    NsBestand::zetBestandsattribuut(pad, Bestandssysteem::normaal);
    return NsBestand::verwijderBestand(pad);
}

bool wisOfMeld(const QString& pad)
{
    if (wis(pad) || !Bestandssysteem::bestaat(pad))
        return true;
    toonFout(metReden(vertaald(u"Kan bestand niet verwijderen: "_s) + pad));
    return false;
}

// The files of a folder, not its subfolders; then the folder, when nothing is left in it.
void leegMap(const QString& map, const std::function<bool(const QString& naam)>& welke = {})
{
    for (const Ingang& ingang : Bestandssysteem::inhoudVanMap(map))
        if (!ingang.isMap && (!welke || welke(ingang.naam)))
            wis(map + u'/' + ingang.naam);
    Bestandssysteem::verwijderMap(map);
}

// ---- pictures

// The files that a tree names, as they lie on disk. `basis` is the path of its record files, without their endings.
std::set<QString> genoemdIn(const QString& basis)
{
    const QString map = TIniFile(basis + u".ini"_s).ReadString(u"Path"_s, u"Files"_s, {});
    const QByteArray bytes = Bestandssysteem::inhoudVanBestand(NsBestand::deelbestand(basis, kbMateriaalTekst));
    std::set<QString> uit;
    const auto neem = [&](std::uint32_t positie, const ClsTekstrecordKop& kop) {
        if (kop.id == 0) // deleted
            return;
        QString text(qsizetype(kop.lengte / sizeof(char16_t)), Qt::Uninitialized);
        std::memcpy(text.data(), bytes.constData() + positie + sizeof kop, std::size_t(text.size()) * sizeof(char16_t));
        text.truncate(std::max<qsizetype>(text.indexOf(QChar(0)), 0));
        text.replace(u"$MATERIAAL"_s, map, Qt::CaseInsensitive);
        const QString pad = Bestandssysteem::metSchuineStrepen(text);
        uit.insert(Bestandssysteem::canoniek(
            Bestandssysteem::zoekBestand(pad.startsWith(u'/') ? pad : NsBestand::metScheider(map) + pad)));
    };
    loopLangsTekstrecords(bytes, neem, [](auto, const auto&) {});
    return uit;
}

// Raises when the tree can't be read.
std::set<QString> genoemdDoor(const QString& stamboom)
{
    if (Database && Bestandssysteem::zelfdeBestand(Database->stamboompad, stamboom))
        return genoemdIn(Database->basispad);
    const QTemporaryDir klad;
    ClsDatabaseHeader kop;
    if (!klad.isValid() || !NsBestand::pakStamboomUit(kop, stamboom, u"boom"_s, klad.path() + u'/'))
        throw Exception(stamboom);
    return genoemdIn(klad.path() + u"/boom"_s);
}

// The pictures in this folder that only this tree uses, as far as the program knows the trees of the user: the open
// one, those that were opened lately, and those beside this one and in the folder for trees. None when one of them
// can't be read.
QStringList alleenVan(const QString& stamboom, const QString& map)
try {
    std::set<QString> anderen;
    for (const auto& laatste : NsProgrammaSettings::Path.FileHistory)
        anderen.insert(QString(laatste));
    if (Database)
        anderen.insert(Database->stamboompad);
    for (const QString& waar : {NsBestand::mapUitPad(stamboom), NsKwistelFolder::geefStambomenFolder()})
        for (const Ingang& ingang : Bestandssysteem::inhoudVanMap(waar))
            if (!ingang.isMap && Archiefindeling::isStamboom(ingang.naam))
                anderen.insert(waar + ingang.naam);
    std::set<QString> uit = genoemdDoor(stamboom);
    std::erase_if(
        uit, [&](const QString& pad) { return !Bestandssysteem::bestaat(pad) || !Bestandssysteem::ligtIn(pad, map); });
    // By name only: another tree may find this folder under an old path, when it was moved here and not saved since.
    const auto naam = [](const QString& pad) { return NsBestand::bestandsnaamUitPad(pad).toCaseFolded(); };
    for (const QString& ander : anderen)
        if (!uit.empty() && Bestandssysteem::bestaat(ander) && !Bestandssysteem::zelfdeBestand(ander, stamboom)) {
            std::set<QString> namen;
            for (const QString& pad : genoemdDoor(ander))
                namen.insert(naam(pad));
            std::erase_if(uit, [&](const QString& pad) { return namen.contains(naam(pad)); });
        }
    return {uit.begin(), uit.end()};
} catch (const Exception& fout) {
    Diagnose::uitzondering(u"GevondenBestand: materiaal"_s, fout);
    return {};
}

// Older versions kept the record files of all trees in one folder.
void wisOudeDeelbestanden(const QString& map, const QString& stamboomnaam, bool versie3)
{
    const QStringList extensies = (versie3 ? u".sp.sr.sh.so.sf.ma.xpi.xpn.xri.xgi.xhi.xoi.xfi.xmi.id.it.ft.vt"_s
                                           : u".sh.so.sp.sr.sts.xgi.xhi.xoi.xpi.xpn.xri"_s)
                                      .split(u'.', Qt::SkipEmptyParts);
    leegMap(map, [&](const QString& naam) {
        return naam.startsWith(stamboomnaam + u'.', Qt::CaseInsensitive) &&
               extensies.contains(naam.mid(stamboomnaam.size() + 1), Qt::CaseInsensitive);
    });
}

// What other trees in the folder may use stays.
void ruimOpNaStamboom(const GevondenBestand& boom, const QStringList& materiaal)
{
    const QString map = NsBestand::mapUitPad(boom.pad), naam = NsBestand::zonderExtensie(boom.naam);
    const std::vector<Ingang> inhoud = Bestandssysteem::inhoudVanMap(map);
    const bool naamgenoot = std::any_of(inhoud.begin(), inhoud.end(), [&](const Ingang& ingang) {
        return !ingang.isMap && Archiefindeling::isStamboom(ingang.naam) &&
               NsBestand::zonderExtensie(ingang.naam).compare(naam, Qt::CaseInsensitive) == 0;
    });
    for (const Ingang& ingang : inhoud) {
        const auto heet = [&](const QString& zo) { return ingang.naam.compare(zo, Qt::CaseInsensitive) == 0; };
        if (!ingang.isMap) {
            if (heet(naam + u".log"_s) && !naamgenoot && Logboek::isLogbestand(map + ingang.naam))
                wis(map + ingang.naam);
        } else if (heet(u"genealogie"_s) && !naamgenoot) {
            wisOudeDeelbestanden(map + ingang.naam, naam, boom.versie.startsWith(u'3'));
        }
    }
    if (!materiaal.isEmpty() &&
        vraagJaNee(vertaald(u"Materiaal ook verwijderen?"_s) + u"\r\n\r\n"_s + map + materiaalmap + u"\r\n"_s +
                   vertaald(u"Aantal bestanden dat alleen deze stamboom gebruikt: "_s) +
                   QString::number(materiaal.size())))
        for (const QString& pad : materiaal) {
            wis(pad);
            Bestandssysteem::verwijderMap(NsBestand::mapUitPad(pad));
        }
    Bestandssysteem::verwijderMap(map);
}

bool verwijderStamboom(const GevondenBestand& boom)
{
    const auto isVrij = [&] {
        const bool bezet =
            NsBestand::stamboomInGebruik(boom.pad) || NsBestand::stamboomInGebruik(Bestandssysteem::canoniek(boom.pad));
        if (bezet)
            toonFout(u"Deze stamboom is in gebruik en kan niet verwijderd worden."_s);
        return !bezet;
    };
    // Another session may open it while the questions stand.
    if (!isVrij() || !vraagJaNee(u"Stamboom verwijderen?"_s) ||
        !vraagJaNee(u"De gegevens gaan voorgoed verloren. Doorgaan?"_s) || !isVrij())
        return false;
    const QString map = Bestandssysteem::zoekBestand(NsBestand::mapUitPad(boom.pad) + materiaalmap);
    const QStringList materiaal = Bestandssysteem::mapBestaat(map) ? alleenVan(boom.pad, map) : QStringList();
    if (!wisOfMeld(boom.pad))
        return false;
    ruimOpNaStamboom(boom, materiaal);
    return true;
}
} // namespace

QString GevondenBestand::tekst(int kolom) const
{
    static const QString soorten[] = {
        u"Stamboom"_s,       u"TEST-Stamboom"_s, u"Veiligh.Kopie"_s, u"TEST-Veiligh.Kopie"_s, u"Programma"_s,
        u"TEST-Programma"_s, u"Helpbestand"_s,   u"Configuratie"_s,  u"Installatie"_s,        u"Fout"_s};
    const QString* const kolommen[aantalKolommen] = {&naam, &soorten[soort], &versie, &personen, &datum, &map};
    return kolom == kolomSoort ? vertaald(*kolommen[kolom]) : *kolommen[kolom];
}

int GevondenBestand::vergelijk(const GevondenBestand& a, const GevondenBestand& b, int kolom)
{
    if (kolom != kolomPersonen)
        return Tekstvolgorde::vergelijk(a.tekst(kolom).toLower(), b.tekst(kolom).toLower(), Tekstvolgorde::exact);
    const auto getal = [](const QString& text) { return text == u"-" ? -1 : text.toLongLong(); };
    return oplopend(getal(a.personen), getal(b.personen));
}

bool GevondenBestand::verwijder() const
{
    const auto nietMeerNodig = [this](const QString& vraag) {
        return vraagJaNee(tweeRegels(u"Dit bestand is niet meer nodig of kan opnieuw worden opgehaald"_s, vraag)) &&
               wisOfMeld(pad);
    };
    switch (soort) {
    case stamboom:
    case testStamboom:
        return verwijderStamboom(*this);
    case kopie:
    case testKopie:
        return vraagJaNee(u"Veiligheidskopie verwijderen?"_s) &&
               vraagJaNee(
                   tweeRegels(u"Alle gegevens in deze kopie gaan verloren"_s, u"Veiligheidskopie verwijderen?"_s)) &&
               wisOfMeld(pad);
    case programma:
    case testProgramma:
        if (versie != ClsKwistelVersie::vanProgramma().alsTekst(u"-"_s) &&
            !Bestandssysteem::zelfdeBestand(pad, buitenwereld().programmabestand()))
            return nietMeerNodig(u"Programmabestand verwijderen?"_s);
        toonFout(u"Huidig programma kan niet worden verwijderd"_s);
        return false;
    case installatie:
        return nietMeerNodig(u"Installatiebestand verwijderen?"_s);
    case helpbestand:
        return nietMeerNodig(u"Helpbestand verwijderen?"_s);
    case configuratie:
        return vraagJaNee(tweeRegels(u"Alle instellingen van Kwistel moeten dan opnieuw gedaan worden"_s,
                                     u"Configuratie verwijderen?"_s)) &&
               wisOfMeld(pad);
    case fout:
        break;
    }
    return false;
}
