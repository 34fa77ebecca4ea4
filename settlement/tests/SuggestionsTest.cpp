/*
 * Checks the advice given inside a settlement, both from the ranking behind the suggestion button
 * and from the older scorer that answers by signal. Each test enters the settlement before it
 * fires signals into the scene, then judges what its own handler wrote into the test's locals.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "protocol/world/SettlementInfo.pb.h"
#include "settlement/BuildingSuggestionAI.h"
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
    // Added only after Enter, so rankings made on the way in are not counted.
    game.game.Scene().SignalsFor<EvaluatedScoresSignal>().Handlers<EvaluatedScoresSignal>().Add(
        listener, [&](const auto&) { ++rankings; });
    game.game.Scene().SignalsFor<UpdateSettlementSignal>().Fire(UpdateSettlementSignal{});
    EXPECT_EQ(rankings, 1);

    game.ui.Press("suggestedActionButton");
    game.WaitFor("confirmButton");
    game.Run(1);
    EXPECT_FALSE(game.ui.Visible("suggestedActionButton"));
}

TEST_F(SuggestionsTest, TheOlderOnesPutWhatHasBegunFirst) {
    Enter();
    std::vector<AISuggestion> heard;
    Owner listener;
    auto& signals = game.game.Scene().SignalsFor<BuildingSuggestionAISignal>();
    // Each answer replaces the list, so bestOf sees only the latest ask.
    signals.Handlers<BuildingSuggestionAISignal>().Add(
        listener, [&](const BuildingSuggestionAISignal& signal) { heard = signal.AISuggestions; });
    const auto ask = [&] { signals.Fire(BuildingSuggestionInitSignal{}); };
    // Takes the first match, which is the best of its type only if the list runs from high to low.
    // No match gives 0, the same as a score of 0.
    const auto bestOf = [&](BuildableObjectType type, bool isNew = false) {
        const auto found = std::ranges::find_if(heard, [&](const AISuggestion& suggestion) {
            return suggestion.Buildable.BuildableType == type && suggestion.BuildingCard.has_value() == isNew;
        });
        return found == heard.end() ? 0 : found->SuggestionScore;
    };
    ask();
    // One card of the four that the town hall needs, eighteen of each resource, five monuments in the hand.
    EXPECT_EQ(bestOf(BuildableObjectType::TownCenter), 25 + 1020 - 5 + 25);
    EXPECT_EQ(bestOf(BuildableObjectType::ResourceHex), 5 * 18 + 50);
    EXPECT_EQ(bestOf(BuildableObjectType::Building, true), 5);
    // The town hall's 1065 beats the 140 of the resource tile and the 5 of a new building, so it
    // has to lead.
    EXPECT_EQ(heard.front().Buildable.BuildableType, BuildableObjectType::TownCenter);
    EXPECT_THAT(ToText(heard.back()), StartsWith("Score : 1\nType : Building\nName : "));

    // The payment is made on the server's Player, so Refresh comes before the next ask.
    game.With([](Player& player) { player.Pay(Resource::WOOL, 1701); });
    Refresh();
    ask();
    EXPECT_EQ(bestOf(BuildableObjectType::ResourceHex), 0);
}

}  // namespace
}  // namespace Orvex::StandIns
