#include <gmock/gmock.h>

#include "app/screens/ScreenSignals.h"
#include "engine/audio/Audio.h"
#include "engine/device/Device.h"
#include "engine/device/StoredSettings.h"
#include "engine/render/SceneRenderer.h"
#include "platform/auth/AuthService.h"
#include "protocol/server/World.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/player/PlayerApi.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex {
namespace {

using testing::Contains;
using testing::ElementsAre;

struct SettingsTest : testing::Test {
    SettingsTest() { game.LogIn(); }
    void Open(const char* screen) {
        game.game.device.SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{screen});
        // Signals and replies need some time to be worked off before the screen can be used.
        game.Run(1);
    }
    StoredSettings& Stored() { return game.game.device.Get<StoredSettings>(); }
    const std::vector<std::string>& Told() const { return game.outside.libraries.calls; }

    StandIns::PlayedGame game;
};

TEST_F(SettingsTest, CountAtOnceAndStay) {
    Open("Settings");
    // Nobody has touched the slider: loading the screen writes the missing value as 1.
    EXPECT_EQ(Stored().GetFloat("SFXVolume"), 1);
    // Far further than the slider is wide, so the value stops at the lower end, 0.
    game.ui.Drag("musicSlider", {-2000, 0});
    game.ui.Press("vibrate");
    game.ui.Press("email");
    game.Run(1);
    EXPECT_EQ(Stored().GetFloat("MXVolume", 1), 0);
    EXPECT_EQ(Stored().GetInt("Vibration", 1), 0);
    EXPECT_THAT(Told(), Contains("Pellora: email OPTED_IN"));
    game.With([](auto& player) { EXPECT_TRUE(player.Account.player().send_marketing_emails()); });

    // Only the classic screen has this switch, so its absence shows that the newer one was opened.
    EXPECT_FALSE(game.ui.Find("togglePacewell"));
}

// A refusal of news counts, whatever the network does.
TEST(NewsChoiceTest, ArrivesAlsoWhenTheGameIsQuitBefore) {
    // Both games below use this folder, which carries the stored choice from one to the other. The
    // process id keeps parallel runs apart.
    const auto folder = std::filesystem::temp_directory_path() / ("news-" + std::to_string(getpid()));
    const auto wantsEmails = [](StandIns::PlayedGame& game) {
        bool wants = false;
        game.With([&](auto& player) { wants = player.Account.player().send_marketing_emails(); });
        return wants;
    };
    const auto open = [](StandIns::PlayedGame& game) {
        game.game.device.SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{"Settings"});
        game.Run(1);
    };
    bool before;
    {
        StandIns::PlayedGame game(folder);
        game.LogIn();
        before = wantsEmails(game);
        // From here on the choice can't reach the server, so it has to survive in the store when
        // this game ends.
        game.outside.SetOnline(false);
        open(game);
        game.ui.Press("email");
        game.Run(1);
        // Shows that the press went no further than the device; otherwise the second half would
        // prove nothing.
        EXPECT_EQ(wantsEmails(game), before);
    }
    {
        StandIns::PlayedGame game(folder);
        game.LogIn();
        // Signing in sends the kept choice again, and this leaves time for the answer.
        game.Run(3);
        EXPECT_EQ(wantsEmails(game), !before);
        open(game);
        EXPECT_EQ(game.ui.Get<Toggle>("email").IsOn(), !before);
    }
    std::filesystem::remove_all(folder);
}

TEST_F(SettingsTest, TheClassicScreenOffersToCountSteps) {
    // A value that is neither on nor off: the switch has to show it as off, since just 1 counts as
    // on.
    Stored().SetInt("Vibration", 2);
    for (auto& settings : *game.outside.server.World().MutableRules().mutable_settings())
        if (settings.has_feature_config())
            settings.mutable_feature_config()->mutable_feature_status()->at("SETTINGS_V2") = -1;
    // The flag was changed on the server's side, so the game has to fetch the templates again
    // before the screen is chosen.
    const auto download = game.game.Scene().Get<GameMasterTemplateUpdate>().RequestClientGmts();
    game.WaitUntil([&] { return download.Done(); });
    Open("Settings");
    EXPECT_FALSE(game.ui.Get<Toggle>("vibrate").IsOn());
    const auto press = [&](std::initializer_list<const char*> buttons) {
        for (const char* button : buttons) {
            game.ui.Press(button);
            game.Run(0.5);
        }
    };
    // The first round closes the notice without agreeing, so the switch falls back and no key is
    // written.
    press({"togglePacewell", "WarningUiPacewell/closeButton", "okButton", "settingsButton"});
    EXPECT_FALSE(game.ui.Get<Toggle>("togglePacewell").IsOn());
    EXPECT_FALSE(Stored().HasKey("Pacewell"));
    // The second round agrees, and now the switch stays on.
    press({"togglePacewell", "okButton", "okButton"});
    EXPECT_TRUE(game.ui.Get<Toggle>("togglePacewell").IsOn());
}

TEST_F(SettingsTest, KeepsRefusalsThatItDoesNotShow) {
    game.With([](auto& player) {
        auto& refused = player.Edit(&StandIns::Account::mutable_refused_notifications);
        // Has no switch on the screen, so it can only survive by being sent along with the others.
        refused.Add("old kind");
        refused.Add("quests");
    });
    Open("Settings/Notifications");
    EXPECT_FALSE(game.ui.Get<Toggle>("quests").IsOn());
    // It was refused, so this press allows it again and leaves "old kind" alone in the list.
    game.ui.Press("quests");
    game.Run(0.5);
    game.ui.Press("friends");
    game.Run(0.5);
    game.With([](auto& player) {
        // The new refusal is appended, so the order is checked along with the content.
        EXPECT_THAT(player.Account.refused_notifications(), ElementsAre("old kind", "friends"));
    });
}

TEST_F(SettingsTest, SigningOutForgetsAllButTheAge) {
    const auto& phones = game.outside.server.World().Phones;
    // Without this wait the list could be empty from the start, and the check after signing out
    // would pass for nothing.
    game.WaitUntil([&] { return !phones.empty(); });
    Open("Settings");
    game.ui.Press("vibrate");
    game.ui.Drag("musicSlider", {-2000, 0});
    game.Run(0.5);
    // Belongs to the device and not to the scene, so the same reference serves before and after
    // the restart.
    const auto& audio = game.game.device.Get<Audio>();
    EXPECT_EQ(audio.Parameter(Audio::kMusicVolume), 0);
    EXPECT_TRUE(game.game.device.Get<SceneRenderer>().environment.fog);
    game.ui.Press("logoutButton");
    game.Run(0.5);
    // The stored volume is gone, so the music is back at its full value.
    EXPECT_EQ(audio.Parameter(Audio::kMusicVolume), 1);
    EXPECT_FALSE(game.game.device.Get<SceneRenderer>().environment.fog) << "the map's";
    EXPECT_TRUE(phones.empty());
    EXPECT_TRUE(game.ui.Visible("slides"));
    EXPECT_FALSE(Stored().HasKey("Vibration"));
    EXPECT_FALSE(game.game.device.Get<Corvane::Platform::Auth::AuthService>().CachedCredentialsExist());
    EXPECT_THAT(game.outside.helpDesk.calls, Contains("logout"));
    EXPECT_EQ(game.outside.accounts.SignedIn("google"), "");

    // Another account signs in on the same device, to show that nothing of the first one is
    // reused.
    game.outside.accounts.account = "bob";
    game.WaitFor("newButton");  // grown up as before
    game.LogIn();
    const std::string id = game.game.Scene().Get<PlayerApi>().Player().player_id();
    // The identity on the server must be the new one; a remembered sign-in would lead to the
    // earlier account.
    EXPECT_EQ(game.outside.server.World().State().accounts().at(id).identities(0).subject(), "bob");
}

TEST_F(SettingsTest, WhoIsSignedOutByTheServerLearnsOfIt) {
    using Corvane::Platform::Mimeo::NativeChannelAuthEvent;
    // Comes from the platform's side, without a press on the logout button.
    game.outside.plugin.PushAuthEvent(NativeChannelAuthEvent::SessionTerminated);
    game.WaitFor("primaryButton", 5);
    EXPECT_EQ(game.ui.Read("UiGenericConfirmation/title"), "Signed out");
    game.Run(0.5);
    game.ui.Press("primaryButton");
    // Works only if the button in the notice has led all the way back to the login.
    game.LogIn();
}

}  // namespace
}  // namespace Orvex
