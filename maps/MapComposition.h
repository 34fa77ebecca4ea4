#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "maps/TileCoord.h"
#include "protocol/world/MapComposition.pb.h"
#include "runtime/text/Version.h"

namespace Corvane::Platform::Maps {

using Proto::TEMP::MapArea;
using Proto::TEMP::MapProvider;
using MapProviderPtr = std::shared_ptr<const MapProvider>;

// Who serves the map where: areas in the order in which they count, and the providers that they name.
class MapComposition {
public:
    // Raises a failure for settings that contradict themselves.
    explicit MapComposition(const Proto::TEMP::MapCompositionRoot& settings);

    // None where no area has a map of that level.
    struct Source {
        MapProviderPtr provider;
        int epoch = 0;

        explicit operator bool() const { return provider != nullptr; }
        // Whether tiles from both are the same.
        bool operator==(const Source& other) const;
    };
    // Areas for newer clients than that don't count.
    Source Find(const TileCoord& tile, const std::optional<Orvex::Version>& client = {}) const;

    int MinLevel() const { return _minLevel; }
    int MaxLevel() const { return _maxLevel; }

private:
    std::vector<MapArea> _areas;
    std::map<std::string, MapProviderPtr, std::less<>> _providers;
    int _minLevel = INT32_MAX, _maxLevel = INT32_MIN;
};

// How many levels coarser the bundle is that holds the tiles of a level; none when there is no such bundle.
std::optional<int> BundleZoomOffset(const MapProvider& provider, int level);

}  // namespace Corvane::Platform::Maps
