#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Corvane::Platform::Maps {

// A tile of the map. Columns go around the globe, rows end at its edges.
struct TileCoord {
    TileCoord() = default;
    TileCoord(int zoom, int64_t x, int64_t y);

    // The coarser tile that it lies in.
    TileCoord Parent(int levels) const;
    // Tells all tiles of all levels apart, also on disk.
    uint64_t Index() const;
    std::string ToString() const;

    bool operator==(const TileCoord&) const = default;

    int zoom = 0, x = 0, y = 0;
};

// Steps from a tile to those around it, ring by ring and clockwise from the east; y grows to the south.
struct RingTileCoord {
    int x, y, ring;
};
std::vector<RingTileCoord> NeighborRing(int radius);

}  // namespace Corvane::Platform::Maps

template <>
struct std::hash<Corvane::Platform::Maps::TileCoord> {
    size_t operator()(const Corvane::Platform::Maps::TileCoord& coord) const { return coord.Index(); }
};
