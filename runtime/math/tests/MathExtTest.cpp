/*
 * Tests the small helpers for geometry, easing, averages, short amounts, weighted draws and
 * searching. The geometry answers with an empty result where nothing meets. The easing functions
 * are mostly called beyond their range, at 2, where it shows which of them limit their input,
 * their result or neither.
 */
#include "runtime/math/MathExt.h"

#include <gmock/gmock.h>

#include "runtime/math/FirstOrNull.h"
#include "runtime/math/NumberUtils.h"
#include "runtime/math/Random.h"

using namespace Orvex;
using namespace Orvex::MathExt;
using glm::vec3;

TEST(MathExtTest, LinesAndPlanesMeet) {
    // The directions need not have a length of one.
    EXPECT_EQ(LinePlaneIntersection({{1, 4, 1}, {0, -2, 0}}, {kUp, {0, 0, 0}}), vec3(1, 0, 1));
    EXPECT_FALSE(LinePlaneIntersection({{1, 4, 1}, kRight}, {kUp, {0, 0, 0}}));
    EXPECT_TRUE(Approx(ProjectPointOnPlane({{0, 3, 0}, {0, 1, 0}}, {5, 7, 5}), vec3(5, 1, 5), 1e-5f));

    auto line = PlanePlaneIntersection({kUp, {0, 2, 0}}, {kRight, {3, 0, 0}});
    ASSERT_TRUE(line);
    EXPECT_TRUE(Approx(line->point, vec3(3, 2, 0), 1e-5f));
    // The second plane is tilted by less than three degrees, which still counts as parallel.
    EXPECT_FALSE(PlanePlaneIntersection({kUp, {}}, {Normalized({0.05f, 1, 0}), {}}));

    EXPECT_EQ(LineLineIntersection({{0, 0, 0}, {2, 0, 0}}, {{1, 0, -1}, kForward}), vec3(1, 0, 0));
    // The first line ends where its direction ends: the crossing is at x = 1, within a length of 2
    // but past 0.5.
    EXPECT_FALSE(LineLineIntersection({{0, 0, 0}, {0.5f, 0, 0}}, {{1, 0, -1}, kForward}))
        << "beyond the first";
    EXPECT_FALSE(LineLineIntersection({{0, 0, 0}, kRight}, {{1, 1, -1}, kForward})) << "skew";
    EXPECT_FALSE(LineLineIntersection({{0, 0, 0}, kRight}, {{0, 0, 1}, kRight})) << "parallel";

    auto closest = ClosestPointsOnTwoLines({{0, 0, 0}, {2, 0, 0}}, {{1, 3, -1}, kForward});
    ASSERT_TRUE(closest);
    EXPECT_EQ(closest->first, vec3(1, 0, 0));
    // The lines pass each other 3 apart, so each gets its own closest point.
    EXPECT_EQ(closest->second, vec3(1, 3, 0));
}

TEST(MathExtTest, PointsFallOnSegments) {
    vec3 start(0), end(4, 0, 0);
    // One point before the start, one beside the segment and one past the end. NearestPoint
    // follows the endless line, while the other two stop at the ends.
    for (auto [x, onSegment] : {std::pair{-3.f, 0.f}, {1.f, 1.f}, {9.f, 4.f}}) {
        vec3 point(x, 2, 0);
        EXPECT_EQ(ProjectPointOnLineSegment(start, end, point), vec3(onSegment, 0, 0));
        EXPECT_EQ(NearestPointStrict(start, end, point), vec3(onSegment, 0, 0));
        EXPECT_EQ(NearestPoint(start, end, point), vec3(x, 0, 0));
    }
}

TEST(MathExtTest, CurvesKeepToTheirEndsOrNot) {
    // Lerp has no limit: 1 + 2 * 2 is 5.
    EXPECT_FLOAT_EQ(Lerp(1, 3, 2), 5);
    // The curve t * t * (3 - 2 * t) gives -4 at 2. The result is limited to 0, not the input to 1,
    // so the answer is the start.
    EXPECT_FLOAT_EQ(Hermite(1, 3, 2), 1);
    EXPECT_NEAR(Sinerp(1, 3, 2), 1, 1e-5);
    // 1 - cos(pi) is 2, which is limited to 1 and gives the end.
    EXPECT_FLOAT_EQ(Coserp(1, 3, 2), 3);
    EXPECT_FLOAT_EQ(Berp(1, 3, 2), 3);
    EXPECT_GT(Berp(0, 1, 0.6f), 1);
    // Angles take the short way through 360, and the result isn't wrapped back to 0.
    EXPECT_FLOAT_EQ(Clerp(350, 10, 0.5f), 360);
    EXPECT_FLOAT_EQ(Clerp(10, 350, 0.5f), 0);
    // 12 is a quarter of the way from 10 to 18, and 0.0625 * 2.5 is 0.15625.
    EXPECT_FLOAT_EQ(SmoothStep(12, 10, 18), 0.15625f);
    EXPECT_FLOAT_EQ(Map(10, 20, 0, 4, 1), 12.5f);
    EXPECT_EQ(Map(10, 20, 0, 4, 5), 20);
}

TEST(MathExtTest, AveragesAndBounds) {
    std::vector<glm::vec2> points{{1, 2}, {3, 6}};
    EXPECT_EQ(Average(points), glm::vec2(2, 4));
    EXPECT_TRUE(std::isnan(Average(std::vector<float>{})));
    Bounds2 box = BoundingBoxOfPoints(points, 1);
    EXPECT_EQ(box.min, glm::vec2(0, 1));
    EXPECT_EQ(box.max, glm::vec2(4, 7));
}

TEST(NumberUtilsTest, ShortAmounts) {
    // A unit starts only above its round number, so 1000 stays as it is and 1001 becomes 1k.
    // Halves go to the even neighbour: 1500 and 2500 both give 2k, 3500 gives 4k. Negative amounts
    // aren't shortened.
    const std::pair<int, const char*> cases[] = {
        {0, "0"},          {-5000, "-5000"},     {1000, "1000"},     {1001, "1k"},         {1500, "2k"},
        {2500, "2k"},      {3500, "4k"},         {999'600, "1000k"}, {1'000'000, "1000k"}, {1'000'001, "1m"},
        {2'500'000, "2m"}, {2147483647, "2147m"}};
    for (auto [amount, text] : cases) EXPECT_EQ(NumberUtils::ShortAmountString(amount), text);
}

TEST(RandomTest, DrawsByWeightAndWithinTheRange) {
    std::mt19937 random(7);
    std::map<std::string, int> weights{{"none", 0}, {"one", 1}, {"three", 3}}, drawn;
    for (int i = 0; i < 4000; ++i) ++drawn[TakeWeighted(weights, random)];
    EXPECT_EQ(drawn.count("none"), 0u);
    // Three of four parts of 4000 are 3000. The spread of such draws is about 27, so 150 leaves
    // plenty of room.
    EXPECT_NEAR(drawn["three"], 3000, 150);
    // When all weights are zero an element is still returned; only an empty map throws.
    EXPECT_EQ(TakeWeighted(std::map<char, int>{{'a', 0}}), 'a');
    EXPECT_THROW(TakeWeighted(std::map<char, int>{}), std::out_of_range);

    std::set<int> whole;
    std::set<float> parts;
    for (int i = 0; i < 200; ++i) {
        whole.insert(OrvRandom::Range(2, 5));
        parts.insert(OrvRandom::Range(2.f, 5.f));
    }
    // Whole numbers leave out the upper end.
    EXPECT_THAT(whole, testing::ElementsAre(2, 3, 4));
    EXPECT_GT(parts.size(), 150u) << "draws in the same instant differ";
    EXPECT_GE(*parts.begin(), 2);
    EXPECT_LE(*parts.rbegin(), 5);
}

TEST(FirstOrNullTest, FindsTheElementItself) {
    std::vector<int> numbers{1, 4, 6};
    *FirstOrNull(numbers, [](int n) { return n % 2 == 0; }) = 5;
    // The write went through the returned pointer into the vector, so no copy was handed out.
    EXPECT_EQ(numbers[1], 5);
    EXPECT_EQ(FirstOrNull(std::as_const(numbers), [](int n) { return n > 9; }), nullptr);
}
