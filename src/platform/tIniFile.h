#pragma once
#include <QString>
#include <QStringList>
#include <memory>
#include <vector>

// A text file of sections and keys. Names compare without case, unknown sections, keys, comments and their order
// survive. Read whole at construction; changes reach the disk in one step with UpdateFile, and only then.
class TIniFile
{
public:
    explicit TIniFile(const QString& pad);
    ~TIniFile();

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
    // One line of the file. Lines that are neither section nor key (comments, blanks) keep their text only.
    struct Regel {
        enum Soort { overig, sectie, sleutel } soort = overig;
        QString naam;
        QString tekst; // of a key: its value as it stands in the file
    };
    qsizetype zoekSectie(const QString& naam) const;
    qsizetype zoekSleutel(const QString& sectie, const QString& sleutel) const;

    QString pad;
    std::vector<Regel> regels;
    bool gewijzigd = false;
};
