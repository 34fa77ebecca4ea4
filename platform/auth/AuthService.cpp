/*
 * Takes a player from a chosen provider to an authorized session with the game server, and back
 * out. Start replaces whatever login there was and lets Run sign in with the provider, then open
 * the session. From there HandleAuthEvents decides: the server's answer arrives as an event, not
 * as a result of Run. Every ending passes through EndLogin, which sets the connection and then
 * completes the promise. _sessionStarted and _isConnected tell the phases apart, and
 * _keepCredentials whether a failure also signs the provider out.
 */
#include "platform/auth/AuthService.h"

#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/device/StoredSettings.h"
#include "platform/auth/AgeGate.h"
#include "platform/auth/FacebookAuthProvider.h"
#include "platform/auth/GoogleAuthProvider.h"
#include "platform/auth/LogApi.h"
#include "platform/auth/StoredSecrets.h"
#include "platform/auth/SuperAwesomeAuthProvider.h"
#include "platform/auth/TokenProviderService.h"
#include "platform/plugin/DeviceManager.h"

namespace Corvane::Platform::Auth {

using enum AuthEvent;

namespace {
constexpr const char* kProviderId = "60b01025-c1ea-422c-9b0e-d70bf489de7f";
constexpr const char* kFirstTimeAuthCompleted = "e12a216a-121e-11e6-a148-3e1d05defe78";
constexpr const char* kMetricsDisabled = "b7cde183-53c5-416e-9814-43d911e70b7f";
}  // namespace

AuthService& AuthService::Install(Container& scope, std::string serverHost) {
    // The settings go first, as the encryption is handed a reference to them.
    scope.Single<AuthSettings>(scope.Get<Files>().Shipped() / "auth.json");
    scope.Single<TextEncryption>(std::cref(scope.Get<AuthSettings>()));
    scope.Single<StoredSecrets>();
    scope.Single<AgeGate>();
    scope.Single<AuthService>(std::move(serverHost));
    scope.Single<TokenProviderService>();

    const std::shared_ptr<AuthProvider> google = scope.Make<GoogleAuthProvider>();
    const std::shared_ptr<AuthProvider> facebook = scope.Make<FacebookAuthProvider>();
    auto& service = scope.Get<AuthService>();
    service.RegisterAuthProviders({google, facebook, scope.Make<SuperAwesomeAuthProvider>()});
    // The same two objects serve logins and tokens, so both see one state of sign-in; the third
    // provider is for logins only.
    scope.Get<TokenProviderService>().RegisterTokenProviders({google, facebook});
    return service;
}

AuthService::AuthService(std::string serverHost) : _serverHost(std::move(serverHost)) {
    if (_serverHost.empty()) throw std::invalid_argument("there is no game server to sign in to");
}

void AuthService::OnCreate() { _authManager->AuthEvents.Add(*this, &AuthService::HandleAuthEvents); }

std::string AuthService::CachedAuthProviderId() const { return _secrets->Get(kProviderId); }

Promise<AuthResult> AuthService::Login(const std::string& authProviderId, AuthProviderOptions options,
                                       AuthSessionOptions sessionOptions) {
    return Start(
        authProviderId, [options](AuthProvider& provider) { return provider.Login(options); }, false,
        sessionOptions.AllowNewUserAuth);
}

Promise<AuthResult> AuthService::LoginWithCachedCredentials() {
    // True keeps the credentials if this fails, so it can be tried again later; false forbids the
    // server to make an account.
    return Start(
        CachedAuthProviderId(), [](AuthProvider& provider) { return provider.LoginWithCachedCredentials(); },
        true, false);
}

Promise<AuthResult> AuthService::Start(const std::string& authProviderId, SignIn signIn, bool fromCache,
                                       bool mayCreateAccount) {
    const auto provider = _providers.Find(authProviderId);
    // An unknown provider is refused before anything is touched: a login or session under way goes
    // on.
    if (!provider) {
        const Promise<AuthResult> refused;
        refused.Error(_providers.NotFound(authProviderId));
        refused.Complete({Unauthorized});
        return refused;
    }
    // The same provider signs out by itself, unless it is to go on with the same account.
    EndSession(provider != _provider);
    _login.Stop();
    // A login that replaces an unfinished one takes over its promise, so both callers get the
    // outcome of the later one.
    if (!_pending) _pending.emplace();
    const Promise<AuthResult> promise = *_pending;
    // Only now, since EndSession has just emptied it.
    _provider = provider;
    _keepCredentials = fromCache;
    _login = Run(provider, std::move(signIn), mayCreateAccount);
    return promise;
}

Task<> AuthService::Run(std::shared_ptr<AuthProvider> provider, SignIn signIn, bool mayCreateAccount) {
    co_await NextFrame();  // never ends inside the call that started it
    const AuthResult result = co_await signIn(*provider);
    // The provider refused, so no session was started and no event will come: the login has to end
    // here.
    if (result.AuthStatus != Authorized) co_return EndLogin(result);
    _isMinor = provider->IsMinor();
    if (_isMinor) {
        // Stored before the session begins. Nothing here sets it back for a later player who is no
        // minor.
        _settings->SetInt(kMetricsDisabled, 1);
        _settings->Save();
    }
    LogApi::Info("RunAuthentication...");
    LogApi::Info("Initializing token manager...");
    // Set before StartSession, because HandleAuthEvents drops events while it is false, even those
    // raised inside that call.
    _sessionStarted = true;
    _authManager->StartSession(_serverHost, provider, {.PreventAccountCreation = !mayCreateAccount});
    LogApi::Info("Waiting for authorization completion...");
}

void AuthService::HandleAuthEvents(AuthEvent event) {
    if (!_sessionStarted) return;
    // A login outlasts it; a player does not stay connected to a session that the server has ended.
    if (event == SessionStopped && _isConnected) event = Unauthorized;
    // Outside a connection, starting and stopping say nothing about whether the player was
    // accepted.
    if (event == SessionStarted || event == SessionStopped) return;
    LogApi::Info("HandleAuthEvents: {0}", event);
    if (event == Undefined || event == AuthorizationPending) return;
    const AuthResult result{event};
    if (event != Authorized) {
        // Has to be read before EndLogin, which clears the connection. It tells a player who was
        // thrown out from one who never got in.
        const bool revoked = _isConnected;
        if (!revoked) LogApi::Info("TokenManager failed to authorize login: {0}", event);
        EndLogin(result);
        if (revoked) OnAuthorizationRevoked(result);
        return;
    }
    // Being authorized again while connected changes nothing, and must not end a login twice.
    if (_isConnected) return;
    LogApi::Info("Authorization attempt complete: {0}", event);
    // From here on the account is known to be good: if the server later ends the session, EndLogin
    // leaves the provider signed in, and the cached login can go on with it.
    _keepCredentials = true;
    _secrets->Set(kProviderId, _provider->Id());
    _settings->SetInt(kFirstTimeAuthCompleted, 1);
    _settings->Save();
    EndLogin(result);
}

void AuthService::EndSession(bool signOut) {
    // The flag is cleared before the call, so that events raised while stopping are ignored and
    // don't end the login a second time.
    if (std::exchange(_sessionStarted, false)) _authManager->StopSession();
    // With signOut false the provider is let go but keeps its credentials for the next login.
    if (const auto provider = std::exchange(_provider, nullptr); provider && signOut)
        provider->ClearCredentials();
    _isMinor = false;
    ChangeIsConnected(false);
}

void AuthService::EndLogin(const AuthResult& result) {
    // Whoever hears of the end may begin the next login: that one must not end with this.
    const auto promise = std::exchange(_pending, std::nullopt);
    if (result.AuthStatus == Authorized)
        ChangeIsConnected(true);
    else
        EndSession(!_keepCredentials);
    // The last step, when the connection and provider are already settled for whoever listens.
    // Nobody may be waiting, as when a running session is revoked.
    if (promise) promise->Complete(result);
}

void AuthService::ChangeIsConnected(bool isConnected) {
    // Swapped in one step, so OnConnected is told only of real changes and not of repeated calls
    // with the same value.
    if (_isConnected.exchange(isConnected) != isConnected) OnConnected(isConnected);
}

void AuthService::Logout() {
    _login.Stop();
    // Comes before the session ends, so listeners still find the provider and the connection in
    // place.
    Engine::Log::Guard("log-out", [this] { OnLogout(); });
    _secrets->Set(kProviderId, "");
    // Makes EndLogin sign the provider out too, even after a successful login had set this to
    // true.
    _keepCredentials = false;
    EndLogin({Unauthorized});
}

void AuthService::CancelPendingLogin() {
    // Works only between the start of the session and the server's answer. While the provider
    // itself is still asking the player, or once connected, it does nothing.
    if (!_sessionStarted || _isConnected) return;
    LogApi::Info("Cancel pending login...");
    // The status stays Undefined, so this ends like a failure: a fresh login is signed out, a
    // cached one keeps its credentials.
    EndLogin({.WasCanceled = true});
}

void AuthService::DebugClearCachedData() {
    LogApi::Warn("Clearing all cached auth data. This should only be called when testing.");
    for (const char* key : {kProviderId, kFirstTimeAuthCompleted, kMetricsDisabled})
        _settings->DeleteKey(key);
    _settings->Save();
}

}  // namespace Corvane::Platform::Auth
