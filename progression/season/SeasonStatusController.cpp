/*
 * Takes the player between seasons, collects season rewards and redeems finished harvest games.
 * OnCreate registers two moments with MapMoments, each with a condition and a task to play, and
 * starts WatchWorkshop, which covers the workshop screen with the same BetweenSeasons task.
 * CollectUnresolvedFabledHarvests stands apart and works through the joined games one by one.
 */
#include "progression/season/SeasonStatusController.h"

#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/FrameLoop.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "runtime/math/Random.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/minigames/FabledHarvest.h"
#include "services/season/SeasonUtility.h"
#include "settlement/SettlementSignals.h"
#include "world/hud/MapMoments.h"

namespace Orvex {

void SeasonStatusController::OnCreate() {
    WatchWorkshop();
    _moments->Add(*this, {.isDue = [this] { return IsOver(); }, .play = [this] { return BetweenSeasons(); }});
    _moments->Add(*this, {.isDue = [this] { return _season->HasUnclaimedReward(); },
                          .play = [this] { return CollectReward(); }});
}

// While the season is not known yet, it does not count as over.
bool SeasonStatusController::IsOver() const { return _season->IsKnown() && !_season->IsJoined(); }

// There players stay as long as on the map.
Task<> SeasonStatusController::WatchWorkshop() {
    while (true) {
        co_await Seconds(1);
        // Awaited here, so the loop does not open the screen again while it is still open.
        if (IsOver() && _history->CurrentScreenId() == kWorkshop) co_await BetweenSeasons();
    }
}

Task<> SeasonStatusController::BetweenSeasons() {
    Fire(OpenScreenSignal{kBetweenSeasons});
    co_await Until([this] { return !_history->IsOpen(kBetweenSeasons); });
}

Task<> SeasonStatusController::CollectReward() {
    co_await _season->CollectReward();
    // The moment stays due after a failed attempt; the pause keeps the next one from following at
    // once.
    if (_season->HasUnclaimedReward()) co_await Seconds(10);  // and again
}

// One after the other, and not for all players at once.
Task<> SeasonStatusController::CollectUnresolvedFabledHarvests() {
    constexpr int kWithinSeconds = 150;
    // The ids are copied first, as the held inventory can change during the awaits below.
    std::vector<std::string> games;
    for (const auto& game : _inventory->Held().All<Inventory::JoinedFabledHarvestGameProto>())
        if (!FabledHarvest::HasRedeemed(game)) games.push_back(game.game_id());
    bool hasCollected = false;
    for (const std::string& game : games) {
        const auto state = co_await _harvest->GetOrUpdateFabledHarvest(game, {}, false, false);
        if (!state.Success()) co_return;
        const auto& settings = _gameMaster->FabledHarvestProperties();
        if (!FabledHarvest::ReadyToRedeemRewards(*state, settings, Utils::Epoch::CurrentLong())) continue;
        // Drawn anew for each ready game: with waits of up to 150 seconds, three games can take
        // over seven minutes.
        co_await Seconds(float(OrvRandom::Range(0, kWithinSeconds)));
        const auto collected = co_await _harvest->CompleteFabledHarvest(game);
        hasCollected |= collected.Success();
    }
    // One request after the last game serves all that were collected.
    if (hasCollected) co_await _inventory->RequestInventoryAndPoiCollection();
}

}  // namespace Orvex
