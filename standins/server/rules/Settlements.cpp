/*
 * Runs settlements: founding them, building on their plots, buying tiles, rolling dice for
 * resources, raising the town hall, joining towns by roads and following the progress of
 * buildings. Much of it is written once as templates over Community, Golden and Solo, which say
 * where a town is found, what it costs and which goals it counts for. A request usually finds the
 * town and plot, takes a card or a payment, changes the town, and then lets Complete carry out
 * what a new level brings and Credit note who helped. Towns of the Community kind are shared by
 * all factions, so their scores, council and log change along with the buildings.
 */
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "rpc/gamemaster/BuildingEffects.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/math/Geo.h"
#include "services/inventory/Boosts.h"
#include "services/inventory/Currency.h"
#include "services/settlements/SettlementRules.h"
#include "standins/server/Actions.h"
#include "standins/server/Settlement.h"

namespace Orvex::StandIns {
namespace {

using namespace Inventory;
using Building::BuildingProto;
using Resource::CurrencyProto;

// Null for a missing plot as well as for a building that the rules do not know, so callers can
// test the building alone.
const BuildingProto* BuildingOn(const Player& player, const Rpc::BuildPlotProto* plot) {
    return plot ? player.World.Rule<BuildingProto>(plot->building_id()) : nullptr;
}
// The building that a card is the plan for. Callers pass on what Take gave them without looking,
// and read the card once they have got a building back.
const BuildingProto* BuildingOf(const Player& player, const std::optional<CardItemProto>& card) {
    const auto* plan = player.World.Rule<Card::CardProto>(card ? card->id() : "");
    return plan ? player.World.Rule<BuildingProto>(plan->building_id()) : nullptr;
}

// A full plot, tile or town hall has reached its next level and begins at 0 again.
template <class Record>
bool Fill(Record& record) {
    // With 3 required, the first two calls return false at 1 and 2; the third goes back to 0, adds
    // a level and returns true. The caller must then carry out the effects of that level, through
    // Complete or Raise. Whether a further level is allowed has to be checked before the call.
    record.set_contributed(record.contributed() + 1);
    if (record.contributed() < record.required_contributions()) return false;
    record.set_contributed(0);
    record.set_level(record.level() + 1);
    return true;
}

// Everybody sees it there until it decays.
void ShowOnMap(GameWorld& world, const Rpc::RoadMapObjectProto& road) {
    // Both directions must give the same object, so the ids are put in order first: b to a and a
    // to b share one name. Both places have to exist by now.
    const auto& [from, to] = std::minmax(road.poi_id1(), road.poi_id2());
    const Coordinates::Point a = world.Place(from)->place(), b = world.Place(to)->place();
    MapObject& object = world.Put("road-" + std::to_string(road.faction_color()) + "-" + from + "-" + to, a);
    object.set_gone_at(int64_t(road.decay_time()));
    auto& entity = *object.mutable_object()->mutable_road_object();
    // Clears an earlier line, since points are added to whatever is there.
    entity.Clear();
    *entity.mutable_line()->add_points() = a;
    *entity.mutable_line()->add_points() = b;
    entity.set_faction_color(road.faction_color());
    entity.set_poi_id1(from);
    entity.set_poi_id2(to);
    // What is left as of now; gone_at above has the moment itself.
    entity.set_time_until_decay(int64_t(road.decay_time()) - world.Seconds());
}

// Everybody sees on the map who has worked in a town.
void ShowWork(const Player& player, Rpc::SettlementProto& town, Rpc::CurrentConstructionProto::Type type,
              const std::string& buildingId = "") {
    // Each faction has one entry in a town, and newer work takes the place of what it showed
    // before.
    const auto faction = player.Account.player().faction();
    auto& work = (*town.mutable_buildings_under_construction())[faction];
    work.Clear();
    work.set_type(type);
    work.set_building_id(buildingId);
    work.set_timestamp(player.World.Seconds());
    work.add_factions(faction);
}

// Whoever helps a town scores for their faction, there and in the season. The three who have given most are
// its council, the first of them the mayor; a card counts as much as one of resources.
template <class Kind>
void Credit(Player& player, const auto& request, const std::string& cardId, int points, int cards = 1) {
    // Work on a Golden settlement brings no victory points. What follows is kept for Community
    // towns alone. Callers must have found the town already, as it is used here without a check.
    if constexpr (!std::is_same_v<Kind, Golden>) player.GiveVictoryPoints(points);
    if constexpr (std::is_same_v<Kind, Community>) {
        Rpc::SettlementProto& town = *Community::Of(player, request);
        const auto faction = player.Account.player().faction();
        (*town.mutable_faction_vp_amounts())[faction] += points;
        (*town.mutable_contributions_per_faction())[faction] += 1;

        // The log holds the last 200 contributions of a town. One is added per call, so taking out
        // the oldest at exactly 200 is enough to keep it there.
        constexpr int kRemembered = 200;
        auto& log = player.World.Edit(&World::mutable_contributions, request.poi_id());
        if (log.contributions_size() == kRemembered) log.mutable_contributions()->DeleteSubrange(0, 1);
        log.set_settlement_id(request.poi_id());
        auto& entry = *log.add_contributions();
        entry.set_player_id(player.Id);
        entry.set_timestamp(player.World.Seconds());
        entry.set_card_id(cardId);
        entry.set_count(1);
        entry.set_vp(points);
        entry.set_resources(cards * kPiecesPerCard);

        auto& scores = *town.mutable_contributions_per_player();
        // Finds the player's running total or starts one. Unlike the log this is not cut off, so
        // the council goes by everything that was counted here.
        auto* score = FirstOrNull(scores, [&](const auto& other) { return other.player_id() == player.Id; });
        if (!score) (score = scores.Add())->set_player_id(player.Id);
        score->set_resource_contributed(score->resource_contributed() + cards * kPiecesPerCard);
        // Sorted upwards and then read from the back. With totals of 5, 9, 12 and 20 the council
        // becomes 20, 12 and 9. The pointer to the player's score may stand for somebody else
        // after this and must not be used again.
        std::ranges::stable_sort(scores, {}, &Rpc::PlayerSettlementScore::resource_contributed);
        auto& council = *town.mutable_city_council_player_ids();
        // A copy, because the list is cleared next and the old mayor is still needed for the
        // comparison below.
        const std::string mayor = council.empty() ? "" : council[0];
        council.Clear();
        for (auto best = scores.rbegin(); best != scores.rend() && council.size() < 3; ++best)
            *council.Add() = best->player_id();
        // There is a first member for certain, since the player has just been given a score. A
        // mayor who stays mayor does not count again.
        if (council[0] == player.Id && mayor != player.Id) player.Did<Quest::BecomeMayorObjective>();
    }
}

int PointsFor(const Player& player, const CardItemProto& card) {
    // A card with points of its own goes by those; 0 there means that its rarity decides.
    const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
    const auto* data = player.World.Rule<Card::CardProto>(card.id());
    return data && data->vp_per_card_override() ? data->vp_per_card_override()
                                                : ListValue(rules.contribution_rarity_vp(), card.rarity());
}

// What a building does as soon as it has a level. Its points count for the town as well, and a market betters
// the prices there.
template <class Town>
void Complete(Player& player, Town& town, const BuildingProto& building, int level) {
    // The effects add to the player's points as they are applied, so the difference is what this
    // building gave. From 10 before to 25 after, the town is credited with 15.
    const int before = player.Rewards.vp();
    for (const auto& effect : building.on_build()) Apply(player, effect, level);
    // Personal settlements are of another type and have neither points by faction nor exchange
    // rates.
    if constexpr (std::is_same_v<Town, Rpc::SettlementProto>) {
        ShowWork(player, town, Rpc::CurrentConstructionProto::BUILDING, building.id());
        const auto faction = player.Account.player().faction();
        (*town.mutable_faction_vp_amounts())[faction] += player.Rewards.vp() - before;
        for (const auto& effect : building.on_build()) {
            if (!effect.has_lower_exchange_rate_effect()) continue;
            // The amount of a level includes that of the levels below, which have already been
            // taken off the rate. If level 1 gives 1 and level 2 gives 2, then reaching level 2
            // lowers the rate by one more.
            const int less = EffectAmount(effect, level) - (level > 1 ? EffectAmount(effect, level - 1) : 0);
            const auto type = effect.lower_exchange_rate_effect().resource_type();
            auto& rates = (*town.mutable_exchange_rates())[faction];
            // However many markets there are, a rate does not fall below 1.
            SetRate(rates, type, std::max(1, RateOf(rates, type) - less));
        }
    }
}

// The faction has bought a tile beside it.
bool IsReached(const Rpc::SettlementProto& town, const Rpc::BuildPlotProto& plot,
               Faction::FactionColor faction) {
    // Looks at the tiles around the corner where the plot lies. Faces outside the board have no
    // entry and do not count, nor does a tile that is meant for the faction but has not been
    // bought.
    return std::ranges::any_of(Touches(plot.index()), [&](const HexFaceIndex& face) {
        const auto* tile = EntryOf(town.tiles(), ToText(face));
        return tile && tile->value().purchased() && tile->value().faction() == faction;
    });
}

// A card becomes a building on a free plot.
template <class Kind>
constexpr auto kBuild = [](Player& player, const auto& request, auto& reply) {
    const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
    auto* town = Kind::Of(player, request);
    auto* plot = FindPlot(town, request.plot_id());
    // The card leaves the player here; the copy is still needed for its points and its id further
    // down.
    const auto card = player.Take<CardItemProto>(request.card_uid());
    const auto* building = BuildingOf(player, card);
    // The plot has to exist and be empty, and the card has to be a plan for some building.
    if (!plot || !plot->building_id().empty() || !building) return false;
    const auto own = player.Account.player().faction();
    // A plot without a faction is open to anyone, one with a faction just to its own.
    if (plot->faction() && plot->faction() != own) return false;
    // A Golden settlement has a single owner, so its plots need neither a bought tile beside them
    // nor a faction. In the others the plot belongs to the builder's faction from now on.
    if constexpr (!std::is_same_v<Kind, Golden>) {
        if (!IsReached(*town, *plot, own)) return false;
        plot->set_faction(own);
    }
    // Level 0 stands for a plot that has nothing on it yet.
    if (!player.Pay(Resource::GOLD, Kind::GoldCost(rules, 0))) return false;
    plot->set_building_id(building->id());
    plot->set_level(1);
    // At least 1, so that the next level takes a card even where the rules name no amount.
    plot->set_required_contributions(std::max(1, building->upgrade_cost().amount()));
    // The effects of level 1 come at once; building is finished with this one card.
    Complete(player, *town, *building, 1);
    Credit<Kind>(player, request, card->id(), PointsFor(player, *card));
    player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().build_plot_xp());
    player.Did<Quest::StartAnyBuildingsObjective>(1, Kind::kCounts);
    // A goal that names a tier accepts any building of that tier, another one wants its very
    // building.
    player.Did<Quest::StartBuildingsObjective>(1, [&](const auto& goal) {
        return Kind::kCounts(goal) && (goal.has_tier() ? int(goal.tier()) == building->tier()
                                                       : goal.building_id() == building->id());
    });
    *reply.mutable_build_plot() = *plot;
    return true;
};

// Each card brings a building closer to its next level.
template <class Kind>
bool Advance(Player& player, const auto& request, const std::string& cardUid) {
    auto* town = Kind::Of(player, request);
    auto* plot = FindPlot(town, request.plot_id());
    const auto* building = BuildingOn(player, plot);
    const auto card = player.Take<CardItemProto>(cardUid);
    // Both sides come from the same rules, so equal pointers mean the same building. Testing for
    // null first keeps two missing buildings from passing as equal. The level is checked here
    // because Fill does not know the highest one.
    if (!building || BuildingOf(player, card) != building || plot->level() >= building->max_level())
        return false;
    (*plot->mutable_player_contributions())[player.Id] += 1;
    // Stays true while cards are still wanted. With 3 required, the first two cards leave it true
    // and the third makes it false and raises the level.
    plot->set_is_upgrading(!Fill(*plot));
    if (!plot->is_upgrading()) {
        Complete(player, *town, *building, plot->level());
        player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().upgrade_building_xp());
        player.Did<Quest::StartUpgradeBuildingsObjective>();
    }
    // Every card earns its points, whether or not it finished a level.
    Credit<Kind>(player, request, card->id(), PointsFor(player, *card));
    player.Did<Quest::ContributeBuildingsObjective>(1, Kind::kCounts);
    return true;
}
template <class Kind>
constexpr auto kContribute = [](Player& player, const auto& request, auto& reply) {
    // An empty list is refused, so at least one card has gone through by the time the plot is
    // copied into the reply, and the plot is known to exist. The level is checked anew for each
    // card, as an earlier one may have raised it.
    if (request.card_uid().empty()) return false;
    for (const std::string& uid : request.card_uid())
        if (!Advance<Kind>(player, request, uid)) return false;
    *reply.mutable_build_plot() = *FindPlot(Kind::Of(player, request), request.plot_id());
    return true;
};

// The dice pay for every tile that shows their number, and wake the buildings around it: one between two such
// tiles twice.
template <class Kind>
constexpr auto kHarvest = [](Player& player, const auto& request, auto& reply) {
    const auto& rules = player.World.Settings<Gmt::GamePropertiesProto>();
    const auto& boosts = player.World.Settings<Gmt::ModifierPropertiesProto>();
    auto* town = Kind::Of(player, request);
    if (!town) return false;
    const std::string id = Kind::Id(player, request);
    // The boosts of a place add up, each taking its part off the wait. From 300 seconds, with
    // reductions of 60, 30 and 20 all in force, 190 are left. A town without a place on the map
    // keeps the full wait.
    int cooldown = Kind::Cooldown(rules);
    if (const MapObject* place = player.World.Place(id)) {
        const auto& object = place->object().static_object();
        const int lifetime = ListValue(boosts.settlement_dice_roll_lifetime_seconds());
        const auto boosted = [&](Modifier::ModifierType type) {
            return IsBoosted(object, type, lifetime, player.World.Seconds());
        };
        if (boosted(Modifier::SETTLEMENT_DICE_COOLDOWN))
            cooldown -= ListValue(boosts.settlement_dice_roll_strength());
        if (boosted(Modifier::MAYOR_DICE_ROLL)) cooldown -= boosts.mayor_dice_roll_reduction();
        if (boosted(Modifier::COUNCIL_DICE_ROLL)) cooldown -= boosts.city_dice_roll_reduction();
    }
    // Nothing is paid out before the roll itself has been accepted with this wait.
    if (!player.Harvest(id, cooldown, Kind::kType)) return false;

    // What a seven brings comes from the other factions; the dice of one's own town never miss.
    const auto own = player.Account.player().faction();
    // In Golden and Solo settlements a 7 is a number like the others.
    const bool robs = std::is_same_v<Kind, Community> && request.dice_result() == 7;
    // Pointers into the town's tiles; no tile may be added or removed until the rewards below are
    // done.
    std::vector<const Rpc::HexTileProto*> hit;
    for (const auto& entry : town->tiles()) {
        const Rpc::HexTileProto& tile = entry.value();
        // Land that is not bought or yields nothing takes no part in a roll.
        if (!tile.purchased() || !tile.resource()) continue;
        const bool foreign = tile.faction() && tile.faction() != own;
        // A robbery takes one tile from each other faction. A red player with two blue tiles and
        // one yellow in the town gets one blue and one yellow.
        const bool taken =
            std::ranges::count(hit, tile.faction(), [](const auto* other) { return other->faction(); });
        // A tile with a wildcard answers to every number as long as the wildcard lasts.
        const bool wild =
            HasWildcardChit(tile, ListValue(boosts.wildcard_lifetime_seconds()), player.World.Seconds());
        // Read as robs ? (foreign && !taken) : (number matches || wild). A wildcard therefore
        // makes no difference to a robbery.
        if (robs ? foreign && !taken : tile.chit_value() == request.dice_result() || wild)
            hit.push_back(&tile);
    }
    // In one's own town a roll without a match falls back to a single bought tile that has a
    // resource. In a Community town it brings no tile at all.
    if (hit.empty() && !std::is_same_v<Kind, Community>)
        for (const auto& entry : town->tiles())
            if (hit.empty() && entry.value().purchased() && entry.value().resource())
                hit.push_back(&entry.value());

    // Clients look for the tiles at plot 0,0,0.
    reply.add_settlement_rewards()->mutable_plot_id();
    // The first group was added above even if nothing was hit, so index 0 is there for each tile.
    // Groups of buildings come after it.
    for (const Rpc::HexTileProto* tile : hit) {
        auto& reward = *reply.mutable_settlement_rewards(0)->add_building_rewards()->mutable_tile_reward();
        *reward.mutable_tile_id() = tile->index();
        reward.set_resource_type(tile->resource());
        reward.set_amount(rules.harvest_poi_resource_amount());
        reward.set_robbed(robs);
        player.Give(tile->resource(), reward.amount());
        // A building on the corner of two hit tiles is met once for each, and so gets two groups
        // and works twice.
        for (const HexVertIndex& corner : Corners(tile->index())) {
            auto* plot = FindPlot(town, corner);
            const auto* building = BuildingOn(player, plot);
            // Corners without a plot, empty plots and buildings that ignore the dice are all
            // passed over here.
            if (!building || building->on_roll().empty()) continue;
            auto& group = *reply.add_settlement_rewards();
            *group.mutable_plot_id() = plot->index();
            for (const auto& effect : building->on_roll()) {
                auto& fromBuilding = *group.add_building_rewards();
                // Most effects pay at once at the level of the building, in a robbery too. Those
                // that charge a meter fill it instead, and a robbery does not fill it.
                if (!effect.has_charged_grant_resource_effect()) {
                    fromBuilding = Apply(player, effect, plot->level());
                } else if (!robs) {  // fills up first, to be collected by hand
                    // The meter is kept with the player under the guid of town and plot, so
                    // players charge the same building each for themselves. kCollect looks for it
                    // under the same guid.
                    auto& meter = player.Change<Rpc::BuildingMeterProto>(BuildingGuid(id, plot->index()));
                    *meter.mutable_building_index() = plot->index();
                    // Set anew on each roll, since the building may have gained a level since the
                    // last one.
                    meter.set_limit(
                        LevelValue(effect.charged_grant_resource_effect().meter_at_level(), plot->level()));
                    // A full meter stays full: with a limit of 3, it goes from 2 to 3 and then
                    // remains at 3 until it is collected.
                    meter.set_meter(std::min(meter.meter() + 1, meter.limit()));
                    *fromBuilding.mutable_building_meter_update() = meter;
                }
                *fromBuilding.mutable_plot_id() = plot->index();
            }
        }
    }
    // Gold comes on top of the tiles, and also when none of them was hit.
    if (request.hit_gold()) {
        player.GiveFoundGold(rules.harvest_poi_gold_amount());
        player.Did<Quest::ThrowGoldDiceObjective>();
    }
    player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().harvest_settlement_xp());
    // Only rolls in Community towns count as visits. A goal without a type takes either way of
    // visiting, another one just its own.
    if constexpr (std::is_same_v<Kind, Community>)
        player.Did<Quest::VisitedSettlementsObjective>(1, [&](const auto& goal) {
            return !goal.type() || goal.type() == (request.is_totem() ? goal.TOTEM : goal.AVATAR);
        });
    return true;
};

// What a building makes by itself, once it is ready again, or has been charged by enough dice.
template <class Kind>
constexpr auto kCollect = [](Player& player, const auto& request, auto& reply) {
    auto* plot = FindPlot(Kind::Of(player, request), request.building_index());
    const auto* building = BuildingOn(player, plot);
    if (!building) return false;
    // Must be made in the same way as in kHarvest, or the meter that was filled there would not be
    // found.
    const std::string guid = BuildingGuid(Kind::Id(player, request), request.building_index());
    const int64_t now = player.World.Seconds();
    for (const auto& effect : building->on_tap()) {
        auto& clock = player.Change<Rpc::BuildingTimestampProto>(guid);
        // The clock belongs to the player, not the town. A new one is at 0 and so ready at once.
        if (clock.can_collect_timestamp() > now) return false;
        *clock.mutable_building_index() = plot->index();
        clock.set_building_cooldown(Cooldown(effect, plot->level()));
        // Collected at 1000 with a wait of 600, the building is ready again at 1600. The wait goes
        // by the present level.
        clock.set_can_collect_timestamp(now + clock.building_cooldown());
        auto& reward = *reply.add_building_rewards() = Apply(player, effect, plot->level());
        *reward.mutable_plot_id() = plot->index();
        *reward.mutable_building_timestamp_update() = clock;
    }
    for (const auto& effect : building->on_roll()) {
        // Looks without changing anything first, so that a building which was never charged does
        // not get a meter from being tapped.
        const auto* held = player.Find<Rpc::BuildingMeterProto>(guid);
        if (!effect.has_charged_grant_resource_effect() || !held || held->meter() < held->limit()) continue;
        auto& meter = player.Change<Rpc::BuildingMeterProto>(guid);
        // Emptied before it is copied into the reply, so the client sees it start over.
        meter.set_meter(0);
        auto& reward = *reply.add_building_rewards() = Apply(player, effect, plot->level());
        *reward.mutable_plot_id() = plot->index();
        *reward.mutable_building_meter_update() = meter;
    }
    // If nothing was ready to be collected, the request fails rather than return an empty success.
    return !reply.building_rewards().empty();
};

// The card of a settlement founds it, or moves it once it stands.
template <class Record>
Record* Place(Player& player, const auto& request, const std::string& cardId) {
    // The card has to be the one that the rules name for this kind of settlement, and the player
    // must have chosen a faction.
    const auto card = player.Take<CardItemProto>(request.card_uid());
    if (!card || card->id() != cardId || !player.Account.player().faction()) return nullptr;
    // A player who has one already keeps that record with its town, and just the coordinates
    // change. A new id is made for the first one only.
    Record* place = player.Own<Record>();
    if (!place) place = &player.Change<Record>(player.World.NewId());
    place->set_lat_degrees(request.lat_degrees());
    place->set_lon_degrees(request.lon_degrees());
    return place;
}

// Gives a new settlement its town hall, its board and its exchange rates. The rate has no effect
// for a personal settlement, which has none; that is why its caller passes 0.
template <class Town>
void Found(Player& player, Town& town, int exchangeRate) {
    // A settlement that was merely moved keeps its buildings and tiles.
    if (town.initialized()) return;
    const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
    const auto* centre = player.World.Rule<BuildingProto>(Known::Buildings.TownCenter);
    town.mutable_town_hall()->set_building_id(Known::Buildings.TownCenter);
    town.mutable_town_hall()->set_level(1);
    // Without a rule for the town centre, one contribution makes a level.
    town.mutable_town_hall()->set_required_contributions(centre ? centre->upgrade_cost().amount() : 1);
    // The town hall must have its level by now, since the board is laid out from the town.
    LayOutBoard(town, rules);
    if constexpr (std::is_same_v<Town, Rpc::SettlementProto>) {
        town.set_region_id(player.Stats().region_id());
        for (const int faction : {Faction::RED, Faction::BLUE, Faction::YELLOW}) {
            auto& rates = (*town.mutable_exchange_rates())[faction];
            // Goes through the resources by their numbers in the enum, from grain to ore, for each
            // of the three factions.
            for (int type = Resource::GRAIN; type <= Resource::ORE; ++type)
                SetRate(rates, Resource::ResourceType(type), exchangeRate);
        }
    }
}

// A town hall of a higher level opens another ring of tiles.
template <class Town>
void Raise(Player& player, Town& town) {
    // Expects the new level to be set already. The board grows before the effects of the level are
    // applied.
    LayOutBoard(town, player.World.Settings<Gmt::SettlementPropertiesProto>());
    if (const auto* centre = player.World.Rule<BuildingProto>(town.town_hall().building_id()))
        Complete(player, town, *centre, town.town_hall().level());
    player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().upgrade_town_hall_xp());
}

// The same limit holds for town halls of every kind here, since it comes from one setting.
int HighestTownHall(const Player& player) {
    return player.World.Settings<Gmt::SettlementPropertiesProto>().max_level();
}

}  // namespace

// The table that ties each method to its handler. The handlers capture nothing: all they know
// comes from the player with their world, the request and the reply. Some return true or false,
// others a status of their own reply, and the templates above are entered once for each kind of
// settlement that has the method.
Actions SettlementRules() {
    static constexpr ActionRow kRows[] = {
        On<Method::PLACE_SOLO_SETTLEMENT>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
            auto* solo = Place<Rpc::SoloSettlementProto>(player, request, rules.solo_settlement_card_name());
            if (!solo) return reply.INVALID_CARD;
            // No creation time means that it has just been made, so moving it does not count for
            // the goal. This must be read before the time is set in the next line.
            if (!solo->creation_time()) player.Did<Quest::BuildSoloSettlementsObjective>();
            solo->set_creation_time(player.World.Seconds());
            solo->set_is_valid(request.is_valid());
            Found(player, *solo->mutable_settlement(), rules.solo_initial_exchange_rate());
            *reply.mutable_solo_settlement() = *solo;
            return reply.SUCCESS;
        }),
        On<Method::PLACE_PERSONAL_SETTLEMENT>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
            auto* golden = Place<Rpc::PersonalSettlementProto>(player, request, rules.hometown_card_name());
            if (!golden) return reply.INVALID_CARD;
            // Again the first placing alone counts, which is why the timestamp is looked at before
            // it is written.
            if (!golden->timestamp()) player.Did<Quest::BuildPersonalSettlementsObjective>();
            golden->set_timestamp(player.World.Seconds());
            Found(player, *golden, 0);
            *reply.mutable_personal_settlement() = *golden;
            return reply.SUCCESS;
        }),

        On<Method::BUILD_SETTLEMENT_PLOT>(kBuild<Community>),
        On<Method::BUILD_PERSONAL_PLOT>(kBuild<Golden>),
        On<Method::BUILD_SOLO_PLOT>(kBuild<Solo>),
        On<Method::CONTRIBUTE_TO_BUILDING>(kContribute<Community>),
        On<Method::CONTRIBUTE_TO_SOLO_BUILDING>(kContribute<Solo>),
        // Begins a level with a card and what that cost; more cards contribute the rest.
        On<Method::UPGRADE_BUILDING>([](Player& player, const auto& request, auto& reply) {
            // Looks at the card without taking it, because Advance takes it by the same uid. The
            // price is known from the rules, and is paid on top of the card.
            const auto* held = player.Find<CardItemProto>(request.card_uid());
            const auto* card = player.World.Rule<Card::CardProto>(held ? held->id() : "");
            if (!card || !player.Pay(card->cost().resource_bundle()) ||
                !Advance<Community>(player, request, request.card_uid()))
                return false;
            *reply.mutable_build_plot() = *FindPlot(Community::Of(player, request), request.plot_id());
            return true;
        }),
        // At home a card and gold make the next level at once.
        On<Method::UPGRADE_PERSONAL_PLOT>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
            auto* town = Golden::Of(player, request);
            auto* plot = FindPlot(town, request.plot_id());
            const auto* building = BuildingOn(player, plot);
            const auto card = player.Take<CardItemProto>(request.card_uid());
            // Paying is the last condition, so a wrong card or a building at its highest level
            // costs no gold. The price goes by the level that is being left.
            if (!building || BuildingOf(player, card) != building || plot->level() >= building->max_level() ||
                !player.Pay(Resource::GOLD, Golden::GoldCost(rules, plot->level())))
                return false;
            plot->set_level(plot->level() + 1);
            // Contributions made towards this level are not carried over into the next.
            plot->set_contributed(0);
            Complete(player, *town, *building, plot->level());
            player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().upgrade_building_xp());
            player.Did<Quest::StartUpgradeBuildingsObjective>();
            *reply.mutable_plot() = *plot;
            return true;
        }),

        // Golden settlements also grow by resources alone.
        On<Method::CONTRIBUTE_TO_PERSONAL_PLOT>([](Player& player, const auto& request, auto& reply) {
            auto* town = Golden::Of(player, request);
            auto* plot = FindPlot(town, request.plot_id());
            const auto* building = BuildingOn(player, plot);
            if (!town) return reply.INVALID_SETTLEMENT;
            if (!plot) return reply.INVALID_PLOT;
            if (!building || request.contributions() <= 0) return reply.INVALID_BUILDING;
            // Each contribution is paid for on its own, and one request can pass several levels.
            // With 2 required, 5 contributions at level 1 lead to level 3 with 1 contributed. The
            // highest level is therefore checked in every round.
            for (int i = 0; i < request.contributions(); ++i) {
                if (plot->level() >= building->max_level()) return reply.INVALID_BUILDING;
                if (!player.Pay(building->upgrade_cost().resource_bundle()))
                    return reply.NOT_ENOUGH_RESOURCES;
                // Called for each level that is passed, so none of their effects is left out.
                if (Fill(*plot)) Complete(player, *town, *building, plot->level());
                player.Did<Quest::ContributeBuildingsObjective>(1, Golden::kCounts);
            }
            *reply.mutable_plot() = *plot;
            return reply.SUCCESS;
        }),
        On<Method::CONTRIBUTE_TO_PERSONAL_TOWNHALL>([](Player& player, const auto& request, auto& reply) {
            auto* town = Golden::Of(player, request);
            const auto* centre = player.World.Rule<BuildingProto>(Known::Buildings.TownCenter);
            if (!town || !centre || request.contributions() <= 0) return reply.INVALID_SETTLEMENT;
            // The same in the town hall: one payment a round, with the limit checked again because
            // the round before may have raised the level.
            for (int i = 0; i < request.contributions(); ++i) {
                if (town->town_hall().level() >= HighestTownHall(player)) return reply.INVALID_SETTLEMENT;
                if (!player.Pay(centre->upgrade_cost().resource_bundle())) return reply.NOT_ENOUGH_RESOURCES;
                // A new level also lays out the board again, which plain buildings do not need.
                if (Fill(*town->mutable_town_hall())) Raise(player, *town);
                player.Did<Quest::ContributeTownCentersObjective>(1, Golden::kCounts);
            }
            *reply.mutable_town_hall() = town->town_hall();
            return reply.SUCCESS;
        }),
        On<Method::UPGRADE_PERSONAL_TOWNHALL>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
            auto* town = Golden::Of(player, request);
            if (!town || town->town_hall().level() >= HighestTownHall(player)) return reply.UNAVAILABLE;
            auto& centre = *town->mutable_town_hall();
            // Priced by the present level, so this has to come before the level is raised.
            if (!player.Pay(Resource::GOLD, Golden::GoldCost(rules, centre.level()))) return reply.FORBIDDEN;
            centre.set_level(centre.level() + 1);
            // What had been contributed by resources towards this level is given up.
            centre.set_contributed(0);
            Raise(player, *town);
            *reply.mutable_town_hall() = town->town_hall();
            return reply.SUCCESS;
        }),

        // A faction's banner beside a town costs resources of any kind.
        On<Method::BUILD_OUTPOST>([](Player& player, const auto& request, auto& reply) {
            const int cost = player.World.Settings<Gmt::SettlementPropertiesProto>().outpost_resource_cost();
            const MapObject* place = player.World.Place(request.poi_id());
            if (!place) return reply.POI_NOT_FOUND;
            if (!place->object().static_object().has_settlement_info()) return reply.NOT_A_SETTLEMENT;
            // Copies just the resources out of what was offered. If the copy and the offer differ
            // as bytes, the offer held something else, such as gold, and is refused.
            CurrencyProto onlyResources;
            for (int type = Resource::GRAIN; type <= Resource::ORE; ++type)
                AddAmount(onlyResources, Resource::ResourceType(type),
                          Amount(request.resources(), Resource::ResourceType(type)));
            if (onlyResources.SerializeAsString() != request.resources().SerializeAsString())
                return reply.UNEXPECTED_CURRENCY;
            // The sum must be exact, the mixture is free: at a cost of 5, 3 of grain and 2 of ore
            // will do, while 6 of grain are turned away.
            if (ResourceTotal(onlyResources) != cost) return reply.NOT_ENOUGH_CONTRIBUTIONS;
            // Kept in the player's own data for the town, so each player can have one outpost
            // beside it.
            auto& outpost =
                *player.Change<SettlementPlayerDataProto>(request.poi_id()).mutable_outpost_info();
            if (outpost.active()) return reply.ALREADY_BUILT;
            // Paid after the check for an outpost that stands already, so nobody pays twice for
            // the same one.
            if (!player.Pay(onlyResources)) return reply.NOT_ENOUGH_RESOURCES;
            outpost.set_active(true);
            outpost.set_timestamp(player.World.Seconds());
            outpost.set_status(outpost.CONTRIBUTED);
            player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().outpost_contribute_xp());
            player.Did<Quest::PlaceOutpostsObjective>();
            reply.set_poi_id(request.poi_id());
            return reply.SUCCESS;
        }),
        // The request's number of contributions is 0: the cards count.
        On<Method::CONTRIBUTE_TO_TOWN_HALL>([](Player& player, const auto& request, auto& reply) {
            auto* town = Community::Of(player, request);
            if (!town) return reply.NOT_A_SETTLEMENT;
            if (request.card_uid().empty()) return reply.NOT_ENOUGH_RESOURCES;
            for (const std::string& uid : request.card_uid()) {
                const auto card = player.Take<CardItemProto>(uid);
                const auto* building = BuildingOf(player, card);
                // Only cards for the very building that serves as town hall are of use.
                if (!building || building->id() != town->town_hall().building_id()) return reply.WRONG_CARD;
                // Inside the loop, since an earlier card of the same request may have reached the
                // highest level.
                if (town->town_hall().level() >= HighestTownHall(player)) return reply.ALREADY_MAX_LEVEL;
                if (Fill(*town->mutable_town_hall())) {
                    // The town carries the level of its town hall as its own. It is set before
                    // Raise so that both agree when the board is laid out.
                    town->set_level(town->town_hall().level());
                    Raise(player, *town);
                }
                // Each card is credited by itself and becomes an entry of its own in the town's
                // log.
                Credit<Community>(player, request, card->id(), PointsFor(player, *card));
                player.Did<Quest::ContributeTownCentersObjective>(1, Community::kCounts);
            }
            *reply.mutable_town_hall() = town->town_hall();
            reply.set_settlement_level(town->level());
            return reply.SUCCESS;
        }),

        // A card of each resource is a contribution.
        On<Method::PURCHASE_TILE>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
            auto* town = Community::Of(player, request);
            auto* entry = town ? EntryOf(*town->mutable_tiles(), ToText(request.tile_id())) : nullptr;
            if (!town) return reply.NO_SETTLEMENT;
            if (!entry) return reply.NO_TILE;
            Rpc::HexTileProto& tile = *entry->mutable_value();
            if (tile.purchased()) return reply.ALREADY_PURCHASED;
            // A tile is set aside for one faction before anybody buys it, and the others cannot
            // contribute to it.
            if (tile.faction() != player.Account.player().faction()) return reply.FORBIDDEN;
            // How far out a tile may lie grows with the town hall: at level 1 up to 2 steps from
            // the middle, at level 2 up to 3.
            if (OrvexMath::CubeDistance(tile.index(), {}) > town->town_hall().level() + 1 ||
                request.contribution() <= 0)
                return reply.NOT_AVAILABLE;
            // A faction's land has to hang together, so one of the tiles beside this one must be
            // bought and its own.
            const bool reachable = std::ranges::any_of(Neighbors(tile.index()), [&](const auto& next) {
                const auto* other = EntryOf(town->tiles(), ToText(next));
                return other && other->value().purchased() && other->value().faction() == tile.faction();
            });
            if (!reachable) return reply.NO_NEARBY_TILE_PURCHASED;

            // Takes no more than the tile still needs. With 5 required and 3 contributed, an offer
            // of 4 counts, and is paid for, as 2.
            const int times =
                std::min(request.contribution(), tile.required_contributions() - tile.contributed());
            // The price of one contribution, one card of every resource; Pay multiplies it by the
            // number of times.
            CurrencyProto price;
            for (int type = Resource::GRAIN; type <= Resource::ORE; ++type)
                AddAmount(price, Resource::ResourceType(type), kPiecesPerCard);
            if (!player.Pay(price, times)) return reply.NOT_ENOUGH_RESOURCES;
            tile.set_contributed(tile.contributed() + times);
            tile.set_purchased(tile.contributed() >= tile.required_contributions());
            // No card was used, so the id is empty. Five resources go into each contribution, so 2
            // of them are credited as 10 cards.
            Credit<Community>(player, request, "", times * ListValue(rules.contribution_rarity_vp()),
                              5 * times);
            player.Did<Quest::ContributeResourcesObjective>(5 * times);
            player.Did<Quest::ContributeResourcesToRevealTileObjective>(5 * times, Community::kCounts);
            // Finishing the tile is what counts as a purchase and shows on the map; contributions
            // before that do not.
            if (tile.purchased()) {
                player.Did<Quest::PurchaseTilesObjective>(1, Community::kCounts);
                ShowWork(player, *town, Rpc::CurrentConstructionProto::TILE_GROWTH);
            }
            *reply.mutable_tile() = tile;
            // Buying a tile can change what lies around it. The reply already has its copy and
            // shows the tile as it was before this.
            LayOutBoard(*town, rules);
            return reply.SUCCESS;
        }),

        // Names no tile: the next one is that of the lowest level.
        On<Method::PURCHASE_PERSONAL_TILE>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
            auto* town = Golden::Of(player, request);
            if (!town) return reply.INVALID_SETTLEMENT;
            Rpc::HexTileProto* next = nullptr;
            // Of several tiles with the same lowest level, the first one met is taken.
            for (auto& entry : *town->mutable_tiles())
                if (!entry.value().purchased() && (!next || entry.value().level() < next->level()))
                    next = entry.mutable_value();
            if (!next) return reply.ALL_TILES_PURCHASED;
            // The level of a tile is also the level that the player needs for it, and picks its
            // price.
            if (player.Stats().level() < next->level()) return reply.PLAYER_LEVEL_TOO_LOW;
            if (!player.Pay(Resource::GOLD, ListValue(rules.personal_tile_gold_costs(), next->level())))
                return reply.NOT_ENOUGH_RESOURCES;
            next->set_purchased(true);
            // Paid in gold at one go, so the contributions are filled up to match a tile that is
            // bought.
            next->set_contributed(next->required_contributions());
            player.Did<Quest::PurchaseTilesObjective>(1, Golden::kCounts);
            *reply.mutable_tile() = *next;
            LayOutBoard(*town, rules);
            return reply.SUCCESS;
        }),

        On<Method::HARVEST_SETTLEMENT>(kHarvest<Community>),
        On<Method::HARVEST_PERSONAL_SETTLEMENT>(kHarvest<Golden>),
        On<Method::HARVEST_SOLO_SETTLEMENT>(kHarvest<Solo>),
        On<Method::COLLECT_BUILDING_REWARD>(kCollect<Community>),
        On<Method::COLLECT_PERSONAL_PLOT_REWARD>(kCollect<Golden>),

        // The card comes back.
        On<Method::DESTROY_PERSONAL_BUILDING>([](Player& player, const auto& request, auto& reply) {
            auto* town = Golden::Of(player, request);
            auto* plot = FindPlot(town, request.plot_id());
            const auto* building = BuildingOn(player, plot);
            if (!town) return reply.INVALID_SETTLEMENT;
            if (!plot) return reply.INVALID_PLOT;
            if (!building) return reply.INVALID_BUILDING;
            // A copy, because Clear wipes the index along with the building, its level and its
            // contributions. The plot must know its place again afterwards.
            const auto index = plot->index();
            plot->Clear();
            *plot->mutable_index() = index;
            // The building comes from the rules and not from the plot, so it can still be read
            // after the plot has been cleared.
            player.GiveCard(building->card_id());
            reply.set_returned_card_id(building->card_id());
            reply.set_cards_returned(1);
            *reply.mutable_plot() = *plot;
            return reply.SUCCESS;
        }),

        // A road leads both ways and lasts for a while. Each card of road wants one of lumber and one of
        // brick.
        On<Method::BUILD_ROAD>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::RoadPropertiesProto>();
            const auto faction = player.Account.player().faction();
            const int64_t now = player.World.Seconds();
            std::vector<Rpc::RoadProto*> ends;
            int64_t paces = 0;
            // Looks at the pair from either side. Both towns must exist and list each other, and
            // the road entry of the faction is remembered at each end to be written after the
            // payment.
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
            // One that was built today stands; older ones can be renewed.
            constexpr int64_t kDay = 86400;
            // With a duration of 7 days, a road built on day 10 lasts until day 17. It is refused
            // while its decay lies more than 6 days ahead, that is during its first day; from then
            // on it can be bought again for a full duration. One end is enough to look at, as both
            // are written together.
            if (int64_t(ends[0]->decay_time()) > now + int64_t(rules.road_duration()) - kDay)
                return reply.ROAD_EXISTS;
            const int cards = int(RoadCost(paces, rules.road_cost_paces(), rules.max_roads()));
            CurrencyProto price;
            price.set_road(cards);
            price.set_lumber(cards * kPiecesPerCard);
            price.set_brick(cards * kPiecesPerCard);
            // Nothing has been written to the road entries yet if the payment fails.
            if (!player.Pay(price)) return reply.NOT_ENOUGH_RESOURCES;
            auto& road = *reply.mutable_road();
            road.set_road_id(player.World.NewId());
            road.set_faction_color(faction);
            road.set_poi_id1(request.poi_id1());
            road.set_poi_id2(request.poi_id2());
            road.set_is_complete(true);
            road.set_decay_time(now + rules.road_duration());
            // The same id and decay at both ends make the two entries one road for the count
            // below.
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
            // Each road is noted at two towns, so ids are gathered in sets to count it once. With
            // a town given, only the roads that end there are looked at.
            std::map<int, std::set<std::string>> roads;
            for (const auto& [id, place] : player.World.State().map_objects())
                if (request.poi_id().empty() || request.poi_id() == id)
                    for (const auto& other :
                         place.object().static_object().settlement_info().nearby_settlements())
                        for (const auto& [faction, road] : other.value().road_per_faction())
                            if (int64_t(road.decay_time()) > now) roads[faction].insert(road.id());
            auto& counts = *reply.mutable_road_counts();
            // All three factions are named in the reply, with 0 for those that have no road.
            for (const auto faction : {Faction::RED, Faction::BLUE, Faction::YELLOW})
                (*counts.mutable_road_counts())[FactionColor_Name(faction)] = int64_t(roads[faction].size());
            counts.set_season_id(player.World.SeasonAfter().id());
            counts.set_region_id(request.region_id());
            counts.set_updated_time(now);
            return reply.SUCCESS;
        }),

        // Council and leaders by what they gave in all; the history begins with the latest.
        On<Method::GET_SETTLEMENT_CONTRIBUTIONS>([](Player& player, const auto& request, auto& reply) {
            constexpr int kHistory = 20;
            const MapObject* place = player.World.Place(request.settlement_id());
            if (!place) return reply.SETTLEMENT_NOT_FOUND;
            const auto log = ValueOr(player.World.State().contributions(), request.settlement_id());
            std::vector<Leaderboard::PlayerContributionProto> totals;
            // The totals are made from the log, so they reach as far back as the 200 entries that
            // Credit keeps. Entries are stored oldest first, which leaves each player with the
            // timestamp of their latest one.
            for (const auto& entry : log.contributions()) {
                auto* total = FirstOrNull(
                    totals, [&](const auto& other) { return other.player_id() == entry.player_id(); });
                // The pointer is good for this round only, as the vector may move its contents
                // when it grows.
                if (!total) (total = &totals.emplace_back())->set_player_id(entry.player_id());
                total->set_timestamp(entry.timestamp());
                total->set_count(total->count() + entry.count());
                total->set_vp(total->vp() + entry.vp());
                total->set_resources(total->resources() + entry.resources());
            }
            std::ranges::stable_sort(totals, std::greater(),
                                     &Leaderboard::PlayerContributionProto::resources);
            // The council keeps the order of the town's own list, with the mayor first. A member
            // with no entry left in the log is passed over.
            const auto& council = place->object().static_object().settlement_info().city_council_player_ids();
            for (const std::string& id : council)
                if (const auto* total =
                        FirstOrNull(totals, [&](const auto& other) { return other.player_id() == id; }))
                    *reply.add_council() = *total;
            reply.mutable_leaders()->Add(totals.begin(), totals.end());
            // Walks back from the newest entry and stops after 20. Since i is lowered within the
            // condition, a log of 3 gives entries 2, 1 and 0.
            for (int i = log.contributions_size(); i-- && reply.history_size() < kHistory;)
                *reply.add_history() = log.contributions(i);
            return reply.SUCCESS;
        }),

        On<Method::TRACK_BUILDING_PROGRESS>([](Player& player, const auto& request, auto& reply) {
            const MapObject* place = player.World.Place(request.settlement_id());
            if (!place || !place->object().static_object().has_settlement_info())
                return reply.INVALID_SETTLEMENT;
            const auto& object = place->object().static_object();
            if (!EntryOf(object.settlement_info().plots(), ToText(request.plot_id())))
                return reply.INVALID_PLOT;
            // One record for each settlement holds all the plots that the player follows there.
            // Name, picture and position are copied into it and brought up to date with each
            // further plot.
            auto& tracked = player.Change<TrackedBuildingSettlementProto>(request.settlement_id());
            tracked.set_settlement_name(object.title());
            tracked.set_settlement_image_url(object.image_url());
            tracked.set_lat_degrees(place->place().lat_degrees());
            tracked.set_lon_degrees(place->place().lon_degrees());
            // A plot that is tracked already is not added again, and the call still succeeds.
            // Indexes are compared by their text.
            if (std::ranges::count(tracked.tracked_building(), ToText(request.plot_id()),
                                   [](const auto& plot) { return ToText(plot); }) == 0)
                *tracked.add_tracked_building() = request.plot_id();
            return reply.SUCCESS;
        }),
        On<Method::UNTRACK_BUILDING_PROGRESS>([](Player& player, const auto& request, auto& reply) {
            // Asked first with Find, since Change would make a record for a settlement that was
            // not tracked.
            if (!player.Find<TrackedBuildingSettlementProto>(request.settlement_id()))
                return reply.INVALID_SETTLEMENT;
            auto& plots = *player.Change<TrackedBuildingSettlementProto>(request.settlement_id())
                               .mutable_tracked_building();
            const auto plot = std::ranges::find(plots, ToText(request.plot_id()),
                                                [](const auto& other) { return ToText(other); });
            if (plot == plots.end()) return reply.INVALID_PLOT;
            plots.erase(plot);
            // A record without plots is removed, so a settlement counts as tracked only while one
            // of its plots is.
            if (plots.empty()) player.Remove<TrackedBuildingSettlementProto>(request.settlement_id());
            return reply.SUCCESS;
        }),
        On<Method::GET_PLAYER_TRACKED_BUILDINGS>([](Player& player, const auto& request, auto& reply) {
            const MapObject* place = player.World.Place(request.settlement_id());
            const auto* tracked = player.Find<TrackedBuildingSettlementProto>(request.settlement_id());
            if (!place) return reply.INVALID_SETTLEMENT;
            // Tracking nothing is no error; the list is simply empty.
            if (!tracked) return reply.SUCCESS;
            const auto& plots = place->object().static_object().settlement_info().plots();
            // Only the indexes are stored, so the plots are read from the town as they are now.
            // One that the town no longer has is left out.
            for (const auto& index : tracked->tracked_building())
                if (const auto* plot = EntryOf(plots, ToText(index)))
                    *reply.add_tracked_building() = plot->value();
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
