/*
 * Brings warnings up in two ways. Launch, cheat and gold limit warnings are added to MapMoments,
 * which picks the time, and each holds the others back until Warn sees that its warning is gone.
 * Failed actions that mean denied or suspended access skip that list and warn straight away.
 */
#include "world/hud/MapWarnings.h"

#include "engine/core/FrameLoop.h"
#include "protocol/platform/Warnings.pb.h"
#include "rpc/RpcSignals.h"
#include "runtime/math/Random.h"
#include "services/SafetyApi.h"
#include "services/player/PlayerProfileManager.h"
#include "world/hud/HudSignals.h"
#include "world/hud/MapMoments.h"

namespace Orvex {

void MapWarnings::OnCreate() {
    static constexpr WarningType kLaunch[] = {WarningType::GameLaunchDanger, WarningType::GameLaunchDriving,
                                              WarningType::GameLaunchTresspass};
    constexpr double kFirstLook = 2;  // at the map
    // Counted from creation, not from the signal: created at 100, the launch warning can come up
    // after 102.
    const double begin = Loop().clock.realTime + kFirstLook;
    _moments->Add(*this, {.isDue = [this, begin] { return _isLaunching && Loop().clock.realTime > begin; },
                          .play =
                              [this] {
                                  // Cleared before the warning, so one world view signal brings at
                                  // most one of the three.
                                  _isLaunching = false;
                                  return Warn(kLaunch[OrvRandom::Range(0, int(std::size(kLaunch)))]);
                              }});
    _moments->Add(*this, {.isDue =
                              [this] {
                                  const auto& told = _safety->LastOutstandingWarningsResponse;
                                  return told.Success() && !told->outstanding_warning().empty();
                              },
                          .play = [this] { return Warn(WarningType::CheatAcknowledgement); }});
    // Without once it would come back again and again as long as the limit stays exceeded.
    _moments->Add(
        *this, {.isDue = [this] { return Scope().Get<PlayerProfileManager>().HasExceededDailyGoldEarning(); },
                .play = [this] { return Warn(WarningType::DailyGoldLimit); },
                .once = true});
    On<BetweenSeasonsUIWorldViewLoaded>([this] { _isLaunching = true; });
    On(&MapWarnings::OnFailure);
}

// Nothing else comes up before the player has read it.
Task<> MapWarnings::Warn(WarningType type) {
    _warnings->Create(type);
    co_await Until([this, type] { return !_warnings->Find(type); });
}

// At any time, and once.
void MapWarnings::OnFailure(const MimeoActionFailedSignal& failure) {
    const bool isDenied = failure.Status == RpcStatus::AuthenticationError;
    // Once set, _isBanned swallows later failures, even if their status differs.
    if (_isBanned || !(isDenied || failure.Status == RpcStatus::AccessSuspended)) return;
    _isBanned = true;
    _warnings->Create(isDenied ? WarningType::AccessDenied : WarningType::AccessSuspended);
}

}  // namespace Orvex
