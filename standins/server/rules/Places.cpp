/*
 * Answers requests about places on the map: finding them, walking, uncovering and harvesting them,
 * and sending a totem where the player is not. The world's map objects are the common state. The
 * searches for the nearest settlement and for chats call Populate first, because they scan only
 * what the map already holds. The player's totem record ties the totem handlers together: it holds
 * the id under which the totem stands on the map and the times of paid visits, which decide
 * whether the next visit is free.
 */
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/player/Totem.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "protocol/world/StrategyMap.pb.h"
#include "rpc/gamemaster/ValueList.h"
#include "runtime/math/Geo.h"
#include "runtime/math/H3.h"
#include "services/inventory/Boosts.h"
#include "standins/server/Actions.h"
#include "standins/server/Neighbourhood.h"
#include "standins/server/Settlement.h"

namespace Orvex::StandIns {
namespace {

using namespace Inventory;
using namespace Rpc;

// From afar a place costs tokens, but not again for a while.
bool PayForTotem(Player& player, const std::string& placeId, bool isSettlement, int tokens) {
    // True means the visit may go on, whether it was paid for or still free. The time is written
    // only on payment, so free visits don't prolong the grace: with 600 seconds paid for at 1000,
    // a visit at 1300 is free and leaves the 1000 as it is.
    const auto& rules = player.World.Settings<Gmt::TotemPropertiesProto>();
    const auto* totem = player.Find<PersonalTotemProto>();
    const int64_t now = player.World.Seconds();
    if (totem && IsInTotemGrace(*totem, placeId, isSettlement, rules.totem_harvest_grace_period(), now))
        return true;
    if (!player.Pay(Resource::TOTEM, tokens)) return false;
    (*player.Change<PersonalTotemProto>().mutable_last_use_timestamp())[placeId] = now;
    return true;
}

// The player's own towns have the same id for everybody.
std::optional<MapObject> FindPlace(const Player& player, const std::string& id) {
    // Since an id shared by everybody can't tell whose town is meant, such a town is looked up in
    // the player's account. The result is a copy: changing it changes nothing on the map.
    const MapObject* place = player.World.Place(id);
    return place ? std::optional(*place) : FindOwnPlace(player.Account, id);
}

double DistanceM(const Coordinates::Point& a, const Coordinates::Point& b) {
    // The qualifier is needed to reach the overload outside this unnamed namespace, which the
    // function's own name hides here.
    return StandIns::DistanceM({.longitudeDeg = a.lon_degrees(), .latitudeDeg = a.lat_degrees()}, b);
}

// At that place or, without one, beside its player.
const TotemMapObjectEntity& PutTotem(Player& player, const std::optional<MapObject>& goal) {
    auto& own = player.Change<PersonalTotemProto>();
    // The id is made from the player's, so a totem called again after its return gets the same id
    // and the same object on the map.
    if (own.totem_id().empty()) own.set_totem_id("totem-" + player.Id);
    Coordinates::Point place = goal ? goal->place() : player.Here();
    // A ten-thousandth of a degree is about 11 metres at the equator and less towards the poles,
    // enough to keep the totem from standing on the player.
    if (!goal) place.set_lon_degrees(place.lon_degrees() + 0.0001);
    MapObject& object = player.World.Put(own.totem_id(), place);
    // RETURN_TOTEM only marks the object as gone, and the same object may be used again here, so
    // the old mark has to be cleared.
    object.clear_gone_at();
    // The totem doesn't travel: its current and its goal location are set to the same point. The
    // reference returned leads into the object on the map, and callers copy it into their reply.
    auto& totem = *object.mutable_object()->mutable_totem_object();
    totem.set_id(own.totem_id());
    // An empty id says that the totem stands with its player and not at a place, which PLACE_TOTEM
    // relies on when it compares targets.
    totem.set_poi_id(goal ? goal->object().id() : "");
    totem.set_start_time(player.World.Seconds());
    *totem.mutable_current_location() = *totem.mutable_goal_location() = place;
    return totem;
}

void Describe(const MapObject& place, NearbySettlementProto& settlement) {
    const StaticMapEntity& object = place.object().static_object();
    settlement.set_settlement_id(place.object().id());
    settlement.set_name(object.title());
    settlement.set_image_url(object.image_url());
    settlement.set_lat_degrees(place.place().lat_degrees());
    settlement.set_lon_degrees(place.place().lon_degrees());
    // Copied only if present, since touching the field would make it look set to the client.
    if (object.has_fabled_harvest()) *settlement.mutable_fabled_harvest() = object.fabled_harvest();
}

}  // namespace

Actions PlaceRules() {
    static constexpr ActionRow kRows[] = {
        On<Method::GET_MAP_OBJECT_BY_ID>([](Player& player, const auto& request, auto& reply) {
            const MapObject* place = player.World.Place(request.poi_id());
            // Totems are map objects as well but have no static part, so their ids are answered as
            // not found.
            if (!place || !place->object().has_static_object()) return reply.NOT_FOUND;
            *reply.mutable_static_map_entity() = place->object().static_object();
            return reply.SUCCESS;
        }),

        On<Method::GET_NEAREST_SETTLEMENT>([](Player& player, const auto&, auto& reply) {
            // Has to run before the loop, which would otherwise miss settlements around the view
            // that aren't on the map yet.
            Populate(player.World, player.View);
            // Keyed by distance, so that walking through it gives the nearest first. The pointers
            // lead into the map objects, which stay untouched until the reply is filled.
            std::map<double, const Entity*> settlements;
            for (const auto& [id, entry] : player.World.State().map_objects())
                if (entry.object().static_object().has_settlement_info())
                    settlements.emplace(StandIns::DistanceM(player.View, entry.place()), &entry.object());
            // Also guards the access to the first entry after the loop, which needs at least one.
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

        // The request names no place: the server knows it from where the player looks. Nobody walks faster
        // than the settings allow; a vehicle's way counts as if walked.
        On<Method::UPDATE_PLAYER_POSITION>([](Player& player, const auto&, auto& reply) {
            if (!player.View.mapAreaRadiusM) return reply.SUCCESS;  // they haven't looked yet
            const auto& rules = player.World.Settings<Gmt::GamePropertiesProto>();
            const auto& roads = player.World.Settings<Gmt::RoadPropertiesProto>();
            const auto& before = player.Stats().last_locations();
            // The most that one report can add: with 10 seconds between updates and 2.5 metres a
            // second, 25 metres.
            const int most = int(rules.location_update_seconds() * rules.top_walk_speed_meters_per_second());
            // The first report has nothing to measure from and counts as 0 metres; it only stores
            // where the player is.
            const int metres = before.empty() ? 0 : std::min(int(DistanceM(before[0], player.Here())), most);
            // Distances are cut to whole metres, and a step below one leaves the stored location
            // alone so that small steps add up. Two of 0.6 metres in the same direction give 0 and
            // then, measured from the same point, 1.
            if (!before.empty() && !metres) return reply.SUCCESS;
            auto& stats = player.Change<PlayerStatsProto>();
            // Only one location is kept, the one the next report is measured from. It moves to
            // where the player is now even if the distance was capped, so the rest of a long way
            // isn't made up later.
            stats.clear_last_locations();
            *stats.add_last_locations() = player.Here();
            stats.set_total_distance_walked(stats.total_distance_walked() + metres);
            stats.set_road_progress(stats.road_progress() + metres);
            // A setting of zero paces turns the earning off. At the limit of roads progress still
            // grows, and the next road comes with the first report after there is room again.
            if (roads.road_earn_paces() && stats.road_progress() >= roads.road_earn_paces() &&
                player.Account.balances().road() < int(roads.max_roads())) {
                // Only the price of the road is taken off, and the rest counts for the next: at
                // 1000 paces a road, progress of 1030 leaves 30. One report brings one road at
                // most.
                stats.set_road_progress(stats.road_progress() - roads.road_earn_paces());
                player.Give(Resource::ROAD, 1);
            }
            if (metres) player.Did<Quest::WalkObjective>(metres);
            return reply.SUCCESS;
        }),

        On<Method::UNCOVER_POI>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::TotemPropertiesProto>();
            const std::string& id = request.poi_id();
            const MapObject* place = player.World.Place(id);
            if (!place || !place->object().has_static_object()) return reply.POI_NOT_FOUND;
            // Asked before any payment, so a place already uncovered costs no tokens.
            if (player.Find<HarvestedPoiProto>(id)) return reply.ALREADY_UNCOVERED;
            if (request.is_totem()) {
                if (!player.Pay(Resource::TOTEM, rules.totem_currency_uncover_poi_cost()))
                    return reply.NOT_ENOUGH_RESOURCES;
                // The time is kept only for places uncovered by totem, apart from the times of
                // paid visits that PayForTotem writes.
                auto& times = *player.Change<PersonalTotemProto>().mutable_uncover_timestamp();
                times[id] = player.World.Seconds();
            }
            const bool isSettlement = place->object().static_object().has_settlement_info();
            // This record is what marks the place as uncovered for the check above.
            player.Change<HarvestedPoiProto>(id).set_is_settlement(isSettlement);
            player.Did<Quest::UncoverPoisObjective>();
            // A settlement is noted with its time of discovery besides; each sort of place has its
            // own objective, on top of the one that counts both.
            if (isSettlement) {
                auto& times =
                    *player.Change<SettlementsDiscoveredProto>().mutable_settlements_discovered_times();
                times[id] = player.World.Seconds();
                player.Did<Quest::UncoverSettlementsObjective>();
            } else {
                player.Did<Quest::UncoverResourceCentersObjective>();
            }
            player.GiveLoot(isSettlement ? "uncovered-settlement" : "uncovered-place");
            reply.set_poi_id(id);
            return reply.SUCCESS;
        }),

        // Boosts bring more, and sooner again. Now and then there is a card as well.
        On<Method::HARVEST_RESOURCE_CENTER>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::GamePropertiesProto>();
            const auto& boosts = player.World.Settings<Gmt::ModifierPropertiesProto>();
            const auto& totem = player.World.Settings<Gmt::TotemPropertiesProto>();
            const MapObject* place = player.World.Place(request.poi_id());
            // An object without a static part reads as an empty message, so this check turns it
            // down as well.
            if (!place || !place->object().static_object().has_resource_center_info())
                return reply.NOT_A_RESOURCE_CENTER;
            const StaticMapEntity& centre = place->object().static_object();
            const auto boosted = [&](Modifier::ModifierType type, const std::string& lifetime) {
                return IsBoosted(centre, type, ListValue(lifetime), player.World.Seconds());
            };
            // Kept in a variable because it counts twice: it shortens the cooldown here and raises
            // the amount below.
            const bool plentiful =
                boosted(Modifier::PLENTIFUL_HARVEST, boosts.plentiful_harvest_lifetime_seconds());
            int cooldown = rules.resource_center_cooldown_seconds();
            // Both boosts may be active together, and their reductions add up: 300 seconds less 60
            // and less 45 leave 195.
            if (plentiful) cooldown -= ListValue(boosts.plentiful_harvest_cooldown_reduction_seconds());
            if (boosted(Modifier::PRODUCTIVITY, boosts.productivity_lifetime_seconds()))
                cooldown -= ListValue(boosts.productivity_strength());

            const auto* before = player.Find<HarvestedPoiProto>(request.poi_id());
            // The count matters only if the last harvest was today. With a limit of 3, three
            // harvests yesterday don't stand in the way, three today do. This comes before the
            // tokens are paid.
            if (before && before->last_harvested() >= player.World.Today() &&
                before->num_harvests() >= rules.max_daily_poi_harvests())
                return reply.UNAVAILABLE;
            // The false says that this is no settlement, so that the grace is judged for the right
            // sort of place.
            if (request.is_totem() &&
                !PayForTotem(player, request.poi_id(), false, totem.totem_currency_rc_cost()))
                return reply.NOT_ENOUGH_RESOURCES;
            if (!player.Harvest(request.poi_id(), cooldown, Quest::RESOURCE_CENTER_POI_TYPE))
                return reply.ON_COOLDOWN;
            // The factor may be a fraction and the product is cut to a whole number: 1.5 times 5
            // gives 7.
            const float factor = plentiful ? ListNumber(boosts.plentiful_harvest_strength()) : 1;
            player.Give(centre.resource_center_info().resource(),
                        int(factor * rules.harvest_poi_resource_amount()));
            if (!player.World.Draw(5)) player.GiveLoot("centre-card");
            // Whoever has no box to send finds one.
            const int boxes = int(player.All<TradeBoxProto>().size());
            // The limit is checked first, so it holds for the first box too. Without any box the
            // draw is skipped and one is certain; otherwise it takes a draw of zero.
            if (boxes < player.Stats().limits().tradebox_limit() && (!boxes || !player.World.Draw(3)))
                player.GiveTradeBox(centre.resource_center_info().resource(), place);
            player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().harvest_resource_xp());
            return reply.SUCCESS;
        }),

        // One region around each neighbourhood; all have their scores in common.
        On<Method::GET_NEARBY_CHATS>([](Player& player, const auto& request, auto& reply) {
            // A region id alone is enough to go on; the player's own position then stands in for
            // the missing location.
            if (!request.has_location() && request.region_id().empty()) return reply.LOCATION_NOT_SET;
            const Coordinates::Point middle = request.has_location() ? request.location() : player.Here();
            // Both coordinates at zero are taken to mean that no view was reported. The map is
            // then populated around the middle instead, so that there may be a settlement to find.
            const bool isPlaced = player.View.latitudeDeg || player.View.longitudeDeg;  // it may come later
            Populate(player.World,
                     isPlaced ? player.View : ViewPoint{middle.lon_degrees(), middle.lat_degrees()});
            // Keeps the nearest settlement seen so far. It stays null if the map holds none, and
            // the region is then sent without a chat.
            const MapObject* chat = nullptr;
            for (const auto& [id, entry] : player.World.State().map_objects())
                if (entry.object().static_object().has_settlement_info() &&
                    (!chat || DistanceM(middle, entry.place()) < DistanceM(middle, chat->place())))
                    chat = &entry;
            auto& region = *reply.add_region();
            region.set_region_id(player.Stats().region_id());
            region.set_centroid_lat(float(middle.lat_degrees()));
            region.set_centroid_lng(float(middle.lon_degrees()));
            region.set_scoring_active(true);
            if (chat) {
                region.set_chat_poi_guid(chat->object().id());
                region.set_chat_poi_name(chat->object().static_object().title());
                region.set_chat_poi_address(chat->object().static_object().address());
                region.set_chat_poi_image_url(chat->object().static_object().image_url());
                region.set_chat_poi_lat(float(chat->place().lat_degrees()));
                region.set_chat_poi_lng(float(chat->place().lon_degrees()));
            }
            auto& ring = *region.add_multi_polygon();
            // Six corners, at 0, 60 and so on to 300 degrees around the middle, make a hexagon.
            // The first is not repeated at the end.
            for (int corner = 0; corner < 6; ++corner) {
                const LatLng point = Move({middle.lat_degrees(), middle.lon_degrees()}, 3000, 60 * corner);
                auto& vertex = *ring.add_vertex();
                vertex.set_lat_degrees(point.Latitude);
                vertex.set_lng_degrees(point.Longitude);
            }
            return reply.SUCCESS;
        }),

        // The land is told in whole cells, so that clients need not ask for what they know.
        On<Method::GET_STRATEGY_MAP_OBJECTS>([](Player& player, const auto& request, auto& reply) {
            constexpr int kCellResolution = 7, kCellRadiusM = 1500;
            const auto& rules = player.World.Settings<Gmt::StrategyMapPropertiesProto>();
            if (!request.has_location()) return reply.LOCATION_NOT_SET;
            std::set<int64_t> cells;
            for (const auto& [id, entry] : player.World.State().map_objects()) {
                const StaticMapEntity& place = entry.object().static_object();
                // Leaves out objects without a static type, such as totems.
                if (!place.static_type_case()) continue;
                const H3Index cell =
                    geoToH3({entry.place().lat_degrees(), entry.place().lon_degrees()}, kCellResolution);
                // The distance is measured to the middle of the cell, not to the place, so that
                // all places of one cell are sent or left out together. Otherwise a client could
                // list a cell as known while lacking some of its places.
                Coordinates::Point middle;
                middle.set_lat_degrees(h3ToGeo(cell).Latitude);
                middle.set_lon_degrees(h3ToGeo(cell).Longitude);
                // The cell's radius is added for cells that reach into the area from outside: a
                // search of 5000 metres takes in those with their middle up to 6500 metres away.
                if (DistanceM(request.location(), middle) > request.search_radius_m() + kCellRadiusM ||
                    std::ranges::count(request.ignore_cells(), int64_t(cell)))
                    continue;
                // Several places may lie in one cell, and the set reports it once. Cells in which
                // no place was found are not reported at all.
                cells.insert(int64_t(cell));
                // The choice has two ways only: whatever static place is no settlement goes out as
                // a resource centre.
                if (place.has_settlement_info()) {
                    auto& settlement = *reply.add_settlement();
                    Describe(entry, *settlement.mutable_map_data());
                    settlement.set_town_hall_level(place.settlement_info().town_hall().level());
                    *settlement.mutable_faction_vp_amounts() = place.settlement_info().faction_vp_amounts();
                } else {
                    auto& centre = *reply.add_resource_center();
                    centre.set_id(id);
                    centre.set_name(place.title());
                    *centre.mutable_location() = entry.place();
                    *centre.mutable_resource_data() = place.resource_center_info();
                }
            }
            reply.mutable_fetched_cells()->Add(cells.begin(), cells.end());
            // The status is chosen after the reply is filled, so even a search that is too wide
            // carries its places and cells.
            return request.search_radius_m() > rules.max_zoom_show_settlements_meters()
                       ? reply.SEARCH_AREA_TOO_LARGE
                       : reply.SUCCESS;
        }),

        // An empty id calls it to the player.
        On<Method::PLACE_TOTEM>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::TotemPropertiesProto>();
            const auto goal = FindPlace(player, request.poi_id());
            // No goal is an error only if the request named one.
            if (!goal && !request.poi_id().empty()) return reply.NOT_FOUND;
            const auto* own = player.Find<PersonalTotemProto>();
            const MapObject* before = own ? player.World.Place(own->totem_id()) : nullptr;
            // Answered before any payment, so sending the totem to where it already stands costs
            // nothing. Calling it to the player has no goal and never ends here: it is paid for
            // each time.
            if (before && goal && before->object().totem_object().poi_id() == request.poi_id()) {
                *reply.mutable_totem() = before->object().totem_object();
                return reply.ALREADY_TARGETED;
            }
            if (!player.Pay(Resource::TOTEM, rules.totem_currency_move_cost()))
                return reply.NOT_ENOUGH_TOKENS;
            *reply.mutable_totem() = PutTotem(player, goal);
            return reply.SUCCESS;
        }),
        On<Method::GET_TOTEM>([](Player& player, const auto& request, auto& reply) {
            // Whoever began with one finds it beside them.
            const MapObject* totem = player.World.Place(request.totem_id());
            // A player can have a totem's id on record without the object being on the map. It is
            // then put beside them without payment, but only for their own totem and once the view
            // tells where they are.
            const auto* own = player.Find<PersonalTotemProto>();
            if (!totem && own && own->totem_id() == request.totem_id() && IsSomewhere(player.View)) {
                *reply.mutable_totem() = PutTotem(player, std::nullopt);
                return reply.SUCCESS;
            }
            // Catches ids that belong to some other kind of map object too.
            if (!totem || !totem->object().has_totem_object()) return reply.NOT_FOUND;
            *reply.mutable_totem() = totem->object().totem_object();
            return reply.SUCCESS;
        }),
        On<Method::RETURN_TOTEM>([](Player& player, const auto&, auto& reply) {
            const auto* own = player.Find<PersonalTotemProto>();
            // The object is fetched for editing, and having no totem on record is answered like
            // having none on the map.
            MapObject* totem = own ? player.World.EditPlace(own->totem_id()) : nullptr;
            if (!totem) return reply.NOT_FOUND;
            totem->set_gone_at(player.World.Seconds());
            // Only the id is cleared. The times of use stay in the record, so places paid for
            // remain free for the rest of their grace.
            player.Change<PersonalTotemProto>().clear_totem_id();
            return reply.SUCCESS;
        }),
        On<Method::ACCESS_SETTLEMENT>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::TotemPropertiesProto>();
            // Looks among the player's own towns as well, which is why all three kinds of
            // settlement are accepted below.
            const auto place = FindPlace(player, request.poi_id());
            const auto* totem = player.Find<PersonalTotemProto>();
            if (!place) return reply.NOT_FOUND;
            const Entity& town = place->object();
            if (!town.static_object().has_settlement_info() && !town.has_solo_settlement() &&
                !town.has_personal_settlement())
                return reply.NOT_A_SETTLEMENT;
            // Access from afar needs a totem that stands on the map, not just a record of one.
            if (!totem || !player.World.Place(totem->totem_id())) return reply.NO_TOTEM;
            // PayForTotem would also let a visit within the grace pass, but as a success. Asking
            // here first gives the client its own status and keeps the visit from counting again
            // for the objective below.
            if (IsInTotemGrace(*totem, request.poi_id(), true, rules.totem_harvest_grace_period(),
                               player.World.Seconds()))
                return reply.ALREADY_HAS_ACCESS;
            if (!PayForTotem(player, request.poi_id(), true, rules.totem_currency_settlement_cost()))
                return reply.NOT_ENOUGH_RESOURCES;
            // Counts for goals that ask for a visit by totem or don't name a type, but not for
            // those that want the player there in person.
            player.Did<Quest::VisitedSettlementsObjective>(
                1, [](const auto& goal) { return !goal.type() || goal.type() == goal.TOTEM; });
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
