/*
 * Gathers an HTML page in a string and shows it when the object goes out of scope. The constructor
 * writes the head and opens the body, `voegToe` appends to it, and the destructor adds the footer,
 * stores the page in a fresh report folder and opens the preview.
 */
#include "lists/clsRapportIntern.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "services/clsVertaler.h"
#include "services/eigenmap.h"
#include "services/geheimeTekst.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "services/voorbeeld.h"
#include "settings/nsInstellingen.h"
#include "settings/rapportmap.h"
#include "storage/clsKwistelVersie.h"

using namespace Qt::StringLiterals;

// The count of exceptions under way is taken at the start, because a report may itself be made
// while one is being handled by a destructor. Only a higher count at the end means that this scope
// was cut short.
ClsRapportIntern::ClsRapportIntern(const QString& titel, int) : lopendeUitzonderingen(std::uncaught_exceptions())
{
    const QString letter = PreferencesReport.Font;
    tekst = uR"(<html><head><meta http-equiv="Content-Type" content="text/html; charset=utf-8" />)"
            R"(<meta name="viewport" content="width=device-width, initial-scale=1">)"
            "<style type=text/css> body,td{ font-family: "_s;
    if (!letter.isEmpty())
        tekst += letter + u", "_s;
    tekst += u"Helvetica, sans-serif; font-size: "_s + QString::number(int(PreferencesReport.FontSize)) + u"pt;}"_s;
    tekst += u".navul {color: #000000;text-decoration: underline;}"
             "A.nav {color: #000000;text-decoration: none;}"
             "A.link {color: #0000FF;text-decoration: none;}"
             "A.hover {helvetica;text-decoration: underline;}</style>"_s;
    voegToe(u"<title>"_s + titel.toHtmlEscaped() + u"</title></head><body>"_s);
}

ClsRapportIntern::~ClsRapportIntern()
{
    if (std::uncaught_exceptions() > lopendeUitzonderingen)
        return;
    // An exception that leaves a destructor ends the program, so a failure is shown here instead.
    try {
        schrijfVoet();
        bewaarEnToon();
    } catch (const std::exception& fout) {
        toonFout(QString::fromUtf8(fout.what()));
    }
}

void ClsRapportIntern::voegToe(const QString& html)
{
    // When secret text is published only the marks go: "a [*b*] c" becomes "a b c". Each piece is
    // treated by itself, so a pair of marks belongs in one call.
    tekst += PreferencesReportText.PublishSecretText ? QString(html).remove(u"[*"_s).remove(u"*]"_s)
                                                     : zonderFacultatiefHtml(html);
}

void ClsRapportIntern::schrijfVoet()
{
    const QString versie = ClsVertaler::vertaal(u"versie"_s) + u' ' + ClsKwistelVersie::vanProgramma().alsTekst(u"-"_s);
    if (versieTekst != versie) // workers read it for the log, so it is left alone unless the language changed
        versieTekst = versie;
    // The clock is read once, so date and time cannot fall on either side of midnight.
    const QDateTime nu = buitenwereld().nu();
    tekst += u"<p><small>"_s + ClsVertaler::vertaal(u"Gegenereerd met"_s) + u" Kwistel-"_s + versie + u' ' +
             buitenwereld().locale().toString(nu.date(), QLocale::ShortFormat) + nu.toString(u" HH:mm:ss"_s);
    if (const QString naam = PreferencesUser.Name; !naam.isEmpty())
        tekst += u' ' + ClsVertaler::vertaal(u"door"_s) + u' ' + naam.toHtmlEscaped();
    tekst += u"</small></p></body></html>"_s;
}

void ClsRapportIntern::bewaarEnToon() const
{
    // The folder stays only when the preview has opened the page from it. If the preview does not
    // open, or something raises, it is removed again.
    const QString map = maakVerseRapportmap(), bestand = map + u"tmpkwistel.html"_s;
    try {
        Bestandssysteem::vervangBestand(bestand, tekst.toUtf8(), false);
        if (toonInternOverzicht(bestand))
            return;
    } catch (...) {
        Eigenmap::verwijder(map);
        throw;
    }
    Eigenmap::verwijder(map);
}
