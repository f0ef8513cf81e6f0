#pragma once
#include "storage/bestandsoorten.h"
#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <vector>

class ClsDatabase;

// The one table that says which field of which record holds ids of which text list. Finding the uses of a text,
// replacing it, knowing which texts are in use and copying a branch to a tree of its own all read it, so a new field
// needs one row and nothing else. The table is constant and every thread may use what stands here.

// The kinds of record that hold text ids, in the order in which they are walked.
enum class Tekstdrager { persoon, geboorte, relatie, overlijden, feit, materiaal, materiaalkoppeling, groep, match };

struct Tekstveld {
    static constexpr int elkFeit = -1;
    static constexpr std::uint32_t zonderCode = 0xFFFFFFFF; // in use, but not shown as anybody's use

    // The pointers lead to a record of the kind `drager`.
    struct Plek {
        Tekstdrager drager;
        std::uint32_t (*lees)(const void* record);
        void (*zet)(void* record, std::uint32_t tekstId);
    };

    std::uint32_t code; // the number of the field's template token
    eKwistelbestand lijst;
    Plek plek;
    const char16_t* naam; // not translated
    int feitsoort = elkFeit;
    bool wisbaar = false; // text maintenance can empty it at many persons at once

    // False for a fact of another kind: the same word then means something else, or nothing.
    bool geldtVoor(const void* record) const;
    // False only for the value of a fact of another kind: that is a number in another list. The place, country,
    // occupation and religion of a fact always mean the same, also where its kind doesn't use them.
    bool wijstNaarLijst(const void* record) const;
};

std::span<const Tekstveld> tekstvelden();
const Tekstveld* zoekTekstveld(std::uint32_t code); // null when there is none

// Calls `bezoek` for every live record that can hold a text of this list, with the fields that may do so. Without a
// list it is for those of every list. It reads the files by record number, so neither an index nor the selection of
// persons can hide a record. The record is a copy; for a media link the number is its position. Raises when a record
// can't be read.
using Tekstbezoek = std::function<void(std::span<const Tekstveld* const> velden, void* record, std::uint32_t nummer)>;
void loopLangsTekstvelden(const ClsDatabase& boom, std::optional<eKwistelbestand> lijst, const Tekstbezoek& bezoek);
// How many records that walk reads, deleted ones included: the length of a progress bar.
std::uint32_t aantalTekstdragers(const ClsDatabase& boom, eKwistelbestand lijst);
