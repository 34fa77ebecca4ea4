/*
 * Checks shapes and meshes by their geometry, then cameras, stages, lights, visibility, ray hits
 * and trails in a small scene, and at last the drawn pixels. The scene tests share a fixture that
 * owns the frame loop, the scope, a root node and one camera; they change nodes, step the loop
 * where a change needs a frame, and ask the renderer. The pixel tests add an offscreen context of
 * 64 by 64 and are skipped where none can be made.
 */
#include "engine/render/SceneRenderer.h"

#include "engine/core/Node.h"
#include "engine/device/tests/TestFolder.h"
#include "engine/paint/TextRenderer.h"
#include "engine/render/Camera.h"
#include "engine/render/Gl.h"
#include "engine/render/GraphicsContext.h"
#include "engine/render/Light.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/LodGroup.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleRenderer.h"
#include "engine/render/Particles.h"
#include "engine/render/PosedRenderer.h"
#include "engine/render/Shader.h"
#include "engine/render/Shapes.h"
#include "engine/render/Texture.h"
#include "engine/render/TrailRenderer.h"

#include <gtest/gtest.h>
#include <glm/gtc/matrix_transform.hpp>

#include <fstream>

namespace Engine {
namespace {

void ExpectNear(const glm::vec3& value, const glm::vec3& expected, float tolerance = 1e-3f) {
    EXPECT_LT(glm::distance(value, expected), tolerance)
        << value.x << ", " << value.y << ", " << value.z << " instead of " << expected.x << ", " << expected.y
        << ", " << expected.z;
}

TEST(ShapesTest, FacesLookOutwardsAndEncloseTheRightVolume) {
    const glm::vec2 corner[] = {{0, 0}, {2, 0}, {2, 1}, {1, 1}, {1, 2}, {0, 2}};  // an L
    // A fan from corner 0 stays inside the L although corner 3 is a notch: its triangles have
    // areas 1, 0.5, 0.5 and 1, which at height 2 gives the volume 6.
    const uint32_t face[] = {0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5};
    // Listed the other way round than the L and without faces, so FromPolygon has to find both the
    // triangles and the outward side itself.
    const glm::vec2 square[] = {{0, 0}, {0, 2}, {2, 2}, {2, 0}};
    // Four-sided round shapes of radius 1 have a base of area 2, hence 2 for the cylinder and 2 *
    // 3 / 3 for the cone. The last case scales by -2, which mirrors the box: unless Add turns its
    // triangles over, the volume comes out as -8.
    struct {
        Mesh mesh;
        float volume;
    } cases[] = {
        {Shapes::Box({1, 2, 3}), 6},
        {Shapes::HexPrism(1, 2), 5.196f},
        {Shapes::Cylinder(1, 1, 4), 2},
        {Shapes::Cone(1, 3, 4, false), 2},
        {Shapes::Sphere(1, 64), 4.18f},
        {Shapes::FromPolygon(corner, 2, face), 6},
        {Shapes::FromPolygon(square, 2), 8},
        {std::move(Mesh().Add(Shapes::Box({1, 1, 1}), glm::mat4(glm::mat3(-2)))), 8},
    };
    for (auto& [mesh, volume] : cases) {
        float enclosed = 0;
        for (size_t i = 0; i < mesh.triangles.size(); i += 3) {
            glm::vec3 a = mesh.vertices[mesh.triangles[i]], b = mesh.vertices[mesh.triangles[i + 1]],
                      c = mesh.vertices[mesh.triangles[i + 2]];
            // The signed volume of the tetrahedron between the triangle and the origin. Over a
            // closed surface these add up to the volume, and a triangle wound the wrong way
            // subtracts its share.
            enclosed += glm::dot(a, glm::cross(b, c)) / 6;
            // The stored normal must agree with the winding; zero is allowed for triangles without
            // area.
            EXPECT_GE(glm::dot(glm::cross(b - a, c - a), mesh.normals[mesh.triangles[i]]), 0);
        }
        // The floor that raised outlines lack would add nothing: it lies at height zero.
        EXPECT_NEAR(enclosed, volume, 0.02f);
    }
}

TEST(MeshTest, MergesPartsAndRanges) {
    Mesh mesh = Shapes::Plane({2, 2});
    // One start, behind the plane's 6 indices, splits the mesh in two. What is added later joins
    // the last range: 36 indices of the box and 6 of the second plane make 42.
    mesh.rangeStarts = {uint32_t(mesh.triangles.size())};
    mesh.Add(Shapes::Box({1, 1, 1}).Paint(kBlack)).Add(Shapes::Plane({2, 2}));
    ASSERT_EQ(mesh.RangeCount(), 2u);
    EXPECT_EQ(mesh.RangeAt(0).count, 6u);
    EXPECT_EQ(mesh.RangeAt(1).first, 6u);
    EXPECT_EQ(mesh.RangeAt(1).count, 42u);
    // The planes carry no paint, yet once a painted part joins, there must be one colour per
    // vertex; the unpainted ones become white.
    ASSERT_EQ(mesh.colors.size(), mesh.vertices.size());
    EXPECT_EQ(mesh.colors.front(), kWhite);
    EXPECT_EQ(mesh.colors[4], kBlack);
    EXPECT_EQ(mesh.colors.back(), kWhite);
    ExpectNear(mesh.GetBounds().Size(), {2, 1, 2});

    // Two triangles at a right angle share the edge from vertex 0 to 2. Vertex 1 belongs to the
    // first alone and points straight up, while vertex 0 gets the mean of both directions.
    Mesh bent;
    bent.vertices = {{0, 0, 0}, {0, 0, 1}, {1, 0, 0}, {0, 1, 0}};
    bent.triangles = {0, 1, 2, 0, 2, 3};
    bent.RecalculateNormals();
    ExpectNear(bent.normals[1], {0, 1, 0});
    ExpectNear(bent.normals[0], glm::normalize(glm::vec3(0, 1, 1)));
}

TEST(MeshTest, ComesFromAFile) {
    const TestFolder folder;
    const std::filesystem::path file = folder / "mesh.obj";
    const auto load = [&](const char* text, std::string& error) {
        // The temporary stream closes at the end of this statement, so the text is on disk before
        // Load reads it.
        std::ofstream(file) << text;
        return Mesh::Load(file, error);
    };
    // A box, with its floor of another material.
    std::string error;
    // The faces mix the ways to name a corner: with a texture coordinate, with empty slashes,
    // bare, and counted back from the latest vertex, where -1 is vertex 8 and -2 is vertex 7.
    const auto box = load(R"(
v 0 0 0
v 2 0 0
v 2 1 0
v 0 1 0
v 0 0 3
v 2 0 3
v 2 1 3
v 0 1 3
vt 0 0.25
usemtl walls
f 5/1 6/1 7/1 8/1
f 2/1 1/1 4/1 3/1
f 6//  2// 3// 7//
f 1 5 8 4
f -1 -2 3 4
usemtl floor
f 1 2 6 5
)",
                          error);
    ASSERT_TRUE(box) << error;
    float enclosed = 0;
    for (size_t i = 0; i < box->triangles.size(); i += 3)
        enclosed +=
            glm::dot(box->vertices[box->triangles[i]],
                     glm::cross(box->vertices[box->triangles[i + 1]], box->vertices[box->triangles[i + 2]])) /
            6;
    // The box is 2 by 1 by 3. A wrongly resolved corner or a flipped face would change the sum.
    EXPECT_FLOAT_EQ(enclosed, 6);
    ASSERT_EQ(box->RangeCount(), 2u);
    // The floor is one quad, so two triangles under its own material.
    EXPECT_EQ(box->RangeAt(1).count, 6u);
    // The file says 0.25: loading turns the vertical coordinate over.
    EXPECT_EQ(box->uv[0], glm::vec2(0, 0.75f));

    // In turn: nothing at all, a vertex with too few numbers, a face naming vertices that do not
    // exist, and a face with unusable indices.
    for (const char* broken : {"", "v 1 2\n", "v 0 0 0\nf 1 2 3\n", "f 1/0 -1 x\n"}) {
        error.clear();
        EXPECT_FALSE(load(broken, error)) << broken;
        EXPECT_NE(error, "");
    }
}

// The order of the members matters: the scope refers to the loop and the root to the scope, and
// they are destroyed in reverse. Tests built directly on this fixture create no graphics context.
class SceneTest : public testing::Test {
protected:
    MeshRenderer& Put(Mesh mesh, const glm::vec3& position, std::shared_ptr<Material> material = nullptr) {
        auto& renderer = _root->Create<MeshRenderer>();
        renderer.mesh = std::make_shared<Mesh>(std::move(mesh));
        renderer.SetMaterial(std::move(material));
        renderer.Host().SetLocalPosition(position);
        return renderer;
    }

    FrameLoop _loop;
    Container _scope{_loop};
    Own<Node> _root = Node::MakeRoot(_scope, "root");
    SceneRenderer& _scene = _scope.GetOrAdd<SceneRenderer>();
    Camera& _camera = _root->Create<Camera>();
    std::shared_ptr<Texture> _target = Texture::CreateTarget({200, 100});
};

TEST_F(SceneTest, PointsGoFromTheWorldToTheScreenAndBack) {
    _scene.screenSize = {200, 100};
    _camera.fieldOfView = 90;
    _camera.Host().SetLocalPosition({5, 0, 0});
    _camera.Host().LookAt({0, 0, 0});  // to the left: its right is the world's forward
    ExpectNear(_camera.WorldToViewport({0, 0, 0}), {0.5f, 0.5f, 5});
    // The point is 5 deep. At 90 degrees half the view is 5 high there and, at the aspect of 2, 10
    // wide, so 5 up and 10 to the right is exactly the top right corner.
    ExpectNear(_camera.WorldToScreen({0, 5, 10}), {200, 100, 5}, 0.01f);
    EXPECT_LT(_camera.WorldToViewport({9, 0, 0}).z, 0);

    for (int kind = 0; kind < 3; ++kind) {
        _camera.orthographic = kind == 1;
        // Three times the matrix maps to the same places, since the division by w cancels the
        // factor, but w itself is no longer the depth. Conversions that take it for the depth fail
        // here.
        if (kind == 2) _camera.fixedProjection = _camera.Projection() * 3.f;
        glm::vec3 point(-3, 1, 2), screen = _camera.WorldToScreen(point);
        ExpectNear(_camera.ScreenToWorld(screen), point);
        Ray ray = _camera.ScreenRay(glm::vec2(screen));
        ExpectNear(ray.At(glm::distance(ray.origin, point)), point);
        // Rays start on the near plane, not at the camera's position.
        ExpectNear(ray.origin, _camera.ScreenToWorld({screen.x, screen.y, _camera.nearClip}));
    }
    _camera.target = _target;
    EXPECT_EQ(_camera.Aspect(), 2);
}

TEST_F(SceneTest, TheMainCameraIsTheTaggedOneOrTheFirstOnTheScreen) {
    auto& second = _root->Create<Camera>();
    EXPECT_EQ(Camera::Main(_scope), &_camera);
    second.Host().tag = "MainCamera";
    EXPECT_EQ(Camera::Main(_scope), &second);
    second.SetEnabled(false);
    // The tagged camera is disabled and the other one now draws into a texture, so no camera is
    // left for the screen.
    _camera.target = _target;
    EXPECT_EQ(Camera::Main(_scope), nullptr);
}

TEST_F(SceneTest, TheLastStageWithACameraHasTheScreenToItself) {
    auto& sun = _root->Create<Light>();
    SceneRenderer::Stage lower{&_root->AddChild("lower"), {}}, upper{&_root->AddChild("upper"), {}};
    _scene.Add(lower);
    _scene.Add(upper);
    EXPECT_EQ(Camera::Main(_scope), &_camera) << "nobody looks at them";
    auto& first = lower.root->Create<Camera>();
    EXPECT_EQ(Camera::Main(_scope), &first);
    auto& second = upper.root->Create<Camera>();
    EXPECT_EQ(Camera::Main(_scope), &second);

    // A stage prefers its own light even if it is weaker; one without a light falls back to the
    // sun outside. Asking without a stage leaves the lamp out, however bright it is.
    auto& lamp = lower.root->Create<Light>();
    lamp.intensity = sun.intensity / 2;
    EXPECT_EQ(_scene.Sun(&lower), &lamp);
    EXPECT_EQ(_scene.Sun(&upper), &sun);
    lamp.intensity = sun.intensity * 2;
    EXPECT_EQ(_scene.Sun(), &sun);

    lower.root->SetActive(false);  // the one below ends first
    _scene.Remove(lower);
    EXPECT_EQ(Camera::Main(_scope), &second);
    _scene.Remove(upper);
    second.SetEnabled(false);
    EXPECT_EQ(Camera::Main(_scope), &_camera);
}

TEST_F(SceneTest, LevelsOfDetailFollowTheDistanceUnlessForced) {
    auto& group = _root->Create<LodGroup>();
    Node& fine = group.Host().AddChild();
    Node& coarse = group.Host().AddChild();
    group.levels = {{fine, 0.5f}, {coarse, 0.1f}};
    _camera.fieldOfView = 90;
    struct {
        float distance;
        // At 90 degrees the view is twice as high as the distance, so a group of size 1 fills 1 /
        // (2 * distance) of it. That passes 0.5 at distance 1 and 0.1 at distance 5; index 2, one
        // past the levels, means that none is shown.
        int shown;
    } cases[] = {{0.9f, 0}, {1.1f, 1}, {4.9f, 1}, {5.1f, 2}};
    for (auto [distance, shown] : cases) {
        SCOPED_TRACE(distance);
        group.Host().SetLocalPosition({0, 0, distance});
        _loop.Step(0.1);
        EXPECT_EQ(group.Shown(), shown);
        EXPECT_EQ(fine.Active(), shown == 0);
        EXPECT_EQ(coarse.Active(), shown == 1);
    }
    group.ForceLod(0);
    _loop.Step(0.1);
    EXPECT_TRUE(fine.Active());
    // Going back to automatic takes effect at once, without another step; the distance is still
    // 5.1, too far for either level.
    group.ForceLod(LodGroup::kAutomatic);
    EXPECT_FALSE(fine.Active());
}

TEST_F(SceneTest, OnlyWhatACameraSeesIsVisible) {
    auto& ahead = Put(Shapes::Box({1, 1, 1}), {0, 0, 10});
    auto& behind = Put(Shapes::Box({1, 1, 1}), {0, 0, -10});
    auto& beside = Put(Shapes::Box({1, 1, 1}), {30, 0, 10});
    auto& edge = Put(Shapes::Box({1, 1, 1}), {12, 0, 10});
    auto& hidden = Put(Shapes::Box({1, 1, 1}), {0, 0, 10});
    auto& line = _root->Create<LineRenderer>();
    // Both ends lie outside the view and only the middle crosses it, so testing the end points
    // would not be enough.
    const glm::vec3 points[] = {{-50, 0, 10}, {50, 0, 10}};
    line.SetPoints(points);
    hidden.Host().SetLayer(13);
    _camera.cullingMask = ~(1u << 13);
    auto draw = [&] {
        _loop.Step(0.1);
        _scene.Draw(*_target);
        return std::array{ahead.IsVisible(), behind.IsVisible(), beside.IsVisible(),
                          edge.IsVisible(),  hidden.IsVisible(), line.IsVisible()};
    };
    EXPECT_EQ(draw(), (std::array{true, false, false, true, false, true}));
    edge.Host().SetLocalPosition({13, 0, 10});
    // Thirty times larger, the box reaches from z = -25 to 5 and so past the camera, although its
    // centre stays behind.
    behind.Host().SetLocalScale({30, 30, 30});
    ahead.SetEnabled(false);
    _loop.Step(0.1);
    EXPECT_EQ(draw(), (std::array{false, true, false, false, false, true}));
}

TEST_F(SceneTest, ARayFindsTheNearestSurface) {
    auto& near = Put(Shapes::Box({1, 1, 1}), {0, 0, 10});
    auto& far = Put(Shapes::Sphere(1), {0, 0, 20});
    // The box now spans z from 9 to 11. The negative factor mirrors it, and the normal must still
    // come out facing the ray.
    near.Host().SetLocalScale({4, 4, -2});
    near.Host().SetLayer(3);
    auto hit = _scene.HitTest({{1, 1, 0}, {0, 0, 1}});
    EXPECT_EQ(hit.renderer, &near);
    ExpectNear(hit.point, {1, 1, 9});
    ExpectNear(hit.normal, {0, 0, -1});
    // The mask leaves out layer 3, so the ray passes through the near box and meets the sphere at
    // 20 - 1 = 19.
    hit = _scene.HitTest({{0, 0, 0}, {0, 0, 1}}, ~(1u << 3));
    EXPECT_EQ(hit.renderer, &far);
    EXPECT_NEAR(hit.distance, 19, 1e-3f);
    // This ray runs 1.27 from the axis, outside the radius of 1 but inside the sphere's bounding
    // box, so the triangles have to decide.
    EXPECT_FALSE(_scene.HitTest({{0.9f, 0.9f, 15}, {0, 0, 1}}));  // within its bounds only
    near.Host().Destroy();
    _loop.Step(0.1);
    EXPECT_EQ(_scene.HitTest({{0, 0, 0}, {0, 0, 1}}).renderer, &far);
}

TEST_F(SceneTest, ACameraThatSwitchesItselfOffLeavesTheOthersTheirTurn) {
    auto& second = _root->Create<Camera>();
    int drawn = 0;
    // The camera switches itself off while the renderer is still going through the cameras; the
    // second must still get its turn, once.
    _camera.afterDraw.Add(_camera, [&] { _camera.SetEnabled(false); });
    second.afterDraw.Add(second, [&] { ++drawn; });
    _scene.Draw(*_target);
    EXPECT_EQ(drawn, 1);
}

TEST_F(SceneTest, RaysTakeExchangedMeshesNoneAndTheEdgesOfTiles) {
    _root->Create<MeshRenderer>();  // without a mesh
    // The tile covers 0 to 2 in x and z, so the first ray meets exactly its corner, which has to
    // count as a hit.
    auto& tile = Put(Shapes::Plane({2, 2}), {1, 0, 1});
    const Ray down{{0, 5, 0}, {0, -1, 0}}, far{{8, 5, 8}, {0, -1, 0}};
    EXPECT_EQ(_scene.HitTest(down).renderer, &tile);
    EXPECT_FALSE(_scene.HitTest(far));
    *tile.mesh = Shapes::Plane({20, 20});
    // The mesh was replaced inside the same object and now covers -9 to 11. Bounds remembered from
    // the small one would still miss.
    EXPECT_TRUE(_scene.HitTest(far));
}

TEST_F(SceneTest, ATrailFollowsItsNodeAndFades) {
    auto& trail = _root->Create<TrailRenderer>();
    trail.seconds = 0.5f;
    float x = 0;
    auto move = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            trail.Host().SetLocalPosition({x += 1, 0, 0});
            _loop.Step(0.1);
        }
        return trail.Points().size();
    };
    // At one unit and 0.1 seconds per frame, a trail of half a second holds about five units,
    // whatever the length of the way.
    EXPECT_LE(move(20), 7u);
    ASSERT_GE(trail.Points().size(), 5u);
    ExpectNear(trail.Points().front(), {x, 0, 0});
    ExpectNear(trail.Points().back(), {x - 5, 0, 0}, 1.1f);
    trail.emitting = false;
    EXPECT_GT(move(2), 1u);
    // With emitting off, the newest point stays where the node was two frames ago, and the rest
    // runs out behind it.
    ExpectNear(trail.Points().front(), {x - 2, 0, 0});
    EXPECT_EQ(move(6), 0u);
    trail.emitting = true;
    move(3);
    trail.SetEnabled(false);
    EXPECT_EQ(trail.Points().size(), 0u);
}

TEST_F(SceneTest, AnOwnMaterialLeavesTheSharedOneAlone) {
    auto shared = Material::Lit(kWhite);
    auto &first = Put(Shapes::Box({1, 1, 1}), {}, shared), &second = Put(Shapes::Box({1, 1, 1}), {}, shared);
    // The first call gives this renderer a material of its own in place of the shared one; later
    // calls return that same object, so changes to it add up.
    first.OwnMaterial().Set("_Opacity", 0.5f);
    EXPECT_EQ(&first.OwnMaterial(), first.SharedMaterial().get());
    EXPECT_TRUE(first.SharedMaterial()->IsTransparent());
    EXPECT_EQ(second.SharedMaterial(), shared);
    EXPECT_FALSE(shared->IsTransparent());
}

class DrawnSceneTest : public SceneTest {
protected:
    void SetUp() override {
        std::string error;
        _graphics = GraphicsContext::CreateOffscreen({64, 64}, error);
        // A skip here also keeps the test body from running, so the tests use _graphics without
        // checking it.
        if (!_graphics) GTEST_SKIP() << error;
        _camera.orthographic = true;  // from -5 to 5
        _camera.clear = Camera::Clear::Color;
    }
    // Draws the scene anew on each call, so changes made just before are in the result. The view
    // of 10 units fills 64 pixels, 6.4 per unit, with y counted from the top: pixel (16, 16) is
    // near x = -2.5, y = 2.5.
    glm::ivec3 At(int x, int y) {
        _scene.Draw(*_graphics->Screen());
        const Image block = _graphics->Screen()->Read({x, y}, {1, 1});
        return {block.pixels[0], block.pixels[1], block.pixels[2]};
    }

    std::unique_ptr<GraphicsContext> _graphics;
};

TEST_F(DrawnSceneTest, NearerSurfacesCoverAndTransparentOnesBlendFromTheBack) {
    constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 0.5f}, kBlue{0, 0, 1, 0.5f};
    Put(Shapes::Box({4, 4, 1}), {-2, 2, 10}, Material::Unlit(kRed));
    Put(Shapes::Box({4, 4, 1}), {-2, 2, 20}, Material::Unlit(kWhite));
    EXPECT_EQ(At(16, 16), glm::ivec3(255, 0, 0));  // the top left
    EXPECT_EQ(At(16, 48), glm::ivec3(0, 0, 0));
    // Blue is put first but lies in front. From the back, red becomes (128, 128, 0) under green
    // and then (64, 64, 128) under blue; in the order of creation it would end as (64, 128, 64).
    Put(Shapes::Box({4, 4, 1}), {-2, 2, 6}, Material::Unlit(kBlue));
    Put(Shapes::Box({4, 4, 1}), {-2, 2, 8}, Material::Unlit(kGreen));
    EXPECT_LT(glm::distance(glm::vec3(At(16, 16)), glm::vec3(64, 64, 128)), 3);
}

TEST_F(DrawnSceneTest, JointsMoveWhatTheyHold) {
    Mesh strip = Shapes::Quad({2, 1});
    // The right end hangs wholly on joint 3 and the left end on joint 0, so lifting joint 3 by 4
    // slants the strip between them.
    for (const glm::vec3& vertex : strip.vertices)
        strip.bonds.push_back({0, 3, uint8_t(vertex.x > 0 ? 255 : 0)});
    auto lifted = std::make_shared<Pose>();
    lifted->Set(3, glm::translate(glm::mat4(1), {0, 4, 0}));
    for (const auto& pose : {std::make_shared<Pose>(), lifted}) {
        auto& posed = _root->Create<PosedRenderer>();
        posed.mesh = std::make_shared<Mesh>(strip);
        posed.SetMaterial(Material::Unlit(kWhite));
        posed.pose = pose;
        posed.Host().SetLocalPosition({pose == lifted ? 3 : -3, 0, 5});
    }
    EXPECT_EQ(At(18, 32).r, 255);  // at x = -2.2: this one's joints are at rest
    EXPECT_EQ(At(46, 29).r, 255);  // the left end of the other
    EXPECT_EQ(At(56, 9).r, 255);   // its right end, 3.6 higher
    EXPECT_EQ(At(56, 32).r, 0);
}

TEST_F(DrawnSceneTest, AScreenThatNoCameraDrawsIsBlack) {
    _camera.background = kWhite;
    EXPECT_EQ(At(32, 32), glm::ivec3(255));
    // With its only camera gone to a texture, the screen must not keep the white of the last
    // picture.
    _camera.target = _target;
    EXPECT_EQ(At(32, 32), glm::ivec3(0));
}

TEST_F(DrawnSceneTest, TheSunLightsWhatFacesItAndCastsShadows) {
    auto& sun = _root->Create<Light>();
    sun.Host().LookAt({0, -1, 1});
    sun.shadowStrength = 1;
    _camera.Host().SetLocalPosition({0, 10, 0});
    _camera.Host().LookAt({0, 0, 0}, {0, 0, 1});
    Put(Shapes::Plane({20, 20}), {}, Material::Lit(Rgb(0x808080)));
    const int lit = At(32, 40).r;
    // The light falls as far forward as down, so the shadow of a box 3 units up lies 3 units
    // further along z, which is up in the picture.
    Put(Shapes::Box({2, 1, 1}), {0, 3, 0});
    EXPECT_EQ(At(32, 46).r, lit);
    const int shaded = At(32, 13).r;  // three units behind the box
    EXPECT_LT(shaded, lit - 30);
    sun.SetEnabled(false);
    // At full shadow strength a shaded place keeps only what is there without the sun, so
    // switching it off must give the same value.
    EXPECT_EQ(At(32, 46).r, shaded);
}

TEST_F(DrawnSceneTest, OwnDrawingComesBeforeWhatIsSolid) {
    Put(Shapes::Box({4, 4, 1}), {-2, 2, 10}, Material::Unlit(Color{1, 0, 0, 1}));
    // The handler wipes the whole picture after the camera's own clearing; if it ran after the
    // solid surfaces, the red box would be gone.
    _camera.cleared.Add([] {
        glClearColor(0, 0, 1, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    });
    EXPECT_EQ(At(16, 16), glm::ivec3(255, 0, 0));
    EXPECT_EQ(At(48, 48), glm::ivec3(0, 0, 255));
}

TEST_F(DrawnSceneTest, ShadersReadMaterialsThenGlobals) {
    auto material = std::make_shared<Material>(std::make_shared<Shader>(
        "uniform vec4 _Tint; uniform sampler2D _Map; uniform float _Level;"
        "vec4 Surface(vec4 color) { return vec4(_Tint.r, texture(_Map, vec2(0.5)).g, _Level, 1.0); }"));
    Put(Shapes::Box({10, 10, 1}), {0, 0, 10}, material);

    auto& other = _root->Create<Camera>();
    other.target = _target;
    other.clear = Camera::Clear::Color;
    other.background = Color{0, 1, 0, 1};
    // This camera draws no objects and just fills _target with green, from which the shader then
    // reads its 1 for green. The lower depth puts it before the main camera, so the texture is
    // filled in time.
    other.cullingMask = 0;
    other.depth = -1;
    _scene.globals.Set("_Tint", kWhite);
    _scene.globals.Set("_Map", _target);
    _scene.globals.Set("_Level", 1.f);
    EXPECT_EQ(At(32, 32), glm::ivec3(255, 255, 255));
    // The material's own value now wins over the global 1, while _Tint and _Map still come from
    // the globals.
    material->Set("_Level", 0.f);
    _scene.pipeline.renderScale = 0.5f;
    EXPECT_EQ(At(32, 32), glm::ivec3(255, 255, 0));
}

TEST_F(DrawnSceneTest, ParticlesAndLinesFaceTheCameraAndBlend) {
    auto& particles = _root->Create<Particles>();
    particles.playOnEnable = false;
    particles.startSpeed = 0;
    particles.shape.form = Particles::Form::Point;
    particles.startSize = 4;
    particles.Host().SetLocalPosition({-2.5f, 2.5f, 10});
    auto& shown = particles.Host().Add<ParticleRenderer>();
    EXPECT_EQ(At(16, 16), glm::ivec3(0, 0, 0));
    Particle& particle = particles.Emit(1)[0];
    particle.color = {1, 0, 0, 0.5f};
    EXPECT_NEAR(At(16, 16).r, 128, 2);
    EXPECT_NEAR(At(5, 5).r, 128, 2);
    // Turned by 80 degrees, the half width of 2 shrinks to 2 * cos(80) = 0.35 units, about two
    // pixels, so the square no longer reaches column 5.
    particle.rotation = {0, 80, 0};  // seen from its edge
    EXPECT_EQ(At(5, 16).r, 0);
    // A box stays wide when turned by 90 degrees, unlike the square. Its painted alpha of 2 makes
    // up for the particle's 0.5.
    shown.mesh = std::make_shared<Mesh>(Shapes::Box({1, 1, 1}).Paint({1, 1, 1, 2}));
    particle.rotation = {0, 90, 0};
    EXPECT_GT(At(5, 16).r, 128);

    auto& line = _root->Create<LineRenderer>();
    const glm::vec3 points[] = {{-5, -2.5f, 9}, {5, -2.5f, 9}};
    line.SetPoints(points);
    line.endColor.a = 0;
    // The alpha falls from 1 to 0 along the line: about 7% of the way it is near 0.93, or 237, and
    // at 95% near 0.05, or 14.
    const int start = At(4, 48).g, end = At(60, 48).g;
    EXPECT_GT(start, 230);
    EXPECT_LT(end, 25);
    line.SetMaterial(Material::Unlit(kWhite));  // one-sided
    EXPECT_EQ(At(32, 48).g, 255);
}

TEST_F(DrawnSceneTest, TexturesEndOrRepeat) {
    Image half({2, 1});
    half.pixels = {255, 0, 0, 255, 0, 0, 255, 255};
    auto texture = std::make_shared<Texture>(half, Texture::Filter::Pixels);
    auto material = Material::Unlit(kWhite, texture);
    // Doubled horizontally, the coordinates run from 0 to 2, so the image fills columns 0 to 31
    // once. Past that, column 40 shows the last pixel, blue, or with repeats the first one again,
    // red.
    material->Set("_MainTex_ST", glm::vec4(2, 1, 0, 0));
    Put(Shapes::Quad({10, 10}), {0, 0, 10}, material);
    constexpr glm::ivec3 kRed(255, 0, 0), kBlue(0, 0, 255);
    EXPECT_EQ(At(8, 32), kRed);
    EXPECT_EQ(At(40, 32), kBlue);
    texture->SetRepeats(true);
    EXPECT_EQ(At(24, 32), kBlue);
    EXPECT_EQ(At(40, 32), kRed);
}

TEST_F(DrawnSceneTest, TextStandsInTheWorldReadable) {
    auto& text = _root->Create<TextRenderer>();
    text.Host().SetLocalPosition({0, 0, 10});
    text.SetText("L", {.size = 100, .color = kWhite});
    // Recolours text that is already set; any red left in a pixel below would be the old white.
    text.SetColor({0, 1, 0, 1});
    _scene.Draw(*_graphics->Screen());
    const Image image = _graphics->Screen()->Read();
    int left = 0, right = 0, top = 0, bottom = 0;
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x) {
            const uint8_t* pixel = image.At(x, y);
            EXPECT_EQ(pixel[0], 0);
            if (pixel[1] < 200) continue;
            ++(x < 32 ? left : right);
            ++(y < 32 ? top : bottom);
        }
    // The upright of the L is on the left and its foot at the bottom; mirrored or upside-down text
    // would fail these counts.
    EXPECT_GT(left, right * 1.5f);
    EXPECT_GT(bottom, top);
    EXPECT_GT(top, 0);
    text.SetText("");
    EXPECT_TRUE(text.WorldBounds().IsEmpty());
}

}  // namespace
}  // namespace Engine
