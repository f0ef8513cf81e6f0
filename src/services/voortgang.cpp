/*
 * Ties one job on the progress window to the lifetime of an object; without a window each call
 * does nothing.
 */
#include "voortgang.h"

IVoortgang* voortgangsvenster = nullptr;

Voortgangstaak::Voortgangstaak(const QString& titel, int maximum)
{
    if (!voortgangsvenster)
        return;
    // Range, position and text are reset before toon, so nothing of the former job shows.
    voortgangsvenster->zetMaximum(maximum);
    voortgangsvenster->zetPositie(0);
    voortgangsvenster->zetTekst({});
    voortgangsvenster->toon(titel);
}

Voortgangstaak::~Voortgangstaak()
{
    if (voortgangsvenster)
        voortgangsvenster->verberg();
}

void Voortgangstaak::stap() const
{
    if (voortgangsvenster)
        voortgangsvenster->stap();
}

void Voortgangstaak::zetTekst(const QString& tekst) const
{
    if (voortgangsvenster)
        voortgangsvenster->zetTekst(tekst);
}
