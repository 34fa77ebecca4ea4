/*
 * Holds the fixed table that ties each boost's modifier to where it works, its card and its shop
 * item, and finds entries in it by modifier.
 */
#include "economy/boosts/BoostKinds.h"

#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/KnownIds.h"

namespace Orvex {

using namespace Modifier;

// BoostBar walks the table from the top, so this order is also that of the running boosts on
// screen. A modifier should stand here once, as the lookup stops at the first match.
static constexpr BoostKind kBoosts[] = {
    {PLENTIFUL_HARVEST, BoostType::ResourceCenter, Known::Cards.PlentifulHarvest,
     Known::ShopItems.PlentifulHarvest},
    {PRODUCTIVITY, BoostType::ResourceCenter, Known::Cards.Productivity, ""},
    {CHIT_WILDCARD, BoostType::Settlement, Known::Cards.ChitWildcard, ""},
    {SETTLEMENT_DICE_COOLDOWN, BoostType::Settlement, Known::Cards.DiceCooldown,
     Known::ShopItems.DiceCooldown},
    {PLAYER_SCROLLS, BoostType::Player, "", Known::ShopItems.MoreScrolls},
    {SCOUT, BoostType::Player, "", Known::ShopItems.Scout},
    {DOUBLE_XP, BoostType::Player, "", Known::ShopItems.DoubleXp},
    {PARK_HARVEST, BoostType::Player, "", Known::ShopItems.ParkHarvest},
};
std::span<const BoostKind> AllBoostKinds() { return kBoosts; }

const BoostKind& BoostKindOf(ModifierType modifier) {
    // Static, because a reference to it is returned. Callers can therefore read `where` or
    // `storeItemId` without asking first whether the modifier was found.
    static constexpr BoostKind kNone{NOT_TYPE, BoostType::NULL_, "", ""};
    const auto* kind = std::ranges::find(kBoosts, modifier, &BoostKind::modifier);
    return kind == std::end(kBoosts) ? kNone : *kind;
}

}  // namespace Orvex
