#pragma once

#include <array>
#include <span>
#include <vector>

#include "maps/MapTile.h"
#include "standins/server/town/Town.h"

namespace Orvex::StandIns {

// What a tile of the map shows of the town: the finer, the more.
class TownTile {
public:
    using FeatureKind = Corvane::Platform::Maps::FeatureKind;
    using MapLayer = Corvane::Platform::Maps::MapLayer;

    // Points go from 0 to 1 within the tile, y to the north.
    struct Area {
        MapLayer layer;
        FeatureKind kind;
        int heightM = 0;
        std::vector<Town::Point> triangles{};  // counter-clockwise
    };
    struct Line {
        FeatureKind kind;
        std::vector<Town::Point> points{};
    };
    struct Name {
        std::string text;
        Town::Point at;
        int size;
    };

    explicit TownTile(const Corvane::Platform::Maps::TileCoord& coord);

    std::vector<Area> areas;
    std::vector<Line> lines;
    std::vector<Name> names;

private:
    Town::Point Local(const Town::Point& point) const { return (point - _corner) / _blocks; }
    bool Reaches(const Town::Point& point, double blocks) const;
    void Cover(Area& area, std::span<const Town::Point> convex) const;
    void Keep(Area area);

    void AddRivers();
    void AddLakes();
    void AddGreen();
    void AddBlocks();
    using Corners = std::array<Town::Point, 4>;
    void AddPark(int64_t x, int64_t y, const Corners& corners);
    void AddSite(Town::Site site, const Corners& corners);
    void AddHouses(int64_t x, int64_t y, const Corners& corners);
    void AddStreets();
    void AddStreet(int64_t line, bool north);
    void AddPath(const Town::Point& start, const Town::Point& end);
    void AddNames();
    void AddName(std::string text, const Town::Point& at, int size);

    const int _level;
    const double _blocks;  // along an edge
    const Town::Point _corner;
    const int64_t _x, _y, _count;  // the blocks around it
};

}  // namespace Orvex::StandIns
