#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "protocol/social/Social.pb.h"
#include "rpc/calls/Platform.h"
#include "rpc/calls/Social.h"
#include "services/player/PlayerApi.h"
#include "social/Friends.h"
#include "social/crossgame/CorvaneProfile.h"
#include "social/crossgame/ProfileSettings.h"
#include "social/crossgame/SocialRow.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex {
namespace {

using Corvane::Platform::Protos::SocialSettings;
using StandIns::PlayedGame;

struct ProfileTest : testing::Test {
    ProfileTest() {
        // The player has to exist on the server before the login.
        game.outside.server.World().WelcomeOldHand("ann");
        game.LogIn();
    }
    void Open(const OpenScreenSignal& signal) {
        game.game.device.SignalsFor<OpenScreenSignal>().Fire(signal);
    }
    void Press(const char* part) {
        // Waits first, because a button can be hidden or locked while a call is under way. The run
        // afterwards lets the press take effect.
        game.WaitUntil([&] { return game.ui.CanPress(part); });
        game.ui.Press(part);
        game.Run(1);
    }
    // The answers to that get lost as long as calls are repeated, and a little longer.
    void Lose(PlatformClientAction call, SocialAction proxied = {}) {
        game.outside.plugin.Misbehave(StandIns::Fault::Unanswered, int(call), 12, int(proxied));
    }
    // The account as the server has it.
    StandIns::Account Account() {
        StandIns::Account account;
        game.With([&](auto& player) { account = player.Account; });
        return account;
    }
    PlayedGame game;
};

TEST_F(ProfileTest, FriendsInviteEachOtherToOtherGames) {
    Open(kMyCorvaneProfile.With(""));
    game.WaitFor("dismissButton");
    game.Run(1);
    // Showing the invite is enough to mark it as seen; only dismissing it takes it off the
    // account.
    EXPECT_EQ(Account().game_invites(0).status(), Account().game_invites(0).SEEN);
    Press("dismissButton");
    EXPECT_EQ(Account().game_invites_size(), 0);
    EXPECT_FALSE(game.ui.Visible("dismissButton"));

    std::string marlow;
    // Accounts are kept by id, and the screen is opened with an id, so the friend is looked up by
    // nickname.
    for (const auto& [id, account] : game.outside.server.World().State().accounts())
        if (account.player().nickname() == "Marlow") marlow = id;
    Open(kFriendCorvaneProfile.With(marlow));
    // The button has to disappear although no answer has come yet. The long run then leaves time
    // for the repeated calls to end before the friend's account is read.
    Lose(PlatformClientAction::PROXY_SOCIAL_ACTION, SocialAction::INVITE_GAME_V2);
    Press("inviteButton");
    Press("primaryButton");
    EXPECT_FALSE(game.ui.Visible("inviteButton")) << "there was one game to ask about";
    game.Run(200);
    EXPECT_EQ(game.outside.server.World().State().accounts().at(marlow).other_games_size(), 2);
}

TEST_F(ProfileTest, SwitchesMoveOnceTheServerAgrees) {
    const auto consent = [this] { return Account().social_settings().codename_consent(); };
    Open({kMyProfileSetting});
    game.WaitFor("codeName");
    auto& toggle = *game.game.loop.FindAll<MyProfileSettingGuiController>()
                        .at(0)
                        ->Host()
                        .Find("codeName")
                        ->Get<Toggle>();
    Lose(PlatformClientAction::PROXY_SOCIAL_ACTION, SocialAction::SET_ACCOUNT_SETTINGS);
    Press("codeName");
    // While the answer is missing the switch still shows the old value and can't be pressed. It
    // moves by the time it can be pressed again.
    EXPECT_TRUE(toggle.IsOn());
    EXPECT_FALSE(game.ui.CanPress("codeName"));
    game.WaitUntil([&] { return game.ui.CanPress("codeName"); });
    EXPECT_FALSE(toggle.IsOn());
    EXPECT_EQ(consent(), SocialSettings::OPT_OUT);
    // Saving one consent must leave the other as it was.
    EXPECT_EQ(Account().social_settings().online_status_consent(), SocialSettings::OPT_IN) << "stays";
}

TEST_F(ProfileTest, TheNameThatIsMarkedIsTaken) {
    // A name taken from a game that isn't there: opening the screen and going back has to replace
    // it with a real one.
    game.With([](auto& player) { player.Edit(&StandIns::Account::mutable_name_game) = "gone"; });
    Open({kMyProfileSetting});
    game.WaitFor("codeName");
    Press("backButton");
    const std::string named = Account().name_game();
    EXPECT_FALSE(named.empty() || named == "gone");

    // Also by who leaves before it is saved.
    game.With([](auto& player) { player.Edit(&StandIns::Account::mutable_name_game) = "gone"; });
    Open({kMyProfileSetting});
    game.WaitFor("codeName");
    game.Run(1);
    const auto& settings = *game.game.loop.FindAll<MyProfileSettingGuiController>().at(0);
    const auto names = settings.Host().Find("names")->GetAllInChildren<SocialRow>();
    // The second row is clicked below, so there must be at least two names.
    ASSERT_GT(names.size(), 1u);
    // No run between the click and going back: the choice has to survive leaving at once. It must
    // differ from the name that was taken without a click.
    names[1]->face->Click();
    Press("backButton");
    const std::string chosen = Account().name_game();
    EXPECT_FALSE(chosen == named || chosen == "gone") << chosen;
}

TEST_F(ProfileTest, AFriendWhoCanNotBeRemovedIsAskedAboutAgain) {
    std::string marlow;
    for (const auto& [id, account] : game.outside.server.World().State().accounts())
        if (account.player().nickname() == "Marlow") marlow = id;
    auto& friends = game.game.Scene().Get<Friends>();
    // The friend list has to be loaded first, or there would be nobody to find, and the last wait
    // would prove nothing.
    const auto refresh = friends.Refresh();
    game.WaitUntil([&] { return refresh.Done(); });
    ASSERT_TRUE(friends.Find(marlow));
    Open(kFriendProfileSetting.With(marlow));
    Press("removeButton");
    game.outside.server.refused.insert(5012);
    Press("sendButton");
    // The refusal leaves the dialog open with its error, so the same button can be pressed again
    // once the server accepts.
    EXPECT_TRUE(game.ui.Visible("error"));
    game.outside.server.refused.clear();
    Press("sendButton");
    game.WaitUntil([&] { return !friends.Find(marlow) && !game.ui.Visible("sendButton"); });
}

TEST_F(ProfileTest, AnotherWayToSignInComesAndGoes) {
    Open({kMyProfileSetting});
    // `last` is the press that sends the call: the switch itself when adding, the confirming
    // button when removing. The answer is lost each time, yet no failure may be shown once the
    // switch is usable again.
    const auto change = [&](const char* last, PlatformClientAction call) {
        Lose(call);
        Press(last);
        game.WaitUntil([&] { return game.ui.CanPress("facebookLogin"); });
        EXPECT_FALSE(game.ui.Visible("failure"));
    };
    const auto isOn = [&] { return game.ui.Get<Toggle>("facebookLogin").IsOn(); };
    change("facebookLogin", PlatformClientAction::ADD_LOGIN_ACTION);
    EXPECT_TRUE(isOn()) << "although no answer came";
    EXPECT_EQ(Account().identities_size(), 2);
    // The sign-in in use can't be taken away, so the count stays at two.
    Press("googleLogin");
    EXPECT_EQ(Account().identities_size(), 2) << "the player is signed in with it";
    // Removing asks first: the secondary button keeps the login, and the primary one, further
    // down, removes it.
    Press("facebookLogin");
    Press("secondaryButton");
    EXPECT_EQ(Account().identities_size(), 2) << "they thought better of it";
    Press("facebookLogin");
    change("primaryButton", PlatformClientAction::REMOVE_LOGIN_ACTION);
    EXPECT_FALSE(isOn());
    EXPECT_EQ(Account().identities_size(), 1);
}

}  // namespace
}  // namespace Orvex
