#pragma once

#include "engine/core/HandlerList.h"
#include "engine/core/Scoped.h"

namespace Corvane::Platform::Auth {
class AuthService;
}

namespace Corvane::Platform::Analytics::Telemetry {

// Whether anybody may know what the player does: they have signed in, accepted the terms and are no minor.
class TelemetryConsent : public Service {
public:
    HandlerList<bool> Changed;  // with the new state

    bool IsGiven() const { return _isGiven; }
    void OnCreate() override;

private:
    void Change(bool isGiven);

    Inject<Auth::AuthService> _authService;
    bool _isGiven = false;
};

}  // namespace Corvane::Platform::Analytics::Telemetry
