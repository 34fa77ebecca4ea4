#include <gmock/gmock.h>

#include "engine/device/Device.h"
#include "engine/device/StoredSettings.h"
#include "platform/auth/AuthService.h"
#include "rpc/Method.h"
#include "rpc/PlatformClientAction.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex {
namespace {

using Corvane::Platform::Mimeo::NativeChannelAuthEvent;
using StandIns::PlayedGame;
using testing::HasSubstr;

struct LoginTest : testing::Test {
    ~LoginTest() override { std::filesystem::remove_all(folder); }
    // The same device and world on another day.
    void Play() {
        game.reset();
        game = std::make_unique<PlayedGame>(folder);
    }
    void PlayOldHand() {
        Play();
        game->outside.server.World().WelcomeOldHand("zoe");
        game->outside.accounts.account = "zoe";
    }
    Device& Phone() { return game->game.device.Get<Device>(); }
    void AnswerUntil(const char* part) {
        game->WaitUntil([&] {
            const bool shows = game->ui.Visible(part);
            if (!shows) game->AnswerLogin();
            return shows;
        });
    }
    // Seconds of game time.
    double TimeToWorld() {
        const double& now = game->game.loop.clock.realTime;
        const double before = now;
        game->WaitUntil([&] { return !game->ui.Visible("Login"); });
        return now - before;
    }

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("orvex-login-test-" + std::to_string(getpid()));
    std::unique_ptr<PlayedGame> game;
};

TEST_F(LoginTest, ANewcomerIsAskedOnceAndComesBackWithoutATap) {
    Play();
    AnswerUntil("acceptNotificationsButton");
    game->ui.Press("emailToggle");
    game->ui.Press("acceptNotificationsButton");
    EXPECT_LT(TimeToWorld(), 3);
    game->Run(2);
    game->With([](StandIns::Player& player) {
        EXPECT_TRUE(player.Account.player().send_marketing_emails());
        EXPECT_EQ(player.Stats().terms_of_service_version(), "1");
    });
    EXPECT_THAT(game->outside.libraries.calls, testing::Not(testing::Contains("Pellora: push OPTED_IN")));
    EXPECT_THAT(game->outside.libraries.calls, testing::Contains("Pellora: email OPTED_IN"));

    Play();  // who has not finished the opening yet
    game->WaitFor("Login");
    EXPECT_LT(TimeToWorld(), 3);
    game->Run(2);
}

TEST_F(LoginTest, EveryTroubleSaysWhatItIsAndOffersAWayOn) {
    using enum NativeChannelAuthEvent;
    struct Trouble {
        const char* text;
        std::function<void()> begin, end = {};  // nothing ends what only the help desk can mend
        const char* button = "wayButton";
    };
    const auto verdict = [&](NativeChannelAuthEvent event) {
        return [this, event] { game->outside.server.verdict = event; };
    };
    const auto refuse = [&](auto method) {
        return [this, method] { game->outside.server.refused = {int32_t(method)}; };
    };
    const std::function<void()> welcome = verdict(GotAuthToken);
    const std::function<void()> answer = [&] { game->outside.server.refused.clear(); };
    const Trouble troubles[] = {
        {"no internet connection", [&] { Phone().internet = Reachability::None; },
         [&] { Phone().internet = Reachability::Mobile; }},
        {"newer version", [&] { Phone().appVersion = "0.9"; }, [&] { Phone().appVersion = "1.63.2"; },
         "otherWayButton"},
        {"could not be signed in", verdict(SessionFailed), welcome},
        {"on this device", verdict(DeviceIncompatible)},
        {"suspended", verdict(AccessSuspended)},
        {"closed", verdict(AccessDenied)},
        {"data could not be loaded", refuse(Method::GET_ASSET_URLS), answer},
        {"rules of the game", refuse(PlatformClientAction::DOWNLOAD_GAME_MASTER_TEMPLATES), answer},
        {"data could not be loaded", refuse(PlatformClientAction::GET_INVENTORY), answer},
        {"data could not be loaded", refuse(Method::GET_ALL_CARDS), answer},
        {"terms could not be loaded", refuse(Method::GET_OR_UPDATE_TERMS_OF_SERVICE_STATE), answer},
        {"where you are", [&] { Phone().location.enabledByUser = false; },
         [&] { Phone().location.enabledByUser = true; }},
    };
    for (const Trouble& trouble : troubles) {
        SCOPED_TRACE(trouble.text);
        std::filesystem::remove_all(folder);
        PlayOldHand();
        trouble.begin();
        AnswerUntil("noticeText");
        EXPECT_THAT(game->ui.Read("noticeText"), HasSubstr(trouble.text));
        if (trouble.end) trouble.end();
        game->Run(0.5);
        game->ui.Press(trouble.button);
        if (trouble.end)
            game->LogIn();
        else
            game->WaitFor("articles");
    }
}

}  // namespace
}  // namespace Orvex
