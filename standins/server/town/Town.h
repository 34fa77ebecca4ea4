#pragma once

#include <glm/vec2.hpp>

#include <cstdint>
#include <string>

#include "runtime/math/LatLng.h"

namespace Orvex::StandIns {

// A town for every place on Earth, made of nothing but its coordinates: the same whoever asks, and nothing is
// stored. Lengths are in blocks, x to the east from the date line and y to the north from the map's edge.
namespace Town {

using Point = glm::dvec2;

inline constexpr int kBlocksPerTile17 = 3;
inline constexpr int64_t kBlocksAround = int64_t(kBlocksPerTile17) << 17;  // the globe

Point FromPlace(const LatLng& place);
LatLng ToPlace(const Point& point);

// By chance, from 0 to 1, and always the same for a block; smooth over that many blocks, a part of the way
// around the globe.
double Chance(int64_t x, int64_t y, uint32_t about);
double Smooth(Point point, int blocks, uint32_t about);

// Where the streets cross at a block's south-western corner.
Point Crossing(int64_t x, int64_t y);
enum Street { Lane, MainStreet, Highway };
Street StreetOf(int64_t line);
double HalfWidth(Street street);
// Whether a street leads from the crossing to the next one, to the east or to the north.
bool Leads(int64_t x, int64_t y, bool north);

// A river in each band of blocks, from its middle to the bank.
inline constexpr int kRiverBand = 40;
double RiverMiddle(double x, int64_t band);
double RiverHalf(double x, int64_t band);
// Lakes, one at most in each square of so many blocks.
inline constexpr int kLakeSide = 32;
struct Lake {
    Point middle;
    double radius = 0, turn = 0;  // none without a radius
    double ShoreAt(double angle) const;
};
Lake LakeIn(int64_t lakeX, int64_t lakeY);
// How far a point is from the nearest bank, less than 0 in the water.
double ToWater(Point point);

enum class Ground { Houses, Park, Wood, Water };
Ground GroundOf(int64_t x, int64_t y);
double DensityOf(int64_t x, int64_t y);  // of the houses, 0 to 1
// Each district of 12 blocks has a square with its church, and most have a school.
enum class Site { Houses, Church, School };
Site SiteOf(int64_t x, int64_t y);

// Where something may stand: in the middle of the nearest park, or beside the nearest street.
enum class Spot { Park, StreetSide };
LatLng NearestSpot(const LatLng& place, Spot spot);
// In a park or a wood, with room around it to the streets and the river.
bool IsGreen(const LatLng& place);

// Towns have a name and a middle, one in each square of so many blocks.
inline constexpr int kTownSide = 48;
std::string NameOf(int64_t townX, int64_t townY);
std::string NameOfRiver(int64_t band);
Point MiddleOf(int64_t townX, int64_t townY);

}  // namespace Town

}  // namespace Orvex::StandIns
