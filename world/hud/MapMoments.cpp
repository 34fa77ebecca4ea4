/*
 * Looks at the registered moments twice a second and starts the first that is due, provided that
 * the map is in front, no tutorial runs and none is still playing. An earlier row that stays due
 * holds back the later ones.
 */
#include "world/hud/MapMoments.h"

#include "app/screens/ScreenHistoryManager.h"
#include "economy/rewards/RewardsSpawner.h"
#include "engine/core/FrameLoop.h"
#include "guide/Tutorial.h"
#include "world/hud/BottomLockupController.h"

namespace Orvex {

bool MapMoments::IsMapInFront() const {
    const auto* hud = Scope().Find<BottomLockupController>();
    const auto* rewards = Scope().Find<RewardsSpawner>();
    return hud && hud->CanSendLevelUpSignal() && _history->CurrentScreenId() == kWorldView &&
           !(rewards && rewards->IsShowingRewards());
}

void MapMoments::OnUpdate() {
    constexpr double kLookEvery = 0.5;
    const double now = Loop().clock.realTime;
    if (now < _nextLook) return;
    _nextLook = now + kLookEvery;
    const bool isInFront = IsMapInFront(), wasInFront = std::exchange(_wasInFront, isInFront);
    if (_playing.Running() || Tutorial::IsRunning() || !isInFront) return;
    if (!wasInFront) {  // what has just been closed gives the camera back within this frame
        // Looks again in the next frame, not half a second later.
        _nextLook = now;
        return;
    }
    std::erase_if(_rows, [](const Row& row) { return !row.feature; });
    const auto due = std::ranges::find_if(_rows, [](const Row& row) { return row.moment.isDue(); });
    if (due == _rows.end()) return;
    // The lambda's captures must outlive its coroutine, and the row may be erased below or moved
    // when _rows grows.
    _play = due->moment.play;  // stays there as long as it runs
    if (due->moment.once) _rows.erase(due);
    _playing = _play();
}

}  // namespace Orvex
