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
    for (int ease = 0; ease <= static_cast<int>(Ease::InOutBounce); ++ease) {
        EXPECT_NEAR(Evaluate(static_cast<Ease>(ease), 0), 0, 1e-3) << ease;
        EXPECT_NEAR(Evaluate(static_cast<Ease>(ease), 1), 1, 1e-3) << ease;
    }
    EXPECT_FLOAT_EQ(Evaluate(Ease::InOutQuad, 0.25f), 0.125f);
    EXPECT_FLOAT_EQ(Evaluate(Ease::OutCubic, 0.5f), 0.875f);
}

TEST_F(TweenTest, LoopsDelaysAndEndings) {
    int completed = 0;
    Tween yoyo = Animate(*root, 0.5f, see).SetEase(Ease::Linear).SetLoops(2, Loop::Yoyo).SetDelay(0.25f);
    yoyo.OnComplete([&] { ++completed; });
    Frames(5);
    EXPECT_EQ(seen, (std::vector<float>{0, 0.5f, 1, 0.5f, 0}));
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(yoyo.Running());

    seen.clear();
    Animate(*root, 1, see).SetId("fade").OnComplete([&] { ++completed; });
    Animate(*root, 1, see).SetTarget(this).OnComplete([&] { ++completed; });
    KillTweens("fade");
    CompleteTweensOf(this);
    EXPECT_EQ(seen, (std::vector<float>{1}));
    EXPECT_EQ(completed, 2);

    loop.clock.scale = 0;
    seen.clear();
    Animate(*root, 1, see).SetEase(Ease::Linear).SetUnscaled();
    Animate(*root, 1, [&](float t) { EXPECT_EQ(t, 0); });
    Frames(1);
    EXPECT_EQ(seen, (std::vector<float>{0.25f}));
}

TEST_F(TweenTest, SequencesAndWaiting) {
    std::string order;
    auto wait = [](Node& root, std::string& order) -> Task<> {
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
    child.Destroy();
    Frames(2);
    EXPECT_FALSE(tween.Running());
    EXPECT_EQ(loop.motion->Running(), 0u);
}

TEST_F(TweenTest, SequencesOutliveTheirPartsAndOldTweens) {
    Tween old = Animate(*root, 0.25f, see);
    Frames(1);
    Node& child = root->AddChild();
    bool ended = false;
    seen.clear();
    Sequence(*root).Append(Animate(child, 1, see)).Call([&] { ended = true; }).Run();
    Frames(1);
    child.Destroy();
    Frames(4);
    EXPECT_EQ(seen.size(), 2u);  // the last in the frame in which the child went
    EXPECT_TRUE(ended);
    EXPECT_FALSE(old.Running());
}
