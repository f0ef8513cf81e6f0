#pragma once
#include "platform/diagnose.h"
#include "platform/uitzondering.h"
#include <algorithm>
#include <cstdint>
#include <map>
#include <type_traits>
#include <vector>

// A list of elements that are found by position, in the list's own order, and by id. It does not own them: only the
// operations that are asked to free do so, and who keeps elements in a list empties it with `leegmaken(true)`. It takes
// no lock. An element tells its id with `idGet()` or has a member `id`.
template <class T> class ClsGenericList
{
public:
    std::uint32_t aantal() const { return std::uint32_t(elementen.size()); }
    T* operator[](std::uint32_t positie) const
    {
        if (positie >= elementen.size()) {
            const QString fout = QStringLiteral("Onjuiste positie in ClsGenericList[]");
            Diagnose::fout(fout);
            throw Exception(fout);
        }
        return elementen[positie];
    }
    auto begin() const { return elementen.begin(); }
    auto end() const { return elementen.end(); }

    bool bevat(std::uint32_t id) const { return opId.contains(id); }
    T* zoek(std::uint32_t id) const
    {
        const auto gevonden = opId.find(id);
        return gevonden == opId.end() ? nullptr : gevonden->second;
    }
    // A copy, or an empty element when there is none with this id.
    T geefKopie(std::uint32_t id) const
    {
        if (const T* element = zoek(id))
            return *element;
        if constexpr (std::is_default_constructible_v<T>)
            return T();
        else
            return T(0);
    }
    std::uint32_t volgendeId() const { return opId.empty() ? 1 : idVan(*opId.rbegin()->second) + 1; }

    void reserveer(std::uint32_t aantal) { elementen.reserve(aantal); }
    void voegToe(T* element)
    {
        elementen.push_back(element);
        if (element)
            opId[idVan(*element)] = element;
    }
    // By id, before the elements that have the same id already. Answers the position.
    std::uint32_t voegGesorteerdToe(T* element)
    {
        return insert(element, [](const T* a, const T* b) { return idVan(*a) < idVan(*b); });
    }
    // In a list sorted by `vergelijk`: in front of the first element that does not sort before it.
    template <class Vergelijk> std::uint32_t insert(T* element, Vergelijk vergelijk)
    {
        const auto plaats = std::lower_bound(elementen.begin(), elementen.end(), element, vergelijk);
        const auto positie = std::uint32_t(plaats - elementen.begin());
        elementen.insert(plaats, element);
        opId[idVan(*element)] = element;
        return positie;
    }

    // Stable, because some orders look at things that change meanwhile (files, settings): that must never do harm.
    template <class Vergelijk> void sorteer(Vergelijk vergelijk)
    {
        std::stable_sort(elementen.begin(), elementen.end(), vergelijk);
    }

    // Where the key belongs in a list sorted by `vergelijk`; the last position when it sorts after all, -1 when empty.
    template <class Vergelijk> std::int32_t pos(const T* sleutel, Vergelijk vergelijk) const
    {
        if (elementen.empty())
            return -1;
        return std::int32_t(std::min(plaatsVan(sleutel, vergelijk, "clsGenericList::pos"), aantal() - 1));
    }

    // Takes out the element with the key's id, and deletes it when asked. Answers the position where it stood, or
    // `aantal()` when the list did not have it. The list should be sorted by `vergelijk`; when the order has changed
    // since, the element is found all the same.
    template <class Vergelijk> std::uint32_t remove(const T* sleutel, Vergelijk vergelijk, bool verwijder)
    {
        const std::uint32_t id = idVan(*sleutel);
        const auto inKaart = opId.find(id);
        T* const element = inKaart == opId.end() ? nullptr : inKaart->second;
        auto plaats = elementen.begin() + plaatsVan(sleutel, vergelijk, "clsGenericList::remove");
        if (plaats == elementen.end() || idVan(**plaats) != id)
            plaats = element ? std::find(elementen.begin(), elementen.end(), element) : elementen.end();
        T* const uitLijst = plaats == elementen.end() ? nullptr : *plaats;
        if (uitLijst)
            plaats = elementen.erase(plaats);
        auto positie = std::uint32_t(plaats - elementen.begin());
        if (element) {
            opId.erase(inKaart);
            if (verwijder) {
                // Nothing may point to it any more; it can stand in the list twice, or beside another with its id.
                const auto ook = std::remove(elementen.begin(), elementen.end(), element);
                elementen.erase(ook, elementen.end());
                positie = std::min(positie, aantal());
                delete element;
            }
        }
        return positie;
    }
    void verwijderOpPositie(std::uint32_t positie, bool verwijder)
    {
        T* const element = (*this)[positie];
        elementen.erase(elementen.begin() + positie);
        const auto inKaart = opId.find(idVan(*element));
        if (inKaart != opId.end() && inKaart->second == element)
            opId.erase(inKaart);
        if (verwijder)
            delete element;
    }
    void leegmaken(bool verwijder)
    {
        if (verwijder)
            for (const auto& [id, element] : opId)
                delete element;
        opId.clear();
        elementen.clear();
    }

private:
    // The first element that does not sort before the key. An exception of the comparer is noted under `handeling`.
    template <class Vergelijk>
    std::uint32_t plaatsVan(const T* sleutel, Vergelijk vergelijk, const char* handeling) const
    {
        try {
            return std::uint32_t(std::lower_bound(begin(), end(), sleutel, vergelijk) - begin());
        } catch (const std::exception& fout) {
            Diagnose::uitzondering(QString::fromLatin1(handeling), fout);
            throw;
        }
    }
    static std::uint32_t idVan(const T& element)
    {
        if constexpr (requires { element.idGet(); })
            return std::uint32_t(element.idGet());
        else
            return std::uint32_t(element.id);
    }

    std::vector<T*> elementen;
    std::map<std::uint32_t, T*> opId;
};
