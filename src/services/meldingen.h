#pragma once
#include <QString>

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
        int nummer = 0;        // of the remembered answer; 0: none
        int onthoudModus = -1; // -1 no check box, 0 remember the answer, 1 always Yes, 2 always No, 6 don't ask again
        bool metAnnuleer = false;
        bool neeFocus = false;
    };
    struct Antwoord {
        int resultaat = 7; // 6 yes, 7 no, 2 cancel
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

// 0 means No, 2 Cancel where that was offered, anything else Yes. A preset answers without asking: 0 ask, 1 No, 2 Yes.
int stelVraag(const QString& text, int annuleer = 0, int vooraf = 0);
int stelVraagOnthoud(int nummer, const QString& text, int vooraf = 0);
int stelVraagOnthoudVast(int nummer, int onthoudModus, const QString& text, int vooraf = 0);
int stelVraagMetOnthouden(int nummer, int onthoudModus, const QString& text, const QString& titel, int annuleer,
                          int vooraf);
bool vraagJaNee(const QString& text, int vooraf = 0);
bool toonVraag(const QString& text, const QString& titel, int vooraf = 0);
