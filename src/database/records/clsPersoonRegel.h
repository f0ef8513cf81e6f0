#pragma once
#include <QString>
#include <cstdint>
#include <vector>

// One place where a text of the tree is used: the record, the field (its token number in the template language) and a
// line that describes the person concerned.
struct ClsPersoonRegel {
    std::uint32_t recordId = 0;
    std::uint32_t veld = 0;
    QString text;
};

class ClsPersoonRegels
{
public:
    void voegToe(std::uint32_t recordId, std::uint32_t veld, const QString& text)
    {
        regels.push_back({recordId, veld, text});
    }
    int aantal() const { return static_cast<int>(regels.size()); }
    const ClsPersoonRegel& operator[](int index) const { return regels[static_cast<std::size_t>(index)]; }
    auto begin() const { return regels.begin(); }
    auto end() const { return regels.end(); }

private:
    std::vector<ClsPersoonRegel> regels;
};
