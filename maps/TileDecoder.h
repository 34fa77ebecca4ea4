#pragma once

#include "maps/MapComposition.h"
#include "maps/MapTile.h"
#include "maps/TileContainer.h"
#include "maps/TileData.h"

// From a tile's bytes to its features; any thread. Both raise a failure for bytes that are no such tile.
namespace Corvane::Platform::Maps {

// Older tiles tell only how things look; the provider's rules say what they are.
MapTilePtr DecodeVectorTile(const TileSecrets& secrets, const MapProvider& provider, const TileData& data,
                            std::string_view language);
// Newer ones say it themselves.
MapTilePtr DecodeBundleTile(const TileData& data, std::string_view language);

// The name for that language; the one without a language serves all others.
template <class Localizations>
std::string LocalName(const Localizations& localizations, std::string_view language) {
    std::string name;
    for (const auto& entry : localizations) {
        if (entry.language() == language) return entry.name();
        if (entry.language().empty()) name = entry.name();
    }
    return name;
}

}  // namespace Corvane::Platform::Maps
