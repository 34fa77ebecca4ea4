#include <gtest/gtest.h>

#include "engine/core/Node.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "runtime/math/AxisGoals.h"
#include "runtime/math/MathExt.h"
#include "runtime/math/PlacementUtil.h"

using namespace Orvex;
using glm::vec3;

TEST(PlacementUtilTest, SearchesRingsOnTheGrid) {
    using PlacementUtil::GetSearchPositions;
    EXPECT_EQ(GetSearchPositions({0.3f, 2, 0.2f}, 0.1f, 1, 4, 1),
              (std::vector<vec3>{{0.3f, 2, 0.2f}, {0, 2, 1}, {1, 2, 0}, {-1, 2, 0}}));
    EXPECT_EQ(GetSearchPositions({}, 1, 1, 1, 1).size(), 1u);
    EXPECT_LT(GetSearchPositions({}, 1, 1, 400, 2).size(), GetSearchPositions({}, 1, 1, 400, 1).size() / 3);
}

TEST(PlacementUtilTest, TakesTheFirstFreeSpot) {
    vec3 start(0, 3, 0);
    int casts = 0;
    auto search = [&](bool startLast, auto&& occupied) {
        casts = 0;
        return PlacementUtil::SearchForUnobstructedPosition(start, 1, 1, 4, startLast, 1,
                                                            [&](vec3 at, float, float) {
                                                                ++casts;
                                                                return occupied(at);
                                                            });
    };
    auto atStart = [](vec3 at) { return at.x == 0 && at.z == 0; };

    auto moved = search(false, atStart);
    EXPECT_TRUE(moved.success);
    EXPECT_EQ(moved.position, vec3(0, 3, 1));
    auto blocked = search(false, [](vec3) { return true; });
    EXPECT_FALSE(blocked.success);
    EXPECT_EQ(blocked.position, start);
    auto last = search(true, [&](vec3 at) { return !atStart(at); });
    EXPECT_TRUE(last.success);
    EXPECT_EQ(last.position, start);
    EXPECT_EQ(casts, 4);
}

TEST(AxisGoalsTest, TurnsABodyTowardsItsGoals) {
    AxisGoals goals = AxisGoals::From(glm::angleAxis(0.5f, MathExt::kUp));
    EXPECT_TRUE(MathExt::Approx(goals.TorqueDirection(glm::mat4(1)), MathExt::kUp, 1e-4f));
    EXPECT_EQ(AxisGoals::From({1, 0, 0, 0}).TorqueDirection(glm::mat4(1)), vec3(0)) << "nothing left to turn";

    AxisGoals upright = goals.Without(IgnoreAxis::XZ);
    EXPECT_TRUE(upright.up && !upright.forward && !upright.right);
    EXPECT_EQ(upright.TorqueDirection(glm::mat4(1)), vec3(0));
    AxisGoals all = goals.Without(IgnoreAxis::All);
    EXPECT_TRUE(all.up && all.forward && all.right);
}

TEST(AxisGoalsTest, BodiesSwingToTheirGoalsAndSettle) {
    FrameLoop loop;
    Container scope{loop};
    scope.Single<Physics>();
    const Own<Node> root = Node::MakeRoot(scope, "root");
    Node& node = root->AddChild("body");
    node.Add<Collider>();
    auto& body = node.Add<RigidBody>();
    body.useGravity = false;
    body.angularDrag = 0;
    const AxisGoals goals = AxisGoals::From(glm::angleAxis(2.f, MathExt::kUp));
    auto step = [&](ForceMode mode) {
        RotationTo(body, goals, mode, 5, 2);
        loop.Step(loop.clock.fixedStep);
    };
    step(ForceMode::Force);
    EXPECT_NEAR(body.AngularVelocity().y, 5 * 0.02f * 0.02f, 1e-5f);
    body.SetAngularVelocity({0, 0, 0});
    step(ForceMode::Acceleration);
    EXPECT_NEAR(body.AngularVelocity().y, 5 * 0.02f, 1e-4f);
    for (int i = 0; i < 500; ++i) step(ForceMode::Acceleration);
    EXPECT_GT(glm::dot(node.Forward(), *goals.forward), 0.99f);
    EXPECT_LT(glm::length(body.AngularVelocity()), 0.3f);
}
