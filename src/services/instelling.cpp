/*
 * Moves settings between memory and an ini file. Each Sleutel enters itself in its Sectie on
 * construction, and the Sectie then reads or writes its keys in that order. The templates convert
 * by type through the overloads of leesWaarde and schrijfWaarde. Text values share one lock.
 */
#include "services/instelling.h"
#include "platform/tIniFile.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include <mutex>

namespace Instellingen
{
namespace
{
std::mutex tekstslot;

bool leesWaarde(const TIniFile& ini, const QString& sectie, const QString& sleutel, bool standaard)
{
    return ini.ReadBool(sectie, sleutel, standaard);
}
int leesWaarde(const TIniFile& ini, const QString& sectie, const QString& sleutel, int standaard)
{
    return ini.ReadInteger(sectie, sleutel, standaard);
}
QString leesWaarde(const TIniFile& ini, const QString& sectie, const QString& sleutel, const QString& standaard)
{
    return ini.ReadString(sectie, sleutel, standaard);
}

void schrijfWaarde(TIniFile& ini, const QString& sectie, const QString& sleutel, bool waarde)
{
    ini.WriteBool(sectie, sleutel, waarde);
}
void schrijfWaarde(TIniFile& ini, const QString& sectie, const QString& sleutel, int waarde)
{
    ini.WriteInteger(sectie, sleutel, waarde);
}
void schrijfWaarde(TIniFile& ini, const QString& sectie, const QString& sleutel, const QString& waarde)
{
    ini.WriteString(sectie, sleutel, waarde);
}

// The last character of the name is a placeholder that gives way to the index: "KleurA" with 2
// becomes "KleurC", "Naam0" with 12 becomes "Naam12". The name must not be empty.
QString reeksnaam(const char* naam, int i)
{
    const QString eerste = QString::fromLatin1(naam);
    if (eerste.back() == u'A')
        return eerste.chopped(1) + QChar(char16_t(u'A' + i));
    return eerste.chopped(1) + QString::number(i);
}

bool isLegeTekst(const QString& tekst)
{
    return tekst.isEmpty();
}
// A number never counts as empty, so a series of numbers is written in full, also with
// schrijvenTotLege.
bool isLegeTekst(int)
{
    return false;
}
} // namespace

// Returns a copy made under the lock; a reference could be read while another thread assigns.
QString Waarde<QString>::tekst() const
{
    const std::scoped_lock vast(tekstslot);
    return waarde;
}

Waarde<QString>& Waarde<QString>::operator=(const QString& nieuw)
{
    const std::scoped_lock vast(tekstslot);
    waarde = nieuw;
    return *this;
}

Sleutel::Sleutel(Sectie* sectie, Opslag opslag) : opslag(opslag)
{
    // The Sectie keeps a bare pointer, so the key must stay at its address for as long as the
    // Sectie is used.
    sectie->sleutels.push_back(this);
}

// A key that is skipped keeps the value it has; it does not fall back to its default.
void Sectie::lees(const TIniFile& ini)
{
    for (Sleutel* sleutel : sleutels)
        if (sleutel->opslag != Opslag::alleenTestversie || isTestversie)
            sleutel->lees(ini, naam);
}

void Sectie::schrijf(TIniFile& ini) const
{
    // A skipped key is not touched in the file, so what stands there remains.
    for (const Sleutel* sleutel : sleutels) {
        if (sleutel->opslag == Opslag::nooitSchrijven ||
            (sleutel->opslag == Opslag::schrijvenAlsOnline && !onlineSchakelaar) ||
            (sleutel->opslag == Opslag::alleenTestversie && !isTestversie))
            continue;
        sleutel->schrijf(ini, naam);
        ini.eindeGroep();
    }
}

template <typename T> void Instelling<T>::lees(const TIniFile& ini, const QString& sectie)
{
    *this = leesWaarde(ini, sectie, QString::fromLatin1(naam), standaard());
}

template <typename T> void Instelling<T>::schrijf(TIniFile& ini, const QString& sectie) const
{
    schrijfWaarde(ini, sectie, QString::fromLatin1(naam), T(*this));
}

template <typename T>
void leesReeks(const TIniFile& ini, const QString& sectie, const char* naam, std::span<Waarde<T>> waarden,
               const std::function<T(int)>& standaard)
{
    for (int i = 0; i < std::ssize(waarden); ++i)
        waarden[size_t(i)] = leesWaarde(ini, sectie, reeksnaam(naam, i), standaard(i));
}

template <typename T>
void schrijfReeks(TIniFile& ini, const QString& sectie, const char* naam, std::span<const Waarde<T>> waarden,
                  Opslag opslag)
{
    for (int i = 0; i < std::ssize(waarden); ++i) {
        // Copied once, so that the test and the write see the same value.
        const T waarde = waarden[size_t(i)];
        // Ends the series at the first gap: of "a", "", "b" just "a" is written. Filled values
        // must therefore come first.
        if (opslag == Opslag::schrijvenTotLege && isLegeTekst(waarde))
            return;
        schrijfWaarde(ini, sectie, reeksnaam(naam, i), waarde);
    }
}

// The template bodies stand in this source file, so other files can link just the types listed
// here. A new type also needs its own leesWaarde and schrijfWaarde, and isLegeTekst for a series.
template class Instelling<bool>;
template class Instelling<int>;
template class Instelling<QString>;
template void leesReeks(const TIniFile&, const QString&, const char*, std::span<Waarde<int>>,
                        const std::function<int(int)>&);
template void leesReeks(const TIniFile&, const QString&, const char*, std::span<Waarde<QString>>,
                        const std::function<QString(int)>&);
template void schrijfReeks(TIniFile&, const QString&, const char*, std::span<const Waarde<int>>, Opslag);
template void schrijfReeks(TIniFile&, const QString&, const char*, std::span<const Waarde<QString>>, Opslag);

// Translates at each call, so the text follows a language loaded later. Just the pointer is kept:
// the text must end in a zero and outlive the function, as a literal does.
std::function<QString()> laterVertaald(const char16_t* tekst)
{
    return [tekst] { return ClsVertaler::vertaal(QString::fromUtf16(tekst)); };
}
} // namespace Instellingen
