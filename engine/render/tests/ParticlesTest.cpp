/*
 * Steps a frame loop by fixed times and checks how many particles live, where they are and how
 * large.
 */
#include <gtest/gtest.h>

#include "engine/core/Node.h"
#include "engine/render/Particles.h"

using namespace Engine;

namespace {

struct Stage {
    void Frames(int count, double seconds = 0.25) {
        for (int i = 0; i < count; ++i) loop.Step(seconds);
    }
    FrameLoop loop;
    Container scope{loop};
    Own<Node> root = Node::MakeRoot(scope, "root");
};

}  // namespace

TEST(ParticlesTest, BurstsRateLifeAndLimit) {
    Stage stage;
    Particles& system = stage.root->Create<Particles>();
    system.rate = 4;
    system.bursts = {{0, 10, 2, 0.5f}};
    system.startLifetime = 1;
    system.duration = 1;
    system.loop = false;
    // At rate 4 a frame of 0.25 seconds emits one particle, and the burst of 10 at time 0 makes
    // 11. Two more frames add 2 and the second burst, half a second later: 23.
    stage.Frames(1);
    EXPECT_EQ(system.Count(), 11);
    stage.Frames(2);
    EXPECT_EQ(system.Count(), 23);
    stage.Frames(1);
    EXPECT_FALSE(system.IsPlaying());
    EXPECT_TRUE(system.IsAlive());
    // Emission has ended, but the youngest particles still have their lifetime of one second to
    // run, which is four frames.
    stage.Frames(4);
    EXPECT_FALSE(system.IsAlive());

    system.maxParticles = 5;
    const Particle* buffer = system.Emit(9).data();
    EXPECT_EQ(system.Count(), 5);
    system.Live()[1].remainingLifetime = 0;
    system.Live()[2].custom = {1, 2, 3, 1};
    uint32_t seed = system.Live()[2].randomSeed;
    stage.Frames(1);
    // One of five has ended; those behind it move up in order, so what was at index 2 is now at 1,
    // in the same buffer.
    ASSERT_EQ(system.Count(), 4);
    EXPECT_EQ(system.Live()[1].custom.z, 3);
    EXPECT_EQ(system.Live()[1].randomSeed, seed);
    EXPECT_FLOAT_EQ(system.Live()[1].Age(), 0.25f);
    EXPECT_EQ(system.Live().data(), buffer);
    system.Host().SetActive(false);
    EXPECT_FALSE(system.IsAlive());
}

TEST(ParticlesTest, FallToTheGroundInEitherSpace) {
    for (bool inWorldSpace : {true, false}) {
        Stage stage;
        Node& tilted = stage.root->AddChild();
        tilted.SetLocalPosition({0, 10, 0});
        // After this quarter turn the node's own down is not the world's, so a fall along the
        // wrong axes would miss the ground at height 2.
        tilted.SetLocalRotation(glm::angleAxis(glm::radians(90.0f), glm::vec3(1, 0, 0)));
        Particles& system = tilted.Add<Particles>();
        system.playOnEnable = false;
        system.inWorldSpace = inWorldSpace;
        system.shape.form = Particles::Form::Point;
        system.startSpeed = 0;
        system.gravity = 1;
        system.ground = {true, 2, 0, 0};
        system.sizeOverLife = Curve::Linear(0, 0, 1, 2);
        system.Emit(1);
        stage.Frames(125, 0.02);
        Particle& particle = system.Live()[0];
        glm::vec3 place = inWorldSpace ? particle.position : tilted.ToWorld(particle.position);
        EXPECT_NEAR(place.y, 2, 0.01f);
        EXPECT_NEAR(system.SizeOf(particle), 1, 0.01f);
    }
}
