#pragma once
#include <QStringView>

// The order of texts in every sorted list: Dutch collation with digits compared as numbers. Stored texts are found by
// this order, so two different texts are never equal in it, except where a search ignores accents.
namespace Tekstvolgorde
{
enum Vlaggen : unsigned {
    exact = 0,
    negeerHoofdletters = 0x01,
    negeerAccenten = 0x20,
    cijfersLos = 0x100 // digits compare one by one: item10 before item9
};

// -1, 0 or 1. Thread safe and without allocation for plain ASCII texts.
int vergelijk(QStringView a, QStringView b, unsigned vlaggen);

// A key whose byte order is that of vergelijk, for sorting long lists.
QByteArray sorteersleutel(QStringView text, unsigned vlaggen);

// The beginning of such a key, however long the text. Two texts with the same beginning are left to vergelijk.
struct Sleutelbegin {
    quint64 hoog = 0, laag = 0;
    auto operator<=>(const Sleutelbegin&) const = default;
};
Sleutelbegin sleutelbegin(QStringView text, unsigned vlaggen);
} // namespace Tekstvolgorde
