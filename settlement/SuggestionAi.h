#pragma once

#include "protocol/Forward.h"
#include "settlement/board/SuggestionRules.h"

namespace Orvex {

class BuildingApi;
class CardApi;
class MapObjects;
class PlayerInventoryUpdate;
struct IPoiDepletedTimer;

// The ranking has been made anew.
struct EvaluatedScoresSignal {
    const std::vector<SuggestionAiAction>& SuggestedActions;
};

// Knows what the player should do next in the open settlement. Follows what happens there and what the player
// holds.
class SuggestionAi : public Service {
public:
    static constexpr int kNoScore = -10'000'000;

    // Only time has passed: the dice may be ready.
    void UpdateSuggestions();
    // The best first.
    const std::vector<SuggestionAiAction>& Ranking() const { return _ranking; }
    // Null when nothing can be built.
    const Card::CardProto* GetHighestScoringConstructableCard() const;
    // Of the best action with that card; kNoScore without one.
    int GetScore(const Card::CardProto& card) const;
    // An event for several players at a faction's settlement. It stands beside the ranking, above all of it
    // until the player has played it through.
    SuggestionAiAction FabledHarvest() const;

    std::string ToString(const SuggestionAiAction& action) const;
    // Tells the log what the player could build with, what the rules have found, and what came of it.
    void DebugPrint() const;

    void OnCreate() override;

private:
    SuggestionHand Hand() const;
    SuggestionHand::Card Held(const Card::CardProto& card) const;
    std::string Describe(std::string_view pattern, const SuggestionAiAction& action) const;

    Inject<SettlementModel> _model;
    Inject<CardApi> _cards;
    Inject<BuildingApi> _buildings;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<IPoiDepletedTimer> _depleted{Need::Optional};
    Inject<MapObjects> _objects{Need::Optional};
    std::vector<SuggestionAiAction> _ranking;
};

}  // namespace Orvex
