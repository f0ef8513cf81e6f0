/*
 * Keeps the notes of a tree as a flat list in reading order, in which each note has a level and
 * the notes under it are those that follow with a higher level. Each change is made on a copy of
 * the list and goes through `schrijf`, which has the file write it and only then makes it the
 * current one. The texts stand in a file of their own and are reached by id. An import unpacks
 * another tree into a temporary folder, reads its notes with their texts, and adds them like any
 * other change.
 */
#include "lists/clsAantekeningen.h"
#include "database/clsDatabase.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "storage/clsDatabaseHeader.h"
#include "storage/nsDeelbestanden.h"
#include "storage/nsInpakken.h"
#include <QFileInfo>
#include <QScopedValueRollback>
#include <QTemporaryDir>
#include <algorithm>

using namespace Qt::StringLiterals;

namespace
{
// The file knows the notes only while it works on them, so that neither has to outlive the other.
Aantekeningenboom lees(ClsBestandMetAantekeningNoderecords& bestand)
{
    Aantekeningenboom gelezen;
    {
        // `Load` fills the list through this pointer. The inner block makes the rollback take the
        // pointer away before the list is handed to the caller, also when loading raises.
        const QScopedValueRollback weergave(bestand.boomweergave, &gelezen);
        bestand.Load();
    }
    return gelezen;
}

// The notes of a tree that is not open, each with its text. Opening it would take over its work folder.
std::vector<std::pair<AantekeningNode, QString>> leesUitStamboombestand(const QString& pad)
{
    const auto fout = [&](const QString& melding) { return Exception(ClsVertaler::vertaal(melding).arg(pad)); };
    // Checked before anything is unpacked, so that a file of another kind or version gets its own
    // message.
    if (ClsDatabase::controleerBestandsversie(pad) != 0)
        throw fout(u"%1 is geen stamboom van deze versie van Kwistel."_s);
    // The folder and its contents go when this object does, also on an exception. The files below
    // are declared later, so they are destroyed before the folder is removed.
    const QTemporaryDir map;
    const QString naam = u"import"_s;
    ClsDatabaseHeader record;
    NsBestand::Uitpakverslag verslag;
    // The order counts: unpacking needs a valid folder, and the report is only filled by
    // unpacking. Damage to the notes or their texts refuses the import; damage reported for
    // another part does not.
    if (!map.isValid() || !NsBestand::pakStamboomUit(record, pad, naam, map.path(), &verslag) ||
        !NsBestand::alleDeelbestandenAanwezig(map.path(), naam) || verslag.beschadigd.contains(kbAantekening) ||
        verslag.beschadigd.contains(kbAantekeningNodes))
        throw fout(u"%1 kan niet worden uitgepakt."_s);
    const auto deel = [&](eKwistelbestand soort) {
        return map.filePath(naam + QString::fromUtf16(bestandsoort(soort).achtervoegsel) + u".kwr"_s);
    };
    ClsTekstlijst teksten(u"Aantekening"_s, kbAantekening, false, ClsBestandbasis::inGeheugen);
    teksten.initialiseer(deel(kbAantekening));
    ClsBestandMetAantekeningNoderecords bestand;
    bestand.initialiseer(deel(kbAantekeningNodes));
    std::vector<std::pair<AantekeningNode, QString>> gelezen;
    // The texts are fetched here, while the unpacked text file is still open, because the ids mean
    // nothing outside it.
    for (const AantekeningNode& node : lees(bestand))
        gelezen.emplace_back(node, teksten.leesTekst(node.tekstId));
    return gelezen;
}
} // namespace

// Keeps a reference to the tree, which must therefore outlive this object.
ClsAantekeningen::ClsAantekeningen(ClsDatabase& eigenaar) : stamboom(eigenaar), nodes(lees(eigenaar.aantekeningNodes))
{
}

void ClsAantekeningen::schrijf(Aantekeningenboom nieuw)
{
    // Comes before the check on the mode, so a change that changes nothing writes nothing and
    // raises nothing.
    if (nieuw == nodes)
        return;
    if (alleenLezenModus) // the file itself doesn't look at this switch
        throw Exception(
            ClsVertaler::vertaal(u"Aantekeningen kunnen niet worden gewijzigd in de alleen-lezen-modus."_s));
    // The file writes from `nieuw` while this pointer is set. `nodes` is replaced only after
    // `schrijfBoom` has returned, so a failure leaves the old list in use.
    const QScopedValueRollback weergave(stamboom.aantekeningNodes.boomweergave, &nieuw);
    stamboom.aantekeningNodes.schrijfBoom();
    nodes = std::move(nieuw);
}

QString ClsAantekeningen::tekst(int positie) const
{
    return stamboom.aantekeningen.leesTekst(node(positie).tekstId);
}

int ClsAantekeningen::einde(int positie) const
{
    // With the levels 0 1 2 1 0, position 0 ends at 4 and position 1 at 3. The last note ends at
    // the size of the list, which is no valid position.
    int volgende = positie + 1;
    while (volgende < std::ssize(nodes) && node(volgende).niveau > node(positie).niveau)
        ++volgende;
    return volgende;
}

// The nearest note before this one on that level, in the same branch.
int ClsAantekeningen::vorigeOpNiveau(int positie, std::uint32_t niveau) const
{
    // Skips deeper notes and stops at the first that is not deeper. With the levels 0 1 2 1,
    // position 3 finds position 1 on level 1. From position 1 it meets level 0, so the branch has
    // no earlier one and the answer is `geen`.
    while (--positie >= 0 && node(positie).niveau > niveau) {
    }
    return positie >= 0 && node(positie).niveau == niveau ? positie : geen;
}

int ClsAantekeningen::voegToe(int na, const QString& titel)
{
    Aantekeningenboom nieuw = nodes;
    // Behind the whole branch of `na`: straight after `na` itself, the new note would take over
    // the notes under it.
    const int plaats = na == geen ? int(nodes.size()) : einde(na);
    nieuw.insert(nieuw.begin() + plaats, {titel, 0, na == geen ? 0 : node(na).niveau, false});
    schrijf(std::move(nieuw));
    return plaats;
}

int ClsAantekeningen::voegToeOnder(int ouder, const QString& titel)
{
    Aantekeningenboom nieuw = nodes;
    const int plaats = einde(ouder);
    nieuw.insert(nieuw.begin() + plaats, {titel, 0, node(ouder).niveau + 1, false});
    // Otherwise the new note would be hidden. The new one stands behind its parent, so the index
    // of the parent is still right after the insertion.
    nieuw[std::size_t(ouder)].uitgeklapt = true;
    schrijf(std::move(nieuw));
    return plaats;
}

bool ClsAantekeningen::kanVerplaatsen(int positie, Richting richting) const
{
    const std::uint32_t niveau = node(positie).niveau;
    if (richting == Richting::naarBuiten)
        return niveau > 0;
    // The next note on the same level, if there is one, stands right where this branch ends. A
    // lower level there means that this is the last of its parent.
    if (richting == Richting::omlaag)
        return einde(positie) < std::ssize(nodes) && node(einde(positie)).niveau == niveau;
    // Moving up and moving inwards both need an earlier note on the same level, to change places
    // with or to stand under.
    return vorigeOpNiveau(positie, niveau) != geen;
}

int ClsAantekeningen::verplaats(int positie, Richting richting)
{
    if (!kanVerplaatsen(positie, richting))
        return positie;
    Aantekeningenboom nieuw = nodes;
    // `einde` and `vorigeOpNiveau` look at `nodes`, which stays as it was until `schrijf`. Their
    // positions fit `nieuw` as long as nothing in it has been rotated.
    const auto begin = nieuw.begin(), eerste = begin + positie, laatste = begin + einde(positie);
    const std::uint32_t niveau = node(positie).niveau;
    auto plaats = eerste;
    switch (richting) {
    case Richting::omhoog:
        plaats = begin + vorigeOpNiveau(positie, niveau);
        std::rotate(plaats, eerste, laatste);
        break;
    case Richting::omlaag:
        // `rotate` answers where the moved branch now begins. With the levels 0 0 1, moving
        // position 0 down swaps it with the two notes after it and gives 2.
        plaats = std::rotate(eerste, laatste, begin + einde(einde(positie)));
        break;
    case Richting::naarBinnen: // it becomes the last one under the note before it
        // Only the levels change: the branch already stands right behind that note's own.
        // Unfolding keeps it in sight.
        begin[vorigeOpNiveau(positie, niveau)].uitgeklapt = true;
        std::for_each(eerste, laatste, [](AantekeningNode& deel) { ++deel.niveau; });
        break;
    case Richting::naarBuiten: // it comes after the note that it stood under
        std::for_each(eerste, laatste, [](AantekeningNode& deel) { --deel.niveau; });
        // The branch goes behind its later siblings, which would otherwise come to stand under it.
        // With the levels 0 1 1, moving position 1 outwards gives 0 1 0, and the note is at 2.
        plaats = std::rotate(eerste, laatste, begin + einde(vorigeOpNiveau(positie, niveau - 1)));
        break;
    }
    const int nieuwePositie = int(plaats - begin);
    schrijf(std::move(nieuw));
    return nieuwePositie;
}

int ClsAantekeningen::importeer(const QString& stamboompad)
{
    // Everything is read before this tree is touched, so a bad file changes nothing here.
    const auto gelezen = leesUitStamboombestand(stamboompad);
    if (gelezen.empty())
        return geen;
    Aantekeningenboom nieuw = nodes;
    const int plaats = int(nieuw.size());
    nieuw.push_back({QFileInfo(stamboompad).completeBaseName(), 0, 0, true});
    for (const auto& [ander, text] : gelezen) // each tree has its own text ids
        nieuw.push_back({ander.titel, stamboom.aantekeningen.bewaarInvoer(text), ander.niveau + 1, ander.uitgeklapt});
    schrijf(std::move(nieuw));
    return plaats;
}

void ClsAantekeningen::wijzig(int positie, const QString& titel, const QString& text)
{
    Aantekeningenboom nieuw = nodes;
    AantekeningNode& doel = nieuw.at(std::size_t(positie));
    doel.titel = titel;
    // It is stored at every pause of who types: a text of this note alone gives way to the new one.
    const bool vanMeer = std::ranges::count(nodes, doel.tekstId, &AantekeningNode::tekstId) > 1;
    // An equal text keeps its id. A text that several notes share is not replaced, as that would
    // change the others too: this note then gets a text of its own. The same happens when
    // replacing does not succeed.
    if (text != tekst(positie) && (vanMeer || !stamboom.aantekeningen.vervangTekst(doel.tekstId, text)))
        doel.tekstId = stamboom.aantekeningen.bewaarInvoer(text);
    schrijf(std::move(nieuw));
}

void ClsAantekeningen::zetUitgeklapt(int positie, bool uitgeklapt)
{
    Aantekeningenboom nieuw = nodes;
    // Folding is stored like any other change, so the read-only mode refuses it as well.
    nieuw.at(std::size_t(positie)).uitgeklapt = uitgeklapt;
    schrijf(std::move(nieuw));
}

// The texts stay until the next clean-up: other notes may have the same.
void ClsAantekeningen::verwijder(int positie)
{
    Aantekeningenboom nieuw = nodes;
    nieuw.erase(nieuw.begin() + positie, nieuw.begin() + einde(positie));
    schrijf(std::move(nieuw));
}
