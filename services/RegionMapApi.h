#pragma once

#include <map>
#include <set>

#include "engine/core/Task.h"
#include "protocol/Forward.h"
#include "rpc/BasePlatformApi.h"
#include "rpc/calls/Game.h"
#include "runtime/math/LatLng.h"

namespace Corvane::Platform::Mimeo {
class DeviceManager;
}

namespace Orvex {

class PlayerApi;
class PlayerInventoryUpdate;

// What the strategy map has shown so far, by id and as last told.
struct StrategyMapCache {
    std::map<std::string, std::shared_ptr<const Rpc::StrategySettlement>> Settlements;
    std::map<std::string, std::shared_ptr<const Rpc::StrategyResourceCenterProto>> ResourceCenters;
    std::set<int64_t> SearchedCells;
};

// The regions in which settlements compete, and the strategy map. What is known is not asked for again. Made
// with the map, when it's known where the player is.
class RegionMapApi : public BasePlatformApi {
public:
    using Region = std::shared_ptr<const Rpc::RegionMapObjectProto>;

    void OnCreate() override;

    // All that are known, in the order in which they came.
    const std::vector<Region>& RegionMapProtos() const { return _regions; }
    // Where the player is, or where a place is; far from all of them the first, and null before there is one.
    Region Nearest() const;
    Region GetNearestToLatLng(const LatLng& latLng) const;
    // Asks for it first, should none be known.
    Task<Region> FindNearest();
    // Null when there is none.
    Task<Region> GetRegionById(std::string regionId);
    ResponseTo<Method::GET_NEARBY_CHATS> GetNearbyRegions(const LatLng& latLng, int32_t radiusMeters);
    // Metres from the player to where a region or a chat has its place.
    template <class Place>
    float ChatPoiDistanceFromPlayer(const Place& place) const {
        return DistanceFromPlayer({place.chat_poi_lat(), place.chat_poi_lng()});
    }

    const StrategyMapCache& CachedStrategyMap() const { return _strategyMap; }
    // Adds to it what lies in cells that have not been searched.
    ResponseTo<Method::GET_STRATEGY_MAP_OBJECTS> GetStrategyMapObjects(const Coordinates::Point& location,
                                                                       int32_t searchRadius);

private:
    Region Find(std::string_view regionId) const;
    void AddRegion(const Rpc::RegionMapObjectProto& region);
    float DistanceFromPlayer(const LatLng& latLng) const;

    Inject<Corvane::Platform::Mimeo::DeviceManager> _deviceManager;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    std::vector<Region> _regions;
    StrategyMapCache _strategyMap;
};

}  // namespace Orvex
