#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "platform/plugin/DeviceManager.h"
#include "services/social/Answer.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class WebBackend;

struct SocialLatLng {
    double Latitude = 0, Longitude = 0;
};

// Where the player is, as far as that is known well enough.
class NativeLocationProvider : public Service {
public:
    static constexpr double ActionableLocationThresholdM = 1000;
    static constexpr int64_t LocationTimeoutMs = 10'000;

    std::optional<SocialLatLng> Location() const;
    // Waits until it is known.
    Task<Answer<SocialLatLng>> GetValidLocation(int64_t timeoutMs = LocationTimeoutMs);

private:
    Inject<Corvane::Platform::Mimeo::DeviceManager> _deviceManager;
};

// Tells the social app's server where the player is, every quarter of an hour from the first visit on.
class LocationPinger : public Service {
public:
    static constexpr float updateIntervalSec = 900;

    void OnCreate() override { Run(); }

private:
    Task<> Run();
    Task<> Ping();

    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<NativeLocationProvider> _location;
    Inject<WebBackend> _backend;
    Task<Answer<std::string>> _sending;
};

}  // namespace Orvex
