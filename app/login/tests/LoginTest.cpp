/*
 * Plays logins through the screens, against a server, accounts and a device that the tests steer
 * by way of game->outside and Phone(). Play starts a new game over the same folder, so what was
 * stored there carries over to the next day. A test sets how the outside will behave, lets
 * AnswerUntil or Answer bring the login to the point in question, and then checks what is shown,
 * stored or reported.
 */
#include <gmock/gmock.h>

#include "app/screens/ScreenHistoryManager.h"
#include "engine/device/Device.h"
#include "engine/device/StoredSettings.h"
#include "platform/auth/AuthService.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "rpc/calls/Game.h"
#include "rpc/calls/Platform.h"
#include "services/inventory/InventoryManager.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex {
namespace {

using Corvane::Platform::Mimeo::NativeChannelAuthEvent;
using StandIns::PlayedGame;
using testing::HasSubstr;

struct LoginTest : testing::Test {
    ~LoginTest() override {
        game.reset();
        std::filesystem::remove_all(folder);
    }
    // The same device and world on another day.
    void Play() {
        // The old game has to be gone before the new one opens the same folder; make_unique alone
        // would build the new one first.
        game.reset();
        game = std::make_unique<PlayedGame>(folder);
    }
    // The server gets a player "zoe" with a past, and the account on the device is set to the same
    // name, so the sign-in finds that player.
    void PlayOldHand() {
        Play();
        game->outside.server.World().WelcomeOldHand("zoe");
        game->outside.accounts.account = "zoe";
    }
    Device& Phone() { return game->game.device.Get<Device>(); }
    // Looks before it answers, so the awaited part itself is left unpressed for the test.
    void AnswerUntil(const char* part) {
        game->WaitUntil([&] {
            const bool shows = game->ui.Visible(part);
            if (!shows) game->AnswerLogin();
            return shows;
        });
        game->Run(0.7);  // a tap at once may be meant for what was there before
    }
    // Presses the parts strictly in the order given, each once it has appeared and the pause
    // against early taps is over.
    void Answer(std::initializer_list<const char*> parts) {
        for (const char* part : parts) {
            game->WaitFor(part);
            game->Run(0.7);
            game->ui.Press(part);
            game->Step();
        }
    }
    // Seconds of game time until the world is open.
    double TimeToWorld() {
        // A reference, so that it moves on with the clock while before keeps the start.
        const double& now = game->game.loop.clock.realTime;
        const double before = now;
        const auto& screens = *game->game.loop.FindAll<ScreenHistoryManager>().at(0);
        game->WaitUntil([&] { return screens.CurrentScreenId() == kWorldView; });
        return now - before;
    }

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("orvex-login-test-" + std::to_string(getpid()));
    std::unique_ptr<PlayedGame> game;
};

TEST_F(LoginTest, ANewcomerIsAskedOnceAndComesBackWithoutATap) {
    Play();
    AnswerUntil("acceptNotificationsButton");
    game->ui.Back();  // no news can be refused that way, nor what was accepted
    game->Run(1);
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
    // From here on nothing is pressed, so any question would keep the world from opening.
    game->WaitFor("Login");
    EXPECT_LT(TimeToWorld(), 2);
    game->Run(2);
    EXPECT_THAT(game->outside.libraries.calls, testing::Contains("Pellora: push UNSUBSCRIBED"));
    EXPECT_THAT(game->outside.libraries.calls, testing::Not(testing::Contains("Pellora: push OPTED_IN")));
}

// Their game would be gone the next day.
TEST_F(LoginTest, NobodyPlaysBeforeTheirAgreementIsSaved) {
    Play();
    AnswerUntil("acceptNotificationsButton");
    game->ui.Press("emailToggle");
    // The connection goes just before the tap, so the agreement is given but cannot be saved, and
    // the login has to end in a notice instead of the world.
    game->outside.SetOnline(false);
    game->ui.Press("acceptNotificationsButton");
    game->WaitFor("noticeText");
    game->outside.SetOnline(true);
    game->Run(3);
    Answer({"wayButton"});
    game->LogIn();
    game->With([](StandIns::Player& player) {
        auto& stats = player.Change<Inventory::PlayerStatsProto>();
        EXPECT_EQ(stats.terms_of_service_version(), "1");
        EXPECT_TRUE(player.Account.player().send_marketing_emails()) << "as they chose at first";
        // Takes the agreement back on the server alone. The next day a known player comes without
        // one, and the login must ask for the terms again.
        stats.clear_terms_of_service_version();
        stats.clear_privacy_policy_version();
    });

    Play();  // as an earlier version of the game has left them
    AnswerUntil("termsYesButton");
    game->LogIn();
    game->With([](StandIns::Player& player) { EXPECT_EQ(player.Stats().terms_of_service_version(), "1"); });
}

TEST_F(LoginTest, EveryTroubleSaysWhatItIsAndOffersAWayOn) {
    using enum NativeChannelAuthEvent;
    struct Trouble {
        // Part of the notice is enough, as it is looked for with HasSubstr.
        const char* text;
        std::function<void()> begin, end = {};  // nothing ends what only the help desk can mend
        const char* button = "wayButton";
        const char* notice = nullptr;  // over it
    };
    // These helpers capture this and not the game, because each row gets a new game, and the
    // lambdas must reach the one that exists when they run.
    const auto verdict = [&](NativeChannelAuthEvent event) {
        return [this, event] { game->outside.server.verdict = event; };
    };
    // Takes auto since the calls come from two enums, Method and PlatformClientAction; both end up
    // as an int32_t in the same list.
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
        {"could not be signed in", verdict(AccessSuspended), {}, "helpButton", "Your account is suspended"},
        {"could not be signed in", verdict(AccessDenied), {}, "helpButton", "Your account is closed"},
        {"data could not be loaded", refuse(Method::GET_ASSET_URLS), answer},
        {"player could not be loaded", [&] { game->outside.plugin.Misbehave(StandIns::Fault::Silent); },
         answer},
        {"rules of the game", refuse(PlatformClientAction::DOWNLOAD_GAME_MASTER_TEMPLATES), answer},
        {"data could not be loaded", refuse(PlatformClientAction::GET_INVENTORY), answer},
        {"data could not be loaded", refuse(Method::GET_ALL_CARDS), answer},
        {"terms could not be loaded", refuse(Method::GET_OR_UPDATE_TERMS_OF_SERVICE_STATE), answer},
        {"where you are", [&] { Phone().location.enabledByUser = false; },
         [&] { Phone().location.enabledByUser = true; }},
    };
    for (const Trouble& trouble : troubles) {
        SCOPED_TRACE(trouble.text);
        game.reset();  // which still writes
        std::filesystem::remove_all(folder);
        PlayOldHand();
        // The trouble is there before AnswerUntil lets the login go on, so it is met at the first
        // try.
        trouble.begin();
        AnswerUntil("noticeText");
        EXPECT_THAT(game->ui.Read("noticeText"), HasSubstr(trouble.text));
        // Over before the button is pressed, or the new try would run into the same trouble.
        if (trouble.end) trouble.end();
        game->Run(0.5);
        // The warning lies over the notice and has to be closed before the button below it can be
        // used.
        if (trouble.notice) {
            EXPECT_EQ(game->ui.Read("warningTitle"), trouble.notice);
            Answer({"okButton"});
            game->Run(0.5);
        }
        game->ui.Press(trouble.button);
        // A row with an end must get into the game by its button. One without must arrive at the
        // help articles, also where it keeps the default wayButton, as for the device that does
        // not fit.
        if (trouble.end)
            game->LogIn();
        else
            game->WaitFor("articles");
    }
}

TEST_F(LoginTest, AnotherAccountFindsNothingOfTheFirst) {
    PlayOldHand();
    const auto isOldHand = [&] {
        return game->game.Scene().Get<InventoryManager>().IsTutorialStepCompleted("INTRO_TUTORIAL_V2");
    };
    // The terms are checked after the inventory has been loaded. Refusing them stops the login
    // when the first player's data is already in memory, which is what the second account must not
    // find.
    game->outside.server.refused = {int32_t(Method::GET_OR_UPDATE_TERMS_OF_SERVICE_STATE)};
    AnswerUntil("noticeText");
    EXPECT_TRUE(isOldHand());
    game->outside.server.refused.clear();
    // The device offers the other account before the button asks for a change.
    game->outside.accounts.account = "kim";
    Answer({"otherWayButton"});
    game->LogIn({});
    EXPECT_FALSE(isOldHand());
    game->Run(2);
    game->With([](StandIns::Player& player) {
        EXPECT_TRUE(player.Find<Inventory::AvatarProto>()) << "a look of their own has reached the server";
    });
}

TEST_F(LoginTest, LargeContentIsDownloadedOnceThePlayerAgrees) {
    const auto stored = [&](const char* bundle) {
        return std::filesystem::exists(folder / "device/Bundles" / bundle);
    };
    // The catalog names all three bundles each time, but the store holds just those passed in. A
    // bundle left out is thus known and yet cannot be fetched.
    const auto offer = [&](std::initializer_list<const char*> bundles) {
        auto& files = game->outside.contentStore.files;
        files["catalog_1.63.2.json"] = R"({"content": {}, "bundles": {
            "forest": {"address": "https://content.orvex.invalid/forest", "hash": "a", "size": 157286400,
                       "labels": ["MQAssets"]},
            "towns": {"address": "https://content.orvex.invalid/towns", "hash": "a", "size": 1024,
                      "labels": ["HQAssets"]},
            "films": {"address": "https://content.orvex.invalid/films", "hash": "a", "size": 1024}}})";
        for (const char* bundle : bundles) files[bundle] = "some bytes";
    };
    Play();
    offer({"forest", "films"});
    AnswerUntil("packageSize");
    // 157286400 bytes divided by 1024 twice are 150. The 1024 bytes of "towns" would vanish in the
    // rounding.
    EXPECT_EQ(game->ui.Read("packageSize"), "150.00mb");
    // Time enough to show that nothing is fetched before the player agrees.
    game->Run(5);
    EXPECT_FALSE(stored("forest"));
    Answer({"startDownloadButton"});
    game->LogIn();  // also without the bundle that did not come
    EXPECT_TRUE(stored("forest"));
    EXPECT_FALSE(stored("towns"));
    // The store did have this one, but it carries no label, so the login leaves it alone.
    EXPECT_FALSE(stored("films"));

    Play();
    offer({"forest", "towns"});
    game->WaitFor("Login");
    // Nothing is pressed on this second day, so the world opens only if the missing bundle is
    // fetched without a prompt.
    TimeToWorld();  // without another question
    EXPECT_TRUE(stored("towns"));
}

TEST_F(LoginTest, ASignInThatNobodyAnswersCanBeGivenUp) {
    Play();
    for (int day = 0; day < 2; ++day) {
        // With this verdict the sign-in stays open, until the cancel button appears. It is set on
        // each day, since Play has made a new game.
        game->outside.server.verdict = NativeChannelAuthEvent::Undefined;
        AnswerUntil("cancelButton");
        // Set back before the cancelling, so that the next sign-in gets its answer.
        game->outside.server.verdict = NativeChannelAuthEvent::GotAuthToken;
        Answer({"cancelButton"});
        if (day) Answer({"wayButton"});  // the account is known by then
        game->LogIn();
        if (!day) Play();
    }
}

TEST_F(LoginTest, WhoHasNoPlayerYetBeginsAsANewOne) {
    Play();
    using Chosen = StandIns::AccountChooser::Answer;
    // Closing the account chooser is no failure: the login returns to the choice without a notice,
    // and the same buttons can be pressed again.
    game->outside.accounts.answer = Chosen::Cancel;
    Answer({"month", "Jan", "day", "31", "year", "1990", "submitButton", "returningButton", "googleButton"});
    game->WaitFor("returningButton");  // changes their mind
    game->outside.accounts.answer = Chosen::Choose;
    Answer({"returningButton", "googleButton"});
    game->WaitFor("noticeText");
    EXPECT_THAT(game->ui.Read("noticeText"), HasSubstr("no account"));
    // The way on leads back to the choice, where this time the new player's button is taken.
    Answer({"wayButton"});
    game->WaitFor("newButton");
    game->LogIn();
}

TEST_F(LoginTest, ChildrenSignInWithAKidsAccountThatTheirParentsAllow) {
    Play();
    // Stays valid to the end of the test, as there is no second Play to replace the game that owns
    // it.
    auto& sam = game->outside.kidsAccounts.accounts.at("sam");
    sam.parentVerified = false;
    Answer({"month", "Feb", "day", "30", "year", "2020"});
    EXPECT_TRUE(game->ui.Visible("invalidText"));
    EXPECT_FALSE(game->ui.Visible("submitButton"));
    // Only the day is changed; month and year are kept. 29 February exists in 2020, a leap year,
    // so the button to submit comes up.
    Answer({"day", "29", "submitButton", "newButton"});
    game->WaitFor("nameField");
    EXPECT_FALSE(game->ui.Visible("googleButton"));
    const auto signIn = [&](const char* password) {
        game->WaitFor("nameField");
        game->ui.Type("nameField", "sam");
        game->ui.Type("passwordField", password);
        Answer({"kidsButton"});
    };
    signIn("guessed");
    game->WaitFor("noticeText");
    EXPECT_THAT(game->ui.Read("noticeText"), HasSubstr("password is wrong"));
    // After a wrong password the way on leads straight back to the fields. After the missing
    // permission of the parents, further down, it leads to the choice, so newButton has to be
    // pressed again.
    Answer({"wayButton"});
    game->WaitFor("nameField");
    EXPECT_FALSE(game->ui.CanPress("kidsButton")) << "without a password";
    signIn("sunflower");
    game->WaitFor("noticeText");
    EXPECT_THAT(game->ui.Read("noticeText"), HasSubstr("Your parents"));
    sam.parentVerified = true;
    Answer({"wayButton", "newButton"});
    signIn("sunflower");
    game->LogIn();
    EXPECT_TRUE(game->game.device.Get<Corvane::Platform::Auth::AuthService>().IsMinor());
}

TEST_F(LoginTest, WhoDeclinesTheTermsIsBackAtTheChoice) {
    Play();
    AnswerUntil("termsNoButton");
    // The first refusal of the terms is taken back, which leads on to the privacy policy;
    // declining that returns to the choice. The second refusal is confirmed and ends there too.
    Answer({"termsNoButton", "declineNoButton", "declinePrivacyButton", "newButton", "googleButton",
            "termsNoButton", "declineYesButton"});
    game->WaitFor("newButton");
    game->LogIn();
    game->Run(1);
    // Three sign-ins: the one that ends at the privacy policy, the one that ends at the terms, and
    // the one that gets in.
    EXPECT_EQ(std::ranges::count(game->outside.libraries.calls, "Push: get token"), 3)
        << "everybody is told what concerns them";
}

TEST_F(LoginTest, TheTermsWaitUntilTheConnectionIsBack) {
    Play();
    AnswerUntil("termsYesButton");
    game->outside.SetOnline(false);
    game->ui.Press("termsYesButton");
    game->WaitFor("warningText");
    // Neither the back key nor ten seconds of waiting may remove the warning while the connection
    // is gone.
    game->ui.Back();
    game->Run(10);
    EXPECT_TRUE(game->ui.Visible("warningText"));
    game->outside.SetOnline(true);
    game->WaitUntil([this] { return !game->ui.Visible("warningText"); }, 10);
    // The privacy policy comes after the terms, so the tap made offline has counted and need not
    // be repeated.
    EXPECT_TRUE(game->ui.CanPress("acceptPrivacyButton")) << "nothing has been declined";
}

TEST_F(LoginTest, BetweenSeasonsThePlayerWaits) {
    PlayOldHand();
    // The key has to be in the rules already, since at does not add one.
    for (auto& settings : *game->outside.server.World().MutableRules().mutable_settings())
        if (settings.has_feature_config())
            settings.mutable_feature_config()->mutable_feature_status()->at("BETWEEN_SEASONS_V2") = -1;
    game->outside.server.refused = {int32_t(Method::GET_CURRENT_SEASON)};
    AnswerUntil("countdown");
    // No way on is offered while the countdown runs, as trying again could not help yet.
    EXPECT_FALSE(game->ui.Visible("wayButton"));
    // A hundred days in a single step, far past the end of the countdown, which must then give way
    // to the button.
    game->Step(100 * 86400);
    game->outside.server.refused.clear();
    game->WaitFor("wayButton");
    game->Run(0.5);
    game->ui.Press("wayButton");
    game->LogIn();
}

TEST_F(LoginTest, BetweenSeasonsTheResultsOfTheLastOneWaitInTheWorld) {
    // The two passes differ in the feature's status, 0 or -1. With -1 the login stops at a notice
    // first, and its other button leads into the world.
    for (const bool isNew : {true, false}) {
        PlayOldHand();
        auto& world = game->outside.server.World();
        for (auto& settings : *world.MutableRules().mutable_settings())
            if (settings.has_feature_config())
                settings.mutable_feature_config()->mutable_feature_status()->at("BETWEEN_SEASONS_V2") =
                    isNew ? 0 : -1;
        world.MutableRules().set_break_hours(100);
        world.EndSeasonIn(1);
        if (!isNew) Answer({"otherWayButton"});
        game->WaitUntil([&] {
            game->AnswerLogin();
            if (game->ui.CanPress("okButton")) game->ui.Press("okButton");  // look around while you walk
            return game->ui.Visible("BetweenSeasons");
        });
        // The results may show while the login is still on the screen, so its leaving is awaited
        // separately.
        game->WaitUntil([&] { return !game->ui.Visible("Login"); });
    }
}

}  // namespace
}  // namespace Orvex
