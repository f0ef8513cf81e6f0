#pragma once
#include "database/records/recordvelden.h"

enum eGeslacht : unsigned { gsVrouw = 0, gsMan = 1, gsOnbekend = 2 };
enum eBegrafenistype : unsigned { btGecremeerd = 0, btBegraven = 1, btWetenschap = 2, btVermist = 3, btOnbekend = 4 };
// How a person came into the tree. One "without stamp" gets no date of creation either.
enum eAanmaaksoort : unsigned { amOnbekend = 0, amIngevoerd = 1, amImport = 2, amZonderStempel = 3 };

// A person as the file "_sp" stores it. Dates and times are packed values, names, places and notes numbers of texts in
// the tree's text lists; 0 means "not given" for all of them. Every field has a getter and a setter.
class ClsPersoonRecord
{
public:
    // In place of a surname: the text that the settings show for a person who may not be published. Never stored.
    static constexpr std::uint32_t privacylabel = 0xFFFFFFFF;

    std::uint32_t idGet() const { return id; } // "Intern#", unique in the tree; 0: no person
    void idSet(std::uint32_t waarde) { id = waarde; }
    std::uint32_t aanmaakdatumGet() const { return aanmaakdatum; }
    void aanmaakdatumSet(std::uint32_t waarde) { aanmaakdatum = waarde; }
    std::uint32_t aanmaaktijdGet() const { return aanmaaktijd; }
    void aanmaaktijdSet(std::uint32_t waarde) { aanmaaktijd = waarde; }
    std::uint32_t wijzigingsdatumGet() const { return wijzigingsdatum; }
    void wijzigingsdatumSet(std::uint32_t waarde) { wijzigingsdatum = waarde; }
    std::uint32_t wijzigingstijdGet() const { return wijzigingstijd; }
    void wijzigingstijdSet(std::uint32_t waarde) { wijzigingstijd = waarde; }
    unsigned aanmaaksoortGet() const { return aanmaaksoort; }
    void aanmaaksoortSet(unsigned waarde) { aanmaaksoort = static_cast<std::uint8_t>(waarde); }
    unsigned begrafenistypeGet() const { return begrafenistype; }
    void begrafenistypeSet(unsigned waarde) { begrafenistype = static_cast<std::uint8_t>(waarde); }
    std::uint32_t geboortedatumGet() const { return geboortedatum; }
    void geboortedatumSet(std::uint32_t waarde) { geboortedatum = waarde; }
    std::uint32_t overlijdensdatumGet() const { return overlijdensdatum; }
    void overlijdensdatumSet(std::uint32_t waarde) { overlijdensdatum = waarde; }
    unsigned geslachtGet() const { return geslacht; } // an eGeslacht
    void geslachtSet(unsigned waarde) { geslacht = static_cast<std::uint8_t>(waarde); }
    std::uint32_t geefRecordnummer() const { return recordnummer; } // position in the person data file
    void recordnummerSet(std::uint32_t waarde) { recordnummer = waarde; }
    std::uint32_t geefOnlineMatchstatus() const { return onlineMatchstatus; } // number of online matches
    void onlineMatchstatusSet(std::uint32_t waarde) { onlineMatchstatus = waarde; }
    std::uint32_t kleurGet() const { return kleur; } // 0x00BBGGRR, used when gebruikKleur is set
    void kleurSet(std::uint32_t waarde) { kleur = waarde; }
    std::uint32_t doopdatumGet() const { return doopdatum; }
    void doopdatumSet(std::uint32_t waarde) { doopdatum = waarde; }
    std::uint32_t begrafenisdatumGet() const { return begrafenisdatum; }
    void begrafenisdatumSet(std::uint32_t waarde) { begrafenisdatum = waarde; }
    unsigned aantalOnlineAanvullingenGet() const { return aantalOnlineAanvullingen; }
    void aantalOnlineAanvullingenSet(unsigned waarde) { aantalOnlineAanvullingen = static_cast<std::uint8_t>(waarde); }
    std::uint32_t geboortetijdGet() const { return geboortetijd; } // a copy of the time in the birth record
    void geboortetijdSet(std::uint32_t waarde) { geboortetijd = waarde; }
    std::uint32_t geefCodeId() const { return code; } // text in "Code"
    void codeSet(std::uint32_t waarde) { code = waarde; }
    std::uint32_t achternaamGet() const { return achternaam; } // "Achternaam", or the privacy label
    void achternaamSet(std::uint32_t waarde) { achternaam = waarde; }
    std::uint32_t geefTussenvoegselId() const { return tussenvoegsel; } // "Tussenvoegsel"
    void tussenvoegselSet(std::uint32_t waarde) { tussenvoegsel = waarde; }
    std::uint32_t voornaamGet() const { return voornaam; } // "Voornaam"
    void voornaamSet(std::uint32_t waarde) { voornaam = waarde; }
    std::uint32_t roepnaamGet() const { return roepnaam; } // "Voornaam"
    void roepnaamSet(std::uint32_t waarde) { roepnaam = waarde; }
    std::uint32_t geboorteplaatsGet() const { return geboorteplaats; } // "Plaats", as the next three
    void geboorteplaatsSet(std::uint32_t waarde) { geboorteplaats = waarde; }
    std::uint32_t doopplaatsGet() const { return doopplaats; }
    void doopplaatsSet(std::uint32_t waarde) { doopplaats = waarde; }
    std::uint32_t overlijdensplaatsGet() const { return overlijdensplaats; }
    void overlijdensplaatsSet(std::uint32_t waarde) { overlijdensplaats = waarde; }
    std::uint32_t begrafenisplaatsGet() const { return begrafenisplaats; }
    void begrafenisplaatsSet(std::uint32_t waarde) { begrafenisplaats = waarde; }
    std::uint32_t geefUitzoekenId1() const { return uitzoekenCategorie1; } // "Uitzoeken", as the next two
    void uitzoekenVariabele1CategorieSet(std::uint32_t waarde) { uitzoekenCategorie1 = waarde; }
    std::uint32_t geefUitzoekenId2() const { return uitzoekenCategorie2; }
    void uitzoekenVariabele2CategorieSet(std::uint32_t waarde) { uitzoekenCategorie2 = waarde; }
    std::uint32_t geefUitzoekenId3() const { return uitzoekenCategorie3; }
    void uitzoekenVariabele3CategorieSet(std::uint32_t waarde) { uitzoekenCategorie3 = waarde; }
    std::uint32_t geefNotitieId1() const { return notitie; } // "Notitie", as the next three
    void notitieSet(std::uint32_t waarde) { notitie = waarde; }
    std::uint32_t geefNotitieId2() const { return geboortenotitie; }
    void geboortenotitieSet(std::uint32_t waarde) { geboortenotitie = waarde; }
    std::uint32_t geefNotitieId3() const { return overlijdensnotitie; }
    void overlijdensnotitieSet(std::uint32_t waarde) { overlijdensnotitie = waarde; }
    std::uint32_t geefNotitieId4() const { return toestemmingsnotitie; }
    void toestemmingsnotitieSet(std::uint32_t waarde) { toestemmingsnotitie = waarde; }

    // Flags: getters answer 0 or 1, setters take the lowest bit.
    unsigned vetGet() const { return vlaggenA.lees(0); }
    void vetSet(unsigned waarde) { vlaggenA.zet(0, waarde); }
    unsigned cursiefGet() const { return vlaggenA.lees(1); }
    void cursiefSet(unsigned waarde) { vlaggenA.zet(1, waarde); }
    unsigned onderstreeptGet() const { return vlaggenA.lees(2); }
    void onderstreeptSet(unsigned waarde) { vlaggenA.zet(2, waarde); }
    unsigned uitzoekenGeboorteGet() const { return vlaggenA.lees(4); }
    void uitzoekenGeboorteSet(unsigned waarde) { vlaggenA.zet(4, waarde); }
    unsigned uitzoekenRelatieGet() const { return vlaggenA.lees(5); }
    void uitzoekenRelatieSet(unsigned waarde) { vlaggenA.zet(5, waarde); }
    unsigned uitzoekenKinderenGet() const { return vlaggenA.lees(6); }
    void uitzoekenKinderenSet(unsigned waarde) { vlaggenA.zet(6, waarde); }
    unsigned uitzoekenOverlijdenGet() const { return vlaggenA.lees(7); }
    void uitzoekenOverlijdenSet(unsigned waarde) { vlaggenA.zet(7, waarde); }
    unsigned uitzoekenVariabele1Get() const { return vlaggenB.lees(0); }
    void uitzoekenVariabele1Set(unsigned waarde) { vlaggenB.zet(0, waarde); }
    unsigned uitzoekenVariabele2Get() const { return vlaggenB.lees(1); }
    void uitzoekenVariabele2Set(unsigned waarde) { vlaggenB.zet(1, waarde); }
    unsigned uitzoekenVariabele3Get() const { return vlaggenB.lees(2); }
    void uitzoekenVariabele3Set(unsigned waarde) { vlaggenB.zet(2, waarde); }
    bool heeftUitzoekmerk() const
    {
        return uitzoekenGeboorteGet() || uitzoekenRelatieGet() || uitzoekenKinderenGet() || uitzoekenOverlijdenGet() ||
               uitzoekenVariabele1Get() || uitzoekenVariabele2Get() || uitzoekenVariabele3Get();
    }
    unsigned overledenGet() const { return vlaggenB.lees(3); } // known to be dead, also without a date
    void overledenSet(unsigned waarde) { vlaggenB.zet(3, waarde); }
    unsigned uitsluitenVanPublicatieGet() const { return vlaggenB.lees(4); } // "Niet publiceren"
    void uitsluitenVanPublicatieSet(unsigned waarde) { vlaggenB.zet(4, waarde); }
    unsigned levenloosGeborenGet() const { return vlaggenB.lees(6); }
    void levenloosGeborenSet(unsigned waarde) { vlaggenB.zet(6, waarde); }
    unsigned kinderloosGet() const { return vlaggenB.lees(7); }
    void kinderloosSet(unsigned waarde) { vlaggenB.zet(7, waarde); }
    unsigned geenPartnerGet() const { return vlaggenC.lees(0); }
    void geenPartnerSet(unsigned waarde) { vlaggenC.zet(0, waarde); }
    unsigned partnersGesorteerdGet() const { return vlaggenC.lees(1); } // partners in the order of the user
    void partnersGesorteerdSet(unsigned waarde) { vlaggenC.zet(1, waarde); }
    unsigned kinderenGesorteerdGet() const { return vlaggenC.lees(2); }
    void kinderenGesorteerdSet(unsigned waarde) { vlaggenC.zet(2, waarde); }
    unsigned nietControlerenGet() const { return vlaggenC.lees(5); }
    void nietControlerenSet(unsigned waarde) { vlaggenC.zet(5, waarde); }
    unsigned toestemmingTotPublicatieGet() const { return vlaggenC.lees(7); }
    void toestemmingTotPublicatieSet(unsigned waarde) { vlaggenC.zet(7, waarde); }
    unsigned gebruikKleurGet() const { return vlaggenD.lees(0); }
    void gebruikKleurSet(unsigned waarde) { vlaggenD.zet(0, waarde); }
    unsigned onlineGezochtGet() const { return vlaggenD.lees(1); }
    void onlineGezochtSet(unsigned waarde) { vlaggenD.zet(1, waarde); }
    unsigned heeftOnlineFout() const { return vlaggenD.lees(2); }
    void onlineFoutSet(unsigned waarde) { vlaggenD.zet(2, waarde); }
    unsigned onlineVlagGet() const { return vlaggenD.lees(3); }
    void onlineVlagSet(unsigned waarde) { vlaggenD.zet(3, waarde); }

    // Trees of before may hold the dates of hidden persons here. Whoever reads a record from a file drops them.
    void wisVerouderd() { reserve60 = reserve64 = 0; }

    // Every field and flag, the reserved ones too; decides whether a change has to be written.
    bool operator==(const ClsPersoonRecord&) const = default;

private:
    std::uint32_t id = 0;
    std::uint32_t aanmaakdatum = 0;
    std::uint32_t aanmaaktijd = 0;
    std::uint32_t wijzigingsdatum = 0;
    std::uint32_t wijzigingstijd = 0;
    std::uint8_t aanmaaksoort = 0;
    std::uint8_t begrafenistype = btBegraven;
    Opvulling<2> opvulling22;
    std::uint32_t geboortedatum = 0;
    std::uint32_t overlijdensdatum = 0;
    std::uint8_t geslacht = gsOnbekend;
    Vlagbyte<0xF7> vlaggenA;
    Vlagbyte<> vlaggenB;
    Vlagbyte<> vlaggenC;
    Vlagbyte<> vlaggenD;
    Opvulling<3> opvulling37;
    std::uint32_t recordnummer = 0;
    std::uint32_t onlineMatchstatus = 0;
    std::uint32_t kleur = 0;
    std::uint32_t doopdatum = 0;
    std::uint32_t begrafenisdatum = 0;
    std::uint32_t reserve60 = 0;
    std::uint32_t reserve64 = 0;
    std::uint8_t aantalOnlineAanvullingen = 0;
    Opvulling<3> opvulling69;
    std::uint32_t geboortetijd = 0;
    std::uint32_t code = 0;
    std::uint32_t achternaam = 0;
    std::uint32_t tussenvoegsel = 0;
    std::uint32_t voornaam = 0;
    std::uint32_t roepnaam = 0;
    std::uint32_t reserve96 = 0;
    std::uint32_t geboorteplaats = 0;
    std::uint32_t doopplaats = 0;
    std::uint32_t overlijdensplaats = 0;
    std::uint32_t begrafenisplaats = 0;
    std::uint32_t uitzoekenCategorie1 = 0;
    std::uint32_t uitzoekenCategorie2 = 0;
    std::uint32_t uitzoekenCategorie3 = 0;
    std::uint32_t notitie = 0;
    std::uint32_t geboortenotitie = 0;
    std::uint32_t overlijdensnotitie = 0;
    std::uint32_t toestemmingsnotitie = 0;

    static constexpr void controleerIndeling()
    {
        static_assert(offsetof(ClsPersoonRecord, id) == 0);
        static_assert(offsetof(ClsPersoonRecord, geboortedatum) == 24);
        static_assert(offsetof(ClsPersoonRecord, vlaggenA) == 33);
        static_assert(offsetof(ClsPersoonRecord, recordnummer) == 40);
        static_assert(offsetof(ClsPersoonRecord, doopdatum) == 52);
        static_assert(offsetof(ClsPersoonRecord, reserve60) == 60);
        static_assert(offsetof(ClsPersoonRecord, geboortetijd) == 72);
        static_assert(offsetof(ClsPersoonRecord, code) == 76);
        static_assert(offsetof(ClsPersoonRecord, reserve96) == 96);
        static_assert(offsetof(ClsPersoonRecord, geboorteplaats) == 100);
        static_assert(offsetof(ClsPersoonRecord, toestemmingsnotitie) == 140);
    }
};
static_assert(sizeof(ClsPersoonRecord) == 144);

// What a birth has beside the fields in the person record ("_sr"); at most one for each person.
struct ClsGeboorteRecord {
    explicit ClsGeboorteRecord(std::uint32_t persoonId = 0) : persoonId(persoonId) {}

    std::uint32_t persoonId;
    std::uint32_t aangiftedatum = 0;
    std::uint32_t reserve8 = 0;
    std::uint32_t gewicht = 0; // grams
    std::uint32_t lengte = 0;  // centimetres
    std::uint32_t tijd = 0;    // the person record keeps a copy
    std::uint32_t reserve24 = 0;
    std::uint32_t bronAangifte = 0; // "Bron", as the next two
    std::uint32_t bronGeboorte = 0;
    std::uint32_t bronDoop = 0;

    bool operator==(const ClsGeboorteRecord&) const = default;
};
static_assert(sizeof(ClsGeboorteRecord) == 40 && offsetof(ClsGeboorteRecord, tijd) == 20);

// The same for a death ("_so").
struct ClsOverlijdenRecord {
    explicit ClsOverlijdenRecord(std::uint32_t persoonId = 0) : persoonId(persoonId) {}

    std::uint32_t persoonId;
    std::uint32_t tijd = 0;
    std::uint32_t reserve8 = 0;
    std::uint32_t aangiftedatum = 0;
    std::uint8_t reserve16 = 1;
    Opvulling<3> opvulling17;
    std::uint32_t oorzaak = 0;        // "Oorzaak overlijden"
    std::uint32_t bronOverlijden = 0; // "Bron", as the other two
    std::uint32_t reserve28 = 0;
    std::uint32_t bronBegrafenis = 0;
    std::uint32_t bronAangifte = 0;

    bool operator==(const ClsOverlijdenRecord&) const = default;
};
static_assert(sizeof(ClsOverlijdenRecord) == 40 && offsetof(ClsOverlijdenRecord, oorzaak) == 20);

// Entries of the birth and death indexes ("_xpi", "_xoi"), in order of person.
struct ClsGeboorteIndexRecord {
    std::uint32_t persoonId = 0;
    std::uint32_t recordnummer = 0;
    bool operator==(const ClsGeboorteIndexRecord&) const = default;
};
struct ClsOverlijdenIndexRecord {
    std::uint32_t persoonId = 0;
    std::uint32_t recordnummer = 0;
    bool operator==(const ClsOverlijdenIndexRecord&) const = default;
};
static_assert(sizeof(ClsGeboorteIndexRecord) == 8 && sizeof(ClsOverlijdenIndexRecord) == 8);
