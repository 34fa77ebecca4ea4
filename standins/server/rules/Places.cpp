#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "standins/server/Actions.h"
#include "standins/server/Neighbourhood.h"

namespace Orvex::StandIns {

using namespace Rpc;

Actions PlaceRules() {
    static constexpr ActionRow kRows[] = {
        On<Method::GET_MAP_OBJECT_BY_ID>([](Player& player, const auto& request, auto& reply) {
            const MapObject* place = player.World.Place(request.poi_id());
            if (!place || !place->object().has_static_object()) return reply.NOT_FOUND;
            *reply.mutable_static_map_entity() = place->object().static_object();
            return reply.SUCCESS;
        }),

        On<Method::GET_NEAREST_SETTLEMENT>([](Player& player, const auto&, auto& reply) {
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
        }),

        // The server knows the position from where the player looks, and trusts everybody's pace.
        On<Method::UPDATE_PLAYER_POSITION>([](Player&, const auto&, auto& reply) { return reply.SUCCESS; }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
