#pragma once

#include "engine/core/Scoped.h"
#include "telemetry/marketing/ClientLibraries.h"

namespace Corvane::Platform::Analytics::Telemetry {
class ClientTelemetrySettingsDownloader;
class TelemetryConsent;
struct TelemetryOptions;
}  // namespace Corvane::Platform::Analytics::Telemetry

namespace Corvane::Platform::Marketing {

// Lets the attribution library run only for players who agree to that and are known to it.
class UAWrapper : public Service {
public:
    // Once; by itself when this build has a token.
    void UAStart(UAConfig config);

    void OnCreate() override;
    void OnPause(bool paused) override;

private:
    bool ShouldSdkBeEnabled() const;
    void UpdateExternalId();
    void DeviceSdkSetEnabled(bool isEnabled);
    // Its failures are not the game's.
    void Call(std::string_view operation, const std::function<void(IAttributionSdk&)>& call);

    Inject<Analytics::Telemetry::TelemetryConsent> _consent;
    Inject<Analytics::Telemetry::ClientTelemetrySettingsDownloader> _settings;
    Inject<Analytics::Telemetry::TelemetryOptions> _options;
    Inject<IAttributionSdk> _sdk{Need::Optional};
    std::optional<UAConfig> _startConfig;
    bool _sdkInternallyStarted = false, _sdkEnabled = false;
    std::string _sdkPlayerExternalId;
};

}  // namespace Corvane::Platform::Marketing
