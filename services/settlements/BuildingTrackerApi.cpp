/*
 * Asks the game server which building sites of a settlement the player follows, and starts or
 * stops following one. A site is named by the settlement's id together with its plot. No list is
 * kept here, so whoever shows one has to ask for it again after a change.
 */
#include "services/settlements/BuildingTrackerApi.h"

#include "protocol/player/PlayerRpc.pb.h"

namespace Orvex {

ResponseTo<Method::GET_PLAYER_TRACKED_BUILDINGS> BuildingTrackerApi::GetTrackedBuildings(
    const std::string& settlementId) {
    return Call<Method::GET_PLAYER_TRACKED_BUILDINGS>(
        [&](auto& request) { request.set_settlement_id(settlementId); });
}

ResponseTo<Method::TRACK_BUILDING_PROGRESS> BuildingTrackerApi::TrackBuilding(
    const std::string& settlementId, const Coordinates::HexVertIndexProto& plotId) {
    return Call<Method::TRACK_BUILDING_PROGRESS>([&](auto& request) {
               request.set_settlement_id(settlementId);
               *request.mutable_plot_id() = plotId;
           })
        .Then(*this, [](BuildingTrackerApi& self, const auto& reply) {
            // A refused request changes nothing for listeners, so the event waits for a successful
            // reply.
            if (reply.Success()) self.Fire(TrackedBuilding{});
        });
}

// Fires no event, unlike TrackBuilding; callers learn the outcome from the response alone.
ResponseTo<Method::UNTRACK_BUILDING_PROGRESS> BuildingTrackerApi::UntrackBuilding(
    const std::string& settlementId, const Coordinates::HexVertIndexProto& plotId) {
    return Call<Method::UNTRACK_BUILDING_PROGRESS>([&](auto& request) {
        request.set_settlement_id(settlementId);
        *request.mutable_plot_id() = plotId;
    });
}

}  // namespace Orvex
