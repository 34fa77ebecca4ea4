#include <gmock/gmock.h>

#include "app/screens/ScreenHistoryManager.h"
#include "guide/Tutorial.h"
#include "guide/TutorialState.h"
#include "guide/TutorialSteps.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/InventoryManager.h"
#include "services/player/PlayerApi.h"
#include "settlement/workshop/WorkshopSignals.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"
#include "tutorial/stage/TutorialMockCamera.h"
#include "world/camera/CameraOrbitController.h"
#include "world/camera/PlayerAvatarMovementController.h"

namespace Orvex {
namespace {

using StandIns::PlayedGame;

// The folder bears the process id, so test programs running side by side keep apart. Tests within
// one program share the name, and the destructor clears it for the next.
struct OpeningTest : testing::Test {
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("opening-" + std::to_string(getpid()));
    std::optional<PlayedGame> game;

    OpeningTest() { Start(); }
    ~OpeningTest() override {
        // Members are destroyed only after this body, so without the reset the game would still be
        // alive while its folder is removed.
        game.reset();
        std::filesystem::remove_all(folder);
    }
    // The next game gets the same folder, so what was kept there outlasts the restart.
    void Start() {
        game.reset();
        game.emplace(folder);
        game->LogIn({});
    }
    template <class T>
    T& The() {
        return game->game.Scene().Get<T>();
    }
    // Until the guide has come to that moment.
    void ListenTo(TutorialState state) {
        game->WaitUntil([&] {
            // The press comes before the comparison: even if the state is reached already, a
            // button that can be pressed gets one press.
            if (game->ui.CanPress("continueButton")) game->ui.Press("continueButton");
            return Tutorial::CurrentState() == state;
        });
    }
    void ListenToTheEnd() {
        game->WaitUntil([&] {
            if (game->ui.CanPress("continueButton")) game->ui.Press("continueButton");
            return !Tutorial::IsRunning();
        });
    }
    void Choose(const char* faction) {
        game->WaitFor("btnConfirm");
        // btnConfirm shows before it can be pressed, hence the second of waiting.
        game->Run(1);
        game->ui.Press(std::string(faction) + "/button");
        game->Run(0.5);
        game->ui.Press("btnConfirm");
    }
    std::string Screen() { return The<ScreenHistoryManager>().CurrentScreenId(); }
};

TEST_F(OpeningTest, LeadsToAFactionAndATownOfOnesOwn) {
    game->WaitFor("clouds");
    EXPECT_EQ(Screen(), "FictionBridge");
    ListenTo(TutorialState::IntroV2WendraIntroVp2);
    EXPECT_FALSE(game->ui.Visible("mapButton")) << "nothing else can be pressed";
    ListenTo(TutorialState::IntroV2WendraChooseFaction);
    EXPECT_TRUE(The<InventoryManager>().IsCardResearched(Known::Cards.Monument));

    game->WaitFor("btnConfirm");
    EXPECT_FALSE(game->ui.CanPress("btnConfirm")) << "by a finger that wanted to read on";
    game->Run(1);
    // The first of three troubles: the server refuses to let the player join, and the question has
    // to survive that.
    game->outside.server.refused = {int(Method::JOIN_TEAM)};
    game->ui.Press("btnConfirm");
    game->WaitFor("okButton");
    game->ui.Press("okButton");
    EXPECT_TRUE(game->ui.Visible("txtDescription")) << "the question is still open";
    game->outside.server.refused = {};
    // Now the call gets lost instead of being refused, and again a message has to be confirmed
    // before the next choice.
    game->outside.plugin.Misbehave(StandIns::Fault::Lost, int32_t(Method::JOIN_TEAM), 15);
    Choose("blue");
    game->WaitFor("okButton");
    game->ui.Press("okButton");
    game->outside.SetOnline(false);
    Choose("red");
    game->Run(1);
    EXPECT_FALSE(game->ui.CanPress("blue/button")) << "as long as the other is being saved";
    game->outside.SetOnline(true);
    // This asks the server's own player and not the game, so the connection can be cut between the
    // saving and the answer.
    game->WaitUntil([&] {
        bool isKnown = false;
        game->With(
            [&](StandIns::Player& player) { isKnown = player.Account.player().faction() == Faction::RED; });
        return isKnown;
    });
    game->outside.SetOnline(false);  // before the game hears of it
    game->Run(3);
    game->outside.SetOnline(true);
    ListenToTheEnd();
    // Red was the last choice, and it counts although its answer was cut off.
    EXPECT_EQ(The<PlayerApi>().PlayerFaction(), Faction::RED);
    EXPECT_TRUE(The<InventoryManager>().HasSoloSettlement());
    game->Run(1);
    EXPECT_EQ(Screen(), kWorkshopTutorial);
}

TEST_F(OpeningTest, BeginsAnewUntilTheFirstGameIsPlayed) {
    ListenTo(TutorialState::IntroV2WendraIntroMonument);
    Start();
    ListenTo(TutorialState::IntroV2WendraChooseFaction);
    Choose("blue");
    // Blue has been accepted by now, and still the restart leads back to the clouds and to a new
    // choice.
    ListenTo(TutorialState::IntroV2WendraChooseFactionResult);
    Start();
    game->WaitFor("clouds");
    ListenTo(TutorialState::IntroV2WendraChooseFaction);
    Choose("yellow");
    ListenToTheEnd();
    EXPECT_EQ(The<PlayerApi>().PlayerFaction(), Faction::YELLOW);
}

TEST_F(OpeningTest, NothingOfTheStageIsLeft) {
    ListenTo(TutorialState::IntroV2WendraChooseFaction);
    Choose("red");
    // ListenTo would press on and might end the scene; this wait leaves the stage standing to be
    // looked at.
    game->WaitUntil(
        [&] { return Tutorial::CurrentState() == TutorialState::IntroV2WendraChooseFactionResult; });
    game->Run(2);
    const auto& cameras = game->game.loop.FindAll<TutorialMockCamera>();
    ASSERT_EQ(cameras.size(), 1u);
    // Both references are used again after the opening has ended, so these components must outlive
    // it.
    auto& orbit = *game->game.loop.FindAll<CameraOrbitController>().at(0);
    auto& player = *game->game.loop.FindAll<PlayerAvatarMovementController>().at(0);
    EXPECT_FALSE(orbit.Enabled());
    ListenToTheEnd();
    game->Run(0.1);
    EXPECT_TRUE(game->game.loop.FindAll<TutorialMockCamera>().empty());
    EXPECT_TRUE(orbit.Enabled());
    EXPECT_FALSE(player.Host().Find("TutorialStage"));
}

// Who has got through it sees the film once a day.
TEST_F(OpeningTest, ReturningPlayersFloatDownOnceADay) {
    // The game that the fixture has started is thrown away with its folder, so this test begins
    // with nothing kept.
    game.reset();
    std::filesystem::remove_all(folder);
    game.emplace(folder);
    game->LogIn();
    game->Run(3);
    EXPECT_EQ(Screen(), kWorldView);
    game.reset();

    game.emplace(folder);
    game->LogIn({});
    game->Run(3);
    EXPECT_EQ(Screen(), kWorldView);
    // 25 hours are 90000 seconds, an hour more than a day, so the next start is due for the film
    // again.
    game->Sleep(25 * 3600);
    game.reset();

    game.emplace(folder);
    game->LogIn({});
    game->WaitFor("clouds");
    // The film ends in the world view without a press.
    game->WaitUntil([&] { return Screen() == kWorldView; });
}

}  // namespace
}  // namespace Orvex
