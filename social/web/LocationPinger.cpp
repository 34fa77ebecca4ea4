/*
 * Reads the player's position from the device and reports it to the social app's server. A loop
 * started with the service sends a ping at each interval while the feature is on, using whatever
 * position is good enough at that moment. Callers that can wait may instead poll for a position
 * until a time limit.
 */
#include "social/web/LocationPinger.h"

#include "engine/core/FrameLoop.h"
#include "engine/net/Http.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/log/Log.h"
#include "social/web/WebBackend.h"
#include "social/web/WebView.h"

namespace Orvex {

using Corvane::Platform::Debugging::Log;
using namespace Corvane::Platform::Mimeo;

// Accuracy must lie strictly between 0 and 1000 metres: 999 passes, 0 and 1000 don't. The test is
// written as a negated range, so a NaN is turned down too.
std::optional<SocialLatLng> NativeLocationProvider::Location() const {
    const auto now = _deviceManager->CurrentLocation();
    if (now.ProviderStatus != ProviderStatus::Running || now.LocationType == LocationType::Undefined ||
        !(now.AccuracyM > 0 && now.AccuracyM < ActionableLocationThresholdM))
        return std::nullopt;
    return SocialLatLng{now.LatitudeDeg, now.LongitudeDeg};
}

// Looks once a frame. The position is tried before the clock, so even a timeout of 0 gets one try;
// 10'000 ms becomes 10 seconds on the real-time clock.
Task<Answer<SocialLatLng>> NativeLocationProvider::GetValidLocation(int64_t timeoutMs) {
    const double end = Loop().clock.realTime + double(timeoutMs) / 1000;
    while (true) {
        if (const auto location = Location()) co_return *location;
        if (Loop().clock.realTime > end)
            co_return Failure{"Timeout when attempting to retrieve valid location from Mimeo"};
        co_await NextFrame();
    }
}

Task<> LocationPinger::Run() {
    while (true) {
        // The flag is read anew each round, so switching the feature takes effect within one
        // interval. Ping isn't awaited, so a slow request doesn't stretch the interval.
        if (_gameMaster->IsFeatureEnabled(FeatureFlags::HEARTHLIGHT)) Ping();
        co_await Seconds(updateIntervalSec);
    }
}

Task<> LocationPinger::Ping() {
    if (_sending.Running()) {
        Log::ErrorToChannel(kHearthlightLog,
                            "Ignoring new request to update location as request already in progress");
        co_return;
    }
    const auto token = co_await _backend->GetWebToken();
    if (!token) {
        Log::ErrorToChannel(kHearthlightLog, "Failed to get web token for location update with message {0}",
                            token.Error());
        co_return;
    }
    if (token->empty()) {
        Log::ErrorToChannel(kHearthlightLog, "Invalid token for location update");
        co_return;
    }
    // Read after the wait for the token, so the position is current. Without a good one this round
    // is skipped rather than waited out.
    const auto location = _location->Location();
    if (!location) {
        Log::VerboseToChannel(kHearthlightLog, "Invalid location, skipping GPS update");
        co_return;
    }
    const std::string endpoint = std::string(WebBackend::kAddress) + "/embed/update_location";
    Log::VerboseToChannel(kHearthlightLog, "Location ping with endpoint: {0}", endpoint);
    // The invariant culture keeps a dot in the decimals whatever the phone's language.
    _sending = _backend->Get(Format(Culture::Invariant(), "{0}?t={1}&latitude={2}&longitude={3}", endpoint,
                                    UrlEncode(*token), location->Latitude, location->Longitude));
}

}  // namespace Orvex
