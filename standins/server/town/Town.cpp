/*
 * Computes an endless town from nothing but hashed whole numbers. The same coordinates give the
 * same result in any order and on any thread, so neighbouring tiles agree without sharing state.
 * Points are measured in blocks, with y growing to the north. Noise bends a square grid into
 * streets, and the distance to rivers and lakes then decides which lanes exist and what a block is
 * used for. The searches for spots and greens build on these same rules, so they agree with what
 * is drawn.
 */
#include "standins/server/town/Town.h"

#include "maps/Mercator.h"

namespace Orvex::StandIns::Town {

namespace WebMercator = Corvane::Platform::Maps::WebMercator;

namespace {

// Each value separates one use of the hash from the others at the same coordinates. Changing a
// number moves or renames what depends on it all over the map, so new ones belong at the end.
enum About : uint32_t {
    kBendX = 1,
    kBendY,
    kShakeX,
    kShakeY,
    kRiverWide,
    kRiverNarrow,
    kRiverWidth,
    kGreen,
    kGreenBlock,
    kDensity,
    kGoneEast,
    kGoneNorth,
    kTownX,
    kTownY,
    kTownName,
    kRiverName,
    kLake,
    kLakeX,
    kLakeY,
    kLakeTurn,
    kChurch,
    kSchool
};

// Brings negative numbers into range, too: Around(-1, 8) is 7, where a plain % would give -1.
int64_t Around(int64_t x, int64_t count) { return (x % count + count) % count; }

// Each round folds the upper half into the lower before multiplying, so that nearby coordinates
// give unrelated results. Unsigned overflow is intended. It doesn't wrap x; callers do so in their
// own unit.
uint32_t Hash(int64_t x, int64_t y, uint32_t about) {
    uint64_t hash =
        uint64_t(x) * 0x9E3779B97F4A7C15u ^ uint64_t(y) * 0xC2B2AE3D27D4EB4Fu ^ about * 0x165667B19E3779F9u;
    hash = (hash ^ hash >> 32) * 0xD6E8FEB86659FD93u;
    hash = (hash ^ hash >> 32) * 0xD6E8FEB86659FD93u;
    return uint32_t(hash >> 32);
}

}  // namespace

// Mercator rows grow to the south, so y is turned round by taking it from the 2^17 rows of zoom
// 17. ToPlace() undoes the same steps in reverse.
Point FromPlace(const LatLng& place) {
    return Point(WebMercator::FromLongitude(place.Longitude, 17),
                 std::exp2(17) - WebMercator::FromLatitude(place.Latitude, 17)) *
           double(kBlocksPerTile17);
}
LatLng ToPlace(const Point& point) {
    const Point tiles = point / double(kBlocksPerTile17);
    return {WebMercator::ToLatitude(std::exp2(17) - tiles.y, 17), WebMercator::ToLongitude(tiles.x, 17)};
}

// At least 0 and always below 1, so multiplying by a count and cutting off gives a valid index.
// Only x wraps, as the map closes from east to west but not over the poles.
double Chance(int64_t x, int64_t y, uint32_t about) {
    return Hash(Around(x, kBlocksAround), y, about) / 4294967296.0;
}
// Blends the random values at the four corners of a cell that is this many blocks wide, so the
// result stays within 0 and 1 and has no jumps between cells.
double Smooth(Point point, int blocks, uint32_t about) {
    point /= double(blocks);
    const Point cell = glm::floor(point);
    Point part = point - cell;
    // Computes 3p² - 2p³, which is flat at both ends, so no creases show at the edges of cells:
    // 0.25 becomes 0.15625.
    part *= part * (3.0 - 2.0 * part);
    // Corners are numbered in cells, so the wrap has to count cells as well, not blocks.
    const int64_t around = kBlocksAround / blocks, x = int64_t(cell.x), y = int64_t(cell.y);
    const auto corner = [&](int64_t east, int64_t north) {
        return Hash(Around(x + east, around), y + north, about) / 4294967296.0;
    };
    return glm::mix(glm::mix(corner(0, 0), corner(1, 0), part.x),
                    glm::mix(corner(0, 1), corner(1, 1), part.x), part.y);
}

// A grid, shaken a little and bent a lot.
Point Crossing(int64_t x, int64_t y) {
    const Point at{double(x), double(y)};
    const Point bend(Smooth(at, 12, kBendX) - 0.5, Smooth(at, 12, kBendY) - 0.5);
    // The bend moves a crossing by up to 2.2 blocks on each axis, the shake by up to 0.17.
    // Neighbours share nearly the same bend, which keeps blocks whole despite the long way.
    return at + bend * 4.4 + Point(Chance(x, y, kShakeX) - 0.5, Chance(x, y, kShakeY) - 0.5) * 0.34;
}

Street StreetOf(int64_t line) { return line % 24 == 0 ? Highway : line % 6 == 0 ? MainStreet : Lane; }
double HalfWidth(Street street) {
    // Indexed by the value of Street, so the order must follow that enum.
    constexpr double kWidths[] = {0.055, 0.085, 0.12};
    return kWidths[street];
}
// Tells whether the piece of street from this crossing to the next one north or east exists. Lanes
// are missing by chance in about 12 of 100 cases, and also where their middle or an end comes too
// close to water.
bool Leads(int64_t x, int64_t y, bool north) {
    if (StreetOf(north ? x : y) != Lane) return true;  // over bridges, too
    if (Chance(x, y, north ? kGoneNorth : kGoneEast) < 0.12) return false;
    const Point from = Crossing(x, y), to = north ? Crossing(x, y + 1) : Crossing(x + 1, y);
    return ToWater((from + to) / 2.0) >= 0.2 && ToWater(from) >= 0.05 && ToWater(to) >= 0.05;
}

// Each band has one river, which swings up to 11 + 1.5 = 12.5 blocks from the middle of the band.
// Multiplying the band by 97 takes each river's curve from another part of the noise.
double RiverMiddle(double x, int64_t band) {
    return (double(band) + 0.5) * kRiverBand + (Smooth({x, double(band) * 97}, 16, kRiverWide) - 0.5) * 22 +
           (Smooth({x, double(band) * 97}, 6, kRiverNarrow) - 0.5) * 3;
}
double RiverHalf(double x, int64_t band) {
    return 0.32 + 0.4 * Smooth({x, double(band) * 31}, 8, kRiverWidth);
}
// Whole multiples of the angle make the shore meet itself after a full turn. It reaches at most
// 1.35 times the radius.
double Lake::ShoreAt(double angle) const {
    return radius * (1 + 0.25 * std::sin(2 * angle + turn) + 0.1 * std::sin(3 * angle + 2 * turn));
}
Lake LakeIn(int64_t lakeX, int64_t lakeY) {
    const double size = Chance(lakeX, lakeY, kLake);
    // The same number decides whether there is a lake and how large it is, so radii run from 0.8
    // to 3.05. A radius of 0 means none.
    if (size > 0.45) return {};
    const Point at{0.3 + 0.4 * Chance(lakeX, lakeY, kLakeX), 0.3 + 0.4 * Chance(lakeX, lakeY, kLakeY)};
    return {(Point(lakeX, lakeY) + at) * double(kLakeSide), 0.8 + 5 * size,
            Chance(lakeX, lakeY, kLakeTurn) * 6};
}
// Negative inside of water. For rivers it measures straight north or south rather than to the
// nearest bank, so beside a slanting river the true distance is smaller.
double ToWater(Point point) {
    const int64_t band = int64_t(std::floor(point.y / kRiverBand));
    double nearest = 1e9;
    // Rivers swing far from the middle of their band, so the nearest may belong to the band above
    // or below.
    for (int64_t b = band - 1; b <= band + 1; ++b)
        nearest = std::min(nearest, std::abs(point.y - RiverMiddle(point.x, b)) - RiverHalf(point.x, b));
    // They lie so far inside of their squares that others can't be nearer.
    const Lake lake =
        LakeIn(int64_t(std::floor(point.x / kLakeSide)), int64_t(std::floor(point.y / kLakeSide)));
    const Point away = point - lake.middle;
    if (lake.radius > 0)
        nearest = std::min(nearest, glm::length(away) - lake.ShoreAt(std::atan2(away.y, away.x)));
    return nearest;
}

Ground GroundOf(int64_t x, int64_t y) {
    const Point middle =
        (Crossing(x, y) + Crossing(x + 1, y) + Crossing(x, y + 1) + Crossing(x + 1, y + 1)) / 4.0;
    if (ToWater(middle) < 0.1) return Ground::Water;
    // The smooth part makes patches several blocks wide, the other frays their edges. With 0.8 and
    // 0.6 the sum is 0.75, a wood; with 0.8 and 0.2 it is 0.65, a park.
    const double green = Smooth(Point(x, y), 6, kGreen) * 0.75 + Chance(x, y, kGreenBlock) * 0.25;
    return green > 0.74 ? Ground::Wood : green > 0.63 ? Ground::Park : Ground::Houses;
}
double DensityOf(int64_t x, int64_t y) { return Smooth(Point(x, y), 24, kDensity); }

Site SiteOf(int64_t x, int64_t y) {
    constexpr int64_t kDistrict = 12;
    // Rounds down for negative blocks, too: block -1 belongs to district -1, where whole division
    // would give 0 and make that district too large.
    const auto district = [](int64_t block) { return int64_t(std::floor(double(block) / kDistrict)); };
    const int64_t east = district(x), north = district(y),
                  inside = (y - north * kDistrict) * kDistrict + x - east * kDistrict;
    const auto blockOf = [&](uint32_t about) {
        return int64_t(Chance(east, north, about) * kDistrict * kDistrict);
    };
    // Each district of 144 blocks draws one number for each building. If both fall on the same
    // block, the church takes it and the district has no school.
    return inside == blockOf(kChurch)   ? Site::Church
           : inside == blockOf(kSchool) ? Site::School
                                        : Site::Houses;
}

// Returns the given place itself if nothing suitable turns up within 8 rings.
LatLng NearestSpot(const LatLng& place, Spot spot) {
    const Point from = FromPlace(place);
    const int64_t x = int64_t(std::floor(from.x)), y = int64_t(std::floor(from.y));
    Point best = from;
    double nearest = 1e9;
    const auto offer = [&](const Point& at) {
        if (const double way = glm::distance(at, from); way < nearest) nearest = way, best = at;
    };
    constexpr int64_t kReach = 8;
    // Ring by ring: what lies further out can't be nearer.
    for (int64_t ring = 0; ring <= kReach && nearest > double(ring) - 2; ++ring)
        for (int64_t i = x - ring; i <= x + ring; ++i)
            for (int64_t j = y - ring; j <= y + ring; ++j) {
                // Only the rim of the square is new; its inside was covered by earlier rings.
                if (std::max(std::abs(i - x), std::abs(j - y)) < ring) continue;
                if (spot == Spot::Park) {
                    if (const Ground ground = GroundOf(i, j);
                        ground == Ground::Park || ground == Ground::Wood)
                        offer((Crossing(i, j) + Crossing(i + 1, j + 1)) / 2.0);
                    continue;
                }
                for (const bool north : {false, true}) {
                    if (!Leads(i, j, north)) continue;
                    const Point start = Crossing(i, j), end = north ? Crossing(i, j + 1) : Crossing(i + 1, j);
                    const Point way = glm::normalize(end - start), side(-way.y, way.x);
                    // Steps to the left of the street, past its edge: 0.055 + 0.07 = 0.125 from
                    // the middle of a lane.
                    const Point at = (start + end) / 2.0 + side * (HalfWidth(StreetOf(north ? i : j)) + 0.07);
                    // Main streets and highways also lead over bridges, where the spot beside them
                    // would be in the water.
                    if (ToWater(at) > 0.15) offer(at);
                }
            }
    return ToPlace(best);
}

bool IsGreen(const LatLng& place) {
    constexpr double kRoom = 0.08;
    const Point at = FromPlace(place);
    if (ToWater(at) < kRoom) return false;
    const int64_t x = int64_t(std::floor(at.x)), y = int64_t(std::floor(at.y));
    // Crossings lie a little off, so it may be in the next block.
    for (int64_t i = x - 1; i <= x + 1; ++i)
        for (int64_t j = y - 1; j <= y + 1; ++j) {
            if (const Ground ground = GroundOf(i, j); ground != Ground::Park && ground != Ground::Wood)
                continue;
            const Point corners[] = {Crossing(i, j), Crossing(i + 1, j), Crossing(i + 1, j + 1),
                                     Crossing(i, j + 1)};
            // In the same order as the sides between the corners: south, east, north, west.
            const Street streets[] = {StreetOf(j), StreetOf(i + 1), StreetOf(j + 1), StreetOf(i)};
            bool inside = true;
            for (int side = 0; side < 4; ++side) {
                const Point way = glm::normalize(corners[(side + 1) % 4] - corners[side]),
                            to = at - corners[side];
                // With a unit direction, the cross product is the distance to the left of the
                // side. The corners run counterclockwise, so it is positive inside; beside a lane
                // it must exceed 0.055 + 0.08 = 0.135.
                inside &= way.x * to.y - way.y * to.x > HalfWidth(streets[side]) + kRoom;
            }
            if (inside) return true;
        }
    return false;
}

std::string NameOf(int64_t townX, int64_t townY) {
    constexpr const char* kBegin[] = {"Oak",   "Mill",   "Stone", "Ash",  "Elm", "Fern",
                                      "Gold",  "Hazel",  "Lake",  "Moor", "Nor", "Port",
                                      "Raven", "Silver", "Thorn", "West", "Win", "Yar"};
    constexpr const char* kEnd[] = {"bridge", "brook", "bury", "dale", "field", "ford", "gate", "ham",
                                    "haven",  "hill",  "ley",  "mere", "ton",   "wick", "wood", "worth"};
    const uint32_t name = Hash(Around(townX, kBlocksAround / kTownSide), townY, kTownName);
    // Dividing by 64 takes the ending from other bits. Otherwise both indices would share their
    // lowest bit, and even beginnings would meet only even endings.
    return std::string(kBegin[name % std::size(kBegin)]) + kEnd[name / 64 % std::size(kEnd)];
}
std::string NameOfRiver(int64_t band) {
    constexpr const char* kNames[] = {"Alder", "Brine",  "Cobble", "Dorn",   "Esker", "Fallow",
                                      "Gleam", "Hollow", "Ister",  "Linden", "Marl",  "Otter"};
    // Hashes no x, so a river keeps its name along its whole course.
    return std::string("River ") + kNames[Hash(0, band, kRiverName) % std::size(kNames)];
}
// Keeps to the inner half of the town's square, so the middles of neighbouring towns are at least
// half a side apart.
Point MiddleOf(int64_t townX, int64_t townY) {
    return Point(double(townX) + 0.25 + 0.5 * Chance(townX, townY, kTownX),
                 double(townY) + 0.25 + 0.5 * Chance(townX, townY, kTownY)) *
           double(kTownSide);
}

}  // namespace Orvex::StandIns::Town
