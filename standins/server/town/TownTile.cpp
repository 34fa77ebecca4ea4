/*
 * Turns one map tile into triangles, lines and names, all worked out from Town and the tile's
 * coordinates. The constructor runs everything: water first, then single blocks from level 15 up
 * or coarse patches below it, then streets and names. Shapes are laid out in blocks; Local brings
 * them into the tile's 0 to 1, Cover clips them and cuts them into triangles, and Keep stores what
 * is left. Samples, patches and bends sit on grids counted from the map's origin, so that those of
 * neighbouring tiles meet.
 */
#include "standins/server/town/TownTile.h"

namespace Orvex::StandIns {

using Corvane::Platform::Maps::TileCoord;
using Town::Point;

// The part of a convex shape in the unit square.
static std::vector<Point> Clip(std::vector<Point> shape) {
    // Cuts along one edge of the square after another: side 0 keeps x from 0 up, side 1 keeps x up
    // to 1, sides 2 and 3 do the same for y. The lambda gives the distance to that edge, negative
    // outside. A cut leaves a convex shape convex, so the next one can work on its result.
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
            // A side that crosses the edge adds the crossing. With 0.2 inside and 0.3 outside, mix
            // goes 0.2 / 0.5 = 0.4 of the way from a to b. The signs differ here, so the divisor
            // isn't 0.
            if ((inA >= 0) != (inB >= 0)) kept.push_back(glm::mix(a, b, inA / (inA - inB)));
        }
        shape = std::move(kept);
    }
    return shape;
}

// Halves with each level: 48 blocks at level 13, 12 at level 15, 3 at level 17.
static double BlocksOf(int level) { return Town::kBlocksPerTile17 * std::exp2(17 - level); }

// Tile rows count from the north but blocks from the south, so the row is turned over: at zoom 1,
// row 1 starts at 0. Members are initialised in the order of their declaration, and the later ones
// are computed from _blocks and _corner, so the class must keep that order.
TownTile::TownTile(const TileCoord& coord)
    : _level(coord.zoom),
      _blocks(BlocksOf(coord.zoom)),
      _corner(coord.x * _blocks, (std::exp2(coord.zoom) - coord.y - 1) * _blocks),
      _x(int64_t(std::floor(_corner.x)) - 3),  // streets are bent by up to three blocks
      _y(int64_t(std::floor(_corner.y)) - 3),
      _count(int64_t(std::ceil(_blocks)) + 6) {
    AddRivers();
    AddLakes();
    if (_level >= 15)
        AddBlocks();
    else
        AddGreen();
    AddStreets();
    if (_level <= 15) AddNames();
}

bool TownTile::Reaches(const Point& point, double blocks) const {
    const Point away = glm::abs(Local(point) - 0.5);
    return std::max(away.x, away.y) < 0.5 + blocks / _blocks;
}

// Adds a fan around the first corner left by clipping, which is right only for a convex shape. The
// corners must come counter-clockwise, since the triangles take over their order. Fewer than three
// corners add nothing.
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
    // Goes from one band below the tile to one above, so that a river winding into a neighbouring
    // band is still found. From y 100 to 103 that means bands 1 to 3.
    const auto firstBand = int64_t(std::floor(_corner.y / Town::kRiverBand)) - 1;
    for (int64_t band = firstBand; double(band - 1) * Town::kRiverBand < _corner.y + _blocks; ++band) {
        Area river{MapLayer::WATER, FeatureKind::RIVER};
        // Slices start at multiples of the step, so two tiles of a level sample the river at the
        // same x and its banks meet at their common edge.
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

// Slices around the middle, since the shore has bays.
void TownTile::AddLakes() {
    const auto square = [](double blocks) { return int64_t(std::floor(blocks / Town::kLakeSide)); };
    for (int64_t x = square(_corner.x); x <= square(_corner.x + _blocks); ++x)
        for (int64_t y = square(_corner.y); y <= square(_corner.y + _blocks); ++y) {
            const Town::Lake lake = Town::LakeIn(x, y);
            // Leaves out lakes with a radius under 1/160 of the tile's edge, 0.15 blocks at level
            // 14. A square without a lake has radius 0 and always ends here.
            if (lake.radius * 20 < _blocks / 8) continue;
            Area water{MapLayer::WATER, FeatureKind::LAKE};
            constexpr int kSlices = 28;
            const auto shore = [&](int slice) {
                // The remainder turns slice 28 back into 0, so the shore closes on the very point
                // where it began.
                const double angle = slice % kSlices * 2 * std::numbers::pi / kSlices;
                return lake.middle + Point(std::cos(angle), std::sin(angle)) * lake.ShoreAt(angle);
            };
            for (int slice = 0; slice < kSlices; ++slice)
                Cover(water, std::array{lake.middle, shore(slice), shore(slice + 1)});
            Keep(std::move(water));
        }
}

// From afar: patches of several blocks.
void TownTile::AddGreen() {
    const auto side = int64_t(std::max(_blocks / 12, 4.0));
    // Rounds down to a multiple of the side, below 0 too: -3 with side 4 gives -4, where a plain
    // remainder would give 0. At the map's western and southern edges _x and _y do start at -3.
    const auto floor = [side](int64_t value) { return value - ((value % side) + side) % side; };
    Area wood{MapLayer::LANDUSE, FeatureKind::WOOD}, park{MapLayer::LANDUSE, FeatureKind::PARK},
        town{MapLayer::LANDUSE, FeatureKind::URBAN_AREA};
    for (int64_t x = floor(_x); x < _x + _count; x += side)
        for (int64_t y = floor(_y); y < _y + _count; y += side) {
            const std::array corners{Town::Crossing(x, y), Town::Crossing(x + side, y),
                                     Town::Crossing(x + side, y + side), Town::Crossing(x, y + side)};
            // The block in the middle decides for the whole patch.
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
                // Paths, ponds, houses and sites appear at level 17 alone. The park's green is
                // already stored, so its pond comes after it in areas.
                if (_level == 17 && ground == Town::Ground::Park) AddPark(x, y, corners);
            } else if (ground == Town::Ground::Houses && _level == 17) {
                for (Point& corner : corners)
                    corner = glm::mix(corner, middle, 0.24);  // leaves room for streets
                const Town::Site site = Town::SiteOf(x, y);
                // A church or school is placed as a whole, so near water the block gets houses
                // instead, which AddHouses tests lot by lot.
                if (site == Town::Site::Houses || Town::ToWater(middle) < 0.6)
                    AddHouses(x, y, corners);
                else
                    AddSite(site, corners);
            }
        }
}

// Here u runs from west to east and v from south to north, between corners listed
// counter-clockwise from the south-west. What is placed this way follows the bends of the block.
static Point At(const std::array<Point, 4>& corners, double u, double v) {
    return glm::mix(glm::mix(corners[0], corners[1], u), glm::mix(corners[3], corners[2], u), v);
}

// A path from corner to corner, perhaps a second one, and a pond beside them.
void TownTile::AddPark(int64_t x, int64_t y, const Corners& corners) {
    enum About : uint32_t { kSecond = 500, kPond, kPondSide };
    const Point middle = At(corners, 0.5, 0.5);
    for (const int start : {0, 1}) {
        if (start && Town::Chance(x, y, kSecond) < 0.4) break;
        const std::array ends{corners[size_t(start)], middle, corners[size_t(start) + 2]};
        // A path goes in two halves, and each needs both its ends more than 0.1 from the water. A
        // wet corner costs one half, a wet middle both.
        for (size_t part = 0; part < 2; ++part)
            if (std::min(Town::ToWater(ends[part]), Town::ToWater(ends[part + 1])) > 0.1)
                AddPath(ends[part], ends[part + 1]);
    }
    if (Town::Chance(x, y, kPond) > 0.45) return;
    const bool east = Town::Chance(x, y, kPondSide) < 0.5;
    // Keeps the pond off the diagonal paths: in a square block its middle is 0.24 away from them,
    // measured along u, and the shore uses up about 0.18 of that at most.
    const Point pond = At(corners, east ? 0.74 : 0.26, 0.5);
    Area water{MapLayer::WATER, FeatureKind::LAKE};
    std::array<Point, 12> shore;
    for (size_t i = 0; i < shore.size(); ++i) {
        const double angle = double(i) * 2 * std::numbers::pi / shore.size();
        shore[i] = pond + Point(0.1 * std::cos(angle), 0.15 * std::sin(angle));
    }
    Cover(water, shore);
    Keep(std::move(water));
}

// One large house in the middle of a paved block.
void TownTile::AddSite(Town::Site site, const Corners& corners) {
    const bool church = site == Town::Site::Church;
    Area square{MapLayer::LANDUSE, church ? FeatureKind::PEDESTRIAN : FeatureKind::PARKING};
    Cover(square, corners);
    Keep(std::move(square));
    Area house{MapLayer::BUILDINGS, church ? FeatureKind::PLACE_OF_WORSHIP : FeatureKind::SCHOOL,
               church ? 30 : 12};
    // Its wings meet in whole sides, so that nothing shows of them inside.
    const auto wing = [&](double west, double south, double east, double north) {
        Cover(house, std::array{At(corners, west, south), At(corners, east, south), At(corners, east, north),
                                At(corners, west, north)});
    };
    if (church) {
        // A cross: the long strip is cut at 0.55 and 0.7, just where the arms join it.
        wing(0.1, 0.42, 0.55, 0.58), wing(0.55, 0.42, 0.7, 0.58), wing(0.7, 0.42, 0.85, 0.58);
        wing(0.55, 0.25, 0.7, 0.42), wing(0.55, 0.58, 0.7, 0.75);
    } else {
        wing(0.1, 0.1, 0.3, 0.35), wing(0.3, 0.1, 0.9, 0.35), wing(0.1, 0.35, 0.3, 0.9);
    }
    Keep(std::move(house));
}

// Lots along the four sides of the block, some of them yards.
void TownTile::AddHouses(int64_t x, int64_t y, const Corners& corners) {
    // Each number starts a range of its own for Chance, so that one decision about a lot doesn't
    // settle another. Sides are 8 apart and have four lots at most, so the largest offset is 25
    // and no range runs into the next or into AddPark's.
    enum About : uint32_t { kLots = 100, kYard = 200, kFront = 300, kBack = 400, kWing = 450 };
    const double density = Town::DensityOf(x, y), depth = density > 0.5 ? 0.3 : 0.26;
    const auto inBlock = [&](double u, double v) { return At(corners, u, v); };
    for (uint32_t side = 0; side < 4; ++side) {
        const bool isShort = side % 2;  // between the corner houses
        const int more = Town::Chance(x, y, kLots + side) < 0.5;
        const int lots = (isShort ? 1 : density > 0.5 ? 3 : 2) + more;
        // Sides 0 and 2 fill the corners, so the short sides start beyond their depth. With a
        // depth of 0.3, two lots share the stretch from 0.34 to 0.66, 0.16 each.
        const double from = isShort ? depth + 0.04 : 0, width = (1 - 2 * from) / lots;
        for (int lot = 0; lot < lots; ++lot) {
            const uint32_t about = side * 8 + uint32_t(lot);
            // The denser the district, the fewer the yards: at density 0.5 a chance above 0.8
            // leaves the lot empty, at density 1 none does.
            if (Town::Chance(x, y, kYard + about) > 0.6 + density * 0.4) continue;
            const double gap = density > 0.55 ? 0.005 : 0.045;
            const double a = from + width * lot + gap, b = from + width * (lot + 1) - gap;
            const double front = density > 0.5 ? 0 : 0.05 * Town::Chance(x, y, kFront + about);
            const double back = depth * (0.7 + 0.3 * Town::Chance(x, y, kBack + about));
            // Turns the same lot around the block by quarter turns, from the south side over east
            // and north to the west. Turning keeps the corners counter-clockwise, as Cover needs
            // them; mirroring would not.
            const auto place = [&](double along, double in) {
                return side == 0   ? inBlock(along, in)
                       : side == 1 ? inBlock(1 - in, along)
                       : side == 2 ? inBlock(1 - along, 1 - in)
                                   : inBlock(in, 1 - along);
            };
            if (Town::ToWater(place((a + b) / 2, (front + back) / 2)) < 0.25) continue;
            Area house{MapLayer::BUILDINGS, FeatureKind::RESIDENTIAL, int(6 + density * 14)};
            const auto part = [&](double from, double to, double near, double far) {
                Cover(house,
                      std::array{place(from, near), place(to, near), place(to, far), place(from, far)});
            };
            // Some wide lots in thinly built districts get an L: the front strip is split at the
            // corner so that the wing behind it meets a whole side.
            const double corner = glm::mix(a, b, 0.45), half = glm::mix(front, back, 0.55);
            if (density < 0.55 && b - a > 0.2 && Town::Chance(x, y, kWing + about) < 0.4)
                part(a, corner, front, half), part(corner, b, front, half), part(a, corner, half, back);
            else
                part(a, b, front, back);
            Keep(std::move(house));
        }
    }
}

void TownTile::AddStreets() {
    // Lines are picked by their number on the globe, so neighbouring tiles agree on which streets
    // to show.
    const int step = _level >= 15 ? 1 : _level >= 13 ? 6 : 24;
    for (const bool north : {false, true}) {
        const int64_t from = north ? _x : _y;
        for (int64_t line = from; line < from + _count; ++line)
            if (line % step == 0) AddStreet(line, north);
    }
}

// Which part of the way between two points lies in the tile.
static std::pair<double, double> Inside(const Point& a, const Point& b) {
    // Narrows the way axis by axis to where it is between 0 and 1. From x -0.5 to 1.5 at y 0.5 it
    // gives 0.25 to 0.75: y doesn't change, so its limits are infinite and cut nothing. A way that
    // misses the tile ends with from no less than to.
    double from = 0, to = 1;
    for (int axis = 0; axis < 2; ++axis) {
        const double way = b[axis] - a[axis], low = -a[axis] / way, high = (1 - a[axis]) / way;
        from = std::max(from, std::min(low, high));
        to = std::min(to, std::max(low, high));
    }
    return {from, to};
}

void TownTile::AddPath(const Point& start, const Point& end) {
    const Point a = Local(start), b = Local(end);
    const auto [from, to] = Inside(a, b);
    if (from < to) lines.push_back({FeatureKind::PATH, {glm::mix(a, b, from), glm::mix(a, b, to)}});
}

void TownTile::AddStreet(int64_t line, bool north) {
    constexpr FeatureKind kKinds[] = {FeatureKind::MINOR_ROAD, FeatureKind::MAJOR_ROAD, FeatureKind::HIGHWAY};
    // The kinds must stand in the order of Town::Street, whose value is the index.
    const FeatureKind kind = kKinds[Town::StreetOf(line)];
    const int64_t stride = _level >= 13 ? 1 : 4;  // from afar a bend less doesn't show
    const int64_t begin = (north ? _y : _x) / stride * stride;
    bool open = false;
    for (int64_t at = begin; at < (north ? _y : _x) + _count; at += stride) {
        const int64_t x = north ? line : at, y = north ? at : line;
        const Point a = Local(Town::Crossing(x, y)),
                    b = Local(north ? Town::Crossing(x, y + stride) : Town::Crossing(x + stride, y));
        const auto [from, to] = Inside(a, b);
        // A missing street or a stretch outside the tile ends the line, so that the next piece
        // doesn't get joined across the gap. With a stride of 4, only the first crossing of the
        // stretch is asked.
        if (from >= to || !Town::Leads(x, y, north)) {
            open = false;
            continue;
        }
        if (!open || from > 0) lines.push_back({kind, {glm::mix(a, b, from)}});
        lines.back().points.push_back(glm::mix(a, b, to));
        // The end is still 1 only if nothing was cut off there; then the next piece begins at this
        // point and needs just its own end added.
        open = to == 1;
    }
}

void TownTile::AddName(std::string text, const Point& at, int size) {
    // The upper edges are left out, so a name right on the border between two tiles belongs to one
    // of them.
    if (at.x >= 0 && at.x < 1 && at.y >= 0 && at.y < 1) names.push_back({std::move(text), at, size});
}

void TownTile::AddNames() {
    const auto town = [](double blocks) { return int64_t(std::floor(blocks / Town::kTownSide)); };
    // Below level 13 only towns with both numbers divisible by the step are named: every second
    // one each way at level 12, every eighth at level 10.
    const int64_t step = _level >= 13 ? 1 : int64_t(std::exp2(13 - _level));  // fewer from afar
    for (int64_t x = town(_corner.x); x <= town(_corner.x + _blocks); ++x)
        for (int64_t y = town(_corner.y); y <= town(_corner.y + _blocks); ++y) {
            if (x % step || y % step) continue;
            const Point at = Local(Town::MiddleOf(x, y));
            AddName(Town::NameOf(x, y), at, 36);
        }
    if (_level < 12) return;
    constexpr int64_t kApart = 96;
    for (int64_t x = int64_t(std::floor(_corner.x / kApart)); double(x * kApart) < _corner.x + _blocks; ++x)
        for (int64_t band = int64_t(std::floor(_corner.y / Town::kRiverBand)) - 1;
             double(band - 1) * Town::kRiverBand < _corner.y + _blocks; ++band) {
            // Rivers are named at fixed places, x 48, 144 and so on, whichever tile asks; AddName
            // then drops those outside this one.
            const double along = (double(x) + 0.5) * kApart;
            AddName(Town::NameOfRiver(band), Local({along, Town::RiverMiddle(along, band)}), 28);
        }
}

}  // namespace Orvex::StandIns
