#include "database/itemfamilie.h"
#include "database/padmacros.h"
#include "database/recordbestanden.h"
#include "maintenance/clsThreadBestandreparatie.h"
#include "platform/bestandssysteem.h"
#include "services/nsBestand.h"
#include <QHash>
#include <QSet>

using namespace Qt::StringLiterals;

namespace
{
QString zonderVoorloopBackslashes(QString pad)
{
    while (pad.startsWith(u'\\'))
        pad.remove(0, 1);
    return pad;
}

bool bestaat(const QString& pad)
{
    return Bestandssysteem::bestaat(Bestandssysteem::zoekBestand(pad));
}

// Finds the files that have moved within the media folder. It walks the folder once, when the first one is missed. A
// name tells little: everybody has a "foto.jpg". So only a file that nobody in the tree has or misses but this one
// item, and that is the only such file of its name, is taken for the one that was missed.
class Materiaalzoeker
{
public:
    // `alle`: the paths that the tree stores.
    Materiaalzoeker(const QString& materiaalmap, const QStringList& alle, std::function<bool()> moetStoppen)
        : map(NsBestand::metScheider(materiaalmap)), alle(alle), stop(std::move(moetStoppen))
    {
    }

    // The new path, relative to the media folder; empty when the file is in its place, and when it is nowhere.
    QString nieuwePlaats(const QString& opgeslagen)
    {
        const QString begin = NsBestand::naarBackslash(map);
        QString pad = NsBestand::naarBackslash(opgeslagen);
        // A file outside the media folder is stored with its whole path or with a macro such as "$KWISTEL1". While the
        // program can show it, a file of the same name inside the folder is another picture.
        if (bestaat(map + opgeslagen) || (!pad.startsWith(begin) && bestaat(materiaalpad(opgeslagen))))
            return {};
        while (pad.startsWith(begin))
            pad.remove(0, begin.size());
        if (bestaat(map + pad))
            return zonderVoorloopBackslashes(pad);
        return zoekBestand(NsBestand::bestandsnaamUitPad(pad).toCaseFolded());
    }

private:
    QString zoekBestand(const QString& naam)
    {
        if (!std::exchange(gelezen, true)) {
            lees({});
            leesGebruik();
        }
        if (stop() || gemist.value(naam).size() > 1) // half a listing could give another file of this name
            return {};
        QStringList vrij = perNaam.value(naam);
        vrij.removeIf([&](const QString& pad) { return inGebruik.contains(Bestandssysteem::canoniek(map + pad)); });
        return vrij.size() == 1 ? vrij.first() : QString();
    }

    void leesGebruik()
    {
        for (const QString& opgeslagen : alle) {
            if (stop())
                return;
            if (const QString pad = materiaalpad(opgeslagen); Bestandssysteem::bestaat(pad))
                inGebruik << Bestandssysteem::canoniek(pad);
            else
                gemist[NsBestand::bestandsnaamUitPad(opgeslagen).toCaseFolded()] << pad;
        }
    }

    void lees(const QString& submap)
    {
        for (const Bestandssysteem::Ingang& ingang : Bestandssysteem::leesbareInhoud(map + submap)) {
            if (ingang.isVerborgen || stop())
                continue;
            if (ingang.isMap)
                lees(submap + ingang.naam + u'\\');
            else
                perNaam[ingang.naam.toCaseFolded()] << submap + ingang.naam;
        }
    }

    const QString map;
    const QStringList alle;
    const std::function<bool()> stop;
    bool gelezen = false;
    QHash<QString, QStringList> perNaam;
    QSet<QString> inGebruik;
    QHash<QString, QSet<QString>> gemist; // by name the different places
};
} // namespace

void ClsThreadBestandreparatie::controleerMateriaal()
{
    const std::uint32_t aantal = boom.materiaal.aantalLeesbaar();
    beginStap(u"Materiaal"_s, aantal);
    if (materiaalmap.isEmpty())
        return;
    const auto leesItem = [this](ClsMateriaalRecord& item, std::uint32_t nummer) {
        return boom.materiaal.leesRecordUitDataBestand(item, nummer) == lrLevend &&
               boom.materiaallijst.geefKopie(item.id).recordnummer == nummer; // else a later record has taken its id
    };
    QStringList alle;
    ClsMateriaalRecord oud;
    for (std::uint32_t nummer = 0; nummer < aantal && !moetStoppen(); ++nummer)
        if (leesItem(oud, nummer))
            alle << boom.materiaalteksten.leesTekst(oud.pad);
    Materiaalzoeker zoeker(materiaalmap, alle, [this] { return moetStoppen(); });
    for (std::uint32_t nummer = 0; nummer < aantal && !moetStoppen(); ++nummer) {
        syncVoortgangBestand(nummer + 1);
        if (!leesItem(oud, nummer))
            continue;
        const QString opgeslagen = boom.materiaalteksten.leesTekst(oud.pad);
        QString pad = zonderVoorloopBackslashes(opgeslagen);
        if (pad.isEmpty())
            continue;
        ClsMateriaalRecord item = oud;
        if (const QString gevonden = zoeker.nieuwePlaats(pad); !gevonden.isEmpty()) {
            logHersteld(u"Bestandsreparatie materiaal: %1 heeft een nieuwe plaats: %2"_s.arg(opgeslagen, gevonden));
            pad = gevonden;
            if (NsBestand::extensieUitPad(pad).toLower() == u".gif")
                item.type = mtFoto;
        }
        if (pad != opgeslagen) {
            item.pad = bewaarMateriaalpad(boom.materiaalteksten, pad);
            eisGeschreven(item.pad != 0, boom.materiaalteksten.weergavenaam);
        }
        if (item != oud)
            wijzigOpHoofdthread([&] {
                eisGeschreven(Schrijfresultaat(boom.schrijfMateriaal(item)) != Schrijfresultaat::mislukt,
                              boom.materiaal.weergavenaam);
            });
    }
}

void ClsThreadBestandreparatie::controleerMateriaalkoppelingen()
{
    const std::vector<std::uint32_t> personen = boom.personenlijst.alleIds();
    beginStap(u"Materiaalkoppelingen"_s, personen.size());
    log(u"Bestandsreparatie materiaalkoppeling: controleer op volgorde."_s);
    using Koppeling = ClsMateriaalJoinRecord;
    std::vector<Koppeling> hernummerd, eigen;
    for (std::size_t i = 0; i < personen.size() && !moetStoppen(); ++i) {
        boom.materiaalkoppelingen.leesKoppelingen(personen[i], itemPersoon, eigen);
        eigen.erase(std::unique(eigen.begin(), eigen.end()), eigen.end()); // only the first of a link can be changed
        std::stable_sort(eigen.begin(), eigen.end(),
                         [](const Koppeling& a, const Koppeling& b) { return a.Volgorde < b.Volgorde; });
        for (std::uint32_t verwacht = 0; verwacht < eigen.size(); ++verwacht) {
            Koppeling& koppeling = eigen[verwacht];
            if (koppeling.Volgorde == verwacht)
                continue;
            logHersteld(u"Bestandsreparatie Materiaalkoppeling: Persoon: %1 ; Materiaal: %2 ; Volgorde oud: %3 ; "
                        "Volgorde nieuw: %4"_s.arg(personen[i])
                            .arg(koppeling.id2)
                            .arg(koppeling.Volgorde)
                            .arg(verwacht));
            koppeling.Volgorde = verwacht;
            hernummerd.push_back(koppeling);
        }
        syncVoortgangBestand(i + 1);
    }
    const ClsIndexbestand::Bundel samen(boom.materiaalkoppelingen);
    for (const Koppeling& koppeling : hernummerd)
        boom.materiaalkoppelingen.wijzigJoinrecord(koppeling);
}
