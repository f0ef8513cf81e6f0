#pragma once
#include "database/records/clsPersoon.h"
#include "storage/clsBestandbasis.h"
#include <QString>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <utility>
#include <vector>

class ClsBestandMetAantekeningNoderecords;
class ClsDataHistorieLijst;
class ClsMateriaalVergelijkRecords;
class ClsPersonenLijst;
class ClsPersoonKoppeling;
class ClsPersoonKoppelingen;
class ClsWerkmap;
class IOnlineWachtrij;
class IVoortgang;
struct ClsConditieIndexRecord;
struct ClsConditiePersoon;
struct ClsDatabaseHeader;
struct ClsFeitJoinRecord;
struct ClsFeitRecord;
struct ClsFeitVergelijkRecord;
struct ClsGeboorteIndexRecord;
struct ClsGroepIndexRecord;
struct ClsGroepJoinRecord;
struct ClsGroepRecord;
struct ClsMateriaalHoofdvenster;
struct ClsMateriaalJoinRecord;
struct ClsMateriaalRecord;
struct ClsMyHeritageMatchIndexRecord;
struct ClsMyHeritageMatchRecord;
struct ClsMyHeritageValueAddIndexRecord;
struct ClsMyHeritageValueAddRecord;
struct ClsOverlijdenIndexRecord;
struct ClsPersoonNieuw;
struct ClsRelatieIndexRecord;
struct ClsRelatieRecord;
template <class Teken> struct ClsConditieRecord;
template <class T> class ClsBestandMetDatarecords;
template <class T> class ClsBestandMetIndexrecords;
template <class T> class ClsBestandMetJoinrecords;
template <class Teken> class ClsBestandMetTekstrecords;
template <class T, class Vergelijk> class ClsRecordlijst;

using ClsConditie = ClsConditieRecord<char16_t>;
using ClsTekstlijst = ClsBestandMetTekstrecords<char16_t>;

// An open tree. It unpacks a tree file into a work folder, keeps it locked, and reads and changes all records; the
// tree file itself changes only when the tree is saved. Deleting the object closes the tree. `Database` is the one that
// the windows show; what works on a tree is given it.
//
// Each group of operations below names the source file that holds it. Dates are packed words (ClsDatum unpacks them),
// texts numbers in the tree's text lists. Persons that are handed out are copies, as the calling thread may see them;
// changes are made with the privacy filter off.
class ClsDatabase
{
public:
    // ---- clsDatabase.cpp: the object and its record files

    // Touches no disk. The path is absolute. Bulk jobs hold the files in memory: see ClsBestandbasis.
    explicit ClsDatabase(const QString& pad, IVoortgang* voortgangsbalk = nullptr,
                         int modus = ClsBestandbasis::opSchijf);
    ~ClsDatabase();
    ClsDatabase(const ClsDatabase&) = delete;
    ClsDatabase& operator=(const ClsDatabase&) = delete;

    void zetBestandsnamen();
    void zetBestandsmodus(int nieuweModus, bool eerstBewaren);
    void bewaarAlleBestanden();
    std::uint32_t totaleGrootte() const; // what packing the tree writes
    ClsBestandbasis& bestand(eKwistelbestand soort) const { return *bestanden.at(soort); }
    ClsTekstlijst& tekstlijst(eKwistelbestand soort) const; // raises for other kinds
    static QString weergavenaam(eKwistelbestand soort);     // in the language of this moment
    // The small window that shows the closing of a tree, made anew each time. The program puts one here.
    using Sluitvenster = std::function<std::unique_ptr<IVoortgang>(const QString& titel)>;
    static void zetSluitvenster(Sluitvenster maker);

    // ---- clsDatabaseVolgorde.cpp: the orders of the index files, below 0, 0 or above 0

    static int vergelijkGeboorteSleutel(const ClsGeboorteIndexRecord& a, const ClsGeboorteIndexRecord& b);
    static int vergelijkOverlijdenSleutel(const ClsOverlijdenIndexRecord& a, const ClsOverlijdenIndexRecord& b);
    static int vergelijkRelatieSleutel(const ClsRelatieIndexRecord& a, const ClsRelatieIndexRecord& b);
    static int vergelijkKoppelingrecords(const ClsKoppelingRecord& a, const ClsKoppelingRecord& b); // all five fields
    static int vergelijkKoppelingSleutel(const ClsKoppelingRecord& a, const ClsKoppelingRecord& b); // the first person
    static int vergelijkGroepSleutel(const ClsGroepIndexRecord& a, const ClsGroepIndexRecord& b);
    static int vergelijkConditieSleutel(const ClsConditieIndexRecord& a, const ClsConditieIndexRecord& b); // the group
    static int vergelijkCondities(const ClsConditieIndexRecord& a, const ClsConditieIndexRecord& b);       // as entered
    static int vergelijkMatchSleutel(const ClsMyHeritageMatchIndexRecord& a, const ClsMyHeritageMatchIndexRecord& b);
    static int vergelijkValueAddSleutel(const ClsMyHeritageValueAddIndexRecord& a,
                                        const ClsMyHeritageValueAddIndexRecord& b);
    static int vergelijkValueAddEigenaar(const ClsMyHeritageValueAddIndexRecord& a,
                                         const ClsMyHeritageValueAddIndexRecord& b); // person and service only

    // ---- clsDatabaseOpenen.cpp: from tree file to open tree

    // False: not opened, the user has been told why; delete the object.
    bool openStamboombestand(bool interactief = true);
    // 1 not recognised, 2 newer, 4 too old, 8 convertible; 0 the current version.
    static std::uint32_t controleerBestandsversie(const QString& pad);
    bool gebruikDeDeelbestandenInDeTijdelijkeMap(const QString& map);
    static bool bevatGewijzigdBestand(const QString& map, bool recursief);

    // ---- clsDatabaseLaden.cpp: from work folder to open tree

    bool openStamboom();
    // These raise when a record can't be read; the ones before it are in the list then.
    void vulMateriaallijst();
    void vulFeitenlijst();
    void vulPersonenlijst(IVoortgang* venster);
    bool controleerBestandsgroottes();
    void toonVoortgang();
    void stapVoortgang();
    void verbergVoortgang();

    // ---- clsDatabaseTerug.cpp: ways back

    // Throws away what is in memory and reads the tree again from its work folder. References, pointers and positions
    // from before are void. False when something could not be read; the user has been told.
    bool herlaad();
    // Before a long job that may be cancelled: keeps the tree as it is now. A crash in the middle of the job also
    // brings back this state. `vergeetStand` ends it when the job has succeeded, `herstelStand` when it has not.
    [[nodiscard]] bool onthoudStand();
    void vergeetStand();
    bool herstelStand();

    // ---- clsDatabaseSluiten.cpp: closing, and what has changed since the last save

    bool sluitStamboom(); // the destructor does it too
    // The program ends and nobody can be asked: changes that were not saved wait in the work folder for the next start.
    void laatWerkmapStaan() { eindeZonderVraag = isGewijzigd(); }
    void zetGewijzigd(bool waarde);
    bool isGewijzigd() const;
    bool isBestandGewijzigd() const;
    bool heeftStamboombestand() const; // false when somebody deleted it: the work folder holds all there is
    QString geefGewijzigdeOnderdelen() const;

    // ---- clsDatabaseBewaren.cpp

    [[nodiscard]] bool bewaar();
    [[nodiscard]] bool bewaarAls(const QString& doelpad); // the open tree stays the open tree
    [[nodiscard]] bool
    nieuweStamboom(const QString& materiaalmap = {}); // on a freshly built object; delete it afterwards
    bool schrijfHeader();                             // the tree record at the head of the tree file
    // Makes the work folder again when somebody deleted it or a part of it while the tree is open. False: it is still
    // not complete, because its disk is gone or full. Saving does this first.
    bool herstelWerkmap();
    bool isWerkmapVerwijderd() const; // quick; false when the whole folder of the tree has gone or got another name
    // Writes the properties of NsEigenschappen into the work folder, so that a crash doesn't lose a change of them.
    bool bewaarEigenschappen();

    // ---- clsDatabasePersonen.cpp: persons with their births and deaths

    std::uint32_t voegPersoonToe(const ClsPersoon& persoon); // the id it got, 0 when refused
    bool schrijfPersoon(const ClsPersoon& oud, const ClsPersoon& nieuw, bool stempel);
    void zetWijzigingsstempel(std::uint32_t eigenaarId, int eigenaarSoort, bool stempel);
    ClsPersoon geefPersoon(std::uint32_t id) const;         // an empty person with id 0 when there is none
    ClsPersoon* geefPersoonPointer(std::uint32_t id) const; // the list's own, unfiltered; void after the next change
    int positieInPersonenlijst(std::uint32_t id) const;
    void meldPersonenlijstGewijzigd(); // links changed; the order of the person list may rest on them
    void herlaadPersonen(const std::map<std::uint32_t, ClsPersoon>& zonder1,
                         const std::map<std::uint32_t, ClsPersoon>& zonder2);

    bool voegGeboorteToe(const ClsGeboorteRecord& geboorte);
    void leesGeboorte(const ClsPersoon& persoon, ClsGeboorteRecord& uit) const; // stays as it was when there is none
    bool schrijfGeboorte(const ClsGeboorteRecord& geboorte);
    bool voegOverlijdenToe(const ClsOverlijdenRecord& overlijden);
    void leesOverlijden(const ClsPersoon& persoon, ClsOverlijdenRecord& uit) const;
    bool schrijfOverlijden(const ClsOverlijdenRecord& overlijden);

    // ---- clsDatabaseVerwijderen.cpp: a person goes with everything that hangs from it

    bool verwijderPersoon(const ClsPersoon& persoon);
    // Without telling the windows and the family. Raises before anything has changed, or when all that could go has.
    void verwijderPersoonsgegevens(const ClsPersoon& persoon);
    // The first number from this one on that no link or record names. A disk that fails in the middle of a deletion
    // leaves some that do, and whoever got the number would get them too. The kind is that of itemsoorten.h.
    std::uint32_t vrijNummer(int soort, std::uint32_t nummer) const;

    // ---- clsDatabasePrivacy.cpp: what may leave the program

    // Judges a person by the rules of the privacy filter for the calling thread and stores the reason in it. Give it a
    // copy of the stored person: what geefPersoon hands out may be reduced already and would be judged by what is left.
    // With `reduceer` a refused person becomes what may be shown.
    bool magPubliceren(ClsPersoon& persoon, bool reduceer) const;
    // Judges the stored person with this id, for whoever hands out records that belong to it. False when there is none.
    bool magPersoonPubliceren(std::uint32_t id) const;
    bool privacyfilterRegels(ClsPersoon& persoon, bool reduceer) const;
    bool schermPersoonAf(ClsPersoon& persoon) const;
    int geboortejaar(const ClsPersoon& persoon) const; // 0 when not known
    int overlijdensjaar(const ClsPersoon& persoon) const;

    // ---- clsDatabaseRelaties.cpp

    bool voegRelatieToe(const ClsRelatieRecord& relatie, bool stempel);
    void leesRelatie(std::uint32_t relatieId, std::uint32_t persoon1, std::uint32_t persoon2, ClsRelatieRecord& uit,
                     bool filter) const;
    void leesRelatieRecord(ClsRelatieRecord& relatie) const; // by its relation id, filtered
    bool schrijfRelatie(const ClsRelatieRecord& relatie, bool stempel);
    void verwijderRelatie(std::uint32_t persoon1, std::uint32_t persoon2, std::uint32_t relatieId);
    std::uint32_t nieuwRelatieId(); // not in use by a relation or a link
    bool heeftKoppelingen(const ClsPersoon& persoon) const;
    bool herstelDubbeleRelatie(std::uint32_t positieA, std::uint32_t positieB);
    void meldVerwijderdRelatierecord(const ClsRelatieRecord& relatie) const;
    void verwijderRelatieOpPositie(std::uint32_t positie);

    // ---- clsDatabaseKoppelingen.cpp: links between persons

    bool voegKoppelingToe(const ClsKoppelingRecord& koppeling, bool meld = false);
    bool verwijderKoppeling(const ClsKoppelingRecord& koppeling, bool meld = false);
    bool wijzigKoppeling(ClsKoppelingRecord& koppeling, int waarde); // 99: the reliability, else the new kind
    bool wijzigBetrouwbaarheid(ClsKoppelingRecord& koppeling);
    bool wijzigKoppelingType(ClsKoppelingRecord& koppeling, int type);
    bool wijzigGezinVanKind(const ClsKoppelingRecord& kindkoppeling, std::uint32_t relatieId);
    bool vervangKoppeling(const ClsKoppelingRecord& oud, const ClsKoppelingRecord& nieuw); // the places in orders stay

    std::vector<ClsKoppelingRecord> koppelingenVan(std::uint32_t persoonId) const; // as stored, by the other's id
    ClsKoppelingRecord zoekKoppeling(std::uint32_t id1, std::uint32_t id2, int type) const;
    bool isBiologischKind(std::uint32_t ouderId, std::uint32_t kindId) const;
    std::uint32_t geefOuder(std::uint32_t persoonId, int soort, unsigned geslacht, std::uint32_t alleenId) const;
    std::uint32_t geefBiologischeVader(std::uint32_t persoonId) const;
    std::uint32_t geefBiologischeMoeder(std::uint32_t persoonId) const;
    std::uint32_t geefVaderVanSoort(std::uint32_t persoonId, int soort, std::uint32_t alleenId) const;
    std::uint32_t geefMoederVanSoort(std::uint32_t persoonId, int soort, std::uint32_t alleenId) const;
    int telOudersVanSoort(std::uint32_t persoonId, int soort) const;

    // `volgordeGebruiker`: in the order that the user gave, else in the general one.
    bool zoekGekoppeldePersonen(std::uint32_t persoonId, int type, bool volgordeGebruiker,
                                ClsPersoonKoppelingen& uit) const;
    bool zoekAlleGekoppeldePersonen(std::uint32_t persoonId, ClsPersoonKoppelingen& uit) const;
    void zoekKoppelingenVanSoort(std::uint32_t persoonId, int type, std::uint32_t relatieId,
                                 ClsPersoonKoppelingen& uit) const;
    void zoekKoppelingenVanSubsoort(std::uint32_t persoonId, int type, int subsoort, ClsPersoonKoppelingen& uit) const;
    void zoekOudersVanSoort(std::uint32_t persoonId, ClsPersoonKoppelingen& uit, int soort) const;
    void zoekBroersEnZusters(const ClsPersoonKoppelingen& ouders, ClsPersoonKoppelingen& uit,
                             bool volgordeGebruiker) const; // the person itself is among them
    void zoekGemeenschappelijkeKinderen(std::uint32_t a, std::uint32_t b, ClsPersoonKoppelingen& uit,
                                        bool volgordeGebruiker) const;
    void zoekGemeenschappelijkeKinderenPerOuder(std::uint32_t a, std::uint32_t b, ClsPersoonKoppelingen& uitA,
                                                ClsPersoonKoppelingen& uitB, bool volgordeGebruiker) const;

    // ---- clsDatabaseKoppelen.cpp: linking and unlinking with the rules of a family and their questions

    void koppelOuder(std::uint32_t ouderId, std::uint32_t andereOuderId, std::uint32_t kindId, int soort);
    void koppelKind(std::uint32_t ouderId, std::uint32_t andereOuderId, int partnerrij, std::uint32_t kindId,
                    int soort);
    void koppelOuderEnKind(std::uint32_t ouderId, std::uint32_t andereOuderId, int partnerrij, std::uint32_t kindId,
                           int soort, bool voegOuderToe);
    void koppelPartner(std::uint32_t huidigePersoonId, const ClsPersoonNieuw& nieuw);
    void vraagBiologischeOuderVanKinderen(std::uint32_t a, std::uint32_t b, const ClsKoppelingRecord& partnerkoppeling);
    void ontkoppelOuderEnKind(std::uint32_t ouderId, int rij, std::uint32_t kindId, const ClsPersoonKoppeling& ingang);
    // Corrects what a parent is to a child. False when a rule forbids it; the user has been told.
    bool wijzigOuderschap(const ClsKoppelingRecord& koppeling, int soort);
    void ontkoppelPartner(const ClsKoppelingRecord& koppeling); // with the relation, its data and its witnesses

    // ---- clsDatabaseFeiten.cpp

    std::uint32_t voegFeitToe(std::uint32_t eigenaarId, int eigenaarSoort, ClsFeitRecord& feit, bool stempel);
    // `soort` -1: every kind; `opRecord`: by kind and texts, else by date.
    void leesFeiten(std::uint32_t eigenaarId, int eigenaarSoort, std::vector<ClsFeitRecord>& uit, int soort,
                    bool opRecord) const;
    bool heeftFeiten(const ClsPersoon& persoon) const;
    bool schrijfFeit(const ClsFeitRecord& feit);
    void ontkoppelFeit(std::uint32_t eigenaarId, int eigenaarSoort, std::uint32_t feitId);

    // ---- clsDatabaseMateriaal.cpp: pictures and other media

    bool voegMateriaalToe(std::uint32_t eigenaarId, int eigenaarSoort, const ClsMateriaalRecord& materiaal,
                          ClsMateriaalJoinRecord& koppeling, bool stempel);
    void leesMateriaal(std::uint32_t eigenaarId, int eigenaarSoort, std::vector<ClsMateriaalHoofdvenster>& uit) const;
    int schrijfMateriaal(const ClsMateriaalRecord& materiaal); // 0 failed, 1 unchanged, 2 written
    void ontkoppelMateriaal(std::uint32_t eigenaarId, int eigenaarSoort, std::uint32_t materiaalId);
    void ruimMateriaalOp(std::uint32_t materiaalId); // after an unlink
    bool heeftMateriaal(const ClsPersoon& persoon) const;
    int telMateriaal(std::uint32_t eigenaarId, int eigenaarSoort) const; // pictures that may be published
    int telFotos(std::uint32_t persoonId) const;
    bool geefJpegFoto(std::uint32_t persoonId, ClsMateriaalHoofdvenster& uit) const;
    void leesMateriaalBijGebeurtenis(std::uint32_t eigenaarId, int eigenaarSoort, std::uint32_t code, std::uint32_t id,
                                     std::vector<ClsMateriaalHoofdvenster>& uit) const;
    int aantalMateriaal(std::uint32_t eigenaarId, int eigenaarSoort, std::uint32_t code, std::uint32_t id) const;

    // ---- clsDatabaseGroepen.cpp: groups and their members

    bool voegGroepToe(ClsGroepRecord& groep); // fills in its id
    ClsGroepRecord leesGroep(std::uint32_t id) const;
    bool bestaatGroep(std::uint32_t id) const;
    bool schrijfGroep(const ClsGroepRecord& groep);
    bool verwijderGroep(std::uint32_t id);
    ClsGroepRecord zoekGroepMetNaamId(std::uint32_t naamId) const;
    bool isGroepslid(std::uint32_t persoonId, std::uint32_t groepId) const;
    void leesGroepenVanPersoon(std::uint32_t persoonId, std::vector<ClsGroepRecord>& uit) const;
    void voegGroepkoppelingenToe(const std::vector<ClsGroepJoinRecord>& koppelingen);
    void verwijderGroepsleden(std::uint32_t groepId);

    // For a menu: name and id of the composed groups, by name. With a person only those it is in, or is not in.
    std::vector<std::pair<QString, std::uint32_t>> vulGroepenMenu(std::uint32_t persoonId, bool leden) const;

    // ---- clsDatabaseCondities.cpp: what defines a group

    bool voegConditieToe(ClsConditie& conditie); // fills in its record number
    bool voegPersoonConditieToe(std::uint32_t groepId, std::uint32_t persoonId,
                                const ClsConditiePersoon& samenstelling);
    void leesCondities(std::uint32_t groepId, std::vector<ClsConditie>& uit) const; // 0: of all groups
    bool verwijderCondities(std::uint32_t groepId);
    bool verwijderConditie(std::uint32_t groepId, std::uint32_t recordnummer);

    // ---- clsDatabaseNamen.cpp: names, ages and life dates

    QString naamVanPersoon(const ClsPersoon& persoon, bool achternaamEerst = false) const;
    QString voornaamVolgensWeergave(const ClsPersoon& persoon, int weergave) const;
    QString roepnaamOfVoornaam(const ClsPersoon& persoon) const;
    std::uint32_t geboortedatumOfDoopdatum(const ClsPersoon& persoon) const;
    std::uint32_t aantalKinderen(std::uint32_t persoonId) const;
    bool zoekGetuigenissen(std::uint32_t persoonId, ClsPersoonKoppelingen& uit) const; // events the person witnessed
    QString leeftijdTussenDatums(std::uint32_t van, std::uint32_t tot, bool nulAlsCijfer) const;
    QString leeftijdOpDatumTekst(const ClsPersoon& persoon, std::uint32_t datum, bool ongeveer,
                                 bool nulAlsCijfer) const;
    QString leeftijdTekst(const ClsPersoon& persoon, bool nulAlsCijfer) const;
    std::uint32_t laatsteLevensdatum(const ClsPersoon& persoon) const;

    // ---- clsDatabaseTeksten.cpp: what lists, menus and reports say of a person

    QString geefPersoonOmschrijving(const ClsPersoon& persoon, bool achternaamEerst, bool korteLeeftijd) const;
    QString geefVerwantschapswoord(const ClsPersoon& a, const ClsPersoon& b, int modus, const QString& midden,
                                   bool html, bool metWoord) const;
    bool hebbenGemeenschappelijkeOuder(const ClsPersoon& a, const ClsPersoon& b) const;
    QString generatiesTekst(const ClsPersoon& persoon, bool onbeperkt) const;
    bool nummerVoorouders(const ClsPersoon& persoon, int nummer);
    bool nummerNakomelingen(const ClsPersoon& persoon, int generatie);
    QString geefPersoonKleur(const ClsPersoon& persoon) const;
    bool heeftNotitie(const ClsPersoonRecord& persoon) const;
    std::uint32_t geefDatumGetuigdeGebeurtenis(const ClsPersoonRecord& hoofdpersoon, int type, int subsoort,
                                               std::uint32_t relatieId) const;
    bool magGetuigenisPubliceren(const ClsPersoonKoppeling& getuigenis) const;

    // ---- clsDatabaseGeneraties.cpp

    // Raise `aantal` by the length of the longest line of parents or children, at most `diepte`.
    void telGeneratiesVoorouders(std::uint32_t persoonId, std::uint32_t diepte, std::uint32_t& aantal) const;
    void telGeneratiesNakomelingen(std::uint32_t persoonId, std::uint32_t diepte, std::uint32_t& aantal) const;

    // ---- clsDatabaseTussenvoegsels.cpp: name particles

    // False when a text could not be stored; the user has been told.
    bool splitsTussenvoegsel(const QString& naam, std::uint32_t& achternaamId, std::uint32_t& tussenvoegselId);
    void converteerTussenvoegsels();

    // ---- clsDatabaseTekstlijsten.cpp: text ids in use, switches, counts for the developers

    // For every thread; see tekstvelden.h. Kind 16: the names of groups. Raises when a record can't be read.
    std::set<std::uint32_t> verzamelGebruikteTekstIds(int soort) const;
    void zetAutoAanvullen(bool aan);
    void dumpAantallen() const;
    void dumpKoppelingBestand() const;

    // ---- clsDatabaseOnline.cpp: requests for online matching

    bool voegOnlineVerzoekToe(std::uint32_t persoonId, int reden, int soort, bool forceer = false);
    void voegOnlineVerzoekToeMetFamilie(std::uint32_t persoonId, int reden, bool forceer = false);
    std::uint32_t positieInOnlineWachtrij(std::uint32_t persoonId) const; // from 1; 0 when absent

    // ---- clsDatabaseMatches.cpp: stored results of online matching

    ClsMyHeritageMatchRecord leesMatchRecord(std::uint32_t persoonId, int dienst) const;
    ClsMyHeritageMatchRecord zoekMatchRecord(const ClsMyHeritageMatchRecord& sleutel) const;
    std::vector<ClsMyHeritageValueAddRecord> leesValueAdds(const ClsMyHeritageMatchRecord& sleutel,
                                                           int matchType) const;
    bool voegMatchRecordToe(const ClsMyHeritageMatchRecord& record);
    bool schrijfMatchRecord(const ClsMyHeritageMatchRecord& record);
    bool voegValueAddToe(const ClsMyHeritageValueAddRecord& record);
    bool verwijderValueAdds(const ClsMyHeritageMatchRecord& sleutel);
    bool verwijderMatchRecord(const ClsMyHeritageMatchRecord& sleutel);
    void verwijderOnlineResultaten(); // of every person

private:
    struct Inhoud; // the record files and lists
    std::unique_ptr<Inhoud> inhoud;
    std::unique_ptr<ClsWerkmap> map; // holds the lock of the work folder
    struct Stand;                    // what onthoudStand keeps in memory
    std::unique_ptr<Stand> stand;

    std::optional<std::set<std::uint32_t>> idsVoorUitDeTijd; // see nieuwRelatieId

    bool overgenomen = false;      // the work folder was left behind, perhaps with unsaved changes
    bool herstelToegestaan = true; // a failing open may be tried once more
    bool eindeZonderVraag = false;
    quint64 schijf = 0; // on which the work folder was made

    bool meldBestandsversie() const;
    void meldNietGoedAfgesloten() const;
    bool zetWerkmapTerzijde();
    bool wijkVoorStamboombestand();
    void ruimWerkmapOp();
    bool genoegRuimte() const;
    bool pakUit();
    void leesHeader();
    void maakGuid();
    void bereidWerkmapVoor();
    QString leesIndexenEnLijsten();
    bool herstelOpenen(const QString& fout);
    void ruimHalveWijzigingenOp();
    void zetOnvolledig(bool waarde);
    bool bewaarEigenschappen(const QString& pad);
    bool magBewaren() const; // tells the user why not
    bool pakIn(const QString& doel, bool isEigenBestand, const QString& eigenschappen = {});
    QString doelpad() const; // where the tree is saved
    void meldPersoonGewijzigd(std::uint32_t id) const;
    void meldRelatieGewijzigd(std::uint32_t persoon1, std::uint32_t persoon2, bool stempel);
    void meldKoppelingGewijzigd(bool meld);
    void verwijderFeitenVan(std::uint32_t persoonId);
    void verwijderMateriaalVan(std::uint32_t persoonId);
    void verwijderUitGroepen(std::uint32_t persoonId);
    void verwijderKoppelingenVan(std::uint32_t persoonId);
    void meldEigenaarGewijzigd(std::uint32_t eigenaarId, int eigenaarSoort, bool stempel);

    friend class Bulkwijziging;
    int bulkdiepte = 0;                              // how many of them live
    std::vector<ClsGroepRecord> alleGroepen() const; // by id

public:
    // ---- what the tree consists of; include the header of a file's class to use it

    ClsDatabaseHeader& header;                             // the record at the head of the tree file
    std::map<eKwistelbestand, ClsBestandbasis*> bestanden; // all 48, by kind

    ClsBestandMetDatarecords<ClsPersoonRecord>& personen;
    ClsBestandMetDatarecords<ClsGeboorteRecord>& geboorten;
    ClsBestandMetDatarecords<ClsOverlijdenRecord>& overlijdens;
    ClsBestandMetDatarecords<ClsRelatieRecord>& relaties;
    ClsBestandMetDatarecords<ClsFeitRecord>& feiten;
    ClsBestandMetDatarecords<ClsMateriaalRecord>& materiaal;
    ClsBestandMetDatarecords<ClsGroepRecord>& groepen;
    ClsBestandMetDatarecords<ClsConditie>& condities;
    ClsBestandMetDatarecords<ClsMyHeritageMatchRecord>& matches;
    ClsBestandMetDatarecords<ClsMyHeritageValueAddRecord>& valueAdds;

    ClsBestandMetIndexrecords<ClsKoppelingRecord>& koppelingen; // the links between persons live here only
    ClsBestandMetIndexrecords<ClsGeboorteIndexRecord>& geboorteIndex;
    ClsBestandMetIndexrecords<ClsOverlijdenIndexRecord>& overlijdenIndex;
    ClsBestandMetIndexrecords<ClsRelatieIndexRecord>& relatieIndex;
    ClsBestandMetIndexrecords<ClsGroepIndexRecord>& groepIndex;
    ClsBestandMetIndexrecords<ClsConditieIndexRecord>& conditieIndex;
    ClsBestandMetIndexrecords<ClsMyHeritageMatchIndexRecord>& matchIndex;
    ClsBestandMetIndexrecords<ClsMyHeritageValueAddIndexRecord>& valueAddIndex;

    ClsBestandMetJoinrecords<ClsFeitJoinRecord>& feitkoppelingen;
    ClsBestandMetJoinrecords<ClsGroepJoinRecord>& groepkoppelingen;
    ClsBestandMetJoinrecords<ClsMateriaalJoinRecord>& materiaalkoppelingen;

    ClsTekstlijst& aantekeningen;
    ClsTekstlijst& achternamen;
    ClsTekstlijst& beroepen;
    ClsTekstlijst& bronnen;
    ClsTekstlijst& categorieen;
    ClsTekstlijst& codes;
    ClsTekstlijst& functies;
    ClsTekstlijst& groepsnamen;
    ClsTekstlijst& heerlijkheden;
    ClsTekstlijst& landen;
    ClsTekstlijst& materiaalteksten; // paths and descriptions
    ClsTekstlijst& matchUrls;
    ClsTekstlijst& notities;
    ClsTekstlijst& onderscheidingen;
    ClsTekstlijst& oorzakenOverlijden;
    ClsTekstlijst& opleidingen;
    ClsTekstlijst& plaatsen;
    ClsTekstlijst& predikaten;
    ClsTekstlijst& redenenScheiding;
    ClsTekstlijst& religies;
    ClsTekstlijst& straten;
    ClsTekstlijst& titels;
    ClsTekstlijst& tussenvoegsels;
    ClsTekstlijst& uitzoekteksten;
    ClsTekstlijst& vermeldingen;
    ClsTekstlijst& voornamen;
    ClsBestandMetAantekeningNoderecords& aantekeningNodes;

    // All live records in memory, by id and in the order of their comparers. The lists own them.
    ClsPersonenLijst& personenlijst;
    ClsRecordlijst<ClsFeitRecord, ClsFeitVergelijkRecord>& feitenlijst;
    ClsRecordlijst<ClsMateriaalRecord, ClsMateriaalVergelijkRecords>& materiaallijst;
    ClsDataHistorieLijst& historie;

    // ---- paths, fixed from construction

    QString stamboommap; // of the tree file, with its closing "/"
    QString naam;        // of the tree: the file name without its extension
    QString extensie;    // with its dot
    QString werkmap;     // where the tree file is unpacked while it is open
    QString basispad;    // work folder, "/" and name: how the path of every record file begins
    QString stamboompad; // the tree file as it was named

    // ---- state

    int modus; // of the record files; see zetBestandsmodus
    bool geopend = false;
    bool bewaard = false;   // a save was tried since the tree was opened
    bool gewijzigd = false; // something changed that lives in no record file
    // Something could not be read when the tree was opened. Nothing may be changed or saved then: what is missing in
    // memory would be missing in the file. The read-only switch is on for as long as this is so.
    bool onvolledig = false;
    std::uint32_t controleVlaggen = 0; // what controleerBestandsversie said of the tree file
    bool onlineActief = false;         // online requests may be queued
    bool personenlijstvensterActief = false;
    IOnlineWachtrij* onlineWachtrij = nullptr; // not owned; null while there is no online matching
    IVoortgang* voortgangsbalk;                // may be null
};

// The open tree; null while there is none.
extern ClsDatabase* Database;

// Stops and joins every worker thread that reads the tree, then closes and deletes it. Asks nothing and saves nothing.
void sluitOpenStamboom();
