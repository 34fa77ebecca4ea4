#pragma once

#include <span>

#include "protocol/Forward.h"
#include "runtime/data/Mappings.h"
#include "settlement/board/Hex.h"

namespace Orvex {

// Makes towns on this device, as the server might send them.
namespace IntroTutorialSettlementGenerator {

// With bought land around the town hall: six tiles for each faction, of three resources that are drawn by
// lot.
Rpc::StaticMapEntity GetSettlement(int level);
// Whose land a tile is on a board with so many rings.
Faction::FactionColor DetermineFaction(const HexFaceIndex& face, int mapSize);
// One of each building that isn't the town center, on these places in their order. Raises std::out_of_range
// when there are too few.
std::map<std::string, Rpc::BuildPlotProto> GenerateBuildingPlots(const BuildingMappings& buildings,
                                                                 std::span<const HexVertIndex> places);

}  // namespace IntroTutorialSettlementGenerator

}  // namespace Orvex
