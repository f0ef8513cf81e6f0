/*
 * Builds the pieces of mini-HTML that make up one person's line in a list. persoonHtml puts them
 * in order: an optional picture, the coloured relation and description, then the symbols and the
 * online mark. Both symbol functions share one helper and differ only in the preferences they pass
 * to it. Much of this asks the global Database about the person, so a tree has to be open.
 */
#include "database/nsLijstHelper.h"
#include "database/clsDatabase.h"
#include "database/records/clsKoppelingRecord.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/nsStringtool.h"
#include "settings/nsInstellingen.h"

using namespace NsInstellingen;

QString NsLijstHelper::beeldHtml(int beeld)
{
    return QStringLiteral("<IMG src=\"idx:%1\">").arg(beeld);
}

namespace
{
using NsLijstHelper::beeldHtml;

struct Symboolkeuze {
    bool uitzoeken, notitie, feiten, materiaal;
};

// Each switch is tested before the tree is asked, so symbols that are turned off cost no lookup.
// The first switch governs three pictures: privacy, permission and research.
QString symbolen(const ClsPersoon& persoon, const Symboolkeuze& toon)
{
    // Id 0 is no stored person, so there is nothing to look up.
    if (persoon.idGet() == 0)
        return {};
    QString uit;
    if (toon.uitzoeken) {
        if (persoon.uitsluitenVanPublicatieGet())
            uit += beeldHtml(lbPrivacy);
        if (persoon.toestemmingTotPublicatieGet())
            uit += beeldHtml(lbToestemming);
        if (persoon.heeftUitzoekmerk())
            uit += beeldHtml(lbUitzoeken);
    }
    if (toon.notitie && Database->heeftNotitie(persoon))
        uit += beeldHtml(lbNotitie);
    if (toon.feiten && Database->heeftFeiten(persoon))
        uit += beeldHtml(lbFeiten);
    if (toon.materiaal && Database->heeftMateriaal(persoon))
        uit += beeldHtml(lbMateriaal);
    return uit;
}
} // namespace

QString NsLijstHelper::onlineHtml(const ClsPersoon& persoon)
{
    if (onlineServerStatus == osUitgeschakeld)
        return {};
    // The size is nine tenths of the main font, rounded down: 11 gives 9. The text stops inside
    // the color attribute, and each return below has to finish it with a value, a quote and the
    // closing bracket.
    const QString begin = QStringLiteral("&nbsp;<FONT size=\"%1\" bgcolor=\"%2\" color=\"")
                              .arg(int(PreferencesMain.FontSize) * 9 / 10)
                              .arg(Database->geefPersoonKleur(persoon));
    // Tested before earlier results, so somebody who waits for a new search shows a question mark
    // and not the old count.
    if (Database->positieInOnlineWachtrij(persoon.idGet()) != 0)
        return u'>' + begin + QStringLiteral("#000000\"><BLINK>&nbsp;?&nbsp;<BLINK></FONT>");
    if (!persoon.onlineGezochtGet())
        return {};
    // Searched without a match gives a grey 0, which differs from never searched, where nothing is
    // shown.
    if (persoon.geefOnlineMatchstatus() == 0)
        return begin + QStringLiteral("#999999\">&nbsp;0&nbsp;</FONT>");
    // The link leads to the person's id and shows the number of matches: id 57 with 3 matches
    // gives href "57" around "3".
    return begin + QStringLiteral("#000000\">&nbsp;<a href=\"%1\">%2</a>&nbsp;</FONT>")
                       .arg(persoon.idGet())
                       .arg(persoon.geefOnlineMatchstatus());
}

QString NsLijstHelper::kleurHtml(const ClsPersoon& persoon)
{
    // The person's own colour counts only for somebody outside the numbering. The reference
    // person, ancestors and descendants get the colour of their group, even if they have one of
    // their own.
    std::int32_t kleur = persoon.gebruikKleurGet() ? std::int32_t(persoon.kleurGet()) : PreferencesScreen.ColorStandard;
    switch (persoon.nummersoort()) {
    case nsReferentiepersoon:
        kleur = PreferencesScreen.ColorTreeRoot;
        break;
    case nsVoorouder:
        kleur = PreferencesScreen.ColorAncestors;
        break;
    case nsNakomeling:
        kleur = PreferencesScreen.ColorDescendants;
        break;
    case nsGeen:
        break;
    }
    return QStringLiteral("<FONT color=\"") + kleurNaarHtml(kleur) + QStringLiteral("\">");
}

QString NsLijstHelper::symbolenHtml(const ClsPersoon& persoon, bool metOnline)
{
    // The switches go in by position, in the order of Symboolkeuze: research, note, facts, media.
    // The same holds for lijstsymbolenHtml.
    const auto& scherm = PreferencesScreen;
    QString uit =
        symbolen(persoon, {scherm.ShowPersonTodo, scherm.ShowPersonNote, scherm.ShowPersonFact, scherm.ShowPersonFile});
    if (!uit.isEmpty()) // apart from the last letter before them
        uit.prepend(u' ');
    return metOnline && persoon.idGet() != 0 ? uit + onlineHtml(persoon) : uit;
}

QString NsLijstHelper::lijstsymbolenHtml(const ClsPersoon& persoon)
{
    const auto& scherm = PreferencesScreen;
    return symbolen(persoon, {scherm.ShowListTodo, scherm.ShowListNote, scherm.ShowListFact, scherm.ShowListFile});
}

QString NsLijstHelper::koppelingSymbolenHtml(const ClsPersoonRecord& persoon, const ClsKoppelingRecord& koppeling)
{
    QString uit;
    // The reliability is itself the picture number, because that row starts at 0.
    if (PreferencesScreenMain.ShowReliability)
        uit += beeldHtml(int(koppeling.betrouwbaarheid));
    if (PreferencesScreenMain.ShowGender && koppeling.typeGet() != ktHuwelijkGetuigd &&
        koppeling.typeGet() != ktPartnerschapGetuigd) {
        // The gender is added to 4, the start of its row. Value 3 would come out at 7, the picture
        // of a note, so it is shown as a character instead.
        if (persoon.geslachtGet() <= gsOnbekend)
            uit += beeldHtml(lbGeslacht + int(persoon.geslachtGet())) + u' ';
        else if (persoon.geslachtGet() == 3)
            uit += QStringLiteral("\u26A5 ");
    }
    return uit;
}

QString NsLijstHelper::persoonHtml(const ClsPersoon& huidige, const ClsPersoon& persoon,
                                   const ClsKoppelingRecord& koppeling, int modus, const QString& extra, int beeld)
{
    // Indexed by the subsoort of the link, so the order must follow those values. The range check
    // below keeps other values from reading outside the table.
    static const char* const soorten[] = {"", "[adoptie]", "[pleeg]", "[stief]", "[wettig]"};
    QString uit = beeld >= 0 ? beeldHtml(beeld) : QString();
    bool isHuidige = false;
    if (modus == ouder || modus == kind) {
        uit += kleurHtml(persoon);
        const auto soort = koppeling.subsoort;
        if (soort >= ksAdoptief && soort <= ksGewettigd)
            uit += ClsVertaler::vertaal(QString::fromLatin1(soorten[soort])) + u' ';
        uit += extra;
    } else {
        // No font tag is opened in this branch, so the closing tags below count on this word to
        // bring the opening ones, with italics when both persons are the same.
        const QString woord = Database->geefVerwantschapswoord(persoon, huidige, modus, extra, true, false);
        uit += woord;
        if (woord.contains(u'['))
            uit += u' ';
        isHuidige = huidige.idGet() == persoon.idGet();
    }
    // Only the description is converted to HTML. The relation word and `extra` go in as they are
    // and may hold tags.
    uit += NsStringtool::naarHtml(Database->geefPersoonOmschrijving(persoon, false, false));
    uit += isHuidige ? QStringLiteral("</i></font>") : QStringLiteral("</font>");
    return uit + symbolenHtml(persoon, true);
}
