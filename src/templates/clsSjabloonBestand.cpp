/*
 * Reads template sources and writes report output, with toestand deciding what a write does. A
 * source is loaded whole into buffer, Join adds libraries behind it, and reading moves plaats,
 * which holds position and line together. Output passes through schrijfTekens to a string, the
 * log, a file or nowhere. In bmIfNewer mode it is first compared with the old text, and the file
 * is made anew at the first difference; sluit settles the case where the output ends early. A
 * table of line ranges leads a line of the combined text back to its file.
 */
#include "clsSjabloonBestand.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/nsTekstbestand.h"
#include "storage/nsDeelbestanden.h"
#include "templates/waardetekens.h"
#include <QStringEncoder>
#include <algorithm>

void ClsSjabloonRegelnummers::voegToe(const QString& naam, QStringView tekst)
{
    const int ervoor = bestanden.empty() ? 0 : bestanden.back().laatsteRegel;
    const int regels = int(tekst.count(u'\n')) + !tekst.endsWith(u'\n');
    bestanden.push_back({naam, ervoor + 1, ervoor + regels});
}

const ClsSjabloonRegelnummers::Bestand* ClsSjabloonRegelnummers::bestandVan(int regel) const
{
    // The ranges rise and join up, so the first file that ends at or after the line is the one
    // that holds it.
    for (const Bestand& bestand : bestanden)
        if (regel <= bestand.laatsteRegel)
            return &bestand;
    return nullptr;
}

int ClsSjabloonRegelnummers::bronregel(int regel) const
{
    const Bestand* bestand = bestandVan(regel);
    return bestand ? regel - bestand->eersteRegel + 1 : -1;
}

QString ClsSjabloonRegelnummers::bestandsnaam(int regel) const
{
    const Bestand* bestand = bestandVan(regel);
    return bestand ? bestand->naam : QString();
}

struct ClsSjabloonBestand::Uitvoerbestand {
    Uitvoerbestand(const QString& pad, Bestandsstroom::Wijze wijze) : stroom(pad, wijze) {}
    Bestandsstroom stroom;
    QStringEncoder naarUtf8{QStringEncoder::Utf8}; // remembers half a surrogate pair between two writes
};

ClsSjabloonBestand::ClsSjabloonBestand(ISjabloonEigenaar* eigenaar, const QString& bestandsnaam,
                                       eSjabloonbestandsmodus modus, ISjabloonVoortgang* voortgangsbalk)
    : modus(modus), eigenaar(eigenaar), voortgangsbalk(voortgangsbalk), bestandsnaam(bestandsnaam)
{
}

ClsSjabloonBestand::ClsSjabloonBestand(eSjabloonbestandsmodus modus, Toestand toestand, ISjabloonEigenaar* eigenaar,
                                       QString* doel, const QString& tekst)
    : modus(modus), toestand(toestand), eigenaar(eigenaar), doel(doel)
{
    // With an empty text tekens stays null and lengte 0; kijkTeken tests the length first and
    // answers 0.
    if (!tekst.isEmpty())
        zetBuffer(tekst);
}

ClsSjabloonBestand ClsSjabloonBestand::leesUit(const QString& tekst)
{
    return {bmGeheugen, lezen, nullptr, nullptr, tekst};
}

ClsSjabloonBestand ClsSjabloonBestand::schrijfIn(QString& doel)
{
    return {bmGeheugen, schrijven, nullptr, &doel, {}};
}

ClsSjabloonBestand ClsSjabloonBestand::logboek(ISjabloonEigenaar* eigenaar)
{
    // Without an owner the text is dropped early in schrijfTekens, so that schrijfNaarLog does not
    // meet a null eigenaar.
    return {bmLog, eigenaar ? schrijven : weggooien, eigenaar, nullptr, {}};
}

ClsSjabloonBestand ClsSjabloonBestand::prullenbak()
{
    return {bmGeheugen, weggooien, nullptr, nullptr, {}};
}

ClsSjabloonBestand::~ClsSjabloonBestand()
{
    // An exception that left a destructor would end the program, so it is only logged. Who must
    // know of a failed write calls sluit first; the second call then finds nothing to do.
    try {
        sluit();
    } catch (const std::exception& fout) {
        Diagnose::uitzondering(QStringLiteral("ClsSjabloonBestand::sluit"), fout);
    }
}

void ClsSjabloonBestand::zetBuffer(const QString& tekst)
{
    // tekens points into buffer, so a new text must come in through here, or reading would go on
    // in the old memory. The reading position is left as it is, which Join relies on.
    buffer = tekst;
    tekens = reinterpret_cast<const char16_t*>(buffer.constData());
    lengte = std::uint32_t(buffer.size());
}

ClsSjabloonBestand::Openresultaat ClsSjabloonBestand::leesBestand(const QString& pad, const QString& plaatsnaam,
                                                                  QString& inhoud)
{
    try {
        eTekstcodering codering = tcAnsi;
        inhoud = NsBestand::LeesTekstBestandInBuffer(pad, codering);
        return inhoud.isEmpty() ? geenTekst : geopend;
    } catch (const Exception& fout) {
        Diagnose::uitzondering(plaatsnaam, fout);
        if (eigenaar) {
            eigenaar->toonUitvoer(fout.Message);
            eigenaar->toonUitvoer(u"\r\n");
        }
        return leesfout;
    }
}

ClsSjabloonBestand::Openresultaat ClsSjabloonBestand::Open(Richting richting)
{
    if (modus == bmGeheugen || modus == bmLog)
        return geopend;
    if (richting == voorSchrijven) {
        openVoorSchrijven();
        return geopend;
    }
    toestand = lezen;
    QString inhoud;
    const Openresultaat resultaat = leesBestand(bestandsnaam, QStringLiteral("ClsSjabloonBestand::Open"), inhoud);
    if (resultaat == geopend) {
        zetBuffer(inhoud);
        bronnen.voegToe(bestandsnaam, inhoud);
        if (voortgangsbalk)
            voortgangsbalk->zetBereik(lengte);
        toonVoortgang();
    }
    return resultaat;
}

void ClsSjabloonBestand::openVoorSchrijven()
{
    const bool bestaat = Bestandssysteem::bestaat(bestandsnaam);
    if (const QString bezwaar = NsBestand::bezwaarOpenStamboom(bestandsnaam); !bezwaar.isEmpty())
        throw EInGebruik(bezwaar);
    QString oud;
    // An old file that is empty or can't be read has nothing to compare with, and falls through to
    // the last branch, which makes it anew.
    if (modus == bmIfNewer && leesBestand(bestandsnaam, QStringLiteral("ClsSjabloonBestand::Open"), oud) == geopend) {
        zetBuffer(oud);
        toestand = vergelijken;
    } else if (modus == bmIfNotExist && bestaat) {
        toestand = weggooien;
    } else if (modus == bmAppend && bestaat) {
        bestand = std::make_unique<Uitvoerbestand>(bestandsnaam, Bestandsstroom::schrijven);
        bestand->stroom.naarEinde();
    } else {
        maakBestand();
    }
}

void ClsSjabloonBestand::maakBestand()
{
    toestand = schrijven;
    bestand = std::make_unique<Uitvoerbestand>(bestandsnaam, Bestandsstroom::maken);
}

// The comparison ends: the file begins anew with the output so far, which is the first part of its old text.
void ClsSjabloonBestand::herschrijfGelijkDeel()
{
    maakBestand();
    // The old text is still in buffer, so it survives the making of the file, and its first
    // plaats.positie characters equal the output so far.
    schrijfNaarBestand(gelezenSinds({}));
}

void ClsSjabloonBestand::sluit()
{
    // If 80 characters of an old 100 were matched, the file must shrink to those 80. At exactly
    // 100 it is left untouched.
    if (toestand == vergelijken && plaats.positie < lengte)
        herschrijfGelijkDeel();
    // Taken out of the member first: if rondAf raises, the destructor's call finds no file to end
    // again.
    const std::unique_ptr<Uitvoerbestand> klaar = std::move(bestand);
    if (klaar)
        klaar->stroom.rondAf();
    // From here on further writes are dropped without an error.
    toestand = weggooien;
}

bool ClsSjabloonBestand::Join(const QString& pad)
{
    QString bibliotheek;
    if (toestand != lezen || modus == bmGeheugen || bronnen.isVol() ||
        leesBestand(pad, QStringLiteral("ClsSjabloonBestand::Join"), bibliotheek) != geopend)
        return false;
    // Without this line end the library's first line would run on in the last line before it, and
    // the line table, which counts that line as complete, would be one off.
    const bool openRegel = !buffer.isEmpty() && !buffer.endsWith(u'\n');
    zetBuffer(buffer + (openRegel ? QStringLiteral("\r\n") : QString()) + bibliotheek);
    bronnen.voegToe(pad, bibliotheek);
    return true;
}

void ClsSjabloonBestand::zetTekenTerug()
{
    // Reading the end also moves on, to lengte + 1, so that a step back from there is refused.
    if (plaats.positie == 0 || plaats.positie > lengte || tekens[plaats.positie - 1] == 0)
        return;
    --plaats.positie;
    plaats.regel -= tekens[plaats.positie] == u'\n';
}

void ClsSjabloonBestand::stapTerug(std::uint32_t aantal)
{
    // Stops at 0, where the unsigned position would otherwise wrap round to a huge one.
    plaats.positie -= std::min(aantal, plaats.positie);
}

char16_t ClsSjabloonBestand::leesTekenNaWitruimte()
{
    char16_t teken = leesTeken();
    while (isWitruimte(teken))
        teken = leesTeken();
    return teken;
}

void ClsSjabloonBestand::slaInspringingOver()
{
    // Blanks and tabs hold no line end, so the position can move without the line counter.
    while (kijkTeken() == u' ' || kijkTeken() == u'\t')
        ++plaats.positie;
    toonVoortgang();
}

char16_t ClsSjabloonBestand::kopieerWitruimte(ClsSjabloonBestand& uitvoer)
{
    for (;;) {
        char16_t teken = leesTeken();
        if (!isWitruimte(teken))
            return teken;
        uitvoer.schrijfTeken(teken);
        // Three line ends in a row before a letter come out as two: the first is written, the
        // second dropped below, and the third written in the next round.
        if (teken == u'\n') {
            slaInspringingOver();
            teken = leesTeken(); // white space here is dropped: templates count on it for their empty lines
            if (!isWitruimte(teken))
                return teken;
        }
    }
}

void ClsSjabloonBestand::slaLegeRestregelOver()
{
    std::uint32_t verder = 0;
    char16_t teken = kijkTeken();
    while (teken == u' ' || teken == u'\t' || teken == u'\r')
        teken = kijkTeken(++verder);
    // Until here only kijkTeken was used, so when other text or the end follows, the position has
    // not changed.
    if (teken != u'\n')
        return;
    // For two blanks, a carriage return and a line feed verder is 3, and 4 characters are skipped.
    // leesTeken is not used, so the line is counted by hand.
    plaats.positie += verder + 1;
    ++plaats.regel;
    slaInspringingOver();
}

bool ClsSjabloonBestand::opNieuweRegel() const
{
    if (plaats.positie == 0 || plaats.positie > lengte)
        return false;
    // Starts at the character read last and goes back over white space; any other character before
    // the line end makes the answer false.
    std::uint32_t i = plaats.positie - 1;
    while (i > 1 && tekens[i] != u'\n' && isWitruimte(tekens[i]))
        --i;
    return tekens[i] == u'\n';
}

QStringView ClsSjabloonBestand::gelezenSinds(ClsSjabloonbestandMarkeerpunt begin) const
{
    // The position may lie behind the end after the end was read, so it is cut to the length.
    const std::uint32_t einde = std::min(plaats.positie, lengte);
    return begin.positie < einde ? QStringView(tekens + begin.positie, einde - begin.positie) : QStringView();
}

void ClsSjabloonBestand::schrijfTekst(QStringView deel)
{
    const qsizetype einde = deel.indexOf(QChar(0));
    schrijfTekens(einde < 0 ? deel : deel.first(einde));
}

void ClsSjabloonBestand::schrijfTekens(QStringView deel)
{
    if (toestand == weggooien || toestand == lezen || deel.isEmpty())
        return;
    if (doel) {
        // A loop that writes without end must not use up the memory, and take the open tree with it.
        constexpr qsizetype meesteTekens = 1 << 29;
        // Tested before the write, so that the text in doel stays as it was when this raises. The
        // limit is 536870912 characters, 1 GiB as UTF-16.
        if (plaats.positie + deel.size() > meesteTekens)
            throw EBestandsfout(QStringLiteral("Het rapport wordt te groot. Loopt een lus eindeloos door?"));
        // Before the end it overwrites: XY at position 0 of abcdef gives XYcdef. What sticks out
        // past the end makes the text longer.
        if (plaats.positie >= doel->size())
            doel->append(deel);
        else
            doel->replace(plaats.positie, deel.size(), deel.data(), deel.size());
        plaats.positie += std::uint32_t(deel.size());
        return;
    }
    // Done before the log, the comparison and the file, so that the old text is compared with what
    // would really be written.
    if (Waardetekens::heeft(deel))
        return schrijfTekens(Waardetekens::alsUitvoer(deel));
    if (modus == bmLog)
        return schrijfNaarLog(deel);
    if (toestand == vergelijken) {
        // The position grows only by matched pieces and so stays within the buffer. Output that
        // goes on past the old text meets an empty rest, which counts as a difference.
        if (QStringView(buffer).sliced(plaats.positie).startsWith(deel)) {
            plaats.positie += std::uint32_t(deel.size());
            return;
        }
        herschrijfGelijkDeel();
    }
    schrijfNaarBestand(deel);
    if (eigenaar && eigenaar->debuggerActief())
        eigenaar->debuggerTekst(deel);
}

void ClsSjabloonBestand::schrijfNaarBestand(QStringView deel)
{
    constexpr qsizetype blok = 1 << 18; // a large report is not held a second time as bytes
    for (qsizetype i = 0; i < deel.size(); i += blok) {
        // When a block ends between the halves of a surrogate pair, the encoder keeps the first
        // half and joins it to the next block.
        const QByteArray bytes = bestand ? QByteArray(bestand->naarUtf8(deel.mid(i, blok))) : QByteArray();
        if (!bestand || bestand->stroom.schrijf(bytes.constData(), bytes.size()) != bytes.size())
            throw EBestandsfout(metReden(QStringLiteral("Fout tijdens het wegschrijven van het rapport")));
    }
}

void ClsSjabloonBestand::schrijfNaarLog(QStringView deel)
{
    const auto toon = [this](QStringView stuk) {
        if (stuk.isEmpty())
            return;
        eigenaar->toonUitvoer(stuk);
        if (eigenaar->debuggerActief())
            eigenaar->debuggerTekst(stuk);
    };
    qsizetype begin = 0;
    // The text a, carriage return, line feed, b is shown as a, a line feed and b; a carriage
    // return alone splits the text and disappears.
    for (qsizetype i = 0; i < deel.size(); ++i) {
        if (deel[i] != u'\r' && deel[i] != u'\n')
            continue;
        toon(deel.sliced(begin, i - begin));
        if (deel[i] == u'\n')
            toon(u"\n");
        begin = i + 1;
    }
    toon(deel.sliced(begin));
}
