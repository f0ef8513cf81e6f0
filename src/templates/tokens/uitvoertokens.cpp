/*
 * Collects the text of a block in memory and writes it to a file under a name that the template
 * chooses. The format, write mode, file name and folder are kept in the parser, so one token sets
 * them and a later write block uses them. That block runs first; then its name is expanded for the
 * current person, completed with an extension and checked against the output folder before
 * anything is written. The name serves for one block and is cleared afterwards. Links are built
 * from the same name pattern that a block can take for its file, and the progress counter is kept
 * in the parser too.
 */
#include "platform/bestandssysteem.h"
#include "services/nsBestand.h"
#include "templates/interpreter/tokenaanroep.h"
#include "templates/rapportbestanden.h"
#include "templates/sets/clsSjabloonSetContainer.h"
#include "templates/sjabloonmappen.h"
#include "templates/waardetekens.h"

using namespace Qt::StringLiterals;

// The tokens that turn a block into a file, name it and link to it, and the one that moves the progress bar.
namespace
{
void fileMode(Tokenaanroep& a)
{
    if (a.parameters.empty()) {
        a.tekst = a.parser.uitvoerformaat;
        return;
    }
    // Leading dots go, because schrijfBestand puts one in itself: ".html" is kept as "html". The
    // view borrows the text of the parameter and is copied before it is stored.
    QStringView extensie = a.parameter(0).tekst;
    while (extensie.startsWith(u'.'))
        extensie = extensie.sliced(1);
    a.parser.uitvoerformaat = extensie.toString();
    if (a.aantalParameters() > 1)
        a.parser.schrijfmodus = ClsSjabloonParser::schrijfmodusVanWoord(a.parameter(1).tekst);
    a.geenWaarde();
}

void fileName(Tokenaanroep& a)
{
    if (a.aantalParameters() != 1) {
        a.tekst = a.parser.uitvoerbestandsnaam;
        return;
    }
    // With tkMETALINK the file takes the pattern that persoonslink also uses, so that link and
    // file name agree. Any other token leaves the name as it was.
    if (a.parameter().isTekst() || a.parameter().isGroep())
        a.parser.uitvoerbestandsnaam = bestandsnaamsjabloon(a.parameter());
    else if (a.parameter().isToken(tkMETALINK))
        a.parser.uitvoerbestandsnaam = a.parser.bestandsnaampatroon;
    a.geenWaarde();
}

// A template that names its folder somewhere writes in the report output folder until it has done so.
QString schrijfmap(ClsSjabloonParser& parser)
{
    if (parser.uitvoermap.isEmpty() && parser.loop.rapportMapNieuw == rmVanSjabloon)
        parser.uitvoermap = Sjabloonmappen::rapportuitvoer();
    return Sjabloonmappen::neemUitvoermap(parser);
}

void schrijfBestand(Tokenaanroep& a, const QString& naamtekst, const QString& inhoud)
{
    ClsSjabloonParser& parser = a.parser;
    QString naam = parser.tekstAlsSjabloon(naamtekst, a.persoon);
    if (parser.afgebroken())
        return;
    // An extension in the name goes before the chosen format: "p12" with format html becomes
    // "p12.html", while "p12.txt" stays.
    if (NsBestand::extensieUitPad(naam).isEmpty())
        naam += u'.' + parser.uitvoerformaat;

    const QString map = schrijfmap(parser); // the block or the name may have chosen another
    const QString pad = map + naam;
    // The name has to be a bare file name. It is tested after expansion, since data of the person
    // may have brought in a separator.
    if (naam.contains(u'/') || naam.contains(u'\\') || !Bestandssysteem::ligtIn(pad, map) ||
        !Rapportbestanden::magSchrijven(pad)) {
        a.loop().rapportResultaatbestand.clear(); // the run window would open it
        return a.fout(u"_WRITBEGI: bestandsnaam "_s + naam + u" is niet toegestaan"_s);
    }
    Rapportbestanden::onthoud(pad);
    a.loop().rapportResultaatbestand = naam;
    // The conversion follows the extension of the final name, not the format; mid(1) drops the
    // dot.
    const QString tekst = Waardetekens::alsUitvoer(inhoud, NsBestand::extensieUitPad(naam).mid(1));
    if (!parser.thread.maakBestand(pad, tekst, parser.schrijfmodus)) {
        parser.thread.toonFout(NsBestand::foutmeldingBestandOpenen(pad, {}, Sjabloonmappen::rapportuitvoer()));
        // A failed write asks for the end of the report, whereas a refused name above only gives
        // an error.
        a.loop().rapportAfbreken = true;
    }
}

void writBegi(Tokenaanroep& a)
{
    ClsSjabloonParser& parser = a.parser;
    RapportLoop& loop = a.loop();
    // Called for its effect: the folder is chosen before the block runs. schrijfBestand asks for
    // it again.
    schrijfmap(parser);
    if (parser.uitvoerbestandsnaam.isEmpty()) {
        parser.uitvoerbestandsnaam = loop.rapportResultaatbestand;
    } else {
        loop.rapportResultaatbestand = parser.uitvoerbestandsnaam;
        if (parser.uitvoerbestandsnaam.compare(u"index.html", Qt::CaseInsensitive) == 0)
            parser.startpaginaGeschreven = true;
    }
    loop.rapportUitvoersoort = parser.uitvoerformaat;
    const QString naamBijBegin = parser.uitvoerbestandsnaam;

    QString inhoud;
    auto uitvoer = ClsSjabloonBestand::schrijfIn(inhoud);
    // The block works on a copy, so what it assigns in these data does not reach the caller.
    ClsSjabloonParserData data = a.data;
    parser.interpreteerBlok(a.sjabloon, uitvoer, a.persoon, data);

    // The block may name its file itself. A write block in a function that it calls uses the name up.
    const QString naam = parser.uitvoerbestandsnaam.isEmpty() ? naamBijBegin : parser.uitvoerbestandsnaam;
    // The name at the start decides whether there is a file at all; the block can only change
    // which one.
    if (!naamBijBegin.isEmpty())
        schrijfBestand(a, naam, inhoud);
    parser.uitvoerbestandsnaam.clear();
    a.geenWaarde();
}

// As a condition it tells whether the person gets a file; else it is the name of that file.
void persoonslink(Tokenaanroep& a)
{
    const auto& koppelset = a.data.sets->koppelset;
    // Without a linked set the question cannot be answered, and the token gives the name even
    // before a question mark.
    if (a.sjabloon.kijkTeken() == u'?' && koppelset)
        a.geefGetal(koppelset->zoek(a.persoon) && a.parser.voldoetAanPrivacyUitvoer(a.persoon));
    else
        a.geefTekst(a.parser.tekstAlsSjabloon(a.parser.bestandsnaampatroon, a.persoon));
}

void unicode(Tokenaanroep& a)
{
    // The number becomes one UTF-16 unit: 8364 gives the euro sign, and only 0 to 65535 are
    // distinct.
    a.geefTekst(QString(QChar(char16_t(a.parameter().getal))));
    a.parameters.clear();
}

void progress(Tokenaanroep& a)
{
    constexpr int kleinsteMaximum = 11, stappenPerBalk = 100;
    ClsSjabloonParser& parser = a.parser;
    if (a.aantalParameters() == 1) {
        int maximum = 0;
        if (const QString fout = a.numeriekeParameter(maximum); !fout.isEmpty())
            return a.fout(fout);
        // A small maximum is ignored and leaves the current progress alone.
        if (maximum < kleinsteMaximum)
            return;
        parser.voortgangEigen = true;
        parser.voortgangMaximum = maximum;
        parser.voortgangTeller = 0;
        parser.thread.zetVoortgang(0);
    } else if (a.parameters.empty() && parser.voortgangEigen) {
        const qint64 vorige = parser.voortgangTeller, maximum = parser.voortgangMaximum;
        parser.voortgangTeller = int((vorige + 1) % maximum); // the bar starts anew too
        // Spreads 100 steps over the maximum without losing remainders: with 30, the first three
        // calls give 3, 3 and 4 steps. The sums are in 64 bits because the counter is multiplied
        // by 100.
        for (qint64 stap = vorige * stappenPerBalk / maximum; stap < (vorige + 1) * stappenPerBalk / maximum; ++stap)
            parser.thread.voortgangStap();
    }
}
} // namespace

void vulUitvoertokens(Tokenhandlers& handlers)
{
    handlers.zet(tkFILEMODE, fileMode);
    handlers.zet(tkFILENAME, fileName);
    handlers.zet(tkWRITBEGI, writBegi);
    handlers.zet(tkLINK, persoonslink);
    handlers.zet(tkCODEINTE, [](Tokenaanroep& a) { a.tekst = QString::number(a.persoon.idGet()); });
    handlers.zet(tkUNICODE, unicode);
    handlers.zet(tkPROGRESS, progress);
}
