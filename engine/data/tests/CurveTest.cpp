/*
 * Checks curves and gradients at their keys, between them and beyond their ends.
 */
#include "engine/data/Curve.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(CurveTest, KeysSlopesAndEnds) {
    EXPECT_EQ(Curve().Evaluate(3), 0);
    EXPECT_EQ(Curve::Constant(2).Evaluate(-5), 2);
    Curve line = Curve::Linear(1, 0, 3, 4);
    for (auto [time, value] : {std::pair{0.f, 0.f}, {1.5f, 1.f}, {2.f, 2.f}, {3.f, 4.f}, {9.f, 4.f}})
        EXPECT_FLOAT_EQ(line.Evaluate(time), value) << time;
    // With flat slopes the value is t * t * (3 - 2 * t), here 0.0625 * 2.5 = 0.15625.
    EXPECT_FLOAT_EQ(Curve::EaseInOut(0, 0, 1, 1).Evaluate(0.25f), 0.15625f);
    float inf = std::numeric_limits<float>::infinity();
    // Given out of order; the infinite slope holds 3 until time 1, where 7 takes over.
    Curve steps({{1, 7, inf, inf}, {0, 3, 0, inf}});
    EXPECT_EQ(steps.Evaluate(0.99f), 3);
    EXPECT_EQ(steps.Evaluate(1), 7);
}

TEST(GradientTest, BlendsOrHoldsUpToEachKey) {
    std::vector<Gradient::ColorKey> colors{{{0, 0, 1}, 1}, {{1, 0, 0}, 0.5f}};
    Gradient blended(colors, {{0, 0}, {1, 1}}), fixed(colors, {{1, 0}}, true);
    // 0.75 lies halfway between the colour keys at 0.5 and 1.
    EXPECT_EQ(blended.Evaluate(0.75f), glm::vec4(0.5f, 0, 0.5f, 0.75f));
    EXPECT_EQ(fixed.Evaluate(0.25f), glm::vec4(1, 0, 0, 1));
    EXPECT_EQ(fixed.Evaluate(0.5f), glm::vec4(1, 0, 0, 1));
    EXPECT_EQ(fixed.Evaluate(0.51f), glm::vec4(0, 0, 1, 1));
}

}  // namespace
}  // namespace Engine
