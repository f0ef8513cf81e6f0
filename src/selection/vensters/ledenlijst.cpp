/*
 * Fills grids with groups or with persons, while workers find out who belongs to a group. A grid
 * asks for its texts row by row through callbacks, so a change of data needs little more than a
 * repaint. Ledenlijst keeps the ids of its rows in `ids`; `toon` sets them directly and
 * `toonGroep` has a worker fill them. Signals about changes mostly just set `verouderd`, and the
 * next `toonGroep` then lists the group again. Both kinds of list drop their data when the family
 * tree closes.
 */
#include "selection/vensters/ledenlijst.h"
#include "check/vensters/controlehulp.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/groepBezig.h"
#include "database/groepsleden.h"
#include "database/nsLijstHelper.h"
#include "database/records/clsGroepRecord.h"
#include "lists/personenkolommen.h"
#include "lists/vensters/lijstbeelden.h"
#include "online/sCmpOnline.h"
#include "persons/vensters/zweefsamenvatting.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include "selection/nsGroepen.h"
#include "services/clsVertaler.h"
#include "services/nsStringtool.h"
#include "services/vensters/nsStyle.h"
#include "storage/clsBestandMetTekstrecords.h"
#include <QTimer>

using namespace Qt::StringLiterals;

void richtLijstIn(Rooster* rooster)
{
    const auto uiterlijk = [rooster] {
        rooster->zetRijhoogte(NsStyle::rijhoogte());
        zetRoosterkleuren(*rooster);
    };
    rooster->zetVorm(1, 0);
    rooster->zetRekkolom(0);
    rooster->zetAantalRijen(0);
    rooster->zetBeelden(lijstbeeld);
    uiterlijk();
    QObject::connect(&boomsignalen(), &Boomsignalen::persoonGetoond, rooster, uiterlijk); // also after new settings
}

void volgGroepen(QObject* ontvanger, std::function<void()> vernieuw)
{
    constexpr int wachttijd = 20; // milliseconds
    // Each signal starts the timer afresh, so a burst leads to one call, 20 ms after its last
    // signal. While a group operation runs, the timer keeps restarting itself.
    auto* straks = new QTimer(ontvanger);
    straks->setSingleShot(true);
    straks->setInterval(wachttijd);
    QObject::connect(straks, &QTimer::timeout, ontvanger, veilig("volgGroepen", [straks, vernieuw] {
                         if (groepBezig)
                             straks->start();
                         else if (Database)
                             vernieuw();
                     }));
    for (const auto signaal :
         {&Boomsignalen::groepenGewijzigd, &Boomsignalen::bestandenHersteld, &Boomsignalen::tekstenGewijzigd,
          &Boomsignalen::materiaalGewijzigd, &Boomsignalen::stamboomGeopend})
        QObject::connect(&boomsignalen(), signaal, straks, qOverload<>(&QTimer::start));
    QObject::connect(&boomsignalen(), &Boomsignalen::persoonGewijzigd, straks, [straks] { straks->start(); });
}

QString metAantal(const QString& kop, std::size_t aantal)
{
    // The number is added after translation, so the table needs just the bare heading. With 0 the
    // heading stands alone.
    return ClsVertaler::vertaal(kop) + (aantal ? u" (%1)"_s.arg(aantal) : QString());
}

namespace
{
// How many are in each group of a list. An edit must not wait until the groups are worked out again: a worker does
// that, one group at a time, and until then the last number stays.
class Groepstelling : public QObject
{
public:
    explicit Groepstelling(Rooster* rooster) : QObject(rooster), rooster(rooster)
    {
        // The numbers are kept by group id alone, so those of one tree would otherwise turn up at
        // groups of the next with the same id.
        connect(&boomsignalen(), &Boomsignalen::stamboomSluit, this, [this] {
            worker.stop(false);
            aantallen.clear();
        });
    }
    // Called for a row that is drawn, so it must not wait. A known list gives the number at once;
    // otherwise a count starts if the worker is free, and the row shows the last number or none.
    // Unlike in `metAantal`, a counted 0 is shown. Database must be open.
    QString html(const ClsGroepRecord& groep)
    {
        if (const auto leden = bekendePersonenInGroep(*Database, groep.id))
            aantallen[groep.id] = leden->size();
        else if (worker.isGestopt())
            tel(groep.id);
        const auto aantal = aantallen.find(groep.id);
        return u"<FONT>"_s + NsStringtool::naarHtml(groepsnaam(*Database, groep)) +
               (aantal == aantallen.end() ? QString() : u" (%1)"_s.arg(aantal->second)) + u"</FONT>"_s;
    }

private:
    void tel(std::uint32_t groepId)
    {
        const auto gereed = [this, groepId](bool volledig) {
            if (volledig) {
                aantallen[groepId] = geteld.size();
                rooster->vernieuw(); // asks for the next one
            } else {
                worker.worker()->afgebrokenDoor.clear(); // the list of the members tells it
                aantallen.erase(groepId);
            }
            worker.stop(true);
        };
        worker.start(*Database, groepId, geteld, gereed, false);
    }

    Rooster* const rooster;
    std::map<std::uint32_t, std::size_t> aantallen;
    // Receives the worker's result. It is declared before the worker and is therefore destroyed
    // after it.
    std::vector<std::uint32_t> geteld;
    ClsThreadOndersteuningPersonenInGroep worker;
};
} // namespace

void richtGroepenlijstIn(Rooster* rooster, const std::vector<ClsGroepRecord>& groepen)
{
    richtLijstIn(rooster);
    // Holds a reference to `groepen`, so that vector must live as long as the grid uses these
    // callbacks. Its contents may change: a row past the end gives an empty text, and key 0 below.
    // The counter is made once, here, and the grid owns it.
    rooster->onTekst = [&groepen, telling = new Groepstelling(rooster)](int, int rij) {
        return Database && rij < std::ssize(groepen) ? telling->html(groepen[std::size_t(rij)]) : QString();
    };
    rooster->onSleutel = [&groepen](int rij) { return rij < std::ssize(groepen) ? groepen[std::size_t(rij)].id : 0; };
}

Ledenlijst::Ledenlijst(Rooster* rooster) : QObject(rooster), rooster(rooster)
{
    richtLijstIn(rooster);
    metMatchlinks(rooster);
    // A row without a person, or an id that the database no longer knows, gives an empty cell.
    rooster->onTekst = [this](int, int rij) {
        const ClsPersoon persoon = Database ? Database->geefPersoon(persoonOp(rij)) : ClsPersoon();
        if (persoon.idGet() == 0)
            return QString();
        return NsLijstHelper::kleurHtml(persoon) +
               NsStringtool::naarHtml(Database->geefPersoonOmschrijving(persoon, true, false)) + u"</font>"_s +
               NsLijstHelper::symbolenHtml(persoon, true);
    };
    rooster->onSleutel = [this](int rij) { return persoonOp(rij); };
    rooster->onZoek = [this](const QString& begin) {
        const int rij = Personenkolom::zoek(*Database, ids, Personenkolom::achternaam, begin);
        if (rij < 0)
            this->rooster->zetHuidigeRij(-1);
        return rij;
    };
    metSamenvatting(rooster, [this](int rij) { return persoonOp(rij); });
    connect(rooster, &Rooster::dubbelGeklikt, this, veilig("Ledenlijst::dubbelGeklikt", [this](int, int rij) {
                if (const std::uint32_t id = persoonOp(rij))
                    Q_EMIT boomsignalen().toonPersoonGevraagd(id);
            }));

    const Boomsignalen* const signalen = &boomsignalen();
    // Marks the list without starting work; the rows stay until somebody calls `toonGroep`.
    const auto verouder = [this] { verouderd = true; };
    connect(signalen, &Boomsignalen::groepenGewijzigd, this, verouder);
    connect(signalen, &Boomsignalen::bestandenHersteld, this, verouder);
    connect(signalen, &Boomsignalen::stamboomGeopend, this, verouder);
    connect(signalen, &Boomsignalen::persoonGewijzigd, this, verouder); // the order rests on names and dates
    connect(signalen, &Boomsignalen::persoonGetoond, rooster, &Rooster::vernieuw);
    // The erased row goes at once, without a new listing. As the worker has been stopped,
    // `verouderd` must be set, or `toonGroep` would take an unfinished list for a complete one.
    connect(signalen, &Boomsignalen::persoonVerwijderd, this, [this](std::uint32_t id) {
        worker.stop(false); // its list may have him too
        verouderd = true;
        if (std::erase(ids, id))
            toonRijen();
    });
    connect(signalen, &Boomsignalen::stamboomSluit, this, [this] { toon({}); });
}

// Answers 0 for a row outside the list, which the callers take as nobody; a double click there
// does nothing.
std::uint32_t Ledenlijst::persoonOp(int rij) const
{
    return rij >= 0 && rij < std::ssize(ids) ? ids[std::size_t(rij)] : 0;
}

// Has to follow every change of `ids`: the grid gets its number of rows here, and listeners learn
// that the heading may differ.
void Ledenlijst::toonRijen()
{
    rooster->ververs(ids.size());
    Q_EMIT gewijzigd();
}

void Ledenlijst::toon(std::vector<std::uint32_t> personen)
{
    // Stopped first, because the worker was given `ids` to fill and could overwrite the new
    // persons.
    worker.stop(false);
    groep = 0;
    ids = std::move(personen);
    toonRijen();
}

// While the same group is listed again, its old rows stay in sight.
void Ledenlijst::toonGroep(std::uint32_t groepId)
{
    if (groepId == groep && !verouderd)
        return;
    // Clears the rows of the other group, so that they don't stand under the new one while the
    // worker runs.
    if (groepId != groep)
        toon({});
    worker.laatLos(); // an edit must not wait until a large group has been sorted
    groep = groepId;
    // Reset before the worker starts, so that a change during its work is still noticed when it is
    // done.
    verouderd = false;
    if (groep != 0)
        worker.start(*Database, groep, ids, [this](bool volledig) { groepPersonenKlaar(volledig); });
    Q_EMIT gewijzigd();
}

void Ledenlijst::groepPersonenKlaar(bool volledig)
{
    // A complete list stays outdated if a signal came in while it was being made. An aborted one
    // always does, so the next `toonGroep` tries again.
    verouderd = verouderd || !volledig;
    // Goes before `toonRijen`, whose listeners may ask for `kop`: with a worker still running, an
    // empty group would be announced as being listed.
    worker.stop(true);
    toonRijen();
}

QString Ledenlijst::kop() const
{
    if (ids.empty() && !worker.isGestopt())
        return ClsVertaler::vertaal(u"Personen (lijst samenstellen...)"_s);
    return metAantal(u"Personen"_s, ids.size());
}
