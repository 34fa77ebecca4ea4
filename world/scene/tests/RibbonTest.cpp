/*
 * Checks ribbons by the area they cover and outlines by their number of points. Covered adds up
 * signed areas, so triangles that are missing, doubled or turned over all shift the sum.
 */
#include "world/scene/Ribbon.h"

#include <gmock/gmock.h>

namespace Orvex {
namespace {

using glm::vec3;
using testing::ElementsAre;
using testing::SizeIs;

// Of all triangles, seen from above; those that can't be seen count as less.
float Covered(const Mesh& mesh) {
    float area = 0;
    for (size_t i = 0; i < mesh.triangles.size(); i += 3) {
        const vec3 a = mesh.vertices[mesh.triangles[i]], b = mesh.vertices[mesh.triangles[i + 1]],
                   c = mesh.vertices[mesh.triangles[i + 2]];
        // Half the cross product is the area, and its y is positive for triangles that face up:
        // (0, 0, 0), (0, 0, 1), (1, 0, 0) count as +0.5, and as -0.5 the other way round.
        area += glm::cross(b - a, c - a).y / 2;
    }
    return area;
}

TEST(RibbonTest, CoversLinesWhateverTheyTurn) {
    Mesh straight;
    Ribbon(straight, kWhite).Add(std::vector<vec3>{{0, 0, 0}, {0.5f, 0, 0}, {1, 0, 0}}, 0.1f);
    // The middle point adds no vertices, and both ends reach out by half the width: 1.2 long and
    // 0.2 wide.
    EXPECT_THAT(straight.vertices, ElementsAre(vec3(-0.1f, 0, 0.1f), vec3(-0.1f, 0, -0.1f),
                                               vec3(1.1f, 0, 0.1f), vec3(1.1f, 0, -0.1f)));
    EXPECT_NEAR(Covered(straight), 1.2f * 0.2f, 1e-5f);

    Mesh round;
    Ribbon ribbon(round, kWhite);
    ribbon.round = true;
    ribbon.Add(std::vector<vec3>{{0, 0, 0}, {1, 0, 0}}, 0.1f);
    // A bar of 1 by 0.2 and two half discs of radius 0.1. The tolerance is for discs made of
    // triangles.
    EXPECT_NEAR(Covered(round), 0.2f + glm::pi<float>() * 0.01f, 0.002f);

    for (const float turn : {10, 60, 89, 100, 140, 175, -30, -89, -100, -175}) {
        const float angle = glm::radians(turn);
        const std::vector<vec3> line{{0, 0, 0}, {1, 0, 0}, {1 + std::cos(angle), 0, std::sin(angle)}};
        for (const bool soft : {false, true}) {
            Mesh mesh;
            Ribbon(mesh, kWhite, soft ? std::optional(kClear) : std::nullopt).Add(line, 0.05f);
            for (const vec3& vertex : mesh.vertices) {
                // The far ends lie about 1.05 from the corner, so this limits how far a sharp
                // joint may stick out.
                EXPECT_LT(glm::length(vertex - line[1]), 1.2f) << turn;
                EXPECT_EQ(vertex.y, 0);
            }
            // Two legs of 1 by 0.1. The tolerance leaves room for the ends, 0.01 together, and for
            // the overlap at the joint.
            EXPECT_NEAR(Covered(mesh), 0.2f, 0.05f) << turn << " " << soft;
        }
    }
}

TEST(RibbonTest, FindsOutlinesInsideOfTheTile) {
    const std::vector<vec3> inside{{0.2f, 0, 0.2f}, {0.4f, 0, 0.2f}, {0.4f, 0, 0.4f}, {0.2f, 0, 0.4f}};
    const std::vector<uint32_t> square{0, 1, 2, 0, 2, 3};
    const auto closed = OutlinesOf(inside, square);
    ASSERT_THAT(closed, SizeIs(1));
    // Four corners, and the first once more to close the line.
    EXPECT_THAT(closed[0], SizeIs(5));
    EXPECT_EQ(closed[0].front(), closed[0].back());
    // Two corners lie on the edge of the tile at z = 0. The side between them is left out, and the
    // three others make an open line of 4 points.
    const std::vector<vec3> cut{{0.2f, 0, 0}, {0.4f, 0, 0}, {0.4f, 0, 0.4f}, {0.2f, 0, 0.4f}};
    const auto open = OutlinesOf(cut, square);
    ASSERT_THAT(open, SizeIs(1));
    EXPECT_THAT(open[0], SizeIs(4));

    // However many triangles a house has.
    std::vector<vec3> roof;
    std::vector<uint32_t> triangles;
    constexpr uint32_t kSteps = 100'000;
    for (uint32_t i = 0; i <= kSteps; ++i) {
        const float along = 0.1f + 0.8f * float(i) / kSteps;
        roof.insert(roof.end(), {{along, 0, 0.2f}, {along, 0, 0.4f}});
        if (i > 0)
            for (const uint32_t back : {3, 2, 1, 2, 1, 0}) triangles.push_back(2 * i + 1 - back);
    }
    const auto large = OutlinesOf(roof, triangles);
    ASSERT_THAT(large, SizeIs(1));
    // There are 2 * (kSteps + 1) vertices, all on the outline, and one more closes it.
    EXPECT_THAT(large[0], SizeIs(2 * kSteps + 3));

    // (1, 0, 0) lies on a straight line between its neighbours and goes.
    EXPECT_THAT(CleanupLines(std::vector<vec3>{{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {2, 0, 1}}), SizeIs(3));
}

}  // namespace
}  // namespace Orvex
