/*
 * Decides when the marketing library may run and holds back calls until then. GameLogin,
 * ChangeUser and a change of consent all lead to LoginInternal, which goes ahead once its
 * conditions are met, in whatever order they came. _sdkCallEnabled is turned on only there, after
 * _sdk has been checked, so the other methods need to look at the flag alone before they use the
 * pointer. Subscriptions and the push token that arrive earlier are stored and handed over at
 * login.
 */
#include "telemetry/marketing/PelloraWrapper.h"

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "platform/auth/AuthService.h"
#include "telemetry/Channels.h"
#include "telemetry/TelemetryConsent.h"

namespace Corvane::Platform::Marketing {

using Analytics::Telemetry::Log;
using Analytics::Telemetry::LogOptions::Pellora;
using enum PelloraNotificationSubscriptionType;

void PelloraWrapper::OnCreate() {
    _consent->Changed.Add(*this, [this](bool isGiven) {
        // Consent alone logs nobody in. Since GameLogout takes back the request, giving consent
        // again after withdrawing it has no effect until the next GameLogin.
        if (!_loginRequested) return;
        isGiven ? LoginInternal() : GameLogout();
    });
    if (!_sdk) return;
    _sdk->NewsFeedReceived.Add(*this, [](const std::string& message) {
        Engine::Log::Info("PelloraChannelNewsfeedSource Received Message: " + message);
        // Parsing is told not to throw. A broken message gives a discarded value, which is no
        // array, and is passed over.
        const auto feed = nlohmann::json::parse(message, nullptr, false);
        if (feed.is_array())
            for (const auto& card : feed)
                Engine::Log::Info("PelloraChannelNewsfeedSource Card: " + card.dump());
    });
    _sdk->InAppMessageReceived.Add(*this, [](const std::string& message) {
        Engine::Log::Info("InAppMessageReceivedCallback message: " + message);
    });
}

void PelloraWrapper::GameLogin(std::function<void(bool)> callback) {
    _loginRequested = true;
    _completedCallback = std::move(callback);
    LoginInternal();
}

void PelloraWrapper::LoginInternal() {
    // Once logged in, further calls end here, so a repeated change of consent doesn't start the
    // login again.
    if (!_sdk || !_loginRequested || _loggedIn) return;
    const bool isMinor = _authService->IsMinor();
    if (isMinor) {
        Log::InfoToChannel(Pellora, "Logging in as minor, disabling SDK");
        // Also forgets the player's id and the stored subscriptions. _loggedIn stays false.
        DisableSDK();
        _sdk->WipeData();
    } else {
        // The callback is kept here and answered by a later call, when the consent or the id has
        // arrived.
        if (!_consent->IsGiven() || _playerExternalId.empty()) return;
        Log::InfoToChannel(Pellora, "Logging into Pellora.");
        SetSdkCallEnabled(true);
        _sdk->SetEnabled(true);
        _loggedIn = true;
        _sdk->ChangeUser(_playerExternalId);
        // Both were only remembered while calls were off; calling the setters again now passes
        // them on.
        if (_emailSubscription) SetUserEmailNotificationSubscriptionType(*_emailSubscription);
        if (_pushSubscription) SetUserPushNotificationSubscriptionType(*_pushSubscription);
    }
    // Emptied before it is called, so that it runs once and may itself call GameLogin with a new
    // callback.
    if (const auto callback = std::exchange(_completedCallback, nullptr)) callback(!isMinor);
}

void PelloraWrapper::ChangeUser(const std::string& userId, bool subscribed) {
    // Stored first, because LoginInternal doesn't log in without an id.
    _playerExternalId = userId;
    LoginInternal();
    if (!_sdkCallEnabled) return;
    _sdk->ChangeUser(userId);
    // A type that is already stored wins over the argument. As the setter stores what is chosen
    // here, later calls keep it until DisableSDK resets it.
    SetUserPushNotificationSubscriptionType(_pushSubscription.value_or(subscribed ? OPTED_IN : UNSUBSCRIBED));
}

void PelloraWrapper::GameLogout() {
    Log::InfoToChannel(Pellora, "Logging out of Pellora.");
    _loginRequested = _loggedIn = false;
    // Has to come before DisableSDK, while calls are still let through, or the library would never
    // hear of it.
    SetUserPushNotificationSubscriptionType(UNSUBSCRIBED);
    if (_sdk) DisableSDK();
}

// Needs _sdk to be there; both callers check that first.
void PelloraWrapper::DisableSDK() {
    SetSdkCallEnabled(false);
    _playerExternalId.clear();
    _sdk->SetEnabled(false);
    _notificationToken.clear();
    _emailSubscription.reset();
    _pushSubscription.reset();
}

void PelloraWrapper::SetSdkCallEnabled(bool isEnabled) {
    _sdkCallEnabled = isEnabled;
    // The flag is already set at this point, so the token goes to the library instead of being
    // stored again.
    if (isEnabled && !_notificationToken.empty())
        RegisterPelloraPushMessages(std::exchange(_notificationToken, {}));
}

void PelloraWrapper::LogCustomEvent(const std::string& eventName, const Properties& properties) {
    if (_sdkCallEnabled) _sdk->LogCustomEvent(eventName, properties);
}

void PelloraWrapper::SetCustomUserAttribute(const std::string& key, const PropertyValue& value) {
    // Numbers that need 64 bits are dropped here, though LogCustomEvent passes them on.
    const bool fits = !std::holds_alternative<int64_t>(value) && !std::holds_alternative<uint64_t>(value);
    if (_sdkCallEnabled && fits) _sdk->SetCustomUserAttribute(key, value);
}

void PelloraWrapper::RegisterPelloraPushMessages(const std::string& registrationId) {
    if (_sdkCallEnabled)
        _sdk->RegisterPushMessages(registrationId);
    else
        _notificationToken = registrationId;
}

void PelloraWrapper::SetUserPushNotificationSubscriptionType(PelloraNotificationSubscriptionType type) {
    _pushSubscription = type;
    if (!_sdkCallEnabled) return;
    _sdk->SetPushSubscription(type);
    _sdk->FlushData();
}

void PelloraWrapper::SetUserEmailNotificationSubscriptionType(PelloraNotificationSubscriptionType type) {
    _emailSubscription = type;
    if (_sdkCallEnabled) _sdk->SetEmailSubscription(type);
}

}  // namespace Corvane::Platform::Marketing
