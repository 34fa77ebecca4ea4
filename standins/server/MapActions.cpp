#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/server/World.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/Method.h"
#include "standins/server/Actions.h"
#include "standins/server/Neighbourhood.h"

namespace Orvex::StandIns {
namespace {

using namespace Rpc;

GetMapObjectByIdResponseProto::Result GetMapObject(Player& player,
                                                   const GetMapObjectByIdRequestProto& request,
                                                   GetMapObjectByIdResponseProto& reply) {
    const auto& objects = player.World.State().map_objects();
    const auto found = objects.find(request.poi_id());
    if (found == objects.end() || !found->second.object().has_static_object()) return reply.NOT_FOUND;
    *reply.mutable_static_map_entity() = found->second.object().static_object();
    return reply.SUCCESS;
}

GetNearestSettlementResponseProto::Result GetNearestSettlement(Player& player,
                                                               const GetNearestSettlementRequestProto&,
                                                               GetNearestSettlementResponseProto& reply) {
    std::map<double, const Entity*> settlements;
    for (const auto& [id, entry] : player.World.State().map_objects())
        if (entry.object().static_object().has_settlement_info())
            settlements.emplace(DistanceM(player.View, entry.place()), &entry.object());
    if (settlements.empty()) return reply.NONE_FOUND;
    for (const auto& [distance, object] : settlements) {
        const StaticMapEntity& place = object->static_object();
        auto& settlement = *reply.add_sorted_nearest_settlements();
        settlement.set_id(object->id());
        settlement.set_lat_degrees(place.point().lat_degrees());
        settlement.set_lon_degrees(place.point().lon_degrees());
        settlement.set_title(place.title());
        settlement.set_description(place.description());
        settlement.set_address(place.address());
        settlement.set_static_map_object_type(SETTLEMENT_POI);
        if (!place.image_url().empty()) settlement.add_image_url(place.image_url());
    }
    *reply.mutable_nearest_settlement() = reply.sorted_nearest_settlements(0);
    return reply.SUCCESS;
}

// The server knows the position from where the player looks, and trusts everybody's pace.
UpdatePlayerLocationResponseProto::Result UpdatePosition(Player&, const UpdatePlayerLocationRequestProto&,
                                                         UpdatePlayerLocationResponseProto& reply) {
    return reply.SUCCESS;
}

}  // namespace

Actions MapActions() {
    static constexpr ActionRow kRows[] = {
        {Method::GET_MAP_OBJECT_BY_ID, Answer<GetMapObject>},
        {Method::GET_NEAREST_SETTLEMENT, Answer<GetNearestSettlement>},
        {Method::UPDATE_PLAYER_POSITION, Answer<UpdatePosition>},
    };
    return kRows;
}

}  // namespace Orvex::StandIns
