/*
 * Checks how depth is stored, cropped, warped and turned into ground that one can walk on. The
 * first tests feed small hand-made values to one piece at a time, with no scene. Those in the yard
 * let a phone measure a known place through a session and compare the result with what stands
 * there. DeepScene serves them: it sets the model's address before a session runs, and predictions
 * need steps of the loop to finish.
 */
#include <gmock/gmock.h>

#include "engine/net/Http.h"
#include "sightframe/kit/depth/DepthTexture.h"
#include "sightframe/kit/depth/DisparityBufferHelper.h"
#include "sightframe/kit/depth/DisparityBufferSynchronization.h"
#include "sightframe/kit/depth/MonoDepth.h"
#include "sightframe/kit/depth/MonoDepthUtils.h"
#include "sightframe/kit/tests/ArScene.h"

namespace Sightframe {
namespace {

using glm::vec2;
using glm::vec3;
using testing::ElementsAre;

TEST(DepthTextureTest, BeginsAtTheBottomAndIsZeroBeyondThePicture) {
    const float values[] = {0.1f, 0.2f, 0.3f, 0.4f};
    DepthTexture texture;
    texture.Update(values, {2, 2});
    // The rows given begin at the top and those kept begin at the bottom, so 0.3 and 0.4 come
    // first.
    EXPECT_THAT(texture.Values(), ElementsAre(0.3f, 0.4f, 0.1f, 0.2f));
    EXPECT_FLOAT_EQ(texture.At({0.5f, 0.5f}), 0.25f);
    EXPECT_FLOAT_EQ(texture.At({0, 0}), 0.3f);
    EXPECT_FLOAT_EQ(texture.At({2, 2}), 0.2f);
    // Takes a part 4 wide and 1 high, starting one column left of the picture. Columns -1 and 2
    // lie outside and stay 0; the function that adds 1 isn't applied to them.
    texture.Update(values, {2, 2}, {-1, 0, 4, 1}, [](float value) { return value + 1; });
    EXPECT_THAT(texture.Values(), ElementsAre(0, 1.1f, 1.2f, 0));
}

TEST(DisparityBufferHelperTest, FloatsInHalfTheBits) {
    // 65536 is past the largest half, 65504, and becomes infinity; 2^-24 is the smallest case that
    // isn't lost. Surplus bits are cut, not rounded: 1.9999 is 1 + 1023.9 / 1024, and the 1023
    // that stays gives 0x3FFF.
    const struct {
        float single;
        uint16_t half;
    } cases[] = {{1, 0x3C00},
                 {-2, 0xC000},
                 {65536, 0x7C00},
                 {65504, 0x7BFF},
                 {0, 0},
                 {0x1p-14f, 0x400},
                 {0x1.8p-15f, 0x300},
                 {0x1p-24f, 1},
                 {0x1p-25f, 0},
                 {1.9999f, 0x3FFF},
                 {-std::numeric_limits<float>::infinity(), 0xFC00}};
    for (const auto& [single, half] : cases)
        EXPECT_EQ(DisparityBufferHelper::SingleToHalf(single), half) << single;
    const glm::mat4 there = DisparityBufferHelper::GetForwardTransform(0.5f, 2, 0);
    EXPECT_EQ(vec2(there * glm::vec4(0.5f, 0.5f, 0, 1)), vec2(0.5f));
    // y is stretched 2 / 0.5 = 4 times about the middle, so 1 goes to 0.5 + 0.5 * 4 = 2.5, and x
    // stays.
    EXPECT_EQ(vec2(there * glm::vec4(0, 1, 0, 1)), vec2(0, 2.5f));
}

TEST(MonoDepthUtilsTest, ThePartOfThePictureThatTheScreenShows) {
    // The tall screen shows 384 * 1080 / 2340 = 177 columns, starting at (256 - 177) / 2 = 39.5,
    // rounded to 40. The square one needs 384, more than the picture has, so its part begins at
    // -64. A screen without width gets the whole picture.
    const struct {
        glm::ivec2 screen;
        Rect part;
    } cases[] = {
        {{1080, 2340}, {40, 0, 177, 384}}, {{1080, 1080}, {-64, 0, 384, 384}}, {{0, 100}, {0, 0, 256, 384}}};
    for (const auto& [screen, part] : cases)
        EXPECT_EQ(MonoDepthUtils::GetCroppedSize({256, 384}, screen), part);
}

TEST(DisparityBufferSynchronizationTest, SquaresBecomeQuadrilateralsAndBack) {
    using Sync = DisparityBufferSynchronization;
    // These corners are the unit square upside down, so y 0.25 becomes 0.75 while x stays.
    const auto same = Sync::CalculateInverseHomography({{{0, 1}, {0, 0}, {1, 0}, {1, 1}}});
    EXPECT_LT(glm::distance(Sync::ApplyHomography({0.25f, 0.25f}, same), vec2(0.25f, 0.75f)), 1e-6f);
    const Sync::Corners corners{{{0.1f, 0.9f}, {0, 0.2f}, {0.8f, 0}, {1.1f, 1.2f}}};
    const auto back = Sync::CalculateInverseHomography(corners);
    const Sync::Corners square{{{0, 0}, {0, 1}, {1, 1}, {1, 0}}};
    for (size_t i = 0; i < 4; ++i)
        EXPECT_LT(glm::distance(Sync::ApplyHomography(corners[i], back), square[i]), 1e-5f) << i;
}

TEST(WalkablePlaneTest, EvidenceGathersAndFades) {
    MonoDepthWalkablePlane::Voxel steady, late, doubted;
    for (uint32_t frame = 1; frame <= 8; ++frame) {
        EXPECT_EQ(steady.MarkValidSample(frame), frame == 8) << frame;
        EXPECT_FALSE(steady.MarkValidSample(frame));  // once a frame
    }
    EXPECT_TRUE(steady.IsSet());
    // A first hit at frame 100 has none in frame 99 before it and counts nothing; the one in frame
    // 101 brings the count to 1.
    EXPECT_FALSE(late.MarkValidSample(100));
    EXPECT_EQ(late.Count(), 0u);
    EXPECT_FALSE(late.MarkValidSample(101));
    EXPECT_EQ(late.Count(), 1u);
    for (uint32_t frame = 1; frame <= 3; ++frame) doubted.MarkValidSample(frame);
    // After three hits a miss leaves a count of 1, further misses stop at 0, and LastFrameTouched
    // keeps the frame of the last hit.
    doubted.MarkInvalidSample();
    EXPECT_EQ(doubted.Count(), 1u);
    EXPECT_EQ(doubted.LastFrameTouched(), 3u);
    doubted.MarkInvalidSample();
    doubted.MarkInvalidSample();
    EXPECT_EQ(doubted.Count(), 0u);
}

TEST(WalkablePlaneTest, SettingsThatMakeNoSenseAreRefused) {
    const ModelParams model{32, 32, 0.2f, 100, "", 30};
    const auto refusal = [&](int bits, float size) -> std::string {
        MonoDepthWalkablePlaneGenerator::Settings settings{.VoxelBufferWidthBitCount = bits,
                                                           .VoxelSize = size};
        try {
            MonoDepthWalkablePlaneGenerator generator(model, settings);
        } catch (const std::out_of_range& failure) {
            return failure.what();
        }
        return "";
    };
    EXPECT_EQ(refusal(0, 1), "VoxelBufferWidthBitCount must be greater than 0");
    EXPECT_EQ(refusal(13, 1), "VoxelBufferWidthBitCount must be no more than 12");
    EXPECT_EQ(refusal(4, 0), "VoxelSize must be greater than 0");
    EXPECT_EQ(refusal(4, 1), "");
}

struct DeepScene : ArScene {
    DeepScene() {
        phone.SetMonodepthUrl("https://sightframe.orvex.invalid/monodepth_0_7_3.mlmodel");
        deep.isDepthEstimationEnabled = true;
    }
    ARWorldTrackingConfiguration deep;
};

TEST(DepthInTheYardTest, TheGroundIsFoundAndWhereOneCanWalk) {
    DeepScene scene;
    scene.phone.hold.down = 25;
    scene.deep.DepthPointCloudEnabled = scene.deep.DepthWalkablePlaneEnabled = true;
    scene.deep.DepthPointCloudSettings.VerticalOffsetPerMeter = 0;
    scene.Run(scene.deep);
    std::set<int> walkable;
    std::shared_ptr<const MonoDepthWalkablePlane> plane;
    Owner listener;
    scene.session->DidUpdateFrame.Add(listener, [&](IARSession&, const Frame& frame) {
        if (!frame->MonoDepthWalkablePlane) return;
        plane = frame->MonoDepthWalkablePlane;
        walkable.insert(plane->VoxelIndicesSetLastFrame.begin(), plane->VoxelIndicesSetLastFrame.end());
    });
    scene.StepFor(1.5f);
    ASSERT_TRUE(plane);
    ASSERT_TRUE(plane->VoxelAnchorFound());
    const vec3 origin(0, 1.45f, -0.4f);
    EXPECT_NEAR(plane->VoxelAnchor().y, -origin.y, 0.02f);

    const auto& settings = scene.session->Configuration()->DepthWalkablePlaneSettings;
    EXPECT_EQ(settings.VoxelBufferSize, 1024 * 1024);
    const auto isWalkable = [&](float x, float z) {
        // The middle cell (512, 512) begins where the phone started, and cells are numbered row by
        // row: that one is 512 * 1024 + 512 = 524800. floor keeps small negative distances out of
        // the middle cell.
        const glm::ivec2 cell(glm::floor((vec2(x, z) - vec2(origin.x, origin.z)) / settings.VoxelSize) +
                              512.f);
        return walkable.contains(cell.y * 1024 + cell.x);
    };
    EXPECT_TRUE(isWalkable(0, 2.5f));
    EXPECT_TRUE(isWalkable(-0.8f, 3));
    EXPECT_FALSE(isWalkable(0, -3));        // behind the player
    EXPECT_FALSE(isWalkable(-0.2f, 7.1f));  // a planter

    scene.session->SetDepthWalkablePlaneEnabled(false);
    // Cleared after switching off, so that a plane coming with a later frame would show.
    plane = nullptr;
    scene.StepFor(0.3f);
    EXPECT_FALSE(plane);
}

TEST(DepthInTheYardTest, WhatWasSeenBeforeIsMovedToWhereItIsNow) {
    DeepScene scene;
    // With one measurement a second, no new keyframe comes in the 0.1 s after the tilt, so the old
    // buffer has to be moved.
    scene.deep.depthTargetFrameRate = 1;
    scene.Run(scene.deep);
    scene.StepFor(0.3f);
    const auto before = scene.Frame().DisparityBuffer();
    scene.phone.hold.down += 12;
    scene.StepFor(0.1f);
    ASSERT_FALSE(scene.Frame().DisparityBuffer()->IsKeyframe);
    DisparityBufferSynchronization synchronization;
    const auto moved = synchronization.GetAsSynchronizedFloatArray(*before, scene.Frame());
    const auto now = scene.yard.Disparity({scene.phone.Pose()}, before->Size());
    const auto apart = [&](std::span<const float> values) {
        double sum = 0;
        for (size_t i = 0; i < now.size(); ++i)
            if (i < 256 * 250) sum += std::abs(values[i] - now[i]);  // the rest wasn't seen before
        return sum;
    };
    EXPECT_LT(apart(moved), apart(before->GetAsFloatArray()) / 3);
}

TEST(MonoDepthTest, MeasuresSinglePictures) {
    DeepScene scene;
    auto& depth = scene.scope.Get<MonoDepth>();
    const auto model = depth.LoadModel();
    scene.Run();
    scene.StepFor(0.2f);
    EXPECT_EQ(model.Done(), true);
    auto prediction = depth.Predict(scene.Frame());
    for (int frame = 0; frame < 100 && !prediction.Done(); ++frame) scene.Step();
    ASSERT_TRUE(prediction.Done());
    const auto [error, buffer] = prediction.Take();
    ASSERT_TRUE(buffer);
    EXPECT_TRUE(buffer->IsKeyframe);
    // The phone hasn't moved since the prediction began, so the newest frame has the same view.
    EXPECT_EQ(buffer->ViewMatrix, scene.Frame().Camera().GetViewMatrix(ScreenOrientation::Portrait));

    scene.phone.SetMonodepthUrl("");
    auto refused = depth.Predict(scene.Frame());
    // The refusal is there at once, with no step of the loop in between.
    ASSERT_TRUE(refused.Done());
    EXPECT_EQ(refused.Take().error, MonoDepthError::MissingOption);
}

}  // namespace
}  // namespace Sightframe
