#pragma once
#include <QString>
#include <cstdint>

class QObject;

// Translates the program's Dutch texts into the chosen language and back. Code passes each text through vertaal just
// before it is shown; windows are translated as a whole by their base. Without a table every text stays as it is.
// Lookups are safe from every thread, also while a table is loaded.
class ClsVertaler
{
public:
    static QString vertaal(const QString& text);
    static QString vertaalTerug(const QString& text);

    // Loads the table of a language (".atr") and the user's own additions (".utr"); either may be missing. False: the
    // texts are Dutch again. A file that cannot be read raises and leaves the old table in place.
    static bool laadVertaaltabel(const QString& atr, const QString& utr);
    static void wisTabellen();
    static bool actief();
    static std::uint32_t taalnummer(); // of the table that was loaded last, 0 without a number

    // Every text of a window or frame: captions, hints, filters, and the items of lists that a form fills. A component
    // remembers its Dutch text, so that the right one of two with the same translation comes back. A memo or tree
    // whose "Tag" is not 0 is the user's and stays as it is. On the main thread.
    static void vertaalComponent(QObject* component);
    static void herstelComponent(QObject* component);
};

// The short form, for code that puts a message together from several texts.
inline QString vertaald(const QString& text)
{
    return ClsVertaler::vertaal(text);
}
inline QString vertaald(QStringView text)
{
    return ClsVertaler::vertaal(text.toString());
}
