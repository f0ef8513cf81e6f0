#include "maintenance/gevondenBestand.h"
#include "maintenance/archiefindeling.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/metreden.h"
#include "platform/tekstvolgorde.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/sorteer.h"
#include "storage/clsKwistelVersie.h"
#include "storage/nsDeelbestanden.h"

using namespace Qt::StringLiterals;
using Bestandssysteem::Ingang;

namespace
{
QString tweeRegels(const QString& uitleg, const QString& vraag)
{
    return vertaald(uitleg) + u"\r\n"_s + vertaald(vraag);
}

bool isJa(const QString& vraag)
{
    return stelVraag(vraag) == Antwoord::ja;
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

void leegMapNaVraag(const QString& map, const QString& vraag)
{
    if (Bestandssysteem::inhoudVanMap(map).empty() || isJa(vraag))
        leegMap(map);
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
void ruimOpNaStamboom(const GevondenBestand& boom)
{
    const QString map = NsBestand::mapUitPad(boom.pad), naam = NsBestand::zonderExtensie(boom.naam);
    const std::vector<Ingang> inhoud = Bestandssysteem::inhoudVanMap(map);
    bool andere = false, naamgenoot = false;
    for (const Ingang& ingang : inhoud)
        if (!ingang.isMap && Archiefindeling::isStamboom(ingang.naam)) {
            andere = true;
            naamgenoot |= NsBestand::zonderExtensie(ingang.naam).compare(naam, Qt::CaseInsensitive) == 0;
        }
    for (const Ingang& ingang : inhoud) {
        const auto heet = [&](const QString& zo) { return ingang.naam.compare(zo, Qt::CaseInsensitive) == 0; };
        if (!ingang.isMap) {
            if (heet(naam + u".log"_s) && !naamgenoot && Logboek::isLogbestand(map + ingang.naam))
                wis(map + ingang.naam);
        } else if (heet(u"genealogie"_s) && !naamgenoot) {
            wisOudeDeelbestanden(map + ingang.naam, naam, boom.versie.startsWith(u'3'));
        } else if (heet(u"materiaal"_s) && !andere) {
            leegMapNaVraag(map + ingang.naam, u"Materiaal ook verwijderen?"_s);
        } else if (heet(u"archief"_s) && !andere) {
            leegMapNaVraag(map + ingang.naam, vertaald(u"Archief ook verwijderen?"_s) + u"\r\n"_s + map + ingang.naam);
        }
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
        !isJa(u"De gegevens gaan voorgoed verloren. Doorgaan?"_s) || !isVrij() || !wisOfMeld(boom.pad))
        return false;
    ruimOpNaStamboom(boom);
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
        return isJa(tweeRegels(u"Dit bestand is niet meer nodig of kan opnieuw worden opgehaald"_s, vraag)) &&
               wisOfMeld(pad);
    };
    switch (soort) {
    case stamboom:
    case testStamboom:
        return verwijderStamboom(*this);
    case kopie:
    case testKopie:
        return vraagJaNee(u"Veiligheidskopie verwijderen?"_s) &&
               isJa(tweeRegels(u"Alle gegevens in deze kopie gaan verloren"_s, u"Veiligheidskopie verwijderen?"_s)) &&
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
