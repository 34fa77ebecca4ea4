#include "runtime/math/Billboard.h"

#include <gtest/gtest.h>

#include "runtime/math/Earth.h"
#include "runtime/math/MathExt.h"

using namespace Orvex;
using namespace Orvex::MathExt;
using namespace Engine;
using glm::vec3;

namespace {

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
    facing.target = camera;
    loop.Step(0.1);
    ExpectForward(camera.Forward());
    facing.onlyY = true;
    loop.Step(0.1);
    ExpectForward({3, 0, 4});
    facing.localRotationOffset = {0, 180, 0};
    loop.Step(0.1);
    ExpectForward({-3, 0, -4});

    facing.Remove();
    loop.Step(0.1);
    node.SetRotation(FromEuler({20, 0, 10}));
    node.Add<CameraRotatingBillboard>().target = camera;
    loop.Step(0.1);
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
        EXPECT_TRUE(Approx(place.Position(), vec3(5, 1.2f, 1.6f), 1e-3f)) << "on the surface, under the sun";
    }
}
