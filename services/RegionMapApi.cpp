/*
 * Gathers map regions and strategy map objects from the server and answers questions about them
 * from memory. Replies with regions end in AddRegion, which keeps one entry for each id, and the
 * lookups by place or id search those entries. The strategy map grows with each successful reply,
 * and the cells already searched are sent along with the next request.
 */
#include "services/RegionMapApi.h"

#include "platform/plugin/DeviceManager.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "protocol/world/StrategyMap.pb.h"
#include "runtime/math/Geo.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

// The result is dropped; what counts is that the regions found are kept for later lookups.
void RegionMapApi::OnCreate() { FindNearest(); }

// --- Regions

RegionMapApi::Region RegionMapApi::Nearest() const {
    const auto here = _deviceManager->CurrentLocation();
    return GetNearestToLatLng({here.LatitudeDeg, here.LongitudeDeg});
}

Task<RegionMapApi::Region> RegionMapApi::FindNearest() {
    const auto here = _deviceManager->CurrentLocation();
    // Any known region makes Nearest return something, so the server is asked only while there are
    // none. The handler in GetNearbyRegions fills the list, which is why the search is simply
    // repeated afterwards; it gives null if nothing came.
    if (!Nearest()) co_await GetNearbyRegions({here.LatitudeDeg, here.LongitudeDeg}, 2000);
    co_return Nearest();
}

RegionMapApi::Region RegionMapApi::GetNearestToLatLng(const LatLng& latLng) const {
    Coordinates::Point point;
    point.set_lat_degrees(latLng.Latitude);
    point.set_lon_degrees(latLng.Longitude);
    // A region may consist of several polygons, and one that holds the point is enough. Where
    // regions overlap, the one added first wins.
    for (const Region& region : _regions)
        for (const auto& loop : region->multi_polygon())
            if (IsPointInPolygon(loop.vertex(), point)) return region;
    // No distance is measured: outside every known region the first one added is returned, and
    // null only if none is known.
    return _regions.empty() ? nullptr : _regions[0];
}

RegionMapApi::Region RegionMapApi::Find(std::string_view regionId) const {
    // Compares through views to avoid copying each id; the regions in the list keep the strings
    // alive meanwhile.
    const auto found = std::ranges::find(
        _regions, regionId, [](const Region& region) -> std::string_view { return region->region_id(); });
    return found == _regions.end() ? nullptr : *found;
}

// The id is taken by value because the coroutine needs it again after waiting, when the caller's
// string may be gone.
Task<RegionMapApi::Region> RegionMapApi::GetRegionById(std::string regionId) {
    if (const Region known = Find(regionId)) co_return known;
    const auto reply =
        co_await Call<Method::GET_NEARBY_CHATS>([&](auto& request) { request.set_region_id(regionId); });
    // Keeps every region of the reply, then looks for the one asked for. The result is null if the
    // call failed or the reply didn't contain it.
    if (reply.Success())
        for (const auto& region : reply->region()) AddRegion(region);
    co_return Find(regionId);
}

ResponseTo<Method::GET_NEARBY_CHATS> RegionMapApi::GetNearbyRegions(const LatLng& latLng,
                                                                    int32_t radiusMeters) {
    return Call<Method::GET_NEARBY_CHATS>([&](auto& request) {
               request.mutable_location()->set_lat_degrees(latLng.Latitude);
               request.mutable_location()->set_lon_degrees(latLng.Longitude);
               request.set_search_radius_m(radiusMeters);
           })
        .Then(*this, [](RegionMapApi& self, const auto& reply) {
            if (reply.Success())
                for (const auto& region : reply->region()) self.AddRegion(region);
        });
}

void RegionMapApi::AddRegion(const Rpc::RegionMapObjectProto& region) {
    // A fresh object instead of a change to the old one: whoever still holds the earlier region
    // keeps it unaltered.
    const auto told = std::make_shared<Rpc::RegionMapObjectProto>(region);
    const auto known = std::ranges::find(_regions, region.region_id(),
                                         [](const Region& other) { return other->region_id(); });
    // Replacing in place preserves the order, and with it the first region that GetNearestToLatLng
    // falls back on. Returning here also means that scores are requested only for a region that is
    // new.
    if (known != _regions.end()) return void(*known = told);
    _regions.push_back(told);
    // Its scores are there before a screen asks.
    const std::string& season = _inventory->Held().Get<Inventory::PlayerStatsProto>().season_id();
    // Scores belong to a season, so without its id none are requested.
    if (!season.empty())
        _playerApi->GetFactionScores(LeaderboardRankingType::Local, region.region_id(), season);
}

float RegionMapApi::DistanceFromPlayer(const LatLng& latLng) const {
    const auto here = _deviceManager->CurrentLocation();
    return LatLongToDistance(here.LatitudeDeg, here.LongitudeDeg, latLng.Latitude, latLng.Longitude);
}

// --- The strategy map

ResponseTo<Method::GET_STRATEGY_MAP_OBJECTS> RegionMapApi::GetStrategyMapObjects(
    const Coordinates::Point& location, int32_t searchRadius) {
    // Asks once, without a retry, and allows 30 seconds for the answer.
    return Call<Method::GET_STRATEGY_MAP_OBJECTS>(
               [&](auto& request) {
                   *request.mutable_location() = location;
                   request.set_search_radius_m(searchRadius);
                   // Names the cells that earlier replies covered, so that they can be left out
                   // this time. The reply is therefore added to the map and doesn't replace it.
                   for (int64_t cell : _strategyMap.SearchedCells) request.add_ignore_cells(cell);
               },
               {.RetryDelayMs = RpcManager::NoRetry, .TimeoutMs = 30000})
        .Then(*this, [](RegionMapApi& self, const auto& reply) {
            // After a failure no cell is marked as searched, so the next request covers the same
            // ground again.
            if (!reply.Success()) return;
            auto& map = self._strategyMap;
            // Stored by id: an object told again replaces its older entry, and the others stay.
            for (const auto& settlement : reply->settlement())
                map.Settlements[settlement.map_data().settlement_id()] =
                    std::make_shared<Rpc::StrategySettlement>(settlement);
            for (const auto& center : reply->resource_center())
                map.ResourceCenters[center.id()] = std::make_shared<Rpc::StrategyResourceCenterProto>(center);
            map.SearchedCells.insert(reply->fetched_cells().begin(), reply->fetched_cells().end());
        });
}

}  // namespace Orvex
