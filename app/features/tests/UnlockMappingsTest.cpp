/*
 * Checks the shipped unlock tables against the enums: the entries must have icons that exist, and
 * the flags and features must have entries.
 */
#include "app/features/UnlockMappings.h"

#include <gtest/gtest.h>

#include "engine/core/FrameLoop.h"
#include "engine/device/Files.h"
#include "engine/paint/Sprite.h"
#include "protocol/player/Feature.pb.h"

namespace Orvex {
namespace {

TEST(UnlockMappingsTest, AllThatCanBeUnlockedHasAnIcon) {
    FrameLoop loop;
    Container scope{loop};
    scope.Single<Files>();
    InstallUnlockMappings(scope);
    for (const auto& [flag, look] : scope.Get<ClientUiUnlockMappings>())
        EXPECT_TRUE(FindSprite(look.Icon)) << EnumName(flag);
    // The two enums are separate types, so their flags are matched by name.
    for (const EnumEntry& flag : EnumEntries(ClientFeatureFlags()))
        EXPECT_TRUE(scope.Get<ClientUiUnlockMappings>().contains(*ParseEnum<ClientUiFeatureFlags>(flag.Name)))
            << flag.Name;
    const auto& features = scope.Get<FeatureUnlockMappings>();
    // Feature_ARRAYSIZE is one more than the highest value, so the last feature is checked too.
    for (int feature = Feature::DAILY_ACTION_FEATURES; feature < Feature::Feature_ARRAYSIZE; ++feature) {
        // Ends the test when the entry is missing, because at() below needs it.
        ASSERT_TRUE(features.contains(Feature::Feature(feature))) << feature;
        EXPECT_TRUE(FindSprite(features.at(Feature::Feature(feature)).Icon)) << feature;
    }
}

}  // namespace
}  // namespace Orvex
