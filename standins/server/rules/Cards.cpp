/*
 * Handles cards: buying, crafting, researching, revealing and salvaging them, and playing them as
 * boosts. Cards that can be built are described by the rules, while the player's catalogue says
 * which are unlocked and the stats hold the current research offers. UNLOCK_CARD uses up an offer
 * and calls OfferResearch to fill the gap. Boosts for places are made by Boost and stored by Put,
 * both for played cards and for the city council; boosts for players are kept as records of the
 * player.
 */
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/gamemaster/ValueList.h"
#include "services/inventory/Boosts.h"
#include "standins/server/Actions.h"
#include "standins/server/Settlement.h"

namespace Orvex::StandIns {
namespace {

using namespace Inventory;
using Card::CardProto;

// The rarity serves as index into the costs, so their order must follow the enum. Values outside
// are clamped: 7 costs as much as 4, the legendary price, and -1 as much as 0.
int ResearchCost(const Gmt::CardPropertiesProto& rules, Rarity::Rarity rarity) {
    const uint32_t costs[] = {rules.common_unlock_rp_cost(), rules.uncommon_unlock_rp_cost(),
                              rules.rare_unlock_rp_cost(), rules.epic_unlock_rp_cost(),
                              rules.legendary_unlock_rp_cost()};
    return int(costs[std::clamp<int>(rarity, 0, 4)]);
}

// Buildings that are neither known nor on offer come up for research, the common ones first.
void OfferResearch(Player& player) {
    const int most = int(player.World.Settings<Gmt::CardPropertiesProto>().max_unlockable_cards());
    std::vector<const CardProto*> cards;
    for (const CardProto& card : player.World.Rules().card())
        if (CanBeResearched(card)) cards.push_back(&card);
    // A stable sort, so cards of equal rarity keep the order they have in the rules and the offers
    // come out the same each time.
    std::ranges::stable_sort(cards, {}, &CardProto::rarity);
    auto& offers = *player.Change<PlayerStatsProto>().mutable_unlockable_cards();
    for (const CardProto* card : cards) {
        const auto* known = player.Find<CatalogCardProto>(card->id());
        // Offers already made stay and count towards the limit. With a limit of 3 and two offers
        // standing, there is room for one more. The size is tested again for each card, as the
        // list grows in this loop.
        if (offers.size() < most && !(known && known->unlocked())) AddOnce(offers, card->id());
    }
}

// How long a boost for players lasts.
int Lifetime(const Gmt::ModifierPropertiesProto& rules, const CardProto& card) {
    // The lifetime is picked from a list by the card's rarity. Kinds that do not work on players
    // give 0, which APPLY_PLAYER_BOOST answers with INVALID_MODIFIER.
    switch (card.modifier_type()) {
        case Modifier::PLAYER_SCROLLS:
            return ListValue(rules.player_scroll_lifetime_seconds(), card.rarity());
        case Modifier::SCOUT:
            return ListValue(rules.scout_lifetime_seconds(), card.rarity());
        case Modifier::DOUBLE_XP:
            return ListValue(rules.double_xp_lifetime_seconds(), card.rarity());
        case Modifier::PARK_HARVEST:
            return ListValue(rules.park_harvest_lifetime_seconds(), card.rarity());
        default:
            return 0;
    }
}

// Holds what all place boosts have in common. Card id and rarity are added by kBoostPlace; a
// council boost has neither, since no card is played for it.
Modifier::ModifierProto Boost(const Player& player, Modifier::ModifierType type) {
    Modifier::ModifierProto boost;
    boost.set_type(type);
    boost.set_started(player.World.Seconds());
    boost.set_player_id(player.Id);
    return boost;
}

// Clients name a tile "1,-2,1".
std::string KeyOf(const std::string& tileId) {
    // Reading and writing the index again gives the form used as key in the tile map. Text that
    // cannot be read gives an empty key.
    const auto face = ParseHex<HexFaceIndex>(tileId);
    return face ? ToText(*face) : "";
}

// A boost works on the whole place, or on one of its tiles. It takes the place of an older one of its kind.
void Put(Rpc::StaticMapEntity& place, const Modifier::ModifierProto& boost, const std::string& tileKey) {
    // A matching tile takes the boost for itself, and its map keyed by type replaces an older one
    // of the kind. Without a match the boost falls through to the whole place, so callers that
    // need a tile must check for it first.
    if (place.has_settlement_info())
        if (auto* tile = EntryOf(*place.mutable_settlement_info()->mutable_tiles(), tileKey)) {
            (*tile->mutable_value()->mutable_modifiers())[boost.type()] = boost;
            return;
        }
    auto& running = *place.mutable_modifiers();
    // The place keeps a plain list, which would take duplicates, so the older boost of this type
    // is removed by hand before the new one is added.
    running.erase(std::remove_if(running.begin(), running.end(),
                                 [&](const auto& other) { return other.type() == boost.type(); }),
                  running.end());
    *running.Add() = boost;
}

// Settlements accept two types and every other place the other two: CHIT_WILDCARD works in a
// settlement but not at a resource centre.
bool WorksAt(Rpc::StaticMapEntity::StaticTypeCase place, Modifier::ModifierType type) {
    return place == Rpc::StaticMapEntity::kSettlementInfo
               ? type == Modifier::SETTLEMENT_DICE_COOLDOWN || type == Modifier::CHIT_WILDCARD
               : type == Modifier::PLENTIFUL_HARVEST || type == Modifier::PRODUCTIVITY;
}

// A card that boosts a settlement or a resource centre, for everybody who harvests there.
template <Rpc::StaticMapEntity::StaticTypeCase Kind>
constexpr auto kBoostPlace = [](Player& player, const auto& request, auto& reply) {
    const MapObject* place = player.World.Place(request.poi_id());
    const auto card = player.PlayCard(request.card_uid());
    const auto* data = player.World.Rule<CardProto>(card ? card->id() : "");
    if (!place) return reply.POI_NOT_FOUND;
    if (!card) return reply.CARD_ITEM_NOT_FOUND;
    // Each of the two methods accepts only its own kind of place, so a settlement card cannot be
    // played through the resource centre request.
    if (place->object().static_object().static_type_case() != Kind || !data ||
        !WorksAt(Kind, data->modifier_type()))
        return reply.INVALID_MODIFIER;
    std::string tileKey;
    // Only settlements have tiles. For a resource centre the key stays empty, and its request
    // needs no tile_id field for this to compile.
    if constexpr (Kind == Rpc::StaticMapEntity::kSettlementInfo) {
        tileKey = KeyOf(request.tile_id());
        const auto& tiles = place->object().static_object().settlement_info().tiles();
        // The wildcard belongs to a tile and must name one that exists. The dice boost may come
        // without, and then covers the whole settlement.
        if (data->modifier_type() == Modifier::CHIT_WILDCARD && !EntryOf(tiles, tileKey))
            return reply.TILE_MISSING;
    }
    Modifier::ModifierProto boost = Boost(player, data->modifier_type());
    boost.set_card_id(data->id());
    boost.set_rarity(data->rarity());
    // place is read-only and served for the checks; the change goes through EditPlace.
    Put(*player.World.EditPlace(request.poi_id())->mutable_object()->mutable_static_object(), boost, tileKey);
    player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().apply_boost_xp());
    return reply.SUCCESS;
};

}  // namespace

// The rows answer with the status of the first check that fails, so the order of the checks
// decides which one a client sees.
Actions CardRules() {
    static constexpr ActionRow kRows[] = {
        On<Method::BUY_CARD>([](Player& player, const auto& request, auto& reply) {
            const auto* card = player.World.Rule<CardProto>(request.card_id());
            // A card without a cost is not for sale, rather than free. Payment is tried last, only
            // for a card that can be sold.
            if (!card || !card->has_cost() || !player.Pay(card->cost().resource_bundle()))
                return reply.FORBIDDEN;
            player.GiveCard(card->id());
            return reply.SUCCESS;
        }),

        On<Method::CRAFT_CARD>([](Player& player, const auto& request, auto& reply) {
            // A copy, since the request is constant. The single id joins the list at its end, so
            // both forms of the request share the loop.
            auto ids = request.card_ids();
            if (!request.card_id().empty()) *ids.Add() = request.card_id();
            for (const std::string& id : ids) {
                const auto* card = player.World.Rule<CardProto>(id);
                const auto* plan = player.Find<CatalogCardProto>(id);
                if (!card) return reply.CARD_NOT_FOUND;
                if (!plan || !plan->unlocked()) return reply.NOT_UNLOCKED;
                // Tested again for each card, because the cards given before it in the same
                // request also take up room.
                if (!player.HasRoomFor(*card)) return reply.INVENTORY_FULL;
                if (!player.Pay(card->cost().resource_bundle())) return reply.NOT_ENOUGH_RESOURCES;
                player.GiveCard(id);
                player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().craft_card_xp());
                // A goal that names no card counts any crafted one; otherwise the id must be its
                // single card or in its list.
                player.Did<Quest::CraftCardObjective>(1, [&](const auto& goal) {
                    return (goal.card_id().empty() && goal.card_ids().empty()) || goal.card_id() == id ||
                           std::ranges::count(goal.card_ids(), id);
                });
            }
            // An empty request never enters the loop and must not pass for a success.
            return ids.empty() ? reply.CARD_NOT_FOUND : reply.SUCCESS;
        }),

        On<Method::UNLOCK_CARD>([](Player& player, const auto& request, auto& reply) {
            const std::string& id = request.card_id();
            const auto* card = player.World.Rule<CardProto>(id);
            const auto* plan = player.Find<CatalogCardProto>(id);
            if (!card) return reply.UNKNOWN_CARD;
            if (plan && plan->unlocked()) return reply.ALREADY_UNLOCKED;
            auto& stats = player.Change<PlayerStatsProto>();
            // Only a card on offer can be unlocked, even if the player could pay for another.
            const auto offer = std::ranges::find(*stats.mutable_unlockable_cards(), id);
            if (offer == stats.unlockable_cards().end()) return reply.NOT_UNLOCKABLE;
            const auto& rules = player.World.Settings<Gmt::CardPropertiesProto>();
            if (!player.Pay(Resource::RESEARCH_POINT, ResearchCost(rules, card->rarity())))
                return reply.NOT_ENOUGH_RP;
            stats.mutable_unlockable_cards()->erase(offer);
            stats.set_unlocked_card_count(stats.unlocked_card_count() + 1);
            auto& known = player.Change<CatalogCardProto>(id);
            known.set_unlocked(true);
            known.set_acquisition_time(player.World.Seconds());
            // Must come after the offer is erased and the card marked as unlocked: the first makes
            // room, the second keeps the same card from being offered again. With three offers and
            // a limit of 3, two remain and one new card can move up.
            OfferResearch(player);
            player.Did<Quest::UnlockCardObjective>(1, [&](const auto& goal) {
                return (goal.card_id().empty() && goal.card_ids().empty()) || goal.card_id() == id ||
                       std::ranges::count(goal.card_ids(), id);
            });
            return reply.SUCCESS;
        }),

        On<Method::REVEAL_CARD>([](Player& player, const auto& request, auto& reply) {
            // Asks with Find first, so that Change is only called for a card the player holds.
            if (!player.Find<CardItemProto>(request.card_uid())) return reply.NOT_FOUND;
            player.Change<CardItemProto>(request.card_uid()).set_revealed(true);
            player.Score(Leaderboard::CARD_REVEALED, 1);
            return reply.SUCCESS;
        }),

        On<Method::SALVAGE_CARD>([](Player& player, const auto& request, auto& reply) {
            auto uids = request.card_uids();
            if (!request.card_uid().empty()) *uids.Add() = request.card_uid();
            for (const std::string& uid : uids) {
                // Takes the card out of the inventory; the local value still gives its rarity
                // afterwards. A card whose rule is gone can be salvaged too, since the ban below
                // needs a rule.
                const auto card = player.Take<CardItemProto>(uid);
                const auto* data = player.World.Rule<CardProto>(card ? card->id() : "");
                if (!card) return reply.NOT_FOUND;
                if (data && data->not_salvageable()) return reply.FORBIDDEN;
                player.GiveSalvage(card->rarity());
                player.Did<Quest::SalvageCardsObjective>();
            }
            return uids.empty() ? reply.NO_CARDS : reply.SUCCESS;
        }),

        On<Method::APPLY_PLAYER_BOOST>([](Player& player, const auto& request, auto& reply) {
            const auto card = player.PlayCard(request.card_uid());
            const auto* data = player.World.Rule<CardProto>(card ? card->id() : "");
            if (!card) return reply.CARD_ITEM_NOT_FOUND;
            if (!data) return reply.CARD_DATA_NOT_FOUND;
            if (data->type() != Card::MODIFIER_CARD) return reply.WRONG_CARD_TYPE;
            // Zero means that this kind of boost does not work on players, for example one made
            // for settlements.
            const int lifetime = Lifetime(player.World.Settings<Gmt::ModifierPropertiesProto>(), *data);
            if (!lifetime) return reply.INVALID_MODIFIER;
            // One record for each modifier type, so boosts of different kinds run side by side. A
            // second one of the same kind is refused while the first is running, not added to its
            // time.
            auto& boost = player.Change<PlayerBoostProto>(int(data->modifier_type()));
            if (IsRunning(boost.start_time(), lifetime, player.World.Seconds()))
                return reply.ALREADY_IN_EFFECT;
            boost.set_start_time(player.World.Seconds());
            boost.set_rarity(data->rarity());
            player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().apply_boost_xp());
            return reply.SUCCESS;
        }),

        On<Method::APPLY_SETTLEMENT_BOOST>(kBoostPlace<Rpc::StaticMapEntity::kSettlementInfo>),
        On<Method::APPLY_RESOURCE_CENTER_BOOST>(kBoostPlace<Rpc::StaticMapEntity::kResourceCenterInfo>),

        // The mayor and the council have boosts of their own, a few for each term.
        On<Method::APPLY_CITY_COUNCIL_BOOST>([](Player& player, const auto& request, auto& reply) {
            constexpr int kBoostsPerTerm = 3;
            auto* settlement = Community::Of(player, request);
            if (!settlement) return reply.POI_NOT_FOUND;
            // Membership is decided by the settlement's own list of council ids.
            if (!std::ranges::count(settlement->city_council_player_ids(), player.Id))
                return reply.NOT_A_MEMBER;
            const auto type = request.modifier_type();
            if (type != Modifier::MAYOR_DICE_ROLL && type != Modifier::COUNCIL_DICE_ROLL &&
                type != Modifier::COUNCIL_CHIT_WILDCARD)
                return reply.INVALID_MODIFIER;
            const std::string tileKey = KeyOf(request.tile_id());
            // Only the council's wildcard has to name a tile. The dice boosts go to the whole
            // settlement if the key matches none.
            if (type == Modifier::COUNCIL_CHIT_WILDCARD && !EntryOf(settlement->tiles(), tileKey))
                return reply.TILE_MISSING;
            // The map creates an empty entry at first use, so a member without one starts at 0
            // boosts.
            auto& tenure = (*settlement->mutable_tenure_per_player())[player.Id];
            // Counts of 0, 1 and 2 pass and become 1, 2 and 3; the fourth attempt gets MAXED_OUT.
            // All other checks come before, so a refused request does not use up a boost.
            if (tenure.num_boosts() >= kBoostsPerTerm) return reply.MAXED_OUT;
            tenure.set_player_id(player.Id);
            tenure.set_num_boosts(tenure.num_boosts() + 1);
            Put(*player.World.EditPlace(request.poi_id())->mutable_object()->mutable_static_object(),
                Boost(player, type), tileKey);
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
