/*
 * Prepares stored texts of the tree for a report and registers the tokens about groups of persons.
 * A text is read by its number in geefOpgeslagenTekst, passes bereidTekstVoor, which copies the
 * files it names, and ends in the filter that treats path macros and secret parts as the settings
 * say; the secret form skips the copying. For persons, one handler fills a set and then counts it
 * or walks it.
 */
#include "templates/tokens/gegevens.h"
#include "database/eigenMappen.h"
#include "database/padmacros.h"
#include "services/nsStringtool.h"
#include "settings/nsInstellingen.h"
#include "templates/nsSjabloonParserHelper.h"
#include "templates/sjabloonmappen.h"

namespace
{
// Nearly every text is plain, and is passed on without a copy.
bool isGewoon(const QString& tekst)
{
    return !tekst.contains(u'$') && !tekst.contains(u'*');
}

QString filter(const QString& tekst, eMarkeringen gepubliceerd)
{
    if (isGewoon(tekst))
        return tekst;
    // While the settings don't publish secrets, the caller's choice is ignored and markeringenWeg
    // is used. So filterTekst and geheimeVorm differ only when secrets are published.
    return vervangPadMacros(tekst, PreferencesReportText.PublishSecretText ? gepubliceerd : markeringenWeg, true);
}
} // namespace

QString bereidTekstVoor(const Tokenaanroep& a, const QString& tekst)
{
    // Only a text with both signs can name files to copy; the rest goes straight to the filter.
    if (tekst.contains(u'$') && tekst.contains(u'"')) {
        // A file that only a secret part names is as secret as that part.
        QString zichtbaar = PreferencesReportText.PublishSecretText ? tekst : zonderFacultatief(tekst);
        const QString uitvoermap = Sjabloonmappen::neemUitvoermap(a.parser);
        // A file that can't be copied is reported under the name of the token, and the text is
        // still printed.
        for (const QString& fout : NsSjabloonParserHelper::kopieerPadMacroBestanden(
                 zichtbaar, uitvoermap, EigenMappen::van(a.database()), a.parser.toestand<Exportbestanden>()))
            a.fout(a.naam() + QStringLiteral(": ") + fout);
        return filterTekst(zichtbaar);
    }
    return filterTekst(tekst);
}

QString filterTekst(const QString& tekst)
{
    return filter(tekst, markeringenTonen);
}

QString geheimeVorm(const QString& tekst)
{
    return filter(tekst, markeringenLaten);
}

void geefOpgeslagenTekst(Tokenaanroep& a, const ClsTekstlijst& lijst, std::uint32_t id, eTekstvorm vorm)
{
    // Number 0 stands for no text, and the token then keeps the value it had.
    if (id == 0)
        return;
    const QString tekst = lijst.leesTekst(id, vorm == sorteervorm);
    a.tekst = vorm == geheim ? geheimeVorm(tekst) : bereidTekstVoor(a, tekst);
    // Places are recognised by the address of their list, so a copy of that list wouldn't count.
    // The sorting and secret forms skip this step.
    if (vorm == voorbereid && &lijst == &a.database().plaatsen)
        a.tekst = NsStringtool::leesbarePlaats(a.tekst);
}

void zetWoordenlijst(Tokenaanroep& a, const QString& woorden)
{
    if (a.parameters.empty())
        a.parameters.emplace_back().zetTekst(woorden);
}

int plaatsVanToken(int token, std::initializer_list<int> tokens)
{
    const auto plaats = std::find(tokens.begin(), tokens.end(), token);
    return plaats == tokens.end() ? -1 : int(plaats - tokens.begin());
}

int neemFilter(Tokenaanroep& a, std::initializer_list<int> soorten)
{
    // The token is taken off even when it isn't one of soorten, so the caller can't tell an
    // unknown filter from none: both give 0.
    const int token = a.parameter().isToken() ? a.neemParameter().tokenId : 0;
    return plaatsVanToken(token, soorten) >= 0 ? token : 0;
}

void zetPersonentokens(Tokenhandlers& tabel, Personentokens tokens, const Personenvuller& vul)
{
    // All three tokens fill the set in the same way, so the count always agrees with what the
    // block walks.
    tabel.zet({tokens.blok, tokens.aanwezig, tokens.aantal}, [tokens, vul](Tokenaanroep& a) {
        // Not unique: one can marry the same person twice, or witness two events of one person.
        ClsSjabloonSetPersonen set(a.database());
        // After a message the work goes on with the persons that the set holds.
        meldElementFout(a, vul(a, set));
        if (a.token != tokens.blok) {
            a.getal = a.token == tokens.aantal ? set.aantal() : set.aantal() > 0;
            return;
        }
        // Is 1 for tkRELABEGI and 0 for other blocks. The depth is raised before the walk, so that
        // what runs inside sees it, and lowered by the same amount after it.
        const int dieper = a.token == tkRELABEGI;
        a.parser.relatiediepte += dieper;
        geefPersonenSetDoor(a, set);
        a.parser.relatiediepte -= dieper;
    });
}
