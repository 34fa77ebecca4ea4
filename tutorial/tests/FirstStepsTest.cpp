/*
 * Takes a new player through look, name and faction, then starts the game a second time on the
 * same folder to see that none of it is asked again. The inner scope matters: it ends the first
 * game before the second one opens the folder.
 */
#include <gmock/gmock.h>

#include "avatar/AvatarSignals.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "services/player/PlayerApi.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex {
namespace {

using StandIns::PlayedGame;

struct FirstStepsTest : testing::Test {
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("steps-" + std::to_string(getpid()));
    ~FirstStepsTest() override { std::filesystem::remove_all(folder); }
};

TEST_F(FirstStepsTest, LookNameAndFactionAreChosenOnceAndKept) {
    {
        PlayedGame game(folder);
        game.LogIn(true);
        game.WaitFor("randomButton");
        game.Run(0.5);
        game.ui.Press("CharacterCreation/saveButton");
        game.Run(0.5);
        game.ui.Press("confirmPanel/saveButton");
        game.WaitFor("inputField");
        game.Run(0.5);
        game.ui.Type("inputField", "Freya");
        game.ui.Press("NameSelector/saveButton");

        game.WaitFor("btnConfirm");
        game.Run(1);
        game.ui.Press("red/button");
        game.Run(0.5);
        // The first try to join is refused. After the message is dismissed, the button must work
        // again without red being chosen anew.
        game.outside.server.refused = {int(Method::JOIN_TEAM)};
        game.ui.Press("btnConfirm");
        game.Run(1);
        game.ui.Press("okButton");
        game.outside.server.refused = {};
        game.Run(1);
        game.ui.Press("btnConfirm");
        game.WaitUntil([&] { return !game.ui.Visible("btnConfirm"); });
        game.Run(3);
    }
    PlayedGame game(folder);
    game.LogIn(true);
    game.Run(4);
    // An absence can't be waited for, so the game gets four seconds in which the questions could
    // have appeared.
    EXPECT_FALSE(game.ui.Visible("randomButton"));
    EXPECT_FALSE(game.ui.Visible("btnConfirm"));
    const auto& player = game.game.Scene().Get<PlayerApi>().Player();
    EXPECT_EQ(player.nickname(), "Freya");
    EXPECT_EQ(player.faction(), Faction::RED);
}

}  // namespace
}  // namespace Orvex
