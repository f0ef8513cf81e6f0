#include "platform/metreden.h"
#include "platform/vreemdbestand.h"
#include "services/leverlijst.h"
#include "services/nsBestand.h"
#include "settings/nsKwistelFolder.h"
#include "storage/nsDeelbestanden.h"
#include "templates/interpreter/tokenaanroep.h"
#include "templates/rapportbestanden.h"
#include "templates/sjabloonmappen.h"
#include "templates/waardetekens.h"
#include <QDir>
#include <algorithm>

using namespace Qt::StringLiterals;
using namespace Sjabloonmappen;

// The tokens that copy files between the template's folders and the output folder, and that clear folders. Users share
// templates, so each path is checked as it is written and once more as the disk resolves it.
namespace
{
// What is wrong with the two names; empty when nothing is.
QString bezwaar(const Tokenaanroep& a)
{
    const auto eenVanBeide = [&](auto geldt) { return geldt(a.parameter(0).tekst) || geldt(a.parameter(1).tekst); };
    if (a.aantalParameters() != 2)
        return u" moet twee parameters hebben"_s;
    if (!a.parameter(0).isTekst() || !a.parameter(1).isTekst())
        return u" moet twee stringparameters hebben"_s;
    if (eenVanBeide(heeftSchijf))
        return u": schijfspecificatie niet toegestaan"_s;
    if (eenVanBeide([](const QString& pad) { return pad.contains(u".."); }))
        return u": gebruik .. in het pad niet toegestaan"_s;
    if (eenVanBeide(begintBijWortel))
        return u": alleen relatieve paden toegestaan"_s;
    return {};
}

// Below a template's folder may lie folders that are not its own: the libraries that every report runs, other plug-ins,
// the trees. Letter case does not count here, because the search for a library ignores it too.
bool isVanEenAnder(const QString& doel, const QString& sjabloonmap)
{
    using namespace NsKwistelFolder;
    const QString eigen = alsMap(Bestandssysteem::canoniek(sjabloonmap)), pad = Bestandssysteem::canoniek(doel);
    for (const QString& gedeeld :
         {geefInvoegtoepassingenFolder(), geefInvoegtoepassingenFolder() + u"lib User"_s, geefSjablonenFolder(),
          geefSjablonenFolder() + u"lib Kwistel"_s, geefRapportenFolder(), geefGrafischeRapportenFolder(),
          geefSjablonenWizardFolder(), geefStambomenFolder(), geefVeiligheidskopieFolder()}) {
        const QString map = alsMap(Bestandssysteem::canoniek(gedeeld));
        if (pad.startsWith(map, Qt::CaseInsensitive) && !eigen.startsWith(map, Qt::CaseInsensitive))
            return true;
    }
    for (QString map = NsBestand::mapUitPad(pad); map.size() > eigen.size(); map = NsBestand::bovenliggendeMap(map))
        if (!QDir(Bestandssysteem::zoekBestand(map)).entryList({u"*.kplg"_s}, QDir::Files).isEmpty())
            return true;
    return false;
}

// Beside the template it keeps its choices, and templates of others may lie there. It replaces what it or its package
// put there, also when the user changed that, and settings.
constexpr QStringView teruggezet = u"teruggezet";

bool magVervangen(const QString& doel, const QString& map)
{
    const QString naam = doel.mid(map.size());
    return !Bestandssysteem::bestaat(doel) || doel.endsWith(u".cfg", Qt::CaseInsensitive) ||
           Leverlijst(map, teruggezet.toString()).kent(naam) || Leverlijst(map, u"pakket"_s).kent(naam);
}

void noteerTeruggezet(const QString& doel, const QString& map)
{
    Leverlijst lijst(map, teruggezet.toString());
    lijst.vergeet(doel.mid(map.size()));
    lijst.neemOp(doel.mid(map.size()));
    lijst.bewaar();
}

enum class Richting { naarUitvoer, naarSjabloon };

// Copies from the first of the folders that holds the file. Answers what went wrong.
QString kopieer(Richting richting, const QStringList& bronmappen, QString bronnaam, const QString& doelmap,
                QString doelnaam)
{
    const QString bronextensie = NsBestand::extensieUitPad(bronnaam),
                  doelextensie = NsBestand::extensieUitPad(doelnaam);
    if (bronextensie.isEmpty())
        bronnaam += doelextensie;
    else if (doelextensie.isEmpty())
        doelnaam += bronextensie;
    else if (bronextensie != doelextensie)
        return u": bestandsextenties niet gelijk"_s;
    bronnaam.replace(u'\\', u'/');
    doelnaam.replace(u'\\', u'/');

    QString bron;
    const bool gevonden = std::any_of(bronmappen.begin(), bronmappen.end(), [&](const QString& map) {
        bron = Bestandssysteem::zoekBestand(map + bronnaam);
        return Vreemdbestand::magMee(bron, {Bestandssysteem::zoekBestand(map)});
    });
    if (!gevonden)
        return u": bestand "_s + bronmappen.first() + bronnaam + u" bestaat niet"_s;

    // A page links to the exact name. A template finds its file in any letter case, and must not find the old one.
    const bool terug = richting == Richting::naarSjabloon;
    const QString doel = terug ? Bestandssysteem::zoekBestand(doelmap + doelnaam) : doelmap + doelnaam;
    const QString mislukt = u": het kopiëren van het bestand is niet gelukt"_s;
    if (!Bestandssysteem::ligtIn(doel, doelmap) || Bestandssysteem::mapBestaat(doel) ||
        !NsBestand::bezwaarOpenStamboom(doel).isEmpty() ||
        (terug && (isVanEenAnder(doel, doelmap) || !magVervangen(doel, doelmap))))
        return mislukt;
    if (!terug && Bestandssysteem::bestaat(doel) &&
        Bestandssysteem::inhoudVanBestand(doel) == Bestandssysteem::inhoudVanBestand(bron)) {
        Rapportbestanden::onthoud(doel, true);
        return {};
    }
    if (!terug && !Rapportbestanden::magSchrijven(doel))
        return mislukt;
    if (!Bestandssysteem::maakMappen(NsBestand::mapUitPad(doel)))
        return metReden(u": kan de doelmap niet maken"_s);
    if (!NsBestand::kopieerBestand(bron, doel, false))
        return metReden(mislukt);
    if (terug)
        noteerTeruggezet(doel, doelmap);
    else
        Rapportbestanden::onthoud(doel);
    return {};
}

// Both tokens have the name in the template's folder first.
void fileCopy(Tokenaanroep& a)
{
    QString fout = bezwaar(a);
    if (fout.isEmpty()) {
        const QString uitvoermap = neemUitvoermap(a.parser);
        const QString &bijSjabloon = a.parameter(0).tekst, &inUitvoer = a.parameter(1).tekst;
        QStringList mappen;
        for (const Zoekmap& zoekmap : zoekmappen(a.loop(), a.parser.hoofdsjabloon->naam()))
            mappen << zoekmap.pad;
        fout = a.token == tkFILECOPY
                   ? kopieer(Richting::naarUitvoer, mappen, bijSjabloon, uitvoermap, inUitvoer)
                   : kopieer(Richting::naarSjabloon, {uitvoermap}, inUitvoer, mappen.first(), bijSjabloon);
    }
    if (!fout.isEmpty())
        a.fout(a.naam() + fout);
}

void wisMap(Tokenaanroep& a)
{
    const ClsSjabloonParameter parameter = a.neemParameter();
    QString gevraagd = parameter.tekst;
    if (!parameter.isUitkomst && gevraagd.startsWith(u"_FILEPATH")) {
        ClsSjabloonParserData data = a.data;
        gevraagd = Waardetekens::alsTekst(a.parser.interpreteerTekst(gevraagd, a.persoon, data));
    }
    if (a.parser.afgebroken())
        return; // the path may be cut short
    gevraagd = alsMap(gevraagd);

    // The output folder in other letters may be another folder here: only the rest of the path is taken over.
    const QString wortel = rapportuitvoer(), rest = gevraagd.mid(wortel.size());
    const QString map = Bestandssysteem::canoniek(Bestandssysteem::zoekBestand(wortel + rest));
    const bool isWortel = map == Bestandssysteem::canoniek(wortel);
    if (!gevraagd.startsWith(wortel, Qt::CaseInsensitive) || rest.contains(u"..") ||
        !(isWortel || Bestandssysteem::ligtIn(map, wortel)))
        a.fout(u"Een absoluut pad in "_s + a.naam() +
               u" is niet toegestaan. Gebruik een relatief pad tov de uitvoermap"_s);
    else if (isWortel)
        a.fout(a.naam() + u" kan alleen op een submap in de uitvoermap uitgevoerd worden"_s);
    else if (Bestandssysteem::mapBestaat(map)) {
        Rapportbestanden::wis(map);
        if (a.token == tkCLEAPATH)
            Bestandssysteem::maakMappen(map);
    }
}
} // namespace

void vulBestandstokens(Tokenhandlers& handlers)
{
    handlers.zet({tkFILECOPY, tkFILECOPYBACK}, fileCopy);
    handlers.zet({tkCLEAPATH, tkDELEPATH}, wisMap);
}
