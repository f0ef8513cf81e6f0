/*
 * Shows messages and questions through one replaceable door, `deur`, and remembers answers in the
 * settings file. The functions named stelVraag and onward come together in stelVraagMetOnthouden,
 * which tries the answer given beforehand, then the stored one, and only then asks through toon.
 * Texts are translated here, before they reach the door. `stilleModus` holds back toonFout and
 * toonInformatie but not the questions.
 */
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
    // Starts as No and not remembered, which is what a question gets when there is no door.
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

QString sleutel(Onthoudvraag vraag)
{
    return QString::number(int(vraag));
}

// -1 without one. A settings file that can't be read must not keep the user from answering.
int bewaardAntwoord(Onthoudvraag vraag)
{
    try {
        return TIniFile(instellingenbestand()).ReadInteger(sectie, sleutel(vraag), -1);
    } catch (const Exception& fout) {
        Diagnose::uitzondering(QStringLiteral("bewaardAntwoord"), fout);
        return -1;
    }
}
} // namespace

IMeldingen* zetMeldingen(IMeldingen* meldingen)
{
    // The former door goes back to the caller, who can restore it later as Meldingvanger does;
    // nothing is deleted here.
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

QString eersteRegels(const QStringList& regels)
{
    constexpr qsizetype hoogstens = 5;
    const QString uit = regels.mid(0, hoogstens).join(QStringLiteral("\r\n"));
    // The number is that of all lines: of 8 lines the first five are shown, followed by "... (8)".
    return regels.size() <= hoogstens ? uit : uit + QStringLiteral("\r\n... (%1)").arg(regels.size());
}

Antwoord stelVraag(const QString& text, bool metAnnuleer, Vooraf vooraf)
{
    return stelVraagMetOnthouden(Onthoudvraag::geen, omGeen, text, QStringLiteral("Vraag"), metAnnuleer, vooraf);
}

Antwoord stelVraagOnthoud(Onthoudvraag vraag, const QString& text, Vooraf vooraf)
{
    return stelVraagMetOnthouden(vraag, omAntwoord, text, QStringLiteral("Vraag"), false, vooraf);
}

Antwoord stelVraagOnthoudVast(Onthoudvraag vraag, int onthoudModus, const QString& text, Vooraf vooraf)
{
    return stelVraagMetOnthouden(vraag, onthoudModus, text, QStringLiteral("Vraag"), false, vooraf);
}

Antwoord stelVraagMetOnthouden(Onthoudvraag vraag, int onthoudModus, const QString& text, const QString& titel,
                               bool metAnnuleer, Vooraf vooraf)
{
    if (vooraf)
        return *vooraf;
    if (vraag != Onthoudvraag::geen) {
        const int bewaard = bewaardAntwoord(vraag);
        // A stored 1 or 6 is read as Yes and another number as No, so omAltijdJa (1), omAltijdNee
        // (2) and omNietWeerVragen (6) can be stored in the same place as button numbers.
        if (bewaard != -1)
            return isJa(bewaard) ? Antwoord::ja : Antwoord::nee;
    }
    // Becomes neeFocus below: for these two questions the box is asked to start on No.
    const bool neemtWeg = vraag == Onthoudvraag::feitVerwijderen || vraag == Onthoudvraag::bestandOntkoppelen;
    const IMeldingen::Antwoord antwoord =
        toon({ClsVertaler::vertaal(text), ClsVertaler::vertaal(titel), IMeldingen::Soort::vraag, onthoudModus,
              metAnnuleer && onthoudModus == omGeen, neemtWeg});
    // Cancel is no answer and isn't stored, or its number 2 would answer the same question with No
    // from then on.
    if (antwoord.resultaat != knopAnnuleer && vraag != Onthoudvraag::geen && antwoord.onthouden) {
        try {
            TIniFile ini(instellingenbestand());
            // With omAntwoord the pressed button is stored, so No gives 7. With another mode it is
            // the mode itself, whether Yes or No was pressed: omNietWeerVragen gives 6, and next
            // time the answer is Yes.
            ini.WriteInteger(sectie, sleutel(vraag), onthoudModus != omAntwoord ? onthoudModus : antwoord.resultaat);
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
    // Cancel given beforehand counts as No here, as a bool has no third answer.
    if (vooraf)
        return vooraf == Antwoord::ja;
    const IMeldingen::Antwoord antwoord =
        toon({ClsVertaler::vertaal(text), ClsVertaler::vertaal(titel), IMeldingen::Soort::vraag, omGeen, false, true});
    return isJa(antwoord.resultaat);
}
