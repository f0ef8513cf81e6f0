/*
 * Builds web addresses from the hosts in the settings and opens them in the user's browser. A
 * lookup first strips its text to the public part, then encodes it as one value and hands it to
 * `open`, which decides whether anything opens at all. The download functions only return text,
 * and the forum function reports a missing host itself.
 */
#include "websites.h"
#include "platform/buitenwereld.h"
#include "platform/nsTekst.h"
#include "services/clsVertaler.h"
#include "services/geheimeTekst.h"
#include "services/meldingen.h"
#include "services/nsStringtool.h"
#include "settings/nsProgrammaInstellingen.h"

using NsProgrammaSettings::WebAddress;

namespace
{
// A text of the tree becomes one value of the address, whatever characters it holds.
QString waarde(const QString& text)
{
    // "Smit & Co" becomes "Smit%20%26%20Co"; a bare & would end the value and start another
    // parameter.
    return QString::fromLatin1(QUrl::toPercentEncoding(text));
}

void open(const QString& host, const QString& naam, const QString& rest)
{
    // A host without http or https in front, or an address that strict parsing rejects, opens
    // nothing and gives no message.
    const QUrl adres(host + rest, QUrl::StrictMode);
    if (!naam.isEmpty() && !host.isEmpty() && (adres.scheme() == u"https" || adres.scheme() == u"http"))
        buitenwereld().open(adres);
}

QString openbaar(const QString& text)
{
    // Trims last, so that a text of which only blanks remain counts as empty and `open` ignores
    // it.
    return NsTekst::trim(zonderFacultatief(text));
}

QString volledig(const QString& achternaam, const QString& tussenvoegsel)
{
    return openbaar(tussenvoegsel.isEmpty() ? achternaam : NsTekst::kleineLetters(tussenvoegsel) + u' ' + achternaam);
}
} // namespace

void zoekPlaatsOpKaart(const QString& gevraagd)
{
    const QString plaats = openbaar(gevraagd);
    open(WebAddress.Map, plaats, QStringLiteral("/maps/search/?api=1&query=") + waarde(plaats));
}

void zoekInGenealogiesite(const QString& achternaam, const QString& tussenvoegsel)
{
    const QString naam = volledig(achternaam, tussenvoegsel);
    open(WebAddress.Genealogy, naam, QStringLiteral("/#q=") + waarde(naam));
}

void zoekAchternaam(const QString& achternaam, const QString& tussenvoegsel)
{
    const QString naam = volledig(achternaam, tussenvoegsel);
    // Both values go in with one `arg` call. In a second call an encoded comma in the first value,
    // %2C, would be taken for the place marker %2.
    open(WebAddress.Surnames, naam,
         QStringLiteral("/nfb/detail_naam.php?gba_lcnaam=%1&gba_naam=%2&operator=eq")
             .arg(waarde(NsTekst::kleineLetters(naam)), waarde(naam)));
}

void toonNaamVerspreiding(const QString& gevraagd)
{
    const QString voornaam = openbaar(gevraagd);
    open(WebAddress.FirstNames, voornaam,
         QStringLiteral("/nvb/verspreiding/naam/") + waarde(QString(voornaam).replace(u' ', u'-')));
}

QString downloadpagina(const QString& bestand)
{
    const QString host = WebAddress.Program;
    return host.isEmpty() ? QString() : host + QStringLiteral("/site/files/downloads/") + bestand;
}

QString downloadadres()
{
    const QString pagina = downloadpagina();
    return pagina.isEmpty() ? ClsVertaler::vertaal(QStringLiteral("de plaats waar u dit programma vond")) : pagina;
}

void toonForumpagina(const QString& pad, bool testforum)
{
    const QString host = testforum ? WebAddress.TestForum : WebAddress.Forum;
    if (host.isEmpty())
        toonInformatie(geenAdresTekst());
    else
        open(host, pad, pad);
}

QString geenAdresTekst()
{
    return ClsVertaler::vertaal(QStringLiteral("Er is geen adres ingesteld voor de website van Kwistel."));
}
