/*
 * Starts the attribution library and switches it on and off as consent, settings and the player's
 * id change. UAStart stores the configuration and registers one update for both sources of change.
 * Each update first takes over the id and then compares the wanted state with the last one, so the
 * library hears only of real changes.
 */
#include "telemetry/marketing/UAWrapper.h"

#include "engine/core/Log.h"
#include "engine/text/Culture.h"
#include "protocol/telemetry/ClientTelemetrySettings.pb.h"
#include "telemetry/ClientTelemetrySettings.h"
#include "telemetry/TelemetryConsent.h"
#include "telemetry/TelemetryOptions.h"

namespace Corvane::Platform::Marketing {

void UAWrapper::OnCreate() {
    if (!_options->AttributionAppToken.empty()) UAStart({.AppToken = _options->AttributionAppToken});
}

void UAWrapper::UAStart(UAConfig config) {
    if (_startConfig) return Engine::Log::Error("User acquisition: Already started");
    // Has to be stored before the first update, which may start the library with it.
    _startConfig = std::move(config);
    const auto update = [this] {
        // The id comes first, because ShouldSdkBeEnabled needs it and the library should have it
        // as a parameter before it starts.
        UpdateExternalId();
        DeviceSdkSetEnabled(ShouldSdkBeEnabled());
    };
    _consent->Changed.Add(*this, update);
    _settings->ClientTelemetrySettingsUpdated.Add(*this, update);
    // Consent and settings may already be there, so the first update doesn't wait for a change.
    update();
}

void UAWrapper::OnPause(bool paused) {
    Call(paused ? "Pause" : "Resume", [&](IAttributionSdk& sdk) { paused ? sdk.OnPause() : sdk.OnResume(); });
}

bool UAWrapper::ShouldSdkBeEnabled() const {
    return _consent->IsGiven() && !_sdkPlayerExternalId.empty() && !_settings->PlayerOptedOut();
}

void UAWrapper::UpdateExternalId() {
    const std::string& id = _settings->Current()->player_external_ua_id();
    // Upper and lower case don't matter: "AB1" after "ab1" is no new id. An empty id leaves the
    // earlier one in place.
    const bool isNew = !id.empty() && ToLower(id) != ToLower(_sdkPlayerExternalId);
    if (!_consent->IsGiven() || _settings->PlayerOptedOut() || !isNew) return;
    _sdkPlayerExternalId = id;
    Call("AddSessionCallbackParameter",
         [&](IAttributionSdk& sdk) { sdk.AddSessionCallbackParameter("PlayerExternalUaId", id); });
}

void UAWrapper::DeviceSdkSetEnabled(bool isEnabled) {
    // As _sdkEnabled begins as false, the first call to get past this line is one that enables,
    // and it leads to Start.
    if (std::exchange(_sdkEnabled, isEnabled) == isEnabled) return;
    if (_sdkInternallyStarted) {
        Call("SetEnabled", [&](IAttributionSdk& sdk) { sdk.SetEnabled(isEnabled); });
    } else {
        _sdkInternallyStarted = true;
        Call("Start", [&](IAttributionSdk& sdk) { sdk.Start(*_startConfig); });
        // Outside Call, so it also runs when no library is bound.
        if (const auto onStarted = std::exchange(_startConfig->OnStarted, nullptr)) onStarted();
    }
}

void UAWrapper::Call(std::string_view operation, const std::function<void(IAttributionSdk&)>& call) {
    if (_sdk) Engine::Log::Guard("User acquisition: " + std::string(operation), [&] { call(*_sdk); });
}

}  // namespace Corvane::Platform::Marketing
