#pragma once

#include <span>

#include "engine/data/InsertionMap.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "settlement/board/Hex.h"

namespace Orvex {

// What a throw has brought, by the tiles and the buildings that gave it.
struct HarvestTables {
    HarvestTables() = default;
    explicit HarvestTables(const google::protobuf::RepeatedPtrField<Inventory::SettlementRewardsProto>& all);

    InsertionMap<HexFaceIndex, Inventory::BuildingRewardsProto> tiles;
    InsertionMap<HexVertIndex, std::vector<Inventory::BuildingRewardsProto>> buildings;
};

// Several rewards of one building, as the player sees them: `effects` is how many it gives with a throw.
// Cards for dice games stay out of what is added up.
Inventory::BuildingRewardsProto Combined(std::span<const Inventory::BuildingRewardsProto> rewards,
                                         int effects,
                                         const std::function<bool(const std::string& cardId)>& isDiceGame);

// What of it is counted.
Inventory::RewardsProto Counted(const Inventory::BuildingRewardsProto& reward);
Inventory::RewardsProto SumOf(std::span<const Inventory::BuildingRewardsProto> rewards);
// Those that are drawn only at the server, too.
int CountCards(const Inventory::BuildingRewardsProto& reward);

// What remains of all that was won once each tile and each building has shown its part.
Inventory::RewardsProto Rest(Inventory::RewardsProto all, const HarvestTables& shown);

}  // namespace Orvex
