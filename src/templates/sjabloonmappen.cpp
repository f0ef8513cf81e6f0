/*
 * Decides where a running template reads and writes, and puts files of the user in the report. The
 * folders pass through alsMap, so a file name can be joined to them directly. neemUitvoermap
 * settles the output folder and records it in both the parser and the run. Exportbestanden
 * remembers each placed file by target folder and source, so that a second request gets the same
 * name without a new copy.
 */
#include "templates/sjabloonmappen.h"
#include "platform/bestandssysteem.h"
#include "platform/metreden.h"
#include "platform/neerleggen.h"
#include "platform/nsTekst.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/nsBestand.h"
#include "settings/nsKwistelFolder.h"
#include "templates/interpreter/clsSjabloonParser.h"
#include "templates/rapportbestanden.h"
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

QString Sjabloonmappen::alsMap(const QString& pad)
{
    const QString map = Bestandssysteem::metSchuineStrepen(pad);
    return map.endsWith(u'/') ? map : map + u'/';
}

QString Sjabloonmappen::rapportuitvoer()
{
    return alsMap(NsKwistelFolder::geefRapportuitvoerFolder());
}

std::vector<Sjabloonmappen::Zoekmap> Sjabloonmappen::zoekmappen(const RapportLoop& loop, const QString& sjabloonpad)
{
    // The template's own folder is there whatever the run holds; code that writes back beside the
    // template relies on it being the first.
    std::vector<Zoekmap> mappen{{alsMap(NsBestand::mapUitPad(NsBestand::volledigPad(sjabloonpad))), usesSjabloonmap}};
    if (!loop.rapportInvoegtoepassingsmap.isEmpty())
        mappen.push_back({alsMap(loop.rapportInvoegtoepassingsmap), usesInvoegtoepassing});
    mappen.push_back({alsMap(NsKwistelFolder::geefInvoegtoepassingenFolder() + u"lib User"_s), usesLibUser});
    mappen.push_back({alsMap(NsKwistelFolder::geefSjablonenFolder() + u"lib Kwistel"_s), usesLibKwistel});
    return mappen;
}

QString Sjabloonmappen::neemUitvoermap(ClsSjabloonParser& parser)
{
    RapportLoop& loop = parser.loop;
    // The parser's folder goes before the run's, and the settings are asked only when both are
    // empty.
    if (parser.uitvoermap.isEmpty() && loop.rapportUitvoermap.isEmpty()) {
        loop.rapportUitvoermap = rapportuitvoer();
        loop.rapportMapNieuw = rmVanSjabloon; // not the run's to delete
    }
    if (parser.uitvoermap.isEmpty())
        parser.uitvoermap = alsMap(loop.rapportUitvoermap);
    loop.rapportUitvoermap = parser.uitvoermap;
    Bestandssysteem::maakMappen(parser.uitvoermap); // a failure shows when the first file is made
    return parser.uitvoermap;
}

bool Sjabloonmappen::heeftSchijf(QStringView pad)
{
    return pad.size() >= 2 && pad[1] == u':';
}

bool Sjabloonmappen::begintBijWortel(QStringView pad)
{
    const QString kaal = NsTekst::trim(pad);
    return kaal.startsWith(u'/') || kaal.startsWith(u'\\');
}

QString Exportbestanden::naamVan(const QString& bron, const QString& map) const
{
    // The key must be built as in legNeer, so `map` has to be spelled the way mapUitPad gives it.
    // An unknown key adds no entry.
    return NsBestand::bestandsnaamUitPad(plekken.value(map + u'\n' + bron));
}

QString Exportbestanden::legNeer(const QString& bron, const QString& doel, QString& fout,
                                 const std::function<bool(const QString&)>& zetOm)
{
    // A reference into the hash: a new key gets an empty path here, which the assignments below
    // fill in. Nothing may insert in `plekken` while it is in use, zetOm included, for that can
    // move the entry. When zetOm fails, a new entry stays empty and a later call tries again.
    QString& plek = plekken[NsBestand::mapUitPad(doel) + u'\n' + bron];
    if (Bestandssysteem::bestaat(plek) || zonderBestand.contains(plek))
        return NsBestand::bestandsnaamUitPad(plek);
    const QTemporaryDir klad;
    QString inhoud = bron;
    if (zetOm) {
        inhoud = klad.filePath(u"omgezet"_s);
        if (!zetOm(inhoud))
            return {};
    }
    plek = plekVoor(inhoud, doel, [this](const QString& pad) { return zonderBestand.contains(pad); });
    const bool stondEr = Bestandssysteem::bestaat(plek);
    const QString gelegd = ::legNeer(inhoud, plek);
    // Kept at once, because the calls that follow can overwrite errno before the message is made.
    const int reden = errno;
    if (!gelegd.isEmpty()) {
        plek = gelegd;
        Rapportbestanden::onthoud(plek, stondEr);
        return NsBestand::bestandsnaamUitPad(plek);
    }
    zonderBestand.insert(plek);
    if (Bestandssysteem::bestaat(inhoud))
        fout = metReden(u"het kopiëren van het bestand %1 is niet gelukt"_s.arg(NsBestand::bestandsnaamUitPad(doel)),
                        reden);
    return NsBestand::bestandsnaamUitPad(plek);
}
