#pragma once

#include "protocol/Forward.h"
#include "rpc/BasePlatformApi.h"
#include "rpc/calls/Game.h"

namespace Orvex {

// The player follows one more.
struct TrackedBuilding {};

// Building sites of community settlements that the player follows.
class BuildingTrackerApi : public BasePlatformApi {
public:
    ResponseTo<Method::GET_PLAYER_TRACKED_BUILDINGS> GetTrackedBuildings(const std::string& settlementId);
    ResponseTo<Method::TRACK_BUILDING_PROGRESS> TrackBuilding(const std::string& settlementId,
                                                              const Coordinates::HexVertIndexProto& plotId);
    ResponseTo<Method::UNTRACK_BUILDING_PROGRESS> UntrackBuilding(
        const std::string& settlementId, const Coordinates::HexVertIndexProto& plotId);
};

}  // namespace Orvex
