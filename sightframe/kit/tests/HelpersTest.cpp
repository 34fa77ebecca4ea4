#include <gmock/gmock.h>

#include "engine/core/LogListener.h"
#include "engine/paint/TextRenderer.h"
#include "engine/render/Camera.h"
#include "engine/render/GraphicsContext.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Shapes.h"
#include "engine/render/Texture.h"
#include "engine/ui/UiInput.h"
#include "sightframe/kit/ARCameraView.h"
#include "sightframe/kit/helpers/ARCursorRenderer.h"
#include "sightframe/kit/helpers/ARFeaturePointRenderer.h"
#include "sightframe/kit/helpers/ARHitTester.h"
#include "sightframe/kit/helpers/ARMeshOcclusionHelper.h"
#include "sightframe/kit/helpers/ARPlaneRenderer.h"
#include "sightframe/kit/helpers/ARSessionRunner.h"
#include "sightframe/kit/helpers/PermissionRequester.h"
#include "sightframe/kit/helpers/PlanefindingGrid.h"
#include "sightframe/kit/tests/ArScene.h"

namespace Sightframe {
namespace {

using glm::vec3;

// A phone that looks at the ground.
struct HelpersTest : testing::Test, ArScene {
    using ArScene::Run;
    HelpersTest() {
        phone.hold.down = 35;
        scope.GetOrAdd<SceneRenderer>().screenSize = {540, 960};
        Ui::In(scope).SetScreen({540, 960});
    }
    ARCameraView& view = root->Create<ARCameraView>(0);
};

TEST_F(HelpersTest, TheViewKeepsTheScreenLitWhileASessionRuns) {
    auto& device = scope.Get<Device>();
    device.SetFrameRate(20);
    Run();
    StepFor(0.1f);
    EXPECT_TRUE(device.StaysAwake());
    EXPECT_EQ(device.FrameRate(), 60);
    EXPECT_LT(glm::distance(view.Lens().Host().Forward(), vec3(phone.Pose()[2])), 1e-3f);
    session->Pause();
    EXPECT_FALSE(device.StaysAwake());
    EXPECT_EQ(device.FrameRate(), 20);
    Run();
    EXPECT_TRUE(device.StaysAwake());
    session = nullptr;
    EXPECT_FALSE(device.StaysAwake());
    Run();
    StepFor(0.1f);
    root = nullptr;
    EXPECT_FALSE(device.StaysAwake());
    StepFor(0.1f);
}

TEST_F(HelpersTest, ThingsStandOnWhatThePhoneHasFound) {
    auto& planes = root->Create<ARPlaneRenderer>();
    planes.DebugVisualization = true;
    planes.PlaneTemplate = [](Node& node) { node.AddChild().Add<TextRenderer>(); };
    auto& cursor = root->Create<ARCursorRenderer>();
    cursor.Camera = view.Lens();
    auto& points = root->Create<ARFeaturePointRenderer>();
    points.MaxFeaturePoints = 5;
    auto& tester = root->Create<ARHitTester>();
    tester.Camera = view.Lens();
    tester.PlacementHeight = 0.2f;
    session = NativeARSession::Create(scope);
    root->Create<ARSessionRunner>().Run();
    StepFor(1.7f);

    ASSERT_EQ(planes.Host().Children().size(), 1u);
    const Node& plane = *planes.Host().Children()[0];
    EXPECT_NEAR(plane.Position().y, -1.45f, 1e-3f);
    EXPECT_EQ(plane.LocalScale(), Frame().Anchors().planes[0].extent);
    EXPECT_THAT(plane.GetInChildren<TextRenderer>()->PlainText(),
                testing::HasSubstr("Ext: (1.45, 0.00, 1.45)"));

    ASSERT_EQ(cursor.Host().Children().size(), 1u);
    const Node& pointer = *cursor.Host().Children()[0];
    EXPECT_NEAR(pointer.Position().y, -1.45f, 1e-3f);
    EXPECT_LT(pointer.Forward().z, -0.9f);  // to the player
    phone.hold.down = -60;                  // the sky
    const vec3 before = pointer.Position();
    StepFor(0.1f);
    EXPECT_EQ(pointer.Position(), before);
    phone.hold.down = 35;
    StepFor(0.1f);
    EXPECT_EQ(points.Host().Children().size(), 5u);

    std::vector<std::string> said;
    const Log::Listener log([&](Log::Level, std::string_view line) { said.emplace_back(line); });
    Ui::In(scope).input->Handle(PointerEvent{1, {270, 560}, PointerEvent::Phase::Began});
    Step();
    ASSERT_EQ(tester.Host().Children().size(), 1u);
    EXPECT_NEAR(tester.Host().Children()[0]->Position().y, -1.35f, 1e-3f);
    EXPECT_THAT(said, testing::Contains("Anchor type: Plane"));
    session->RemoveAnchor(Frame().Anchors().planes[0]);
    StepFor(0.1f);
    EXPECT_TRUE(planes.Host().Children().empty());
}

TEST_F(HelpersTest, RealThingsHideWhatLiesBehindThem) {
    std::string error;
    const auto context = GraphicsContext::CreateOffscreen({270, 480}, error);
    ASSERT_TRUE(context) << error;
    phone.hold.down = 0;
    Image print({16, 16});
    std::ranges::fill(print.pixels, uint8_t(255));
    yard.PutUp(std::move(print), {0, 1.45f, 2}, 0.8f);
    phone.SetMonodepthUrl("https://sightframe.orvex.invalid/monodepth_0_7_3.mlmodel");
    auto& helper = view.Host().Add<ARMeshOcclusionHelper>();
    // Two boxes: one in front of the board, one behind it.
    for (const float z : {1.6f, 4.f}) {
        auto& box = root->Create<MeshRenderer>();
        box.mesh = std::make_shared<Mesh>(Shapes::Box(vec3(0.2f * z)));
        box.SetMaterial(Material::Unlit(z < 2 ? Rgb(0xFF0000) : Rgb(0x0000FF)));
        box.Host().SetLocalPosition({z < 2 ? -0.2f : 0.6f, 0, z});
    }
    ARWorldTrackingConfiguration deep;
    deep.isDepthEstimationEnabled = true;
    Run(deep);
    const auto screen = Texture::CreateTarget({270, 480});
    const auto colorAt = [&](const vec3& point) {
        StepFor(0.1f);
        scope.Get<SceneRenderer>().Draw(*screen);
        const vec3 seen = view.Lens().WorldToScreen(point);
        const Image picture = screen->Read();
        const uint8_t* pixel = picture.At(int(seen.x), 479 - int(seen.y));
        return glm::ivec3(pixel[0], pixel[1], pixel[2]);
    };
    EXPECT_EQ(colorAt({-0.2f, 0, 1.5f}), glm::ivec3(255, 0, 0));
    EXPECT_NE(colorAt({0.6f, 0, 4}), glm::ivec3(0, 0, 255));
    helper.SetOcclusionEnabled(false);
    EXPECT_EQ(colorAt({0.6f, 0, 4}), glm::ivec3(0, 0, 255));
}

TEST_F(HelpersTest, PermissionsAreAskedForOnce) {
    auto& device = scope.Get<Device>();
    auto& requester = root->Create<PermissionRequester>();
    requester.permissions = {SightframePermission::Camera, SightframePermission::FineLocation};
    Step();
    EXPECT_TRUE(device.HasPermission("android.permission.CAMERA"));
    EXPECT_TRUE(device.HasPermission(Device::kFineLocation));
    device.permissions.clear();
    Step();
    EXPECT_TRUE(device.permissions.empty());
}

TEST_F(HelpersTest, AGridKeepsTheSizeOfItsSquares) {
    auto& grid = root->Create<PlanefindingGrid>();
    auto& shown = grid.Host().Add<MeshRenderer>();
    shown.SetMaterial(Material::Unlit(kWhite));
    grid.textureScale = 2;
    grid.Host().SetLocalScale({3, 1, 4});
    Step();
    EXPECT_EQ(shown.OwnMaterial().Vector("_MainTex_ST"), glm::vec4(6, 8, -3, -4));
}

}  // namespace
}  // namespace Sightframe
