/*
 * Hands the rewards one by one to the board pieces that gave them, with a pause after each.
 * TokensOf turns a reward into what flies out: the counted goods and one card for each card id. It
 * stops early when the settlement closes.
 */
#include "settlement/harvest/SettlementViewResourcePieceSpawner.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "protocol/player/Card.pb.h"
#include "services/inventory/CardApi.h"
#include "settlement/harvest/HarvestTables.h"
#include "settlement/scene/SettlementScene.h"

namespace Orvex {

using Inventory::BuildingRewardsProto;

Inventory::RewardsProto SettlementViewResourcePieceSpawner::TokensOf(
    const BuildingRewardsProto& reward) const {
    Inventory::RewardsProto tokens = Counted(reward);
    for (const std::string& id : reward.loot_package().card_id()) {
        auto& card = *tokens.add_dev_cards();
        card.set_id(id);
        // An id that is not known still gives a card, just without a rarity.
        if (const auto* known = _cards->GetCardProtoById(id)) card.set_rarity(known->rarity());
    }
    return tokens;
}

// The list is taken by value because it must live through the waits.
Task<> SettlementViewResourcePieceSpawner::SpawnRewardTokens(std::vector<BuildingRewardsProto> rewards,
                                                             float interval) {
    for (size_t i = 0; i < rewards.size() && _scene->IsOpen(); ++i) {
        const BuildingRewardsProto& reward = rewards[i];
        const bool isOfTile = reward.has_tile_reward();
        const auto type = reward.tile_reward().resource_type();
        // Gold is let through by name, the others as a range from GRAIN to ORE. A type outside
        // ends the whole row, not just this reward.
        if (isOfTile && type != Resource::GOLD && (type < Resource::GRAIN || type > Resource::ORE)) {
            Log::Error(Format("No tile gives {0}", int(type)));
            co_return;
        }
        BoardPiece* from = _scene->GetBuilding(reward.plot_id());
        if (isOfTile) from = _scene->GetTile(reward.tile_reward().tile_id());
        // At an interval of 0.5 the third reward is handed over after 1 second, with 1.5 for a
        // tile or 1 for a building. A piece that is not found is passed over, but its pause
        // remains.
        if (from) from->PlayTokenHarvestSequence(TokensOf(reward), interval * float(i + isOfTile));
        co_await Seconds(interval);
    }
}

}  // namespace Orvex
