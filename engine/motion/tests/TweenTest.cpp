/*
 * Plays tweens and sequences by stepping a frame loop by hand, then checks the values, callbacks
 * and node positions that come out. The fixture holds the loop, a scope on it and a root node;
 * `Frames` moves time on, and `see` notes in `seen` the progress values it is called with. Time
 * passes only through `Frames`, so the expected lists follow from the durations and the frame
 * length, a quarter second unless a test gives another.
 */
#include <gtest/gtest.h>

#include "engine/core/Node.h"
#include "engine/motion/Motion.h"

using namespace Engine;

namespace {

class TweenTest : public testing::Test {
protected:
    void Frames(int count, double seconds = 0.25) {
        for (int i = 0; i < count; ++i) loop.Step(seconds);
    }
    FrameLoop loop;
    Container scope{loop};
    Own<Node> root = Node::MakeRoot(scope, "root");
    std::vector<float> seen;
    std::function<void(float)> see = [this](float t) { seen.push_back(t); };
};

}  // namespace

TEST_F(TweenTest, EveryEaseRunsFromZeroToOne) {
    // Goes through the eases by number, so one that is added behind InOutBounce is not covered
    // until this bound moves.
    for (int ease = 0; ease <= static_cast<int>(Ease::InOutBounce); ++ease) {
        EXPECT_NEAR(Evaluate(static_cast<Ease>(ease), 0), 0, 1e-3) << ease;
        EXPECT_NEAR(Evaluate(static_cast<Ease>(ease), 1), 1, 1e-3) << ease;
    }
    // By hand: 2 * 0.25 * 0.25 = 0.125, and 1 - 0.5 * 0.5 * 0.5 = 0.875.
    EXPECT_FLOAT_EQ(Evaluate(Ease::InOutQuad, 0.25f), 0.125f);
    EXPECT_FLOAT_EQ(Evaluate(Ease::OutCubic, 0.5f), 0.875f);
}

TEST_F(TweenTest, LoopsDelaysAndEndings) {
    int completed = 0;
    // The delay takes the first frame, which shows 0. Each round then takes two frames, up to 1
    // and back to 0, so all is over at 0.25 + 2 * 0.5 = 1.25 seconds, the fifth frame.
    Tween yoyo = Animate(*root, 0.5f, see).SetEase(Ease::Linear).SetLoops(2, Loop::Yoyo).SetDelay(0.25f);
    yoyo.OnComplete([&] { ++completed; });
    Frames(5);
    EXPECT_EQ(seen, (std::vector<float>{0, 0.5f, 1, 0.5f, 0}));
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(yoyo.Running());

    seen.clear();
    Animate(*root, 1, see).SetId("fade").OnComplete([&] { ++completed; });
    Animate(*root, 1, see).SetTarget(this).OnComplete([&] { ++completed; });
    // Killing calls neither `see` nor OnComplete, while completing jumps to 1 and calls both.
    // Hence the single 1 in `seen`, and only one more completion.
    KillTweens("fade");
    CompleteTweensOf(this);
    EXPECT_EQ(seen, (std::vector<float>{1}));
    EXPECT_EQ(completed, 2);

    loop.clock.scale = 0;
    seen.clear();
    // With the clock's scale at 0 the unscaled tween still gets the whole 0.25 seconds, and the
    // other must not leave 0.
    Animate(*root, 1, see).SetEase(Ease::Linear).SetUnscaled();
    Animate(*root, 1, [&](float t) { EXPECT_EQ(t, 0); });
    Frames(1);
    EXPECT_EQ(seen, (std::vector<float>{0.25f}));
}

TEST_F(TweenTest, SequencesAndWaiting) {
    std::string order;
    auto wait = [](Node& root, std::string& order) -> Task<> {
        // The joined scaling starts together with the move and is shorter, so "s" comes before
        // "m". The call falls at 0.75 seconds and the way back ends at 1, the fourth frame.
        co_await Sequence(root)
            .Append(MoveLocal(root, {4, 0, 0}, 0.5f).OnComplete([&] { order += "m"; }))
            .Join(Scale(root, {2, 2, 2}, 0.25f).OnComplete([&] { order += "s"; }))
            .Interval(0.25f)
            .Call([&] { order += "c"; })
            .Append(MoveLocal(root, {0, 0, 0}, 0.25f))
            .Run();
        order += "e";
    };
    wait(*root, order);
    Frames(2);
    EXPECT_EQ(root->LocalPosition().x, 4);
    EXPECT_EQ(order, "sm");
    Frames(2);
    EXPECT_EQ(root->LocalPosition().x, 0);
    EXPECT_EQ(order, "smce");

    Node& child = root->AddChild();
    Tween tween = MoveLocal(child, {1, 0, 0}, 10);
    // A tween ends with its node, long before its 10 seconds are over.
    child.Destroy();
    Frames(2);
    EXPECT_FALSE(tween.Running());
    EXPECT_EQ(Motion::Of(loop).Running(), 0u);
}

TEST_F(TweenTest, SequencesOutliveTheirPartsAndOldTweens) {
    // Ends in the first frame. Its handle must still say so after newer tweens have been started.
    Tween old = Animate(*root, 0.25f, see);
    Frames(1);
    Node& child = root->AddChild();
    bool ended = false;
    seen.clear();
    // The sequence belongs to the root and only its part to the child, so it plays on to its call
    // after the child is gone.
    Sequence(*root).Append(Animate(child, 1, see)).Call([&] { ended = true; }).Run();
    Frames(1);
    child.Destroy();
    Frames(4);
    EXPECT_EQ(seen.size(), 2u);  // the last in the frame in which the child went
    EXPECT_TRUE(ended);
    EXPECT_FALSE(old.Running());
}

TEST_F(TweenTest, SequencesPlayEveryRoundWhole) {
    std::string order;
    auto call = [&](char what) { return [&order, what] { order += what; }; };
    Node& node = root->AddChild();
    Tween pulse = Sequence(*root)
                      .Call(call('a'))
                      .Interval(0.5f)
                      .Append(MoveLocal(node, {8, 0, 0}, 0.5f).SetEase(Ease::Linear))
                      .Call(call('b'))
                      .Run()
                      .SetLoops(-1);
    // A round lasts 1 second and the frames end at 0.75, 1.5 and 2.25. The second and third each
    // cross into a new round, and both calls must come although no frame falls on the border.
    Frames(3, 0.75);
    EXPECT_EQ(order, "ababa");
    EXPECT_EQ(node.LocalPosition().x, 0);  // as at first, while the third round waits
    pulse.Kill();

    order.clear();
    DelayedCall(*root, 0.5f, call('d')).SetLoops(-1).SetId("dots");
    DelayedCall(*root, 0.5f, call('e'));
    // 1.25 seconds hold two rounds of "d", at 0.5 and 1, around the single "e" at 0.5.
    Frames(5);
    KillTweens("dots");
    EXPECT_EQ(order, "ded");

    order.clear();
    Sequence(*root)
        .Append(MoveLocal(node, {8, 0, 0}, 0.5f).SetEase(Ease::Linear))
        .Call(call('c'))
        .Interval(0.5f)
        .Run()
        .SetLoops(2, Loop::Yoyo);
    std::vector<float> way;
    // The second round runs backwards: it waits at 8 for two frames, then moves back through 4 to
    // 0. The call happens on the way out only.
    for (int i = 0; i < 8; ++i) {
        Frames(1);
        way.push_back(node.LocalPosition().x);
    }
    EXPECT_EQ(way, (std::vector<float>{4, 8, 8, 8, 8, 8, 4, 0}));
    EXPECT_EQ(order, "c");
}

TEST_F(TweenTest, ASequenceMayEndWithAnEndlessTween) {
    int completed = 0;
    Tween whole = Sequence(*root)
                      .Interval(0.25f)
                      .Append(Animate(*root, 0.5f, see).SetEase(Ease::Linear).SetLoops(-1))
                      .Run()
                      .OnComplete([&] { ++completed; });
    // An endless tween shows the start of the next round where a round ends, so 0 stands here in
    // place of 1.
    Frames(5);
    whole.Complete();
    EXPECT_EQ(seen, (std::vector<float>{0, 0.5f, 0, 0.5f, 0}));
    EXPECT_EQ(completed, 1);
}

TEST_F(TweenTest, NothingFollowsOnceTheOwnerIsGone) {
    int after = 0;
    Node& a = root->AddChild();
    Animate(a, 0.25f, [&](float t) {
        if (t == 1) a.DestroyNow();
    }).OnComplete([&] { ++after; });
    Node& b = root->AddChild();
    Sequence(b).Call([&] { b.DestroyNow(); }).Call([&] { ++after; }).Run();
    // The callback uses `self` by reference, which works because the first call comes with a
    // frame, after the assignment. Adding 10 tells a second completion, 20, from the calls above,
    // which must not come at all.
    Tween self = Animate(*root, 0.25f, [&](float) { self.Complete(); }).OnComplete([&] { after += 10; });
    Frames(2);
    EXPECT_EQ(after, 10);
}

TEST_F(TweenTest, MovesAddUpAndSwingsComeToRest) {
    Node& node = root->AddChild();
    MoveLocalBy(node, {4, 0, 0}, 1).SetId("pan");
    MoveLocalBy(node, {0, 2, 0}, 0.5f);
    ShakeRotation(node, {0, 0, 50}, 0.5f);
    EXPECT_TRUE(AnyTweens("pan"));
    Frames(1, 0.125);
    EXPECT_NE(node.LocalRotation().z, 0);
    Frames(3, 0.125);
    EXPECT_EQ(node.LocalRotation(), glm::quat(1, 0, 0, 0));
    // The pan has 0.5 seconds left, which take 1 second at half speed: still running after three
    // frames, done with the fourth.
    SetTweenSpeed("pan", 0.5f);
    Frames(3);
    EXPECT_TRUE(AnyTweensOf(&node));
    Frames(1);
    EXPECT_FALSE(AnyTweensOf(&node));
    EXPECT_NEAR(node.LocalPosition().x, 4, 1e-5);
    EXPECT_NEAR(node.LocalPosition().y, 2, 1e-5);
}
