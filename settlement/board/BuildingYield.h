#pragma once

#include "protocol/Forward.h"
#include "settlement/board/Hex.h"

namespace Orvex {
class Holdings;
}

namespace Orvex {

// What a building makes by itself: ready at some time, or once the dice have charged it.
struct BuildingYield {
    bool Produces = false;
    float Progress = 0;       // 1: it can be collected
    int64_t SecondsLeft = 0;  // 0 for what waits for dice

    bool Harvestable() const { return Produces && Progress >= 1; }
};
// The guid is the building's key among the player's records; without a record what is timed is ready.
BuildingYield YieldOf(const Building::BuildingProto& building, const Holdings& held, const std::string& guid,
                      int64_t now);

// What a building of that level gives when it is collected, as far as one can tell. `find` knows the
// packages; null where there is none.
Loot::LootPackageProto EstimateLoot(
    const Building::BuildingProto& building, int level,
    const std::function<const Loot::LootPackageProto*(const std::string& id)>& find);

}  // namespace Orvex
