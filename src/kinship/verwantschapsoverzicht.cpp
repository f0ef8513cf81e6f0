/*
 * Builds the HTML of three kinship pages as one string each: a list of all codes of a line, the
 * two lines of descent behind one code, and a table of kinship words. The first two start with
 * `kop`, which leaves its tables open, append their own rows and end with `voet`, which closes the
 * tables again, so neither helper makes a whole page alone. Persons go through `omschrijving`,
 * which turns the description into HTML and gives nothing for a person that the tree does not hand
 * out. Nothing is kept between calls except the constant texts.
 */
#include "kinship/verwantschapsoverzicht.h"
#include "database/clsDatabase.h"
#include "kinship/clsAfstammingsLijst.h"
#include "kinship/clsVerwantschapsBeschrijvingsLijst.h"
#include "kinship/clsVerwantschapsLijn.h"
#include "platform/buitenwereld.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/nsStringtool.h"

using namespace Qt::StringLiterals;

namespace
{
const QString legeRij = u"<tr><td>&nbsp;</td><td>&nbsp;</td></tr>"_s;

// The person is fetched first because the id of the result tells whether there is one. An empty
// answer matters to `kop`, which then leaves out the whole row.
QString omschrijving(const ClsDatabase& stamboom, std::uint32_t persoonId)
{
    const ClsPersoon persoon = stamboom.geefPersoon(persoonId);
    return persoon.idGet() ? NsStringtool::naarHtml(stamboom.geefPersoonOmschrijving(persoon, false, false))
                           : QString();
}

QString twijfelteken(bool twijfel)
{
    return twijfel ? u"?&nbsp;"_s : QString();
}

// The headings go in as they come, so the caller translates them where that is needed.
QString kolomkoppen(const QStringList& koppen)
{
    QString html = u"<tr>"_s;
    for (const QString& kop : koppen)
        html += u"<td bgcolor=\"#F0F0F0\">"_s + kop + u"</td>"_s;
    return html + u"</tr>"_s;
}

// Adds the generations of both numbers of the code. With 2 and 1 it gives "3 (2 + 1)"; with 2 and
// 0 it gives just "2", since a sum with zero tells nothing.
QString graad(const ClsKinCode& code)
{
    const unsigned op = generatieVanNummer(code.primairGet()), neer = generatieVanNummer(code.secundairGet());
    return QString::number(op + neer) + (op && neer ? u" (%1 + %2)"_s.arg(op).arg(neer) : QString());
}

QString kop(const ClsDatabase& stamboom, const ClsVerwantschapsLijn& lijn, bool totaal, int i)
{
    // A detail page of a line with a single code is headed as the total overview too, since that
    // code is all there is.
    const bool eenVanMeer = !totaal && lijn.aantalKinCodes() > 1;
    QString html = u"<style type=text/css>.rand { border: 1px; border-style: solid; border-color: #000000;}</style>"
                   "<table class=\"rand\" cellpadding =\"10\"><tr><td><table cellspacing=\"3\">"
                   "<tr><th colspan=\"2\" valign=\"top\" align=\"left\"><b><h2>"_s +
                   vertaald(u"Verwantschap"_s) + u" ("_s +
                   vertaald(eenVanMeer ? u"detailoverzicht"_s : u"totaaloverzicht"_s) + u")</h2></b></th></tr>"_s;
    // Translates the label itself, but `waarde` must be HTML already. An empty value drops the
    // row. On the detail page each row gets two extra empty cells.
    const auto rij = [&](const QString& label, const QString& waarde) {
        if (!waarde.isEmpty())
            html += u"<tr><td valign=\"top\">"_s + vertaald(label) + u":</td><td valign=\"top\">"_s + waarde +
                    (totaal ? u"</td></tr>"_s : u"</td><td></td><td></td></tr>"_s);
    };
    const bool vrouw = stamboom.geefPersoon(lijn.verwant()).geslachtGet() == gsVrouw;
    rij(u"Proband"_s, omschrijving(stamboom, lijn.proband()));
    rij(vrouw ? u"Verwante"_s : u"Verwant"_s, omschrijving(stamboom, lijn.verwant()));
    rij(u"Omschrijving"_s, lijn.omschrijvingKortEnLang(i));
    if (!totaal)
        rij(u"Kincode"_s, lijn.kinCodeTekst(i));
    rij(u"Graad"_s, graad(lijn.kinCode(i)));
    const QString geheel = percentageTekst(lijn.coefficient()) + u'%';
    // With several codes the share of code `i` comes first and the total of the line follows in
    // brackets. With one code, or on the total page, only the total is shown.
    rij(u"Consanguïniteit"_s, eenVanMeer ? percentageTekst(lijn.kinCodeCoefficient(i)) + u"% ("_s +
                                               vertaald(u"totaal"_s) + u' ' + geheel + u')'
                                         : geheel);
    return html;
}

QString voet()
{
    return u"</table><tr colspan=\"2\"><td><small><br /><br />"_s +
           vertaald(u"De verwantschapnotatie is gebaseerd op het"_s) +
           u" <a href=\"https://www.knotsystem.dk/\">Knot System</a><br />"_s +
           vertaald(u"Met dank aan de bedenker van deze notatie"_s) + u", "_s +
           buitenwereld().vandaag().toString(u"yyyy"_s) + u"</small></td></tr></table>"_s;
}

// The number and the person of one step of a line, counted from the common ancestor.
QString afstammingscellen(const ClsDatabase& stamboom, const ClsAfstammingsLijst& lijn, int stap, const QString& ruimte)
{
    // The list is read from its end, where the common ancestor stands. With 4 entries, step 0
    // reads index 3 and step 3 reads index 0. Step 4 gives -1: this line is the shorter one, and
    // two empty cells keep the columns of the other line in place.
    const int i = lijn.kwartierLijstAantal() - 1 - stap;
    if (i < 0)
        return u"<td></td><td></td>"_s;
    const QString persoon = omschrijving(stamboom, lijn.kwartierLijstId(i));
    return u"<td align=\"right\" valign=\"top\">"_s + ruimte + u"<b>"_s + twijfelteken(lijn.kwartierLijstIcoon(i)) +
           QString::number(lijn.kwartierLijstNummer(i)) + u"</b>&nbsp;</td><td valign=\"top\">"_s +
           (stap == 0 ? u"<b>"_s + persoon + u"</b>"_s : persoon) + u"</td>"_s;
}
} // namespace

QString Verwantschapsoverzicht::totaal(const ClsDatabase& stamboom, const ClsVerwantschapsLijn& lijn)
{
    const auto groep = [](const QString& naam) {
        return u"<tr><td valign=\"top\"><i>"_s + vertaald(naam) + u":</i></td><td></td></tr>"_s;
    };
    // The heading describes code 0 here, so its description and degree are those of the first code
    // in the line.
    QString html = kop(stamboom, lijn, true, 0) + legeRij + kolomkoppen({u"Kincode"_s, vertaald(u"Persoon"_s)}) +
                   groep(u"Primair"_s);
    // The number of codes under the primary heading: 2 when code 1 is `isVrouwVan` code 0, else 1.
    // The secondary heading is written when the loop reaches that index, so a line with no further
    // codes does not get one.
    const int primair = lijn.aantalKinCodes() > 1 && lijn.kinCode(1).isVrouwVan(lijn.kinCode(0)) ? 2 : 1;
    for (int i = 0; i < lijn.aantalKinCodes(); ++i) {
        if (i == primair)
            html += legeRij + groep(u"Secundair"_s);
        html += u"<tr><td valign=\"top\">"_s + u"&nbsp;"_s.repeated(lijn.kinCodeMate(i) ? 5 : 0) +
                twijfelteken(lijn.kinCodeGetal(i)) + lijn.kinCodeTekst(i) + u"</td><td valign=\"top\">"_s +
                omschrijving(stamboom, lijn.kinCodePersoon(i)) + u"</td></tr>"_s;
    }
    return html + voet();
}

QString Verwantschapsoverzicht::detail(const ClsDatabase& stamboom, const ClsVerwantschapsLijn& lijn, int code)
{
    const auto afstamming = [&](std::uint32_t persoonId, std::uint64_t nummer) {
        const Privacystatus::Wacht heleLijn(pfsNietToepassen); // a hidden person keeps his place, without his name
        // The guard lives until the list has been built and ends with the lambda. The names are
        // looked up later, in `afstammingscellen`, when the usual privacy filter holds again.
        return ClsAfstammingsLijst(ClsOuders(stamboom), persoonId, nummer);
    };
    const ClsAfstammingsLijst links = afstamming(lijn.proband(), lijn.kinCodePrimair(code));
    const ClsAfstammingsLijst rechts = afstamming(lijn.verwant(), lijn.kinCodeSecundair(code));
    const QString kwartier = vertaald(u"Kwartier"_s), persoon = vertaald(u"Persoon"_s);
    // Closes the inner table of `kop` and starts one of four columns, two for each line of
    // descent. `voet` then closes this one in its place.
    QString html = kop(stamboom, lijn, false, code) + u"</table><table cellspacing=\"1\"><tr>"_s +
                   u"<td>&nbsp;</td>"_s.repeated(4) + u"</tr>"_s + kolomkoppen({kwartier, persoon, kwartier, persoon});
    for (int stap = 0; stap < std::max(links.kwartierLijstAantal(), rechts.kwartierLijstAantal()); ++stap)
        html += u"<tr>"_s + afstammingscellen(stamboom, links, stap, u"&nbsp;"_s) +
                afstammingscellen(stamboom, rechts, stap, u"&nbsp;&nbsp;"_s) + u"</tr>"_s;
    return html + voet();
}

QString Verwantschapsoverzicht::beschrijvingen()
{
    // Bounds of the table. For `a` up to 15, `b` runs to 15; above that (31 / 2 = 15) it runs only
    // to 7 (15 / 2).
    constexpr unsigned hoogstePrimair = 31, hoogsteSecundair = 15;
    static const std::pair<unsigned, QString> geslachten[] = {{2, u"M/V"_s}, {1, u"M"_s}, {0, u"V"_s}};
    const auto woord = [](unsigned a, unsigned b, unsigned geslacht, bool volleLijn) {
        return ClsVerwantschapsBeschrijvingsLijst::kortEnLang(a, b, geslacht, volleLijn, true);
    };
    const auto rij = [](const QString& code, const QString& tekst) {
        return u"<tr><td align=\"left\">"_s + code + u"&nbsp;</td><td>"_s + tekst + u"</td></tr>"_s;
    };
    QString html = u"<table>"_s + kolomkoppen({u"KinCode"_s, u"Beschrijving"_s}) + legeRij;
    // In a table of ancestors the even numbers are men and the odd ones women, so the sex follows
    // from the number. Number 1 is odd and is therefore asked as a woman.
    for (unsigned a = 1; a <= hoogstePrimair; ++a)
        html += rij(QString::number(a) + u"&nbsp;&nbsp;"_s, woord(a, 1, a % 2 ? gsVrouw : gsMan, true));
    html += legeRij;
    for (unsigned a = 1; a <= hoogstePrimair; ++a)
        for (unsigned b = 1; b <= (a > hoogstePrimair / 2 ? hoogsteSecundair / 2 : hoogsteSecundair); ++b) {
            // One test, without sex or full line, decides for the pair. A pair that passes gets
            // six rows: three sexes, first without and then with the full line, the latter marked
            // by two extra blanks.
            if (woord(a, b, 0, false).isEmpty())
                continue;
            for (const bool volleLijn : {false, true})
                for (const auto& [geslacht, letter] : geslachten)
                    html += rij(ClsKinCode(a, b).tekst() + u"&nbsp;"_s.repeated(volleLijn ? 2 : 0) + u" ("_s + letter +
                                    u')',
                                woord(a, b, geslacht, volleLijn));
        }
    return html + u"</table>"_s;
}
