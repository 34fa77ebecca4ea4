/*
 * Pins down the search for a free position, the turning of bodies towards goal axes and the
 * merging of two bodies. The tests with physics build their own loop, scope and node tree, change
 * the nodes and then step the loop by its fixed step before they look at the outcome. No state
 * passes from one test to another, so their order is free.
 */
#include <gtest/gtest.h>

#include "engine/core/Node.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "runtime/data/Layers.h"
#include "runtime/math/AxisGoals.h"
#include "runtime/math/MathExt.h"
#include "runtime/math/PlacementUtil.h"

using namespace Orvex;
using glm::vec3;

TEST(PlacementUtilTest, SearchesRingsOnTheGrid) {
    using PlacementUtil::GetSearchPositions;
    // The start comes first and unrounded; the positions after it lie on whole numbers of x and z
    // and keep its height of 2.
    EXPECT_EQ(GetSearchPositions({0.3f, 2, 0.2f}, 0.1f, 1, 4, 1),
              (std::vector<vec3>{{0.3f, 2, 0.2f}, {0, 2, 1}, {1, 2, 0}, {-1, 2, 0}}));
    EXPECT_EQ(GetSearchPositions({}, 1, 1, 1, 1).size(), 1u);
    // A grid twice as wide has about a quarter of the points in the same area; a third leaves room
    // for the edge.
    EXPECT_LT(GetSearchPositions({}, 1, 1, 400, 2).size(), GetSearchPositions({}, 1, 1, 400, 1).size() / 3);
}

TEST(PlacementUtilTest, TakesTheFirstFreeSpot) {
    FrameLoop loop;
    Container scope{loop};
    scope.Single<Physics>();
    // Declared after scope and loop, so the tree is destroyed before both.
    const Own<Node> root = Node::MakeRoot(scope, "root");
    Node& rock = root->AddChild("rock");
    rock.Add<Collider>().SetTrigger(true);
    const vec3 start(0, 3, 0);
    // In turn: the rock blocks the start and the first ring; its layer is outside the mask; the
    // free start is put last, so the ring wins; radius 1 leaves no spot but the start; a rock of
    // size 20 reaches 10 each way, past the radius of 4, and the failed search hands back the
    // start.
    struct {
        float rock;  // its size
        int layer;
        float radius;
        bool startLast, success;
        vec3 found;
    } cases[] = {{0.5f, Layers::ParkPlay, 4, false, true, {0, 3, 2}},
                 {0.5f, Layers::Player, 4, false, true, start},
                 {0.5f, Layers::Player, 4, true, true, {0, 3, 1}},
                 {0.5f, Layers::Player, 1, true, true, start},
                 {20, Layers::ParkPlay, 4, true, false, start}};
    for (const auto& c : cases) {
        rock.SetLocalScale(vec3(c.rock));
        rock.SetLayer(c.layer);
        loop.Step(loop.clock.fixedStep);
        // The limit goes in squared: a radius of 4 is passed as 16.
        const auto placement = PlacementUtil::SearchForUnobstructedPosition(
            scope.Get<Physics>(), start, 0.1f, 0.5f, c.radius * c.radius, Physics::Mask(Layers::ParkPlay),
            c.startLast, 1);
        EXPECT_EQ(placement.success, c.success);
        EXPECT_EQ(placement.position, c.found);
    }
}

TEST(AxisGoalsTest, TurnsABodyTowardsItsGoals) {
    AxisGoals goals = AxisGoals::From(glm::angleAxis(0.5f, MathExt::kUp));
    EXPECT_TRUE(MathExt::Approx(goals.TorqueDirection(glm::mat4(1)), MathExt::kUp, 1e-4f));
    EXPECT_EQ(AxisGoals::From({1, 0, 0, 0}).TorqueDirection(glm::mat4(1)), vec3(0)) << "nothing left to turn";

    // Only the up goal is left, and a turn about up does not tilt it, so no torque remains.
    AxisGoals upright = goals.Without(IgnoreAxis::XZ);
    EXPECT_TRUE(upright.up && !upright.forward && !upright.right);
    EXPECT_EQ(upright.TorqueDirection(glm::mat4(1)), vec3(0));
    // All drops nothing: the three goals are still there.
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
    // Without gravity and drag, the spin measured below comes from RotationTo alone.
    body.angularDrag = 0;
    const AxisGoals goals = AxisGoals::From(glm::angleAxis(2.f, MathExt::kUp));
    auto step = [&](ForceMode mode) {
        RotationTo(body, goals, mode, 5, 2);
        loop.Step(loop.clock.fixedStep);
    };
    // From rest, Force is expected to give 0.002 and Acceleration 0.1, a factor of 0.02 apart.
    step(ForceMode::Force);
    EXPECT_NEAR(body.AngularVelocity().y, 5 * 0.02f * 0.02f, 1e-5f);
    // Back to rest, or the second measurement would contain the first.
    body.SetAngularVelocity({0, 0, 0});
    step(ForceMode::Acceleration);
    EXPECT_NEAR(body.AngularVelocity().y, 5 * 0.02f, 1e-4f);
    for (int i = 0; i < 500; ++i) step(ForceMode::Acceleration);
    // A cosine above 0.99 means less than about 8 degrees off the goal.
    EXPECT_GT(glm::dot(node.Forward(), *goals.forward), 0.99f);
    EXPECT_LT(glm::length(body.AngularVelocity()), 0.3f);
}

TEST(MergeTest, TakesOverMassAndMotion) {
    FrameLoop loop;
    Container scope{loop};
    scope.Single<Physics>();
    const Own<Node> root = Node::MakeRoot(scope, "root");
    auto &a = root->Create<RigidBody>(), &b = root->Create<RigidBody>();
    b.SetMass(3);
    b.SetVelocity({4, 0, 0});
    // Momentum is kept: masses 1 and 3 make 4, and 3 * 4 / 4 gives a speed of 3. The body merged
    // in keeps its own velocity, and null changes nothing.
    Merge(a, &b);
    Merge(a, nullptr);
    EXPECT_EQ(a.Mass(), 4);
    EXPECT_EQ(a.Velocity(), vec3(3, 0, 0));
    EXPECT_EQ(b.Velocity(), vec3(4, 0, 0));
}
