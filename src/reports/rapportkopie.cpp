/*
 * Makes the pages of a report fit for use outside the program, by turning links into plain text
 * and by copying a folder under adjusted names. The constructor draws up the map from old to new
 * names. zouVervangen and schrijf both work from that map and get the text of a page from inhoud,
 * so what is compared is exactly what would be written. A caller that wants to ask before
 * overwriting calls zouVervangen first.
 */
#include "reports/rapportkopie.h"
#include "platform/bestandssysteem.h"
#include "platform/metreden.h"
#include "platform/neerleggen.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/nsBestand.h"
#include <QRegularExpression>
#include <QTextDocumentFragment>
#include <QUrl>
#include <functional>

using namespace Qt::StringLiterals;

// Pages are read as Latin-1 and written back that way: the bytes of any other encoding come through unharmed.
namespace
{
// The attributes before the address, the address, those after it, and the text.
const QRegularExpression& linkpatroon()
{
    // Quoted values are taken whole, so a ">" inside a title does not end the tag. zonderLinks
    // relies on the numbers of the four groups.
    static const QRegularExpression patroon(
        uR"(<a\b((?:[^>"']|"[^"]*"|'[^']*')*?)\s+href\s*=\s*("[^"]*"|'[^']*'|[^\s>"']+))"
        uR"(((?:[^>"']|"[^"]*"|'[^']*')*)>(.*?)</a\s*>)"_s,
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::DotMatchesEverythingOption);
    return patroon;
}

// As a browser reads it.
QString leesAdres(const QString& geschreven)
{
    // The order matters: first the bytes are read as UTF-8, then the quotes go, then the entities,
    // and the percent codes last. The written value "a%20b&amp;c.png" becomes a b&c.png.
    QString adres = QString::fromUtf8(geschreven.toLatin1());
    if (adres.startsWith(u'"') || adres.startsWith(u'\''))
        adres = adres.sliced(1).chopped(1);
    if (adres.contains(u'&'))
        adres = QTextDocumentFragment::fromHtml(adres).toPlainText();
    return QUrl::fromPercentEncoding(adres.toUtf8());
}

// Each match of the pattern gives way to what `nieuw` makes of it.
QByteArray vervang(const QByteArray& pagina, const QRegularExpression& patroon,
                   const std::function<QString(const QRegularExpressionMatch&)>& nieuw)
{
    const QString tekst = QString::fromLatin1(pagina);
    QString uit;
    uit.reserve(tekst.size());
    // The end of the last match; the text between matches is copied unchanged. The patterns used
    // here never match nothing, so zero afterwards means there was no match and the page goes back
    // as it came. What `nieuw` returns must fit in Latin-1, or it is lost on the way back.
    qsizetype klaar = 0;
    for (const auto& gevonden : patroon.globalMatch(tekst)) {
        uit += QStringView(tekst).sliced(klaar, gevonden.capturedStart() - klaar);
        uit += nieuw(gevonden);
        klaar = gevonden.capturedEnd();
    }
    return klaar == 0 ? pagina : (uit += QStringView(tekst).sliced(klaar)).toLatin1();
}

// The text of the links for which `vervalt` is true stays, and so does a mark that other links lead to.
QByteArray zonderLinks(const QByteArray& pagina, const std::function<bool(const QString& adres)>& vervalt)
{
    return vervang(pagina, linkpatroon(), [&](const QRegularExpressionMatch& link) {
        if (!vervalt(leesAdres(link.captured(2))))
            return link.captured();
        // The other attributes move to a span, since an id or name among them may be the target of
        // a link. <a id="x" href="[JUMP]5">Jan</a> becomes <span id="x">Jan</span>; without other
        // attributes only Jan is left.
        const QString rest = link.captured(1) + link.captured(3), tekst = link.captured(4);
        return rest.trimmed().isEmpty() ? tekst : u"<span"_s + rest + u'>' + tekst + u"</span>"_s;
    });
}

// A template wrote it, and its name may stand anywhere.
bool isTekst(const QString& naam)
{
    static const QStringList soorten{u".html"_s, u".htm"_s, u".shtml"_s, u".shtm"_s, u".css"_s,
                                     u".js"_s,   u".txt"_s, u".xml"_s,   u".rtf"_s};
    return soorten.contains(NsBestand::extensieUitPad(naam), Qt::CaseInsensitive);
}
} // namespace

QByteArray Rapportkopie::zonderSprongen(const QByteArray& pagina)
{
    return zonderLinks(pagina, [](const QString& adres) { return adres.contains(sprongmerk); });
}

QByteArray Rapportkopie::zonderBuren(const QByteArray& pagina, const QUrl& adres)
{
    static const QRegularExpression blijft(u"^(#|https?:|mailto:)"_s, QRegularExpression::CaseInsensitiveOption),
        kop(u"<head\\b[^>]*>"_s, QRegularExpression::CaseInsensitiveOption);
    QByteArray alleen = zonderLinks(pagina, [](const QString& doel) { return !doel.contains(blijft); });
    // Latin-1 has one character for each byte, so a position in the string also holds in the byte
    // array. Without a head the result is -1, and the base element goes to the very front.
    const qsizetype begin = kop.match(QString::fromLatin1(alleen)).capturedEnd();
    // Placed right after the head tag, so that it comes before the addresses that depend on it.
    // Relative pictures then still resolve against the original page.
    return alleen.insert(std::max<qsizetype>(begin, 0), "<base href=\"" + adres.toEncoded() + "\">");
}

// ---- the copy of a folder

Rapportkopie::Rapportkopie(const QString& map, const QString& doelmap, const QString& pagina, const QString& nieuweNaam)
    : map(map), doelmap(doelmap)
{
    // Subfolders are not copied.
    for (const auto& ingang : Bestandssysteem::inhoudVanMap(map))
        if (!ingang.isMap)
            namen[ingang.naam] = ingang.naam;
    namen[pagina] = nieuweNaam;
    // A second round, because vrijeNaam has to know the names of all the files before it can avoid
    // them.
    for (auto naam = namen.begin(); naam != namen.end(); ++naam)
        if (!isTekst(naam.key()))
            naam.value() = vrijeNaam(naam.key());
}

QString Rapportkopie::vrijeNaam(const QString& naam) const
{
    // A name that belongs to another file of the report counts as taken, even though its copy is
    // not there yet. Its own name does not.
    const auto isVanAnder = [&](const QString& plek) {
        const QString nieuw = NsBestand::bestandsnaamUitPad(plek);
        return nieuw != naam && namen.contains(nieuw);
    };
    return NsBestand::bestandsnaamUitPad(plekVoor(map + naam, doelmap + naam, isVanAnder));
}

// Of a text, in the copy.
QByteArray Rapportkopie::inhoud(const QString& naam) const
{
    // The name ends the match, so that what stands before it is easily kept.
    static const QRegularExpression adres(
        uR"((?:\b(?:src|href|data|poster)\s*=\s*|\burl\(\s*)(?|"([^"#?]+)|'([^'#?]+)|([^"'#?\s>)]+)))"_s,
        QRegularExpression::CaseInsensitiveOption);
    return vervang(zonderSprongen(Bestandssysteem::inhoudVanBestand(map + naam)), adres,
                   [this](const QRegularExpressionMatch& gevonden) {
                       // The match stops before "#" or "?", so a mark or query after the address
                       // stays. Addresses that are not a file of the report map to themselves.
                       const QString oud = leesAdres(gevonden.captured(1)), nieuw = namen.value(oud, oud);
                       // What precedes the address is kept by cutting off its length. If kaart.png
                       // is renamed to "kaart 2.png", src="kaart.png becomes src="kaart%202.png.
                       // The percent codes also keep the new name within Latin-1.
                       return nieuw == oud ? gevonden.captured()
                                           : gevonden.captured().chopped(gevonden.capturedLength(1)) +
                                                 QString::fromLatin1(QUrl::toPercentEncoding(nieuw));
                   });
}

QStringList Rapportkopie::zouVervangen() const
{
    QStringList andere;
    // Only texts are looked at, because other files never replace anything. A text that is already
    // there with the same content is not reported, so saving the same report twice raises no
    // question.
    for (const auto& [naam, nieuw] : namen.asKeyValueRange())
        if (isTekst(naam) && Bestandssysteem::bestaat(doelmap + nieuw) &&
            Bestandssysteem::inhoudVanBestand(doelmap + nieuw) != inhoud(naam))
            andere << nieuw;
    return andere;
}

void Rapportkopie::schrijf() const
{
    QString mislukt;
    for (const auto& [naam, nieuw] : namen.asKeyValueRange()) {
        const QString doel = doelmap + nieuw;
        if (isTekst(naam)) {
            // A failure is kept and the loop goes on; with several, the last reason is the one
            // told.
            try {
                Bestandssysteem::vervangBestand(doel, inhoud(naam), false);
            } catch (const Exception& fout) {
                mislukt = fout.Message;
            }
        } else if (!Bestandssysteem::bestaat(doel) && !NsBestand::kopieerBestand(map + naam, doel, true)) {
            mislukt = metReden(doel);
        }
    }
    if (!mislukt.isEmpty())
        throw EBestandsfout(ClsVertaler::vertaal(u"Niet alle bestanden van het rapport zijn opgeslagen"_s) + u": "_s +
                            mislukt);
}
