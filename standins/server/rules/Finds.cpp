/*
 * Handles what players gather out in the world: revealed objects, treasure maps, park tiles and
 * gardens of their own. A find takes two requests: revealing stores the object's id in the
 * account, and collecting reads it back through PickUp. A treasure map starts as a card, is then
 * tied to a settlement, uncovered piece by piece and redeemed. Parks and gardens both keep a time
 * for each tile to hold to a cooldown, and share the boost in ParkAmount.
 */
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/inventory/TreasureMapActions.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "rpc/gamemaster/ValueList.h"
#include "runtime/math/H3.h"
#include "services/inventory/Boosts.h"
#include "standins/server/Actions.h"
#include "standins/server/Neighbourhood.h"
#include "standins/server/Settlement.h"
#include "world/parkplay/ParkPlayRegion.h"

namespace Orvex::StandIns {
namespace {

using namespace Inventory;

// What the player has uncovered last, if it is of that kind: it is theirs, and out of their sight from now
// on.
const Rpc::Entity* PickUp(Player& player, Rpc::Entity::ObjectTypeCase kind) {
    // Returns null, with nothing changed, when the revealed id leads nowhere, to another kind of
    // object or to one this player has taken. Collecting the same find twice therefore fails the
    // second time.
    const std::string& id = player.Account.revealed();
    const MapObject* found = player.World.Place(id);
    if (!found || found->object().object_type_case() != kind ||
        std::ranges::count(found->taken_by(), player.Id))
        return nullptr;
    // Taking is noted for each player, so others can still collect the same object. The pointer
    // found before this edit is used after it, which relies on the object staying where it is in
    // memory.
    player.World.EditPlace(id)->add_taken_by(player.Id);
    return &found->object();
}

// More while the boost is running.
int ParkAmount(const Player& player, int amount) {
    // Without a boost, or with one that has run out, the amount comes back unchanged.
    const auto& rules = player.World.Settings<Gmt::ModifierPropertiesProto>();
    const auto* boost = player.Find<PlayerBoostProto>(int(Modifier::PARK_HARVEST));
    const bool boosted =
        boost && IsRunning(boost->start_time(), ListValue(rules.park_harvest_lifetime_seconds()),
                           player.World.Seconds());
    return boosted ? BoostedParkAmount(amount, rules) : amount;
}

}  // namespace

// Collecting handlers call PickUp before they give anything, since it both checks the find and
// marks it as taken.
Actions FindRules() {
    static constexpr ActionRow kRows[] = {
        // Comes just before the find itself is collected, which often names none.
        On<Method::REVEAL_MAP_OBJECT>([](Player& player, const auto& request, auto& reply) {
            const MapObject* found = player.World.Place(request.id());
            // Settlements and other static objects can't be revealed, so they never become the
            // find that PickUp looks for.
            if (!found || found->object().has_static_object()) return reply.FORBIDDEN;
            // There is room for one id only: revealing another object before collecting the first
            // replaces it.
            player.Edit(&Account::mutable_revealed) = request.id();
            player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().reveal_mapobject_xp());
            player.Did<Quest::RevealMapObjectObjective>();
            return reply.SUCCESS;
        }),

        On<Method::COLLECT_RESOURCE_SHRUB>([](Player& player, const auto&, auto& reply) {
            const auto* shrub = PickUp(player, Rpc::Entity::kResourceObject);
            if (!shrub) return reply.FORBIDDEN;
            player.GiveLoot(shrub->resource_object().loot_pack_id());
            return reply.SUCCESS;
        }),

        On<Method::COLLECT_CARD>([](Player& player, const auto&, auto& reply) {
            const auto* card = PickUp(player, Rpc::Entity::kCardObject);
            if (!card) return reply.CARD_NOT_FOUND;
            player.GiveCard(card->card_object().card_id());
            return reply.SUCCESS;
        }),

        // A keen eye finds a second one.
        On<Method::COLLECT_RESEARCH_SCROLL>([](Player& player, const auto&, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::ModifierPropertiesProto>();
            const auto* scroll = PickUp(player, Rpc::Entity::kScrollObject);
            const auto* boost = player.Find<PlayerBoostProto>(int(Modifier::PLAYER_SCROLLS));
            if (!scroll) return reply.INVALID_SCROLL;
            player.GiveLoot(scroll->scroll_object().loot_pack_id());
            // The scroll's pack is given a second time while the boost runs. How long it runs
            // depends on its rarity, which picks the entry from the list of lifetimes.
            if (boost && IsRunning(boost->start_time(),
                                   ListValue(rules.player_scroll_lifetime_seconds(), boost->rarity()),
                                   player.World.Seconds()))
                player.GiveLoot(scroll->scroll_object().loot_pack_id());
            player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().collect_scroll_xp());
            player.Did<Quest::CollectResearchScrollObjective>();
            return reply.SUCCESS;
        }),

        // Maps have no limit among the cards, but a number of their own.
        On<Method::COLLECT_TREASURE_MAP>([](Player& player, const auto&, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::TreasurePropertiesProto>();
            // Maps already begun count too, since their card stays until the treasure is redeemed.
            const auto maps = std::ranges::count(player.All<CardItemProto>(), Known::Cards.TreasureMap,
                                                 [](const CardItemProto* card) { return card->id(); });
            // Comes before PickUp, so that a player with too many maps doesn't use up the find and
            // can return for it. With a limit of 3, holding 2 is fine and holding 3 is not.
            if (maps >= rules.max_treasure_maps()) return reply.INVENTORY_FULL;
            if (!PickUp(player, Rpc::Entity::kTreasureMap)) return reply.NO_POI_FOUND;
            player.GiveCard(Known::Cards.TreasureMap);
            player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().collect_map_xp());
            return reply.SUCCESS;
        }),

        // The treasure lies at some settlement nearby that no other map leads to.
        On<Method::INIT_TREASURE_MAP>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::TreasurePropertiesProto>();
            const auto* card = player.Find<CardItemProto>(request.card_uid());
            // A card with a map id has been begun already and can't be given a second goal.
            if (!card || card->id() != Known::Cards.TreasureMap || card->has_treasure_map_id())
                return reply.NO_CARD;
            // Has to run before the search, which sees only the objects that are in the world by
            // then.
            Populate(player.World, player.View);
            std::vector<const MapObject*> places;
            // Treasure maps are kept under the id of the place they lead to. One lookup thus tells
            // whether a place is taken, and two maps to the same place would share a record.
            for (const auto& [id, entry] : player.World.State().map_objects())
                if (entry.object().static_object().has_settlement_info() &&
                    !player.Find<TreasureMapProto>(id) &&
                    DistanceM(player.View, entry.place()) < rules.treasure_radius())
                    places.push_back(&entry);
            if (places.empty()) return reply.FORBIDDEN;
            // The order of a protobuf map isn't fixed. Sorting by id makes the same draw lead to
            // the same place whenever the candidates are the same.
            std::ranges::sort(places, {}, [](const MapObject* place) { return place->object().id(); });
            const MapObject& goal = *places[player.World.Draw(int(places.size()))];

            *reply.mutable_treasure_map() = LeadTo(player, request.card_uid(), goal);
            return reply.SUCCESS;
        }),

        On<Method::REVEAL_TREASURE_MAP>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::TreasurePropertiesProto>();
            const auto* card = player.Find<CardItemProto>(request.card_uid());
            // The map hangs on the card's map id. A card that was never begun finds no map here
            // and gets its own answer below.
            const auto* held = card ? player.Find<TreasureMapProto>(card->treasure_map_id()) : nullptr;
            if (!card) return reply.NO_MAP;
            if (!held) return reply.TREASURE_NOT_INITIALIZED;
            const int piece = request.piece_index();
            // Pieces run from 0 to one less than the number of pieces. A piece without an entry
            // counts as covered, and one that is open can't be paid for again.
            if (piece < 0 || piece >= rules.treasure_map_pieces() || ValueOr(held->indices(), piece))
                return reply.NOTHING_TO_REVEAL;
            // The price depends on how many pieces are open, not on which one is chosen: the first
            // costs entry 0 of the list, the third entry 2. Payment comes after the other checks,
            // so a refused piece costs nothing.
            if (!player.Pay(Resource::RESEARCH_POINT,
                            ListValue(rules.reveal_cost(), held->pieces_revealed())))
                return reply.NOT_ENOUGH_RP;
            auto& map = player.Change<TreasureMapProto>(held->poi_id());
            (*map.mutable_indices())[piece] = true;
            // Must rise with every newly opened piece, as both the next price and the check on
            // redeeming go by this count.
            map.set_pieces_revealed(map.pieces_revealed() + 1);
            return reply.SUCCESS;
        }),

        On<Method::REDEEM_TREASURE_MAP>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::TreasurePropertiesProto>();
            const auto map = player.Take<TreasureMapProto>(request.poi_id());
            if (!map) return reply.NO_MAP;
            if (map->pieces_revealed() < rules.treasure_map_pieces()) return reply.NOT_COMPLETE;
            // The last moment is excluded: a map acquired at 1000 with a lifetime of 500 still
            // works at 1499 and has expired at 1500.
            if (map->acquisition_time() + rules.map_expire_seconds() <= player.World.Seconds())
                return reply.MAP_EXPIRED;
            // With the card gone, there is room for another map under the limit.
            player.Remove<CardItemProto>(map->card_uid());
            player.GiveLoot("treasure");
            player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().redeem_map_xp());
            player.Did<Quest::CompleteTreasureMapsObjective>();
            return reply.SUCCESS;
        }),

        // Clients say what they think they have earned; only the tiles count.
        On<Method::GRANT_PARK_REWARDS>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::ParkPropertiesProto>();
            const int64_t now = player.World.Seconds();
            auto& visited = *player.Change<ParkTilesVisitedProto>().mutable_tiles_visited();
            // Forgets the tiles whose cooldown is over, so that whatever remains is still cooling
            // down and the insert below can serve as the check. With a cooldown of 300, a tile
            // visited at 1000 is dropped from 1300 on. Erasing returns the next position, which is
            // why the loop header doesn't advance.
            for (auto tile = visited.begin(); tile != visited.end();)
                tile = tile->second + rules.tile_cooldown() <= now ? visited.erase(tile) : std::next(tile);
            int tiles = 0;
            for (int i = 0; i < request.tile_ids_size(); ++i) {
                // Tiles and regions belong together by position. A tile without a region at its
                // index is treated like one with an unknown region.
                const MapObject* park =
                    i < request.region_ids_size() ? player.World.Place(request.region_ids(i)) : nullptr;
                if (!park || !park->object().has_park_region()) return reply.REGION_NOT_FOUND;
                const Rpc::ParkRegionEntity& region = park->object().park_region();
                const int64_t tile = request.tile_ids(i);
                // A tile lies in the region if its parent, at the resolution of one of the
                // region's hexes, is that very hex. The resolution is read from each hex, so a
                // region may mix sizes. Validity is tested first because h3ToParent expects a
                // valid index.
                const bool inside =
                    h3IsValid(H3Index(tile)) && std::ranges::any_of(region.hex_ids(), [&](int64_t hex) {
                        return h3ToParent(H3Index(tile), h3GetResolution(H3Index(hex))) == H3Index(hex);
                    });
                if (!inside) return reply.TILES_NOT_FOUND;
                // Fails for tiles still cooling down and for a tile named twice in one request;
                // both are passed over without an error.
                if (!visited.insert({tile, now}).second) continue;
                player.Give(ResourceOnTile(region, H3Index(tile)),
                            ParkAmount(player, rules.resource_amount_per_tile()));
                ++tiles;
            }
            // Reached with no tiles when the list is empty or all of them are still cooling down.
            if (!tiles) return reply.TILES_NOT_FOUND;
            player.GiveExperience(tiles * rules.xp_per_tile());
            // Goals that name no kind of park count tiles from parks and gardens alike.
            player.Did<Quest::CollectParkPlayTilesObjective>(tiles, [](const auto& goal) {
                return !goal.park_play_type() || goal.park_play_type() == Quest::COMMUNITY_PARK_PLAY;
            });
            return reply.SUCCESS;
        }),

        // Clients expect one garden at a time.
        On<Method::PLACE_PERSONAL_PARK_PLAY_TILES>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::ParkPropertiesProto>();
            if (request.locations_size() != 1 || request.card_uids_size() != 1) return reply.FORBIDDEN;
            const auto card = player.PlayCard(request.card_uids(0));
            if (!card || card->id() != rules.personal_tile_card_id()) return reply.INVALID_CARD;
            auto& tiles = *player.Change<PersonalParkPlayTileContainerProto>().mutable_tiles();
            const std::string id = "garden-" + player.World.NewId();
            // The id is both the key and a field of the tile; the harvest below looks gardens up
            // by the key.
            auto& tile = tiles[id];
            tile.set_id(id);
            // Relies on the resources being numbered without gaps: a draw from 0 to 4 is added to
            // GRAIN.
            tile.set_type(Resource::ResourceType(Resource::GRAIN + player.World.Draw(5)));
            tile.set_lat_degrees(request.locations(0).lat_degrees());
            tile.set_lng_degrees(request.locations(0).lon_degrees());
            tile.set_creation_time(player.World.Seconds());
            // Clients may leave the flag out, and the garden then counts as valid.
            tile.set_is_valid(request.is_valid().empty() || request.is_valid(0));
            *reply.add_tile_entities() = EntityOf(tile);
            player.Did<Quest::PlacePPPTilesObjective>();
            return reply.SUCCESS;
        }),

        On<Method::GRANT_PERSONAL_PARK_PLAY_REWARDS>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::ParkPropertiesProto>();
            auto& gardens = *player.Change<PersonalParkPlayTileContainerProto>().mutable_tiles();
            int harvested = 0;
            for (const std::string& id : request.tile_ids()) {
                const auto tile = gardens.find(id);
                if (tile == gardens.end()) return reply.TILES_NOT_FOUND;
                const int64_t last = int64_t(tile->second.last_redeem_time());
                // With a cooldown of 600, a garden harvested at 1000 is passed over at 1599 and
                // ready at 1600. A new garden has a last time of 0, so it needn't wait after being
                // placed.
                if (last + rules.personal_tile_cooldown() > player.World.Seconds()) continue;
                // Set inside the loop, so that an id repeated in the same request meets the
                // cooldown.
                tile->second.set_last_redeem_time(player.World.Seconds());
                player.Give(tile->second.type(),
                            ParkAmount(player, rules.personal_resource_amount_per_tile()));
                ++harvested;
            }
            if (!harvested) return reply.TILES_NOT_FOUND;
            player.GiveExperience(harvested * rules.personal_xp_per_tile());
            player.Did<Quest::CollectParkPlayTilesObjective>(harvested, [](const auto& goal) {
                return !goal.park_play_type() || goal.park_play_type() == Quest::PERSONAL_PARK_PLAY;
            });
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
