/*
 * Sets up and drives one run of a template, and holds the tables and limits that the rest of the
 * interpreter leans on. A template is first checked and then run from its beginning, on the same
 * object, so the run has to reset what the check left behind. Block data made here share the sets
 * of the run through pointers. Nesting is held in check by a guard that watches both a count and
 * the real stack. Which persons may be used follows from the bits of privacymodus.
 */
#include "clsSjabloonParser.h"
#include "platform/uitzondering.h"
#include "settings/nsInstellingen.h"
#include "templates/clsSjabloonParserPreprocessor.h"
#include "templates/sets/clsSjabloonSetContainer.h"
#include <pthread.h>

using namespace Qt::StringLiterals;

namespace
{
struct Blokpaar {
    int begin, einde;
    bool magNesten;
};
// Each end token belongs to one begin token, so the table can be searched from both sides. The
// last field says whether a block may stand inside one of its own kind.
constexpr Blokpaar blokparen[] = {{tkGroepBegin, tkGroepEinde, true}, {tkWaardeBegin, tkWaardeEinde, true},
                                  {tkStilBegin, tkStilEinde, true},   {tkBEGI, tkEND, true},
                                  {tkFUNCBEGI, tkFUNCEND, false},     {tkLOOPBEGI, tkLOOPEND, true},
                                  {tkSWAPBEGI, tkSWAPEND, true},      {tkSETBEGI, tkSETEND, true},
                                  {tkCHILBEGI, tkCHILEND, true},      {tkFATHBEGI, tkFATHEND, true},
                                  {tkMOTHBEGI, tkMOTHEND, true},      {tkRELABEGI, tkRELAEND, true},
                                  {tkANNOBEGI, tkANNOEND, true},      {tkFACTBEGI, tkFACTEND, false},
                                  {tkWITNBEGI, tkWITNEND, false},     {tkBIRWBEGI, tkBIRWEND, false},
                                  {tkBAPWBEGI, tkBAPWEND, false},     {tkMARWBEGI, tkMARWEND, false},
                                  {tkRERWBEGI, tkRERWEND, false},     {tkDERWBEGI, tkDERWEND, false},
                                  {tkBURWBEGI, tkBURWEND, false},     {tkPHOTBEGI, tkPHOTEND, false},
                                  {tkMATBEGI, tkMATEND, false},       {tkWRITBEGI, tkWRITEND, false},
                                  {tkSJABFOR, tkSJABEFOR, false},     {tkLIST, tkLISTEND, false},
                                  {tkRECO, tkRECOEND, false},         {tkPERSBEGI, tkPERSEND, false}};

// `kant` chooses the column: by `begin`, tkLOOPBEGI finds the pair that ends in tkLOOPEND. An
// unknown token gives a pair of tkGeen that may not nest.
Blokpaar zoekPaar(int Blokpaar::*kant, int token)
{
    for (const Blokpaar& paar : blokparen)
        if (paar.*kant == token)
            return paar;
    return {tkGeen, tkGeen, false};
}

constexpr int grootsteDiepte = 10000;
constexpr std::size_t stapelreserve = 1 << 20; // for what the deepest token still calls

// Must be called on the thread that runs the template, since it measures the stack of the calling
// thread.
const char* zoekStapelgrens()
{
    pthread_attr_t kenmerken;
    void* bodem = nullptr;
    std::size_t grootte = 0;
    // On failure the limit is null. No frame lies below that, so only the count of levels still
    // protects the run.
    if (::pthread_getattr_np(::pthread_self(), &kenmerken) != 0)
        return nullptr;
    ::pthread_attr_getstack(&kenmerken, &bodem, &grootte);
    ::pthread_attr_destroy(&kenmerken);
    // The stack grows down towards `bodem`, and the reserve lies just above it. With 8 MB it is
    // the full 1 MB; with 2 MB it is a quarter, 512 KB.
    return static_cast<const char*>(bodem) + std::min(stapelreserve, grootte / 4);
}

bool voldoet(const ClsPersoon& persoon, bool zonderUitgesloten, bool alleenOverleden)
{
    // Each flag only narrows the choice; with both off everyone passes.
    return !(zonderUitgesloten && persoon.uitsluitenVanPublicatieGet()) && (!alleenOverleden || persoon.overledenGet());
}
} // namespace

struct ClsSjabloonParser::Setcontainers {
    ClsSjabloonSetContainer sets, dialoogsets, tabbladDialogen;
};

ClsSjabloonParser::ClsSjabloonParser(RapportLoop& loop, ClsDatabase& database, ClsRapportbrug& thread)
    : loop(loop), database(database), thread(thread), debuggen(thread.debugstand().aanwezig),
      containers(std::make_unique<Setcontainers>()), stapelgrens(zoekStapelgrens())
{
    thread.zetVoortgangBereik(voortgangMaximum);
}

// Stands here because the unique_ptr needs the full Setcontainers to delete it, and the header
// only declares that struct.
ClsSjabloonParser::~ClsSjabloonParser() = default;

bool ClsSjabloonParser::controleer(ClsSjabloonBestand& sjabloon, ClsSjabloonBestand& console)
{
    uitvoer = &console;
    hoofdsjabloon = &sjabloon;
    auto klad = ClsSjabloonBestand::prullenbak();
    ClsSjabloonParserPreprocessor::verwerk(*this, sjabloon, klad);
    // Compared with 0 rather than tested for above 0, because gestoptDoorToken is -1 and must also
    // prevent the run.
    return geefAantalFouten() == 0;
}

bool ClsSjabloonParser::voerUit(ClsSjabloonBestand& sjabloon, ClsSjabloonBestand& console,
                                const ClsPersoon& startpersoon)
{
    // The check uses this list for every open block, the run only for loops and walks, so it
    // starts empty.
    lussen.clear();
    fase = uitvoeren;
    uitvoer = &console;
    hoofdsjabloon = &sjabloon;
    thread.debuggen = debuggen;
    // A token handed back earlier must not become the first one of the run.
    identifiers.teruggelegdeIndex = -1;
    // The folder is taken over once; the new state keeps a later call from doing it again.
    if (loop.rapportMapNieuw == rmNogNietOvergenomen) {
        uitvoermap = loop.rapportUitvoermap;
        loop.rapportMapNieuw = rmVanLoop;
    }

    ClsSjabloonPersoonData persoon(startpersoon);
    ClsSjabloonParserData data = nieuweBlokdata();
    sjabloon.naarBegin();
    const bool resultaat = interpreteerBlok(sjabloon, console, persoon, data);

    if (startpaginaGeschreven)
        loop.rapportResultaatbestand = u"index.html"_s;
    if (debuggen) {
        thread.debuggerFlowregel(flowregels.join(u'\n'));
        const Sjabloonpositie plaats = positie(sjabloon);
        thread.debuggerPositie({plaats.bestandsnaam, plaats.regel, true, this, &sjabloon, &data, {}, 0});
    }
    return resultaat;
}

ClsSjabloonParserData ClsSjabloonParser::nieuweBlokdata()
{
    // Copies of these data keep pointing to the same containers, so a set changed in one block is
    // seen in all others.
    ClsSjabloonParserData data;
    data.sets = &containers->sets;
    data.dialoogsets = &containers->dialoogsets;
    data.tabbladDialogen = &containers->tabbladDialogen;
    return data;
}

int ClsSjabloonParser::geefAantalFouten() const
{
    return Mystery.TreatParserErrorAsWarning ? 0 : aantalFouten;
}

int ClsSjabloonParser::eindtokenVan(int begintoken)
{
    // The exceptions are left to the callers: _BEGI may stop at an _ELSE halfway, so one fixed end
    // does not describe it.
    return begintoken == tkBEGI || begintoken == tkFUNCBEGI ? tkGeen : zoekPaar(&Blokpaar::begin, begintoken).einde;
}

int ClsSjabloonParser::begintokenVan(int eindtoken)
{
    return zoekPaar(&Blokpaar::einde, eindtoken).begin;
}

bool ClsSjabloonParser::inCodeblok(int begintoken)
{
    return zoekPaar(&Blokpaar::begin, begintoken).magNesten;
}

ClsSjabloonParser::Dieptewacht::Dieptewacht(ClsSjabloonParser& parser, ClsSjabloonBestand& sjabloon,
                                            const ClsSjabloonParserData& data)
    : parser(parser)
{
    // Two limits: at most 10000 levels, and a frame that stays above the reserve, as some levels
    // use far more stack than others. std::less gives an order for pointers that need not lie in
    // one array.
    if (parser.stapeldiepte >= grootsteDiepte ||
        std::less<const void*>()(__builtin_frame_address(0), parser.stapelgrens)) {
        const QString melding = u"Blokken of functies zijn te diep genest. Roept een functie zichzelf eindeloos aan?"_s;
        parser.meld(melding, msFout, sjabloon, data);
        throw Exception(melding);
    }
    // Counted only after the tests. When the constructor raises, the destructor does not run, so a
    // level counted earlier would never be taken off.
    ++parser.stapeldiepte;
}

bool ClsSjabloonParser::voldoetAanPrivacyVulling(const ClsPersoon& persoon) const
{
    // Filling and output have bits of their own: with 2 + 16 = 18 only persons who are not
    // excluded and have died pass here, while voldoetAanPrivacyUitvoer lets everyone through. The
    // starting value 64 sets neither pair.
    return voldoet(persoon, privacymodus & pbVullingZonderUitgesloten, privacymodus & pbVullingAlleenOverleden);
}

bool ClsSjabloonParser::voldoetAanPrivacyUitvoer(const ClsPersoon& persoon) const
{
    return voldoet(persoon, privacymodus & pbUitvoerZonderUitgesloten, privacymodus & pbUitvoerAlleenOverleden);
}
