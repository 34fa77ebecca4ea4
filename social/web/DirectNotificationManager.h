/*
 * Offers registering and unregistering as calls that return no result; both share one coroutine
 * and differ in path and slot.
 */
#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "services/social/Answer.h"

namespace Orvex {

class WebBackend;

// Lets the social app send its messages to this phone.
class DirectNotificationManager : public Service {
public:
    void RegisterGcmPushNotificationToken(std::string firebaseToken) {
        Send("/embed/register_token", std::move(firebaseToken), _registering);
    }
    void UnregisterGcmPushNotificationToken(std::string firebaseToken) {
        Send("/embed/unregister_token", std::move(firebaseToken), _unregistering);
    }

private:
    Task<> Send(std::string path, std::string firebaseToken, Task<Answer<std::string>>& sending);

    Inject<WebBackend> _backend;
    // One slot for each direction, so a registration still under way doesn't block an
    // unregistration, or the other way round.
    Task<Answer<std::string>> _registering, _unregistering;
};

}  // namespace Orvex
