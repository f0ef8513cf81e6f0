#include "programmahulp.h"
#include "clsVertaler.h"
#include "database/nsEigenschappen.h"
#include "nsBestand.h"
#include "nsStringtool.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"
#include "platform/webclient.h"
#include "plugins/clsPlugin.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include <atomic>
#include <cmath>

std::uint32_t volgendUniekNummer()
{
    static std::atomic<std::uint32_t> teller = std::uint32_t(QDateTime::currentSecsSinceEpoch());
    return ++teller;
}

QSize pasInKader(QSize maat, QSize kader)
{
    if (maat.width() == -1 || maat.height() == -1)
        return kader;
    if (maat.width() <= kader.width() && maat.height() <= kader.height())
        return maat;
    const float breed = float(maat.width()) / float(kader.width()), hoog = float(maat.height()) / float(kader.height());
    if (std::isnan(breed) || std::isnan(hoog))
        return kader;
    if (breed > hoog)
        return {kader.width(), int(float(maat.height()) / breed)};
    return {int(float(maat.width()) / hoog), kader.height()};
}

int telIniBestanden()
{
    int aantal = 0;
    for (const auto& ingang : Bestandssysteem::inhoudVanMap(buitenwereld().programmamap()))
        aantal += !ingang.isMap && ingang.naam.endsWith(QStringLiteral(".ini"), Qt::CaseInsensitive);
    return aantal;
}

namespace
{
// Leaves out what stands between "[*" and "*]", nested pairs too.
QString zonderFacultatief(const QString& text)
{
    QString uit;
    int diepte = 0;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QStringView twee = QStringView(text).mid(i, 2);
        if (twee == u"[*") {
            ++diepte;
            ++i;
        } else if (twee == u"*]") {
            diepte = std::max(diepte - 1, 0);
            ++i;
        } else if (diepte == 0) {
            uit += text[i];
        }
    }
    return uit;
}
} // namespace

QString vervangPadMacros(const QString& text, int markeringen, bool leeg)
{
    QString uit;
    if (markeringen == markeringenWeg)
        uit = zonderFacultatief(text);
    else if (markeringen == markeringenTonen)
        uit = QString(text).remove(QStringLiteral("[*")).remove(QStringLiteral("*]"));
    else if (markeringen == markeringenLaten)
        uit = text;
    const NsEigenschappen::Waarden& w = NsEigenschappen::waarden;
    const auto vervang = [&](const QString& macro, const QString& waarde) {
        uit = NsStringtool::vervangTekst(uit, macro, leeg ? QString() : waarde);
    };
    vervang(QStringLiteral("$MATERIAAL"), w.Files);
    for (int i = 0; i < 4; ++i)
        vervang(QStringLiteral("$KWISTEL%1").arg(i + 1), w.Kwistel[i]);
    return uit;
}

namespace
{
QString downloadpagina() // empty: the program has no web site
{
    const QString host = NsProgrammaSettings::WebAddress.Program;
    return host.isEmpty() ? QString() : host + QStringLiteral("/site/files/downloads/kwistel.html");
}
} // namespace

QString downloadadres()
{
    const QString pagina = downloadpagina();
    return pagina.isEmpty() ? ClsVertaler::vertaal(QStringLiteral("de plaats waar u dit programma vond")) : pagina;
}

bool nieuwereVersieBeschikbaar()
{
    const QString adres = downloadpagina();
    if (adres.isEmpty() || !Webclient::isVerbonden())
        return false;
    const Webclient::Antwoord pagina = Webclient(15).haal(QUrl(adres));
    if (pagina.status != 200)
        return false;
    try {
        ClsPlugin beschrijving({}, {});
        return beschrijving.leesBeschrijving(ClsPlugin::regelsUitBytes(pagina.inhoud)) &&
               beschrijving.nieuwsteVersie > ClsKwistelVersie::vanProgramma();
    } catch (const EConvertError&) {
        return false; // a page with a version that is none tells nothing
    }
}
