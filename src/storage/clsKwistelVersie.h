#pragma once
#include <QString>
#include <cstdint>

// A version of four numbers: of the program, of the program that last wrote a tree, of a plug-in, or, for any other
// file, its date. It knows that betas and release candidates come before the final version.
class ClsKwistelVersie
{
public:
    enum Status : std::uint32_t { bekend = 0, nietGelezen = 1, onbekend = 2 };

    explicit ClsKwistelVersie(const QString& bestand); // reads the version of a file
    ClsKwistelVersie(std::uint32_t major, std::uint32_t minor, std::uint32_t release, std::uint32_t build);
    static ClsKwistelVersie uitTekst(const QString& tekst); // "7.2"; raises EConvertError for what is no number
    static const ClsKwistelVersie& vanProgramma();          // the running program

    void leesVersie(); // of `bestandsnaam`
    void leesVersietekst(const QString& tekst);
    void zetVersiegetal(std::uint32_t getal);

    std::uint32_t alsGetal() const;
    QString getalAlsTekst() const;
    QString alsVersienummer() const;                    // 7.2.0.0 as "7.2"; empty when unknown
    QString alsTekst(const QString& alsOnbekend) const; // "7.2", "7.2 RC 3" or "7.2.0.5 (Beta)"
    bool isVanafVersie301() const;                      // true for a test version; 3.0.1 was the first of those

    bool operator==(const ClsKwistelVersie& ander) const;
    bool operator<(const ClsKwistelVersie& ander) const { return vergelijk(ander) < 0; }
    bool operator>(const ClsKwistelVersie& ander) const { return vergelijk(ander) > 0; }
    bool operator<=(const ClsKwistelVersie& ander) const { return vergelijk(ander) <= 0; }
    bool operator>=(const ClsKwistelVersie& ander) const { return vergelijk(ander) >= 0; }

    std::uint32_t major = 0, minor = 0, release = 0, build = 0;
    bool betaBouwnummer = true; // a build other than 0 comes before build 0 of the same release
    QString bestandsnaam;       // empty when made from numbers or a text
    std::uint32_t status = bekend;

private:
    int vergelijk(const ClsKwistelVersie& ander) const;
    void leesUitPlugin();
    void leesUitBestandsdatum();
};

// Sets isTestversie and isRcVersie, at start-up.
void bepaalVersiesoort(const ClsKwistelVersie& programma);
