/*
 * Keeps the consent as one flag, which turns true only at the auth-ready signal and false when the
 * connection is lost; connecting again is not enough by itself.
 */
#include "telemetry/TelemetryConsent.h"

#include "platform/auth/AuthService.h"
#include "rpc/RpcSignals.h"

namespace Corvane::Platform::Analytics::Telemetry {

void TelemetryConsent::OnCreate() {
    // Nobody gets that far without the terms.
    On<Orvex::MimeoAuthReadySignal>(
        [this] { Change(_authService->IsConnected() && !_authService->IsMinor()); });
    _authService->OnConnected.Add(*this, [this](bool isConnected) {
        if (!isConnected) Change(false);
    });
}

void TelemetryConsent::Change(bool isGiven) {
    // The flag is set before the handlers run, so IsGiven already agrees with what they are told,
    // and repeats stay silent.
    if (std::exchange(_isGiven, isGiven) != isGiven) Changed(isGiven);
}

}  // namespace Corvane::Platform::Analytics::Telemetry
