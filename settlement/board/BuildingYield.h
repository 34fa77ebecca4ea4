#pragma once

#include "settlement/board/Hex.h"

namespace Orvex {
class Holdings;
}
namespace Orvex::Building {
class BuildingProto;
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

}  // namespace Orvex
