#pragma once
#include <QDateTime>
#include <QString>
#include <functional>
#include <memory>
#include <vector>

// ZIP archives. Names are written in UTF-8 and kept as given; reading takes "/" and "\" for the same.
class ZipSchrijver
{
public:
    explicit ZipSchrijver(const QString& pad); // replaces the file when sluit has succeeded
    ~ZipSchrijver();                           // without sluit nothing is left on disk
    void voegToe(const QString& naamInArchief, const QString& bestand);
    void voegToe(const QString& naamInArchief, const QByteArray& inhoud, const QDateTime& tijd);
    // Does the work, and raises when the disk refuses. `voortgang` gets 0 to 1; what it raises ends the work, leaves no
    // archive and goes on to the caller.
    void sluit(const std::function<void(double)>& voortgang = {});

private:
    struct Inhoud;
    std::unique_ptr<Inhoud> d;
};

class ZipLezer
{
public:
    struct Ingang {
        QString naam;
        qint64 grootte = 0; // unpacked
        QDateTime tijd;
    };
    explicit ZipLezer(const QString& pad); // raises when it is no archive
    ~ZipLezer();
    const std::vector<Ingang>& ingangen() const;
    int zoek(const QString& naam) const; // -1 when absent; without regard to case
    QByteArray lees(int index, qint64 hoogstens) const;
    QByteArray leesBegin(int index, qint64 aantal) const; // fewer bytes when there are no more

    // The one way out to disk: a name that would leave the folder is refused with an exception. Without subfolders
    // every file lands in the folder itself and folders are left out. Existing files are replaced, whole or not at all.
    // Answers where in the folder the file lies; empty for a folder.
    QString pakUit(int index, const QString& map, bool metSubmappen) const;

private:
    struct Inhoud;
    std::unique_ptr<Inhoud> d;
};
