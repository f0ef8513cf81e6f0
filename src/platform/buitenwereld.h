#pragma once
#include <QDateTime>
#include <QLocale>
#include <QString>
#include <QUrl>
#include <dirent.h>
#include <memory>

// Everything the program asks of the world outside: clock, keys, folders, and the disk. Tests put another object in its
// place to fix the date, hold Ctrl, fill the disk or cut the power.
class Buitenwereld
{
public:
    virtual ~Buitenwereld() = default;

    virtual QDateTime nu() const;
    QDate vandaag() const { return nu().date(); }
    virtual QLocale locale() const;
    // The separator in the user's short dates, "-" when the locale has no single clear one.
    virtual QString datumscheider() const;
    virtual Qt::KeyboardModifiers toetsen() const;

    // The program file without regard to later renames.
    virtual QString programmabestand() const;
    // Where settings, templates and help live, with a closing "/": the folder that KWISTEL_MAP names; else that of the
    // program file when it can be written and is meant to stay; else the user's data folder.
    virtual QString programmamap() const;
    virtual QString documentenmap() const;
    virtual QString gebruikersinstellingenmap() const;    // with a closing "/"
    virtual QString looptijdmap() const;                  // one per user, for what counts only while programs run
    virtual qint64 vrijeRuimte(const QString& pad) const; // in bytes; -1 when it can't be told
    virtual bool isVerbonden() const;                     // with a network

    // Opens a file, folder or web page with the user's own program. Never a command line.
    virtual bool open(const QUrl& adres);
    virtual bool startProgramma(const QString& bestand, const QStringList& argumenten);

    // What is asked of the disk. The results are those of the system calls, errno included.
    virtual int openBestand(const QByteArray& pad, int vlaggen, int rechten);
    virtual DIR* openMap(const QByteArray& pad);
    virtual qint64 lees(int fd, void* bytes, qint64 aantal); // fewer only at the end of the file; -1 when it fails
    virtual qint64 schrijf(int fd, const void* bytes, qint64 aantal);
    virtual int kapAf(int fd, qint64 grootte);
    virtual int naarSchijf(int fd);
    virtual int sluit(int fd);
    virtual int hernoem(const QByteArray& oud, const QByteArray& nieuw, bool vervang);
    virtual int verwijder(const QByteArray& pad);
    virtual int maakMap(const QByteArray& pad);
    virtual int verwijderMap(const QByteArray& pad);
    virtual int zetRechten(const QByteArray& pad, unsigned rechten);
};

Buitenwereld& buitenwereld();

// Puts another world in place for as long as it lives.
class Buitenwereldwissel
{
public:
    explicit Buitenwereldwissel(Buitenwereld& wereld);
    ~Buitenwereldwissel();
    Buitenwereldwissel(const Buitenwereldwissel&) = delete;
    Buitenwereldwissel& operator=(const Buitenwereldwissel&) = delete;

private:
    Buitenwereld* vorige;
};
