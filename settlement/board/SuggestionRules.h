#pragma once

#include <span>

#include "protocol/Forward.h"
#include "settlement/board/SettlementModel.h"

// What a good player would do next on a board.
namespace Orvex {

enum class SuggestedAction {
    Nothing,
    ConstructNewBuilding,
    UpgradeExistingBuilding,
    UpgradeTownHall,
    GrowResourceTile,
    Harvest,
    DoFabledHarvest
};

// The best that can be done of one kind; without a choice it has the lowest score there is.
struct SuggestionAiAction {
    SuggestedAction Action = SuggestedAction::Nothing;
    int Score = std::numeric_limits<int>::min();
    std::string CardId = {};
    std::optional<HexVertIndex> Plot = {};  // a solo settlement leaves the choice to the player
    std::optional<HexFaceIndex> Tile = {};
    bool CanCompleteUpgrade = false;

    bool AnyValidAction() const { return Score != std::numeric_limits<int>::min(); }
};

// How much each circumstance counts. Amounts are per piece.
struct SuggestionRule {
    SuggestedAction action;
    int base;
    int rarity = 0, owned = 0;  // of the card, and how many of them
    int needed = 0, level = 0;  // contributions to the next level, and the present one
    int openPlots = 0, newPlots = 0;
    int chance = 0;  // that the dice hit a tile beside the plot
    int affordable = 0;
    int growing = 0;  // tiles that somebody has begun to buy
    int buildings = 0;
    int canComplete = 0;  // once
};

// What the player has to play with.
struct SuggestionHand {
    struct Card {
        std::string id, buildingId;
        int rarity = 0, owned = 0;
        int tier = 0, maxLevel = 0;  // of its building
    };
    std::vector<Card> cards;
    std::optional<Card> townHall;
    const Resource::CurrencyProto& balances;
    bool isHarvestable = false;
};

// How often the dice hit the player's tiles around a plot; starting tiles always pay.
float ChanceOf(const SettlementModel& settlement, const HexVertIndex& plot);

std::span<const SuggestionRule> UsualSuggestions();
// Hears all that a rule has found.
using SuggestionWitness = std::function<void(SuggestedAction, std::span<const SuggestionAiAction>)>;
// One for each kind of action that the settlement knows, the best first.
std::vector<SuggestionAiAction> Suggest(const SettlementModel& settlement, const SuggestionHand& hand,
                                        std::span<const SuggestionRule> rules = UsualSuggestions(),
                                        const SuggestionWitness& witness = {});

}  // namespace Orvex
