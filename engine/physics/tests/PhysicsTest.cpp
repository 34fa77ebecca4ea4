/*
 * Runs physics through the frame loop at its fixed step and checks rest, forces, trigger events,
 * shapes and casts by what callers can see. The fixture gives each test a loop, scope, node tree
 * and physics of its own; boxes and bodies are put below its root, and Steps lets time pass.
 * Record writes enters and exits into one string as + and - with a name, and Taken returns and
 * empties it, so a check sees what came since the previous one.
 */
#include <gtest/gtest.h>

#include "engine/core/Node.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

using namespace Engine;

namespace {

class PhysicsTest : public testing::Test {
protected:
    Collider& AddBox(glm::vec3 at, glm::vec3 size, bool trigger = false) {
        Node& node = root->AddChild("box");
        node.SetLocalPosition(at);
        Collider& collider = node.Add<Collider>();
        collider.SetBox(size);
        collider.SetTrigger(trigger);
        return collider;
    }
    RigidBody& AddBody(glm::vec3 at, glm::vec3 size = glm::vec3(1)) {
        return AddBox(at, size).Host().Add<RigidBody>();
    }
    void Steps(int count) {
        for (int i = 0; i < count; ++i) loop.Step(loop.clock.fixedStep);
    }
    void Record(Collider& collider, std::string name) {
        collider.triggerEntered.Add([this, name](Collider&) { order += "+" + name; });
        collider.triggerExited.Add([this, name](Collider&) { order += "-" + name; });
    }
    std::string Taken() { return std::exchange(order, ""); }

    FrameLoop loop;
    Container scope{loop};
    // Members are destroyed in reverse order, so the nodes go before the scope they were made in.
    Own<Node> root = Node::MakeRoot(scope, "root");
    Physics& physics = (scope.Single<Physics>(), scope.Get<Physics>());
    std::string order;
};

}  // namespace

TEST_F(PhysicsTest, ThrownDiceComeToRestOnAFaceAndAlwaysTheSameWay) {
    std::vector<std::pair<glm::vec3, glm::quat>> first;
    // The second round repeats the first from scratch and has to match it exactly, without
    // tolerance.
    for (int round = 0; round < 2; ++round) {
        FrameLoop loop;
        Container scope{loop};
        scope.Single<Physics>();
        Own<Node> root = Node::MakeRoot(scope, "root");
        scope.Get<Physics>().gravity = {0, -18, 0};
        Collider& board = root->AddChild("board").Add<Collider>();
        board.SetBox({60, 0.5f, 60}, {0, -0.25f, 0});
        std::vector<RigidBody*> dice;
        int hits = 0;
        for (int i = 0; i < 4; ++i) {
            Node& node = root->AddChild("die");
            node.SetLocalPosition({2.0f * static_cast<float>(i), 3, 0});
            node.Add<Collider>().SetBox(glm::vec3(1.2f));
            RigidBody& die = node.Add<RigidBody>();
            die.SetVelocity({static_cast<float>(i) - 2, 7, 8});
            // VelocityChange leaves the inertia out, so these are radians per second added to the
            // spin.
            die.AddTorque({50, 50.0f * static_cast<float>(i), 50}, ForceMode::VelocityChange);
            die.collisionEntered.Add([&hits, &die] {
                ++hits;
                die.drag = 1.5f;
                die.angularDrag = 1;
                die.maxDepenetrationVelocity = 5;
            });
            dice.push_back(&die);
        }
        for (int step = 0; step < 400; ++step) loop.Step(loop.clock.fixedStep);
        EXPECT_GE(hits, 4);
        for (size_t i = 0; i < dice.size(); ++i) {
            Node& node = dice[i]->Host();
            EXPECT_TRUE(dice[i]->IsSleeping()) << i;
            // Half the side of 1.2 above the board, whose top is at 0.
            EXPECT_NEAR(node.Position().y, 0.6f, 0.03f) << i;
            // On a face one of the node's axes stands upright and its y is 1 or -1; balanced on an
            // edge the largest would be near 0.7. The limit of 0.999 allows a tilt of about 2.5
            // degrees.
            float steepest =
                std::max({std::abs(node.Up().y), std::abs(node.Right().y), std::abs(node.Forward().y)});
            EXPECT_GT(steepest, 0.999f) << i;
            if (round == 0)
                first.emplace_back(node.Position(), node.Rotation());
            else
                EXPECT_TRUE(first[i] == std::pair(node.Position(), node.Rotation())) << i;
        }
    }
}

TEST_F(PhysicsTest, ForcesModesAndFlags) {
    physics.gravity = glm::vec3(0);
    struct Case {
        ForceMode mode;
        float speed;
    };
    const float step = loop.clock.fixedStep;
    // With mass 2, a force of 12 gives 12 / 2 = 6 per second and an impulse of 12 gives 6 at once;
    // the other two modes skip the division.
    for (auto [mode, speed] : {Case{ForceMode::Force, 6 * step}, Case{ForceMode::Acceleration, 12 * step},
                               Case{ForceMode::Impulse, 6}, Case{ForceMode::VelocityChange, 12}}) {
        RigidBody& body = AddBody({0, 0, 0});
        body.angularDrag = 0;
        body.SetMass(2);
        body.AddForce({12, 0, 0}, mode);
        Steps(1);
        EXPECT_NEAR(body.Velocity().x, speed, 1e-4f);
        body.AddTorque({0, 12, 0}, mode);
        Steps(1);
        // The inertia of a cube of mass 2 and size 1 is a third.
        bool perMass = mode == ForceMode::Acceleration || mode == ForceMode::VelocityChange;
        // Twelve divided by the inertia of a third is 36, which is 6 times the 6 that mass 2 left
        // of the straight push.
        EXPECT_NEAR(body.AngularVelocity().y, perMass ? speed : 6 * speed, 0.01f);
        // The next case puts its body in the same spot, and the two would collide.
        body.Host().DestroyNow();
    }

    physics.gravity = {0, -10, 0};
    RigidBody& floating = AddBody({0, 0, 0});
    RigidBody& frozen = AddBody({10, 0, 0});
    RigidBody& held = AddBody({20, 0, 0});
    RigidBody& slow = AddBody({30, 0, 0});
    floating.useGravity = false;
    frozen.SetFrozen(true);
    held.SetKinematic(true);
    slow.drag = 10;
    Steps(50);
    EXPECT_EQ(floating.Host().Position().y, 0);
    EXPECT_EQ(frozen.Host().Position().y, 0);
    EXPECT_EQ(held.Host().Position().y, 0);
    // Falls at the speed where drag takes what gravity adds: 10 / 10 = 1.
    EXPECT_NEAR(slow.Velocity().y, -1, 0.21f);
    floating.useGravity = true;  // also wakes it
    held.SetKinematic(false);
    held.Host().SetPosition({20, 50, 0});
    Steps(10);
    EXPECT_LT(floating.Velocity().y, -1.9f);
    EXPECT_NEAR(held.Host().Position().y, 50, 0.5f);
    EXPECT_LT(held.Velocity().y, -1.9f);
}

TEST_F(PhysicsTest, EachTriggerEnterHasItsExit) {
    physics.gravity = glm::vec3(0);
    RigidBody& die = AddBody({-3, 0, 0});
    Collider& tile = AddBox({0, 0, 0}, glm::vec3(2), true);
    Collider& other = AddBox({0, 0, 0}, glm::vec3(2), true);
    Record(tile, "a");
    int inside = 0;
    die.triggerEntered.Add([&] { ++inside; });
    die.triggerExited.Add([&] { --inside; });
    // From the die's front at -2.5 to the tiles at -1 there is a gap of 1.5 to cross.
    die.SetVelocity({10, 0, 0});
    Steps(10);
    EXPECT_EQ(Taken(), "+a");
    EXPECT_EQ(inside, 2);

    // Going kinematic, becoming a trigger and falling asleep must not end or repeat a contact that
    // still holds.
    die.SetKinematic(true);
    die.Host().Get<Collider>()->SetTrigger(true);
    Steps(2);
    die.Sleep();
    Steps(2);
    EXPECT_EQ(Taken(), "");
    EXPECT_EQ(inside, 2);
    // The exit is expected at once, without a step; the new enter is looked for after one.
    tile.Host().SetActive(false);
    EXPECT_EQ(Taken(), "-a");
    tile.Host().SetActive(true);
    Steps(1);
    EXPECT_EQ(Taken(), "+a");
    other.Host().DestroyNow();
    EXPECT_EQ(inside, 1);
    die.Host().SetPosition({9, 0, 0});
    Steps(2);
    EXPECT_EQ(Taken(), "-a");
    EXPECT_EQ(inside, 0);

    // Destroyed by the handler of the first side: the second never hears of it.
    Collider& bomb = AddBox({9, 0, 0}, glm::vec3(1), true);
    bomb.triggerEntered.Add([&] { bomb.Host().DestroyNow(); });
    int before = inside;
    Steps(2);
    EXPECT_EQ(inside, before);
}

TEST_F(PhysicsTest, ShapesOfSeveralPartsAndMeshes) {
    Node& ground = root->AddChild("ground");
    ground.Add<Collider>().SetMesh({{-50, 0, -50}, {50, 0, -50}, {50, 0, 50}, {-50, 0, 50}},
                                   {0, 2, 1, 0, 3, 2});
    Node& table = root->AddChild("table");
    table.SetLocalPosition({0, 3, 0});
    // Here the body comes before its colliders, the other way round than in AddBody.
    RigidBody& body = table.Add<RigidBody>();
    table.AddChild("top").Add<Collider>().SetBox({4, 0.5f, 4});
    Collider& leg = table.AddChild("leg").Add<Collider>();
    leg.SetSphere(0.5f, {0, -1, 0});
    int legHits = 0;
    leg.collisionEntered.Add([&] { ++legHits; });
    Steps(60);
    EXPECT_EQ(leg.Body(), &body);
    EXPECT_GE(legHits, 1);
    Steps(300);
    // Lying flat on its top the table would still stand at 0.25, so a lower value means it sank
    // in.
    EXPECT_GT(table.Position().y, 0.2f);
    EXPECT_LT(glm::length(body.Velocity()), 0.1f);
}

TEST_F(PhysicsTest, WhatGrowsFromNothingCanBeHit) {
    for (bool withBody : {false, true}) {
        Collider& box = AddBox({0, 0, 0}, glm::vec3(2));
        Collider& capsule = box.Host().Add<Collider>();
        capsule.SetCapsule(0.5f, 3);
        if (withBody) box.Host().Add<RigidBody>().SetKinematic(true);
        // Starting at 0 checks that shapes without size recover once they are scaled up.
        for (float scale : {0.f, 0.3f, 1.f}) {
            box.Host().SetLocalScale(glm::vec3(scale));
            Steps(1);
        }
        ASSERT_EQ(physics.RaycastAll({0, 5, 0}, {0, -1, 0}).size(), 2u);
        // x = 0.9 misses the capsule of radius 0.5 and meets the box's top at 1; the middle meets
        // the capsule's top at 1.5 first.
        EXPECT_NEAR(physics.Raycast({0.9f, 5, 0}, {0, -1, 0})->distance, 4, 0.01f);
        EXPECT_NEAR(physics.Raycast({0, 5, 0}, {0, -1, 0})->distance, 3.5f, 0.01f);
        box.Host().DestroyNow();
    }
}

TEST_F(PhysicsTest, BodiesOutliveAParentWithoutSize) {
    Node& board = root->AddChild("board");
    Node& die = board.AddChild("die");
    die.SetLocalPosition({1, 2, 3});
    die.Add<Collider>();
    die.Add<RigidBody>();
    for (float scale : {0.f, 1.f}) {
        board.SetLocalScale(glm::vec3(scale));
        Steps(2);
    }
    // At scale 0 the die falls together with the board's origin and is to stay near there; its
    // first place was 3.7 away. A NaN would fail too.
    EXPECT_LT(glm::length(die.Position()), 1);
    EXPECT_TRUE(physics.Raycast({0, 9, 0}, {0, -1, 0}));
}

TEST_F(PhysicsTest, PartsThatWereMovedOutOutliveTheirBody) {
    RigidBody& body = AddBody({0, 0, 0});
    Node& part = body.Host().AddChild("part");
    Collider& solid = part.Add<Collider>();
    Collider& trigger = part.Add<Collider>();
    trigger.SetTrigger(true);
    Record(solid, "solid");
    Steps(1);
    // The part leaves the tree and the body dies with no step between, so the body has to let go
    // of colliders no longer below it.
    part.SetParent(*root, true);
    body.Host().DestroyNow();
    EXPECT_EQ(solid.Body(), nullptr);
    EXPECT_EQ(trigger.Body(), nullptr);
    part.SetPosition({0, 0, 30});
    Steps(1);
    EXPECT_EQ(physics.RaycastAll({0, 0, 0}, {0, 0, 1}).size(), 2u);
}

TEST_F(PhysicsTest, CastsByLayerLengthAndOrder) {
    Collider& far = AddBox({0, 0, 20}, glm::vec3(2));
    Collider& near = AddBox({0, 0, 10}, glm::vec3(2), true);
    near.Host().SetLayer(17);
    RigidBody& body = AddBody({0, 0, 15});
    // The direction needs no unit length.
    EXPECT_EQ(physics.RaycastAll({0, 0, 0}, {0, 0, 5}, 200).size(), 3u);
    auto hit = physics.Raycast({0, 0, 0}, {0, 0, 1});
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->collider, &near);
    EXPECT_NEAR(hit->distance, 9, 1e-3f);
    EXPECT_NEAR(hit->normal.z, -1, 1e-3f);
    EXPECT_EQ(physics.Raycast({0, 0, 0}, {0, 0, 1}, 200, Physics::kAllLayers, false)->collider->Body(),
              &body);
    EXPECT_FALSE(physics.Raycast({0, 0, 0}, {0, 0, 1}, 8.9f));
    // Starts behind the one box put on layer 17.
    EXPECT_FALSE(physics.Raycast({0, 0, 12}, {0, 0, 1}, 200, Physics::Mask(17)));
    EXPECT_FALSE(physics.Raycast({1.5f, 0, 17}, {0, 0, 1}));
    // The ray at x = 1.5 passes the far box's side at 1, but a sphere of radius 1 reaches back to
    // 0.5.
    auto sphere = physics.SphereCast({1.5f, 0, 17}, 1, {0, 0, 1});
    ASSERT_TRUE(sphere);
    EXPECT_EQ(sphere->collider, &far);
    near.Host().SetPosition({50, 0, 0});  // seen without a step
    EXPECT_FALSE(physics.Raycast({0, 0, 0}, {0, 0, 1}, 12));
    EXPECT_TRUE(physics.Raycast({50, 9, 0}, {0, -1, 0}));
}
