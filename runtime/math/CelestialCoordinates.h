#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <chrono>

namespace Orvex {

enum class PlanetName { SUN, MERCURY, VENUS, MARS, JUPITER, SATURN, URANUS, NEPTUNE, PLUTO, MOON };

// Where bodies stand in the sky of a place, in degrees: x is the altitude above the horizon, y the azimuth
// from north through east, z the distance in astronomical units.
namespace CelestialCoordinates {

using Time = std::chrono::system_clock::time_point;

glm::vec3 CalculateHorizontalCoordinatesMoon(double longitude, double latitude, Time time);
// Knows no moon: MOON gives the sun.
glm::vec3 CalculateHorizontalCoordinatesPlanets(double longitude, double latitude, PlanetName name,
                                                Time time);
// Right ascension in hours, declination in degrees.
glm::vec2 CalculateHorizontalCoordinatesStar(double longitude, double latitude, double ra, double dec,
                                             Time time);

}  // namespace CelestialCoordinates
}  // namespace Orvex
