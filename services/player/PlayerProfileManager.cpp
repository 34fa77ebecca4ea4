/*
 * Decides what a player may do yet and how far they have come, from the level table in PlayerApi,
 * the player's stats in the inventory and the quest flags. IsOpen looks up the gate's row in
 * kGates and then asks either the flag or CheckFeatureUnlocked. Nothing is stored besides
 * OverrideLevel, so answers follow the loaded data at once.
 */
#include "services/player/PlayerProfileManager.h"

#include "protocol/gamemaster/HexLevelRpc.pb.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Feature.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/DailyReset.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

static constexpr int kMaxLevel = 50;

// With a flag, quests open it; to those who played before there were any, all flags are open.
static constexpr struct {
    Gate gate;
    Feature::Feature feature;
    std::optional<ClientFeatureFlags> flag = {};
    // If true, players who have completed INTRO_TUTORIAL_V2 are judged by the feature and not by
    // the flag.
    bool oldPlayersNeedLevel = false;
} kGates[] = {
    {Gate::DailyDice, Feature::DAILY_ACTION_FEATURES, ClientFeatureFlags::MAP_VIEW_DAILY_DICE, true},
    {Gate::People, Feature::NPC_FEATURES, ClientFeatureFlags::MAP_VIEW_NPC},
    {Gate::Shop, Feature::IAP_FEATURES, ClientFeatureFlags::SHOP_VIEW},
    {Gate::DailyRecap, Feature::DAILY_RECAP_FEATURES, ClientFeatureFlags::MAP_VIEW_DAILY_RECAP},
    {Gate::Inbox, Feature::MESSAGE_FEATURES},
    {Gate::Hometown, Feature::PERSONAL_SETTLEMENT_FEATURES},
    {Gate::Chat, Feature::REGIONAL_CHAT_FEATURES},
    {Gate::Roads, Feature::ROADS_FEATURES},
    {Gate::PrivateGames, Feature::PRIVATE_GAME_FEATURES},
    {Gate::ExplorerPoints, Feature::EXPLORER_POINT_FEATURES},
    {Gate::Achievements, Feature::ACHIEVEMENT_FEATURES, ClientFeatureFlags::PLAYER_PROFILE_ACHIEVEMENTS},
    {Gate::Seasons, Feature::NO_FEATURE, ClientFeatureFlags::SEASON_UNLOCKED},
};

bool PlayerProfileManager::IsOpen(Gate gate) const {
    // Every Gate needs a row in kGates, because the result of the search is used without a check.
    const auto& row = *std::ranges::find(kGates, gate, [](const auto& row) { return row.gate; });
    const bool isOld = _inventoryManager->IsTutorialStepCompleted("INTRO_TUTORIAL_V2");
    if (!row.flag || (isOld && row.oldPlayersNeedLevel)) return CheckFeatureUnlocked(row.feature);
    return _inventoryManager->IsClientFeatureAvailable(*row.flag);
}

bool PlayerProfileManager::CheckFeatureUnlocked(Feature::Feature feature) const {
    if (_playerApi->LevelProtos->levels().empty()) return false;  // not loaded yet
    const auto& stats = _inventory->Held().Get<Inventory::PlayerStatsProto>();
    // What the server lists as unlocked counts first, whatever the level.
    if (std::ranges::count(stats.unlocked_features(), feature)) return true;
    if (feature == Feature::ROADS_FEATURES) return false;  // the server alone says when
    // An override counts from 1 to 50; -1, 0 or 51 leave the player's own level in force.
    const int own = OverrideLevel >= 1 && OverrideLevel <= kMaxLevel ? OverrideLevel : stats.level();
    return std::ranges::any_of(_playerApi->LevelProtos->levels(), [&](const auto& level) {
        return int(level.level()) <= own &&
               std::ranges::count(level.level_rewards().unlocked_features(), feature);
    });
}

int PlayerProfileManager::LevelRequiredForFeature(Feature::Feature feature) const {
    // The first match in list order is returned, which is the lowest level as long as the list
    // ascends.
    for (const auto& level : _playerApi->LevelProtos->levels())
        if (std::ranges::count(level.level_rewards().unlocked_features(), feature)) return int(level.level());
    return kMaxLevel;
}

float PlayerProfileManager::ProgressToNextLevel() const {
    const auto& stats = _inventory->Held().Get<Inventory::PlayerStatsProto>();
    const int begin = stats.limits().level_start_exp(), span = stats.limits().next_level_exp() - begin;
    // From 1000 to 1500 with 1200 points this is 200 / 500 = 0.4. Without a next level the span is
    // not positive, and 0 avoids the division.
    return span > 0 ? std::clamp(float(stats.experience_points() - begin) / float(span), 0.f, 1.f) : 0;
}

bool PlayerProfileManager::HasExceededDailyGoldEarning() const {
    using Utils::Epoch;
    const auto& earned = _inventory->Held().Get<Inventory::PlayerStatsProto>().daily_free_gold();
    const auto since = Epoch::FromEpochTime(int64_t(earned.start_timestamp())).ToLocal();
    const int hour = int(_gameMaster->PlayerProperties().daily_stats_starting_hour());
    // The collected sum may still be yesterday's, so it counts only until the first reset after
    // its start. With hour 5, a count begun on Monday at 06:00 lapses on Tuesday at 05:00, even if
    // it is full.
    return int(earned.free_gold_collected()) >= _gameMaster->MaxDailyGold() &&
           Epoch::GetCurrentLocalTime() < NextDailyReset(since, hour);
}

}  // namespace Orvex
