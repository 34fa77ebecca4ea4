/*
 * Works out what the previous day still holds for the player, a medal or a gift. Everything hangs
 * on LastReset, which divides today from yesterday. Yesterday picks the record of that day,
 * YesterdaysMedal weighs it, and the remaining methods compare with the times at which the player
 * last collected. Nothing is cached, so the answers change by themselves when a reset passes.
 */
#include "services/season/DailyRecapUtility.h"

#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "runtime/data/Mappings.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/DailyReset.h"
#include "services/player/PlayerProfileManager.h"
#include "services/season/Medal.h"

namespace Orvex {

using Utils::Epoch;

int64_t DailyRecapUtility::LastReset() const {
    const int hour = int(_gameMaster->PlayerProperties().daily_stats_starting_hour());
    // The next reset less one day is the latest one that has passed.
    return Epoch::ToEpochTime(NextDailyReset(Epoch::FromEpochTime(Epoch::CurrentLong()), hour).ToUtc()) -
           Epoch::DAY;
}

bool DailyRecapUtility::IsDailyRecapAvailable() const {
    constexpr int kFirstLevel = 3;
    const auto& days = _inventory->Held().All<Inventory::DailyStatsProto>();
    const int64_t today = LastReset();
    return _inventory->Held().Get<Inventory::PlayerStatsProto>().level() >= kFirstLevel &&
           _gates->IsOpen(Gate::DailyRecap) && (IsMedalDue() || IsGiftDue()) &&
           std::ranges::any_of(days, [&](const auto& day) { return int64_t(day.timestamp()) < today; });
}

bool DailyRecapUtility::IsMedalDue() const {
    const Medal medal = YesterdaysMedal();
    // Without a record the points are 0, which reaches a step only if the rules ask for no points.
    return medal.At(medal.points) && !IsMedalTaken();
}
bool DailyRecapUtility::IsMedalTaken() const {
    const auto* day = Yesterday();
    const auto& stats = _inventory->Held().Get<Inventory::PlayerStatsProto>();
    return day && day->timestamp() <= stats.last_daily_recap_reward_collected_timestamp();
}
bool DailyRecapUtility::IsGiftDue() const {
    // A player who has never redeemed has a time of 0, so the gift is due.
    return _inventory->Held().Get<Inventory::DailyChoicesProto>().last_redemption_time() < LastReset();
}

const Inventory::DailyStatsProto* DailyRecapUtility::Yesterday() const {
    const int64_t today = LastReset();
    for (const auto& day : _inventory->Held().All<Inventory::DailyStatsProto>())
        if (int64_t(day.timestamp()) >= today - Epoch::DAY && int64_t(day.timestamp()) < today) return &day;
    return nullptr;
}
Medal DailyRecapUtility::YesterdaysMedal() const {
    return {_gameMaster->DailyRecapRewardProperties(), *_scores, Yesterday()};
}

}  // namespace Orvex
