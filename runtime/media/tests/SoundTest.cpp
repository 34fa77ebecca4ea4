/*
 * Tests sounds, skipping, shared text sizes, the log on the screen, the joystick and the back key
 * in one container of services. The fixture registers the services and a root node; a test adds
 * the nodes it needs and steps the loop by hand, as delays and layout move on only with a frame.
 * Results are read from the events posted to Audio, the clock's scale, the widgets or a signal
 * handler.
 */
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/core/tests/Eventually.h"
#include "engine/device/StoredSettings.h"
#include "engine/device/tests/TestFolder.h"
#include "engine/render/Camera.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiDriver.h"
#include "engine/ui/Widgets.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/log/LoggerUtil.h"
#include "runtime/log/TextUILogger.h"
#include "runtime/media/AndroidBackButton.h"
#include "runtime/media/CommonSkipButton.h"
#include "runtime/media/EngineMessageRouter.h"
#include "runtime/media/MovementInputController.h"
#include "runtime/media/SoundManager.h"
#include "runtime/media/TextSizeGroup.h"

namespace Orvex {
namespace {

struct MediaTest : testing::Test {
    MediaTest() {
        scope.Single<Files>(std::filesystem::path(folder), "content");
        scope.Single<StoredSettings>(folder / "settings.json");
        scope.Single<Audio>();
        scope.Single<Ui, LayoutSource>();
        scope.Single<SoundManager>();
        scope.Single<CommonSkipButton>();
        scope.Instance(*root);
    }
    // The names in the order of posting, so that back() is the newest.
    std::vector<std::string> Posted() {
        std::vector<std::string> names;
        for (const auto& posted : scope.Get<Audio>().LastPosted()) names.push_back(posted.event);
        return names;
    }
    // Loading may take any number of frames, so this steps until the manager reports ready.
    // ASSERT_TRUE needs a function that returns void.
    void BecomeReady() {
        ASSERT_TRUE(Eventually([&] { loop.Step(0.1); }, [&] { return scope.Get<SoundManager>().IsReady(); }));
    }

    // The order matters: the container is built on the loop and the root on the container, and
    // they are destroyed the other way round.
    TestFolder folder;
    FrameLoop loop;
    Container scope{loop};
    Own<Node> root = Node::MakeRoot(scope, "root");
};

using Names = std::vector<std::string>;

TEST_F(MediaTest, MusicWaitsForItsSounds) {
    auto& sounds = scope.Get<SoundManager>();
    sounds.PlayMusic();
    sounds.SetMusicState(MusicStates::Dice);
    sounds.SetMusicState(MusicStates::Settlement);
    EXPECT_EQ(Posted(), Names());
    BecomeReady();
    // Of the two states set while waiting only the last one counts; Dice leaves no event behind.
    EXPECT_EQ(Posted(), (Names{"play_music", "play_settlement_ambience"}));
    EXPECT_EQ(scope.Get<Audio>().State("Music"), "Settlement");
    sounds.SetMusicState(MusicStates::Settlement);
    sounds.SetMusicState(MusicStates::Trade);
    EXPECT_EQ(Posted().back(), "stop_settlement_ambience");
    // Setting Settlement again posted nothing: two events from before and the one that stops the
    // ambience.
    EXPECT_EQ(Posted().size(), 3u);
}

TEST_F(MediaTest, EffectsAndRewards) {
    auto& sounds = scope.Get<SoundManager>();
    // A blank event and an empty hit type both keep the sound from being posted.
    sounds.PlaySfx(" ");
    sounds.PlaySfx(AudioEvents::DiceMiniGame::dm_dice_hit, "");
    EXPECT_EQ(Posted(), Names());
    sounds.PlaySfx(AudioEvents::DiceMiniGame::dm_dice_hit, AudioEvents::DiceHitType::water);
    EXPECT_EQ(scope.Get<Audio>().State("dm_dice_hit_type"), "water");
    sounds.PlaySfxDelayed("gn_menu_select", 0.25f);
    // 0.2 is short of the delay of 0.25; the second step brings it to 0.4.
    loop.Step(0.2);
    EXPECT_EQ(Posted(), Names{"play_dm_dice_hit"});
    loop.Step(0.2);
    EXPECT_EQ(Posted().back(), "play_gn_menu_select");

    Inventory::RewardsProto rewards;
    rewards.add_dev_cards();
    rewards.mutable_currencies()->set_gold(1);
    rewards.mutable_currencies()->set_explorer(5);
    sounds.PlayRewardSfx(rewards);
    // Two events were there before, so the rewards add three. The amount of 5 does not repeat a
    // sound.
    EXPECT_EQ(Posted().size(), 5u);
    EXPECT_EQ(Posted().back(), "play_gn_reward_tile");
}

TEST_F(MediaTest, SkippingEndsByItself) {
    auto& skip = scope.Get<CommonSkipButton>();
    UiDriver ui(scope);
    skip.AllowSkipping(50, 3);
    loop.Step(0.1);
    ui.Press("skipButton");
    loop.Step(0.1);
    EXPECT_EQ(loop.clock.scale, 50);
    EXPECT_FALSE(ui.Visible("skipButton"));
    // The limit of 3 is in unscaled time: 2 seconds at scale 50 would be 100 on the scaled clock,
    // yet skipping goes on. The next step brings it to 3.2 since the press.
    loop.Step(2);
    EXPECT_TRUE(skip.IsSkipping());
    loop.Step(1.1);
    EXPECT_EQ(loop.clock.scale, 1);
    skip.ForceBeginSkipping();
    // A forced skip runs at 100, not at the 50 allowed above.
    EXPECT_EQ(loop.clock.scale, 100);
    skip.SetEnabled(false);
    EXPECT_EQ(loop.clock.scale, 1);

    loop.clock.scale = 0.003f;  // whoever switches it off rules the time
    skip.ForceBeginSkipping();
    skip.StopSkipping();
    EXPECT_EQ(loop.clock.scale, 0.003f);
    skip.SetEnabled(true);
    // Enabled again, StopSkipping also takes the clock back from the speed of a dice toss.
    loop.clock.scale = skip.DiceTossSpeed();
    skip.StopSkipping();
    EXPECT_EQ(loop.clock.scale, 1);
}

TEST_F(MediaTest, TextsShareTheSizeOfTheLongest) {
    auto& label = root->Create<Label>();
    auto& group = root->Create<TextSizeGroup>();
    group.Texts = {label, root->Create<Label>()};
    // Each pair is a length and the size for texts up to it: 10 characters still get 40, 15 get
    // 32, and 50, beyond the last pair, get its 24.
    group.Sizes = {{10, 40}, {20, 32}, {40, 24}};
    const struct {
        size_t length;
        float size;
    } cases[] = {{10, 40}, {15, 32}, {50, 24}, {3, 24}};
    // The order of the cases counts: 3 characters alone would get 40, but after the 50 the group
    // stays at 24.
    for (auto [length, size] : cases) {
        std::string text;
        // Two bytes in UTF-8, so a count of bytes would put the 10 characters at 20 and fail the
        // first case.
        for (size_t i = 0; i < length; ++i) text += "ü";
        label.SetText(text);
        loop.Step(0.1);
        EXPECT_EQ(label.GetStyle().text.size, size);
        EXPECT_EQ(group.Texts[1]->GetStyle().text.size, size);
    }
}

TEST_F(MediaTest, TheLogOnTheScreenKeepsWhatFits) {
    using CorvaneLabs::Orvex::LoggerUtil;
    // Keeps the test's messages out of the usual log; the sink returned here is put back at the
    // end.
    const auto sink = Log::SetSink([](Log::Level, std::string_view) {});
    // Logged before the logger exists, and still shown once it does.
    LoggerUtil::Log("early");
    auto& logger = root->Create<CorvaneLabs::Orvex::TextUILogger>();
    Label& text = *logger.Host().GetInChildren<Label>();
    text.SetFontSize(30);
    loop.Step(0.1);
    EXPECT_EQ(text.Text(), "early\n");
    for (int i = 0; i < 60; ++i) LoggerUtil::Log("x");
    // Each line is "x" and a line end; "early" and the first eight of the 60 have gone.
    EXPECT_EQ(text.Text().size(), 52 * 2u);  // 1920 / (30 * 1.2) = 53.3, less one
    // More lines than fit, but the newest message is kept whole.
    const std::string huge(100, '\n');
    LoggerUtil::Log(huge);
    EXPECT_EQ(text.Text(), huge + "\n");
    logger.Host().Destroy();
    loop.Step(0.1);
    LoggerUtil::Log("nobody hears it");
    Log::SetSink(sink);
}

TEST_F(MediaTest, TheJoystickTellsWhereToGo) {
    using Controller = MovementInputController;
    std::vector<Controller::JoystickMovedSignal> moves;
    auto& handlers =
        scope.SignalsFor<Controller::JoystickMovedSignal>().Handlers<Controller::JoystickMovedSignal>();
    handlers.Add([&](const auto& signal) { moves.push_back(signal); });
    // The camera is turned by 30 degrees, and a stick pushed straight up, at angle 90, must give
    // that same heading.
    root->Create<Camera>().Host().SetLocalRotation(glm::quat(glm::radians(glm::vec3(0, 30, 0))));
    root->Create<Controller>();
    UiDriver ui(scope);
    loop.Step(0.1);
    EXPECT_TRUE(moves.empty());
    ui.Drag("devJoystick", {0, 500});
    ASSERT_FALSE(moves.empty());
    EXPECT_NEAR(moves.back().Angle, 90, 0.1);
    EXPECT_NEAR(moves.back().Rotation.y, 30, 0.1);
    // The amplitude is a step for this frame, 10 per second times the frame's length.
    EXPECT_NEAR(moves.back().Amplitude, 10 * loop.clock.delta, 1e-3);
    moves.clear();
    loop.Step(0.1);
    EXPECT_TRUE(moves.empty());
}

TEST_F(MediaTest, TheBackKeyPressesTheNewestButtonInSight) {
    std::string pressed;
    auto add = [&](char name) -> Button& {
        auto& button = root->Create<Button>();
        // The name is captured by value, as the parameter is gone once add returns.
        button.Clicked.Add([&pressed, name] { pressed += name; });
        button.Host().Add<AndroidBackButton>();
        return button;
    };
    add('a');
    Button& b = add('b');
    UiDriver ui(scope);
    loop.Step(0.1);
    ui.Back();
    b.Hide();
    ui.Back();
    b.Show();
    loop.Step(0.1);
    ui.Back();
    b.Host().Add<EngineMessageRouter>().OnDestroyMessage.Add([&](Node& node) { pressed += node.Name()[0]; });
    b.Host().Destroy();
    loop.Step(0.1);
    ui.Back();
    // In order: b as the newest, a while b is hidden, b once shown again, B from the node's name
    // as it is destroyed, and a as the one left.
    EXPECT_EQ(pressed, "babBa");
}

}  // namespace
}  // namespace Orvex
