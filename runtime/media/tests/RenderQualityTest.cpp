/*
 * Checks which quality tier a device gets, what the shaders are told of it, and which variant
 * stands in for a missing one. The first test changes one device step by step and lets the same
 * service choose again, so the expected number of changes depends on the order of its cases.
 */
#include "runtime/media/RenderQuality.h"

#include <gtest/gtest.h>

#include "engine/core/FrameLoop.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/render/SceneRenderer.h"

using namespace Orvex;
using enum PerformanceQualityTier;

TEST(RenderQualityTest, SortsDevicesAndAppliesTheirProfile) {
    // The memory values lie on both sides of each border: 4097 is High and 4096 Medium, 2561 is
    // Medium and 2560 Low. Without instancing 2561 is still Medium, but 2560 is Lowest. The last
    // model is Highest in spite of its small memory, so there the name outweighs the numbers.
    struct {
        const char* model;
        int memory;
        bool instancing;
        PerformanceQualityTier tier;
        const char* keyword;
    } cases[] = {
        {"PC", 4097, true, High, "QUALITY_HIGH"},
        {"PC", 4096, true, Medium, "QUALITY_MEDIUM"},
        {"PC", 2561, false, Medium, "QUALITY_MEDIUM"},
        {"PC", 2560, true, Low, "QUALITY_LOW"},
        {"Pixel 3", 2560, false, Lowest, "QUALITY_LOW"},
        {"Google Pixel 3", 1000, true, Highest, "QUALITY_HIGHEST"},
    };
    FrameLoop loop;
    Container scope{loop};
    scope.Single<Files>();
    scope.Single<Device>();
    auto& device = scope.Get<Device>();
    auto& scene = scope.GetOrAdd<SceneRenderer>();
    // Set before the service exists, so that it starts at High and the first case brings no
    // change; the other case without one is the second Medium.
    device.memoryMegabytes = 9000;
    auto& service = scope.GetOrAdd<RenderQualityService>();
    int changes = 0;
    service.OnTierChanged.Add([&] { ++changes; });
    for (const auto& [model, memory, instancing, tier, keyword] : cases) {
        SCOPED_TRACE(model + std::to_string(memory));
        device.model = model;
        device.memoryMegabytes = memory;
        device.hasInstancing = instancing;
        service.SetCurrentRenderQualities();
        EXPECT_EQ(service.CurrentPerformanceQualityTier(), tier);
        EXPECT_EQ(scene.globals.Float("_MaximumLod"), float(tier));
        // Checks all four, so that a keyword left on from the case before is noticed.
        for (const char* other : {"QUALITY_HIGHEST", "QUALITY_HIGH", "QUALITY_MEDIUM", "QUALITY_LOW"})
            EXPECT_EQ(scene.globals.Float(other), std::string_view(other) == keyword);
    }
    EXPECT_EQ(changes, 4);  // twice it was the same tier
}

TEST(RenderQualityTest, PicksTheNearestVariant) {
    const RenderTieredAssetReference few{.Medium = "medium", .Low = "low"};
    const RenderTieredAssetReference ends{.Highest = "highest", .Lowest = "lowest"};
    // Nothing is there for High or above, so the lowest variant is expected, not the nearer
    // Medium.
    EXPECT_EQ(few.For(High), "low");
    EXPECT_EQ(few.For(Medium), "medium");
    EXPECT_EQ(few.For(Unset), "low");
    EXPECT_EQ(ends.For(Medium), "highest");
    EXPECT_EQ(ends.For(Unset), "lowest");
    EXPECT_EQ(RenderTieredAssetReference().For(High), "");

    const PerformanceQualityTier tiers[] = {High, Low};
    // The tier asked for is no answer itself, though it is in the list.
    EXPECT_EQ(FindClosestTier(Low, tiers), High);
    // Nothing lies above High, so the last of the list is expected.
    EXPECT_EQ(FindClosestTier(High, tiers), Low);
    EXPECT_EQ(FindClosestTier(High, tiers, TierMismatchDirection::Lower), Low);
    EXPECT_EQ(FindClosestTier(Low, tiers, TierMismatchDirection::Lower), High);

    FrameLoop loop;
    Container scope{loop};
    const auto root = Node::MakeRoot(scope, "root");
    Node& only = root->AddChild();
    EXPECT_EQ(&GetSceneObject(High, {{Low, only}}), &only);
    EXPECT_THROW(GetSceneObject(High, {}), std::out_of_range);
    // A null under the very tier asked for throws; Low doesn't stand in for it.
    EXPECT_THROW(GetSceneObject(High, {{High, nullptr}, {Low, only}}), std::out_of_range);
}
