#pragma once
#include <QString>
#include <QStringList>
#include <functional>
#include <vector>

// A text file of sections and keys. Names compare without case; unknown sections, keys, comments and their order
// survive. Read whole at construction; changes reach the disk together, with UpdateFile or at the end of the object.
// They are made in the file as it stands by then, so that what another object or program has written meanwhile stays.
class TIniFile
{
public:
    explicit TIniFile(const QString& pad);
    ~TIniFile(); // writes what UpdateFile has not; a failure is then only noted, so call UpdateFile to know
    TIniFile(const TIniFile&) = delete;
    TIniFile& operator=(const TIniFile&) = delete;

    // A missing key gives the default; a key that is present and empty gives the empty text.
    QString ReadString(const QString& sectie, const QString& sleutel, const QString& standaard) const;
    int ReadInteger(const QString& sectie, const QString& sleutel, int standaard) const;
    bool ReadBool(const QString& sectie, const QString& sleutel, bool standaard) const;
    bool ValueExists(const QString& sectie, const QString& sleutel) const;
    bool SectionExists(const QString& sectie) const;
    QStringList ReadSections() const;
    QStringList ReadSection(const QString& sectie) const;

    // A text is cut at its first line break, so that it cannot bring in a key of its own.
    void WriteString(const QString& sectie, const QString& sleutel, const QString& waarde);
    void WriteInteger(const QString& sectie, const QString& sleutel, int waarde);
    void WriteBool(const QString& sectie, const QString& sleutel, bool waarde);
    void DeleteKey(const QString& sectie, const QString& sleutel);
    void EraseSection(const QString& sectie);

    void UpdateFile(); // replaces the file in one step when anything changed; raises when that fails

private:
    struct Regel {
        QString naam;  // empty for comments, blank lines and what else is no key
        QString tekst; // the value, or the whole line, as it stands in the file
    };
    struct Sectie {
        QString naam, kop; // the heading as it stands in the file
        std::vector<Regel> regels;
    };
    using Secties = std::vector<Sectie>; // the first holds the lines before any heading

    static Secties lees(const QString& pad);
    static QByteArray bytes(const Secties& secties);
    void wijzig(std::function<void(Secties&)> wijziging);

    QString pad;
    Secties inhoud;
    std::vector<std::function<void(Secties&)>> wijzigingen; // not yet in the file
};
