#pragma once

#include "settlement/board/SuggestionRules.h"

namespace Orvex::Card {
class CardProto;
}

namespace Orvex {

class BuildingApi;
class CardApi;
class PlayerInventoryUpdate;
struct IPoiDepletedTimer;

// The ranking has been made anew.
struct EvaluatedScoresSignal {
    const std::vector<SuggestionAiAction>& SuggestedActions;
};

// Knows what the player should do next in the open settlement.
class SuggestionAi : public Service {
public:
    static constexpr int kNoScore = -10'000'000;

    void UpdateSuggestions();
    // The best first.
    const std::vector<SuggestionAiAction>& Ranking() const { return _ranking; }
    // Null when nothing can be built.
    const Card::CardProto* GetHighestScoringConstructableCard() const;
    // Of the best action with that card; kNoScore without one.
    int GetScore(const Card::CardProto& card) const;

    void OnCreate() override;

private:
    SuggestionHand::Card Held(const Card::CardProto& card) const;

    Inject<SettlementModel> _model;
    Inject<CardApi> _cards;
    Inject<BuildingApi> _buildings;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<IPoiDepletedTimer> _depleted{Need::Optional};
    std::vector<SuggestionAiAction> _ranking;
};

}  // namespace Orvex
