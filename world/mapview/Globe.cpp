/*
 * Builds a ball of tiles: a plain sphere lowest, sea tiles just above it, and land tiles higher
 * still with walls down to the sphere. The cells come from the H3 grid and WorldPicture decides
 * which are land, so the globe and the flat map share their coasts. The mesh is made on the first
 * call, and later callers get the same one, so a change to it shows everywhere.
 */
#include "world/mapview/Globe.h"

#include <set>

#include "engine/render/Shapes.h"
#include "runtime/math/H3.h"
#include "runtime/math/MathExt.h"
#include "world/mapview/WorldPicture.h"

namespace Orvex {

using namespace MathExt;

static constexpr float kSea = 0.5f, kLand = 0.512f, kBelow = 0.49f;

// Longitude 0 looks along the forward axis, the east is to the viewer's right.
static glm::vec3 Direction(const LatLng& place) {
    return FromEuler({-float(place.Latitude), -float(place.Longitude), 0}) * kForward;
}

// Neighbours often give the same.
static Color ColorOfLand(const LatLng& place) {
    static constexpr uint32_t kLands[] = {0xE9CC62, 0x5FB37A, 0x9FD07A, 0xC9744F, 0xA9B4BE};
    constexpr double kIce = 74;
    if (std::abs(place.Latitude) > kIce) return Rgb(0xF4F8FB);
    const double noise = std::sin(place.Latitude * 0.12 + 1) + std::cos(place.Longitude * 0.1) +
                         0.5 * std::sin(place.Latitude * 0.33 + place.Longitude * 0.24);
    // The sum stays within 2.5 either way, so the product can reach 6 and must wrap to the five
    // colours. At 0, 0 it is 0.84 + 1 + 0 = 1.84, and 1.84 * 2.4 = 4.4 picks the last.
    return Rgb(kLands[size_t(std::abs(noise) * 2.4) % std::size(kLands)]);
}

static Mesh Make() {
    constexpr int kResolution = 2;
    Mesh globe;
    globe.Add(Shapes::Sphere(kBelow, 36).Paint(Rgb(0x1F6A94)));
    // Adds a flat fan with corners of its own. If its normal points against `outwards`, both the
    // normal and the winding are turned: four corners give 0,1,2 and 0,2,3, or else 0,2,1 and
    // 0,3,2.
    const auto face = [&globe](std::initializer_list<glm::vec3> corners, const glm::vec3& outwards,
                               const Color& color) {
        const auto first = uint32_t(globe.vertices.size());
        for (const glm::vec3& corner : corners) globe.vertices.push_back(corner);
        const glm::vec3* at = &globe.vertices[first];
        const glm::vec3 normal = glm::normalize(glm::cross(at[1] - at[0], at[2] - at[0]));
        const bool turned = glm::dot(normal, outwards) < 0;
        globe.normals.resize(globe.vertices.size(), turned ? -normal : normal);
        globe.colors.resize(globe.vertices.size(), color);
        for (uint32_t i = 1; i + 1 < corners.size(); ++i)
            globe.triangles.insert(globe.triangles.end(),
                                   {first, first + i + (turned ? 1 : 0), first + i + (turned ? 0 : 1)});
    };
    std::set<H3Index> faces;
    for (double latitude = -88; latitude <= 88; latitude += 4)
        for (double longitude = -180; longitude < 180; longitude += 5)
            faces.insert(geoToH3({latitude, longitude}, 0));
    const std::vector<H3Index> coarse(faces.begin(), faces.end());
    for (const H3Index cell : uncompact(coarse, kResolution)) {
        const LatLng middle = h3ToGeo(cell);
        const bool isLand = std::abs(middle.Latitude) > 80 || WorldPicture::IsLand(middle);
        const Color color = isLand ? ColorOfLand(middle) : Rgb(0x2A86B8);
        const Color side = Color(glm::vec3(color) * 0.72f, 1);
        const float height = isLand ? kLand : kSea;
        const glm::vec3 top = Direction(middle);
        std::vector<glm::vec3> ring;
        // Pulling each corner 6% towards the middle leaves a gap between tiles, where the sphere
        // shows. Normalizing puts it back at length 1, so that `height` alone sets its distance.
        for (const LatLng& corner : h3ToGeoBoundary(cell))
            ring.push_back(glm::normalize(glm::mix(Direction(corner), top, 0.06f)));
        for (size_t i = 0; i < ring.size(); ++i) {
            const glm::vec3 a = ring[i], b = ring[(i + 1) % ring.size()];
            face({top * height, a * height, b * height}, top, color);
            // The sum points from the tile's middle out across this edge, which is the side the
            // wall has to face.
            if (isLand) face({a * height, b * height, b * kBelow, a * kBelow}, a + b - 2.f * top, side);
        }
    }
    return globe;
}

std::shared_ptr<Mesh> Globe() {
    static const auto kGlobe = std::make_shared<Mesh>(Make());
    return kGlobe;
}

}  // namespace Orvex
