/*
 * Plays one state after another for several counts of pieces and checks the speed that is left on
 * the animator.
 */
#include "world/scene/ConditionalSpeedBehaviour.h"

#include <gtest/gtest.h>

namespace Orvex {
namespace {

TEST(ConditionalSpeedBehaviourTest, RunsAsFarAsThePiecesHaveChanged) {
    FrameLoop loop;
    Container scope(loop);
    Own<Node> root = Node::MakeRoot(scope, "root");
    auto& animator = root->Add<Animator>();
    auto& behaviour = root->Add<ConditionalSpeedBehaviour>();
    behaviour.state = "Two";
    behaviour.value = 2;
    // One animator serves all cases, so each must replace the speed of the one before.
    for (const auto& [pieces, speed] : {std::pair{5, 3.f}, {2, 0.f}, {1, -2.f}}) {
        animator.SetInteger("Pieces", pieces);
        animator.Play("Two");
        animator.Play("Next");
        EXPECT_EQ(animator.GetFloat("SpeedMultiplier"), speed);
    }
}

}  // namespace
}  // namespace Orvex
