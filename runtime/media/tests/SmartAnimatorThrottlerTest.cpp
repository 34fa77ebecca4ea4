/*
 * Drives twelve animators through the throttler frame by frame and reads from their positions how
 * much time each was given. The clip is 1000 long, so a position times 1000 is the time played.
 */
#include "runtime/media/SmartAnimatorThrottler.h"

#include <gtest/gtest.h>

#include "engine/core/Node.h"

using namespace Orvex;

TEST(SmartAnimatorThrottlerTest, MovesThreeAFrameByWhatTheyMissed) {
    FrameLoop loop;
    Container scope{loop};
    scope.Single<SmartAnimatorThrottler>();
    auto& throttler = scope.Get<SmartAnimatorThrottler>();
    const Own<Node> root = Node::MakeRoot(scope, "root");
    const ClipSet clips{.clips = {{.name = "Walk", .length = 1000}}};
    std::vector<Animator*> animators;
    for (int i = 0; i < 12; ++i) {
        animators.push_back(&root->Create<Animator>());
        animators.back()->UseClips(clips);
        animators.back()->Play("Walk");
        throttler.Add(*animators.back());
    }
    auto walked = [&](int i) { return animators[i]->NormalizedTime() * 1000; };
    for (int frame = 1; frame <= 4; ++frame) {
        loop.Step(1);
        // Frame 1 moves animators 0 to 2 to 1; frame 2 moves 3 to 5 straight to 2, with the step
        // they missed.
        for (int i = 0; i < 12; ++i)
            EXPECT_NEAR(walked(i), i / 3 < frame ? i / 3 + 1 : 0, 1e-3) << frame << i;
    }
    animators[0]->Host().SetActive(false);
    animators[1]->Host().DestroyNow();
    for (int frame = 0; frame < 10; ++frame) loop.Step(1);
    EXPECT_NEAR(walked(0), 1, 1e-3);
    animators[0]->Host().SetActive(true);
    for (int frame = 0; frame < 4; ++frame) loop.Step(1);
    // Four frames give each of the eleven left a turn. More than 14 means that the ten frames
    // spent inactive count too.
    EXPECT_GT(walked(0), 14) << "it catches up";

    const Task<> walk = animators[2]->PlayToEnd("Walk");
    // 900 is short of the clip's 1000; 1050 is past it, with room for the wait between turns.
    for (int frame = 0; frame < 900; ++frame) loop.Step(1);
    EXPECT_TRUE(walk.Running());
    for (int frame = 0; frame < 150; ++frame) loop.Step(1);
    EXPECT_TRUE(walk.Done());
}
