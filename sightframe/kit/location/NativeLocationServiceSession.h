/*
 * Declares a location session whose life is marked by _engine: set by StartSession, cleared by
 * StopSession, and checked before the device is polled or the session is stopped on destruction.
 */
#pragma once

#include "engine/core/Scoped.h"
#include "engine/device/Device.h"
#include "sightframe/kit/Engine.h"

namespace Sightframe {

// Tells the engine, and whoever listens, where the device is.
class NativeLocationServiceSession : public Service {
public:
    // These numbers go to the engine as they are, so their order matters. Within the class the
    // name hides the device's own enum, hence Engine:: in OnUpdate.
    enum class LocationServiceStatus : int32_t { None, Initializing, Running, Stopped, UserPermissionError };

    // False while it runs already, and when the player doesn't allow it.
    bool StartSession(const Guid& stageIdentifier, float desiredAccuracyInMeters,
                      float updateDistanceInMeters);
    void StopSession();
    // Stays that of the last session after StopSession.
    const Guid& StageIdentifier() const { return _stageIdentifier; }
    bool PermissionGrantedByUser() const { return _device->location.enabledByUser; }

    HandlerList<LocationServiceStatus> OnSessionDidChangeStatus;
    HandlerList<const LocationReading&> OnSessionDidGetLocationUpdate;

    void OnUpdate() override;
    void OnDestroy() override {
        if (_engine) StopSession();
    }

private:
    void Publish(LocationServiceStatus status);
    void Publish(const LocationReading& reading);

    Inject<Device> _device;
    Inject<ArEngine> _arEngine;
    Guid _stageIdentifier;
    std::unique_ptr<EngineLocationSession> _engine;
    LocationServiceStatus _status = LocationServiceStatus::None;
    double _lastKnownLocationTimestamp = -1;
};

}  // namespace Sightframe
