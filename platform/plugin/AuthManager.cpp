/*
 * Runs one session with the server at a time and turns the plugin's events into AuthEvents.
 * StartSession has RequestToken fetch credentials from the auth source and pass them to the
 * plugin, whose answers come through Receive to Handle, which asks again, reports or stops. Work
 * is queued for the main thread together with the session number, so that leftovers of an earlier
 * session can be told apart.
 */
#include "platform/plugin/AuthManager.h"

#include "platform/plugin/LogApi.h"
#include "platform/plugin/Tasks.h"

namespace Corvane::Platform::Mimeo {

namespace {
constexpr const char* kGroup = "Auth";
}

void AuthManager::StartSession(const std::string& server, std::shared_ptr<IAuthSource> source,
                               SessionOptions options) {
    if (!source) return LogApi::Log(LogLevel::Error, kGroup, "The auth source cannot be null");
    if (server.empty()) return LogApi::Log(LogLevel::Error, kGroup, "The server name cannot be null");
    if (_sessionStarted)
        return LogApi::Log(LogLevel::Error, kGroup,
                           "Session [server: {0}, auth source: {1}] already in progress", _serverHostPort,
                           _authSource->AuthenticationProviderId());

    _serverHostPort = server;
    _authSource = std::move(source);
    _sessionOptions = options;
    LogApi::Log(LogLevel::Info, kGroup, "Session start [server: {0}, auth source: {1}]", server,
                _authSource->AuthenticationProviderId());
    _bindings.Call(&N2NativeBindings::N2ServerSetServer, server.c_str());
    // Has to come before the first Report, which notes the current number. From here on, queued
    // events of the session before no longer match.
    ++_session;
    _tokenRequestCount = AuthTokenRequestsMax;
    _sessionStarted = true;
    Report(AuthEvent::SessionStarted);
    // After a dead end no token is requested: listeners hear of the start, the reason and the
    // stop.
    if (_deadEnd == AuthEvent::Undefined) return RequestToken();
    Report(_deadEnd);
    StopSession();
}

void AuthManager::RequestToken() {
    // Holds for the first try alone: after a failed request the count is lower, and at a renewal
    // the session is already authorized.
    if (!_sessionAuthorized && _tokenRequestCount == AuthTokenRequestsMax)
        Report(AuthEvent::AuthorizationPending);
    _authSource->GetCredentials([this, session = _session.load()](std::optional<std::string> credentials) {
        RunOnMain([this, session, credentials = std::move(credentials)] {
            // The credentials may arrive after a stop, or even after a new start. The flag catches
            // the first and the number the second, so the auth source used below is the one that
            // was asked.
            if (!_sessionStarted || session != _session) return;
            if (!credentials) {
                LogApi::Log(LogLevel::Info, kGroup, "Failed to get credentials. Ending the session");
                Report(AuthEvent::Unauthorized);
                return StopSession();
            }
            const SessionOptionsData options{_sessionOptions.PreventAccountCreation};
            _bindings.Call(&N2NativeBindings::N2ServerRequestAuthToken,
                           _authSource->AuthenticationProviderId().c_str(), credentials->data(),
                           static_cast<int32_t>(credentials->size()), &options);
        });
    });
}

void AuthManager::Receive(const void* record) {
    if (!record) return;
    const auto event = static_cast<const MarshallableChannelAuthEventParams*>(record)->status_;
    RunOnMain([this, event, session = _session.load()] {
        if (_sessionStarted && session == _session) Handle(event);
    });
}

void AuthManager::Handle(NativeChannelAuthEvent event) {
    switch (event) {
        case NativeChannelAuthEvent::AuthTokenRequestFailed:
            // The old count is compared: with a maximum of 2, the failures at 2 and 1 are let pass
            // and the one at 0 ends the session.
            if (_tokenRequestCount-- > 0) return;
            Report(AuthEvent::Unauthorized);
            return StopSession();
        case NativeChannelAuthEvent::AuthTokenRequested:
            return RequestToken();
        case NativeChannelAuthEvent::GotAuthToken:
            // The token of a renewal arrives as the same event, so only the first one in a session
            // is reported.
            if (std::exchange(_sessionAuthorized, true)) return;
            _tokenRequestCount = AuthTokenRequestsMax;
            return Report(AuthEvent::Authorized);
        case NativeChannelAuthEvent::DeviceIncompatible:
            return DeadEnd(AuthEvent::DeviceIncompatible);
        case NativeChannelAuthEvent::AccessDenied:
            return DeadEnd(AuthEvent::AccessDenied);
        case NativeChannelAuthEvent::AccessSuspended:
            return DeadEnd(AuthEvent::AccessSuspended);
        case NativeChannelAuthEvent::UserNotFound:
            return Report(AuthEvent::UserNotFound);
        case NativeChannelAuthEvent::SessionTerminated:
            return StopSession();
        case NativeChannelAuthEvent::SessionFailed:
            return Report(AuthEvent::Unauthorized);
        default:
            LogApi::Log(LogLevel::Error, kGroup, "Unhandled Event: {0} IGNORED", event);
    }
}

void AuthManager::DeadEnd(AuthEvent event) {
    _deadEnd = event;
    // Must come before StopSession, which lets go of the auth source.
    _authSource->ClearCredentials();
    Report(event);
    StopSession();
}

void AuthManager::StopSession() {
    if (!_sessionStarted) return;
    LogApi::Log(LogLevel::Info, kGroup, "Session stop");
    _bindings.Call(&N2NativeBindings::N2ServerTerminateSession);
    _serverHostPort.clear();
    _bindings.Call(&N2NativeBindings::N2ServerSetServer, "");
    _authSource = nullptr;
    _sessionStarted = _sessionAuthorized = false;
    Report(AuthEvent::SessionStopped);
}

void AuthManager::Report(AuthEvent event) {
    RunOnMain([this, event, session = _session.load()] {
        // A stop is reported even if the next session has begun by then, so listeners don't miss
        // the end of the one before.
        if (session == _session || event == AuthEvent::SessionStopped)
            LogApi::Guard(kGroup, [&] { AuthEvents(event); });
    });
}

}  // namespace Corvane::Platform::Mimeo
