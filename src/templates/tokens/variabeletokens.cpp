/*
 * Gives templates whole-number variables, which live in the parser under the name in the first
 * parameter. Handlers that calculate first read the variable through lees, then work in 64 bits
 * and store through schrijf. If the variable is unknown, lees reports it and nothing is stored, so
 * a variable must be defined before it is used.
 */
#include "templates/interpreter/tokenaanroep.h"
#include <optional>

using namespace Qt::StringLiterals;

namespace
{
// The number of the variable that the first parameter names; an unknown one is reported.
std::optional<int> lees(const Tokenaanroep& t)
{
    ClsSjabloonVariabele variabele;
    if (t.parser.variabelen.geef(t.parameter().tekst, variabele) == ClsSjabloonVariabelen::gelezen)
        return variabele.getal;
    t.fout(u"Variabele '"_s + t.parameter().tekst + u"' onbekend."_s);
    return {};
}

// Sums are made in 64 bits and wrap around here.
void schrijf(const Tokenaanroep& t, std::int64_t getal)
{
    t.parser.variabelen.zetGetal(t.parameter().tekst, static_cast<std::int32_t>(getal));
}

void zetVariabeleGetal(Tokenaanroep& t)
{
    // This tests whether the variable exists, not its value: a variable holding 0 passes.
    if (lees(t))
        schrijf(t, t.geefGetalParameter(1));
}

void definieer(Tokenaanroep& t)
{
    t.parser.variabelen.definieer(t.parameter().tekst);
    // The variable exists by now, so the check in zetVariabeleGetal succeeds.
    if (t.aantalParameters() > 1)
        zetVariabeleGetal(t);
}

void reken(Tokenaanroep& t)
{
    const std::optional<int> oud = lees(t);
    if (!oud)
        return;
    // With one operand the old value takes part: 5 added to 7 gives 12. With two operands the old
    // value is ignored, but the variable must still exist.
    const bool tweeOperanden = t.aantalParameters() > 2;
    const std::int64_t a = tweeOperanden ? t.geefGetalParameter(1) : *oud;
    const std::int64_t b = t.geefGetalParameter(tweeOperanden ? 2 : 1);
    if (b == 0 && (t.token == tkVARDIV || t.token == tkVARMOD))
        return t.fout(u"Delen door 0"_s);
    switch (t.token) {
    case tkVARADD:
        return schrijf(t, a + b);
    case tkVARSUB:
        return schrijf(t, a - b);
    case tkVARMUL:
        return schrijf(t, a * b);
    // Division rounds towards zero and the remainder has the sign of a: -7 and 2 give -3 and -1.
    case tkVARDIV:
        return schrijf(t, a / b);
    case tkVARMOD:
        return schrijf(t, a % b);
    case tkVARMIN:
        return schrijf(t, std::min(a, b));
    case tkVARMAX:
        return schrijf(t, std::max(a, b));
    }
}

void absoluut(Tokenaanroep& t)
{
    // Widened first, because the absolute value of the smallest 32-bit number does not fit in 32
    // bits. schrijf wraps that one back to itself.
    if (const std::optional<int> oud = lees(t))
        schrijf(t, std::abs(std::int64_t(t.aantalParameters() > 1 ? t.geefGetalParameter(1) : *oud)));
}

void toon(Tokenaanroep& t)
{
    if (const std::optional<int> getal = lees(t)) {
        t.getal = *getal;
        // The name is taken off only after lees has used it.
        t.neemParameter();
    }
}

void verwijder(Tokenaanroep& t)
{
    if (t.parser.variabelen.verwijder(t.parameter().tekst) == ClsSjabloonVariabelen::onbekend)
        t.waarschuwing(u"Variabele '"_s + t.parameter().tekst + u"' bestaat niet"_s);
}
} // namespace

void vulVariabeletokens(Tokenhandlers& tabel)
{
    tabel.zet(tkVARDEF, definieer);
    tabel.zet(tkVARIN, zetVariabeleGetal);
    tabel.zet({tkVARADD, tkVARSUB, tkVARMUL, tkVARDIV, tkVARMOD, tkVARMIN, tkVARMAX}, reken);
    tabel.zet(tkVARABS, absoluut);
    tabel.zet(tkVAROUT, toon);
    // Asking after an unknown variable is no error here, unlike in lees.
    tabel.zet(tkVAREXIS, [](Tokenaanroep& t) { t.getal = t.parser.variabelen.bestaat(t.neemParameter().tekst); });
    tabel.zet(tkVARDEL, verwijder);
    tabel.zet(tkVARCLRALL, [](Tokenaanroep& t) { t.parser.variabelen.wisAlles(); });
}
