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

int stelVraag(const QString& text, int annuleer, int vooraf)
{
    return stelVraagMetOnthouden(0, -1, text, QStringLiteral("Vraag"), annuleer, vooraf);
}

int stelVraagOnthoud(int nummer, const QString& text, int vooraf)
{
    return stelVraagMetOnthouden(nummer, 0, text, QStringLiteral("Vraag"), 0, vooraf);
}

int stelVraagOnthoudVast(int nummer, int onthoudModus, const QString& text, int vooraf)
{
    return stelVraagMetOnthouden(nummer, onthoudModus, text, QStringLiteral("Vraag"), 0, vooraf);
}

int stelVraagMetOnthouden(int nummer, int onthoudModus, const QString& text, const QString& titel, int annuleer,
                          int vooraf)
{
    if (vooraf != 0)
        return vooraf - 1;
    if (nummer != 0) {
        const int bewaard = bewaardAntwoord(nummer);
        if (bewaard != -1)
            return bewaard == 6 || bewaard == 1;
    }
    const IMeldingen::Antwoord antwoord =
        toon({ClsVertaler::vertaal(text), ClsVertaler::vertaal(titel), IMeldingen::Soort::vraag, nummer, onthoudModus,
              annuleer == 1 && onthoudModus < 0, false});
    if (antwoord.resultaat != 2 && nummer != 0 && antwoord.onthouden) {
        try {
            TIniFile ini(instellingenbestand());
            ini.WriteInteger(sectie, QString::number(nummer), onthoudModus != 0 ? onthoudModus : antwoord.resultaat);
            ini.UpdateFile();
        } catch (const Exception& fout) { // the answer itself still counts
            Diagnose::uitzondering(QStringLiteral("stelVraagMetOnthouden"), fout);
        }
    }
    return antwoord.resultaat == 7 ? 0 : antwoord.resultaat;
}

bool vraagJaNee(const QString& text, int vooraf)
{
    return toonVraag(text, QStringLiteral("Vraag"), vooraf);
}

bool toonVraag(const QString& text, const QString& titel, int vooraf)
{
    if (vooraf != 0)
        return vooraf == 2;
    const IMeldingen::Antwoord antwoord =
        toon({ClsVertaler::vertaal(text), ClsVertaler::vertaal(titel), IMeldingen::Soort::vraag, 0, -1, false, true});
    return antwoord.resultaat == 1 || antwoord.resultaat == 6;
}
