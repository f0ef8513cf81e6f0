// The tokens that walk the tree of free notes.
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "storage/clsBestandMetAantekeningNoderecords.h"
#include "templates/tokens/gegevens.h"
#include <QtEndian>

namespace
{
// The tree lies flat in one vector. `kinderen` holds positions in it rather than pointers, because
// the vector grows while the tree is built.
struct StructAantekening {
    QString naam;
    std::uint32_t tekstId = 0;
    std::vector<int> kinderen = {};
};

// The first is the root, which has no name and no text.
std::vector<StructAantekening> leesAantekeningen(const ClsDatabase& boom)
{
    Aantekeningenboom gelezen;
    ClsBestandMetAantekeningNoderecords bestand(&gelezen);
    bestand.bestandspad = boom.aantekeningNodes.bestandspad;
    quint32_le aantal(0);
    try {
        Bestandsstroom(bestand.bestandspad, Bestandsstroom::lezen).leesPrecies(&aantal, sizeof aantal);
        bestand.Load();
    } catch (const Exception&) {
        // A report shows what came before the damage.
    }
    // The count at the head of the file is an upper limit. When it can't be read it stays 0, and
    // no notes are left.
    gelezen.resize(std::min<std::size_t>(gelezen.size(), aantal));
    std::vector<StructAantekening> knopen(1);
    // The path from the root to the last note; the level of a note tells how much of it remains.
    // Levels 0, 1, 1, 0 give a note under the root, two below it, and another under the root. A
    // skipped level is filled with 0, so that note hangs under the root.
    std::vector<std::size_t> ouders = {0};
    for (const AantekeningNode& node : gelezen) {
        ouders.resize(node.niveau + 1);
        knopen[ouders.back()].kinderen.push_back(int(knopen.size()));
        ouders.push_back(knopen.size());
        knopen.push_back({node.titel, node.tekstId});
    }
    return knopen;
}

const StructAantekening& huidige(const Tokenaanroep& a)
{
    // Read once and kept with the parser, though a tree without notes is read again at each call.
    auto& knopen = a.parser.toestand<std::vector<StructAantekening>>();
    if (knopen.size() <= 1)
        knopen = leesAantekeningen(a.database());
    return knopen[std::size_t(a.data.aantekening)];
}

void loopDoor(Tokenaanroep& a)
{
    const std::vector<int> kinderen = huidige(a).kinderen;
    doorloop(a, std::ssize(kinderen), [&](int i, ClsSjabloonParserData& data) {
        // The number of notes at this level, not the number of the turn. The position set next
        // makes a nested _ANNOBEGI walk the children of this note.
        data.aantal = int(kinderen.size());
        data.aantekening = kinderen[std::size_t(i)];
        a.interpreteerBlok(a.persoon, data);
    });
}
} // namespace

void vulAantekeningtokens(Tokenhandlers& tabel)
{
    using A = Tokenaanroep;
    tabel.zet(tkANNOBEGI, loopDoor);
    tabel.zet(tkANNO, [](A& a) { a.getal = !huidige(a).kinderen.empty(); });
    tabel.zet(tkANNOAMOU, [](A& a) { a.getal = int(huidige(a).kinderen.size()); });
    tabel.zet(tkANNONAME, [](A& a) { a.tekst = filterTekst(huidige(a).naam); });
    tabel.zet(tkANNONOTE, [](A& a) { geefOpgeslagenTekst(a, a.database().aantekeningen, huidige(a).tekstId); });
}
