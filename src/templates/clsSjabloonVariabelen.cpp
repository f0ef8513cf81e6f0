/*
 * Keeps numbers under names and answers each request with a result code instead of an error. A
 * variable has to be defined before it can be read or set; neither creates it.
 */
#include "clsSjabloonVariabelen.h"

ClsSjabloonVariabelen::Resultaat ClsSjabloonVariabelen::definieer(const QString& naam)
{
    // try_emplace leaves an existing variable alone, so defining it again keeps its number.
    return variabelen.try_emplace(naam, ClsSjabloonVariabele{naam, 0}).second ? gedefinieerd : bestaatAl;
}

ClsSjabloonVariabelen::Resultaat ClsSjabloonVariabelen::verwijder(const QString& naam)
{
    return variabelen.erase(naam) ? verwijderd : onbekend;
}

ClsSjabloonVariabelen::Resultaat ClsSjabloonVariabelen::geef(const QString& naam, ClsSjabloonVariabele& variabele) const
{
    const auto plaats = variabelen.find(naam);
    if (plaats == variabelen.end())
        return onbekend;
    // This is a copy; the caller's variable is untouched when the name is unknown.
    variabele = plaats->second;
    return gelezen;
}

ClsSjabloonVariabelen::Resultaat ClsSjabloonVariabelen::zetGetal(const QString& naam, int getal)
{
    const auto plaats = variabelen.find(naam);
    if (plaats == variabelen.end())
        return onbekend;
    plaats->second.getal = getal;
    return gezet;
}

void ClsSjabloonVariabelen::wisAlles()
{
    for (auto& paar : variabelen)
        paar.second.getal = 0;
}
