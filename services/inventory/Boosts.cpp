/*
 * Decides from start times, lifetimes and the current time whether a modifier or a totem's grace
 * period still holds, and works out the raised park yield. The time checks all end in IsRunning,
 * and the caller passes in the clock and the durations, so nothing here keeps state.
 */
#include "services/inventory/Boosts.h"

#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/ValueList.h"
#include "runtime/Epoch.h"

namespace Orvex {

bool IsRunning(int64_t start, int64_t lifetime, int64_t now) {
    // The end is exclusive: with a lifetime of 60, 59 elapsed seconds still run and 60 do not.
    return Utils::Epoch::SecondsElapsed(now, start) < lifetime;
}

bool IsBoosted(const Rpc::StaticMapEntity& place, Modifier::ModifierType type, int64_t lifetime,
               int64_t now) {
    const Modifier::ModifierProto* last = nullptr;
    // Last means list order, not start time. An expired last entry hides an earlier one that is
    // still running.
    for (const Modifier::ModifierProto& modifier : place.modifiers())
        if (modifier.type() == type) last = &modifier;
    return last && IsRunning(last->started(), lifetime, now);
}

bool HasWildcardChit(const Rpc::HexTileProto& tile, int64_t lifetime, int64_t now) {
    // Unlike in IsBoosted, one running entry of either type is enough, whatever expired ones stand
    // beside it.
    return std::ranges::any_of(tile.modifiers(), [&](const auto& entry) {
        const auto type = entry.second.type();
        return (type == Modifier::CHIT_WILDCARD || type == Modifier::COUNCIL_CHIT_WILDCARD) &&
               IsRunning(entry.second.started(), lifetime, now);
    });
}

int BoostedParkAmount(int amount, const Gmt::ModifierPropertiesProto& rules) {
    // Fractions round up: 5 at a strength of 1.5 is 7.5 and gives 8.
    return int(std::ceil(ListNumber(rules.park_harvest_strength()) * float(amount)));
}

bool IsInTotemGrace(const Inventory::PersonalTotemProto& totem, const std::string& placeId, bool isSettlement,
                    int64_t gracePeriod, int64_t now) {
    auto isRecent = [&](const auto& times) {
        const auto time = times.find(placeId);
        // A place without an entry has no grace, and the end check must come before the iterator
        // is read.
        return time != times.end() && IsRunning(time->second, gracePeriod, now);
    };
    return (isSettlement && isRecent(totem.last_use_timestamp())) || isRecent(totem.uncover_timestamp());
}

}  // namespace Orvex
