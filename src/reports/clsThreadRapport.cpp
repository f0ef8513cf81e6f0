/*
 * Runs one report template on a worker thread and turns the way it ended into a status. Execute
 * lets draai check and run the template, lets besluit choose the outcome and then finishes the
 * files and the output. The parser's error count links these steps: an exception raises it too,
 * and besluit reads it.
 */
#include "clsThreadRapport.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "templates/interpreter/clsSjabloonParser.h"
#include "templates/rapportbestanden.h"

using namespace Qt::StringLiterals;

namespace
{
// Every nested block and every call of a function deepens the stack. Only what is used takes memory.
constexpr std::size_t stapelgrootte = 256 << 20;
} // namespace

ClsThreadRapport::ClsThreadRapport(RapportLoop& loop, ClsDatabase& database, IRapportvenster& venster)
    : ClsThread(u"Rapport"_s, Bereik::stamboom, stapelgrootte), ClsRapportbrug(loop, venster), database(database)
{
}

ClsThreadRapport::~ClsThreadRapport()
{
    // The thread must have stopped while this object is still whole, because Execute uses its
    // members and overrides.
    stopEnWacht();
}

void ClsThreadRapport::Execute()
{
    rapportloop.rapportStatus = rsBezig;
    Rapportbestanden::begin();
    auto console = ClsSjabloonBestand::logboek(this);
    ClsSjabloonBestand sjabloon(this, rapportloop.rapportSjabloonnaam);
    ClsSjabloonParser parser(rapportloop, database, *this);
    try {
        draai(parser, sjabloon, console);
    } catch (const std::exception& fout) {
        Diagnose::uitzondering(u"ClsThreadRapport::Execute"_s, fout);
        // The user can do something about a full disk or a report that grows too large.
        if (const auto* schijf = dynamic_cast<const EBestandsfout*>(&fout))
            console.schrijfTekst(QString(schijf->Message + u'\n'));
        // A count below zero is first raised to 0, so -1 becomes 1 and 3 becomes 4. An exception
        // thus always leaves at least one error.
        parser.aantalFouten = std::max(parser.geefAantalFouten(), 0) + 1;
    }
    const eRapportstatus einde = besluit(parser.geefAantalFouten(), console);
    Rapportbestanden::rondAf(einde == rsKlaar);
    hervat(); // there is nothing left to hold
    spoelUitvoer();
    // Set last, so that whoever sees an end status finds the files and the output finished.
    rapportloop.rapportStatus = einde;
}

void ClsThreadRapport::draai(ClsSjabloonParser& parser, ClsSjabloonBestand& sjabloon, ClsSjabloonBestand& console)
{
    parser.uitvoer = &console;
    const auto resultaat = sjabloon.Open(ClsSjabloonBestand::voorLezen);
    // The message does not end the run here; the check that follows decides whether the template
    // is executed.
    if (resultaat == ClsSjabloonBestand::leesfout || !Bestandssysteem::bestaat(sjabloon.naam()))
        parser.meldBestandNietGeopend(sjabloon.naam(), ClsSjabloonBestand::leesfout, sjabloon, {});
    if (parser.controleer(sjabloon, console)) {
        const auto& personen = rapportloop.rapportPersonen;
        // The run starts with the first chosen person, or with an empty one when none was chosen.
        parser.voerUit(sjabloon, console, personen.empty() ? ClsPersoon() : personen.front());
    }
}

eRapportstatus ClsThreadRapport::besluit(int aantalFouten, ClsSjabloonBestand& console) const
{
    // The order decides when several causes apply: a stop by a token comes first, then the user's
    // abort, then errors. An aborted run with 2 errors therefore gives rsAfgebroken.
    if (aantalFouten == ClsSjabloonParser::gestoptDoorToken)
        return rsGestoptDoorToken;
    if (rapportloop.rapportAfbreken) {
        console.schrijfTekst(QString(u'\n' + ClsVertaler::vertaal(u"Export afgebroken"_s) + u"\n\n"_s));
        return rsAfgebroken;
    }
    if (aantalFouten > 0) {
        console.schrijfTekst(u"Afgebroken wegens fouten in het sjabloon\r\n");
        return rsSjabloonfouten;
    }
    return rsKlaar;
}
