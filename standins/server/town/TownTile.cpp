#include "standins/server/town/TownTile.h"

namespace Orvex::StandIns {

using Corvane::Platform::Maps::TileCoord;
using Town::Point;

// The part of a convex shape in the unit square.
static std::vector<Point> Clip(std::vector<Point> shape) {
    for (int side = 0; side < 4 && !shape.empty(); ++side) {
        const auto inside = [&](const Point& p) {
            const double along = side < 2 ? p.x : p.y;
            return side % 2 ? 1 - along : along;
        };
        std::vector<Point> kept;
        for (size_t i = 0; i < shape.size(); ++i) {
            const Point &a = shape[i], &b = shape[(i + 1) % shape.size()];
            const double inA = inside(a), inB = inside(b);
            if (inA >= 0) kept.push_back(a);
            if ((inA >= 0) != (inB >= 0)) kept.push_back(glm::mix(a, b, inA / (inA - inB)));
        }
        shape = std::move(kept);
    }
    return shape;
}

static double BlocksOf(int level) { return Town::kBlocksPerTile17 * std::exp2(17 - level); }

TownTile::TownTile(const TileCoord& coord)
    : _level(coord.zoom),
      _blocks(BlocksOf(coord.zoom)),
      _corner(coord.x * _blocks, (std::exp2(coord.zoom) - coord.y - 1) * _blocks),
      _x(int64_t(std::floor(_corner.x)) - 3),  // streets are bent by up to three blocks
      _y(int64_t(std::floor(_corner.y)) - 3),
      _count(int64_t(std::ceil(_blocks)) + 6) {
    AddRivers();
    if (_level >= 15)
        AddBlocks();
    else
        AddGreen();
    AddStreets();
    if (_level < 15) AddNames();
}

bool TownTile::Reaches(const Point& point, double blocks) const {
    const Point away = glm::abs(Local(point) - 0.5);
    return std::max(away.x, away.y) < 0.5 + blocks / _blocks;
}

void TownTile::Cover(Area& area, std::span<const Point> convex) const {
    std::vector<Point> shape;
    for (const Point& corner : convex) shape.push_back(Local(corner));
    shape = Clip(std::move(shape));
    for (size_t i = 2; i < shape.size(); ++i)
        area.triangles.insert(area.triangles.end(), {shape[0], shape[i - 1], shape[i]});
}
void TownTile::Keep(Area area) {
    if (!area.triangles.empty()) areas.push_back(std::move(area));
}

void TownTile::AddRivers() {
    const double step = _level >= 15 ? 0.25 : _blocks / 24;
    const auto firstBand = int64_t(std::floor(_corner.y / Town::kRiverBand)) - 1;
    for (int64_t band = firstBand; double(band - 1) * Town::kRiverBand < _corner.y + _blocks; ++band) {
        Area river{MapLayer::WATER, FeatureKind::RIVER};
        const double start = std::floor(_corner.x / step) * step;
        for (double x = start; x < _corner.x + _blocks; x += step) {
            const double from = Town::RiverMiddle(x, band), to = Town::RiverMiddle(x + step, band);
            const double half = Town::RiverHalf(x, band), next = Town::RiverHalf(x + step, band);
            Cover(river, std::array{Point(x, from - half), Point(x + step, to - next),
                                    Point(x + step, to + next), Point(x, from + half)});
        }
        Keep(std::move(river));
    }
}

// From afar: patches of several blocks.
void TownTile::AddGreen() {
    const auto side = int64_t(std::max(_blocks / 12, 4.0));
    const auto floor = [side](int64_t value) { return value - ((value % side) + side) % side; };
    Area wood{MapLayer::LANDUSE, FeatureKind::WOOD}, park{MapLayer::LANDUSE, FeatureKind::PARK},
        town{MapLayer::LANDUSE, FeatureKind::URBAN_AREA};
    for (int64_t x = floor(_x); x < _x + _count; x += side)
        for (int64_t y = floor(_y); y < _y + _count; y += side) {
            const std::array corners{Town::Crossing(x, y), Town::Crossing(x + side, y),
                                     Town::Crossing(x + side, y + side), Town::Crossing(x, y + side)};
            const Town::Ground ground = Town::GroundOf(x + side / 2, y + side / 2);
            if (ground == Town::Ground::Wood)
                Cover(wood, corners);
            else if (ground == Town::Ground::Park)
                Cover(park, corners);
            else if (Town::DensityOf(x + side / 2, y + side / 2) > 0.5)
                Cover(town, corners);
        }
    for (Area* area : {&town, &park, &wood}) Keep(std::move(*area));
}

void TownTile::AddBlocks() {
    for (int64_t x = _x; x < _x + _count; ++x)
        for (int64_t y = _y; y < _y + _count; ++y) {
            std::array corners{Town::Crossing(x, y), Town::Crossing(x + 1, y), Town::Crossing(x + 1, y + 1),
                               Town::Crossing(x, y + 1)};
            const Point middle = (corners[0] + corners[1] + corners[2] + corners[3]) / 4.0;
            if (!Reaches(middle, 1.2)) continue;
            const Town::Ground ground = Town::GroundOf(x, y);
            if (ground == Town::Ground::Park || ground == Town::Ground::Wood) {
                Area green{MapLayer::LANDUSE,
                           ground == Town::Ground::Park ? FeatureKind::PARK : FeatureKind::WOOD};
                Cover(green, corners);
                Keep(std::move(green));
            } else if (ground == Town::Ground::Houses && _level == 17) {
                for (Point& corner : corners)
                    corner = glm::mix(corner, middle, 0.24);  // leaves room for streets
                AddHouses(x, y, corners);
            }
        }
}

// Lots along the four sides of the block, some of them yards.
void TownTile::AddHouses(int64_t x, int64_t y, const std::array<Point, 4>& corners) {
    enum About : uint32_t { kLots = 100, kYard = 200, kFront = 300, kBack = 400 };
    const double density = Town::DensityOf(x, y), depth = density > 0.5 ? 0.3 : 0.26;
    const auto inBlock = [&](double u, double v) {
        return glm::mix(glm::mix(corners[0], corners[1], u), glm::mix(corners[3], corners[2], u), v);
    };
    for (uint32_t side = 0; side < 4; ++side) {
        const bool isShort = side % 2;  // between the corner houses
        const int more = Town::Chance(x, y, kLots + side) < 0.5;
        const int lots = (isShort ? 1 : density > 0.5 ? 3 : 2) + more;
        const double from = isShort ? depth + 0.04 : 0, width = (1 - 2 * from) / lots;
        for (int lot = 0; lot < lots; ++lot) {
            const uint32_t about = side * 8 + uint32_t(lot);
            if (Town::Chance(x, y, kYard + about) > 0.6 + density * 0.4) continue;
            const double gap = density > 0.55 ? 0.005 : 0.045;
            const double a = from + width * lot + gap, b = from + width * (lot + 1) - gap;
            const double front = density > 0.5 ? 0 : 0.05 * Town::Chance(x, y, kFront + about);
            const double back = depth * (0.7 + 0.3 * Town::Chance(x, y, kBack + about));
            const auto place = [&](double along, double in) {
                return side == 0   ? inBlock(along, in)
                       : side == 1 ? inBlock(1 - in, along)
                       : side == 2 ? inBlock(1 - along, 1 - in)
                                   : inBlock(in, 1 - along);
            };
            const std::array shape{place(a, front), place(b, front), place(b, back), place(a, back)};
            if (Town::ToRiver((shape[0] + shape[2]) / 2.0) < 0.15) continue;
            Area house{MapLayer::BUILDINGS, FeatureKind::RESIDENTIAL, int(6 + density * 14)};
            Cover(house, shape);
            Keep(std::move(house));
        }
    }
}

void TownTile::AddStreets() {
    const int step = _level >= 15 ? 1 : _level >= 13 ? 6 : 24;
    for (const bool north : {false, true}) {
        const int64_t from = north ? _x : _y;
        for (int64_t line = from; line < from + _count; ++line)
            if (line % step == 0) AddStreet(line, north);
    }
}

void TownTile::AddStreet(int64_t line, bool north) {
    constexpr FeatureKind kKinds[] = {FeatureKind::MINOR_ROAD, FeatureKind::MAJOR_ROAD, FeatureKind::HIGHWAY};
    const FeatureKind kind = kKinds[Town::StreetOf(line)];
    const int64_t stride = _level >= 13 ? 1 : 4;  // from afar a bend less doesn't show
    const int64_t begin = (north ? _y : _x) / stride * stride;
    bool open = false;
    for (int64_t at = begin; at < (north ? _y : _x) + _count; at += stride) {
        const int64_t x = north ? line : at, y = north ? at : line;
        const Point a = Local(Town::Crossing(x, y)),
                    b = Local(north ? Town::Crossing(x, y + stride) : Town::Crossing(x + stride, y));
        double from = 0, to = 1;  // what lies in the tile
        for (int axis = 0; axis < 2; ++axis) {
            const double way = b[axis] - a[axis], low = -a[axis] / way, high = (1 - a[axis]) / way;
            from = std::max(from, std::min(low, high));
            to = std::min(to, std::max(low, high));
        }
        if (from >= to || !Town::Leads(x, y, north)) {
            open = false;
            continue;
        }
        if (!open || from > 0) lines.push_back({kind, {glm::mix(a, b, from)}});
        lines.back().points.push_back(glm::mix(a, b, to));
        open = to == 1;
    }
}

void TownTile::AddNames() {
    const auto town = [](double blocks) { return int64_t(std::floor(blocks / Town::kTownSide)); };
    const int64_t step = _level >= 13 ? 1 : int64_t(std::exp2(13 - _level));  // fewer from afar
    for (int64_t x = town(_corner.x); x <= town(_corner.x + _blocks); ++x)
        for (int64_t y = town(_corner.y); y <= town(_corner.y + _blocks); ++y) {
            if (x % step || y % step) continue;
            const Point at = Local(Town::MiddleOf(x, y));
            if (at.x >= 0 && at.x < 1 && at.y >= 0 && at.y < 1) names.push_back({Town::NameOf(x, y), at, 36});
        }
}

}  // namespace Orvex::StandIns
