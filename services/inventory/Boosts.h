#pragma once

#include <cstdint>
#include <string>

#include "protocol/Forward.h"

// Whether what began at some time is still running, and what it does. Times and lifetimes are in seconds.
namespace Orvex {

// A start that lies ahead counts as just as long ago.
bool IsRunning(int64_t start, int64_t lifetime, int64_t now);

// Of several boosts of one kind on a place only the last counts.
bool IsBoosted(const Rpc::StaticMapEntity& place, Modifier::ModifierType type, int64_t lifetime, int64_t now);
// Also when the mayor flipped the chit.
bool HasWildcardChit(const Rpc::HexTileProto& tile, int64_t lifetime, int64_t now);

// What a park tile or a garden gives while PARK_HARVEST is running. Of the strengths the first one holds.
int BoostedParkAmount(int amount, const Gmt::ModifierPropertiesProto& rules);

// Whether the player's totem may use a place again for nothing. Its last use counts for settlements alone.
bool IsInTotemGrace(const Inventory::PersonalTotemProto& totem, const std::string& placeId, bool isSettlement,
                    int64_t gracePeriod, int64_t now);

}  // namespace Orvex
