#pragma once
#include "database/records/clsFeitRecord.h"
#include "database/records/clsKoppelingRecord.h"
#include "database/records/clsMateriaalRecord.h"
#include "database/records/clsPersoon.h"
#include "database/records/clsRelatieRecord.h"
#include "dates/clsDatumEnTijd.h"
#include "gedcom/clsGedcomLezer.h"
#include <array>
#include <unordered_map>

class ClsBestandbasis;
class ClsDatabase;
template <class Teken> class ClsBestandMetTekstrecords;
using ClsTekstlijst = ClsBestandMetTekstrecords<char16_t>;

// Brings the persons and families of a GEDCOM file into a tree. What a line says ends up in the tree, or the log
// tells that it was not understood.
//
// A record is built up in memory while its lines are read, and stored when it is complete. Families come first: they
// name persons by the ids that the reader has given out. Each group of operations below has its own source file.
class ClsGedcom : public ClsGedcomLezer
{
public:
    struct Opties {
        bool tussenvoegselsApart = true; // name particles in their own field
        bool naamconversie = false;      // names to capitals and small letters
        bool onbekendInNotitie = false;  // lines that were not understood go into a note
    } opties;
    // Whether a picture or other file may be linked, as its FILE line names it; all when it isn't set.
    std::function<bool(const QString& pad)> magKoppelen;

    // Where the file lies: media that came with it are named from there. The second gives their full path, and of
    // others the path as it is.
    QString map;
    QString bestandVan(const QString& genoemd) const;

    // Imports the text that `zetTekst` was given; the callbacks of the reader tell how it goes. False: stopped or
    // failed, with part of the file in the tree. Forgets the text and the options.
    bool Import(ClsDatabase& boom, std::uint32_t eerstePersoonId);

    std::uint32_t aantalGezinnen = 0; // that the last import brought in, with one parent or with two

private:
    // ---- records that are being built up. Their notes and sources grow as text and are stored once.

    struct Materiaal { // a picture or other file
        ClsMateriaalRecord record;
        std::uint32_t omschrijving = 0; // for its owner
        std::optional<std::uint32_t> volgorde;
        std::uint32_t partner = 0; // whose it is, when a family has it
    };
    struct Feit {
        explicit Feit(eFeitsoort soort) { record.soort = soort; }
        ClsFeitRecord record;
        QString notitie, bron;
        std::vector<Materiaal> materiaal;
    };
    struct Persoon {
        std::uint32_t id() const { return record.idGet(); }
        ClsPersoon record;
        std::optional<ClsGeboorteRecord> geboorte;
        std::optional<ClsOverlijdenRecord> overlijden;
        QString notitie, geboortenotitie, overlijdensnotitie, toestemmingsnotitie;
        QString bronGeboorte, bronDoop, bronGeboorteaangifte, bronOverlijden, bronBegrafenis, bronOverlijdensaangifte;
        std::uint32_t aantalMateriaal = 0;
        bool heeftLijkbezorging = false;
        std::vector<ClsGedcomXreference> gezinnen; // in which the person is a partner, as the FAMS lines name them
    };
    struct Naam {              // a NAME line with the lines below it
        QString achternaam;    // as it was written last, with its particle
        QString tussenvoegsel; // of its own line
        QString achtervoegsel, sorteerAchternaam;
        QStringList vervangen; // what had to make room for a later line
        QStringList elders;    // what became a fact
    };
    struct Relatie {
        bool isCompleet() const { return record.persoon1 && record.persoon2; }
        ClsRelatieRecord record;
        QString notitie, bronOndertrouw, bronBurgerlijk, bronKerkelijk, bronScheiding;
    };
    struct Gebeurtenis { // what birth, baptism, death and burial have in common
        std::uint32_t datum, plaats;
        QString &bron, &notitie;
        eFotogebeurtenis itemcode; // of its media
    };

    // ---- clsGedcom.cpp: the passes, the header, and steps that all converters share

    void verwerkBestand();
    void meldOngebruikteRecords();
    bool werkAf(const std::vector<Record>& records, int& gedaan, void (ClsGedcom::*verwerk)(std::uint32_t id));
    void verwerkHead();
    void verwerkHeadGedc();
    void verwerkHeadSour();

    std::uint32_t bewaar(ClsTekstlijst& lijst, const QString& text); // its id
    qint64 toegestaneGroei() const; // in characters that the import may keep, in proportion to the file
    void houdVast(qint64 tekens);   // counts them, and raises when there are far too many
    bool isNieuw(const ClsTekstlijst& lijst, std::uint32_t id) const; // brought in by this import
    void sorteerAls(ClsTekstlijst& lijst, std::uint32_t id, const QString& text);
    void zetSorteertekst(ClsTekstlijst& lijst, std::uint32_t id); // the current line tells it
    static void voegRegelToe(QString& text, const QString& regel, const QString& kop = {});
    static void controleerLengte(qsizetype lengte); // of a text that grows; raises when it is too long
    static QString label(const QString& woord);     // "Plaats: "
    std::optional<std::uint32_t> leesGetal();       // of the current line; the log tells when it is none
    void zetDatum(std::uint32_t& datum, QString& notitie);
    // For a field that holds one text: what stood there goes into the note, behind `woord`.
    void vervangTekst(ClsTekstlijst& lijst, std::uint32_t& veld, const QString& text, QString& notitie,
                      const QString& woord);
    // The same for the number or the time of day on the current line.
    void vervangGetal(std::uint32_t& veld, QString& notitie, const QString& woord);
    void vervangTijd(std::uint32_t& veld, QString& notitie);
    static bool zegtIets(const QString& waarde); // of an event's own line, where "Y" only says that it happened
    void neemEigenTekst(QString& notitie);       // the text on the current line, which begins an event
    void zetPlaats(std::uint32_t& plaats, QString& notitie);
    // The record that the current line points at. Null when it isn't there or of another kind; the log tells it.
    const ClsGedcomXreference* zoekRecord(std::initializer_list<eGedcomTag> soorten);
    // ---- clsGedcomGemis.cpp: lines that a converter has no use for, with all that stands below them. Notes and
    // sources are kept; the log tells at the end whose lines the others were.

    struct Gemis { // of one kind
        int aantal = 0;
        QStringList gevallen; // the first of them
    };
    void verwerkOnbekend(QString& notitie, eGedcomTag context); // the tag that they stand below
    Gemis* meldOnbekend(QString& notitie, eGedcomTag context, Gemis* hoofdregel = nullptr);
    void meldGemis();
    QString wie(std::uint32_t kop) const; // the record with this head line is about
    QString leesWaarde() const;

    // ---- clsGedcomPersonen.cpp

    void verwerkIndi(std::uint32_t id);
    bool verwerkPersoonsregel(Persoon& persoon);
    bool verwerkPersoonstag(Persoon& persoon); // false: the current line has no converter of its own
    bool verwerkVlag(ClsPersoonRecord& persoon);
    void bewaarPersoon(Persoon& persoon);
    void verwerkName(Persoon& persoon);
    bool verwerkNaamdeel(Persoon& persoon, Naam& naam);
    void zetSurn(ClsPersoonRecord& persoon, const QString& achternaam, Naam& naam);
    void zetTussenvoegsel(ClsPersoonRecord& persoon, const QString& tussenvoegsel, Naam& naam);
    void noteerVervangenNamen(Persoon& persoon, const Naam& naam);
    void verwerkAndereNaam(Persoon& persoon);
    void voegAliasToe(const Persoon& persoon, const QString& naam);
    void zetAchternaam(ClsPersoonRecord& persoon, const QString& naam);
    void verwijderTussenvoegselUitAchternaam(ClsPersoonRecord& persoon);
    QString naamConversie(const QString& text) const;
    QString tussenvoegselConversie(const QString& text) const;
    void verwerkNew(ClsPersoonRecord& persoon);
    void leesChan(ClsPersoonRecord& persoon);
    void verwerkPrivacy(Persoon& persoon);

    // ---- clsGedcomGebeurtenissen.cpp: birth, baptism, death, burial and their witnesses

    void verwerkBirt(Persoon& persoon);
    void verwerkDoop(Persoon& persoon);
    void verwerkDeat(Persoon& persoon);
    void verwerkBuri(Persoon& persoon, unsigned soort);
    void verwerkEven(Persoon& persoon);
    void verwerkAangifte(Persoon& persoon, std::uint32_t niveau, bool isGeboorte);
    void verwerkAsso(Persoon& persoon);
    // Answers the date and place.
    template <class F>
    std::pair<std::uint32_t, std::uint32_t> leesGebeurtenis(Persoon& persoon, Gebeurtenis gebeurtenis, F&& eigenRegel);

    // ---- clsGedcomFeiten.cpp

    void verwerkFeit(Persoon& persoon, eFeitsoort soort, ClsTekstlijst& lijst, std::uint32_t ClsFeitRecord::*veld,
                     eGedcomTag sorteertag);
    void verwerkFact(Persoon& persoon);
    void verwerkProp(Persoon& persoon);
    void verwerkMent(Persoon& persoon);
    void verwerkVerhuizing(Persoon& persoon, const QString& categorie, const QString& plaatslabel);
    void verwerkResi(Persoon& persoon);
    void verwerkAddr(Persoon& persoon);
    void leesAdres(Feit& feit);
    void zetWoonplaats(Feit& feit);
    void zetPostcode(Feit& feit);
    void leesGebeurtenisfeit(Feit& feit, const ClsGedcomLine& kop); // FACT and EVEN
    void leesFeit(Feit& feit, eGedcomTag context, std::uint32_t niveau, const std::function<bool()>& eigenRegel);
    void leesFeitregel(Feit& feit, eGedcomTag context);
    void voegFeitToe(std::uint32_t persoonId, Feit& feit);

    // ---- clsGedcomGezinnen.cpp

    void verwerkFam(std::uint32_t id);
    std::array<std::uint32_t, 2> leesPartners(std::uint32_t& betrouwbaarheid);
    void verwerkGezinsEven(const std::array<std::uint32_t, 2>& ouders);
    struct Ouderband {
        std::uint32_t betrouwbaarheid = 0;
        int soort = 0; // eKindsoort
    };
    std::array<Ouderband, 2> leesOuderbanden(QString& notitie); // with the father and the mother
    std::uint32_t nummerVanBand(std::uint32_t gezin, std::size_t ouder, const std::array<int, 2>& soorten);
    std::uint32_t verwerkChil(const Relatie& relatie, const std::array<std::uint32_t, 2>& ouders); // who it is, or 0
    bool verwerkRelatietag(Relatie& relatie);
    void koppel(const ClsKoppelingRecord& koppeling); // both ways
    void bewaarRelatie(Relatie& relatie, std::uint32_t ouder);
    void bewaarKoppelingen();
    int leesRelatievorm(Relatie& relatie);
    void verwerkMarr(Relatie& relatie);
    void verwerkMarb(Relatie& relatie);
    void verwerkDiv(Relatie& relatie);
    void verwerkOrdiProGen(Relatie& relatie);
    void verwerkLivProGen(Relatie& relatie);
    // What its events have in common: when, where and the source; then everything else.
    bool leesRelatiegebeurtenis(Relatie& relatie, std::uint32_t& datum, std::uint32_t& plaats, QString& bron,
                                const QString& kop);
    void verwerkRelatieregel(Relatie& relatie, eFotogebeurtenis itemcode);
    void verwerkFamc(Persoon& persoon);
    void verwerkAdop(Persoon& persoon);
    void zetKindsoorten(std::uint32_t kind, std::uint32_t gezin, std::optional<int> vanBeiden,
                        const std::array<std::optional<int>, 2>& soorten);
    std::unordered_map<std::uint32_t, int> latereKindsoorten();
    void verwerkFams(Persoon& persoon);
    void bewaarEigenVolgordes();
    void zetEigenVolgorde(const ClsPersoonRecord& persoon, const std::vector<ClsGedcomXreference>& gezinnen);

    // ---- clsGedcomNotities.cpp: notes, sources and media, which stand below a line or in a record of their own

    enum Tekstsoort { notitietekst, brontekst };
    QString leesNotitie();
    QString leesBron();
    QString leesRecordtekst(Tekstsoort soort);
    QString begrens(const QString& text, bool isHerhaling);
    std::vector<Materiaal> leesObje();
    std::vector<Materiaal> leesObjerecord();
    void verwerkObje(Persoon& persoon);
    void verwerkGebeurtenisObje(const Persoon& persoon, eFotogebeurtenis itemcode);
    void verwerkRelatieObje(const Relatie& relatie, eFotogebeurtenis itemcode);
    std::uint32_t voegMateriaaltekstToe(std::uint32_t omschrijving, const QString& text); // the id of the two joined
    void koppelMateriaal(std::uint32_t persoonId, const Materiaal& materiaal, eFotogebeurtenis itemcode,
                         std::uint32_t itemId);
    void nummerOverigMateriaal(std::uint32_t persoonId);

    // The stamp of all who are added: asking for the time is slow, because the system looks at the time zone each time.
    ClsDatumEnTijd begonnen{0u, 0u};
    ClsDatabase* stamboom = nullptr; // of the running import
    bool isProGen = false, isEigenBestand = false, samenlevenGemeld = false;
    std::vector<ClsKoppelingRecord> koppelingen; // of the families, stored after the last one
    std::unordered_map<std::uint32_t, std::array<std::uint32_t, 2>> partners;          // by relation id
    std::map<std::pair<std::uint32_t, std::size_t>, std::uint32_t> nummersVanEenOuder; // by family and parent
    std::unordered_map<std::uint32_t, QString> gezinsnotities;                         // of single parents, by their id
    // The families of the persons whose partners or children stand in the user's order, by their id.
    std::vector<std::pair<std::uint32_t, std::vector<ClsGedcomXreference>>> eigenVolgordes;
    struct Naamdelen {
        std::uint32_t achternaam, tussenvoegsel;
    };
    QHash<QString, Naamdelen> gesplitsteNamen;
    // What was read of the records that lines point at, by their head line. An entry is made before its record is read:
    // a record that points at itself finds nothing.
    std::unordered_map<std::uint32_t, QString> recordteksten[2];
    std::unordered_map<std::uint32_t, std::vector<Materiaal>> recordmateriaal;
    // By person: the media that only an event or a family has named so far, and that have no place in the order yet.
    std::unordered_map<std::uint32_t, std::vector<std::uint32_t>> overigMateriaal;
    std::unordered_map<const ClsTekstlijst*, std::uint32_t>
        eersteNieuwe;                                       // the first text that the import added to each
    std::map<std::pair<eGedcomTag, QString>, Gemis> gemist; // by what they stand below and their own tag
    std::uint32_t recordkop = 0;                            // of the person or family that is being read
    int diepte = 0;                                         // of records that point at records
    std::uint32_t ontbrekendeRecords = 0;
    // Characters of text that the import has kept so far, and that pointers have fetched for the present record.
    qint64 vastgehouden = 0, opgehaald = 0;
    bool inkortenGemeld = false;
};
