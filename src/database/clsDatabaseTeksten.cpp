/*
 * Puts persons and their ties into words: a one-line description, a kinship word, a summary of
 * generations and marks such as colours. The file-local functions make the pieces, and the members
 * of ClsDatabase join them after looking up links and records. The two numbering functions do
 * change state: they write numbers into personenlijst, where 0 means not numbered, and use those
 * numbers to know where to stop. The last functions find the date of a witnessed event and decide
 * whether the testimony may be published.
 */
#include "database/nsLijstHelper.h"
#include "database/recordbestanden.h"
#include "dates/clsDatum.h"
#include "services/clsVertaler.h"
#include <array>
#include <deque>

using namespace Qt::StringLiterals;

namespace
{
QString jaartekst(std::uint32_t datum) // "±-50"
{
    const ClsDatum d(datum);
    return d.kwalificatieSymbool() + QString::number(d.isVoorChristus() ? -d.jaartal() : d.jaartal());
}

// ", geb. 1950", ", ~1801-[]1860", ", 1900 levenloos".
QString levensjaren(const ClsPersoon& persoon)
{
    // Baptism stands in for a missing birth date and burial for a missing death date; zero means
    // that neither is known. Baptised in 1801 and buried in 1860 gives "~1801-[]1860", where the
    // marks tell that a substitute was used.
    const std::uint32_t geboorte = persoon.geboortedatumGet() ? persoon.geboortedatumGet() : persoon.doopdatumGet();
    const std::uint32_t einde =
        persoon.overlijdensdatumGet() ? persoon.overlijdensdatumGet() : persoon.begrafenisdatumGet();
    // A stillborn child gets a single year, taken from the end when there is no birth or baptism,
    // and no mark that tells which date it was.
    if (persoon.levenloosGeborenGet()) {
        const std::uint32_t datum = geboorte ? geboorte : einde;
        return u", "_s + (datum ? jaartekst(datum) + u' ' : QString()) + vertaald(u"levenloos"_s);
    }
    const bool isOverleden = einde || persoon.overledenGet();
    QString uit;
    if (geboorte) {
        if (!isOverleden)
            uit = vertaald(u"geb."_s) + u' ';
        if (!persoon.geboortedatumGet())
            uit += u'~';
        uit += jaartekst(geboorte);
    }
    if (isOverleden) {
        if (!geboorte && !einde)
            return {}; // that he died is all that is known
        QString slot;
        // A burial gets "[]" and a death without any date gets "?". Somebody born in 1801 of whom
        // only the death is known becomes "1801-?".
        if (!persoon.overlijdensdatumGet())
            slot += einde ? u"[]"_s : u"?"_s;
        // A missing date has no year to print, and neither has a date of which the year is
        // unknown.
        if (ClsDatum(einde).jaartal())
            slot += jaartekst(einde);
        uit += !geboorte ? vertaald(u"ovl."_s) + u' ' : slot.startsWith(u'>') ? u" - "_s : u"-"_s; // "->" is an arrow
        uit += slot;
    }
    return uit.isEmpty() ? uit : u", "_s + uit;
}

// "x1875-1890, 3k"
QString relatiejaren(const ClsDatabase& boom, const ClsPersoon& persoon)
{
    // Form 4 has no letter. The size test in the loop gives a form beyond the array none either,
    // so that it cannot read past the end.
    static const std::array<QString, 6> letters = {u"x"_s, u"g"_s, u"s"_s, u"r"_s, {}, u"o"_s}; // by eRelatievorm
    QStringList uit;
    ClsPersoonKoppelingen partners;
    boom.zoekGekoppeldePersonen(persoon.idGet(), ktPartner, persoon.partnersGesorteerdGet(), partners);
    for (const ClsPersoonKoppeling& partner : partners) {
        QString tekst = partner.relatievorm < letters.size() ? vertaald(letters[partner.relatievorm]) : QString();
        tekst += partner.relatieDatum ? jaartekst(partner.relatieDatum) : u"?"_s;
        if (partner.scheidingsDatum)
            tekst += u'-' + jaartekst(partner.scheidingsDatum);
        uit << tekst;
    }
    // The count is asked for the person and not per partner, so it comes once, behind the
    // relations.
    if (const std::uint32_t kinderen = boom.aantalKinderen(persoon.idGet()))
        uit << QString::number(kinderen) + vertaald(u"k"_s);
    return uit.join(u", "_s);
}
} // namespace

QString ClsDatabase::geefPersoonOmschrijving(const ClsPersoon& persoon, bool achternaamEerst, bool korteLeeftijd) const
{
    if (persoon.idGet() == 0)
        return {};
    QString uit = naamVanPersoon(persoon, achternaamEerst);
    if (const QString leeftijd = leeftijdTekst(persoon, korteLeeftijd); !leeftijd.isEmpty())
        uit += u", "_s + leeftijd;
    uit += levensjaren(persoon);
    // The closing bracket is followed by a space, so the result ends in one whenever there are
    // relations or children.
    if (const QString tekst = relatiejaren(*this, persoon); !tekst.isEmpty())
        uit += u" ("_s + tekst + u") "_s;
    return uit;
}

// ---- how two persons are related

namespace
{
using Woorden = std::array<QStringView, 3>; // of a woman, a man, somebody of unknown sex
// The order must follow the values of geslachtGet, which is used as the index. In halfzuswoorden
// the third text continues the mark: "[half] broer of -zus".
constexpr Woorden ouderwoorden = {u"moeder", u"vader", u"ouder"}, kindwoorden = {u"dochter", u"zoon", u"kind"},
                  zuswoorden = {u"zus", u"broer", u"broer of zus"},
                  halfzuswoorden = {u"zus", u"broer", u"broer of -zus"}, geen = {};

// The parents of one kind, with 0 for an unknown one. Without the test on id in bevat, id 0 would
// be found among the unknown parents.
struct Ouders {
    std::uint32_t vader, moeder;
    bool bevat(std::uint32_t id) const { return id && (id == vader || id == moeder); }
};

// Words equal to geen mean that no tie was found. An empty merk does not: that is the ordinary
// biological tie.
struct Verwantschap {
    QString merk; // "half", "stief" and their like
    Woorden woorden = geen;
};

// Two unknown parents are both 0 and must not make two persons related.
bool zelfde(std::uint32_t a, std::uint32_t b)
{
    return a && a == b;
}

// What b is to a.
Verwantschap bepaalVerwantschap(const ClsDatabase& boom, std::uint32_t a, std::uint32_t b, int modus)
{
    // Some lists only want to know whether the one is a parent of the other.
    const auto ouders = [&](std::uint32_t id, int soort) {
        // With modus ouder each lookup passes on the id of the other person; with kind only the
        // lookups beyond soort 0 do. Otherwise alleen is 0.
        const bool alleenDeAnder = modus == NsLijstHelper::ouder || (modus == NsLijstHelper::kind && soort != 0);
        const std::uint32_t alleen = !alleenDeAnder ? 0 : id == a ? b : a;
        return Ouders{boom.geefVaderVanSoort(id, soort, alleen), boom.geefMoederVanSoort(id, soort, alleen)};
    };
    // Soort 0 goes first and the other kinds follow in the loop, so a biological tie wins when two
    // persons are tied in more than one way.
    const Ouders vanA = ouders(a, 0), vanB = ouders(b, 0);
    if (vanA.bevat(b))
        return {{}, ouderwoorden};
    if (vanB.bevat(a))
        return {{}, kindwoorden};
    // Both are also true when the parent is unknown on either side, which is why the tests below
    // ask for a known one as well.
    const bool zelfdeVader = vanA.vader == vanB.vader, zelfdeMoeder = vanA.moeder == vanB.moeder;
    // One known parent is enough when the other is unknown for both: father 12 twice and mother 0
    // twice makes full siblings. With mothers 7 and 0 the next test makes them half siblings.
    if (zelfdeVader && zelfdeMoeder && (vanA.vader || vanA.moeder))
        return {{}, zuswoorden};
    if ((vanA.vader && zelfdeVader) || (vanA.moeder && zelfdeMoeder))
        return {u"half"_s, halfzuswoorden};

    static const std::array<QString, 5> merken = {QString(), u"adoptie"_s, u"pleeg"_s, u"stief"_s, u"wettig"_s};
    // The number of the kind is also the index in merken, so the order of that array is fixed. The
    // first kind that fits decides.
    for (int soort = 1; soort < int(merken.size()); ++soort) {
        const Ouders anderA = ouders(a, soort), anderB = ouders(b, soort);
        const QString& merk = merken[std::size_t(soort)];
        if (anderA.bevat(b))
            return {merk, ouderwoorden};
        if (anderB.bevat(a))
            return {merk, kindwoorden};
        // A parent of this kind of the one is compared with a biological parent of the other. Two
        // persons who share only an adoptive parent therefore get no word.
        if (zelfde(anderA.vader, vanB.vader) || zelfde(anderB.vader, vanA.vader) ||
            zelfde(anderA.moeder, vanB.moeder) || zelfde(anderB.moeder, vanA.moeder))
            return {merk, zuswoorden};
    }
    return {};
}
} // namespace

QString ClsDatabase::geefVerwantschapswoord(const ClsPersoon& a, const ClsPersoon& b, int modus, const QString& midden,
                                            bool html, bool metWoord) const
{
    // With html the text ends inside an open <i>, so what the caller puts behind it is in italics.
    if (a.idGet() == b.idGet())
        return html ? NsLijstHelper::kleurHtml(a) + u"<i>"_s : QString();
    Verwantschap verwantschap = bepaalVerwantschap(*this, a.idGet(), b.idGet(), modus);
    // Reached when no tie was named although the links show a shared biological parent. The words
    // stay empty, so the plain text consists of the mark "[...]" and a space.
    if (verwantschap.woorden == geen && hebbenGemeenschappelijkeOuder(a, b))
        verwantschap.merk = u"..."_s;
    const QString merk = verwantschap.merk.isEmpty() ? QString() : vertaald(u'[' + verwantschap.merk + u']');
    const QString woord = metWoord && b.geslachtGet() < verwantschap.woorden.size()
                              ? vertaald(verwantschap.woorden[b.geslachtGet()].toString())
                              : QString();
    if (!html)
        return merk.isEmpty() ? woord : merk + u' ' + woord;
    // The colour is closed before midden and opened again for the word, so midden keeps its own
    // look. The second one is still open at the end of the text.
    const QString kleur = NsLijstHelper::kleurHtml(a);
    return kleur + merk + u"</font>"_s + midden + kleur + woord;
}

// Compares all biological parent links of both, where bepaalVerwantschap looks at one father and
// one mother each.
bool ClsDatabase::hebbenGemeenschappelijkeOuder(const ClsPersoon& a, const ClsPersoon& b) const
{
    const auto vanA = koppelingenVan(a.idGet()), vanB = koppelingenVan(b.idGet());
    const auto isOuder = [](const ClsKoppelingRecord& link) {
        return link.type == ktOuder && link.subsoort == ksBiologisch;
    };
    return std::any_of(vanA.begin(), vanA.end(), [&](const ClsKoppelingRecord& linkA) {
        return isOuder(linkA) && std::any_of(vanB.begin(), vanB.end(), [&](const ClsKoppelingRecord& linkB) {
                   return isOuder(linkB) && linkA.id2 == linkB.id2;
               });
    });
}

// ---- generations

QString ClsDatabase::generatiesTekst(const ClsPersoon& persoon, bool onbeperkt) const
{
    if (!heeftKoppelingen(persoon))
        return vertaald(u"GR"_s);
    // Both counts stop at this depth, so a count that reaches it means "at least". With depth 4 a
    // count of 3 gives "3" and a count of 4 gives "3+".
    const std::uint32_t diepte = onbeperkt ? 9999 : 4;
    std::uint32_t boven = 0, onder = 0;
    telGeneratiesVoorouders(persoon.idGet(), diepte, boven);
    telGeneratiesNakomelingen(persoon.idGet(), diepte, onder);
    const auto tekst = [&](std::uint32_t aantal) {
        return aantal < diepte ? QString::number(aantal) : QString::number(diepte - 1) + u'+';
    };
    // Both sides are padded to four characters so that the texts line up: 2 above and 3+ below
    // gives "2......3+".
    return tekst(boven).leftJustified(4, u'.') + u'.' + tekst(onder).rightJustified(4, u'.');
}

// Who is reached along several lines keeps the number nearest to zero.
bool ClsDatabase::nummerVoorouders(const ClsPersoon& persoon, int nummer)
{
    // Numbers of ancestors are negative, so the greater one is nearer to zero. False tells the
    // caller that nothing was changed.
    if (persoon.geefNummer() != 0 && nummer <= persoon.geefNummer())
        return false;
    constexpr int laagste = -1073741823; // its double still fits
    personenlijst.zetNummer(persoon, nummer);
    std::deque<std::pair<std::uint32_t, int>> rij = {{persoon.idGet(), nummer}};
    for (; !rij.empty(); rij.pop_front()) {
        const auto [id, eigenNummer] = rij.front();
        // A father gets twice the number and a mother one less: from -1 come -2 and -3, and from
        // -2 come -4 and -5. Beyond laagste the number no longer doubles, which keeps the int from
        // overflowing.
        const int vader = eigenNummer <= laagste ? laagste : 2 * eigenNummer;
        for (const ClsKoppelingRecord& link : koppelingenVan(id)) {
            const ClsPersoon* ouder =
                link.type == ktOuder && link.subsoort == ksBiologisch ? personenlijst.zoek(link.id2) : nullptr;
            if (!ouder)
                continue;
            const int nieuw = ouder->geslachtGet() == gsVrouw ? vader - 1 : vader;
            // A number is replaced only by a greater one, so the walk also ends when the links run
            // in a circle. Somebody with a positive number, as descendants have, is left alone and
            // his ancestors are not reached through him.
            if (ouder->geefNummer() != 0 && nieuw <= ouder->geefNummer())
                continue;
            personenlijst.zetNummer(*ouder, nieuw);
            rij.emplace_back(link.id2, nieuw);
        }
    }
    return true;
}

// The first line that reaches a person numbers him, and who has a number as an ancestor keeps it.
bool ClsDatabase::nummerNakomelingen(const ClsPersoon& persoon, int generatie)
{
    // Any number stops the walk, also one given to an ancestor.
    if (persoon.geefNummer() != 0)
        return false;
    if (generatie == -1)
        generatie = 0; // the reference person keeps the number he has
    else
        personenlijst.zetNummer(persoon, generatie);
    std::vector<std::pair<std::uint32_t, int>> stapel;
    ClsPersoonKoppelingen kinderen;
    // Only ids and numbers go on the stack, because kinderen is filled again for the next parent.
    const auto stapelKinderen = [&](const ClsPersoon& ouder, int nummer) {
        zoekGekoppeldePersonen(ouder.idGet(), ktKind, ouder.kinderenGesorteerdGet(), kinderen);
        for (int i = kinderen.size(); i-- > 0;) // the first child ends on top
            if (kinderen[i].koppeling.subsoort == ksBiologisch)
                stapel.emplace_back(kinderen[i].persoon.idGet(), nummer);
    };
    stapelKinderen(persoon, generatie + 1);
    // The whole line of the first child is done before the second child. Somebody reached through
    // the first at generation 3 keeps 3, even if the second would give him 2.
    while (!stapel.empty()) {
        const auto [id, nummer] = stapel.back();
        stapel.pop_back();
        const ClsPersoon* kind = personenlijst.zoek(id);
        // Tested here and not when stacking, since somebody can be on the stack twice and get his
        // number in between.
        if (!kind || kind->geefNummer() != 0)
            continue;
        personenlijst.zetNummer(*kind, nummer);
        stapelKinderen(*kind, nummer + 1);
    }
    return true;
}

// ---- marks in the lists

QString ClsDatabase::geefPersoonKleur(const ClsPersoon& persoon) const
{
    if (persoon.idGet() == 0)
        return u"FFFFFF"_s;
    // A match status alone is not enough: as long as the position in the queue is not 0, the
    // person keeps the pale colour.
    const bool gevonden = persoon.geefOnlineMatchstatus() != 0 && positieInOnlineWachtrij(persoon.idGet()) == 0;
    return gevonden ? u"#00CF00"_s : u"#C0DCC0"_s;
}

bool ClsDatabase::heeftNotitie(const ClsPersoonRecord& persoon) const
{
    if (persoon.idGet() == 0)
        return false;
    // The person's own record is looked at first; the partners and then the facts are read only if
    // nothing was found before.
    if (persoon.geefNotitieId1() || persoon.geefNotitieId2() || persoon.geefNotitieId3() || persoon.geefNotitieId4())
        return true;
    ClsPersoonKoppelingen partners;
    zoekGekoppeldePersonen(persoon.idGet(), ktPartner, false, partners);
    if (std::any_of(partners.begin(), partners.end(), [](const auto& partner) { return partner.relatieNotitie != 0; }))
        return true;
    std::vector<ClsFeitRecord> feiten;
    leesFeiten(persoon.idGet(), itemPersoon, feiten, -1, true);
    return std::any_of(feiten.begin(), feiten.end(), [](const ClsFeitRecord& feit) { return feit.notitie != 0; });
}

// ---- witnesses

// The arguments are those of the witness's link.
std::uint32_t ClsDatabase::geefDatumGetuigdeGebeurtenis(const ClsPersoonRecord& hoofdpersoon, int type, int subsoort,
                                                        std::uint32_t relatieId) const
{
    if (hoofdpersoon.idGet() == 0)
        return 0;
    // Only the id is filled in, so nothing else of hoofdpersoon reaches the two reads below.
    ClsPersoon persoon;
    persoon.idSet(hoofdpersoon.idGet());
    // For a civil record the witnesses were at the declaration, so its date counts and not that of
    // the birth or death itself.
    if (type == ktGeboorteGetuigd && subsoort == gtBurgerlijk) {
        ClsGeboorteRecord geboorte;
        leesGeboorte(persoon, geboorte);
        return geboorte.aangiftedatum;
    }
    if (type == ktOverlijdenGetuigd && subsoort == gtBurgerlijk) {
        ClsOverlijdenRecord overlijden;
        leesOverlijden(persoon, overlijden);
        return overlijden.aangiftedatum;
    }
    if (type == ktGeboorteGetuigd || type == ktOverlijdenGetuigd) {
        const std::uint32_t kerkelijk =
            type == ktGeboorteGetuigd ? hoofdpersoon.doopdatumGet() : hoofdpersoon.begrafenisdatumGet();
        // A witness to a birth or death that is neither civil nor by the church gets no date.
        return subsoort == gtKerkelijk ? kerkelijk : 0;
    }
    if (type != ktHuwelijkGetuigd && type != ktPartnerschapGetuigd)
        return 0;

    ClsPersoonKoppelingen partners;
    zoekGekoppeldePersonen(hoofdpersoon.idGet(), ktPartner, hoofdpersoon.partnersGesorteerdGet(), partners);
    // Somebody can have several relations, so the witness's link points out the right one by
    // relatieId.
    const auto partner = std::find_if(partners.begin(), partners.end(),
                                      [&](const auto& element) { return element.koppeling.relatieId == relatieId; });
    if (partner == partners.end())
        return 0;
    if (subsoort != gtKerkelijk)
        return partner->relatieDatum;
    ClsRelatieRecord relatie;
    leesRelatie(relatieId, hoofdpersoon.idGet(), partner->persoon.idGet(), relatie, true);
    return relatie.kerkelijkDatum;
}

// Looks at the person in id2 and, for a marriage or partnership, also at the partner, since the
// testimony gives away something about both.
bool ClsDatabase::magGetuigenisPubliceren(const ClsPersoonKoppeling& getuigenis) const
{
    const ClsKoppelingRecord& link = getuigenis.koppeling;
    // An id that is not in the person list is refused before its permission is asked.
    const auto magMee = [&](std::uint32_t id) { return personenlijst.positieVanId(id) && magPersoonPubliceren(id); };
    if (!magMee(link.id2))
        return false;
    if (link.type != ktHuwelijkGetuigd && link.type != ktPartnerschapGetuigd)
        return true;
    const auto lijst = koppelingenVan(link.id2);
    const auto partner = std::find_if(lijst.begin(), lijst.end(), [&](const ClsKoppelingRecord& ander) {
        return ander.type == ktPartner && ander.relatieId == link.relatieId;
    });
    // Without a partner link of the same relation there is nobody to ask about, and the answer is
    // no.
    return partner != lijst.end() && magMee(partner->id2);
}
