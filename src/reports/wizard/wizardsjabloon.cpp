/*
 * Puts the text of a web site template together from the user's choices and writes it as one file.
 * A table fixes five pieces and their order; each piece is read from disk, wrapped in the section
 * that names its output file, and copied word by word, with the known words replaced by a value
 * from the choices. Everything gathers in one string in memory, so a piece that fails ends the
 * work before the disk is touched. The function that meets a read error shows it, and its callers
 * only pass the failure on.
 */
#include "reports/wizard/wizardsjabloon.h"
#include "platform/bestandssysteem.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsStringtool.h"
#include "services/nsTekstbestand.h"
#include "settings/nsKwistelFolder.h"
#include "storage/nsDeelbestanden.h"
#include "templates/clsSjabloonWizardIdentifier.h"
#include <array>

using namespace Qt::StringLiterals;

namespace
{
// A piece with the section around it. Without an extension there is no section; without a file name it is written for
// each person.
struct Onderdeel {
    QString extensie, bestandsnaam, schrijfmodus, stuk;
};

// The write modes of start.html and index.html change places with the surname index: with it
// index.html gets "ifNewer" and start.html "ifNotExist", without it the other way round.
std::array<Onderdeel, 5> onderdelen(const Wizardkeuzes& keuzes)
{
    const QString html = u".html"_s, bijwerken = u"ifNewer"_s, eenKeer = u"ifNotExist"_s;
    const bool opAchternaam = keuzes.achternaamindex;
    // The letter index counts only together with the surname index; without the latter it is
    // sj6.dat, whatever `letterindex` says.
    const QString index = !opAchternaam ? u"sj6.dat"_s : keuzes.letterindex ? u"sj3.dat"_s : u"sj8.dat"_s;
    return {{{{}, {}, eenKeer, u"sj7.dat"_s},
             {html, u"naam.html"_s, bijwerken, opAchternaam ? u"sj2.dat"_s : u"sj5.dat"_s},
             {html, {}, bijwerken, u"sj1.dat"_s},
             {html, u"start.html"_s, opAchternaam ? eenKeer : bijwerken, u"sj4.dat"_s},
             {html, u"index.html"_s, opAchternaam ? bijwerken : eenKeer, index}}};
}

QString bereikwoord(const Wizardkeuzes& k)
{
    if (k.bereik != Wizardkeuzes::Bereik::deel)
        return k.bereik == Wizardkeuzes::Bereik::volledig ? u"_FAMIFILE"_s : u"_PERS"_s;
    // With neither ancestors nor descendants a part shrinks to the person alone. Descendants only,
    // with the line `mannen`, gives "_DESC,_MALE".
    const QString wie =
        k.voorgeslacht ? (k.nageslacht ? u"_FAMITREE"_s : u"_ASCE"_s) : (k.nageslacht ? u"_DESC"_s : u"_PERS"_s);
    return k.lijn == Wizardkeuzes::Lijn::beide
               ? wie
               : wie + (k.lijn == Wizardkeuzes::Lijn::mannen ? u",_MALE"_s : u",_FEMA"_s);
}

QString waardeVan(int identifier, const Wizardkeuzes& k)
{
    switch (identifier) {
    case ClsWizardTokens::bereik:
        return bereikwoord(k);
    case ClsWizardTokens::kleur:
        return kleurNaarHtml(k.kleurTekst);
    case ClsWizardTokens::linkKleur:
        return kleurNaarHtml(k.kleurLink);
    case ClsWizardTokens::visitKleur:
    case ClsWizardTokens::activeKleur:
        return kleurNaarHtml(k.kleurBezocht);
    case ClsWizardTokens::hoverKleur:
        return kleurNaarHtml(k.kleurHover);
    case ClsWizardTokens::achtergrondkleur:
        return kleurNaarHtml(k.kleurAchtergrond);
    case ClsWizardTokens::tabelkleur:
        return kleurNaarHtml(k.kleurBlad);
    case ClsWizardTokens::font:
        return k.lettertype;
    case ClsWizardTokens::fontSize:
        return QString::number(k.lettergrootte) + u"pt"_s;
    // Without a letter index this is 0, even though `letters` keeps its own number.
    case ClsWizardTokens::par1:
        return QString::number(k.letterindex ? k.letters : 0);
    default: // the three sort keys
        return {};
    }
}

// Copies what stands before the next word, and answers that word; empty at the end.
QString leesWoord(QString& sjabloon, const QString& stuk, qsizetype& positie)
{
    // Digits may continue a word but not begin one: "a12" is one word, while of "12a" the "12" is
    // copied and "a" is the word. Each call before the end moves `positie` by at least one
    // character, which is what ends the caller's loop.
    const auto begintWoord = [](QChar c) { return c == u'_' || (c.unicode() < 0x80 && c.isLetter()); };
    while (positie < stuk.size() && !begintWoord(stuk[positie]))
        sjabloon += stuk[positie++];
    const qsizetype begin = positie;
    while (positie < stuk.size() && (begintWoord(stuk[positie]) || NsTekst::isCijfer(stuk[positie])))
        ++positie;
    return stuk.sliced(begin, positie - begin);
}

// No value means failure, and the user has then been told why. An empty text is a result like any
// other, so test the optional and not the text.
std::optional<QString> leesStuk(const QString& naam)
{
    const QString pad = Bestandssysteem::zoekBestand(NsKwistelFolder::geefSjablonenWizardFolder() + naam);
    if (!Bestandssysteem::bestaat(pad)) {
        toonFout(ClsVertaler::vertaal(u"Rapportagewizard-bestand"_s) + u' ' + naam + u' ' +
                 ClsVertaler::vertaal(u"ontbreekt"_s));
        return {};
    }
    try {
        eTekstcodering codering = tcAnsi;
        return NsBestand::LeesTekstBestandInBuffer(pad, codering);
    } catch (const Exception& fout) {
        toonFout(fout.Message);
    } catch (const std::bad_alloc&) {
        toonFout(ClsVertaler::vertaal(u"Te weinig geheugen"_s));
    }
    return {};
}

bool voegOnderdeelToe(QString& sjabloon, const Onderdeel& onderdeel, const Wizardkeuzes& keuzes)
{
    // Read before the section is opened, so a piece that fails leaves nothing behind in
    // `sjabloon`.
    const std::optional<QString> stuk = leesStuk(onderdeel.stuk);
    if (!stuk)
        return false;
    const bool metSectie = !onderdeel.extensie.isEmpty(), perPersoon = metSectie && onderdeel.bestandsnaam.isEmpty();
    if (metSectie) {
        sjabloon += u"[?\n_FILEMODE( \"%1\", \"%2\" )\n"_s.arg(onderdeel.extensie, onderdeel.schrijfmodus);
        sjabloon += perPersoon ? u"?]_SETBEGI( MOEDERSET ).[?\n_FILENAME( _METALINK )\n_WRITBEGI"_s
                               : u"_FILENAME( \"%1\" )\n?]_FILENAME\n[?"_s.arg(onderdeel.bestandsnaam);
    }
    ClsWizardTokens identifiers;
    for (qsizetype positie = 0; positie < stuk->size();) {
        const QString woord = leesWoord(sjabloon, *stuk, positie);
        sjabloon += identifiers.bestaat(woord) ? waardeVan(identifiers[woord].nummer, keuzes) : woord;
    }
    // The ending for each person closes the set and opens a new "[?", so that the "?]" below has a
    // partner in both kinds of section.
    if (perPersoon)
        sjabloon += u"_WRITEND\n?]_SETEND\n\n[?\n"_s;
    if (metSectie)
        sjabloon += u"?]"_s;
    return true;
}

// Empty for a site in the report output folder itself.
QString mapsectie(const Wizardkeuzes& keuzes)
{
    const QString uitvoermap = NsKwistelFolder::geefRapportuitvoerFolder();
    // An empty choice stands for the output folder itself. With the output folder "/uit/", a map
    // "/uit/site/" becomes "site/"; a map that does not begin with that folder stays as it is.
    QString map = keuzes.map.isEmpty() ? uitvoermap : NsBestand::metScheider(keuzes.map);
    if (map.startsWith(uitvoermap))
        map.remove(0, uitvoermap.size());
    // Both values go in with one call of arg, so a "%2" in the name of the folder is not taken for
    // a place to fill.
    return map.isEmpty() ? QString()
                         : u"[?\n_METAPATH( \"%1\"%2 )\n\n?]"_s.arg(map, keuzes.maakMap ? u", \"g\""_s : QString());
}
} // namespace

QString NsWizardRapport::sjabloonpad(const QString& naam)
{
    // An extension that was typed goes first, so "site" and "site.ksj" lead to the same template.
    return NsKwistelFolder::geefInvoegtoepassingenFolder() + NsBestand::zonderExtensie(naam) + u".ksj"_s;
}

void NsWizardRapport::genereerRapportbeschrijving(const Wizardkeuzes& keuzes)
{
    const QString eigenMap = NsKwistelFolder::geefInvoegtoepassingenFolder();
    if (!Bestandssysteem::maakMappen(eigenMap))
        return toonFout(ClsVertaler::vertaal(u"De map"_s) + u' ' + eigenMap + u' ' +
                        ClsVertaler::vertaal(u"kan niet worden gecreeerd"_s));

    if (NsBestand::weigerOpenStamboom(sjabloonpad(keuzes.naam)))
        return;
    QString sjabloon = mapsectie(keuzes);
    for (const Onderdeel& onderdeel : onderdelen(keuzes))
        if (!voegOnderdeelToe(sjabloon, onderdeel, keuzes))
            return toonFout(ClsVertaler::vertaal(u"Fouten tijdens genereren rapportbeschrijving"_s));
    // Reached only with all pieces in place. When this raises, the message below is skipped, so
    // nobody reads that the template is ready when it is not.
    Bestandssysteem::vervangBestand(sjabloonpad(keuzes.naam), sjabloon.toUtf8());
    toonInformatie(
        ClsVertaler::vertaal(u"Rapportbeschrijving is klaar. Genereer dit rapport onder 'Overige rapporten'."_s));
}
