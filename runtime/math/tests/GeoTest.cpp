/*
 * Tests geography on a sphere and the places of bodies in the sky. Moves, bearings, distances and
 * polygon checks are compared with values that follow from simple geometry, including the jump at
 * 180 degrees of longitude. The sky is compared with well-known events, with tolerances of about a
 * degree, since single precision results and simplified orbits are enough here.
 */
#include "runtime/math/Geo.h"

#include <gtest/gtest.h>

#include <vector>

#include "runtime/math/CelestialCoordinates.h"

using namespace Orvex;
using namespace std::chrono;

namespace {

// Carries the accessors that the polygon check reads, with longitude under both spellings.
struct Vertex {
    double lat, lng;
    double lat_degrees() const { return lat; }
    double lng_degrees() const { return lng; }
    double lon_degrees() const { return lng; }
};

// The vector holds altitude and azimuth in degrees and the distance in astronomical units, which
// is allowed to be off by one percent.
void ExpectSky(glm::vec3 seen, double altitude, double azimuth, double distance) {
    EXPECT_NEAR(seen.x, altitude, 0.5);
    EXPECT_NEAR(seen.y, azimuth, 1);
    EXPECT_NEAR(seen.z, distance, distance * 0.01);
}

}  // namespace

TEST(GeoTest, MovesAlongGreatCircles) {
    // For Move, 111,120 metres are one degree. The fourth case crosses the date line: 179.999 +
    // 0.008993 is 180.007993, which must come back as -179.992007.
    struct {
        LatLng from;
        double distance, bearing;
        LatLng to;
    } cases[] = {{{12, 34}, 0, 77, {12, 34}},
                 {{0, 0}, 111'120, 0, {1, 0}},
                 {{0, 0}, 1000, 90, {0, 0.008993}},
                 {{0, 179.999}, 1000, 90, {0, -179.992007}},
                 {{60, 25}, 1000, 180, {59.991007, 25}}};
    for (const auto& c : cases) {
        LatLng to = Move(c.from, c.distance, c.bearing);
        EXPECT_NEAR(to.Latitude, c.to.Latitude, 1e-4);
        EXPECT_NEAR(to.Longitude, c.to.Longitude, 1e-4);
    }
}

TEST(GeoTest, BearingsLeadTheShortWayRound) {
    // Each row holds two places, latitude first, and the bearing. Along the 60th parallel it is
    // 90, the constant heading; a great circle would set out at about 85.7.
    const double cases[][5] = {{0, 0, 0, 1, 90},      {0, 0, 1, 0, 0},        {0, 0, 0, -1, 270},
                               {0, 179, 0, -179, 90}, {0, -179, 0, 179, 270}, {60, 10, 60, 20, 90},
                               {10, 5, -10, 5, 180}};
    for (const auto& [lat1, lon1, lat2, lon2, bearing] : cases)
        EXPECT_NEAR(DegreeBearing(lat1, lon1, lat2, lon2), bearing, 1e-9) << lat1 << ' ' << lon1;
}

TEST(GeoTest, MeasuresInEveryUnit) {
    EXPECT_DOUBLE_EQ(HaversineDistance({0, 0}, {0, 1}, DistanceUnit::Kilometers), 111.19492664455873);
    // Miles have an earth radius of their own: 3960 * pi / 180 is 69.115, whereas kilometres use
    // 6371.
    EXPECT_DOUBLE_EQ(HaversineDistance({0, 0}, {0, 1}, DistanceUnit::Miles), 69.11503837897546);
    EXPECT_DOUBLE_EQ(HaversineDistance({0, 0}, {0, 1}, DistanceUnit::Meters), 111194.92664455873);
}

TEST(GeoTest, PointsOnTheNorthernAndEasternEdgeAreInside) {
    std::vector<Vertex> square{{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    EXPECT_TRUE(IsPointInPolygon(square, Vertex{0.5, 0.5}));
    EXPECT_TRUE(IsPointInPolygon(square, Vertex{1, 0.5}));
    EXPECT_TRUE(IsPointInPolygon(square, Vertex{0.5, 1}));
    // The southern and western edges count as outside, so a point on the edge shared by two
    // neighbouring squares belongs to just one of them.
    EXPECT_FALSE(IsPointInPolygon(square, Vertex{0, 0.5}));
    EXPECT_FALSE(IsPointInPolygon(square, Vertex{0.5, 0}));
    EXPECT_FALSE(IsPointInPolygon(square, Vertex{0.5, 1.5}));
    EXPECT_FALSE(IsPointInPolygon(std::vector<Vertex>{}, Vertex{0, 0}));
    EXPECT_FLOAT_EQ(MetersToMapUnits(64, 1), 1);
}

TEST(CelestialCoordinatesTest, BodiesStandWhereAlmanacsPutThem) {
    using namespace CelestialCoordinates;
    // Longitude comes before latitude in these functions, unlike in LatLng.
    auto sun = [](double lng, double lat, auto time) {
        return CalculateHorizontalCoordinatesPlanets(lng, lat, PlanetName::SUN, time);
    };
    auto spring = sys_days(2000y / 3 / 20) + 12h, summer = sys_days(2000y / 6 / 21) + 12h;
    // Only the altitude is checked, because the azimuth changes quickly this close to the zenith.
    EXPECT_NEAR(sun(0, 0, spring).x, 88, 0.5);
    // At midsummer noon the sun stands at 90 - 51.5 + 23.4 degrees, about 62.
    ExpectSky(sun(0, 51.5, summer), 62, 179, 1.016);
    ExpectSky(sun(0, 51.5, summer + 6h), 18.4, 284.7, 1.016);
    // The function for planets answers for the moon with the sun's place; the moon has a function
    // of its own.
    EXPECT_EQ(CalculateHorizontalCoordinatesPlanets(0, 51.5, PlanetName::MOON, summer), sun(0, 51.5, summer));

    // The great conjunction: Jupiter and Saturn a tenth of a degree apart.
    auto evening = sys_days(2020y / 12 / 21) + 18h;
    auto jupiter = CalculateHorizontalCoordinatesPlanets(0, 40, PlanetName::JUPITER, evening);
    auto saturn = CalculateHorizontalCoordinatesPlanets(0, 40, PlanetName::SATURN, evening);
    // Saturn's direction serves as the expected one for Jupiter. Only their distances set them
    // apart.
    ExpectSky(jupiter, saturn.x, saturn.y, 5.93);
    EXPECT_NEAR(saturn.z, 10.83, 0.1);

    // A total eclipse over Texas.
    auto eclipse = sys_days(2024y / 4 / 8) + 18h + 42min;
    auto moon = CalculateHorizontalCoordinatesMoon(-96.8, 32.8, eclipse);
    EXPECT_NEAR(moon.x, sun(-96.8, 32.8, eclipse).x, 1.5);
    EXPECT_NEAR(moon.z, 0.0024, 0.0001);

    // The pole star marks the latitude, and north.
    auto polaris = CalculateHorizontalCoordinatesStar(13, 52, 2.53, 89.26, summer);
    EXPECT_NEAR(polaris.x, 52, 1);
    // North is both 0 and 360 degrees, so the cosine is compared instead of the angle.
    EXPECT_GT(std::cos(glm::radians(polaris.y)), 0.999f);
}
