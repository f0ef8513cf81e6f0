#pragma once
#include "database/clsDatabase.h"
#include "database/records/clsFeitRecord.h"
#include "database/records/clsMateriaalRecord.h"
#include "gedcom/clsGedcomRegelschrijver.h"
#include <span>
#include <unordered_map>
#include <unordered_set>

// A child in a family, with how sure its links to the two parents are.
struct ClsKind {
    std::uint32_t id = 0;
    std::uint32_t betrouwbaarheidMan = 0, betrouwbaarheidVrouw = 0;
};

// A family as the written persons have told it. "Man" and "vrouw" are the places HUSB and WIFE, whoever stands in them.
struct ClsGezin {
    bool heeftOuder(std::uint32_t id) const { return man == id || vrouw == id; }
    // In the place of the person's sex, or else in the other one. False when both are taken.
    bool plaatsOuder(const ClsPersoonRecord& persoon);

    std::uint32_t man = 0, vrouw = 0;
    std::uint32_t betrouwbaarheid = 0; // of the link between the two
    bool inEigenVolgorde = false;      // the children stand as the user ordered them
    std::vector<ClsKind> kinderen;
};
using ClsGezinnen = std::unordered_map<std::uint32_t, ClsGezin>; // by relation id

// Writes persons of a tree, with their families, sources and notes, as GEDCOM to a stream. [PreferencesGedcom] tells
// what is written, the privacy status of the calling thread who. Made for one export; GedcomExport handles the file.
//
// Persons come first and collect what they point at. No line points at a person or family that is not written.
class ClsGedcomSchrijver
{
public:
    ClsGedcomSchrijver(const ClsDatabase& boom, Stroom& stroom);

    std::function<void(int maximum, int positie)> opVoortgang; // also the moment to let a window work

    // Answers what the file says of a stored media path. Without it that is the path itself.
    std::function<QString(const QString& opgeslagen)> opMateriaal;

    // The whole file, with the persons in this order. Raises when the stream refuses.
    void schrijf(const std::vector<std::uint32_t>& persoonIds);

    int aantalPersonen() const { return int(geschrevenPersonen.size()); }
    int aantalFamilies() const { return geschrevenFamilies; }
    int aantalVerminkt() const { return uit.aantalVerminkt; }

private:
    enum Tijdformaat { metMinuten = 1, metSeconden = 2 }; // of ClsTijd

    struct Gegevens { // of one person, as the calling thread may see them
        ClsPersoonRecord persoon;
        ClsGeboorteRecord geboorte;
        ClsOverlijdenRecord overlijden;
        std::vector<ClsFeitRecord> feiten;
        std::vector<ClsKoppelingRecord> koppelingen;
    };

    // ---- clsGedcomSchrijver.cpp: the file, its closing records, and lines that all records have

    std::vector<Gegevens> leesPersonen(const std::vector<std::uint32_t>& ids);
    void schrijfHead();
    void schrijfBronnen();
    void schrijfNotities();
    void schrijfSubm();
    void schrijfTrlr();
    void stap();

    QString tekst(const ClsTekstlijst& lijst, std::uint32_t id) const; // as it may leave the program
    QString zichtbaar(const QString& text) const;
    bool isGegeven(std::uint32_t datum, std::uint32_t plaats, std::uint32_t bron) const;
    void schrijfDatum(int niveau, std::uint32_t datum, QStringView voorzetsel = {});
    void schrijfPeriode(int niveau, std::uint32_t begin, std::uint32_t einde);
    void schrijfTijd(int niveau, QStringView tag, std::uint32_t tijd, Tijdformaat formaat);
    // The text that a stored text is sorted as.
    void schrijfAlsRegel(int niveau, QStringView tag, const ClsTekstlijst& lijst, std::uint32_t id);
    // A stored text with its sort-as line below it; nothing when it is empty.
    void schrijfVeld(int niveau, QStringView tag, QStringView alsTag, const ClsTekstlijst& lijst, std::uint32_t id);
    void schrijfPlaats(std::uint32_t id);
    void schrijfBron(std::uint32_t id);
    void schrijfNotitie(std::uint32_t id, int niveau = 2);
    void schrijfDatumPlaatsEnBron(std::uint32_t datum, std::uint32_t plaats, std::uint32_t bron);

    // ---- clsGedcomSchrijverPersonen.cpp

    void schrijfIndi(const Gegevens& gegevens);
    void schrijfNamen(const ClsPersoonRecord& persoon);
    void schrijfGeboorte(const ClsPersoonRecord& persoon, const ClsGeboorteRecord& geboorte);
    void schrijfOverlijden(const ClsPersoonRecord& persoon, const ClsOverlijdenRecord& overlijden);
    void schrijfDeat(const ClsPersoonRecord& persoon, const ClsOverlijdenRecord& overlijden, std::uint32_t notitie);
    void schrijfAangifte(QStringView soort, std::uint32_t datum, std::uint32_t bron, std::uint32_t persoonId,
                         eFotogebeurtenis gebeurtenis);
    void schrijfMarkeringen(const ClsPersoonRecord& persoon);
    void schrijfPrivacy(const ClsPersoonRecord& persoon);
    std::uint32_t partnerMetEenRelatie(const ClsKoppelingRecord& getuigenis) const;
    void schrijfGetuigenissen(std::uint32_t persoonId);
    void schrijfAanmaak(const ClsPersoonRecord& persoon);

    // ---- clsGedcomSchrijverFeiten.cpp: facts and media

    void schrijfFeiten(std::uint32_t persoonId, const std::vector<ClsFeitRecord>& feiten);
    bool schrijfFeitkop(const ClsFeitRecord& feit); // false: facts of its kind are not written
    void schrijfAdres(const ClsFeitRecord& feit);
    void kiesMateriaal(std::uint32_t persoonId);
    std::span<const ClsMateriaalHoofdvenster> gekozenMateriaal(std::uint32_t persoonId) const;
    void schrijfObje(const ClsMateriaalHoofdvenster& materiaal);
    void schrijfPad(int niveau, const QString& opgeslagen);
    void schrijfGebeurtenisMedia(std::uint32_t persoonId, eFotogebeurtenis gebeurtenis, std::uint32_t itemId,
                                 bool metPartner = false);

    // ---- clsGedcomSchrijverGezinnen.cpp

    bool teltVolgorde(const std::vector<ClsKoppelingRecord>& koppelingen, bool volgordeGebruiker) const;
    std::vector<ClsKoppelingRecord> verwanten(std::vector<ClsKoppelingRecord> koppelingen, int type,
                                              bool volgordeGebruiker) const;
    void schrijfGezinsverwijzingen(const ClsPersoonRecord& persoon, const std::vector<ClsKoppelingRecord>& koppelingen);
    void verzamelKinderen(const ClsPersoonRecord& persoon, const std::vector<ClsKoppelingRecord>& kinderen);
    void schrijfFamc(const std::vector<ClsKoppelingRecord>& ouders);
    void schrijfGezinnen();
    bool schrijfFam(std::uint32_t relatieId, const ClsGezin& gezin);
    void schrijfRelatie(const ClsRelatieRecord& relatie, const ClsGezin& gezin);
    void schrijfScheiding(const ClsRelatieRecord& relatie);
    std::uint32_t gezinVan(const ClsKoppelingRecord& koppeling) const;
    bool heeftOndertrouw(const ClsRelatieRecord& relatie) const;
    bool heeftBurgerlijkHuwelijk(const ClsRelatieRecord& relatie) const;
    bool heeftKerkelijkHuwelijk(const ClsRelatieRecord& relatie) const;
    bool heeftScheiding(const ClsRelatieRecord& relatie) const;
    eFotogebeurtenis notitieGebeurtenis(const ClsRelatieRecord& relatie) const;

    const ClsDatabase& boom;
    ClsGedcomRegelschrijver uit;
    const bool eigenTags, als551;
    const int markeringen; // eMarkeringen: what becomes of text between "[*" and "*]"

    std::unordered_set<std::uint32_t> geschrevenPersonen; // known before the first one is written
    std::unordered_map<std::uint32_t, std::vector<ClsMateriaalHoofdvenster>> materiaalVanPersoon;
    ClsGezinnen gezinnen;
    std::set<std::uint32_t> bronnen, notities; // text ids
    int geschrevenFamilies = 0, stappen = 0, gedaan = 0;
};
