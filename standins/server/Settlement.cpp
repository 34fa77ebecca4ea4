/*
 * Lays out the boards of settlements, turns building effects into rewards, and presents a player's
 * own settlements and gardens as map objects. LayOutBoard only adds what is absent, so it can run
 * again whenever a town hall has grown, and it leaves existing tiles and plots as they are. Apply
 * hands an effect's worth to the player and builds a matching record for the client. OwnPlaces
 * derives map objects afresh from the inventory at each call, and FindOwnPlace picks one of them
 * by id.
 */
#include "standins/server/Settlement.h"

#include "engine/text/Culture.h"
#include "rpc/gamemaster/BuildingEffects.h"
#include "services/inventory/Currency.h"
#include "settlement/board/BoardRules.h"

namespace Orvex::StandIns {

using Building::BuildingEffect;
// One can build on a tile's left corners that don't touch the town centre. Those between two sectors belong
// to whoever builds there first.
template <class Town>
static void AddPlots(Town& town, const Rpc::HexTileProto& tile) {
    // Neighbouring tiles share corners, so a corner that already has an entry is skipped. That
    // also keeps whatever has been built there when the board is laid out again.
    for (const HexVertIndex& corner : Corners(tile.index())) {
        if (!BoardRules::IsBuildPlot(corner) || EntryOf(town.plots(), ToText(corner))) continue;
        auto& entry = *town.add_plots();
        entry.set_key(ToText(corner));
        Rpc::BuildPlotProto& plot = *entry.mutable_value();
        *plot.mutable_index() = ToProto(corner);
        // A faction is set only if all tiles around the corner lie in this tile's sector;
        // otherwise the field stays unset. Golden tiles are laid out with UNSET_FACTION, so their
        // plots belong to no faction.
        if (std::ranges::all_of(Touches(corner), [&](const HexFaceIndex& face) {
                return HexGrid::CubeIndexToFaction(face) == tile.faction();
            }))
            plot.set_faction(tile.faction());
    }
}

// Walks the board ring by ring from the centre. Resource, chit and unlock level follow from a
// tile's position in the walk, so the same tile gets the same values whichever call creates it.
template <class Town>
void LayOutBoard(Town& town, const Gmt::SettlementPropertiesProto& rules) {
    constexpr bool kGolden = std::is_same_v<Town, Rpc::PersonalSettlementProto>;
    constexpr std::array kResources{Resource::LUMBER, Resource::BRICK, Resource::GRAIN, Resource::WOOL,
                                    Resource::ORE};
    constexpr std::array kChits{6, 5, 9, 8, 4, 10, 3, 11, 5, 9, 6, 8, 12, 2};
    // Along a ring that begins in the south-east.
    constexpr HexFaceIndex kAround[] = {{0, 1, -1}, {-1, 1, 0}, {-1, 0, 1},
                                        {0, -1, 1}, {1, -1, 0}, {1, 0, -1}};
    town.set_initialized(true);
    // Entry n of the town's list holds the rules' value n + 1, for ring n + 2. With a town hall of
    // level 1 the list grows to two entries, for rings 2 and 3, which are the rings that aren't
    // purchased from the start.
    if constexpr (!kGolden)
        while (town.tile_contribution_at_level_size() < town.town_hall().level() + 1)
            town.add_tile_contribution_at_level(
                ListValue(rules.tile_contribution_at_level(), town.tile_contribution_at_level_size() + 1));
    int beyond = 0;  // the first ring
    // A golden board always ends at ring 2, which makes 1 + 6 + 12 = 19 tiles. Others grow with
    // the town hall: level 1 reaches ring 3 and 37 tiles.
    const int rings = kGolden ? 2 : town.town_hall().level() + 2;
    for (int ring = 0; ring <= rings; ++ring) {
        HexFaceIndex at(ring, -ring, 0);
        // Ring 0 is a single tile, though 6 * 0 would give no step at all.
        for (int i = 0; i < std::max(1, 6 * ring); ++i) {
            if (!EntryOf(town.tiles(), ToText(at))) {
                auto& entry = *town.add_tiles();
                entry.set_key(ToText(at));
                Rpc::HexTileProto& tile = *entry.mutable_value();
                *tile.mutable_index() = ToProto(at);
                tile.set_purchased(ring <= 1);
                tile.set_earn_method(ring == 0   ? Rpc::TOWN_HALL
                                     : ring == 1 ? Rpc::STARTING_RESOURCE
                                                 : Rpc::DICE_ROLL);
                if (ring) {
                    // Each ring starts one resource further on: ring 1 begins with BRICK, GRAIN,
                    // WOOL, and ring 2 with GRAIN.
                    tile.set_resource(kResources[(i + ring) % kResources.size()]);
                    // Each ring starts five chits further on and wraps after the fourteenth: ring
                    // 1 takes 6, 5, 9, 8, 4, 10, while ring 2 begins with 10 and is back at 6 on
                    // its tenth tile.
                    tile.set_chit_value(kChits[(i + 5 * (ring - 1)) % kChits.size()]);
                    tile.set_faction(kGolden ? Faction::UNSET_FACTION : HexGrid::CubeIndexToFaction(at));
                }
                // A golden tile waits for the player's level, each for another one.
                tile.set_level(kGolden && ring > 1 ? ListValue(rules.personal_tile_unlock_levels(), beyond)
                                                   : ring);
                tile.set_required_contributions(
                    kGolden ? 1 : ListValue(rules.tile_contribution_at_level(), std::max(0, ring - 1)));
            }
            // Counted for tiles that already exist too, or a golden tile added later would get the
            // unlock level of another one. It runs from 0 to 11 over ring 2.
            beyond += ring > 1;
            // Each of the six sides takes as many steps as the ring's number. In ring 1 the first
            // step leads from (1, -1, 0) to (1, 0, -1), and the sixth is back at the start. Ring 0
            // has to be left out, as it would divide by zero.
            if (ring) at = at + kAround[i / ring];
        }
    }
    // Looks at old tiles as well as new ones, so a tile that has been purchased since the last
    // call gets its plots now. The centre has none of its own.
    for (const auto& entry : town.tiles())
        if (entry.value().purchased() && entry.value().earn_method() != Rpc::TOWN_HALL)
            AddPlots(town, entry.value());
}
template void LayOutBoard(Rpc::SettlementProto&, const Gmt::SettlementPropertiesProto&);
template void LayOutBoard(Rpc::PersonalSettlementProto&, const Gmt::SettlementPropertiesProto&);

// Both messages name the resources alike.
static const google::protobuf::FieldDescriptor* RateField(const Message& rates, Resource::ResourceType type) {
    // Found by the lower-case name of the resource, so LUMBER is read from the field "lumber". A
    // type without such a field gives null, which RateOf turns into 0 and SetRate ignores.
    return rates.GetDescriptor()->FindFieldByName(ToLower(ResourceType_Name(type)));
}
int RateOf(const Message& rates, Resource::ResourceType type) {
    const auto* field = RateField(rates, type);
    return field ? rates.GetReflection()->GetInt32(rates, field) : 0;
}
void SetRate(Message& rates, Resource::ResourceType type, int rate) {
    if (const auto* field = RateField(rates, type)) rates.GetReflection()->SetInt32(&rates, field, rate);
}

// Whatever is given to the player must also go into the record, or the client would show something
// else than the player got. The level only decides the amount; loot packages are given as their
// rules define them.
Inventory::BuildingRewardsProto Apply(Player& player, const BuildingEffect& effect, int level) {
    Inventory::BuildingRewardsProto told;
    const int amount = EffectAmount(effect, level);
    const auto give = [&](int type, int pieces) {
        player.Give(Resource::ResourceType(type), pieces);
        AddAmount(*told.mutable_loot_package()->mutable_currencies(), Resource::ResourceType(type), pieces);
    };
    const auto giveLoot = [&](const std::string& id) {
        // An id without a rule gives nothing and leaves the record as it is.
        const auto* loot = player.World.Rule<Loot::LootPackageProto>(id);
        if (!loot) return;
        player.Give(*loot);
        *told.mutable_loot_package() = *loot;
    };
    switch (effect.effect_case()) {
        case BuildingEffect::kGrantVpEffect:
            player.GiveVictoryPoints(amount);
            told.mutable_loot_package()->set_vp(amount);
            break;
        case BuildingEffect::kGrantXpEffect:
        case BuildingEffect::kTimedGrantXpEffect:
            player.GiveExperience(amount);
            told.mutable_loot_package()->set_xp(amount);
            break;
        case BuildingEffect::kGrantResourceEffect:
            give(effect.grant_resource_effect().resource_type(), amount);
            break;
        case BuildingEffect::kTimedGrantResourceEffect:
            give(effect.timed_grant_resource_effect().resource_type(), amount);
            break;
        case BuildingEffect::kChargedGrantResourceEffect:
            give(effect.charged_grant_resource_effect().resource_type(), amount);
            break;
        case BuildingEffect::kGrantRandomResourceEffect: {
            const auto& types = effect.grant_random_resource_effect().resource_types();
            // The test for an empty list comes first because there would be nothing to draw from.
            if (!types.empty()) give(types[player.World.Draw(types.size())], amount);
            break;
        }
        case BuildingEffect::kTimedResourceCardEffect:
            // Each card is drawn separately, so one effect can give several resources. The amount
            // is in pieces, and a remainder smaller than a card still gives a whole card. Both
            // this draw and the loop over all resources below need the five to be numbered in a
            // row from GRAIN to ORE.
            for (int left = amount; left > 0; left -= kPiecesPerCard)
                give(Resource::GRAIN + player.World.Draw(5), kPiecesPerCard);
            break;
        case BuildingEffect::kScaledGrantResourcesEffect:
        case BuildingEffect::kGrantAllResourcesEffect:
            for (int type = Resource::GRAIN; type <= Resource::ORE; ++type) give(type, amount);
            break;
        case BuildingEffect::kTimedLootPackageEffect:
            giveLoot(effect.timed_loot_package_effect().loot_package_id());
            break;
        case BuildingEffect::kGrantLootPackageEffect:
            for (const std::string& id : effect.grant_loot_package_effect().loot_package_id()) giveLoot(id);
            break;
        // Effects without an immediate reward leave the record empty; the lower exchange rate, for
        // one, is handled in Complete.
        default:
            break;
    }
    return told;
}

// The loot package is the last choice and so also catches effects without a cooldown. Protobuf
// then returns a default message, and LevelValue gets an empty list.
int Cooldown(const BuildingEffect& effect, int level) {
    return LevelValue(
        effect.has_timed_grant_resource_effect()  ? effect.timed_grant_resource_effect().cooldown_at_level()
        : effect.has_timed_resource_card_effect() ? effect.timed_resource_card_effect().cooldown_at_level()
        : effect.has_timed_grant_xp_effect()      ? effect.timed_grant_xp_effect().cooldown_at_level()
                                                  : effect.timed_loot_package_effect().cooldown_at_level(),
        level);
}

Rpc::PersonalParkPlayTileEntity EntityOf(const Inventory::PersonalParkPlayTileProto& garden) {
    Rpc::PersonalParkPlayTileEntity entity;
    entity.set_id(garden.id());
    entity.set_lat_degrees(garden.lat_degrees());
    entity.set_lon_degrees(garden.lng_degrees());
    entity.set_creation_time(int64_t(garden.creation_time()));
    entity.set_type(garden.type());
    entity.set_is_valid(garden.is_valid());
    return entity;
}

// These are copies: a change to them doesn't reach the inventory. A settlement's id is the same
// for every player, so it means something only together with the account.
std::vector<MapObject> OwnPlaces(const Account& account) {
    std::vector<MapObject> places;
    const auto add = [&](const Holding& holding, const std::string& id, double latitude,
                         double longitude) -> Rpc::Entity& {
        // The reference handed back holds only until the next add, since a growing vector moves
        // its elements. Each caller below fills its entity before it adds another.
        MapObject& place = places.emplace_back();
        place.set_changed(holding.changed());
        place.mutable_place()->set_lat_degrees(latitude);
        place.mutable_place()->set_lon_degrees(longitude);
        place.mutable_object()->set_id(id);
        return *place.mutable_object();
    };
    for (const Holding& holding : account.inventory()) {
        const auto& item = holding.item();
        if (item.has_solo_settlement()) {
            const auto& solo = item.solo_settlement();
            auto& entity =
                *add(holding, Solo::kId, solo.lat_degrees(), solo.lon_degrees()).mutable_solo_settlement();
            *entity.mutable_point() = places.back().place();
            entity.set_update_time(holding.changed());
            *entity.mutable_solo_settlement() = solo;
        } else if (item.has_personal_settlement()) {
            const auto& golden = item.personal_settlement();
            auto& entity = *add(holding, Golden::kId, golden.lat_degrees(), golden.lon_degrees())
                                .mutable_personal_settlement();
            *entity.mutable_point() = places.back().place();
            entity.set_update_time(holding.changed());
            *entity.mutable_personal_settlement() = golden;
        } else if (item.has_personal_park_play_tiles()) {
            // One holding keeps all gardens, so they share its time of change, and each is known
            // by its key in the map.
            for (const auto& [id, garden] : item.personal_park_play_tiles().tiles())
                *add(holding, id, garden.lat_degrees(), garden.lng_degrees())
                     .mutable_personal_park_play_tile() = EntityOf(garden);
        }
    }
    return places;
}

std::optional<MapObject> FindOwnPlace(const Account& account, std::string_view id) {
    // The list is a temporary of this call, so the match can be moved out instead of copied.
    for (MapObject& place : OwnPlaces(account))
        if (place.object().id() == id) return std::move(place);
    return {};
}

}  // namespace Orvex::StandIns
