#pragma once

#include <span>

#include "protocol/Forward.h"

namespace Orvex {

// After each refresh, in this order: the balances with what has changed in them, the player's stats, and all
// that is held.
struct PlatformApiCurrencySignal {
    const Resource::CurrencyProto& Balances;
    const Resource::CurrencyProto& Deltas;
};
struct PlayerStatsUpdatedSignal {
    const Inventory::PlayerStatsProto& Stats;
};
struct InventoryApiUpdatedSignal {};
// From now on all quests can be read, also those that the player had before.
struct QuestListUpdatedSignal {};

// What the next refresh will bring is known already.
struct CompletedTutorialStepsUpdatedSignal {
    const Rpc::AddPlayerCompletedTutorialStepResponseProto& Response;
};
struct CollectForfeitingRewardUpdatedSignal {
    const Event::CollectForfeitingRewardsResponseProto& Response;
};

// Rewards that fly to the player on the map.
struct PlayerRewardsCollected {
    const Inventory::RewardsProto& Rewards;
};

// Cards that the player no longer holds.
struct DevCardUsedSignal {
    const Inventory::CardItemProto& Card;
};
struct DevCardsSalvagedSignal {
    std::span<const Inventory::CardItemProto> SalvagedCards;
};
// The player chooses cards for salvage, or no longer does.
struct InventorySalvageSignal {
    bool active = false;
    bool salvageConfirmed = false;
};

// Something has flown into the bag, which answers each of them, or only when it has come to rest.
struct UIBagItemCollectedSignal {
    bool OverridePrevious = true;
};
// The button of the bag shows itself for a while.
struct InventoryButtonPeepSignal {
    float PeepDuration;
    int SortingOrder;
};
// A boost took effect: how large and how long that shows.
struct BoostActivitySignal {
    Modifier::ModifierType Type;
    float Scale, Duration;
};

}  // namespace Orvex
