/*
 * Runs the device's location service for one stage and passes its state and readings on to the
 * listeners and the engine. StartSession opens the engine's session, OnUpdate polls the device
 * while that is open, and the two Publish methods let through only what differs from the last
 * time.
 */
#include "sightframe/kit/location/NativeLocationServiceSession.h"

#include "engine/core/Log.h"

namespace Sightframe {

bool NativeLocationServiceSession::StartSession(const Guid& stageIdentifier, float desiredAccuracyInMeters,
                                                float updateDistanceInMeters) {
    if (_engine) {
        Log::Info("Must stop session first before starting it again.");
        return false;
    }
    if (!PermissionGrantedByUser()) return false;
    // Forgets the last session's reading, so that the first one now gets through even with the
    // same timestamp.
    _lastKnownLocationTimestamp = -1;
    _device->location.Start(desiredAccuracyInMeters, updateDistanceInMeters);
    _stageIdentifier = stageIdentifier;
    _engine = _arEngine->OpenLocationSession(stageIdentifier);
    return true;
}

void NativeLocationServiceSession::StopSession() {
    _device->location.Stop();
    _engine = nullptr;
}

void NativeLocationServiceSession::OnUpdate() {
    if (!_engine) return;
    switch (_device->location.status) {
        case Engine::LocationServiceStatus::Stopped:
            return Publish(LocationServiceStatus::Stopped);
        case Engine::LocationServiceStatus::Initializing:
            return Publish(LocationServiceStatus::Initializing);
        case Engine::LocationServiceStatus::Running:
            Publish(LocationServiceStatus::Running);
            return Publish(_device->location.last);
        case Engine::LocationServiceStatus::Failed:
            // This has to come before StopSession, which drops _engine, or the engine wouldn't
            // hear of the failure.
            Publish(LocationServiceStatus::UserPermissionError);
            return StopSession();
    }
    Publish(LocationServiceStatus::None);
}

void NativeLocationServiceSession::Publish(LocationServiceStatus status) {
    if (std::exchange(_status, status) == status) return;
    OnSessionDidChangeStatus.Run(status);
    // A listener may have called StopSession just now, so _engine is checked afresh.
    if (_engine) _engine->StatusUpdate(int32_t(status));
}

void NativeLocationServiceSession::Publish(const LocationReading& reading) {
    if (std::exchange(_lastKnownLocationTimestamp, reading.timestamp) == reading.timestamp) return;
    OnSessionDidGetLocationUpdate.Run(reading);
    if (_engine) _engine->LocationUpdate(reading);
}

}  // namespace Sightframe
