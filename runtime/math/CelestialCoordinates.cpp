/*
 * Computes where the moon, planets and stars stand in the sky of a place. Each public function
 * finds a declination and an hour angle in its own way and hands both to Horizon, which makes
 * altitude and azimuth of them. For planets, the orbital elements are brought to the date,
 * Position places the body around the sun, and the Earth's place is subtracted before the axes are
 * tilted to the equator. Latitude and longitude of the observer are passed in degrees, the other
 * angles between the helpers in radians.
 */
#include "runtime/math/CelestialCoordinates.h"

#include <glm/glm.hpp>
#include <glm/gtc/constants.hpp>

namespace Orvex::CelestialCoordinates {
namespace {

using glm::degrees;
using glm::radians;

// Mean orbital elements at the start of 2000 and their change in a century. Angles are in degrees, their
// change in seconds of arc.
struct Elements {
    struct Element {
        float value, rate;
    } axis, eccentricity, inclination, node, perihelion, longitude;
};

// Its orbit is the plane that all else is measured from.
constexpr Elements kEarth{
    {1.00000011f, -0.00000005f}, {0.01671022f, -0.00003804f}, {},
    {-11.26064f, -18228.25f},    {102.94719f, 1198.28f},      {100.46435f, 129597740.63f}};

// In the order of PlanetName from MERCURY to PLUTO; the lookup takes the name's number less one,
// so both must change together.
constexpr Elements kPlanets[] = {
    {{0.38709893f, 0.00000066f},
     {0.20563069f, 0.00002527f},
     {7.00487f, -23.51f},
     {48.33167f, -446.30f},
     {77.45645f, 573.57f},
     {252.25084f, 538101628.29f}},
    {{0.72333199f, 0.00000092f},
     {0.00677323f, -0.00004938f},
     {3.39471f, -2.86f},
     {76.68069f, -996.89f},
     {131.53298f, -108.80f},
     {181.97973f, 210664136.06f}},
    {{1.52366231f, -0.00007221f},
     {0.09341233f, 0.00011902f},
     {1.85061f, -25.47f},
     {49.57854f, -1020.19f},
     {336.04084f, 1560.78f},
     {355.45332f, 68905103.78f}},
    {{5.20336301f, 0.00060737f},
     {0.04839266f, -0.00012880f},
     {1.30530f, -4.15f},
     {100.55615f, 1217.17f},
     {14.75385f, 839.93f},
     {34.40438f, 10925078.35f}},
    {{9.53707032f, -0.00301530f},
     {0.05415060f, -0.00036762f},
     {2.48446f, 6.11f},
     {113.71504f, -1591.05f},
     {92.43194f, -1948.89f},
     {49.94432f, 4401052.95f}},
    {{19.19126393f, 0.00152025f},
     {0.04716771f, -0.00019150f},
     {0.76986f, -2.09f},
     {74.22988f, -1681.40f},
     {170.96424f, 1312.56f},
     {313.23218f, 1542547.79f}},
    {{30.06896348f, -0.00125196f},
     {0.00858587f, 0.0000251f},
     {1.76917f, -3.64f},
     {131.72169f, -151.25f},
     {44.97135f, -844.43f},
     {304.88003f, 786449.21f}},
    {{39.48168677f, -0.00076912f},
     {0.24880766f, 0.00006465f},
     {17.14175f, 11.07f},
     {110.30347f, -37.33f},
     {224.06676f, -132.25f},
     {238.92881f, 522747.90f}},
};

// Since noon of the first day of 2000.
double Days(Time time) {
    using namespace std::chrono;
    // Fractions count and earlier times are negative: midnight at the start of 2 January 2000
    // gives 0.5.
    return duration<double, std::ratio<86400>>(time - (sys_days(2000y / 1 / 1) + 12h)).count();
}

// The local sidereal angle, with longitude positive to the east. It is not brought back into one
// turn, since Horizon only takes sines and cosines of what comes of it.
double SiderealAngle(double longitude, double days) {
    double t = days / 36525;
    return radians(280.46061837f + 360.98564736629f * days + 0.000387933f * t * t - t * t * t / 38710000 +
                   longitude);
}

double TrueAnomaly(double mean, double e) {
    // Approximates the solution of Kepler's equation in one step instead of iterating: a mean of
    // 1.5708 (90 degrees) with e = 0.1 gives 1.6708.
    double eccentric = mean + e * std::sin(mean) * (1 + e * std::cos(mean));
    return 2 * std::atan(std::sqrt((1 + e) / (1 - e)) * std::tan(eccentric / 2));
}

// Seen from the sun, in the plane of the Earth's orbit.
glm::dvec3 Position(const Elements& elements, double centuries) {
    auto value = [&](const Elements::Element& e) { return e.value + e.rate * centuries; };
    // Seconds of arc become degrees before they are added: the Earth's node moves by -18228.25 /
    // 3600, about -5.06 degrees, in a century.
    auto angle = [&](const Elements::Element& e) { return radians(e.value + e.rate * centuries / 3600); };
    double e = value(elements.eccentricity), node = angle(elements.node),
           perihelion = angle(elements.perihelion);
    // The mean anomaly, brought into one turn. For the Earth at the start it is 100.464 - 102.947
    // = -2.483 degrees, which becomes 357.517.
    double mean = glm::mod(angle(elements.longitude) - perihelion, glm::two_pi<double>());
    double anomaly = TrueAnomaly(mean, e);
    // The distance runs from axis * (1 - e) at the perihelion to axis * (1 + e) opposite to it.
    double r = value(elements.axis) * (1 - e * e) / (1 + e * std::cos(anomaly));
    // The angle along the orbit from its ascending node. The perihelion is given as a longitude,
    // so the node has to come off.
    double u = anomaly + perihelion - node, tilt = angle(elements.inclination);
    return r * glm::dvec3(std::cos(node) * std::cos(u) - std::sin(node) * std::sin(u) * std::cos(tilt),
                          std::sin(node) * std::cos(u) + std::cos(node) * std::sin(u) * std::cos(tilt),
                          std::sin(u) * std::sin(tilt));
}

glm::dvec2 Horizon(double latitude, double declination, double hourAngle) {
    double lat = radians(latitude);
    // On the meridian, with an hour angle of 0, this comes to 90 degrees less the gap between
    // latitude and declination: 50 and 20 give 60.
    double altitude = std::asin(std::sin(lat) * std::sin(declination) +
                                std::cos(lat) * std::cos(declination) * std::cos(hourAngle));
    double cosine =
        (std::sin(declination) - std::sin(altitude) * std::sin(lat)) / (std::cos(altitude) * std::cos(lat));
    // Rounding can push the cosine just past 1, where acos would give NaN.
    double azimuth = degrees(std::acos(glm::clamp(cosine, -1.0, 1.0)));
    // acos cannot tell east from west. A positive sine of the hour angle means the body is past
    // the meridian, so 100 becomes 260.
    return {degrees(altitude), std::sin(hourAngle) > 0 ? 360 - azimuth : azimuth};
}

}  // namespace

glm::vec3 CalculateHorizontalCoordinatesMoon(double longitude, double latitude, Time time) {
    double days = Days(time), tilt = radians(23.4397);
    double mean = radians(134.963f + 13.064993f * days);
    // Steady motion plus one periodic term, which follows the moon's place between its nearest and
    // farthest points.
    double l = radians(218.316f + 13.176396f * days) + radians(6.289) * std::sin(mean);
    double b = radians(5.128) * std::sin(radians(93.272f + 13.22935f * days));
    double ascension = std::atan2(std::sin(l) * std::cos(tilt) - std::tan(b) * std::sin(tilt), std::cos(l));
    double declination = std::asin(std::sin(b) * std::cos(tilt) + std::cos(b) * std::sin(tilt) * std::sin(l));
    double sidereal = radians(280.16f + 360.9856235f * days + longitude);
    // Kilometres become astronomical units: at a mean of 0 it is 364096 km, about 0.00243.
    return glm::dvec3(Horizon(latitude, declination, sidereal - ascension),
                      (385001 - 20905 * std::cos(mean)) / 149597872);
}

glm::vec3 CalculateHorizontalCoordinatesPlanets(double longitude, double latitude, PlanetName name,
                                                Time time) {
    constexpr double kCosTilt = 0.9174821294, kSinTilt = 0.3977770006;
    double days = Days(time), centuries = days / 36525;
    // The Earth seen from the sun, negated, is the sun seen from the Earth; adding a planet's own
    // position gives that planet seen from the Earth.
    glm::dvec3 p = -Position(kEarth, centuries);
    if (name != PlanetName::SUN && name != PlanetName::MOON)
        p += Position(kPlanets[int(name) - 1], centuries);
    // Turns the axes about x from the plane of the Earth's orbit to the equator, so that atan2 of
    // y and x below is the right ascension.
    p = {p.x, p.y * kCosTilt - p.z * kSinTilt, p.y * kSinTilt + p.z * kCosTilt};
    double hourAngle = SiderealAngle(longitude, days) - std::atan2(p.y, p.x);
    return glm::dvec3(Horizon(latitude, std::atan2(p.z, std::hypot(p.x, p.y)), hourAngle), glm::length(p));
}

glm::vec2 CalculateHorizontalCoordinatesStar(double longitude, double latitude, double ra, double dec,
                                             Time time) {
    // An hour of right ascension is 15 degrees, so 6 hours are 90.
    return Horizon(latitude, radians(dec), SiderealAngle(longitude, Days(time)) - radians(15 * ra));
}

}  // namespace Orvex::CelestialCoordinates
