#include "progression/season/SeasonResults.h"

#include "app/localization/LocalizationManager.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/player/PlayerApi.h"
#include "services/player/PlayerProfileManager.h"
#include "services/season/SeasonRewards.h"

namespace Orvex {

int SeasonResults::RewardFor(const Rank& rank) const {
    if (!*rank.name || !_gates->IsOpen(Gate::ExplorerPoints)) return 0;
    const auto* threshold = FindSeasonStatThreshold(_gameMaster->SeasonEndSettings(), 100 - rank.top);
    if (!threshold) return 0;
    const auto* loot = _harvest->FindLootPackage(threshold->loot_id());
    return loot ? int(loot->currencies().explorer()) : 1;
}

Task<> SeasonResults::Show(std::string seasonId) {
    const std::string name = _players->Player().nickname();
    _name->SetText(_texts->Format("{0}'s Results", name));
    _level->SetText(_texts->Format("Level {0}", _players->Player().level()));
    _hint->SetText(_texts->Format(
        "Percentiles are established by comparing {0} to all other players in this season.", name));
    _avatar->SetAvatar(_inventoryManager->Avatar(), _players->PlayerFaction());
    _face->ShowLoading();
    const auto reply = co_await _players->GetPlayerSeasonStats(seasonId);
    if (!reply.Success()) {
        _face->ShowFailed([this, seasonId] { Show(seasonId); });
        co_return;
    }
    auto results = StatCell::Of(*reply);
    for (auto& result : results) result.reward = RewardFor(result.rank);
    _face->Hide();
    if (results.empty())
        _face->ShowEmpty("trophy", "A quiet season", "What you do in the next one will stand here.");
    _stats->Show<StatCell>(results.size(), [&](StatCell& cell, size_t i) { cell.Show(results[i]); });
}

}  // namespace Orvex
