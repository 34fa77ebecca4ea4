/*
 * Ties the phone's push token to whoever is signed in. OnCreate starts a wait for the login, which
 * then registers the token; logging out withdraws it and starts the next wait. Without push
 * messaging none of this runs, not even the marketing calls.
 */
#include "services/social/OrvexPushNotifications.h"

#include "engine/core/FrameLoop.h"
#include "platform/auth/AuthService.h"
#include "protocol/platform/Notifications.pb.h"
#include "services/Choices.h"
#include "services/social/SocialPushNotificationApi.h"
#include "telemetry/marketing/PelloraWrapper.h"

namespace Orvex {

void OrvexPushNotifications::OnCreate() {
    if (!_pushMessaging) return;
    _authService->OnLogout.Add(*this, &OrvexPushNotifications::OnLogout);
    _pushMessaging->MessageReceived.Add(*this, [this](const auto& data) { Messages.push_back(data); });
    WaitForLogin();
}

Task<std::string> OrvexPushNotifications::GetPushToken() {
    // Fetched once and kept until logout; an empty token is asked for again at the next call.
    if (_pushToken.empty() && _pushMessaging) _pushToken = co_await _pushMessaging->GetToken();
    co_return _pushToken;
}

Task<> OrvexPushNotifications::WaitForLogin() {
    while (!_authService->IsConnected()) co_await RealSeconds(0.1);
    _pellora->GameLogin({});
    const std::string token = co_await GetPushToken();
    _pellora->RegisterPelloraPushMessages(token);  // which keeps it until it runs
    // Holds its own copy of the token, as _pushToken may be cleared before this is run.
    const auto send = [&api = *_socialApi, token] { return api.RegisterPushNotification(token); };
    _choices->Send("phone", send);
}

Task<> OrvexPushNotifications::OnLogout() {
    _pellora->GameLogout();
    // The token has to be read before it is deleted, since the server needs the old one to
    // unregister it.
    const std::string token = co_await GetPushToken();
    _pushMessaging->DeleteToken();
    _pushToken.clear();
    co_await _socialApi->UnregisterPushNotification(token);
    WaitForLogin();  // of somebody else, who gets a token of their own
}

}  // namespace Orvex
