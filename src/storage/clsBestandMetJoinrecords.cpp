/*
 * Each link is kept as two entries in one sorted file: as given, and mirrored by `omgekeerd`.
 * Adding, changing and deleting handle the first and then its mirror under one `Bundel`, so that
 * the mutex is held throughout and one save covers both. Entries sort on owner before target,
 * which puts the links of one item side by side; reading and counting rely on that.
 */
#include "clsBestandMetJoinrecords.h"
#include "platform/diagnose.h"
#include "services/logboek.h"
#include "services/nsKwistel.h"
#include <compare>

// Only the four key words change places. What a derived record adds, such as `Volgorde`, is the
// same in both halves.
void ClsJoinRecord::draaiOm(ClsJoinRecord& record)
{
    std::swap(record.id1, record.id2);
    std::swap(record.soort1, record.soort2);
}

namespace
{
int alsGetal(std::strong_ordering orde)
{
    return orde < 0 ? -1 : orde > 0;
}

// Compared, not subtracted: the difference of two unsigned ids would wrap. (5, 4) comes before (5,
// 5), and both before (6, 1).
int vergelijkEigenaar(const ClsJoinRecord& a, const ClsJoinRecord& b)
{
    return alsGetal(a.id1 != b.id1 ? a.id1 <=> b.id1 : a.soort1 <=> b.soort1);
}

template <class T> T omgekeerd(T record)
{
    T::draaiOm(record);
    return record;
}
} // namespace

template <class T>
ClsBestandMetJoinrecords<T>::ClsBestandMetJoinrecords(const QString& naam, eKwistelbestand soort, int toegangsmodus)
    : ClsBestandMetIndexrecords<T>(naam, soort, &vergelijk, &vergelijk, toegangsmodus)
{
}

// Fields outside the four key words don't count, so a link is found whatever its own fields hold.
template <class T> int ClsBestandMetJoinrecords<T>::vergelijk(const T& a, const T& b)
{
    if (const int eigenaar = vergelijkEigenaar(a, b))
        return eigenaar;
    return alsGetal(a.id2 != b.id2 ? a.id2 <=> b.id2 : a.soort2 <=> b.soort2);
}

// This is the first part of the file's order, so the entries it calls equal form one unbroken run.
template <class T> int ClsBestandMetJoinrecords<T>::eigenaarVergelijker(const T& a, const T& b)
{
    return vergelijkEigenaar(a, b);
}

template <class T>
T ClsBestandMetJoinrecords<T>::sleutel(std::uint32_t id1, std::int32_t soort1, std::uint32_t id2, std::int32_t soort2)
{
    T record;
    static_cast<ClsJoinRecord&>(record) = {id1, soort1, id2, soort2};
    return record;
}

template <class T> bool ClsBestandMetJoinrecords<T>::voegToe(const T& record)
{
    if (!record.id1 || !record.soort1 || !record.id2 || !record.soort2)
        return false;
    if (!magWijzigen())
        return true;
    // Also covers the way back below: a first half that is taken out again is not seen by others
    // who take the mutex.
    const ClsIndexbestand::Bundel bundel(*this);
    if (this->voegIndexRecordToe(record) < 0)
        return false;
    if (this->voegIndexRecordToe(omgekeerd(record)) >= 0)
        return true;
    // An insertion goes before its equals and a removal takes the first equal one, so this takes
    // out the entry just added.
    this->verwijderRecord(record, true); // half a link is none
    return false;
}

// Unlike `voegToe`, this checks no words for 0.
template <class T> void ClsBestandMetJoinrecords<T>::voegMeerdereToe(const std::vector<T>& koppelingen)
{
    std::vector<T> beide;
    beide.reserve(2 * koppelingen.size());
    for (const T& record : koppelingen) {
        beide.push_back(record);
        beide.push_back(omgekeerd(record));
    }
    this->voegIndexrecordsToe(beide);
}

template <class T> bool ClsBestandMetJoinrecords<T>::meldOntbreekt(const char16_t* waar) const
{
    const QString text = this->weergavenaam + QStringLiteral(" record niet gevonden");
    Diagnose::fout(QString::fromUtf16(waar) + text);
    Logboek::schrijfLogregel(text);
    return false;
}

// A missing first half ends it with the mirror untouched; a missing mirror gives false with the
// first half already gone.
template <class T> bool ClsBestandMetJoinrecords<T>::Del(const T& record, bool opslaan)
{
    const ClsIndexbestand::Bundel bundel(*this);
    const T kopie = record; // the caller's may be the entry that goes
    if (!this->verwijderRecord(kopie, opslaan))
        return meldOntbreekt(u"objJoin::Del (1) ");
    if (!this->verwijderRecord(omgekeerd(kopie), opslaan))
        return meldOntbreekt(u"objJoin::Del (2) ");
    return true;
}

template <class T> bool ClsBestandMetJoinrecords<T>::wijzigJoinrecord(const T& record)
{
    if (!magWijzigen())
        return false;
    const ClsIndexbestand::Bundel bundel(*this);
    const T kopie = record;
    const std::int32_t eerste = zoek(kopie);
    if (eerste < 0)
        return meldOntbreekt(u"objJoin::wijzigJoinrecord (1) ");
    // The entry is found by its key words, so these are equal and the order of the file stays
    // right.
    this->voegIndexRecordToe(kopie, std::uint32_t(eerste));
    // Overwriting asks for no save by itself. The bundle holds this one back until the mirror is
    // changed too.
    this->bewaarIndexbestand(false);
    const std::int32_t tweede = zoek(omgekeerd(kopie));
    if (tweede < 0)
        return meldOntbreekt(u"objJoin::wijzigJoinrecord (2) ");
    this->voegIndexRecordToe(omgekeerd(kopie), std::uint32_t(tweede));
    return true;
}

template <class T>
bool ClsBestandMetJoinrecords<T>::zoekJoinrecord(std::uint32_t id1, std::int32_t soort1, std::uint32_t id2,
                                                 std::int32_t soort2, T& gevonden) const
{
    // A position is good only until the next insertion or removal, so the lock spans the search
    // and the copy.
    const clsLock vast(this->bestandsmutex);
    const std::int32_t positie = zoek(sleutel(id1, soort1, id2, soort2));
    if (positie >= 0)
        gevonden = (*this)[std::uint32_t(positie)];
    return positie >= 0;
}

template <class T>
bool ClsBestandMetJoinrecords<T>::bestaatKoppeling(std::uint32_t id1, std::int32_t soort1, std::uint32_t id2,
                                                   std::int32_t soort2) const
{
    return zoek(sleutel(id1, soort1, id2, soort2)) >= 0;
}

template <class T> bool ClsBestandMetJoinrecords<T>::bevatOmgekeerde(const T& record) const
{
    return zoek(omgekeerd(record)) >= 0;
}

template <class T>
bool ClsBestandMetJoinrecords<T>::leesKoppelingen(std::uint32_t id, std::int32_t soort, std::vector<T>& gevonden,
                                                  const std::function<bool()>& stop) const
{
    gevonden = this->leesGelijke(sleutel(id, soort), &eigenaarVergelijker);
    // `stop` is asked over copies. The entry at which it answers true stays in: stopped at the
    // second of five, two remain.
    for (std::size_t i = 0; stop && i < gevonden.size(); ++i) {
        if (stop()) {
            gevonden.resize(i + 1);
            return false;
        }
    }
    return !gevonden.empty();
}

// Counts by subtracting two places, without a walk. With three links of (7, 1) at 10 to 12, the
// place of (7, 2) is 13 and that of (7, 1) is 10. With none, both places are the same.
template <class T> std::int32_t ClsBestandMetJoinrecords<T>::telKoppelingen(std::uint32_t id, std::int32_t soort) const
{
    const clsLock vast(this->bestandsmutex);
    const auto plaats = [this](const T& s) {
        return this->bepaalInTeVoegenPositieInIndexbestand(s, &eigenaarVergelijker);
    };
    return std::int32_t(plaats(sleutel(id, soort + 1)) - plaats(sleutel(id, soort)));
}

template <class T> bool ClsBestandMetJoinrecords<T>::verwijderKoppelingenVan(std::uint32_t id, std::int32_t soort)
{
    this->verwijderAls([&](const void* ingang) {
        const auto& record = *static_cast<const T*>(ingang);
        // The mirror has the item at its other end, so one pass takes both halves.
        return (record.id1 == id && record.soort1 == soort) || (record.id2 == id && record.soort2 == soort);
    });
    return true;
}

// The bodies are visible only here, so another record type needs its own line here.
template class ClsBestandMetJoinrecords<ClsFeitJoinRecord>;
template class ClsBestandMetJoinrecords<ClsGroepJoinRecord>;
template class ClsBestandMetJoinrecords<ClsMateriaalJoinRecord>;
