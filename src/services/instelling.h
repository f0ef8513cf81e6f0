#pragma once
#include <QString>
#include <array>
#include <atomic>
#include <functional>
#include <initializer_list>
#include <span>
#include <vector>

class TIniFile;

// The parts of which the tables of settings are made. A section of an INI file is a structure and each of its keys a
// member that knows its name and default and reads and writes itself:
//
//     if (PreferencesScreen.ColorIncludeLists) ...
//     PreferencesReport.Font = tekst;
//
// Windows change settings on the main thread only; every thread may read them.
namespace Instellingen
{
// One value. Numbers and flags are read without a lock, texts are copied under one.
template <typename T> class Waarde
{
public:
    Waarde() = default;
    Waarde(const Waarde&) = delete;
    operator T() const { return waarde.load(std::memory_order_relaxed); }
    Waarde& operator=(T nieuw)
    {
        waarde.store(nieuw, std::memory_order_relaxed);
        return *this;
    }
    Waarde& operator=(const Waarde& ander) { return *this = T(ander); }

private:
    std::atomic<T> waarde{};
};

template <> class Waarde<QString>
{
public:
    Waarde() = default;
    Waarde(const Waarde&) = delete;
    QString tekst() const;
    operator QString() const { return tekst(); }
    bool isEmpty() const { return tekst().isEmpty(); }
    Waarde& operator=(const QString& nieuw);
    Waarde& operator=(const Waarde& ander) { return *this = ander.tekst(); }

private:
    QString waarde;
};

// When a key takes part in reading and writing.
enum class Opslag {
    altijd,
    nooitSchrijven,     // the user sets it by editing the file
    schrijvenAlsOnline, // written only when the program was started with the online option
    alleenTestversie,   // read and written only in a test build
    schrijvenTotLege,   // of a row: written up to its first empty text
};

class Sectie;

// A key as the file sees it.
class Sleutel
{
public:
    Sleutel(Sectie* sectie, Opslag opslag);
    virtual ~Sleutel() = default;
    Sleutel(const Sleutel&) = delete;
    Sleutel& operator=(const Sleutel&) = delete;
    virtual void lees(const TIniFile& ini, const QString& sectie) = 0;
    virtual void schrijf(TIniFile& ini, const QString& sectie) const = 0;
    const Opslag opslag;
};

class Sectie
{
public:
    Sectie(const char* naam) : naam(QString::fromLatin1(naam)) { alle.push_back(this); }
    ~Sectie() { std::erase(alle, this); }
    Sectie(const Sectie&) = delete;
    Sectie& operator=(const Sectie&) = delete;
    void lees(const TIniFile& ini);
    void schrijf(TIniFile& ini) const;

    const QString naam;
    std::vector<Sleutel*> sleutels; // in the order of the table
    // Every section that exists, so that a test can see whether one was left out of its file.
    static inline std::vector<const Sectie*> alle;
};

template <typename T> class Instelling : public Waarde<T>, public Sleutel
{
public:
    Instelling(Sectie* sectie, const char* naam, T standaard = {}, Opslag opslag = Opslag::altijd)
        : Instelling(sectie, naam, std::function<T()>([standaard] { return standaard; }), opslag)
    {
    }
    // A default that is worked out at the moment of reading.
    Instelling(Sectie* sectie, const char* naam, std::function<T()> standaard, Opslag opslag = Opslag::altijd)
        : Sleutel(sectie, opslag), naam(naam), standaard(std::move(standaard))
    {
    }
    using Waarde<T>::operator=;
    Instelling& operator=(const Instelling& ander)
    {
        *this = T(ander);
        return *this;
    }

    T standaardwaarde() const { return standaard(); }
    void zetStandaard() { *this = standaard(); }
    void lees(const TIniFile& ini, const QString& sectie) override;
    void schrijf(TIniFile& ini, const QString& sectie) const override;

private:
    const char* naam;
    std::function<T()> standaard;
};
using Vlag = Instelling<bool>;
using Getal = Instelling<int>;
using Tekst = Instelling<QString>;

template <typename T>
void leesReeks(const TIniFile& ini, const QString& sectie, const char* naam, std::span<Waarde<T>> waarden,
               const std::function<T(int)>& standaard);
template <typename T>
void schrijfReeks(TIniFile& ini, const QString& sectie, const char* naam, std::span<const Waarde<T>> waarden,
                  Opslag opslag);

// Keys that differ in their last character, as ColumnWidth0, ColumnWidth1 and on; in code one array.
template <typename T, int N> class Reeks : public std::array<Waarde<T>, N>, public Sleutel
{
public:
    // What the list leaves out is 0 or empty.
    Reeks(Sectie* sectie, const char* naam, std::initializer_list<T> waarden = {}, Opslag opslag = Opslag::altijd)
        : Reeks(
              sectie, naam,
              [waarden = std::vector<T>(waarden)](int i) {
                  return size_t(i) < waarden.size() ? waarden[size_t(i)] : T();
              },
              opslag)
    {
    }
    Reeks(Sectie* sectie, const char* naam, std::function<T(int)> standaard, Opslag opslag = Opslag::altijd)
        : Sleutel(sectie, opslag), naam(naam), standaard(std::move(standaard))
    {
    }

    void zetStandaard(int vanaf = 0, int tot = N)
    {
        for (int i = vanaf; i < tot; ++i)
            (*this)[size_t(i)] = standaard(i);
    }
    void lees(const TIniFile& ini, const QString& sectie) override
    {
        leesReeks<T>(ini, sectie, naam, *this, standaard);
    }
    void schrijf(TIniFile& ini, const QString& sectie) const override
    {
        schrijfReeks<T>(ini, sectie, naam, *this, opslag);
    }

private:
    const char* naam; // ends in the "0" or "A" of the first key
    std::function<T(int)> standaard;
};

// Where a window stood. The size is that of its content or of the whole window, as the window chooses.
struct Vensterplaats : Sectie {
    Vensterplaats(const char* naam, int top = 30, int left = 30, int height = 800, int width = 600)
        : Sectie(naam), ScreenTop{this, "ScreenTop", top}, ScreenLeft{this, "ScreenLeft", left},
          ScreenHeight{this, "ScreenHeight", height}, ScreenWidth{this, "ScreenWidth", width}
    {
    }
    Getal ScreenTop, ScreenLeft, ScreenHeight, ScreenWidth;
};

// Where a question stood.
struct Dialoogplaats : Sectie {
    Getal ScreenTop{this, "ScreenTop", 30};
    Getal ScreenLeft{this, "ScreenLeft", 30};
};

// The two settings that every window needs. They are declared here because the windows' base class stands on a lower
// floor than the tables of settings, which read and write them.
inline Vensterplaats Help{"Help"};
inline const Waarde<int>* lettergrootte = nullptr; // points to PreferencesMain.FontSize

// The defaults of texts that follow the interface language.
std::function<QString()> laterVertaald(const char16_t* tekst);
} // namespace Instellingen
