#pragma once
#include <QString>
#include <QStringList>
#include <functional>
#include <map>
#include <vector>

// A text file of sections and keys. Names compare without case; unknown sections, keys, comments and their order
// survive. Read whole at construction; changes reach the disk together, with UpdateFile or at the end of the object.
// They are made in the file as it stands by then, so that what another object or program has written meanwhile stays.
class TIniFile
{
public:
    // What the program read from a file or wrote to it last, by section and key.
    using Stand = std::map<std::pair<QString, QString>, QString>;

    // With `bekend`, what is the same there stays out of the file: another copy of the program may have changed it.
    explicit TIniFile(const QString& pad, Stand* bekend = nullptr);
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
    void eindeGroep();   // what was written since the last time belongs together: all of it or nothing changes
    void isAlsGelezen(); // what was written comes from this file: nothing changes, but it is known from now on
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
    Stand* const bekend;
    Stand groep, geschreven; // since the last group ended, and before that
};
