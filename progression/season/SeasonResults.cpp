/*
 * Fills the results of the ended season in two stages. Show first sets what is already held, such
 * as name, level and faction, then awaits the season's stats and builds the rows from them. A
 * failed answer puts a retry on the face, which runs Show from the start. RewardFor adds the
 * points that a rank earns.
 */
#include "progression/season/SeasonResults.h"

#include "app/localization/LocalizationManager.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/Season.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/player/PlayerProfileManager.h"
#include "services/season/SeasonRewards.h"
#include "services/season/SeasonUtility.h"
#include "settlement/map/GoldenSettlementPoiPreviewer.h"

namespace Orvex {

// Thresholds are looked up from the bottom: a rank in the top 5 percent asks for 95. A closed gate
// or no threshold gives 0; a threshold whose loot package is not found still counts as 1.
int SeasonResults::RewardFor(const Rank& rank) const {
    if (!_gates->IsOpen(Gate::ExplorerPoints)) return 0;
    const auto* threshold = FindSeasonStatThreshold(_gameMaster->SeasonEndSettings(), 100 - rank.top);
    if (!threshold) return 0;
    const auto* loot = _harvest->FindLootPackage(threshold->loot_id());
    return loot ? int(loot->currencies().explorer()) : 1;
}

std::string SeasonSummary(const PlatformAPI::LocalizationManager& texts, const Season::SeasonProto& season) {
    const DateTime end = Utils::Epoch::FromEpochTime(season.end_time());
    // The date pattern goes through the texts too, so a language can order day, month and year its
    // own way.
    return texts.Format("Season {0}, until {1}", season.random_seed(),
                        FormatValue(end, texts.GetTextByKey("MMM dd, yyyy")));
}

Task<> SeasonResults::Show() {
    constexpr const char* kExperience = "9B57DB6E9D84BA5F537CE97B13079736";  // "XP"
    const std::string name = _playerApi->Player().nickname();
    _name->SetText(_texts->Format("{0}'s Results", name));
    const auto& stats = _inventory->Held().Get<Inventory::PlayerStatsProto>();
    _level->SetText(_texts->Format("Level {0}", stats.level()) +
                    Format(", {0:N0} ", stats.experience_points()) + _texts->GetTextByKey(kExperience));
    _faction->Show(_playerApi->PlayerFaction());
    _summary->SetText(SeasonSummary(*_texts, _season->Ended()));
    const auto home = Scope().Get<GoldenSettlementPoiPreviewer>().Render();
    // Render can give null; the element is then hidden instead of showing an old texture.
    _home->Show(home != nullptr);
    if (home) _home->SetTexture(home);
    _hint->SetText(_texts->Format(
        "Percentiles are established by comparing {0} to all other players in this season.", name));
    _avatar->KeepWhileHidden();
    _avatar->SetAvatar(_inventoryManager->Avatar(), _playerApi->PlayerFaction());
    _rankings->Follow(LeaderboardRankingType::Global, "", _season->Ended().id());
    _face->ShowLoading();
    const auto reply = co_await _playerApi->GetPlayerSeasonStats(_season->Ended().id());
    if (!reply.Success()) {
        _face->ShowEmpty("offline", "Your results could not be loaded.", "Nothing is lost. Please try again.",
                         "Try again", [this] { Show(); });
        co_return;
    }
    const bool hasExplorerPoints = _gates->IsOpen(Gate::ExplorerPoints);
    auto results = StatCell::Of(*reply, hasExplorerPoints);
    // Rewards are set before AddZeros, so the rows it adds do not pass through RewardFor.
    for (auto& result : results) result.reward = RewardFor(result.rank);
    _face->Hide();
    // An empty list keeps its own message and gets no zeros, so no rows stand below it.
    if (results.empty())
        _face->ShowEmpty("trophy", "A quiet season", "What you do in the next one will stand here.");
    else
        StatCell::AddZeros(results, hasExplorerPoints);
    _stats->Show<StatCell>(results.size(), [&](StatCell& cell, size_t i) { cell.Show(results[i]); });
}

}  // namespace Orvex
