#pragma once
#include "storage/clsBestandbasis.h"
#include <QByteArray>
#include <set>
#include <vector>

// One note in the tree of notes. Its text stands in the text list "Aantekening".
struct AantekeningNode {
    QString titel;
    std::uint32_t tekstId = 0;
    std::uint32_t niveau = 0; // 0 at the top
    bool uitgeklapt = false;
    bool operator==(const AantekeningNode&) const = default;
};

// A whole tree of notes from top to bottom: each note is followed by everything below it.
using Aantekeningenboom = std::vector<AantekeningNode>;

// The file of a tree's free notes. It is never held open: each operation reads or writes it whole.
class ClsBestandMetAantekeningNoderecords : public ClsBestandbasis
{
public:
    static constexpr std::uint32_t maximumNiveau = 10000; // nobody nests as deep; a file that does is damaged

    explicit ClsBestandMetAantekeningNoderecords(Aantekeningenboom* boom = nullptr);

    bool maakAan() override;
    std::uint32_t bestandsgrootte() override;
    void sluit() override {}
    void bewaar() override {}
    void zetModus(int) override {}
    void zetTerug() override;
    void initialiseer(const QString& pad) override;

    void schrijfBoom(); // from `boomweergave`
    void Load();        // behind what `boomweergave` holds; damage raises, what came before it stays
    void tekstSet(std::set<std::uint32_t>& uit); // adds the text id of every note

    Aantekeningenboom* boomweergave; // belongs to the notes window; null until that exists

private:
    QByteArray inhoud; // of the file, for when somebody deletes it
};
