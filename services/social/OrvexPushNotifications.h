#pragma once

#include <deque>
#include <map>
#include <string>

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Corvane::Platform::Auth {
class AuthService;
}
namespace Corvane::Platform::Marketing {
class IPushMessaging;
class PelloraWrapper;
}  // namespace Corvane::Platform::Marketing

namespace Orvex {

class Choices;
class SocialPushNotificationApi;

// Push messages reach the player from signing in until logging out, unless the device has no way for them.
class OrvexPushNotifications : public Service {
public:
    void OnCreate() override;

    // The data of what has arrived while the game runs, until somebody takes it; the oldest first.
    std::deque<std::map<std::string, std::string>> Messages;

    // By which messages find this phone.
    Task<std::string> GetPushToken();

private:
    Task<> WaitForLogin();
    Task<> OnLogout();

    Inject<Corvane::Platform::Auth::AuthService> _authService;
    Inject<Choices> _choices;
    Inject<Corvane::Platform::Marketing::IPushMessaging> _pushMessaging{Need::Optional};
    Inject<Corvane::Platform::Marketing::PelloraWrapper> _pellora;
    Inject<SocialPushNotificationApi> _socialApi;
    std::string _pushToken;
};

}  // namespace Orvex
