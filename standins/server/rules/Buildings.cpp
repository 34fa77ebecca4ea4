/*
 * Lets players build, upgrade, destroy and track buildings on the plots of settlements. The
 * templates kBuild, Advance and kContribute hold the steps shared by the kinds of settlement;
 * their Kind argument finds the town, sets the gold cost and decides which quest goals count. A
 * request leads to a town, then a plot, then its building, and the played card has to match. Once
 * a level is reached, Complete is called with the new level, and experience and quests follow.
 */
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "standins/server/Actions.h"
#include "standins/server/TownWork.h"

namespace Orvex::StandIns {
namespace {

using namespace Inventory;

// The faction has bought a tile beside it.
bool IsReached(const Rpc::SettlementProto& town, const Rpc::BuildPlotProto& plot,
               Faction::FactionColor faction) {
    // One bought tile of the faction is enough. A face without a tile entry, an unsold tile or one
    // of another faction does not count.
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
    // The town is not tested on its own: a missing one has to show up as a missing plot, which the
    // check below catches before *town is used.
    auto* plot = FindPlot(town, request.plot_id());
    const auto card = player.PlayCard(request.card_uid());
    // A building is found only through a played card, so once this is tested the card can be read
    // below.
    const auto* building = BuildingOf(player, card);
    if (!plot || !plot->building_id().empty() || !building) return false;
    const auto own = player.Account.player().faction();
    // A plot without a faction is open to anyone; a claimed one only to its own faction.
    if (plot->faction() && plot->faction() != own) return false;
    // Golden settlements know neither bought tiles nor claims, so both steps are left out for
    // them.
    if constexpr (!std::is_same_v<Kind, Golden>) {
        if (!IsReached(*town, *plot, own)) return false;
        plot->set_faction(own);
    }
    // Paid last, after every other reason to refuse. The 0 stands for the level before building;
    // UPGRADE_PERSONAL_PLOT passes the current level in the same place.
    if (!player.Pay(Resource::GOLD, Kind::GoldCost(rules, 0))) return false;
    plot->set_building_id(building->id());
    plot->set_level(1);
    // At least one contribution is always required, even if the rules give an upgrade amount of 0.
    plot->set_required_contributions(std::max(1, building->upgrade_cost().amount()));
    Complete(player, *town, *building, 1);
    Credit<Kind>(player, request, card->id(), PointsFor(player, *card));
    player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().build_plot_xp());
    player.Did<Quest::StartAnyBuildingsObjective>(1, Kind::kCounts);
    // A goal with a tier accepts any building of that tier, for example every building of tier 2;
    // without a tier it must name this very building.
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
    // Looked up anew for each card, so the level test below sees what the previous card changed.
    auto* town = Kind::Of(player, request);
    auto* plot = FindPlot(town, request.plot_id());
    const auto* building = BuildingOn(player, plot);
    const auto card = player.PlayCard(cardUid);
    // Comparing pointers is enough, because both sides are meant to lead to the same rule entry.
    // The null test comes first, or two missing buildings would count as equal.
    if (!building || BuildingOf(player, card) != building || plot->level() >= building->max_level())
        return false;
    (*plot->mutable_player_contributions())[player.Id] += 1;
    // Fill tells whether this contribution completed the level. It has to run before Complete,
    // which is given the plot's level as it then stands.
    plot->set_is_upgrading(!Fill(*plot));
    if (!plot->is_upgrading()) {
        Complete(player, *town, *building, plot->level());
        if constexpr (std::is_same_v<Kind, Community>) TellHelpers(player, request.poi_id(), *plot);
        player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().upgrade_building_xp());
        player.Did<Quest::StartUpgradeBuildingsObjective>();
    }
    // Credit is given for every card, but the experience above only for the card that completes a
    // level.
    Credit<Kind>(player, request, card->id(), PointsFor(player, *card));
    player.Did<Quest::ContributeBuildingsObjective>(1, Kind::kCounts);
    return true;
}
template <class Kind>
constexpr auto kContribute = [](Player& player, const auto& request, auto& reply) {
    if (request.card_uid().empty()) return false;
    // Cards are used in the order sent, and the first refused one ends the request. A card may
    // complete a level and the next one then counts towards the following level, unless the
    // building has reached its maximum.
    for (const std::string& uid : request.card_uid())
        if (!Advance<Kind>(player, request, uid)) return false;
    *reply.mutable_build_plot() = *FindPlot(Kind::Of(player, request), request.plot_id());
    return true;
};

}  // namespace

// Rows that add to community or golden buildings go through InSeason; solo building, destroying
// and tracking use plain On.
Actions BuildingRules() {
    static constexpr ActionRow kRows[] = {
        InSeason<Method::BUILD_SETTLEMENT_PLOT>(kBuild<Community>),
        InSeason<Method::BUILD_PERSONAL_PLOT>(kBuild<Golden>),
        On<Method::BUILD_SOLO_PLOT>(kBuild<Solo>),
        InSeason<Method::CONTRIBUTE_TO_BUILDING>(kContribute<Community>),
        On<Method::CONTRIBUTE_TO_SOLO_BUILDING>(kContribute<Solo>),
        // Begins a level with a card and what that cost; more cards contribute the rest.
        InSeason<Method::UPGRADE_BUILDING>([](Player& player, const auto& request, auto& reply) {
            // Only looks at the card to learn its cost. It must still be held afterwards, because
            // Advance plays it.
            const auto* held = player.Find<CardItemProto>(request.card_uid());
            const auto* card = player.World.Rule<Card::CardProto>(held ? held->id() : "");
            if (!card || !player.Pay(card->cost().resource_bundle()) ||
                !Advance<Community>(player, request, request.card_uid()))
                return false;
            *reply.mutable_build_plot() = *FindPlot(Community::Of(player, request), request.plot_id());
            return true;
        }),
        // At home a card and gold make the next level at once.
        InSeason<Method::UPGRADE_PERSONAL_PLOT>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
            auto* town = Golden::Of(player, request);
            auto* plot = FindPlot(town, request.plot_id());
            const auto* building = BuildingOn(player, plot);
            const auto card = player.PlayCard(request.card_uid());
            // The gold is taken only when all else fits. The price follows the level before the
            // upgrade, so going from 2 to 3 costs GoldCost for 2.
            if (!building || BuildingOf(player, card) != building || plot->level() >= building->max_level() ||
                !player.Pay(Resource::GOLD, Golden::GoldCost(rules, plot->level())))
                return false;
            plot->set_level(plot->level() + 1);
            // Contributions gathered so far do not carry over into the new level.
            plot->set_contributed(0);
            Complete(player, *town, *building, plot->level());
            player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().upgrade_building_xp());
            player.Did<Quest::StartUpgradeBuildingsObjective>();
            *reply.mutable_plot() = *plot;
            return true;
        }),
        // Golden settlements also grow by resources alone.
        InSeason<Method::CONTRIBUTE_TO_PERSONAL_PLOT>([](Player& player, const auto& request, auto& reply) {
            auto* town = Golden::Of(player, request);
            auto* plot = FindPlot(town, request.plot_id());
            const auto* building = BuildingOn(player, plot);
            // The lookups above run even if an earlier one found nothing; these tests then name
            // the first thing missing, from town to building.
            if (!town) return reply.INVALID_SETTLEMENT;
            if (!plot) return reply.INVALID_PLOT;
            if (!building || request.contributions() <= 0) return reply.INVALID_BUILDING;
            // Each contribution is checked and paid singly, since Fill may raise the level on the
            // way. If the first of two completes the highest level, the second returns
            // INVALID_BUILDING before it is paid.
            for (int i = 0; i < request.contributions(); ++i) {
                if (plot->level() >= building->max_level()) return reply.INVALID_BUILDING;
                if (!player.Pay(building->upgrade_cost().resource_bundle()))
                    return reply.NOT_ENOUGH_RESOURCES;
                if (Fill(*plot)) Complete(player, *town, *building, plot->level());
                player.Did<Quest::ContributeBuildingsObjective>(1, Golden::kCounts);
            }
            *reply.mutable_plot() = *plot;
            return reply.SUCCESS;
        }),
        // The card comes back.
        On<Method::DESTROY_PERSONAL_BUILDING>([](Player& player, const auto& request, auto& reply) {
            auto* town = Golden::Of(player, request);
            auto* plot = FindPlot(town, request.plot_id());
            const auto* building = BuildingOn(player, plot);
            if (!town) return reply.INVALID_SETTLEMENT;
            if (!plot) return reply.INVALID_PLOT;
            if (!building) return reply.INVALID_BUILDING;
            // A copy, because Clear wipes the index too. Without putting it back the empty plot
            // would have lost its position.
            const auto index = plot->index();
            plot->Clear();
            *plot->mutable_index() = index;
            // One card comes back, whatever level the building had reached.
            player.GiveCard(building->card_id());
            reply.set_returned_card_id(building->card_id());
            reply.set_cards_returned(1);
            *reply.mutable_plot() = *plot;
            return reply.SUCCESS;
        }),

        On<Method::TRACK_BUILDING_PROGRESS>([](Player& player, const auto& request, auto& reply) {
            const MapObject* place = player.World.Place(request.settlement_id());
            if (!place || !place->object().static_object().has_settlement_info())
                return reply.INVALID_SETTLEMENT;
            const auto& object = place->object().static_object();
            if (!EntryOf(object.settlement_info().plots(), ToText(request.plot_id())))
                return reply.INVALID_PLOT;
            // One record for each settlement. Its name, picture and position are refreshed each
            // time another plot is tracked.
            auto& tracked = player.Change<TrackedBuildingSettlementProto>(request.settlement_id());
            tracked.set_settlement_name(object.title());
            tracked.set_settlement_image_url(object.image_url());
            tracked.set_lat_degrees(place->place().lat_degrees());
            tracked.set_lon_degrees(place->place().lon_degrees());
            // Indexes are compared in their text form. Tracking the same plot twice succeeds but
            // leaves a single entry.
            if (std::ranges::count(tracked.tracked_building(), ToText(request.plot_id()),
                                   [](const auto& plot) { return ToText(plot); }) == 0)
                *tracked.add_tracked_building() = request.plot_id();
            return reply.SUCCESS;
        }),
        On<Method::UNTRACK_BUILDING_PROGRESS>([](Player& player, const auto& request, auto& reply) {
            // Find asks first, so a settlement that is not tracked is refused before Change is
            // called for it.
            if (!player.Find<TrackedBuildingSettlementProto>(request.settlement_id()))
                return reply.INVALID_SETTLEMENT;
            auto& plots = *player.Change<TrackedBuildingSettlementProto>(request.settlement_id())
                               .mutable_tracked_building();
            const auto plot = std::ranges::find(plots, ToText(request.plot_id()),
                                                [](const auto& other) { return ToText(other); });
            if (plot == plots.end()) return reply.INVALID_PLOT;
            plots.erase(plot);
            // The record goes with its last plot. plots refers into that record and must not be
            // used after this.
            if (plots.empty()) player.Remove<TrackedBuildingSettlementProto>(request.settlement_id());
            return reply.SUCCESS;
        }),
        On<Method::GET_PLAYER_TRACKED_BUILDINGS>([](Player& player, const auto& request, auto& reply) {
            const MapObject* place = player.World.Place(request.settlement_id());
            const auto* tracked = player.Find<TrackedBuildingSettlementProto>(request.settlement_id());
            if (!place) return reply.INVALID_SETTLEMENT;
            // Tracking nothing here is no error; the reply is just empty.
            if (!tracked) return reply.SUCCESS;
            const auto& plots = place->object().static_object().settlement_info().plots();
            // The plots are read from the settlement now, so the reply shows their current state.
            // A tracked index without a plot is skipped.
            for (const auto& index : tracked->tracked_building())
                if (const auto* plot = EntryOf(plots, ToText(index)))
                    *reply.add_tracked_building() = plot->value();
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
