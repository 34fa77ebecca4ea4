#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "rpc/gamemaster/ValueList.h"
#include "standins/server/Actions.h"
#include "standins/server/Settlement.h"

namespace Orvex::StandIns {
namespace {

using namespace Inventory;
using Building::BuildingProto;

// A card becomes a building on a free plot.
template <class Kind>
constexpr auto kBuild = [](Player& player, const auto& request, auto& reply) {
    auto* plot = FindPlot(Kind::Of(player, request), request.plot_id());
    const auto card = player.Take<CardItemProto>(request.card_uid());
    const auto* plan = player.World.Rule<Card::CardProto>(card ? card->id() : "");
    const auto* building = player.World.Rule<BuildingProto>(plan ? plan->building_id() : "");
    if (!plot || !plot->building_id().empty() || !building) return false;
    plot->set_building_id(building->id());
    plot->set_level(1);
    plot->set_required_contributions(building->upgrade_cost().amount());
    for (const auto& effect : building->on_build()) Apply(player, effect, 1);
    player.Did<Quest::StartAnyBuildingsObjective>(1, Kind::kCounts);
    *reply.mutable_build_plot() = *plot;
    return true;
};

// Each card brings a building closer to its next level.
template <class Kind>
constexpr auto kContribute = [](Player& player, const auto& request, auto& reply) {
    const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
    auto* plot = FindPlot(Kind::Of(player, request), request.plot_id());
    const auto* building = player.World.Rule<BuildingProto>(plot ? plot->building_id() : "");
    if (!building) return false;
    for (const std::string& uid : request.card_uid()) {
        const auto card = player.Take<CardItemProto>(uid);
        if (!card || plot->level() == building->max_level()) return false;
        plot->set_contributed((plot->contributed() + 1) % plot->required_contributions());
        if (!plot->contributed()) plot->set_level(plot->level() + 1);
        player.GiveVictoryPoints(ListValue(rules.contribution_rarity_vp(), card->rarity()));
        player.Did<Quest::ContributeBuildingsObjective>(1, Kind::kCounts);
    }
    *reply.mutable_build_plot() = *plot;
    return true;
};

// The dice pay for every tile that shows their number, and wake the buildings around it.
template <class Kind>
constexpr auto kHarvest = [](Player& player, const auto& request, auto& reply) {
    const auto& rules = player.World.Settings<Gmt::GamePropertiesProto>();
    auto* town = Kind::Of(player, request);
    if (!town || !player.Harvest(Kind::Id(player, request), Kind::Cooldown(rules))) return false;
    auto& fromTiles = *reply.add_settlement_rewards();
    fromTiles.mutable_plot_id();
    for (const auto& entry : town->tiles()) {
        const Rpc::HexTileProto& tile = entry.value();
        if (!tile.purchased() || tile.chit_value() != request.dice_result()) continue;
        auto& reward = *fromTiles.add_building_rewards()->mutable_tile_reward();
        *reward.mutable_tile_id() = tile.index();
        reward.set_resource_type(tile.resource());
        reward.set_amount(rules.harvest_poi_resource_amount());
        player.Give(tile.resource(), reward.amount());
        for (const std::string& corner : Corners(tile.index())) {
            const auto* plot = FindPlot(town, corner);
            const auto* building = player.World.Rule<BuildingProto>(plot ? plot->building_id() : "");
            if (!building || !building->on_roll_size()) continue;
            auto& fromBuilding = *reply.add_settlement_rewards();
            *fromBuilding.mutable_plot_id() = plot->index();
            for (const auto& effect : building->on_roll())
                *fromBuilding.add_building_rewards() = Apply(player, effect, plot->level());
        }
    }
    if (request.hit_gold()) player.Give(Resource::GOLD, rules.harvest_poi_gold_amount());
    return true;
};

// What a building makes by itself, once it is ready again.
template <class Kind>
constexpr auto kCollect = [](Player& player, const auto& request, auto& reply) {
    auto* plot = FindPlot(Kind::Of(player, request), request.building_index());
    const auto* building = player.World.Rule<BuildingProto>(plot ? plot->building_id() : "");
    if (!building) return false;
    auto& clock = player.Change<Rpc::BuildingTimestampProto>(Kind::Id(player, request) + "_" +
                                                             GuidOf(request.building_index()));
    if (clock.can_collect_timestamp() > player.World.Seconds()) return false;
    for (const auto& effect : building->on_tap()) {
        clock.set_building_cooldown(Cooldown(effect, plot->level()));
        clock.set_can_collect_timestamp(player.World.Seconds() + clock.building_cooldown());
        auto& reward = *reply.add_building_rewards() = Apply(player, effect, plot->level());
        *reward.mutable_building_timestamp_update() = clock;
    }
    return true;
};

}  // namespace

Actions SettlementRules() {
    static constexpr ActionRow kRows[] = {
        On<Method::BUILD_SETTLEMENT_PLOT>(kBuild<Community>),
        On<Method::BUILD_PERSONAL_PLOT>(kBuild<Golden>),
        On<Method::BUILD_SOLO_PLOT>(kBuild<Solo>),
        On<Method::CONTRIBUTE_TO_BUILDING>(kContribute<Community>),
        On<Method::CONTRIBUTE_TO_SOLO_BUILDING>(kContribute<Solo>),
        On<Method::HARVEST_SETTLEMENT>(kHarvest<Community>),
        On<Method::HARVEST_PERSONAL_SETTLEMENT>(kHarvest<Golden>),
        On<Method::HARVEST_SOLO_SETTLEMENT>(kHarvest<Solo>),
        On<Method::COLLECT_BUILDING_REWARD>(kCollect<Community>),
        On<Method::COLLECT_PERSONAL_PLOT_REWARD>(kCollect<Golden>),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
