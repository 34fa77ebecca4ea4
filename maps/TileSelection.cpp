#include "maps/TileSelection.h"

#include "maps/Mercator.h"

namespace Corvane::Platform::Maps {

static constexpr size_t kMostTiles = 50;
static constexpr double kMostRings = 8;

TileSelection::TileSelection(const ViewPoint& view, int minLevel, int maxLevel) {
    if (minLevel > maxLevel) return;
    // As wide as the diagonal of a square of which seven by seven cover the area.
    const double tileM = view.mapAreaRadiusM / 3.5 * std::sqrt(2.0);
    const double level =
        std::clamp(WebMercator::ToZoomLevel(tileM, view.latitudeDeg), double(minLevel), double(maxLevel));
    const int zoom = int(std::nearbyint(level));
    // At the poles a tile has no width.
    reach = int(std::min(
        kMostRings, std::ceil(view.mapAreaRadiusM / WebMercator::FromZoomLevel(zoom, view.latitudeDeg))));
    middle = TileCoord(zoom, int64_t(std::floor(WebMercator::FromLongitude(view.longitudeDeg, zoom))),
                       int64_t(std::floor(WebMercator::FromLatitude(view.latitudeDeg, zoom))));
}

std::vector<TileCoord> TileSelection::Tiles() const {
    static const std::vector<RingTileCoord> kRings = [] {
        std::vector<RingTileCoord> rings;
        for (int radius = 0; radius < kMostRings; ++radius) {
            const auto ring = NeighborRing(radius);
            rings.insert(rings.end(), ring.begin(), ring.end());
        }
        rings.resize(kMostTiles);
        return rings;
    }();
    std::vector<TileCoord> tiles;
    for (const RingTileCoord& step : kRings) {
        if (step.ring > reach) break;
        const TileCoord tile(middle.zoom, middle.x + step.x, middle.y + step.y);
        // Beyond the last row it would be the same once more.
        if (std::ranges::find(tiles, tile) == tiles.end()) tiles.push_back(tile);
    }
    const auto distance = [this](const TileCoord& tile) {
        const int columns = 1 << middle.zoom, across = std::abs(tile.x - middle.x);
        const int64_t x = std::min(across, columns - across), y = tile.y - middle.y;
        return x * x + y * y;
    };
    std::ranges::stable_sort(tiles, {}, distance);
    return tiles;
}

}  // namespace Corvane::Platform::Maps
