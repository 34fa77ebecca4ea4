/*
 * Tests a chain that starts with an outline and ends with a mesh on a node. The triangulator is
 * checked first on plain point lists, then through a Bezier circle that is filled or swept along a
 * path, and last through the component that rebuilds its curve and mesh from its fields. Expected
 * counts follow from the shape: an outline of n corners is cut into n - 2 triangles.
 */
#include "runtime/math/Bezier.h"

#include <gmock/gmock.h>

#include "engine/render/MeshRenderer.h"
#include "runtime/math/BezierComponent.h"
#include "runtime/math/MathExt.h"
#include "runtime/math/Triangulator.h"

using namespace Orvex;
using glm::vec3;
using testing::ElementsAre;

namespace {

// Of the triangles, all wound one way, and of the outline.
float Area(const std::vector<vec3>& points, const std::vector<uint32_t>& corners, size_t side) {
    // Sums the signed area of polygons of `side` corners each, so 3 measures a list of triangles
    // and the full corner count measures the outline itself. The sign tells the winding, and
    // triangles wound differently would cancel out.
    float area = 0;
    for (size_t i = 0; i < corners.size(); i += side)
        for (size_t k = 0; k < side; ++k) {
            const vec3 &p = points[corners[i + k]], &q = points[corners[i + (k + 1) % side]];
            area += (p.x * q.z - q.x * p.z) / 2;
        }
    return area;
}

}  // namespace

TEST(TriangulatorTest, WindsOneWayWhicheverWayTheOutlineRuns) {
    std::vector<vec3> square{{0, 5, 0}, {1, 5, 0}, {1, 5, 1}, {0, 5, 1}};
    // The copy has to be made before the first call, which flattens `square` in place.
    std::vector<vec3> turned(square.rbegin(), square.rend());
    // Both results name the same places: 3, 2, 1 here are the points that 0, 1, 2 are in the
    // reversed list. Only the indices differ, not the winding.
    EXPECT_THAT(Triangulator::Triangulate(square), ElementsAre(3, 2, 1, 1, 0, 3));
    EXPECT_THAT(Triangulator::Triangulate(turned), ElementsAre(0, 1, 2, 2, 3, 0));
    EXPECT_EQ(square[2], vec3(1, 0, 1)) << "flattened in place";
}

TEST(TriangulatorTest, BearsCornersWithoutAPlace) {
    for (const float nowhere : {INFINITY, -INFINITY, NAN}) {
        std::vector<vec3> outline(40, vec3(0, 0, nowhere));
        for (size_t i = 0; i + 1 < outline.size(); ++i) outline[i] = {float(i), 0, float(i % 7)};
        // The result is ignored because the test only asks that the call returns when the last
        // corner is infinite or not a number.
        Triangulator::Triangulate(outline);
    }
}

TEST(TriangulatorTest, FillsAHollowOutline) {
    std::vector<vec3> star;
    for (int i = 0; i < 40; ++i) {
        // The angle is a fortieth of a turn, and the radius alternates between 4 and 1, which
        // makes every second corner a hollow one.
        float angle = float(i) * 0.157079633f, radius = i % 2 ? 1 : 4;
        star.emplace_back(radius * std::cos(angle), 0, radius * std::sin(angle));
    }
    std::vector<uint32_t> outline(star.size());
    // Listing the corners in order lets Area treat the whole outline as a single polygon.
    std::iota(outline.begin(), outline.end(), 0);
    std::vector<uint32_t> triangles = Triangulator::Triangulate(star);
    EXPECT_EQ(triangles.size(), 38u * 3);
    // The outline runs the positive way and the triangles the other, hence the minus. Equal size
    // also shows that no triangle lies across a hollow.
    EXPECT_NEAR(Area(star, triangles, 3), -Area(star, outline, outline.size()), 1e-4);
}

TEST(TriangulatorTest, GivesUpOnWhatHasNoInside) {
    std::vector<vec3> line{{0, 0, 0}, {1, 0, 0}, {2, 0, 0}}, two(2);
    EXPECT_TRUE(Triangulator::Triangulate(line).empty());
    EXPECT_TRUE(Triangulator::Triangulate(two).empty());
    std::vector<vec3> bow{{0, 0, 0}, {2, 0, 2}, {2, 0, 0}, {0, 0, 2}};
    // Four corners can give two triangles at most, which is six indices.
    EXPECT_LE(Triangulator::Triangulate(bow).size(), 6u);
}

TEST(BezierTest, PassesThroughItsPoints) {
    std::vector<vec3> points{{0, 0, 0}, {3, 0, 0}, {3, 0, 6}};
    Bezier curve = Bezier::ConstructSmoothSpline(points);
    EXPECT_EQ(curve.PositionSample(0), points[0]);
    // Each stretch gets an equal share of the parameter whatever its length: the two here are 3
    // and 6 long, yet the middle point lies at 0.5.
    EXPECT_EQ(curve.PositionSample(0.5f), points[1]);
    // A parameter beyond 1 stays at the end of the curve.
    EXPECT_EQ(curve.PositionSample(7), points[2]);
    EXPECT_FALSE(curve.Closed());
    EXPECT_THROW(Bezier::ConstructSmoothSpline(std::vector{vec3(1)}), std::invalid_argument);

    Bezier straight = Bezier::ConstructSmoothSpline(std::vector{vec3(0), vec3(3, 0, 0)});
    // The tangent is a third of the gap of 3 between the points.
    EXPECT_TRUE(MathExt::Approx(straight.ControlPoints()[0].OutTangent, vec3(1, 0, 0), 1e-5f));
    for (float t : {0.f, 0.3f, 1.f})
        EXPECT_TRUE(MathExt::Approx(straight.ForwardSample(t), vec3(1, 0, 0), 1e-4f));
}

TEST(BezierTest, ACircleIsClosedAndCanBeFilled) {
    Bezier circle = Bezier::Circle(1);
    EXPECT_TRUE(circle.Closed());
    EXPECT_EQ(circle.ControlPoints().size(), 5u);
    EXPECT_TRUE(MathExt::Approx(circle.ForwardSample(0), vec3(0, 0, -1), 1e-5f));

    CurveMesh mesh = circle.Triangulate(16, {0, 2, 0}, MathExt::kUp);
    // 16 vertices are cut into 16 - 2 triangles.
    EXPECT_EQ(mesh.triangles.size(), 14u * 3);
    EXPECT_FLOAT_EQ(mesh.vertices[5].y, 2) << "the mesh is not flattened";
    EXPECT_EQ(circle.Triangulate(16).triangles.size(), 14u * 3);
    EXPECT_THROW(Bezier::ConstructSmoothSpline(std::vector{vec3(0), vec3(1)}).Triangulate(16),
                 std::logic_error);
}

TEST(LoftTest, SweepsAShapeAlongAPath) {
    Bezier shape = Bezier::Circle(1),
           path = Bezier::ConstructSmoothSpline(std::vector{vec3(0), vec3(0, 0, 5)});
    CurveMesh tube = Loft(path, shape, 4, 9);
    // Four steps along the path make five rings of nine points each.
    EXPECT_EQ(tube.vertices.size(), 45u);
    for (size_t i = 0; i < tube.vertices.size(); ++i) {
        const vec3& at = tube.vertices[i];
        EXPECT_NEAR(std::hypot(at.x, at.y), 1, 0.05) << "across the path, to its very end";
        // The sign is dropped, so normals may point inwards or outwards as long as they stand
        // across the path.
        EXPECT_GT(std::abs(glm::dot(tube.normals[i], vec3(at.x, at.y, 0))), 0.9f);
    }
    CurveMesh least = Loft(path, shape, 1, 2);
    EXPECT_EQ(least.vertices.size(), 4u);
    EXPECT_EQ(least.triangles.size(), 12u);
    EXPECT_THROW(Loft(path, shape, 0, 2), std::invalid_argument);
    EXPECT_THROW(Loft(path, shape, 1, 1), std::invalid_argument);
}

TEST(BezierComponentTest, FollowsItsPointsAndFillsWhatItSurrounds) {
    FrameLoop loop;
    Container scope{loop};
    const Own<Node> root = Node::MakeRoot(scope, "root");
    auto& curve = root->Create<BezierComponent>();
    EXPECT_EQ(curve.PositionSample(1), vec3(1, 0, 0));
    curve.reverseCPs = true;
    EXPECT_EQ(curve.PositionSample(1), vec3(0, 1, 0));
    curve.points = {{-1, 0, 0}, {0, 0, -1}, {1, 0, 0}, {0, 0, 1}};
    curve.triangulate = true;
    // Asking for anything brings the curve up to date, and an open curve can't be filled, so even
    // this question throws until `continuous` closes it.
    EXPECT_THROW(curve.Closed(), std::logic_error);
    curve.continuous = true;
    EXPECT_TRUE(curve.Closed());
    ASSERT_TRUE(curve.Host().Get<MeshRenderer>());
    EXPECT_EQ(curve.Host().Get<MeshRenderer>()->mesh->triangles.size(), 14u * 3);
    curve.triangulate = false;
    curve.UpdateBezier();
    loop.Step(0.1);
    EXPECT_FALSE(curve.Host().Get<MeshRenderer>());
    curve.OverrideBezier(Bezier::Circle(3));
    curve.points.clear();
    // The curve that was handed over stays in use although the points have changed since.
    EXPECT_EQ(curve.PositionSample(0), vec3(-3, 0, 0));
}
