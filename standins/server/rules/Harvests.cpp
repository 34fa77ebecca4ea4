/*
 * Turns a throw of the dice in a town into resources, building effects and charge, and later hands
 * out what the buildings there have made or stored. Both handlers are templates over a kind of
 * town, which supplies the town, its id and the cooldown, so the table at the end only pairs
 * requests with kinds. A throw and a collection meet in the meter record kept under the building's
 * guid: the throw raises it, the collection pays out a full one and sets it back to zero.
 */
#include <set>

#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "rpc/gamemaster/BuildingEffects.h"
#include "services/inventory/Boosts.h"
#include "standins/server/Actions.h"
#include "standins/server/TownWork.h"

namespace Orvex::StandIns {
namespace {

using namespace Inventory;

// How many dice it takes, by level; null for what needs no charge.
const std::string* MeterOf(const Building::BuildingEffect& effect) {
    // The pointer leads into the effect itself, so it is good only as long as that message lives.
    // kHarvest takes null as a sign to apply the effect at once, kCollect as a sign to skip it.
    if (effect.has_charged_grant_resource_effect())
        return &effect.charged_grant_resource_effect().meter_at_level();
    if (effect.has_charged_contribute_to_town_hall_effect())
        return &effect.charged_contribute_to_town_hall_effect().meter_at_level();
    return nullptr;
}

// The dice pay for each of the faction's tiles that has a star or shows their number, and wake the buildings
// around it: one between two such tiles twice. What they charge counts throws.
template <class Kind>
constexpr auto kHarvest = [](Player& player, const auto& request, auto& reply) {
    const auto& rules = player.World.Settings<Gmt::GamePropertiesProto>();
    const auto& boosts = player.World.Settings<Gmt::ModifierPropertiesProto>();
    auto* town = Kind::Of(player, request);
    if (!town) return false;
    const std::string id = Kind::Id(player, request);
    int cooldown = Kind::Cooldown(rules);
    // Boosts are read from the town's object on the map. Where the lookup finds none, the plain
    // cooldown stands.
    if (const MapObject* place = player.World.Place(id)) {
        const auto& object = place->object().static_object();
        const int lifetime = ListValue(boosts.settlement_dice_roll_lifetime_seconds());
        const auto boosted = [&](Modifier::ModifierType type) {
            return IsBoosted(object, type, lifetime, player.World.Seconds());
        };
        // Reductions add up: with 3600 seconds to wait, a strength of 600 and a mayor's reduction
        // of 300 leave 2700.
        if (boosted(Modifier::SETTLEMENT_DICE_COOLDOWN))
            cooldown -= ListValue(boosts.settlement_dice_roll_strength());
        if (boosted(Modifier::MAYOR_DICE_ROLL)) cooldown -= boosts.mayor_dice_roll_reduction();
        if (boosted(Modifier::COUNCIL_DICE_ROLL)) cooldown -= boosts.city_dice_roll_reduction();
    }
    // This has to come before any reward: a throw refused here pays for no tile and charges no
    // meter.
    if (!player.Harvest(id, cooldown, Kind::kType)) return false;

    // What a seven brings comes from the other factions.
    const auto own = player.Account.player().faction();
    // Only a community town is robbed by a seven. In the other kinds a seven is a number like the
    // rest and pays by the tiles that show it.
    const bool robs = std::is_same_v<Kind, Community> && request.dice_result() == 7;
    std::vector<const Rpc::HexTileProto*> hit;
    for (const auto& entry : town->tiles()) {
        const Rpc::HexTileProto& tile = entry.value();
        if (!tile.purchased() || !tile.resource()) continue;
        // A tile without a faction is not foreign, so it can pay whoever throws.
        const bool foreign = tile.faction() && tile.faction() != own;
        // Looks for a tile of the same faction among those already picked, so a robbery takes one
        // from each. With tiles of factions 2, 2 and 3 and a player of faction 1, the first and
        // the third are hit.
        const bool taken =
            std::ranges::count(hit, tile.faction(), [](const auto* other) { return other->faction(); });
        const bool pays =
            tile.earn_method() == Rpc::STARTING_RESOURCE || tile.chit_value() == request.dice_result() ||
            HasWildcardChit(tile, ListValue(boosts.wildcard_lifetime_seconds()), player.World.Seconds());
        // In a robbery the numbers on the tiles don't matter, and the player's own tiles bring
        // nothing.
        if (robs ? foreign && !taken : !foreign && pays) hit.push_back(&tile);
    }

    // Clients look for the tiles at plot 0,0,0.
    reply.add_settlement_rewards()->mutable_plot_id();
    // One throw raises a meter by one at most, however many hit tiles touch its building. With two
    // such tiles and a meter at 2 of 5, the first visit makes it 3 and the second only reports 3
    // again.
    std::set<std::string> charged;
    for (const Rpc::HexTileProto* tile : hit) {
        auto& reward = *reply.mutable_settlement_rewards(0)->add_building_rewards()->mutable_tile_reward();
        *reward.mutable_tile_id() = tile->index();
        reward.set_resource_type(tile->resource());
        reward.set_amount(rules.harvest_poi_resource_amount());
        reward.set_robbed(robs);
        player.Give(tile->resource(), reward.amount());
        for (const HexVertIndex& corner : Corners(tile->index())) {
            auto* plot = FindPlot(town, corner);
            const auto* building = BuildingOn(player, plot);
            // The plot is read only past this check, so a corner without a building, or with one
            // that ignores dice, adds no group to the reply.
            if (!building || building->on_roll().empty()) continue;
            auto& group = *reply.add_settlement_rewards();
            *group.mutable_plot_id() = plot->index();
            for (const auto& effect : building->on_roll()) {
                auto& fromBuilding = *group.add_building_rewards();
                const std::string* limit = MeterOf(effect);
                // Effects without a meter work for each hit tile anew, also in a robbery. Those
                // with a meter stand still then, and their entry in the reply carries only the
                // plot.
                if (!limit) {
                    fromBuilding = Apply(player, effect, plot->level());
                } else if (!robs) {  // fills up first, to be collected by hand
                    const std::string guid = BuildingGuid(id, plot->index());
                    auto& meter = player.Change<Rpc::BuildingMeterProto>(guid);
                    *meter.mutable_building_index() = plot->index();
                    // The limit is worked out again at each charge, so a building that has changed
                    // its level gets its new limit here. The minimum below then keeps a full
                    // meter, such as 3 of 3, from rising further.
                    meter.set_limit(LevelValue(*limit, plot->level()));
                    if (charged.insert(guid).second)
                        meter.set_meter(std::min(meter.meter() + 1, meter.limit()));
                    *fromBuilding.mutable_building_meter_update() = meter;
                }
                *fromBuilding.mutable_plot_id() = plot->index();
            }
        }
    }
    // Gold, the quest progress and the experience below don't depend on the tiles: a throw that
    // hit none still brings them.
    if (request.hit_gold()) {
        player.GiveFoundGold(rules.harvest_poi_gold_amount());
        player.Did<Quest::ThrowGoldDiceObjective>();
    }
    player.Did<Quest::RollDiceNumberObjective>(1, [&](const auto& goal) {
        return std::ranges::count(goal.target_numbers(), uint32_t(request.dice_result()));
    });
    player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().harvest_settlement_xp());
    if constexpr (std::is_same_v<Kind, Community>)
        player.Did<Quest::VisitedSettlementsObjective>(1, [&](const auto& goal) {
            return !goal.type() || goal.type() == (request.is_totem() ? goal.TOTEM : goal.AVATAR);
        });
    return true;
};

// What a building makes by itself, once it is ready again, or has been charged by enough dice.
template <class Kind>
constexpr auto kCollect = [](Player& player, const auto& request, auto& reply) {
    auto* town = Kind::Of(player, request);
    auto* plot = FindPlot(town, request.building_index());
    const auto* building = BuildingOn(player, plot);
    if (!building) return false;
    const std::string guid = BuildingGuid(Kind::Id(player, request), request.building_index());
    const int64_t now = player.World.Seconds();
    for (const auto& effect : building->on_tap()) {
        auto& clock = player.Change<Rpc::BuildingTimestampProto>(guid);
        if (clock.can_collect_timestamp() > now) return false;
        *clock.mutable_building_index() = plot->index();
        // The wait starts at the time of collecting, not when the last one ran out: 600 seconds
        // collected at 1000 are ready again from 1600 on, and at 1599 the check above still
        // refuses.
        clock.set_building_cooldown(Cooldown(effect, plot->level()));
        clock.set_can_collect_timestamp(now + clock.building_cooldown());
        auto& reward = *reply.add_building_rewards() = Apply(player, effect, plot->level());
        *reward.mutable_plot_id() = plot->index();
        *reward.mutable_building_timestamp_update() = clock;
    }
    for (const auto& effect : building->on_roll()) {
        const auto* held = player.Find<Rpc::BuildingMeterProto>(guid);
        // The limit compared here is the one stored by the last throw that charged the meter.
        if (!MeterOf(effect) || !held || held->meter() < held->limit()) continue;
        auto& meter = player.Change<Rpc::BuildingMeterProto>(guid);
        meter.set_meter(0);
        auto& reward = *reply.add_building_rewards() = Apply(player, effect, plot->level());
        *reward.mutable_plot_id() = plot->index();
        *reward.mutable_building_meter_update() = meter;
        if (!effect.has_charged_contribute_to_town_hall_effect()) continue;
        // Support may refuse before the full amount is reached, so the reply tells how often it
        // worked: with an amount of 3 and a refusal at the third try, it says 2.
        int helped = 0;
        while (helped < EffectAmount(effect, plot->level()) && Support(player, *town)) ++helped;
        reward.mutable_grant_charged_contribution()->set_building_guid(guid);
        reward.mutable_grant_charged_contribution()->set_contribution_amount(std::to_string(helped));
    }
    // Without a single reward nothing was ready, and the request counts as failed.
    return !reply.building_rewards().empty();
};

}  // namespace

Actions HarvestRules() {
    // The rows are static, so they outlive the call that returns them.
    static constexpr ActionRow kRows[] = {
        On<Method::HARVEST_SETTLEMENT>(kHarvest<Community>),
        On<Method::HARVEST_PERSONAL_SETTLEMENT>(kHarvest<Golden>),
        On<Method::HARVEST_SOLO_SETTLEMENT>(kHarvest<Solo>),
        On<Method::COLLECT_BUILDING_REWARD>([](Player& player, const auto& request, auto& reply) {
            // This request serves two kinds of town. The fixed solo id picks one, and any other id
            // is taken for a community town.
            return request.poi_id() == Solo::kId ? kCollect<Solo>(player, request, reply)
                                                 : kCollect<Community>(player, request, reply);
        }),
        On<Method::COLLECT_PERSONAL_PLOT_REWARD>(kCollect<Golden>),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
