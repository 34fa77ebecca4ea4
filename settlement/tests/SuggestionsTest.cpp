#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "protocol/world/SettlementInfo.pb.h"
#include "settlement/SuggestionAi.h"
#include "settlement/board/BoardRules.h"
#include "settlement/tests/PlayedSettlement.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {
namespace {

using SuggestionsTest = PlayedSettlement;
using testing::StartsWith;

TEST_F(SuggestionsTest, TheButtonLeadsToWhatIsBestNow) {
    game.With([](Player& player) { player.GiveCard("windmill-card"); });
    Refresh();
    Enter();
    auto& suggestions = game.game.Scene().Get<SuggestionAi>();
    const SuggestionAiAction best = suggestions.Ranking()[0];
    ASSERT_EQ(best.Action, SuggestedAction::ConstructNewBuilding);
    EXPECT_THAT(suggestions.ToString(best), StartsWith("Highest scoring action to Construct a new building"));
    EXPECT_EQ(suggestions.ToString(suggestions.FabledHarvest()),
              "No Fabled Harvest or not a community settlement");

    // A whole new record is one reason to think again, not three.
    int rankings = 0;
    Owner listener;
    game.game.Scene().SignalsFor<EvaluatedScoresSignal>().Handlers<EvaluatedScoresSignal>().Add(
        listener, [&](const auto&) { ++rankings; });
    game.game.Scene().SignalsFor<UpdateSettlementSignal>().Fire(UpdateSettlementSignal{});
    EXPECT_EQ(rankings, 1);

    game.ui.Press("suggestedActionButton");
    game.WaitFor("confirmButton");
    game.Run(1);
    EXPECT_FALSE(game.ui.Visible("suggestedActionButton"));
}

}  // namespace
}  // namespace Orvex::StandIns
