/*
 * Looks up names in a template run that is held, and makes the results readable for the debugger.
 * zoekIdentifier gathers the meanings of a name from the parser's identifiers, its variables and
 * the set containers. A set found that way can go to inhoudVan, which formats an element only when
 * it is asked for, while zoekDefinitie leads from a name to a file and line. The remaining
 * functions deal with paths, recognise templates and keep the list of files opened last.
 */
#include "reports/debugger/debuggergegevens.h"
#include "database/clsDatabase.h"
#include "database/nsLijstHelper.h"
#include "dates/clsDatum.h"
#include "platform/bestandssysteem.h"
#include "services/clsVertaler.h"
#include "services/nsBestand.h"
#include "services/nsStringtool.h"
#include "settings/nsProgrammaInstellingen.h"
#include "templates/interpreter/clsSjabloonParser.h"
#include "templates/sets/clsSjabloonSetContainer.h"
#include <QDir>

using namespace Qt::StringLiterals;
using NsStringtool::naarHtml;

namespace
{
using Identifier = ClsSjabloonDebuggerIdentifier;
// zoekIdentifier casts the kind of a set directly to Soort, so both enumerations must use the same
// numbers. A shift in either one stops the build here instead of showing wrong types.
static_assert(int(Identifier::dialoogset) == setDialoogitems && int(Identifier::tabbladset) == setDialoogTabbladen &&
              int(Identifier::eventset) == setEvents && int(Identifier::personenset) == setPersonen);

constexpr int langsteGeschiedenis = 10;

// While the template is being checked there are no containers yet.
std::vector<const ClsSjabloonSetIdentifier*> setsMetNaam(const ClsSjabloonParserData& data, const QString& naam)
{
    // A name may occur in more than one container, and the results keep the order in which the
    // containers are listed below.
    std::vector<const ClsSjabloonSetIdentifier*> gevonden;
    for (const ClsSjabloonSetContainer* container : {data.sets, data.dialoogsets, data.tabbladDialogen})
        if (const ClsSjabloonSetIdentifier* ingang = container ? container->zoek(naam) : nullptr)
            gevonden.push_back(ingang);
    return gevonden;
}

template <class Lijst, class Tekst> Setinhoud inhoudUit(Lijst elementen, Tekst html)
{
    // Counted before the list moves into the lambda, since a moved list no longer has a dependable
    // size. Valid indexes run from 0 to aantal - 1.
    const int aantal = int(elementen.size());
    return {aantal, [elementen = std::move(elementen), html](int index) { return html(elementen.at(index)); }};
}

QString eventHtml(const ClsSjabloonEvent& event)
{
    // Without a date only the text remains.
    return naarHtml(event.datum ? QString(event.tekst + u' ' + ClsDatum(event.datum).datumNaarTekst()) : event.tekst);
}

QString persoonHtml(const ClsDatabase& boom, const ClsPersoon& persoon)
{
    // Only the description is escaped. The colour and the symbols are HTML already, and escaping
    // them would show their tags as text.
    return NsLijstHelper::kleurHtml(persoon) + naarHtml(boom.geefPersoonOmschrijving(persoon, true, false)) +
           NsLijstHelper::symbolenHtml(persoon, true) + u"</FONT>"_s;
}

QString itemHtml(const ClsSjabloonDialoogitem& item)
{
    // The value geenWaarde marks an item without a number; it is left blank so that the marker
    // itself is not shown.
    const QString getal = item.waarde == item.geenWaarde ? QString() : QString::number(item.waarde);
    // All three texts are filled in by one call, so a "%2" inside an item's own text is not taken
    // for a placeholder.
    return naarHtml(u"Tekst: %1 , Label: %2 , Getal: %3"_s.arg(item.tekst, item.label, getal));
}

QString tabbladHtml(const ClsSjabloonDialoogTabblad& blad)
{
    return naarHtml(u"Titel: %1 , Rijen: %2 , Kolommen: %3"_s.arg(blad.titel, QString::number(blad.rijen),
                                                                  QString::number(blad.kolommen)));
}
} // namespace

QString ClsSjabloonDebuggerIdentifier::type() const
{
    // Indexed by soort, so the order must follow the enumeration: dialoogset is 3 and gives
    // "DSet", functie is 7 and gives "Fun".
    static constexpr const char16_t* woorden[] = {u"?", u"Tag", u"Var", u"DSet", u"TDSet", u"ESet", u"PSet", u"Fun"};
    return vertaald(woorden[soort]);
}

QString ClsSjabloonDebuggerIdentifier::inhoud() const
{
    // A token, a function or an unknown name has no number and gives an empty text, so a "0" is a
    // real value or an empty set.
    return soort == variabele || set ? QString::number(getal) : QString();
}

std::vector<ClsSjabloonDebuggerIdentifier> VastgehoudenLoop::zoekIdentifier(const QString& naam) const
{
    std::vector<Identifier> gevonden;
    if (const int positie = parser.identifiers.zoek(naam); positie >= 0) {
        // A word defined by the template itself is a function; words of other origin are shown as
        // tokens.
        const bool eigen = parser.identifiers.element(positie).herkomst == ClsSjabloonIdentifier::uitSjabloon;
        gevonden.push_back({naam, eigen ? Identifier::functie : Identifier::token});
    }
    if (ClsSjabloonVariabele variabele; parser.variabelen.geef(naam, variabele) == ClsSjabloonVariabelen::gelezen)
        gevonden.push_back({naam, Identifier::variabele, variabele.getal});
    for (const ClsSjabloonSetIdentifier* ingang : setsMetNaam(data, naam))
        gevonden.push_back({naam, Identifier::Soort(ingang->set->soort), ingang->set->aantal(), ingang->set.get()});
    // An unknown name still yields one entry, of the kind onbekend, so that callers can use the
    // first element without a test.
    if (gevonden.empty())
        gevonden.push_back({naam});
    return gevonden;
}

// A set sorts itself when it is read, so the debugger reads a copy.
Setinhoud VastgehoudenLoop::inhoudVan(const ClsSjabloonSetBasis& set) const
{
    if (const auto* personen = dynamic_cast<const ClsSjabloonSetPersonen*>(&set)) {
        ClsSjabloonSetPersonen kopie(parser.database);
        kopie.neemOver(*personen);
        // The lambda keeps a pointer to the database, which must therefore outlive the returned
        // contents.
        return inhoudUit(kopie.momentopname(),
                         [boom = &parser.database](const auto& plaats) { return persoonHtml(*boom, *plaats.element); });
    }
    if (const auto* events = dynamic_cast<const ClsSjabloonSetEvents*>(&set)) {
        ClsSjabloonSetEvents kopie;
        kopie.neemOver(*events);
        return inhoudUit(kopie.momentopname(), [](const auto& plaats) { return eventHtml(*plaats.element); });
    }
    // These elements are copied as they stand when passed by value, so no copy of the set itself
    // is needed.
    if (const auto* items = dynamic_cast<const ClsSjabloonSetDialoogitems*>(&set))
        return inhoudUit(items->elementen, itemHtml);
    if (const auto* bladen = dynamic_cast<const ClsSjabloonSetDialoogTabbladen*>(&set))
        return inhoudUit(bladen->elementen, tabbladHtml);
    // For another kind of set aantal is 0 and html is empty, so html may not be called.
    return {};
}

std::optional<ClsSjabloonBestandEnRegelnummer> VastgehoudenLoop::zoekDefinitie(const QString& naam) const
{
    const int positie = parser.identifiers.zoek(naam);
    // A name that is no identifier can still be a set.
    if (positie < 0)
        return zoekSetdefinitie(naam);
    const ClsSjabloonIdentifier& woord = parser.identifiers.element(positie);
    if (woord.herkomst != ClsSjabloonIdentifier::uitSjabloon)
        return {};
    // The stored line counts through the main template as a whole, so it is translated to a file
    // and the line within that file.
    const int regel = woord.definitiepunt.regel;
    return {{parser.hoofdsjabloon->bestandsnaamVanRegel(regel), parser.hoofdsjabloon->bronregelVanRegel(regel)}};
}

std::optional<ClsSjabloonBestandEnRegelnummer> VastgehoudenLoop::zoekSetdefinitie(const QString& naam) const
{
    const auto sets = setsMetNaam(data, naam);
    if (sets.empty())
        return {};
    // A set already carries its own file and line. When the name occurs in several containers, the
    // first one found wins.
    return {{sets.front()->positie.bestand, sets.front()->positie.regel}};
}

QString NsSjabloonDebugger::schoonPad(const QString& pad)
{
    // The separators are made equal first, so that cleanPath can resolve each part: "a\b\..\c.ksj"
    // becomes "a/c.ksj".
    return QDir::cleanPath(Bestandssysteem::metSchuineStrepen(pad));
}

bool NsSjabloonDebugger::heeftExtensie(const QString& pad, std::initializer_list<QStringView> extensies)
{
    return std::any_of(extensies.begin(), extensies.end(),
                       [&](QStringView extensie) { return pad.endsWith(extensie, Qt::CaseInsensitive); });
}

bool NsSjabloonDebugger::isSjabloon(const QString& pad)
{
    return heeftExtensie(pad, {u".ksj"});
}

bool NsSjabloonDebugger::isSjabloonregel(QStringView tekst)
{
    // The first entry of the table takes no part in the comparison. A token may stand anywhere in
    // the line, but a line that begins with ":." after its spaces is refused whatever it contains.
    const auto& tokens = ClsSjabloonTokens::tabel();
    return !tekst.trimmed().startsWith(u":.") &&
           std::any_of(tokens.begin() + 1, tokens.end(), [&](const auto& token) { return tekst.contains(token.naam); });
}

void NsSjabloonDebugger::verzamelSjablonen(const QString& map, QStringList& lijst)
{
    for (const Bestandssysteem::Ingang& ingang : Bestandssysteem::leesbareInhoud(map)) {
        const QString pad = NsBestand::metScheider(map) + ingang.naam;
        // A folder is entered even if its own name ends in ".ksj"; it never becomes an entry in
        // the list.
        if (ingang.isMap)
            verzamelSjablonen(pad, lijst);
        else if (isSjabloon(pad))
            lijst << pad;
    }
}

void NsSjabloonDebugger::voegToeAanGeschiedenis(const QString& pad)
{
    QStringList geschiedenis = NsProgrammaSettings::Debugger.FileHistory;
    // Removing before adding keeps each path in the list once and moves a known file to the front.
    // Paths are compared exactly, so one file in two spellings would take two places.
    geschiedenis.removeAll(pad);
    geschiedenis.prepend(pad);
    // With ten files in the list a new one makes eleven, and the one opened longest ago drops off.
    NsProgrammaSettings::Debugger.FileHistory = geschiedenis.mid(0, langsteGeschiedenis);
}
