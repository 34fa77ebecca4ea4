#pragma once

#include <atomic>
#include <memory>
#include <optional>

#include "engine/core/HandlerList.h"
#include "platform/plugin/Bindings.h"

namespace Corvane::Platform::Mimeo {

NAMED_ENUM(AuthEvent, int32_t, Undefined, Unauthorized, DeviceIncompatible, AuthorizationPending, Authorized,
           UserNotFound, AccessDenied, AccessSuspended, SessionStarted, SessionStopped)

// Where a session gets the player's credentials from.
class IAuthSource {
public:
    // The credentials, or none on failure.
    using Callback = std::function<void(std::optional<std::string>)>;

    virtual ~IAuthSource() = default;
    virtual std::string AuthenticationProviderId() const = 0;
    virtual std::string AccountName() const = 0;
    // The callback may come later and on any thread.
    virtual void GetCredentials(Callback callback) = 0;
    virtual void ClearCredentials() = 0;
};

struct SessionOptions {
    bool PreventAccountCreation = false;
};

// Keeps one session with the game server: hands the plugin credentials whenever it asks for them, and reports
// how the session fares. Main thread. The server's token stays in the plugin.
class AuthManager {
public:
    explicit AuthManager(const Bindings& bindings) : _bindings(bindings) {}

    // Delivered in order, from the next slice of main-thread work on. Once a session has begun, all that is
    // still heard of an earlier one is that it has stopped.
    Engine::HandlerList<AuthEvent> AuthEvents;

    void StartSession(const std::string& server, std::shared_ptr<IAuthSource> source,
                      SessionOptions options = {});
    void StopSession();

    // Null and empty outside of a session.
    const std::shared_ptr<IAuthSource>& AuthSource() const { return _authSource; }
    const std::string& ServerHostPort() const { return _serverHostPort; }
    int AuthTokenRequestCount() const { return _tokenRequestCount; }

    // On the plugin's thread.
    void Receive(const void* record);

private:
    static constexpr int AuthTokenRequestsMax = 3;

    void Handle(NativeChannelAuthEvent event);
    void RequestToken();
    void DeadEnd(AuthEvent event);
    void Report(AuthEvent event);

    const Bindings& _bindings;
    std::string _serverHostPort;
    std::shared_ptr<IAuthSource> _authSource;
    SessionOptions _sessionOptions;
    std::atomic<int> _session = 0;  // counts up, so that what comes too late is known as such
    int _tokenRequestCount = 0;
    bool _sessionStarted = false;
    bool _sessionAuthorized = false;
    // The server has refused this device or player: for good, as long as the application runs.
    AuthEvent _deadEnd = AuthEvent::Undefined;
};

}  // namespace Corvane::Platform::Mimeo
