/*
 * Lets a player's faction build a road between two neighbouring settlements, and counts the roads
 * that still stand. Building looks at the pair from both sides, takes the price, then writes one
 * id and one decay time into the entry that either town keeps for the faction, and at last puts a
 * line on the map. Counting reads those town entries rather than the map lines and passes over
 * whatever has decayed.
 */
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "services/inventory/Currency.h"
#include "services/settlements/SettlementRules.h"
#include "standins/server/Actions.h"

namespace Orvex::StandIns {

using Resource::CurrencyProto;

// Everybody sees it there until it decays.
static void ShowOnMap(GameWorld& world, const Rpc::RoadMapObjectProto& road) {
    // Sorting the ids gives both directions one name: for faction 1, a road from b to a and one
    // from a to b are both road-1-a-b. The two places must exist, which BUILD_ROAD has checked
    // before it gets here.
    const auto& [from, to] = std::minmax(road.poi_id1(), road.poi_id2());
    const Coordinates::Point a = world.Place(from)->place(), b = world.Place(to)->place();
    MapObject& object = world.Put("road-" + std::to_string(road.faction_color()) + "-" + from + "-" + to, a);
    object.set_gone_at(int64_t(road.decay_time()));
    auto& entity = *object.mutable_object()->mutable_road_object();
    // The points below are appended, so an object that already had a line would otherwise end up
    // with four of them.
    entity.Clear();
    *entity.mutable_line()->add_points() = a;
    *entity.mutable_line()->add_points() = b;
    entity.set_faction_color(road.faction_color());
    entity.set_poi_id1(from);
    entity.set_poi_id2(to);
    // Seconds left at the time of building, while gone_at holds the moment itself.
    entity.set_time_until_decay(int64_t(road.decay_time()) - world.Seconds());
}

Actions RoadRules() {
    static constexpr ActionRow kRows[] = {
        // A road leads both ways and lasts for a while. Each card of road wants one of lumber and one of
        // brick.
        InSeason<Method::BUILD_ROAD>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::RoadPropertiesProto>();
            const auto faction = player.Account.player().faction();
            const int64_t now = player.World.Seconds();
            std::vector<Rpc::RoadProto*> ends;
            int64_t paces = 0;
            // The second pass swaps the ids, so each town must exist and name the other as its
            // neighbour. The paces read last, from the second town, set the price.
            for (const auto& [from, to] : {std::pair(request.poi_id1(), request.poi_id2()),
                                           std::pair(request.poi_id2(), request.poi_id1())}) {
                MapObject* place = player.World.EditPlace(from);
                if (!place || !place->object().static_object().has_settlement_info())
                    return reply.INVALID_SETTLEMENTS;
                auto& town = *place->mutable_object()->mutable_static_object()->mutable_settlement_info();
                auto* neighbour = EntryOf(*town.mutable_nearby_settlements(), to);
                if (!neighbour) return reply.INVALID_SETTLEMENTS;
                paces = neighbour->value().paces();
                ends.push_back(&(*neighbour->mutable_value()->mutable_road_per_faction())[faction]);
            }
            const int cards = int(RoadCost(paces, rules.road_cost_paces(), rules.max_roads()));
            CurrencyProto price;
            price.set_road(cards);
            price.set_lumber(cards * kPiecesPerCard);
            price.set_brick(cards * kPiecesPerCard);
            // Paying comes after both towns have passed and before the road is written to them or
            // to the map.
            if (!player.Pay(price)) return reply.NOT_ENOUGH_RESOURCES;
            auto& road = *reply.mutable_road();
            road.set_road_id(player.World.NewId());
            road.set_faction_color(faction);
            road.set_poi_id1(request.poi_id1());
            road.set_poi_id2(request.poi_id2());
            road.set_is_complete(true);
            road.set_decay_time(now + rules.road_duration());
            // One id at both ends is what lets GET_ROAD_COUNTS see a single road.
            for (Rpc::RoadProto* end : ends) {
                end->set_id(road.road_id());
                end->set_decay_time(road.decay_time());
            }
            ShowOnMap(player.World, road);
            player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().build_road_xp());
            player.Did<Quest::BuildRoadsObjective>();
            return reply.SUCCESS;
        }),
        On<Method::GET_ROAD_COUNTS>([](Player& player, const auto& request, auto& reply) {
            const int64_t now = player.World.Seconds();
            // Ids in a set, because a road turns up at both of its towns: one red road met twice
            // still counts as 1.
            std::map<int, std::set<std::string>> roads;
            for (const auto& [id, place] : player.World.State().map_objects())
                if (request.poi_id().empty() || request.poi_id() == id)
                    for (const auto& other :
                         place.object().static_object().settlement_info().nearby_settlements())
                        for (const auto& [faction, road] : other.value().road_per_faction())
                            if (int64_t(road.decay_time()) > now) roads[faction].insert(road.id());
            auto& counts = *reply.mutable_road_counts();
            // A faction without roads gets an empty set here, so all three are in the reply, if
            // need be with 0.
            for (const auto faction : {Faction::RED, Faction::BLUE, Faction::YELLOW})
                (*counts.mutable_road_counts())[FactionColor_Name(faction)] = int64_t(roads[faction].size());
            counts.set_season_id(player.World.SeasonAfter().id());
            counts.set_region_id(request.region_id());
            counts.set_updated_time(now);
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
