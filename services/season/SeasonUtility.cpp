/*
 * Places the player among the previous, current and next season and moves them from one to the
 * next. The joined season's id comes from the inventory and the seasons from the player API;
 * comparing the two tells which season counts as ended and which as upcoming. Join marks the ended
 * season's reward as unclaimed in the device settings, transfers the player, reads the seasons
 * again and fires SeasonJoined. CollectReward later redeems that mark and clears it.
 */
#include "services/season/SeasonUtility.h"

#include "engine/core/FrameLoop.h"
#include "engine/device/StoredSettings.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/SeasonRpc.pb.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/inventory/Deals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"
#include "services/player/PlayerApi.h"
#include "services/player/PlayerProfileManager.h"
#include "services/season/SeasonRewards.h"
#include "services/season/SeasonSignals.h"

namespace Orvex {

using Season::SeasonProto;
using Utils::Epoch;

static constexpr const char* kUnclaimed = "UnclaimedSeasonReward";

const std::string& SeasonUtility::JoinedId() const {
    return _inventory->Held().Get<Inventory::PlayerStatsProto>().season_id();
}
const SeasonProto& SeasonUtility::Current() const { return _playerApi->CurrentSeason->current_season(); }
bool SeasonUtility::HasCurrentSeason() const { return !Current().id().empty(); }
bool SeasonUtility::IsKnown() const {
    return !JoinedId().empty() && (HasCurrentSeason() || !Upcoming().id().empty());
}
bool SeasonUtility::IsJoined() const {
    const int64_t now = Epoch::CurrentLong();
    // IsKnown comes first because it rules out an empty joined id, which would equal the id of a
    // missing current season. Start and end both belong to the season.
    return IsKnown() && JoinedId() == Current().id() && Current().start_time() <= now &&
           now <= Current().end_time();
}

bool SeasonUtility::IsBreak() const {
    return IsKnown() && !IsJoined() && Upcoming().start_time() > Epoch::CurrentLong();
}

// Then its results come next, even if another one runs by now.
bool SeasonUtility::TookPartInCurrent() const {
    // A player without any joined season is treated like one who was in the current season.
    return HasCurrentSeason() && (JoinedId().empty() || JoinedId() == Current().id());
}
const SeasonProto& SeasonUtility::Ended() const {
    return TookPartInCurrent() ? Current() : _playerApi->PreviousSeason->previous_season();
}
const SeasonProto& SeasonUtility::Upcoming() const {
    // For a player still in S1 while S2 runs, S2 is upcoming and the previous season is the ended
    // one. Once they have joined S2, it takes the ended place and the next season is upcoming.
    const bool runs = HasCurrentSeason() && Current().end_time() > Epoch::CurrentLong();
    return runs && !TookPartInCurrent() ? Current() : _playerApi->NextSeason->next_season();
}

Ticks SeasonUtility::CurrentSeasonTimeLeft() const {
    return Epoch::FromEpochTime(Current().end_time()) - Epoch::CurrentDateTime();
}
int SeasonUtility::CalculateSeasonDay() const {
    // Whole days since the start: a day and a half after it is day 1.
    return HasCurrentSeason() ? int((Epoch::CurrentLong() - Current().start_time()) / Epoch::DAY) : 0;
}

bool SeasonUtility::HasDailyReward() const {
    const auto& logins = _inventory->Held().Get<Inventory::SeasonalLoginsProto>();
    if (!IsJoined() || Current().rewards().empty()) return false;
    // No login record at all means that the gift waits. Otherwise the record must be of this
    // season and not list today.
    return logins.season_id().empty() || (logins.season_id() == Current().id() &&
                                          !std::ranges::count(logins.login_days(), CalculateSeasonDay()));
}

std::vector<SeasonUtility::MinigameBoostInfo> SeasonUtility::MinigameBoostInfos() const {
    std::vector<MinigameBoostInfo> infos;
    for (const auto& [hours, multiplier] : _gameMaster->SeasonEndSettings().countdown_minigame_multiplier())
        infos.push_back({hours, multiplier});
    std::ranges::sort(infos, {}, &MinigameBoostInfo::Hours);
    return infos;
}
float SeasonUtility::CurrentMinigameBonusMultiplier() const {
    if (!HasCurrentSeason() || !_gates->IsOpen(Gate::Seasons)) return 1;
    const double left = double(Current().end_time() - Epoch::CurrentLong());
    // Divided as a double, so that the part of an hour is kept for comparing with the hour marks.
    return CountdownMinigameMultiplier(_gameMaster->SeasonEndSettings(), left / Epoch::HOUR);
}

// All three, or what comes next would be the one that runs.
static Task<bool> ReadSeasons(PlayerApi& players) {
    // All three are asked for before the first wait, and one that fails doesn't keep the others
    // from being awaited.
    const auto current = players.GetCurrentSeason();
    const auto next = players.GetNextSeason();
    const auto previous = players.GetPreviousSeason();
    co_await current;
    co_await next;
    co_await previous;
    co_return current.Success() && next.Success() && previous.Success();
}

// In this order the ended season is right at every moment.
Task<> SeasonUtility::ReadAnew() {
    co_await UntilAnswered(*this, [this] { return _playerApi->GetPreviousSeason(); });
    co_await UntilAnswered(*this, [this] { return _playerApi->GetCurrentSeason(); });
    co_await UntilAnswered(*this, [this] { return _playerApi->GetNextSeason(); });
}

Task<bool> SeasonUtility::Join(std::vector<std::string> cardIds) {
    co_await Until([this] { return !_deals->Running(); });
    if (_gates->IsOpen(Gate::Seasons)) {
        // Must be noted before the transfer: afterwards the joined id has moved on and Ended may
        // name another season. Saving at once keeps the mark if the app stops in between.
        _settings->SetString(kUnclaimed, Ended().id());
        _settings->Save();
    }
    // A copy, as JoinedId returns a reference into records that the transfer may change.
    const std::string before = JoinedId();
    // Refers to cardIds, which is taken by value and so lives as long as this coroutine does.
    const auto send = [&] { return _playerApi->TransferSeasonData(cardIds); };
    const auto nothingMore = [] {};
    const auto transfer = co_await _deals->Make(send, nothingMore, RewardsShown::Later);
    // Already transferred counts as done, so that a repeated try can go on from here.
    const bool isDone = transfer.Success() || transfer->result() == transfer->ALREADY_TRANSFERRED;
    if (!isDone && JoinedId() == before) co_return false;  // or only its answer got lost
    bool isRead = false;
    // Up to three rounds, ended by the first in which all reads succeed. What counts in the end is
    // IsJoined, not isRead.
    for (int tries = 0; tries < 3 && !isRead; ++tries) isRead = co_await ReadSeasons(*_playerApi);
    if (!IsJoined()) co_return false;  // the next try does it
    Fire(SeasonJoined{});
    co_return true;
}

bool SeasonUtility::HasUnclaimedReward() const { return !_settings->GetString(kUnclaimed).empty(); }

Task<> SeasonUtility::CollectReward() {
    co_await Until([this] { return !_deals->Running(); });
    const std::string season = _settings->GetString(kUnclaimed);
    const auto send = [&] { return _playerApi->CollectSeasonEndRewards(season); };
    const auto nothingMore = [] {};
    const auto reply = co_await _deals->Make(send, nothingMore, RewardsShown::OverScreen, Proof::Gain);
    // The mark stays after a lost answer, so that the reward can be asked for again. Any other
    // reply clears it, even a refusal.
    if (reply.IsLost()) co_return;  // nobody knows yet
    _settings->SetString(kUnclaimed, "");
    _settings->Save();
}

}  // namespace Orvex
