/*
 * Plays a town whose council and contributions the server knows, and checks what the client makes
 * of them. The fixture enters the settlement before each test, so the council is already being
 * loaded when a test body begins. From there the tests look at the council data itself, at the
 * leaderboard screen opened by a signal, and at how both recover from a refused request. A plain
 * test at the end needs no game and feeds the ranking function a hand-made town.
 */
#include "app/screens/ScreenHistoryManager.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "settlement/council/PlayerContributionList.h"
#include "settlement/council/SettlementCouncil.h"
#include "settlement/council/SettlementHistory.h"
#include "settlement/tests/PlayedSettlement.h"

#include <gmock/gmock.h>

namespace Orvex::StandIns {
namespace {

using testing::ElementsAre;

struct CouncilTest : PlayedSettlement {
    CouncilTest() { Enter(); }
    // Opens the leaderboard the way other code would, by a signal on the scene, and returns once
    // the history button is there. The names may still be missing then, so callers wait for the
    // part that they read.
    void OpenBoard() {
        game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{"SettlementMayorLeaderboard"});
        game.WaitFor("showHistoryButton");
    }
};

TEST_F(CouncilTest, SettlementTellsWhoLeadsIt) {
    const auto& council = game.game.Scene().Get<SettlementCouncil>();
    // The ids of the council come with the town, but the players behind them have to be fetched
    // first, so the list is empty for a while.
    game.WaitUntil([&] { return !council.Players().empty(); });
    std::vector<std::string> names;
    for (const auto& player : council.Players()) names.push_back(player.nickname());
    EXPECT_THAT(names, ElementsAre("Ansel", "Tilda", "Marlow"));  // the mayor first

    OpenBoard();
    game.WaitFor("mayor/crown");
    EXPECT_EQ(game.ui.Read("mayor/name"), "Ansel");
    // Seats count from the mayor at 0, so council2 is the third of the names above.
    EXPECT_EQ(game.ui.Read("council2/name"), "Marlow");
    EXPECT_EQ(game.ui.Read("leaderboardList/place"), "1");
    EXPECT_EQ(game.ui.Read("leaderboardList/name"), "Ansel");
    EXPECT_EQ(game.ui.Read("leaderboardList/contributions"), "3");
    game.ui.Press("showHistoryButton");
    game.WaitFor("historyList/action");
    EXPECT_EQ(game.ui.Read("historyList/action"), "Played Monument");
}

// The board is asked for while the town is already closing. The closing has to win: the player
// ends on the map, with neither the board nor the town's exit button left over.
TEST_F(CouncilTest, WhoeverLeavesTheTownMeanwhileIsOnTheMap) {
    game.ui.Press("exitButton");
    OpenBoard();
    game.WaitUntil([&] { return !Scene().IsOpen(); });
    game.Run(1);
    EXPECT_EQ(game.game.Scene().Get<ScreenHistoryManager>().CurrentScreenId(), kWorldView);
    EXPECT_FALSE(game.ui.Visible("exitButton"));
}

TEST_F(CouncilTest, RefusalCanBeTriedAgain) {
    // Methods are refused by number for as long as they stand in this list, so it has to be
    // emptied before a second try can succeed.
    game.outside.server.refused = {int(Method::GET_SETTLEMENT_CONTRIBUTIONS)};
    OpenBoard();
    game.WaitFor("okButton");
    game.ui.Press("okButton");
    // After the message is dismissed the board stays open without its content and offers the
    // button for another try.
    game.WaitUntil([&] { return game.ui.CanPress("actionButton"); });
    EXPECT_FALSE(game.ui.Visible("mayor"));
    game.outside.server.refused = {};
    game.ui.Press("actionButton");
    game.WaitFor("mayor/name");
}

TEST_F(CouncilTest, LeadersWhoCouldNotBeLoadedAreAskedForAgain) {
    const auto& council = game.game.Scene().Get<SettlementCouncil>();
    Rpc::StaticMapEntity town;
    *town.mutable_settlement_info() = Model().Record();
    // One seat fewer than before makes this a changed council. It also gives the last wait a
    // number of its own: three seats less one are 2, which can't be mistaken for the three players
    // loaded at the start.
    town.mutable_settlement_info()->mutable_city_council_player_ids()->RemoveLast();
    game.outside.server.refused = {int(Method::GET_PLAYER_INFO)};
    Model().Replace(Model().PoiId(), town);
    game.Run(3);
    // The earlier players mustn't stay on as if they belonged to the new council, so a failed load
    // leaves the list empty.
    EXPECT_TRUE(council.Players().empty());
    game.outside.server.refused = {};
    // The town hall is stored with the value it already has. What the wait then sees is a new
    // request for the same two players, not new data about them.
    Model().Store(Model().TownHall());
    game.WaitUntil([&] { return council.Players().size() == 2; });
}

TEST_F(CouncilTest, RowsStandBeforePlayersAreKnown) {
    PlayerContributionList::Records records;
    const auto& council = Model().Record().city_council_player_ids();
    // The first seat occurs twice, so a list that kept one row per player would come out with two
    // rows instead of three.
    for (const int seat : {0, 1, 0}) records.Add()->set_player_id(council[seat]);
    auto& list = game.game.Scene().Get<Node>().Create<PlayerContributionList>();
    const Task<> filled = list.PopulateAtOnce<Label>(records, [](Label&, const PlayerContribution&) {});
    // A row whose player hasn't arrived has a null player and is read as an empty name.
    const auto names = [&] {
        std::vector<std::string> names;
        for (const auto& one : list.Contributions())
            names.push_back(one.player ? one.player->nickname() : "");
        return names;
    };
    // No frame has run since the call, so the rows are made at once and the names are filled into
    // them later.
    EXPECT_EQ(list.Count(), 3u);
    EXPECT_THAT(names(), ElementsAre("", "", ""));
    game.WaitUntil([&] { return filled.Done(); });
    EXPECT_THAT(names(), ElementsAre("Ansel", "Tilda", "Ansel"));
}

TEST(SettlementRanks, AreOfThoseOutsideTheCouncil) {
    Rpc::SettlementProto town;
    // The first element spells out the pair, which lets the bare braces after it take the same
    // type.
    for (const auto& [id, given] : {std::pair("ann", 100), {"bob", 500}, {"cy", 900}}) {
        auto& score = *town.add_contributions_per_player();
        score.set_player_id(id);
        score.set_resource_contributed(given);
    }
    town.add_city_council_player_ids("cy");
    // Writes the result as id and amount, each followed by a space, so that one string shows the
    // order, the amounts and who is left out.
    const auto ranks = [&](const char* player, std::optional<int64_t> given) {
        std::string text;
        for (const auto& score : FindTopPlayersNotInCouncil(town, player, given))
            text += score.player_id() + " " + std::to_string(score.resource_contributed()) + " ";
        return text;
    };
    // cy gave the most, 900, but sits on the council and is dropped before the ranking.
    EXPECT_EQ(ranks("ann", {}), "bob 500 ann 100 ");
    EXPECT_EQ(ranks("ann", 700), "ann 700 bob 500 ") << "what the player knows to have given counts";
    // dan has no record in the town, so a row is made for him and sorted in by the 300 passed
    // along. Without an amount, as in the next line, he is listed last with 0.
    EXPECT_EQ(ranks("dan", 300), "bob 500 dan 300 ann 100 ");
    EXPECT_EQ(ranks("dan", {}), "bob 500 ann 100 dan 0 ");
    EXPECT_EQ(ranks("cy", {}), "bob 500 ann 100 ") << "who has a seat isn't shown again";
}

}  // namespace
}  // namespace Orvex::StandIns
