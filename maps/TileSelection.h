#pragma once

#include <string>
#include <vector>

#include "maps/TileCoord.h"

namespace Corvane::Platform::Maps {

// From where the map is seen, and how far.
struct ViewPoint {
    double longitudeDeg = 0, latitudeDeg = 0;
    double mapAreaRadiusM = 0, gameAreaRadiusM = 0;
};

// The tiles that a view needs: at most 50, those nearest to its middle first.
struct TileSelection {
    TileSelection() = default;
    TileSelection(const ViewPoint& view, int minLevel, int maxLevel);

    std::vector<TileCoord> Tiles() const;
    bool operator==(const TileSelection&) const = default;

    TileCoord middle;
    int reach = -1;  // in tiles
};

}  // namespace Corvane::Platform::Maps
