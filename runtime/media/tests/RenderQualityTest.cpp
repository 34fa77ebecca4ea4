#include "runtime/media/RenderQuality.h"

#include <gtest/gtest.h>

#include "engine/core/FrameLoop.h"
#include "engine/device/Device.h"
#include "engine/render/SceneRenderer.h"

using namespace Orvex;
using enum PerformanceQualityTier;

TEST(RenderQualityTest, SortsDevices) {
    struct {
        const char* model;
        int memory;
        PerformanceQualityTier tier;
        float renderScale;  // on a screen with 500 dots an inch
    } cases[] = {
        {"PC", 4097, High, 1},        {"PC", 4096, Medium, 0.5f},           {"PC", 2561, Medium, 0.5f},
        {"PC", 2560, Low, 0.3f},      {"Google Pixel 3", 1000, Highest, 1}, {"google", 5000, High, 1},
        {"Pixel 3", 2560, Low, 0.3f},
    };
    for (const auto& [model, memory, tier, renderScale] : cases) {
        SCOPED_TRACE(model + std::to_string(memory));
        FrameLoop loop;
        Container scope{loop};
        scope.Single<Device>();
        auto& device = scope.Get<Device>();
        device.model = model;
        device.memoryMegabytes = memory;
        device.dotsPerInch = 500;
        EXPECT_EQ(scope.GetOrAdd<RenderQualityService>().CurrentPerformanceQualityTier(), tier);
        EXPECT_FLOAT_EQ(scope.GetOrAdd<SceneRenderer>().renderScale, renderScale);
    }
}

TEST(RenderQualityTest, PicksTheNearestVariant) {
    const RenderTieredAssetReference few{.Medium = "medium", .Low = "low"};
    const RenderTieredAssetReference ends{.Highest = "highest", .Lowest = "lowest"};
    EXPECT_EQ(few.For(High), "low");
    EXPECT_EQ(few.For(Medium), "medium");
    EXPECT_EQ(few.For(Unset), "low");
    EXPECT_EQ(ends.For(Medium), "highest");
    EXPECT_EQ(ends.For(Unset), "lowest");
    EXPECT_EQ(RenderTieredAssetReference().For(High), "");
}
