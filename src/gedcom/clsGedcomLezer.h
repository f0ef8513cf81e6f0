#pragma once
#include "gedcom/clsGedcomTagList.h"
#include "gedcom/gedcomDatum.h"
#include <QHash>
#include <QSet>
#include <QString>
#include <functional>
#include <map>
#include <vector>

// One line as a converter sees it, with its continuation lines joined.
struct ClsGedcomLine {
    std::uint32_t niveau = 0;
    eGedcomTag tag = gtOnbekend;
    QString waarde;                       // null when the line has none
    QStringView wijzer;                   // the cross-reference that the value consists of, with its at signs
    QStringView tagtekst;                 // in capitals; of a record's head line its own cross-reference
    std::uint32_t datum1 = 0, datum2 = 0; // of a DATE or _DATE line: begin and end, packed dates
    bool datumZegtMeer = false;           // than these two hold
    std::uint32_t regelnummer = 0;        // in the file, from 1
};

// Where a record with a cross-reference stands, and which person or relation it becomes.
struct ClsGedcomXreference {
    std::uint32_t regel = 0;       // index of its head line
    std::uint32_t id = 0;          // 0 for other records
    eGedcomTag soort = gtOnbekend; // gtIndirecord and its like
};

// Turns the text of a GEDCOM file into lines and hands these out one after the other. Knows nothing of trees or
// windows: it tells its story through callbacks.
//
//     lezer.zetTekst(text, codering);
//     lezer.controleerKarakterset();
//     lezer.controleerBestand();
//     for (const auto& persoon : lezer.indirecords()) {
//         lezer.gaNaar(persoon.regel);
//         lezer.volgendeRegel();
//         while (lezer.volgendeOnder(0)) ... lezer.regel() ...
class ClsGedcomLezer
{
public:
    enum Status : int { rust = 0, bezig = 1, stoppen = 2 };

    std::function<void(int maximum, int positie)> opVoortgang; // also the moment to let a window work
    std::function<void(const QString& text, bool fout)> opLog;
    std::function<void(const QString& text)> opStatus;
    std::function<std::uint32_t()> nieuwRelatieId; // gives each FAM record its id
    std::function<QString()> overWie;              // the name of who is being read, for the log
    std::uint32_t volgendePersoonId = 1;           // each INDI record takes one
    int status = bezig;                            // stoppen ends the running pass after its current line

    // `codering` is an eTekstcodering, as the file reader found it; -1 when it is not known.
    void zetTekst(QString tekst, int codering);
    // Compares the encoding that HEAD.CHAR names with the one found, and converts ANSEL. Raises when they disagree or
    // the program can't read the encoding.
    void controleerKarakterset();
    // Reads every line, counts the records and gives them their ids.
    void controleerBestand();
    void leeg(); // forgets the file
    static QString karaktersetNaam(int codering);

    struct Record {
        std::uint32_t regel, id;
    };
    const std::vector<Record>& indirecords() const { return indilijst; }
    const std::vector<Record>& famrecords() const { return famlijst; }
    std::uint32_t aantalRegels() const { return std::uint32_t(regels.size()); }
    std::uint32_t tekstlengte() const { return std::uint32_t(tekst.size()); }
    std::uint32_t aantalKoppelingen() const { return teller.koppelingen; } // between persons, in both directions
    // The head line of the file; -1 when there is none.
    std::int64_t headregel() const { return head; }
    std::uint32_t gelezenRegels() const { return regelnummer; } // where the check of the file is
    // Null for a pointer that names no record.
    ClsGedcomXreference* zoekXreference(QStringView wijzer);
    const QHash<QStringView, ClsGedcomXreference>& xreferences() const { return xreferenties; }

    // The walk over the lines. The current line stays as it is until the next move.
    const ClsGedcomLine& regel() const { return huidig; }
    bool volgendeRegel();
    // The next line when it is deeper than `niveau`; otherwise it stays to be read.
    bool volgendeOnder(std::uint32_t niveau);
    void slaRegelOver(); // the lines below the current one
    void gaNaar(std::uint32_t index) { volgende = index; }
    std::uint32_t regelIndex() const { return huidigeIndex; } // of the current line
    std::uint32_t volgendeIndex() const { return volgende; }

    // What the first line with this tag below a record's head says, without walking there.
    QStringView waardeVan(std::uint32_t kop, eGedcomTag tag) const;
    bool isCompleet() const { return bestandsslot; } // a file that was cut off has no last line

protected:
    void log(const QString& text, bool fout = false) const
    {
        if (opLog)
            opLog(text, fout);
    }
    // What stands between the marks <NT> and </NT> goes into a web page as it is. That is for the user's own texts: a
    // file from somebody else could bring in a script. Call it again for a text that is joined without a blank.
    void verwijderOpmaakmerken(QString& text);

private:
    // A line as it is kept, small because there are millions: places in the text.
    struct Regel {
        std::uint32_t tagbegin = 0, nummer = 0;
        std::uint32_t waardebegin = 0; // 0: there is none
        std::uint32_t waardelengte : 31 = 0, isWijzer : 1 = 0;
        std::int16_t tag = gtOnbekend;
        std::uint8_t taglengte = 0, niveau = 0;
    };
    static_assert(sizeof(Regel) == 20);

    QString leesHeadChar() const;
    bool leesRegel(Regel& regel);
    bool leesNiveau(Regel& regel);
    bool leesTag(Regel& regel);
    bool voegRecordToe(Regel& regel, eGedcomTag soort);
    void leesWaarde(Regel& regel);
    bool leesWijzer(Regel& regel);
    void telRegel(eGedcomTag tag);
    void telKoppelingen();

    bool opRegeleinde() const;
    void slaBlancosOver();
    void naarRegeleinde();
    void naarVolgendeRegel();
    QStringView leesWoord(); // in capitals
    QStringView deel(std::uint32_t plaats, std::uint32_t aantal) const
    {
        return QStringView(begin + plaats, qsizetype(aantal));
    }
    void leesDatum();

    QString tekst;
    char16_t* begin = nullptr;
    std::uint32_t lengte = 0, cursor = 0, regelnummer = 1;
    int gevondenCodering = -1;
    bool bestandsslot = false; // TRLR has been read

    std::vector<Regel> regels;
    std::vector<Record> indilijst, famlijst;
    QHash<QStringView, ClsGedcomXreference> xreferenties;
    QSet<QString> gemeld;
    std::map<QString, int> onbekendeRecords;      // how many, by their tag
    QHash<QString, GedcomDatum> gelezenDatums[2]; // of DATE and _DATE lines: the same dates come back all the time
    std::int64_t head = -1;
    struct {
        std::uint32_t notities, bronnen, materiaal, koppelingen; // links count in both directions
        std::uint32_t man, vrouw, kind;                          // of the family being read
    } teller{};

    ClsGedcomLine huidig;
    std::uint32_t volgende = 0, huidigeIndex = 0;
};
