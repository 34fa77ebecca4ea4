/*
 * Checks that the steps of a Sequence run one after another and begin with the values the step
 * before has left, by stepping a FrameLoop by hand and sampling a label.
 */
#include "engine/ui/Tweens.h"

#include <gtest/gtest.h>

#include "engine/core/FrameLoop.h"
#include "engine/device/Files.h"
#include "engine/ui/Ui.h"
#include "engine/ui/Widgets.h"

using namespace Engine;

TEST(UiTweensTest, BeginWhereTheLastOneEnded) {
    FrameLoop loop;
    Container scope(loop);
    Files files(testing::TempDir());
    scope.Instance(files);
    scope.Single<Ui, LayoutSource>();
    auto root = Node::MakeRoot(scope, "root");
    auto& label = root->Create<Canvas>().Host().AddChild("label").Add<Label>();
    label.SetAlpha(0);
    label.Transform().SetAnchoredPosition({0, 0});
    // The second fade has to start from 1, although alpha is still 0 while the sequence is being
    // built.
    Sequence(label)
        .Append(Fade(label, 1, 0.5f).SetEase(Ease::Linear))
        .Join(MoveAnchored(label, {0, 8}, 0.5f).SetEase(Ease::Linear))
        .Append(Fade(label, 0, 0.5f).SetEase(Ease::Linear))
        .Join(Tint(label, {1, 0, 0, 1}, 0.5f))
        .Run();
    // Four steps of 0.25 cover both halves of 0.5. Height reaches 4 and 8 in the first and must
    // then stay.
    std::vector<float> alphas, heights;
    for (int i = 0; i < 4; ++i) {
        loop.Step(0.25);
        alphas.push_back(label.Alpha());
        heights.push_back(label.Transform().AnchoredPosition().y);
    }
    EXPECT_EQ(alphas, (std::vector<float>{0.5f, 1, 0.5f, 0}));
    EXPECT_EQ(heights, (std::vector<float>{4, 8, 8, 8}));
    EXPECT_EQ(label.GetColor(), Color(1, 0, 0, 1));
}
