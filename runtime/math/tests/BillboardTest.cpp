/*
 * Tests components that adjust their node's rotation, scale or a marker to a camera, a sun or
 * their own content. Most cases set fields, let the frame loop step once so that the component
 * acts, and then read the node back. The fitting component is instead called directly.
 */
#include "runtime/math/Billboard.h"

#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shapes.h"
#include "runtime/math/ConstantScreenSize.h"
#include "runtime/math/Earth.h"
#include "runtime/math/MathExt.h"
#include "runtime/math/ScaleToRadiusBounds.h"

using namespace Orvex;
using namespace Orvex::MathExt;
using namespace Engine;
using glm::vec3;

namespace {

// The members depend on each other in this order: the scope is built on the loop, the root in the
// scope, and both nodes under the root.
struct SceneObjectsTest : testing::Test {
    FrameLoop loop;
    Container scope{loop};
    Own<Node> root = Node::MakeRoot(scope, "root");
    Node& camera = root->AddChild("camera");
    Node& node = root->AddChild("node");

    void ExpectForward(const vec3& direction) {
        EXPECT_TRUE(Approx(node.Forward(), Normalized(direction), 1e-3f))
            << node.Forward().x << ' ' << node.Forward().y << ' ' << node.Forward().z;
    }
};

}  // namespace

TEST_F(SceneObjectsTest, BillboardsTurnWithTheCamera) {
    camera.SetPosition({3, 9, 4});
    camera.SetRotation(FromEuler({30, 50, 0}));

    auto& facing = node.Add<CameraFacingBillboard>();
    loop.Step(0.1);
    ExpectForward(kForward);  // no camera yet
    camera.Add<Camera>();
    loop.Step(0.1);
    ExpectForward(camera.Forward());
    facing.onlyY = true;
    loop.Step(0.1);
    // With `onlyY` the node turns towards the camera's position instead of copying its direction:
    // the camera is at {3, 9, 4}, the node at the origin, and the height is dropped.
    ExpectForward({3, 0, 4});
    facing.localRotationOffset = {0, 180, 0};
    loop.Step(0.1);
    ExpectForward({-3, 0, -4});

    // The first billboard must be gone before the second one comes, or both would set the same
    // rotation.
    facing.Remove();
    loop.Step(0.1);
    node.SetRotation(FromEuler({20, 0, 10}));
    node.Add<CameraRotatingBillboard>().target = camera;
    loop.Step(0.1);
    // Only the angle about the vertical axis comes from the camera; the node keeps its own 20 and
    // 10.
    EXPECT_TRUE(Approx(ToEuler(node.Rotation()), vec3(20, 50, 10), 0.01f));
}

TEST_F(SceneObjectsTest, TheGlobeTurnsItsPlaceToTheSun) {
    node.SetPosition({5, 0, 0});
    node.SetLocalScale(vec3(4));
    Node &sun = root->AddChild("sun"), &place = root->AddChild("place");
    sun.SetPosition({5, 30, 40});
    auto& earth = node.Add<Earth>();
    earth.sun = sun;
    earth.marker2 = place;
    earth.runOnUpdate = true;
    for (float longitude : {0.f, 100.f, -170.f}) {
        earth.longitude = longitude;
        loop.Step(0.1);
        // The sun lies {0, 30, 40} from the globe, a direction of {0, 0.6, 0.8}. A globe of scale
        // 4 has a radius of 2, which gives {0, 1.2, 1.6} from its centre, whatever the longitude.
        EXPECT_TRUE(Approx(place.Position(), vec3(5, 1.2f, 1.6f), 1e-3f)) << "on the surface, under the sun";
    }
}

TEST_F(SceneObjectsTest, KeepsItsSizeOnTheScreen) {
    auto& size = node.Add<ConstantScreenSize>();
    size.ScaleFactor = 3;
    loop.Step(0.1);
    EXPECT_EQ(node.LocalScale(), vec3(0)) << "no camera yet";
    camera.Add<Camera>().fieldOfView = 90;  // at 540 units it sees 1080 from top to bottom
    // The scale is 3 * distance / 540, so 1080 units give 6. A `maxScale` of 0 means no limit,
    // while 4 cuts the 6 down.
    struct {
        float distance, maxScale, scale;
    } cases[] = {{540, 0, 3}, {1080, 0, 6}, {1080, 4, 4}};
    for (const auto& [distance, maxScale, scale] : cases) {
        node.SetPosition({0, 0, distance});
        size.maxScale = maxScale;
        loop.Step(0.1);
        EXPECT_FLOAT_EQ(node.LocalScale().x, scale);
    }
}

TEST_F(SceneObjectsTest, FitsContentIntoARadius) {
    root->SetLocalScale(vec3(2));
    node.SetPosition({6, 0, 0});
    const glm::quat turned = FromEuler({10, 20, 30});
    node.SetLocalRotation(turned);
    node.SetLocalScale(vec3(7));
    auto& fit = node.Add<ScaleToRadiusBounds>();
    fit.radiusBound = 3;
    fit.UpdateScale();
    EXPECT_EQ(node.LocalScale(), vec3(7)) << "nothing to fit";

    Node& content = node.AddChild("content");
    // Half the diagonal of this box is the root of 4 + 4 + 1, which is 3 and equals the bound. The
    // expected local scale is therefore 1, and the parent's scale of 2 doesn't count.
    content.Add<MeshRenderer>().mesh = std::make_shared<Mesh>(Shapes::Box({4, 4, 2}));
    // The second round shows that the result doesn't build on the scale left by the first, and
    // that the rotation is put back.
    for (int again = 0; again < 2; ++again) {
        fit.UpdateScale();
        EXPECT_TRUE(Approx(node.LocalScale(), vec3(1), 1e-4f)) << node.LocalScale().x;
        EXPECT_TRUE(Approx(node.Position(), vec3(6, 0, 0), 1e-4f));
        EXPECT_TRUE(Approx(node.LocalRotation() * kForward, turned * kForward, 1e-4f));
    }
    // A target scale given by the content wins over what would be measured.
    content.Add<RadiusBounds>().TargetScale = 5;
    fit.UpdateScale();
    EXPECT_EQ(node.LocalScale(), vec3(5));
}
