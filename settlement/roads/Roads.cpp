/*
 * Roads are allowed once the player's held stats list the roads feature among the unlocked ones;
 * no level is compared here.
 */
#include "settlement/roads/Roads.h"

#include <algorithm>

#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

bool AllowRoads(const PlayerInventoryUpdate& inventory) {
    const auto& features = inventory.Held().Get<Inventory::PlayerStatsProto>().unlocked_features();
    return std::ranges::count(features, Feature::ROADS_FEATURES) > 0;
}

}  // namespace Orvex
