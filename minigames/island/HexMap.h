#pragma once

#include <glm/vec3.hpp>
#include <string_view>
#include <vector>

namespace Orvex {

// What lies where on the island of a dice game. Which resources the first five are, each game draws anew.
enum class HexCell : uint8_t { Sea, Main, R1, R2, R3, R4, Desert, Gold, Research };

struct HexMap {
    int side = 11;
    std::vector<HexCell> cells = std::vector<HexCell>(size_t(side * side));

    // Row by row, a digit for each cell; V, X, Y and Z stand for 2, 3, 5 and 8 cells of sea.
    static HexMap Parse(std::string_view text);

    // Sea around it.
    HexCell At(int column, int row) const;
    // Of the tile's middle.
    glm::vec3 Place(int column, int row) const;

    template <class F>
    void ForEachLand(F visit) const {
        for (int column = 0; column < side; ++column)
            for (int row = 0; row < side; ++row)
                if (const HexCell cell = At(column, row); cell != HexCell::Sea)
                    visit(cell, Place(column, row));
    }
};

}  // namespace Orvex
