#pragma once
#include <QString>
#include <optional>

// What the check box of a question offers. Ticked, it stores the answer under the question's number.
enum eOnthoudmodus : int { omGeen = -1, omAntwoord = 0, omAltijdJa = 1, omAltijdNee = 2, omNietWeerVragen = 6 };

// The one door for messages and questions. Logic calls the functions; the program puts its boxes behind them, a test
// its script. Without either an error goes to the standard error output and a question is answered No.
class IMeldingen
{
public:
    enum class Soort { vraag = 0, informatie = 1, fout = 2 };
    struct Vraag {
        QString text; // translated
        QString titel;
        Soort soort = Soort::vraag;
        int nummer = 0; // of the remembered answer; 0: none
        int onthoudModus = omGeen;
        bool metAnnuleer = false;
        bool neeFocus = false;
    };
    enum Knop { knopOk = 1, knopAnnuleer = 2, knopJa = 6, knopNee = 7 }; // as the settings file keeps them
    struct Antwoord {
        int resultaat = knopNee;
        bool onthouden = false;
    };
    virtual ~IMeldingen() = default;
    virtual Antwoord toon(const Vraag& vraag) = 0; // on the main thread
};

// Answers the former one. Null: none.
IMeldingen* zetMeldingen(IMeldingen* meldingen);

// While this is set, error and information boxes stay away.
extern bool stilleModus;

void toonFout(const QString& text);
void toonInformatie(const QString& text);

// What the user answered. It is no number and no bool, so that Cancel can never be taken for Yes.
enum class Antwoord { nee, ja, annuleer };

// `vooraf` answers without asking. Cancel comes only where it was offered, with `metAnnuleer`.
using Vooraf = std::optional<Antwoord>;
[[nodiscard]] Antwoord stelVraag(const QString& text, bool metAnnuleer = false, Vooraf vooraf = {});
[[nodiscard]] Antwoord stelVraagOnthoud(int nummer, const QString& text, Vooraf vooraf = {});
[[nodiscard]] Antwoord stelVraagOnthoudVast(int nummer, int onthoudModus, const QString& text, Vooraf vooraf = {});
[[nodiscard]] Antwoord stelVraagMetOnthouden(int nummer, int onthoudModus, const QString& text, const QString& titel,
                                             bool metAnnuleer, Vooraf vooraf = {});
// These two put the focus on No. True: Yes.
bool vraagJaNee(const QString& text, Vooraf vooraf = {});
bool toonVraag(const QString& text, const QString& titel, Vooraf vooraf = {});
