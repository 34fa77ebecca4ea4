/*
 * Lets towns grow: contributions to town halls, tiles bought, outposts placed, and the list of who
 * gave what. Community towns are shared and their contributions earn credit, while Golden ones are
 * personal and are raised and widened with the player's own means. A handler typically finds the
 * town or place, checks the request, takes payment, changes the town, counts the quests and copies
 * the new state into the reply. Statuses are returned at the first check that fails, so the order
 * of the checks decides which reason the client sees.
 */
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/Currency.h"
#include "standins/server/Actions.h"
#include "standins/server/TownWork.h"

namespace Orvex::StandIns {

using namespace Inventory;
using Building::BuildingProto;
using Resource::CurrencyProto;

Actions GrowthRules() {
    static constexpr ActionRow kRows[] = {
        // The request's number of contributions is 0: the cards count.
        InSeason<Method::CONTRIBUTE_TO_TOWN_HALL>([](Player& player, const auto& request, auto& reply) {
            auto* town = Community::Of(player, request);
            if (!town) return reply.NOT_A_SETTLEMENT;
            if (request.card_uid().empty()) return reply.NOT_ENOUGH_RESOURCES;
            // Cards are played one at a time, each with its own support, credit and quest step,
            // and the first that doesn't fit ends the request. Three good cards count as three
            // contributions.
            for (const std::string& uid : request.card_uid()) {
                const auto card = player.PlayCard(uid);
                const auto* building = BuildingOf(player, card);
                // WRONG_CARD stands both for a card without a building and for one whose building
                // isn't this town's hall. Past this check the card can be read for its id and
                // points.
                if (!building || building->id() != town->town_hall().building_id()) return reply.WRONG_CARD;
                if (!Support(player, *town)) return reply.ALREADY_MAX_LEVEL;
                Credit<Community>(player, request, card->id(), PointsFor(player, *card));
                player.Did<Quest::ContributeTownCentersObjective>(1, Community::kCounts);
            }
            *reply.mutable_town_hall() = town->town_hall();
            // The settlement has a level of its own, told apart from the level inside the town
            // hall.
            reply.set_settlement_level(town->level());
            return reply.SUCCESS;
        }),
        On<Method::CONTRIBUTE_TO_PERSONAL_TOWNHALL>([](Player& player, const auto& request, auto& reply) {
            auto* town = Golden::Of(player, request);
            const auto* centre = player.World.Rule<BuildingProto>(Known::Buildings.TownCenter);
            // A missing building rule is answered like a missing town, since without it there is
            // no price. Zero or negative contributions are turned away here, as the loop would
            // otherwise succeed without doing anything.
            if (!town || !centre || request.contributions() <= 0) return reply.INVALID_SETTLEMENT;
            // Each round pays one full upgrade bundle and then supports the hall once, so 3
            // contributions cost three bundles and move the quest by 3.
            for (int i = 0; i < request.contributions(); ++i) {
                if (!player.Pay(centre->upgrade_cost().resource_bundle())) return reply.NOT_ENOUGH_RESOURCES;
                if (!Support(player, *town)) return reply.INVALID_SETTLEMENT;
                player.Did<Quest::ContributeTownCentersObjective>(1, Golden::kCounts);
            }
            *reply.mutable_town_hall() = town->town_hall();
            return reply.SUCCESS;
        }),
        On<Method::UPGRADE_PERSONAL_TOWNHALL>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
            auto* town = Golden::Of(player, request);
            // The limit is checked before any gold is taken; a hall already at max_level can't be
            // raised further.
            if (!town || town->town_hall().level() >= rules.max_level()) return reply.UNAVAILABLE;
            auto& centre = *town->mutable_town_hall();
            // The price goes by the level being left, so it has to be paid before the level is
            // raised.
            if (!player.Pay(Resource::GOLD, Golden::GoldCost(rules, centre.level()))) return reply.FORBIDDEN;
            centre.set_level(centre.level() + 1);
            // What was contributed belonged to the old level; the new one starts from nothing.
            centre.set_contributed(0);
            Raise(player, *town);
            *reply.mutable_town_hall() = town->town_hall();
            return reply.SUCCESS;
        }),

        // A card of each resource is a contribution.
        InSeason<Method::PURCHASE_TILE>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
            auto* town = Community::Of(player, request);
            // The tile is looked up only if there is a town, as the lookup reads the town's tiles.
            // The two errors below then tell which of them was missing.
            auto* entry = town ? EntryOf(*town->mutable_tiles(), ToText(request.tile_id())) : nullptr;
            if (!town) return reply.NO_SETTLEMENT;
            if (!entry) return reply.NO_TILE;
            Rpc::HexTileProto& tile = *entry->mutable_value();
            if (tile.purchased()) return reply.ALREADY_PURCHASED;
            if (tile.faction() != player.Account.player().faction()) return reply.FORBIDDEN;
            // Distance is counted from the middle of the board, and the hall's level sets how far
            // out tiles can be had. At level 1 a tile 2 steps away is within reach and one 3 steps
            // away is not.
            if (OrvexMath::CubeDistance(tile.index(), {}) > town->town_hall().level() + 1 ||
                request.contribution() <= 0)
                return reply.NOT_AVAILABLE;
            // The tile must touch one that the same faction has already purchased, so each
            // faction's land grows outward in one piece from what it holds.
            const bool reachable = std::ranges::any_of(Neighbors(tile.index()), [&](const auto& next) {
                const auto* other = EntryOf(town->tiles(), ToText(next));
                return other && other->value().purchased() && other->value().faction() == tile.faction();
            });
            if (!reachable) return reply.NO_NEARBY_TILE_PURCHASED;

            // Never more than the tile still lacks: with 10 required, 8 given and 5 offered, only
            // 2 are paid for and credited.
            const int times =
                std::min(request.contribution(), tile.required_contributions() - tile.contributed());
            CurrencyProto price;
            // Relies on the resource types from GRAIN to ORE having consecutive numbers.
            for (int type = Resource::GRAIN; type <= Resource::ORE; ++type)
                AddAmount(price, Resource::ResourceType(type), kPiecesPerCard);
            // The whole sum for all the times is paid at once, before the tile changes.
            if (!player.Pay(price, times)) return reply.NOT_ENOUGH_RESOURCES;
            tile.set_contributed(tile.contributed() + times);
            tile.set_purchased(tile.contributed() >= tile.required_contributions());
            // The card id is empty because resources are given here and no building card is
            // played.
            Credit<Community>(player, request, "", times * ListValue(rules.contribution_rarity_vp()),
                              5 * times);
            // Quests count cards rather than contributions: with times at 2 they move on by 10.
            player.Did<Quest::ContributeResourcesObjective>(5 * times);
            player.Did<Quest::ContributeResourcesToRevealTileObjective>(5 * times, Community::kCounts);
            // Reached just by the contribution that completes the tile, since a purchased tile is
            // refused further up.
            if (tile.purchased()) {
                player.Did<Quest::PurchaseTilesObjective>(1, Community::kCounts);
                ShowWork(player, *town, Rpc::CurrentConstructionProto::TILE_GROWTH);
            }
            *reply.mutable_tile() = tile;
            LayOutBoard(*town, rules);
            return reply.SUCCESS;
        }),
        // Names no tile: the next one is that of the lowest level.
        On<Method::PURCHASE_PERSONAL_TILE>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::SettlementPropertiesProto>();
            auto* town = Golden::Of(player, request);
            if (!town) return reply.INVALID_SETTLEMENT;
            // Finds the lowest level among the tiles not yet purchased. The comparison is strict,
            // so of several at the same level the first in the list is taken.
            Rpc::HexTileProto* next = nullptr;
            for (auto& entry : *town->mutable_tiles())
                if (!entry.value().purchased() && (!next || entry.value().level() < next->level()))
                    next = entry.mutable_value();
            if (!next) return reply.ALL_TILES_PURCHASED;
            // The tile's level serves both as the player level it needs and, below, as the place
            // in the list of gold prices.
            if (player.Stats().level() < next->level()) return reply.PLAYER_LEVEL_TOO_LOW;
            if (!player.Pay(Resource::GOLD, ListValue(rules.personal_tile_gold_costs(), next->level())))
                return reply.NOT_ENOUGH_RESOURCES;
            next->set_purchased(true);
            // Bought in one go, but filled up all the same, so that a purchased tile also has its
            // required contributions.
            next->set_contributed(next->required_contributions());
            player.Did<Quest::PurchaseTilesObjective>(1, Golden::kCounts);
            *reply.mutable_tile() = *next;
            LayOutBoard(*town, rules);
            return reply.SUCCESS;
        }),

        // A faction's banner beside a town costs resources of any kind.
        InSeason<Method::BUILD_OUTPOST>([](Player& player, const auto& request, auto& reply) {
            const int cost = player.World.Settings<Gmt::SettlementPropertiesProto>().outpost_resource_cost();
            const MapObject* place = player.World.Place(request.poi_id());
            if (!place) return reply.POI_NOT_FOUND;
            if (!place->object().static_object().has_settlement_info()) return reply.NOT_A_SETTLEMENT;
            // Rebuilds the offer from the resources between GRAIN and ORE alone. If the result
            // differs from what was sent, the request held some other currency and is refused.
            CurrencyProto onlyResources;
            for (int type = Resource::GRAIN; type <= Resource::ORE; ++type)
                AddAmount(onlyResources, Resource::ResourceType(type),
                          Amount(request.resources(), Resource::ResourceType(type)));
            if (onlyResources.SerializeAsString() != request.resources().SerializeAsString())
                return reply.UNEXPECTED_CURRENCY;
            // The total must match exactly; offering more is refused just like offering less. How
            // it is split among the resources doesn't matter.
            if (ResourceTotal(onlyResources) != cost) return reply.NOT_ENOUGH_CONTRIBUTIONS;
            auto& settlement = player.Change<SettlementPlayerDataProto>(request.poi_id());
            auto& outpost = *settlement.mutable_outpost_info();
            // Asked before Pay, so a second outpost at the same place costs nothing.
            if (outpost.active()) return reply.ALREADY_BUILT;
            if (!player.Pay(onlyResources)) return reply.NOT_ENOUGH_RESOURCES;
            outpost.set_active(true);
            outpost.set_timestamp(player.World.Seconds());
            outpost.set_status(outpost.CONTRIBUTED);
            // The place's title, description and image are copied into the player's own record of
            // the settlement.
            const auto& known = place->object().static_object();
            *settlement.mutable_location() = place->place();
            settlement.set_title(known.title());
            settlement.set_description(known.description());
            settlement.set_image_url(known.image_url());
            player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().outpost_contribute_xp());
            player.Did<Quest::PlaceOutpostsObjective>();
            reply.set_poi_id(request.poi_id());
            return reply.SUCCESS;
        }),

        // Council and leaders by what they gave in all; the history begins with the latest.
        On<Method::GET_SETTLEMENT_CONTRIBUTIONS>([](Player& player, const auto& request, auto& reply) {
            constexpr int kHistory = 20;
            const MapObject* place = player.World.Place(request.settlement_id());
            if (!place) return reply.SETTLEMENT_NOT_FOUND;
            const auto log = ValueOr(player.World.State().contributions(), request.settlement_id());
            // One total for each player, in the order of their first entry in the log. Entries of
            // A 10, B 5 and A 3 become A 13 and B 5.
            std::vector<Leaderboard::PlayerContributionProto> totals;
            for (const auto& entry : log.contributions()) {
                auto* total = FirstOrNull(
                    totals, [&](const auto& other) { return other.player_id() == entry.player_id(); });
                // Adding to the vector can move its elements, so the pointer is good for this
                // round only and is looked up anew in the next.
                if (!total) (total = &totals.emplace_back())->set_player_id(entry.player_id());
                // Overwritten each time, so the total carries the time of the player's last entry
                // in the log.
                total->set_timestamp(entry.timestamp());
                total->set_count(total->count() + entry.count());
                total->set_vp(total->vp() + entry.vp());
                total->set_resources(total->resources() + entry.resources());
            }
            // Who sits in the council stands before those who gave as much.
            const auto& council = place->object().static_object().settlement_info().city_council_player_ids();
            // Sorts by seat in the council; those without a seat all get the position past the
            // last one and keep their order. This has to come before the sort by resources, which
            // is stable and so leaves this order among equals. If A without a seat and B with one
            // both gave 50, B comes first.
            std::ranges::stable_sort(totals, {}, [&](const auto& total) {
                return std::ranges::find(council, total.player_id()) - council.begin();
            });
            std::ranges::stable_sort(totals, std::greater(),
                                     &Leaderboard::PlayerContributionProto::resources);
            // Follows the order of the seats, not of the amounts. Members who gave nothing have no
            // total and are left out.
            for (const std::string& id : council)
                if (const auto* total =
                        FirstOrNull(totals, [&](const auto& other) { return other.player_id() == id; }))
                    *reply.add_council() = *total;
            // Everyone who gave is listed here, council members included.
            reply.mutable_leaders()->Add(totals.begin(), totals.end());
            // Counts down from the end of the log: of 25 entries it takes the indexes 24 to 5.
            // With an empty log the condition fails at once.
            for (int i = log.contributions_size(); i-- && reply.history_size() < kHistory;)
                *reply.add_history() = log.contributions(i);
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
