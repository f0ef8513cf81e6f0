#pragma once
#include "storage/clsBestandbasis.h"
#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <shared_mutex>
#include <vector>

class Stroom;

// What stands before each text in a text list's file. The text follows in UTF-16 with a closing zero; a deleted one
// keeps its bytes until maintenance packs the file. Records may begin at odd addresses.
struct ClsTekstrecordKop {
    // The first record tells whether capitals count.
    static constexpr std::uint32_t eersteZonderHoofdletters = 0x0B7C3E10, eersteMetHoofdletters = 0x0B7C3E11,
                                   volgende = 0x0B7C3E12;

    std::uint32_t magickey = volgende;
    std::uint32_t id = 0; // 0: deleted
    std::uint32_t sorteerId = 0;
    std::uint32_t lengte = 0; // of the text, in bytes

    bool isGeldig() const { return magickey >= eersteZonderHoofdletters && magickey <= volgende; }
};
static_assert(sizeof(ClsTekstrecordKop) == 16);

// Walks over the bytes of a text list's file: `record` gets each whole record, `schade` each byte that belongs to none.
// There a valid head is one that claims more bytes than are left; its tag alone doesn't make it a record.
using Tekstrecordbezoek = std::function<void(std::uint32_t positie, const ClsTekstrecordKop& kop)>;
void loopLangsTekstrecords(const QByteArray& bytes, const Tekstrecordbezoek& record, const Tekstrecordbezoek& schade);

// A text that the user typed could not be stored, and he has been told. Going on would empty his field.
struct TekstNietOpgeslagen {
};

// One kind of free text of a tree, such as surnames or notes. Each text is stored once; records hold its id. The list
// is in memory whole and finds texts by id and in sorted order; an unused text stays in its file until maintenance.
//
// Texts come out as QStrings that share the list's own copy: nothing is copied, and they stay good whatever another
// thread does to the list. A null QString means that there is no such text. Every thread may read.
template <class Teken> class ClsBestandMetTekstrecords;
using ClsTekstlijst = ClsBestandMetTekstrecords<char16_t>;

template <> class ClsBestandMetTekstrecords<char16_t> : public ClsBestandbasis
{
public:
    ClsBestandMetTekstrecords(const QString& naam, eKwistelbestand soort, bool metHoofdletters, int toegangsmodus);
    ~ClsBestandMetTekstrecords() override;

    bool maakAan() override;
    std::uint32_t bestandsgrootte() override;
    void sluit() override;
    void bewaar() override;
    void zetModus(int nieuweModus) override;
    void zetTerug() override;
    void initialiseer(const QString& pad) override;

    // ---- reading

    std::uint32_t aantal() const;
    // `volgSorteerId`: the text that this one is sorted as, when it has one.
    QString leesTekst(std::uint32_t id, bool volgSorteerId = false) const;
    QString leesSorteerTekst(std::uint32_t id) const; // null without a sort-as text
    // In sorted order, from 0. `id` gets the text's id, or with `geefSorteerId` that of its sort-as text, which is then
    // the result; past the end it is left alone.
    QString geefTekstOpPositie(std::uint32_t positie, std::uint32_t* id = nullptr, bool geefSorteerId = false) const;
    std::uint32_t zoekTekst(const QString& tekst) const; // 0 when not stored
    // What completes a typed text: the first text that does not come before it, else the last one; capitals play no
    // part. Null while `autoAanvullen` is off.
    QString zoekVanaf(const QString& getypt) const;
    // True when a text whose id is in the set is sorted as this one.
    bool isGekoppeldAanGebruikteTekst(std::uint32_t id, const std::set<std::uint32_t>& gebruikt) const;
    QByteArray inhoud(); // the file as it is now, for maintenance

    // ---- changing; refused (0, false) to all but the owner while the read-only switch is on. `markeerGewijzigd` false
    // leaves the modified flag as it was. A failing disk raises.

    // The id of the equal stored text, or of the new one; 0 for an empty text.
    std::uint32_t voegTekstToe(const QString& tekst, bool markeer) { return bewaarTekst(0, tekst, markeer); }
    std::uint32_t nieuweTekst(const QString& tekst, bool markeer) { return bewaarTekst(0, tekst, markeer); }
    // The same for what the user typed: raises TekstNietOpgeslagen where that would answer 0 for a text.
    std::uint32_t bewaarInvoer(const QString& tekst);
    // The same, but a null text deletes the id. A stored text never changes here.
    std::uint32_t bewaarTekst(std::uint32_t id, const QString& tekst, bool markeerGewijzigd);
    std::uint32_t schrijfTekstrecord(const QString& tekst, bool markeerGewijzigd);
    void verwijderTekst(std::uint32_t id, bool markeerGewijzigd) { bewaarTekst(id, {}, markeerGewijzigd); }
    std::uint32_t verwijderTekstId(std::uint32_t id, bool markeerGewijzigd);             // 0
    bool zetSorteerId(std::uint32_t id, std::uint32_t sorteerId, bool markeerGewijzigd); // 0 removes it
    // Changes the capitals of the equal stored text; its id, or 0 when there is none of that length.
    std::uint32_t wijzigTekstrecord(const QString& tekst, bool markeerGewijzigd);
    // Gives a text that one record uses other words, in the place of the old ones: the file doesn't grow. False when
    // there is no such id, or when the new text is stored already. A failure leaves the old text.
    bool vervangTekst(std::uint32_t id, const QString& tekst);
    // A packed file in place of this one. Readers find the old texts or the new; when it raises, nothing has changed.
    void vervangInhoud(const QByteArray& bytes);

    // ---- capitals: whether texts that differ only in them are different texts

    bool isHoofdlettergevoelig() const { return hoofdlettergevoelig; }
    void zetHoofdlettergevoeligheid(bool waarde); // an empty list keeps its setting
    // Both switch it off. The first tells whether two stored texts are now the same and names them, "Van en van"; the
    // second then switches it on again and answers true: refused.
    bool zoekDubbeleTeksten(QString& dubbele);
    bool schakelHoofdlettergevoeligheidUit(QString& dubbele);

    std::atomic<bool> autoAanvullen = false;
    void zetAutoAanvullen(bool aan) { autoAanvullen = aan; }
    std::uint32_t schrijfteller() const { return teller; } // changes written since the program started

private:
    struct Tekst {
        QString tekst;        // null once deleted
        std::uint32_t id = 0; // stays, so that the order holds
        std::uint32_t sorteerId = 0;
        std::uint32_t positie = 0; // of the record in the file
    };
    enum Toegang : std::uint16_t { lezen, schrijven };

    // The file.
    void open(Toegang toegang); // raises when it can't
    void heropen();
    bool bewaarBeeld(); // true when nothing is left to save
    void schrijfOp(std::uint32_t positie, const void* bytes, qint64 aantal);
    template <typename Werk> void wijzig(const QString& spoor, bool markeerGewijzigd, Werk&& schrijf);
    std::uint32_t voegRecordToe(const ClsTekstrecordKop& kop, const QString& tekst); // answers its position
    void wisBeschadiging();

    // The tables.
    void zetTabellen(std::vector<Tekst> rij, std::vector<std::uint32_t> volgorde);
    std::vector<Tekst> leesRecords(const QByteArray& bytes);
    std::vector<std::uint32_t> sorteerOpTekst(const std::vector<Tekst>& rij) const;
    unsigned vergelijkvlaggen() const { return hoofdlettergevoelig ? 0 : 1; }
    const Tekst* vind(std::uint32_t id) const;
    Tekst* vind(std::uint32_t id) { return const_cast<Tekst*>(std::as_const(*this).vind(id)); }
    bool zoekPlaats(const QString& tekst, unsigned vlaggen, int& plaats) const;

    // One change at a time: whoever writes holds the first mutex for the whole of it and the second only while the
    // tables change. Readers take the second, so that they never wait for the disk or for a message to the user.
    std::recursive_mutex bestandsmutex;
    mutable std::shared_mutex tabelmutex;

    std::vector<Tekst> teksten;         // by id, deleted ones between them but not at the end
    std::vector<std::uint32_t> opTekst; // places in `teksten`, in text order
    std::set<std::pair<std::uint32_t, std::uint32_t>> sorteerkoppelingen; // sort-as id, id

    // Places in `teksten`: an import stores the same names and places over and over.
    std::array<std::uint32_t, 1024> onlangsGevonden{};

    std::unique_ptr<Stroom> bestandsstroom; // null while the file is closed
    Toegang stroomtoegang = lezen;
    bool geladen = false;                   // the tables say what the file holds
    bool beeldGewijzigd = false;            // in memory only
    std::optional<std::uint32_t> eersteKop; // position of the record that tells about capitals
    // Words in the file that become zero before anything is written: tags of records that claim more bytes than there
    // are, and would take in what is written behind them, and ids that a later record has too.
    std::vector<std::uint32_t> teWissen;
    std::atomic<bool> hoofdlettergevoelig;
    std::atomic<std::uint32_t> teller = 0;
};
