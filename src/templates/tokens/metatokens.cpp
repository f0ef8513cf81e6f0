#include "database/clsDatabase.h"
#include "platform/bestandssysteem.h"
#include "platform/metreden.h"
#include "settings/nsKwistelFolder.h"
#include "templates/interpreter/tokenaanroep.h"
#include "templates/sets/clsSjabloonPersoonData.h"
#include "templates/sjabloonmappen.h"
#include "templates/waardetekens.h"

using namespace Qt::StringLiterals;
using namespace Sjabloonmappen;

// What a template declares about itself: its folder, the names of its pages, its privacy rule and its libraries.
namespace
{
bool wilMapMaken(Tokenaanroep& a)
{
    bool maken = false;
    for (int i = 1; i < a.aantalParameters(); ++i) {
        const QString optie = a.parameter(i).tekst.left(1).toLower();
        if (optie == u"g")
            maken = true;
        else
            a.informatie(u"Parameter "_s + optie + u" bij _METAPATH wordt niet ondersteund"_s);
    }
    return maken;
}

// The folder that a path names; empty, after a message, when a template may not write there.
QString toegestaneMap(Tokenaanroep& a, const QString& pad)
{
    const auto weiger = [&] {
        a.fout(u"Een absoluut pad in _METAPATH is niet toegestaan. Gebruik een relatief pad tov de uitvoermap"_s);
        a.loop().rapportAfbreken = true;
        return QString();
    };
    QString wortel = rapportuitvoer();
    QString map = alsMap(wortel + pad);
    if (heeftSchijf(pad) || begintBijWortel(pad)) {
        map = alsMap(pad);
        if (!map.startsWith(wortel))
            wortel = alsMap(NsKwistelFolder::geefGedcomExportFolder());
        if (!map.startsWith(wortel))
            return weiger();
    }
    if (map.indexOf(u"..", wortel.size()) >= 0) {
        a.fout(u"Gebruik .. in het pad niet toegestaan"_s);
        return {};
    }
    map = Bestandssysteem::zoekBestand(map);
    const bool binnen =
        Bestandssysteem::ligtIn(map, wortel) || Bestandssysteem::canoniek(map) == Bestandssysteem::canoniek(wortel);
    return binnen ? map : weiger(); // a symbolic link may lead elsewhere
}

void metaPath(Tokenaanroep& a)
{
    // The check does not see a _METAPATH inside a text, and this folder must not be cleared away as the run's own.
    a.loop().rapportMapNieuw = rmVanSjabloon;
    ClsSjabloonParserData data = a.data;
    data.aanroepsoort = asTekstAlsSjabloon;
    data.modus = bmGewoon;
    const QString pad = a.parameter().isUitkomst
                            ? a.parameter().tekst
                            : Waardetekens::alsTekst(a.parser.interpreteerTekst(a.parameter().tekst, a.persoon, data));
    a.parser.uitvoermap.clear();
    const bool maken = wilMapMaken(a);
    const QString map = toegestaneMap(a, pad);
    if (map.isEmpty() || a.parser.afgebroken())
        return;
    if (maken ? Bestandssysteem::maakMappen(map) : Bestandssysteem::mapBestaat(map))
        a.parser.uitvoermap = map;
    else { // else the pages would land among other reports
        a.fout((maken ? metReden(u"Doelmap kan niet gemaakt worden"_s) : u"Doelmap bestaat niet"_s) + u": "_s + map);
        a.loop().rapportAfbreken = true;
    }
}

void stopAlsPersoonVerborgen(Tokenaanroep& a)
{
    if (a.database().geefPersoon(a.persoon.idGet()).idGet() != 0)
        return;
    a.fout(u"Huidige persoon niet geldig ivm privacy"_s);
    a.loop().rapportAfbreken = true;
    a.parser.aantalFouten = ClsSjabloonParser::gestoptDoorToken;
    a.tekst = u"\n "_s;
}

void metaPrivate(Tokenaanroep& a)
{
    using P = ClsSjabloonParser;
    const QString &regel = a.parameter(0).tekst, &variant = a.parameter(1).tekst;
    const auto kies = [&](int uitvoer, int vulling, int alleenMelden) {
        a.parser.privacymodus = variant == u"1" ? uitvoer : variant == u"2" ? uitvoer | vulling : alleenMelden;
    };
    if (regel == u"filter")
        stopAlsPersoonVerborgen(a);
    else if (regel != u"priv" && regel != u"levend")
        a.fout(u"Geldige parameters: 'priv', 'levend' of 'filter'"_s);
    else if (a.aantalParameters() != 2)
        a.fout(u"Fout in parameters"_s);
    else if (regel == u"priv")
        kies(P::pbUitvoerZonderUitgesloten, P::pbVullingZonderUitgesloten, P::pbMeldUitgesloten);
    else
        kies(P::pbUitvoerAlleenOverleden, P::pbVullingAlleenOverleden, P::pbMeldLevend);
}

// The libraries were joined before the run; this only tells how that went.
void uses(Tokenaanroep& a)
{
    auto& uitkomsten = a.parser.inclusieresultaten;
    if (uitkomsten.empty())
        return a.parameters.clear(); // the name of the library is no list of words
    a.getal = uitkomsten.front();
    uitkomsten.pop_front();
    a.neemParameter();
}
} // namespace

void vulMetatokens(Tokenhandlers& handlers)
{
    handlers.zet(tkMETAPATH, metaPath);
    handlers.zet(tkMETAWINDOW, [](Tokenaanroep& a) { a.parser.uitvoermap.clear(); });
    handlers.zet(tkMETALINK, [](Tokenaanroep& a) {
        if (a.aantalParameters() == 1)
            a.parser.bestandsnaampatroon = bestandsnaamsjabloon(a.parameter());
    });
    handlers.zet(tkMETAPRIVATE, metaPrivate);
    handlers.zet(tkUSES, uses);
    handlers.zetZonderWerking(
        {tkMETAINFO, tkMETAEND, tkMETAHOST, tkMETAHOSTID, tkMETAHOSTPW, tkSJABBEGI, tkSJABINC, tkSJABFOR, tkSJABEFOR});
}
