#include "check/overzichten.h"
#include "database/clsDatabase.h"
#include "database/tekstvelden.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/nsStringtool.h"
#include "services/voortgang.h"
#include "storage/clsBestandMetTekstrecords.h"
#include <QStringBuilder>
#include <QStringList>

using namespace Qt::StringLiterals;
using NsStringtool::naarHtml;

namespace
{
bool isGefilterd()
{
    return Privacystatus::huidige() == pfsToepassen;
}

QString sprongNaar(std::uint32_t persoonId)
{
    return u"<a href=\"[JUMP]" % QString::number(persoonId) % u"\">";
}

QString kop(const Tekstonderhoud& teksten, const QString& titel, const QString& ondertitel = {})
{
    return u"<p><b>" % titel % u' ' % naarHtml(teksten.boom.naam) % ondertitel % u"</b></p>";
}

// The lines of a loop name further persons, each behind a pedigree number. Their ids are not kept, so they can't be
// described anew as the privacy filter wants it.
bool isLusverslag(const ClsControleRegel& regel)
{
    return regel.text.startsWith(vertaald(u"Kwartierlus "));
}
} // namespace

QString Overzichten::veldnaam(std::uint32_t code)
{
    const Tekstveld* const veld = zoekTekstveld(code);
    return veld ? vertaald(veld->naam) : QString();
}

QStringList Overzichten::tekstregels(const ClsControleRegel& regel)
{
    QStringList regels = regel.text.split(u"\r\n"_s);
    if (regels.last().isEmpty())
        regels.removeLast();
    return regels;
}

QStringList Overzichten::zonderNamen(const ClsControleRegel& regel)
{
    return isLusverslag(regel) ? QStringList{vertaald(u"Kwartierlus ")}
                               : tekstregels(regel).mid((regel.persoon1 != 0) + (regel.persoon2 != 0));
}

QString Overzichten::controlelijst(const ClsDatabase& boom, std::span<const ClsControleRegel> regels)
{
    const QString titel = vertaald(u"Controlelijst");
    const bool gefilterd = isGefilterd();
    const Voortgangstaak voortgang(titel, int(regels.size()));
    QString html = u"<p><b>" % titel % u' ' % naarHtml(boom.naam) % u"</b></p>";
    for (const ClsControleRegel& regel : regels) {
        voortgang.stap();
        int beschreven = 0;
        bool volledig = true;
        for (const std::uint32_t id : {regel.persoon1, regel.persoon2}) {
            if (id == 0)
                continue;
            const ClsPersoon persoon = boom.geefPersoon(id);
            volledig = volledig && persoon.idGet() != 0;
            if (persoon.idGet() != 0)
                html += sprongNaar(id) % u"<b>" % naarHtml(boom.geefPersoonOmschrijving(persoon, false, false)) %
                        u"</b></a><br>";
            ++beschreven;
        }
        if (!volledig)
            continue;
        const QStringList bevindingen = gefilterd ? zonderNamen(regel) : tekstregels(regel).mid(beschreven);
        for (const QString& bevinding : bevindingen)
            html += naarHtml(bevinding) % u"<br />";
        html += u"<br />";
    }
    return html;
}

QString Overzichten::personenPerTekst(const Tekstonderhoud& teksten, const QString& titel, std::uint32_t begin,
                                      std::uint32_t einde)
{
    std::vector<std::uint32_t> ids(einde - begin);
    for (std::uint32_t positie = begin; positie < einde; ++positie)
        teksten.lijst.geefTekstOpPositie(positie, &ids[positie - begin]);
    const auto gebruik = teksten.zoekGebruik(ids);
    std::unordered_map<std::uint32_t, QString> veldnamen;
    for (const Tekstveld& veld : tekstvelden())
        veldnamen[veld.code] = vertaald(veld.naam);

    QString html = kop(teksten, titel) % u"<table>";
    teksten.beginVoortgang(ids.size());
    for (const std::uint32_t id : ids) {
        teksten.stap();
        if (isGefilterd() && !gebruik.contains(id)) // a hidden person's, or what a deleted one left
            continue;
        html += u"<tr><td bgcolor=\"#F0F0F0\">" % naarHtml(teksten.lijst.leesTekst(id)) %
                u"</td><td bgcolor=\"#F0F0F0\">&nbsp;</td></tr>";
        if (const auto gevonden = gebruik.find(id); gevonden == gebruik.end()) {
            html += u"<tr><td>" % vertaald(u"[Geen personen]") % u"</td><td></td></tr>";
        } else {
            for (const ClsPersoonRegel& regel : gevonden->second)
                if (teksten.boom.geefPersoon(regel.recordId).idGet() != 0)
                    html += u"<tr><td>" % sprongNaar(regel.recordId) % QString::number(regel.recordId) % u"</a> " %
                            naarHtml(regel.text) % u"</td><td>" % veldnamen[regel.veld] % u"</td></tr>";
        }
        html += u"<tr><td>&nbsp;</td><td>&nbsp;</td></tr>";
    }
    html += u"</table>";
    return html;
}

QString Overzichten::tekstenlijst(const Tekstonderhoud& teksten, const QString& titel, std::uint32_t begin,
                                  std::uint32_t einde, bool metSorteertekst)
{
    QString html = kop(teksten, titel) % u"<table><tr><td><i>Tekst</i></td>";
    if (metSorteertekst)
        html += u"<td><i>" % vertaald(u"Sorteren als") % u"</i></td>";
    html += u"</tr>";
    std::vector<std::uint32_t> ids;
    for (std::uint32_t positie = 0; positie < teksten.lijst.aantal(); ++positie)
        teksten.lijst.geefTekstOpPositie(positie, &ids.emplace_back());
    const bool gefilterd = isGefilterd();
    const auto gebruik = gefilterd ? teksten.zoekGebruik(ids) : std::unordered_map<std::uint32_t, ClsPersoonRegels>();
    teksten.beginVoortgang(einde - begin);
    for (std::uint32_t positie = begin; positie < einde; ++positie) {
        teksten.stap();
        std::uint32_t id = 0, sorteerId = 0;
        const QString tekst = teksten.lijst.geefTekstOpPositie(positie, &id);
        const QString sorteertekst = teksten.lijst.geefTekstOpPositie(positie, &sorteerId, true);
        if (gefilterd && !gebruik.contains(id))
            continue;
        html += u"<tr><td>" % naarHtml(tekst) % u"</td>";
        const bool zonderSorteertekst = sorteerId == id || (gefilterd && !gebruik.contains(sorteerId));
        if (metSorteertekst)
            html += u"<td>" % (zonderSorteertekst ? QString() : naarHtml(sorteertekst)) % u"</td>";
        html += u"</tr>";
    }
    html += u"</table>";
    return html;
}

QString Overzichten::gevondenTeksten(const Tekstonderhoud& teksten, const QString& titel, std::uint32_t tekstId,
                                     std::span<const ClsPersoonRegel> regels)
{
    const Voortgangstaak voortgang(vertaald(u"Gevonden teksten"), int(regels.size()));
    // The lines were found without the privacy filter.
    std::set<std::pair<std::uint32_t, std::uint32_t>> toonbaar;
    if (isGefilterd())
        for (const ClsPersoonRegel& regel : teksten.vulResultaat(tekstId))
            toonbaar.emplace(regel.recordId, regel.veld);
    const bool metTekst = !isGefilterd() || !toonbaar.empty();
    QString html =
        kop(teksten, titel, metTekst ? u"<br />"_s + naarHtml(teksten.lijst.leesTekst(tekstId)) : QString()) %
        u"<table><tr><td><i>" % vertaald(u"Persoon") % u"</i></td><td><i>" % vertaald(u"Veld") % u"</i></td></tr>";
    for (const ClsPersoonRegel& regel : regels) {
        voortgang.stap();
        const ClsPersoon persoon = teksten.boom.geefPersoon(regel.recordId);
        if ((regel.recordId != 0 && persoon.idGet() == 0) ||
            (isGefilterd() && !toonbaar.contains({regel.recordId, regel.veld})))
            continue;
        const QString wie =
            regel.recordId ? teksten.boom.geefPersoonOmschrijving(persoon, true, false) : u"[onbekend]"_s;
        html += u"<tr><td>" % naarHtml(wie) % u"</td><td>" % veldnaam(regel.veld) % u"</td></tr>";
    }
    html += u"</table>";
    return html;
}
