#pragma once
#include <QStringList>
#include <optional>

// What the check box of a question offers. Ticked, it stores the answer under the question's number.
enum eOnthoudmodus : int { omGeen = -1, omAntwoord = 0, omAltijdJa = 1, omAltijdNee = 2, omNietWeerVragen = 6 };

// The questions whose answer can be remembered. The settings file keeps it under this number, so a new question takes
// the next one, and never that of a question that has gone.
enum class Onthoudvraag : int {
    geen = 0,
    veiligheidskopie = 2,
    feitVerwijderen = 3,
    afsluiten = 6,
    tussenvoegselsConverteren = 8,
    oudenAlsOverledenMerken = 9,
    bestandOntkoppelen = 12
};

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

// For as long as it lives the user sees nothing: messages are kept for whoever asked for the work, and every question
// is answered No.
class Meldingvanger : public IMeldingen
{
public:
    Meldingvanger() : vorige(zetMeldingen(this)) {}
    ~Meldingvanger() override { zetMeldingen(vorige); }
    Meldingvanger(const Meldingvanger&) = delete;
    Meldingvanger& operator=(const Meldingvanger&) = delete;

    Antwoord toon(const Vraag& vraag) override
    {
        gezien << vraag.text;
        return {};
    }
    QStringList gezien;

private:
    IMeldingen* const vorige;
};

// While this is set, error and information boxes stay away.
extern bool stilleModus;

void toonFout(const QString& text);
void toonInformatie(const QString& text);
// As many of these lines as a message has room for, and their number when there are more. The log has them all.
QString eersteRegels(const QStringList& regels);

// What the user answered. It is no number and no bool, so that Cancel can never be taken for Yes.
enum class Antwoord { nee, ja, annuleer };

// `vooraf` answers without asking. Cancel comes where it was offered, with `metAnnuleer`, and from every question that
// the end of the program cut short.
using Vooraf = std::optional<Antwoord>;
[[nodiscard]] Antwoord stelVraag(const QString& text, bool metAnnuleer = false, Vooraf vooraf = {});
[[nodiscard]] Antwoord stelVraagOnthoud(Onthoudvraag vraag, const QString& text, Vooraf vooraf = {});
[[nodiscard]] Antwoord stelVraagOnthoudVast(Onthoudvraag vraag, int onthoudModus, const QString& text,
                                            Vooraf vooraf = {});
[[nodiscard]] Antwoord stelVraagMetOnthouden(Onthoudvraag vraag, int onthoudModus, const QString& text,
                                             const QString& titel, bool metAnnuleer, Vooraf vooraf = {});
// These two put the focus on No. True: Yes.
bool vraagJaNee(const QString& text, Vooraf vooraf = {});
bool toonVraag(const QString& text, const QString& titel, Vooraf vooraf = {});
