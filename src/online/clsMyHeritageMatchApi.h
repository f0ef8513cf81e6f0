#pragma once
#include "online/antwoordlezer.h"
#include <set>

class ClsDatabase;
class ClsPersoon;
struct ClsFeitRecord;
struct ClsRelatieRecord;

struct ClsMyHeritageMatchApiNamesRecord {
    QString voornaam, roepnaam;
    QString achternaam, achternaamVader, achternamenEchtgenoten;

    bool heeftVoornaam() const { return !voornaam.isEmpty() || !roepnaam.isEmpty(); }
    bool heeftAchternaam() const;
    QString json() const; // every pair with a comma behind it
};

struct ClsMyHeritageMatchApiEventRecord {
    QString type;
    std::uint32_t datum = 0, plaats = 0;
    QString kop = {};
    std::uint32_t einddatum = 0; // only decides whether a date is written
};

// Turns a person of a tree into a match request, and an answer into stored results. Make one for each request, on the
// main thread. Whoever the online privacy filter hides is left out altogether: as a relative, as an id and as a name.
class ClsMyHeritageMatchApi
{
public:
    explicit ClsMyHeritageMatchApi(ClsDatabase& boom) : boom(boom) {}

    // ---- clsMyHeritageMatchApiVerzoek.cpp

    bool magVersturen(std::uint32_t persoonId) const; // false too for a person who is not there
    // For a person who may be sent and has a surname. It leaves the calling thread's privacy filter off.
    QString verzoekJson(std::uint32_t persoonId);
    static QString instellingenXml();
    QString stamboomGuid() const;

    // ---- clsMyHeritageMatchApiNamen.cpp

    ClsMyHeritageMatchApiNamesRecord vulNamen(const ClsPersoon& persoon);
    static QString datumTekst(std::uint32_t datum);

    // ---- clsMyHeritageMatchApiResultaat.cpp

    static void verwerkToken(const Antwoordlezer::Resultaat& antwoord, ClsMyHeritageAccessToken& token);
    void verwerkResultaat(Antwoordlezer::Resultaat antwoord, std::uint32_t persoonId, int reden);
    static void meldVerwijderd();

private:
    using Gebeurtenissen = std::vector<ClsMyHeritageMatchApiEventRecord>;
    bool noem(std::uint32_t persoonId); // whether the person may stand in the request, which is then remembered
    QString persoonJson(const QString& rol, const ClsPersoon& persoon, const ClsRelatieRecord* relatie);
    QString oudersJson(std::uint32_t persoonId);
    QString fotosJson(std::uint32_t persoonId) const;
    QStringList familieJson(const ClsPersoon& persoon);
    QString persoonIdTekst(std::uint32_t persoonId) const;
    QString volledigeAchternaam(const ClsPersoon& persoon) const;
    Gebeurtenissen gebeurtenissenVan(const ClsPersoon& persoon, bool metFeiten) const;
    static Gebeurtenissen gebeurtenissenVan(const ClsRelatieRecord& relatie);
    ClsMyHeritageMatchApiEventRecord gebeurtenisVan(const ClsFeitRecord& feit) const;
    QString gebeurtenissenJson(QStringView sleutel, const Gebeurtenissen& lijst) const;
    void stelUit(ClsMyHeritageMatchRecord match, const ClsMyHeritageMatchRecord& uitstel);
    void zetOnlineGegevens(std::uint32_t persoonId, const ClsMyHeritageMatchRecord& match, bool fout, bool wacht);

    ClsDatabase& boom;
    std::set<std::uint32_t> genoemd; // of whom the request says something
};
