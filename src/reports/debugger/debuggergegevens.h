#pragma once
#include <QStringList>
#include <functional>
#include <optional>
#include <vector>

class ClsSjabloonParser;
class ClsSjabloonSetBasis;
struct ClsSjabloonParserData;

// What the template debugger keeps and looks up, apart from its window: breakpoints, messages, and the names of a run
// that is held. For the main thread. Lines count from 1, and file names are full paths.

struct ClsSjabloonBestandEnRegelnummer {
    QString bestandsnaam;
    int regel = 0;
};

struct ClsSjabloonDebuggerMelding {
    QString bestandsnaam;
    QString tekst;
    int soort = 0; // eMeldingsoort
    int regel = 0;
};

enum eBreekpuntsoort : int { bpRegel = 1, bpMelding = 2 };

struct ClsSjabloonDebuggerBreekpunt {
    static constexpr int geenMerk = -1;

    QString bestandsnaam;
    eBreekpuntsoort soort = bpRegel;
    int regel = 0;
    int merk = geenMerk; // the editor's handle of its mark, which moves along when lines are added above it

    friend bool operator<(const ClsSjabloonDebuggerBreekpunt& a, const ClsSjabloonDebuggerBreekpunt& b)
    {
        return a.bestandsnaam != b.bestandsnaam ? a.bestandsnaam < b.bestandsnaam : a.regel < b.regel;
    }
};

struct ClsSjabloonDebuggerIdentifier {
    enum Soort { onbekend, token, variabele, dialoogset, tabbladset, eventset, personenset, functie };

    QString naam;
    Soort soort = onbekend;
    int getal = 0;                            // the value of a variable, or the number of elements of a set
    const ClsSjabloonSetBasis* set = nullptr; // to be read only while the run is still held at the same place

    QString type() const; // translated
    QString inhoud() const;
};

// The elements of a set as they were when this was made; it stays good while the run goes on.
struct Setinhoud {
    int aantal = 0;
    std::function<QString(int index)> html;
};

// A look into a run that stands still. It changes nothing there, and must be forgotten before the run goes on.
struct VastgehoudenLoop {
    const ClsSjabloonParser& parser;
    const ClsSjabloonParserData& data;

    std::vector<ClsSjabloonDebuggerIdentifier> zoekIdentifier(const QString& naam) const; // at least one
    Setinhoud inhoudVan(const ClsSjabloonSetBasis& set) const;
    std::optional<ClsSjabloonBestandEnRegelnummer> zoekDefinitie(const QString& naam) const; // of a function or a set
    std::optional<ClsSjabloonBestandEnRegelnummer> zoekSetdefinitie(const QString& naam) const;
};

namespace NsSjabloonDebugger
{
// One spelling for a path, whether the user chose it or a template put it together.
QString schoonPad(const QString& pad);
bool heeftExtensie(const QString& pad, std::initializer_list<QStringView> extensies); // with their dot, in any case
bool isSjabloon(const QString& pad);                                                  // one that can be run

// Whether a run could stop on a line with this text.
bool isSjabloonregel(QStringView tekst);
// Appends the templates of a folder and of all folders below it.
void verzamelSjablonen(const QString& map, QStringList& lijst);
// Puts a file first among the ten that were last opened.
void voegToeAanGeschiedenis(const QString& pad);
} // namespace NsSjabloonDebugger
