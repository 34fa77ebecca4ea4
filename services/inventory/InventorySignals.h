#pragma once

namespace Orvex::Event {
class CollectForfeitingRewardsResponseProto;
}
namespace Orvex::Inventory {
class PlayerStatsProto;
class RewardsProto;
}  // namespace Orvex::Inventory
namespace Orvex::Resource {
class CurrencyProto;
}
namespace Orvex::Rpc {
class AddPlayerCompletedTutorialStepResponseProto;
}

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

}  // namespace Orvex
