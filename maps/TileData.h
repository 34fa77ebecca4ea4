#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "maps/TileCoord.h"

namespace Corvane::Platform::Maps {

// A tile as it came over the network and lies in the cache.
struct TileData {
    TileCoord coord;
    int epoch = 0;
    std::string tile, labels;
};
using TileDataPtr = std::shared_ptr<const TileData>;

}  // namespace Corvane::Platform::Maps
