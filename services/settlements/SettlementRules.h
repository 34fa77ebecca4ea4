#pragma once

#include <cstdint>

#include "protocol/Forward.h"

namespace google::protobuf {
template <typename Key, typename T>
class Map;
}

namespace Orvex {

// By faction number, as settlements and the strategy map carry them. No faction leads in a tie.
Faction::FactionColor LeadingFaction(const google::protobuf::Map<int32_t, int64_t>& vpAmounts);

// Road pieces for a road of so many paces, and as much brick and lumber. 0 paces stand for an unknown length.
uint32_t RoadCost(int64_t paces, uint32_t roadCostPaces, uint32_t maxRoads);

}  // namespace Orvex
