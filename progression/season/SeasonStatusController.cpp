#include "progression/season/SeasonStatusController.h"

#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/FrameLoop.h"
#include "services/season/SeasonUtility.h"
#include "world/hud/MapMoments.h"

namespace Orvex {

void SeasonStatusController::OnCreate() {
    _moments->Add(*this, {.isDue = [this] { return _season->IsKnown() && !_season->IsJoined(); },
                          .play = [this] { return BetweenSeasons(); }});
    _moments->Add(*this, {.isDue = [this] { return _season->HasUnclaimedReward(); },
                          .play = [this] { return CollectReward(); }});
}

Task<> SeasonStatusController::BetweenSeasons() {
    Fire(OpenScreenSignal{kBetweenSeasons});
    co_await Until([this] { return !_history->IsOpen(kBetweenSeasons); });
}

Task<> SeasonStatusController::CollectReward() {
    co_await _season->CollectReward();
    if (_season->HasUnclaimedReward()) co_await Seconds(10);  // and again
}

}  // namespace Orvex
