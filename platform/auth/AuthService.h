#pragma once

#include "engine/core/Scoped.h"
#include "platform/auth/AuthProvider.h"
#include "runtime/promises/Promise.h"

namespace Engine {
class StoredSettings;
}

namespace Corvane::Platform::Auth {

class StoredSecrets;
using Promises::Promise;

// Signs the player in: a provider says who it is, then the platform's session takes over. Remembers the
// provider, so that the next start of the game asks nobody.
//
//   const AuthResult result = co_await _authService->Login("google");
class AuthService : public Service {
public:
    // Binds the service and all it needs, and registers the providers. The scope has the platform plugin, the
    // device and the providers' client libraries.
    static AuthService& Install(Container& scope, std::string serverHost);

    explicit AuthService(std::string serverHost);

    HandlerList<bool> OnConnected;  // with the new state
    HandlerList<const AuthResult&> OnAuthorizationRevoked;
    HandlerList<> OnLogout;  // last chance to tell the server something

    const std::string& ServerHost() const { return _serverHost; }
    bool IsConnected() const { return _isConnected; }  // any thread
    bool IsMinor() const { return _isMinor; }          // any thread
    std::string ActiveAuthProviderId() const { return _provider ? _provider->Id() : ""; }
    std::string CachedAuthProviderId() const;
    bool CachedCredentialsExist() const { return !CachedAuthProviderId().empty(); }

    void RegisterAuthProviders(const std::vector<std::shared_ptr<AuthProvider>>& providers) {
        _providers.Register(providers);
    }

    // Takes the place of a login that is under way; both callers then hear of the new one.
    Promise<AuthResult> Login(const std::string& authProviderId, AuthProviderOptions options = {},
                              AuthSessionOptions sessionOptions = {});
    // Never makes a new account.
    Promise<AuthResult> LoginWithCachedCredentials();
    void Logout();
    // Works once the provider has answered; before that the player cancels in the provider's dialog.
    void CancelPendingLogin();
    void DebugClearCachedData();

    void OnCreate() override;

private:
    using SignIn = std::function<Task<AuthResult>(AuthProvider&)>;

    Promise<AuthResult> Start(const std::string& authProviderId, SignIn signIn, bool fromCache,
                              bool mayCreateAccount);
    Task<> Run(std::shared_ptr<AuthProvider> provider, SignIn signIn, bool mayCreateAccount);
    void HandleAuthEvents(AuthEvent event);
    void EndSession(bool signOut);
    // Also ends the session, unless it has just begun.
    void EndLogin(const AuthResult& result);
    void ChangeIsConnected(bool isConnected);

    const std::string _serverHost;
    Inject<Mimeo::AuthManager> _authManager;
    Inject<StoredSettings> _settings;
    Inject<StoredSecrets> _secrets;

    AuthProviders _providers{"IAuthProvider"};
    std::shared_ptr<AuthProvider> _provider;  // of the login or session
    Task<> _login;
    std::optional<Promise<AuthResult>> _pending;
    bool _sessionStarted = false;
    // The credentials have worked before: keep them when a login fails.
    bool _keepCredentials = false;
    std::atomic<bool> _isConnected = false, _isMinor = false;
};

}  // namespace Corvane::Platform::Auth
