#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "protocol/Forward.h"

// What a loot package can give. The server draws; the client shows what to expect and looks for room.
namespace Orvex::Loot {

class LootPackageProto;

// The most of one currency that the random part can award.
int32_t MaxRandomAmount(const LootPackageProto& package, Resource::ResourceType type);
// The most of the five resources together, in pieces.
int32_t MaxResourceCurrencyTotal(const LootPackageProto& package);

int32_t NumRandomCards(const LootPackageProto& package);
// Every card that may come: the candidates of the random ones, then those that are sure.
std::vector<std::string> CardIds(const LootPackageProto& package);
// The sure ones, then those that a screen shows together with the package.
std::vector<std::string> GuaranteedCards(const LootPackageProto& package,
                                         std::span<const std::string> manualCardIds = {});

}  // namespace Orvex::Loot
