#pragma once
#include <QByteArray>
#include <QMap>
#include <QString>

class QUrl;

// A report that leaves the program, for a folder of the user, a browser or a printed file. Nobody answers its links to
// persons there, so they become plain text. A picture whose name another file has already gets a new one.
class Rapportkopie
{
public:
    // From one folder to another. The page that is shown is named `pagina`, and in the copy `nieuweNaam`.
    Rapportkopie(const QString& map, const QString& doelmap, const QString& pagina, const QString& nieuweNaam);

    // The pages and other texts that the template wrote keep their names, for others may know them. These would replace
    // a file with another content.
    QStringList zouVervangen() const;
    // Goes on after a file that fails, and then raises.
    void schrijf() const;

    static constexpr QStringView sprongmerk = u"[JUMP]"; // in the address of a person, before his number
    static QByteArray zonderSprongen(const QByteArray& pagina);
    // For a file that travels alone: the links to files beside the page become text too. Its pictures are still found.
    static QByteArray zonderBuren(const QByteArray& pagina, const QUrl& adres);

private:
    QString vrijeNaam(const QString& naam) const;
    QByteArray inhoud(const QString& naam) const;

    const QString map, doelmap;
    QMap<QString, QString> namen; // of every file, with that of its copy
};
