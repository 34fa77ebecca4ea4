/*
 * Turns the player's positions into speed levels and fires a signal when a level begins or ends.
 * Each position goes into _samples, CheckSpeedLimits asks them for the speed, and Set fires only
 * if a flag changes. The server's own verdict comes in through OnCheatStatus and has a separate
 * flag. During a snooze positions are dropped.
 */
#include "world/safety/Governor.h"

#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/motion/Tween.h"
#include "platform/plugin/RpcManager.h"
#include "protocol/platform/DebugInfo.pb.h"
#include "rpc/RpcSignals.h"

namespace Orvex {

void Governor::OnCreate() {
    Log::Info("[" + std::to_string(Loop().clock.frame) + "] Governor Initialize");
    On(&Governor::OnCheatStatus);
    On(&Governor::OnPlayerPosition);
    On<SnoozeBegin>(&Governor::Snooze);
    On<SnoozeEnd>([this] { _snoozing = false; });
    // Who is kept where they are tells no more positions, and would stay too fast.
    DelayedCall(*this, 1, [this] {
        // The lowest level is enough to ask for, as the higher ones include it. After ten seconds
        // without a sample CalcSpeed gives -3, which is below every limit and ends them all.
        if (_overspeed1) CheckSpeedLimits();
    }).SetLoops(-1);
}

void Governor::OnPlayerPosition(const PlayerPositionUpdated& signal) {
    if (_snoozing) return;
    const double now = Loop().clock.realTime;
    _samples.PushFront({.secs = now, .location = signal.LatLng, .source = signal.Source}, now);
    CheckSpeedLimits();
}

void Governor::CheckSpeedLimits() {
    constexpr double kLow = 8.940545f, kMiddle = 22.35136f, kHigh = 44.702728f;  // metres per second
    // At 23 metres per second, for example, low, middle and driving are set, but high is not.
    const double speed = _samples.CalcSpeed(10, Loop().clock.realTime);
    SetLevels(speed > kLow, speed > kMiddle, speed > kHigh);
    Set<AreYouDriving, YouAreNotDriving>(_driving, speed > kLow);
}

void Governor::SetLevels(bool low, bool middle, bool high) {
    Set<OverSpeedLimitLow, OverSpeedLimitLowEnd>(_overspeed1, low);
    Set<OverSpeedLimitMed, OverSpeedLimitMedEnd>(_overspeed2, middle);
    Set<OverSpeedLimitHi, OverSpeedLimitHiEnd>(_overspeed3, high);
}

void Governor::OnCheatStatus(const CheatStatusChange& signal) {
    // Must come before Set, which overwrites the server's old verdict. When that is lifted, the
    // local levels fall as well, until the next check measures them anew.
    if (!signal.Speeding && _serverOverspeed) SetLevels(false, false, false);
    Set<ServerOverspeedBegin, ServerOverspeedEnd>(_serverOverspeed, signal.Speeding);
}

void Governor::Snooze() {
    Set<AreYouDriving, YouAreNotDriving>(_driving, false);
    Set<ServerOverspeedBegin, ServerOverspeedEnd>(_serverOverspeed, false);
    Set<OverSpeedLimitHi, OverSpeedLimitHiEnd>(_overspeed3, false);
    Set<OverSpeedLimitMed, OverSpeedLimitMedEnd>(_overspeed2, false);
    Set<OverSpeedLimitLow, OverSpeedLimitLowEnd>(_overspeed1, false);
    // The flags are already down, so Clear only empties the samples here. Otherwise the first
    // position after the snooze would be measured against one from before it.
    _snoozing = true;
    Clear();
}

void Governor::Clear() {
    SetLevels(false, false, false);
    Set<ServerOverspeedBegin, ServerOverspeedEnd>(_serverOverspeed, false);
    _samples.Clear();
}

void Governor::SetDebugInfo(const LatLng& place) {
    Corvane::Platform::Protos::DebugInfoProto info;
    info.set_latitude(place.Latitude);
    info.set_longitude(place.Longitude);
    Scope().Get<Corvane::Platform::Mimeo::RpcManager>().SetDebugInfo(&info);
}
void Governor::ClearDebugInfo() { Scope().Get<Corvane::Platform::Mimeo::RpcManager>().SetDebugInfo(nullptr); }

void Governor::DumpLocations() {
    const std::string text = _samples.ToString();
    Log::Warning(text);
    Scope().Get<Device>().SetClipboard(text);
}

}  // namespace Orvex
