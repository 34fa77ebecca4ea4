/*
 * Tests the tools that tie cameras, screen and canvases together: panning by touch, turning with
 * the screen, posing a camera on a target, and converting between world and UI. The fixture gives
 * the renderer and the UI the same screen size. Most tests then step the frame loop so that input,
 * layout and components take effect before anything is read. The last test covers colliders as a
 * source of bounds and radius.
 */
#include <gtest/gtest.h>

#include "engine/physics/Collider.h"
#include "engine/render/SceneRenderer.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "runtime/math/CameraControls.h"
#include "runtime/math/CameraTestController.h"
#include "runtime/math/CanvasRotators.h"
#include "runtime/math/Earth.h"
#include "runtime/math/MathExt.h"
#include "runtime/math/ScaleToRadiusBounds.h"
#include "runtime/math/UiSpace.h"

namespace Orvex {
namespace {

using glm::vec3;

struct CameraToolsTest : testing::Test {
    // The members are initialized before this body runs, although they are declared further down,
    // so `camera` exists here.
    CameraToolsTest() {
        camera.fieldOfView = 90;
        Turn({1000, 500});
    }
    // The renderer and the UI each hold a screen size of their own. Setting just one would leave
    // projection and layout in disagreement.
    void Turn(glm::vec2 screen) {
        scope.GetOrAdd<SceneRenderer>().screenSize = screen;
        Ui::In(scope).SetScreen(screen);
    }

    FrameLoop loop;
    Container scope{loop};
    Own<Node> root = Node::MakeRoot(scope, "root");
    Camera& camera = root->Create<Camera>();
};

TEST_F(CameraToolsTest, TheGroundStaysUnderTheFinger) {
    Node& node = camera.Host();
    node.SetPosition({0, 10, 0});
    // The camera looks straight down, so the up direction has to be given along z; the vertical
    // would be parallel to the view.
    node.LookAt({0, 0, 0}, {0, 0, 1});
    auto& controls = node.Add<CameraControls>();
    int pans = 0;
    controls.CameraPan.Add([&] { ++pans; });
    UiInput& input = *Ui::In(scope).input;
    // Each event gets a frame of its own, so the controls see the phases one after another.
    const auto touch = [&](PointerEvent::Phase phase, glm::vec2 at) {
        input.Handle(PointerEvent{0, at, phase});
        loop.Step(0.1);
    };
    touch(PointerEvent::Phase::Began, {500, 250});
    EXPECT_EQ(pans, 0);
    touch(PointerEvent::Phase::Moved, {525, 250});  // 25 of 250 pixels are a tenth of 10
    EXPECT_TRUE(MathExt::Approx(node.Position(), vec3(-1, 10, 0), 1e-3f)) << node.Position().x;
    touch(PointerEvent::Phase::Moved, {525, 500});  // more than a quarter of an inch
    // Unlimited, 250 pixels would move the camera by 10 units. One event is cut to 1.5, and either
    // direction is accepted.
    EXPECT_TRUE(MathExt::Approx(node.Position(), vec3(-1, 10, 1.5f), 1e-3f) ||
                MathExt::Approx(node.Position(), vec3(-1, 10, -1.5f), 1e-3f))
        << node.Position().z;
    // Each of the two moves counts as a pan, while the first touch doesn't.
    EXPECT_EQ(pans, 2);
}

TEST_F(CameraToolsTest, PicturesAndCanvasesTurnWithTheScreen) {
    auto& canvas = root->Create<Canvas>();
    auto& rotator = canvas.Host().Add<OverlayCanvasRotator>();
    Node& pivot = canvas.Host().AddChild("pivot");
    rotator.canvasPivot = pivot.Add<RectTransform>();
    auto& viewport = camera.Host().Add<ViewportRotator>();
    // Gives where a point 2 units above the view axis is drawn, measured from the middle of the
    // picture. The hook that runs before drawing is called by hand, as nothing is rendered here.
    const auto drawn = [&] {
        loop.Step(0.1);
        camera.beforeDraw.Run();
        return camera.WorldToViewport({0, 2, 10}) - vec3(0.5f, 0.5f, 10);
    };
    (void)viewport;
    EXPECT_GT(drawn().y, 0.05f);
    // The pivot keeps a height of 2160 and takes its width from the screen: 2160 * 1000 / 500 =
    // 4320.
    EXPECT_EQ(rotator.canvasPivot->Size(), glm::vec2(4320, 2160));
    EXPECT_FLOAT_EQ(canvas.ScaleFactor(), 500 / 2160.f);
    Turn({500, 1000});
    // On the upright screen the same point moves off to the side, so the picture has turned by a
    // quarter. The pivot keeps its size and turns as well, and the short side of 500 still sets
    // the scale.
    EXPECT_NEAR(drawn().y, 0, 1e-4f);
    EXPECT_GT(std::abs(drawn().x), 0.05f);
    EXPECT_EQ(rotator.canvasPivot->Size(), glm::vec2(4320, 2160));
    EXPECT_NEAR(MathExt::ToEuler(pivot.LocalRotation()).z, 90, 0.01f);
    EXPECT_FLOAT_EQ(canvas.ScaleFactor(), 500 / 2160.f);
}

TEST_F(CameraToolsTest, ThePosingToolPutsItsTargetWhereItIsWanted) {
    Node& target = root->AddChild("target");
    target.SetPosition({3, 1, 2});
    auto& tool = camera.Host().Add<CameraTestController>();
    tool.target = target;
    tool.pitch = -30;
    tool.orbit = 40;
    tool.viewportPosition = {0.5f, 0.8f};
    tool.animate = true;
    for (int i = 0; i < 15; ++i) loop.Step(0.1);
    // No distance is set above, so the 10 comes from the tool itself.
    EXPECT_NEAR(glm::distance(camera.Host().Position(), target.Position()), 10, 1e-3f);
    const vec3 seen = camera.WorldToViewport(target.Position());
    EXPECT_NEAR(seen.x, 0.5f, 1e-2f);
    EXPECT_NEAR(seen.y, 0.8f, 1e-2f);
}

TEST_F(CameraToolsTest, TheWorldMeetsTheUi) {
    auto& canvas = root->Create<Canvas>();
    // The point lies on the view axis and lands in the middle of the 1000 by 500 screen.
    EXPECT_TRUE(MathExt::Approx(WorldToUISpace(canvas, {0, 0, 5}), vec3(500, 250, 0), 0.01f));
    canvas.Host().AddChild("element").Add<RectTransform>().SetSize({100, 100});
    // Layout needs a frame before the element's area can be read.
    loop.Step(0.1);
    const auto& element = *canvas.Host().Children()[0]->AsRect();
    EXPECT_TRUE(MathExt::Approx(ToViewportPosition(element, camera, 7), vec3(0.5f, 0.5f, 7), 0.01f));
    // A disabled camera no longer counts as the main one.
    camera.SetEnabled(false);
    EXPECT_EQ(WorldToUISpace(canvas, {0, 0, 5}), vec3(0));
}

TEST_F(CameraToolsTest, CollidersCountForBoundsAndTheGlobe) {
    scope.Single<Physics>();
    Node& globe = root->AddChild("globe");
    globe.SetPosition({10, 0, 0});
    // A node with nothing to measure gives empty bounds, not a point at its position.
    EXPECT_TRUE(RecalculateBounds(std::vector<Ref<Node>>{globe}).IsEmpty());
    globe.Add<Collider>().SetSphere(3);
    const Bounds bounds = RecalculateBounds(std::vector<Ref<Node>>{globe});
    EXPECT_NEAR(bounds.min.x, 7, 0.1f);
    EXPECT_NEAR(bounds.max.y, 3, 0.1f);
    // The globe component sits on a child and takes its radius from the collider on the parent.
    EXPECT_EQ(globe.AddChild().Add<Earth>().CalcRadius(), 3);
}

}  // namespace
}  // namespace Orvex
