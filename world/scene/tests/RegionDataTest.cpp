/*
 * Checks what is derived from the outline of a region: the view that shows all of it, and the mesh
 * of its area and border. The second test needs a map and so runs in a played world.
 */
#include "world/scene/RegionData.h"

#include <gtest/gtest.h>

#include "engine/render/MeshRenderer.h"
#include "protocol/geo/Shape.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "world/scene/Map.h"
#include "world/scene/RegionAreas.h"
#include "world/scene/tests/PlayedWorld.h"

namespace Orvex {
namespace {

TEST(RegionDataTest, ShowsTheWholeRegionFromItsMiddle) {
    Rpc::RegionMapObjectProto region;
    for (const auto& [latitude, longitude] : {std::pair(10.0, 20.1), {10.2, 20.0}, {10.1, 20.4}}) {
        auto& corner = *region.add_multi_polygon()->add_vertex();  // an island each
        corner.set_lat_degrees(latitude);
        corner.set_lng_degrees(longitude);
    }
    const RegionData data(region, {10, 20});
    // The middle of the bounds, not the mean of the corners: longitudes 20.0 to 20.4 give 20.2,
    // where the mean would be about 20.17.
    EXPECT_NEAR(data.MidPointLatLng.Latitude, 10.1, 1e-9);
    EXPECT_NEAR(data.MidPointLatLng.Longitude, 20.2, 1e-9);
    // The diagonal of the bounds, though no two corners of the region lie at its ends.
    EXPECT_FLOAT_EQ(data.DefaultDistance, Map::GetDistanceInMeters({10.2, 20}, {10, 20.4}));
    EXPECT_NEAR(data.CustomView.mapAreaRadiusM, data.DefaultDistance * 0.72, 0.1);

    // Without corners there are no bounds, and the results must be plain zeros.
    const RegionData nowhere({}, {10, 20});
    EXPECT_EQ(nowhere.MidPointLatLng, LatLng());
    EXPECT_EQ(nowhere.CustomView.mapAreaRadiusM, 0);
}

using RegionAreasTest = PlayedWorld;

TEST_F(RegionAreasTest, ARingMayEndWhereItBegan) {
    LogIn();
    Rpc::RegionMapObjectProto region;
    auto& ring = *region.add_multi_polygon();
    for (const auto& [latitude, longitude] :
         {std::pair(52.0, 13.0), {53.0, 13.0}, {53.0, 14.0}, {52.0, 13.0}}) {
        auto& corner = *ring.add_vertex();
        corner.set_lat_degrees(latitude);
        corner.set_lng_degrees(longitude);
    }
    Map& map = The<Map>();
    map.Host().Create<RegionAreas>().DisplayRegionArea(region, kWhite);
    const auto mesh = map.Host().Find("Region")->Get<MeshRenderer>()->mesh;
    // The repeated corner is dropped: 3 corners, each with a vertex further in, make 6.
    ASSERT_EQ(mesh->vertices.size(), 6u) << "three corners, and the inner edge of the border";
    // An edge of length zero has no direction, and normalizing it would give NaN. The sum isn't
    // finite if either part isn't.
    for (const glm::vec3& vertex : mesh->vertices) EXPECT_TRUE(std::isfinite(vertex.x + vertex.z));
}

}  // namespace
}  // namespace Orvex
