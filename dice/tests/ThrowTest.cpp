/*
 * Checks the arithmetic of throwing without a finger or a running simulation: how a swipe is
 * judged, how far it aims, and which speed takes a body there. The fixture builds a small scene
 * with a ThrowController in it.
 */
#include <gtest/gtest.h>

#include "dice/ThrowController.h"
#include "engine/core/Container.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Node.h"
#include "engine/ui/Ui.h"

namespace Orvex {
namespace {

class ThrowTest : public testing::Test {
protected:
    FrameLoop loop;
    Container scope{loop};
    // Physics has to be registered before it can be fetched, hence both in one initializer.
    Physics& physics = (scope.Single<Physics>(), scope.Get<Physics>());
    Own<Node> scene = Node::MakeRoot(scope, "Scene");
    ThrowController& throws = scene->Create<ThrowController>();
};

TEST_F(ThrowTest, ASwipeSaysWhereItGoes) {
    const glm::vec2 screen(1000, 2000);
    const SwipeManager& swipes = throws.Swipes();
    const SwipeData swipe = swipes.Between({500, 400}, {500, 600}, {500, 900}, screen);
    EXPECT_TRUE(swipe.IsValid);
    // The length runs from the second point to the third, against the screen's diagonal: 300 /
    // 2236 is 0.134.
    EXPECT_NEAR(swipe.RelativeMagnitude, 0.134f, 0.001f);
    EXPECT_FALSE(swipes.Between({500, 0}, {500, 0}, {500, 240}, screen).IsValid) << "too low";
    EXPECT_FALSE(swipes.Between({500, 400}, {500, 400}, {500, 449}, screen).IsValid) << "too short";
    EXPECT_FALSE(swipes.Between({100, 800}, {100, 800}, {900, 900}, screen).IsValid) << "aside";

    const TargetData target = throws.Targets().CalculateTargetData({.RelativeMagnitude = 0.5f});
    EXPECT_FLOAT_EQ(target.Distance, 11);
    EXPECT_FLOAT_EQ(target.Position.z, 11);
    // Given the wrong way round on purpose: the smaller number has to become the minimum.
    throws.Targets().SetThrowRange(150, 100);
    EXPECT_EQ(throws.Targets().MinDistance(), 100);
    EXPECT_EQ(throws.Targets().MaxDistance(), 150);
}

TEST_F(ThrowTest, WhatIsThrownFliesOverItsApexToTheTarget) {
    auto& body = scene->AddChild("Die").Add<RigidBody>();
    body.Host().SetPosition({0, 5, 0});
    const ThrowData data = throws.CalculateThrowData(body, {.Position = {0, 0, 10}});
    // Up for 0.394 seconds, then down for 0.843: about 1.4 above the start at 5, and from there
    // 6.4 down to the target.
    EXPECT_NEAR(data.TimeToTarget, 0.394f + 0.843f, 0.002f);
    EXPECT_NEAR(data.InitialVelocity.y, 7.1f, 0.01f);
    EXPECT_NEAR(data.InitialVelocity.z * data.TimeToTarget, 10, 0.001f);
}

}  // namespace
}  // namespace Orvex
