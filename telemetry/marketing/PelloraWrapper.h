#pragma once

#include "engine/core/Scoped.h"
#include "telemetry/marketing/ClientLibraries.h"

namespace Corvane::Platform::Auth {
class AuthService;
}
namespace Corvane::Platform::Analytics::Telemetry {
class TelemetryConsent;
}

namespace Corvane::Platform::Marketing {

// Lets the marketing library run only for players who have signed in, are no minors and are known to it.
class PelloraWrapper : public Service {
public:
    // The callback hears once whether the library runs; that may take until the player's id is known.
    void GameLogin(std::function<void(bool)> callback);
    // Nobody is logged in again before the next GameLogin.
    void GameLogout();
    void ChangeUser(const std::string& userId, bool subscribed);

    // All of these do nothing while the library does not run; the token is kept for later.
    bool SdkCallEnabled() const { return _sdkCallEnabled; }
    void LogCustomEvent(const std::string& eventName, const Properties& properties);
    void SetCustomUserAttribute(const std::string& key, const PropertyValue& value);
    void RegisterPelloraPushMessages(const std::string& registrationId);
    void SetUserPushNotificationSubscriptionType(PelloraNotificationSubscriptionType type);
    void SetUserEmailNotificationSubscriptionType(PelloraNotificationSubscriptionType type);

    void OnCreate() override;

private:
    void LoginInternal();
    void SetSdkCallEnabled(bool isEnabled);
    void DisableSDK();

    Inject<Auth::AuthService> _authService;
    Inject<Analytics::Telemetry::TelemetryConsent> _consent;
    Inject<IPelloraSdk> _sdk{Need::Optional};
    bool _loginRequested = false, _loggedIn = false, _sdkCallEnabled = false;
    std::string _playerExternalId, _notificationToken;
    std::optional<PelloraNotificationSubscriptionType> _emailSubscription, _pushSubscription;
    std::function<void(bool)> _completedCallback;
};

}  // namespace Corvane::Platform::Marketing
