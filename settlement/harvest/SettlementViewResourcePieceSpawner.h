#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "protocol/Forward.h"

namespace Orvex {

class CardApi;
class SettlementScene;

// Lets what was won fly out of the tile or the building that gave it.
class SettlementViewResourcePieceSpawner : public Service {
public:
    // One after the other, so many seconds apart.
    Task<> SpawnRewardTokens(std::vector<Inventory::BuildingRewardsProto> rewards, float interval);

private:
    Inventory::RewardsProto TokensOf(const Inventory::BuildingRewardsProto& reward) const;

    Inject<CardApi> _cards;
    Inject<SettlementScene> _scene;
};

}  // namespace Orvex
