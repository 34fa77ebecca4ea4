#include "economy/boosts/BoostKinds.h"

#include "protocol/player/Card.pb.h"

namespace Orvex {

using namespace Modifier;

static constexpr BoostKind kBoosts[] = {
    {PLENTIFUL_HARVEST, BoostType::ResourceCenter, "f0e24468", "33260f55"},
    {PRODUCTIVITY, BoostType::ResourceCenter, "56465423", ""},
    {CHIT_WILDCARD, BoostType::Settlement, "e15f6653", ""},
    {SETTLEMENT_DICE_COOLDOWN, BoostType::Settlement, "7bc80fce", "5ff60d9f"},
    {PLAYER_SCROLLS, BoostType::Player, "", "d8c55c6c"},
    {SCOUT, BoostType::Player, "", "4fd845b3"},
    {DOUBLE_XP, BoostType::Player, "", "853ceea8"},
    {PARK_HARVEST, BoostType::Player, "", "ae624437"},
};
std::span<const BoostKind> AllBoostKinds() { return kBoosts; }

const BoostKind& BoostKindOf(ModifierType modifier) {
    static constexpr BoostKind kNone{NOT_TYPE, BoostType::NULL_, "", ""};
    const auto* kind = std::ranges::find(kBoosts, modifier, &BoostKind::modifier);
    return kind == std::end(kBoosts) ? kNone : *kind;
}

}  // namespace Orvex
