/*
 * Puts the example components under _root, works them through _driver as a player would and checks
 * what they show. Where an outcome needs time, Run lets it pass first. The last test does the same
 * for AndroidSharingService, which it takes from _scope.
 */
#include "app/examples/AssetBundleTestController.h"
#include "app/examples/DateTimeTest.h"
#include "app/examples/OpenDebugPanel.h"
#include "app/examples/StateMachineExample.h"
#include "app/screens/tests/ScreenTest.h"
#include "app/widgets/AndroidSharingService.h"
#include "engine/device/Device.h"
#include "engine/paint/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/text/DateTime.h"
#include "runtime/log/TextUILogger.h"

namespace Orvex {
namespace {

struct ExamplesTest : ScreenTest {};

TEST_F(ExamplesTest, DaysAreCounted) {
    DateTime::StopClock(DateTime::FromDate(2026, 3, 1));
    _root->Create<DateTimeTest>();
    EXPECT_EQ(_driver->Read("totalDays"), "Total Days : 0");
    EXPECT_EQ(_driver->Read("currentEpoch"), "Current Epoch : 1772323200");
    // Index 1 is February, which begins 28 days before the stopped date: 1769904000 - 1772323200 =
    // -28 * 86400.
    _root->Find("month")->Get<Dropdown>()->SetValue(1);
    EXPECT_EQ(_driver->Read("dateTimeEpoch"), "Date Time Epoch : 1769904000");
    EXPECT_EQ(_driver->Read("totalDays"), "Total Days : -28");
    // The clock is shared by all tests, so the fixed date is taken back; the checks above are
    // EXPECTs, so a failed one still gets here.
    DateTime::StopClock({});
}

TEST_F(ExamplesTest, HealthFollowsTheMood) {
    _root->Create<StateMachineExample>();
    Run(0.1);
    // Each row builds on the health that the one before it left: 50 + 3 = 53, unchanged while
    // calm, then 53 - 3 = 50.
    for (auto [button, health] :
         {std::pair("happyButton", "53"), {"calmButton", "53"}, {"sadButton", "50"}}) {
        _driver->Press(button);
        EXPECT_EQ(_driver->Visible("happyIndicator"), std::string_view(button) == "happyButton");
        Run(3);
        EXPECT_EQ(_driver->Read("health"), health);
    }
}

TEST_F(ExamplesTest, TheDebugPanelAsksForItsCode) {
    auto& opener = _root->Create<OpenDebugPanel>();
    opener.EntryCode = "42";
    const auto isOpen = [&] { return bool(_root->GetInChildren<CorvaneLabs::Orvex::TextUILogger>()); };
    for (const char* code : {"41", "42"}) {
        opener.Open();
        Run(0.1);
        // In the second round this also proves that the wrong code of the first, 41, opened
        // nothing.
        EXPECT_FALSE(isOpen());
        _driver->Type("code", code);
        _driver->Press("okButton");
        Run(0.1);
    }
    EXPECT_TRUE(isOpen());
}

TEST_F(ExamplesTest, APictureIsShownOnceItIsLoaded) {
    Image({4, 4}).SavePng(_folder / "tree.png");
    auto& controller = _root->Create<AssetBundleTestController>();
    // The key can still be set after Create, because the request is made in OnStart, which hasn't
    // run yet.
    controller.assetReferenceKey = "tree.png";
    const auto& picture = *controller.Host().GetInChildren<Picture>();
    EXPECT_FALSE(picture.Shown());
    Run(0.2);
    // ASSERT, since the next line dereferences what is shown.
    ASSERT_TRUE(picture.Shown());
    EXPECT_EQ(picture.Shown()->texture->Size(), glm::ivec2(4, 4));
}

TEST_F(ExamplesTest, SharingTellsThePlayer) {
    _scope.Single<Device>();
    _scope.Instance(*_root);
    _scope.Single<AndroidSharingService>();
    _scope.Get<AndroidSharingService>().ShareText("code", "Copied!");
    Run(1.5);
    EXPECT_EQ(_scope.Get<Device>().Clipboard(), "code");
    EXPECT_EQ(_driver->Read("toastText"), "Copied!");
}

}  // namespace
}  // namespace Orvex
