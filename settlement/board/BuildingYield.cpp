/*
 * Tells how far a building is with what it makes, and estimates what collecting it brings.
 * Buildings with an effect on tap run on a clock, others on a meter if one of their effects on a
 * roll is charged; both clock and meter are looked up among the player's holdings by the
 * building's guid.
 */
#include "settlement/board/BuildingYield.h"

#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/ValueList.h"
#include "services/inventory/Currency.h"
#include "services/inventory/Holdings.h"

namespace Orvex {

using Building::BuildingEffect;

static bool IsCharged(const BuildingEffect& effect) {
    return effect.has_charged_grant_resource_effect() || effect.has_charged_contribute_to_town_hall_effect();
}

BuildingYield YieldOf(const Building::BuildingProto& building, const Holdings& held, const std::string& guid,
                      int64_t now) {
    // An effect on tap goes first: such a building isn't asked for a meter, even if it has charged
    // effects as well.
    if (!building.on_tap().empty()) {
        const auto* clock = held.Find<Rpc::BuildingTimestampProto>(guid);
        const int64_t left = clock ? std::max<int64_t>(clock->can_collect_timestamp() - now, 0) : 0;
        const float whole = clock ? float(std::max<int64_t>(clock->building_cooldown(), 1)) : 1;
        return {.Produces = true,
                .Progress = left ? std::clamp(1 - float(left) / whole, 0.f, 0.999f) : 1,
                .SecondsLeft = left};
    }
    if (std::ranges::none_of(building.on_roll(), IsCharged)) return {};
    const auto* meter = held.Find<Rpc::BuildingMeterProto>(guid);
    const int limit = std::max(meter ? meter->limit() : 1, 1);
    // A meter at 3 of 12 gives 0.25, and one past its limit stays at 1. Without a meter nothing is
    // charged yet.
    return {.Produces = true, .Progress = std::min(meter ? float(meter->meter()) / float(limit) : 0.f, 1.f)};
}

Loot::LootPackageProto EstimateLoot(
    const Building::BuildingProto& building, int level,
    const std::function<const Loot::LootPackageProto*(const std::string& id)>& find) {
    Loot::LootPackageProto loot;
    const auto give = [&](Resource::ResourceType type, const std::string& amounts) {
        if (type < Resource::GRAIN || type > Resource::ORE) return;
        // Amounts aren't added up: each one replaces the currencies before it, so the last effect
        // that gives something decides.
        loot.clear_currencies();
        AddAmount(*loot.mutable_currencies(), type, LevelValue(amounts, level));
    };
    const auto take = [&](const BuildingEffect& effect) {
        if (const auto& charged = effect.charged_grant_resource_effect();
            effect.has_charged_grant_resource_effect())
            give(charged.resource_type(), charged.amount_at_level());
        if (const auto& timed = effect.timed_grant_resource_effect();
            effect.has_timed_grant_resource_effect())
            give(timed.resource_type(), timed.amount_at_level());
        if (effect.has_timed_resource_card_effect())  // of any kind
            give(Resource::BRICK, effect.timed_resource_card_effect().amount_at_level());
        const auto& packages = effect.timed_loot_package_effect().loot_at_level();
        // An effect without packages has an empty list and ends here, leaving the loot untouched.
        // Otherwise the package replaces all that was found so far, even with nothing if its id is
        // unknown.
        if (level >= packages.size()) return;
        const auto* package = find(packages[level]);
        loot = package ? *package : Loot::LootPackageProto();
    };
    for (const BuildingEffect& effect : building.on_tap()) take(effect);
    for (const BuildingEffect& effect : building.on_roll()) take(effect);
    return loot;
}

}  // namespace Orvex
