/*
 * Plays a logged-in game and checks the small parts around the world's camera: scaling and facing
 * by distance, following, and the button that leads to other scenes. The steps build on each
 * other, as the same sign and camera serve throughout.
 */
#include <gtest/gtest.h>

#include "runtime/math/Billboard.h"
#include "standins/PlayedGame.h"
#include "world/camera/CameraFollower.h"
#include "world/camera/CameraOrbitController.h"
#include "world/camera/ChangeSceneButton.h"
#include "world/camera/OrbitCameraInjector.h"

namespace Orvex {
namespace {

TEST(CameraPartsTest, ThingsGrowWithTheirDistanceAndLeadToOtherScenes) {
    StandIns::PlayedGame game;
    game.LogIn();
    game.WaitUntil([&] { return !game.game.loop.FindAll<CameraOrbitController>().empty(); });
    auto& camera = *game.game.loop.FindAll<CameraOrbitController>()[0];
    Node& sign = camera.Host().Parent()->AddChild("sign");

    auto& injector = sign.Add<OrbitCameraInjector>();
    injector.scaleWithCameraDistance = true;
    injector.minCameraDistance = 10;
    auto& billboard = sign.Add<CameraFacingBillboard>();
    for (const float distance : {20.f, 50.f}) {
        sign.SetPosition(camera.Host().Position() + camera.Host().Forward() * distance);
        game.Step();
        // With a base scale of 1 and a least distance of 10, a sign 20 away should be about 2 in
        // size and one 50 away about 5.
        EXPECT_NEAR(sign.LocalScale().x, glm::distance(sign.Position(), camera.Host().Position()) / 10, 0.2f);
    }
    EXPECT_EQ(billboard.target.Get(), &camera.Camera().Host());

    const Node& follower = camera.Host().Parent()->Create<CameraFollower>().Host();
    camera.ZoomBy(2);
    game.Run(0.3);
    EXPECT_EQ(follower.Position(), camera.Host().Position());
    EXPECT_EQ(follower.Rotation(), camera.Host().Rotation());

    auto& way = sign.Add<ChangeSceneButton>();
    way.SceneName = "DateTimeTest";
    way.LoadAdditively = way.zoomIn = true;
    way.ZoomInThenChangeScene();
    // The zoom comes first, so the scene must not be there right after the call.
    EXPECT_FALSE(game.game.scenes.Find("DateTimeTest"));
    game.Run(0.5);
    EXPECT_TRUE(game.game.scenes.Find("DateTimeTest"));
    // An additive load leaves the world standing, so its camera can still be measured against the
    // sign.
    EXPECT_NEAR(glm::distance(sign.Position(), camera.Host().Position()), 10, 0.5f);
    way.LoadAdditively = false;
    way.SceneName = "StateMachineExample";
    way.ChangeSceneImmediately();
    game.Run(0.1);
    // Without the additive flag the new scene takes the place of the world's.
    EXPECT_FALSE(game.game.scenes.Find("Main"));
    EXPECT_TRUE(game.ui.Visible("health"));
}

}  // namespace
}  // namespace Orvex
