/*
 * Tests a list that keeps pointers to elements: finding by id or by a given order, and removing
 * with or without deleting. Element counts its living objects, so a leak or a double delete shows
 * in the number at the end. The last argument of the removing calls decides whether the element
 * itself is deleted.
 */
#include "platform/diagnose.h"
#include "storage/clsGenericList.h"
#include <gtest/gtest.h>

namespace
{
struct Element {
    explicit Element(std::uint32_t nummer, int gewicht = 0) : id(nummer), waarde(gewicht) { ++levend; }
    // Written out because a generated copy would not be counted, while its destructor would be.
    Element(const Element& ander) : id(ander.id), waarde(ander.waarde) { ++levend; }
    ~Element() { --levend; }
    std::uint32_t id;
    int waarde;
    static inline int levend = 0;
};
const auto opWaarde = [](const Element* a, const Element* b) { return a->waarde < b->waarde; };

std::vector<std::uint32_t> ids(const ClsGenericList<Element>& lijst)
{
    std::vector<std::uint32_t> uit;
    for (const Element* element : lijst)
        uit.push_back(element->id);
    return uit;
}
} // namespace

TEST(GenericList, VindtOpPlaatsEnOpId)
{
    ClsGenericList<Element> lijst;
    EXPECT_EQ(lijst.volgendeId(), 1u);
    EXPECT_EQ(lijst.pos(nullptr, opWaarde), -1);
    // On the stack and gone before the list, so the list may not delete them.
    Element vijf(5, 1), drie(3, 2), ookVijf(5, 3), laatste(0, 9);
    EXPECT_EQ(lijst.voegGesorteerdToe(&vijf), 0u);
    EXPECT_EQ(lijst.voegGesorteerdToe(&drie), 0u);
    // An equal id goes in front of the one already there: 3, 5, 5.
    EXPECT_EQ(lijst.voegGesorteerdToe(&ookVijf), 1u);
    EXPECT_EQ(lijst[1], &ookVijf);
    EXPECT_EQ(lijst[2], &vijf);
    EXPECT_EQ(lijst.zoek(5), &ookVijf) << "the one added last";
    EXPECT_EQ(lijst.zoek(4), nullptr);
    EXPECT_EQ(lijst.geefKopie(4).id, 0u);
    EXPECT_EQ(lijst.volgendeId(), 6u);

    lijst.sorteer(opWaarde);
    EXPECT_EQ(lijst.pos(&drie, opWaarde), 1);
    // Not in the list, yet pos gives the last index here and not -1.
    EXPECT_EQ(lijst.pos(&laatste, opWaarde), 2);
    QString gemeld;
    Diagnose::luister([&](const QString& text) { gemeld = text; });
    EXPECT_THROW(lijst[3], Exception);
    EXPECT_TRUE(gemeld.endsWith(u"Onjuiste positie in ClsGenericList[]"));
    const auto faalt = [](const Element*, const Element*) -> bool { throw Exception(QStringLiteral("stuk")); };
    EXPECT_THROW(lijst.remove(&drie, faalt, false), Exception);
    // The listener refers to `gemeld` and must be gone before that is.
    Diagnose::luister({});
    EXPECT_EQ(gemeld, u"clsGenericList::remove: stuk");
    EXPECT_EQ(lijst.zoek(3), &drie);
}

TEST(GenericList, VerwijderenLaatNietsHangen)
{
    {
        ClsGenericList<Element> lijst;
        for (std::uint32_t id = 1; id <= 6; ++id)
            lijst.voegToe(new Element(id, int(id)));
        const Element onbekend(99, 3);
        // Same value as element 3 but another address: nothing is removed and the count comes
        // back.
        EXPECT_EQ(lijst.remove(&onbekend, opWaarde, true), lijst.aantal());
        EXPECT_EQ(lijst.remove(lijst[2], opWaarde, true), 2u);

        // What the order looks at has changed since the list was sorted: halving misses.
        lijst.zoek(6)->waarde = -1;
        EXPECT_EQ(lijst.remove(lijst.zoek(6), opWaarde, true), 4u);
        EXPECT_EQ(ids(lijst), (std::vector<std::uint32_t>{1, 2, 4, 5}));

        ClsGenericList<Element> deel = lijst; // the same elements
        deel.verwijderOpPositie(0, false);
        EXPECT_FALSE(deel.bevat(1));
        EXPECT_TRUE(lijst.bevat(1));
        deel.leegmaken(false);
        lijst.verwijderOpPositie(3, true);
        // Elements 1, 2 and 4, plus `onbekend`, which is counted too.
        EXPECT_EQ(Element::levend, 3 + 1);
        lijst.leegmaken(true);
        EXPECT_EQ(lijst.aantal(), 0u);
    }
    EXPECT_EQ(Element::levend, 0);
}
