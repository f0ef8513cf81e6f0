#include "meldingen.h"
#include "clsVertaler.h"
#include "nsKwistel.h"
#include "platform/buitenwereld.h"
#include "platform/clsThread.h"
#include "platform/diagnose.h"
#include "platform/tIniFile.h"
#include "platform/uitzondering.h"
#include <cstdio>

bool stilleModus = false;

namespace
{
IMeldingen* deur = nullptr;

using enum IMeldingen::Knop;

bool isJa(int knop)
{
    return knop == knopJa || knop == knopOk;
}

// Workers ask too: their box appears on the main thread while they wait.
IMeldingen::Antwoord toon(const IMeldingen::Vraag& vraag)
{
    IMeldingen::Antwoord antwoord;
    opHoofdthread([&] {
        if (deur)
            antwoord = deur->toon(vraag);
        else
            std::fprintf(stderr, "%s: %s\n", qUtf8Printable(vraag.titel), qUtf8Printable(vraag.text));
    });
    return antwoord;
}

void toonBericht(const QString& text, const QString& titel, IMeldingen::Soort soort)
{
    if (!stilleModus)
        toon({ClsVertaler::vertaal(text), ClsVertaler::vertaal(titel), soort});
}

const QString sectie = QStringLiteral("DefaultAnswer");
QString instellingenbestand()
{
    return buitenwereld().programmamap() + programmaIniNaam;
}

// -1 without one. A settings file that can't be read must not keep the user from answering.
int bewaardAntwoord(int nummer)
{
    try {
        return TIniFile(instellingenbestand()).ReadInteger(sectie, QString::number(nummer), -1);
    } catch (const Exception& fout) {
        Diagnose::uitzondering(QStringLiteral("bewaardAntwoord"), fout);
        return -1;
    }
}
} // namespace

IMeldingen* zetMeldingen(IMeldingen* meldingen)
{
    return std::exchange(deur, meldingen);
}

void toonFout(const QString& text)
{
    toonBericht(text, QStringLiteral("Fout"), IMeldingen::Soort::fout);
}

void toonInformatie(const QString& text)
{
    toonBericht(text, QStringLiteral("Informatie"), IMeldingen::Soort::informatie);
}

Antwoord stelVraag(const QString& text, bool metAnnuleer, Vooraf vooraf)
{
    return stelVraagMetOnthouden(0, omGeen, text, QStringLiteral("Vraag"), metAnnuleer, vooraf);
}

Antwoord stelVraagOnthoud(int nummer, const QString& text, Vooraf vooraf)
{
    return stelVraagMetOnthouden(nummer, omAntwoord, text, QStringLiteral("Vraag"), false, vooraf);
}

Antwoord stelVraagOnthoudVast(int nummer, int onthoudModus, const QString& text, Vooraf vooraf)
{
    return stelVraagMetOnthouden(nummer, onthoudModus, text, QStringLiteral("Vraag"), false, vooraf);
}

Antwoord stelVraagMetOnthouden(int nummer, int onthoudModus, const QString& text, const QString& titel,
                               bool metAnnuleer, Vooraf vooraf)
{
    if (vooraf)
        return *vooraf;
    if (nummer != 0) {
        const int bewaard = bewaardAntwoord(nummer);
        if (bewaard != -1)
            return isJa(bewaard) ? Antwoord::ja : Antwoord::nee;
    }
    const IMeldingen::Antwoord antwoord =
        toon({ClsVertaler::vertaal(text), ClsVertaler::vertaal(titel), IMeldingen::Soort::vraag, nummer, onthoudModus,
              metAnnuleer && onthoudModus == omGeen, false});
    if (antwoord.resultaat != knopAnnuleer && nummer != 0 && antwoord.onthouden) {
        try {
            TIniFile ini(instellingenbestand());
            ini.WriteInteger(sectie, QString::number(nummer),
                             onthoudModus != omAntwoord ? onthoudModus : antwoord.resultaat);
            ini.UpdateFile();
        } catch (const Exception& fout) { // the answer itself still counts
            Diagnose::uitzondering(QStringLiteral("stelVraagMetOnthouden"), fout);
        }
    }
    if (antwoord.resultaat == knopAnnuleer)
        return Antwoord::annuleer;
    return isJa(antwoord.resultaat) ? Antwoord::ja : Antwoord::nee;
}

bool vraagJaNee(const QString& text, Vooraf vooraf)
{
    return toonVraag(text, QStringLiteral("Vraag"), vooraf);
}

bool toonVraag(const QString& text, const QString& titel, Vooraf vooraf)
{
    if (vooraf)
        return vooraf == Antwoord::ja;
    const IMeldingen::Antwoord antwoord =
        toon({ClsVertaler::vertaal(text), ClsVertaler::vertaal(titel), IMeldingen::Soort::vraag, 0, -1, false, true});
    return isJa(antwoord.resultaat);
}
