#pragma once
#include <QString>
#include <cstdint>
#include <memory>
#include <vector>

// What the template language reads from and writes to. As a source it holds a template with its libraries in one
// buffer; as an output it is a file, a text in memory or the run's log. Its maker owns it; one thread uses it.
// Sources and outputs in memory are cheap to make: they allocate nothing themselves.

// Who hears the log and the errors of reading: the report thread.
class ISjabloonEigenaar
{
public:
    virtual ~ISjabloonEigenaar() = default;
    virtual void toonUitvoer(QStringView tekst) = 0;
    virtual bool debuggerActief() const = 0;
    virtual void debuggerTekst(QStringView tekst) = 0;
};

// A progress bar that follows the reading of a file. It is called on the thread that reads.
class ISjabloonVoortgang
{
public:
    virtual ~ISjabloonVoortgang() = default;
    virtual void zetBereik(std::uint32_t maximum) = 0; // from 0
    virtual void zetPositie(std::uint32_t positie) = 0;
};

enum eSjabloonbestandsmodus : std::int32_t {
    bmOverwrite = 0,
    bmIfNewer = 1, // the file is touched only when its text changes
    bmIfNotExist = 2,
    bmAppend = 3,
    bmGeheugen = 4,
    bmLog = 5
};

struct ClsSjabloonbestandMarkeerpunt {
    std::uint32_t positie = 0;
    std::int32_t regel = 1;
};

// The files that make up the combined text, to tell file and line of a line in it.
class ClsSjabloonRegelnummers
{
public:
    bool isVol() const { return bestanden.size() >= maximum; }
    void voegToe(const QString& naam, QStringView tekst);
    int bronregel(int regel) const;        // -1 behind the last file
    QString bestandsnaam(int regel) const; // empty behind the last file

private:
    static constexpr std::size_t maximum = 20; // also ends libraries that name each other
    struct Bestand {
        QString naam;
        int eersteRegel, laatsteRegel;
    };
    const Bestand* bestandVan(int regel) const;
    std::vector<Bestand> bestanden;
};

class ClsSjabloonBestand
{
public:
    enum Richting { voorSchrijven = 0, voorLezen = 3 };
    enum Openresultaat { leesfout = 0, geopend = 1, geenTekst = 2 };

    // A file, to be opened with Open. The owner and the progress bar may be null.
    ClsSjabloonBestand(ISjabloonEigenaar* eigenaar, const QString& bestandsnaam,
                       eSjabloonbestandsmodus modus = bmOverwrite, ISjabloonVoortgang* voortgangsbalk = nullptr);
    // These four are open from the start and cannot fail.
    static ClsSjabloonBestand leesUit(const QString& tekst); // a source in memory
    static ClsSjabloonBestand schrijfIn(QString& doel);      // from its first character on; `doel` outlives the object
    static ClsSjabloonBestand logboek(ISjabloonEigenaar* eigenaar);
    static ClsSjabloonBestand prullenbak(); // an output that keeps nothing
    ~ClsSjabloonBestand();
    ClsSjabloonBestand(const ClsSjabloonBestand&) = delete;
    ClsSjabloonBestand& operator=(const ClsSjabloonBestand&) = delete;

    // A source that can't be read tells the owner why; an output that can't be made raises.
    Openresultaat Open(Richting richting);
    // Ends a file; raises when the disk refuses. A file that was only compared is cut to the length of the output.
    void sluit();
    // Appends a library to a source file. False when it is missing, empty or unreadable, or there are too many.
    bool Join(const QString& bestandsnaam);

    const QString& naam() const { return bestandsnaam; } // empty in memory
    bool inGeheugen() const { return modus == bmGeheugen; }
    const QString& tekst() const { return buffer; }

    // Reading. The end of the text reads as 0, and that 0 is never put back: to look ahead use kijkTeken or a mark.
    char16_t leesTeken()
    {
        const char16_t teken = kijkTeken();
        ++plaats.positie;
        plaats.regel += teken == u'\n';
        toonVoortgang();
        return teken;
    }
    char16_t kijkTeken(std::uint32_t verder = 0) const
    {
        return plaats.positie + verder < lengte ? tekens[plaats.positie + verder] : 0;
    }
    void zetTekenTerug();
    void stapTerug(std::uint32_t aantal); // leaves the line counter alone
    char16_t leesTekenNaWitruimte();
    // Copies white space, without the indentation of lines, and answers the first other character.
    char16_t kopieerWitruimte(ClsSjabloonBestand& uitvoer);
    void slaLegeRestregelOver(); // with the indentation of the next line
    void slaInspringingOver();   // blanks and tabs
    bool opNieuweRegel() const;
    // What was read since a mark; valid until the next Join.
    QStringView gelezenSinds(ClsSjabloonbestandMarkeerpunt begin) const;
    // A no-break space is text.
    static bool isWitruimte(char16_t teken)
    {
        if (teken < 0x80)
            return teken == u' ' || (teken >= u'\t' && teken <= u'\r');
        return QChar::isSpace(teken) && teken != 0xA0 && teken != 0x2007 && teken != 0x202F;
    }

    ClsSjabloonbestandMarkeerpunt markeerpunt() const { return plaats; }
    void herstelMarkeerpunt(ClsSjabloonbestandMarkeerpunt punt)
    {
        plaats = punt;
        toonVoortgang();
    }
    void naarBegin() { plaats = {}; }
    int regel() const { return plaats.regel; } // in the combined text
    int huidigeBronregel() const { return bronregelVanRegel(plaats.regel); }
    QString huidigeBestandsnaam() const { return bestandsnaamVanRegel(plaats.regel); }
    int bronregelVanRegel(int regel) const { return bronnen.bronregel(regel); }
    QString bestandsnaamVanRegel(int regel) const { return bronnen.bestandsnaam(regel); }

    // Writing. A file is UTF-8 without a byte-order mark. Only in memory do the stand-ins of Waardetekens stay.
    void schrijfTekens(QStringView deel);
    void schrijfTeken(char16_t teken) { schrijfTekens(QStringView(&teken, 1)); }
    void schrijfTekst(QStringView deel); // up to a first U+0000

private:
    enum Toestand { schrijven, vergelijken, weggooien, lezen };
    struct Uitvoerbestand;
    ClsSjabloonBestand(eSjabloonbestandsmodus modus, Toestand toestand, ISjabloonEigenaar* eigenaar, QString* doel,
                       const QString& tekst);
    void toonVoortgang() const
    {
        if (voortgangsbalk) [[unlikely]]
            voortgangsbalk->zetPositie(plaats.positie);
    }
    void zetBuffer(const QString& tekst);
    Openresultaat leesBestand(const QString& pad, const QString& plaatsnaam, QString& inhoud);
    void openVoorSchrijven();
    void maakBestand();
    void herschrijfGelijkDeel();
    void schrijfNaarBestand(QStringView deel);
    void schrijfNaarLog(QStringView deel);

    const char16_t* tekens = nullptr; // of the buffer
    std::uint32_t lengte = 0;
    ClsSjabloonbestandMarkeerpunt plaats; // also where an output in memory writes
    eSjabloonbestandsmodus modus;
    Toestand toestand = schrijven;
    ISjabloonEigenaar* eigenaar;
    ISjabloonVoortgang* voortgangsbalk = nullptr;
    QString* doel = nullptr;
    QString buffer; // the source, or the old text of a file that is compared
    QString bestandsnaam;
    ClsSjabloonRegelnummers bronnen;
    std::unique_ptr<Uitvoerbestand> bestand;
};
