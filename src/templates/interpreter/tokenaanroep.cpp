/*
 * Gives handlers access to the parameters and value slots of one token execution, and lets them
 * execute a parameter as a token in its own right. The setters change slot, output form and type
 * together, because the form decides which slot is used.
 */
#include "tokenaanroep.h"
#include "templates/nsSjabloonParserHelper.h"

void Tokenaanroep::geefTekst(QString waarde)
{
    tekst = std::move(waarde);
    uitvoervorm = uvTekst;
    type = ttString;
}

void Tokenaanroep::geefGetal(int waarde)
{
    getal = waarde;
    uitvoervorm = uvGetal;
    type = ttNummer;
}

QString Tokenaanroep::naam() const
{
    return parser.identifiers.element(tokenIndex).naam;
}

const ClsSjabloonParameter& Tokenaanroep::parameter(int index) const
{
    static const ClsSjabloonParameter geen;
    // A negative index becomes very large as size_t and so fails the same test. The reference into
    // the list holds until neemParameter shifts the items.
    return std::size_t(index) < parameters.size() ? parameters[std::size_t(index)] : geen;
}

ClsSjabloonParameter Tokenaanroep::neemParameter()
{
    if (parameters.empty())
        return {};
    ClsSjabloonParameter eerste = std::move(parameters.front());
    parameters.erase(parameters.begin());
    return eerste;
}

// The value stays in the slots of the answer; the call gets an empty parameter list.
Tokenaanroep Tokenaanroep::evalueer(const ClsSjabloonParameter& ander) const
{
    const ClsSjabloonIdentifier& woord = parser.identifiers.element(ander.tokenIndex);
    Tokenaanroep aanroep{parser, sjabloon, uitvoer, persoon, data, {}, woord.id, ander.tokenIndex};
    aanroep.uitvoervorm = woord.uitvoervorm;
    aanroep.type = woord.type;
    // Only a value can stand in a parameter list: a block or a function would read on in the template.
    if (ander.isToken() && woord.type >= ttString && woord.type <= ttParameter)
        parser.verwerkToken(aanroep);
    else
        aanroep.geenWaarde();
    return aanroep;
}

bool Tokenaanroep::lusOnderbroken() const
{
    parser.tik(); // a pass may have read no token at all
    // The exchange comes first so that the flag is cleared in every case. `terugkeren` and an
    // abort stay set, and so end the enclosing walks as well.
    return std::exchange(parser.stoppen, false) || parser.terugkeren || parser.afgebroken();
}

QString bestandsnaamsjabloon(const ClsSjabloonParameter& parameter)
{
    QString naam = parameter.tekst;
    if (parameter.isUitkomst)
        NsSjabloonParserHelper::filterPad(naam);
    return naam;
}
