#pragma once
#include <QString>
#include <concepts>

class Stroom;

// Turns logical GEDCOM lines into the bytes of a file: line ends, CONT and CONC lines, and the character set. Knows
// nothing of trees. It belongs to one export and its thread; a write that the stream refuses raises.
class ClsGedcomRegelschrijver
{
public:
    // `karakterset` is an eTekstcodering; any other number is written as ASCII.
    ClsGedcomRegelschrijver(Stroom& stroom, int karakterset) : stroom(stroom), karakterset(karakterset) {}

    void schrijfBom();
    QStringView karaktersetNaam() const; // for the header; empty for an unknown set

    // The level, a blank and the parts, which are texts or numbers: schrijfRegel(1, u"FAMS @F", id, u"@").
    template <class... Delen> void schrijfRegel(int niveau, const Delen&... delen)
    {
        stelSamen(niveau, delen...);
        schrijfWaarde(niveau);
    }
    // The same for a line with free text, in which every at sign is doubled.
    template <class... Delen> void schrijfRegelTekst(int niveau, const Delen&... delen)
    {
        stelSamen(niveau, delen...);
        regel.replace(u'@', QStringLiteral("@@"));
        schrijfWaarde(niveau);
    }
    // A text of its own below a line of this level, beginning with a CONC line.
    void schrijfVervolg(int niveau, const QString& text);

    void spoel(); // writes what is still in the buffer; call it after the last line

    int aantalVerminkt = 0; // lines with a character that the character set lacks

private:
    template <class... Delen> void stelSamen(const int niveau, const Delen&... delen)
    {
        regel.resize(0);
        voegToe(niveau);
        regel += u' ';
        (voegToe(delen), ...);
    }
    void voegToe(QStringView text) { regel += text; }
    void voegToe(std::integral auto getal) { voegGetalToe(getal); }
    void voegGetalToe(qint64 getal);

    void schrijfWaarde(int niveau);
    bool komtHeelTerug() const;
    qsizetype zoekSplitspositie(QStringView rest) const;
    void schrijfTekst(QStringView text);

    Stroom& stroom;
    const int karakterset;
    QString regel;  // the logical line being written
    QString buffer; // whole physical lines that have not been encoded yet
};
